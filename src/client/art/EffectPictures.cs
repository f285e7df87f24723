using Engine;

namespace Art;

/// <summary>The pictures that particles can show.</summary>
internal enum Spot
{
    Glow, Spark, Rays, Ring, Wave, Smoke, Flame, Shard, Flake, Ice, Bubble, Rune, Bolt, Drop, Leaf, Plus, Crescent, Bird, Column, Streak, Splat, Rock, Orb,
    Crack, Swirl, Plate, Fire, Tongue, Wall, Star, Puff, Dust, Crest, Cloud, Shine, Fume, Hoop,
    // These signs have an edge of ink, so that they are seen on any ground and on any unit.
    AimSign, BubbleSign,
}

/// <summary>Draws the pictures of all particles. They share one texture, so that the graphics card draws them together.</summary>
internal static class EffectPictures
{
    private const int Cell = 128, Columns = 8, Rows = 5;

    /// <summary>The part of its field that a picture fills. The rest is left clear, or neighbouring pictures would shine in where a picture is drawn small.</summary>
    private const float Room = 0.9f;

    private static readonly int _main = Shader.Id("_MainTex"), _tint = Shader.Id("_Color");
    private static Texture? _texture;
    private static readonly Dictionary<(Spot, bool), Material> _materials = [];

    /// <summary>Returns the material of a picture, which either adds light or covers what is behind it.</summary>
    public static Material Get(Spot spot, bool glows)
    {
        lock (_materials)
        {
            if (_texture == null) { _texture = Paint(); _materials.Clear(); }
            if (_materials.TryGetValue((spot, glows), out var known) && known != null) return known;
            var made = new Material(glows ? _light : _body) { Name = $"{spot}" };
            made.Set(_main, _texture);
            var size = new Vector2(1f / Columns, 1f / Rows);
            made.SetWindow(_main, size, new Vector2((int)spot % Columns, Rows - 1 - (int)spot / Columns) * size);
            return _materials[(spot, glows)] = made;
        }
    }

    /// <summary>Returns the material of a picture of its own, which covers what is behind it.</summary>
    public static Material Of(Sprite picture)
    {
        var made = new Material(_body) { Name = picture.Name };
        made.Set(_main, picture.Texture);
        return made;
    }

    public static void Prepare() => Get(Spot.Glow, true).Get<Texture>(_main).Send();

    private static readonly Shader _light = Shader.Define("Kaln/Effect/Glow", 3100, ("_Color", Color.White), ("_Alpha", 1f), ("_MainTex", null!)),
        _body = Shader.Define("Kaln/Effect/Mark", 3050, ("_Color", Color.White), ("_Alpha", 1f), ("_MainTex", null!));

    /// <summary>The colours of fire from its edge to its heart.</summary>
    private static readonly Gradient _heat = new((0, Color.Rgb(0xF0622A)), (0.5f, Color.Rgb(0xFFA632)), (1, Color.Rgb(0xFFE58A)));

    /// <summary>The colours of a puff of dust from its underside to its top. The ground's colour tints them.</summary>
    private static readonly Gradient _dust = new((0, Color.Rgb(0xB4AECA)), (0.5f, Color.Rgb(0xDAD6E6)), (1, Color.White));

    /// <summary>The balls of which each of the four puffs of dust consists: their places and sizes. They are so close together that the puff stays round.</summary>
    private static readonly Vector3[][] _puffs =
    [
        [new(0, 0, 0.76f), new(-0.30f, -0.10f, 0.62f), new(0.32f, -0.12f, 0.60f), new(0.04f, 0.28f, 0.64f)],
        [new(0, 0, 0.78f), new(0.30f, 0.14f, 0.60f), new(-0.28f, 0.16f, 0.62f), new(-0.10f, -0.24f, 0.62f)],
        [new(0, 0, 0.76f), new(-0.20f, 0.24f, 0.64f), new(0.34f, 0, 0.58f), new(-0.28f, -0.16f, 0.60f)],
        [new(0, 0, 0.80f), new(0.16f, 0.24f, 0.64f), new(-0.32f, 0, 0.60f), new(0.26f, -0.18f, 0.60f)],
    ];

    /// <summary>Gives all dust the colour of the ground.</summary>
    internal static void SetGround(Land land) => Get(Spot.Dust, false).Set(_tint, (land.Top * new Color(1.25f, 1.25f, 1.25f)).Light(0.4f));

