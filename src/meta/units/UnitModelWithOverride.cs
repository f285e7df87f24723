/*
 * Wraps a unit model and answers each question from a replacement value if one was given,
 * otherwise from the wrapped model. Each constructor fills a different group of fields: a
 * progression step with rank, ability level and stats, or only rarity and stars, or a list of
 * ability modifiers. Most getters first ask Has whether both a progression service and a step are
 * present, and then calculate from the configuration for that step. Stats are built in layers,
 * from step, rank and items up to single stat overrides, and power is calculated from the finished
 * stats.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>A unit of which some values are replaced, for previews and for units that are lent.</summary>
public class UnitModelWithOverride : AWrapperUnitModel
{
    public readonly record struct StatOverride(ItemStat Stat, int Value);

    private readonly UnitLockedType? _lockedType;
    private readonly UnitRarity? _rarity;
    private readonly int? _currentStars;
    private readonly int? _progressionIndex;
    private readonly int? _rank;
    private readonly Level? _abilityLevel;
    private readonly List<UnitModifier>? _unitModifiers;
    private readonly bool _includeRarityInUnitId;
    private readonly bool _isBorrowed;
    private readonly AutomaticItemLevel _automaticItemLevel;
    private readonly IUnitProgression? _unitProgression;
    private readonly List<StatOverride>? _statOverrides;
    private readonly ModifierBuilder? _modifierBuilder;
    /// <summary>
    /// Once set, this id is also used for the lookups in the progression service, while answers
    /// from BaseModel still belong to the wrapped unit.
    /// </summary>
    private string? _id;

    public UnitModelWithOverride(
        IUnitModel source, int? progressionIndex, IUnitProgression unitProgression, int? rank = null, Level? abilityLevel = null,
        bool includeRarityInUnitId = false, UnitLockedType? lockedType = null, List<StatOverride>? statOverrides = null, bool isBorrowed = false,
        AutomaticItemLevel automaticItemLevel = AutomaticItemLevel.None) : base(source)
    {
        (_progressionIndex, _unitProgression, _rank, _abilityLevel, _includeRarityInUnitId) =
            (progressionIndex, unitProgression, rank, abilityLevel, includeRarityInUnitId);
        (_lockedType, _statOverrides, _isBorrowed, _automaticItemLevel) = (lockedType, statOverrides, isBorrowed, automaticItemLevel);
        // Without a step, rarity and stars stay null and the getters fall back to the wrapped
        // model.
        if (progressionIndex is not { } index) return;
        _rarity = unitProgression.GetRarityForProgressionIndex(index, source.Id);
        _currentStars = unitProgression.GetStarLevelForProgressionIndex(index, source.Id);
    }

    public UnitModelWithOverride(
        IUnitModel source, UnitRarity? rarity, UnitLockedType? lockedType = null, int? currentStars = null, bool isBorrowed = false,
        AutomaticItemLevel automaticItemLevel = AutomaticItemLevel.None) : base(source) =>
        (_rarity, _lockedType, _currentStars, _isBorrowed, _automaticItemLevel) = (rarity, lockedType, currentStars, isBorrowed, automaticItemLevel);

    /// <summary>
    /// No step is set here, so Has stays false and stats come from the wrapped model. The
    /// progression service is still used for power, for sorting abilities and for the check on
    /// maxed-out units.
    /// </summary>
    public UnitModelWithOverride(IKalnLogger logger, IUnitModel source, List<UnitModifier>? unitModifiers, IUnitProgression unitProgression) : base(source) =>
        (_unitModifiers, _unitProgression, _modifierBuilder) = (unitModifiers, unitProgression, new(logger, unitModifiers));

    public override string Id => _id ?? BaseModel.Id;
    public void SetId(string id) => _id = id;

    /// <summary>
    /// The rarity is part of the id only on request. A unit without a rarity then counts as Common.
    /// </summary>
    public override UnitConfigId UnitId =>
        _includeRarityInUnitId ? new(Id, (GetRarity() ?? UnitRarity.Common).ToRarity(), _isBorrowed) : new(Id, _isBorrowed);
    public override int GetRank() => _rank ?? BaseModel.GetRank();

    public override UnitStats GetStats()
    {
        UnitStats stats = GetStatsWithoutOverrides();
        // Overrides come last and replace the calculated value instead of adding to it: a stat of
        // 80 with an override of 50 ends at 50. If a stat is listed twice, the later entry is
        // applied last.
        foreach (StatOverride stat in _statOverrides ?? []) stats.Set(stat.Stat, stat.Value);
        return stats;
    }

    /// <summary>
    /// Step 4 asks for the stats of step 5. Rank, items and stat overrides have no part in this
    /// result.
    /// </summary>
    public override UnitStats GetNextProgressionLevelStats() =>
        Has(out var progression, out int index) ? progression.GetStats(Id, index + 1) : BaseModel.GetNextProgressionLevelStats();
    public override UnitXp GetXp() => Has(out var progression, out int index) ? progression.GetXpForUnit(Id, index) : BaseModel.GetXp();
    /// <summary>
    /// Needs only the progression service, not a step: without one, the wrapped model's step is
    /// used. Because GetStats is called here, stat overrides change the power too.
    /// </summary>
    public override int GetPower() => _unitProgression?.GetPowerForPvpUnit(
        Id, _progressionIndex ?? BaseModel.GetCurrentProgressionLevel(), GetStats(), GetProperties(), GetPrimaryAbility(), GetSecondaryAbility())
        ?? BaseModel.GetPower();
    /// <summary>
    /// The step decides the stars when there is one. The separate star value counts only without a
    /// step, and the wrapped model comes last.
    /// </summary>
    public override int GetCurrentStarLevel() => Has(out var progression, out int index)
        ? progression.GetStarLevelForProgressionIndex(index, Id)
        : _currentStars ?? BaseModel.GetCurrentStarLevel();
    public override int GetCurrentProgressionLevel() => Has(out _, out int index) ? index : BaseModel.GetCurrentProgressionLevel();
    public override int GetNextProgressionLevel() => Has(out _, out int index) ? index + 1 : BaseModel.GetNextProgressionLevel();
    public override int GetAbilityVariablesMultiplierPercentage() => Has(out var progression, out int index)
        ? progression.GetAbilityVariablesMultiplierPercentageForProgressionIndex(index, Id)
        : BaseModel.GetAbilityVariablesMultiplierPercentage();
    public override UnitRarity? GetRarity() =>
        Has(out var progression, out int index) ? progression.GetRarityForProgressionIndex(index, Id) : _rarity ?? BaseModel.GetRarity();
    public override UnitLockedType GetLockedType() => _lockedType ?? BaseModel.GetLockedType();

    /// <summary>
    /// The service cannot be missing when an ability level is set, because the one constructor that
    /// accepts a level also requires the service.
    /// </summary>
    public override List<UnitAbility>? GetActiveAbilities() =>
        _abilityLevel is { } level ? _unitProgression!.GetAbilities(Id, isActive: true, level) : BaseModel.GetActiveAbilities();
    public override List<UnitAbility>? GetPassiveAbilities() =>
        _abilityLevel is { } level ? _unitProgression!.GetAbilities(Id, isActive: false, level) : BaseModel.GetPassiveAbilities();
    public override List<UnitAbility> GetAbilities() => this.JoinAbilities();
    public override List<UnitAbility> GetSortedAbilities() => _unitProgression == null ? BaseModel.GetSortedAbilities() : this.SortAbilities(_unitProgression);
    public override UnitAbility GetPrimaryAbility() =>
        _abilityLevel is { } level ? _unitProgression!.GetAbility(Id, isPrimary: true, level) : BaseModel.GetPrimaryAbility();
    public override UnitAbility GetSecondaryAbility() =>
        _abilityLevel is { } level ? _unitProgression!.GetAbility(Id, isPrimary: false, level) : BaseModel.GetSecondaryAbility();

    /// <summary>
    /// With a step, the configuration is calculated for that step, at the replaced ability level or
    /// else at the level the wrapped model reports. Modifiers are applied last, to either result.
    /// </summary>
    public override StatefulAbilityConfiguration GetPrimaryAbilityConfig() => GetModifiedAbilityConfiguration(
        GetPrimaryAbility().Id,
        Has(out var progression, out int index)
            ? progression.GetPrimaryAbilityConfig(Id, _abilityLevel ?? BaseModel.GetPrimaryAbilityConfig().AbilityState.Level, index)
            : BaseModel.GetPrimaryAbilityConfig());
    public override StatefulAbilityConfiguration GetSecondaryAbilityConfig() => GetModifiedAbilityConfiguration(
        GetSecondaryAbility().Id,
        Has(out var progression, out int index)
            ? progression.GetSecondaryAbilityConfig(Id, _abilityLevel ?? BaseModel.GetSecondaryAbilityConfig().AbilityState.Level, index)
            : BaseModel.GetSecondaryAbilityConfig());
    /// <summary>
    /// The caller's state decides level and multiplier here, so the replaced step and ability level
    /// have no effect.
    /// </summary>
    public override StatefulAbilityConfiguration GetAbilityConfig(string abilityId, AbilityState abilityState) =>
        GetModifiedAbilityConfiguration(abilityId, BaseModel.GetAbilityConfig(abilityId, abilityState));
    public override StatefulAbilityConfiguration GetAbilityConfig(string abilityId) =>
        GetModifiedAbilityConfiguration(abilityId, BaseModel.GetAbilityConfig(abilityId));

    public override bool IsMaxedOutAtRarity(UnitRarity unitRarity) =>
        _unitProgression?.IsUnitMaxedOutAtRarity(Id, unitRarity) ?? BaseModel.IsMaxedOutAtRarity(unitRarity);
    /// <summary>
    /// A replaced ability level is also reported as the level of the unit.
    /// </summary>
    public override int GetLevel() => _abilityLevel?.GetValue() ?? BaseModel.GetLevel();

    /// <summary>
    /// Step 0 is a valid step, so the index handed out means something only when the result is
    /// true; without a step it is 0 as well.
    /// </summary>
    private bool Has([System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out IUnitProgression? unitProgression, out int progressionIndex)
    {
        (unitProgression, progressionIndex) = (_unitProgression, _progressionIndex ?? 0);
        return unitProgression != null && _progressionIndex != null;
    }

    /// <summary>
    /// Without a step the wrapped model answers alone, and a replaced rank does not change the
    /// stats. With a step but no rank, the service uses its stats for the step only. Items are
    /// looked at only when both step and rank are given.
    /// </summary>
    private UnitStats GetStatsWithoutOverrides()
    {
        if (!Has(out var progression, out int index)) return BaseModel.GetStats();
        if (_rank is not { } rank) return progression.GetStats(Id, index);
        if (_automaticItemLevel == AutomaticItemLevel.None) return progression.GetStats(Id, index, rank);
        // One item is chosen for each slot, fitting the rarity of the replaced step. MaxedOut
        // takes the items at their highest level, and the other remaining choice takes them at
        // level one.
        List<IItemModel> items = progression.GetFirstEquippableItemForEachSlotForUnitFromConfig(
            Id, GetRarity() ?? UnitRarity.Common, _automaticItemLevel == AutomaticItemLevel.MaxedOut ? ItemLevelOption.MaxLevel : ItemLevelOption.One);
        return progression.GetStats(Id, index, rank, items);
    }

    /// <summary>
    /// Without modifiers or an ability id, the same configuration object is returned. Otherwise a
    /// new one is made that keeps the ability state. The builder exists whenever the modifier list
    /// does, since one constructor sets both.
    /// </summary>
    private StatefulAbilityConfiguration GetModifiedAbilityConfiguration(string? abilityId, StatefulAbilityConfiguration configuration) =>
        _unitModifiers is not { Count: > 0 } || abilityId == null
            ? configuration
            : new(configuration.AbilityState, _modifierBuilder!.TryApplyModifierToAbility(abilityId, configuration));
}
