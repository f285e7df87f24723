namespace KalnClient;

/// <summary>Changes the look of the loading screens from a given time on.</summary>
/// <param name="LoadingScreenId">The ID of a theme in <see cref="Art.SeasonLook"/>, or <see cref="Primary"/>.</param>
/// <param name="TimestampToShowLoadingScreen">The server's time in milliseconds since 1970.</param>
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

    /// <summary>Returns the last entry in the list whose time has come.</summary>
    public static string Find(IReadOnlyList<LoadingScreenSwitch> switches, DateTime serverTimeUtc)
    {
        var now = new DateTimeOffset(serverTimeUtc, TimeSpan.Zero).ToUnixTimeMilliseconds();
        return switches.LastOrDefault(it => it.TimestampToShowLoadingScreen < now)?.LoadingScreenId ?? Primary;
    }
}
