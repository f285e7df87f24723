using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>
/// A list of equal cells in which only visible entries have a widget. It replaces a <see cref="WidgetList{T}"/> in a grid from about a hundred entries on, or when the widgets are expensive.
/// </summary>
/// <param name="owner">The screen or widget that owns the list.</param>
/// <param name="leastWidth">The least width of a cell, as in <see cref="Pieces.Grid"/>.</param>
public sealed class LongList<TWidget, TData>(IWidgetOwner owner, MenuSystems? menus, EngineObject parent, float leastWidth, float height, float spacing = 12)
    where TWidget : PoolableWidget, IWidgetWithData<TData>
{
    private readonly CalculatedGridLayout _layout = Create(parent, leastWidth, height, spacing);

    public SceneObject SceneObject => _layout.SceneObject;

    public void Show(IEnumerable<TData> entries)
    {
        Forget();
        var (template, place, culler) = (owner.WidgetPool!.GetTemplate<TWidget>(leastWidth, height), _layout.RectTransform, _layout.Get<UiElementListCuller>()!);
        foreach (var entry in entries) menus!.widgetManager.LoadTrackedVirtualWidget(_layout, owner.GuiId, template, entry, place, _layout, culler);
        _layout.CalculateVirtualLayout();
    }

    /// <summary>Returns all widgets to the pool and makes the list empty.</summary>
    public void Clear()
    {
        Forget();
        _layout.CalculateVirtualLayout();
    }

    private void Forget()
    {
        menus!.widgetManager.ReturnAllTrackedInstances(_layout);
        _layout.ClearVirtualElements();
        _layout.Get<UiElementListCuller>()!.ClearVirtualElements();
    }

    private static CalculatedGridLayout Create(EngineObject parent, float leastWidth, float height, float spacing)
    {
        var layout = Shape.New<RectTransform>("LongList", "", parent).SceneObject.Add<CalculatedGridLayout>();
        (layout.CellSize, layout.Spacing) = (new(leastWidth, height), new(spacing));
        layout.SceneObject.Add<UiElementListCuller>();
        return layout;
    }
}
