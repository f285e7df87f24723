namespace Engine;

/// <summary>
/// Casts parallel rays from many points at once. Seen along the rays a triangle covers few points, and a grid keeps these side by side:
/// each triangle is compared with them only, several in one step.
/// </summary>
internal sealed class Rays((Vector3 A, Vector3 Ab, Vector3 Ac)[] triangles, int points)
{
    private static readonly int _wide = Vector<float>.Count;
    private readonly float[] _x = new float[points + _wide], _y = new float[points + _wide], _depth = new float[points + _wide], _free = new float[points + _wide];
    private readonly int[] _cells = new int[points], _order = new int[points];
    private readonly Vector3[] _seen = new Vector3[points];
    private int[] _starts = [];

    /// <summary>Casts a ray from each point. Before, limits says how far each ray may go, and afterwards how far it got; a point with limit 0 casts none.</summary>
    public void Cast(Vector3 along, ReadOnlySpan<Vector3> from, Span<float> limits)
    {
        var u = Vector3.Normalize(Vector3.Cross(along, MathF.Abs(along.Y) < 0.9f ? Vector3.UnitY : Vector3.UnitX));
        var v = Vector3.Cross(along, u);
        var (low, high, count) = (new Vector3(float.MaxValue), new Vector3(float.MinValue), 0);
        for (var i = 0; i < from.Length; i++)
        {
            if (limits[i] <= 0) continue;
            var p = _seen[i] = new(Vector3.Dot(from[i], u), Vector3.Dot(from[i], v), Vector3.Dot(from[i], along));
            (low, high) = (Vector3.Min(low, p), Vector3.Max(high, p));
            count++;
        }
        if (count == 0) return;

        // Sorts the points into the cells of a grid, about four in each.
        var size = high - low;
        var perUnit = 1 / MathF.Max(MathF.Sqrt(size.X * size.Y * 4 / count), 1e-3f);
        var (columns, rows) = ((int)(size.X * perUnit) + 1, (int)(size.Y * perUnit) + 1);
        if (_starts.Length <= columns * rows) _starts = new int[columns * rows + 1]; else Array.Clear(_starts);
        for (var i = 0; i < from.Length; i++)
            if (limits[i] > 0) _starts[_cells[i] = (int)((_seen[i].Y - low.Y) * perUnit) * columns + (int)((_seen[i].X - low.X) * perUnit)]++;
        for (int i = 0, sum = 0; i <= columns * rows; i++) (_starts[i], sum) = (sum, sum + _starts[i]);
        for (var i = 0; i < from.Length; i++)
        {
            if (limits[i] <= 0) continue;
            var k = _starts[_cells[i]]++;
            (_x[k], _y[k], _depth[k], _free[k], _order[k]) = (_seen[i].X, _seen[i].Y, _seen[i].Z, limits[i], i);
        }
        // By now each entry holds the end of its cell, which is the start of the next one.

        foreach (var (a, b, c) in triangles)
        {
            var (ax, ay, bx, by, cx, cy) = (Vector3.Dot(a, u), Vector3.Dot(a, v), Vector3.Dot(b, u), Vector3.Dot(b, v), Vector3.Dot(c, u), Vector3.Dot(c, v));
            var area = bx * cy - by * cx;
            if (MathF.Abs(area) < 1e-8f) continue;
            var (left, right) = ((ax + MathF.Min(0, MathF.Min(bx, cx)) - low.X) * perUnit, (ax + MathF.Max(0, MathF.Max(bx, cx)) - low.X) * perUnit);
            var (top, bottom) = ((ay + MathF.Min(0, MathF.Min(by, cy)) - low.Y) * perUnit, (ay + MathF.Max(0, MathF.Max(by, cy)) - low.Y) * perUnit);
            if (right < 0 || bottom < 0 || left >= columns || top >= rows) continue;
            var (firstColumn, lastColumn, lastRow) = ((int)MathF.Max(left, 0), Math.Min((int)right, columns - 1), Math.Min((int)bottom, rows - 1));
            var (db, dc) = (Vector3.Dot(b, along), Vector3.Dot(c, along));
            Vector<float> x0 = new(ax), y0 = new(ay), z0 = new(Vector3.Dot(a, along)), sx = new(cy / area), sy = new(-cx / area), tx = new(-by / area), ty = new(bx / area), sz = new(db), tz = new(dc), near = new(0.004f);
            for (var row = (int)MathF.Max(top, 0); row <= lastRow; row++)
            {
                var first = row * columns + firstColumn;
                var end = _starts[row * columns + lastColumn];
                for (var i = first == 0 ? 0 : _starts[first - 1]; i < end; i += _wide)
                {
                    var (px, py) = (new Vector<float>(_x, i) - x0, new Vector<float>(_y, i) - y0);
                    var (s, r, open) = (px * sx + py * sy, px * tx + py * ty, new Vector<float>(_free, i));
                    var far = z0 + s * sz + r * tz - new Vector<float>(_depth, i);
                    var hit = Vector.GreaterThanOrEqual(Vector.Min(s, r), Vector<float>.Zero) & Vector.LessThanOrEqual(s + r, Vector<float>.One) & Vector.GreaterThan(far, near) & Vector.LessThan(far, open);
                    if (hit != Vector<int>.Zero) Vector.ConditionalSelect(hit, far, open).CopyTo(_free, i);
                }
            }
        }
        for (var k = 0; k < count; k++) limits[_order[k]] = _free[k];
    }
}
