namespace Engine;

/// <summary>Starts when created, unless put into a chain or flow. A dead target ends it without the done callback.</summary>
public class Tween
{
    internal Tween() { }

    public static Tween To<T>(EngineObject target, Func<T> get, Action<T> set, T end, float seconds, Ease ease = Ease.Linear, bool relative = false)
        where T : struct => throw Missing.Member();
    public static Tween Along(Transform t, SplinePath path, float seconds, bool faceAhead = false) => throw Missing.Member();
    public static Tween Pause(float seconds) => throw Missing.Member();
    public static Tween Chain(params IEnumerable<Tween> steps) => throw Missing.Member();
    public static Tween Flow(params IEnumerable<(float Start, Tween Tween)> parts) => throw Missing.Member();

    public Ease Ease { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Curve? Curve { get => throw Missing.Member(); set => throw Missing.Member(); }
    public int Loops { get => throw Missing.Member(); set => throw Missing.Member(); }
    public bool PingPong { get => throw Missing.Member(); set => throw Missing.Member(); }
    public bool Running => throw Missing.Member();
    public float Elapsed => throw Missing.Member();
    public float Duration => throw Missing.Member();
    public Wait End => throw Missing.Member();

    /// <summary>Another clock: the seconds that passed since the last frame.</summary>
    public Func<float>? Delta { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Tween OnUpdate(Action<Tween> f) => throw Missing.Member();
    public Tween OnDone(Action f) => throw Missing.Member();

    public bool Paused { get => throw Missing.Member(); set => throw Missing.Member(); }
    public void Restart() => throw Missing.Member();

    /// <summary>End value and done callback now; <see cref="Destroy"/> does neither.</summary>
    public void Finish() => throw Missing.Member();
    public void Destroy() => throw Missing.Member();

    /// <summary>Called in each frame in which any tween runs.</summary>
    public static Action? WhileRunning { get => throw Missing.Member(); set => throw Missing.Member(); }
    public static void DestroyAll() => throw Missing.Member();
}
