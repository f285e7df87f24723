using Engine;

namespace KalnClient;

/// <summary>Changes a value of a model's materials for a while. Other models with the same materials stay as they are.</summary>
public sealed class ShaderPropertySetter : Behaviour
{
    private static readonly Curve _dying = new((0, 1), (0.3f, 0.85f), (1, 0));

    private Renderer[] _renderers = [];
    private int _property;
    private float _time;

    public string PropertyID { set => _property = Shader.Id(value); }
    public Curve Curve1 { get; set; } = _dying;
    public float Duration { get; set; } = 1;

    /// <summary>It is white as if it were made of light, and then itself.</summary>
    public static void Kindle(SceneObject model, float seconds)
    {
        var it = model.Add<ShaderPropertySetter>();
        (it.PropertyID, it.Duration) = ("_Overbright", seconds);
        it.EvaluateCurves(0);
    }

    protected override void OnFrame()
    {
        _time += Clock.Delta;
        EvaluateCurves(_time / Duration);
        if (_time < Duration) return;
        foreach (var renderer in _renderers) renderer.Block.Remove(_property);
        Destroy(this);
    }

    private void EvaluateCurves(float normalizedT)
    {
        if (_renderers.Length == 0) _renderers = [.. GetInChildren<SkinnedMeshRenderer>()];
        foreach (var renderer in _renderers) renderer.Block[_property] = Curve1.At(normalizedT);
    }
}
