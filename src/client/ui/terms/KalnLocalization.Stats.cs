/*
 * Builds the term key for a statistic's name from its string value; Survival.Names resolves it.
 */
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class Stats
    {
        public static string StatsNameTerm(ItemStat statType) => $"UnitDetails/Stat_{statType.GetStringValue()}_name";
    }
}
