namespace KalnBattle;

// When friends of the Dominion kill or die, the owner's critical hits get stronger until its next critical hit.

public sealed class ActOfFaithAbility : BaseTriggeredAbility
{
    public static AbilityBehaviour AddActOfFaithEffect(DSLFactory dsl, IAbilityStateSelector abilityStateReference, TargetsSelector targetsSelector) =>
        dsl.AddEffect(EffectType.ActOfFaith_Effect, abilityStateReference, targetsSelector);

    private AbilityTrigger IsFaithfulFriend(TargetsSelector unit) => DSL.HasTrait(unit, UnitTrait.Dominion) & DSL.AreFriends(unit, DSL.Owner);

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OnPreDeath(triggerOnOverkill: true, triggerOnSteppable: false) & (IsFaithfulFriend(DSL.Actor) | IsFaithfulFriend(DSL.Target))
        & !DSL.IsUnitWithStatAmount(DSL.Owner, StatType.CriticalDamage, StatPart.Current, DSL.Zero);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // Custom events are meant for the ability that removes the effect.
        if (triggerType == EventTriggerType.Custom) return DSL.Nothing();
        var add = AddActOfFaithEffect(DSL, AbilityStateReference, DSL.Owner);
        var isRepugnant = IsFaithfulFriend(DSL.Actor)
            & DSL.AreEqual(DSL.UnitNormalAttackType(DSL.Actor), ActiveAbilityType.RighteousRepugnance_NormalAttack)
            & DSL.IsMeleeAttack(DSL.TriggeringAbility, DSL.Actor, DSL.Target);
        return add
            + DSL.If(isRepugnant, DSL.Maybe(add, DSL.ConfigVar(TriggeredAbilityType.RighteousRepugnance, DSL.Actor, Var.chance)));
    }
}

/// <summary>Removes the effect after a critical hit, once all reactions to it are done.</summary>
public sealed class ActOfFaith_RemoveEffectAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.Attack) & DSL.OwnerIsCaster & DSL.WasCrit() & DSL.HasEffect(DSL.Owner, EffectType.ActOfFaith_Effect);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.Custom
            ? DSL.RemoveEffect(DSL.Owner, EffectType.ActOfFaith_Effect)
            : DSL.TriggerAbilityDelayed(DSL.Owner, TriggeredAbilityType.ActOfFaithAbility);
}
