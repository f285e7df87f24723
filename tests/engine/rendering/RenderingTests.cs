/*
 * Checks what a camera collects and where it shows it, together with the picking, materials and
 * meshes behind that. Most tests make their own world, put a few renderers in it and compare the
 * result of Collect by name, order or vertex count. The shaders and the triangle are static and
 * shared by the tests, so a test that needs to alter the mesh works on a clone.
 */
namespace Engine.Tests;

public class RenderingTests
{
    /// <summary>
    /// The numbers are the queues that decide the order of drawing: 2000 comes before 3000, and a
    /// material can override its own.
    /// </summary>
    private static readonly Shader _solid = Shader.Define("Test/Solid", 2000, ("_Color", Color.White)), _clear = Shader.Define("Test/Clear", 3000, ("_Color", Color.White));
    private static readonly int _tint = Shader.Id("_Color");
    /// <summary>
    /// Its corners run so that the cross product of the edges points to -Z, towards a camera at
    /// negative z; the batch test relies on this.
    /// </summary>
    private static readonly Mesh _triangle = new() { Vertices = [new(0, 0, 0), new(0, 1, 0), new(1, 0, 0)], Triangles = [0, 1, 2] };

    private static Camera MakeCamera(Vector3 at, Vector3 target)
    {
        var camera = new SceneObject("Camera").Add<Camera>();
        // The position must be set before LookAt, which takes its direction from it.
        camera.Transform.Position = at;
        camera.Transform.LookAt(target);
        return camera;
    }

    [Theory]
    [InlineData(true, 0, 0, 1, 1)]
    [InlineData(false, 0, 0, 1, 1)]
    [InlineData(false, 0.25f, 0.5f, 0.5f, 0.5f)]
    public void PointsGoToTheScreenAndBack(bool orthographic, float x, float y, float width, float height)
    {
        using var world = new World(new(540, 960));
        var camera = MakeCamera(new(3, 10, -8), new(3, 0, 0));
        (camera.Orthographic, camera.Viewport) = (orthographic, new(x, y, width, height));
        var middle = camera.WorldToScreen(new(3, 0, 0));
        // The target must fall on the middle of the viewport. For the last row that is 540 * (0.25
        // + 0.25) = 270 and 960 * (0.5 + 0.25) = 720.
        Assert.Equal((540 * (x + width / 2), 960 * (y + height / 2)), (MathF.Round(middle.X, 1), MathF.Round(middle.Y, 1)));
        // The third coordinate is the distance along the view: 10 down and 8 forward give the root
        // of 164.
        Assert.Equal(MathF.Sqrt(164), middle.Z, 3);
        // Right is right, and what lies farther away stands higher.
        Assert.True(camera.WorldToScreen(new(4, 0, 0)).X > middle.X && camera.WorldToScreen(new(3, 0, 1)).Y > middle.Y);
        foreach (var p in new Vector3[] { new(3, 0, 0), new(1, 0.5f, 2), new(5, 0, -3) })
        {
            var screen = camera.WorldToScreen(p);
            Assert.InRange(Vector3.Distance(p, camera.ScreenToWorld(screen)), 0, 0.01f);
            var ray = camera.ScreenRay(new(screen.X, screen.Y));
            var beside = p - ray.Origin;
            // Taking away the part along the ray leaves the distance of the point from it, which
            // requires a direction of length 1.
            Assert.InRange((beside - ray.Direction * Vector3.Dot(beside, ray.Direction)).Length(), 0, 0.01f);
        }
    }

