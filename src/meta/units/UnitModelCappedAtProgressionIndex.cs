/*
 * Presents a unit as if its progress had stopped at a given step. The constructor asks
 * IUnitProgression for the highest rank, XP level and ability level of that step, and these limits
 * then stay fixed, while the unit's state is read on each call. Getters such as those for rarity
 * and star level return the value of BaseModel within the limit and fetch the value for the limit
 * beyond it. Stats and power are calculated again from the capped parts, so a new derived value
 * must start from the capped getters too.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>A unit whose progress counts only up to a certain step. Up to that step, the model shows the unit's current state.</summary>
public class UnitModelCappedAtProgressionIndex : AWrapperUnitModel
{
    private readonly IUnitProgression _unitProgression;
    private readonly int _progressionIndex;
    private readonly Level _maxXpLevel;
    private readonly Level _maxAbilityLevel;
    /// <summary>
    /// One below _maxRank, because a unit at the rank limit shows no upgrades: with a limit of 9,
    /// upgrades show up to rank 8 and the list is empty from 9 on.
    /// </summary>
    private readonly int _maxRankAllowedToHaveUpgradesApplied;
    private readonly int _maxRank;
    private readonly UnitLockedType? _overrideLockedType;
    private readonly bool _includeRarityInUnitId;
    /// <summary>
    /// Null when the model was made from a progression index; UnitId then carries no rarity.
    /// </summary>
    private readonly Rarity? _rarity;

    public UnitModelCappedAtProgressionIndex(
        IUnitProgression unitProgression, IUnitModel source, int progressionIndex, UnitLockedType? overrideLockedType = null) : base(source)
    {
        (_unitProgression, _progressionIndex, _overrideLockedType) = (unitProgression, progressionIndex, overrideLockedType);
        _maxXpLevel = unitProgression.GetMaxXpLevelForProgressionIndex(progressionIndex, source.Id);
        _maxAbilityLevel = unitProgression.GetMaxAbilityLevelForProgressionIndex(progressionIndex, source.Id);
        _maxRank = unitProgression.GetMaxRankForProgressionIndex(progressionIndex, source.Id);
        _maxRankAllowedToHaveUpgradesApplied = _maxRank - 1;
    }

    /// <summary>
    /// Turns the rarity into the highest step of that rarity and leaves the limits to the other
    /// constructor. The body runs after it and only stores what UnitId needs.
    /// </summary>
    public UnitModelCappedAtProgressionIndex(
        IUnitProgression unitProgression, IUnitModel source, Rarity rarity, UnitLockedType? overrideLockedType = null, bool includeRarityInUnitId = false)
        : this(unitProgression, source, unitProgression.GetMaxProgressionLevelForRarity(rarity.ToUnitRarity(), source.Id), overrideLockedType) =>
        (_rarity, _includeRarityInUnitId) = (rarity, includeRarityInUnitId);

    /// <summary>Whether the unit has passed the step, so that its values are reduced.</summary>
    public bool IsCapped => HasExceededProgressionIndexCap();

    public override UnitConfigId UnitId =>
        _rarity is { } rarity && _includeRarityInUnitId ? new(Id, rarity, isBorrowed: false) : new(Id, isBorrowed: false);
    public override string VisualId => _unitProgression.GetVisualUnitId(Id);
    public override string QuestUnitId => _unitProgression.GetQuestUnitId(Id);
    public override int GetRank() => GetCappedRank();
    /// <summary>
    /// GetRank is already capped, so this is true from the rank limit on, even if the unit itself
    /// could still rise.
    /// </summary>
    public override bool IsMaxRank() => GetRank() >= _maxRank;

    public override UnitStats GetStats()
    {
        // The cap plays no part for an NPC, whose stats are those of level 1 here.
        if (_unitProgression.IsNpcConfig(Id)) return _unitProgression.GetNpcStats(Id, (UnitLevel)1);

        int index = GetCappedProgressionIndex();
        // Items are limited by the rarity of the capped step, so the step has to be known first.
        // With uncapped items the unit would keep strength from beyond the cap.
        List<IItemModel> items = _unitProgression.GetCappedItemModelsOfUnit(Id, (ItemRarity)_unitProgression.GetRarityForProgressionIndex(index, Id));
        // Uses this model's GetUpgrades, which is empty from the rank limit on. A unit cut down
        // from rank 12 to 9 would otherwise bring indices that belong to rank 12.
        List<int> appliedUpgrades = [.. GetUpgrades().Where(upgrade => upgrade.Applied).Select(upgrade => upgrade.Index)];
        return _unitProgression.GetStats(Id, GetCappedRank(), index, appliedUpgrades, items);
    }

    /// <summary>
    /// Tests for reached, not exceeded: on the last allowed step the next one would already lie
    /// beyond the cap, so the stats of the cap itself are shown.
    /// </summary>
    public override UnitStats GetNextProgressionLevelStats() =>
        HasReachedProgressionIndexCap() ? _unitProgression.GetStats(Id, _progressionIndex) : BaseModel.GetNextProgressionLevelStats();
    /// <summary>
    /// Calculated from the capped stats and abilities, because the power of BaseModel would count
    /// progress beyond the cap.
    /// </summary>
    public override int GetPower() => _unitProgression.GetPowerForPvpUnit(
        Id, GetCappedProgressionIndex(), GetStats(), GetProperties(), GetPrimaryAbility(), GetSecondaryAbility());
    public override int GetCurrentStarLevel() =>
        HasExceededProgressionIndexCap() ? _unitProgression.GetStarLevelForProgressionIndex(_progressionIndex, Id) : BaseModel.GetCurrentStarLevel();
    public override int GetCurrentProgressionLevel() => HasExceededProgressionIndexCap() ? _progressionIndex : BaseModel.GetCurrentProgressionLevel();
    /// <summary>
    /// With a cap of 6, a unit on step 5 gets its next level from BaseModel, while units on 6 or 8
    /// get 6.
    /// </summary>
    public override int GetNextProgressionLevel() => HasReachedProgressionIndexCap() ? _progressionIndex : BaseModel.GetNextProgressionLevel();
    public override int GetAbilityVariablesMultiplierPercentage() => HasExceededProgressionIndexCap()
        ? _unitProgression.GetAbilityVariablesMultiplierPercentageForProgressionIndex(_progressionIndex, Id)
        : BaseModel.GetAbilityVariablesMultiplierPercentage();
    public override UnitRarity? GetRarity() =>
        HasExceededProgressionIndexCap() ? _unitProgression.GetRarityForProgressionIndex(_progressionIndex, Id) : BaseModel.GetRarity();
    public override List<UnitUpgrade> GetUpgrades() => HasExceededMaxRankAllowedToHaveUpgradesApplied() ? [] : BaseModel.GetUpgrades();
    public override UnitLockedType GetLockedType() => _overrideLockedType ?? BaseModel.GetLockedType();

    /// <summary>
    /// The level of the primary ability decides for the active abilities, and that of the secondary
    /// ability for the passive ones below.
    /// </summary>
    public override List<UnitAbility>? GetActiveAbilities() =>
        GetAbilityLevel(true) > _maxAbilityLevel ? _unitProgression.GetAbilities(Id, isActive: true, _maxAbilityLevel) : BaseModel.GetActiveAbilities();
    public override List<UnitAbility>? GetPassiveAbilities() =>
        GetAbilityLevel(false) > _maxAbilityLevel ? _unitProgression.GetAbilities(Id, isActive: false, _maxAbilityLevel) : BaseModel.GetPassiveAbilities();
    public override List<UnitAbility> GetAbilities() => this.JoinAbilities();
    public override List<UnitAbility> GetSortedAbilities() => this.SortAbilities(_unitProgression);
    public override UnitAbility GetPrimaryAbility() =>
        GetAbilityLevel(true) > _maxAbilityLevel ? _unitProgression.GetAbility(Id, isPrimary: true, _maxAbilityLevel) : BaseModel.GetPrimaryAbility();
    public override UnitAbility GetSecondaryAbility() =>
        GetAbilityLevel(false) > _maxAbilityLevel ? _unitProgression.GetAbility(Id, isPrimary: false, _maxAbilityLevel) : BaseModel.GetSecondaryAbility();
    /// <summary>
    /// Asks with the smaller of actual and allowed values for both level and step, so the two
    /// limits hold independently of each other.
    /// </summary>
    public override StatefulAbilityConfiguration GetPrimaryAbilityConfig() =>
        _unitProgression.GetPrimaryAbilityConfig(Id, GetCappedAbilityLevel(true), GetCappedProgressionIndex());
    public override StatefulAbilityConfiguration GetSecondaryAbilityConfig() =>
        _unitProgression.GetSecondaryAbilityConfig(Id, GetCappedAbilityLevel(false), GetCappedProgressionIndex());

    /// <summary>
    /// Refuses from the rank limit on, in step with GetUpgrades, which is empty from the same rank.
    /// </summary>
    public override OperationRequirements CanUpgradeBeApplied(int upgradeIndex) =>
        HasExceededMaxRankAllowedToHaveUpgradesApplied() ? OperationRequirements.IsAtMaxRank : BaseModel.CanUpgradeBeApplied(upgradeIndex);
    /// <summary>
    /// A level equal to the limit is refused too, since one more upgrade would pass it.
    /// </summary>
    public override OperationRequirements CanAbilityBeUpgraded(bool isPrimaryAbility) => GetAbilityLevel(isPrimaryAbility) >= _maxAbilityLevel
        ? OperationRequirements.MissingExtraRequirements
        : BaseModel.CanAbilityBeUpgraded(isPrimaryAbility);
    public override bool IsMaxedOutAtRarity(UnitRarity unitRarity) => _unitProgression.IsUnitMaxedOutAtRarity(Id, unitRarity);
    public override List<ResourceAmount> GetUnitProgressionChangeCosts() => throw new NotImplementedException();
    public override List<List<ResourceAmount>> GetUnitProgressionChangeOrUnlockCosts() => throw new NotImplementedException();
    public override bool IsPendingPromotion() => throw new NotImplementedException();
    /// <summary>
    /// GetXp is not overridden in this class, so the limit is applied here: level 45 with a limit
    /// of 35 gives 35.
    /// </summary>
    public override int GetLevel() => Math.Min(_maxXpLevel.GetValue(), GetXp().CurrentLevel.GetValue());

    private bool HasExceededProgressionIndexCap() => _unitProgression.GetCurrentProgressionIndex(Id) > _progressionIndex;
    private bool HasReachedProgressionIndexCap() => _unitProgression.GetCurrentProgressionIndex(Id) >= _progressionIndex;
    private bool HasExceededMaxRankAllowedToHaveUpgradesApplied() => BaseModel.GetRank() > _maxRankAllowedToHaveUpgradesApplied;
    private Level GetAbilityLevel(bool isPrimary) => _unitProgression.GetAbilityLevel(Id, isPrimary, allowLockedLevelIfUnitIsUnlocked: false);
    private int GetCappedRank() => Math.Min(BaseModel.GetRank(), _maxRank);
    private int GetCappedProgressionIndex() => Math.Min(BaseModel.GetCurrentProgressionLevel(), _progressionIndex);

    /// <summary>
    /// With a limit of 26, level 30 gives 26 and level 20 stays 20.
    /// </summary>
    private Level GetCappedAbilityLevel(bool isPrimary)
    {
        Level level = GetAbilityLevel(isPrimary);
        return level > _maxAbilityLevel ? _maxAbilityLevel : level;
    }
}
