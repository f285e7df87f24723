/*
 * Combines a target's history with the value of the caster's position. ShouldEvaluate first makes
 * sure that some tile can take a unit, and EvaluateInternal then scores the targets. The
 * position's value is computed once and added to each score, so it shifts all targets of one
 * position equally.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers targets on which the ability was used less often, and good positions for the caster.</summary>
public sealed class TreasonOfZavrithPlaybook() : Playbook<TreasonOfZavrithAbility>(ActiveAbilityType.TreasonOfZavrith)
{
    private static readonly Fix64 _useProbability = Fix64.Half;

    public override bool ShouldEvaluate(IEntity unit)
    {
        // One suitable tile is enough to hand the decision to the base class; without any, the
        // ability is not considered.
        foreach (var tile in State.GetAllTiles())
            if (tile.CanAddUnit(State, allowSteppable: true, allowTemporaryTile: false, allowAnyUnit: false)) return base.ShouldEvaluate(unit);
        return false;
    }

    protected override Fix64 GetUseProbability(IEntity unit) => _useProbability;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        var placeUtility = GetMovementUtility(caster, casterPosition);
        var usesOnTarget = DSL.GetPersistentData(ActiveAbilityType, DSL.Caster, DSL.EntityId(DSL.Target));
        // A target with two earlier uses and a pending attack scores 10 - 1 - 2 = 7 plus the
        // position's value; several pending attacks still subtract just 1.
        return ScoreTargets(
            caster, casterPosition,
            context => 10 - (Query.GetActiveEffects(EffectType.GazeOfOstrevan_PendingAttack, context.Target).Count > 0 ? 1 : 0)
                - usesOnTarget.CalculateAverage(context) + placeUtility,
            fromWholePosition: true);
    }
}
