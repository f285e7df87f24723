/*
 * Draws a hero's level plate, an experience bar in two layers and a text, either still or growing
 * after a battle. For growth, the owner first calls ShowCurrentXpAndPrepareForAnimation, which
 * stores the experience before and after, and then AnimateXpProgressIfNecessary. That lays the
 * levels out on one axis and runs a routine that calls Draw in each frame.
 * AnimateLevelUpIfNecessary compares the same stored values and plays the celebration, so it needs
 * that first call too. ShowWithoutAnimation ends a running growth and draws a still bar. The two
 * creators build the widgets and fill the fields that the other methods use.
 */
using System.Collections;
using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Shows a hero's level and experience, and lets the bar grow through all levels that a battle brought.</summary>
public sealed class AnimatedUnitXpProgressBar : Behaviour
{
    /// <summary>A level on an axis of experience that begins with the level before the battle, and on which all levels follow each other.</summary>
    private readonly record struct LevelConfig(bool HasNextLevel, Level XpLevel, int MinXp, int MaxXp)
    {
        /// <summary>
        /// The upper bound belongs to the next level: with a level from 0 to 100, 99 is inside and
        /// 100 is not. The highest level has no upper bound, so experience beyond its size still
        /// finds a level.
        /// </summary>
        public bool Holds(int xp) => xp >= MinXp && (!HasNextLevel || xp < MaxXp);
    }

    /// <summary>The seconds of the animation for an amount of gained experience.</summary>
    internal Curve AnimationTimePerXpGained = new((0, 0.6f), (100, 1.2f), (1000, 2.2f));
    /// <summary>
    /// Maps the share of time to the share of gained experience. The first and last quarter of the
    /// time bring 12% each, the middle half 76%.
    /// </summary>
    internal Curve XpCurveGrowAnimation = new((0, 0), (0.25f, 0.12f), (0.75f, 0.88f), (1, 1));
    internal TextLabel CurrentXpLevel = null!;
    internal Localize XpGained = null!;
    internal TimelinePlayer? LevelUpCelebrationTimeline, LevelUpLevelTimeline;
    /// <summary>
    /// The foreground shows what the hero owned before, the background what is being gained or
    /// would be gained.
    /// </summary>
    internal AResizeableProgressBarContainer XpBarForeground = null!, XpBarBackground = null!;
    /// <summary>
    /// Visible while the bar glows, whether or not it is growing.
    /// </summary>
    internal SceneObject[] XpBarExtra = [];

    /// <summary>These are visible while the bar fills.</summary>
    internal SceneObject? Particles, ParticleExtraXP, LevelUpFlyout;

    /// <summary>Tells what the new level is good for.</summary>
    internal TextLabel LevelUpHeadline = null!;

    /// <summary>A place for another note above a wide bar.</summary>
    internal RectTransform Note = null!;

    /// <summary>
    /// In ascending order and without gaps: each level begins where the one before it ends, and the
    /// first is that before the battle.
    /// </summary>
    private readonly List<LevelConfig> _levelConfigs = [];
    private UnitXp _currentXp, _newXp;
    private int _xpGainedFromBattle, _lastFrameXpGained;
    /// <summary>
    /// Level and amount as last drawn. Draw compares against them, so texts, sounds and the level's
    /// timeline are triggered by a change and not in every frame.
    /// </summary>
    private Level _lastFrameXpLevel;
    private LevelConfig _currentLevelConfig;
    private bool _glow, _isHeroDetailsScreen;
    private Routine _animation = null!, _celebration = null!;

    public void ShowCurrentXpAndPrepareForAnimation(UnitXp currentXp, UnitXp newXp, int xpGainedFromBattle, bool isGlowing)
    {
        (_currentXp, _newXp, _xpGainedFromBattle, _isHeroDetailsScreen) = (currentXp, newXp, xpGainedFromBattle, false);
        // A growth that is stopped here does not call back.
        Stop(_animation);
        ShowGlow(isGlowing);
        LevelUpCelebrationTimeline?.Stop();
        LevelUpFlyout?.SetActive(false);
        Prepare();
    }

    /// <summary>Calls back at once when there is nothing to animate.</summary>
    public void AnimateXpProgressIfNecessary(Action onFinished)
    {
        if (!_currentXp.HasNextLevel || _xpGainedFromBattle <= 0)
        {
            onFinished?.Invoke();
            return;
        }
        // Growing leaves the stored experience as it was, so this brings the bar back to its start
        // even if it has grown before.
        Prepare();
        _animation = Run(Grow(onFinished));
    }

