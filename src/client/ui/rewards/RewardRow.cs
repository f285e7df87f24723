using Engine;

namespace KalnClient;

/// <summary>Rewards side by side: smaller ones rather than a second row, which would push aside what stands above or below. Only in an upright window they would become too small to be read.</summary>
internal static class RewardRow
{
    private const int MostInRow = 8;
    private const float LeastReadable = 120, Readable = 136;

    /// <param name="place">As wide as <paramref name="inner"/>.</param>
    /// <param name="widest">For few of them, and in several rows.</param>
    /// <param name="isLow">Something else needs the room of a second row.</param>
    public static WidgetList<RewardWidget> Begin(IWidgetOwner owner, ColumnLayout place, int count, float widest, float inner, bool isLow = false)
    {
        var width = count is 0 or > MostInRow ? widest : Share(count);
        if (width < LeastReadable && !isLow && !PageLayout.IsWide) width = MathF.Min(Readable, Share((count + 1) / 2));
        place.LeastWidth = width;
        return new(owner, place, width, width + 6);

        float Share(int inRow) => MathF.Min(widest, MathF.Floor((inner + place.Spacing) / inRow - place.Spacing));
    }
}
