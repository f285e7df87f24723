/*
 * Models the large scenery pieces of a battle's place by adding lofts, blocks, limbs, balls and
 * sheets to a Solid, in colours drawn largely from the Land. Of picks a builder from a table by
 * arrangement number, and the Has methods repeat that choice to tell whether sails, a lamp or a
 * chimney go with it. The builders share the Maker signature and lean on Stones, Door, Tint and
 * Crack for common details. Placement is nested: an s.At holds for whatever is built until its
 * using scope ends. Hub, Lamp and Chimney restate heights used inside the matching builders, so
 * both have to change together.
 */
using Engine;

namespace Art;

/// <summary>Builds the landmarks by which a battle's place is remembered. Their fronts look along the z axis. They are about 5 wide, as there is no more room beside a board.</summary>
internal static class LandmarkArt
{
    /// <summary>
    /// One signature lets the builders stand in a table and be compared with each other. Some, such
    /// as Oak and Ship, take the dice only to fit it and never draw from them.
    /// </summary>
    internal delegate void Maker(Solid s, Land land, Random dice);

    /// <summary>
    /// The order decides which arrangement gets which landmark, so inserting or moving an entry
    /// changes existing places. With 14 entries, arrangement 20 gives index 6, the Ship, which Of
    /// may still swap for the Barn. The Barn is not listed, since it is reached only by that swap.
    /// The arrangement must not be negative, as the remainder would then be negative too.
    /// </summary>
    private static readonly Maker[] _all = [Tower, Skeleton, Lighthouse, Spire, Mill, Face, Ship, Skull, Forge, Airship, Oak, Gate, Toadstool, Bell];

    /// <summary>Returns the landmark of an arrangement. Far from any water a barn stands where a ship would lie.</summary>
    internal static Maker Of(int arrangement) =>
        _all[arrangement % _all.Length] is var maker && maker == Ship && SurroundingsArt.PlaceOf(arrangement) is not (Place.Gorge or Place.Causeway) ? Barn : maker;

    /// <summary>
    /// Delegates are equal when they point to the same method, so the comparison holds although
    /// Mill is turned into a new delegate here. Asking Of rather than the table keeps the answer in
    /// step with what is really built.
    /// </summary>
    internal static bool HasSails(int arrangement) => Of(arrangement) == Mill;
    internal static bool HasLamp(int arrangement) => Of(arrangement) == Lighthouse;
    internal static bool HasChimney(int arrangement) => Of(arrangement) == Forge;

    /// <summary>The middle of the windmill's sails, which turn and so are no part of it.</summary>
    internal static readonly Vector3 Hub = new(0, 4.3f, 1.7f);

    /// <summary>The lamp of the lighthouse, and the top of the forge's chimney.</summary>
    internal static readonly Vector3 Lamp = new(0, 6, 0), Chimney = new(0, 6.8f, 0);

    private static Paint Bone(Land land) => new(Color.Rgb(0xD8CCB0).Mix(land.Around, 0.32f), 0);
    private static Paint Stone(Land land) => new(land.Stone.Light(0.14f), 0);
    private static Paint Dark(Land land) => new(land.Side.Dark(0.45f), 0);

    /// <summary>Sets single stones into a round wall, as if its plaster had come off there.</summary>
    /// <param name="foot">The radius at the foot, which changes evenly up to the one at the top.</param>
    internal static void Stones(Solid s, Color stone, float foot, float top, float high, Random dice)
    {
        // The height from one row of stones to the next. The stones are 0.48 high, which leaves
        // plain wall between the rows.
        const float course = 0.62f;
        // Stops 0.5 short of the top, so that the last row does not stand far above it. With high
        // at 3.2 the rows are k = 0 to 4, the last one set at 2.58; with high at 0.5 or less there
        // are none.
        for (var k = 0; k * course < high - 0.5f; k++)
            for (var i = -2; i < 3; i++)
            {
                // Leaves out two stones in five on average. A stone left out draws no tint either,
                // so the number of draws varies, and a change here shifts whatever is drawn later
                // from the same dice.
                if (dice.Next(5) < 2) continue;
                var radius = foot + (top - foot) * (k * course + 0.3f) / high;
                // The stones lie 34 degrees apart around the front, and odd rows are turned by
                // half a step, as in a bond: even rows run from -68 to 68, odd ones from -51 to
                // 85. Setting them 0.09 inside the radius sinks them into the wall. For the mill,
                // with 1.7 at the foot, 1.25 at the top and a height of 3.2, row 2 gets a radius
                // of about 1.48.
                using (s.At(default, yaw: (i + (k & 1) * 0.5f) * 34)) s.Block(new(Tint(stone, dice), 0), new(0, k * course + 0.1f, radius - 0.09f), 0.8f, 0.48f, 0.24f, 0.07f);
            }
    }

    /// <summary>Returns one of a few values of a colour.</summary>
    private static Color Tint(Color color, Random dice) => dice.Next(3) switch { 0 => color.Light(0.12f), 1 => color.Dark(0.16f), _ => color.Dark(0.04f) };

    /// <summary>Draws a crack down the front of a thing.</summary>
    private static void Crack(Solid s, Land land, params ReadOnlySpan<Vector3> path) => s.Horn(Dark(land), 0.09f, 0.02f, path);

    /// <summary>Builds a door of planks in a frame of stones.</summary>
    internal static void Door(Solid s, Land land, Vector3 at, float wide, float high)
    {
        // Moves the origin to the foot of the door until the method ends, so the parts below count
        // from there.
        using var place = s.At(at);
        s.Block(new(land.Stone.Light(0.06f), 0), new(0, 0, -0.06f), wide + 0.42f, high + 0.28f, 0.3f, 0.08f);
        // Three planks, each 0.04 narrower than a third of the width so that gaps show between
        // them. As -1 & 1 is 1, both outer planks are darkened by 0.28 and the middle one by 0.12.
        // They are set 0.08 further forward than the frame, or it would hide them.
        for (var i = -1; i < 2; i++) s.Block(new(TownArt.Wood(land).Color.Dark(0.12f + (i & 1) * 0.16f), 0), new(i * wide / 3, 0, 0.02f), wide / 3 - 0.04f, high, 0.3f, 0.03f);
        s.Block(Dark(land), new(0, high * 0.62f, 0.05f), wide, 0.12f, 0.3f, 0.02f);
    }

