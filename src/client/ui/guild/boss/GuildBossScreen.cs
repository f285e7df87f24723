/*
 * Shows the guild boss page and carries out what its state machine orders. Build makes the widgets
 * once, Fill writes the progression into them, and Arrange alone decides from flags and the active
 * tab which large blocks are visible. The state machine calls in through IGuildBossScreen; those
 * calls mostly set a flag or switch an object and then end in Arrange or Refresh. Encounter is the
 * gate for everything about the boss and stays null until the state machine asks for the tiers.
 * Scrolling and the list's height are left to OnLateFrame.
 */
using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// The menu is created at the first access and kept in the property's backing field, so later
    /// accesses get the same page.
    /// </summary>
    public IMenu<GuildBossScreen> guildBossScreen => field ??= navigation.CreateMenu<GuildBossScreen>();
}

/// <summary>The page of the guild's boss with its guards, the members who are fighting, and the ranking of guilds. <see cref="GuildBossScreenStateMachine"/> decides what it shows when.</summary>
[Route(ScreenType.GuildBoss)]
public sealed class GuildBossScreen : PageScreen, IGuildBossScreen, IOpensAt<RankingPlace>
{
    /// <summary>
    /// These values are positions in the list of labels given to UI_Tabs.Create in Build, so a new
    /// or moved tab has to change both places.
    /// </summary>
    internal const int BATTLE_TAB_INDEX = 0, HELPERS_TAB_INDEX = 1, LEADERBOARD_TAB_INDEX = 2;
    private const float HealthHeight = 66, ListHeight = 690, AroundList = 150, ButtonsHeight = 156, FighterSize = 72, LoadingSize = 420, NameWidth = 760, BesideSheet = 40, TokensWidth = 460;
    private const int MostFighters = 5;

    /// <summary>The boss on the stage while the guild has none.</summary>
    private const string SomeBoss = "vharrBossVanthrask";

    /// <summary>
    /// Null until Build has run, which is why OnDestroyed reaches it with a null check.
    /// </summary>
    private GuildBossScreenStateMachine _stateMachine = null!;
    private PageStage _stage = null!;
    /// <summary>
    /// _beginsAbove and _hasToScroll are requests that OnLateFrame carries out once and clears.
    /// _isChoosing is true only while ShowPanel sets the tab. The two loading flags have separate
    /// owners, the state machine and the ranking, and Arrange shows the loading view while either
    /// is set.
    /// </summary>
    private bool _showsTiers, _isChoosing, _hasToScroll, _beginsAbove, _hasTitle, _hasSubtitle, _isLoadingState, _isLoadingRanking;
    /// <summary>
    /// The boss of the last Fill. FillHead compares it with the present one to tell a refill from a
    /// new boss, and null makes it treat the boss as new.
    /// </summary>
    private GuildBossEncounterModel? _shownBoss;

    private TextLabel _seasonConfig = null!, _name = null!, _round = null!, _healthText = null!, _title = null!, _subtitle = null!;
    private Countdown _seasonClock = null!, _nextSeason = null!;
    private SceneObject _bossGroup = null!, _seasonGroup = null!, _fightersGroup = null!, _message = null!, _icon = null!, _findGuild = null!, _ranking = null!, _battles = null!, _guardsGroup = null!;
    private SceneObject _noActivities = null!, _helpers = null!, _loadingPlace = null!, _content = null!;
    private RectProgressBar _health = null!;
    private WidgetList<PlayerAvatarWidget> _fighters = null!;
    private TextLabel _moreFighters = null!;
    private WidgetList<GuildBossScreenContainerTier> _tier = null!, _otherTiers = null!;
    private RectTransform _guardsPlace = null!;

    /// <summary>The widgets of the guards. They are kept when the page is filled again, so that their bars go on moving.</summary>
    private readonly List<GuildBossScreenElementCurrentMiniBoss> _guards = [];
    private WidgetList<GuildBossScreenElementCurrentActivityDamageWidget> _activities = null!;
    private GuildBossAttackButtons _buttons = null!;
    private UI_Tabs _tabs = null!;
    private RectTransform _scroll = null!;
    private VerticalLayout _words = null!;
    private StaminaTokensWidget _tokens = null!, _bombs = null!;
    private Fact _heroes = null!, _eligibility = null!;
    private FeaturedHeroPreviewWidget _featuredHero = null!;
    private GuildBossEncounterDamageLeaderboard _damage = null!;
    private GuildBossLeaderboardScreen _leaderboard = null!;
    private LoadingViewManager _loading = null!;
    private GuildSuspendedScreen _suspended = null!;
    /// <summary>
    /// The tab wished for by OpenAt, held until the next Show; null leaves the choice to the state
    /// machine.
    /// </summary>
    private int? _panelToOpen;

