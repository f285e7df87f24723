/*
 * Adds houses, camp goods and other village things to a Solid that the caller owns, and keeps
 * nothing between calls. The builders work in nested frames: At moves, turns or scales what is
 * drawn until its using scope ends, so the order of scopes decides where a part lands. Colours are
 * mostly mixed with those of the Land, which ties the things to their surroundings. Variation
 * comes from index arithmetic, except for one draw from the caller's dice in Ruin.
 */
using Engine;

namespace Art;

/// <summary>Builds what people have left behind around a board. Fronts look along the z axis, and stand on the origin.</summary>
internal static class TownArt
{
    /// <summary>
    /// Ruin, Tent, Well, Stall and Hay take their wood from here, so a change of this colour shows
    /// in all five.
    /// </summary>
    internal static Paint Wood(Land land) => new(Color.Rgb(0x8A6A4A).Mix(land.Side, 0.35f), 0);

    /// <summary>Builds a small house with light walls under a broad roof. It is turned a little, so that the front lies in the light and its end in the shade.</summary>
    internal static void Cottage(Solid s, Land land, float wide, Color roof)
    {
        // The depth is counted from the middle, so the house is 2 deep. The roof reaches 0.3
        // further on either side.
        const float deep = 1, eaves = 2.1f, ridge = 3.3f, over = 0.3f;
        var half = wide / 2;
        Paint wall = new(Color.Rgb(0xF2E4C6).Mix(land.Around, 0.08f), Brushwork.Leafy), beam = new(Color.Rgb(0x9A6C44), 0), white = new(Color.Rgb(0xFFF6E0), 0), colour = new(Color.Rgb(0x4E8FB0), 0), stone = new(land.Stone.Light(0.2f), 0);
        // Moves the middle of the house back by its half depth, which brings the front wall to the
        // origin. The frame lasts to the end of the method.
        using var turned = s.At(new(0, 0, -1), yaw: 3);
        // The outline is the end wall with its gable. Turned by 90 degrees, its thickness becomes
        // the width of the house, from -half to half. The tip stays 0.1 below the ridge, under the
        // tiles.
        using (s.At(new(-half, 0, 0), yaw: 90)) s.Slab(wall, wall, wide, 0.05f, new(-deep, 0), new(deep, 0), new(deep, eaves), new(0, ridge - 0.1f), new(-deep, eaves));
        s.Block(stone, new(0, -0.1f, 0), wide + 0.14f, 0.36f, deep * 2 + 0.14f, 0.05f);
        // Broad rows of tiles lie over each other. Growth would hide them, and only lies on them as snow.
        const int rows = 3;
        foreach (var side in new[] { -1, 1 })
            for (var k = 0; k < rows; k++)
            {
                Paint tiles = new(roof.Dark(0.07f * (rows - 1 - k)), land.HasSnow ? 0 : Brushwork.Leafy);
                // Here t runs from the ridge to the eaves, and each row is 12 percent longer than
                // its share. The lift of 0.07 at its lower edge puts it over the next: row 0 ends
                // at height 2.93, where row 1 lies at about 2.87. The factor -side turns the
                // sheet's direction round on the other slope. The test with "is var t" always
                // holds and only names the value.
                s.Sheet(tiles, tiles, 6, 1, 0.17f, (u, v) => (k + v * 1.12f) / rows is var t ? new((u - 0.5f) * -side * (wide + 0.8f), ridge + 0.12f - t * (ridge - eaves + 0.3f) + v * 0.07f, side * t * (deep + over)) : default);
            }
        s.Block(new(roof.Dark(0.2f), Brushwork.Leafy), new(0, ridge + 0.02f, 0), wide + 0.9f, 0.24f, 0.34f, 0.08f);
        // The chimney starts at 2.4, hidden below the tiles, and ends at 4.15, inside its cap,
        // which starts at 4.05.
        s.Block(stone, new(half * 0.55f, ridge - 0.9f, -0.35f), 0.62f, 1.75f, 0.62f, 0.06f);
        s.Block(stone, new(half * 0.55f, ridge + 0.75f, -0.35f), 0.8f, 0.2f, 0.8f, 0.05f);
        // From here on, z = 0 is the front wall. The window's frame below is nested in this one,
        // so its heights count from 0.85 above the ground.
        using var front = s.At(new(0, 0, deep));
        s.Block(beam, new(-half * 0.42f, 0, 0), 0.98f, 1.66f, 0.16f, 0.04f);
        // The door is as thick as its frame but stands 0.05 further out. Without that step the
        // frame would cover it.
        s.Block(colour, new(-half * 0.42f, 0, 0.05f), 0.72f, 1.52f, 0.16f, 0.04f);
        s.Ball(new(Palette.Gold, 0), new(-half * 0.42f - 0.22f, 0.62f, 0.15f), 0.08f, 0.08f, 0.06f, 6);
        s.Block(stone, new(-half * 0.42f, -0.1f, 0.4f), 1.2f, 0.2f, 0.6f, 0.05f);
        using var window = s.At(new(half * 0.45f, 0.85f, 0));
        s.Block(white, default, 0.86f, 0.8f, 0.14f, 0.04f);
        s.Block(new(Color.Rgb(0x4A6A84), 0), new(0, 0.1f, 0.04f), 0.62f, 0.58f, 0.14f, 0.02f);
        s.Block(white, new(0, 0.1f, 0.08f), 0.1f, 0.58f, 0.14f, 0.02f);
        s.Both(_ => s.Block(colour, new(0.6f, 0.02f, 0.02f), 0.28f, 0.76f, 0.14f, 0.04f));
        // The height of -0.9 undoes the window's 0.85, which sets the flowers just below the
        // ground line.
        for (var i = -1; i < 2; i++) PlantArt.Flowers(s, land, new(i * 0.52f, -0.9f, 0.4f), Color.Rgb(i == 0 ? 0xFFD85A : 0xF08A9A), 0.62f);
    }

