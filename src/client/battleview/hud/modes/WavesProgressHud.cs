/*
 * Draws the waves of a battle as a scrolling row and keeps it up to date with the turns of both
 * sides. Show turns the list of wave turns into one TurnState per turn. Events then change
 * counters or flags and call SetDirty, and OnLateFrame rebuilds the row in UpdateVisuals, however
 * many events came in the frame. A rebuild returns the pooled elements, adds waves and player dots
 * in the order of the turns, and fits the gold line to the last one reached. Subclasses change
 * pictures, position and extra content through the virtual members.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A turn of a battle against waves.</summary>
public sealed class TurnState(int turn, int? waveIndex)
{
    /// <summary>The number of the turn, counted from 1.</summary>
    public readonly int Turn = turn;

    /// <summary>The number of the wave, counted from 0; null for a turn without a wave.</summary>
    public readonly int? WaveIndex = waveIndex;
    /// <summary>
    /// HandleEnemyWaveStartedSpawning sets the first and CompleteWave the second. Show begins again
    /// with new states.
    /// </summary>
    public bool WaveHasSpawned, WaveIsCompleted;

    public bool SpawnsWave => WaveIndex != null;

    public override string ToString() =>
        $"Turn: {Turn}, WaveIndex: {(WaveIndex is { } index ? index : "null")}, WaveHasSpawned: {WaveHasSpawned}, WaveIsCompleted: {WaveIsCompleted}, SpawnsWave: {SpawnsWave}";
}

/// <summary>Shows the turns of a battle against waves in a row: past, open and coming waves, and the player's turns before the next wave. It is updated at most once a frame.</summary>
public class WavesProgressHud : GameModeScreen
{
    /// <summary>The shares of an upright window's height in which the display covers the far end of the board, without and with a score below the row.</summary>
    public const float CoveredShare = 0.085f, CoveredShareWithScore = 0.12f;

    private const float RowHeight = 120;

    /// <summary>The heights of the display above the board in a wide window, in units of the interface, without and with a score.</summary>
    public const float Height = RowHeight + 8, HeightWithScore = Height + 72;
    /// <summary>
    /// BesideWaves stays free at the right end of the row for the info button, which is 88 wide and
    /// stands 8 from the edge.
    /// </summary>
    private const float Spacing = 14, BesideWaves = 100, NextWaveWidth = 206;

    internal WavesProgressHudElement ProgressElementTemplate = null!;
    internal RectTransform ProgressElementsContainer = null!, ForegroundLine = null!;
    internal Localize NextWaveIndicatorText = null!;
    internal ClipPlayer NextWaveIndicatorAnimation = null!;

    private readonly List<WavesProgressHudElement> _elements = [];
    /// <summary>
    /// Has no gaps: turn n is at index n - 1, and the last entry is the last turn with a wave.
    /// CompleteWave and the check for the next wave rely on this.
    /// </summary>
    private readonly List<TurnState> _turnStates = [];
    private ScrollRect _scroll = null!;
    /// <summary>
    /// Both counters are 0 until the first turn starts, which OnLateFrame and the next-wave sign
    /// take as the preparation.
    /// </summary>
    private int _currentEnemyTurn, _currentPlayerTurn, _skippedTurnsOffset;
    private bool _isDirty;
    private Action? _onShowDetailedWaveInfoTapped;
    private Action<SceneObject, int> _onVisuallyActiveWaveTapped = null!, _onVisuallyUpcomingOrClearedWaveTapped = null!;

    public bool AllWavesAreTriggered => _turnStates.Count > 0 && VisualEnemyTurn >= _turnStates[^1].Turn;
    /// <summary>
    /// The counters hold the turns as reported, the row shows them moved on by the skipped ones:
    /// turn 3 with 2 skipped stands at 5. Comparisons with TurnState.Turn need the visual number.
    /// </summary>
    private int VisualEnemyTurn => _currentEnemyTurn + _skippedTurnsOffset;
    protected virtual float RowTop => Top;
    private float ScoreTop => RowTop - RowHeight - 6;
    /// <summary>
    /// The score bar is 66 high, so this leaves 10 units below it.
    /// </summary>
    protected float BelowScore => ScoreTop - 76;
    private int VisualPlayerTurn => _currentPlayerTurn + _skippedTurnsOffset;

    /// <param name="enemyTurnsWhichSpawnWaves">The turns in any order.</param>
    /// <param name="onVisuallyActiveWaveTapped">Called with the object for a tooltip and the wave's number.</param>
    public void Show(
        IReadOnlyCollection<int> enemyTurnsWhichSpawnWaves, Action<SceneObject, int> onVisuallyActiveWaveTapped, Action<SceneObject, int> onVisuallyUpcomingOrClearedWaveTapped,
        Action onShowDetailedWaveInfoTapped)
    {
        SceneObject.SetActive(true);
        // TemporarilyHide may have switched off only the canvas, which activating the object
        // doesn't undo.
        SetDrawn(true);
        _turnStates.Clear();
        (_currentEnemyTurn, _currentPlayerTurn, _skippedTurnsOffset) = (0, 0, 0);
        (_onVisuallyActiveWaveTapped, _onVisuallyUpcomingOrClearedWaveTapped, _onShowDetailedWaveInfoTapped) =
            (onVisuallyActiveWaveTapped, onVisuallyUpcomingOrClearedWaveTapped, onShowDetailedWaveInfoTapped);
        var waves = 0;
        // For the turns 5 and 2 this makes five states, with wave 0 at turn 2 and wave 1 at turn
        // 5. Waves are numbered by turn, so the order of the input doesn't matter and a duplicate
        // adds nothing. An empty input gives no states.
        for (var turn = 1; turn <= enemyTurnsWhichSpawnWaves.DefaultIfEmpty(0).Max(); turn++) _turnStates.Add(new(turn, enemyTurnsWhichSpawnWaves.Contains(turn) ? waves++ : null));
        SetDirty();
    }

    public virtual void HandleNewPlayerTurnStarted(int currentTurn) => Change(ref _currentPlayerTurn, currentTurn);
    public virtual void HandleNewEnemyTurnStarted(int currentTurn) => Change(ref _currentEnemyTurn, currentTurn);
    public void UpdateSkippedTurns(int skippedTurns) => Change(ref _skippedTurnsOffset, skippedTurns);

    public void HandleEnemyWaveStartedSpawning()
    {
        // Marks each wave up to the present turn, so waves passed over by skipped turns are
        // included.
        foreach (var turn in _turnStates) turn.WaveHasSpawned |= turn.SpawnsWave && turn.Turn <= VisualEnemyTurn;
        SetDirty();
    }

    /// <summary>Marks the wave of this turn as beaten.</summary>
    public void CompleteWave(int turn)
    {
        // The turn is the number in the row, with skipped turns already counted. A turn outside
        // the list, without a wave or already completed is ignored, so the sound can't play twice
        // for one wave.
        if (turn < 1 || turn > _turnStates.Count || _turnStates[turn - 1] is not { SpawnsWave: true, WaveIsCompleted: false } state) return;
        state.WaveIsCompleted = true;
        SoundPlayer.Instance?.OnOnslaughtClearedWave();
        SetDirty();
    }

    public void SetDirty() => _isDirty = true;
    public void TemporarilyHide() => SetDrawn(false);
    public void ShowAfterTemporarilyHidden() => SetDrawn(true);
    public void HandleOnDetailedWaveInfoTapped() => _onShowDetailedWaveInfoTapped?.Invoke();
    public void StopShowingNextWaveIndicator() => NextWaveIndicatorAnimation.PlayBackward();
    /// <summary>
    /// The visual turn is used as an index and so points to the turn after it: at enemy turn 1,
    /// index 1 holds turn 2. After the last turn the answer is false.
    /// </summary>
    public bool DoesNextEnemyTurnSpawnAWave() => VisualEnemyTurn < _turnStates.Count && _turnStates[VisualEnemyTurn].SpawnsWave;
    /// <summary>
    /// Relies on the enemy starting each round: enemy 3 and player 2 is the enemy's turn, 3 and 3
    /// the player's. It is also true at 0 and 0, before the battle.
    /// </summary>
    public bool IsPlayerTurn() => _currentEnemyTurn == _currentPlayerTurn;
    /// <summary>
    /// Taps that still arrive later find null and do nothing.
    /// </summary>
    public virtual void Dispose() => (_onVisuallyActiveWaveTapped, _onVisuallyUpcomingOrClearedWaveTapped, _onShowDetailedWaveInfoTapped) = (null!, null!, null!);

    /// <summary>
    /// Runs in each rebuild after the old elements are gone and before new ones are added.
    /// </summary>
    protected virtual void OnPreUpdateVisuals() { }
    protected virtual void OnWaveElementAdded(WavesProgressHudElement addedElement, TurnState turnState) { }

    // Null keeps the usual pictures.
    protected virtual Sprite? GetPlayerDotSprite(int turn) => null;
    protected virtual Sprite? GetWaveSprite(int turn) => null;
    protected virtual Sprite? GetFillerBarSprite(int turn) => null;

    protected override void OnLateFrame()
    {
        // Before the battle the row moves up, because there are no portraits above it and the board needs the space. In a wide window it keeps its place.
        var up = (_currentPlayerTurn, _currentEnemyTurn) == (0, 0) ? -Uppermost - BattleStatusHud.BannerHeight - 8 : 0;
        // Checked in every frame, but written only when the position differs.
        if (!BattleShape.IsWide && Place.AnchoredPosition.Y != up) Place.AnchoredPosition = Place.AnchoredPosition with { Y = up };
        if (_isDirty) UpdateVisuals();
    }

    protected override void Build()
    {
        GuiId = GuiId.WavesIngameProgressHud;
        ProgressElementTemplate = PoolableWidget.CreateTemplate<WavesProgressHudElement>(this, 100, 100);
        var row = Panel("row", Place, Align.UpperCenter, 0, RowTop, 1032, RowHeight);
        _scroll = Shape.New<ScrollRect>("Waves", "", row).Stretch(10, 0, BesideWaves, 0);
        _scroll.Vertical = false;
        _scroll.Horizontal = true;
        var content = Shape.New<RectTransform>("Content", "", _scroll);
        (content.AnchorMin, content.AnchorMax, content.Pivot, content.SizeDelta) = (default, new(0, 1), new(0, 0.5f), default);
        var line = Shape.New<Image>("Line", "", content);
        (line.Sprite, line.Color, line.KeepAspect, line.RaycastTarget) = (Sprite.White, Theme.Color("gold"), false, false);
        // Begins with no width; UpdateVisuals stretches it to the last element reached.
        ForegroundLine = At(line, Align.MiddleLeft, 40, 0, 0, 8).RectTransform;
        var elements = content.SceneObject.Add<HorizontalLayout>();
        (elements.Spacing, elements.ChildAlignment) = (Spacing, Align.MiddleLeft);
        // Lets the content grow with its elements, which gives the scroll view its range.
        content.SceneObject.Add<FitContent>().Width = true;
        (ProgressElementsContainer, _scroll.Content) = (content, content);
        var info = At(Shape.New<Button>("Info", "button", row), Align.MiddleRight, -8, 0, 88, 100);
        Sign("info", "text", info, Align.MiddleCenter, 0, 3, 50);
        info.Clicked.Add(HandleOnDetailedWaveInfoTapped);

        // The text stands in the row, because the units at the far end of the board are below it.
        var next = Panel("card.enemy", row, Align.MiddleRight, -BesideWaves, 0, NextWaveWidth, 96);
        NextWaveIndicatorText = At(Shape.New<Localize>("NextWave", "body.center", next), Align.MiddleCenter, 0, 0, NextWaveWidth - 12, 88);
        next.SceneObject.Add<CanvasGroup>().Alpha = 0;
        NextWaveIndicatorAnimation = next.SceneObject.Add<ClipPlayer>();
        // The pose ties Alpha to the clip's time, 0.5 at 0.125 seconds for example. Played forward
        // it fades the sign in, backward it fades it out.
        NextWaveIndicatorAnimation.Clip = new("NextWave", 0.25f) { Pose = (transform, time) => transform.Get<CanvasGroup>()!.Alpha = time / 0.25f };
    }

    protected T AddScore<T>() where T : IngameScoreBar
    {
        var bar = Panel("row", Place, Align.UpperCenter, 0, ScoreTop, 1032, 66).SceneObject.Add<T>();
        bar.Build();
        return bar;
    }

    private void SetDrawn(bool isDrawn)
    {
        // Either the whole object is switched off, or only its drawing and its touches while the
        // object stays active. The second way needs a Canvas and a Raycaster on this object.
        if (MemoryGameConfigToggles.disableGameObjectsNotCanvases) SceneObject.SetActive(isDrawn);
        else (Get<Canvas>()!.Enabled, Get<Raycaster>()!.Enabled) = (isDrawn, isDrawn);
    }

    /// <summary>
    /// Takes the counter by reference, so that all three share the check. A repeated value causes
    /// no rebuild.
    /// </summary>
    private void Change(ref int field, int value)
    {
        if (field == value) return;
        field = value;
        SetDirty();
    }

    private void UpdateVisuals()
    {
        // Cleared first, so that a SetDirty from a hook during the rebuild isn't lost but leads to
        // another one in the next frame.
        _isDirty = false;
        // The elements are returned in reverse order, so that the first ones are reused first.
        for (var i = _elements.Count - 1; i >= 0; i--) _elements[i].ReturnToPool();
        _elements.Clear();
        OnPreUpdateVisuals();
        UpdateNextWaveIndicator();
        WavesProgressHudElement? lastReached = null;
        foreach (var turn in _turnStates)
        {
            // With waves at turns 2 and 5 and both sides in turn 2, the row is wave 1, dots for
            // turns 2, 3 and 4, then wave 2, and the dot of turn 2 is the last reached. Dots are
            // added only while the next wave is still to come, so at enemy turn 5 just the two
            // waves remain.
            if (turn.SpawnsWave && AddWave(turn) is var wave && VisualEnemyTurn >= turn.Turn) lastReached = wave;
            if (_turnStates.Find(other => other.SpawnsWave && other.Turn > turn.Turn) is { } nextWave && VisualEnemyTurn < nextWave.Turn && AddPlayerTurn(turn, out var dot)) lastReached = dot;
        }
        // The last element has no bar to a next one.
        for (var i = 0; i < _elements.Count; i++) _elements[i].FillerBar.SceneObject.SetActive(i < _elements.Count - 1);
        // The new elements have no valid positions until the layout has run, and the line's width
        // is taken from them.
        Layout.RebuildNow(ProgressElementsContainer);
        ForegroundLine.SizeDelta = new(lastReached == null ? 0 : lastReached.RectTransform.AnchoredPosition.X - ForegroundLine.AnchoredPosition.X, ForegroundLine.SizeDelta.Y);
        if (lastReached != null) _scroll.ScrollHorizontallyToElementAnimated(lastReached.RectTransform);
    }

    private WavesProgressHudElement AddWave(TurnState turn)
    {
        // The previous element has to be read before Add, which appends the new one to the same
        // list. The tuple is evaluated from left to right.
        var (previous, element, sprite) = (_elements.LastOrDefault(), Add(turn.Turn), GetWaveSprite(turn.Turn));
        var index = turn.WaveIndex.GetValueOrDefault();
        // A completed wave counts as reached even if its turn hasn't come, so the bar leading to
        // it is filled too.
        var (isReached, isOpen) = (turn.WaveIsCompleted || VisualEnemyTurn >= turn.Turn, !turn.WaveIsCompleted && VisualEnemyTurn >= turn.Turn);
        previous?.SetFillerBarEnabled(isReached);
        if (turn.WaveIsCompleted) element.ShowClearedWave(sprite);
        else if (isOpen) element.ShowOpenWave(sprite);
        else element.ShowUpcomingWave(sprite);
        // The state and number are fixed when the element is built; a change of either comes with
        // a rebuild. The callback gets the number from 0, while the label counts from 1.
        element.OnTappedCallback = anchor => (isOpen ? _onVisuallyActiveWaveTapped : _onVisuallyUpcomingOrClearedWaveTapped)?.Invoke(anchor, index);
        element.TurnCounterText.Text = $"{index + 1}";
        element.TaughtAs(TutorialType.WaveHudButton, $"{index + 1}");
        OnWaveElementAdded(element, turn);
        return element;
    }

    /// <returns>Whether it is the player's turn now.</returns>
    private bool AddPlayerTurn(TurnState turn, out WavesProgressHudElement element)
    {
        // A wave in the same turn counts as previous. Before the first wave there is none, so such
        // a dot is never shown as the current turn.
        var previousWave = _turnStates.FindLast(other => other.SpawnsWave && other.Turn <= turn.Turn);
        // Has to run before Add, while the last element is still the one before this dot.
        _elements.LastOrDefault()?.SetFillerBarEnabled(VisualPlayerTurn >= turn.Turn);
        element = Add(turn.Turn);
        var isNow = turn.Turn == VisualPlayerTurn && previousWave != null && VisualEnemyTurn >= previousWave.Turn;
        if (isNow) element.ShowCurrentTurn();
        else element.ShowNotCurrentTurn(GetPlayerDotSprite(turn.Turn), isOver: turn.Turn < VisualPlayerTurn);
        // The tooltip takes the skipped turns off again: with 2 skipped, the dot of turn 5 is
        // called round 3.
        if (_turnStates.Find(other => other.SpawnsWave && other.Turn > turn.Turn) is { WaveIndex: { } wave } next)
            element.OnRest = anchor => TooltipManager?.ShowDescription(anchor, ArrowPosition.Up, text => text.Show(
                "UI/WavesGameMode_Hud_Turn", ("ROUND", turn.Turn - _skippedTurnsOffset), ("WAVE", wave + 1), ("NEXT", next.Turn - _skippedTurnsOffset)));
        return isNow;
    }

    private WavesProgressHudElement Add(int turn)
    {
        var element = WidgetPool.GetInstance(GuiId, ProgressElementTemplate, ProgressElementsContainer);
        // A reused element may stand anywhere among its siblings. Moving it to the end keeps the
        // layout in the order of _elements.
        element.Transform.SiblingIndex = int.MaxValue;
        element.SetFillerBarSprite(GetFillerBarSprite(turn));
        _elements.Add(element);
        return element;
    }

    private void UpdateNextWaveIndicator()
    {
        // During the preparation there is no turn yet, so no wave is announced.
        var isNear = _currentPlayerTurn > 0 && IsPlayerTurn() && DoesNextEnemyTurnSpawnAWave();
        // Makes room for the sign by moving the right edge of the scroll view from -100 to -310.
        _scroll.RectTransform.OffsetMax = new(-BesideWaves - (isNear ? NextWaveWidth + 4 : 0), 0);
        if (!isNear)
        {
            StopShowingNextWaveIndicator();
            return;
        }
        // The index is valid because isNear has checked it. It holds the turn after the visual
        // one, so the difference is 1: at enemy turn 4 it is 5 - 4.
        KalnLocalization.Waves.WaveTurnInfo(NextWaveIndicatorText, _turnStates[VisualEnemyTurn].Turn - VisualEnemyTurn);
        NextWaveIndicatorAnimation.PlayForward();
    }
}
