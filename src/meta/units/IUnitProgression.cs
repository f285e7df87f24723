using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>Tells the values of a unit that never change.</summary>
public interface IUnitPropertiesProvider
{
    /// <returns>Null for a unit that the configuration does not know.</returns>
    UnitProperties? GetPropertiesForUnit(string? unitId);

    /// <summary>The id under which quests count the unit. Units that players know by the same name share it.</summary>
    string GetQuestUnitId(string unitId);
}

/// <summary>
/// The player's heroes and machines of war, and all other units of the configuration. Progression levels count the steps through stars and rarities, ranks the rows of upgrades, both from 0. Lists and sets come from pools, and the caller has to give them back.
/// </summary>
public interface IUnitProgression : IUnitPropertiesProvider
{
    event Action<string>? OnNewUnitAdded;
    event Action? OnNewUnitsAdded;
    event Action<string>? OnUnitEvolved;

    // The collection
    DisposableList<IUnitModel> GetAllUnitsAndMachines();
    DisposableList<IUnitModel> GetAllUnits();
    List<IUnitModel> GetAllUnitsForCollectionScreen();
    List<IUnitModel> GetUnlockedUnits();
    List<IUnitModel> GetUnlockedUnitsAndMachines();
    List<string> GetUnlockedUnitIds();
    DisposableQMHashSet<string> GetIdsOfUnlockedUnits();
    List<IUnitModel> GetUnlockedUnitsWithFaction(string factionId);
    List<IUnitModel> GetReleasableUnits();

    /// <summary>Units that the player could unlock now.</summary>
    List<IUnitModel> GetUnlockableUnits(ResourceCategory? filterByResourceCategory = null);
    Dictionary<string, UnitEligibilityRequirements?> GetLineupUnitsEligibility();
    List<string> GetIdsOfAllLockedAndUnlockedUnits(bool onlyReleased, bool excludeMachinesOfWar);
    int AmountOfUnlockedUnits();
    bool HasUnitUnlocked(string unitId);
    bool HasUnlockedAnyMachineOfWar();
    bool IsUnitReleasable(string unitId);
    UnitLockedType GetLockedType(string unitId);

    // Factions
    List<string> GetIdsOfUnlockableFactions();
    IEnumerable<string> GetIdsOfFactionsByAlliance(string alliance);
    IEnumerable<string> GetIdsOfFactionsByFactionTrait(UnitTrait factionTrait);
    bool IsFactionUnlocked(string factionId);

    /// <returns>Empty when no faction is unlocked.</returns>
    string GetLatestFaction();
    int GetConfigOrderOfFaction(string factionId);

    // Models
    IUnitModel GetUnit(string unitId);
    IUnitModel GetUnitOfAnyKind(string unitId, bool stripLevel = true);
    IUnitModel GetNpcUnit(string unitId);
    IUnitModel GetNpcUnit(string unitId, UnitLevel unitLevel, UnitAffinity? affinity = null);
    List<IUnitModel> GetNpcUnits(List<string> npcIds);
    List<IUnitModel> GetAllNpcsAtMaxLevel();
    List<IUnitModel> GetAllNpcsAtLevel(int level);
    IUnitModel GetSummonUnit(string unitId);
    List<IUnitModel> GetSummonUnits();

    // What a unit is
    bool IsNpcConfig(string unitId);
    bool IsSummon(string unitId);
    bool IsMachineOfWar(string? unitId);
    bool IsParagoth(string? unitId);
    string GetVisualUnitId(string unitId);
    int GetIndex(string unitId);
    DamageProfileDto GetDamageProfile(DamageProfileType damageProfileType);

    // Stars, rarity and rank
    int GetProgressionLevel(string unitId);
    int GetCurrentProgressionIndex(string unitId);
    int GetBaseProgressionIndex(string unitId);
    int GetNextProgressionLevel(string unitId);
    int GetMaxProgressionLevel(string unitId);
    int GetMaxHeroProgressionLevel();
    int GetMinProgressionLevelForRarity(UnitRarity rarity, string unitId);
    int GetMaxProgressionLevelForRarity(UnitRarity rarity, string unitId);
    int GetMaxHeroProgressionLevelForRarity(UnitRarity rarity);
    UnitRarity GetRarity(string unitId);
    UnitRarity GetBaseRarity(string unitId);
    UnitRarity GetRarityForProgressionIndex(int progressionIndex, string unitId);
    int GetStarLevelForProgressionIndex(int progressionIndex, string unitId);
    int GetMaxRankForProgressionIndex(int progressionIndex, string unitId);
    Level GetMaxXpLevelForProgressionIndex(int progressionIndex, string unitId);
    int GetAbilityVariablesMultiplierPercentageForProgressionIndex(int progressionIndex, string unitId);
    int GetCurrentStarLevel(string unitId);
    int GetRank(string unitId);
    bool IsMaxRank(string unitId);
    bool IsUnitMaxedOutAtRarity(string unitId, UnitRarity rarity);

