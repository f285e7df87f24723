using Engine;

namespace Art;

// Special bodies, which are named after their form
internal partial class UnitBuilder
{
    /// <summary>The shell is wider than the shoulders and higher than the head, so that it is seen from the front too.</summary>
    private void Shell(float top)
    {
        Paint horn = new(Color.Rgb(0xB9813A), 0.5f), seam = new(Color.Rgb(0x4A2C1A), 0.2f);
        using var place = _s.At(new(0, top * 0.90f, -0.72f), pitch: -8);
        _s.Ball(seam, default, 1.36f, 1.36f, 0.50f, 14);
        var rim = new Vector3[17];
        for (var i = 0; i < rim.Length; i++) rim[i] = new Vector3(MathF.Cos(i * MathF.Tau / 16), MathF.Sin(i * MathF.Tau / 16), 0) * 1.34f;
        _s.Horn(_bone, 0.11f, 0.11f, rim);
        _s.Ball(horn, new(0, 0, -0.40f), 0.44f, 0.44f, 0.20f, 8);
        for (var i = 0; i < 7; i++)
            using (_s.At(default, roll: i * 360f / 7))
            using (_s.At(new(0, 0.84f, 0))) _s.Plate(horn, 0.92f, 0.2f, 0.03f, Polygon(6, 0.40f));
    }

    private void Belly(float top)
    {
        using var place = _s.At(new(0, top * 0.36f, 0.26f));
        _s.Ball(new(Color.Rgb(0xA88CC4), 0.5f), default, 1.02f, 0.90f, 0.98f, 14);
        // The belly has sores like those of a spore, as both burst.
        foreach (var (yaw, pitch) in new[] { (0, -38), (-42, -14), (38, -10), (-6, 12), (80, -24), (-84, -20) })
            using (_s.At(default, yaw: yaw, pitch: pitch)) _s.Ball(new(Color.Rgb(0xFF6A2E), 0, 1), new(0, 0, 0.92f), 0.20f, 0.20f, 0.11f, 8);
    }

    private void SpiderLegs(float top) => _s.Both(_ =>
    {
        for (var i = 0; i < 3; i++)
        {
            var knee = new Vector3(0.78f + i * 0.36f, top + 1.30f - i * 0.48f, -0.62f);
            _s.Limb(_trim, new(0.22f, top - i * 0.2f, -0.42f), knee, 0.14f, 0.12f, 6);
            _s.Horn(_trim, 0.15f, 0.02f, knee, knee + new Vector3(0.36f, -0.04f, 0.3f), knee + new Vector3(0.48f, -0.56f, 0.7f));
        }
    });

    /// <summary>The collar has spikes, and torn chains on both sides.</summary>
    private void Collar()
    {
        using (_s.At(new(0, 1.34f, 0.70f), pitch: 64))
        {
            _s.Loft(_dark, 10, new(-0.12f, 0.42f, 0.42f), new(0.12f, 0.40f, 0.40f));
            for (var i = 0; i < 8; i++) using (_s.At(default, yaw: i * 45)) _s.Horn(_bone, 0.09f, 0.01f, new(0, 0, 0.38f), new(0, 0, 0.52f), new(0, 0, 0.68f));
        }
        _s.Both(_ => { using (_s.At(new(0.40f, 1.26f, 0.62f), roll: 14)) Links(4, 0.27f); });
    }

    private void Pebble()
    {
        // The unit is small, so it is enlarged to be seen above its bars.
        using var size = _s.At(default, scale: 2);
        On(Root, new(0, 0.5f, 0));
        Paint rock = new(Color.Rgb(0xB4AE9E), 0.15f);
        _s.Loft(rock, 8, new(0.22f, 0.36f, 0.34f, 3), new(0.56f, 0.60f, 0.52f, 2.6f), new(1.0f, 0.52f, 0.46f, 3, Dx: -0.04f), new(1.24f, 0.24f, 0.24f, 3, Dx: -0.08f));
        _s.Ball(new(Color.Rgb(0x7C9A50), 0.05f), new(-0.10f, 1.18f, -0.04f), 0.34f, 0.14f, 0.30f, 8);
        _s.Both(_ => { _s.Ball(_dark, new(0.20f, 0.86f, 0.46f), 0.15f, 0.15f, 0.08f, 6); Eye(0.20f, 0.86f, 0.52f, 0.08f); });
        Still(0.7f);
        _s.Both(side =>
        {
            On(side > 0 ? LeftLeg : RightLeg, new(0.24f, 0.3f, 0));
            _s.Block(_low, new(0.26f, 0, 0.08f), 0.32f, 0.30f, 0.46f, 0.07f, 0.7f);
        });
    }
}