    /// <summary>Builds a low fence of light wood along the x axis, from the origin.</summary>
    internal static void Fence(Solid s, float length)
    {
        const float step = 1.9f;
        Paint post = new(Color.Rgb(0xD8B888), 0), rail = new(Color.Rgb(0xF0DAB0), 0);
        // The step between posts is fixed, so the length is rounded to whole steps: a length of 10
        // gives 5 steps, 6 posts and a fence of 9.5. Below 0.95 only one post with short rails is
        // left.
        var count = (int)MathF.Round(length / step);
        for (var i = 0; i <= count; i++) s.Block(post, new(i * step, -0.1f, 0), 0.3f, 1.15f, 0.3f, 0.07f);
        // The rails stick out 0.25 past the posts at both ends.
        foreach (var high in new[] { 0.3f, 0.68f }) s.Block(rail, new(count * step / 2, high, 0.12f), count * step + 0.5f, 0.19f, 0.12f, 0.03f);
    }

    /// <summary>Builds the front of a house that has broken off above the door. Its stones lie bare at the edges, and ivy climbs the end that still stands.</summary>
    internal static void Ruin(Solid s, Land land, float wide, Random dice)
    {
        const float course = 0.44f, length = 0.74f;
        // The only draw from the dice; it puts high between 1.9 and 2.8. The side walls lose up to
        // 0.9 of their height towards the back, and the lowest still keeps about 0.28 at the
        // smallest value.
        var (half, high) = (wide / 2, 1.9f + dice.NextSingle() * 0.9f);
        var stone = Color.Rgb(0xD2BE9E).Mix(land.Stone, 0.35f);
        Paint core = new(stone.Dark(0.34f), Brushwork.Leafy), dark = new(land.Side.Dark(0.5f), Brushwork.Leafy), beam = new(Wood(land).Color.Dark(0.15f), Brushwork.Leafy);
        // The wall is highest at the right, and lowest over the door.
        float Top(float x) => high * (x / half) switch { < -0.75f => 1.02f, < -0.4f => 0.8f, < 0.1f => 0.72f, < 0.45f => 0.95f, < 0.75f => 1.25f, _ => 1.45f };
        using var turned = s.At(new(0, 0, -0.6f), yaw: 12);
        // The side walls run back into the shade.
        foreach (var (x, back, up) in new[] { (half - 0.25f, 1.5f, 0.95f), (0.25f - half, 1.1f, 0.62f) })
            for (var k = 0; k < 3; k++) s.Block(new(stone.Dark(0.2f + k * 0.05f), Brushwork.Leafy), new(x, -0.1f, -0.4f - k * back / 3), 0.46f, high * up - k * 0.45f, back / 3 + 0.04f, 0.05f);
        // The limit of 1.5 lies just above the highest step of Top, 1.45, so no course is missed.
        // Odd courses start half a stone further left, which staggers the joints.
        for (var k = 0; k * course < high * 1.5f; k++)
            for (var x = -half - (k & 1) * length / 2; x < half - 0.05f; x += length)
            {
                // Stones that reach past the ends of the wall are cut off there.
                var (from, to) = (MathF.Max(x, -half), MathF.Min(x + length, half));
                var middle = (from + to) / 2;
                // Skips slivers, and stones of which more than 0.3 of the course would rise above
                // the broken edge. With high = 2 the edge over the door is 1.44, which leaves 3
                // courses; at the right end it is 2.9, which leaves 6.
                if (to - from < 0.2f || (k + 0.7f) * course > Top(middle)) continue;
                // Gives a number from 0 to 6 that depends only on the stone's place. The column
                // counts in half stones and is -1 at the start of odd courses; the part from k
                // keeps the sum from going below zero.
                var tone = (k * 5 + (int)MathF.Round((x + half) / length * 2) * 3) % 7;
                s.Block(new(tone < 2 ? stone.Light(0.16f) : tone < 4 ? stone.Dark(0.1f) : stone, Brushwork.Leafy), new(middle, k * course, -0.05f * (tone % 3)), to - from - 0.03f, course - 0.03f, 0.6f, 0.06f);
            }
        // This dark body fills the wall behind the stones. Its front lies at 0.15 and theirs at
        // 0.2 or more, so it shows through the joints.
        s.Block(core, new(0, 0, -0.08f), wide - 0.1f, high * 0.66f, 0.46f, 0.02f);
        using (s.At(new(0, 0, 0.24f)))
        {
            LandmarkArt.Door(s, land, new(-half * 0.35f, 0, 0), 0.85f, 1.15f);
            s.Block(new(stone.Light(0.2f), Brushwork.Leafy), new(half * 0.42f, 0.72f, 0.02f), 0.96f, 0.94f, 0.16f, 0.04f);
            s.Block(dark, new(half * 0.42f, 0.84f, 0.06f), 0.64f, 0.7f, 0.16f, 0.03f);
            s.Limb(beam, new(half * 0.42f - 0.34f, 0.9f, 0.14f), new(half * 0.42f + 0.34f, 1.42f, 0.14f), 0.06f, 0.06f, 4);
            // Ivy hangs over the high end, and stones that have fallen lie before the low one.
            for (var i = 0; i < 20; i++)
            {
                var (down, size) = (i / 20f, 0.3f - i * 0.007f);
                // The remainder runs through 0, 2, 4, 1, 3 and scatters the leaves. Its sideways
                // share shrinks with down, so the ivy narrows from about 0.75 at the top to 0.1 at
                // the bottom.
                var at = new Vector3(half * 0.92f - (i * 7 % 5) * 0.17f * (1.1f - down), high * (1.22f - down * 0.95f) - (i * 7 % 5) * 0.1f, 0.02f + i % 3 * 0.05f);
                s.Ball(new(i % 3 == 0 ? land.Leaf.Light(0.16f) : i % 3 == 1 ? land.Leaf.Dark(0.22f) : land.Leaf.Dark(0.06f), Brushwork.Leafy), at, size, size * 0.8f, 0.12f, 7);
            }
        }
        foreach (var (x, z, size, yaw) in new[] { (-0.95f, 0.75f, 0.5f, 24f), (-0.7f, 1.05f, 0.34f, -18f), (0.35f, 0.8f, 0.4f, 40f), (0.62f, 0.95f, 0.28f, 10f) })
            using (s.At(new(half * x, -0.06f, z), yaw: yaw, roll: yaw * 0.4f)) s.Block(new(stone.Dark(0.06f), Brushwork.Leafy), default, size * 1.3f, size * 0.8f, size, 0.07f);
    }

