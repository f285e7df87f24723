using Engine;

namespace Art;

/// <summary>The kinds of places that battles are fought in. Each has an outline that is known at first sight.</summary>
internal enum Place
{
    /// <summary>Steps of rock behind the board, and a river before it.</summary>
    Gorge,

    /// <summary>A clearing between large trees.</summary>
    Forest,

    /// <summary>A paved square before a row of broken houses.</summary>
    Town,

    /// <summary>Open land with fields, hedges and a path.</summary>
    Plain,

    /// <summary>A road through the water, which is wide enough for a board here.</summary>
    Causeway,
}

/// <summary>
/// The form of the land around a board. A path leads from both ends of the board into the distance. The land consists of a few large shapes, quieter than the tiles and paler the farther away they are.
/// </summary>
internal sealed class LandShape
{
    /// <summary>How far the ground reaches beyond the board. It is very wide, as wide windows see far to both sides when the camera is far away.</summary>
    private const float Wide = 110, Deep = 60;

    /// <summary>The part of the ground around the board that is divided finely.</summary>
    private const float Near = 11;
    private const int Across = 150, Along = 190;

    /// <summary>The distances from the board's long sides at which the rock begins and at which the bank does.</summary>
    private const float ToRock = 1.7f, ToBank = 1.2f;

    /// <summary>The height of the rock, and the depth of the water's bed.</summary>
    private const float Rise = 3.6f, Bed = 2;

    /// <summary>The depth of the water's surface.</summary>
    internal const float Water = 1.1f;

    /// <summary>How far the gaps between the last tiles reach into the ends of the board.</summary>
    private const float Notch = 1.4f;

    /// <summary>The width of a block of rock, and the height of a step.</summary>
    private const float Block = 3.4f, Ledge = 1.3f;

    private readonly Place _place;
    private readonly float _floor;
    private readonly int _part;
    private readonly bool _isNight;
    private readonly Vector2[][] _paths;
    private readonly Color _soil, _dark, _pale, _stone, _water;
    private readonly BoardGroundArt.Coat _coat;
    private readonly List<(Vector2 At, float Size)> _stood = [], _wet = [];
    private readonly List<(Vector2 At, Vector2 Half)> _paved = [];

    /// <summary>The outline of a causeway.</summary>
    internal Coast Coast { get; }

    /// <summary>The height of the water.</summary>
    internal float Level => _floor - Water;

    private bool IsPaved => _place == Place.Causeway && Coast.IsBuilt;

    /// <summary>Half of the board's width and length.</summary>
    internal Vector2 Edge { get; }

    /// <summary>Where a lantern stands on the wall at the stairs of a built causeway.</summary>
    internal Vector2? Lantern => IsPaved && Coast.Stairs is var stairs ? stairs.At + new Vector2(Coast.Cheek / 2 - stairs.Half.X, MathF.Sign(stairs.At.Y) * (stairs.Half.Y - 0.7f)) : null;

    /// <summary>The middle of a gap in the wood before the board, where no panel lies.</summary>
    internal Vector2 Glade => new(Edge.X + 4.4f, -Edge.Y * 0.36f);

    /// <summary>What lies on things that are open to the sky.</summary>
    internal Color Cover { get; }

    /// <summary>The colours of the things on this land.</summary>
    internal Land Quiet { get; }

    internal LandShape(string theme, Place place, Vector2 edge, float floor, int part, Coast coast)
    {
        var (land, coat) = (Land.Get(theme), BoardGroundArt.Of(theme));
        (_place, Edge, _floor, _part, Coast) = (place, edge, floor, part, coast);
        // The ground is a little darker than the tiles, so that the board stands out, but its colours are as clear.
        (_soil, _dark) = (land.Around.Mix(land.Top, 0.5f), land.Around.Mix(land.Side, 0.3f));
        (_pale, _stone) = (land.Top, land.Stone.Mix(land.Around, 0.2f).Light(0.06f));
        // Around villages and woods the land is green, or whatever colour grows there.
        if (place is Place.Plain or Place.Forest or Place.Town && !land.HasSnow) (_soil, _dark) = (_soil.Mix(land.Leaf.Light(0.26f), 0.75f), _dark.Mix(land.Leaf, 0.5f));
        // Water is blue in every land, or it would be taken for a meadow.
        _water = land.Water.Mix(Color.Rgb(0x2E86A6), 0.8f);
        // Rust, violet and white boards lie in cooler shade, or they would be lost in their own colour.
        var (shade, deep) = theme.ToLowerInvariant() switch { "mars" => (Color.Rgb(0x42344E), 0.38f), "voyamere" => (Color.Rgb(0x00567C), 0.7f), "arctic" => (Color.Rgb(0x4A6C9E), 0.38f), _ => (_soil, 0) };
        (_soil, _dark, _pale, _stone) = (_soil.Mix(shade, deep), _dark.Mix(shade, deep * 0.85f), _pale.Mix(shade, deep), _stone.Mix(shade, deep * deep * 1.4f));
        Quiet = land with { Stone = _stone, Leaf = land.Leaf.Mix(_soil, 0.15f), Top = land.Top.Mix(_soil, 0.45f), Side = _dark, Around = _soil, Water = _water };
        _coat = coat with { Growth = coat.Growth.Mix(_soil, MathF.Max(0.3f, deep)), Drift = coat.Drift.Mix(_soil, MathF.Max(0.35f, deep)).Dark(0.1f), Path = coat.Path.Mix(_soil, MathF.Max(0.35f, deep)).Dark(0.1f) };
        Cover = land.HasSnow ? Color.Rgb(0xC4D2E6) : coat.Thick > coat.Deep ? _coat.Growth.Mix(land.Leaf, 0.4f).Mix(_soil, 0.3f) : coat.Drift.Mix(_soil, 0.5f);
        _paths = [Path(1), Path(-1)];
        _isNight = theme.Equals("voyamere", StringComparison.OrdinalIgnoreCase);
    }

