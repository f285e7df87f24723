/*
 * Answers questions about a match by finding components on the state and scanning its entity
 * lists; the methods assign nothing to the state themselves. Reads of the match, its turn and its
 * board go through GetFirstWithComponent, while player lookups scan GetPlayers, whose order also
 * decides each player's index within a team. Unit queries filter either by original or by current
 * owner, and the two differ once a unit changes hands. Some results are live lists and some are
 * iterators that run only while they are enumerated, so copy them before adding or removing
 * entities in a loop.
 */
using System.Diagnostics.CodeAnalysis;

namespace KalnBattle;

/// <summary>Reads of the match what rules need to know about its course, its board, its players and their units.</summary>
public static class StateExtensions
{
    /// <summary>
    /// Finds the entity that carries the component and then takes the component from it, so callers
    /// need not know which entity holds the turn, the board or the match.
    /// </summary>
    public static T GetFirstWithComponent<T>(this IMatchState state) where T : BaseComponent => state.GetWith<T>().GetComponent<T>();

    public static IEntity GetMatchEntity(this IMatchState state) => state.GetWith<MatchComponent>();
    public static MatchComponent GetMatch(this IMatchState state) => state.GetFirstWithComponent<MatchComponent>();
    public static TurnComponent GetMatchTurn(this IMatchState state) => state.GetFirstWithComponent<TurnComponent>();
    public static BoardComponent GetMatchBoard(this IMatchState state) => state.GetFirstWithComponent<BoardComponent>();

    /// <summary>
    /// The presence of a turn component is the sign of initialization; a state that holds entities
    /// but no TurnComponent still counts as not initialized.
    /// </summary>
    public static bool IsInitialized(this IMatchState state) => state.GetAllWith<TurnComponent>().Count > 0;
    /// <summary>
    /// Emptiness is tested first so that the match component is not looked up in a state without
    /// entities. An empty state therefore answers false to this and to the next two questions, so
    /// none of them is the negation of the others.
    /// </summary>
    public static bool IsNotStarted(this IMatchState state) => !state.IsEmpty() && state.GetMatch().Stage == MatchStage.Setup;
    public static bool IsMatchRunning(this IMatchState state) => !state.IsEmpty() && state.GetMatch().Stage == MatchStage.Running;
    public static bool IsMatchFinished(this IMatchState state) => !state.IsEmpty() && state.GetMatch().Stage == MatchStage.Finished;

    /// <summary>All tiles: the live list, not a copy.</summary>
    public static List<IEntity> GetAllTiles(this IMatchState state) => state.GetPool(EntityPool.Tiles);

    /// <summary>The tile at the place; null off the board and where the board has a hole.</summary>
    public static IEntity? GetTileAt(this IMatchState state, int column, int row)
    {
        // The bounds test must come before the array is indexed, because an index outside the
        // array throws.
        var board = state.GetMatchBoard();
        return board.IsPositionInside(column, row) ? state.Get(board.Tiles[column, row]) : null;
    }

    /// <inheritdoc cref="GetTileAt(IMatchState, int, int)"/>
    public static IEntity? GetTileAt(this IMatchState state, AxialCoordinate coordinate) => state.GetTileAt(coordinate.Column, coordinate.Row);

    /// <summary>The live list, in the order in which the players were added.</summary>
    public static List<IEntity> GetPlayers(this IMatchState state) => state.GetAllWith<PlayerComponent>();

    /// <summary>A new list of all players but those of the types.</summary>
    public static List<IEntity> GetPlayersWithoutType(this IMatchState state, IReadOnlyList<PlayerType> playerTypesToExclude) =>
        state.GetPlayers().FindAll(player => !playerTypesToExclude.Contains(player.GetComponent<PlayerComponent>().Type));

    /// <summary>
    /// If several players share the type, the one added first is returned.
    /// </summary>
    public static IEntity? GetPlayerOfType(this IMatchState state, PlayerType playerType)
    {
        foreach (var player in state.GetPlayers())
            if (player.GetComponent<PlayerComponent>().Type == playerType)
                return player;
        return null;
    }