    /// <summary>Builds a pointed tent with a band, whose entrance stands open.</summary>
    internal static void Tent(Solid s, Land land)
    {
        const float wide = 1.75f, high = 2.9f;
        Paint cloth = new(Color.Rgb(0xEADBB8).Mix(land.Around, 0.1f), Brushwork.Leafy), band = new(Color.Rgb(0x3E8C8A).Mix(land.Around, 0.1f), Brushwork.Leafy);
        // The radius falls evenly from 1.83 at the ground to 0.08 at the tip. Neighbouring rings
        // of cloth take it at the same height, so they meet without a gap.
        float Radius(float y) => wide * (1 - y / high) + 0.08f;
        foreach (var (from, to, paint) in new[] { (0f, 0.35f, band), (0.35f, 1.5f, cloth), (1.5f, 1.85f, band), (1.85f, high, cloth) })
            s.Loft(paint, 10, new(from, Radius(from), Radius(from)), new(to, Radius(to), Radius(to)));
        // The entrance is a dark triangle, 1.15 wide at the ground and closed at 1.5. It follows
        // the slope of the cloth and lies 0.04 before it.
        s.Sheet(new(land.Side.Dark(0.5f), Brushwork.Leafy), new(land.Side.Dark(0.5f), Brushwork.Leafy), 1, 3, 0.05f, (u, v) => new((u - 0.5f) * 1.15f * (1 - v), v * 1.5f, Radius(v * 1.5f) + 0.04f));
        for (var i = 0; i < 3; i++) s.Limb(Wood(land), new(0, high - 0.2f, 0), new(0.3f * (i - 1), high + 0.5f, 0.1f * i), 0.06f, 0.05f, 5);
    }

