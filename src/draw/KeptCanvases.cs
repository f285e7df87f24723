using System.Runtime.InteropServices;
using Engine;

namespace Draw;

/// <summary>
/// Remembers what the canvases above all looked like when they were last drawn, so that only the parts of the page are drawn again in which something has
/// changed. Menus stand still most of the time, and drawing them costs as much as a battle where there is no graphics card.
/// </summary>
internal sealed class KeptCanvases
{
    private const int MostParts = 6;

    /// <summary>The size of the squares of which it is known whether anything lies there, in pixels.</summary>
    private const int Cell = 32;

    /// <summary>When more than this share of the page has changed, the whole page is drawn again.</summary>
    private const float Whole = 0.7f;

    private struct Look
    {
        public int Version, Surface, Order, Frame;
        public Matrix4x4 Place;
        public Engine.Color Tint;
        public Rect? Clip;

        /// <summary>The graphic's corners, in pixels.</summary>
        public Rect Box;

        public readonly bool Equals(in Look other) =>
            Version == other.Version && Surface == other.Surface && Tint == other.Tint && Clip == other.Clip && Place == other.Place;
    }


    private readonly Dictionary<Graphic, Look> _looks = [];
    private readonly List<Graphic> _gone = [];
    private readonly List<Rect> _parts = [], _filled = [];
    private bool[] _cells = [];
    private Vector2 _size;
    private int _frame;

    /// <summary>The parts of the page that have to be drawn, in pixels from its lower left corner.</summary>
    /// <param name="anew">Whether the page has lost everything that was drawn.</param>
    public List<Rect> FindChanges(List<GraphicItem> items, Vector2 size, bool anew)
    {
        _parts.Clear();
        anew |= size != _size;
        (_size, _frame) = (size, _frame + 1);
        var (order, last, count) = (0, -1, 0);
        foreach (var item in items)
        {
            ref var known = ref CollectionsMarshal.GetValueRefOrAddDefault(_looks, item.Source, out var isKnown);
            var corners = CollectionsMarshal.AsSpan(item.Source.Quads.Corners);
            Look now = new()
            {
                Version = item.Source.Version, Surface = Surface(item.Source), Order = order++, Frame = _frame, Place = item.Place, Tint = item.Tint, Clip = item.Clip, Box = known.Box,
            };
            count++;
            if (isKnown && now.Surface != Moving && now.Equals(known))
            {
                // The order has changed: a graphic that lay below may lie above now.
                if (known.Order < last) Add(known.Box);
                last = Math.Max(last, known.Order);
            }
            else
            {
                if (isKnown) Add(known.Box);
                now.Box = item.Tint.A <= 0 ? default : Box(corners, item);
                Add(now.Box);
            }
            known = now;
        }
        if (_looks.Count > count) Forget();
        var area = 0f;
        foreach (var part in _parts) area += part.Width * part.Height;
        if (anew || area > size.X * size.Y * Whole)
        {
            _parts.Clear();
            _parts.Add(new(default, size));
        }
        return _parts;
    }

    /// <summary>The places of the page where graphics lie, so that the rest needs no drawing: during a battle that is most of it.</summary>
    public List<Rect> FindFilled()
    {
        var (wide, high) = (((int)_size.X + Cell - 1) / Cell, ((int)_size.Y + Cell - 1) / Cell);
        if (_cells.Length != wide * high) _cells = new bool[wide * high];
        else Array.Clear(_cells);
        foreach (var look in _looks.Values)
        {
            if (look.Box.Width <= 0) continue;
            var (left, right) = ((int)look.Box.X / Cell, ((int)look.Box.Max.X - 1) / Cell);
            for (var y = (int)look.Box.Y / Cell; y <= ((int)look.Box.Max.Y - 1) / Cell; y++) Array.Fill(_cells, true, y * wide + left, right - left + 1);
        }
        _filled.Clear();
        for (var y = 0; y < high; y++)
            for (var x = 0; x < wide; x++)
            {
                var first = x;
                while (x < wide && _cells[y * wide + x]) x++;
                if (x > first) _filled.Add(Rect.MinMax(new(first * Cell, y * Cell), Vector2.Min(new(x * Cell, (y + 1) * Cell), _size)));
            }
        return _filled;
    }

    /// <summary>Whether a graphic that was looked at reaches into a part of the page.</summary>
    public bool Reaches(Graphic graphic, Rect part) => _looks[graphic].Box is { Width: > 0 } box && Overlaps(box, part);

    private void Forget()
    {
        foreach (var (graphic, look) in _looks)
            if (look.Frame != _frame) { _gone.Add(graphic); Add(look.Box); }
        foreach (var graphic in _gone) _looks.Remove(graphic);
        _gone.Clear();
    }

    private const int Moving = int.MinValue;

    /// <summary>A number that changes whenever the material or its textures do; <see cref="Moving"/> when they may change without telling.</summary>
    private static int Surface(Graphic graphic)
    {
        var surface = 0;
        if (graphic.Material is { } material)
        {
            if (material.Keywords.Contains("_SHADERTIME_GLOBAL")) return Moving;
            surface = HashCode.Combine(material.Version, System.Runtime.CompilerServices.RuntimeHelpers.GetHashCode(material));
            if (CanvasShader.Picture(material) is { } picture)
            {
                if (picture is RenderTexture) return Moving;
                surface = HashCode.Combine(surface, picture.Version);
            }
        }
        foreach (var (texture, _) in graphic.Quads.Runs)
            switch (texture)
            {
                case null or GlyphPage: break;                 // letters are only added
                case RenderTexture: return Moving;
                default: surface = surface * 31 + texture.Version; break;
            }
        return surface == Moving ? 0 : surface;
    }

    private Rect Box(ReadOnlySpan<Vertex> corners, in GraphicItem item)
    {
        if (corners.Length == 0) return default;
        Vector2 min = new(float.MaxValue), max = new(float.MinValue);
        foreach (ref readonly var corner in corners)
        {
            var at = Vector3.Transform(corner.Position, item.Place);
            (min, max) = (Vector2.Min(min, new(at.X, at.Y)), Vector2.Max(max, new(at.X, at.Y)));
        }
        if (item.Clip is { } clip) (min, max) = (Vector2.Max(min, clip.Min), Vector2.Min(max, clip.Max));
        (min, max) = (Vector2.Max(Floor(min) - Vector2.One, Vector2.Zero), Vector2.Min(Floor(max) + new Vector2(2), _size));
        return min.X < max.X && min.Y < max.Y ? Rect.MinMax(min, max) : default;

        static Vector2 Floor(Vector2 v) => new(MathF.Floor(v.X), MathF.Floor(v.Y));
    }

    /// <summary>Adds a changed part. Parts that overlap, or are too many, become one.</summary>
    private void Add(Rect box)
    {
        if (box.Width <= 0) return;
        for (var i = 0; i < _parts.Count; i++)
        {
            var both = Around(_parts[i], box);
            if (both == _parts[i]) return;
            if (!Overlaps(_parts[i], box) && _parts.Count < MostParts) continue;
            _parts.RemoveAt(i);
            Add(both);
            return;
        }
        _parts.Add(box);
    }

    private static Rect Around(Rect a, Rect b) => Rect.MinMax(Vector2.Min(a.Min, b.Min), Vector2.Max(a.Max, b.Max));
    private static bool Overlaps(Rect a, Rect b) => a.X < b.Max.X && b.X < a.Max.X && a.Y < b.Max.Y && b.Y < a.Max.Y;
}
