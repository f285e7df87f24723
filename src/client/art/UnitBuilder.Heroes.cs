using Engine;

namespace Art;

// Heroes whom everybody meets first. On the board each of them has an outline of its own, by which it would be known as a mere shadow, and one large weapon beside it.
internal partial class UnitBuilder
{
    /// <summary>Builds the figure of a hero with a stature. All places are as the player sees them.</summary>
    private void Hero()
    {
        On(Root, new(0, 0.7f, 0));
        On(Chest, new(0, 0.8f, 0));
        On(Back, Seen(-0.4f, 1, 0));
        switch (_look.Stature)
        {
            case Stature.Stork: Stork(); break;
            case Stature.Musketeer: Musketeer(); break;
            case Stature.Knight: Knight(); break;
            case Stature.Wardrobe: Wardrobe(); break;
            case Stature.Dancer: Dancer(); break;
            case Stature.Mantis: Mantis(); break;
            case Stature.Porter: Porter(); break;
            case Stature.Hermit: Hermit(); break;
            default: Pear(); break;
        }
    }

    /// <summary>Builds a round bird on long bare legs, with a broad tail.</summary>
    private void Stork()
    {
        Paint legs = new(Color.Rgb(0xFFB43A), 0.1f);
        HeroLeg(legs, new(0.10f, 0.75f, 0.20f), new(0.42f, 0.08f, 0.78f), 0.10f);
        HeroLeg(legs, new(-0.20f, 0.75f, 0.20f), new(-0.34f, 0.08f, 0.84f), 0.10f);
        _s.Bone = Back;
        using (_s.In(Broadside(Seen(-0.50f, 1.02f, 0), Seen(-0.90f, 0.30f, -0.30f)))) Fan(_glow with { Glow = 0.15f }, 3, 100, 0.62f, 0.98f);
        _s.Bone = Chest;
        using (_s.In(Solid.Along(Seen(-0.74f, 1.06f, 0), Seen(0.44f, 0.96f, 0.10f))))
            _s.Loft(Coat, 16, new(0, 0.16f, 0.16f), new(0.26f, 0.40f, 0.40f), new(0.66f, 0.54f, 0.52f), new(1.04f, 0.42f, 0.42f), new(1.22f, 0.14f, 0.14f));
        Sash(0.86f, 0.30f);
        HeroHead(0.16f, 1.58f, 1.34f);
        HeroArms(new(0.62f, 1.06f, 0.54f), new(0.02f, 1.02f, 0.60f), 0.15f);
        Point(Seen(0.02f, 1.02f, 0.60f), Seen(1, 0.12f, -0.04f), ShortGun, 1.12f);
    }

    /// <summary>Builds a slender figure with long legs apart, and a gun that is longer than the figure is high.</summary>
    private void Musketeer()
    {
        HeroLeg(Boots, new(0.12f, 0.90f, 0.05f), new(0.58f, 0.12f, 0.62f), 0.17f);
        HeroLeg(Boots, new(-0.12f, 0.90f, 0.05f), new(-0.58f, 0.12f, 0.66f), 0.17f);
        _s.Bone = Chest;
        _s.Loft(Coat, 16, new(0.66f, 0.46f, 0.42f), new(0.92f, 0.30f, 0.28f), new(1.32f, 0.36f, 0.32f), new(1.46f, 0.20f, 0.20f));
        Sash(0.90f, 0.31f);
        HeroHead(0, 1.68f, 1.26f);
        Vector3 hand = new(-0.34f, 0.82f, 0.50f);
        HeroArms(new(0.46f, 0.98f, 0.44f), hand, 0.15f);
        using (_s.In(Broadside(Seen(hand.X, hand.Y, hand.Z), Seen(1, 0.30f, -0.08f))))
        {
            _s.Plate(_wood, 0.26f, 0.14f, 0, new(-0.06f, -0.72f), new(0.40f, -0.76f), new(0.16f, 0), new(0.14f, 0.90f), new(-0.12f, 0.90f), new(-0.14f, 0));
            _s.Limb(_gunmetal, new(-0.06f, 0.30f, 0), new(-0.06f, 1.70f, 0), 0.13f, 0.13f, 8);
            _s.Loft(_trim, 8, new(1.62f, 0.14f, 0.14f), new(1.82f, 0.24f, 0.24f));
            Tip(1.85f);
        }
    }