    /// <summary>Builds two boxes and a barrel that stand together.</summary>
    internal static void Stores(Solid s, Land land)
    {
        Paint wood = new(Color.Rgb(0xA87C4E).Mix(land.Side, 0.12f), Brushwork.Leafy), pale = new(wood.Color.Light(0.2f), Brushwork.Leafy), iron = new(land.Side.Dark(0.4f), Brushwork.Leafy);
        // The second box starts at 1, which is where the upper band of the first ends (0.82 +
        // 0.18). The two must change together.
        foreach (var (x, y, z, size, yaw) in new[] { (-0.55f, 0f, 0f, 1f, 8f), (-0.4f, 1f, -0.05f, 0.7f, -16f) })
            using (s.At(new(x, y, z), yaw: yaw, scale: size))
            {
                s.Block(wood, default, 0.94f, 0.96f, 0.94f, 0.04f);
                foreach (var high in new[] { 0f, 0.82f }) s.Block(pale, new(0, high, 0), 1.04f, 0.18f, 1.04f, 0.03f);
            }
        using var barrel = s.At(new(0.62f, 0, 0.25f));
        // The last two rings share the height of 1, and so close the barrel with a flat lid.
        s.Loft(wood with { Color = wood.Color.Dark(0.12f) }, 10, new(0, 0.38f, 0.38f), new(0.5f, 0.48f, 0.48f), new(1, 0.38f, 0.38f), new(1, 0.02f, 0.02f));
        foreach (var high in new[] { 0.18f, 0.7f }) s.Loft(iron, 10, new(high, 0.47f, 0.47f), new(high + 0.12f, 0.48f, 0.48f));
    }

