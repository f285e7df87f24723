using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

/// <summary>The terms of all texts.</summary>
public static partial class KalnLocalization
{
    public static partial class Units
    {
        public static string UnitShortNameTerm(string unitId)
        {
            var term = $"Units/{UnitNamingConventions.GetUnitIdForUniverse(unitId)}_ShortName";
            if (Terms.Has(term)) return term;
            KalnViewLogger.Log("Unit short name not translated yet", LogTopic.Localization, LogLevel.Warning, StackDict.New("unitId", unitId));
            return "Units/NotLocalized";
        }
    }
}
