using Engine;

namespace Art;

/// <summary>
/// The form of the land around a board. Where x is low it rises in steps of rock, where x is high a bank falls to the water, and a path leads from both ends of the board into the distance. Stones, tufts and patches are drawn as flat shapes: their edges are sharp, and they cost nothing once the picture of the ground is kept.
/// </summary>
internal sealed class LandShape
{
    /// <summary>How far the ground reaches beyond the board. It is very wide, as wide windows see far to both sides when the camera is far away.</summary>
    private const float Wide = 110, Deep = 60;

    /// <summary>The part of the ground around the board that is divided finely.</summary>
    private const float Near = 11;
    private const int Across = 84, Along = 124;

    /// <summary>The distances from the board's long sides at which the rock begins and at which the bank does.</summary>
    private const float ToRock = 1.7f, ToBank = 1.2f;

    /// <summary>The height of the rock, and the depth of the water's surface and of its bed.</summary>
    private const float Rise = 3.6f, Water = 1.1f, Bed = 2;

    /// <summary>How far the gaps between the last tiles reach into the ends of the board.</summary>
    private const float Notch = 1.4f;

    /// <summary>The width of a block of rock.</summary>
    private const float Block = 2.5f;

    /// <summary>The height of a step.</summary>
    private const float Ledge = 1;

    private readonly Land _land;
    private readonly float _floor;
    private readonly int _part;
    private readonly Vector2[][] _paths;
    private readonly Color _soil, _dark, _pale, _stone;

    /// <summary>Half of the board's width and length.</summary>
    internal Vector2 Edge { get; }

    /// <summary>The colours of the things on this land.</summary>
    internal Land Quiet { get; }

    internal LandShape(Land land, Vector2 edge, float floor, int part)
    {
        (_land, Edge, _floor, _part) = (land, edge, floor, part);
        // The ground is darker and greyer than the tiles, so that the board stands out.
        (_soil, _dark) = (Grey(land.Around, 0.25f).Dark(0.24f), Grey(land.Side, 0.2f).Dark(0.3f));
        (_pale, _stone) = (Grey(land.Top, 0.3f).Dark(0.26f), Grey(land.Stone.Mix(land.Around, 0.35f), 0.25f).Dark(0.14f));
        Quiet = land with { Stone = _stone, Leaf = land.Leaf.Mix(_soil, 0.4f), Top = land.Top.Mix(_soil, 0.45f), Side = _dark, Around = _soil };
        _paths = [Path(1), Path(-1)];
    }

    private static Color Grey(Color color, float share) => color.Mix(new(color.G, color.G, color.G), share);

    private Vector2[] Path(int end) =>
        [new(0, end * (Edge.Y - 1)), new(0, end * (Edge.Y + 4)), new(0.8f, end * (Edge.Y + 8)), new(3, end * (Edge.Y + 15)), new(0, end * (Edge.Y + 70))];

    /// <summary>Returns the distance of a point from the nearest path.</summary>
    private float OffPath(Vector2 at)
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

    private float Away(Vector2 at) => Vector2.Max(Vector2.Abs(at) - Edge, default).Length();

    /// <summary>Returns how deep a point lies inside the rock; below 0 it lies before it. The rock bends around the corners of the board.</summary>
    private float InRock(Vector2 at)
    {
        var beyond = MathF.Abs(at.Y) - Edge.Y;
        return -at.X - Edge.X - ToRock + Smooth(0.8f, 4.5f, beyond) * (Edge.X * 0.58f + ToRock) + (Noise(at, 0.21f) - 0.5f) * 1.8f;
    }

    /// <summary>Returns the distance of a point from the top of the bank; below 0 it lies on firm ground.</summary>
    private float BeyondBank(Vector2 at) => at.X - Edge.X - ToBank - (Noise(at, 0.17f) - 0.5f) * 1.8f;

    internal bool IsFirm(Vector2 at) => BeyondBank(at) < -0.7f && OffPath(at) > 1.9f && Away(at) > 1;

    /// <summary>Returns the height of the ground, or of the rock that stands on it.</summary>
    internal float HeightAt(Vector2 at) => _floor + MathF.Max(0, RockAt(Middle(at)));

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

    /// <summary>One soft pool of light lies on the board; towards the corners all colours get darker.</summary>
    private Color Lit(Color color, Vector2 at) => color.Dark(0.42f * Smooth(0.5f, 11, Away(at))).WithAlpha(1);

