using System.Collections;
using System.Runtime.CompilerServices;
using Engine;
using KalnCore;

namespace KalnClient;

// Small components that designers put on elements of the interface

/// <summary>Moves an element along a line. The points are fractions of this component's own rectangle.</summary>
public sealed class FollowLineTween : Behaviour
{
    public RectTransform? Target;

    /// <summary>Seconds</summary>
    public float Time = 1;

    /// <summary>The first two points: where the line begins and ends.</summary>
    public List<Vector2> points = [];

    public void Trigger()
    {
        if (points.Count < 2 || Target is not { } led) return;
        var size = RectTransform.Rect.Size;
        (led.AnchorMin, led.AnchorMax, led.Pivot, led.AnchoredPosition) = (new(0.5f), new(0.5f), new(0.5f), points[0] * size);
        Tween.To(led, () => led.AnchoredPosition, at => led.AnchoredPosition = at, points[1] * size, Time, Ease.Linear);
    }
}

/// <summary>Makes an element as high as its parent. The width follows by the reference's proportions.</summary>
public sealed class TransformResizer : Behaviour
{
    public int ReferenceWidth = 1080, ReferenceHeight = 1920;

    public void Resize()
    {
        if (Transform.Parent is not RectTransform parent) return;
        var height = parent.Rect.Height;
        (RectTransform.AnchorMin, RectTransform.AnchorMax, RectTransform.SizeDelta) = (new(0.5f), new(0.5f), new(height / ReferenceHeight * ReferenceWidth, height));
    }

    protected override void OnStarted() => Resize();
    protected override void OnFrame() => Resize();
}

/// <summary>Scales rays one after the other, by the progress that an animation sets.</summary>
public sealed class ScaleSummonBlockStreaks : Behaviour
{
    public List<Transform> Streaks = [];
    public float PercentComplete, MaxScale = 1, Exponent = 1;

    public void ScaleStreaks(float percentComplete)
    {
        for (var i = 0; i < Streaks.Count; i++)
            Streaks[i].LocalScale = Streaks[i].LocalScale with { Z = MaxScale * Math.Clamp(percentComplete / (MathF.Pow(i / (float)Streaks.Count, Exponent) + 0.1f), 0, 1) };
    }

    protected override void OnFrame() => ScaleStreaks(PercentComplete);
}

/// <summary>Takes the colours out of an image that has a material of its own, and gives them back.</summary>
public sealed class CustomUIShaderGreyScaler : Behaviour
{
    private static readonly int _greyscalePropertyHash = Shader.Id("_Lumins");

    /// <summary>The grey versions of materials. Images with the same material share one.</summary>
    private static readonly ConditionalWeakTable<Material, Material> _greyScaleMaterials = [];

    public Image? Image;
    private Material? _originalMaterial;
    private bool _isInit;

    public void Init() => (_originalMaterial, _isInit) = (Image?.Material, true);

    public void SetGreyScale(bool greyScale)
    {
        if (!_isInit) Init();
        if (Image == null) return;
        if (_originalMaterial is not { } original || !original.Has(_greyscalePropertyHash))
        {
            KalnViewLogger.Log($"$Tried to set shader to greyscale that doesn't have a _Lumins property: {Image}", LogTopic.UI, LogLevel.Info);
            Image.Material = _originalMaterial;
            return;
        }
        Image.Material = greyScale ? _greyScaleMaterials.GetValue(original, Copy) : original;

        static Material Copy(Material original)
        {
            var grey = Clone(original);
            grey.Set(_greyscalePropertyHash, 1f);
            return grey;
        }
    }
}

/// <summary>Moves a light across an image and leaves it at the end, until the next time if it is repeated.</summary>
public sealed class shader_scroll : Behaviour
{
    private static readonly int _timeSlider = Shader.Id("_TimeSlider");

    /// <summary>All times are in seconds.</summary>
    public float startValue = 0.39f, endValue = 1, duration = 1, startDelay;

    /// <summary>The time between two repetitions; 0 to run only once.</summary>
    public float delayInterval;
    private Material? _material;

    protected override void OnCreated()
    {
        if (Get<Image>() is not { Material: { } shared } image) return;
        image.Material = _material = Clone(shared);
        _material.Set(_timeSlider, startValue);
    }

    /// <summary>Coroutines go on while only this component is disabled, so that an earlier one is stopped first.</summary>
    protected override void OnEnabled()
    {
        StopAll();
        Run(Sweep());
    }

