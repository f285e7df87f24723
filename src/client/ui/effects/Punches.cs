/*
 * Animates single elements of a page: jumps, flashes, fades, stepwise filling, sliding and moving
 * to a target. TweenTools makes the swinging tweens, which UITweenAnimation's subclasses and
 * RadialFillupImage use. The other components are independent of each other. Those that keep
 * running tweens stop them before starting new ones, so that two never drive the same value, and
 * restore a known state where the next animation needs it.
 */
using System.Collections;
using Art;
using Engine;
using KalnCore;

namespace KalnClient;

// Small components that each animate one element of a page

/// <summary>Short tweens that swing and end where they began.</summary>
public static class TweenTools
{
    private const float Largest = 1.5f;
    private static readonly int _highlightColor = Shader.Id("_HighlightColor");

    public static Tween PunchScale(Transform transform, float duration) => Tween.To(transform, () => transform.LocalScale, scale => transform.LocalScale = scale, new Vector3(Largest), duration, Ease.Punch);

    public static Tween PunchHighlightColor(Material material, float duration) =>
        Tween.To(material, () => material.Get<Color>(_highlightColor), color => material.Set(_highlightColor, color), Color.White, duration, Ease.Punch);

    public static Tween PunchColor(Graphic target, Color color, float duration) => Tween.To(target, () => target.Color, now => target.Color = now, color, duration, Ease.Punch);

    /// <summary>Whether the material can be highlighted.</summary>
    public static bool CanHighlight(Material material) => material.Has(_highlightColor);
}

/// <summary>Base class for animations that draw the eye to an element. They can be repeated.</summary>
public abstract class UITweenAnimation : Behaviour
{
    protected List<Tween> Tweens { get; } = [];

    /// <summary>Starts the animation; a running one begins again.</summary>
    public void Trigger()
    {
        // Comes first, so that the new tweens start from the resting values. Begun in mid-swing,
        // they would return to an enlarged scale.
        Finish();
        CreateTweens();
    }

    /// <summary>Ends the animation at once and puts everything back.</summary>
    public void Finish()
    {
        foreach (var tween in Tweens) tween.Finish();
        Tweens.Clear();
    }

    /// <summary>
    /// Adds the tweens to Tweens, where Finish finds them. They have to end where they began,
    /// because Finish jumps to their end to put everything back.
    /// </summary>
    protected abstract void CreateTweens();
}

/// <summary>Lets an element jump for a moment.</summary>
public sealed class UIPunchAnimation : UITweenAnimation
{
    public float Duration = 0.75f;

    /// <summary>The material that lights up the element during the jump.</summary>
    public Image? ImageToFlash;
    /// <summary>
    /// Stays null when there is no image or its shader has no highlight colour; the element then
    /// only jumps.
    /// </summary>
    private Material? _flash;

    protected override void OnStarted()
    {
        if (ImageToFlash?.Material is not { } material) return;
        if (TweenTools.CanHighlight(material)) _flash = material;
        else KalnViewLogger.Log($"ImageToFlash's shader needs to be '{Materials.Highlight.Shader.Name}'", LogTopic.UI, LogLevel.Warning);
    }

    protected override void CreateTweens()
    {
        Tweens.Add(TweenTools.PunchScale(Transform, Duration));
        if (_flash != null) Tweens.Add(TweenTools.PunchHighlightColor(_flash, Duration));
    }
}

/// <summary>Changes the colour of an image for a moment.</summary>
public sealed class UIPunchImageColor : UITweenAnimation
{
    public Color PunchColor = Color.White;
    public float Duration = 0.5f;

    protected override void CreateTweens()
    {
        if (Get<Image>() is { } image) Tweens.Add(TweenTools.PunchColor(image, PunchColor, Duration));
    }
}

/// <summary>Fades an image in and out.</summary>
public sealed class FadeImage : Behaviour
{
    public float FadeTime = 0.3f;

    /// <summary>UseOriginalAlphaColor fades in only up to the opacity that the image had.</summary>
    public bool FadeOnEnable = true, UseOriginalAlphaColor;
    private Tween? _fade;
    /// <summary>
    /// The opacity that the latest fade leads to; null before the first fade and after a reset.
    /// </summary>
    private float? _target;

    private Image? Image => field ??= Get<Image>();

    public void FadeIn(Action? onComplete = null) => FadeIn(UseOriginalAlphaColor ? GetCurrentColor().A : 1, onComplete);

    public void FadeIn(float alpha, Action? onComplete)
    {
        StopCurrentFade(true);
        Fade(0, alpha, onComplete);
    }

    /// <summary>Fades out from the present opacity.</summary>
    public void FadeOut(Action? onComplete = null)
    {
        // No reset here, so a fade-in stopped at 0.4 fades out from 0.4 instead of first jumping
        // to its target.
        StopCurrentFade(false);
        Fade(GetCurrentColor().A, 0, onComplete);
    }

