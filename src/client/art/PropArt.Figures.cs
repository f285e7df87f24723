/*
 * Builds small solid figures out of simple parts, looked up by a string key. Each entry is a Maker
 * delegate that gets the Solid to add to and four paints, so reading the table draws nothing;
 * parts are added when a delegate is invoked. Coordinates are literal: y grows upward, and details
 * meant to show on the front get a greater z than the mass behind them. Parts inside Both are
 * written for x at zero or above, and At applies to what is added until its using scope ends. The
 * entries share no state, and the boot alone leaves its work to a separate method, BuildBoot.
 */
using Engine;

namespace Art;

// Pictures of animals, parts of bodies, and other things after which abilities are named.
public static partial class PropArt
{
    /// <summary>
    /// Every read of this property fills a new dictionary, so code that needs it often should keep
    /// the result. The entries are set through the indexer, so a repeated key would silently
    /// replace the earlier figure instead of throwing. Keys are compared with exact case.
    /// </summary>
    private static Dictionary<string, Maker> Figures => new()
    {
        ["dragon"] = (s, body, pale, dark, ink) =>
        {
            s.Both(_ =>
            {
                // The outline runs anticlockwise as seen with y up: along the scalloped lower edge
                // to the tip at x 2.4, then back along the top. The other plates and slabs with
                // literal points keep the same order, so a new point must go in at its place along
                // the edge.
                s.Slab(body, dark, 0.14f, 0.04f, new(0.1f, -0.6f), new(0.55f, -0.3f), new(0.85f, -1), new(1.25f, -0.25f), new(1.75f, -0.75f), new(1.85f, 0.05f), new(2.4f, 0.1f), new(1.6f, 0.95f), new(0.8f, 0.6f),
                    new(0.1f, 0.6f));
                // These are the fingers that hold the wing.
                s.Limb(ink, new(0.2f, 0.5f, 0.14f), new(1.6f, 0.92f, 0.14f), 0.13f, 0.09f, 6);
                // Three more fingers fan out from near the wrist at (1.5, 0.85) and stop just
                // short of the outline's corners: (2.35, 0.1) lies inside the corner (2.4, 0.1).
                // If a corner of the wing moves, its finger has to move too.
                foreach (var (x, y) in new[] { (2.35f, 0.1f), (1.72f, -0.7f), (0.86f, -0.92f) }) s.Limb(dark, new(1.5f, 0.85f, 0.14f), new(x, y, 0.14f), 0.08f, 0.03f, 6);
                s.Horn(pale, 0.12f, 0.02f, new(0.14f, 1.4f, 0.2f), new(0.34f, 1.1f, 0.25f), new(0.55f, 0.95f, 0.25f));
                s.Ball(pale, new(0.15f, 1.68f, 0.24f), 0.09f, 0.11f, 0.08f, 6);
            });
            // The first number of each ring is its height, followed by its half width and half
            // depth. Rings go from the lowest y to the highest, here from the thin tail at -2.3 to
            // the snout at 2.25, and each loft in this table keeps that order.
            s.Loft(dark, 8, new(-2.3f, 0.03f, 0.03f), new(-1.3f, 0.14f, 0.13f), new(-0.5f, 0.36f, 0.3f), new(0.3f, 0.4f, 0.34f), new(0.9f, 0.22f, 0.22f), new(1.35f, 0.2f, 0.2f), new(1.55f, 0.32f, 0.26f),
                new(1.85f, 0.24f, 0.2f), new(2.25f, 0.13f, 0.12f));
            // Five spikes, each a loft that shrinks from 0.11 to 0.01. Dz grows from 0.22 to 0.42,
            // so the point leans out to the front. The first starts at y -1.3 and the last at 4 *
            // 0.42 - 1.3 = 0.38.
            for (var i = 0; i < 5; i++) s.Loft(pale, 6, new(i * 0.42f - 1.3f, 0.11f, 0.1f, Dz: 0.22f), new(i * 0.42f - 1.05f, 0.01f, 0.01f, Dz: 0.42f));
            // The top corner at y -2.1 lies above the tail's lowest ring at -2.3, so the tip
            // overlaps the tail and no gap shows.
            s.Plate(body, 0.12f, 0.2f, 0, new(0, -2.1f), new(-0.32f, -2.35f), new(0, -2.85f), new(0.32f, -2.35f));
        },
        ["falcon"] = (s, _, _, _, ink) =>
        {
            // It is a bird of flesh and blood: wings of light would hide the units below it.
            Paint body = new(Color.Rgb(0x9A6238), 0.5f, 0.1f), pale = new(Color.Rgb(0xE2C490), 0.4f, 0.1f), dark = new(Color.Rgb(0x5E3A26), 0.3f, 0.1f);
            // From here on body, pale and dark are the locals declared above. The lambda discards
            // the caller's paints of those roles, so ink is the one colour that still comes from
            // outside.
            s.Both(_ =>
            {
                s.Slab(body, dark, 0.14f, 0.04f, new(0.15f, -0.45f), new(0.85f, -0.3f), new(1.45f, -0.7f), new(2.2f, -1.35f), new(1.85f, 0.1f), new(1.2f, 0.75f), new(0.15f, 0.6f));
                // The dark wing tip reaches slightly past the wing's own corner, to (2.24, -1.4)
                // against (2.2, -1.35), and is 0.17 thick against 0.14. This makes it cover the
                // corner rather than share a surface with it.
                s.Slab(ink, ink, 0.17f, 0.03f, new(1.45f, -0.72f), new(2.24f, -1.4f), new(1.95f, -0.3f));
                // The marks get longer towards the tip: the first runs from y 0.3 to -0.28, the
                // third from 0.46 to -0.48.
                for (var i = 0; i < 3; i++) s.Limb(pale, new(0.45f + i * 0.38f, 0.3f + i * 0.08f, 0.14f), new(0.55f + i * 0.4f, -0.28f - i * 0.1f, 0.14f), 0.08f, 0.05f, 6);
                s.Ball(ink, new(0.17f, 1.1f, 0.24f), 0.09f, 0.1f, 0.08f, 6);
            });
            s.Plate(pale, 0.14f, 0.2f, 0, new(-0.14f, -0.7f), new(-0.55f, -1.75f), new(0, -1.95f), new(0.55f, -1.75f), new(0.14f, -0.7f));
            // A dark band across the tail. At y -1.5 the tail's edge is at about x 0.45, so ends
            // at 0.42 cross nearly the whole width; a change to the tail's outline calls for new
            // ends here.
            s.Limb(ink, new(-0.42f, -1.5f, 0.1f), new(0.42f, -1.5f, 0.1f), 0.09f, 0.09f, 6);
            s.Loft(dark, 8, new(-1, 0.1f, 0.1f), new(-0.4f, 0.36f, 0.3f), new(0.35f, 0.4f, 0.34f), new(0.75f, 0.28f, 0.26f), new(1.05f, 0.32f, 0.3f), new(1.3f, 0.2f, 0.2f));
            s.Horn(pale, 0.16f, 0.02f, new(0, 1.25f, 0.06f), new(0, 1.55f, 0.1f), new(0, 1.75f, -0.12f));
        },
        ["crab"] = (s, body, pale, dark, ink) =>
        {
            s.Ball(body, new(0, -0.45f, 0), 1.2f, 0.72f, 0.5f, 12);
            s.Ball(pale, new(0, -0.2f, 0.3f), 0.7f, 0.3f, 0.25f);
            s.Both(_ =>
            {
                s.Limb(dark, new(0.3f, 0.1f, 0.1f), new(0.38f, 0.65f, 0.15f), 0.09f, 0.08f, 6);
                s.Ball(ink, new(0.38f, 0.78f, 0.17f), 0.17f, 0.19f, 0.17f, 8);
                // Three legs, each with a root, a knee and a foot. The knee drops by 0.32 per leg
                // but the root by only 0.18, so the first knee is 0.15 above its root and the
                // third 0.13 below. That spreads the legs instead of stacking them.
                for (var i = 0; i < 3; i++) s.Horn(dark, 0.13f, 0.03f, new(0.95f - i * 0.12f, -0.55f - i * 0.18f, 0), new(1.6f - i * 0.12f, -0.4f - i * 0.32f, 0.1f), new(1.85f - i * 0.2f, -1.05f - i * 0.3f, 0));
                s.Limb(dark, new(0.95f, -0.15f, 0), new(1.45f, 0.45f, 0.05f), 0.17f, 0.17f, 6);
                // The claw starts at exactly the point where the arm above ends, (1.45, 0.45,
                // 0.05), so the two must be moved together.
                s.Horn(body, 0.4f, 0.04f, new(1.45f, 0.45f, 0.05f), new(1.95f, 1, 0.05f), new(1.75f, 1.65f, 0.05f), new(1.35f, 1.9f, 0.05f));
                s.Horn(pale, 0.22f, 0.03f, new(1.4f, 0.6f, 0.05f), new(1.12f, 1.1f, 0.05f), new(1.2f, 1.55f, 0.05f));
            });
        },
        ["snake"] = (s, body, pale, dark, ink) =>
        {
            // A cobra that has raised itself.
            using (s.At(new(0, -0.3f, 0), scale: 0.88f))
            {
                s.Horn(dark, 0.34f, 0.1f, new(0.2f, -0.9f, 0), new(0.95f, -1.05f, 0), new(1.25f, -1.45f, 0), new(0.4f, -1.7f, 0.1f), new(-0.7f, -1.6f, 0.1f), new(-1.5f, -1.25f, 0));
                // The raised body starts beside the first point of the coil and with the same
                // thickness, 0.34, so the two horns look like one snake.
                s.Horn(body, 0.34f, 0.3f, new(0.25f, -0.9f, 0), new(-0.35f, -0.6f, 0.05f), new(-0.3f, 0, 0.05f), new(0, 0.55f, 0.05f));
                s.Plate(body, 0.36f, 0.3f, 0.08f, new(0, -0.35f), new(0.75f, 0.25f), new(0.8f, 0.85f), new(0.35f, 1.45f), new(-0.35f, 1.45f), new(-0.8f, 0.85f), new(-0.75f, 0.25f));
                // Belly scales, widest at the third: the widths are 0.46, 0.54, 0.62 and 0.54,
                // since MathF.Abs(i - 2) is 0 at i = 2.
                for (var i = 0; i < 4; i++) s.Block(pale, new(0, i * 0.27f - 0.15f, 0.22f), 0.62f - MathF.Abs(i - 2) * 0.08f, 0.15f, 0.12f, 0.03f);
                s.Ball(dark, new(0, 1.35f, 0.2f), 0.42f, 0.4f, 0.36f);
                s.Both(_ => { s.Ball(pale, new(0.2f, 1.45f, 0.5f), 0.1f, 0.12f, 0.08f, 6); s.Horn(pale, 0.07f, 0.01f, new(0.14f, 1.1f, 0.5f), new(0.14f, 0.75f, 0.55f)); });
            }
        },
        ["tadpole"] = (s, body, pale, dark, ink) =>
        {
            s.Ball(body, new(0, 0.75f, 0), 0.85f, 0.85f, 0.6f, 12);
            // The tail begins at y 0.3, inside the head, whose lower edge is at 0.75 - 0.85 =
            // -0.1, so the joint stays hidden.
            s.Horn(body, 0.5f, 0.04f, new(0, 0.3f, 0), new(0.25f, -0.4f, 0), new(-0.25f, -1.05f, 0), new(0.3f, -1.8f, 0));
            s.Both(_ => { s.Ball(pale, new(0.38f, 1, 0.45f), 0.26f, 0.28f, 0.2f, 8); s.Ball(ink, new(0.4f, 1.04f, 0.62f), 0.13f, 0.15f, 0.09f, 6); });
        },
        ["frog"] = (s, body, pale, dark, ink) =>
        {
            s.Ball(body, new(0, -0.5f, 0), 1.05f, 0.85f, 0.8f, 12);
            s.Ball(pale, new(0, -0.75f, 0.35f), 0.75f, 0.6f, 0.55f);
            s.Ball(body, new(0, 0.35f, 0.25f), 0.95f, 0.5f, 0.65f, 12);
            s.Limb(ink, new(-0.7f, 0.2f, 0.8f), new(0.7f, 0.2f, 0.8f), 0.06f, 0.06f, 6);
            s.Both(_ =>
            {
                s.Ball(body, new(0.52f, 0.85f, 0.25f), 0.36f, 0.36f, 0.34f, 8);
                s.Ball(pale, new(0.54f, 0.9f, 0.48f), 0.24f, 0.24f, 0.16f, 8);
                // The pupil must stand out of the eye to be seen: its front is at z 0.62 + 0.08 =
                // 0.7, while the pale ball behind it ends at 0.48 + 0.16 = 0.64.
                s.Ball(ink, new(0.55f, 0.9f, 0.62f), 0.1f, 0.15f, 0.08f, 6);
                s.Horn(dark, 0.36f, 0.16f, new(0.75f, -0.7f, -0.1f), new(1.5f, -0.35f, 0), new(1.25f, -1.3f, 0.1f), new(1.75f, -1.45f, 0.4f));
                s.Horn(dark, 0.22f, 0.14f, new(0.5f, -0.7f, 0.6f), new(0.65f, -1.2f, 0.8f), new(0.8f, -1.45f, 1));
            });
        },
        ["bee"] = (s, body, pale, dark, ink) =>
        {
            s.Loft(body, 10, new(-1.3f, 0.03f, 0.03f), new(-0.95f, 0.34f, 0.3f), new(-0.3f, 0.62f, 0.5f), new(0.4f, 0.5f, 0.42f), new(0.7f, 0.25f, 0.22f));
            // Each stripe is a short belt, 0.22 high, a little wider than the body at that height.
            // At y -0.3 the body's half width is 0.62 and the belt's 0.65. A fatter body would
            // swallow the stripes unless r grows as well.
            foreach (var (y, r) in new[] { (-0.8f, 0.47f), (-0.3f, 0.65f), (0.2f, 0.59f) }) s.Loft(ink, 10, new(y - 0.11f, r, r * 0.84f), new(y + 0.11f, r, r * 0.84f));
            s.Ball(dark, new(0, 0.95f, 0), 0.4f, 0.36f, 0.34f);
            s.Both(_ => { s.Plate(pale, 0.08f, 0.2f, 0, new(0.3f, 0.15f), new(1.1f, -0.2f), new(1.75f, 0.25f), new(1.5f, 0.85f), new(0.35f, 0.55f)); s.Horn(ink, 0.07f, 0.05f, new(0.15f, 1.2f, 0), new(0.3f, 1.55f, 0),
                new(0.55f, 1.65f, 0)); });
        },
        ["ram"] = (s, body, pale, dark, ink) =>
        {
            // A ram from the front: a broad forehead between curled horns.
            s.Loft(body, 10, new(-1.5f, 0.36f, 0.32f), new(-1.1f, 0.5f, 0.42f), new(-0.2f, 0.6f, 0.5f), new(0.6f, 0.78f, 0.56f), new(1.1f, 0.45f, 0.4f));
            s.Both(_ =>
            {
                // The horn goes out to x 1.75, down to y -0.45 and back inwards. Its z rises to
                // 0.4 on the way, so the curled end lies in front of the first part instead of
                // running through it.
                s.Horn(pale, 0.4f, 0.05f, new(0.35f, 0.85f, 0.1f), new(1, 1.35f, 0.05f), new(1.65f, 0.9f, 0), new(1.75f, 0.05f, 0.05f), new(1.25f, -0.45f, 0.2f), new(0.88f, -0.1f, 0.35f), new(1.05f, 0.25f, 0.4f));
                s.Ball(ink, new(0.36f, 0.2f, 0.5f), 0.13f, 0.16f, 0.1f, 6);
                s.Ball(ink, new(0.16f, -1.25f, 0.36f), 0.08f, 0.1f, 0.08f, 6);
            });
        },
        ["hound"] = (s, body, pale, dark, ink) =>
        {
            s.Loft(body, 10, new(-0.3f, 0.5f, 0.5f), new(0.2f, 0.82f, 0.6f), new(0.8f, 0.72f, 0.55f), new(1.05f, 0.4f, 0.4f));
            // Dz pushes the muzzle forward, most at the low end, while the skull above stays
            // centred. The nose at z 0.86 is placed to suit, so it must follow any change of Dz.
            s.Loft(body, 10, new(-1.2f, 0.28f, 0.3f, Dz: 0.45f), new(-0.95f, 0.46f, 0.45f, Dz: 0.4f), new(0.1f, 0.5f, 0.4f, Dz: 0.2f));
            s.Ball(ink, new(0, -0.62f, 0.86f), 0.2f, 0.14f, 0.12f, 8);
            s.Both(_ =>
            {
                s.Plate(dark, 0.24f, 0.25f, 0.03f, new(0.25f, 0.8f), new(0.85f, 0.55f), new(0.95f, 1.75f));
                s.Ball(pale, new(0.36f, 0.38f, 0.52f), 0.17f, 0.12f, 0.1f, 6);
                s.Horn(pale, 0.11f, 0.01f, new(0.26f, -0.95f, 0.7f), new(0.27f, -1.45f, 0.72f));
            });
        },
        ["ghost"] = (s, body, pale, dark, ink) =>
        {
            s.Loft(pale, 12, new(-1.5f, 1, 0.6f, Fold: 0.35f), new(-0.9f, 0.85f, 0.58f), new(0.3f, 0.85f, 0.62f), new(1.05f, 0.7f, 0.56f), new(1.5f, 0.3f, 0.28f));
            s.Both(_ => { s.Ball(ink, new(0.3f, 0.62f, 0.56f), 0.17f, 0.27f, 0.14f, 8); s.Horn(pale, 0.26f, 0.06f, new(0.7f, 0.25f, 0), new(1.25f, 0.15f, 0.2f), new(1.55f, 0.5f, 0.25f)); });
            s.Ball(ink, new(0, -0.05f, 0.62f), 0.2f, 0.28f, 0.1f, 8);
        },
        ["worm"] = (s, body, pale, dark, ink) =>
        {
            s.Horn(body, 0.75f, 0.6f, new(0.9f, -1.8f, 0), new(0.75f, -0.9f, 0), new(0.05f, -0.2f, 0), new(-0.05f, 0.6f, 0.1f));
            s.Ball(dark, new(-0.05f, 0.75f, 0.15f), 0.95f, 0.9f, 0.5f, 12);
            // The dark mouth reaches z 0.42 + 0.3 = 0.72, past the front of the head at 0.15 + 0.5
            // = 0.65. With less depth it would vanish inside the head.
            s.Ball(ink, new(-0.05f, 0.75f, 0.42f), 0.66f, 0.62f, 0.3f, 12);
            // Eight teeth at steps of 45 degrees fill the full turn. Each is drawn upright with
            // its point at y 0.22, towards the pivot, which is the centre of the mouth. Each tooth
            // opens its own At scope, so the turns do not add up.
            for (var i = 0; i < 8; i++)
                using (s.At(new(-0.05f, 0.75f, 0.62f), roll: i * 45)) s.Plate(pale, 0.14f, 0.2f, 0, new(-0.17f, 0.72f), new(0, 0.22f), new(0.17f, 0.72f));
        },
        ["lips"] = (s, body, pale, dark, ink) =>
        {
            // The dark opening is the thinnest part, 0.2 against 0.4 and 0.46 for the lips, so it
            // shows just in the gap between them. In the middle that gap runs from y -0.3 to 0.
            s.Plate(ink, 0.2f, 0.1f, 0, new(-1.5f, 0), new(0, -0.3f), new(1.5f, 0), new(0, 0.25f));
            s.Slab(body, dark, 0.4f, 0.12f, new(-1.75f, 0.02f), new(-0.8f, 0.12f), new(0, 0), new(0.8f, 0.12f), new(1.75f, 0.02f), new(0.95f, 0.72f), new(0.42f, 0.95f), new(0, 0.7f), new(-0.42f, 0.95f),
                new(-0.95f, 0.72f));
            s.Slab(body, dark, 0.46f, 0.12f, new(-1.6f, -0.1f), new(-0.85f, -0.85f), new(0, -1.1f), new(0.85f, -0.85f), new(1.6f, -0.1f), new(0.7f, -0.22f), new(0, -0.3f), new(-0.7f, -0.22f));
            s.Ball(pale, new(0.4f, -0.62f, 0.44f), 0.34f, 0.12f, 0.06f, 6);
        },
        ["brain"] = (s, body, pale, dark, ink) =>
        {
            s.Both(_ =>
            {
                // The centre at x 0.55 with a half width of 0.72 takes this half past the middle,
                // to -0.17, so the two halves overlap. The dark line added after them marks the
                // groove where they meet.
                s.Ball(body, new(0.55f, 0.25f, 0), 0.72f, 1.05f, 0.6f, 12);
                s.Horn(pale, 0.13f, 0.13f, new(0.2f, 1.1f, 0.35f), new(0.65f, 0.95f, 0.5f), new(0.95f, 0.62f, 0.42f), new(0.55f, 0.5f, 0.62f), new(0.22f, 0.62f, 0.55f));
                s.Horn(pale, 0.13f, 0.13f, new(0.2f, 0.25f, 0.58f), new(0.6f, 0.15f, 0.64f), new(1.05f, 0.3f, 0.42f), new(1.1f, -0.1f, 0.38f), new(0.65f, -0.25f, 0.6f), new(0.25f, -0.15f, 0.56f));
                s.Horn(pale, 0.12f, 0.1f, new(0.25f, -0.5f, 0.45f), new(0.6f, -0.6f, 0.42f), new(0.85f, -0.45f, 0.36f));
            });
            s.Limb(ink, new(0, -0.6f, 0.36f), new(0, 1.15f, 0.36f), 0.07f, 0.07f, 6);
            s.Horn(dark, 0.3f, 0.14f, new(0, -0.6f, 0), new(0.05f, -1.15f, 0), new(-0.1f, -1.7f, 0));
        },
        ["rage"] = (s, body, pale, dark, ink) =>
        {
            // A face that boils over with rage.
            s.Ball(body, new(0, -0.2f, 0), 1.35f, 1.3f, 0.7f, 14);
            s.Both(_ =>
            {
                s.Plate(ink, 0.24f, 0.1f, 0, new(0.1f, 0.15f), new(0.2f, -0.1f), new(1.1f, 0.5f), new(0.95f, 0.8f));
                s.Ball(pale, new(0.5f, -0.1f, 0.6f), 0.25f, 0.2f, 0.14f, 8);
                s.Ball(ink, new(0.42f, -0.1f, 0.72f), 0.1f, 0.12f, 0.08f, 6);
                using (s.At(new(0, 0, 0.62f))) s.Plate(ink, 0.2f, 0.1f, 0, new(0.1f, 0.1f), new(0.25f, -0.02f), new(1, 0.42f), new(0.9f, 0.68f));
                s.Horn(pale, 0.24f, 0.04f, new(0.85f, 0.85f, 0), new(1.3f, 1.2f, 0), new(1.15f, 1.75f, 0));
            });
            // A Block's position is the middle of its base, so y is its lowest point. The mouth
            // therefore spans -1.1 to -0.62, and the teeth, from -1.02 to -0.7, keep a margin of
            // 0.08 above and below.
            s.Block(ink, new(0, -1.1f, 0.52f), 1.3f, 0.48f, 0.24f, 0.1f);
            // Teeth 0.18 wide at steps of 0.23 leave gaps of 0.05. The row ends at 2 * 0.23 + 0.09
            // = 0.55, inside the mouth's half width of 0.65.
            for (var i = -2; i <= 2; i++) s.Block(pale, new(i * 0.23f, -1.02f, 0.62f), 0.18f, 0.32f, 0.2f, 0.03f);
        },
        ["hand"] = (s, body, pale, dark, ink) =>
        {
            s.Block(body, new(0, -1, 0), 1.4f, 1.35f, 0.5f, 0.16f);
            // The lean is subtracted from x, so a positive value tips a finger to the left: the
            // first goes from -0.52 to -0.74 and the last from 0.52 to 0.74, which fans the hand
            // out. The roots at y 0.2 lie inside the palm, which reaches 0.35.
            foreach (var (x, tall, lean) in new[] { (-0.52f, 1.15f, 0.22f), (-0.18f, 1.45f, 0.06f), (0.18f, 1.4f, -0.06f), (0.52f, 1.05f, -0.22f) }) s.Limb(pale, new(x, 0.2f, 0), new(x - lean, 0.2f + tall, 0), 0.2f,
                0.16f);
            s.Limb(pale, new(0.55f, -0.75f, 0), new(1.25f, 0, 0), 0.24f, 0.18f);
            s.Block(ink, new(0, -1.75f, 0), 1.15f, 0.65f, 0.55f, 0.08f);
        },
        ["devil"] = (s, body, pale, dark, ink) =>
        {
            // A narrow face with horns, and a fire within it.
            s.Loft(body, 10, new(-1.7f, 0.05f, 0.05f), new(-1.2f, 0.4f, 0.36f), new(-0.2f, 0.85f, 0.6f), new(0.5f, 0.9f, 0.6f), new(1, 0.5f, 0.4f));
            s.Both(_ =>
            {
                s.Horn(ink, 0.34f, 0.03f, new(0.55f, 0.75f, 0), new(1.25f, 1, 0), new(1.5f, 1.6f, 0), new(1.15f, 2.3f, 0));
                s.Plate(dark, 0.2f, 0.2f, 0, new(0.85f, -0.1f), new(1.7f, 0.75f), new(0.8f, 0.4f));
                // Outline points have no z, so At carries the eye forward to 0.6, level with the
                // front of the face. At z 0 it would be buried in the head.
                using (s.At(new(0, 0, 0.6f))) s.Plate(pale, 0.16f, 0.2f, 0, new(0.3f, -0.15f), new(0.6f, 0.02f), new(0.7f, 0.42f), new(0.14f, -0.02f));
            });
            using (s.At(new(0, 0, 0.5f))) s.Plate(ink, 0.3f, 0.1f, 0, new(-0.45f, -0.55f), new(0, -1.15f), new(0.45f, -0.55f), new(0, -0.72f));
        },
        ["heart"] = (s, body, pale, dark, ink) =>
        {
            // Both lobes are in one outline, which keeps the heart in one piece. Each point has a
            // twin with the opposite x, so a change on one side needs the same change on the
            // other.
            s.Slab(body, dark, 0.5f, 0.16f, new(0, -1.5f), new(0.85f, -0.65f), new(1.45f, 0.1f), new(1.5f, 0.75f), new(1.05f, 1.25f), new(0.5f, 1.25f), new(0, 0.75f), new(-0.5f, 1.25f), new(-1.05f, 1.25f),
                new(-1.5f, 0.75f), new(-1.45f, 0.1f), new(-0.85f, -0.65f));
            s.Ball(pale, new(-0.75f, 0.7f, 0.48f), 0.28f, 0.2f, 0.1f, 6);
        },
        ["drop"] = (s, body, pale, dark, ink) =>
        {
            s.Loft(body, 12, new(-1.35f, 0.35f, 0.35f), new(-1.1f, 0.8f, 0.75f), new(-0.5f, 1, 0.9f), new(0.1f, 0.78f, 0.72f), new(0.9f, 0.33f, 0.3f), new(1.7f, 0.02f, 0.02f));
            s.Ball(pale, new(-0.4f, -0.5f, 0.78f), 0.18f, 0.36f, 0.12f, 6);
        },
        ["cannon"] = (s, body, pale, dark, ink) =>
        {
            using (s.At(new(-0.25f, -0.25f, 0), roll: -52))
            {
                s.Loft(body, 12, new(-1.1f, 0.3f, 0.3f), new(-0.9f, 0.56f, 0.56f), new(0, 0.5f, 0.5f), new(1.5f, 0.38f, 0.38f), new(1.55f, 0.52f, 0.52f), new(1.85f, 0.52f, 0.52f));
                // The dark disc ends at 1.9, just past the barrel's last ring at 1.85, and so
                // shows as the bore.
                s.Loft(ink, 12, new(1.8f, 0.36f, 0.36f), new(1.9f, 0.36f, 0.36f));
                foreach (var y in new[] { -0.5f, 0.55f }) s.Loft(pale, 12, new(y, 0.57f, 0.57f), new(y + 0.16f, 0.55f, 0.55f));
                s.Ball(dark, new(0, -1.25f, 0), 0.2f, 0.2f, 0.2f, 8);
            }
            // Around takes a fraction of a turn and a radius. Seventeen points at i / 16 run from
            // 0 to 1, so the last falls on the first and closes the wheel's rim. With sixteen
            // points a gap would stay open.
            s.Horn(dark, 0.15f, 0.15f, [.. Enumerable.Range(0, 17).Select(i => new Vector3(Around(i / 16f, 0.78f), 0.55f) + new Vector3(-0.25f, -0.85f, 0))]);
            // Three bars through the hub, 60 degrees apart, make six spokes. The pivot repeats the
            // centre of the rim above, and half the length, 0.75, just reaches the rim's radius of
            // 0.78.
            for (var i = 0; i < 3; i++) using (s.At(new(-0.25f, -0.85f, 0.55f), roll: i * 60)) s.Limb(pale, new(0, -0.75f, 0), new(0, 0.75f, 0), 0.08f, 0.08f, 6);
        },
        ["gun"] = (s, body, pale, dark, ink) =>
        {
            s.Limb(ink, new(0.2f, 0.35f, 0), new(2, 0.35f, 0), 0.16f, 0.16f);
            // A loft is stacked along y, so Dx: 2 is what carries this one to the muzzle. Its
            // rings from 0.2 to 0.5 are centred on the barrel's height, 0.35.
            s.Loft(pale, 8, new(0.2f, 0.22f, 0.2f, Dx: 2), new(0.5f, 0.22f, 0.2f, Dx: 2));
            s.Block(body, new(-0.1f, 0, 0), 1.9f, 0.62f, 0.42f, 0.08f);
            s.Plate(dark, 0.38f, 0.2f, 0, new(-1, 0.5f), new(-2, 0.1f), new(-2.05f, -0.75f), new(-1.6f, -0.7f), new(-0.9f, 0));
            s.Plate(dark, 0.34f, 0.2f, 0, new(-0.6f, 0.1f), new(-0.85f, -0.85f), new(-0.4f, -0.9f), new(-0.15f, 0.1f));
            s.Plate(pale, 0.3f, 0.2f, 0, new(0.25f, 0.05f), new(0.15f, -0.9f), new(0.65f, -0.95f), new(0.7f, 0.05f));
            s.Limb(pale, new(-0.5f, 0.85f, 0), new(0.5f, 0.85f, 0), 0.16f, 0.19f);
        },
        ["rifle"] = (s, body, pale, dark, ink) =>
        {
            // A short, heavy rifle with two rails. It has no dark parts, as it is seen on a small dark plate.
            var light = Tint(0xF0F8FF);
            // Two rails 0.4 high, from y -0.1 to 0.3 and from 0.58 to 0.98, leave a slot of 0.28
            // between them.
            foreach (var y in new[] { -0.1f, 0.58f }) s.Block(light, new(0.95f, y, 0), 2.3f, 0.4f, 0.36f, 0.05f);
            s.Plate(light, 0.38f, 0.2f, 0, new(-0.5f, 0.75f), new(-2.2f, 0.5f), new(-2.2f, -0.85f), new(-1.7f, -0.85f), new(-0.5f, -0.3f));
            s.Plate(light, 0.34f, 0.2f, 0, new(-0.4f, 0.1f), new(-0.85f, -1.25f), new(-0.2f, -1.25f), new(0.25f, 0.1f));
            s.Block(body, new(-0.3f, 0.24f, 0.2f), 1.2f, 1.1f, 0.5f, 0.06f);
            s.Limb(light, new(-0.9f, 1.1f, 0), new(0.4f, 1.1f, 0), 0.22f, 0.26f);
        },
        ["ray"] = (s, body, pale, dark, ink) =>
        {
            // A lamp with its ray.
            s.Loft(ink, 12, new(-1.9f, 0.3f, 0.3f), new(-1.7f, 0.6f, 0.5f), new(-0.9f, 0.6f, 0.5f), new(-0.7f, 0.42f, 0.4f));
            s.Loft(dark, 12, new(-0.75f, 0.72f, 0.6f), new(-0.5f, 0.72f, 0.6f));
            s.Plate(pale, 0.3f, 0.1f, 0, new(-0.3f, -0.5f), new(0.3f, -0.5f), new(0.3f, 2.4f), new(-0.3f, 2.4f));
            // The strip shares the edge at x 0.3 with the pale beam, so a change to the beam's
            // width must be repeated here.
            s.Both(_ => s.Plate(body, 0.2f, 0.1f, 0, new(0.3f, -0.5f), new(0.5f, -0.5f), new(0.62f, 2.2f), new(0.3f, 2.4f)));
            s.Both(_ => s.Limb(pale, new(0.85f, -0.2f, 0), new(1.25f, 0.6f, 0), 0.1f, 0.05f, 6));
        },
        ["horse"] = (s, body, pale, dark, ink) =>
        {
            // A horse's head from the side, like the piece of a game.
            using (s.At(new(0, -0.3f, 0), scale: 0.85f))
            {
                s.Slab(
                    body, dark, 0.5f, 0.12f, new(-0.95f, -1.7f), new(1.05f, -1.7f), new(0.95f, -0.9f), new(0.25f, -0.1f), new(0.2f, 0.25f), new(0.75f, 0.1f), new(1.35f, -0.25f), new(1.7f, 0.1f), new(1.55f, 0.5f),
                    new(0.75f, 1.15f), new(0.4f, 1.4f), new(0.25f, 1.95f),
                    new(-0.05f, 1.5f), new(-0.75f, 1.05f), new(-1.2f, 0.1f), new(-1.25f, -0.9f));
                // Five locks of the mane step down the back of the neck: the roots go from (-0.45,
                // 1.2) to (-1.25, -0.8), close to the outline above. Changing the neck means
                // changing these steps.
                for (var i = 0; i < 5; i++) s.Horn(pale, 0.2f, 0.04f, new(-0.45f - i * 0.2f, 1.2f - i * 0.5f, 0.1f), new(-1 - i * 0.16f, 1.25f - i * 0.5f, 0.1f), new(-1.4f - i * 0.1f, 0.8f - i * 0.5f, 0.1f));
                s.Ball(ink, new(0.55f, 0.75f, 0.5f), 0.16f, 0.16f, 0.1f, 6);
                s.Ball(ink, new(1.45f, 0.18f, 0.5f), 0.09f, 0.09f, 0.08f, 6);
                s.Limb(ink, new(0.2f, 1.25f, 0.5f), new(0.75f, 0.1f, 0.5f), 0.08f, 0.08f, 6);
            }
        },
        ["cycle"] = (s, body, pale, dark, ink) =>
        {
            // Arrows that run in a circle.
            foreach (var turn in new[] { 0f, 1 / 3f, 2 / 3f })
            {
                // Each arc covers 0.2 of a turn in eight points, and the arrowhead goes on from
                // 0.2 to 0.32. The next arc starts at 1/3, so a gap of about 0.013 of a turn keeps
                // the three arrows apart.
                s.Horn(body, 0.3f, 0.3f, [.. Enumerable.Range(0, 8).Select(i => new Vector3(Around(turn + i / 7f * 0.2f, 1.25f), 0))]);
                // The corners at radius 1.95 and 0.55 lie equally far from 1.25, the radius of the
                // arc, so the head sits centred on its shaft.
                s.Plate(pale, 0.34f, 0.2f, 0, Around(turn + 0.2f, 1.95f), Around(turn + 0.32f, 1.25f), Around(turn + 0.2f, 0.55f));
            }
        },
        ["tank"] = (s, body, pale, dark, ink) =>
        {
            s.Block(ink, new(0, -1.3f, 0), 3.3f, 0.85f, 1, 0.3f, 1.05f);
            for (var i = -2; i <= 2; i++) s.Ball(pale, new(i * 0.6f, -0.9f, 0.5f), 0.25f, 0.25f, 0.1f, 8);
            s.Block(body, new(0, -0.5f, 0), 2.9f, 0.6f, 0.9f, 0.12f, 0.85f);
            // The turret's base is at y 0.1, exactly the top of the hull: -0.5 + 0.6. A change to
            // the hull's height must be carried over to it.
            s.Block(body, new(-0.25f, 0.1f, 0), 1.5f, 0.75f, 0.8f, 0.14f, 0.75f);
            s.Limb(dark, new(0.3f, 0.5f, 0), new(2.1f, 0.75f, 0), 0.16f, 0.14f);
            s.Loft(pale, 8, new(0.65f, 0.2f, 0.2f, Dx: 2.1f), new(0.9f, 0.2f, 0.2f, Dx: 2.1f));
        },
        ["net"] = (s, body, pale, dark, ink) =>
        {
            // A thrown net with weights along its edge.
            for (var i = -3; i <= 3; i++)
            {
                // The square of i bends the edge: the middle cord ends at y -1.5 and the outer
                // ones at 9 * 0.07 - 1.5 = -0.87, so the net hangs lowest in the middle.
                var (x, low) = (i * 0.58f, i * i * 0.07f - 1.5f);
                s.Horn(body, 0.07f, 0.09f, new(0, 1.9f, 0), new(x * 0.75f, 0.9f, 0), new(x, low, 0));
                s.Ball(ink, new(x, low - 0.1f, 0), 0.2f, 0.22f, 0.2f, 8);
            }
            // The wide factor narrows each cross cord to suit the spread of the hanging cords at
            // its height. Range(-3, 7) means seven values from -3 to 3, one for each hanging cord.
            foreach (var (y, wide) in new[] { (1.05f, 0.62f), (0.35f, 0.82f), (-0.35f, 0.94f), (-1.15f, 1f) })
                s.Horn(pale, 0.08f, 0.08f, [.. Enumerable.Range(-3, 7).Select(i => new Vector3(i * 0.58f * wide, y + i * i * 0.04f, 0.05f))]);
            s.Ball(dark, new(0, 1.95f, 0), 0.2f, 0.26f, 0.2f, 8);
        },
        ["muscle"] = (s, body, pale, dark, ink) =>
        {
            // A bent arm that shows its muscle. The bulge stands high and the fist higher, or it would look like a boot.
            s.Limb(body, new(-1.6f, -1.35f, 0), new(0.6f, -1.3f, 0), 0.42f, 0.42f);
            s.Ball(pale, new(-0.45f, -0.7f, 0.1f), 0.82f, 0.72f, 0.5f, 12);
            s.Limb(body, new(0.85f, -1.3f, 0), new(0.7f, 0.85f, 0), 0.46f, 0.28f);
            s.Block(ink, new(0.62f, 0.68f, 0), 0.85f, 0.2f, 0.65f, 0.05f);
            s.Block(body, new(0.45f, 0.85f, 0.05f), 1.35f, 1.1f, 0.8f, 0.28f);
            // Lines between the fingers, at z 0.46 to 0.48. The fist's front is at 0.05 + 0.8 / 2
            // = 0.45, so a deeper fist would hide them.
            for (var i = 0; i < 3; i++) s.Limb(ink, new(-0.22f, 1.14f + i * 0.26f, 0.46f), new(0.4f, 1.14f + i * 0.26f, 0.48f), 0.06f, 0.05f, 6);
        },
        ["hat"] = (s, body, pale, dark, ink) =>
        {
            // A witch's hat.
            s.Loft(dark, 14, new(-1.3f, 1.9f, 0.9f), new(-1.02f, 1.85f, 0.85f));
            // The growing Dx bends the upper cone sideways, up to 0.75 at the tip, while the lower
            // rings stay centred on the brim.
            s.Loft(body, 12, new(-1.05f, 1.1f, 0.7f), new(0.3f, 0.72f, 0.5f), new(1.2f, 0.42f, 0.34f, Dx: 0.12f), new(1.75f, 0.2f, 0.18f, Dx: 0.4f), new(1.95f, 0.04f, 0.04f, Dx: 0.75f));
            // The ribbon is a slightly wider shell around the cone: 1.02 at y -0.6, where the cone
            // is about 0.97.
            s.Loft(pale, 12, new(-1.02f, 1.15f, 0.76f), new(-0.6f, 1.02f, 0.68f));
            s.Block(ink, new(0, -1.05f, 0.7f), 0.55f, 0.5f, 0.16f, 0.04f);
        },
        ["parachute"] = (s, body, pale, dark, ink) =>
        {
            for (var i = 0; i < 6; i++)
                s.Sheet(i % 2 == 0 ? body : pale, dark, 1, 5, 0.08f, (u, v) =>
                {
                    // One panel covers a sixth of the turn as u goes from 0 to 1, so its last edge
                    // is the first edge of the next panel. The lambda captures the loop's single
                    // i, so it gives the right panel only if called before i moves on.
                    var (sin, cos) = MathF.SinCos((i + u) * MathF.Tau / 6);
                    // At v = 0 the angle is a quarter turn, which gives up 1 and out_ 0: the crown
                    // at y 1.8. At v = 1 it is zero, which gives the rim, at radius 1.7 and y 0.6.
                    var (up, out_) = MathF.SinCos((1 - v) * MathF.PI / 2);
                    return new(cos * out_ * 1.7f, 0.6f + up * 1.2f, sin * out_ * 1.7f);
                });
            for (var i = 0; i < 6; i++)
            {
                // The same angles as the seams between panels, so each cord hangs from a seam,
                // just inside the rim. All six meet at y -1.3, within the load, which spans -1.8
                // to -1.2.
                var (sin, cos) = MathF.SinCos(i * MathF.Tau / 6);
                s.Limb(ink, new(cos * 1.65f, 0.6f, sin * 1.65f), new(0, -1.3f, 0), 0.04f, 0.04f, 6);
            }
            s.Block(dark, new(0, -1.8f, 0), 0.6f, 0.6f, 0.5f, 0.1f);
        },
        ["mushroom"] = (s, body, pale, dark, ink) =>
        {
            s.Loft(pale, 10, new(-1.6f, 0.5f, 0.5f), new(-1.1f, 0.42f, 0.42f), new(0, 0.34f, 0.34f));
            s.Loft(body, 12, new(-0.15f, 1.35f, 1.2f), new(0.05f, 1.5f, 1.35f), new(0.7f, 1.1f, 1), new(1.25f, 0.4f, 0.35f));
            // The z follows the curve of the cap, falling as a spot lies higher or further out.
            // The spot at (0, 0.65) gets 1.2 - 0.273 = 0.927, and the one at (0.8, 0.35) gets
            // 0.773.
            foreach (var (x, y, r) in new[] { (0, 0.65f, 0.3f), (-0.75f, 0.3f, 0.24f), (0.8f, 0.35f, 0.22f), (0.3f, 1.1f, 0.16f) }) s.Ball(pale, new(x, y, 1.2f - y * 0.42f - MathF.Abs(x) * 0.35f), r, r, 0.16f, 8);
        },
        ["tree"] = (s, body, pale, dark, ink) =>
        {
            s.Horn(ink, 0.4f, 0.2f, new(0.05f, -1.9f, 0), new(-0.05f, -0.9f, 0), new(0.05f, 0.2f, 0));
            // The side value shifts the tip of the root, so the two roots end at different heights
            // and the tree is not a perfect mirror image. A side of 1 gives y -2, and -1 gives
            // -1.9.
            s.Both(side => { s.Horn(ink, 0.2f, 0.08f, new(0, -0.7f, 0), new(0.6f, -0.1f, 0), new(0.9f, 0.4f, 0)); s.Horn(ink, 0.24f, 0.04f, new(0.1f, -1.7f, 0), new(0.55f, -1.9f, 0.1f),
                new(0.95f, -1.95f - side * 0.05f, 0)); });
            foreach (var (x, y, r) in new[] { (-0.95f, 0.45f, 0.75f), (0.95f, 0.4f, 0.72f), (0, 1.05f, 0.95f) }) s.Ball(body, new(x, y, 0.05f), r, r * 0.85f, 0.6f);
            foreach (var (x, y) in new[] { (-0.3f, 1.3f), (-1.1f, 0.65f), (0.75f, 0.65f) }) s.Ball(pale, new(x, y, 0.5f), 0.3f, 0.2f, 0.16f, 6);
        },
        ["bell"] = (s, body, pale, dark, ink) =>
        {
            s.Loft(body, 12, new(-1.15f, 1.25f, 1.1f), new(-0.95f, 1.2f, 1.05f), new(-0.5f, 0.85f, 0.75f), new(0.5f, 0.68f, 0.6f), new(1, 0.4f, 0.36f));
            s.Loft(pale, 12, new(-0.75f, 1.08f, 0.98f), new(-0.58f, 0.96f, 0.86f));
            s.Ball(ink, new(0, -1.3f, 0.1f), 0.3f, 0.32f, 0.3f, 8);
            // Ten points at i / 9 close the loop. Its lowest point, 1.3 - 0.32 = 0.98, dips just
            // below the bell's top at 1, which joins the two.
            s.Horn(dark, 0.12f, 0.12f, [.. Enumerable.Range(0, 10).Select(i => new Vector3(Around(i / 9f, 0.32f), 0) + new Vector3(0, 1.3f, 0))]);
        },
        ["cross"] = (s, body, pale, dark, ink) =>
        {
            // The healers' cross.
            s.Slab(body, dark, 0.44f, 0.12f, new(-0.52f, -1.5f), new(0.52f, -1.5f), new(0.52f, -0.52f), new(1.5f, -0.52f), new(1.5f, 0.52f), new(0.52f, 0.52f), new(0.52f, 1.5f), new(-0.52f, 1.5f), new(-0.52f, 0.52f),
                new(-1.5f, 0.52f), new(-1.5f, -0.52f), new(-0.52f, -0.52f));
            // The bar starts at y -1.1 and is 2.2 high, so it is centred on the cross. The other
            // bar gets -0.15 for the same reason: half its height of 0.3.
            s.Block(pale, new(0, -1.1f, 0.42f), 0.3f, 2.2f, 0.12f, 0.03f);
            s.Block(pale, new(0, -0.15f, 0.42f), 2.2f, 0.3f, 0.12f, 0.03f);
        },
        ["boot"] = (s, body, pale, dark, ink) =>
        {
            // BuildBoot works in its own coordinates, so it has to be called inside this scope for
            // the shift and the scale to reach the whole boot.
            using (s.At(new(0.35f, 0.1f, 0), scale: 0.85f)) BuildBoot(s, body, pale, ink);
        },
        ["hourglass"] = (s, body, pale, dark, ink) =>
        {
            s.Both(_ => s.Limb(ink, new(0.95f, -1.4f, 0), new(0.95f, 1.4f, 0), 0.09f, 0.09f, 6));
            foreach (var y in new[] { -1.7f, 1.4f }) s.Block(dark, new(0, y, 0), 2.3f, 0.3f, 1.2f, 0.08f);
            s.Loft(body, 12, new(-1.4f, 0.8f, 0.6f), new(-0.9f, 0.72f, 0.55f), new(0, 0.12f, 0.12f), new(0.9f, 0.72f, 0.55f), new(1.4f, 0.8f, 0.6f));
            // The sand is a shell slightly larger than the glass, 0.84 against 0.8 near the base,
            // because sand inside the glass body would be covered by it.
            s.Loft(pale, 12, new(-1.38f, 0.84f, 0.64f), new(-1.1f, 0.8f, 0.62f), new(-0.75f, 0.2f, 0.5f));
        },
        ["wind"] = (s, body, pale, dark, ink) =>
        {
            // A positive curl turns a streak's end upward and a negative one downward. MathF.Abs
            // below keeps the bulge to the right in both cases.
            foreach (var (y, reach, curl, paint) in new[] { (0.75f, 0.9f, 0.55f, pale), (0f, 1.35f, 0.5f, body), (-0.8f, 0.6f, -0.5f, pale) })
                s.Horn(paint, 0.12f, 0.2f,
                    [new(-1.9f, y, 0), new(-0.6f, y + 0.1f, 0),
                        .. Enumerable.Range(0, 9).Select(i => MathF.SinCos((i / 8f * 1.45f - 0.5f) * MathF.PI)).Select(at => new Vector3(reach + at.Cos * MathF.Abs(curl), y + curl + at.Sin * curl, 0))]);
        },
        ["coin"] = (s, body, pale, dark, ink) =>
        {
            // Sixteen points stop at 15/16 of a turn. A plate's outline needs no repeated first
            // point, unlike the rings made with Horn.
            s.Plate(dark, 0.4f, 0.1f, 0, [.. Enumerable.Range(0, 16).Select(i => Around(i / 16f, 1.45f))]);
            // Each layer of the coin is smaller than the one below and further forward, at z 0.16
            // and then 0.3, so a rim of each stays visible.
            using (s.At(new(0, 0, 0.16f))) s.Plate(body, 0.2f, 0.1f, 0, [.. Enumerable.Range(0, 16).Select(i => Around(i / 16f, 1.2f))]);
            using (s.At(new(0, 0, 0.3f))) s.Plate(pale, 0.16f, 0.3f, 0.03f, Star(0.75f));
        },
        ["helmet"] = (s, body, pale, dark, ink) =>
        {
            s.Loft(body, 12, new(-1.2f, 0.8f, 0.75f), new(-0.6f, 0.95f, 0.85f), new(0.4f, 0.98f, 0.88f), new(1, 0.6f, 0.55f), new(1.2f, 0.2f, 0.2f));
            s.Block(ink, new(0, 0, 0.72f), 1.35f, 0.24f, 0.24f, 0.04f);
            s.Block(ink, new(0, -0.95f, 0.72f), 0.22f, 1, 0.24f, 0.04f);
            s.Horn(pale, 0.24f, 0.14f, new(0, 0.9f, 0.65f), new(0, 1.55f, 0.25f), new(0, 1.6f, -0.4f), new(0, 0.9f, -1.1f));
        },
        ["wrench"] = (s, body, pale, dark, ink) =>
        {
            using (s.At(default, roll: -35))
            {
                s.Limb(body, new(0, -1.3f, 0), new(0, 0.7f, 0), 0.27f, 0.25f);
                s.Both(_ => s.Horn(body, 0.36f, 0.2f, new(0.1f, 0.75f, 0), new(0.62f, 1.05f, 0), new(0.62f, 1.75f, 0)));
                // Thirteen points at i / 12 close the ring. Its top, -1.55 + 0.42 = -1.13,
                // overlaps the end of the handle at -1.3.
                s.Horn(dark, 0.2f, 0.2f, [.. Enumerable.Range(0, 13).Select(i => new Vector3(Around(i / 12f, 0.42f), 0) + new Vector3(0, -1.55f, 0))]);
                s.Limb(pale, new(0, -0.95f, 0.2f), new(0, 0.4f, 0.2f), 0.1f, 0.1f, 6);
            }
        },
        ["crate"] = (s, body, pale, dark, ink) =>
        {
            s.Block(body, new(0, -1.2f, 0), 2.3f, 2.3f, 1.6f, 0.08f);
            // The pivot is the middle of the crate, whose y runs from -1.2 to 1.1. Each board
            // reaches from -1.35 to 1.35 around that pivot, so the two cross at their centres.
            foreach (var roll in new[] { 45, -45 }) using (s.At(new(0, -0.05f, 0.82f), roll: roll)) s.Block(dark, new(0, -1.35f, 0), 0.3f, 2.7f, 0.14f, 0.03f);
            foreach (var y in new[] { -1.25f, 0.95f }) s.Block(pale, new(0, y, 0.1f), 2.45f, 0.3f, 1.75f, 0.05f);
            s.Both(_ => s.Block(pale, new(1.08f, -1.2f, 0.1f), 0.3f, 2.3f, 1.75f, 0.05f));
        },
        ["target"] = (s, body, pale, dark, ink) =>
        {
            s.Horn(body, 0.15f, 0.15f, [.. Enumerable.Range(0, 25).Select(i => new Vector3(Around(i / 24f, 1.25f), 0))]);
            // The four hairs run from 0.6 to 1.9 and so cross the ring, of radius 1.25, at their
            // midpoints.
            for (var i = 0; i < 4; i++) using (s.At(default, roll: i * 90)) s.Limb(pale, new(0, 0.6f, 0.05f), new(0, 1.9f, 0.05f), 0.11f, 0.11f, 6);
            s.Ball(pale, new(0, 0, 0.05f), 0.24f, 0.24f, 0.2f, 8);
        },
        ["castle"] = (s, body, pale, dark, ink) =>
        {
            s.Block(body, new(0, -1.6f, 0), 2, 2.3f, 1.2f, 0.06f, 0.9f);
            s.Block(dark, new(0, 0.6f, 0), 2.3f, 0.35f, 1.4f, 0.05f);
            // Three merlons 0.55 wide at steps of 0.85 leave gaps of 0.3. The outer edges, at
            // 1.125, stay within the ledge's half width of 1.15.
            for (var i = -1; i <= 1; i++) s.Block(body, new(i * 0.85f, 0.9f, 0), 0.55f, 0.65f, 1.3f, 0.05f);
            s.Block(ink, new(0, -1.6f, 0.6f), 0.7f, 1.2f, 0.2f, 0.05f, 0.7f);
            s.Both(_ => s.Block(pale, new(0.55f, -0.2f, 0.56f), 0.24f, 0.5f, 0.12f, 0.03f));
        },
        ["trefoil"] = (s, body, pale, dark, ink) =>
        {
            s.Plate(body, 0.24f, 0.08f, 0, [.. Enumerable.Range(0, 18).Select(i => Around(i / 18f, 1.75f))]);
            foreach (var turn in new[] { 0f, 1 / 3f, 2 / 3f })
                using (s.At(new(0, 0, 0.16f))) s.Plate(ink, 0.16f, 0.05f, 0, [Around(turn - 0.08f, 0.5f), .. Enumerable.Range(0, 5).Select(i => Around(turn - 0.08f + i * 0.04f, 1.5f)), Around(turn + 0.08f, 0.5f)]);
            s.Ball(ink, new(0, 0, 0.16f), 0.3f, 0.3f, 0.14f);
        },
        ["drill"] = (s, body, pale, dark, ink) =>
        {
            // A drill of bare metal with dark grooves, or it would look like a fir.
            s.Loft(Tint(0xC6CEDA, 0.3f), 12, new(-0.7f, 0.95f, 0.95f), new(0.6f, 0.5f, 0.5f), new(1.9f, 0.02f, 0.02f));
            // The groove winds around the narrowing cone: t * 20 radians make a little over three
            // turns, while the radius falls from 0.98 to 0 and y climbs from -0.65 to 1.8. Changes
            // to the cone's size must be matched here.
            s.Horn(ink, 0.15f, 0.05f, [.. Enumerable.Range(0, 30).Select(i => i / 29f).Select(t => new Vector3(MathF.Cos(t * 20) * 0.98f * (1 - t), -0.65f + 2.45f * t, MathF.Sin(t * 20) * 0.98f * (1 - t)))]);
            s.Loft(body, 12, new(-1.15f, 1.15f, 1.15f), new(-0.65f, 1.15f, 1.15f));
            s.Loft(ink, 10, new(-1.9f, 0.5f, 0.5f), new(-1.05f, 0.6f, 0.6f));
        },
        ["eclipse"] = (s, body, pale, dark, ink) =>
        {
            // Odd points form the notches at 1.25. The even ones alternate between 1.95, where i
            // divides by 4, and 1.6, which makes six long and six short rays.
            s.Plate(body, 0.2f, 0.2f, 0.03f, [.. Enumerable.Range(0, 24).Select(i => Around(i / 24f, i % 2 == 1 ? 1.25f : i % 4 == 0 ? 1.95f : 1.6f))]);
            using (s.At(new(0, 0, 0.14f))) s.Plate(pale, 0.16f, 0.1f, 0, [.. Enumerable.Range(0, 20).Select(i => Around(i / 20f, 1.2f))]);
            // The dark disc is moved about 0.09 off centre, and 1.08 + 0.09 is still below the
            // pale disc's 1.2. A thin light edge therefore remains all round, widest opposite the
            // shift.
            using (s.At(new(0.08f, 0.05f, 0.24f))) s.Plate(ink, 0.2f, 0.1f, 0, [.. Enumerable.Range(0, 20).Select(i => Around(i / 20f, 1.08f))]);
        },
    };

