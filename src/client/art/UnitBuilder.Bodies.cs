using Engine;

namespace Art;

// Common enemies who are known by their shadow alone: the ape-like brawler, the soldier behind his gun, the gunner under his tube, the bomber behind his bomb, and the digger, who is half a mole.
internal partial class UnitBuilder
{
    /// <summary>How a trade's body differs from the usual one: the widths of waist and chest, the thickness of the arms, and how far the head is ahead, up and near, as the player sees it.</summary>
    private readonly record struct Physique(float Waist, float Chest, float Arm, Vector3 Head);

    private static readonly Paint _haft = new(Color.Rgb(0x7A4F38), 0.1f), _metal = new(Color.Rgb(0xB2BED4), 0.4f);

    /// <summary>The body of a trade that has one of its own on the board.</summary>
    private Physique? Own => !_isSmall || _look.Oddity != Oddity.None || _look.Plan == Plan.Beast ? null : _look.Trade switch
    {
        Trade.Brawler => new(0.44f, 0.56f, 1.45f, new(-0.14f, -0.13f, 0.08f)),
        Trade.Soldier => new(0.54f, 0.52f, 1, default),
        Trade.Gunner => new(0.62f, 0.50f, 1.1f, new(-0.06f, 0, -0.06f)),
        Trade.Bomber => new(0.62f, 0.54f, 1.1f, new(-0.08f, -0.06f, 0)),
        Trade.Digger => new(0.56f, 0.50f, 1.2f, new(-0.16f, 0.04f, 0.10f)),
        _ => null,
    };

    /// <summary>Whether a brawler holds his weapon low beside him.</summary>
    private bool IsSwinging => _look.Trade == Trade.Brawler && Own != null && !_look.Shield && _look.Weapon is Weapon.Club or Weapon.Axe or Weapon.Blade or Weapon.Spear;

    /// <summary>Returns where the left arm and the right one begin. A brawler's broad shoulders are seen on both sides of his head; the far one would be a hump behind it.</summary>
    private (Vector3 Left, Vector3 Right) Shoulders(float wide, float high)
    {
        if (Own == null || _look.Trade != Trade.Brawler) return (new(wide, high, 0), new(-wide, high, 0));
        var ahead = IsAhead(_look) ? wide : -wide;
        return (Seen(-ahead, high, 0), Seen(ahead, high, 0));
    }

    /// <summary>Builds what bulges from the trunk: a brawler's shoulders, or a digger's round back.</summary>
    private void Muscles(float top)
    {
        if (Own == null) return;
        if (_look.Trade == Trade.Brawler) foreach (var ahead in new[] { 0.70f, -0.78f }) _s.Ball(Coat, Seen(ahead, top + 0.03f, 0), 0.46f, 0.42f, 0.46f, 12);
        if (_look.Trade != Trade.Digger) return;
        _s.Ball(Coat, Seen(-0.44f, top * 0.55f, -0.06f), 0.76f, 0.60f, 0.76f, 14);
    }

    /// <summary>Returns the places of both hands, or null for weapons that are held as heroes do.</summary>
    private (Vector3, Vector3)? OwnStance(float top) => _look.Weapon switch
    {
        Weapon.Rocket => (Seen(0.56f, top * 0.62f, 0.88f), Seen(-0.30f, top * 0.40f, 1)),
        Weapon.Bomb => (Seen(-0.30f, 0.12f, 0.98f), Seen(0.80f, 0.12f, 0.62f)),
        Weapon.Drills => (Seen(-0.80f, 0.16f, 0.62f), Seen(0.98f, 0.04f, 0.36f)),
        _ when IsSwinging => (Seen(-0.96f, 0, 0.36f), Seen(1.00f, top * 0.02f, 0.74f)),
        _ => null,
    };

    /// <summary>Builds what the hands hold, if this trade holds it in its own way.</summary>
    private bool HoldOwn(Vector3 left, Vector3 right)
    {
        switch (_look.Weapon)
        {
            case Weapon.Rocket: using (_s.In(Broadside((left + right) / 2 + Seen(-0.06f, 0.28f, -0.20f), Seen(1, 0.40f, 0)))) Tube(); return true;
            case Weapon.Bomb: using (_s.At((left + right) / 2 + Seen(0, -0.36f, 0.10f))) Bomb(); return true;
            case Weapon.Drills:
                using (_s.In(Broadside(right, Seen(0.50f, 1, -0.10f)))) Drill();
                return true;
            case var _ when IsSwinging:
                using (_s.In(Broadside(right, Seen(0.10f, 1, 0)))) ShortTool();
                return true;
            default: return false;
        }
    }

    /// <summary>Builds a tube that is as large as whoever carries it. Its rocket looks out at the front.</summary>
    private void Tube()
    {
        _s.Loft(_haft, 12, new(-1.20f, 0.46f, 0.46f), new(-1.00f, 0.36f, 0.36f), new(-0.70f, 0.34f, 0.34f));
        _s.Loft(_metal, 12, new(-0.72f, 0.36f, 0.36f), new(0.84f, 0.36f, 0.36f));
        _s.Loft(_haft, 12, new(0.78f, 0.42f, 0.42f), new(1.04f, 0.46f, 0.46f));
        _s.Loft(new(Color.Rgb(0xFFCB3C), 0.1f), 12, new(1.00f, 0.40f, 0.40f), new(1.16f, 0.38f, 0.38f), new(1.56f, 0.04f, 0.04f));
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
        _s.Loft(_haft, 12, new(-0.20f, 0.26f, 0.26f), new(-0.06f, 0.44f, 0.44f), new(0.06f, 0.44f, 0.44f));
        _s.Loft(_metal, 12, new(0.04f, 0.42f, 0.42f), new(1.10f, 0.02f, 0.02f));
        Tip(1.2f);
    }

