using Engine;
using Engine.Views;
using KalnCore;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>For lists that are too long to have a widget for each entry.</summary>
    public IWidgetManager widgetManager => field ??= new PlaceholderUsingWidgetManager(WidgetPool);
}

/// <summary>A widget that can stand for an entry of a long list, for as long as the entry is seen.</summary>
public interface IWidgetWithData<in TData>
{
    void Show(TData data);

    /// <summary>Asked of the template, before there is any widget.</summary>
    Vector2 GetSizeForData(TData data) => ((Component)this).RectTransform.SizeDelta;
}

/// <summary>Whoever places entries, or decides which are seen.</summary>
public interface IVirtualWidgetHolder
{
    void AddVirtualElement(VirtualPlaceholderWidget element);
    void ClearVirtualElements();
}

/// <summary>Where an entry lies, from the upper left corner of its list to its own middle.</summary>
public struct PositionData
{
    public Vector2 sizeDelta;
    public Vector2 anchoredPosition;

    /// <summary>In the space that <see cref="anchoredPosition"/> is in.</summary>
    public readonly Rect Rect => new(anchoredPosition - sizeDelta / 2, sizeDelta);

    public readonly void Lay(RectTransform place)
    {
        (place.AnchorMin, place.AnchorMax, place.Pivot) = (new(0, 1), new(0, 1), new(0.5f));
        (place.SizeDelta, place.AnchoredPosition, place.LocalScale) = (sizeDelta, anchoredPosition, Vector3.One);
    }
}

/// <summary>An entry of a long list. It has a widget only while it is seen, and is a few numbers otherwise.</summary>
public abstract class VirtualPlaceholderWidget
{
    public PositionData PositionData;

    /// <summary>None while nobody sees the entry.</summary>
    public PoolableWidget? Widget { get; private set; }

    /// <summary>The list, below which the widget comes.</summary>
    protected internal RectTransform Parent { get; init; } = null!;

    /// <summary>It lies wherever an ordinary layout puts its <see cref="Parent"/>, which is as large as itself.</summary>
    public bool FillsParent { get; init; }

    /// <summary>Whoever loaded it has given it back; holders that still have it get no widget that nobody would return.</summary>
    internal bool IsGone { private get; set; }

    /// <summary>A second call with the same answer does nothing.</summary>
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

    /// <summary>The widget goes back; the entry stays.</summary>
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

/// <summary>Keeps entries together with whoever loaded them.</summary>
public interface IWidgetManager
{
    IWidgetPool WidgetPool { get; }

    /// <param name="holders">Get the entry before it has a place.</param>
    VirtualPlaceholderWidget LoadTrackedVirtualWidget<TWidget, TData>(
        EngineObject owner, GuiId guiId, TWidget template, TData data, RectTransform parent, params ReadOnlySpan<IVirtualWidgetHolder> holders) where TWidget : PoolableWidget, IWidgetWithData<TData>;

    /// <summary>For an ordinary layout, which sees something as large as the widget, also while there is none.</summary>
    /// <param name="culler">Gives it its widget. Without one it has it at once, and keeps it.</param>
    VirtualPlaceholderWidget LoadTrackedWidget<TWidget, TData>(
        EngineObject owner, GuiId guiId, TWidget template, TData data, Transform parent, UiElementListCuller? culler) where TWidget : PoolableWidget, IWidgetWithData<TData>;

    /// <summary>Also the widgets that the owner has taken itself.</summary>
    void ReturnAllTrackedInstances(EngineObject owner);

    /// <summary>Only those made after this template; not what <see cref="LoadTrackedWidget"/> has put into a layout.</summary>
    void ReturnAllTrackedInstances<T>(T template, EngineObject owner) where T : PoolableWidget;

    /// <summary>Between two scenes: forgets those who have gone.</summary>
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