    /// <summary>Remembers that something stands at a place, so that the ground is darker around its foot.</summary>
    internal void Stand(Vector2 at, float size) => _stood.Add((at, size));

    /// <summary>Lays a small piece of paving before a door.</summary>
    internal void Pave(Vector2 at, Vector2 half) => _paved.Add((at, half));

    /// <summary>Remembers that something stands in the water, so that foam lies around it.</summary>
    internal void Wet(Vector2 at, float size) => _wet.Add((at, size));

    /// <summary>Paints patches of growth and drifts, the worn path, and the shade of what stands there, as on the board.</summary>
    private Color Painted(Color color, Vector2 at)
    {
        float Patch(Vector2 by) => Noise(at + by, 0.13f) * 0.82f + Noise(at + by, 0.55f) * 0.18f;
        color = color.Mix(_coat.Growth, 1.5f * _coat.Thick * Smooth(0.55f, 0.575f, Patch(default))).Mix(_coat.Drift, (_place switch { Place.Forest or Place.Plain => 0.4f, Place.Town => 0, _ => 1.2f }) * _coat.Deep * Smooth(0.555f, 0.58f, Patch(new(170, 90))));
        if (_place == Place.Town && !Quiet.HasSnow) color = Mown(color, at);
        if (!IsPaved) color = color.Mix(_coat.Path, 1.1f * _coat.Worn * Smooth(1.9f, 1.3f, OffPath(at) + (Noise(at, 0.6f) - 0.5f) * 1.4f));
        // In open land the path is a clear band between meadows.
        if (_place is Place.Plain or Place.Town && OffPath(at) + (Noise(at, 0.5f) - 0.5f) * 0.8f is var off) color = color.Mix(_dark, 0.5f * Smooth(2.5f, 2, off)).Mix(_pale.Light(0.1f), 0.9f * Smooth(2.1f, 1.8f, off));
        if (_place == Place.Forest) color = color.Mix(_dark, 0.4f * Smooth(1.35f, 1, OffTrail(at))).Mix(_pale.Light(0.14f), 0.85f * Smooth(1.1f, 0.8f, OffTrail(at)));
        return Shaded(color.Mix(Trodden, 0.9f * Smooth(0.05f, 0.5f, Paved(at))), at);
    }

    /// <summary>Paints the green of a village in three soft tones.</summary>
    private Color Mown(Color color, Vector2 at)
    {
        var tone = Noise(at, 0.16f) * 0.75f + Noise(at, 0.5f) * 0.25f;
        return color.Mix(Quiet.Leaf, 0.5f).Mix(Quiet.Leaf.Dark(0.2f), 0.6f * Smooth(0.49f, 0.44f, tone)).Mix(Quiet.Leaf.Light(0.24f), 0.55f * Smooth(0.52f, 0.57f, tone));
    }

    /// <summary>The earth between the stones before a door.</summary>
    private Color Trodden => _dark.Mix(Color.Rgb(0x5A4632), 0.6f);

    /// <summary>Returns how much earth shows between stones: from 0 on open grass to 1 before a door.</summary>
    private float Paved(Vector2 at)
    {
        var off = float.MaxValue;
        foreach (var (middle, half) in _paved) off = MathF.Min(off, Vector2.Max(Vector2.Abs(at - middle) - half, default).Length());
        return Smooth(0.5f, 0.1f, off);
    }

    /// <summary>Returns the distance of a point from the trail that leads through the wood's glade out of the picture.</summary>
    private float OffTrail(Vector2 at) => _place != Place.Forest || at.X < Edge.X ? float.MaxValue : MathF.Abs(at.Y - Trail(at.X)) + (Noise(at, 0.7f) - 0.5f) * 0.6f;

