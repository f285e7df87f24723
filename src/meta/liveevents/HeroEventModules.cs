using KalnBattle;
using Newtonsoft.Json;

namespace KalnMeta;

// What starts as null! is in every valid document.

/// <summary>The hero whom an event lets the player unlock.</summary>
public class UnlockableHeroDto
{
    public string heroId = "";
    /// <summary>The one it starts with.</summary>
    public UnitRarity baseRarity;
    /// <summary>The highest that the event leads to.</summary>
    public UnitRarity maxRarity;
}

public class HeroReleaseEventModuleData : LiveEventProgressionDataModule
{
    /// <summary>How many milestones are claimed.</summary>
    public int currentScorePointTier;
    /// <summary>How many chests are bought.</summary>
    public int currentEventChestTier;
    public UnlockableHeroDto unlockableHero = new();
    public List<GameMode>? gameModes;
    public ScorePointConfig scorePointConfig = new();
    public List<EventCurrencyBonusDto>? ecBonuses;

    public bool AppliesToGameMode(GameMode gameMode) => gameModes is not { Count: > 0 } || gameModes.Contains(gameMode);
    public ScorePointReward? GetNextScorePointMilestoneReward() => scorePointConfig.rewards.ElementAtOrDefault(currentScorePointTier);
    public long GetPreviousMilestoneScorePointAmount() => scorePointConfig.rewards.ElementAtOrDefault(currentScorePointTier - 1)?.scorePoints ?? 0;
}

/// <summary>How battles score, and what the score gives.</summary>
public class ScorePointConfig
{
    public int campaignScorePointsDifficultyMultiplier;
    public int campaignScorePointsLightningVictoryDifficultyMultiplier;
    public int campaignScorePointsMainUnitsDeadMultiplier;
    public int campaignScorePointsStaminaMultiplier;
    public int pvpScorePointsDifficultyMultiplier;
    /// <summary>By the damage bracket.</summary>
    public Dictionary<Rarity, List<int>>? guildBossScorePointsDamageTableByRarity;
    /// <summary>Each that the enemies' power reaches is worth a point.</summary>
    public List<int>? scorePointsEnemyPowerTable;
    public List<ScorePointReward> rewards = [];

    public List<int>? TryGetGuildBossScorePoints(Rarity rarity) => guildBossScorePointsDamageTableByRarity?.GetValueOrDefault(rarity);
}

public class ScorePointReward
{
    public long scorePoints;
    public string reward = null!;
}

public class HeroReleaseEventConfigDataDto : LiveEventConfigDataDto
{
    public UnlockableHeroDto unlockableHero = new();
    public QuestName questId;
}

public class LegendaryHeroEventDataModule : LiveEventProgressionDataModule, ITieredProgressRewardsEventProgress
{
    public int currentEventChestTier;
    public UnlockableHeroDto unlockableHero = new();
    public List<LegendaryBattleLane> lanes = [];
    public LegendaryEventProgress progress = new();
    public string? shopSegmentId;
    public LiveEventECBonusDto? ecBonus;
    public int ecBonusPayouts;
    public int heroEventOrdinal;
    public int heroEventMaxRuns;
    public int finalEventShardsPerLegShard;
    public int finalEventGoldPerLegCurrency;

    public int GetCurrentProgress(LiveEventComponentUuid? uuid) => progress?.points ?? 0;
    public void SetCurrentProgress(int progress, LiveEventComponentUuid? uuid) => (this.progress ??= new()).points = progress;
    public void AddCurrentProgress(int progress, LiveEventComponentUuid? uuid) => (this.progress ??= new()).points += progress;
    public string? GetTheme() => null;

    public class Encounter
    {
        public int highScore;
        public int encounterPoints;
        /// <summary>Places in the battle's list of objectives.</summary>
        public List<int> objectivesFinished = [];
    }
}

public class LegendaryBattleLane
{
    /// <summary>From 1.</summary>
    public int laneIndex;
    public string? battleSetId;
    public string? factionId;
}

