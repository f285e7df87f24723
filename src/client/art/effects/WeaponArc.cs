using System.Collections.Concurrent;
using Engine;

namespace Art;

/// <summary>The bright trace of a weapon's blow. It sweeps from behind the attacker's shoulder through the struck unit, stands for a moment and fades. The depth axis points away from the attacker.</summary>
internal sealed class WeaponArc : Behaviour
{
    private const float Sweeps = 0.09f, Lasts = 0.3f, Radius = 2.5f, Span = 125, Ahead = 1.8f;
    private static readonly int _tint = Shader.Id("_Color");
    private static readonly ConcurrentDictionary<Color, Mesh> _meshes = [];

    [Setting] private float _pace = 1;
    [Setting] private Vector3 _home;
    private MeshRenderer? _renderer;
    private float _age;
    private int _side = 1;

    public static void AddTo(Transform effect, Color color, float size, float pace)
    {
        SceneObject arc = new("Arc", typeof(MeshFilter), typeof(MeshRenderer));
        arc.Transform.SetParent(effect, false);
        arc.Transform.LocalScale = new(size);
        (arc.Get<MeshFilter>()!.SharedMesh, arc.Get<MeshRenderer>()!.SharedMaterial, arc.Get<MeshRenderer>()!.SortingOrder) = (_meshes.GetOrAdd(color, MakeMesh), Materials.Mark, 6);
        var made = arc.Add<WeaponArc>();
        (made._pace, made._home) = (pace, new Vector3(0, 1.7f, -2.1f) * size);
    }

    protected override void OnEnabled()
    {
        // Several blows in a row come from both sides.
        (_age, _side, _renderer) = (0, -_side, Get<MeshRenderer>());
        Show();
    }

    protected override void OnFrame()
    {
        _age += Clock.Delta / _pace;
        Show();
    }

    private void Show()
    {
        var (swept, left) = (Math.Clamp(_age / Sweeps, 0, 1), Math.Clamp((Lasts - _age) / (Lasts - Sweeps), 0, 1));
        // The weapon comes down aslant.
        Transform.LocalRotation = Turn.About(Vector3.UnitZ, -24 * _side) * Turn.About(Vector3.UnitY, _side * (110 * swept - 85));
        Transform.LocalPosition = _home;
        // It is drawn before the body that it cuts.
        if (Camera.Main is { } camera) Transform.Position += Vector3.Normalize(camera.Transform.Position - Transform.Position) * Ahead;
        var size = MathF.Abs(Transform.LocalScale.Y);
        Transform.LocalScale = new(size * _side, size, size);
        _renderer!.Enabled = left > 0;
        _renderer.Block[_tint] = Color.White.WithAlpha(MathF.Min(1, left * 1.6f));
    }

    /// <summary>Makes a crescent that is thick where the weapon is, and thin where it came from, on a wider one of ink.</summary>
    private static Mesh MakeMesh(Color color)
    {
        const int steps = 20;
        LightShape shape = new();
        foreach (var (tone, more, high) in new[] { (Palette.Ink, 0.1f, 0f), (color, 0, 0.02f) })
        {
            Vector3[] outer = new Vector3[steps + 1], inner = new Vector3[steps + 1];
            for (var i = 0; i <= steps; i++)
            {
                var along = i / (float)steps;
                var thick = 0.95f * MathF.Pow(along, 1.2f) * MathF.Sqrt(MathF.Min(1, (1 - along) * 7)) + more;
                var (sin, cos) = MathF.SinCos((along * Span - Span * 0.8f) * MathF.PI / 180);
                (outer[i], inner[i]) = (new Vector3(sin * (Radius + more), high, cos * (Radius + more)), new Vector3(sin * (Radius - thick), high, cos * (Radius - thick)));
            }
            for (var i = 0; i < steps; i++) shape.Quad(outer[i], inner[i], inner[i + 1], outer[i + 1], Tone(i), Tone(i + 1));

            Color Tone(int i) => tone.WithAlpha(MathF.Min(1, i * 2f / steps));
        }
        return shape.Build("Arc");
    }
}
