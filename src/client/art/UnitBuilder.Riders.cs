using Engine;

namespace Art;

// Riders on the board: a light animal, seen from the side, which is one shape, and a rider with a large face and one weapon.
internal partial class UnitBuilder
{
    private void Horseman()
    {
        Mount();
        On(Back, new(0, 1.3f, -0.3f));
        const float seat = 1.00f, top = 0.44f;
        using (_s.At(Seen(-0.22f, seat, -0.04f)))
        {
            Trunk(top, 0.74f);
            // The boot on the near side shows that he sits astride.
            _s.Bone = Root;
            _s.Horn(SleevePaint, 0.20f, 0.17f, Seen(-0.10f, 0.02f, 0.34f), Seen(-0.08f, -0.16f, 0.56f), Seen(-0.14f, -0.40f, 0.60f));
            _s.Ball(_leather, Seen(-0.08f, -0.48f, 0.64f), 0.25f, 0.19f, 0.26f, 10);
            Vector3 left = Seen(0.56f, 0.20f, 0.40f), right = Pictured(-0.76f, 0.02f, 0.86f) - Seen(-0.22f, seat, -0.04f);
            foreach (var hand in new[] { left, right })
            {
                var shoulder = Seen(hand == left ? 0.36f : -0.36f, top - 0.10f, 0.06f);
                On(hand == left ? LeftArm : RightArm, shoulder);
                _s.Horn(SleevePaint, 0.20f, 0.18f, shoulder, (shoulder + hand) / 2 + new Vector3(0, -0.04f, 0), hand);
                Hand(shoulder, hand, 0.24f);
            }
            On(Skull, new(0, top + 0.10f, 0));
            using (_s.At(new(0, top + 0.42f, -0.08f), pitch: -LooksUp, scale: 1.42f)) Helmet();
        }
        _s.Bone = RightArm;
        using (_s.In(Gripped(new(-0.76f, 0.02f, 0.80f), new(-1, 0.60f, 0), 0.92f)))
            if (_look.Weapon == Weapon.Spear) Lance();
            else if (IsAimed(_look.Weapon)) ShortGun();
            else ShortTool();
    }

    /// <summary>Builds the animal below a rider, of one light colour. Its head is high before him, and its legs stand apart, so that all four are seen from above.</summary>
    private void Mount()
    {
        On(Root, new(0, 0.6f, 0));
        Paint pelt = new(Color.Rgb(0xEADCC0), 0.05f), hoof = new(Color.Rgb(0x7A5038), 0.1f), cloth = new(Color.Rgb(0xB03E56), 0.05f);
        using (_s.In(Solid.Along(Seen(-1.04f, 0.74f, 0.04f), Seen(0.74f, 0.80f, 0.14f))))
        {
            _s.Loft(pelt, 14, new(0, 0.16f, 0.16f), new(0.16f, 0.36f, 0.36f), new(0.80f, 0.34f, 0.34f), new(1.50f, 0.38f, 0.38f), new(1.78f, 0.18f, 0.18f));
            _s.Loft(cloth, 14, new(0.46f, 0.36f, 0.36f), new(0.48f, 0.41f, 0.41f), new(1.16f, 0.41f, 0.41f), new(1.18f, 0.36f, 0.36f));
        }
        _s.Horn(hoof, 0.15f, 0.08f, Seen(-1.00f, 0.86f, 0.06f), Seen(-1.22f, 0.78f, 0.12f), Seen(-1.26f, 0.40f, 0.24f));
        _s.Limb(pelt, Seen(0.60f, 0.88f, 0.16f), Seen(1.02f, 1.26f, 0.20f), 0.30f, 0.23f);
        _s.Horn(hoof, 0.15f, 0.10f, Seen(0.48f, 1.16f, 0.08f), Seen(0.72f, 1.42f, 0.12f), Seen(0.98f, 1.56f, 0.18f));
        using (_s.At(Seen(1.06f, 1.30f, 0.24f)))
        {
            _s.Limb(pelt, default, Seen(0.36f, -0.26f, 0.10f), 0.28f, 0.20f);
            _s.Ball(hoof, Seen(0.44f, -0.32f, 0.14f), 0.17f, 0.15f, 0.17f, 10);
            _s.Ball(_dark, Seen(0.10f, 0.02f, 0.24f), 0.07f, 0.09f, 0.07f, 8);
            _s.Horn(pelt, 0.11f, 0.02f, Seen(-0.06f, 0.20f, 0.10f), Seen(-0.10f, 0.36f, 0.12f), Seen(-0.06f, 0.50f, 0.12f));
        }
        foreach (var (ahead, near, isLeft) in new[] { (0.54f, 0.78f, true), (-0.92f, 0.70f, false), (0.98f, 0.44f, false), (-0.50f, 0.50f, true) })
        {
            On(isLeft ? LeftLeg : RightLeg, Seen(0, 0.6f, 0));
            _s.Limb(pelt, Seen(ahead * 0.82f, 0.62f, near * 0.3f), Seen(ahead, 0.18f, near), 0.19f, 0.13f);
            _s.Ball(hoof, Seen(ahead, 0.10f, near + 0.02f), 0.17f, 0.13f, 0.17f, 8);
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
