namespace KalnClient;

/// <summary>Who waits for the next appearance of a screen. Each is called once.</summary>
public record struct ScreenVisibilityCallbacks
{
    public Action<IScreenVisibility>? OnOneShotFinishedHiding, OnOneShotStartedHiding, OnOneShotFinishedShowing;
}
