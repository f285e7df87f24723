using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<SyncPvpEventScreen> syncPvpEventScreen => field ??= Create<SyncPvpEventScreen>();
}

/// <summary>
/// The live event in which players fight each other while both are there. Ranked matches cost a token and change the points; what defeats take can be won back in others, and whoever wants
/// to practise risks nothing.
/// </summary>
[Route(ScreenType.SyncPvpEvent)]
public sealed class SyncPvpEventScreen : ARankedEventScreen
{
    private WidgetList<SummoningPortalRewardInspectionWidget> _rewards = null!;
    private StaminaTokensWidget _tokens = null!;
    private TextLabel _rules = null!;
    private Button _claim = null!, _redemption = null!;
    private CostButton _ranked = null!;

    private ISyncPvpProgression Matches => Menus.Player.SyncPvpProgression;

    protected override string Title => "UI/SyncPvp_GameModeButton_Title";
    protected override float ButtonsHeight => 256;
    protected override IExplicitLeaderboardProgression Ranking => Matches;
    protected override LiveEventLeaderboardScreen.Words RankingWords =>
        new(title => title.Show("UI/SyncPvp_EndOfEventRewardsPopup_title"), text => text.Show("UI/SyncPvp_EndOfEventRewardsPopup_text"));

    protected override State? GetState() => Matches.TryGetVisibleLiveEvent(out var liveEvent, out var module, out _)
        ? new(liveEvent!, module!.featuredHeroId, module.points, CanClaim ? 1 : 0) : null;

    private TieredProgressRewardsEventModuleData? Road => Matches.TryGetVisibleLiveEvent(out _, out _, out var road) ? road : null;
    private bool CanClaim => Road is { } road && Menus.Player.TieredProgressRewardsProgression.GetProgress(road.uuid) is { HasClaimableReward: true };

    public override void Show()
    {
        Matches.StartCurrentLiveEventIfNecessary();
        Matches.TryHandleLingeringGames();
        base.Show();
    }

    protected override void ShowOwedRewards(LiveEventProgressionData liveEvent) => ViewCommandExecutor.ShowSyncPvpEndOfEventLeaderboardRewardsPopupIfNecessary(liveEvent, Menus.Refresh);

    protected override void BuildFacts(HorizontalLayout place)
    {
        _rules = PillText(place, "flag");
        var fact = (Component)_rules.Transform.Parent!;
        fact.Tap(() => TooltipManager?.ShowTitleDescription(fact.SceneObject, ArrowPosition.Down, (title, text) =>
        {
            title.Show($"UI/SyncPvp_GameModeButton_EventName_{Rules}");
            text.Show($"UI/SyncPvp_BPP_RulesetExplanation_long_{Rules}");
        }));
    }

    private SyncPvpRuleSet Rules => Matches.TryGetVisibleLiveEvent(out _, out var module, out _) ? module!.ruleset : default;

    protected override void BuildProgress(VerticalLayout place)
    {
        _tokens = StaminaTokensWidget.Create(place, 900, new SyncPvpTokenWidgetVisuals());
        _rewards = new(this, Grid(place, TileWidth, 14), TileWidth, TileHeight);
        _claim = Act("UI/QuestScreen_Claim", "button.green", place, Claim).Breathe();
    }

    protected override void BuildButtons(VerticalLayout place)
    {
        _ranked = CostButton.Create("UI/SyncPvp_Ranked_Button", "button.primary", place, HandleOnPlayBattleButtonPressed);
        _ranked.Breathe(0.012f);
        var others = Row(place);
        others.ExpandWidth = true;
        Act("UI/SyncPvp_Unranked_Button", "button.info", others, () => Play(ViewCommandExecutor.ShowUnrankedSyncPvpBattlePreviewPopup)).Grow();
        _redemption = Act("UI/SyncPvp_Redemption_Button", "button.info", others, HandleOnPlayRedemptionButtonPressed).Grow();
    }

    protected override void FillProgress(LiveEventProgressionData liveEvent, bool isActive)
    {
        _rules.Say($"UI/SyncPvp_GameModeButton_EventName_{Rules}");
        var tokens = Matches.GetStaminaProgression();
        _tokens.SceneObject.SetActive(isActive && tokens != null);
        if (tokens != null)
        {
            _tokens.Init(tokens, Menus.Player.FeatureUnlocker, TooltipManager);
            if (isActive) _tokens.Show();
        }
        _ranked.Show(Cost.BattleToken(tokens?.CanSpendDefaultAmount() == true));
        var (lost, words) = (Matches.GetCurrentRedemptionPoolAmount(), _redemption.GetInChildren<TextLabel>(inactive: true)[0]);
        if (lost > 0) words.Say("UI/SyncPvp_Redemption_Button", ("POINTS", lost));
        else words.Say("UI/SyncPvp_Redemption_Button_Empty");
        if (Road is { } road)
            foreach (var reward in SummoningPortalRewardInspectionWidget.ToRows(Menus.Player.TieredProgressRewardsProgression, road.uuid, "star")) _rewards.Add().Show(reward);
        _claim.SceneObject.SetActive(CanClaim);
    }

    public void HandleOnPlayBattleButtonPressed()
    {
        if (Matches.GetStaminaProgression()?.CanSpendDefaultAmount() == true) Play(ViewCommandExecutor.ShowSyncPvpBattlePreviewPopup);
        else FlyoutManager.ShowGenericMessage("UI/SyncPvp_BattleButton_OutOfBattleTokens_Flyout", _ranked.SceneObject);
    }

    public void HandleOnPlayRedemptionButtonPressed()
    {
        if (Matches.GetCurrentRedemptionPoolAmount() > 0) Play(ViewCommandExecutor.ShowRedemptionSyncPvpBattlePreviewPopup);
        else TooltipManager?.ShowDescription(_redemption.SceneObject, ArrowPosition.Down, text => text.Show("UI/SyncPvp_Redemption_Tooltip_Info"));
    }

    /// <summary>Somebody who looks for opponents can be found by them.</summary>
    private void Play(Action<string, bool> showPreview)
    {
        if (!Matches.TryGetActiveLiveEvent(out _, out _, out _))
        {
            FlyoutManager.ShowGenericMessage("UI/SyncPvp_EndOfTournament3", _ranked.SceneObject);
            return;
        }
        var services = LiveMatchServices.Of(Globals.Get()!);
        services.MetaScene = KalnScene.KalnMeta;
        services.SynchronousNetwork.Connect(services.UserId);
        Menus.visualQuery.OverrideTargetMenuWhenGoingBackToMeta(InitialScreenAfterLoading.Battle, KalnNavigation.KALN_BATTLE_SCREEN_SYNC_PVP_EVENT, false);
        showPreview("", false);
    }

    private void Claim()
    {
        if (Road is { } road)
            ViewCommandExecutor.ClaimNextTieredProgressReward(road.uuid, _claim.Transform, Menus.Refresh, _ => Menus.Refresh(), "UI/SyncPvp_Claim_InProgress", "UI/SyncPvp_Claim_TooLong", "UI/SyncPvp_Claim_Error");
    }
}
