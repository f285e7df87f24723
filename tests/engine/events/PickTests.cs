/*
 * Checks which graphics lie under a point of the screen and in what order, and what the drawing
 * list takes from them. Each test builds canvases and children in the world that was made with the
 * instance, and most then ask through Hits, which turns the answer of EventRouter.RaycastAll into
 * names from front to back. Probes such as 90 and 110, or 99 and 101, fall on two sides of an edge
 * at 100. The last two tests look at quads, tint and clip instead of hits.
 */
namespace Engine.Tests.Events;

/// <summary>On a screen of 200 x 200 pixels, with canvases that show a unit as a pixel.</summary>
public sealed class PickTests : IDisposable
{
    private readonly World _world = new(new(200, 200));

    public void Dispose() => _world.Dispose();

    private static Canvas NewCanvas(string name, Transform? parent = null)
    {
        var o = new SceneObject(name, typeof(Canvas), typeof(Raycaster));
        o.Transform.SetParent(parent, false);
        return o.Get<Canvas>()!;
    }

    /// <summary>
    /// The position counts from the middle of the parent, so under a canvas the defaults cover 50
    /// to 150 on both axes and lie under the default point of Hits.
    /// </summary>
    private static T New<T>(Transform parent, string name, float x = 0, float y = 0, float size = 100) where T : Component
    {
        var o = new SceneObject(name, typeof(T));
        o.Transform.SetParent(parent, false);
        var r = o.Get<RectTransform>()!;
        (r.AnchoredPosition, r.SizeDelta) = (new(x, y), new(size));
        return o.Get<T>()!;
    }

    private static string Hits(float x = 100, float y = 100) => string.Join(' ', EventRouter.RaycastAll(new(x, y)).Select(g => g.SceneObject.Name));

    [Fact]
    public void FrontFirstByOrderAndTree()
    {
        var (low, high) = (NewCanvas("low"), NewCanvas("high"));
        New<HitArea>(low.Transform, "a");
        var b = New<HitArea>(low.Transform, "b");
        New<HitArea>(b.Transform, "b1");
        New<HitArea>(low.Transform, "c");
        New<HitArea>(high.Transform, "h");
        // The later canvas comes first. Within a canvas the later sibling comes before the earlier
        // one and a child before its parent: c, then b1 over b, then a.
        Assert.Equal("h c b1 b a", Hits());

        low.SortingOrder = 5;
        Assert.Equal("c b1 b a h", Hits());
        high.SortingOrder = 6;
        Assert.Equal("h c b1 b a", Hits());

        // A canvas inside another one keeps its place in the tree until it sorts itself.
        var inner = NewCanvas("inner", b.Transform);
        New<HitArea>(inner.Transform, "i");
        Assert.Equal("h c i b1 b a", Hits());
        (inner.OverrideSorting, inner.SortingOrder) = (true, 7);
        Assert.Equal("i h c b1 b a", Hits());

        // With b moved behind a, its child b1 moves along. The inner canvas loses its raycaster,
        // so i is no longer found although it still exists.
        b.Transform.SiblingIndex = 0;
        EngineObject.DestroyNow(inner.Get<Raycaster>());
        Assert.Equal("h c a b1 b", Hits());
        low.Enabled = false;
        Assert.Equal("h", Hits());

        // What was found last is held until somebody asks again.
        EngineObject.DestroyNow(high.SceneObject);
        // The last answer held one graphic, h, which is now destroyed. The first call drops it and
        // counts 1, the second finds nothing left; a tuple is filled from left to right.
        Assert.Equal((1, 0), (EventRouter.ForgetDestroyed(), EventRouter.ForgetDestroyed()));
    }

    [Fact]
    public void GroupsAndMasksKeepPointersOut()
    {
        var canvas = NewCanvas("canvas");
        var back = New<HitArea>(canvas.Transform, "back", size: 200);
        var window = New<RectMask>(canvas.Transform, "window", -50, 0);
        var inside = New<HitArea>(window.Transform, "inside", 50, 0, 150);
        // The window covers 0 to 100. The inner area stands 50 to the right of the window's middle
        // and would cover 25 to 175, but at 110 it is cut off.
        Assert.Equal(("inside back", "back"), (Hits(90), Hits(110)));

        // What is lifted out of the window is not cut off by it.
        var lifted = inside.SceneObject.Add<Canvas>();
        inside.SceneObject.Add<Raycaster>();
        lifted.OverrideSorting = true;
        Assert.Equal("inside back", Hits(110));

        var group = inside.SceneObject.Add<CanvasGroup>();
        group.BlocksRaycasts = false;
        Assert.Equal("back", Hits(90));
        var own = New<CanvasGroup>(inside.Transform, "own", 0, 0, 150);
        // Without this the blocked group above would keep own out as well, as it does with inside
        // at the same point.
        own.IgnoreParents = true;
        own.SceneObject.Add<HitArea>();
        Assert.Equal("own back", Hits(90));
        back.RaycastTarget = false;
        Assert.Equal("own", Hits(90));
        own.SceneObject.SetActive(false);
        Assert.Equal("", Hits(90));
    }

