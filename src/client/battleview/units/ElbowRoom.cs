using Engine;

namespace KalnClient;

/// <summary>Lets standing figures keep away from those on the tiles around them, whose hats and weapons would lie over each other. Their bars go with them.</summary>
internal sealed class ElbowRoom
{
    /// <summary>How far a figure stands off the middle of its tile at most, in tiles.</summary>
    private const float Apart = 0.09f;

    /// <summary>Between which distances others count as neighbours, in tiles. Whoever is nearer stands on the same tile.</summary>
    private const float SameTile = 0.3f, NextTile = 1.25f;

    /// <summary>How often neighbours settle who stands where. Each time they change what they have settled with others.</summary>
    private const int Rounds = 4;

    private readonly List<(Sidestep Figure, Vector3 Place, bool MayYield)> _standing = [];

    public void Add(KalnPooledUnitView view, bool mayYield) => _standing.Add((view.Sidestep, view.ContainerTransform.Position / AUnitView.ONE_TILE_DISTANCE, mayYield));

    /// <summary>Finds room for all that have been added since the last call.</summary>
    public void Share()
    {
        foreach (var (figure, place, mayYield) in _standing)
        {
            var away = Vector3.Zero;
            if (mayYield)
                foreach (var other in _standing)
                    if (Touches(place - other.Place)) away += (place - other.Place) with { Y = 0 };
            figure.Stand = away * (Apart * AUnitView.ONE_TILE_DISTANCE / MathF.Max(1, away.Length()));
        }
        for (var round = 0; round < Rounds; round++)
            for (var i = 0; i < _standing.Count; i++)
                for (var j = 0; j < i; j++) KeepFree(_standing[i], _standing[j]);
        _standing.Clear();
    }

    /// <summary>Whoever makes room for one neighbour must not come nearer to another, whose face would be under the signs at his bars.</summary>
    private static void KeepFree((Sidestep Figure, Vector3 Place, bool MayYield) one, (Sidestep Figure, Vector3 Place, bool MayYield) other)
    {
        if (!one.MayYield && !other.MayYield || !Touches(one.Place - other.Place)) return;
        // Those in one row or column are neither before nor behind each other there.
        var side = Vector3.Clamp(Vector3.Round((one.Place - other.Place) * 2), -Vector3.One, Vector3.One) with { Y = 0 };
        var nearer = Vector3.Min((one.Figure.Stand - other.Figure.Stand) * side, default) * side;
        if (one.MayYield) one.Figure.Stand -= other.MayYield ? nearer / 2 : nearer;
        if (other.MayYield) other.Figure.Stand += one.MayYield ? nearer / 2 : nearer;
    }

    private static bool Touches(Vector3 way) => (way with { Y = 0 }).LengthSquared() is > SameTile * SameTile and < NextTile * NextTile;
}