    /// <summary>Makes the rock: blocks that touch each other, in steps, with their own colour on top.</summary>
    internal Mesh BakeRock(Random dice)
    {
        Solid rock = new();
        for (var x = -Edge.X - 12; x < 0; x += Block * 0.87f)
            for (var y = -Edge.Y - 26; y < Edge.Y + 26; y += Block)
            {
                var at = Middle(new(x, y));
                if (RockAt(at) is not (> 0.1f and var high) || OffPath(at) < 2.6f) continue;
                var (side, top, form) = (Lit(_stone.Mix(_dark, 0.4f + dice.NextSingle() * 0.25f), at), Lit(_soil.Mix(_pale, 0.5f + dice.NextSingle() * 0.4f), at), dice.Next());
                var wide = Block * (0.56f + dice.NextSingle() * 0.2f);
                using var place = rock.At(new(at.X + dice.NextSingle() * 0.4f, _floor, at.Y + dice.NextSingle() * 0.5f), yaw: dice.Next(360));
                Vector3[] Line(float size, float y) => Outline(wide * size, y, form);
                rock.Skin(new(side, 0), Line(1.14f, -0.4f), Line(1.04f, high * 0.5f), Line(0.98f, high * 0.56f), Line(0.96f, high - 0.16f));
                rock.Skin(new(side.Light(0.1f), 0), Line(0.96f, high - 0.16f), Line(0.88f, high));
                rock.Skin(new(top, 0), Line(0.88f, high), Line(0.01f, high));
            }
        // Stones hold the bank.
        for (var y = -Edge.Y - 24; y < Edge.Y + 24; y += 0.9f + dice.NextSingle() * 0.8f)
        {
            var at = new Vector2(Shore(y), y);
            var size = 0.45f + dice.NextSingle() * 0.5f;
            using (rock.At(new(at.X + 0.45f, _floor - 0.75f, at.Y), yaw: dice.Next(360), roll: dice.Next(-8, 9)))
                rock.Loft(new(Lit(_stone.Mix(_dark, dice.NextSingle() * 0.4f), at), 0), 6, new(-0.8f, size * 1.2f, size), new(size * 0.5f, size, size * 0.9f), new(size * 0.9f, size * 0.6f, size * 0.5f));
        }
        return rock.Bake("Rock", ownShade: p => Math.Clamp(0.62f + (p.Y - _floor) * 0.3f, 0.45f, 1));
    }

    /// <summary>Returns the corners of a rough block of rock. The same number always gives the same form.</summary>
    private static Vector3[] Outline(float size, float y, int form)
    {
        Random dice = new(form);
        return [.. Enumerable.Range(0, 7).Select(i => MathF.SinCos((i + dice.NextSingle() * 0.6f) * MathF.Tau / 7) is var (s, c) && size * (0.84f + dice.NextSingle() * 0.3f) is var r ? new Vector3(c * r, y, s * r) : default)];
    }

    /// <summary>Makes the water: paler over the bank, with thin lines of foam along it.</summary>
    internal Mesh BakeWater()
    {
        const int rows = 110, columns = 12;
        Flats water = new();
        var deep = Grey(_land.Water, 0.2f).Dark(0.5f);
        water.Grid(columns, rows, (i, j) =>
        {
            var at = new Vector2(Edge.X + (i < columns ? i * 1.1f : Wide), (j * 2f / rows - 1) * (Edge.Y + (j is 0 or rows ? Deep : 26)));
            return (new(at.X, _floor - Water, at.Y), Lit(deep.Mix(_land.Water.Mix(_pale, 0.35f), 0.75f * Smooth(4, 0.6f, BeyondBank(at))), at), Vector3.UnitY);
        });
        foreach (var (off, wide, gap) in new[] { (1.45f, 0.16f, 0.33f), (2.3f, 0.1f, 0.47f), (3.5f, 0.08f, 0.56f) })
            for (var y = -Edge.Y - 18; y < Edge.Y + 18; y += 0.5f)
            {
                // The lines break off where the water is calm.
                float Strength(float at) => Math.Clamp((Noise(new(off * 9, at), 0.5f) - gap) * 6, 0, 1) * wide;
                Vector3 At(float at, float side) => new(Shore(at) + off + 0.2f * MathF.Sin(at * 1.3f + off) + side * Strength(at), _floor - Water + 0.02f, at);
                if (Strength(y) + Strength(y + 0.5f) > 0) water.Quad(At(y, -1), At(y + 0.5f, -1), At(y + 0.5f, 1), At(y, 1), Lit(deep.Mix(Color.Rgb(0xC8DCE0), 0.5f), new(Edge.X + 3, y)));
            }
        return water.Bake("Water");
    }