    private IEnumerator Sweep()
    {
        for (var time = -startDelay; time < duration;)
        {
            time += Clock.Delta;
            if (_material == null) yield break;
            _material.Set(_timeSlider, startValue + (endValue - startValue) * Math.Clamp(time / duration, 0, 1));
            yield return null;
            if (time >= duration && delayInterval > 0)
            {
                yield return new WaitSeconds(delayInterval);
                time = 0;
            }
        }
    }
}

/// <summary>Lets an animation darken the edges of the screen.</summary>
public sealed class CameraVignetteControl : Behaviour
{
    /// <summary>How dark the edges are, from 0 to 1.</summary>
    public float Brightness = 1;
    public CameraVignette? CameraVignette;
    public CameraVignette.CameraVignetteType CameraVignetteType;

    public void SetVignetteType()
    {
        if (CameraVignette != null) CameraVignette.SetVignetteType(CameraVignetteType);
    }

    protected override void OnEnabled() => SetVignetteType();

    protected override void OnFrame()
    {
        if (CameraVignette != null) CameraVignette.Intensity = Brightness;
    }
}

/// <summary>Scales an object with a rectangle of the interface, such as an effect in front of a frame.</summary>
public sealed class ScaleTransformWithRect : Behaviour
{
    /// <summary>The size of the rectangle at which the target has its original size.</summary>
    public float referenceSize = 1;
    public RectTransform? sourceRect;
    public Transform? targetTransform;

    protected override void OnFrame()
    {
        if (sourceRect != null && targetTransform != null) targetTransform.LocalScale = new(MathF.Min(sourceRect.Rect.Width, sourceRect.Rect.Height) / (referenceSize > 0 ? referenceSize : 1));
    }
}

/// <summary>Scales an object with a chosen side of a rectangle, during the first frames after it has appeared.</summary>
public sealed class ScaleTransformWithRect2 : Behaviour
{
    public enum Axis { Smallest = 0, Width = 1, Height = 2, Largest = 3, SmallestWithAspect = 4, LargestWithAspect = 5 }

    public int InitialFramesToUpdate = 5;
    public float MinimumScale = 0.001f, referenceSize = 1;
    public RectTransform? sourceRect;
    public Transform? targetTransform;

    /// <summary>The side that decides the scale. With an aspect the target keeps its proportions and covers the rectangle or fits into it.</summary>
    public Axis followAxis;

    /// <summary>Whether the layout around the rectangle has to be computed first.</summary>
    public bool forceUpdateCanvases;
    private int _numFramesLeftToUpdate;

    public void Calculate()
    {
        if (referenceSize <= 0) referenceSize = 1;
        if (sourceRect == null || targetTransform == null) return;
        var (width, height) = (sourceRect.Rect.Width / referenceSize, sourceRect.Rect.Height / referenceSize);
        var aspect = targetTransform is RectTransform { Rect: { Width: > 0 } own } ? own.Height / own.Width : 1;
        var scale = MathF.Max(MinimumScale, followAxis switch
        {
            Axis.Smallest => MathF.Min(width, height), Axis.Width => width, Axis.Height => height,
            Axis.SmallestWithAspect => height > width * aspect ? width : height / aspect, Axis.LargestWithAspect => height <= width * aspect ? width : height / aspect,
            _ => MathF.Max(width, height),
        });
        var before = targetTransform.LocalScale;
        targetTransform.LocalScale = followAxis switch { Axis.Width => before with { X = scale }, Axis.Height => before with { Y = scale }, _ => new(scale) };
    }

    /// <summary>Computes the outermost layout that determines the rectangle's size.</summary>
    public static void ForceRelayoutSmart(RectTransform? sourceRect)
    {
        if (sourceRect != null) Layout.RebuildNow(FindRootLayoutRectRecursive(sourceRect));
    }

    public static RectTransform FindRootLayoutRectRecursive(RectTransform rect) =>
        rect.Parent is RectTransform parent && parent.Get<LayoutGroup>() != null ? FindRootLayoutRectRecursive(parent) : rect;

    protected override void OnEnabled() => _numFramesLeftToUpdate = InitialFramesToUpdate;

    protected override void OnStarted()
    {
        forceUpdateCanvases = true;
        Calculate();
    }

    protected override void OnLateFrame()
    {
        if (forceUpdateCanvases) ForceRelayoutSmart(sourceRect);
        forceUpdateCanvases = false;
        if (_numFramesLeftToUpdate-- > 0) Calculate();
    }
}
