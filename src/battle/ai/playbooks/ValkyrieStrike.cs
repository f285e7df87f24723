/*
 * Scores each target by the units on and directly around it, then lowers the score for strikes
 * already pending there. Targets that score under the minimum are left to ScoreTargets to drop.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers areas with many enemies and few friends. A lone enemy that the normal attack would kill does not count.</summary>
public sealed class ValkyrieStrikePlaybook() : Playbook<ValkyrieStrikeAbility>(ActiveAbilityType.ValkyrieStrike)
{
    /// <summary>
    /// Static fields are initialised in textual order, so the minimum must stay last. It is 1 - 0.5
    /// = 0.5: one enemy and one friend just reach it, one enemy and two friends give 0.
    /// </summary>
    private static readonly Fix64 _enemyUtility = 1, _friendUtility = -Fix64.Half, _minUtility = _enemyUtility + _friendUtility;
    /// <summary>
    /// One pending strike turns a score of 5 into -15, which spreads strikes over different areas.
    /// </summary>
    private const int CostPerPendingStrike = 20;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        return ScoreTargets(caster, casterPosition, Score, _minUtility);

        Fix64? Score(AbilityEntities context)
        {
            var units = GetPossiblyTargetedUnits(context.Target);
            int friends = units.Count(unit => Query.AreFriends(unit, caster, UnitTeamSelectionType.ByCurrentTeam));
            int enemies = units.Count - friends;
            // Without its only enemy the area scores 0 or less, which is under the minimum.
            if (enemies == 1 && WillNormalAttackKill(
                caster, units.First(unit => !Query.AreFriends(unit, caster, UnitTeamSelectionType.ByCurrentTeam)), casterPosition)) enemies = 0;
            var score = enemies * _enemyUtility + friends * _friendUtility;
            return context.Target.HasEffect(State, EffectType.ValkyrieStrike_Effect, onlyActive: false)
                ? score - CostPerPendingStrike * context.Target.GetOwnedEffects(State, EffectType.ValkyrieStrike_Effect).Count
                : score;
        }
    }

    private OrderedSet<IEntity> GetPossiblyTargetedUnits(IEntity target) => Query.GetSurroundingUnits(target, 1, includeCenter: true);
}