    private float Trail(float x) => Glade.Y + 0.9f * MathF.Sin((x - Edge.X) * 0.42f);

    /// <summary>Returns a colour in the shade of what stands near a point.</summary>
    private Color Shaded(Color color, Vector2 at)
    {
        var shade = 0f;
        foreach (var (foot, size) in _stood) shade = MathF.Max(shade, Smooth(size * 1.6f, size * 0.5f, ((at - foot) * new Vector2(1.2f, 1)).Length()));
        return color.Dark(0.5f * shade);
    }

    private Vector2[] Path(int end) => _place == Place.Causeway ? [new(0, end * (Edge.Y - 1)), new(0, end * (Edge.Y + 70))]
        : [new(0, end * (Edge.Y - 1)), new(0, end * (Edge.Y + 4)), new(0.8f, end * (Edge.Y + 8)), new(3, end * (Edge.Y + 15)), new(0, end * (Edge.Y + 70))];

    /// <summary>Returns the distance of a point from the nearest path.</summary>
    internal float OffPath(Vector2 at)
    {
        var least = float.MaxValue;
        foreach (var path in _paths)
            for (var i = 0; i + 1 < path.Length; i++)
            {
                var way = path[i + 1] - path[i];
                least = MathF.Min(least, Vector2.Distance(at, path[i] + way * Math.Clamp(Vector2.Dot(at - path[i], way) / way.LengthSquared(), 0, 1)));
            }
        return least;
    }

    private static float Smooth(float from, float to, float x) => Math.Clamp((x - from) / (to - from), 0, 1) is var t ? t * t * (3 - 2 * t) : 0;

    private float Noise(Vector2 at, float scale) => Maths.Perlin(at.X * scale + _part, at.Y * scale + _part * 0.37f);

    internal float Away(Vector2 at) => Vector2.Max(Vector2.Abs(at) - Edge, default).Length();

    /// <summary>Returns how deep a point lies inside the rock; below 0 it lies before it. The rock bends around the corners of the board.</summary>
    private float InRock(Vector2 at)
    {
        if (_place != Place.Gorge) return float.MinValue;
        var beyond = MathF.Abs(at.Y) - Edge.Y;
        return -at.X - Edge.X - ToRock + Smooth(0.8f, 4.5f, beyond) * (Edge.X * 0.58f + ToRock) + (Noise(at, 0.21f) - 0.5f) * 1.8f;
    }

    /// <summary>Returns the distance of a point from the top of the bank; below 0 it lies on firm ground.</summary>
    private float BeyondBank(Vector2 at) => _place switch
    {
        Place.Gorge => at.X - Edge.X - ToBank - (Noise(at, 0.17f) - 0.5f) * 1.8f,
        Place.Causeway => Coast.Beyond(at, Noise(at, 0.19f)),
        _ => float.MinValue,
    };

    internal bool IsWater(Vector2 at, float away) => BeyondBank(at) > away;

    internal bool IsFirm(Vector2 at) => BeyondBank(at) < -0.7f && OffPath(at) > 1.9f && Away(at) > 1;

    /// <summary>Returns the height of the ground, of the rock that stands on it, or of the water.</summary>
    internal float HeightAt(Vector2 at) => BeyondBank(at) > 0.5f ? _floor - Water - 1.2f : _floor + MathF.Max(0, RockAt(Middle(at)));

    /// <summary>Returns the height of a block of rock; there is none where it is 0. Near the board blocks are low, so that they hide no tile.</summary>
    private float RockAt(Vector2 middle)
    {
        var deep = InRock(middle);
        return deep < 0 ? 0 : MathF.Min(Rise, Ledge * MathF.Ceiling((0.3f + deep * 0.8f + (Noise(middle, 0.33f) - 0.5f) * 2.4f) / Ledge)) + Noise(middle, 0.9f) * 0.3f;
    }

    /// <summary>Returns the middle of the block of rock at a point. Every other row is shifted by half a block.</summary>
    private static Vector2 Middle(Vector2 at)
    {
        var row = MathF.Round(at.X / (Block * 0.87f));
        var shift = ((int)row & 1) * 0.5f;
        return new(row * Block * 0.87f, (MathF.Round(at.Y / Block - shift) + shift) * Block);
    }

    /// <summary>One soft pool of light lies on the board; towards the corners all colours get a little darker.</summary>
    private Color Lit(Color color, Vector2 at) => color.Dark(0.1f * Smooth(2, 14, Away(at))).WithAlpha(1);

    /// <summary>Makes the rock: blocks that touch each other, in steps, with their own colour on top; and the stones that hold a bank.</summary>
    internal Mesh BakeRock(Random dice)
    {
        Solid rock = new();
        if (_place == Place.Gorge) Cliff(rock, dice);
        if (_place == Place.Causeway && Coast.IsBuilt) Wall(rock, dice);
        return rock.Bake("Rock", ownShade: p => Math.Clamp(0.68f + (p.Y - _floor) * 0.3f, 0.5f, 1));
    }

