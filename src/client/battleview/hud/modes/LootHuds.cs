/*
 * Contains the battle displays for modes with loot and for the time limit of guild wars.
 * LootBagHud turns the place of a drop into a world position and hands it to the loot bag, which
 * lets particles fly and jumps when they report back. One of its subclasses shows only the bag,
 * the other adds the rounds and a card with the next wave, whose portraits come from a widget
 * pool. Init has to run before loot can fly, because it supplies the pool. The guild war display
 * works on its own: it asks a delegate for the remaining time and blinks near the end.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Shows the loot of the battle so far. Loot from enemies flies into it.</summary>
public sealed class TreasureBeachLootBagWidget : Behaviour
{
    internal int MaxFlyingRewardAmount = 10;
    internal AttractedParticles AttractedParticlesTemplate = null!;
    internal RectTransform AttractedParticlesContainer = null!;
    internal UIPunchAnimation CountUpAnimator = null!;
    private IWidgetPool _widgetPool = null!;
    private IFlyoutManager? _flyoutManager;
    private IViewCommandExecutor? _viewCommandExecutor;
    /// <summary>
    /// Kept as a reference and read at each tap, so the popup gets the loot as the state reports it
    /// then. Without a state it gets an empty list.
    /// </summary>
    private ILootBattleState? _battleState;

    public void Init(IViewCommandExecutor viewCommandExecutor, IWidgetPool? widgetPool, IFlyoutManager? flyoutManager) =>
        (_viewCommandExecutor, _widgetPool, _flyoutManager) = (viewCommandExecutor, widgetPool!, flyoutManager);

    public void Init(ILootBattleState battleState) => _battleState = battleState;
    public void Show() => SceneObject.SetActive(true);
    public void Hide() => SceneObject.SetActive(false);

    public void ShowFlyingRewards(Reward reward, Vector3 startPosition)
    {
        SoundPlayer.Instance?.OnTreasureBeachLootFlying();
        // The instance is tracked under the bag, not under the display, so ReturnWaveWidgets
        // doesn't take flying loot away.
        _widgetPool.GetTrackedInstance(this, GuiId.TreasureBeachLootBag, AttractedParticlesTemplate, AttractedParticlesContainer)
            .Show(reward, MaxFlyingRewardAmount, startPosition, OnRewardParticleFinished);
        // Only resources get a flyout with their amount; other rewards just fly. The flyout gets
        // the full amount: for 250 it gets 250, while the particles are given the limit of 10.
        if (reward.Type == RewardType.Resource && reward.TryGetResourceType(out var resource)) _flyoutManager?.ShowResource(resource, reward.Amount, startPosition);
    }

    public void OnClicked() => _viewCommandExecutor?.ShowTreasureBeachLootBagPopup(_battleState?.GroupedNpcLootRewards ?? []);

    public void OnRewardParticleFinished(int amount)
    {
        SoundPlayer.Instance?.OnTreasureBeachLootBagAnimation();
        CountUpAnimator.Trigger();
    }

    public static TreasureBeachLootBagWidget Create(EngineObject parent, Align corner, float x, float y)
    {
        var bag = At(Shape.New<Button>("LootBag", "button", parent), corner, x, y, 124, 116);
        var it = bag.SceneObject.Add<TreasureBeachLootBagWidget>();
        // The animation is added to the sign, so the picture jumps while the button keeps its
        // place.
        it.CountUpAnimator = Sign("bag", "gold", bag, Align.MiddleCenter, 0, 3, 76).SceneObject.Add<UIPunchAnimation>();
        // The particles get a small parent in the middle of the bag. As a child of the bag it is
        // active only while the bag is shown.
        it.AttractedParticlesContainer = At(Shape.New<RectTransform>("Flying", "", bag), Align.MiddleCenter, 0, 0, 10, 10);
        it.AttractedParticlesTemplate = PoolableWidget.CreateTemplate<AttractedParticles>(it, 10, 10);
        bag.Clicked.Add(it.OnClicked);
        return it;
    }
}

/// <summary>The display of a mode in which enemies drop loot during the battle.</summary>
public abstract class LootBagHud : GameModeScreen
{
    /// <summary>
    /// Set by Build in the subclasses, so the display must have been created before Init or a Show
    /// method uses it.
    /// </summary>
    internal TreasureBeachLootBagWidget LootBag = null!;
    /// <summary>
    /// Needed to convert pixels into a position in the interface. If the conversion fails, the loot
    /// starts at the zero vector.
    /// </summary>
    private Camera? _uiCamera;

    /// <param name="uiCamera">Null if the interface is drawn without a camera.</param>
    public virtual void Init(IViewCommandExecutor viewCommandExecutor, Camera? uiCamera, IFlyoutManager? flyoutManager)
    {
        _uiCamera = uiCamera;
        LootBag.Init(viewCommandExecutor, WidgetPool, flyoutManager);
    }

    /// <param name="screenPosition">The position of the unit that dropped it, in pixels.</param>
    public virtual void ShowFlyingRewards(Reward reward, Vector3 screenPosition) =>
        LootBag.ShowFlyingRewards(reward, RectTransform.ScreenToLocal(new(screenPosition.X, screenPosition.Y), _uiCamera, out var at) ? RectTransform.ToWorld(new(at, 0)) : default);

    /// <summary>
    /// Works apart from SetHidden: the display is visible only if neither of them hides it, which
    /// is why the Show methods reset both.
    /// </summary>
    public void SetTemporaryVisibility(bool hidden) => Fade(!hidden);
}

public sealed class LinearHeroEventHud : LootBagHud
{
    /// <summary>Shows the display. The bag appears with the first loot.</summary>
    public void Show(ILootBattleState battleState)
    {
        LootBag.Init(battleState);
        SetHidden(false);
        SetTemporaryVisibility(false);
        // Hides the bag alone, including one that is still visible from an earlier battle. The
        // display around it stays active.
        LootBag.Hide();
    }

    public override void ShowFlyingRewards(Reward reward, Vector3 screenPosition)
    {
        // The bag has to be active before the particles start, because they are placed inside it.
        // Repeating this for later loot changes nothing.
        LootBag.Show();
        base.ShowFlyingRewards(reward, screenPosition);
    }

    protected override void Build() => LootBag = TreasureBeachLootBagWidget.Create(Place, Align.UpperRight, -24, Top);
}

/// <summary>Shows the remaining rounds, the next wave and the loot.</summary>
public sealed class TreasureBeachHud : LootBagHud
{
    /// <summary>The share of an upright window's height in which the display covers the far end of the board.</summary>
    public const float CoveredShare = 0.09f;

    /// <summary>The height of the display above the board in a wide window, in units of the interface.</summary>
    public const float Height = 130;

    /// <summary>
    /// Used for both the label's width and the inset of the portraits, so that the two stay side by
    /// side.
    /// </summary>
    private const float NextWaveWidth = 136;

    internal RectTransform NextWaveContainer = null!;
    internal TreasureBeachWaveContentsWidget TreasureBeachWaveContentsWidgetTemplate = null!;
    internal SceneObject NoMoreWavesText = null!;
    private SceneObject _nextWave = null!;
    internal NotDisablingFadingCanvasGroup NextWaveAnimation = null!;
    internal TextLabel RemainingRoundsText = null!;
    internal Localize TurnsLeftText = null!;
    internal UIPunchAnimation RemainingRoundsAnimation = null!;
    /// <summary>
    /// Starts with the value that Init passes, so the first Init writes the text without a jump. A
    /// following Show with 8 rounds does jump.
    /// </summary>
    private int _currentRemainingRounds = -1;

    public override void Init(IViewCommandExecutor viewCommandExecutor, Camera? uiCamera, IFlyoutManager? flyoutManager)
    {
        GuiId = GuiId.TreasureBeachHUD;
        base.Init(viewCommandExecutor, uiCamera, flyoutManager);
        UpdateRemainingRounds(-1);
    }

    public void Show(int remainingRounds, ILootBattleState battleState)
    {
        LootBag.Init(battleState);
        SetHidden(false);
        SetTemporaryVisibility(false);
        NextWaveAnimation.FadeIn();
        NoMoreWavesText.SetActive(false);
        UpdateRemainingRounds(remainingRounds);
    }

    public void UpdateRemainingRounds(int rounds)
    {
        if (rounds != _currentRemainingRounds) RemainingRoundsAnimation.Trigger();
        _currentRemainingRounds = rounds;
        RemainingRoundsText.Text = $"{rounds}";
        KalnLocalization.TreasureBeach.TreasureBeachHud_Turns(TurnsLeftText, rounds);
    }

    /// <summary>
    /// The change runs when the card has faded out, not during this call, so the wave is read only
    /// then.
    /// </summary>
    public void ShowNextWave(ITreasureBeachWaveModel wave) => ChangeNextWave(() =>
    {
        UpdateNoMoreWavesComingText(areMoreWavesComing: true);
        foreach (var enemy in wave.Enemies)
        {
            // Tracking under this display is what lets ReturnWaveWidgets find the portraits again.
            var portrait = WidgetPool.GetTrackedInstance(this, GuiId.TreasureBeachHUD, TreasureBeachWaveContentsWidgetTemplate, NextWaveContainer);
            portrait.Init(TooltipManager);
            portrait.Show(enemy);
        }
    });

    public void ShowNoMoreWavesComing() => ChangeNextWave(() => UpdateNoMoreWavesComingText(areMoreWavesComing: false));

    /// <summary>
    /// Switches the label of the next wave and the closing text against each other, so one of them
    /// is visible after the call. The portraits are not touched here.
    /// </summary>
    public void UpdateNoMoreWavesComingText(bool areMoreWavesComing)
    {
        NoMoreWavesText.SetActive(!areMoreWavesComing);
        _nextWave.SetActive(areMoreWavesComing);
    }

    public void ReturnWaveWidgets() => WidgetPool.ReturnAllTrackedInstances(this);

    protected override void Build()
    {
        LootBag = TreasureBeachLootBagWidget.Create(Place, Align.UpperRight, -24, Top);
        var next = Panel("card", Place, Align.UpperLeft, 24, Top, 690, 116);
        // The rounds are placed behind the next wave. In front of it they would look like the time until the wave comes.
        (RemainingRoundsText, TurnsLeftText, RemainingRoundsAnimation) = Rounds(Place, Align.UpperLeft, 730, Top + 8);
        // Both components sit on the card, so label, portraits and closing text fade together.
        NextWaveAnimation = next.SceneObject.Add<NotDisablingFadingCanvasGroup>();
        NextWaveAnimation.canvasGroup = next.SceneObject.Add<CanvasGroup>();
        _nextWave = Text(HudTexts.Get("UI/TreasureBeach_HUD_NextWave"), "body", next, Align.MiddleLeft, 16, 0, NextWaveWidth, 96).SceneObject;
        // The left inset is 24 + 136 = 160, just behind the label, which ends at 16 + 136 = 152.
        // Five portraits fit in the row: 5 × 88 plus 4 gaps of 8 make 472 units.
        NextWaveContainer = Shape.New<RectTransform>("NextWave", "", next).Stretch(24 + NextWaveWidth, 8, 14, 8);
        var row = NextWaveContainer.SceneObject.Add<GridLayout>();
        (row.CellSize, row.Spacing, row.Rows, row.ChildAlignment) = (new(88, 96), new(8), 1, Align.MiddleLeft);
        // The size has to match the cells of the row above.
        TreasureBeachWaveContentsWidgetTemplate = PoolableWidget.CreateTemplate<TreasureBeachWaveContentsWidget>(this, 88, 96);
        NoMoreWavesText = Text(HudTexts.Get("UI/TreasureBeach_HUD_NoMoreWaves"), "body", next, Align.MiddleLeft, 24, 0, 640, 50).SceneObject;
        NoMoreWavesText.SetActive(false);
    }

    /// <summary>Fades the wave out, changes it and fades it in again.</summary>
    private void ChangeNextWave(Action change) => NextWaveAnimation.FadeOut(() =>
    {
        // Must come before the change: old and new portraits are tracked under the same owner, so
        // returning them later would take the new ones away too.
        ReturnWaveWidgets();
        change();
        NextWaveAnimation.FadeIn();
    });
}

/// <summary>An enemy of the next wave.</summary>
public sealed class TreasureBeachWaveContentsWidget : PoolableWidget
{
    internal Image Image = null!;
    private ITooltipManager? _tooltipManager;
    private TreasureBeachEnemyModel _enemy = null!;

    public void Init(ITooltipManager? tooltipManager) => _tooltipManager = tooltipManager;

    public void Show(TreasureBeachEnemyModel enemy)
    {
        _enemy = enemy;
        // Falls back to the unit's id if there is no model or its VisualId is null or empty.
        Image.Sprite = KalnVisuals.UnitRoundPortraitSprite(enemy.Model?.VisualId is { Length: > 0 } looks ? looks : enemy.ConfigUnitId);
    }

    public void OnClicked() => _tooltipManager?.ShowBattlePreviewPopup_EnemyInfo(SceneObject, _enemy.Model, null);

    protected override void Build()
    {
        Image = Shape.New<Image>("Portrait", "icon", this).Stretch();
        Image.RaycastTarget = true;
        Shape.New<Image>("Frame", "frame.enemy", this).Stretch();
        var button = SceneObject.Add<Button>();
        button.Target = Image;
        button.Clicked.Add(OnClicked);
        // Resting the pointer opens the same info as a tap.
        button.TellAtRest(OnClicked);
    }
}

/// <summary>Shows the time that is left for a battle of a guild war. Near its end the time blinks.</summary>
public sealed class GuildWarInBattleHud : GameModeScreen
{
    /// <param name="GetTimeLeft">Returns the remaining time; null while it is unknown.</param>
    public sealed record ViewData(Func<TimeSpan?> GetTimeLeft);

    /// <summary>The height of the display above the board in a wide window, in units of the interface.</summary>
    public const float Height = 84;

    internal Localize TimerLabel = null!;
    /// <summary>
    /// The limit itself doesn't count: at exactly 30 seconds the text is steady, at 29.9 it blinks.
    /// </summary>
    internal int StartEndTextBlinkingWithRemainingSeconds = 30;
    internal Color NearEndTextColor = Theme.Color("enemy");
    internal float NearEndBlinkingDurationInS = 0.4f;
    private SceneObject _card = null!;
    private ViewData? _data;
    /// <summary>
    /// Taken from the label at the first Show only, before any blinking, so a half-blended color
    /// can't become the normal one.
    /// </summary>
    private Color? _startColor;
    private Tween? _blinkAnimation;
    /// <summary>
    /// The whole seconds now on the label. Show sets int.MinValue, which no clamped time can equal,
    /// so the first known time is always written.
    /// </summary>
    private int _shownSeconds;

    public bool IsBlinking => _blinkAnimation != null;
    protected override float Uppermost => -136;

    public void Show(ViewData data)
    {
        _startColor ??= TimerLabel.Label.Color;
        (_data, _shownSeconds) = (data, int.MinValue);
        SetHidden(false);
        // Fills in the time at once instead of waiting for the next OnFrame.
        ShowTime();
    }

    public void OnTimerUpdate(TimeSpan remainingTime)
    {
        if (remainingTime.TotalSeconds < StartEndTextBlinkingWithRemainingSeconds)
        {
            // A running blink is left alone, as a second tween would fight with it over the color.
            if (!IsBlinking) Blink(toEnd: true);
            return;
        }
        StopBlinking();
    }

    protected override void OnFrame() => ShowTime();

    protected override void HideInternal()
    {
        SetHidden(true);
        // Also restores the color, so the next Show starts with a steady text.
        StopBlinking();
        _data = null;
    }

    protected override void Build()
    {
        // The time stands between the portraits of both sides, where it covers no unit.
        var card = Panel("card", Place, Align.UpperCenter, 0, Uppermost, 240, 76);
        card.Explain("UI/GuildWars_TimeLimit_Title", "UI/GuildWars_TimeLimit_Text");
        Sign("clock", "gold", card, Align.MiddleLeft, 18, 0, 46);
        TimerLabel = At(Shape.New<Localize>("Time", "heading.center", card), Align.MiddleRight, -14, 0, 150, 60);
        _card = card.SceneObject;
    }

    /// <summary>Updates the time. It is called once a second.</summary>
    private void ShowTime()
    {
        if (_data == null) return;
        var known = _data.GetTimeLeft();
        // Switches only the card, so that the display stays active and can bring the card back
        // once the time is known.
        _card.SetActive(known != null);
        if (known is not { } left) return;
        // A time that has run out stays at 0 instead of counting into negative numbers.
        if (left < TimeSpan.Zero) left = TimeSpan.Zero;
        // Fractions are cut off: 12.9 and 12.1 both count as 12, so the label and the blinking are
        // updated only when the whole second changes.
        if ((int)left.TotalSeconds == _shownSeconds) return;
        _shownSeconds = (int)left.TotalSeconds;
        KalnLocalization.GuildWars.InBattleHud_Timer(TimerLabel, TimeStringUtil.GetPrimaryTimeLeft(TimeSpan.FromSeconds(_shownSeconds)));
        OnTimerUpdate(left);
    }

    /// <summary>
    /// Blends the color in one direction and then calls itself for the other, so a full blink takes
    /// 2 × 0.4 = 0.8 seconds. It goes on until StopBlinking, and the field holds the current tween
    /// at each turn.
    /// </summary>
    private void Blink(bool toEnd)
    {
        var (label, start) = (TimerLabel.Label, _startColor ?? Color.White);
        _blinkAnimation = Tween.To(label, () => label.Color, color => label.Color = color, toEnd ? NearEndTextColor : start, NearEndBlinkingDurationInS).OnDone(() => Blink(!toEnd));
    }

    private void StopBlinking()
    {
        // Clearing the field alone would let the tween go on and overwrite the color that is
        // restored below.
        _blinkAnimation?.Destroy();
        _blinkAnimation = null;
        TimerLabel.Label.Color = _startColor ?? Color.White;
    }
}
