/*
 * Defines the fixed sets of kinds, states and scopes that the live event data is described with.
 * The value 0 matters in each enum, because a field that was not set has it; in most places that
 * is the neutral member, but not everywhere.
 */
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

[JsonConverter(typeof(DefaultEnumJsonParser), LiveEventModuleType.Unknown)]
public enum LiveEventModuleType
{
    /// <summary>
    /// Has to stay 0: the converter for modules uses the enum's default when it can't read a kind,
    /// and the factory answers it with UnknownEventModuleData.
    /// </summary>
    Unknown = 0,
    OfferProduct = 1,
    BattleEndReward = 2,
    HeroReleaseEvent = 3,
    LinearHeroEvent = 4,
    SyncPvpEvent = 5,
    ProgressRewardsEventModule = 6,
    StaminaEventModule = 7,
    BattlePassEventModule = 8,
    QuestState = 9,
    LegendaryHeroEvent = 10,
    ShopEvent = 11,
    SeasonalEvent = 12,
    WelcomeBack = 13,
    GuildWarEvent = 14,
    GuildWarPrep = 15,
    MowEvent = 16,
    UnitsState = 17,
    /// <summary>
    /// Has no class in LiveEventComponentHelper, so its modules are created as unknown ones.
    /// </summary>
    LinearBattleCollection = 18,
    RewardModifier = 19,
    Survival = 20,
    SummoningPortalEvent = 21,
    GameModifier = 22,
    Tracker = 23,
    HomeScreenEvent = 24,
    CampaignEvent = 25,
    LoyaltyProgram = 26,
}

/// <summary>
/// LiveEventProgressionData.GetState works these out from the clock: Teaser before the start,
/// Active within the time slot, Grace from then until visibleUntil, and Inactive afterwards.
/// Without a visibleUntil there is no Grace.
/// </summary>
public enum LiveEventState { Inactive = 0, Teaser = 1, Active = 2, Grace = 3 }

/// <summary>
/// Numbered independently of LiveEventModuleType, so the two can be matched by meaning only and not
/// by number.
/// </summary>
public enum LiveEventConfigDataType
{
    /// <summary>
    /// Stays 0 for the same reason as in the module kinds: an unreadable eventType becomes the
    /// default.
    /// </summary>
    Unknown = 0,
    Offer = 1,
    BattleEndReward = 2,
    HeroReleaseEvent = 3,
    LinearHeroEvent = 4,
    SyncPvpEvent = 5,
    BattlePass = 6,
    LegendaryHeroEvent = 7,
    MowEvent = 8,
}

public enum SyncPvpMatchType { None = 0, Ranked = 1, Unranked = 2, Redemption = 3 }

[JsonConverter(typeof(DefaultEnumJsonParser), WarZoneBuffScope.None)]
public enum WarZoneBuffScope { None = 0, Local = 1, Regional = 2, Global = 3 }

public enum WarZoneTierType { Trooper = 0, Veteran = 1, Elite = 2, Hero = 3 }

[JsonConverter(typeof(DefaultEnumJsonParser), TrackerType.unknown)]
public enum TrackerType { unknown = 0, killUnits = 1, raidBattles = 2 }

[JsonConverter(typeof(DefaultEnumJsonParser), TrackerScope.personal)]
public enum TrackerScope { personal = 0, guild = 1, global = 2 }

[JsonConverter(typeof(DefaultEnumJsonParser), ModifierType.unknown)]
public enum ModifierType { unknown = 0, unitXp = 1, battleEnvironmentAbility = 2, borrowedUnit = 3 }

public enum SurvivalWaveTrackingDataActionType { AutoSpawn = 0, ManualSpawn = 1, Defeated = 2 }

public enum SurvivalHeroTrackingDataActionType { Deployed = 0, Defeated = 1 }

public enum QuestTimeUnit { daily = 0, weekly = 1, seasonal = 2 }

/// <summary>
/// None is not 0 here, so a policy that was never set means GrantTokens.
/// </summary>
public enum StaminaGrantPolicy { GrantTokens = 0, None = 1 }

/// <summary>
/// The @ only lets a C# keyword serve as a name; the member is called "default" in text.
/// </summary>
[JsonConverter(typeof(DefaultEnumJsonParser), BattlePassTheme.@default)]
public enum BattlePassTheme { @default = 0, season6 = 1, halloween23 = 2 }

[JsonConverter(typeof(DefaultEnumJsonParser), BattlePassType.REGULAR)]
public enum BattlePassType { REGULAR = 0, FIRST = 1, STARTER = 2 }

public enum LegendaryEventStatus { Locked = 0, Open = 1, Completed = 2 }

public enum BattleOutcome { Win = 0, Fail = 1, Retreat = 2 }

public enum LinearHeroEventStatus { Locked = 0, Open = 1, Completed = 2 }

/// <summary>
/// Unknown is the last member and not 0, unlike in the other enums that have one. A field left
/// unset therefore reads as NoDamageTakenByAnyHero.
/// </summary>
[JsonConverter(typeof(DefaultEnumJsonParser), BattleObjectiveType.Unknown)]
public enum BattleObjectiveType
{
    NoDamageTakenByAnyHero = 0,
    Class = 1,
    Affinity = 2,
    Trait = 3,
    Faction = 4,
    NotTrait = 5,
    DamageType = 6,
    NotDamageType = 7,
    MinHits = 8,
    MaxHits = 9,
    HasRangedAttack = 10,
    HasNoRangedAttack = 11,
    UseNoSummons = 12,
    DoNoHealOrRepair = 13,
    Acing = 14,
    NotFaction = 15,
    Unknown = 16,
}
