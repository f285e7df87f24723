namespace KalnCore;

/// <summary>Memory in use, in whole mebibytes; 0 where the amount is unknown.</summary>
public static class Performance
{
    public static int GetManagedHeapUsedMb() => ToMb(GC.GetTotalMemory(forceFullCollection: false));
    public static int GetManagedHeapReservedMb() => ToMb(GC.GetGCMemoryInfo().TotalCommittedBytes);
    public static int GetManagedHeapSizeMb() => ToMb(GC.GetGCMemoryInfo().HeapSizeBytes);

    /// <summary>The memory of the process, because no engine uses memory outside it.</summary>
    public static int GetTotalAllocatedMb() => ToMb(Environment.WorkingSet);

    /// <summary>Always 0, because the drawing library does not report this memory.</summary>
    public static int GetAllocatedMemoryForGraphicsDriverMb() => 0;
    public static int GetProcessMb() => ToMb(Environment.WorkingSet);

    internal static int ToMb(long bytes) => (int)(bytes / 1_048_576);
}
