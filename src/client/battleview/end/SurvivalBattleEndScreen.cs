/*
 * Shows the result of a survival battle and reveals it step by step. Build creates the labels, the
 * row template and the states; Show fills them with a result and enters the first state. Each
 * state is handed the method that enters the next one, so the chain runs through opening, rows
 * with the score count, words about the best score, experience, loot and buttons. The steps share
 * the view data and the list of rows, which must stay in place until the chain has passed them.
 */
using System.Collections;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed class Survival_State1_OpenAndShowScores : OpenState;
/// <summary>
/// This state and 3b are alternatives: ShowHighscore enters one of them, and both lead on to state
/// 4.
/// </summary>
public sealed class Survival_State3a_ShowNewHighscore : PassingState;
public sealed class Survival_State3b_ShowNoNewHighscore : PassingState;
public sealed class Survival_State4_UpdateXp : UpdateXpState;
public sealed class Survival_State5_ShowLoot : LootState;
public sealed class Survival_State6_ShowButtons : ButtonsState;

/// <summary>Lets one row after the other slide in while the score counts up.</summary>
public sealed class Survival_State2_ShowAchievementsAndCountUp : TimelineControlledScreenBaseState
{
    /// <summary>
    /// With this ease a row starts slowly and is fastest when it reaches its place.
    /// </summary>
    internal Ease AnimationEaseType = Ease.CubicIn;
    /// <summary>The distance from its place at which a row begins.</summary>
    internal float StartingPosition = -1000, SecondsToWaitBetweenAchievements = 0.28f;
    /// <summary>
    /// Set in Build right after the state is added, because Enter writes the score to it.
    /// </summary>
    internal TextLabel HighscoreText = null!;

    /// <summary>
    /// Rows and count run side by side, but only the rows lead on: goToNextState is called by their
    /// coroutine, not by the end of the count.
    /// </summary>
    public void Enter(List<SurvivalBattleEndAchievementWidget> achievementWidgets, int from, int to, Action goToNextState)
    {
        base.Enter();
        foreach (var widget in achievementWidgets) widget.ChangeVisibility(false);
        // The coroutine gets a copy, because the screen clears its own list when rows return to
        // the pool, and a list must not change while it is being enumerated.
        Run(ShowRows([.. achievementWidgets], goToNextState));
        // Without rows the score is shown at once.
        if (achievementWidgets.Count == 0) HighscoreText.Text = Numbers.Write(to);
        else
        {
            // The count gets the total time of the rows: five rows at 0.28 seconds make 1.4
            // seconds. Values in between are rounded to whole numbers, and the last callback
            // writes the exact score.
            _ = VaskUIUtils.CountUp(
                this, from, to, SecondsToWaitBetweenAchievements * achievementWidgets.Count, 0, null,
                value => HighscoreText.Text = KalnLocalization.Resources.FormatAmount((int)MathF.Round(value, MidpointRounding.ToEven)), () => HighscoreText.Text = Numbers.Write(to));
        }
    }

    private IEnumerator ShowRows(SurvivalBattleEndAchievementWidget[] rows, Action goToNextState)
    {
        // The layout places new rows only at the end of the frame.
        if (rows.Length > 0) yield return new WaitFrameEnd();
        foreach (var row in rows)
        {
            // Read before the row is moved, since this is the place the layout gave it and the
            // goal of the slide.
            var place = row.Transform.LocalPosition;
            row.ChangeVisibility(true);
            // A row placed at x = 0 starts at x = -1000 and slides to the right. It is made
            // visible and moved without a wait in between, so it does not first appear at its
            // final place.
            row.Transform.LocalPosition = place + new Vector3(StartingPosition, 0, 0);
            // The slide lasts as long as the wait below, so the next row starts when this one is
            // due to arrive. OnDone sets the exact place, whatever the last step of the tween
            // left.
            Tween.To(row, () => row.Transform.LocalPosition, at => row.Transform.LocalPosition = at, place, SecondsToWaitBetweenAchievements, AnimationEaseType)
                .OnDone(() => row.Transform.LocalPosition = place);
            yield return new WaitSeconds(SecondsToWaitBetweenAchievements);
        }
        // Reached one wait after the last row has started, or without any wait if there are no
        // rows.
        goToNextState();
    }
}

