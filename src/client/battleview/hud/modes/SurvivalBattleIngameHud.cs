/*
 * Extends the row of waves with a score bar, score messages, reward badges, reinforcement chips
 * and a button that calls the next wave. Init hands over the services of a battle and Show its
 * data, in this order. Score events are collected, merged by source and then turned into messages
 * that push each other down until they fade out. Calling a wave takes two taps, with a question
 * between them that closes by itself. Badges and messages come from a pool, and the display
 * returns them when it is hidden.
 */
using System.Collections;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Shows the waves of a survival event, the rewards for clearing them and the score. The player can also call the next wave early.</summary>
public sealed class SurvivalBattleIngameHud : WavesProgressHud
{
    /// <summary>
    /// A class with a changeable Score, so that a later event can be added to the entry that is
    /// already in the list.
    /// </summary>
    private sealed class ScoreEvent(ScoreEventType eventType, int score, EntityId? source)
    {
        public readonly ScoreEventType EventType = eventType;
        public int Score = score;
        public readonly EntityId? Source = source;
    }

    /// <summary>
    /// Lowers the row of waves to make room for the badges, whose container starts at Top. RowTop
    /// and HeightWithRewards both depend on it.
    /// </summary>
    private const float AboveRow = 54;

    /// <summary>The height of the display above the board in a wide window, in units of the interface.</summary>
    public const float HeightWithRewards = HeightWithScore + AboveRow;

    /// <summary>The share of an upright window's height in which the display covers the far end of the board.</summary>
    public const float CoveredShareWithRewards = 0.14f;

    protected override float RowTop => Top - AboveRow;

    internal SurvivalIngameProgressBar ProgressBar = null!;
    internal SceneObject ConfirmSkipWaveWidget = null!, ReinforcementPointTooltipAnchor = null!, ReinforcementShieldsContainer = null!;
    internal Localize ConfirmSkipWaveText = null!, ReinforcementPointLabel = null!;
    internal Button SkipWaveButton = null!;
    internal TextLabel ReinforcementShieldsLabel = null!;
    internal UIPunchAnimation ReinforcementPointAnimation = null!;
    internal RectTransform RewardWidgetsContainer = null!, ScoreEventContainer = null!;
    internal int ConfirmSkipWaveCancelDelayInS = 5;

    private readonly List<SurvivalHudRewardWidget> _rewardWidgets = [];
    /// <summary>
    /// The newest message comes first, in the same order as the sibling indexes from which the
    /// widgets compute their places.
    /// </summary>
    private readonly List<SurvivalScoreEventWidget> _scoreEventWidgets = [];
    private readonly List<ScoreEvent> _cachedScoreEvents = [];
    private SurvivalHudRewardWidget _rewardTemplate = null!;
    private SurvivalScoreEventWidget _scoreTemplate = null!;
    /// <summary>
    /// The entry at index 0 belongs to turn 1. While the list is empty, the sprites have the plain
    /// style without a rarity.
    /// </summary>
    private IReadOnlyList<Rarity> _turnRarity = [];
    private IReadOnlyDictionary<int, List<string>>? _powerUps;
    private IVisualBattleQuery? _visualBattleQuery;
    private IFeatureUnlocker? _featureUnlocker;
    private IStateMachineActions? _actions;
    private Action? _onNextWaveClicked;
    private Routine? _cancelConfirmRoutine;
    /// <summary>
    /// The points are kept to notice growth, the two shield values for the tooltip.
    /// </summary>
    private int _oneReinforcementShieldPct, _reinforcementShields, _reinforcementPoints;
    private bool _confirmSkipWave, _usedSkipWaveThisTurn;
    /// <summary>
    /// Tells when the question was last asked. It guards the second tap and the time at which the
    /// question closes.
    /// </summary>
    private Appearance _asked;

    /// <summary>Has to be called for each battle, before <see cref="Show"/>.</summary>
    /// <inheritdoc cref="SurvivalIngameProgressBar.Init"/>
    public void Init(
        int lastHighScore, int theoreticalMaxPoints, int maxPctIfNoHighScore, Action onNextWaveClicked, IVisualBattleQuery visualBattleQuery, IFeatureUnlocker featureUnlocker,
        IStateMachineActions actions)
    {
        (_onNextWaveClicked, _visualBattleQuery, _featureUnlocker, _actions) = (onNextWaveClicked, visualBattleQuery, featureUnlocker, actions);
        ProgressBar.Init(lastHighScore, theoreticalMaxPoints, maxPctIfNoHighScore);
    }

