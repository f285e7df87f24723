/*
 * Shows the result of a battle in a linear hero event: stars, score, objectives, heroes, loot and
 * the buttons for another try. Build makes the controls and registers the five states, and it has
 * to run before Init, which hands the services to those controls. Show fills the whole screen from
 * one result and only then enters the first state. From there each GoToState method enters one
 * state and passes the next method as its continuation, until the buttons appear. While the screen
 * is visible, OnFrame compares the event and its tokens with _shown and redraws the token buttons
 * when they differ.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>
/// The states add nothing to their base classes. Each needs a type of its own because AddState and
/// ExitPreviousAndGetState tell the states apart by type.
/// </summary>
public sealed class LinearHeroEvent_State_1_ShowStars : OpenState;
public sealed class LinearHeroEvent_State_2_UpdateProgressBar : BarState;
public sealed class LinearHeroEvent_State_3_UpdateXp : UpdateXpState;
public sealed class LinearHeroEvent_State_4_ShowLoot : LootState;
public sealed class LinearHeroEvent_State_5_ShowButtons : ButtonsState;

/// <param name="BattleObjectives">The objectives in the order in which they are shown.</param>
/// <param name="PreviousHighScore">The best score before this battle.</param>
/// <param name="MaxPossibleHighScore">The highest score that this battle can give.</param>
public sealed record LinearHeroEventBattleEndScore(
    LinearHeroEventScoreConfig ScoreConfig, List<BattleObjective> BattleObjectives, LinearHeroEventScoreBreakdown ScoreBreakdown, int PreviousHighScore, int MaxPossibleHighScore);

/// <summary>The score of a battle in a linear hero event, with the objectives that gave it.</summary>
public sealed class LinearHeroEventBattleEndScreen : ModeEndScreen
{
    /// <summary>
    /// Build makes this many tiles for special objectives, and ShowObjectives walks through the
    /// tiles, not the objectives, so a longer list needs a higher number here.
    /// </summary>
    private const int Objectives = 3;

    internal ProgressBarScore ProgressBarScore = null!;
    internal TextLabel ScoreYours = null!, ScoreHigh = null!, ScoreMax = null!, RefillButtonGemCostText = null!;
    /// <summary>
    /// ShowContainer turns on one of these three groups and turns the other two off.
    /// </summary>
    internal SceneObject[] LightningVictoryContainers = null!, VictoryContainers = null!, DefeatContainers = null!;
    internal Localize ObjectiveLightningVictory = null!, ObjectiveStars = null!;
    /// <summary>
    /// The button container with tokens and the flyout source are the same object, the retry
    /// button, so the message about missing tokens appears where the player tapped.
    /// </summary>
    internal SceneObject ObjectiveLightningVictoryCheckmark = null!, ObjectiveStarsCheckmark = null!, ButtonContainerWithTokens = null!, ButtonContainerWithoutTokens = null!, OutOfTokensFlyoutSource = null!;
    internal CanvasGroup ObjectiveLightningVictoryContainer = null!, ObjectiveStarsContainer = null!;
    internal List<BattleObjectiveWidget> SpecialObjectiveElements = [];
    /// <summary>
    /// The opacity of an objective that earned nothing; one that earned points has 1.
    /// </summary>
    internal float ObjectiveDisableAlpha = 0.5f;
    internal StaminaTokensWidget StaminaTokensWidget = null!;
    internal Button AdsButton = null!;

    private ILinearHeroEventBattleTokenProgression _tokenProgression = null!;
    private ILinearHeroEventProgression _linearHeroEventProgression = null!;
    private LinearHeroEventBattleEndScore _score = null!;
    private readonly IntervalScheduler _everySecond = new(1);
    private Localize _retryWords = null!;
    /// <summary>
    /// What ShowTokenButtons drew last. Tuples compare by value, so OnFrame sees a change in either
    /// the event or the token count.
    /// </summary>
    private (bool IsActive, int Tokens) _shown;
    private int _starsEarned;
    /// <summary>
    /// Null if there is no number of turns to name; it is only handed on to the tooltip.
    /// </summary>
    private int? _turnsNeededForLightningVictory;

    public void Init(
        ILinearHeroEventBattleTokenProgression tokenProgression, IFeatureUnlocker? featureUnlocker, ILinearHeroEventProgression linearHeroEvent, ILiveEventsProgression? liveEvents,
        IHeroReleaseEventProgression? heroReleaseEvent, IBattlePassProgression? battlePass, IAdsProgression ads)
    {
        GuiId = GuiId.LinearHeroReleaseBattleEnd;
        (_tokenProgression, _linearHeroEventProgression) = (tokenProgression, linearHeroEvent);
        // The widgets used from here on come from Build, so Init would fail on null fields if it
        // ran earlier.
        ProgressBarScore.Init(TooltipManager);
        foreach (var widget in SpecialObjectiveElements) widget.Init(TooltipManager);
        StaminaTokensWidget.Init(tokenProgression, TooltipManager);
        AdsButton.Get<AdsButton>()!.Init(ads);
        InitMode(GuiId.LinearHeroReleaseBattleEnd, liveEvents, heroReleaseEvent, battlePass, featureUnlocker);
    }

    public void Show(
        List<UnitEndResult> unitsResults, LootResult lootResult, int stars, bool didWin, bool hasLightningVictory,
        int? turnsNeededForLightningVictory, LinearHeroEventBattleEndScore score, Action onClose, Action onRetry, List<AModifier>? modifiers)
    {
        // Returns the portraits and rewards of the last result to the pool, so it has to come
        // before ShowUnits and ShowLoot take new ones.
        Begin(onClose, onRetry);
        (_starsEarned, _turnsNeededForLightningVictory, _score) = (stars, turnsNeededForLightningVictory, score);
        // Two stars light the indices 0 and 1 and leave index 2 dark.
        for (var i = 0; i < Stars.Length; i++) Stars[i].SetActive(i < stars);
        (ScoreHigh.Text, ScoreMax.Text, ScoreYours.Text) = ($"{score.PreviousHighScore}", $"{score.MaxPossibleHighScore}", $"{score.ScoreBreakdown.TotalScore}");
        ShowObjectives(score);
        ShowUnits(unitsResults, modifiers);
        ShowLightningVictoryRewardIfNecessary(hasLightningVictory, lootResult);
        ShowTokenButtons();
        KalnLocalization.Ui.BattleEndScreen_RetryButton(_retryWords, stars);
        ShowLoot(lootResult?.Rewards ?? []);
        ProgressBarScore.Show(score.MaxPossibleHighScore, score.PreviousHighScore, score.ScoreBreakdown.TotalScore, animated: true);
        // Defeat is tested first, so the headline of a lost battle does not depend on the
        // lightning victory flag.
        ShowContainer(!didWin ? BattleEndScreen.BattleEndType.Defeat : hasLightningVictory ? BattleEndScreen.BattleEndType.LightningVictory : BattleEndScreen.BattleEndType.Victory);
        Conclude(didWin, unitsResults, stars);
        StarsContainer.SetActive(didWin);
        ShowRelevantLiveEvents(GameMode.LinearHeroEvent);
        Show();
        // Comes last because the states work on what was filled above: the XP state takes the
        // portraits and the level-up flag from ShowUnits, the loot state the widgets from
        // ShowLoot.
        EnterFirst<LinearHeroEvent_State_1_ShowStars>(GoToState2_UpdateHealthBar);
    }

    /// <summary>Follows changes while the screen is open: the player may get a token, and the event may end.</summary>
    protected override void OnFrame()
    {
        base.OnFrame();
        // The order of the tests keeps this cheap: a hidden screen stops at the first one, and the
        // event and the tokens are read only when the one-second interval is due.
        if (!IsHidden() && _everySecond.IsScheduled() && GetState() != _shown) ShowTokenButtons();
    }

    public void HandleOnRetryTapped()
    {
        // Asks for the tokens again at the tap, because the visible button may be up to a second
        // behind. Retry leaves this screen open.
        if (_tokenProgression.CanSpendDefaultAmount()) Retry();
        else FlyoutManager.ShowGenericMessage("UI/LinearHeroEvent_OutOfBattleTokens_Flyout", OutOfTokensFlyoutSource);
    }

    /// <summary>
    /// This command and the refill below get ShowTokenButtons as their callback, so the buttons can
    /// change without waiting for the next interval.
    /// </summary>
    public void HandleOnWatchAdTapped() => ViewCommandExecutor.ExecuteAdRefillLinearHeroEventToken(AdsButton.Transform, ShowTokenButtons);
    public void HandleRefreshTokensTapped() => ViewCommandExecutor.ShowRefillLinearHeroEventTokensWithGemsConfirmationPopup(ShowTokenButtons);
    public void HandleOnInfoButtonPressed(SceneObject anchor) => TooltipManager.ShowDescription(anchor, ArrowPosition.Up, KalnLocalization.LinearHeroEvent.LinearHeroEvent_BPPBES_InfoTooltip);
    /// <summary>
    /// The tooltips for objectives name the points that the config offers, not those earned in this
    /// battle. They read _score, so Show must have run.
    /// </summary>
    public void HandleOnObjectiveLightningVictoryTapped(SceneObject button) => ExplainPoints(button, "LightningVictory", _score.ScoreConfig.ScoreForLightningVictory);
    public void HandleOnObjectiveStarRatingTapped(SceneObject button) => ExplainPoints(button, "StarRating", _score.ScoreConfig.ScoreForEachStar);
    public void HandleOnLightningVictoryTapped(SceneObject button) => ShowLightningVictoryTooltip(button, _turnsNeededForLightningVictory);
    /// <summary>
    /// Build passes the names of these three handlers to the first state, which calls them at the
    /// start time of each star. That happens for all three stars whatever the result, so PlayStar
    /// is also told how many were earned.
    /// </summary>
    public void HandleOnStar0StartedFlyingIn() => PlayStar(0, _starsEarned);
    public void HandleOnStar1StartedFlyingIn() => PlayStar(1, _starsEarned);
    public void HandleOnStar2StartedFlyingIn() => PlayStar(2, _starsEarned);

    /// <summary>
    /// Despite its name this step animates the score bar, which got its numbers in Show.
    /// </summary>
    public void GoToState2_UpdateHealthBar() => ExitPreviousAndGetState<LinearHeroEvent_State_2_UpdateProgressBar>().Enter(() => ProgressBarScore.Animate(), GoToState3_UpdateXp);
    public void GoToState3_UpdateXp() => EnterXp<LinearHeroEvent_State_3_UpdateXp>(GoToState4_ShowLoot);
    public void GoToState4_ShowLoot() => ExitPreviousAndGetState<LinearHeroEvent_State_4_ShowLoot>().Enter(_rewardWidgets, GoToState5_ShowButtons);
    /// <summary>
    /// The end of the chain: this state receives the screen instead of a next step.
    /// </summary>
    public void GoToState5_ShowButtons() => ExitPreviousAndGetState<LinearHeroEvent_State_5_ShowButtons>().Enter(this);

    protected override void Build()
    {
        VictoryContainers = [BuildHeadline("UI/BattleEndScreen_Victory", "gold")];
        LightningVictoryContainers = [BuildHeadline("UI/BattleEndScreen_LightningVictory", "gold")];
        DefeatContainers = BuildDefeat();
        // Takes the parent of the victory headline, not the headline itself, which ShowContainer
        // turns off after other results. The headline must therefore exist already.
        BuildInfoButton(VictoryContainers[0].Transform.Parent!, HandleOnInfoButtonPressed);
        BuildStars();
        BuildScore(BuildSection("Score"));
        BuildHeroes();
        BuildLightningVictoryReward(BuildRewards(), HandleOnLightningVictoryTapped);
        StaminaTokensWidget = StaminaTokensWidget.Create(ContentLayoutGroup, Inner, new LinearHeroEventTokenWidgetVisuals());

        var retry = BuildButton("Retry", "button", "UI/BattleEndScreen_Retry", HandleOnRetryTapped, out _retryWords);
        ShowCost(Cost(retry, KalnClient.Cost.BattleToken(new LinearHeroEventTokenWidgetVisuals())), 1);
        (ButtonContainerWithTokens, OutOfTokensFlyoutSource) = (retry.SceneObject, retry.SceneObject);
        // The price starts at 0 and is only a placeholder until ShowTokenButtons asks for the real
        // one.
        var refill = BuildButton("Refill", "button", "UI/LinearHeroEvent_Refill", HandleRefreshTokensTapped, out _);
        (RefillButtonGemCostText, ButtonContainerWithoutTokens) = (Cost(refill, KalnClient.Cost.Of(ResourceType.gems, 0)), refill.SceneObject);
        AdsButton = Shape.New<Button>("Ad", "button.info", StaminaTokensWidget).Place(Align.MiddleRight, -8, 0);
        AdsButton.RectTransform.SizeDelta = new(88, 60);
        Sign("play", "text", AdsButton, Align.MiddleCenter, 0, 2, 40);
        AdsButton.Clicked.Add(HandleOnWatchAdTapped);
        // Init, HideInternal and ShowTokenButtons fetch this component from the button without a
        // null check, so it has to be added here.
        AdsButton.SceneObject.Add<AdsButton>();
        // Makes room for the ad button, which takes 88 in width and 8 of inset at the right edge,
        // 96 in all.
        StaminaTokensWidget.Words.AnchoredPosition = new(-112, 0);
        BuildButton("Continue", "button.primary", "UI/BattleEndScreen_Continue", HandleOnContinueTapped, out _);

        // StarBegins counts from 0, so StarBegins(MAX_STARS) is the moment when one more star
        // would begin. As the length of the state it leaves the last star its full turn.
        AddState<LinearHeroEvent_State_1_ShowStars>(StarBegins(CampaignProgression.MAX_STARS), PoseStars,
            (StarBegins(0), nameof(HandleOnStar0StartedFlyingIn)), (StarBegins(1), nameof(HandleOnStar1StartedFlyingIn)), (StarBegins(2), nameof(HandleOnStar2StartedFlyingIn)));
        AddState<LinearHeroEvent_State_2_UpdateProgressBar>(0.2f);
        AddState<LinearHeroEvent_State_3_UpdateXp>(0.2f);
        AddState<LinearHeroEvent_State_4_ShowLoot>(0.2f);
        AddState<LinearHeroEvent_State_5_ShowButtons>(0.3f, PoseButtons);
    }

    protected override void HideInternal()
    {
        // The ad button is hidden along with the screen; the next Show brings it back through
        // ShowTokenButtons.
        AdsButton.Get<AdsButton>()!.Hide();
        base.HideInternal();
    }

    private void BuildScore(VerticalLayout section)
    {
        var scores = Shape.New<HorizontalLayout>("Scores", "", section).Size(Inner, 84);
        scores.ExpandWidth = true;
        (ScoreYours, ScoreHigh, ScoreMax) = (Figure("Yours", "gold"), Figure("High", "text"), Figure("Max", "text"));
        ProgressBarScore = ProgressBarScore.Create<LinearHeroEventProgressBarWithDamageCounterVisuals>(section, Inner);
        var objectives = ObjectiveTiles.Row(section, Inner);
        (ObjectiveLightningVictoryContainer, ObjectiveLightningVictory, ObjectiveLightningVictoryCheckmark, _) = ObjectiveTiles.Tile("energy", objectives, HandleOnObjectiveLightningVictoryTapped);
        (ObjectiveStarsContainer, ObjectiveStars, ObjectiveStarsCheckmark, _) = ObjectiveTiles.Tile("star", objectives, HandleOnObjectiveStarRatingTapped);
        // The tiles are appended to the list, so this must run once per screen, or the list would
        // hold them twice.
        for (var i = 0; i < Objectives; i++) SpecialObjectiveElements.Add(ObjectiveTiles.Special(objectives));

        // The name is also the end of the text key: "Yours" gives the object its name and shows
        // UI/LinearHeroEvent_ScoreYours as the title.
        TextLabel Figure(string name, string color)
        {
            var place = Shape.New<RectTransform>(name, "", scores).Size(300, 84);
            LabelExtensions.Term("Title", "caption.center", place, Align.UpperCenter, 0, 0, 300, 34).Show($"UI/LinearHeroEvent_Score{name}");
            var text = Text("", "heading.center", place, Align.LowerCenter, 0, 0, 300, 52, Align.MiddleCenter);
            text.Color = Theme.Color(color);
            return text;
        }
    }

    private void ShowObjectives(LinearHeroEventBattleEndScore score)
    {
        var (config, breakdown) = (score.ScoreConfig, score.ScoreBreakdown);
        KalnLocalization.Ui.LinearHeroEvent_EventScore(ObjectiveLightningVictory, breakdown.ScoreForLightningVictory);
        KalnLocalization.Ui.LinearHeroEvent_EventScore(ObjectiveStars, breakdown.ScoreForStars);
        // A checkmark needs the full points, while full opacity further down needs only some. If a
        // star gives 100 points and MAX_STARS is 3, then 200 points leave the star tile bright but
        // unchecked, and 0 points dim it.
        ObjectiveLightningVictoryCheckmark.SetActive(breakdown.ScoreForLightningVictory == config.ScoreForLightningVictory);
        ObjectiveStarsCheckmark.SetActive(breakdown.ScoreForStars == CampaignProgression.MAX_STARS * config.ScoreForEachStar);
        ObjectiveLightningVictoryContainer.Alpha = breakdown.ScoreForLightningVictory != 0 ? 1 : ObjectiveDisableAlpha;
        ObjectiveStarsContainer.Alpha = breakdown.ScoreForStars != 0 ? 1 : ObjectiveDisableAlpha;
        for (var i = 0; i < SpecialObjectiveElements.Count; i++)
        {
            var widget = SpecialObjectiveElements[i];
            // A missing list counts as empty, so the tiles left over are hidden. Below this test
            // the index is within the list.
            if (i >= (score.BattleObjectives?.Count ?? 0))
            {
                widget.Hide();
                continue;
            }
            // An objective counts as achieved if the breakdown contains it. Comparing with true
            // turns a missing breakdown list into "not achieved".
            var isAchieved = breakdown.ScoreForBattleObjectives?.Contains(score.BattleObjectives![i]) == true;
            widget.Show(score.BattleObjectives![i], isLegendary: false);
            widget.SetChecked(isAchieved);
            widget.SetAlpha(isAchieved ? 1 : ObjectiveDisableAlpha);
        }
    }

    /// <summary>Borrowed heroes gain no experience.</summary>
    private void ShowUnits(List<UnitEndResult> unitsResults, List<AModifier>? modifiers)
    {
        // EnterXp passes this flag to the XP state later, so a level-up from the last result must
        // not linger.
        _hasAnyUnitLevelUp = false;
        // False sorts before true, so survivors come first. OrderBy is stable and keeps the given
        // order within both groups.
        foreach (var result in unitsResults.OrderBy(result => result.IsDead))
            if (result.XpBefore.CurrentLevel.IsLocked) AddPortrait().ShowWithoutXp(result.UnitModel, result.IsDead, isSpecialEvent: true);
            else AddHero(result).Show(result.UnitModel, result.XpBefore, result.XpAfter, result.TotalXpGained, result.IsDead, modifiers.Has(ModifierType.unitXp));
        NoHeroesDeployedText.SetActive(unitsResults.Count == 0);
        ArrangePortraits(UnitPortraitContainer);
    }

    private (bool IsActive, int Tokens) GetState() => (_linearHeroEventProgression.IsCurrentEventActive(), _tokenProgression.GetCurrentAmount());

    private void ShowTokenButtons()
    {
        // One reading serves both the display and _shown, so OnFrame later compares with exactly
        // what is visible.
        var (isActive, tokens) = _shown = GetState();
        // With the event active, 2 tokens show the retry button and 0 tokens the refill button.
        // Once the event has ended neither is shown, and the player can only continue.
        ButtonContainerWithTokens.SetActive(isActive && tokens > 0);
        ButtonContainerWithoutTokens.SetActive(isActive && tokens < 1);
        // The price is needed only when the tokens have run out, as the refill button is hidden
        // otherwise.
        if (tokens < 1) ShowCost(RefillButtonGemCostText, _tokenProgression.ResourceCostToRefillAllTokens());
        AdsButton.Get<AdsButton>()!.Show(isActive);
        StaminaTokensWidget.Show();
    }

    private void ShowContainer(BattleEndScreen.BattleEndType outcome)
    {
        VictoryContainers.SetActive(outcome == BattleEndScreen.BattleEndType.Victory);
        LightningVictoryContainers.SetActive(outcome == BattleEndScreen.BattleEndType.LightningVictory);
        DefeatContainers.SetActive(outcome == BattleEndScreen.BattleEndType.Defeat);
    }

    /// <summary>
    /// The word completes the text key, so "StarRating" leads to
    /// UI/LinearHeroEvent_BPP_InfoTooltip_StarRating, and the points replace AMOUNT in that text.
    /// </summary>
    private void ExplainPoints(SceneObject button, string what, int points) =>
        TooltipManager.ShowDescription(button, ArrowPosition.Up, text => text.Show($"UI/LinearHeroEvent_BPP_InfoTooltip_{what}", ("AMOUNT", points)));
}