    /// <summary>Returns where the bank begins.</summary>
    private float Shore(float y)
    {
        var x = Edge.X + ToBank;
        for (var k = 0; k < 5; k++) x -= BeyondBank(new(x, y)) * 0.8f;
        return x;
    }

    /// <summary>Makes the ground with its paths. Its large areas of light and dark are the colours of its corners, which are close together near the board.</summary>
    internal Mesh BakeFloor(Random dice)
    {
        static float Spread(int i, int cells, float near, float far) => i * 2f / cells - 1 is var t && MathF.Abs(t) is var a && a < 0.88f ? t / 0.88f * near : MathF.Sign(t) * (near + (far - near) * MathF.Pow((a - 0.88f) / 0.12f, 2));
        Flats floor = new();
        floor.Grid(Across, Along, (i, j) =>
        {
            var at = new Vector2(Spread(i, Across, Edge.X + Near, Edge.X + Wide), Spread(j, Along, Edge.Y + Near, Edge.Y + Deep));
            var (patch, bank) = (Noise(at, 0.16f) * 0.6f + Noise(at, 0.43f) * 0.4f, BeyondBank(at));
            var path = 1 - Smooth(1.1f, 1.7f, OffPath(at) + (patch - 0.5f) * 1.2f);
            var color = _soil.Mix(_dark, 0.7f * Smooth(0.5f, 0.68f, patch)).Mix(_pale, 0.35f * Smooth(0.47f, 0.3f, patch)).Mix(_pale, 0.6f * path).Mix(_dark, Smooth(-0.2f, 0.4f, bank));
            var (slope, below) = (Smooth(0, 1.5f, bank), MathF.Min(Edge.X - MathF.Abs(at.X), Edge.Y - Notch - MathF.Abs(at.Y)));
            // Below the board and close to it the ground is dark, as seen in the board's pits.
            color = color.Dark(0.5f * Smooth(-1, 0.2f, below));
            return (new(at.X, _floor - 0.1f - Bed * slope, at.Y), Lit(color, at), Vector3.Normalize(new(slope is > 0.02f and < 0.98f ? 1 : 0, 1, 0)));
        });
        Strew(floor, dice);
        Pave(floor, dice);
        return floor.Bake("Land");
    }

    /// <summary>Strews patches, stones and tufts over the ground, in groups with empty ground between them.</summary>
    private void Strew(Flats floor, Random dice)
    {
        for (var i = 0; i < 2600; i++)
        {
            var at = new Vector2((dice.NextSingle() * 2 - 1) * (Edge.X + 5), (dice.NextSingle() * 2 - 1) * (Edge.Y + 14));
            if (Away(at) < 1 || InRock(at) > -0.2f || BeyondBank(at) > -0.2f || OffPath(at) < 1.5f) continue;
            var crowd = Noise(at, 0.35f);
            if (i < 260) Spot(floor, at, 0.5f + dice.NextSingle() * 0.8f, 11, 0.3f, _soil.Mix(crowd > 0.5f ? _dark : _pale, 0.3f), 0.01f, dice);
            else if (crowd > 0.56f) Stone(floor, at, 0.07f + dice.NextSingle() * dice.NextSingle() * 0.3f, _stone.Mix(_pale, dice.NextSingle() * 0.5f), dice);
            else if (crowd < 0.42f) Tuft(floor, at, dice);
        }
    }

    /// <summary>Lays flat stones along the paths. Some are missing, more of them in the distance.</summary>
    private void Pave(Flats floor, Random dice)
    {
        foreach (var end in new[] { 1, -1 })
            for (var far = -Notch; far < 24; far += 0.98f)
                for (var lane = -1; lane <= 1; lane++)
                {
                    if (dice.NextSingle() < 0.08f + far * 0.02f) continue;
                    var (path, y) = (_paths[end > 0 ? 0 : 1], end * (Edge.Y + far));
                    var part = Array.FindIndex(path, 1, at => MathF.Abs(at.Y) > MathF.Abs(y));
                    var middle = float.Lerp(path[part - 1].X, path[part].X, (y - path[part - 1].Y) / (path[part].Y - path[part - 1].Y));
                    Stone(floor, new(middle + lane * 0.98f + dice.NextSingle() * 0.25f, y + (lane & 1) * 0.45f + dice.NextSingle() * 0.2f), 0.42f + dice.NextSingle() * 0.2f, _stone.Mix(_pale, 0.5f).Light(dice.NextSingle() * 0.12f), dice);
                }
    }

