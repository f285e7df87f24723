using Engine;

namespace Art;

// Common enemies on the board: each is one large shape with a large face, dressed in a few broad pieces of clearly different lightness, and holds one broad weapon, or a pair, clear of it.
internal partial class UnitBuilder
{
    /// <summary>How a trade's body differs from the usual one: the widths of waist and chest, the thickness of the arms, by how many degrees it leans to its enemies, how far the head is ahead, up and near, as the player sees it, and how far each foot is aside.</summary>
    private readonly record struct Physique(float Waist, float Chest, float Arm, float Lean, Vector3 Head, float Foot = 0.33f);

    private static readonly Paint _haft = new(Color.Rgb(0x7A4F38), 0.1f), _metal = new(Color.Rgb(0x6C7A98), 0.5f), _edge = new(Color.Rgb(0x9CAED0), 0.4f), _back = new(Color.Rgb(0x56627E), 0.3f),
        _ground = new(Color.Rgb(0xEEF4FC), 0.1f, 0.45f), _brass = new(Color.Rgb(0xD69A34), 0.3f), _leather = new(Color.Rgb(0x4E3830), 0.1f), _hide = new(Color.Rgb(0x7C5440), 0.1f), _glove = new(Color.Rgb(0xBE8252), 0.1f);

    /// <summary>The cloth of the legs, which is darker than any coat and of another hue.</summary>
    private Paint Breeches => new(Color.Rgb(_look.Trade switch
    {
        Trade.Marksman => 0x4A4A60, Trade.Gunner or Trade.Digger => 0x44506C, Trade.Bomber => 0x5A4650, _ => 0x464E6A,
    }), 0.05f);

    /// <summary>The colour of the piece that lies over the coat: of another hue, and clearly lighter or darker. But the back of a digger is one dome.</summary>
    private Paint Accent => _look.Trade == Trade.Digger ? Coat with { Color = Coat.Color.Light(0.10f) } : new(Color.Rgb(Coat.Color is var c && LightOf(c) > 0.6f ? 0x8E4050 : c.B > c.R * 1.3f ? 0xC06A3C : c.B > c.R ? 0xC88A3C : c.B > c.G ? 0xD29A44 : 0x8290B4), 0.05f);

    /// <summary>The one bright thing that a common enemy wears: a belt, or the band of a hat.</summary>
    private static readonly Paint _favour = new(Color.Rgb(0xF6BC40), 0.1f, 0.15f);

    private Paint SleevePaint => Coat with { Color = Coat.Color.Dark(_look.Trade != Trade.None && LightOf(Coat.Color) < 0.6f ? 0.30f : 0.18f) };

    /// <summary>Common enemies lean towards whom they threaten, with the weight on the foot ahead.</summary>
    private Matrix4x4 Ready => !_isSmall || _look.Trade == Trade.None || _look.Plan == Plan.Rider || _look.Oddity != Oddity.None ? Matrix4x4.Identity
        : Matrix4x4.CreateFromAxisAngle(Seen(0, 0, 1), (IsAhead(_look) ? 1 : -1) * (Own?.Lean ?? 6) * MathF.PI / 180);

    /// <summary>Builds breeches, a belted coat with shoulders and a waist, and what the trade wears over it.</summary>
    private void Garb(float top, float b)
    {
        var (waist, chest) = Own is { } own ? (own.Waist * b, own.Chest * b) : (0.60f * b, 0.564f * b);
        _s.Loft(_leg, 20, new(-0.22f, waist * 0.72f, waist * 0.66f), new(-0.10f, waist * 0.98f, waist * 0.90f), new(0.14f, waist * 0.98f, waist * 0.90f));
        _s.Loft(Coat, 20, new(0.08f, waist * 1.02f, waist * 0.94f), new(top * 0.40f, waist * 0.92f, waist * 0.84f), new(top * 0.74f, chest * 1.14f, chest * 0.90f), new(top * 0.92f, chest * 0.96f, chest * 0.76f),
            new(top + 0.06f, 0.32f * b, 0.28f * b));
        _s.Loft(_favour, 20, new(0.06f, waist * 1.00f, waist * 0.92f), new(0.09f, waist * 1.10f, waist * 1.01f), new(0.26f, waist * 1.08f, waist * 0.99f), new(0.29f, waist * 0.96f, waist * 0.88f));
        using (_s.In(Solid.Along(default, Seen(0.25f, 0, 0.97f)))) _s.Block(_brass, new(0, waist * 0.95f, 0.17f), 0.28f, 0.18f, 0.22f, 0.03f);
        if (_look.Trade is Trade.Marksman or Trade.Gunner or Trade.Digger or Trade.Hunter) Strap();
        Kit(top, chest);

        void Strap() => _s.Horn(_favour, 0.11f, 0.11f, Seen(-chest * 0.70f, top * 0.80f, chest * 0.56f), Seen(-0.04f, top * 0.56f, chest * 0.98f), Seen(waist * 0.70f, 0.22f, waist * 0.70f));
    }

