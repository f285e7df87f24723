using KalnCore;

namespace KalnBattle;

/// <summary>Which effects are in play, whose they are and whom they affect. Answers belong to the caller.</summary>
public interface IEffectsQuery : IEffectsDatabase
{
    EffectWithTarget? GetEffectTargetingEntity(IEntity entity, EffectType effectType);
    bool IsEffectTarget(IEntity target, EffectType effectType, bool onlyActive = false);
    bool IsTargetOfOneOfEffects(IEntity target, ICollection<EffectType> effectTypes, bool onlyActive = false);
    bool IsOwnerOfOneOfEffects(IEntity entity, ICollection<EffectType> effectTypes, bool onlyActive = false);
    OrderedSet<EffectWithTarget> GetAllEffectsTargetingEntity(IEntity entity);

    /// <param name="owner">None for the effects of all owners.</param>
    List<EffectWithTarget> GetActiveEffectsWithTargets(IEntity? owner = null);

    List<EffectWithTarget> GetEffectsBySourceEntity(IEntity source);
}

/// <summary>One effect in play, as it was when asked for.</summary>
public record struct EffectWithTarget
{
    public IEntity EffectEntity;
    public EffectType EffectType;

    /// <summary>None when no such entity exists.</summary>
    public IEntity? Owner;

    /// <summary>Shared by all effects of the type.</summary>
    public IEffect Action;

    public List<EntityId> TargetIds;
    public bool IsActive;
}
