/*
 * Makes the highest product among all enemies the minimum utility, so a target passes only if it
 * matches that maximum. If the strongest enemy cannot be targeted, weaker ones do not take its
 * place.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Uses the ability only on the enemy with the highest product of health and armour.</summary>
public sealed class HeraldOfTheApocalypsePlaybook() : Playbook<HeraldOfTheApocalypseAbility>(ActiveAbilityType.HeraldOfTheApocalypse)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, context => GetScore(context.Target), GetHighestEnemyScore(caster));

    private Fix64 GetHighestEnemyScore(IEntity caster)
    {
        // Starting at 1 keeps out enemies without armour, whose product is 0.
        int highest = 1;
        foreach (var enemy in GetAllEnemies(caster)) highest = Math.Max(highest, GetScore(enemy));
        return highest;
    }

    private static int GetScore(IEntity enemy) => enemy.GetStat(StatType.Health, StatPart.Current) * enemy.GetStat(StatType.FixedArmor, StatPart.Current);
}
