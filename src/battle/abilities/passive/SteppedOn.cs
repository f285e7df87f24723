namespace KalnBattle;

/// <summary>Base of abilities that run when a unit steps on the owner, which dies of it.</summary>
public abstract class SteppedOnAbility(bool evenIfOverkilled = false) : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OnPreDeath(evenIfOverkilled, triggerOnSteppable: true) & DSL.OwnerIsTarget & DSL.HasDeathReason(DSL.Owner, DamageReason.Steppable) & Condition;

    /// <summary>A further condition. The unit that steps on the owner is the actor.</summary>
    protected virtual AbilityTrigger Condition => DSL.Yes;
}

public sealed class SpikyStingAbility() : SteppedOnAbility(evenIfOverkilled: true)
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AttackWithAttackDamage(DSL.Owner, DSL.Killer(DSL.Owner), DmgDamage(abilityState), AbilityType);
}
