/*
 * Describes the places where a player can get a reward or get on with a quest, each as a small
 * object with the data that sets it apart. WhereToFindData wraps such an object, reads its
 * Priority once on construction and passes IsUnlocked on to it. Many places ask the given
 * IFeatureUnlocker on each call, so the same object can change its answer when the player opens a
 * feature; others answer from their own data or with a constant. Only
 * WhereToFind_SummoningPortalEventLocation sets a priority, the others keep the interface's
 * default of 0.
 */
using KalnBattle;

namespace KalnMeta;

// One class for each kind of place. Screens tell the places apart by their classes.

public sealed class WhereToFind_BattlePassRewardLocation_Data(
    bool isPremiumReward, bool isExtraPremiumReward, string rewardId, ResourceCategory? resourceCategory) : IWhereToFindData
{
    public readonly bool IsPremiumReward = isPremiumReward;
    public readonly bool IsExtraPremiumReward = isExtraPremiumReward;
    public readonly string RewardId = rewardId;
    public readonly ResourceCategory? ResourceCategory = resourceCategory;

    /// <summary>
    /// Neither premium flag enters the answer: a premium reward counts as unlocked as soon as the
    /// battle pass is, so the flags must be read separately.
    /// </summary>
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedBattlePass();
}

/// <summary>The star chests of a part of a campaign.</summary>
public sealed class WhereToFind_CampaignChestLocation_Data(string campaignId, CampaignType campaignType, int partIndex) : IWhereToFindData
{
    public readonly string CampaignId = campaignId;
    public readonly CampaignType CampaignType = campaignType;
    public readonly int PartIndex = partIndex;

    /// <summary>
    /// The part is not checked, so code that needs to know whether the player has got as far as
    /// PartIndex must find out elsewhere.
    /// </summary>
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => true;
}

/// <summary>The elder shop. This place is only added while the player has not unlocked the shop.</summary>
public sealed class WhereToFind_ElderShopLocation_Data : IWhereToFindData
{
    /// <summary>
    /// A constant is enough because the place exists only while the shop is locked. Adding it for a
    /// player who has the shop would still show it as locked.
    /// </summary>
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => false;
}

/// <summary>
/// Holds no data, since its class alone identifies the place. It shares its condition with the
/// other guild boss places, so they open together.
/// </summary>
public sealed class WhereToFind_GuildBossCrateLocation_Data : IWhereToFindData
{
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedGuildBoss();
}

public sealed class WhereToFind_GuildBossGeneralRewardLocation_Data(ResourceCategory resourceCategory, ResourceType? resourceType) : IWhereToFindData
{
    public readonly ResourceCategory ResourceCategory = resourceCategory;
    /// <summary>
    /// May be null, so a reader must cope with a reward that is known by its category only.
    /// </summary>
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
    /// <summary>
    /// Guild quests have a check of their own, separate from the one for the guild boss.
    /// </summary>
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedGuildQuests();
}

public sealed class WhereToFind_GuildScreen_Data : IWhereToFindData
{
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => true;
}

public sealed class WhereToFind_HeroDetailScreenOfSpecificHero_Data(string unitId) : IWhereToFindData
{
    /// <summary>
    /// Stored as given; nothing here checks that the hero exists or that the player owns it.
    /// </summary>
    public readonly string UnitId = unitId;

    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => true;
}

/// <summary>The overview of all heroes.</summary>
public sealed class WhereToFind_HeroDetailScreenOverview_Data : IWhereToFindData
{
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => true;
}

public sealed class WhereToFind_HeroReleaseEventCrateLocation_Data : IWhereToFindData
{
    /// <summary>
    /// The crate, the leaderboard crate and the event itself all use this condition, so a change to
    /// one of them usually concerns all three.
    /// </summary>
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
    /// <summary>Whether the reward has nothing to do with machines of war, but is among the event's rewards.</summary>
    public bool IsByTheWay { get; init; }

    /// <summary>
    /// IsByTheWay has no influence here. It is false unless the object initializer sets it, and
    /// cannot be changed afterwards.
    /// </summary>
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedMachinesOfWar();
}

/// <summary>A product of the shop that gives the reward.</summary>
public sealed class WhereToFind_OfferLocation_Data(string offerId, ShopProductWhereToFindResult shopProductWhereToFindResult) : IWhereToFindData
{
    public readonly string OfferId = offerId;
    /// <summary>
    /// Brings the product, its position in the shop and the probability along, so that they need
    /// not be searched for again.
    /// </summary>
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
    /// <summary>
    /// The list is kept by reference, not copied. A caller that changes it later, or releases it to
    /// a pool, changes this place too.
    /// </summary>
    public readonly List<int> ProgressChestIndices = progressChestIndices;

    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedPvp();
}

public sealed class WhereToFind_PvpSeasonChestLocation_Data(List<int> chestIndices) : IWhereToFindData
{
    /// <summary>
    /// The caller's own list, as with the progress chests, so it must stay untouched while the
    /// place is in use.
    /// </summary>
    public readonly List<int> ChestIndices = chestIndices;

    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedPvp();
}

