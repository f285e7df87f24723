using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers targets with many adjacent units. A lone enemy that the normal attack would kill is left out.</summary>
public sealed class SkarvelVrazzPlaybook() : Playbook<SkarvelVrazzAbility>(ActiveAbilityType.SkarvelVrazz)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        return ScoreTargets(caster, casterPosition, Score, minUtility: 1);

        Fix64? Score(AbilityEntities context)
        {
            int adjacent = Ability.GetAdjacentTargets().Count(context);
            return IsDisallowedTarget(context, adjacent) ? null : 1 + adjacent;
        }
    }

    private bool IsDisallowedTarget(AbilityEntities context, int numAdjacentTargets) =>
        numAdjacentTargets <= 0 && Query.GetAdjacentEnemies(context.CasterTile, context.Caster).Count < 2 && WillNormalAttackKill(context);
}
