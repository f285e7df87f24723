/*
 * Builds the parts of a stage figure: its proportions, body armour, shoulder plates and whatever
 * its hands hold. Each step reads the choices in _look and adds shapes to the shared builder _s,
 * whose current bone and nested placements decide where a shape lands and which limb it follows.
 * So a bone has to be set before the shapes that belong to it, and it stays set for later code.
 * Hands picks two points by weapon, and Arms takes such a pair and places the shield and weapon
 * there through Wield or Pole. Both branch on the weapon, so a change to one usually needs a look
 * at the other.
 */
using Engine;

namespace Art;

// Heroes that fill the screen: the figures of the board, grown up, with the fine parts that only a near eye sees
internal partial class UnitBuilder
{
    /// <summary>The angle in degrees by which a gun has to turn to point ahead: heroes on a stage carry theirs across the chest.</summary>
    public const float AcrossChest = 60;

    /// <summary>Returns the proportions for a stage: the same build, with longer legs and a smaller head.</summary>
    private Frame Grown(Frame f)
    {
        // Riders and figures with an oddity leave here with only the head changed; the hip and
        // torso rules below do not touch them.
        if (_look.Plan == Plan.Rider || _look.Oddity != Oddity.None) return f with { Head = f.Head * 0.96f };
        // The hip is never lower than 0.76, and the torso is stacked on the new hip. A hip of 0.56
        // and a shoulder of 1.40 give 0.76 and 0.76 + 0.84 * 1.14 = 1.72.
        var hip = MathF.Max(f.Hip * 1.02f, 0.76f);
        // Width and bulk are drawn towards a middle value, so builds differ less than before: a
        // Wide of 0.54 grows to 0.62, while 1.12 shrinks to 1.05.
        return f with { Hip = hip, Shoulder = hip + (f.Shoulder - f.Hip) * 1.14f, Wide = f.Wide * 0.74f + 0.22f, Bulk = f.Bulk * 0.82f + 0.24f, Head = f.Head * 1.04f };
    }

