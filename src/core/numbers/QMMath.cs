namespace KalnCore;

public static class QMMath
{
    /// <returns>The smallest value; int.MaxValue when there are no values.</returns>
    public static int Min(params ReadOnlySpan<int> values)
    {
        var least = int.MaxValue;
        foreach (var value in values) least = Math.Min(least, value);
        return least;
    }
}