/// <summary>A row with the score of a wave.</summary>
public sealed class SurvivalBattleEndAchievementWidget : PoolableWidget
{
    public interface ICallbacks
    {
        /// <summary>
        /// The row hands its own data back, so one receiver can serve many rows and tell them apart
        /// by Index.
        /// </summary>
        void OnScoreEventClicked(SceneObject tooltipAnchor, ViewData viewData);
    }

    /// <param name="Title">Sets the text of the label.</param>
    /// <param name="Index">The number of the wave.</param>
    public sealed record ViewData(ICallbacks? Callbacks, string Id, Action<Localize> Title, int Score, int Index);

    internal Localize Title = null!;
    internal TextLabel ScoreLabel = null!;
    internal Image Background = null!;
    internal Color EvenRowColor = Theme.Color("panelHigh"), OddRowColor = Theme.Color("panelHigh-30");
    internal CanvasGroup TransparencyGroup = null!;
    internal SceneObject TooltipAnchor = null!;
    /// <summary>
    /// Null until the first Show; until then a tap on the row does nothing.
    /// </summary>
    private ViewData? _lastData;

    /// <summary>
    /// Replaces title, score and colour together, so that a row reused from the pool keeps none of
    /// them from its earlier wave. Visibility is left to the caller.
    /// </summary>
    public void Show(ViewData viewData)
    {
        _lastData = viewData;
        viewData.Title(Title);
        ScoreLabel.Text = Numbers.Write(viewData.Score);
        // The colour follows the wave's number, not the row's position: 0 and 2 are even, 1 and 3
        // odd.
        Background.Color = viewData.Index % 2 != 0 ? OddRowColor : EvenRowColor;
    }

    /// <summary>
    /// Changes only the transparency, so a hidden row stays active and keeps its place in the
    /// layout, which the slide needs to know.
    /// </summary>
    public void ChangeVisibility(bool isVisible) => TransparencyGroup.Alpha = isVisible ? 1 : 0;
    public void HandleOnClick() => _lastData?.Callbacks?.OnScoreEventClicked(TooltipAnchor, _lastData);

    protected override void Build()
    {
        this.Size(RectTransform.SizeDelta.X, RectTransform.SizeDelta.Y);
        // The white sprite lets Show tint the row freely, and as a raycast target it takes taps
        // over the whole row.
        Background = Shape.New<Image>("Row", "", this).Stretch();
        (Background.Sprite, Background.KeepAspect, Background.RaycastTarget) = (Sprite.White, false, true);
        Title = LabelExtensions.Term("Title", "body", this, Align.MiddleLeft, 20, 0, 640, 44, Align.MiddleLeft);
        ScoreLabel = Text("", "number", this, Align.MiddleRight, -20, 0, 240, 46, Align.MiddleRight);
        ScoreLabel.Color = Theme.Color("gold");
        // Sits on the row itself, so that one alpha value fades background and labels together.
        TransparencyGroup = SceneObject.Add<CanvasGroup>();
        TooltipAnchor = SceneObject;
        SceneObject.Add<Button>().Clicked.Add(HandleOnClick);
        this.TellAtRest(HandleOnClick);
    }
}

/// <summary>The result of a survival battle. There is neither victory nor defeat, only a score that may be the new best one.</summary>
[UnloadedWhileLoading]
public sealed class SurvivalBattleEndScreen : EndScreen
{
    public interface ICallbacks
    {
        void OnContinue();

        /// <param name="position">The position of the button, where messages are shown.</param>
        void OnRetry(Vector3 position);
    }

