namespace KalnBattle;

/// <summary>Heals the owner at the start of its turn, unless its active ability is used up.</summary>
public sealed class RegenerationAbility : OwnTurnAbility
{
    protected override IAbilityTrigger CreateTrigger() => (AbilityTrigger)base.CreateTrigger() & !DSL.HasOwnersActiveAbilityBeenUsed;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.Heal(DSL.Owner, DSL.Owner, Variable(Var.hpToHeal, abilityState));
}