    private static Texture Paint()
    {
        var pixels = new Color[Cell * Columns * Cell * Rows];
        Parallel.ForEach(Enum.GetValues<Spot>(), spot =>
        {
            var (left, low) = ((int)spot % Columns * Cell, (Rows - 1 - (int)spot / Columns) * Cell);
            for (var y = 0; y < Cell; y++)
                for (var x = 0; x < Cell; x++)
                {
                    // The mean of four points in each pixel keeps hard edges smooth.
                    var sum = Vector2.Zero;
                    for (var i = 0; i < 4; i++)
                    {
                        var p = (new Vector2(x + 0.25f + i % 2 * 0.5f, y + 0.25f + i / 2 * 0.5f) / Cell * 2 - Vector2.One) / Room;
                        if (MathF.Abs(p.X) < 1 && MathF.Abs(p.Y) < 1 && At(spot, p) is var (shade, cover)) sum += new Vector2(shade * cover, cover) / 4;
                    }
                    var bright = sum.Y > 0.001f ? Math.Clamp(sum.X / sum.Y, 0, 1) : 1;
                    pixels[(low + y) * Cell * Columns + left + x] = (spot switch { Spot.Fire or Spot.Tongue or Spot.Wall => _heat.At(bright), Spot.Dust or Spot.Fume => _dust.At(bright), _ => new(bright, bright, bright) }).WithAlpha(Math.Clamp(sum.Y, 0, 1));
                }
        });
        var made = new Texture(Cell * Columns, Cell * Rows) { Name = "Effects" };
        made.Write(pixels);
        return made;
    }

    private static readonly (Vector2, Vector2)[] _cracks =
        [(new(-0.6f, 0.3f), new(-0.1f, 0.08f)), (new(-0.1f, 0.08f), new(0.2f, 0.22f)), (new(0.2f, 0.22f), new(0.62f, 0.05f)), (new(-0.1f, 0.08f), new(0.02f, -0.3f)), (new(0.02f, -0.3f), new(0.3f, -0.6f)), (new(0.2f, 0.22f), new(0.26f, 0.6f))];

    private static float Step(float from, float to, float x) => Math.Clamp((x - from) / (to - from), 0, 1) is var t ? t * t * (3 - 2 * t) : 0;
    private static float Line(Vector2 p, Vector2 a, Vector2 b) => (p - a - (b - a) * Math.Clamp(Vector2.Dot(p - a, b - a) / (b - a).LengthSquared(), 0, 1)).Length();

    /// <summary>Returns the shape of a sign without its edge.</summary>
    private static (float Shade, float Cover) Sign(Spot spot, Vector2 p)
    {
        switch (spot)
        {
            case Spot.AimSign:
            {
                var (x, y) = (MathF.Abs(p.X), MathF.Abs(p.Y));
                var ticks = MathF.Min(x, y) < 0.10f && MathF.Max(x, y) is > 0.42f and < 1 ? 1f : 0;
                return (1, MathF.Max(ticks, MathF.Max(Step(0.13f, 0.08f, MathF.Abs(p.Length() - 0.64f)), Step(0.17f, 0.11f, p.Length()))));
            }
            default:
                var (big, small) = ((p - new Vector2(-0.18f, -0.18f)).Length(), (p - new Vector2(0.52f, 0.54f)).Length());
                return (big < 0.62f && (p - new Vector2(-0.38f, 0.08f)).Length() < 0.17f ? 1 : 0.74f, MathF.Max(Step(0.66f, 0.60f, big), Step(0.32f, 0.26f, small)));
        }
    }

