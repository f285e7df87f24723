/*
 * Tests small helpers for layout, panel changes, progress bars and rendering into images, in a
 * simulated world of 1080 by 1920 units. A test hangs its objects on the shared canvas, mostly
 * through New, fills the helper's fields by hand, triggers it and reads back sizes, positions or
 * callbacks. Time passes only in _world.Wait, so an expected value belongs to the waiting done
 * before it. xUnit builds a new instance for each case and disposes it afterwards, so no case sees
 * another's world or canvas. RenderSettings and the logger are static and do outlive a case.
 */
using Engine;
using Engine.Views;
using KalnCore;

namespace KalnClient.Tests;

/// <summary>What pages are put together from: panels that take turns, sizes that follow others, stages in images.</summary>
public sealed class UiHelperTests : IDisposable
{
    private readonly World _world = new(new(1080, 1920));
    /// <summary>
    /// Field initialisers run from top to bottom, so the world is there before the canvas is made.
    /// </summary>
    private readonly RectTransform _canvas = new SceneObject("Canvas", typeof(Canvas)).Get<RectTransform>()!;

    public void Dispose() => _world.Dispose();

    /// <summary>
    /// Names the object after its component type and centres it on the canvas, so several calls
    /// give siblings that lie on top of each other until a test moves them.
    /// </summary>
    private T New<T>(float width = 100, float height = 100) where T : Component => Pieces.At(Shape.New<T>(typeof(T).Name, "", _canvas), Align.MiddleCenter, 0, 0, width, height);

    [Fact]
    public void ALayoutElementAsksForWholeUnits()
    {
        var it = New<CopyRectSizeToLayoutElement>();
        (it.RectToCopyFrom, it.LayoutElement, it.CopyHeight) = (New<RectTransform>(120.7f, 40.2f), it.SceneObject.Add<LayoutElement>(), false);
        it.CopyRectSize();
        // The fraction is cut off, not rounded: 120.7 becomes 120, where rounding would give 121.
        // With CopyHeight off the height stays null, that is, not asked for.
        Assert.Equal((120, 120, null), (it.LayoutElement.PreferredWidth, it.LayoutElement.MinWidth, it.LayoutElement.PreferredHeight));
    }

    [Theory]
    [InlineData(true, false, 300, 0, 130, 250)]
    [InlineData(false, false, 300, 0, 300, 250)]
    [InlineData(true, true, 90, 200, 90, 200)]
    public void ARectangleFollowsAnother(bool adjustsWidth, bool isCapped, int maxWidth, int maxHeight, float width, float height)
    {
        var it = New<CopyRectSizeToRectTransform>();
        (it.RectToCopyFrom, it.Target, it.WidthDelta) = (New<RectTransform>(120, 250), New<RectTransform>(7, 7), 10);
        (it.AdjustWidth, it.EnforceMaxWidth, it.EnforceMaxHeight, it.MaxWidth, it.MaxHeight) = (adjustsWidth, isCapped, isCapped, maxWidth, maxHeight);
        it.Execute();
        // The source is 120 by 250 and WidthDelta adds 10, which gives 130. Without AdjustWidth
        // the width is MaxWidth itself, 300, even though no maximum is enforced. With both limits
        // enforced, 130 is cut to 90 and 250 to 200.
        Assert.Equal(new(width, height), it.Target.Rect.Size);
    }

    [Fact]
    public void RoomForATextIsMadeWhenItIsSeen()
    {
        var (it, text) = (New<CopyTMPPreferredSizeToLayoutElement>(), New<TextLabel>());
        (text.Wrap, text.Text) = (false, "Words");
        (it.TMPToCopyFrom, it.LayoutElement, it.Padding, it.AdjustHeight) = (text, it.SceneObject.Add<LayoutElement>(), new(5, 6, 0, 0), false);
        it.SceneObject.SetActive(false);
        // Copying while the object is inactive sets nothing yet; the call is made up for when the
        // object becomes active.
        it.CopyRectSize();
        Assert.Null(it.LayoutElement.MinWidth);
        it.SceneObject.SetActive(true);
        // The paddings 5 and 6 add 11 to the width of the text, and the sum is cut to a whole
        // number.
        Assert.Equal((int)(text.PreferredSize.X + 11), it.LayoutElement.MinWidth);
        // Once is enough.
        text.Text = "Many more words";
        // Becoming active a second time does not measure again, so the width kept is that of the
        // shorter text.
        it.SceneObject.SetActive(false);
        it.SceneObject.SetActive(true);
        Assert.True(it.LayoutElement.MinWidth < text.PreferredSize.X);
    }

