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

    /// <summary>Builds one of the large trees around a board. They have few forms, as a wood consists of many of them.</summary>
    internal static void Great(Solid s, Land land, string theme, Random dice)
    {
        var leaf = land.Leaf.Mix(land.Side, dice.NextSingle() * 0.25f);
        s.Limb(new(_bark.Mix(land.Side, 0.3f), 0), default, new(0, 1.3f, 0), 0.24f, 0.2f, 6);
        if (theme is "arctic" or "mars") Pointed(s, leaf, theme == "arctic" ? Color.Rgb(0xC4D2E2).Mix(land.Around, 0.45f) : leaf.Mix(_sun, 0.2f));
        else if (theme == "voyamere")
        {
            s.Limb(new(land.Stone.Light(0.2f), 0), default, new(0, 2, 0), 0.3f, 0.22f, 6);
            s.Loft(new(leaf, 0), 10, new(1.7f, 0.9f, 0.9f), new(1.75f, 1.35f, 1.35f), new(2.3f, 1, 1), new(2.65f, 0.2f, 0.2f));
        }
        else Crown(s, leaf, new(0, 2, 0), 1.25f);
    }

    /// <summary>Builds a round head of leaves: a dark one, and a paler one in it that the sun lights.</summary>
    internal static void Crown(Solid s, Color leaf, Vector3 at, float size)
    {
        using var place = s.At(at, scale: size);
        s.Loft(new(leaf.Dark(0.12f), 0), 10, new(-0.75f, 0.5f, 0.5f), new(-0.35f, 0.95f, 0.95f), new(0.15f, 1, 1), new(0.3f, 0.8f, 0.8f));
        s.Loft(new(leaf.Mix(_sun, 0.14f), 0), 10, new(0.05f, 0.9f, 0.9f), new(0.2f, 0.92f, 0.92f, Dx: -0.06f), new(0.62f, 0.7f, 0.7f, Dx: -0.1f), new(0.86f, 0.25f, 0.25f, Dx: -0.12f));
    }

    private static void Pointed(Solid s, Color needles, Color top)
    {
        s.Loft(new(needles.Dark(0.12f), 0), 8, new(0.6f, 1.15f, 1.15f), new(2.1f, 0.5f, 0.5f));
        s.Loft(new(top, 0), 8, new(1.7f, 0.85f, 0.85f), new(3.5f, 0.04f, 0.04f));
    }
}
