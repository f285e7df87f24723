/*
 * Builds small solid pictures by name from simple shapes, for names that tell a person or a way of
 * fighting. A picture is a delegate in a table that gets the solid to draw on and four paints, and
 * does its work only when called. Several of these pictures keep to fixed paints, while germs and
 * exemplar also use the paints passed in. Larger figures borrow finished pictures through Build,
 * by name, so a change to the sword, crown, wings or spear shows here too. Placement is scoped: At
 * moves, turns or scales what is drawn until its using ends, and Both repeats parts for the two
 * sides.
 */
using Engine;

namespace Art;

// Pictures of names that tell a person or a way of fighting: a whole figure, or two things at work.
public static partial class PropArt
{
    /// <summary>
    /// Each read makes a new dictionary, so keep the result if you need many lookups. The entries
    /// are set by index, so a key written twice does not throw: the later picture silently replaces
    /// the earlier one.
    /// </summary>
    private static Dictionary<string, Maker> Tokens => new()
    {
        ["sentry"] = (s, body, pale, dark, ink) =>
        {
            // A guard: a helmet, a shield as large as a man, and a halberd on the ground.
            s.Limb(_soil, new(1.45f, -2.1f, -0.1f), new(1.45f, 1.7f, -0.1f), 0.13f, 0.12f, 6);
            s.Plate(_ivory, 0.2f, 0.1f, 0, new(1.32f, 1.4f), new(1.58f, 1.4f), new(1.45f, 2.4f));
            // The blade starts at x 1.5, inside the shaft, which reaches to about 1.57 (1.45 plus
            // its radius 0.12), so no gap shows between them.
            s.Plate(_ivory, 0.2f, 0.1f, 0, new(1.5f, 0.55f), new(2.2f, 0.35f), new(2.3f, 1.55f), new(1.5f, 1.3f));
            s.Loft(_metal, 12, new(0.35f, 0.72f, 0.6f), new(1.1f, 0.78f, 0.62f), new(1.6f, 0.5f, 0.42f), new(1.85f, 0.08f, 0.08f));
            s.Block(_coal, new(-0.2f, 0.78f, 0.55f), 1, 0.2f, 0.2f, 0.02f);
            // The shield's top lands at 1.2 - 0.75 = 0.45, just over the helmet's lower edge at
            // 0.35, and its depth of 0.6 keeps it in front.
            using (s.At(new(-0.25f, -0.75f, 0.6f)))
            {
                s.Plate(_coal, 0.3f, 0.08f, 0, new(0, -1.5f), new(1.1f, -0.6f), new(1.32f, 1.2f), new(-1.32f, 1.2f), new(-1.1f, -0.6f));
                // This scope adds to the shield's own. The blue field is 0.24 narrower at each top
                // corner (1.08 against 1.32), which leaves the coal plate showing as a rim.
                using (s.At(new(0, 0, 0.16f))) s.Plate(new(Color.Rgb(0x3E7CF0), 0.4f, 0.5f), 0.26f, 0.08f, 0.04f, new(0, -1.22f), new(0.88f, -0.48f), new(1.08f, 0.98f), new(-1.08f, 0.98f), new(-0.88f, -0.48f));
                s.Block(_ivory, new(0, -1, 0.36f), 0.3f, 1.9f, 0.2f, 0.03f);
                s.Block(_ivory, new(0, 0.15f, 0.36f), 1.85f, 0.3f, 0.2f, 0.03f);
            }
        },
        ["germs"] = (s, body, pale, dark, ink) =>
        {
            // Germs side by side, which all move the same way.
            foreach (var (x, y, size) in new[] { (-1.05f, -0.25f, 0.62f), (0.25f, -1.2f, 0.62f), (1.05f, 0.35f, 0.62f) })
            {
                // The streaks are drawn before the scaled scope, so their thickness does not
                // shrink with size. They lie behind the germ at depth -0.2 and thin out to the
                // upper right, which makes it seem to rush to the lower left.
                for (var i = -1; i <= 1; i++) s.Limb(pale, new(x + 0.35f + i * 0.22f, y + 0.55f - i * 0.22f, -0.2f), new(x + 1.1f + i * 0.22f, y + 1.5f - i * 0.22f, -0.2f), 0.13f, 0.02f, 6);
                using (s.At(new(x, y, 0), scale: size))
                {
                    for (var i = 0; i < 9; i++)
                    {
                        // Dividing by 9, the number of knobs, sets them 40 degrees apart; dividing
                        // by 8 would put the last on top of the first.
                        var at = Around(i / 9f, 1);
                        // The stalk starts at 0.8, inside the body's radius of 0.98, so it looks
                        // grown from it.
                        s.Limb(dark, new(at.X * 0.8f, at.Y * 0.8f, 0), new(at.X * 1.25f, at.Y * 1.25f, 0), 0.13f, 0.13f, 6);
                        s.Ball(dark, new(at.X * 1.3f, at.Y * 1.3f, 0), 0.24f, 0.24f, 0.2f, 8);
                    }
                    s.Ball(body, new(0, 0, 0.1f), 0.98f, 0.98f, 0.6f, 12);
                    s.Both(_ => s.Ball(_coal, new(0.35f, 0.12f, 0.62f), 0.2f, 0.24f, 0.12f, 8));
                    s.Block(_coal, new(0, -0.5f, 0.6f), 0.7f, 0.16f, 0.16f, 0.02f);
                }
            }
        },
        ["stake"] = (s, body, pale, dark, ink) =>
        {
            // A stake, with a hammer to show that it is driven in.
            s.Loft(_paleWood, 8, new(-2.2f, 0.03f, 0.03f), new(-1.1f, 0.42f, 0.36f), new(0.4f, 0.46f, 0.4f));
            s.Limb(_soil, new(-0.12f, -0.9f, 0.4f), new(-0.16f, 0.1f, 0.42f), 0.05f, 0.05f, 6);
            s.Limb(_soil, new(0.16f, -0.6f, 0.4f), new(0.14f, 0.25f, 0.42f), 0.05f, 0.05f, 6);
            // Head, bands and handle share this tilt. The head's underside comes to about 0.6, a
            // little above the stake's top at 0.4.
            using (s.At(new(0, 1.15f, 0.1f), roll: -10))
            {
                s.Limb(_wood, new(0.6f, 0, -0.1f), new(2.25f, -1.6f, -0.1f), 0.2f, 0.2f, 8);
                s.Block(_metal, new(0, -0.55f, 0), 2.1f, 1.15f, 1, 0.12f);
                // The bands run from -0.58 to 0.64, past the head's -0.55 to 0.6, so their faces
                // never coincide with the head's and flicker.
                s.Both(_ => s.Block(_coal, new(0.72f, -0.58f, 0), 0.2f, 1.22f, 1.08f, 0.03f));
            }
            s.Both(_ => { foreach (var (x, y) in new[] { (1.05f, 0.25f), (0.95f, -0.25f) }) s.Limb(_golden, new(x - 0.35f, y * 0.7f, 0.2f), new(x, y, 0.2f), 0.07f, 0.05f, 6); });
        },
        ["skyblade"] = (s, body, pale, dark, ink) =>
        {
            // A sword that comes out of the clouds.
            using (s.At(new(0, -0.55f, 0.2f), roll: 180, scale: 0.98f)) Build(s, "sword", _ivory, _golden, _golden, _coal);
            // The puffs must cover the hilt: the turned sword has its pommel at about 1.08, and
            // the lowest puff spans roughly 0.58 to 1.63 in front of it.
            foreach (var (x, y, r) in new[] { (-1.35f, 1.2f, 0.62f), (-0.6f, 1.6f, 0.78f), (0.35f, 1.7f, 0.85f), (1.25f, 1.3f, 0.68f), (0, 1.1f, 0.7f) }) s.Ball(new(Color.Rgb(0x7FC4FF), 0.2f, 0.7f), new(x, y, 0.5f), r, r * 0.75f, 0.5f, 12);
            s.Both(_ => { s.Limb(_tear, new(0.85f, 0.4f, 0), new(0.85f, -0.9f, 0), 0.1f, 0.03f, 6); s.Limb(_tear, new(1.45f, 0.4f, 0), new(1.45f, -0.3f, 0), 0.1f, 0.03f, 6); });
        },
        ["chainsaw"] = (s, body, pale, dark, ink) =>
        {
            using (s.At(new(0, 0, 0), roll: 28))
            {
                // Teeth stand 0.36 apart along both edges. Their feet at 0.4 lie inside the bar,
                // whose edge is at 0.46.
                for (var i = 0; i < 7; i++)
                    foreach (var side in new[] { 1f, -1f }) s.Plate(_coal, 0.2f, 0.04f, 0, new(-0.1f + i * 0.36f, side * 0.4f), new(0.2f + i * 0.36f, side * 0.4f), new(0.16f + i * 0.36f, side * 0.72f));
                s.Slab(_ivory, _coal, 0.24f, 0.08f, new(-0.5f, -0.46f), new(2.2f, -0.46f), new(2.55f, 0), new(2.2f, 0.46f), new(-0.5f, 0.46f));
                s.Block(_scarlet, new(-1.15f, -0.85f, 0.1f), 1.6f, 1.55f, 0.9f, 0.16f);
                s.Block(_coal, new(-1.1f, -0.4f, 0.55f), 0.9f, 0.3f, 0.2f, 0.03f);
                s.Horn(_coal, 0.17f, 0.17f, new(-0.7f, 0.6f, 0.1f), new(-0.7f, 1.3f, 0.1f), new(-1.6f, 1.3f, 0.1f), new(-1.75f, 0.5f, 0.1f));
                s.Horn(_coal, 0.18f, 0.18f, new(-1.8f, 0.45f, 0.1f), new(-2.6f, 0.35f, 0.1f), new(-2.6f, -0.65f, 0.1f), new(-1.8f, -0.7f, 0.1f));
            }
        },
        ["butterfly"] = (s, body, pale, dark, ink) =>
        {
            // A butterfly.
            s.Both(_ =>
            {
                s.Slab(_smoke, _coal, 0.2f, 0.1f, new(1, -0.1f), new(1.95f, 0.35f), new(2.25f, 1.35f), new(1.85f, 2), new(0.95f, 1.75f), new(0.1f, 0.2f));
                s.Slab(_scarlet, _coal, 0.2f, 0.1f, new(0.3f, -0.95f), new(0.85f, -1.75f), new(1.5f, -1.65f), new(1.75f, -0.75f), new(1.05f, -0.15f), new(0.1f, 0));
                // Coin draws through the same solid, so inside Both its spots appear on both
                // wings.
                Coin(s, _ivory, 1.5f, 1.25f, 0.42f, 0.2f);
                Coin(s, _ivory, 1.1f, -0.95f, 0.3f, 0.2f);
                s.Horn(_coal, 0.08f, 0.06f, new(0.08f, 1, 0.1f), new(0.3f, 1.7f, 0.1f), new(0.65f, 2.15f, 0.1f));
            });
            s.Loft(_coal, 10, new(-1.6f, 0.1f, 0.1f), new(-0.6f, 0.28f, 0.25f), new(0.5f, 0.3f, 0.28f), new(0.9f, 0.18f, 0.18f));
            s.Ball(_coal, new(0, 1, 0.1f), 0.32f, 0.32f, 0.25f, 8);
        },
        ["watcher"] = (s, body, pale, dark, ink) =>
        {
            // A watcher: his crown and his tusks show his people, and his glasses his task.
            s.Ball(_moss, new(0, -0.45f, 0), 1.55f, 1.45f, 0.6f, 14);
            s.Both(_ => s.Plate(_moss, 0.2f, 0.08f, 0, new(1.35f, -0.2f), new(2.25f, 0.35f), new(1.4f, 0.45f)));
            using (s.At(new(0, 1.4f, 0.3f), scale: 0.8f)) Build(s, "crown", _golden, _ivory, _golden, _coal);
            s.Block(_coal, new(0, -0.15f, 0.7f), 0.8f, 0.4f, 0.4f, 0.05f);
            s.Both(_ =>
            {
                // Rim, lens and pupil are stacked by depth: 0.8, 0.95, 1.08. The rim's radius 0.82
                // exceeds its offset 0.78, so the two rims meet in the middle.
                Coin(s, _coal, 0.78f, 0.05f, 0.82f, 0.8f);
                Coin(s, _tear, 0.78f, 0.05f, 0.56f, 0.95f);
                Coin(s, _coal, 0.72f, 0.02f, 0.22f, 1.08f);
                s.Horn(_ivory, 0.22f, 0.02f, new(0.65f, -1.4f, 0.8f), new(0.75f, -0.95f, 0.9f), new(0.68f, -0.62f, 0.9f));
            });
            // The mouth covers -1.5 to -1.26 and thus the roots of the tusks at -1.4.
            s.Block(_coal, new(0, -1.5f, 0.55f), 1.7f, 0.24f, 0.2f, 0.04f);
        },
        ["exemplar"] = (s, body, pale, dark, ink) =>
        {
            // A golden spear in front of wings.
            using (s.At(new(0, 0, -0.1f), scale: 1.15f)) Build(s, "wings", pale, _ivory, body, _coal);
            // The spear paints its shaft with ink, so the shaft is coal while head and barbs are
            // golden.
            using (s.At(new(0, 0, 0.5f), scale: 1.05f)) Build(s, "spear", _golden, _golden, _golden, _coal);
        },
    };

    /// <summary>
    /// Draws a flat disc as a polygon with 22 corners, about 16 degrees apart. Position and radius
    /// are measured in the scope that is open at the call, so an outer scale shrinks the disc too.
    /// </summary>
    private static void Coin(Solid s, Paint paint, float x, float y, float radius, float z = 0)
    {
        using (s.At(new(x, y, z))) s.Plate(paint, 0.2f, 0.06f, 0, [.. Enumerable.Range(0, 22).Select(i => Around(i / 22f, radius))]);
    }
}