    /// <summary>
    /// Heights count from the hip: the belt lies near 0, and top is the height of the shoulders
    /// above it. Girths scale with b, while hip serves only to shorten the tabard. Parts up to the
    /// call of On stay on the bone that was current before; the rest go to the chest.
    /// </summary>
    private void Armour(float hip, float top, float b, bool robed)
    {
        // These are the hips, the belt and the tabard.
        _s.Loft(_dark, 10, new(-0.20f, 0.30f * b, 0.24f * b, 3), new(-0.04f, 0.40f * b, 0.31f * b, 3), new(0.14f, 0.36f * b, 0.28f * b, 3), new(top * 0.5f, 0.44f * b, 0.32f * b, 3));
        _s.Loft(_trim, 10, new(-0.02f, 0.41f * b, 0.33f * b, 3), new(0.04f, 0.44f * b, 0.35f * b, 3), new(0.10f, 0.41f * b, 0.33f * b, 3));
        if (!robed)
        {
            // The tabard ends above the feet.
            using (_s.At(new(0, 0, 0.34f * b), pitch: -8)) using (_s.In(Matrix4x4.CreateScale(1, MathF.Min(1, (hip - 0.22f) / 0.88f), 1)))
            {
                // The lowest point is 0.88 below the belt, and the scale keeps it 0.22 above the
                // ground. A hip of 0.76 gives 0.54 / 0.88 = 0.61, which shortens the drop to 0.54;
                // from a hip of 1.10 upwards the full length is used.
                _s.Plate(_trim, 0.06f, 0.12f, 0, new(0, -0.88f), new(0.22f * b, -0.70f), new(0.20f * b, 0.04f), new(-0.20f * b, 0.04f), new(-0.22f * b, -0.70f));
                // The cloth is smaller than the trim behind it and lies 0.03 further forward, so
                // the trim shows as a border.
                using (_s.At(new(0, 0, 0.03f))) _s.Plate(_cloth, 0.05f, 0.12f, 0, new(0, -0.78f), new(0.16f * b, -0.64f), new(0.145f * b, 0.04f), new(-0.145f * b, 0.04f), new(-0.16f * b, -0.64f));
                using (_s.At(new(0, -0.46f, 0.06f))) _s.Plate(_trim, 0.04f, 0.3f, 0.01f, new(0, -0.12f), new(0.08f, 0), new(0, 0.12f), new(-0.08f, 0));
            }
            // The two bands cover 0.12 to 0.25 and 0.26 to 0.39. These heights do not follow top:
            // at a top of 0.96 the chest starts at 0.33 and hides the upper edge of the second
            // band.
            for (var i = 0; i < 2; i++) _s.Loft(_low, 12, new(0.12f + i * 0.14f, 0.38f * b, 0.30f * b, 3), new(0.18f + i * 0.14f, 0.42f * b, 0.34f * b, 3), new(0.25f + i * 0.14f, 0.39f * b, 0.31f * b, 3));
            using (_s.At(new(0, 0.04f, 0.36f * b))) _s.Plate(_trim, 0.08f, 0.25f, 0.02f, Polygon(6, 0.13f));
            _s.Both(_ => { using (_s.At(new(0.34f * b, -0.02f, 0.05f), roll: 16)) _s.Block(_main, new(0, -0.36f, 0), 0.14f, 0.38f, 0.46f * b, 0.05f, 0.86f); });
        }
        On(Chest, new(0, top * 0.3f, 0));
        // The chest is broad above and narrow below; it is square for the Dominion and tapered for Tharix.
        var square = _look.Faction.Alliance == Alliance.Dominion ? 3.6f : 2.5f;
        _s.Loft(Coat, 12, new(top * 0.34f, 0.36f * b, 0.31f * b, square), new(top * 0.46f, 0.50f * b, 0.40f * b, square, Dz: 0.02f), new(top * 0.78f, 0.58f * b, 0.45f * b, square, Dz: 0.03f),
            new(top, 0.46f * b, 0.34f * b, square), new(top + 0.10f, 0.24f * b, 0.22f * b));
        // At the same height this rim is 0.015 * b wider than the coat, which keeps it from
        // vanishing inside.
        _s.Loft(_trim, 12, new(top * 0.43f, 0.45f * b, 0.37f * b, square), new(top * 0.46f, 0.515f * b, 0.415f * b, square, Dz: 0.02f), new(top * 0.51f, 0.50f * b, 0.40f * b, square, Dz: 0.02f));
        // The last ring does not scale with b, so the collar closes to the same size on every
        // build.
        _s.Loft(_trim, 10, new(top + 0.03f, 0.32f * b, 0.28f * b), new(top + 0.13f, 0.34f * b, 0.30f * b), new(top + 0.14f, 0.22f, 0.2f));
        using (_s.At(new(0, top * 0.70f, 0.46f * b), pitch: -4))
        {
            _s.Plate(_trim, 0.10f, 0.22f, 0.01f, Polygon(6, 0.20f * b));
            using (_s.At(new(0, 0, 0.05f))) _s.Plate(_glow, 0.05f, 0.3f, 0.02f, Polygon(6, 0.11f * b));
        }
    }

    /// <summary>
    /// Builds one shoulder plate of radius r. Only the default form uses side: three horns for a
    /// positive side, one for the other.
    /// </summary>
    private void Pauldron(float r, int side)
    {
        // High shoulders of broad figures would rise beside the helmet like a hat, and round ones like more heads.
        var high = _look.Trade == Trade.None ? 1 : _look.Faction.Alliance == Alliance.Dominion ? 0.6f : _look.Trade == Trade.Brawler ? 0.7f : 1;
        // The factor high lowers the upper rings but leaves their girth alone. With r at 0.5, a
        // Dominion figure with a trade peaks at 0.30 instead of 0.50. The default form ignores it.
        switch (_look.Faction.Alliance)
        {
            case Alliance.Dominion:
                _s.Loft(_trim, 12, new(-0.10f, r * 1.04f, r * 1.10f, 2.6f), new(0, r * 1.10f, r * 1.16f, 2.6f), new(0.05f, r, r * 1.06f, 2.6f));
                _s.Loft(_shoulders, 12, new(0.02f, r, r * 1.06f, 2.6f), new(r * 0.55f * high, r * 0.88f, r * 0.92f, 2.4f), new(r * 0.9f * high, r * 0.5f, r * 0.52f), new(r * high, r * 0.18f, r * 0.18f));
                break;
            case Alliance.Tharix:
                // The second layer sits higher and is rolled by 6 degrees instead of -16, so the
                // two fan out. The growing Dx sweeps each into a point at the side.
                for (var i = 0; i < 2; i++)
                    using (_s.At(new(0.04f + i * 0.05f, i * 0.15f, 0), roll: -16 + i * 22))
                        _s.Loft(i == 0 ? _low : _shoulders, 10, new(-0.04f, r * 0.95f, r), new(r * 0.35f, r * 0.86f, r * 0.84f, Dx: 0.05f), new(r * 0.75f * high, r * 0.4f, r * 0.42f, Dx: 0.18f),
                            new(r * 1.15f * high, 0.03f, 0.05f, Dx: 0.36f));
                break;
            default:
                _s.Loft(_shoulders, 8, new(-0.06f, r * 1.08f, r * 1.08f, 2.4f), new(r * 0.5f, r * 0.95f, r * 0.95f, 2.4f), new(r * 0.92f, r * 0.3f, r * 0.3f));
                for (var i = 0; i < (side > 0 ? 3 : 1); i++)
                    _s.Horn(_bone, 0.10f, 0.01f, new(0.12f + 0.05f * i, r * 0.55f, (i - 1) * 0.2f), new(0.26f + 0.04f * i, r * 0.95f, (i - 1) * 0.27f), new(0.30f, r * 1.55f, (i - 1) * 0.30f));
                break;
        }
    }

