/*
 * Turns off the rendering of stacked screens while an opaque one covers them, and on again when it
 * starts to hide. Registering a screen subscribes three handlers to its show and hide events;
 * elements added through the other overload only take part as neighbours in the list. The handlers
 * scan one shared list, ordered by sorting order: upwards to learn whether a screen is covered,
 * downwards to hide or reveal what lies behind. Each scan runs inside Walk, which sorts first and
 * holds back removals so that indexes stay valid.
 */
using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <inheritdoc cref="IScreenVisibilityManager"/>
/// <param name="logger">The logger; null for that of the application.</param>
/// <remarks>An opaque screen hides those behind it only when its opening animation has ended.</remarks>
public sealed class ScreenVisibilityManager(IKalnLogger? logger) : IScreenVisibilityManager
{
    /// <summary>The registered screens, the lowest one first.</summary>
    private readonly List<ITemporarilyHideable> _screenVisibilities = [];
    /// <summary>
    /// Filled by Unregister only during a walk, and emptied when that walk ends.
    /// </summary>
    private readonly List<ITemporarilyHideable> _screenVisibilitiesToRemove = [];
    private bool _isCurrentlyIteratingOverScreenVisibilities;
    private string _lastScreenRendered = "[Initial Load]";

    public string GetLastScreenRendered() => _lastScreenRendered;

    public void Register(ITemporarilyHideable element)
    {
        if (_screenVisibilities.Contains(element)) return;
        _screenVisibilities.Add(element);
        Sort();
    }

    public void Register(IScreenVisibility screen)
    {
        // Checked here too, as a second pass would subscribe the handlers twice.
        if (_screenVisibilities.Contains(screen)) return;
        Log("Registering {0}", screen);
        // The cast selects the other overload; without it this method would call itself endlessly.
        Register((ITemporarilyHideable)screen);
        screen.SubscribeToStartedShowing(HandleStartedShowing);
        screen.SubscribeToFinishedShowing(HandleFinishedShowing);
        screen.SubscribeToStartedHiding(HandleStartedHiding);
    }

    public void Unregister(ITemporarilyHideable element)
    {
        Log("Unregistering {0}", element);
        // Removing at once would shift the indexes that the loops in Walk count with.
        if (_isCurrentlyIteratingOverScreenVisibilities) _screenVisibilitiesToRemove.Add(element);
        else _screenVisibilities.Remove(element);
    }

    public void ShowAllTemporarilyHidden()
    {
        Sort();
        // Iterates over a copy, since no walk is marked here and an element that registers or
        // unregisters in response changes the list directly.
        foreach (var element in _screenVisibilities.ToArray())
            if (!MemoryGameConfigToggles.disableGameObjectsNotCanvases || element.ScreenStatus == ScreenStatus.Enabled) element.EnableRendering();
    }

    private void HandleStartedShowing(IScreenVisibility screen)
    {
        Log("Started showing {0}", screen);
        string? reason = null;
        Walk(() =>
        {
            // Enabled screens that render but aren't opaque are passed over. With orders 10 (this
            // screen), 20 (a see-through popup) and 30 (opaque), the scan goes on past 20 and
            // stops at 30.
            for (var i = _screenVisibilities.IndexOf(screen) + 1; i < _screenVisibilities.Count && reason == null; i++)
                if (_screenVisibilities[i] is { ScreenStatus: ScreenStatus.Enabled } next)
                {
                    // If the next screen is itself hidden by another one, that one covers this screen as well.
                    if (next.RenderStatus == RenderStatus.NotRendering)
                        reason = $"the next screen {next.GetGuiId()} is enabled but also not rendering, which indicates that it's already temporarily hidden";
                    else if (next.GetOverlayType() == OverlayType.Opaque) reason = $"it's obstructed by the opaque screen {next}";
                }
        });
        if (reason != null)
        {
            Logger?.Log(LogLevel.Info, LogTopic.ScreenVisibilityManager, "Disabling rendering of {0} because {1}", screen, reason);
            screen.DisableRendering();
            return;
        }
        Record(screen);
        Log("Enabling rendering of {0} because it's not obstructed", screen);
        screen.EnableRendering();
    }