    /// <summary>Builds a knight behind a shield as large as himself, with a cloak and a short sword.</summary>
    private void Knight()
    {
        HeroLeg(Boots, new(0.22f, 0.50f, 0.10f), new(0.32f, 0.16f, 0.64f), 0.20f);
        HeroLeg(Boots, new(-0.22f, 0.50f, 0.10f), new(-0.32f, 0.16f, 0.70f), 0.20f);
        _s.Bone = Chest;
        _s.Loft(Coat, 18, new(0.30f, 0.50f, 0.46f), new(0.80f, 0.48f, 0.44f), new(1.16f, 0.56f, 0.48f), new(1.30f, 0.30f, 0.26f));
        Sash(0.62f, 0.50f);
        HeroHead(-0.06f, 1.60f, 1.36f);
        var (shield, hand) = (Seen(0.74f, 0.66f, 0.56f), new Vector3(-0.84f, 0.50f, 0.44f));
        HeroArms(new(0.60f, 0.70f, 0.40f), hand, 0.19f);
        using (_s.In(Matrix4x4.CreateScale(0.70f, 0.82f, 0.70f) * Broadside(Seen(hand.X, hand.Y, hand.Z), Seen(-0.38f, 0.70f, -0.50f)))) ShortTool();
        _s.Bone = LeftArm;
        using (_s.In(Broadside(shield, Seen(0, 1, -0.50f))))
        {
            _s.Plate(new(Palette.Gold, 0.2f), 0.20f, 0.10f, 0, Polygon(12, 0.74f));
            using (_s.At(new(0, 0, 0.08f))) _s.Plate(new(Color.White, 0, 0.3f), 0.16f, 0.10f, 0.06f, Polygon(12, 0.54f));
            using (_s.At(new(0, 0, 0.16f))) _s.Plate(new(Color.Rgb(0x3D6FE0), 0.1f), 0.14f, 0.10f, 0, new(-0.14f, -0.50f), new(0.14f, -0.50f), new(0.14f, 0.50f), new(-0.14f, 0.50f));
        }
    }

    /// <summary>Builds a body as broad as it is high, with a sunken head, short legs, and fists that nearly reach the ground.</summary>
    private void Wardrobe()
    {
        HeroLeg(Boots, new(0.26f, 0.40f, 0.14f), new(0.34f, 0.14f, 0.66f), 0.22f);
        HeroLeg(Boots, new(-0.26f, 0.40f, 0.14f), new(-0.34f, 0.14f, 0.72f), 0.22f);
        _s.Bone = Chest;
        _s.Loft(Coat, 20, new(0.26f, 0.46f, 0.42f), new(0.62f, 0.58f, 0.52f, 2.4f), new(1.10f, 0.92f, 0.66f, 2.6f), new(1.30f, 0.84f, 0.60f, 2.6f), new(1.40f, 0.50f, 0.40f));
        Sash(0.50f, 0.54f);
        HeroHead(0, 1.50f, 1.22f);
        Vector3 left = new(-1.04f, 0.44f, 0.46f), right = new(1.04f, 0.44f, 0.46f);
        HeroArms(left, right, 0.27f);
        foreach (var hand in new[] { right, left })
        {
            var at = Seen(hand.X, hand.Y, hand.Z);
            _s.Bone = at.X > 0 ? LeftArm : RightArm;
            _s.Ball(new(Color.Rgb(0xE06A3A), 0.2f), at, 0.46f, 0.45f, 0.46f, 12);
            using var place = _s.In(Solid.Along(at, at + Seen(0, 0.61f, 0.79f)));
            Tip(0.4f);
        }
    }

    /// <summary>Builds a dancer with a narrow waist, a wide skirt and thin legs.</summary>
    private void Dancer()
    {
        HeroLeg(_visage, new(0.10f, 0.60f, 0.20f), new(0.34f, 0.08f, 0.76f), 0.13f);
        HeroLeg(_visage, new(-0.10f, 0.60f, 0.20f), new(-0.16f, 0.08f, 0.84f), 0.13f);
        _s.Bone = Root;
        _s.Loft(_trim, 18, new(0.54f, 0.72f, 0.72f), new(0.64f, 0.80f, 0.80f), new(0.98f, 0.24f, 0.24f));
        _s.Bone = Chest;
        _s.Loft(Coat, 14, new(0.88f, 0.25f, 0.25f), new(1.30f, 0.34f, 0.30f), new(1.44f, 0.18f, 0.18f));
        Sash(0.92f, 0.24f);
        HeroHead(0, 1.62f, 1.24f);
        Vector3 ahead = new(0.90f, 0.52f, 0.46f), behind = new(-0.74f, 1.06f, 0.20f);
        HeroArms(behind, ahead, 0.14f);
        Point(Seen(ahead.X, ahead.Y, ahead.Z), Seen(0.36f, 0.70f, -0.60f), ShortTool, 1.15f);
        _s.Bone = LeftArm;
        Point(Seen(behind.X, behind.Y, behind.Z), Seen(-0.44f, -0.50f, 0.60f), ShortTool, 1.15f);
    }

