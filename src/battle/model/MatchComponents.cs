using KalnCore;

namespace KalnBattle;

/// <summary>The stage and the result of the match. It also hands out the ids of all entities.</summary>
public sealed class MatchComponent : BaseComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(MatchComponent)];

    /// <summary>The last id handed out.</summary>
    public int CurrentId = 1;

    public EntityId WinnerId;

    /// <summary>Null while the match runs.</summary>
    public BattleWinnerReason? EndReason;

    public MatchStage Stage;
    public bool IsTestBattle;

    public override ComponentId GetComponentId() => ComponentId;

    public int NextId() => ++CurrentId;

    /// <summary>Takes back the last id when no entity was made for it.</summary>
    public void ReturnLastId() => CurrentId--;

    public override string ToString() => $"[Match CurrentId:{CurrentId} State:{Stage}]";
}

public sealed class BoardComponent : BaseComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(BoardComponent)];

    public int Height;
    public int Width;

    /// <summary>The tile at each column and row, or <see cref="EntityId.NO_ENTITY"/>.</summary>
    public EntityId[,] Tiles = new EntityId[0, 0];

    public override ComponentId GetComponentId() => ComponentId;

    public void Initialize(int width, int height)
    {
        Height = height;
        Width = width;
        Tiles = new EntityId[width, height];
    }

    public bool IsPositionInside(int column, int row) => (uint)column < (uint)Width && (uint)row < (uint)Height;

    public override IComponent Copy()
    {
        var copy = (BoardComponent)base.Copy();
        copy.Tiles = (EntityId[,])Tiles.Clone();
        return copy;
    }

    public override string ToString() => $"[Board Height:{Height} Width:{Width}]";
}

/// <summary>The players of the match, in the order in which they were added.</summary>
public sealed class ActivePlayersComponent : BaseComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(ActivePlayersComponent)];

    public List<EntityId> PlayerIds = [];

    public override ComponentId GetComponentId() => ComponentId;
    public override IComponent Copy() => new ActivePlayersComponent { PlayerIds = [.. PlayerIds] };
    public override string ToString() => $"[ActivePlayers Ids:{string.Join(',', PlayerIds)}]";
}

/// <summary>Whose turn it is, how far it has come, and how many turns each player has had.</summary>
public sealed class TurnComponent : BaseComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(TurnComponent)];

    private EntityId _currentPlayerId;

    /// <summary>-1, which is no stage, before the first turn.</summary>
    public TurnStage CurrentTurnStage { get; set; } = (TurnStage)(-1);

    /// <summary>The stage that the turn is to reach next.</summary>
    public TurnStage RequestedTurnStage { get; set; } = TurnStage.Change;

    public EntityId PreviousPlayerId { get; set; }

    /// <summary>The environment's ability that brings each turn's units.</summary>
    public ActiveAbilityType? UnitsOfTurnAbility;

    /// <summary>A player who acts now in place of the one whose turn it is.</summary>
    public EntityId? TempPlayerId;

    public int BlockTurnChangeCounter;
    public OrderedDictionary<EntityId, int> AmountOfTurnsStartedByPlayer = [];
    public OrderedDictionary<EntityId, int> AmountOfTurnsFinishedByPlayer = [];

    public EntityId CurrentPlayerId => TempPlayerId ?? _currentPlayerId;
    public bool HasTempPlayer => TempPlayerId != null;
    public bool IsTurnChangeBlocked => BlockTurnChangeCounter > 0;

    public override ComponentId GetComponentId() => ComponentId;

    public void UpdateTurnStage(TurnStage turnStage) => CurrentTurnStage = turnStage;
    public void RequestNewTurnStage(TurnStage turnStageToRequest) => RequestedTurnStage = turnStageToRequest;

    /// <summary>The stage after the current one; null once the requested stage is reached.</summary>
    public TurnStage? GetNextTurnStage() => CurrentTurnStage == RequestedTurnStage ? null : CurrentTurnStage.NextValueOrFirst();

    public void BlockTurnChange() => BlockTurnChangeCounter++;
    public void UnblockTurnChange() => BlockTurnChangeCounter = Math.Max(0, BlockTurnChangeCounter - 1);

    public int GetAmountOfTurnsStartedByPlayer(EntityId playerId) => AmountOfTurnsStartedByPlayer.GetValueOrDefault(playerId);
    public int GetAmountOfTurnsStartedByCurrentPlayer() => GetAmountOfTurnsStartedByPlayer(CurrentPlayerId);
    public int GetAmountOfTurnsEndedByPlayer(EntityId playerId) => AmountOfTurnsFinishedByPlayer.GetValueOrDefault(playerId);

    /// <summary>The number of turns that all players together have finished, plus <paramref name="turnsToAdd"/>.</summary>
    public int GetAmountOfTurnsEnded(int turnsToAdd)
    {
        foreach (var (_, amount) in AmountOfTurnsFinishedByPlayer) turnsToAdd += amount;
        return turnsToAdd;
    }

    /// <summary>Lets another player act out of turn. Does nothing while one does already.</summary>
    public void SetTempChangeToPlayer(EntityId player) => TempPlayerId ??= player;

    public void ResetTempPlayerTurn() => TempPlayerId = null;

    /// <summary>Counts a finished turn for the previous player and a started turn for the next one.</summary>
    public void SetCurrentPlayer(EntityId nextPlayerId)
    {
        if (nextPlayerId == CurrentPlayerId) return;
        AmountOfTurnsStartedByPlayer.TryAdd(nextPlayerId, 0);
        if (HasActivePlayer()) AddTurn(AmountOfTurnsFinishedByPlayer, CurrentPlayerId);
        PreviousPlayerId = CurrentPlayerId;
        _currentPlayerId = nextPlayerId;
        AddTurn(AmountOfTurnsStartedByPlayer, CurrentPlayerId);
    }

    public void SetPreviousPlayer(EntityId previousPlayerId) => PreviousPlayerId = previousPlayerId;
    public bool HasActivePlayer() => CurrentPlayerId != EntityId.NO_ENTITY;

    public override IComponent Copy()
    {
        var copy = (TurnComponent)base.Copy();
        copy.AmountOfTurnsStartedByPlayer = new(AmountOfTurnsStartedByPlayer);
        copy.AmountOfTurnsFinishedByPlayer = new(AmountOfTurnsFinishedByPlayer);
        return copy;
    }

    public override string ToString() => $"[Turn CurrentPlayerId:{CurrentPlayerId} TurnStage: {CurrentTurnStage}]";

    private static void AddTurn(OrderedDictionary<EntityId, int> turns, EntityId player) =>
        turns[player] = turns.GetValueOrDefault(player) + 1;
}
