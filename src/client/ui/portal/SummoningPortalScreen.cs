/*
 * Builds the portal page, where the player picks the permanent portal or that of an event, sees
 * prices, chances and the certain hero, and opens the popup for one or ten summons. BuildStage and
 * Build create the parts once, and Fill writes the current state into them, so Fill can run many
 * times. Nearly everything depends on _current, the chosen event: a tap on a tab reaches ShowView,
 * which sets it and refreshes the page. ShowViews keeps the tabs, _events and _current in step,
 * and therefore runs before the parts of Fill that read _current. OnFrame asks for a refresh once
 * the set of open portals changes.
 */
using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<SummoningPortalScreen> summoningPortal => field ??= navigation.CreateMenu<SummoningPortalScreen>();
}

/// <summary>The portal's page, with the prices and chances of summons, and when the next hero is certain.</summary>
[Route(ScreenType.SummoningPortal)]
public sealed class SummoningPortalScreen : PageScreen, IOpensAt<ShopPlace>
{
    /// <summary>The name of this place in the shop's configuration.</summary>
    public const string DisplayLocation = "summoningPortal";

    /// <summary>
    /// The amount that CheatTokens sets, and also the one by which it recognizes that it should
    /// leave only one token.
    /// </summary>
    private const int ManyTokens = 99;
    private const float ButtonHeight = 164, BannerRoom = 24;
    private static readonly Color _ambient = new(0.40f, 0.42f, 0.78f);

    /// <summary>
    /// The events behind the tabs, in the same order: tab 0 is the permanent portal and tab i shows
    /// _events[i - 1]. ShowViews replaces this list together with the tabs, as ShowView would
    /// otherwise pick the wrong event.
    /// </summary>
    private readonly List<SummoningPortalEventConfigModel> _events = [];
    /// <summary>
    /// Limits how often OnFrame builds the list of events anew to compare it with the tabs.
    /// </summary>
    private readonly IntervalScheduler _everyMinute = new(60);

    /// <summary>The next time at which an event begins or ends.</summary>
    private DateTime _nextChange;
    /// <summary>
    /// The parts that Furnish destroys and replaces together; the hall around them stays.
    /// </summary>
    private readonly List<SceneObject> _gate = [];
    /// <summary>
    /// Only has a meaning once _gate is filled; until then its false does not say that a gate
    /// stands there.
    /// </summary>
    private bool _isGateOfEvent;
    private PageStage _stage = null!;
    private CostButton _one = null!, _ten = null!;
    private HorizontalLayout _buttons = null!;
    /// <summary>
    /// Null as long as no event has a portal, as the permanent portal alone needs no tabs.
    /// </summary>
    private UI_Tabs? _views;
    /// <summary>
    /// The view that OpenAt asked for, kept until the next Show uses it up.
    /// </summary>
    private int? _viewToShow;
    private RectTransform _viewsPlace = null!;
    private SummoningPortalEventWidget _event = null!;
    private SceneObject _cheat = null!;

    /// <summary>The chosen portal's event; null at the permanent portal.</summary>
    private SummoningPortalEventConfigModel? _current;
    private TextLabel _certain = null!, _mercy = null!;
    private RectProgressBar _misses = null!;
    private TextLabel _locked = null!;
    private SceneObject _hasMercy = null!, _waiting = null!;
    private HorizontalLayout _odds = null!;
    private SummoningPortalShopWidget _progress = null!;
    private SummoningPortalBoostBanner _booster = null!;

    protected override string Title => "UI/ShopScreen_Categories_Title_SummoningPortal";
    protected internal override bool HasBanners => false;

    /// <summary>
    /// The first resource follows _current, so whoever changes _current must also hand Resources to
    /// the resource bar again, as ShowView and ShowViews do.
    /// </summary>
    protected internal override IReadOnlyList<ResourceBarContentType> Resources =>
        [_current == null ? ResourceBarContentType.Requisitions : ResourceBarContentType.SpecialSummoningToken, ResourceBarContentType.Gems];