    [Fact]
    public void SomethingKeepsItsShareOfWhatItLiesIn()
    {
        var around = New<RectTransform>(200, 100);
        var it = Pieces.At(Shape.New<RelativeSizePositionKeeper>("Part", "", around), Align.MiddleCenter, 50, 0, 40, 20);
        around.SizeDelta = new(400, 400);
        // No shares have been recorded yet, so this must leave the size alone although the parent
        // has grown.
        it.UpdateSizePosition();
        Assert.Equal(new(40, 20), it.RectTransform.Rect.Size);
        around.SizeDelta = new(200, 100);
        // Shares are taken from the parent's size at this moment, which is why it was set back to
        // 200 by 100: 40/200 and 20/100 give 0.2 each, and the offset 50/200 gives 0.25. In a
        // parent of 400 by 400 that makes 80 by 80 at 100.
        it.InitializeRelativeValues();
        around.SizeDelta = new(400, 400);
        it.UpdateSizePosition();
        Assert.Equal((new(80, 80), new(100, 0, 0)), (it.RectTransform.Rect.Size, it.Transform.LocalPosition));
    }

    private sealed record Page(string Name) : InfiniteAnimatedPanelItemData;

    private sealed class Side : AInfiniteAnimatedPanelItem
    {
        public string Shown = "";
        public override void Show(InfiniteAnimatedPanelItemData data) => Shown = ((Page)data).Name;
        public override void Refresh() => Shown += "+";
        /// <summary>
        /// Ready only once Refresh has left its "+"; the next Show replaces the text and so takes
        /// the mark away.
        /// </summary>
        public override bool IsParentReady() => Shown.EndsWith('+');
    }

    [Fact]
    public void PagesTakeTurnsOnTwoPanels()
    {
        var it = New<InfiniteAnimatedPanel>(600);
        (it.Panel1, it.Panel2) = (Make(), Make());
        it.Init([new Page("a"), new Page("b")]);
        it.ShowNext(new Page("c"));
        // It still moves.
        it.ShowNext(new Page("d"));
        it.ShowPrevious();
        // The panel coming in already counts as the visible one and starts a full width to the
        // right. Both calls made during the slide were dropped, otherwise "d" or "b" would be
        // here.
        Assert.Equal((600, "c"), (it.GetVisiblePanel()!.RectTransform.AnchoredPosition.X, Shown()));
        _world.Wait(0.6f);
        Assert.Equal((0, -600, 3), (it.Panel2.RectTransform.AnchoredPosition.X, it.Panel1.RectTransform.AnchoredPosition.X, it.DataStack.Count));
        // Readiness is asked before refreshing: "c" has no "+" yet, so it is refreshed in place.
        // The second call finds "c+" and goes back to "b" instead.
        it.Refresh(goToParentIfParentIsRefreshable: true);
        Assert.Equal("c+", Shown());
        it.Refresh(goToParentIfParentIsRefreshable: true);
        Assert.Equal("b", Shown());
        // Whoever hides it meanwhile finds it where it was to be.
        it.SceneObject.SetActive(false);
        it.SceneObject.SetActive(true);
        // This is accepted only because hiding ended the slide to "b"; a slide still running would
        // swallow it. The last ShowPrevious then finds nothing before "a" and changes nothing.
        it.ShowPrevious();
        _world.Wait(0.6f);
        it.ShowPrevious();
        Assert.Equal(("a", false, 0), (Shown(), it.HasPreviousEntries(), it.GetVisiblePanel()!.RectTransform.AnchoredPosition.X));

        string Shown() => ((Side)it.GetVisiblePanel()!.infiniteAnimatedPanelItem).Shown;

        InfiniteAnimatedPanelItem Make()
        {
            var side = New<InfiniteAnimatedPanelItem>(600);
            side.infiniteAnimatedPanelItem = side.SceneObject.Add<Side>();
            return side;
        }
    }

