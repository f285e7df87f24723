namespace Engine.Tests.Controls;

public sealed class ScrollTests : IDisposable
{
    readonly World world = new(new(200, 200));
    readonly ScrollRect scroll;
    readonly List<float> heard = [];

    public ScrollTests()
    {
        var canvas = new SceneObject("canvas", typeof(Canvas), typeof(Raycaster));
        scroll = Add(canvas.Transform, 100);
        scroll.Horizontal = false;
        scroll.Content = (RectTransform)new SceneObject("content", typeof(RectTransform)).Transform;
        scroll.Content.SetParent(scroll.Transform, false);
        (scroll.Content.AnchorMin, scroll.Content.AnchorMax, scroll.Content.Pivot) = (new(0, 1), new(1, 1), new(0.5f, 1));
        (scroll.Content.AnchoredPosition, scroll.Content.SizeDelta) = (default, new(0, 300));
        world.Step();
        scroll.Changed.Add(p => heard.Add(p.Y));
    }

    public void Dispose() => world.Dispose();

    static ScrollRect Add(Transform parent, float size)
    {
        var o = new SceneObject("scroll", typeof(HitArea), typeof(ScrollRect));
        o.Transform.SetParent(parent, false);
        o.Get<RectTransform>()!.SizeDelta = new(size);
        return o.Get<ScrollRect>()!;
    }

    void Touch(TouchPhase phase, float y)
    {
        Devices.Simulate(new Finger(0, new(100, y), phase));
        world.Step();
    }

    float At => MathF.Round(scroll.Content.AnchoredPosition.Y, 2);

    [Fact]
    public void PositionsRunFromTheBottomToTheTop()
    {
        Assert.Equal(1, scroll.NormalizedPosition.Y);
        scroll.NormalizedPosition = new(0, 0);
        Assert.Equal(200, At);
        scroll.NormalizedPosition = new(0, 0.25f);
        Assert.Equal((150, 0.25f), (At, scroll.NormalizedPosition.Y));
        Assert.Empty(heard);
        world.Step();
        world.Step();
        Assert.Equal([0.25f], heard);
        // What fits stays where it is.
        scroll.Content.SizeDelta = new(0, 60);
        scroll.Content.AnchoredPosition = default;
        scroll.NormalizedPosition = new(0, 0);
        Assert.Equal(0, At);
    }

    [Theory]
    [InlineData(true), InlineData(false)]
    public void TheWheelLeadsOnwardsInListsAndRows(bool isRow)
    {
        (scroll.Horizontal, scroll.Vertical) = (isRow, !isRow);
        if (isRow)
        {
            (scroll.Content.AnchorMin, scroll.Content.AnchorMax, scroll.Content.Pivot) = (default, new(0, 1), new(0, 0.5f));
            (scroll.Content.AnchoredPosition, scroll.Content.SizeDelta) = (default, new(300, 0));
        }
        world.Step();
        scroll.OnScroll(new() { Scroll = new(0, -1) });
        var at = scroll.Content.AnchoredPosition;
        Assert.True(isRow ? at.X < 0 : at.Y > 0);
    }

    [Fact]
    public void APageFollowsADragThatItsRowDoesNotScroll()
    {
        var row = Add(scroll.Content, 80);
        row.Vertical = false;
        row.Content = (RectTransform)new SceneObject("row", typeof(RectTransform)).Transform;
        row.Content.SetParent(row.Transform, false);
        row.Content.SizeDelta = new(300, 80);
        row.Transform.Get<RectTransform>()!.AnchoredPosition = new(0, 100);
        world.Step();
        float before = row.Content.AnchoredPosition.X;
        Touch(TouchPhase.Began, 80);
        for (int y = 90; y <= 120; y += 10)
            Touch(TouchPhase.Moved, y);
        Touch(TouchPhase.Ended, 120);
        Assert.True(At > 20);
        Assert.Equal(before, row.Content.AnchoredPosition.X);
    }

    [Theory]
    [InlineData(ScrollEdge.Elastic)]
    [InlineData(ScrollEdge.Clamped)]
    [InlineData(ScrollEdge.Free)]
    public void AFlickGoesOnAndEndsWhereTheEdgeSays(ScrollEdge edge)
    {
        scroll.Edge = edge;
        Touch(TouchPhase.Began, 60);
        for (int y = 80; y <= 140; y += 20)
            Touch(TouchPhase.Moved, y);
        Assert.Equal(60, At);
        Touch(TouchPhase.Ended, 140);
        Assert.InRange(scroll.Velocity.Y, 300, 1200);
        world.Step();
        Assert.True(At > 60);
        // Each frame that moved it told so once.
        Assert.Equal(heard.Distinct().Count(), heard.Count);
        scroll.Velocity = new(0, 3000);
        float farthest = 0;
        for (int i = 0; i < 300; i++)
        {
            world.Step();
            farthest = MathF.Max(farthest, At);
        }
        int told = heard.Count;
        world.Step();
        Assert.Equal(told, heard.Count);
        Assert.Equal(0, scroll.Velocity.Y);
        if (edge == ScrollEdge.Free)
            Assert.True(At > 1000);
        else
            Assert.Equal((200, edge == ScrollEdge.Elastic), (At, farthest > 201));
    }

    [Fact]
    public void PullingBeyondAnEndMovesLessAndLess()
    {
        Touch(TouchPhase.Began, 145);
        Touch(TouchPhase.Moved, 130);
        Touch(TouchPhase.Moved, 80);
        float first = -At;
        Touch(TouchPhase.Moved, 30);
        Assert.InRange(first, 10, 40);
        Assert.InRange(-At - first, 1, first);
        Touch(TouchPhase.Ended, 30);
        for (int i = 0; i < 60; i++)
            world.Step();
        Assert.Equal(0, At);
    }

    [Fact]
    public void TheWheelTurnsThePageAroundARow()
    {
        var row = Add(scroll.Content, 50);
        (row.Vertical, row.Content) = (false, (RectTransform)new SceneObject("row", typeof(RectTransform)).Transform);
        row.Content.SetParent(row.Transform, false);
        row.Transform.Position = scroll.Transform.Position;
        Devices.MovePointer(new(100, 100));
        Devices.Turn(new(0, -1));
        world.Step();
        Assert.Equal(120, At);
        Devices.Turn(new(0, -1));
        world.Step();
        Assert.Equal(200, At);
    }
}
