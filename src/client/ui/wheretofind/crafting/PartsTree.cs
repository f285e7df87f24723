using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>What something above it is made of. Lines shine to what is there, and a part can have parts of its own below it.</summary>
internal sealed class PartsTree : Behaviour
{
    /// <param name="Tile">Takes a widget of that size from the pool, for the tree.</param>
    /// <param name="Cheat">Gives a developer one more or takes one away; none for players.</param>
    public sealed record Part(bool IsThere, Action<Localize> Name, Func<PartsTree, float, Component> Tile, IReadOnlyList<Part>? Parts = null, Action<int>? Cheat = null);

    private const float CheatWidth = 58, CheatHeight = 44, TileSize = 148, SmallTileSize = 124, Bar = 8, Widest = 240, AboveTree = 34, Drop = 80, NameHeight = 72, Between = 10, LowShare = 0.74f;

    public static PartsTree Create(EngineObject parent) => Shape.New<RectTransform>("Parts", "", parent).Size(0, 0).SceneObject.Add<PartsTree>();

    /// <param name="width">Of the place that it has.</param>
    public void Show(IReadOnlyList<Part> parts, float width)
    {
        foreach (var old in Transform.Cast<Transform>().ToArray())
            if (old.Get<PoolableWidget>() == null) DestroyNow(old.SceneObject);
        // A wide window is low: two levels have to share the height of one and a half.
        var isLow = PageLayout.IsWide && parts.Any(it => it.Parts != null);
        this.Size(0, ShowLevel(parts, 0, 0, AboveTree, isLow ? TileSize * LowShare : TileSize, width));
    }

    /// <returns>How far down it reaches.</returns>
    private float ShowLevel(IReadOnlyList<Part> parts, float from, float top, float above, float size, float width)
    {
        if (parts.Count == 0) return 0;
        var isLow = size < SmallTileSize;
        var (drop, nameHeight) = isLow ? (Drop - 24, NameHeight - 30) : (Drop, NameHeight);
        var step = MathF.Min(Widest, width / parts.Count);
        var first = Math.Clamp(from - (parts.Count - 1) * step / 2, (step - width) / 2, (width + step) / 2 - parts.Count * step);
        Line(from, top + above, Bar, above + 40, parts.All(it => it.IsThere));
        // What is there already shines, and lies above the rest.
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