    [Fact]
    public void OneClipLeadsToBothPanels()
    {
        var (at, ends) = (0f, 0);
        var it = New<AnimatedPopupPanel>();
        it.StateChangeAnimation = it.SceneObject.Add<ClipPlayer>();
        // The pose only stores its time, so the test can read how far the clip of length 1 has
        // come.
        it.StateChangeAnimation.Clip = new("Change", 1) { Pose = (_, time) => at = time };
        it.ShowRightPanelAnimated(() => ends++);
        _world.Wait(0.5f);
        Assert.Equal((true, 0), (at is > 0.3f and < 0.7f, ends));
        _world.Wait(1);
        Assert.Equal((1, 1), (at, ends));
        // The same clip runs backwards for the left panel: from 1, about 0.8 is left after 0.2
        // seconds.
        it.ShowLeftPanelAnimated();
        _world.Wait(0.2f);
        Assert.InRange(at, 0.6f, 0.95f);
        // Breaks off the movement to the left, which would otherwise go on towards 0.
        it.ShowRightPanelInstantly();
        _world.Wait(0.1f);
        Assert.Equal(1, at);
        it.ShowLeftPanelInstantly();
        _world.Wait(0.1f);
        Assert.Equal(0, at);
    }

    /// <summary>Others hear of a bar as well, in the order in which things happen to it.</summary>
    [Theory]
    [InlineData(10, false, "start, -1>2, …, >10, done 10, end")]
    [InlineData(6, false, "start, -1>2, …, >6, done 6, not the end")]
    [InlineData(6, true, "start, 6>6, done 6")]
    public void ABarTellsOfItsGrowth(float to, bool isHidden, string expected)
    {
        var bar = RectProgressBar.Create(_canvas, Align.MiddleCenter, 0, 0, 200, 30);
        List<string> told = [];
        bar.Init(10);
        bar.ImmediatelySetValueCallbacks = value => told.Add($"set {value}");
        bar.ImmediatelySetValue(2);
        Assert.Equal(["set 2"], told);
        told.Clear();
        (bar.StartCallbacks, bar.StopCallbacks, bar.FinishedCallbacks) = (() => told.Add("start"), () => told.Add("stop"), value => told.Add($"done {value}"));
        (bar.FinishedAndReachedEndCallbacks, bar.FinishedAndDidntReachEndCallbacks) = (() => told.Add("end"), () => told.Add("not the end"));
        // The first step of a growth reports -1 as the value before it, which marks the start. A
        // hidden bar reports one step from the target to itself, then that it is done, and neither
        // of the two end callbacks.
        bar.ValueChangedCallbacks = (before, now) => told.Add($"{before}>{now}");
        bar.SceneObject.SetActive(!isHidden);
        bar.AnimateToValue(to);
        _world.Wait(2);
        // Of the steps between, only where the last one led.
        var last = told.FindLastIndex(it => it.Contains('>'));
        // Keeps the start and first step, then only the target of the last step, as their number
        // depends on the frames. In the hidden case the last step has index 1, so the list stays
        // whole.
        if (last > 2) told = [.. told[..2], "…", told[last][told[last].IndexOf('>')..], .. told[(last + 1)..]];
        Assert.Equal(expected, string.Join(", ", told));
        told.Clear();
        bar.Stop();
        Assert.Equal(["stop"], told);
    }

    [Fact]
    public void ABarCanBeDrawnByItsWidthAlone()
    {
        var bar = New<RectProgressBar>();
        (bar.ProgressBarMode, bar.Progress) = (ProgressBarModes.LegacyUsingLocalScale, New<RectTransform>());
        bar.Init(10);
        bar.ImmediatelySetValue(4);
        Assert.Equal((true, new(0.4f, 1, 1)), (bar.IsUsingLegacyLocalScaleProgressBarMode(), bar.Progress.LocalScale));
        var first = 0f;
        // Takes the new value only from the call whose old value is negative, the first one. It
        // comes before AnimateToValue returns, as no time passes here.
        bar.AnimateToValue(10, null, (before, now) => first = before < 0 ? now : first);
        Assert.Equal(4, first, 0.01f);
    }

