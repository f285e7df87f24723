/*
 * Rates a target by the utility of the damage to it plus a configured bonus for each unit chained
 * to it. Score adds these up for each target, and IsStruck decides who belongs to the chain.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Scores the damage to the target and the number of enemies and machines that are chained to it.</summary>
public sealed class ArcScourgePlaybook() : Playbook<ArcScourgeAbility>(ActiveAbilityType.ArcScourge)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        var (enemyUtility, machineUtility) = (GetUtilityValue("ArcScourge_AdjacentEnemies"), GetUtilityValue("ArcScourge_AdjacentMechanicalUnits"));
        return ScoreTargets(caster, casterPosition, Score, minUtility: 1, fromWholePosition: true);

        Fix64? Score(AbilityEntities context)
        {
            var score = 1 + CalculateUtilityFromDamageEvent(
                context, Ability.GetDamage(abilityState).Calculate(context), Ability.GetDamageProfileOrDefault(DamageProfileType.Gauss), Ability.GetHits());
            // The side is tested first, so an enemy machine earns enemyUtility only;
            // machineUtility is left for machines that are no enemies.
            foreach (var unit in Query.GetChainedUnits(context.Target, onlyFriends: false, IsStruck))
                score += unit.IsEnemy(caster, State) ? enemyUtility : machineUtility;
            return score;
        }

        bool IsStruck(IEntity unit) => unit.IsEnemy(caster, State) || unit.IsMechanical();
    }
}
