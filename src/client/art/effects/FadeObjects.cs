using System.Collections;
using Engine;
using KalnCore;

namespace KalnClient;

/// <summary>The base of components that let an object appear and disappear.</summary>
public abstract class AFadeObject : Behaviour
{
    public abstract void FadeIn();

    /// <summary>Calls back when the object can't be seen any more.</summary>
    public abstract void FadeOut(Action onFinishedFadeOut);
    public virtual void Reset() { }
}

/// <summary>Fades its object with a prepared <see cref="MeshAlphaAnimation"/>.</summary>
public sealed class FadeObjectWithMeshAlphaAnimation : AFadeObject
{
    public MeshAlphaAnimation MeshAlphaAnimation = null!;
    public float FadeTime = 0.2f;

    public override void FadeIn()
    {
        MeshAlphaAnimation.SceneObject.SetActive(true);
        MeshAlphaAnimation.FadeIn(FadeTime, () => MeshAlphaAnimation.SceneObject.SetActive(false));
    }

    public override void FadeOut(Action onFinishedFadeOut)
    {
        MeshAlphaAnimation.SceneObject.SetActive(true);
        MeshAlphaAnimation.FadeOut(FadeTime, () =>
        {
            MeshAlphaAnimation.SceneObject.SetActive(false);
            onFinishedFadeOut?.Invoke();
        });
    }
}

/// <summary>Fades all renderers below its object, particles as well.</summary>
public sealed class FadeObjectFadeOverTime : AFadeObject
{
    public float FadeTime = 0.1f;
    private MeshAlphaAnimation? _fader;

    public override void FadeIn() => Fader.FadeIn(FadeTime, Settle);

    /// <summary>Joins what covers the ground with the still ground, as values of their own would lift it above the marks of units.</summary>
    private void Settle()
    {
        foreach (var renderer in Fader.MeshRenderers)
            if (renderer is MeshRenderer { SortingOrder: < 0 }) renderer.Block.Clear();
    }

    public override void FadeOut(Action onFinishedFadeOut) => Fader.FadeOut(FadeTime, onFinishedFadeOut);

    private MeshAlphaAnimation Fader
    {
        get
        {
            if (_fader != null) return _fader;
            _fader = SceneObject.Add<MeshAlphaAnimation>();
            _fader.InitWithRenderers(GetInChildren<Renderer>(inactive: true));
            return _fader;
        }
    }
}

/// <summary>Plays a prepared timeline to appear and another one to disappear. A new timeline stops the running one, whose callback is still called.</summary>
public sealed class FadeObject : AFadeObject
{
    private const float ShortestDelay = 0.0001f;

    public TimelinePlayer? FadeInTimeline, FadeOutTimeline;

    /// <summary>In seconds.</summary>
    public float SafetyDelayBeforeFadeIn;
    private TimelinePlayer? _currentTimeline;
    private Routine _fade = null!;
    private Action _onFinished = null!;

    public override void FadeIn()
    {
        if (FadeInTimeline == null) return;
        Stop(_fade);
        _fade = Run(PlayTimeline(FadeInTimeline, null, SafetyDelayBeforeFadeIn));
    }

    public override void FadeOut(Action onFinishedFadeOut)
    {
        Stop(_fade);
        // Callers wait for this call before they destroy the object.
        if (FadeOutTimeline == null) onFinishedFadeOut?.Invoke();
        else _fade = Run(PlayTimeline(FadeOutTimeline, onFinishedFadeOut));
    }

    public override void Reset()
    {
        if (_currentTimeline != null) _currentTimeline.Stop();
    }

    private IEnumerator PlayTimeline(TimelinePlayer timeline, Action? onFinished, float delay = 0)
    {
        if (delay > ShortestDelay) yield return new WaitSeconds(delay);
        if (_currentTimeline != null)
        {
            KalnViewLogger.Log("Tried to start timeline while the other is still playing! GameObjecT: " + SceneObject.Name, LogLevel.Warning);
            Reset();
            yield return null;
        }
        (_currentTimeline, _onFinished) = (timeline, onFinished!);
        timeline.Time = 0;
        timeline.Stopped += HandleStopped;
        timeline.Play();
    }

