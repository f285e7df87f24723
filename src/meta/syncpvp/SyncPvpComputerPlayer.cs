using System.Collections;
using System.Diagnostics;
using KalnBattle;
using KalnBattle.AI;
using KalnCore;

namespace KalnMeta;

/// <summary>An opponent that the computer plays. It uses the same service as all players, and has a battle of its own that is not shown.</summary>
/// <param name="syncPvpProgression">A progression for this opponent alone, because a progression keeps the time of one match.</param>
public sealed class SyncPvpComputerPlayer(
    ISynchronousNetwork network, SyncPvpProgression syncPvpProgression, IUnitProgression unitProgression, BattleConfigBuilder battleConfigBuilder, IKalnLogger logger,
    ILogUploadManager logUploadManager) : IAiInputMessageListener, IDisposable
{
    private IMatchState? _state;
    private IEnumerator? _turn;
    private bool _hasProposedEnd;
    private int _pauseLeft;

    /// <summary>The opponent's own battle; null outside a match.</summary>
    public KalnRunner? Battle { get; private set; }
    public SynchronousRunner? SynchronousRunner { get; private set; }

    /// <summary>The result of the match; null until the match has ended.</summary>
    public (bool HasWon, GameEndedReason Reason)? Result { get; private set; }

    /// <summary>The number of updates to wait after each move, so that people see the moves one by one and have their whole turn afterwards.</summary>
    public int Pause { get; init; }

    /// <summary>Searches for a match, and plays the one that is found.</summary>
    public void Search(string userId, string name, AvatarData avatar, List<string> units, string? machineOfWar, PlayGameConfig config)
    {
        network.OnCreateGameReceived = StartMatch;
        network.Connect(userId);
        network.FixedUpdate();
        network.PlayGame(name, avatar, units, machineOfWar, config);
    }

    /// <summary>Has to be called once per fixed step.</summary>
    /// <param name="thinkingTime">How long the computer may think about its move in one call; at least one step is done.</param>
    public void Update(TimeSpan thinkingTime)
    {
        network.FixedUpdate();
        if (_state is not { } state || SynchronousRunner is not { } runner) return;
        runner.Update();
        syncPvpProgression.Update();
        if (state.IsMatchRunning()) Think(thinkingTime);
        else if (state.IsMatchFinished() && !_hasProposedEnd)
        {
            _hasProposedEnd = true;
            var metadata = runner.GetMetadata();
            var winner = state.Get(state.GetMatch().WinnerId)?.GetPlayerComponent()?.PlayerId;
            runner.TryFinish(winner == metadata.PlayerId ? metadata.PlayerUserId : winner == metadata.EnemyId ? metadata.EnemyUserId : null);
        }
    }

    /// <summary>Leaves the match.</summary>
    public void Dispose()
    {
        SynchronousRunner?.Finish();
        network.OnCreateGameReceived = null;
        Battle?.Clear();
        (Battle, _state, _turn) = (null, null, null);
    }

    void IAiInputMessageListener.Listen(IInputMessage message) => _pauseLeft = Pause;

    private void StartMatch(SyncMatchDefinition match)
    {
        network.OnCreateGameReceived = null;
        var configuration = match.ToSyncPvpConfiguration(SyncPvpMatchType.Unranked, unitProgression);
        var battle = new SyncPvpBattle(configuration, unitProgression).Create(syncPvpProgression, battleConfigBuilder);
        Battle = new(battle, recordBattleQuerySimulationRequests: false);
        Battle.Initialize(battle, configuration.Seed, null, new() { RecordReplay = false }, logger);
        _state = Battle.Match.GetState();
        (Result, _hasProposedEnd, _turn) = (null, false, null);
        SynchronousRunner = new(syncPvpProgression, logger, null, logUploadManager);
        SynchronousRunner.Init(network, Battle, configuration);
        SynchronousRunner.OnGameEnded += (hasWon, reason) =>
        {
            Result = (hasWon, reason);
            SynchronousRunner.Finish();
        };
        Battle.AiControl.RegisterAiInputMessageListener(this);
        Battle.StartMatch();
        network.PlayerReady();
    }

    private void Think(TimeSpan thinkingTime)
    {
        if (Result != null || !SynchronousRunner!.IsTurnUnderWay || _pauseLeft-- > 0) return;
        if (_turn == null)
        {
            var player = _state!.GetCurrentPlayer().GetPlayerComponent();
            if (player is not { Type: PlayerType.Human or PlayerType.AI }) return;
            _turn = Battle!.AiControl.RunComputerActionsForPlayer(_state!.GetCurrentPlayerEntityId());
        }
        var start = Stopwatch.GetTimestamp();
        do
        {
            if (_turn.MoveNext()) continue;
            _turn = null;
            return;
        }
        while (_pauseLeft <= 0 && Stopwatch.GetElapsedTime(start) < thinkingTime);
    }
}
