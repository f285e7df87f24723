using Engine;

namespace KalnClient;

/// <summary>A touch with its beginning. Mouse buttons count as touches on devices without a touchscreen.</summary>
public struct QMTouch
{
    public int fingerId;

    /// <summary>In pixels of the screen.</summary>
    public Vector2 position, startPosition, lastPosition, delta;
    public TouchPhase phase;

    internal static readonly QMTouch None = new() { phase = TouchPhase.Ended };
}

/// <summary>The touches of this frame and the previous one, for screens that handle gestures themselves.</summary>
public static class QMInput
{
    private const int MaxTouches = 10, OneFingerDistance = 60;

    public static readonly QMTouch[] touches = Cleared(), oldTouchPositions = Cleared();
    public static int touchCount, oldTouchCount;

    public static void UpdateTouches()
    {
        for (var i = 0; i < touchCount; i++)
        {
            oldTouchPositions[i] = touches[i];
            ResetTouchPosition(i);
        }
        (oldTouchCount, touchCount) = (touchCount, 0);
        var fingers = Devices.Fingers;
        for (var i = 0; i < fingers.Count; i++)
        {
            // A dragged object must not continue to slide if the mouse has stopped before it was released.
            var rests = IsButton(fingers[i].Id) && fingers[i].Phase == TouchPhase.Stationary;
            AddTouch(fingers[i].Id, fingers[i].Position, rests ? TouchPhase.Moved : fingers[i].Phase);
        }
        if (touchCount == 2 && IsButton(touches[0].fingerId) && IsButton(touches[1].fingerId) && Vector2.Distance(touches[0].position, touches[1].position) < OneFingerDistance)
        {
            // If both buttons are pressed, the middle one counts as the second touch, whichever came first.
            if (touches[0].fingerId == Finger.MiddleButton) (touches[0], touches[1]) = (touches[1], touches[0]);
            touches[0].position += (touches[0].position - touches[1].position) / 2;
            touchCount = 1;
            ResetTouchPosition(1);
        }
        for (var i = 0; i < touchCount; i++) Link(ref touches[i]);
    }

    public static void AddTouch(int fingerId, Vector2 position, TouchPhase phase)
    {
        if (touchCount >= MaxTouches) return;
        touches[touchCount++] = new() { fingerId = fingerId, position = position, startPosition = position, lastPosition = position, phase = phase };
    }

    public static void ResetTouchPosition(int i) => touches[i] = QMTouch.None;

    private static bool IsButton(int fingerId) => fingerId is Finger.LeftButton or Finger.MiddleButton;

    private static void Link(ref QMTouch touch)
    {
        for (var i = 0; i < oldTouchCount; i++)
        {
            ref var old = ref oldTouchPositions[i];
            if (old.fingerId != touch.fingerId) continue;
            (touch.startPosition, touch.lastPosition, touch.delta) = (old.startPosition, old.position, touch.position - old.position);
            return;
        }
    }

    private static QMTouch[] Cleared()
    {
        var all = new QMTouch[MaxTouches];
        Array.Fill(all, QMTouch.None);
        return all;
    }
}
