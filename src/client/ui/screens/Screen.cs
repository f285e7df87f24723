using Engine;

namespace KalnClient;

/// <summary>Whether a screen can be destroyed and made again without losing anything.</summary>
public enum HasImplementedUnloadBehavior { No = 0, Yes = 1 }

/// <summary>Whether a menu can be destroyed now to save memory.</summary>
public enum CanBeUnloaded { No_NotImplemented = 0, No_IncorrectState = 1, No_DisallowedByConfigToggle = 2, Yes = 3 }

public interface IHideable
{
    void Hide();
}

public interface IShowable
{
    void Show();
}

public interface IUnloadable
{
    HasImplementedUnloadBehavior HasImplementedUnloadBehavior();
    CanBeUnloaded CanBeUnloaded();
    void Unload();

    /// <summary>A short name for the log.</summary>
    string LogHint();
}

public interface IUnloadableCallbacks
{
    /// <summary>Adds a callback that runs once, before the screen is destroyed.</summary>
    void SubscribeToWillUnload(Action callback);
}

/// <summary>Base class for everything that the menus show and hide as a whole.</summary>
public abstract class Screen : Behaviour, IWidgetOwner, IHideable, IUnloadable, IUnloadableCallbacks
{
    private readonly List<Action> _onWillUnload = [];
    private string? _assetBundleGroup;
    private bool _isTold;

    /// <summary>The id of the screen. By default it is that of its class.</summary>
    public GuiId GuiId { get => field == GuiId.Unknown ? field = MenuCatalogue.IdOf(GetType()) : field; set; }
    public IWidgetPool WidgetPool { get; private set; } = null!;
    protected MenuSystems Menus { get; private set; } = null!;
    public ITooltipManager TooltipManager { get; private set; } = null!;
    protected IFlyoutManager FlyoutManager { get; private set; } = null!;
    protected IBackButtonManager BackButtonManager { get; private set; } = null!;
    protected IViewCommandExecutor ViewCommandExecutor { get; private set; } = null!;

    public virtual void Init(MenuSystems services)
    {
        Menus = services;
        InitServices(services.WidgetPool, services.TooltipManager, services.FlyoutManager);
        (BackButtonManager, ViewCommandExecutor) = (services.BackButtonManager, services.viewCommandExecutor);
    }

    public void InitServices(IWidgetPool widgetPool, ITooltipManager tooltipManager, IFlyoutManager? flyoutManager) =>
        (WidgetPool, TooltipManager, FlyoutManager) = (widgetPool, tooltipManager, flyoutManager!);

    public virtual bool IsHidden() => !SceneObject.ActiveSelf;
    public void Hide() => HideInternal();
    protected virtual void HideInternal()
    {
        TrackGuiHide();
        SceneObject.SetActive(false);
    }

    public virtual HasImplementedUnloadBehavior HasImplementedUnloadBehavior() => KalnClient.HasImplementedUnloadBehavior.No;

    /// <remarks>A screen that was made but not shown yet is about to open, and one that is closing is still visible.</remarks>
    public CanBeUnloaded CanBeUnloaded() =>
        !IsHidden() || this is ITemporarilyHideable { ScreenStatus: ScreenStatus.NotInitialised or ScreenStatus.BecomingDisabled } ? KalnClient.CanBeUnloaded.No_IncorrectState
        : HasImplementedUnloadBehavior() == KalnClient.HasImplementedUnloadBehavior.No ? KalnClient.CanBeUnloaded.No_NotImplemented
        : Menus?.visualQuery.IsScreenAllowedToUnload(GuiId) == false ? KalnClient.CanBeUnloaded.No_DisallowedByConfigToggle
        : KalnClient.CanBeUnloaded.Yes;

    public void Unload()
    {
        Action[] callbacks = [.. _onWillUnload];
        _onWillUnload.Clear();
        foreach (var callback in callbacks) callback();
        UnloadInternal();
        Destroy(SceneObject);
        UnloadAssetBundleGroup();
    }

    public void SubscribeToWillUnload(Action callback) => _onWillUnload.Add(callback);
    public GuiId GetGuiId() => GuiId;
    public string LogHint() => $"{GetGuiId()}";
    public override string ToString() => $"[Screen {LogHint()}]";

    /// <summary>The name of the group of assets that are loaded for the screen and freed when it is hidden.</summary>
    public string GetAssetBundleGroup() => _assetBundleGroup ??= NamingConventions.AssetBundles.CreateUniqueAssetBundleGroup($"{GuiId}");

    /// <summary>Frees what the screen holds, before it is destroyed.</summary>
    protected virtual void UnloadInternal() { }

    /// <summary>Whether widgets are destroyed instead of being returned to the pool. That saves memory for screens that are seldom opened.</summary>
    protected virtual bool ForcesDestroyWidgetsInsteadOfPool => false;

    /// <summary>Returns all widgets that were taken for this screen.</summary>
    protected virtual void ReturnAllTrackedInstancesToPool()
    {
        WidgetPool?.ReturnAllTrackedInstances(this, forceDestroy: ForcesDestroyWidgetsInsteadOfPool);
        Menus?.widgetManager.ReturnAllTrackedInstances(this);
    }

    /// <summary>Makes the parts of the screen. Called once, when all services are available.</summary>
    internal virtual void Make() { }

    /// <summary>Adds the canvas of a screen that is built in code.</summary>
    protected void BuildCanvas(int sortingOrder = 0)
    {
        var canvas = GetOrAddComponent<Canvas>();
        canvas.SortingOrder = sortingOrder;
        GetOrAddComponent<CanvasScaler>().Expand = true;
        if (Get<Raycaster>() == null) SceneObject.Add<Raycaster>();
    }

    /// <summary>Gives the services to a widget that is a fixed part of the screen and does not come from the pool.</summary>
    protected void InitChildWidget(PoolableWidget widget) => widget.SetServices(WidgetPool, GuiId, Menus);

    protected void TrackGuiShow()
    {
        _isTold = true;
        Menus?.GuiTracking.HandleShowingGui(GuiId);
    }

    /// <summary>The closing of the screen is only tracked if its opening was, and only once.</summary>
    protected void TrackGuiHide()
    {
        if (_isTold) Menus?.GuiTracking.HandleClosingGui(GuiId);
        _isTold = false;
    }

    private protected void UnloadAssetBundleGroup()
    {
        if (_assetBundleGroup != null) KalnAssets.UnloadAssetBundleGroup(_assetBundleGroup);
    }
}

/// <summary>A callback for commands. It does nothing any more when the screen that asked was destroyed.</summary>
public sealed class ScreenLifecycleManagedCallback : IScreenLifecycleManagedCallback
{
    private Action? _callback;

    public ScreenLifecycleManagedCallback(IUnloadableCallbacks screen, Action callback)
    {
        _callback = callback;
        screen.SubscribeToWillUnload(() => _callback = null);
    }

    public void Invoke() => _callback?.Invoke();
}
