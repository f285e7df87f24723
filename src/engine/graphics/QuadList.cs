namespace Engine;

public struct Vertex
{
    public Vector3 Position;
    public Color Color;

    /// <summary>Fractions of the texture, from its lower left corner.</summary>
    public Vector2 Uv, Uv2;
}

/// <summary>The quads of a graphic as data for the painter, with four corners each: lower left, upper left, upper right, lower right.</summary>
public sealed class QuadList
{
    public List<Vertex> Corners { get; } = [];

    /// <summary>Where the quads of each texture begin. Quads before the first texture are plain colour.</summary>
    internal readonly List<(Texture? Texture, int First)> Runs = [];

    /// <summary>Sets the texture of the quads that follow.</summary>
    public void Use(Texture? texture)
    {
        if (Runs.Count > 0 && Runs[^1].First == Corners.Count)
            Runs.RemoveAt(Runs.Count - 1);
        if (Runs.Count == 0 ? texture is not null : !ReferenceEquals(Runs[^1].Texture, texture))
            Runs.Add((texture, Corners.Count));
    }

    internal void Add(Vector2 min, Vector2 max, Vector2 uvMin, Vector2 uvMax, Color color)
    {
        Corners.Add(new Vertex { Position = new(min, 0), Uv = uvMin, Color = color });
        Corners.Add(new Vertex { Position = new(min.X, max.Y, 0), Uv = new(uvMin.X, uvMax.Y), Color = color });
        Corners.Add(new Vertex { Position = new(max, 0), Uv = uvMax, Color = color });
        Corners.Add(new Vertex { Position = new(max.X, min.Y, 0), Uv = new(uvMax.X, uvMin.Y), Color = color });
    }

    internal void Clear()
    {
        Corners.Clear();
        Runs.Clear();
    }
}