    /// <inheritdoc cref="AnimateXpProgressIfNecessary"/>
    public void AnimateLevelUpIfNecessary(Action onFinished)
    {
        if (!ShouldAnimateLevelUp())
        {
            onFinished?.Invoke();
            return;
        }
        SoundPlayer.Instance?.OnHeroLevelUp();
        // Ends the wait of an earlier celebration, whose callback would otherwise follow as well.
        StopWaitForTimelineEndCoroutine();
        _celebration = Run(Celebrate(onFinished));
    }

    /// <summary>Stops the celebration without calling back.</summary>
    public void StopWaitForTimelineEndCoroutine() => Stop(_celebration);

    /// <summary>
    /// Only ShowCurrentXpAndPrepareForAnimation sets the new experience; ShowWithoutAnimation
    /// replaces just the current one.
    /// </summary>
    public bool ShouldAnimateLevelUp() => _newXp.CurrentLevel != _currentXp.CurrentLevel;

    /// <summary>Shows the hero's experience, and the level that extra experience would bring.</summary>
    /// <param name="isHeroDetailsScreen">Whether the bar is on the page of a hero, where the text at the highest level differs from that after a battle.</param>
    public void ShowWithoutAnimation(UnitXp currentXp, bool isHeroDetailsScreen, int? extraXp = null, bool isGlowing = false)
    {
        (_currentXp, _isHeroDetailsScreen) = (currentXp, isHeroDetailsScreen);
        Stop(_animation);
        ShowGlow(isGlowing);
        ShowParticles(false);
        LevelUpFlyout?.SetActive(false);
        CurrentXpLevel.Text = currentXp.CurrentLevel.ToString();
        XpBarForeground.Show(currentXp.HasNextLevel ? (float)currentXp.CurrentXp / currentXp.MaxXpForLevel : 1);
        // Without extra experience, or without sizes of further levels, there is nothing to
        // preview.
        if (extraXp is not { } extra || currentXp.MaxXpForNextLevels is not { Length: > 0 })
        {
            UpdateForUnit(currentXp);
            return;
        }
        var xp = currentXp.CurrentXp + extra;
        // With 80 of 100 and 10 extra, the background reaches 0.9 and the text shows 90 of 100.
        // With 50 extra, 130 is capped to a full bar, and the text tells the number of levels
        // gained instead.
        XpBarBackground.Show(MathF.Min(1, (float)xp / currentXp.MaxXpForLevel));
        if (xp < currentXp.MaxXpForLevel) KalnLocalization.Ui.HeroDetailsScreen_UnitXpProgressBar(XpGained, xp, currentXp.MaxXpForLevel);
        else KalnLocalization.Ui.HeroDetailsScreen_UnitXpProgressBarLevelUp(XpGained, currentXp.After(extra).CurrentLevel.GetValue() - currentXp.CurrentLevel.GetValue());
    }

    public void ShowGlow(bool isGlowing)
    {
        // ShowParticles reads this when a growth begins, so the glow has to be set before.
        _glow = isGlowing;
        XpBarExtra.SetActive(isGlowing);
    }

    public void UpdateForUnit(UnitXp currentXp)
    {
        // At the highest level the numbers stay as long as the experience is below the level's
        // size; after that the text for the last level replaces them.
        if (currentXp.HasNextLevel || currentXp.CurrentXp < currentXp.MaxXpForLevel)
            KalnLocalization.Ui.HeroDetailsScreen_UnitXpProgressBar(XpGained, currentXp.CurrentXp, currentXp.MaxXpForLevel);
        else XpGained.Show(LastLevelTerm);
        XpBarBackground.Hide();
    }

    /// <summary>
    /// Depends on which of the two Show methods ran last.
    /// </summary>
    private string LastLevelTerm => _isHeroDetailsScreen ? "UI/HeroDetailsScreen_UnitXpProgressBarMax" : TermOf(KalnLocalization.Ui.BattleEndScreen_MaxLevelReached);

    private void Prepare()
    {
        // Has to come first, because ShowXpGained below chooses its text by the current level
        // config.
        ArrangeLevels();
        (_lastFrameXpLevel, _lastFrameXpGained) = (_currentXp.CurrentLevel, 0);
        var share = _currentXp.HasNextLevel ? (float)_currentXp.CurrentXp / _currentXp.MaxXpForLevel : 1;
        XpBarForeground.Show(share);
        XpBarBackground.Show(share);
        CurrentXpLevel.Text = _lastFrameXpLevel.ToString();
        // The celebration may have hidden this text in favour of the headline.
        XpGained.SceneObject.SetActive(true);
        ShowXpGained();
        ShowParticles(false);
    }