    private void Cliff(Solid rock, Random dice)
    {
        for (var x = -Edge.X - 12; x < 0; x += Block * 0.87f)
            for (var y = -Edge.Y - 26; y < Edge.Y + 26; y += Block)
            {
                var at = Middle(new(x, y));
                // A block beside the board would throw its shade on a tile.
                if (RockAt(at) is not (> 0.1f and var high) || OffPath(at) < 3 || Away(at) < 2.2f) continue;
                var (side, top, form) = (Lit(_stone.Mix(_dark, 0.35f + dice.NextSingle() * 0.2f), at), Lit(_soil.Mix(_pale, 0.5f + dice.NextSingle() * 0.4f).Light(0.2f), at), dice.Next());
                var wide = Block * (0.56f + dice.NextSingle() * 0.14f);
                using var place = rock.At(new(at.X + dice.NextSingle() * 0.4f, _floor, at.Y + dice.NextSingle() * 0.5f), yaw: dice.Next(360));
                Vector3[] Line(float size, float y) => Outline(wide * size, y, form);
                rock.Skin(new(side, 0), Line(1.1f, -0.4f), Line(0.97f, high - 0.2f));
                rock.Skin(new(top, 0), Line(0.97f, high - 0.2f), Line(0.88f, high), Line(0.01f, high));
            }
        // Few large stones hold the bank.
        for (var y = -Edge.Y - 24; y < Edge.Y + 24; y += dice.Next(3) == 0 ? 4 + dice.NextSingle() * 4 : 1.3f + dice.NextSingle())
        {
            var at = new Vector2(Shore(y), y);
            var size = 0.4f + dice.NextSingle() * dice.NextSingle() * 1.3f;
            Wet(at + new Vector2(0.6f, 0), size);
            using (rock.At(new(at.X + 0.6f, _floor - 0.85f, at.Y), yaw: dice.Next(360), roll: dice.Next(-8, 9)))
                rock.Loft(new(Lit(_stone.Mix(_dark, dice.NextSingle() * 0.3f), at), 0), 6, new(-0.8f, size * 1.2f, size), new(size * 0.5f, size, size * 0.9f), new(size * 0.8f, size * 0.6f, size * 0.5f));
        }
    }

    /// <summary>Lays great hewn stones along the edge of the causeway. Where the wall has fallen they lie in the water.</summary>
    private void Wall(Solid rock, Random dice)
    {
        const float usual = 3.1f, thick = 1.1f;
        foreach (var piece in Coast.Pieces)
        {
            var (low, high) = (piece.At - piece.Half, piece.At + piece.Half);
            if (piece.IsRound) Ring(piece);
            else foreach (var (from, to) in new[] { (low, low with { X = high.X }), (low, low with { Y = high.Y }), (high, high with { X = low.X }), (high, high with { Y = low.Y }) }) Row(piece, from, to);
        }
        foreach (var (at, size) in Coast.Gaps)
            for (var i = 0; i < size * 2.4f; i++)
            {
                var away = Vector2.Normalize(at / (Edge * Edge));
                var place = at + away * (0.4f + dice.NextSingle()) * size + new Vector2(away.Y, away.X) * (i / (size * 1.2f) - 1) * size * 1.2f;
                var wide = 0.7f + dice.NextSingle() * 0.9f;
                if (BeyondBank(place) < 0.5f || Away(place) > 4) continue;
                Wet(place, wide * 0.7f);
                using (rock.At(new(place.X, Level - 0.35f, place.Y), yaw: dice.Next(360), pitch: dice.Next(-12, 13), roll: dice.Next(-12, 13)))
                    rock.Block(Hewn(place), default, wide, 0.9f, wide * 1.5f, 0.12f, 0.94f);
            }

        Stairs(Coast.Stairs);

        // The road has sunk, and the lower steps are wet.
        void Stairs(Coast.Piece all)
        {
            const int steps = 4;
            var (tread, wide, outwards) = (2 * all.Half.Y / steps, 2 * all.Half.X - Coast.Cheek, MathF.Sign(all.At.Y));
            for (var k = 0; k < steps; k++)
            {
                var at = all.At + new Vector2(-Coast.Cheek / 2, outwards * (k - (steps - 1) / 2f) * tread);
                var (stone, high) = (Lit(_stone.Light(0.26f).Mix(_water, k * 0.14f), at), 0.5f + Water * (steps - k) / (steps + 0.6f));
                using var step = rock.At(new(at.X, Level - 0.5f, at.Y));
                rock.Block(new(stone, Brushwork.Leafy), default, wide, high, tread + 0.04f, 0.07f);
                // Each step lies in the shade of the one above it.
                rock.Block(new(stone.Dark(0.42f), Brushwork.Leafy), new(0, high - 0.1f, -outwards * tread * 0.4f), wide, 0.12f, 0.24f, 0.02f);
            }
            foreach (var half in new[] { -0.5f, 0.5f })
            {
                var at = all.At + new Vector2(all.Half.X - Coast.Cheek / 2, half * all.Half.Y);
                using (rock.At(new(at.X, Level - 0.5f, at.Y))) rock.Block(Hewn(at), default, Coast.Cheek - 0.05f, Water + 0.56f, all.Half.Y + 0.04f, 0.1f, 0.96f);
            }
        }

        Paint Hewn(Vector2 at) => new(Lit(_stone.Light(0.12f + dice.NextSingle() * 0.1f), at), Brushwork.Leafy);

        void Stone(Coast.Piece piece, Vector2 at, float yaw, float x, float z)
        {
            if (Coast.IsOpen(piece, at)) return;
            using (rock.At(new(at.X, Level - 0.5f, at.Y), yaw: yaw + dice.Next(-2, 3))) rock.Block(Hewn(at), default, x, Water + 0.7f + dice.NextSingle() * 0.22f, z, 0.1f, 0.94f);
        }

        void Row(Coast.Piece piece, Vector2 from, Vector2 to)
        {
            var (count, way) = ((int)MathF.Ceiling(Vector2.Distance(from, to) / usual), to - from);
            var length = way.Length() / count - 0.08f;
            for (var i = 0; i < count; i++) Stone(piece, from + way * ((i + 0.5f) / count), 0, way.X == 0 ? thick : length, way.X == 0 ? length : thick);
        }

        void Ring(Coast.Piece piece)
        {
            var count = (int)MathF.Round(piece.Half.X * MathF.Tau / 2.1f);
            for (var i = 0; i < count; i++)
                if (MathF.SinCos(i * MathF.Tau / count) is var (sin, cos)) Stone(piece, piece.At + new Vector2(sin, cos) * piece.Half.X, i * 360f / count, 2.02f, thick);
        }
    }

