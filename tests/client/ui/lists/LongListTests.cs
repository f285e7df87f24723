/*
 * Checks the machinery of lists: reuse of row widgets, culling, scrolling to an element,
 * calculated layouts and the reset to the top. Some tests open whole pages, others build small
 * trees with Pieces and Shape so that positions can be worked out by hand. Layout, animation and
 * culling mostly need frames to pass, so results are read after a Wait unless a calculation is
 * called directly. The World is created with the test instance and disposed after it.
 */
using Engine;
using Engine.Views;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class LongListTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    /// <summary>However long the list is and however fast it moves, the work of a frame stays the same.</summary>
    [Fact]
    public void TwoThousandRowsTakeAsManyWidgetsAsAreSeen()
    {
        var menus = new LongListPage().Begin(LongListPage.Ranking);
        _world.Wait(2);
        // Inactive rows are counted too, since the point is how many widgets exist and not how
        // many are visible.
        var made = SceneObject.FindAll<LongListRow>(inactive: true).Length;
        Assert.InRange(made, 10, 30);
        HashSet<int> seen = [];
        // Twenty seconds in forty looks. Nothing here scrolls, so the movement has to come from
        // the page's own state.
        for (var i = 0; i < 40; i++)
        {
            _world.Wait(0.5f);
            // Sorted from the top of the screen down, where a higher Y is further up, so the
            // places must come out ascending.
            int[] rows = [.. SceneObject.FindAll<LongListRow>().Where(it => it.ActiveAndEnabled).OrderByDescending(it => it.RectTransform.OnScreen().Center.Y).Select(it => it.Place)];
            seen.UnionWith(rows);
            // They follow each other without a gap, and fill the page.
            Assert.InRange(rows.Length, 9, made + 2);
            // If the topmost row is 41 and ten are visible, exactly 41 to 50 must follow. A gap, a
            // double or a swapped row breaks the equality.
            Assert.Equal(Enumerable.Range(rows[0], rows.Length), rows);
        }
        // Without this the checks above would also hold for a list that stands still.
        Assert.True(seen.Count > 500);
        Assert.InRange(SceneObject.FindAll<LongListRow>(inactive: true).Length, made, made + 3);
        // What a page has loaded by itself goes back when it closes.
        var page = menus.longList.Get()!;
        // This row is loaded with the page as its owner, and hiding the page must take it back
        // without any further call.
        var own = menus.widgetManager.LoadTrackedWidget(page, page.GuiId, menus.WidgetPool.GetTemplate<LongListRow>(860, 104), 1, page.List.Transform, null);
        Assert.NotNull(own.Widget);
        page.Hide();
        Assert.Null(own.Widget);
    }

    [Theory]
    [InlineData(false), InlineData(true)]
    public void WhatIsLookedForComesToTheMiddle(bool isAnimated)
    {
        var list = Pieces.At(Shape.New<ScrollRect>("List", "", Pieces.Layer("Canvas")), Align.MiddleCenter, 0, 0, 400, 400);
        list.Content = Pieces.At(Shape.New<RectTransform>("Content", "", list), Align.MiddleCenter, 0, 0, 1200, 1200);
        var wanted = Pieces.At(Shape.New<RectTransform>("Wanted", "", list.Content), Align.MiddleCenter, 200, -100, 100, 100);
        // Gives all cases the same start, away from the wanted element.
        list.ScrollToTop();
        if (isAnimated)
        {
            list.ScrollHorizontallyToElementAnimated(wanted);
            list.ScrollVerticallyToElementAnimated(wanted, 0);
        }
        else
        {
            list.ScrollHorizontallyToElementImmediately(wanted);
            list.ScrollVerticallyToElementImmediately(wanted, 0);
        }
        _world.Wait(1);
        // The content can travel 400 each way from its centre, as 1200 less 400 leaves 800. The
        // element needs 200 across and 150 up, so the ends of the list do not interfere. Across,
        // its centre meets the middle, and vertically its lower edge does.
        var (at, middle) = (wanted.OnScreen(), list.RectTransform.OnScreen().Center);
        Assert.Equal((middle.X, middle.Y), (MathF.Round(at.Center.X, 1), MathF.Round(at.Min.Y, 1)));
        // The second of four rows has its middle 450 below the top, and 250 of 800 are then hidden above.
        list.ScrollVerticallyToPositionAnimated(4, 1);
        _world.Wait(1);
        // Rows are 1200 / 4 = 300 high, so the middle of index 1 is at 450, and 450 less half the
        // window of 200 gives 250. As 1 is the top, 0.6875 is expected.
        Assert.Equal(1 - 250f / 800, list.NormalizedPosition.Y, 0.01f);
    }

    /// <summary>All pages are opened anew for <see cref="LaterDiary"/>.</summary>
    [Fact]
    public void APopupThatIsOpenedAnewBeginsAtItsTop()
    {
        var menus = new CountriesPage().Begin(CountriesPage.Own);
        var popup = menus.countryPicker.Get()!;
        var list = popup.GetInChildren<ScrollRect>(inactive: true)[0];
        _world.Wait();
        list.ScrollToBottom();
        // Remembered so that the final check can tell a list that returned from one that was never
        // pulled.
        var pulled = list.Content.AnchoredPosition.Y;
        popup.AnimateHide();
        _world.Wait();
        menus.viewCommandExecutor.ShowCountryPickerScreen("de", _ => { });
        _world.Wait();
        Assert.Equal((true, 0), (pulled > 100, list.Content.AnchoredPosition.Y));
    }

    [Fact]
    public void AnotherViewOfAListBeginsAtItsTopAndOneWithItsOwnStaysAsItWas()
    {
        var page = Pieces.Stack(Pieces.Layer("Canvas"));
        var lists = new ScrollRect[2];
        // The callback reads lists[1], which is filled only by the loop below, so no tab may be
        // reported before that loop is done.
        var tabs = UI_Tabs.Create(page, tab => lists[1].SceneObject.SetActive(tab == 0), "1", "2");
        for (var i = 0; i < 2; i++)
        {
            var content = Pieces.Scroll(page);
            for (var row = 0; row < 9; row++) Shape.New<RectTransform>("Row", "", content).Size(100, 200);
            lists[i] = content.GetInParents<ScrollRect>()!.Size(0, 300);
        }
        _world.Wait(0.1f);
        foreach (var list in lists)
        {
            list.ScrollToBottom();
            // The lists are left in motion, so returning to the top has to hold against a
            // remaining speed as well.
            list.Velocity = new(0, 900);
        }
        var pulled = lists[1].Content.AnchoredPosition.Y;
        tabs.SetActiveTab(1);
        _world.Wait(0.1f);
        // The first list stays visible under both tabs and must start over. The second is switched
        // off with its tab and must keep its place.
        Assert.Equal((true, 0, pulled), (pulled > 100, lists[0].Content.AnchoredPosition.Y, lists[1].Content.AnchoredPosition.Y));
    }

    [Fact]
    public void RowsOfAnOrdinaryLayoutHaveWidgetsOnlyWhileTheyAreSeen()
    {
        var canvas = Pieces.Layer("Canvas");
        var list = Pieces.Scroll(canvas, 900, 10);
        Pieces.At(list.Transform.Parent!.SceneObject.Get<ScrollRect>()!, Align.UpperCenter, 0, 0, 900, 800);
        var culler = list.SceneObject.Add<UiElementListCuller>();
        var template = PoolableWidget.CreateTemplate<LongListRow>(canvas, 900, 100);
        PlaceholderUsingWidgetManager widgets = new(new WidgetPool());
        for (var i = 1; i <= 50; i++) widgets.LoadTrackedWidget(list, GuiId.GameHud, template, i, list.Transform, culler);
        _world.Wait(0.2f);
        // All fifty rows have a child in the layout, though only those in view carry a widget.
        Assert.Equal(50, list.Transform.Count());
        Assert.Equal(Enumerable.Range(1, Shown().Count()), Shown());
        Assert.InRange(Shown().Count(), 8, 10);
        culler.ChangeAllowReturningToPool(false);
        // Moves the content by 3000, far beyond the first row. It keeps its widget as long as
        // returning to the pool is forbidden.
        list.RectTransform.AnchoredPosition += new Vector2(0, 3000);
        _world.Wait(0.2f);
        Assert.Contains(1, Shown());
        culler.ChangeAllowReturningToPool(true);
        // Called directly, so the checks that follow need no frame to pass.
        culler.CullElements();
        Assert.DoesNotContain(1, Shown());
        Assert.Contains(30, Shown());
        // Right after this call for one template rows are still shown. The call for the whole
        // owner further down is what empties the list, children included.
        widgets.ReturnAllTrackedInstances(template, list);
        Assert.NotEmpty(Shown());
        widgets.ReturnAllTrackedInstances(list);
        _world.Wait(0.2f);
        Assert.Empty(Shown());
        Assert.Empty(list.Transform);

        // Rows made here count from 1, so rows without a place are left out. The query is lazy and
        // searches the scene anew whenever it is read.
        static IEnumerable<int> Shown() => SceneObject.FindAll<LongListRow>().Where(it => it.ActiveAndEnabled && it.Place > 0).Select(it => it.Place).Order();
    }

    [Fact]
    public void ChildrenThatAreThereLieBesideEachOther()
    {
        var list = Shape.New<RectTransform>("List", "", new SceneObject("Canvas", typeof(Canvas))).SceneObject.Add<CalculatedHorizontalLayout>();
        RectTransform[] children = [.. Enumerable.Range(0, 3).Select(i => Shape.New<RectTransform>($"{i}", "", list))];
        foreach (var child in children) child.SizeDelta = new(50, 20);
        (list.Spacing, list.Padding, list.RectTransform.SizeDelta) = (new(10, 0), new(5, 5, 0, 0), new(0, 40));
        list.CalculateRealLayout();
        // The first centre is 5 + 25 = 30, the third 5 + 2 * 60 + 25 = 150, and the width 5 + 3 *
        // 50 + 2 * 10 + 5 = 180.
        Assert.Equal((30, 150, 180), (children[0].AnchoredPosition.X, children[2].AnchoredPosition.X, list.RectTransform.SizeDelta.X));
    }

    [Fact]
    public void ChildrenThatAreThereLieOneBelowTheOther()
    {
        var list = Shape.New<RectTransform>("List", "", new SceneObject("Canvas", typeof(Canvas))).SceneObject.Add<CalculatedVerticalLayout>();
        RectTransform[] children = [.. Enumerable.Range(0, 4).Select(i => Shape.New<RectTransform>($"{i}", "", list))];
        foreach (var child in children) child.SizeDelta = new(20, 50);
        children[1].SceneObject.SetActive(false);
        (list.Spacing, list.UseInactiveChildren) = (new(0, 10), false);
        list.IgnoredTransforms.Add(children[2]);
        // With no size the calculation only logs that it is waiting, and the flag it names makes
        // it run once there is room.
        list.RectTransform.SizeDelta = default;
        var log = Fake<KalnCore.IKalnLogger>.New();
        KalnViewLogger.SetLogger(log.Object);
        list.EnableLogging(KalnCore.LogTopic.UI);
        list.CalculateRealLayout();
        list.DisableLogging();
        Assert.Equal(["CalculateLayout - but doesn't have size yet (_recalculateLayout = true)"], log.Calls.Select(call => call.Arguments[0]));
        // The logger is set for the whole class of loggers, so the fake is removed before the test
        // goes on.
        KalnViewLogger.SetLogger(null);
        Assert.NotEqual(-85, children[3].AnchoredPosition.Y);
        // It was only waiting for room.
        list.RectTransform.SizeDelta = new(200, 0);
        _world.Wait(0.1f);
        // The inactive and the ignored child take neither room nor spacing. The last one therefore
        // has its centre at 50 + 10 + 25 = 85 below the top, and the height is 50 + 10 + 50 = 110.
        Assert.Equal((-25, -85, 110), (children[0].AnchoredPosition.Y, children[3].AnchoredPosition.Y, list.RectTransform.SizeDelta.Y));
        // Pages may get another shape while they are closed.
        list.SceneObject.SetActive(false);
        list.RectTransform.SizeDelta = new(300, 110);
        list.SceneObject.SetActive(true);
        // No time passes before this check, so switching the list on must itself give the children
        // the new width.
        Assert.Equal(300, children[3].SizeDelta.X);
    }

    [Theory]
    [InlineData(20, 30), InlineData(0, 0)]
    public void AnEmptyListTakesNoMoreRoomThanItsPadding(float padding, float height)
    {
        foreach (var type in new[] { typeof(CalculatedGridLayout), typeof(CalculatedVerticalLayout) })
        {
            var list = (CalculatedLayout)Shape.New<RectTransform>("List", "", new SceneObject("Canvas", typeof(Canvas))).SceneObject.Add(type);
            (list.Spacing, list.Padding, list.RectTransform.SizeDelta) = (new(10), new(padding), new(200, 99));
            // The height starts at 99, so a layout that skips empty lists is noticed. For a
            // padding of 20 the expected 30 equals 20 + 20 less one spacing of 10. Without padding
            // that sum would be -10, and 0 is expected.
            list.CalculateVirtualLayout();
            Assert.Equal(height, list.RectTransform.SizeDelta.Y);
        }
    }

    /// <summary>Its columns find their places later than its list is filled.</summary>
    [Fact]
    public void AWidePageShowsItsListFromTheBeginning()
    {
        // The usual window is closed before the wide one opens. Dispose runs on it again after the
        // test, so World has to bear a second call.
        _world.Dispose();
        using World wide = new(new(1280, 720));
        new InboxesPage().Begin(InboxesPage.Full);
        wide.Wait(0.5f);
        Assert.Equal(7, SceneObject.FindAll<InboxWidget>().Count(it => it.ActiveAndEnabled));
    }

    [Fact]
    public void WhatLiesBelowTheEndOfAListIsSeenAfterScrolling()
    {
        new HeroCollectionPage().Begin(HeroCollectionPage.All);
        _world.Wait(1);
        var list = SceneObject.FindAll<ScrollRect>().Single(it => it.ActiveAndEnabled);
        var below = Shape.New<RectTransform>("Below", "", list.Content);
        // Gives the element a height of its own in the layout, so that there is something to
        // scroll to below the last row.
        below.SceneObject.Add<LayoutElement>().MinHeight = 100;
        var seen = 0;
        SeenWatcher.Watch(below, () => seen++);
        _world.Wait(0.2f);
        Assert.Equal(0, seen);
        // The default position is zero in both directions, which is the bottom. The watcher must
        // report once and not in each frame.
        list.NormalizedPosition = default;
        _world.Wait(0.2f);
        Assert.Equal(1, seen);
    }

    [Fact]
    public void TheCollectionShowsWhoeverComesIntoView()
    {
        var menus = new HeroCollectionPage().Begin(HeroCollectionPage.All);
        _world.Wait();
        var units = menus.Player.UnitProgression.GetAllUnitsForCollectionScreen();
        // Makes sure that the collection does not fit into the window, or scrolling would prove
        // nothing.
        Assert.True(Shown().Count < units.Count);
        HashSet<string> shown = [.. Shown()];
        var scroll = SceneObject.FindAll<ScrollRect>().Single(it => it.ActiveAndEnabled);
        for (var at = 1f; at >= 0; at -= 0.1f)
        {
            scroll.NormalizedPosition = new(0, at);
            _world.Wait(0.1f);
            shown.UnionWith(Shown());
        }
        // Both sides are sorted because heroes are met in the order of scrolling. Equality means
        // that nobody was missed and nobody was shown who is not in the collection.
        Assert.Equal(units.Select(unit => unit.Id).Order(), shown.Order());

        // Widgets that have no hero at the moment are left out, since they have no Id to compare.
        static List<string> Shown() => [.. SceneObject.FindAll<HeroWidget>().Where(it => it.ActiveAndEnabled && it.UnitModel != null).Select(it => it.UnitModel!.Id)];
    }
}
