namespace Engine;

public enum ImageKind
{
    Simple,

    /// <summary>Stretches the middle of the sprite; its border keeps its size.</summary>
    Sliced,
    Tiled,

    /// <summary>Shows the left part of the sprite, up to <see cref="Image.FillAmount"/>.</summary>
    Filled,
}

/// <summary>Shows a sprite. Without one it draws nothing.</summary>
public class Image : Graphic
{
    // The most tiles that are drawn: a tiny sprite on a large image would fill the memory.
    private const int MostTiles = 4096;

    public Sprite? Sprite
    {
        get;
        set
        {
            if (ReferenceEquals(field, value))
                return;
            field = value;
            Refill();
            if (SceneObject is not null)
                Layout.MarkDirty(RectTransform);
        }
    }

    /// <summary>A sprite that is shown in place of the image's own while it is set. It has the same borders.</summary>
    internal Sprite? Instead
    {
        get;
        set
        {
            if (ReferenceEquals(field, value))
                return;
            field = value;
            Refill();
        }
    }

    public ImageKind Kind { get; set => Set(ref field, value); }

    /// <summary>The part that is shown of a filled image, from 0 to 1.</summary>
    public float FillAmount { get; set => Set(ref field, Math.Clamp(value, 0, 1)); } = 1;
    public bool KeepAspect { get; set => Set(ref field, value); }

    protected override void Fill(QuadList q)
    {
        if ((Instead ?? Sprite) is not { } sprite || sprite == null)
            return;
        var rect = RectTransform.Rect;
        if (sprite.Overhang > 0)
            rect = new Rect(rect.Min - new Vector2(sprite.Overhang * UnitsPerPixel), rect.Size + new Vector2(sprite.Overhang * UnitsPerPixel * 2));
        var full = new Vector2(sprite.Texture.Width, sprite.Texture.Height);
        var (uvMin, uvMax) = (sprite.Area.Min / full, sprite.Area.Max / full);
        q.Use(sprite.Texture);
        switch (Kind)
        {
            case ImageKind.Sliced when sprite.Border != default:
                Slice(q, sprite, rect, full);
                break;
            case ImageKind.Tiled:
                Tile(q, rect, uvMin, uvMax);
                break;
            default:
                if (KeepAspect)
                    rect = Fit(rect, sprite.Area.Size);
                float part = Kind == ImageKind.Filled ? FillAmount : 1;
                if (part > 0)
                    q.Add(rect.Min, new Vector2(rect.X + rect.Width * part, rect.Max.Y), uvMin, new Vector2(uvMin.X + (uvMax.X - uvMin.X) * part, uvMax.Y), Color);
                break;
        }
    }

    internal override float NaturalSize(Axis axis)
    {
        if (Sprite == null)
            return 0;
        var border = Sprite.Border;
        float pixels = Kind is ImageKind.Sliced or ImageKind.Tiled
            ? axis == Axis.Horizontal ? border.X + border.Z : border.Y + border.W
            : Sprite.Area.Along(axis);
        return (pixels - Sprite.Overhang * 2) * UnitsPerPixel;
    }

    private float UnitsPerPixel => (Canvas.Of(Transform)?.Root.PixelsPerUnit ?? 100) / 100;

    /// <summary>The largest rectangle with the sprite's proportions that fits, placed by the pivot.</summary>
    private Rect Fit(Rect rect, Vector2 shape)
    {
        if (shape.X <= 0 || shape.Y <= 0)
            return rect;
        var size = shape * MathF.Min(rect.Width / shape.X, rect.Height / shape.Y);
        return new Rect(rect.Min + (rect.Size - size) * RectTransform.Pivot, size);
    }

