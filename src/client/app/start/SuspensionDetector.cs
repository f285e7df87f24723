using KalnMeta;

namespace KalnClient;

/// <summary>
/// Closes the game for a suspended player as soon as the server or his state says so. When the suspension ends, the game opens again, unless the suspension has begun in this run. Then it lasts until the next start.
/// </summary>
/// <param name="loadSuspended">Loads the scene about the suspension.</param>
/// <param name="leave">Returns to the menus.</param>
public sealed class SuspensionDetector(Action loadSuspended, Action leave)
{
    private ISuspensionProgression? _suspensionProgression;
    private bool _isSuspendedFromAppStartCall, _isSuspendedFromState, _wasSuspendedThisSession, _wasSuspended;

    public SuspensionDetector() : this(Loader.LoadSuspended, () =>
    {
        Loader.AllowNonSuspensionScenes();
        Loader.LoadMeta();
    }) { }

    public bool IsSuspended => _wasSuspendedThisSession || _isSuspendedFromState || _isSuspendedFromAppStartCall;

    public void Init(ISuspensionProgression suspensionProgression)
    {
        (_suspensionProgression, _isSuspendedFromState) = (suspensionProgression, suspensionProgression.IsSuspended());
        GlobalEvents.onGameStateSynced += OnGameStateSynced;
    }

    public void SetSuspendedFromAppStartCall(bool isSuspended)
    {
        _isSuspendedFromAppStartCall = isSuspended;
        _wasSuspendedThisSession |= isSuspended;
        OnSuspensionStateUpdated();
    }

    public void OnGameStateSynced()
    {
        if (_suspensionProgression == null) return;
        var isSuspended = _suspensionProgression.IsSuspended();
        _wasSuspendedThisSession |= isSuspended && !_isSuspendedFromState;
        _isSuspendedFromState = isSuspended;
        OnSuspensionStateUpdated();
    }

    public void OnSuspensionStateUpdated()
    {
        if (IsSuspended == _wasSuspended) return;
        _wasSuspended = IsSuspended;
        if (_wasSuspended) loadSuspended();
        else leave();
    }
}
