namespace Engine;

public readonly record struct Ray(Vector3 Origin, Vector3 Direction);

public readonly record struct Hit(Collider Collider, Vector3 Point, Vector3 Normal);

/// <summary>A body that rays and points can be compared with. Nothing here moves by itself.</summary>
[Listed]
public abstract class Collider : Behaviour
{
    /// <summary>Where a ray enters, in the object's own space, as a multiple of its direction; below 0 when it starts inside or misses.</summary>
    private protected abstract float Enter(Vector3 origin, Vector3 direction, out Vector3 normal);

    /// <summary>The point of the body nearest to another point, in the object's own space.</summary>
    private protected abstract Vector3 Nearest(Vector3 point);

    internal virtual bool Cast(Ray ray, out float distance, out Vector3 normal)
    {
        (distance, normal) = (0, default);
        var place = Transform.LocalToWorld;
        if (!Matrix4x4.Invert(place, out var inward)) return false;
        var t = Enter(Vector3.Transform(ray.Origin, inward), Vector3.TransformNormal(ray.Direction, inward), out var local);
        if (t < 0) return false;
        distance = t * ray.Direction.Length();
        normal = Vector3.Normalize(Vector3.TransformNormal(local, Matrix4x4.Transpose(inward)));
        return true;
    }

    internal bool Within(Vector3 center, float radius) => Vector3.Distance(Transform.ToWorld(Nearest(Transform.ToLocal(center))), center) <= radius;

    /// <summary>Where a ray enters a body that lies between pairs of planes. Reach is the distance of both planes of a pair from the middle.</summary>
    private protected static float Enter(ReadOnlySpan<(Vector3 Normal, float Reach)> planes, Vector3 origin, Vector3 direction, out Vector3 normal)
    {
        var (enter, leave) = (float.NegativeInfinity, float.PositiveInfinity);
        normal = default;
        foreach (var (n, reach) in planes)
        {
            var (height, steep) = (Vector3.Dot(origin, n), Vector3.Dot(direction, n));
            if (MathF.Abs(steep) < 1e-9f)
            {
                if (MathF.Abs(height) > reach) return -1;
                continue;
            }
            var (a, b) = ((-MathF.Sign(steep) * reach - height) / steep, (MathF.Sign(steep) * reach - height) / steep);
            if (a > enter) (enter, normal) = (a, n * -MathF.Sign(steep));
            leave = MathF.Min(leave, b);
        }
        return enter <= leave ? enter : -1;
    }
}

/// <summary>A box around the object's place.</summary>
public sealed class BoxCollider : Collider
{
    public Vector3 Size { get; set; } = Vector3.One;

    private protected override float Enter(Vector3 origin, Vector3 direction, out Vector3 normal) =>
        Enter([(Vector3.UnitX, Size.X / 2), (Vector3.UnitY, Size.Y / 2), (Vector3.UnitZ, Size.Z / 2)], origin, direction, out normal);
    private protected override Vector3 Nearest(Vector3 point) => Vector3.Clamp(point, -Size / 2, Size / 2);
}

public sealed class SphereCollider : Collider
{
    public float Radius { get; set; } = 0.5f;

    private protected override float Enter(Vector3 origin, Vector3 direction, out Vector3 normal)
    {
        normal = default;
        var (a, b, c) = (direction.LengthSquared(), Vector3.Dot(origin, direction), origin.LengthSquared() - Radius * Radius);
        var root = b * b - a * c;
        if (root < 0) return -1;
        var t = (-b - MathF.Sqrt(root)) / a;
        normal = Vector3.Normalize(origin + direction * t);
        return t;
    }

    private protected override Vector3 Nearest(Vector3 point) => point.Length() is var far && far > Radius ? point * (Radius / far) : point;
}

/// <summary>A hexagonal prism with two corners on the x axis. Its top lies at the object's height, the rest below.</summary>
public sealed class HexCollider : Collider
{
    private const float Half = 0.8660254f;

    /// <summary>The distance from the middle to a corner.</summary>
    public float Radius { get; set; } = 1;
    public float Height { get; set; } = 1;

    private protected override float Enter(Vector3 origin, Vector3 direction, out Vector3 normal) =>
        Enter([(Vector3.UnitY, Height / 2), (Vector3.UnitZ, Radius * Half), (new(Half, 0, 0.5f), Radius * Half), (new(Half, 0, -0.5f), Radius * Half)],
            origin + new Vector3(0, Height / 2, 0), direction, out normal);

    private protected override Vector3 Nearest(Vector3 point)
    {
        var height = Math.Clamp(point.Y, -Height, 0);
        var flat = new Vector3(point.X, 0, point.Z);
        // The point is moved back through every side that it lies outside of, and once more for the corners.
        for (var i = 0; i < 2; i++)
            foreach (var n in (ReadOnlySpan<Vector3>)[Vector3.UnitZ, new(Half, 0, 0.5f), new(Half, 0, -0.5f)])
                if (Vector3.Dot(flat, n) is var far && MathF.Abs(far) > Radius * Half) flat -= n * (far - MathF.Sign(far) * Radius * Half);
        return flat with { Y = height };
    }
}

/// <summary>Has the shape that other renderers draw at this moment. Each question looks at all their triangles, so ask few.</summary>
public sealed class FigureCollider : Collider
{
    /// <summary>The farthest distance from the object's place at which a ray is looked at.</summary>
    public float Reach { get; set; } = 6;
    public IReadOnlyList<SkinnedMeshRenderer> Renderers { get; set; } = [];

