using Engine;

namespace Art;

// Bodies that say their names
partial class UnitBuilder
{
    /// <summary>Wider than the shoulders and higher than the head, so that it shows from before too.</summary>
    void Shell(float top)
    {
        Paint horn = new(Color.Rgb(0xB9813A), 0.5f), seam = new(Color.Rgb(0x4A2C1A), 0.2f);
        using var place = s.At(new(0, top * 0.90f, -0.72f), pitch: -8);
        s.Ball(seam, default, 1.36f, 1.36f, 0.50f, 14);
        var rim = new Vector3[17];
        for (var i = 0; i < rim.Length; i++) rim[i] = new Vector3(MathF.Cos(i * MathF.Tau / 16), MathF.Sin(i * MathF.Tau / 16), 0) * 1.34f;
        s.Horn(bone, 0.11f, 0.11f, rim);
        s.Ball(horn, new(0, 0, -0.40f), 0.44f, 0.44f, 0.20f, 8);
        for (var i = 0; i < 7; i++)
            using (s.At(default, roll: i * 360f / 7))
            using (s.At(new(0, 0.84f, 0))) s.Plate(horn, 0.92f, 0.2f, 0.03f, Polygon(6, 0.40f));
    }

    void Belly(float top)
    {
        using var place = s.At(new(0, top * 0.36f, 0.26f));
        s.Ball(new(Color.Rgb(0xA88CC4), 0.5f), default, 1.02f, 0.90f, 0.98f, 14);
        // The sores of a spore: both burst.
        foreach (var (yaw, pitch) in new[] { (0, -38), (-42, -14), (38, -10), (-6, 12), (80, -24), (-84, -20) })
            using (s.At(default, yaw: yaw, pitch: pitch)) s.Ball(new(Color.Rgb(0xFF6A2E), 0, 1), new(0, 0, 0.92f), 0.20f, 0.20f, 0.11f, 8);
    }

    void SpiderLegs(float top) => s.Both(_ =>
    {
        for (var i = 0; i < 3; i++)
        {
            var knee = new Vector3(0.78f + i * 0.36f, top + 1.30f - i * 0.48f, -0.62f);
            s.Limb(trim, new(0.22f, top - i * 0.2f, -0.42f), knee, 0.14f, 0.12f, 6);
            s.Horn(trim, 0.15f, 0.02f, knee, knee + new Vector3(0.36f, -0.04f, 0.3f), knee + new Vector3(0.48f, -0.56f, 0.7f));
        }
    });

    /// <summary>With spikes, and on both sides what is left of the chains.</summary>
    void Collar()
    {
        using (s.At(new(0, 1.34f, 0.70f), pitch: 64))
        {
            s.Loft(dark, 10, new(-0.12f, 0.42f, 0.42f), new(0.12f, 0.40f, 0.40f));
            for (var i = 0; i < 8; i++) using (s.At(default, yaw: i * 45)) s.Horn(bone, 0.09f, 0.01f, new(0, 0, 0.38f), new(0, 0, 0.52f), new(0, 0, 0.68f));
        }
        s.Both(_ => { using (s.At(new(0.40f, 1.26f, 0.62f), roll: 14)) Links(4, 0.27f); });
    }

    void Pebble()
    {
        // Small as it is, it has to look over its bars.
        using var size = s.At(default, scale: 2);
        On(Root, new(0, 0.5f, 0));
        Paint rock = new(Color.Rgb(0xB4AE9E), 0.15f);
        s.Loft(rock, 8, new(0.22f, 0.36f, 0.34f, 3), new(0.56f, 0.60f, 0.52f, 2.6f), new(1.0f, 0.52f, 0.46f, 3, Dx: -0.04f), new(1.24f, 0.24f, 0.24f, 3, Dx: -0.08f));
        s.Ball(new(Color.Rgb(0x7C9A50), 0.05f), new(-0.10f, 1.18f, -0.04f), 0.34f, 0.14f, 0.30f, 8);
        s.Both(_ => { s.Ball(dark, new(0.20f, 0.86f, 0.46f), 0.15f, 0.15f, 0.08f, 6); Eye(0.20f, 0.86f, 0.52f, 0.08f); });
        Still(0.7f);
        s.Both(side =>
        {
            On(side > 0 ? LeftLeg : RightLeg, new(0.24f, 0.3f, 0));
            s.Block(low, new(0.26f, 0, 0.08f), 0.32f, 0.30f, 0.46f, 0.07f, 0.7f);
        });
    }
}
