/*
 * Requests a new state once the refresh time is reached by server time. Update checks this each
 * frame after PostSyncFromPlayerState has been called, and the answer brings the next refresh
 * time.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>Asks for a fresh state when the server wants it.</summary>
public interface IRefreshStateProgression
{
    /// <summary>Called once a frame. Does nothing before the first state has come.</summary>
    void Update();
    void PostSyncFromPlayerState();
}

public class RefreshStateProgression(IGameEventService gameEventService, IRefreshStateProgressionData refreshStateProgressionData, ITimeSource timeSource)
    : IRefreshStateProgression
{
    private readonly RetryDelay _retryDelay = new();
    private bool _waitingForResponse, _playerStateSynced;

    public void Update()
    {
        if (_playerStateSynced) TrySendRequestState();
    }

    public void PostSyncFromPlayerState() => _playerStateSynced = true;

    private void TrySendRequestState()
    {
        // No refresh time means that no refresh is wanted.
        if (_waitingForResponse || refreshStateProgressionData.GetNextStateRefreshTime() is not { } next) return;
        DateTime now = timeSource.GetServerTimeUtcAsDateTime();
        if (next > now || !_retryDelay.IsOver(now)) return;
        // Set before the call, since a callback that ran at once would otherwise be overwritten
        // and block all later requests.
        _waitingForResponse = true;
        gameEventService.RefreshState((answer, error) =>
        {
            _waitingForResponse = false;
            _retryDelay.OnAnswer(error != null, timeSource.GetServerTimeUtcAsDateTime());
            // After an error the old time stays due, so the request is repeated when the retry
            // delay is over.
            if (error == null) refreshStateProgressionData.SetNextStateRefreshTime(answer?.nextRefreshTime.ToDateTimeUtcFromUnixMs());
        });
    }
}
