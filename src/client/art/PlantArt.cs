using Engine;

namespace Art;

/// <summary>Builds bushes and trees. Each has few large forms: a dark foot and a head that the sun lights, as many small balls look like fruit.</summary>
internal static class PlantArt
{
    private static readonly Color _sun = Color.Rgb(0xE6D86A), _bark = Color.Rgb(0x5E4634);

    /// <summary>Builds a bush of broad leaves: dark ones that hang outwards, and paler ones above them that catch the sun.</summary>
    internal static void Bush(Solid s, Land land, Vector3 at, float size, Random dice)
    {
        using var place = s.At(at, yaw: dice.Next(360), scale: size);
        for (var i = 0; i < 6; i++) Leaf(s, land.Leaf.Dark(0.04f + i % 2 * 0.1f), i * 60 + dice.Next(-8, 9), 52, 1.3f, 0.44f);
        for (var i = 0; i < 4; i++) Leaf(s, land.Leaf.Mix(_sun, 0.2f + i % 2 * 0.14f), i * 90 + 20 + dice.Next(-8, 9), 22, 1.35f, 0.4f);
    }

    /// <param name="around">The direction in which the leaf grows, in degrees.</param>
    /// <param name="lean">How far it leans outwards, in degrees.</param>
    private static void Leaf(Solid s, Color color, float around, float lean, float length, float wide)
    {
        using var place = s.At(default, yaw: around, pitch: lean);
        s.Loft(new(color, 0), 6, new(-0.05f, 0.1f, 0.06f), new(length * 0.5f, wide, 0.07f, Dz: 0.05f), new(length * 0.78f, wide * 0.7f, 0.05f, Dz: 0.16f), new(length, 0.03f, 0.02f, Dz: 0.34f));
    }

    internal static void Tree(Solid s, Land land, Vector3 at, float size, Random dice)
    {
        using var place = s.At(at, yaw: dice.Next(360));
        var lean = new Vector3(dice.NextSingle() * 0.3f - 0.15f, 1.1f, dice.NextSingle() * 0.3f - 0.15f) * size;
        s.Limb(new(_bark, 0), default, lean, 0.2f * size, 0.13f * size, 6);
        Crown(s, land.Leaf.Dark(0.08f), lean * 0.75f, size * 1.05f, size * 1.3f, dice);
        Crown(s, land.Leaf, lean * 0.75f + new Vector3(0.55f, -0.05f, 0.5f) * size, size * 0.62f, size * 0.75f, dice);
    }

    /// <summary>Builds a fir with snow on its boughs.</summary>
    internal static void Fir(Solid s, Land land, Vector3 at, float size, Random dice)
    {
        Paint needles = new(land.Leaf.Dark(0.3f), 0), snow = new(Color.Rgb(0xDCE6F2), 0.1f);
        using var place = s.At(at, yaw: dice.Next(360), scale: size);
        s.Limb(new(_bark, 0), default, new(0, 0.5f, 0), 0.15f, 0.13f, 6);
        for (var i = 0; i < 3; i++)
        {
            var (low, wide) = (0.35f + i * 0.62f, 0.98f - i * 0.24f);
            s.Loft(needles, 8, new(low, wide, wide, Fold: 0.16f), new(low + 0.45f, wide * 0.55f, wide * 0.55f, Fold: 0.1f));
            s.Loft(snow, 8, new(low + 0.24f, wide * 0.78f, wide * 0.78f, Fold: 0.2f), new(low + 0.85f, 0.05f, 0.05f));
        }
    }

    /// <summary>Builds the head of a tree: three layers of boughs, the higher the paler, with gaps in their edges.</summary>
    private static void Crown(Solid s, Color leaf, Vector3 at, float wide, float high, Random dice)
    {
        for (var i = 0; i < 3; i++)
        {
            var (low, reach) = (high * 0.3f * i, wide * (1.05f - i * 0.27f));
            using (s.At(at + new Vector3(dice.NextSingle() - 0.5f, 0, dice.NextSingle() - 0.5f) * (wide * 0.12f * i), yaw: dice.Next(360)))
                s.Loft(new(i == 0 ? leaf.Dark(0.2f) : leaf.Mix(_sun, i * 0.14f), 0), 16, new(low, reach * 0.7f, reach * 0.7f), new(low + high * 0.1f, reach, reach, Fold: 0.2f), new(low + high * 0.32f, reach * 0.72f, reach * 0.72f, Fold: 0.14f), new(low + high * 0.5f, reach * 0.2f, reach * 0.2f));
        }
    }
}
