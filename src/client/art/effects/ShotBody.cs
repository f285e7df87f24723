using System.Collections.Concurrent;
using Engine;

namespace Art;

/// <summary>
/// The body of a shot, which points where it flies and shows its broad side to the camera. Each element has a shape of its own, so that a still picture tells what is coming: a ball of fire, a splinter of ice, a drop of poison, a bullet.
/// </summary>
internal sealed class ShotBody : Behaviour
{
    private const float Rim = 0.13f, LeastWay = 0.01f;

    /// <summary>How far the colour, the light and the heart of a body reach to its edge.</summary>
    private const float OfLight = 0.66f, OfHeart = 0.36f;

    private static readonly Vector2[] _flame = Mirror([(0, 0.62f), (0.33f, 0.52f), (0.56f, 0.22f), (0.6f, -0.1f), (0.52f, -0.42f), (0.62f, -1.15f), (0.28f, -0.82f), (0, -2)]),
        _splinter = Mirror([(0, 1.25f), (0.4f, 0.35f), (0.34f, -0.5f), (0, -1.35f)]),
        _drop = Mirror([(0, 0.6f), (0.32f, 0.5f), (0.53f, 0.2f), (0.54f, -0.1f), (0.36f, -0.55f), (0.14f, -1.05f), (0, -1.6f)]),
        _star = Mirror([(0, 1.15f), (0.2f, 0.3f), (0.7f, 0), (0.2f, -0.3f), (0, -1.8f)]),
        _dart = Mirror([(0, 1.2f), (0.44f, 0.1f), (0.5f, -0.7f), (0.16f, -0.45f), (0, -1.5f)]),
        _bullet = Mirror([(0, 0.8f), (0.2f, 0.62f), (0.32f, 0.25f), (0.34f, -0.62f), (0, -0.66f)]);

    private static readonly ConcurrentDictionary<(Element, bool), Mesh> _meshes = [];
    private Vector3 _before;

    /// <param name="isBullet">Whether a gun has fired it.</param>
    public static void AddTo(Transform shot, Element element, bool isBullet, float size, int order)
    {
        SceneObject body = new("Body", typeof(MeshFilter), typeof(MeshRenderer));
        body.Transform.SetParent(shot, false);
        body.Transform.LocalScale = new(size);
        (body.Get<MeshRenderer>()!.SharedMaterial, body.Get<MeshRenderer>()!.SortingOrder) = (Materials.Mark, order);
        body.Get<MeshFilter>()!.SharedMesh = _meshes.GetOrAdd((element, isBullet), static of => MakeMesh(of.Item1, of.Item2));
        body.Add<ShotBody>();
    }

    protected override void OnEnabled()
    {
        _before = Transform.Position;
        Get<MeshRenderer>()!.Enabled = false;
    }

    protected override void OnLateFrame()
    {
        var way = Transform.Position - _before;
        var flies = way.LengthSquared() >= LeastWay * LeastWay;
        // A body that has struck is gone at once, while its light fades. A hit that holds the battle also holds shots.
        if (flies || Clock.Delta > 0) Get<MeshRenderer>()!.Enabled = flies;
        if (!flies) return;
        _before = Transform.Position;
        Transform.Rotation = Turn.Towards(way, Camera.Main is { } camera ? -camera.Transform.Forward : Vector3.UnitY);
    }

    private static Vector2[] Mirror((float X, float Y)[] half) =>
        [.. half.Select(static it => new Vector2(it.X, it.Y)), .. half.Reverse().Where(static it => it.X > 0).Select(static it => new Vector2(-it.X, it.Y))];

    private static Mesh MakeMesh(Element element, bool isBullet)
    {
        var outline = isBullet ? _bullet : element switch
        {
            Element.Fire => _flame, Element.Cold => _splinter, Element.Toxic or Element.Nature => _drop, Element.Holy or Element.Energy or Element.Psychic or Element.Plasma => _star, _ => _dart,
        };
        var color = element == Element.Steel ? Color.Rgb(0xF2A02C) : Palette.Of(element);
        LightShape shape = new();
        Span<Vector3> edge = stackalloc Vector3[outline.Length], body = stackalloc Vector3[outline.Length], light = stackalloc Vector3[outline.Length], heart = stackalloc Vector3[outline.Length];
        for (var i = 0; i < outline.Length; i++)
        {
            var (at, last, next) = (outline[i], outline[(i + outline.Length - 1) % outline.Length], outline[(i + 1) % outline.Length]);
            // The rim is as wide everywhere, and ends in points where the body does.
            var along = Vector2.Normalize(Vector2.Normalize(at - last) + Vector2.Normalize(next - at));
            var corner = MathF.Max(0.4f, Vector2.Dot(along, Vector2.Normalize(next - at)));
            var outwards = new Vector2(-along.Y, along.X) * (Rim / corner);
            (edge[i], body[i]) = (Flat(at + outwards), Flat(at));
            (light[i], heart[i]) = (Flat(at * OfLight + new Vector2(0, 0.05f)), Flat(at * OfHeart + new Vector2(0, 0.12f)));
        }
        var (middle, ink) = (Flat(new(0, 0)), Palette.Ink.Mix(color, 0.15f));
        shape.Fill(edge, middle, ink, ink);
        shape.Fill(body, middle, color, color);
        shape.Fill(light, Flat(new(0, 0.05f)), color.Light(0.45f), color.Light(0.45f));
        shape.Fill(heart, Flat(new(0, 0.12f)), Color.White, color.Light(0.9f));
        return shape.Build("Shot");

        static Vector3 Flat(Vector2 at) => new(at.X, 0, at.Y);
    }
}