    /// <summary>Whether the figure stands beside the board: where it covers others, a tap is meant for them.</summary>
    public bool StandsAside { get; set; }

    /// <summary>Whether the figure hides a place from somebody who looks in a direction from far away.</summary>
    public bool Hides(Vector3 place, Vector3 direction)
    {
        const float far = 100;
        return Cast(new(place - Vector3.Normalize(direction) * far, direction), out var distance, out _) && distance < far;
    }

    internal override bool Cast(Ray ray, out float distance, out Vector3 normal)
    {
        (distance, normal) = (float.MaxValue, default);
        var direction = Vector3.Normalize(ray.Direction);
        var to = Transform.Position - ray.Origin;
        if ((to - direction * Vector3.Dot(to, direction)).LengthSquared() > Reach * Reach) return false;
        foreach (var renderer in Renderers)
            if (renderer is { ActiveAndEnabled: true }) Cast(renderer, new(ray.Origin, direction), ref distance, ref normal);
        return distance < float.MaxValue;
    }

    private protected override float Enter(Vector3 origin, Vector3 direction, out Vector3 normal) => throw new NotSupportedException();
    private protected override Vector3 Nearest(Vector3 point) => Vector3.Zero;

    /// <summary>Parts are rigid, so the ray is turned into the space of each part.</summary>
    private static void Cast(SkinnedMeshRenderer renderer, Ray ray, ref float distance, ref Vector3 normal)
    {
        if (renderer.Drawn is not { Bones: { } parts } mesh) return;
        Span<(Vector3 Origin, Vector3 Direction)> rays = stackalloc (Vector3, Vector3)[renderer.Bones.Length];
        for (var i = 0; i < rays.Length; i++)
            if (Matrix4x4.Invert(renderer.Bones[i].LocalToWorld, out var inward)) rays[i] = (Vector3.Transform(ray.Origin, inward), Vector3.TransformNormal(ray.Direction, inward));
        var (corners, all) = (mesh.Vertices, mesh.Triangles);
        for (var i = 0; i + 2 < all.Length; i += 3)
        {
            var (part, a) = (parts[all[i]], corners[all[i]]);
            if (part >= rays.Length) continue;
            var (origin, direction) = rays[part];
            var (ab, ac) = (corners[all[i + 1]] - a, corners[all[i + 2]] - a);
            var across = Vector3.Cross(direction, ac);
            var volume = Vector3.Dot(ab, across);
            if (MathF.Abs(volume) < 1e-9f) continue;
            var from = origin - a;
            var u = Vector3.Dot(from, across) / volume;
            if (u is < 0 or > 1) continue;
            var turned = Vector3.Cross(from, ab);
            var v = Vector3.Dot(direction, turned) / volume;
            if (v < 0 || u + v > 1) continue;
            var far = Vector3.Dot(ac, turned) / volume;
            if (far < 0 || far >= distance) continue;
            (distance, normal) = (far, Vector3.Normalize(Vector3.TransformNormal(Vector3.Cross(ab, ac), renderer.Bones[part].LocalToWorld)));
        }
    }
}

/// <summary>Questions about enabled colliders on the mask's layers; nothing moves by itself.</summary>
public static class Physics
{
    /// <summary>Finds the nearest collider that a ray hits. A collider that the ray starts in is not hit.</summary>
    /// <param name="except">A collider that is ignored.</param>
    public static bool Cast(Ray ray, float distance, int mask, out Hit hit, Collider? except = null) => Cast<Collider>(ray, distance, mask, out hit, except);

    /// <summary>Finds the nearest collider of one kind.</summary>
    public static bool Cast<T>(Ray ray, float distance, int mask, out Hit hit, Collider? except = null) where T : Collider
    {
        hit = default;
        var all = World.Current.Live<Collider>();
        for (var i = 0; i < all.Count; i++)
            if (all[i] is T && (mask & 1 << all[i].SceneObject.Layer) != 0 && all[i] != except && all[i].Cast(ray, out var far, out var normal) && far <= distance)
                (distance, hit) = (far, new(all[i], ray.Origin + Vector3.Normalize(ray.Direction) * far, normal));
        return hit.Collider is not null;
    }

    public static List<Collider> InSphere(Vector3 centre, float radius, int mask)
    {
        List<Collider> result = [];
        foreach (var collider in World.Current.Live<Collider>())
            if ((mask & 1 << collider.SceneObject.Layer) != 0 && collider.Within(centre, radius)) result.Add(collider);
        return result;
    }
}

/// <summary>Defines up to 32 layers by name; a layer's number is its position here.</summary>
public static class Layers
{
    public static void Define(params string[] names) => PerWorld<Defined>.Current.Names = names;

    /// <summary>The names of all layers in the order of their numbers.</summary>
    public static IReadOnlyList<string> Names => PerWorld<Defined>.Current.Names;

    /// <summary>-1 for an unknown name.</summary>
    public static int Index(string name) => Array.IndexOf(PerWorld<Defined>.Current.Names, name);

    public static int Mask(params string[] names)
    {
        var mask = 0;
        foreach (var name in names)
            if (Index(name) is >= 0 and var at) mask |= 1 << at;
        return mask;
    }

    private sealed class Defined
    {
        public string[] Names = ["Default"];
    }
}
