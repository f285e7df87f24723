namespace Engine;

public struct PathPoint
{
    public Vector2 Position;

    /// <summary>The width of the strip at this point; 0 stands for the sprite's own height.</summary>
    public float Height;
    public int Sprite;
}

/// <summary>A strip that runs smoothly through its points. From each point to the next it shows that point's sprite.</summary>
public sealed class PathStrip : Graphic
{
    /// <summary>The points; call <see cref="Rebuild"/> after changing them.</summary>
    public List<PathPoint> Points { get; } = [];
    public Sprite[] Sprites { get; set { field = value ?? []; Refill(); } } = [];

    /// <summary>Sprites that are laid over the whole strip, in this order; other assets are ignored.</summary>
    public List<Asset> Decorations { get; } = [];

    /// <summary>May change the corners each time the strip is built.</summary>
    public Action<List<Vertex>>? Modifier { get; set; }

    public void Rebuild() => Refill();

    protected override void Fill(QuadList q)
    {
        for (int i = 0; i + 1 < Points.Count; i++)
            if ((uint)Points[i].Sprite < Sprites.Length)
                Draw(q, i, Sprites[Points[i].Sprite]);
        foreach (var decoration in Decorations)
            for (int i = 0; i + 1 < Points.Count; i++)
                Draw(q, i, decoration as Sprite);
        Modifier?.Invoke(q.Corners);
    }

    private void Draw(QuadList q, int i, Sprite? sprite)
    {
        if (sprite == null)
            return;
        var (from, to) = (Points[i], Points[i + 1]);
        var (before, after) = (Points[Math.Max(0, i - 1)].Position, Points[Math.Min(Points.Count - 1, i + 2)].Position);
        var area = sprite.Area;
        float startHeight = from.Height > 0 ? from.Height : area.Height, endHeight = to.Height > 0 ? to.Height : area.Height;
        float tile = area.Height > 0 ? area.Width / area.Height * (startHeight + endHeight) / 2 : 0;
        float length = Vector2.Distance(from.Position, to.Position);
        if (tile <= 0 || length <= 0)
            return;
        // The sprite is repeated a whole number of times, with enough steps for a smooth curve.
        int tiles = Math.Clamp((int)MathF.Round(length / tile), 1, 64), steps = tiles * (int)MathF.Ceiling(6f / tiles);
        int perTile = steps / tiles;
        var full = new Vector2(sprite.Texture.Width, sprite.Texture.Height);
        q.Use(sprite.Texture);
        var (low, high) = Edge(0);
        for (int s = 0; s < steps; s++)
        {
            var (nextLow, nextHigh) = Edge((s + 1f) / steps);
            float u = area.X + area.Width * (s % perTile) / perTile, nextU = u + area.Width / perTile;
            Add(low, u, area.Y);
            Add(high, u, area.Max.Y);
            Add(nextHigh, nextU, area.Max.Y);
            Add(nextLow, nextU, area.Y);
            (low, high) = (nextLow, nextHigh);
        }

        (Vector2, Vector2) Edge(float t)
        {
            var at = Smooth(before, from.Position, to.Position, after, t);
            var along = Smooth(before, from.Position, to.Position, after, t + 0.01f) - Smooth(before, from.Position, to.Position, after, t - 0.01f);
            var side = along.LengthSquared() > 0 ? Vector2.Normalize(new(-along.Y, along.X)) : Vector2.UnitY;
            side *= (startHeight + (endHeight - startHeight) * t) / 2;
            return (at - side, at + side);
        }

        void Add(Vector2 at, float u, float v) => q.Corners.Add(new Vertex { Position = new(at, 0), Uv = new Vector2(u, v) / full, Color = Color });
    }

    /// <summary>A point of the curve that runs from b to c; a and d give the direction at both ends.</summary>
    private static Vector2 Smooth(Vector2 a, Vector2 b, Vector2 c, Vector2 d, float t) =>
        0.5f * (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * (t * t) + (3 * b - a - 3 * c + d) * (t * t * t));
}
