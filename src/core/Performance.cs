namespace KalnCore;

/// <summary>Memory in use, in whole mebibytes; 0 where the platform tells nothing.</summary>
public static class Performance
{
    public static int GetManagedHeapUsedMb() => ToMb(GC.GetTotalMemory(forceFullCollection: false));
    public static int GetManagedHeapReservedMb() => ToMb(GC.GetGCMemoryInfo().TotalCommittedBytes);
    public static int GetManagedHeapSizeMb() => ToMb(GC.GetGCMemoryInfo().HeapSizeBytes);

    /// <summary>There is no engine memory outside the process to count.</summary>
    public static int GetTotalAllocatedMb() => ToMb(Environment.WorkingSet);

    /// <summary>The drawing library does not tell.</summary>
    public static int GetAllocatedMemoryForGraphicsDriverMb() => 0;
    public static int GetProcessMb() => ToMb(Environment.WorkingSet);

    internal static int ToMb(long bytes) => (int)(bytes / 1_048_576);
}
