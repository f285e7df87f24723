using KalnBattle;

namespace KalnClient;

/// <summary>The visuals that run for each entity, one of a kind.</summary>
public class EntityToVisualsMap<TType, TVisuals> where TType : notnull where TVisuals : class
{
    private readonly Dictionary<EntityId, Dictionary<TType, TVisuals>> _map = [];

    public void AddEntityIfNotExisting(EntityId entityId) => _map.TryAdd(entityId, []);

    /// <summary>Forgets the entity's visuals without ending them.</summary>
    public void ClearEntity(EntityId entityId) => _map[entityId] = [];
    public bool HasVisualsFor(EntityId entityId, TType effectType) => _map.TryGetValue(entityId, out var visuals) && visuals.ContainsKey(effectType);
    public TVisuals? GetVisualsFor(EntityId entityId, TType effectType) => HasVisualsFor(entityId, effectType) ? _map[entityId][effectType] : null;

    /// <summary>The entity must be known, and without visuals of this kind.</summary>
    public void AddVisualsFor(EntityId entityId, TType effectType, TVisuals effectVisuals) => _map[entityId].Add(effectType, effectVisuals);
}

public sealed class EntityToTriggeredEffectVisualsMap : EntityToVisualsMap<EffectType, ATriggeredEffectVisualsBase>;
