
/*
 * Counts the enemies beside the evaluated position once and gives this number to all targets, so
 * only the position matters; with no enemy there, 0 misses the minimum of 1.
 */
namespace KalnBattle.AI;

/// <summary>Prefers positions next to many enemies.</summary>
public sealed class CordClawPlaybook() : Playbook<CordClawAbility>(ActiveAbilityType.CordClaw)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        int enemies = Query.GetAdjacentEnemies(casterPosition.MainTile, caster).Count;
        return ScoreTargets(caster, casterPosition, _ => enemies, minUtility: 1);
    }
}
