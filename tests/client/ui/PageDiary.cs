using Engine;

namespace KalnClient.Tests;

/// <summary>What a player reads on a page of the menus, and what comes of pressing some of its buttons.</summary>
internal static class PageDiary
{
    private const int PageOrder = 21, MostPresses = 5, MostGone = 6, MostOfPopup = 24;

    /// <summary>What lies behind a popup closes it, and nobody presses on in a game that is left or begins anew.</summary>
    private static readonly string[] _unpressed = ["", "Scrim", "Back", "Close", "GameIsOpen_TryAgain", "QuitGamePopup_QuitButton"];

    public static Diary Lines { get; } = new("client", "ui", "PageDiary.txt");

    /// <summary>Of the page that is on the screen in <see cref="Diary.Language"/>.</summary>
    public static List<string> Visit(string name, World world, MenuPage page)
    {
        var (screen, entries) = Look();
        Dictionary<string, string> pressed = [];
        while (pressed.Count < MostPresses && FindNext(name, screen, pressed) is { } next)
        {
            var (before, said) = (Look().Entries, Flyouts());
            EventRouter.TapAt(next.At);
            page.Player.Services.Settle();
            world.Wait(0.4f);
            var after = Look();
            var words = Flyouts().Except(said).Select(it => $"\"{it}\"");
            var gone = Diary.Except(before, after.Entries);
            // A page that shows something else now is told by what it shows.
            if (gone.Count > MostGone) gone.Clear();
            pressed.Add(Diary.End(next.Name), string.Join(", ", after.Screen != screen ? words.Append(Open(after)) : [.. words, .. Diary.Except(after.Entries, before), .. gone.Select(it => $"no {it}")]));
            if (after.Screen == screen) continue;
            ((BackButtonManager)page.MadeUp.Menus.BackButtonManager).HandleOnBackButtonDown();
            world.Wait(0.4f);
        }
        return [.. entries, .. pressed.Select(it => $"=> {it.Key}: {it.Value}")];
    }

    /// <summary>What cannot be done comes first, what leads on last. The others differ from state to state, so that each has its turn somewhere.</summary>
    private static Touchable? FindNext(string name, string screen, Dictionary<string, string> pressed)
    {
        if (Look().Screen != screen) return null;
        var left = Reach.Controls().FindAll(it => !_unpressed.Contains(Diary.End(it.Name)) && !it.Name.Contains("/UI/Tabs_", StringComparison.Ordinal) && !pressed.ContainsKey(Diary.End(it.Name)));
        if (left.Count == 0) return null;
        return left.OrderBy(it => it.IsProposed != (pressed.Count == MostPresses - 1)).ThenBy(it => !it.IsRefused).ThenBy(it => (name + Diary.End(it.Name)).Aggregate(7u, (sum, letter) => sum * 31 + letter)).First();
    }

    /// <summary>What a small popup asks or tells belongs to the button, and pages have lines of their own. Another language is none that tells keys.</summary>
    private static string Open((string Screen, List<string> Entries) it) =>
        it.Entries.Count > MostOfPopup || Terms.Language != Diary.Language.Language ? $"to {it.Screen}" : $"to {it.Screen}: {string.Join(", ", it.Entries)}";

    private static List<string> Flyouts() => [.. SceneObject.FindAll<PoolableFlyout>().Where(it => it.ActiveAndEnabled).Select(it => it.Text.Label.Text).Distinct()];

    /// <summary>What lies below a popup has lines of its own, and the row of tabs is the same everywhere.</summary>
    private static (string Screen, List<string> Entries) Look()
    {
        var parts = Diary.Look().Where(it => it.Part.GetInParents<PoolableFlyout>() == null)
            .Select(it => (it.Entry, Screen: it.Part.GetInParents<Screen>(), Order: it.Part.GetInParents<Canvas>()!.Root.SortingOrder)).ToList();
        var top = parts.Where(it => it.Screen is not (null or KalnTabs or ResourcesBar)).OrderByDescending(it => it.Order).FirstOrDefault();
        return (top.Screen?.GetType().Name ?? "", [.. parts.Where(it => it.Screen switch
        {
            ResourcesBar => top.Order <= PageOrder || it.Order > PageOrder, KalnTabs => top.Screen is KalnHome, null => true, _ => it.Screen == top.Screen,
        }).Select(it => it.Entry)]);
    }
}