    private IGuildBossProgression Boss => Menus.Player.guildBossProgression;
    /// <summary>
    /// Null while the tiers are not shown, even if the progression has a boss, so that callers need
    /// only one check for having nothing to show.
    /// </summary>
    private GuildBossEncounterModel? Encounter => _showsTiers ? Boss.GetCurrentBossEncounter() : null;

    protected override string Title => "UI/GameMode_Screen_GuildBoss_Title";
    protected internal override IReadOnlyList<ResourceBarContentType> Resources => WithAmmoOrEnergy(ResourceBarContentType.GuildCredits);

    public int CurrentPanel { get; private set; }
    public bool IsMenuOnTop => BackButtonManager?.IsTopMostElement(this) == true;

    public void OpenAt(RankingPlace place) => _panelToOpen = place.ShowLeaderboard ? LEADERBOARD_TAB_INDEX : BATTLE_TAB_INDEX;

    /// <summary>
    /// The wished tab is applied after HandleOnScreenShown, because that call goes to the battles
    /// tab first and would overwrite it. The pattern tests only for null, so tab 0 counts as a wish
    /// too. Clearing the field afterwards keeps an old wish from steering the next opening.
    /// </summary>
    public override void Show()
    {
        base.Show();
        _beginsAbove = true;
        _stateMachine.HandleOnScreenShown();
        if (_panelToOpen is { } panel) ShowPanel(panel);
        _panelToOpen = null;
    }

    protected override void HideInternal()
    {
        base.HideInternal();
        // Takes back the listener that Show registered through the state machine, so that a hidden
        // page no longer hears of changes by the guild.
        _stateMachine.HandleOnScreenHidden();
        _leaderboard.Clear();
        _buttons.Hide();
    }

    protected override void EnableRenderingInternal()
    {
        base.EnableRenderingInternal();
        // While rendering is off the state machine does not look for a new state. Turning it on
        // makes it enter the present state afresh, even if it is the same one, which catches up on
        // what was missed.
        _stateMachine.EnableRendering();
    }

    protected override void DisableRenderingInternal()
    {
        base.DisableRenderingInternal();
        _stateMachine.DisableRendering();
    }

    protected override void OnDestroyed()
    {
        // Removes the listener of a page that is destroyed, but not while the application quits or
        // once the player is gone. The null check on the state machine covers a page that was
        // never built.
        if (!Globals.ApplicationQuit && Menus?.Player != null) _stateMachine?.HandleOnScreenHidden();
        base.OnDestroyed();
    }

    // Calls of the state machine

    public void SetLoadingContainerVisibility(bool isVisible)
    {
        // Only the state machine's share of the loading view; the ranking's share is
        // _isLoadingRanking.
        _isLoadingState = isVisible;
        Arrange();
    }

    /// <summary>
    /// These three go through Switch because Arrange reads whether the search and ranking buttons
    /// are active when it places the message and the tabs.
    /// </summary>
    public void SetFindGuildButtonVisibility(bool isVisible) => Switch(_findGuild, isVisible);
    public void SetLeaderboardButtonVisibility(bool isVisible) => Switch(_ranking, isVisible);
    /// <summary>
    /// The icon does not bring up the message by itself: Arrange needs a title, a subtitle or one
    /// of the two buttons for that.
    /// </summary>
    public void SetGuildIconVisibility(bool isVisible) => Switch(_icon, isVisible);

    public void SetStateTitleVisibility(KalnLocalization.LocalizeCallback? fill)
    {
        // Visibility is kept in the flag and applied by Arrange. With null the old text stays in
        // the label but is hidden.
        _hasTitle = fill != null;
        fill?.Invoke(_title.Get<Localize>()!);
        Arrange();
    }

