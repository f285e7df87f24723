/*
 * Answers questions about a single unit by passing them to IUnitProgression, which holds the data.
 * UnitModel stores just the id and that reference, so nothing is cached, and two reads can differ
 * when the progression changes in between. Joining and sorting abilities is left to
 * UnitModelAbilities, whose extension methods work on any IUnitModel and call back into the model
 * for the parts.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>A unit that the player owns or could own. It always tells the current state.</summary>
public class UnitModel(string unitId, IUnitProgression unitProgression) : IUnitModel
{
    private readonly string _unitId = unitId;
    private readonly IUnitProgression _unitProgression = unitProgression;

    public virtual string Id => _unitId;
    public virtual UnitConfigId UnitId => new(_unitId, isBorrowed: false);
    public virtual string VisualId => _unitProgression.GetVisualUnitId(_unitId);
    public virtual string QuestUnitId => _unitProgression.GetQuestUnitId(_unitId);
    /// <summary>
    /// UnitProperties is a value type, so an unknown unit gives a default value, with Traits null
    /// and IsMachineOfWar false.
    /// </summary>
    public virtual UnitProperties GetProperties() => _unitProgression.GetPropertiesForUnit(_unitId) ?? default;
    public virtual int GetIndex() => _unitProgression.GetIndex(_unitId);
    public virtual int GetRank() => _unitProgression.GetRank(_unitId);
    public virtual bool IsMaxRank() => _unitProgression.IsMaxRank(_unitId);
    /// <summary>
    /// A new list on each call, so a caller may add to it without affecting others.
    /// </summary>
    public virtual List<PossibleReward> GetLootRewards() => [];
    public virtual UnitStats GetStats() => _unitProgression.GetStats(_unitId);
    /// <summary>
    /// The level comes from the virtual GetNextProgressionLevel, so an override there changes these
    /// stats too.
    /// </summary>
    public virtual UnitStats GetNextProgressionLevelStats() => _unitProgression.GetStats(_unitId, GetNextProgressionLevel());
    public virtual UnitXp GetXp() => _unitProgression.GetXpForUnit(_unitId);
    public virtual int GetPower() => _unitProgression.GetPowerForUnit(_unitId);
    public virtual int GetCurrentStarLevel() => _unitProgression.GetCurrentStarLevel(_unitId);
    public virtual int GetCurrentProgressionLevel() => _unitProgression.GetProgressionLevel(_unitId);
    public virtual int GetNextProgressionLevel() => _unitProgression.GetNextProgressionLevel(_unitId);
    public virtual int GetAbilityVariablesMultiplierPercentage() => _unitProgression.GetAbilityVariablesMultiplierPercentage(_unitId);
    public virtual List<UnitUpgrade> GetUpgrades() => _unitProgression.GetUpgradesForUnit(_unitId);
    public virtual Level GetUpgradeLevelRequirement(int upgradeIndex) => _unitProgression.GetUpgradeLevelRequirement(_unitId, upgradeIndex);
    public virtual int GetUpgradeStat(int upgradeIndex) => _unitProgression.GetUpgradeStat(_unitId, upgradeIndex);
    public virtual List<UnitItem> GetItems() => _unitProgression.GetItemsOfUnit(_unitId);
    public virtual UnitItem? GetItem(ItemSlot slot) => _unitProgression.GetItemOfUnit(slot, _unitId);
    public virtual ItemType GetEligibleItemCategory(ItemSlot slot) => _unitProgression.GetEligibleItemCategoryOfUnitForSlot(_unitId, slot);
    public virtual UnitLockedType GetLockedType() => _unitProgression.GetLockedType(_unitId);
    public virtual List<UnitAbility>? GetActiveAbilities() => _unitProgression.GetAbilities(_unitId, isActive: true);
    public virtual List<UnitAbility>? GetPassiveAbilities() => _unitProgression.GetAbilities(_unitId, isActive: false);
    /// <summary>
    /// Goes through the virtual getters for passive and active abilities, so an override of either
    /// also shows up here.
    /// </summary>
    public virtual List<UnitAbility> GetAbilities() => this.JoinAbilities();
    public virtual List<UnitAbility> GetSortedAbilities() => this.SortAbilities(_unitProgression);
    public virtual UnitAbility GetPrimaryAbility() => _unitProgression.GetAbility(_unitId, isPrimary: true);
    public virtual UnitAbility GetSecondaryAbility() => _unitProgression.GetAbility(_unitId, isPrimary: false);
    public virtual StatefulAbilityConfiguration GetPrimaryAbilityConfig() => _unitProgression.GetPrimaryAbilityConfig(_unitId);
    public virtual StatefulAbilityConfiguration GetSecondaryAbilityConfig() => _unitProgression.GetSecondaryAbilityConfig(_unitId);
    /// <summary>
    /// Only the ability and the given state count, not this unit's own ability level. The ! is no
    /// check at runtime, so a null from the progression would reach the caller.
    /// </summary>
    public virtual StatefulAbilityConfiguration GetAbilityConfig(string abilityId, AbilityState abilityState) =>
        _unitProgression.GetAbilityConfig(abilityId, abilityState)!;
    /// <summary>
    /// Depends on the trait alone; whether this unit has the trait is not checked.
    /// </summary>
    public virtual StatefulAbilityConfiguration GetTraitAbilityConfig(UnitTrait trait) => _unitProgression.GetTraitAbilityConfig(trait);
    /// <summary>
    /// Unlike the overload with a state, this one names the unit and leaves the state to the
    /// progression.
    /// </summary>
    public virtual StatefulAbilityConfiguration GetAbilityConfig(string abilityId) => _unitProgression.GetAbilityConfig(_unitId, abilityId)!;
    public virtual UnitRarity? GetRarity() => _unitProgression.GetRarity(_unitId);
    public virtual OperationRequirements CanUpgradeBeApplied(int upgradeIndex) => _unitProgression.CanUpgradeBeApplied(_unitId, upgradeIndex);
    public virtual OperationRequirements CanAbilityBeUpgraded(bool isPrimaryAbility) => _unitProgression.CanAbilityBeUpgraded(_unitId, isPrimaryAbility);
    public virtual OperationRequirements CanXpBookBeConsumed(string xpBookId) => _unitProgression.CanXpBookBeConsumed(_unitId, xpBookId);
    public virtual (List<ResourceAmount> Resources, List<string> Upgrades) AbilityUpgradeCosts(bool isPrimaryAbility) =>
        _unitProgression.AbilityUpgradeCosts(_unitId, isPrimaryAbility);
    public virtual Level GetXpLevelToUpgradeAbility(bool isPrimaryAbility) => _unitProgression.GetXpLevelToUpgradeAbility(_unitId, isPrimaryAbility);
    /// <summary>
    /// The result can be null, so callers must check it before they iterate.
    /// </summary>
    public virtual List<ResourceAmount>? GetUnitProgressionChangeCosts() => _unitProgression.GetUnitProgressionChangeCostsOrNull(_unitId);
    public virtual List<List<ResourceAmount>>? GetUnitProgressionChangeOrUnlockCosts() => _unitProgression.GetUnitProgressionChangeOrUnlockCosts(_unitId);
    public virtual bool IsMaxedOutAtRarity(UnitRarity unitRarity) => _unitProgression.IsUnitMaxedOutAtRarity(_unitId, unitRarity);
    public virtual bool IsPendingPromotion() => _unitProgression.IsPendingPromotion(_unitId);
    public virtual bool IsPendingEvolveOrAscent() => _unitProgression.IsPendingEvolveOrAscent(_unitId);
    public virtual bool IsPendingUnlock() => _unitProgression.IsPendingUnlock(_unitId, ResourceCategory.PendingHeroUnlocks);
    public virtual bool HasTrinketSlotUnlocked() => _unitProgression.HasTrinketSlotUnlocked(_unitId);
    public virtual bool IsReleasable() => _unitProgression.IsUnitReleasable(_unitId);
    public virtual bool IsMachineOfWar() => _unitProgression.IsMachineOfWar(_unitId);
    public virtual bool IsParagoth() => _unitProgression.IsParagoth(_unitId);
    /// <summary>
    /// This is the level from experience; rank, star level and progression level are separate
    /// values with getters of their own.
    /// </summary>
    public virtual int GetLevel() => GetXp().CurrentLevel.GetValue();
}

/// <summary>
/// Shared by UnitModel and UnitModelCappedAtProgressionIndex, so that both join and sort in the
/// same way. The methods see only what the model returns, so capped abilities stay capped.
/// </summary>
internal static class UnitModelAbilities
{
    /// <summary>All abilities, the passive ones first.</summary>
    public static List<UnitAbility> JoinAbilities(this IUnitModel unit)
    {
        List<UnitAbility>? passive = unit.GetPassiveAbilities(), active = unit.GetActiveAbilities();
        // Hands out the active list itself, or an empty one when both are null.
        if (passive == null) return active ?? [];
        // Extends the very list that GetPassiveAbilities returned, so that has to be a new list on
        // each call. If it were kept somewhere, passive A and active B would give A, B the first
        // time and A, B, B the second.
        passive.AddRange(active ?? []);
        return passive;
    }

    public static List<UnitAbility> SortAbilities(this IUnitModel unit, IUnitProgression unitProgression)
    {
        List<UnitAbility> abilities = unit.GetAbilities();
        // Sorts in place the list that GetAbilities returned. List.Sort is not stable, so
        // abilities that compare as equal can change places.
        abilities.Sort(unitProgression.SortAbilities);
        return abilities;
    }
}
