using Engine;

namespace Art;

/// <summary>The ways in which a causeway ends in the water, so that neighbouring battles don't look alike.</summary>
internal enum Shore
{
    /// <summary>Sand that sinks into the surf.</summary>
    Beach,

    /// <summary>A wall with round bastions.</summary>
    Bastions,

    /// <summary>A wall that has fallen into the water in places, and a landing.</summary>
    Breach,

    /// <summary>Low banks with bays; ice drifts before them where it is cold.</summary>
    Marsh,
}

/// <summary>The outline of a causeway, which consists of pieces that touch each other.</summary>
internal sealed class Coast
{
    /// <param name="Half">Half of its depth and length; for a round one both are its radius.</param>
    internal readonly record struct Piece(Vector2 At, Vector2 Half, bool IsRound = false)
    {
        internal float Beyond(Vector2 at) => IsRound ? Vector2.Distance(at, At) - Half.X : Vector2.Abs(at - At) - Half is var d ? MathF.Max(d.X, d.Y) : 0;
    }

    /// <summary>Half the width of the road.</summary>
    private const float Road = 3.9f;

    /// <summary>How far a built causeway goes on beside the board: before the stairs at the landmark's side, and at the other one.</summary>
    private const float Forecourt = 1.5f, Landing = 3;

    /// <summary>The width of the wall before the stairs.</summary>
    internal const float Cheek = 1.5f;

    /// <summary>How wide a natural shore is rounded where pieces meet.</summary>
    private const float Bend = 3;

    internal Shore Shore { get; }
    internal bool IsBuilt => HasWall(Shore);
    internal List<Piece> Pieces { get; }

    /// <summary>The stairs that lead from a built causeway to the water beside the landmark, with the wall before them.</summary>
    internal Piece Stairs { get; }

    /// <summary>Where the wall has fallen, and how far.</summary>
    internal (Vector2 At, float Size)[] Gaps { get; } = [];

    /// <param name="edge">Half of the board's width and length.</param>
    /// <param name="mark">The place of the landmark, which needs firm ground.</param>
    /// <param name="group">The place of a group of things, which needs it too.</param>
    internal Coast(int arrangement, Vector2 edge, Vector2 mark, Vector2 group)
    {
        Shore = (Shore)(arrangement % 4);
        var side = MathF.Sign(mark.Y);
        Pieces = [new(default, edge + new Vector2(0.9f, 0.7f)), IsBuilt ? new(new(0, side * (Forecourt - Landing) / 2), new(Road, edge.Y + (Forecourt + Landing) / 2)) : new(default, new(Road, edge.Y + 34)), Round(mark, 3.1f), Round(group, 2.9f)];
        if (IsBuilt) Stairs = new(new(1.6f, side * (edge.Y + Forecourt + 2)), new(2.3f, 2));
        switch (Shore)
        {
            case Shore.Beach: Pieces.AddRange([Round(new(edge.X + 1.2f, -edge.Y - 2), 3.9f), Round(new(edge.X * 0.64f, -edge.Y - 1), 2.6f)]); break;
            case Shore.Marsh: Pieces.Add(Round(new(edge.X + 1.8f, -edge.Y - 2), 3)); break;
            case Shore.Bastions: Pieces.AddRange([Round(new(edge.X - 0.6f, -edge.Y + 0.2f), 4), Round(new(edge.X - 0.6f, edge.Y - 0.2f), 4), Round(new(-edge.X + 1, edge.Y - 0.4f), 3.6f)]); break;
            case Shore.Breach:
                Pieces.Add(new(new(edge.X * 0.72f, -edge.Y - 1.4f), new(2.4f, 2)));
                Gaps = [(new(edge.X + 1.6f, -edge.Y * 0.4f), 3.6f), (new(-edge.X - 0.9f, edge.Y * 0.62f), 3), (new(edge.X * 0.4f, edge.Y + 0.7f), 2)];
                break;
        }

        static Piece Round(Vector2 at, float radius) => new(at, new(radius), true);
    }

    internal static bool HasWall(Shore shore) => shore is Shore.Bastions or Shore.Breach;

    /// <summary>Returns the distance of a point from the shore; below 0 it lies on firm ground.</summary>
    /// <param name="noise">From 0 to 1, for the bays of a natural shore.</param>
    internal float Beyond(Vector2 at, float noise)
    {
        var least = float.MaxValue;
        foreach (var piece in Pieces)
        {
            var next = piece.Beyond(at);
            var near = IsBuilt ? 0 : MathF.Max(0, Bend - MathF.Abs(least - next)) / Bend;
            least = MathF.Min(least, next) - near * near * Bend / 4;
        }
        return IsBuilt ? least : least - 0.5f - (noise - 0.45f) * 3.4f;
    }

    /// <summary>Returns how far the wall has fallen at a place, from 0 to 1. Its earth has slid into the water there.</summary>
    internal float Fallen(Vector2 at)
    {
        var most = 0f;
        foreach (var (gap, size) in Gaps) most = MathF.Max(most, Brushwork.Smooth(size, size * 0.5f, Vector2.Distance(gap, at)));
        return most;
    }

    /// <summary>Whether a stone of the wall is missing at a place of a piece's outline: it has fallen, or another piece goes on there.</summary>
    internal bool IsOpen(Piece piece, Vector2 at) => Pieces.Exists(p => p != piece && p.Beyond(at) < -0.3f) || Array.Exists(Gaps, g => Vector2.Distance(g.At, at) < g.Size);
}
