/*
 * Draws two kinds of bar in which one fill lies over another: remaining health with the damage
 * beside it, and a score against an earlier best. Create builds the parts and adds the visuals of
 * the mode, which word the text and answer taps; Init hands those the tooltip manager, and Show
 * sets the values. In the health bar a moving fill raises a flag, and the late frame update turns
 * the positions of the fills into texts. The score bar writes its text straight from the callback
 * of its animation. DamageBarParts lays out the pieces that both share.
 */
using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Base class for the texts on damage and score bars in one game mode, and for the explanation of their numbers.</summary>
public abstract class AProgressBarWithDamageCounterVisuals : Behaviour
{
    /// <summary>
    /// Null until Init is called. The overrides that open a tooltip use it directly, so a mode with
    /// a tooltip needs its manager before the first tap.
    /// </summary>
    protected ITooltipManager _tooltipManager = null!;

    public void Init(ITooltipManager? tooltipManager) => _tooltipManager = tooltipManager!;
    public abstract void HandleOnDamageDealtTapped(SceneObject tooltipAnchor);
    /// <summary>
    /// The score bar calls this too, with its score as currentHealth and false for showFullHealth,
    /// so an override has to suit both kinds of bar.
    /// </summary>
    public abstract void UpdateHealthText(Localize label, bool showFullHealth, int currentHealth, int maxHealth);
}

public class DefaultProgressBarWithDamageCounterVisuals : AProgressBarWithDamageCounterVisuals
{
    public override void HandleOnDamageDealtTapped(SceneObject tooltipAnchor) { }
    /// <summary>
    /// Writes both numbers whatever showFullHealth says, because the caller has already chosen
    /// which maximum to pass.
    /// </summary>
    public override void UpdateHealthText(Localize label, bool showFullHealth, int currentHealth, int maxHealth) =>
        KalnLocalization.TreasureBeach.TreasureBeach_ProgressBar_Text(label, currentHealth, maxHealth);
}

public sealed class LinearHeroEventProgressBarWithDamageCounterVisuals : DefaultProgressBarWithDamageCounterVisuals
{
    public override void HandleOnDamageDealtTapped(SceneObject tooltipAnchor) =>
        _tooltipManager.ShowDescription(tooltipAnchor, ArrowPosition.Down, KalnLocalization.Tooltips.LinearHeroEvent_BES_Progressbar);
}

public sealed class TreasureBeachProgressBarWithDamageCounterVisuals : DefaultProgressBarWithDamageCounterVisuals
{
    public override void HandleOnDamageDealtTapped(SceneObject tooltipAnchor) =>
        _tooltipManager.ShowTitle(tooltipAnchor, ArrowPosition.Down, KalnLocalization.Tooltips.TreasureBeach_ProgressBar_Tooltip_Text, false);
}

/// <summary>Shows the remaining health against that at the beginning of the battle. The bar runs down while the damage beside it counts up.</summary>
public sealed class ProgressBarWithDamageCounter : Behaviour
{
    /// <param name="CurrentValue">The value when the bar appears.</param>
    /// <param name="NextValue">The value that the bar moves to.</param>
    public readonly record struct HealthBarData(int MaxValue, int CurrentValue, int NextValue);

    /// <inheritdoc cref="HealthBarData"/>
    public readonly record struct DamageData(int CurrentValue, int NextValue);

    internal AProgressBarWithDamageCounterVisuals Visuals = null!;
    internal TextLabel DamageDealtText = null!;
    internal SceneObject DamageDealtContainer = null!;
    internal Localize RemainingHealthTextLocalized = null!;
    internal RectProgressBar BackgroundProgressBar = null!, ForegroundProgressBar = null!;
    /// <summary>
    /// _isAnimating means that a fill has moved since the texts were last written. Both fills may
    /// raise it in the same frame, yet OnLateFrame writes the texts once and lowers it.
    /// </summary>
    private bool _isAnimating, _showFullHealth;
    /// <summary>
    /// Kept from the last Show, because OnLateFrame measures how far the fill has come between its
    /// two values.
    /// </summary>
    private HealthBarData _foregroundHealthBarData;
    private DamageData _damageData;

    public void Init(ITooltipManager? tooltipManager) => Visuals.Init(tooltipManager);