    // Experience
    UnitXp GetXpForUnit(string unitId);
    UnitXp GetXpForUnit(string unitId, int unitProgressionLevel);
    void GrantXpLocally(string unitId, int amount);
    OperationRequirements CanXpBookBeConsumed(string unitId, string xpBookId);
    void ConsumeXpBook(string unitId, string xpBookId);

    // Statistics and power
    UnitStats GetStats(string unitId);
    UnitStats GetStats(string unitId, int unitProgressionLevel);
    UnitStats GetStats(string unitId, int unitProgressionLevel, int rank);
    UnitStats GetStats(string unitId, int unitProgressionLevel, int rank, List<IItemModel> items);
    UnitStats GetStats(string unitId, int unitRank, int unitProgressionLevel, List<int> indicesOfAppliedUpgradesOfCurrentRank, List<IItemModel> items);

    /// <summary>Sets the statistics that do not grow, such as range and movement.</summary>
    UnitStats InitStaticStats(string unitId, UnitStats unitStats);
    int UnitStatMultiplierForProgressionIndex(int progressionIndex, string unitId);
    int GetMaxFixedArmorInPlayerCollection();
    int GetPowerForUnit(string unitId);
    int GetPowerForNpcUnit(string unitId, UnitLevel unitLevel);
    int GetPowerForPvpUnit(
        string unitId, int progressionIndex, UnitStats stats, UnitProperties unitProperties, UnitAbility activeAbility, UnitAbility passiveAbility);
    int GetAccumulatedPowerOfAllPlayerUnits();

    /// <summary>Compares two units for sorting, the stronger one first.</summary>
    int SortUnitsByPower(IUnitModel a, IUnitModel b);

    /// <summary>The ids of the strongest heroes, the strongest first.</summary>
    List<string> GetStrongestPlayerUnits(int amountOfUnits);
    string? GetStrongestMachine();
    int GetPowerBracket(int power, List<int>? powerTable);
    int GetDifficultyIndex(int enemyUnitsAccumulatedPower, int maxAmountOfUnitsToBring);
    int GetDifficultyIndex(int enemyUnitsAccumulatedPower, int maxAmountOfUnitsToBring, Func<IUnitModel, bool>? isUnitAllowed);
    int GetDifficultyIndexForPower(int enemyUnitsAccumulatedPower, int playerUnitsAccumulatedPower);
    int GetMaxDifficultyIndex();

    // Upgrades of a rank
    List<UnitUpgrade> GetUpgradesForUnit(string unitId);
    Level GetUpgradeLevelRequirement(string unitId, int upgradeIndex);

    /// <summary>The next rank with upgrades for which the unit's level is too low, the level that they need, and the number of upgrades that this level opens.</summary>
    (int Rank, Level Level, int Upgrades)? FindRankThatNeedsMore(string unitId);
    int GetUpgradeStat(string unitId, int upgradeIndex);
    OperationRequirements CanUpgradeBeApplied(string unitId, int upgradeIndex);

    /// <summary>The result for each slot in which the upgrade can be used; null for a unit that the player does not own.</summary>
    List<OperationRequirements>? CanUpgradeBeApplied(string unitId, string upgradeId);

    /// <returns>The change of the statistics.</returns>
    UnitStats ApplyUpgrade(string unitId, int upgradeIndex);
    int GetAmountOfUpgradesApplied();
    int GetAmountOfUpgradesWhichCanBeAppliedByAnyUnitIgnoringResourceCost();
    List<IUnitModel> GetUnitsWithUpgradeAvailable(string upgradeId);

    // Items
    ItemType GetEligibleItemCategoryOfUnitForSlot(string unitId, ItemSlot slot);
    ItemSlot? GetItemSlotForItemType(string unitId, ItemType itemType);
    int ProgressionLevelNeededToUnlockTrinketSlot();
    bool HasTrinketSlotUnlocked(string unitId);
    OperationRequirements CanItemBeEquipped(string unitId, IItemModel item);
    OperationRequirements CanItemBeEquipped(string unitId, ItemConfigId itemId, Level level);

