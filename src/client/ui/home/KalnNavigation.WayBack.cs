using Engine;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>Back to the page where a battle was begun, for one that shows nothing new elsewhere: a friendly match, or one that was left before it began.</summary>
    public Action? WayFromBattle { get; set; }
}

// "Back" leads to where the player came from
public sealed partial class KalnNavigation
{
    /// <summary>Nobody goes back further, and who walks in circles should not have to.</summary>
    private const int MostStops = 12;

    /// <summary>What the player has left, the last one last.</summary>
    private readonly List<Stop> _stops = [];
    private bool _isGoingBack;

    /// <summary>Where the way back from a page leads. The first page of a tab leads home.</summary>
    public void GoBackFrom(PageScreen page) => LeadBack(() =>
    {
        if (IsFirstOfTab(page)) ForgetWay();
        while (_stops.Count > 0)
        {
            var stop = _stops[^1];
            _stops.RemoveAt(_stops.Count - 1);
            // A page that was closed because its event is over may have led here already.
            if (!stop.IsAt(page) && stop.Open()) return;
        }
        ToPageAbove(page);
    });

    /// <summary>For pages that know better where they lead back to: the page that is left is none to come back to.</summary>
    public void LeadBack(Action go)
    {
        (var wasGoingBack, _isGoingBack) = (_isGoingBack, true);
        try
        {
            go();
        }
        finally
        {
            _isGoingBack = wasGoingBack;
        }
    }

    /// <summary>Whoever chooses a tab begins anew.</summary>
    public void ForgetWay() => _stops.Clear();

    /// <summary>The player came from a place that was not open.</summary>
    public void ComeFrom(Action open) => AddStop(new(null, null, () =>
    {
        open();
        return true;
    }));

    /// <summary>Leads from a battle to the page that is open now. No page outlives a battle, so that a new one takes its place.</summary>
    public Action GetWayFromBattle()
    {
        var screen = _currentScreen;
        var page = GetIfVisible(screen);
        // Pages that only others lead to are gone by then: the one that they belong to takes their place.
        var comeBack = page != null ? page.GetWayBack() : () => LiveEventFace.IsOpen(screen, menus.Player) && ShowScreenAndHideOthers(screen);
        List<int> views = [.. page?.GetInChildren<UI_Tabs>(inactive: true).Select(tabs => tabs.CurrentTab) ?? []];
        return () =>
        {
            if (!comeBack()) menus.viewCommandExecutor.ToHome(false);
            else foreach (var (tabs, view) in GetIfVisible(screen)?.GetInChildren<UI_Tabs>(inactive: true).Zip(views) ?? []) tabs.SetActiveTab(view);
        };
    }

    /// <summary>What only another page leads to counts as that one, also for whoever comes back to it.</summary>
    internal void HandleOnPageOpened(PageScreen page)
    {
        if (ScreenOf(page.GetType()) != null) return;
        if (_isGoingBack && page.BelongsTo is { } screen) _currentScreen = screen;
        else page.BelongsTo = _currentScreen;
    }

    /// <param name="left">The page that makes room for another one.</param>
    /// <param name="popup">Through which the player left it, if any.</param>
    internal void HandleOnPageLeft(PageScreen left, PageScreen opened, KalnBasePopup? popup)
    {
        // Nothing lies behind the first page.
        if (opened is KalnHome) ForgetWay();
        else if (!_isGoingBack)
        {
            var (comeBack, choose, reopen) = (left.GetWayBack(), RememberViews(left), popup?.Reopen);
            AddStop(new(reopen == null ? left : null, left.Subject, () =>
            {
                if (!comeBack()) return false;
                choose();
                // It goes with its scene, the way does not.
                if (popup != null) reopen?.Invoke();
                return true;
            }));
        }
    }

    /// <summary>Pages begin with their first view, at its beginning; whoever comes back finds the one that was left, where it was left.</summary>
    private static Action RememberViews(PageScreen page)
    {
        List<Action> choose = [.. page.GetInChildren<UI_Tabs>().Select(tabs => tabs.Remember())];
        var lists = page.GetInChildren<ScrollRect>().Where(list => list.Vertical && list.Content != null).Select(list => (List: list, list.Content.AnchoredPosition)).ToList();
        return () =>
        {
            choose.ForEach(it => it());
            foreach (var (list, place) in lists)
                if (list != null && list.Content != null) list.Content.AnchoredPosition = place;
        };
    }

    private void AddStop(Stop stop)
    {
        if (_stops.Count == MostStops) _stops.RemoveAt(0);
        _stops.Add(stop);
    }

    /// <summary>For whoever came from nowhere.</summary>
    private void ToPageAbove(PageScreen page)
    {
        var tab = IsFirstOfTab(page) ? KalnTabType.Home : TabOf(page.GetType());
        if (tab == KalnTabType.HeroCollection) menus.viewCommandExecutor.ToHeroCollectionTab(true);
        else if (tab == KalnTabType.Battle) menus.viewCommandExecutor.ToBattleTab(true);
        else if (tab == KalnTabType.Shop) menus.viewCommandExecutor.ToStoreTab(true);
        else menus.viewCommandExecutor.ToHome(true);
    }

    private static bool IsFirstOfTab(PageScreen page) => ScreenOf(page.GetType()) is ScreenType.BattleGameModes or ScreenType.HeroCollection or ScreenType.Shop;

    /// <param name="Page">None if more than the page comes back.</param>
    /// <param name="Open">Tells whether it is still there.</param>
    private sealed record Stop(PageScreen? Page, object? Subject, Func<bool> Open)
    {
        public bool IsAt(PageScreen page) => Page == page && Equals(Subject, page.Subject);
    }
}
