/*
 * Supplies recipes by name for pictures that tell a whole scene, and the helpers that some of them
 * share. Many take the paints they are given, while others use fixed colours where the subject
 * needs them, such as fire or a healers' cross. Scopes opened with At move, turn or scale all that
 * is built until they are disposed, and they nest, so a recipe can place a whole group or even
 * another recipe's picture. The corners written out for slabs and plates run counterclockwise as
 * seen from the front.
 */
using Engine;

namespace Art;

// Pictures that tell a whole name, for abilities that no simple weapon or animal stands for.
public static partial class PropArt
{
    /// <summary>
    /// The two woods and the pale flame also colour the shack, the fuel can and the interrogation
    /// lamp's light, so a change here reaches those pictures too.
    /// </summary>
    private static readonly Paint _wood = new(Color.Rgb(0x9C6335), 0.15f, 0.3f), _paleWood = new(Color.Rgb(0xE6BE86), 0.15f, 0.45f), _plaster = new(Color.Rgb(0xE08A52), 0.2f, 0.4f),
        _gauze = new(Color.Rgb(0xFFF6EA), 0.1f, 0.6f), _flame = new(Color.Rgb(0xFF7A2B), 0.3f, 0.7f), _paleFlame = new(Color.Rgb(0xFFE08A), 0.3f, 0.9f),
        _iron = new(Color.Rgb(0x76828F), 0.4f, 0.2f), _cross = new(Color.Rgb(0xE0283C), 0.2f, 0.5f), _crust = new(Color.Rgb(0x4A2A22), 0.2f, 0.15f);

