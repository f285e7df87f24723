
/*
 * Predicts the main target first and then each adjacent unit, with separate hit counts but the
 * same average damage.
 */
namespace KalnBattle.AI;

/// <summary>Predicts the damage to the target, and to the enemies that are adjacent to both the target and the caster.</summary>
public sealed class ReapingTalonsPlaybook() : ComparablePlaybook<ReapingTalonsAbility>(ActiveAbilityType.ReapingTalons, UseWhen.Worthwhile)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        // Caster and owner are the same unit, so selectors and hit counts can resolve through
        // either role.
        var context = new AbilityEntities(caster: caster, owner: caster, target: target, casterTile: casterPosition.MainTile);
        var events = Strike(target, Ability.GetHitsMain().CalculateAverage(context));
        // ActiveTarget is replaced for each unit, so the number of hits can depend on the unit
        // that is struck.
        foreach (var unit in Ability.GetAdjacentTargets().SelectUniqueUnits(context))
            events.AddRange(Strike(unit, Ability.GetHitsAdjacent().CalculateAverage(context with { ActiveTarget = unit })));
        return events;

        // Both kinds of target go through this helper, which keeps damage and profile equal for
        // them.
        List<ProbableDamageEvent> Strike(IEntity unit, int hits) => GenerateMultiHitAttackPredictions(
            caster, casterPosition, unit, Ability.GetAverageDamage(abilityState), hits, Ability.GetDamageProfile());
    }
}