    /// <param name="turnRarity">The rarity of the player's units in each turn, beginning with the first one.</param>
    /// <param name="powerUps">The units that the player gets for clearing the wave of a turn.</param>
    public void Show(
        IReadOnlyCollection<int> enemyTurnsWhichSpawnWaves, IReadOnlyList<Rarity> turnRarity, IReadOnlyDictionary<int, List<string>> powerUps, int reinforcementShields,
        int oneReinforcementShieldPct, Action<SceneObject, int> onVisuallyActiveWaveTapped, Action<SceneObject, int> onVisuallyUpcomingOrClearedWaveTapped,
        Action onShowDetailedWaveInfoTapped)
    {
        (_turnRarity, _powerUps, _reinforcementPoints) = (turnRarity, powerUps, 0);
        // Damage that was collected but not yet shown must not appear in the next battle.
        _cachedScoreEvents.Clear();
        SetSkipWaveUsed(false);
        _confirmSkipWave = false;
        ProgressBar.Show();
        ConfirmSkipWaveWidget.SetActive(false);
        ShowReinforcementShields(reinforcementShields, oneReinforcementShieldPct);
        ShowReinforcementPoints(0);
        // The inherited Show comes last, because the sprites and badges of the waves are chosen
        // from the rarities and power-ups stored above.
        Show(enemyTurnsWhichSpawnWaves, onVisuallyActiveWaveTapped, onVisuallyUpcomingOrClearedWaveTapped, onShowDetailedWaveInfoTapped);
    }

    public void UpdateCurrentScore(int currentScore) => ProgressBar.UpdateCurrentScore(currentScore, animate: true);

    /// <summary>Collects an event of the score. Several events of the same source are added up until <see cref="FlushCache"/>.</summary>
    public void ScheduleScoreEvent(ScoreEventType scoreEventType, int scoreAmount, EntityId? source)
    {
        // Events without a source are not merged. Damage of 10 and 15 from the same source becomes
        // one entry of 25, while another event type or another source gets its own entry.
        if (source != null && _cachedScoreEvents.Find(known => known.EventType == scoreEventType && known.Source == source) is { } same) same.Score += scoreAmount;
        else _cachedScoreEvents.Add(new(scoreEventType, scoreAmount, source));
        // Damage waits for more of its kind. Any other event shows the whole cache at once, so the
        // damage that led to it appears first.
        if (scoreEventType != ScoreEventType.Damage) FlushCache();
    }

    /// <summary>Shows all events that were collected.</summary>
    public void FlushCache()
    {
        // Works on a copy and empties the cache first, so an event scheduled during the loop goes
        // into a fresh list and is not lost.
        ScoreEvent[] events = [.. _cachedScoreEvents];
        _cachedScoreEvents.Clear();
        foreach (var it in events)
        {
            ProgressBar.AddScore(it.Score, animate: true);
            var text = WidgetPool.GetInstance(GuiId, _scoreTemplate, ScoreEventContainer);
            // The index has to be set before Show, which looks for the previous message at the
            // next higher index.
            text.Transform.SiblingIndex = 0;
            _scoreEventWidgets.Insert(0, text);
            // The callback runs when the message has reached the lower end of its container. It
            // leaves the list first, so that HideInternal does not return it a second time.
            text.Show(it.EventType, it.Score, () =>
            {
                _scoreEventWidgets.Remove(text);
                text.ReturnToPool();
            });
            // The new message shifted the others by one index, so they all get a new target.
            _scoreEventWidgets.ForEach(widget => widget.AnimateToDesiredPosition());
        }
    }

    public override void HandleNewPlayerTurnStarted(int currentTurn)
    {
        base.HandleNewPlayerTurnStarted(currentTurn);
        // Once all waves are triggered the state is kept, so a button used for the last wave stays
        // off.
        if (!AllWavesAreTriggered) SetSkipWaveUsed(false);
    }

    // Calling the next wave early

