namespace Engine;

/// <summary>Finds what a person would call the next thing to the right, left, above or below, by the places of things alone.</summary>
public static class Neighbours
{
    /// <summary>The share of the smaller thing by which two have to overlap to count as standing in one line.</summary>
    private const float InLine = 0.25f;

    /// <summary>The share of the smaller thing by which edges may overlap while one still stands behind the other, as frames and badges reach over.</summary>
    private const float Slack = 0.25f;

    /// <summary>The pixels by which the middle of something has to lie further on.</summary>
    private const float Least = 12;

    /// <summary>The factors by which a distance sideways counts more than one ahead: for what stands in the same line, and for what stands beside it.</summary>
    private const float AsideInLine = 0.5f, AsideOfLine = 3;

    /// <param name="by">The direction: one of the four unit vectors.</param>
    /// <param name="isMinor">Whether something is passed over where anything else in the same line can be reached.</param>
    /// <returns>The index of the neighbour; -1 if nothing lies there.</returns>
    public static int Find(IReadOnlyList<Rect> all, Rect from, Vector2 by, Func<int, bool>? isMinor = null)
    {
        var (best, inLine) = (new Found(-1, 4, 0), new Found(-1, 4, 0));
        for (var i = 0; i < all.Count; i++)
        {
            if (Weigh(all[i], from, by) is not var (isInLine, distance)) continue;
            // To the left and right what stands nearer in another line is seen before minor things in the same one.
            Found now = new(i, (isInLine ? 0 : by.X != 0 ? 1 : 2) + (isMinor?.Invoke(i) == true ? 1 : 0), distance);
            if (now.IsBefore(best)) best = now;
            if (isInLine && now.IsBefore(inLine)) inLine = now;
        }
        // Up and down lead to the next line wherever that begins, but left and right don't lead to what rather lies above or below.
        if (best != inLine && by.X != 0 && Vector2.Abs(all[best.At].Center - from.Center) is var way && way.Y > way.X) best = inLine;
        return best.At < 0 ? -1 : FindWithin(all, best.At, from, by, isMinor);
    }

    private readonly record struct Found(int At, int Rank, float Distance)
    {
        public bool IsBefore(Found other) => (Rank, Distance).CompareTo((other.Rank, other.Distance)) < 0;
    }

    /// <summary>What stands in a row leads to what stands in the next row at the same place, and not to that whole row.</summary>
    private static int FindWithin(IReadOnlyList<Rect> all, int row, Rect from, Vector2 by, Func<int, bool>? isMinor)
    {
        var (_, middle, _) = Along(from, Across(by));
        var best = (At: row, Far: float.MaxValue);
        for (var i = 0; i < all.Count; i++)
        {
            if (i == row || !Contains(all[row], all[i]) || isMinor?.Invoke(i) == true || Weigh(all[i], from, by) is not (true, var distance)) continue;
            var (low, _, high) = Along(all[i], Across(by));
            if (low <= middle && middle <= high && distance < best.Far) best = (i, distance);
        }
        return best.At;
    }

    /// <returns>Null for what does not lie in this direction.</returns>
    private static (bool IsInLine, float Distance)? Weigh(Rect to, Rect from, Vector2 by)
    {
        var (start, middle, end) = Along(from, by);
        var (low, centre, high) = Along(to, by);
        if (centre - middle < Least) return null;
        var (left, axis, right) = Along(from, Across(by));
        var (first, _, last) = Along(to, Across(by));
        var common = MathF.Min(right, last) - MathF.Max(left, first);
        var isInLine = common >= InLine * MathF.Min(right - left, last - first);
        // A button on a row is beside the row's own middle, and the row is beside the button.
        if (Contains(from, to) || Contains(to, from)) return isInLine ? (true, 0) : null;
        if (low < end - Slack * MathF.Min(end - start, high - low)) return null;
        var gap = MathF.Max(0, low - end);
        return isInLine ? (true, gap + AsideInLine * MathF.Max(0, MathF.Max(first - axis, axis - last))) : (false, gap + AsideOfLine * MathF.Max(0, -common));
    }

    private static Vector2 Across(Vector2 by) => new(MathF.Abs(by.Y), MathF.Abs(by.X));

    private static (float Low, float Middle, float High) Along(Rect it, Vector2 by)
    {
        var (a, b) = (Vector2.Dot(it.Min, by), Vector2.Dot(it.Max, by));
        return (MathF.Min(a, b), (a + b) / 2, MathF.Max(a, b));
    }

    private static bool Contains(Rect outer, Rect inner) => outer.Size.X * outer.Size.Y > inner.Size.X * inner.Size.Y && inner.Min.X >= outer.Min.X - Least && inner.Min.Y >= outer.Min.Y - Least && inner.Max.X <= outer.Max.X + Least && inner.Max.Y <= outer.Max.Y + Least;
}
