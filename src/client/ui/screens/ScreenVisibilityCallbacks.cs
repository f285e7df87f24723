namespace KalnClient;

/// <summary>Callbacks for the next time a screen opens or closes. Each is called once.</summary>
public record struct ScreenVisibilityCallbacks
{
    public Action<IScreenVisibility>? OnOneShotFinishedHiding, OnOneShotStartedHiding, OnOneShotFinishedShowing;
}
