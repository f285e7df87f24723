/*
 * Builds and fills four guild displays: the emblem, the health bar of a boss, the badge for
 * weakened defenders and the card of a war defender with its health. The emblem and the defender
 * come from a widget pool, so their Build creates the parts and Show has to set them anew for the
 * next use. The boss bar drives its fills itself and writes its texts from the animation's
 * callback. The defender's card hands its health to a ProgressBarWithDamageCounter, after working
 * out from the data whether the unit is dead and what has changed.
 */
using Art;
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The emblem of a guild: a coloured shield with a symbol.</summary>
public sealed partial class GuildEmblemWidget : PoolableWidget
{
    /// <summary>
    /// The order is part of the meaning of an emblem's number, since LookOf uses it as an index:
    /// moving or inserting an entry changes the look of existing emblems. The empty first mark
    /// stands for a plain shield.
    /// </summary>
    private static readonly string[] _colors = ["rare", "enemy", "epic", "uncommon", "legendary", "common"], _marks = ["", "sword", "star", "crown", "paw", "fire"];

    private Image _shield = null!, _mark = null!, _rim = null!, _frame = null!, _lock = null!, _tick = null!;
    private TextLabel _level = null!;
    private SceneObject _levelPlate = null!;
    private Button _button = null!;
    /// <summary>
    /// Replaced by each Show; null makes a press do nothing.
    /// </summary>
    private Action<string>? _onPressed;
    private string _emblemId = null!;

    /// <param name="guildLevel">Null hides the level.</param>
    public void Show(string? emblemId, bool isSelected = false, bool isLocked = false, Action<string>? onPressed = null, bool isTappable = false, int? guildLevel = null)
    {
        (_emblemId, _onPressed) = (emblemId!, onPressed);
        // A disabled button would darken the emblem, so it is switched off.
        _button.Enabled = _shield.RaycastTarget = isTappable;
        var (color, mark) = LookOf(emblemId);
        // Widgets wider than 200 get the picture of 512, and those up to and including 200 the one
        // of 256.
        _shield.Sprite = ThingArt.Get("shield", color, RectTransform.SizeDelta.X > 200 ? 512 : 256);
        // The same icon is used twice: the larger copy in ink lies behind the white one and forms
        // its outline.
        foreach (var image in (ReadOnlySpan<Image>)[_mark, _rim])
        {
            image.SceneObject.SetActive(mark != "");
            if (mark != "") image.Sprite = Theme.Icon(mark);
        }
        // From here on each optional part is set either way, because a reused emblem may still
        // show the state of its last use.
        ChangeSelection(isSelected);
        if (isLocked) ShowLocked();
        else ShowUnlocked();
        // Show takes the tick away, so ChangeCurrent has to be called after it and again after
        // each further Show.
        ChangeCurrent(false);
        ShowGuildLevel(guildLevel);
    }

    public void ShowLocked() => ShowLock(true);
    public void ShowUnlocked() => ShowLock(false);

    /// <param name="guildLevel">Null hides the level.</param>
    public void ShowGuildLevel(int? guildLevel)
    {
        // Only null hides the plate; a level of 0 is written like any other.
        _levelPlate.SetActive(guildLevel != null);
        _level.Text = guildLevel is { } level ? Numbers.Write(level) : "";
    }

    private void ShowLock(bool isLocked)
    {
        _lock.SceneObject.SetActive(isLocked);
        // White leaves the sprite in its own colours, which undoes the grey of an earlier lock.
        _shield.Color = isLocked ? Theme.Color("muted") : Color.White;
        _mark.Color = Theme.Color(isLocked ? "muted" : "white");
    }

    public void ChangeSelection(bool isSelected) => _frame.SceneObject.SetActive(isSelected);

    /// <summary>Marks the current emblem of the guild.</summary>
    public void ChangeCurrent(bool isCurrent) => _tick.SceneObject.SetActive(isCurrent);

    /// <summary>The numbers of the emblems begin with the plain shields in all colours, and go on with each symbol in all colours.</summary>
    private static (string Color, string Mark) LookOf(string? emblemId)
    {
        // Reads the digits after the last underscore, or the whole text if there is none, and
        // counts from 0. Null, text that is no number, 0 and negative numbers fall back to the
        // first emblem.
        var number = int.TryParse(emblemId?[(emblemId.LastIndexOf('_') + 1)..], out var known) && known > 0 ? known - 1 : 0;
        // The colour changes fastest: an id ending in _8 gives 7, so 7 % 6 = 1 is "enemy" and 7 /
        // 6 = 1 is "sword". After 6 * 6 = 36 looks the row starts again, so 37 looks like 1.
        return (_colors[number % _colors.Length], _marks[number / _colors.Length % _marks.Length]);
    }

