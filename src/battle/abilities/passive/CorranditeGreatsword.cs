namespace KalnBattle;

// The initial stance of the sword, and its additional hits. The active ability of the same name switches between the stances.

public sealed class CorranditeGreatsword_SetStartAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        CorranditeGreatswordAbility.AddStrikeEffects(DSL, AbilityStateReference);
}

/// <summary>In the sweeping stance, attacks also hit enemies next to the target.</summary>
public sealed class CorranditeGreatsword_NormalAttackAdditionalDamageAbility : BaseTriggeredAbility
{
    public override bool AllowInAtomicMode => true;

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.AttackInAtomicGroup) & DSL.OwnerIsCaster & DSL.IsNormalAttack() & DSL.IsMeleeAttack()
        & DSL.HasEffect(DSL.Owner, EffectType.CorranditeGreatswordSweep);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Foreach(
        CorranditeGreatswordAbility.GetSweepAdditionalTargets(DSL),
        target => DSL.Attack(
            DSL.Caster, target,
            DSL.AttackDamage(
                DSL.Caster, DSL.Target, CorranditeGreatswordAbility.GetAdditionalTargetsDamage(DSL, isPrediction: false), DSL.Direct(GetDamageProfile()),
                DSL.Direct(GetHits2()), ActiveAbilityType.CorranditeGreatsword),
            new() { SourceAbility = AbilityType }));
}