    public override void HandleNewEnemyTurnStarted(int currentTurn)
    {
        base.HandleNewEnemyTurnStarted(currentTurn);
        // The wave can only be called in the player's own turn, so an open question ends here.
        CancelConfirmWave();
    }

    /// <summary>
    /// Gives the message for the first obstacle that applies, or null if the wave may be called.
    /// The order sets the priority: if no waves are left, the player is told this even in the
    /// enemy's turn. Without a current player the turn is not checked here, but StartConfirmWave
    /// then does nothing.
    /// </summary>
    private Action<Localize>? WhyNoWave() =>
        AllWavesAreTriggered ? KalnLocalization.Survival.HUD_InfoPanel_Queue_Wave_Flyout_NoWaves
        : _visualBattleQuery?.GetCurrentPlayerId() != null && !_visualBattleQuery.IsHumanPlaying() ? KalnLocalization.Flyouts.EnemyTurn
        : _usedSkipWaveThisTurn ? KalnLocalization.Survival.HUD_InfoPanel_Queue_Wave_Flyout_NextTurn
        : _visualBattleQuery?.IsUnitBeingChosen() == true ? KalnLocalization.Survival.HUD_InfoPanel_Queue_Wave_Flyout_Choosing : null;

    /// <summary>
    /// The first tap asks and the second one confirms. The obstacles are checked at both, because
    /// the state of the battle can change while the question is open. A second tap that comes
    /// before the question counts as read is ignored.
    /// </summary>
    public void HandleOnNextWaveClicked()
    {
        if (WhyNoWave() is { } reason) FlyoutManager?.ShowGenericMessage(reason, SkipWaveButton.SceneObject);
        else if (!_confirmSkipWave) StartConfirmWave();
        else if (_asked.IsRead)
        {
            CancelConfirmWave();
            // The wave is marked as used before the callback runs, so a tap handled during the
            // callback already finds it used.
            SetSkipWaveUsed(true);
            _onNextWaveClicked?.Invoke();
        }
    }

    /// <summary>
    /// Changes only the look and the flag. The button can still be tapped, so that WhyNoWave can
    /// explain why nothing happens.
    /// </summary>
    public void SetSkipWaveUsed(bool used)
    {
        _usedSkipWaveThisTurn = used;
        SkipWaveButton.Style(used ? "button.off" : "button.danger");
    }

    public void StartConfirmWave()
    {
        // The points in the question are computed for the current player, so without one no
        // question is asked.
        if (_visualBattleQuery?.GetCurrentPlayerId() is not { } player) return;
        (_confirmSkipWave, _asked) = (true, Appearance.Now);
        ConfirmSkipWaveWidget.SetActive(true);
        KalnLocalization.Survival.HUD_InfoPanel_Queue_Wave(ConfirmSkipWaveText, PointsForNextWave(player));
        // A timer from an earlier question would close the new one too soon.
        StopCancelConfirmWaveLaterRoutine();
        _cancelConfirmRoutine = Run(CancelLater());
    }

    /// <summary>
    /// Needs Init to have run. Both callers make sure of that, since they got the player from the
    /// same query.
    /// </summary>
    private int PointsForNextWave(PlayerId player) => _visualBattleQuery!.GetScoreForTurnSkipping(_visualBattleQuery.GetTurnsThatWouldBeSkippedForNextWaveSkipping(player));

    /// <summary>
    /// May be called when no question is open; it then changes nothing that can be seen.
    /// </summary>
    public void CancelConfirmWave()
    {
        StopCancelConfirmWaveLaterRoutine();
        _confirmSkipWave = false;
        ConfirmSkipWaveWidget.SetActive(false);
    }

    /// <summary>The display is hidden while the player reads about a unit. The routine that would close the question ends with that, so it is closed here.</summary>
    protected override void OnDisabled() => CancelConfirmWave();

    public void StopCancelConfirmWaveLaterRoutine()
    {
        Stop(_cancelConfirmRoutine);
        _cancelConfirmRoutine = null;
    }

    // Reinforcements

    public void ShowReinforcementPoints(int amount)
    {
        // Compared before the old amount is overwritten. Going from 2 to 5 triggers the animation,
        // while spending points, from 5 to 3, does not.
        var hasGrown = amount > _reinforcementPoints;
        _reinforcementPoints = amount;
        KalnLocalization.Survival.ReinforcementPoint_Amount(ReinforcementPointLabel, amount);
        if (hasGrown) ReinforcementPointAnimation.Trigger();
    }