    /// <param name="PreviousScore">The best score before this battle.</param>
    /// <param name="ScoreEvents">The parts of the score in the order of their rows.</param>
    public sealed record ViewData(
        LiveEventId? LiveEventId, string BattleNameId, int PreviousScore, int NewScoreWithoutAchievements, int NewScoreWithAchievements,
        List<SurvivalBattleEndAchievementWidget.ViewData> ScoreEvents, (List<UnitEndResult> Heroes, UnitEndResult? MachineOfWar) UnitsResults,
        LootResult Rewards, bool CanRetry, ICallbacks Callbacks, List<AModifier>? Modifiers);

    internal TextLabel OldHighscoreText = null!, NewBaseHighscoreText = null!;
    internal LiveEventStaminaTokensWidget StaminaTokensWidget = null!;
    internal SurvivalBattleEndAchievementWidget AchievementWidgetTemplate = null!;
    internal RectTransform AchievementsContainer = null!;
    internal Button RetryButton = null!;
    /// <summary>
    /// The rows of the current result, in the order of ScoreEvents, which is also the order in
    /// which they slide in.
    /// </summary>
    private readonly List<SurvivalBattleEndAchievementWidget> _achievementWidgets = [];
    private SceneObject _newHighscore = null!, _noNewHighscore = null!;
    /// <summary>
    /// Set by Show and run once by ShowLoot, so that the rewards are filled in only when their step
    /// comes.
    /// </summary>
    private Action? _populateRewardsAction;
    /// <summary>
    /// Null before the first Show and after hiding. The steps that read it rely on a result being
    /// shown.
    /// </summary>
    private ViewData? _viewData;

    public string CurrentStateName => _currentState?.GetType().FullName ?? "-";
    /// <summary>
    /// An equal score is no new best one: after 500 points, 501 counts and 500 does not.
    /// </summary>
    public static bool HasNewHighscore(ViewData viewData) => viewData.PreviousScore < viewData.NewScoreWithAchievements;
    public override HasImplementedUnloadBehavior HasImplementedUnloadBehavior() => KalnClient.HasImplementedUnloadBehavior.Yes;

    /// <summary>
    /// Needs Build to have run, which creates StaminaTokensWidget, and belongs before Show, which
    /// uses GuiId to fetch rows from the pool.
    /// </summary>
    public void Initialize(
        ILiveEventsProgression? liveEvents, IHeroReleaseEventProgression? heroReleaseEvent, IBattlePassProgression? battlePass, IFeatureUnlocker? featureUnlocker,
        ILiveEventsStaminaProgression liveEventsStamina)
    {
        GuiId = GuiId.SurvivalBattleEndScreen;
        StaminaTokensWidget.Init(liveEventsStamina, TooltipManager);
        InitLiveEvents(liveEvents, heroReleaseEvent, battlePass, featureUnlocker);
    }

    public void Show(ViewData viewData)
    {
        // Comes first because it also empties the list of rows; otherwise the new rows would be
        // added behind those of the previous result.
        ReturnAllTrackedInstancesToPool();
        _viewData = viewData;
        _populateRewardsAction = () => PopulateRewards(viewData.Rewards.Rewards);
        (OldHighscoreText.Text, NewBaseHighscoreText.Text) = (Numbers.Write(viewData.PreviousScore), "0");
        foreach (var scoreEvent in viewData.ScoreEvents)
        {
            var row = WidgetPool.GetTrackedInstance(this, GuiId, AchievementWidgetTemplate, AchievementsContainer);
            row.Show(scoreEvent);
            // Hidden at once, or the rows would already be seen during the opening, before their
            // own step.
            row.ChangeVisibility(false);
            _achievementWidgets.Add(row);
        }
        ShowUnitPortraits(viewData.UnitsResults, viewData.Modifiers);
        NoLootReceivedText.SetActive(viewData.Rewards.Rewards.Count == 0);
        // The screen can be shown again for another battle, so the widget is hidden explicitly
        // when there is no live event.
        if (viewData.LiveEventId is { } liveEvent) StaminaTokensWidget.Show(liveEvent);
        else StaminaTokensWidget.Hide();
        ShowRelevantLiveEvents(GameMode.Survival);
        Conclude(true, viewData.UnitsResults.Heroes);
        RetryButton.SceneObject.SetActive(viewData.CanRetry);
        Show();
        // The texts about the best score appear when the count has ended.
        _newHighscore.SetActive(false);
        _noNewHighscore.SetActive(false);
        // Entered last, when everything the later steps read is in place. Taps are blocked from
        // here until the buttons have appeared.
        ExitPreviousAndGetState<Survival_State1_OpenAndShowScores>().Enter(this, ShowAchievements);
    }

