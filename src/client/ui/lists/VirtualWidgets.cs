using Engine;
using Engine.Views;
using KalnCore;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>Manages the widgets of lists that are too long to have one for each entry.</summary>
    public IWidgetManager widgetManager => field ??= new PlaceholderUsingWidgetManager(WidgetPool);
}

/// <summary>A widget that can show an entry of a long list while the entry is visible.</summary>
public interface IWidgetWithData<in TData>
{
    void Show(TData data);

    /// <summary>The size of an entry. It is asked of the template, before there is any widget.</summary>
    Vector2 GetSizeForData(TData data) => ((Component)this).RectTransform.SizeDelta;
}

/// <summary>A component that places entries or decides which are visible.</summary>
public interface IVirtualWidgetHolder
{
    void AddVirtualElement(VirtualPlaceholderWidget element);
    void ClearVirtualElements();
}

/// <summary>The place of an entry: the position of its middle from the upper left corner of the list, and its size.</summary>
public struct PositionData
{
    public Vector2 sizeDelta;
    public Vector2 anchoredPosition;

    /// <summary>The entry's rectangle, in the same space as <see cref="anchoredPosition"/>.</summary>
    public readonly Rect Rect => new(anchoredPosition - sizeDelta / 2, sizeDelta);

    public readonly void Lay(RectTransform place)
    {
        (place.AnchorMin, place.AnchorMax, place.Pivot) = (new(0, 1), new(0, 1), new(0.5f));
        (place.SizeDelta, place.AnchoredPosition, place.LocalScale) = (sizeDelta, anchoredPosition, Vector3.One);
    }
}

/// <summary>An entry of a long list. It only has a widget while it is visible.</summary>
public abstract class VirtualPlaceholderWidget
{
    public PositionData PositionData;

    /// <summary>The entry's widget; null while it is not visible.</summary>
    public PoolableWidget? Widget { get; private set; }

    /// <summary>The list's transform, the parent of the widget.</summary>
    protected internal RectTransform Parent { get; init; } = null!;

    /// <summary>Whether the entry fills its <see cref="Parent"/>, which an ordinary layout places.</summary>
    public bool FillsParent { get; init; }

    /// <summary>Whether the entry was returned by its owner. Holders that still have it must not give it a new widget, which nobody would return.</summary>
    internal bool IsGone { private get; set; }

    /// <summary>Gives the entry a widget or takes it away. Does nothing when that is done already.</summary>
    public void ChangeVisible(bool visible)
    {
        if (visible == (Widget != null) || visible && IsGone) return;
        if (visible)
        {
            Widget = RequestInstance();
            UpdateWidgetPosition();
            ShowInstance();
        }
        else ReturnToPool();
    }

    /// <summary>Returns the widget to the pool. The entry remains.</summary>
    public void ReturnToPool()
    {
        var widget = Widget;
        Widget = null;
        if (widget != null) widget.ReturnToPool();
    }

    public void UpdateWidgetPosition()
    {
        if (Widget == null) return;
        if (FillsParent) Widget.RectTransform.Stretch();
        else PositionData.Lay(Widget.RectTransform);
    }

    protected internal abstract PoolableWidget Template { get; }
    protected abstract PoolableWidget RequestInstance();
    protected abstract void ShowInstance();
}

/// <summary>Keeps track of the entries of each owner.</summary>
public interface IWidgetManager
{
    IWidgetPool WidgetPool { get; }

    /// <param name="holders">The components that get the entry before it has a place.</param>
    VirtualPlaceholderWidget LoadTrackedVirtualWidget<TWidget, TData>(
        EngineObject owner, GuiId guiId, TWidget template, TData data, RectTransform parent, params ReadOnlySpan<IVirtualWidgetHolder> holders) where TWidget : PoolableWidget, IWidgetWithData<TData>;

    /// <summary>Loads an entry into an ordinary layout, which sees an element of the widget's size even while there is no widget.</summary>
    /// <param name="culler">The component that gives the entry its widget while it is visible; null to give it one at once and for good.</param>
    VirtualPlaceholderWidget LoadTrackedWidget<TWidget, TData>(
        EngineObject owner, GuiId guiId, TWidget template, TData data, Transform parent, UiElementListCuller? culler) where TWidget : PoolableWidget, IWidgetWithData<TData>;

    /// <summary>Returns all entries of an owner, and the widgets that it has taken from the pool itself.</summary>
    void ReturnAllTrackedInstances(EngineObject owner);

    /// <summary>Returns only the entries with this template. Those of <see cref="LoadTrackedWidget"/> are not included.</summary>
    void ReturnAllTrackedInstances<T>(T template, EngineObject owner) where T : PoolableWidget;