    protected override void Build()
    {
        // Read once, so the widget needs its final size before it is built: the symbols and the
        // level plate are fixed from this width, and only the shield and the frame stretch later.
        var size = RectTransform.SizeDelta.X;
        _shield = Shape.New<Image>("Emblem", "icon", this).Stretch();
        // The symbol lies on the jewel of the shield, which is a little above the middle.
        (_rim, _mark) = (Sign("star", "ink", this, Align.MiddleCenter, 0, size * 0.05f, size * 0.46f), Sign("star", "white", this, Align.MiddleCenter, 0, size * 0.05f, size * 0.36f));
        _frame = Shape.New<Image>("Frame", "frame.highlight", this).Stretch(-4, -4, -4, -4);
        _lock = Sign("lock", "text", this, Align.MiddleCenter, 0, 0, size / 2);
        _tick = Parts.Tick(this, Align.LowerRight, 0, 0, size * 0.34f);
        var plate = Panel("plate", this, Align.LowerRight, size * 0.06f, -size * 0.04f, size * 0.46f, size * 0.42f);
        _levelPlate = plate.SceneObject;
        _level = Text("", "number.center", plate, Align.MiddleCenter, 0, 0, size * 0.4f, size * 0.36f, Align.MiddleCenter);
        _button = SceneObject.Add<Button>();
        _button.Target = _shield;
        // The handler reads the fields when it is pressed, so this one registration serves
        // whatever emblem and callback the latest Show has stored.
        _button.Clicked.Add(() => _onPressed?.Invoke(_emblemId));
    }
}

/// <summary>Shows the health of a guild boss, and the damage that the player has done to it in this battle.</summary>
public sealed partial class GuildBossIngameHealthBar : Behaviour
{
    internal TextLabel DamageDealtText = null!;
    internal Localize RemainingHealthTextLocalized = null!;
    internal RectProgressBar BackgroundProgressBar = null!, ForegroundProgressBar = null!;
    private const float FlashSeconds = 0.5f, BrightestFlash = 0.8f;
    private Image _light = null!;
    /// <summary>
    /// The latest flash, kept so that a new one can replace it and the end of the bar's movement
    /// can finish it.
    /// </summary>
    private Tween? _flash;
    /// <summary>
    /// May stay null, in which case a tap on the damage shows nothing.
    /// </summary>
    private ITooltipManager? _tooltipManager;
    /// <summary>
    /// _damageDealt is the total of this battle that the bar shows or is moving to, after limiting;
    /// UpdateHealth compares against it.
    /// </summary>
    private int _fullHealth, _healthTheBattleStartedWith, _damageDealt;
    private bool _showFullHealth;

    public void Init(ITooltipManager? tooltipManager) => _tooltipManager = tooltipManager;

    public void Show(int fullHealth, int healthTheBattleStartedWith, int damageDealt, bool showFullHealth)
    {
        (_fullHealth, _healthTheBattleStartedWith, _damageDealt, _showFullHealth) = (fullHealth, Math.Min(fullHealth, healthTheBattleStartedWith), 0, showFullHealth);
        // Both fills start at the health from the beginning of the battle. Only the foreground
        // moves afterwards, so the gap is the damage of this battle.
        foreach (var bar in (RectProgressBar[])[BackgroundProgressBar, ForegroundProgressBar])
        {
            bar.Init(fullHealth, hideText: true);
            bar.ImmediatelySetValue(_healthTheBattleStartedWith);
        }
        // Needed even though UpdateHealth follows, because that returns early when the damage is 0
        // and would leave the texts unwritten.
        ShowValue(_healthTheBattleStartedWith);
        UpdateHealth(damageDealt);
    }

    /// <summary>Lets the bar flash and run down to the remaining health, together with the texts.</summary>
    public void UpdateHealth(int damageDealt)
    {
        // Expects the total damage and not the latest hit. Limited to the health at the start:
        // with 600 left and a damage of 700, the bar runs to 0 and the number ends at 600.
        damageDealt = Math.Min(damageDealt, _healthTheBattleStartedWith);
        // An unchanged total starts no new flash, and this includes further damage beyond the
        // limit.
        if (damageDealt == _damageDealt) return;
        _damageDealt = damageDealt;
        HandleOnProgressChangeStarted();
        ForegroundProgressBar.AnimateToValue(_healthTheBattleStartedWith - damageDealt, HandleOnProgressChangeStopped, (_, value) => ShowValue(value));
    }

