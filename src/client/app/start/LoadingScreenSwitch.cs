namespace KalnClient;

/// <summary>From a day on the loading screens look different.</summary>
/// <param name="LoadingScreenId">A theme of <see cref="Art.SeasonLook"/>, or <see cref="Primary"/>.</param>
/// <param name="TimestampToShowLoadingScreen">In milliseconds since 1970, by the server's clock.</param>
public sealed record LoadingScreenSwitch(string LoadingScreenId, long TimestampToShowLoadingScreen)
{
    public const string Primary = "hall";
    private const int FirstYear = 2026, Years = 20;

    private static readonly (string Id, int Month, int Day)[] _ofYear =
        [(Primary, 1, 11), ("letters", 2, 10), (Primary, 2, 16), ("blossom", 4, 1), (Primary, 4, 21), ("halloween23", 10, 24), (Primary, 11, 3), ("winter", 12, 1)];

    public static IReadOnlyList<LoadingScreenSwitch> All { get; } =
    [
        .. from year in Enumerable.Range(FirstYear, Years) from it in _ofYear
           select new LoadingScreenSwitch(it.Id, new DateTimeOffset(year, it.Month, it.Day, 0, 0, 0, TimeSpan.Zero).ToUnixTimeMilliseconds()),
    ];

    /// <summary>Of those whose time has passed the last one in the list counts.</summary>
    public static string Find(IReadOnlyList<LoadingScreenSwitch> switches, DateTime serverTimeUtc)
    {
        var now = new DateTimeOffset(serverTimeUtc, TimeSpan.Zero).ToUnixTimeMilliseconds();
        return switches.LastOrDefault(it => it.TimestampToShowLoadingScreen < now)?.LoadingScreenId ?? Primary;
    }
}
