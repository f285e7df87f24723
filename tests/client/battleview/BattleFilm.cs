using Engine;

namespace KalnClient.Tests;

/// <summary>A film of a battle: units by their names, with all that hangs on them, and where the rest appears. What lives around the board plays no part.</summary>
internal static class BattleFilm
{
    private const float Near = 1.8f;

    /// <summary>They are heard, stand around the board, or pulse all the time.</summary>
    private static readonly string[] _left = ["SoundSystems", "Level specific objects", "Globals", "TimeProvider", "Tooltips", "BaseCamera", "Inspect"],
        _places = ["EffectPool", "UnitPool", "Battle", "Camera movement", "Height", "Flyouts", "OverBoard", "KalnUnitHudsContainer", "UnitHuds", "BattleFeel"],
        _following = ["Damage", "Sign"], _holdingWords = ["card.ability"];

    public static Film Begin(KalnMainView view) => new(it => NameOf(view, it));

    private static string? NameOf(KalnMainView view, SceneObject it)
    {
        if (_left.Contains(it.Name)) return null;
        if (_places.Contains(it.Name)) return Film.Unseen;
        // Whoever shows something is not seen himself.
        if (it.Transform is not RectTransform && it.GetInChildren<Renderer>(inactive: true).Length == 0 && it.Get<Camera>() == null && it.Get<CameraTimelines>() == null) return Film.Unseen;
        var units = view.GameViews.GetAllUnitViews().Where(unit => unit.PooledView != null).ToList();
        for (var at = it.Transform; at != null; at = at.Parent)
            if (units.Find(unit => unit.PooledView.container == at.SceneObject || unit.Hud.Value?.SceneObject == at.SceneObject) is { } owner)
                return at.SceneObject == it ? owner.UnitId : $"{(it.Name == "Bars" ? Film.Follows : "")}{owner.UnitId}'s {(it.Name.Contains(owner.UnitId) ? "figure" : Film.NameOf(it))}";
        var name = Film.NameOf(it);
        if (_following.Contains(name)) return $"{Film.Follows}{name}";
        if (_holdingWords.Contains(name)) return $"{Film.HoldsWords}{name}";
        if (it.Transform is RectTransform || it.Transform.Parent is { SceneObject.Name: not "EffectPool" }) return name;
        if (units.Where(unit => Distance(unit.Position) < Near).MinBy(unit => Distance(unit.Position)) is { } near) return $"{name} at {near.UnitId}";
        return view.GameViews.GetAllTiles().MinBy(tile => Distance(tile.Position)) is { } tile && Distance(tile.Position) < Near ? $"{name} at {tile.LogicalPosition.Column}/{tile.LogicalPosition.Row}" : name;

        float Distance(Vector3 place) => Vector3.Distance(place with { Y = 0 }, it.Transform.Position with { Y = 0 });
    }
}
