using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>A widget that comes from the pool and goes back there.</summary>
public abstract partial class PoolableWidget : Behaviour, IWidgetOwner
{
    /// <summary>Called when the widget returns to the pool. Null while it is there.</summary>
    internal Action? OnReturned;
    private bool _isBuilt;

    /// <summary>The screen that uses the widget.</summary>
    public GuiId GuiId { get; private set; }
    public IWidgetPool WidgetPool { get; private set; } = null!;

    /// <summary>Gives access to everything that a widget may need, such as the player's progress.</summary>
    protected MenuSystems Menus { get; private set; } = null!;
    public ITooltipManager? TooltipManager { get; private set; }
    protected IFlyoutManager FlyoutManager { get; private set; } = null!;
    protected IViewCommandExecutor ViewCommandExecutor { get; private set; } = null!;

    /// <summary>Null where there is no player with a saved state, as in the battles of developers.</summary>
    protected UserProgression Player => Menus?.Player!;

    /// <summary>A widget built in code, for the pool to copy. It lies below its owner and is never shown itself.</summary>
    /// <param name="width">The width in canvas units, like the height.</param>
    public static T CreateTemplate<T>(EngineObject owner, float width, float height) where T : PoolableWidget
    {
        SceneObject place = new(typeof(T).Name, typeof(RectTransform));
        place.SetActive(false);
        place.Transform.SetParent((owner as SceneObject ?? ((Component)owner).SceneObject).Transform, false);
        ((RectTransform)place.Transform).SizeDelta = new(width, height);
        return place.Add<T>();
    }

    /// <summary>Returns the widget to the pool. A second call does nothing.</summary>
    public virtual void ReturnToPool()
    {
        // Widgets that this one has taken from the pool go back with it.
        WidgetPool?.ReturnAllTrackedInstances(this);
        var onReturned = OnReturned;
        OnReturned = null;
        onReturned?.Invoke();
    }

    /// <summary>Resets the properties that users of the widget may have changed.</summary>
    /// <param name="template">The widget from which this one was copied.</param>
    public virtual void ResetWidget(SceneObject template) { }

    internal void SetServices(IWidgetPool? widgetPool, GuiId guiId, MenuSystems? menus)
    {
        (WidgetPool, GuiId, Menus) = (widgetPool!, guiId, menus!);
        (TooltipManager, FlyoutManager, ViewCommandExecutor) = (menus?.TooltipManager!, menus?.FlyoutManager!, menus?.viewCommandExecutor!);
        if (_isBuilt) return;
        _isBuilt = true;
        Build();
    }

    /// <summary>Gives the services to a widget that is a fixed part of this one and does not come from the pool.</summary>
    protected void InitChildWidget(PoolableWidget widget) => widget.SetServices(WidgetPool, GuiId, Menus);

    /// <summary>Tells the player, after a tap on something locked, why it is locked. Developers can open it all the same.</summary>
    /// <param name="onCheat">Opens it for developers; null when they can't either.</param>
    protected void TellThatItIsClosed(string term, Action? onCheat)
    {
        if (onCheat != null && CanCheat) FlyoutManager.ShowCheatOverrideMessage(onCheat);
        else FlyoutManager?.ShowGenericMessage(term, SceneObject);
    }

    protected bool CanCheat => Menus?.Settings.IsCheatModeEnabled() == true;

    /// <summary>Makes the parts of the widget, once before its first use.</summary>
    protected virtual void Build() { }
}
