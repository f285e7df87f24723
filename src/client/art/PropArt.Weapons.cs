/*
 * Holds the table of pictures of weapons and other objects, each a delegate that puts simple
 * shapes together on a solid in the four paints it is given. Parts are placed by hand so that they
 * sink into each other or stand out a little, which hides joins and keeps surfaces from
 * coinciding. At scopes move, turn or scale the parts inside them, and Both repeats parts for the
 * two sides. A few pictures are made from others through Build, by name, so keys and proportions
 * here are relied on elsewhere in the table. BuildBars draws the bars of a cage apart from its
 * floor, so that it can also be used without one.
 */
using Engine;

namespace Art;

// Pictures of weapons and of other well-known objects.
public static partial class PropArt
{
    /// <summary>
    /// Reading this builds a new dictionary but draws nothing; shapes appear when a delegate is
    /// called. A repeated key replaces the earlier picture without an error. Renaming sword, wings,
    /// rocket, spear or crown also means changing the Build calls that name them.
    /// </summary>
    private static Dictionary<string, Maker> Weapons => new()
    {
        ["sword"] = (s, body, pale, dark, ink) =>
        {
            s.Plate(body, 0.2f, 0.35f, 0.08f, new(-0.27f, -0.7f), new(0.27f, -0.7f), new(0.31f, 1.1f), new(0, 1.8f), new(-0.31f, 1.1f));
            // The ridge lies inside the blade's outline but is thicker, 0.34 against 0.2, so it
            // shows on both faces without being moved forward.
            s.Plate(pale, 0.34f, 0.3f, 0, new(-0.07f, -0.6f), new(0.07f, -0.6f), new(0.06f, 1.1f), new(0, 1.35f), new(-0.06f, 1.1f));
            // A block's y is its lower edge, not its middle: this guard spans -0.9 to -0.66 and
            // covers the foot of the blade at -0.7.
            s.Block(dark, new(0, -0.9f, 0), 1.35f, 0.24f, 0.34f, 0.06f);
            s.Limb(ink, new(0, -0.9f, 0), new(0, -1.5f, 0), 0.13f, 0.12f);
            s.Ball(pale, new(0, -1.66f, 0), 0.2f, 0.2f, 0.2f);
        },
        ["sabre"] = (s, body, pale, dark, ink) =>
        {
            s.Slab(pale, body, 0.2f, 0.05f, new(-0.2f, -0.8f), new(0.25f, -0.8f), new(0.5f, 0.2f), new(0.35f, 1.1f), new(-0.55f, 2.05f), new(-0.25f, 1.1f), new(-0.12f, 0.2f));
            // The guard bends round and ends beside the foot of the grip at -1.65, so move both
            // ends together if the grip's length changes.
            s.Horn(dark, 0.13f, 0.13f, new(-0.6f, -0.85f, 0), new(0.5f, -0.85f, 0), new(0.65f, -1.25f, 0), new(0.15f, -1.65f, 0));
            s.Limb(ink, new(0, -0.85f, 0), new(0, -1.65f, 0), 0.14f, 0.13f);
        },
        ["icicle"] = (s, body, pale, dark, ink) =>
        {
            // Each icicle is built upwards from 0 and then set down at -1.5, so the tallest ends
            // at 1.8. The test for x == 0 is exact because the list holds a literal zero; it picks
            // the middle one for the pale paint.
            foreach (var (x, tall, wide) in new[] { (0f, 3.3f, 0.42f), (-0.6f, 2.1f, 0.3f), (0.58f, 2.4f, 0.32f) }) using (s.At(new(x, -1.5f, 0))) s.Loft(x == 0
                ? pale : body, 6, new(0, wide, wide), new(tall * 0.3f, wide * 0.75f, wide * 0.75f), new(tall, 0.02f, 0.02f));
            // The base spans -1.65 to -1.35 and hides the open feet of the icicles at -1.5.
            s.Block(dark, new(0, -1.65f, 0), 1.7f, 0.3f, 0.7f, 0.08f);
        },
        ["hammer"] = (s, body, pale, dark, ink) =>
        {
            s.Limb(ink, new(0, -1.8f, 0), new(0, 1, 0), 0.13f, 0.13f);
            s.Block(body, new(0, 0.7f, 0), 1.9f, 1, 0.95f, 0.14f);
            // The end bands are larger than the head in height and depth and reach x 1.01, beyond
            // its end at 0.95, so they wrap it like caps.
            s.Both(_ => s.Block(dark, new(0.86f, 0.62f, 0), 0.3f, 1.16f, 1.1f, 0.08f));
            s.Block(pale, new(0, 0.94f, 0), 0.5f, 0.5f, 1.06f, 0.06f);
        },
        ["axe"] = (s, body, pale, dark, ink) =>
        {
            s.Limb(ink, new(0, -1.8f, 0), new(0, 1.5f, 0), 0.12f, 0.12f);
            s.Both(_ => s.Plate(body, 0.24f, 0.3f, 0.05f, new(0.1f, 0.5f), new(0.95f, -0.1f), new(1.2f, 0.75f), new(0.95f, 1.6f), new(0.1f, 1)));
            // The cutting edge is a crescent: its inner point at 1.06 lies within the blade and
            // its outer one at 1.28 lies beyond the blade's 1.2, so it covers the rim.
            s.Both(_ => s.Plate(pale, 0.1f, 0.4f, 0, new(0.98f, -0.12f), new(1.28f, 0.75f), new(0.98f, 1.62f), new(1.06f, 0.75f)));
        },
        ["scythe"] = (s, body, pale, dark, ink) =>
        {
            s.Limb(ink, new(0.5f, -1.8f, 0), new(0.3f, 1.5f, 0), 0.12f, 0.11f);
            // The root of the blade spans 1.25 to 1.75 and so encloses the shaft's top at 1.5.
            s.Slab(pale, body, 0.2f, 0.05f, new(0.42f, 1.25f), new(0.42f, 1.75f), new(-0.35f, 1.72f), new(-1.05f, 1.3f), new(-1.5f, 0.45f), new(-0.95f, 0.95f), new(-0.3f, 1.24f));
        },
        ["claw"] = (s, body, pale, dark, ink) =>
        {
            // The index fans three talons out from the middle. The tips come to x -0.7, 0.25 and
            // 1.2, and the outer two end at 1.45 instead of 1.75.
            for (var i = -1; i <= 1; i++)
                s.Horn(i == 0 ? pale : body, 0.3f, 0.03f, new(i * 0.5f, -1.25f, 0), new(i * 1.05f - 0.1f, -0.35f, -0.1f), new(i * 1.2f - 0.06f, 0.6f, 0), new(i * 0.95f + 0.25f, 1.75f - MathF.Abs(i) * 0.3f, 0.25f));
            s.Ball(dark, new(0, -1.35f, 0), 0.75f, 0.36f, 0.45f);
        },
        ["jaw"] = (s, body, pale, dark, ink) =>
        {
            // This is one half of the jaw; the other one comes from the opposite side.
            s.Horn(dark, 0.36f, 0.36f, new(-1.3f, 0, 0), new(-1.05f, -0.75f, 0), new(0, -1.1f, 0), new(1.05f, -0.75f, 0), new(1.3f, 0, 0));
            // The square of the index lifts the outer roots along the curve of the jaw: 0 gives
            // -1, and 3 gives -0.46. Tips do not follow the curve; they alternate between 0.35 for
            // even teeth and 0.1 for odd ones. In C# an odd negative number leaves -1, so the test
            // for even holds on the left as well.
            for (var i = -3; i <= 3; i++) s.Horn(pale, 0.24f, 0.02f, new(i * 0.38f, -1 + i * i * 0.06f, 0), new(i * 0.37f, -0.45f + i * i * 0.06f, 0), new(i * 0.34f, 0.1f + (i % 2 == 0 ? 0.25f : 0), 0));
        },
        ["spear"] = (s, body, pale, dark, ink) =>
        {
            s.Limb(ink, new(0, -2.2f, 0), new(0, 0.9f, 0), 0.1f, 0.1f);
            // The head begins at 0.5, well below the shaft's end at 0.9, so the shaft is held
            // inside it.
            s.Plate(body, 0.26f, 0.3f, 0.08f, new(-0.16f, 0.7f), new(0, 0.5f), new(0.16f, 0.7f), new(0.42f, 1.05f), new(0, 2.2f), new(-0.42f, 1.05f));
            s.Both(_ => s.Horn(pale, 0.1f, 0.02f, new(0.08f, 0.62f, 0), new(0.42f, 0.55f, 0), new(0.5f, 0.9f, 0)));
        },
        ["spike"] = (s, body, pale, dark, ink) =>
        {
            // Mind the order: the second value is depth, not height. The leans have opposite signs
            // on the two sides, so the outer spikes tilt in opposite directions, while the small
            // ones at the front and the back fill the gaps.
            foreach (var (x, z, tall, lean, wide) in new[] { (0f, 0f, 3.1f, 0, 0.42f), (-0.75f, 0.2f, 2.1f, 16, 0.32f), (0.75f, 0.15f, 2.3f, -15, 0.34f), (-0.25f, 0.7f, 1.5f, 5, 0.26f),
                (0.35f, -0.6f, 1.9f, -6, 0.3f) })
                using (s.At(new(x, -1.4f, z), roll: lean)) s.Loft(x == 0 ? pale : body, 6, new(0, wide, wide), new(tall * 0.45f, wide * 0.7f, wide * 0.7f), new(tall, 0.02f, 0.02f));
        },
        ["rocket"] = (s, body, pale, dark, ink) =>
        {
            s.Loft(body, 10, new(-1.1f, 0.26f, 0.26f), new(-0.95f, 0.38f, 0.38f), new(0.6f, 0.38f, 0.38f), new(1.1f, 0.24f, 0.24f), new(1.5f, 0.03f, 0.03f));
            // The band is only 0.02 wider than the hull. That is enough to keep it visible; an
            // equal radius would make the two surfaces fight.
            s.Loft(dark, 10, new(0.42f, 0.4f, 0.4f), new(0.62f, 0.4f, 0.4f));
            s.Loft(pale, 8, new(-1.9f, 0.02f, 0.02f), new(-1.45f, 0.22f, 0.22f), new(-1.1f, 0.24f, 0.24f));
            // Starting at 45 degrees sets the four fins on the diagonals. From 0, two of them
            // would point along the line of sight and be seen edge on.
            for (var i = 0; i < 4; i++) using (s.At(default, yaw: i * 90 + 45)) s.Plate(dark, 0.1f, 0.2f, 0, new(0.3f, -1.15f), new(0.85f, -1.3f), new(0.85f, -0.85f), new(0.3f, -0.2f));
        },
        ["shell"] = (s, body, pale, dark, ink) =>
        {
            s.Loft(dark, 10, new(-1.1f, 0.5f, 0.5f), new(-0.6f, 0.52f, 0.52f));
            // The bullet starts where the case ends, at -0.6, but is narrower (0.48 against 0.52),
            // which leaves a visible step.
            s.Loft(body, 10, new(-0.6f, 0.48f, 0.48f), new(0.35f, 0.48f, 0.48f), new(0.95f, 0.3f, 0.3f), new(1.3f, 0.05f, 0.05f));
            s.Loft(pale, 10, new(0.28f, 0.5f, 0.5f), new(0.42f, 0.49f, 0.49f));
        },
        ["grenade"] = (s, body, pale, dark, ink) =>
        {
            s.Ball(body, new(0, -0.1f, 0), 0.66f, 0.72f, 0.66f);
            s.Loft(dark, 10, new(-0.2f, 0.7f, 0.7f), new(0.02f, 0.7f, 0.7f));
            s.Block(ink, new(0, 0.55f, 0), 0.4f, 0.3f, 0.4f, 0.05f);
            // The lever starts inside the cap, which spans 0.55 to 0.85, then stands away from the
            // ball and comes down beside the band.
            s.Horn(pale, 0.09f, 0.07f, new(0.1f, 0.8f, 0), new(0.42f, 0.85f, 0), new(0.66f, 0.5f, 0), new(0.74f, 0.05f, 0));
        },
        ["dart"] = (s, body, pale, dark, ink) =>
        {
            s.Limb(ink, new(0, -1.4f, 0), new(0, 0.8f, 0), 0.09f, 0.09f, 6);
            s.Loft(pale, 6, new(0.6f, 0.24f, 0.24f), new(1.6f, 0.01f, 0.01f));
            // Three vanes at 30, 150 and 270 degrees; their inner edge at 0.05 lies within the
            // shaft's radius of 0.09.
            for (var i = 0; i < 3; i++) using (s.At(default, yaw: i * 120 + 30)) s.Plate(body, 0.08f, 0.2f, 0, new(0.05f, -1.4f), new(0.5f, -1.65f), new(0.5f, -1), new(0.05f, -0.6f));
        },
        ["slug"] = (s, body, pale, dark, ink) =>
        {
            s.Loft(dark, 10, new(-1.1f, 0.4f, 0.4f), new(-0.8f, 0.46f, 0.46f), new(-0.66f, 0.46f, 0.46f));
            s.Loft(body, 10, new(-0.66f, 0.42f, 0.42f), new(0.3f, 0.42f, 0.42f));
            // Nose and body meet at 0.3, and the nose is slightly wider there, so the change of
            // paint falls on a small lip.
            s.Loft(pale, 10, new(0.3f, 0.44f, 0.44f), new(0.75f, 0.36f, 0.36f), new(1.05f, 0.2f, 0.2f), new(1.15f, 0.02f, 0.02f));
        },
        ["drone"] = (s, body, pale, dark, ink) =>
        {
            s.Ball(body, default, 0.75f, 0.42f, 0.6f);
            s.Ball(pale, new(0, -0.05f, 0.5f), 0.26f, 0.26f, 0.22f);
            // A loft is stacked round the middle axis, so Dx is what carries the rotor out to 1.4,
            // over the end of its arm at 1.35. The last limb is a barrel that points forward.
            s.Both(_ => { s.Limb(ink, new(0.5f, 0.1f, 0), new(1.35f, 0.35f, 0), 0.09f, 0.08f, 6); s.Loft(dark, 10, new(0.4f, 0.55f, 0.55f, Dx: 1.4f), new(0.5f, 0.55f, 0.55f, Dx: 1.4f)); s.Limb(ink,
                new(0.3f, -0.3f, 0.2f), new(0.3f, -0.4f, 0.95f), 0.09f, 0.08f, 6); });
        },
        ["skull"] = (s, body, pale, dark, ink) =>
        {
            s.Ball(pale, new(0, 0.3f, 0), 0.95f, 0.95f, 0.85f, 12);
            // The jaw reaches up to -0.3 while the cranium goes down to -0.65, so they overlap by
            // 0.35.
            s.Block(body, new(0, -1.05f, 0.12f), 1, 0.75f, 0.8f, 0.14f, 1.2f);
            s.Both(_ => s.Ball(ink, new(0.38f, 0.12f, 0.68f), 0.3f, 0.32f, 0.25f, 8));
            using (s.At(new(0, -0.3f, 0.82f))) s.Plate(ink, 0.16f, 0.1f, 0, new(-0.13f, -0.12f), new(0.13f, -0.12f), new(0, 0.18f));
            // The bars are the dark gaps between teeth: three gaps make four teeth.
            for (var i = -1; i <= 1; i++) s.Block(ink, new(i * 0.24f, -1, 0.52f), 0.08f, 0.42f, 0.1f, 0.02f);
        },
        ["eye"] = (s, body, pale, dark, ink) =>
        {
            // It appears over whoever keeps watch, and must not be wider than he is.
            using var _ = s.In(Matrix4x4.CreateScale(0.5f));
            // The scale declared above holds until the delegate ends, so sizes from here on are
            // halved: the outline of 3.2 comes out 1.6 wide.
            using (s.At(default)) s.Plate(ink, 0.3f, 0.1f, 0, new(-1.6f, 0), new(-0.75f, -0.7f), new(0, -0.9f), new(0.75f, -0.7f), new(1.6f, 0), new(0.75f, 0.7f), new(0, 0.9f), new(-0.75f, 0.7f));
            s.Ball(body, new(0, 0, 0.1f), 0.68f, 0.68f, 0.4f, 12);
            // The front of the pupil lies at 0.42 + 0.2 = 0.62, ahead of the iris at 0.5. Move
            // them together, or the pupil sinks into the iris.
            s.Ball(ink, new(0, 0, 0.42f), 0.2f, 0.46f, 0.2f, 8);
            s.Ball(pale, new(0.24f, 0.28f, 0.48f), 0.12f, 0.12f, 0.08f, 6);
        },
        ["vial"] = (s, body, pale, dark, ink) =>
        {
            s.Loft(body, 12, new(-1.2f, 0.3f, 0.3f), new(-1.05f, 0.72f, 0.72f), new(-0.4f, 0.78f, 0.78f), new(0.2f, 0.3f, 0.3f), new(0.75f, 0.26f, 0.26f));
            s.Loft(pale, 12, new(0.7f, 0.36f, 0.36f), new(0.86f, 0.36f, 0.36f));
            // The stopper starts at 0.8, inside the lip that ends at 0.86, so it seems pushed in.
            s.Loft(ink, 8, new(0.8f, 0.22f, 0.22f), new(1.2f, 0.26f, 0.26f));
            s.Ball(pale, new(-0.25f, -0.5f, 0.66f), 0.16f, 0.24f, 0.14f, 6);
        },
        ["gear"] = (s, body, pale, dark, ink) =>
        {
            // Four points make one tooth: two at 1.35, then two at 1. Thirty-two points therefore
            // give eight teeth; keep the count a multiple of four, or the last tooth is cut short.
            s.Plate(body, 0.5f, 0.12f, 0, [.. Enumerable.Range(0, 32).Select(i => Around(i / 32f, i % 4 < 2 ? 1.35f : 1))]);
            // Hub and nut are moved forward in steps, 0.2 and 0.34, since they lie within the
            // outline of the wheel and would otherwise be buried in it.
            using (s.At(new(0, 0, 0.2f))) s.Plate(ink, 0.3f, 0.1f, 0, [.. Enumerable.Range(0, 10).Select(i => Around(i / 10f, 0.52f))]);
            using (s.At(new(0, 0, 0.34f))) s.Plate(pale, 0.2f, 0.2f, 0.04f, [.. Enumerable.Range(0, 6).Select(i => Around(i / 6f, 0.28f))]);
        },
        ["banner"] = (s, body, pale, dark, ink) =>
        {
            s.Limb(ink, new(-0.8f, -1.9f, 0), new(-0.8f, 1.7f, 0), 0.1f, 0.09f);
            s.Ball(pale, new(-0.8f, 1.85f, 0), 0.2f, 0.24f, 0.2f, 8);
            // The cloth is a function of u, away from the pole, and v, downwards. The wave is zero
            // at u = 0, so the cloth stays on the pole. The drop grows from 1.15 there to 1.5 at u
            // = 1, so the lower edge runs from 0.35 down to 0.
            s.Sheet(body, body, 6, 4, 0.1f, (u, v) => new(-0.74f + u * 1.9f, 1.5f - v * (1.5f - 0.35f * MathF.Abs(u - 1)), 0.22f * MathF.Sin(u * 6)));
            // The star's depth of 0.26 clears the wave, whose crest is at most 0.22.
            using (s.At(new(0.05f, 0.8f, 0.26f))) s.Plate(pale, 0.12f, 0.3f, 0.03f, Star(0.42f));
        },
        ["horn"] = (s, body, pale, dark, ink) =>
        {
            s.Horn(body, 0.7f, 0.1f, new(1.2f, 0.9f, 0.1f), new(0.75f, 0.2f, 0), new(0, -0.3f, 0), new(-0.8f, -0.3f, 0), new(-1.35f, 0.25f, 0));
            s.Ball(ink, new(1.24f, 0.95f, 0.1f), 0.5f, 0.3f, 0.5f, 8);
            s.Ball(pale, new(0.3f, -0.16f, 0), 0.5f, 0.46f, 0.5f, 8);
        },
        ["chain"] = (s, body, pale, dark, ink) =>
        {
            // Links sit 0.95 apart but are 1.32 tall, so neighbours reach into each other. Odd
            // links are turned by 70 degrees; at 90 they would be seen edge on. The thirteenth
            // point repeats the first and closes the ring, and the factor 0.42 by 0.66 makes the
            // circle an oval.
            for (var i = 0; i < 4; i++)
                using (s.At(new(0, i * 0.95f - 1.45f, 0), yaw: i % 2 * 70)) s.Horn(i % 2 == 0
                    ? body : pale, 0.17f, 0.17f, [.. Enumerable.Range(0, 13).Select(k => new Vector3(Around(k / 12f, 1) * new Vector2(0.42f, 0.66f), 0))]);
        },
        ["fist"] = (s, body, pale, dark, ink) =>
        {
            // A fist. The arm is thinner than the hand, and dark lines part the fingers, or it would look like a bottle.
            s.Loft(dark, 8, new(-2.5f, 0.62f, 0.56f, 4), new(-1.1f, 0.46f, 0.42f, 4));
            s.Loft(pale, 8, new(-1.2f, 0.62f, 0.56f, 4), new(-0.92f, 0.62f, 0.56f, 4));
            // This dark block is the palm, and it is also what shows as lines between the fingers.
            s.Block(ink, new(0, -0.9f, 0), 1.75f, 1.75f, 0.95f, 0.2f);
            // Fingers are 0.42 wide at steps of 0.5, so 0.08 of the dark block stays visible
            // between them. The middle two are 1.19 tall and the outer two 1.07.
            for (var i = 0; i < 4; i++) s.Block(body, new(i * 0.5f - 0.75f, -0.2f, 0.2f), 0.42f, 1.25f - MathF.Abs(i - 1.5f) * 0.12f, 1.05f, 0.14f);
            s.Limb(body, new(-1.05f, -0.75f, 0.5f), new(0.35f, -0.4f, 0.85f), 0.3f, 0.27f);
        },
        ["armour"] = (s, body, pale, dark, ink) =>
        {
            // A breastplate with its shoulders.
            s.Slab(body, dark, 0.5f, 0.12f, new(-0.95f, -1.5f), new(0, -1.85f), new(0.95f, -1.5f), new(1.15f, -0.2f), new(0.95f, 0.45f), new(1.1f, 1.35f), new(0.5f, 1.55f), new(0, 1), new(-0.5f, 1.55f),
                new(-1.1f, 1.35f), new(-0.95f, 0.45f), new(-1.15f, -0.2f));
            s.Both(_ =>
            {
                // The shoulder ball is centred beyond the plate's edge but reaches in to x 0.73,
                // so it overlaps the plate.
                s.Ball(dark, new(1.35f, 1.05f, 0), 0.62f, 0.5f, 0.5f);
                s.Limb(ink, new(0.05f, -0.75f, 0.34f), new(0.8f, -0.55f, 0.3f), 0.07f, 0.05f, 6);
            });
            s.Limb(pale, new(0, -1.7f, 0.34f), new(0, 0.95f, 0.34f), 0.11f, 0.11f, 6);
        },
        ["chip"] = (s, body, pale, dark, ink) =>
        {
            for (var i = -1; i <= 1; i++)
            {
                // This bar starts at -1.7 and is 3.4 tall, so it sticks out equally above and
                // below the chip.
                s.Block(pale, new(i * 0.62f, -1.7f, 0), 0.24f, 3.4f, 0.14f, 0.03f);
                // The 0.12 taken off is half the bar's height. A block is placed by its lower
                // edge, and without this the rows would sit too high compared with the columns.
                s.Block(pale, new(0, i * 0.62f - 0.12f, 0), 3.4f, 0.24f, 0.14f, 0.03f);
            }
            s.Block(ink, new(0, -1.15f, 0.08f), 2.3f, 2.3f, 0.4f, 0.08f);
            s.Block(body, new(0, -0.6f, 0.28f), 1.2f, 1.2f, 0.4f, 0.06f);
            s.Both(_ => s.Limb(body, new(0.85f, -0.9f, 0.3f), new(0.85f, 0.9f, 0.3f), 0.07f, 0.07f, 6));
        },
        ["robot"] = (s, body, pale, dark, ink) =>
        {
            s.Both(_ =>
            {
                // The legs end at -0.85, 0.1 inside the torso, which starts at -0.95.
                s.Block(dark, new(0.5f, -1.95f, 0), 0.6f, 1.1f, 0.7f, 0.08f);
                s.Block(pale, new(1.25f, -0.1f, 0), 0.7f, 0.75f, 0.8f, 0.12f);
                s.Limb(ink, new(1.3f, 0, 0.1f), new(1.4f, -1.15f, 0.3f), 0.24f, 0.2f);
            });
            s.Block(body, new(0, -0.95f, 0), 1.8f, 1.55f, 1, 0.16f);
            s.Block(dark, new(0, -0.5f, 0.5f), 0.9f, 0.55f, 0.16f, 0.05f);
            s.Block(pale, new(0, 0.65f, 0.05f), 1, 0.8f, 0.8f, 0.12f);
            s.Block(ink, new(0, 0.92f, 0.42f), 0.76f, 0.24f, 0.2f, 0.04f);
            // The antenna stands outside Both on purpose of shape: there is one, on one side of
            // the head.
            s.Limb(ink, new(0.3f, 1.4f, 0), new(0.42f, 2, 0), 0.07f, 0.07f, 6);
        },
        ["chess"] = (s, body, pale, dark, ink) =>
        {
            s.Loft(dark, 12, new(-1.8f, 1.05f, 1.05f), new(-1.45f, 1, 1), new(-1.25f, 0.7f, 0.7f));
            s.Loft(body, 12, new(-1.25f, 0.72f, 0.72f), new(0.1f, 0.34f, 0.34f), new(0.3f, 0.32f, 0.32f));
            s.Loft(pale, 12, new(0.25f, 0.66f, 0.66f), new(0.45f, 0.66f, 0.66f));
            // The head's lowest point, 1.05 - 0.7 = 0.35, rests within the collar, which spans
            // 0.25 to 0.45.
            s.Ball(body, new(0, 1.05f, 0), 0.68f, 0.7f, 0.68f, 12);
        },
        ["coil"] = (s, body, pale, dark, ink) =>
        {
            // The share t runs from 0 to 1 over 41 points and makes four turns, so ten steps, 36
            // degrees each, form one turn. Fewer points would make the wire look angular. Height
            // rises evenly from -1.3 to 1.3, and the depth of 0.5 flattens the coil.
            s.Horn(body, 0.17f, 0.17f, [.. Enumerable.Range(0, 41).Select(i => i / 40f).Select(t => new Vector3(MathF.Cos(t * 4 * MathF.Tau) * 0.95f, t * 2.6f - 1.3f, MathF.Sin(t * 4 * MathF.Tau) * 0.5f))]);
            // The two plates end at -1.38 and begin at 1.35, close enough for the wire's thickness
            // of 0.17 to touch them.
            foreach (var y in new[] { -1.7f, 1.35f }) s.Block(dark, new(0, y, 0), 2.3f, 0.32f, 1, 0.08f);
        },
        ["jester"] = (s, body, pale, dark, ink) =>
        {
            // A jester's cap, with a bell on each of its horns.
            foreach (var (side, paint) in new[] { (-1f, body), (1f, pale) })
            {
                // The side multiplies x only, so one set of points serves both horns, while the
                // pair also carries each horn's own paint.
                s.Horn(paint, 0.55f, 0.12f, new(side * 0.35f, -0.7f, 0), new(side * 0.75f, 0.45f, 0), new(side * 1.3f, 0.85f, 0), new(side * 1.75f, 0.2f, 0));
                s.Ball(dark, new(side * 1.78f, -0.1f, 0), 0.28f, 0.28f, 0.28f, 8);
            }
            s.Horn(dark, 0.5f, 0.12f, new(0, -0.6f, 0.1f), new(0, 0.75f, 0.1f), new(0.1f, 1.5f, 0.1f));
            s.Ball(pale, new(0.12f, 1.75f, 0.1f), 0.28f, 0.28f, 0.28f, 8);
            s.Block(ink, new(0, -1.25f, 0), 1.7f, 0.42f, 0.95f, 0.1f);
        },
        ["halves"] = (s, body, pale, dark, ink) =>
        {
            s.Both(side =>
            {
                // The side that Both passes is positive for one half and not for the other, which
                // is how the halves get different paints. No point has x below 0.3, so a gap of
                // about 0.6 stays open between them.
                s.Plate(side > 0 ? body : pale, 0.4f, 0.3f, 0.06f, new(0.35f, -1.4f), new(1.15f, -1.1f), new(1.65f, -0.1f), new(1.35f, 0.95f), new(0.55f, 1.45f), new(0.8f, 0.75f), new(0.3f, 0.2f), new(0.75f, -0.5f));
            });
        },
        ["cloud"] = (s, body, pale, dark, ink) =>
        {
            // The middle puff, known by its exact zero, is brought forward by 0.25 so that its
            // pale paint is not hidden by its larger neighbours.
            foreach (var (x, y, r) in new[] { (-1.15f, -0.25f, 0.7f), (1.15f, -0.2f, 0.72f), (-0.5f, 0.4f, 0.85f), (0.55f, 0.5f, 0.8f), (0f, -0.35f, 0.9f) }) s.Ball(x == 0
                ? pale : body, new(x, y, x == 0 ? 0.25f : 0), r, r * 0.85f, 0.55f, 10);
            foreach (var x in new[] { -0.95f, 0f, 0.95f }) s.Ball(dark, new(x, -1.45f, 0), 0.2f, 0.32f, 0.2f, 8);
        },
        ["anchor"] = (s, body, pale, dark, ink) =>
        {
            s.Limb(body, new(0, -1.5f, 0), new(0, 1.1f, 0), 0.2f, 0.18f);
            // The ring is centred at 1.5, so its lowest point, 1.12, meets the top of the shank at
            // 1.1. Thirteen points over twelve steps close it.
            s.Horn(body, 0.16f, 0.16f, [.. Enumerable.Range(0, 13).Select(i => new Vector3(Around(i / 12f, 0.38f), 0) + new Vector3(0, 1.5f, 0))]);
            s.Limb(dark, new(-0.85f, 0.7f, 0), new(0.85f, 0.7f, 0), 0.16f, 0.16f);
            s.Both(_ =>
            {
                s.Horn(body, 0.26f, 0.2f, new(0, -1.55f, 0), new(0.8f, -1.35f, 0), new(1.35f, -0.6f, 0));
                s.Plate(pale, 0.3f, 0.2f, 0.04f, new(0.85f, -0.6f), new(1.75f, -0.75f), new(1.5f, 0.25f));
            });
        },
        ["can"] = (s, body, pale, dark, ink) =>
        {
            // A can whose lid stands open.
            s.Loft(body, 14, new(-1.6f, 0.95f, 0.85f), new(0.5f, 0.95f, 0.85f));
            // Each value is the lower edge of a rim 0.2 tall. The rims are wider than both the can
            // and its label, so they stand out from them.
            foreach (var y in new[] { -1.62f, 0.42f }) s.Loft(dark, 14, new(y, 1.03f, 0.92f), new(y + 0.2f, 1.03f, 0.92f));
            s.Loft(pale, 14, new(-1, 0.98f, 0.88f), new(-0.2f, 0.98f, 0.88f));
            // Alternating radii of 0.98 and 0.82 give the lid a jagged edge of seven points, as if
            // cut open. An odd number of points would put two equal radii next to each other.
            using (s.At(new(0.35f, 1.35f, -0.3f), roll: -18)) s.Plate(pale, 0.14f, 0.3f, 0.03f, [.. Enumerable.Range(0, 14).Select(i => Around(i / 14f, i % 2 == 0 ? 0.98f : 0.82f))]);
        },
        ["incurable"] = (s, body, pale, dark, ink) =>
        {
            Build(s, "cross", body, pale, dark, ink);
            // The stroke must stay in front of the borrowed cross, hence the depth of 0.45.
            using (s.At(new(0, 0, 0.45f))) s.Limb(ink, new(-1.6f, -1.6f, 0), new(1.6f, 1.6f, 0), 0.2f, 0.2f);
        },
        ["crusade"] = (s, body, pale, dark, ink) =>
        {
            // A flag whose pole is a sword.
            using (s.At(new(-0.75f, 0.1f, 0), scale: 1.15f)) Build(s, "sword", pale, pale, dark, ink);
            // The flag starts at x -0.5, within the blade, whose edge lies near -0.39 after
            // scaling. The point at 1.45 between two at 1.9 cuts the notch at its free end.
            s.Slab(body, dark, 0.14f, 0.04f, new(-0.5f, -0.35f), new(1.9f, -0.1f), new(1.45f, 0.5f), new(1.9f, 1.15f), new(-0.5f, 1.25f));
            // The crossbar starts at 0, the middle of the upright, which spans -0.55 to 0.55, so
            // it sits in the upper half.
            using (s.At(new(0.45f, 0.45f, 0.16f))) { s.Block(pale, new(0, -0.55f, 0), 0.2f, 1.1f, 0.1f, 0.02f); s.Block(pale, new(0, 0, 0), 0.8f, 0.2f, 0.1f, 0.02f); }
        },
        ["halo"] = (s, body, pale, dark, ink) =>
        {
            // Squeezing the height to 0.35 turns the circle into a ring seen at a slant. Its
            // lowest point is about 1.4, above the lowered wings, which end at 1.15.
            s.Horn(pale, 0.16f, 0.16f, [.. Enumerable.Range(0, 17).Select(i => Around(i / 16f, 0.85f)).Select(at => new Vector3(at.X, 1.7f + at.Y * 0.35f, 0))]);
            using (s.At(new(0, -0.35f, 0))) Build(s, "wings", body, pale, dark, ink);
        },
        ["despair"] = (s, body, pale, dark, ink) =>
        {
            // A weeping mask.
            s.Plate(body, 0.4f, 0.25f, 0.08f, new(0, -1.75f), new(0.8f, -1.3f), new(1.15f, -0.2f), new(1.1f, 1.1f), new(0.5f, 1.6f), new(-0.5f, 1.6f), new(-1.1f, 1.1f), new(-1.15f, -0.2f), new(-0.8f, -1.3f));
            // The mask is a thick plate, so its features need this step forward to appear on its
            // face.
            using (s.At(new(0, 0, 0.28f)))
            {
                s.Both(_ =>
                {
                    s.Plate(ink, 0.14f, 0.1f, 0, new(0.2f, 0.55f), new(0.85f, 0.1f), new(0.9f, 0.35f), new(0.35f, 0.95f));
                    s.Ball(pale, new(0.6f, -0.4f, 0.04f), 0.15f, 0.3f, 0.1f, 8);
                });
                // The corners of the mouth at -1.15 lie below its middle, -0.7 to -0.45, and this
                // makes the frown.
                s.Plate(ink, 0.14f, 0.1f, 0, new(-0.55f, -1.15f), new(0, -0.7f), new(0.55f, -1.15f), new(0, -0.45f));
            }
        },
        ["bow"] = (s, body, pale, dark, ink) =>
        {
            s.Horn(body, 0.16f, 0.1f, new(0.6f, 1.9f, 0), new(0.05f, 1.55f, 0), new(-0.65f, 0.75f, 0), new(-0.8f, 0, 0), new(-0.65f, -0.75f, 0), new(0.05f, -1.55f, 0), new(0.6f, -1.9f, 0));
            // Both halves of the string end at the same point, 1.2 on the arrow's line, so the bow
            // looks drawn. Move the two together.
            s.Limb(pale, new(0.55f, 1.85f, 0), new(1.2f, 0, 0), 0.05f, 0.05f, 6);
            s.Limb(pale, new(0.55f, -1.85f, 0), new(1.2f, 0, 0), 0.05f, 0.05f, 6);
            s.Limb(ink, new(1.35f, 0, 0), new(-1.5f, 0, 0), 0.09f, 0.09f, 6);
            s.Plate(pale, 0.18f, 0.2f, 0, new(-2.1f, 0), new(-1.4f, 0.36f), new(-1.4f, -0.36f));
        },
        ["blast"] = (s, body, pale, dark, ink) =>
        {
            // The cloud of an explosion.
            s.Loft(dark, 12, new(-1.8f, 1.25f, 0.8f), new(-1.4f, 0.75f, 0.55f), new(-0.5f, 0.42f, 0.38f), new(0.6f, 0.6f, 0.5f));
            // The middle puff comes forward by 0.35 and hides the place where the side puffs meet
            // the stem.
            foreach (var (x, y, r) in new[] { (-1f, 0.75f, 0.68f), (1f, 0.75f, 0.68f), (-0.5f, 1.3f, 0.72f), (0.5f, 1.3f, 0.72f), (0f, 0.8f, 0.8f) }) s.Ball(x == 0
                ? pale : body, new(x, y, x == 0 ? 0.35f : 0), r, r * 0.9f, 0.6f, 10);
            foreach (var (x, r) in new[] { (-1f, 0.42f), (1f, 0.42f), (0f, 0.5f) }) s.Ball(body, new(x, -1.6f, 0.2f), r, r * 0.8f, 0.4f, 8);
        },
        ["shout"] = (s, body, pale, dark, ink) =>
        {
            // The second point, at -1.85, is the tail of the speech bubble; the rest of the
            // outline stays at or above -1.1.
            s.Slab(pale, body, 0.24f, 0.06f, new(-0.75f, -1.1f), new(-1, -1.85f), new(-0.1f, -1.1f), new(1, -1.1f), new(1.6f, -0.55f), new(1.6f, 0.95f), new(1, 1.5f), new(-1, 1.5f), new(-1.6f, 0.95f),
                new(-1.6f, -0.55f), new(-1.1f, -1.1f));
            using (s.At(new(0, 0, 0.24f)))
            {
                s.Plate(ink, 0.16f, 0.1f, 0, new(-0.13f, -0.15f), new(0.13f, -0.15f), new(0.27f, 1.15f), new(-0.27f, 1.15f));
                s.Ball(ink, new(0, -0.55f, 0), 0.22f, 0.22f, 0.14f, 8);
            }
        },
        ["troops"] = (s, body, pale, dark, ink) =>
        {
            foreach (var (x, y, z) in new[] { (-1.1f, 0.25f, -0.25f), (1.1f, 0.25f, -0.25f), (0f, -0.15f, 0.25f) })
                using (s.At(new(x, y, z)))
                {
                    // The middle figure stands lower and nearer and gets brighter paints than the
                    // two behind, so that the three do not run together.
                    s.Plate(x == 0 ? body : dark, 0.36f, 0.3f, 0.1f, new(-0.85f, -1.6f), new(0.85f, -1.6f), new(0.75f, -0.4f), new(0.35f, -0.05f), new(-0.35f, -0.05f), new(-0.75f, -0.4f));
                    s.Ball(x == 0 ? pale : body, new(0, 0.5f, 0), 0.46f, 0.5f, 0.4f, 10);
                }
        },
        ["turtle"] = (s, body, pale, dark, ink) =>
        {
            s.Both(_ => { s.Ball(pale, new(1.05f, 0.85f, 0), 0.42f, 0.34f, 0.25f); s.Ball(pale, new(1, -0.95f, 0), 0.38f, 0.32f, 0.25f); });
            s.Ball(pale, new(0, 1.6f, 0), 0.42f, 0.46f, 0.35f);
            s.Both(_ => s.Ball(ink, new(0.2f, 1.75f, 0.26f), 0.09f, 0.1f, 0.08f, 6));
            s.Ball(dark, default, 1.35f, 1.45f, 0.5f, 12);
            // Six scales surround one, with centres 0.86 to 0.88 apart; at a radius of 0.4 a
            // narrow gap stays between them. The middle scale lies further forward because the
            // shell bulges there, and the others would float at that depth.
            foreach (var (x, y) in new[] { (0f, 0f), (0f, 0.88f), (0f, -0.88f), (0.74f, 0.44f), (-0.74f, 0.44f), (0.74f, -0.44f), (-0.74f, -0.44f) })
                using (s.At(new(x, y, x == 0 && y == 0 ? 0.42f : 0.3f))) s.Plate(body, 0.18f, 0.2f, 0.04f, [.. Enumerable.Range(0, 6).Select(i => Around(i / 6f, 0.4f))]);
        },
        ["rockets"] = (s, body, pale, dark, ink) =>
        {
            // Fins stand on the diagonals, so a scaled rocket reaches about 0.52 sideways. At 0.72
            // from the middle the two do not touch.
            foreach (var x in new[] { -0.72f, 0.72f }) using (s.At(new(x, 0, 0), scale: 0.86f)) Build(s, "rocket", body, pale, dark, ink);
        },
        ["wings"] = (s, body, pale, dark, ink) =>
        {
            s.Both(_ =>
            {
                s.Slab(body, dark, 0.2f, 0.05f, new(0.12f, -0.35f), new(0.5f, -1.35f), new(0.8f, -0.85f), new(1.15f, -1.15f), new(1.3f, -0.5f), new(1.7f, -0.6f), new(1.72f, 0.1f), new(2.1f, 0.25f), new(1.95f, 1),
                    new(1.3f, 1.5f), new(0.65f, 1.2f), new(0.2f, 0.5f));
                // The quills spread from one point near the top of the wing to its lower lobes;
                // depth 0.2 lays them on the face.
                foreach (var (x, y) in new[] { (0.55f, -0.95f), (1.12f, -0.75f), (1.6f, -0.2f), (1.9f, 0.45f) }) s.Limb(pale, new(1.2f, 1.1f, 0.2f), new(x, y, 0.2f), 0.17f, 0.1f, 6);
            });
        },
        ["ship"] = (s, body, pale, dark, ink) =>
        {
            s.Loft(body, 8, new(-1.5f, 0.3f, 0.25f, 3), new(-0.6f, 0.46f, 0.36f, 3), new(0.7f, 0.4f, 0.3f, 3), new(1.9f, 0.04f, 0.04f));
            // Dx moves the engine's rings out to 0.7 while their stack still runs along the ship;
            // the plate is the wing beside it.
            s.Both(_ => { s.Plate(dark, 0.18f, 0.2f, 0.02f, new(0.25f, -0.9f), new(1.9f, -1.5f), new(1.75f, -0.8f), new(0.3f, 0.7f)); s.Loft(pale, 8, new(-1.9f, 0.05f, 0.05f, Dx: 0.7f),
                new(-1.3f, 0.2f, 0.2f, Dx: 0.7f), new(-0.7f, 0.2f, 0.2f, Dx: 0.7f)); });
            s.Ball(ink, new(0, 0.6f, 0.24f), 0.2f, 0.45f, 0.2f, 8);
        },
        ["tendril"] = (s, body, pale, dark, ink) =>
        {
            // Five arms stand 72 degrees apart. Odd ones are dark and end 0.4 lower; as five is
            // odd, the last arm and the first are neighbours with the same paint.
            for (var i = 0; i < 5; i++)
                using (s.At(default, yaw: i * 72)) s.Horn(i % 2 == 0
                    ? body : dark, 0.32f, 0.03f, new(0.25f, -1.5f, 0), new(0.95f, -0.6f, 0), new(0.9f, 0.4f, 0.2f), new(0.45f, 1.1f, 0.1f), new(0.75f, 1.75f - i % 2 * 0.4f, -0.1f));
        },
        ["rock"] = (s, body, pale, dark, ink) =>
        {
            // A small different Dx on most rings pushes them off the axis, so the stone looks
            // rough and not turned on a lathe.
            s.Loft(dark, 6, new(-1, 0.5f, 0.45f, Dx: 0.1f), new(-0.45f, 1, 0.9f), new(0.3f, 0.95f, 1, Dx: -0.08f), new(0.85f, 0.5f, 0.55f, Dx: 0.12f));
            s.Loft(body, 6, new(0.45f, 0.9f, 0.92f, Dx: -0.05f), new(0.95f, 0.42f, 0.45f, Dx: 0.1f));
            s.Ball(pale, new(-0.4f, -0.2f, 0.8f), 0.3f, 0.22f, 0.2f, 6);
        },
        ["bolt"] = (s, body, pale, dark, ink) =>
        {
            s.Slab(pale, body, 0.3f, 0.08f, new(-0.15f, -1.9f), new(0.85f, 0.15f), new(0.2f, 0.15f), new(0.75f, 1.8f), new(-0.4f, 1.8f), new(-0.85f, -0.3f), new(-0.15f, -0.3f));
        },
        ["lantern"] = (s, body, pale, dark, ink) =>
        {
            s.Loft(dark, 8, new(-1.1f, 0.62f, 0.62f), new(-0.85f, 0.66f, 0.66f));
            s.Ball(pale, new(0, -0.15f, 0), 0.42f, 0.62f, 0.42f);
            // The posts start at 45 degrees and so leave the light free at the front.
            for (var i = 0; i < 4; i++) using (s.At(default, yaw: i * 90 + 45)) s.Limb(ink, new(0.6f, -0.9f, 0), new(0.52f, 0.6f, 0), 0.07f, 0.07f, 6);
            s.Loft(body, 8, new(0.55f, 0.72f, 0.72f), new(1.05f, 0.14f, 0.14f));
            // The handle's lowest point, 1.3 - 0.3 = 1, lies just within the roof, which ends at
            // 1.05.
            s.Horn(ink, 0.07f, 0.07f, [.. Enumerable.Range(0, 9).Select(k => new Vector3(Around(k / 8f, 0.3f), 0) + new Vector3(0, 1.3f, 0))]);
        },
        ["book"] = (s, body, pale, dark, ink) =>
        {
            s.Both(_ =>
            {
                // Both mirrors the turn as well as the place, so the two covers slant in opposite
                // directions and the book lies open.
                using (s.At(new(0.08f, 0, 0), yaw: -18)) { s.Block(dark, new(0.75f, -1, -0.12f), 1.6f, 2, 0.12f, 0.04f); s.Block(pale, new(0.72f, -0.9f, 0.05f), 1.4f, 1.8f, 0.2f, 0.04f); }
            });
            using (s.At(new(0.75f, 0.05f, 0.5f))) s.Plate(body, 0.1f, 0.3f, 0.02f, Star(0.42f));
        },
        ["shield"] = (s, body, pale, dark, ink) =>
        {
            s.Plate(dark, 0.3f, 0.1f, 0, new(0, -1.6f), new(1, -0.5f), new(1.1f, 1), new(0, 1.4f), new(-1.1f, 1), new(-1, -0.5f));
            // Field and rim have the same shape, but the field is smaller and further forward, so
            // the dark plate shows as a border.
            using (s.At(new(0, 0, 0.12f))) s.Plate(body, 0.24f, 0.1f, 0.1f, new(0, -1.3f), new(0.78f, -0.4f), new(0.86f, 0.82f), new(0, 1.14f), new(-0.86f, 0.82f), new(-0.78f, -0.4f));
            using (s.At(new(0, 0.1f, 0.34f))) s.Plate(pale, 0.14f, 0.3f, 0.03f, Star(0.44f));
        },
        ["bug"] = (s, body, pale, dark, ink) =>
        {
            s.Ball(body, new(0, -0.35f, 0), 0.7f, 0.95f, 0.55f);
            s.Ball(dark, new(0, 0.75f, 0), 0.42f, 0.4f, 0.38f);
            s.Both(_ =>
            {
                // Each pair of legs starts 0.5 below the one before, but the feet drop by 0.55,
                // which spreads them slightly towards the back.
                for (var i = 0; i < 3; i++) s.Horn(ink, 0.11f, 0.03f, new(0.5f, 0.3f - i * 0.5f, 0), new(1.15f, 0.6f - i * 0.5f, 0.2f), new(1.5f, -0.05f - i * 0.55f, 0));
                s.Horn(pale, 0.13f, 0.02f, new(0.2f, 1, 0.1f), new(0.5f, 1.4f, 0.1f), new(0.15f, 1.65f, 0.1f));
            });
        },
        ["flail"] = (s, body, pale, dark, ink) =>
        {
            s.Ball(body, new(0, 1.1f, 0), 0.62f, 0.62f, 0.62f);
            // Spikes begin at 0.5, inside the ball's radius of 0.62. The scope sits at the ball's
            // centre, so the roll swings them round the ball and not round the whole flail.
            for (var i = 0; i < 6; i++) using (s.At(new(0, 1.1f, 0), roll: i * 60)) s.Loft(pale, 6, new(0.5f, 0.2f, 0.2f), new(1.05f, 0.02f, 0.02f));
            for (var i = 0; i < 3; i++) s.Ball(dark, new(0, 0.35f - i * 0.32f, 0), 0.15f, 0.2f, 0.15f, 6);
            s.Limb(ink, new(0, -0.7f, 0), new(0, -1.9f, 0), 0.14f, 0.13f);
        },
        ["saw"] = (s, body, pale, dark, ink) =>
        {
            // Even points are pushed 0.7 of a step ahead, so tips fall at 0.7, 2.7, 4.7 and
            // valleys at 1, 3, 5. Each tooth thus has a short steep side and a long slope, as on a
            // real saw blade; without the shift it would be a star.
            s.Plate(body, 0.2f, 0.15f, 0, [.. Enumerable.Range(0, 24).Select(i => Around((i + (i % 2 == 0 ? 0.7f : 0)) / 24f, i % 2 == 0 ? 1.55f : 1.1f))]);
            using (s.At(new(0, 0, 0.08f))) s.Plate(dark, 0.2f, 0.1f, 0, [.. Enumerable.Range(0, 10).Select(i => Around(i / 10f, 0.6f))]);
            using (s.At(new(0, 0, 0.16f))) s.Plate(pale, 0.2f, 0.2f, 0, [.. Enumerable.Range(0, 8).Select(i => Around(i / 8f, 0.25f))]);
        },
        ["sun"] = (s, body, pale, dark, ink) =>
        {
            // Odd points are valleys at 0.85. Of the even ones, those divisible by four are long
            // rays at 1.8 and the others short ones at 1.3, so six long and six short rays
            // alternate.
            s.Plate(body, 0.24f, 0.2f, 0.05f, [.. Enumerable.Range(0, 24).Select(i => Around(i / 24f, i % 2 == 1 ? 0.85f : i % 4 == 0 ? 1.8f : 1.3f))]);
            s.Ball(pale, new(0, 0, 0.1f), 0.62f, 0.62f, 0.4f, 12);
        },
        ["crystal"] = (s, body, pale, dark, ink) =>
        {
            // Each crystal starts at 0.6 of its width and is widest at 0.6 of its height, unlike
            // the icicles, which only narrow.
            foreach (var (x, tall, lean, wide) in new[] { (0f, 3.2f, 0, 0.5f), (-0.6f, 2.1f, 20, 0.36f), (0.62f, 2.3f, -18, 0.38f) })
                using (s.At(new(x, -1.4f, 0), roll: lean)) s.Loft(x == 0 ? pale : body, 6, new(0, wide * 0.6f, wide * 0.6f), new(tall * 0.6f, wide, wide), new(tall, 0.02f, 0.02f));
        },
        ["mask"] = (s, body, pale, dark, ink) =>
        {
            s.Plate(body, 0.4f, 0.25f, 0.08f, new(0, -1.7f), new(0.75f, -0.9f), new(1.1f, 0.5f), new(0.85f, 1.5f), new(0, 1.1f), new(-0.85f, 1.5f), new(-1.1f, 0.5f), new(-0.75f, -0.9f));
            s.Both(_ => { using (s.At(new(0, 0, 0.28f))) s.Plate(ink, 0.14f, 0.1f, 0, new(0.16f, 0.1f), new(0.5f, -0.02f), new(0.85f, 0.55f), new(0.4f, 0.4f)); });
            using (s.At(new(0, 0, 0.28f))) { s.Plate(ink, 0.14f, 0.1f, 0, new(-0.5f, -0.55f), new(0, -0.95f), new(0.5f, -0.55f), new(0, -0.7f)); s.Plate(pale, 0.16f, 0.3f, 0.02f, new(0, 0.5f), new(0.2f, 0.75f),
                new(0, 1), new(-0.2f, 0.75f)); }
        },
        ["chalice"] = (s, body, pale, dark, ink) =>
        {
            s.Loft(body, 12, new(-1.7f, 0.75f, 0.75f), new(-1.5f, 0.7f, 0.7f), new(-1.3f, 0.2f, 0.2f), new(-0.5f, 0.17f, 0.17f), new(-0.2f, 0.55f, 0.55f), new(0.4f, 0.95f, 0.95f), new(1.2f, 1, 1));
            s.Ball(dark, new(0, -0.9f, 0), 0.32f, 0.24f, 0.32f, 8);
            // The ball is flat and its radius of 0.86 stays inside the rim's 1, so it looks like a
            // filling.
            s.Ball(pale, new(0, 1.2f, 0), 0.86f, 0.26f, 0.86f);
        },
        ["crown"] = (s, body, pale, dark, ink) =>
        {
            s.Slab(body, dark, 0.3f, 0.08f, new(-1.1f, -1), new(1.1f, -1), new(1.5f, 0.95f), new(0.65f, 0), new(0, 1.4f), new(-0.65f, 0), new(-1.5f, 0.95f));
            s.Block(dark, new(0, -1.1f, 0.1f), 2.3f, 0.36f, 0.6f, 0.06f);
            // Three gems sit on the points. The one with negative y belongs to the band and is
            // moved forward by 0.3, or the band would hide it.
            foreach (var (x, y) in new[] { (0f, 1.5f), (-1.52f, 1.05f), (1.52f, 1.05f), (0f, -0.3f) }) s.Ball(pale, new(x, y, y < 0 ? 0.3f : 0), 0.22f, 0.22f, 0.22f, 8);
        },
        ["twister"] = (s, body, pale, dark, ink) =>
        {
            // The camera looks down at the wide top of the whirlwind, and the unit stands inside.
            foreach (var (paint, from) in new[] { (body, 0f), (pale, 0.33f), (dark, 0.66f) })
                s.Horn(paint, 0.06f, 0.17f,
                    [.. Enumerable.Range(0, 40).Select(i => i / 39f)
                        .Select(t => new Vector3(MathF.Cos((t * 2.5f + from) * MathF.Tau) * (0.12f + 0.95f * t * t), 3.3f * t - 1.7f, MathF.Sin((t * 2.5f + from) * MathF.Tau) * (0.12f + 0.95f * t * t)))]);
        },
        ["snow"] = (s, body, pale, dark, ink) =>
        {
            // The roll carries the arm and its two twigs together, so one arm is described and
            // repeated every 60 degrees.
            for (var i = 0; i < 6; i++)
                using (s.At(default, roll: i * 60))
                {
                    s.Limb(pale, default, new(0, 1.7f, 0), 0.17f, 0.12f, 6);
                    s.Both(_ => s.Limb(body, new(0, 0.85f, 0), new(0.48f, 1.35f, 0), 0.13f, 0.1f, 6));
                }
            s.Ball(body, default, 0.36f, 0.36f, 0.3f, 8);
        },
        ["egg"] = (s, body, pale, dark, ink) =>
        {
            s.Loft(body, 12, new(-1.3f, 0.3f, 0.3f), new(-1.1f, 0.65f, 0.65f), new(-0.4f, 0.95f, 0.95f), new(0.4f, 0.8f, 0.8f), new(1.05f, 0.45f, 0.45f), new(1.35f, 0.12f, 0.12f));
            foreach (var (x, y, z, r) in new[] { (-0.4f, -0.5f, 0.72f, 0.24f), (0.42f, 0, 0.7f, 0.2f), (-0.15f, 0.6f, 0.6f, 0.17f), (0.2f, -0.9f, 0.66f, 0.15f) }) s.Ball(pale, new(x, y, z), r, r, 0.16f, 8);
        },
        ["web"] = (s, body, pale, dark, ink) =>
        {
            // Each strand runs through the centre, so four of them, 45 degrees apart, make eight
            // spokes.
            for (var i = 0; i < 4; i++) using (s.At(default, roll: i * 45)) s.Limb(body, new(0, -1.75f, 0), new(0, 1.75f, 0), 0.08f, 0.08f, 6);
            // Even points keep the full radius and odd ones are drawn in to 0.82 of it, so the
            // thread sags between its corners, which are 45 degrees apart like the spokes. Point
            // 16 falls on point 0 and closes the ring.
            foreach (var radius in new[] { 0.55f, 1.05f, 1.55f }) s.Horn(pale, 0.09f, 0.09f, [.. Enumerable.Range(0, 17).Select(i => new Vector3(Around(i / 16f, i % 2 == 0 ? radius : radius * 0.82f), 0))]);
        },
        ["laurel"] = (s, body, pale, dark, ink) =>
        {
            s.Both(_ =>
            {
                for (var i = 0; i < 14; i++)
                {
                    // The division is between whole numbers, so leaves 0 and 1 share a place, then
                    // 2 and 3, up to a share of 0.85 for the last pair. Writing 2f would break up
                    // the pairs.
                    var share = 0.52f + i / 2 * 0.055f;
                    // The roll follows the leaf's place on the circle; the 32 degrees either way
                    // open the two leaves of a pair like a V.
                    using (s.At(new(Around(share, 1.35f), 0), roll: share * 360 + 90 + (i % 2 == 0 ? 32 : -32)))
                    s.Plate(i % 2 == 0 ? body : pale, 0.14f, 0.3f, 0.04f, new(0, -0.05f), new(0.24f, 0.35f), new(0, 0.9f), new(-0.24f, 0.35f));
                }
            });
            s.Plate(pale, 0.2f, 0.3f, 0.05f, Star(0.7f));
        },
        ["leaf"] = (s, body, pale, dark, ink) =>
        {
            s.Plate(body, 0.18f, 0.35f, 0.06f, new(0, -1), new(0.72f, -0.35f), new(0.85f, 0.45f), new(0.45f, 1.2f), new(0, 1.9f), new(-0.45f, 1.2f), new(-0.85f, 0.45f), new(-0.72f, -0.35f));
            s.Limb(dark, new(0, -1.8f, 0.1f), new(0, 1.5f, 0.14f), 0.1f, 0.04f, 6);
            // Each vein rises 0.45 from the middle rib outwards and starts 0.55 above the one
            // before.
            s.Both(_ => { for (var i = 0; i < 3; i++) s.Limb(pale, new(0, i * 0.55f - 0.55f, 0.14f), new(0.5f, i * 0.55f - 0.1f, 0.12f), 0.06f, 0.03f, 6); });
        },
        ["barrel"] = (s, body, pale, dark, ink) =>
        {
            s.Loft(body, 12, new(-1.25f, 0.7f, 0.7f), new(-0.5f, 0.95f, 0.95f), new(0.5f, 0.95f, 0.95f), new(1.25f, 0.7f, 0.7f));
            // The hoops are wider than the staves at their heights. The lower one starts at 0.93,
            // where the barrel measures about 0.83.
            foreach (var y in new[] { -0.85f, 0.65f }) s.Loft(ink, 12, new(y, 0.93f, 0.93f), new(y + 0.24f, 0.96f, 0.96f));
            s.Ball(pale, new(0, 0, 0.92f), 0.2f, 0.2f, 0.12f, 8);
        },
        ["fish"] = (s, body, pale, dark, ink) =>
        {
            s.Loft(body, 10, new(-0.9f, 0.12f, 0.1f), new(-0.3f, 0.62f, 0.5f), new(0.5f, 0.75f, 0.6f), new(1.15f, 0.45f, 0.4f), new(1.4f, 0.1f, 0.1f));
            s.Plate(dark, 0.14f, 0.2f, 0.02f, new(0, -0.75f), new(0.75f, -1.6f), new(0, -1.35f), new(-0.75f, -1.6f));
            s.Both(_ => { s.Horn(pale, 0.16f, 0.02f, new(0.6f, 0.3f, 0), new(1.2f, 0.15f, 0), new(1.35f, -0.25f, 0)); s.Ball(ink, new(0.3f, 0.85f, 0.42f), 0.13f, 0.13f, 0.1f, 6); });
        },
        ["spore"] = (s, body, pale, dark, ink) =>
        {
            s.Ball(body, new(0, 0, 0), 0.85f, 0.85f, 0.85f, 12);
            foreach (var (x, y, z) in new[] { (0.75f, 0.5f, 0.35f), (-0.75f, 0.45f, 0.4f), (0, 1, 0.3f), (0.45f, -0.75f, 0.45f), (-0.5f, -0.7f, 0.45f), (0, 0.1f, 0.95f) }) s.Ball(pale, new(x, y, z), 0.3f, 0.3f, 0.3f,
                8);
        },
        ["crow"] = (s, body, pale, dark, ink) =>
        {
            s.Loft(ink, 8, new(-1.1f, 0.1f, 0.1f), new(-0.4f, 0.4f, 0.34f), new(0.5f, 0.42f, 0.36f), new(0.9f, 0.3f, 0.3f), new(1.2f, 0.1f, 0.1f));
            // The beak starts at 1.1, inside the head, which ends at 1.2.
            s.Loft(pale, 6, new(1.1f, 0.12f, 0.12f), new(1.6f, 0.01f, 0.01f));
            s.Both(_ => { s.Plate(body, 0.12f, 0.24f, 0.03f, new(0.2f, -0.3f), new(1.1f, -0.7f), new(1.9f, -0.2f), new(1.3f, 0.45f), new(0.2f, 0.5f)); s.Plate(dark, 0.1f, 0.2f, 0, new(0, -0.9f), new(0.5f, -1.6f),
                new(0.1f, -1.4f)); });
        },
        ["moon"] = (s, body, pale, dark, ink) =>
        {
            // The outline is one closed loop: the outer arc goes one way, then the smaller arc,
            // moved aside by 0.55, comes back with falling shares from 0.53 to about 0. If both
            // ran the same way, the outline would cross itself.
            s.Plate(body, 0.34f, 0.3f, 0.06f,
                [.. Enumerable.Range(0, 11).Select(i => Around(i / 16f - 0.06f, 1.6f)), .. Enumerable.Range(0, 9).Select(i => Around(0.53f - i / 15f, 1.15f) + new Vector2(0.55f, 0.1f))]);
            using (s.At(new(0.75f, 0.25f, 0.1f))) s.Plate(pale, 0.2f, 0.3f, 0.03f, Star(0.45f));
        },
        ["cage"] = (s, body, pale, dark, ink) =>
        {
            // The floor's upper face at -1.48 must equal foot in BuildBars, or the bars hover over
            // it or pierce it.
            s.Loft(dark, 20, new(-1.6f, 1.2f, 1.2f), new(-1.48f, 1.2f, 1.2f));
            BuildBars(s, body, pale);
        },
        ["star"] = (s, body, pale, dark, ink) =>
        {
            s.Plate(body, 0.34f, 0.3f, 0.06f, Star(1.7f));
            using (s.At(new(0, 0, 0.2f))) s.Plate(pale, 0.24f, 0.3f, 0.04f, Star(0.95f));
        },
        ["dagger"] = (s, body, pale, dark, ink) =>
        {
            // The daggers lean opposite ways and lie 0.28 apart in depth. The blades are 0.16
            // thick, so one passes in front of the other without cutting through it.
            foreach (var lean in new[] { -32, 32 })
                using (s.At(new(0, -0.1f, lean > 0 ? 0.14f : -0.14f), roll: lean))
                {
                    s.Plate(lean > 0 ? pale : body, 0.16f, 0.35f, 0.06f, new(-0.3f, -0.35f), new(0.3f, -0.35f), new(0.26f, 0.7f), new(0, 1.6f), new(-0.26f, 0.7f));
                    s.Block(dark, new(0, -0.5f, 0), 0.95f, 0.2f, 0.3f, 0.05f);
                    s.Limb(ink, new(0, -0.5f, 0), new(0, -1.25f, 0), 0.14f, 0.12f);
                }
        },
        ["hook"] = (s, body, pale, dark, ink) =>
        {
            s.Limb(dark, new(0, -1.3f, 0), new(0, 0.2f, 0), 0.17f, 0.17f);
            s.Both(_ => s.Horn(body, 0.24f, 0.03f, new(0, 0.1f, 0), new(0.35f, 0.95f, 0), new(0.95f, 1.15f, 0), new(1.4f, 0.6f, 0), new(1.25f, -0.2f, 0)));
            s.Ball(pale, new(0, 0.35f, 0), 0.3f, 0.3f, 0.3f, 8);
            // The eye's top, -1.55 + 0.32 = -1.23, reaches over the shaft's end at -1.3. Ten
            // points over nine steps close it.
            s.Horn(pale, 0.1f, 0.1f, [.. Enumerable.Range(0, 10).Select(i => new Vector3(Around(i / 9f, 0.32f), 0) + new Vector3(0, -1.55f, 0))]);
        },
        ["flame"] = (s, body, pale, dark, ink) =>
        {
            // The shifts of 0.1, -0.15 and 0.1 bend the flame to and fro as it rises.
            s.Loft(body, 8, new(-1.2f, 0.4f, 0.35f), new(-0.6f, 0.95f, 0.7f), new(0.1f, 0.8f, 0.6f, Dx: 0.1f), new(0.9f, 0.34f, 0.3f, Dx: -0.15f), new(1.8f, 0.02f, 0.02f, Dx: 0.1f));
            // The side is used in the height, so one tongue ends at 0.9 and the other at 0.5,
            // which keeps the fire from looking mirrored.
            s.Both(side => s.Horn(dark, 0.36f, 0.02f, new(0.55f, -0.7f, 0), new(0.95f, 0, 0), new(0.85f, 0.7f + side * 0.2f, 0)));
            using (s.At(new(0, -0.2f, 0.42f))) s.Loft(pale, 8, new(-0.75f, 0.25f, 0.25f), new(-0.3f, 0.5f, 0.4f), new(0.9f, 0.02f, 0.02f));
        },
    };

