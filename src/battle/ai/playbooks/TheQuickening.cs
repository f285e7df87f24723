using KalnCore;

namespace KalnBattle.AI;

/// <summary>Changes places with a friend, or moves to a free tile, to get next to an enemy. It is best if both units have an adjacent enemy afterwards.</summary>
public sealed class TheQuickeningPlaybook() : Playbook<TheQuickeningAbility>(ActiveAbilityType.TheQuickening)
{
    private static readonly Fix64 _minUtility = 1;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        bool furyAfterMove = caster.HasTriggeredAbility(TriggeredAbilityType.FuryOfTheAncients) && !Equals(caster.GetMainTile(State), casterPosition.MainTile);
        return ScoreTargets(caster, casterPosition, Score, _minUtility);

        Fix64? Score(AbilityEntities context)
        {
            if (GetNumAttackTargetsInPosition(caster, context.Target) == 0) return null;
            var score = _minUtility;
            if (context.Target.GetUnit(State) is { } occupant && !occupant.Equals(caster) && occupant.IsFriend(caster, State))
            {
                score += 1;
                if (occupant.GetFaction() == caster.GetFaction()) score += 1;
                if (GetNumAttackTargetsInPosition(occupant, casterPosition.MainTile) > 0) score += 1;
            }
            return furyAfterMove ? score + 1 : score;
        }
    }

    private int GetNumAttackTargetsInPosition(IEntity unit, IEntity? tile) => Query.GetAdjacentEnemies(tile, unit).Count;
}