    /// <summary>A watchtower that sinks into the ground on one side.</summary>
    private static void Tower(Solid s, Land land, Random dice)
    {
        // Sinks and tilts all that follows, door and cracks included, as the scope lasts to the
        // end of the method. Heights below are therefore 0.5 more than those above the ground.
        using var lean = s.At(new(0.3f, -0.5f, 0), roll: 6);
        s.Loft(Stone(land), 12, new(0, 1.5f, 1.5f), new(5.4f, 1.2f, 1.2f));
        Stones(s, land.Stone.Light(0.1f), 1.5f, 1.2f, 5.3f, dice);
        s.Loft(Stone(land) with { Color = land.Stone.Dark(0.12f) }, 12, new(5.1f, 1.2f, 1.2f), new(5.5f, 1.65f, 1.65f), new(5.8f, 1.65f, 1.65f));
        // The rings climb the outside to 6.3, step in over the rim, go down to 5.9 and close to
        // almost nothing. Their order makes a parapet around a floor that lies 0.4 lower.
        s.Loft(Stone(land), 12, new(5.75f, 1.68f, 1.68f), new(6.3f, 1.68f, 1.68f), new(6.3f, 1.3f, 1.3f), new(5.9f, 1.25f, 1.25f), new(5.9f, 0.02f, 0.02f));
        // Eight places for battlements, 45 degrees apart, of which 1 and 6 stay empty as if those
        // had fallen. The empty ones draw no tint.
        for (var i = 0; i < 8; i++)
            using (s.At(default, yaw: i * 45 + 10)) if (i is not (1 or 6)) s.Block(new(Tint(land.Stone.Light(0.14f), dice), 0), new(0, 6.2f, 1.48f), 0.78f, 0.7f, 0.44f, 0.07f);
        // The height of 0.5 makes up for the sinking of the tower, so that the threshold is near
        // the ground.
        Door(s, land, new(0, 0.5f, 1.4f), 0.9f, 1.45f);
        s.Block(new(land.Stone.Light(0.22f), 0), new(0.1f, 3.3f, 1.2f), 0.82f, 1.2f, 0.22f, 0.06f);
        s.Block(Dark(land), new(0.1f, 3.42f, 1.26f), 0.44f, 0.9f, 0.22f, 0.04f);
        // Crack does not fit its path to a surface, so the points have to be given near the wall.
        // At a height of 4.6 the wall has a radius of about 1.24 and the point lies at about 1.30,
        // just outside it.
        Crack(s, land, new(-0.75f, 5.2f, 1), new(-0.55f, 4.6f, 1.18f), new(-0.8f, 4.1f, 1.1f), new(-0.6f, 3.5f, 1.24f));
    }

    /// <summary>The ribs of a beast as large as a house, with its skull before them.</summary>
    private static void Skeleton(Solid s, Land land, Random dice)
    {
        for (var i = 0; i < 5; i++)
        {
            // The ribs run back from z = 0 to -5.4. Their size peaks between the second and the
            // third: 0.805, 0.935, 0.935, 0.805 and 0.675. Heights and breadths are multiplied by
            // it, so the back arches and narrows towards the tail.
            var (z, size) = (-1.35f * i, 1 - MathF.Abs(i - 1.5f) * 0.13f);
            // Drawn once for each pair, outside the callback of Both, so that the left and the
            // right rib have the same colour.
            Paint bone = new(Tint(Bone(land).Color, dice), 0);
            s.Ball(bone, new(0, 3.1f * size, z), 0.42f, 0.38f, 0.5f, 8);
            s.Horn(bone, 0.2f, 0.05f, new(0, 3.3f * size, z), new(0, 4.1f * size, z - 0.35f));
            s.Both(_ => s.Horn(bone, 0.3f, 0.13f, new(0.1f, 3.1f * size, z), new(1.3f * size, 2.95f * size, z), new(2.05f * size, 1.8f * size, z + 0.1f), new(1.85f * size, 0.5f, z + 0.2f), new(1.5f * size, -0.3f, z + 0.25f)));
        }
        // Uses the whole landmark as a part. The tilt that Skull sets itself is applied within
        // this smaller, turned place.
        using (s.At(new(0.1f, 0, 2), yaw: 12, scale: 0.6f)) Skull(s, land, dice);
    }

    /// <summary>A skull with horns that has sunk into the ground up to its teeth.</summary>
    private static void Skull(Solid s, Land land, Random dice)
    {
        var (bone, dark, old) = (Bone(land), Dark(land), Bone(land) with { Color = Bone(land).Color.Dark(0.22f) });
        using var up = s.At(new(0, 0.1f, 0), pitch: -8, roll: 5);
        s.Loft(bone, 14, new(0.9f, 1.2f, 1), new(1.7f, 1.6f, 1.35f), new(2.6f, 1.7f, 1.5f), new(3.4f, 1.3f, 1.15f), new(3.8f, 0.6f, 0.5f), new(3.85f, 0.02f, 0.02f));
        // The jaw and snout. Dz pushes each ring forward, the lowest one furthest, so the muzzle
        // juts out below the brow while the loft still rises straight.
        s.Loft(bone, 10, new(-0.3f, 0.95f, 0.7f, 3, Dz: 0.75f), new(0.9f, 1.05f, 0.8f, 3, Dz: 0.65f), new(1.7f, 0.7f, 0.6f, 3, Dz: 0.5f));
        s.Both(_ =>
        {
            // A loft grows along y, so a pitch of 80 degrees lays it nearly along z. The dark plug
            // then fills the socket from the front.
            using (s.At(new(0.72f, 1.95f, 1.05f), pitch: 80, roll: -12)) s.Loft(dark, 10, new(-0.2f, 0.5f, 0.42f), new(0.34f, 0.46f, 0.38f));
            s.Horn(bone, 0.2f, 0.12f, new(0.2f, 2.35f, 1.5f), new(0.8f, 2.6f, 1.42f), new(1.4f, 2.3f, 1.05f));
            s.Horn(old, 0.48f, 0.04f, new(1.25f, 2.6f, 0), new(2.1f, 2.8f, 0), new(2.6f, 3.6f, 0.1f), new(2.3f, 4.7f, 0.3f), new(1.9f, 5.2f, 0.4f));
            // Rings around the root of the horn. The square of i lets them climb faster and
            // faster, to heights of 2.66, 2.77 and 3.10, as the horn bends upwards, and they
            // shrink as it thins.
            for (var i = 0; i < 3; i++) s.Ball(bone, new(1.6f + i * 0.36f, 2.66f + i * i * 0.11f, 0), 0.14f, 0.5f - i * 0.06f, 0.5f - i * 0.06f, 8);
            s.Horn(dark, 0.15f, 0.1f, new(0.2f, 1.15f, 1.42f), new(0.3f, 0.75f, 1.5f));
        });
        // Five teeth 0.34 apart and 0.27 wide. The outer ones are set back by 0.08 for each step,
        // following the round of the jaw.
        for (var i = -2; i < 3; i++) s.Block(new(bone.Color.Light(0.12f), 0), new(i * 0.34f, -0.2f, 1.4f - MathF.Abs(i) * 0.08f), 0.27f, 0.6f, 0.24f, 0.06f);
        Crack(s, land, new(-0.1f, 3.5f, 1.05f), new(0.2f, 3.1f, 1.35f), new(0, 2.8f, 1.5f));
    }

