using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>
/// A unit as screens, line-ups and battles see it, whoever owns it. Progression levels count the steps through stars and rarities, ranks
/// the rows of upgrades, both from 0.
/// </summary>
public interface IUnitModel
{
    string Id { get; }
    UnitConfigId UnitId { get; }

    /// <summary>Whether the unit is lent to the player for an event.</summary>
    bool IsBorrowed => UnitId.IsBorrowed;
    string VisualId { get; }

    /// <summary>The id under which quests count the unit.</summary>
    string QuestUnitId { get; }
    UnitProperties GetProperties();

    /// <summary>The unit's place in the order in which screens list units; -1 without one.</summary>
    int GetIndex();
    int GetRank();
    bool IsMaxRank();

    /// <summary>The rewards that the player can get for defeating the unit.</summary>
    List<PossibleReward> GetLootRewards();
    UnitStats GetStats();
    UnitStats GetNextProgressionLevelStats();
    UnitXp GetXp();
    int GetPower();
    int GetCurrentStarLevel();
    int GetCurrentProgressionLevel();
    int GetNextProgressionLevel();
    int GetAbilityVariablesMultiplierPercentage();

    /// <summary>The upgrades of the current rank.</summary>
    List<UnitUpgrade> GetUpgrades();
    Level GetUpgradeLevelRequirement(int upgradeIndex);
    int GetUpgradeStat(int upgradeIndex);
    List<UnitItem> GetItems();
    UnitItem? GetItem(ItemSlot slot);
    ItemType GetEligibleItemCategory(ItemSlot slot);
    UnitLockedType GetLockedType();
    List<UnitAbility>? GetActiveAbilities();
    List<UnitAbility>? GetPassiveAbilities();

    /// <summary>All abilities, the passive ones first.</summary>
    List<UnitAbility> GetAbilities();

    /// <summary>All abilities: active ones first, lower levels before higher ones.</summary>
    List<UnitAbility> GetSortedAbilities();
    UnitAbility GetPrimaryAbility();
    UnitAbility GetSecondaryAbility();
    StatefulAbilityConfiguration GetPrimaryAbilityConfig();
    StatefulAbilityConfiguration GetSecondaryAbilityConfig();
    StatefulAbilityConfiguration GetAbilityConfig(string abilityId, AbilityState abilityState);
    StatefulAbilityConfiguration GetTraitAbilityConfig(UnitTrait trait);
    StatefulAbilityConfiguration GetAbilityConfig(string abilityId);
    UnitRarity? GetRarity();
    OperationRequirements CanUpgradeBeApplied(int upgradeIndex);
    OperationRequirements CanAbilityBeUpgraded(bool isPrimaryAbility);
    OperationRequirements CanXpBookBeConsumed(string xpBookId);

    /// <returns>The resources, and the ids of the upgrades.</returns>
    (List<ResourceAmount> Resources, List<string> Upgrades) AbilityUpgradeCosts(bool isPrimaryAbility);
    Level GetXpLevelToUpgradeAbility(bool isPrimaryAbility);

    /// <returns>Null at the last step, and for a unit that the player does not own.</returns>
    List<ResourceAmount>? GetUnitProgressionChangeCosts();

    /// <returns>Several lists of costs, of which the player has to pay one.</returns>
    List<List<ResourceAmount>>? GetUnitProgressionChangeOrUnlockCosts();
    bool IsMaxedOutAtRarity(UnitRarity unitRarity);
    bool IsPendingPromotion();
    bool IsPendingEvolveOrAscent();
    bool IsPendingUnlock();
    bool HasTrinketSlotUnlocked();
    bool IsReleasable();
    bool IsMachineOfWar();
    bool IsParagoth();

    /// <summary>The experience level as a number.</summary>
    int GetLevel();
}

public static class IUnitModelExtensions
{
    public static bool IsLocked(this IUnitModel unitModel) => unitModel.GetLockedType().IsLocked();
    public static bool IsUnlocked(this IUnitModel unitModel) => !unitModel.IsLocked();

    /// <summary>The abilities of a hero besides the two main ones. They rise together with the secondary ability.</summary>
    public static List<UnitAbility> GetFurtherAbilities(this IUnitModel unitModel) =>
        unitModel.GetAbilities().FindAll(it => it.Id != unitModel.GetPrimaryAbility().Id && it.Id != unitModel.GetSecondaryAbility().Id);

    public static StatefulAbilityConfiguration? GetConfigOf(this IUnitModel unitModel, UnitAbility ability) =>
        ability.IsPrimary ? unitModel.GetPrimaryAbilityConfig() : ability.Id == null || ability.Id == unitModel.GetSecondaryAbility().Id ? unitModel.GetSecondaryAbilityConfig()
        : unitModel.GetAbilityConfig(ability.Id, new AbilityState(ability.Level, unitModel.GetAbilityVariablesMultiplierPercentage()));
}

public static class UnitLockedTypeExtensions
{
    public static bool IsLocked(this UnitLockedType lockedType) => lockedType != UnitLockedType.Unlocked;
}
