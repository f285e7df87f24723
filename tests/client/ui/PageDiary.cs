using System.Text.RegularExpressions;
using Engine;

namespace KalnClient.Tests;

/// <summary>What a player reads on a page of the menus. What comes of its buttons is told by <see cref="TapDiary"/>.</summary>
internal static partial class PageDiary
{
    private const int PageOrder = 21, MostOfHint = 4;

    public static Diary Lines { get; } = new("client", "ui", "PageDiary.txt");

    /// <summary>How each page opens, and what moves there by itself.</summary>
    public static Diary Films { get; } = new("client", "ui", "PageFilm.txt");

    /// <summary>Pictures and colours there, with how many there are of each.</summary>
    public static Diary Colours { get; } = new("client", "ui", "PageColours.txt");

    /// <param name="IsTip">The pointer is told it.</param>
    /// <param name="IsBar">It stands in the bar above all pages.</param>
    public readonly record struct Entry(string Text, bool IsTip, bool IsBar);

    /// <param name="IsPage">It covers all that was there; others lie over it.</param>
    public sealed record View(string Screen, bool IsPage, List<Entry> Entries);

    /// <summary>What lies below a popup has lines of its own, and the row of tabs is the same everywhere.</summary>
    /// <param name="isGuest">See <see cref="IsBrought"/>.</param>
    public static View Look(bool isGuest = false)
    {
        var parts = FindParts(isGuest);
        var top = FindTop(parts);
        return new(top.Screen?.GetType().Name ?? "", (top.Screen as ITemporarilyHideable)?.GetOverlayType() == OverlayType.Opaque, [.. parts.Where(it => it.Screen switch
        {
            ResourcesBar => top.Order <= PageOrder || it.Order > PageOrder, KalnTabs => top.Screen is KalnHome, null => true, _ => it.Screen == top.Screen,
        }).Select(it => new Entry(it.Entry, it.Screen == null, it.Screen is ResourcesBar))]);
    }

    /// <summary>All that can be read there, also by whoever rests the pointer somewhere.</summary>
    /// <param name="isGuest">See <see cref="IsBrought"/>.</param>
    public static List<string> Read(bool isGuest)
    {
        var entries = Look(isGuest).Entries.ConvertAll(it => it.Text);
        return isGuest ? entries : [.. entries, .. Ask(FindTop(), entries)];
    }

    /// <param name="isGuest">See <see cref="IsBrought"/>.</param>
    public static IEnumerable<string> LookAtColours(bool isGuest = false)
    {
        var top = FindTop();
        return Diary.LookAtColours().Where(it => ScreenOf(it.Part) == top && (!isGuest || IsBrought(it.Part)) && it.Part.GetInParents<PoolableFlyout>() == null).GroupBy(it => it.Entry).OrderBy(it => it.Key, StringComparer.Ordinal)
            .Select(it => it.Count() is var count and > 1 ? $"{it.Key} ({count} times)" : it.Key);
    }

    /// <summary>What a resting pointer is told there, if the page does not say it already.</summary>
    public static List<string> Ask(Screen? screen, List<string> known)
    {
        List<string> hints = [];
        HashSet<Type> cards = [];
        foreach (var it in screen?.GetInChildren<Explanation>() ?? [])
        {
            if (!it.Enabled || !it.IsSeen() || it.Tooltips() is not TooltipManager tooltips) continue;
            var widget = it.GetInParents<PoolableWidget>()?.GetType();
            // Who may fight is told by many faces, which take long to make.
            if (widget != null && cards.Contains(widget) || it.GetInChildren<Image>().Any(image => image.Sprite?.Name == "people")) continue;
            it.ShowAtRest();
            var lines = Tag().Replace(tooltips.GetCurrentTooltip()?.Lines ?? "", "").Split(['\r', '\n'], StringSplitOptions.RemoveEmptyEntries).Take(MostOfHint).Except(known).ToList();
            // A card tells about its unit what the others tell about theirs.
            if (widget != null && lines.Exists(line => line.StartsWith("BattlePreviewPopup_EnemyTooltip_Power", StringComparison.Ordinal))) cards.Add(widget);
            if (lines.Count > 0) hints.Add(string.Join(", ", lines));
            tooltips.HideCurrentTooltips(invokeOnTooltipsClosedOnceCallbacks: true);
        }
        return hints.Count == 0 ? [] : ["(at rest)", .. hints.Distinct()];
    }

    /// <summary>What lies over all others now.</summary>
    public static Screen? FindTop() => FindTop(FindParts()).Screen;

    /// <summary>The views of a page belong to it.</summary>
    internal static Screen? ScreenOf(Component part) => part.GetInParents<PageScreen>() ?? part.GetInParents<Screen>();

    private static (string Entry, Screen? Screen, int Order) FindTop(List<(string Entry, Screen? Screen, int Order)> parts) =>
        parts.Where(it => it.Screen is not (null or KalnTabs or ResourcesBar)).OrderByDescending(it => it.Order).FirstOrDefault();

    /// <summary>What a page of the gallery has brought when it shows something at home: events, and notices that lie over it. The rest is told by home's own states.</summary>
    private static bool IsBrought(Component part) => ScreenOf(part) == null || part.GetInParents<HomeScreenEventContainer>() != null;

    private static List<(string Entry, Screen? Screen, int Order)> FindParts(bool isGuest = false) =>
        [.. Diary.Look().Where(it => it.Part.GetInParents<PoolableFlyout>() == null && (!isGuest || IsBrought(it.Part))).Select(it => (it.Entry, ScreenOf(it.Part), it.Part.GetInParents<Canvas>()!.Root.SortingOrder))];

    [GeneratedRegex("<[^>]*>")] private static partial Regex Tag();
}
