using Engine;

namespace Art;

// Riders on the board: a light animal, seen from the side, which is one shape, and a rider with a large face and one weapon.
internal partial class UnitBuilder
{
    private void Horseman()
    {
        Mount();
        On(Back, new(0, 1.3f, -0.3f));
        const float seat = 0.78f, top = 0.62f;
        using (_s.At(Seen(-0.14f, seat, -0.04f)))
        {
            Trunk(top, 0.86f);
            // The boot on the near side shows that he sits astride.
            _s.Bone = Root;
            _s.Horn(SleevePaint, 0.20f, 0.17f, Seen(-0.10f, 0.02f, 0.34f), Seen(-0.08f, -0.16f, 0.56f), Seen(-0.14f, -0.40f, 0.60f));
            _s.Ball(_leather, Seen(-0.08f, -0.48f, 0.64f), 0.25f, 0.19f, 0.26f, 10);
            Vector3 left = Seen(0.56f, 0.20f, 0.40f), right = Pictured(-0.76f, 0.02f, 0.86f) - Seen(-0.14f, seat, -0.04f);
            foreach (var hand in new[] { left, right })
            {
                var shoulder = Seen(hand == left ? 0.36f : -0.36f, top - 0.10f, 0.06f);
                On(hand == left ? LeftArm : RightArm, shoulder);
                _s.Horn(SleevePaint, 0.20f, 0.18f, shoulder, (shoulder + hand) / 2 + new Vector3(0, -0.04f, 0), hand);
                _s.Ball(Palm, hand, 0.24f, 0.24f, 0.24f, 10);
            }
            On(Skull, new(0, top + 0.10f, 0));
            using (_s.At(new(0, top + 0.46f, -0.08f), pitch: -LooksUp, scale: 1.62f)) Helmet();
        }
        _s.Bone = RightArm;
        using (_s.In(Gripped(new(-0.76f, 0.02f, 0.80f), new(-1, 0.60f, 0), 0.92f)))
            if (_look.Weapon == Weapon.Spear) Lance();
            else if (IsAimed(_look.Weapon)) ShortGun();
            else ShortTool();
    }

    /// <summary>Builds the animal below a rider, of one light colour.</summary>
    private void Mount()
    {
        On(Root, new(0, 0.6f, 0));
        // Below a rider in white it is brown, or the two would be one heap.
        var isBrown = Strength(_helmet.Color) < 0.3f;
        Paint pelt = new(Color.Rgb(isBrown ? 0xC08A58 : 0xF0E6D0), 0.05f), shade = new(Color.Rgb(isBrown ? 0xE0BC90 : 0xD8C8A8), 0.05f), horn = new(Color.Rgb(isBrown ? 0xF0E6D0 : 0x9A6A40), 0.1f);
        using (_s.In(Solid.Along(Seen(-0.92f, 0.66f, 0.02f), Seen(0.72f, 0.70f, 0.22f))))
            _s.Loft(pelt, 14, new(0, 0.18f, 0.18f), new(0.16f, 0.38f, 0.38f), new(0.80f, 0.40f, 0.40f), new(1.36f, 0.40f, 0.40f), new(1.62f, 0.20f, 0.20f));
        _s.Limb(pelt, Seen(0.62f, 0.74f, 0.24f), Seen(0.96f, 0.76f, 0.42f), 0.30f, 0.26f);
        using (_s.At(Seen(1.02f, 0.76f, 0.48f)))
        {
            _s.Ball(pelt, default, 0.33f, 0.32f, 0.33f, 12);
            _s.Ball(shade, Seen(0.22f, -0.16f, 0.18f), 0.22f, 0.19f, 0.22f, 10);
            _s.Ball(_dark, Seen(0.10f, 0.08f, 0.30f), 0.07f, 0.09f, 0.07f, 8);
            _s.Horn(horn, 0.13f, 0.05f, Seen(-0.06f, 0.26f, 0.10f), Seen(-0.28f, 0.30f, 0.20f), Seen(-0.34f, 0.06f, 0.32f), Seen(-0.16f, -0.06f, 0.38f));
        }
        foreach (var (ahead, near, isLeft) in new[] { (0.58f, 0.52f, true), (-0.72f, 0.40f, false), (0.84f, 0.02f, false), (-0.46f, -0.16f, true) })
        {
            On(isLeft ? LeftLeg : RightLeg, Seen(0, 0.6f, 0));
            _s.Limb(pelt, Seen(ahead * 0.90f, 0.56f, near * 0.7f), Seen(ahead, 0.16f, near), 0.20f, 0.16f);
            _s.Ball(shade, Seen(ahead, 0.10f, near + 0.02f), 0.20f, 0.13f, 0.20f, 8);
        }
    }

    /// <summary>Builds a short lance with a broad head of light metal.</summary>
    private void Lance()
    {
        _s.Limb(_wood, new(0, -0.16f, 0), new(0, 0.30f, 0), 0.11f, 0.11f, 8);
        _s.Block(_brass, new(0, 0.20f, 0), 0.34f, 0.14f, 0.30f, 0.04f);
        _s.Plate(_spine, 0.18f, 0.10f, 0, new(-0.12f, 0.24f), new(0.12f, 0.24f), new(0.25f, 0.50f), new(0, 1.10f), new(-0.25f, 0.50f));
        using (_s.At(new(0, 0, 0.05f))) _s.Plate(_keen, 0.16f, 0.06f, 0, new(0, 0.24f), new(0.13f, 0.24f), new(0.27f, 0.50f), new(0, 1.12f));
        Tip(1.1f);
    }

    /// <summary>Builds the two horns on a rider's helmet.</summary>
    private void HelmetHorns()
    {
        using var low = _s.In(Matrix4x4.CreateScale(1, HatHeight, 1));
        _s.Both(_ => _s.Horn(_bone, 0.15f, 0.02f, new(0.26f, 0.26f, 0), new(0.44f, 0.38f, 0), new(0.50f, 0.56f, 0.04f), new(0.42f, 0.74f, 0.06f)));
    }
}