    public void UpdateHealthText(bool showFullHealth, int currentHealth, int maxHealth)
    {
        // Without showFullHealth the shorter wording is used, and maxHealth is ignored.
        if (showFullHealth) KalnLocalization.GuildBoss.GuildBossBattleBriefingPopup_HealthBar(RemainingHealthTextLocalized, currentHealth, maxHealth);
        else KalnLocalization.GuildBoss.GuildBossBattleBriefingPopup_HealthBar(RemainingHealthTextLocalized, currentHealth);
    }

    public void HandleOnDamageDealtTapped(SceneObject anchor) =>
        _tooltipManager?.ShowTitleDescription(anchor, ArrowPosition.Down, (title, text) =>
        {
            KalnLocalization.Tooltips.GuildBoss_Tooltip_DamageDealt_Title(title);
            text.Show("UI/GuildBoss_Tooltip_DamageDealt_Text");
        });

    public static GuildBossIngameHealthBar Create(EngineObject parent, float width, float height = 60)
    {
        // The figure has no name here, so it takes FigureRoom from the width and not the larger
        // NamedFigureRoom.
        var place = Shape.New<RectTransform>("BossHealth", "", parent).Size(width, height);
        var it = place.SceneObject.Add<GuildBossIngameHealthBar>();
        (it.BackgroundProgressBar, it.ForegroundProgressBar, it.RemainingHealthTextLocalized) = DamageBarParts.Bars(place, width - DamageBarParts.FigureRoom, height, "bar.fill.lost", "bar.fill.enemy");
        (it.DamageDealtText, _) = DamageBarParts.Figure(place, "sword", "enemy+30", height, it.HandleOnDamageDealtTapped);
        // Hangs on the target of the foreground's container and stretches with it. It starts
        // transparent and lets taps through.
        it._light = Shape.New<Image>("Light", "bar.fill.pale", it.ForegroundProgressBar.Get<ResizeableProgressBarContainerUsingAnchors>()!.Target).Stretch();
        (it._light.RaycastTarget, it._light.Color) = (false, Color.White.WithAlpha(0));
        return it;
    }

    /// <summary>The flash starts with the bar's movement, and ends with it at the latest.</summary>
    public void HandleOnProgressChangeStarted()
    {
        // Two flashes at once would both write the opacity of the same light.
        _flash?.Destroy();
        var way = 0f;
        // The value goes from 0 to 1 within FlashSeconds, and the sine turns it into a rise and a
        // fall: the opacity is 0 at the start, 0.8 at the middle and practically 0 at the end.
        _flash = Tween.To(this, () => way, value =>
        {
            way = value;
            _light.Color = Color.White.WithAlpha(BrightestFlash * MathF.Sin(value * MathF.PI));
        }, 1, FlashSeconds);
    }

    public void HandleOnProgressChangeStopped() => _flash?.Finish();

    private void ShowValue(float health)
    {
        // Both texts come from this one rounded number, so they add up to the health at the start
        // at every step: with 600 at the start and 449.6 now, they read 450 and 150.
        var left = (int)MathF.Round(health, MidpointRounding.ToEven);
        UpdateHealthText(_showFullHealth, left, _fullHealth);
        DamageDealtText.Text = Numbers.Write(_healthTheBattleStartedWith - left);
    }
}

/// <summary>Shows how many attacks have weakened the defenders of a slot, and by how much.</summary>
public sealed partial class GuildWarsAttemptDebuffWidget : Behaviour
{
    internal TextLabel Counter = null!;
    private ITooltipManager _tooltipManager = null!;
    /// <summary>
    /// Kept for the tooltip, which is put together only when the badge is tapped.
    /// </summary>
    private int _currentAmount, _hpReductionPercentage;

    public void Init(ITooltipManager tooltipManager) => _tooltipManager = tooltipManager;

    public void Show(int currentAmount, int hpReductionPercentage)
    {
        (_currentAmount, _hpReductionPercentage) = (currentAmount, hpReductionPercentage);
        // With 0 attacks the badge stays visible without a number; only Hide removes it.
        Counter.Text = currentAmount == 0 ? "" : $"{currentAmount}";
        SceneObject.SetActive(true);
    }

