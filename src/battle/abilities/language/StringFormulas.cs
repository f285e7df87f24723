/*
 * Produces strings for abilities, mostly unit ids and visual ids, from a fixed text, a selected
 * unit or a unit configuration. A null result means that there is no string, and callers have to
 * check for it.
 */
using KalnCore;

namespace KalnBattle;

public sealed class DirectStringFormula(string? text) : IStringFormula
{
    /// <summary>
    /// Wrapped once, because the text is the same for every calculation.
    /// </summary>
    private readonly NullableRef<string> _string = new(text);

    public NullableRef<string> Calculate(in AbilityEntities entities) => _string;
}

/// <summary>A unit id with the level of another unit.</summary>
public sealed class UnitIdWithLevelStringFormula(string baseUnitId, ITargetsSelector levelProviderUnit) : IStringFormula
{
    public NullableRef<string> Calculate(in AbilityEntities entities)
    {
        if (levelProviderUnit.SelectUnit(entities) is not { } unit) return NullableRef<string>.Null;
        // Only the level is taken from the provider's id; the rest comes from the base id.
        return UnitNamingConventions.GetUnitIdWithLevel(baseUnitId, UnitNamingConventions.GetLevelFromUnitId(unit.GetUnitId()));
    }
}

public sealed class UnitIdFormula(ITargetsSelector unitSelector) : IStringFormula
{
    public NullableRef<string> Calculate(in AbilityEntities entities) => unitSelector.SelectUnit(entities)?.GetUnitId();
}

/// <summary>The visual id of the unit.</summary>
public sealed class VisualUnitIdFormula(ITargetsSelector unitSelector) : IStringFormula
{
    /// <summary>
    /// Any unit is accepted, so a dead one still has its visual id.
    /// </summary>
    public NullableRef<string> Calculate(in AbilityEntities entities) => unitSelector.SelectUnit(entities, UnitSelectionType.Any)?.GetVisualUnitId();
}

/// <summary>The visual id of a configured unit, or else its own id.</summary>
public sealed class UnitVisualIdFromUnitId(IBattleQuery query, IStringFormula unitId) : IStringFormula
{
    /// <summary>
    /// An unknown id gives null, while a known unit with an empty visual id falls back to its own
    /// id.
    /// </summary>
    public NullableRef<string> Calculate(in AbilityEntities entities) =>
        unitId.Calculate(entities)?.Value is not { } id || query.GetUnitConfig(id) is not { } configuration ? null
        : string.IsNullOrEmpty(configuration.VisualId) ? configuration.Id
        : configuration.VisualId;
}
