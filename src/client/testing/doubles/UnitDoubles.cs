/*
 * Answers what pages ask about heroes and the roster with values that a scene sets beforehand, so
 * no progression rules have to run. TestUnitModel carries the values of one unit, while
 * TestUnitProgression holds lists of units and answers by unit id through delegates. Fields and
 * delegates are read at the moment of the call, so a scene may change them later. The lists, the
 * id lists and the per-id delegates do not update each other: a scene that unlocks a unit sets
 * each one its pages read. Upgrading, equipping or evolving runs a delegate and by itself changes
 * no stored value.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;
using MetaAbility = KalnMeta.UnitAbility;

namespace KalnClient;

/// <summary>A hero, with all values that pages show.</summary>
public class TestUnitModel : TestDouble<IUnitModel>
{
    private const int ShardsToJoin = 200;

    public Func<bool, Level>? _GetXpLevelToUpgradeAbility;
    public Func<bool, (List<ResourceAmount>, List<string>)>? _AbilityUpgradeCosts;
    /// <summary>
    /// These start at 0. BaseTest.GetUnit fills just _Index and _CurrentProgressionLevel, so a
    /// scene that shows power, rank or stars sets those itself.
    /// </summary>
    public int _Index, _Power, _Rank, _CurrentStarLevel, _CurrentProgressionLevel, _NextProgressionLevel;
    public UnitStats _Stats, _NextStarLevelStats;
    public Func<UnitXp>? _GetXp;
    public bool _IsMaxRank, _IsPendingPromotion, _IsPendingEvolve, _HasTrinketSlotUnlocked;
    public List<UnitUpgrade> _Upgrades = [];
    public List<UnitItem> _Items = [];
    public Func<ItemSlot, UnitItem?>? _Item;
    public Func<int, int> _GetUpgradeStat = _ => 5;
    public MetaAbility _ActiveAbility, _PassiveAbility;
    public StatefulAbilityConfiguration? _ActiveAbilityConfig, _PassiveAbilityConfig, _TraitAbilityConfig;
    public UnitRarity? _GetRarity;
    public Func<int, OperationRequirements>? _CanUpgradeBeApplied;
    /// <summary>
    /// The primary ability is ready and the secondary one blocked, so a page meets both states
    /// without further setup.
    /// </summary>
    public Func<bool, OperationRequirements> _CanAbilityBeUpgraded = isPrimary => isPrimary ? OperationRequirements.Ready : OperationRequirements.MissingDependencies;
    /// <summary>
    /// BaseTest.GetUnit raises this to Ready for units of the lineup; enemies and unknown units
    /// stay Invalid.
    /// </summary>
    public OperationRequirements _CanXpBookBeConsumed = OperationRequirements.Invalid;
    public Func<bool> _IsPendingUnlock = () => false;
    public Func<ItemSlot, ItemType> _GetEligibleItemCategory = _ => ItemType.I_Crit;
    public Func<string, StatefulAbilityConfiguration?>? _GetAbilityConfig;
    public UnitProperties _Properties = new() { FactionId = "", Affinity = UnitAffinity.Green, Class = UnitClass.WAR, Traits = [] };
    public UnitLockedType _LockedType = UnitLockedType.Unlocked;
    public Func<bool>? _IsMachineOfWar, _IsParagoth;

    public static TestUnitModel CreateSpecificUnit(string unitId) => New<TestUnitModel>(it => it.Id = unitId);

    public string Id { get; set; } = "";
    /// <summary>
    /// Built from Id on each read, like the two ids below, so a later change of Id shows up in all
    /// of them. The unit never counts as borrowed.
    /// </summary>
    public UnitConfigId UnitId => new(Id, isBorrowed: false);
    public string VisualId => Id;
    public string QuestUnitId => Id;

    public UnitStats GetNextProgressionLevelStats() => _NextStarLevelStats;
    public int GetAbilityVariablesMultiplierPercentage() => 100;
    public Level GetUpgradeLevelRequirement(int _) => Level.CreateLocked();
    public List<MetaAbility> GetActiveAbilities() => [_ActiveAbility];
    public List<MetaAbility> GetPassiveAbilities() => [_PassiveAbility];
    /// <summary>
    /// The passive ability comes first here. GetSortedAbilities hands out the same order without
    /// sorting, so code that reads index 0 gets the passive ability, not the primary one.
    /// </summary>
    public List<MetaAbility> GetAbilities() => [_PassiveAbility, _ActiveAbility];
    public List<MetaAbility> GetSortedAbilities() => GetAbilities();
    /// <summary>
    /// Primary means active and secondary means passive in this double. The secondary ability may
    /// still have IsActive set, which BaseTest.GetUnit does for units with more than one active
    /// ability.
    /// </summary>
    public MetaAbility GetPrimaryAbility() => _ActiveAbility;
    public MetaAbility GetSecondaryAbility() => _PassiveAbility;
    public StatefulAbilityConfiguration? GetPrimaryAbilityConfig() => _ActiveAbilityConfig;
    public StatefulAbilityConfiguration? GetSecondaryAbilityConfig() => _PassiveAbilityConfig;
    public List<List<ResourceAmount>> GetUnitProgressionChangeOrUnlockCosts() => [[new(ResourceCategory.Shards, Id, ShardsToJoin)]];
    public bool IsMaxedOutAtRarity(UnitRarity _) => true;
    public bool IsPendingEvolveOrAscent() => _IsPendingEvolve;
    public bool IsReleasable() => true;
    /// <summary>
    /// The null check covers the whole chain: without _GetXp nothing after it runs and the level is
    /// 1.
    /// </summary>
    public int GetLevel() => _GetXp?.Invoke().CurrentLevel.GetValue() ?? 1;
}

/// <summary>All heroes, machines of war and enemies of the content.</summary>
[AnswersNone("GetNpcLoot GetNpcLootAsRewards GetReleasableUnits")]
[Refuses("GetAllNpcsAtMaxLevel GetAllNpcsAtLevel GetNpcUnits GetSummonUnit GetCurrentStarLevel GetNpcStars GetCurrentProgressionIndex GetAbilityLevel GetMinProgressionLevelForRarity "
    + "GetMaxProgressionLevelForRarity GetMaxHeroProgressionLevelForRarity GetAmountOfUpgradesWhichCanBeAppliedByAnyUnitIgnoringResourceCost GetDamageProfile GetCharacterResetCost ResetUnit "
    + "FetchResetUnitPreview GetAbilityVariablesMultiplierPercentage GetNpcAbilityVariablesMultiplierPercentage GetUnitsWhereItemWouldBeAnImprovement GetUnitsWhichNeedResource GetUnlockedUnitsWithFaction "
    + "GetCappedItemModelsOfUnit GetFirstEquippableItemForEachSlotForUnitFromConfig GetItemSlotForItemType UnitStatMultiplierForProgressionIndex GetMaxXpLevelForProgressionIndex "
    + "GetMaxAbilityLevelForProgressionIndex SetBattleMachineOfWarLineupLocally GetBattleMachineOfWarLineup GetMaxNpcLevel GetNpcLevel GetNpcAbilities GetNpcAbility LoadAllGloballyConfiguredTraitConfigs IsParagoth")]
public class TestUnitProgression : TestDouble<IUnitProgression>
{
    private const int UsualPower = 100;

    /// <summary>
    /// AllUnits and UnlockedUnits hold heroes and machines of war together; the getters split them
    /// by asking each unit IsMachineOfWar. A unit put into UnlockedUnits is not added to AllUnits,
    /// so add it to both.
    /// </summary>
    public List<IUnitModel> AllUnits = [], UnlockedUnits = [], SummonUnits = [];
    public List<string> UnlockedUnitIds = [], _GetIdsOfAllLockedAndUnlockedReleasedUnits = [];
    public List<string>? _GetIdsOfUnlockableFactions;
    public List<IItemModel>? AllUnequippedItems;
    public DisposableQMHashSet<string>? _GetIdsOfUnlockedUnits;
    /// <summary>
    /// A hero needs level 1 for the primary ability and 2 for the secondary one, a machine of war 1
    /// for both. The isMachineOfWar argument of the two methods below chooses the pair.
    /// </summary>
    public int _ProgressionLevelNeededToUnlockPrimaryAbility = 1, _ProgressionLevelNeededToUnlockSecondaryAbility = 2, _ProgressionLevelNeededToUnlockPrimaryAbilityMoW = 1,
        _ProgressionLevelNeededToUnlockSecondaryAbilityMoW = 1, _ProgressionLevelNeededToUnlockTrinketSlot = 3;

    // These fields have an answer from the start
    public Func<string, int, UnitStats> _ApplyUpgrade = (_, _) => default;
    /// <summary>
    /// EquipItem calls this without a null check, as other methods do with the delegates of this
    /// block that they use, so replace these fields but do not set them to null.
    /// </summary>
    public Func<string, ItemSlot, ItemInventoryId, UnitStats> _EquipItem = (_, _, _) => default;
    public Func<string, int> _GetPowerForUnit = _ => 120, _GetProgressionLevel = _ => 0, _GetNextProgressionLevel = _ => 0;
    public Func<string, int, int> _GetUpgradeStat = (_, _) => 5;
    public Func<int, int, int> _GetDifficultyIndexForPower = (_, _) => 0;
    public Func<string, List<IUnitModel>> _GetUnitsWithUpgradeAvailable = _ => [];
    public Func<List<IUnitModel>> _GetUnlockableUnits = () => [];
    /// <summary>
    /// Null stands for no costs. GetUnitProgressionChangeCostsOrNull passes it on, while the two
    /// list methods wrap it, which gives a list with one null entry instead of an empty list.
    /// </summary>
    public Func<string, List<ResourceAmount>?> _GetUnitProgressionChangeCosts = _ => null;
    public Action<string, string> _ConsumeXpBook = (_, _) => { };
    public Action<string> _EvolveOrUnlockUnit = _ => { }, _PromoteUnit = _ => { };
    public Action _EvolveOrUnlockAllPendingUnits = () => { };
    public Action<string, int> _GrantXpLocally = (_, _) => { };
    public Action<string, string[]> _SetBattleLineupLocally = (_, _) => { };
    public Action<string, ItemSlot> _UnequipItem = (_, _) => { };
    public Action<string, bool> _UpgradeAbility = (_, _) => { };

    // These fields have to be set by scenes that need them
    public Func<string, IUnitModel>? _GetUnit, _GetUnitOfAnyKind;
    public Func<string, UnitLevel, IUnitModel>? _GetNpcUnit;
    public Func<string, bool, OperationRequirements>? _CanAbilityBeUpgraded;
    public Func<string, ItemConfigId, Level, OperationRequirements>? _CanItemWithConfigIdBeEquipped;
    /// <summary>
    /// Differs from the next delegate by the upgrade's key: this one takes an int, the next one a
    /// string id. CanUpgradeBeApplied with two strings reads the latter, so setting this one does
    /// not change its answer.
    /// </summary>
    public Func<string, int, OperationRequirements>? _CanUpgradeBeApplied;
    public Func<string, string, List<OperationRequirements>?>? _CanUpgradeWithIdBeApplied;
    public Func<string, OperationRequirements>? _CanXpBookBeConsumed;
    public Func<string, StatefulAbilityConfiguration>? _GetActiveAbilityConfig, _GetPassiveAbilityConfig;
    /// <summary>
    /// Receives the ability name after overrides are resolved, so it must know the final ability
    /// and not just the one the caller asked for.
    /// </summary>
    public Func<string, AbilityState, StatefulAbilityConfiguration?>? _GetAbilityConfig;
    public Func<UnitTrait, StatefulAbilityConfiguration>? _GetTraitAbilityConfig;
    public Func<OrderedDictionary<TriggeredAbilityConfigId, AbilityConfiguration>>? _GetAllGloballyConfiguredPassiveAbilityConfigs;
    public Func<int, List<string>>? _GetStrongestPlayerUnits;
    public Func<int>? _GetAccumulatedPowerOfAllPlayerUnits, _GetAmountOfUpgradesApplied;
    public Func<string, MetaAbility>? _GetActiveAbility, _GetPassiveAbility;
    public Func<string, string[]>? _GetBattleLineup;
    public Func<string, ItemSlot, Dictionary<IItemModel, ItemEquipmentStatus>>? _GetEquippableItemsOfUnitForSlot;
    public Func<string, int>? _GetIndex, _GetRank;
    public Func<ItemSlot, string, UnitItem?>? _GetItemOfUnit;
    public Func<string, List<UnitItem>>? _GetItemsOfUnit;
    public Func<string, UnitLockedType>? _GetLockedType;
    public Func<string, UnitLevel, int>? _GetNpcRank, _GetPowerForNpcUnit;
    public Func<string, UnitLevel, UnitStats>? _GetNpcStats;
    public Func<string, UnitStats>? _GetSummonStats, _GetStats;
    public Func<int, UnitStats, UnitProperties, MetaAbility, MetaAbility, int>? _GetPowerForPvpUnit;
    /// <summary>
    /// A null delegate does not mean the same for each: HasUnitUnlocked then answers true,
    /// IsPendingEvolveOrAscent false.
    /// </summary>
    public Func<string, bool>? _IsMaxRank, _HasTrinketSlotUnlocked, _IsPendingEvolve, _IsPendingPromotion, _IsPendingUnlock, _HasUnitUnlocked;
    public Func<string, int, UnitStats>? _GetStatsOfStarLevel;
    public Func<AItemId, IUnitModel?>? _GetUnitWithItemEquipped;
    public Func<HashSet<AItemId>>? _GetAllItemsEquippedByUnits;
    public Func<string, List<UnitUpgrade>>? _GetUpgradesForUnit;
    public Func<string, UnitXp>? _GetXpForUnit;
    public Func<string, bool, Level>? _GetXpLevelToUpgradeAbility;
    public Func<string, bool, (List<ResourceAmount>, List<string>)>? _AbilityUpgradeCosts;
    public Func<ItemInstanceId, ItemInventoryId?>? _UnequipItemLocally;
    public Func<string, ItemSlot, bool>? _HasBetterItemAvailable;
    public Func<string, ItemConfigId, Level, bool>? _IsBetterThanEquippedItem;
    public Func<string, ItemSlot, ItemType>? _GetEligibleItemCategoryOfUnitForSlot;

    /// <summary>
    /// The list comes from a pool, like that of GetAllUnits, and the caller has to dispose it.
    /// </summary>
    public DisposableList<IUnitModel> GetAllUnitsAndMachines() => ListPool<IUnitModel>.GetDisposable(AllUnits);
    public DisposableList<IUnitModel> GetAllUnits() => ListPool<IUnitModel>.GetDisposable(AllUnits.Where(it => !it.IsMachineOfWar()));
    public List<IUnitModel> GetAllUnitsForCollectionScreen() => AllUnits;
    /// <summary>
    /// FindAll builds a new list without machines of war, so callers may change it, whereas
    /// GetUnlockedUnitsAndMachines returns the stored list itself.
    /// </summary>
    public List<IUnitModel> GetUnlockedUnits() => UnlockedUnits.FindAll(it => !it.IsMachineOfWar());
    public List<IUnitModel> GetUnlockedUnitsAndMachines() => UnlockedUnits;
    public List<string> GetUnlockedUnitIds() => UnlockedUnitIds;
    public List<string> GetIdsOfAllLockedAndUnlockedUnits() => _GetIdsOfAllLockedAndUnlockedReleasedUnits;
    public List<IUnitModel> GetSummonUnits() => SummonUnits;
    public List<IItemModel>? GetAllUnequippedItems() => AllUnequippedItems;
    /// <summary>
    /// Counts machines of war as well: 3 unlocked heroes and 1 machine give 4, although
    /// GetUnlockedUnits returns 3 units.
    /// </summary>
    public int AmountOfUnlockedUnits() => UnlockedUnits.Count;
    /// <summary>
    /// A null id and a null _GetUnit both give false. A delegate that is set has to return a unit
    /// for the id, because its result is used without a check.
    /// </summary>
    public bool IsMachineOfWar(string? id) => id != null && _GetUnit?.Invoke(id).IsMachineOfWar() == true;
    public int ProgressionLevelNeededToUnlockPrimaryAbility(bool isMachineOfWar) => isMachineOfWar ? _ProgressionLevelNeededToUnlockPrimaryAbilityMoW : _ProgressionLevelNeededToUnlockPrimaryAbility;
    public int ProgressionLevelNeededToUnlockSecondaryAbility(bool isMachineOfWar) => isMachineOfWar ? _ProgressionLevelNeededToUnlockSecondaryAbilityMoW : _ProgressionLevelNeededToUnlockSecondaryAbility;
    public IUnitModel? GetNpcUnit(string unitId) => _GetNpcUnit?.Invoke(unitId, (UnitLevel)1);
    public IUnitModel? GetNpcUnit(string unitId, UnitLevel unitLevel) => _GetNpcUnit?.Invoke(unitId, unitLevel);
    public UnitStats GetStats(string unitId) => _GetStats?.Invoke(unitId) ?? default;
    public UnitStats GetStats(string unitId, int unitProgressionLevel) => _GetStatsOfStarLevel?.Invoke(unitId, unitProgressionLevel) ?? default;
    public UnitStats GetStats(string unitId, int unitProgressionLevel, int rank) => throw new NotImplementedException();
    public UnitStats GetStats(string unitId, int unitProgressionLevel, int rank, List<IItemModel> items) => throw new NotImplementedException();
    /// <summary>
    /// Takes the rank before the progression level, the reverse of the overload above. Both are
    /// ints, so swapped arguments still compile. It answers default where the two overloads above
    /// throw.
    /// </summary>
    public UnitStats GetStats(string unitId, int unitRank, int unitProgressionLevel, List<int> upgrades, List<IItemModel> items) => default;
    public (UnitStats Stats, string UnitId)? GetSummonStats(int summonIndex, StatefulAbilityConfiguration abilityConfig) => throw new NotImplementedException();
    public List<OperationRequirements>? CanUpgradeBeApplied(string unitId, string upgradeId) => _CanUpgradeWithIdBeApplied?.Invoke(unitId, upgradeId);
    public OperationRequirements CanItemBeEquipped(string unitId, ItemConfigId itemId, Level level) => _CanItemWithConfigIdBeEquipped?.Invoke(unitId, itemId, level) ?? default;
    public StatefulAbilityConfiguration? GetPrimaryAbilityConfig(string unitId) => _GetActiveAbilityConfig?.Invoke(unitId);
    public StatefulAbilityConfiguration? GetNpcActiveAbilityConfig(string unitId) => _GetActiveAbilityConfig?.Invoke(unitId);
    public StatefulAbilityConfiguration? GetSecondaryAbilityConfig(string unitId) => _GetPassiveAbilityConfig?.Invoke(unitId);
    public StatefulAbilityConfiguration? GetNpcPassiveAbilityConfig(string unitId) => _GetPassiveAbilityConfig?.Invoke(unitId);
    public StatefulAbilityConfiguration? GetAbilityConfig(string unitId, string abilityId) => _GetPassiveAbilityConfig?.Invoke(unitId);
    public AbilityConfiguration GetAbilityConfig(string abilityName) => new();

    /// <summary>Returns the values of an ability. Some abilities use those of another one.</summary>
    public StatefulAbilityConfiguration? GetAbilityConfig(string abilityName, AbilityState abilityState)
    {
        while (StaticBattleRules.GetOverridingAbilityForConfig(abilityName) is { Length: > 0 } other) abilityName = other;
        // By now the name is the end of the override chain: if B overrides A and C overrides B, a
        // request for A asks the delegate for C. An ability without an override skips the loop.
        // The chain must not lead back to an earlier name, or the loop would not end. Without a
        // delegate the answer is a level 1 configuration whose variables have a multiplier of 0
        // percent.
        return _GetAbilityConfig != null ? _GetAbilityConfig(abilityName, abilityState) : new(new AbilityState(1) { VariableMultiplierPercentage = 0 });
    }

    public OrderedDictionary<TriggeredAbilityConfigId, AbilityConfiguration>? LoadAllGloballyConfiguredPassiveAbilityConfigs() => _GetAllGloballyConfiguredPassiveAbilityConfigs?.Invoke();
    public List<MetaAbility> GetAbilities(string unitId, bool isActive) => [(isActive ? _GetActiveAbility : _GetPassiveAbility)?.Invoke(unitId) ?? default];
    public MetaAbility GetAbility(string unitId, bool isPrimary) => (isPrimary ? _GetActiveAbility : _GetPassiveAbility)?.Invoke(unitId) ?? default;
    /// <summary>
    /// Ascending, evolving and unlocking all end in one delegate, which gets the id alone and
    /// cannot tell which of them was meant.
    /// </summary>
    public void AscentOrEvolveOrUnlockUnit(string unitId) => _EvolveOrUnlockUnit(unitId);
    public void UnlockAllPendingUnits() => _EvolveOrUnlockAllPendingUnits();
    public bool IsPendingEvolveOrAscent(string unitId) => _IsPendingEvolve?.Invoke(unitId) == true;
    public (UnitStats StatsChange, IItemModel? Item) EquipItem(string unitId, ItemSlot slot, ItemInventoryId itemId) => (_EquipItem(unitId, slot, itemId), null);

    public (UnitStats StatsChange, IItemModel? Item) UnequipItem(string unitId, ItemSlot slot)
    {
        // The delegate returns nothing, so a scene can record the call but not choose the result,
        // which is default stats and no item.
        _UnequipItem(unitId, slot);
        return default;
    }

    public List<List<ResourceAmount>?> GetUnitProgressionChangeOrUnlockCosts(string unitId) => [_GetUnitProgressionChangeCosts(unitId)];
    /// <summary>
    /// Unlocking and progressing read the same delegate, so one unit gets the same costs for both.
    /// </summary>
    public List<List<ResourceAmount>?> GetUnitUnlockCosts(string unitId) => [_GetUnitProgressionChangeCosts(unitId)];
    public List<ResourceAmount>? GetUnitProgressionChangeCostsOrNull(string unitId) => _GetUnitProgressionChangeCosts(unitId);
    public bool HasUnitUnlocked(string unitId) => _HasUnitUnlocked?.Invoke(unitId) ?? true;

    /// <summary>
    /// The unit id is not handed to the delegate, so the power can depend on progression, stats,
    /// properties and abilities, but not on which unit it is.
    /// </summary>
    public int GetPowerForPvpUnit(string unitId, int progressionIndex, UnitStats stats, UnitProperties unitProperties, MetaAbility activeAbility, MetaAbility passiveAbility) =>
        _GetPowerForPvpUnit?.Invoke(progressionIndex, stats, unitProperties, activeAbility, passiveAbility) ?? UsualPower;

    /// <summary>
    /// Reads the index as the number of a rarity, which needs enum values that run from 0 without
    /// gaps. An index of -1 gives the first rarity, and one past the end gives the last.
    /// </summary>
    public UnitRarity GetRarityForProgressionIndex(int progressionIndex) => (UnitRarity)Math.Clamp(progressionIndex, 0, Enum.GetValues<UnitRarity>().Length - 1);
    public Level GetMachineOfWarMaxAbilityLevel(int progressionIndex) => Level.CreateValidOrLockedLevel(progressionIndex);
    public UnitStats InitStaticStats(string unitId, UnitStats unitStats) => unitStats;
    public string GetVisualUnitId(string unitId) => unitId;
    public string GetQuestUnitId(string unitId) => unitId;
    public bool IsFactionUnlocked(string _) => true;
    public bool IsUnitReleasable(string _) => true;
    public bool IsBetterThanEquippedItem(string unitId, IItemModel item) => true;
    public bool HasUnlockedAnyMachineOfWar() => true;
    public Level GetUpgradeLevelRequirement(string unitId, int upgradeIndex) => Level.CreateLocked();
    public int GetStarLevelForProgressionIndex() => 5;
    public int GetMaxRankForProgressionIndex() => 5;
    public int GetAbilityVariablesMultiplierPercentageForProgressionIndex() => 100;
    public int GetMaxFixedArmorInPlayerCollection() => 100;
    /// <summary>
    /// Gives the same answer for each id, null included, so it may differ from the properties that
    /// the unit model of that id holds.
    /// </summary>
    public UnitProperties? GetPropertiesForUnit(string? _) => new() { Affinity = UnitAffinity.Green, Class = UnitClass.WAR, Traits = [] };
}