    public void ShowReinforcementShields(int amount, int oneShieldPct)
    {
        (_reinforcementShields, _oneReinforcementShieldPct) = (amount, oneShieldPct);
        // Without shields the whole chip disappears, not just its number.
        ReinforcementShieldsContainer.SetActive(amount != 0);
        ReinforcementShieldsLabel.Text = $"{amount}";
    }

    public void HandleOnReinforcementPointsClicked()
    {
        ExplainReinforcementPoints();
        // The tap explains the points in any case. The cheat follows only if the unlocker is set
        // and reports cheat mode.
        if (_featureUnlocker?.IsCheatModeEnabled() == true) _actions?.Cheat_ReinforcementPoints();
    }

    private void ExplainReinforcementPoints() => SurvivalTooltips.ShowReinforcementTooltip(TooltipManager, ReinforcementPointTooltipAnchor);

    public void HandleOnReinforcementShieldClicked() => TooltipManager?.ShowDynamicTooltip(
        ReinforcementShieldsContainer, ArrowPosition.Up, SurvivalTooltips.ReinforcementShieldTooltipDefinition(_oneReinforcementShieldPct, _reinforcementShields), true);

    public override void Dispose()
    {
        base.Dispose();
        // After this a confirmed tap reaches no battle, even if the display still exists.
        _onNextWaveClicked = null;
    }

    protected override void HideInternal()
    {
        base.HideInternal();
        ReturnRewards();
        // ReturnToPool drops the callback of a message without invoking it, so the list does not
        // change during this loop.
        foreach (var text in _scoreEventWidgets) text.ReturnToPool();
        _scoreEventWidgets.Clear();
        ProgressBar.HideInternal();
    }

    // The rewards for clearing a wave stand above it

    protected override void OnPreUpdateVisuals() => ReturnRewards();

    // A wave is as strong as the rarity of the player's units, so it has the same colour.
    protected override Sprite? GetWaveSprite(int turn) => GetRaritySprite("plate", turn);
    protected override Sprite? GetPlayerDotSprite(int turn) => GetRaritySprite("plate", turn);
    protected override Sprite? GetFillerBarSprite(int turn) => GetRaritySprite("link", turn);

    protected override void OnWaveElementAdded(WavesProgressHudElement addedElement, TurnState turnState)
    {
        var turn = turnState.Turn;
        // A completed wave has already paid its reward, so it gets no badge.
        if (turnState.WaveIsCompleted) return;
        List<string>? powerUps = null;
        _powerUps?.TryGetValue(turn, out powerUps);
        // A rarity counts as a reward only where two neighbouring entries differ. At the end of
        // the list there is nothing left to compare, so the result is null.
        Rarity? rarityUp = turn + 1 < _turnRarity.Count && _turnRarity[turn + 1] != _turnRarity[turn] ? _turnRarity[turn + 1] : null;
        if (powerUps == null && rarityUp == null) return;
        // The badge may have served another wave before, so Show has to set everything that can be
        // seen on it.
        var badge = WidgetPool.GetInstance(GuiId, _rewardTemplate, RewardWidgetsContainer);
        badge.Init(TooltipManager);
        badge.Show(new(addedElement, rarityUp, powerUps));
        _rewardWidgets.Add(badge);
    }

