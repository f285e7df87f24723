namespace KalnCore;

/// <summary>Memory in use, in whole mebibytes; 0 where the platform tells nothing.</summary>
public static class Performance
{
    public static int GetProcessMb() => ToMb(Environment.WorkingSet);

    internal static int ToMb(long bytes) => (int)(bytes / 1_048_576);
}
