/*
 * Scores each target by the caster's average distance from living enemies plus the attack value of
 * the tile.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers positions that are far from the enemies, and good tiles.</summary>
public sealed class FireAndRepositionPlaybook() : Playbook<FireAndRepositionAbility>(ActiveAbilityType.FireAndReposition)
{
    private const int UtilityPerTile = 20;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // Depends only on the caster's position, so it separates positions but not targets. An
        // average of 4 adds 80 to the base of 1.5.
        int distance = GetAverageDistance(casterPosition.MainTile, DSL.Enemies(DSL.Entity(caster), DSL.AllAliveUnits()).SelectUniqueUnits());
        return ScoreTargets(
            caster, casterPosition,
            context => (Fix64)3 / 2 + UtilityPerTile * distance
                + TileUtility.EvaluateAttack(UtilityAttackCase.Base(caster, context.CasterTile, context.Target, ActiveAbilityType.None)),
            minUtility: 1);
    }
}
