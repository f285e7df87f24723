/*
 * Gives normal attacks a shared evaluation: each target gets one damage event from the normal
 * attack prediction at the considered caster position, plus a constant custom utility of one.
 * Subclasses supply the ability type and may override single steps; the rest of the evaluation
 * comes from ComparablePlaybook.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Scores a normal attack by its predicted damage. Irrelevant objects are valid targets, but explosive ones are not.</summary>
public abstract class ABrem_NormalAttackPlaybook<TAbility>(ActiveAbilityType activeAbilityType)
    : ComparablePlaybook<TAbility>(activeAbilityType, UseWhen.Positive) where TAbility : class
{
    protected override bool ShouldEvaluateTarget(IEntity target) => true;

    /// <summary>
    /// A target is refused only if it is both a unit and explosive. Whatever passes still has to
    /// satisfy the inherited check on the attack's utility.
    /// </summary>
    protected override bool ShouldExecute(IEntity caster, UnitPosition casterPosition, IEntity target, Fix64 attackHealUtility) =>
        !(target.IsUnit() && target.HasTriggeredAbility(TriggeredAbilityType.Explosive)) && base.ShouldExecute(caster, casterPosition, target, attackHealUtility);

    protected override Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets) => Fix64.One;

    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        [new(target, Query.GetNormalAttackPrediction(caster, target, casterPosition))];
}

/// <inheritdoc/>
public class NormalAttackPlaybook<TAbility>(ActiveAbilityType activeAbilityType = ActiveAbilityType.NormalAttack)
    : ABrem_NormalAttackPlaybook<TAbility>(activeAbilityType) where TAbility : class;
