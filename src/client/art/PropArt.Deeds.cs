/*
 * Supplies recipes by name, each of which builds one small picture from simple solids such as
 * balls, blocks and tapered limbs. A recipe gets the solid to add to and four paints, but the ones
 * here ignore those paints and use fixed colours, so their pictures do not follow the colours that
 * are asked for. They share one space: x runs to the right, y up and larger z towards the viewer,
 * within about 2.4 of the middle. Steps given to Both are mirrored, so only the right half is
 * written out.
 */
using Engine;

namespace Art;

// Pictures of deeds and of harm, for names that no single object tells.
public static partial class PropArt
{
    /// <summary>
    /// The blue also dresses the hero, and the two stones alternate over the stoneman, so that his
    /// parts stand out from each other.
    /// </summary>
    private static readonly Paint _sea = new(Color.Rgb(0x1F6FE0), 0.4f, 0.45f), _stone = new(Color.Rgb(0xB4AEA4), 0.1f, 0.4f), _darkStone = new(Color.Rgb(0x7C766E), 0.1f, 0.25f);

    /// <summary>
    /// Each read builds a new dictionary, so keep the result when looking up several names. The
    /// entries are set by index: a second one with the same name would replace the first without an
    /// error.
    /// </summary>
    private static Dictionary<string, Maker> Deeds => new()
    {
        ["wave"] = (s, body, pale, dark, ink) =>
        {
            // A breaking wave with fighters on it.
            s.Slab(_sea, _sea, 0.4f, 0.1f, new(-2.1f, -1.9f), new(2.1f, -1.9f), new(1.9f, -1.2f), new(0.4f, -0.7f), new(-1.2f, -0.5f), new(-2, -1.1f));
            s.Horn(_sea, 0.95f, 0.16f, new(-1, -1.2f, 0), new(-0.75f, -0.3f, 0), new(0, 0.35f, 0), new(0.95f, 0.4f, 0), new(1.6f, -0.1f, 0), new(1.45f, -0.65f, 0));
            s.Horn(_ivory, 0.2f, 0.14f, new(-1.6f, -0.5f, 0.5f), new(-0.9f, 0.45f, 0.5f), new(0, 0.95f, 0.5f), new(1.05f, 0.85f, 0.5f), new(1.85f, 0.1f, 0.4f), new(1.6f, -0.7f, 0.4f));
            foreach (var (x, y) in new[] { (1.7f, -1.1f), (1.15f, -1.35f), (0.5f, -1.5f) }) s.Ball(_ivory, new(x, y, 0.35f), 0.32f, 0.24f, 0.2f, 8);
            // Each pair is where a fighter's feet are, chosen along the crest of the foam: the
            // middle one stands at (-0.15, 1), near the foam's point (0, 0.95). All parts are
            // offsets from there, so a fighter moves as a whole.
            foreach (var (x, y) in new[] { (-1.2f, 0.35f), (-0.15f, 1), (0.95f, 0.9f) })
            {
                s.Loft(_scarlet, 8, new(y, 0.28f, 0.25f, Dx: x), new(y + 0.5f, 0.42f, 0.25f, Dx: x), new(y + 0.65f, 0.15f, 0.2f, Dx: x));
                s.Ball(_ivory, new(x, y + 0.92f, 0.1f), 0.29f, 0.29f, 0.28f, 8);
                s.Limb(_golden, new(x + 0.35f, y + 0.15f, 0.4f), new(x + 0.62f, y + 1.4f, 0.4f), 0.1f, 0.07f, 6);
            }
        },
        ["zing"] = (s, body, pale, dark, ink) =>
        {
            // A zigzag arrow: the way of something very fast.
            Draw(s, _coal, 0.46f, new(-1.35f, 1.35f, 0), new(1.2f, 1.35f, 0), new(-1.2f, -1.2f, 0), new(0.8f, -1.2f, 0));
            // The same path as the dark one, but thinner and further forward, so that the dark one
            // stays visible as a rim. Both must be changed together.
            Draw(s, _golden, 0.3f, new(-1.35f, 1.35f, 0.35f), new(1.2f, 1.35f, 0.35f), new(-1.2f, -1.2f, 0.35f), new(0.8f, -1.2f, 0.35f));
            // The base of the head runs from y -2.05 to -0.35, so its middle is at -1.2, the
            // height at which the line ends. It starts at x 0.75 and so covers the line's end at
            // 0.8.
            s.Slab(_scarlet, _coal, 0.9f, 0.12f, new(0.75f, -2.05f), new(2.25f, -1.2f), new(0.75f, -0.35f));
        },
        ["fuel"] = (s, body, pale, dark, ink) =>
        {
            // A burning can of fuel with an angry face.
            foreach (var (x, tall) in new[] { (-0.95f, 1.5f), (0, 2.1f), (0.95f, 1.6f) })
                s.Loft(_paleFlame, 8, new(0.3f, 0.5f, 0.25f, Dx: x), new(0.8f, 0.6f, 0.3f, Dx: x), new(tall, 0.25f, 0.2f, Dx: x), new(tall + 0.35f, 0.02f, 0.02f, Dx: x));
            s.Slab(_scarlet, _coal, 0.8f, 0.14f, new(-1.4f, -2.1f), new(1.4f, -2.1f), new(1.4f, 0.25f), new(0.95f, 0.75f), new(-1.4f, 0.75f));
            Draw(s, _coal, 0.15f, new(-0.95f, 0.7f, 0.3f), new(-0.95f, 1.2f, 0.3f), new(0.3f, 1.2f, 0.3f), new(0.3f, 0.7f, 0.3f));
            // The spout starts in the middle of the can's slanted corner, which runs from (1.4,
            // 0.25) to (0.95, 0.75).
            s.Limb(_coal, new(1.15f, 0.5f, 0.2f), new(1.75f, 1.1f, 0.2f), 0.26f, 0.2f);
            s.Both(_ =>
            {
                s.Ball(_ivory, new(0.6f, -0.4f, 1), 0.42f, 0.38f, 0.14f, 10);
                s.Ball(_coal, new(0.5f, -0.45f, 1.14f), 0.17f, 0.2f, 0.08f, 8);
                // The brow is lower at the nose than at the side, which makes the face angry.
                s.Limb(_coal, new(0.12f, -0.2f, 1.2f), new(1.1f, 0.3f, 1.2f), 0.16f, 0.16f, 6);
            });
            s.Block(_coal, new(0, -1.75f, 0.98f), 1.7f, 0.62f, 0.2f, 0.05f);
            // Five teeth, 0.23 wide and 0.32 apart, reach 0.64 + 0.115 = 0.755 to each side and so
            // stay within the mouth's 0.85.
            for (var i = -2; i <= 2; i++) s.Block(_ivory, new(i * 0.32f, -1.68f, 1.12f), 0.23f, 0.46f, 0.12f, 0.02f);
        },
        ["rear"] = (s, body, pale, dark, ink) =>
        {
            // A figure between a thick plate in front and a broken one at the back, through which an arrow comes.
            s.Slab(_metal, _coal, 0.6f, 0.1f, new(-2.15f, -1.8f), new(-1.35f, -1.8f), new(-1.35f, 1.6f), new(-2.15f, 1.3f));
            s.Loft(_golden, 10, new(-1.9f, 0.5f, 0.4f, Dx: -0.5f), new(-0.6f, 0.6f, 0.45f, Dx: -0.5f), new(0.4f, 0.7f, 0.45f, Dx: -0.5f), new(0.7f, 0.3f, 0.3f, Dx: -0.5f));
            s.Ball(_golden, new(-0.5f, 1.25f, 0), 0.55f, 0.58f, 0.5f, 10);
            s.Block(_coal, new(-0.85f, 1.15f, 0.4f), 0.6f, 0.2f, 0.3f, 0.03f);
            s.Slab(_metal, _coal, 0.5f, 0.06f, new(0.35f, 0.45f), new(0.7f, 0.2f), new(0.7f, 1.5f), new(0.35f, 1.5f));
            s.Slab(_metal, _coal, 0.5f, 0.06f, new(0.35f, -1.9f), new(0.7f, -1.9f), new(0.7f, -0.95f), new(0.35f, -0.6f));
            s.Limb(_scarlet, new(2.2f, -0.2f, 0.4f), new(0.9f, -0.2f, 0.4f), 0.24f, 0.24f);
            // The head has to fit the hole between the two broken pieces. At x 0.7 it reaches from
            // y -0.6 to 0.2, and 0.2 is just where the lower corner of the upper piece is.
            s.Slab(_scarlet, _coal, 0.9f, 0.08f, new(0.1f, -0.2f), new(1.15f, -0.9f), new(1.15f, 0.5f));
        },
        ["interrogation"] = (s, body, pale, dark, ink) =>
        {
            // A prisoner bound to a chair below a lamp.
            s.Slab(_paleFlame, _paleFlame, 0.1f, 0.02f, new(-1.95f, -2), new(1.95f, -2), new(0.55f, 1.2f), new(-0.55f, 1.2f));
            s.Limb(_coal, new(0, 1.9f, 0.2f), new(0, 2.4f, 0.2f), 0.08f, 0.08f, 6);
            s.Loft(_coal, 12, new(1.15f, 0.95f, 0.5f), new(1.6f, 0.6f, 0.4f), new(1.95f, 0.2f, 0.2f));
            s.Ball(_ivory, new(0, 1.1f, 0.3f), 0.38f, 0.28f, 0.3f, 8);
            s.Both(_ => { s.Limb(_soil, new(0.72f, -2.1f, 0.3f), new(0.72f, 0, 0.3f), 0.12f, 0.12f, 6); });
            s.Block(_soil, new(0, -1.55f, 0.5f), 1.7f, 0.22f, 0.5f, 0.04f);
            s.Loft(_coal, 10, new(-1.35f, 0.5f, 0.35f), new(-0.5f, 0.66f, 0.4f), new(-0.25f, 0.3f, 0.3f));
            s.Ball(_coal, new(0, 0.15f, 0.2f), 0.42f, 0.45f, 0.4f, 10);
            // The ropes end at x 0.72 on both sides, where the chair's posts stand, and lie in
            // front of the body. If the posts move, the ropes must follow.
            foreach (var y in new[] { -1.1f, -0.7f }) s.Limb(_scarlet, new(-0.72f, y, 0.65f), new(0.72f, y, 0.65f), 0.09f, 0.09f, 6);
        },
        ["shack"] = (s, body, pale, dark, ink) =>
        {
            // A shack of old planks that are coming apart.
            using (s.At(new(0, -0.1f, 0), roll: -9))
            {
                // A block stands on the point it is given, so each plank leans about its foot. The
                // sign of the lean also picks the wood: 4, -3, 5 and -5 give dark and pale in
                // turn. The outer scope then tilts the whole wall.
                foreach (var (x, low, tall, lean) in new[] { (-1.25f, -1.8f, 2.3f, 4f), (-0.6f, -1.9f, 2.5f, -3f), (0.05f, -1.75f, 2.4f, 5f), (0.7f, -1.9f, 2.2f, -5f) })
                    using (s.At(new(x, low, 0), roll: lean)) s.Block(lean > 0 ? _wood : _paleWood, default, 0.55f, tall, 0.4f, 0.04f);
                s.Block(_coal, new(-0.3f, -1.85f, 0.25f), 0.8f, 1.3f, 0.2f, 0.03f);
                using (s.At(new(-0.2f, -0.1f, 0.4f), roll: 12)) s.Block(_paleWood, default, 2.3f, 0.38f, 0.2f, 0.03f);
            }
            s.Limb(_soil, new(-2.1f, 0.35f, 0.2f), new(-0.2f, 1.9f, 0.2f), 0.22f, 0.22f, 6);
            // The two beams of the roof do not meet: one ends at (-0.2, 1.9), the other begins at
            // (0.1, 1.5), so the ridge is broken.
            s.Limb(_soil, new(0.1f, 1.5f, 0.2f), new(1.7f, 0.15f, 0.2f), 0.22f, 0.22f, 6);
            // One of the planks falls off.
            using (s.At(new(1.75f, -1.9f, 0.3f), roll: -28)) s.Block(_wood, default, 0.45f, 1.7f, 0.3f, 0.04f);
            foreach (var (x, y) in new[] { (-1.1f, 0.2f), (0.65f, 0.4f) }) s.Ball(_coal, new(x, y, 0.62f), 0.1f, 0.1f, 0.08f, 6);
        },
        ["stoneman"] = (s, body, pale, dark, ink) =>
        {
            // A man who has turned to stone.
            s.Ball(_stone, new(0, 0, 0), 1.1f, 1, 0.7f, 7);
            // Balls with only 6 or 7 sides, fewer than on other figures, keep flat faces like hewn
            // stone.
            s.Ball(_stone, new(0, 1.4f, 0.4f), 0.8f, 0.72f, 0.5f, 7);
            s.Both(_ =>
            {
                s.Ball(_darkStone, new(1.25f, 0.55f, 0), 0.55f, 0.5f, 0.5f, 6);
                s.Ball(_stone, new(1.65f, -0.55f, 0.15f), 0.55f, 0.65f, 0.5f, 6);
                s.Ball(_darkStone, new(0.6f, -1.4f, 0), 0.52f, 0.68f, 0.5f, 6);
                s.Ball(_scarlet, new(0.3f, 1.45f, 0.95f), 0.19f, 0.16f, 0.12f, 6);
            });
            // The crack is uneven and so stays outside Both. Its z grows from 0.62 to 0.74 and
            // back, to keep it just before the chest, whose front is at 0.7.
            Draw(s, _coal, 0.06f, new(-0.4f, 0.75f, 0.62f), new(0.05f, 0.3f, 0.74f), new(-0.2f, -0.1f, 0.74f), new(0.25f, -0.6f, 0.66f));
        },
        ["hero"] = (s, body, pale, dark, ink) =>
        {
            // A masked hero in a cape, full of anger.
            s.Slab(_golden, _coal, 0.2f, 0.08f, new(-2.1f, -2), new(2.1f, -2), new(1.15f, 0.3f), new(-1.15f, 0.3f));
            s.Loft(_sea, 10, new(-2, 0.8f, 0.5f), new(-0.9f, 1.15f, 0.55f), new(-0.55f, 0.5f, 0.4f));
            // Ten points at equal steps around a circle, by turns 0.55 and 0.24 from its middle,
            // make a star with five tips, which is then moved down to the chest.
            s.Plate(_ivory, 1.35f, 0.06f, 0, [.. Enumerable.Range(0, 10).Select(i => Around(i / 10f, i % 2 == 0 ? 0.55f : 0.24f) + new Vector2(0, -1.4f))]);
            s.Ball(_skin, new(0, 0.6f, 0.2f), 1.1f, 1.2f, 0.6f, 14);
            s.Horn(_coal, 0.4f, 0.08f, new(-0.8f, 1.5f, 0.4f), new(0, 1.95f, 0.45f), new(0.7f, 1.8f, 0.45f), new(0.9f, 1.45f, 0.45f));
            s.Both(_ =>
            {
                // The corners have no z, so the depth of 1.75 brings the mask out through the
                // head, whose front is at 0.2 + 0.6 = 0.8. Its inner edge lies on x 0, so that the
                // mirrored halves join.
                s.Slab(_scarlet, _coal, 1.75f, 0.05f, new(0, 0.6f), new(0.6f, 0.5f), new(1.1f, 0.85f), new(1.15f, 1.35f), new(0, 0.95f));
                // Deeper than the mask, or the eye would be hidden in it.
                s.Plate(_ivory, 2, 0.04f, 0, new(0.2f, 0.7f), new(0.7f, 0.7f), new(0.85f, 1.05f));
            });
            s.Block(_coal, new(0, -0.25f, 0.75f), 0.95f, 0.55f, 0.2f, 0.05f);
            for (var i = -1; i <= 1; i++) s.Block(_ivory, new(i * 0.27f, -0.02f, 0.87f), 0.22f, 0.27f, 0.1f, 0.02f);
        },
    };
}
