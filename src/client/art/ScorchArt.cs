using System.Collections.Concurrent;
using Engine;

namespace Art;

/// <summary>Makes the glowing pit below a fire. Its edge shows what burns there: snow has melted, grass is singed, boards are charred, and earth is black with soot.</summary>
internal static class ScorchArt
{
    private enum Bed { Earth, Grass, Snow, Trench, Bridge }

    private static readonly Color _soot = Color.Rgb(0x3A2620), _burnt = Color.Rgb(0x6A3A28), _hot = Color.Rgb(0xA85A28), _glow = Color.Rgb(0xFF8A2E), _spark = Color.Rgb(0xFFC04A);
    private static readonly ConcurrentDictionary<(Bed, int Variation, int Form), Mesh> _made = [];

    /// <summary>Returns the burnt ground of a tile.</summary>
    /// <param name="form">Chooses the outline, so that neighbours differ.</param>
    internal static Mesh Of(string theme, string tileId, int style, int variation, int form)
    {
        var bed = tileId switch
        {
            "Trench" => Bed.Trench, "Bridge" => Bed.Bridge, _ when Land.Get(theme).HasSnow => Bed.Snow,
            // Meadows have grass as their first ground, and sand as their second.
            _ => theme.ToLowerInvariant() switch { "temperate" => style != TileArt.SecondGround, "voyamere" or "mars" => false, _ => style == TileArt.SecondGround } ? Bed.Grass : Bed.Earth,
        };
        return _made.GetOrAdd((bed, bed is Bed.Trench or Bed.Bridge ? variation : 0, form), static it => Make(it.Item1, it.Variation, it.Form));
    }

    /// <summary>Returns burnt ground that fits everywhere.</summary>
    internal static Mesh Plain() => _made.GetOrAdd((Bed.Earth, 0, 0), static _ => Make(Bed.Earth, 0, 0));

    private static Mesh Make(Bed bed, int variation, int form)
    {
        var (shape, dice) = (new LightShape(), new Random(7 + form));
        switch (bed)
        {
            case Bed.Snow: Melted(shape, form); break;
            case Bed.Grass: Singed(shape, form, dice); break;
            case Bed.Earth: Rings(shape, form, 0.05f, (0, _glow, 0.95f), (0.8f, _hot, 0.88f), (1.2f, _burnt, 0.82f), (1.35f, _glow, 0.55f)); break;
            default: Charred(shape, bed == Bed.Bridge, TileArt.BoardsOf(variation)); break;
        }
        // The light of the fire reaches nearly to the rim of the tile.
        Rings(shape, form, 0.05f, (1.35f, _glow, 0.55f), (1.85f, _glow, 0));
        var high = bed == Bed.Bridge ? 0.16f : 0.07f;
        if (bed is Bed.Trench or Bed.Bridge) Rings(shape, form, high, (0, _glow, 0.7f), (0.4f, _glow, 0.45f), (0.85f, _glow, 0));
        for (var i = 0; i < 9; i++)
        {
            var (at, size) = (TileArt.Corner(i * 2.4f) * (0.3f + dice.NextSingle()) + new Vector3(0, high + 0.01f, 0), 0.03f + dice.NextSingle() * 0.03f);
            shape.Fill([.. Enumerable.Range(0, 6).Select(k => at + TileArt.Corner(k) * size)], at, _spark, _glow);
        }
        return shape.Build("Scorch");
    }

    /// <summary>Adds rings of colour around each other, each given by its radius.</summary>
    private static void Rings(LightShape shape, int form, float high, params ReadOnlySpan<(float Radius, Color Color, float Cover)> rings)
    {
        var middle = new Vector3(0, high, 0);
        for (var i = 1; i < rings.Length; i++)
        {
            var (from, to) = (rings[i - 1], rings[i]);
            var (near, far) = (from.Color.WithAlpha(from.Cover), to.Color.WithAlpha(to.Cover));
            if (from.Radius == 0) shape.Fill(Edge(to.Radius), middle, near, far);
            else shape.Band(Edge(from.Radius), Edge(to.Radius), near, far);
        }

        // Fire eats further into the ground on one side than on the other.
        Vector3[] Edge(float radius) =>
            [.. MarkArt.Blot(radius, 0.05f, default).Select((point, i) => middle + point * (0.94f + 0.13f * MathF.Sin(i * MathF.Tau / 18 + form * 2.1f) + 0.08f * MathF.Sin(i * MathF.Tau / 12 + form * 3.7f)))];
    }

