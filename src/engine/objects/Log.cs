/*
 * Write hands a message to the nearest world, which may raise it at once or queue it for its own
 * thread; without a world, Print takes it.
 */
namespace Engine;

public enum LogKind
{
    Error = 0,
    Assert = 1,
    Warning = 2,
    Log = 3,
    Exception = 4,
}

/// <summary>Passes messages to <see cref="World.Logged"/>, on the world's thread. Errors without a listener go to the console.</summary>
public static class Log
{
    public static void Write(LogKind kind, string text, string stack = "")
    {
        if (World.Nearest is { } world)
            world.Log(kind, text, stack);
        else
            Print(kind, text, stack);
    }

    public static void Exception(Exception e) => Write(LogKind.Exception, $"{e.GetType().Name}: {e.Message}", Trace(e));

    internal static void Print(LogKind kind, string text, string stack)
    {
        // Plain messages and warnings are dropped here.
        if (kind is not (LogKind.Log or LogKind.Warning))
            Console.Error.WriteLine(stack.Length == 0 ? text : $"{text}\n{stack}");
    }

    /// <summary>
    /// Recurses through the inner exceptions, outermost first. An exception that was never thrown
    /// has no stack trace and adds an empty string.
    /// </summary>
    private static string Trace(Exception e) =>
        e.InnerException is { } inner ? $"{e.StackTrace}\ncaused by {inner.GetType().Name}: {inner.Message}\n{Trace(inner)}" : e.StackTrace ?? "";
}