    private IProductProgression Products => Menus.Player.productsProgression;

    /// <summary>
    /// Only remembers the view, because the tabs may not exist yet; Show chooses it.
    /// </summary>
    public void OpenAt(ShopPlace place) => _viewToShow = place.PortalView;

    public override void Show()
    {
        base.Show();
        _progress.LookAgain();
        // Comes after base.Show, as Choose relies on _events and _views. The wish is then cleared,
        // so that a later Show without OpenAt doesn't jump back to that tab.
        if (_viewToShow is { } view) Choose(view);
        _viewToShow = null;
    }

    /// <summary>Purchases after leaving the page don't belong to the resource that the player was looking for here.</summary>
    protected override void HideInternal()
    {
        // Asked before the base call, so that only hiding a page that is still shown resets the
        // source.
        if (!IsHidden()) Products.SetWhereToFindSource(WhereToFindSource.DidNotComeFromWhereToFind);
        base.HideInternal();
    }

    protected override PageStage BuildStage()
    {
        // _stage is set before Furnish runs, which attaches the gate to it. The permanent gate is
        // built first; Fill exchanges it if an event is chosen.
        var stage = _stage = PageStage.Open(Head, Mood.Stage, _ambient);
        StageArt.Hall().Transform.SetParent(stage.Transform, false);
        Furnish(isOfEvent: false);
        stage.Sway().Look(new(0, 3.9f, -18.2f), new(0, 2.75f, 0), 22.5f, 0.78f);
        stage.Camera.Calm = true;
        return stage;
    }

    /// <summary>Builds the gate. Those of events have another light.</summary>
    private void Furnish(bool isOfEvent)
    {
        // All events share one kind of gate, so switching between two events rebuilds nothing. The
        // count is checked as well because the first call, with isOfEvent false, would otherwise
        // match the initial value of _isGateOfEvent and leave the stage without a gate.
        if (_gate.Count > 0 && _isGateOfEvent == isOfEvent) return;
        foreach (var part in _gate) Destroy(part);
        _gate.Clear();
        _isGateOfEvent = isOfEvent;
        var light = isOfEvent ? Palette.Gold : Palette.Violet;
        _gate.AddRange([
            isOfEvent ? PlaceArt.Sanctum(Color.Rgb(0x2A1420), Color.Rgb(0x6A3424), Color.Rgb(0xFFB04C), 3.2f, 5.4f) : PlaceArt.Sanctum(Color.Rgb(0x151238), Color.Rgb(0x3A2470), Color.Rgb(0x8A5CFF), 3.2f, 5.4f),
            StageArt.Podium(light), StageArt.Portal(light)]);
        foreach (var part in _gate) part.Transform.SetParent(_stage.Transform, false);
    }

    /// <summary>Shows a text above a button: for the permanent portal only above that for several summons, for events their own.</summary>
    private static void ShowBanner(CostButton button, Action<TextLabel>? say)
    {
        if (button.Transform.Find("Banner") is { } old)
        {
            // The old text is detached at once, as it would be found again if the page is filled twice in a frame.
            old.SetParent(null, false);
            Destroy(old.SceneObject);
        }
        // Stopping only here, after the old text is gone, makes a null say remove the text of the
        // portal shown before.
        if (say == null) return;
        var ribbon = Ribbon("", "violet", button, Align.UpperCenter, 0, 34, 330, 60);
        say(ribbon.GetInChildren<TextLabel>(inactive: true)[0]);
        (ribbon.SceneObject.Name, ribbon.RaycastTarget) = ("Banner", false);
        // Keeps the ribbon out of the button's own layout, so that it can sit above the button
        // without moving its words and costs. Its name, set just before, is what this method and
        // Fill search for.
        ribbon.GetOrAddComponent<LayoutElement>().Ignore = true;
    }