    public void SetStateSubtitleVisibility(KalnLocalization.LocalizeCallback? fill)
    {
        // Any call for the subtitle hides the clock, so a state that wants the clock must turn it
        // on after setting the subtitle.
        _nextSeason.Hide();
        _hasSubtitle = fill != null;
        fill?.Invoke(_subtitle.Get<Localize>()!);
        Arrange();
    }

    public void SetStateSubtitleTimerVisibility(bool isVisible)
    {
        _nextSeason.Show(isVisible ? ToDate(Boss.GetTimestampOfNextSeasonStart()) : null, Menus.Player.TimeSource, (label, first, second) =>
            KalnLocalization.Ui.GuildBossScreen_StateSubtitle_SeasonDidNotStartYet_State(label, TimeStringUtil.OneLineFormat(first, second)), Boss.UpdateCurrentStateAndBroadcastChanges);
        Arrange();
    }

    public void ShowAllTiersOfCurrentSeason()
    {
        // Set before ShowPanel, since Encounter, and with it all content about the boss, depends
        // on this flag. Passing the current tab keeps the player's choice and does not send the
        // list back to its top.
        _showsTiers = true;
        ShowPanel(CurrentPanel);
        Refresh();
    }

    public void ClearTiers()
    {
        _showsTiers = false;
        Refresh();
    }

    /// <summary>
    /// Unlike ClearTiers, this also ends the state's loading. The ranking's loading flag is left
    /// alone, because only the ranking's own callback changes it.
    /// </summary>
    public void ResetForStateSwitch()
    {
        (_showsTiers, _isLoadingState) = (false, false);
        Refresh();
    }

    /// <summary>
    /// Picks the next moment to count down to. With an end at 12:00 and a toggle at 14:00, 11:00
    /// counts to the end, 12:00 sharp already counts to the toggle, and from 14:00 on there is no
    /// time and only the season's number is shown. A comparison with an unknown date is false, so a
    /// missing end falls through to the toggle, and a missing toggle to the number.
    /// </summary>
    public void ShowCurrentSeasonInfo()
    {
        var now = Menus.Player.TimeSource.GetServerTimeUtcAsDateTime();
        var (end, toggle) = (ToDate(Boss.GetSeasonEndTimestamp()), ToDate(Boss.GetSeasonToggleTimestamp()));
        if (now < end) ShowSeason(end);
        else if (now < toggle) ShowSeason(toggle, "UI/GuildBoss_SeasonResultClock");
        else ShowSeason(null);
    }

    public void HideCurrentSeasonInfo() => _seasonGroup.SetActive(false);
    public void ShowNextSeasonStartsInfo() => ShowSeason(ToDate(Boss.GetTimestampOfNextSeasonStart()), "UI/GuildBoss_SeasonStartClock");

    public void UpdateBossHealth()
    {
        if (Encounter is not { } boss) return;
        // The moving values are cut to whole numbers for the text, while the other callback writes
        // the model's own RemainingHP, so that the label ends on the exact value.
        _health.AnimateToValue(boss.RemainingHP, () => WriteHealth(boss.RemainingHP, boss.MaxHP), (_, now) => WriteHealth((int)now, boss.MaxHP));
        // Widgets beyond the present number of guards are kept inactive by ShowGuards and still
        // hold an earlier guard, so they are passed over.
        foreach (var guard in _guards)
            if (guard.SceneObject.ActiveSelf) guard.UpdateHealth();
        _eligibility.SceneObject.SetActive(!Boss.IsActivePlayer());
        _buttons.ShowTokens();
    }

    public void UpdateBossHealthImmediately()
    {
        // Forgetting the boss makes FillHead set the bar at once instead of leaving it to its
        // movement.
        _shownBoss = null;
        Refresh();
    }

    public void UpdateEncounters() => Menus.Refresh();
    public void UpdateGuildMemberBattleActivities() => Menus.Refresh();

    public void ShowPanel(int index)
    {
        // The flag is only ever added here, so that a return to the top already asked for by Show
        // is not lost when the tab stays the same.
        _beginsAbove |= index != CurrentPanel;
        CurrentPanel = index;
        // Setting the tab can call back into the handler given to UI_Tabs.Create, which would
        // start ShowPanel again. The flag makes that handler act on the player's taps alone.
        _isChoosing = true;
        _tabs.SetActiveTab(index);
        _isChoosing = false;
        _leaderboard.SetVisible(index == LEADERBOARD_TAB_INDEX);
        Refresh();
    }

