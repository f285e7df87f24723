using System.Globalization;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Changes the game's own clock. The change stays when the game is closed.</summary>
public sealed class DebugTimePanel : DebugPanel
{
    private static readonly (string Text, TimeSpan By)[] _steps =
        [("-1 day", TimeSpan.FromDays(-1)), ("+1 hour", TimeSpan.FromHours(1)), ("+8 hours", TimeSpan.FromHours(8)), ("+1 day", TimeSpan.FromDays(1)), ("+1 week", TimeSpan.FromDays(7))];

    private string _date = "";

    public override string Name => "Time";
    public override int Order => 0;

    public override IEnumerable<DebugElement> Elements =>
    [
        new DebugText(() => $"{(IsReal ? "Real time" : Describe())}\n{Write(TimeManager.CurrentClientTimeUtc())}"), .. Controls,
        new DebugToggle("Show the time on all pages", () => DebugTimeTravelControls.ShouldBeShown(Menus.Settings), isOn => DebugWidget.Get<DebugTimeTravelControls>(Menus).Show(isOn)),
    ];

    internal IEnumerable<DebugElement> Controls =>
    [
        .. _steps.Select(step => new DebugButton(step.Text, () => Do(() => Local.Travel(step.By)))),
        Clock.GetFrozenInTimeAt() == null ? new DebugButton("Freeze", () => Do(Clock.FreezeTime)) : new DebugButton("Unfreeze", () => Do(Clock.UnfreezeTime)),
        new DebugButton("Real time", () => Do(Clock.ClearTimeTravel)),
        new DebugInput("A date, such as 2027-03-01 12:00", () => _date, text => _date = text),
        new DebugText(() => _date == "" ? "Go..." : Typed is { } date ? string.Create(CultureInfo.InvariantCulture, $"Go to\n{date:ddd MMM dd, yy}\n{date:hh:mm:ss tt}") : "Can't parse date"),
        new DebugButton("Go there", () =>
        {
            if (Typed is { } date) Do(() => Local.TravelTo(date));
        }),
    ];

    private IDebugProgression Clock => Menus.Player.DebugProgression;
    private bool IsReal => Clock.GetFrozenInTimeAt() == null && Clock.GetTimeTravelInSeconds() is null or 0;
    private DateTime? Typed => DateTime.TryParse(_date, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal, out var date) ? date : null;

    internal string Describe() =>
        Clock.GetFrozenInTimeAt() is { } at ? $"Frozen in time: ({Write(at)})"
        : Clock.GetTimeTravelInSeconds() is { } seconds and not 0 ? $"{Describe(TimeSpan.FromSeconds(seconds))}  ({Write(TimeManager.CurrentClientTimeUtc())})"
        : "Open Time Travel";

    /// <returns>A time such as "-1m 30s", without the parts that are 0.</returns>
    internal static string Describe(TimeSpan offset)
    {
        var size = offset.Duration();
        var parts = ((int, string)[])[(size.Days, "d"), (size.Hours, "h"), (size.Minutes, "m"), (size.Seconds, "s")];
        return (offset < TimeSpan.Zero ? "-" : "") + string.Join(" ", parts.Where(it => it.Item1 != 0).Select(it => it.Item1 + it.Item2));
    }

    private static string Write(DateTime time) => string.Create(CultureInfo.InvariantCulture, $"{time:D} {time:T}");

    private void Do(Action change)
    {
        change();
        Local.Notice();
        Menus.Refresh();
    }
}