    /// <summary>Builds a boot with a wing, in the middle of a step.</summary>
    private static void BuildBoot(Solid s, Paint body, Paint pale, Paint ink)
    {
        // Dx grows from -0.4 to -0.5 towards the top, so the leg leans back over the heel. The
        // cuff below uses the same -0.5 and must follow if the lean changes.
        s.Loft(body, 10, new(-0.9f, 0.5f, 0.48f, Dx: -0.4f), new(0.2f, 0.46f, 0.44f, Dx: -0.45f), new(0.9f, 0.56f, 0.52f, Dx: -0.5f));
        s.Loft(pale, 10, new(0.75f, 0.66f, 0.6f, Dx: -0.5f), new(1.05f, 0.66f, 0.6f, Dx: -0.5f));
        s.Ball(body, new(0.35f, -0.95f, 0), 1.05f, 0.5f, 0.5f);
        // The sole's top is at -1.6 + 0.3 = -1.3, above the foot's lowest point at -1.45, so the
        // foot sinks into it without a gap.
        s.Block(ink, new(0.15f, -1.6f, 0), 2.5f, 0.3f, 1, 0.08f);
        for (var i = 0; i < 3; i++)
            using (s.At(new(-0.8f, -0.5f + i * 0.3f, 0.45f), roll: 150 - i * 14)) s.Plate(pale, 0.12f, 0.24f, 0.03f, new(0, -0.16f), new(1, -0.2f), new(1.75f - i * 0.3f, 0.1f), new(1, 0.24f), new(0, 0.16f));
    }
}
