namespace KalnCore;

public static class QMMath
{
    /// <returns>Without values int.MaxValue, which as a limit limits nothing.</returns>
    public static int Min(params ReadOnlySpan<int> values)
    {
        var least = int.MaxValue;
        foreach (var value in values) least = Math.Min(least, value);
        return least;
    }
}
