/*
 * Builds small solid pictures, each filed in a table under a name. A picture's function gets the
 * Solid s to add to and four paints, and sets its shapes by fixed coordinates: x to the side, y
 * up, and z towards the viewer, so a larger z puts a part in front. Pictures reuse other pictures
 * through Build with a name, and the helpers BuildBust and BuildBlade for people and swords. At
 * opens a place with its own shift, roll and scale, which must be disposed before parts that do
 * not belong to it are added.
 */
using Engine;

namespace Art;

// Pictures of whole names, where one weapon or animal would stand for many of them.
public static partial class PropArt
{
    /// <summary>
    /// These paints do not depend on the body, pale, dark and ink of the caller, so gold or fire
    /// looks the same for each user of a picture. The class is partial, so a second _gold anywhere
    /// else in PropArt would not compile; the similar paint in Legends is called _golden.
    /// </summary>
    private static readonly Paint _steel = new(Color.Rgb(0xC9D6E6), 0.7f, 0.35f), _darkIron = new(Color.Rgb(0x5E6C82), 0.6f, 0.15f), _gold = new(Color.Rgb(0xFFC21F), 0.6f, 0.6f), _paleGold = new(Color.Rgb(0xFFF0A0), 0.5f, 0.8f),
        _blaze = new(Color.Rgb(0xFF6A1E), 0.3f, 0.7f), _paleBlaze = new(Color.Rgb(0xFFD95A), 0.3f, 0.9f), _white = new(Color.Rgb(0xFFFCF2), 0.2f, 0.6f), _black = new(Color.Rgb(0x241C2C), 0.2f), _earth = new(Color.Rgb(0x8A5A34), 0.1f, 0.25f);