public class LegendaryEventProgress
{
    public int points;
    /// <summary>Those that are unlocked, by lane, 1 and battle with "_" between them.</summary>
    public Dictionary<string, LegendaryHeroEventDataModule.Encounter> encounters = [];
}

public class LegendaryHeroEventConfigDataDto : LiveEventConfigDataDto
{
    public UnlockableHeroDto unlockableHero = new();
    public string[]? questGroups;
}

public class LinearHeroEventModuleData : LiveEventProgressionDataModule
{
    public class Encounter
    {
        public int CurrentHighScore;
        public int Stars;
    }

    /// <summary>The best results.</summary>
    public Dictionary<LinearHeroEventEncounterId, Encounter> encounters = [];
    /// <summary>The battle tokens.</summary>
    public EnergyPlayerStateDto? stamina;
    public int? highestClaimedMilestone;

    [JsonIgnore] public bool IsAnniversary => config?.VisualId?.Contains("anniversary") == true;

    public int GetTotalAccumulatedScore() => encounters.Values.Sum(encounter => encounter?.CurrentHighScore ?? 0);
    public int GetTotalCurrentStarAmount() => encounters.Values.Sum(encounter => encounter?.Stars ?? 0);
    public int GetCurrentHighScore(LinearHeroEventEncounterId id) => encounters.GetValueOrDefault(id)?.CurrentHighScore ?? 0;
    public int GetCurrentStars(LinearHeroEventEncounterId id) => encounters.GetValueOrDefault(id)?.Stars ?? 0;
    public void SetHighestClaimedMilestone(int index) => highestClaimedMilestone = index;

    public void SetCurrentStarsIfBetter(LinearHeroEventEncounterId id, int stars)
    {
        if (stars > GetCurrentStars(id)) GetOrAdd(id).Stars = stars;
    }

    public void SetCurrentHighScoreIfBetter(LinearHeroEventEncounterId id, int score)
    {
        if (score > GetCurrentHighScore(id)) GetOrAdd(id).CurrentHighScore = score;
    }

    private Encounter GetOrAdd(LinearHeroEventEncounterId id) => encounters.GetValueOrDefault(id) ?? (encounters[id] = new());
}

public class LinearHeroEventConfigDataDto : LiveEventConfigDataDto
{
    public string unitId = null!;
    public string? visualId;
    public string? tutorialId;
    public int maxStamina;
    /// <summary>Seconds.</summary>
    public int staminaRegenerationTime;
    public int staminaRegenerationAmount;
    public int staminaRefillGemsCost;
    public TierDto[] tiers = null!;
    public MilestoneDto[] milestones = null!;
    public ScorePointsDto scorePoints = null!;
    public BundleBonusDto? offerBundleBonus;
    public List<string>? allowedFactions;

    public class TierDto
    {
        public int index;
        public BattleDto[] battles = null!;
    }

    public class BattleDto
    {
        public LinearHeroEventEncounterId battleNr;
        public string BoardId = null!;
        public int SpawnPointsSet;
        public int spawnpoints;
        /// <summary>Percent of the enemies' power.</summary>
        public int difficultyMultiplier;
        /// <summary>The event's hero.</summary>
        public string? deployedUnit;
        /// <summary>Turns.</summary>
        public int lightningVictory;
        public string[] enemies = null!;
        public CampaignLevelLootConfigDto? loot;
        public List<BattleObjective>? Objectives;
    }

    public class MilestoneDto
    {
        public int scorePoints;
        public ChestId chestId;
    }

    public class ScorePointsDto
    {
        public int pointsPerStar;
        public int pointsForPerfectRun;
        public int maxPointsForLightningVictory;
    }

    /// <summary>What its bundle brings once the event is over.</summary>
    public class BundleBonusDto
    {
        /// <summary>By this look the event knows its bundle among the offers.</summary>
        public const string OfferVisualId = "adventureBundle";

        public PossibleRewardString[]? guaranteedRewards;
        public PossibleRewardString[]? rewardsPerStar;
    }
}