    /// <summary>The oldest tree of the land.</summary>
    private static void Oak(Solid s, Land land, Random dice)
    {
        // Shrinks the tree about its foot. The measures below are those before scaling: the top
        // crown at 5.8 ends up at about 5.05.
        using var whole = s.At(default, scale: 0.87f);
        Paint bark = new(Color.Rgb(0x6E5540).Mix(land.Side, 0.3f), 0), deep = bark with { Color = bark.Color.Dark(0.3f) };
        s.Loft(bark, 12, new(-0.1f, 1.2f, 1.2f, Fold: 0.3f), new(0.7f, 0.85f, 0.85f, Fold: 0.12f), new(3.2f, 0.65f, 0.65f));
        // Six roots, 60 degrees apart. Each starts inside the trunk, so that no joint shows, and
        // ends 0.1 below the ground.
        for (var i = 0; i < 6; i++) using (s.At(default, yaw: i * 60 + 20)) s.Horn(bark, 0.34f, 0.08f, new(0, 0.9f, 0.5f), new(0, 0.35f, 1.2f), new(0.2f, -0.1f, 2));
        s.Ball(deep, new(0.1f, 1.5f, 0.68f), 0.32f, 0.5f, 0.16f, 8);
        // Each of the two boughs ends close to the middle of a side crown, which hides its tip.
        // Moving a crown means moving its bough.
        s.Limb(bark, new(0, 2.4f, 0), new(1.9f, 4.1f, 0), 0.4f, 0.25f, 6);
        s.Limb(bark, new(0, 2.2f, 0), new(-1.8f, 3.8f, 0.2f), 0.4f, 0.25f, 6);
        // Higher crowns are lighter, from 0 at the lower left to 0.12 at the top, as if lit from
        // above.
        foreach (var (x, y, z, size, light) in new[] { (-1.9f, 4, 0f, 1.5f, 0f), (1.9f, 4.2f, 0f, 1.45f, 0.03f), (0f, 4.3f, 0.9f, 1.7f, 0.06f), (0f, 5.8f, -0.2f, 1.75f, 0.12f) })
            PlantArt.Crown(s, land.Leaf.Light(light), new(x, y, z), size);
    }

    /// <summary>A crystal as high as a tower, with its children.</summary>
    internal static void Spire(Solid s, Land land, Random dice)
    {
        Paint glass = new(Color.Rgb(0x9ADCE8).Mix(land.Around, 0.25f), 0.3f, 0.12f), deep = new(Color.Rgb(0x6FA8D0).Mix(land.Around, 0.3f), 0.3f, 0.08f);
        // The two side crystals lean in opposite directions, away from each other, and feet at
        // -0.2 hide the slanted bases. The width picks the paint: 1.15 and 0.8 are above 0.78 and
        // get the pale glass, 0.75 and 0.6 the deeper one. Each is widest at 0.7 of its height,
        // then runs to a point.
        foreach (var (x, z, lean, high, wide) in new[] { (0f, 0f, -5f, 7.2f, 1.15f), (1.3f, 0.5f, -24f, 4.4f, 0.75f), (-1.2f, 0.4f, 20f, 4.9f, 0.8f), (0.3f, 1.2f, 8f, 2.4f, 0.6f) })
            using (s.At(new(x, -0.2f, z), roll: lean))
                s.Loft(wide > 0.78f ? glass : deep, 6, new(0, wide * 0.7f, wide * 0.7f), new(high * 0.7f, wide, wide), new(high, 0.03f, 0.03f));
    }

