using Engine;

namespace KalnClient.Tests;

/// <summary>What a player reads on a page of the menus. What comes of its buttons is told by <see cref="TapDiary"/>.</summary>
internal static class PageDiary
{
    private const int PageOrder = 21;

    public static Diary Lines { get; } = new("client", "ui", "PageDiary.txt");

    /// <summary>What lies below a popup has lines of its own, and the row of tabs is the same everywhere.</summary>
    public static (string Screen, List<(string Text, bool IsTip)> Entries) Look()
    {
        var parts = Diary.Look().Where(it => it.Part.GetInParents<PoolableFlyout>() == null)
            .Select(it => (it.Entry, Screen: it.Part.GetInParents<Screen>(), Order: it.Part.GetInParents<Canvas>()!.Root.SortingOrder)).ToList();
        var top = parts.Where(it => it.Screen is not (null or KalnTabs or ResourcesBar)).OrderByDescending(it => it.Order).FirstOrDefault();
        return (top.Screen?.GetType().Name ?? "", [.. parts.Where(it => it.Screen switch
        {
            ResourcesBar => top.Order <= PageOrder || it.Order > PageOrder, KalnTabs => top.Screen is KalnHome, null => true, _ => it.Screen == top.Screen,
        }).Select(it => (it.Entry, it.Screen == null))]);
    }
}