    public void Hide() => SceneObject.SetActive(false);

    public void HandeOnTapped(SceneObject tooltipSource)
    {
        DynamicTooltipDefinition tooltip = new();
        Explain(tooltip, _currentAmount, _hpReductionPercentage);
        _tooltipManager.ShowDynamicTooltip(tooltipSource, ArrowPosition.Up, tooltip, replaceExistingTooltip: true);
    }

    /// <summary>Each attack takes the same percentage of the health that the last one has left.</summary>
    /// <returns>The percentage of the health that is gone.</returns>
    public static int GetReduction(int attacks, int percentPerAttack) => (int)Math.Round(100 - 100 * Math.Pow((100 - percentPerAttack) / 100.0, attacks));

    /// <summary>
    /// Writes the percentage as it is given, so the caller passes the value it wants to be read.
    /// The line with the number of attacks is left out at 0.
    /// </summary>
    public static void Explain(DynamicTooltipDefinition rows, int amount, int hpReductionPercentage)
    {
        rows.AddTitle("UI/GuildWars_AttemptsDebuff_Title").AddDescription(text => KalnLocalization.GuildWars.AttemptsDebuffDescription(text, hpReductionPercentage));
        if (amount > 0) rows.AddSeparator().AddInfo(text => KalnLocalization.GuildWars.AttemptsDebuffInfo(text, amount));
    }

    public static GuildWarsAttemptDebuffWidget Create(EngineObject parent, Align corner, float x, float y)
    {
        var badge = Panel("row", parent, corner, x, y, 128, 64);
        badge.RaycastTarget = true;
        Sign("less", "enemy+20", badge, Align.MiddleLeft, 12, 0, 46);
        var it = badge.SceneObject.Add<GuildWarsAttemptDebuffWidget>();
        it.Counter = Text("", "number", badge, Align.MiddleLeft, 66, 0, 54, 44);
        badge.Tell(() => it.HandeOnTapped(badge.SceneObject));
        return it;
    }
}

/// <summary>A defender in a guild war, with the change of its health in battle.</summary>
public sealed partial class GuildWarsWarZoneUnitWidget : PoolableWidget
{
    /// <summary>
    /// Disabled greys the card and hides the health bar, and for a machine of war it also means
    /// that it is dead.
    /// </summary>
    public abstract record AViewData(UnitModelWithHealth Unit, Action<SceneObject>? OnClick, bool Disabled, bool ShowProgressBarText);

    /// <param name="HealthChange">The change of the health, which is negative for a loss; null shows no change.</param>
    public sealed record ViewDataBeforeAttemptDebuff(UnitModelWithHealth Unit, Action<SceneObject>? OnClick, int? HealthChange, bool Disabled = false, bool ShowProgressBarText = false)
        : AViewData(Unit, OnClick, Disabled, ShowProgressBarText);

    public sealed record ViewDataAfterAttemptDebuff(UnitModelWithHealth Unit, Action<SceneObject>? OnClick, AttemptDebuffHealthChange HealthChange, bool Disabled = false, bool ShowProgressBarText = false)
        : AViewData(Unit, OnClick, Disabled, ShowProgressBarText);

    /// <summary>
    /// MaxHealthBeforeDebuff is the scale of the bar throughout. The fight accounts for the step
    /// from HealthWhenBattleStarted to HealthWhenBattleEnded, and the debuff for that from
    /// HealthWhenBattleEnded to HealthAfterDebuff.
    /// </summary>
    public sealed record AttemptDebuffHealthChange(int MaxHealthBeforeDebuff, int MaxHealthAfterDebuff, int HealthWhenBattleStarted, int HealthWhenBattleEnded, int HealthAfterDebuff);

    /// <summary>The height of the health bar below the card.</summary>
    public const float BelowCard = BarGap + BarHeight;

    private const float BarGap = 2, BarHeight = 34;

    /// <summary>
    /// Also the delay before the skull pops up, so changing it moves both together.
    /// </summary>
    internal float HealthBarAnimationDelay = 0.6f;
    internal RectTransform PortraitWidgetContainer = null!;
    internal SceneObject HealthBarContainer = null!, SkullImage = null!, Defeated = null!;
    internal ProgressBarWithDamageCounter AnimatedHealthBar = null!;
    internal Localize HealthChanged = null!;
    /// <summary>
    /// Taken from the pool by the first Show and kept for later ones until this widget goes back
    /// itself.
    /// </summary>
    private HeroWidget? _heroWidget;

