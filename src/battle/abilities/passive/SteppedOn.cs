namespace KalnBattle;

/// <summary>Runs when a unit has stepped on the owner, which is the end of it.</summary>
public abstract class SteppedOnAbility(bool evenIfOverkilled = false) : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OnPreDeath(evenIfOverkilled, triggerOnSteppable: true) & DSL.OwnerIsTarget & DSL.HasDeathReason(DSL.Owner, DamageReason.Steppable) & Condition;

    /// <summary>What else must hold. The one who steps is the actor.</summary>
    protected virtual AbilityTrigger Condition => DSL.Yes;
}

public sealed class SpikyStingAbility() : SteppedOnAbility(evenIfOverkilled: true)
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AttackWithAttackDamage(DSL.Owner, DSL.Killer(DSL.Owner), DmgDamage(abilityState), AbilityType);
}
