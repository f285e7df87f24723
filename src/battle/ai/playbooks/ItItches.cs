/*
 * Finds the highest number of affected units over all positions and targets, and derives the use
 * probability from it. The evaluation then scores each target by the same selector, but only if
 * the target can be pushed.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Is more likely to use the ability the more units it pushes, and always considers it for three.</summary>
public sealed class ItItchesPlaybook() : Playbook<ItItchesAbility>(ActiveAbilityType.ItItches)
{
    private const int Certain = 3;

    /// <summary>
    /// One affected unit gives a third and two give two thirds; from three on the value is 1 or
    /// more.
    /// </summary>
    protected override Fix64 GetUseProbability(IEntity unit, ICollection<UnitPosition> actionTiles) =>
        (Fix64)GetMaxNumUnitsAffected(unit, actionTiles) / Certain;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition,
        context => CanBePushed(casterPosition.MainTile, context.Target.GetUnit(State)) ? GetAffectedUnitsSelector().Count(context) : (Fix64?)null,
        minUtility: 1, fromWholePosition: true);

    private TargetsSelector GetAffectedUnitsSelector() => Ability.GetTargetUnits();

    private int GetMaxNumUnitsAffected(IEntity unit, ICollection<UnitPosition> actionTiles)
    {
        int most = 0;
        foreach (var position in actionTiles)
            foreach (var context in GetEligibleTargetsSelectable(unit, position.MainTile))
                most = Math.Max(most, GetAffectedUnitsSelector().Count(context));
        return most;
    }

    /// <summary>
    /// A missing unit makes the first comparison false, so a target without a unit is rejected.
    /// Otherwise one free tile among those behind the unit, as seen from the caster's tile, is
    /// enough.
    /// </summary>
    private bool CanBePushed(IEntity? casterTile, IEntity? unit) => unit?.IsDisplaceable() == true && Query.GetMinimumTiles180BehindFromTile(casterTile, unit)
        .Exists(tile => tile.IsFreeTile(State, allowSteppable: true, allowTemporaryTile: false, allowAnyUnit: false));
}