    [Theory]
    [InlineData(1, true, 600, 300)]
    [InlineData(1, false, 450, 225)]
    [InlineData(0, true, 60, 30)]
    public void AStageInAnImageHasItsSize(float scale, bool isFine, int width, int height)
    {
        // Static, so each case sets it before its stage is shown.
        RenderSettings.HasFineUnits = isFine;
        var stage = New<RenderCameraToRawImage>();
        (stage.TargetRawImage, stage.RenderCamera, stage.UseDynamicResolution, stage.ResolutionScale) = (New<RawImage>(600, 300), new SceneObject("Camera").Add<Camera>(), true, scale);
        var (image, camera) = (stage.TargetRawImage, stage.RenderCamera);
        stage.Show();
        // Fine units give the image's full 600 by 300, coarse ones three quarters of it, and a
        // scale of 0 still a tenth. The image starts transparent and has faded in 0.6 seconds
        // later.
        Assert.Equal((width, height, 0), (camera.Target!.Width, camera.Target.Height, image.Color.A));
        var texture = camera.Target;
        // Setting the scale it already has must not replace the texture.
        stage.SetResolutionScale(scale);
        _world.Wait(0.6f);
        Assert.Equal((true, 1), (camera.Target == texture, image.Color.A));
        // What was seen last stays.
        stage.PauseRendering(true);
        _world.Wait(0.1f);
        Assert.Equal((false, texture), (camera.Enabled, image.Texture));
        stage.Hide();
        stage.DisableCameraWhenOffscreen = true;
        _world.Wait(0.1f);
        Assert.Equal((false, false, null), (image.Enabled, camera.Enabled, camera.Target));
        stage.Show();
        // Far outside the world's width of 1080, so the camera rests until the image is back.
        image.RectTransform.AnchoredPosition = new(5000, 0);
        _world.Wait(0.1f);
        Assert.False(camera.Enabled);
        image.RectTransform.AnchoredPosition = default;
        _world.Wait(0.1f);
        Assert.True(camera.Enabled);
        // Another quality counts at once.
        RenderSettings.HasFineUnits = !isFine;
        _world.Wait(0.1f);
        Assert.Equal(isFine, camera.Target!.Width < width);
        stage.SceneObject.SetActive(false);
        // On an inactive object nothing could fade, so the image is opaque at once.
        stage.Show();
        Assert.Equal(1, image.Color.A);
    }

    [Fact]
    public void AStageWithoutAnImageSaysSo()
    {
        var log = Fake<IKalnLogger>.New();
        KalnViewLogger.SetLogger(log.Object);
        try
        {
            New<RenderCameraToRawImage>().Show();
        }
        finally
        {
            // The logger is static; taking the fake out in finally keeps it from hearing later
            // tests, even when Show throws.
            KalnViewLogger.SetLogger(null);
        }
        Assert.Equal(["Target image is null", LogTopic.UI, LogLevel.Error], Assert.Single(log.Calls).Arguments.Take(3));
    }

    [Fact]
    public void AMaterialKnowsWhereInTheRectangleEachPointLies()
    {
        var image = New<Image>(200, 100);
        image.Sprite = Sprite.White;
        var it = image.SceneObject.Add<UIImageUVs>();
        QuadList quads = new();
        foreach (var corner in (Vector3[])[new(-100, -50, 0), new(0, 50, 0), new(100, 0, 0)]) quads.Corners.Add(new() { Position = corner });
        it.Change(image, quads);
        // Positions become shares of the 200 by 100 rectangle, counted from its lower left corner:
        // x = 0 gives (0 + 100) / 200 = 0.5, and y = 50 gives (50 + 50) / 100 = 1.
        Assert.Equal([new(0, 0), new(0.5f, 1), new(1, 0.5f)], quads.Corners.Select(corner => corner.Uv2));
    }
}