    /// <summary>
    /// Starts at full health and jumps to the result: with 100 and 30 the fill goes to 70, and the
    /// next late frame writes a damage of 30.
    /// </summary>
    public void Show(int fullHealth, int damageDealt) => Show(fullHealth, fullHealth, damageDealt, showFullHealth: false, animate: false);

    public void Show(
        int fullHealth, int healthTheBattleStartedWith, int damageDealt, bool showFullHealth, bool animate, bool animateToTheLeft = true, float? animationDelay = null)
    {
        // Both upper limits keep the fill from running below 0: a full health of 100, a start of
        // 120 and a damage of 150 become a start of 100 and a damage of 100.
        var start = Math.Min(fullHealth, healthTheBattleStartedWith);
        // A negative damage passes through and stands for healing: a start of 40 with a damage of
        // -20 moves the fill up from 40 to 60.
        var damage = Math.Min(start, damageDealt);
        // The background gets two equal values and so stays at the start; the stretch that the
        // foreground uncovers is the health lost.
        Show(new HealthBarData(fullHealth, start, start - damage), new HealthBarData(fullHealth, start, start), new DamageData(0, damage), showFullHealth, animate, animateToTheLeft, animationDelay);
    }

    public void Show(
        HealthBarData foregroundHealthBarData, HealthBarData backgroundHealthBarData, DamageData damageData, bool showFullHealth, bool animate, bool animateToTheLeft,
        float? animationDelay)
    {
        (_foregroundHealthBarData, _damageData, _showFullHealth, _isAnimating) = (foregroundHealthBarData, damageData, showFullHealth, false);
        // Without showFullHealth the text counts against the background's value, which the
        // overload above sets to the health at the start of the battle.
        UpdateHealthText(showFullHealth, foregroundHealthBarData.CurrentValue, showFullHealth ? foregroundHealthBarData.MaxValue : backgroundHealthBarData.CurrentValue);
        UpdateDamageDealtText(damageData.CurrentValue);
        // The flag has to be lowered before these two calls, as it is above: a jump raises it at
        // once, and lowering it afterwards would leave the start values in the texts.
        Move(ForegroundProgressBar, foregroundHealthBarData, animate, animateToTheLeft, animationDelay);
        Move(BackgroundProgressBar, backgroundHealthBarData, animate, animateToTheLeft, animationDelay);
    }

    public void UpdateHealthText(bool showFullHealth, int currentHealth, int maxHealth) =>
        Visuals.UpdateHealthText(RemainingHealthTextLocalized, showFullHealth, currentHealth, maxHealth);

    public void UpdateDamageDealtText(int amount) => DamageDealtText.Text = Numbers.Write(amount);
    public void HandleOnDamageDealtTapped(SceneObject tooltipAnchor) => Visuals.HandleOnDamageDealtTapped(tooltipAnchor);
    /// <summary>
    /// Flips the current state, so a second call undoes the first.
    /// </summary>
    public void ToggleShowDamageDealt() => DamageDealtContainer.SetActive(!DamageDealtContainer.ActiveSelf);

    /// <summary>Creates both bars on top of each other, with the damage beside them.</summary>
    /// <param name="name">The term of the damage, which is either that of one battle or of all so far.</param>
    public static ProgressBarWithDamageCounter Create<T>(EngineObject parent, float width, float height = 56, string name = "UI/DamageBar_Dealt") where T : AProgressBarWithDamageCounterVisuals
    {
        var place = Shape.New<RectTransform>("DamageBar", "", parent).Size(width, height);
        var it = place.SceneObject.Add<ProgressBarWithDamageCounter>();
        // The visuals sit on the same object as the bar, and T decides the wording and the tooltip
        // for the whole life of the bar.
        it.Visuals = place.SceneObject.Add<T>();
        (it.BackgroundProgressBar, it.ForegroundProgressBar, it.RemainingHealthTextLocalized) = DamageBarParts.Bars(place, width - DamageBarParts.NamedFigureRoom, height, "bar.fill.lost", "bar.fill.enemy");
        (it.DamageDealtText, it.DamageDealtContainer) = DamageBarParts.Figure(place, "sword", "enemy+30", height, it.HandleOnDamageDealtTapped, name);
        // The grey part of the bar is the damage, so it explains the same as the number.
        var bar = it.BackgroundProgressBar;
        bar.Get<Image>()!.RaycastTarget = true;
        bar.TellAtRest(() => it.HandleOnDamageDealtTapped(bar.SceneObject));
        return it;
    }