    /// <summary>A fishing boat that the water has left behind. Planks are missing, so that its ribs are seen, and its sail is torn.</summary>
    private static void Ship(Solid s, Land land, Random dice)
    {
        const int strakes = 4;
        Paint wood = new(Color.Rgb(0x94683F).Mix(land.Side, 0.2f), 0), pale = new(Color.Rgb(0xC09A68).Mix(land.Around, 0.2f), 0), rope = new(Color.Rgb(0xCDB88C).Mix(land.Around, 0.3f), 0);
        Paint sail = new(Color.Rgb(0xE2D6BA).Mix(land.Around, 0.2f), 0);
        using var list = s.At(new(0, 0.1f, 0.4f), pitch: 12, roll: -5);
        // From the stern at the left to the bow at the right; both rise.
        Vector3 Side(float t, float high, int side) =>
            new(t * (1.9f + 0.55f * high), 0.05f + high * 1.25f + MathF.Pow(MathF.Abs(t), 2.5f) * 0.75f * high, side * (0.25f + 0.85f * MathF.Pow(high, 0.6f)) * (1 - MathF.Pow(MathF.Abs(t), t > 0 ? 2 : 5)));
        // Side turns a place along the hull (t from -1 to 1), a height and a side into a point.
        // Side(0, 1, 1) is (0, 1.3, 1.1), while Side(1, 1, 1) is (2.45, 2.05, 0): at the ends both
        // sides meet at z = 0. The power of 2 towards the bow narrows it early, to 0.75 of the
        // breadth at t = 0.5; the power of 5 keeps the stern full, still 0.97 at -0.5.
        foreach (var side in new[] { 1, -1 })
            for (var k = 0; k < strakes; k++)
            {
                // The upper planks have gone in the middle of the near side.
                var parts = side > 0 && k >= 2 ? new[] { (-1f, -0.5f), (0.22f + k * 0.06f, 1f) } : [(-1f, 1f)];
                Paint plank = new(wood.Color.Dark(k % 2 * 0.2f).Light(k == 3 ? 0.1f : 0), 0);
                // Plank k covers the heights from k / 4 to (k + 1.06) / 4, so each reaches a
                // little over the next. On the far side u runs backwards, which makes up for the
                // mirroring in z and keeps the sheet wound the same way as seen from outside.
                foreach (var (from, to) in parts)
                    s.Sheet(plank, plank, 8, 1, 0.13f, (u, v) => Side(from + (to - from) * (side > 0 ? u : 1 - u), (k + 1.06f - v * 1.06f) / strakes, side));
            }
        for (var i = 0; i < 5; i++)
        {
            // The ribs stand at t = -0.56, -0.30, -0.04, 0.22 and 0.48. The middle three fall in
            // the gap of the near side, which runs from -0.5 to 0.34 in the third plank and to
            // 0.40 in the fourth.
            var t = -0.56f + i * 0.26f;
            // The factors of 0.9 and 0.92 draw the ribs inside the planking. Their tops at 1.12
            // stand above the uppermost plank, which ends at 1.015.
            foreach (var side in new[] { 1, -1 }) s.Horn(pale, 0.13f, 0.09f, Side(t, 0.05f, side) * new Vector3(1, 1, 0.9f), Side(t, 0.5f, side) * new Vector3(1, 1, 0.92f), Side(t, 1.12f, side));
        }
        // The rail follows only the far side, as the near one is broken.
        s.Horn(pale, 0.14f, 0.14f, Side(-1, 1.04f, -1), Side(-0.5f, 1.04f, -1), Side(0, 1.04f, -1), Side(0.5f, 1.04f, -1), Side(1, 1.04f, -1));
        // The stem covers the seam at the bow, where the planks of both sides run together at z =
        // 0.
        s.Horn(pale, 0.19f, 0.13f, new(1.7f, 0, 0), new(2.3f, 1, 0), new(2.6f, 2.4f, 0));
        s.Block(pale, new(0.3f, 0.75f, 0), 0.5f, 0.12f, 1.9f, 0.03f);
        s.Limb(wood, new(0.25f, 0.1f, 0), new(-0.1f, 6, 0), 0.17f, 0.1f, 8);
        // The yard rises from 5 to 5.5, and the upper edge of the sail follows it with 5 + 0.45 u.
        // The sail has 10 columns, and rounding u * 10 makes its length alternate by 0.3 up and
        // down, which tears the hem: about 1.2 long at u = 0 and 3.1 at u = 0.5.
        s.Limb(wood, new(-1.75f, 5, 0.16f), new(1.7f, 5.5f, 0.16f), 0.1f, 0.08f, 6);
        // The sail ends in rags, the longest ones at the mast.
        s.Sheet(sail, sail, 10, 4, 0.05f, (u, v) => new(-1.6f + u * 3.1f + v * 0.15f, 5 + u * 0.45f - v * (1.5f + 1.3f * MathF.Sin(u * 3) + (MathF.Round(u * 10) % 2 - 0.5f) * 0.6f), 0.25f + MathF.Sin(v * 3) * 0.4f));
        s.Limb(rope, new(-0.1f, 5.9f, 0), new(2.5f, 2.3f, 0), 0.035f, 0.035f, 4);
        s.Limb(rope, new(-0.1f, 5.9f, 0), new(-2.3f, 2, 0), 0.035f, 0.035f, 4);
    }

    /// <summary>A barn that is so full of hay that its hatch no longer shuts. A wheel leans on it, which some cart will miss.</summary>
    private static void Barn(Solid s, Land land, Random dice)
    {
        const float deep = 2.4f, half = 1.75f, eaves = 2.1f;
        Paint wall = new(Color.Rgb(0xB0604A).Mix(land.Around, 0.1f), Brushwork.Leafy), seam = new(wall.Color.Dark(0.22f), Brushwork.Leafy), white = new(Color.Rgb(0xF4E8D0).Mix(land.Around, 0.06f), Brushwork.Leafy);
        Paint roof = new(Color.Rgb(0x5E7F8A).Mix(land.Around, 0.1f), land.HasSnow ? 0 : Brushwork.Leafy), hay = new(Color.Rgb(0xE8BC50), Brushwork.Leafy), wood = TownArt.Wood(land);
        // The gable, from the left eaves over the ridge to the right ones.
        Vector2[] gable = [new(-half, eaves), new(-1.2f, 3.3f), new(0, 3.95f), new(1.2f, 3.3f), new(half, eaves)];
        using var turned = s.At(new(0.1f, -0.05f, 0.3f), yaw: 16);
        // The outline runs along the ground from left to right and then back over the gable, which
        // has to be reversed or the outline would cross itself. Starting at -deep with a thickness
        // of deep puts the front wall at z = 0, from which doors and trims are measured.
        using (s.At(new(0, 0, -deep))) s.Slab(wall, wall, deep, 0.03f, [new(-half, 0), new(half, 0), .. gable.Reverse()]);
        // The seams between the boards get 0.31 shorter for each step from the middle, from 3.62
        // to 2.38, so that they end below the slope of the gable.
        for (var i = -4; i < 5; i++) s.Block(seam, new(i * 0.38f, 0.1f, -0.02f), 0.05f, 3.62f - MathF.Abs(i) * 0.31f, 0.06f, 0.01f);
        for (var i = 0; i + 1 < gable.Length; i++)
        {
            // Each side of the roof hangs over the one below it, and over the wall.
            var (low, high) = i < 2 ? (gable[i], gable[i + 1]) : (gable[i + 1], gable[i]);
            // Low and high are sorted beforehand, so this way points up the slope on both halves
            // of the roof. Faces 0 and 3 are the steep ones at the eaves.
            var (isLower, way) = (i is 0 or 3, high - low);
            // The steep face starts 0.3 of its length below the eaves and, being 1.32 long, ends
            // at 1.02. The upper one starts 0.1 below the bend, so it laps over the steep one, and
            // ends exactly at the ridge. For face 0 this starts at (-1.915, 1.84), with the lift
            // of 0.1 that keeps the slates off the wall.
            var from = low - way * (isLower ? 0.3f : 0.1f) + new Vector2(0, 0.1f);
            Paint slates = new(roof.Color.Light(isLower ? 0 : 0.14f), roof.Gloss);
            // Along the barn u runs from -2.7 to 0.35, so the roof stands out 0.3 behind and 0.35
            // in front.
            s.Sheet(slates, slates, 4, 1, 0.16f, (u, v) => new(from + way * v * (isLower ? 1.32f : 1.1f), u * (deep + 0.65f) - deep - 0.3f));
            s.Limb(white, new Vector3(low, 0.14f), new Vector3(high, 0.14f), 0.1f, 0.1f, 6);
        }
        // Two wings of the door, each with a brace.
        s.Block(white, new(0, 0, 0), 2, 1.85f, 0.14f, 0.03f);
        s.Both(_ =>
        {
            // Each wing spans x from 0.07 to 0.87. The white board behind them is 2 wide and stays
            // visible as the frame and as a strip down the middle.
            s.Block(wall, new(0.47f, 0.1f, 0.05f), 0.8f, 1.62f, 0.14f, 0.02f);
            s.Limb(white, new(0.14f, 0.2f, 0.13f), new(0.8f, 1.6f, 0.13f), 0.065f, 0.065f, 4);
            s.Limb(white, new(0.8f, 0.2f, 0.13f), new(0.14f, 1.6f, 0.13f), 0.065f, 0.065f, 4);
        });
        s.Block(white, new(0, 2.2f, 0), 1.16f, 0.98f, 0.14f, 0.03f);
        s.Block(Dark(land), new(0, 2.3f, 0.03f), 0.9f, 0.78f, 0.14f, 0.02f);
        foreach (var (x, y, size) in new[] { (-0.22f, 2.42f, 0.27f), (0.2f, 2.4f, 0.3f), (0, 2.56f, 0.27f) }) s.Ball(hay, new(x, y, 0.14f), size, size * 0.8f, 0.22f, 10);
        using (s.At(new(1.45f, 0.62f, 0.5f), pitch: -16)) TownArt.Wheel(s, wood);
        // Heights and radii are multiples of size, so one shape serves for all three. The stalk
        // starts at 1.3 of the size, just below the top at 1.35, and so leaves no gap.
        foreach (var (x, z, size) in new[] { (-1.5f, 0.75f, 0.42f), (-0.95f, 1.05f, 0.32f), (-1.75f, 1.25f, 0.27f) })
        {
            s.Loft(new(Color.Rgb(0xE88A34), Brushwork.Leafy), 14, new(0, size * 0.6f, size * 0.6f, Dx: x, Dz: z), new(size * 0.35f, size, size, Dx: x, Dz: z, Fold: 0.07f), new(size, size * 0.95f, size * 0.95f, Dx: x, Dz: z, Fold: 0.07f), new(size * 1.35f, size * 0.4f, size * 0.4f, Dx: x, Dz: z));
            s.Limb(new(land.Leaf, Brushwork.Leafy), new(x, size * 1.3f, z), new(x + 0.06f, size * 1.7f, z), 0.07f, 0.05f, 5);
        }
    }