    public void DisableFadeOnEnable()
    {
        FadeOnEnable = false;
        StopCurrentFade(true);
    }

    /// <param name="reset">Whether the image gets the opacity at once to which it was fading.</param>
    public void StopCurrentFade(bool reset)
    {
        _fade?.Destroy();
        _fade = null;
        if (!reset) return;
        // Without an earlier fade the image becomes fully opaque. After a fade-out the target is
        // 0, so it stays invisible.
        if (Image is { } image) image.Color = image.Color.WithAlpha(_target ?? 1);
        _target = null;
    }

    public Color GetCurrentColor() => Image?.Color ?? Color.White;

    protected override void OnEnabled()
    {
        if (FadeOnEnable) FadeIn();
    }

    private void Fade(float from, float to, Action? onComplete)
    {
        // Without an image there is no fade, and onComplete is not called.
        if (Image is not { } image) return;
        (_target, image.Color) = (to, image.Color.WithAlpha(from));
        _fade = Tween.To(image, () => image.Color, color => image.Color = color, image.Color.WithAlpha(to), FadeTime).OnDone(() => onComplete?.Invoke());
    }
}

/// <summary>An icon that fills clockwise in steps. Each new step is animated.</summary>
public sealed class RadialFillupImage : Behaviour
{
    private const float PunchSeconds = 0.75f, Quarter = 0.25f;
    private static readonly int _fillupAmount = Shader.Id("_FillupAmount");

    private Image? _image;
    /// <summary>
    /// The last two are clones owned by this component, so that changing them leaves other icons
    /// alone. A null _fillup marks an icon that was not prepared, and the methods that fill it do
    /// nothing.
    /// </summary>
    private Material? _initialMaterial, _fillup, _highlight;
    private Routine? _filling;
    private List<Tween> _punch = [];
    private Vector3 _initialScale;
    /// <summary>
    /// The highest step that was already punched. Only SetFull sets it back, so falling and rising
    /// again to the same step does not punch.
    /// </summary>
    private int _lastStep = -1;

    public void Init()
    {
        // Runs once; later calls return as soon as the image is known, which keeps the initial
        // material and scale from being read in mid-animation.
        if (_image != null || Get<Image>() is not { } image) return;
        (_image, _initialMaterial, _initialScale) = (image, image.Material, Transform.LocalScale);
        SetupMaterials();
    }

    /// <summary>Prepares the icon, which is empty at first. Without a picture nothing happens.</summary>
    public void SetupMaterials()
    {
        (_fillup, _highlight) = _image?.Sprite?.Texture == null ? (null, null) : (Clone(KalnVisuals.RadialFillUpMaterial ?? Materials.Fillup), Clone(KalnVisuals.HighlightMaterial ?? Materials.Highlight));
        if (_fillup != null) _image!.Material = _fillup;
    }

    public void SetFull()
    {
        if (_fillup == null) return;
        Stop(_filling);
        (_image!.Material, _lastStep) = (_initialMaterial, -1);
    }

    public void SetEmpty()
    {
        if (_fillup != null) _image!.Material = KalnVisuals.GetUIGreyScaleMaterial();
    }

    /// <param name="fraction">The fraction from 0 to 1. Only whole steps are shown.</param>
    public void SetFill(float fraction, float stepSize)
    {
        if (_fillup == null) return;
        if (fraction == 1)
        {
            SetFull();
            return;
        }
        if (fraction == 0) Stop(_filling);
        // With steps of 0.25, a fraction of 0.6 gives 2 steps and shows 0.5, while 0.2 gives none
        // and shows the grey icon.
        var steps = (int)MathF.Floor(fraction / stepSize);
        if (steps < 1)
        {
            SetEmpty();
            return;
        }
        // Set each time, because SetEmpty and PunchIcon put other materials on the image.
        _image!.Material = _fillup;
        if (steps > _lastStep)
        {
            PunchIcon();
            _lastStep = steps;
        }
        _fillup.Set(_fillupAmount, steps * stepSize);
    }

    public void SetFillOverTime(float start, float end, float duration)
    {
        if (_fillup == null) return;
        Stop(_filling);
        // The routine needs an active object; otherwise the end value is shown at once.
        if (SceneObject.ActiveInHierarchy) _filling = Run(Fill(start, end, duration));
        else
        {
            KalnViewLogger.Log($"{SceneObject.Name} can't fill while it is switched off", LogTopic.UI, LogLevel.Warning);
            SetFill(end, Quarter);
        }
    }

    public void PunchIcon()
    {
        if (_highlight is not { } highlight) return;
        foreach (var tween in _punch) tween.Destroy();
        (Transform.LocalScale, _image!.Material) = (_initialScale, highlight);
        _punch = [TweenTools.PunchScale(Transform, PunchSeconds), TweenTools.PunchHighlightColor(highlight, PunchSeconds).OnDone(() => _image.Material = _initialMaterial)];
    }

