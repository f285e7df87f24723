using System.Collections.Concurrent;
using System.Runtime.CompilerServices;
using Engine;

namespace Art;

/// <summary>
/// The cut of a weapon's blow: a thick crescent that faces the player and is bent the way the blow goes. It sweeps through the struck unit, stands for a moment and becomes thin. The depth axis of the effect points away from the attacker.
/// </summary>
internal sealed class WeaponArc : Behaviour
{
    private const float Sweeps = 0.07f, Stands = 0.25f, Lasts = 0.36f, GivesWay = 0.3f, Radius = 2.2f, Thick = 1.35f, Span = 156, Slant = 20, High = 2, Before = 0.3f, Ahead = 2.2f, SamePlace = 1;

    /// <summary>The number of shapes while the crescent grows, and while it becomes thin.</summary>
    private const int Growing = 4, Thinning = 5;
    private static readonly ConcurrentDictionary<Color, Mesh[]> _meshes = [];
    private static readonly ConditionalWeakTable<World, List<WeaponArc>> _all = [];

    [Setting] private float _pace = 1, _size = 1;
    [Setting] private Color _color;
    private List<WeaponArc> _others = [];
    private float _age;
    private int _side;

    public static void AddTo(Transform effect, Color color, float size, float pace)
    {
        SceneObject arc = new("Arc", typeof(MeshFilter), typeof(MeshRenderer));
        arc.Transform.SetParent(effect, false);
        (arc.Get<MeshRenderer>()!.SharedMaterial, arc.Get<MeshRenderer>()!.SortingOrder) = (Materials.Mark, 6);
        var made = arc.Add<WeaponArc>();
        // A large cut would hide the neighbours, so it grows less than its effect.
        (made._pace, made._size, made._color) = (pace, 0.55f + 0.3f * size, color);
    }

    protected override void OnEnabled()
    {
        (_others, _age, _side) = (_all.GetOrCreateValue(World.Current), 0, 1);
        // Of several blows in a row each crosses the one before, which gives way to it.
        foreach (var other in _others)
            if (Vector3.DistanceSquared(other.Transform.Parent!.Position, Transform.Parent!.Position) < SamePlace) (_side, other._age) = (-other._side, MathF.Max(other._age, GivesWay * other._pace));
        _others.Add(this);
        Show();
    }

    protected override void OnDisabled() => _others.Remove(this);

    protected override void OnFrame()
    {
        // It is also drawn while a hit holds the battle.
        _age += Clock.Flow;
        Show();
    }

    private void Show()
    {
        var age = _age / _pace;
        var stage = age < Sweeps ? (int)(age / Sweeps * Growing) : Growing + (int)(Math.Clamp((age - Stands) / (Lasts - Stands), 0, 1) * Thinning);
        Get<MeshRenderer>()!.Enabled = stage < Growing + Thinning;
        if (stage >= Growing + Thinning || Camera.Main is not { } camera) return;
        Get<MeshFilter>()!.SharedMesh = _meshes.GetOrAdd(_color, MakeMeshes)[stage];
        var (effect, view) = (Transform.Parent!, camera.Transform.Rotation);
        var way = Vector3.Transform(effect.Forward, Quaternion.Inverse(view));
        Transform.Rotation = view * Turn.About(Vector3.UnitZ, MathF.Atan2(way.Y, way.X) * 180 / MathF.PI - Slant * _side);
        Transform.LocalScale = new(_size, _size * _side, _size);
        var middle = effect.Position + new Vector3(0, High * _size * effect.LocalScale.Y, 0) - effect.Forward * Before;
        // It is drawn before the body that it cuts.
        Transform.Position = middle + Vector3.Normalize(camera.Transform.Position - middle) * Ahead;
    }

    private static Mesh[] MakeMeshes(Color color) =>
    [
        .. Enumerable.Range(1, Growing).Select(i => MakeMesh(color, 0, i / (float)Growing, 1)),
        .. Enumerable.Range(0, Thinning).Select(i => MakeMesh(color, 0.5f * i / Thinning, 1, 1 - i / (float)Thinning)),
    ];

    /// <summary>Makes a part of the crescent, which ends in points: white within the colour, on ink.</summary>
    private static Mesh MakeMesh(Color color, float from, float to, float thick)
    {
        const int steps = 24;
        LightShape shape = new();
        Span<Vector3> outer = stackalloc Vector3[steps + 1], inner = stackalloc Vector3[steps + 1];
        foreach (var (tone, share, more, near) in new[] { (Palette.Ink, 1f, 0.09f, 0f), (color, 1, 0, -0.01f), (Color.White, 0.46f, 0, -0.02f) })
        {
            for (var i = 0; i <= steps; i++)
            {
                var along = i / (float)steps;
                var (sin, cos) = MathF.SinCos((0.5f - float.Lerp(from, to, along)) * (Span + more * 60) * MathF.PI / 180);
                var wide = Thick * thick * share * MathF.Pow(MathF.Sin(MathF.PI * MathF.Pow(along, 1.2f)), 1.35f) + more * MathF.Min(1, 8 * MathF.Min(along, 1 - along));
                // The crescent's middle lies on the struck unit.
                (outer[i], inner[i]) = (new Vector3(cos * (Radius + wide * 0.4f) - Radius, sin * (Radius + wide * 0.4f), near), new Vector3(cos * (Radius - wide * 0.6f) - Radius, sin * (Radius - wide * 0.6f), near));
            }
            shape.Band(outer, inner, tone, tone, closed: false);
        }
        return shape.Build("Arc");
    }
}
