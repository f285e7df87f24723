using System.Collections;
using Engine;
using Engine.Views;

namespace KalnClient;

// Small components that change the drawing of an object over time

/// <summary>Fades all objects below its own in and out. None becomes more visible than it was made.</summary>
public sealed class FadeOverTime : Behaviour
{
    /// <summary>In seconds, as all times.</summary>
    public float fadeInDelay, fadeTime = 0.5f, fadeOutDelay = 1, fadeOutTime = 0.5f;
    public bool fadeInOnStart = true, fadeOutOnStart;

    /// <summary>The name of the colour whose alpha fades.</summary>
    public string shaderProperty = "_Color";

    /// <summary>Called when the objects have faded out.</summary>
    public Action? OnFinishedDelegate;

    private (Renderer Renderer, Material Shared, Color Color)[]? _renderers;
    private float _level, _speed;

    public void Init()
    {
        if (_renderers != null) return;
        var property = Shader.Id(shaderProperty);
        _renderers = [.. GetInChildren<Renderer>().Where(it => it.SharedMaterial?.Has(property) == true).Select(it => (it, it.SharedMaterial!, it.SharedMaterial!.Get<Color>(property)))];
        if (fadeInOnStart) Show(false);
        else _level = MaxAlpha();
    }

    /// <summary>Returns the alpha of the part that is most visible at the moment.</summary>
    public float MaxAlpha()
    {
        var (property, most) = (Shader.Id(shaderProperty), 0f);
        foreach (var (renderer, _, _) in _renderers ?? []) if (renderer != null && renderer.SharedMaterial is { } now) most = MathF.Max(most, now.Get<Color>(property).A);
        return most;
    }

    /// <summary>Fades in from the present alpha.</summary>
    public void FadeIn() => Begin(fadeTime);
    public void FadeOut() => Begin(-fadeOutTime);

    public IEnumerator StartFadeInDelayed() => After(fadeInDelay, FadeIn);
    public IEnumerator StartFadeOutDelayed() => After(fadeOutDelay, FadeOut);

    /// <summary>Starts to fade, and lasts until that is over or the next fade takes its place.</summary>
    /// <param name="fadingOutTime">In seconds; below 0 to fade out.</param>
    public IEnumerator FadeSequence(float fadingOutTime)
    {
        Begin(fadingOutTime);
        for (var speed = _speed; _speed == speed;) yield return null;
    }

    protected override void OnStarted()
    {
        Init();
        if (fadeInOnStart) Run(StartFadeInDelayed());
        if (fadeOutOnStart) Run(StartFadeOutDelayed());
    }

    protected override void OnFrame()
    {
        if (_speed == 0) return;
        var fades = _speed < 0;
        _level += _speed * Clock.Delta;
        if (fades ? _level > 0 : _level < 1)
        {
            Write();
            return;
        }
        foreach (var (renderer, shared, _) in _renderers!)
            if (renderer != null) renderer.SharedMaterial = shared;
        (_speed, _level) = (0, fades ? 0 : 1);
        if (!fades) return;
        Show(false);
        OnFinishedDelegate?.Invoke();
    }

    /// <param name="seconds">The time to fade in; below 0 to fade out, also with -0.</param>
    private void Begin(float seconds)
    {
        Init();
        _speed = 1 / MathF.CopySign(MathF.Max(MathF.Abs(seconds), 0.001f), seconds);
        if (_speed < 0) return;
        // The alpha is set at once, as the next frame may be drawn before this object's turn.
        Write();
        Show(true);
    }

    private void Write()
    {
        var property = Shader.Id(shaderProperty);
        foreach (var (renderer, _, color) in _renderers!)
            if (renderer != null) renderer.Material!.Set(property, color.WithAlpha(Math.Clamp(MathF.Min(color.A, _level), 0, 1)));
    }

    private void Show(bool isShown)
    {
        foreach (var (renderer, _, _) in _renderers!) if (renderer != null) renderer.Enabled = isShown;
    }

    internal static IEnumerator After(float seconds, Action action)
    {
        if (seconds > 0) yield return new WaitSeconds(seconds);
        action();
    }
}

