/*
 * Measures the turns of one match and reports when the player's own time has run out. InitMatch
 * has to come first, as StartTurnTimer does nothing without it; then StartTurnTimer and
 * StopTurnTimer alternate while Update watches the running timer. Finish drops the match's state
 * and the listener.
 */
using KalnCore;

namespace KalnMeta;

// The time for turns. Only the service reduces the time banks, and it sends them with every turn.
public partial class SyncPvpProgression
{
    private PlayerTurnStates? _playerTurnStates;
    private List<TimeBankData>? _timeBankDatas;
    private TurnTimer? _turnTimer;
    private SyncPvpConfiguration? _syncPvpConfiguration;
    private TurnClock? _turnClock;

    public Action? OnPlayerTimeout { get; set; }

    public void InitMatch(SyncPvpConfiguration syncPvpConfiguration, TurnClock clock)
    {
        (_syncPvpConfiguration, _turnClock) = (syncPvpConfiguration, clock);
        _timeBankDatas = [CreateFullBank(syncPvpConfiguration.Player1), CreateFullBank(syncPvpConfiguration.Player2)];
        _playerTurnStates = new();

        TimeBankData CreateFullBank(SyncPvpConfiguration.SyncPvpPlayer player) =>
            new() { userId = player.UserId, timeBankLeft = syncPvpConfiguration.TimeBankMillis };
    }

    /// <summary>
    /// Replaces the whole list. If it is null or lacks a user, his next turn starts with a full
    /// bank.
    /// </summary>
    public void UpdateTimeBankDatas(List<TimeBankData>? timeBankDatas) => _timeBankDatas = timeBankDatas;
    public TimeBankData? GetTimeBankDataForUser(string userId) => _timeBankDatas?.Find(bank => bank.userId == userId);

    public void StartTurnTimer(string userId, DateTime turnStartedAt)
    {
        if (_syncPvpConfiguration == null || _playerTurnStates == null) return;
        var startedAt = turnStartedAt.ToMillisSince1970Long();
        _turnTimer = new(startedAt, _syncPvpConfiguration.TurnMillis, GetTimeBankDataForUser(userId)?.timeBankLeft ?? _syncPvpConfiguration.TimeBankMillis);
        _playerTurnStates.StartTurn(userId, startedAt);
    }

    /// <summary>
    /// Null if no turn has begun. If another user ends the turn, that is logged, but the turn is
    /// closed and returned all the same.
    /// </summary>
    public PlayerTurnState? StopTurnTimer(string userId, long turnEndedAtMillis)
    {
        if (_playerTurnStates is not { playerTurnStates.Count: > 0 }) return null;
        var turn = _playerTurnStates.EndTurn(turnEndedAtMillis);
        if (_turnTimer == null) _logger.Log("turnTimer was unexpectedly null.", LogTopic.SyncPvp, LogLevel.Warning);
        else
        {
            _logger.Log(
                $"total millis left: {_turnTimer.TotalMillisLeft(turnEndedAtMillis)}, timeBankMillisLeft:  {_turnTimer.TimeBankMillisLeft(turnEndedAtMillis)}, "
                + $"usingTimeBank{_turnTimer.UsingTimeBank(turnEndedAtMillis)}",
                LogTopic.SyncPvp, LogLevel.Info);
        }
        _turnTimer = null;
        if (turn.userId != userId)
            _logger.Log($"User who ended turn doesnt match who started it. Started: {turn.userId}, ended: {userId}", LogTopic.SyncPvp, LogLevel.Error);
        return turn;
    }

    /// <summary>
    /// Before the first turn there is no end to return, so the present time stands in, from the
    /// match's clock if there is one.
    /// </summary>
    public long GetLastTurnEndedAt(long millisSpent) =>
        _playerTurnStates is { playerTurnStates.Count: > 0 } turns ? turns.GetLastTurnEndedAt(millisSpent) : _turnClock?.ReadMillis() ?? TimeManager.Steady.Millis;

    /// <summary>Has to be called once a frame.</summary>
    public void Update()
    {
        // Time running out for the enemy is ignored here. The timer is not cleared, so the action
        // is invoked again at each call until StopTurnTimer is called.
        if (_turnClock?.ReadMillis() is { } now && _turnTimer?.TotalMillisLeft(now) == 0 && _playerTurnStates is { playerTurnStates: [.., var turn] }
            && turn.userId == _syncPvpConfiguration!.Me.UserId) OnPlayerTimeout?.Invoke();
    }

    public void Finish() => (OnPlayerTimeout, _timeBankDatas, _turnTimer, _playerTurnStates, _turnClock) = (null, null, null, null, null);
}