    protected override void Build()
    {
        var sheet = Shape.New<Image>("Sheet", "sheet", Body).Stretch(-PageLayout.Edge, -PageLayout.Edge * 2, -PageLayout.Edge, -PageLayout.Edge);
        (sheet.RaycastTarget, sheet.SceneObject.Add<LayoutElement>().Ignore) = (true, true);
        _viewsPlace = Stack(Body).RectTransform;
        // The lambda reads _stage only when a hero is highlighted, so BuildStage must have run
        // before the widget is first shown. Without a hero the stage gets an empty list.
        _event = SummoningPortalEventWidget.Create(Head, Menus, hero => _stage.Show(hero == null ? [] : [(hero, false)]));
        // Being a child of the event widget, this button disappears with it at the permanent
        // portal, whatever the settings say.
        _cheat = At(Act("Cheat tokens", "button", _event, CheatTokens), Align.UpperLeft, 4, -250, 260, 72).SceneObject;
        _waiting = Act("UI/Portal_Waiting", "button.primary", Body, HandleOnWaitingTapped).Main().Breathe().SceneObject;
        var mercy = Stack(Body, 10).Tap(HandleOnMercyTapped);
        _hasMercy = mercy.SceneObject;
        var words = Row(mercy);
        _certain = Text("", "heading", words).Grow();
        _mercy = Text("", "body", words).In("gold");
        _misses = Progress(mercy, "bar.fill");
        _booster = SummoningPortalBoostBanner.Create(Body, Menus.Refresh);
        _progress = SummoningPortalShopWidget.Create(Body, this, ClaimExtra, HandleOnExtraTapped);
        var locked = Row(Body, 12, "line.off");
        locked.ChildAlignment = Align.MiddleLeft;
        Sign("lock", "gold", locked, 44);
        _locked = Text("", "body", locked).Grow();
        var buttons = _buttons = Row(Body, 16);
        _one = CostButton.Create("UI/Portal_One", "button.info", buttons, () => Summon(isTen: false), 380, ButtonHeight).Grow().TellWhyNot(() => WhyNot(isTen: false));
        _ten = CostButton.Create("UI/Portal_Ten", "button.primary", buttons, () => Summon(isTen: true), 600, ButtonHeight).Grow().TellWhyNot(() => WhyNot(isTen: true));
        var badges = Menus.Player.ImprovementCalculator;
        // The lambdas read _current each time they are called, so one badge per button serves both
        // kinds of portal. Fill calls UpdateState to have them evaluated again after a change of
        // portal.
        ImprovementWidget.SetUp(_one, () => _current == null ? badges.GetForSummoningPortal1() : badges.GetForSpecialSummoningPortal1());
        ImprovementWidget.SetUp(_ten, () => _current == null ? badges.GetForSummoningPortal10() : badges.GetForSpecialSummoningPortal10());
        _odds = Row(Body, 10, "pill.low").Tap(HandleOnChancesTapped);
        (_odds.Padding, _odds.ChildAlignment) = (new(26, 20, 14, 14), Align.MiddleLeft);
    }