    protected override void OnLateFrame()
    {
        if (!_isAnimating) return;
        _isAnimating = false;
        // The texts follow the position of the fill and not the elapsed time, so they agree with
        // the bar under any easing or delay.
        var (now, from, to) = (ForegroundProgressBar.CurrentProgress, _foregroundHealthBarData.CurrentValue, _foregroundHealthBarData.NextValue);
        UpdateHealthText(_showFullHealth, Round(now), _showFullHealth ? _foregroundHealthBarData.MaxValue : Round(BackgroundProgressBar.CurrentProgress));
        // If only the background bar moves, the damage is shown in full at once.
        var share = to == from ? 1 : (now - from) / (to - from);
        // The damage covers the same share of its way as the fill: from 80 to 50 with the fill at
        // 65, the share is 0.5, and a damage that goes from 0 to 30 reads 15.
        UpdateDamageDealtText(Round(share * (_damageData.NextValue - _damageData.CurrentValue) + _damageData.CurrentValue));
    }

    /// <summary>
    /// Halves go to the even neighbour: 2.5 becomes 2 and 3.5 becomes 4.
    /// </summary>
    private static int Round(float value) => (int)MathF.Round(value, MidpointRounding.ToEven);

    private void Move(RectProgressBar bar, HealthBarData data, bool animate, bool animateToTheLeft, float? delay)
    {
        bar.Init(data.MaxValue, hideText: true);
        bar.ImmediatelySetValue(animateToTheLeft ? data.CurrentValue : 0);
        // Show has already written the texts for the start values, so a fill that stays put needs
        // no late update.
        if (data.CurrentValue == data.NextValue) return;
        // The callback only raises the flag, because the texts depend on both fills and are
        // written after both had their turn.
        if (animate) bar.AnimateToValue(data.NextValue, null, (_, _) => _isAnimating = true, delay ?? 0);
        else
        {
            bar.ImmediatelySetValue(data.NextValue);
            // A jump has no callback here, so the flag is raised by hand; otherwise the texts
            // would keep the start values.
            _isAnimating = true;
        }
    }
}

/// <summary>Shows a score against the best one so far.</summary>
public sealed class ProgressBarScore : Behaviour
{
    internal AProgressBarWithDamageCounterVisuals Visuals = null!;
    internal Localize ScoreLocalized = null!;
    internal SceneObject? ProgressCompleted;
    internal RectProgressBar BackgroundProgressBar = null!, ForegroundProgressBar = null!;
    /// <summary>
    /// _maxScore has to be set before any text is written, and _currentScore waits here for the
    /// Animate overload without a score.
    /// </summary>
    private int _maxScore, _highestScore, _currentScore;

    public void Init(ITooltipManager? tooltipManager) => Visuals.Init(tooltipManager);

    /// <param name="animated">Whether the score waits for <see cref="Animate(Action)"/>.</param>
    public void Show(int maxScore, int highestScore, int currentScore, bool animated)
    {
        (_maxScore, _highestScore, _currentScore) = (maxScore, highestScore, currentScore);
        foreach (var bar in (RectProgressBar[])[BackgroundProgressBar, ForegroundProgressBar]) bar.Init(maxScore, hideText: true);
        ProgressCompleted?.SetActive(false);
        UpdateScoreText(0);
        // The background marks the best score and stays there while the foreground grows from 0.
        BackgroundProgressBar.ImmediatelySetValue(_highestScore);
        ForegroundProgressBar.ImmediatelySetValue(0);
        if (animated) return;
        ForegroundProgressBar.ImmediatelySetValue(currentScore);
        // Besides the text, this switches on the check mark if the score has reached the maximum.
        HandleValueChanged(currentScore);
    }

    public void UpdateScoreText(int score) => Visuals.UpdateHealthText(ScoreLocalized, false, score, _maxScore);
    public void Animate(Action? onFinished = null) => Animate(_currentScore, onFinished, 0);
    /// <summary>
    /// Leaves _currentScore as it is, so a later call without a score still runs to the one given
    /// to Show.
    /// </summary>
    public void Animate(int newScore, Action? onFinished, float startSequenceDelayInSeconds) =>
        ForegroundProgressBar.AnimateToValue(newScore, onFinished, (_, value) => HandleValueChanged(value), startSequenceDelayInSeconds);
    public void HandleOnScoreTapped(SceneObject tooltipAnchor) => Visuals.HandleOnDamageDealtTapped(tooltipAnchor);

