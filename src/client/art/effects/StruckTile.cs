using System.Runtime.CompilerServices;
using Engine;

namespace Art;

/// <summary>The outline of a tile that will be struck. It joins those of its neighbours, so that there is a single line around the whole area.</summary>
internal sealed class StruckTile : Behaviour
{
    private const float Near = 0.4f;
    private static readonly ConditionalWeakTable<World, List<StruckTile>> _all = [];

    [Setting] internal bool IsOwn;
    [Setting] internal FacingPlayer Sign = null!;
    private List<StruckTile> _others = [];
    private int _shown = -1;
    private bool _isBurning;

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

    protected override void OnDisabled() => _others.Remove(this);

    protected override void OnLateFrame()
    {
        var open = 0;
        foreach (var other in _others)
            if (other.IsOwn == IsOwn && other != this) open |= EdgeTo(other.Transform.Position - Transform.Position);
        // Below a unit nothing covers the colour of its side.
        var isFree = !_isBurning && Sign.IsCovered?.Invoke() != true;
        _isBurning = false;
        var shape = open * 2 + (isFree ? 1 : 0);
        if (shape == _shown) return;
        (_shown, Get<MeshFilter>()!.SharedMesh) = (shape, MarkArt.Struck(IsOwn, isFree, open));
    }

    /// <summary>Returns the bit of the edge behind which a place lies; 0 if it is no neighbour.</summary>
    private static int EdgeTo(Vector3 way)
    {
        for (var i = 0; i < 6; i++)
            if (Vector3.DistanceSquared(way, TileArt.Corner(i + 0.5f) * TileArt.Row) < Near * Near) return 1 << i;
        return 0;
    }
}
