using System.Collections;
using Art;
using Engine;
using KalnCore;

namespace KalnClient;

/// <summary>Animates elements by a list of steps. The tweens of one step run at the same time. When the animation is stopped everything returns to its original state.</summary>
public sealed class UiTweenAnimation : AUiEffectsSequenceElement
{
    public enum PropertyType { scale = 0, position = 1, rectTransformPosition = 2, rotation = 3, color = 4 }

    /// <summary>A tween of one property. All times are in seconds.</summary>
    public sealed record Config
    {
        /// <summary>The object to animate; null for the one with this component.</summary>
        public SceneObject? objectToTween { get; init; }
        public float duration { get; init; } = 1;
        public float delay { get; init; }

        /// <summary>The shortest delay when it is random, up to <see cref="randomDelayMax"/>.</summary>
        public float? randomDelayMin { get; init; }
        public float randomDelayMax { get; init; }
        public Ease easeType { get; init; }

        /// <summary>A curve that replaces the easing.</summary>
        public Curve? animationCurve { get; init; }
        public PropertyType tweenPropertyType { get; init; }

        /// <summary>The end value; for a rotation in degrees.</summary>
        public Vector3 target { get; init; }
        public Color colorTarget { get; init; } = Color.White;

        /// <summary>The start value; null for the present one.</summary>
        public Vector3? initialValue { get; init; }
        public Color? initialColorValue { get; init; }

        /// <summary>Whether the target is added to the start value.</summary>
        public bool isRelative { get; init; }
    }

    public List<Config[]> tweenConfigChain = [];
    public bool loop, playOnAwake, playOnEnable;
    public float loopDelay, startDelay;

    private readonly Dictionary<SceneObject, Action> _restore = [];
    private Action? _onComplete, _onUpdate;
    private SceneObject? _overwrittenObjectToTween;
    private Vector3? _overwrittenMoveTarget;

    public void SetOnComplete(Action? onComplete) => _onComplete = onComplete;
    public void SetOnUpdate(Action? onUpdate) => _onUpdate = onUpdate;
    public void OverwriteMoveTarget(Vector3 point) => _overwrittenMoveTarget = point;

    /// <summary>Animates another object. If the animation was played already, the object's present state is the one to which it returns.</summary>
    public void OverwriteObjectToTween(SceneObject it)
    {
        _overwrittenObjectToTween = it;
        if (_restore.Count > 0) Remember(it);
    }

    public override IEnumerator Play()
    {
        List<(float Start, float End, Action<float> Set)[]> steps = [];
        if (startDelay > 0)
        {
            // The start values of the first step are applied before the delay.
            if (tweenConfigChain.Count > 0) steps.Add(BuildStep(0));
            yield return new WaitSeconds(startDelay);
        }
        do
        {
            // Each repetition begins with the original values.
            foreach (var (_, _, set) in steps.SelectMany(tweens => tweens).Reverse()) set(0);
            for (var i = 0; i < tweenConfigChain.Count; i++)
            {
                if (i == steps.Count) steps.Add(BuildStep(i));
                var (time, tweens) = (0f, steps[i]);
                for (var end = tweens.Length == 0 ? 0 : tweens.Max(tween => tween.End); time < end;)
                {
                    yield return null;
                    time += Clock.Delta;
                    foreach (var (from, to, set) in tweens)
                        if (time >= from) set(Math.Clamp((time - from) / (to - from), 0, 1));
                    _onUpdate?.Invoke();
                }
            }
            if (loop) yield return loopDelay > 0 ? new WaitSeconds(loopDelay) : null;
        } while (loop);
        _onComplete?.Invoke();
    }

    /// <summary>Stops the animation and puts everything back.</summary>
    public override void Stop()
    {
        StopAll();
        foreach (var (it, restore) in _restore)
            if (it != null) restore();
        _restore.Clear();
    }

    protected override void OnStarted()
    {
        if (playOnAwake) Run(Play());
    }

    protected override void OnEnabled()
    {
        if (playOnEnable) Run(Play());
    }

    protected override void OnDisabled() => Stop();

    /// <summary>If two tweens of a step change the same property, the longer one decides the end value.</summary>
    private (float Start, float End, Action<float> Set)[] BuildStep(int index) =>
        [.. tweenConfigChain[index].OrderBy(static it => it.duration).Select(Build).OfType<(float, float, Action<float>)>()];

