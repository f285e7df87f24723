using KalnBattle;
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

// Members that start as null! are set by every valid document.

public class UnitsConfigDto
{
    public Dictionary<string, LineupUnitConfigDto> lineup = null!;
    public Dictionary<string, SummonUnitConfigDto> summons = null!;
    public Dictionary<string, NpcUnitConfigDto> npc = null!;
    public List<List<string>>? linkedNpcs;
    public List<string>? sorting;
    /// <summary>The total experience for each level after the first.</summary>
    public List<int> xpLevels = null!;
    public UpgradeSlots upgradeSlots = null!;
    /// <summary>The costs for each ability level, by resource.</summary>
    public List<Dictionary<string, int>> abilityUpgradeCosts = null!;
    public List<Dictionary<string, int>> abilityUpgradeCostsMoW = null!;
    public Dictionary<string, AbilityPowerModifierDto> abilityPowerModifiers = null!;
    public Dictionary<string, int> traitPowerModifiers = null!;
    public Dictionary<string, int> damageProfileModifiers = null!;
    public UnitAbilityPowerCurveConfigDto abilityPowerCurve = null!;
    public Dictionary<string, AbilityConfigDto> abilities = null!;
    /// <summary>The looks of effects; null in older configurations.</summary>
    public Dictionary<string, EffectLookDto>? effects;
    /// <summary>The looks of traits, unless an ability of the same name has one; null in older configurations.</summary>
    public Dictionary<string, LookDto>? traits;
    /// <summary>A hero's steps by progression index.</summary>
    public List<HeroProgressionStepDto> heroProgressionSteps = null!;
    public List<HeroProgressionStepDto> heroProgressionStepsMoW = null!;
    /// <summary>Units with steps of their own, in place of the shared ones.</summary>
    public Dictionary<string, List<HeroProgressionStepDto>> heroProgressionStepsPerUnit = [];
    /// <summary>What the player gets for a further copy of a hero whom he owns, by resource.</summary>
    [JsonConverter(typeof(EnumKeysJsonConverter<UnitRarity, Dictionary<string, int>>), UnitRarity.Common)]
    public Dictionary<UnitRarity, Dictionary<string, int>> heroConversion = null!;
    [JsonConverter(typeof(EnumKeysJsonConverter<UnitRarity, Dictionary<string, int>>), UnitRarity.Common)]
    public Dictionary<UnitRarity, Dictionary<string, int>> heroConversionMoW = null!;
    public DamageProfilesDto damageProfiles = null!;
    public FactionsDto factions = null!;
    public ElderShopDto elderShop = null!;
}

/// <summary>A unit that heroes or enemies summon in battle.</summary>
public class SummonUnitConfigDto : BaseUnitConfigDto;

/// <summary>An enemy, led by the computer.</summary>
public class NpcUnitConfigDto : TieredUnitConfigDto;

/// <summary>The fields that all kinds of units share.</summary>
public class BaseUnitConfigDto
{
    /// <summary>The id of the unit whose look this one has.</summary>
    public string? visualId;
    public UnitLookDto? look;
    /// <summary>The id under which quests count the unit.</summary>
    public string? questUnitId;
    public UnitAffinity? Affinity;
    public string FactionId = null!;
    public string GrandAllianceId = null!;
    public UnitClass Class;
    public DamageType DamageType;
    public DamageType ArmorType;
    public int Range;
    public int Movement;
    public int nrOfMembers = 1;
    /// <summary>A factor for the unit's power, in percent.</summary>
    public int powerMultiplier = 100;
    public List<UnitTrait> traits = null!;
    public List<WeaponConfigDto> weapons = null!;
    public UnitEventMetadata? eventMetadata;
    /// <summary>The first is the primary ability.</summary>
    public List<string>? activeAbilities;
    public List<string>? passiveAbilities;

    [JsonIgnore] public string? MainActiveAbility => activeAbilities?.FirstOrDefault();
    [JsonIgnore] public string? MainPassiveAbility => passiveAbilities?.FirstOrDefault();
    [JsonIgnore] public string? PrimaryAbility => MainActiveAbility;
    [JsonIgnore] public string? SecondaryAbility => activeAbilities?.Count > 1 ? activeAbilities[1] : MainPassiveAbility;

    public string? GetAbility(bool isPrimary) => isPrimary ? PrimaryAbility : SecondaryAbility;
    public UnitAffinity GetAffinity() => Affinity ?? UnitAffinity.None;
}

