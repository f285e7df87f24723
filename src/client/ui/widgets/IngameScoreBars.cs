using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Base class for the bar with the score of a battle, which counts up and has a mark at the best score so far.</summary>
public abstract class IngameScoreBar : Behaviour
{
    protected const float MarkerWidth = 140;

    internal float ProgressBarAnimationDuration = 0.5f;
    internal SegmentedProgressBar ProgressBar = null!;
    internal SceneObject NextRewardTooltip_Container = null!, NewHighScoreEffect = null!;
    internal TextLabel CurrentScoreText = null!;
    protected int _currentScore, _lastHighScore;
    private int? _nextScore;
    private Action? _animationCancellation;

    /// <summary>The term of the word before the score; null without one.</summary>
    protected virtual string? Caption => null;
    protected bool IsAnimating => _animationCancellation != null;

    /// <summary>Counts up to a new score. While the bar is still counting, only the latest score is kept and follows afterwards.</summary>
    public void UpdateCurrentScore(int currentScore, bool animate)
    {
        _currentScore = currentScore;
        if (IsAnimating)
        {
            _nextScore = currentScore;
            return;
        }
        if (!ProgressBar.SceneObject.ActiveInHierarchy)
        {
            ShowWithoutCounting(currentScore);
            return;
        }
        // Without a duration the count ends before the method returns, so the animation is marked as running first.
        _animationCancellation = () => { };
        var cancel = ProgressBar.CountForward(currentScore, animate ? ProgressBarAnimationDuration : 0, OnCounted, value =>
        {
            ShowCounted(value);
            if (_lastHighScore > 0 && value > _lastHighScore) ToggleHighscoreEffect(true);
        });
        if (IsAnimating) _animationCancellation = cancel;
    }

    private void OnCounted()
    {
        var next = _nextScore;
        (_animationCancellation, _nextScore) = (null, null);
        if (next is { } score) UpdateCurrentScore(score, animate: true);
    }

    public virtual void StopAnimation()
    {
        var cancel = _animationCancellation;
        (_animationCancellation, _nextScore) = (null, null);
        cancel?.Invoke();
        ShowCounted(_currentScore);
    }

    public void HideInternal()
    {
        StopAnimation();
        ToggleHighscoreEffect(false);
    }

    public void ToggleHighscoreEffect(bool enable) => NewHighScoreEffect.SetActive(enable);

    protected abstract void ShowCounted(int value);
    protected abstract void ShowWithoutCounting(int score);
    protected override void OnDisabled() => HideInternal();

    /// <param name="dividers">The lines in the bar, of which the first is at the best score.</param>
    protected void PlaceMarker(List<SceneObject> dividers)
    {
        NextRewardTooltip_Container.SetActive(dividers.Count > 0);
        if (dividers.Count == 0) return;
        var marker = (RectTransform)NextRewardTooltip_Container.Transform;
        var at = ((RectTransform)dividers[0].Transform).AnchorMin.X;
        (marker.AnchorMin, marker.AnchorMax) = (new(at, 0), new(at, 0));
        // The mark lies inside the bar, on the side of the line that has room for it.
        marker.Pivot = new(at < 0.3f ? 0 : 1, 0);
        marker.AnchoredPosition = marker.AnchoredPosition with { X = 0 };
    }

    /// <summary>The outline keeps the text readable on the filled part of the bar.</summary>
    protected static void Outline(TextLabel label) => (label.OutlineColor, label.OutlineWidth) = (Theme.Color("ink"), 4);

    protected void Reset() => (_animationCancellation, _nextScore, _currentScore) = (null, null, 0);

    internal virtual void Build()
    {
        const float Width = 820, Height = 46;
        var indent = Caption == null ? 0 : 130;
        if (Caption != null) LabelExtensions.Term("Caption", "body", this, Align.MiddleLeft, 18, 0, indent - 10, 50, Align.MiddleLeft).Show(Caption);
        ProgressBar = SegmentedProgressBar.Create(this, Align.MiddleLeft, 120 + indent, 0, Width - indent / 2, Height, "bar.fill.gold");
        NewHighScoreEffect = Shape.New<Image>("NewHighScore", "frame.highlight", ProgressBar).Stretch(-6, -6, -6, -6).SceneObject;
        NewHighScoreEffect.SetActive(false);
        CurrentScoreText = Text("0", "number", this, Align.MiddleLeft, 14 + indent, 0, 100, 50);
        CurrentScoreText.Color = Theme.Color("gold");
        var marker = At(Shape.New<RectTransform>("HighScore", "", ProgressBar), Align.LowerLeft, 0, 5, MarkerWidth, 36);
        NextRewardTooltip_Container = marker.SceneObject;
        BuildHighscore(marker);
    }

