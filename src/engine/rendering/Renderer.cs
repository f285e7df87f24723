namespace Engine;

public readonly record struct Box(Vector3 Center, Vector3 Size)
{
    public Vector3 Min => Center - Size / 2;
    public Vector3 Max => Center + Size / 2;
}

[Listed]
public abstract class Renderer : Behaviour
{
    [Setting] private Material?[] _materials = [null];

    /// <summary>For each slot whether the material is this renderer's own copy.</summary>
    private bool[] _own = [];

    /// <summary>The renderer's own copy of its first material. It is made when it is first asked for and named "… (Instance)".</summary>
    public Material? Material { get => Own(0); set => SharedMaterial = value; }

    /// <summary>The first material, which other renderers may share.</summary>
    public Material? SharedMaterial { get => _materials.Length > 0 ? _materials[0] : null; set => SharedMaterials = [value, .. _materials.Skip(1)]; }

    public Material?[] Materials
    {
        get
        {
            for (var i = 0; i < _materials.Length; i++) Own(i);
            return [.. _materials];
        }
        set => SharedMaterials = value;
    }

    public Material?[] SharedMaterials
    {
        get => [.. _materials];
        set
        {
            // A material that was the renderer's own copy stays so if it keeps its slot.
            _own = [.. value.Select((m, i) => i < _own.Length && _own[i] && m == _materials[i])];
            _materials = [.. value];
        }
    }

    /// <summary>Overrides single values of the material for this renderer.</summary>
    public Dictionary<int, object> Block { get; set; } = [];
    public int SortingOrder { get; set; }

    /// <summary>The box around the renderer, parallel to the axes of the world.</summary>
    public Box Bounds
    {
        get
        {
            if (Drawn is not { IsEmpty: false } mesh) return new(Transform.Position, Vector3.Zero);
            var (place, box) = (Transform.LocalToWorld, mesh.Box);
            var half = box.Size / 2;
            static Vector3 Size(Vector3 v) => Vector3.Abs(v);
            var reach = Size(Vector3.TransformNormal(new(half.X, 0, 0), place)) + Size(Vector3.TransformNormal(new(0, half.Y, 0), place))
                + Size(Vector3.TransformNormal(new(0, 0, half.Z), place));
            return new(Vector3.Transform(box.Center, place), reach * 2);
        }
    }

    /// <summary>The mesh that is drawn now, in the object's own space.</summary>
    internal virtual Mesh? Drawn => null;

    /// <summary>A texture that the renderer brings itself, in place of the material's.</summary>
    internal virtual Texture? Picture => null;

    /// <summary>The material for slots without one: sprites and texts can be seen without a material.</summary>
    internal Material? Usual => Picture is null ? null : PerWorld<Plain>.Current.Material;

    private sealed class Plain
    {
        public readonly Material Material = new(Shader.Find("Sprites/Default") ?? Shader.Define("Sprites/Default", 3000, ("_Color", Color.White))) { Name = "Sprites" };
    }

    /// <summary>The materials that cameras use. A slot without one is not drawn.</summary>
    internal ReadOnlySpan<Material?> Slots => _materials;

    private Material? Own(int slot)
    {
        if (slot >= _materials.Length || _materials[slot] is not { } material) return null;
        if (_own.Length < _materials.Length) Array.Resize(ref _own, _materials.Length);
        if (_own[slot]) return material;
        var copy = Clone(material);
        copy.Name = $"{material.Name} (Instance)";
        _own[slot] = true;
        return _materials[slot] = copy;
    }
}

public sealed class MeshRenderer : Renderer
{
    internal override Mesh? Drawn => Get<MeshFilter>()?.SharedMesh;
}

public sealed class SkinnedMeshRenderer : Renderer
{
    private readonly List<float> _blends = [];
    private Mesh? _blended;
    private int _version = -1;

    public Mesh? Mesh { get; set { field = value; _version = -1; } }

    /// <summary>The objects that move the parts of the mesh, by the numbers in <see cref="Mesh.Bones"/>. Vertices are stored in their space.</summary>
    public Transform[] Bones { get; set; } = [];

    /// <summary>Sets how much of another shape is blended in, from 0 to 100.</summary>
    public void SetBlend(int shape, float weight)
    {
        while (_blends.Count <= shape) _blends.Add(0);
        if (_blends[shape] == weight) return;
        _blends[shape] = weight;
        _version = -1;
    }

