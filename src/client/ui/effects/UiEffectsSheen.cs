using System.Collections;
using Art;
using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>Lets a band of light run over an image, once or again and again. Repeated bands run over all images of a page together, from the top to the bottom.</summary>
public sealed class UiEffectsSheen : AUiEffectsSequenceElement
{
    private const float Every = 5, FromTopToBottom = 0.5f;
    private static readonly int _timeSliderPropertyId = Shader.Id("_TimeSlider");

    public Image? TargetImage;

    /// <summary>All times are in seconds.</summary>
    public float Duration = 0.8f, Delay;
    public bool Loop;

    /// <summary>Whether the effect starts by itself.</summary>
    public bool PlayOnAwake;

    private Material? _sheenMaterial, _initialMaterial;
    private float _start;

    /// <summary>Lets the light run once over a precious thing that has just appeared.</summary>
    public static void Over(Image image, float after)
    {
        var sheen = image.GetOrAddComponent<UiEffectsSheen>();
        sheen.TargetImage = image;
        sheen.PlayOnce(after);
    }

    public void PlayOnce(float delay = 0)
    {
        Reset();
        (Loop, Delay, _start, Enabled) = (false, delay, Clock.RealNow, true);
    }

    public void PlayLooped() => (Loop, Enabled) = (true, true);

    public override IEnumerator Play()
    {
        if (Loop) PlayLooped();
        else PlayOnce(Delay);
        while (!Loop && Enabled) yield return null;
    }

    public override void Stop() => Enabled = false;

    /// <summary>Gives the image a material for the light, until <see cref="Reset"/>.</summary>
    public void SetupMaterial()
    {
        if (_sheenMaterial != null || TargetImage == null) return;
        (_initialMaterial, _sheenMaterial) = (TargetImage.Material, Clone(Materials.Sheen));
        _sheenMaterial.Keyword("_SHADERTIME_GLOBAL", false);
        TargetImage.Material = _sheenMaterial;
    }

    /// <summary>Gives the image its original material back.</summary>
    public void Reset()
    {
        if (_sheenMaterial != null && TargetImage != null && TargetImage.Material == _sheenMaterial) TargetImage.Material = _initialMaterial;
        (_sheenMaterial, _initialMaterial) = (null, null);
    }

    protected override void OnStarted()
    {
        if (PlayOnAwake) Run(Play());
    }

    protected override void OnFrame()
    {
        // Images in a pool are on no canvas, and have no position on the screen.
        if (TargetImage == null || Loop && TargetImage.SceneObject.GetInParents<Canvas>(true) == null) return;
        var time = Loop ? (Clock.RealNow + FromTopToBottom * TargetImage.RectTransform.OnScreen().Center.Y / Display.Size.Y) % Every : Clock.RealNow - _start - Delay;
        if (time < 0) return;
        if (time > Duration || Get<Button>() is { Interactable: false } || this.HasStyle(CostButton.Grey))
        {
            Reset();
            Enabled &= Loop;
            return;
        }
        SetupMaterial();
        _sheenMaterial?.Set(_timeSliderPropertyId, time / Duration);
    }

    protected override void OnDisabled()
    {
        Reset();
        // The image may show something ordinary next, so that the light must not come again.
        if (!Loop) _start = float.MinValue;
    }
}