    /// <summary>
    /// The recipes run only when they are called, and read the shared paints at that moment. Names
    /// must match exactly, with case and with the space in those of the banners.
    /// </summary>
    private static Dictionary<string, Maker> Emblems => new()
    {
        ["herald"] = (s, body, pale, dark, ink) =>
        {
            // A long trumpet with a cloth that shows a skull.
            s.Limb(pale, new(-2.1f, 1.05f, 0), new(1.3f, 1.35f, 0), 0.13f, 0.16f);
            // A loft grows upwards, so it is turned to continue the pipe. The pipe rises 0.3 over
            // a length of 3.4, about 5 degrees, and -90 + 5 gives the -85.
            using (s.At(new(1.3f, 1.35f, 0), roll: -85)) s.Loft(pale, 12, new(0, 0.17f, 0.17f), new(0.45f, 0.3f, 0.3f), new(0.85f, 0.72f, 0.6f));
            s.Ball(pale, new(-2.2f, 1.04f, 0), 0.12f, 0.24f, 0.2f, 8);
            // The upper edge rises from 1 to 1.15, to follow the slope of the pipe it hangs from.
            // The corner at -1.45 cuts a notch between two tips.
            s.Slab(body, dark, 0.16f, 0.04f, new(-1.3f, 1), new(-1.3f, -2), new(-0.3f, -1.45f), new(0.7f, -2), new(0.7f, 1.15f));
            s.Ball(pale, new(-0.3f, 0.15f, 0.14f), 0.62f, 0.58f, 0.14f, 10);
            s.Block(pale, new(-0.3f, -0.85f, 0.14f), 0.62f, 0.55f, 0.2f, 0.06f);
            foreach (var x in new[] { -0.55f, -0.05f }) s.Ball(ink, new(x, 0.08f, 0.27f), 0.19f, 0.2f, 0.08f, 8);
            s.Limb(ink, new(-0.3f, -0.82f, 0.26f), new(-0.3f, -0.45f, 0.26f), 0.04f, 0.04f, 6);
        },
        ["tail"] = (s, body, pale, dark, ink) =>
        {
            // A scorpion's tail, with pincers in place of the sting.
            using (s.At(new(0, -0.1f, 0), scale: 0.88f))
            {
                // From the root to the tip, each ball smaller than the last. Neighbours must
                // overlap: the first two are 0.85 apart and have radii of 0.56 and 0.52, so no gap
                // shows.
                foreach (var (x, y, r) in new[] { (0.1f, -1.85f, 0.56f), (0.85f, -1.45f, 0.52f), (1.3f, -0.75f, 0.48f), (1.4f, 0.05f, 0.44f), (1.15f, 0.8f, 0.4f), (0.55f, 1.3f, 0.36f) })
                {
                    s.Ball(body, new(x, y, 0), r, r, r * 0.9f, 10);
                    // The plate is moved to the right and forward, to the outer side of the curve,
                    // and takes its size from the ball it lies on.
                    s.Ball(dark, new(x * 1.08f + 0.1f, y + 0.1f, r * 0.55f), r * 0.5f, r * 0.4f, r * 0.5f, 8);
                }
                s.Ball(dark, new(-0.1f, 1.42f, 0), 0.5f, 0.46f, 0.4f);
                s.Horn(pale, 0.42f, 0.03f, new(-0.3f, 1.7f, 0), new(-1.05f, 2.15f, 0), new(-1.85f, 1.8f, 0), new(-2.1f, 1, 0));
                s.Horn(pale, 0.38f, 0.03f, new(-0.35f, 1.2f, 0), new(-0.7f, 0.5f, 0), new(-1.3f, 0.2f, 0), new(-1.95f, 0.5f, 0));
            }
        },
        ["molten"] = (s, body, pale, dark, ink) =>
        {
            // A body of lava: its dark crust breaks open, and lava runs down around it.
            s.Ball(_flame, new(0, -1.7f, 0), 1.95f, 0.4f, 1, 12);
            s.Ball(_paleFlame, new(0.1f, -1.62f, 0.5f), 1.2f, 0.3f, 0.65f, 12);
            s.Loft(_crust, 10, new(-1.6f, 0.95f, 0.7f), new(-1, 0.62f, 0.5f), new(-0.2f, 0.74f, 0.5f), new(0.5f, 1, 0.52f), new(0.85f, 0.4f, 0.34f));
            s.Ball(_crust, new(0, 1.4f, 0), 0.56f, 0.6f, 0.5f, 10);
            s.Both(_ =>
            {
                s.Horn(_crust, 0.4f, 0.34f, new(0.85f, 0.45f, 0), new(1.45f, 0.1f, 0.1f), new(1.55f, -0.5f, 0.15f));
                // The lava starts a little above the end of the crust arm, at -0.45 instead of
                // -0.5, so that the two overlap.
                s.Horn(_flame, 0.3f, 0.1f, new(1.55f, -0.45f, 0.15f), new(1.6f, -1, 0.15f), new(1.58f, -1.6f, 0.2f));
                s.Ball(_paleFlame, new(0.22f, 1.46f, 0.46f), 0.15f, 0.13f, 0.1f, 6);
                // The crack is a chain of three limbs, each of which begins where the one before
                // ends. Move such a point in both lines or the crack falls apart.
                s.Limb(_paleFlame, new(0.08f, 0.6f, 0.52f), new(0.62f, 0.15f, 0.5f), 0.11f, 0.08f, 6);
                s.Limb(_paleFlame, new(0.62f, 0.15f, 0.5f), new(0.28f, -0.45f, 0.52f), 0.09f, 0.09f, 6);
                // The last piece turns to the darker flame and widens from 0.11 to 0.17, as it
                // runs down towards the pool.
                s.Limb(_flame, new(0.28f, -0.45f, 0.52f), new(0.5f, -1.3f, 0.66f), 0.11f, 0.17f, 6);
            });
        },
        ["bandage"] = (s, body, pale, dark, ink) =>
        {
            // A plaster with its holes, and the healers' cross on the pad.
            using (s.At(default, roll: 38))
            {
                s.Slab(_plaster, ink, 0.26f, 0.1f, new(-0.6f, -2), new(0, -2.25f), new(0.6f, -2), new(0.78f, -1.5f), new(0.78f, 1.5f), new(0.6f, 2), new(0, 2.25f), new(-0.6f, 2),
                    new(-0.78f, 1.5f), new(-0.78f, -1.5f));
                // Blocks stand on their y, so 0.1, half a hole's height, is taken off to put its
                // middle at the listed height.
                foreach (var y in new[] { -1.75f, -1.25f, 1.25f, 1.75f })
                    foreach (var x in new[] { -0.32f, 0.32f }) s.Block(ink, new(x, y - 0.1f, 0.3f), 0.2f, 0.2f, 0.4f, 0.03f);
                s.Block(_gauze, new(0, -0.85f, 0.4f), 1.4f, 1.7f, 0.9f, 0.05f);
            }
            // Built after the turned scope has ended, so the cross stays upright on the slanted
            // pad. Both bars have their middle at 0: this one reaches from -0.5 to 0.5, the other
            // from -0.17 to 0.17.
            s.Block(_cross, new(0, -0.5f, 1), 0.34f, 1, 0.6f, 0.03f);
            s.Block(_cross, new(0, -0.17f, 1), 1, 0.34f, 0.6f, 0.03f);
        },
        ["hive"] = (s, body, pale, dark, ink) =>
        {
            // A beehive in iron hoops.
            foreach (var (y, wide) in new[] { (-1.75f, 1.3f), (-1.15f, 1.42f), (-0.55f, 1.38f), (0.05f, 1.22f), (0.62f, 0.96f), (1.15f, 0.6f) })
                s.Loft(body, 12, new(y, wide * 0.9f, wide * 0.7f), new(y + 0.3f, wide, wide * 0.78f), new(y + 0.6f, wide * 0.88f, wide * 0.68f));
            // The entrance ends at y -0.64, below the lower hoop, which begins at -0.42.
            s.Ball(ink, new(0, -1.1f, 0.98f), 0.42f, 0.46f, 0.2f, 10);
            foreach (var (y, wide) in new[] { (-0.42f, 1.48f), (0.75f, 1.02f) })
            {
                // Each hoop is wider than the hive at its height, 1.48 against 1.38 for the lower
                // one, or it would sink into it.
                s.Loft(new(Color.Rgb(0xDCE6F2), 0.7f, 0.35f), 12, new(y, wide, wide * 0.82f), new(y + 0.3f, wide * 0.97f, wide * 0.8f));
                // The rivets follow the curve of the hoop. The middle one is at 0.84 of the width,
                // just before the hoop's front at 0.82; those at the sides, 0.55 out, go back to
                // 0.68, where the curve is there.
                for (var i = -1; i <= 1; i++) s.Ball(ink, new(i * wide * 0.55f, y + 0.15f, wide * (0.84f - 0.16f * MathF.Abs(i))), 0.1f, 0.1f, 0.08f, 6);
            }
        },
        ["breach"] = (s, body, pale, dark, ink) =>
        {
            // A shield that a blade has pierced.
            s.Slab(body, dark, 0.4f, 0.1f, new(0.12f, -1.65f), new(0.85f, -0.95f), new(1.25f, 0.1f), new(1.25f, 1.2f), new(0.35f, 1.3f), new(0.1f, 0.75f), new(0.42f, 0.3f), new(0.02f, -0.35f), new(0.3f, -0.9f));
            // The left half has the same jagged edge as the right one, about 0.22 further left, so
            // the two look torn from one shield. This scope pulls it away and tilts it. Change the
            // teeth in both lists.
            using (s.At(new(-0.34f, -0.1f, 0), roll: 9))
                s.Slab(body, dark, 0.4f, 0.1f, new(-0.1f, -1.6f), new(0.08f, -0.9f), new(-0.2f, -0.35f), new(0.2f, 0.3f), new(-0.12f, 0.75f), new(0.12f, 1.3f), new(-1.1f, 1.15f), new(-1.15f, 0.1f), new(-0.75f, -0.95f));
            using (s.At(new(0, 0.1f, 0.42f), roll: -48))
            {
                // The sword is built upright around its own middle, and the scope lays it across
                // the break with its tip to the upper right.
                s.Plate(pale, 0.2f, 0.35f, 0.06f, new(-0.26f, -0.9f), new(0.26f, -0.9f), new(0.24f, 1.5f), new(0, 2.2f), new(-0.24f, 1.5f));
                s.Block(ink, new(0, -1.15f, 0), 1.2f, 0.26f, 0.3f, 0.05f);
                s.Limb(ink, new(0, -1.1f, 0), new(0, -1.9f, 0), 0.15f, 0.14f);
            }
        },
        ["field"] = (s, body, pale, dark, ink) =>
        {
            // The area that a gun covers, in flames.
            s.Plate(dark, 0.16f, 0.1f, 0, new(-0.3f, -1), new(0.3f, -1), new(2.1f, 1.5f), new(1.15f, 2), new(-1.15f, 2), new(-2.1f, 1.5f));
            s.Limb(ink, new(0, -1.9f, 0.1f), new(0, -0.75f, 0.1f), 0.26f, 0.2f);
            s.Block(ink, new(0, -2.3f, 0.1f), 1.1f, 0.75f, 0.5f, 0.08f);
            // Three rows of one, two and three flames fill the fan as it widens, and grow from 0.6
            // to 0.95 with the distance from the gun.
            foreach (var (x, y, size) in new[] { (0f, -0.45f, 0.6f), (-0.55f, 0.25f, 0.8f), (0.55f, 0.25f, 0.8f), (-1.2f, 0.95f, 0.95f), (0, 0.95f, 0.95f), (1.2f, 0.95f, 0.95f) })
                using (s.At(new(x, y, 0.25f), scale: size))
                {
                    s.Loft(_flame, 8, new(-0.1f, 0.24f, 0.2f), new(0.2f, 0.42f, 0.3f), new(0.6f, 0.2f, 0.2f, Dx: 0.06f), new(1.05f, 0.02f, 0.02f));
                    // The bright core is moved forward, or the wider flame around it would hide
                    // it. The outer scope scales this step as well.
                    using (s.At(new(0, 0, 0.25f))) s.Loft(_paleFlame, 8, new(0, 0.14f, 0.14f), new(0.2f, 0.22f, 0.2f), new(0.55f, 0.02f, 0.02f));
                }
        },
        ["wreck"] = (s, body, pale, dark, ink) =>
        {
            // A burning truck. It is grey, or it would look like a log.
            using (s.At(new(0, -0.5f, 0), roll: -9))
            {
                // The truck tilts as a whole, with its wheels. The fire is built outside this
                // scope, so that it rises straight up.
                s.Block(_iron, new(-0.55f, -0.7f, 0), 2.5f, 0.85f, 0.9f, 0.08f);
                s.Block(_iron, new(1.2f, -0.7f, 0), 1.15f, 1.55f, 0.9f, 0.12f, 0.82f);
                s.Block(ink, new(1.25f, 0.1f, 0.4f), 0.75f, 0.5f, 0.3f, 0.04f);
                s.Limb(_paleFlame, new(0.95f, 0.15f, 0.72f), new(1.5f, 0.55f, 0.72f), 0.05f, 0.05f, 6);
                foreach (var x in new[] { -1.2f, 1.15f })
                {
                    s.Ball(ink, new(x, -0.85f, 0.5f), 0.66f, 0.66f, 0.3f, 14);
                    s.Ball(_iron, new(x, -0.85f, 0.78f), 0.3f, 0.3f, 0.14f, 8);
                }
            }
            foreach (var (x, tall, wide) in new[] { (-1.3f, 1.5f, 0.4f), (-0.45f, 2.2f, 0.58f), (0.4f, 1.5f, 0.38f) })
                using (s.At(new(x, 0, 0.1f)))
                {
                    // The heights and widths are shares of the flame's own, so one list gives all
                    // three their shape. It starts at -0.2, inside the truck, to leave no gap.
                    s.Loft(_flame, 8, new(-0.2f, wide * 0.6f, wide * 0.5f), new(tall * 0.25f, wide, wide * 0.7f), new(tall * 0.65f, wide * 0.45f, wide * 0.4f, Dx: 0.12f), new(tall, 0.02f, 0.02f));
                    using (s.At(new(0, 0, wide * 0.5f))) s.Loft(_paleFlame, 8, new(-0.1f, wide * 0.3f, wide * 0.3f), new(tall * 0.2f, wide * 0.5f, wide * 0.4f), new(tall * 0.6f, 0.02f, 0.02f));
                }
        },
        ["horror"] = (s, _, _, _, _) => BuildHorror(s, _violet),
        ["lesserHorror"] = (s, body, _, _, _) => BuildHorror(s, body),
        ["edict"] = (s, body, pale, dark, ink) =>
        {
            // A written order with a great seal.
            s.Slab(_ivory, _soil, 0.2f, 0.05f, new(-1.35f, -1.2f), new(1.35f, -1.2f), new(1.35f, 1.8f), new(-1.35f, 1.8f));
            s.Limb(_paleWood, new(-1.7f, 1.85f, 0.1f), new(1.7f, 1.85f, 0.1f), 0.27f, 0.27f);
            // The lines of writing stop at y 0.2, as the seal below them reaches up to -0.85 +
            // 0.85 = 0.
            foreach (var y in new[] { 1.2f, 0.7f, 0.2f }) s.Limb(_coal, new(-0.9f, y, 0.22f), new(0.9f, y, 0.22f), 0.11f, 0.11f, 6);
            // The ribbons start behind the seal and come out below it.
            s.Both(_ => s.Limb(_scarlet, new(0.2f, -1.1f, 0.2f), new(0.65f, -2.15f, 0.2f), 0.24f, 0.24f, 6));
            s.Ball(_scarlet, new(0, -0.85f, 0.35f), 0.85f, 0.85f, 0.3f, 12);
            using (s.At(new(0, -0.85f, 0.65f))) s.Plate(_golden, 0.16f, 0.1f, 0, Star(0.5f));
        },
        ["revival"] = (s, body, pale, dark, ink) =>
        {
            // A light over a fallen figure, with an arrow that points up.
            s.Ball(_ivory, new(-1.5f, -1.5f, 0.1f), 0.44f, 0.44f, 0.4f, 10);
            s.Limb(_metal, new(-0.75f, -1.6f, 0.1f), new(0.4f, -1.65f, 0.1f), 0.42f, 0.34f);
            s.Limb(_metal, new(0.4f, -1.7f, 0.1f), new(1.85f, -1.75f, 0.1f), 0.26f, 0.2f);
            s.Ball(_tear, new(0, 0.65f, 0), 1.4f, 1.4f, 0.5f, 16);
            // Smaller than the disc behind it but further forward, with its front at 0.65 against
            // 0.5, so that the other shows as a ring.
            s.Ball(_ivory, new(0, 0.65f, 0.2f), 1.12f, 1.12f, 0.45f, 16);
            using (s.At(new(0, 0.65f, 0.7f)))
                s.Plate(_scarlet, 0.16f, 0.1f, 0, new(-0.24f, -0.75f), new(0.24f, -0.75f), new(0.24f, 0.05f), new(0.68f, 0.05f), new(0, 0.8f), new(-0.68f, 0.05f), new(-0.24f, 0.05f));
        },
        ["facade"] = (s, body, pale, dark, ink) =>
        {
            // A face, half hidden behind a mask.
            s.Ball(_skin, new(0.55f, 0.1f, -0.1f), 1.35f, 1.75f, 0.5f, 14);
            s.Ball(_coal, new(1.2f, 0.4f, 0.35f), 0.2f, 0.26f, 0.15f, 8);
            s.Limb(_scarlet, new(0.7f, -0.75f, 0.4f), new(1.2f, -0.65f, 0.35f), 0.12f, 0.08f, 6);
            s.Limb(_golden, new(-0.65f, -1.2f, 0.5f), new(-1.05f, -2.3f, 0.5f), 0.15f, 0.15f, 6);
            // Uses the recipe of another name with paints of its own, inside the scope that moves
            // it over the left half of the face. Only the right eye is built above, as the mask
            // covers the other. A recipe must not reach itself in this way, or it would never end.
            using (s.At(new(-0.6f, 0.1f, 0.6f), roll: 8)) Build(s, "mask", _violet, _golden, _violet, _ivory);
        },
        ["infirmary"] = (s, body, pale, dark, ink) =>
        {
            // A green cross behind several patients.
            s.Block(_moss, new(0, -0.25f, 0.1f), 0.8f, 2.4f, 0.5f, 0.06f);
            // Both bars of the cross have their middle at y 0.95: the upright one goes from -0.25
            // to 2.15, this one from 0.55 to 1.35.
            s.Block(_moss, new(0, 0.55f, 0.1f), 2.4f, 0.8f, 0.5f, 0.06f);
            foreach (var x in new[] { -1.4f, 0, 1.4f })
            {
                s.Ball(_ivory, new(x, -0.85f, 0.45f), 0.42f, 0.42f, 0.35f, 10);
                s.Ball(_ivory, new(x, -1.85f, 0.45f), 0.6f, 0.55f, 0.35f, 10);
            }
        },
        ["incursion"] = (s, body, pale, dark, ink) =>
        {
            // An arrow that breaks through a wall into the land behind it.
            foreach (var side in new[] { -1, 1 })
                for (var i = 0; i < 2; i++)
                    foreach (var x in new[] { -0.45f, 0.45f }) s.Block(_plaster, new(x + i * 0.2f, side * (1.2f + i * 0.62f) - 0.27f, 0), 0.8f, 0.54f, 0.6f, 0.06f);
            // The inner bricks end 0.93 from the middle. The shaft, 0.42 to each side, passes
            // freely, while the head, 1.05 to each side, is wider than the gap and seems to have
            // forced it.
            s.Slab(_ivory, _scarlet, 0.5f, 0.1f, new(-2.1f, -0.42f), new(0.6f, -0.42f), new(0.6f, -1.05f), new(2.2f, 0), new(0.6f, 1.05f), new(0.6f, 0.42f), new(-2.1f, 0.42f));
        },
        ["focus"] = (s, body, pale, dark, ink) =>
        {
            // An eye that looks only at the blade.
            s.Slab(_ivory, _coal, 0.3f, 0.1f, new(-2.2f, 0), new(-1.2f, -0.85f), new(0, -1.2f), new(1.2f, -0.85f), new(2.2f, 0), new(1.2f, 0.85f), new(0, 1.2f), new(-1.2f, 0.85f));
            s.Ball(body, new(0, 0, 0.25f), 0.95f, 0.95f, 0.2f, 14);
            // The sword stands in place of the pupil, so it is dark and lies in front of the iris.
            using (s.At(new(0, 0, 0.6f), scale: 0.95f)) Build(s, "sword", _coal, _coal, _golden, _coal);
        },
        // Heroes who can be called, each as a banner with the first letter of the name.
        ["banner A"] = (s, body, pale, dark, ink) =>
        {
            // The cloth comes first and the letter lies before it at z 0.24. A, H and M are the
            // same on both sides, so Both can build them from half a letter; a letter like R could
            // not be made that way.
            BuildPennon(s, body, dark, ink);
            s.Both(_ => s.Limb(ink, new(0.62f, -0.85f, 0.24f), new(0.02f, 0.95f, 0.24f), 0.15f, 0.15f, 6));
            // The bar ends on the legs: at y -0.2 a leg has come in from 0.62 to about 0.4.
            s.Limb(ink, new(-0.4f, -0.2f, 0.24f), new(0.4f, -0.2f, 0.24f), 0.13f, 0.13f, 6);
        },
        ["banner H"] = (s, body, pale, dark, ink) =>
        {
            BuildPennon(s, body, dark, ink);
            s.Both(_ => s.Limb(ink, new(0.52f, -0.85f, 0.24f), new(0.52f, 0.95f, 0.24f), 0.15f, 0.15f, 6));
            s.Limb(ink, new(-0.5f, 0.05f, 0.24f), new(0.5f, 0.05f, 0.24f), 0.14f, 0.14f, 6);
        },
        ["banner M"] = (s, body, pale, dark, ink) =>
        {
            BuildPennon(s, body, dark, ink);
            s.Both(_ =>
            {
                s.Limb(ink, new(0.66f, -0.85f, 0.24f), new(0.66f, 0.95f, 0.24f), 0.15f, 0.15f, 6);
                // The slanted stroke ends at x 0, where it meets its mirror image in the middle of
                // the M.
                s.Limb(ink, new(0.64f, 0.95f, 0.24f), new(0, 0.05f, 0.24f), 0.14f, 0.14f, 6);
            });
        },
    };

