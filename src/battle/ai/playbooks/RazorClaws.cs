/*
 * Predicts the main strike first, because its average health damage becomes the damage of the
 * strikes on the neighbours. The number of sure kills then sets one shared probability for all
 * neighbour events, while the main event is added without one.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Predicts the damage to the target and to the other adjacent enemies, which are hit only after a kill.</summary>
public sealed class RazorClawsPlaybook() : ComparablePlaybook<RazorClawsAbility>(ActiveAbilityType.RazorClaws, UseWhen.Worthwhile)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        // No prediction for the target means no events at all, since the neighbours' damage
        // depends on it.
        if (Strike(target, Ability.Damage(abilityState)) is not [var main, ..]) return [];
        int kills = main.DamagePrediction.WillBeKill ? 1 : 0;
        var neighbours = Ability.AdjacentEnemies().SelectUniqueUnits(new AbilityEntities(caster: caster, target: target, casterTile: casterPosition.MainTile));
        List<ProbableDamageEvent> strikes = [];
        foreach (var neighbour in neighbours)
        {
            if (Strike(neighbour, main.DamagePrediction.HealthDamage.Avg) is not [var strike, ..]) continue;
            if (strike.DamagePrediction.WillBeKill) kills++;
            strikes.Add(strike);
        }
        // If the main strike kills and one of three neighbours would die, this is 2 / (3 + 1) =
        // 0.5. The added 1 stands for the main target and keeps the divisor above zero.
        var probability = (Fix64)kills / (neighbours.Count + 1);
        return [.. strikes.Select(strike => new ProbableDamageEvent(strike.Target, strike.DamagePrediction, probability, strike.Weight)), main];

        // Armor is bypassed for the main strike and the neighbours alike.
        List<ProbableDamageEvent> Strike(IEntity unit, int damage) =>
            GenerateAttackPredictions(caster, casterPosition, unit, DSL.Target, DSL.Direct(damage), bypassArmor: true);
    }
}