    /// <summary>Builds an upright insect with a striped hind part and two blades that are held open to both sides.</summary>
    private void Mantis()
    {
        HeroLeg(Stripes, new(0.26f, 0.56f, 0.20f), new(0.42f, 0.12f, 0.72f), 0.18f);
        HeroLeg(Stripes, new(-0.10f, 0.56f, 0.20f), new(-0.16f, 0.12f, 0.80f), 0.18f);
        _s.Bone = Back;
        using (_s.In(Solid.Along(Seen(0.06f, 0.88f, 0), Seen(-1.10f, 0.50f, 0.04f))))
        {
            _s.Loft(Coat, 16, new(0, 0.34f, 0.34f), new(0.34f, 0.50f, 0.50f), new(0.70f, 0.48f, 0.48f), new(1.06f, 0.30f, 0.30f), new(1.34f, 0.03f, 0.03f));
            _s.Loft(Stripes, 16, new(0.38f, 0.50f, 0.50f), new(0.40f, 0.54f, 0.54f), new(0.56f, 0.53f, 0.53f), new(0.58f, 0.48f, 0.48f));
            _s.Loft(Stripes, 16, new(0.76f, 0.46f, 0.46f), new(0.78f, 0.49f, 0.49f), new(0.94f, 0.42f, 0.42f), new(0.96f, 0.36f, 0.36f));
        }
        _s.Bone = Chest;
        _s.Loft(Coat, 16, new(0.42f, 0.34f, 0.32f), new(0.66f, 0.38f, 0.36f), new(1.14f, 0.42f, 0.38f), new(1.34f, 0.24f, 0.24f));
        HeroHead(0.06f, 1.56f, 1.50f, MantisHead);
        Vector3 ahead = new(0.90f, 0.34f, 0.56f), behind = new(-0.88f, 0.34f, 0.62f);
        HeroArms(behind, ahead, 0.16f, Stripes);
        foreach (var hand in new[] { ahead, behind })
        {
            var way = MathF.Sign(hand.X);
            _s.Bone = way > 0 ? RightArm : LeftArm;
            using var place = _s.In(Matrix4x4.CreateScale(way, 1, 1) * Broadside(Seen(hand.X, hand.Y, hand.Z), Seen(way * 0.20f, 0.61f, -0.79f)));
            _s.Block(_hilt, new(0, 0.14f, 0), 0.64f, 0.17f, 0.32f, 0.04f);
            using (_s.At(new(0, 0.26f, 0))) Crescent(1.16f, 0.28f, -0.12f);
            Tip(1.0f);
        }
    }

    /// <summary>The dark colour of the mantis' limbs, stripes and feelers.</summary>
    private Paint Stripes => new(Toned(_main.Color, 0.42f), 0.1f);

    /// <summary>Builds a head that is widest at its large eyes, with feelers.</summary>
    private void MantisHead()
    {
        _s.Loft(_helmet, 14, new(-0.42f, 0.10f, 0.12f), new(-0.24f, 0.24f, 0.28f), new(0.06f, 0.40f, 0.34f), new(0.24f, 0.34f, 0.30f), new(0.36f, 0.12f, 0.12f));
        _s.Both(_ =>
        {
            using (_s.At(default, scale: 1.4f)) Eyeball(0.18f, 0.05f, 0.22f, 1);
            _s.Horn(Stripes, 0.07f, 0.05f, new(0.10f, 0.28f, 0.04f), new(0.20f, 0.48f, 0), new(0.42f, 0.56f, 0.06f));
            _s.Horn(_bone, 0.07f, 0.02f, new(0.09f, -0.32f, 0.20f), new(0.11f, -0.42f, 0.28f), new(0.03f, -0.48f, 0.30f));
        });
    }