public sealed class WhereToFind_ResourceCraftingLocation_Data(ResourceCategory resourceCategory, string resourceId) : IWhereToFindData
{
    public readonly ResourceCategory ResourceCategory = resourceCategory;
    public readonly string ResourceId = resourceId;

    /// <summary>
    /// Answers for the place only; whether the player has the materials for crafting is not
    /// considered.
    /// </summary>
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => true;
}

/// <summary>The progress rewards that the player gets for a number of summons.</summary>
public sealed class WhereToFind_SummoningPortalProgressLocation(ResourceCategory resourceCategory) : IWhereToFindData
{
    public readonly ResourceCategory ResourceCategory = resourceCategory;

    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => true;
}

public sealed class WhereToFind_SyncPvpAllChestsLocation_Data : IWhereToFindData
{
    /// <summary>
    /// Uses HasUnlockedSyncPvp, not the HasUnlockedPvp of the other Pvp places; the two must not be
    /// swapped.
    /// </summary>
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

/// <param name="hasChests">Whether chests that the player has not opened yet hold the reward.</param>
public sealed class WhereToFind_TreasureBeachGeneralRewardLocation_Data(ResourceCategory resourceCategory, ResourceType? resourceType, bool hasChests) : IWhereToFindData
{
    /// <summary>
    /// Fixed on construction. When the player opens the last chest with the reward, an existing
    /// object keeps its old value until the place is built anew.
    /// </summary>
    public readonly bool HasChests = hasChests;
    public readonly ResourceCategory ResourceCategory = resourceCategory;
    public readonly ResourceType? ResourceType = resourceType;

    /// <summary>
    /// Both conditions must hold: with the feature unlocked but HasChests false, the place counts
    /// as locked. The other treasure beach place asks for the feature alone.
    /// </summary>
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
    /// <summary>
    /// Tells the variants of this place apart, since they share one class. It does not affect
    /// IsUnlocked.
    /// </summary>
    public readonly WhereToFindWavesLocationType LocationType = locationType;
    public readonly ResourceCategory? ResourceCategory = resourceCategory;
    /// <summary>
    /// May be null, as may GrandAllianceId and ResourceCategory, and nothing here ties them to
    /// LocationType; a reader must check each before use.
    /// </summary>
    public readonly string? HeroId = heroId;
    public readonly string? GrandAllianceId = grandAllianceId;

    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedWaves();
}

public sealed class WhereToFind_WavesProgressChestReward_Data : IWhereToFindData
{
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedWaves();
}

/// <param name="source">Why the battle was chosen. The texts on the screen depend on it.</param>
public sealed class WhereToFind_CampaignBattleLocation_Data(CampaignBattleRewardLocation location, WhereToFindDataSource_Campaigns source) : IWhereToFindData
{
    /// <summary>
    /// Refers to the same object that the finder returned. Its fields can be written, so a later
    /// change of IsReached or HasAttempts shows in the next call of IsUnlocked.
    /// </summary>
    public readonly CampaignBattleRewardLocation Location = location;
    public readonly WhereToFindDataSource_Campaigns Source = source;

    /// <summary>
    /// Decided by the battle alone, without the unlocker. A battle that is reached but has no
    /// attempts left gives true and false, so it counts as locked; the two methods below let a
    /// caller tell which condition failed.
    /// </summary>
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => IsLocationReached() && HasAttempts();
    public bool IsLocationReached() => Location.IsReached;
    public bool HasAttempts() => Location.HasAttempts;
}

/// <summary>A place that has no class of its own, but brings its texts, icon and link.</summary>
public sealed class WhereToFind_GenericLocation_Data : IWhereToFindData
{
    /// <summary>
    /// The fields are filled in after construction and may each stay null, so a reader has to
    /// handle missing texts, link or icon.
    /// </summary>
    public LocalizationData? TitleText;
    public LocalizationData? DescriptionText;
    public LocalizationData? ButtonLockedText;
    public string? OnGoToLink;
    public string? IconId;
    /// <summary>Null for a place that is always unlocked.</summary>
    public Func<IFeatureUnlocker, bool>? IsUnlockedCallback;

    /// <summary>
    /// A missing callback makes the left side null, which ?? turns into true. A callback that
    /// returns false stays false, because ?? replaces only null.
    /// </summary>
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => IsUnlockedCallback?.Invoke(featureUnlocker) ?? true;
}

public sealed class WhereToFind_QuestLocation_Data(WhereToFindQuestLocation whereToFindQuestLocation) : IWhereToFindData
{
    public readonly WhereToFindQuestLocation WhereToFindQuestLocation = whereToFindQuestLocation;
    /// <summary>The quest that gives the reward; null when no single quest is meant.</summary>
    public IQuestModel? QuestModel;

    /// <summary>
    /// One condition for every WhereToFindQuestLocation: DailyLoginBonus and MissionCrate also
    /// count as locked until quests are unlocked.
    /// </summary>
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedQuests();
}

// Live events

public sealed class WhereToFind_LegendaryEventLocation_Data(ILegendaryEventProgression legendaryEventProgression, int trackIndex) : IWhereToFindData
{
    public readonly int TrackIndex = trackIndex;