    public void SetSprite(Sprite sprite)
    {
        // Changes only the picture. An icon that had none at Init needs SetupMaterials afterwards
        // before it can fill.
        if (_image != null) _image.Sprite = sprite;
    }

    protected override void OnCreated() => Init();

    protected override void OnDestroyed()
    {
        Destroy(_fillup);
        Destroy(_highlight);
    }

    private IEnumerator Fill(float start, float end, float duration)
    {
        // From 0.2 to 0.8 in 2 seconds the rate is 0.3 a second. With a duration of 0 the loop is
        // not entered, so the rate is never used.
        var (rate, over) = ((end - start) / duration, Clock.Now + duration);
        for (var value = start; Clock.Now < over;)
        {
            value += rate * Clock.Delta;
            SetFill(value, Quarter);
            yield return null;
        }
        // Sets the exact end, which the summed frame times may miss. At 1 this calls SetFull,
        // which stops this very routine, but PunchIcon still runs because no yield lies between.
        SetFill(end, Quarter);
        PunchIcon();
    }
}

/// <summary>Lets elements slide in from above and out downwards, each a little further than the previous one.</summary>
public sealed class SlideUIElements : Behaviour
{
    public List<RectTransform> RectTransforms = [];
    public float SlideTime = 0.5f, FromYOffset = 300, OffsetStaggerScale = 0.1f;
    public bool SlideInOnEnable;
    public Ease EaseType = Ease.BackInOut;
    private readonly List<Tween> _running = [];
    /// <summary>
    /// The places at rest, read at the first slide and matched by index. Elements added to
    /// RectTransforms later would have no entry, and CleanUp would fail.
    /// </summary>
    private Vector2[]? _initialPositions;

    public void SlideIn()
    {
        Init();
        CleanUp();
        Slide(FromYOffset);
    }

    public void SlideOut()
    {
        Init();
        CleanUp();
        Slide(-FromYOffset);
    }

    protected override void OnEnabled()
    {
        if (SlideInOnEnable) SlideIn();
    }

    private void Init() => _initialPositions ??= [.. RectTransforms.Select(it => it.AnchoredPosition)];

    private void CleanUp()
    {
        foreach (var tween in _running) tween.Destroy();
        _running.Clear();
        // Slide takes the present position as home, so a slide that was cut short must be undone
        // first.
        foreach (var (i, it) in RectTransforms.Index()) it.AnchoredPosition = _initialPositions![i];
    }

    private void Slide(float offset)
    {
        foreach (var (i, it) in RectTransforms.Index())
        {
            // With the default values the third element (i = 2) starts 0.1 * 300 * 2 + 300 = 360
            // above its place. The sign of the offset decides between in and out, so FromYOffset
            // has to be positive.
            var (home, away) = (it.AnchoredPosition, it.AnchoredPosition + new Vector2(0, OffsetStaggerScale * offset * i + offset));
            if (offset > 0) it.AnchoredPosition = away;
            var way = Tween.To(it, () => it.AnchoredPosition, at => it.AnchoredPosition = at, offset > 0 ? home : away, SlideTime, EaseType);
            // After sliding out, the element jumps back to its place.
            if (offset <= 0) way.OnDone(() => it.AnchoredPosition = _initialPositions![i]);
            _running.Add(way);
        }
    }
}

/// <summary>Moves to a target, which may move itself, by the share that an animation sets.</summary>
public sealed class AnimatePosition : Behaviour
{
    /// <summary>0 at the start, 1 at the target.</summary>
    public Vector3 AnimatedPositionPercentage;
    private Transform? _target;
    private Vector3 _offset;

    public void SetTarget(Transform target)
    {
        // Clears the share left by the last move; otherwise the object would jump part of the way
        // at once.
        Reset();
        (_offset, _target, Enabled) = (target.Position - Transform.Position, target, true);
    }

    public void Reset() => (_target, AnimatedPositionPercentage, Enabled) = (null, default, false);

    public void FastForward()
    {
        if (_target == null) return;
        Transform.Position = _target.Position;
        Reset();
    }

    protected override void OnCreated() => Enabled = false;
    /// <summary>
    /// Keeps the movement from resuming when the object is switched on again; it takes a new
    /// SetTarget.
    /// </summary>
    protected override void OnDisabled() => Enabled = false;

    protected override void OnFrame()
    {
        // Each axis has its own share. With the target at 10 and an offset of 8, a share of 0.25
        // gives 10 - 8 * 0.75 = 4. The start is relative to the target, so it shifts when the
        // target moves.
        if (_target != null) Transform.Position = _target.Position - _offset * (Vector3.One - Vector3.Clamp(AnimatedPositionPercentage, default, Vector3.One));
    }
}
