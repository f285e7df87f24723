
/*
 * Builds damage predictions for one strike, then appends a second strike on another unit if even
 * the minimum damage of the first one kills.
 */
namespace KalnBattle.AI;

/// <summary>Predicts the damage to the target, and to a second enemy if the target is sure to die.</summary>
public sealed class ExecutionerPlaybook() : ComparablePlaybook<ExecutionerAbility>(ActiveAbilityType.Executioner)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        var events = Strike(target);
        // The empty check must come first because events[0] supplies the current health. Three
        // hits of at least 10 against 30 health pass, as 30 is not below 30.
        if (events.Count == 0 || events.Sum(strike => strike.DamagePrediction.HealthDamageWithBlock.Min) < events[0].DamagePrediction.CurrentHealth) return events;
        var context = new AbilityEntities(caster: caster, targetTiles: [target.GetMainTile(State)!]);
        if (DSL.First(Ability.GetPotentialOtherTarget(), 1).SelectUnit(context) is { } other) events.AddRange(Strike(other));
        return events;

        // Both strikes use the caster's average number of hits.
        List<ProbableDamageEvent> Strike(IEntity unit) => GenerateMultiHitAttackPredictions(
            caster, casterPosition, unit, Ability.GetDamage(abilityState), Ability.GetHits().CalculateAverage(new AbilityEntities(caster: caster)),
            DamageProfileType.Psychic);
    }
}
