using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<BattlePreviewPopup> battlePreviewPopup => field ??= Create<BattlePreviewPopup>();
}

/// <summary>What a player is told before a battle of a campaign: whether one can win, against whom, for what, and what it costs. It decides nothing itself.</summary>
public sealed class BattlePreviewPopup : PanelPopup
{
    /// <param name="allies">Units that fight beside the player's.</param>
    /// <param name="maxAmountOfUnitsToBring">Heroes.</param>
    /// <param name="playerPower">Of as many of the strongest heroes that may fight.</param>
    /// <param name="turnsNeededForLightningVictory">0 where a quick victory gives nothing more.</param>
    /// <param name="battleIndex">From 1.</param>
    /// <param name="eligibleUnitAmount">Heroes of the player who may fight.</param>
    /// <param name="spawnpointAmount">Places on the board.</param>
    public sealed record BattlePreviewPopupData(
        List<IUnitModel> enemies, List<IUnitModel> allies, List<PossibleReward> rewards, int maxAmountOfUnitsToBring, int playerPower, int enemyUnitsAccumulatedPower,
        int difficultyIndex, int energyCostToStartBattle, int turnsNeededForLightningVictory, bool hasPreviouslyAchievedLightningVictory, string campaignId, int battleIndex,
        int stars, bool isRaidEnabled, int ticketsCostToRaid, int energyCostToRaid, bool hasPreviousBattle, bool hasNextBattle, CampaignType campaignType, int eligibleUnitAmount,
        bool isOnlineOnly, int spawnpointAmount);

    private const float FaceSize = 142, RewardWidth = 172, RewardHeight = 178, Inner = 952, WideWidth = 2 * Inner + 104, LeastList = 860;

    private BattlePreviewPopupData _data = null!;
    private Action<bool>? _onPlayBattleTapped;
    private Action? _onRaidTapped, _onBackButtonTapped, _onCloseButtonTapped, _onPreviousBattleTapped, _onNextBattleTapped;
    private Action<SceneObject>? _onEligibleUnitTapped;

    private TextLabel _title = null!;
    private Button _previous = null!, _next = null!;
    private Image _elite = null!;
    private readonly Image[] _stars = new Image[BattleEndScreen.MaxStars];
    private PowerBalance _balance = null!;
    private WidgetList<EnemyWidget> _enemies = null!;
    private WidgetList<RewardWidget> _rewards = null!;
    private Fact _lightning = null!, _heroes = null!;
    private CampaignTokens _tokens = null!;
    private RelevantLiveEventsWidget _liveEvents = null!;
    private CostButton _raid = null!, _battle = null!;
    private OnlineOfflineButton _start = null!;
    private TextLabel _raidHint = null!;
    private WidgetList<HeroStepWidget> _steps = null!;
    private SceneObject _stepsGroup = null!;

    protected override float Width => 1032;

