using Engine;
using KalnBattle.Tests;

namespace KalnClient.Tests;

public sealed class BoardTouchTests : IDisposable
{
    private static readonly Vector2 _button = new(50, 50), _board = new(400, 400);

    private readonly World _world = new(new(540, 960));
    private readonly Fake<IMouseInputReceiver> _heard = Fake<IMouseInputReceiver>.New();
    private readonly KalnInputController _input = new(-1, null!, 0);

    public BoardTouchTests()
    {
        var button = new SceneObject("Button", typeof(HitArea));
        button.Transform.SetParent(new SceneObject("Canvas", typeof(Canvas), typeof(Raycaster)).Transform, false);
        var place = button.Get<RectTransform>()!;
        (place.AnchorMin, place.AnchorMax, place.SizeDelta) = (Vector2.Zero, Vector2.Zero, new(200));
        _input.Subscribe(_heard.Object);
        _input.Activate();
    }

    public void Dispose() => _world.Dispose();

    /// <summary>While a battle is paused, or a lesson keeps the board shut, nobody tells it of touches.</summary>
    [Fact]
    public void ATouchOfWhichTheBoardSawOnlyAPartIsNoneOfIts()
    {
        Touch(TouchPhase.Began, _button);
        // The button has paused the battle; a key goes on.
        Touch(TouchPhase.Ended, _button, isSeen: false);
        Touch(TouchPhase.Began, _board);
        Touch(TouchPhase.Ended, _board);
        Assert.Equal(["HandleMouseButtonDownThisFrame", "HandleMouseButtonUpThisFrame"], _heard.Calls.Select(call => call.Operation));

        _heard.Calls.Clear();
        // A button that goes on disappears under the finger.
        Touch(TouchPhase.Began, _button, isSeen: false);
        Touch(TouchPhase.Ended, _board);
        Assert.Empty(_heard.Calls);
    }

    /// <summary>Nobody may act because somebody has pressed the wheel.</summary>
    [Theory, InlineData(5, ""), InlineData(50, "Down, HeldDown, Up")]
    public void TheMiddleButtonDragsAndNeverTaps(float far, string heard)
    {
        foreach (var (phase, at) in new[] { (TouchPhase.Began, _board), (TouchPhase.Ended, _board + new Vector2(far, 0)) }) Touch(phase, at, finger: Finger.MiddleButton);
        Assert.Equal(heard, string.Join(", ", _heard.Calls.Select(call => call.Operation.Replace("HandleMouseButton", "").Replace("ThisFrame", ""))));
    }

    private void Touch(TouchPhase phase, Vector2 at, bool isSeen = true, int finger = 0)
    {
        Devices.Simulate(new Finger(finger, at, phase));
        _world.Step(0);
        if (isSeen) _input.Handle();
    }
}
