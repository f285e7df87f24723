using Engine;

namespace Art;

// Weapons, crests and wings for the board. Neighbours stand close together there, so that all of them stay over the own tile, and each is one thick shape in few colours.
internal partial class UnitBuilder
{
    private static readonly Paint _wood = new(Color.Rgb(0x7A5232), 0.1f), _iron = new(Color.Rgb(0xC9D3E2), 0.5f), _gunmetal = new(Color.Rgb(0x4A546C), 0.3f);

    /// <summary>The angle in degrees by which idle figures look past the player. Blades are turned by it, as they would be thin lines from the side.</summary>
    private const float Aside = 45;

    /// <summary>Whether the figure looks to the left, as enemies do in a wide window.</summary>
    private bool IsEnemy => _look.Trade != Trade.None;

    /// <summary>Returns the places of both hands: beside the chest, where a weapon stands upright between the own face and the neighbours.</summary>
    private (Vector3, Vector3) CloseHands(Frame f, float top)
    {
        var beside = MathF.Max(f.Wide, 0.66f) + 0.12f;
        Vector3 rest = new(f.Wide + 0.06f, top * 0.14f, 0.30f), ready = new(-beside, top * 0.42f, 0.44f);
        return _look.Weapon switch
        {
            Weapon.Rifle or Weapon.Barrels or Weapon.Cannon => (new(0.46f, top * 0.66f, 0.66f), new(-0.44f * f.Bulk, top * 0.10f, 0.60f)),
            Weapon.Launcher => (new(0.50f * f.Bulk, top * 0.45f, 0.62f), new(-f.Wide * 0.9f, top + 0.14f, 0.30f)),
            Weapon.Bow => OwnHands(f, top),
            Weapon.Rocket => (rest, ready with { X = -beside - 0.16f }),
            Weapon.Bomb => (rest, new(-beside, top * 0.36f, 0.56f)),
            Weapon.Sickles or Weapon.Drills or Weapon.Knives => (new(beside, top * 0.30f, 0.50f), ready),
            Weapon.Claw or Weapon.Fists => (new(beside, top * 0.26f, 0.52f), new(-beside, top * 0.34f, 0.56f)),
            Weapon.Chain or Weapon.Flail or Weapon.Lantern => (rest, new(-beside, top * 0.74f, 0.44f)),
            _ when _look.Shield => (new(f.Wide + 0.02f, top * 0.36f, 0.50f), ready),
            _ => (rest, ready),
        };
    }

    /// <summary>Builds what the hands hold. Returns false for weapons that are the same in all sizes.</summary>
    private bool HoldClose(Vector3 left, Vector3 right)
    {
        _s.Bone = RightArm;
        var up = new Vector3(-0.05f, 1, -0.28f);
        switch (_look.Weapon)
        {
            case Weapon.Rifle or Weapon.Barrels or Weapon.Cannon:
                using (_s.In(Solid.Along(right, left))) ShortGun();
                return true;
            case Weapon.Sickles or Weapon.Drills or Weapon.Knives:
                _s.Both(side =>
                {
                    _s.Bone = side > 0 ? LeftArm : RightArm;
                    var hand = side > 0 ? left : right with { X = -right.X };
                    using (_s.In(Solid.Along(hand, hand + up with { X = 0.12f }))) using (_s.At(default, yaw: side > 0 == IsEnemy ? Aside : -Aside)) ShortTool();
                });
                return true;
            case Weapon.Claw:
                foreach (var hand in new[] { right, left })
                {
                    _s.Bone = hand == right ? RightArm : LeftArm;
                    using (_s.In(Solid.Along(hand, hand + new Vector3(0, 0.1f, 1)))) ShortTool();
                }
                return true;
            case Weapon.Launcher or Weapon.Pistol or Weapon.Flail or Weapon.Lantern or Weapon.Chain or Weapon.Fists or Weapon.Bow or Weapon.Kegs: return false;
            case Weapon.Bomb: using (_s.At(right)) Tool(); return true;
            default: using (_s.In(Solid.Along(right, right + up))) using (_s.At(default, yaw: IsEnemy && !IsLeftHanded(_look) ? Aside : -Aside)) ShortTool(); return true;
        }
    }

    /// <summary>Builds a gun that lies across the chest: a dark bar on a light body.</summary>
    private void ShortGun()
    {
        var wide = _look.Weapon == Weapon.Rifle ? 1 : 1.35f;
        _s.Block(_wood, new(0, -0.56f, 0), 0.28f * wide, 0.66f, 0.36f * wide, 0.05f);
        _s.Limb(_gunmetal, new(0, 0.06f, 0), new(0, 1.08f, 0), 0.15f * wide, 0.15f * wide, 8);
        _s.Loft(_look.Trade == Trade.None ? _charge with { Glow = 0.5f } : _plume, 8, new(1.02f, 0.20f * wide, 0.20f * wide), new(1.24f, 0.20f * wide, 0.20f * wide));
        Tip(1.3f);
    }

