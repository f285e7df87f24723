/*
 * Enumerates, for each potential target, the outcomes of one hit up to as many hits as there are
 * rockets. Each outcome becomes its own event, with multiplied damage and a lower probability.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Predicts the damage of rockets that hit random enemies. Several rockets may hit the same enemy.</summary>
public sealed class RocketBarragePlaybook() : ComparablePlaybook<RocketBarrageAbility>(ActiveAbilityType.RocketBarrage)
{
    /// <summary>
    /// Replaces the base condition with a plain comparison against the default threshold.
    /// </summary>
    protected override bool ShouldExecute(IEntity caster, UnitPosition casterPosition, IEntity target, Fix64 attackHealUtility) =>
        attackHealUtility >= DEFAULT_USE_ABILITY_UTILITY_THRESHOLD;

    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        int rockets = caster.GetAbilityStatModification(Const.nrOfProjectiles);
        var enemies = Ability.GetPotentialTargets().SelectUniqueUnits(new AbilityEntities(caster: caster, casterTile: casterPosition.MainTile));
        var damage = Ability.GetDamage(abilityState);
        List<ProbableDamageEvent> events = [];
        // Without enemies the loop does not run, so the division by their count is never reached
        // with zero.
        foreach (var enemy in enemies)
        {
            var probability = Fix64.One;
            for (int hits = 1; hits <= rockets; hits++)
            {
                // With three enemies and two rockets, the event for one hit has probability 1/3
                // and the event for two hits 1/9.
                probability /= enemies.Count;
                events.AddRange(GenerateAttackPredictions(caster, casterPosition, enemy, DSL.Target, DSL.Multiply(damage, DSL.Get(hits)), probability));
            }
        }
        return events;
    }
}
