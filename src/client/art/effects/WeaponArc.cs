using System.Collections.Concurrent;
using System.Runtime.CompilerServices;
using Engine;

namespace Art;

/// <summary>The ways on which weapons reach a body.</summary>
internal enum Blow { Cut, Cleave, Slam, Claws, Thrust, Swirl }

/// <summary>
/// The way of a weapon's blow. It lies flat between attacker and victim, who is thrown back, so that it covers neither face. It sweeps along, and its end follows soon. The depth axis of the effect points away from the attacker.
/// </summary>
internal sealed class WeaponArc : Behaviour
{
    private const float Sweeps = 0.06f, Stands = 0.16f, Lasts = 0.33f, GivesWay = 0.2f, SamePlace = 1, Spin = 700;

    /// <summary>How far the way lies before the victim, and how far behind him and how low if the attacker stands further up the screen: there it would cover the face.</summary>
    private const float Before = 0.8f, AtFeet = 2f, Low = 0.6f;

    /// <summary>The number of shapes while the way grows, and while it becomes thin.</summary>
    private const int Growing = 4, Thinning = 5;

    /// <summary>The part of the way in which its light grows.</summary>
    private const float Tail = 0.45f;

    /// <summary>The places of the sparks along the way, how far they fly, and their lengths.</summary>
    private static readonly (float Along, float Far, float Length)[] _sparks = [(0.4f, 0.5f, 0.36f), (0.52f, 0.8f, 0.5f), (0.63f, 0.5f, 0.32f)];
    private static readonly ConcurrentDictionary<(Blow, Color), Mesh[]> _meshes = [];
    private static readonly ConditionalWeakTable<World, List<WeaponArc>> _all = [];

    [Setting] private float _pace = 1, _size = 1, _high;
    [Setting] private Blow _blow;
    [Setting] private Color _color;
    private List<WeaponArc> _others = [];
    private float _age;
    private int _side;

    public static void AddTo(Transform effect, Blow blow, Color color, float high, float size, float pace)
    {
        SceneObject arc = new("Arc", typeof(MeshFilter), typeof(MeshRenderer));
        arc.Transform.SetParent(effect, false);
        (arc.Get<MeshRenderer>()!.SharedMaterial, arc.Get<MeshRenderer>()!.SortingOrder) = (Materials.Mark, 6);
        var made = arc.Add<WeaponArc>();
        // A large blow would hide the neighbours, so it grows less than its effect.
        (made._pace, made._size, made._high, made._blow, made._color) = (pace, 0.55f + 0.3f * size, high, blow, color);
    }

    protected override void OnEnabled()
    {
        // It begins where the weapon comes from, which strikes from above in the picture.
        (_others, _age, _side) = (_all.GetOrCreateValue(World.Current), 0, Camera.Main is { } eye && Vector3.Dot(Transform.Parent!.Right, eye.Transform.Up) < 0 ? -1 : 1);
        // Of several blows in a row each crosses the one before, which gives way to it.
        foreach (var other in _others)
            if (Vector3.DistanceSquared(other.Transform.Parent!.Position, Transform.Parent!.Position) < SamePlace) (_side, other._age) = (-other._side, MathF.Max(other._age, GivesWay * other._pace));
        _others.Add(this);
        var down = Camera.Main is { } camera ? MathF.Max(0, -Vector3.Dot(Transform.Parent!.Forward, Vector3.Normalize(camera.Transform.Forward with { Y = 0 }))) : 0;
        Transform.LocalPosition = new(0, _high * (1 - Low * down), float.Lerp(-Before, AtFeet, down));
        Transform.LocalScale = new(_size * _side, _size, _size);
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
        if (stage >= Growing + Thinning) return;
        Get<MeshFilter>()!.SharedMesh = _meshes.GetOrAdd((_blow, _color), MakeMeshes)[stage];
        Transform.LocalAngles = _blow == Blow.Swirl ? new(0, -Spin * age, 0) : new(0, 0, _side * (_blow is Blow.Cut or Blow.Cleave or Blow.Slam ? 14 : 0));
    }

    private static Mesh[] MakeMeshes((Blow, Color) of) =>
    [
        .. Enumerable.Range(1, Growing).Select(i => MakeMesh(of, 0, i / (float)Growing, 1)),
        .. Enumerable.Range(0, Thinning).Select(i => MakeMesh(of, 0.6f * i / Thinning, 1, 1 - i / (float)Thinning)),
    ];