    private void ArrangeLevels()
    {
        // Example: level 3 with 80 of 100 gains 350 and becomes level 6 with 30. Level 3 spans 0
        // to 100. Levels 4 and 5 share 350 + 80 - 100 - 30 = 300, so they span 100 to 250 and 250
        // to 400. Level 6 begins at 400, and the growth ends at 80 + 350 = 430, which is 30 into
        // it.
        _levelConfigs.Clear();
        _currentLevelConfig = new(_currentXp.HasNextLevel, _currentXp.CurrentLevel, 0, _currentXp.MaxXpForLevel);
        _levelConfigs.Add(_currentLevelConfig);
        var (from, to, offset) = (_currentXp.CurrentLevel.GetValue(), _newXp.CurrentLevel.GetValue(), _currentXp.MaxXpForLevel);
        // The sizes of the levels between the first and the last are unknown, so they share the rest of the gained experience equally.
        var (between, left) = (to - from - 1, _xpGainedFromBattle + _currentXp.CurrentXp - _currentXp.MaxXpForLevel - _newXp.CurrentXp);
        for (var i = 1; i <= between; i++)
        {
            // Rounding up while dividing by the levels still to come uses up the rest exactly: 301
            // for two levels becomes 151 and 150. A level of size 0 holds no point and is passed
            // over.
            var size = Math.Min(left, (int)MathF.Ceiling((float)left / (between - i + 1)));
            _levelConfigs.Add(new(true, _currentXp.CurrentLevel + i, offset, offset + size));
            (left, offset) = (left - size, offset + size);
        }
        // Without a new level, the first config stays the only one.
        if (to > from) _levelConfigs.Add(new(_newXp.HasNextLevel, _newXp.CurrentLevel, offset, offset + _newXp.MaxXpForLevel));
    }

    private IEnumerator Grow(Action onFinished)
    {
        // The curve gives 1.2 seconds for 100 gained experience, for example.
        var seconds = AnimationTimePerXpGained.At(_xpGainedFromBattle);
        ShowParticles(true);
        for (float time = 0; time < seconds; time += Clock.Delta)
        {
            Draw(XpCurveGrowAnimation.At(time / seconds));
            yield return null;
        }
        // The last frame of the loop lies before the end, so the exact final state has to be drawn
        // separately.
        Draw(1);
        ShowParticles(false);
        SoundPlayer.Instance?.OnMeterFinishedFilling();
        onFinished?.Invoke();
    }

    private void Draw(float fraction)
    {
        var gained = (int)MathF.Round(fraction * _xpGainedFromBattle, MidpointRounding.ToEven);
        var point = gained + _currentXp.CurrentXp;
        // If no level holds the point, the last one found stays. A frame that passes several
        // levels goes straight to the one reached, with one sound and one timeline for all of
        // them.
        if (!_currentLevelConfig.Holds(point) && _levelConfigs.FindIndex(level => level.Holds(point)) is >= 0 and var at) _currentLevelConfig = _levelConfigs[at];
        if (_currentLevelConfig.XpLevel != _lastFrameXpLevel)
        {
            // What the hero owned before belongs to the old level, so in a new one just the
            // background fills.
            if (_currentLevelConfig.HasNextLevel) XpBarForeground.Hide();
            _lastFrameXpLevel = _currentLevelConfig.XpLevel;
            CurrentXpLevel.Text = _lastFrameXpLevel.ToString();
            LevelUpLevelTimeline?.Stop();
            LevelUpLevelTimeline?.Play();
            SoundPlayer.Instance?.OnMeterFilledUp();
        }
        if (gained != _lastFrameXpGained)
        {
            _lastFrameXpGained = gained;
            ShowXpGained();
        }
        var (min, max) = (_currentLevelConfig.MinXp, _currentLevelConfig.MaxXp);
        // Uses the unrounded gain, so the bar moves smoothly while the text counts whole points.
        // In the example of ArrangeLevels, half of 350 plus 80 is 255, which is 5 of the 150 in
        // level 5. The highest level and one without size show a full bar, which also avoids a
        // division by zero.
        XpBarBackground.Show(_currentLevelConfig.HasNextLevel && max > min ? (fraction * _xpGainedFromBattle + _currentXp.CurrentXp - min) / (max - min) : 1);
    }

    private void ShowXpGained()
    {
        if (_currentLevelConfig.HasNextLevel) KalnLocalization.Ui.BattleEndScreen_UnitXpGained(XpGained, _lastFrameXpGained);
        else XpGained.Show(LastLevelTerm);
    }

    private void ShowParticles(bool show)
    {
        // The extra particles replace the usual ones while glowing; a bar that has none keeps the
        // usual ones.
        Particles?.SetActive(show && !(_glow && ParticleExtraXP != null));
        ParticleExtraXP?.SetActive(show && _glow);
    }