    /// <summary>Returns the places of both hands at the weapon: left (+X) and right (-X).</summary>
    private (Vector3, Vector3) Hands(Frame f, float top) => _look.Weapon switch
    {
        >= Weapon.Flail => OwnHands(f, top),
        _ when _look.Trade == Trade.Soldier => (new(0.56f, top * 0.74f, 0.62f), new(-0.40f * f.Bulk, top * 0.30f, 0.56f)),
        Weapon.Bomb => (new(f.Wide + 0.20f, top * 0.20f, 0.30f), new(-f.Wide - 0.34f, top * 0.70f, 0.46f)),
        Weapon.Sickles => (new(f.Wide + 0.42f, top * 0.55f, 0.50f), new(-f.Wide - 0.42f, top * 0.55f, 0.50f)),
        Weapon.Drills => (new(f.Wide + 0.38f, top * 0.36f, 0.62f), new(-f.Wide - 0.38f, top * 0.36f, 0.62f)),
        Weapon.Club => (new(f.Wide + 0.16f, top * 0.12f, 0.30f), new(-f.Wide - 0.30f, top * 0.70f, 0.46f)),
        Weapon.Scythe => (new(f.Wide * 0.6f, top * 0.30f, 0.62f), new(-f.Wide - 0.20f, top * 0.52f, 0.50f)),
        Weapon.Storm => (new(f.Wide + 0.12f, top * 0.30f, 0.34f), new(-f.Wide - 0.22f, top * 0.46f, 0.42f)),
        var gun when IsAimed(gun) && gun != Weapon.Launcher => (new(0.30f, top * 0.34f, 0.78f), new(-0.48f * f.Bulk, top * 0.20f, 0.60f)),
        Weapon.Launcher => (new(0.50f * f.Bulk, top * 0.45f, 0.62f), new(-f.Wide * 0.9f, top + 0.14f, 0.40f)),
        Weapon.Claw => (new(f.Wide + 0.22f, top * 0.16f, 0.55f), new(-f.Wide - 0.22f, top * 0.26f, 0.60f)),
        Weapon.Staff => (new(f.Wide + 0.10f, top * 0.66f, 0.52f), new(-f.Wide - 0.18f, top * 0.46f, 0.36f)),
        _ when _look.Shield => (new(f.Wide + 0.02f, top * 0.36f, 0.54f), new(-f.Wide - 0.26f, top * 0.40f, 0.42f)),
        _ => (new(f.Wide + 0.16f, top * 0.12f, 0.26f), new(-f.Wide - 0.26f, top * 0.42f, 0.42f)),
    };