    public void ShowBattlesPanel() => ShowPanel(BATTLE_TAB_INDEX);
    /// <summary>
    /// The request may come before there are tiers; OnLateFrame keeps it until _showsTiers is set.
    /// </summary>
    public void SetScrollToCurrentlyActiveElementOnGettingVisible() => _hasToScroll = true;
    public SceneObject? CharacterRestrictionButton => _heroes == null ? null : _heroes.SceneObject;
    public void ShowCharacterRestrictionButton() => _heroes.SceneObject.SetActive(true);
    /// <summary>
    /// Arrange asks the suspended screen itself each time, so nothing more is needed here.
    /// </summary>
    public void TryShowGuildSuspendedScreen() => Arrange();

    // Building the page

    protected override PageStage BuildStage() => _stage = PageStage.Hall(Head);

    protected override void OnRectChanged()
    {
        base.OnRectChanged();
        // The size can change before Build has made the health bar, and LookAtBoss needs that bar.
        if (_health != null) LookAtBoss();
    }

    /// <summary>In a narrow window the boss stands beside its name.</summary>
    private void LookAtBoss()
    {
        // The camera is set so that nothing covers the boss' face.
        _stage.HighestNeck = 3.4f;
        // In a wide window the words stand 66 + 40 = 106 above the lower edge. The bar below them
        // reaches up to 20 + 66 = 86, which leaves a gap of 20.
        _words.Place(PageLayout.IsWide ? Align.LowerLeft : Align.UpperLeft, 0, PageLayout.IsWide ? HealthHeight + 40 : 0);
        // The bar's holder is stretched over the head's width, so its size is a difference from
        // that width. In a wide window it is 40 narrower and moved 20 to the left: the left edge
        // stays in place and the right one draws back by 40.
        var bar = (RectTransform)_health.Transform.Parent!;
        (bar.SizeDelta, bar.AnchoredPosition) = (new(PageLayout.IsWide ? -BesideSheet : 0, HealthHeight), new(PageLayout.IsWide ? -BesideSheet / 2 : 0, 20));
        if (PageLayout.IsWide) _stage.Look(new(0, 2.5f, -18.2f), new(0, 0.4f, 0), 25.5f, 0.7f);
        else _stage.Look(new(0, 3.4f, -18.2f), new(-1.35f, 1.95f, 0), 16.5f, 1.3f);
    }

    protected override void Build()
    {
        // Must come first, as BuildMessage binds the search button to a method of this instance
        // and would fail on null.
        _stateMachine = new(Boss, ViewCommandExecutor, this, Menus.Player.FeatureUnlocker, Menus.TutorialStarter);
        BuildHead();
        // The background reaches beyond the edges of the window.
        var ground = Shape.New<Image>("Ground", "sheet", Body).Stretch(-PageLayout.Edge - 12, -PageLayout.Edge - 12, -PageLayout.Edge - 12, -16);
        (ground.SceneObject.Add<LayoutElement>().Ignore, ground.RaycastTarget) = (true, true);
        _tabs = UI_Tabs.Create(Body, tab =>
        {
            if (!_isChoosing) ShowPanel(tab);
        }, "UI/GuildBoss_Battles", "UI/GuildBoss_WhoHelps", "UI/PVP_Screen_Ranking");
        _buttons = GuildBossAttackButtons.Create(Body, Menus, () => _stage.Strike(Element.Fire));
        var list = Scroll(Body, spacing: 20);
        // The parent of the content is the visible window of the list. It carries the ScrollRect,
        // and OnLateFrame sets its height, while the content inside may be longer.
        _scroll = (RectTransform)list.RectTransform.Parent!;
        _content = list.SceneObject;
        BuildMessage(list);
        _loading = LoadingViewManager.Create(Shape.New<RectTransform>("Waiting", "", list).Size(0, LoadingSize), LoadingSize);
        _loading.Init(GuiId, WidgetPool, null);
        _loadingPlace = _loading.Transform.Parent!.SceneObject;
        _suspended = GuildSuspendedScreen.Create(Menus, list);
        BuildBattles(list);
        var helpers = Stack(list, 8);
        _helpers = helpers.SceneObject;
        _damage = new(this, helpers);
        // Created last, because its loading callback runs Arrange, which touches the message,
        // tabs, buttons, battles, helpers and loading view built above.
        _leaderboard = GuildBossLeaderboardScreen.Create(list, this, Menus, isLoading =>
        {
            _isLoadingRanking = isLoading;
            Arrange();
        }, Refresh);
    }

