using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<KalnGameModes> gameModes => field ??= navigation.CreateMenu<KalnGameModes>(it => it.Init(Player, Campaign, _gameModes));

    /// <summary>Where the player was on the page. It outlives a battle.</summary>
    private readonly KalnGameModes.State _gameModes = new();
}

/// <summary>The battle tab. One button goes on with the campaign; below it are the modes that are always there, those that end soon, all campaigns, and those that are locked or begin later.</summary>
[Route(ScreenType.BattleGameModes)]
public sealed class KalnGameModes : PageScreen, IGuildBossStateChangedListener, IGuildWarsStateChangedListener
{
    /// <summary>The position to which the player had scrolled the list.</summary>
    public sealed class State { public Vector2? LastScrollRectPosition; }

    /// <summary>The ids under which servers know what was tapped.</summary>
    public enum GameModeGuiElementId
    {
        Screen = 0, Pvp = 1, Campaign = 2, GuildBoss = 3, LHE = 4, HRE = 5, Waves = 6, TreasureBeach = 7, SyncPvp = 8, Sandbox = 9, BattlePass = 10, GuildWars = 11, MachinesOfWar = 12,
        CampaignEvent = 13,
    }

    private const float ListHeight = 1070, EventHeight = 216;

    private static readonly Type[] _modes = [.. typeof(AGameModeButton).Assembly.GetTypes().Where(type => type.IsAssignableTo(typeof(AGameModeButton)) && !type.IsAbstract && !type.IsAssignableTo(typeof(GameModeCampaignSection)))];

    private readonly List<AGameModeButton> _buttons = [];
    private UserProgression _player = null!;
    private LocalCampaign? _campaign;
    private State _state = null!;
    private PageStage _stage = null!;
    private SceneObject? _land;
    private (CampaignType Type, CampaignBattlesConfig Campaign, int Index) _next;
    private ((CampaignType, CampaignBattlesConfig, int), bool IsWide)? _shown;
    private TextLabel _title = null!;
    private Fact _stars = null!;
    private RelevantLiveEventsWidget _liveEvents = null!;
    private SceneObject _eventsPlate = null!;
    private CostButton _fight = null!;
    private ImprovementWidget _mapImprovements = null!;
    private RectTransform _list = null!;
    private Image _shade = null!;
    private ScrollRect _scroll = null!;
    private int _framesToCome;
    private bool _isListening;
    private CancellationTokenSource? _cancelOnHide;
    private string? _rankedInWar;
    private readonly IntervalScheduler _askingForArena = new(10);
    private readonly IntervalScheduler _everySecond = new(1);
    private List<(LiveEventId, LiveEventState)> _shownLiveEvents = [];
    private bool _isAskingForArena, _isTaught;
    private ColumnLayout _campaigns = null!, _events = null!, _open = null!, _locked = null!;

    protected override string? Title => null;

    /// <summary>After a battle the player returns to this page.</summary>
    protected internal override Func<bool> GetWayBack()
    {
        var navigation = Menus.navigation;
        return () =>
        {
            navigation.ToGameModes();
            return true;
        };
    }
    protected internal override IReadOnlyList<ResourceBarContentType> Resources { get; } =
        [ResourceBarContentType.Gold, ResourceBarContentType.RaidTicket, ResourceBarContentType.Stamina, ResourceBarContentType.Gems];

    public void Init(UserProgression player, LocalCampaign? campaign, State state) => (_player, _campaign, _state) = (player, campaign, state);

    /// <summary>A tap on the tab while the page is open scrolls to the top.</summary>
    public override void Show()
    {
        var wasHidden = IsHidden();
        var isThere = !wasHidden && RenderStatus == RenderStatus.Rendering;
        // The list's old content is still there in the first frame, so that scrolling waits for the second.
        _framesToCome = isThere ? 0 : 2;
        base.Show();
        if (wasHidden) SoundPlayer.Instance?.OnGameModeScreenOpen();
        Listen(true);
        BringArena();
        BringWar();
        if (!isThere || !FeaturePartsToggles.IsFeaturePartEnabled("game_modes_scroll_to_top_on_tapping_tab")) return;
        _state.LastScrollRectPosition = Vector2.One;
        ScrollToPreviouslySavedPosition(animate: true);
    }

    /// <summary>Tutorials point at cards at the top of the list.</summary>
    public void PrepareForTutorial()
    {
        foreach (var list in GetInChildren<ScrollRect>()) list.NormalizedPosition = Vector2.One;
    }

