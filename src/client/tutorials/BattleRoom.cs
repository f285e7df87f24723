using Engine;

namespace KalnClient;

/// <summary>Finds a place for a tutorial's text during a battle, where it covers nothing that the player looks at or taps.</summary>
internal sealed class BattleRoom
{
    private const int FramesBetweenLooks = 8;

    /// <summary>The distance between the places that are tried, and the margin around the text.</summary>
    private const float Step = 24, Gap = 10;
    private const int Columns = 9;

    /// <summary>
    /// The costs of covering a unit or its starting place, a text, a portrait, a tile in reach, a passing note, plain ground, or the state of the battle, which the player already knows; and those of a place that is a window's height away from the best one.
    /// </summary>
    private const float OfUnit = 24, OfRead = 8, OfPortrait = 3, OfMove = 2, OfNote = 1, OfTile = 1, OfStatus = 0.4f, OfWay = 0.3f;

    /// <summary>The text only moves to another place if the costs are lower by this.</summary>
    private const float Better = 0.04f;

    /// <summary>A graphic covers nothing if it is larger than this share of the window, or more transparent than this alpha.</summary>
    private const float LargestShare = 0.4f, Faint = 0.05f;

    /// <summary>Half the size of a tile and of a unit on the board, and the height of a unit.</summary>
    private const float TileWidth = 1.9f, TileHeight = 1.4f, UnitWidth = 1.4f, UnitHeight = 3;

    private readonly UnitRoom _units = new();
    private Vector2 _at, _window;
    private KalnGameHud? _hud;
    private int _next, _parts;

    /// <summary>Returns a place for the text, the last one as long as it is good enough. All sizes are in pixels, from the lower left corner.</summary>
    /// <param name="unit">The pixels in one unit of the canvas.</param>
    /// <param name="targets">The places of the objects that the text is about.</param>
    /// <returns>The lower left corner of the text.</returns>
    public Vector2 Find(Vector2 size, float unit, List<Rect> targets)
    {
        var (isNew, parts) = (_window != Display.Size, _hud != null ? _hud.ReadParts.Sum(static part => CountInSight(part.Transform)) : 0);
        // The place is searched for again when anything appears that has to be read or tapped, as it may lie below the text.
        if (Clock.Frame < _next && !isNew && parts == _parts) return _at;
        var hud = _hud = SceneObject.FindAll<KalnGameHud>().FirstOrDefault();
        (_next, _window, _parts) = (Clock.Frame + FramesBetweenLooks, Display.Size, parts);
        List<(Rect Place, float Weight)> taken = [.. Taken(hud), .. targets.Select(it => (it, OfRead))];
        // The best place is above the panel, or left of it in a wide window: there is mostly room, and the player looks there.
        var panel = hud?.LowerPanel.OnScreen() ?? default;
        var (gap, wish) = (Gap * unit, BattleShape.IsWide ? new Vector2(panel.X - size.X - Gap * unit, panel.Y) : new(panel.Center.X - size.X / 2, panel.Max.Y + Gap * unit));
        var room = Vector2.Max(Vector2.Zero, _window - size - new Vector2(2 * gap));
        var (best, least) = (Vector2.Zero, float.MaxValue);
        for (var y = 0f; y <= room.Y; y += Step * unit)
            for (var column = 0; column < Columns; column++) Try(new(gap + room.X * column / (Columns - 1), gap + y));
        Try(Vector2.Clamp(wish, new(gap), new Vector2(gap) + room));
        if (isNew || Cover(_at) > Cover(best) + Better) _at = best;
        return _at;

        void Try(Vector2 at)
        {
            var cost = Cover(at) + OfWay * Vector2.Distance(at, wish) / _window.Y;
            if (cost < least) (best, least) = (at, cost);
        }

        float Cover(Vector2 at)
        {
            Rect place = new(at - new Vector2(gap / 2), size + new Vector2(gap));
            return taken.Sum(it => UnitRoom.Common(place, it.Place) * it.Weight) / (size.X * size.Y);
        }
    }

    private static int CountInSight(Transform part)
    {
        if (!part.SceneObject.ActiveInHierarchy) return 0;
        var count = 1;
        for (var i = 0; i < part.ChildCount; i++) count += CountInSight(part.Child(i));
        return count;
    }

    /// <summary>Returns the places that are in use now, with the costs of covering them.</summary>
    private List<(Rect Place, float Weight)> Taken(KalnGameHud? hud)
    {
        List<(Rect, float)> taken = [.. _units.Cells.Select(it => (it, OfUnit))];
        foreach (var part in hud?.ReadParts ?? []) Add(part, OfRead);
        foreach (var part in hud?.StatusParts ?? []) Add(part, hud!.Deploying ? OfRead : OfStatus);
        if (hud != null)
        {
            Add(hud.PassingNote, OfNote);
            Add(hud.Portraits, OfPortrait);
        }
        foreach (var deployment in SceneObject.FindAll<UnitDeploymentHud>()) Add(deployment, OfRead);
        if (Globals.Get()?.baseCamera?.Camera is { } camera && SceneObject.FindAll<KalnMainView>().FirstOrDefault()?.GameViews is { } views)
        {
            // Before the battle the units have no bars yet, and tile effects matter less.
            var isBefore = hud is { Deploying: true };
            if (isBefore)
            {
                // Free starting places count as well, as the player has to put a unit there.
                foreach (var place in SceneObject.FindAll<SpawnPointViewDefinition>()) taken.Add((On(camera, place.Transform.Position, TileWidth, TileHeight, 0), OfRead));
                foreach (var unit in (List<ABaseUnitView>)[.. views.GetAllUnitViews(), .. views.GetPlaceholderUnitViews()])
                    taken.Add((On(camera, unit.Position, UnitWidth, 0, UnitHeight), OfUnit));
            }
            foreach (var tile in views.GetAllTiles())
                taken.Add((On(camera, tile.Position, TileWidth, TileHeight, 0), tile.ShowsConfirm || tile.Effects.Count > 0 && !isBefore ? OfRead : tile.ShowsMove ? OfMove : OfTile));
        }
        return taken;

        // Graphics that fill the window are left out, as they only lie behind others.
        void Add(Component part, float weight)
        {
            List<Rect> own = [];
            foreach (var graphic in part.GetInChildren<Graphic>())
            {
                var place = graphic.RectTransform.OnScreen();
                if (graphic.Color.A < Faint || place.Width * place.Height > LargestShare * Display.Size.X * Display.Size.Y || own.Exists(it => Contains(it, place))) continue;
                own.Add(place);
                taken.Add((place, weight));
            }
        }

        static Rect On(Camera camera, Vector3 place, float width, float depth, float height)
        {
            // In a wide window the board is seen from its side.
            if (BattleShape.IsWide) (width, depth) = (depth, width);
            var (low, high) = (new Vector2(float.MaxValue), new Vector2(float.MinValue));
            foreach (var corner in (ReadOnlySpan<Vector3>)[new(-width, 0, -depth), new(width, 0, depth), new(-width, 0, depth), new(width, 0, -depth), new(0, height, 0)])
            {
                var at = camera.WorldToScreen(place + corner);
                (low, high) = (Vector2.Min(low, new(at.X, at.Y)), Vector2.Max(high, new(at.X, at.Y)));
            }
            return Rect.MinMax(low, high);
        }

        static bool Contains(Rect outer, Rect inner) => outer.X <= inner.X && outer.Y <= inner.Y && outer.Max.X >= inner.Max.X && outer.Max.Y >= inner.Max.Y;
    }
}