    private void BuildHead()
    {
        var words = _words = At(Stack(Head, 8), Align.UpperLeft, 0, 0, NameWidth, 0);
        words.SceneObject.Add<FitContent>().Height = true;
        words.ExpandWidth = false;
        var season = Row(words, 10, "pill");
        season.Padding = new(14, 18, 6, 6);
        Sign("clock", "gold", season, 34);
        _seasonClock = Countdown.On(Text("", "body", season));
        _seasonConfig = Text("", "caption", season);
        _seasonGroup = season.SceneObject;
        var boss = Stack(words, 6);
        boss.ExpandWidth = false;
        _bossGroup = boss.SceneObject;
        _name = Text("", "display", boss).Rim(5);
        (_name.MinSize, _name.MaxSize, _name.Wrap, _name.Alignment) = (50, 104, false, Align.MiddleLeft);
        _round = Text("", "body", boss).Rim().NameAtRest("UI/GuildBoss_Round", "UI/GuildBoss_Round_Text");
        var fighters = Row(boss, 10);
        _fightersGroup = fighters.SceneObject;
        var faces = Row(fighters, 10);
        (_fighters, _moreFighters) = (new(this, faces, FighterSize, FighterSize), Text("", "caption", faces).In("text").Rim());
        Text("UI/GuildBoss_FightNow", "caption", fighters).In("text").Rim();
        BuildInfo(() => TooltipManager?.ShowTitleDescription(InfoButton, ArrowPosition.Up, KalnLocalization.Tooltips.GuildBossBattleBriefingPopup_Info));
        var place = Shape.New<RectTransform>("Health", "", Head);
        // Taken out of the head's layout, so that LookAtBoss can set its size and position by
        // hand.
        place.SceneObject.Add<LayoutElement>().Ignore = true;
        (place.AnchorMin, place.AnchorMax, place.Pivot) = (Vector2.Zero, new(1, 0), new(0.5f, 0));
        _health = RectProgressBar.Create(place, Align.MiddleCenter, 0, 0, 100, HealthHeight, "bar.fill.enemy").Stretch();
        _healthText = Text("", "heading.center", place, Align.MiddleCenter, 0, 2, 700, 60, Align.MiddleCenter).Rim(4);
    }

    private void BuildMessage(EngineObject parent)
    {
        var message = Stack(parent, 20);
        (message.ChildAlignment, message.ExpandWidth, _message) = (Align.MiddleCenter, false, message.SceneObject);
        _icon = Thing("shield", "rare", message, Align.MiddleCenter, 0, 0, 220).Flow().SceneObject;
        _title = Text("", "title.center", message);
        // SetStateTitleVisibility fetches this component without a check, so it has to be added
        // here; the same holds for the subtitle.
        _title.SceneObject.Add<Localize>();
        _subtitle = Text("", "body.center", message).In("muted+30");
        _subtitle.SceneObject.Add<Localize>();
        _nextSeason = Countdown.On(Text("", "body.center", message).In("gold"));
        _findGuild = Act("UI/GuildBoss_FindGuild", "button.primary", message, _stateMachine.HandleOnFindGuildButtonPressed, "search").Main().SceneObject;
        _ranking = Act("UI/PVP_Screen_Ranking", "button", message, () => ShowPanel(LEADERBOARD_TAB_INDEX), "trophy").SceneObject;
        // They start inactive, since an active search or ranking button would make Arrange show
        // the message before any state has asked for it.
        foreach (var it in (ReadOnlySpan<SceneObject>)[_icon, _findGuild, _ranking]) it.SetActive(false);
    }

