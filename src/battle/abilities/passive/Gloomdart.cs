namespace KalnBattle;

/// <summary>Resets the owner's active ability when its ranged attack kills an enemy.</summary>
public sealed class Gloomdart_ResetAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.PostUnitKill) & DSL.OwnerIsActor & DSL.AreEnemies(DSL.Owner, DSL.Target) & DSL.IsNormalAttackOrSmite(DSL.TriggeringAbility)
        & DSL.IsRangedAttack();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.ResetActiveAbility(DSL.Owner);
}
