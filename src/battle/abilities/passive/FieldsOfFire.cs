namespace KalnBattle;

// Gives friendly emplacements extra damage. When the owner is hit, the emplacements are pinned.

public sealed class FieldsOfFire_AddEffectAbility() : OwnerEffect(EffectType.FieldsOfFire_FriendlyBuff);

/// <summary>Pins the emplacements at once. The owner loses health after all current events.</summary>
public sealed class FieldsOfFire_AttackedAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OwnerIsTarget & DSL.OwnerIsAlive()
        & (DSL.On(EventTriggerType.Attack) & DSL.IsMeleeAttack() & DSL.AmountIsGreaterThanZero(DSL.TotalDamage)
            | DSL.On(EventTriggerType.PreEffectAdded) & DSL.TriggeringEffectIs(EffectType.Stunned));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        if (triggerType == EventTriggerType.Custom) return DSL.DirectDamage(DSL.Owner, DSL.Owner, Variable(Var.hp, abilityState), AbilityType);
        var guns = DSL.EntitiesWithoutEffects(FieldsOfFire_FriendlyBuffEffect.GetTargetsSelector(DSL), [EffectType.Pinned]);
        return DSL.AddEffect(EffectType.FieldsOfFire_Triggered, AbilityStateReference, DSL.Owner, DSL.Owner, DSL.One)
            & DSL.TriggerAbilityDelayed(DSL.Owner, TriggeredAbilityType.FieldsOfFire)
            & DSL.AddEffect(EffectType.Pinned, AbilityStateReference, DSL.Owner, guns, DSL.TurnsFromRounds(1));
    }
}