    private void BuildBattles(EngineObject parent)
    {
        var battles = Stack(parent, 20);
        _battles = battles.SceneObject;
        var tokens = Row(battles, 16);
        _tokens = StaminaTokensWidget.Create(tokens, TokensWidth, new GuildBossTokenWidgetVisuals()).Grow();
        _bombs = StaminaTokensWidget.Create(tokens, TokensWidth, new GuildBossBombWidgetVisuals()).Grow();
        _tier = new(this, Stack(battles));
        var facts = Row(battles, 14);
        // The boss is looked up at the tap and not when the page is built, so the tooltip names
        // the restriction of the present one and does nothing without one.
        _heroes = Fact.Create("people", "text", facts, anchor =>
        {
            if (Encounter is { } boss) TooltipManager?.ShowCharacterRestrictionWithDisallowedFaction(anchor, Menus.Player.UnitProgression, boss.DisallowedFaction, ArrowPosition.Up);
        });
        _featuredHero = FeaturedHeroPreviewWidget.Create(this, facts);
        _eligibility = Fact.Create("bell", "gold", Row(battles), anchor => TooltipManager?.ShowTitleDescription(
            anchor, ArrowPosition.Down, (title, text) => KalnLocalization.Ui.Guild_Eligibility_Banner_Tooltip(title, text, Boss.GetContributionThreshold())));
        var guards = Section("UI/GuildBoss_Guards", battles, "UI/GuildBoss_Guards_Info");
        _guardsGroup = guards.SceneObject;
        _guardsPlace = Grid(guards, GuildBossScreenElementCurrentMiniBoss.LeastWidth, 16).RectTransform;
        var activities = Section("UI/GuildBoss_Activities", battles);
        _noActivities = Text("UI/GuildBoss_NoContributions", "body.center", activities).In("muted+20").SceneObject;
        _activities = new(this, Stack(activities, 4));
        _otherTiers = new(this, Section("UI/GuildBoss_Season", battles));
    }

    protected override void Fill()
    {
        var boss = Encounter;
        FillHead(boss);
        if (boss != null)
        {
            // The attack opens the preview through the state machine, and the bomb goes straight
            // to the command executor. Both keep the boss of this Fill. For a Paragoth boss the
            // label's key ends in "_Button_Paragoth".
            _buttons.Show(boss, () =>
            {
                _stateMachine.HandleOnShowBriefingButtonTapped(boss);
                return GuildBossAttackResult.StartBattle;
            }, () => ViewCommandExecutor.BombGuildBoss(boss), isOnlineOnly: false, $"UI/GameMode_Screen_GuildBoss_Main_Button{(Boss.IsParagoth(boss.BossUnitId) ? "_Paragoth" : "")}");
            // Only the tab in view is filled; ShowPanel asks for a refresh at every change of tab,
            // which fills the other one.
            if (CurrentPanel == BATTLE_TAB_INDEX) FillBattles(boss);
            else if (CurrentPanel == HELPERS_TAB_INDEX) _damage.Show(boss.ContributionSummaries);
        }
        // Set after FillHead, which still needs the previous boss for its comparison. Null is
        // stored as well, so a boss that returns after a pause counts as new.
        _shownBoss = boss;
        // Stands outside the check for a boss, because the ranking can be read without one.
        if (CurrentPanel == LEADERBOARD_TAB_INDEX) _leaderboard.Fill();
        Arrange();
    }

    private void FillHead(GuildBossEncounterModel? boss)
    {
        _bossGroup.SetActive(boss != null);
        _health.Transform.Parent!.SceneObject.SetActive(boss != null);
        LookAtBoss();
        if (boss == null)
        {
            _stage.Show([(SomeBoss, false)]);
            return;
        }
        var tier = boss.Parent.Parent;
        // The tier's colour is passed only when the boss is another than at the last Fill; a mere
        // refill passes null.
        _stage.Show([(boss.BossUnitId, false)], _shownBoss == boss ? null : Theme.Color($"{GuildBossLook.TierOf(tier.Index)}+20"));
        GuildBossLook.SayName(_name, boss.BossUnitId, tier.GetRarity(), Boss);
        _round.Say(KalnLocalization.GuildBoss.GuildBossGameModeButton_Rarity, tier.GetRarity(), boss.Parent.Index, tier.Sets.Count);
        var fighters = Boss.GetCurrentlyFightingPlayers(boss.Index).ToList();
        _fightersGroup.SetActive(fighters.Count > 0);
        GuildBossLook.ShowFighters(_fighters, _moreFighters, fighters, MostFighters);
        // A bar that is moving goes on.
        if (_shownBoss == boss) return;
        // A bar needs a range above zero, so a MaxHP of 0 gives a range of 1. The text below still
        // uses the real value.
        _health.Init(Math.Max(1, boss.MaxHP), hideText: true);
        _health.ImmediatelySetValue(boss.RemainingHP);
        WriteHealth(boss.RemainingHP, boss.MaxHP);
    }