    protected override void Build()
    {
        base.Build();
        GuiId = GuiId.SurvivalInBattleHud;
        (_rewardTemplate, _scoreTemplate) = (PoolableWidget.CreateTemplate<SurvivalHudRewardWidget>(this, 74, 56), PoolableWidget.CreateTemplate<SurvivalScoreEventWidget>(this, 420, 52));
        ProgressBar = AddScore<SurvivalIngameProgressBar>();
        RewardWidgetsContainer = At(Shape.New<RectTransform>("Rewards", "", Place), Align.UpperCenter, 0, Top, 1032, 56);
        ScoreEventContainer = At(Shape.New<RectTransform>("Scores", "", Place), Align.UpperLeft, 24, BelowScore, 420, 300);

        SkipWaveButton = At(Shape.New<Button>("NextWave", "button.danger", Place), Align.UpperRight, -24, BelowScore, 112, 104);
        Sign("fast", "white", SkipWaveButton, Align.MiddleCenter, 0, 3, 60);
        SkipWaveButton.Clicked.Add(HandleOnNextWaveClicked);
        // The hint and the tap take their reason from the same method, so they cannot contradict
        // each other. The description at rest is left out while the question is open, which names
        // the same points.
        SkipWaveButton.TellWhyNot(WhyNoWave).TellAtRest(() =>
        {
            if (!_confirmSkipWave && _visualBattleQuery?.GetCurrentPlayerId() is { } player) TooltipManager?.ShowDescription(SkipWaveButton.SceneObject, ArrowPosition.Up, text => KalnLocalization.Survival.HUD_NextWave_AtRest(text, PointsForNextWave(player)));
        });
        // The question lies over the text that announces the next wave.
        var question = Panel("card", Place, Align.UpperRight, -146, BelowScore, 690, 104);
        ConfirmSkipWaveWidget = question.SceneObject;
        ConfirmSkipWaveText = At(Shape.New<Localize>("Question", "body.center", question), Align.MiddleCenter, 0, 0, 660, 92);

        (var points, ReinforcementPointLabel) = Chip("plus", HandleOnReinforcementPointsClicked, ExplainReinforcementPoints);
        ReinforcementPointTooltipAnchor = points;
        ReinforcementPointAnimation = ReinforcementPointLabel.SceneObject.Add<UIPunchAnimation>();
        (ReinforcementShieldsContainer, var shields) = Chip("shield", HandleOnReinforcementShieldClicked, HandleOnReinforcementShieldClicked);
        ReinforcementShieldsLabel = shields.Label;
        var corner = Shape.New<RectTransform>("Corner", "", this).Stretch();
        BattleShape.BesideBoard(corner);
        // In a wide window the score stands beside the row, because the board is below it.
        BattleShape.Follow(Place, isWide =>
        {
            // If there are panels in the corners, the score stands there, between the panel about the turn and the portraits.
            ScoreEventContainer.SetParent(BattleShape.HasCorners ? corner : Place, keepWorld: false);
            if (BattleShape.HasCorners) At(ScoreEventContainer, Align.UpperLeft, BattleShape.CornerWidth - BattleStatusHud.BesideBoard - BattleStatusHud.InCorner, -BattleStatusHud.BannerHeight - 28, BattleStatusHud.InCorner, 200);
            else At(ScoreEventContainer, Align.UpperLeft, isWide ? -340 : 24, isWide ? RowTop : BelowScore, 420, isWide ? 200 : 300);
            // In a wide window the button stands just outside the right edge: it is 112 wide and
            // moved by 112. The positions set at creation are for upright windows, so a change of
            // layout has to be made in both places.
            At(SkipWaveButton, Align.UpperRight, isWide ? 112 : -24, isWide ? RowTop : BelowScore, 112, 104);
            // In a wide window the chip covers 120 to 268 beyond the edge, 8 away from the button.
            // In an upright one it lies 114 lower, below the button of 104 and a gap of 10.
            At(points.Transform, Align.UpperRight, isWide ? 268 : -24, isWide ? RowTop : BelowScore - 114, 148, 88);
            // Stands 98 below the chip for points in both layouts, which is its height of 88 and a
            // gap of 10.
            At(ReinforcementShieldsContainer.Transform, Align.UpperRight, isWide ? 268 : -24, isWide ? RowTop - 98 : BelowScore - 212, 148, 88);
        });

        // Creates a small button with an amount.
        (SceneObject, Localize) Chip(string sign, Action onTap, Action onRest)
        {
            // The position is only provisional; the callback above places both chips according to
            // the window.
            var chip = At(Shape.New<Button>(sign, "button", Place), Align.UpperRight, 0, 0, 148, 88);
            Sign(sign, "gold", chip, Align.MiddleLeft, 14, 2, 46);
            chip.Clicked.Add(onTap);
            chip.TellAtRest(onRest);
            return (chip.SceneObject, At(Shape.New<Localize>("Amount", "number", chip), Align.MiddleLeft, 68, 2, 74, 50));
        }
    }

