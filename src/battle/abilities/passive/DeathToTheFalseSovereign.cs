/*
 * An attack by the owner on somebody else sets this off. GetValidTargets collects the candidates,
 * one of them is picked at random, and the configured chance decides whether the strike happens.
 */
namespace KalnBattle;

/// <summary>After an attack the owner may strike again. The target is the same unit, or an adjacent one that the owner could attack, even a friend, but never a unit of chaos.</summary>
public sealed class DeathToTheFalseSovereignAbility : BaseTriggeredAbility
{
    public override AttackRangeType GetAttackRangeType() => AttackRangeType.Normal;

    public ITargetsSelector GetValidTargets(TargetsSelector initialTarget)
    {
        // Dropping the enemy rule is what lets friends in. The other targeting rules still apply
        // to the neighbours.
        var others = DSL.AdjacentUnits(initialTarget, unique: true)
            & DSL.ValidNormalAttackTargets(DSL.Caster, DSL.CasterTile, ignoreRule: TargetingRule.TargetIsEnemy);
        // The first target skips those rules, but the trait filter covers it too, and it removes
        // objects as well as chaos.
        return DSL.UnitsWithoutTraits(initialTarget + others, [UnitTrait.Chaos, UnitTrait.Object]);
    }

    public IAmountFormula GetAttackHits() =>
        DSL.ConditionalAmount(DSL.IsEffectTarget(DSL.Owner, EffectType.FirstAmongTraitors_ExtraHit), DSL.Two, DSL.One);

    /// <summary>
    /// Strikes made by this ability don't trigger it, or one attack could set off an endless row of
    /// them.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.AttackDamageAttack) & DSL.OwnerIsCaster & !DSL.OwnerIsTarget & !DSL.TriggeringAbilityIs(AbilityType);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Maybe(
        unit =>
        {
            var damage = DSL.NormalAttackDamage(DSL.Owner);
            var profile = DSL.NormalAttackDamageProfile(DSL.Owner, unit);
            // The unit already under attack takes further damage; a neighbour gets an attack of
            // its own.
            return DSL.If(
                DSL.AreEqual(unit, DSL.Target),
                DSL.AttackDamage(DSL.Owner, unit, damage, profile, GetAttackHits(), AbilityType, new() { IsOutsideAttack = true }),
                DSL.AttackWithAttackDamage(DSL.Owner, unit, damage, profile, GetAttackHits(), AbilityType));
        },
        DSL.PickRandomly(GetValidTargets(DSL.Target), 1, includeTaunt: true), Constant(Const.chance));
}
