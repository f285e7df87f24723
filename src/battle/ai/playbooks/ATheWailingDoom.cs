/*
 * Rates two-turn area attacks by the enemies they would catch. The subclass supplies through
 * GetTilesInArea the tiles that are compared with minTiles, while the ability's own
 * GetAffectedTiles decides who is struck.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Uses the ability, which takes two turns, only when enough tiles of its area lie on the board.</summary>
public abstract class ATheWailingDoomPlaybook<TAbility>(ActiveAbilityType activeAbilityType, int minTiles) : Playbook<TAbility>(activeAbilityType)
    where TAbility : TheWailingDoom
{
    private static readonly Fix64 _minUtility = 1;

    public override bool ShouldEvaluate(IEntity unit) => Query.HasMinimumRemainingTurns(unit, 2);

    /// <summary>
    /// Too few tiles or no enemy gives null; the enemies are looked up only once the tile count
    /// suffices.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition,
        context => GetTilesInArea().Count(context) >= minTiles && GetEnemiesOnTiles(context).Count is var enemies and > 0 ? enemies * _minUtility : (Fix64?)null,
        _minUtility, fromWholePosition: true);

    protected abstract TargetsSelector GetTilesInArea();

    private OrderedSet<IEntity> GetEnemiesOnTiles(AbilityEntities context) =>
        Query.GetEnemiesOnTiles(context.Caster, Ability.GetAffectedTiles().SelectTiles(context));
}
