using KalnBattle;
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>A module whose points lead to rewards, the same for all its tracks.</summary>
public abstract class APointsEventModuleData : LiveEventProgressionDataModule, ITieredProgressRewardsEventProgress
{
    public int points;

    public virtual int GetCurrentProgress(LiveEventComponentUuid? uuid) => points;
    public void SetCurrentProgress(int progress, LiveEventComponentUuid? uuid) => points = progress;
    public void AddCurrentProgress(int progress, LiveEventComponentUuid? uuid) => points += progress;
    public virtual string? GetTheme() => null;
}

public class OfferEventModuleData : LiveEventProgressionDataModule
{
    public OfferProduct? offer;
}

/// <summary>Opens a part of the shop.</summary>
public class ShopEventModuleData : LiveEventProgressionDataModule
{
    [JsonProperty("shopConfigId")] public string? displayLocation;
}

/// <summary>Battles give more.</summary>
public class GameModeExtraRewardEventModuleData : LiveEventProgressionDataModule, IAdditionalLootSourceData
{
    public class Rewards
    {
        public class BonusReward
        {
            public int bonusPercentage;
        }

        public class Resource : BonusReward
        {
            public ResourceCategory category;
            public string? id;
        }

        public Resource? resource;
        public BonusReward? xpBonus;

        public bool IsResource() => resource != null;
        public bool IsXp() => xpBonus != null;
    }

    /// <summary>None means all.</summary>
    public List<GameMode>? gameModes;
    public Rewards rewards = new();

    public bool AppliesToGameMode(GameMode gameMode) => gameModes is not { Count: > 0 } || gameModes.Contains(gameMode);
}

/// <summary>Drop tables give other rewards.</summary>
public class RewardModifierEventModuleData : LiveEventProgressionDataModule
{
    public string? dropTableModifierId;
    public string? rewardModifierTarget;
}

/// <summary>Marks the event of the loyalty programme.</summary>
public class LoyaltyProgramEventModuleData : LiveEventProgressionDataModule;

/// <summary>For players who return.</summary>
public class WelcomeBackEventData : LiveEventProgressionDataModule
{
    public ClaimableReward? welcomeReward;
    public ClaimableReward? questsCompleteReward;
    public QuestName optionalQuestId;
    public string? characterScreenTutorial;
}

public class ClaimableReward
{
    public string? claimableRewardId;
    public List<PossibleRewardString>? rewards;
    /// <summary>Milliseconds since 1970, once it was.</summary>
    public long? claimedAt;
}

public class HomeScreenEventModuleData : APointsEventModuleData
{
    public string? theme;
    public string? tradeInResourceCurrency;
    public UnlockRequirements unlockRequirements = new();

    public override string? GetTheme() => theme;
}

public class SummoningPortalEventModuleDataDto : LiveEventProgressionDataModule
{
    /// <summary>That for one summon, then that for ten.</summary>
    public List<string> summoningPortalIds = [];
    public string? popupHeaderKey;
    public string? resultsHeaderKey;
    public string? topBannerKey;
    public string? eventBannerKey;
    public string? summon10LongDescriptionKey;
    public string? summon10BannerKey;
    public string? summon1BannerKey;
    public string? mercySystemBannerNotActiveKey;
    public string? mercySystemBannerActiveKey;
    public string? mercySystemTooltipNotActiveKey;
    public string? mercySystemTooltipActiveKey;
    public string? mercySystemTooltipActiveNextDropKey;
    public List<string> featuredHeroes = [];
    public UnlockRequirements bannerUnlockRequirement = new();
    public SummoningPortalEventFeaturedLiveEventDataDto? featuredLiveEventData;
}

public class SummoningPortalEventFeaturedLiveEventDataDto
{
    public LiveEventModuleType type;
    public string? unitId;
    public string? visualId;
}

/// <summary>Battle tokens.</summary>
public class StaminaEventModuleData : LiveEventProgressionDataModule
{
    public StaminaConfigDto staminaConfig = new();
    public EnergyPlayerStateDto stamina = new();
    public StaminaGrantPolicy staminaGrantTokensOnStartPolicy;
    public StaminaAdRefreshDetails? staminaAdRefresh;
    /// <summary>Milliseconds since 1970 as a text.</summary>
    public string? staminaRegenUntil;

    // Saved, or a restart would give back what was spent since the server last told.
    [JsonProperty("__data")] private LiveEventStaminaProgressionData? _data;

    /// <summary>What the player has now. It begins with what the server sent.</summary>
    [JsonIgnore] public AbstractStaminaProgressionData Data => _data ??= new(this);
}

/// <summary>What units have left from battle to battle.</summary>
public class UnitsStateEventModuleData : LiveEventProgressionDataModule
{
    public List<UnitStateDto> units = [];
}

public class UnitStateDto
{
    public UnitProgressionStateDto unitInfo = new();
    public int remainingHp;
    public int maxHp;
    public int power;
}

public class ModifierEventModuleData : LiveEventProgressionDataModule
{
    public List<AModifierConfig>? modifiers;

    public bool AppliesToGameMode(GameMode gameMode) => modifiers?.Exists(modifier => modifier is IGameModeRestrictions restricted && restricted.IsGameModeAllowed(gameMode)) == true;
}

public class TrackerEventModuleData : LiveEventProgressionDataModule
{
    public List<ATrackerConfig>? trackers;

    public bool AppliesToGameMode(GameMode gameMode) => trackers?.Exists(tracker => tracker is IGameModeRestrictions restricted && restricted.IsGameModeAllowed(gameMode)) == true;
}

