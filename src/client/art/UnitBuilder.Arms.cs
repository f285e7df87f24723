/*
 * Shapes the unusual weapons and two plants as solids in the shared builder `_s`, whose current
 * scope and bone decide where each shape lands and what it moves with. `OwnHands` chooses where
 * the hands are, and `OwnArms` builds the weapon around such places. Weapons with a hanging part
 * go through `Held`, which finishes the shaft on the right arm before it opens a scope on the
 * loose bone, where `Links` and the head follow. The bone stays set after a scope closes, so it
 * must be chosen before the shapes that need it.
 */
using Engine;

namespace Art;

// The special weapons of single heroes, and units that are objects
internal partial class UnitBuilder
{
    /// <summary>Whether the weapon, or the part that hangs on it, is thrown. Such a unit moves the same way for near and far attacks.</summary>
    public static bool IsThrown(Weapon weapon) => weapon is Weapon.Knives or Weapon.Kegs or Weapon.Chain;

    /// <summary>Whether a part of the weapon hangs down, whatever the arm does.</summary>
    public static bool Dangles(Weapon weapon) => weapon is Weapon.Flail or Weapon.Lantern or Weapon.Chain;

    /// <summary>
    /// The first place is the right hand, at positive x, and the second the left, while `OwnArms`
    /// takes the left one first. Most heights are shares of `top`, and most sideways places start
    /// from the body's width, so that the pose fits slim and broad bodies.
    /// </summary>
    private (Vector3, Vector3) OwnHands(Frame f, float top) => _look.Weapon switch
    {
        Weapon.Flail => (new(f.Wide + 0.16f, top * 0.12f, 0.26f), new(-f.Wide - 0.30f, top * 0.62f, 0.46f)),
        Weapon.GreatScythe => (new(f.Wide * 0.5f, top * 0.14f, 0.60f), new(-f.Wide - 0.16f, top * 0.56f, 0.46f)),
        Weapon.Lantern => (new(f.Wide + 0.10f, top * 0.20f, 0.40f), new(-f.Wide - 0.18f, top * 0.46f, 0.42f)),
        Weapon.Fists => (new(f.Wide + 0.20f, top * 0.34f, 0.62f), new(-f.Wide - 0.20f, top * 0.52f, 0.66f)),
        Weapon.Bow => (new(0.84f, top * 0.66f, 0.74f), new(-0.14f, top * 0.70f, 0.54f)),
        Weapon.Knives => (new(f.Wide + 0.30f, top * 0.40f, 0.52f), new(-f.Wide - 0.30f, top * 0.52f, 0.56f)),
        Weapon.Chain => (new(f.Wide + 0.24f, top * 0.34f, 0.44f), new(-f.Wide - 0.46f, top * 1.02f, 0.34f)),
        _ => (new(f.Wide + 0.16f, top * 0.22f, 0.42f), new(-f.Wide - 0.22f, top + 0.30f, 0.20f)),
    };

