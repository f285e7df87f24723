namespace Engine;

/// <summary>Triangles are seen from the side on which their corners run clockwise. Setting an array counts as a change; writing into one does not.</summary>
public sealed class Mesh : Asset
{
    /// <summary>The most corners that can be numbered with 16 bits; one number stays free.</summary>
    internal const int MostVertices = 65534;

    public Vector3[] Vertices { get; set { field = value; Changed(); } } = [];
    public Vector3[] Normals { get; set { field = value; Changed(); } } = [];

    /// <summary>Texture coordinates: X and Y for the first texture, Z and W for a second one or for what the shader uses them for.</summary>
    public Vector4[] Uv { get; set { field = value; Changed(); } } = [];
    public Color[] Colors
    {
        get
        {
            if (_coloring is not { } color) return field;
            field = color();
            _coloring = null;
            return field;
        }
        set
        {
            field = value;
            _coloring = null;
            Changed();
        }
    } = [];
    public int[] Triangles { get; set { field = value; Changed(); } } = [];

    /// <summary>The bone of each vertex. Parts are rigid, so there is one for each.</summary>
    public byte[]? Bones { get; set { field = value; Changed(); } }

    /// <summary>Other shapes of the same body, each given by how far every vertex moves towards it. Renderers blend them.</summary>
    public List<Vector3[]> Shapes { get; } = [];

    private Func<Color[]>? _coloring;

    /// <summary>Whether there is a window. Without one nobody sees the colours, and most are never computed.</summary>
    internal static volatile bool IsSeen;

    /// <summary>Sets colours that take long to compute: at once when there is a window, otherwise when they are first read.</summary>
    internal void ColorBy(Func<Color[]> color)
    {
        if (IsSeen) Colors = color();
        else _coloring = color;
    }

    /// <summary>Whether the mesh is only shown and never read again: once the graphics card has it, the data here is dropped, except for its box.</summary>
    public bool OnlyShown { get; set; }

    /// <summary>Called when the graphics card has all of the mesh.</summary>
    internal void Sent()
    {
        if (!OnlyShown) return;
        var (known, version) = (Box, Version);
        (Vertices, Normals, Uv, Colors, Triangles) = ([], [], [], [], []);
        (_box, Version, _onlyOnCard) = (known, version, true);
    }

    private bool _onlyOnCard;

    internal bool IsEmpty => Triangles.Length == 0 && !_onlyOnCard;

    /// <summary>Grows with each change, so that copies elsewhere can be compared.</summary>
    internal int Version { get; private set; }

    /// <summary>The painter's copy in the memory of the graphics card.</summary>
    internal IDisposable? OnCard;

    private Box? _box;

    /// <summary>The box around all vertices.</summary>
    internal Box Box
    {
        get
        {
            if (_box is { } known) return known;
            if (Vertices.Length == 0) return default;
            var (min, max) = (Vertices[0], Vertices[0]);
            foreach (var v in Vertices) (min, max) = (Vector3.Min(min, v), Vector3.Max(max, v));
            return (_box = new((min + max) / 2, max - min)).Value;
        }
    }