public class BattlePassEventModuleData : APointsEventModuleData
{
    public int ecBonusPayouts;
    public List<EventCurrencyBonusDto>? ecBonuses;
    public BattlePassTheme theme;
    public BattlePassType battlePassType;
    /// <summary>The normal lane, that of the premium pass, and that of the better one.</summary>
    public List<BattlePassProgressRewardDetails>? progressRewardsDetails;
    public List<QuestGroupCategory>? questGroups;
    public string? regularBattlePassFeaturedUnitId;

    public bool HasQuestModule() => questGroups is { Count: > 0 };
    public bool IsQuestGroupCategory(string groupName, QuestTimeUnit timeUnit) => questGroups?.Exists(group => group.groupName == groupName && group.category == timeUnit) == true;
    public List<string> GetQuestGroups(QuestTimeUnit timeUnit) => questGroups?.FindAll(group => group.category == timeUnit).ConvertAll(group => group.groupName) ?? [];

    /// <summary>The premium lane sees no points as long as it is locked.</summary>
    public override int GetCurrentProgress(LiveEventComponentUuid? uuid) =>
        progressRewardsDetails?.ElementAtOrDefault(1) is { locked: true } premium && premium.moduleUUID == uuid ? 0 : points;
}

public class BattlePassProgressRewardDetails
{
    public LiveEventComponentUuid moduleUUID;
    public bool locked;
}

public class QuestGroupCategory
{
    public string groupName = "";
    public QuestTimeUnit category;
}

public class BattlePassEventConfigDataDto : LiveEventConfigDataDto
{
    public class ScoresDto
    {
        public Dictionary<GameMode, int>? pointsPerVictory;
        public Dictionary<GameMode, int>? pointsPerRaid;
    }

    public ScoresDto? scores;
}

public class SeasonalEventModuleData : APointsEventModuleData
{
    public string? shopSegmentId;
    public string? chestId;
    public string? tutorialId;
    public string? theme;
    public string? promotedUnitId;
    public int maxPoints;
    public ResourceType resourceId;
    public LiveEventECBonusDto? ecBonus;
    public MaxPayouts? maxPayouts;
    public int ecBonusPayouts;
    public int currentEventChestTier;
    public List<QuestGroupCategory> questGroups = [];

    public override string? GetTheme() => theme;
}

/// <summary>What an event can give at most, for the player to see.</summary>
public class MaxPayouts
{
    public class PointPayouts
    {
        public int freeMissions;
        public int premiumMissions;
        public int survivalFree;
        public int survivalPremium;
    }

    public class EventCurrencyPayouts
    {
        public int milestones;
        public int freeOffers;
        public int premiumOffers;
        public int syncPvp;
        public int linearHeroEvent;
        public int maxLeaderboardPosition;
        public int leaderboardFinalPayout;
        public int leaderboardDailyPayouts;
    }

    public PointPayouts? points;
    public EventCurrencyPayouts? ec;
}

/// <summary>The quests of a live event.</summary>
public class QuestsEventModuleData : LiveEventProgressionDataModule, IQuestSource
{
    /// <summary>With what the player has done since the server sent them.</summary>
    public LiveEventQuestStateDto? quests;
    /// <summary>By the quests' names.</summary>
    public Dictionary<string, List<string>>? overrideRewards;
    /// <summary>By category.</summary>
    public Dictionary<string, Timestamp<Milliseconds, Server>>? nextQuests;

    // Saved, because quests that come later belong to the event as well.
    [JsonProperty] private LiveEventId? _liveEventId;

    public override void Init(LiveEventId liveEventId, Contract contract)
    {
        _liveEventId = liveEventId;
        List<QuestData> sent = GetQuests();
        quests!.quests = [];
        foreach (QuestData quest in sent)
        {
            QuestData own = new();
            own.SyncFromPlayerState(quest, contract);
            AddQuest(own);
        }
    }

    /// <summary>The server does not know what was not sent yet, nor what the player has seen.</summary>
    public void TakeOver(QuestsEventModuleData earlier, Contract contract)
    {
        List<QuestData> sent = GetQuests();
        quests!.quests = sent.ConvertAll(quest =>
        {
            if (earlier.GetQuests().Find(other => other.id == quest.id) is not { } own) return quest;
            own.SyncFromPlayerState(quest, contract);
            own.SetBeingReplaced(false);
            return own;
        });
    }

    public List<QuestData> GetQuests() => (quests ??= new()).quests ??= [];
    public int GetQuestCount() => GetQuests().Count;
    public IQuestData GetQuest(int index) => GetQuests()[index];
    public LiveEventId? GetLiveEventId() => _liveEventId;
    public List<AllowedSuccessorQuestDto>? GetAllowedSuccessorQuests() => quests?.allowedSuccessorQuestNames;

    public void ClearAllowedSuccessorQuests()
    {
        if (quests != null) quests.allowedSuccessorQuestNames = null;
    }

    public void AddQuest(QuestData quest)
    {
        if (overrideRewards?.GetValueOrDefault(quest.name.GetStringValue() ?? "") is { } rewards) quest.rewards = rewards;
        quest.liveEventId = _liveEventId;
        GetQuests().Add(quest);
    }

    /// <summary>Leaves the list itself alone, which somebody may be going through.</summary>
    public void RemoveQuest(QuestId questId)
    {
        List<QuestData> left = GetQuests().FindAll(quest => quest.id != questId);
        quests!.quests = left;
    }

    public Timestamp<Milliseconds, Server>? GetNextQuestsSpawnTime(string category) => nextQuests?.TryGetValue(category, out var time) == true ? time : null;
    public LiveEventQuestStateDto? GetRawDataForDebug() => quests;
}