    [Fact]
    public void ARayPicksTheRightHexagonAtBordersAndOnRaisedTiles()
    {
        using var world = new World(new(540, 960));
        Layers.Define("Default", "Ground");
        HexCollider Tile(string name, float x, float y, float z)
        {
            var tile = new SceneObject(name) { Layer = Layers.Index("Ground") }.Add<HexCollider>();
            (tile.Radius, tile.Height, tile.Transform.Position) = (2, 1.2f, new(x, y, z));
            return tile;
        }
        // For a radius of 2 this is the distance from the centre to a side, 2 * sqrt(3) / 2. A
        // neighbour lies twice as far away, as (3, half) does.
        var half = 1.7320508f;
        Tile("A", 0, 0, 0); Tile("B", 3, 0, half); Tile("Raised", 0, 1, 2 * half);
        string? Below(float x, float z, string layer = "Ground") =>
            Physics.Cast(new(new(x, 50, z), -Vector3.UnitY), 500, Layers.Mask(layer), out var hit) ? hit.Collider.SceneObject.Name : null;
        // The border between A and B is where 3x + 1.732z = 6. The point (1.45, 0.8) gives 5.74
        // and belongs to A, (1.55, 0.95) gives 6.30 and belongs to B, and -2.1 lies beyond the
        // corner at -2.
        Assert.Equal(("A", "B", "A", "B", null), (Below(1.9f, 0), Below(2.1f, 0.2f), Below(1.45f, 0.8f), Below(1.55f, 0.95f), Below(-2.1f, 0)));
        Assert.Null(Below(0, 0, "Default"));
        // Seen from the front, the side of the raised tile hides the rear edge of the one before it.
        Assert.True(Physics.Cast(new(new(0, 5, -5), Vector3.Normalize(new(0, -4.5f, 5 + half))), 500, Layers.Mask("Ground"), out var hit));
        Assert.Equal(("Raised", -1f), (hit.Collider.SceneObject.Name, MathF.Round(hit.Normal.Z, 3)));
        // A mask of -1 has each bit set and so takes in every layer. The sphere reaches z 1.4,
        // short of the raised tile at 1.73.
        Assert.Equal(["A", "B"], Physics.InSphere(new(1.5f, 0.5f, 0.8f), 0.6f, -1).Select(c => c.SceneObject.Name));
    }

    [Fact]
    public void MaterialsAreSharedUntilARendererChangesItsOwn()
    {
        using var world = new World(new(540, 960));
        var shared = new Material(_solid) { Name = "Stone" };
        var (a, b) = (new SceneObject("A").Add<MeshRenderer>(), new SceneObject("B").Add<MeshRenderer>());
        a.SharedMaterial = b.SharedMaterial = shared;
        // The first use of Material gives the renderer an instance of its own, which
        // SharedMaterial then returns too; later reads give the same instance. The other renderer
        // keeps the original.
        a.Material!.Set(_tint, Color.Black);
        Assert.Equal(("Stone (Instance)", Color.Black, Color.White), (a.SharedMaterial!.Name, a.SharedMaterial.Get<Color>(_tint), b.SharedMaterial!.Get<Color>(_tint)));
        Assert.Same(a.Material, a.Material);
        // The copy must not write into the instance of its source, so the black there has to
        // survive.
        var copy = EngineObject.Clone(a);
        copy.Material!.Set(_tint, Color.Clear);
        Assert.Equal(Color.Black, a.Material.Get<Color>(_tint));
        var missing = Shader.Id("_NoSuchProperty");
        // Asking for a property the shader lacks is no error: it yields 0, and Has tells the
        // difference.
        Assert.Equal((true, false, 0f), (shared.Has(_tint), shared.Has(missing), shared.Get<float>(missing)));
    }

    [Fact]
    public void SolidThingsComeFirstAndClearOnesFromTheBackToTheFront()
    {
        using var world = new World(new(540, 960));
        var camera = MakeCamera(new(0, 0, -10), default);
        void Put(string name, Shader shader, float z, int order = 0, int queue = 0)
        {
            var thing = new SceneObject(name, typeof(MeshFilter), typeof(MeshRenderer));
            thing.Transform.Position = new(0, 0, z);
            thing.Get<MeshFilter>()!.SharedMesh = _triangle;
            var renderer = thing.Get<MeshRenderer>()!;
            (renderer.SharedMaterial, renderer.SortingOrder) = (new(shader), order);
            // Zero leaves the queue of the shader in force.
            if (queue > 0) renderer.SharedMaterial.Queue = queue;
        }
        Put("clear near", _clear, 0); Put("clear far", _clear, 5); Put("clear on top", _clear, 9, order: 1); Put("solid far", _solid, 5); Put("solid near", _solid, 0); Put("late", _clear, 9, queue: 3100);
        new SceneObject("Nothing to see", typeof(MeshRenderer));
        // The sorting order outweighs the queue, so the object with order 1 follows even the one
        // in queue 3100. Within a queue solid things go from near to far, clear ones from far to
        // near, and a renderer without a mesh is left out.
        Assert.Equal(["solid near", "solid far", "clear far", "clear near", "late", "clear on top"], camera.Collect().Select(i => i.Source.SceneObject.Name));
        camera.Mask = 0;
        Assert.Empty(camera.Collect());
    }

