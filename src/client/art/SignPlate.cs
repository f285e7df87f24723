using Engine;

namespace Art;

/// <summary>Shows an ability's object on a dark plate that faces the player, with a tail that points to its unit. Other units never cover it. It has no bright rim, which would make a button of it.</summary>
public sealed class SignPlate : Behaviour
{
    /// <summary>The radius of the plate, in units of the world.</summary>
    public const float Radius = 1.75f;

    private const float Pop = 0.09f, Go = 0.12f, Seconds = 0.9f, Corners = 28, TailWidth = 0.62f, Rim = 0.2f, Longest = 2.95f, Widest = 3.3f, Flat = 0.3f, Thin = 0.1f;

    private static readonly int _alpha = Shader.Id("_Alpha"), _shade = Shader.Id("_Shade");
    private static readonly object _solid = 1f, _none = 0f;

    [Setting] private Transform? _tail;
    [Setting] private string _thing = "";
    private float _age, _size;

    /// <summary>Makes a plate, which ends by itself.</summary>
    public static SceneObject Get(string thing, Element element)
    {
        SceneObject root = new($"Sign of {thing}, {element}");
        var color = Palette.Of(element);
        Paint rim = new(Palette.Ink, 0, 0.3f), face = new(Palette.Ink.Mix(color, 0.3f), 0, 0.4f);
        var tail = Add("Tail", solid =>
        {
            // The tail runs from the middle of the plate to its end at 1.
            solid.Slab(rim, rim, Thin, 0.01f, new(0, -TailWidth - Rim), new(1, -0.06f), new(1, 0.06f), new(0, TailWidth + Rim));
            using (solid.At(new(0, 0, Thin))) solid.Slab(face, face, Thin, 0.01f, new(0, -TailWidth), new(0.94f, -0.02f), new(0.94f, 0.02f), new(0, TailWidth));
        });
        Add("Plate", solid =>
        {
            foreach (var (paint, radius, depth) in new[] { (rim, Radius, 0.05f), (face, Radius - 0.12f, 0.19f) })
                using (solid.At(new(0, 0, depth))) solid.Slab(paint, paint, Thin, 0.01f, [.. Enumerable.Range(0, (int)Corners).Select(i => MathF.SinCos(i / Corners * MathF.Tau)).Select(at => new Vector2(at.Cos, at.Sin) * radius)]);
        });
        var body = PropArt.AddBody(root, thing, element);
        // Large objects fill the plate, and long ones reach from edge to edge.
        var (low, high) = (new Vector2(float.MaxValue), new Vector2(float.MinValue));
        foreach (var corner in body.Get<MeshFilter>()!.SharedMesh!.Vertices) (low, high) = (Vector2.Min(low, new(corner.X, corner.Y)), Vector2.Max(high, new(corner.X, corner.Y)));
        var (whole, middle) = (high - low, (low + high) / 2);
        var size = MathF.Min(Longest / MathF.Max(whole.X, whole.Y), Widest / whole.Length());
        (body.LocalPosition, body.LocalScale) = (new(-middle * size, -1), new(size, size, Flat));
        var plate = root.Add<SignPlate>();
        (plate._tail, plate._thing) = (tail, thing);
        return root;

        Transform Add(string name, Action<Solid> build)
        {
            Solid solid = new(0.7f);
            using (solid.In(Matrix4x4.CreateScale(1, 1, -1))) build(solid);
            return PropArt.AddBody(root, solid.Bake(name, ownShade: _ => 1));
        }
    }

    /// <summary>The unit and its ability that the plate tells of.</summary>
    public (object? Owner, string Ability) About { get; set; }

    /// <summary>The object on the plate.</summary>
    public string Thing => _thing;

    /// <summary>Keeps the plate for as long as if it had appeared just now.</summary>
    public void Stay() => _age = MathF.Min(_age, Pop);

    /// <summary>Lets the plate go now.</summary>
    public void Leave() => _age = MathF.Max(_age, Seconds - Go);

    /// <param name="way">The way from the middle of the plate to its unit, right and up as the player sees it.</param>
    /// <param name="size">The size of the plate; 1 is the usual one.</param>
    public void Point(Vector2 way, float size)
    {
        _size = size;
        if (_tail is { } tail)
            (tail.LocalRotation, tail.LocalScale) = (Turn.About(Vector3.UnitZ, MathF.Atan2(way.Y, way.X) * 180 / MathF.PI), new(MathF.Max(Radius, way.Length() / size), 1, 1));
        Show();
    }

    protected override void OnEnabled()
    {
        // A value of its own tells the renderer that the plate moves.
        foreach (var renderer in GetInChildren<MeshRenderer>()) (renderer.Block[_alpha], renderer.Block[_shade]) = (_solid, _none);
        _age = 0;
    }

    protected override void OnFrame()
    {
        _age += Clock.Delta;
        if (_age >= Seconds) KalnClient.EffectPool.Release(SceneObject);
        else Show();
    }

    private void Show() => Transform.LocalScale = new(_size * MathF.Max(0.01f, MathF.Min(1, MathF.Min(_age / Pop, (Seconds - _age) / Go))));
}