    /// <returns>The change of the statistics, and the item that the unit wears now.</returns>
    (UnitStats StatsChange, IItemModel? Item) EquipItem(string unitId, ItemSlot slot, ItemInventoryId itemId, bool onlyLocally = false);

    /// <returns>The change of the statistics, and the item that is back in the inventory.</returns>
    (UnitStats StatsChange, IItemModel? Item) UnequipItem(string unitId, ItemSlot slot);
    ItemInventoryId? UnequipItemLocally(ItemInstanceId itemId);
    bool HasItemEquipped(string unitId, ItemSlot slot);
    UnitItem? GetItemOfUnit(ItemSlot slot, string unitId);
    List<UnitItem> GetItemsOfUnit(string unitId);
    List<IItemModel> GetCappedItemModelsOfUnit(string unitId, ItemRarity rarity);
    HashSet<AItemId> GetAllItemsEquippedByUnits();
    List<IItemModel> GetAllUnequippedItems();
    IUnitModel? GetUnitWithItemEquipped(AItemId itemId);
    Dictionary<IItemModel, ItemEquipmentStatus> GetEquippableItemsOfUnitForSlot(string unitId, ItemSlot slot);
    List<IItemModel> GetFirstEquippableItemForEachSlotForUnitFromConfig(string unitId, UnitRarity rarity, ItemLevelOption levelOption);
    bool HasBetterItemAvailable(string unitId, ItemSlot slot);
    bool IsBetterThanEquippedItem(string unitId, ItemConfigId itemId, Level level);
    bool IsBetterThanEquippedItem(string unitId, IItemModel item);

    /// <param name="level">The level of the item; null for that of a new item.</param>
    List<IUnitModel> GetUnitsWhereItemWouldBeAnImprovement(ItemConfigId itemId, Level? level = null);

    // Unlocking, promotion, ascension and reset
    List<ResourceAmount>? GetUnitProgressionChangeCostsOrNull(string unitId);
    List<ResourceAmount>? GetUnitProgressionChangeCostsOrNull(string unitId, int progressionIndex);

    /// <summary>Several lists of costs, of which the player has to pay one.</summary>
    List<List<ResourceAmount>>? GetUnitUnlockCosts(string unitId);

    /// <inheritdoc cref="GetUnitUnlockCosts"/>
    List<List<ResourceAmount>>? GetUnitProgressionChangeOrUnlockCosts(string unitId);
    bool IsPendingUnlock(string unitId, ResourceCategory? filterByResourceCategory = null, ResourceAmount? potentialRewardUsed = null);
    bool IsPendingEvolveOrAscent(string unitId);
    bool IsPendingPromotion(string unitId);
    void AscentOrEvolveOrUnlockUnit(string unitId);
    void PromoteUnit(string unitId);
    void UnlockAllPendingUnits();
    List<IUnitModel> GetUnitsWhichNeedResource(ResourceCategory category, string resourceId, bool onlyIncludeIfAllOtherRequirementsAreMet);
    ResourceAmount GetCharacterResetCost();
    void FetchResetUnitPreview(string unitId, Action<List<RewardDto>?, DelayedRewardsInboxItemUnitResetContext?>? onFinish);
    void ResetUnit(string unitId, Action<DelayedRewardsInboxItem?>? onFinish, Action<UnitResetError>? onError, bool isCheat = false);

    // Abilities
    List<UnitAbility> GetAbilities(string unitId, bool isActive, Level? level = null);
    UnitAbility GetAbility(string unitId, bool isPrimary, Level? level = null);
    Level GetAbilityLevel(string unitId, bool isPrimary, bool allowLockedLevelIfUnitIsUnlocked);

    /// <summary>Compares two abilities for sorting: active ones first, lower levels before higher ones.</summary>
    int SortAbilities(UnitAbility a, UnitAbility b);
    Level GetMaxAbilityLevelForProgressionIndex(int progressionIndex, string unitId);
    Level GetMachineOfWarMaxAbilityLevel(int progressionIndex);
    int ProgressionLevelNeededToUnlockPrimaryAbility(bool isMachineOfWar);
    int ProgressionLevelNeededToUnlockSecondaryAbility(bool isMachineOfWar);
    OperationRequirements CanAbilityBeUpgraded(string unitId, bool isPrimary);

    /// <returns>The resources, and the ids of the upgrades.</returns>
    (List<ResourceAmount> Resources, List<string> Upgrades) AbilityUpgradeCosts(string unitId, bool isPrimary);
    ResourceAmount GetMainMissingAbilityUpgradeCost(string unitId, bool isActive);
    Level GetXpLevelToUpgradeAbility(string unitId, bool isActive);
    void UpgradeAbility(string unitId, bool isPrimary);