    /// <summary>Returns the corners of a rough block of rock. The same number always gives the same form.</summary>
    private static Vector3[] Outline(float size, float y, int form)
    {
        Random dice = new(form);
        return [.. Enumerable.Range(0, 7).Select(i => MathF.SinCos((i + dice.NextSingle() * 0.6f) * MathF.Tau / 7) is var (s, c) && size * (0.84f + dice.NextSingle() * 0.3f) is var r ? new Vector3(c * r, y, s * r) : default)];
    }

    /// <summary>Makes the water. The alpha of its corners tells how far the shore is, along which the shader paints foam and shallows; the gloss tells it from a stream.</summary>
    internal Mesh BakeWater(Random dice)
    {
        const int rows = 150, columns = 90;
        Flats water = new();
        if (_place is not (Place.Gorge or Place.Causeway)) return water.Bake("Water");
        water.Grid(columns, rows, (i, j) =>
        {
            var at = new Vector2(Spread(i, columns, Edge.X + Near, Edge.X + Wide), Spread(j, rows, Edge.Y + Near, Edge.Y + Deep));
            return (new(at.X, Level, at.Y), Lit(_water, at).WithAlpha(Offshore(at)), Vector3.UnitY);
        });
        for (var i = 0; i < 110; i++)
        {
            var at = new Vector2((dice.NextSingle() * 2 - 1) * (Edge.X + 14), (dice.NextSingle() * 2 - 1) * (Edge.Y + 14));
            if (BeyondBank(at) > 2.6f) Ripple(water, at, 0.9f + dice.NextSingle() * 1.5f, Lit(_water.Mix(Color.Rgb(0xD8E8EA), 0.3f), at).WithAlpha(0.5f));
        }
        return water.Bake("Water", gloss: 4);
    }

    /// <summary>Returns how far out in the water a point lies: 0 is 1 inside the shore, and 1 is 7 away from it.</summary>
    private float Offshore(Vector2 at)
    {
        var far = BeyondBank(at) - (_place == Place.Gorge ? 0.75f : Coast.IsBuilt ? 0.5f : 0.3f);
        if (_place == Place.Causeway && Coast.IsBuilt) far = MathF.Min(far, Coast.Stairs.Beyond(at) + 0.4f);
        foreach (var (stone, size) in _wet) far = MathF.Min(far, (Vector2.Distance(at, stone) - size) * 1.5f);
        return Math.Clamp((far + 1) / 8, 0, 1);
    }

    /// <summary>Draws a wave that gets thinner towards both ends.</summary>
    private void Ripple(Flats water, Vector2 at, float length, Color color)
    {
        const int parts = 4;
        Vector3 At(int k, float side) => k * 2f / parts - 1 is var t ? new(at.X + 0.3f * t * t + side * 0.09f * (1 - t * t), _floor - Water + 0.02f, at.Y + t * length) : default;
        for (var k = 0; k < parts; k++) water.Quad(At(k, -1), At(k + 1, -1), At(k + 1, 1), At(k, 1), color);
    }

