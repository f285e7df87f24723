using Engine;

namespace KalnClient;

/// <summary>A row of rewards. If there are many the tiles become smaller instead of using a second row, except in a narrow window, where they would be too small to read.</summary>
internal static class RewardRow
{
    private const int MostInRow = 8;
    private const float LeastReadable = 120, Readable = 136;

    /// <param name="place">The layout, which has the width <paramref name="inner"/>.</param>
    /// <param name="widest">The width of the tiles when there are few or several rows.</param>
    /// <param name="isLow">Whether there is no room for a second row.</param>
    public static WidgetList<RewardWidget> Begin(IWidgetOwner owner, ColumnLayout place, int count, float widest, float inner, bool isLow = false)
    {
        var width = count is 0 or > MostInRow ? widest : Share(count);
        if (width < LeastReadable && !isLow && !PageLayout.IsWide) width = MathF.Min(Readable, Share((count + 1) / 2));
        place.LeastWidth = width;
        return new(owner, place, width, width + 6);

        float Share(int inRow) => MathF.Min(widest, MathF.Floor((inner + place.Spacing) / inRow - place.Spacing));
    }
}
