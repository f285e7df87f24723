/*
 * Scrolls a content of 300 in a view of 100 by finger, wheel, velocity and property, and checks
 * where it comes to rest and what it tells. The view lies in the middle of a 200 by 200 world,
 * from 50 to 150, and the content hangs from its top. At is therefore 0 at the beginning and 200
 * at the end of the list, while NormalizedPosition.Y runs the other way, from 1 to 0. Touch and
 * Devices queue input, and each _world.Step handles it, moves the content and tells Changed, which
 * fills _heard.
 */
namespace Engine.Tests.Controls;

public sealed class ScrollTests : IDisposable
{
    private readonly World _world = new(new(200, 200));
    private readonly ScrollRect _scroll;
    private readonly List<float> _heard = [];

    public ScrollTests()
    {
        var canvas = new SceneObject("canvas", typeof(Canvas), typeof(Raycaster));
        _scroll = Add(canvas.Transform, 100);
        _scroll.Horizontal = false;
        _scroll.Content = (RectTransform)new SceneObject("content", typeof(RectTransform)).Transform;
        // Anchors and pivot below tie the content to the top edge of the view at its full width,
        // which is why a width of 0 is enough and a growing y shows what lies further down.
        _scroll.Content.SetParent(_scroll.Transform, false);
        (_scroll.Content.AnchorMin, _scroll.Content.AnchorMax, _scroll.Content.Pivot) = (new(0, 1), new(1, 1), new(0.5f, 1));
        (_scroll.Content.AnchoredPosition, _scroll.Content.SizeDelta) = (default, new(0, 300));
        // The first frame passes before anyone listens, so _heard begins empty.
        _world.Step();
        _scroll.Changed.Add(p => _heard.Add(p.Y));
    }

    public void Dispose() => _world.Dispose();

    /// <summary>
    /// Makes a square view in the middle of its parent, for the page as well as for the rows put
    /// inside it. The caller gives it its content.
    /// </summary>
    private static ScrollRect Add(Transform parent, float size)
    {
        var o = new SceneObject("scroll", typeof(HitArea), typeof(ScrollRect));
        o.Transform.SetParent(parent, false);
        o.Get<RectTransform>()!.SizeDelta = new(size);
        return o.Get<ScrollRect>()!;
    }

    /// <summary>
    /// The finger keeps to x 100; a test that moves it sideways sends its own.
    /// </summary>
    private void Touch(TouchPhase phase, float y)
    {
        Devices.Simulate(new Finger(0, new(100, y), phase));
        _world.Step();
    }

    /// <summary>
    /// Rounded to two places, so that float noise does not spoil the comparisons.
    /// </summary>
    private float At => MathF.Round(_scroll.Content.AnchoredPosition.Y, 2);

    [Fact]
    public void PositionsRunFromTheBottomToTheTop()
    {
        Assert.Equal(1, _scroll.NormalizedPosition.Y);
        _scroll.NormalizedPosition = new(0, 0);
        Assert.Equal(200, At);
        // A quarter from the bottom is three quarters from the top: 0.75 * 200 = 150.
        _scroll.NormalizedPosition = new(0, 0.25f);
        Assert.Equal((150, 0.25f), (At, _scroll.NormalizedPosition.Y));
        // Setting a position moves the content at once but tells nothing before a step. Two
        // settings then make one message with the last value, and a step without movement makes
        // none.
        Assert.Empty(_heard);
        _world.Step();
        _world.Step();
        Assert.Equal([0.25f], _heard);
        // What fits stays where it is.
        _scroll.Content.SizeDelta = new(0, 60);
        _scroll.Content.AnchoredPosition = default;
        _scroll.NormalizedPosition = new(0, 0);
        Assert.Equal(0, At);
    }

    [Theory]
    [InlineData(true), InlineData(false)]
    public void TheWheelLeadsOnwardsInListsAndRows(bool isRow)
    {
        (_scroll.Horizontal, _scroll.Vertical) = (isRow, !isRow);
        if (isRow)
        {
            (_scroll.Content.AnchorMin, _scroll.Content.AnchorMax, _scroll.Content.Pivot) = (default, new(0, 1), new(0, 0.5f));
            (_scroll.Content.AnchoredPosition, _scroll.Content.SizeDelta) = (default, new(300, 0));
        }
        _world.Step();
        // The same turn must lead onwards both ways: a list goes up, so y grows, and a row goes
        // left, so x falls. Calling OnScroll directly leaves pointer and router out of it.
        _scroll.OnScroll(new() { Scroll = new(0, -1) });
        var at = _scroll.Content.AnchoredPosition;
        Assert.True(isRow ? at.X < 0 : at.Y > 0);
    }

    [Fact]
    public void APageFollowsADragThatItsRowDoesNotScroll()
    {
        var row = Add(_scroll.Content, 80);
        row.Vertical = false;
        row.Content = (RectTransform)new SceneObject("row", typeof(RectTransform)).Transform;
        row.Content.SetParent(row.Transform, false);
        row.Content.SizeDelta = new(300, 80);
        // The content reaches from 150 down to -150 on the screen, so 100 above its middle puts
        // the row at 60 to 140, under the whole drag.
        row.Transform.Get<RectTransform>()!.AnchoredPosition = new(0, 100);
        _world.Step();
        float before = row.Content.AnchoredPosition.X;
        Touch(TouchPhase.Began, 80);
        for (int y = 90; y <= 120; y += 10)
            Touch(TouchPhase.Moved, y);
        Touch(TouchPhase.Ended, 120);
        // The row has the finger first but does not scroll upwards, so the page takes over most of
        // the 40 the finger travels.
        Assert.True(At > 20);
        Assert.Equal(before, row.Content.AnchoredPosition.X);
    }