    /// <summary>Returns where the bank begins.</summary>
    private float Shore(float y)
    {
        var x = Edge.X + ToBank;
        for (var k = 0; k < 5; k++) x -= BeyondBank(new(x, y)) * 0.8f;
        return x;
    }

    /// <summary>Returns the place of a line of a grid: they are close together near the board.</summary>
    private static float Spread(int i, int cells, float near, float far) => i * 2f / cells - 1 is var t && MathF.Abs(t) is var a && a < 0.88f ? t / 0.88f * near : MathF.Sign(t) * (near + (far - near) * MathF.Pow((a - 0.88f) / 0.12f, 2));

    /// <summary>Makes the ground with its paths. Its large areas of light and dark are the colours of its corners, which are close together near the board.</summary>
    /// <param name="away">The direction in which the viewer looks.</param>
    internal Mesh BakeFloor(Random dice, float lean, Vector2 away)
    {
        Flats floor = new();
        floor.Grid(Across, Along, (i, j) =>
        {
            var at = new Vector2(Spread(i, Across, Edge.X + Near, Edge.X + Wide), Spread(j, Along, Edge.Y + Near, Edge.Y + Deep));
            var bank = BeyondBank(at);
            var isSoft = _place == Place.Causeway && !Coast.IsBuilt;
            // Sand gets paler towards the water, and dark where it is wet.
            var color = isSoft ? Painted(_soil, at).Mix(_pale.Light(0.14f), 0.85f * Smooth(-2, -1.3f, bank)).Mix(_dark, 0.7f * Smooth(-0.3f, -0.1f, bank)) : Painted(_soil, at).Mix(_dark, Smooth(-0.2f, 0.4f, bank));
            var (slope, below) = (isSoft ? Smooth(-1.4f, 2, bank) : Smooth(0, _place == Place.Causeway ? 0.6f + 2 * Coast.Fallen(at) : 1.5f, bank), MathF.Min(Edge.X - MathF.Abs(at.X), Edge.Y - Notch - MathF.Abs(at.Y)));
            // Below the board and close to it the ground is dark, as seen in the board's pits.
            color = color.Dark(0.5f * Smooth(-1, 0.2f, below));
            return (new(at.X, _floor - 0.1f - Bed * slope, at.Y), Lit(color, at), Vector3.Normalize(new(slope is > 0.02f and < 0.98f ? 1 : 0, 1, 0)));
        });
        Pave(floor, dice);
        if (_place is Place.Forest or Place.Plain or Place.Town or Place.Gorge && !Quiet.HasSnow) Sow(floor, away, dice);
        if (_place == Place.Forest)
            for (var (x, side) = (Edge.X + 1.8f, 0.34f); x < Edge.X + 14; (x, side) = (x + 1.05f, -side)) Cobble(floor, new(x, Trail(x) + side), new(0.42f, 0.55f), dice);
        if (_place == Place.Plain)
        {
            Till(floor, lean);
            Fringe(floor, dice);
        }
        return floor.Bake("Land");
    }

    /// <summary>Lays stones by hand before the doors, in rows of uneven lengths.</summary>
    private void Pave(Flats floor, Random dice)
    {
        const float row = 0.64f, joint = 0.045f;
        foreach (var (middle, half) in _paved)
            for (var x = -half.X + row / 2; x < half.X; x += row)
                for (var y = -half.Y - dice.NextSingle() * 0.5f; y < half.Y - 0.2f;)
                {
                    var wide = 0.6f + dice.NextSingle() * 0.4f;
                    Cobble(floor, middle + new Vector2(x, y + wide / 2), new(row / 2 - joint, wide / 2 - joint), dice);
                    y += wide;
                }
    }

    /// <summary>Lays a rounded stone, whose far edge catches the light and whose near one lies in the shade.</summary>
    private void Cobble(Flats floor, Vector2 at, Vector2 half, Random dice)
    {
        var stone = Lit(Shaded(_stone.Mix(_pale, 0.3f + dice.Next(4) * 0.12f).Light(0.06f + 0.025f * dice.Next(5)), at), at);
        var (bent, narrow) = ((dice.NextSingle() - 0.5f) * 0.12f, 0.68f + dice.NextSingle() * 0.14f);
        Vector3 At(float x, float z) => new(at.X + x * half.X + bent * z, _floor - 0.08f, at.Y + z * half.Y);
        foreach (var (from, to, wide, next, near, far) in new[] { (-1f, -0.62f, narrow, 1f, 0.14f, 0.09f), (-0.62f, 0.5f, 1f, 1f, 0.03f, 0f), (0.5f, 1f, 1f, narrow, -0.08f, -0.18f) })
            floor.Quad(At(from, -wide), At(from, wide), At(to, next), At(to, -next), Toned(stone, near), Toned(stone, far));

        static Color Toned(Color color, float light) => light < 0 ? color.Dark(-light) : color.Light(light);
    }

