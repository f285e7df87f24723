namespace KalnClient;

public enum ScreenStatus { NotInitialised = 0, Enabled = 1, BecomingDisabled = 2, Disabled = 3 }

public enum RenderStatus { Rendering = 0, NotRendering = 1 }

/// <summary>Whether a screen hides everything behind it.</summary>
public enum OverlayType { Transparent = 0, Opaque = 1 }

/// <summary>Whether a blurred picture replaces what lies behind a screen.</summary>
public enum BlurBackgroundPreference { DependingOnOverlayType = 0, AlwaysBlur = 1, NeverBlur = 2 }

/// <summary>A screen that is not rendered while another one covers it.</summary>
public interface ITemporarilyHideable
{
    RenderStatus RenderStatus { get; }
    ScreenStatus ScreenStatus { get; }
    bool ShouldDisableRenderingWhenBehindSomething { get; }
    void DisableRendering();
    void EnableRendering();
    OverlayType GetOverlayType();
    bool ShouldBlurBackground();
    GuiId GetGuiId();

    /// <summary>The sorting order; a lower one lies behind the others.</summary>
    int SortingOrder();
}

/// <summary>Callbacks for the opening and closing of a screen, for each time or only for the next time.</summary>
public interface IScreenVisibilityCallbacks
{
    void SubscribeToBeforeStartedHiding(Action<IScreenVisibility> callback);
    void SubscribeToStartedHiding(Action<IScreenVisibility> callback);
    void SubscribeToFinishedHiding(Action<IScreenVisibility> callback);
    void SubscribeToBeforeStartedShowing(Action<IScreenVisibility> callback);
    void SubscribeToStartedShowing(Action<IScreenVisibility> callback);
    void SubscribeToFinishedShowing(Action<IScreenVisibility> callback);
    void SubscribeOneShotToFinishedHiding(Action<IScreenVisibility> callback);
    void SubscribeOneShotToStartedHiding(Action<IScreenVisibility> callback);
    void SubscribeOneShotToFinishedShowing(Action<IScreenVisibility> callback);
}

public interface IScreenVisibility : ITemporarilyHideable, IScreenVisibilityCallbacks;

/// <summary>Stops the rendering of screens that are covered completely.</summary>
public interface IScreenVisibilityManager
{
    void Register(ITemporarilyHideable element);

    /// <summary>Also follows the opening and closing of the screen.</summary>
    void Register(IScreenVisibility screen);
    void Unregister(ITemporarilyHideable element);
    void ShowAllTemporarilyHidden();

    /// <summary>The last rendered screen, for reports of crashes.</summary>
    string GetLastScreenRendered();
}
