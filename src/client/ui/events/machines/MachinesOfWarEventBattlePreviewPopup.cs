using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<MachinesOfWarEventBattlePreviewPopup> machinesOfWarPreview => field ??= Create<MachinesOfWarEventBattlePreviewPopup>();
}

/// <summary>A battle of a machine's run before it begins: who is left of the enemy and how hurt, for what, and who may come. Buttons that are grey tell why when they are tapped.</summary>
public sealed class MachinesOfWarEventBattlePreviewPopup : PanelPopup
{
    public enum PlayButtonState { Enabled = 0, DisabledNotReached = 1, DisabledAlreadyPlayed = 2, DisabledNoActiveRun = 3, DisabledNotEnoughUnits = 4, DisabledLockedPath = 5 }

    public enum RaidButtonState
    {
        Enabled = 0, DisabledNotReached = 1, DisabledAlreadyPlayed = 2, DisabledNoActiveRun = 3, DisabledNotEnoughStars = 4, DisabledNotEnoughRaidTickets = 5, DisabledLockedPath = 6,
    }

    /// <param name="OnPlayBattleTapped">Gets what was tapped, as all others do.</param>
    /// <param name="OnRaidBattleTapped">Also gets the place from which the rewards fly.</param>
    /// <param name="Rewards">Still to be won.</param>
    /// <param name="PlayerPower">Of as many of the strongest heroes as may come.</param>
    /// <param name="EnemyUnitsAccumulatedPower">Of those who are left.</param>
    /// <param name="TurnsNeededForLightningVictory">0 where a quick victory gives nothing more.</param>
    public sealed record ViewData(
        Action<SceneObject> OnPlayBattleTapped, Action<SceneObject, Transform> OnRaidBattleTapped, Action? OnBackButtonTapped, Action? OnCloseButtonTapped, Action OnPreviousBattleTapped,
        Action OnNextBattleTapped, Action<SceneObject> OnEligibleUnitTapped, (List<UnitModelWithHealth> Lineup, UnitModelWithHealth? MachineOfWar) Enemies, List<PossibleReward> Rewards, int TierIndex,
        string BattleId, Rarity Rarity, int Stars, int MaxAmountOfUnitsToBring, int PlayerPower, int EnemyUnitsAccumulatedPower, int DifficultyIndex, int TurnsNeededForLightningVictory,
        bool HasPreviouslyAchievedLightningVictory, int TicketsCostToRaid, bool HasPreviousBattle, bool HasNextBattle, int EligibleUnitAmount, bool IsOnlineOnly, PlayButtonState PlayButtonState,
        RaidButtonState RaidButtonState);

    private const float FaceSize = 142, RewardWidth = 172, RewardHeight = 178, Inner = 952, WideWidth = 2 * Inner + 104, LeastList = 860;

    private ViewData _data = null!;
    private Localize _title = null!;
    private Button _previous = null!, _next = null!;
    private readonly Image[] _stars = new Image[BattleEndScreen.MaxStars];
    private PowerBalance _balance = null!;
    private WidgetList<WoundedEnemyWidget> _enemies = null!;
    private WidgetList<RewardWidget> _rewards = null!;
    private ColumnLayout _rewardPlace = null!;
    private Fact _lightning = null!, _places = null!, _heroes = null!;
    private RelevantLiveEventsWidget _liveEvents = null!;
    private CostButton _raid = null!, _battle = null!;
    private readonly List<OnlineOfflineButton> _online = [];

    protected override float Width => 1032;