/// <summary>A hero or machine of war that the player can own.</summary>
public class LineupUnitConfigDto : BaseUnitConfigDto
{
    public UnitStatConfigDto stats = null!;
    /// <summary>The upgrades of each rank, one for each slot.</summary>
    public List<List<string>> upgrades = null!;
    public List<List<int>> upgradesStatIncrease = null!;
    public List<ItemType> itemSlots = null!;
    public List<QuestName>? unlockQuestIds;
    public string? releaseStatus;
    public UnitEligibilityRequirements? eligibilityRequirements;
}

/// <summary>A unit whose values depend on its level alone.</summary>
public class TieredUnitConfigDto : BaseUnitConfigDto
{
    public UnitRarity? BaseRarity;
    /// <summary>The statistics, one entry for each level.</summary>
    public List<TieredUnitStatConfigDto> stats = null!;
    public List<List<string>>? loot;
}

public class UnitStatConfigDto
{
    public int Health;
    public int Damage;
    public int Armor;
    public int FixedArmor;
    public int CritChance;
    public int CritDamage;
    public int BlockChance;
    public int BlockDamage;
    public int ProgressionIndex;

    public override string ToString() =>
        $"[Health: {Health}, Damage: {Damage}, Armor: {Armor}, FixedArmor: {FixedArmor}, CritChance: {CritChance}, CritDamage: {CritDamage}, " +
        $"BlockChance: {BlockChance}, BlockDamage: {BlockDamage}, ProgressionIndex: {ProgressionIndex}]";
}

public class TieredUnitStatConfigDto : UnitStatConfigDto
{
    public int Rank;
    public int StarLevel;
    public Level AbilityLevel;
    public UnitRarity? BaseRarity;
}

public class WeaponConfigDto
{
    public int hits;
    public DamageProfileType DamageProfile;
    public int? Range;
}

public class UnitEventMetadata
{
    public UnitEventMetadataLegendaryEvent? leg;
}

public class UnitEventMetadataLegendaryEvent
{
    public long finalEventEndDate;
}

/// <summary>Conditions under which a drop table may give a hero.</summary>
public class UnitEligibilityRequirements
{
    public UnitEligibilityRequirementsCampaign? campaign;
    public long? timestampIfHeroUnlocked;
    public long? timestampIfHeroNotUnlocked;
    public bool canDropIfHeroUnlocked;
    public bool canDropIfHeroNotUnlocked;
}

public class UnitEligibilityRequirementsCampaign
{
    public string? campaignId;
    public CampaignType campaignType;
    public int level;
}

/// <summary>One step in a hero's rise through stars and rarities.</summary>
public class HeroProgressionStepDto
{
    public int stars;
    public UnitRarity rarity;
    public Level maxXpLevel;
    public int maxRank;
    public int abilityPowerMultiplier;
    public int AbilityStatMultiplierPct;
    public int UnitStatMultiplierPct;
    public Level maxAbilityLevel;
    public Dictionary<string, int>? costs;
    public Dictionary<string, int>? ascensionCosts;
}

public class AbilityConfigDto
{
    public LookDto? look;
    /// <summary>The values of each variable, one for each level.</summary>
    public Dictionary<string, List<string>>? variables;
    public Dictionary<string, string>? constants;
    public AttackRangeType? attackRangeType;
    /// <summary>The names of variables that grow with the hero's rarity.</summary>
    public List<string>? variablesAffectedByRarityBonus;
    public List<List<string>>? upgrades;
}

public class AbilityPowerModifierDto
{
    public int baseMultiplier;
}

public class UnitAbilityPowerCurveConfigDto
{
    public List<int> active = null!;
    public List<int> passive = null!;
}

public class UpgradeSlots
{
    public List<List<Level>> xpLevelRequirements = null!;
}

public class DamageProfileDto
{
    public int PiercingRatio;
    public List<DamageTrait>? Traits;
}

[JsonConverter(typeof(EnumKeysJsonConverter<DamageProfileType, DamageProfileDto>), DamageProfileType.None)]
public class DamageProfilesDto : Dictionary<DamageProfileType, DamageProfileDto>;

public class FactionDto
{
    public List<UnitTrait>? traits;
    public long unlockTimestamp;
}

/// <summary>The factions by their ids.</summary>
public class FactionsDto : Dictionary<string, FactionDto>;

public class ElderShopDto
{
    public int shardsToElderShopCurrencyConversionRate;
    public int unitProgressionIndexNeeded;
    public string? tutorialId1;
    public string? tutorialId2;
}
