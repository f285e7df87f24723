using System.Globalization;
using KalnCore;

namespace KalnBattle;

/// <summary>The ids of units in the configuration: the unit, then its level and its affinity, each after a colon if present.</summary>
public static class UnitNamingConventions
{
    public static string GetUnitIdWithoutLevel(string? configUnitId) => Before(configUnitId, ':');
    public static string GetUnitIdWithoutSeparatorSuffix(string? configUnitId) => Before(configUnitId, ':');
    public static string GetUnitIdWithoutRarity(string? configUnitId) => Before(configUnitId, ':');
    public static string GetUnitIdWithoutSuffix(string? unitId) => Before(unitId, '_');

    /// <summary>The id without level, followed by the affinity if it has one.</summary>
    public static string GetUnitIdForUniverse(string? configUnitId)
    {
        if (string.IsNullOrEmpty(configUnitId)) return "";
        string id = GetUnitIdWithoutLevel(configUnitId);
        return GetAffinityFromUnitId(configUnitId) is { } affinity ? $"{id}_{affinity}" : id;
    }

    public static string GetUnitIdWithLevel(string? rawUnitId, int level) => string.IsNullOrEmpty(rawUnitId) ? "" : $"{rawUnitId}:{level}";
    public static string GetUnitIdWithLevel(string? rawUnitId, UnitLevel level) => GetUnitIdWithLevel(rawUnitId, (int)level);

    /// <summary>The level in the id; 1 when it has none.</summary>
    public static UnitLevel GetLevelFromUnitId(string unitId)
    {
        string[] parts = unitId.Split(':');
        return parts.Length > 1 && int.TryParse(parts[1], NumberStyles.Integer, CultureInfo.InvariantCulture, out int level) ? (UnitLevel)level : (UnitLevel)1;
    }

    public static UnitAffinity? GetAffinityFromUnitId(string unitId)
    {
        string[] parts = unitId.Split(':');
        return parts.Length > 2 && Enum.TryParse(parts[2], out UnitAffinity affinity) && Enum.IsDefined(affinity) ? affinity : null;
    }

    /// <summary>The affinity whose colour occurs in the faction's id.</summary>
    public static bool TryGetAffinityFromFactionIdSlow(string factionId, out UnitAffinity affinity)
    {
        // The order matters for an id with two colours: the first of these counts.
        foreach (UnitAffinity candidate in (ReadOnlySpan<UnitAffinity>)[UnitAffinity.Green, UnitAffinity.Red, UnitAffinity.Black, UnitAffinity.White, UnitAffinity.Blue])
        {
            if (!factionId.Contains(candidate.ToString(), StringComparison.Ordinal)) continue;
            affinity = candidate;
            return true;
        }
        affinity = default;
        return false;
    }

    private static string Before(string? id, char separator)
    {
        if (string.IsNullOrEmpty(id)) return "";
        int end = id.IndexOf(separator);
        return end < 0 ? id : id[..end];
    }
}
