namespace Engine;

public sealed class Mesh : Asset
{
    public Vector3[] Vertices { get; set; } = [];
    public Vector3[] Normals { get; set; } = [];
    public Vector4[] Uv { get; set; } = [];
    public Color[] Colors { get; set; } = [];
    public int[] Triangles { get; set; } = [];

    /// <summary>One bone a vertex: parts are rigid.</summary>
    public byte[]? Bones { get; set; }

    public static Mesh Combine(IEnumerable<(Mesh Mesh, Matrix4x4 Place)> parts) => throw Missing.Member();

    /// <summary>Merges static objects of equal material and switches their renderers off.</summary>
    public static void Batch(IEnumerable<SceneObject> roots) => throw Missing.Member();
}

public sealed class MeshFilter : Component
{
    /// <summary>Its own copy, made on first use.</summary>
    public Mesh? Mesh { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Mesh? SharedMesh { get => throw Missing.Member(); set => throw Missing.Member(); }
}