    /// <summary>
    /// Each read makes a new dictionary with new entries, so a caller that needs several pictures
    /// saves work by reading it once. The entries are set by index: a name written twice does not
    /// throw, but the later function silently replaces the earlier one.
    /// </summary>
    private static Dictionary<string, Maker> Ideas => new()
    {
        ["weal"] = (s, body, pale, dark, ink) =>
        {
            // A shield before a crowd.
            s.Plate(_white, 0.3f, 0.06f, 0, new(0, -2.2f), new(1.6f, -0.95f), new(1.9f, 1.55f), new(0, 2.1f), new(-1.9f, 1.55f), new(-1.6f, -0.95f));
            // The same outline as the white shield, drawn in to 1.58 from 1.9 at the widest, and
            // 0.14 in front of it. The white shows as a rim all round only while the corners of
            // both are changed together.
            using (s.At(new(0, 0, 0.14f))) s.Plate(body, 0.24f, 0.05f, 0, new(0, -1.85f), new(1.34f, -0.8f), new(1.58f, 1.3f), new(0, 1.78f), new(-1.58f, 1.3f), new(-1.34f, -0.8f));
            foreach (var (x, y, z) in new[] { (-0.85f, 0.35f, 0.4f), (0.85f, 0.35f, 0.4f), (0f, 0, 0.8f) })
            {
                // The person is built twice, and what sticks out of the larger black one is the
                // outline. The middle black one is at z 0.8, ahead of the white side people at 0.4
                // + 0.3 = 0.7, so the edge stays visible where shoulders overlap.
                BuildBust(s, _black, new(x, y, z), 1.08f);
                BuildBust(s, _white, new(x, y, z + 0.3f), 0.8f);
            }
        },
        ["warning"] = (s, body, pale, dark, ink) =>
        {
            s.Slab(_black, _black, 0.24f, 0.06f, new(-2.1f, -1.35f), new(-1.8f, -1.75f), new(1.8f, -1.75f), new(2.1f, -1.35f), new(0.3f, 1.85f), new(-0.3f, 1.85f));
            // Each layer lies further forward than the one it covers: the black ground at 0, the
            // yellow at 0.2, the bar at 0.34 and the dot at 0.36. On one plane they would run into
            // each other.
            using (s.At(new(0, 0, 0.2f))) s.Slab(_gold, _gold, 0.12f, 0.03f, new(-1.65f, -1.42f), new(1.65f, -1.42f), new(0, 1.5f));
            using (s.At(new(0, 0, 0.34f))) s.Slab(_black, _black, 0.12f, 0.03f, new(-0.15f, -0.6f), new(0.15f, -0.6f), new(0.28f, 0.62f), new(-0.28f, 0.62f));
            s.Ball(_black, new(0, -0.98f, 0.36f), 0.22f, 0.22f, 0.14f, 10);
        },
        ["retreat"] = (s, body, pale, dark, ink) =>
        {
            // An arrow that turns back, with a blade that still points at the enemy.
            s.Horn(body, 0.34f, 0.34f, [new(1.45f, -1.75f, 0), .. Enumerable.Range(0, 11).Select(i => MathF.SinCos(i / 10f * MathF.PI)).Select(at => new Vector3(at.Cos * 1.45f, 0.35f + at.Sin * 1.4f, 0)), new(-1.45f, -0.6f, 0)]);
            // The shaft rises on the right and turns in a half circle: i = 0 gives (1.45, 0.35), i
            // = 5 gives (0, 1.75) and i = 10 gives (-1.45, 0.35). It ends at (-1.45, -0.6), the
            // middle of this triangle's upper side, so shaft and head must be moved together.
            s.Plate(body, 0.5f, 0.15f, 0, new(-2.35f, -0.6f), new(-1.45f, -1.95f), new(-0.55f, -0.6f));
            BuildBlade(s, _steel, dark, ink, new(0.1f, -0.25f, 0.25f), 0, 0.72f);
        },
        ["adjutant"] = (s, body, pale, dark, ink) =>
        {
            // A large ruler with a small one at the side. Both stand low, or the crown would be hidden behind the unit.
            using (s.At(new(0, -1.1f, 0), scale: 0.72f))
            {
                BuildBust(s, body, new(-0.6f, 0.2f, 0), 1.55f);
                // The highest point, 2.3, ends up at 2.3 * 0.72 - 1.1, or about 0.56, once the
                // place has scaled and lowered it. The crown in host, which has no such place,
                // really reaches 2.3.
                s.Slab(_gold, _gold, 0.5f, 0.06f, new(-1.35f, 1.0f), new(0.15f, 1.0f), new(0.4f, 2.1f), new(-0.2f, 1.55f), new(-0.6f, 2.3f), new(-1, 1.55f), new(-1.6f, 2.1f));
                BuildBust(s, pale, new(1.3f, -0.75f, 0.5f), 1);
                // Loft stacks its rings around x = 0, so Dx and Dz carry the cap to the small
                // person at x 1.3 and z 0.5. If that person moves, these values have to follow in
                // each ring.
                s.Loft(ink, 10, new(-0.3f, 0.42f, 0.4f, Dx: 1.3f, Dz: 0.5f), new(0, 0.52f, 0.46f, Dx: 1.3f, Dz: 0.5f), new(0.08f, 0.4f, 0.36f, Dx: 1.3f, Dz: 0.5f));
                s.Ball(ink, new(1.3f, -0.34f, 0.9f), 0.42f, 0.08f, 0.22f, 8);
            }
        },
        ["blaze"] = (s, body, pale, dark, ink) =>
        {
            // Crossed blades in flames.
            foreach (var (x, y, tall, wide) in new[] { (-1.05f, -0.5f, 2, 0.62f), (1.05f, -0.5f, 2, 0.62f), (0f, -1.1f, 3.3f, 0.95f) })
                using (s.At(new(x, y, -0.2f)))
                {
                    // All measures of a flame come from tall and wide, so a new flame is one more
                    // row in the list. The middle one has its tip at -1.1 + 3.3 = 2.2, the side
                    // ones at -0.5 + 2 = 1.5.
                    s.Loft(_blaze, 8, new(-0.5f, wide * 0.5f, wide * 0.3f), new(tall * 0.2f, wide, wide * 0.4f), new(tall * 0.6f, wide * 0.5f, wide * 0.3f, Dx: 0.12f), new(tall, 0.02f, 0.02f));
                    using (s.At(new(0, 0, wide * 0.3f))) s.Loft(_paleBlaze, 8, new(-0.3f, wide * 0.25f, wide * 0.2f), new(tall * 0.2f, wide * 0.55f, wide * 0.25f), new(tall * 0.6f, 0.02f, 0.02f));
                }
            // Both mirrors the blade to the other side, so one lean of 42 gives two that cross.
            // The mirror leaves z alone: without the choice by side, both would lie in one plane
            // and cut through each other.
            s.Both(side => BuildBlade(s, _steel, _darkIron, _black, new(0, -0.1f, side > 0 ? 0.5f : 0.72f), 42, 1.05f));
        },
        ["inspiration"] = (s, body, pale, dark, ink) =>
        {
            // A light bulb with a blade in it.
            for (var i = -2; i <= 2; i++) using (s.At(new(0, 0.45f, -0.1f), roll: i * 44)) s.Limb(_gold, new(0, 1.65f, 0), new(0, 2.15f, 0), 0.14f, 0.1f, 6);
            s.Loft(_paleGold, 14, new(-1.05f, 0.55f, 0.5f), new(-0.6f, 0.8f, 0.6f), new(0.1f, 1.3f, 0.7f), new(0.75f, 1.38f, 0.72f), new(1.35f, 1.05f, 0.6f), new(1.75f, 0.4f, 0.3f));
            // A ring is 0.25 high and the step is 0.3, so a gap of 0.05 stays between rings: -1.35
            // to -1.1, then -1.65 to -1.4, then -1.95 to -1.7. The glass begins at -1.05, with the
            // same gap.
            for (var i = 0; i < 3; i++) s.Loft(_darkIron, 12, new(-1.35f - i * 0.3f, 0.55f - i * 0.08f, 0.5f), new(-1.1f - i * 0.3f, 0.62f - i * 0.08f, 0.55f));
            BuildBlade(s, _black, _black, _black, new(0, 0.4f, 0.85f), 0, 0.68f);
        },
        ["host"] = (s, body, pale, dark, ink) =>
        {
            // Several heads under one crown.
            s.Slab(_gold, _black, 0.4f, 0.08f, new(-1.35f, 0.35f), new(1.35f, 0.35f), new(1.9f, 2), new(0.75f, 1.1f), new(0, 2.3f), new(-0.75f, 1.1f), new(-1.9f, 2));
            foreach (var (x, y, z) in new[] { (-1.3f, -0.75f, 0f), (1.3f, -0.75f, 0f), (0f, -0.85f, 0.5f) })
            {
                BuildBust(s, _black, new(x, y, z), 1.3f);
                BuildBust(s, _white, new(x, y, z + 0.3f), 1.05f);
            }
        },
        ["unleashed"] = (s, body, pale, dark, ink) =>
        {
            // A furious face above the chain that it has burst.
            using (s.At(new(0, 0.55f, 0), scale: 0.98f)) Build(s, "rage", body, pale, dark, ink);
            s.Both(_ =>
            {
                // i / 10 runs from 0 to 1 in eleven points, so the last falls on the first and the
                // link is closed. The circle becomes an oval when multiplied by (0.36, 0.6). The
                // added 0.5 only moves the seam by half a turn.
                foreach (var (x, y, roll) in new[] { (1.95f, -0.95f, 50f), (1.15f, -1.55f, 68f) })
                    using (s.At(new(x, y, 0.9f), roll: roll)) s.Horn(_steel, 0.2f, 0.2f, [.. Enumerable.Range(0, 11).Select(i => new Vector3(Around(i / 10f + 0.5f, 1) * new Vector2(0.36f, 0.6f), 0))]);
            });
            using (s.At(new(0, -1.65f, 0.9f))) s.Plate(_gold, 0.24f, 0.2f, 0.05f, Star(0.62f));
        },
        ["hyper"] = (s, body, pale, dark, ink) =>
        {
            // A furious face between flashes.
            using (s.At(new(0, -0.3f, 0), scale: 0.95f)) Build(s, "rage", body, pale, dark, ink);
            s.Both(_ =>
            {
                foreach (var (x, y, lean) in new[] { (1.45f, 1.25f, -35f), (1.5f, -1.1f, -130f) })
                    using (s.At(new(x, y, 0.7f), roll: lean)) s.Slab(_gold, _black, 0.22f, 0.05f, new(-0.15f, -0.75f), new(0.62f, 0.4f), new(0.15f, 0.4f), new(0.35f, 1.3f), new(-0.55f, 0.05f), new(-0.05f, 0.05f));
            });
        },
        ["burnt"] = (s, body, pale, dark, ink) =>
        {
            // Fire that breaks through armour.
            s.Both(_ => s.Slab(_steel, _darkIron, 0.4f, 0.1f, new(0.45f, -1.75f), new(1.15f, -1.1f), new(1.7f, 0), new(1.75f, 1.35f), new(0.75f, 1.55f), new(0.45f, 0.95f), new(0.8f, 0.4f), new(0.4f, -0.3f), new(0.7f, -0.95f)));
            // The inner edges of the armour stay 0.4 to 0.8 away from the middle, and the mirror
            // doubles that gap. The flame stands at x 0 to show through it; an armour corner
            // nearer to 0 would cover the fire.
            s.Loft(_blaze, 10, new(-1.9f, 0.35f, 0.3f), new(-1.2f, 0.85f, 0.5f), new(-0.3f, 0.75f, 0.45f), new(0.8f, 0.45f, 0.3f, Dx: 0.12f), new(2.3f, 0.02f, 0.02f));
            using (s.At(new(0, 0, 0.4f))) s.Loft(_paleBlaze, 10, new(-1.7f, 0.2f, 0.15f), new(-1.15f, 0.5f, 0.25f), new(-0.4f, 0.4f, 0.2f), new(0.9f, 0.02f, 0.02f));
        },
        ["impossible"] = (s, body, pale, dark, ink) =>
        {
            BuildImpossible(s, body, pale, ink);
        },
        ["screamer"] = (s, body, pale, dark, ink) =>
        {
            // A screaming face: hands at the cheeks, and a mouth that fills half of it.
            s.Loft(body, 10, new(-2, 1.2f, 0.5f), new(-1.3f, 0.85f, 0.45f), new(-0.8f, 0.4f, 0.35f));
            s.Loft(_white, 14, new(-1.05f, 0.4f, 0.35f), new(-0.55f, 0.74f, 0.55f), new(0.5f, 1.02f, 0.66f), new(1.2f, 0.92f, 0.6f), new(1.8f, 0.35f, 0.25f));
            // The mouth is 2 * 0.72 = 1.44 high on a face that goes from -1.05 to 1.8, which is
            // 2.85. A larger face needs a larger mouth to keep that half.
            s.Ball(_black, new(0, -0.22f, 0.62f), 0.42f, 0.72f, 0.2f, 12);
            s.Both(_ =>
            {
                s.Ball(_black, new(0.42f, 0.9f, 0.62f), 0.29f, 0.36f, 0.18f, 10);
                s.Limb(body, new(1.5f, -1.9f, 0.2f), new(1.2f, -0.6f, 0.4f), 0.34f, 0.26f);
                for (var i = 0; i < 3; i++) s.Limb(_white, new(1.15f - i * 0.1f, -0.6f + i * 0.05f, 0.55f), new(1.22f - i * 0.24f, 0.35f + i * 0.05f, 0.62f), 0.14f, 0.1f, 6);
            });
        },
        ["wrathful"] = (s, body, pale, dark, ink) =>
        {
            // A white skull in flames of anger.
            foreach (var (x, tall, wide) in new[] { (-1.25f, 1.35f, 0.5f), (1.25f, 1.35f, 0.5f), (-0.65f, 1.9f, 0.6f), (0.65f, 1.9f, 0.6f), (0f, 2.2f, 0.62f) })
                using (s.At(new(x, 0.55f, -0.3f))) s.Loft(new(Color.Rgb(0xE8341C), 0.2f, 0.6f), 8, new(-0.7f, wide, wide * 0.5f), new(tall * 0.3f, wide, wide * 0.5f), new(tall, 0.02f, 0.02f));
            using (s.At(new(0, -0.35f, 0), scale: 1.12f))
            {
                s.Ball(_white, new(0, 0.2f, 0), 1.25f, 1.1f, 0.7f, 14);
                s.Block(_white, new(0, -1.5f, 0.1f), 1.35f, 1.05f, 0.8f, 0.12f, 1.15f);
                s.Both(_ =>
                {
                    // The sockets are not cut out. The plate is 1.5 deep and the skull 2 * 0.7 =
                    // 1.4, so a thin black front comes out of the bone and looks like a hole. A
                    // deeper skull needs deeper plates here and at the nose.
                    s.Plate(_black, 1.5f, 0.04f, 0, new(0.14f, -0.3f), new(0.75f, -0.42f), new(1.02f, 0.1f), new(0.95f, 0.6f), new(0.14f, 0.08f));
                    s.Ball(_blaze, new(0.5f, -0.08f, 0.85f), 0.15f, 0.15f, 0.08f, 8);
                });
                s.Plate(_black, 1.5f, 0.04f, 0, new(-0.2f, -0.72f), new(0.2f, -0.72f), new(0, -0.32f));
                for (var i = -2; i <= 2; i++) s.Block(_black, new(i * 0.26f, -1.45f, 0.56f), 0.08f, 0.55f, 0.14f, 0.01f);
            }
        },
        ["wail"] = (s, body, pale, dark, ink) =>
        {
            // A great blade with a crying mouth at its guard.
            s.Slab(pale, body, 0.3f, 0.16f, new(-0.5f, -0.3f), new(0.5f, -0.3f), new(0.62f, 1.9f), new(0, 3), new(-0.62f, 1.9f));
            s.Limb(_black, new(0, -1.2f, 0), new(0, -2.5f, 0), 0.22f, 0.2f);
            s.Both(_ => s.Horn(_gold, 0.36f, 0.05f, new(0.3f, -0.75f, 0.1f), new(1.35f, -0.75f, 0.1f), new(1.85f, 0, 0.1f)));
            s.Ball(_white, new(0, -0.6f, 0.35f), 0.8f, 0.95f, 0.4f, 12);
            s.Ball(_black, new(0, -1, 0.72f), 0.32f, 0.42f, 0.12f, 10);
            s.Both(_ => s.Ball(_black, new(0.32f, -0.3f, 0.7f), 0.21f, 0.23f, 0.12f, 8));
        },
        ["killy"] = (s, body, pale, dark, ink) =>
        {
            // Crossed axes behind a skull.
            s.Both(side => { using (s.At(new(0, 0.1f, side > 0 ? -0.5f : -0.75f), roll: -54, scale: 1.2f)) Build(s, "axe", body, _white, _darkIron, _steel); });
            // The axes lie at two depths, -0.5 and -0.75, so that they can pass each other, and
            // the skull in front hides the crossing. The parts are found by name, so the compiler
            // does not notice a misspelt one.
            using (s.At(new(0, -0.35f, 0.2f), scale: 1.05f)) Build(s, "skull", pale, _white, dark, _black);
        },
        ["lens"] = (s, body, pale, dark, ink) =>
        {
            // A magnifying glass with an eye in it.
            using (s.At(new(0.95f, -0.95f, 0), roll: 45)) { s.Limb(ink, new(0, -1.55f, 0), new(0, 0, 0), 0.27f, 0.22f); s.Limb(body, new(0, -0.35f, 0), new(0, 0.15f, 0), 0.3f, 0.3f); }
            using (s.At(new(-0.3f, 0.4f, 0))) s.Plate(_white, 0.2f, 0.05f, 0, [.. Enumerable.Range(0, 20).Select(i => Around(i / 20f, 1.45f))]);
            // A Horn is an open line, so 25 points at i / 24 are needed to come back to the start;
            // the glass is a Plate, which closes itself, and takes 20 points at i / 20. The radius
            // of 1.5 against 1.45 lets the rim hide the edge of the glass.
            s.Horn(body, 0.24f, 0.24f, [.. Enumerable.Range(0, 25).Select(i => new Vector3(Around(i / 24f, 1.5f), 0.1f) + new Vector3(-0.3f, 0.4f, 0))]);
            using (s.At(new(-0.3f, 0.4f, 0.16f), scale: 0.72f)) Build(s, "eye", dark, _white, dark, _black);
        },
        ["marshal"] = (s, body, pale, dark, ink) =>
        {
            // The marshal's cap in front of other people.
            s.Both(_ => { BuildBust(s, _black, new(1.25f, -0.75f, -0.1f), 1.2f); BuildBust(s, _steel, new(1.25f, -0.75f, 0.1f), 0.98f); });
            BuildBust(s, _black, new(0, -0.15f, 0.35f), 1.85f);
            BuildBust(s, pale, new(0, -0.2f, 0.6f), 1.6f);
            s.Slab(_gold, _black, 0.3f, 0.08f, new(-0.85f, 0.65f), new(0.85f, 0.65f), new(1.45f, 1.6f), new(0.7f, 2), new(-0.7f, 2), new(-1.45f, 1.6f));
            using (s.At(new(0, 0, 1.1f)))
            {
                s.Slab(_gold, _black, 0.3f, 0.08f, new(-0.85f, 0.75f), new(0.85f, 0.75f), new(1.45f, 1.6f), new(0.7f, 2), new(-0.7f, 2), new(-1.45f, 1.6f));
                s.Slab(_black, _black, 0.4f, 0.05f, new(-1, 0.5f), new(1, 0.5f), new(0.9f, 0.85f), new(-0.9f, 0.85f));
            }
            using (s.At(new(0, 1.4f, 1.5f))) s.Plate(_white, 0.16f, 0.25f, 0.04f, Star(0.45f));
        },
        ["fists"] = (s, body, pale, dark, ink) =>
        {
            // Fists that strike one after the other.
            foreach (var (x, y, z) in new[] { (-0.95f, -0.45f, 0f), (0.95f, 0.55f, 0.5f) })
            {
                using (s.At(new(x, y, z), scale: 0.72f)) Build(s, "fist", body, pale, dark, ink);
                // MathF.Abs(i) * 0.3 shortens the outer streaks: the middle one starts at y - 2.1,
                // the others at y - 1.8, and all end at y - 1.35. The fist's place is closed by
                // now, so its scale does not touch them.
                for (var i = -1; i <= 1; i++) s.Limb(_gold, new(x + i * 0.5f, y - 2.1f + MathF.Abs(i) * 0.3f, z), new(x + i * 0.5f, y - 1.35f, z), 0.05f, 0.12f, 6);
            }
        },
        ["malady"] = (s, body, pale, dark, ink) =>
        {
            // A germ with a fuse.
            s.Ball(body, new(0, -0.45f, 0), 1.15f, 1.15f, 0.8f, 14);
            // Nine spikes on ten places, as i = 0 is left out. A spike starts at radius 1, hidden
            // in the body of 1.15, and ends at 1.5, where the knob at 1.6 covers it. The -0.45 of
            // the body's centre is added after the scaling, or the ring would be off centre.
            for (var i = 1; i < 10; i++)
            {
                var at = Around(i / 10f, 1);
                s.Limb(dark, new(at.X, at.Y - 0.45f, 0), new(at.X * 1.5f, at.Y * 1.5f - 0.45f, 0), 0.13f, 0.1f, 6);
                s.Ball(pale, new(at.X * 1.6f, at.Y * 1.6f - 0.45f, 0), 0.2f, 0.2f, 0.2f, 8);
            }
            s.Both(_ => s.Ball(_black, new(0.42f, -0.3f, 0.74f), 0.24f, 0.28f, 0.12f, 8));
            s.Block(_black, new(0, 0.6f, 0), 0.65f, 0.35f, 0.6f, 0.06f);
            s.Horn(_white, 0.1f, 0.1f, new(0, 0.9f, 0), new(0.1f, 1.35f, 0), new(0.5f, 1.6f, 0), new(0.85f, 1.55f, 0));
            using (s.At(new(1.05f, 1.6f, 0.1f))) s.Plate(_blaze, 0.24f, 0.2f, 0.05f, Star(0.62f));
        },
        ["digger"] = (s, body, pale, dark, ink) =>
        {
            // A drill with its tip in the ground, or it would look like a fir.
            using (s.At(new(0, 0.45f, 0), roll: 180, scale: 0.95f)) Build(s, "drill", _steel, _white, _darkIron, _black);
            s.Ball(_earth, new(0, -1.7f, 0.1f), 2.1f, 0.55f, 0.9f, 14);
            foreach (var (x, y, r) in new[] { (-1.5f, -0.7f, 0.28f), (1.45f, -0.55f, 0.32f), (-1.05f, 0.05f, 0.2f), (1.95f, -0.05f, 0.2f), (-2.05f, -0.1f, 0.22f) }) s.Ball(_earth, new(x, y, 0.3f), r, r * 0.85f, r, 6);
        },
        ["trophy"] = (s, body, pale, dark, ink) =>
        {
            s.Both(_ => s.Horn(_gold, 0.17f, 0.17f, new(0.95f, 1.35f, 0), new(1.75f, 1.3f, 0), new(1.8f, 0.55f, 0), new(1.3f, 0, 0), new(0.6f, -0.15f, 0)));
            s.Loft(_gold, 14, new(-0.55f, 0.25f, 0.25f), new(-0.15f, 0.75f, 0.55f), new(0.6f, 1.1f, 0.7f), new(1.7f, 1.2f, 0.75f));
            s.Loft(_gold, 12, new(-1.25f, 0.42f, 0.4f), new(-0.5f, 0.2f, 0.2f));
            // A Block is placed by its bottom, not its middle: -1.95 + 0.7 = -1.25 is just where
            // the foot of the cup begins.
            s.Block(_black, new(0, -1.95f, 0), 1.9f, 0.7f, 1, 0.08f);
            using (s.At(new(0, 0.85f, 0.74f))) s.Plate(_white, 0.16f, 0.25f, 0.04f, Star(0.55f));
        },
        ["nipper"] = (s, body, pale, dark, ink) =>
        {
            // A crab's claw, wide open.
            s.Limb(dark, new(0, -2, 0), new(0, -1.1f, 0), 0.4f, 0.34f);
            s.Ball(body, new(0, -0.45f, 0), 1, 0.85f, 0.55f, 12);
            s.Horn(body, 0.66f, 0.04f, new(-0.45f, -0.2f, 0), new(-1.2f, 0.7f, 0), new(-0.95f, 1.7f, 0), new(-0.2f, 2.3f, 0));
            s.Horn(pale, 0.5f, 0.04f, new(0.5f, -0.2f, 0), new(1.2f, 0.6f, 0), new(1.1f, 1.4f, 0), new(0.45f, 1.95f, 0));
            for (var i = 0; i < 3; i++) s.Limb(_white, new(-0.72f + i * 0.04f, 0.55f + i * 0.42f, 0.25f), new(-0.3f + i * 0.06f, 0.55f + i * 0.4f, 0.25f), 0.15f, 0.02f, 6);
        },
        ["skeleton"] = (s, body, pale, dark, ink) =>
        {
            using (s.At(new(0, 1.15f, 0.1f), scale: 0.72f)) Build(s, "skull", _white, _white, dark, _black);
            s.Limb(_white, new(0, 0.3f, 0), new(0, -1, 0), 0.13f, 0.13f, 6);
            for (var i = 0; i < 3; i++) s.Block(_white, new(0, -0.1f - i * 0.36f, 0.05f), 1.35f - i * 0.22f, 0.2f, 0.5f, 0.05f);
            s.Block(_white, new(0, -1.2f, 0), 0.85f, 0.28f, 0.5f, 0.06f);
            s.Both(_ =>
            {
                s.Horn(_white, 0.15f, 0.13f, new(0.6f, 0.1f, 0), new(1.15f, -0.15f, 0.25f), new(1.25f, 0.6f, 0.7f));
                // The fingers start where the arm ends, at (1.25, 0.6, 0.7). The point is written
                // in both lines and has to be changed in both.
                for (var i = -1; i <= 1; i++) s.Limb(_white, new(1.25f, 0.6f, 0.7f), new(1.25f + i * 0.2f, 0.98f, 0.8f), 0.08f, 0.05f, 6);
                s.Horn(_white, 0.16f, 0.13f, new(0.3f, -1.1f, 0), new(0.42f, -1.6f, 0.15f), new(0.42f, -2.1f, 0));
            });
        },
    };