    public static ProgressBarScore Create<T>(EngineObject parent, float width, float height = 56) where T : AProgressBarWithDamageCounterVisuals
    {
        var place = Shape.New<RectTransform>("ScoreBar", "", parent).Size(width, height);
        var it = place.SceneObject.Add<ProgressBarScore>();
        it.Visuals = place.SceneObject.Add<T>();
        (it.BackgroundProgressBar, it.ForegroundProgressBar, it.ScoreLocalized) = DamageBarParts.Bars(place, width, height, "bar.fill.lost", "bar.fill.gold");
        it.ProgressCompleted = Sign("check", "white", place, Align.MiddleRight, -10, 0, 44).SceneObject;
        var bar = it.BackgroundProgressBar;
        bar.Get<Image>()!.RaycastTarget = true;
        bar.SceneObject.Add<Button>().Clicked.Add(() => it.HandleOnScoreTapped(bar.SceneObject));
        bar.TellAtRest(() => it.HandleOnScoreTapped(bar.SceneObject));
        return it;
    }

    private void HandleValueChanged(float value)
    {
        // The cast cuts off the fraction, so 99.9 of 100 reads 99 and the full score appears only
        // once it is reached.
        UpdateScoreText((int)value);
        // The mark is only switched on here, and stays until the next Show hides it.
        if (value >= _maxScore) ProgressCompleted?.SetActive(true);
    }
}

internal static class DamageBarParts
{
    /// <summary>
    /// These add up to a FigureRoom of 176 + 14 = 190 and a NamedFigureRoom of 190 + 172 = 362, so
    /// a health bar created 900 wide keeps 538 for its fills.
    /// </summary>
    private const float FigureWidth = 176, NameWidth = 172, Gap = 14;

    /// <summary>The width that the number takes from the bar.</summary>
    public const float FigureRoom = FigureWidth + Gap, NamedFigureRoom = FigureRoom + NameWidth;

    public static (RectProgressBar Background, RectProgressBar Foreground, Localize Text) Bars(EngineObject place, float width, float height, string background, string foreground)
    {
        var below = RectProgressBar.Create(place, Align.MiddleLeft, 0, 0, width, height, background);
        // The foreground is a child of the background and fills it, so placing or scaling the
        // background carries both, and the text as well.
        var inside = Shape.New<RectTransform>("Foreground", "", below).Stretch();
        var above = inside.SceneObject.Add<RectProgressBar>();
        above.ResizeableProgressBar = ResizeableProgressBarContainerUsingAnchors.Create(inside, foreground);
        var text = LabelExtensions.Term("Text", "number.center", below, Align.MiddleCenter, 0, 0, width - 20, height);
        (text.Label.OutlineColor, text.Label.OutlineWidth, text.Label.RaycastTarget) = (Theme.Color("ink"), 3, false);
        return (below, above, text);
    }

    /// <summary>Creates a plate with a number at the right end of the bar.</summary>
    /// <param name="name">The term of the number; empty where there is no room for it.</param>
    public static (TextLabel Text, SceneObject Container) Figure(EngineObject place, string sign, string color, float height, Action<SceneObject> onTap, string name = "")
    {
        // With a name the plate is 176 + 172 = 348 wide and the number starts at 58 + 172 = 230;
        // without one they are 176 and 58. Either way 6 remain to the right of the number.
        var room = name == "" ? 0 : NameWidth;
        var figure = Panel("row", place, Align.MiddleRight, 0, 0, FigureWidth + room, height + 4);
        figure.RaycastTarget = true;
        Sign(sign, color, figure, Align.MiddleLeft, 12, 0, 38);
        // The plate passes itself on as the anchor, so the tooltip is attached to what was tapped.
        figure.SceneObject.Add<Button>().Clicked.Add(() => onTap(figure.SceneObject));
        figure.TellAtRest(() => onTap(figure.SceneObject));
        if (name != "")
        {
            var label = Text(name, "caption", figure, Align.MiddleLeft, 58, 0, room - 8, height).In("muted+30");
            (label.MinSize, label.MaxSize, label.Wrap) = (12, label.FontSize, false);
        }
        return (Text("", "number", figure, Align.MiddleLeft, 58 + room, 0, 112, height), figure.SceneObject);
    }
}
