/*
 * Builds small solid pictures out of balls, blocks, limbs, horns, plates and lofts, with one Maker
 * per name. A Maker gets a Solid and four paints and adds its shapes to that Solid, which is the
 * state that the steps share. At opens a frame that moves, turns or scales what is drawn until its
 * using ends, and frames nest. Put opens such a frame and hands over to Build, so that another
 * named picture becomes a part of this one. Disc, Hoop and Runner make compound shapes by the same
 * means.
 */
using Engine;

namespace Art;

// Pictures that tell a whole name, mostly by two well-known things.
public static partial class PropArt
{
    /// <summary>
    /// The arrow builds a new dictionary at each read, so a change to one copy does not reach the
    /// next. The entries use index syntax: a name given twice would not throw, and the later
    /// picture would silently replace the earlier one.
    /// </summary>
    private static Dictionary<string, Maker> Omens => new()
    {
        ["totem"] = (s, body, pale, dark, ink) =>
        {
            // An ancient face of stone, with fire in its eyes.
            var stone = Tint(0x8B8FA0);
            // Block measures its height up from the given point, not from its middle: this face
            // runs from y -1.9 to 1.2, and the crown starts at 1.15 so that no gap shows. Its
            // sizes are full widths, while Ball takes radii.
            s.Block(stone, new(0, -1.9f, 0), 2.2f, 3.1f, 0.9f, 0.16f, 0.86f);
            s.Block(dark, new(0, 0.35f, 0.4f), 2.1f, 0.36f, 0.5f, 0.06f);
            s.Both(_ =>
            {
                using (s.At(new(0, 0, 0.6f))) s.Plate(body, 0.2f, 0.1f, 0, new(0.15f, -0.1f), new(0.3f, -0.4f), new(0.85f, -0.25f), new(0.85f, 0.3f));
                s.Block(stone, new(1.25f, -0.9f, 0), 0.4f, 1.2f, 0.5f, 0.08f);
            });
            s.Block(Tint(0x6C7082), new(0, -0.95f, 0.5f), 0.42f, 0.9f, 0.5f, 0.08f, 0.7f);
            s.Block(ink, new(0, -1.6f, 0.46f), 1.4f, 0.46f, 0.3f, 0.08f);
            // The teeth stand at x -0.4, 0 and 0.4 and are 0.26 wide, so 0.14 of the dark mouth
            // shows between them.
            for (var i = -1; i <= 1; i++) s.Block(pale, new(i * 0.4f, -1.55f, 0.6f), 0.26f, 0.36f, 0.14f, 0.03f);
            // The middle spike ends at y 1.15 + 1.35 = 2.5, the outer ones at 2.05. Dx shifts a
            // cross-section sideways; the factor 1.2 at the tip turns 0.7 into 0.84, so the outer
            // spikes lean outwards while the middle one stays upright.
            foreach (var (x, tall) in new[] { (-0.7f, 0.9f), (0f, 1.35f), (0.7f, 0.9f) }) s.Loft(x == 0 ? pale : body, 8, new(1.15f, 0.32f, 0.3f, Dx: x), new(1.4f, 0.4f, 0.34f, Dx: x), new(1.15f + tall, 0.02f, 0.02f, Dx: x * 1.2f));
        },
        ["world"] = (s, body, pale, dark, ink) =>
        {
            // A globe that has burst its chain.
            s.Ball(Tint(0x2F7BE0), new(0, 0, 0), 1.25f, 1.25f, 0.6f, 14);
            // The globe is 0.6 deep, so land and crack are lifted to z 0.6 or they would sink into
            // it. Plate and Slab take flat outlines without a position, which is why a frame has
            // to move them.
            using (s.At(new(0, 0, 0.6f)))
            {
                s.Plate(Tint(0x58C14B), 0.14f, 0.1f, 0, new(-0.95f, 0.1f), new(-0.5f, -0.2f), new(-0.2f, 0.15f), new(-0.35f, 0.8f), new(-0.8f, 0.7f));
                s.Plate(Tint(0x58C14B), 0.14f, 0.1f, 0, new(0.2f, -0.85f), new(0.65f, -0.6f), new(0.95f, 0.1f), new(0.5f, 0.45f), new(0.15f, -0.05f));
                s.Slab(pale, body, 0.2f, 0.03f, new(-0.15f, -1.5f), new(0.25f, -0.6f), new(-0.05f, -0.5f), new(0.35f, 0.35f), new(0.05f, 0.4f), new(0.4f, 1.5f), new(-0.25f, 0.25f), new(0.05f, 0.2f), new(-0.35f, -0.7f),
                    new(-0.1f, -0.75f));
            }
            // Both runs its action for two sides, while the coordinates describe one. The same two
            // links therefore hang on either side of the globe.
            s.Both(_ =>
            {
                Hoop(s, dark, 1.65f, 0.5f, 0.5f, 0.3f, 0.15f, 0.2f, 30);
                Hoop(s, ink, 2.2f, 1.1f, 0.45f, 0.28f, 0.14f, 0.1f, 62);
            });
        },
        ["organism"] = (s, body, pale, dark, ink) =>
        {
            // A living shield: an eye in its middle, and arms below.
            s.Both(_ =>
            {
                s.Horn(dark, 0.3f, 0.06f, new(0.35f, -0.9f, 0), new(0.75f, -1.6f, 0.1f), new(1.5f, -1.55f, 0.1f), new(1.65f, -1, 0.1f));
                s.Horn(dark, 0.28f, 0.06f, new(0.95f, 0, 0), new(1.7f, 0, 0.1f), new(2.05f, 0.6f, 0.1f), new(1.7f, 0.95f, 0.1f));
            });
            s.Plate(body, 0.4f, 0.16f, 0, new(0, -1.6f), new(0.95f, -0.7f), new(1.25f, 0.3f), new(1.2f, 1.35f), new(0, 1.7f), new(-1.2f, 1.35f), new(-1.25f, 0.3f), new(-0.95f, -0.7f));
            // The layers of the eye must come forward in turn. Their fronts lie at z 0.2 + 0.35 =
            // 0.55, then 0.66, then 0.72; a deeper white would swallow the pupil.
            s.Ball(pale, new(0, 0.3f, 0.2f), 0.75f, 0.62f, 0.35f, 12);
            s.Ball(Tint(0xC23BD8), new(0, 0.3f, 0.5f), 0.38f, 0.4f, 0.16f, 10);
            s.Ball(ink, new(0, 0.3f, 0.64f), 0.15f, 0.3f, 0.08f, 8);
        },
        ["sandbags"] = (s, body, pale, dark, ink) =>
        {
            // The test y < -1 tells the lower row from the upper. The two upper bags lie at x
            // -0.65 and 0.65, over the joints of the three below, and a little further forward.
            foreach (var (x, y) in new[] { (-1.3f, -1.5f), (0f, -1.5f), (1.3f, -1.5f), (-0.65f, -0.9f), (0.65f, -0.9f) }) s.Ball(y < -1 ? Tint(0xB99A62) : Tint(0xD8BC80), new(x, y, y < -1 ? 0 : 0.2f), 0.74f, 0.36f, 0.4f, 10);
            Put(s, "gun", Element.Steel, 0.1f, 0.55f, 0.95f);
        },
        ["glands"] = (s, body, pale, dark, ink) =>
        {
            // A pair of glands on their cords, with drops below them.
            s.Both(_ =>
            {
                s.Horn(dark, 0.16f, 0.12f, new(0.85f, 0.9f, -0.1f), new(0.7f, 1.5f, 0), new(0.2f, 1.7f, 0), new(0, 2.1f, 0));
                s.Horn(body, 0.5f, 0.44f, new(0.95f, 0.85f, 0), new(1.3f, 0.3f, 0), new(1.15f, -0.35f, 0), new(0.75f, -0.75f, 0));
                s.Horn(pale, 0.12f, 0.1f, new(1.25f, 0.7f, 0.45f), new(1.5f, 0.2f, 0.45f), new(1.35f, -0.3f, 0.45f));
                s.Horn(dark, 0.14f, 0.08f, new(0.75f, -0.8f, 0), new(0.4f, -1.05f, 0), new(0.05f, -0.75f, 0));
            });
            // This Build gets its paints one by one, so the drop stays green whatever colours the
            // glands have.
            using (s.At(new(0, -1.35f, 0.1f), scale: 0.55f)) Build(s, "drop", Tint(0x9BEB2F), Tint(0xE9FFB0), dark, ink);
        },
        ["mutant"] = (s, body, pale, dark, ink) =>
        {
            // A mutant with a shapeless body.
            s.Ball(body, new(0, -0.7f, 0), 1.25f, 1.05f, 0.6f, 12);
            // The sign of side breaks the symmetry that Both gives. One side gets a pale head, a
            // large eye and a single thick arm, the other a head like the body, a small eye and
            // three thin arms.
            s.Both(side =>
            {
                // It has two heads, and no two arms alike.
                s.Limb(body, new(0.35f, -0.2f, 0), new(0.75f, 0.85f, 0), 0.4f, 0.3f);
                s.Ball(side > 0 ? pale : body, new(0.85f, 1.15f, 0.1f), 0.62f, 0.58f, 0.45f, 10);
                s.Ball(Tint(0xFFF4C8), new(0.85f, 1.25f, 0.5f), side > 0 ? 0.34f : 0.22f, side > 0 ? 0.34f : 0.22f, 0.12f, 8);
                s.Ball(ink, new(0.85f, 1.25f, 0.62f), 0.11f, 0.14f, 0.06f, 6);
                s.Block(ink, new(0.85f, 0.78f, 0.42f), 0.55f, 0.14f, 0.12f, 0.02f);
                if (side > 0) s.Horn(dark, 0.36f, 0.06f, new(1, -0.7f, 0), new(1.7f, -0.4f, 0.1f), new(2.1f, 0.2f, 0.1f), new(1.75f, 0.5f, 0.1f));
                else foreach (var y in new[] { -0.2f, -0.75f, -1.3f }) s.Horn(dark, 0.2f, 0.05f, new(1, y - 0.2f, 0), new(1.7f, y, 0.1f), new(2.1f, y - 0.35f, 0.1f));
            });
            foreach (var (x, y) in new[] { (-0.45f, -0.45f), (0.3f, -0.75f), (-0.15f, -1.2f) }) { s.Ball(Tint(0xFFF4C8), new(x, y, 0.55f), 0.25f, 0.25f, 0.12f, 8); s.Ball(ink, new(x, y, 0.66f), 0.1f, 0.12f, 0.06f, 6); }
        },
        ["recycle"] = (s, body, pale, dark, ink) =>
        {
            // Arrows that run in a circle around a 1.
            foreach (var turn in new[] { 0, 120, 240 })
                using (s.At(new(0, -0.15f, 0), roll: turn))
                {
                    // The arrow is drawn below the centre of its frame, so the three rolls of 0,
                    // 120 and 240 degrees carry it round the circle. The tip of its head lies at y
                    // -0.9, halfway between the bar's edges at -1.15 and -0.65.
                    s.Plate(body, 0.3f, 0.08f, 0, new(-1.35f, -1.15f), new(0.55f, -1.15f), new(0.55f, -0.65f), new(-1.05f, -0.65f));
                    using (s.At(new(0, 0, 0.1f))) s.Plate(pale, 0.3f, 0.1f, 0, new(0.5f, -1.5f), new(1.4f, -0.9f), new(0.5f, -0.3f));
                }
            using (s.At(new(0, -0.15f, 0.2f), scale: 1.1f)) s.Slab(Tint(0xFFD23A), Tint(0xFFD23A), 0.2f, 0.02f, new(-0.14f, -0.5f), new(0.16f, -0.5f), new(0.16f, 0.6f), new(-0.1f, 0.6f), new(-0.36f, 0.32f), new(-0.14f, 0.32f));
        },
        ["harbinger"] = (s, body, pale, dark, ink) =>
        {
            // A horn, and the explosion that it announces.
            Put(s, "horn", Element.Holy, -0.75f, -0.65f, 0.95f);
            // z is named here because roll comes before it in Put; a bare 0.2f would turn the
            // blast and leave its depth at 0.
            Put(s, "blast", Element.Fire, 1, 1.1f, 0.75f, z: 0.2f);
        },
        ["urchin"] = (s, body, pale, dark, ink) =>
        {
            // Twelve spikes at 30 degrees fill the turn. Even ones are pale and reach 2, odd ones
            // reach 1.6 and lie 0.1 further forward. They start at 0.6, inside the ball of radius
            // 0.95, which hides their roots.
            for (var i = 0; i < 12; i++)
                using (s.At(new(0, 0, i % 2 * 0.1f), roll: i * 30)) s.Loft(i % 2 == 0 ? pale : body, 6, new(0.6f, 0.26f, 0.2f), new(i % 2 == 0 ? 2 : 1.6f, 0.02f, 0.02f));
            s.Ball(dark, new(0, 0, 0.1f), 0.95f, 0.95f, 0.6f, 12);
            s.Both(_ => { s.Ball(pale, new(0.35f, 0.1f, 0.62f), 0.24f, 0.22f, 0.14f, 8); s.Ball(ink, new(0.3f, 0.06f, 0.74f), 0.1f, 0.12f, 0.08f, 6); s.Limb(ink, new(0.1f, 0.24f, 0.74f), new(0.65f, 0.48f, 0.7f), 0.08f, 0.08f, 6); });
        },
        ["mended"] = (s, body, pale, dark, ink) =>
        {
            // A repaired robot.
            Put(s, "robot", Element.Steel, -0.45f, 0, 0.9f);
            Put(s, "wrench", Element.Holy, 0.95f, -0.2f, 0.95f, -20, 0.6f);
        },
        ["beacon"] = (s, body, pale, dark, ink) =>
        {
            // A lighthouse with a furious face in place of its light.
            s.Loft(Tint(0xD8DCE6), 12, new(-2, 0.85f, 0.6f), new(-0.2f, 0.5f, 0.42f));
            // The stripes narrow with the tower. At y -1.7 a stripe is 0.84 - 0.3 * 0.2 = 0.78
            // wide, just within the tower's 0.79, but 0.62 deep against about 0.57, so it shows at
            // the front. Change the tower's sections and these numbers must follow.
            foreach (var y in new[] { -1.7f, -0.95f }) s.Loft(body, 12, new(y, 0.84f - (y + 2) * 0.2f, 0.62f), new(y + 0.36f, 0.8f - (y + 2.3f) * 0.2f, 0.58f));
            s.Block(ink, new(0, -0.25f, 0), 1.5f, 0.26f, 0.9f, 0.05f);
            Put(s, "rage", Element.Blood, 0, 0.95f, 0.72f, z: 0.1f);
            // A beam is 0.14 high at the lamp and 0.42 at its far end. The lower one sinks from
            // 0.6 to 0.3 and the upper one climbs from 1.15 to 1.25, so they spread.
            s.Both(_ => { foreach (var (y, high) in new[] { (0.6f, 0.3f), (1.15f, 1.25f) }) s.Plate(pale, 0.14f, 0.1f, 0, new(1.15f, y), new(2.1f, high), new(2.1f, high + 0.42f), new(1.15f, y + 0.14f)); });
        },
        ["wisp"] = (s, body, pale, dark, ink) =>
        {
            // Flames that hover over a field and crackle.
            s.Ball(dark, new(0, -1.6f, 0), 1.9f, 0.3f, 0.5f, 12);
            foreach (var (x, y, scale) in new[] { (0f, 0.25f, 1f), (-1.35f, -0.55f, 0.55f), (1.35f, -0.35f, 0.6f) })
                using (s.At(new(x, y, 0.2f), scale: scale))
                {
                    // The opposite signs of Dx, 0.15 and then -0.25, bend the flame one way and
                    // its tip the other.
                    s.Loft(body, 10, new(-1.05f, 0.4f, 0.4f), new(-0.6f, 0.85f, 0.6f), new(0, 0.85f, 0.6f), new(0.7f, 0.45f, 0.35f, Dx: 0.15f), new(1.7f, 0.02f, 0.02f, Dx: -0.25f));
                    s.Both(_ => s.Ball(ink, new(0.32f, -0.2f, 0.55f), 0.17f, 0.28f, 0.1f, 6));
                }
            s.Both(_ => s.Horn(pale, 0.1f, 0.06f, new(0.9f, 1, 0), new(1.3f, 1.2f, 0), new(1.2f, 1.5f, 0), new(1.7f, 1.8f, 0)));
        },
        ["targets"] = (s, body, pale, dark, ink) =>
        {
            // Several targets, each of them crossed out.
            foreach (var (x, y) in new[] { (-1.05f, -0.85f), (1.05f, -0.85f), (0f, 0.95f) })
            {
                Hoop(s, body, x, y, 0.85f, 0.85f, 0.16f);
                // The bar starts at y -0.95 and is 1.9 high, so its middle lies on the frame's
                // origin and the roll turns it in place. Its ends reach 0.1 past the ring's radius
                // of 0.85.
                foreach (var roll in new[] { 45, -45 }) using (s.At(new(x, y, 0.15f), roll: roll)) s.Block(Tint(0xE22B2B), new(0, -0.95f, 0), 0.28f, 1.9f, 0.2f, 0.03f);
            }
        },
        ["gait"] = (s, body, pale, dark, ink) =>
        {
            // The legs of a machine in the middle of a step.
            foreach (var (hip, knee, foot, paint) in new[] { (0.1f, new Vector3(1.05f, 0.15f, 0.1f), new Vector3(0.75f, -1.4f, 0.1f), body), (-0.1f, new Vector3(-0.75f, -0.2f, -0.1f), new Vector3(-1.55f, -1.1f, -0.1f), dark) })
            {
                s.Limb(paint, new(hip, 1.2f, 0), knee, 0.34f, 0.28f);
                // Thigh and shin share the knee point, and their radii there, 0.28 and 0.27,
                // nearly match. The pale ball covers the joint.
                s.Limb(paint, knee, foot, 0.27f, 0.2f);
                s.Ball(pale, knee + Vector3.UnitZ * 0.2f, 0.34f, 0.34f, 0.2f, 8);
                // Block grows upwards, so 0.4 is taken off to put the sole below the ankle: -1.8
                // for the front foot, -1.5 for the raised one. The 0.25 in x pushes the toes
                // forward.
                s.Block(ink, new(foot.X + 0.25f, foot.Y - 0.4f, foot.Z), 1.1f, 0.36f, 0.6f, 0.06f);
            }
            Put(s, "gear", Element.Holy, 0, 1.35f, 0.52f, z: 0.4f);
        },
        ["honour"] = (s, body, pale, dark, ink) =>
        {
            s.Both(side => s.Plate(side > 0 ? body : dark, 0.2f, 0.08f, 0, new(0.05f, 0.1f), new(0.6f, 0.1f), new(1.15f, 1.9f), new(0.3f, 1.9f)));
            Disc(s, Tint(0xF2B72C), 0, -0.65f, 1.15f, 0.2f);
            using (s.At(new(0, -0.65f, 0.36f))) s.Plate(Tint(0xFFF0B0), 0.2f, 0.2f, 0.04f, Star(0.85f));
        },
        ["plating"] = (s, body, pale, dark, ink) =>
        {
            // Plates of armour, one of which has just come off.
            for (var row = 0; row < 3; row++)
                for (var column = -1; column <= 1; column++)
                {
                    // y grows with row, so row 2 is the top one, and column 1 is on the right.
                    var isOff = row == 2 && column == 1;
                    using (s.At(isOff ? new(1.65f, 1.55f, 0.3f) : new(column * 0.95f - 0.25f, row * 1.05f - 1.35f, 0), roll: isOff ? -28 : 0))
                    {
                        // The remainder keeps its sign in C#, so -1 % 2 is -1. Comparing with 0
                        // keeps the chequered pattern right for column -1 too.
                        s.Plate((row + column) % 2 == 0 ? body : pale, 0.34f, 0.18f, 0, new(-0.44f, -0.48f), new(0.44f, -0.48f), new(0.44f, 0.48f), new(-0.44f, 0.48f));
                        s.Both(_ => s.Ball(ink, new(0.26f, 0.28f, 0.18f), 0.09f, 0.09f, 0.06f, 6));
                    }
                }
            // The burst fills the gap: the lost plate's own place would be x 0.95 - 0.25 = 0.7 and
            // y 2.1 - 1.35 = 0.75. Twelve points with alternating radii give six spikes. The count
            // must stay even, or two long points would meet where the outline closes.
            using (s.At(new(0.75f, 0.75f, 0.1f))) s.Plate(Tint(0xFFC43A), 0.2f, 0.1f, 0, [.. Enumerable.Range(0, 12).Select(i => Around(i / 12f, i % 2 == 0 ? 0.75f : 0.3f))]);
        },
        ["avenger"] = (s, body, pale, dark, ink) =>
        {
            // Wings and a sword below a broken halo.
            Put(s, "wings", Element.Holy, 0, 0.1f, 1);
            Put(s, "sword", Element.Blood, 0, -0.2f, 1, 180, 0.4f);
            // The halo is two arcs of 0.4 of a turn, from 0.07 to 0.47 and from 0.53 to 0.93, so
            // gaps remain at both joints. Opposite shifts in x and different heights pull the
            // halves apart.
            s.Horn(Tint(0xFFE68A), 0.14f, 0.14f, [.. Enumerable.Range(0, 9).Select(i => Around(0.07f + i / 8f * 0.4f, 0.75f)).Select(at => new Vector3(at.X - 0.12f, 1.75f + at.Y * 0.42f, 0.3f))]);
            s.Horn(Tint(0xFFE68A), 0.14f, 0.14f, [.. Enumerable.Range(0, 9).Select(i => Around(0.53f + i / 8f * 0.4f, 0.75f)).Select(at => new Vector3(at.X + 0.22f, 1.6f + at.Y * 0.42f, 0.3f))]);
        },
        ["minigun"] = (s, body, pale, dark, ink) =>
        {
            // A gun with far too many barrels.
            for (var i = 0; i < 4; i++) s.Limb(i % 2 == 0 ? Tint(0xDCE2EE) : Tint(0x8C96A8), new(-0.4f, i * 0.34f - 0.3f, i % 2 * 0.2f), new(1.35f, i * 0.34f - 0.3f, i % 2 * 0.2f), 0.15f, 0.15f, 8);
            // The clamp has to reach round the barrels. They fill y -0.45 to 0.87, and it runs
            // from -0.6 to 1.
            s.Block(pale, new(0.7f, -0.6f, 0.1f), 0.24f, 1.6f, 0.7f, 0.05f);
            s.Block(body, new(-1.05f, -0.65f, 0), 1.5f, 1.65f, 0.8f, 0.14f);
            s.Block(ink, new(-1.3f, -1.7f, 0), 0.5f, 1.1f, 0.5f, 0.08f);
            s.Horn(Tint(0xF2B72C), 0.2f, 0.2f, new(-0.7f, -0.6f, 0.3f), new(-0.4f, -1.3f, 0.3f), new(0.2f, -1.6f, 0.3f), new(0.9f, -1.5f, 0.3f));
            foreach (var (y, size) in new[] { (0.25f, 1f), (1.15f, 0.6f), (-0.7f, 0.6f) })
                using (s.At(new(1.85f, y, 0.3f), scale: size)) s.Plate(Tint(0xFFB02A), 0.2f, 0.2f, 0.04f, [.. Enumerable.Range(0, 14).Select(i => Around(i / 14f, i % 2 == 0 ? 0.85f : 0.4f))]);
        },
        ["offer"] = (s, body, pale, dark, ink) =>
        {
            // An open hand that offers a sword.
            var palm = Tint(0xF0C49E);
            s.Block(Tint(0x3C6FD0), new(-1.75f, -1.55f, 0), 0.7f, 1.2f, 0.7f, 0.08f);
            s.Block(palm, new(-0.55f, -1.4f, 0), 1.9f, 0.7f, 0.7f, 0.2f);
            // Each finger lies 0.2 higher and 0.16 further forward than the one before, so that
            // none hides another.
            for (var i = 0; i < 3; i++) s.Limb(palm, new(0.3f, -1.25f + i * 0.2f, i * 0.16f), new(1.55f, -0.95f + i * 0.2f, i * 0.16f), 0.2f, 0.16f);
            s.Horn(palm, 0.24f, 0.18f, new(-0.6f, -0.85f, 0.3f), new(-0.35f, -0.35f, 0.4f), new(0.1f, -0.1f, 0.4f));
            Put(s, "sword", Element.Steel, 0.1f, 0.75f, 0.98f, -62, 0.2f);
        },
        ["onrush"] = (s, body, pale, dark, ink) =>
        {
            // Several runners side by side.
            for (var i = 0; i < 3; i++) Runner(s, ink, i == 1 ? pale : body, dark, i * 1.2f - 1.25f, i % 2 * 0.3f, 0.88f);
            for (var i = 0; i < 3; i++) s.Ball(Tint(0xE8D8B8), new(-1.75f + i * 0.35f, -1.45f + i % 2 * 0.2f, -0.1f), 0.4f, 0.28f, 0.2f, 8);
        },
        ["retort"] = (s, body, pale, dark, ink) =>
        {
            // A glass with an absurdly twisted neck.
            s.Loft(Tint(0x2FD0A0), 12, new(-1.9f, 0.4f, 0.4f), new(-1.7f, 1, 0.6f), new(-1, 1.1f, 0.7f), new(-0.4f, 0.6f, 0.45f), new(-0.1f, 0.3f, 0.28f));
            // The neck starts at y -0.1, where the flask ends, and climbs to 1.8 in 2.2 turns.
            // Sine drives x and cosine drives z, which makes a flattened coil; 30 points give
            // about 13 to a turn, and far fewer would show corners.
            s.Horn(pale, 0.24f, 0.2f, [.. Enumerable.Range(0, 30).Select(i => i / 29f).Select(t => new Vector3(MathF.Sin(t * MathF.Tau * 2.2f) * 0.75f, t * 1.9f - 0.1f, MathF.Cos(t * MathF.Tau * 2.2f) * 0.3f))]);
            s.Ball(Tint(0x9BEB2F), new(1.1f, 1.9f, 0.1f), 0.3f, 0.3f, 0.2f, 8);
            s.Both(_ => s.Ball(ink, new(0.4f, -1, 0.66f), 0.24f, 0.26f, 0.1f, 8));
            s.Block(ink, new(0, -1.65f, 0.62f), 0.75f, 0.2f, 0.12f, 0.03f);
        },
        ["onslaught"] = (s, body, pale, dark, ink) =>
        {
            // Several swords that point the same way.
            foreach (var (x, y) in new[] { (-0.75f, 1.05f), (0.35f, 0f), (-0.75f, -1.05f) }) Put(s, "sword", y == 0 ? Element.Holy : Element.Fire, x, y, 0.95f, -90, 0.2f);
            for (var i = 0; i < 4; i++) s.Limb(pale, new(-2.3f, i * 0.9f - 1.35f, 0), new(-1.5f, i * 0.9f - 1.35f, 0), 0.05f, 0.1f, 6);
        },
    };

