/*
 * Covers both halves of the ability: the first playbook picks the tile to dig to, and the second
 * brings the unit up. The second relies on a pending-summon effect bonded to the unit on some
 * tile, and it accepts a caster without a tile.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Digs to a tile with many adjacent enemies when the normal attack has no target.</summary>
public sealed class TunnelingHorrorPlaybook() : Playbook<TunnelingHorrorAbility>(ActiveAbilityType.TunnelingHorror)
{
    private static readonly Fix64 _adjacentEnemy = 20;

    public override bool ShouldEvaluate(IEntity unit) => !EnemyCouldBeDamagedWithNormalAttack(unit);
    protected override bool CanBeUsedInTemporaryTile => true;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // Counting unique units keeps an enemy that touches the target with several tiles from
        // being counted twice.
        var neighbours = DSL.AdjacentEnemies(DSL.Caster, DSL.Target, unique: true);
        // No neighbour gives 1.5, still above the minimum of 1, so such a tile remains a choice;
        // two neighbours give 41.5.
        return ScoreTargets(
            caster, casterPosition, context => (Fix64)3 / 2 + _adjacentEnemy * neighbours.SelectUniqueUnits(context).Count, minUtility: 1);
    }
}

/// <summary>Comes up as soon as a tile is marked for the caster.</summary>
public sealed class TunnelingHorror_AppearPlaybook() : Playbook<TunnelingHorror_AppearAbility>(ActiveAbilityType.TunnelingHorror_Appear)
{
    public override bool CanHandleNullCasterTile => true;

    /// <summary>
    /// The effect must be bonded to this very unit, so a tile marked for another one does not
    /// trigger the action.
    /// </summary>
    public override bool ShouldEvaluate(IEntity unit) =>
        State.GetAllTiles().Exists(tile => tile.HasBondEffect(State, EffectType.TunnelingHorror_PendingSummon, unit));

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => GenerateBucket(casterPosition, caster, 1);
}