    /// <summary>Builds a birdcage without its floor. Its bars stand at both sides and behind, and its top lies behind the captive's head, so that none crosses the captive.</summary>
    internal static void BuildBars(Solid s, Paint body, Paint pale)
    {
        // The bars stand on foot, rise straight to shoulder and then curve to top. There they meet
        // on the middle line, set back by 0.5 so as to lie behind the captive.
        const float foot = -1.48f, shoulder = 0.1f, top = 1.1f, back = 0.5f, radius = 1.1f;
        // The bars behind lean in early, or they would rise above the dome as seen from above.
        foreach (var (angle, lean) in new[] { (84, 0.72f), (140, 1.4f) })
            s.Both(_ =>
            {
                // The sine goes to x and the cosine to z, so 0 degrees is the front, 90 the side
                // and 180 the back. At 84 the bar stands almost exactly beside the captive; at 140
                // it is behind, at z about -0.84.
                var (x, z) = MathF.SinCos(angle * MathF.PI / 180);
                // Gives a point on a bar at height up. With far = 1 it lies on the floor's circle;
                // with far = 0 it is the common meeting point at x 0, z -0.5; values between blend
                // the two.
                Vector3 Rib(float up, float far) => new(radius * far * x, up, radius * far * z - back * (1 - far));
                // Nine steps cover a quarter turn: the sine lifts the bar and the cosine, raised
                // to lean, draws it in. Halfway, at height 0.81, a lean of 0.72 leaves 0.78 of the
                // way out and 1.4 leaves 0.62, so the rear bars lean in sooner. The cosine of a
                // quarter turn can come out a hair below zero, and a broken power of that is not a
                // number, hence the Max.
                s.Horn(body, 0.058f, 0.058f, [Rib(foot, 1), .. Enumerable.Range(0, 9).Select(i => MathF.SinCos(i * MathF.PI / 16)).Select(way => Rib(shoulder + (top - shoulder) * way.Sin, MathF.Pow(MathF.Max(way.Cos, 0), lean)))]);
            });
        // The circle's second coordinate goes to depth, so this hoop lies flat and ties the feet
        // of the bars together.
        s.Horn(pale, 0.08f, 0.08f, [.. Enumerable.Range(0, 25).Select(i => Around(i / 24f, radius)).Select(at => new Vector3(at.X, foot, at.Y))]);
        s.Ball(pale, new(0, top, -back), 0.17f, 0.1f, 0.17f, 8);
        // The ring is centred 0.24 above the dome, so its lowest point at 1.14 dips into the knob,
        // which ends at 1.2.
        s.Horn(pale, 0.06f, 0.06f, [.. Enumerable.Range(0, 13).Select(i => new Vector3(Around(i / 12f, 0.2f), -back) + new Vector3(0, top + 0.24f, 0))]);
    }
}
