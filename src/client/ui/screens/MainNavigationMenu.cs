#nullable disable annotations
using Engine;

namespace KalnClient;

public abstract partial class Screen
{
    protected MenuSystems Menus { get; private set; }
    protected IBackButtonManager BackButtonManager { get; private set; }
    protected IViewCommandExecutor ViewCommandExecutor { get; private set; }

    public virtual void Init(MenuSystems services)
    {
        Menus = services;
        InitServices(services.WidgetPool, services.TooltipManager, services.FlyoutManager);
        (BackButtonManager, ViewCommandExecutor) = (services.BackButtonManager, services.viewCommandExecutor);
    }

    /// <summary>Gives back all widgets that were taken for this screen.</summary>
    protected virtual void ReturnAllTrackedInstancesToPool() => WidgetPool?.ReturnAllTrackedInstances(this);
}

/// <summary>A screen without a movement of its own to come and go. What covers it can stop it from being drawn.</summary>
public abstract partial class MainNavigationMenu : Screen, ITemporarilyHideable
{
    private bool _isShown;

    public virtual void Show()
    {
        _isShown = true;
        EnableRendering();
    }

    public override bool IsHidden() => !_isShown;
    public void DisableRendering() => SceneObject.SetActive(false);

    public void EnableRendering()
    {
        if (_isShown) SceneObject.SetActive(true);
    }

    public int SortingOrder() => Get<Canvas>()?.SortingOrder ?? 0;

    protected override void HideInternal()
    {
        _isShown = false;
        DisableRendering();
    }
}