    private void HandleStopped()
    {
        _currentTimeline!.Stopped -= HandleStopped;
        var onFinished = _onFinished;
        (_currentTimeline, _onFinished) = (null!, null!);
        onFinished?.Invoke();
    }
}

/// <summary>Lets a teleporting unit appear with a second model, while some parts of its own model stay hidden.</summary>
public sealed class TeleportEffectFadeControl : Behaviour
{
    private MeshAlphaAnimation _fadeEffect = null!;
    private List<Renderer> _renderersToHide = [];
    private bool _isFadedOut, _isFadedIn;

    public void Init(MeshAlphaAnimation fadeEffect, List<Renderer> renderersToHide) => (_fadeEffect, _renderersToHide) = (fadeEffect, renderersToHide);

    public void HideAdditionalRenderers(bool doHide)
    {
        foreach (var renderer in _renderersToHide) if (renderer != null) renderer.Enabled = !doHide;
    }

    /// <summary>Fades out, but only once.</summary>
    public IEnumerator WaitForFadeOut(float time)
    {
        if (_isFadedOut) yield break;
        yield return WaitFor(finished => _fadeEffect.FadeOut(time, finished));
        _isFadedOut = true;
    }

    /// <inheritdoc cref="WaitForFadeOut"/>
    public IEnumerator WaitForFadeIn(float time)
    {
        if (_isFadedIn) yield break;
        yield return WaitFor(finished => _fadeEffect.FadeIn(time, finished));
        _isFadedIn = true;
    }

    private IEnumerator WaitFor(Action<Action> fade)
    {
        var isFinished = false;
        _fadeEffect.Enabled = true;
        fade(() => isFinished = true);
        // A model that is removed meanwhile never finishes its fade.
        while (!isFinished && _fadeEffect != null) yield return null;
        if (_fadeEffect != null) _fadeEffect.Enabled = false;
    }
}

/// <summary>Switches its object off after a time.</summary>
public sealed class DeactivateAfterTime : Behaviour
{
    public float Delay = 1;

    protected override void OnStarted() => Run(FadeOverTime.After(Delay, () => SceneObject.SetActive(false)));
}

/// <summary>Removes its object after a time.</summary>
public sealed class DestroyAfterTime : Behaviour
{
    public float Seconds;

    protected override void OnStarted() => Destroy(SceneObject, Seconds);
}

/// <summary>Keeps a bone at its place, whatever a clip does.</summary>
public sealed class LockLocalPosition : Behaviour
{
    public Vector3 LocalPosition;

    protected override void OnLateFrame() => Transform.LocalPosition = LocalPosition;
}

/// <summary>Keeps an object of the screen above a point of the scene.</summary>
public sealed class Follow3dIn2d : Behaviour
{
    private Transform? _target;
    private Camera? _camera;
    private RectTransform? _canvas;

    /// <param name="canvas">The rectangle that the camera's picture fills; null for the parent of this object.</param>
    public void Init(Transform? target, Camera camera, RectTransform? canvas = null) => (_target, _camera, _canvas) = (target, camera, canvas);

    /// <summary>Stops following; the object stays where it is.</summary>
    public void Clear() => (_target, _camera, _canvas) = (null, null, null);

    protected override void OnLateFrame()
    {
        if (_target == null || _camera == null || (_canvas == null ? Transform.Parent as RectTransform : _canvas) is not { } canvas) return;
        var (share, size) = (_camera.WorldToViewport(_target.Position), canvas.Rect.Size);
        Transform.LocalPosition = new(canvas.Rect.X + size.X * share.X, canvas.Rect.Y + size.Y * share.Y, 0);
    }
}

/// <summary>Keeps an object of the screen on another one, wherever that is.</summary>
public sealed class Follow2dIn2d : Behaviour
{
    private const float Least = 1e-10f;

    public RectTransform? TransformToFollow;

    protected override void OnEnabled() => World.Current.BeforeRender += Follow;
    protected override void OnDisabled() => World.Current.BeforeRender -= Follow;

    // The places in the world are compared: objects with different parents may be apart though their local positions are equal.
    private void Follow()
    {
        if (TransformToFollow != null && Vector3.DistanceSquared(Transform.Position, TransformToFollow.Position) >= Least) Transform.Position = TransformToFollow.Position;
    }
}
