namespace Engine;

public static class EventRouter
{
    public static SceneObject? Selected { get => throw Missing.Member(); set => throw Missing.Member(); }

    /// <summary>Pixels that a press moves before it becomes a drag.</summary>
    public static float DragThreshold { get => throw Missing.Member(); set => throw Missing.Member(); }

    /// <summary>Every graphic under the point, front first.</summary>
    public static List<Graphic> RaycastAll(Vector2 screen) => throw Missing.Member();

    /// <summary>Calls all enabled handlers on the target; false when it has none.</summary>
    public static bool Send<T>(SceneObject target, Action<T> call) where T : class => throw Missing.Member();

    /// <summary>The same on the nearest object, upwards, that has a handler; returns that object.</summary>
    public static SceneObject? SendUp<T>(SceneObject from, Action<T> call) where T : class => throw Missing.Member();

    /// <summary>Presses and releases in one call.</summary>
    public static void TapAt(Vector2 screen) => throw Missing.Member();
}