    /// <summary>Builds the light line along the ground edge of a blade, or on top of a barrel.</summary>
    private void Whetted(float thick, float near, params ReadOnlySpan<Vector2> line)
    {
        var path = new Vector3[line.Length];
        for (var i = 0; i < path.Length; i++) path[i] = new(line[i], near);
        _s.Horn(_ground, thick, thick, path);
    }

    /// <summary>The body of a trade that has one of its own on the board.</summary>
    private Physique? Own => !_isSmall || _look.Oddity != Oddity.None || _look.Plan == Plan.Beast ? null : _look.Trade switch
    {
        Trade.Brawler => new(0.50f, 0.60f, 1.40f, 4, new(-0.02f, 0, 0.06f), 0.24f),
        Trade.Soldier => new(0.56f, 0.56f, 1, 4, default),
        Trade.Marksman => new(0.82f, 0.60f, 0.92f, -2, default, 0.24f),
        Trade.Hunter => new(0.62f, 0.64f, 1.1f, 14, new(0.10f, -0.10f, 0.22f), 0.62f),
        Trade.Gunner => new(0.54f, 0.58f, 1.1f, 10, new(0.08f, 0.04f, -0.04f), 0.22f),
        Trade.Bomber => new(0.76f, 0.66f, 1.1f, 0, new(-0.08f, -0.06f, 0)),
        Trade.Digger => new(0.70f, 0.62f, 1.3f, 6, new(0.06f, 0, 0.16f), 0.40f),
        _ => null,
    };

    /// <summary>Whether the figure holds blades, drills or one broad weapon beside itself, and not before it.</summary>
    private bool IsSwinging => _isSmall && _look.Weapon == Weapon.Drills || Own != null && !_look.Shield && (IsMace || _look.Weapon == Weapon.Sickles);

    /// <summary>Whether both hands hold the axe across the body.</summary>
    private bool IsAcross => _look.Weapon == Weapon.Axe || _look.Weapon == Weapon.Club && _face is Head.Insect or Head.Horned;

    /// <summary>Whether the free hand is on the belt.</summary>
    private bool IsAkimbo => IsSwinging && IsMace && !IsAcross;

    /// <summary>Whether the gun lies across the chest, with its muzzle up.</summary>
    private bool IsPorting => Own != null && IsPorted(_look);

    private static bool IsPorted(UnitLook look) => look.Trade == Trade.Soldier && look.Weapon is Weapon.Rifle or Weapon.Cannon && look.Faction.Head is Head.Spire or Head.Skull;

    private bool IsMace => _look.Weapon is Weapon.Club or Weapon.Axe or Weapon.Blade;

    /// <summary>Returns where the left arm and the right one begin. Those who hold something on both sides show both arms.</summary>
    private (Vector3 Left, Vector3 Right) Shoulders(float wide, float high)
    {
        // Arms come out below the cape, which would be torn where they meet.
        if (Own != null) (wide, high) = (wide * 0.86f, high - 0.16f);
        if (!IsSwinging) return (new(wide, high, 0), new(-wide, high, 0));
        return (Seen(-wide, high, 0.10f), Seen(wide, high, 0.10f));
    }

