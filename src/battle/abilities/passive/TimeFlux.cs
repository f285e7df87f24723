namespace KalnBattle;

/// <summary>Heals itself, and more after a heavy hit.</summary>
public sealed class TimeFluxAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnStart_Other) & DSL.IsOwnersTurn();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Heal(
        DSL.Owner, DSL.Owner,
        DSL.Min(
            DSL.Sum(Variable(Var.hpToHeal, abilityState), DSL.LastHitDamageTakenLastTurn(DSL.Owner)), Variable(Var.maxHpToHeal, abilityState)),
        new() { Scope = HealScope.UnitMember, RemoveEffects = false });
}