    /// <summary>Builds a small figure under a tank that is larger than itself, with a gun like a funnel.</summary>
    private void Porter()
    {
        HeroLeg(Boots, new(0.16f, 0.34f, 0.16f), new(0.30f, 0.14f, 0.66f), 0.20f);
        HeroLeg(Boots, new(-0.16f, 0.34f, 0.16f), new(-0.26f, 0.14f, 0.72f), 0.20f);
        _s.Bone = Back;
        using (_s.At(Seen(-0.66f, 0.40f, -0.10f), scale: 1))
        {
            _s.Loft(_gunmetal, 14, new(0, 0.34f, 0.34f), new(0.12f, 0.46f, 0.46f), new(0.96f, 0.46f, 0.46f), new(1.12f, 0.28f, 0.28f));
            _s.Loft(_charge with { Glow = 0.6f }, 14, new(0.34f, 0.47f, 0.47f), new(0.38f, 0.50f, 0.50f), new(0.68f, 0.50f, 0.50f), new(0.72f, 0.47f, 0.47f));
        }
        _s.Bone = Chest;
        _s.Loft(Coat, 16, new(0.24f, 0.46f, 0.42f), new(0.50f, 0.50f, 0.46f), new(0.92f, 0.28f, 0.26f));
        Sash(0.40f, 0.50f);
        HeroHead(0.12f, 1.18f, 1.40f);
        Vector3 hand = new(0.06f, 0.40f, 0.80f);
        HeroArms(new(0.52f, 0.50f, 0.72f), hand, 0.16f);
        using (_s.In(Broadside(Seen(hand.X, hand.Y, hand.Z), Seen(1, 0.16f, -0.10f))))
        {
            _s.Loft(_wood, 10, new(-0.40f, 0.20f, 0.16f), new(0.34f, 0.16f, 0.16f));
            _s.Loft(new(Palette.Gold, 0.3f), 12, new(0.30f, 0.18f, 0.18f), new(0.80f, 0.22f, 0.22f), new(1.24f, 0.48f, 0.48f), new(1.30f, 0.46f, 0.46f));
            _s.Loft(_dark, 12, new(1.28f, 0.36f, 0.36f), new(1.33f, 0.34f, 0.34f));
            Tip(1.4f);
        }
    }

    /// <summary>Builds a tall figure in a cloak that widens to the ground, with a scythe over the shoulder.</summary>
    private void Hermit()
    {
        On(LeftLeg, new(0.2f, 0.5f, 0));
        On(RightLeg, new(-0.2f, 0.5f, 0));
        _s.Bone = Chest;
        _s.Loft(Coat, 16, new(0, 0.66f, 0.66f), new(0.12f, 0.64f, 0.64f), new(0.62f, 0.34f, 0.34f), new(1.44f, 0.30f, 0.28f), new(1.56f, 0.16f, 0.16f));
        _s.Loft(_trim, 16, new(0.02f, 0.70f, 0.68f), new(0.24f, 0.63f, 0.61f));
        HeroHead(0, 1.84f, 1.08f);
        Scythe(new(-0.10f, 1.02f, 0.50f), new(0.62f, 0.72f, 0.54f), new(-1, 0.48f, -0.12f), 0.40f, 1.80f, -112);
    }

    /// <summary>Builds a heavy figure that is widest at the belly, with a scythe held low.</summary>
    private void Pear()
    {
        HeroLeg(Boots, new(0.36f, 0.34f, 0.20f), new(0.44f, 0.14f, 0.74f), 0.24f);
        HeroLeg(Boots, new(-0.36f, 0.34f, 0.20f), new(-0.44f, 0.14f, 0.80f), 0.24f);
        _s.Bone = Chest;
        _s.Loft(Coat, 20, new(0.16f, 0.58f, 0.56f), new(0.36f, 0.78f, 0.75f), new(0.64f, 0.79f, 0.76f), new(1.10f, 0.50f, 0.48f), new(1.30f, 0.26f, 0.26f));
        Sash(0.46f, 0.80f);
        HeroHead(0, 1.48f, 1.30f);
        Scythe(new(-0.84f, 0.56f, 0.50f), new(0.84f, 0.42f, 0.66f), new(-0.06f, 0.70f, -0.60f), 0.50f, 0.92f, 142);
    }

