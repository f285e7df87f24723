using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Draws the parts of something as a tree below it. The lines to parts that the player has shine, and a part can have its own parts below.</summary>
internal sealed class PartsTree : Behaviour
{
    /// <param name="Tile">Takes a widget of the given size from the pool and puts it into the tree.</param>
    /// <param name="Cheat">For developers: adds one of the part or takes one away. Null for players.</param>
    public sealed record Part(bool IsThere, Action<Localize> Name, Func<PartsTree, float, Component> Tile, IReadOnlyList<Part>? Parts = null, Action<int>? Cheat = null);

    private const float CheatWidth = 58, CheatHeight = 44, TileSize = 148, SmallTileSize = 124, Bar = 8, Widest = 240, AboveTree = 34, Drop = 80, NameHeight = 72, Between = 10, LowShare = 0.74f;

    public static PartsTree Create(EngineObject parent) => Shape.New<RectTransform>("Parts", "", parent).Size(0, 0).SceneObject.Add<PartsTree>();

    /// <param name="width">The width that the tree can use.</param>
    public void Show(IReadOnlyList<Part> parts, float width)
    {
        foreach (var old in Transform.Cast<Transform>().ToArray())
            if (old.Get<PoolableWidget>() == null) DestroyNow(old.SceneObject);
        // A wide window is low, so the tiles shrink when the tree has two levels.
        var isLow = PageLayout.IsWide && parts.Any(it => it.Parts != null);
        this.Size(0, ShowLevel(parts, 0, 0, AboveTree, isLow ? TileSize * LowShare : TileSize, width));
    }

    /// <returns>The height down to the lower end of the level.</returns>
    private float ShowLevel(IReadOnlyList<Part> parts, float from, float top, float above, float size, float width)
    {
        if (parts.Count == 0) return 0;
        var isLow = size < SmallTileSize;
        var (drop, nameHeight) = isLow ? (Drop - 24, NameHeight - 30) : (Drop, NameHeight);
        var step = MathF.Min(Widest, width / parts.Count);
        var first = Math.Clamp(from - (parts.Count - 1) * step / 2, (step - width) / 2, (width + step) / 2 - parts.Count * step);
        Line(from, top + above, Bar, above + 40, parts.All(it => it.IsThere));
        // The shining lines to parts that the player has are drawn last, above the others.
        foreach (var (i, part) in parts.Index().OrderBy(it => it.Item.IsThere))
        {
            var x = first + i * step;
            if (MathF.Abs(x - from) > 1) Line((x + from) / 2, top - 36, MathF.Abs(x - from) + Bar, Bar, part.IsThere);
            Line(x, top - 36, Bar, drop - 36, part.IsThere);
        }
        var end = drop + size + nameHeight;
        foreach (var (i, part) in parts.Index())
        {
            var x = first + i * step;
            At(part.Tile(this, size), Align.UpperCenter, x, top - drop, size, size);
            if (part.Cheat is { } cheat)
                foreach (var by in (int[])[-1, 1]) At(Act($"{by:+#;-#}", "button", this, () => cheat(by)), Align.UpperCenter, x + by * size / 2, top - drop + 6, CheatWidth, CheatHeight);
            var name = Text("", "caption.center", this, Align.UpperCenter, x, top - drop - size - 8, step - 8, nameHeight - 12, Align.UpperCenter);
            name.Wrap = !isLow;
            part.Name(name.SceneObject.Add<Localize>());
            if (part.Parts != null) end = MathF.Max(end, drop + size + nameHeight + ShowLevel(part.Parts, x, top - drop - size - nameHeight - Between, Between, isLow ? size : SmallTileSize, width));
        }
        return end;
    }

    private void Line(float x, float y, float width, float height, bool isLit)
    {
        var line = At(Shape.New<Image>("Line", "", this), Align.UpperCenter, x, y, width, height);
        (line.Sprite, line.Color, line.RaycastTarget, line.KeepAspect) = (Sprite.White, Theme.Color(isLit ? "gold" : "line+10"), false, false);
    }
}
