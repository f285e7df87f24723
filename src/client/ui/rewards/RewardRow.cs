using Engine;

namespace KalnClient;

/// <summary>Rewards side by side: smaller ones rather than a second row, which would push aside what stands above or below.</summary>
internal static class RewardRow
{
    private const int MostInRow = 8;

    /// <param name="place">As wide as <paramref name="inner"/>.</param>
    /// <param name="widest">For few of them, and in several rows.</param>
    public static WidgetList<RewardWidget> Begin(IWidgetOwner owner, ColumnLayout place, int count, float widest, float inner)
    {
        var width = count is 0 or > MostInRow ? widest : MathF.Min(widest, MathF.Floor((inner + place.Spacing) / count - place.Spacing));
        place.LeastWidth = width;
        return new(owner, place, width, width + 6);
    }
}