    private void OwnArms(Vector3 left, Vector3 right)
    {
        switch (_look.Weapon)
        {
            case Weapon.Flail:
                // `Held` runs the lambda at once, along the leaning shaft; the block below then
                // hangs from a point 1.12 up, just over the trim that ends at 1.10.
                using (Held(right, new(-0.66f, 1, 0.12f), 1.12f, () =>
                {
                    _s.Limb(_dark, new(0, -0.42f, 0), new(0, 1.0f, 0), 0.075f, 0.08f, 6);
                    _s.Loft(_trim, 8, new(-0.50f, 0.07f, 0.07f), new(-0.42f, 0.12f, 0.12f), new(-0.34f, 0.07f, 0.07f));
                    _s.Loft(_trim, 8, new(0.86f, 0.10f, 0.10f), new(0.98f, 0.14f, 0.14f), new(1.10f, 0.08f, 0.08f));
                }))
                {
                    Links(3, 0.19f);
                    // Three links of 0.19 reach down to about -0.65, and the ball's top is at
                    // -0.96 + 1.3 * 0.33 = -0.53, so the last link ends inside it and no gap
                    // shows.
                    using var ball = _s.At(new(-0.06f, -0.96f, 0), scale: 1.3f);
                    _s.Ball(_gunmetal, default, 0.33f, 0.33f, 0.33f, 10);
                    _s.Loft(_charge, 10, new(-0.06f, 0.335f, 0.335f), new(0.06f, 0.335f, 0.335f));
                    // The spikes stand 60 degrees apart and tilt by -25 and 25 degrees in turn.
                    // They start at 0.26, inside the ball's radius of 0.33, which hides their
                    // roots.
                    for (var i = 0; i < 6; i++)
                        using (_s.At(default, yaw: i * 60, pitch: i % 2 * 50 - 25)) _s.Horn(_iron, 0.11f, 0.01f, new(0, 0, 0.26f), new(0, 0, 0.42f), new(0, 0, 0.58f));
                    _s.Horn(_iron, 0.11f, 0.01f, new(0, -0.26f, 0), new(0, -0.42f, 0), new(0, -0.56f, 0));
                    Tip(0);
                }
                break;
            case Weapon.Lantern:
                using (Held(right, new(-0.08f, 1, 0.10f), 1.20f, () =>
                {
                    _s.Limb(_wood, new(0, -1.0f, 0), new(0, 1.12f, 0), 0.09f, 0.055f, 6);
                    // The crook's last point, -0.46 aside and 1.20 up, is also what `Held` gets as
                    // `aside` and `end`. Change both together, or the lantern hangs in the air.
                    _s.Horn(_wood, 0.075f, 0.05f, new(0, 1.00f, 0), new(-0.04f, 1.36f, 0), new(-0.22f, 1.54f, 0), new(-0.44f, 1.44f, 0), new(-0.46f, 1.20f, 0));
                }, -0.46f))
                {
                    // Sizes and heights in this block are multiplied by 1.6: the link of 0.12
                    // becomes 0.19, and the lantern's foot at -1.00 is 1.6 below the hook.
                    using var large = _s.At(default, scale: 1.6f);
                    Links(1, 0.12f);
                    _s.Loft(_gunmetal, 6, new(-0.42f, 0.28f, 0.28f), new(-0.34f, 0.26f, 0.26f), new(-0.16f, 0.06f, 0.06f));
                    _s.Loft(new(Color.Rgb(0xFFC64A), 0, 1), 6, new(-0.88f, 0.21f, 0.21f), new(-0.64f, 0.27f, 0.27f), new(-0.40f, 0.21f, 0.21f));
                    _s.Loft(_trim, 6, new(-1.00f, 0.10f, 0.10f), new(-0.94f, 0.28f, 0.28f), new(-0.86f, 0.28f, 0.28f));
                    Tip(-0.6f);
                }
                break;
            case Weapon.Chain:
                // Without a shaft and with an end of 0, the hook is the hand itself, and the
                // direction given here has no effect.
                using (Held(right, new(0, 1, 0.2f), 0, () => { }))
                {
                    Links(3, 0.34f);
                    using (_s.At(new(0, -1.55f, 0), scale: 1.7f))
                    {
                        // The ring is open where it broke.
                        var ring = new Vector3[12];
                        // The angles run from 0.9 to 5.96 radians, about 290 degrees. The gap of
                        // 70 degrees is at the side, as the top has to meet the chain.
                        for (var i = 0; i < ring.Length; i++) { var (y, x) = MathF.SinCos(0.9f + i * 0.46f); ring[i] = new(x * 0.30f, y * 0.30f, 0); }
                        _s.Horn(_iron, 0.11f, 0.11f, ring);
                    }
                    Tip(-1.5f);
                }
                // Otherwise this chain would follow the loose bone of the right hand. There is
                // only one such bone, so these links move stiffly with the left arm.
                _s.Bone = LeftArm;
                using (_s.At(left + new Vector3(0.02f, -0.06f, -0.02f))) Links(4, 0.18f);
                break;
            case Weapon.Fists:
                foreach (var hand in new[] { right, left })
                {
                    _s.Bone = hand == right ? RightArm : LeftArm;
                    // The local y axis points ahead here, so negative heights are the cuff behind
                    // the hand and positive ones lie in front of the fist.
                    using (_s.In(Solid.Along(hand, hand + new Vector3(0, 0.10f, 1))))
                    {
                        _s.Loft(_trim, 8, new(-0.56f, 0.30f, 0.30f, 3), new(-0.46f, 0.33f, 0.33f, 3), new(-0.38f, 0.26f, 0.26f, 3));
                        _s.Loft(_main, 8, new(-0.42f, 0.24f, 0.24f, 3), new(-0.08f, 0.27f, 0.27f, 3));
                        _s.Block(_steel, new(0, -0.10f, 0), 0.62f, 0.46f, 0.56f, 0.09f);
                        for (var i = -1; i <= 1; i++) _s.Block(_trim, new(i * 0.19f, 0.28f, 0), 0.16f, 0.16f, 0.46f, 0.05f, 0.8f);
                        _s.Block(_charge, new(0, -0.02f, -0.28f), 0.24f, 0.24f, 0.09f, 0.03f);
                        Tip(0.45f);
                    }
                }
                break;
            case Weapon.Bow:
                var upper = Solid.Along(left, left + new Vector3(-0.16f, 1, 0));
                using (_s.In(upper))
                {
                    _s.Limb(_dark, new(0, -0.20f, 0), new(0, 0.20f, 0), 0.085f, 0.085f, 6);
                    foreach (var way in new[] { 1, -1 })
                        _s.Horn(_trim, 0.085f, 0.03f, new(0, way * 0.16f, 0), new(0, way * 0.55f, 0.13f), new(0, way * 0.95f, 0.02f), new(0, way * 1.24f, -0.26f), new(0, way * 1.36f, -0.20f));
                }
                // The string is fixed at the fourth point of each bow limb, 1.24 along and 0.26
                // back. `upper` brings that point out of the bow's tilted space, because the right
                // hand is given in the body's.
                foreach (var way in new[] { 1, -1 }) _s.Limb(_bone, Vector3.Transform(new(0, way * 1.24f, -0.26f), upper), right, 0.02f, 0.02f, 6);
                using (_s.In(Solid.Along(right, left)))
                {
                    // Height 0 is the hand at the string and `reach` the hand at the bow, so the
                    // arrow sticks out by the same length however far apart the hands are.
                    var reach = (left - right).Length();
                    _s.Limb(_bone, new(0, 0, 0), new(0, reach + 0.40f, 0), 0.03f, 0.03f, 6);
                    _s.Loft(_charge, 6, new(reach + 0.36f, 0.10f, 0.10f), new(reach + 0.70f, 0.01f, 0.01f));
                    _s.Both(_ => _s.Plate(_plume, 0.05f, 0.2f, 0, new(0.02f, 0.02f), new(0.13f, -0.06f), new(0.13f, 0.20f), new(0.02f, 0.30f)));
                    Tip(reach + 0.6f);
                }
                break;
            // A weapon without a case ends here with a keg in each hand, so a new one needs a case
            // of its own.
            default:
                _s.Bone = RightArm;
                using (_s.At(right, roll: -12)) Keg();
                Tip(0.4f);
                _s.Bone = LeftArm;
                using (_s.At(left + new Vector3(0.10f, -0.30f, 0.10f), roll: 16)) Keg();
                break;
        }
    }

