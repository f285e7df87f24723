namespace Engine;

public struct PathPoint
{
    public Vector2 Position;
    public float Height;
    public int Sprite;
}

/// <summary>A strip from each point to the next, with that point's sprite.</summary>
public sealed class PathStrip : Graphic
{
    public List<PathPoint> Points => throw Missing.Member();
    public Sprite[] Sprites { get => throw Missing.Member(); set => throw Missing.Member(); }
    public List<Asset> Decorations => throw Missing.Member();
    public void Rebuild() => throw Missing.Member();
    protected override void Fill(QuadList q) => throw Missing.Member();
}