    /// <returns>Null for an unknown ability, also from the methods below.</returns>
    AbilityConfiguration? GetAbilityConfig(string abilityName);
    StatefulAbilityConfiguration? GetAbilityConfig(string abilityName, AbilityState abilityState);
    StatefulAbilityConfiguration? GetAbilityConfig(string unitId, string abilityId);
    StatefulAbilityConfiguration? GetAbilityConfig(string unitId, string abilityId, Level abilityLevel, int progressionLevel);
    StatefulAbilityConfiguration GetPrimaryAbilityConfig(string unitId);
    StatefulAbilityConfiguration GetPrimaryAbilityConfig(string unitId, Level abilityLevel, int progressionLevel);
    StatefulAbilityConfiguration GetSecondaryAbilityConfig(string unitId);
    StatefulAbilityConfiguration GetSecondaryAbilityConfig(string unitId, Level abilityLevel, int progressionLevel);
    StatefulAbilityConfiguration GetTraitAbilityConfig(UnitTrait trait);
    int GetAbilityVariablesMultiplierPercentage(string unitId);

    /// <summary>The same object at each call, until the configuration changes.</summary>
    OrderedDictionary<TriggeredAbilityConfigId, AbilityConfiguration> LoadAllGloballyConfiguredPassiveAbilityConfigs();
    OrderedDictionary<UnitTrait, AbilityConfiguration> LoadAllGloballyConfiguredTraitConfigs();

    // Units of the computer
    int GetNpcProgressionLevel(string unitId, UnitLevel level);
    int GetNpcRank(string unitId, UnitLevel level);
    int GetNpcStars(string unitId, UnitLevel level);
    Level GetNpcLevel(string unitId, UnitLevel level);
    UnitRarity? GetNpcRarity(string unitId, UnitLevel level);
    int GetMaxNpcLevel();
    UnitStats GetNpcStats(string unitId, UnitLevel level);
    int GetNpcAbilityVariablesMultiplierPercentage(string unitId, UnitLevel level);
    List<UnitAbility> GetNpcAbilities(string unitId, bool isActive, UnitLevel level);
    UnitAbility GetNpcAbility(string unitId, bool isActive, UnitLevel level);
    StatefulAbilityConfiguration GetNpcAbilityConfig(string abilityName, string unitId, UnitLevel level);
    StatefulAbilityConfiguration GetNpcActiveAbilityConfig(string unitId, UnitLevel level);
    StatefulAbilityConfiguration GetNpcPassiveAbilityConfig(string unitId, UnitLevel level);
    List<Loot> GetNpcLoot(string unitId, UnitLevel level);
    List<PossibleReward> GetNpcLootAsRewards(string unitId, UnitLevel level);
    UnitStats GetSummonStats(string unitId);

    /// <param name="summonIndex">The index of the unit among those that the ability names.</param>
    (UnitStats Stats, string UnitId)? GetSummonStats(int summonIndex, StatefulAbilityConfiguration abilityConfig);

    // Line-ups
    string[] GetBattleLineup(string lineupKey);
    string? GetBattleMachineOfWarLineup(string lineupKey);
    void SetBattleLineupLocally(string lineupKey, string[] unitIds);
    void SetBattleMachineOfWarLineupLocally(string lineupKey, string? unitId);

    // For developers. Cheat_EvolveUnits also unlocks the heroes whom the player does not have.
    void Cheat_UnlockAll();
    void Cheat_EvolveAll();
    void Cheat_MaxOutAll();
    void Cheat_EvolveUnits(string[] unitIds, int progressionIndex, bool allowDowngrading);
    void Cheat_ActiveAbilityOnUnits(string[] unitIds, int level);
    void Cheat_PassiveAbilityOnUnits(string[] unitIds, int level);
    void Cheat_XpLevelOnUnits(string[] unitIds, int level);

    /// <summary>Sets the rank. The upgrades of the new rank are still missing then.</summary>
    void Cheat_ApplyRankToUnits(string[] unitIds, int rank);
    void Cheat_UnitStatProgressionIndex(string unitId, int progressionIndex);
    void Cheat_UnitStatRank(string unitId, int rank);
    void Cheat_UnitStatActiveAbility(string unitId, int level);
    void Cheat_UnitStatPassiveAbility(string unitId, int level);
    void Cheat_UnitStatXpLevel(string unitId, int level);
    void Cheat_ApplyUpgrade(string unitId, int upgradeIndex);
    void Cheat_GenerateItemsToUnits(string[] unitIds, ItemRarity rarity, int level);
}
