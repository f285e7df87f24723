/*
 * Fills a second table of named pictures, with functions of the same form as those in Ideas. Each
 * adds fixed shapes to the Solid s, largely in the paints kept here, so the caller's colours often
 * have little or no effect. Bigger subjects are put together from other pictures through Build,
 * inside a place that At opens and using closes. Both mirrors at x = 0, so a pair that stands
 * around another middle is looped over instead. Draw joins points with straight limbs for signs
 * that look written.
 */
using Engine;

namespace Art;

// More pictures of whole names: people, beasts and other things that no single weapon stands for.
public static partial class PropArt
{
    /// <summary>
    /// Pictures also hand these to Build in place of body, pale, dark and ink, which is how the
    /// same ghost comes out ivory in soul, hunter and lament. A changed colour therefore shows in
    /// each picture that names the field, also in parts built elsewhere.
    /// </summary>
    private static readonly Paint _metal = new(Color.Rgb(0x8C9DB2), 0.4f, 0.05f), _golden = new(Color.Rgb(0xFFC23D), 0.4f, 0.6f), _mane = new(Color.Rgb(0xB4521C), 0.2f, 0.4f), _fur = new(Color.Rgb(0xE39A4A), 0.2f, 0.45f),
        _ivory = new(Color.Rgb(0xFFF4DA), 0.3f, 0.75f), _coal = new(Color.Rgb(0x14101C), 0.1f, 0.1f), _scarlet = new(Color.Rgb(0xF23A2E), 0.3f, 0.6f), _skin = new(Color.Rgb(0xF0B48A), 0.2f, 0.45f),
        _moss = new(Color.Rgb(0x7DB84A), 0.2f, 0.45f), _soil = new(Color.Rgb(0x8A5A38), 0.1f, 0.35f), _smoke = new(Color.Rgb(0xFFB05A), 0.1f, 0.5f), _tear = new(Color.Rgb(0x66C8FF), 0.5f, 0.8f), _violet = new(Color.Rgb(0x9A5CE0), 0.3f, 0.5f);

