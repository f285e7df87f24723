/*
 * Keeps the references to a battle's models under IDs that GetUnitIdForUniverse has converted.
 * Adding, checking and getting all convert the ID in the same way, and a lookup would miss its
 * entry if one of them didn't. Models are added first and then fetched by ID until the dictionary
 * is cleared.
 */
using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

/// <summary>The models of a battle's units. An ID finds the same model with and without a level.</summary>
public sealed class UnitIdToPrefabDictionary(IKalnLogger? logger)
{
    private readonly OrderedDictionary<string, AssetBundleBattleReference> _dictionary = [];
    private readonly IKalnLogger _logger = logger!;

    public bool HasPrefabForUnitId(string configUnitId) => _dictionary.ContainsKey(UnitNamingConventions.GetUnitIdForUniverse(configUnitId));

    /// <summary>The id must be new.</summary>
    public void Add(string configUnitId, AssetBundleBattleReference battleReference) =>
        _dictionary.Add(UnitNamingConventions.GetUnitIdForUniverse(configUnitId), battleReference);

    public void Clear() => _dictionary.Clear();

    public NullableRef<SceneObject> Get(string configUnitId)
    {
        var prefabUnitId = UnitNamingConventions.GetUnitIdForUniverse(configUnitId);
        if (_dictionary.TryGetValue(prefabUnitId, out var reference)) return new(reference.GetPrefab());
        // A missing model is logged with the given ID, the converted one and all known keys, which
        // shows whether the conversion or the registration went wrong. The caller gets a null
        // reference, not an exception.
        _logger.Log(
            "UnitIdToPrefabDictionary: No unit prefab found for ID", LogTopic.BattleVisuals, LogLevel.Error,
            StackDict.New("unitId", configUnitId, "prefabUnitId", prefabUnitId, "unitIds", string.Join(",", _dictionary.Keys)));
        return NullableRef<SceneObject>.Null;
    }
}
