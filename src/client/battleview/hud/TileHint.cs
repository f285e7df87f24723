using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Tells for a moment what the tile does that a hero has stepped on. Then it goes.</summary>
public sealed class TileHint : Behaviour
{
    private const float Seconds = 1.8f, FadesFor = 0.4f, Width = 760, Edge = 12, BelowFeet = 44;

    [FromView] private CanvasGroup _group = null!;
    private float _age;

    /// <summary>The template for all tiles of a kind; none for those that there is nothing to say about.</summary>
    public static SceneObject? For(string tileId) => Recipes.Get<SceneObject>("", "board:Hint/" + tileId);

    internal static SceneObject? Make(string tileId)
    {
        var term = $"Tiles/{tileId}Description";
        if (!Terms.TryGet(term, out var text)) return null;
        var place = new SceneObject("TileHint", typeof(RectTransform));
        var panel = Shape.New<Image>("Message", "hint", place).Place(Align.MiddleCenter, 0, -BelowFeet);
        panel.RaycastTarget = false;
        var label = Text("", "body.center", panel, Align.MiddleCenter, 0, 0, Width, 84, Align.MiddleCenter);
        label.Wrap = true;
        var size = label.PreferredFor(text, Width);
        label.RectTransform.SizeDelta = size + new Vector2(4, 0);
        panel.RectTransform.SizeDelta = size + new Vector2(2 * Edge);
        place.Get<RectTransform>()!.SizeDelta = panel.RectTransform.SizeDelta + new Vector2(0, 2 * BelowFeet);
        label.SceneObject.Add<Localize>().Term = term;
        place.Add<TileHint>()._group = place.Add<CanvasGroup>();
        return place;
    }

    internal void Leave() => _age = MathF.Max(_age, Seconds - FadesFor);

    protected override void OnFrame()
    {
        _age += Clock.Delta;
        _group.Alpha = MathF.Min(1, (Seconds - _age) / FadesFor);
        if (_age >= Seconds) Destroy(SceneObject);
    }
}
