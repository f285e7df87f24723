#nullable disable annotations
using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

// Upright all sections form one column. In a wide window the heroes and what follows them stand beside what the battle was about, so that all of it is
// large enough to read.
public abstract partial class EndScreen
{
    private const float Edge = 24, Above = 36, AboveButtons = 76;

    private VerticalLayout _details;
    private RectTransform[] _detailSections = [];
    private int _firstDetail;

    private void BuildColumns(Component content)
    {
        (ContentLayoutGroup, _details) = (Column("Column"), Column("Details"));

        VerticalLayout Column(string name)
        {
            var column = Shape.New<VerticalLayout>(name, "", content);
            (column.Spacing, column.ChildAlignment) = (20, Align.MiddleCenter);
            return column;
        }
    }

    private void ArrangeColumns()
    {
        var isWide = PageLayout.IsWide;
        foreach (var section in _detailSections) section.SetParent((isWide ? _details : ContentLayoutGroup).Transform, false);
        // What the battle was about has the place that the details leave.
        if (isWide) Place(ContentLayoutGroup, 0.5f, -(Width + Edge) / 2, Edge);
        else Place(ContentLayoutGroup, 0.5f, 0, ButtonsHeight + AboveButtons);
        Place(_details, 1, -Width / 2 - Edge, ButtonsHeight + AboveButtons);
        At(Buttons, isWide ? Align.LowerRight : Align.LowerCenter, isWide ? -Edge : 0, 44, Width, ButtonsHeight);

        static void Place(Component column, float anchor, float x, float below)
        {
            var place = column.RectTransform;
            (place.AnchorMin, place.AnchorMax, place.Pivot) = (new(anchor, 0), new(anchor, 1), new(0.5f, 1));
            (place.OffsetMin, place.OffsetMax) = (new(x - Width / 2, below), new(x + Width / 2, -Above));
        }
    }

    /// <summary>Many heroes, or much that was won, must not end below the buttons.</summary>
    protected override void OnLateFrame()
    {
        Fit(ContentLayoutGroup, PageLayout.IsWide ? RectTransform.Rect.Width - Width - 3 * Edge : Width);
        Fit(_details, Width);

        static void Fit(Component column, float width)
        {
            var place = column.RectTransform;
            var scale = Math.Min(Math.Min(1, width / Width), place.Rect.Height / Math.Max(1, Layout.Preferred(place, Axis.Vertical)));
            place.LocalScale = new(scale);
        }
    }
}
