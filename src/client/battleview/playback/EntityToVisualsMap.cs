using KalnBattle;

namespace KalnClient;

/// <summary>The running visuals of each entity, with at most one for each type.</summary>
public class EntityToVisualsMap<TType, TVisuals> where TType : notnull where TVisuals : class
{
    private readonly Dictionary<EntityId, Dictionary<TType, TVisuals>> _map = [];

    public void AddEntityIfNotExisting(EntityId entityId) => _map.TryAdd(entityId, []);

    /// <summary>Removes the entity's visuals from the map without ending them.</summary>
    public void ClearEntity(EntityId entityId) => _map[entityId] = [];
    public bool HasVisualsFor(EntityId entityId, TType effectType) => _map.TryGetValue(entityId, out var visuals) && visuals.ContainsKey(effectType);
    public TVisuals? GetVisualsFor(EntityId entityId, TType effectType) => HasVisualsFor(entityId, effectType) ? _map[entityId][effectType] : null;

    /// <summary>Adds visuals. The entity has to be known and must not have visuals of this type yet.</summary>
    public void AddVisualsFor(EntityId entityId, TType effectType, TVisuals effectVisuals) => _map[entityId].Add(effectType, effectVisuals);
}

public sealed class EntityToTriggeredEffectVisualsMap : EntityToVisualsMap<EffectType, ATriggeredEffectVisualsBase>;