    /// <summary>
    /// Turns count from 1, so a smaller number is not allowed. With three entries turn 3 reads
    /// index 2, and turn 4 gets the plain style.
    /// </summary>
    private Sprite? GetRaritySprite(string style, int turn) => Theme.Sprite(turn <= _turnRarity.Count ? $"{style}.{_turnRarity[turn - 1].ToString().ToLowerInvariant()}" : style);

    private IEnumerator CancelLater()
    {
        yield return new WaitSeconds(ConfirmSkipWaveCancelDelayInS);
        // The question stays for the same time in a faster battle.
        while (!_asked.HasLasted(ConfirmSkipWaveCancelDelayInS)) yield return null;
        // Cleared first, because CancelConfirmWave stops the stored routine, which would be the
        // one running here.
        _cancelConfirmRoutine = null;
        CancelConfirmWave();
    }

    private void ReturnRewards()
    {
        _rewardWidgets.ForEach(widget => widget.ReturnToPool());
        _rewardWidgets.Clear();
    }
}

/// <summary>The reward for clearing a wave. It moves along the row with the wave and disappears with it.</summary>
public sealed class SurvivalHudRewardWidget : PoolableWidget
{
    /// <summary>
    /// A null means that there is no reward of that kind. OnWaveElementAdded creates a badge only
    /// if at least one of the two is set.
    /// </summary>
    public sealed record ViewData(WavesProgressHudElement WaveElementToFollow, Rarity? RarityUp, List<string>? PowerUpIds);

    /// <summary>With more rewards than this they stand closer together.</summary>
    private const int RoomFor = 4;
    private const float Step = 42;

    internal SceneObject VisibleContainer = null!;
    private readonly List<Image> _images = [];
    private ViewData? _lastData;
    private ITooltipManager? _tooltipManager;

    public void Init(ITooltipManager? tooltipManager) => _tooltipManager = tooltipManager;

    public void Show(ViewData data)
    {
        _lastData = data;
        // The sprite for the rarity comes first, which the colouring below relies on, and the
        // units follow.
        List<Sprite> sprites = [.. data.RarityUp is { } rarity ? [KalnVisuals.RarityUpSprite(rarity)!] : Array.Empty<Sprite>(), .. (data.PowerUpIds ?? []).Select(KalnVisuals.TinyRoundUnitSprite)];
        while (_images.Count < sprites.Count) _images.Add(Sign("up", "white", VisibleContainer.Transform, Align.MiddleCenter, 0, 0, 40));
        // Beyond four sprites the row keeps the length of four, 42 * 3 = 126. Seven sprites
        // therefore stand 126 / 6 = 21 apart.
        var step = sprites.Count > RoomFor ? Step * (RoomFor - 1) / (sprites.Count - 1) : Step;
        for (var i = 0; i < _images.Count; i++)
        {
            // Images are only added, not removed, so those left over from a larger reward are
            // switched off.
            _images[i].SceneObject.SetActive(i < sprites.Count);
            if (i >= sprites.Count) continue;
            _images[i].Sprite = sprites[i];
            // White has to be set again, because the image may have shown a coloured rarity
            // before.
            _images[i].Color = i == 0 && data.RarityUp is { } up ? Theme.Color($"{up}".ToLowerInvariant()) : Color.White;
            // Centres the row: three sprites stand at -42, 0 and 42.
            _images[i].RectTransform.AnchoredPosition = new((i - (sprites.Count - 1) * 0.5f) * step, 0);
        }
        // One sprite gives a width of 76 and four give 202, which is also the limit for more.
        RectTransform.SetSize(Axis.Horizontal, 34 + Step * Math.Clamp(sprites.Count, 1, RoomFor));
        // Places the badge at once, so it does not wait for the next late frame at the position of
        // its last use.
        Follow();
    }

    public void HandleOnClicked()
    {
        if (_lastData is { } data)
            _tooltipManager?.ShowDynamicTooltip(SceneObject, ArrowPosition.Down, KalnLocalization.Tooltips.SurvivalWaveRewards(data.RarityUp, data.PowerUpIds), true);
    }

    public override void ReturnToPool()
    {
        // Without data Follow and the tooltip do nothing, so a badge in the pool no longer depends
        // on its old wave.
        _lastData = null;
        base.ReturnToPool();
    }

    protected override void Build()
    {
        var place = Shape.New<Button>("Visible", "card", this).Stretch();
        place.Clicked.Add(HandleOnClicked);
        place.TellAtRest(HandleOnClicked);
        VisibleContainer = place.SceneObject;
    }

