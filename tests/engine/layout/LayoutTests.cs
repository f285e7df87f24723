/*
 * Checks where layout groups put their children, how canvases fit a screen or a camera, and that
 * cloning keeps the settings of components. The layout tests build a small tree with New and Box,
 * let Layout.RebuildNow arrange it and compare the results, mostly through Place; after a later
 * change a frame of the world has to do the same without being asked. The canvas tests read sizes
 * right after setting them, with no frame between. The last test goes through the public
 * behaviours by reflection.
 */
namespace Engine.Tests.Layout;

public sealed class LayoutTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    private static T New<T>(Transform? parent, float width = 0, float height = 0) where T : Component
    {
        var o = new SceneObject(typeof(T).Name, typeof(T));
        o.Transform.SetParent(parent, false);
        o.Get<RectTransform>()!.SizeDelta = new(width, height);
        return o.Get<T>()!;
    }

    /// <summary>
    /// Without a flexible width the box keeps to its preferred one; with it, the box takes a share
    /// of what is left in the row.
    /// </summary>
    private static LayoutElement Box(Transform parent, float width, float height, float? flexible = null)
    {
        var e = New<LayoutElement>(parent);
        (e.PreferredWidth, e.PreferredHeight, e.FlexibleWidth) = (width, height, flexible);
        return e;
    }

    /// <summary>Left, upper edge, width and height, seen from the parent's upper left corner.</summary>
    private static (float, float, float, float) Place(Component c)
    {
        // Local positions run between the pivots and upwards, so the edges of both rectangles are
        // taken in and the height is turned round. With pivots in the middle, a child 20 wide at
        // local X -10 in a parent of 100 gives -10 - 10 + 50 = 30. The parent has to be a
        // RectTransform.
        var (r, above) = (c.RectTransform, ((RectTransform)c.Transform.Parent!).Rect);
        return (r.LocalPosition.X + r.Rect.X - above.X, above.Max.Y - r.LocalPosition.Y - r.Rect.Max.Y, r.Rect.Width, r.Rect.Height);
    }

    [Fact]
    public void ColumnsShareTheWidthAndEachLineIsAsHighAsItsHighestChild()
    {
        var columns = New<ColumnLayout>(null, 320, 200);
        (columns.LeastWidth, columns.Spacing) = (100, 10);
        var boxes = new[] { 20f, 50, 30, 40 }.Select(height => Box(columns.Transform, 10, height)).ToArray();
        Engine.Layout.RebuildNow(columns.RectTransform);
        // Three columns of 100 with two gaps of 10 fill the 320. The highest of 20, 50 and 30 sets
        // the first line, so the second starts at 50 + 10, and the whole prefers 60 + 40 = 100.
        Assert.Equal([(0, 0, 100, 50), (110, 0, 100, 50), (220, 0, 100, 50), (0, 60, 100, 40)], boxes.Select(Place));
        Assert.Equal(100, Engine.Layout.Preferred(columns.RectTransform, Axis.Vertical));

        columns.ChildAlignment = Align.UpperCenter;
        columns.RectTransform.SizeDelta = new(210, 200);
        boxes[3].SceneObject.SetActive(false);
        _world.Step();
        // Now 210 holds two columns. The third box is alone in its line and is centred at (210 -
        // 100) / 2 = 55; the inactive fourth neither takes a column nor adds to the height.
        Assert.Equal([(0, 0, 100, 50), (110, 0, 100, 50), (55, 60, 100, 30)], boxes.SkipLast(1).Select(Place));
    }

    [Fact]
    public void AGridThatIsHalfFullStandsInTheMiddle()
    {
        var grid = New<GridLayout>(null, 100, 50);
        (grid.CellSize, grid.Columns, grid.ChildAlignment) = (new(20, 20), 4, Align.UpperCenter);
        var boxes = new[] { Box(grid.Transform, 1, 1), Box(grid.Transform, 1, 1) };
        Engine.Layout.RebuildNow(grid.RectTransform);
        // The two filled cells are centred, not the four possible ones: (100 - 40) / 2 = 30, where
        // four would start at 10.
        Assert.Equal([(30, 0, 20, 20), (50, 0, 20, 20)], boxes.Select(Place));
    }

    [Fact]
    public void RowsGiveNoPlaceToInactiveAndIgnoredChildren()
    {
        var row = New<HorizontalLayout>(null, 200, 50);
        (row.Padding, row.Spacing) = (new(10, 0, 5, 0), 10);
        var (a, off, ignored, b) = (Box(row.Transform, 30, 20), Box(row.Transform, 99, 99), Box(row.Transform, 99, 99), Box(row.Transform, 40, 60, 1));
        off.SceneObject.SetActive(false);
        ignored.Ignore = true;
        Engine.Layout.RebuildNow(row.RectTransform);
        // After the padding of 10, a ends at 40 and b starts at 50, taking the remaining 150. Its
        // preferred height of 60 is cut to the 45 below the upper padding.
        Assert.Equal([(10, 5, 30, 20), (50, 5, 150, 45)], new[] { Place(a), Place(b) });

        row.ChildAlignment = Align.LowerRight;
        b.FlexibleWidth = null;
        _world.Step();
        // Nothing stretches any more, so 30 + 10 + 40 = 80 is pushed to the right and starts at
        // 120. Box a rests on the lower edge at 50 - 20 = 30.
        Assert.Equal([(120, 30, 30, 20), (160, 5, 40, 45)], new[] { Place(a), Place(b) });

        row.Enabled = false;
        b.PreferredWidth = 10;
        _world.Step();
        // A group that is switched off leaves its children where they were, even when their wishes
        // change.
        Assert.Equal((160, 5, 40, 45), Place(b));
    }

    [Fact]
    public void TextWrapsInNestedGroupsAndTheirSizeFollows()
    {
        var page = New<VerticalLayout>(null, 300);
        page.SceneObject.Add<FitContent>().Height = true;
        var row = New<HorizontalLayout>(page.Transform);
        var picture = Box(row.Transform, 100, 40);
        // The picture keeps 100 of the 300, which leaves the text at most 200 and forces it to
        // wrap.
        picture.MinWidth = 100;
        var text = New<TextLabel>(row.Transform);
        text.FontSize = 20;
        text.Text = "Several words that are much too long for one line of this label";
        var below = Box(page.Transform, 300, 10);

        Engine.Layout.RebuildNow(page.RectTransform);

        float lines = text.PreferredFor("a", 0).Y, height = text.RectTransform.Rect.Height;
        // More than two and a half times the height of one line means at least three lines,
        // without tying the test to exact letter widths.
        Assert.True(height > lines * 2.5f, $"{height} of lines of {lines}");
        Assert.True(text.RectTransform.Rect.Width <= 200);
        Assert.Equal(height, row.RectTransform.Rect.Height);
        Assert.Equal((0, height, 300, 10), Place(below));
        Assert.Equal(height + 10, page.RectTransform.Rect.Height);

        text.Text = "Short";
        _world.Step();
        // One line is lower than the picture, so the row falls back to 40, and the box below adds
        // 10.
        Assert.Equal(50, page.RectTransform.Rect.Height);
    }

    [Theory]
    [InlineData(0, 0, Axis.Horizontal, Corner.UpperLeft, "0,0 50,0 0,30 50,30 0,60")]
    [InlineData(3, 0, Axis.Horizontal, Corner.UpperRight, "100,0 50,0 0,0 100,30 50,30")]
    [InlineData(0, 2, Axis.Vertical, Corner.UpperLeft, "0,0 0,30 50,0 50,30 100,0")]
    [InlineData(0, 0, Axis.Vertical, Corner.LowerLeft, "0,60 0,30 0,0 50,60 50,30")]
    public void GridsFillTheirCellsInOrder(int columns, int rows, Axis axis, Corner start, string places)
    {
        // A count of 0 is worked out from the size: 100 holds two cells of 40 with a gap of 10,
        // and 90 holds three of 20. A given count wins over the size, so three columns reach to
        // 140.
        var grid = New<GridLayout>(null, 100, 90);
        (grid.CellSize, grid.Spacing, grid.Columns, grid.Rows, grid.StartAxis, grid.Start) = (new(40, 20), new(10, 10), columns, rows, axis, start);
        var children = Enumerable.Range(0, 5).Select(_ => Box(grid.Transform, 1, 1)).ToArray();
        Engine.Layout.RebuildNow(grid.RectTransform);
        Assert.Equal(places, string.Join(' ', children.Select(c => $"{Place(c).Item1},{Place(c).Item2}")));
        Assert.Equal(new Vector2(40, 20), children[4].RectTransform.Rect.Size);
    }

    [Theory]
    [InlineData(540, 960, false, 0, 1080, 1920)]
    [InlineData(960, 960, true, 0, 1920, 1920)]      // wider than the reference: all of it stays visible
    [InlineData(960, 960, false, 1, 1920, 1920)]
    [InlineData(1080, 3840, false, 0, 1080, 3840)]
    public void CanvasesFitTheScreen(float width, float height, bool expand, float match, float unitsWide, float unitsHigh)
    {
        _world.ScreenSize = new(width, height);
        var canvas = new SceneObject("canvas").Add<Canvas>();
        var scaler = canvas.SceneObject.Add<CanvasScaler>();
        (scaler.Expand, scaler.Match) = (expand, match);
        var r = canvas.RectTransform;
        // Match 0 goes by the width and 1 by the height: a square screen of 960 at match 1 has 960
        // / 1920 = 0.5 pixels to a unit, so it is 1920 units wide. Expand gives the same there
        // with match 0.
        Assert.Equal(new Vector2(unitsWide, unitsHigh), r.Rect.Size);
        Assert.Equal(1 / 85f, r.LocalScale.X);
        // Screen heights count upwards, so 0, height is the upper left corner, and the local
        // origin lies in the middle of the canvas.
        Assert.True(r.ScreenToLocal(new(0, height), null, out var corner));
        Assert.Equal(new Vector2(-unitsWide / 2, unitsHigh / 2), corner);
        Assert.Equal(new Vector2(0, height), Canvas.ToScreen(canvas, r.ToWorld(new(corner, 0)), null));
    }

    [Theory]
    [InlineData(true, 1)]
    [InlineData(true, 0.5f)]
    [InlineData(false, 1)]
    public void CanvasesFillTheViewOfTheirCamera(bool orthographic, float part)
    {
        var camera = new SceneObject("camera").Add<Camera>();
        (camera.Orthographic, camera.Size, camera.Viewport) = (orthographic, 960 / 85f, new(0, 0, part, 1));
        (camera.Transform.Position, camera.Transform.Angles) = (new(5, 6, 7), new(0, 30, 0));
        var canvas = new SceneObject("canvas", typeof(Canvas), typeof(CanvasScaler)).Get<Canvas>()!;
        canvas.Get<CanvasScaler>()!.Match = 1;
        (canvas.Mode, canvas.Camera, canvas.PlaneDistance) = (CanvasMode.Camera, camera, 20);

        var r = canvas.RectTransform;
        // Going by the height keeps 1920 units, while a camera that has half the width of the
        // screen leaves half of the 1080.
        Assert.Equal(new Vector2(1080 * part, 1920), r.Rect.Size);
        // The orthographic view is 2 * 960 / 85 high and holds 1920 units, hence 1 / 85 for each.
        // In perspective the scale depends on the distance as well.
        if (orthographic)
            Assert.Equal(1 / 85f, r.LocalScale.X, 5);
        var corners = new Vector3[4];
        r.WorldCorners(corners);
        var (low, high) = (camera.WorldToScreen(corners[0]), camera.WorldToScreen(corners[2]));
        // The canvas must follow the moved and turned camera: its corners land on those of the
        // viewport, at the plane distance of 20 as depth.
        Assert.True(Vector3.Distance(new(0, 0, 20), low) < 0.01f && Vector3.Distance(new(540 * part, 960, 20), high) < 0.01f, $"{low} to {high}");
        Assert.True(r.ScreenToLocal(new(0, 960), camera, out var corner));
        Assert.True(Vector2.Distance(corner, new(-540 * part, 960)) < 0.01f, $"{corner}");
    }

    [Fact]
    public void EveryStoredSettingOfAComponentIsCopied()
    {
        var faults = new List<string>();
        foreach (var type in typeof(Canvas).Assembly.GetTypes().Where(t => t.IsSubclassOf(typeof(Behaviour)) && !t.IsAbstract && t.IsPublic))
        {
            var from = new SceneObject(type.Name);
            // Switched off before the component is added, so that it does not become active on a
            // bare object.
            from.SetActive(false);
            var source = from.Add(type);
            foreach (var p in type.GetProperties().Where(p => p.SetMethod is { IsPublic: true } && !p.IsDefined(typeof(StateAttribute), true)))
            {
                // Each value is moved away from what it was, as a copy with mere defaults would
                // otherwise pass. Enums, references and whatever is null at the start yield null
                // and are passed over.
                object? value = p.GetValue(source) switch
                {
                    bool b => !b,
                    int i => i + 3,
                    float f => f + 0.25f,
                    string => "x",
                    Vector2 v => v + Vector2.One,
                    Color c => c with { R = 0.5f },
                    Edges => new Edges(3),
                    _ => null,
                };
                if (value is null)
                    continue;
                p.SetValue(source, value);
                // A setter may limit or change what it gets, so the clone is compared with what
                // the source really holds.
                value = p.GetValue(source);
                if (!Equals(value, p.GetValue(EngineObject.Clone(source))))
                    faults.Add($"{type.Name}.{p.Name}");
            }
        }
        Assert.Empty(faults);
    }
}