    public static IEntity? GetPlayer(this IMatchState state, PlayerType playerType) => state.GetPlayerOfType(playerType);
    /// <summary>
    /// The cast does not check the number; one that belongs to no player simply finds nothing and
    /// gives null.
    /// </summary>
    public static IEntity? GetPlayer(this IMatchState state, int playerId) => state.GetPlayer((PlayerId)playerId);

    public static IEntity? GetPlayer(this IMatchState state, PlayerId playerId)
    {
        foreach (var player in state.GetPlayers())
            if (player.GetComponent<PlayerComponent>().PlayerId == playerId)
                return player;
        return null;
    }

    /// <summary>
    /// Without an index the team's first player is meant, which is the one added earliest.
    /// </summary>
    public static IEntity? GetPlayer(this IMatchState state, TeamId teamId) => state.GetPlayer(teamId, TeamPlayerIndex.Player1);

    /// <summary>
    /// The index is not read from the player but counted by GetTeamPlayers, so it follows the order
    /// of the player list. An index beyond the team's size gives null.
    /// </summary>
    public static IEntity? GetPlayer(this IMatchState state, TeamId teamId, TeamPlayerIndex teamPlayerIndex)
    {
        foreach (var (player, index) in state.GetTeamPlayers(teamId))
            if (index == teamPlayerIndex)
                return player;
        return null;
    }

    /// <summary>The players of the team, each with its place in it.</summary>
    public static IEnumerable<(IEntity Player, TeamPlayerIndex Index)> GetTeamPlayers(this IMatchState state, TeamId teamId)
    {
        // The index advances only for members of the team. If A and C belong to the team and B
        // does not, and they were added as A, B, C, then A gets Player1 and C gets the value after
        // it. The loop runs over the live player list, so changing that list during the
        // enumeration makes the next step throw.
        var index = TeamPlayerIndex.Player1;
        foreach (var player in state.GetPlayers())
            if (player.GetComponent<PlayerComponent>().TeamId == teamId)
                yield return (player, index++);
    }

    /// <summary>
    /// Gives null for no player and for an entity without a player component. Otherwise it walks
    /// through the player's own team and matches by entity id to find the index.
    /// </summary>
    public static (TeamId TeamId, TeamPlayerIndex Index)? GetTeam(this IMatchState state, IEntity? player)
    {
        if (player.GetPlayerComponent() is not { } component) return null;
        foreach (var (member, index) in state.GetTeamPlayers(component.TeamId))
            if (member.Id == player!.Id)
                return (component.TeamId, index);
        return null;
    }

    /// <summary>
    /// An unknown player id becomes a null player, which the overload above turns into a null
    /// result.
    /// </summary>
    public static (TeamId TeamId, TeamPlayerIndex Index)? GetTeam(this IMatchState state, PlayerId playerId) =>
        state.GetTeam(state.GetPlayer(playerId));

    /// <summary>
    /// Enemies are the players whose team id differs, so the player itself and its team mates drop
    /// out. The flag matters only when the player is outside the environment team; for an
    /// environment player, others of that team are already left out as team mates.
    /// </summary>
    public static IEnumerable<IEntity> GetEnemyPlayers(this IMatchState state, IEntity player, bool includeEnvironment)
    {
        var teamId = player.GetComponent<PlayerComponent>().TeamId;
        foreach (var other in state.GetPlayers())
        {
            var otherTeamId = other.GetComponent<PlayerComponent>().TeamId;
            if (otherTeamId != teamId && (includeEnvironment || otherTeamId != TeamId.Environment)) yield return other;
        }
    }

    /// <summary>The other players of the player's team.</summary>
    public static IEnumerable<IEntity> GetFriendlyPlayers(this IMatchState state, IEntity player)
    {
        foreach (var (other, _) in state.GetTeamPlayers(player.GetComponent<PlayerComponent>().TeamId))
            if (other.Id != player.Id) yield return other;
    }