    /// <summary>Builds the brawler's weapon, which each people makes in its own form: an axe, a broad sword, or a club.</summary>
    private void Mace()
    {
        switch (_face)
        {
            case Head.Insect or Head.Bird or Head.Horned or Head.Lens:
                _s.Limb(_haft, new(0, -0.40f, 0), new(0, 1.40f, 0), 0.13f, 0.13f, 6);
                _s.Plate(_blade, 0.26f, 0.2f, 0.02f, new(0.10f, 0.86f), new(0.50f, 0.42f), new(0.62f, 1.00f), new(0.50f, 1.58f), new(0.10f, 1.14f), new(-0.10f, 1.14f), new(-0.46f, 1.50f),
                    new(-0.56f, 1.00f), new(-0.46f, 0.50f), new(-0.10f, 0.86f));
                Gleam(0.10f, new(0.48f, 0.58f), new(0.57f, 1.00f), new(0.48f, 1.42f));
                break;
            case Head.Spire or Head.Skull:
                _s.Limb(_haft, new(0, -0.36f, 0), new(0, 0.20f, 0), 0.12f, 0.12f, 6);
                _s.Block(_hilt, new(0, 0.16f, 0), 0.80f, 0.18f, 0.28f, 0.04f);
                _s.Plate(_blade, 0.24f, 0.3f, 0.03f, new(-0.24f, 0.30f), new(0.24f, 0.30f), new(0.30f, 1.40f), new(0, 1.94f), new(-0.30f, 1.40f));
                Gleam(0.10f, new(0.17f, 0.42f), new(0.22f, 1.38f), new(0.06f, 1.70f));
                break;
            default:
                _s.Loft(_haft, 8, new(-0.50f, 0.13f, 0.13f), new(0.30f, 0.15f, 0.15f), new(0.60f, 0.20f, 0.20f));
                _s.Loft(_blade, 12, new(0.48f, 0.20f, 0.20f), new(0.72f, 0.37f, 0.37f), new(1.08f, 0.37f, 0.37f), new(1.32f, 0.20f, 0.20f));
                _s.Both(_ => _s.Horn(_bone, 0.17f, 0.01f, new(0.28f, 1.04f, 0.10f), new(0.46f, 1.12f, 0.12f), new(0.68f, 1.24f, 0.14f)));
                _s.Horn(_bone, 0.17f, 0.01f, new(0, 1.24f, 0.10f), new(0, 1.44f, 0.12f), new(0, 1.74f, 0.14f));
                _s.Horn(_bone, 0.17f, 0.02f, new(0, 0.86f, 0.30f), new(0, 0.86f, 0.46f), new(0, 0.86f, 0.64f));
                break;
        }
        Tip(1.3f);
    }

    /// <summary>Builds a soldier's gun. Its outline tells the people: a trumpet, two barrels, a long pipe with a golden mouth, or a short thick barrel with a drum.</summary>
    private void LineGun()
    {
        _s.Plate(_haft, 0.26f, 0.16f, 0, new(-0.12f, -0.66f), new(0.42f, -0.66f), new(0.18f, 0.10f), new(-0.16f, 0.10f));
        switch (_look.Weapon)
        {
            case Weapon.Cannon:
                _s.Loft(_haft, 10, new(0, 0.22f, 0.22f), new(0.30f, 0.24f, 0.24f));
                _s.Loft(_metal, 12, new(0.26f, 0.20f, 0.20f), new(0.66f, 0.22f, 0.22f), new(1.06f, 0.50f, 0.50f));
                _s.Loft(_dark, 12, new(1.04f, 0.40f, 0.40f), new(1.09f, 0.38f, 0.38f));
                break;
            case Weapon.Barrels:
                _s.Block(_haft, default, 0.62f, 0.40f, 0.34f, 0.05f);
                foreach (var x in new[] { -0.21f, 0.21f }) _s.Limb(_metal, new(x, 0.34f, 0), new(x, 1.16f, 0), 0.17f, 0.17f, 8);
                break;
            case var _ when _face is Head.Spire or Head.Skull or Head.Horned:
                _s.Limb(_metal, new(0, 0.06f, 0), new(0, 1.14f, 0), 0.18f, 0.18f, 8);
                _s.Loft(_hilt, 10, new(0.98f, 0.24f, 0.24f), new(1.26f, 0.30f, 0.30f));
                break;
            default:
                _s.Plate(_haft, 0.30f, 0.14f, 0, new(-0.22f, 0), new(0.22f, 0), new(0.22f, 0.40f), new(-0.22f, 0.40f));
                _s.Ball(_haft, new(0.34f, 0.30f, 0), 0.24f, 0.24f, 0.16f, 10);
                _s.Limb(_metal, new(0, 0.36f, 0), new(0, 1.14f, 0), 0.22f, 0.22f, 8);
                break;
        }
        Tip(1.2f);
    }
}