    /// <summary>Draws a tuft of a few blades of grass.</summary>
    private void Tuft(Flats floor, Vector2 at, Vector2 away, Random dice)
    {
        var green = Lit(Shaded(Cover.Mix(Quiet.Leaf, 0.6f), at), at);
        for (var i = -2; i < 3; i++)
        {
            var high = 0.62f - MathF.Abs(i) * 0.13f + dice.NextSingle() * 0.15f;
            Vector3 At(float up, float across) => new(at.X + away.X * up + away.Y * across, _floor - 0.07f, at.Y + away.Y * up - away.X * across);
            var tip = At(high, i * 0.22f);
            floor.Quad(At(0, i * 0.09f + 0.07f), At(0, i * 0.09f - 0.07f), tip, tip, green.Dark(0.1f), green.Light(0.24f + i % 2 * 0.1f));
        }
    }

    /// <summary>Lets tufts of grass and small flowers grow on open ground, in groups.</summary>
    private void Sow(Flats floor, Vector2 away, Random dice)
    {
        for (var i = 0; i < 1500; i++)
        {
            var at = new Vector2((dice.NextSingle() * 2 - 1) * (Edge.X + 12), (dice.NextSingle() * 2 - 1) * (Edge.Y + 15));
            if (Away(at) < 0.8f || OffPath(at) < 2.4f || OffTrail(at) < 1.3f || BeyondBank(at) > -0.8f || InRock(at) > -0.4f || Noise(at, 0.3f) < 0.46f || Paved(at) > 0.05f) continue;
            if (i % 6 > 0) Tuft(floor, at, away, dice);
            else if (!_isNight || i % 18 == 0) for (var k = dice.Next(1, 4); k > 0; k--) Daisy(floor, at + new Vector2(k % 2 * 0.75f, k * 0.5f), 0.2f + k * 0.03f);
        }
    }

    /// <summary>Draws a daisy with a golden heart, which is pale at night.</summary>
    private void Daisy(Flats floor, Vector2 at, float size)
    {
        const int petals = 7;
        var (white, gold) = (Lit(Shaded(Color.Rgb(0xFFFAF4), at), at), Lit(Shaded(Color.Rgb(_isNight ? 0xFFF0CC : 0xF4B02C), at), at));
        Vector3 Place(float turn, float far, float up) => MathF.SinCos(turn * MathF.Tau / petals) is var (sin, cos) ? new(at.X + cos * far * size, _floor - 0.06f + up, at.Y + sin * far * size) : default;
        for (var i = 0; i < petals; i++)
        {
            floor.Quad(Place(i, 0, 0), Place(i + 0.42f, 0.85f, 0), Place(i, 1.15f, 0), Place(i - 0.42f, 0.85f, 0), white.Dark(0.06f), white);
            floor.Quad(Place(i, 0, 0.06f), Place(i + 1, 0.46f, 0.06f), Place(i + 0.5f, 0.48f, 0.06f), Place(i, 0.46f, 0.06f), gold);
        }
    }

    /// <summary>Lets grass hang over both edges of the paths, as over those of the tiles.</summary>
    private void Fringe(Flats floor, Random dice)
    {
        const float step = 0.26f, far = 16;
        foreach (var end in new[] { -1, 1 })
            foreach (var side in new[] { -1, 1 })
                for (var y = Edge.Y + 0.4f; y < Edge.Y + far; y += step)
                {
                    var at = new Vector2(0, end * y);
                    while (OffPath(at) + (Noise(at, 0.5f) - 0.5f) * 0.8f < 2.5f) at.X += side * 0.1f;
                    Vector3 Place(float x, float z) => new(at.X + x, _floor - 0.08f, at.Y + z);
                    var tip = Place(-side * (0.7f + dice.NextSingle() * 0.5f), (dice.NextSingle() - 0.5f) * 0.5f);
                    // It begins in the colour of the meadow, so that only its tips are seen.
                    var (meadow, blade) = (Lit(Painted(_soil, at), at), Lit(Painted(_soil, at + new Vector2(side * 0.5f, 0)).Dark(dice.Next(3) * 0.06f), at));
                    floor.Quad(Place(0, side * step), Place(0, -side * step), tip, tip, meadow, blade);
                }
    }

    /// <summary>The fields of open land: each has a corner, a depth and a length, and rows that lie along the board.</summary>
    internal (Vector2 From, Vector2 Size)[] Fields => [(new(Edge.X + 4, -Edge.Y + 1), new(9, Edge.Y * 2 + 16)), (new(-Edge.X - 13, -Edge.Y - 14), new(9.6f, Edge.Y + 20)), (new(-Edge.X - 12, Edge.Y * 0.6f), new(8.6f, 24))];

