namespace Engine;

public enum CanvasMode
{
    /// <summary>On top of everything, without a camera.</summary>
    Overlay,

    /// <summary>Fills the view of its camera.</summary>
    Camera,

    /// <summary>Stands in the world like any other object.</summary>
    World,
}

/// <summary>
/// The root of a part of the interface: graphics below it are drawn and, with a <see cref="Raycaster"/>, can be clicked. A disabled canvas does neither, but its components keep running. A canvas inside another one may have its own sorting.
/// </summary>
[NeedsRect, Listed, StepIn(Phase.Devices)]
public sealed class Canvas : Behaviour
{
    /// <summary>The size of a canvas unit in the world, where no camera sets another.</summary>
    internal const float Unit = 1 / 85f;


    public CanvasMode Mode { get; set => Set(ref field, value); }
    public Camera? Camera { get; set => Set(ref field, value); }
    public float PlaneDistance { get; set => Set(ref field, value); } = 100;

    /// <summary>How many pixels a canvas unit takes.</summary>
    public float ScaleFactor
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            Fit();
            // Glyphs are painted for their size on the screen, so the labels need new ones.
            if (SceneObject is not null)
                foreach (var label in GetInChildren<TextLabel>(true))
                    label.Refill();
        }
    } = 1;

    /// <summary>How many pixels of a sprite 100 canvas units show.</summary>
    public float PixelsPerUnit { get; set; } = 100;

    /// <summary>The outermost canvas around this one, or this one itself.</summary>
    public Canvas Root
    {
        get
        {
            var root = this;
            for (var t = Transform.Parent; t is not null; t = t.Parent)
                if (t.SceneObject.OwnCanvas is { } canvas)
                    root = canvas;
            return root;
        }
    }

    /// <summary>Whether the canvas is sorted by itself, not with the canvas around it. Outermost canvases always are.</summary>
    public bool OverrideSorting { get; set; }
    public int SortingOrder { get; set; }

    /// <summary>Whether the canvas stays while the interface is hidden, as developers' tools do.</summary>
    public bool IsOfTools { get; set; }

    /// <summary>Whether the canvas was on the screen before this frame, so that somebody can have aimed at it. One that was only covered for a while counts as seen.</summary>
    internal bool WasSeen => SceneObject.World.Paint is null || SceneObject.ActiveSince < (Pace.IsHeld ? Pace.HeldFrom : Clock.Frame - 1);

    public static void LayoutAll() => World.Current.Part<LayoutQueue>().Step();

    /// <summary>The sorting order; canvases with higher ones lie in front.</summary>
    internal int SortingKey => Sorting.SortingOrder;

    /// <summary>The nearest canvas, this one included, that has a sorting of its own.</summary>
    internal Canvas Sorting
    {
        get
        {
            var canvas = this;
            while (!canvas.OverrideSorting && canvas.Above is { } above)
                canvas = above;
            return canvas;
        }
    }

    private Canvas? Above => Of(Transform.Parent);

    /// <summary>The camera that turns points of the screen into places on the canvas; none for an overlay.</summary>
    internal Camera? EventCamera => Root is { Mode: not CanvasMode.Overlay } root && root.Camera != null ? root.Camera : null;

    /// <summary>Size and centre of the area that the canvas fills, in pixels.</summary>
    internal (Vector2 Size, Vector2 Center) View()
    {
        var screen = SceneObject.World.ScreenSize;
        return Mode == CanvasMode.Camera && Camera != null ? (Camera.Pixels.Size, Camera.Pixels.Center) : (screen, screen / 2);
    }

    /// <summary>The nearest canvas at or above an object.</summary>
    internal static Canvas? Of(Transform? t)
    {
        for (; t is not null; t = t.Parent)
            if (t.SceneObject.OwnCanvas is { } canvas)
                return canvas;
        return null;
    }

    /// <summary>The line of sight through a point of the screen. <see cref="ToScreen"/> is its contrary.</summary>
    internal static Ray Sight(Canvas? canvas, Vector2 screen, Camera? camera)
    {
        if (camera != null)
            return camera.ScreenRay(screen);
        var fromCenter = screen - World.Current.ScreenSize / 2;
        if (canvas?.Root is not { } root)
            return new Ray(new Vector3(fromCenter * Unit, 0), Vector3.UnitZ);
        var place = root.Transform;
        return new Ray(place.ToWorld(new Vector3(fromCenter / root.ScaleFactor, 0)), place.Forward);
    }

    /// <summary>The contrary of <see cref="Sight"/>.</summary>
    internal static Vector2 ToScreen(Canvas? canvas, Vector3 world, Camera? camera)
    {
        if (camera != null)
        {
            var p = camera.WorldToScreen(world);
            return new Vector2(p.X, p.Y);
        }
        var local = canvas?.Root is { } root ? root.Transform.ToLocal(world) * root.ScaleFactor : world / Unit;
        return new Vector2(local.X, local.Y) + World.Current.ScreenSize / 2;
    }

    internal override void EngineEnabled() => Fit();
    internal override void EngineStep() => Fit();
    internal override void EngineParentChanged() => Fit();

    /// <summary>Gives an outermost canvas the size of the screen or of its camera's view.</summary>
    internal void Fit()
    {
        if (SceneObject is null || Mode == CanvasMode.World || ScaleFactor <= 0 || Above is not null)
            return;
        var rect = RectTransform;
        var camera = Mode == CanvasMode.Camera && Camera != null ? Camera : null;
        var (pixels, _) = View();
        float unit = Unit;
        if (camera is not null)
        {
            float view = camera.Orthographic ? camera.Size * 2 : MathF.Tan(camera.FieldOfView * MathF.PI / 360) * PlaneDistance * 2;
            unit = pixels.Y > 0 ? view * ScaleFactor / pixels.Y : unit;
        }
        rect.AnchorMin = rect.AnchorMax = rect.Pivot = new Vector2(0.5f);
        rect.SizeDelta = pixels / ScaleFactor;
        rect.LocalScale = new Vector3(unit);
        rect.Rotation = camera?.Transform.Rotation ?? Quaternion.Identity;
        rect.Position = camera is null ? Vector3.Zero : camera.Transform.Position + camera.Transform.Forward * PlaneDistance;
    }

    private void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        Fit();
    }
}