    /// <summary>Builds head and shoulders, as a sign for a person.</summary>
    private static void BuildBust(Solid s, Paint paint, Vector3 at, float scale)
    {
        // The place closes when the method returns, so the caller's next part is not moved. At
        // scale 1 the figure goes from -1.15 up to 0.32 + 0.46 = 0.78, so at is near the neck and
        // not the foot. The head starts at -0.14, just below the shoulder line of -0.12, which
        // leaves no gap.
        using var place = s.At(at, scale: scale);
        s.Plate(paint, 0.36f, 0.25f, 0.08f, new(-0.78f, -1.15f), new(0.78f, -1.15f), new(0.7f, -0.4f), new(0.32f, -0.12f), new(-0.32f, -0.12f), new(-0.7f, -0.4f));
        s.Ball(paint, new(0, 0.32f, 0), 0.42f, 0.46f, 0.36f, 10);
    }

    /// <summary>
    /// Builds a sword that points up. It turns and grows around at, a point on the blade and not
    /// the middle of the whole: at scale 1 the tip is at 1.95 and the end of the grip at -1.6. lean
    /// is in degrees. The guard goes from -0.95 to -0.69 and so covers the blade's end at -0.7.
    /// </summary>
    private static void BuildBlade(Solid s, Paint blade, Paint guard, Paint grip, Vector3 at, float lean, float scale)
    {
        using var place = s.At(at, roll: lean, scale: scale);
        s.Plate(blade, 0.2f, 0.35f, 0.06f, new(-0.27f, -0.7f), new(0.27f, -0.7f), new(0.31f, 1.2f), new(0, 1.95f), new(-0.31f, 1.2f));
        s.Block(guard, new(0, -0.95f, 0), 1.4f, 0.26f, 0.32f, 0.05f);
        s.Limb(grip, new(0, -0.95f, 0), new(0, -1.6f, 0), 0.15f, 0.14f);
    }

