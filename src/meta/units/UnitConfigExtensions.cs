/*
 * Reads level statistics and affinity names from unit configuration, and tests whether a unit
 * passes a filter. The IsAMatch overloads differ in what they know of the unit: the one with a
 * progression looks the unit up by id, and the one with a model tests progress such as rank and
 * hands other filters to the one with UnitProperties. A filter that an overload does not handle
 * gives false, and so does null.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

public static class UnitConfigExtensions
{
    /// <summary>The statistics of a level. Levels above the last configured one have the same as that one.</summary>
    /// <exception cref="InvalidOperationException">The level is locked.</exception>
    public static TieredUnitStatConfigDto GetStatsForLevel(this TieredUnitConfigDto config, UnitLevel unitLevel) =>
        config.stats[Math.Min(unitLevel.ToZeroBasedIndex(), config.stats.Count - 1)];
}

public static class UnitAffinityExtensions
{
    /// <summary>
    /// GetName gives null for a value without a named member, and ToString then gives its number.
    /// </summary>
    public static string ToConfigString(this UnitAffinity unitAffinity) => Enum.GetName(unitAffinity) ?? unitAffinity.ToString();
}

public static class UnitFilterExtensions
{
    /// <summary>Only for filters that need nothing but the unit's id, such as those for a faction or trait.</summary>
    /// <param name="unitIdMightIncludeLevel">The id of the unit, with or without a level.</param>
    public static bool IsAMatch(this IUnitFilter? filter, string? unitIdMightIncludeLevel, IUnitProgression unitProgression, IKalnLogger logger)
    {
        string unitId = UnitNamingConventions.GetUnitIdWithoutLevel(unitIdMightIncludeLevel);
        switch (filter)
        {
            case UnitWithFactionFilter faction: return unitProgression.GetPropertiesForUnit(unitId)?.FactionId == faction.FactionId;
            case UnitWithQuestUnitIdFilter quest: return unitProgression.GetQuestUnitId(unitId) == quest.UnitId;
            // Comparing with true makes an unknown unit, or one without traits, a plain mismatch.
            case UnitWithTraitFilter trait: return unitProgression.GetPropertiesForUnit(unitId)?.Traits?.Contains(trait.Trait) == true;
            default:
                // Also reached with a null filter, for which the logged type name is null.
                logger.Log("UnitFilterExtensions.$IsAMatch() not implemented for filter type", LogLevel.Warning, StackDict.New("filter", filter?.GetType().Name));
                return false;
        }
    }

    /// <summary>
    /// Filters on progress are answered here, since UnitProperties holds no progress. A unit
    /// without a rarity fails the rarity test, because &gt;= with null is false.
    /// </summary>
    public static bool IsAMatch(this IUnitFilter? filter, IUnitModel unit) => filter switch
    {
        UnitAtMinimumProgressionIndexFilter minimum => unit.GetCurrentProgressionLevel() >= minimum.ProgressionIndex,
        UnitAtMinimumRankFilter minimum => unit.GetRank() >= minimum.Rank,
        UnitAtMinimumRarityFilter minimum => unit.GetRarity()?.ToRarity() >= minimum.Rarity,
        UnitAtMinimumXpLevelFilter minimum => unit.GetXp().CurrentLevel >= minimum.Level,
        UnitWithQuestUnitIdFilter => false,
        _ => filter.IsAMatch(unit.Id, unit.GetProperties()),
    };

    /// <summary>
    /// UnitWithoutTraitFilter compares with != true, so a unit whose Traits is null matches it,
    /// while the same unit fails the filters that compare with == true.
    /// </summary>
    public static bool IsAMatch(this IUnitFilter? filter, string unitId, UnitProperties unitProperties) => filter switch
    {
        UnitOrMachineFilter target => unitProperties.IsMachineOfWar ? target.IsMachine() : target.IsUnit(),
        UnitWithAffinityFilter affinity => unitProperties.Affinity == affinity.Affinity,
        UnitWithClassFilter unitClass => unitProperties.Class == unitClass.Class,
        UnitWithFactionFilter faction => unitProperties.FactionId == faction.FactionId,
        UnitWithFactionTraitFilter trait => unitProperties.Traits?.Contains(trait.FactionTrait) == true,
        UnitWithoutTraitFilter trait => unitProperties.Traits?.Contains(trait.Trait) != true,
        UnitWithTraitFilter trait => unitProperties.Traits?.Contains(trait.Trait) == true,
        UnitWithQuestUnitIdFilter quest => unitId == quest.UnitId,
        _ => false,
    };
}
