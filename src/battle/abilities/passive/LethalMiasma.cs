namespace KalnBattle;

/// <summary>Damages all adjacent enemies at the start of the owner's turn.</summary>
public sealed class LethalMiasmaAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnStart_Actions) & DSL.IsOwnersTurn();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AttackWithAbilityDamage(
        DSL.Owner, DSL.AdjacentEnemies(DSL.Caster, unique: true), MinMaxDamage(abilityState), GetDamageProfile(), GetHits(), AbilityType);
}