    /// <summary>Catches what is not above its hole, and looks at what else is there.</summary>
    private sealed class Curtain : Graphic
    {
        private bool _asking;
        public int Others;
        protected override void Fill(QuadList quads) { }
        public override bool Raycast(Vector2 screen, Camera? camera)
        {
            // RaycastAll comes back to this very graphic. Answering no to the inner question ends
            // the recursion and leaves the curtain out of its own count.
            if (_asking)
                return false;
            _asking = true;
            Others = EventRouter.RaycastAll(screen).Count;
            _asking = false;
            return screen.X < 100;
        }
    }

    [Fact]
    public void AGraphicMayHaveItsOwnTest()
    {
        var canvas = NewCanvas("canvas");
        New<HitArea>(canvas.Transform, "button", size: 200);
        var curtain = New<Curtain>(canvas.Transform, "curtain", size: 200);
        Assert.Equal(("curtain button", "button"), (Hits(99), Hits(101)));
        Assert.Equal(1, curtain.Others);
    }

    [Fact]
    public void PicturesAreCollectedWithTintAndClip()
    {
        var canvas = NewCanvas("canvas");
        canvas.ScaleFactor = 0.5f;
        var group = New<CanvasGroup>(canvas.Transform, "group");
        group.SceneObject.Add<RectMask>();
        group.Alpha = 0.5f;
        var image = New<Image>(group.Transform, "image", 100, 0);
        (image.Sprite, image.Color, image.Tint) = (Sprite.White, new Color(1, 0, 0), new Color(0.5f, 1, 1, 0.5f));

        var item = Assert.Single(GraphicList.Collect(_world));

        // The alpha is that of the tint times that of the group, 0.5 * 0.5. The red of Color is
        // not in here but in the corners of the quads.
        Assert.Equal(new Color(0.5f, 1, 1, 0.25f), item.Tint);
        // At half scale the 100 units of the group are 50 pixels around the middle at 100, hence
        // 75 to 125. The image stands 50 pixels further right, from 125 to 175, and is collected
        // though it just touches the clip.
        Assert.Equal(new Rect(75, 75, 50, 50), item.Clip);
        var corners = item.Source.Quads.Corners.Select(v => Vector3.Transform(v.Position, item.Place)).ToArray();
        Assert.Equal([new(125, 75, 0), new(125, 125, 0), new(175, 125, 0), new(175, 75, 0)], corners);
        Assert.Equal(new Color(1, 0, 0), image.Quads.Corners[0].Color);
        int version = image.Version;
        image.RectTransform.SizeDelta = new(10);
        // A new size replaces the four corners instead of adding to them, and raises the version
        // by one. Quads is read first, then Version.
        Assert.Equal((4, version + 1), (image.Quads.Corners.Count, image.Version));
    }

    /// <summary>
    /// Sliced gives nine quads of 4 corners. For tiles, 40 / 12 and 20 / 12 rounded up make 4 and
    /// 2, so 8 quads. Filled takes a quarter of 40 and ends at 10.
    /// </summary>
    [Theory]
    [InlineData(ImageKind.Simple, 4, 0, 0, 40, 20)]
    [InlineData(ImageKind.Sliced, 36, 0, 0, 40, 20)]
    [InlineData(ImageKind.Tiled, 32, 0, 0, 40, 20)]      // 4 x 2 tiles of 12 pixels
    [InlineData(ImageKind.Filled, 4, 0, 0, 10, 20)]
    public void ImagesFillTheirRectangle(ImageKind kind, int corners, float left, float low, float right, float top)
    {
        var canvas = NewCanvas("canvas");
        var image = New<Image>(canvas.Transform, "image");
        image.RectTransform.Pivot = Vector2.Zero;
        image.RectTransform.SizeDelta = new(40, 20);
        Assert.Empty(image.Quads.Corners);
        image.Sprite = new Sprite(new Texture(24, 24), new(0, 12, 12, 12), new(4, 4, 4, 4));
        (image.Kind, image.FillAmount) = (kind, 0.25f);
        var all = image.Quads.Corners;
        Assert.Equal(corners, all.Count);
        Assert.Equal((left, low, right, top), (all.Min(v => v.Position.X), all.Min(v => v.Position.Y), all.Max(v => v.Position.X), all.Max(v => v.Position.Y)));
        // The sprite starts at 0, 12 in a texture of 24, so its lower and its right edge are both
        // at 12 / 24. A quarter filled shows a quarter of the picture too: 0.5 * 0.25 = 0.125.
        Assert.Equal((0.5f, kind == ImageKind.Filled ? 0.125f : 0.5f), (all.Min(v => v.Uv.Y), all.Max(v => v.Uv.X)));
    }
}