    /// <summary>Draws a stone with its dark edge, which lies towards the viewer of a wide window.</summary>
    private void Stone(Flats floor, Vector2 at, float size, Color color, Random dice)
    {
        var form = dice.Next();
        Spot(floor, at + new Vector2(0.05f + size * 0.12f, 0), size * 1.04f, 7, 0.34f, _dark.Dark(0.15f), 0.02f, new(form));
        Spot(floor, at, size, 7, 0.34f, color, 0.03f, new(form));
    }

    private void Spot(Flats floor, Vector2 at, float size, int corners, float rough, Color color, float above, Random dice)
    {
        var turn = dice.NextSingle();
        floor.Fan(new(at.X, _floor - 0.1f + above, at.Y), Lit(color, at), corners, i => MathF.SinCos((i + turn) * MathF.Tau / corners) is var (s, c) ? new Vector2(s, c) * size * (1 - dice.NextSingle() * rough) : default);
    }

    private void Tuft(Flats floor, Vector2 at, Random dice)
    {
        var (foot, high) = (new Vector3(at.X, _floor - 0.1f, at.Y), 0.22f + dice.NextSingle() * 0.25f);
        for (var k = 0; k < 5; k++)
        {
            var (s, c) = MathF.SinCos(k * 1.3f + dice.NextSingle());
            floor.Blade(foot + new Vector3(s, 0, c) * 0.07f, foot + new Vector3(s * 0.6f, 1, c * 0.6f) * high, 0.045f, Lit(_land.Leaf.Mix(_soil, 0.35f + k * 0.08f), at));
        }
    }

    /// <summary>A mesh of surfaces that all take the light of flat ground.</summary>
    private sealed class Flats
    {
        private readonly List<Vector3> _places = [], _normals = [];
        private readonly List<Color> _colors = [];
        private readonly List<int> _triangles = [];

        internal void Grid(int across, int along, Func<int, int, (Vector3 At, Color Color, Vector3 Normal)> corner)
        {
            var first = _places.Count;
            for (var i = 0; i <= across; i++)
                for (var j = 0; j <= along; j++)
                {
                    var (at, color, normal) = corner(i, j);
                    Add(at, color, normal);
                    if (i == across || j == along) continue;
                    var k = first + i * (along + 1) + j;
                    _triangles.AddRange([k, k + 1, k + along + 2, k, k + along + 2, k + along + 1]);
                }
        }

        /// <summary>Adds a flat shape, given by its corners as seen from its middle.</summary>
        internal void Fan(Vector3 middle, Color color, int corners, Func<int, Vector2> corner)
        {
            var first = _places.Count;
            Add(middle, color, Vector3.UnitY);
            for (var i = 0; i < corners; i++)
            {
                var to = corner(i);
                Add(middle + new Vector3(to.X, 0, to.Y), color, Vector3.UnitY);
                _triangles.AddRange([first, first + 1 + i, first + 1 + (i + 1) % corners]);
            }
        }

        /// <summary>Adds a piece of a flat strip.</summary>
        internal void Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Color color)
        {
            var first = _places.Count;
            foreach (var corner in (ReadOnlySpan<Vector3>)[a, b, c, d]) Add(corner, color, Vector3.UnitY);
            _triangles.AddRange([first, first + 1, first + 2, first, first + 2, first + 3]);
        }

        /// <summary>Adds a blade of grass, which is seen from all sides.</summary>
        internal void Blade(Vector3 foot, Vector3 tip, float wide, Color color)
        {
            var first = _places.Count;
            Add(tip, color.Light(0.12f), Vector3.UnitY);
            for (var i = 0; i < 3; i++)
            {
                var (s, c) = MathF.SinCos(i * MathF.Tau / 3);
                Add(foot + new Vector3(s, 0, c) * wide, color.Dark(0.25f), Vector3.UnitY);
                _triangles.AddRange([first, first + 1 + i, first + 1 + (i + 1) % 3]);
            }
        }

        private void Add(Vector3 at, Color color, Vector3 normal)
        {
            _places.Add(at);
            _colors.Add(color);
            _normals.Add(normal);
        }

        internal Mesh Bake(string name)
        {
            var up = Solid.Fold(Vector3.UnitY);
            return new() { Name = name, Vertices = [.. _places], Normals = [.. _normals], Colors = [.. _colors], Uv = [.. _places.Select(_ => new Vector4(0, 0, up.X, up.Y))], Triangles = [.. _triangles] };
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
