namespace Engine;

public enum CameraType
{
    Base,
    Overlay,
}

/// <summary>Shows the scene. A base camera draws itself and then the cameras of its <see cref="Stack"/> in order.</summary>
[Listed]
public sealed class Camera : Behaviour
{
    /// <summary>Materials of later queues are transparent: drawn after all others, from the back to the front.</summary>
    private const int LastSolidQueue = 2500;

    private readonly List<DrawItem> _items = [];
    private readonly List<Sorted> _order = [];

    private readonly record struct Sorted(bool Transparent, int Order, int Queue, float Distance, int Index);

    /// <summary>The first enabled camera with the tag MainCamera.</summary>
    public static Camera? Main
    {
        get
        {
            var all = World.Current.Live<Camera>();
            for (var i = 0; i < all.Count; i++)
                if (all[i].SceneObject.Tag == "MainCamera") return all[i];
            return null;
        }
    }

    public CameraType Type { get; set; }
    public List<Camera> Stack { get; } = [];

    public int RendererIndex { get; set; }

    /// <summary>The layers that the camera shows, one bit each.</summary>
    public int Mask { get; set; } = -1;

    /// <summary>The texture that the camera draws into; null for the screen.</summary>
    public RenderTexture? Target { get; set; }

    /// <summary>The part of the target that the camera fills, in fractions.</summary>
    public Rect Viewport { get; set; } = new(0, 0, 1, 1);
    public Color Background { get; set; } = Color.Black;

    /// <summary>Whether drawing is slow because there is no graphics card. What stands still is then kept from frame to frame, so cameras should not move without need.</summary>
    public static bool IsCostly { get; internal set; } = true;

    /// <summary>Whether nothing in the camera's view moves fast. Where drawing is slow, every second frame then shows the last picture again.</summary>
    public bool Calm { get; set; }

    public bool Orthographic { get; set; }

    /// <summary>Half the height of what an orthographic camera sees.</summary>
    public float Size { get; set; } = 5;

    /// <summary>The angle between the lower and the upper edge of the picture, in degrees.</summary>
    public float FieldOfView { get; set; } = 60;
    public float Near { get; set; } = 0.3f;
    public float Far { get; set; } = 1000;

    /// <summary>Width divided by height; that of the target unless it is set.</summary>
    public float Aspect { get => _aspect ?? (Pixels is { Height: > 0 } p ? p.Width / p.Height : 1); set => _aspect = value; }
    [Setting] private float? _aspect;

    /// <summary>Replaces the projection that follows from the other settings. Depth runs from -1 to 1.</summary>
    public Matrix4x4? Projection { get; set; }

    /// <summary>The camera looks along the positive z axis of its space.</summary>
    public Matrix4x4 WorldToCamera => Matrix4x4.CreateTranslation(-Transform.Position) * Matrix4x4.CreateFromQuaternion(Quaternion.Inverse(Transform.Rotation));

    /// <summary>The projection from the camera's space to the cube from -1 to 1.</summary>
    public Matrix4x4 Lens
    {
        get
        {
            if (Projection is { } own) return own;
            var (depth, wide) = (Far - Near, Aspect);
            if (Orthographic) return new(1 / (Size * wide), 0, 0, 0, 0, 1 / Size, 0, 0, 0, 0, 2 / depth, 0, 0, 0, -(Far + Near) / depth, 1);
            var tall = 1 / MathF.Tan(FieldOfView * MathF.PI / 360);
            return new(tall / wide, 0, 0, 0, 0, tall, 0, 0, 0, 0, (Far + Near) / depth, 1, 0, 0, -2 * Far * Near / depth, 0);
        }
    }

    /// <summary>The part of the target that the camera fills, in pixels from the lower left corner.</summary>
    internal Rect Pixels
    {
        get
        {
            var size = Target is { } target ? new Vector2(target.Width, target.Height) : SceneObject.World.ScreenSize;
            return new(Viewport.Position * size, Viewport.Size * size);
        }
    }

    /// <summary>Z of the result is the distance from the camera's plane.</summary>
    public Vector3 WorldToScreen(Vector3 p) => ToPixels(WorldToViewport(p));
    public Vector3 ScreenToWorld(Vector3 p) => ViewportToWorld(ToFractions(p));

    public Vector3 WorldToViewport(Vector3 p)
    {
        var seen = Vector3.Transform(p, WorldToCamera);
        var at = Vector4.Transform(new Vector4(seen, 1), Lens);
        var w = at.W == 0 ? 1e-6f : at.W;
        return new((at.X / w + 1) / 2, (at.Y / w + 1) / 2, seen.Z);
    }