    public AViewData? LastData { get; private set; }

    public void Show(AViewData data, bool isMachineOfWar, bool skipAnimationDelay)
    {
        var unit = data.Unit;
        // A machine of war is judged by Disabled and not by its health. Without a unit the
        // comparison with null is false, so an empty place does not count as dead.
        var isDead = isMachineOfWar ? data.Disabled : unit?.RemainingHealth < 1;
        ShowCard(data, isDead);
        var showBar = !data.Disabled && unit?.MaxHealth > 0;
        // Negative for a loss: from 300 at the start to 120 at the end gives -180. Null means that
        // nothing is known about a change.
        int? change = data switch
        {
            ViewDataBeforeAttemptDebuff before => before.HealthChange,
            ViewDataAfterAttemptDebuff { HealthChange: { } debuff } => debuff.HealthWhenBattleEnded - debuff.HealthWhenBattleStarted,
            _ => null,
        };
        // For a dead unit only a loss counts, as it tells that the unit fell in this battle; for a
        // living one healing counts too. Null and 0 show nothing.
        var showChange = change is { } delta && (isDead ? delta < 0 : delta != 0);
        Defeated.SetActive(isDead && showChange);
        // A dead unit with a known change that is no loss did not fall in this battle, so it has
        // no movement to show. If the change is null, the bar stays.
        if (isDead && change != null && !showChange) showBar = false;
        HealthChanged.SceneObject.SetActive(showChange);
        if (showChange) KalnLocalization.GuildWars.BattleEndScreen_HealthChanged(HealthChanged, change ?? 0);
        HealthBarContainer.SetActive(showBar);
        if (showBar) ShowBar(data, skipAnimationDelay);
        SkullImage.SetActive(isDead);
        // The skull appears when the bar begins to run down.
        if (isDead && showChange && data is ViewDataBeforeAttemptDebuff) SkullImage.Get<Image>()!.Pop(HealthBarAnimationDelay);
        // The click handler of the card looks here at the time of the click, so it calls the
        // OnClick of the data shown last.
        LastData = data;
    }

    public override void ReturnToPool()
    {
        (LastData, _heroWidget) = (null, null);
        // Gives back the hero card that ShowCard took. The field is cleared as well, so that the
        // next Show takes a card anew and does not go on using one that belongs to the pool.
        WidgetPool?.ReturnAllTrackedInstances(this);
        base.ReturnToPool();
    }

    protected override void Build()
    {
        var width = RectTransform.SizeDelta.X;
        PortraitWidgetContainer = Slot("Card", this, Align.UpperCenter, 0, 0, width, width * HeroWidgetView.Height / HeroWidgetView.Width);
        // Negative, because offsets from the upper edge run downwards: this is the lower edge of
        // the card.
        var below = -width * HeroWidgetView.Height / HeroWidgetView.Width;
        var bar = At(Shape.New<RectTransform>("Health", "", this), Align.UpperCenter, 0, below - BarGap, width, BarHeight);
        HealthBarContainer = bar.SceneObject;
        // Create takes NamedFigureRoom off the width for the number, so adding it first leaves the
        // fills exactly as wide as the card.
        AnimatedHealthBar = ProgressBarWithDamageCounter.Create<Health>(bar, width + DamageBarParts.NamedFigureRoom, BarHeight);
        At(AnimatedHealthBar, Align.MiddleLeft, 0, 0, width + 190, 34);
        // Hides the damage, which Create leaves visible. As this is a toggle, it has to be called
        // exactly once.
        AnimatedHealthBar.ToggleShowDamageDealt();
        AnimatedHealthBar.RemainingHealthTextLocalized.Label.FontSize = Theme.Size("caption");
        // Starts 20 below the card and so overlaps the lower part of the bar at its full height,
        // which is why the bar is flattened when it carries no text.
        HealthChanged = LabelExtensions.Term("Change", "caption.center", this, Align.UpperCenter, 0, below - 20, width, 34);
        HealthChanged.Label.Color = Theme.Color("enemy+30");
        SkullImage = Sign("wound", "enemy+30", this, Align.UpperCenter, 0, -34, 100).SceneObject;
        Defeated = Shape.New<Image>("Defeated", "frame.enemy", this).Stretch(0, 0, 0, 0).SceneObject;
        // Replaces the stretching above by a fixed frame that stands out by 2 on each side of the
        // card, and leaves the bar below it outside.
        At(Defeated.Transform, Align.UpperCenter, 0, 2, width + 4, -below + 4);
    }

