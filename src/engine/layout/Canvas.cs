namespace Engine;

public enum CanvasMode
{
    Overlay,
    Camera,
    World,
}

public sealed class Canvas : Behaviour
{
    public CanvasMode Mode { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Camera? Camera { get => throw Missing.Member(); set => throw Missing.Member(); }
    public float PlaneDistance { get => throw Missing.Member(); set => throw Missing.Member(); }
    public float ScaleFactor { get => throw Missing.Member(); set => throw Missing.Member(); }
    public float PixelsPerUnit { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Canvas Root => throw Missing.Member();

    public bool OverrideSorting { get => throw Missing.Member(); set => throw Missing.Member(); }
    public string SortingLayer { get => throw Missing.Member(); set => throw Missing.Member(); }
    public int LayerRank => throw Missing.Member();
    public int SortingOrder { get => throw Missing.Member(); set => throw Missing.Member(); }

    public static void DefineLayers(params string[] backToFront) => throw Missing.Member();
    public static void LayoutAll() => throw Missing.Member();
}
