namespace KalnBattle;

/// <summary>Unless the owner has used its ability.</summary>
public sealed class RegenerationAbility : OwnTurnAbility
{
    protected override IAbilityTrigger CreateTrigger() => (AbilityTrigger)base.CreateTrigger() & !DSL.HasOwnersActiveAbilityBeenUsed;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.Heal(DSL.Owner, DSL.Owner, Variable(Var.hpToHeal, abilityState));
}
