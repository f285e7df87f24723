using KalnBattle;

namespace KalnMeta;

// The places. Screens tell them apart by their types.

public sealed class WhereToFind_BattlePassRewardLocation_Data(
    bool isPremiumReward, bool isExtraPremiumReward, string rewardId, ResourceCategory? resourceCategory) : IWhereToFindData
{
    public readonly bool IsPremiumReward = isPremiumReward;
    public readonly bool IsExtraPremiumReward = isExtraPremiumReward;
    public readonly string RewardId = rewardId;
    public readonly ResourceCategory? ResourceCategory = resourceCategory;

    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedBattlePass();
}

/// <summary>The chest for the stars of a part of a campaign.</summary>
public sealed class WhereToFind_CampaignChestLocation_Data(string campaignId, CampaignType campaignType, int partIndex) : IWhereToFindData
{
    public readonly string CampaignId = campaignId;
    public readonly CampaignType CampaignType = campaignType;
    public readonly int PartIndex = partIndex;

    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => true;
}

/// <summary>Is only named while the shop is closed.</summary>
public sealed class WhereToFind_ElderShopLocation_Data : IWhereToFindData
{
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => false;
}

public sealed class WhereToFind_GuildBossCrateLocation_Data : IWhereToFindData
{
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedGuildBoss();
}

public sealed class WhereToFind_GuildBossGeneralRewardLocation_Data(ResourceCategory resourceCategory, ResourceType? resourceType) : IWhereToFindData
{
    public readonly ResourceCategory ResourceCategory = resourceCategory;
    public readonly ResourceType? ResourceType = resourceType;

    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedGuildBoss();
}

public sealed class WhereToFind_GuildBossLocation_Data : IWhereToFindData
{
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedGuildBoss();
}

public sealed class WhereToFind_GuildBossSeasonCrateLocation_Data : IWhereToFindData
{
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedGuildBoss();
}

public sealed class WhereToFind_GuildQuestsLocation_Data : IWhereToFindData
{
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedGuildQuests();
}

public sealed class WhereToFind_GuildScreen_Data : IWhereToFindData
{
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => true;
}

public sealed class WhereToFind_HeroDetailScreenOfSpecificHero_Data(string unitId) : IWhereToFindData
{
    public readonly string UnitId = unitId;

    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => true;
}

/// <summary>The collection of heroes.</summary>
public sealed class WhereToFind_HeroDetailScreenOverview_Data : IWhereToFindData
{
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => true;
}

public sealed class WhereToFind_HeroReleaseEventCrateLocation_Data : IWhereToFindData
{
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedHeroReleaseEvent();
}

public sealed class WhereToFind_HeroReleaseEventLeaderboardCrateLocation_Data : IWhereToFindData
{
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedHeroReleaseEvent();
}

public sealed class WhereToFind_HeroReleaseEventLocation_Data : IWhereToFindData
{
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedHeroReleaseEvent();
}

public sealed class WhereToFind_ItemBurning_Data : IWhereToFindData
{
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => true;
}

public sealed class WhereToFind_MachineOfWarEvent_Location_Data : IWhereToFindData
{
    /// <summary>It is nothing that has to do with machines, but lies among the rewards.</summary>
    public bool IsByTheWay { get; init; }

    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedMachinesOfWar();
}

/// <summary>A product of the shop.</summary>
public sealed class WhereToFind_OfferLocation_Data(string offerId, ShopProductWhereToFindResult shopProductWhereToFindResult) : IWhereToFindData
{
    public readonly string OfferId = offerId;
    public readonly ShopProductWhereToFindResult ShopProductWhereToFindResult = shopProductWhereToFindResult;

    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => true;
}

public sealed class WhereToFind_PvpGeneralRewardLocation_Data(ResourceCategory resourceCategory, ResourceType? resourceType) : IWhereToFindData
{
    public readonly ResourceCategory ResourceCategory = resourceCategory;
    public readonly ResourceType? ResourceType = resourceType;

    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedPvp();
}