    public void Show(ViewData data)
    {
        _data = data;
        ReturnAllTrackedInstancesToPool();
        // In a wide window both lists stand side by side.
        Body.SizeDelta = new(PageLayout.IsWide ? MathF.Min(WideWidth, PageLayout.WidestPanel) : Width, 0);
        KalnLocalization.MachinesOfWar.BattleTitle(_title, data.Rarity, data.TierIndex, data.BattleId);
        _previous.SceneObject.SetActive(data.HasPreviousBattle);
        _next.SceneObject.SetActive(data.HasNextBattle);
        foreach (var (i, star) in _stars.Index()) star.Color = Theme.Color(i < data.Stars ? "gold" : "panelHigh+10");
        _balance.Show(data.PlayerPower, data.EnemyUnitsAccumulatedPower, data.DifficultyIndex);
        foreach (var enemy in data.Enemies.Lineup) _enemies.Add().Show(enemy);
        // It falls with the last of them.
        if (data.Enemies.MachineOfWar is { } machine) _enemies.Add().Show(machine, isMachineOfWar: true, data.Enemies.Lineup.TrueForAll(enemy => enemy.IsDead()));
        foreach (var (i, reward) in BattlePreviewPopup.Gather(data.Rewards).Index())
        {
            var tile = _rewards.Add();
            tile.Show(reward, default);
            tile.Pop(0.1f + i * 0.05f, 1.2f);
        }
        _lightning.SceneObject.SetActive(data.TurnsNeededForLightningVictory > 0);
        _lightning.Say(data.HasPreviouslyAchievedLightningVictory, "UI/BattlePreviewPopup_LightningVictory_Fact", ("ROUNDS", data.TurnsNeededForLightningVictory));
        _places.Say(false, "UI/BattlePreviewPopup_Heroes_Fact", ("AMOUNT", data.MaxAmountOfUnitsToBring));
        _heroes.Say(false, "UI/MoW_Event_HeroesAlive", ("AMOUNT", data.EligibleUnitAmount));
        _liveEvents.Show(GameMode.MachinesOfWarEvent, true, RelevantLiveEventsWidget.Context.BattleScreen);
        _raid.Look(data.RaidButtonState == RaidButtonState.Enabled ? "button.info" : "button.off");
        _raid.Show(new Cost("ticket", "enemy+30", data.TicketsCostToRaid, Menus.Player.resourceProgression.HasResourceAmount(ResourceType.raidTicket, data.TicketsCostToRaid)));
        _battle.Look(data.PlayButtonState == PlayButtonState.Enabled ? "button.primary" : "button.off");
        _battle.Show();
        foreach (var button in _online) button.Show(data.IsOnlineOnly);
        if (IsHidden()) AnimateShow();
    }

    public override void HandleOnBackButtonPressed()
    {
        base.HandleOnBackButtonPressed();
        _data.OnBackButtonTapped?.Invoke();
    }

    public override void HandleOnCloseTapped()
    {
        base.HandleOnCloseTapped();
        _data.OnCloseButtonTapped?.Invoke();
    }

    protected override void OnFinishedHiding()
    {
        base.OnFinishedHiding();
        foreach (var button in _online) button.Hide();
        _liveEvents.Hide();
    }

    protected override void Build()
    {
        BuildTitle();
        _balance = PowerBalance.Create(Body, it => Explain(it, KalnLocalization.Tooltips.BattlePreviewPopup_EnemyPower, ArrowPosition.Up));
        var lists = Grid(Body, LeastList, 24);
        _enemies = new(this, Grid(Section("UI/BattlePreviewPopup_Enemies", lists), FaceSize, 20), FaceSize, WoundedEnemyWidget.HeightOf(FaceSize));
        _rewardPlace = Grid(Section("UI/BattlePreviewPopup_Rewards", lists), RewardWidth, 20);
        _rewards = new(this, _rewardPlace, RewardWidth, RewardHeight);
        var facts = Row(Body, 14);
        _lightning = Fact.Create("energy", "gold", facts, it => Explain(
            it, (title, text) => KalnLocalization.Tooltips.LightningVictory(title, text, _data.TurnsNeededForLightningVictory), ArrowPosition.Down));
        _places = Fact.Create("flag", "text", facts);
        _places.Explain("UI/BattlePreviewPopup_DeployableHeroes_TooltipTitle", "UI/BattlePreviewPopup_DeployableHeroes_TooltipDescription");
        _heroes = Fact.Create("people", "green+20", facts, it => _data.OnEligibleUnitTapped(it));
        _liveEvents = RelevantLiveEventsWidget.Create(Body, Inner);
        var player = Menus.Player;
        _liveEvents.Init(GuiId, WidgetPool, player.LiveEventsProgression, player.HeroReleaseEventProgression, player.BattlePassProgression, player.FeatureUnlocker);
        var buttons = Row(Body, 16);
        _raid = Button("UI/BattlePreviewPopup_Raid", "button.info", buttons, it => _data.OnRaidBattleTapped(it, _rewardPlace.Transform), 330);
        _battle = Button("UI/BattlePreviewPopup_Battle", "button.primary", buttons, it => _data.OnPlayBattleTapped(it)).Grow().Breathe(0.012f);
    }

