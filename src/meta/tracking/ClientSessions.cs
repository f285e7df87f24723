namespace KalnMeta;

// All times are seconds since the game started, whatever its speed.

/// <summary>A time in which the game was played without a long pause.</summary>
public interface IGameSession
{
    int Id { get; }
    float StartTime { get; }
    /// <summary>Null while the session lasts.</summary>
    float? EndTime { get; }
    float? Duration();
}

/// <summary>Reports when a session begins, and when the player returns after a pause.</summary>
public interface IClientSessionHandler
{
    IGameSession CurrentSession { get; }
    /// <summary>How long the game has to be hidden before the player's return counts as a new session.</summary>
    float NewGamingSessionThreshold { get; set; }
    void UpdateNewGamingSessionThreshold(float newGamingSessionThreshold);
    void RegisterLostFocus(float currentUnscaledRealtimeSinceAppStart);
    void RegisterGotFocus(float currentUnscaledRealtimeSinceAppStart);
    void RegisterApplicationQuit(float currentUnscaledRealtimeSinceAppStart);
}

public sealed class GameSession(int id, float startTime) : IGameSession
{
    public int Id => id;
    public float StartTime => startTime;
    public float? EndTime { get; private set; }

    public void SetEndTime(float endTime) => EndTime = endTime;
    public float? Duration() => EndTime - StartTime;
}

public sealed class ClientSessionHandler : IClientSessionHandler
{
    private float? _timeOfAppLostFocus;
    private int _currentSessionId;
    private GameSession? _previousSession;
    private GameSession _currentSession = null!; // set in the constructor
    private bool _isRunning = true;

    public ClientSessionHandler(float currentUnscaledRealtimeSinceAppStart) => StartNewSession(currentUnscaledRealtimeSinceAppStart);

    public IGameSession CurrentSession => _currentSession;
    public float NewGamingSessionThreshold { get; set; } = 300;

    public void UpdateNewGamingSessionThreshold(float newGamingSessionThreshold) => NewGamingSessionThreshold = newGamingSessionThreshold;

    public void RegisterLostFocus(float currentUnscaledRealtimeSinceAppStart)
    {
        if (_isRunning) _timeOfAppLostFocus ??= currentUnscaledRealtimeSinceAppStart;
    }

    public void RegisterGotFocus(float currentUnscaledRealtimeSinceAppStart)
    {
        if (!_isRunning || _timeOfAppLostFocus is not { } lost) return;
        if (currentUnscaledRealtimeSinceAppStart - lost >= NewGamingSessionThreshold) StartNewSession(currentUnscaledRealtimeSinceAppStart);
        _timeOfAppLostFocus = null;
    }

    /// <summary>Ends the session.</summary>
    public void RegisterApplicationQuit(float currentUnscaledRealtimeSinceAppStart)
    {
        if (!_isRunning) return;
        RegisterLostFocus(currentUnscaledRealtimeSinceAppStart);
        StartNewSession(currentUnscaledRealtimeSinceAppStart);
        _isRunning = false;
    }

    private void StartNewSession(float now)
    {
        if (_previousSession?.EndTime == now) return;
        if (_currentSession != null)
        {
            _previousSession = _currentSession;
            _previousSession.SetEndTime(_timeOfAppLostFocus ?? now);
        }
        _currentSession = new(_currentSessionId++, now);
    }
}
