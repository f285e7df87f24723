using Engine;
using Engine.Views;
using KalnBattle;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>The group for matches of developers. Those who use the same name only meet each other, optionally with different versions of the rules.</summary>
    internal (string Group, bool IgnoresRules) MatchGroup { get; set; } = ("", false);

    public IMenu<SyncPvpEventScreen> syncPvpEventScreen => field ??= navigation.CreateMenu<SyncPvpEventScreen>();
}

/// <summary>
/// The page of a live event with matches against other players. Ranked matches cost a token and change the points, redemption matches bring back lost points, and in practice nothing is at stake.
/// </summary>
[Route(ScreenType.SyncPvpEvent)]
public sealed class SyncPvpEventScreen : AHeroEventScreen
{
    private const int RewardsTabIndex = 0, LeaderboardTabIndex = 1;
    private const float RewardWidth = 190, RewardHeight = 236, Gap = 16, AvatarSize = 60;

    private Fact _points = null!, _rules = null!;
    private WidgetList<PlayerAvatarWidget> _avatar = null!;
    private TextLabel _playerName = null!;
    private FeaturedHeroPreviewWidget _featuredHero = null!;
    private LeaderboardPositionWidget _position = null!;
    private Transform _more = null!;
    private UI_Tabs _tabs = null!;
    private SceneObject _buttons = null!, _progress = null!, _machines = null!, _factionWar = null!;
    private TextLabel _over = null!, _wayToStars = null!;
    private CostButton _ranked = null!;
    private Button _claim = null!, _unranked = null!, _redemption = null!;
    private SceneObject _priceOfRedemption = null!;
    private TextLabel _gemsForRedemption = null!;
    private readonly IntervalScheduler _everySecond = new(1);
    private readonly List<SceneObject> _offlineSigns = [];
    private ISynchronousNetwork? _network;
    private StaminaTokensWidget _tokens = null!;
    private TieredProgressRewardsWidget _way = null!;
    private WidgetList<SummoningPortalRewardInspectionWidget> _rewards = null!;
    private LiveEventLeaderboardScreen _leaderboard = null!;
    private bool _isOpening, _wasRunning;
    private (int Won, int Lost) _seenPoints;

    private ISyncPvpProgression Matches => Player.SyncPvpProgression;
    /// <summary>The greatest number of points for a victory. In a faction war it includes those of the faction with the highest bonus.</summary>
    private int MostStars => Matches.GetMaxPossiblePointsForWin(UnitRarity.Common) + (Matches.GetAllowedFactions()?.Max(Matches.GetExtraPointsForFaction) ?? 0);
    private TieredProgressRewardsEventModuleData? Road => Matches.TryGetVisibleLiveEvent(out _, out _, out var road) ? road : null;
    private bool CanClaim => Road is { } road && Player.TieredProgressRewardsProgression.GetProgress(road.uuid) is { HasClaimableReward: true };
    private (int Won, int Lost) Points => Matches.TryGetVisibleLiveEvent(out _, out var module, out _) ? (module!.points, Matches.GetCurrentRedemptionPoolAmount()) : default;
    private bool HaveMachines => Matches.TryGetVisibleLiveEvent(out _, out var module, out _) && module!.supportsMachinesOfWar;
    private SyncPvpRuleSet Rules => Matches.TryGetVisibleLiveEvent(out _, out var module, out _) ? module!.ruleset : default;

    protected override string Title => "UI/SyncPvp_GameModeButton_Title";
    protected internal override IReadOnlyList<ResourceBarContentType> Resources => WithAmmoForDuels;
    protected override bool HasRewardsLeft => CanClaim;
    protected override float HeightAboveList => 104 + (_buttons.ActiveSelf ? _buttons.Get<RectTransform>()!.Rect.Height + Gap : 0);

    public override void Show()
    {
        Matches.StartCurrentLiveEventIfNecessary();
        Matches.TryHandleLingeringGames();
        (_isOpening, _wasRunning, _seenPoints) = (true, false, Points);
        ForgetConnection();
        if ((_network = Menus.Battles?.ConnectLiveMatches()) is { } network) network.OnConnectionChanged += HandleConnectionChanged;
        _tabs.SetActiveTab(RewardsTabIndex);
        base.Show();
        _isOpening = false;
        _leaderboard.LoadLeaderboard(Refresh);
        _position.Show(LeaderboardPositionWidget.UpdateMode.KeepOldValueUntilNewFetched);
        // Rewards of the track are claimed by themselves. Those of the ranking follow afterwards.
        if (CanClaim) Claim();
        else ShowRewardsOfRanking();
    }

