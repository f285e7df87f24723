using KalnBattle;
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>A module with points that lead to rewards. All its tracks of rewards use the same points.</summary>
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

/// <summary>A module that opens a part of the shop.</summary>
public class ShopEventModuleData : LiveEventProgressionDataModule
{
    [JsonProperty("shopConfigId")] public string? displayLocation;
}

/// <summary>A module with which battles give more rewards.</summary>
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

    /// <summary>The modes in which the extra rewards are given; null for all.</summary>
    public List<GameMode>? gameModes;
    public Rewards rewards = new();

    public bool AppliesToGameMode(GameMode gameMode) => gameModes is not { Count: > 0 } || gameModes.Contains(gameMode);
}

/// <summary>A module that makes drop tables give other rewards.</summary>
public class RewardModifierEventModuleData : LiveEventProgressionDataModule
{
    public string? dropTableModifierId;
    public string? rewardModifierTarget;
}

/// <summary>Marks the event that brings the loyalty programme.</summary>
public class LoyaltyProgramEventModuleData : LiveEventProgressionDataModule;

/// <summary>The module of the event for players who return.</summary>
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
    /// <summary>When it was claimed, in milliseconds since 1970; null before.</summary>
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
    /// <summary>The portals of the event: the one for a single summon, then the one for ten.</summary>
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

/// <summary>A module with battle tokens.</summary>
public class StaminaEventModuleData : LiveEventProgressionDataModule
{
    public StaminaConfigDto staminaConfig = new();
    public EnergyPlayerStateDto stamina = new();
    public StaminaGrantPolicy staminaGrantTokensOnStartPolicy;
    public StaminaAdRefreshDetails? staminaAdRefresh;
    /// <summary>The time up to which tokens have grown, as a text with milliseconds since 1970.</summary>
    public string? staminaRegenUntil;

    // Saved with the event. Otherwise a restart would give back tokens that were spent since the server last sent them.
    [JsonProperty("__data")] private LiveEventStaminaProgressionData? _data;

    /// <summary>The player's present tokens, which begin with what the server sent.</summary>
    [JsonIgnore] public AbstractStaminaProgressionData Data => _data ??= new(this);
}

/// <summary>Keeps the health that units have left from battle to battle.</summary>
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
    /// <summary>The details of each lane: normal, premium, and extra premium.</summary>
    public List<BattlePassProgressRewardDetails>? progressRewardsDetails;
    public List<QuestGroupCategory>? questGroups;
    public string? regularBattlePassFeaturedUnitId;

    public bool HasQuestModule() => questGroups is { Count: > 0 };
    public bool IsQuestGroupCategory(string groupName, QuestTimeUnit timeUnit) => questGroups?.Exists(group => group.groupName == groupName && group.category == timeUnit) == true;
    public List<string> GetQuestGroups(QuestTimeUnit timeUnit) => questGroups?.FindAll(group => group.category == timeUnit).ConvertAll(group => group.groupName) ?? [];

    /// <summary>While the premium lane is locked, its progress counts as 0.</summary>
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

/// <summary>The most that an event can give, to be shown to the player.</summary>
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

/// <summary>A module with quests.</summary>
public class QuestsEventModuleData : LiveEventProgressionDataModule, IQuestSource
{
    /// <summary>The quests, with the player's progress since the server sent them.</summary>
    public LiveEventQuestStateDto? quests;
    /// <summary>Other rewards for quests, by the quests' names.</summary>
    public Dictionary<string, List<string>>? overrideRewards;
    /// <summary>When the next quest of each category comes.</summary>
    public Dictionary<string, Timestamp<Milliseconds, Server>>? nextQuests;

    // Saved with the event, because later quests belong to it as well.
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

    /// <summary>Keeps progress that was not sent yet and quests that the player has seen: the server knows of neither.</summary>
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

    /// <summary>Makes a new list, because other code may be going through the old one.</summary>
    public void RemoveQuest(QuestId questId)
    {
        List<QuestData> left = GetQuests().FindAll(quest => quest.id != questId);
        quests!.quests = left;
    }

    public Timestamp<Milliseconds, Server>? GetNextQuestsSpawnTime(string category) => nextQuests?.TryGetValue(category, out var time) == true ? time : null;
    public LiveEventQuestStateDto? GetRawDataForDebug() => quests;
}