    private void ShowCard(AViewData data, bool isDead)
    {
        if (_heroWidget == null)
        {
            // Tracked under this widget, which is what lets ReturnToPool find it again.
            _heroWidget = WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<HeroWidget>(HeroWidgetView.Width, HeroWidgetView.Height), PortraitWidgetContainer);
            At(_heroWidget, Align.MiddleCenter, 0, 0, HeroWidgetView.Width, HeroWidgetView.Height);
            // The card keeps its own size and is scaled to the container, so its inner layout is
            // the same at any width.
            _heroWidget.Transform.LocalScale = new(PortraitWidgetContainer.Rect.Width / HeroWidgetView.Width);
        }
        _heroWidget.SceneObject.SetActive(data.Unit != null);
        if (data.Unit == null) return;
        // Asks LastData at the time of the click, and passes on this widget's object, not that of
        // the inner card.
        _heroWidget.Load(data.Unit.UnitModel, (_, _) => LastData?.OnClick?.Invoke(SceneObject));
        _heroWidget.TellAtRest();
        // Disabled goes first, so a disabled unit looks unavailable whether it is dead or not.
        if (data.Disabled) _heroWidget.SetAvailability(false);
        else _heroWidget.SetAliveVisibility(!isDead);
    }

    private void ShowBar(AViewData data, bool skipAnimationDelay)
    {
        // A bar without text is thin, which leaves room for the change of the health.
        AnimatedHealthBar.RemainingHealthTextLocalized.SceneObject.SetActive(data.ShowProgressBarText);
        AnimatedHealthBar.RemainingHealthTextLocalized.Label.Color = Theme.Color(data.Unit.HasHealthBuff() ? "gold+30" : "text");
        // Without text the height shrinks to 34 * 0.45, about 15.
        HealthBarContainer.Transform.LocalScale = new(1, data.ShowProgressBarText ? 1 : 0.45f, 1);
        ((Health)AnimatedHealthBar.Visuals).Full = data.Unit.MaxHealth;
        if (data is ViewDataAfterAttemptDebuff { HealthChange: { } debuff })
        {
            // Both fills keep the old maximum as their scale, so the lost maximum shows. With 1000
            // before and 800 after, an end of battle at 500 and 400 after the debuff, the
            // foreground runs from 500 to 400 and the background from 1000 to 800.
            var max = debuff.MaxHealthBeforeDebuff;
            AnimatedHealthBar.Show(
                new ProgressBarWithDamageCounter.HealthBarData(max, debuff.HealthWhenBattleEnded, debuff.HealthAfterDebuff), new(max, max, debuff.MaxHealthAfterDebuff),
                new(max - debuff.HealthWhenBattleEnded, max - debuff.HealthAfterDebuff),
                true, true, true, skipAnimationDelay ? 0 : HealthBarAnimationDelay);
            return;
        }
        // Turns the change into a damage, with 0 if none is known; healing becomes negative.
        var damage = -((data as ViewDataBeforeAttemptDebuff)?.HealthChange ?? 0);
        // Adding the damage back gives the health at the start: 300 left after a change of -200
        // makes the bar run from 500 to 300, and 300 after a change of 50 from 250 to 300.
        AnimatedHealthBar.Show(data.Unit.MaxHealth, data.Unit.RemainingHealth + damage, damage, false, true, true, HealthBarAnimationDelay);
    }

    /// <summary>Writes the health against the full health, even if the defender was hurt before the battle.</summary>
    private sealed class Health : DefaultProgressBarWithDamageCounterVisuals
    {
        /// <summary>
        /// Has to be set before the bar's Show, as ShowBar does, because Show writes the text at
        /// once.
        /// </summary>
        public int Full { get; set; }

        /// <summary>
        /// Drops the given maximum, which may be the health at the start of the battle: a unit of
        /// 1000 that went from 500 to 300 reads 300 against 1000, not against 500.
        /// </summary>
        public override void UpdateHealthText(Localize label, bool showFullHealth, int currentHealth, int maxHealth) => base.UpdateHealthText(label, showFullHealth, currentHealth, Full);
    }
}