    /// <summary>The place above the tabs is taken from the loaded list, so that both are the same.</summary>
    private void HandleOnRankingLoaded()
    {
        if (_leaderboard.Loaded is { } places) _position.ShowLoaded(places);
        Refresh();
    }

    private void ShowRewardsOfRanking()
    {
        if (Matches.TryGetVisibleLiveEvent(out var liveEvent, out _, out _)) ViewCommandExecutor.ShowSyncPvpEndOfEventLeaderboardRewardsPopupIfNecessary(liveEvent!, Menus.Refresh);
    }

    protected override void HideInternal()
    {
        base.HideInternal();
        _leaderboard.CancelLeaderboardLoading();
        _position.Unload();
        ForgetConnection();
    }

    private void ForgetConnection()
    {
        if (_network != null) _network.OnConnectionChanged -= HandleConnectionChanged;
        _network = null;
    }

    /// <summary>Whether there is a connection, without which no opponent can be found.</summary>
    private bool IsConnected => _network?.IsConnected() != false;

    private void HandleConnectionChanged(bool isConnected) => ShowButtons();

    protected override void BuildWords()
    {
        var me = Row(Words, 12, "pill");
        (me.Padding, me.Transform.SiblingIndex) = (new(6, 18, 4, 4), 0);
        _avatar = new(this, Row(me), AvatarSize, AvatarSize);
        _playerName = Text("", "body", me);
        _position = LeaderboardPositionWidget.Create(Facts, Matches, about: TermOf(KalnLocalization.SyncPvp.Position_Tooltip), chest: (Player.productsProgression, () => _leaderboard.HandleOnTierRewardForPositionTapped()));
        BuildInfo(() => HandleOnScreenInfoButtonTapped(InfoButton));
        var more = Row(Words, 12);
        _more = more.Transform;
        _points = Fact.Create("star", "gold", more, anchor =>
        {
            if (IsOver) TellThatItIsOver(anchor);
            else TooltipManager?.ShowDescription(anchor, ArrowPosition.Down, KalnLocalization.SyncPvp.Rating_Tooltip);
        });
        _rules = Fact.Create("flag", "gold", more, anchor => TooltipManager?.ShowDynamicTooltip(anchor, ArrowPosition.Down, SyncPvpMatchTitle.Explain(
            new DynamicTooltipDefinition().AddTitle(title => KalnLocalization.SyncPvp.Ruleset_Name(title, Rules)), Rules, HaveMachines, Matches.IsFactionWar(), Matches), true));
        _machines = Sign("truck", "cyan", _rules, 34).SceneObject;
        _factionWar = Sign("flag", "enemy+20", _rules, 34).SceneObject;
        _featuredHero = FeaturedHeroPreviewWidget.Create(this, Words);
    }

    protected override void BuildAboveList()
    {
        // The tabs stand above the buttons, so that they don't move when those are hidden.
        _tabs = UI_Tabs.Create(Body, tab =>
        {
            if (_isOpening) return;
            // Other players go on fighting while the page is open, so that the ranking is loaded again.
            if (tab == LeaderboardTabIndex) _leaderboard.LoadLeaderboard(HandleOnRankingLoaded);
            Refresh();
        }, TermOf(KalnLocalization.HeroReleaseScreenLoca.Tabs_Progress), TermOf(KalnLocalization.HeroReleaseScreenLoca.Tabs_Leaderboard));
        var buttons = Stack(Body);
        _buttons = buttons.SceneObject;
        _ranked = CostButton.Create("UI/SyncPvp_Ranked_Button", "button.primary", buttons, HandleOnPlayBattleButtonPressed);
        _ranked.Breathe(0.012f);
        _ranked.SceneObject.Add<AfterGifts>();
        var others = Row(buttons);
        others.ExpandWidth = true;
        _unranked = Act("UI/SyncPvp_Unranked_Button", "button.info", others, () => Play(ViewCommandExecutor.ShowUnrankedSyncPvpBattlePreviewPopup, _unranked)).Grow();
        _unranked.NameAtRest("UI/SyncPvp_Unranked_Button", TermOf(KalnLocalization.Tooltips.SyncPvp_Unranked_Tooltip_Info));
        _redemption = Act("UI/SyncPvp_Redemption_Button", "button.info", others, HandleOnPlayRedemptionButtonPressed).Grow();
        _redemption.TellAtRest(ExplainRedemption);
        _redemption.Get<HorizontalLayout>()!.ExpandWidth = false;
        var price = Row(_redemption, 8, "pill.low");
        (price.Padding, _priceOfRedemption) = (new(10, 14, 0, 0), price.SceneObject);
        Sign(RewardWidget.SignOf(ResourceType.gems), price, 36);
        _gemsForRedemption = Text("", "number", price);
        foreach (var button in (Component[])[_ranked, _unranked, _redemption])
        {
            _offlineSigns.Add(Sign("offline", "white", button, Align.UpperRight, -10, -8, 40).SceneObject);
            button.TellWhyNot(() => IsOver ? TermOf(KalnLocalization.SyncPvp.GameModeButtonEventEndedFlyout) : IsConnected ? null : TermOf(KalnLocalization.OnlineFeatures.Submit_Flyout_Offline));
        }
    }