    /// <summary>
    /// Stands the picture called what in the current frame. Its colours come from element, not from
    /// the paints of the calling Maker; call Build with paints where the colours must be chosen one
    /// by one. The name has to be one that Build knows.
    /// </summary>
    private static void Put(Solid s, string what, Element element, float x, float y, float scale, float roll = 0, float z = 0)
    {
        using (s.At(new(x, y, z), roll: roll, scale: scale)) Build(s, what, element);
    }

    /// <summary>
    /// Plate closes its outline by itself, so i stops at 19: a point at 20 / 20 would repeat the
    /// first.
    /// </summary>
    private static void Disc(Solid s, Paint paint, float x, float y, float radius, float z = 0)
    {
        using (s.At(new(x, y, z))) s.Plate(paint, 0.2f, 0.08f, 0, [.. Enumerable.Range(0, 20).Select(i => Around(i / 20f, radius))]);
    }

    /// <summary>
    /// wide and tall are radii, not full sizes. Horn draws an open path, so unlike in Disc the last
    /// of the 21 points falls on the first to close the ring. The circle is stretched inside the
    /// rolled frame, so the oval itself leans. Passing thick twice keeps the tube even.
    /// </summary>
    private static void Hoop(Solid s, Paint paint, float x, float y, float wide, float tall, float thick, float z = 0, float roll = 0)
    {
        using (s.At(new(x, y, z), roll: roll)) s.Horn(paint, thick, thick, [.. Enumerable.Range(0, 21).Select(i => Around(i / 20f, 1)).Select(at => new Vector3(at.X * wide, at.Y * tall, 0))]);
    }

