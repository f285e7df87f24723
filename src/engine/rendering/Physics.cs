namespace Engine;

public readonly record struct Ray(Vector3 Origin, Vector3 Direction);

public readonly record struct Hit(Collider Collider, Vector3 Point, Vector3 Normal);

public abstract class Collider : Behaviour;

public sealed class BoxCollider : Collider
{
    public Vector3 Size { get => throw Missing.Member(); set => throw Missing.Member(); }
}

public sealed class SphereCollider : Collider
{
    public float Radius { get => throw Missing.Member(); set => throw Missing.Member(); }
}

public sealed class HexCollider : Collider
{
    public float Radius { get => throw Missing.Member(); set => throw Missing.Member(); }
    public float Height { get => throw Missing.Member(); set => throw Missing.Member(); }
}

/// <summary>Questions about enabled colliders on the mask's layers; nothing moves by itself.</summary>
public static class Physics
{
    /// <summary>The nearest one.</summary>
    public static bool Cast(Ray ray, float distance, int mask, out Hit hit) => throw Missing.Member();
    public static List<Collider> InSphere(Vector3 centre, float radius, int mask) => throw Missing.Member();
}

public static class Layers
{
    public static void Define(params string[] names) => throw Missing.Member();
    public static int Index(string name) => throw Missing.Member();
    public static int Mask(params string[] names) => throw Missing.Member();
}