    protected override void BuildList()
    {
        var progress = Stack(List, 18);
        _progress = progress.SceneObject;
        _over = Text("", "body.center", progress).In("gold+30");
        _tokens = StaminaTokensWidget.Create(progress, 900, new SyncPvpTokenWidgetVisuals());
        _wayToStars = Text("", "body.center", progress).In("muted+30");
        _wayToStars.Wrap = true;
        _way = TieredProgressRewardsWidget.Create(progress, "UI/LegendaryEvent_NextReward", "UI/LinearHeroEvent_PointsAll");
        _way.Init(GuiId, ViewCommandExecutor, TooltipManager, Player.TieredProgressRewardsProgression, Player.productsProgression, WidgetPool, null);
        _rewards = new(this, Grid(progress, RewardWidth, 14), RewardWidth, RewardHeight);
        _claim = Act("UI/QuestScreen_Claim", "button.green", progress, Claim).Breathe();
        _leaderboard = LiveEventLeaderboardScreen.Create(
            List, this, Menus, Matches, new(KalnLocalization.Ui.SyncPvp_EndOfEventRewardsPopup_title, KalnLocalization.Ui.SyncPvp_EndOfEventRewardsPopup_text));
    }

    protected override void Fill()
    {
        if (!Matches.TryGetVisibleLiveEvent(out var liveEvent, out var module, out _))
        {
            // The event has ended while the page was open.
            ViewCommandExecutor.ToBattleTab(true);
            return;
        }
        var (isActive, showsRanking) = (liveEvent!.GetState(Player.TimeSource) == LiveEventState.Active, _tabs.CurrentTab == LeaderboardTabIndex);
        if (_wasRunning && !isActive)
        {
            // When the event ends the page closes. Its rewards can still be claimed through its card.
            _wasRunning = false;
            HandleOnBackButtonPressed();
            return;
        }
        _wasRunning = isActive;
        ShowEvent(liveEvent, module!.featuredHeroId, $"{Rules}");
        Name.Say(module.featuredHeroId is { } hero ? KalnLocalization.Units.UnitShortNameTerm(hero) : Title);
        _featuredHero.ShowUnit(isActive ? module.featuredHeroId : null);
        _avatar.Add().Show(Player.playerProgression.GetSelectedAvatar());
        _playerName.Text = PlayerText.Of(Player.playerProgression.GetName());
        _points.Say(false, Numbers.Write(module.points));
        _rules.Say(false, text => KalnLocalization.SyncPvp.Ruleset_Name(text, Rules));
        if (SyncPvpMatchTitle.SignOf(Rules) is { } sign) _rules.Sign = sign;
        _machines.SetActive(HaveMachines);
        _factionWar.SetActive(Matches.IsFactionWar());
        // After the event the remaining time has a longer text, so that the place moves to another row.
        _position.Transform.SetParent(isActive ? Facts.Transform : _more, false);
        _tabs.Count(RewardsTabIndex, CanClaim ? Math.Max(1, GetRewards().Count(it => it is { IsTotal: true, Collected: false } && it.TotalSummonAmountRequired <= module.points)) : 0);
        // The ranking needs the room of the buttons.
        _buttons.SetActive(!showsRanking);
        _progress.SetActive(!showsRanking);
        _leaderboard.SceneObject.SetActive(showsRanking);
        if (showsRanking) _leaderboard.Fill();
        else
        {
            ShowProgress(isActive);
            ShowWay(liveEvent, isActive);
        }
    }

