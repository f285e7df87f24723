namespace Engine;

/// <summary>The scene objects, clock and frame of one thread.</summary>
public sealed class World : IDisposable
{
    public World(Vector2 screenSize) => throw Missing.Member();

    public static World Current => throw Missing.Member();

    /// <summary>One whole frame, drawing excepted.</summary>
    public void Step(float seconds = 1 / 60f) => throw Missing.Member();
    public void Quit(int code = 0) => throw Missing.Member();

    public event Action BeforeRender { add => throw Missing.Member(); remove => throw Missing.Member(); }
    public event Action FrameEnded { add => throw Missing.Member(); remove => throw Missing.Member(); }
    public event Action Quitting { add => throw Missing.Member(); remove => throw Missing.Member(); }
    public event Action LowMemory { add => throw Missing.Member(); remove => throw Missing.Member(); }

    /// <summary>Kind, text, stack trace.</summary>
    public event Action<LogKind, string, string> Logged { add => throw Missing.Member(); remove => throw Missing.Member(); }

    public void Dispose() => throw Missing.Member();
}