    private (float Start, float End, Action<float> Set)? Build(Config config)
    {
        if (config.duration <= 0) return Refuse($"TweenAnimation config found with invalid duration {config.duration} on {SceneObject.Name}");
        var it = _overwrittenObjectToTween ?? config.objectToTween ?? SceneObject;
        Remember(it);
        var (transform, rect, graphic) = (it.Transform, it.Transform as RectTransform, it.Get<Graphic>());
        if (!Enum.IsDefined(config.tweenPropertyType)) return Refuse($"UiTweenAnimation property type {config.tweenPropertyType} is not supported.");
        if (config.tweenPropertyType == PropertyType.rectTransformPosition && rect == null) return Refuse($"Trying to move rect transform but no component found on: {SceneObject.Name}.");
        if (config.tweenPropertyType == PropertyType.color && graphic == null) return Refuse($"Trying to colour {SceneObject.Name}, which has neither an image nor a text label");
        var delay = config.randomDelayMin is { } least ? least + Rng.Value() * (config.randomDelayMax - least) : config.delay;
        Action<float> set;
        if (config.tweenPropertyType == PropertyType.color)
        {
            if (config.initialColorValue is { } shade) graphic!.Color = shade;
            var (from, to) = (graphic!.Color, config.colorTarget);
            if (config.isRelative) to = new(from.R + to.R, from.G + to.G, from.B + to.B, from.A + to.A);
            set = share => graphic!.Color = Color.Lerp(from, to, share);
        }
        else
        {
            (Func<Vector3> Get, Action<Vector3> Set) property = config.tweenPropertyType switch
            {
                PropertyType.scale => (() => transform.LocalScale, value => transform.LocalScale = value),
                PropertyType.position => (() => transform.Position, value => transform.Position = value),
                PropertyType.rotation => (() => transform.Angles, value => transform.Angles = value),
                _ => (() => new(rect!.AnchoredPosition, 0), value => rect!.AnchoredPosition = new(value.X, value.Y)),
            };
            // Positions are set without depth.
            if (config.initialValue is { } initial) property.Set(config.tweenPropertyType == PropertyType.position ? initial with { Z = 0 } : initial);
            var from = property.Get();
            var to = (config.tweenPropertyType == PropertyType.position ? _overwrittenMoveTarget : null) ?? config.target;
            if (config.isRelative) to += from;
            set = share => property.Set(from + (to - from) * share);
        }
        return (delay, delay + config.duration, time => set(config.animationCurve?.At(time) ?? config.easeType.At(time)));

        static (float, float, Action<float>)? Refuse(string why)
        {
            KalnViewLogger.Log(why, LogTopic.UI, LogLevel.Error);
            return null;
        }
    }

    private void Remember(SceneObject it)
    {
        if (_restore.ContainsKey(it)) return;
        var (transform, graphic) = (it.Transform, it.Get<Graphic>());
        var (place, size, angles, color) = (transform.LocalPosition, transform.LocalScale, transform.LocalRotation, graphic?.Color);
        var anchored = (transform as RectTransform)?.AnchoredPosition;
        _restore[it] = () =>
        {
            (transform.LocalPosition, transform.LocalScale, transform.LocalRotation) = (place, size, angles);
            if (anchored is { } at) ((RectTransform)transform).AnchoredPosition = at;
            if (graphic != null) graphic.Color = color!.Value;
        };
    }
}

/// <summary>Fades a group of elements in and out. While it is invisible it is switched off.</summary>
public class FadingCanvasGroup : Behaviour
{
    /// <summary>The share of the fade that is done in a second.</summary>
    public float fadeSpeed = 3;
    public CanvasGroup canvasGroup = null!;
    private Action? _onFadeInComplete, _onFadeOutComplete;
    private float _alpha;
    private bool _showing;

    public void Init() => Set(false, 0);

    public void FadeIn(Action? onFadeInComplete = null)
    {
        if (!_showing || _alpha < 1) Set(true, 0);
        _onFadeInComplete = onFadeInComplete;
    }

    public void FadeOut(Action? onFadeOutComplete = null)
    {
        if (_showing || _alpha > 0) Set(false, 1);
        _onFadeOutComplete = onFadeOutComplete;
    }

