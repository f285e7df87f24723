using System.Collections;
using Engine;

namespace KalnClient;

/// <summary>Plays animations at the beginning and at the end of a bar's growth, which does not wait for them. They can differ for a bar that reaches its end.</summary>
public sealed class AdditionalAnimationsRectProgressBar : Behaviour
{
    /// <summary>Whether the moments play timelines or animations.</summary>
    public enum AnimationType { Timeline = 0, Animation = 1 }

    /// <summary>The animation of one moment; it may be empty.</summary>
    /// <param name="Clip">The clip to play with <see cref="Animation"/>.</param>
    public readonly record struct Moment(TimelinePlayer? Timeline = null, Clip? Clip = null);

    internal AnimationType Type;
    internal Moment AnimationStartedAndWillReachEnd, AnimationStartedAndWontReachEnd, AnimationFinishedButDidntReachEnd, AnimationFinishedAndReachedEnd, ResetAnimation;
    internal ClipPlayer? Animation;
    internal Action? ResetEvents;
    internal RectProgressBar RectProgressBar = null!;

    /// <summary>Whether the callback follows at the end of the growth. Otherwise the owner has to call <see cref="CallAnimationFinishedCallback"/>.</summary>
    internal bool AutomaticallyCallAnimationFinishedCallback = true;
    private Action? _finishedCallback;
    private float _maxValue, _progress;
    private bool _isFinishing;

    public bool UsesTimelines() => Type == AnimationType.Timeline;
    public bool UsesAnimations() => Type == AnimationType.Animation;

    public void Init(float maxValue, bool updateText)
    {
        _maxValue = maxValue;
        RectProgressBar.Init(maxValue, updateText);
    }

    public void ImmediatelySetValue(float progress)
    {
        _progress = progress;
        RectProgressBar.ImmediatelySetValue(progress);
    }

    /// <summary>Does nothing if the bar has this value already, or is growing to it.</summary>
    public void AnimateIfNecessary(float progress, Action? finishedCallback, RectProgressBar.OnValueChangedCallback? onValueChangedCallback)
    {
        if (progress != _progress) Animate(progress, finishedCallback, onValueChangedCallback);
    }

    public void Animate(float progress, Action? finishedCallback, RectProgressBar.OnValueChangedCallback? onValueChangedCallback)
    {
        (_progress, _finishedCallback) = (progress, finishedCallback);
        RectProgressBar.AnimateToValue(progress, HandleOnFilled, onValueChangedCallback);
        StopMoments();
        Play(progress <= 0 || progress >= _maxValue ? AnimationStartedAndWillReachEnd : AnimationStartedAndWontReachEnd);
    }

    public void Reset()
    {
        StopMoments();
        Play(ResetAnimation);
        ResetEvents?.Invoke();
    }

    public void CallAnimationFinishedCallback() => _finishedCallback?.Invoke();

    /// <summary>Hiding the bar ends its animations.</summary>
    protected override void OnDisabled() => _isFinishing = false;

    private void HandleOnFilled()
    {
        if (AutomaticallyCallAnimationFinishedCallback) CallAnimationFinishedCallback();
        if (!_isFinishing && SceneObject.ActiveInHierarchy) Run(Finish());
    }

    private IEnumerator Finish()
    {
        _isFinishing = true;
        Reset();
        yield return null;
        Play(_maxValue <= _progress ? AnimationFinishedAndReachedEnd : AnimationFinishedButDidntReachEnd);
        _isFinishing = false;
    }

    private void Play(Moment moment)
    {
        if (UsesTimelines())
        {
            if (moment.Timeline != null) moment.Timeline.Play();
        }
        else if (Animation != null && moment.Clip != null)
        {
            Animation.Add(moment.Clip);
            Animation.Play(moment.Clip.Name);
        }
    }

    private void StopMoments()
    {
        foreach (var moment in (ReadOnlySpan<Moment>)[AnimationStartedAndWillReachEnd, AnimationStartedAndWontReachEnd, AnimationFinishedButDidntReachEnd, AnimationFinishedAndReachedEnd])
            if (moment.Timeline != null) moment.Timeline.Stop();
        if (Animation != null) Animation.SampleFirstFrameAndStop();
    }
}
