namespace KalnCore;

public static class QMMath
{
    /// <returns>Where there are no values, the greatest number there is: nothing limits anything.</returns>
    public static int Min(params ReadOnlySpan<int> values)
    {
        var least = int.MaxValue;
        foreach (var value in values) least = Math.Min(least, value);
        return least;
    }
}
