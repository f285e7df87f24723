namespace KalnBattle;

/// <summary>A shot that kills lets the owner use its ability again.</summary>
public sealed class Gloomdart_ResetAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.PostUnitKill) & DSL.OwnerIsActor & DSL.AreEnemies(DSL.Owner, DSL.Target) & DSL.IsNormalAttackOrSmite(DSL.TriggeringAbility)
        & DSL.IsRangedAttack();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.ResetActiveAbility(DSL.Owner);
}