    /// <summary>
    /// Places what the hands carry, with left on +X and right on -X.
    /// </summary>
    private void Arms(Vector3 left, Vector3 right)
    {
        _s.Bone = LeftArm;
        if (_isSmall)
        {
            // Small figures end here, so the shield and the weapon cases below concern large ones
            // only.
            HoldClose(left, right);
            return;
        }
        if (_look.Shield)
            using (_s.At(left + new Vector3(0.10f, 0, 0.16f), yaw: 16))
            {
                _s.Plate(_trim, 0.14f, 0.10f, 0, new(0, -0.92f), new(0.46f, -0.46f), new(0.52f, 0.52f), new(0, 0.68f), new(-0.52f, 0.52f), new(-0.46f, -0.46f));
                using (_s.At(new(0, 0, 0.05f))) _s.Plate(_main, 0.12f, 0.12f, 0.05f, new(0, -0.78f), new(0.38f, -0.40f), new(0.43f, 0.44f), new(0, 0.57f), new(-0.43f, 0.44f), new(-0.38f, -0.40f));
                using (_s.At(new(0, 0.06f, 0.15f))) { _s.Plate(_trim, 0.08f, 0.2f, 0.01f, Polygon(6, 0.22f)); using (_s.At(new(0, 0, 0.05f))) _s.Plate(_glow, 0.04f, 0.3f, 0.02f, Polygon(6, 0.11f)); }
                using (_s.At(new(0, -0.38f, 0.11f))) _s.Plate(_trim, 0.07f, 0.2f, 0, new(0, -0.26f), new(0.06f, 0.16f), new(-0.06f, 0.16f));
                // The rivets sit on the visible rim: at a height of 0.44, x = 0.46 lies between
                // the inner plate's edge at 0.43 and the outer one at about 0.52.
                _s.Both(_ => { foreach (var (x, y) in new[] { (0.46f, 0.44f), (0.45f, 0.0f), (0.41f, -0.42f) }) _s.Ball(_steel, new(x, y, 0.08f), 0.045f, 0.045f, 0.04f, 6); });
            }
        _s.Bone = RightArm;
        var up = new Vector3(-0.40f, 1, 0.06f);
        switch (_look.Weapon)
        {
            // This case has to precede the one for aimed weapons, which would point the barrel at
            // the left hand.
            case Weapon.Launcher: Wield(right, new(-0.62f, 0.42f, 0.66f), ShortGun, 1.05f); break;
            // The barrel runs from the right hand through the left one, so moving either in Hands
            // also turns the gun.
            case var gun when IsAimed(gun) && gun != Weapon.Bow: Wield(right, left - right, ShortGun, 1.15f); break;
            case Weapon.Bomb: using (_s.At(right)) Bomb(); break;
            case Weapon.Sickles or Weapon.Drills or Weapon.Knives or Weapon.Claw:
                _s.Both(side =>
                {
                    _s.Bone = side > 0 ? LeftArm : RightArm;
                    // Both mirrors the second side, so the right hand's X is negated first: -0.9
                    // goes in as 0.9 and is mirrored back to -0.9. The direction needs no such
                    // step and leans outwards on both sides.
                    Wield(side > 0 ? left : right with { X = -right.X }, new(0.50f, 0.90f, 0.25f), ShortTool, 1.15f);
                });
                break;
            // The order of the Weapon enum matters here, as it does in Hands: a member added after
            // Rocket goes to OwnArms unless an earlier case takes it.
            case > Weapon.Rocket and not Weapon.GreatScythe: OwnArms(left, right); break;
            case Weapon.Spear: Pole(right, up, 1.0f); break;
            case Weapon.Staff or Weapon.Storm: Pole(right, up with { X = -0.16f }, 0.7f); break;
            case Weapon.Blade: Wield(right, up with { X = -0.24f }, ShortTool, 1.15f); break;
            default: Wield(right, up, ShortTool, 1.2f); break;
        }
    }

    /// <summary>Puts a weapon of the board into a hand, that many units further along its shaft.</summary>
    private void Wield(Vector3 hand, Vector3 way, Action weapon, float size, float along = 0)
    {
        // The outer placement turns +Y along the given way; the shift and the scale then apply
        // inside it. So the shift is in units of the figure and is not multiplied by size.
        using var place = _s.In(Solid.Along(hand, hand + way));
        using var grip = _s.At(new(0, along, 0), scale: size);
        weapon();
    }

    /// <summary>Puts a long weapon into a hand. Its end rests on the ground, which it never reaches on the board.</summary>
    private void Pole(Vector3 hand, Vector3 way, float along)
    {
        const float size = 1.15f;
        // The shaft below the hand is as long as the hand is high, but at most 1.6.
        var below = MathF.Min(_s.Here(hand).Y, 1.6f);
        // Wield scales the shaft and moves it up by along, so both are undone here. With 1.3 below
        // the hand and along at 1.0, the end is at -2.3 / 1.15 = -2.0; scaled to -2.3 and moved up
        // by 1.0, it lies 1.3 below the hand.
        Wield(hand, way, () => { Shaft(-(below + along) / size, 0); ShortTool(); }, size, along);
    }
}