    private void Keg()
    {
        Paint wood = new(Color.Rgb(0xA8713C), 0.25f);
        _s.Loft(wood, 10, new(0.06f, 0.26f, 0.26f), new(0.38f, 0.35f, 0.35f), new(0.70f, 0.26f, 0.26f));
        // The wood is about 0.299 wide at heights 0.20 and 0.56, so the hoops' edges of 0.30 just
        // clear it. Another bulge needs other hoops.
        foreach (var y in new[] { 0.10f, 0.56f }) _s.Loft(_steel, 10, new(y, 0.30f, 0.30f), new(y + 0.05f, 0.325f, 0.325f), new(y + 0.10f, 0.30f, 0.30f));
        _s.Ball(_charge, new(0, 0.40f, 0.34f), 0.09f, 0.09f, 0.06f, 6);
    }

    /// <summary>Returns the scope in which the head of a long weapon is built: it hangs from the end of the shaft.</summary>
    private Solid.Scope Held(Vector3 hand, Vector3 way, float end, Action shaft, float aside = 0)
    {
        _s.Bone = RightArm;
        var place = Solid.Along(hand, hand + way);
        using (_s.In(place)) shaft();
        // Only this point is taken through the shaft's placement. The returned scope keeps the
        // body's upright axes, so the chain hangs straight down however the shaft leans.
        var hook = Vector3.Transform(new(aside, end, 0), place);
        // `UnitArt` makes the loose bone only for weapons that `Dangles` names, so whatever is
        // built through `Held` must be listed there.
        On(Loose, hook);
        return _s.At(hook);
    }

