using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>A control or a place of the screen that can be touched.</summary>
/// <param name="Name">The name, which is the same for all rows of a list.</param>
/// <param name="IsProposed">Whether the game proposes the control, or does not go on without it.</param>
/// <param name="IsRefused">Whether the control only shows which condition is missing.</param>
public readonly record struct Touchable(string Name, Vector2 At, bool IsProposed = false, bool IsRefused = false);

/// <summary>Finds the parts of the screen that a player can touch, as nothing covers them.</summary>
public static class Reach
{
    private const string StartButton = "StartBattle";

    private static readonly Vector2[] _places = [new(0.5f), new(0.25f, 0.5f), new(0.75f, 0.5f), new(0.5f, 0.2f), new(0.5f, 0.8f)];

    /// <summary>Returns all controls that work at the moment.</summary>
    public static List<Touchable> Controls()
    {
        List<Touchable> found = [];
        var under = EventRouter.RaycastNow();
        foreach (var control in SceneObject.FindAll<Selectable>())
        {
            if (!control.Interactable || !control.ActiveAndEnabled || control.SceneObject.GetInParents<Canvas>() == null) continue;
            var place = control.RectTransform.OnScreen();
            foreach (var share in _places)
            {
                Vector2 at = new(place.X + place.Width * share.X, place.Y + place.Height * share.Y);
                if (!IsOnScreen(at) || !IsFirst(control, under(at))) continue;
                found.Add(new(NameOf(control.Transform), at, control.Get<Feel>()?.Breath > 0 || control.SceneObject.Name.StartsWith(StartButton, StringComparison.Ordinal),
                    control.HasStyle(CostButton.Grey)));
                break;
            }
        }
        return found;
    }

    /// <summary>Returns the places from which a list can be dragged.</summary>
    public static IEnumerable<Touchable> Lists() =>
        SceneObject.FindAll<ScrollRect>().Where(it => it.ActiveAndEnabled && it.SceneObject.GetInParents<Canvas>() != null).Select(it => new Touchable(NameOf(it.Transform), it.RectTransform.OnScreen().Center));

    /// <summary>Returns the places for the unit that is being deployed.</summary>
    public static IEnumerable<Touchable> PlacesForHero()
    {
        if (!SceneObject.FindAll<UnitDeploymentHud>().Any(it => !it.IsHidden() && it.HasUnitInHand)) return [];
        var (camera, under) = (SceneObject.FindAll<Camera>().First(it => it.SceneObject.Tag == "MainCamera"), EventRouter.RaycastNow());
        return SceneObject.FindAll<KalnMainView>()[0].GameViews.GetAllTiles().Where(tile => tile.ShowsSpawnPoint).Select(tile => camera.WorldToScreen(tile.Position)).Select(at => new Vector2(at.X, at.Y))
            .Where(at => under(at).Count == 0).Select(at => new Touchable("Place on the board", at, true));
    }

    /// <summary>Returns the tiles of a battle's board that nothing covers.</summary>
    public static IEnumerable<Touchable> Tiles(IKalnGameViews views)
    {
        var (camera, under) = (SceneObject.FindAll<Camera>().First(it => it.SceneObject.Tag == "MainCamera"), EventRouter.RaycastNow());
        return views.GetAllTiles().Select(tile => camera.WorldToScreen(tile.Position)).Select(at => new Vector2(at.X, at.Y)).Where(at => IsOnScreen(at) && under(at).Count == 0)
            .Select(at => new Touchable("a tile", at, true));
    }

    private static bool IsOnScreen(Vector2 at) => at.X >= 0 && at.Y >= 0 && at.X < Display.Size.X && at.Y < Display.Size.Y;

    private static bool IsFirst(Selectable control, List<Graphic> under)
    {
        if (under is not [var top, ..]) return false;
        for (var it = top.Transform; it != null; it = it.Parent)
            if (it.SceneObject.Get<Selectable>() is { } first) return first == control;
        return false;
    }

    private static string NameOf(Transform it) => it.Parent is { } parent ? $"{NameOf(parent)}/{it.SceneObject.Name}" : it.SceneObject.Name;
}
