namespace KalnBattle;

/// <summary>Base of announced attacks. At the start of the attacker's next turn it runs a triggered ability against the owner of the effect, and the effect ends.</summary>
public abstract class APendingAttackEffect(AbilityOrEffect? sourceAbility = null) : ABondEffect(sourceAbility)
{
    public override int Priority => -1000;
    protected override bool RemoveOnBondedEntityDeath => !IsExecutedIfOwnerDies();

    protected abstract TargetsSelector GetAttackingUnitSelector(IEntity effect);
    protected abstract TriggeredAbilityType GetTriggeredAbilityType();

    /// <summary>Whether the attack takes place even when the bonded attacker has died.</summary>
    protected abstract bool IsExecutedIfOwnerDies();

    protected virtual AbilityTrigger GetAttackTrigger(IEntity effect) => DSL.IsTurnOf(GetAttackingUnitSelector(effect));
    protected TargetsSelector GetOwnerTileSelector(IEntity owner) => DSL.WithInstanceId(owner.Id);

    protected virtual AbilityBehaviour GetAttackBehaviour(IEntity owner, IEntity effect)
    {
        var attacker = GetAttackingUnitSelector(effect);
        return DSL.TriggerAbility(
            attacker, GetTriggeredAbilityType(), actor: attacker, caster: attacker, target: GetOwnerTileSelector(owner), selectionType: UnitSelectionType.Any);
    }

    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.TurnStart_DelayedAttacks
            ? React(GetAttackTrigger(effect), GetAttackBehaviour(entities.Owner, effect) & GetRemoveEffectBehaviour(effect))
            : base.CreateHandleTriggerAbilitiesInternal(entities, effect, triggerType);
}