    /// <summary>The stone head of somebody whom nobody remembers, hewn from three blocks.</summary>
    private static void Face(Solid s, Land land, Random dice)
    {
        var (stone, dark, light) = (Stone(land), new Paint(land.Side.Dark(0.35f), 0), new Paint(land.Stone.Light(0.24f), 0));
        using var sunk = s.At(new(0, -0.9f, 0), roll: -7, scale: 1.08f);
        // The blocks are 0.04 apart and turned a little against each other, which shows them as
        // separate stones. Each narrows in its first and last 0.12 and is shut by the tiny last
        // ring, as its top could otherwise be seen into through the joint.
        foreach (var (from, to, wide, turn) in new[] { (0f, 1.9f, 1.42f, 0f), (1.94f, 3.7f, 1.55f, -3f), (3.74f, 5.3f, 1.6f, 2f) })
            using (s.At(default, yaw: turn))
                s.Loft(new(Tint(stone.Color, dice), 0), 14, new(from, wide * 0.97f, 1.12f, 3.6f), new(from + 0.12f, wide, 1.2f, 3.6f), new(to - 0.12f, wide, 1.2f, 3.6f), new(to, wide * 0.96f, 1.12f, 3.6f), new(to, 0.02f, 0.02f));
        // A band with stones crowns it.
        s.Loft(light, 14, new(4.6f, 1.72f, 1.32f, 3.6f), new(5.05f, 1.72f, 1.32f, 3.6f));
        for (var i = -1; i < 2; i++) s.Ball(dark, new(i * 0.85f, 4.83f, 1.3f), 0.2f, 0.16f, 0.1f, 6);
        s.Both(_ =>
        {
            using (s.At(new(0.78f, 3.42f, 1.2f), roll: 7)) s.Block(light, default, 1.25f, 0.42f, 0.6f, 0.1f);
            s.Ball(dark, new(0.75f, 3.05f, 1.14f), 0.48f, 0.36f, 0.14f, 10);
            // Lower and 0.06 further forward than the dark hollow, so that a shadow remains above
            // it, under the brow.
            s.Ball(light, new(0.75f, 2.95f, 1.2f), 0.3f, 0.16f, 0.12f, 8);
            s.Block(stone, new(1.62f, 2.1f, 0), 0.36f, 1.6f, 0.7f, 0.1f);
        });
        s.Block(light, new(0, 2, 1.3f), 0.72f, 1.6f, 0.75f, 0.14f, 0.55f);
        s.Ball(dark, new(0, 1.45f, 1.16f), 0.75f, 0.13f, 0.12f, 8);
        s.Ball(light, new(0, 1.2f, 1.14f), 0.62f, 0.15f, 0.18f, 8);
        Crack(s, land, new(-1.2f, 4.6f, 1.2f), new(-0.9f, 4.1f, 1.24f), new(-1.25f, 3.6f, 1.2f), new(-1, 2.7f, 1.22f), new(-1.2f, 2.2f, 1.2f));
        // A chip on the ground. Under the sinking and the scale its height comes to 0.7 * 1.08 -
        // 0.9, about -0.14, before the roll of the head.
        using (s.At(new(2, 0.7f, 1.2f), yaw: 25, roll: 20)) s.Block(new(stone.Color.Dark(0.1f), 0), default, 0.9f, 0.7f, 0.8f, 0.1f);
    }