    private void ShowProgress(bool isActive)
    {
        var tokens = Matches.GetStaminaProgression();
        _over.SceneObject.SetActive(!isActive);
        _over.Say(CanClaim ? "UI/LiveEvent_IsOver" : TermOf(KalnLocalization.SyncPvp.GameModeButtonEventEndedFlyout));
        _tokens.SceneObject.SetActive(isActive && tokens != null);
        if (tokens != null)
        {
            _tokens.Init(tokens, TooltipManager);
            if (isActive) _tokens.Show();
        }
        _ranked.Show(Cost.BattleToken(new SyncPvpTokenWidgetVisuals(), () => tokens?.CanSpendDefaultAmount() == true));
        ShowButtons();
        var (lost, words) = (Matches.GetCurrentRedemptionPoolAmount(), _redemption.GetInChildren<TextLabel>(inactive: true)[0]);
        // The next page tells how many of the lost points a match can bring back.
        if (lost > 0) words.Say("UI/SyncPvp_Redemption_Button", ("POINTS", lost));
        else words.Say("UI/SyncPvp_Redemption_Button_Empty");
        ShowPriceOfRedemption();
        _wayToStars.SceneObject.SetActive(isActive);
        _wayToStars.Say("UI/SyncPvp_Rewards_Explanation", ("STARS", MostStars));
        foreach (var reward in GetRewards()) _rewards.Add().Show(reward);
        _claim.SceneObject.SetActive(CanClaim);
    }

    /// <summary>Shows the price of a redemption match, which is reduced every half day.</summary>
    private void ShowPriceOfRedemption()
    {
        _priceOfRedemption.SetActive(!IsOver && Matches.GetCurrentRedemptionPoolAmount() > 0 && !Matches.HasUnclaimedRedemptionToken() && Matches.IsAllowedToUseGemsToRefillRedemptionToken());
        _gemsForRedemption.Text = Numbers.Write(Matches.GetRedemptionGemCost());
    }

    protected override void OnFrame()
    {
        if (!_everySecond.IsScheduled()) return;
        ShowPriceOfRedemption();
        if (Points == _seenPoints) return;
        // The server may have told only now what a match has brought. That changes the place, too.
        _seenPoints = Points;
        _leaderboard.LoadLeaderboard(HandleOnRankingLoaded);
        Refresh();
    }

    /// <summary>Shows the progress to the next reward and animates it from the one that the player saw last.</summary>
    private void ShowWay(LiveEventProgressionData liveEvent, bool isActive)
    {
        var progress = isActive && Road is { } road ? Player.TieredProgressRewardsProgression.GetProgress(road.uuid) : null;
        // The bar waits until the reached reward was claimed.
        if (progress?.HasClaimableReward == true) return;
        if (progress == null || progress.HasCompletedAllUncapped())
        {
            _way.Hide();
            return;
        }
        MultiLevelProgressionModel way = new(progress.RatingDeltas);
        var (total, seen) = (way.GetTotalProgress(progress.CurrentProgression), SyncPvpProgressCache.Of(Player, liveEvent.liveEventId));
        var before = seen.GetPreviousScorePointAmount(total);
        seen.SetPreviousScorePointAmount(total);
        // The ranking may have filled the page again while the bar was moving. Then it just goes on.
        if (_isOpening || before < total || !_way.SceneObject.ActiveSelf)
            _way.ShowImmediately(progress with { CurrentProgression = way.GetCurrentProgression(before, includeLevelUp: true) }, Player.TieredProgressRewardsProgression.GetMilestoneChestTiers(Road!.uuid));
        _way.ShowAnimateFromCurrentlyDisplayedValues(progress);
    }

    /// <summary>Updates the buttons. They are grey when a tap would only tell what is missing.</summary>
    private void ShowButtons()
    {
        var canPlay = IsConnected && !IsOver;
        _offlineSigns.SetActive(!IsConnected);
        _ranked.ShowReady(() => canPlay && Matches.GetStaminaProgression()?.CanSpendDefaultAmount() == true);
        foreach (var (button, isReady) in (ReadOnlySpan<(Button, bool)>)[(_unranked, canPlay), (_redemption, canPlay && Matches.GetCurrentRedemptionPoolAmount() > 0)])
            button.Style(isReady ? "button.info" : "button.off").Grow().GetInChildren<TextLabel>(inactive: true)[0].In(isReady ? "text" : "muted");
    }

