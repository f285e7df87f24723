namespace Engine;

public enum ImageKind
{
    Simple,
    Sliced,
    Tiled,
    Filled,
}

/// <summary>Draws nothing without a sprite.</summary>
public class Image : Graphic
{
    public Sprite? Sprite { get => throw Missing.Member(); set => throw Missing.Member(); }
    public ImageKind Kind { get => throw Missing.Member(); set => throw Missing.Member(); }
    public float FillAmount { get => throw Missing.Member(); set => throw Missing.Member(); }
    public bool KeepAspect { get => throw Missing.Member(); set => throw Missing.Member(); }
    protected override void Fill(QuadList q) => throw Missing.Member();
}

public class RawImage : Graphic
{
    public Texture? Texture { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Rect Uv { get => throw Missing.Member(); set => throw Missing.Member(); }
    protected override void Fill(QuadList q) => throw Missing.Member();
}

public sealed class MeshGraphic : Graphic
{
    public Mesh? Mesh { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Material?[] Materials { get => throw Missing.Member(); set => throw Missing.Member(); }
    protected override void Fill(QuadList q) => throw Missing.Member();
}