    /// <summary>Makes a part of the way. All its lines end in points.</summary>
    private static Mesh MakeMesh((Blow Blow, Color Color) of, float from, float to, float thick)
    {
        const int steps = 24;
        var (blow, color) = of;
        // A blade leaves a bright edge, drawn like the figures, and a little light behind it; what pierces leaves a sharp line.
        var isBlade = blow != Blow.Thrust;
        (float Out, Color Tone)[] tones = isBlade
            ? [(0.62f, Palette.Ink.WithAlpha(0)), (0.57f, Palette.Ink), (0.5f, Palette.Ink), (0.46f, color.Light(0.8f)), (0.34f, color.Light(0.8f)), (0.28f, color.Light(0.15f)), (-0.1f, color), (-0.16f, color.WithAlpha(0.5f)), (-0.75f, color.WithAlpha(0))]
            : [(0.78f, Palette.Ink), (0.5f, Palette.Ink), (0.5f, color), (0.25f, Color.White), (-0.25f, Color.White), (-0.5f, color), (-0.5f, Palette.Ink), (-0.78f, Palette.Ink)];
        LightShape shape = new();
        Span<Vector3> outer = stackalloc Vector3[steps + 1], inner = stackalloc Vector3[steps + 1];
        Span<Color> near = stackalloc Color[steps + 1], far = stackalloc Color[steps + 1];
        for (var line = 0; line < (blow switch { Blow.Claws => 3, Blow.Swirl => 2, _ => 1 }); line++)
            for (var tone = 0; tone + 1 < tones.Length; tone++)
            {
                if (tones[tone].Out == tones[tone + 1].Out) continue;
                for (var i = 0; i <= steps; i++)
                {
                    var along = i / (float)steps;
                    var (at, side, wide) = Way(blow, line, float.Lerp(from, to, along));
                    wide *= thick * MathF.Sin(MathF.PI * MathF.Pow(along, blow is Blow.Thrust or Blow.Slam ? 2 : 1.3f));
                    (outer[i], inner[i]) = (at + side * wide * tones[tone].Out, at + side * wide * tones[tone + 1].Out);
                    // The light is weakest where the blade has been first.
                    var light = isBlade ? MathF.Min(1, along / Tail) : 1;
                    (near[i], far[i]) = (tones[tone].Tone.WithAlpha(tones[tone].Tone.A * light), tones[tone + 1].Tone.WithAlpha(tones[tone + 1].Tone.A * light));
                }
                shape.Band(outer, inner, near, far);
            }
        if (blow is Blow.Cut or Blow.Cleave or Blow.Slam && to == 1) AddSparks(shape, of, from, thick);
        return shape.Build("Arc");
    }

    /// <summary>Adds a few sparks that fly on from the middle of the way, where the blade meets the body.</summary>
    private static void AddSparks(LightShape shape, (Blow Blow, Color Color) of, float flown, float thick)
    {
        foreach (var (along, far, length) in _sparks)
        {
            var (at, side, wide) = Way(of.Blow, 0, along);
            var (middle, ahead, across) = (at + side * (0.6f * wide + far * (0.3f + 1.5f * flown)), side * length * thick, new Vector3(side.Z, 0, -side.X) * 0.07f);
            shape.Fill([middle + 1.3f * ahead, middle + 4 * across, middle - 1.6f * ahead, middle - 4 * across], middle, of.Color, of.Color.WithAlpha(0));
            shape.Fill([middle + ahead, middle + across, middle - ahead, middle - across], middle, Color.White, Color.White);
        }
    }

    /// <summary>Returns a place on the way, the direction across it, and its width.</summary>
    private static (Vector3 At, Vector3 Side, float Wide) Way(Blow blow, int line, float along)
    {
        if (blow == Blow.Thrust) return (new(0, 0.1f, float.Lerp(-3, 1.6f, along)), Vector3.UnitX, 1.15f);
        if (blow == Blow.Claws) return (new(float.Lerp(-1.6f, 1.6f, along), 0, 0.85f * (line - 1) + 0.9f * along - 0.9f), Vector3.UnitZ, 0.62f);
        var (span, radius, before, wide) = blow switch
        {
            Blow.Cut => (160f, 2.6f, 2.25f, 1.9f), Blow.Cleave => (170f, 2.8f, 2.4f, 2.5f), Blow.Slam => (150f, 2.6f, 2.3f, 2.6f),
            _ => (230f, 0.5f + 1.9f * along, 0, 1.3f),
        };
        var (sin, cos) = MathF.SinCos(((0.5f - along) * span + (blow == Blow.Swirl ? 180 * line : 0)) * MathF.PI / 180);
        Vector3 side = new(sin, 0, cos);
        return (side * radius - new Vector3(0, 0, before), side, wide);
    }
}
