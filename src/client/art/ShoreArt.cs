using Engine;

namespace Art;

/// <summary>Builds what lies in the water and at its edge.</summary>
internal static class ShoreArt
{
    /// <summary>Builds a boat with a sail along the x axis.</summary>
    internal static void Sailboat(Solid s, Land land)
    {
        Boat(s, land);
        Paint cloth = new(Color.Rgb(0xF2E6C8).Mix(land.Around, 0.08f), Brushwork.Leafy), band = new(Color.Rgb(0xE0A23C).Mix(land.Around, 0.08f), Brushwork.Leafy);
        s.Limb(TownArt.Wood(land), new(0.3f, 0.2f, 0), new(0.3f, 3.3f, 0), 0.12f, 0.08f, 6);
        foreach (var (from, to, paint) in new[] { (0f, 0.4f, cloth), (0.4f, 0.65f, band), (0.65f, 1f, cloth) })
            s.Sheet(paint, paint, 4, 2, 0.06f, (u, v) => from + (to - from) * v is var up ? new(0.2f - u * 2.2f * (1.12f - up), 1 + up * 2.1f, 0.4f * MathF.Sin(u * 3) * (1 - up)) : default);
    }

    /// <summary>Builds a raft of logs with a barrel and a box on it.</summary>
    internal static void Raft(Solid s, Land land)
    {
        var wood = Color.Rgb(0xB98A58).Mix(land.Around, 0.12f);
        // Its shadow lies on the water, away from the sun, and small waves break around it.
        s.Loft(new(land.Water.Dark(0.45f), 0.1f, 0.02f), 16, new(0, 2.15f, 1.6f, 5, -0.3f, 0.3f), new(0.02f, 2.15f, 1.6f, 5, -0.3f, 0.3f));
        static Vector3[] Wave(float away, float rough) => [.. Enumerable.Range(0, 48).Select(i =>
        {
            var ((z, x), far) = (MathF.SinCos(i * MathF.Tau / 48), away + rough * MathF.Sin(i * MathF.Tau / 48 * 9));
            return new Vector3(MathF.Sign(x) * MathF.Sqrt(MathF.Abs(x)) * (1.95f + far) - 0.05f, 0.04f, MathF.Sign(z) * MathF.Sqrt(MathF.Abs(z)) * (1.4f + far));
        })];
        s.Skin(new(land.Water.Mix(Color.Rgb(0xE4F6FF), 0.6f), 0.1f, 0.05f), Wave(0.34f, 0.07f), Wave(0.21f, -0.04f));
        for (var i = 0; i < 5; i++) s.Limb(new(wood.Dark(i % 2 * 0.14f), Brushwork.Leafy), new(-1.9f + i % 2 * 0.2f, 0.1f, (i - 2) * 0.56f), new(1.8f + i % 2 * 0.2f, 0.1f, (i - 2) * 0.56f), 0.3f, 0.3f, 7);
        foreach (var x in new[] { -1.3f, 1.3f }) s.Block(new(wood.Dark(0.3f), Brushwork.Leafy), new(x, 0.32f, 0), 0.26f, 0.14f, 2.8f, 0.03f);
        using (s.At(new(0, 0.36f, 0), scale: 0.85f)) TownArt.Stores(s, land);
    }

    /// <summary>Builds a rowing boat along the x axis.</summary>
    internal static void Boat(Solid s, Land land)
    {
        Paint wood = new(Color.Rgb(0x7A5438).Mix(land.Side, 0.25f), 0), pale = new(Color.Rgb(0xB08A5C).Mix(land.Around, 0.25f), 0), dark = new(wood.Color.Dark(0.4f), 0);
        static Vector3[] Hull(float size, float y) => [.. Enumerable.Range(0, 16).Select(i => MathF.SinCos(i * MathF.Tau / 16) is var (a, b) ? new Vector3(2.3f * b * size, y + 0.22f * b * b * y, 0.95f * a * (size - 0.12f * b * b)) : default)];
        s.Skin(wood, Hull(0.78f, -0.2f), Hull(1, 0.62f));
        s.Skin(pale, Hull(1, 0.62f), Hull(0.86f, 0.64f));
        s.Skin(dark, Hull(0.86f, 0.64f), Hull(0.7f, 0.2f), Hull(0.14f, 0.2f));
        foreach (var x in new[] { -0.9f, 0.5f }) s.Block(pale, new(x, 0.42f, 0), 0.42f, 0.12f, 1.45f, 0.03f);
        s.Limb(pale, new(-1.5f, 0.7f, 0.3f), new(1.4f, 0.75f, -0.5f), 0.07f, 0.07f, 5);
    }

    /// <summary>Builds a jetty along the x axis, from the origin outwards. Its planks are uneven, and one is missing.</summary>
    internal static void Jetty(Solid s, Land land, float length, Random dice)
    {
        var wood = TownArt.Wood(land).Color;
        for (var i = 0; i * 0.62f < length; i++)
            if (i != 4) s.Block(new(wood.Light(dice.NextSingle() * 0.16f), 0), new(i * 0.62f, 0, dice.NextSingle() * 0.16f), 0.54f, 0.16f, 2.1f, 0.03f);
        for (var x = 0.9f; x < length; x += 2.1f)
            foreach (var z in new[] { -1.05f, 1.05f }) s.Limb(new(wood.Dark(0.25f), 0), new(x, -1.4f, z), new(x, 0.65f, z), 0.2f, 0.18f, 7);
    }