    /// <summary>
    /// Builds the body for both horrors, which differ only in the hide they pass: the greater one
    /// is violet, the lesser one takes the colour asked for.
    /// </summary>
    private static void BuildHorror(Solid s, Paint hide)
    {
        // A creature with too many eyes and too many arms.
        s.Both(_ =>
        {
            // Three arms on each side, six in all. They start inside the body, which is built
            // afterwards and hides their thick ends.
            s.Horn(hide, 0.42f, 0.06f, new(0.9f, -0.2f, 0.1f), new(1.7f, -0.3f, 0.2f), new(2.1f, 0.5f, 0.2f), new(1.8f, 1.3f, 0.2f));
            s.Horn(hide, 0.42f, 0.06f, new(0.75f, -0.7f, 0.2f), new(1.4f, -1.2f, 0.3f), new(2, -1.2f, 0.3f), new(2.2f, -0.6f, 0.3f));
            s.Horn(hide, 0.4f, 0.06f, new(0.35f, -0.9f, 0.3f), new(0.5f, -1.6f, 0.4f), new(1, -2.1f, 0.4f), new(1.6f, -1.9f, 0.4f));
        });
        s.Ball(hide, new(0, 0.4f, 0), 1.35f, 1.5f, 0.9f, 14);
        foreach (var (x, y, r) in new[] { (0f, 0.75f, 0.55f), (-0.75f, 1.15f, 0.3f), (0.75f, 1.15f, 0.3f), (-0.85f, 0.35f, 0.25f), (0.85f, 0.35f, 0.25f) })
        {
            s.Ball(_ivory, new(x, y, 0.8f), r, r, 0.25f, 10);
            // The pupil's size is a share of the eye's, and it lies further forward, or the white
            // would cover it.
            s.Ball(_scarlet, new(x, y, 1), r * 0.5f, r * 0.6f, 0.2f, 8);
        }
        s.Ball(_coal, new(0, -0.35f, 0.8f), 0.75f, 0.35f, 0.2f, 10);
        // Each fang is a triangle that points down from y -0.05 to -0.45, and so hangs from the
        // upper part of the mouth.
        foreach (var x in new[] { -0.4f, 0, 0.4f }) s.Plate(_ivory, 1, 0.1f, 0, new(x - 0.16f, -0.05f), new(x, -0.45f), new(x + 0.16f, -0.05f));
    }

    /// <summary>Builds a banner that hangs straight from a bar, so that its dark letter can be read.</summary>
    private static void BuildPennon(Solid s, Paint cloth, Paint seam, Paint wood)
    {
        s.Limb(wood, new(-1.45f, 1.6f, 0), new(1.45f, 1.6f, 0), 0.13f, 0.13f, 6);
        // The larger cloth behind serves as the seam: it stands out 0.17 at each side of the one
        // in front and 0.1 above it.
        s.Slab(seam, seam, 0.2f, 0.05f, new(-1.25f, 1.5f), new(-1.25f, -1.9f), new(0, -1.3f), new(1.25f, -1.9f), new(1.25f, 1.5f));
        // Both cloths are equally thick, so without this step forward their faces would lie in one
        // plane and the seam's would not stay behind.
        using (s.At(new(0, 0, 0.08f))) s.Slab(cloth, seam, 0.2f, 0.05f, new(-1.08f, 1.4f), new(-1.08f, -1.55f), new(0, -1.05f), new(1.08f, -1.55f), new(1.08f, 1.4f));
    }
}
