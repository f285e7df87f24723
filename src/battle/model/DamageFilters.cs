/*
 * Describes which recorded damage a statistic counts, by filters on the attacker, the target and
 * the damage itself. IDamageFilter has no members, so code that holds a filter must test its
 * concrete type before it can call Match.
 */
namespace KalnBattle;

/// <summary>Selects recorded damage for the battle statistics.</summary>
public struct DamageEventFilters
{
    public List<IUnitFilter>? AttackerFilters;
    public List<IUnitFilter>? TargetFilters;
    public IDamageFilter? DamageFilter;
    public FilterOptions FilterOption;

    /// <summary>
    /// A plain default value leaves FilterOption at zero, so ask for this one to get the option
    /// set; the three filters stay null.
    /// </summary>
    public static DamageEventFilters Default => new() { FilterOption = FilterOptions.IncludeAttackerChildren };
}

public interface IDamageFilter;

public readonly struct AbilityDamageFilter : IDamageFilter;

public readonly struct CriticalDamageFilter : IDamageFilter;

public readonly struct DamageTypeFilter(DamageType damageType) : IDamageFilter
{
    public readonly DamageType DamageType = damageType;

    public bool Match(DamageType damageType) => DamageType == damageType;
}

public readonly struct DamageProfileTypeFilter(DamageProfileType damageProfileType) : IDamageFilter
{
    public readonly DamageProfileType DamageProfileType = damageProfileType;

    public bool Match(DamageProfileType damageProfileType) => DamageProfileType == damageProfileType;
}
