using Engine;

namespace Art;

// Trades that are known on the board by their shadows alone: who mows or conjures. All places are as the player sees them on an idle figure.
internal partial class UnitBuilder
{
    /// <summary>The steel of blades: white ones would be taken for wings, or for the light rim of a tile.</summary>
    private static readonly Paint _blade = new(Color.Rgb(0x6C82AA), 0.3f);

    private static readonly Paint _hilt = new(Color.Rgb(0xFFB62E), 0.1f), _handle = new(Color.Rgb(0x4A4658), 0.2f);

    /// <summary>Whether the figure has the body of its trade, and not that of a person who holds something.</summary>
    private bool IsStalker => _isSmall && _look.Oddity == Oddity.None && _look.Plan != Plan.Beast && _look.Trade is Trade.Reaper or Trade.Caster;

    private void Stalker()
    {
        if (_look.Trade == Trade.Reaper) Mowing();
        else Conjuring();
    }

    /// <summary>Builds a cloak that is narrow at the ground, beside a scythe with a blade as large as itself.</summary>
    private void Mowing()
    {
        const float hip = 0.66f;
        On(Root, new(0, hip, 0));
        var middle = Seen(-0.16f, 0, 0);
        // The end of the cloak trails towards the player, who would not see it below the belt.
        _s.Horn(_low, 0.50f, 0.10f, middle + new Vector3(0, hip, 0), middle + Seen(0.02f, 0.44f, 0.34f), middle + Seen(-0.04f, 0.24f, 0.62f), middle + Seen(-0.26f, 0.12f, 0.86f));
        using (_s.At(middle + new Vector3(0, hip, 0))) Trunk(0.68f, 0.74f);
        On(Back, middle + new Vector3(0, 1.3f, -0.3f));
        HeadAt(middle + new Vector3(0, 1.84f, -0.06f), 0.58f);

        On(LeftArm, Seen(-0.60f, 1.20f, 0));
        Sleeve(Seen(-0.56f, 1.16f, 0), Seen(-0.84f, 0.62f, 0.26f));
        var hand = Seen(0.56f, 0.62f, 0.50f);
        On(RightArm, Seen(0.10f, 1.20f, 0));
        Sleeve(Seen(0.08f, 1.16f, 0.06f), hand);
        using var seen = _s.In(View(hand));
        _s.Limb(_handle, new(0, -0.62f, -0.04f), new(0.06f, 0.98f, -0.04f), 0.11f, 0.11f, 6);
        _s.Plate(_blade, 0.18f, 0.2f, 0.02f, new(-0.16f, 0.46f), new(0.36f, 0.34f), new(0.74f, 0.04f), new(1.16f, -0.50f), new(1.10f, 0.22f), new(0.74f, 0.68f), new(0.30f, 0.90f), new(-0.16f, 0.92f));
        Gleam(0.08f, new(0.02f, 0.80f), new(0.32f, 0.76f), new(0.68f, 0.56f), new(1.00f, 0.16f));
        Tip(new Vector3(0.8f, 0.4f, 0));
    }

    /// <summary>Builds a cone of a robe with wide sleeves, and a light that floats over one hand.</summary>
    private void Conjuring()
    {
        const float hip = 0.58f;
        On(Root, new(0, hip, 0));
        _s.Loft(Coat, 16, new(0.16f, 0.90f, 0.84f), new(hip, 0.52f, 0.48f), new(hip + 0.16f, 0.40f, 0.36f));
        _s.Loft(_leg, 16, new(0, 0.94f, 0.88f), new(0.10f, 0.92f, 0.86f));
        // A broad hem, and a stole that hangs down to it.
        _s.Loft(Accent, 16, new(0.08f, 0.95f, 0.89f), new(0.30f, 0.86f, 0.80f), new(0.32f, 0.78f, 0.72f));
        _s.Horn(Accent, 0.17f, 0.17f, Seen(0.06f, 0.92f, 0.34f), Seen(0.06f, 0.60f, 0.50f), Seen(0.06f, 0.22f, 0.82f));
        using (_s.At(new(0, hip, 0))) Trunk(0.50f, 0.80f);
        On(Back, new(0, 1.2f, -0.3f));
        HeadAt(new(0, 1.52f, -0.06f), 0.58f);
        foreach (var way in new[] { 1, -1 })
        {
            var hand = way > 0 ? Seen(1.16f, 0.42f, 0.50f) : Seen(-1.08f, 0.42f, 0.34f);
            var shoulder = Seen(way * 0.30f, 0.98f, 0.10f);
            On(way > 0 ? RightArm : LeftArm, shoulder);
            _s.Horn(SleevePaint, 0.18f, 0.36f, shoulder, Vector3.Lerp(shoulder, hand, 0.5f), Vector3.Lerp(shoulder, hand, 0.86f));
            Hand(shoulder, hand, 0.24f);
            if (way < 0) continue;
            using var seen = _s.In(View(hand));
            using (_s.At(new(0.14f, 0.62f, 0.30f)))
            {
                _s.Plate(new(Color.Rgb(0xFFC81E), 0, 0.9f), 0.24f, 0.2f, 0.02f, [.. Enumerable.Range(0, 8).Select(i => MathF.SinCos(i * MathF.Tau / 8) is var (y, x) ? new Vector2(x, y) * (i % 2 == 0 ? 0.60f : 0.30f) : default)]);
                _s.Ball(new(Color.Rgb(0xFFFBE0), 0, 1), new(0, 0, 0.10f), 0.20f, 0.20f, 0.16f, 10);
            }
            Tip(new Vector3(0.1f, 0.6f, 0));
        }
    }

    /// <summary>Returns the place from which +X leads ahead, +Y up in the picture, and +Z to the player.</summary>
    private Matrix4x4 View(Vector3 at) => Solid.Axes(at, Seen(1, 0, 0), Seen(0, RiseSeen, -DepthSeen), Seen(0, DepthSeen, RiseSeen));

    private void HeadAt(Vector3 at, float size)
    {
        On(Skull, at - new Vector3(0, 0.30f, 0));
        using (_s.At(at, pitch: -LooksUp, scale: size / 0.40f)) Helmet();
    }

    private void Sleeve(params ReadOnlySpan<Vector3> path)
    {
        _s.Horn(SleevePaint, 0.21f, 0.18f, path);
        Hand(path[^2], path[^1], 0.25f);
    }
}
