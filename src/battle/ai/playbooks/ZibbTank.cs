/*
 * Scores each target tile by the units around it that are not friends of the caster's current
 * team.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Chooses the target tile with the most enemies within three tiles.</summary>
public sealed class ZibbTankPlaybook() : Playbook<ZibbTankAbility>(ActiveAbilityType.ZibbTank)
{
    private const int Range = 3;

    /// <summary>
    /// The position is reduced to the main tile, so a larger caster targets from that tile alone.
    /// Tiles without enemies score 0 and miss the minimum.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, new UnitPosition(casterPosition.MainTile), context => GetUtility(caster, context.Target), minUtility: 1);

    private int GetUtility(IEntity caster, IEntity tile) =>
        Query.GetSurroundingUnits(tile, Range).Count(unit => !Query.AreFriends(unit, caster, UnitTeamSelectionType.ByCurrentTeam));
}
