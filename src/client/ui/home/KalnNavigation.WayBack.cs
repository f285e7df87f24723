using Engine;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>Leads back to the page where a battle was begun, for battles that have no result to show on another page: friendly matches, or battles that were left before their beginning.</summary>
    public Action? WayFromBattle { get; set; }
}

// The back button leads to the page from which the player came
public sealed partial class KalnNavigation
{
    /// <summary>The greatest number of remembered pages. Longer ways back are not needed, and this also limits walks in circles.</summary>
    private const int MostStops = 12;

    /// <summary>The pages that the player has left, the latest one at the end.</summary>
    private readonly List<Stop> _stops = [];
    private bool _isGoingBack;

    /// <summary>Leads back from a page. From the first page of heroes and battles it leads to the home screen; the shop is also opened by whoever lacks something, and leads back there.</summary>
    public void GoBackFrom(PageScreen page) => LeadBack(() =>
    {
        if (IsFirstOfTab(page) && page is not KalnShop) ForgetWay();
        while (_stops.Count > 0)
        {
            var stop = _stops[^1];
            _stops.RemoveAt(_stops.Count - 1);
            // The remembered page may lead to this one again, when its event is over.
            if (!stop.IsAt(page) && stop.Open()) return;
        }
        ToPageAbove(page);
    });

    /// <summary>Runs a page's own way back, so that the page that is left is not remembered.</summary>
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

    /// <summary>Forgets the remembered pages, because the player has chosen a tab.</summary>
    public void ForgetWay() => _stops.Clear();

    /// <summary>Remembers a place that is no open page, to which the back button should lead.</summary>
    public void ComeFrom(Action open) => AddStop(new(null, null, () =>
    {
        open();
        return true;
    }));

    /// <summary>Gets a way back from a battle to the open page. Pages are destroyed when a battle begins, so that a new one is opened.</summary>
    public Action GetWayFromBattle()
    {
        var screen = _currentScreen;
        var page = GetIfVisible(screen);
        // A page without a screen type can't be opened directly, so that it is reached through the page that it belongs to.
        var comeBack = page != null ? page.GetWayBack() : () => LiveEventFace.IsOpen(screen, menus.Player) && ShowScreenAndHideOthers(screen);
        List<int> views = [.. page?.GetInChildren<UI_Tabs>(inactive: true).Select(tabs => tabs.CurrentTab) ?? []];
        return () =>
        {
            if (!comeBack()) menus.viewCommandExecutor.ToHome(false);
            else foreach (var (tabs, view) in GetIfVisible(screen)?.GetInChildren<UI_Tabs>(inactive: true).Zip(views) ?? []) tabs.SetActiveTab(view);
        };
    }

    /// <summary>A page that can only be reached through another one is treated as that one.</summary>
    internal void HandleOnPageOpened(PageScreen page)
    {
        if (ScreenOf(page.GetType()) != null) return;
        if (_isGoingBack && page.BelongsTo is { } screen) _currentScreen = screen;
        else page.BelongsTo = _currentScreen;
    }

    /// <param name="left">The page that is hidden for another one.</param>
    /// <param name="popup">The popup through which the player left the page; null for none.</param>
    internal void HandleOnPageLeft(PageScreen left, PageScreen opened, KalnBasePopup? popup)
    {
        if (_isGoingBack) opened.SelectAgain?.Invoke();
        else left.SelectAgain = KeyFocus.RememberPlace(left);
        // From the home screen there is no way back.
        if (opened is KalnHome) ForgetWay();
        else if (!_isGoingBack)
        {
            var (comeBack, choose, reopen) = (left.GetWayBack(), RememberViews(left), popup?.Reopen);
            AddStop(new(reopen == null ? left.GetType() : null, left.Subject, () =>
            {
                if (!comeBack()) return false;
                choose();
                // The popup belonged to a scene that may be gone, so that it is opened again.
                if (popup != null) reopen?.Invoke();
                return true;
            }));
        }
    }

    /// <summary>Remembers the tabs and scroll positions of a page, to restore them when the player comes back. Otherwise pages open at their first tab and at the top.</summary>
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

    /// <summary>Leads to the page above, when no earlier page is remembered.</summary>
    private void ToPageAbove(PageScreen page)
    {
        var tab = IsFirstOfTab(page) ? KalnTabType.Home : TabOf(page.GetType());
        if (tab == KalnTabType.HeroCollection) menus.viewCommandExecutor.ToHeroCollectionTab(true);
        else if (tab == KalnTabType.Battle) menus.viewCommandExecutor.ToBattleTab(true);
        else if (tab == KalnTabType.Shop) menus.viewCommandExecutor.ToStoreTab(true);
        else menus.viewCommandExecutor.ToHome(true);
    }

    private static bool IsFirstOfTab(PageScreen page) => ScreenOf(page.GetType()) is ScreenType.BattleGameModes or ScreenType.HeroCollection or ScreenType.Shop;

    /// <param name="Page">The kind of page, as a battle replaces the page itself; null when more than the page has to be restored.</param>
    /// <param name="Open">Opens the page, and returns false when that is not possible any more.</param>
    private sealed record Stop(Type? Page, object? Subject, Func<bool> Open)
    {
        public bool IsAt(PageScreen page) => Page == page.GetType() && Equals(Subject, page.Subject);
    }
}
