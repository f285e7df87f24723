using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

/// <summary>What is different on a page for whoever comes back to it, has nothing left, has plenty of everything, or looks again the next day.</summary>
internal sealed class LaterDiary(World world, MenuPage gallery, MenuSystems menus, string state)
{
    private const int Plenty = 50_000, MostGone = 12, MostNew = 24;

    private readonly Dictionary<string, List<string>> _lines = [];
    private readonly Screen? _page = PageDiary.FindTop();

    public static Diary Lines { get; } = new("client", "ui", "LaterDiary.txt") { LeavesOrderToPages = true };

    /// <summary>Of all that was pressed, something may have led away.</summary>
    private bool IsThere => PageDiary.FindTop() == _page;

    /// <returns>What is wrong with the lines of this state.</returns>
    public string? Tell()
    {
        if (_page is PageScreen page && IsThere) ComeBack(page);
        Change("poor", () => Own(0));
        Change("rich", () => Own(Plenty));
        Change("next day", () => gallery.Player.TravelTo(TimeManager.CurrentClientTimeUtc().AddDays(1)));
        return Lines.FindFaults(state, _lines);

        void Change(string name, Action change)
        {
            if (!IsThere) return;
            Compare(name, () =>
            {
                change();
                gallery.Player.Services.Settle();
                menus.Refresh();
                for (var i = 0; i < 4; i++) world.Step(0.12f);
            });
        }
    }

    /// <summary>What is shown once must not move again, and lists begin where they began at first, however far they were pulled.</summary>
    private void ComeBack(PageScreen page)
    {
        List<string> moves = [];
        Compare("back", () =>
        {
            var comeBack = page.GetWayBack();
            // Where players always come back to, they find their place again.
            if (page is not (KalnGameModes or KalnHeroCollectionScreen or KalnShop))
                foreach (var list in page.GetInChildren<ScrollRect>().Where(it => it.Vertical && it.Content != null)) list.ScrollToBottom();
            page.Hide();
            Film film = new();
            comeBack();
            moves = film.Watch(world, 0.9f).Tell(page);
        });
        Add("back", moves.Where(it => !Film.IsEntrance(it)).Take(MostNew));
    }

    private void Own(int amount)
    {
        foreach (var type in Enum.GetValues<ResourceType>()) menus.Player.resourceProgression.SetResourceLocally(type, amount);
    }

    private void Compare(string name, Action change)
    {
        var (screen, before) = Look();
        change();
        var (after, now) = Look();
        if (after != screen) Add(name, [$"to {after}"]);
        Add(name, Diary.Except(now, before).Take(MostNew));
        if (after == screen) Add(name, Diary.Except(before, now).Take(MostGone).Select(it => $"no {it}"));
    }

    private void Add(string name, IEnumerable<string> entries)
    {
        List<string> all = [.. entries];
        if (all.Count == 0) return;
        if (_lines.TryGetValue(name, out var line)) line.AddRange(all);
        else _lines.Add(name, all);
    }

    /// <summary>Without the bars around it, which are the same everywhere.</summary>
    private static (string Screen, List<string> Entries) Look()
    {
        var top = PageDiary.FindTop();
        return (top?.GetType().Name ?? "", [.. Diary.Look().Where(it => PageDiary.ScreenOf(it.Part) == top && it.Part.GetInParents<PoolableFlyout>() == null).Select(it => it.Entry), .. PageDiary.LookAtColours()]);
    }
}