    /// <summary>Returns the places of both hands, or null for weapons that are held as heroes do.</summary>
    private (Vector3, Vector3)? OwnStance(float top) => _look.Weapon switch
    {
        Weapon.Rocket => (Seen(0.56f, top * 0.36f, 0.98f), Seen(-0.30f, top * 0.14f, 1.10f)),
        Weapon.Bomb => (Seen(-0.30f, 0.12f, 0.98f), Seen(0.80f, 0.12f, 0.62f)),
        Weapon.Longarm when Own != null => (Seen(0.50f, top * 0.46f, 0.90f), Seen(-0.40f, top * 0.40f, 0.90f)),
        _ when IsPorting => (Seen(0.46f, 0.26f, 0.86f), Seen(-0.16f, -0.04f, 1)),
        _ when IsSwinging && IsAcross => (Seen(-0.36f, 0.06f, 1.02f), Seen(0.78f, 0.34f, 0.82f)),
        _ when IsAkimbo => (Seen(-0.96f, 0.14f, 0.62f), Seen(1.04f, 0.14f, 0.66f)),
        Weapon.Drills when IsSwinging => (Seen(-0.80f, top * 0.20f, 0.56f), Seen(0.80f, top * 0.20f, 0.56f)),
        _ when IsSwinging => (Seen(-0.76f, top * 0.16f, 0.62f), Seen(0.76f, top * 0.16f, 0.62f)),
        _ => null,
    };

    /// <summary>Builds what the hands hold, if this trade holds it in its own way.</summary>
    private bool HoldOwn(Vector3 left, Vector3 right)
    {
        switch (_look.Weapon)
        {
            case Weapon.Rocket:
                using (_s.In(Broadside((left + right) / 2 + Seen(-0.06f, 0.24f, 0.02f), Seen(1, 0.40f, 0)))) Tube();
                // The fingers around it
                _s.Ball(Palm, (left + right) / 2 + Seen(0.22f, 0.46f, 0.32f), 0.20f, 0.22f, 0.20f, 8);
                return true;
            case Weapon.Bomb: using (_s.At((left + right) / 2 + Seen(0, -0.36f, 0.10f))) Bomb(); return true;
            case Weapon.Longarm when Own != null:
                using (_s.In(View(right + Seen(0, 0.04f, 0.10f)))) using (_s.At(default, roll: 6))
                {
                    LongGun();
                    _s.Ball(Palm, new(0.62f, -0.08f, 0.16f), 0.20f, 0.18f, 0.18f, 8);
                }
                return true;
            case var _ when IsPorting:
                using (_s.In(Matrix4x4.CreateScale(1.2f) * Broadside((left + right) / 2, Seen(1, 0.66f, -0.30f)))) LineGun();
                return true;
            case var _ when IsSwinging && IsAcross:
                _s.Limb(_haft, left + Seen(-0.24f, -0.04f, 0.10f), right + Seen(0, 0, 0.12f), 0.14f, 0.14f, 6);
                using (_s.In(View(right))) using (_s.At(new(0, 0, 0.12f), roll: -20, scale: 1.02f)) Mace();
                return true;
            case var _ when IsAkimbo:
                using (_s.In(View(right))) using (_s.At(new(0.04f, 0.10f, 0.26f), roll: -8, scale: 1.02f)) Mace();
                return true;
            case var weapon when IsSwinging:
                foreach (var way in new[] { 1, -1 })
                {
                    _s.Bone = way > 0 ? RightArm : LeftArm;
                    using var seen = _s.In(Matrix4x4.CreateScale(way, 1, 1) * View(way > 0 ? right : left));
                    using var turned = _s.At(weapon == Weapon.Drills ? new(0, 0, 0.30f) : new(0.06f, 0.10f, 0.14f), roll: weapon == Weapon.Drills ? -66 : -34, scale: 0.96f);
                    if (weapon == Weapon.Drills) Drill();
                    else Cleaver();
                }
                return true;
            default: return false;
        }
    }

    /// <summary>Builds a tube that is as large as whoever carries it. Its rocket looks out at the front.</summary>
    private void Tube()
    {
        _s.Loft(_haft, 12, new(-1.20f, 0.40f, 0.40f), new(-1.00f, 0.31f, 0.31f), new(-0.70f, 0.29f, 0.29f));
        _s.Loft(Barrel, 12, new(-0.72f, 0.30f, 0.30f), new(0.84f, 0.30f, 0.30f));
        _s.Loft(_haft, 12, new(0.78f, 0.36f, 0.36f), new(1.04f, 0.40f, 0.40f));
        _s.Loft(new(Color.Rgb(0xE8B23A), 0.1f), 12, new(1.00f, 0.35f, 0.35f), new(1.16f, 0.33f, 0.33f), new(1.56f, 0.04f, 0.04f));
        Tip(1.5f);
    }

