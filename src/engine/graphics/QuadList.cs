namespace Engine;

public struct Vertex
{
    public Vector3 Position;
    public Color Color;
    public Vector2 Uv, Uv2;
}

/// <summary>Pure data for the painter, four corners a quad.</summary>
public sealed class QuadList
{
    public List<Vertex> Corners => throw Missing.Member();

    /// <summary>The texture of the quads that follow.</summary>
    public void Use(Texture? texture) => throw Missing.Member();
}