    /// <summary>The chimney of an old forge, in which a fire still burns.</summary>
    private static void Forge(Solid s, Land land, Random dice)
    {
        var (stone, iron) = (new Paint(land.Stone.Dark(0.1f), 0), new Paint(land.Side.Dark(0.3f), 0.1f));
        s.Loft(stone, 12, new(-0.1f, 2.1f, 2.1f), new(2, 1.85f, 1.85f), new(3, 1, 1), new(6.6f, 0.8f, 0.8f));
        s.Loft(iron, 12, new(1.95f, 1.95f, 1.95f), new(2.2f, 1.85f, 1.85f));
        // Stones counts its heights from the origin, so the origin is lifted to where the chimney
        // starts. The call after it covers the broad hearth below.
        using (s.At(new(0, 2.9f, 0))) Stones(s, land.Stone, 1, 0.82f, 3.6f, dice);
        Stones(s, land.Stone.Light(0.08f), 2.1f, 1.86f, 2.2f, dice);
        // The top band ends at 6.75, just below the Chimney point at 6.8; a higher or lower stack
        // needs that point moved too.
        foreach (var high in new[] { 3.1f, 4.8f, 6.4f }) s.Loft(iron, 10, new(high, 1.08f, 1.08f), new(high + 0.35f, 1.06f, 1.06f));
        s.Ball(iron, new(0, 0.75f, 1.75f), 1.05f, 1, 0.5f, 12);
        // The glow is smaller than the iron ball but reaches further forward, to 2.37 against
        // 2.25, so the iron is left as a rim around it.
        s.Ball(new(Color.Rgb(0xFF9A40), 0, 0.75f), new(0, 0.65f, 1.95f), 0.74f, 0.7f, 0.42f, 12);
        for (var i = -1; i < 2; i++) s.Limb(iron, new(i * 0.36f, 0, 2.36f), new(i * 0.36f, 1.3f, 2.3f), 0.05f, 0.05f, 4);
    }

    /// <summary>A gate that has lost its wall and half of its arch.</summary>
    private static void Gate(Solid s, Land land, Random dice)
    {
        // Hewn turns each stone by a whole number of degrees from -4 to 4 and then draws its tint,
        // so each call takes two numbers from the dice and the order of the calls fixes the look
        // of the gate.
        var stone = Stone(land).Color;
        void Hewn(Vector3 at, float wide, float high, float roll = 0)
        {
            using (s.At(at, yaw: dice.Next(-4, 5), roll: roll)) s.Block(new(Tint(stone, dice), 0), default, wide, high, 1.25f, 0.1f, 0.97f);
        }
        for (var k = 0; k < 6; k++)
        {
            // Stones of 0.78 at steps of 0.8 leave thin joints, and every second one is 0.14
            // narrower. The left post has six and ends at 4.58, the right one four and ends at
            // 2.98; the capstones at 4.6 and 3 rest on these, so the counts and those heights
            // belong together.
            Hewn(new(-1.7f, k * 0.8f - 0.2f, 0), 1.4f - (k & 1) * 0.14f, 0.78f);
            if (k < 4) Hewn(new(1.7f, k * 0.8f - 0.2f, 0), 1.4f - (k & 1) * 0.14f, 0.78f);
        }
        Hewn(new(-1.7f, 4.6f, 0), 1.8f, 0.45f);
        Hewn(new(1.75f, 3, 0), 1, 0.6f, -9);
        // The rolls grow along the curve, and the last stone is close to the middle at x = 0.05,
        // where the arch breaks off.
        foreach (var (x, y, roll) in new[] { (-1.4f, 5, 12f), (-0.85f, 5.75f, -24f), (0.05f, 6.15f, -62f) }) Hewn(new(x, y, 0), 1.15f, 1, roll);
        // Hewn is given z = 0 here, because the outer place has already moved the stone out before
        // the gate.
        foreach (var (x, z, roll) in new[] { (0.7f, 1.6f, 14f), (2, 1.5f, -8f) }) using (s.At(new(0, 0, z))) Hewn(new(x, -0.1f, 0), 1.1f, 0.7f, roll);
        // Ivy climbs up the higher post.
        for (var i = 0; i < 9; i++) s.Ball(new(land.Leaf.Dark(i % 3 * 0.1f), Brushwork.Leafy), new(-2.2f + i % 3 * 0.3f + i * 0.05f, 0.2f + i * 0.42f, 0.66f), 0.36f, 0.34f, 0.14f, 6);
    }

    /// <summary>A windmill without its sails.</summary>
    private static void Mill(Solid s, Land land, Random dice)
    {
        Paint wall = new(Color.Rgb(0xEADFC6).Mix(land.Around, 0.12f), 0), roof = new(Color.Rgb(0xD0664A).Mix(land.Side, 0.08f), Brushwork.Leafy);
        s.Loft(wall, 8, new(0, 1.7f, 1.7f), new(4.3f, 1.1f, 1.1f));
        s.Loft(roof, 8, new(4.2f, 1.4f, 1.4f), new(4.5f, 1.35f, 1.35f), new(6, 0.1f, 0.1f));
        // Two rows of tiles on the cone. They draw in by 0.34 for 0.42 of height, nearly the slope
        // of the roof itself, and so lie close upon it. Only the first is darkened, as k % 2 is 0
        // for the second.
        for (var k = 1; k < 3; k++) s.Loft(new(roof.Color.Dark(k % 2 * 0.16f), Brushwork.Leafy), 10, new(4.4f + k * 0.42f, 1.42f - k * 0.34f, 1.42f - k * 0.34f), new(4.5f + k * 0.42f, 1.36f - k * 0.34f, 1.36f - k * 0.34f));
        // The wall goes on to 4.3, but the stones end at 3.2, so the top radius given is that of
        // the wall at 3.2, about 1.25, and not the 1.1 at its top.
        Stones(s, land.Stone.Light(0.12f), 1.7f, 1.25f, 3.2f, dice);
        Door(s, land, new(0, 0, 1.5f), 0.9f, 1.4f);
        // The axle starts inside the wall and ends at Hub. Sails builds around the origin, so its
        // result has to be placed at that same point.
        s.Limb(TownArt.Wood(land), new(0, Hub.Y, 0.8f), Hub, 0.2f, 0.16f, 6);
    }

    /// <summary>Builds the sails around the origin.</summary>
    internal static void Sails(Solid s, Land land)
    {
        Paint wood = new(Color.Rgb(0x6E523C), 0), cloth = new(Color.Rgb(0xEDE3CB).Mix(land.Around, 0.25f), 0);
        for (var i = 0; i < 4; i++)
            using (s.At(default, roll: i * 90))
            {
                // They are so short that none ever turns over the board.
                s.Horn(wood, 0.11f, 0.08f, default, new(0, 2.2f, 0));
                // The cloth lies on one side of its spar, from 0.08 to 0.74, so the four sails
                // turned by 90 degrees look like a pinwheel. With the hub at 4.3 and spars of 2.2,
                // the tips stay 2.1 above the ground.
                s.Sheet(cloth, cloth, 1, 1, 0.06f, (u, v) => new(0.08f + u * 0.66f, 0.5f + v * 1.62f, 0));
            }
    }