    internal override Mesh? Drawn
    {
        get
        {
            if (Mesh is not { Shapes.Count: > 0 } mesh || !_blends.Exists(static b => b != 0)) return Mesh;
            if (_version == mesh.Version && _blended != null) return _blended;
            _version = mesh.Version;
            _blended ??= Clone(mesh);
            var vertices = mesh.Vertices.ToArray();
            for (var s = 0; s < Math.Min(_blends.Count, mesh.Shapes.Count); s++)
                for (var i = 0; _blends[s] != 0 && i < Math.Min(vertices.Length, mesh.Shapes[s].Length); i++) vertices[i] += mesh.Shapes[s][i] * (_blends[s] / 100);
            _blended.Vertices = vertices;
            return _blended;
        }
    }

    internal override void EngineDestroyed() => Destroy(_blended);
}

/// <summary>Shows a sprite in the world; 100 of its pixels are one unit.</summary>
public sealed class SpriteRenderer : Renderer
{
    private Mesh? _mesh;
    private (Sprite?, Color) _built;

    public Sprite? Sprite { get; set; }
    public Color Color { get; set; } = Color.White;

    internal override Texture? Picture => Sprite?.Texture;

    internal override Mesh? Drawn
    {
        get
        {
            if (Sprite is not { } sprite) return null;
            if (_mesh != null && _built == (sprite, Color)) return _mesh;
            var half = sprite.Area.Size / 200;
            var (min, max) = (sprite.Area.Min / new Vector2(sprite.Texture.Width, sprite.Texture.Height), sprite.Area.Max / new Vector2(sprite.Texture.Width, sprite.Texture.Height));
            _mesh ??= new Mesh { Triangles = [0, 1, 2, 0, 2, 3], Normals = [.. Enumerable.Repeat(-Vector3.UnitZ, 4)] };
            _mesh.Vertices = [new(-half.X, -half.Y, 0), new(-half.X, half.Y, 0), new(half.X, half.Y, 0), new(half.X, -half.Y, 0)];
            _mesh.Uv = [new(min.X, min.Y, 0, 0), new(min.X, max.Y, 0, 0), new(max.X, max.Y, 0, 0), new(max.X, min.Y, 0, 0)];
            _mesh.Colors = [Color, Color, Color, Color];
            _built = (sprite, Color);
            return _mesh;
        }
    }
}

/// <summary>Shows a text in the world, centred on its object.</summary>
public sealed class TextMesh : Renderer
{
    /// <summary>The type size in pixels for which glyphs are painted: sharp enough for a text that fills a good part of the screen.</summary>
    private const float Pixels = 48;

    private TextLabel? _label;
    private Mesh? _mesh;
    private int _version = -1;
    private float _builtSize;

    public string Text { get; set; } = "";
    public Color Color { get; set; } = Color.White;

    /// <summary>The type size in world units.</summary>
    public float Size { get; set; } = 1;

    internal override Texture? Picture => Drawn is null ? null : _label!.Quads.Runs is [var (texture, _), ..] ? texture : null;

    internal override Mesh? Drawn
    {
        get
        {
            if (Text.Length == 0) return null;
            _label ??= MakeLabel();
            (_label.Text, _label.Color) = (Text, Color);
            var corners = _label.Quads.Corners;
            if (_mesh != null && _version == _label.Version && _builtSize == Size) return _mesh;
            (_version, _builtSize) = (_label.Version, Size);
            _mesh ??= new Mesh { Name = "Text" };
            _mesh.Vertices = [.. corners.Select(c => c.Position * (Size / Pixels))];
            _mesh.Normals = [.. corners.Select(_ => -Vector3.UnitZ)];
            _mesh.Uv = [.. corners.Select(c => new Vector4(c.Uv, 0, 0))];
            _mesh.Colors = [.. corners.Select(c => c.Color)];
            _mesh.Triangles = [.. Enumerable.Range(0, corners.Count / 4).SelectMany(i => (int[])[i * 4, i * 4 + 1, i * 4 + 2, i * 4, i * 4 + 2, i * 4 + 3])];
            return _mesh;
        }
    }

    internal override void EngineDestroyed() => Destroy(_label?.SceneObject);

    /// <summary>A hidden label that lays out the text, as in the interface.</summary>
    private TextLabel MakeLabel()
    {
        var world = SceneObject.World;
        var before = world.BuildInto;
        world.BuildInto = world.Templates;
        var made = new SceneObject("Text", typeof(TextLabel)).Get<TextLabel>()!;
        world.BuildInto = before;
        (made.FontSize, made.Wrap, made.Alignment) = (Pixels, false, Align.MiddleCenter);
        return made;
    }
}
