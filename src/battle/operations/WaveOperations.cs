/*
 * Completes the waves of a player once their units are gone, and lets the opposing player call the
 * next wave early. The first operation walks each player's waves by turn number and, for a
 * finished one, adds score, may upgrade the enemies' rarity and spawns the units that follow. The
 * second raises SpawnPerTurnSkip of an enemy, which widens the range of turns that the first one
 * visits. The two are linked only by this counter in the PlayerComponent.
 */
using KalnCore;
using UnitToSpawn = KalnBattle.UnitSpawningOverTimeConfiguration.UnitToSpawn;

namespace KalnBattle;

/// <summary>Rewards the player when all units of a wave have come and are gone, and starts what follows the wave.</summary>
public sealed class VerifyCompleteWaveOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    private const int MaxSpawnDistance = 9;

    public void Execute()
    {
        foreach (var player in State.GetPlayers())
        {
            var component = player.GetComponent<PlayerComponent>();
            // With 3 turns started and a skip of 2, the loop visits the turns 0 to 5.
            var turnsStarted = State.GetMatchTurn().GetAmountOfTurnsStartedByPlayer(player.Id);
            // The limit is computed anew each time, because a completed wave may bring the next ones forward.
            for (var turn = 0; turn <= component.SpawnPerTurnSkip + turnsStarted; turn++)
            {
                if (!component.Waves.TryGetValue(turn, out var wave)) continue;
                // A wave that is still spawning ends the walk, so later waves wait for it. A fully
                // spawned wave with living units does not hold up the others.
                if (!wave.HasSpawnedAllUnits) break;
                if (!wave.IsComplete && AreAllUnitsGone(wave)) Complete(player, turn, wave);
            }
        }
    }

    /// <summary>
    /// An id that no longer leads to a unit counts as gone, and so does a unit that is still there
    /// but is marked as completed for the wave.
    /// </summary>
    private bool AreAllUnitsGone(PlayerComponent.Wave wave)
    {
        foreach (var unitId in wave.SpawnedUnits)
            if (State.Get(unitId).GetUnit(State) is { } unit && !unit.GetComponent<UnitComponent>().IsCompletedForWave)
                return false;
        return true;
    }

    private void Complete(IEntity player, int turn, PlayerComponent.Wave wave)
    {
        // Set before anything goes to the processor, so that a check started from there cannot
        // reward the same wave twice.
        wave.IsComplete = true;
        Processor.AddScore(new CompleteWaveScoreEvent(player, turn, wave.Index));
        // Enemies are seen from the owner of the wave, so the upgrade goes to the players who
        // fought against it.
        if (wave.UpgradeRarity is { } rarity)
            foreach (var enemy in State.GetEnemyPlayers(player, includeEnvironment: false)) Processor.TransformPlayerToRarity(enemy, rarity);
        // Spawn works on a copy, so a change to CompleteSpawns while entries are consumed cannot
        // disturb its loop.
        if (wave.CompleteSpawns.Count > 0) Spawn(player, [.. wave.CompleteSpawns]);
    }

    private void Spawn(IEntity player, List<UnitToSpawn> units)
    {
        // The loop below skips entries with continue and never returns, so the group is closed
        // even when no unit could be placed.
        Events.StartGroup(GroupType.SpawnUnitsOfWave, EntityId.NO_ENTITY, "", null);
        for (var i = 0; i < units.Count; i++)
        {
            var unitToSpawn = units[i];
            if (string.IsNullOrEmpty(unitToSpawn.UnitId)) continue;
            var tile = SpawnUnitsOfTurnOperation.GetSpawnPoint(
                i, State, BattleQuery, useSpawnPointFromUnitIndex: false, Random, player, SpawnPointType.WaveComplete) ?? FindAlternativeTile(player);
            // Without a tile the entry is skipped before it is consumed.
            if (tile == null) continue;
            // Consumed before the unit is added, so an entry whose unit cannot be added is used up
            // as well and only leaves an error in the log.
            player.GetComponent<PlayerComponent>().ConsumeCompleteSpawnPerTurn(unitToSpawn);
            var options = new AddUnitOptions { Group = unitToSpawn.Group };
            if (Processor.AddUnit(unitToSpawn.UnitId, [tile.Id], player.Id, unitToSpawn.SpawnSource, options).UnitAdded is { } unit)
                Processor.FinishUnitTurn(unit);
            else
                LogError("VerifyCompleteWaveOperation: Could not spawn unit", StackDict.New(
                    "UnitId", unitToSpawn.UnitId, "tileToSpawnTo", tile.GetCoordinates(), "SpawnSource", unitToSpawn.SpawnSource));
        }
        Events.FinishGroup();
    }

    /// <summary>A free tile as near as possible to the spawn points.</summary>
    private IEntity? FindAlternativeTile(IEntity player)
    {
        var points = BattleQuery.GetSpawnPointsForPlayer(player);
        // Distance is the outer loop, so a tile 1 step from the last point wins over one 2 steps
        // from the first. At equal distance the first point with a free tile decides, and chance
        // picks among its tiles. The search starts at 1 and so leaves out the point's own tile.
        for (var distance = 1; distance <= MaxSpawnDistance; distance++)
        {
            foreach (var point in points)
            {
                if (point.SpawnPointType != SpawnPointType.WaveComplete || BattleQuery.GetTileAt(point.Column, point.Row) is not { } source) continue;
                var candidates = new List<IEntity>();
                // The query also lets steppable tiles through, and CanAddUnit then sorts them out.
                foreach (var tile in BattleQuery.GetTilesAtDistance(source, distance, onlyEmptyOrSteppable: true))
                    if (tile.CanAddUnit(State, allowSteppable: false, allowTemporaryTile: false, allowAnyUnit: false))
                        candidates.Add(tile);
                if (candidates.Count > 0) return Random.NextElement(candidates);
            }
        }
        return null;
    }
}

/// <summary>Lets the current player call the next enemy wave early, for points.</summary>
public sealed class SkipToNextWaveOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute()
    {
        if (State.GetCurrentPlayer() is not { } player || player.GetComponent<DraftingComponent>().IsDraftingStarted()) return;
        // Null means that there is no wave to skip to, and then no score is given either.
        if (BattleQuery.GetTurnsThatWouldBeSkippedForNextWaveSkipping(player.GetComponent<PlayerComponent>().PlayerId) is not var (turns, waveIndex)) return;
        foreach (var enemy in State.GetPlayers())
        {
            var component = enemy.GetComponent<PlayerComponent>();
            if (component.Type == PlayerType.Environment || !player.IsEnemy(enemy, State)) continue;
            // Skips add up: 2 turns now and 3 later move the waves forward by 5 in total.
            component.SpawnPerTurnSkip += turns;
            Processor.SetTempPlayerTurn(enemy);
            break;
        }
        Processor.AddScore(new SkipWaveScoreEvent(player, turns, waveIndex));
    }
}
