using System.Collections;
using System.Diagnostics;
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>
/// The match service's own battle of a match. It is fought only when the players' reports differ: then it follows all actions that the service has recorded, and its result counts.
/// </summary>
public sealed class MatchBoard
{
    private readonly KalnRunner _battle;
    private readonly IMatchState _state;
    private readonly SyncPvpConfiguration _configuration;
    private readonly SynchronousRules _rules;
    private readonly IKalnLogger _logger;
    private IEnumerator? _turnOfComputer;
    private int _followed;

    /// <param name="syncPvpProgression">A progression with the rules of the match's event.</param>
    public MatchBoard(CreateGamePayloadDto match, SyncPvpProgression syncPvpProgression, IUnitProgression unitProgression, BattleConfigBuilder builder, IKalnLogger logger)
    {
        _configuration = SyncMatchDefinition.Read(match, match.players![0].userId).ToSyncPvpConfiguration(SyncPvpMatchType.Unranked, unitProgression);
        var battle = new SyncPvpBattle(_configuration, unitProgression).Create(syncPvpProgression, builder);
        _battle = new(battle, recordBattleQuerySimulationRequests: false);
        _battle.Initialize(battle, _configuration.Seed, null, new() { RecordReplay = false }, logger);
        (_state, _logger) = (_battle.Match.GetState(), logger);
        _rules = new(_battle, _configuration, isPlayedHere: false, logger);
        _battle.StartMatch();
    }

    public bool IsOver => _state.IsMatchFinished();

    /// <summary>The player who has won; null as long as the battle goes on, or if nobody has won.</summary>
    public string? Winner => IsOver ? GetUserId(_state.Get(_state.GetMatch().WinnerId)?.GetPlayerComponent()?.PlayerId) : null;

    /// <summary>The player who can act now; null if nobody can. The battle passes over a player who has no units left.</summary>
    public string? Current => _state.IsMatchRunning() && !_rules.IsWaitingForTurn ? GetUserId(_state.GetCurrentPlayerId()) : null;

    /// <summary>Carries out the recorded actions that are still missing.</summary>
    /// <param name="longest">How long this may take before it has to be called again; at least one step is done.</param>
    /// <returns>Whether none is missing any more.</returns>
    public bool Follow(IReadOnlyList<SyncMessageDto> actions, TimeSpan longest)
    {
        for (var start = Stopwatch.GetTimestamp(); !IsOver;)
        {
            if (_rules.IsTurnOfComputer)
            {
                _turnOfComputer ??= _battle.AiControl.RunComputerActionsForPlayer(_state.GetCurrentPlayerEntityId());
                if (!_turnOfComputer.MoveNext()) _turnOfComputer = null;
            }
            else if (_followed == actions.Count) return true;
            else Execute(actions[_followed++]);
            if (Stopwatch.GetElapsedTime(start) >= longest) return IsOver;
        }
        return true;
    }

    public void Clear() => _battle.Clear();

    private string? GetUserId(PlayerId? player) => player == _configuration.Player1.PlayerId ? _configuration.Player1.UserId
        : player == _configuration.Player2.PlayerId ? _configuration.Player2.UserId : null;

    private void Execute(SyncMessageDto message)
    {
        _turnOfComputer = null;
        var action = SynchronousNetwork.ToAction(message);
        try
        {
            if (!_rules.IsDone(action) && _rules.IsAllowed(action)) _rules.Apply(action);
        }
        catch (Exception e)
        {
            // Whatever somebody has sent, the service has to go on for all others.
            _logger.Log($"The match service could not follow {action.gameMessage}: {e}", LogTopic.SyncPvp, LogLevel.Error);
        }
    }
}
