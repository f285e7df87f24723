using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>A widget that the pool lends.</summary>
public abstract partial class PoolableWidget : Behaviour, IWidgetOwner
{
    /// <summary>None while nobody has the widget.</summary>
    internal Action? OnReturned;
    private bool _isBuilt;

    /// <summary>Who took the widget.</summary>
    public GuiId GuiId { get; private set; }
    public IWidgetPool WidgetPool { get; private set; } = null!;

    /// <summary>Leads to all that a widget may need, such as the player's progressions.</summary>
    protected MenuSystems Menus { get; private set; } = null!;
    public ITooltipManager? TooltipManager { get; private set; }
    protected IFlyoutManager FlyoutManager { get; private set; } = null!;
    protected IViewCommandExecutor ViewCommandExecutor { get; private set; } = null!;

    /// <summary>None where nobody plays who has a state, as in the battles of developers.</summary>
    protected UserProgression Player => Menus?.Player!;

    /// <summary>A widget built in code, for the pool to copy. It stands below its owner and is never shown itself.</summary>
    /// <param name="width">In canvas units, as the height.</param>
    public static T CreateTemplate<T>(EngineObject owner, float width, float height) where T : PoolableWidget
    {
        SceneObject place = new(typeof(T).Name, typeof(RectTransform));
        place.SetActive(false);
        place.Transform.SetParent((owner as SceneObject ?? ((Component)owner).SceneObject).Transform, false);
        ((RectTransform)place.Transform).SizeDelta = new(width, height);
        return place.Add<T>();
    }

    /// <summary>A second call does nothing.</summary>
    public virtual void ReturnToPool()
    {
        // What it took itself goes with it.
        WidgetPool?.ReturnAllTrackedInstances(this);
        var onReturned = OnReturned;
        OnReturned = null;
        onReturned?.Invoke();
    }

    /// <summary>Puts back what use has changed.</summary>
    /// <param name="template">What the widget was copied from.</param>
    public virtual void ResetWidget(SceneObject template) { }

    internal void SetServices(IWidgetPool? widgetPool, GuiId guiId, MenuSystems? menus)
    {
        (WidgetPool, GuiId, Menus) = (widgetPool!, guiId, menus!);
        (TooltipManager, FlyoutManager, ViewCommandExecutor) = (menus?.TooltipManager!, menus?.FlyoutManager!, menus?.viewCommandExecutor!);
        if (_isBuilt) return;
        _isBuilt = true;
        Build();
    }

    /// <summary>For one that is a part of this widget, and not lent by the pool.</summary>
    protected void InitChildWidget(PoolableWidget widget) => widget.SetServices(WidgetPool, GuiId, Menus);

    /// <summary>What a tap on something closed tells. Developers get there all the same.</summary>
    /// <param name="onCheat">None where there is no way for them either.</param>
    protected void TellThatItIsClosed(string term, Action? onCheat)
    {
        if (onCheat != null && CanCheat) FlyoutManager.ShowCheatOverrideMessage(onCheat);
        else FlyoutManager?.ShowGenericMessage(term, SceneObject);
    }

    protected bool CanCheat => Menus?.Settings.IsCheatModeEnabled() == true;

    /// <summary>Makes the parts of a widget that has no view of its own; once, before its first use.</summary>
    protected virtual void Build() { }
}
