using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Tells for a moment what the tile does that a hero has entered. It stands as near to the hero as possible without covering anything that is read or tapped.</summary>
[FrameOrder(102)]
public sealed class TileHint : Behaviour
{
    private const float Seconds = 1.8f, FadesFor = 0.4f, Width = 420, Edge = 12, Step = 16, Gap = 8;

    /// <summary>How far a figure reaches beyond its bars and its face, as a share of their width.</summary>
    private const float Figure = 0.2f;

    [Setting] private CanvasGroup _group = null!;
    private readonly UnitRoom _room = new();
    private float _age;
    private Vector2? _tile;

    /// <summary>The template for tiles of a kind; null for kinds without a text.</summary>
    public static SceneObject? For(string tileId) => Recipes.Get<SceneObject>("", "board:Hint/" + tileId);

    internal static SceneObject? Make(string tileId)
    {
        var term = $"Tiles/{tileId}Description";
        if (!Terms.TryGet(term, out var text)) return null;
        var place = new SceneObject("TileHint", typeof(RectTransform));
        var panel = Shape.New<Image>("Message", "hint", place).Place(Align.MiddleCenter, 0, 0);
        panel.RaycastTarget = false;
        var label = Text("", "body.center", panel, Align.MiddleCenter, 0, 0, Width, 84, Align.MiddleCenter);
        label.Wrap = true;
        var size = label.PreferredFor(text, Width);
        label.RectTransform.SizeDelta = size + new Vector2(4, 0);
        panel.RectTransform.SizeDelta = size + new Vector2(2 * Edge);
        place.Get<RectTransform>()!.SizeDelta = panel.RectTransform.SizeDelta;
        label.SceneObject.Add<Localize>().Term = term;
        place.Add<TileHint>()._group = place.Add<CanvasGroup>();
        return place;
    }

    internal void Leave() => _age = MathF.Max(_age, Seconds - FadesFor);

    protected override void OnFrame()
    {
        _age += Clock.ReadingDelta;
        _group.Alpha = MathF.Min(1, (Seconds - _age) / FadesFor);
        if (_age >= Seconds) Destroy(SceneObject);
    }

    /// <summary>Moves the text out of the way of forecasts and abilities that appear meanwhile.</summary>
    protected override void OnLateFrame()
    {
        List<Rect> taken = [.. _room.Cells.Select(static it => Rect.MinMax(it.Min - new Vector2(it.Width * Figure, 0), it.Max + new Vector2(it.Width * Figure, 2 * it.Width * Figure)))];
        if (GetInParents<KalnGameHud>() is { } hud)
            taken.AddRange(hud.ReadParts.Concat(hud.StatusParts).Append(hud.Portraits).SelectMany(static part => part.GetInChildren<Graphic>()).Select(static it => it.RectTransform.OnScreen()));
        var now = RectTransform.OnScreen();
        if (_tile != null && !Covers(now)) return;
        var (tile, unit, free) = (_tile ??= now.Center, now.Width / RectTransform.SizeDelta.X, UnitRoom.Free);
        var (best, least) = (now, float.MaxValue);
        for (var y = free.Y; y <= free.Max.Y - now.Height; y += Step * unit)
            for (var x = free.X; x <= free.Max.X - now.Width; x += Step * unit)
            {
                Rect place = new(new(x, y), now.Size);
                var way = Vector2.Distance(tile, place.Center) + Vector2.Distance(tile, Vector2.Clamp(tile, place.Min, place.Max));
                if (way < least && !Covers(Rect.MinMax(place.Min - new Vector2(Gap * unit), place.Max + new Vector2(Gap * unit)))) (best, least) = (place, way);
            }
        // If there is no free place, the text disappears. The panel shows the same information.
        if (least == float.MaxValue) (_age, _group.Alpha) = (Seconds, 0);
        RectTransform.AnchoredPosition += (best.Center - now.Center) / unit;

        bool Covers(Rect place)
        {
            foreach (var other in taken)
                if (UnitRoom.Common(place, other) > 0) return true;
            return false;
        }
    }
}
