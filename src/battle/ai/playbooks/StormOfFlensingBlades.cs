/*
 * Models the ability as two equal normal attacks on one target, made from the caster's present
 * tile.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Predicts two attacks for a caster that does not move, unless the first one kills.</summary>
public sealed class StormOfFlensingBladesPlaybook() : ComparablePlaybook<StormOfFlensingBladesAbility>(ActiveAbilityType.StormOfFlensingBlades)
{
    /// <summary>
    /// The base check is not called, so attackHealUtility has no influence here.
    /// </summary>
    protected override bool ShouldExecute(IEntity caster, UnitPosition casterPosition, IEntity target, Fix64 attackHealUtility) =>
        Equals(casterPosition.MainTile, caster.GetMainTile(State));

    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        var attack = new ProbableDamageEvent(target, Query.GetNormalAttackPrediction(caster, target, casterPosition));
        // A second attack on a dead target would be wasted, so a kill gives no prediction at all.
        return attack.DamagePrediction.WillBeKill ? [] : [attack, attack];
    }
}