    /// <summary>
    /// Adds up the ended turns of each remaining player rather than counting rounds: two players
    /// who ended 3 and 2 turns give 5. With nothing to exclude, all players count.
    /// </summary>
    public static int GetAmountOfTurnsEndedWithoutPlayerType(this IMatchState state, IReadOnlyList<PlayerType> playerTypesToExclude)
    {
        var turn = state.GetMatchTurn();
        var amount = 0;
        foreach (var player in state.GetPlayersWithoutType(playerTypesToExclude)) amount += turn.GetAmountOfTurnsEndedByPlayer(player.Id);
        return amount;
    }

    /// <summary>The player who acts now.</summary>
    public static EntityId GetCurrentPlayerEntityId(this IMatchState state) => state.GetMatchTurn().CurrentPlayerId;

    /// <inheritdoc cref="GetCurrentPlayerEntityId"/>
    public static IEntity? GetCurrentPlayer(this IMatchState state) => state.Get(state.GetCurrentPlayerEntityId());

    /// <inheritdoc cref="GetCurrentPlayerEntityId"/>
    public static PlayerId? GetCurrentPlayerId(this IMatchState state) => state.GetCurrentPlayer().GetPlayerComponent()?.PlayerId;

    public static EntityId GetPreviousPlayerEntityId(this IMatchState state) => state.GetMatchTurn().PreviousPlayerId;
    public static IEntity? GetPreviousPlayer(this IMatchState state) => state.Get(state.GetPreviousPlayerEntityId());
    public static int TurnsStartedByCurrentPlayer(this IMatchState state) => state.GetMatchTurn().GetAmountOfTurnsStartedByCurrentPlayer();

    /// <summary>The ids of the current player's own units: the live list, not a copy.</summary>
    public static List<EntityId> OriginalUnitIdsOfCurrentPlayer(this IMatchState state) =>
        state.GetCurrentPlayer()!.GetComponent<PlayerComponent>().UnitIds;

    /// <summary>A new list of the heroes that the player owns from the start.</summary>
    public static List<IEntity> GetAllOriginalUnitsOfPlayer(this IMatchState state, EntityId playerEntityId, bool onlyAlive)
    {
        var units = new List<IEntity>();
        // The original owner decides, so a hero that another player controls at the moment is
        // still listed here. Life is checked only when onlyAlive is set.
        foreach (var unit in state.GetAllWith<UnitComponent>())
            if (unit.GetOriginalOwnerEntityId() == playerEntityId && unit.HasTrait(UnitTrait.Hero) && (!onlyAlive || unit.IsAlive(state)))
                units.Add(unit);
        return units;
    }

    /// <summary>A new list of the heroes that the player controls now.</summary>
    public static List<IEntity> GetAllCurrentUnitsOfPlayer(this IMatchState state, EntityId playerEntityId, bool onlyAlive)
    {
        var units = new List<IEntity>();
        // The current owner decides, so a hero that was taken over is listed for its new
        // controller, while GetAllOriginalUnitsOfPlayer keeps listing it for the first owner.
        foreach (var unit in state.GetAllWith<UnitComponent>())
            if (unit.GetCurrentOwnerEntityId() == playerEntityId && unit.HasTrait(UnitTrait.Hero) && (!onlyAlive || unit.IsAlive(state)))
                units.Add(unit);
        return units;
    }

    /// <summary>The heroes that the player owns from the start, alive or not.</summary>
    public static IEnumerator<IEntity> EnumerateOriginalAllUnitsOfPlayer(this IMatchState state, PlayerId playerId)
    {
        // Runs lazily over the unit list. A hero whose original player component is not found is
        // skipped, since a missing id equals no PlayerId.
        foreach (var unit in state.GetAllWith<UnitComponent>())
            if (unit.HasTrait(UnitTrait.Hero) && unit.GetOriginalPlayerComponent(state)?.PlayerId == playerId)
                yield return unit;
    }