    /// <summary>Builds a scythe whose blade hangs down from the upper end. Hangs is the angle between blade and shaft in degrees, below 0 for the other side of the shaft.</summary>
    private void Scythe(Vector3 other, Vector3 hand, Vector3 way, float below, float above, float hangs)
    {
        HeroArms(other, hand, 0.16f);
        using var place = _s.In(Broadside(Seen(hand.X, hand.Y, hand.Z), Seen(way.X, way.Y, way.Z)));
        _s.Limb(new(Color.Rgb(0xFFD98A), 0.1f), new(0, -below, 0), new(0, above, 0), 0.11f, 0.11f, 6);
        using (_s.In(Matrix4x4.CreateRotationZ(-MathF.Abs(hangs) * MathF.PI / 180) * Matrix4x4.CreateScale(MathF.Sign(hangs), 1, 1) * Matrix4x4.CreateTranslation(0, above - 0.06f, 0))) Crescent(1.24f, 0.40f, 0.26f);
        Tip(above);
    }

    /// <summary>Builds a broad bent blade along +Y, whose edge is turned to the player.</summary>
    private void Crescent(float length, float wide, float bow)
    {
        Ring[] rings = [.. new[] { (0, 0.70f), (0.25f, 1), (0.50f, 0.92f), (0.75f, 0.60f), (1, 0.04f) }.Select(r => new Ring(r.Item1 * length, r.Item2 * wide, 0.09f * r.Item2, Dx: -4 * bow * r.Item1 * (1 - r.Item1)))];
        _s.Loft(_blade, 6, rings);
        Gleam(0.08f, [.. rings[..4].Select(ring => new Vector2(ring.Dx - MathF.Sign(bow) * ring.X * 0.70f, ring.Y))]);
    }

    /// <summary>The colour of legs, which stand on the dark middle of a coloured tile.</summary>
    private Paint Boots => new(Toned(_trim.Color, Strength(_trim.Color) < 0.2f ? 0.80f : 0.60f), 0.1f);

    /// <summary>Builds a leg with its boot.</summary>
    private void HeroLeg(Paint paint, Vector3 hip, Vector3 foot, float thick)
    {
        var (from, to) = (Seen(hip.X, hip.Y, hip.Z), Seen(foot.X, foot.Y, foot.Z));
        On((IsAhead(_look) ? -hip.X : hip.X) > 0 ? LeftLeg : RightLeg, from);
        _s.Limb(paint, from, to, thick, thick);
        _s.Ball(paint, to, thick + 0.10f, MathF.Min(0.22f, thick + 0.06f), thick + 0.14f, 10);
    }

    /// <summary>Builds a belt in the colour of the figure's side.</summary>
    private void Sash(float height, float wide) =>
        _s.Loft(new(SideOf(IsEnemy(_look)), SideGloss), 20, new(height - 0.02f, wide * 1.02f, wide * 0.95f), new(height + 0.02f, wide * 1.10f, wide * 1.02f), new(height + 0.15f, wide * 1.08f, wide), new(height + 0.19f, wide, wide * 0.93f));

    /// <summary>Builds the head, which looks up to the player.</summary>
    private void HeroHead(float ahead, float height, float size, Action? head = null)
    {
        On(Skull, Seen(ahead, height - 0.42f, 0));
        using var place = _s.At(Seen(ahead, height, 0) + new Vector3(0, 0, -0.06f), pitch: -LooksUp, scale: size);
        (head ?? Helmet)();
    }

    /// <summary>Builds both arms: first the one without the weapon.</summary>
    private void HeroArms(Vector3 left, Vector3 right, float thick, Paint? sleeve = null)
    {
        foreach (var hand in new[] { left, right })
        {
            var (way, bone) = (MathF.Sign(hand.X - (TwoHanded ? (left.X + right.X) / 2 : 0)), hand == left ? LeftArm : RightArm);
            var (shoulder, at) = (Seen(way * 0.34f, 1.10f, 0.04f), Seen(hand.X, hand.Y, hand.Z));
            On(bone, shoulder);
            if (TwoHanded) _s.Bone = RightArm;
            _s.Horn(sleeve ?? Coat with { Color = Coat.Color.Dark(0.18f) }, thick * 1.1f, thick * 0.9f, shoulder, (shoulder + at) / 2 + new Vector3(0, -0.06f, 0), at);
            _s.Ball(Palm, at, thick * 1.25f, thick * 1.25f, thick * 1.25f, 10);
        }
    }
}
