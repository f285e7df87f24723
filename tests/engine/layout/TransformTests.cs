/*
 * Checks how transforms and rectangles place themselves, against a world of 540 x 960 that is made
 * before each test and disposed after it. The rectangle tests build small trees with the Rect
 * helper, change anchors, pivots, sizes or parents, and read back corners, offsets and positions.
 * Counter shows which components are told of a change, and Near compares vectors within a
 * tolerance, because rotations bring rounding errors.
 */
namespace Engine.Tests.Layout;

public sealed class TransformTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    private static RectTransform Rect(Transform? parent, float width, float height)
    {
        var r = new SceneObject("r", typeof(RectTransform)).Get<RectTransform>()!;
        r.SetParent(parent, false);
        r.SizeDelta = new(width, height);
        return r;
    }

    // The parent is 200 x 100 around the origin.
    [Theory]
    [InlineData(0.5f, 0.5f, 0.5f, 0.5f, 0.5f, 0.5f, 1, 10, 0, 20, 40, 0, -20, 20, 20)]       // centred
    [InlineData(0, 0, 0, 0, 0, 0, 1, 10, 5, 20, 40, -90, -45, -70, -5)]                      // lower left corner
    [InlineData(1, 1, 1, 1, 1, 1, 2, 0, 0, 20, 40, 60, -30, 100, 50)]                        // scaled about its pivot
    [InlineData(0, 0, 1, 1, 0.5f, 0.5f, 1, 0, 0, -20, -10, -90, -45, 90, 45)]                // stretched, with margins
    [InlineData(0, 1, 1, 1, 0.5f, 1, 1, 0, -10, 0, 30, -100, 10, 100, 40)]                   // a bar below the upper edge
    public void CornersFollowAnchorsPivotAndScale(
        float minX, float minY, float maxX, float maxY, float pivotX, float pivotY, float scale, float x, float y, float width, float height,
        float left, float low, float right, float top)
    {
        // For the last row the anchors span the upper edge from x -100 to 100 at y 50. A width of
        // 0 adds nothing to those 200 units, the pivot puts the top at 50 - 10 = 40, and the
        // height of 30 puts the lower edge at 10.
        var r = Rect(Rect(null, 200, 100), 1, 1);
        (r.AnchoredPosition, r.SizeDelta, r.LocalScale) = (new(x, y), new(width, height), new(scale));
        (r.AnchorMin, r.AnchorMax, r.Pivot) = (new(minX, minY), new(maxX, maxY), new(pivotX, pivotY));

        var corners = new Vector3[4];
        r.WorldCorners(corners);

        // Corners come in the order lower left, upper left, upper right, lower right.
        Assert.Equal([new(left, low, 0), new(left, top, 0), new(right, top, 0), new(right, low, 0)], corners);
        Assert.Equal((new Vector2(x, y), new Vector2(width, height)), (r.AnchoredPosition, r.SizeDelta));

        var (offsetMin, offsetMax) = (r.OffsetMin, r.OffsetMax);
        // Moving the lower offset by -1 and the upper by +1 pushes both edges outwards, so each
        // axis of the size must grow by 2 while the other offset stays put.
        r.OffsetMin = offsetMin - Vector2.One;
        r.OffsetMax = offsetMax + Vector2.One;
        Assert.Equal((offsetMin - Vector2.One, offsetMax + Vector2.One), (r.OffsetMin, r.OffsetMax));
        Assert.Equal(new Vector2(width + 2, height + 2), r.SizeDelta);
    }

    private sealed class Counter : Behaviour
    {
        public int Changes;
        protected override void OnRectChanged() => Changes++;
    }

    [Fact]
    public void ChildrenHearAtOnceWhenTheirSizeChanges()
    {
        var parent = Rect(null, 200, 100);
        var stretched = Rect(parent, 0, 0);
        (stretched.AnchorMin, stretched.AnchorMax) = (Vector2.Zero, Vector2.One);
        var fixedSize = Rect(parent, 10, 10);
        var (a, b) = (stretched.SceneObject.Add<Counter>(), fixedSize.SceneObject.Add<Counter>());
        parent.SetSize(Axis.Horizontal, 300);
        // Moving the parent's pivot shifts its rectangle but leaves the children's sizes alone, so
        // neither counter may rise here.
        parent.Pivot = Vector2.Zero;
        Assert.Equal((1, 0), (a.Changes, b.Changes));
        Assert.Equal(new Vector2(300, 100), stretched.Rect.Size);
        // With its pivot in the corner the parent covers 0 to 300 by 0 to 100, and the child
        // anchored to its centre lands at (150, 50).
        Assert.Equal(new Vector3(150, 50, 0), fixedSize.Position);
    }

    /// <summary>Or a picture is drawn beside its place as soon as it turns about its middle.</summary>
    [Fact]
    public void WhoeverHasAnotherPivotHearsThatItsCornersAreElsewhere()
    {
        var plate = Rect(null, 76, 66);
        var heard = plate.SceneObject.Add<Counter>();
        plate.Pivot = Vector2.One;
        Assert.Equal(1, heard.Changes);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void NewParentsKeepTheWorldPlaceOrTheLocalOne(bool rects)
    {
        Transform Make() => rects ? Rect(null, 100, 100) : new SceneObject("t").Transform;
        var (a, b, child) = (Make(), Make(), Make());
        (a.Position, a.LocalAngles, a.LocalScale) = (new(10, 20, 30), new(0, 90, 0), new(2));
        (b.Position, b.LocalAngles, b.LocalScale) = (new(-5, 0, 1), new(30, 0, 45), new(0.5f));
        child.SetParent(a, false);
        (child.LocalPosition, child.LocalAngles) = (new(1, 2, 3), new(10, 20, 0));
        var (position, rotation, scale) = (child.Position, child.Rotation, child.WorldScale);
        // The local (1, 2, 3) doubles to (2, 4, 6), and a quarter turn about Y carries z to x and
        // x to -z, which gives (6, 4, -2) from the parent.
        Near(new(10 + 6, 20 + 4, 30 - 2), position);

        child.SetParent(b);
        Near(position, child.Position);
        Near(scale, child.WorldScale);
        // A quaternion and its negative are the same rotation, so the sign of the dot product is
        // dropped.
        Assert.Equal(1, MathF.Abs(Quaternion.Dot(rotation, child.Rotation)), 4);

        var local = child.LocalPosition;
        child.SetParent(a, false);
        Near(local, child.LocalPosition);
        // The child already hangs below this transform, so accepting it as parent would close a
        // loop; the call must leave the parent null.
        a.SetParent(child);
        Assert.Null(a.Parent);
    }

    [Fact]
    public void TurnsFollowLeftHandedAxes()
    {
        var t = new SceneObject("t").Transform;
        t.Angles = new(0, 90, 0);
        Near(Vector3.UnitX, t.Forward);
        t.Angles = new(90, 0, 0);
        Near(-Vector3.UnitY, t.Forward);
        // At pitches of 90 and 270 yaw and roll turn about the same line, so many angle triples
        // describe one rotation; reading back must choose the one with roll 0.
        foreach (var angles in (Vector3[])[new(10, 200, 300), new(330, 45, 0), new(90, 30, 0), new(270, 30, 0), new(0, 359, 1)])
        {
            t.Angles = angles;
            Near(angles, t.Angles, 0.05f);
        }
        t.Position = new(1, 1, 1);
        // The target is straight above, parallel to the usual up direction, and the forward axis
        // must still come out right.
        t.LookAt(new(1, 5, 1));
        Near(Vector3.UnitY, t.Forward);
        Near(Vector3.UnitZ, Vector3.Transform(Vector3.UnitX, Turn.By(0, 90, 0) * Turn.By(0, 180, 0)));
    }

    private static void Near(Vector3 expected, Vector3 actual, float by = 1e-3f) =>
        Assert.True(Vector3.Distance(expected, actual) < by, $"expected {expected}, was {actual}");
}
