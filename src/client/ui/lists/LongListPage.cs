/*
 * Offers two states, a ranking of rows and a set of hero cards, with 2000 entries each. Both go
 * through Open, which shows the shared LongListScreen, puts a LongList into its column and starts
 * a routine that scrolls it back and forth without end. Widgets are pooled, so one row shows many
 * places in turn.
 */
using System.Collections;
using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Lists of two thousand rows that scroll by themselves, to check and measure that long lists run smoothly.</summary>
internal sealed class LongListPage : MenuPage
{
    internal const string Ranking = "Ranking", Cards = "Cards";

    /// <summary>The speed in canvas units a second, as after a strong swipe.</summary>
    private const float Speed = 6000;

    public override string Name => "longlist";

    protected override (string Name, Action<MenuSystems> Open)[] States => [(Ranking, menus => Open<LongListRow, int>(menus, Enumerable.Range(1, 2000), 860, 104)), (Cards, menus =>
    {
        var units = menus.Player.UnitProgression.GetAllUnitsForCollectionScreen();
        // The modulo repeats the units: with 50 of them, entry 120 shows units[20]. At least one
        // is needed, as i % 0 throws.
        Open<WrappedHeroWidget, HeroWidgetData>(
            menus, Enumerable.Range(0, 2000).Select(i => new HeroWidgetData { unitModel = units[i % units.Count], showGreenDot = true }), KalnHeroCollectionScreen.CardWidth, KalnHeroCollectionScreen.CardHeight);
    })];

    private static void Open<TWidget, TData>(MenuSystems menus, IEnumerable<TData> entries, float width, float height) where TWidget : PoolableWidget, IWidgetWithData<TData>
    {
        var page = menus.longList.Get()!;
        page.Show();
        LongList<TWidget, TData> list = new(page, menus, page.List, width, height);
        list.Show(entries);
        page.Run(Move());

        IEnumerator Move()
        {
            var scroll = page.List.GetInParents<ScrollRect>(true)!;
            var speed = Speed;
            while (true)
            {
                // Y is 1 at the top, where a positive speed leads down; at 0 the sign turns. In
                // between, speed keeps its last value.
                if (scroll.NormalizedPosition.Y is <= 0 or >= 1) speed = scroll.NormalizedPosition.Y <= 0 ? -Speed : Speed;
                scroll.Velocity = new(0, speed);
                yield return null;
            }
        }
    }
}

public sealed partial class MenuSystems
{
    internal IMenu<LongListScreen> longList => field ??= Create<LongListScreen>();
}

/// <summary>A page with a single long list.</summary>
internal sealed class LongListScreen : PageScreen
{
    internal ColumnLayout List { get; private set; } = null!;
    protected override string Title => "UI/PVP_Screen_Ranking";
    protected override void Build() => List = Scroll(Body);
    /// <summary>
    /// Empty because Open fills the list from outside.
    /// </summary>
    protected override void Fill() { }
}

/// <summary>A row of a ranking.</summary>
internal sealed class LongListRow : PoolableWidget, IWidgetWithData<int>
{
    private TextLabel _place = null!, _name = null!, _points = null!;

    internal int Place { get; private set; }

    /// <summary>
    /// Place 3 gives the name number 3 * 7919 % 10,000 = 3757 and 1,000,000 / 3 = 333,333 points.
    /// Place must not be 0, the divisor.
    /// </summary>
    public void Show(int place)
    {
        Place = place;
        // The plain style is set too, since a reused row may have been gold before.
        this.Style(place <= 3 ? "line.gold" : "line");
        (_place.Text, _name.Text, _points.Text) = (Numbers.Write(place), PlayerText.Of($"Player {place * 7919 % 10_000}"), Numbers.Write(1_000_000 / place));
    }

    protected override void Build()
    {
        var row = this.AsRow(18, "line");
        _place = Text("", "number", row).Size(110, 50);
        Sign("person", "own+45", row, 64);
        _name = Text("", "heading", row).Grow();
        _points = Text("", "number", row);
    }
}