    protected override void Fill()
    {
        _booster.Show(PlayerBoostHelper.GetBannerBoostData(Menus.Player.NewPlayerBoostProgression), Menus.Player.TimeSource);
        // Has to come before the gate, the event and the buttons are filled, as it sets _current
        // to null when the chosen event is over.
        ShowViews();
        Furnish(_current != null);
        _event.Show(_current);
        CheatContainer.Show(_cheat, Menus.Settings);
        ShowLocked();
        ShowBanner(_one, _current?.summon1BannerKey is { } one ? label => label.Say(one) : null);
        // An event brings its own text or none. At the permanent portal the text is made from the
        // id of the portal for ten, and is missing if there is no such portal.
        ShowBanner(_ten, _current != null ? _current.summon10BannerKey is { } ten ? label => label.Say(ten) : null
            : GetPortal(isTen: true) is { } many ? label => label.Say(KalnLocalization.Ui.ShopScreen_SummoningPortal_Decoration, many) : null);
        // Leaves room above the buttons when one of them has a text there.
        _buttons.Padding = new(0, 0, _one.Transform.Find("Banner") != null || _ten.Transform.Find("Banner") != null ? BannerRoom : 0, 0);
        // Only one button is gold: the largest summon that the player can pay for.
        var hasGold = false;
        // The order decides who gets the gold: ten comes first. If both can be paid, ten is gold
        // and one is plain; if only one summon can be paid, hasGold is still false at the second
        // step and that button becomes gold.
        foreach (var (isTen, button) in (ReadOnlySpan<(bool, CostButton)>)[(true, _ten), (false, _one)])
        {
            // A portal that is not offered hides its button, which is why Summon can rely on an id
            // being there.
            var portal = GetPortal(isTen);
            button.SceneObject.SetActive(portal != null);
            if (portal == null) continue;
            Cost[] costs = [.. (Products.GetActiveSummoningPortalCosts(portal) ?? []).Select(cost => Cost.Of(cost, Menus.Player.resourceProgression))];
            if (costs.Length == 0) KalnViewLogger.Log("[KalnShop] Summoning portal cost is empty.", KalnCore.LogTopic.Store, KalnCore.LogLevel.Error);
            // The length is checked because All is true for an empty list, so a portal without
            // costs would otherwise count as payable and turn gold.
            var isBest = !hasGold && costs.Length > 0 && WhyClosed() == null && costs.All(cost => cost.IsThere);
            hasGold |= isBest;
            var isOff = WhyClosed() != null || Products.CanAffordSummoningPortal(portal) == SummoningPortalAffordability.FallbackCostNotUnlockedYet;
            button.Look(isBest ? "button.primary" : isOff ? "button.off" : "button.info");
            button.Breathe(isBest ? 0.015f : 0);
            button.Words.Say(KalnLocalization.Ui.ShopScreen_SummoningPortal_PurchaseButton, portal, isTen);
            button.Show(costs);
            // The button can be pressed by a key, as it only opens a popup that asks for confirmation.
            button.NeedsTap = false;
            button.GetInChildren<ImprovementWidget>(inactive: true)[0].UpdateState();
        }
        _waiting.SetActive(GetWaiting() != null);
        ShowDropChancesPopupCommand chances = new(Menus);
        // The chances and the mercy shown for the page are those of the single summon's portal,
        // also for the button for ten.
        var (entries, mercy) = chances.GetPortalChances(GetPortal(isTen: false) ?? "");
        var track = Menus.Player.TieredProgressRewardsProgression;
        // The extra rewards need both a progress and a next reward; if either is missing, that
        // part is hidden.
        if (track.GetProgress(TieredProgressRewardInstances.SummoningProgressComponentUuid) is { } progress && track.GetNextRewardToClaim(progress.NextRewardToClaim) is { } next) _progress.Show(progress, next);
        else _progress.HideProgressRewards();
        // The children are copied to an array first, so that destroying them can't disturb the
        // loop over them. This removes the info sign too, so it is added again at the end.
        foreach (var old in _odds.Transform.Cast<Transform>().ToArray()) Destroy(old.SceneObject);
        // Without mercy data the comparison with null is false, so the row is hidden just as with
        // zero rolls left.
        _hasMercy.SetActive(mercy?.rollsLeftForGuaranteedHit > 0);
        if (mercy?.rollsLeftForGuaranteedHit > 0)
        {
            _certain.Say(chances.BringsOnlyShards(entries) ? "UI/Portal_MercyShards" : "UI/Portal_Mercy");
            if (mercy.isNextRollGuaranteedHit) _mercy.Say("UI/Portal_MercyNow");
            else _mercy.Say("UI/Portal_MercyIn", ("AMOUNT", mercy.rollsLeftForGuaranteedHit));
            _misses.Init(mercy.totalRollsForGuaranteedHit, hideText: true);
            // With 10 rolls in total and 7 without a hit the bar stands at 7 of 10. When the next
            // roll is certain it is set to 10 of 10, so that it is full whenever the text says so.
            _misses.ImmediatelySetValue(mercy.isNextRollGuaranteedHit ? mercy.totalRollsForGuaranteedHit : mercy.rollsWithoutHit);
        }
        // Before the first summon a caption announces that the chances apply later, and the signs'
        // tooltips below use the matching text.
        if (ShowDropChancesPopupCommand.IsFirstSummon(mercy)) Text("UI/Portal_ChancesLater", "caption", _odds);
        foreach (var (kind, chance) in DropChanceKind.GetShares(entries))
        {
            var place = Row(_odds, 8).Grow().NameAtRest(kind.Term, ShowDropChancesPopupCommand.IsFirstSummon(mercy) ? "UI/Sign_SummonChanceLater" : "UI/Sign_SummonChance");
            place.ChildAlignment = Align.MiddleLeft;
            Picture(kind.Picture, place, Align.MiddleCenter, 0, 0, 60, 60).Flow();
            Text(DropChanceTexts.Percent(chance, "0.#"), "number", place);
        }
        Sign("info", "muted", _odds, 48);
    }