public sealed class WhereToFind_PvpLocation_Data : IWhereToFindData
{
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedPvp();
}

public sealed class WhereToFind_PvpProgressChestLocation_Data(List<int> progressChestIndices) : IWhereToFindData
{
    public readonly List<int> ProgressChestIndices = progressChestIndices;

    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedPvp();
}

public sealed class WhereToFind_PvpSeasonChestLocation_Data(List<int> chestIndices) : IWhereToFindData
{
    public readonly List<int> ChestIndices = chestIndices;

    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedPvp();
}

public sealed class WhereToFind_ResourceCraftingLocation_Data(ResourceCategory resourceCategory, string resourceId) : IWhereToFindData
{
    public readonly ResourceCategory ResourceCategory = resourceCategory;
    public readonly string ResourceId = resourceId;

    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => true;
}

/// <summary>The rewards for many summons.</summary>
public sealed class WhereToFind_SummoningPortalProgressLocation(ResourceCategory resourceCategory) : IWhereToFindData
{
    public readonly ResourceCategory ResourceCategory = resourceCategory;

    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => true;
}

public sealed class WhereToFind_SyncPvpAllChestsLocation_Data : IWhereToFindData
{
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedSyncPvp();
}

public sealed class WhereToFind_SyncPvpLocation_Data : IWhereToFindData
{
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedSyncPvp();
}

public sealed class WhereToFind_SyncPvpProgressChestLocation_Data : IWhereToFindData
{
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedSyncPvp();
}

public sealed class WhereToFind_SyncPvpSeasonChestLocation_Data : IWhereToFindData
{
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedSyncPvp();
}

/// <param name="hasChests">Some that are still closed hold it.</param>
public sealed class WhereToFind_TreasureBeachGeneralRewardLocation_Data(ResourceCategory resourceCategory, ResourceType? resourceType, bool hasChests) : IWhereToFindData
{
    public readonly bool HasChests = hasChests;
    public readonly ResourceCategory ResourceCategory = resourceCategory;
    public readonly ResourceType? ResourceType = resourceType;

    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => HasChests && featureUnlocker.HasUnlockedTreasureBeach();
}

public sealed class WhereToFind_TreasureBeachLocation_Data(int trackIndex) : IWhereToFindData
{
    public readonly int TrackIndex = trackIndex;

    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedTreasureBeach();
}

public sealed class WhereToFind_WavesLocation_Data(
    int trackIndex, WhereToFindWavesLocationType locationType, ResourceCategory? resourceCategory, string? heroId, string? grandAllianceId) : IWhereToFindData
{
    public readonly int TrackIndex = trackIndex;
    public readonly WhereToFindWavesLocationType LocationType = locationType;
    public readonly ResourceCategory? ResourceCategory = resourceCategory;
    public readonly string? HeroId = heroId;
    public readonly string? GrandAllianceId = grandAllianceId;

    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedWaves();
}

public sealed class WhereToFind_WavesProgressChestReward_Data : IWhereToFindData
{
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedWaves();
}

/// <param name="source">Why it was chosen.</param>
public sealed class WhereToFind_CampaignBattleLocation_Data(CampaignBattleRewardLocation location, WhereToFindDataSource_Campaigns source) : IWhereToFindData
{
    public readonly CampaignBattleRewardLocation Location = location;
    public readonly WhereToFindDataSource_Campaigns Source = source;

    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => IsLocationReached() && HasAttempts();
    public bool IsLocationReached() => Location.IsReached;
    public bool HasAttempts() => Location.HasAttempts;
}