    public void Show(
        BattlePreviewPopupData data, Action<bool>? onPlayBattleTapped, Action? onRaidTapped, Action? onBackButtonTapped, Action? onCloseButtonTapped, Action? onPreviousBattleTapped,
        Action? onNextBattleTapped, ICampaignTokenProgression? campaignTokenProgression, Action<SceneObject>? onEligibleUnitTapped)
    {
        (_data, _onPlayBattleTapped, _onRaidTapped, _onBackButtonTapped, _onCloseButtonTapped) = (data, onPlayBattleTapped, onRaidTapped, onBackButtonTapped, onCloseButtonTapped);
        (_onPreviousBattleTapped, _onNextBattleTapped, _onEligibleUnitTapped) = (onPreviousBattleTapped, onNextBattleTapped, onEligibleUnitTapped);
        ReturnAllTrackedInstancesToPool();

        // In a wide window both lists stand side by side, each as wide as upright if there is room.
        Body.SizeDelta = new(PageLayout.IsWide ? MathF.Min(WideWidth, PageLayout.WidestPanel) : Width, 0);
        _title.Say("UI/BattlePreviewPopup_Title", ("THEME", KalnLocalization.Ui.CampaignTitleTerm(data.campaignId, data.campaignType)), ("BATTLE_INDEX", data.battleIndex));
        _elite.SceneObject.SetActive(data.campaignType.IsElite());
        _previous.SceneObject.SetActive(data.hasPreviousBattle);
        _next.SceneObject.SetActive(data.hasNextBattle);
        foreach (var (i, star) in _stars.Index()) star.Color = Theme.Color(i < data.stars ? "gold" : "panelHigh+10");
        _balance.Show(data.playerPower, data.enemyUnitsAccumulatedPower, data.difficultyIndex);
        foreach (var enemy in data.enemies) _enemies.Add().Show(enemy, isAlly: false);
        if (Menus.Player.FeatureUnlocker.IsFeatureToggleEnabled(FeatureToggle.ShowAlliedUnitsInBPP))
            foreach (var ally in data.allies) _enemies.Add().Show(ally, isAlly: true);
        foreach (var (i, reward) in Gather(data.rewards).Index())
        {
            var tile = _rewards.Add();
            tile.Show(reward, default);
            tile.Pop(0.1f + i * 0.05f, 1.2f);
        }

        _lightning.SceneObject.SetActive(data.turnsNeededForLightningVictory > 0);
        _lightning.Say(data.hasPreviouslyAchievedLightningVictory, "UI/BattlePreviewPopup_LightningVictory_Fact", ("ROUNDS", data.turnsNeededForLightningVictory));
        _heroes.Say(false, "UI/BattlePreviewPopup_Heroes_Fact", ("AMOUNT", data.spawnpointAmount));
        _tokens.Show(campaignTokenProgression);
        _liveEvents.Show(data.campaignType.ToGameMode(), true, RelevantLiveEventsWidget.Context.BattleScreen);

        var (energy, tickets) = (Menus.Player.staminaProgression, Menus.Player.resourceProgression);
        _battle.Show(new Cost("energy", "green", data.energyCostToStartBattle, energy.CanSpend(data.energyCostToStartBattle)));
        _start.Show(data.isOnlineOnly);
        _raid.SceneObject.SetActive(data.isRaidEnabled);
        _raid.Show(
            new("energy", "green", data.energyCostToRaid, energy.CanSpend(data.energyCostToRaid)),
            new("ticket", "enemy+30", data.ticketsCostToRaid, tickets.HasResourceAmount(ResourceType.raidTicket, data.ticketsCostToRaid)));
        _raidHint.SceneObject.SetActive(!data.isRaidEnabled && Menus.Player.FeatureUnlocker.HasUnlockedRaids());
        // Before a battle that may be lost: what can be done about it at once.
        var step = data.difficultyIndex == 0 ? null : HeroStep.Find(Menus.Player, [], 1).Find(it => it.IsReady);
        _stepsGroup.SetActive(step != null);
        if (step != null) _steps.Add().Show(step, GoTo);
        if (IsHidden()) AnimateShow();
    }

    private void GoTo(HeroStep step)
    {
        ImmediatelyHide();
        ViewCommandExecutor.ToHeroCollectionTab(step.UnitId);
    }

    public override void HandleOnBackButtonPressed()
    {
        base.HandleOnBackButtonPressed();
        _onBackButtonTapped?.Invoke();
    }

    public override void HandleOnCloseTapped()
    {
        base.HandleOnCloseTapped();
        _onCloseButtonTapped?.Invoke();
    }

    /// <summary>What comes several times for the same reason stands there once.</summary>
    internal static IEnumerable<PossibleReward> Gather(List<PossibleReward> rewards) =>
        rewards.GroupBy(it => (it.Source, it.Reward?.Type, it.Reward?.Id, it.Probability, it.MinAmount != it.MaxAmount)).Select(same => same.First() with
        {
            Reward = same.First().Reward?.WithAmount(same.Sum(it => it.Reward!.Amount)),
            MinAmount = same.Sum(it => it.MinAmount), MaxAmount = same.Sum(it => it.MaxAmount),
        });

    protected override void OnFinishedHiding()
    {
        base.OnFinishedHiding();
        _start.Hide();
        _liveEvents.Hide();
    }