    /// <summary>The snow has melted down to dark wet ground.</summary>
    private static void Melted(LightShape shape, int form)
    {
        var ground = Color.Rgb(0x34323C);
        Rings(shape, form, 0.05f, (0, _glow, 0.95f), (0.7f, _hot, 0.88f), (1.05f, _burnt, 0.84f), (1.2f, ground, 0.74f), (1.35f, _glow, 0.55f));
    }

    /// <summary>Charred twigs lie in the soot as they fell, between flakes of ash.</summary>
    private static void Singed(LightShape shape, int form, Random dice)
    {
        Color black = Color.Rgb(0x3C2C1E), twig = Color.Rgb(0x4A2E20), ash = Color.Rgb(0x9A948C);
        Rings(shape, form, 0.04f, (0, _glow, 0.9f), (0.7f, _hot, 0.85f), (1.1f, black, 0.72f), (1.35f, _glow, 0.55f));
        for (var i = 0; i < 7; i++)
        {
            var at = Around(i * 2.4f, 0.85f, 0.35f);
            shape.Fill([.. MarkArt.Blot(0.1f + dice.NextSingle() * 0.1f, 0.02f, default).Select(point => at + point * new Vector3(1.3f, 1, 0.8f))], at, ash.WithAlpha(0.85f), ash.WithAlpha(0.5f));
        }
        for (var i = 0; i < 7; i++)
        {
            var (at, turn, half) = (Around(i * 0.86f, 0.65f, 0.35f), dice.NextSingle() * 6, 0.16f + dice.NextSingle() * 0.14f);
            Twig(at, turn, half);
            Twig(at + TileArt.Corner(turn + 0.7f) * half * 0.5f, turn + 0.7f, half * 0.5f);
        }

        Vector3 Around(float turn, float from, float most) => TileArt.Corner(turn + dice.NextSingle() * 0.6f) * (from + dice.NextSingle() * most) + new Vector3(0, 0.05f, 0);

        void Twig(Vector3 at, float turn, float half)
        {
            Vector3 along = TileArt.Corner(turn) * half, across = TileArt.Corner(turn + 1.5f) * 0.05f;
            shape.Quad(at - along - across, at - along + across, at + along + across * 0.4f, at + along - across * 0.4f, twig, twig);
        }
    }

    /// <summary>The boards keep their places. They are black, and glow in the gaps.</summary>
    private static void Charred(LightShape shape, bool isBridge, float flow)
    {
        var (sin, cos) = MathF.SinCos(flow);
        var (high, step, half, far) = isBridge ? (0.1f, 0.38f, 0.165f, 1.38f) : (0.04f, 0.42f, 0.14f, 0.54f);
        // A bridge lies across the stream, and the boards of a trench across the way through it.
        Vector3 along = isBridge ? new(-sin, 0, cos) : new(cos, 0, sin), across = isBridge ? new(cos, 0, sin) : new(-sin, 0, cos);
        for (var i = -3; i <= 3; i++)
        {
            var cover = 0.86f - 0.2f * Math.Abs(i);
            Vector3 middle = along * (i * step) + new Vector3(0, high, 0), side = across * far;
            Color burnt = _soot.WithAlpha(cover), end = _soot.WithAlpha(cover * 0.6f);
            shape.Quad(middle - along * half, middle + along * half, middle + along * half + side, middle - along * half + side, burnt, end);
            shape.Quad(middle - along * half, middle + along * half, middle + along * half - side, middle - along * half - side, burnt, end);
            if (i == 3) break;
            var gap = middle + along * (step / 2);
            var hot = _glow.WithAlpha(cover * 0.8f);
            shape.Quad(gap - along * 0.05f - side * 0.8f, gap + along * 0.05f - side * 0.8f, gap + along * 0.05f + side * 0.8f, gap - along * 0.05f + side * 0.8f, hot, hot);
        }
    }
}
