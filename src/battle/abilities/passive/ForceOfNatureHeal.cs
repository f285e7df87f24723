namespace KalnBattle;

/// <summary>The owner's healing jumps to a wounded friend next to the target, and from there to the next one.</summary>
public sealed class ForceOfNatureHealAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.UnitHealed) & DSL.OwnerIsActor;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var wounded = DSL.UnitsWithStatBiggerThan(
            DSL.AdjacentFriends(DSL.Caster, DSL.Target, unique: true), StatType.Health, StatPart.Missing, DSL.Zero);
        return DSL.Heal(DSL.Owner, DSL.PickRandomly(wounded, 1), Variable(Var.hpToHeal, abilityState));
    }
}
