using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>
/// What is told before any battle of a campaign: its name between the ways to its neighbours, its stars, whether one can win, against whom and for what.
/// </summary>
public abstract class ABattlePreviewPopup : HalvesPopup
{
    protected const float FaceSize = 142;
    private const float RewardWidth = 172, SideWidth = 158, WideSideWidth = 400, CloseWidth = 70;

    private Button _previous = null!, _next = null!;
    private readonly Image[] _stars = new Image[CampaignProgression.MAX_STARS];
    private PowerBalance _balance = null!;
    private HorizontalLayout _rule = null!;
    private TextLabel _ruleText = null!;
    private RelevantLiveEventsWidget _liveEvents = null!;
    private readonly List<LayoutElement> _sides = [];
    private SceneObject _left = null!;
    private TextLabel _energyLeft = null!, _ticketsLeft = null!;
    private readonly IntervalScheduler _everySecond = new(1);
    private readonly List<OnlineOfflineButton> _online = [];

    protected override bool StandsBelow => true;
    protected TextLabel Name { get; private set; } = null!;
    protected HorizontalLayout Stars { get; private set; } = null!;
    protected ColumnLayout Rewards { get; private set; } = null!;

    protected virtual ResourceBarContentType[] Takes => [ResourceBarContentType.RaidTicket, ResourceBarContentType.Stamina];

    /// <summary>For the bar that tells what is left. In a wide window each line is needed, and the head tells.</summary>
    protected override float? RoomAbove => PageLayout.IsWide ? null : PageLayout.Above + 14;

    /// <summary>-1 for the battle before, 1 for the one after it.</summary>
    protected abstract void Turn(int by);
    protected virtual void ExplainStars(SceneObject source) => TooltipManager?.ShowBattlePreviewPopup_Info(source, ArrowPosition.Up);

    private void TurnInPlace(int by)
    {
        HoldHead();
        Turn(by);
    }

    // While it is built

    protected void BuildHead()
    {
        var row = Row(Body);
        // Both sides are as wide, with or without their buttons: the name stays in the middle. At the right the way out hangs on the corner.
        var before = Side();
        _previous = Act("", "button.icon", before, () => TurnInPlace(-1), "left");
        BuildWhatIsLeft(before);
        var middle = Stack(row, 4).Grow();
        middle.ChildAlignment = Align.UpperCenter;
        Name = Text("", "title.center", middle);
        Stars = Row(middle, 4);
        Stars.ChildAlignment = Align.MiddleCenter;
        for (var i = 0; i < _stars.Length; i++) _stars[i] = Sign("star", "gold", Stars, 44);
        Stars.Tell(() => ExplainStars(Stars.SceneObject)).TaughtAs(TutorialType.BppInfoButton);
        var after = Side();
        (after.ChildAlignment, after.Padding) = (Align.MiddleRight, new(0, CloseWidth, 0, 0));
        _next = Act("", "button.icon", after, () => TurnInPlace(1), "right");
        _balance = PowerBalance.Create(Body, it => Explain(it, KalnLocalization.Tooltips.BattlePreviewPopup_EnemyPower, ArrowPosition.Up));
        _rule = Row(Body, 16, "pill");
        _rule.Padding = new(18, 18, 10, 10);
        Sign("warning", "gold", _rule, 44);
        _ruleText = Text("", "body", _rule).Grow();
        if (_ruleText.Get<Localize>() == null) _ruleText.SceneObject.Add<Localize>();

        HorizontalLayout Side()
        {
            var side = Row(row, 20);
            _sides.Add(side.SceneObject.Add<LayoutElement>());
            _sides[^1].MinHeight = 88;
            return side;
        }
    }

    private void BuildWhatIsLeft(HorizontalLayout place)
    {
        var left = Row(place, 12);
        _left = left.SceneObject;
        (_energyLeft, _ticketsLeft) = (Left(Cost.Energy(0), ResourceBarContentType.Stamina), Left(Cost.Of(ResourceType.raidTicket, 0), ResourceBarContentType.RaidTicket));

        TextLabel Left(Cost kind, ResourceBarContentType type)
        {
            var (sign, text) = (Sign(kind.Sign, left, 44).NameAtRest(kind.Name), Text("", "number", left).NameAtRest(kind.Name));
            sign.SceneObject.SetActive(Takes.Contains(type));
            text.SceneObject.SetActive(Takes.Contains(type));
            return text;
        }
    }

    /// <returns>Where the enemies stand.</returns>
    protected WidgetList<T> BuildLists<T>(float enemyHeight) where T : PoolableWidget
    {
        var lists = BuildHalves();
        WidgetList<T> enemies = new(this, Grid(Section("UI/BattlePreviewPopup_Enemies", lists), FaceSize, 20).TaughtAs(TutorialType.BppCenterOfEnemiesGrid), FaceSize, enemyHeight);
        Rewards = Grid(Section("UI/BattlePreviewPopup_Rewards", lists), RewardWidth, 20).TaughtAs(TutorialType.BppCenterOfRewards);
        return enemies;
    }

    protected void BuildLiveEvents()
    {
        _liveEvents = RelevantLiveEventsWidget.Create(Body, Inner);
        var player = Menus.Player;
        _liveEvents.Init(player.LiveEventsProgression, player.HeroReleaseEventProgression, player.BattlePassProgression, player.FeatureUnlocker);
    }