    /// <summary>Forgets owners that were destroyed. Called between two scenes.</summary>
    void Cleanup();
}

/// <inheritdoc/>
public sealed class PlaceholderUsingWidgetManager(IWidgetPool widgetPool) : IWidgetManager
{
    private readonly Dictionary<EngineObject, List<VirtualPlaceholderWidget>> _trackedInstances = [];

    public IWidgetPool WidgetPool => widgetPool;

    public VirtualPlaceholderWidget LoadTrackedVirtualWidget<TWidget, TData>(
        EngineObject owner, GuiId guiId, TWidget template, TData data, RectTransform parent, params ReadOnlySpan<IVirtualWidgetHolder> holders) where TWidget : PoolableWidget, IWidgetWithData<TData>
    {
        Entry<TWidget, TData> entry = new(widgetPool, guiId, template, data) { Parent = parent };
        entry.PositionData.sizeDelta = template.GetSizeForData(data);
        if (entry.PositionData.sizeDelta is var size && size is not { X: > 0, Y: > 0 })
            KalnViewLogger.Log("Widget size is <= 0 - this might result in empty, huge lists!", LogTopic.UI, LogLevel.Warning, StackDict.New("prefab name", template.SceneObject.Name, "size.x", size.X, "size.y", size.Y));
        Track(owner, entry);
        foreach (var holder in holders) holder.AddVirtualElement(entry);
        return entry;
    }

    public VirtualPlaceholderWidget LoadTrackedWidget<TWidget, TData>(
        EngineObject owner, GuiId guiId, TWidget template, TData data, Transform parent, UiElementListCuller? culler) where TWidget : PoolableWidget, IWidgetWithData<TData>
    {
        var size = template.GetSizeForData(data);
        SceneObject place = new("Placeholder", typeof(RectTransform));
        place.Transform.SetParent(parent, false);
        place.Transform.RectTransform.SizeDelta = size;
        var layout = place.Add<LayoutElement>();
        (layout.PreferredWidth, layout.MinWidth, layout.PreferredHeight, layout.MinHeight) = (size.X, size.X, size.Y, size.Y);
        Entry<TWidget, TData> entry = new(widgetPool, guiId, template, data) { Parent = place.Transform.RectTransform, FillsParent = true };
        Track(owner, entry);
        if (culler != null) culler.AddVirtualElement(entry);
        else entry.ChangeVisible(true);
        return entry;
    }

    public void ReturnAllTrackedInstances(EngineObject owner)
    {
        widgetPool.ReturnAllTrackedInstances(owner);
        if (!_trackedInstances.Remove(owner, out var entries)) return;
        foreach (var entry in entries) Return(entry);
    }

    public void ReturnAllTrackedInstances<T>(T template, EngineObject owner) where T : PoolableWidget
    {
        widgetPool.ReturnAllTrackedInstances(template, owner);
        if (!_trackedInstances.TryGetValue(owner, out var entries)) return;
        foreach (var entry in entries.Where(IsMeant)) Return(entry);
        entries.RemoveAll(IsMeant);

        bool IsMeant(VirtualPlaceholderWidget entry) => !entry.FillsParent && entry.Template == template;
    }

    public void Cleanup()
    {
        QMLogger.LogDebug("PlaceholderUsingWidgetManager.Cleanup");
        var lost = _trackedInstances.Keys.Where(it => it == null).ToArray();
        foreach (var owner in lost) _trackedInstances.Remove(owner);
        if (lost.Length > 0) QMLogger.LogDebug($"Removing {lost.Length} destroyed tracking references in PlaceholderUsingWidgetManager");
    }

    private void Track(EngineObject owner, VirtualPlaceholderWidget entry)
    {
        if (!_trackedInstances.TryGetValue(owner, out var entries)) _trackedInstances[owner] = entries = [];
        entries.Add(entry);
    }

    private static void Return(VirtualPlaceholderWidget entry)
    {
        entry.IsGone = true;
        entry.ReturnToPool();
        if (entry.FillsParent && entry.Parent != null) EngineObject.Destroy(entry.Parent.SceneObject);
    }

    private sealed class Entry<TWidget, TData>(IWidgetPool pool, GuiId guiId, TWidget template, TData data) : VirtualPlaceholderWidget where TWidget : PoolableWidget, IWidgetWithData<TData>
    {
        protected internal override PoolableWidget Template => template;
        protected override PoolableWidget RequestInstance() => pool.GetInstance(guiId, template, Parent);
        protected override void ShowInstance() => ((TWidget)Widget!).Show(data);
    }
}