    /// <summary>A lighthouse without a keeper. Its lamp still burns.</summary>
    private static void Lighthouse(Solid s, Land land, Random dice)
    {
        Paint pale = new(Color.Rgb(0xE6E0D2).Mix(land.Around, 0.1f), 0), red = new(Color.Rgb(0xB84A3E).Mix(land.Around, 0.1f), 0);
        s.Loft(new(land.Stone, 0), 8, new(-0.6f, 2.2f, 2.2f), new(0.5f, 1.9f, 1.9f));
        // Each band is 1 high, and its upper radius equals the lower one of the next, such as 1.38
        // for the first two, so the tower tapers without steps. The colours alternate and begin
        // and end pale.
        for (var i = 0; i < 5; i++) s.Loft(i % 2 == 0 ? pale : red, 10, new(0.4f + i, 1.5f - i * 0.12f, 1.5f - i * 0.12f), new(1.4f + i, 1.38f - i * 0.12f, 1.38f - i * 0.12f));
        s.Loft(Dark(land), 10, new(5.4f, 1.25f, 1.25f), new(5.6f, 1.25f, 1.25f));
        // The lamp fills the heights from 5.6 to 6.4. Lamp names its middle, 6, and has to follow
        // if this moves.
        s.Loft(new(Color.Rgb(0xFFE2A0), 0, 0.6f), 8, new(5.6f, 0.65f, 0.65f), new(6.4f, 0.65f, 0.65f));
        s.Loft(red, 8, new(6.35f, 0.95f, 0.95f), new(7.2f, 0.06f, 0.06f));
        // A height of 0.9 yields a single row of stones, just enough for the low base.
        Stones(s, land.Stone.Light(0.05f), 2.2f, 1.9f, 0.9f, dice);
        Door(s, land, new(0, 0.5f, 1.35f), 0.8f, 1.2f);
        // The wall narrows with height, so the windows move in as well: z is 1.16 at 2.6 and 0.99
        // at 4.3, each slightly within the wall there.
        foreach (var high in new[] { 2.6f, 4.3f }) s.Block(Dark(land), new(0.1f, high, 1.42f - high * 0.1f), 0.36f, 0.6f, 0.2f, 0.05f);
    }

    /// <summary>A toadstool under which a house would have room.</summary>
    private static void Toadstool(Solid s, Land land, Random dice)
    {
        Paint stem = new(Color.Rgb(0xD8C8AC).Mix(land.Around, 0.12f), Brushwork.Leafy), cap = new(Color.Rgb(0xCC5646).Mix(land.Around, 0.08f), Brushwork.Leafy);
        s.Loft(stem, 10, new(-0.1f, 1.1f, 1.1f), new(1.2f, 0.75f, 0.75f), new(4, 0.6f, 0.6f));
        // The darker underside of the cap. At 2.3 it stays within the cap's foot of 2.5, so its
        // edge is covered.
        s.Loft(stem with { Color = stem.Color.Dark(0.25f) }, 12, new(3.5f, 0.7f, 0.7f), new(3.7f, 2.3f, 2.3f));
        s.Loft(cap, 12, new(3.65f, 2.5f, 2.5f), new(4.1f, 2.55f, 2.55f), new(5.1f, 1.9f, 1.9f), new(5.7f, 0.8f, 0.8f));
        // The middles of the spots lie inside the cap, so only their outer parts show as bumps.
        // The first is 2.18 from the axis, where the cap reaches about 2.26.
        foreach (var (x, y, z, size) in new[] { (-1.3f, 4.55f, 1.75f, 0.5f), (0.6f, 4.5f, 2.1f, 0.42f), (1.6f, 4.9f, 0.9f, 0.4f), (-0.2f, 5.45f, 0.9f, 0.5f) }) s.Ball(stem, new(x, y, z), size, size * 0.8f, size * 0.5f, 8);
    }

    /// <summary>A small airship that is moored to the ground. Its crew has gone for a walk.</summary>
    private static void Airship(Solid s, Land land, Random dice)
    {
        Paint skin = new(Color.Rgb(0xE2CA98).Mix(land.Around, 0.08f), 0), stripe = new(Color.Rgb(0xB4503E).Mix(land.Around, 0.08f), 0), wood = TownArt.Wood(land), rope = new(Color.Rgb(0x6A5644), 0);
        const float high = 4.7f;
        using var whole = s.At(default, scale: 0.9f);
        // A loft grows along y, so the roll lays the hull almost level; the missing 6 degrees
        // leave it slightly tilted. The fins are built in the same place and tilt with it.
        using (s.At(new(0, high, 0), roll: 84))
        {
            (float At, float Wide)[] rings = [(-2.6f, 0.05f), (-2.2f, 0.62f), (-1.5f, 1.12f), (-0.6f, 1.38f), (0.4f, 1.36f), (1.3f, 1.05f), (2.1f, 0.55f), (2.6f, 0.12f)];
            // Each pair of neighbouring rings becomes its own loft, so that the colour can change
            // between them. Eight rings give seven sections, the first and the last in the stripe
            // colour.
            for (var i = 0; i + 1 < rings.Length; i++) s.Loft(i % 2 == 0 ? stripe : skin, 14, new(rings[i].At, rings[i].Wide, rings[i].Wide), new(rings[i + 1].At, rings[i + 1].Wide, rings[i + 1].Wide));
            for (var i = 0; i < 4; i++) using (s.At(default, yaw: i * 90 + 45)) s.Plate(stripe, 0.12f, 0.04f, 0, new(0.5f, 1.5f), new(1.35f, 2.3f), new(1.35f, 3), new(0.2f, 2.6f));
        }
        // The rings go up the outside to the rim at 2.15, then inwards and down to a floor at 1.7,
        // which makes an open basket.
        s.Loft(wood, 8, new(1.4f, 0.75f, 0.5f, 3), new(2.15f, 0.95f, 0.65f, 3), new(2.15f, 0.8f, 0.5f, 3), new(1.7f, 0.75f, 0.45f, 3), new(1.7f, 0.02f, 0.02f));
        // The hoops widen with y at about the rate of the basket and keep some 0.05 outside it, so
        // they stay visible at both heights.
        foreach (var y in new[] { 1.58f, 2.02f }) s.Loft(new(wood.Color.Light(0.2f), 0), 8, new(y, 0.83f + (y - 1.5f) * 0.26f, 0.58f + (y - 1.5f) * 0.2f, 3), new(y + 0.15f, 0.87f + (y - 1.5f) * 0.26f, 0.61f + (y - 1.5f) * 0.2f, 3));
        s.Both(_ =>
        {
            foreach (var z in new[] { 0.5f, -0.4f }) s.Limb(rope, new(0.85f, 2.1f, z), new(1.25f, 3.8f, z * 1.6f), 0.05f, 0.05f, 4);
            s.Ball(new(Color.Rgb(0xB89A6A).Mix(land.Around, 0.3f), 0), new(0.75f, 1.55f, 0.66f), 0.2f, 0.3f, 0.18f, 8);
        });
        // One slack rope holds it.
        s.Horn(rope, 0.04f, 0.04f, new(0.7f, 1.5f, 0.3f), new(1, 0.75f, 0.5f), new(1.5f, 0.3f, 0.7f), new(2.2f, 0.35f, 0.9f));
        // The post stands where the mooring rope ends; both need moving together.
        s.Limb(wood, new(2.2f, -0.1f, 0.9f), new(2.35f, 0.5f, 0.9f), 0.14f, 0.11f, 6);
        using (s.At(new(-0.6f, 0, 1), yaw: 20)) s.Block(wood, default, 0.8f, 0.7f, 0.7f, 0.06f);
        using (s.At(new(0.5f, 0, 1.2f), yaw: -15)) s.Block(new(wood.Color.Light(0.12f), 0), default, 0.6f, 0.5f, 0.6f, 0.06f);
    }

