using System.Runtime.CompilerServices;
using Engine;

namespace Art;

/// <summary>The outline of a tile that will be struck. It joins those of its neighbours, so that there is a single line around the whole area, and a single sign in it.</summary>
internal sealed class StruckTile : Behaviour
{
    private const float Near = 0.4f;
    private static readonly ConditionalWeakTable<World, Marks> _all = [];

    [Setting] internal bool IsOwn;
    [Setting] internal FacingPlayer Sign = null!;
    private Marks _others = [];
    private int _shown = -1;
    private bool _isBurning, _isCovered;

    /// <summary>Tells whether a burning tile will be struck. Its mark then has no stripes, which would lie over the flames.</summary>
    internal static bool Burns(Vector3 place)
    {
        var isStruck = false;
        if (!_all.TryGetValue(World.Current, out var all)) return false;
        foreach (var mark in all)
            if (Vector3.DistanceSquared(mark.Transform.Position with { Y = 0 }, place with { Y = 0 }) < Near * Near) isStruck = mark._isBurning = true;
        return isStruck;
    }

    protected override void OnEnabled()
    {
        (_others, _shown) = (_all.GetOrCreateValue(World.Current), -1);
        _others.Add(this);
    }

    protected override void OnDisabled()
    {
        _others.Remove(this);
        _others.HaveChanged = true;
    }

    protected override void OnFrame()
    {
        if (!_others.HaveChanged) return;
        _others.HaveChanged = false;
        PlaceSigns(_others);
    }

    protected override void OnLateFrame()
    {
        var open = 0;
        foreach (var other in _others)
            if (other.IsOwn == IsOwn && other != this) open |= EdgeTo(other.Transform.Position - Transform.Position);
        // Below a unit nothing covers the colour of its side.
        var isCovered = Sign.IsCovered?.Invoke() == true;
        var isFree = !_isBurning && !isCovered;
        _isBurning = false;
        var shape = open * 2 + (isFree ? 1 : 0);
        if (shape == _shown && isCovered == _isCovered) return;
        (_isCovered, _others.HaveChanged) = (isCovered, true);
        (_shown, Get<MeshFilter>()!.SharedMesh) = (shape, MarkArt.Struck(IsOwn, isFree, open));
    }

    /// <summary>Leaves one sign to each area, on the free tile that is nearest to its middle, and rather not in flames.</summary>
    private static void PlaceSigns(Marks all)
    {
        List<StruckTile> left = [.. all];
        while (left.Count > 0)
        {
            List<StruckTile> area = [left[0]];
            left.RemoveAt(0);
            for (var i = 0; i < area.Count; i++)
            {
                var tile = area[i];
                var next = left.FindAll(other => other.IsOwn == tile.IsOwn && EdgeTo(other.Transform.Position - tile.Transform.Position) != 0);
                area.AddRange(next);
                left.RemoveAll(next.Contains);
            }
            var middle = area.Aggregate(Vector3.Zero, static (sum, tile) => sum + tile.Transform.Position) / area.Count;
            var chosen = area.Where(static tile => !tile._isCovered).MinBy(tile => Vector3.Distance(tile.Transform.Position, middle) + (tile._shown % 2 == 0 ? 1 : 0));
            foreach (var tile in area) tile.Sign.IsForArea = tile == chosen;
        }
    }

    /// <summary>Returns the bit of the edge behind which a place lies; 0 if it is no neighbour.</summary>
    private static int EdgeTo(Vector3 way)
    {
        for (var i = 0; i < 6; i++)
            if (Vector3.DistanceSquared(way, TileArt.Corner(i + 0.5f) * TileArt.Row) < Near * Near) return 1 << i;
        return 0;
    }

    /// <summary>The marks of a world.</summary>
    private sealed class Marks : List<StruckTile>
    {
        /// <summary>Whether the signs have to be placed anew.</summary>
        public bool HaveChanged { get; set; }
    }
}
