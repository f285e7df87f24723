/*
 * Scores a position by the walkable tiles and the enemies within range of the caster, the same for
 * each target. So it ranks positions, not targets. Before that, the remaining turns and a chance
 * that depends on the caster's started turns decide whether the ability is considered.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers positions with many tiles and enemies in range. The ability takes two turns, and is not always used in the caster's first two.</summary>
public sealed class ZavrithsFirestormPlaybook() : Playbook<ZavrithsFirestormAbility>(ActiveAbilityType.ZavrithsFirestorm)
{
    private static readonly Fix64 _chanceToUseFirstTurn = (Fix64)1 / 3, _chanceToUseSecondTurn = Fix64.Half;
    private const int Range = 2;

    public override bool ShouldEvaluate(IEntity unit) => Query.HasMinimumRemainingTurns(unit, 2) && base.ShouldEvaluate(unit);

    /// <summary>
    /// The reduced chances hold only until the ability has been used once. From the third turn on
    /// it is certain as well.
    /// </summary>
    protected override Fix64 GetUseProbability(IEntity unit) => unit.HasUsedAbility(ActiveAbilityType)
        ? Fix64.One
        : unit.GetBaseUnitComponent()!.StartedTurns switch { 1 => _chanceToUseFirstTurn, 2 => _chanceToUseSecondTurn, _ => Fix64.One };

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // Enemies count on top of the tiles: 15 tiles and 2 enemies give 17.
        int covered = Query.GetSurroundingTiles(casterPosition.Tiles, Range, onlyWalkable: true, includeCenter: true).Count
            + Query.GetSurroundingEnemies(caster, casterPosition.Tiles, Range).Count;
        return ScoreTargets(caster, casterPosition, _ => covered, minUtility: 1, fromWholePosition: true);
    }
}