    /// <summary>Builds the weapon along +Y from the grip.</summary>
    private void ShortTool()
    {
        switch (_look.Weapon)
        {
            case Weapon.Club:
                using (_s.At(default, scale: 1.2f)) ShortMace();
                Tip(1.5f);
                break;
            case Weapon.Hammer:
                Shaft(-0.4f, 0.9f);
                Mallet(_iron, _gunmetal);
                Tip(1.1f);
                break;
            case Weapon.Axe or Weapon.Scythe or Weapon.GreatScythe:
                Shaft(-0.6f, 1.35f);
                // The blade points away from the face.
                if (_look.Weapon == Weapon.Axe) _s.Plate(_iron, 0.20f, 0.25f, 0.02f, new(0.06f, 0.62f), new(0.06f, 1.20f), new(-0.46f, 1.42f), new(-0.62f, 0.92f), new(-0.46f, 0.42f));
                else _s.Plate(_iron, 0.18f, 0.25f, 0.02f, new(0.14f, 1.02f), new(0.14f, 1.42f), new(-0.42f, 1.40f), new(-0.84f, 0.74f), new(-0.36f, 0.98f));
                Tip(1.2f);
                break;
            case Weapon.Spear:
                Shaft(-0.6f, 1.1f);
                _s.Plate(_iron, 0.18f, 0.25f, 0.04f, new(0, 0.88f), new(0.27f, 1.20f), new(0, 1.82f), new(-0.27f, 1.20f));
                Tip(1.7f);
                break;
            case Weapon.Staff or Weapon.Storm:
                Shaft(-0.7f, 1.0f);
                var gem = _look.Weapon == Weapon.Staff ? _charge with { Glow = 0.7f } : new Paint(Color.Rgb(0xFFF3B0), 0, 0.9f);
                _s.Loft(_trim, 6, new(0.90f, 0.12f, 0.12f), new(1.08f, 0.24f, 0.24f));
                _s.Loft(gem, 6, new(1.04f, 0.18f, 0.18f), new(1.34f, 0.38f, 0.38f), new(1.88f, 0.02f, 0.02f));
                Tip(1.4f);
                break;
            case Weapon.Sickles:
                Shaft(-0.3f, 0.3f);
                _s.Plate(_iron, 0.20f, 0.25f, 0.03f, new(-0.13f, 0.22f), new(0.15f, 0.22f), new(0.38f, 0.66f), new(0.28f, 1.14f), new(-0.16f, 1.50f), new(-0.08f, 0.82f));
                Tip(1.1f);
                break;
            case Weapon.Drills:
                _s.Loft(_gunmetal, 8, new(-0.12f, 0.36f, 0.36f), new(0.20f, 0.46f, 0.46f));
                _s.Loft(_iron, 8, new(0.18f, 0.43f, 0.43f), new(1.34f, 0.02f, 0.02f));
                _s.Loft(_gunmetal, 8, new(0.52f, 0.335f, 0.335f), new(0.74f, 0.255f, 0.255f));
                Tip(1.2f);
                break;
            case Weapon.Claw:
                for (var i = -1; i <= 1; i += 2) _s.Horn(_iron, 0.13f, 0.02f, new(i * 0.12f, 0.05f, 0), new(i * 0.16f, 0.32f, -0.04f), new(i * 0.12f, 0.58f, 0.08f));
                Tip(0.5f);
                break;
            case Weapon.Longarm or Weapon.Rocket:
                using (_s.At(new(0, -0.12f, 0), scale: _look.Weapon == Weapon.Rocket ? 1 : 0.9f)) Tool();
                break;
            default:
                var knife = _look.Weapon == Weapon.Knives;
                _s.Block(_trim, new(0, 0.14f, 0), knife ? 0.36f : 0.56f, 0.14f, 0.22f, 0.04f);
                _s.Plate(_iron, 0.18f, 0.3f, 0.04f, new(-0.18f, 0.24f), new(0.18f, 0.24f), new(0.21f, knife ? 0.66f : 1.10f), new(0, knife ? 1.0f : 1.50f), new(-0.21f, knife ? 0.66f : 1.10f));
                Tip(knife ? 0.9f : 1.4f);
                break;
        }
    }

    private void Shaft(float from, float to) => _s.Limb(_wood, new(0, from, 0), new(0, to, 0), 0.10f, 0.10f, 6);