    /// <summary>Checks whether a portal has opened or closed. Otherwise the page is not filled again, so that an open tooltip stays.</summary>
    protected override void OnFrame()
    {
        if (_events.Count > 0)
        {
            // The time check catches openings and endings known in advance, and is done each frame
            // as it is cheap. The check by the minute catches other changes of the list, such as
            // an added event. The refresh leads to ShowViews, which sets a new _nextChange; if
            // that stayed in the past, the page would refresh each frame.
            if (Menus.Player.TimeSource.GetServerTimeUtcAsDateTime() > _nextChange || _everyMinute.IsScheduled() && !IsUpToDate(GetEvents(Menus.Player.SummoningPortalEventProgression))) Menus.Refresh();
        }
        // Waits while another page is on top, so that the gain is not shown where the player can't
        // see it.
        if (Menus.PageOnTop == this) _progress.ShowGain();
    }

    private void ShowLocked()
    {
        var locked = WhyLocked();
        // The label's parent is the row with the lock sign, so the whole row vanishes. The label
        // must stay a direct child of that row.
        _locked.Transform.Parent!.SceneObject.SetActive(locked != null);
        locked?.On(_locked);
    }

    /// <summary>Gives developers many tokens, or leaves them only a few to test that as well.</summary>
    private void CheatTokens()
    {
        var resources = Menus.Player.resourceProgression;
        // Switches between two amounts: 99 becomes 1, and anything else, such as 1 or 40, becomes
        // 99.
        resources.Cheat_UpdateResourceAmount(ResourceType.specialSummoningToken, resources.GetResourceAmount(ResourceType.specialSummoningToken) == ManyTokens ? 1 : ManyTokens);
        Menus.Refresh();
    }

    /// <summary>
    /// Events name their two portals themselves. Among the permanent ones, the portal with a
    /// decoration is taken for ten summons and the one without for a single summon; the result is
    /// null if none fits.
    /// </summary>
    private string? GetPortal(bool isTen) => _current != null ? isTen ? _current.tenSummoningPortalId : _current.singleSummoningPortalId
        : Products.GetAllNonEventSummoningPortalIds().Find(it => Products.HasSummoningPortalDecoration(it) == isTen);

    private void Summon(bool isTen)
    {
        // Asked again at the tap, as the state may have changed since the page was filled. A
        // closed portal only gives a message at the button.
        if (TellClosed() is { } tell) FlyoutManager.ShowGenericMessage(tell, (isTen ? _ten : _one).SceneObject);
        else if (_current != null) ViewCommandExecutor.OpenSummoningPortalEvent(GetPortal(isTen)!, _current.liveEventId);
        else ViewCommandExecutor.OpenSummoningPortal(GetPortal(isTen)!);
    }