    protected override void Build()
    {
        BuildTitle();
        _balance = PowerBalance.Create(Body, it => Explain(it, "EnemyPower"));

        var lists = Grid(Body, LeastList, 24);
        var enemies = Section("UI/BattlePreviewPopup_Enemies", lists);
        _enemies = new(this, Grid(enemies, FaceSize, 20), FaceSize, FaceSize + 26);
        var rewards = Section("UI/BattlePreviewPopup_Rewards", lists);
        var grid = Grid(rewards, RewardWidth, 20);
        _rewards = new(this, grid, RewardWidth, RewardHeight);

        var below = Grid(Body, LeastList, 24);
        var known = Stack(below, 16);
        var facts = Row(known, 16);
        _lightning = Fact.Create("energy", "gold", facts, it => TooltipManager?.ShowTitleDescription(
            it, ArrowPosition.Down, (title, text) => KalnLocalization.Tooltips.LightningVictory(title, text, _data.turnsNeededForLightningVictory)));
        _heroes = Fact.Create("people", "text", facts, it => _onEligibleUnitTapped?.Invoke(it));
        _tokens = CampaignTokens.Create(Body, Inner);
        _tokens.Init(TooltipManager!);
        _liveEvents = RelevantLiveEventsWidget.Create(Body, Inner);
        var player = Menus.Player;
        _liveEvents.Init(GuiId, WidgetPool, player.LiveEventsProgression, player.HeroReleaseEventProgression, player.BattlePassProgression, player.FeatureUnlocker);

        _raidHint = Text("UI/BattlePreviewPopup_RaidHint", "caption", known);
        var steps = Stack(below, 10);
        _stepsGroup = steps.SceneObject;
        _steps = new(this, steps);
        var buttons = Row(Body, 16);
        _raid = CostButton.Create("UI/BattlePreviewPopup_Raid", "button.info", buttons, () => _onRaidTapped?.Invoke(), width: 330);
        _battle = CostButton.Create("UI/BattlePreviewPopup_Battle", "button.primary", buttons, () => { }).Grow();
        _battle.Breathe(0.012f);
        _start = OnlineOfflineButton.On(_battle.Get<Button>()!);
        _start.Init(isReady =>
        {
            if (isReady) _onPlayBattleTapped?.Invoke(true);
        }, FlyoutManager, WidgetPool);
    }

    private void BuildTitle()
    {
        var row = Row(Body);
        _previous = Act("", "button.icon", row, () => _onPreviousBattleTapped?.Invoke(), "left");
        var middle = Stack(row, 4).Grow();
        middle.ChildAlignment = Align.UpperCenter;
        _title = Text("", "title.center", middle);
        var stars = Row(middle, 4);
        stars.ChildAlignment = Align.MiddleCenter;
        _elite = Sign("devil", "enemy+20", stars, 44);
        for (var i = 0; i < _stars.Length; i++) _stars[i] = Sign("star", "gold", stars, 44);
        stars.Tap(() => TooltipManager?.ShowBattlePreviewPopup_Info(stars.SceneObject, ArrowPosition.Up));
        _next = Act("", "button.icon", row, () => _onNextBattleTapped?.Invoke(), "right");
        // The way out hangs on the corner.
        Shape.New<RectTransform>("Corner", "", row).Size(70, 10);
    }

    private void Explain(SceneObject source, string what) => TooltipManager?.ShowTitleDescription(source, ArrowPosition.Up, (title, text) =>
    {
        title.Show($"UI/BattlePreviewPopup_{what}_TooltipTitle");
        text.Show($"UI/BattlePreviewPopup_{what}_TooltipDescription");
    });
}

/// <summary>Somebody who stands on the other side, with the level.</summary>
public sealed class EnemyWidget : PoolableWidget
{
    private Image _face = null!, _frame = null!, _crown = null!;
    private TextLabel _level = null!;
    private IUnitModel _unit = null!;

    public void Show(IUnitModel unit, bool isAlly)
    {
        (_unit, _face.Sprite) = (unit, RewardWidget.PictureOf(unit.Id));
        var isBoss = unit.GetProperties().Traits?.Contains(UnitTrait.Boss) == true;
        _frame.Style(isBoss ? "frame.highlight" : isAlly ? "frame.own" : "frame.enemy");
        _crown.SceneObject.SetActive(isBoss);
        _level.Text = $"{unit.GetLevel()}";
    }

    protected override void Build()
    {
        _face = Shape.New<Image>("Face", "", this).Stretch(0, 26, 0, 0);
        _frame = Shape.New<Image>("Frame", "frame.enemy", _face).Stretch(-4, -4, -4, -4);
        _crown = Sign("crown", "gold", _face, Align.UpperLeft, -8, 12, 52);
        _level = Text("", "number.center", Panel("plate", _face, Align.LowerCenter, 0, -26, 68, 60), Align.MiddleCenter, 0, 0, 60, 42, Align.MiddleCenter);
        this.Tap(() => TooltipManager?.ShowBattlePreviewPopup_EnemyInfo(SceneObject, _unit, null));
    }
}