    private void Mallet(Paint head, Paint band)
    {
        using var turned = _s.At(new(0, 1.16f, 0), roll: 90);
        _s.Loft(head, 8, new(-0.50f, 0.29f, 0.29f, 6), new(0.50f, 0.29f, 0.29f, 6));
        _s.Loft(band, 8, new(-0.17f, 0.32f, 0.32f, 6), new(0.17f, 0.32f, 0.32f, 6));
    }

    /// <summary>Builds the brawler's mace, which each people makes in its own form: a club, an axe, a pointed plate, or a hammer.</summary>
    private void ShortMace()
    {
        switch (_face)
        {
            case Head.Orc or Head.Beard:
                _s.Loft(new(Color.Rgb(0xA8683A), 0.1f), 8, new(-0.30f, 0.10f, 0.10f), new(0.40f, 0.16f, 0.16f), new(1.15f, 0.36f, 0.36f), new(1.38f, 0.26f, 0.26f));
                _s.Loft(_iron, 8, new(0.74f, 0.31f, 0.31f), new(0.96f, 0.37f, 0.37f));
                break;
            case Head.Insect or Head.Bird or Head.Horned:
                Shaft(-0.3f, 1.40f);
                _s.Plate(_iron, 0.24f, 0.2f, 0.02f, new(0.10f, 0.66f), new(0.10f, 1.16f), new(-0.42f, 1.48f), new(-0.62f, 0.94f), new(-0.42f, 0.40f));
                break;
            case Head.Spire or Head.Skull:
                Shaft(-0.3f, 0.6f);
                _s.Plate(_trim, 0.34f, 0.3f, 0.03f, new(0, 0.40f), new(0.40f, 0.86f), new(0, 1.56f), new(-0.40f, 0.86f));
                break;
            default:
                Shaft(-0.3f, 0.9f);
                Mallet(_iron, _main);
                break;
        }
    }

    /// <summary>Builds feathers or leaves that have grown together to one shape with a few large points. Its middle is the place.</summary>
    private void Fan(Paint paint, int points, float arc, float inner, float outer)
    {
        var line = new Vector2[points * 2 + 3];
        (line[^2], line[^1]) = (new(-0.20f, 0), new(0.20f, 0));
        for (var i = 0; i <= points * 2; i++)
        {
            var (y, x) = MathF.SinCos((90 + arc * (i / (points * 2f) - 0.5f)) * MathF.PI / 180);
            line[i] = new Vector2(x, y) * (i % 2 == 0 ? inner : outer);
        }
        _s.Plate(paint, 0.22f, 0.3f, 0.02f, line);
    }

    /// <summary>Builds what a figure without a trade's hat has on its head: horns, feathers, or the crest by which heroes of one people differ.</summary>
    private void Topping()
    {
        if (_look.Oddity != Oddity.None) return;
        if (_face == Head.Horned) _s.Both(_ => _s.Horn(_bone, 0.14f, 0.02f, new(0.24f, 0.14f, 0), new(0.42f, 0.20f, 0), new(0.50f, 0.38f, 0.04f), new(0.44f, 0.54f, 0.06f)));
        else if (_face == Head.Bird) Plumes(0.30f);
        else if (_face == Head.Insect) _s.Both(_ => _s.Horn(_trim, 0.11f, 0.03f, new(0.14f, 0.24f, 0), new(0.26f, 0.46f, -0.08f), new(0.32f, 0.64f, 0.04f)));
        else if (_face != Head.Orc)
            switch (_look.Crest % 5)
            {
                case 1: using (_s.At(new(0, 0.08f, -0.04f), pitch: -12)) Fan(_plume, 5, 150, 0.54f, 0.68f); break;
                case 2: // a crown
                    _s.Loft(_plume, 10, new(0.20f, 0.33f, 0.35f), new(0.36f, 0.37f, 0.38f));
                    for (var i = 0; i < 5; i++) using (_s.At(new(0, 0.30f, 0), yaw: i * 72)) _s.Horn(_plume, 0.13f, 0.02f, new(0, 0, 0.30f), new(0, 0.16f, 0.33f), new(0, 0.32f, 0.36f));
                    break;
                case 4: _s.Both(_ => { using (_s.At(new(0.24f, 0.12f, -0.06f), yaw: -76)) _s.Plate(_plume, 0.14f, 0.2f, 0.01f, new(-0.16f, -0.06f), new(0.22f, 0), new(-0.10f, 0.34f), new(-0.40f, 0.42f)); }); break;
                case 3: _s.Loft(_look.Trade == Trade.None ? _cloth : _low, 12, new(-0.42f, 0.42f, 0.36f, Dz: -0.08f), new(0, 0.42f, 0.40f, Dz: -0.09f), new(0.28f, 0.34f, 0.36f, Dz: -0.08f), new(0.46f, 0.10f, 0.14f, Dz: -0.16f)); break;
                case 0 when _face < Head.Spire && _face != Head.Lens: // a comb from front to back
                    using (_s.At(new(0, 0.14f, -0.02f), yaw: -90)) _s.Plate(_plume, 0.18f, 0.16f, 0.01f, new(-0.40f, -0.04f), new(0.30f, 0.04f), new(0.34f, 0.24f), new(0.10f, 0.42f), new(-0.22f, 0.42f), new(-0.46f, 0.22f));
                    break;
            }
    }

