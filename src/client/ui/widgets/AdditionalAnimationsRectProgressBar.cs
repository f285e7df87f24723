using System.Collections;
using Engine;

namespace KalnClient;

/// <summary>Lets something happen around the growth of a bar, which does not wait for it: at its beginning, which can tell already how far it will get, and at its end.</summary>
public sealed class AdditionalAnimationsRectProgressBar : Behaviour
{
    /// <summary>Which of the two each moment has.</summary>
    public enum AnimationType { Timeline = 0, Animation = 1 }

    /// <summary>What happens at one moment; nothing is fine, too.</summary>
    /// <param name="Clip">For <see cref="Animation"/>.</param>
    public readonly record struct Moment(TimelinePlayer? Timeline = null, Clip? Clip = null);

    internal AnimationType Type;
    internal Moment AnimationStartedAndWillReachEnd, AnimationStartedAndWontReachEnd, AnimationFinishedButDidntReachEnd, AnimationFinishedAndReachedEnd, ResetAnimation;
    internal ClipPlayer? Animation;
    internal Action? ResetEvents;
    internal RectProgressBar RectProgressBar = null!;

    /// <summary>Otherwise the owner tells when, by <see cref="CallAnimationFinishedCallback"/>.</summary>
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

    /// <summary>Nothing happens where the bar is there, or on its way there.</summary>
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

    /// <summary>What it was doing is over.</summary>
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