    /// <summary>
    /// The figure is drawn around its own origin, so x, y and scale move it as a whole.
    /// </summary>
    private static void Runner(Solid s, Paint ink, Paint coat, Paint legs, float x, float y, float scale)
    {
        using (s.At(new(x, y, 0), scale: scale))
        {
            s.Ball(coat, new(0.55f, 1.35f, 0), 0.42f, 0.45f, 0.35f);
            s.Limb(coat, new(0.3f, 0.8f, 0), new(-0.1f, -0.25f, 0), 0.36f, 0.28f);
            // Both legs start at the hip, just under the lower end of the trunk at y -0.25. Move
            // one and the others must follow.
            s.Horn(legs, 0.2f, 0.14f, new(-0.1f, -0.3f, 0.1f), new(0.65f, -0.55f, 0.1f), new(0.5f, -1.35f, 0.1f), new(0.8f, -1.4f, 0.1f));
            s.Horn(legs, 0.2f, 0.14f, new(-0.1f, -0.3f, 0), new(-0.5f, -0.95f, 0), new(-1.15f, -0.9f, 0));
            s.Horn(ink, 0.14f, 0.1f, new(0.25f, 0.65f, 0.3f), new(0.75f, 0.1f, 0.3f), new(1.2f, 0.45f, 0.3f));
            s.Horn(ink, 0.14f, 0.1f, new(0.2f, 0.65f, -0.2f), new(-0.5f, 0.55f, -0.2f), new(-0.75f, 0.05f, -0.2f));
        }
    }
}