    /// <summary>Builds three feathers that are swept back.</summary>
    private void Plumes(float y)
    {
        var paint = _glow with { Glow = 0.15f };
        for (var i = -1; i <= 1; i++) _s.Horn(paint, 0.15f, 0.04f, new(i * 0.10f, y - 0.06f, 0.02f), new(i * 0.22f, y + 0.24f - i * i * 0.06f, -0.10f), new(i * 0.34f, y + 0.46f - i * i * 0.12f, -0.34f));
    }

    /// <summary>Builds wings of one piece each, half raised, with a light edge.</summary>
    private void Wings(float top) => _s.Both(_ =>
    {
        using var place = _s.At(new(0.14f, top - 0.10f, -0.40f), yaw: 20);
        _s.Plate(_trim, 0.12f, 0.15f, 0.01f, new(0, -0.34f), new(0.62f, -0.30f), new(1.16f, 0.24f), new(1.10f, 0.92f), new(0.50f, 0.62f), new(0, 0.24f));
        _s.Plate(_main, 0.20f, 0.15f, 0.01f, new(0, -0.20f), new(0.52f, -0.14f), new(0.94f, 0.28f), new(1.04f, 0.86f), new(0.46f, 0.58f), new(0, 0.24f));
    });

    /// <summary>Builds a bird that strikes with its feet: a round body, a large beak, and a wing on each side.</summary>
    private void Fowl()
    {
        using var size = _s.At(new(0, 0.45f, 0), scale: 1.1f);
        On(Root, new(0, 0.8f, 0));
        Paint plumage = new(Lifted(_main.Color), 0.1f), pale = new(plumage.Color.Light(0.5f), 0.05f), beak = new(Color.Rgb(0xFFB43A), 0.2f);
        _s.Ball(plumage, new(0, 0.78f, -0.12f), 0.60f, 0.62f, 0.68f, 12);
        _s.Ball(pale, new(0, 0.72f, 0.14f), 0.46f, 0.50f, 0.48f, 10);
        using (_s.At(new(0, 0.80f, -0.70f), pitch: -60)) _s.Plate(_trim, 0.14f, 0.2f, 0.01f, new(-0.14f, 0), new(0.14f, 0), new(0.34f, 0.66f), new(0, 0.80f), new(-0.34f, 0.66f));
        On(Skull, new(0, 1.2f, 0.1f));
        _s.Ball(plumage, new(0, 1.52f, 0.20f), 0.54f, 0.50f, 0.50f, 12);
        _s.Horn(beak, 0.25f, 0.03f, new(0, 1.46f, 0.58f), new(0, 1.46f, 0.92f), new(0, 1.22f, 1.18f));
        _s.Both(_ => Peeper(new(0.30f, 1.72f, 0.52f), 0.19f));
        using (_s.At(new(0, 1.52f, 0.16f), scale: 1.4f)) Plumes(0.30f);
        _s.Both(side =>
        {
            On(side > 0 ? LeftArm : RightArm, new(0.45f, 1.05f, -0.1f));
            using (_s.At(new(0.40f, 0.98f, -0.16f), yaw: 24)) _s.Plate(plumage with { Color = plumage.Color.Dark(0.3f) }, 0.18f, 0.2f, 0.02f, new(0, -0.38f), new(0.52f, -0.20f), new(0.94f, 0.24f), new(0.92f, 0.78f), new(0.36f, 0.52f), new(0, 0.24f));
            On(side > 0 ? LeftLeg : RightLeg, new(0.26f, 0.4f, 0.1f));
            _s.Limb(beak, new(0.28f, 0.34f, 0.12f), new(0.32f, 0.02f, 0.34f), 0.12f, 0.12f, 6);
            _s.Block(beak, new(0.32f, -0.12f, 0.46f), 0.34f, 0.16f, 0.44f, 0.05f);
        });
        _tips.Add((LeftLeg, _s.Here(new(0, 0, 0.8f))));
        On(Chest, new(0, 0.9f, 0)); On(Back, new(0, 0.9f, -0.5f));
    }
}
