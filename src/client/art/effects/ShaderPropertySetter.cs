using System.Collections;
using Engine;

namespace KalnClient;

/// <summary>Sets one value of a material: once, at random, or along curves again and again.</summary>
public sealed class ShaderPropertySetter : Behaviour
{
    public enum SetMode { Animate = 0, Set = 1, Randomize = 2 }
    public enum ModeEnum { Image = 0, Mesh = 1 }
    public enum PropertyTypeEnum { Float = 0, Vector = 1, Color = 2, Texture = 3 }

    public SetMode setMode;
    public ModeEnum Mode;
    public Image? Image;

    /// <summary>The setter whose material is changed; null for a material of its own.</summary>
    public ShaderPropertySetter? SharedMaterial;

    /// <summary>Whether the image gets a copy of its material, so that other images with the same one stay as they are. Meshes always have their own.</summary>
    public bool InstantiateMaterial;
    public Renderer? renderer;
    public string PropertyID = "_Color";
    public PropertyTypeEnum PropertyType;

    /// <summary>The values over the time from 0 to 1. Single numbers only need the first curve.</summary>
    public Curve Curve1 = Curve.Linear(0, 1), Curve2 = Curve.Linear(0, 1), Curve3 = Curve.Linear(0, 1), Curve4 = Curve.Linear(0, 1);
    public Gradient colorGradient = new();
    public Texture? texture;

    /// <summary>In seconds.</summary>
    public float Duration = 1, DelayBetweenCycles;
    private Material? _renderingMaterial, _own;

    public Material? RenderingMaterial => _renderingMaterial == null ? GetMaterial() : _renderingMaterial;

    public Material? GetMaterial()
    {
        if (SharedMaterial != null) return _renderingMaterial = SharedMaterial.RenderingMaterial;
        if (Mode == ModeEnum.Mesh) return _renderingMaterial = renderer == null ? null : renderer.Material;
        if (Image?.Material is { } material && InstantiateMaterial && material != _own)
        {
            Image.Material = _own = Clone(material);
            _own.Name = $"{material.Name}(instance)";
        }
        return _renderingMaterial = Image?.Material;
    }

    public void EvaluateCurves(float normalizedT)
    {
        if (RenderingMaterial is not { } material) return;
        object? value = PropertyType switch
        {
            PropertyTypeEnum.Float => Curve1.At(normalizedT),
            PropertyTypeEnum.Vector => new Vector4(Curve1.At(normalizedT), Curve2.At(normalizedT), Curve3.At(normalizedT), Curve4.At(normalizedT)),
            PropertyTypeEnum.Color => colorGradient.At(normalizedT), _ => texture,
        };
        if (value != null) material.Set(Shader.Id(PropertyID), value);
    }

    public IEnumerator Cycle()
    {
        while (true)
        {
            for (var t = 0f; t < Duration; t += Clock.Delta)
            {
                EvaluateCurves(t / Duration);
                yield return null;
            }
            if (_renderingMaterial == null) yield break;
            EvaluateCurves(1);
            yield return new WaitSeconds(DelayBetweenCycles);
        }
    }

    protected override void OnEnabled()
    {
        GetMaterial();
        if (setMode == SetMode.Animate && Duration > 0) Run(Cycle());
        else EvaluateCurves(setMode == SetMode.Randomize ? Rng.Value() : 0);
    }

    protected override void OnDisabled() => StopAll();
    protected override void OnDestroyed() => Destroy(_own);
}

/// <summary>Lets a model appear in white light, which fades to its own colours. Other models with the same materials stay as they are.</summary>
public sealed class Kindling : Behaviour
{
    private static readonly int _overbright = Shader.Id("_Overbright");
    private static readonly Curve _dying = new((0, 1), (0.3f, 0.85f), (1, 0));

    private Renderer[] _renderers = [];
    private float _time, _seconds;

    public static void Kindle(SceneObject model, float seconds)
    {
        var it = model.Add<Kindling>();
        (it._seconds, it._renderers) = (seconds, [.. model.GetInChildren<SkinnedMeshRenderer>()]);
        it.Show();
    }

    protected override void OnFrame()
    {
        _time += Clock.Delta;
        Show();
        if (_time < _seconds) return;
        foreach (var renderer in _renderers) renderer.Block.Remove(_overbright);
        Destroy(this);
    }

    private void Show()
    {
        foreach (var renderer in _renderers) renderer.Block[_overbright] = _dying.At(_time / _seconds);
    }
}
