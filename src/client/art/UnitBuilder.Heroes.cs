using Engine;

namespace Art;

// Heroes whom everybody meets first. On the board each of them is one large form in one colour with a large face, and holds one thing, with ground between it and the body.
// Places are as in the picture of an idle figure: ahead to the enemies, up, and near to the player; the middle of the tile is 0, its edges are 1.4 away.
internal partial class UnitBuilder
{
    /// <summary>The steel of heroes' weapons, lighter than anything else on the dark middle of a tile.</summary>
    private static readonly Paint _bright = new(Color.Rgb(0xBACCF2), 0.5f), _border = new(Color.Rgb(0x7488B4), 0.3f), _shine = new(Color.Rgb(0xF4F8FF), 0, 0.5f);

    /// <summary>Builds the figure of a hero with a stature.</summary>
    private void Hero()
    {
        On(Root, new(0, 0.5f, 0));
        On(Back, Seen(0, 1, -0.3f));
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

    /// <summary>Builds a round bird on orange feet, with a gun of two thick barrels.</summary>
    private void Stork()
    {
        Boots(new(Color.Rgb(0xFFA62E), 0.1f), 0.28f);
        Body(Coat, new(0.26f, 0.40f, 0.38f), new(0.56f, 0.70f, 0.66f), new(0.92f, 0.66f, 0.62f), new(1.28f, 0.34f, 0.32f));
        HeroHead(1.72f, 1.72f);
        HeroArms(new(0.62f, 0.04f, 0.94f), new(-0.30f, -0.06f, 0.94f), 0.18f);
        using var gun = _s.In(Broadside(Pictured(-0.30f, -0.02f, 0.98f), Pictured(1, -0.14f, 0.50f)));
        _s.Block(_wood, new(0, -0.50f, 0), 0.56f, 0.80f, 0.36f, 0.06f);
        foreach (var x in new[] { -0.25f, 0.25f })
        {
            _s.Limb(_bright, new(x, 0.30f, 0), new(x, 1.34f, 0), 0.21f, 0.21f, 10);
            using var mouth = _s.At(new(x, 0, 0));
            _s.Loft(_hilt, 12, new(1.24f, 0.26f, 0.26f), new(1.52f, 0.27f, 0.27f));
            _s.Loft(_dark, 10, new(1.50f, 0.17f, 0.17f), new(1.55f, 0.16f, 0.16f));
        }
        Tip(1.6f);
    }

    /// <summary>Builds a figure in a long coat, with a gun that is as long as the tile is wide.</summary>
    private void Musketeer()
    {
        Boots(Shoes, 0.28f);
        Body(Coat, new(0.24f, 0.66f, 0.62f), new(0.40f, 0.66f, 0.62f), new(1.00f, 0.46f, 0.42f), new(1.28f, 0.28f, 0.26f));
        HeroHead(1.78f, 1.66f);
        HeroArms(new(0.56f, 0.06f, 0.94f), new(-0.36f, -0.06f, 0.94f), 0.19f);
        using var gun = _s.In(Broadside(Pictured(-0.36f, -0.06f, 0.98f), Pictured(1, 0.14f, 0)));
        _s.Plate(_wood, 0.30f, 0.14f, 0, new(-0.14f, -0.80f), new(0.44f, -0.84f), new(0.24f, 0), new(0.22f, 0.34f), new(-0.18f, 0.34f), new(-0.18f, 0));
        _s.Limb(_bright, new(0, 0.30f, 0), new(0, 1.40f, 0), 0.20f, 0.20f, 10);
        _s.Loft(_hilt, 12, new(1.30f, 0.24f, 0.24f), new(1.66f, 0.34f, 0.34f));
        Tip(1.7f);
    }

    /// <summary>Builds a knight with a shield that is as large as his body, and a broad sword.</summary>
    private void Knight()
    {
        Boots(Shoes, 0.32f);
        Body(Coat, new(0.24f, 0.54f, 0.50f), new(0.60f, 0.62f, 0.56f), new(1.08f, 0.62f, 0.54f), new(1.30f, 0.32f, 0.28f));
        HeroHead(1.76f, 1.66f);
        Vector3 shield = new(0.78f, -0.10f, 0.80f), hand = new(-0.90f, 0.32f, 0.66f);
        HeroArms(shield, hand, 0.21f);
        Sword(hand, new(-0.34f, -1, 0), 0.28f, 1.32f);
        _s.Bone = LeftArm;
        using var place = _s.In(Broadside(Pictured(shield.X, shield.Y, shield.Z + 0.16f), Pictured(0.06f, 1, 0.10f)));
        _s.Plate(_hilt, 0.20f, 0.10f, 0, Polygon(14, 0.68f));
        using (_s.At(new(0, 0, 0.08f))) _s.Plate(_bright, 0.16f, 0.10f, 0.06f, Polygon(14, 0.52f));
        using (_s.At(new(0, 0, 0.16f))) _s.Plate(new(Color.Rgb(0x3D6FE0), 0.1f), 0.14f, 0.10f, 0, new(0, -0.36f), new(0.30f, 0), new(0, 0.36f), new(-0.30f, 0));
    }

    /// <summary>Builds a giant who is broadest at his shoulders, with two iron fists as large as his head.</summary>
    private void Wardrobe()
    {
        Boots(Shoes, 0.34f);
        Body(Coat, new(0.24f, 0.46f, 0.44f), new(0.60f, 0.58f, 0.52f), new(1.04f, 0.78f, 0.60f), new(1.24f, 0.64f, 0.50f), new(1.36f, 0.30f, 0.26f));
        Band(_bright, 0.52f, 0.60f);
        HeroHead(1.78f, 1.66f);
        Vector3 left = new(-1.04f, 0.10f, 0.66f), right = new(1.04f, 0.10f, 0.66f);
        HeroArms(left, right, 0.25f);
        foreach (var hand in new[] { right, left })
        {
            _s.Bone = hand == right ? RightArm : LeftArm;
            _s.Ball(_shine with { Glow = 0.25f }, Pictured(hand.X, hand.Y, hand.Z), 0.50f, 0.50f, 0.50f, 14);
            using var place = _s.In(Solid.Along(Pictured(hand.X, hand.Y, hand.Z), Pictured(hand.X, hand.Y, hand.Z + 1)));
            Tip(0.4f);
        }
    }

    /// <summary>Builds a dancer in a wide skirt, whose two blades point down to both sides.</summary>
    private void Dancer()
    {
        Boots(new(Toned(_main.Color, 0.24f), 0.1f), 0.26f, 0.86f);
        Body(Coat, new(0.22f, 0.74f, 0.72f), new(0.34f, 0.76f, 0.74f), new(0.84f, 0.42f, 0.40f), new(1.10f, 0.42f, 0.38f), new(1.28f, 0.24f, 0.22f));
        Band(_helmet, 0.20f, 0.74f);
        HeroHead(1.76f, 1.66f);
        Vector3 ahead = new(0.88f, 0.34f, 0.62f), behind = new(-0.88f, 0.34f, 0.62f);
        HeroArms(behind, ahead, 0.18f);
        Sword(ahead, new(0.40f, -1, 0), 0.25f, 1.26f);
        _s.Bone = LeftArm;
        Sword(behind, new(-0.40f, -1, 0), 0.25f, 1.26f);
    }

    /// <summary>Builds an upright insect with a round hind part, whose two bent blades point up at both sides.</summary>
    private void Mantis()
    {
        Boots(new(Toned(_main.Color, 0.30f), 0.1f), 0.30f);
        Body(Coat, new(0.22f, 0.44f, 0.44f), new(0.44f, 0.62f, 0.60f), new(0.80f, 0.58f, 0.54f), new(1.28f, 0.28f, 0.26f));
        HeroHead(1.76f, 1.72f);
        Vector3 ahead = new(0.94f, -0.26f, 0.66f), behind = new(-0.94f, -0.26f, 0.66f);
        HeroArms(behind, ahead, 0.19f);
        foreach (var hand in new[] { ahead, behind })
        {
            var way = MathF.Sign(hand.X);
            _s.Bone = way > 0 ? RightArm : LeftArm;
            using var place = _s.In(Matrix4x4.CreateScale(way, 1, 1) * Broadside(Pictured(hand.X, hand.Y, hand.Z), Pictured(way * 0.30f, 1, 0)));
            _s.Block(_hilt, new(0, 0.14f, 0), 0.74f, 0.17f, 0.32f, 0.04f);
            Edged(new(-0.26f, 0.24f), new(0.26f, 0.24f), new(0.30f, 0.62f), new(0.60f, 1.14f), new(0.04f, 1.08f), new(-0.26f, 0.72f));
            Tip(1.0f);
        }
    }

    /// <summary>Builds a stout figure with a gun like a trumpet.</summary>
    private void Porter()
    {
        Boots(Shoes, 0.32f);
        Body(Coat, new(0.22f, 0.56f, 0.54f), new(0.46f, 0.74f, 0.70f), new(0.84f, 0.68f, 0.64f), new(1.20f, 0.32f, 0.30f));
        HeroHead(1.66f, 1.72f);
        HeroArms(new(0.54f, -0.02f, 0.98f), new(-0.34f, -0.10f, 0.98f), 0.19f);
        using var gun = _s.In(Broadside(Pictured(-0.34f, -0.10f, 1), Pictured(1, 0.10f, 0.20f)));
        _s.Loft(_wood, 10, new(-0.50f, 0.24f, 0.20f), new(0.34f, 0.20f, 0.20f));
        _s.Loft(_hilt, 14, new(0.30f, 0.22f, 0.22f), new(0.90f, 0.26f, 0.26f), new(1.46f, 0.56f, 0.56f), new(1.54f, 0.54f, 0.54f));
        _s.Loft(_dark, 14, new(1.50f, 0.42f, 0.42f), new(1.57f, 0.40f, 0.40f));
        Tip(1.6f);
    }

    /// <summary>Builds a tall figure in a cloak that widens to the ground, with a scythe beside it.</summary>
    private void Hermit()
    {
        On(LeftLeg, new(0.2f, 0.5f, 0));
        On(RightLeg, new(-0.2f, 0.5f, 0));
        Body(Coat, new(0, 0.78f, 0.78f), new(0.14f, 0.78f, 0.78f), new(0.80f, 0.48f, 0.46f), new(1.30f, 0.28f, 0.26f));
        HeroHead(1.82f, 1.62f);
        Scythe();
    }

    /// <summary>Builds a heavy figure that is widest at the belly, with a scythe beside it.</summary>
    private void Pear()
    {
        Boots(Shoes, 0.36f);
        Body(Coat, new(0.18f, 0.60f, 0.58f), new(0.42f, 0.84f, 0.80f), new(0.70f, 0.82f, 0.78f), new(1.26f, 0.34f, 0.32f));
        HeroHead(1.74f, 1.66f);
        Scythe();
    }

    /// <summary>Builds a scythe that stands beside the body. Its blade points away from the face.</summary>
    private void Scythe()
    {
        Vector3 hand = new(0.78f, -0.10f, 0.80f);
        HeroArms(new(-0.80f, 0, 0.66f), hand, 0.20f);
        using var place = _s.In(Broadside(Pictured(hand.X, hand.Y, hand.Z), Pictured(0, 1, 0)));
        _s.Limb(_wood, new(0, -0.60f, 0), new(0, 0.80f, 0), 0.12f, 0.12f, 6);
        using (_s.In(Matrix4x4.CreateRotationZ(-MathF.PI * 0.80f) * Matrix4x4.CreateTranslation(0, 0.74f, 0.06f))) Crescent(1.20f, 0.30f, 0.34f);
        Tip(0.9f);
    }

    /// <summary>Builds a broad sword, which points a way from the hand.</summary>
    private void Sword(Vector3 hand, Vector3 way, float wide, float length)
    {
        using var place = _s.In(Broadside(Pictured(hand.X, hand.Y, hand.Z), Pictured(way.X, way.Y, way.Z)));
        _s.Block(_hilt, new(0, 0.14f, 0), wide * 2.9f, 0.17f, 0.32f, 0.04f);
        Edged(new(-wide, 0.24f), new(wide, 0.24f), new(wide * 1.1f, length * 0.72f), new(0, length), new(-wide * 1.1f, length * 0.72f));
        Tip(length);
    }

    /// <summary>Builds a white blade with dark edges, which part it from the light rim of a tile.</summary>
    private void Edged(params Vector2[] line)
    {
        _s.Plate(_border, 0.18f, 0.10f, 0, line);
        var middle = line.Aggregate((a, b) => a + b) / line.Length;
        using (_s.At(new(0, 0, 0.07f))) _s.Plate(_shine, 0.14f, 0.04f, 0, [.. line.Select(at => middle + (at - middle) * new Vector2(0.62f, 0.82f))]);
    }

    /// <summary>Builds a broad bent blade along +Y.</summary>
    private void Crescent(float length, float wide, float bow)
    {
        Ring[] rings = [.. new[] { (0, 0.64f), (0.25f, 1), (0.50f, 0.96f), (0.75f, 0.66f), (1, 0.04f) }.Select(r => new Ring(r.Item1 * length, r.Item2 * wide, 0.11f * r.Item2, Dx: -4 * bow * r.Item1 * (1 - r.Item1)))];
        _s.Loft(_border, 6, rings);
        _s.Loft(_shine, 6, [.. rings.Select(ring => ring with { X = ring.X * 0.60f, Z = ring.Z + 0.04f, Y = 0.06f * length + ring.Y * 0.84f })]);
    }

    /// <summary>Returns a place or a way from how far it is ahead and up in the picture, and how near it is to the eye.</summary>
    private Vector3 Pictured(float ahead, float up, float near) => Seen(ahead, 0.61f * up + 0.79f * near, 0.61f * near - 0.79f * up);

    /// <summary>The colour of boots, which stand on the dark middle of a coloured tile.</summary>
    private Paint Shoes => new(Toned((Coat == _main ? _trim : _main).Color, 0.42f), 0.1f);

    private void Boots(Paint paint, float apart, float near = 0.66f)
    {
        foreach (var ahead in new[] { apart, -apart })
        {
            var (hip, foot) = (Seen(ahead * 0.8f, 0.44f, 0.10f), Seen(ahead, 0.18f, near));
            On((IsAhead(_look) ? -ahead : ahead) > 0 ? LeftLeg : RightLeg, hip);
            _s.Limb(paint, hip, foot, 0.22f, 0.22f);
            _s.Ball(paint, foot, 0.30f, 0.24f, 0.34f, 10);
        }
    }

    private void Body(Paint paint, params ReadOnlySpan<Ring> rings)
    {
        On(Chest, new(0, 0.7f, 0));
        _s.Loft(paint, 20, rings);
    }

    /// <summary>Builds a belt or a hem.</summary>
    private void Band(Paint paint, float height, float wide) => _s.Loft(paint, 20, new(height, wide * 1.02f, wide * 0.95f), new(height + 0.03f, wide * 1.10f, wide * 1.02f), new(height + 0.19f, wide * 1.09f, wide), new(height + 0.22f, wide, wide * 0.93f));

    /// <summary>Builds the head, which looks up to the player.</summary>
    private void HeroHead(float height, float size)
    {
        On(Skull, new(0, height - 0.36f, 0));
        using var place = _s.At(new(0, height, -0.08f), pitch: -LooksUp, scale: size);
        Helmet();
    }

    /// <summary>Builds both arms: first the one without the weapon.</summary>
    private void HeroArms(Vector3 left, Vector3 right, float thick)
    {
        foreach (var hand in new[] { left, right })
        {
            var way = MathF.Sign(hand.X - (TwoHanded ? (left.X + right.X) / 2 : 0));
            var (shoulder, at) = (Seen(way * 0.42f, 1.02f, 0.06f), Pictured(hand.X, hand.Y, hand.Z));
            On(hand == left ? LeftArm : RightArm, shoulder);
            if (TwoHanded) _s.Bone = RightArm;
            _s.Horn(Coat with { Color = Coat.Color.Dark(0.14f) }, thick * 1.15f, thick, shoulder, (shoulder + at) / 2 + new Vector3(0, -0.04f, 0), at);
            _s.Ball(Palm, at, thick * 1.3f, thick * 1.3f, thick * 1.3f, 10);
        }
    }
}
