/*
 * Scores targets by the enemies behind them as seen from the caster's tile.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers targets with enemies behind them, above all with one directly behind.</summary>
public sealed class FrostSpikesPlaybook() : Playbook<FrostSpikesAbility>(ActiveAbilityType.FrostSpikes)
{
    private const int UtilityPerEnemyBehind = 10, EnemyDirectlyBehindUtility = 40;

    /// <summary>
    /// Two enemies behind, one of them directly, give 2 * 10 + 40 = 60. With nobody behind, the
    /// result is null rather than zero.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition,
        context => GetEnemiesBehind(caster, context.CasterTile!, context.Target).Count is > 0 and var behind
            ? behind * UtilityPerEnemyBehind + (GetEnemyDirectlyBehind(caster, context.CasterTile, context.Target) != null ? EnemyDirectlyBehindUtility : 0)
            : (Fix64?)null);
}
