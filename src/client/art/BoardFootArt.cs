using Engine;

namespace Art;

/// <summary>
/// Builds what lies at the foot of a board, so that it grows out of the land around it: a bank of earth with stones, and a soft shade on the ground beyond.
/// </summary>
internal static class BoardFootArt
{
    /// <summary>The number of parts into which each edge is divided, as the bank is uneven.</summary>
    private const int Parts = 4;

    /// <summary>The height of the bank at the wall, and how far it reaches.</summary>
    private const float High = 0.42f, Far = 0.6f, Shade = 1.7f;

    /// <param name="size">The number of columns and rows. The middle of the board is the origin.</param>
    /// <param name="floor">The height of the land.</param>
    internal static (Mesh Bank, Mesh Shade) Bake(Land land, (int Columns, int Rows) size, float floor, Random dice)
    {
        var (bank, shade) = (new Solid(), new LightShape());
        var line = Outline(size);
        Vector3[] At(Func<int, float> away, Func<int, float> high) => [.. line.Select((at, i) => at.At + at.Out * away(i) + new Vector3(0, floor + high(i), 0))];
        float[] rough = [.. line.Select(_ => dice.NextSingle())];
        Paint earth = new(land.Side.Mix(land.Around, 0.35f), 0);
        // The outer line comes first. It lies in the ground, so that the bank ends unevenly.
        bank.Skin(earth, At(i => Far + rough[i] * 0.35f, _ => -0.06f), At(i => 0.2f + rough[i] * 0.16f, i => High * (0.4f + rough[i] * 0.25f)), At(_ => -0.08f, i => High * (0.7f + rough[i] * 0.5f)));
        for (var i = 0; i < line.Length; i += 1 + dice.Next(5))
        {
            var at = line[i].At + line[i].Out * (0.45f + dice.NextSingle() * 0.5f) + new Vector3(0, floor - 0.02f, 0);
            TileArt.Rock(bank, land with { Stone = land.Stone.Mix(land.Side, 0.35f) }, at, 0.08f + dice.NextSingle() * dice.NextSingle() * 0.2f, dice);
        }
        var ink = Palette.Ink.Mix(land.Side.Dark(0.6f), 0.5f);
        // The shade lies over the bank, which is one with the ground by it. It is nearly flat, as only flat marks belong to what is kept from frame to frame.
        (float Away, float High, float Cover)[] steps = [(0, High * 1.25f, 0.62f), (0.4f, High * 1.15f, 0.46f), (Far + 0.35f, High, 0.26f), (Shade, High * 0.85f, 0)];
        for (var i = 0; i + 1 < steps.Length; i++)
        {
            var (from, to) = (steps[i], steps[i + 1]);
            shade.Band(At(_ => from.Away, _ => from.High), At(_ => to.Away, _ => to.High), ink.WithAlpha(from.Cover), ink.WithAlpha(to.Cover));
        }
        return (bank.Bake("Bank", ownShade: p => Math.Clamp(0.95f - (p.Y - floor) * 0.6f, 0.3f, 1)), shade.Build("Foot"));
    }

    /// <summary>Returns points around the board, each with the direction that leads away from it; the farther it is to the neighbouring edges, the longer.</summary>
    private static (Vector3 At, Vector3 Out)[] Outline((int Columns, int Rows) size)
    {
        // The view has one column of land before the first tile and one behind the last.
        var middle = (TileArt.At(0, 0) + TileArt.At(size.Columns + 1, size.Rows - 1)) / 2 + new Vector3(0, 0, TileArt.Row / 4);
        bool IsTile((int Column, int Row) at) => at.Column >= 1 && at.Column <= size.Columns && at.Row >= 0 && at.Row < size.Rows;
        var ((column, row), edge, corners) = ((1, 0), 4, new List<Vector3>());
        // Goes around the board, from each edge to the next one at which it ends.
        do
        {
            corners.Add(TileArt.At(column, row) - middle + TileArt.Corner(edge) * TileArt.Radius);
            edge = (edge + 1) % 6;
            while (MarkArt.Neighbour(column, row, edge) is var next && IsTile(next)) ((column, row), edge) = (next, (edge + 4) % 6);
        }
        while ((column, row, edge) != (1, 0, 4));
        var line = new (Vector3, Vector3)[corners.Count * Parts];
        for (var i = 0; i < line.Length; i++)
        {
            var (k, part) = (i / Parts, i % Parts / (float)Parts);
            line[i] = (Vector3.Lerp(corners[k], corners[(k + 1) % corners.Count], part), Vector3.Lerp(Away(k), Away(k + 1), part));
        }
        return line;

        Vector3 Away(int k)
        {
            Vector3 Side(int from) => Vector3.Normalize(corners[(from + 1) % corners.Count] - corners[from % corners.Count]) is var along ? new Vector3(along.Z, 0, -along.X) : default;
            var (before, after) = (Side(k + corners.Count - 1), Side(k));
            return (before + after) / (1 + Vector3.Dot(before, after));
        }
    }
}
