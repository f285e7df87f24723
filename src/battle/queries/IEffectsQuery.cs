using KalnCore;

namespace KalnBattle;

/// <summary>Answers which effects are active, with their owners and targets. The caller may change the returned lists.</summary>
public interface IEffectsQuery : IEffectsDatabase
{
    EffectWithTarget? GetEffectTargetingEntity(IEntity entity, EffectType effectType);
    bool IsEffectTarget(IEntity target, EffectType effectType, bool onlyActive = false);
    bool IsTargetOfOneOfEffects(IEntity target, ICollection<EffectType> effectTypes, bool onlyActive = false);
    bool IsOwnerOfOneOfEffects(IEntity entity, ICollection<EffectType> effectTypes, bool onlyActive = false);
    OrderedSet<EffectWithTarget> GetAllEffectsTargetingEntity(IEntity entity);

    /// <param name="owner">The owner of the effects; null for the effects of all owners.</param>
    List<EffectWithTarget> GetActiveEffectsWithTargets(IEntity? owner = null);

    List<EffectWithTarget> GetEffectsBySourceEntity(IEntity source);
}

/// <summary>An active effect, as it was at the time of the query.</summary>
public record struct EffectWithTarget
{
    public IEntity EffectEntity;
    public EffectType EffectType;

    /// <summary>The owner of the effect; null when it no longer exists.</summary>
    public IEntity? Owner;

    /// <summary>The behaviour of the effect type, which all effects of this type share.</summary>
    public IEffect Action;

    public List<EntityId> TargetIds;
    public bool IsActive;
}
