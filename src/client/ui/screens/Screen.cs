using Engine;

namespace KalnClient;

/// <summary>Whether a screen can be destroyed and made anew without losing anything.</summary>
public enum HasImplementedUnloadBehavior { No = 0, Yes = 1 }

/// <summary>Whether a menu may go now, to save memory.</summary>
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
    /// <summary>Called once, just before the screen goes.</summary>
    void SubscribeToWillUnload(Action callback);
}

/// <summary>The base of everything that the menus show and hide as one.</summary>
public abstract class Screen : Behaviour, IWidgetOwner, IHideable, IUnloadable, IUnloadableCallbacks
{
    private readonly List<Action> _onWillUnload = [];
    private string? _assetBundleGroup;
    private bool _isTold;

    /// <summary>That of its class, where nobody has set another one.</summary>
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

    /// <remarks>Who was made and has not been shown yet is about to open, and who is on the way out is still seen.</remarks>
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

    /// <summary>What is loaded for it goes when it has hidden.</summary>
    public string GetAssetBundleGroup() => _assetBundleGroup ??= NamingConventions.AssetBundles.CreateUniqueAssetBundleGroup($"{GuiId}");

    /// <summary>Lets go of what the screen holds, before it goes itself.</summary>
    protected virtual void UnloadInternal() { }

    /// <summary>Saves memory where a screen is seldom opened twice.</summary>
    protected virtual bool ForcesDestroyWidgetsInsteadOfPool => false;

    /// <summary>Gives back all widgets that were taken for this screen.</summary>
    protected virtual void ReturnAllTrackedInstancesToPool()
    {
        WidgetPool?.ReturnAllTrackedInstances(this, forceDestroy: ForcesDestroyWidgetsInsteadOfPool);
        Menus?.widgetManager.ReturnAllTrackedInstances(this);
    }

    /// <summary>Makes the parts, once all services are there.</summary>
    internal virtual void Make() { }

    /// <summary>Gives a screen that builds itself the canvas that it needs.</summary>
    protected void BuildCanvas(int sortingOrder = 0)
    {
        var canvas = GetOrAddComponent<Canvas>();
        canvas.SortingOrder = sortingOrder;
        GetOrAddComponent<CanvasScaler>().Expand = true;
        if (Get<Raycaster>() == null) SceneObject.Add<Raycaster>();
    }

    /// <summary>For one that is a part of the screen, and not lent by the pool.</summary>
    protected void InitChildWidget(PoolableWidget widget) => widget.SetServices(WidgetPool, GuiId, Menus);

    protected void TrackGuiShow()
    {
        _isTold = true;
        Menus?.GuiTracking.HandleShowingGui(GuiId);
    }

    /// <summary>Of what was told to open only, and once.</summary>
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

/// <summary>What a command calls when it is done. Once the screen that asked has gone, it calls nobody.</summary>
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