/// <summary>Fades a light out, or in.</summary>
public sealed class LightFade : Behaviour
{
    public float fadeToIntensity, fadeDuration = 1;

    public void Fade(float targetIntensity, float duration)
    {
        if (Get<Light>() is { } light) Tween.To(light, () => light.Intensity, value => light.Intensity = value, targetIntensity, duration, Ease.Linear);
    }

    protected override void OnCreated() => Fade(fadeToIntensity, fadeDuration);
}

/// <summary>Lets a light flicker like a fire.</summary>
public sealed class LightFlicker : Behaviour
{
    public float minIntensity = 0.25f, maxIntensity = 0.5f, frequency = 1;
    private float _random;

    protected override void OnStarted() => _random = Rng.Range(0, 65535f);
    protected override void OnFrame() =>
        Get<Light>()!.Intensity = minIntensity + Math.Clamp(Maths.Perlin(_random, Clock.Now * frequency), 0, 1) * (maxIntensity - minIntensity);
}

/// <summary>Lets a light swell and fade evenly.</summary>
public sealed class LightPulse : Behaviour
{
    public float intensityRange = 4, minimumIntensity = 1, frequency = 1;

    protected override void OnFrame()
    {
        var length = intensityRange - minimumIntensity;
        Get<Light>()!.Intensity = length <= 0 ? 0 : length - MathF.Abs(length - Clock.Now * frequency % (2 * length));
    }
}

/// <summary>Moves a texture over its object.</summary>
public sealed class ScrollTexture : Behaviour
{
    public string property = "_MainTex";
    public float scrollSpeedX = 0.5f, scrollSpeedY, startOffsetX, startOffsetY;
    private Vector2 _size, _offset;

    /// <summary>The texture starts at the place that the material has.</summary>
    protected override void OnStarted()
    {
        var window = Get<Renderer>()?.Material?.Window(Shader.Id(property)) ?? new(1, 1, 0, 0);
        (_size, _offset) = (new(window.X, window.Y), new Vector2(window.Z, window.W) + new Vector2(startOffsetX, startOffsetY));
    }

    protected override void OnFixedStep()
    {
        _offset += new Vector2(scrollSpeedX, scrollSpeedY) * Clock.FixedStep;
        Get<Renderer>()?.Material?.SetWindow(Shader.Id(property), _size, _offset);
    }
}

/// <summary>Gives its object one of several colours at random.</summary>
public sealed class RandomColor : Behaviour
{
    public Color[] colors = [];

    protected override void OnStarted()
    {
        if (colors.Length == 0) return;
        var color = colors[Rng.Range(0, colors.Length)];
        Get<Renderer>()?.Material?.Set(Shader.Id("_TintColor"), color);
        if (Get<SpriteRenderer>() is { } sprite) sprite.Color = color;
    }
}

/// <summary>Lets a clip change a value of an image's material. The image gets a material of its own.</summary>
public sealed class UIMaterialModifier : Behaviour
{
    private static readonly int _center = Shader.Id("_Center");

    public float split = 0.01f;
    private Material? _own;

    public void CloneMaterial()
    {
        if (Get<Image>() is { Material: { } material } image && material.Has(_center)) image.Material = _own = Clone(material);
    }

    public void AdjustMaterial(float split)
    {
        if (_own != null && _own.Get<float>(_center) != split) _own.Set(_center, split);
    }

    protected override void OnFrame()
    {
        if (Get<Image>()?.Material != _own) CloneMaterial();
        AdjustMaterial(split);
    }
}

/// <summary>Lets a clip colour a text.</summary>
public sealed class TextMeshAnimateAlpha : Behaviour
{
    public TextMesh? textMesh;
    public Color color = Color.White;

    protected override void OnFrame()
    {
        if (textMesh != null) textMesh.Color = color;
    }
}

/// <summary>Shows its object after a delay.</summary>
public sealed class RenderDelay : Behaviour
{
    public float startDelay;

    public IEnumerator Delay() => FadeOverTime.After(startDelay, () => Show(true));

    protected override void OnStarted()
    {
        Show(false);
        Run(Delay());
    }

    private void Show(bool isShown)
    {
        if (Get<MeshRenderer>() is { } renderer) renderer.Enabled = isShown;
    }
}

