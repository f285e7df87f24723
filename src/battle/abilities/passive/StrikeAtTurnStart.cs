namespace KalnBattle;

/// <summary>Base of abilities that strike an adjacent enemy at the start of the owner's turn.</summary>
public abstract class StrikeAtTurnStart : BaseTriggeredAbility
{
    private TargetsSelector PossibleTargets => DSL.Damageable(DSL.AdjacentEnemies(DSL.Owner, unique: true));

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnStart_Actions) & DSL.IsOwnersTurn() & DSL.AmountIsGreaterThanZero(PossibleTargets);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AttackWithAttackDamage(
        DSL.Caster, DSL.PickRandomly(PossibleTargets, 1), MinMaxDamage(abilityState), GetDamageProfile(), GetHits(), AbilityType);
}