    /// <summary>
    /// Goes by the current owner and returns the first match, or null when the player controls no
    /// machine.
    /// </summary>
    public static IEntity? GetCurrentMachineOfWarUnitOfPlayer(this IMatchState state, EntityId playerEntityId)
    {
        foreach (var machine in state.GetAllWith<MachineComponent>())
            if (machine.GetCurrentOwnerEntityId() == playerEntityId)
                return machine;
        return null;
    }

    /// <summary>A new list of the player's living enemies, without steppable units.</summary>
    [SuppressMessage("Style", "IDE0060", Justification = "Whoever calls gets all that fight, heroes or not.")]
    public static List<IEntity> GetAllEnemyUnitsOfPlayer(this IMatchState state, EntityId playerId, bool onlyHeroes)
    {
        var units = new List<IEntity>();
        var player = state.Get(playerId);
        // The pool supplies the living units, so no separate test for life follows. Steppable
        // units are left out even when they are enemies.
        foreach (var unit in state.GetPool(EntityPool.AliveUnits))
            if (unit.IsEnemy(player, state) && !unit.HasTrait(UnitTrait.Steppable))
                units.Add(unit);
        return units;
    }

    /// <inheritdoc cref="GetAllEnemyUnitsOfPlayer"/>
    public static List<IEntity> GetAllEnemyUnitsOfUnit(this IMatchState state, IEntity unit) =>
        state.GetAllEnemyUnitsOfPlayer(unit.GetCurrentPlayer(state)?.Id ?? EntityId.NO_ENTITY, onlyHeroes: false);
}

public static class PlayerExtensions
{
    /// <summary>Whether the player has no units left. A player who can still draft, or waits for units, is not defeated.</summary>
    public static bool IsPlayerDefeated(this IEntity player, IMatchState state, bool countSummons, bool countObjects)
    {
        // The drafting component is read before anything else, so the entity passed in must carry
        // one.
        var drafting = player.GetComponent<DraftingComponent>();
        // Both conditions are needed: a player who may draft but has no drafts remaining goes on
        // to the test of units below.
        if (drafting.CanDraft() && drafting.HasRemainingDrafts()) return false;
        var component = player.GetComponent<PlayerComponent>();
        // Pending spawns keep a player in the match even with an empty board. Ownership counts
        // from the start, and the two flags are handed on to decide whether summons and objects
        // count as units.
        return !component.HasPendingUnitsToSpawn() && !component.HasOriginallyOwnedUnits(state, countSummons, countObjects);
    }

    /// <summary>
    /// The limit is the number of turns that this player has started, not a count shared by the
    /// match, so players at different turn counts are judged separately.
    /// </summary>
    public static bool HasPendingSpawnsForTurn(this IEntity player, IMatchState state) =>
        player.GetComponent<PlayerComponent>()
            .HasPendingOrQueuedSpawnsUntilTurn(state.GetMatchTurn().GetAmountOfTurnsStartedByPlayer(player.Id));
}

public static class MatchExtensions
{
    /// <summary>The tile at the place; <see cref="EntityId.NO_ENTITY"/> beyond the last column or row.</summary>
    public static EntityId GetTileIdAt(this IEntity matchEntity, int column, int row)
    {
        var tiles = matchEntity.GetComponent<BoardComponent>().Tiles;
        // The array lengths are exclusive limits: on a board of 10 columns and 8 rows, (9, 7) is
        // the last tile and (10, 0) gives NO_ENTITY. Column and row must be zero or more.
        return column < tiles.GetLength(0) && row < tiles.GetLength(1) ? tiles[column, row] : EntityId.NO_ENTITY;
    }

    /// <summary>
    /// Resolves the id from GetTileIdAt through the state, so the match entity must carry the board
    /// component.
    /// </summary>
    public static IEntity? GetTileAt(this IEntity matchEntity, IMatchState state, int column, int row) =>
        state.Get(matchEntity.GetTileIdAt(column, row));
}
