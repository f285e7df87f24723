#nullable disable annotations // services come with the menus that need them
using Engine;

namespace KalnClient;

/// <summary>Whether a screen can be destroyed and made anew without losing anything.</summary>
public enum HasImplementedUnloadBehavior { No = 0, Yes = 1 }

/// <summary>The base of everything that the menus show and hide as one.</summary>
public abstract partial class Screen : Behaviour, IWidgetOwner
{
    public GuiId GuiId { get; set; }
    public IWidgetPool WidgetPool { get; private set; }
    protected ITooltipManager TooltipManager { get; private set; }
    protected IFlyoutManager FlyoutManager { get; private set; }

    public void InitServices(IWidgetPool widgetPool, ITooltipManager tooltipManager, IFlyoutManager flyoutManager) =>
        (WidgetPool, TooltipManager, FlyoutManager) = (widgetPool, tooltipManager, flyoutManager);

    public virtual bool IsHidden() => !SceneObject.ActiveSelf;
    public void Hide() => HideInternal();
    protected virtual void HideInternal() => SceneObject.SetActive(false);
    public virtual HasImplementedUnloadBehavior HasImplementedUnloadBehavior() => KalnClient.HasImplementedUnloadBehavior.No;

    /// <summary>Makes the parts, once all services are there.</summary>
    internal virtual void Make() { }

    /// <summary>Gives a screen that builds itself the canvas that it needs.</summary>
    protected void BuildCanvas(int sortingOrder = 0)
    {
        var canvas = Get<Canvas>() ?? SceneObject.Add<Canvas>();
        canvas.SortingOrder = sortingOrder;
        (Get<CanvasScaler>() ?? SceneObject.Add<CanvasScaler>()).Expand = true;
        if (Get<Raycaster>() == null) SceneObject.Add<Raycaster>();
    }
}