    private IEnumerator Celebrate(Action onFinished)
    {
        if (LevelUpCelebrationTimeline is { } timeline)
        {
            // Stopping first makes a timeline that is still running start anew.
            timeline.Stop();
            timeline.Play();
            while (timeline.Playing) yield return null;
        }
        onFinished?.Invoke();
    }

    /// <summary>Creates a bar that takes the available width, with the level before it and the experience above it.</summary>
    public static AnimatedUnitXpProgressBar CreateWide(EngineObject parent)
    {
        var row = Row(parent, 18).Grow();
        // This bar gets no particles, flyout or timelines, so a level-up calls back without
        // waiting for a celebration.
        var it = row.SceneObject.Add<AnimatedUnitXpProgressBar>();
        var level = Panel("plate", row, Align.MiddleCenter, 0, 0, 126, 110).Flow();
        it.CurrentXpLevel = Text("", "title.center", level, Align.MiddleCenter, 0, 0, 110, 74, Align.MiddleCenter);
        var words = Stack(row, 10).Grow();
        var above = Row(words);
        Text("UI/UnitXp_Tooltip_Title", "body", above).Grow();
        var note = Row(above, 12);
        note.Padding = new(0, 14, 0, 0);
        it.Note = note.RectTransform;
        it.XpGained = Text("", "number", above).SceneObject.Add<Localize>();
        var bar = Shape.New<Image>("Bar", "bar", words).Size(0, 32);
        it.XpBarBackground = ResizeableProgressBarContainerUsingAnchors.Create(bar, "bar.fill.green");
        it.XpBarForeground = ResizeableProgressBarContainerUsingAnchors.Create(Shape.New<RectTransform>("Owned", "", bar).Stretch(), "bar.fill");
        return it;
    }

    /// <summary>Creates a bar with the gained experience below, and the level at the corner of the portrait above.</summary>
    /// <param name="above">The height of the portrait above the bar.</param>
    public static AnimatedUnitXpProgressBar Create(EngineObject parent, Align corner, float x, float y, float width, float height, float above = 0)
    {
        var place = At(Shape.New<RectTransform>("XpBar", "", parent), corner, x, y, width, height);
        var it = place.SceneObject.Add<AnimatedUnitXpProgressBar>();
        var bar = Panel("bar", place, Align.UpperCenter, 0, -6, width, 18);
        bar.RaycastTarget = true;
        it.XpBarBackground = ResizeableProgressBarContainerUsingAnchors.Create(bar, "bar.fill.gold");
        var owned = Shape.New<RectTransform>("Owned", "", bar).Stretch();
        it.XpBarForeground = ResizeableProgressBarContainerUsingAnchors.Create(owned, "bar.fill");
        var spark = Shape.New<Image>("Filling", "frame.highlight", bar).Stretch(-2, -2, -2, -2);
        // The bar below takes the touches, and the spark that covers it must not catch them.
        spark.RaycastTarget = false;
        it.Particles = spark.SceneObject;
        var extra = Sign("up", "green", place, Align.LowerRight, 0, 0, 30);
        it.XpBarExtra = [extra.SceneObject];
        var level = Panel("plate", place, Align.UpperRight, 8, above + 8, 72, 62);
        it.CurrentXpLevel = Text("", "number.center", level, Align.MiddleCenter, 0, 0, 66, 44, Align.MiddleCenter);
        it.XpGained = LabelExtensions.Term("XpGained", "number.center", place, Align.LowerCenter, 0, 0, width + 10, 38);
        (it.XpGained.Label.MinSize, it.XpGained.Label.MaxSize) = (20, 36);
        it.XpGained.Label.Color = Engine.Views.Theme.Color("muted+20");
        // Lies at the same place as the gained experience, so the two must not be visible
        // together. The owner sets its words before the celebration.
        var headline = it.LevelUpHeadline = Text("", "number.center", place, Align.LowerCenter, 0, 0, width + 10, 40, Align.MiddleCenter).In("gold");
        (headline.MinSize, headline.MaxSize) = (18, 36);
        it.LevelUpFlyout = headline.SceneObject;
        it.LevelUpLevelTimeline = Reveal.Timeline(place.SceneObject, 0.3f, time => level.Transform.LocalScale = Reveal.Pop(time / 0.3f, 1.5f));
        it.LevelUpCelebrationTimeline = Reveal.Timeline(place.SceneObject, 0.5f, time =>
        {
            // Some levels unlock nothing that could be announced.
            var hasWords = headline.Text != "";
            it.LevelUpFlyout.SetActive(hasWords);
            // Stays hidden after the timeline, until Prepare shows it again.
            it.XpGained.SceneObject.SetActive(!hasWords);
            it.LevelUpFlyout.Transform.LocalScale = Reveal.Pop(time / 0.25f, 1.8f);
        });
        return it;
    }
}