    public ILegendaryEventProgression LegendaryEventProgression { get; set; } = legendaryEventProgression;
    /// <summary>
    /// Asks for the feature, not for the state of the event. Whether the event is running has to be
    /// taken from LegendaryEventProgression.
    /// </summary>
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedLegendaryEvent();
}

/// <summary>The legendary event in which the hero can be won; the event may not have started yet.</summary>
public sealed class WhereToFind_LegendaryEventOfSpecificUnitLocation_Data(
    ILegendaryEventProgression legendaryEventProgression, string eventHeroId, string? eventFactionId) : IWhereToFindData
{
    public readonly string EventHeroId = eventHeroId;
    /// <summary>
    /// Null when no faction is given, whereas the hero's id is required.
    /// </summary>
    public readonly string? EventFactionId = eventFactionId;

    /// <summary>Whether only the chests that the event sells give the reward, not the event's points.</summary>
    public bool IsInChests { get; init; }

    public ILegendaryEventProgression LegendaryEventProgression { get; set; } = legendaryEventProgression;
    /// <summary>
    /// Since the event may lie in the future, true does not mean that the player can enter it now.
    /// </summary>
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedLegendaryEvent();
}

public sealed class WhereToFind_LinearHeroEventLocation_Data(
    ILinearHeroEventProgression linearHeroEventProgression, int? encounterIndex, Rarity? rarity, LinearHeroEventLocationViewType viewType) : IWhereToFindData
{
    /// <summary>
    /// Null when no particular encounter is meant. As 0 can be a real index, test for null and not
    /// for 0.
    /// </summary>
    public readonly int? EncounterIndex = encounterIndex;
    public readonly Rarity? Rarity = rarity;
    public readonly LinearHeroEventLocationViewType ViewType = viewType;

    public ILinearHeroEventProgression LinearHeroEventProgression { get; } = linearHeroEventProgression;
    /// <summary>
    /// The same answer for all view types; encounter and rarity are not looked at.
    /// </summary>
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedLinearHeroEvent();
}

/// <summary>
/// As a record, it is compared by value: two crates with the same TimeLeft are equal, while the
/// classes above are compared by reference. TimeLeft is the value from construction and does not
/// count down.
/// </summary>
public sealed record WhereToFind_CampaignEventCrate(TimeSpan TimeLeft) : IWhereToFindData
{
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedCampaignEvent();
}

public sealed record WhereToFind_CampaignEventLocation(TimeSpan TimeLeft, CampaignEventBattleData BattleData, bool Enabled) : IWhereToFindData
{
    /// <summary>
    /// Enabled can only narrow the answer: it locks a battle of an unlocked event, but true does
    /// not open a battle while the feature is locked.
    /// </summary>
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedCampaignEvent() && Enabled;
}

public sealed record WhereToFind_HomeScreenEventLocation(
    ResourceCategory ResourceCategory, string RewardId, LiveEventState LiveEventState, TimeSpan TimeLeft, HomeScreenEventConfig Config) : IWhereToFindData
{
    /// <summary>
    /// The requirements come from the event's own configuration, so two events can differ in their
    /// answer for the same player. LiveEventState and TimeLeft are not considered, and Config must
    /// not be null.
    /// </summary>
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => featureUnlocker.HasUnlockedHomeScreenEvents(Config.UnlockRequirements);
}

/// <param name="UnmetDropRequirements">The requirements that the player does not meet yet; null when the player can get the reward.</param>
public sealed record WhereToFind_SummoningPortalEventLocation(
    ResourceCategory ResourceCategory, string RewardId, RewardDropRequirements? UnmetDropRequirements, LiveEventState LiveEventState, TimeSpan TimeRemaining,
    SummoningPortalEventConfigModel? ConfigModel, int Priority) : IWhereToFindData
{
    /// <summary>
    /// The requirements were compared with the player's progress before construction, so the place
    /// must be built anew once the player meets them. The Priority parameter becomes the property
    /// that implements IWhereToFindData.Priority; a value above 0 moves the event to the front.
    /// </summary>
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => UnmetDropRequirements == null;
}

/// <param name="unmetDropRequirements">The requirements that the player does not meet yet; null when the player can get the reward.</param>
public sealed class WhereToFind_SummoningPortalLocation(ResourceCategory resourceCategory, RewardDropRequirements? unmetDropRequirements) : IWhereToFindData
{
    public readonly ResourceCategory ResourceCategory = resourceCategory;
    public readonly RewardDropRequirements? UnmetDropRequirements = unmetDropRequirements;

    /// <summary>
    /// Same rule as for the portal's events: null means unlocked, and the unlocker is not asked.
    /// Passing an empty requirements object instead of null would lock the place.
    /// </summary>
    public bool IsUnlocked(IFeatureUnlocker featureUnlocker) => UnmetDropRequirements == null;
}
