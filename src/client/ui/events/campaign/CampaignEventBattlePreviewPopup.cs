using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<CampaignEventBattlePreviewPopup> campaignEventPreview => field ??= Create<CampaignEventBattlePreviewPopup>();
}

/// <summary>A battle of a campaign event before it begins: against whom, for what, at what cost. Buttons that are grey tell why when they are tapped.</summary>
public sealed class CampaignEventBattlePreviewPopup : PanelPopup
{
    /// <summary>With missing heroes it still looks ready, and a tap leads on to where they are.</summary>
    public enum PlayButtonState { Enabled = 0, DisabledNotReached = 1, DisabledAlreadyPlayed = 2, EnabledMissingRequiredCharacters = 3, DisabledNoCampaignSelected = 4 }

    public enum RaidButtonState
    {
        Enabled = 0, DisabledNotReached = 1, DisabledAlreadyPlayed = 2, DisabledNotEnoughStars = 3, DisabledNotEnoughRaidTickets = 4, DisabledNoCampaignSelected = 5, DisabledNoLightningVictory = 6,
    }

    /// <param name="Info">Whom the player meets.</param>
    /// <param name="Rewards">Still to be won.</param>
    /// <param name="PlayerPower">Of as many of the strongest heroes as may come.</param>
    /// <param name="OnPlayBattleTapped">Gets what was tapped, as all others do.</param>
    /// <param name="OnTurn">To the battle before or after it.</param>
    public sealed record ViewData(
        CampaignEventBattleData Battle, CampaignBattleInfo Info, List<PossibleReward> Rewards, int PlayerPower, CampaignEventsProgressPointsConfigEntryDto PointsConfig, int TicketsCostToRaid,
        int TicketsCostToLightningRaid, bool HasPreviousBattle, bool HasNextBattle, bool IsOnlineOnly, ICampaignTokenProgression? CampaignTokenProgression, Action<SceneObject> OnPlayBattleTapped,
        Action<SceneObject> OnRaidTapped, Action<SceneObject> OnLightningRaidTapped, Action<int> OnTurn, Action<SceneObject> OnEligibleUnitTapped, Action<SceneObject> OnLockedCampaignBannerTapped,
        PlayButtonState PlayButtonState, RaidButtonState RaidButtonState, RaidButtonState LightningRaidButtonState);

    private const float FaceSize = 142, RewardWidth = 172, RewardHeight = 178, Inner = 952, WideWidth = 2 * Inner + 104, LeastList = 860;

    private ViewData _data = null!;
    private Localize _title = null!;
    private Button _previous = null!, _next = null!;
    private readonly Image[] _stars = new Image[BattleEndScreen.MaxStars];
    private PowerBalance _balance = null!;
    private WidgetList<EnemyWidget> _enemies = null!;
    private WidgetList<RewardWidget> _rewards = null!;
    private Fact _rarity = null!, _lightning = null!, _heroes = null!, _points = null!;
    private CampaignTokens _tokens = null!;
    private RelevantLiveEventsWidget _liveEvents = null!;
    private Button _unlockBanner = null!;
    private readonly List<OnlineOfflineButton> _online = [];
    private CostButton _raid = null!, _lightningRaid = null!, _battle = null!;

    protected override float Width => 1032;

    public void Show(ViewData data)
    {
        _data = data;
        ReturnAllTrackedInstancesToPool();
        var (config, state, info) = (data.Battle.Config, data.Battle.State, data.Info);
        // In a wide window both lists stand side by side.
        Body.SizeDelta = new(PageLayout.IsWide ? MathF.Min(WideWidth, PageLayout.WidestPanel) : Width, 0);
        ShowTitle(config, info.Boss);
        _previous.SceneObject.SetActive(data.HasPreviousBattle);
        _next.SceneObject.SetActive(data.HasNextBattle);
        foreach (var (i, star) in _stars.Index()) star.Color = Theme.Color(i < state.Stars ? "gold" : "panelHigh+10");
        _balance.Show(data.PlayerPower, info.EnemyPower, info.DifficultyIndex);
        if (info.Boss != null) _enemies.Add().Show(info.Boss, isAlly: false);
        foreach (var enemy in info.Enemies) _enemies.Add().Show(enemy, isAlly: false);
        if (Menus.Player.FeatureUnlocker.IsFeatureToggleEnabled(FeatureToggle.ShowAlliedUnitsInBPP))
            foreach (var ally in info.Allies) _enemies.Add().Show(ally, isAlly: true);
        foreach (var (i, reward) in BattlePreviewPopup.Gather(data.Rewards).Index())
        {
            var tile = _rewards.Add();
            tile.Show(reward, default);
            tile.Pop(0.1f + i * 0.05f, 1.2f);
        }
        _lightning.SceneObject.SetActive(config.LightningVictory > 0);
        _lightning.Say(state.LightningVictoryAchieved, "UI/BattlePreviewPopup_LightningVictory_Fact", ("ROUNDS", config.LightningVictory));
        _heroes.Say(false, "UI/BattlePreviewPopup_Heroes_Fact", ("AMOUNT", config.Spawnpoints));
        _rarity.Say(false, KalnLocalization.Units.ColouredRarityNameTerm(config.Rarity));
        _points.Say(false, "UI/LinearHeroEvent_EventScore", ("AMOUNT", data.PointsConfig.@base));
        _tokens.Show(data.CampaignTokenProgression);
        _liveEvents.Show(GameMode.CampaignEvent, true, RelevantLiveEventsWidget.Context.BattleScreen);
        ShowButtons(config.StaminaCost);
        if (IsHidden()) AnimateShow();
    }