    /// <summary>For what may need a connection.</summary>
    protected CostButton OnlineButton(string text, string style, EngineObject parent, Action<SceneObject> onTap, float width = 0)
    {
        var it = CostButton.Create(text, style, parent, () => { }, width);
        var online = OnlineOfflineButton.On(it.Get<Button>()!);
        online.Init(isReady =>
        {
            if (isReady) onTap(it.SceneObject);
        }, FlyoutManager);
        _online.Add(online);
        return it;
    }

    /// <summary>Not for the second of two quick taps on a map: a battle can still be left before it costs anything, a raid cannot.</summary>
    /// <inheritdoc cref="OnlineButton"/>
    protected CostButton RaidButton(string text, EngineObject parent, Action<SceneObject> onTap, float width = 0) => OnlineButton(text, "button.info", parent, it => OnceRead(() => onTap(it))(), width);

    // Each time that it is shown

    /// <summary>In place of their number where a battle knows none.</summary>
    internal const int WithoutStars = -1;

    protected void ShowBattle(int stars, bool hasPrevious, bool hasNext, int playerPower, int enemyPower, int difficultyIndex, List<PossibleReward> rewards, GameMode mode, bool isOnlineOnly,
        bool mayRaid = false)
    {
        ReturnAllTrackedInstancesToPool();
        FpsTracker.GetSingleton().BeginContext("BPP");
        CloseButton.TaughtAs(TutorialType.BppBackButton);
        Fit();
        _previous.SceneObject.SetActive(hasPrevious);
        _next.SceneObject.SetActive(hasNext);
        Stars.SceneObject.SetActive(stars != WithoutStars);
        foreach (var (i, star) in _stars.Index()) star.Color = Theme.Color(i < stars ? "gold" : "panelHigh+10");
        _balance.Show(playerPower, enemyPower, difficultyIndex, Menus.Player.UnitProgression);
        ShowRule(mode);
        var gathered = rewards.Sum();
        // The words of a lesson stand above the panel.
        var tiles = RewardRow.Begin(this, Rewards, gathered.Count, RewardWidth, HalfWidth, isLow: Menus.TutorialStarter.IsAnyTutorialActive());
        foreach (var (i, reward) in gathered.Index())
        {
            var tile = tiles.Add();
            tile.Show(reward, new() { SaysChance = true, SaysName = reward.Reward?.IsDropTable() == true });
            tile.Pop(0.1f + i * 0.05f, 1.2f);
        }
        // What raids bring needs room, and the points of heroes stand among the rewards.
        (_liveEvents.Counted, _liveEvents.HasWords) = mayRaid ? (RelevantLiveEventsWidget.Deed.BattleOrRaid, PageLayout.IsWide) : (RelevantLiveEventsWidget.Deed.Battle, true);
        _liveEvents.Show(mode, true, RelevantLiveEventsWidget.Context.BattleScreen);
        foreach (var button in _online) button.Show(isOnlineOnly);
    }

    /// <summary>What an event changes in battle has to be known before heroes are chosen.</summary>
    private void ShowRule(GameMode mode)
    {
        var rule = Menus.Player.ModifierProgression.GetActiveModifiers<Modifier_BattleEnvironmentAbility>(new Filter_GameMode(mode))?.Find(it => it.Config.locaKey != null);
        _rule.SceneObject.SetActive(rule != null);
        if (rule != null) KalnLocalization.HomeScreenEvents.ModifierDescription(_ruleText.Get<Localize>()!, rule.Config);
    }

    protected void ShowAllies(WidgetList<EnemyWidget> list, List<IUnitModel> allies)
    {
        if (!Menus.Player.FeatureUnlocker.IsFeatureToggleEnabled(FeatureToggle.ShowAlliedUnitsInBPP)) return;
        foreach (var ally in allies) list.Add().Show(ally, isAlly: true);
    }

    protected override void Fit()
    {
        base.Fit();
        foreach (var side in _sides) side.MinWidth = side.PreferredWidth = PageLayout.IsWide ? WideSideWidth : SideWidth;
        _left.SetActive(PageLayout.IsWide);
        ShowWhatIsLeft();
    }

    protected override void OnEnabledRenderingInternal() => ShowWhatIsLeft();

    /// <summary>What battles and raids take is seen, whatever page lies below. The words of a lesson need the place above the panel.</summary>
    private void ShowWhatIsLeft()
    {
        CountWhatIsLeft();
        if (IsHidden()) return;
        var isOver = !PageLayout.IsWide && !Menus.TutorialStarter.IsAnyTutorialActive();
        Menus.resourcesBar.Try(bar => bar.StandOver(isOver && !bar.IsHidden() ? this : null));
        Menus.ShowResources(Takes);
    }

    private void CountWhatIsLeft()
    {
        var player = Menus.Player;
        (_energyLeft.Text, _ticketsLeft.Text) = (Numbers.Write(player.staminaProgression.GetCurrentAmount()), Numbers.Write(player.resourceProgression.GetResourceAmount(ResourceType.raidTicket)));
    }

    /// <summary>Energy comes back while somebody reads.</summary>
    protected override void OnFrame()
    {
        if (_left.ActiveSelf && _everySecond.IsScheduled()) CountWhatIsLeft();
    }

    protected override void OnStartedHiding()
    {
        base.OnStartedHiding();
        Menus.resourcesBar.Try(static bar => bar.StandOver(null));
        Menus.ShowResources();
    }

    protected override void OnFinishedHiding()
    {
        base.OnFinishedHiding();
        foreach (var button in _online) button.Hide();
        _liveEvents.Hide();
    }

    protected void Explain(SceneObject source, ShowTitleDescriptionCallback text, ArrowPosition arrow = ArrowPosition.Down) => TooltipManager?.ShowTitleDescription(source, arrow, text);
}
