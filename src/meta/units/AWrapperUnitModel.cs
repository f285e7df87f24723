/*
 * Lets a subclass change single answers of a unit model while the rest still comes from the model
 * it wraps. Each member is virtual and by default asks BaseModel anew, so changes in the wrapped
 * model show at once and nothing is cached here. As a wrapper is itself an IUnitModel, wrappers
 * can be stacked, and a call then passes through them from the outermost to the innermost. The
 * wrapped model knows nothing of its wrapper, so a replaced member affects only those who ask the
 * wrapper.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>Passes all calls on to another model. Subclasses replace some of them.</summary>
public abstract class AWrapperUnitModel(IUnitModel baseModel) : IUnitModel
{
    /// <summary>
    /// Subclasses reach the replaced behaviour through this or through base. It is set before the
    /// body of a subclass constructor runs and cannot be exchanged later, so another model needs
    /// another wrapper.
    /// </summary>
    protected readonly IUnitModel BaseModel = baseModel;

    public virtual string Id => BaseModel.Id;
    public virtual UnitConfigId UnitId => BaseModel.UnitId;
    public virtual string VisualId => BaseModel.VisualId;
    public virtual string QuestUnitId => BaseModel.QuestUnitId;
    public virtual UnitProperties GetProperties() => BaseModel.GetProperties();
    public virtual int GetIndex() => BaseModel.GetIndex();
    public virtual int GetRank() => BaseModel.GetRank();
    public virtual bool IsMaxRank() => BaseModel.IsMaxRank();
    /// <summary>
    /// The list is handed on without a copy. A subclass that wants other contents should build a
    /// new list, because changing this one could change the wrapped model.
    /// </summary>
    public virtual List<PossibleReward> GetLootRewards() => BaseModel.GetLootRewards();
    /// <summary>
    /// Replacing this does not change GetPower or other results that the wrapped model works out
    /// from its own stats. With stats raised here, GetPower still returns the wrapped model's
    /// number until a subclass replaces it as well.
    /// </summary>
    public virtual UnitStats GetStats() => BaseModel.GetStats();
    public virtual UnitStats GetNextProgressionLevelStats() => BaseModel.GetNextProgressionLevelStats();
    public virtual UnitXp GetXp() => BaseModel.GetXp();
    public virtual int GetPower() => BaseModel.GetPower();
    public virtual int GetCurrentStarLevel() => BaseModel.GetCurrentStarLevel();
    public virtual int GetCurrentProgressionLevel() => BaseModel.GetCurrentProgressionLevel();
    public virtual int GetNextProgressionLevel() => BaseModel.GetNextProgressionLevel();
    public virtual int GetAbilityVariablesMultiplierPercentage() => BaseModel.GetAbilityVariablesMultiplierPercentage();
    public virtual List<UnitUpgrade> GetUpgrades() => BaseModel.GetUpgrades();
    public virtual Level GetUpgradeLevelRequirement(int upgradeIndex) => BaseModel.GetUpgradeLevelRequirement(upgradeIndex);
    public virtual int GetUpgradeStat(int upgradeIndex) => BaseModel.GetUpgradeStat(upgradeIndex);
    public virtual List<UnitItem> GetItems() => BaseModel.GetItems();
    /// <summary>
    /// Null is a valid answer here and is passed on, so an override that builds on it has to check.
    /// </summary>
    public virtual UnitItem? GetItem(ItemSlot slot) => BaseModel.GetItem(slot);
    public virtual ItemType GetEligibleItemCategory(ItemSlot slot) => BaseModel.GetEligibleItemCategory(slot);
    public virtual UnitLockedType GetLockedType() => BaseModel.GetLockedType();
    /// <summary>
    /// This list and the passive one may be null, unlike those of GetAbilities and
    /// GetSortedAbilities. The four are asked separately, so a subclass that swaps an ability has
    /// to replace each list in which it should show, and the getters for single abilities too.
    /// </summary>
    public virtual List<UnitAbility>? GetActiveAbilities() => BaseModel.GetActiveAbilities();
    public virtual List<UnitAbility>? GetPassiveAbilities() => BaseModel.GetPassiveAbilities();
    public virtual List<UnitAbility> GetAbilities() => BaseModel.GetAbilities();
    public virtual List<UnitAbility> GetSortedAbilities() => BaseModel.GetSortedAbilities();
    public virtual UnitAbility GetPrimaryAbility() => BaseModel.GetPrimaryAbility();
    public virtual UnitAbility GetSecondaryAbility() => BaseModel.GetSecondaryAbility();
    public virtual StatefulAbilityConfiguration GetPrimaryAbilityConfig() => BaseModel.GetPrimaryAbilityConfig();
    public virtual StatefulAbilityConfiguration GetSecondaryAbilityConfig() => BaseModel.GetSecondaryAbilityConfig();
    /// <summary>
    /// The overload without a state goes to the wrapped model directly and not through this one, so
    /// a subclass has to replace both to change an ability's configuration everywhere.
    /// </summary>
    public virtual StatefulAbilityConfiguration GetAbilityConfig(string abilityId, AbilityState abilityState) => BaseModel.GetAbilityConfig(abilityId, abilityState);
    public virtual StatefulAbilityConfiguration GetTraitAbilityConfig(UnitTrait trait) => BaseModel.GetTraitAbilityConfig(trait);
    public virtual StatefulAbilityConfiguration GetAbilityConfig(string abilityId) => BaseModel.GetAbilityConfig(abilityId);
    public virtual UnitRarity? GetRarity() => BaseModel.GetRarity();
    public virtual OperationRequirements CanUpgradeBeApplied(int upgradeIndex) => BaseModel.CanUpgradeBeApplied(upgradeIndex);
    public virtual OperationRequirements CanAbilityBeUpgraded(bool isPrimaryAbility) => BaseModel.CanAbilityBeUpgraded(isPrimaryAbility);
    public virtual OperationRequirements CanXpBookBeConsumed(string xpBookId) => BaseModel.CanXpBookBeConsumed(xpBookId);
    public virtual (List<ResourceAmount> Resources, List<string> Upgrades) AbilityUpgradeCosts(bool isPrimaryAbility) => BaseModel.AbilityUpgradeCosts(isPrimaryAbility);
    public virtual Level GetXpLevelToUpgradeAbility(bool isPrimaryAbility) => BaseModel.GetXpLevelToUpgradeAbility(isPrimaryAbility);
    /// <summary>
    /// Both cost methods may return null, which a subclass has to keep apart from an empty list.
    /// </summary>
    public virtual List<ResourceAmount>? GetUnitProgressionChangeCosts() => BaseModel.GetUnitProgressionChangeCosts();
    public virtual List<List<ResourceAmount>>? GetUnitProgressionChangeOrUnlockCosts() => BaseModel.GetUnitProgressionChangeOrUnlockCosts();
    public virtual bool IsMaxedOutAtRarity(UnitRarity unitRarity) => BaseModel.IsMaxedOutAtRarity(unitRarity);
    public virtual bool IsPendingPromotion() => BaseModel.IsPendingPromotion();
    public virtual bool IsPendingEvolveOrAscent() => BaseModel.IsPendingEvolveOrAscent();
    public virtual bool IsPendingUnlock() => BaseModel.IsPendingUnlock();
    public virtual bool HasTrinketSlotUnlocked() => BaseModel.HasTrinketSlotUnlocked();
    public virtual bool IsReleasable() => BaseModel.IsReleasable();
    public virtual bool IsMachineOfWar() => BaseModel.IsMachineOfWar();
    public virtual bool IsParagoth() => BaseModel.IsParagoth();
    public virtual int GetLevel() => BaseModel.GetLevel();
}