    private void ShowTitle(CampaignEventBattleConfigData config, IUnitModel? boss)
    {
        var id = config.BattleId ?? "";
        if (config.CampaignBattleType == CampaignBattleType.boss && boss != null) KalnLocalization.CampaignEvent.BattlePreviewPopup_BossTitle(_title, boss.VisualId);
        else if (config.CampaignBattleType == CampaignBattleType.challenge) KalnLocalization.CampaignEvent.BattlePreviewPopup_ChallengeTitle(_title, id);
        else KalnLocalization.CampaignEvent.BattlePreviewPopup_Title(_title, id, config.Location.DifficultyMode);
    }

    private void ShowButtons(int staminaCost)
    {
        Cost energy = new("energy", "green", staminaCost, Menus.Player.staminaProgression.CanSpend(staminaCost));
        _battle.Look(_data.PlayButtonState is PlayButtonState.Enabled or PlayButtonState.EnabledMissingRequiredCharacters ? "button.primary" : "button.off");
        _battle.Show(energy);
        ShowRaid(_raid, _data.RaidButtonState, _data.TicketsCostToRaid);
        ShowRaid(_lightningRaid, _data.LightningRaidButtonState, _data.TicketsCostToLightningRaid);
        _unlockBanner.SceneObject.SetActive(_data.PlayButtonState == PlayButtonState.EnabledMissingRequiredCharacters);
        foreach (var button in _online) button.Show(_data.IsOnlineOnly);

        void ShowRaid(CostButton button, RaidButtonState state, int tickets)
        {
            button.Look(state == RaidButtonState.Enabled ? "button.info" : "button.off");
            button.Show(energy, new("ticket", "enemy+30", tickets, Menus.Player.resourceProgression.HasResourceAmount(ResourceType.raidTicket, tickets)));
        }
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
        _enemies = new(this, Grid(Section("UI/BattlePreviewPopup_Enemies", lists), FaceSize, 20), FaceSize, FaceSize + 26);
        _rewards = new(this, Grid(Section("UI/BattlePreviewPopup_Rewards", lists), RewardWidth, 20), RewardWidth, RewardHeight);
        var facts = Row(Body, 14);
        _rarity = Fact.Create("crown", "gold", facts, it => Explain(it, (title, text) =>
        {
            title.Show(KalnLocalization.Units.ColouredRarityNameTerm(_data.Battle.Config.Rarity));
            KalnLocalization.CampaignEvent.RarityLabelTooltipDescription(text, _data.Battle.Config.Rarity);
        }));
        _lightning = Fact.Create("energy", "gold", facts, it => Explain(
            it, (title, text) => KalnLocalization.CampaignEvent.LightningVictory(title, text, _data.Battle.Config.LightningVictory ?? 0, _data.PointsConfig.lightningVictory)));
        _heroes = Fact.Create("people", "text", facts, it => _data.OnEligibleUnitTapped(it));
        _points = Fact.Create("trophy", "gold", facts, ExplainPoints);
        _tokens = CampaignTokens.Create(Body, Inner);
        _tokens.Init(TooltipManager!);
        _liveEvents = RelevantLiveEventsWidget.Create(Body, Inner);
        var player = Menus.Player;
        _liveEvents.Init(GuiId, WidgetPool, player.LiveEventsProgression, player.HeroReleaseEventProgression, player.BattlePassProgression, player.FeatureUnlocker);
        _unlockBanner = Act("CampaignEvents/Ce_Banner_UnlockCondition_Label", "button", Body, () => _data.OnLockedCampaignBannerTapped(_unlockBanner.SceneObject), "lock");

        var raids = Row(Body, 16);
        _raid = Button("UI/BattlePreviewPopup_Raid", "button.info", raids, it => _data.OnRaidTapped(it)).Grow();
        _lightningRaid = Button("CampaignEvents/Ce_BPP_LightningRaid", "button.info", raids, it => _data.OnLightningRaidTapped(it)).Grow();
        _battle = Button("UI/BattlePreviewPopup_Battle", "button.primary", Body, it => _data.OnPlayBattleTapped(it)).Breathe(0.012f);
    }

    private CostButton Button(string text, string style, EngineObject parent, Action<SceneObject> onTap)
    {
        var it = CostButton.Create(text, style, parent, () => { });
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
        _previous = Act("", "button.icon", row, () => _data.OnTurn(-1), "left");
        var middle = Stack(row, 4).Grow();
        middle.ChildAlignment = Align.UpperCenter;
        _title = Text("", "title.center", middle).SceneObject.Add<Localize>();
        var stars = Row(middle, 4);
        stars.ChildAlignment = Align.MiddleCenter;
        for (var i = 0; i < _stars.Length; i++) _stars[i] = Sign("star", "gold", stars, 44);
        stars.Tap(() => ExplainPoints(stars.SceneObject));
        _next = Act("", "button.icon", row, () => _data.OnTurn(1), "right");
        // The way out hangs on the corner.
        Shape.New<RectTransform>("Corner", "", row).Size(70, 10);
    }

    private void ExplainPoints(SceneObject source) =>
        TooltipManager?.ShowCampaignEventBattlePreviewPopup_Info(source, ArrowPosition.Up, _data.PointsConfig, _data.Battle.Config.CampaignBattleType);

    private void Explain(SceneObject source, ShowTitleDescriptionCallback text, ArrowPosition arrow = ArrowPosition.Down) => TooltipManager?.ShowTitleDescription(source, arrow, text);
}