    protected override string NothingWonTerm => "UI/Survival_BES_NoLoot";

    /// <summary>
    /// Passes on where the button is, so that a message can appear there. After hiding there is no
    /// view data, and a tap does nothing.
    /// </summary>
    public void HandleOnRetryTapped() => _viewData?.Callbacks.OnRetry(RetryButton.Transform.Position);
    public void HandleOnBackToMapTapped() => _viewData?.Callbacks.OnContinue();

    protected override void Build()
    {
        BuildTitle().Show("UI/Survival_BES_Title");
        var score = BuildSection("Score");
        var figures = Shape.New<RectTransform>("Figures", "", score).Size(Inner, 150);
        LabelExtensions.Term("New", "caption.center", figures, Align.UpperCenter, 0, 0, 400, 34).Show("UI/Survival_BES_Score");
        NewBaseHighscoreText = Text("", "display", figures, Align.LowerCenter, 0, 0, 500, 116, Align.MiddleCenter);
        NewBaseHighscoreText.Color = Theme.Color("gold");
        LabelExtensions.Term("Old", "caption.center", figures, Align.MiddleRight, 0, 24, 250, 34).Show("UI/Survival_BES_OldHighscore");
        OldHighscoreText = Text("", "heading.center", figures, Align.MiddleRight, 0, -18, 250, 50, Align.MiddleCenter);
        // Both texts take the same place beside the score, so only one of them may be active at a
        // time.
        _newHighscore = Place("UI/Survival_BES_NewHighscore", "green");
        _noNewHighscore = Place("UI/Survival_BES_NoNewHighscore", "muted");
        var rows = Shape.New<VerticalLayout>("Waves", "", score);
        (rows.Spacing, AchievementsContainer) = (4, rows.RectTransform);
        // Rows are 58 high with a spacing of 4, so five of them take 5 * 58 + 4 * 4 = 306.
        AchievementWidgetTemplate = PoolableWidget.CreateTemplate<SurvivalBattleEndAchievementWidget>(this, Inner, 58);
        BuildHeroes();
        BuildRewards();
        // Two components share one scene object: the token display, and the live event widget that
        // is given this display. The namespace is written out because the plain name would mean
        // the field of this screen.
        var tokens = KalnClient.StaminaTokensWidget.Create(ContentLayoutGroup, Inner, new SeasonalEventTokenWidgetVisuals());
        StaminaTokensWidget = tokens.SceneObject.Add<LiveEventStaminaTokensWidget>();
        StaminaTokensWidget.StaminaTokensWidget = tokens;
        RetryButton = BuildButton("Retry", "button", "UI/BattleEndScreen_PlayAgain", HandleOnRetryTapped, out _);
        BuildButton("Continue", "button.primary", "UI/BattleEndScreen_Continue", HandleOnBackToMapTapped, out _);

        AddState<Survival_State1_OpenAndShowScores>(0.4f, PoseOpening);
        AddState<Survival_State2_ShowAchievementsAndCountUp>(0.2f).HighscoreText = NewBaseHighscoreText;
        AddState<Survival_State3a_ShowNewHighscore>(0.7f, time => PoseWords(_newHighscore, time));
        AddState<Survival_State3b_ShowNoNewHighscore>(0.3f, time => PoseWords(_noNewHighscore, time));
        AddState<Survival_State4_UpdateXp>(0.2f);
        AddState<Survival_State5_ShowLoot>(0.2f);
        AddState<Survival_State6_ShowButtons>(0.3f, PoseButtons);

        SceneObject Place(string term, string color)
        {
            var words = LabelExtensions.Term("Words", "heading.center", figures, Align.MiddleLeft, 0, 0, 260, 100);
            (words.Label.Wrap, words.Label.Color) = (true, Theme.Color(color));
            words.Show(term);
            return words.SceneObject;
        }

        // Show has switched the words off, so the first pose of their state is what makes them
        // appear. Their scale follows time / 0.3: at 0.15 seconds Pop gets 0.5, at 0.3 seconds it
        // gets 1.
        static void PoseWords(SceneObject words, float time)
        {
            words.SetActive(true);
            words.Transform.LocalScale = Reveal.Pop(time / 0.3f, 2);
        }
    }

