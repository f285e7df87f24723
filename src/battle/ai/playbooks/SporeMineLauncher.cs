/*
 * Scores a target tile by the enemies at exactly the given distance from it, plus 1.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers target tiles with many enemies two tiles away.</summary>
public sealed class SporeMineLauncherPlaybook() : Playbook<SporeMineLauncherAbility>(ActiveAbilityType.SporeMineLauncher)
{
    private const int Distance = 2;

    public override bool CanHandleNullCasterTile => true;

    /// <summary>
    /// Three such enemies give 4. A tile with none gives 1 and still meets the minimum.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition, context => 1 + Query.GetUnitsAtDistance(context.TargetTile, Distance).Count(unit => unit.IsEnemy(caster, State)),
        minUtility: 1);
}
