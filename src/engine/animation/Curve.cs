namespace Engine;

/// <summary>Runs smoothly through its keys.</summary>
public sealed class Curve(params (float Time, float Value)[] keys)
{
    public int Count => keys.Length;

    /// <summary>Time of the last key.</summary>
    public float End => throw Missing.Member();
    public float At(float time) => throw Missing.Member();
    public static Curve Linear(float from, float to) => throw Missing.Member();
}

public sealed class Gradient(params (float Time, Color Color)[] keys)
{
    internal (float Time, Color Color)[] Keys => keys;
    public Color At(float time) => throw Missing.Member();
}

/// <summary>Two nodes give a line, three a quadratic curve; of four or more, the first and last are control points only.</summary>
public sealed class SplinePath(IReadOnlyList<Vector3> nodes)
{
    internal IReadOnlyList<Vector3> Nodes => nodes;
    public Vector3 At(float fraction) => throw Missing.Member();
    public float Length => throw Missing.Member();
}