    /// <summary>
    /// A closed portal is the first reason given; only for an open one is the purchase itself
    /// examined.
    /// </summary>
    private Action<Localize>? WhyNot(bool isTen) => TellClosed() ?? BuySummoningPortalCommand.WhyNot(Products, GetPortal(isTen) ?? "");
    private Action<Localize>? TellClosed() => WhyClosed() is { } reason ? reason.On : null;

    /// <returns>Why the event's portal is closed; null when it is open.</returns>
    private Words? WhyClosed()
    {
        if (_current is not { liveEventId: var id }) return null;
        var events = Menus.Player.SummoningPortalEventProgression;
        // Before the event starts, the time until the opening takes precedence over missing
        // requirements. ShowLocked calls WhyLocked directly, so those are still visible in their
        // own row.
        return events.GetPortalEventState(id) == LiveEventState.Teaser ? new("UI/SpecialSummoningPortal_Unlocks_In", ("TIME", TimeStringUtil.GetPrimaryTimeLeft(events.GetTeaserTimeLeft(id)))) : WhyLocked();
    }

    /// <returns>What the player still has to do to unlock the portal, also before the event; null when it is unlocked.</returns>
    private Words? WhyLocked()
    {
        if (_current is not { liveEventId: var id }) return null;
        var events = Menus.Player.SummoningPortalEventProgression;
        if (events.HasUnlockedSummoningPortalEvent(id)) return null;
        // This obstacle is named before the power level, so a player who has both sees only this
        // one. If no power level is known either, the text says that the portal is coming soon.
        if (!Menus.Player.FeatureUnlocker.CanDownloadDLC()) return new(TermOf(KalnLocalization.Flyouts.UnlockCampaignAfterLevel15));
        return events.GetUnlockRequirements(id)?.PowerLevel is { } level ? new("UI/GameMode_Screen_PowerLevel_Unlock", ("POWER_LEVEL_REQUIRED", level)) : new(TermOf(KalnLocalization.Tooltips.ComingSoon));
    }

    /// <summary>The events with a portal. One that is over may still be visible, but is left out, as its heroes are not more frequent any more.</summary>
    internal static List<SummoningPortalEventConfigModel> GetEvents(ISummoningPortalEventProgression events) =>
        [.. events.GetVisibleSummoningPortalEvents().Where(it => events.GetPortalEventState(it) is LiveEventState.Teaser or LiveEventState.Active)
            .Select(events.GetPortalConfigModel).OfType<SummoningPortalEventConfigModel>()];

    /// <summary>
    /// Compares the ids in order, so a mere change of order also counts, as the tabs are matched to
    /// events by index. Other changes of an event with the same id don't rebuild the tabs.
    /// </summary>
    private bool IsUpToDate(List<SummoningPortalEventConfigModel> now) => now.Select(it => it.liveEventId).SequenceEqual(_events.Select(it => it.liveEventId));

