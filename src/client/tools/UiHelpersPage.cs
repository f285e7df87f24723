/*
 * Builds a gallery sheet for components that arrange or switch other objects and show little by
 * themselves. Open calls one Show method for each section; it builds its objects under the page
 * and returns the buttons that act on them through captured locals. NumberedPage and NumberedPanel
 * are the sample data and view with which the sliding panel is tried. The page keeps no state of
 * its own: what changes lives in the components and in the panels.
 */
using Art;
using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Shows the invisible helpers of pages: panels that take turns, sizes that follow others, a stage in an image, buttons that depend on the connection, bars with tooltips.</summary>
internal sealed class UiHelpersPage : GalleryPage
{
    private const int PictureSize = 260;

    public override string Name => "uihelpers";
    public override int Order => 72;

    public override void Open(GallerySheet sheet)
    {
        sheet.Ground();
        var page = sheet.Column(24);
        // The Show methods are not iterators, so each section exists as soon as its method is
        // called. The order here is therefore the order of the sections and of their buttons.
        sheet.Controls = [.. ShowPanels(page), .. ShowSizes(page), .. ShowStage(page), .. ShowConnection(page), .. ShowBar(page)];
    }

    private static IEnumerable<DebugElement> ShowPanels(RectTransform page)
    {
        var window = Window("InfiniteAnimatedPanel", page);
        var panel = window.SceneObject.Add<InfiniteAnimatedPanel>();
        (panel.Panel1, panel.Panel2) = (Side(window), Side(window));
        // The layout is built now, as the panel takes its width from the page.
        Layout.RebuildNow(page);
        // Two pages are given, so that there is one to go back to. The next page is numbered by
        // the size of the stack plus one: 3 while it holds these two.
        panel.Init([new NumberedPage(1), new NumberedPage(2)]);

        var both = Shape.New<RectTransform>("Both", "", Window("AnimatedPopupPanel", page)).Stretch();
        // The window is 900 wide and masked, so the right sign, 900 from the middle, is out of
        // sight until the holder has moved.
        var (left, right) = (Sign("left", "cyan", both, Align.MiddleCenter, 0, 0, 90), Sign("right", "gold", both, Align.MiddleCenter, 900, 0, 90));
        var player = both.SceneObject.Add<ClipPlayer>();
        // Moves the holder, not the signs: at 0.2 s it stands at -450, at 0.4 s at -900, where the
        // right sign is in the middle. The length 0.4 appears twice and the 900 matches the sign's
        // offset, so change them together.
        player.Clip = new("Change", 0.4f) { Pose = (_, time) => both.AnchoredPosition = new(-900 * time / 0.4f, 0) };
        var popup = both.SceneObject.Add<AnimatedPopupPanel>();
        popup.StateChangeAnimation = player;
        return
        [
            new DebugButton("Next page", () => panel.ShowNext(new NumberedPage(panel.DataStack.Count + 1))), new DebugButton("Page before", panel.ShowPrevious),
            new DebugButton("Refresh, or back", () => panel.Refresh(goToParentIfParentIsRefreshable: true)),
            new DebugButton("Right panel", () => popup.ShowRightPanelAnimated(() => right.Pop())), new DebugButton("Left panel", () => popup.ShowLeftPanelAnimated(() => left.Pop())),
            new DebugButton("Right at once", popup.ShowRightPanelInstantly), new DebugButton("Left at once", popup.ShowLeftPanelInstantly),
        ];

        static InfiniteAnimatedPanelItem Side(RectTransform window)
        {
            var it = Shape.New<Image>("Panel", "line", window).Stretch().SceneObject.Add<InfiniteAnimatedPanelItem>();
            // The item and its content sit on the same object, but the item knows the content only
            // through this field.
            it.infiniteAnimatedPanelItem = NumberedPanel.On(it);
            return it;
        }
    }

    private static RectTransform Window(string name, EngineObject page)
    {
        var window = Shape.New<RectTransform>("Window", "", Section(name, page)).Size(900, 110);
        // Cuts off what lies outside the window; without it the sign that waits beside the popup
        // would be seen.
        window.SceneObject.Add<RectMask>();
        return window;
    }