    /// <summary>
    /// The list is emptied before the rows go back, so that the screen no longer reaches rows that
    /// belong to the pool.
    /// </summary>
    protected override void ReturnAllTrackedInstancesToPool()
    {
        _achievementWidgets.Clear();
        base.ReturnAllTrackedInstancesToPool();
    }

    /// <summary>
    /// Drops the result, so that the buttons have no receiver left and rewards still waiting are
    /// not filled in later.
    /// </summary>
    protected override void HideInternal()
    {
        (_viewData, _populateRewardsAction) = (null, null);
        base.HideInternal();
    }

    /// <summary>
    /// Counts up from 0, matching the "0" written by Show, to the same score that HasNewHighscore
    /// compares.
    /// </summary>
    private void ShowAchievements() =>
        ExitPreviousAndGetState<Survival_State2_ShowAchievementsAndCountUp>().Enter(_achievementWidgets, 0, _viewData!.NewScoreWithAchievements, ShowHighscore);

    private void ShowHighscore()
    {
        if (HasNewHighscore(_viewData!)) ExitPreviousAndGetState<Survival_State3a_ShowNewHighscore>().Enter(UpdateXp);
        else ExitPreviousAndGetState<Survival_State3b_ShowNoNewHighscore>().Enter(UpdateXp);
    }

    private void UpdateXp()
    {
        var state = ExitPreviousAndGetState<Survival_State4_UpdateXp>();
        // Init must come before Enter, which at once plays the sound and starts the portraits
        // given here. No shared level-up effect is passed, and all risen heroes are celebrated
        // together.
        state.Init(_unitPortraits, _hasAnyUnitLevelUp, AnimateXpProgressSoundEffects, allAtOnce: true);
        state.Enter(ShowLoot);
    }

    private void ShowLoot()
    {
        // The rewards must be filled in before the loot step is entered, because Enter copies the
        // widgets at once and would not reveal later ones.
        _populateRewardsAction?.Invoke();
        // Cleared after use, so that the same rewards cannot be filled in twice.
        _populateRewardsAction = null;
        ExitPreviousAndGetState<Survival_State5_ShowLoot>().Enter(_rewardWidgets, () => ExitPreviousAndGetState<Survival_State6_ShowButtons>().Enter(this));
    }

    /// <summary>Borrowed heroes gain no experience.</summary>
    private void ShowUnitPortraits((List<UnitEndResult> Heroes, UnitEndResult? MachineOfWar) results, List<AModifier>? modifiers)
    {
        // Reset for each result, because a level-up left over from an earlier battle would make
        // the experience step celebrate again.
        _hasAnyUnitLevelUp = false;
        foreach (var result in results.Heroes)
            if (result.XpBefore.CurrentLevel.IsLocked) AddPortrait().ShowWithoutXp(result.UnitModel, result.IsDead, isSpecialEvent: true);
            else AddHero(result).Show(result.UnitModel, result.XpBefore, result.XpAfter, result.TotalXpGained, result.IsDead, modifiers.Has(ModifierType.unitXp));
        NoHeroesDeployedText.SetActive(results.Heroes.Count == 0);
        ArrangePortraits(UnitPortraitContainer);
        // The machine of war counts as dead only if every hero is dead, which TrueForAll also
        // reports for an empty list. The arguments are evaluated only if a portrait was made.
        AddMachineOfWar(results.MachineOfWar)?.ShowWithoutXp(results.MachineOfWar!.UnitModel, results.Heroes.TrueForAll(result => result.IsDead));
    }
}
