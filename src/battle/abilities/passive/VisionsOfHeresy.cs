/*
 * Follows the owner's normal attack with a second one and, as a separate ability, raises the
 * owner's extra pierce. The trigger needs the owner as actor; the behaviour then asks SelectTarget
 * whom to hit. Damage, profile and hits come from the same three getters for both the target
 * prediction and the attack, so a change to them keeps the choice and the result in step.
 */
namespace KalnBattle;

/// <summary>After its normal attack, the owner attacks again: the same target, or the best one in range if that is dead.</summary>
public sealed class VisionsOfHeresy_AttackAbility : BaseTriggeredAbility
{
    public IAmountFormula GetAttackDamage(AbilityState abilityState) => MinMaxDamage(abilityState);
    public DamageProfileType GetAttackDamageProfile() => GetDamageProfileOrDefault(DamageProfileType.Hurlex);
    public IAmountFormula GetAttackHits() => Constant(Const.nrOfHits);

    public TargetsSelector SelectTarget(AbilityState abilityState)
    {
        // The owner is passed as both unit and tile, so targets are sought from where it stands,
        // within the configured range instead of its attack's range.
        var others = DSL.SortTargetsByDamagePredictionSelector(
            DSL.Owner, DSL.ValidNormalAttackTargets(DSL.Owner, DSL.Owner, Constant(Const.range)), DSL.Direct((AbilityOrEffect)AbilityType),
            GetAttackDamage(abilityState), GetAttackHits(), DSL.Direct(GetAttackDamageProfile()));
        return DSL.If(DSL.IsAlive(DSL.Target), DSL.Target, DSL.First(others, 1));
    }

    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.NormalAttack) & DSL.OwnerIsActor;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AttackWithAttackDamage(
        DSL.Owner, SelectTarget(abilityState), GetAttackDamage(abilityState), GetAttackDamageProfile(), GetAttackHits(), AbilityType);
}

public sealed class VisionsOfHeresy_ExtraPierceAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // One variable feeds both modifiers, so melee and ranged pierce rise by the same ratio.
        var ratio = Variable(Var.extraPierceRatio, abilityState);
        return DSL.AddStaticStatModifierEffectToOwner(EffectType.VisionsOfHeresy_ExtraPierceMelee, StatType.ExtraPierceMelee, ratio)
            & DSL.AddStaticStatModifierEffectToOwner(EffectType.VisionsOfHeresy_ExtraPierceRanged, StatType.ExtraPierceRanged, ratio);
    }
}
