/*
 * Shows the result of a battle and leads through its reveal step by step. Each public Show method
 * for a kind of battle resets the screen with Begin, stores the outcome with SetResult, fills the
 * sections and ends with ShowBattle, which makes the screen visible and enters the first step.
 * Each step gets the next GoTo method as its callback, in the order opening, experience, loot,
 * lightning victory, event progress and buttons, and the stored fields decide which of them are
 * passed over. The tap handlers read the same fields, so these must stay valid until the screen is
 * hidden or begun anew.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>The methods of a result screen that its steps call.</summary>
public interface IBattleEndScreen
{
    /// <summary>
    /// This comes after the loot, although it is declared first.
    /// </summary>
    void GoToLightningVictoryOrShowButtons();
    void GoToState2_UpdateXp();
    void GoToState3_ShowLoot();
    void GoToState4_1_ShowEventProgress();
}

/// <summary>
/// The result of a battle of a campaign, a campaign event, the arena or a friendly match: stars, experience, rewards and buttons. After a defeat it also shows where the player can become stronger.
/// </summary>
public sealed partial class BattleEndScreen : EndScreen, IBattleEndScreen
{
    /// <summary>
    /// The outcome only picks the headline in ShowContainer. A friendly win uses Victory;
    /// PvpVictory is for the arena.
    /// </summary>
    public enum BattleEndType { Defeat = 0, Victory = 1, LightningVictory = 2, PvpVictory = 3 }
    /// <summary>
    /// The type steers the reveal: Pvp and Friendly open without the star step and pass over the
    /// loot step, and only CampaignEvent can reach the event progress.
    /// </summary>
    public enum BattleType { Campaign = 0, Pvp = 1, Friendly = 2, CampaignEvent = 3 }

    /// <summary>
    /// ShowPvp hands this to the reward widget as a whole. NewPosition has no usable default, so
    /// the caller must set it.
    /// </summary>
    public sealed class PvpBattleEndResult
    {
        public string? PlayerName;
        public AvatarData Avatar;
        public string? LeagueVisualId;
        public int RatingChange;
        /// <summary>The place in the ranking before the battle, counted from 0; null without one.</summary>
        public int? OldPosition;
        public bool IsSeasonStillRunning;
        /// <summary>The place after the battle, which comes from the server.</summary>
        public Task<int> NewPosition = null!;
        /// <summary>
        /// This loot goes to the widget only. ShowPvp gives SetResult no rewards, so the usual
        /// rewards section stays hidden.
        /// </summary>
        public LootResult? LootResult;
    }

    private BattleType _battleType;
    /// <summary>
    /// Only ShowVictory and ShowDefeat set this. In other modes it may still hold the value of an
    /// earlier battle, so it counts only together with BattleType.Campaign.
    /// </summary>
    private CampaignType _campaignType;
    private string _opponentUserId = null!;
    private string? _campaignId;
    private int _locationIndex, _starsEarned;
    /// <summary>
    /// The connection counts as present until the checker reports otherwise.
    /// </summary>
    private bool _hasLightningVictory, _loadNewMapForFriendlyRetry, _loadingFriendlyRematch, _online = true;
    private int? _turnsNeededForLightningVictory;
    /// <summary>
    /// Creates the reward widgets when the loot step is reached, not when the screen opens; null if
    /// there is nothing to create or it has been done.
    /// </summary>
    private Action? _populateRewardsAction;
    /// <summary>
    /// Kept for the menus that take over after a tap; empty rather than null when there are no
    /// rewards.
    /// </summary>
    private List<LootReward> _rewards = [];
    private Action? _onScreenClosed, _onRetry;
    private IStartTutorialManager? _startTutorialManager;
    private ICampaignProgressions? _campaignProgressions;
    private IFriendlyMatchProgression _friendlyMatchProgression = null!;
    private IDefeatTipsUtil? _defeatTipsUtil;

    public override void Init(MenuSystems? services)
    {
        base.Init(services!);
        // The id must be set before the widgets below are initialised, because they are given it.
        GuiId = GuiId.BattleEnd;
        CampaignTokens.Init(TooltipManager);
        BattleEndScreenPvpRewardWidget.Init(GuiId, WidgetPool);
        CampaignEventsProgressBarSection.Init(TooltipManager, WidgetPool, GuiId);
    }

    /// <summary>
    /// Most of these may be missing: without campaign progressions the cost to retry is 0 and the
    /// arena shows no tips, and without the tips helper no tips appear at all.
    /// </summary>
    public void Initialize(
        ICampaignProgressions? campaignProgressions, ILiveEventsProgression? liveEvents, IHeroReleaseEventProgression? heroReleaseEvent, IBattlePassProgression? battlePass,
        IFriendlyMatchProgression? friendlyMatch, IDefeatTipsUtil? defeatTips, IFeatureUnlocker? featureUnlocker)
    {
        (_campaignProgressions, _friendlyMatchProgression, _defeatTipsUtil) = (campaignProgressions, friendlyMatch!, defeatTips);
        InitLiveEvents(liveEvents, heroReleaseEvent, battlePass, featureUnlocker);
    }

    /// <param name="hideRetryButton">Whether the button to retry is hidden, because the tutorial allows only one way on.</param>
    public void ShowVictory(
        int starsEarned, bool hasLightningVictory, int? turnsNeededForLightningVictory, (List<UnitEndResult> Heroes, UnitEndResult? MachineOfWar) unitsResults, LootResult? rewards,
        string? campaignId, int locationIndex, bool hideRetryButton, Action? onScreenClosed, Action? onRetry, IStartTutorialManager? startTutorialManager, CampaignType campaignType,
        ICampaignTokenProgression? campaignTokenProgression, List<AModifier>? modifiers)
    {
        // Begin goes first, because it hides sections and drops values that the following lines
        // set again.
        Begin("BES_V", BattleType.Campaign, onScreenClosed, onRetry);
        (_startTutorialManager, _campaignId, _locationIndex, _campaignType) = (startTutorialManager, campaignId, locationIndex, campaignType);
        // ShowWon reads the stars and the lightning victory from the fields, so the result must be
        // stored before it.
        SetResult(starsEarned, hasLightningVictory, turnsNeededForLightningVictory, rewards);
        ShowWon(unitsResults, rewards, modifiers);
        // GetStaminaCost looks the battle up by the campaign fields, which is why they are
        // assigned above.
        ShowRetryButton(GetStaminaCost(), hideRetryButton, starsEarned);
        ShowBattle(campaignType.ToGameMode(), campaignTokenProgression, isFriendly: false, hasInfo: true);
    }

    public void ShowDefeat(
        (List<UnitEndResult> Heroes, UnitEndResult? MachineOfWar) unitsResults, LootResult? rewards, string? campaignId, int locationIndex, bool hideRetryButton,
        Action? onScreenClosed, Action? onRetry, IStartTutorialManager? startTutorialManager, CampaignType campaignType, ICampaignTokenProgression? campaignTokenProgression,
        List<AModifier>? modifiers)
    {
        Begin("BES_D", BattleType.Campaign, onScreenClosed, onRetry);
        (_startTutorialManager, _campaignId, _locationIndex, _campaignType) = (startTutorialManager, campaignId, locationIndex, campaignType);
        // Zero stars also stand for a defeat later on: the tap handlers report a win only above 0,
        // and ShowBattle makes the retry button golden.
        SetResult(0, false, null, rewards);
        // Battles without a campaign and those of event campaigns get an empty list. ShowLost then
        // shows the text about missing loot in place of tips.
        var tips = campaignId == null || campaignType == CampaignType.Event ? [] : _defeatTipsUtil?.GetDefeatTips(new(locationIndex, campaignType, campaignId)) ?? [];
        ShowLost(unitsResults, rewards, modifiers, tips);
        ShowRetryButton(GetStaminaCost(), hideRetryButton, 0);
        ShowBattle(campaignType.ToGameMode(), campaignTokenProgression, isFriendly: false, hasInfo: true);
    }

    public void ShowEventVictory(
        int starsEarned, bool hasLightningVictory, int? turnsNeededForLightningVictory, (List<UnitEndResult> Heroes, UnitEndResult? MachineOfWar) unitsResults, LootResult rewards,
        bool hideRetryButton, int retryStaminaCost, Action onScreenClosed, Action onRetry, ICampaignTokenProgression? campaignTokenProgression, List<AModifier>? modifiers,
        BattleEndCampaignEventsProgressBarSection.ShowViewData? progressBarSectionShowViewData,
        BattleEndCampaignEventsProgressBarSection.AnimateProgressBarViewData? progressBarSectionAnimateViewData)
    {
        // No campaign id is stored for events, so the cost to retry comes from the caller instead
        // of being looked up.
        Begin("BES_V", BattleType.CampaignEvent, onScreenClosed, onRetry);
        SetResult(starsEarned, hasLightningVictory, turnsNeededForLightningVictory, rewards);
        ShowWon(unitsResults, rewards, modifiers);
        ShowRetryButton(retryStaminaCost, hideRetryButton, starsEarned);
        // Begin has hidden the section. Without data it stays hidden, and
        // GoToState4_1_ShowEventProgress takes that as the sign to pass over its step.
        if (progressBarSectionShowViewData != null) CampaignEventsProgressBarSection.Show(progressBarSectionShowViewData, progressBarSectionAnimateViewData);
        ShowBattle(GameMode.CampaignEvent, campaignTokenProgression, isFriendly: false, hasInfo: false);
    }

    public void ShowEventDefeat(
        (List<UnitEndResult> Heroes, UnitEndResult? MachineOfWar) unitsResults, LootResult rewards, bool hideRetryButton, int retryStaminaCost, Action onScreenClosed,
        Action? onRetry, ICampaignTokenProgression? campaignTokenProgression, List<AModifier>? modifiers)
    {
        Begin("BES_D", BattleType.CampaignEvent, onScreenClosed, onRetry);
        SetResult(0, false, null, rewards);
        // The empty list of tips lets the text about missing loot appear when the rewards are
        // empty.
        ShowLost(unitsResults, rewards, modifiers, []);
        ShowRetryButton(retryStaminaCost, hideRetryButton, 0);
        ShowBattle(GameMode.CampaignEvent, campaignTokenProgression, isFriendly: false, hasInfo: false);
    }

    public void ShowPvp(
        bool didWin, (List<UnitEndResult> Heroes, UnitEndResult? MachineOfWar) unitsResults, PvpBattleEndResult battleEndResult, Action onScreenClosed, List<AModifier>? modifiers)
    {
        // The arena has no retry: the callback is null, and both retry buttons stay hidden as
        // Begin left them.
        Begin("BES_V", BattleType.Pvp, onScreenClosed, null);
        // Zero stars don't mean a defeat here. The outcome comes from didWin, and the missing
        // rewards leave the loot step nothing to create.
        SetResult(0, false, null, null);
        ShowMatch(didWin, didWin ? BattleEndType.PvpVictory : BattleEndType.Defeat, unitsResults, modifiers);
        BattleEndScreenPvpRewardWidget.Show(battleEndResult);
        // The arena has no tips of its own. After a defeat there the tips for the player's campaign are shown, because they help in both modes.
        if (!didWin && _campaignProgressions?.GetFunnelCampaign() is { } campaign)
            ShowDefeatTips(_defeatTipsUtil?.GetDefeatTips(new(campaign.GetLastLocationIndexReached(capToMaxLocationIndex: true), campaign.CampaignType, campaign.CampaignId)) ?? []);
        ShowBattle(GameMode.PvP, null, isFriendly: false, hasInfo: true);
    }

    public void ShowFriendly(
        bool didWin, (List<UnitEndResult> Heroes, UnitEndResult? MachineOfWar) unitsResults, AvatarData opponentAvatar, string opponentName, string opponentUserId, Action onRetry,
        Action onScreenClosed, bool showRetry, bool loadNewMapOnRetry, List<AModifier>? modifiers)
    {
        Begin("BES_V", BattleType.Friendly, onScreenClosed, onRetry);
        (_loadNewMapForFriendlyRetry, _opponentUserId) = (loadNewMapOnRetry, opponentUserId);
        SetResult(0, false, null, null);
        ShowMatch(didWin, didWin ? BattleEndType.Victory : BattleEndType.Defeat, unitsResults, modifiers);
        BattleEndScreenPvpRewardWidget.ShowOnlyOpponent(opponentAvatar, opponentName);
        // Friendly matches use the button without a cost. RetryButton stays hidden, which makes
        // ContinueButton the golden one in ShowBattle.
        RetryWithoutCostButton.SceneObject.SetActive(showRetry);
        ShowBattle(GameMode.Friendly, null, isFriendly: true, hasInfo: true);
        // Only a new map has to be requested, so only then does the connection matter.
        if (loadNewMapOnRetry) FollowConnection();
        RefreshFreeRetry();
    }

    // Steps
    public void GoToState2_UpdateXp()
    {
        var state = ExitPreviousAndGetState<State_2_UpdateXp>();
        // The step needs the portraits that ShowUnitPortraits has made, and must have them before
        // it is entered.
        state.Init(_unitPortraits, _hasAnyUnitLevelUp, AnimateXpProgressSoundEffects);
        state.Enter(GoToState3_ShowLoot);
    }

    public void GoToState3_ShowLoot()
    {
        // The action is taken out of the field before it runs, so that entering this step again
        // can't add the rewards twice.
        var populate = _populateRewardsAction;
        _populateRewardsAction = null;
        populate?.Invoke();
        // These modes have no reward widgets to reveal. They never have a lightning victory
        // either, so the path runs on to the buttons.
        if (_battleType is BattleType.Pvp or BattleType.Friendly) GoToLightningVictoryOrShowButtons();
        else ExitPreviousAndGetState<State_3_ShowCampaignLoot>().Enter(_rewardWidgets, GoToLightningVictoryOrShowButtons);
    }

    public void GoToLightningVictoryOrShowButtons()
    {
        if (_hasLightningVictory) GoToState4_LightningVictory();
        else GoToState4_1_ShowEventProgress();
    }

    public void GoToState4_LightningVictory() => ExitPreviousAndGetState<State_4_ShowLightningVictory>().Enter(GoToState4_1_ShowEventProgress);

    public void GoToState4_1_ShowEventProgress()
    {
        // All three conditions must hold for the bar to move. An event won with 2 stars but
        // without progress data goes straight to the buttons, as does any event defeat.
        if (_battleType != BattleType.CampaignEvent || _starsEarned < 1 || !CampaignEventsProgressBarSection.SceneObject.ActiveSelf) GoToState5_ShowButtons();
        else ExitPreviousAndGetState<State_4_1_ShowEventProgress>().Enter(CampaignEventsProgressBarSection.Animate, GoToState5_ShowButtons);
    }

    public void GoToState5_ShowButtons() => ExitPreviousAndGetState<State_5_ShowButtons>().Enter(this);

    /// <summary>Whether the battle belongs to a campaign. Developers' battles have the same type but no campaign.</summary>
    private bool IsOfCampaign => _battleType == BattleType.Campaign && _campaignId != null;

    // Taps and signals
    public void HandleOnRetryTapped()
    {
        // Campaign battles leave through the menus, which get the callback along with the result.
        // Developers' battles, events and friendly matches on the same map call it directly.
        if (IsOfCampaign)
            Menus.BattleMenus.BattleEndScreenAndRetry(_startTutorialManager, _starsEarned > 0, _rewards, _campaignId, _locationIndex, new(_onRetry, this), _campaignType);
        else if (_battleType == BattleType.Friendly && _loadNewMapForFriendlyRetry) RetryFriendlyBattleWithNewMap();
        else _onRetry?.Invoke();
    }

    public void HandleOnBackToMapTapped()
    {
        // The same division as for a retry. Tapping a defeat tip also ends up here.
        if (IsOfCampaign)
            Menus.BattleMenus.BattleEndScreenContinue(_startTutorialManager, _starsEarned > 0, _rewards, _locationIndex, new(_onScreenClosed, this), _campaignType, _campaignId);
        else _onScreenClosed?.Invoke();
    }

    public void HandleOnInfoButtonTapped(SceneObject button)
    {
        if (_battleType is BattleType.Campaign or BattleType.CampaignEvent) TooltipManager.ShowBattlePreviewPopup_Info(button, ArrowPosition.Up);
        else if (_battleType == BattleType.Friendly)
            TooltipManager.ShowDescription(button, ArrowPosition.Down, text => text.Show("UI/PlayerProfilePopup_FriendlyMatch_TooltipText"));
        else
            TooltipManager.ShowTitleDescription(button, ArrowPosition.Up, KalnLocalization.Tooltips.PvpBattlePreviewPopup_Info);
    }

    public void HandleOnLightningVictoryTapped(SceneObject button) => ShowLightningVictoryTooltip(button, _turnsNeededForLightningVictory);
    /// <summary>
    /// Build binds these three to the moments at which the stars begin to fly, so they are called
    /// by the opening step and not from this class.
    /// </summary>
    public void HandleOnStar0StartedFlyingIn() => PlayStar(0, _starsEarned);
    public void HandleOnStar1StartedFlyingIn() => PlayStar(1, _starsEarned);
    public void HandleOnStar2StartedFlyingIn() => PlayStar(2, _starsEarned);

    /// <summary>
    /// Drops the callbacks, so that a hidden screen neither keeps the finished battle's objects nor
    /// adds rewards late. A tap handler has already passed its callback on by value, so clearing
    /// the field doesn't take it away.
    /// </summary>
    protected override void HideInternal()
    {
        CampaignEventsProgressBarSection.Hide();
        BattleEndScreenPvpRewardWidget.Hide();
        (_startTutorialManager, _onScreenClosed, _onRetry, _populateRewardsAction) = (null, null, null, null);
        base.HideInternal();
    }

    // Content
    private void Begin(string fpsContext, BattleType battleType, Action? onScreenClosed, Action? onRetry)
    {
        FpsTracker.GetSingleton().BeginContext(fpsContext);
        // The screen is reused, so the pooled widgets of the last result go back before new ones
        // are fetched.
        ReturnAllTrackedInstancesToPool();
        (_battleType, _onScreenClosed, _onRetry) = (battleType, onScreenClosed, onRetry);
        // These modes have no campaign, so an earlier one must not linger; -1 is no location.
        // ShowVictory and ShowDefeat set the values themselves after this call.
        if (battleType is BattleType.Pvp or BattleType.Friendly) (_startTutorialManager, _campaignId, _locationIndex) = (null, null, -1);
        // Optional parts start hidden, and each Show method switches on only what it needs.
        DefeatTipsGroup.SetActive(false);
        CampaignEventsProgressBarSection.Hide();
        BattleEndScreenPvpRewardWidget.Hide();
        RetryButton.SceneObject.SetActive(false);
        RetryWithoutCostButton.SceneObject.SetActive(false);
    }

    private void SetResult(int starsEarned, bool hasLightningVictory, int? turnsNeededForLightningVictory, LootResult? rewards)
    {
        (_starsEarned, _hasLightningVictory, _turnsNeededForLightningVictory) = (starsEarned, hasLightningVictory, turnsNeededForLightningVictory);
        _rewards = rewards?.Rewards ?? [];
        // Null rewards mean that none were possible and leave no action, while an empty list still
        // gives one.
        _populateRewardsAction = rewards == null ? null : () => PopulateRewards(rewards.Rewards);
    }

    private void ShowWon((List<UnitEndResult> Heroes, UnitEndResult? MachineOfWar) unitsResults, LootResult? rewards, List<AModifier>? modifiers)
    {
        SetStars(_starsEarned);
        // A lightning victory replaces the normal headline, as only one headline is shown at a
        // time.
        ShowContainer(_hasLightningVictory ? BattleEndType.LightningVictory : BattleEndType.Victory);
        ShowUnitPortraits(unitsResults, modifiers);
        ShowRewards(rewards, showWhenNoRewards: true);
        ShowLightningVictoryRewardIfNecessary(_hasLightningVictory, rewards);
        Conclude(true, unitsResults.Heroes, _starsEarned);
    }

    private void ShowLost((List<UnitEndResult> Heroes, UnitEndResult? MachineOfWar) unitsResults, LootResult? rewards, List<AModifier>? modifiers, List<DefeatTip> tips)
    {
        StarsContainer.SetActive(false);
        ShowContainer(BattleEndType.Defeat);
        ShowUnitPortraits(unitsResults, modifiers);
        // Tips take the place of the text about missing loot: with two tips and an empty list of
        // rewards the whole section is hidden, with no tips it appears with the text.
        ShowRewards(rewards, showWhenNoRewards: tips.Count == 0);
        ShowDefeatTips(tips);
        ShowLightningVictoryRewardIfNecessary(false, rewards);
        Conclude(false, unitsResults.Heroes);
    }

    /// <summary>
    /// The outcome is passed beside didWin because a win has a different headline in the arena than
    /// in a friendly match.
    /// </summary>
    private void ShowMatch(bool didWin, BattleEndType outcome, (List<UnitEndResult> Heroes, UnitEndResult? MachineOfWar) unitsResults, List<AModifier>? modifiers)
    {
        StarsContainer.SetActive(false);
        RewardsGroup.SetActive(false);
        LightningVictoryRewardContainer.SetActive(false);
        ShowContainer(outcome);
        ShowUnitPortraits(unitsResults, modifiers);
        Conclude(didWin, unitsResults.Heroes);
    }

    private void ShowBattle(GameMode gameMode, ICampaignTokenProgression? tokens, bool isFriendly, bool hasInfo)
    {
        ShowRelevantLiveEvents(gameMode);
        FriendlyMatchContainer.SetActive(isFriendly);
        InfoButton.SceneObject.SetActive(hasInfo);
        CampaignTokens.Show(tokens);
        // Without a callback there is nowhere to go on to, so the button is hidden.
        ContinueButton.SceneObject.SetActive(_onScreenClosed != null);
        // The button that the player will more likely need is golden.
        SetPrimary(ContinueButton, _starsEarned > 0 || !RetryButton.SceneObject.ActiveSelf);
        // With 2 stars only the continue button is golden; with 0 stars and a visible retry button
        // it is the other way round. The retry button must therefore have been shown or hidden
        // before this method is called.
        SetPrimary(RetryButton, _starsEarned == 0);
        Show();
        EnterReveal();
    }

    private void EnterReveal()
    {
        // Both openings lead to the same experience step.
        if (_battleType is BattleType.Pvp or BattleType.Friendly) EnterFirst<State_1_ShowPvp>(GoToState2_UpdateXp);
        else EnterFirst<State_1_ShowStars>(GoToState2_UpdateXp);
    }

    private void SetStars(int starsEarned)
    {
        StarsContainer.SetActive(true);
        // With 2 stars earned, indices 0 and 1 are switched on and 2 is switched off.
        for (var i = 0; i < Stars.Length; i++) Stars[i].SetActive(i < starsEarned);
    }

    private void ShowContainer(BattleEndType battleEndType)
    {
        // An undefined value would match none of the comparisons below and leave the screen
        // without a headline.
        if (!Enum.IsDefined(battleEndType)) throw new ArgumentOutOfRangeException(nameof(battleEndType));
        VictoryContainers.SetActive(battleEndType == BattleEndType.Victory);
        LightningVictoryContainers.SetActive(battleEndType == BattleEndType.LightningVictory);
        PvpVictoryContainters.SetActive(battleEndType == BattleEndType.PvpVictory);
        DefeatContainers.SetActive(battleEndType == BattleEndType.Defeat);
        // The type of the battle is checked too, because _campaignType may be left over from an
        // earlier battle.
        EliteSkullObjects.SetActive(_campaignType.IsElite() && _battleType == BattleType.Campaign);
    }

    private void ShowUnitPortraits((List<UnitEndResult> Heroes, UnitEndResult? MachineOfWar) unitsResults, List<AModifier>? modifiers)
    {
        // Reset before the portraits are added, so that a level gained in the last battle doesn't
        // count in the experience step.
        _hasAnyUnitLevelUp = false;
        NoHeroesDeployedText.SetActive(unitsResults.Heroes.Count == 0);
        var xpModifiers = modifiers.Filter<Modifier_UnitXp>();
        foreach (var result in unitsResults.Heroes)
        {
            var portrait = AddHero(result);
            // A hero whose level is locked gains no experience here, so the portrait shows health
            // instead of the bar.
            if (result.XpBefore.CurrentLevel.IsLocked)
            {
                portrait.ShowWithHealthAndWithoutXp(result.UnitModel, false, result.MaxHP, result.RemainingHP);
                continue;
            }
            // A unit counts as borrowed if a modifier names it as its source. Comparing with true
            // turns a missing list into false.
            portrait.Show(
                result.UnitModel, result.XpBefore, result.XpAfter, result.TotalXpGained, result.IsDead, xpModifiers.CanApply(result.UnitModel!.GetProperties()),
                isBorrowed: modifiers?.Exists(modifier => modifier.SourceId == result.UnitId) == true);
        }
        // Done once after the loop, when the number of portraits is final.
        ArrangePortraits(UnitPortraitContainer);
        // Without a machine the result is null, and the arguments aren't evaluated either.
        // TrueForAll is true for an empty list, so a battle without heroes counts as one in which
        // all have died.
        AddMachineOfWar(unitsResults.MachineOfWar)?.ShowWithoutXp(unitsResults.MachineOfWar!.UnitModel, unitsResults.Heroes.TrueForAll(result => result.IsDead));
    }

    private void ShowRewards(LootResult? rewards, bool showWhenNoRewards)
    {
        var isEmpty = rewards == null || rewards.Rewards.Count == 0;
        NoLootReceivedText.SetActive(showWhenNoRewards && isEmpty);
        // Only the number of widgets is prepared here, counted after Sum; the loot step fills them
        // in later.
        ReserveRewards(rewards?.Rewards.Sum().Count ?? 0);
        // The section is hidden if this battle could not give any rewards.
        RewardsGroup.SetActive(rewards != null && showWhenNoRewards || !isEmpty);
    }

    private void ShowDefeatTips(List<DefeatTip> tips)
    {
        // An empty list hides the group, so callers needn't check for it.
        DefeatTipsGroup.SetActive(tips.Count > 0);
        foreach (var tip in tips) WidgetPool.GetTrackedInstance(this, GuiId, DefeatTipTemplate, DefeatTipsContainer).ShowDefeatTip(tip, HandleOnBackToMapTapped);
    }

    private void ShowRetryButton(int staminaCost, bool hideRetryButton, int starsEarned)
    {
        // The text depends on the stars, so a battle that was won can be worded differently from
        // one that was lost.
        KalnLocalization.Ui.BattleEndScreen_RetryButton(RetryButtonLocalizedText, starsEarned);
        RetryButton.SceneObject.SetActive(!hideRetryButton);
        ShowCost(RetryStaminaAmount, staminaCost);
    }

    /// <summary>
    /// Any missing link, be it the campaign id, the progressions, the campaign or the battle, gives
    /// a cost of 0.
    /// </summary>
    private int GetStaminaCost() =>
        _campaignId == null ? 0 : _campaignProgressions?.GetCampaign(_campaignType, _campaignId)?.GetCampaignBattle(_locationIndex)?.staminaCost ?? 0;

    // Friendly matches on a new map
    private void RetryFriendlyBattleWithNewMap()
    {
        // Only one request may run at a time, so further taps are ignored until it succeeds or
        // fails.
        if (_loadingFriendlyRematch) return;
        SetLoading(true);
        _friendlyMatchProgression.GenerateFriendlyMatchConfig(
            _opponentUserId,
            config =>
            {
                // The flag is cleared on success as well as on failure, or the button would stay
                // disabled when the screen is next used.
                SetLoading(false);
                Menus.BattleMenus.StartFriendlyMatch(config);
            },
            () => SetLoading(false));

        // Changes the flag and the button together, so that the two can't disagree.
        void SetLoading(bool loading)
        {
            _loadingFriendlyRematch = loading;
            RefreshFreeRetry();
        }
    }

    private void FollowConnection()
    {
        _loadingFriendlyRematch = false;
        // The button outlives a single result, so earlier listeners are removed, or each friendly
        // match would add another.
        RetryWithoutCostButtonConnectivityChecker.OnVisualConnectivityChanged.RemoveAll();
        RetryWithoutCostButtonConnectivityChecker.OnVisualConnectivityChanged.Add(online =>
        {
            _online = online;
            RefreshFreeRetry();
        });
        // Switched on only after the listener is in place, so that a first report isn't missed.
        RetryWithoutCostButtonConnectivityChecker.Enable();
    }

    /// <summary>
    /// A running request always disables the button. Offline, it is disabled if a new map must be
    /// loaded, but stays usable for a rematch on the same map.
    /// </summary>
    private void RefreshFreeRetry() => RetryWithoutCostButtonImageDisabler.SetEnabled(!_loadingFriendlyRematch && (_online || !_loadNewMapForFriendlyRetry));
}