    public Vector3 ViewportToWorld(Vector3 p)
    {
        var ray = ViewportRay(new(p.X, p.Y));
        var forward = Vector3.Dot(ray.Direction, Transform.Forward);
        return ray.Origin + ray.Direction * ((p.Z - Vector3.Dot(ray.Origin - Transform.Position, Transform.Forward)) / (forward == 0 ? 1 : forward));
    }

    /// <summary>The ray through a point of the screen. It starts at the near plane.</summary>
    public Ray ScreenRay(Vector2 p) => ToFractions(new(p, 0)) is var f ? ViewportRay(new(f.X, f.Y)) : default;

    /// <summary>Draws at once instead of in the frame. A replacement is used in place of all shaders.</summary>
    public void Render(Shader? replacement = null) => PerWorld<Hand>.Current.Render?.Invoke(this, replacement);

    /// <summary>Whether <see cref="Render"/> can draw, which needs a window.</summary>
    public static bool CanRender => PerWorld<Hand>.Current.Render is not null;

    /// <summary>Does the drawing for <see cref="Render"/>; the window sets it.</summary>
    internal sealed class Hand
    {
        public Action<Camera, Shader?>? Render;
    }

    /// <summary>The items that the painter will draw, sorted. The next call uses the same list again.</summary>
    public IReadOnlyList<DrawItem> Collect()
    {
        _items.Clear();
        _order.Clear();
        var (all, view) = (SceneObject.World.Live<Renderer>(), WorldToCamera);
        List<DrawItem> found = _unsorted;
        found.Clear();
        for (var i = 0; i < all.Count; i++)
        {
            var renderer = all[i];
            if ((Mask & 1 << renderer.SceneObject.Layer) == 0 || renderer.Drawn is not { IsEmpty: false } mesh) continue;
            if (renderer is QuadRenderer && renderer.SceneObject.OwnGraphic is QuadGraphic) continue;   // a canvas shows it
            var place = renderer.Transform.LocalToWorld;
            var distance = Vector3.Transform(Vector3.Transform(mesh.Box.Center, place), view).Z;
            // Renderers farther away are left out: they would be drawn as a part of the landscape around.
            if (distance > Far && distance - renderer.Bounds.Size.Length() / 2 > Far) continue;
            foreach (var own in renderer.Slots)
            {
                if ((own == null ? renderer.Usual : own) is not { } material) continue;
                var transparent = material.Queue > LastSolidQueue;
                _order.Add(new(transparent, renderer.SortingOrder, material.Queue, transparent ? -distance : distance, found.Count));
                found.Add(new(renderer, mesh, material, place));
            }
        }
        _order.Sort(static (a, b) =>
        {
            if (a.Transparent != b.Transparent) return a.Transparent ? 1 : -1;
            var by = a.Order.CompareTo(b.Order);
            if (by == 0) by = a.Queue.CompareTo(b.Queue);
            if (by == 0) by = a.Distance.CompareTo(b.Distance);
            return by != 0 ? by : a.Index.CompareTo(b.Index);
        });
        foreach (var o in _order) _items.Add(found[o.Index]);
        return _items;
    }

    private readonly List<DrawItem> _unsorted = [];

    private Ray ViewportRay(Vector2 p)
    {
        Matrix4x4.Invert(WorldToCamera * Lens, out var back);
        var near = Unproject(new(p.X * 2 - 1, p.Y * 2 - 1, -1, 1), back);
        return new(near, Vector3.Normalize(Unproject(new(p.X * 2 - 1, p.Y * 2 - 1, 1, 1), back) - near));
    }

    private static Vector3 Unproject(Vector4 p, in Matrix4x4 back)
    {
        p = Vector4.Transform(p, back);
        return new Vector3(p.X, p.Y, p.Z) / p.W;
    }

    private Vector3 ToPixels(Vector3 p) => Pixels is var r ? new(r.X + p.X * r.Width, r.Y + p.Y * r.Height, p.Z) : default;
    private Vector3 ToFractions(Vector3 p) => Pixels is var r ? new((p.X - r.X) / r.Width, (p.Y - r.Y) / r.Height, p.Z) : default;
}

public readonly record struct DrawItem(Renderer Source, Mesh Mesh, Material Material, Matrix4x4 Place);
