using Engine;

namespace KalnClient;

/// <summary>Provides widgets, which are copied from templates.</summary>
public interface IWidgetPool
{
    /// <summary>The template of a widget class that all screens share.</summary>
    /// <param name="width">The width; 0 for widgets whose size follows from their content. The same holds for the height.</param>
    T GetTemplate<T>(float width = 0, float height = 0) where T : PoolableWidget;

    /// <summary>Gets a widget, which is returned by its own <see cref="PoolableWidget.ReturnToPool"/>.</summary>
    T GetInstance<T>(GuiId guiId, T template, Transform? parent) where T : PoolableWidget;

    /// <summary>Gets a widget and remembers its owner, so that all widgets of the owner can be returned together.</summary>
    T GetTrackedInstance<T>(EngineObject owner, GuiId guiId, T template, Transform? parent) where T : PoolableWidget;

    /// <param name="forceDestroy">Whether the widgets are destroyed instead of being kept for the next use.</param>
    void ReturnAllTrackedInstances(EngineObject owner, bool forceDestroy = false);

    /// <summary>Returns only the copies of this template.</summary>
    void ReturnAllTrackedInstances(PoolableWidget template, EngineObject owner, bool forceDestroy = false);
    void ReturnTrackedInstance(PoolableWidget instance, bool forceDestroy = false);

    /// <summary>Gives the services to a widget that is a fixed part of a layout and does not come from the pool.</summary>
    void InitWidget<T>(T widget) where T : PoolableWidget;

    /// <summary>Destroys widgets whose template was destroyed with its scene, as they can't be asked for any more.</summary>
    void DisposeUnloadedPools();
}

/// <summary>An owner for a group of widgets, for screens that return their widgets in several groups.</summary>
public sealed class WidgetPoolTrackingInstance(string trackingId) : EngineObject
{
    public override string ToString() => trackingId;
}

public static class WidgetPoolReuseHelper
{
    /// <summary>Assigns widgets to elements. An element that has a widget already keeps it; the others get unused ones before new ones are made, and the rest is returned.</summary>
    /// <param name="findWidgetForElementIfPossible">Finds the widget of an element in the list; null when there is none.</param>
    /// <returns>The elements with their widgets, in the same order.</returns>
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
