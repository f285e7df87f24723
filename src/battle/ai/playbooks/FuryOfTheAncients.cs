/*
 * Values a movement position by the expected result of the strike that follows, summed over every
 * adjacent enemy that could be hit first.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Adds the attack after a move, which hits a random adjacent enemy and one of its friends.</summary>
public sealed class FuryOfTheAncientsPlaybook() : StrikingPassivePlaybook<FuryOfTheAncientsAbility>(TriggeredAbilityType.FuryOfTheAncients)
{
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig)
    {
        var (unit, position) = (utilityCase.Mover, utilityCase.MovementPosition);
        var enemies = Query.GetAdjacentEnemies(position, unit.GetCurrentOwnerEntityId());
        // Must precede the division by the count below.
        if (enemies.Count == 0) return 0;
        int damage = Ability.GetDamage(GetAbilityState(unit)).CalculateAverage();
        // Each enemy is equally likely: with three, every strike weighs one third.
        var probability = Fix64.One / enemies.Count;
        return Sum(enemies, enemy =>
        {
            var utility = ScoreStrike(enemy);
            // The second strike happens only together with the first, so it carries the same
            // probability.
            return Ability.GetSecondTargetSelector(DSL.Entity(enemy)).SelectUnit() is { } second ? utility + ScoreStrike(second) : utility;
        });

        Fix64 ScoreStrike(IEntity target) =>
            ScoreHit(unit, position, target, TriggeredAbilityType, damage, Ability.GetAttackDamageProfile(), probability);
    }
}