    private void FillBattles(GuildBossEncounterModel boss)
    {
        var tier = boss.Parent.Parent;
        _tokens.Init(Boss.BattleTokens, TooltipManager);
        _tokens.Show();
        _bombs.Init(Boss.BombTokens, TooltipManager);
        _bombs.Show();
        // Without a current set the comparison with null is false, so this is true only from loop
        // index 1 on.
        var hasContributions = Boss.GetCurrentGuildBossSet()?.loopIndex > 0;
        _tier.Add().Show(tier, boss.Parent, hasContributions, _stateMachine.HandleOnShowBriefingButtonTapped);
        _heroes.Say(false, "UI/GuildBoss_HeroesAllowed", ("AMOUNT", GuildBossLook.CountHeroes(boss, Menus.Player)));
        _featuredHero.ShowUnit(Boss.GetFeaturedHeroId());
        _eligibility.SceneObject.SetActive(!Boss.IsActivePlayer());
        _eligibility.Say(false, text => KalnLocalization.Ui.Guild_Eligibility_Text(text, Boss.GetContributionThreshold()));
        // The guards are the Crystal encounters of the same set as the boss.
        ShowGuards(boss.Parent.Encounters.FindAll(it => it.EncounterType == GuildBossEncounterType.Crystal));
        var hasHighlighted = false;
        var activities = boss.Parent.Activities;
        _noActivities.SetActive(activities.Count == 0);
        foreach (var (i, activity) in activities.Index())
        {
            // Only the player's first activity in the list is highlighted: with own entries at 1
            // and 3, entry 1 gets true and entry 3 false. That works because the flag is raised
            // after the call. An encounter index outside the set gives null instead of an
            // exception.
            _activities.Add().Show(activity, boss.Parent.Encounters.ElementAtOrDefault(activity.EncounterIndex.GetIntValue()), activity.Player.me && !hasHighlighted, i);
            hasHighlighted |= activity.Player.me;
        }
        // The highest tier stands at the top.
        foreach (var other in (Boss.GetTiers() ?? []).Where(it => it != tier).Reverse()) _otherTiers.Add().Show(other, boss.Parent, hasContributions, _stateMachine.HandleOnShowBriefingButtonTapped);
    }

    /// <summary>
    /// Widgets are added when there are too few and never given back here. With four widgets and
    /// two guards, 0 and 1 are filled and 2 and 3 are switched off, so a later set with four guards
    /// can use them again.
    /// </summary>
    private void ShowGuards(List<GuildBossEncounterModel> guards)
    {
        const float Width = GuildBossScreenElementCurrentMiniBoss.LeastWidth, Height = GuildBossScreenElementCurrentMiniBoss.Height;
        while (_guards.Count < guards.Count)
            _guards.Add(WidgetPool.GetInstance(GuiId, WidgetPool.GetTemplate<GuildBossScreenElementCurrentMiniBoss>(Width, Height), _guardsPlace).Size(Width, Height));
        foreach (var (i, widget) in _guards.Index())
        {
            widget.SceneObject.SetActive(i < guards.Count);
            if (i < guards.Count) widget.Show(guards[i], _stateMachine.HandleOnShowBriefingButtonTapped);
        }
        _guardsGroup.SetActive(guards.Count > 0);
    }

