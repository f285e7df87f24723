/*
 * Creates players and keeps their average unit level, points and reinforcement shield.
 * AddPlayerOperation must come first for a player, as it adds the entity whose PlayerComponent and
 * DraftingComponent the other operations read and change. The waves it stores there are later read
 * for the average level. Changes of points or shield are written to the component and then sent as
 * an event, while the average is stored without one.
 */
using Wave = KalnBattle.UnitSpawningOverTimeConfiguration.Wave;

namespace KalnBattle;

public sealed class AddPlayerOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <param name="draftings">The units that the player can draft.</param>
    /// <param name="spawnsPerTurn">The waves that reach the player, by turn.</param>
    public void Execute(
        PlayerId playerId, TeamId teamId, string? name, List<string> draftings, OrderedDictionary<int, Wave> spawnsPerTurn, PlayerType playerType, int ammo,
        Rarity? playerStartRarity, int reinforcementShield, int draftingCost)
    {
        var match = State.GetMatchEntity();
        // The entity id comes from the match's own counter. It is not the playerId, which is only
        // stored in the component and sent as a tag.
        var player = Blueprints.Player((EntityId)match.GetComponent<MatchComponent>().NextId());
        State.Add(player);
        match.GetComponent<ActivePlayersComponent>().PlayerIds.Add(player.Id);

        var component = player.GetComponent<PlayerComponent>();
        component.Name = name ?? "";
        component.Type = playerType;
        component.TeamId = teamId;
        component.PlayerId = playerId;
        component.Ammo = ammo;
        component.InitialReinforcementShield = reinforcementShield;
        component.CurrentRarity = playerStartRarity;

        var drafting = player.GetComponent<DraftingComponent>();
        drafting.DraftingCost = draftingCost;
        // Null counts as an empty list, here and for the spawns below, so a player can start with
        // nothing to draft and no waves.
        foreach (var unitId in draftings ?? []) drafting.AddUnitAvailableForDrafting(unitId);

        foreach (var (turn, wave) in spawnsPerTurn ?? [])
        {
            component.SetWaveIndex(turn, wave.Index);
            foreach (var unit in wave.ToSpawn) component.AddUnitToSpawnInTurn(turn, unit);
            foreach (var unit in wave.ToSpawnOnComplete) component.AddUnitForCompleteWave(turn, unit);
            if (wave.UpgradeToRarity is { } rarity) component.AddRarity(turn, rarity);
        }
        Events.Action(StepType.AddPlayer, player.Id, new() { { TagKey.Player_Id, (int)playerId } });
    }
}

/// <summary>Computes a player's level: the average over the units in play and those still to come in waves.</summary>
public sealed class UpdatePlayerAverageUnitLevelsOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute()
    {
        foreach (var player in State.GetPlayers())
        {
            var component = player.GetComponent<PlayerComponent>();
            component.AverageUnitLevel = GetAverageLevel(component);
        }
    }

    /// <summary>
    /// Returns null when no unit counts, which keeps that case apart from a level of 0. The
    /// division drops the fraction: levels 3, 4 and 4 give 11 / 3 = 3.
    /// </summary>
    private int? GetAverageLevel(PlayerComponent player)
    {
        var (sum, count) = (0, 0);
        foreach (var wave in player.Waves.Values)
        {
            foreach (var unit in wave.RemainingSpawns) Count(unit.UnitId);
            foreach (var unit in wave.CompleteSpawns) Count(unit.UnitId);
        }
        // Compares the original player, so a unit that someone else controls for a time still
        // counts for the player who first had it.
        foreach (var unit in BattleQuery.GetAllAliveUnits())
            if (unit.GetOriginalPlayerId(State) == player.PlayerId) Count(unit.GetUnitId());
        return count > 0 ? sum / count : null;

        void Count(string unitId)
        {
            // Units skipped here raise neither sum nor count, so they don't pull the average down.
            // The level comes from the config, even for units already in play.
            if (string.IsNullOrEmpty(unitId) || BattleQuery.GetUnitConfig(unitId) is not { } unit || unit.Traits.Contains(UnitTrait.Steppable)) return;
            sum += unit.Level;
            count++;
        }
    }
}

public sealed class AddReinforcementPointOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute(IEntity player) => ReinforcementPoints.Change(player, 1, Events);
}

/// <summary>Takes reinforcement points from a player. The caller must check that the player has enough.</summary>
public sealed class RemoveReinforcementPointOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <summary>
    /// Expects a positive amount, which is negated here.
    /// </summary>
    public void Execute(IEntity player, int amount) => ReinforcementPoints.Change(player, -amount, Events);
}

internal static class ReinforcementPoints
{
    public static void Change(IEntity player, int amount, IStreamDispatcher events)
    {
        // The event carries the new total, not the change: with 3 points and an amount of -2 it
        // sends 1.
        var points = player.GetComponent<DraftingComponent>().ReinforcementPoints += amount;
        events.Action(StepType.ChangePlayerReinforcement, player.Id, new() { { TagKey.ReinforcementPoints, points } });
    }
}

public sealed class AddResurrectDraftPointOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute(IEntity player)
    {
        player.GetComponent<DraftingComponent>().ResurrectDraftingPoints++;
        // Without tags the event tells whose points changed, but not the new count.
        Events.Action(StepType.ChangeResurrectDraftingPoints, player.Id, []);
    }
}

public sealed class AddReinforcementShieldOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute(IEntity player, int amount)
    {
        // Adds to a value of its own. The InitialReinforcementShield set by AddPlayerOperation
        // stays as it was.
        player.GetComponent<PlayerComponent>().NewReinforcementShield += amount;
        Events.Action(StepType.AddReinforcementShield, player.Id, []);
    }
}
