namespace Engine;

public enum LogKind
{
    Error = 0,
    Assert = 1,
    Warning = 2,
    Log = 3,
    Exception = 4,
}

public static class Log
{
    public static void Write(LogKind kind, string text, string stack = "") => throw Missing.Member();
}