    private sealed record NumberedPage(int Number) : InfiniteAnimatedPanelItemData;

    private sealed class NumberedPanel : AInfiniteAnimatedPanelItem
    {
        private TextLabel _words = null!;
        /// <summary>
        /// The refreshes are counted since the last Show and decide whether an odd page is ready:
        /// page 3 is not ready until it has been refreshed once, page 2 is ready at once.
        /// </summary>
        private int _number, _refreshed;

        public static NumberedPanel On(Component place)
        {
            var it = place.SceneObject.Add<NumberedPanel>();
            // The label is made before the panel is handed out, as Show and Refresh both write to
            // it.
            it._words = Text("", "heading", place, Align.MiddleCenter, 0, 0, 800, 60, Align.MiddleCenter);
            return it;
        }

        /// <summary>
        /// A panel can show one page after another, so the count goes back to 0; otherwise an odd
        /// page would seem ready because of the page before it. Data that is not a NumberedPage
        /// fails at the cast.
        /// </summary>
        public override void Show(InfiniteAnimatedPanelItemData data)
        {
            (_number, _refreshed) = (((NumberedPage)data).Number, 0);
            Write();
        }

        public override void Refresh()
        {
            _refreshed++;
            Write();
        }

        /// <summary>Whether the page can be shown. Every other page has to be refreshed first.</summary>
        public override bool IsParentReady() => _number % 2 == 0 || _refreshed > 0;
        /// <summary>
        /// Adds one plus for each refresh, so page 3 reads "Page 3++" after two of them.
        /// </summary>
        private void Write() => _words.Text = $"Page {_number}{new string('+', _refreshed)}";
    }

    /// <summary>
    /// A button changes the words and then calls CopyRectSize, which fits the frame's layout
    /// element to them. Once the layout has resized the frame, its callback updates the number, the
    /// shadow and the star.
    /// </summary>
    private static IEnumerable<DebugElement> ShowSizes(EngineObject page)
    {
        var row = Row(Section("CopyTMPPreferredSize, UpdateTextMeshPro, CopyRectSize", page, "RelativeSizePositionKeeper"), 30);
        var frame = Shape.New<Image>("Frame", "pill", row).Size(200, 100);
        var words = Text("Words", "body", frame, Align.MiddleCenter, 0, 0, 600, 60, Align.MiddleCenter);
        var fits = frame.SceneObject.Add<CopyTMPPreferredSizeToLayoutElement>();
        (fits.TMPToCopyFrom, fits.LayoutElement, fits.Padding, fits.AdjustHeight) = (words, frame.Get<LayoutElement>(), new(30), false);
        var part = Sign("star", "gold", frame, Align.LowerRight, -8, 8, 34);
        var share = part.SceneObject.Add<RelativeSizePositionKeeper>();
        var number = Text("", "number", row).SceneObject.Add<UpdateTextMeshPro>();
        (number.Text, number.Format) = (number.Get<TextLabel>(), "F0");
        // The row arranges the small place and not the shadow, so the shadow's size is left to the
        // copying component. With a frame 100 high and a delta of -50 it becomes 50 high.
        var shadow = At(Shape.New<Image>("Shadow", "pill", Shape.New<RectTransform>("Place", "", row).Size(10, 100)), Align.MiddleLeft, 0, 0, 0, 0);
        var copy = shadow.SceneObject.Add<CopyRectSizeToRectTransform>();
        (copy.RectToCopyFrom, copy.Target, copy.HeightDelta) = (frame.RectTransform, shadow.RectTransform, -50);
        frame.SceneObject.Add<OnRectTransformDimensionsChangeCallback>().Callback.Add(() =>
        {
            number.UpdateValue(frame.RectTransform.Rect.Width);
            copy.Execute();
            share.UpdateSizePosition();
        });
        // Comes after the callback is added, so that the first fit reaches the followers too.
        fits.CopyRectSize();
        return
        [
            new DebugButton("More words", () =>
            {
                words.Text += " and more";
                fits.CopyRectSize();
            }),
            new DebugButton("One word", () =>
            {
                words.Text = "Words";
                fits.CopyRectSize();
            }),
            new DebugButton("The star keeps its share", share.InitializeRelativeValues),
        ];
    }

