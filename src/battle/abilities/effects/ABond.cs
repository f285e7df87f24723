namespace KalnBattle;

/// <summary>
/// Base of effects that tie their owner to one other entity. A bond ends when that entity dies or leaves and, in some subclasses, when the two get too far
/// apart. Each bond is an effect of its own. A bond that was added without another entity lasts until it is removed.
/// </summary>
public abstract class ABondEffect(
    AbilityOrEffect? sourceAbility = null, UnitEffectType? unitEffectType = null, bool hasAutomaticActivation = true, UnitAffinity? affinity = null)
    : BaseEffect(sourceAbility, unitEffectType, hasAutomaticActivation, affinity)
{
    public override bool AlwaysCreateOneEntityPerEffect => true;

    /// <summary>The greatest distance between the two; null for any. It takes precedence over <see cref="Adjacent"/>.</summary>
    protected virtual int? Range => null;

    /// <summary>Whether the two must stay next to each other.</summary>
    protected virtual bool Adjacent => false;

    protected virtual bool RemoveOnBondedEntityDeath => true;

    protected static EntityId BondedEntityId(IEntity effect) =>
        effect.TryGetComponent<BondComponent>(out var bond) ? bond.BondedEntityId : EntityId.NO_ENTITY;

    protected TargetsSelector BondedEntitySelector(IEntity effect) => DSL.WithInstanceId(BondedEntityId(effect));

    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType)
    {
        if (!effect.HasComponent<BondComponent>()) return null;
        return triggerType switch
        {
            EventTriggerType.UnitRemoved or EventTriggerType.PreUnitDeath_2 when RemoveOnBondedEntityDeath =>
                React(DSL.IsEntityWithIdTarget(BondedEntityId(effect)), GetRemoveEffectBehaviour(effect)),
            EventTriggerType.UnitPositionChanged_2 when Range is { } range =>
                React(!DSL.IsInRange(DSL.Owner, BondedEntitySelector(effect), DSL.Direct(range)), GetRemoveEffectBehaviour(effect)),
            EventTriggerType.UnitPositionChanged_2 when Adjacent =>
                React(!DSL.IsAdjacent(DSL.Owner, BondedEntitySelector(effect)), GetRemoveEffectBehaviour(effect)),
            _ => null,
        };
    }
}