/// <summary>A place that only its texts describe.</summary>
public sealed class WhereToFind_GenericLocation_Data : IWhereToFindData
{
    public LocalizationData? TitleText;
    public LocalizationData? DescriptionText;
    public LocalizationData? ButtonLockedText;
    public string? OnGoToLink;
    public string? IconId;
    /// <summary>None for a place that is always open.</summary>
    public Func<IFeatureUnlocker, bool>? IsUnlockedCallback;

    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => IsUnlockedCallback?.Invoke(featureUnlocker) ?? true;
}

public sealed class WhereToFind_QuestLocation_Data(WhereToFindQuestLocation whereToFindQuestLocation) : IWhereToFindData
{
    public readonly WhereToFindQuestLocation WhereToFindQuestLocation = whereToFindQuestLocation;
    /// <summary>None when no single quest is meant.</summary>
    public IQuestModel? QuestModel;

    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedQuests();
}

// Events

public sealed class WhereToFind_LegendaryEventLocation_Data(ILegendaryEventProgression legendaryEventProgression, int trackIndex) : IWhereToFindData
{
    public readonly int TrackIndex = trackIndex;

    public ILegendaryEventProgression LegendaryEventProgression { get; set; } = legendaryEventProgression;
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedLegendaryEvent();
}

/// <summary>The event of a hero, which may be yet to come.</summary>
public sealed class WhereToFind_LegendaryEventOfSpecificUnitLocation_Data(
    ILegendaryEventProgression legendaryEventProgression, string eventHeroId, string? eventFactionId) : IWhereToFindData
{
    public readonly string EventHeroId = eventHeroId;
    public readonly string? EventFactionId = eventFactionId;

    /// <summary>No points bring it, only the chests that the event sells.</summary>
    public bool IsInChests { get; init; }

    public ILegendaryEventProgression LegendaryEventProgression { get; set; } = legendaryEventProgression;
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedLegendaryEvent();
}

public sealed class WhereToFind_LinearHeroEventLocation_Data(
    ILinearHeroEventProgression linearHeroEventProgression, int? encounterIndex, Rarity? rarity, LinearHeroEventLocationViewType viewType) : IWhereToFindData
{
    public readonly int? EncounterIndex = encounterIndex;
    public readonly Rarity? Rarity = rarity;
    public readonly LinearHeroEventLocationViewType ViewType = viewType;

    public ILinearHeroEventProgression LinearHeroEventProgression { get; } = linearHeroEventProgression;
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedLinearHeroEvent();
}

public sealed record WhereToFind_CampaignEventCrate(TimeSpan TimeLeft) : IWhereToFindData
{
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedCampaignEvent();
}

public sealed record WhereToFind_CampaignEventLocation(TimeSpan TimeLeft, CampaignEventBattleData BattleData, bool Enabled) : IWhereToFindData
{
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedCampaignEvent() && Enabled;
}

public sealed record WhereToFind_HomeScreenEventLocation(
    ResourceCategory ResourceCategory, string RewardId, LiveEventState LiveEventState, TimeSpan TimeLeft, HomeScreenEventConfig Config) : IWhereToFindData
{
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedHomeScreenEvents(Config.UnlockRequirements);
}

/// <param name="UnmetDropRequirements">What keeps the reward from the player; none when nothing does.</param>
public sealed record WhereToFind_SummoningPortalEventLocation(
    ResourceCategory ResourceCategory, string RewardId, RewardDropRequirements? UnmetDropRequirements, LiveEventState LiveEventState, TimeSpan TimeRemaining,
    SummoningPortalEventConfigModel? ConfigModel, int Priority) : IWhereToFindData
{
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => UnmetDropRequirements == null;
}

/// <param name="unmetDropRequirements">What keeps the reward from the player; none when nothing does.</param>
public sealed class WhereToFind_SummoningPortalLocation(ResourceCategory resourceCategory, RewardDropRequirements? unmetDropRequirements) : IWhereToFindData
{
    public readonly ResourceCategory ResourceCategory = resourceCategory;
    public readonly RewardDropRequirements? UnmetDropRequirements = unmetDropRequirements;

    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => UnmetDropRequirements == null;
}
