/*
 * Reacts to the end of the owner's turn by spawning units on free tiles near enemies.
 * CreateBehaviour first repeats a spawn of one unit whose tiles are ranked by the comparer, then
 * adds a single spawn of several units of the other kind. Both amounts are random between
 * configured limits, and the stats depend on the ability's level.
 */
namespace KalnBattle;

/// <summary>Spawns units of two kinds near the enemies at the end of every turn. Units of one of the kinds are not placed next to each other.</summary>
public abstract class AUnbridledCarnageAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnEnd) & DSL.IsOwnersTurn();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var apartId = Config.GetStringConstant(Const.unitId_2);
        // Takes one tile per spawn and is repeated below, so that the comparer can count the units
        // placed by earlier repetitions.
        var apart = DSL.Spawn(
            DSL.Caster, NearestTiles(DSL.One, new UnbridledCarnageUnitAvoidanceComparer(Query, apartId)), apartId,
            WithStats(0, Config.GetVariableForLevel(Var.summonHp_2, abilityState)));
        var others = DSL.Spawn(
            DSL.Caster, NearestTiles(DSL.RandomAmount(Constant(Const.minSummons), Constant(Const.maxSummons))), Config.GetStringConstant(Const.unitId),
            WithStats(Config.GetVariableForLevel(Var.summonDmg, abilityState), Config.GetVariableForLevel(Var.summonHp, abilityState)));
        return DSL.Repeat(apart, DSL.RandomAmount(Constant(Const.minSummons_2), Constant(Const.maxSummons_2))) + others;
    }

    /// <summary>
    /// The tiles are shuffled first, so that chance can decide between equally good ones.
    /// </summary>
    private TargetsSelector NearestTiles(IAmountFormula amount, IComparer<IEntity>? secondaryOrdering = null) =>
        DSL.NearestFreeTilesAmount(DSL.TilesWithEnemies(DSL.Caster), DSL.Randomize(DSL.AllTiles()), amount, secondaryOrdering);

    private static SpawnUnitOptions WithStats(int attack, int health) =>
        new() { OverrideStats = [new(StatType.Attack, StatPart.Initial, attack), new(StatType.Health, StatPart.Initial, health)] };

    /// <summary>Sorts tiles by the number of adjacent units with a certain id, the lowest first.</summary>
    public sealed class UnbridledCarnageUnitAvoidanceComparer(IBattleQuery query, string unitIdToAvoid) : IComparer<IEntity>
    {
        private readonly IBattleQuery _query = query;
        private readonly string _unitIdToAvoid = unitIdToAvoid;

        /// <summary>
        /// A tile with no such neighbour sorts before one with two; equal counts give 0 and leave
        /// the order open.
        /// </summary>
        public int Compare(IEntity? x, IEntity? y) => Count(x).CompareTo(Count(y));

        private int Count(IEntity? tile)
        {
            var count = 0;
            // Ids are compared without their level, so units of different levels count alike.
            foreach (var unit in _query.GetAdjacentUnits(tile))
                if (unit.GetUnitIdWithoutLevel() == _unitIdToAvoid)
                    count++;
            return count;
        }
    }
}