    public void ScrollToPreviouslySavedPosition(bool animate)
    {
        if (_state.LastScrollRectPosition is not { } position) return;
        if (animate) _scroll.ScrollVerticallyToNormalizedPositionAnimated(position.Y);
        else
        {
            Canvas.LayoutAll();
            _scroll.NormalizedPosition = position;
        }
    }

    /// <summary>Asks the server for the player's league and the season, and again when the next season has begun.</summary>
    private void BringArena()
    {
        if (_isAskingForArena || !_player.FeatureUnlocker.HasUnlockedPvp() || _player.pvpProgression.DidFetchPvpDataInThisSession() && _player.pvpProgression.GetSeasonCycleStep() != PvpSeasonCycleStep.DidEnd) return;
        _isAskingForArena = true;
        _askingForArena.Restart();
        var (token, request) = ((_cancelOnHide = new()).Token, _player.pvpProgression.RefreshPvpDataAsync());
        // The page is shown without waiting for the answer, which may never come.
        request.GetAwaiter().OnCompleted(() =>
        {
            _isAskingForArena = false;
            if (request.Exception is { } exception) Log.Exception(exception);
            else if (!token.IsCancellationRequested && !request.Result.HasError()) Refresh();
        });
    }

    /// <summary>Data that the server did not have at first are asked for again while the page is open.</summary>
    protected override void OnFrame()
    {
        if (IsHidden()) return;
        if (_askingForArena.IsScheduled()) BringArena();
        // Live events are hidden during a tutorial and come back after it.
        if (_isTaught != Menus.TutorialStarter.IsAnyTutorialActive()) Refresh();
        // Events that only improve battles have no card that would notice their end.
        else if (_everySecond.IsScheduled() && !_shownLiveEvents.SequenceEqual(GetLiveEvents())) Menus.Refresh();
    }

    private IEnumerable<(LiveEventId, LiveEventState)> GetLiveEvents() =>
        _player.LiveEventsProgression.GetAllCurrentlyVisibleLiveEventsWithModuleOfType<LiveEventProgressionDataModule>().Select(it => (it.liveEventId, it.GetState(_player.TimeSource)));

    // Changes by the guild are shown at once

    private void Listen(bool isOn)
    {
        if (isOn == _isListening) return;
        _isListening = isOn;
        _player.GuildWarsSharedStateFetcher.Listen(this, isOn);
        if (isOn) _player.guildBossProgression.AddGuildBossStateChangeListener(this);
        else _player.guildBossProgression.RemoveGuildBossStateChangeListener(this);
    }

    private void ShowAnew<T>() where T : AGameModeButton => GetShown<T>()?.Show();
    private T? GetShown<T>() where T : AGameModeButton => _buttons.OfType<T>().FirstOrDefault(it => it.SceneObject.ActiveSelf);

    public void HandleOnGuildWarsStateChanged()
    {
        // The guild war may have just begun.
        BringWar();
        ShowAnew<GameModeGuildWarsSection>();
    }

    public void HandleOnGuildBossStateChanged() => ShowAnew<GuildBossGameModeSection>();
    public void HandleOnGuildBossHealthUpdated() => GetShown<GuildBossGameModeSection>()?.UpdateProgress();
    public void HandleOnEncountersChanged() => ShowAnew<GuildBossGameModeSection>();
    public void HandleOnGuildBossEncounterStarted() { }
    public void HandleOnGuildBossEncounterCompleted() { }
    public void HandleOnGuildBossEncounterKilled() { }

    protected override void OnDestroyed()
    {
        if (!Globals.ApplicationQuit && _player != null) Listen(false);
        base.OnDestroyed();
    }

    /// <summary>Asks the server for the guild's place in the ranking, which the last war may have changed.</summary>
    private void BringWar()
    {
        var (seasons, war) = (_player.GuildWarProgression, _player.GuildWarPhaseProgression);
        if (!war.IsGuildWarActive() || war.GetGuildWarId() is not { } id || id == _rankedInWar || seasons.GetCurrentSeasonConfig() is not { } season) return;
        _rankedInWar = id;
        seasons.FetchSeasonLeaderboard(season.season, answer =>
        {
            // After an error the data are asked for again on the next visit.
            if (answer.HasError()) _rankedInWar = null;
            if (this != null && !IsHidden()) ShowAnew<GameModeGuildWarsSection>();
        });
    }

    protected override void HideInternal()
    {
        Listen(false);
        if (!IsHidden()) _state.LastScrollRectPosition = _scroll.NormalizedPosition;
        _cancelOnHide?.Cancel();
        _isAskingForArena = false;
        base.HideInternal();
    }