    /// <summary>The great bell of a town that has gone. It hangs in its frame, and has cracked.</summary>
    private static void Bell(Solid s, Land land, Random dice)
    {
        Paint bronze = new(Color.Rgb(0x8FA58A).Mix(land.Around, 0.12f), 0.1f), old = bronze with { Color = bronze.Color.Dark(0.24f) }, wood = TownArt.Wood(land), pale = new(wood.Color.Light(0.14f), 0);
        s.Both(_ =>
        {
            s.Block(Stone(land), new(1.95f, -0.2f, 0), 0.9f, 0.7f, 1.2f, 0.1f, 0.9f);
            s.Block(wood, new(1.95f, 0.3f, 0), 0.42f, 5.05f, 0.42f, 0.06f);
            s.Limb(pale, new(1.85f, 3.2f, 0.1f), new(0.9f, 4.5f, 0.1f), 0.13f, 0.13f, 6);
        });
        s.Block(pale, new(0, 4.4f, 0), 5, 0.45f, 0.55f, 0.07f);
        // Flat stones pave the ground below it.
        for (var i = 0; i < 6; i++) s.Block(new(Tint(land.Stone.Light(0.08f), dice), 0), new((i % 3 - 1) * 0.98f, -0.1f, i / 3 * 0.9f - 0.1f), 0.9f, 0.26f, 0.82f, 0.07f);
        // Built before the bell's own place is opened, or the roof would tilt and shrink along
        // with the bell.
        Shelter(s, Color.Rgb(0xD0664A).Mix(land.Side, 0.1f), pale, land.HasSnow);
        // From here on everything swings with the bell: bands, clapper and crack. The turn is
        // about the middle of its mouth, and the crown comes to about 1.35 + 3.2 * 0.94 = 4.36,
        // just under the beam at 4.4.
        using var hung = s.At(new(0, 1.35f, 0), roll: -6, scale: 0.94f);
        s.Loft(bronze, 14, new(0, 1.45f, 1.45f), new(0.3f, 1.3f, 1.3f), new(1.1f, 1.02f, 1.02f), new(2.1f, 0.88f, 0.88f), new(2.6f, 0.6f, 0.6f), new(2.75f, 0.2f, 0.2f), new(3.2f, 0.18f, 0.18f));
        s.Loft(old, 14, new(0.36f, 1.32f, 1.32f), new(0.56f, 1.25f, 1.25f));
        s.Loft(old, 14, new(1.95f, 0.95f, 0.95f), new(2.1f, 0.92f, 0.92f));
        s.Ball(old, new(0.1f, -0.15f, 0), 0.34f, 0.36f, 0.34f, 8);
        Crack(s, land, new(0.5f, 0, 1.38f), new(0.35f, 0.5f, 1.24f), new(0.55f, 0.9f, 1), new(0.4f, 1.4f, 0.95f));
    }

    /// <summary>Builds the roof over the bell. It is narrow and high up, so that the whole bell shows below it. Broad rows of tiles lie over each other.</summary>
    private static void Shelter(Solid s, Color roof, Paint beam, bool hasSnow)
    {
        const int rows = 3;
        const float eaves = 5.3f, high = 0.42f, half = 2.6f, deep = 0.95f;
        for (var k = 0; k < rows; k++)
        {
            // Each row is set higher, shorter and shallower than the one below: the feet are at
            // 5.3, 5.72 and 6.14, the half widths 2.6, 2.18 and 1.76.
            var (foot, wide, far) = (eaves + k * high, half - k * 0.42f, deep - k * 0.3f);
            Paint tiles = new(roof.Dark(0.08f * (rows - 1 - k)), hasSnow ? 0 : Brushwork.Leafy), joint = tiles with { Color = tiles.Color.Dark(0.3f) };
            // The first two rings share one height and so form the lip of the eaves. The top ends
            // 0.06 above the foot of the next row, which therefore laps over it.
            s.Loft(tiles, 8, new(foot, wide - 0.1f, far - 0.1f, 9), new(foot, wide, far, 9), new(foot + 0.12f, wide, far, 9), new(foot + high + 0.06f, wide - 0.5f, far - 0.36f, 9));
            // Joints are 0.7 apart, and odd rows are shifted by half of that, so no joint
            // continues the one below. The bounds keep them 0.4 from the ends: the rows get 6, 5
            // and 4 joints, the last one dropping its start at -1.75.
            for (var x = (k % 2 - 1) * 0.35f - 1.4f; x < wide - 0.4f; x += 0.7f)
                if (x > 0.4f - wide) s.Limb(joint, new(x, foot + 0.1f, far), new(x * 0.86f, foot + high + 0.02f, far - 0.3f), 0.025f, 0.025f, 6);
        }
        // Comes to 5.3 + 3 * 0.42 + 0.04 = 6.6, and follows if the rows or their height change.
        var ridge = eaves + rows * high + 0.04f;
        s.Limb(new(roof.Dark(0.25f), Brushwork.Leafy), new(-1.35f, ridge, 0), new(1.35f, ridge, 0), 0.15f, 0.15f, 6);
        s.Both(_ => s.Limb(beam, new(1.3f, ridge, 0), new(1.3f, ridge + 0.45f, 0), 0.1f, 0.03f, 6));
    }
}