    [Theory]
    [InlineData(ScrollEdge.Elastic)]
    [InlineData(ScrollEdge.Clamped)]
    [InlineData(ScrollEdge.Free)]
    public void AFlickGoesOnAndEndsWhereTheEdgeSays(ScrollEdge edge)
    {
        _scroll.Edge = edge;
        Touch(TouchPhase.Began, 60);
        for (int y = 80; y <= 140; y += 20)
            Touch(TouchPhase.Moved, y);
        // The finger travels 80, but the first 20 just turn the touch into a drag; the content
        // follows from 80 to 140.
        Assert.Equal(60, At);
        Touch(TouchPhase.Ended, 140);
        Assert.InRange(_scroll.Velocity.Y, 300, 1200);
        // No finger is down any more, so this movement comes from the velocity alone.
        _world.Step();
        Assert.True(At > 60);
        // Each frame that moved it told so once.
        Assert.Equal(_heard.Distinct().Count(), _heard.Count);
        // Fast enough to run well past the end at 200. After 300 frames all must be at rest, which
        // the silent extra step and the velocity of 0 confirm.
        _scroll.Velocity = new(0, 3000);
        float farthest = 0;
        for (int i = 0; i < 300; i++)
        {
            _world.Step();
            farthest = MathF.Max(farthest, At);
        }
        int told = _heard.Count;
        _world.Step();
        Assert.Equal(told, _heard.Count);
        Assert.Equal(0, _scroll.Velocity.Y);
        if (edge == ScrollEdge.Free)
            Assert.True(At > 1000);
        else
            Assert.Equal((200, edge == ScrollEdge.Elastic), (At, farthest > 201));
    }

    [Fact]
    public void AFingerStopsAListThatRuns()
    {
        _scroll.Velocity = new(0, 600);
        _world.Step();
        // The touch alone stops the run, without any movement of the finger. At is read after it
        // and must hold for another frame.
        Touch(TouchPhase.Began, 100);
        float at = At;
        _world.Step();
        Assert.Equal((true, at), (at > 0, At));
    }

    /// <summary>Menus lie over battles that stand still, and over fast ones.</summary>
    [Theory, InlineData(0), InlineData(2)]
    public void ListsRunAsFastHoweverFastTheGameIs(float speed)
    {
        // The first run, at normal speed, is the measure for the second. Each begins at 0 with the
        // same velocity, and the check for more than 10 makes sure that two lists standing still
        // do not pass as equal.
        float[] ends = [.. ((float[])[1, speed]).Select(it =>
        {
            Clock.Scale = it;
            (_scroll.Content.AnchoredPosition, _scroll.Velocity) = (default, new(0, 300));
            for (int i = 0; i < 10; i++)
                _world.Step();
            return At;
        })];
        Assert.Equal((true, ends[0]), (ends[0] > 10, ends[1]));
    }

    [Fact]
    public void AListMovesOnlyAlongItsWay()
    {
        // The finger goes 30 to the side and 50 up; with Horizontal off, x must stay at exactly 0.
        foreach (var (phase, x, y) in new[] { (TouchPhase.Began, 100, 60), (TouchPhase.Moved, 110, 90), (TouchPhase.Moved, 130, 110) })
        {
            Devices.Simulate(new Finger(0, new(x, y), phase));
            _world.Step();
        }
        Assert.Equal((0f, true), (_scroll.Content.AnchoredPosition.X, At > 0));
    }

    [Fact]
    public void PullingBeyondAnEndMovesLessAndLess()
    {
        // The list is at its top and the finger pulls down, so At turns negative. The first move
        // starts the drag, and the next two are 50 each: the second adds something, but no more
        // than the first did.
        Touch(TouchPhase.Began, 145);
        Touch(TouchPhase.Moved, 130);
        Touch(TouchPhase.Moved, 80);
        float first = -At;
        Touch(TouchPhase.Moved, 30);
        Assert.InRange(first, 10, 40);
        Assert.InRange(-At - first, 1, first);
        Touch(TouchPhase.Ended, 30);
        // Once let go, it has 60 frames to spring back to its top.
        for (int i = 0; i < 60; i++)
            _world.Step();
        Assert.Equal(0, At);
    }

    [Fact]
    public void TheWheelTurnsThePageAroundARow()
    {
        var row = Add(_scroll.Content, 50);
        (row.Vertical, row.Content) = (false, (RectTransform)new SceneObject("row", typeof(RectTransform)).Transform);
        row.Content.SetParent(row.Transform, false);
        // Puts the row right under the pointer at (100, 100), so the wheel meets the row before
        // the page.
        row.Transform.Position = _scroll.Transform.Position;
        Devices.MovePointer(new(100, 100));
        Devices.Turn(new(0, -1));
        _world.Step();
        // One notch moves the page by 120. The second would lead to 240 and is held at the end,
        // 200.
        Assert.Equal(120, At);
        Devices.Turn(new(0, -1));
        _world.Step();
        Assert.Equal(200, At);
    }
}