    protected override PageStage BuildStage() => _stage = PageStage.Open(Head, CampaignLand.Mood, CampaignLand.Ambient);

    protected override void Build()
    {
        _shade = Shade("left", "night/85", Head);
        var campaign = At(Stack(Head, 12), Align.LowerLeft, 0, 24, 690, 0);
        campaign.SceneObject.Add<FitContent>().Height = true;
        campaign.Get<VerticalLayout>()!.ExpandWidth = false;
        var facts = Row(campaign, 10);
        _stars = Fact.Create("star", "gold", facts, it => TooltipManager.ShowBattlePreviewPopup_Info(it, ArrowPosition.Up));
        // The events need a plate: on the bare landscape they would look like a part of it.
        var events = Row(facts, 0, "pill");
        (events.Padding, _eventsPlate) = (new(4, 8, 0, 0), events.SceneObject);
        _liveEvents = RelevantLiveEventsWidget.Create(events, 0, 52);
        (_liveEvents.Get<LayoutElement>()!.MinWidth, _liveEvents.Get<LayoutElement>()!.PreferredWidth) = (null, null);
        _liveEvents.Init(_player.LiveEventsProgression, _player.HeroReleaseEventProgression, _player.BattlePassProgression, _player.FeatureUnlocker);
        _title = Text("", "display", campaign).Rim(5);
        (_title.Wrap, _title.Alignment) = (true, Align.MiddleLeft);
        var ways = Row(campaign, 16);
        _fight = CostButton.Create("", "button.primary", ways, Fight, 440, 128);
        _fight.Breathe(0.015f);
        var map = Act("UI/GameModes_Map", "button", ways, () => ViewCommandExecutor.ToCampaign(true, _next.Type, _next.Campaign.id), "map").Size(200, 128);
        _mapImprovements = ImprovementWidget.SetUp(map, null);

        // The background reaches beyond the edges of the window.
        var ground = Shape.New<Image>("Ground", "sheet", Body).Stretch(-PageLayout.Edge - 12, -PageLayout.Edge - 12, -PageLayout.Edge - 12, -16);
        (ground.SceneObject.Add<LayoutElement>().Ignore, ground.RaycastTarget) = (true, true);
        _list = Scroll(Body, leastWidth: 900, spacing: 18).RectTransform;
        _scroll = _list.GetInParents<ScrollRect>(true)!;
        // The campaigns come last, as the button at the top leads there as well. No other button leads to the modes.
        _open = Group("UI/GameModes_Always");
        _events = Group("UI/GameModes_EndsSoon");
        _campaigns = Group("UI/GameModes_Campaigns");
        _locked = Group("UI/GameModes_Later");
        foreach (var mode in _modes) Add(mode);
        _buttons.Sort((a, b) => a.Order.CompareTo(b.Order));
        AddCampaigns(CampaignType.Standard, typeof(GameModeCampaignSection));
        AddCampaigns(CampaignType.Mirror, typeof(GameModeMirrorCampaignSection));

        void AddCampaigns(CampaignType type, Type section)
        {
            foreach (var shown in (_player.campaignProgressions.GetCampaigns(type)?.Values ?? []).OrderBy(it => it.CampaignIndex))
                ((GameModeCampaignSection)Add(section)).Shown = (type, shown.CampaignId);
        }

        AGameModeButton Add(Type mode)
        {
            var button = new SceneObject(mode.Name, typeof(RectTransform), mode).Get<AGameModeButton>()!;
            InitChildWidget(button);
            button.Size(0, AGameModeButton.Height);
            _buttons.Add(button);
            return button;
        }
    }

    protected override void Fill()
    {
        _isTaught = Menus.TutorialStarter.IsAnyTutorialActive();
        _shownLiveEvents = [.. GetLiveEvents()];
        if (_campaign != null) ShowCampaign(_campaign.Next);
        // The cards of modes are kept, everything else in the list is made anew.
        foreach (var old in _events.Transform.Where(it => it.Get<AGameModeButton>() == null).ToArray()) Destroy(old.SceneObject);
        foreach (var it in new PointsOfInterest(_player, ViewCommandExecutor, Menus.navigation.Has).GetExtraRewards())
            it.Show(_events, 490, EventHeight).Flow();
        foreach (var button in _buttons)
        {
            button.SceneObject.SetActive(button.IsThere);
            if (!button.IsThere) continue;
            var group = (button is GameModeCampaignSection ? _campaigns : !button.GameModeIsUnlocked() || button.IsFarAway ? _locked : button.TimeLeft == null ? _open : _events).Transform;
            button.Transform.SetParent(group, false);
            // New cards are moved behind the others in each pass, so that the order stays the same.
            button.Transform.SiblingIndex = group.ChildCount - 1;
            button.Show();
        }
        foreach (var group in (ReadOnlySpan<ColumnLayout>)[_campaigns, _events, _open, _locked])
        {
            var count = group.Transform.Count(it => it.SceneObject.ActiveSelf);
            group.Transform.Parent!.SceneObject.SetActive(count > 0);
            // The width of the cards depends on their number, so that no row is left half empty.
            group.LeastWidth = count == 1 ? 900 : group == _events || group == _campaigns || count is 2 or 4 ? 440 : 300;
        }
    }

