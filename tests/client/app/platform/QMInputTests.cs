/*
 * Feeds simulated mouse buttons through the engine and checks the touches that QMInput makes of
 * them. Press queues one event and steps one frame, and Step refreshes QMInput after the world, so
 * each assertion sees the frame that has just run.
 */
using Engine;

namespace KalnClient.Tests;

public sealed class QMInputTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public void Dispose()
    {
        // QMInput is static and outlives this world, so two frames without events follow the last
        // release before the world goes.
        Step();
        Step();
        _world.Dispose();
    }

    /// <summary>Otherwise a board that was held still would slide on when it is let go.</summary>
    [Fact]
    public void AButtonThatRestsHasMovedByNothing()
    {
        Press(Finger.LeftButton, 100, TouchPhase.Began);
        Press(Finger.LeftButton, 140, TouchPhase.Moved);
        Assert.Equal((TouchPhase.Moved, new(0, 40)), (QMInput.touches[0].phase, QMInput.touches[0].delta));
        // No event comes in this frame: delta falls from 40 to zero, while the phase stays Moved.
        Step();
        Assert.Equal((TouchPhase.Moved, Vector2.Zero, new(0, 100)), (QMInput.touches[0].phase, QMInput.touches[0].delta, QMInput.touches[0].startPosition));
        Press(Finger.LeftButton, 140, TouchPhase.Ended);
    }

    [Theory, InlineData(Finger.LeftButton, Finger.MiddleButton), InlineData(Finger.MiddleButton, Finger.LeftButton)]
    public void BothButtonsAreOneFinger(int first, int second)
    {
        Press(first, 100, TouchPhase.Began);
        Press(second, 100, TouchPhase.Began);
        Assert.Equal((1, Finger.LeftButton), (QMInput.touchCount, QMInput.touches[0].fingerId));
        Press(first, 100, TouchPhase.Ended);
        Press(second, 100, TouchPhase.Ended);
    }

    private void Press(int finger, float height, TouchPhase phase)
    {
        Devices.Simulate(new Finger(finger, new(0, height), phase));
        Step();
    }

    private void Step()
    {
        _world.Step(1 / 30f);
        QMInput.UpdateTouches();
    }
}