    private void Bomb()
    {
        using var place = _s.At(new(0, 0.50f, 0));
        _s.Ball(_dark, default, 0.62f, 0.62f, 0.62f, 14);
        _s.Ball(_metal, Seen(0.20f, 0.30f, 0.34f), 0.13f, 0.13f, 0.13f, 8);
        _s.Limb(_metal, Seen(0.22f, 0.46f, 0), Seen(0.32f, 0.66f, 0), 0.19f, 0.17f, 8);
        _s.Horn(_bone, 0.06f, 0.06f, Seen(0.32f, 0.64f, 0), Seen(0.44f, 0.90f, 0), Seen(0.74f, 0.94f, 0));
        _s.Horn(new(Color.Rgb(0xFFC400), 0, 0.3f), 0.22f, 0.01f, Seen(0.78f, 0.88f, 0), Seen(0.88f, 1.14f, 0), Seen(0.80f, 1.52f, 0));
        Tip(0.5f);
    }

    private void Drill()
    {
        _s.Loft(_haft, 12, new(-0.14f, 0.30f, 0.30f), new(0.06f, 0.36f, 0.36f));
        _s.Loft(_edge, 12, new(0.02f, 0.46f, 0.46f), new(1.10f, 0.02f, 0.02f));
        _s.Loft(_gunmetal, 12, new(0.38f, 0.32f, 0.32f), new(0.42f, 0.37f, 0.37f), new(0.52f, 0.32f, 0.32f), new(0.56f, 0.26f, 0.26f));
        Tip(1.2f);
    }

    /// <summary>Builds a blade that is broad near its point. Its edge is at +X.</summary>
    private void Cleaver()
    {
        _s.Plate(_edge, 0.20f, 0.2f, 0.02f, new(-0.16f, 0.16f), new(0.20f, 0.16f), new(0.36f, 0.62f), new(0.34f, 0.98f), new(0.06f, 1.30f), new(-0.16f, 0.90f));
        Whetted(0.07f, 0.06f, new(0.22f, 0.30f), new(0.33f, 0.62f), new(0.31f, 0.96f), new(0.08f, 1.22f));
        _s.Block(_back, new(0, 0.12f, 0), 0.60f, 0.18f, 0.34f, 0.04f);
        Tip(1.1f);
    }

    /// <summary>Builds a gun that is as long as the tile along +X. It is thick, as a thin one would be a line across the body.</summary>
    private void LongGun()
    {
        _s.Plate(_haft, 0.26f, 0.12f, 0, new(-0.90f, -0.36f), new(-0.84f, 0.14f), new(0.16f, 0.20f), new(0.16f, -0.16f));
        _s.Limb(Barrel, new(0.10f, 0.04f, 0), new(1.70f, 0.04f, 0), 0.22f, 0.22f, 8);
        _s.Limb(_ground, new(0.20f, 0.16f, 0.08f), new(1.50f, 0.16f, 0.08f), 0.11f, 0.11f, 6);
        using (_s.In(Solid.Along(new(1.50f, 0.04f, 0), new(2, 0.04f, 0)))) _s.Loft(_brass, 10, new(0, 0.26f, 0.26f), new(0.36f, 0.38f, 0.38f));
        Tip(new Vector3(1.8f, 0.04f, 0));
    }