    [Fact]
    public void ABatchReplacesTheRenderersOfEqualMaterial()
    {
        using var world = new World(new(540, 960));
        var root = new SceneObject("Board");
        var (stone, water) = (new Material(_solid), new Material(_solid));
        for (var i = 0; i < 4; i++)
        {
            var tile = new SceneObject("Tile", typeof(MeshFilter), typeof(MeshRenderer));
            tile.Transform.SetParent(root.Transform);
            (tile.Transform.Position, tile.Transform.LocalScale) = (new(i * 10, 0, 0), new(i == 1 ? -1 : 1, 1, 1));
            tile.Get<MeshFilter>()!.SharedMesh = _triangle;
            tile.Get<MeshRenderer>()!.SharedMaterial = i == 3 ? water : stone;
        }
        Mesh.Batch([root]);
        var drawn = MakeCamera(new(0, 0, -10), default).Collect();
        // Three stone tiles of 3 vertices become one mesh of 9, while the single water tile stays
        // as it was.
        Assert.Equal([3, 9], drawn.Select(i => i.Mesh.Vertices.Length).Order());
        var merged = drawn.Single(i => i.Mesh.Vertices.Length == 9).Mesh;
        // The last vertex belongs to the third tile: its corner (1, 0, 0) moved by 20, so vertices
        // are stored with the tile's placement applied.
        Assert.Equal(new Vector3(21, 0, 0), merged.Vertices[8]);
        // A mirrored part still shows its front.
        var (p, q, r) = (merged.Vertices[merged.Triangles[3]], merged.Vertices[merged.Triangles[4]], merged.Vertices[merged.Triangles[5]]);
        // Indices 3 to 5 form the tile scaled by -1 in x. Mirroring reverses the direction of its
        // corners, so merging must swap them back to keep the cross product pointing to -Z.
        Assert.True(Vector3.Cross(q - p, r - p).Z < 0);
    }

    [Fact]
    public void LabelsAndPicturesInTheWorldNeedNoMaterial()
    {
        using var world = new World(new(540, 960));
        var camera = MakeCamera(new(0, 0, -10), default);
        var text = new SceneObject("Text").Add<TextMesh>();
        (text.Text, text.Size) = ("Ab", 2);
        new SceneObject("Picture").Add<SpriteRenderer>().Sprite = Sprite.White;
        new SceneObject("Nothing").Add<SpriteRenderer>();
        var drawn = camera.Collect();
        Assert.Equal(["Text", "Picture"], drawn.Select(i => i.Source.SceneObject.Name));
        // Each character takes four vertices, so "Ab" needs 8 and the longer text below 12, which
        // shows that the mesh is rebuilt after a change. The sprite renderer without a picture is
        // not collected.
        Assert.Equal(8, drawn[0].Mesh.Vertices.Length);
        Assert.InRange(text.Bounds.Size.Y, 1, 2);
        Assert.InRange(text.Bounds.Center.Length(), 0, 0.5f);
        text.Text = "Abc";
        Assert.Equal(12, camera.Collect()[0].Mesh.Vertices.Length);
    }

    [Fact]
    public void ShapesAreMixedIntoACopyOfTheMesh()
    {
        using var world = new World(new(540, 960));
        // The static triangle serves other tests, and a shape added to it would stay there.
        var mesh = EngineObject.Clone(_triangle);
        // A shape holds one offset for each vertex; here just the first moves, by 2 in z.
        mesh.Shapes.Add([new(0, 0, 2), default, default]);
        var skin = new SceneObject("Skin").Add<SkinnedMeshRenderer>();
        skin.Mesh = mesh;
        Assert.Same(mesh, skin.Drawn);
        skin.SetBlend(0, 50);
        // Weights count in hundredths, so 50 moves the first vertex by half of 2. The source mesh
        // must stay at 0, and with no weight the renderer draws that mesh itself instead of a
        // copy.
        Assert.Equal((1, 0, 0), (skin.Drawn!.Vertices[0].Z, skin.Drawn.Vertices[1].Z, mesh.Vertices[0].Z));
        skin.SetBlend(0, 0);
        Assert.Same(mesh, skin.Drawn);
    }
}
