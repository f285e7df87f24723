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

    /// <summary>Is there again after a battle.</summary>
    private readonly KalnGameModes.State _gameModes = new();
}

/// <summary>Where to fight: the campaign goes on with one tap; below it what is always there, what ends soon, all campaigns, and what is still locked or far away.</summary>
[Route(ScreenType.BattleGameModes)]
public sealed class KalnGameModes : PageScreen, IGuildBossStateChangedListener, IGuildWarsStateChangedListener
{
    /// <summary>How far down the list the player was.</summary>
    public sealed class State { public Vector2? LastScrollRectPosition; }

    /// <summary>By which servers know what was tapped.</summary>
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

    /// <summary>The battle tab leads here again.</summary>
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

    /// <summary>Whoever is there already and taps the tab again wants to see the beginning.</summary>
    public override void Show()
    {
        var wasHidden = IsHidden();
        var isThere = !wasHidden && RenderStatus == RenderStatus.Rendering;
        // What stood in the list before is still there in the first one.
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

    /// <summary>Lessons point at what stands at the top.</summary>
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

    /// <summary>League and season are known only once the server has told them, and the next season once it has begun.</summary>
    private void BringArena()
    {
        if (_isAskingForArena || !_player.FeatureUnlocker.HasUnlockedPvp() || _player.pvpProgression.DidFetchPvpDataInThisSession() && _player.pvpProgression.GetSeasonCycleStep() != PvpSeasonCycleStep.DidEnd) return;
        _isAskingForArena = true;
        _askingForArena.Restart();
        var (token, request) = ((_cancelOnHide = new()).Token, _player.pvpProgression.RefreshPvpDataAsync());
        // Nobody has to wait for an answer that may never come.
        request.GetAwaiter().OnCompleted(() =>
        {
            _isAskingForArena = false;
            if (request.Exception is { } exception) Log.Exception(exception);
            else if (!token.IsCancellationRequested && !request.Result.HasError()) Refresh();
        });
    }

    /// <summary>Whoever goes on looking need not come again for what the server did not tell at first.</summary>
    protected override void OnFrame()
    {
        if (IsHidden()) return;
        if (_askingForArena.IsScheduled()) BringArena();
        // Live events are there again after a lesson.
        if (_isTaught != Menus.TutorialStarter.IsAnyTutorialActive()) Refresh();
        // Those that only make battles worth more have no card that would notice their end.
        else if (_everySecond.IsScheduled() && !_shownLiveEvents.SequenceEqual(GetLiveEvents())) Menus.Refresh();
    }

    private IEnumerable<(LiveEventId, LiveEventState)> GetLiveEvents() =>
        _player.LiveEventsProgression.GetAllCurrentlyVisibleLiveEventsWithModuleOfType<LiveEventProgressionDataModule>().Select(it => (it.liveEventId, it.GetState(_player.TimeSource)));

    // What the guild does is seen at once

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
        // It may have begun just now.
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

    /// <summary>Which place the guild has is told on its card. The war before may have changed it.</summary>
    private void BringWar()
    {
        var (seasons, war) = (_player.GuildWarProgression, _player.GuildWarPhaseProgression);
        if (!war.IsGuildWarActive() || war.GetGuildWarId() is not { } id || id == _rankedInWar || seasons.GetCurrentSeasonConfig() is not { } season) return;
        _rankedInWar = id;
        seasons.FetchSeasonLeaderboard(season.season, answer =>
        {
            // The next look at the page asks again.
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
        // On bare land they would be taken for a part of it.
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

        // The ground reaches beyond the edges of the window.
        var ground = Shape.New<Image>("Ground", "sheet", Body).Stretch(-PageLayout.Edge - 12, -PageLayout.Edge - 12, -PageLayout.Edge - 12, -16);
        (ground.SceneObject.Add<LayoutElement>().Ignore, ground.RaycastTarget) = (true, true);
        _list = Scroll(Body, leastWidth: 900, spacing: 18).RectTransform;
        _scroll = _list.GetInParents<ScrollRect>(true)!;
        // The button above leads to the campaign as well; to what stands here no other way does.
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
        // Modes stay; what else stands among them is made anew.
        foreach (var old in _events.Transform.Where(it => it.Get<AGameModeButton>() == null).ToArray()) Destroy(old.SceneObject);
        foreach (var it in new PointsOfInterest(_player, ViewCommandExecutor, Menus.navigation.Has).GetExtraRewards())
            it.Show(_events, 490, EventHeight).Flow();
        foreach (var button in _buttons)
        {
            button.SceneObject.SetActive(button.IsThere);
            if (!button.IsThere) continue;
            var group = (button is GameModeCampaignSection ? _campaigns : !button.GameModeIsUnlocked() || button.IsFarAway ? _locked : button.TimeLeft == null ? _open : _events).Transform;
            button.Transform.SetParent(group, false);
            // Posters are new each time and stand first all the same, so that nothing changes its place while the player looks.
            button.Transform.SiblingIndex = group.ChildCount - 1;
            button.Show();
        }
        foreach (var group in (ReadOnlySpan<ColumnLayout>)[_campaigns, _events, _open, _locked])
        {
            var count = group.Transform.Count(it => it.SceneObject.ActiveSelf);
            group.Transform.Parent!.SceneObject.SetActive(count > 0);
            // No row is left half empty without need.
            group.LeastWidth = count == 1 ? 900 : group == _events || group == _campaigns || count is 2 or 4 ? 440 : 300;
        }
    }

    /// <summary>The land is seen from elsewhere then.</summary>
    protected override void OnRectChanged()
    {
        base.OnRectChanged();
        if (_shown is { } shown && shown.IsWide != PageLayout.IsWide && _campaign != null && !IsHidden()) ShowCampaign(_campaign.Next);
    }

    protected override void OnLateFrame()
    {
        // Upright the land has the upper part; beside it there is room for all.
        var height = PageLayout.IsWide ? RectTransform.Rect.Height - PageLayout.Above - 3 * PageLayout.Edge : ListHeight;
        if (_scroll.Get<LayoutElement>()?.PreferredHeight != height) _scroll.Size(0, height);
        // An upright window can be wider than the page; the shade begins at its edge all the same.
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
        // Chests wait there.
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