    /// <summary>
    /// Each read builds the table again, as with Ideas, and a repeated name replaces the earlier
    /// entry without an error. Many functions use none of the four paints they get; the parameters
    /// stay because an entry has to fit Maker.
    /// </summary>
    private static Dictionary<string, Maker> Legends => new()
    {
        ["lionhelm"] = (s, body, pale, dark, ink) =>
        {
            // A lion in a helmet, which leaves enough of the face to be seen.
            s.Plate(_mane, 0.3f, 0.1f, 0, [.. Enumerable.Range(0, 28).Select(i => Around(i / 28f, i % 2 == 0 ? 2.05f : 1.6f))]);
            // The mane behind this face has 28 points, in turn 2.05 and 1.6 from the middle, which
            // gives 14 tips. The number has to be even, or two long points would meet where the
            // outline closes.
            s.Ball(_fur, new(0, -0.45f, 0.3f), 1.25f, 1.3f, 0.5f, 12);
            s.Both(_ =>
            {
                s.Ball(_ivory, new(0.33f, -1.05f, 0.75f), 0.42f, 0.34f, 0.25f, 8);
                s.Ball(_coal, new(0.52f, -0.25f, 0.8f), 0.2f, 0.22f, 0.12f, 8);
                for (var i = 0; i < 2; i++) s.Limb(_coal, new(0.55f, -1 - i * 0.2f, 1), new(1.35f, -0.9f - i * 0.4f, 0.9f), 0.04f, 0.03f, 6);
            });
            // The nose goes through the whole head. Half of its depth, 1.05, has to pass the front
            // of the muzzle at 0.75 + 0.25 = 1, or it would be swallowed.
            s.Plate(_coal, 2.1f, 0.06f, 0, new(0, -1.05f), new(0.36f, -0.65f), new(-0.36f, -0.65f));
            using (s.At(new(0, 0.45f, 0.45f)))
            {
                // The helmet is measured from its own rim at 0 and lifted by the place. The band
                // comes down to 0.45 - 0.15 = 0.3, and the eyes end at -0.25 + 0.22 = -0.03, so
                // the helmet can sink by about 0.3 before it covers them.
                s.Loft(_metal, 12, new(0, 1.3f, 0.6f), new(0.5f, 1.2f, 0.6f), new(0.95f, 0.75f, 0.5f), new(1.15f, 0.15f, 0.15f));
                s.Block(_golden, new(0, -0.15f, 0.1f), 2.75f, 0.3f, 1.2f, 0.06f);
            }
            s.Horn(_scarlet, 0.3f, 0.12f, new(0, 1.5f, 0.6f), new(0.1f, 2.2f, 0.6f), new(0.8f, 2.3f, 0.6f), new(1.2f, 1.8f, 0.6f));
        },
        ["orders"] = (s, body, pale, dark, ink) =>
        {
            // A sealed order, and a finger that points at it.
            s.Slab(_ivory, _soil, 0.2f, 0.05f, new(-1.95f, -1.7f), new(0.95f, -1.7f), new(0.95f, 1.7f), new(-1.95f, 1.7f));
            foreach (var y in new[] { -1.75f, 1.75f }) s.Limb(_soil, new(-2.15f, y, 0.1f), new(1.15f, y, 0.1f), 0.24f, 0.24f);
            // The writing stops at x 0.2, short of the finger, whose left edge is at 0.95 - 0.34 =
            // 0.61. The last line is at 1.15 - 1.1 = 0.05, above the seal, which ends at -0.85 +
            // 0.52 = -0.33.
            for (var i = 0; i < 3; i++) s.Limb(_coal, new(-1.6f, 1.15f - i * 0.55f, 0.2f), new(0.2f, 1.15f - i * 0.55f, 0.2f), 0.1f, 0.1f, 6);
            s.Ball(_scarlet, new(-1.15f, -0.85f, 0.25f), 0.52f, 0.52f, 0.2f, 10);
            s.Limb(_skin, new(0.95f, -0.6f, 0.75f), new(0.95f, 1.55f, 0.75f), 0.34f, 0.27f);
            s.Block(_skin, new(1.3f, -1.25f, 0.7f), 1.35f, 1.15f, 0.5f, 0.16f);
            // The front of the hand is at 0.7 + 0.5 / 2 = 0.95. These lines between the fingers
            // lie at 0.98, so they just stand out; a thicker hand would hide them.
            for (var i = 0; i < 2; i++) s.Limb(_coal, new(1.35f + i * 0.32f, -0.65f, 0.98f), new(1.35f + i * 0.32f, -0.15f, 0.98f), 0.05f, 0.05f, 6);
            s.Limb(_skin, new(0.75f, -0.95f, 1), new(1.45f, -0.75f, 1), 0.22f, 0.2f);
            s.Block(_violet, new(1.3f, -2.1f, 0.7f), 1.5f, 0.85f, 0.6f, 0.08f);
        },
        ["soul"] = (s, body, pale, dark, ink) =>
        {
            // A soul between teeth.
            using (s.At(new(0, -0.1f, 0.1f), scale: 0.72f)) Build(s, "ghost", _ivory, _ivory, _coal, _coal);
            // The lower jaw is the upper one turned by 180 degrees around the origin. This fits
            // because the jaw and its teeth are symmetrical about x = 0.
            foreach (var roll in new[] { 0, 180 })
                using (s.At(default, roll: roll))
                {
                    s.Slab(_violet, _coal, 0.5f, 0.12f, new(-2, 0.35f), new(-1.4f, 1.15f), new(0, 1.35f), new(1.4f, 1.15f), new(2, 0.35f), new(1.7f, 1.55f), new(0.8f, 2.15f), new(-0.8f, 2.15f), new(-1.7f, 1.55f));
                    // y is near the root of a tooth and y - tall its tip. The tips are at 0.15 for
                    // the outer pair, 0.55 for the next and 0.85 in the middle, which leaves a
                    // rounded opening for the soul. Teeth are 0.6 deep and the jaw 0.5, so they
                    // show in front of it.
                    foreach (var (x, y, tall) in new[] { (-1.5f, 1.05f, 0.9f), (-0.8f, 1.3f, 0.75f), (0, 1.4f, 0.55f), (0.8f, 1.3f, 0.75f), (1.5f, 1.05f, 0.9f) })
                        s.Plate(_ivory, 0.6f, 0.1f, 0, new(x, y - tall), new(x + 0.26f, y + 0.1f), new(x - 0.26f, y + 0.1f));
                }
        },
        ["blades"] = (s, body, pale, dark, ink) =>
        {
            // Swords that meet at their owner's letter.
            foreach (var lean in new[] { -58, 58, -29, 29, 0 })
                using (s.At(new(0, -1.2f, MathF.Abs(lean) * -0.004f), roll: lean))
                using (s.At(new(0, 1.75f, 0), scale: 1.05f)) Build(s, "sword", lean % 2 == 0 ? _metal : body, _ivory, dark, ink);
            // Two nested places make the fan: the inner one lifts a sword by 1.75, and the outer
            // one then turns it around (0, -1.2) instead of its own middle. This disc has to stay
            // near that point to cover the crossing. Swords that lean more lie further back, 58 *
            // -0.004 = -0.23, so they do not cut into each other.
            s.Ball(_coal, new(0, -1.15f, 0.5f), 0.95f, 0.95f, 0.3f, 14);
            // Four points give three strokes, top, diagonal and bottom, which read as a Z. They
            // lie at 0.85, because the disc comes forward to 0.5 + 0.3 = 0.8.
            Draw(s, _golden, 0.15f, new(-0.42f, -0.7f, 0.85f), new(0.42f, -0.7f, 0.85f), new(-0.42f, -1.6f, 0.85f), new(0.42f, -1.6f, 0.85f));
        },
        ["hunter"] = (s, body, pale, dark, ink) =>
        {
            // The ghost of a hunter, with his hat and his bow.
            using (s.At(new(0.55f, -0.45f, 0), scale: 1.08f)) Build(s, "ghost", _ivory, _ivory, _coal, _coal);
            s.Ball(_soil, new(0.55f, 0.85f, 0.35f), 1.35f, 0.22f, 0.6f, 12);
            // The hat follows the ghost by its x of 0.55, here as Dx in each ring and in the brim
            // as the position. Moving the ghost alone would leave the hat behind.
            s.Loft(_soil, 10, new(0.85f, 0.8f, 0.6f, Dx: 0.55f), new(1.5f, 0.6f, 0.5f, Dx: 0.55f), new(1.75f, 0.2f, 0.2f, Dx: 0.55f));
            s.Horn(_scarlet, 0.22f, 0.05f, new(1.1f, 0.95f, 0.8f), new(1.5f, 1.6f, 0.8f), new(1.45f, 2.3f, 0.7f));
            using (s.At(new(-0.75f, -0.6f, 0.9f), scale: 0.78f)) Build(s, "bow", _wood, _ivory, _coal, _coal);
        },
        ["generator"] = (s, body, pale, dark, ink) =>
        {
            foreach (var x in new[] { -0.95f, 0, 0.95f })
            {
                s.Loft(_metal, 10, new(0.6f, 0.3f, 0.3f, Dx: x), new(1.55f, 0.3f, 0.3f, Dx: x));
                // The rings are 0.15 high and 0.3 apart: 0.75 to 0.9, 1.05 to 1.2 and 1.35 to 1.5.
                // That is just within the column, which ends at 1.55, so a fourth ring would need
                // a taller one.
                for (var i = 0; i < 3; i++) s.Loft(_soil, 10, new(0.75f + i * 0.3f, 0.42f, 0.42f, Dx: x), new(0.9f + i * 0.3f, 0.42f, 0.42f, Dx: x));
                s.Ball(_tear, new(x, 1.75f, 0), 0.26f, 0.26f, 0.26f, 8);
            }
            s.Block(_iron, new(0, -1.55f, 0), 3.5f, 2.2f, 1.2f, 0.12f);
            // The vents are centred on the front of the case, at 1.2 / 2 = 0.6, so half of their
            // depth stands out. A deeper case would hide them unless their z grows too.
            s.Both(_ => { s.Block(_coal, new(1.1f, -1.9f, 0), 0.7f, 0.4f, 1.2f, 0.05f); for (var i = 0; i < 4; i++) s.Block(_coal, new(1.3f, -1.2f + i * 0.4f, 0.6f), 0.6f, 0.16f, 0.1f, 0.02f); });
            using (s.At(new(0, -0.45f, 0.7f))) s.Slab(_golden, _coal, 0.2f, 0.04f, new(-0.1f, -0.95f), new(0.6f, 0.15f), new(0.15f, 0.15f), new(0.4f, 0.95f), new(-0.25f, 0.95f), new(-0.55f, -0.15f), new(-0.08f, -0.15f));
        },
        ["vengeance"] = (s, body, pale, dark, ink) =>
        {
            // An angry machine that raises its fists.
            s.Block(_iron, new(0, -2.1f, -0.1f), 2.6f, 1, 0.8f, 0.12f);
            // The body starts at -1.15 while the base goes up to -2.1 + 1 = -1.1. The small
            // overlap avoids a gap, and the mast does the same at the top, from 1.1 into a body
            // that ends at 1.15.
            s.Block(_metal, new(0, -1.15f, 0), 2.2f, 2.3f, 1, 0.16f);
            s.Limb(_coal, new(0, 1.1f, 0), new(0, 1.7f, 0), 0.09f, 0.09f, 6);
            s.Ball(_scarlet, new(0, 1.9f, 0), 0.28f, 0.28f, 0.28f, 8);
            s.Both(_ =>
            {
                s.Limb(_coal, new(1.3f, -1.6f, 0), new(1.75f, 0.2f, 0), 0.2f, 0.2f, 6);
                s.Block(_golden, new(1.72f, 0.15f, 0.1f), 0.85f, 0.85f, 0.7f, 0.12f);
                for (var i = 0; i < 2; i++) s.Limb(_coal, new(1.6f + i * 0.25f, 0.5f, 0.5f), new(1.6f + i * 0.25f, 0.95f, 0.5f), 0.04f, 0.04f, 6);
                // The upper edge drops from 0.7 outside to 0.2 inside, and the brow below has a
                // similar slope, so the mirrored pair frowns. The plate is 1.25 deep because the
                // body is 1, and it has to come out at the front.
                s.Plate(_scarlet, 1.25f, 0.06f, 0, new(0.12f, -0.1f), new(0.95f, -0.1f), new(0.95f, 0.7f), new(0.12f, 0.2f));
                s.Limb(_coal, new(0.08f, 0.28f, 0.65f), new(1.05f, 0.82f, 0.65f), 0.15f, 0.15f, 6);
            });
            s.Block(_coal, new(0, -0.95f, 0.5f), 1.6f, 0.6f, 0.3f, 0.05f);
            // Teeth are 0.2 wide and 0.32 apart, so the dark mouth shows between them. They go
            // from -0.9 to -0.4 in a mouth from -0.95 to -0.35, which leaves 0.05 above and below.
            for (var i = -2; i <= 2; i++) s.Block(_ivory, new(i * 0.32f, -0.9f, 0.68f), 0.2f, 0.5f, 0.12f, 0.02f);
        },
        ["sabretooth"] = (s, body, pale, dark, ink) =>
        {
            s.Both(_ => { s.Plate(_mane, 0.3f, 0.2f, 0.03f, new(0.5f, 0.75f), new(1.4f, 0.6f), new(1.45f, 1.75f)); });
            s.Ball(_fur, new(0, 0.25f, 0), 1.5f, 1.2f, 0.6f, 12);
            s.Ball(_fur, new(0, -0.4f, 0.3f), 0.95f, 0.65f, 0.55f, 12);
            s.Both(_ =>
            {
                s.Plate(_golden, 1.4f, 0.06f, 0, new(0.3f, 0.3f), new(1, 0.5f), new(0.95f, 0.85f));
                s.Limb(_coal, new(0.6f, 0.42f, 0.75f), new(0.72f, 0.65f, 0.75f), 0.08f, 0.08f, 6);
                foreach (var y in new[] { 0.95f, 1.25f }) s.Limb(_mane, new(0.2f, y, 0.55f), new(0.5f, y + 0.1f, 0.45f), 0.1f, 0.05f, 6);
                s.Horn(_ivory, 0.3f, 0.03f, new(0.48f, -0.65f, 0.7f), new(0.6f, -1.4f, 0.75f), new(0.45f, -2.1f, 0.7f));
            });
            // Half of 1.85 is 0.925, which has to pass the front of the muzzle at 0.3 + 0.55 =
            // 0.85.
            s.Plate(_coal, 1.85f, 0.06f, 0, new(0, -0.4f), new(0.35f, 0), new(-0.35f, 0));
            s.Limb(_coal, new(-0.6f, -0.75f, 0.85f), new(0.6f, -0.75f, 0.85f), 0.09f, 0.09f, 6);
        },
        ["lament"] = (s, body, pale, dark, ink) =>
        {
            // A ghost that sings of its grief.
            using (s.At(new(-0.3f, -0.2f, 0), scale: 1.2f)) Build(s, "ghost", _ivory, _ivory, _coal, _coal);
            // The ghost stands at x -0.3, so its two streams of tears are at -0.3 - 0.38 and -0.3
            // + 0.38. Both would mirror them around 0 and miss the face, which is why the places
            // are listed.
            foreach (var x in new[] { -0.68f, 0.08f })
            {
                s.Horn(_tear, 0.1f, 0.22f, new(x, 0.35f, 0.85f), new(x, -0.2f, 0.9f), new(x, -0.75f, 0.9f));
                s.Ball(_tear, new(x, -1.5f, 0.9f), 0.24f, 0.3f, 0.2f, 8);
            }
            // The head of each note is 0.18 to the left of its stem. The beam that follows joins
            // the stems at 1.15 and 1.9, so it repeats these two values and the height of 1.95.
            foreach (var x in new[] { 1.15f, 1.9f })
            {
                s.Ball(_golden, new(x - 0.18f, 0.75f, 0.5f), 0.3f, 0.23f, 0.2f, 8);
                s.Limb(_golden, new(x, 0.75f, 0.5f), new(x, 1.95f, 0.5f), 0.1f, 0.1f, 6);
            }
            s.Limb(_golden, new(1.15f, 1.95f, 0.5f), new(1.9f, 1.95f, 0.5f), 0.17f, 0.17f, 6);
        },
        ["atomizer"] = (s, body, pale, dark, ink) =>
        {
            // A sun with an atom in it.
            for (var i = 0; i < 12; i++) using (s.At(default, roll: i * 30)) s.Plate(_golden, 0.2f, 0.1f, 0, new(-0.36f, 1.3f), new(0.36f, 1.3f), new(0, i % 2 == 0 ? 2.3f : 1.9f));
            // The twelve rays, 30 degrees apart, start 1.3 from the middle. The disc has a radius
            // of 1.5 and so hides their flat ends.
            s.Ball(_flame, default, 1.5f, 1.5f, 0.4f, 16);
            // Each orbit is a circle pressed to 0.5 by 1.25 and then turned. With 25 points at i /
            // 24 the last meets the first, so the ring has no gap. z 0.6 keeps the orbits before
            // the sun, which comes forward to 0.4.
            foreach (var turn in new[] { 45, -45 })
                using (s.At(new(0, 0, 0.6f), roll: turn)) s.Horn(_ivory, 0.13f, 0.13f, [.. Enumerable.Range(0, 25).Select(i => Around(i / 24f, 1)).Select(at => new Vector3(at.X * 0.5f, at.Y * 1.25f, 0))]);
            s.Ball(_ivory, new(0, 0, 0.7f), 0.24f, 0.24f, 0.2f, 8);
        },
        ["assembly"] = (s, body, pale, dark, ink) =>
        {
            // Armour that is put together, and the tool for it.
            using (s.At(new(-0.2f, 0, 0), scale: 1.05f)) Build(s, "armour", _metal, _ivory, _iron, _coal);
            using (s.At(new(0.95f, -0.95f, 0.8f), scale: 0.85f)) Build(s, "wrench", _golden, _ivory, _golden, _coal);
            // Six points at i / 6 make a hexagon. The shift is added to each point, and its x of
            // -0.2 matches that of the armour. A depth of 1.2 lets it come out of what it is set
            // in.
            s.Plate(_scarlet, 1.2f, 0.1f, 0, [.. Enumerable.Range(0, 6).Select(i => Around(i / 6f, 0.45f) + new Vector2(-0.2f, 0.2f))]);
        },
        ["reaper"] = (s, body, pale, dark, ink) =>
        {
            // The reaper with his scythe.
            s.Limb(_wood, new(1.35f, -2.1f, 0.3f), new(1.15f, 1.8f, 0.3f), 0.12f, 0.12f, 6);
            s.Slab(_metal, _coal, 0.16f, 0.05f, new(1.25f, 1.55f), new(1.2f, 2), new(0.1f, 2.25f), new(-1.2f, 1.95f), new(-1.95f, 1.15f), new(-0.95f, 1.65f), new(0.1f, 1.75f));
            // Dx moves the robe to the head at x -0.25 and leaves room for the pole on the right.
            // Each ring needs its own shift; a ring without one would jump back to x 0 and bend
            // the robe.
            s.Loft(_violet, 12, new(-2.1f, 1.35f, 0.5f, Fold: 0.25f, Dx: -0.25f), new(-0.5f, 0.95f, 0.5f, Dx: -0.25f), new(0.3f, 0.95f, 0.5f, Dx: -0.25f), new(1, 0.65f, 0.45f, Dx: -0.25f), new(1.45f, 0.1f, 0.1f, Dx: -0.2f));
            s.Ball(_coal, new(-0.25f, 0.25f, 0.4f), 0.72f, 0.85f, 0.2f, 12);
            // The skull lies a little before the dark ball, 0.5 against 0.4, and is made small by
            // the scale, so that the ball stays visible around it as the shadow in the hood.
            using (s.At(new(-0.25f, 0.25f, 0.5f), scale: 0.58f)) Build(s, "skull", _ivory, _ivory, _coal, _coal);
            s.Limb(_ivory, new(0.4f, -0.9f, 0.55f), new(1.2f, -0.55f, 0.6f), 0.17f, 0.2f);
        },
        ["ward T"] = (s, body, pale, dark, ink) =>
        {
            s.Slab(_tear, _metal, 0.4f, 0.14f, new(0, -2), new(1.1f, -1.15f), new(1.6f, 0.1f), new(1.6f, 1.6f), new(0, 2), new(-1.6f, 1.6f), new(-1.6f, 0.1f), new(-1.1f, -1.15f));
            s.Limb(_coal, new(-0.85f, 1, 0.45f), new(0.85f, 1, 0.45f), 0.24f, 0.24f, 6);
            s.Limb(_coal, new(0, 1, 0.45f), new(0, -1.15f, 0.45f), 0.24f, 0.24f, 6);
        },
        ["serene"] = (s, body, pale, dark, ink) =>
        {
            // A calm figure in a ring of friends.
            s.Horn(_golden, 0.12f, 0.12f, [.. Enumerable.Range(0, 25).Select(i => new Vector3(Around(i / 24f, 1.85f), -0.3f))]);
            // Eight friends at i / 8 are 45 degrees apart, and i = 8 would only repeat the first.
            // They share the radius of 1.85 with the ring, so both have to change together.
            for (var i = 0; i < 8; i++) s.Ball(_ivory, new(Around(i / 8f, 1.85f), -0.2f), 0.3f, 0.3f, 0.25f, 8);
            s.Ball(_skin, new(0, 0.95f, 0.2f), 0.42f, 0.46f, 0.36f, 10);
            s.Loft(_smoke, 10, new(-0.95f, 0.5f, 0.35f, Dz: 0.2f), new(-0.2f, 0.42f, 0.32f, Dz: 0.2f), new(0.45f, 0.62f, 0.32f, Dz: 0.2f), new(0.6f, 0.2f, 0.2f, Dz: 0.2f));
            s.Both(_ =>
            {
                s.Horn(_skin, 0.17f, 0.14f, new(0.55f, 0.3f, 0.25f), new(1, -0.25f, 0.35f), new(0.95f, -0.75f, 0.5f));
                // The leg goes out to x 1.15, comes back and ends at -0.3, past the middle.
                // Mirrored, the two shins therefore cross.
                s.Horn(_smoke, 0.3f, 0.2f, new(0.25f, -0.9f, 0.3f), new(1.15f, -0.85f, 0.4f), new(0.95f, -1.15f, 0.5f), new(-0.3f, -1.2f, 0.55f));
            });
        },
        ["annihilation"] = (s, body, pale, dark, ink) =>
        {
            // A cloud of smoke that looks like a skull, with a crown above it.
            using (s.At(new(0, 1.35f, 0.9f), scale: 0.62f)) Build(s, "crown", _golden, _golden, _scarlet, _coal);
            using (s.At(new(0, -0.45f, 0), scale: 0.86f))
            {
                s.Ball(_flame, new(0, -1.75f, 0), 1.75f, 0.4f, 0.6f, 12);
                s.Loft(_smoke, 12, new(-1.8f, 0.95f, 0.5f), new(-1, 0.5f, 0.4f), new(0.2f, 0.55f, 0.4f));
                // x also picks the paint: the outer balls at 1.25 are flame and the three inner
                // ones smoke. Moving a ball across 1 changes its colour as well as its place.
                foreach (var (x, y, r) in new[] { (-1.25f, 0.55f, 0.72f), (1.25f, 0.55f, 0.72f), (-0.7f, 1.2f, 0.85f), (0.7f, 1.2f, 0.85f), (0, 0.75f, 1.05f) }) s.Ball(MathF.Abs(x) > 1 ? _flame : _smoke, new(x, y, 0.1f), r, r * 0.85f, 0.5f, 10);
                s.Both(_ => s.Ball(_coal, new(0.5f, 0.95f, 0.7f), 0.34f, 0.38f, 0.14f, 8));
                s.Plate(_coal, 1.5f, 0.05f, 0, new(-0.16f, 0.25f), new(0.16f, 0.25f), new(0, 0.6f));
                for (var i = -1; i <= 1; i++) s.Block(_coal, new(i * 0.28f, -0.55f, 0.5f), 0.1f, 0.5f, 0.12f, 0.02f);
            }
        },
        ["devotion"] = (s, body, pale, dark, ink) =>
        {
            // Praying hands in flames.
            foreach (var (x, y, tall) in new[] { (-1.25f, -1.6f, 2.6f), (1.25f, -1.6f, 2.6f), (-0.7f, -1.3f, 3.1f), (0.7f, -1.3f, 3.1f) })
                using (s.At(new(x, y, -0.35f), roll: x * -10)) s.Loft(MathF.Abs(x) > 1 ? _scarlet : _flame, 8, new(0, 0.5f, 0.3f), new(tall * 0.3f, 0.72f, 0.35f), new(tall * 0.7f, 0.3f, 0.2f), new(tall, 0.02f, 0.02f));
            // The palms start at x 0.06, so the mirror leaves a slit of 0.12 that separates the
            // hands. The flames behind them get their roll from x, 12.5 degrees for the outer and
            // 7 for the inner ones, with the sign reversed on the other side.
            s.Both(_ =>
            {
                s.Slab(_skin, _mane, 0.4f, 0.1f, new(0.06f, -0.95f), new(0.75f, -1), new(0.85f, -0.2f), new(0.5f, 0.7f), new(0.25f, 1.55f), new(0.06f, 1.6f));
                s.Limb(_skin, new(0.6f, -0.5f, 0.45f), new(0.22f, 0.35f, 0.5f), 0.16f, 0.12f, 6);
                s.Slab(_violet, _coal, 0.5f, 0.1f, new(0.02f, -2), new(1.25f, -2), new(0.9f, -0.85f), new(0.02f, -0.85f));
            });
        },
        ["bash"] = (s, body, pale, dark, ink) =>
        {
            // A head, and the hammer that comes down on it.
            s.Plate(_golden, 0.2f, 0.1f, 0, [.. Enumerable.Range(0, 16).Select(i => Around(i / 16f, i % 2 == 0 ? 1.3f : 0.75f) + new Vector2(0, 0.15f))]);
            s.Ball(_skin, new(-0.35f, -0.95f, 0.35f), 1.05f, 1.05f, 0.5f, 12);
            // Each eye is a cross of two strokes. With lean 1 the stroke goes from -0.95 up to
            // -0.55, and with lean -1 from -0.55 down to -0.95. The eyes are listed because the
            // head is not at x 0.
            foreach (var x in new[] { -0.75f, 0.1f })
                foreach (var lean in new[] { -1, 1 }) s.Limb(_coal, new(x - 0.2f, -0.75f - 0.2f * lean, 0.85f), new(x + 0.2f, -0.75f + 0.2f * lean, 0.85f), 0.08f, 0.08f, 6);
            s.Ball(_coal, new(-0.33f, -1.45f, 0.75f), 0.3f, 0.2f, 0.14f, 8);
            // Handle and head are built upright, with the handle from 1.6 down to 0 and the head
            // from -0.95 to 0.1, so they overlap. The roll then tips the whole hammer over the
            // face.
            using (s.At(new(0.55f, 0.95f, 0.7f), roll: -58))
            {
                s.Limb(_wood, new(0, 1.6f, 0), new(0, 0, 0), 0.16f, 0.2f);
                s.Block(_metal, new(0, -0.95f, 0), 1.9f, 1.05f, 0.7f, 0.12f);
            }
        },
        ["battery"] = (s, body, pale, dark, ink) =>
        {
            s.Block(_coal, new(0, 1.45f, 0), 0.8f, 0.45f, 0.6f, 0.06f);
            s.Block(_iron, new(0, -1.95f, 0), 2.2f, 3.4f, 0.9f, 0.16f);
            // The label is as deep as the case but set 0.12 further forward, so only its front
            // shows. The case goes from -1.95 to -1.95 + 3.4 = 1.45, where the contact sits; a
            // change in height has to move the contact too.
            s.Block(_moss, new(0, -1.7f, 0.12f), 1.8f, 2.9f, 0.9f, 0.1f);
            // The same outline as the bolt of generator, enlarged by 1.4. The points are written
            // in both pictures, so a new shape for one does not reach the other.
            using (s.At(new(0, -0.25f, 0.7f), scale: 1.4f)) s.Slab(_golden, _coal, 0.2f, 0.04f, new(-0.1f, -0.95f), new(0.6f, 0.15f), new(0.15f, 0.15f), new(0.4f, 0.95f), new(-0.25f, 0.95f), new(-0.55f, -0.15f), new(-0.08f, -0.15f));
            s.Both(_ => { for (var i = 0; i < 3; i++) s.Limb(_golden, new(1.4f, 0.9f - i * 1.1f, 0), new(1.95f, 1.25f - i * 1.25f, 0), 0.1f, 0.06f, 6); });
        },
        ["linchpin"] = (s, body, pale, dark, ink) =>
        {
            using (s.At(default, scale: 1.05f)) Build(s, "brain", new(Color.Rgb(0xF08CA8), 0.2f, 0.5f), new(Color.Rgb(0xFFC4D2), 0.2f, 0.6f), dark, _coal);
            using (s.At(new(0, 0, 0.9f), roll: 52))
            {
                s.Limb(_metal, new(0, -2.1f, 0), new(0, 1.7f, 0), 0.2f, 0.2f);
                // Thirteen points at i / 12 close the ring. Its centre is at 2.15 and its radius
                // 0.5, so the lowest point is at 1.65 and meets the pin, which ends at 1.7.
                s.Horn(_golden, 0.16f, 0.16f, [.. Enumerable.Range(0, 13).Select(i => new Vector3(Around(i / 12f, 0.5f), 0) + new Vector3(0, 2.15f, 0))]);
            }
        },
        ["hush"] = (s, body, pale, dark, ink) =>
        {
            // A finger in front of lips.
            using (s.At(new(0, 0.35f, 0), scale: 1.1f)) Build(s, "lips", _scarlet, _ivory, _scarlet, _coal);
            s.Limb(_skin, new(0, -1.4f, 0.85f), new(0, 1.65f, 0.85f), 0.36f, 0.3f);
            s.Ball(_ivory, new(0, 1.6f, 1.1f), 0.2f, 0.28f, 0.12f, 8);
            s.Ball(_skin, new(0.35f, -1.6f, 0.85f), 0.95f, 0.62f, 0.4f, 10);
            for (var i = 0; i < 2; i++) s.Limb(_mane, new(0.45f + i * 0.4f, -1.95f, 1.2f), new(0.45f + i * 0.4f, -1.3f, 1.2f), 0.05f, 0.05f, 6);
        },
        ["legacy"] = (s, body, pale, dark, ink) =>
        {
            // A gravestone with the sword of the dead, which is left to an heir.
            s.Slab(_metal, _coal, 0.4f, 0.1f, new(-1.35f, -1.7f), new(1.35f, -1.7f), new(1.35f, 0.9f), new(1, 1.6f), new(0, 2), new(-1, 1.6f), new(-1.35f, 0.9f));
            s.Ball(_moss, new(0, -1.85f, 0.3f), 2, 0.4f, 0.6f, 12);
            using (s.At(new(0, 0.1f, 0.6f), roll: 180, scale: 1.1f)) Build(s, "sword", _ivory, _ivory, _golden, _scarlet);
        },
        ["ferocity"] = (s, body, pale, dark, ink) =>
        {
            // A bull that breaks through a wall.
            foreach (var (x, y, lean) in new[] { (-1.75f, 1.75f, 20), (-0.6f, 2.1f, -8), (0.7f, 2.1f, 12), (1.8f, 1.7f, -25), (-1.95f, -1.1f, -30), (1.95f, -1.1f, 28), (-1.5f, -1.9f, 15), (1.5f, -1.9f, -12) })
                using (s.At(new(x, y, -0.3f), roll: lean)) s.Block(_smoke, new(0, -0.22f, 0), 0.85f, 0.45f, 0.4f, 0.05f);
            // The stones just built are lowered by 0.22 inside their own places, about half of
            // their height of 0.45. A Block stands on its position, so without this the roll would
            // turn a stone around its lower edge.
            s.Both(_ =>
            {
                s.Horn(_ivory, 0.34f, 0.03f, new(0.75f, 0.75f, 0.1f), new(1.6f, 0.75f, 0.2f), new(2.1f, 1.15f, 0.3f), new(2, 1.95f, 0.3f));
                s.Plate(_mane, 0.2f, 0.06f, 0, new(0.85f, 0.35f), new(1.75f, 0.15f), new(1, -0.1f));
            });
            s.Loft(_mane, 12, new(-1.5f, 0.75f, 0.5f), new(-0.6f, 0.8f, 0.55f), new(0.5f, 1.1f, 0.6f), new(1.2f, 0.75f, 0.45f));
            s.Ball(_skin, new(0, -1.2f, 0.4f), 0.88f, 0.62f, 0.4f, 12);
            s.Both(_ =>
            {
                s.Plate(_golden, 1.5f, 0.04f, 0, new(0.25f, 0), new(0.85f, 0.1f), new(0.9f, 0.5f));
                s.Ball(_coal, new(0.36f, -1.1f, 0.76f), 0.17f, 0.2f, 0.1f, 8);
                s.Ball(_ivory, new(1.25f, -1.5f, 0.3f), 0.42f, 0.28f, 0.2f, 8);
            });
        },
        ["wildhost"] = (s, body, pale, dark, ink) =>
        {
            // A group of skulls with antlers.
            foreach (var (x, y, size) in new[] { (-1.25f, -0.45f, 0.55f), (1.25f, -0.45f, 0.55f), (0, -0.75f, 0.85f) })
                using (s.At(new(x, y, x == 0 ? 0.5f : 0), scale: size))
                {
                    // size scales the antlers with the skull. The skull at x 0 is also moved
                    // forward by 0.5, to stand before its neighbours; the test for equality is
                    // exact here, as that x is written as 0 in the list.
                    s.Both(_ =>
                    {
                        s.Horn(_wood, 0.2f, 0.05f, new(0.4f, 0.8f, -0.1f), new(1.05f, 1.5f, 0), new(1.2f, 2.3f, 0), new(0.9f, 3, 0));
                        // The side branches start on or close to the main one: at y 2 it has x
                        // 1.14, and the next branch begins at 1.15. Nothing ties them together, so
                        // bending the main one means moving these starts.
                        s.Horn(_wood, 0.14f, 0.03f, new(0.95f, 1.4f, 0), new(1.6f, 1.6f, 0), new(1.85f, 2.1f, 0));
                        s.Horn(_wood, 0.12f, 0.03f, new(1.15f, 2, 0), new(0.65f, 2.2f, 0), new(0.5f, 2.6f, 0));
                    });
                    s.Loft(_ivory, 10, new(-1.5f, 0.3f, 0.3f), new(-1.1f, 0.45f, 0.36f), new(-0.2f, 0.55f, 0.42f), new(0.35f, 0.85f, 0.5f), new(0.85f, 0.62f, 0.42f), new(1.05f, 0.2f, 0.2f));
                    s.Both(_ => { s.Ball(_moss, new(0.42f, 0.3f, 0.45f), 0.24f, 0.22f, 0.14f, 8); s.Ball(_coal, new(0.15f, -1.15f, 0.36f), 0.1f, 0.2f, 0.1f, 6); });
                }
        },
        ["demagogue"] = (s, body, pale, dark, ink) =>
        {
            // A speaker above a cheering crowd.
            s.Both(_ =>
            {
                s.Limb(_violet, new(0.5f, 0.5f, 0), new(1.35f, 1.5f, 0), 0.24f, 0.32f);
                s.Ball(_skin, new(1.45f, 1.65f, 0.05f), 0.24f, 0.28f, 0.2f, 8);
            });
            s.Loft(_violet, 12, new(-1, 0.75f, 0.4f), new(0.45f, 0.6f, 0.4f), new(0.75f, 0.5f, 0.4f), new(1.35f, 0.55f, 0.45f), new(2, 0.05f, 0.05f));
            s.Ball(_coal, new(0, 1.05f, 0.32f), 0.4f, 0.45f, 0.16f, 10);
            s.Both(_ => s.Ball(_scarlet, new(0.16f, 1.12f, 0.48f), 0.1f, 0.08f, 0.06f, 6));
            s.Block(_wood, new(0, -1.1f, 0.5f), 1.7f, 1.2f, 0.5f, 0.06f, 1.2f);
            for (var i = -2; i <= 2; i++)
            {
                // The people are 0.8 apart. Shoulders are 1 wide and overlap into a closed row,
                // while heads are 0.68 wide and stay apart by 0.12.
                s.Ball(_coal, new(i * 0.8f, -1.45f, 0.9f), 0.34f, 0.36f, 0.2f, 8);
                s.Ball(_coal, new(i * 0.8f, -2.05f, 0.9f), 0.5f, 0.4f, 0.2f, 8);
            }
        },
        ["chieftain"] = (s, body, pale, dark, ink) =>
        {
            // A green head with tusks and a crown.
            s.Both(_ => s.Plate(_moss, 0.3f, 0.1f, 0, new(1, 0), new(2.05f, 0.55f), new(1, 0.6f)));
            s.Loft(_moss, 12, new(-1.9f, 0.85f, 0.4f), new(-1.4f, 1.35f, 0.55f), new(-0.5f, 1.3f, 0.6f), new(0.3f, 1.05f, 0.55f), new(0.9f, 0.8f, 0.45f));
            s.Block(_coal, new(0, -1.25f, 0.52f), 1.8f, 0.2f, 0.2f, 0.04f);
            s.Both(_ =>
            {
                s.Ball(_scarlet, new(0.45f, 0.1f, 0.6f), 0.24f, 0.17f, 0.1f, 8);
                s.Limb(_coal, new(0.1f, 0.2f, 0.65f), new(0.9f, 0.5f, 0.55f), 0.12f, 0.12f, 6);
                // The tusk starts at -1.2, within the mouth that goes from -1.25 to -1.05, and
                // curves up to -0.15. Lowering the mouth alone would leave the tusks standing on
                // the cheeks.
                s.Horn(_ivory, 0.27f, 0.03f, new(0.75f, -1.2f, 0.6f), new(0.95f, -0.65f, 0.65f), new(0.85f, -0.15f, 0.65f));
                s.Ball(_coal, new(0.16f, -0.45f, 0.6f), 0.1f, 0.12f, 0.08f, 6);
            });
            // The crown starts at 0.7, below the top of the head at 0.9, so it sits around the
            // head and does not float.
            s.Slab(_golden, _mane, 0.6f, 0.08f, new(-0.95f, 0.7f), new(0.95f, 0.7f), new(1.4f, 2), new(0.6f, 1.35f), new(0, 2.2f), new(-0.6f, 1.35f), new(-1.4f, 2));
        },
        ["eternal"] = (s, body, pale, dark, ink) =>
        {
            // The sign of infinity on a shield.
            s.Slab(_iron, _metal, 0.4f, 0.16f, new(0, -2.1f), new(1.4f, -1.15f), new(2.05f, 0.1f), new(2.05f, 1.6f), new(0, 2), new(-2.05f, 1.6f), new(-2.05f, 0.1f), new(-1.4f, -1.15f));
            // y swings twice while x swings once, which makes the loop cross itself. At t = pi / 2
            // and t = 3 pi / 2 the line is at (0, 0.3) both times, but z is 0.8 and then 0.4, so
            // one strand passes over the other. i = 32 gives a full turn and closes the loop.
            s.Horn(_golden, 0.2f, 0.2f, [.. Enumerable.Range(0, 33).Select(i => i / 32f * MathF.Tau).Select(t => new Vector3(MathF.Cos(t) * 1.5f, MathF.Sin(2 * t) * 0.85f + 0.3f, 0.6f + 0.2f * MathF.Sin(t)))]);
        },
    };

    /// <summary>Draws a line like that of a pen.</summary>
    private static void Draw(Solid s, Paint paint, float thick, params ReadOnlySpan<Vector3> way)
    {
        // Starts at the second point, so n points give n - 1 limbs, and one point or none draws
        // nothing. The line is not closed; to close it, the caller has to give the first point
        // again at the end.
        for (var i = 1; i < way.Length; i++) s.Limb(paint, way[i - 1], way[i], thick, thick, 6);
    }
}
