/*
 * Decides by the number of reachable targets and the risk of a kill whether the ability is used.
 * Its custom utility is the same for each target.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Uses the ability when at least two targets are in reach. A single target is attacked only if it cannot die.</summary>
public sealed class WelmarisCherubPlaybook() : ComparablePlaybook<WelmarisCherubAbility>(ActiveAbilityType.WelmarisCherub)
{
    /// <summary>
    /// Reach is measured with the normal attack named here, not with this ability. With two or more
    /// targets the kill check is skipped; otherwise one strike that might kill is enough to refuse.
    /// </summary>
    protected override bool ShouldExecute(IEntity caster, UnitPosition casterPosition, IEntity target, Fix64 attackHealUtility)
    {
        return Query.GetValidTargets(caster, casterPosition, ActiveAbilityType.Brem_NormalAttack).AllTargets.Count >= 2
            || !MakeDamagePredictions(caster, casterPosition, target, GetAbilityState(caster)).Exists(strike => strike.DamagePrediction.MightBeKill);
    }

    protected override Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets) => Fix64.One;

    /// <summary>
    /// Feeds the kill check in ShouldExecute too, so a change here also changes when the ability is
    /// used.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateMultiHitAttackPredictions(caster, casterPosition, target, Ability.GetDamage(abilityState), Ability.GetHits(), Ability.GetDamageProfile());
}
