using KalnBattle.Missing;
using KalnCore;

namespace KalnBattle.AI;

/// <summary>The utilities of one battle, built when first asked for, and their weights.</summary>
public sealed class UtilitiesDatabase : IUtilitiesDatabase
{
    readonly UtilitiesConfiguration _utilitiesConfig = [];

    public UtilitiesDatabase(
        DSLFactory dsl, IBattleQuery query, IMatchState state, UtilitiesConfiguration utilitiesConfig, IPathfinders pathfinders, IPseudoRNG random,
        IKalnLogger logger, IEffectsQuery effectQuery)
    {
        var defaults = utilitiesConfig.GetValueOrDefault(UtilityConfigCollectionType.Default) ?? [];
        foreach (var (type, weights) in utilitiesConfig)
        {
            var merged = new UtilitiesConfigCollection();
            if (type != UtilityConfigCollectionType.Default) merged.Add(defaults);
            merged.Add(weights);
            _utilitiesConfig.Add(type, merged);
        }
    }

    /// <summary>To be called before the first utility is asked for: playbooks need the registry themselves.</summary>
    public void Init(PlaybookDatabase playbookDatabase) { }

    public IUtility GetUtility(UtilityType utilityType, UtilityConfigCollectionType utilityConfigType) =>
        MissingService.Of<IUtility>($"The utility {utilityType}");

    /// <summary>Collections fall back on the default one, and that on no weights at all.</summary>
    public UtilityConfig GetUtilityConfig(UtilityType utilityType, UtilityConfigCollectionType utilityCollectionType)
    {
        if (_utilitiesConfig.GetValueOrDefault(utilityCollectionType)?.GetValueOrDefault(utilityType) is { } weights) return weights;
        return utilityCollectionType == UtilityConfigCollectionType.Default ? [] : GetUtilityConfig(utilityType, UtilityConfigCollectionType.Default);
    }
}
