/*
 * Makes the highest current health among all enemies the minimum utility, so only a target that
 * matches it passes. If that enemy lacks room around it, the next healthiest is not taken instead.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Uses the ability only on the enemy with the most health, if that has free adjacent tiles.</summary>
public sealed class IncursionPlaybook() : Playbook<IncursionAbility>(ActiveAbilityType.Incursion)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition, context => IsValidTarget(context.Target) ? GetUtility(context.Target) : (Fix64?)null, GetHighestUtility(caster));

    private Fix64 GetHighestUtility(IEntity caster)
    {
        int highest = 1;
        foreach (var enemy in GetAllEnemies(caster)) highest = Math.Max(highest, GetUtility(enemy));
        return highest;
    }

    private static int GetUtility(IEntity enemy) => enemy.GetStat(StatType.Health, StatPart.Current);
    /// <summary>
    /// Two free tiles are the least that will do; a target with only one gets null instead of a
    /// score.
    /// </summary>
    private bool IsValidTarget(IEntity target) => Query.GetAdjacentTiles(target, onlyEmptyOrSteppable: true).Count > 1;
}