    private static IEnumerable<DebugElement> ShowStage(EngineObject page)
    {
        var row = Row(Section("RenderCameraToRawImage", page), 30);
        var image = Shape.New<RawImage>("Stage", "", row).Size(PictureSize, PictureSize);
        SceneObject place = new("Place");
        // The stage lies 1000 units below the origin while its camera sees only 20 units far, so
        // objects near the origin stay out of the picture.
        place.Transform.Position = new(0, -1000, 0);
        var unit = PlanPage.Facing(new UnitLook("uihelpers", Faction.All[0], Plan.Fighter, default, Art.Element.Steel, 0));
        unit.Transform.SetParent(place.Transform, false);
        unit.SetActive(true);
        // The camera stands 7 units away with a field of view of 34 degrees, so it covers about 2
        // × 7 × tan 17° = 4.3 units at the unit, in both directions as the image is square.
        var camera = new SceneObject("Camera").Add<Camera>();
        camera.Transform.SetParent(place.Transform, false);
        (camera.Transform.LocalPosition, camera.Far, camera.FieldOfView, camera.Background) = (new(0, 1.6f, -7), 20, 34, Theme.Color("night"));
        var stage = image.SceneObject.Add<RenderCameraToRawImage>();
        (stage.TargetRawImage, stage.RenderCamera, stage.UseDynamicResolution) = (image, camera, true);
        // Needs the image and the camera, so it follows their assignment. The toggle below reads
        // the image's own state and keeps no flag that could differ from it.
        stage.Show();
        return
        [
            new DebugToggle("The stage is shown", () => image.Enabled, isOn =>
            {
                if (isOn) stage.Show();
                else stage.Hide();
            }),
            new DebugButton("It rests", () => stage.PauseRendering(true)), new DebugButton("It goes on", () => stage.PauseRendering(false)),
            new DebugButton("Coarse", () => stage.SetResolutionScale(0.2f)), new DebugButton("Fine", () => stage.SetResolutionScale(1)),
        ];
    }

    private static IEnumerable<DebugElement> ShowConnection(EngineObject page)
    {
        var button = OnlineOfflineButton.On(Act("To the server", "button.primary", Section("OnlineOfflineButton, ConnectivityChecker", page), () => { }));
        // The press and the handler do nothing, since only the states of the button are of
        // interest here.
        button.Init(_ => { }, null);
        // Comes before the list, because the Offline and Online buttons bind to the Checker that
        // exists when the list is built.
        button.Show(isOnlineOnly: true);
        return
        [
            new DebugButton("Offline", button.Checker!.TestOffline), new DebugButton("Online", button.Checker.TestOnline), new DebugButton("Busy for 2 s", () => button.SetBusy(true, 2)),
        ];
    }

    private static IEnumerable<DebugElement> ShowBar(EngineObject page)
    {
        var section = Section("RectProgressBar", page);
        var bar = Progress(section, "bar.fill.gold", 40);
        // All four callbacks write to this label, so it tells only the latest event.
        var told = Text("", "caption", section);
        bar.Init(10, updateText: true);
        // Set before the callbacks are assigned, so the label stays empty until a button is
        // pressed. The bar starts at 2 of 10, a fifth.
        bar.ImmediatelySetValue(2);
        (bar.StartCallbacks, bar.StopCallbacks) = (() => told.Text = "Starts", () => told.Text = "Stopped");
        (bar.FinishedAndReachedEndCallbacks, bar.FinishedAndDidntReachEndCallbacks) = (() => told.Text = "Full or empty", () => told.Text = "On the way");
        // 10 is the end of the range and leads to "Full or empty"; 5 is not and leads to "On the
        // way".
        return [new DebugButton("Fill the bar", () => bar.AnimateToValue(10)), new DebugButton("Half", () => bar.AnimateToValue(5)), new DebugButton("Stop the bar", bar.Stop)];
    }
}
