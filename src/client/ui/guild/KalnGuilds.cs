/*
 * Decides what the player sees in the place of the guild: the locked notice, the loading view, the
 * own guild or the search. Fill makes this decision from the guild's progression and the flag
 * _showFindMyGuild, which the search's buttons change before they refresh. Show subscribes to the
 * events that lead to further refreshes; HideInternal and OnDestroyed unsubscribe. OpenAt has to
 * be called before Show, which uses the place once and forgets it. Guild and search are built into
 * the same Head and Body, so Fill shows at most one of them.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<KalnGuilds> guilds => field ??= navigation.CreateMenu<KalnGuilds>();

    /// <summary>Kept here because pages are destroyed with each battle.</summary>
    internal GuildNews GuildNews { get; } = new();
}

/// <summary>Remembers which messages about the guild the player has seen since the game was started.</summary>
internal sealed class GuildNews
{
    public bool GiftReceivedPopupShown, GotKickedPopupShown;
}

/// <summary>The page of the player's guild, or the search for one.</summary>
[Route(ScreenType.Guilds)]
public sealed class KalnGuilds : PageScreen, IGuildStateChangedListener, IOpensAt<GuildPlace>
{
    private const float LoadingSize = 500;

    private InGuildScreen _inGuild = null!;
    private FindGuildScreen _findGuild = null!;
    private SceneObject _locked = null!;
    private TextLabel _lockedText = null!;
    private LoadingViewManager _loading = null!;
    private GuildPlace? _opening;
    /// <summary>
    /// _isOpening is true only while base.Show runs, so that Fill can tell an opening from a
    /// refresh.
    /// </summary>
    private bool _isOpening, _showFindMyGuild;

    protected override string? Title => null;
    protected internal override IReadOnlyList<ResourceBarContentType> Resources => PageLayout.IsWide
        ? [ResourceBarContentType.Gold, ResourceBarContentType.GuildCredits, ResourceBarContentType.Stamina, ResourceBarContentType.Gems]
        : [ResourceBarContentType.GuildCredits, ResourceBarContentType.Stamina, ResourceBarContentType.Gems];

    private IGuildProgression Guild => Menus.Player.guildProgression;

    public void OpenAt(GuildPlace place) => _opening = place;

    public override void Show()
    {
        Guild.LoadInitialGuildState();
        Guild.AddGuildStateChangeListener(this);
        // Removing first leaves a single subscription when Show runs again without a hide in
        // between; the same goes for the join requests below.
        GlobalEvents.onGameStateSynced -= HandleOnGameStateSynced;
        GlobalEvents.onGameStateSynced += HandleOnGameStateSynced;
        Guild.OnGuildJoinRequestsUpdated -= Menus.Refresh;
        Guild.OnGuildJoinRequestsUpdated += Menus.Refresh;
        (_isOpening, _showFindMyGuild) = (true, false);
        // Comes before base.Show, because the filling reads the chosen tab. Scrolling to an offer
        // has to wait until after it, when the shop is open.
        if (_opening is { } place) _inGuild.SelectTab(place.Tab);
        base.Show();
        _isOpening = false;
        if (_opening is { Tab: GuildScreenTabType.Shop } offer) _inGuild.FocusOnOfferOrDisplayLocation(offer.ProductId, offer.DisplayLocation);
        _opening = null;
        ShowGiftsReceived();
    }

    public void HandleOnGuildStateChanged(bool gotKickedOut)
    {
        // Fill notices a kick through Guild.WasKicked, so the refresh covers that case, too.
        if (IsHidden()) return;
        Menus.Refresh();
        // On the first visit the guild may still be loading, so that the gifts are shown now.
        ShowGiftsReceived();
    }

    /// <summary>The server's state may contain a guild that the device did not know.</summary>
    private void HandleOnGameStateSynced()
    {
        Guild.LoadInitialGuildState();
        // Refreshes only if a load is under way, to bring up the loading view.
        if (Guild.IsLoadingInitialGuildState()) Menus.Refresh();
    }

    /// <summary>Members can look at other guilds, too.</summary>
    public void HandleOnFindGuildClicked() => ShowFindGuild(true);

    public override void HandleOnBackButtonPressed()
    {
        // Without a guild Fill has cleared the flag, so that the button leaves the page at once.
        if (_showFindMyGuild) ShowFindGuild(false);
        else base.HandleOnBackButtonPressed();
    }

    /// <inheritdoc cref="GuildChatScreen.ShowNewest"/>
    public void ShowNewestMessage() => _inGuild.ShowNewestMessage();

    /// <summary>Whether keys write into the chat.</summary>
    public bool IsChatInputFieldFocused() => _inGuild.IsChatInputFieldFocused();

    protected override void Build()
    {
        _inGuild = InGuildScreen.Create(Menus, GuiId, Head, Body, HandleOnFindGuildClicked);
        _findGuild = FindGuildScreen.Create(Menus, this, Head, Body, () => ShowFindGuild(false));
        var locked = Stack(Body, 24);
        locked.ChildAlignment = Align.MiddleCenter;
        locked.ExpandWidth = false;
        locked.SceneObject.Add<LayoutElement>().FlexibleHeight = 1;
        var picture = Shape.New<RectTransform>("Picture", "", locked).Size(420, 420);
        Light("own/45", picture, Align.MiddleCenter, 0, 0, 900, 900);
        Thing("shield", "rare", picture, Align.MiddleCenter, 0, 0, 420);
        _lockedText = Text("", "title.center", locked);
        Text(KalnLocalization.Guilds.GuildsInfoTooltip, "body.center", locked).In("muted+20");
        _locked = locked.SceneObject;
        _loading = LoadingViewManager.Create(Body, LoadingSize);
        _loading.Init(GuiId, WidgetPool, null);
    }

    protected override void Fill()
    {
        var unlocker = Menus.Player.FeatureUnlocker;
        var (isUnlocked, isInGuild, isLoading) = (unlocker.HasUnlockedGuilds(), Guild.IsInGuild(), Guild.IsLoadingInitialGuildState());
        var (isJoining, isLeaving, isCreating) = (Guild.IsJoiningGuild(), Guild.IsLeavingGuild(), Guild.IsCreatingGuild());
        var isBusy = isJoining || isLeaving || isCreating;
        // Such a player gets the search anyway. If the flag stayed set, joining a guild would
        // leave the player in the search instead of showing the guild.
        if (!isInGuild) _showFindMyGuild = false;
        // A guild has accepted the player's request, so that the form for a guild of one's own is closed.
        else Menus.guildCreate.Try(form =>
        {
            if (!form.IsHidden()) form.Close();
        });
        // A member sees the guild or, with the flag set, the search; a player without a guild sees
        // the search. Both values are false while the guilds are locked, while the player joins,
        // leaves or creates one, and while a member's guild loads; the head is then hidden as
        // well. The search does not wait for that loading.
        var showsGuild = isUnlocked && isInGuild && !isLoading && !isBusy && !_showFindMyGuild;
        var showsSearch = isUnlocked && !isBusy && (!isInGuild || _showFindMyGuild);

        _locked.SetActive(!isUnlocked);
        if (!unlocker.CanDownloadDLC()) _lockedText.Say("UI/Guilds_AfterFirstCampaign", ("POWER_LEVEL", unlocker.PowerLevelNeededToUnlockGuilds));
        else KalnLocalization.Guilds.LockedText(_lockedText.GetOrAddComponent<Localize>(), unlocker.PowerLevelNeededToUnlockGuilds);
        if (isUnlocked && isBusy)
            _loading.SetLoadingState(
                true, isJoining ? KalnLocalization.Guilds.GuildDetailsPopup.JoiningLoadingTerm : isLeaving ? KalnLocalization.Guilds.GuildDetailsPopup.LeavingLoadingTerm
                    : KalnLocalization.Guilds.CreatePopup.CreatingLoadingTerm, immediately: true);
        else _loading.SetLoadingState(isUnlocked && isInGuild && isLoading && !_showFindMyGuild);
        Head.SceneObject.SetActive(showsGuild || showsSearch);

        if (showsGuild || showsSearch) Guild.SetHasOpenedGuildTab();
        if (showsGuild) _inGuild.Show(!_isOpening);
        else _inGuild.ResetScreen();
        _findGuild.SetVisible(showsSearch);
        if (showsSearch) _findGuild.Show(isInGuild, forceLoad: _isOpening);

        // Being in a guild again, or on the way into one, readies the popup for the next kick.
        if (isInGuild || isJoining || isCreating) Menus.GuildNews.GotKickedPopupShown = false;
        if (!Guild.WasKicked() || Menus.GuildNews.GotKickedPopupShown) return;
        // Fill runs with each refresh, so the flag is set before the popup is shown, and one kick
        // is reported once.
        Menus.GuildNews.GotKickedPopupShown = true;
        ViewCommandExecutor.ShowGotKickedOutPopup();
    }

    protected override void HideInternal()
    {
        GlobalEvents.onGameStateSynced -= HandleOnGameStateSynced;
        Guild.RemoveGuildStateChangeListener(this);
        Guild.OnGuildJoinRequestsUpdated -= Menus.Refresh;
        _inGuild.Deactivate();
        base.HideInternal();
    }

    protected override void OnDestroyed()
    {
        // Repeats the unsubscribing for a page that is destroyed without being hidden, since the
        // static event would go on calling it. Removing a handler that is already gone does
        // nothing.
        GlobalEvents.onGameStateSynced -= HandleOnGameStateSynced;
        // Guild is read through Menus.Player, so it can only be reached while both exist.
        if (!Globals.ApplicationQuit && Menus?.Player != null)
        {
            Guild.RemoveGuildStateChangeListener(this);
            Guild.OnGuildJoinRequestsUpdated -= Menus.Refresh;
        }
        base.OnDestroyed();
    }

    private void ShowFindGuild(bool isShown)
    {
        _showFindMyGuild = isShown;
        Refresh();
    }

    /// <summary>Shows the gifts of members since the game was last started.</summary>
    private void ShowGiftsReceived()
    {
        // Without a guild state the flag stays unset, so that HandleOnGuildStateChanged can try
        // again when the state has arrived.
        if (Menus.GuildNews.GiftReceivedPopupShown || !Guild.HasGuildState()) return;
        // Set even if no gifts are found below, so that they are looked up once for each start of
        // the game.
        Menus.GuildNews.GiftReceivedPopupShown = true;
        if (Guild.GetNewGuildDonationsToMe() is { Donors.Count: > 0 } gifts) ViewCommandExecutor.ShowGuildGiftsReceivedPopup(gifts.Donors, gifts.Upgrade, gifts.Amount);
    }
}
