using Engine;

namespace KalnClient;

/// <summary>Lends widgets, copied from templates.</summary>
public interface IWidgetPool
{
    /// <summary>The one that all screens share.</summary>
    /// <param name="width">None for widgets that take the size of their content, as the height.</param>
    T GetTemplate<T>(float width = 0, float height = 0) where T : PoolableWidget;

    /// <summary>The widget goes back by its own <see cref="PoolableWidget.ReturnToPool"/>.</summary>
    T GetInstance<T>(GuiId guiId, T template, Transform? parent) where T : PoolableWidget;

    /// <summary>Notes who has the widget, so that it can go back together with all others of this owner.</summary>
    T GetTrackedInstance<T>(EngineObject owner, GuiId guiId, T template, Transform? parent) where T : PoolableWidget;

    /// <param name="forceDestroy">Nobody will want such widgets again soon.</param>
    void ReturnAllTrackedInstances(EngineObject owner, bool forceDestroy = false);

    /// <summary>Only the copies of this template.</summary>
    void ReturnAllTrackedInstances(PoolableWidget template, EngineObject owner, bool forceDestroy = false);
    void ReturnTrackedInstance(PoolableWidget instance, bool forceDestroy = false);

    /// <summary>Gives a widget that belongs to a layout what the pool gives its own.</summary>
    void InitWidget<T>(T widget) where T : PoolableWidget;

    /// <summary>Nobody can ask any more for what was copied from a template that went with its scene.</summary>
    void DisposeUnloadedPools();
}

/// <summary>Owns widgets that go back together, for whoever has several such groups.</summary>
public sealed class WidgetPoolTrackingInstance(string trackingId) : EngineObject
{
    public override string ToString() => trackingId;
}

public static class WidgetPoolReuseHelper
{
    /// <summary>Who shows an element already keeps it; the others take what is left over before new widgets are made, and what is left then goes.</summary>
    /// <param name="findWidgetForElementIfPossible">None when no widget of the list suits the element.</param>
    /// <returns>The widget of each element, in their order.</returns>
    public static List<(TElement Element, TWidget Widget)> CleverlyReuse<TElement, TWidget>(
        IReadOnlyList<TElement> elements, IReadOnlyList<TWidget> allWidgets, Func<List<TWidget>, TElement, TWidget?> findWidgetForElementIfPossible, Func<TWidget> createWidget,
        Action<TWidget, TElement> setupWidgetWithElement, Action<TWidget> destroyWidget) where TWidget : class
    {
        List<TWidget> spare = [.. allWidgets];
        List<TWidget?> found = [];
        foreach (var element in elements)
        {
            var widget = findWidgetForElementIfPossible(spare, element);
            if (widget != null) spare.Remove(widget);
            found.Add(widget);
        }
        List<(TElement, TWidget)> result = [];
        foreach (var (i, element) in elements.Index())
        {
            var widget = found[i];
            if (widget == null && spare.Count > 0)
            {
                widget = spare[0];
                spare.RemoveAt(0);
            }
            widget ??= createWidget();
            setupWidgetWithElement(widget, element);
            result.Add((element, widget));
        }
        foreach (var widget in spare) destroyWidget(widget);
        return result;
    }
}