    /// <summary>Ploughs the fields: dark furrows lie between rows of ripe corn and of green blades, which stand upright.</summary>
    /// <param name="lean">How far they lean away from the viewer for each unit of height.</param>
    private void Till(Flats floor, float lean)
    {
        const float row = 1.35f, step = 1, blade = 0.28f;
        var soil = _dark.Mix(Color.Rgb(0x744A30), 0.75f);
        foreach (var (from, size) in Fields)
            for (var k = 0; k * row < size.X; k++)
            {
                var (isRipe, shift) = (k / 2 % 2 == 0, k * 5 % 3 * 0.6f);
                var crop = Cover.Mix(isRipe ? Color.Rgb(0xF8CC5C) : Color.Rgb(0xA4CC54), 0.82f);
                // Towards its ends a row becomes narrow and low.
                float Full(float y) => Smooth(0, 2, MathF.Min(y, size.Y - 1 - y));
                Vector2 At(float y, float across) => from + new Vector2((k + 0.5f + across * Full(y)) * row + 0.5f * MathF.Sin((from.Y + y + shift) * 0.16f + _part), y + shift);
                Vector3 Up(Vector2 at, float high) => new(at.X - lean * high, _floor - 0.085f + high, at.Y);
                floor.Grid(3, (int)(size.Y / step), (i, j) =>
                {
                    var at = At(j * step, i / 3f - 0.5f);
                    return (Up(at, 0), Lit(Painted(i is 0 or 3 ? soil.Dark(0.25f) : soil.Light(i == 1 ? 0.1f : 0), at), at), Vector3.UnitY);
                });
                Random dice = new(k);
                for (var y = 0.6f; y < size.Y - 1.6f; y += blade)
                {
                    var (at, wide, high) = (At(y, 0.2f), blade * 0.8f, Full(y) * ((isRipe ? 0.72f : 0.5f) + dice.NextSingle() * 0.26f));
                    var (bent, tone) = (new Vector2(0, (dice.NextSingle() - 0.5f) * 0.2f), Lit(crop.Dark(dice.Next(3) * 0.07f), at));
                    var (left, right, top) = (at + bent - new Vector2(0, wide), at + bent + new Vector2(0, wide), at + bent * 2);
                    floor.Quad(Up(at + new Vector2(0, wide), 0), Up(at - new Vector2(0, wide), 0), Up(left, high * 0.55f), Up(right, high * 0.55f), tone.Dark(0.42f), tone);
                    floor.Quad(Up(right, high * 0.55f), Up(left, high * 0.55f), Up(top, high), Up(top, high), tone, tone.Light(0.3f));
                }
            }
    }
}

/// <summary>Turns a part of the land around a board to the camera, so that the rock always lies behind the board and the water before it.</summary>
public sealed class LandFront : Behaviour
{
    private bool _isTurned;

    protected override void OnFrame()
    {
        if (Camera.Main is not { } camera || camera.Transform.Forward.X > 0.5f == _isTurned) return;
        _isTurned = !_isTurned;
        Transform.LocalAngles = new(0, _isTurned ? 180 : 0, 0);
    }
}

/// <summary>Exchanges the land around a board when the window becomes narrow or wide, so that its things stand upright in both, and its haze lies in the distance.</summary>
internal sealed class UprightThings : Behaviour
{
    public string Theme = "";
    public Vector2 Board;
    public int Arrangement;

    /// <summary>Whether the land that is seen is that of a wide window.</summary>
    public bool IsAcross;

    /// <summary>The seconds after which the other land is made on another core. Until then the beginning of a battle needs all cores.</summary>
    private const float Calm = 3;
    private Task<SurroundingsArt.Meshes>? _other;
    private float _age;

    protected override void OnFrame()
    {
        var isChanged = SurroundingsArt.IsAcross != IsAcross;
        // A wood takes half a second, in which the battle would stand still if it were made only when it is needed.
        if (_other == null && (isChanged || Pace.IsSpread && (_age += Clock.Delta) > Calm) && !IsAcross is var isAcross)
            _other = Task.Run(() => SurroundingsArt.Bake(Theme, Board, TileArt.LandAround, Arrangement, isAcross));
        if (!isChanged) return;
        IsAcross = !IsAcross;
        var next = _other!.GetAwaiter().GetResult();
        _other = Task.FromResult<SurroundingsArt.Meshes>(new(Exchange("Ground", next.Ground), Exchange("Rock", next.Rock), Exchange("Water", next.Water), Exchange("Standing", next.Standing)));

        Mesh Exchange(string part, Mesh mesh)
        {
            var filter = Transform.Parent!.Find(part)!.Get<MeshFilter>()!;
            (var before, filter.SharedMesh) = (filter.SharedMesh!, mesh);
            return before;
        }
    }
}