    /// <summary>Builds three beams, each of which ends behind the next: such a figure can be drawn, but not built.</summary>
    private static void BuildImpossible(Solid s, Paint body, Paint pale, Paint ink)
    {
        // One step Up on the grid is (1/2, low), which has length 1, so the steps form equal
        // triangles. inner is the side of the hole in steps and unit the size of a step. Taking
        // away inner / 3 puts the middle of the hole at the origin: corner (0, 2.2) becomes (0,
        // 0.86).
        const float inner = 2.2f, unit = 0.68f, low = 0.8660254f;
        // The corners lie on a grid of triangles around the middle of the figure.
        var beam = new (float Right, float Up)[] { (-2, -1), (-1, -2), (inner + 3, -2), (0, inner + 1), (0, inner), (inner + 1, -1) }
            .Select(at => (Right: at.Right - inner / 3, Up: at.Up - inner / 3)).Select(at => new Vector2(at.Right + at.Up / 2, at.Up * low) * unit).ToArray();
        // Nothing lies behind anything: the three beams are one flat shape, turned by 120 degrees
        // each time, and they only touch. After a turn, corner (-2, -1) falls on (inner + 3, -2)
        // and corner (inner + 1, -1) on (0, inner + 1) of its neighbour, so they share that whole
        // edge. This holds only while the outline turns around the origin.
        foreach (var (turn, face) in new[] { (0, body), (120, _white), (240, pale) })
            using (s.At(new(0, -0.2f, 0), roll: turn)) s.Slab(face, ink, 0.3f, 0.06f, beam);
    }
}