    protected override void OnLateFrame() => Follow();

    private void Follow()
    {
        // The pattern tests only the bare reference, while == uses an operator that the type may
        // define, so the two tests can differ.
        if (_lastData?.WaveElementToFollow is not { } element || element == null) return;
        var parent = (RectTransform)Transform.Parent!;
        var x = parent.ToLocal(element.Transform.Position).X;
        RectTransform.AnchoredPosition = new(x, 0);
        // Outside the container, which is 1032 wide, so beyond 516 to either side, the badge is
        // hidden. Only the inner object is switched off: the widget itself keeps running Follow
        // and can show it again.
        VisibleContainer.SetActive(MathF.Abs(x) <= parent.Rect.Width / 2);
    }
}

/// <summary>Tells the reason for points. Newer messages push it down until it disappears.</summary>
public sealed class SurvivalScoreEventWidget : PoolableWidget
{
    internal float ScoreEventInAnimationDuration = 2;
    internal Ease ScoreEventMoveInAnimationType = Ease.QuadOut;
    internal Localize Label = null!;
    private CanvasGroup _fader = null!;
    private Tween? _activeAnimation;
    private Action? _returnToPool;

    public void Show(ScoreEventType scoreEventType, int amount, Action returnToPool)
    {
        // Stored before Fade, which may invoke it.
        _returnToPool = returnToPool;
        KalnLocalization.Survival.ScoreEvent(Label, scoreEventType, amount);
        // The message starts behind the previous one, which may still be moving down.
        var before = Transform.SiblingIndex + 1 < Transform.Parent!.ChildCount ? ((RectTransform)Transform.Parent.Child(Transform.SiblingIndex + 1)).AnchoredPosition.Y : 0;
        // Pooled widgets lose their position.
        RectTransform.Place(Align.UpperLeft, 0, before + RectTransform.Rect.Height);
        // Sets the alpha for the starting place. A first message 52 high starts at 52 and is
        // invisible until it moves.
        Fade();
    }

    /// <summary>
    /// Each message belongs one height further down per index, so with a height of 52 the one at
    /// index 2 goes to -104. A running animation is destroyed first, or both would set the
    /// position.
    /// </summary>
    public void AnimateToDesiredPosition()
    {
        _activeAnimation?.Destroy();
        var wanted = -RectTransform.Rect.Height * Transform.SiblingIndex;
        _activeAnimation = Tween.To(this, () => RectTransform.AnchoredPosition.Y, y =>
        {
            RectTransform.AnchoredPosition = new(0, y);
            Fade();
        }, wanted, ScoreEventInAnimationDuration, ScoreEventMoveInAnimationType).OnDone(() => _activeAnimation = null);
    }

    public override void ReturnToPool()
    {
        // Otherwise the animation would go on moving a widget that is in the pool or already shows
        // another message.
        _activeAnimation?.Destroy();
        (_activeAnimation, _returnToPool) = (null, null);
        base.ReturnToPool();
    }

    protected override void Build()
    {
        _fader = SceneObject.Add<CanvasGroup>();
        // The messages must not catch taps meant for what lies below them.
        _fader.BlocksRaycasts = false;
        Label = Shape.New<Localize>("Label", "body", this).Stretch();
        Label.Label.OutlineWidth = 3;
        Label.Label.OutlineColor = Theme.Color("ink");
    }

    /// <summary>Fades the message with its way down. At the lower end it is invisible.</summary>
    private void Fade()
    {
        var (parent, height, y) = (((RectTransform)Transform.Parent!).Rect.Height, RectTransform.Rect.Height, RectTransform.AnchoredPosition.Y);
        // Above the container the message fades in: with a height of 52 it has 0 at 52, a half at
        // 26 and 1 at 0. Below that it fades out over the container's height: in one of 300, a
        // message at -104 has 196 / 300, about 0.65.
        _fader.Alpha = Math.Clamp(y > 0 ? (height - y) / height : (parent + y) / parent, 0, 1);
        // Time alone removes no message. With a height of 52 in a container of 300, the one at
        // index 5 rests at -260, and only a further message sends it towards -312 and past the
        // end.
        if (parent + y <= 0) _returnToPool?.Invoke();
    }
}
