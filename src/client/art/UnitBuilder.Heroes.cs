using Engine;

namespace Art;

// Heroes whom everybody meets first. On the board each of them is one large form with a large face, a coat of one colour with a bright belt, and holds one thing, with ground between it and the body.
// Places are as in the picture of an idle figure: ahead to the enemies, up, and near to the player; the middle of the tile is 0, its edges are 1.4 away.
internal partial class UnitBuilder
{
    /// <summary>The metals of heroes' weapons: light, with an edge that is lighter still, on dark grips. They are seen before any coat.</summary>
    private static readonly Paint _spine = new(Color.Rgb(0xAEBCD6), 0.2f), _keen = new(Color.Rgb(0xF0F6FF), 0.2f), _barrel = new(Color.Rgb(0xB0BCD4), 0.2f), _tan = new(Color.Rgb(0xC8843C), 0.1f),
        _fist = new(Color.Rgb(0xBCC6DA), 0.2f), _knuckle = new(Color.Rgb(0x9CA8C4), 0.2f), _sole = new(Color.Rgb(0x54404E), 0.1f);

    /// <summary>The length of the legs that heroes have on a stage, where they are also larger. From above nobody would see them.</summary>
    private const float Legs = 0.34f, OnStage = 1.18f;

    /// <summary>Builds the figure of a hero with a stature.</summary>
    private void Hero()
    {
        using var grown = _isSmall ? _s.At(default) : _s.At(new(0, Legs * OnStage, 0), scale: OnStage);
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
            case Stature.Smith: Smith(); break;
            case Stature.Sage: Sage(); break;
            case Stature.Ranger: Ranger(); break;
            default: Pear(); break;
        }
    }

    /// <summary>Builds a round bird on orange feet, with a short thick gun.</summary>
    private void Stork()
    {
        Boots(0.28f);
        Dress(belt: (0.50f, 0.71f), collar: (1.06f, 0.54f, 0.50f), head: (1.72f, 1.72f), new(0.26f, 0.40f, 0.38f), new(0.56f, 0.70f, 0.66f), new(0.92f, 0.66f, 0.62f), new(1.28f, 0.34f, 0.32f));
        HandCannon(new(0.06f, -0.30f, 0.98f));
    }

    /// <summary>Builds a figure in a long coat, with a gun that is as long as the tile is wide.</summary>
    private void Musketeer()
    {
        Boots(0.28f);
        Dress(belt: (0.50f, 0.66f), collar: (1.00f, 0.46f, 0.42f), head: (1.78f, 1.66f), new(0.24f, 0.66f, 0.62f), new(0.40f, 0.66f, 0.62f), new(1.00f, 0.46f, 0.42f), new(1.28f, 0.28f, 0.26f));
        HeroArms(new(0.66f, -0.06f, 0.94f), new(-0.06f, -0.18f, 0.94f), 0.19f);
        ScarfEnd(new(Color.Rgb(0x38BCB8), 0.05f));
        ShoulderPieces(new(Color.Rgb(0xF08CB4), 0.2f), new(Color.Rgb(0xBCD2FA), 0.2f), 0.54f, 0.33f);
        _s.Bone = RightArm;
        Grasp(new(-0.04f, -0.18f, 0.98f));
        using var gun = _s.In(Gripped(new(-0.06f, -0.18f, 0.98f), new(1, 0.14f, 0), 0.92f));
        _s.Plate(_handle, 0.30f, 0.14f, 0, new(-0.14f, -0.56f), new(0.44f, -0.60f), new(0.24f, 0), new(0.22f, 0.34f), new(-0.18f, 0.34f), new(-0.18f, 0));
        _s.Limb(_barrel, new(0, 0.30f, 0), new(0, 1.40f, 0), 0.20f, 0.20f, 10);
        _s.Limb(_keen, new(-0.10f, 0.36f, 0.15f), new(-0.10f, 1.30f, 0.15f), 0.06f, 0.06f, 6);
        _s.Loft(_hilt, 12, new(1.30f, 0.24f, 0.24f), new(1.66f, 0.34f, 0.34f));
        Tip(1.7f);
    }

    /// <summary>Builds a knight in plate, with golden shoulder pieces, a pointed shield that is as large as his body, and a broad sword.</summary>
    private void Knight()
    {
        Boots(0.32f);
        Dress(belt: (0.50f, 0.60f), collar: (1.06f, 0.54f, 0.48f), head: (1.76f, 1.66f), new(0.24f, 0.54f, 0.50f), new(0.60f, 0.62f, 0.56f), new(1.08f, 0.62f, 0.54f), new(1.30f, 0.32f, 0.28f));
        Vector3 shield = new(0.84f, 0.04f, 0.80f), hand = new(-1.00f, -0.34f, 0.90f);
        HeroArms(shield, hand, 0.21f);
        ShoulderPieces(_hilt, _brass, 0.56f, 0.34f);
        _s.Bone = RightArm;
        Sword(_isSmall ? hand with { X = -1.06f, Z = 1.24f } : hand, new(-0.22f, 1, 0), 0.25f, 1.06f);
        _s.Bone = LeftArm;
        using var place = _s.In(Broadside(Pictured(shield.X, shield.Y, shield.Z + 0.16f), Toward(0.06f, 1, 0.10f)));
        _s.Plate(_hilt, 0.20f, 0.10f, 0, new(0, -0.96f), new(0.48f, -0.42f), new(0.56f, 0.46f), new(0, 0.62f), new(-0.56f, 0.46f), new(-0.48f, -0.42f));
        using (_s.At(new(0, 0, 0.08f))) _s.Plate(new(Color.Rgb(0x4A7CE4), 0.1f), 0.16f, 0.10f, 0.05f, new(0, -0.77f), new(0.36f, -0.34f), new(0.42f, 0.35f), new(0, 0.47f), new(-0.42f, 0.35f), new(-0.36f, -0.34f));
        using (_s.At(new(0, 0.04f, 0.18f))) _s.Plate(_hilt, 0.12f, 0.10f, 0, Polygon(6, 0.27f));
        using (_s.At(new(0, 0.04f, 0.24f))) _s.Plate(new(Color.Rgb(0xE4F6FF), 0.1f, 0.3f), 0.10f, 0.10f, 0, Polygon(6, 0.15f));
    }

    /// <summary>Builds a giant who is broadest at his shoulders. His two iron fists are as large as his head, and he holds one of them before himself.</summary>
    private void Wardrobe()
    {
        Boots(0.48f, 0.56f, -0.28f, 0.74f);
        using var lean = Leaning(0.08f);
        Body(Lower, new(0.22f, 0.46f, 0.44f), new(0.56f, 0.54f, 0.48f));
        Dress(belt: (0.46f, 0.54f), collar: (1.06f, 0.68f, 0.52f), head: (1.74f, 1.66f), new(0.50f, 0.52f, 0.48f), new(1.00f, 0.76f, 0.60f), new(1.22f, 0.64f, 0.50f), new(1.34f, 0.30f, 0.26f));
        Vector3 left = new(-0.94f, -0.04f, 0.66f), right = new(0.98f, 0.16f, 0.72f);
        HeroArms(left, right, 0.25f, isBare: false);
        foreach (var hand in new[] { right, left })
        {
            _s.Bone = hand == right ? RightArm : LeftArm;
            // The cuff is on the side of the shoulder, as the player sees it, and not behind the fist.
            var (way, at) = (MathF.Sign(hand.X), Pictured(hand.X, hand.Y, hand.Z));
            using var place = _s.In(Matrix4x4.CreateScale(way, 1, 1) * Broadside(at, Toward(way * 0.55f, -0.84f, 0)));
            _s.Loft(_tan, 12, new(-0.62f, 0.40f, 0.36f), new(-0.26f, 0.32f, 0.32f));
            _s.Loft(_brass, 12, new(-0.66f, 0.36f, 0.32f), new(-0.64f, 0.43f, 0.39f), new(-0.52f, 0.42f, 0.38f), new(-0.50f, 0.36f, 0.32f));
            _s.Loft(_fist, 16, new(-0.32f, 0.36f, 0.34f, 3), new(-0.22f, 0.46f, 0.44f, 3), new(0.06f, 0.46f, 0.44f, 3), new(0.12f, 0.38f, 0.36f, 3));
            _s.Loft(_knuckle, 16, new(0.04f, 0.40f, 0.38f, 3), new(0.20f, 0.42f, 0.40f, 3), new(0.38f, 0.32f, 0.32f, 3));
            Tip(0.4f);
        }
    }

    /// <summary>Builds a dancer in a wide skirt, who stands on one leg. One of her two blades points up, the other one down behind her.</summary>
    private void Dancer()
    {
        Boots(0.46f, 0.62f, -0.14f, 0.88f);
        using var lean = Leaning(-0.10f);
        Body(Lower, new(0.24f, 0.72f, 0.70f), new(0.34f, 0.74f, 0.72f), new(0.66f, 0.46f, 0.44f));
        Dress(belt: (0.58f, 0.46f), collar: (1.00f, 0.50f, 0.46f), head: (1.74f, 1.66f), new(0.60f, 0.40f, 0.38f), new(1.06f, 0.48f, 0.44f), new(1.28f, 0.24f, 0.22f));
        Vector3 ahead = new(0.90f, -0.10f, 0.90f), behind = new(-0.90f, 0.48f, 0.80f);
        HeroArms(behind, ahead, 0.18f);
        ShoulderPieces(new(Costume.Collar), _hilt, 0.50f, 0.28f);
        Sword(ahead, new(0.40f, 1, 0), 0.24f, 0.96f);
        _s.Bone = LeftArm;
        Sword(behind, new(-0.44f, -1, 0.40f), 0.25f, 1.18f);
    }

    /// <summary>Builds an upright insect with a round hind part, whose two bent blades point up at both sides.</summary>
    private void Mantis()
    {
        Boots(0.52f, 0.54f, -0.24f, 0.78f);
        using var lean = Leaning(-0.06f);
        Body(Lower, new(0.22f, 0.46f, 0.46f), new(0.40f, 0.60f, 0.58f), new(0.62f, 0.50f, 0.48f));
        Dress(belt: (0.54f, 0.50f), collar: (0.94f, 0.56f, 0.50f), head: (1.74f, 1.72f), new(0.56f, 0.46f, 0.44f), new(0.94f, 0.58f, 0.52f), new(1.28f, 0.28f, 0.26f));
        Vector3 ahead = new(1.00f, -0.26f, 1.0f), behind = new(-1.00f, -0.30f, 0.96f);
        HeroArms(behind, ahead, 0.19f);
        ShoulderPieces(new(Costume.Collar), _hilt, 0.56f, 0.30f);
        foreach (var hand in new[] { ahead, behind })
        {
            var way = MathF.Sign(hand.X);
            _s.Bone = way > 0 ? RightArm : LeftArm;
            using var place = _s.In(Matrix4x4.CreateScale(way, 1, 1) * Gripped(hand, new(way * 0.24f, 1, 0), 1.16f));
            _s.Block(_brass, new(0, 0.14f, 0), 0.56f, 0.17f, 0.32f, 0.04f);
            _s.Plate(_spine, 0.18f, 0.10f, 0, new(-0.20f, 0.24f), new(0.18f, 0.24f), new(0.34f, 0.56f), new(0.30f, 0.86f), new(0.02f, 1.24f), new(-0.12f, 0.84f), new(-0.20f, 0.56f));
            _s.Slab(_keen, _keen, 0.15f, 0.02f, new(0.09f, 0.24f), new(0.20f, 0.24f), new(0.36f, 0.56f), new(0.32f, 0.86f), new(0.03f, 1.25f), new(0.19f, 0.84f), new(0.22f, 0.58f));
            Tip(1.0f);
        }
    }

    /// <summary>Builds a stout figure with a gun like a trumpet.</summary>
    private void Porter()
    {
        Boots(0.32f);
        Dress(belt: (0.44f, 0.74f), collar: (0.92f, 0.60f, 0.56f), head: (1.66f, 1.72f), new(0.22f, 0.56f, 0.54f), new(0.46f, 0.74f, 0.70f), new(0.84f, 0.68f, 0.64f), new(1.20f, 0.32f, 0.30f));
        HeroArms(new(0.54f, -0.10f, 0.98f), new(-0.02f, -0.18f, 0.98f), 0.19f);
        Grasp(new(0.02f, -0.18f, 1));
        using var gun = _s.In(Gripped(new(-0.02f, -0.18f, 1), new(1, 0.10f, 0.20f), 0.92f));
        _s.Loft(_handle, 10, new(-0.34f, 0.24f, 0.20f), new(0.34f, 0.20f, 0.20f));
        _s.Loft(_hilt, 14, new(0.30f, 0.22f, 0.22f), new(0.90f, 0.26f, 0.26f), new(1.46f, 0.56f, 0.56f), new(1.54f, 0.54f, 0.54f));
        _s.Loft(_dark, 14, new(1.50f, 0.42f, 0.42f), new(1.57f, 0.40f, 0.40f));
        Tip(1.6f);
    }

    /// <summary>Builds a tall figure in a cloak that widens to the ground, with a scythe beside it.</summary>
    private void Hermit()
    {
        using var aside = _s.At(Seen(-0.18f, 0, 0));
        HideLegs();
        Dress(belt: (0.46f, 0.66f), collar: (0.98f, 0.46f, 0.44f), head: (1.82f, 1.62f), new(0, 0.78f, 0.78f), new(0.14f, 0.78f, 0.78f), new(0.80f, 0.48f, 0.46f), new(1.30f, 0.28f, 0.26f));
        Scythe(isTall: true);
    }

    /// <summary>Builds a heavy figure that is widest at the belly, with a scythe beside it.</summary>
    private void Pear()
    {
        using var aside = _s.At(Seen(-0.18f, 0, 0));
        Boots(0.36f);
        Dress(belt: (0.36f, 0.82f), collar: (1.00f, 0.58f, 0.54f), head: (1.74f, 1.66f), new(0.18f, 0.60f, 0.58f), new(0.42f, 0.84f, 0.80f), new(0.70f, 0.82f, 0.78f), new(1.26f, 0.34f, 0.32f));
        Medal();
        Scythe(isTall: false);
    }

    /// <summary>Builds a large medal on a chain.</summary>
    private void Medal()
    {
        _s.Horn(_hilt, 0.07f, 0.07f, Seen(-0.48f, 1.14f, 0.42f), Seen(-0.22f, 0.96f, 0.72f), Seen(0.10f, 0.86f, 0.82f), Seen(0.40f, 0.96f, 0.68f), Seen(0.58f, 1.14f, 0.36f));
        using var place = _s.In(Broadside(Seen(0.10f, 0.80f, 0.84f), Toward(0, 1, 0)));
        _s.Plate(_hilt, 0.16f, 0.06f, 0, Polygon(10, 0.27f));
        using (_s.At(new(0, 0, 0.09f))) _s.Plate(new(Color.Rgb(0x52E0D0), 0.1f, 0.4f), 0.10f, 0.06f, 0.02f, Polygon(6, 0.15f));
    }

    /// <summary>Builds a smith with shoulders as broad as his belly. His hammer's head is as large as his own.</summary>
    private void Smith()
    {
        using var aside = _s.At(Seen(-0.18f, 0, 0));
        Boots(0.36f, 0.60f, -0.32f, 0.74f);
        using var lean = Leaning(-0.06f);
        Dress(belt: (0.46f, 0.74f), collar: (1.00f, 0.62f, 0.56f), head: (1.70f, 1.66f), new(0.20f, 0.58f, 0.56f), new(0.44f, 0.74f, 0.70f), new(0.94f, 0.72f, 0.64f), new(1.28f, 0.34f, 0.30f));
        Vector3 hand = new(1.16f, -0.36f, 1.0f);
        HeroArms(new(-0.88f, -0.10f, 0.66f), hand, 0.23f);
        ShoulderPieces(_spine, _brass, 0.64f, 0.27f);
        using var place = _s.In(Gripped(hand, new(0.16f, 1, 0), 1.15f));
        _s.Limb(_handle, new(0, -0.36f, 0), new(0, 0.80f, 0), 0.13f, 0.13f, 8);
        _s.Block(_spine, new(0, 0.46f, 0), 0.84f, 0.52f, 0.50f, 0.07f);
        _s.Block(_keen, new(0, 0.70f, 0.03f), 0.86f, 0.10f, 0.50f, 0.03f);
        _s.Block(_brass, new(0, 0.44f, 0.03f), 0.22f, 0.50f, 0.54f, 0.04f);
        Tip(0.8f);
    }

    /// <summary>Builds a slim figure in a robe, with a crystal on a long staff.</summary>
    private void Sage()
    {
        using var aside = _s.At(Seen(-0.18f, 0, 0));
        HideLegs();
        Body(Lower, new(0, 0.74f, 0.74f), new(0.16f, 0.74f, 0.74f), new(0.24f, 0.68f, 0.68f));
        using var lean = Leaning(0.10f);
        Dress(belt: (0.50f, 0.60f), collar: (1.00f, 0.50f, 0.46f), head: (1.78f, 1.62f), new(0.20f, 0.68f, 0.68f), new(0.74f, 0.46f, 0.44f), new(1.06f, 0.46f, 0.42f), new(1.30f, 0.26f, 0.24f));
        Vector3 hand = new(1.18f, -0.36f, 1.0f);
        HeroArms(new(-0.78f, -0.06f, 0.66f), hand, 0.19f);
        using var place = _s.In(Gripped(hand, new(0.14f, 1, 0), 1.15f));
        _s.Limb(_handle, new(0, -0.44f, 0), new(0, 0.60f, 0), 0.12f, 0.12f, 8);
        _s.Loft(_hilt, 10, new(0.42f, 0.16f, 0.16f), new(0.54f, 0.24f, 0.24f), new(0.60f, 0.22f, 0.22f));
        _s.Loft(_charge with { Glow = 0.35f }, 6, new(0.54f, 0.20f, 0.20f), new(0.82f, 0.36f, 0.34f), new(1.24f, 0.02f, 0.02f));
        Tip(1);
    }

    /// <summary>Builds a figure in a cape that is open at the front, with a short thick gun.</summary>
    private void Ranger()
    {
        Boots(0.40f, 0.58f, -0.24f, 0.72f);
        using var lean = Leaning(-0.08f);
        Body(Lower, new(0.22f, 0.48f, 0.46f), new(0.50f, 0.52f, 0.50f));
        Dress(belt: (0.54f, 0.62f), collar: (1.00f, 0.50f, 0.46f), head: (1.76f, 1.66f), new(0.40f, 0.68f, 0.62f), new(0.54f, 0.68f, 0.62f), new(1.02f, 0.50f, 0.46f), new(1.28f, 0.28f, 0.26f));
        HandCannon(new(0.02f, -0.30f, 0.98f));
    }

    /// <summary>Builds both arms with a short gun of one thick barrel. It is held so low that coat and belt are seen between it and the face.</summary>
    private void HandCannon(Vector3 hand)
    {
        HeroArms(hand + new Vector3(0.56f, 0.02f, -0.04f), hand, 0.19f);
        Grasp(hand);
        using var gun = _s.In(Gripped(hand, new(1, 0.06f, 0.20f), 1));
        _s.Loft(_handle, 10, new(-0.42f, 0.16f, 0.16f), new(-0.30f, 0.22f, 0.22f), new(0.34f, 0.22f, 0.22f));
        _s.Limb(_barrel, new(0, 0.30f, 0), new(0, 1.20f, 0), 0.24f, 0.24f, 12);
        _s.Limb(_keen, new(-0.11f, 0.36f, 0.18f), new(-0.11f, 1.10f, 0.18f), 0.07f, 0.07f, 6);
        _s.Loft(_hilt, 12, new(1.08f, 0.30f, 0.30f), new(1.40f, 0.33f, 0.33f));
        _s.Loft(_dark, 10, new(1.38f, 0.22f, 0.22f), new(1.43f, 0.21f, 0.21f));
        Tip(1.5f);
    }

    /// <summary>Builds a scythe that stands beside the body. Its blade points away from the face; on a stage, that of a tall one is above the head, and not before a neighbour.</summary>
    private void Scythe(bool isTall)
    {
        Vector3 hand = new(_isSmall ? 0.92f : 0.80f, -0.14f, 1.0f);
        HeroArms(new(-0.80f, 0, 0.66f), hand, 0.20f);
        using var place = _s.In(Gripped(hand, new(0, 1, 0), 1.1f));
        var isHigh = !_isSmall && isTall;
        var top = isHigh ? 2.05f : 0.80f;
        _s.Limb(_handle, new(0, -0.60f, 0), new(0, top, 0), 0.12f, 0.12f, 6);
        var turn = isHigh ? Matrix4x4.CreateScale(-1, 1, 1) * Matrix4x4.CreateRotationZ(MathF.PI * 0.54f) : Matrix4x4.CreateRotationZ(-MathF.PI * (_isSmall ? 0.80f : 0.88f));
        using (_s.In(turn * Matrix4x4.CreateTranslation(0, top - 0.06f, 0.06f))) Crescent(1.16f, 0.35f, 0.44f);
        Tip(top + 0.1f);
    }

    /// <summary>Builds a broad sword, which points a way from the hand.</summary>
    private void Sword(Vector3 hand, Vector3 way, float wide, float length)
    {
        using var place = _s.In(Gripped(hand, way, 1.16f));
        _s.Block(_brass, new(0, 0.14f, 0), wide * 2.5f, 0.15f, 0.32f, 0.04f);
        _s.Plate(_spine, 0.18f, 0.10f, 0, new(-wide, 0.24f), new(wide, 0.24f), new(wide * 1.1f, length * 0.72f), new(0, length), new(-wide * 1.1f, length * 0.72f));
        var side = MathF.Sign(way.X);
        using (_s.In(Matrix4x4.CreateScale(side, 1, 1))) _s.Slab(_keen, _keen, 0.15f, 0.02f, new(wide * 0.62f, 0.24f), new(wide * 1.04f, 0.24f), new(wide * 1.14f, length * 0.72f), new(0, length * 1.01f), new(wide * 0.66f, length * 0.70f));
        Tip(length);
    }

    /// <summary>Builds a broad bent blade along +Y.</summary>
    private void Crescent(float length, float wide, float bow)
    {
        Ring[] rings = [.. new[] { (0, 0.64f), (0.25f, 1), (0.50f, 0.96f), (0.75f, 0.66f), (1, 0.04f) }.Select(r => new Ring(r.Item1 * length, r.Item2 * wide, 0.11f * r.Item2, Dx: -4 * bow * r.Item1 * (1 - r.Item1)))];
        _s.Loft(_spine, 6, rings);
        _s.Loft(_keen, 6, [.. rings.Select(ring => ring with { X = ring.X * 0.32f, Z = ring.Z + 0.04f, Dx = ring.Dx + ring.X * 0.72f })]);
    }

    /// <summary>Returns a place or a way from how far it is ahead and up in the picture, and how near it is to the eye.</summary>
    private Vector3 Pictured(float ahead, float up, float near) => Seen(ahead, RiseSeen * up + DepthSeen * near, RiseSeen * near - DepthSeen * up);

    /// <summary>Returns a way as it is seen in the picture. On a stage, the eye is as high as the figure.</summary>
    private Vector3 Toward(float ahead, float up, float near) => _isSmall ? Pictured(ahead, up, near) : Seen(ahead, up, near * 0.4f);

    /// <summary>Returns the place of a weapon that points a way from the hand. It is thick: a thin one would be lost at the size of a figure.</summary>
    private Matrix4x4 Gripped(Vector3 hand, Vector3 way, float length) =>
        Matrix4x4.CreateScale(1.24f, length, 1.24f) * Broadside(Pictured(hand.X, hand.Y, hand.Z), Toward(way.X, way.Y, way.Z));

    private Costume Costume => Palette.Of(_look.Stature);
    private Paint Cloth => new(Costume.Coat);
    private Paint Lower => new(Costume.Lower);

    /// <summary>Returns the scope in which all above the hips is built. It leans to the enemies, or away from them below 0, so that the weight is on one leg.</summary>
    private Solid.Scope Leaning(float share)
    {
        var way = Seen(share, 0, 0);
        return _s.In(new(1, 0, 0, 0, way.X, 1, way.Z, 0, 0, 0, 1, 0, -0.4f * way.X, 0, -0.4f * way.Z, 1));
    }

    /// <summary>Builds both legs. The first foot is nearer to the enemies.</summary>
    private void Boots(float ahead, float near, float behind, float nearBehind)
    {
        foreach (var (at, close) in new[] { (ahead, near), (behind, nearBehind) })
        {
            var (hip, foot) = (Seen(at * 0.6f, 0.44f, 0.10f), _isSmall ? Seen(at, 0.18f, close) : Seen(at * 0.8f, 0.20f - Legs, close * 0.4f - 0.10f));
            On((IsAhead(_look) ? -at : at) > 0 ? LeftLeg : RightLeg, hip);
            _s.Limb(Lower, hip, foot, 0.22f, 0.22f);
            if (_isSmall) Orb(_sole, foot, 0.25f, 0.20f, 0.28f, 10);
            else Orb(_sole, foot, 0.30f, 0.25f, 0.34f, 10);
        }
    }

    private void Boots(float apart, float near = 0.66f) => Boots(apart + 0.10f, near - 0.04f, -apart, near + 0.04f);

    /// <summary>Places the legs of somebody whose clothes reach the ground.</summary>
    private void HideLegs()
    {
        On(LeftLeg, new(0.2f, 0.5f, 0));
        On(RightLeg, new(-0.2f, 0.5f, 0));
        if (!_isSmall) Body(Lower, new(-Legs, 0.84f, 0.84f), new(0.10f, 0.74f, 0.74f));
    }

    /// <summary>Builds the coat with all that is worn with it, and the head above.</summary>
    private void Dress((float Height, float Wide) belt, (float Height, float Wide, float Deep) collar, (float Height, float Size) head, params ReadOnlySpan<Ring> rings)
    {
        Body(Cloth, rings);
        Belt(belt.Height, belt.Wide);
        Yoke(collar.Height, collar.Wide, collar.Deep);
        HeroHead(head.Height, head.Size);
    }

    private void Body(Paint paint, params ReadOnlySpan<Ring> rings)
    {
        On(Chest, new(0, 0.7f, 0));
        _s.Loft(paint, 20, rings);
    }

    /// <summary>Builds a broad belt with a buckle.</summary>
    private void Belt(float height, float wide)
    {
        _s.Loft(new(Costume.Belt), 20, new(height, wide * 1.02f, wide * 0.95f), new(height + 0.03f, wide * 1.12f, wide * 1.04f), new(height + 0.23f, wide * 1.11f, wide * 1.02f), new(height + 0.26f, wide, wide * 0.93f));
        var (at, way) = (Seen(0.10f, height + 0.13f, wide * 0.96f), Seen(0.10f, 0, 1));
        using (_s.In(Solid.Along(at, at + way))) _s.Block(_brass, default, 0.24f, 0.18f, 0.24f, 0.03f);
    }

    /// <summary>Builds a collar that covers the shoulders.</summary>
    private void Yoke(float height, float wide, float deep) =>
        _s.Loft(new(Costume.Collar), 20, new(height, wide * 1.02f, deep * 1.02f), new(height + 0.04f, wide * 1.10f, deep * 1.12f), new(height + 0.18f, wide * 0.98f, deep * 1.0f), new(1.36f, 0.30f, 0.28f));

    /// <summary>Builds a dome with a rim on each shoulder, beside the chin.</summary>
    private void ShoulderPieces(Paint dome, Paint rim, float apart, float size)
    {
        foreach (var way in new[] { 1, -1 })
        {
            _s.Bone = way > 0 == IsAhead(_look) ? RightArm : LeftArm;
            var at = Seen(way * apart, 1.00f, 0.16f);
            using var place = _s.In(Solid.Along(at, at + Toward(way * 0.50f, 0.86f, 0.10f)));
            _s.Loft(rim, 14, new(-0.06f, size * 0.96f, size * 0.96f), new(-0.03f, size * 1.12f, size * 1.12f), new(0.04f, size * 1.10f, size * 1.10f), new(0.06f, size, size));
            _s.Loft(dome, 14, new(0.04f, size, size), new(size * 0.46f, size * 0.86f, size * 0.86f), new(size * 0.78f, size * 0.48f, size * 0.48f), new(size * 0.88f, 0.03f, 0.03f));
        }
    }

    /// <summary>Builds the head, which looks up to the player.</summary>
    private void HeroHead(float height, float size)
    {
        On(Skull, new(0, height - 0.36f, 0));
        using var place = _s.At(new(0, height, -0.08f), pitch: _isSmall ? -LooksUp : 0, scale: size);
        Helmet();
    }

    /// <summary>Closes a hand around a gun, which would hide it otherwise.</summary>
    private void Grasp(Vector3 hand) => Fist(Pictured(hand.X, hand.Y, hand.Z) + Toward(0, -0.04f, _isSmall ? 0.30f : 0.75f), 0.21f);

    /// <summary>Builds a round hand with a thumb.</summary>
    private void Fist(Vector3 at, float size)
    {
        // Only heroes with a stature have a costume.
        var skin = _look.Stature == Stature.None ? new(Palm.Color.Dark(0.08f)) : new Paint(Costume.Hands);
        Orb(skin, at, size, size * 0.92f, size, 12);
        if (!_isSmall) _s.Horn(skin, 0.40f * size, 0.20f * size, at + Seen(-0.56f, 0.20f, 0.56f) * size, at + Seen(-0.06f, 0.62f, 0.80f) * size, at + Seen(0.56f, 0.60f, 0.72f) * size);
    }

    /// <summary>Builds the end of a scarf that the wind blows away from the enemies.</summary>
    private void ScarfEnd(Paint cloth)
    {
        _s.Bone = Chest;
        using var place = _s.In(Broadside(Seen(-0.34f, 1.04f, 0.30f), Toward(-1, _isSmall ? -0.02f : 0.16f, 0)));
        _s.Plate(cloth, 0.14f, 0.12f, 0.02f, new(-0.20f, 0), new(0.20f, 0), new(0.30f, 0.40f), new(0.26f, 0.66f), new(0.38f, 1.08f), new(0.04f, 0.90f), new(-0.26f, 1.10f), new(-0.30f, 0.66f), new(-0.18f, 0.36f));
    }

    private bool HasOwnHat => _look.Stature is Stature.Stork or Stature.Porter or Stature.Mantis;

    /// <summary>Builds what only this hero has on the head, and by which it is found again on all pages.</summary>
    private void Finery()
    {
        var back = MathF.Sign(Seen(-1, 0, 0).X);
        switch (_look.Stature)
        {
            case Stature.Stork: // a hat with a broad brim
                using (_s.At(new(0, 0.02f, -0.10f), roll: -8 * back, pitch: -14))
                {
                    Paint felt = new(Color.Rgb(0xC0447C), 0.05f);
                    _s.Loft(felt, 18, new(0.22f, 0.34f, 0.34f), new(0.23f, 0.54f, 0.50f), new(0.29f, 0.55f, 0.51f), new(0.32f, 0.32f, 0.32f));
                    _s.Loft(_hilt, 18, new(0.28f, 0.33f, 0.33f), new(0.37f, 0.32f, 0.32f));
                    _s.Loft(felt, 18, new(0.36f, 0.31f, 0.31f), new(0.50f, 0.27f, 0.27f), new(0.55f, 0.12f, 0.12f));
                    // On the board, where no hat may be higher than the others, only its tip would be seen.
                    if (!_isOnBoard) Feather(new(Color.Rgb(0xFFF0D4), 0.05f), new(back * 0.12f, 0.34f, 0.04f), back);
                }
                break;
            case Stature.Porter: // a scholar's cap with a tassel
                using (_s.At(new(0, -0.06f, -0.07f), roll: -6 * back, pitch: -12))
                {
                    Paint felt = new(Color.Rgb(0x2E8A58), 0.05f);
                    _s.Loft(felt, 18, new(0.16f, 0.36f, 0.36f), new(0.40f, 0.32f, 0.32f));
                    using (_s.At(new(0, 0.40f, 0), pitch: -90)) _s.Plate(felt, 0.09f, 0.03f, 0, Polygon(4, 0.66f));
                    _s.Ball(_hilt, new(0, 0.47f, 0), 0.08f, 0.05f, 0.08f, 8);
                    _s.Horn(_hilt, 0.04f, 0.04f, new(0, 0.47f, 0), new(back * 0.38f, 0.46f, 0.24f), new(back * 0.42f, 0.24f, 0.26f));
                    _s.Limb(_hilt, new(back * 0.42f, 0.26f, 0.26f), new(back * 0.43f, 0.04f, 0.27f), 0.06f, 0.11f, 8);
                }
                break;
            case Stature.Mantis: // feelers
                _s.Both(_ =>
                {
                    _s.Horn(_hilt, 0.05f, 0.05f, new(0.10f, 0.24f, 0.04f), new(0.15f, 0.48f, 0.02f), new(0.34f, 0.64f, 0.02f));
                    Orb(_hilt, new(0.38f, 0.66f, 0.02f), 0.12f, 0.12f, 0.12f, 8);
                });
                break;
            case Stature.Knight: Feather(new(Color.Rgb(0xE4543C), 0.05f), new(back * 0.08f, 0.28f, 0.04f), back); break;
            case Stature.Ranger: Feather(new(Color.Rgb(0x44A860), 0.05f), new(back * 0.10f, 0.26f, 0.14f), back); break;
            case Stature.Sage: // braids with ribbons
                _s.Both(_ =>
                {
                    Paint hair = new(Color.Rgb(0xD8703C), 0.05f);
                    foreach (var (x, y, size) in new[] { (0.35f, -0.16f, 0.13f), (0.39f, -0.34f, 0.14f), (0.38f, -0.52f, 0.12f) }) Orb(hair, new(x, y, 0.12f), size, 0.12f, size, 8);
                    _s.Ball(_hilt, new(0.37f, -0.63f, 0.12f), 0.10f, 0.06f, 0.10f, 8);
                    _s.Horn(hair, 0.09f, 0.02f, new(0.37f, -0.64f, 0.12f), new(0.38f, -0.74f, 0.13f), new(0.42f, -0.82f, 0.14f));
                });
                break;
            case Stature.Smith: // a beard
                // A head that looks straight ahead is further behind its collar.
                using (_s.At(new(0, -0.22f, _isSmall ? 0.24f : 0.42f), pitch: _isSmall ? 10 : -6))
                    _s.Loft(new(Color.Rgb(0x7C4630), 0.05f), 18, new(-0.56f, 0.08f, 0.06f), new(-0.48f, 0.20f, 0.12f), new(-0.26f, 0.34f, 0.17f), new(0, 0.37f, 0.18f), new(0.06f, 0.30f, 0.12f));
                break;
        }
    }

    /// <summary>Builds a broad feather that rises and curls to one side.</summary>
    private void Feather(Paint paint, Vector3 at, int side)
    {
        using var place = _s.At(at);
        _s.Horn(paint with { Color = paint.Color.Dark(0.16f) }, 0.06f, 0.05f, default, new(side * 0.05f, 0.12f, 0), new(side * 0.10f, 0.22f, 0));
        _s.Horn(paint, 0.16f, 0.05f, [.. Enumerable.Range(0, 9).Select(i => MathF.SinCos(i * 0.28f)).Select(it => new Vector3(side * (0.28f - it.Cos * 0.24f), 0.10f + it.Sin * 0.34f, 0))]);
    }

    /// <summary>Builds both arms: first the one without the weapon.</summary>
    private void HeroArms(Vector3 left, Vector3 right, float thick, bool isBare = true)
    {
        foreach (var hand in new[] { left, right })
        {
            var way = MathF.Sign(hand.X - (TwoHanded ? (left.X + right.X) / 2 : 0));
            var (shoulder, at) = (Seen(way * 0.42f, 1.02f, 0.06f), Pictured(hand.X, hand.Y, hand.Z));
            On(hand == left ? LeftArm : RightArm, shoulder);
            if (TwoHanded) _s.Bone = RightArm;
            _s.Horn(new(Costume.Coat.Dark(0.1f)), thick * 1.15f, thick * 0.9f, shoulder, (shoulder + at) / 2 + new Vector3(0, -0.04f, 0), at);
            if (!isBare) continue;
            // On the board, hands are the only light spots on the arms.
            if (!_isOnBoard) _s.Limb(new(Costume.Collar), Vector3.Lerp(shoulder, at, 0.70f), Vector3.Lerp(shoulder, at, 0.84f), thick * 1.12f, thick * 1.20f);
            Fist(at, thick * 1.15f);
        }
    }
}