    /// <summary>Builds an axe, a broad sword, or a club with spikes. Brawlers of each people have one of them. Its haft leans back into the hand, which hides it.</summary>
    private void Mace()
    {
        switch (_look.Weapon)
        {
            case Weapon.Axe:
            case Weapon.Club when _face is Head.Insect or Head.Bird or Head.Horned or Head.Lens:
                _s.Limb(_haft, new(0, -0.12f, -0.16f), new(0, 1.00f, 0), 0.14f, 0.14f, 6);
                _s.Plate(Clean(_edge), 0.24f, 0.2f, 0.02f, new(-0.26f, 0.32f), new(0.16f, 0.32f), new(0.44f, 0.04f), new(0.74f, 0.20f), new(0.80f, 0.60f), new(0.66f, 0.98f), new(0.40f, 1.08f), new(0.16f, 0.84f), new(-0.26f, 0.84f));
                _s.Block(_back, new(-0.06f, 0.58f, 0), 0.40f, 0.60f, 0.32f, 0.05f);
                Whetted(0.08f, 0.06f, new(0.48f, 0.10f), new(0.71f, 0.24f), new(0.76f, 0.60f), new(0.63f, 0.94f), new(0.44f, 1.02f));
                break;
            case Weapon.Blade:
            case Weapon.Club when _face is Head.Spire or Head.Skull:
                _s.Limb(_haft, new(0, -0.12f, -0.16f), new(0, 0.20f, 0), 0.13f, 0.13f, 6);
                _s.Block(_back, new(0, 0.14f, 0), 0.80f, 0.18f, 0.30f, 0.04f);
                _s.Plate(_edge, 0.24f, 0.3f, 0.03f, new(-0.26f, 0.22f), new(0.26f, 0.22f), new(0.34f, 0.94f), new(0, 1.34f), new(-0.34f, 0.94f));
                Whetted(0.08f, 0.07f, new(0.22f, 0.32f), new(0.28f, 0.92f), new(0.02f, 1.26f));
                break;
            default:
                _s.Limb(_haft, new(0, -0.12f, -0.16f), new(0, 0.30f, 0), 0.14f, 0.16f, 6);
                using (_s.At(new(0.08f, 0.56f, 0)))
                {
                    _s.Ball(_back, default, 0.42f, 0.42f, 0.40f, 12);
                    for (var i = 0; i < 6; i++) if (MathF.SinCos(i * MathF.Tau / 6) is var (x, y)) _s.Horn(_iron, 0.17f, 0.02f, new(x * 0.34f, y * 0.34f, 0.04f), new(x * 0.52f, y * 0.52f, 0.04f), new(x * 0.72f, y * 0.72f, 0.04f));
                    _s.Horn(_iron, 0.17f, 0.02f, new(0, 0, 0.30f), new(0, 0, 0.46f), new(0, 0, 0.62f));
                }
                break;
        }
        Tip(1);
    }

    /// <summary>Builds a soldier's gun. Its outline tells the people: a trumpet, two barrels, a long pipe with a golden mouth, or a short thick barrel with a drum.</summary>
    private void LineGun()
    {
        _s.Plate(_haft, 0.26f, 0.16f, 0, new(-0.08f, -0.56f), new(0.30f, -0.56f), new(0.14f, 0.10f), new(-0.16f, 0.10f));
        switch (_look.Weapon)
        {
            case Weapon.Cannon:
                _s.Loft(_haft, 10, new(0, 0.22f, 0.22f), new(0.30f, 0.24f, 0.24f));
                _s.Loft(Barrel, 12, new(0.26f, 0.20f, 0.20f), new(0.66f, 0.22f, 0.22f), new(1.06f, 0.50f, 0.50f));
                _s.Loft(_dark, 12, new(1.04f, 0.40f, 0.40f), new(1.09f, 0.38f, 0.38f));
                break;
            case Weapon.Barrels:
                _s.Block(_back, new(0, 0.04f, 0), 0.62f, 0.36f, 0.34f, 0.05f);
                foreach (var x in new[] { -0.21f, 0.21f }) _s.Limb(Barrel, new(x, 0.34f, 0), new(x, 1.16f, 0), 0.17f, 0.17f, 8);
                _s.Block(_brass, new(0, 0.96f, 0), 0.82f, 0.20f, 0.40f, 0.04f);
                break;
            case var _ when _face is Head.Spire or Head.Skull or Head.Horned:
                _s.Limb(Barrel, new(0, 0.06f, 0), new(0, 1.14f, 0), 0.18f, 0.18f, 8);
                _s.Loft(_brass, 10, new(0.98f, 0.24f, 0.24f), new(1.26f, 0.30f, 0.30f));
                break;
            default:
                _s.Plate(_haft, 0.30f, 0.14f, 0, new(-0.22f, 0), new(0.22f, 0), new(0.22f, 0.40f), new(-0.22f, 0.40f));
                _s.Ball(_haft, new(0.34f, 0.30f, 0), 0.24f, 0.24f, 0.16f, 10);
                _s.Limb(Barrel, new(0, 0.36f, 0), new(0, 1.14f, 0), 0.22f, 0.22f, 8);
                break;
        }
        Tip(1.2f);
    }
}
