using Engine;

namespace KalnClient.Tests;

/// <summary>What a player reads on a page of the menus. What comes of its buttons is told by <see cref="TapDiary"/>.</summary>
internal static class PageDiary
{
    private const int PageOrder = 21;

    public static Diary Lines { get; } = new("client", "ui", "PageDiary.txt");

    /// <summary>How each page opens, and what moves there by itself.</summary>
    public static Diary Films { get; } = new("client", "ui", "PageFilm.txt");

    /// <summary>What lies below a popup has lines of its own, and the row of tabs is the same everywhere.</summary>
    public static (string Screen, List<(string Text, bool IsTip)> Entries) Look()
    {
        var parts = FindParts();
        var top = FindTop(parts);
        return (top.Screen?.GetType().Name ?? "", [.. parts.Where(it => it.Screen switch
        {
            ResourcesBar => top.Order <= PageOrder || it.Order > PageOrder, KalnTabs => top.Screen is KalnHome, null => true, _ => it.Screen == top.Screen,
        }).Select(it => (it.Entry, it.Screen == null))]);
    }

    /// <summary>What lies over all others now.</summary>
    public static Screen? FindTop() => FindTop(FindParts()).Screen;

    private static (string Entry, Screen? Screen, int Order) FindTop(List<(string Entry, Screen? Screen, int Order)> parts) =>
        parts.Where(it => it.Screen is not (null or KalnTabs or ResourcesBar)).OrderByDescending(it => it.Order).FirstOrDefault();

    private static List<(string Entry, Screen? Screen, int Order)> FindParts() =>
        [.. Diary.Look().Where(it => it.Part.GetInParents<PoolableFlyout>() == null).Select(it => (it.Entry, it.Part.GetInParents<Screen>(), it.Part.GetInParents<Canvas>()!.Root.SortingOrder))];
}