    private void Slice(QuadList q, Sprite sprite, Rect rect, Vector2 full)
    {
        var (b, area, scale) = (sprite.Border, sprite.Area, UnitsPerPixel);
        // Borders that are larger than the image shrink together.
        float fitX = Shrink(rect.Width, (b.X + b.Z) * scale), fitY = Shrink(rect.Height, (b.Y + b.W) * scale);
        ReadOnlySpan<float> xs = [rect.X, rect.X + b.X * scale * fitX, rect.Max.X - b.Z * scale * fitX, rect.Max.X];
        ReadOnlySpan<float> ys = [rect.Y, rect.Y + b.Y * scale * fitY, rect.Max.Y - b.W * scale * fitY, rect.Max.Y];
        ReadOnlySpan<float> us = [area.X, area.X + b.X, area.Max.X - b.Z, area.Max.X];
        ReadOnlySpan<float> vs = [area.Y, area.Y + b.Y, area.Max.Y - b.W, area.Max.Y];
        for (int y = 0; y < 3; y++)
            for (int x = 0; x < 3; x++)
                if (xs[x + 1] > xs[x] && ys[y + 1] > ys[y])
                    q.Add(new(xs[x], ys[y]), new(xs[x + 1], ys[y + 1]), new Vector2(us[x], vs[y]) / full, new Vector2(us[x + 1], vs[y + 1]) / full, Color);
    }

    private void Tile(QuadList q, Rect rect, Vector2 uvMin, Vector2 uvMax)
    {
        var tile = Sprite!.Area.Size * UnitsPerPixel;
        if (tile.X <= 0 || tile.Y <= 0 || rect.Width <= 0 || rect.Height <= 0)
            return;
        float tiles = MathF.Ceiling(rect.Width / tile.X) * MathF.Ceiling(rect.Height / tile.Y);
        if (tiles > MostTiles)
            tile *= MathF.Sqrt(tiles / MostTiles) * 1.1f;
        for (float y = rect.Y; y < rect.Max.Y; y += tile.Y)
            for (float x = rect.X; x < rect.Max.X; x += tile.X)
            {
                var max = Vector2.Min(new Vector2(x, y) + tile, rect.Max);
                q.Add(new(x, y), max, uvMin, uvMin + (uvMax - uvMin) * (max - new Vector2(x, y)) / tile, Color);
            }
    }

    private static float Shrink(float room, float wanted) => wanted > room && wanted > 0 ? MathF.Max(0, room / wanted) : 1;

    private void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        Refill();
    }
}

/// <summary>Shows a whole texture or a part of it. Draws nothing until it has a texture, or a material with one.</summary>
public class RawImage : Graphic
{
    public Texture? Texture { get; set { field = value; Refill(); } }

    /// <summary>The part of the texture that is shown, in fractions; more than 1 repeats the texture.</summary>
    public Rect Uv { get; set { field = value; Refill(); } } = new(0, 0, 1, 1);

    protected override void Fill(QuadList q)
    {
        if (Texture == null && Material == null)
            return;
        if (Texture != null)
            q.Use(Texture);
        var rect = RectTransform.Rect;
        q.Add(rect.Min, rect.Max, Uv.Min, Uv.Max, Color);
    }
}

/// <summary>Shows a mesh in a canvas, measured in canvas units.</summary>
public sealed class MeshGraphic : Graphic
{
    public Mesh? Mesh { get; set { field = value; Refill(); } }

    /// <summary>The materials, of which only the first is used.</summary>
    public Material?[] Materials
    {
        get;
        set
        {
            field = value ?? [];
            Material = field.Length > 0 ? field[0] : null;
        }
    } = [];

    protected override void Fill(QuadList q)
    {
        if (Mesh == null)
            return;
        var t = Mesh.Triangles;
        for (int i = 0; i + 2 < t.Length; i += 3)
        {
            Add(t[i]);
            Add(t[i + 1]);
            Add(t[i + 2]);
            Add(t[i + 2]);   // a quad with two equal corners is a triangle
        }

        void Add(int i) => q.Corners.Add(new Vertex
        {
            Position = Mesh.Vertices[i],
            Uv = i < Mesh.Uv.Length ? new(Mesh.Uv[i].X, Mesh.Uv[i].Y) : default,
            Color = i < Mesh.Colors.Length ? Mesh.Colors[i] * Color : Color,
        });
    }
}
