
namespace KalnBattle.AI;

/// <summary>Strikes the target, and the enemies that stand next to both.</summary>
public sealed class ReapingTalonsPlaybook() : ComparablePlaybook<ReapingTalonsAbility>(ActiveAbilityType.ReapingTalons, UseWhen.Worthwhile)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        var context = new AbilityEntities(caster: caster, owner: caster, target: target, casterTile: casterPosition.MainTile);
        var events = Strike(target, Ability.GetHitsMain().CalculateAverage(context));
        foreach (var unit in Ability.GetAdjacentTargets().SelectUniqueUnits(context))
            events.AddRange(Strike(unit, Ability.GetHitsAdjacent().CalculateAverage(context with { ActiveTarget = unit })));
        return events;

        List<ProbableDamageEvent> Strike(IEntity unit, int hits) => GenerateMultiHitAttackPredictions(
            caster, casterPosition, unit, Ability.GetAverageDamage(abilityState), hits, Ability.GetDamageProfile());
    }
}