    /// <summary>Builds a chain downwards from here; each link is turned against the one before.</summary>
    private void Links(int count, float size)
    {
        var metal = _iron;
        // Links are one `size` apart but reach about 0.82 of it up and down from their middle, so
        // neighbours interlock. With 0.19 the middles are at -0.114, -0.304 and -0.494.
        for (var i = 0; i < count; i++)
            using (_s.At(new(0, -size * (i + 0.6f), 0), yaw: i * 90 + 20))
            {
                _s.Both(_ => _s.Limb(metal, new(size * 0.42f, -size * 0.42f, 0), new(size * 0.42f, size * 0.42f, 0), size * 0.22f, size * 0.22f, 6));
                // The bars lie at 0.62 and are 0.20 thick from their middle, so they touch the
                // side pieces, which end at 0.42.
                foreach (var way in new[] { 1, -1 }) _s.Limb(metal, new(-size * 0.42f, way * size * 0.62f, 0), new(size * 0.42f, way * size * 0.62f, 0), size * 0.20f, size * 0.20f, 6);
            }
    }

    private void Toadstool()
    {
        On(Root, new(0, 0.1f, 0));
        Paint cap = new(Color.Rgb(0xD2483C), 0.3f), spot = new(Color.Rgb(0xFFF3DC), 0.2f, 0.15f);
        _s.Loft(_bone, 10, new(0, 0.34f, 0.34f), new(0.30f, 0.26f, 0.26f), new(0.95f, 0.24f, 0.24f));
        _s.Loft(_bone, 12, new(0.84f, 0.30f, 0.30f), new(0.96f, 0.90f, 0.90f), new(1.00f, 0.88f, 0.88f));
        _s.Loft(cap, 12, new(0.94f, 0.96f, 0.96f), new(1.06f, 1.02f, 1.02f), new(1.42f, 0.78f, 0.78f), new(1.70f, 0.40f, 0.40f), new(1.78f, 0.10f, 0.10f));
        // Even spots sit at height 1.26 and 0.84 out, odd ones at 1.46 and 0.64, following the cap
        // as it narrows. Their middles are just under its surface, so only the fronts bulge out.
        for (var i = 0; i < 6; i++) using (_s.At(new(0, 1.26f, 0), yaw: i * 60)) _s.Ball(spot, new(0, i % 2 * 0.20f, 0.84f - i % 2 * 0.20f), 0.17f, 0.14f, 0.12f, 6);
        // At this scale the small one is 0.64 high and fits below the big cap, whose underside
        // begins at 0.84.
        using (_s.At(new(0.72f, 0, 0.40f), scale: 0.4f))
        {
            _s.Loft(_bone, 8, new(0, 0.26f, 0.26f), new(0.95f, 0.22f, 0.22f));
            _s.Loft(cap, 10, new(0.90f, 0.80f, 0.80f), new(1.04f, 0.84f, 0.84f), new(1.60f, 0.30f, 0.30f));
        }
        Still(0.8f);
    }

    private void Tree()
    {
        On(Root, new(0, 0.2f, 0));
        Paint bark = new(Color.Rgb(0x7A5636), 0.1f), leaf = new(Color.Rgb(0x4E9A3C), 0.15f), young = new(Color.Rgb(0x74BC4C), 0.15f);
        _s.Loft(bark, 8, new(0, 0.50f, 0.50f, Fold: 0.2f), new(0.30f, 0.30f, 0.30f), new(1.30f, 0.22f, 0.22f), new(1.70f, 0.26f, 0.26f));
        // The branches end at 1.90, inside the side crowns around 2.02, and the trunk's top at
        // 1.70 is just inside the middle crown, which begins at 1.63. Move wood and leaves
        // together, or bare ends show.
        _s.Both(_ => _s.Horn(bark, 0.13f, 0.05f, new(0.10f, 1.10f, 0), new(0.50f, 1.46f, 0.05f), new(0.70f, 1.90f, 0.05f)));
        _s.Ball(leaf, new(0, 2.35f, 0), 0.86f, 0.72f, 0.82f, 10);
        _s.Both(_ => _s.Ball(leaf, new(0.70f, 2.02f, 0.06f), 0.52f, 0.44f, 0.50f, 8));
        _s.Ball(young, new(0.10f, 2.72f, 0.20f), 0.50f, 0.40f, 0.48f, 8);
        _s.Ball(young, new(-0.34f, 2.16f, 0.56f), 0.36f, 0.30f, 0.30f, 8);
        Still(1.2f);
    }
}