    /// <summary>Shows the tabs for the permanent portal and those of events.</summary>
    private void ShowViews()
    {
        var events = Menus.Player.SummoningPortalEventProgression;
        var now = GetEvents(events);
        if (!IsUpToDate(now))
        {
            if (_views != null) Destroy(_views.SceneObject);
            _views = null;
            _events.Clear();
            _events.AddRange(now);
            // With two events there are three tabs, and tab 2 stands for _events[1].
            if (now.Count > 0) _views = UI_Tabs.Create(_viewsPlace, ShowView, ["UI/Portal_Usual", .. now.Select(it => it.nameKey ?? "UI/GameModes_EndsSoon")]);
            // While the player looks at an event's portal, changes of other events don't lead away from it.
            if (_current is { liveEventId: var chosen })
            {
                // Takes the new model of the same event. If the event is gone, the page falls back
                // to the permanent portal, and the resource bar is updated here because no tab was
                // tapped to do it.
                _current = now.Find(it => it.liveEventId == chosen);
                if (_current == null) Menus.resourcesBar.Get()!.Show(Resources);
                else _views!.Begin(now.IndexOf(_current) + 1);
            }
            var badges = Menus.Player.ImprovementCalculator;
            _views?.Follow(0, () => badges.GetForSummoningPortal1().Combine(badges.GetForSummoningPortal10()));
            // The event tabs share the same badge, as it is computed for the special portals
            // together and not for each event.
            for (var i = 1; i <= now.Count; i++) _views?.Follow(i, () => badges.GetForSpecialSummoningPortal1().Combine(badges.GetForSpecialSummoningPortal10()));
        }
        _viewsPlace.SceneObject.SetActive(now.Count > 0);
        var time = Menus.Player.TimeSource.GetServerTimeUtcAsDateTime();
        // Set at each fill, even if the tabs stay, because an event that opens keeps its id but
        // now has its end as the next change. With one portal opening in 2 hours and another
        // closing in 5, the result is 2 hours from now. An event without an end never sets the
        // time, and without events the default value is unused, as OnFrame then checks nothing.
        _nextChange = now.Select(it => events.GetPortalEventState(it.liveEventId) == LiveEventState.Teaser ? time + events.GetTeaserTimeLeft(it.liveEventId) : events.GetEndDate(it.liveEventId) ?? DateTime.MaxValue)
            .DefaultIfEmpty().Min();
    }

    /// <param name="view">The index of the portal: the permanent one first, then those of events.</param>
    internal void Choose(int view)
    {
        // The portal may have closed since the player tapped the button.
        if (view <= _events.Count) _views?.SetActiveTab(view);
    }

    private void ShowView(int view)
    {
        // Set first, as both the resources and the refresh below read it.
        _current = view == 0 ? null : _events[view - 1];
        Menus.resourcesBar.Get()!.Show(Resources);
        Refresh();
    }

    private void HandleOnChancesTapped() => ViewCommandExecutor.ShowDropChancesPopupOfSummoningPortal(
        GetPortal(isTen: false) ?? "", _current?.popupHeaderKey, BuySummoningPortalCommand.MercyTextsOf(_current));

    /// <summary>For events only the rule is explained, as the possible rewards are listed below.</summary>
    private void HandleOnMercyTapped()
    {
        if (_current == null) HandleOnChancesTapped();
        else new ShowDropChancesPopupCommand(Menus).ExplainMercy(_hasMercy, GetPortal(isTen: false) ?? "");
    }

    private void HandleOnExtraTapped()
    {
        // Players who can't download the additional content yet get a message instead of the list
        // of rewards.
        if (Menus.Player.FeatureUnlocker.CanDownloadDLC()) ViewCommandExecutor.ShowSummoningPortalRewardInspectionPopup();
        else FlyoutManager.ShowGenericMessage(KalnLocalization.PromoCode.Locked_Flyout, _progress.SceneObject);
    }

    /// <summary>Whoever has summoned a lot gets all that has gathered at once.</summary>
    private void ClaimExtra() => ViewCommandExecutor.ClaimAllTieredProgressRewards(
        [TieredProgressRewardInstances.SummoningProgressComponentUuid], _progress.Transform, "UI/BattlePass_Claim_InProgress", "UI/RovarUzaRudido_ConnectingToServer_TooLong",
        "UI/RovarUzaRudido_ConnectingToServer_Error", Menus.Refresh, GenericRewardStyle.Normal);

    /// <summary>A summon whose answer came too late to be shown directly.</summary>
    private DelayedRewardsInboxItem? GetWaiting() =>
        Menus.Player.InboxProgression.GetInboxItems().OfType<DelayedRewardsInboxItem>().FirstOrDefault(it => it.HasValidRewards(DelayedRewardsSource.SummoningPortal));

    private void HandleOnWaitingTapped()
    {
        // Looks for the item again, as it may have been collected since the button was shown.
        if (GetWaiting() is { } item) ViewCommandExecutor.OpenDelayedSummoningPortal(new(item), Menus.Refresh);
    }
}