    private void HandleFinishedShowing(IScreenVisibility screen)
    {
        Log("Finished showing {0}", screen);
        if (screen.GetOverlayType() != OverlayType.Opaque) return;
        Log("Disabling rendering of everything behind {0}", screen);
        Walk(() =>
        {
            for (var i = _screenVisibilities.IndexOf(screen) - 1; i >= 0; i--)
                if (_screenVisibilities[i] is { ScreenStatus: ScreenStatus.Enabled, ShouldDisableRenderingWhenBehindSomething: true } behind)
                {
                    Log("Disabling rendering of {0}", behind);
                    behind.DisableRendering();
                }
        });
    }

    private void HandleStartedHiding(IScreenVisibility screen)
    {
        Log("Started hiding {0}", screen);
        // A screen that isn't rendering is covered itself, so what lies behind it has to stay
        // hidden.
        if (screen.GetOverlayType() != OverlayType.Opaque || screen.RenderStatus != RenderStatus.Rendering) return;
        Walk(() =>
        {
            for (var i = _screenVisibilities.IndexOf(screen) - 1; i >= 0; i--)
            {
                var behind = _screenVisibilities[i];
                if (behind.ScreenStatus != ScreenStatus.Enabled) continue;
                Record(behind);
                // HandleFinishedShowing leaves screens without this flag rendering, so they are
                // only recorded.
                if (behind.ShouldDisableRenderingWhenBehindSomething)
                {
                    Log("Enabling rendering of {0}", behind);
                    behind.EnableRendering();
                }
                // This screen covers all below it. With A (opaque), B (popup) and C (opaque) from
                // low to high, hiding C reveals B and A, and nothing under A.
                if (behind.GetOverlayType() == OverlayType.Opaque) break;
            }
        });
    }

    /// <summary>Runs steps over all screens. Screens that are destroyed by that are removed from the list afterwards.</summary>
    private void Walk(Action steps)
    {
        // The list is sorted first: popups are registered in the order in which they open, and some may have been destroyed with their scene.
        Sort();
        _isCurrentlyIteratingOverScreenVisibilities = true;
        try
        {
            steps();
        }
        finally
        {
            // Runs even if a step throws; otherwise sorting would stay blocked and removals would
            // pile up.
            _isCurrentlyIteratingOverScreenVisibilities = false;
            foreach (var element in _screenVisibilitiesToRemove) _screenVisibilities.Remove(element);
            _screenVisibilitiesToRemove.Clear();
        }
    }

    private void Sort()
    {
        // Rebuilding the list during a walk would move screens under the running index. A screen
        // registered meanwhile stays at the end until the next sort.
        if (_isCurrentlyIteratingOverScreenVisibilities) return;
        // Screens may have been destroyed with their scene.
        ITemporarilyHideable[] sorted = [.. _screenVisibilities.Where(it => it is not EngineObject menu || menu != null).OrderBy(it => it.SortingOrder())];
        // The query has already been copied into an array, so clearing its source loses nothing.
        // Equal sorting orders keep their previous sequence, as OrderBy is stable.
        _screenVisibilities.Clear();
        _screenVisibilities.AddRange(sorted);
    }

    private IKalnLogger? Logger => logger ?? KalnViewLogger.Logger;
    private void Log(string what, ITemporarilyHideable element) => Logger?.Log(LogLevel.Info, LogTopic.ScreenVisibilityManager, what, element);

    private void Record(ITemporarilyHideable element)
    {
        // A blurred background doesn't count as a screen, so the previous name is kept.
        if (element is BlurredBackground) return;
        _lastScreenRendered = element.ToString() ?? "";
        Logger?.SetCustomKey(KalnLoggerCustomKey.CurrentlyRenderedScreen, _lastScreenRendered);
    }
}
