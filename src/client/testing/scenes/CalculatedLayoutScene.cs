/*
 * Builds two scrolling lists of 30 entries, one going down and one going right, from the same
 * generic Fill method. Fill registers virtual entries with a shared widget manager, and a culler
 * on the list's content takes part in deciding which of them get a real widget. The controls move
 * both lists together through ScrollToElement, which needs the two scroll areas that Show has
 * stored before.
 */
using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Shows long lists whose entries have two sizes, a vertical and a horizontal one. Only the visible entries have widgets.</summary>
internal sealed class CalculatedLayoutScene : BaseTest
{
    private const int ElementsToShow = 30;
    private const float Small = 100, Large = 190, Width = 900, Height = 700, Space = 12;

    private ScrollRect _vertical = null!, _horizontal = null!;
    private int _element;

    public override string Name => "calculated_layout_system_test";

    protected override void Show(GallerySheet sheet)
    {
        // The scene can be opened again, so the number must match lists that start at their
        // beginning.
        _element = 0;
        PlaceholderUsingWidgetManager widgets = new(_widgetPool);
        (_vertical, _horizontal) = (Fill<CalculatedVerticalLayout>(sheet, widgets, Axis.Vertical), Fill<CalculatedHorizontalLayout>(sheet, widgets, Axis.Horizontal));
        sheet.Controls =
        [
            new DebugNumber("Element", 0, ElementsToShow - 1, () => _element, ScrollToElement), new DebugButton("To the beginning", () => ScrollToElement(0)),
            new DebugButton("To the middle", () => ScrollToElement(ElementsToShow / 2)), new DebugButton("To the end", () => ScrollToElement(ElementsToShow - 1)),
        ];
    }

    private void ScrollToElement(int index)
    {
        _element = index;
        // Turns the index into a share from 0 to 1. Index 15 gives 15 / 29, about 0.52; the
        // vertical position counts from the bottom, so it becomes about 0.48, and index 0 becomes
        // 1.
        var share = index / (ElementsToShow - 1f);
        (_vertical.NormalizedPosition, _horizontal.NormalizedPosition) = (new(0, 1 - share), new(share, 0));
    }

    private ScrollRect Fill<T>(GallerySheet sheet, IWidgetManager widgets, Axis axis) where T : CalculatedLineLayout
    {
        var isDown = axis == Axis.Vertical;
        var scroll = At(Shape.New<ScrollRect>($"{axis}", "", sheet.Body), isDown ? Align.UpperCenter : Align.LowerCenter, 0, 0, Width, isDown ? Height : Large);
        (scroll.Vertical, scroll.Horizontal) = (isDown, !isDown);
        var content = scroll.Content = Shape.New<RectTransform>("Content", "", scroll);
        (content.AnchorMin, content.AnchorMax, content.Pivot, content.SizeDelta) = (new(0, isDown ? 1 : 0), new(isDown ? 1 : 0, 1), isDown ? new(0.5f, 1) : new(0, 0.5f), default);
        var layout = content.SceneObject.Add<T>();
        layout.Spacing = new(Space);
        var culler = content.SceneObject.Add<UiElementListCuller>();
        for (var i = 0; i < ElementsToShow; i++)
        {
            // Even entries measure 100 and odd ones 190 along the list; across it they share one
            // size.
            var size = i % 2 == 0 ? Small : Large;
            widgets.LoadTrackedVirtualWidget(layout, GuiId.Campaign, _widgetPool.GetTemplate<CalculatedLayoutElement>(isDown ? Width : size, isDown ? size : Large), i, content, layout, culler);
        }
        // Runs after the loop, so that the layout knows the sizes of all entries.
        layout.CalculateVirtualLayout();
        return scroll;
    }
}

/// <summary>An entry that shows its number.</summary>
internal sealed class CalculatedLayoutElement : PoolableWidget, IWidgetWithData<int>
{
    private TextLabel _text = null!;

    public void Show(int number) => _text.Text = Numbers.Write(number);

    protected override void Build()
    {
        this.AsRow(0, "line").ChildAlignment = Align.MiddleCenter;
        _text = Text("", "heading.center", this);
    }
}