    /// <summary>Builds a lantern of wrought iron on a foot of stone. Its light is always on. The glass is wider than the roof, which would hide the light from above.</summary>
    internal static void Lantern(Solid s, Land land)
    {
        Paint stone = new(land.Stone.Light(0.2f), 0), iron = new(Color.Rgb(0x4A4E62), Brushwork.Leafy), edge = new(Color.Rgb(0x8E8A94), Brushwork.Leafy);
        s.Block(stone, default, 0.95f, 0.4f, 0.95f, 0.08f, 0.85f);
        s.Limb(iron, new(0, 0.3f, 0), new(0, 1.6f, 0), 0.13f, 0.09f, 8);
        s.Ball(edge, new(0, 0.95f, 0), 0.17f, 0.09f, 0.17f, 8);
        // Two scrolls carry the cage.
        s.Both(_ => s.Horn(iron, 0.07f, 0.04f, new(0.04f, 1.05f, 0), new(0.36f, 1.15f, 0), new(0.5f, 1.4f, 0), new(0.36f, 1.56f, 0), new(0.25f, 1.44f, 0)));
        s.Loft(iron, 6, new(1.55f, 0.3f, 0.3f), new(1.68f, 0.42f, 0.42f), new(1.74f, 0.4f, 0.4f));
        s.Loft(new(Color.Rgb(0xFFC860), 0, 0.8f), 6, new(1.72f, 0.36f, 0.36f), new(2.6f, 0.56f, 0.56f), new(2.82f, 0.3f, 0.3f));
        s.Ball(new(Color.Rgb(0xFFF6D0), 0, 1), new(0, 2.2f, 0.4f), 0.16f, 0.27f, 0.12f, 8);
        for (var i = 0; i < 6; i++)
            using (s.At(default, yaw: i * 60))
                s.Horn(iron, 0.05f, 0.05f, new(0, 1.7f, 0.39f), new(0, 2.6f, 0.59f), new(0, 2.84f, 0.32f));
        s.Loft(iron, 6, new(2.8f, 0.38f, 0.38f), new(2.88f, 0.38f, 0.38f), new(3.1f, 0.1f, 0.1f));
        s.Ball(edge, new(0, 3.18f, 0), 0.11f, 0.12f, 0.11f, 8);
    }

    /// <summary>Builds a clump of reeds with a few dark heads.</summary>
    internal static void Reeds(Solid s, Land land, float size, Random dice)
    {
        for (var i = 0; i < 11; i++)
        {
            var (sin, cos) = MathF.SinCos(i * 2.4f);
            var (far, high) = (0.14f * MathF.Sqrt(i + 1) * 1.5f * size, (1.3f + dice.NextSingle() * 0.9f) * size);
            Vector3 foot = new(cos * far, -0.3f, sin * far * 1.5f), tip = foot + new Vector3(cos * 0.35f, high, sin * 0.55f);
            s.Horn(new(land.Leaf.Dark(i % 3 * 0.12f), 0), 0.11f * size, 0.03f, foot, (foot + tip) / 2 + new Vector3(0, 0.16f, 0), tip);
            if (i % 4 == 0) s.Limb(new(Color.Rgb(0x6A4630).Mix(land.Side, 0.3f), 0), tip - new Vector3(0, 0.3f, 0), tip + new Vector3(0, 0.2f, 0), 0.12f * size, 0.1f * size, 6);
        }
    }

    /// <summary>Builds a piece of drifting ice.</summary>
    internal static void Floe(Solid s, Land land, float size, Random dice)
    {
        var form = Enumerable.Range(0, 7).Select(i => MathF.SinCos((i + dice.NextSingle() * 0.6f) * MathF.Tau / 7) is var (a, b) && size * (0.78f + dice.NextSingle() * 0.35f) is var r ? new Vector3(b * r, 0, a * r * 1.35f) : default).ToArray();
        Vector3[] Line(float wide, float y) => [.. form.Select(p => p * wide + new Vector3(0, y, 0))];
        var ice = Color.Rgb(0xA9C2D6).Mix(land.Around, 0.2f);
        s.Skin(new(ice.Mix(land.Water, 0.45f), 0), Line(1.04f, -0.3f), Line(1, 0.16f));
        s.Skin(new(ice.Mix(land.Water, 0.2f), Brushwork.Leafy), Line(1, 0.16f), Line(0.9f, 0.22f), Line(0.01f, 0.22f));
    }

    /// <summary>Builds broad leaves that float on still water.</summary>
    internal static void Lilies(Solid s, Land land, Random dice)
    {
        for (var i = 0; i < 5; i++)
            using (s.At(new(MathF.Sin(i * 2.2f) * 0.9f, 0, MathF.Cos(i * 2.2f) * 1.3f), yaw: dice.Next(360)))
                s.Loft(new(land.Leaf.Mix(land.Water, 0.35f).Dark(0.1f + i % 2 * 0.14f), Brushwork.Leafy), 9, new(0, 0.6f, 0.5f), new(0.06f, 0.62f, 0.52f), new(0.07f, 0.02f, 0.02f));
    }
}
