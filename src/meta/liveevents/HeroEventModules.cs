using KalnBattle;
using Newtonsoft.Json;

namespace KalnMeta;

// Members that start as null! are set by every valid document.

/// <summary>The hero whom players can unlock in an event.</summary>
public class UnlockableHeroDto
{
    public string heroId = "";
    /// <summary>The hero's rarity at first.</summary>
    public UnitRarity baseRarity;
    /// <summary>The highest rarity that the hero can reach in the event.</summary>
    public UnitRarity maxRarity;
}

public class HeroReleaseEventModuleData : LiveEventProgressionDataModule
{
    /// <summary>The number of claimed milestones.</summary>
    public int currentScorePointTier;
    /// <summary>The number of bought chests.</summary>
    public int currentEventChestTier;
    public UnlockableHeroDto unlockableHero = new();
    public List<GameMode>? gameModes;
    public ScorePointConfig scorePointConfig = new();
    public List<EventCurrencyBonusDto>? ecBonuses;

    public bool AppliesToGameMode(GameMode gameMode) => gameModes is not { Count: > 0 } || gameModes.Contains(gameMode);
    public ScorePointReward? GetNextScorePointMilestoneReward() => scorePointConfig.rewards.ElementAtOrDefault(currentScorePointTier);
    public long GetPreviousMilestoneScorePointAmount() => scorePointConfig.rewards.ElementAtOrDefault(currentScorePointTier - 1)?.scorePoints ?? 0;
}

/// <summary>How many points battles give, and the rewards for points.</summary>
public class ScorePointConfig
{
    public int campaignScorePointsDifficultyMultiplier;
    public int campaignScorePointsLightningVictoryDifficultyMultiplier;
    public int campaignScorePointsMainUnitsDeadMultiplier;
    public int campaignScorePointsStaminaMultiplier;
    public int pvpScorePointsDifficultyMultiplier;
    /// <summary>The points for each bracket of damage, by the rarity of the tier.</summary>
    public Dictionary<Rarity, List<int>>? guildBossScorePointsDamageTableByRarity;
    /// <summary>Steps of enemy power; each one that the enemies reach gives a point.</summary>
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
        /// <summary>The indexes of the finished objectives in the battle's list.</summary>
        public List<int> objectivesFinished = [];
    }
}

public class LegendaryBattleLane
{
    /// <summary>The lane, counted from 1.</summary>
    public int laneIndex;
    public string? battleSetId;
    public string? factionId;
}

public class LegendaryEventProgress
{
    public int points;
    /// <summary>The unlocked battles. Their keys consist of lane, 1 and battle, joined by "_".</summary>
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

    /// <summary>The best result of each battle.</summary>
    public Dictionary<LinearHeroEventEncounterId, Encounter> encounters = [];
    /// <summary>The player's battle tokens.</summary>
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
    /// <summary>The seconds in which tokens grow by one step.</summary>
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
        /// <summary>A factor for the enemies' power when the difficulty is rated, in percent.</summary>
        public int difficultyMultiplier;
        /// <summary>The id of the event's hero, who always takes part.</summary>
        public string? deployedUnit;
        /// <summary>The number of turns within which a victory counts as fast.</summary>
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

    /// <summary>What the event's bundle gives when the event is over.</summary>
    public class BundleBonusDto
    {
        /// <summary>The visual id by which the event finds its bundle among the offers.</summary>
        public const string OfferVisualId = "adventureBundle";

        public PossibleRewardString[]? guaranteedRewards;
        public PossibleRewardString[]? rewardsPerStar;
    }
}