    /// <summary>Draws tongues of fire, each with its foot at a height of its own. The shade is their heat: each has a hot heart in a warm one.</summary>
    private static (float Shade, float Cover) Flames(Vector2 p, ReadOnlySpan<(float X, float Foot, float High, float Half, float Bend)> tongues)
    {
        var (outer, inner, heart) = (0f, 0f, 0f);
        foreach (var tongue in tongues)
            (outer, inner, heart) = (MathF.Max(outer, Cover(tongue, 1)), MathF.Max(inner, Cover(tongue, 0.68f)), MathF.Max(heart, Cover(tongue, 0.38f)));
        return ((inner + heart) / 2, outer);

        float Cover((float X, float Foot, float High, float Half, float Bend) it, float size)
        {
            var up = (p.Y + 0.95f - it.Foot - 0.06f * (1 - size)) / (it.High * size);
            if (up is <= 0 or >= 1) return 0;
            var wide = it.Half * size * MathF.Pow(MathF.Sin(MathF.PI * MathF.Sqrt(up)), 0.85f);
            return Step(wide, wide - 0.05f, MathF.Abs(p.X - it.X * (1 - 0.2f * up) - it.Bend * MathF.Sin(up * 4.2f) * up * size));
        }
    }

    /// <summary>Returns the brightness and the cover of a point; x runs to the right and y upwards, from -1 to 1.</summary>
    private static (float Shade, float Cover) At(Spot spot, Vector2 p)
    {
        var (r, turn) = (p.Length(), MathF.Atan2(p.Y, p.X));
        static float Soft(float x) => Math.Clamp(x, 0, 1) is var t ? t * t * (3 - 2 * t) : 0;
        switch (spot)
        {
            case Spot.Glow: return (1, Soft(1 - r) * Soft(1 - r));
            case Spot.Orb: return (1, Step(0.62f, 0.42f, r) + 0.45f * Soft(1 - r));
            case Spot.Spark:
                var star = MathF.Pow(MathF.Abs(p.X), 0.56f) + MathF.Pow(MathF.Abs(p.Y), 0.56f);
                return (1, Soft((1 - star) * 3) + 0.5f * Soft(1 - r * 2.6f));
            case Spot.Rays:
                var tip = 0.40f + 0.56f * MathF.Pow(MathF.Abs(MathF.Cos(turn * 5.5f)), 5) * (0.62f + 0.38f * MathF.Sin(turn * 4 + 1.2f));
                return (1, Step(tip, tip * 0.72f, r) * (1 - 0.35f * r));
            case Spot.Ring:
                return (1, MathF.Exp(-MathF.Pow((r - 0.84f) / 0.055f, 2)) + (r < 0.84f ? 0.36f * MathF.Pow(r / 0.84f, 5) : 0));
            case Spot.Hoop: return (1, Step(0.05f, 0.02f, MathF.Abs(r - 0.9f)));
            case Spot.Wave:
                return (1, Step(0.98f, 0.86f, r) * MathF.Pow(Math.Clamp((r - 0.6f) / 0.3f, 0, 1), 1.6f));
            case Spot.Smoke:
            {
                var cover = 0f;
                var shade = 0.70f;
                foreach (var (x, y, size) in ((float, float, float)[])[(-0.42f, -0.22f, 0.46f), (0.40f, -0.26f, 0.50f), (0.05f, -0.42f, 0.42f), (-0.12f, 0.26f, 0.56f), (0.42f, 0.24f, 0.40f)])
                {
                    var q = p - new Vector2(x, y);
                    cover = MathF.Max(cover, Step(size, size * 0.45f, q.Length()));
                    // The light comes from the upper left, as on all models.
                    shade = MathF.Max(shade, 0.70f + 0.30f * Step(size * 0.95f, size * 0.5f, (q - new Vector2(-0.13f, 0.15f)).Length()));
                }
                return (shade, cover);
            }
            case Spot.Flame:
            {
                var up = (p.Y + 0.95f) / 1.9f;
                var wide = 0.72f * MathF.Pow(MathF.Sin(MathF.Min(1, up * 1.02f + 0.02f) * MathF.PI), 0.7f) * (1 - up * 0.62f);
                var x = p.X - 0.16f * MathF.Sin(up * 4.4f) * up;
                return (MathF.Abs(x) < wide * 0.52f && up < 0.62f ? 1 : 0.74f, Step(wide, wide - 0.10f, MathF.Abs(x)));
            }
            case Spot.Shard:
            {
                var d = MathF.Abs(p.X) / 0.40f + MathF.Abs(p.Y) / 0.96f;
                return (p.X + p.Y * 0.12f < 0 ? 1 : 0.68f, Step(1, 0.94f, d));
            }
            case Spot.Flake:
            {
                var d = 1f;
                for (var i = 0; i < 3; i++)
                {
                    var (s, c) = MathF.SinCos(i * MathF.PI / 3);
                    var q = new Vector2(MathF.Abs(p.X * c + p.Y * s), MathF.Abs(p.Y * c - p.X * s));
                    d = MathF.Min(d, MathF.Min(Line(q, default, new(0.92f, 0)), Line(q, new(0.5f, 0), new(0.74f, 0.24f))));
                }
                return (1, Step(0.085f, 0.045f, d));
            }
            case Spot.Ice:
            {
                // A patch of ice with a soft rim. Its cracks are clear, so that the ground is seen in them.
                var crack = 1f;
                foreach (var (from, to) in _cracks) crack = MathF.Min(crack, Line(p, from, to));
                return (1, Step(0.95f, 0.6f, r + 0.05f * MathF.Sin(turn * 5 + 1)) * (0.35f + 0.65f * Step(0.01f, 0.05f, crack)));
            }
            case Spot.Bubble:
                return (1, MathF.Max(Step(0.13f, 0.08f, MathF.Abs(r - 0.78f)), MathF.Max(Step(0.17f, 0.12f, (p - new Vector2(-0.32f, 0.34f)).Length()), r < 0.8f ? 0.30f : 0)));
            case Spot.Rune:
            {
                // The rune is a ring of six soft arcs: a star in a circle would be read as the sign of a religion, and beads as a button.
                var arc = 0.45f + 0.55f * Step(0.1f, 0.5f, MathF.Abs(MathF.Sin(turn * 3)));
                return (1, arc * MathF.Exp(-MathF.Pow((r - 0.85f) / 0.06f, 2)) + (r < 0.85f ? 0.3f * r * r * r : 0));
            }
            case Spot.Bolt:
            {
                Vector2[] way = [new(0.22f, 0.95f), new(-0.22f, 0.10f), new(0.20f, 0.14f), new(-0.20f, -0.95f)];
                var d = MathF.Min(MathF.Min(Line(p, way[0], way[1]), Line(p, way[1], way[2])), Line(p, way[2], way[3]));
                return (1, Step(0.13f, 0.06f, d) + 0.4f * Soft(1 - d * 2.4f));
            }
            case Spot.Drop:
            {
                var wide = p.Y > 0 ? 0.58f * MathF.Pow(MathF.Max(0, 1 - p.Y), 1.4f) : MathF.Sqrt(MathF.Max(0, 0.58f * 0.58f - p.Y * p.Y * 0.62f));
                return ((p - new Vector2(-0.18f, -0.16f)).Length() < 0.17f ? 1 : 0.80f, Step(wide, wide - 0.06f, MathF.Abs(p.X)));
            }
            case Spot.Leaf:
            {
                var wide = 0.44f * MathF.Cos(Math.Clamp(p.Y / 0.95f, -1, 1) * MathF.PI / 2);
                return (MathF.Abs(p.X) < 0.035f ? 0.62f : p.X < 0 ? 1 : 0.80f, Step(wide, wide - 0.05f, MathF.Abs(p.X)));
            }
            case Spot.Plus:
            {
                var (x, y) = (MathF.Abs(p.X), MathF.Abs(p.Y));
                var d = MathF.Min(MathF.Max(x - 0.24f, y - 0.72f), MathF.Max(y - 0.24f, x - 0.72f));
                return (1, Step(0.04f, -0.01f, d) + 0.35f * Soft(1 - r));
            }
            case Spot.Crescent:
            {
                // The cut grows from thin to thick and ends abruptly.
                var along = Math.Clamp((turn + 1.9f) / 3.8f, 0, 1);
                var thick = 0.28f * MathF.Pow(along, 1.3f) * Step(1, 0.93f, along);
                return (1, MathF.Abs(turn) > 1.9f ? 0 : Step(0.96f, 0.92f, r) * Math.Clamp((r - 0.92f + thick) / MathF.Max(thick, 0.01f), 0, 1));
            }
            case Spot.Bird:
            {
                var x = MathF.Abs(p.X);
                var middle = 0.34f * MathF.Sin(x * 2.9f) - 0.12f * x;
                var thick = 0.15f * (1 - x) + 0.015f;
                return (1, MathF.Max(Step(thick, thick - 0.04f, MathF.Abs(p.Y - middle)) * Step(0.97f, 0.90f, x), Step(0.17f, 0.12f, new Vector2(p.X * 1.3f, p.Y + 0.02f).Length())));
            }
            case Spot.Column:
                return (1, Soft(1 - MathF.Abs(p.X)) * MathF.Pow(Math.Clamp(1 - (p.Y + 1) / 2, 0, 1), 1.1f) * Step(-1, -0.92f, p.Y) + 0.6f * Soft(1 - MathF.Abs(p.X) * 3) * Math.Clamp((1 - p.Y) / 2, 0, 1) * Step(-1,
                    -0.92f, p.Y));
            case Spot.Streak:
            {
                // The tail is thick ahead and thin behind.
                var wide = 0.62f * MathF.Pow(Math.Clamp((p.Y + 1) / 1.8f, 0, 1), 0.8f) * Step(1, 0.72f, p.Y);
                return (1, wide <= 0.01f ? 0 : Soft(1 - MathF.Abs(p.X) / wide) * 1.4f);
            }
            case Spot.Crack:
            {
                // The ground is broken: jagged lines of different length run outwards from a hollow.
                var cover = 0.7f * Step(0.18f, 0, r);
                for (var i = 0; i < 9; i++)
                {
                    var (s, c) = MathF.SinCos(i * MathF.Tau / 9 + 0.35f * MathF.Sin(i * 2.7f));
                    var (along, across, end) = (p.X * c + p.Y * s, p.Y * c - p.X * s, 0.66f + 0.3f * MathF.Sin(i * 4.1f));
                    if (along < 0.05f || along > end) continue;
                    var bend = MathF.Abs((along * 3.2f + i * 0.37f) % 1 - 0.5f) * 0.26f - 0.065f;
                    var wide = 0.085f * (1 - along / end) + 0.012f;
                    cover = MathF.Max(cover, Step(wide, 0, MathF.Abs(across - bend)) * Step(end, end * 0.4f, along));
                }
                return (1, cover);
            }
            case Spot.Swirl:
            {
                var arm = MathF.Pow(MathF.Abs(MathF.Cos(turn * 1.5f + MathF.Log(r + 0.06f) * 2.6f)), 5);
                return (1, (0.2f + 0.8f * arm) * Step(0.98f, 0.72f, r));
            }
            case Spot.Plate:
            {
                var d = MathF.Max(MathF.Abs(p.X) * 0.866f + MathF.Abs(p.Y) * 0.5f, MathF.Abs(p.Y));
                return (d > 0.72f ? 1 : 0.8f, Step(0.92f, 0.86f, d) * (d > 0.72f ? 1 : 0.42f + 0.25f * MathF.Max(0, p.Y)));
            }
            case Spot.Fire:
                return Flames(p, [(-0.5f, 0, 1.05f, 0.27f, 0.1f), (0, 0, 1.85f, 0.4f, -0.14f), (0.46f, 0, 1.35f, 0.3f, 0.12f)]);
            case Spot.Tongue:
                return Flames(p, [(0.05f, 0, 1.85f, 0.5f, 0.2f), (-0.36f, 0, 0.95f, 0.28f, -0.08f)]);
            // One half of the flames around a unit, which stands to the right of them.
            case Spot.Wall:
                return Flames(p, [(0.66f, 0.75f, 1, 0.24f, 0.08f), (0.24f, 0.5f, 1.15f, 0.27f, 0.1f), (-0.25f, 0.35f, 1.5f, 0.34f, -0.12f), (-0.64f, 0, 1.05f, 0.26f, 0.08f)]);
            case Spot.Star:
            {
                // A few bold points, long and short in turn.
                const float half = MathF.PI / 8, inner = 0.52f;
                var at = (turn / MathF.Tau + 1) * 8;
                var (off, near) = (MathF.Abs(at - MathF.Round(at)) * 2 * half, (int)MathF.Round(at) % 8);
                var far = near % 2 == 0 ? 0.93f + 0.07f * MathF.Cos(near * 1.9f) : 0.72f + 0.05f * MathF.Cos(near * 2.3f);
                var edge = far * inner * MathF.Sin(half) / (far * MathF.Sin(off) + inner * MathF.Sin(half - off));
                return (1, Step(edge, edge - 0.05f, r));
            }
            case Spot.Puff:
                // A ball, lit from the upper left as all models are.
                return (0.78f + 0.22f * Step(0.92f, 0.66f, (p - new Vector2(-0.24f, 0.28f)).Length()), Step(0.98f, 0.92f, r));
            case Spot.Dust or Spot.Fume:
            {
                // Four puffs share the field. Each is soft at its rim and softly shaded below: an edge would make pebbles of them.
                var middle = new Vector2(p.X < 0 ? -0.5f : 0.5f, p.Y < 0 ? -0.5f : 0.5f);
                var (q, cover, top) = ((p * Room - middle) / (Room - 0.5f), 0f, 0f);
                foreach (var ball in _puffs[(p.X < 0 ? 0 : 1) + (p.Y < 0 ? 0 : 2)])
                {
                    var far = q - new Vector2(ball.X, ball.Y);
                    cover = MathF.Max(cover, Step(ball.Z + 0.06f, ball.Z - 0.26f, far.Length()));
                    top = MathF.Max(top, Step(ball.Z * 1.3f, ball.Z * 0.55f, (far - new Vector2(-0.22f, 0.42f) * ball.Z).Length()));
                }
                return (top, cover);
            }
            case Spot.Cloud:
            {
                // A round cloud of a few balls with a dark edge, which is brighter towards its middle.
                var (cover, body, heart) = (Step(0.7f, 0.66f, r), Step(0.6f, 0.56f, r), 0f);
                for (var i = 0; i < 8; i++)
                {
                    var (s, c) = MathF.SinCos(i * MathF.Tau / 8 + 0.2f);
                    var (size, far) = (0.31f + 0.04f * MathF.Sin(i * 2.6f), (p - new Vector2(c, s) * 0.6f).Length());
                    (cover, body) = (MathF.Max(cover, Step(size + 0.06f, size + 0.02f, far)), MathF.Max(body, Step(size, size - 0.04f, far)));
                    heart = MathF.Max(heart, Step(0.27f, 0.21f, (p - new Vector2(c, s) * 0.44f).Length()));
                }
                return (0.14f + (0.78f + 0.22f * MathF.Max(heart, Step(0.5f, 0.44f, r)) - 0.14f) * body, cover);
            }
            case Spot.Shine:
                // Light on the ground in two soft steps, as a brush would lay it.
                return (1, 0.55f * Step(0.98f, 0.84f, r) + 0.45f * Step(0.62f, 0.5f, r));
            case Spot.Crest:
                // The crest of a wave gets thinner towards both ends.
                var crest = 0.24f * (1 - p.X * p.X);
                return (1, Step(crest, crest * 0.5f, MathF.Abs(p.Y - 0.45f + 0.9f * p.X * p.X)));
            case >= Spot.AimSign:
            {
                const float scale = 1.24f, edge = 0.17f;
                var (shade, cover) = Sign(spot, p * scale);
                var around = cover;
                for (var i = 0; i < 12 && around < 1; i++)
                {
                    var (s, c) = MathF.SinCos(i * MathF.Tau / 12);
                    around = MathF.Max(around, Sign(spot, (p + new Vector2(c, s) * edge) * scale).Cover);
                }
                return (around <= 0 ? 0 : (shade * cover + 0.07f * (around - cover)) / around, around);
            }
            case Spot.Splat:
            {
                var edge = 0.72f + 0.10f * MathF.Sin(turn * 3 + 0.6f) + 0.06f * MathF.Sin(turn * 5 + 2);
                return (0.8f + 0.2f * Step(0.5f, 0.1f, (p - new Vector2(-0.14f, 0.16f)).Length()), Step(edge, edge - 0.38f, r));
            }
            default:
            {
                // The rock has seven corners, three faces and a dark edge.
                var sector = MathF.Floor((turn + MathF.PI) / MathF.Tau * 7);
                var middle = (sector + 0.5f) / 7 * MathF.Tau - MathF.PI;
                var edge = 0.74f * (0.86f + 0.14f * MathF.Sin(sector * 2.4f)) / MathF.Cos(turn - middle) * MathF.Cos(MathF.PI / 7);
                return (r > edge * 0.8f ? 0.22f : p.Y > 0.15f - p.X * 0.4f ? 1 : p.X > 0.1f ? 0.62f : 0.8f, Step(edge, edge - 0.05f, r));
            }
        }
    }
}