    /// <summary>Builds a well below a small roof.</summary>
    internal static void Well(Solid s, Land land)
    {
        Paint stone = new(land.Stone.Light(0.12f), 0), roof = new(Color.Rgb(0xD0664A).Mix(land.Side, 0.08f), Brushwork.Leafy);
        // The rings climb the outside, cross the rim and go down again inside to 0.5, which leaves
        // the well hollow. The water below is 0.05 wider than the wall there, so no gap shows.
        s.Loft(stone, 12, new(-0.1f, 1.55f, 1.55f), new(0.95f, 1.5f, 1.5f), new(1, 1.1f, 1.1f), new(0.5f, 1.05f, 1.05f));
        s.Loft(new(land.Water.Mix(Color.Rgb(0x2F6C8E), 0.6f), Brushwork.Leafy), 12, new(0.5f, 1.1f, 1.1f), new(0.52f, 0.02f, 0.02f));
        // The posts stand in the middle of the wall's thickness and end at 2.8, 0.1 inside the
        // roof.
        s.Both(_ => s.Block(Wood(land), new(1.3f, 0.6f, 0), 0.22f, 2.2f, 0.22f, 0.03f));
        s.Limb(Wood(land), new(-1.4f, 1.9f, 0), new(1.4f, 1.9f, 0), 0.13f, 0.13f, 6);
        using (s.At(new(0, 2.7f, 0))) s.Loft(roof, 4, new(0, 2.1f, 1.5f), new(0.1f, 2.1f, 1.5f), new(1, 1.2f, 0.05f));
    }

    /// <summary>Builds a stall with fruit below a striped awning.</summary>
    internal static void Stall(Solid s, Land land)
    {
        Paint white = new(Color.Rgb(0xF2E8D2), Brushwork.Leafy), stripe = new(Color.Rgb(0x3E9C94), Brushwork.Leafy);
        s.Both(_ =>
        {
            foreach (var (z, high) in new[] { (-0.9f, 2.9f), (0.9f, 2.3f) }) s.Block(Wood(land), new(1.75f, 0, z), 0.18f, high, 0.18f, 0.03f);
        });
        s.Block(Wood(land), new(0, 0, 1.1f), 3.6f, 0.9f, 0.9f, 0.05f);
        // Whole division by 4 makes three groups of four fruits, one colour each. The remainder by
        // 2 sets them in two rows.
        for (var i = 0; i < 12; i++) s.Ball(new(Color.Rgb(i / 4 == 0 ? 0xE8583C : i / 4 == 1 ? 0xF4C040 : 0x8CBC48), Brushwork.Leafy), new(i * 0.29f - 1.6f, 1, 1.2f + i % 2 * 0.26f), 0.2f, 0.2f, 0.2f, 6);
        // Seven strips of 0.6 span -2.1 to 2.1, and the odd count puts a coloured strip at both
        // ends. The cube of v lets the awning droop more towards the front, from 3 down to 2.
        for (var i = 0; i < 7; i++) s.Sheet(i % 2 == 0 ? stripe : white, i % 2 == 0 ? stripe : white, 1, 3, 0.08f, (u, v) => new((i + u) * 0.6f - 2.1f, 3 - 0.7f * v - 0.3f * v * v * v, v * 2.1f - 1.1f));
    }