    /// <summary>The landscape is seen from another angle in a window of another shape.</summary>
    protected override void OnRectChanged()
    {
        base.OnRectChanged();
        if (_shown is { } shown && shown.IsWide != PageLayout.IsWide && _campaign != null && !IsHidden()) ShowCampaign(_campaign.Next);
    }

    protected override void OnLateFrame()
    {
        // In a narrow window the landscape takes the upper part. In a wide one the list has the whole height, with the landscape beside it.
        var height = PageLayout.IsWide ? RectTransform.Rect.Height - PageLayout.Above - 3 * PageLayout.Edge : ListHeight;
        if (_scroll.Get<LayoutElement>()?.PreferredHeight != height) _scroll.Size(0, height);
        // A narrow window can be wider than the page, but the shade still begins at the window's edge.
        var beside = PageLayout.IsWide ? PageLayout.Edge : MathF.Max(PageLayout.Edge, (RectTransform.Rect.Width - PageLayout.Width) / 2);
        if (_shade.RectTransform.OffsetMin.X != -beside) _shade.Stretch(-beside, -60, 380, -PageLayout.Above);
        base.OnLateFrame();
        if (_framesToCome > 0 && --_framesToCome == 0) ScrollToPreviouslySavedPosition(animate: false);
    }

    private void Fight() => ViewCommandExecutor.ShowCampaignBattlePreviewPopup(_next.Campaign.id, _next.Index, _next.Type);

    private ColumnLayout Group(string name) => Grid(Section(name, _list), 0);

    private void ShowCampaign((CampaignType Type, CampaignBattlesConfig Campaign, int Index) next)
    {
        var campaign = _player.campaignProgressions.GetCampaign(next.Type, next.Campaign.id)!;
        _title.Say(KalnLocalization.Ui.CampaignTitleTerm(campaign.CampaignId, next.Type));
        _stars.Say(false, "UI/Campaign_StarAmount_AllParts", ("CURRENT_STARS", campaign.GetTotalAmountOfStarsClaimedExcludingTutorialLevels()), ("MAX_STARS", campaign.GetMaxAmountOfStars()));
        _fight.Words.Say("UI/GameModes_Battle", ("NUMBER", next.Index + 1));
        _fight.Show(Cost.Energy(next.Campaign.battles[next.Index].staminaCost, () => campaign.HasStaminaToPlayCampaignBattle(next.Index)));
        // The dot shows that chests can be opened on the map.
        _mapImprovements.OnUpdateGreenDot = () => _player.ImprovementCalculator.GetForCampaignGameModeButton(next.Type, campaign.CampaignId);
        _mapImprovements.UpdateState();
        _liveEvents.Show(campaign.GameMode, interactive: true, RelevantLiveEventsWidget.Context.GameModeScreen);
        _eventsPlate.SetActive(_liveEvents.Count > 0);
        if ((next, PageLayout.IsWide) == _shown) return;
        _next = next;
        _shown = (next, PageLayout.IsWide);
        var (part, heroId) = (next.Index / campaign.LevelsPerPart, _player.UnitProgression.GetUnlockedUnits().MaxBy(it => it.GetPower())!.Id);
        _stage.Camera.Background = CampaignLand.GetHaze(campaign, part);
        _stage.Bring(CampaignLand.Prepare(campaign, part, heroId), () =>
        {
            if (_land != null) Destroy(_land);
            _land = CampaignLand.BuildNear(campaign, part, heroId, PageLayout.IsWide);
            _land.Transform.SetParent(_stage.Transform, false);
        });
        if (PageLayout.IsWide) _stage.Look(new(2, 13, -14), new(3.2f, 2.4f, 9), 36, 0.95f);
        else _stage.Look(new(0, 12, -14), new(-0.6f, 3.4f, 9), 26, 1.5f);
    }
}