/// <summary>Plays one of its clips at random.</summary>
public sealed class RandomAnimation : Behaviour
{
    public ClipPlayer? anim;

    /// <summary>The names of the clips; empty for all of them.</summary>
    public List<string> animations = [];

    protected override void OnStarted()
    {
        if ((anim == null ? Get<ClipPlayer>() : anim) is not { } player) return;
        var names = animations.Count > 0 ? animations : [.. player.States.Select(state => state.Clip.Name)];
        if (names.Count == 0) return;
        var name = names[Rng.Range(0, names.Count)];
        if (player[name] is { } state) state.Wrap = WrapMode.Once;
        player.Play(name);
    }
}

/// <summary>Draws the shadow of a text in the scene.</summary>
public sealed class TextMeshShadow : Behaviour
{
    public TextMesh? text;
    public Vector3 offset = new(0.05f, -0.05f, 0.05f);
    public bool updating = true;

    protected override void OnFixedStep()
    {
        if (!updating || text == null || Get<TextMesh>() is not { } own) return;
        (own.Text, own.Transform.Position) = (text.Text, text.Transform.Position + offset);
    }
}

/// <summary>Puts an outline and a shadow behind a text in the scene.</summary>
public sealed class TextMeshShadowOutline : Behaviour
{
    private const float Step = 0.1f;
    private static readonly Vector3[] _directions = [new(0, 1, 0), new(1, 1, 0), new(1, 0, 0), new(1, -1, 0), new(0, -1, 0), new(-1, -1, 0), new(-1, 0, 0), new(-1, 1, 0)];

    public Color color = Color.Black;
    public Vector3 shadowDistance = new(2, -4, 0), offset;
    public float outlineWidth = 1;

    /// <summary>Whether the text can change, so that the copies have to be updated.</summary>
    public bool updateText;

    /// <summary>Whether all other objects below the text are removed with its outline.</summary>
    public bool forceRemoveChildTexts;
    private readonly List<TextMesh> _textMeshes = [];
    private SceneObject? _group;
    private bool _isThinned;

    protected override void OnEnabled()
    {
        if (_group != null || Get<TextMesh>() is not { } own) return;
        _group = new("OutlineGroup");
        _group.Transform.SetParent(Transform, false);
        foreach (var place in _directions.Select(direction => direction * outlineWidth).Prepend(shadowDistance))
        {
            var copy = new SceneObject(SceneObject.Name + "_Outline") { Layer = SceneObject.Layer }.Add<TextMesh>();
            copy.Transform.SetParent(_group.Transform, false);
            (copy.Transform.LocalPosition, copy.Size, copy.SharedMaterial, copy.SortingOrder) = (offset + place * Step, own.Size, own.SharedMaterial, own.SortingOrder - 1);
            _textMeshes.Add(copy);
        }
        // Nine copies behind a fading text would be more visible than the text itself, so all of them are made more transparent, but only once.
        if (!_isThinned) own.Color = own.Color.WithAlpha(own.Color.A * own.Color.A);
        _isThinned = true;
        Refresh(own);
    }

    protected override void OnFrame()
    {
        if (updateText && Get<TextMesh>() is { } own) Refresh(own);
    }

    protected override void OnDisabled()
    {
        Destroy(_group);
        _group = null;
        _textMeshes.Clear();
        if (!forceRemoveChildTexts) return;
        foreach (var child in Transform) Destroy(child.SceneObject);
    }

    private void Refresh(TextMesh own)
    {
        foreach (var copy in _textMeshes) (copy.Text, copy.Color) = (own.Text, color.WithAlpha(own.Color.A));
    }
}

/// <summary>Gives effects the colour of a unit's rarity. All objects with the same materials change as well.</summary>
public sealed class FxShaderSetRarityColor : Behaviour
{
    public KalnBattle.Rarity UnitRarity;
    public List<Renderer> FxRenderers = [];

    public void SetRarityColor()
    {
        foreach (var renderer in FxRenderers) renderer?.SharedMaterial?.Set(Shader.Id("_Color"), Theme.Color($"{UnitRarity}".ToLowerInvariant()));
    }

    protected override void OnEnabled() => SetRarityColor();
}
