/*
 * Puts the units on the board that the current player's waves still owe for the turns started so
 * far. Execute either works through the due units within one atomic group, or handles just the
 * first one and must be called again for the next. Both ways first run the turn's environment
 * ability, look for a tile with GetSpawnPoint and end in Spawn, which takes the unit out of its
 * wave before adding it. A unit for which no tile is found stays in its wave.
 */
using KalnCore;
using UnitToSpawn = KalnBattle.UnitSpawningOverTimeConfiguration.UnitToSpawn;

namespace KalnBattle;

/// <summary>Brings the units of due waves onto the board, one with each call or all at once.</summary>
/// <param name="useAtomicGroup">Whether all units come in one operation. Each acts before the next one comes.</param>
/// <param name="useSpawnPointFromUnitIndex">Whether each unit of a wave has its own spawn point.</param>
public sealed class SpawnUnitsOfTurnOperation(
    IEntityServices services, IMatchState state, IOperationProcessor processor, bool useAtomicGroup, bool useSpawnPointFromUnitIndex)
    : AOperation(services, state, processor)
{
    private readonly bool _useAtomicGroup = useAtomicGroup;
    private readonly bool _useSpawnPointFromUnitIndex = useSpawnPointFromUnitIndex;

    public void Execute()
    {
        var player = State.GetCurrentPlayer()!;
        var playerComponent = player.GetComponent<PlayerComponent>();
        var dueSpawns = playerComponent.GetPendingOrQueuedSpawnsUntilTurn(State.GetMatchTurn().GetAmountOfTurnsStartedByPlayer(player.Id));
        if (dueSpawns.Count == 0) return;

        if (_useAtomicGroup)
        {
            // Set by the callback, so that the abilities for a completed wave are evaluated after
            // the group.
            var completedWave = false;
            Processor.CreateAtomicGroup(
                GroupType.SpawnUnitsOfTurn, () => completedWave = InstantSpawnUnits(player, playerComponent, dueSpawns), player, null, "");
            if (completedWave) Processor.EvaluateAbilities(EventTriggerType.CompletedSpawningWave, default(AbilityEntities));
            Processor.VerifyAutomaticTurnEnd(skipPendingSpawns: true, isForcedEndTurn: true);
            return;
        }

        var (turn, unit) = dueSpawns[0];
        var wave = playerComponent.Waves[turn];
        // Must be read before the spawn, which takes the unit out of the remaining ones.
        var isLastOfWave = wave.RemainingSpawns.Count == 1;
        var startsWave = !wave.HasStarted;
        // The first unit of a wave opens an event group, which also takes in the completion
        // abilities evaluated below.
        if (startsWave)
        {
            wave.HasStarted = true;
            Events.StartGroup(GroupType.SpawnUnitsOfTurn, player.Id, "", null);
        }
        // The number of units already spawned gives the index: with two of them, this one gets
        // index 2.
        var spawned = SpawnUnit(player, playerComponent, turn, unit, wave.SpawnedUnits.Count);
        if (isLastOfWave) Processor.EvaluateAbilities(EventTriggerType.CompletedSpawningWave, default(AbilityEntities));
        if (startsWave) Events.FinishGroup();
        if (!spawned) Processor.VerifyAutomaticTurnEnd(skipPendingSpawns: true, isForcedEndTurn: true);
    }

    /// <summary>A random free spawn point of the player; null when all are taken.</summary>
    /// <param name="spawnPointType">The type of the spawn point; null for any type.</param>
    public static IEntity? GetSpawnPoint(
        int unitIndex, IMatchState state, IBattleQuery battleQuery, bool useSpawnPointFromUnitIndex, IPseudoRNG random, IEntity currentPlayer,
        SpawnPointType? spawnPointType)
    {
        var points = battleQuery.GetSpawnPointsForPlayer(currentPlayer);
        // With 5 points, index 2 leaves only that point, and if it is taken the result is null. An
        // index below 0, or of 5 or more, falls back to all points.
        var isOwnPoint = useSpawnPointFromUnitIndex && unitIndex >= 0 && unitIndex < points.Count;
        var candidates = new List<IEntity>();
        for (var i = isOwnPoint ? unitIndex : 0; i < (isOwnPoint ? unitIndex + 1 : points.Count); i++)
        {
            var tile = GetValideSpawnTile(points[i], battleQuery, spawnPointType);
            // Two spawn points can lead to the same tile, which must count once so that it isn't
            // drawn more often than others.
            if (tile != null && tile.CanAddUnit(state, allowSteppable: true, allowTemporaryTile: true, allowAnyUnit: false) && !tile.HasSteppableUnit(state)
                && !candidates.Contains(tile))
                candidates.Add(tile);
        }
        // A number is drawn even for a single candidate, because replays depend on the number of draws.
        return candidates.Count == 0 ? null : candidates[random.Next(0, candidates.Count)];
    }

    private static IEntity? GetValideSpawnTile(SpawnPointConfiguration point, IBattleQuery battleQuery, SpawnPointType? spawnPointType) =>
        spawnPointType is { } type && point.SpawnPointType != type ? null : battleQuery.GetTileAt(point.Column, point.Row);

    private bool SpawnUnit(IEntity player, PlayerComponent playerComponent, int turn, UnitToSpawn unit, int index)
    {
        // Comes before the search for a tile, as the ability may change which tiles are free.
        PrepareBoard();
        if (string.IsNullOrEmpty(unit.UnitId) || GetSpawnPoint(player, index) is not { } tile) return false;
        return Spawn(player, playerComponent, turn, unit, tile) != null;
    }

    /// <returns>Whether all units of at least one wave have now come.</returns>
    private bool InstantSpawnUnits(IEntity player, PlayerComponent playerComponent, List<(int Turn, UnitToSpawn Unit)> dueSpawns)
    {
        PrepareBoard();
        var turnComponent = State.GetMatchTurn();
        // The units act inside the loop, and the turn must not change before the last one is done.
        turnComponent.BlockTurnChange();
        var turns = new List<int>();
        for (var i = 0; i < dueSpawns.Count; i++)
        {
            var (turn, unitToSpawn) = dueSpawns[i];
            playerComponent.Waves[turn].HasStarted = true;
            if (string.IsNullOrEmpty(unitToSpawn.UnitId) || GetSpawnPoint(player, i) is not { } tile) continue;
            if (!turns.Contains(turn)) turns.Add(turn);
            if (Spawn(player, playerComponent, turn, unitToSpawn, tile) is { } unit)
            {
                // Units from an ocean wave end their turn without acting; others act at once, so
                // they can change the tiles left for the next unit.
                if (unitToSpawn.SpawnSource == SpawnSource.OceanWave) Processor.FinishUnitTurn(unit);
                else Processor.ComputerAction(unit, forced: false);
            }
            // A unit's action can finish the match; the remaining units then stay in their waves,
            // and the turn change is still unblocked below.
            if (State.IsMatchFinished()) break;
        }
        turnComponent.UnblockTurnChange();
        // Looks just at waves for which a unit was tried in this call, so a wave completed earlier
        // isn't reported again.
        return turns.Exists(turn => playerComponent.Waves[turn].HasSpawnedAllUnits);
    }

    private void PrepareBoard()
    {
        if (State.GetMatchTurn().UnitsOfTurnAbility is { } ability) Processor.ExecuteEnvironmentActiveAbility(ability);
    }

    private IEntity? GetSpawnPoint(IEntity player, int index) =>
        GetSpawnPoint(index, State, BattleQuery, _useSpawnPointFromUnitIndex, Random, player, spawnPointType: null);

    /// <summary>Adds the unit to the board. It is taken from its wave even if there is no room for it.</summary>
    private IEntity? Spawn(IEntity player, PlayerComponent playerComponent, int turn, UnitToSpawn unitToSpawn, IEntity tile)
    {
        playerComponent.ConsumeSpawnPerTurn(unitToSpawn);
        var options = new AddUnitOptions { Group = unitToSpawn.Group };
        var unit = Processor.AddUnit(unitToSpawn.UnitId, [tile.Id], player.Id, unitToSpawn.SpawnSource, options).UnitAdded;
        if (unit != null) playerComponent.AddUnitToWave(turn, unit);
        else
            LogError("SpawnUnitsOfTurn: Could not spawn unit", StackDict.New(
                "UnitId", unitToSpawn.UnitId, "tileToSpawnTo", tile.GetCoordinates(), "SpawnSource", unitToSpawn.SpawnSource));
        return unit;
    }
}
