namespace KalnBattle;

/// <summary>Heals the owner at the start of its turn, by more if the last hit in the previous turn was heavy.</summary>
public sealed class TimeFluxAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnStart_Other) & DSL.IsOwnersTurn();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Heal(
        DSL.Owner, DSL.Owner,
        DSL.Min(
            DSL.Sum(Variable(Var.hpToHeal, abilityState), DSL.LastHitDamageTakenLastTurn(DSL.Owner)), Variable(Var.maxHpToHeal, abilityState)),
        new() { Scope = HealScope.UnitMember, RemoveEffects = false });
}