    protected override void OnFrame()
    {
        if (_alpha == (_showing ? 1 : 0)) return;
        canvasGroup.Alpha = _alpha = Math.Clamp(_alpha + (_showing ? 1 : -1) * fadeSpeed * Clock.Delta, 0, 1);
        if (_showing && _alpha == 1) _onFadeInComplete?.Invoke();
        else if (!_showing && _alpha == 0)
        {
            _onFadeOutComplete?.Invoke();
            // The callback may have faded the group in again.
            if (!_showing) SwitchOn(false);
        }
    }

    private void Set(bool showing, float alpha)
    {
        (_showing, canvasGroup.Alpha) = (showing, _alpha = alpha);
        SwitchOn(showing || alpha > 0);
    }

    protected virtual void SwitchOn(bool isOn) => canvasGroup.SceneObject.SetActive(isOn);
}

/// <summary>Fades a group of elements in and out, which stays switched on while it is invisible.</summary>
public sealed class NotDisablingFadingCanvasGroup : FadingCanvasGroup
{
    protected override void SwitchOn(bool isOn) { }
}

/// <summary>Fades an image in up to its original opacity, and out again.</summary>
public sealed class FadingBackground : Behaviour
{
    /// <summary>The change of the opacity in a second.</summary>
    public float fadeSpeed = 3;
    private Image? _image;
    private float _alpha, _startAlpha;
    private bool _showing;

    public void OnShow() => Set(true, 0);
    public void OnHide() => Set(false, _startAlpha);

    protected override void OnStarted()
    {
        _image = Get<Image>();
        _startAlpha = _image?.Color.A ?? 0;
        if (_showing) Set(true, 0);
    }

    protected override void OnFrame()
    {
        if (_image == null || _alpha == (_showing ? _startAlpha : 0)) return;
        Set(_showing, Math.Clamp(_alpha + (_showing ? 1 : -1) * fadeSpeed * Clock.Delta, 0, _startAlpha));
    }

    private void Set(bool showing, float alpha)
    {
        (_showing, _alpha) = (showing, alpha);
        if (_image != null) _image.Color = _image.Color.WithAlpha(alpha);
    }
}

/// <summary>Copies the present tint of another element, such as that of a pressed button. Outlines are tinted as well.</summary>
public sealed class CopyCanvasRendererColor : Behaviour
{
    /// <summary>How much of the original tint is kept, from 0 to 1.</summary>
    public float mix;
    private readonly List<(Outline Outline, Color Color)> _outlines = [];
    private Graphic? _source, _graphic;
    private Color _oldColor, _mixColor;

    public void Follow(Graphic source)
    {
        (_source, _graphic, _mixColor) = (source, Get<Graphic>(), source.Tint);
        _outlines.Clear();
        foreach (var it in GetInChildren<Outline>())
            if (it.SceneObject == SceneObject) _outlines.Add((it, it.Color));
        UpdateColor(source.Tint);
    }

    public void UpdateColor(Color color)
    {
        _oldColor = color;
        if (_graphic != null) _graphic.Color = color;
        foreach (var (outline, own) in _outlines) outline.Color = color * own;
    }

    protected override void OnFrame()
    {
        if (_source == null) return;
        var color = Color.Lerp(_source.Tint, _mixColor, mix);
        if (color != _oldColor) UpdateColor(color);
    }
}

/// <summary>Opens a panel by scaling it. Its content appears when the panel is open.</summary>
public sealed class PanelAppear : Behaviour
{
    public Transform innerContent = null!;
    public LayoutElement layoutElement = null!;
    private float _appearDuration, _defaultHeight, _time;
    private Curve? _appearCurve;

    public void Init(float appearDelay, float appearDuration, Curve? appearCurve = null)
    {
        (_appearDuration, _appearCurve, _time) = (appearDuration, appearCurve, -appearDelay);
        if (_defaultHeight <= 0.01f) _defaultHeight = layoutElement.PreferredHeight ?? 0;
        (layoutElement.MinHeight, layoutElement.PreferredHeight) = (null, 0);
        innerContent.SceneObject.SetActive(false);
    }

    protected override void OnFrame()
    {
        if (_time >= _appearDuration) return;
        _time += Clock.Delta;
        var isThere = _time >= _appearDuration;
        if (_time >= 0) layoutElement.PreferredHeight = _defaultHeight * (isThere ? 1 : _appearCurve?.At(_time / _appearDuration) ?? _time / _appearDuration);
        if (isThere) innerContent.SceneObject.SetActive(true);
    }
}
