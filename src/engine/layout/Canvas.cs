namespace Engine;

public enum CanvasMode
{
    /// <summary>On top of everything, without a camera.</summary>
    Overlay,

    /// <summary>Before its camera, filling its view.</summary>
    Camera,

    /// <summary>Stands in the world like any other object.</summary>
    World,
}

/// <summary>
/// Interface objects below it are drawn, and with a <see cref="Raycaster"/> picked. A disabled canvas does neither, but its
/// components keep running. Canvases inside others may have a sorting of their own.
/// </summary>
[NeedsRect, Listed, StepIn(Phase.Devices)]
public sealed class Canvas : Behaviour
{
    /// <summary>World units of a canvas unit, where no camera tells otherwise.</summary>
    internal const float Unit = 1 / 85f;


    public CanvasMode Mode { get; set => Set(ref field, value); }
    public Camera? Camera { get; set => Set(ref field, value); }
    public float PlaneDistance { get; set => Set(ref field, value); } = 100;

    /// <summary>Pixels of a canvas unit.</summary>
    public float ScaleFactor
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            Fit();
            // Letters are painted for the size that they have on the screen.
            if (SceneObject is not null)
                foreach (var label in GetInChildren<TextLabel>(true))
                    label.Refill();
        }
    } = 1;

    /// <summary>Canvas units that 100 pixels of a sprite take.</summary>
    public float PixelsPerUnit { get; set; } = 100;

    /// <summary>The outermost canvas around this one.</summary>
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

    /// <summary>Sorts apart from the canvas around it. Outermost canvases always do.</summary>
    public bool OverrideSorting { get; set; }
    public int SortingOrder { get; set; }

    /// <summary>Also there while the interface is hidden.</summary>
    public bool IsOfTools { get; set; }

    /// <summary>Whoever pressed something before this frame may have aimed at it. One that was only covered for a while is known.</summary>
    internal bool WasSeen => SceneObject.World.Paint is null || SceneObject.ActiveSince < (Pace.IsHeld ? Pace.HeldFrom : Clock.Frame - 1);

    public static void LayoutAll() => World.Current.Part<LayoutQueue>().Step();

    /// <summary>Higher ones lie in front.</summary>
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

    /// <summary>None for an overlay.</summary>
    internal Camera? EventCamera => Root is { Mode: not CanvasMode.Overlay } root && root.Camera != null ? root.Camera : null;

    /// <summary>Size and centre of what it fills, in pixels.</summary>
    internal (Vector2 Size, Vector2 Center) View()
    {
        var screen = SceneObject.World.ScreenSize;
        return Mode == CanvasMode.Camera && Camera != null ? (Camera.Pixels.Size, Camera.Pixels.Center) : (screen, screen / 2);
    }

    /// <summary>The nearest one at or above an object.</summary>
    internal static Canvas? Of(Transform? t)
    {
        for (; t is not null; t = t.Parent)
            if (t.SceneObject.OwnCanvas is { } canvas)
                return canvas;
        return null;
    }

    /// <summary>The line of sight through a point of the screen.</summary>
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

    /// <summary>An outermost canvas fills the screen or its camera's view.</summary>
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
