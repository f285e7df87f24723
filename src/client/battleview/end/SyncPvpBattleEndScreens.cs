/*
 * Shows how a live match against another player ended, in one screen for matches outside events
 * and one for matches in an event. Both share a base that builds the headline, score and opponent,
 * and their Show methods call Begin first, then fill the heroes, the opponent and the outcome. The
 * plain screen is complete at once, while the event screen goes through three states: opening, XP,
 * buttons. The event's ranking comes from a server task, which a separate widget awaits on its own
 * so that the rest need not wait. Hiding a screen drops its callbacks, and in the event screen
 * also makes the widget ignore an answer still under way.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>
/// These states add nothing to their bases. They exist as separate types because the event screen
/// registers and fetches its states by type.
/// </summary>
public sealed class SyncPvp_State_1_ShowPvp : OpenState;
public sealed class SyncPvp_State_2_UpdateXp : UpdateXpState;
public sealed class SyncPvp_State_3_ShowButtons : ButtonsState;

/// <summary>The result of a live match: who has won, who the opponent was, and how the heroes ended.</summary>
public abstract class ASyncPvpBattleEndScreen : EndScreen
{
    /// <summary>
    /// Exactly one of the two groups is visible after ShowOutcome. They are arrays so that more
    /// objects can be switched along with the headline.
    /// </summary>
    internal SceneObject[] VictoryContainers = null!, DefeatContainers = null!;
    internal TextLabel PlayerNameText = null!;
    internal PlayerAvatarWidget AvatarTemplate = null!;
    internal RectTransform AvatarContainer = null!;
    /// <summary>
    /// Held from Begin until HideInternal. While it is null, a tap on the continue button does
    /// nothing.
    /// </summary>
    protected Action? _onScreenClosed;
    private Localize _score = null!;

    /// <summary>Shows the final score and the reason why the match has ended.</summary>
    public void ShowScore(BattleEndReason reason, int own, int enemy)
    {
        const int Needed = SyncPvpProgression.AMOUNT_OF_VICTORY_POINTS_NEEDED_FOR_WIN;
        // A surrender comes first, whatever the score. A win or loss counts as Won or Lost only if
        // the winner reached the needed points; a player who wins with fewer gets Ended, as does
        // any other reason. The word becomes the end of the term's key, so a new word needs a term
        // of its own.
        var why = reason switch
        {
            BattleEndReason.Surrender => "Left", BattleEndReason.PlayerWon when own >= Needed => "Won", BattleEndReason.EnemyWon when enemy >= Needed => "Lost", _ => "Ended",
        };
        _score.Show($"UI/SyncPvp_BES_Score_{why}", ("OWN", own), ("ENEMY", enemy), ("NEEDED", Needed));
    }

    public void HandleOnBackToMapTapped() => _onScreenClosed?.Invoke();

    /// <summary>
    /// Must run before portraits or the avatar are added, since it returns the tracked widgets of
    /// the previous match to the pool. Called later, it would also take away those just placed.
    /// </summary>
    protected void Begin(Action onScreenClosed)
    {
        _onScreenClosed = onScreenClosed;
        ReturnAllTrackedInstancesToPool();
    }

    protected void ShowOpponent(BattleEndScreen.PvpBattleEndResult opponent)
    {
        PlayerNameText.Text = PlayerText.Of(opponent.PlayerName);
        // The avatar is a tracked instance, so the next Begin gives it back and avatars do not
        // pile up over several matches.
        WidgetPool.GetTrackedInstance(this, GuiId, AvatarTemplate, AvatarContainer).Show(opponent.Avatar);
    }

    protected void ShowOutcome(bool didWin, IEnumerable<UnitEndResult> heroes)
    {
        VictoryContainers.SetActive(didWin);
        DefeatContainers.SetActive(!didWin);
        Conclude(didWin, heroes);
    }

    /// <summary>
    /// The callback is dropped before the base hides the screen, so a late tap can no longer reach
    /// the caller of an earlier match.
    /// </summary>
    protected override void HideInternal()
    {
        _onScreenClosed = null;
        base.HideInternal();
    }

    protected void BuildOutcome(Action<SceneObject> onInfo)
    {
        VictoryContainers = [BuildHeadline("UI/BattleEndScreen_Victory", "gold")];
        DefeatContainers = [BuildHeadline("UI/BattleEndScreen_Defeat", "enemy+30")];
        _score = BuildSubtitle();
        // The info button is attached to the parent of the victory headline, which therefore has
        // to be built first.
        BuildInfoButton(VictoryContainers[0].Transform.Parent!, onInfo);
    }

    /// <summary>
    /// Also creates AvatarContainer, from which the event screen later climbs two parents to find
    /// the place for its match type panels. Changing the nesting here moves those panels.
    /// </summary>
    protected void BuildOpponent(VerticalLayout section)
    {
        var player = Shape.New<RectTransform>("Player", "", section).Size(Inner, 112);
        AvatarTemplate = PoolableWidget.CreateTemplate<PlayerAvatarWidget>(this, 104, 104);
        AvatarContainer = Slot("Avatar", player, Align.MiddleLeft, 6, 0, 104, 104);
        LabelExtensions.Term("Title", "caption", player, Align.UpperLeft, 130, -10, 500, 36, Align.MiddleLeft).Show("UI/SyncPvp_BES_Opponent");
        PlayerNameText = Text("", "heading", player, Align.LowerLeft, 130, 12, 600, 56);
    }
}

/// <summary>The result of a live match outside of events. Everything is shown at once, because the heroes gain nothing.</summary>
public sealed class SyncPvpBattleEndScreen : ASyncPvpBattleEndScreen
{
    public void Init(ILiveEventsProgression? liveEvents)
    {
        GuiId = GuiId.SyncPvpBattleEndScreen;
        // Only the live events are passed on; this screen has no hero release event, battle pass
        // or feature unlocker to offer.
        InitLiveEvents(liveEvents, null, null, null);
    }

    public void Show(
        bool didWin, (List<UnitEndResult> Heroes, UnitEndResult? MachineOfWar) unitsResults, BattleEndScreen.PvpBattleEndResult opponent, Action onScreenClosed)
    {
        Begin(onScreenClosed);
        // Only the model and the death of a hero are used here. The XP values in the results are
        // ignored, and so is the machine of war.
        foreach (var result in unitsResults.Heroes) AddPortrait().ShowWithoutXp(result.UnitModel, result.IsDead);
        ArrangePortraits(UnitPortraitContainer);
        ShowOpponent(opponent);
        ShowOutcome(didWin, unitsResults.Heroes);
        RelevantLiveEventsWidget.Hide();
        Show();
    }

    public void HandleOnInfoButtonTapped(SceneObject button) => TooltipManager.ShowDescription(button, ArrowPosition.Down, KalnLocalization.SyncPvp.SyncPvpEventScreen_Tooltip);

    protected override void Build()
    {
        BuildOutcome(HandleOnInfoButtonTapped);
        BuildOpponent(BuildSection("Opponent"));
        // Without a heading the heroes would seem to be the opponent's, whose name stands above them.
        BuildHeroes("UI/SyncPvp_BES_Heroes");
        // Show adds no portrait for a machine of war and does not look at the number of heroes, so
        // the spacer and the text are switched off once, when the screen is built.
        machineOfWarSpacer.SetActive(false);
        NoHeroesDeployedText.SetActive(false);
        BuildButton("Continue", "button.primary", "UI/BattleEndScreen_Continue", HandleOnBackToMapTapped, out _);
    }
}

/// <summary>The result of a live match in an event, with the change in the event's ranking.</summary>
public sealed class SyncPvpEventBattleEndScreen : ASyncPvpBattleEndScreen
{
    internal SyncPvpEventBattleEndScreen_LeaderboardChangeWidget LeaderboardChangeWidget = null!;
    internal SceneObject[] RankedContainers = null!, UnrankedContainers = null!, RedemptionContainers = null!;
    internal Button RetryButton = null!;
    /// <summary>
    /// Null when the match cannot be played again; Show then hides the retry button.
    /// </summary>
    private Action? _onRetry;
    /// <summary>
    /// Kept from Show because the explanation of the rules is only written when the info button is
    /// tapped.
    /// </summary>
    private SyncPvpRuleSet _ruleSet;

    /// <summary>
    /// Build must have run before, as it creates the ranking widget. GuiId is set before it is
    /// handed to that widget.
    /// </summary>
    public override void Init(MenuSystems? services)
    {
        base.Init(services!);
        GuiId = GuiId.SyncPvpEventBattleEndScreen;
        LeaderboardChangeWidget.Init(GuiId, WidgetPool, TooltipManager);
    }

    public void Init(ILiveEventsProgression? liveEvents, IHeroReleaseEventProgression? heroReleaseEvent, IBattlePassProgression? battlePass, IFeatureUnlocker? featureUnlocker) =>
        InitLiveEvents(liveEvents, heroReleaseEvent, battlePass, featureUnlocker);

    /// <param name="leaderboardUpdate">The answer of the server, which may be cancelled.</param>
    public void Show(
        bool didWin, bool isEventStillRunning, (List<UnitEndResult> Heroes, UnitEndResult? MachineOfWar) unitsResults,
        BattleEndScreen.PvpBattleEndResult opponent, Task<FinishSyncPvpEventLocationLeaderboardUpdateResponseDto> leaderboardUpdate, SyncPvpMatchType matchType, SyncPvpRuleSet ruleSet,
        Action onScreenClosed, Action? onRetry, List<AModifier>? modifiers)
    {
        FpsTracker.GetSingleton().BeginContext("BES_V");
        Begin(onScreenClosed);
        (_onRetry, _ruleSet) = (onRetry, ruleSet);
        // Cleared before the heroes are added, because UpdateXp later passes the flag to the XP
        // state and a level gained in an earlier match must not count again.
        _hasAnyUnitLevelUp = false;
        foreach (var result in unitsResults.Heroes)
            AddHero(result).Show(result.UnitModel, result.XpBefore, result.XpAfter, result.TotalXpGained, result.IsDead, modifiers.Has(ModifierType.unitXp));
        ArrangePortraits(UnitPortraitContainer);
        NoHeroesDeployedText.SetActive(unitsResults.Heroes.Count == 0);
        // If no portrait is made, the ?. also skips the arguments, so UnitModel is not read from a
        // missing result. This relies on AddMachineOfWar returning null when it is given null.
        AddMachineOfWar(unitsResults.MachineOfWar)?.ShowWithoutXp(unitsResults.MachineOfWar!.UnitModel, isDead: false);
        ShowOpponent(opponent);
        // Returns without waiting for the server. The widget shows its loading view meanwhile, and
        // the states below run on independently of the answer.
        LeaderboardChangeWidget.Show(isEventStillRunning, leaderboardUpdate, matchType, didWin);
        // The three comparisons exclude one another, so at most one match type panel is visible.
        RankedContainers.SetActive(matchType == SyncPvpMatchType.Ranked);
        UnrankedContainers.SetActive(matchType == SyncPvpMatchType.Unranked);
        RedemptionContainers.SetActive(matchType == SyncPvpMatchType.Redemption);
        RetryButton.SceneObject.SetActive(onRetry != null);
        ShowOutcome(didWin, unitsResults.Heroes);
        ShowRelevantLiveEvents(GameMode.SyncPVP);
        Show();
        // Starts the chain of states: the opening calls UpdateXp when it ends, and that leads on
        // to the buttons.
        EnterFirst<SyncPvp_State_1_ShowPvp>(UpdateXp);
    }

    public void HandleOnRetryTapped() => _onRetry?.Invoke();
    public void HandleOnInfoButtonTapped(SceneObject button) =>
        TooltipManager.ShowDescription(button, ArrowPosition.Up, text => KalnLocalization.SyncPvp.RulesetExplanation_short(text, _ruleSet));
    public void HandleOnUnrankedInfoButtonTapped(SceneObject anchor) => TooltipManager.ShowDescription(anchor, ArrowPosition.Down, KalnLocalization.Tooltips.SyncPvp_Unranked_Tooltip_Info);
    public void HandleOnRedemptionPoolInfoButtonTapped(SceneObject anchor) => LeaderboardChangeWidget.HandleOnRedemptionInfoButtonTapped(anchor);

    /// <summary>
    /// The order matters: the panels made by Kind need AvatarContainer, which BuildOpponent
    /// creates, and the order of the calls for section, heroes and buttons is the order in which
    /// they are added to the screen.
    /// </summary>
    protected override void Build()
    {
        BuildOutcome(HandleOnInfoButtonTapped);
        var section = BuildSection("Opponent");
        BuildOpponent(section);
        (RankedContainers, UnrankedContainers, RedemptionContainers) =
            ([Kind("Ranked", "trophy", null)], [Kind("Unranked", "swap", HandleOnUnrankedInfoButtonTapped)], [Kind("Redemption", "again", HandleOnRedemptionPoolInfoButtonTapped)]);
        LeaderboardChangeWidget = SyncPvpEventBattleEndScreen_LeaderboardChangeWidget.Create(section, Inner);
        BuildHeroes("UI/SyncPvp_BES_Heroes");
        RetryButton = BuildButton("Retry", "button", "UI/BattleEndScreen_PlayAgain", HandleOnRetryTapped, out _);
        BuildButton("Continue", "button.primary", "UI/BattleEndScreen_Continue", HandleOnBackToMapTapped, out _);
        // Each state fetched by type in Show or UpdateXp must be added here first.
        AddState<SyncPvp_State_1_ShowPvp>(0.5f, PoseOpening);
        AddState<SyncPvp_State_2_UpdateXp>(0.2f);
        AddState<SyncPvp_State_3_ShowButtons>(0.3f, PoseButtons);

        // All these panels stand in the same corner, and only one of them is shown.
        SceneObject Kind(string name, string sign, Action<SceneObject>? onTap)
        {
            var chip = Panel("row", AvatarContainer.Parent!.Parent!, Align.MiddleRight, 0, 0, 290, 70);
            Sign(sign, "gold", chip, Align.MiddleLeft, 14, 0, 44);
            LabelExtensions.Term("Words", "body", chip, Align.MiddleLeft, 68, 0, 210, 46, Align.MiddleLeft).Show($"UI/SyncPvp_MatchType_{name}");
            // Ranked has no explanation, so its panel is returned before it is made tappable.
            if (onTap == null) return chip.SceneObject;
            chip.RaycastTarget = true;
            chip.Tell(() => onTap(chip.SceneObject));
            return chip.SceneObject;
        }
    }

    /// <summary>
    /// Hiding the widget also invalidates its pending request, so an answer that arrives afterwards
    /// changes nothing. The base then drops the callback for closing.
    /// </summary>
    protected override void HideInternal()
    {
        _onRetry = null;
        LeaderboardChangeWidget.Hide();
        base.HideInternal();
    }

    private void UpdateXp()
    {
        var state = ExitPreviousAndGetState<SyncPvp_State_2_UpdateXp>();
        // The state gets the portraits and the level-up flag before it is entered, since they
        // differ from match to match.
        state.Init(_unitPortraits, _hasAnyUnitLevelUp, AnimateXpProgressSoundEffects);
        state.Enter(() => ExitPreviousAndGetState<SyncPvp_State_3_ShowButtons>().Enter(this));
    }
}

/// <summary>Shows the points and the place after a match as soon as the server has sent them.</summary>
public sealed class SyncPvpEventBattleEndScreen_LeaderboardChangeWidget : Behaviour
{
    internal Localize RatingChangeText = null!, NewPositionText = null!, PositionChangeText = null!, PositionTitleText = null!, LaterText = null!;
    internal SceneObject PvpPositionGroup = null!, EventStillRunningContainer = null!, EventNotRunningContainer = null!, RedemptionPoolContainer = null!, Arrow = null!;
    internal LoadingViewManager LoadingViewManager = null!;
    internal TextLabel RedemptionPoolText = null!;
    private ITooltipManager _tooltipManager = null!;
    private OfflineWait _offline;
    /// <summary>
    /// Number of the current showing, raised by Show and by Hide. A request remembers the number it
    /// began with: if Show makes it 1 and Hide makes it 2, the answer for 1 is dropped.
    /// </summary>
    private int _shown;

    public void Init(GuiId guiId, IWidgetPool? widgetPool, ITooltipManager? tooltipManager)
    {
        _tooltipManager = tooltipManager!;
        LoadingViewManager.Init(guiId, widgetPool, null);
    }

    public void Show(bool isEventStillRunning, Task<FinishSyncPvpEventLocationLeaderboardUpdateResponseDto> leaderboardUpdate, SyncPvpMatchType matchType, bool didWin)
    {
        _shown++;
        EventStillRunningContainer.SetActive(isEventStillRunning);
        EventNotRunningContainer.SetActive(!isEventStillRunning);
        SceneObject.SetActive(true);
        // With the event over there is no ranking to show, so the task is not awaited and the
        // loading view is not started.
        if (!isEventStillRunning) return;
        PvpPositionGroup.SetActive(false);
        PositionChangeText.SceneObject.SetActive(false);
        LaterText.SceneObject.SetActive(false);
        LoadingViewManager.SetLoadingState(true, showText: false);
        // Comes last because a task that has already finished is shown within this very call;
        // resetting the texts afterwards would hide its result. The returned task is discarded, so
        // a failed request is handled inside the method.
        _ = ShowAnswerAsync(leaderboardUpdate, matchType, didWin, _shown);
    }

    public void Hide()
    {
        _shown++;
        SceneObject.SetActive(false);
    }

    public void HandleOnRedemptionInfoButtonTapped(SceneObject anchor) => _tooltipManager.ShowDescription(anchor, ArrowPosition.Down, KalnLocalization.SyncPvp.SyncPvp_Redemption_Tooltip_Info);

    /// <summary>
    /// The nesting carries the switching: the container for a running event holds the loading view,
    /// the position group and the text for a late answer, while the text for a finished event
    /// stands beside it. Hiding the outer container therefore hides all three at once.
    /// </summary>
    public static SyncPvpEventBattleEndScreen_LeaderboardChangeWidget Create(VerticalLayout parent, float width)
    {
        var place = Shape.New<RectTransform>("Ranking", "", parent).Size(width, 142);
        var it = place.SceneObject.Add<SyncPvpEventBattleEndScreen_LeaderboardChangeWidget>();
        var running = Shape.New<RectTransform>("Running", "", place).Stretch();
        it.EventStillRunningContainer = running.SceneObject;
        it.LoadingViewManager = LoadingViewManager.Create(running, 70);
        var position = Shape.New<RectTransform>("Position", "", running).Stretch(6, 0, 6, 0);
        it.PvpPositionGroup = position.SceneObject;
        it.RatingChangeText = LabelExtensions.Term("Rating", "heading", position, Align.UpperLeft, 0, -4, 360, 60, Align.MiddleLeft);
        it.PositionTitleText = LabelExtensions.Term("Title", "caption.center", position, Align.UpperCenter, 40, -4, 320, 36);
        it.NewPositionText = LabelExtensions.Term("New", "heading.center", position, Align.MiddleCenter, 40, 2, 320, 54);
        it.NewPositionText.Label.Color = Theme.Color("gold");
        it.PositionChangeText = LabelExtensions.Term("Change", "caption.center", position, Align.LowerCenter, 40, 2, 320, 36);
        // Shares the right side with the redemption pool panel, and the answer decides which of
        // the two is visible.
        it.Arrow = Sign("up", "green", position, Align.MiddleCenter, 240, 0, 60).SceneObject;
        var pool = Panel("row", position, Align.MiddleRight, 0, 0, 290, 92);
        it.RedemptionPoolContainer = pool.SceneObject;
        pool.RaycastTarget = true;
        pool.Tell(() => it.HandleOnRedemptionInfoButtonTapped(it.RedemptionPoolContainer));
        Sign("again", "cyan", pool, Align.MiddleLeft, 12, 0, 44);
        it.RedemptionPoolText = Text("", "number", pool, Align.MiddleLeft, 66, 16, 210, 46);
        Text("UI/SyncPvp_BES_Lost", "caption", pool, Align.MiddleLeft, 66, -22, 216, 34);
        var over = LabelExtensions.Term("EventOver", "body.center", place, Align.MiddleCenter, 0, 0, width, 60);
        KalnLocalization.LegendaryEvent.EventIsOver(over);
        it.EventNotRunningContainer = over.SceneObject;
        // Placed beside the position group and not in it, since it is shown while that group is
        // still hidden.
        it.LaterText = LabelExtensions.Term("Later", "body.center", running, Align.MiddleCenter, 0, 0, width, 60);
        it.LaterText.Show("UI/SyncPvp_BES_Later");
        return it;
    }

    /// <summary>
    /// Ends the loading view after a long wait. The request itself goes on and _shown stays the
    /// same, so an answer that still arrives replaces the text shown by PutOff.
    /// </summary>
    protected override void OnFrame()
    {
        _offline.Follow(LoadingViewManager.IsLoading);
        if (_offline.IsLong) PutOff();
    }

    /// <summary>Says that the answer will come later.</summary>
    private void PutOff()
    {
        LoadingViewManager.SetLoadingState(false);
        LaterText.SceneObject.SetActive(true);
    }

    private async Task ShowAnswerAsync(Task<FinishSyncPvpEventLocationLeaderboardUpdateResponseDto> leaderboardUpdate, SyncPvpMatchType matchType, bool didWin, int shown)
    {
        FinishSyncPvpEventLocationLeaderboardUpdateResponseDto answer;
        try
        {
            answer = await leaderboardUpdate;
        }
        catch (Exception e)
        {
            // Cancelling is an expected end of the request and is not logged. In both cases the
            // text for a later answer is shown, but only if the widget still exists and still
            // shows the same match.
            if (e is not OperationCanceledException) Log.Exception(e);
            if (this != null && shown == _shown) PutOff();
            return;
        }
        // By now the screen may be gone or show another match.
        if (this == null || shown != _shown) return;
        // A long wait may already have brought up this text, which would otherwise lie over the
        // ranking.
        LaterText.SceneObject.SetActive(false);
        var change = answer.currentScore - answer.previousScore;
        // The sign is part of the text: 120 points before and 132 now give "+12", and 132 to 129
        // gives "-3". A change of one point in either direction has its own term for the singular.
        RatingChangeText.Show(change switch { 0 => "UI/SyncPvp_BES_Points_None", 1 or -1 => "UI/SyncPvp_BES_Points_One", _ => "UI/SyncPvp_BES_Points" }, ("CHANGE", FormattableString.Invariant($"{change:+0;-0;0}")));
        // As everywhere, players without stars have no place.
        if (answer.currentScore > 0) KalnLocalization.Ui.BattleEndScreen_Pvp_NewPosition(NewPositionText, answer.currentPosition);
        else NewPositionText.Show("UI/LiveEventLeaderboard_YourPosition_Unranked");
        // Lower places are better. A player who had no stars had no place, so he has not risen.
        var climbed = answer is { previousScore: > 0, currentScore: > 0 } ? answer.previousPosition - answer.currentPosition : 0;
        // A move from place 8 to 5 gives 3, from 5 to 8 gives -3. With 0, whether the place stayed
        // or there was none before or now, the line is hidden and the plain title is used.
        PositionChangeText.SceneObject.SetActive(climbed != 0);
        if (climbed != 0) KalnLocalization.Ui.SyncPvp_BES_PositionChange(PositionChangeText, climbed);
        if (climbed != 0) KalnLocalization.Ui.BattleEndScreen_Pvp_NewPositionTitle(PositionTitleText);
        else KalnLocalization.Ui.BattleEndScreen_Pvp_PositionTitle(PositionTitleText);
        // The group appears only after its main texts are filled, so those of an earlier match are
        // not seen.
        PvpPositionGroup.SetActive(true);
        LoadingViewManager.SetLoadingState(false);
        // As && binds before ||, the pool is shown for every redemption match and for a lost
        // ranked one. A ranked win or an unranked match shows the arrow instead.
        var showPool = matchType == SyncPvpMatchType.Redemption || matchType == SyncPvpMatchType.Ranked && !didWin;
        RedemptionPoolContainer.SetActive(showPool);
        Arrow.SetActive(!showPool);
        var direction = Arrow.Get<Image>()!;
        (direction.Sprite, direction.Color) = climbed switch
        {
            > 0 => (Theme.Icon("up"), Theme.Color("green")), < 0 => (Theme.Icon("down"), Theme.Color("enemy")), _ => (Theme.Icon("right"), Theme.Color("muted")),
        };
        // The first half of the format also covers zero: a pool going from 25 to 40 reads "40
        // (+15)", back again "25 (-15)", and unchanged "40 (+0)".
        RedemptionPoolText.Text = string.Format(null, "{0} ({1:+0;-#})", answer.currentRedemptionPool, answer.currentRedemptionPool - answer.previousRedemptionPool);
    }
}
