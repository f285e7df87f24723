/*
 * First checks that enough targets are in reach, then offers those that an average hit might kill.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Uses the ability when several targets are in reach, on one that might die.</summary>
public sealed class RapidShotPlaybook() : Playbook<RapidShotAbility>(ActiveAbilityType.RapidShot)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // With at most two living enemies, two must be in reach, otherwise three. A single
        // remaining enemy therefore never satisfies the check.
        int needed = DSL.Enemies(DSL.Entity(caster), DSL.AllAliveUnits()).Count() <= 2 ? 2 : 3;
        if (GetEligibleTargetsEntities(caster, casterPosition.MainTile).Count < needed) return new();
        int damage = Ability.DamageAmount(abilityState).CalculateAverage();
        // Null rules a target out, while 0 keeps it, so the remaining targets are all rated equal.
        return ScoreTargets(
            caster, casterPosition,
            context => Query.GetAttackPrediction(caster, context.Target, context.CasterTile, ActiveAbilityType, damage).MightBeKill ? 0 : (Fix64?)null);
    }
}