    private CostButton Button(string text, string style, EngineObject parent, Action<SceneObject> onTap, float width = 0)
    {
        var it = CostButton.Create(text, style, parent, () => { }, width);
        var online = OnlineOfflineButton.On(it.Get<Button>()!);
        online.Init(isReady =>
        {
            if (isReady) onTap(it.SceneObject);
        }, FlyoutManager, WidgetPool);
        _online.Add(online);
        return it;
    }

    private void BuildTitle()
    {
        var row = Row(Body);
        _previous = Act("", "button.icon", row, () => _data.OnPreviousBattleTapped(), "left");
        var middle = Stack(row, 4).Grow();
        middle.ChildAlignment = Align.UpperCenter;
        _title = Text("", "title.center", middle).SceneObject.Add<Localize>();
        var stars = Row(middle, 4);
        stars.ChildAlignment = Align.MiddleCenter;
        for (var i = 0; i < _stars.Length; i++) _stars[i] = Sign("star", "gold", stars, 44);
        stars.Tap(() => TooltipManager?.ShowBattlePreviewPopup_Info(stars.SceneObject, ArrowPosition.Up));
        _next = Act("", "button.icon", row, () => _data.OnNextBattleTapped(), "right");
        // The way out hangs on the corner.
        Shape.New<RectTransform>("Corner", "", row).Size(70, 10);
    }

    private void Explain(SceneObject source, ShowTitleDescriptionCallback text, ArrowPosition arrow) => TooltipManager?.ShowTitleDescription(source, arrow, text);
}

/// <summary>Somebody who stands on the other side, with what earlier battles have left.</summary>
public sealed class WoundedEnemyWidget : PoolableWidget
{
    private const float BarHeight = 34;

    private Image _face = null!, _frame = null!, _crown = null!, _fallen = null!;
    private TextLabel _level = null!;
    private RectProgressBar _health = null!;
    private IUnitModel _unit = null!;

    public static float HeightOf(float width) => width + BarHeight + 6;

    /// <param name="isMachineOfWar">Nobody can hurt it.</param>
    public void Show(UnitModelWithHealth enemy, bool isMachineOfWar = false, bool isFallen = false)
    {
        _unit = enemy.UnitModel;
        isFallen |= !isMachineOfWar && enemy.IsDead();
        var isBoss = _unit.GetProperties().Traits?.Contains(UnitTrait.Boss) == true;
        _face.Sprite = RewardWidget.PictureOf(_unit.Id);
        _face.Color = isFallen ? new(0.4f, 0.43f, 0.55f) : Color.White;
        _frame.Style(isBoss ? "frame.highlight" : "frame.enemy");
        _crown.SceneObject.SetActive(isBoss);
        _fallen.SceneObject.SetActive(isFallen);
        _level.Text = $"{_unit.GetLevel()}";
        _health.SceneObject.SetActive(!isMachineOfWar && !isFallen);
        _health.Init(Math.Max(1, enemy.MaxHealth), updateText: true);
        _health.ImmediatelySetValue(enemy.RemainingHealth);
    }

    protected override void Build()
    {
        _face = Shape.New<Image>("Face", "", this).Stretch(0, BarHeight + 6, 0, 0);
        _frame = Shape.New<Image>("Frame", "frame.enemy", _face).Stretch(-4, -4, -4, -4);
        _crown = Sign("crown", "gold", _face, Align.UpperLeft, -8, 12, 52);
        _fallen = Sign("bone", "enemy+35", _face, Align.MiddleCenter, 0, 0, 84);
        _level = Text("", "number.center", Panel("plate", _face, Align.UpperRight, 8, 8, 56, 50), Align.MiddleCenter, 0, 0, 52, 38, Align.MiddleCenter);
        _health = RectProgressBar.Create(this, Align.LowerCenter, 0, 0, RectTransform.SizeDelta.X, BarHeight, "bar.fill.enemy");
        _health.Text.Stretch();
        this.Tap(() => TooltipManager?.ShowBattlePreviewPopup_EnemyInfo(SceneObject, _unit, null));
    }
}