    /// <summary>Builds a stack of hay in layers, whose straws hang over each other, with a rope around it.</summary>
    internal static void Hay(Solid s, Land land)
    {
        var hay = Color.Rgb(0xE8BE5A).Mix(land.Around, 0.1f);
        s.Loft(new(hay.Dark(0.3f), Brushwork.Leafy), 12, new(-0.1f, 1.2f, 1.2f), new(0.6f, 1.2f, 1.2f));
        // Each layer starts below the top of the one before and is wider than that top, which
        // makes the overhang: the second starts at 0.72 with 1.4, while the first ends at 0.95
        // with 1.2. A negative dark stands for lightening.
        foreach (var (from, wide, top, high, dark) in new[] { (0.1f, 1.42f, 1.2f, 0.85f, 0.16f), (0.72f, 1.4f, 0.95f, 0.8f, 0.08f), (1.3f, 1.08f, 0.5f, 0.75f, 0f), (1.84f, 0.66f, 0.05f, 0.62f, -0.12f) })
        {
            var layer = dark < 0 ? hay.Light(-dark) : hay.Dark(dark);
            s.Loft(new(layer, Brushwork.Leafy), 28, new(from, wide, wide, Fold: 0.1f), new(from + high * 0.5f, (wide + top) * 0.52f, (wide + top) * 0.52f, Fold: 0.03f), new(from + high, top, top));
        }
        using (s.At(new(0, 0.2f, 0))) PlantArt.Strokes(s, hay, 1.3f, 2.1f, 60, 0.5f, 0.05f);
        s.Loft(new(Wood(land).Color.Dark(0.1f), Brushwork.Leafy), 14, new(0.98f, 1.38f, 1.38f), new(1.1f, 1.34f, 1.34f));
        s.Limb(Wood(land), new(0, 2.2f, 0), new(0.06f, 2.9f, 0), 0.08f, 0.06f, 5);
    }

    /// <summary>Builds a wheel with spokes around the origin.</summary>
    internal static void Wheel(Solid s, Paint wood)
    {
        // Of the 17 points the last falls on the first, which closes the rim.
        s.Horn(wood, 0.09f, 0.09f, [.. Enumerable.Range(0, 17).Select(static i => MathF.SinCos(i * MathF.Tau / 16) is var (sin, cos) ? new Vector3(cos, sin, 0) * 0.62f : default)]);
        // Each bar runs through the hub from rim to rim, so four bars make eight spokes.
        for (var i = 0; i < 4; i++) using (s.At(default, roll: i * 45)) s.Block(new(wood.Color.Light(0.15f), 0), new(0, -0.6f, 0), 0.09f, 1.2f, 0.07f, 0.02f);
        s.Ball(wood, default, 0.15f, 0.15f, 0.12f, 8);
    }

    /// <summary>Builds a cart full of hay, whose shafts rest on the ground.</summary>
    internal static void Cart(Solid s, Land land)
    {
        Paint wood = new(Color.Rgb(0xA8744A).Mix(land.Side, 0.1f), Brushwork.Leafy), pale = new(wood.Color.Light(0.2f), Brushwork.Leafy), dark = new(wood.Color.Dark(0.3f), 0);
        var hay = Color.Rgb(0xEBC25E).Mix(land.Around, 0.08f);
        // Body, hay and shafts share this tilt. The wheel is built after the scope has ended and
        // stays clear of it.
        using (s.At(new(0, 0.72f, 0), roll: -5))
        {
            s.Block(wood, default, 3, 0.7f, 1.7f, 0.05f, 1.06f);
            foreach (var high in new[] { 0.02f, 0.5f }) s.Block(pale, new(0, high, 0.04f), 3.16f, 0.16f, 1.8f, 0.03f);
            using (s.At(new(0, 0.6f, 0)))
            {
                s.Loft(new(hay, Brushwork.Leafy), 20, new(0, 1.5f, 0.9f, 3), new(0.35f, 1.6f, 1, Fold: 0.06f), new(0.85f, 1.1f, 0.7f, Fold: 0.06f), new(1.1f, 0.4f, 0.25f), new(1.12f, 0.02f, 0.02f));
                PlantArt.Strokes(s, hay, 1.55f, 1.1f, 44, 0.45f, 0.05f);
            }
            s.Limb(pale, new(-1.5f, 0.1f, 0.6f), new(-3, -0.85f, 0.6f), 0.08f, 0.07f, 6);
            s.Limb(pale, new(-1.5f, 0.1f, -0.6f), new(-3, -0.85f, -0.6f), 0.08f, 0.07f, 6);
        }
        using (s.At(new(0.3f, 0.66f, 1.08f), scale: 1.12f)) Wheel(s, dark);
    }