    /// <summary>Joins meshes into one. Data that only some of them have is filled with zeros, colours with white.</summary>
    public static Mesh Combine(IEnumerable<(Mesh Mesh, Matrix4x4 Place)> parts)
    {
        var all = parts.ToArray();
        var count = all.Sum(p => p.Mesh.Vertices.Length);
        var result = new Mesh { Name = "Combined" };
        var (vertices, normals, triangles) = (new Vector3[count], new Vector3[count], new int[all.Sum(p => p.Mesh.Triangles.Length)]);
        var uv = all.Any(p => p.Mesh.Uv.Length > 0) ? new Vector4[count] : [];
        var colors = all.Any(p => p.Mesh.Colors.Length > 0) ? new Color[count] : [];
        var (first, corner) = (0, 0);
        foreach (var (mesh, place) in all)
        {
            var turned = place.GetDeterminant() < 0;
            for (var i = 0; i < mesh.Vertices.Length; i++) vertices[first + i] = Vector3.Transform(mesh.Vertices[i], place);
            for (var i = 0; i < mesh.Normals.Length; i++)
                if (Vector3.TransformNormal(mesh.Normals[i], place) is var n && n.LengthSquared() > 1e-12f) normals[first + i] = Vector3.Normalize(n);
            mesh.Uv.CopyTo(uv, uv.Length > 0 ? first : 0);
            if (mesh.Colors.Length > 0) mesh.Colors.CopyTo(colors, first);
            else if (colors.Length > 0) Array.Fill(colors, Color.White, first, mesh.Vertices.Length);
            for (var i = 0; i < mesh.Triangles.Length; i += 3)
            {
                triangles[corner++] = first + mesh.Triangles[i];
                triangles[corner++] = first + mesh.Triangles[turned ? i + 2 : i + 1];
                triangles[corner++] = first + mesh.Triangles[turned ? i + 1 : i + 2];
            }
            first += mesh.Vertices.Length;
        }
        (result.Vertices, result.Normals, result.Uv, result.Colors, result.Triangles) = (vertices, normals, uv, colors, triangles);
        return result;
    }

    /// <summary>Joins static objects of equal material and switches their renderers off. The joined meshes hang on the first root.</summary>
    public static void Batch(IEnumerable<SceneObject> roots)
    {
        Dictionary<Material, List<(MeshRenderer Renderer, Mesh Mesh)>> groups = [];
        SceneObject? home = null;
        foreach (var root in roots)
        {
            home ??= root;
            foreach (var renderer in root.GetInChildren<MeshRenderer>())
                if (renderer.Enabled && renderer.SharedMaterials.Length == 1 && renderer.SharedMaterial is { } material && renderer.Get<MeshFilter>()?.SharedMesh is { } mesh)
                    (groups.TryGetValue(material, out var list) ? list : groups[material] = []).Add((renderer, mesh));
        }
        foreach (var (material, all) in groups)
            for (var start = 0; start < all.Count;)
            {
                var (end, count) = (start, 0);
                while (end < all.Count && (end == start || count + all[end].Mesh.Vertices.Length <= MostVertices)) count += all[end++].Mesh.Vertices.Length;
                if (end - start > 1) Merge(home!, material, all.GetRange(start, end - start));
                start = end;
            }
    }

    private static void Merge(SceneObject home, Material material, List<(MeshRenderer Renderer, Mesh Mesh)> parts)
    {
        var merged = new SceneObject($"Batch of {material.Name}") { Layer = parts[0].Renderer.SceneObject.Layer };
        merged.Transform.SetParent(home.Transform, false);
        Matrix4x4.Invert(merged.Transform.LocalToWorld, out var inward);
        merged.Add<MeshFilter>().SharedMesh = Combine(parts.Select(p => (p.Mesh, p.Renderer.Transform.LocalToWorld * inward)));
        var renderer = merged.Add<MeshRenderer>();
        (renderer.SharedMaterial, renderer.SortingOrder) = (material, parts[0].Renderer.SortingOrder);
        foreach (var part in parts) part.Renderer.Enabled = false;
    }

    internal override void Copied() => OnCard = null;

    internal override void Freed()
    {
        OnCard?.Dispose();
        OnCard = null;
    }

    private void Changed()
    {
        (_box, _onlyOnCard) = (null, false);
        Version++;
    }
}

public sealed class MeshFilter : Component
{
    private bool _own;

    /// <summary>The renderer's own copy of the mesh, made when it is first asked for.</summary>
    public Mesh? Mesh
    {
        get
        {
            if (SharedMesh is not { } mesh || _own) return SharedMesh;
            SharedMesh = Clone(mesh);
            _own = true;
            return SharedMesh;
        }
        set => SharedMesh = value;
    }

    public Mesh? SharedMesh { get; set { field = value; _own = false; } }
}