    /// <summary>The rewards of the track. The stars are added up to be comparable with the player's total, except for a repeated reward.</summary>
    private List<SummoningPortalRewardInspectionWidget.ViewData> GetRewards()
    {
        var total = 0;
        return Road is not { } road ? [] : SummoningPortalRewardInspectionWidget.ToRows(Player.TieredProgressRewardsProgression, road.uuid, "star")
            .ConvertAll(it => it.IsEndless ? it : it with { TotalSummonAmountRequired = total += it.TotalSummonAmountRequired, IsTotal = true });
    }

    /// <summary>Explains the open tab.</summary>
    public void HandleOnScreenInfoButtonTapped(SceneObject button)
    {
        if (_tabs.CurrentTab == LeaderboardTabIndex) TooltipManager?.ShowDescription(button, ArrowPosition.Up, ExplainStars);
        else TooltipManager?.ShowTitleDescriptionText(button, ArrowPosition.Up, (title, description, text) =>
        {
            KalnLocalization.SyncPvp.SyncPvpScreen_Tooltip(title, description);
            ExplainStars(text);
        });

        void ExplainStars(Localize text) => KalnLocalization.SyncPvp.LeaderboardExplanationTooltip(
            text, MostStars, Matches.GetMinPossiblePointsForDefeat(), Matches.GetMaxPossiblePointsForDefeat());
    }

    /// <summary>Shows that a feature of a newer event is not supported yet.</summary>
    public void ShowComingSoonFlyout(SceneObject positionTransform) => FlyoutManager.ShowGenericMessage(KalnLocalization.Flyouts.ComingSoon, positionTransform);

    public void HandleOnPlayBattleButtonPressed()
    {
        if (IsOver || Matches.GetStaminaProgression()?.CanSpendDefaultAmount() == true) Play(ViewCommandExecutor.ShowSyncPvpBattlePreviewPopup, _ranked);
        else FlyoutManager.ShowGenericMessage(WhyNoToken(Player), _ranked.SceneObject);
    }

    /// <summary>Why the player has no token for a ranked match.</summary>
    internal static string WhyNoToken(UserProgression player) => EventTokens.GetReason(
        player, player.SyncPvpProgression.GetStaminaProgression(), player.SyncPvpProgression.TryGetVisibleLiveEvent(out var liveEvent, out _, out _) ? liveEvent!.liveEventId : null,
        TermOf(KalnLocalization.SyncPvp.OutOfTokensFlyout));

    public void HandleOnPlayRedemptionButtonPressed()
    {
        if (IsOver || Matches.GetCurrentRedemptionPoolAmount() > 0) Play(ViewCommandExecutor.ShowRedemptionSyncPvpBattlePreviewPopup, _redemption);
        else ExplainRedemption();
    }

    /// <summary>The tooltip stands below the button, as above it would cover the one for ranked matches.</summary>
    private void ExplainRedemption() => TooltipManager?.ShowDescription(_redemption.SceneObject, ArrowPosition.Up, KalnLocalization.SyncPvp.SyncPvp_Redemption_Tooltip_Info);

    /// <summary>Opens the preview of a match, if one is possible. From then on the player can be found as an opponent.</summary>
    private void Play(Action<string, bool> showPreview, Component button)
    {
        if (!Matches.TryGetActiveLiveEvent(out _, out _, out _))
        {
            FlyoutManager.ShowGenericMessage(KalnLocalization.SyncPvp.GameModeButtonEventEndedFlyout, button.SceneObject);
            return;
        }
        if (!IsConnected)
        {
            FlyoutManager.ShowGenericMessage(KalnLocalization.OnlineFeatures.Submit_Flyout_Offline, button.SceneObject);
            return;
        }
        // Nobody pays a second time before he knows what became of the first.
        if (button != _unranked && Matches.GetUndecidedMatches().Count > 0)
        {
            FlyoutManager.ShowGenericMessage("UI/SyncPvp_StillUndecided", button.SceneObject);
            return;
        }
        if (!Menus.Battles!.TryOpenLiveMatches()) return;
        showPreview(Menus.MatchGroup.Group, Menus.MatchGroup.IgnoresRules);
    }

    private void Claim()
    {
        if (Road is { } road) ViewCommandExecutor.ClaimAllTieredProgressRewards([road.uuid], _claim.Transform, "UI/SyncPvp_Claim_InProgress", "UI/SyncPvp_Claim_TooLong", "UI/SyncPvp_Claim_Error", ShowRewardsOfRanking);
    }
}