    /// <summary>
    /// Derives all visibility anew from the flags, the tab and the encounter, so it can be called
    /// after any change and in any order. A suspended guild overrides everything else.
    /// </summary>
    private void Arrange()
    {
        // TryShow does two things: it shows the suspended message if needed and tells whether it
        // did.
        var (isSuspended, boss) = (_suspended.TryShow(), Encounter);
        var isLoading = _isLoadingState || _isLoadingRanking;
        var showsRanking = CurrentPanel == LEADERBOARD_TAB_INDEX;
        _buttons.SceneObject.SetActive(boss != null && !isSuspended && CurrentPanel == BATTLE_TAB_INDEX);
        // Without a boss the tabs remain if the ranking is open or its button is offered, so that
        // the player can get there and back. They go while the player is asked to find a guild.
        _tabs.SceneObject.SetActive(!isSuspended && !_findGuild.ActiveSelf && (boss != null || showsRanking || _ranking.ActiveSelf));
        _title.SceneObject.SetActive(_hasTitle);
        _subtitle.SceneObject.SetActive(_hasSubtitle);
        _message.SetActive(!isSuspended && !showsRanking && (_hasTitle || _hasSubtitle || _findGuild.ActiveSelf || _ranking.ActiveSelf));
        _battles.SetActive(boss != null && !isSuspended && CurrentPanel == BATTLE_TAB_INDEX);
        _helpers.SetActive(boss != null && !isSuspended && CurrentPanel == HELPERS_TAB_INDEX);
        _loadingPlace.SetActive(isLoading && !isSuspended);
        _loading.SetLoadingState(isLoading, immediately: true);
    }

    /// <summary>
    /// Runs each frame, so the list follows the buttons without being told. In a narrow window the
    /// total is 690 + 156 = 846: with the buttons the list gets 690, without them all 846. A wide
    /// window takes the same 156 off the height left beside the boss.
    /// </summary>
    protected override void OnLateFrame()
    {
        // In a narrow window the boss has the upper part. In a wide one the list uses the whole height beside the boss.
        var height = (PageLayout.IsWide ? RectTransform.Rect.Height - PageLayout.Above - 3 * PageLayout.Edge - AroundList : ListHeight + ButtonsHeight) - (_buttons.SceneObject.ActiveSelf ? ButtonsHeight : 0);
        // The height is written only when it differs, which spares a new layout in every frame. A
        // missing LayoutElement compares as different, so the first pass sets it.
        if (_scroll.Get<LayoutElement>()?.PreferredHeight != height) _scroll.Size(0, height);
        // The list returns to its top, where the present boss stands, as each tab has another length.
        if (_beginsAbove) (_scroll.Get<ScrollRect>()!.Velocity, ((RectTransform)_content.Transform).AnchoredPosition) = (default, default);
        _beginsAbove = false;
        // Waits for the tiers, and comes after the return to the top, so that a scroll asked for
        // in the same frame is not undone by it.
        if (_hasToScroll && _showsTiers)
        {
            _hasToScroll = false;
            _scroll.Get<ScrollRect>()!.ScrollVerticallyToAnimated((RectTransform)_content.Transform);
        }
        base.OnLateFrame();
    }

    private void Switch(SceneObject it, bool isOn)
    {
        it.SetActive(isOn);
        Arrange();
    }

    /// <summary>
    /// Without a season the whole group is hidden. Without a time but with a season, the label is
    /// switched on by hand and shows the season's number in place of the countdown.
    /// </summary>
    private void ShowSeason(DateTime? until, string term = "UI/GuildBoss_SeasonClock")
    {
        var season = Boss.GetSeasonId();
        _seasonGroup.SetActive(season != null);
        // The configuration's id is shown only in cheat mode.
        _seasonConfig.SceneObject.SetActive(Menus.Settings.IsCheatModeEnabled());
        _seasonConfig.Text = Boss.GetSeasonConfigId() ?? "(N/A)";
        _seasonClock.Show(until, Menus.Player.TimeSource, (label, first, second) =>
            label.Show(term, ("SEASON", season), ("TIME", TimeStringUtil.OneLineFormat(first, second))), Boss.UpdateCurrentStateAndBroadcastChanges);
        if (season is not { } number || until != null) return;
        // The remaining time is not known yet, so that the season's number is shown.
        _seasonClock.SceneObject.SetActive(true);
        _seasonClock.Get<TextLabel>()!.Say(KalnLocalization.Ui.Pvp_Season, number);
    }

    private void WriteHealth(int now, int max) => _healthText.Say(KalnLocalization.GuildBoss.GuildBossBattleBriefingPopup_HealthBar, now, max);
    /// <summary>
    /// A missing timestamp stays null, which the callers use as the sign for an unknown time.
    /// </summary>
    private static DateTime? ToDate(Timestamp<Milliseconds, Server>? time) => time?.TotalMilliseconds().ToDateTimeUtcFromUnixMs();
}
