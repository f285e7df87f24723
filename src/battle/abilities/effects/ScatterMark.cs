namespace KalnBattle;

/// <summary>Marks a tile that a scattering attack may hit. It is bonded to the attacker. Each mark ends by itself, so that marks of other attackers on the same tile stay.</summary>
public sealed class ScatterMarkEffect(AbilityOrEffect sourceAbility, bool survivesAttacker) : ABondEffect(sourceAbility)
{
    protected override bool RemoveOnBondedEntityDeath => !survivesAttacker;

    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.TurnStart_DelayedAttacks
            ? React(DSL.IsTurnOf(BondedEntitySelector(effect)), GetRemoveEffectBehaviour(effect))
            : base.CreateHandleTriggerAbilitiesInternal(entities, effect, triggerType);
}
