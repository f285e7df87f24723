/*
 * Moves a boss that can cover several tiles along a straight line to a platform, then turns it.
 * ExecuteBehaviour picks the platform, Drive follows the line, and Step clears and occupies the
 * caster's footprint at each tile with the help of PushAside and Move. Behaviours are executed one
 * by one instead of as a single chain, because each step must read the board that the previous one
 * left. If no platform lies ahead, the boss stays where it is and only turns toward one behind it.
 */
namespace KalnBattle;

/// <summary>Drives a boss to another platform, over everything in its way, and turns it toward the platform that comes next.</summary>
public sealed class ArmouredMight_MoveAbility() : AActiveAbility(
    new(true, TargetingRange.CasterOnly, RangedBool.False, TargetingRule.AddCaster), AbilityAttackType.Others)
{
    private const int MaxDistance = 3;

    // Angles between the six directions are multiples of 60 degrees.
    private const int StraightAhead = 59, AheadOrBeside = 119, StraightBehind = 160;

    /// <summary>
    /// The order is the order of preference, since PushAside takes the first free tile. Forward
    /// comes last because the boss may drive there next, and straight backward is not offered.
    /// </summary>
    private static readonly RelativeDirection[] _pushDirections =
    [
        RelativeDirection.ForwardRight, RelativeDirection.ForwardLeft, RelativeDirection.BackwardLeft, RelativeDirection.BackwardRight, RelativeDirection.Forward,
    ];

    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => amountOfTimesAlreadyUsed == 0;
    public override bool ActiveAbilityIsUsed(IEntity caster) => false;
    public override IAbilityTrigger EndsTurn() => DSL.No;

    public TargetsSelector GetAllTilesInLine(TargetsSelector targetsSelector) => DSL.First(
        DSL.TilesBehindInLine(DSL.CasterTile, targetsSelector, new TilesBehindInLineSettings(untilBlocker: true, changePositionPerTile: true)), MaxDistance);

    /// <summary>The direction in which the unit faces at first: toward a boss platform near it that it could drive to in a straight line.</summary>
    public static Edge? GetStartRotation(IEntity entity, IMatchState state, IBattleQuery query, IPseudoRNG random)
    {
        // South is the answer whenever no direction can be found: without a main tile, without a
        // platform in reach, or without a direction to the chosen one.
        if (entity.GetMainTile(state) is not { } mainTile) return Edge.South;
        // The first tile stands for the whole platform, so line and distance are measured to it.
        // The unit's own tile is excluded, as it gives no direction.
        var candidates = query.GetBossPlatforms().ConvertAll(platform => platform[0]).FindAll(tile =>
            !tile.Equals(mainTile) && query.IsOnStraightLine(mainTile, tile) && query.GetDistance(mainTile, tile) <= MaxDistance);
        if (candidates.Count == 0) return Edge.South;
        var target = candidates[random.Next(0, candidates.Count)];
        return mainTile.GetCoordinates().DirectionTo(target.GetCoordinates()) ?? Edge.South;
    }

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var mainTile = DSL.MainTileOfUnits(DSL.Caster);
        // The selector runs again after the drive, and then starts from the caster's new position.
        var platforms = DSL.Filter(
            DSL.MainTileFromBossPlatform(),
            DSL.IsInStraightLine(DSL.ActiveTarget, mainTile) & !DSL.AmountIsGreater(DSL.AverageDistance(DSL.ActiveTarget, DSL.Caster), DSL.Direct(MaxDistance)));

        // The random choice is resolved to one concrete tile here, so that the test below and the
        // drive concern the same platform.
        var destination = DSL.Get(DSL.First(DSL.Randomize(GetPlatforms(StraightAhead, filterAboveOut: true)), 1).SelectTile(entities));
        TargetsSelector next;
        if (destination.SelectTile(entities) is { } goal)
        {
            Drive(abilityState, entities, goal);
            // Counted around each candidate platform with the centre included, so enemies standing
            // on that tile matter as well.
            var enemiesAround = DSL.Count(DSL.Enemies(DSL.Caster, DSL.SurroundingUnits(DSL.ActiveTarget, 1, unique: true, includeCenter: true)));
            next = DSL.SortByFormula(DSL.Randomize(GetPlatforms(AheadOrBeside, filterAboveOut: true)), enemiesAround);
        }
        else
        {
            next = DSL.Randomize(GetPlatforms(StraightBehind, filterAboveOut: false));
        }
        if (next.SelectTile(entities) is { } nextPlatform) Execute(DSL.RotateUnit(DSL.Caster, DSL.DirectionTo(mainTile, DSL.Get(nextPlatform))), entities);

        // With filterAboveOut, larger angles are dropped: 59 keeps only 0, and 119 keeps 0 and 60.
        // Without it, smaller angles are dropped, so 160 keeps only 180.
        TargetsSelector GetPlatforms(int angle, bool filterAboveOut) =>
            DSL.FilterByDirection(DSL.Caster, DSL.UnitCurrentDirection(DSL.Caster), platforms, DSL.Direct(angle), filterAboveOut);
    }

    private void Drive(AbilityState abilityState, AbilityEntities entities, IEntity goal)
    {
        // Resolved to a list before the first step, so the caster's own movement cannot change the
        // path.
        var path = GetAllTilesInLine(DSL.Get(goal)).SelectTiles(entities);
        // Without a direction there is no heading for the pushes, so the drive ends before it has
        // changed anything.
        var direction = DSL.DirectionTo(DSL.MainTileOfUnits(DSL.Caster), DSL.Get(goal)).Calculate(entities);
        if (direction is not { } heading) return;
        Execute(DSL.RotateUnit(DSL.Caster, DSL.DirectionTo(DSL.MainTileOfUnits(DSL.Caster), DSL.Get(goal))), entities);
        int feet = entities.CasterTiles!.Count;
        foreach (var tile in path)
        {
            // The caster does not fit on tiles at the edge of the board.
            if (entities.Caster.GetUnitPositionAtTile(tile, State).Tiles is { } tiles && tiles.Count == feet) Step(abilityState, entities, tiles, heading);
            // The line may run past the platform: with a goal two tiles away, the third tile is
            // not entered. The test follows the step, so the goal itself is.
            if (tile.Equals(goal)) break;
        }
        Execute(DSL.TriggerAbility(DSL.Caster, TriggeredAbilityType.WeakerRearArmour, DSL.Caster, DSL.Caster), entities);
    }

    private void Step(AbilityState abilityState, AbilityEntities entities, List<IEntity> tiles, KalnVector heading)
    {
        var caster = entities.Caster;
        // An earlier step may have killed the caster. A footprint with a tile that is not walkable
        // is skipped, and Drive goes on to the next one.
        if (!caster.IsAlive(State) || tiles.Exists(tile => !BattleQuery.IsWalkableTile(tile))) return;
        var area = DSL.Get(tiles);
        if (DSL.EmptyOrHasSteppableUnit(area).Count(entities) == tiles.Count) Move(caster, area);

        // Each enemy is struck and, if dead, cleared in an execution of its own, so that the
        // pushes below deal with those who survived.
        foreach (var enemy in DSL.Enemies(DSL.Caster, DSL.Units(area, unique: false)).Select(entities))
        {
            var unit = DSL.Get(enemy);
            Execute(
                Strike(DSL.TargetableUnits(unit), MinMaxDamage(abilityState))
                + DSL.KillDeadUnits(DSL.Caster, unit, KillUnitBehaviourOptions.ForClearDeadUnitsBlockReviveOverkill()),
                entities);
        }
        foreach (var tile in tiles) PushAside(entities, tile, area, heading);

        var enemies = DSL.Enemies(DSL.Caster, DSL.Units(area, unique: true));
        // PushAside leaves summons and units that cannot be displaced where they are. Enemies
        // among them are killed here, or they would block the final move.
        var immovable = DSL.Filter(enemies, DSL.HasTrait(DSL.ActiveTarget, UnitTrait.Summon) | !DSL.CanBeDisplaced(DSL.ActiveTarget));
        Execute(
            DSL.RemoveEffect(DSL.Units(area, unique: true, UnitSelectionType.Any), EffectType.TwyrraOstelle_JustSummonedEffect)
            & DSL.Kill(DSL.Owner, immovable, KillUnitBehaviourOptions.ForClearTile()),
            entities);
        // Tested again because the executions above may have cost the caster its life.
        if (caster.IsAlive(State)) Move(caster, area);
    }

    private void PushAside(AbilityEntities entities, IEntity tile, TargetsSelector area, KalnVector heading)
    {
        // The caster is skipped because its old footprint can overlap the new one.
        if (tile.GetUnit(State) is not { } unit || unit.IsSteppable() || !unit.IsDisplaceable() || unit.Equals(entities.Caster) || unit.HasTrait(UnitTrait.Summon))
            return;
        var start = DSL.Get(tile);
        var beside = new List<IEntity>();
        foreach (var direction in _pushDirections)
            beside.AddRange(BattleQuery.GetTilesFromPath(new()
            {
                StartTile = tile,
                StartOrientation = heading,
                Nodes = [new() { Direction = direction, AddToPath = true }],
            }));
        // Tiles of the new footprint are removed, or a unit could be pushed to where the boss is
        // about to stand.
        var free = (DSL.Get(beside) - area) & DSL.CanAddUnit(DSL.AdjacentTiles(start));
        // The kill selects whoever is on the start tile after the push. A unit that was pushed
        // away is no longer there; one without a free tile is killed to make room.
        Execute(
            DSL.PushToPrioritizedTiles(DSL.Caster, DSL.Get(unit), DSL.First(free, 1), knockbackDamage: true)
            + DSL.Kill(DSL.Caster, start, KillUnitBehaviourOptions.ForClearTile()),
            entities);
    }

    /// <summary>
    /// Dead units are cleared and caches invalidated before the move, so that it sees the present
    /// board. The default entities suffice because both selectors already hold concrete units and
    /// tiles.
    /// </summary>
    private void Move(IEntity caster, TargetsSelector tiles)
    {
        var unit = DSL.Get(caster);
        Execute(
            (DSL.KillDeadUnits(unit, tiles, KillUnitBehaviourOptions.ForClearDeadUnitsBlockReviveOverkill()) + DSL.InvalidateCaches())
            & DSL.MoveUnit(unit, tiles),
            default);
    }
}