    protected abstract void BuildHighscore(RectTransform marker);
}

public sealed class LegendaryEventIngameProgressBar : IngameScoreBar
{
    internal TextLabel HighscoreText = null!;
    private int _maxPoints;

    protected override string Caption => "UI/LegendaryEvent_ScoreBar";

    public void Show(int lastHighScore, int maxPoints)
    {
        Reset();
        (_lastHighScore, _maxPoints) = (lastHighScore, maxPoints);
        var dividers = ProgressBar.Init([lastHighScore, maxPoints - lastHighScore], hideLastDivider: true);
        ProgressBar.SetProgress(0, maxPoints);
        (HighscoreText.Text, CurrentScoreText.Text) = ($"{lastHighScore}", "0");
        PlaceMarker(dividers);
        ToggleHighscoreEffect(false);
    }

    /// <summary>After an interruption a new best score is not celebrated any more.</summary>
    public override void StopAnimation()
    {
        base.StopAnimation();
        _lastHighScore = 0;
    }

    protected override void ShowCounted(int value) => CurrentScoreText.Text = Numbers.Write(value);

    protected override void ShowWithoutCounting(int score)
    {
        ShowCounted(score);
        ProgressBar.SetProgress(score, _maxPoints);
    }

    protected override void BuildHighscore(RectTransform marker) => Outline(HighscoreText = Text("", "caption.center", marker, Align.MiddleCenter, 0, 0, MarkerWidth, 36, Align.MiddleCenter));
}

/// <summary>The score of a survival battle. The bar first ends at the best score so far, and its maximum grows with the score.</summary>
public sealed class SurvivalIngameProgressBar : IngameScoreBar
{
    internal Localize HighscoreText = null!;
    private int _theoreticalMaxPoints, _maxPctIfNoHighScore, _currentlyShownScore, _currentlyShownMax;
    private bool _hasMaxBeenChanged;

    public int ShownMaximum => _currentlyShownMax;

    /// <param name="maxPctIfNoHighScore">The first maximum for a player without a best score, in percent of the highest possible score.</param>
    public void Init(int lastHighScore, int theoreticalMaxPoints, int maxPctIfNoHighScore) =>
        // The best players exceed the theoretical maximum, and the mark of their best score must still fit into the bar.
        (_lastHighScore, _theoreticalMaxPoints, _maxPctIfNoHighScore) = (lastHighScore, Math.Max(theoreticalMaxPoints, lastHighScore), maxPctIfNoHighScore);

    public void Show()
    {
        StopAnimation();
        Reset();
        (_currentlyShownMax, _hasMaxBeenChanged) = (0, false);
        ShowCounted(0);
        ToggleHighscoreEffect(false);
    }

    public void AddScore(int scoreToAdd, bool animate) => UpdateCurrentScore(_currentScore + scoreToAdd, animate);

    protected override void ShowCounted(int value)
    {
        _currentlyShownScore = value;
        CurrentScoreText.Text = Numbers.Write(value);
        var (all, max) = (_theoreticalMaxPoints, _currentlyShownMax);
        if (value > all / 2) SetMaximum(all);
        else if (max == 0) SetMaximum(_lastHighScore == 0 ? all * _maxPctIfNoHighScore / 100 : _lastHighScore);
        else if (value >= max) SetMaximum(2 * max);
    }

    protected override void ShowWithoutCounting(int score)
    {
        ProgressBar.SetProgress(score, _currentlyShownMax);
        ShowCounted(score);
    }

    protected override void BuildHighscore(RectTransform marker) => Outline((HighscoreText = At(Shape.New<Localize>("Highscore", "caption.center", marker), Align.MiddleCenter, 0, 0, MarkerWidth, 36)).Label);

    private void SetMaximum(int wanted)
    {
        var max = wanted > _theoreticalMaxPoints / 2 ? _theoreticalMaxPoints : wanted;
        if (max == _currentlyShownMax) return;
        _hasMaxBeenChanged |= _currentlyShownMax != 0;
        _currentlyShownMax = max;
        StopAnimation();
        // Ending the animation may have raised the maximum again, and then the bar is drawn already.
        if (max != _currentlyShownMax) return;
        var dividers = ProgressBar.Init([_lastHighScore, Math.Max(0, max - _lastHighScore)], hideLastDivider: true);
        ProgressBar.SetProgress(_currentlyShownScore, max);
        if (_hasMaxBeenChanged || _lastHighScore == 0) PlaceMarker([]);
        else
        {
            KalnLocalization.Survival.Highscore_Amount(HighscoreText, _lastHighScore);
            PlaceMarker(dividers);
        }
        UpdateCurrentScore(_currentScore, true);
    }
}
