/*
 * Makes paints from plain colour numbers and keeps a second table of pictures by name. A Maker
 * here works as in Omens: it adds shapes to the Solid it gets, inside frames that At opens and
 * using closes. Ready pictures such as wings, heart or sword come in through Build with paints in
 * the order body, pale, dark, ink, so a Maker recolours them by what it passes. Depth along z
 * decides what shows in front, which is why layers are lifted in small steps, often a bright shape
 * over a larger dark one. Tint holds no state and serves Omens as well.
 */
using Engine;

namespace Art;

// Pictures of single abilities whose name no plain object tells: mostly two things in one.
public static partial class PropArt
{
    /// <summary>
    /// A paint made here is fixed: it does not follow the four paints that a Maker is given. The
    /// calls pass a glow between 0 and 1, with 1 for things that shine, such as the prophet's
    /// staff, and 0 for the skull's ink in doombell. The 0.4 is shared, so changing it alters
    /// pictures in both tables.
    /// </summary>
    private static Paint Tint(int color, float glow = 0.45f) => new(Color.Rgb(color), 0.4f, glow);

    /// <summary>
    /// As with Omens, each read makes a new table. new() passes no comparer, so names must match
    /// exactly, upper and lower case included.
    /// </summary>
    private static Dictionary<string, Maker> Signs => new()
    {
        ["splinters"] = (s, body, pale, dark, ink) =>
        {
            // The splinters of a shell, flying in all directions.
            s.Plate(Tint(0xFF7A2B, 0.8f), 0.3f, 0.1f, 0.05f, [.. Enumerable.Range(0, 16).Select(i => Around(i / 16f, i % 2 == 0 ? 0.95f : 0.5f))]);
            s.Ball(Tint(0xFFF0B0, 1), new(0, 0, 0.2f), 0.34f, 0.34f, 0.2f, 8);
            // Seven shards at 51.4 degrees fill the turn, as 360 / 7 is about 51.43: the first is
            // rolled by 20 degrees and the last by 328.4.
            for (var i = 0; i < 7; i++)
            {
                // The three outlines take turns, so shards 0, 3 and 6 look alike. Their points lie
                // at y 0.95 or higher, away from the origin, so the roll below throws them
                // outwards instead of spinning them in place. The type must be written out,
                // because a collection expression has none of its own.
                Vector2[] shard = (i % 3) switch
                {
                    0 => [new(-0.34f, 1.05f), new(0.1f, 0.95f), new(0.36f, 1.4f), new(0.05f, 2)],
                    1 => [new(-0.2f, 1.1f), new(0.34f, 1.2f), new(0.12f, 1.95f), new(-0.3f, 1.6f)],
                    _ => [new(-0.36f, 1.25f), new(0.3f, 1), new(0.22f, 1.7f)],
                };
                using (s.At(default, roll: i * 51.4f + 20)) s.Slab(i % 2 == 0 ? dark : pale, ink, 0.3f, 0.06f, shard);
            }
        },
        ["shard"] = (s, body, pale, dark, ink) =>
        {
            s.Slab(pale, ink, 0.4f, 0.1f, new(-0.6f, -1.3f), new(0.35f, -0.9f), new(0.7f, 0.2f), new(0.1f, 1.7f), new(-0.35f, 0.3f));
        },
        ["blazon"] = (s, body, pale, dark, ink) =>
        {
            // A bird of prey whose body is a shield.
            using (s.At(new(0, 0.15f, -0.2f), scale: 1.12f)) Build(s, "wings", body, pale, dark, ink);
            // The dark shield is the rim of the blue one. It is 0.88 wide on each side against
            // 0.66, which leaves 0.22 showing, and the blue one is lifted to z 0.2 to lie on top.
            s.Plate(ink, 0.5f, 0.1f, 0, new(0, -1.75f), new(0.8f, -0.8f), new(0.88f, 0.62f), new(0, 0.9f), new(-0.88f, 0.62f), new(-0.8f, -0.8f));
            using (s.At(new(0, 0, 0.2f))) s.Plate(Tint(0x3E8CF0), 0.3f, 0.1f, 0.08f, new(0, -1.45f), new(0.6f, -0.68f), new(0.66f, 0.46f), new(0, 0.68f), new(-0.66f, 0.46f), new(-0.6f, -0.68f));
            s.Ball(pale, new(0, 1.25f, 0.25f), 0.5f, 0.5f, 0.4f, 12);
            // Beak and eye stand outside any Both, so the bird looks to one side.
            s.Horn(Tint(0xFFC23A), 0.26f, 0.04f, new(0.3f, 1.35f, 0.35f), new(0.75f, 1.35f, 0.35f), new(0.9f, 0.95f, 0.35f));
            s.Ball(ink, new(0.18f, 1.42f, 0.6f), 0.12f, 0.12f, 0.08f, 6);
        },
        ["helix"] = (s, body, pale, dark, ink) =>
        {
            // A double helix.
            foreach (var side in new[] { 1f, -1f })
                s.Horn(side > 0 ? body : Tint(0x8CF04A, 0.7f), 0.24f, 0.24f, [.. Enumerable.Range(0, 31).Select(i => i / 30f).Select(t => MathF.SinCos(t * MathF.Tau * 1.25f) is var at
                    ? new Vector3(at.Cos * 0.85f * side, t * 4 - 2, at.Sin * 0.4f * side) : default)]);
            // The rungs join the two strands, which climb from y -2 to 2 in 1.25 turns. The
            // strands multiply x and z by side, so they stay half a turn apart. Height and angle
            // here use the same formulas; change one and the rungs come loose.
            for (var i = 0; i < 10; i++)
            {
                // The added half puts each rung in the middle of its tenth of the height: t runs
                // from 0.05 to 0.95 and no rung sits on an end.
                var t = (i + 0.5f) / 10;
                var (sin, cos) = MathF.SinCos(t * MathF.Tau * 1.25f);
                // Where the strands cross, cos nears 0 and a rung would shrink to a dot, hence the
                // limit. At t 0.15 the angle is 67.5 degrees and cos is 0.38, so that rung is
                // drawn, reaching about 0.31 to either side.
                if (MathF.Abs(cos) > 0.35f) s.Limb(pale, new(cos * 0.8f, t * 4 - 2, 0), new(-cos * 0.8f, t * 4 - 2, 0), 0.09f, 0.09f, 6);
            }
        },
        ["starfist"] = (s, body, pale, dark, ink) =>
        {
            // A fist that comes out of the sky.
            foreach (var (x, tip, wide) in new[] { (-0.75f, 1.3f, 0.42f), (0.75f, 1.5f, 0.42f), (0f, 2.3f, 0.6f) })
                s.Horn(x == 0 ? Tint(0xFFD24A, 1) : Tint(0xFF6A20, 0.8f), wide, 0.03f, new(x, -0.6f, -0.3f), new(x * 1.2f, 0.5f, -0.3f), new(x * 0.8f + 0.15f, tip - 0.5f, -0.3f), new(x * 1.1f - 0.1f, tip, -0.3f));
            // The fist is modelled upright and the roll of 180 degrees makes it strike downwards.
            // Inside this frame, up therefore means down in the picture.
            using (s.At(new(0, -0.75f, 0.1f), roll: 180, scale: 0.9f))
            {
                s.Block(ink, new(0, -0.9f, 0), 1.95f, 1.95f, 0.95f, 0.2f);
                // The fingers share their lower edge and differ at the other end: the outer two
                // are 1.25 - 1.5 * 0.12 = 1.07 long, the inner two 1.19.
                for (var i = 0; i < 4; i++) s.Block(Tint(0xC8D4E4), new(i * 0.5f - 0.75f, -0.2f, 0.2f), 0.42f, 1.25f - MathF.Abs(i - 1.5f) * 0.12f, 1.05f, 0.14f);
                s.Limb(Tint(0xF0F6FF), new(-1.05f, -0.75f, 0.5f), new(0.35f, -0.4f, 0.85f), 0.3f, 0.27f);
            }
        },
        ["lifeward"] = (s, body, pale, dark, ink) =>
        {
            s.Plate(ink, 0.3f, 0.1f, 0, new(0, -1.95f), new(1.3f, -0.65f), new(1.45f, 1.25f), new(0, 1.75f), new(-1.45f, 1.25f), new(-1.3f, -0.65f));
            using (s.At(new(0, 0, 0.12f))) s.Plate(body, 0.24f, 0.1f, 0.05f, new(0, -1.65f), new(1.08f, -0.55f), new(1.2f, 1.08f), new(0, 1.48f), new(-1.2f, 1.08f), new(-1.08f, -0.55f));
            // The white heart is the outline of the red one: it is larger, 0.64 against 0.5, and
            // lies 0.2 further back. Both need the same x and y, or the white edge becomes uneven.
            using (s.At(new(0, 0.15f, 0.3f), scale: 0.64f)) Build(s, "heart", Tint(0xFFFFFF), Tint(0xFFFFFF), Tint(0xFFFFFF), ink);
            using (s.At(new(0, 0.15f, 0.5f), scale: 0.5f)) Build(s, "heart", Tint(0xF02A44, 0.7f), Tint(0xFFB0B8), Tint(0xA01428), ink);
        },
        ["prophet"] = (s, body, pale, dark, ink) =>
        {
            // A bearded prophet with his staff and his tablets.
            s.Loft(body, 10, new(-1.9f, 1.1f, 0.6f, Fold: 0.1f), new(-0.2f, 0.62f, 0.45f), new(0.55f, 0.45f, 0.35f));
            s.Ball(Tint(0xE9B58C), new(0, 1.05f, 0.1f), 0.46f, 0.52f, 0.42f, 10);
            s.Ball(Tint(0xF4F4F8), new(0, 1.35f, -0.1f), 0.56f, 0.4f, 0.45f, 10);
            // The beard has no frame to lift it, so its depth of 0.9 has to bring it forward. The
            // points at y 1 and the dip to 0.72 between them leave the face free.
            s.Plate(Tint(0xF4F4F8), 0.9f, 0.2f, 0.1f, new(0, -0.75f), new(0.5f, 0.55f), new(0.42f, 1), new(0, 0.72f), new(-0.42f, 1), new(-0.5f, 0.55f));
            s.Both(_ => s.Ball(ink, new(0.17f, 1.14f, 0.5f), 0.08f, 0.1f, 0.06f, 6));
            s.Limb(dark, new(0.45f, 0.25f, 0), new(1.25f, 0.5f, 0.1f), 0.26f, 0.2f);
            s.Limb(Tint(0x6A4422, 0.1f), new(1.35f, -1.9f, 0.1f), new(1.35f, 1.45f, 0.1f), 0.12f, 0.12f, 6);
            s.Ball(Tint(0xFFE27A, 1), new(1.35f, 1.75f, 0.1f), 0.36f, 0.36f, 0.3f, 10);
            s.Limb(dark, new(-0.45f, 0.25f, 0), new(-1.05f, -0.35f, 0.2f), 0.26f, 0.2f);
            s.Block(Tint(0xD9D2BE), new(-1.25f, -0.65f, 0.3f), 0.95f, 1.25f, 0.2f, 0.06f);
            // The lines lie at y -0.4, -0.1 and 0.2, within the tablet, which reaches from -0.65
            // to 0.6. At z 0.42 they stand out from its front.
            for (var i = 0; i < 3; i++) s.Block(ink, new(-1.25f, -0.4f + i * 0.3f, 0.42f), 0.6f, 0.1f, 0.06f, 0.01f);
        },
        ["eggs"] = (s, body, pale, dark, ink) =>
        {
            // A nest full of eggs.
            foreach (var (x, y, z) in new[] { (-0.95f, 0.2f, 0f), (0.95f, 0.2f, 0f), (0f, 0.45f, 0.25f) })
                using (s.At(new(x, y, z)))
                {
                    // Loft takes cross-sections from bottom to top, each with its height first.
                    // The widest one is at 0, and the smaller one at 0.6 gives the egg its
                    // narrower upper end.
                    s.Loft(body, 12, new(-0.95f, 0.3f, 0.3f), new(-0.6f, 0.62f, 0.5f), new(0, 0.68f, 0.55f), new(0.6f, 0.46f, 0.4f), new(1, 0.1f, 0.1f));
                    foreach (var (u, v) in new[] { (-0.25f, 0.1f), (0.22f, 0.4f) }) s.Ball(pale, new(u, v, 0.5f), 0.1f, 0.12f, 0.06f, 6);
                }
            // The rim of the nest at y -0.4 hides the ends of the eggs, which reach down to -0.75
            // at the sides and -0.5 in the middle. Raise the eggs by much and they float.
            s.Loft(Tint(0xB08A4A, 0.15f), 14, new(-1.7f, 1.1f, 0.7f, Fold: 0.12f), new(-0.95f, 1.95f, 0.9f, Fold: 0.12f), new(-0.4f, 1.8f, 0.85f, Fold: 0.12f));
            for (var i = -2; i <= 2; i++) s.Limb(Tint(0x6E4F22, 0.1f), new(i * 0.65f - 0.3f, -1.25f, 0.85f), new(i * 0.65f + 0.35f, -0.75f, 0.9f), 0.06f, 0.06f, 6);
        },
        ["trident"] = (s, body, pale, dark, ink) =>
        {
            s.Limb(ink, new(0, -2.2f, 0), new(0, 0.9f, 0), 0.13f, 0.13f);
            // The curve is symmetric about the shaft and passes through it at y 0.05. Its ends at
            // 1.05 reach into the outer blades, which begin at 0.85, so no gap opens between them.
            s.Horn(body, 0.2f, 0.2f, new(-0.95f, 1.05f, 0), new(-0.95f, 0.45f, 0), new(-0.5f, 0.05f, 0), new(0.5f, 0.05f, 0), new(0.95f, 0.45f, 0), new(0.95f, 1.05f, 0));
            foreach (var (x, low, high) in new[] { (-0.95f, 0.85f, 1.95f), (0f, 0.8f, 2.35f), (0.95f, 0.85f, 1.95f) })
                s.Plate(pale, 0.3f, 0.25f, 0.05f, new(x - 0.34f, low), new(x, low + 0.12f), new(x + 0.34f, low), new(x, high));
        },
        ["stars"] = (s, body, pale, dark, ink) =>
        {
            foreach (var (x, y, size, paint) in new[] { (-0.1f, 0.25f, 1.3f, pale), (-1.35f, -1.15f, 0.62f, body), (1.25f, -1.05f, 0.72f, body), (1.35f, 1.45f, 0.48f, pale) })
                using (s.At(new(x, y, 0)))
                {
                    // The ink star is 1.22 times as large and lies behind, so the rim grows with
                    // the star: a size of 1.3 gets a backing of about 1.59.
                    s.Plate(ink, 0.2f, 0.1f, 0, Star(size * 1.22f));
                    using (s.At(new(0, 0, 0.12f))) s.Plate(paint, 0.24f, 0.3f, 0.08f, Star(size));
                }
        },
        ["gravcannon"] = (s, body, pale, dark, ink) =>
        {
            // A cannon with a weight at its mouth, which stands for its heavy shots.
            using (s.At(new(-0.35f, 0.35f, 0), scale: 0.95f)) Build(s, "cannon", body, pale, dark, ink);
            // The weight, its ring, its cord and its arrow share this frame, so they move
            // together. The cord has to reach the cannon, which is placed on its own.
            using (s.At(new(1.2f, -0.95f, 0.4f)))
            {
                s.Limb(pale, new(0, 0.45f, 0), new(0, 1.9f, -0.2f), 0.07f, 0.07f, 6);
                s.Slab(Tint(0xC0CADA, 0.3f), ink, 0.4f, 0.08f, new(-0.85f, -1), new(0.85f, -1), new(0.55f, 0.25f), new(-0.55f, 0.25f));
                // Around gives a flat point, which is raised to z 0.15 and moved up by 0.4. With
                // 13 points over twelfths, the last meets the first and the ring is closed.
                s.Horn(Tint(0xC0CADA, 0.3f), 0.12f, 0.12f, [.. Enumerable.Range(0, 13).Select(i => new Vector3(Around(i / 12f, 0.24f), 0.15f) + new Vector3(0, 0.4f, 0))]);
                using (s.At(new(0, 0, 0.38f))) s.Slab(ink, ink, 0.1f, 0.02f, new(0, -0.9f), new(0.38f, -0.5f), new(0.15f, -0.5f), new(0.15f, 0.1f), new(-0.15f, 0.1f), new(-0.15f, -0.5f), new(-0.38f, -0.5f));
            }
        },
        ["spores"] = (s, body, pale, dark, ink) =>
        {
            // A mushroom with its spores.
            using (s.At(new(0, -0.75f, 0), scale: 0.62f)) Build(s, "mushroom", body, pale, dark, ink);
            // The radius also picks the paint: spores above 0.25 take the body's colour, the
            // smaller ones the dark one. They are flattened to 0.8 in depth.
            foreach (var (x, y, r) in new[] { (-1.5f, 0.5f, 0.24f), (-0.95f, 1.1f, 0.32f), (-0.25f, 0.85f, 0.2f), (0.2f, 1.6f, 0.36f), (0.85f, 0.95f, 0.24f), (1.45f, 1.45f, 0.28f), (1.55f, 0.4f, 0.2f), (-0.6f, 1.9f, 0.22f) })
                s.Ball(r > 0.25f ? body : dark, new(x, y, 0.1f), r, r, r * 0.8f, 8);
        },
        ["doombell"] = (s, body, pale, dark, ink) =>
        {
            // The bell that rings for the dead.
            using (s.At(new(0, 0.1f, 0), scale: 1.15f)) Build(s, "bell", dark, body, ink, ink);
            // The skull has to come far forward, to z 1, to clear the bell's curved front. Its ink
            // gets no glow, since the default 0.45 would light up the near black.
            using (s.At(new(0, 0.05f, 1), scale: 0.55f)) Build(s, "skull", Tint(0xE8E4D0), Tint(0xF8F6E8), ink, Tint(0x101018, 0));
        },
        ["thumb"] = (s, body, pale, dark, ink) =>
        {
            // A thumb that points down. Dark lines part the fingers, and the thumb is bent away from them, or it would look like a hammer.
            s.Block(Tint(0x8A2A3A, 0.3f), new(-1.65f, 0.05f, 0), 0.8f, 1.6f, 0.8f, 0.08f);
            s.Block(ink, new(0.1f, -0.3f, 0), 2.5f, 2.05f, 0.8f, 0.3f);
            // The fingers are 0.48 apart and 0.4 thick, so 0.08 of the dark block behind shows as
            // a line between them. Thicker fingers would close these lines.
            for (var i = 0; i < 4; i++) s.Limb(Tint(0xF2C08E), new(0.2f, 1.4f - i * 0.48f, 0.45f), new(1.15f - i * 0.08f, 1.4f - i * 0.48f, 0.4f), 0.2f, 0.2f);
            s.Block(Tint(0xE0A472), new(-0.55f, -0.2f, 0.25f), 1.1f, 1.85f, 0.7f, 0.2f);
            // The ink limb is 0.14 thicker than the skin limb at both ends and lies further back,
            // so it frames the thumb. At the base, its front is at z 0.3 + 0.52 = 0.82, behind the
            // skin's 0.88; widen it by more than 0.06 and it covers the thumb there.
            s.Limb(ink, new(-0.45f, 0, 0.3f), new(-0.1f, -1.75f, 0.2f), 0.52f, 0.42f);
            s.Limb(Tint(0xF2C08E), new(-0.45f, 0.1f, 0.5f), new(-0.1f, -1.7f, 0.45f), 0.38f, 0.28f);
        },
        ["general"] = (s, body, pale, dark, ink) =>
        {
            // A general's cap, with a star above the peak.
            s.Slab(body, dark, 0.5f, 0.1f, new(-1.15f, -0.55f), new(1.15f, -0.55f), new(1.3f, 0.05f), new(2, 0.85f), new(1.1f, 1.45f), new(0, 1.65f), new(-1.1f, 1.45f), new(-2, 0.85f), new(-1.3f, 0.05f));
            s.Block(Tint(0xFFC93A, 0.6f), new(0, -0.6f, 0.3f), 2.5f, 0.5f, 0.8f, 0.06f);
            s.Slab(ink, ink, 0.7f, 0.08f, new(-1.3f, -0.6f), new(-0.9f, -1.15f), new(0, -1.4f), new(0.9f, -1.15f), new(1.3f, -0.6f));
            // The frame is needed because a Plate starts at the origin; without z 0.6 the star
            // would be lost in the cap.
            using (s.At(new(0, 0.62f, 0.6f))) s.Plate(Tint(0xFFE27A, 1), 0.2f, 0.3f, 0.04f, Star(0.72f));
        },
        ["mole"] = (s, body, pale, dark, ink) =>
        {
            // A mole that looks out of its hill.
            s.Ball(Tint(0x4A3A44, 0.15f), new(0, 0.35f, 0), 0.92f, 1.25f, 0.7f, 12);
            s.Ball(Tint(0xFF9EA8, 0.7f), new(0, 0.85f, 0.75f), 0.26f, 0.2f, 0.2f, 8);
            s.Both(_ =>
            {
                s.Ball(Tint(0xFFFFFF, 0.8f), new(0.36f, 1.12f, 0.55f), 0.14f, 0.16f, 0.1f, 6);
                s.Ball(Tint(0xF2A48C, 0.5f), new(1.05f, -0.1f, 0.55f), 0.46f, 0.34f, 0.3f, 8);
                // The claws are 0.24 apart at the root and 0.3 at the tip, so they spread.
                for (var i = -1; i <= 1; i++) s.Horn(Tint(0xFFF0E0, 0.7f), 0.1f, 0.02f, new(1.05f + i * 0.24f, -0.2f, 0.75f), new(1.05f + i * 0.3f, -0.7f, 0.8f));
            });
            // The mole's body reaches down to y 0.35 - 1.25 = -0.9, while the hill ends at -0.6,
            // so its lower part is buried. The claws, at z 0.8, hang over the rim, which is 0.7
            // deep.
            s.Loft(Tint(0x8A5A2E, 0.2f), 12, new(-1.9f, 2.1f, 0.9f, Fold: 0.06f), new(-1.3f, 1.7f, 0.8f, Fold: 0.08f), new(-0.6f, 1.25f, 0.7f, Fold: 0.1f));
            foreach (var (x, y) in new[] { (-1.1f, -1.4f), (0.2f, -1.1f), (1.2f, -1.55f) }) s.Ball(Tint(0x5A3818, 0.1f), new(x, y, 0.75f), 0.26f, 0.2f, 0.16f, 6);
        },
        ["heave"] = (s, body, pale, dark, ink) =>
        {
            // Arms that lift a piece of the ground.
            s.Slab(Tint(0x8A6A44, 0.2f), Tint(0x5A4028, 0.1f), 0.8f, 0.12f, new(-1.1f, 0.85f), new(0, 0.6f), new(1.1f, 0.85f), new(1.85f, 1.45f), new(1.6f, 1.85f), new(-1.6f, 1.85f), new(-1.85f, 1.45f));
            // Grass and earth lie at the same z, so the greater depth of the grass, 0.9 against
            // 0.8, is what makes it stick out over the earth.
            s.Slab(Tint(0x5CC044, 0.5f), Tint(0x3A8A2C, 0.3f), 0.9f, 0.08f, new(-1.7f, 1.7f), new(-0.9f, 1.55f), new(-0.4f, 1.75f), new(0.2f, 1.52f), new(0.8f, 1.75f), new(1.7f, 1.7f), new(1.5f, 2.15f), new(-1.5f, 2.15f));
            s.Both(_ =>
            {
                s.Limb(body, new(0.55f, -0.75f, 0.2f), new(1.35f, -0.35f, 0.3f), 0.27f, 0.27f);
                // The forearm starts at the very point and radius where the upper arm ends, which
                // makes the elbow smooth. Move them as a pair.
                s.Limb(body, new(1.35f, -0.35f, 0.3f), new(1.2f, 0.8f, 0.4f), 0.27f, 0.22f);
                s.Ball(pale, new(1.2f, 0.95f, 0.6f), 0.32f, 0.28f, 0.3f, 8);
                s.Limb(ink, new(0.35f, -1.4f, 0), new(0.75f, -2.1f, 0.1f), 0.3f, 0.26f);
            });
            s.Loft(dark, 10, new(-1.6f, 0.55f, 0.4f), new(-0.6f, 0.82f, 0.45f), new(-0.4f, 0.5f, 0.35f));
            s.Ball(body, new(0, -0.02f, 0.2f), 0.46f, 0.46f, 0.4f, 10);
            s.Both(_ => s.Ball(ink, new(0.17f, 0.05f, 0.58f), 0.08f, 0.1f, 0.06f, 6));
        },
        ["mindcrown"] = (s, body, pale, dark, ink) =>
        {
            using (s.At(new(0, -1.1f, 0), scale: 1.15f)) Build(s, "brain", Tint(0xFF8AC0, 0.5f), Tint(0xB83A80, 0.3f), Tint(0x8A3A6A), ink);
            // The crown sits on the upper part of the brain and is pulled forward to z 0.7, or the
            // brain would cover its lower edge.
            using (s.At(new(0, 0.65f, 0.7f), scale: 0.72f)) Build(s, "crown", Tint(0xFFC93A, 0.8f), Tint(0xFFF0A0, 1), Tint(0xB07A10), ink);
        },
        ["incinerator"] = (s, body, pale, dark, ink) =>
        {
            // A flame-thrower with its fire.
            s.Limb(ink, new(-2, -1.3f, 0), new(0.1f, -0.75f, 0), 0.34f, 0.3f);
            s.Limb(dark, new(-1.6f, -1.95f, 0), new(-0.9f, -1.7f, 0), 0.42f, 0.42f);
            s.Limb(body, new(-0.1f, -0.8f, 0), new(0.3f, -0.7f, 0), 0.42f, 0.46f);
            s.Slab(
                Tint(0xFF5A1A, 0.8f), Tint(0xB02A08, 0.4f), 0.3f, 0.08f, new(0.35f, -1), new(1.35f, -0.75f), new(2.1f, 0.1f), new(2, 1.1f), new(1.65f, 0.75f), new(1.45f, 2.1f), new(0.85f, 1.15f), new(0.35f, 1.55f),
                new(0.3f, 0.3f));
            // The inner flame stays within the outline of the outer one, so an orange edge is left
            // around it.
            using (s.At(new(0, 0, 0.28f)))
                s.Slab(Tint(0xFFD84A, 1), Tint(0xFFD84A, 1), 0.14f, 0.04f, new(0.45f, -0.75f), new(1.2f, -0.5f), new(1.65f, 0.15f), new(1.35f, 0.35f), new(1.25f, 1.15f), new(0.85f, 0.5f), new(0.5f, 0.65f));
        },
        ["lion"] = (s, body, pale, dark, ink) =>
        {
            // A roaring lion with a raised mane.
            var fur = Tint(0xF2B04A);
            // The 28 points alternate between radius 2 and 1.5 and make 14 tufts. The inner radius
            // is larger than the head, so the mane shows all round.
            s.Plate(Tint(0x9A4414, 0.3f), 0.3f, 0.1f, 0, [.. Enumerable.Range(0, 28).Select(i => Around(i / 28f, i % 2 == 0 ? 2 : 1.5f))]);
            s.Ball(fur, new(0, 0.2f, 0.2f), 1.15f, 1.2f, 0.5f, 14);
            s.Both(_ =>
            {
                s.Ball(fur, new(0.95f, 1.2f, 0.25f), 0.34f, 0.34f, 0.2f, 8);
                using (s.At(new(0, 0, 0.62f))) s.Plate(Tint(0xFFF4A0, 1), 0.16f, 0.1f, 0, new(0.22f, 0.45f), new(0.75f, 0.62f), new(0.82f, 0.92f), new(0.25f, 0.68f));
                s.Limb(ink, new(0.15f, 0.72f, 0.72f), new(0.95f, 1.12f, 0.6f), 0.1f, 0.08f, 6);
            });
            // The face's front lies at z 0.2 + 0.5 = 0.7. The mouth has no frame to lift it and
            // needs its depth of 1.5 to break through.
            s.Plate(ink, 1.5f, 0.1f, 0, new(-0.75f, -0.15f), new(-0.7f, -1.05f), new(0, -1.3f), new(0.7f, -1.05f), new(0.75f, -0.15f), new(0, 0));
            s.Ball(ink, new(0, 0.2f, 0.75f), 0.28f, 0.2f, 0.12f, 8);
            // Teeth and tongue get a frame at z 0.8, in front of the mouth, which would otherwise
            // hide them.
            using (s.At(new(0, 0, 0.8f)))
            {
                s.Both(_ =>
                {
                    s.Plate(Tint(0xFFFFFF, 0.9f), 0.2f, 0.1f, 0, new(0.28f, -0.05f), new(0.46f, -0.75f), new(0.66f, -0.1f));
                    s.Plate(Tint(0xFFFFFF, 0.9f), 0.2f, 0.1f, 0, new(0.22f, -1.22f), new(0.55f, -1.1f), new(0.4f, -0.75f));
                });
                s.Ball(Tint(0xE0405A, 0.6f), new(0, -0.95f, 0), 0.22f, 0.26f, 0.1f, 8);
            }
        },
        ["pistol"] = (s, body, pale, dark, ink) =>
        {
            s.Block(body, new(0.35f, 0.25f, 0), 3, 0.95f, 0.6f, 0.1f);
            s.Block(ink, new(1.95f, 0.45f, 0), 0.35f, 0.55f, 0.4f, 0.05f);
            // The glowing rings are larger than the barrel in height, 1.2 against 0.95, and in
            // depth, 0.7 against 0.6. They therefore stand out at the top, bottom and front.
            for (var i = 0; i < 4; i++) s.Block(Tint(0xFFB03A, 0.9f), new(i * 0.46f + 0.2f, 0.15f, 0.05f), 0.24f, 1.2f, 0.7f, 0.06f);
            s.Slab(ink, dark, 0.5f, 0.08f, new(-1.75f, -1.75f), new(-0.85f, -1.75f), new(-0.35f, 0.3f), new(-1.2f, 0.3f));
            s.Horn(dark, 0.11f, 0.11f, new(-0.35f, 0.1f, 0), new(0.2f, -0.05f, 0), new(0.2f, -0.6f, 0), new(-0.6f, -0.75f, 0));
        },
        ["serpent"] = (s, body, pale, dark, ink) =>
        {
            // A winding snake that shows its tongue.
            s.Horn(
                body, 0.2f, 0.46f, new(1.9f, -1.75f, 0), new(1.1f, -2, 0), new(0.1f, -1.85f, 0), new(-0.9f, -1.65f, 0), new(-1.35f, -1.1f, 0), new(-0.9f, -0.6f, 0), new(0, -0.45f, 0.05f), new(0.9f, -0.3f, 0.05f),
                new(1.3f, 0.25f, 0.05f), new(0.9f, 0.8f, 0.1f), new(0.2f, 1.05f, 0.1f));
            foreach (var (x, y) in new[] { (0.1f, -1.85f), (-0.95f, -1.62f), (-0.95f, -0.62f), (0.1f, -0.42f), (1.05f, -0.15f), (1.05f, 0.65f) }) s.Ball(Tint(0xFFE04A, 0.8f), new(x, y, 0.4f), 0.2f, 0.2f, 0.12f, 6);
            // The head covers the thick end of the body, which stops at x 0.2: a radius of 0.85
            // around -0.45 reaches to 0.4.
            s.Ball(body, new(-0.45f, 1.3f, 0.2f), 0.85f, 0.55f, 0.45f, 12);
            s.Ball(Tint(0xFFFFFF, 1), new(-0.3f, 1.52f, 0.58f), 0.2f, 0.2f, 0.12f, 8);
            s.Ball(ink, new(-0.34f, 1.52f, 0.68f), 0.08f, 0.16f, 0.08f, 6);
            // The tongue is three limbs that meet at (-1.75, 1.1). The fork has to start exactly
            // there.
            s.Limb(Tint(0xFF2A3A, 0.9f), new(-1.2f, 1.15f, 0.25f), new(-1.75f, 1.1f, 0.25f), 0.09f, 0.09f, 6);
            s.Limb(Tint(0xFF2A3A, 0.9f), new(-1.75f, 1.1f, 0.25f), new(-2.15f, 1.35f, 0.25f), 0.08f, 0.05f, 6);
            s.Limb(Tint(0xFF2A3A, 0.9f), new(-1.75f, 1.1f, 0.25f), new(-2.15f, 0.8f, 0.25f), 0.08f, 0.05f, 6);
        },
        ["warcry"] = (s, body, pale, dark, ink) =>
        {
            // A wide open mouth with tusks, and the waves of its cry.
            using (s.At(new(-0.55f, -0.4f, 0), scale: 0.85f))
            {
                s.Ball(body, new(-0.1f, 0.15f, 0), 1.3f, 1.4f, 0.6f, 14);
                s.Horn(pale, 0.28f, 0.05f, new(-1.1f, 0.5f, 0), new(-1.75f, 0.75f, 0), new(-1.95f, 1.2f, 0));
                using (s.At(new(0, 0, 0.62f)))
                {
                    s.Plate(ink, 0.2f, 0.1f, 0, new(-0.3f, -0.2f), new(0.2f, -1), new(0.95f, -0.9f), new(1.25f, -0.15f), new(0.9f, 0.35f));
                    s.Ball(Tint(0xFFF4A0, 1), new(0.3f, 0.8f, 0), 0.26f, 0.2f, 0.12f, 8);
                    s.Ball(ink, new(0.38f, 0.8f, 0.1f), 0.1f, 0.13f, 0.08f, 6);
                    s.Limb(ink, new(-0.15f, 1.15f, 0.05f), new(0.7f, 0.95f, 0.05f), 0.12f, 0.09f, 6);
                    foreach (var (x, y) in new[] { (0.15f, -0.85f), (0.8f, -0.85f) }) s.Horn(Tint(0xFFFFFF, 0.8f), 0.17f, 0.02f, new(x, y, 0.15f), new(x + 0.08f, y + 0.35f, 0.15f), new(x, y + 0.75f, 0.15f));
                }
            }
            // An arc is a parabola: t runs from -1 to 1 in steps of 0.25, and t * t pulls the ends
            // back. For near 1 and reach 0.5 the middle is at (1, -0.5) and the ends are at x 0.6,
            // y -1 and 0. Later arcs lie further out and are taller, so the cry seems to spread.
            foreach (var (near, reach) in new[] { (1, 0.5f), (1.5f, 0.85f), (2, 1.2f) })
                s.Horn(ink, 0.14f, 0.14f, [.. Enumerable.Range(0, 9).Select(i => i / 4f - 1).Select(t => new Vector3(near - t * t * 0.4f, t * reach - 0.5f, 0.1f))]);
        },
        ["apotheosis"] = (s, body, pale, dark, ink) =>
        {
            // A warrior who is taken up into the light.
            using (s.At(new(0, -0.45f, 0)))
            {
                // The 24 points make twelve rays. The frame below lifts the figure by 0.2 above
                // them.
                s.Plate(Tint(0xFFB62A, 0.6f), 0.2f, 0.1f, 0, [.. Enumerable.Range(0, 24).Select(i => Around(i / 24f, i % 2 == 0 ? 2.1f : 1.3f))]);
                using (s.At(new(0, 0, 0.2f)))
                {
                    using (s.At(new(0, -0.25f, 0), scale: 0.8f)) Build(s, "wings", Tint(0xDCE8FF, 0.1f), Tint(0x9AB4E0, 0.1f), Tint(0x5A70A0, 0.1f), ink);
                    s.Loft(Tint(0x2E5AC8, 0.3f), 8, new(-1.9f, 0.3f, 0.2f), new(-0.7f, 0.5f, 0.4f), new(0.1f, 0.62f, 0.5f), new(0.3f, 0.3f, 0.3f));
                    s.Ball(Tint(0xE8B48A, 0.3f), new(0, 0.62f, 0.2f), 0.38f, 0.42f, 0.36f, 10);
                    // The halo is a closed circle of 17 points squeezed to 0.3 of its height,
                    // which makes it look seen from the side.
                    s.Horn(Tint(0xFFF4B0, 1), 0.13f, 0.13f, [.. Enumerable.Range(0, 17).Select(i => Around(i / 16f, 0.62f)).Select(at => new Vector3(at.X, 1.3f + at.Y * 0.3f, 0.4f))]);
                }
            }
        },
        ["tempest"] = (s, body, pale, dark, ink) =>
        {
            // A storm cloud with a crown.
            foreach (var (x, y, r) in new[] { (-1.2f, 0.1f, 0.72f), (1.2f, 0.1f, 0.72f), (-0.5f, 0.5f, 0.85f), (0.55f, 0.5f, 0.85f), (0f, 0.05f, 0.9f) }) s.Ball(Tint(x == 0 ? 0x7A8CB0 : 0x56678C, 0.25f), new(x, y - 0.35f, x == 0
                ? 0.25f : 0), r, r * 0.8f, 0.55f, 10);
            // The middle bolt is larger, 0.68 against 0.5, and the bolts hang at z 0.3.
            foreach (var (x, scale) in new[] { (-0.85f, 0.5f), (0.85f, 0.5f), (0f, 0.68f) })
                using (s.At(new(x, -1.5f, 0.3f), scale: scale)) Build(s, "bolt", Tint(0xFFB82A, 0.8f), Tint(0xFFE85A, 1), dark, ink);
            using (s.At(new(0, 0.95f, 0.5f), scale: 0.62f)) Build(s, "crown", Tint(0xFFC93A, 0.8f), Tint(0xFFF0A0, 1), Tint(0xB07A10), ink);
        },
        ["assault"] = (s, body, pale, dark, ink) =>
        {
            // An angry face in front of crossed swords.
            foreach (var roll in new[] { 42, -42 }) using (s.At(new(0, -0.1f, -0.35f), roll: roll, scale: 1.25f)) Build(s, "sword", Tint(0xD8E0EC), Tint(0xFFFFFF), dark, ink);
            // The face comes forward to z 0.2, while the swords lie at -0.35 and are larger, so
            // that their ends show around it.
            using (s.At(new(0, -0.05f, 0.2f), scale: 0.85f)) Build(s, "rage", body, pale, dark, ink);
        },
        ["camel"] = (s, body, pale, dark, ink) =>
        {
            // A camel, as a sign for the desert.
            s.Slab(
                body, dark, 0.5f, 0.1f, new(-1.25f, -0.35f), new(-1.3f, -1.95f), new(-1, -1.95f), new(-0.85f, -0.55f), new(0.3f, -0.55f), new(0.4f, -1.95f), new(0.7f, -1.95f), new(0.85f, -0.35f), new(1.25f, -0.1f),
                new(1.5f, 0.95f), new(2.05f, 0.95f), new(2.15f, 1.3f), new(1.6f, 1.65f), new(1.2f, 1.55f), new(0.9f, 0.45f), new(0.6f, 0.4f), new(0.35f, 1.15f), new(-0.05f, 1.2f), new(-0.3f, 0.5f), new(-0.6f, 1.15f),
                new(-1, 1.1f), new(-1.3f, 0.35f));
            // These are the legs on the far side, hence z -0.3. Their numbers differ by side so
            // that they do not mirror each other: one stands 0.2 from the middle, the other 0.75.
            s.Both(side => s.Limb(dark, new(side > 0 ? 0.2f : 0.75f, -0.5f, -0.3f), new(side > 0 ? 0.05f : 0.95f, -1.85f, -0.3f), 0.18f, 0.12f, 6));
            s.Horn(dark, 0.1f, 0.06f, new(-1.25f, 0.1f, 0.2f), new(-1.6f, -0.2f, 0.2f), new(-1.6f, -0.75f, 0.2f));
            s.Ball(ink, new(1.62f, 1.38f, 0.5f), 0.1f, 0.1f, 0.08f, 6);
            // The saddle cloth is 0.62 deep against 0.5 for the body, which lets it show without a
            // frame of its own.
            s.Slab(Tint(0xC83A2A, 0.5f), Tint(0x7A1E14), 0.62f, 0.06f, new(-0.65f, -0.35f), new(0.15f, -0.35f), new(0.1f, 0.3f), new(-0.3f, 0.55f), new(-0.6f, 0.3f));
        },
    };
}