    /// <summary>Builds a round fountain of hewn stones. Water runs over the edge of its bowl.</summary>
    internal static void Fountain(Solid s, Land land)
    {
        const int stones = 12;
        // Skin joins two of these circles. They have the same number of points and start at the
        // same angle, so the points face each other in pairs.
        static Vector3[] Circle(float far, float y) => [.. Enumerable.Range(0, 24).Select(i => MathF.SinCos(i * MathF.Tau / 24) is var (z, x) ? new Vector3(x * far, y, z * far) : default)];
        Paint stone = new(land.Stone.Light(0.1f), 0), dark = new(land.Stone.Dark(0.3f), 0);
        var blue = land.Water.Mix(Color.Rgb(0x3C9CC4), 0.7f);
        // Water glows a little, so that nothing is painted on it.
        Paint water = new(blue, 0.1f, 0.05f), wave = new(blue.Light(0.35f), 0.1f, 0.05f), foam = new(blue.Light(0.6f), 0.1f, 0.05f);
        s.Loft(dark, 16, new(-0.1f, 2.45f, 2.45f), new(0.1f, 2.45f, 2.45f), new(0.12f, 2, 2), new(0.5f, 2, 2));
        for (var i = 0; i < stones; i++)
        {
            Paint own = stone with { Color = stone.Color.Dark(i * 5 % 4 * 0.05f) };
            // The upper stones stand at whole steps of 30 degrees and the foot stones at half
            // steps, so their joints do not line up.
            using (s.At(default, yaw: i * 360f / stones)) s.Block(own, new(0, 0.1f, 1.98f), 1.02f, 0.74f, 0.46f, 0.05f);
            using (s.At(default, yaw: (i + 0.5f) * 360f / stones)) s.Block(own, new(0, -0.1f, 2.3f), 1.2f, 0.27f, 0.5f, 0.04f);
        }
        // The water reaches 1.8, a little under the stones, whose inner faces lie at 1.75. The
        // waves are 0.015 higher, or the water would cover them.
        s.Skin(water, Circle(1.8f, 0.56f), Circle(0.1f, 0.56f));
        foreach (var far in new[] { 1.62f, 1.02f }) s.Skin(wave, Circle(far, 0.575f), Circle(far - 0.07f, 0.575f));
        s.Loft(stone, 10, new(0.2f, 0.5f, 0.5f), new(0.7f, 0.3f, 0.3f), new(1.4f, 0.28f, 0.28f), new(1.6f, 0.85f, 0.85f), new(1.78f, 0.9f, 0.9f), new(1.8f, 0.78f, 0.78f));
        s.Skin(water, Circle(0.79f, 1.82f), Circle(0.01f, 1.82f));
        s.Horn(foam, 0.16f, 0.05f, new(0, 1.8f, 0), new(0, 2.15f, 0), new(0, 2.5f, 0));
        for (var i = 0; i < 5; i++)
            using (s.At(default, yaw: i * 72 + 36))
            {
                // The water falls as a parabola from the bowl's edge: the way out grows with u and
                // the drop with its square. It goes from 1.84 to 0.56, the level of the basin,
                // where the foam lies; a change of that level must be made here too.
                s.Sheet(foam, foam, 5, 1, 0.05f, (u, v) => new((v - 0.5f) * (0.34f - 0.12f * u), 1.84f - 1.28f * u * u, 0.84f + 0.4f * u));
                s.Ball(foam, new(0, 0.56f, 1.26f), 0.22f, 0.06f, 0.15f, 8);
            }
    }
}
