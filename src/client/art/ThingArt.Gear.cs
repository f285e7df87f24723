/*
 * Turns the ids of upgrades and equipment into names of objects and builds the solid for such a
 * name out of simple shapes. GearOf gives a name like "ring.sun": the word before the dot picks
 * the case in Gear, the word behind it a variant or the sign that Crest sets on top. Gear answers
 * false for a name without a case, while Crest hands such a sign on to Build. A placement made
 * with s.At holds until its using ends, so the nesting decides where a part lands. The helpers at
 * the end hold shapes and outlines for both switches.
 */
using Engine;

namespace Art;

// Builds the equipment and the upgrades of heroes. Each looks as its name says, so that players tell it from all others.
public static partial class ThingArt
{
    /// <summary>The mark behind the name of an object in its refined form: it looks the same, with a spark.</summary>
    private const char Refined = '+';

    /// <summary>
    /// Maps an id to the name of its object; a dot parts the object from its variant or sign.
    /// Refined upgrades need no entry: "upgHpC001C" is not found, GearOf drops its last letter,
    /// finds "rations" and returns "rations+". That way is open only to ids that begin with "upg",
    /// so "itemCritCC" gives null. An id entered twice would not fail, the later entry would
    /// replace the earlier one.
    /// </summary>
    private static readonly Dictionary<string, string> _gear = new()
    {
        ["upgHpC001"] = "rations", ["upgDmgC001"] = "whetstone", ["upgArmC001"] = "straps", ["upgHpC003"] = "bandages", ["upgDmgC003"] = "grip", ["upgArmC003"] = "plate",
        ["upgHpU005"] = "flask", ["upgDmgU005"] = "edge", ["upgArmU005"] = "chain", ["upgHpU007"] = "heart", ["upgDmgU007"] = "eye", ["upgArmU007"] = "shell",
        ["upgHpR009"] = "tonic", ["upgDmgR009"] = "target", ["upgArmR009"] = "ingots", ["upgHpR011"] = "lungs", ["upgDmgR011"] = "charge", ["upgArmR011"] = "tower",
        ["upgHpE013"] = "drops", ["upgDmgE013"] = "core", ["upgArmE013"] = "scales", ["upgHpL015"] = "flame", ["upgDmgL015"] = "splinter", ["upgArmL015"] = "bulwark",

        ["itemCritC"] = "spyglass", ["itemCritU"] = "crosshair", ["itemCritR"] = "sabre", ["itemCritE"] = "axe", ["itemCritL"] = "verdict",
        ["itemCritAltU"] = "dagger", ["itemCritAltR"] = "sting", ["itemCritAltE"] = "needles", ["itemCritAltL"] = "cuts",
        ["itemBlockC"] = "buckler", ["itemBlockU"] = "pavise", ["itemBlockR"] = "shield", ["itemBlockE"] = "wall", ["itemBlockL"] = "wall.sun",
        ["itemBlockAltU"] = "parry", ["itemBlockAltR"] = "cup", ["itemBlockAltE"] = "pinwheel", ["itemBlockAltL"] = "shield.eye",
        ["itemGuardC"] = "coat", ["itemGuardU"] = "coat.scales", ["itemGuardR"] = "armour", ["itemGuardE"] = "armour.helmet", ["itemGuardL"] = "armour.spikes",
        ["itemGuardAltU"] = "mail", ["itemGuardAltR"] = "cuirass", ["itemGuardAltE"] = "tortoise", ["itemGuardAltL"] = "hide",
        ["itemBoostCritC"] = "ribbon.red", ["itemBoostCritU"] = "ring.blade", ["itemBoostCritR"] = "ring.wings", ["itemBoostCritE"] = "ring.scroll", ["itemBoostCritL"] = "ring.sun",
        ["itemBoostCritAltU"] = "ring.die", ["itemBoostCritAltR"] = "ring.feather", ["itemBoostCritAltE"] = "ring.clover", ["itemBoostCritAltL"] = "ring.crown",
        ["itemBoostBlockC"] = "ribbon.grey", ["itemBoostBlockU"] = "ring.shield", ["itemBoostBlockR"] = "ring.gate", ["itemBoostBlockE"] = "ring.eye", ["itemBoostBlockL"] = "ring.mountain",
        ["itemBoostBlockAltU"] = "ring.helmet", ["itemBoostBlockAltR"] = "ring.urchin", ["itemBoostBlockAltE"] = "ring.tower", ["itemBoostBlockAltL"] = "ring.key",
    };

    /// <summary>The upgrades and pieces of equipment that have pictures of their own, the refined ones left out.</summary>
    public static IReadOnlyCollection<string> GearIds => _gear.Keys;

    /// <summary>Returns the object for an upgrade or a piece of equipment; null without a picture of its own.</summary>
    public static string? GearOf(string id) =>
        _gear.TryGetValue(id, out var thing) ? thing : id.StartsWith("upg", StringComparison.Ordinal) && id.EndsWith('C') && _gear.TryGetValue(id[..^1], out thing) ? thing + Refined : null;

    /// <summary>
    /// These paints are shared by many pieces, so a change to one of them shows in all places that
    /// use it; _white alone is found in bandages, eyes, wings and snow. A piece that needs a
    /// variant takes a copy by "with", which leaves the shared paint as it is.
    /// </summary>
    private static readonly Paint _stone = new(Color.Rgb(0x8C93A6), 0.1f), _iron = new(Color.Rgb(0x5D6A88), 0.7f), _white = new(Color.Rgb(0xF4F1E8), 0.15f), _red = new(Color.Rgb(0xD23B3B), 0.3f),
        _green = new(Color.Rgb(0x3FA55A), 0.3f),
        _hot = new(Color.Rgb(0xFF8A2A), 0.1f, 0.8f), _bright = new(Color.Rgb(0xFFE27A), 0, 1), _glass = new(Color.Rgb(0x7FE3FF), 0.9f, 0.5f), _cloth = new(Color.Rgb(0xA98B5F), 0), _bone = new(Color.Rgb(0xEFE3C6), 0.2f);

    /// <summary>
    /// Builds the object around the middle and returns true, or returns false for a name without a
    /// case. The names "flask", "heart", "shield.eye" and "armour" from the table have none here
    /// and give false, as does a name that still carries the mark of the refined form, since the
    /// cases are compared with the whole word before the dot.
    /// </summary>
    private static bool Gear(Solid s, string thing, Color rarity)
    {
        // The rarity shows only through these three paints and through Crest. A piece made of
        // fixed paints alone, like the rations or the whetstone, therefore looks the same in each
        // rarity.
        Paint main = new(rarity.Dark(0.12f), 0.4f), deep = new(rarity.Dark(0.45f), 0.3f), glow = new(rarity.Light(0.35f), 0, 1);
        // The pattern fits exactly two parts: "ring.sun" gives "sun", "coat" gives an empty
        // detail. With two dots, as in "a.b.c", the detail is empty too, though the switch still
        // goes by "a".
        var detail = thing.Split('.') is [_, var more] ? more : "";
        // Has no block of its own, so it holds until the method returns and lifts whatever the
        // cases build by one. The cases can thus count from the middle, with most heights between
        // about -1 and 1.
        using var middle = s.At(new(0, 1, 0));
        // Only "wall", "coat", "ribbon", "ring", "coin" and "tag" look at the detail. The other
        // cases ignore it, so a variant of them would need code as well as a name.
        switch (thing.Split('.')[0])
        {
            case "rations":
                using (s.At(new(0.25f, 0.15f, -0.3f), roll: -28))
                {
                    s.Ball(new(Color.Rgb(0xB4552E), 0.5f), new(0, 0.1f, 0), 0.52f, 0.66f, 0.5f, 12);
                    s.Limb(_bone, new(0, 0.6f, 0), new(0, 1.15f, 0), 0.13f, 0.11f);
                    s.Both(_ => s.Ball(_bone, new(0.12f, 1.25f, 0), 0.17f, 0.16f, 0.16f));
                }
                s.Ball(new(Color.Rgb(0xD9964A), 0.2f), new(-0.1f, -0.5f, 0.3f), 1.05f, 0.46f, 0.55f, 14);
                // The three strips begin almost exactly on the surface of the loaf: for the first
                // one the squares (0.55/1.05)², (0.3/0.46)² and (0.32/0.55)² add up to about 1.04.
                // If the loaf is moved or resized they must follow, or they sink in or float.
                foreach (var x in new[] { -0.65f, -0.15f, 0.35f }) s.Limb(_paper, new(x, -0.20f, 0.62f), new(x + 0.22f, -0.08f, 0.2f), 0.09f, 0.09f);
                break;
            case "whetstone":
                using (s.At(default, yaw: 24))
                {
                    // One side holds a front and a back leg, and Both mirrors them, which makes
                    // four legs from two lines.
                    s.Both(_ => { s.Limb(_wood, new(0.2f, 0.2f, 0.42f), new(0.75f, -1, 0.42f), 0.11f, 0.13f); s.Limb(_wood, new(0.2f, 0.2f, -0.42f), new(0.75f, -1, -0.42f), 0.11f, 0.13f); });
                    Disc(s, _stone, default, 0.86f, -0.27f, 0.27f, 0.2f, 20);
                    // The axle reaches from -0.5 to 0.56 in depth, beyond the stone at 0.27 and
                    // through the legs around 0.42, so that it is seen to carry the wheel.
                    Disc(s, _gold, default, 0.2f, -0.5f, 0.56f, 0.2f);
                    s.Plate(_steel, 0.12f, 0.3f, 0, new(-0.1f, 0.84f), new(1.1f, 0.84f), new(1.3f, 1.12f), new(-0.35f, 1.12f));
                    s.Limb(_leather, new(1.1f, 0.98f, 0), new(1.55f, 0.98f, 0), 0.12f, 0.13f);
                }
                break;
            case "straps":
                using (s.At(new(0, -0.2f, 0), pitch: 14, roll: -12))
                {
                    // The strap is a spiral: u runs along it for 1.9 turns while the radius grows
                    // from 0.45 to 0.95, and v runs across it from height -0.4 to 0.35. The radius
                    // gains about 0.26 with each turn, more than the thickness of 0.1, so the
                    // windings do not touch. More turns need more growth, and more than 40 steps
                    // to stay round.
                    s.Sheet(_leather with { Color = Color.Rgb(0x9A6238) }, _leather, 40, 1, 0.1f,
                        (u, v) => { var (sin, cos) = MathF.SinCos(u * MathF.Tau * 1.9f - 1.9f); var r = 0.45f + u * 0.5f; return new(cos * r, v * 0.75f - 0.4f, sin * r); });
                    // The buckle must sit on the outer winding. The spiral faces the front there
                    // at u of about 0.82, where its radius is 0.86, so 0.95 lies just before it.
                    using (s.At(new(0, 0, 0.95f)))
                    {
                        // The frame is a full block. The leather block after it is smaller and
                        // reaches further forward, 0.13 against 0.08, so only a rim of gold stays
                        // visible around it.
                        s.Block(_gold, new(0, -0.5f, 0), 0.8f, 0.98f, 0.16f, 0.05f);
                        s.Block(_leather, new(0, -0.32f, 0.06f), 0.46f, 0.62f, 0.14f, 0.03f);
                        s.Limb(_pale, new(-0.34f, 0, 0.16f), new(0.32f, 0, 0.16f), 0.07f, 0.06f);
                    }
                }
                break;
            case "bandages":
                using (s.At(new(0, -0.1f, 0), roll: -8))
                {
                    // Three rolls of falling radius, each ending a little higher than the one
                    // around it, look like the wound layers at the end of the bandage. They begin
                    // at 0.6, below the end of the outer roll at 0.65, so no gap opens between
                    // them.
                    s.Loft(_white, 20, new(-0.75f, 0.80f, 0.80f), new(0.65f, 0.80f, 0.80f));
                    s.Loft(_paper with { Color = Color.Rgb(0xB9AE97) }, 16, new(0.6f, 0.56f, 0.56f), new(0.68f, 0.56f, 0.56f));
                    s.Loft(_white, 14, new(0.6f, 0.34f, 0.34f), new(0.72f, 0.34f, 0.34f));
                    s.Block(_white, new(0.85f, -0.75f, 0.35f), 1, 1.4f, 0.1f, 0.02f);
                    // A block is placed by its lower face, not by its centre. The two bars of the
                    // cross therefore need different heights: -0.45 + 0.84 / 2 and -0.16 + 0.26 /
                    // 2 both give -0.03, the common centre.
                    s.Block(_green, new(0, -0.45f, 0.76f), 0.26f, 0.84f, 0.16f, 0.02f);
                    s.Block(_green, new(0, -0.16f, 0.76f), 0.84f, 0.26f, 0.16f, 0.02f);
                }
                break;
            case "grip":
                using (s.At(default, roll: -38))
                {
                    s.Plate(_steel, 0.22f, 0.3f, 0.04f, new(-0.3f, 0.5f), new(0.3f, 0.5f), new(0.3f, 0.95f), new(0.08f, 1.15f), new(-0.06f, 0.92f), new(-0.3f, 1.3f));
                    s.Horn(_gold, 0.16f, 0.16f, new(-0.85f, 0.78f, 0), new(-0.6f, 0.5f, 0), new(0, 0.42f, 0), new(0.6f, 0.5f, 0), new(0.85f, 0.78f, 0));
                    s.Limb(_leather, new(0, 0.4f, 0), new(0, -0.95f, 0), 0.22f, 0.19f, 10);
                    // Gives five slanted bands, at -0.8, -0.53, -0.26, 0.01 and 0.28. The last one
                    // ends at 0.39, just under the guard at 0.42. Their radius of 0.25 is larger
                    // than that of the grip, or they would vanish in it.
                    for (var y = -0.8f; y < 0.3f; y += 0.27f) using (s.At(new(0, y, 0), roll: 18)) s.Loft(main, 10, new(0, 0.25f, 0.25f), new(0.11f, 0.25f, 0.25f));
                    s.Ball(_gold, new(0, -1.15f, 0), 0.30f, 0.28f, 0.30f);
                }
                break;
            case "plate":
                using (s.At(default, roll: 8))
                {
                    s.Slab(_steel, _iron, 0.22f, 0.08f, new(-0.95f, -0.65f), new(-0.65f, -0.95f), new(0.65f, -0.95f), new(0.95f, -0.65f), new(0.95f, 0.65f), new(0.65f, 0.95f), new(-0.65f, 0.95f), new(-0.95f, 0.65f));
                    foreach (var (x, y) in new[] { (-0.66f, 0.62f), (0, 0.7f), (0.66f, 0.62f), (-0.7f, 0), (0.7f, 0), (-0.66f, -0.62f), (0, -0.7f), (0.66f, -0.62f) }) s.Ball(_gold, new(x, y, 0.24f), 0.14f, 0.14f, 0.12f,
                        8);
                    s.Limb(_iron, new(-0.3f, -0.3f, 0.18f), new(0.32f, 0.3f, 0.18f), 0.07f, 0.05f);
                }
                break;
            case "edge":
                using (s.At(default, roll: -38))
                {
                    s.Plate(_steel, 0.24f, 0.3f, 0.05f, new(-0.38f, -0.7f), new(0.38f, -0.7f), new(0.42f, 0.8f), new(-0.38f, 1.45f));
                    // The glowing edge is thicker than the blade, 0.34 against 0.24, so it stands
                    // out where the two outlines overlap instead of sharing one surface.
                    s.Plate(_hot, 0.34f, 0.4f, 0.02f, new(0.16f, -0.72f), new(0.48f, -0.72f), new(0.54f, 0.8f), new(-0.4f, 1.6f), new(-0.28f, 1.2f), new(0.18f, 0.7f));
                    s.Block(_iron, new(0, -1.25f, 0), 0.26f, 0.6f, 0.16f, 0.03f);
                }
                break;
            case "chain":
                // The links lie on a diagonal, and the roll of 49 degrees turns their long side
                // along it, as 0.72 / 0.62 is the tangent of that angle. The middle link is turned
                // by 74 degrees against its neighbours, and the links are longer than their
                // distance of 0.95, so they grip into each other.
                for (var i = 0; i < 3; i++)
                    using (s.At(new((i - 1) * 0.72f, (i - 1) * 0.62f, 0), yaw: 0, roll: -49)) using (s.At(default, yaw: i == 1 ? 62 : -12)) Hoop(s, i == 1 ? _gold : _steel, 0.36f, 0.62f, 0.14f);
                break;
            case "eye": Eye(s, main, 1.15f); break;
            case "shell":
                // Seven ribs spread from one point at the bottom, up to 62 degrees to each side.
                // The colour is chosen by comparing with 0, as the remainder of a negative odd
                // number is -1 and not 1: -3, -1, 1 and 3 are white.
                for (var i = -3; i <= 3; i++)
                {
                    var (sin, cos) = MathF.SinCos(i * 0.36f);
                    s.Limb(i % 2 == 0 ? main : _white, new(sin * 0.25f, -0.7f, 0), new(sin * 1.0f, cos * 1.35f - 0.7f, 0.05f), 0.12f, 0.27f - MathF.Abs(i) * 0.01f);
                }
                s.Both(_ => s.Plate(deep, 0.2f, 0.2f, 0.02f, new(0, -1.0f), new(0.6f, -1.0f), new(0.35f, -0.5f), new(0, -0.5f)));
                s.Ball(_gold, new(0, -0.75f, 0.2f), 0.2f, 0.2f, 0.16f);
                break;
            case "tonic":
                s.Loft(new(Color.Rgb(0x9E5A2E), 0.9f), 12, new(-1, 0.55f, 0.42f, 4), new(-0.9f, 0.62f, 0.48f, 4), new(0.25f, 0.62f, 0.48f, 4), new(0.5f, 0.24f, 0.24f), new(0.85f, 0.24f, 0.24f));
                s.Loft(main, 10, new(0.8f, 0.32f, 0.32f), new(1.1f, 0.32f, 0.32f));
                using (s.At(new(0, -0.35f, 0.6f), roll: -38)) Bone(s, 0.6f, 0.13f);
                break;
            case "target":
                // The radii are 1, 0.75, 0.5 and 0.25, and each smaller disc reaches 0.05 further
                // forward. With equal fronts the rings would lie in one plane and cover each
                // other.
                for (var i = 0; i < 4; i++) Disc(s, i % 2 == 0 ? _red : _white, default, 1 - i * 0.25f, -0.12f, 0.1f + i * 0.05f, 0.02f, 22);
                s.Limb(_wood, new(0, 0, 0.2f), new(0.85f, 0.75f, 0.9f), 0.08f, 0.08f);
                using (s.At(new(0.85f, 0.75f, 0.9f), roll: -48)) foreach (var yaw in new[] { 20, 110 })
                    using (s.At(default, yaw: yaw)) s.Plate(main, 0.08f, 0.1f, 0, new(-0.28f, -0.3f), new(0, -0.45f), new(0.28f, -0.3f), new(0.28f, 0.3f), new(0, 0.1f), new(-0.28f, 0.3f));
                break;
            case "ingots":
                // Two ingots carry a third: the lower ones reach from -0.8 to -0.14, and the upper
                // one begins at -0.12. The height of the block and the position of the top one
                // must change together.
                foreach (var (x, y, z) in new[] { (-0.62f, -0.8f, 0f), (0.62f, -0.8f, 0f), (0f, -0.12f, -0.05f) })
                    using (s.At(new(x, y, z), yaw: 14)) { s.Block(_steel, default, 1.15f, 0.66f, 1.3f, 0.06f, 0.76f); using (s.At(new(0, 0.32f, 0.60f))) s.Plate(glow, 0.12f, 0.2f, 0.02f, Polygon(6, 0.21f)); }
                break;
            case "lungs":
                s.Limb(_gold, new(0, 1.05f, 0), new(0, 0.45f, 0), 0.17f, 0.17f);
                s.Both(_ =>
                {
                    s.Horn(_gold, 0.15f, 0.12f, new(0, 0.5f, 0), new(0.2f, 0.32f, 0.05f), new(0.5f, 0.2f, 0.15f));
                    s.Loft(_iron, 12, new(-1, 0.36f, 0.26f, Dx: 0.72f), new(-0.85f, 0.50f, 0.36f, Dx: 0.66f), new(-0.2f, 0.47f, 0.38f, Dx: 0.58f), new(0.4f, 0.30f, 0.26f, Dx: 0.46f), new(0.7f, 0.1f, 0.1f, Dx: 0.38f));
                    foreach (var y in new[] { -0.62f, -0.14f }) s.Loft(main, 12, new(y, 0.53f, 0.41f, Dx: 0.62f), new(y + 0.15f, 0.52f, 0.41f, Dx: 0.61f));
                });
                break;
            case "charge":
                s.Loft(_dark, 14, new(-1, 0.74f, 0.74f), new(-0.65f, 0.74f, 0.74f));
                s.Loft(_glass with { Color = Color.Rgb(0x3C7BE0) }, 14, new(-0.65f, 0.62f, 0.62f), new(0.6f, 0.62f, 0.62f));
                s.Loft(_dark, 14, new(0.6f, 0.74f, 0.74f), new(0.9f, 0.66f, 0.66f));
                s.Loft(_gold, 10, new(0.9f, 0.26f, 0.26f), new(1.12f, 0.26f, 0.26f));
                // The outline of the bolt begins at its own height 0 and is 2 high. Scaled by 0.8
                // and put at -0.85 it ends at 0.75, so it covers the glass and parts of both caps.
                using (s.At(new(0, -0.85f, 0.6f), scale: 0.8f)) s.Slab(_bright, _gold, 0.24f, 0.05f, Bolt());
                break;
            case "tower": Tower(s, main); break;
            case "drops":
                // A drop stands on its origin and is 1.8 high. The large one thus goes from -1 to
                // 0.8, the small one from 0 to about 1.3, behind and above it.
                using (s.At(new(0.55f, 0.0f, -0.35f), scale: 0.72f)) Drop(s, _red with { Color = _red.Color.Light(0.2f), Gloss = 0.9f });
                using (s.At(new(-0.25f, -1, 0.1f))) Drop(s, _red with { Gloss = 0.9f });
                break;
            case "core":
                for (var i = 0; i < 8; i++) using (s.At(default, roll: i * 45 + 10)) s.Horn(_dark, 0.26f, 0.02f, new(0, 0.5f, 0), new(0.04f, 0.85f, 0), new(0.18f, 1.25f, 0));
                Disc(s, main, default, 0.82f, -0.2f, 0.2f, 0.05f, 20);
                // The three balls get smaller but reach further forward, to 0.48, 0.58 and 0.64.
                // That order in depth makes each one show as a ring around the next.
                s.Ball(_red with { Glow = 0.8f }, new(0, 0, 0.12f), 0.64f, 0.64f, 0.36f, 16);
                s.Ball(_hot, new(0, 0, 0.3f), 0.42f, 0.42f, 0.28f, 14);
                s.Ball(_bright, new(0, 0, 0.46f), 0.2f, 0.2f, 0.18f, 10);
                break;
            case "scales":
                foreach (var (x, y, z, paint) in new[] { (-0.5f, -0.25f, 0f, deep), (0.5f, -0.25f, 0f, deep), (0f, 0.3f, 0.25f, main) })
                    using (s.At(new(x, y, z)))
                    {
                        // The same outline twice makes a rim: a wide thin plate, then a smaller
                        // and thicker one that stands out of it. The coloured outline must stay
                        // inside the gold one at each corner.
                        s.Plate(_gold, 0.2f, 0.1f, 0, new(0, -0.85f), new(0.5f, -0.3f), new(0.58f, 0.4f), new(0.3f, 0.75f), new(-0.3f, 0.75f), new(-0.58f, 0.4f), new(-0.5f, -0.3f));
                        s.Plate(paint, 0.32f, 0.2f, 0.14f, new(0, -0.7f), new(0.4f, -0.24f), new(0.46f, 0.36f), new(0.24f, 0.64f), new(-0.24f, 0.64f), new(-0.46f, 0.36f), new(-0.4f, -0.24f));
                    }
                break;
            case "flame":
                s.Loft(_hot with { Color = Color.Rgb(0xF0581E) }, 12, new(-0.8f, 0.4f, 0.3f), new(-0.4f, 0.72f, 0.46f), new(0, 0.62f, 0.42f, Dx: 0.05f), new(0.45f, 0.36f, 0.3f, Dx: -0.08f),
                    new(0.85f, 0.16f, 0.14f, Dx: 0.06f), new(1.2f, 0.01f, 0.01f, Dx: 0.2f));
                // The value of the side goes into the heights, so the two tongues of fire are not
                // exact mirror images.
                s.Both(side => s.Horn(_hot, 0.24f, 0.01f, new(0.42f, -0.5f, 0.1f), new(0.72f, -0.1f, 0.1f), new(0.66f, 0.2f + side * 0.1f, 0.1f), new(0.8f, 0.5f + side * 0.12f, 0.1f)));
                s.Loft(_bright, 10, new(-0.7f, 0.3f, 0.2f, Dz: 0.36f), new(-0.4f, 0.40f, 0.2f, Dz: 0.36f), new(0, 0.24f, 0.16f, Dz: 0.34f), new(0.45f, 0.01f, 0.01f, Dz: 0.26f));
                foreach (var (x, z) in new[] { (-0.6f, 0.1f), (0.6f, 0.1f), (-0.22f, 0.42f), (0.26f, 0.42f) }) s.Ball(_dark, new(x, -0.85f, z), 0.36f, 0.22f, 0.3f, 6);
                break;
            case "splinter":
                using (s.At(default, roll: -32)) s.Loft(new(Color.Rgb(0x9BD8FF), 0.9f, 0.4f), 6, new(-1.2f, 0.02f, 0.02f), new(-0.5f, 0.36f, 0.3f), new(0.5f, 0.46f, 0.36f), new(1.2f, 0.02f, 0.02f));
                using (s.At(new(-0.05f, 0, 0.42f), roll: 10)) { s.Plate(_gold, 0.14f, 0.1f, 0, Star(0.88f)); s.Plate(_bright, 0.26f, 0.2f, 0.1f, Star(0.66f)); }
                break;
            case "bulwark":
                // The iron plate uses the same outline, smaller by about 0.19 at the sides and
                // 0.18 at the top, and lies further forward, which leaves a gold border around it.
                s.Slab(_gold, _gold, 0.24f, 0.05f, Battlement(0.95f, -1.1f, 0.9f));
                using (s.At(new(0, 0, 0.2f))) s.Slab(_iron, _iron, 0.12f, 0.05f, Battlement(0.76f, -0.92f, 0.72f));
                using (s.At(new(0, -0.15f, 0.3f))) { s.Plate(_gold, 0.16f, 0.1f, 0, Polygon(6, 0.54f)); s.Plate(glow, 0.28f, 0.3f, 0.04f, Polygon(6, 0.38f)); }
                break;

            case "spyglass":
                // Two nested placements fix the order of the turns: the tube is pitched first in
                // its own frame, and the result is then rolled. Swapped, it would point elsewhere.
                using (s.At(default, roll: -52)) using (s.At(default, pitch: 24))
                {
                    // The parts of the tube follow each other along one axis and mostly overlap by
                    // about 0.05, so that no slit opens where the radius changes.
                    s.Loft(_gold, 14, new(-1.35f, 0.34f, 0.34f), new(-1.2f, 0.34f, 0.34f));
                    s.Loft(main, 14, new(-1.2f, 0.24f, 0.24f), new(-0.6f, 0.24f, 0.24f));
                    s.Loft(_gold, 14, new(-0.65f, 0.36f, 0.36f), new(-0.5f, 0.36f, 0.36f));
                    s.Loft(_wood, 14, new(-0.5f, 0.32f, 0.32f), new(0.2f, 0.34f, 0.34f));
                    s.Loft(_gold, 16, new(0.15f, 0.46f, 0.46f), new(0.32f, 0.46f, 0.46f));
                    s.Loft(_leather, 16, new(0.32f, 0.42f, 0.42f), new(1.05f, 0.48f, 0.48f));
                    s.Loft(_gold, 16, new(1.0f, 0.58f, 0.58f), new(1.24f, 0.60f, 0.60f));
                    s.Loft(_glass, 16, new(1.2f, 0.46f, 0.46f), new(1.28f, 0.44f, 0.44f), new(1.34f, 0.2f, 0.2f));
                }
                break;
            case "crosshair":
                Hoop(s, _dark, 0.82f, 0.82f, 0.17f);
                for (var i = 0; i < 4; i++) using (s.At(default, roll: i * 90)) s.Limb(_gold, new(0, 0.36f, 0), new(0, 1.1f, 0), 0.07f, 0.12f);
                using (s.At(new(0, 0, 0.05f))) s.Plate(_red with { Glow = 0.8f }, 0.2f, 0.2f, 0.06f, Polygon(8, 0.2f));
                Disc(s, deep, default, 0.78f, -0.12f, -0.06f, 0.02f, 20);
                break;
            case "sabre":
                using (s.At(new(-0.1f, 0, 0), roll: -30))
                {
                    s.Slab(_steel, _white with { Gloss = 0.9f }, 0.14f, 0.06f, new(-0.18f, -0.5f), new(0.2f, -0.5f), new(0.36f, 0), new(0.34f, 0.6f), new(0.1f, 1.15f), new(-0.42f, 1.6f), new(-0.2f, 1.0f),
                        new(-0.06f, 0.5f), new(-0.06f, 0));
                    s.Block(_gold, new(0, -0.62f, 0.06f), 0.8f, 0.17f, 0.3f, 0.04f);
                    s.Limb(main, new(0, -0.6f, 0.06f), new(-0.08f, -1.15f, 0.06f), 0.13f, 0.12f);
                    s.Horn(_gold, 0.08f, 0.08f, new(0.36f, -0.55f, 0.06f), new(0.42f, -0.85f, 0.06f), new(0.25f, -1.15f, 0.06f), new(-0.08f, -1.25f, 0.06f));
                }
                break;
            case "axe":
                using (s.At(default, roll: -26))
                {
                    s.Limb(_leather, new(0, -1.35f, 0), new(0, 1.1f, 0), 0.12f, 0.12f);
                    s.Both(_ => { s.Plate(_steel, 0.2f, 0.3f, 0.02f, new(0.1f, 0.3f), new(0.7f, -0.1f), new(0.95f, 0.2f), new(1.0f, 0.6f), new(0.92f, 1.0f), new(0.68f, 1.25f), new(0.1f, 0.85f)); });
                    s.Block(main, new(0, 0.25f, 0), 0.42f, 0.66f, 0.36f, 0.05f);
                    s.Ball(_gold, new(0, -1.4f, 0), 0.18f, 0.18f, 0.18f);
                    Sign(s, glow, new(0, 0.58f, 0.2f), 0.15f);
                }
                break;
            case "verdict":
                using (s.At(default, roll: -26))
                {
                    s.Limb(_leather, new(0, -1.35f, 0), new(0, 0.4f, 0), 0.13f, 0.13f);
                    // The sun lies 0.4 behind the handle, at the height of the head, so its rays
                    // are seen around the hammer and do not cut through it.
                    using (s.At(new(0, 0.6f, -0.4f))) Sun(s, 1.02f);
                    // A loft grows upward, so the roll of 90 degrees lays the head across the
                    // handle. The bands go from -0.82 to -0.6 and from 0.6 to 0.82, which lets
                    // them reach over both ends of the wood at 0.72.
                    using (s.At(new(0, 0.6f, 0),
                        roll: 90)) { s.Loft(_wood, 14, new(-0.72f, 0.40f, 0.40f), new(0.72f, 0.40f, 0.40f)); foreach (var y in new[] { -0.82f, 0.6f }) s.Loft(_gold, 14, new(y, 0.48f, 0.48f),
                        new(y + 0.22f, 0.48f, 0.48f)); }
                }
                break;
            case "dagger":
                using (s.At(default, roll: 36))
                {
                    s.Plate(_steel, 0.2f, 0.4f, 0.05f, new(-0.28f, -0.15f), new(0.28f, -0.15f), new(0.2f, 0.55f), new(0, 1.1f), new(-0.2f, 0.55f));
                    s.Horn(_gold, 0.12f, 0.08f, new(-0.55f, 0, 0), new(-0.3f, -0.22f, 0), new(0.3f, -0.22f, 0), new(0.55f, 0, 0));
                    s.Limb(main, new(0, -0.25f, 0), new(0, -0.8f, 0), 0.15f, 0.14f);
                    s.Ball(_gold, new(0, -0.95f, 0), 0.2f, 0.18f, 0.2f);
                    s.Both(side => s.Plate(glow, 0.06f, 0.1f, 0, new(0.44f, 0.2f), new(0.52f, 0.2f), new(0.5f, 0.8f + side * 0.1f)));
                }
                break;
            case "sting":
                using (s.At(new(-0.1f, 0.15f, 0), roll: 35))
                {
                    // The body consists of five rings of 0.34 each, from 0.9 down to -0.8. The
                    // sting begins at -0.75, just inside the last one.
                    for (var i = 0; i < 5; i++)
                    {
                        // One width more than there are rings: ring i goes from wide[i] at its top
                        // to wide[i + 1] at its bottom, so neighbours meet with the same width. A
                        // further ring needs a further width, or the index runs over the end.
                        var wide = new[] { 0.4f, 0.58f, 0.62f, 0.5f, 0.32f, 0.12f };
                        s.Loft(i % 2 == 0 ? new(Color.Rgb(0xF7BE2C), 0.5f) : _dark, 12, new(0.9f - i * 0.34f - 0.34f, wide[i + 1], wide[i + 1]), new(0.9f - i * 0.34f, wide[i], wide[i]));
                    }
                    s.Horn(_steel, 0.12f, 0.01f, new(0, -0.75f, 0), new(0, -1.2f, 0), new(0.08f, -1.6f, 0));
                    s.Both(_ => s.Plate(_white with { Glow = 0.3f }, 0.06f, 0.1f, 0, new(0.2f, 0.75f), new(1.0f, 0.35f), new(1.3f, 0.7f), new(1.0f, 1.05f)));
                }
                break;
            case "needles":
                // The remainder keeps the sign in C#, so i % 2 is -1 for -3 and -1, 0 for the even
                // ones and 1 for 1 and 3. The needles lie in three depths and do not merge where
                // they come together at the bottom.
                for (var i = -3; i <= 3; i++)
                    using (s.At(new(0, -0.9f, i % 2 * 0.12f), roll: i * -17)) { s.Horn(_steel, 0.09f, 0.01f, new(0, 0.3f, 0), new(0, 1.2f, 0), new(0, 2.0f, 0)); s.Ball(glow, new(0, 1.1f, 0), 0.13f, 0.2f, 0.13f, 6); }
                s.Ball(main, new(0, -0.75f, 0), 0.42f, 0.32f, 0.36f);
                s.Loft(_gold, 12, new(-0.72f, 0.45f, 0.4f), new(-0.56f, 0.45f, 0.4f));
                break;
            case "cuts":
                // Blades at odd places lie 0.1 further forward, so neighbours do not share one
                // surface near the hub. Their outline is lopsided on purpose of the shape: the tip
                // leans against the base, which makes the star seem to turn.
                for (var i = 0; i < 8; i++)
                    using (s.At(new(0, 0, i % 2 * 0.1f), roll: i * 45)) s.Plate(_steel, 0.14f, 0.3f, 0.03f, new(-0.14f, 0.25f), new(0.16f, 0.25f), new(0.26f, 0.8f), new(0, 1.2f), new(-0.05f, 0.8f));
                Disc(s, _gold, default, 0.42f, -0.12f, 0.24f, 0.04f);
                using (s.At(new(0, 0, 0.24f))) s.Plate(glow, 0.16f, 0.3f, 0.04f, Polygon(6, 0.26f));
                break;

            case "buckler":
                Disc(s, _iron, default, 1, -0.06f, 0.1f, 0.03f, 24);
                Disc(s, _wood, default, 0.82f, 0, 0.16f, 0.03f, 24);
                // The studs sit at 0.91, halfway between the edge of the wood at 0.82 and that of
                // the iron at 1.
                for (var i = 0; i < 8; i++) { var (sin, cos) = MathF.SinCos(i * MathF.Tau / 8); s.Ball(_gold, new(sin * 0.91f, cos * 0.91f, 0.12f), 0.08f, 0.08f, 0.07f, 6); }
                s.Ball(_steel, new(0, 0, 0.16f), 0.36f, 0.36f, 0.32f, 12);
                break;
            case "pavise":
                s.Slab(_gold, _gold, 0.2f, 0.05f, new(-0.72f, -1.2f), new(0.72f, -1.2f), new(0.72f, 0.9f), new(0.4f, 1.15f), new(-0.4f, 1.15f), new(-0.72f, 0.9f));
                using (s.At(new(0, 0, 0.16f))) s.Slab(main, deep, 0.12f, 0.04f, new(-0.58f, -1.06f), new(0.58f, -1.06f), new(0.58f, 0.84f), new(0.34f, 1.0f), new(-0.34f, 1.0f), new(-0.58f, 0.84f));
                s.Block(_steel, new(0, -1.1f, 0.28f), 0.28f, 2.2f, 0.16f, 0.04f);
                s.Block(_steel, new(0, 0.1f, 0.28f), 1.2f, 0.26f, 0.15f, 0.04f);
                break;
            case "wall":
                // The sun stands behind the wall. With it the wall has three rows instead of four,
                // so that more of the sun is seen above the bricks.
                if (detail == "sun") using (s.At(new(0, 0.45f, -0.25f))) Sun(s, 1.05f);
                Bricks(s, detail == "sun" ? new Paint(Color.Rgb(0xE8C98A), 0.2f) : _stone, detail == "sun" ? 3 : 4);
                // The plain wall bears a shield instead. Crest has no case for "shield", so the
                // sign comes from Build at half size.
                if (detail != "sun") using (s.At(new(0, -0.1f, 0.4f), scale: 0.5f)) Crest(s, "shield", rarity);
                break;
            case "parry":
                using (s.At(default, roll: -32))
                {
                    foreach (var roll in new[] { 0, 180 }) using (s.At(default, roll: roll)) s.Plate(_steel, 0.16f, 0.3f, 0.04f, new(-0.2f, 0.4f), new(0.2f, 0.4f), new(0.17f, 1.0f), new(0, 1.4f), new(-0.17f, 1.0f));
                    Disc(s, _gold, default, 0.72f, -0.04f, 0.12f, 0.03f, 20);
                    Disc(s, main, default, 0.58f, 0, 0.2f, 0.03f, 20);
                    s.Ball(_steel, new(0, 0, 0.2f), 0.24f, 0.24f, 0.2f);
                }
                break;
            case "cup":
                using (s.At(default, roll: -38))
                {
                    s.Plate(_steel, 0.12f, 0.4f, 0.03f, new(-0.09f, 0.2f), new(0.09f, 0.2f), new(0.06f, 1.3f), new(0, 1.7f), new(-0.06f, 1.3f));
                    s.Loft(main with { Gloss = 0.9f }, 16, new(-0.45f, 0.78f, 0.78f), new(-0.25f, 0.74f, 0.74f), new(0.1f, 0.5f, 0.5f), new(0.3f, 0.16f, 0.16f));
                    s.Loft(_gold, 16, new(-0.52f, 0.84f, 0.84f), new(-0.40f, 0.84f, 0.84f));
                    s.Limb(_leather, new(0, -0.4f, 0), new(0, -1.1f, 0), 0.15f, 0.14f);
                    s.Horn(_gold, 0.08f, 0.08f, new(0.75f, -0.45f, 0), new(0.7f, -0.9f, 0), new(0.4f, -1.2f, 0), new(0, -1.25f, 0));
                    s.Ball(_gold, new(0, -1.25f, 0), 0.2f, 0.2f, 0.2f);
                }
                break;
            case "pinwheel":
                Disc(s, _gold, default, 1, -0.08f, 0.08f, 0.03f, 24);
                Disc(s, deep, default, 0.86f, 0, 0.14f, 0.03f, 24);
                for (var i = 0; i < 6; i++)
                    using (s.At(new(0, 0, 0.14f), roll: i * 60)) s.Slab(i % 2 == 0 ? glow : _white, main, 0.1f, 0.02f, new(0.05f, 0.2f), new(0.36f, 0.36f), new(0.42f, 0.66f), new(0.16f, 0.84f), new(0.18f, 0.55f));
                s.Ball(_gold, new(0, 0, 0.18f), 0.24f, 0.24f, 0.2f);
                break;

            // The third argument decides more than a colour: with a paint Coat covers the front
            // with scales, with null it adds seams and buttons.
            case "coat": Coat(s, detail == "scales" ? deep : _cloth, detail == "scales" ? main : null); break;
            case "mail":
                Shirt(s, _iron);
                // Odd rows are shifted by half a ring, as in woven mail. The limit of 0.76 keeps
                // seven rings in even rows (3 * 0.24 = 0.72) and six in odd ones, where 3.5 * 0.24
                // = 0.84 falls out. The x of the pattern has lost its sign, which does no harm, as
                // it is only squared: the rings recede from 0.50 to about 0.28 at the sides, along
                // the curve of the shirt.
                for (var row = 0; row < 6; row++)
                    for (var i = -3; i <= 3; i++)
                        if (MathF.Abs(i + row % 2 * 0.5f) * 0.24f is < 0.76f and var x)
                            using (s.At(new((i + row % 2 * 0.5f) * 0.24f, -0.82f + row * 0.26f, 0.50f - x * x * 0.42f))) Hoop(s, _steel, 0.12f, 0.12f, 0.04f, 8);
                s.Loft(_gold, 12, new(0.66f, 0.40f, 0.36f), new(0.80f, 0.38f, 0.34f));
                break;
            case "cuirass":
                s.Loft(_iron, 14, new(-0.95f, 0.62f, 0.42f, 3), new(-0.5f, 0.60f, 0.42f, 3), new(0.2f, 0.84f, 0.56f, 3), new(0.6f, 0.72f, 0.48f, 3), new(0.8f, 0.4f, 0.34f));
                // The upper two bands widen toward their top because the chest does; the lowest
                // one keeps its width, as the waist narrows above it.
                foreach (var (y, wide, deepness) in new[] { (-0.95f, 0.66f, 0.46f), (-0.42f, 0.67f, 0.48f), (0.1f, 0.85f, 0.58f) }) s.Loft(main, 14, new(y, wide, deepness, 3),
                    new(y + 0.2f, wide + (y < -0.9f ? 0 : 0.06f), deepness + 0.03f, 3));
                // The studs lie in the middle of the bands, 0.1 above each lower edge: -0.87 +
                // 0.02 belongs to the band at -0.95. The upper row needs more depth because the
                // chest bulges there. Move a band and its studs must follow.
                foreach (var y in new[] { -0.87f, -0.34f, 0.18f }) for (var i = -2; i <= 2; i++) s.Ball(_gold, new(i * 0.24f, y + 0.02f, y > 0 ? 0.6f : 0.49f), 0.09f, 0.09f, 0.09f, 6);
                s.Loft(_gold, 14, new(0.74f, 0.44f, 0.38f), new(0.86f, 0.42f, 0.36f));
                s.Both(_ => s.Ball(_iron, new(0.84f, 0.42f, 0), 0.22f, 0.26f, 0.34f, 8));
                break;
            case "tortoise":
                // The shell is built lying flat, with its dome upward, and then tipped by 62
                // degrees so that the dome faces the player.
                using (s.At(new(0, 0, -0.2f), pitch: 62))
                {
                    s.Loft(_bone with { Color = Color.Rgb(0xC9A765) }, 16, new(-0.1f, 0.9f, 1.08f), new(0.06f, 1.0f, 1.18f), new(0.2f, 0.88f, 1.06f));
                    s.Loft(new(Color.Rgb(0x3F7A4B), 0.5f), 16, new(0.1f, 0.86f, 1.04f), new(0.36f, 0.76f, 0.92f), new(0.6f, 0.48f, 0.6f), new(0.7f, 0.2f, 0.24f));
                }
                // These plates stand outside the tipped frame and are laid on the dome by hand:
                // the further out a plate is, the more it is turned, by 25 degrees of yaw at x =
                // 0.5. A new shape of the shell needs new places here.
                foreach (var (x, y, z) in new[] { (0f, 0.05f, 0.46f), (0f, 0.62f, 0.26f), (0f, -0.52f, 0.44f), (0.5f, 0.34f, 0.25f), (0.5f, -0.24f, 0.32f), (-0.5f, 0.34f, 0.25f), (-0.5f, -0.24f, 0.32f) })
                    using (s.At(new(x, y, z), yaw: x * 50, pitch: -y * 30 - 6)) s.Plate(new(Color.Rgb(0x8CC46A), 0.4f), 0.2f, 0.2f, 0.06f, Polygon(6, 0.27f));
                break;
            case "hide":
                using (s.At(default, roll: 6))
                {
                    // Only the right half of the outline, from the tail up to the head.
                    Vector2[] side = [new(0.1f, -1.5f), new(0.16f, -1.0f), new(0.42f, -0.7f), new(0.72f, -1.0f), new(0.98f, -0.86f), new(0.86f, -0.45f), new(0.62f, -0.2f), new(0.58f, 0.25f), new(0.9f, 0.42f),
                        new(1.05f, 0.8f), new(0.78f, 0.86f), new(0.5f, 0.66f), new(0.3f, 0.85f), new(0.34f, 1.25f), new(0.14f, 1.4f)];
                    // The left half is the same points with x negated, in reverse order. It goes
                    // down again from the head to the tail, so the 30 points form one closed line;
                    // without the reversal the outline would cross itself.
                    s.Slab(new(Color.Rgb(0xB8342E), 0.4f), _gold, 0.16f, 0.05f, [.. side, .. side.Reverse().Select(p => p with { X = -p.X })]);
                    // The middle column is filled only in even rows, which leaves 13 marks out of
                    // 15 places and lets the pattern alternate.
                    for (var row = 0; row < 5; row++)
                        for (var i = -1; i <= 1; i++)
                            if (i != 0 || row % 2 == 0)
                                using (s.At(new(i * 0.34f, 0.5f - row * 0.26f, 0.18f))) s.Plate(main, 0.1f, 0.2f, 0.05f, new(0, -0.2f), new(0.17f, 0.02f), new(0.1f, 0.16f), new(-0.1f, 0.16f), new(-0.17f, 0.02f));
                    for (var i = 0; i < 6; i++) s.Horn(_bone, 0.12f, 0.01f, new(0, 0.85f - i * 0.32f, 0.12f), new(0, 0.95f - i * 0.32f, 0.36f), new(0, 1.12f - i * 0.32f, 0.52f));
                }
                break;

            case "ribbon":
                // Any detail but "red" gives grey. The fold is mixed from the silk declared just
                // before it, so a new colour needs to be set only once.
                Paint silk = detail == "red" ? _red : new(Color.Rgb(0x99A1B3), 0.3f), fold = silk with { Color = silk.Color.Dark(0.3f) };
                s.Both(side =>
                {
                    s.Slab(fold, fold, 0.12f, 0.03f, new(0, 0.1f), new(0.3f, -1.1f), new(0.52f, -0.85f), new(0.85f, -0.95f), new(0.35f, 0.1f));
                    using (s.At(new(0, 0.25f,
                        0.12f))) { s.Plate(silk, 0.34f, 0.3f, 0.05f, new(0.05f, -0.12f), new(0.8f, -0.42f), new(1.1f, -0.1f), new(1.05f, 0.45f), new(0.75f, 0.6f), new(0.05f, 0.12f)); s.Plate(fold, 0.44f, 0.2f, 0,
                        new(0.5f, -0.05f), new(0.88f, -0.14f), new(0.86f, 0.26f)); }
                });
                // The bows begin at x = 0.05 on both sides; the knot covers the gap between them
                // and the upper ends of the tails.
                s.Block(silk, new(0, 0.02f, 0.2f), 0.42f, 0.48f, 0.44f, 0.1f);
                break;
            case "ring":
                using (s.At(new(0, -0.45f, 0), pitch: -24)) Hoop(s, _gold, 0.66f, 0.66f, 0.15f, 24);
                // A ring without a detail still gets a sign, as Crest has a case for the empty
                // name: a plain hexagon. The same holds for coins and tags.
                using (s.At(new(0, 0.66f, 0.12f), scale: 0.78f)) Crest(s, detail, rarity);
                break;

            case "coin":
                Disc(s, _gold, default, 1.05f, -0.14f, 0.14f, 0.05f, 24);
                Disc(s, new(Color.Rgb(0xB8741E), 0.5f), default, 0.86f, 0, 0.17f, 0.01f, 24);
                using (s.At(new(0, 0, 0.24f), scale: 0.6f)) Crest(s, detail, rarity);
                break;
            case "tag":
                s.Plate(_steel, 0.28f, 0.1f, 0, Polygon(6, 1.15f));
                s.Plate(deep, 0.36f, 0.06f, 0, Polygon(6, 0.96f));
                using (s.At(new(0, 0, 0.26f), scale: 0.6f)) Crest(s, detail, rarity);
                break;
            case "anvil":
                s.Block(_iron, new(0, -1, 0), 1.3f, 0.34f, 0.9f, 0.06f, 0.8f);
                s.Block(_iron, new(0, -0.7f, 0), 0.66f, 0.6f, 0.56f, 0.05f);
                s.Block(main, new(0.1f, -0.16f, 0), 1.5f, 0.5f, 0.8f, 0.06f);
                s.Horn(main, 0.3f, 0.03f, new(-0.55f, 0.06f, 0), new(-0.95f, 0.1f, 0), new(-1.35f, 0.2f, 0));
                using (s.At(new(0.3f, 0.85f, 0.1f), roll: 62)) { s.Limb(_wood, new(0, -1.0f, 0), new(0, 0.3f, 0), 0.09f, 0.09f); s.Block(_steel, new(0, 0.2f, 0), 0.8f, 0.4f, 0.42f, 0.06f); }
                using (s.At(new(-0.45f, 0.55f, 0.4f))) s.Plate(_bright, 0.1f, 0.2f, 0.03f, Spark(0.3f));
                break;
            case "cog": Cog(s, main); break;
            case "ammunition":
                // The place of each cartridge is given to the rings of the loft as an offset, not
                // by a placement. Each ring must carry it, or the shape would bend toward the
                // middle.
                foreach (var (x, z) in new[] { (-0.62f, 0f), (0.62f, 0f), (0f, 0.3f) })
                {
                    s.Loft(_gold, 12, new(-1, 0.32f, 0.32f, Dx: x, Dz: z), new(-0.88f, 0.32f, 0.32f, Dx: x, Dz: z), new(-0.84f, 0.27f, 0.27f, Dx: x, Dz: z), new(0.2f, 0.27f, 0.27f, Dx: x, Dz: z));
                    s.Loft(_red, 12, new(0.2f, 0.25f, 0.25f, Dx: x, Dz: z), new(0.5f, 0.22f, 0.22f, Dx: x, Dz: z), new(0.8f, 0.12f, 0.12f, Dx: x, Dz: z), new(0.95f, 0.02f, 0.02f, Dx: x, Dz: z));
                }
                break;
            // No shape has been added at this point, and the raised placement is closed on return,
            // so the caller can go on with an untouched solid.
            default: return false;
        }
        return true;
    }

    /// <summary>Builds the sign on a ring or a coin, around the middle.</summary>
    private static void Crest(Solid s, string crest, Color rarity)
    {
        // Mixed from the rarity with the same factors as in Gear, so that the sign matches the
        // piece that bears it. Change both together.
        Paint main = new(rarity.Dark(0.12f), 0.4f), glow = new(rarity.Light(0.35f), 0, 1);
        switch (crest)
        {
            case "eye": Eye(s, main, 1.1f); break;
            case "tower": Tower(s, main); break;
            case "sun": Sun(s, 1.1f); break;
            case "wings":
                // Three feathers a side, from top to bottom: they end at 1.35, 1.15 and 0.95, and
                // their roll falls from 24 over 8 to -8 degrees, which spreads them like a fan.
                // Each lies 0.08 before the last.
                s.Both(_ => { for (var i = 0; i < 3; i++)
                    using (s.At(new(0.1f, 0.3f - i * 0.3f, i * 0.08f), roll: 24 - i * 16)) s.Plate(i == 1
                        ? _white : main, 0.2f, 0.2f, 0.02f, new(0, -0.18f), new(1.1f - i * 0.15f, -0.1f), new(1.35f - i * 0.2f, 0.25f), new(0, 0.2f)); });
                s.Ball(_gold, new(0, 0.1f, 0.2f), 0.26f, 0.5f, 0.26f);
                s.Horn(_bone, 0.12f, 0.01f, new(0, 0.5f, 0.3f), new(0, 0.4f, 0.5f), new(0, 0.25f, 0.55f));
                break;
            case "die":
                using (s.At(new(0, -0.7f, 0), yaw: 32))
                {
                    // The cube stands on the shifted origin, so it reaches from -0.7 to 0.7 around
                    // the middle. The dots at 0.68 are centred just inside the face at 0.7 and
                    // flattened to 0.07, so only a low bump shows.
                    s.Block(_white, default, 1.4f, 1.4f, 1.4f, 0.14f);
                    foreach (var (x, y) in new[] { (-0.35f, 0.35f), (0.35f, 1.05f), (0, 0.7f), (-0.35f, 1.05f), (0.35f, 0.35f) }) s.Ball(_red, new(x, y, 0.68f), 0.15f, 0.15f, 0.07f, 8);
                    foreach (var (y, z) in new[] { (0.4f, -0.3f), (1.0f, 0.3f) }) s.Both(_ => s.Ball(_red, new(0.68f, y, z), 0.07f, 0.15f, 0.15f, 8));
                }
                break;
            case "feather":
                using (s.At(default, roll: -28))
                {
                    s.Plate(main, 0.16f, 0.3f, 0.03f, new(0, -0.7f), new(0.42f, -0.2f), new(0.42f, 0.5f), new(0, 1.2f), new(-0.42f, 0.5f), new(-0.42f, -0.2f));
                    foreach (var y in new[] { -0.1f, 0.35f }) s.Both(_ => s.Limb(_white, new(0.04f, y, 0.1f), new(0.36f, y + 0.24f, 0.06f), 0.06f, 0.05f));
                    s.Limb(_white, new(0, -1.1f, 0.1f), new(0, 1.0f, 0.1f), 0.08f, 0.05f);
                }
                break;
            case "clover":
                Paint leaf = new(Color.Rgb(0x4FC25A), 0.4f);
                // The outer placement turns, the inner one then moves outward along the turned
                // axis. This order puts the leaves in a circle around the stem; the other way
                // round they would all spin at one spot.
                for (var i = 0; i < 4; i++) using (s.At(new(0, 0.15f, 0), roll: i * 90 + 45)) using (s.At(new(0, 0.56f, 0))) s.Plate(leaf, 0.2f, 0.2f, 0.04f, Heart(0.5f));
                s.Horn(leaf, 0.1f, 0.08f, new(0, 0, 0), new(0.08f, -0.6f, 0), new(0.3f, -1.0f, 0));
                break;
            case "crown":
                s.Loft(_gold, 16, new(-0.7f, 0.86f, 0.7f), new(-0.3f, 0.9f, 0.74f));
                // Here the cosine goes into the depth and not into the height, so the seven prongs
                // stand in a level circle. The balls use the same sine and cosine as the tips they
                // sit on.
                for (var i = 0; i < 7; i++) { var (sin, cos) =
                    MathF.SinCos(i * MathF.Tau / 7); s.Horn(_gold, 0.26f, 0.04f, new(sin * 0.8f, -0.4f, cos * 0.64f), new(sin * 0.9f, 0.2f, cos * 0.72f), new(sin, 0.7f, cos * 0.8f)); s.Ball(_red,
                        new(sin, 0.74f, cos * 0.8f), 0.13f, 0.13f, 0.13f, 8); }
                break;
            case "gate":
                s.Both(_ => { s.Block(_stone, new(0.68f, -0.9f, 0), 0.5f, 1.6f, 0.5f, 0.05f); s.Block(main, new(0.68f, 0.7f, 0), 0.62f, 0.3f, 0.62f, 0.05f); });
                s.Block(_stone, new(0, 0.25f, 0), 1.1f, 0.5f, 0.44f, 0.05f);
                s.Block(_dark, new(0, -0.9f, -0.1f), 1, 1.2f, 0.1f, 0.02f);
                foreach (var x in new[] { -0.26f, 0, 0.26f }) s.Block(_gold, new(x, -0.9f, 0.08f), 0.1f, 1.2f, 0.1f, 0.02f);
                break;
            case "mountain":
                foreach (var (x, z, high, wide) in new[] { (-0.5f, -0.2f, 1.3f, 0.7f), (0.6f, -0.1f, 1.1f, 0.62f), (0.05f, 0.15f, 1.9f, 0.85f) })
                {
                    // The rock ends at 60 percent of the height with 0.42 of its width; the snow
                    // begins at 58 percent with 0.5 of it. The cap thus hangs over the rock and
                    // hides the joint. For a height of 1.9 the rock ends at 0.34 and the snow
                    // begins at 0.30.
                    s.Loft(_stone, 6, new(-0.8f, wide, wide * 0.7f, Dx: x, Dz: z), new(-0.8f + high * 0.6f, wide * 0.42f, wide * 0.3f, Dx: x, Dz: z));
                    s.Loft(_white, 6, new(-0.8f + high * 0.58f, wide * 0.5f, wide * 0.36f, Dx: x, Dz: z), new(-0.8f + high, 0.02f, 0.02f, Dx: x, Dz: z));
                }
                break;
            case "helmet": Helmet(s, _steel, main); break;
            case "": s.Plate(_pale, 0.2f, 0.2f, 0.04f, Polygon(6, 0.9f)); break;
            case "star": s.Plate(_bright, 0.24f, 0.2f, 0.08f, Star(1.15f)); break;
            case "cog": Cog(s, _steel); break;
            case "return":
                // Sixteen points at steps of 18 degrees, from -20 to 250, leave a quarter of the
                // circle open. The arrowhead sits at the first point, near (0.73, -0.27), so it
                // must move when the start angle does.
                s.Horn(_white, 0.2f, 0.2f, [.. Enumerable.Range(0, 16).Select(i => (i * 18 - 20) * MathF.PI / 180).Select(t => new Vector3(MathF.Cos(t) * 0.78f, MathF.Sin(t) * 0.78f, 0))]);
                using (s.At(new(0.76f, -0.2f, 0))) s.Plate(_white, 0.3f, 0.1f, 0, new(0, -0.6f), new(0.5f, 0.12f), new(-0.5f, 0.12f));
                break;
            case "wave":
                // Seventeen points from x = -1 to 1; 16 steps of a quarter of pi make two full
                // waves, so both ends lie at the same height.
                foreach (var y in new[] { 0.5f, 0, -0.5f }) s.Horn(y == 0 ? _white : _glass, 0.17f, 0.17f, [.. Enumerable.Range(0, 17).Select(i => new Vector3(i * 0.125f - 1, y + MathF.Sin(i * MathF.PI / 4) * 0.2f, 0))]);
                break;
            case "cake":
                s.Loft(_white, 16, new(-0.8f, 0.95f, 0.6f), new(0, 0.95f, 0.6f));
                s.Loft(new(Color.Rgb(0xFF7FA8), 0.4f), 16, new(-0.1f, 1.0f, 0.65f), new(0.16f, 0.9f, 0.56f));
                foreach (var x in new[] { -0.5f, 0, 0.5f }) { s.Limb(_glass, new(x, 0.15f, 0.1f), new(x, 0.6f, 0.1f), 0.09f, 0.09f); s.Ball(_bright, new(x, 0.85f, 0.1f), 0.11f, 0.2f, 0.11f, 8); }
                break;
            case "rose":
                for (var i = 0; i < 5; i++) using (s.At(new(0, 0.25f, 0), roll: i * 72)) s.Ball(_red, new(0, 0.42f, 0), 0.46f, 0.40f, 0.2f);
                Hoop(s, _red with { Color = _red.Color.Light(0.35f) }, 0.26f, 0.26f, 0.1f);
                s.Limb(_green, new(0, -0.3f, -0.05f), new(0, -1.1f, -0.05f), 0.1f, 0.1f);
                s.Plate(_green, 0.14f, 0.2f, 0.03f, new(0, -0.95f), new(0.45f, -0.85f), new(0.7f, -0.45f), new(0.2f, -0.6f));
                break;
            case "blossom":
                for (var i = 0; i < 5; i++) using (s.At(default, roll: i * 72)) s.Ball(new(Color.Rgb(0xFFB3D1), 0.3f), new(0, 0.66f, 0), 0.42f, 0.48f, 0.16f);
                s.Ball(_bright, new(0, 0, 0.14f), 0.3f, 0.3f, 0.2f);
                break;
            case "lantern":
                s.Ball(_hot, default, 0.9f, 0.74f, 0.5f, 14);
                s.Limb(_green, new(0, 0.65f, 0), new(0.12f, 1.0f, 0), 0.14f, 0.1f);
                s.Both(_ => s.Plate(_dark, 1.1f, 0.1f, 0, new(0.18f, 0.08f), new(0.55f, 0.08f), new(0.36f, 0.4f)));
                s.Plate(_dark, 1.1f, 0.1f, 0, new(-0.45f, -0.15f), new(-0.2f, -0.42f), new(0.2f, -0.42f), new(0.45f, -0.15f), new(0, -0.24f));
                break;
            case "frost":
                for (var i = 0; i < 6; i++)
                    using (s.At(default, roll: i * 60)) { s.Limb(_white, default, new(0, 1.05f, 0), 0.11f, 0.09f); s.Both(_ => s.Limb(_glass, new(0, 0.55f, 0), new(0.3f, 0.85f, 0), 0.08f, 0.07f)); }
                break;
            case "snow":
                s.Ball(_white, new(0, -0.45f, 0), 0.7f, 0.62f, 0.5f, 12);
                s.Ball(_white, new(0, 0.4f, 0), 0.46f, 0.44f, 0.4f, 12);
                s.Loft(_dark, 12, new(0.7f, 0.56f, 0.5f), new(0.8f, 0.56f, 0.5f), new(0.82f, 0.34f, 0.32f), new(1.25f, 0.34f, 0.32f));
                s.Both(_ => s.Ball(_dark, new(0.16f, 0.5f, 0.36f), 0.08f, 0.08f, 0.06f, 6));
                s.Horn(_hot, 0.1f, 0.01f, new(0, 0.36f, 0.36f), new(0, 0.33f, 0.6f), new(0, 0.3f, 0.8f));
                break;
            case "seed":
                s.Horn(_green, 0.12f, 0.1f, new(0, -1, 0), new(0.04f, -0.4f, 0), new(0, 0.1f, 0));
                s.Both(side => s.Plate(_green with { Color = Color.Rgb(0x7CD75E) }, 0.2f, 0.2f, 0.05f, new(0, 0), new(0.5f, -0.05f), new(1.0f, 0.35f + side * 0.1f), new(0.95f, 0.8f + side * 0.1f), new(0.4f, 0.6f)));
                break;
            case "harvest":
                // The middle stalk is 0.12 further forward, as all three start from one point. The
                // grains are 0.25 apart but 0.36 high, so they join into an ear that goes on above
                // the end of the stalk.
                foreach (var roll in new[] { -24, 0, 24 })
                    using (s.At(new(0, -1, roll == 0 ? 0.12f : 0),
                        roll: roll)) { s.Limb(_gold, default, new(0, 1.2f, 0), 0.07f, 0.06f); for (var i = 0; i < 4; i++) s.Both(_ => s.Ball(_bright, new(0.13f, 1.05f + i * 0.25f, 0), 0.12f, 0.18f, 0.12f, 6)); }
                s.Block(_red, new(0, -0.6f, 0), 0.5f, 0.22f, 0.4f, 0.04f);
                break;
            case "banner":
                s.Limb(_wood, new(-0.6f, -1.1f, 0), new(-0.6f, 1.1f, 0), 0.1f, 0.1f);
                s.Slab(_red, _red, 0.16f, 0.03f, new(-0.5f, -0.2f), new(1.0f, -0.2f), new(0.65f, 0.4f), new(1.0f, 1.0f), new(-0.5f, 1.0f));
                using (s.At(new(0.05f, 0.4f, 0.18f))) s.Plate(_bright, 0.1f, 0.2f, 0.02f, Star(0.36f));
                break;
            case "urchin":
                s.Ball(main, default, 0.55f, 0.55f, 0.55f, 10);
                // With nine spines the first and the last are both even, so two pale ones stand
                // side by side. The five spines after this ring lean forward, or the front would
                // look bare.
                for (var i = 0; i < 9; i++) using (s.At(default, roll: i * 40)) s.Horn(i % 2 == 0 ? _bone : _leather, 0.17f, 0.01f, new(0, 0.4f, 0), new(0, 0.8f, 0.05f), new(0, 1.15f, 0.1f));
                for (var i = 0; i < 5; i++) using (s.At(default, roll: i * 72 + 20)) s.Horn(_bone, 0.14f, 0.01f, new(0, 0.22f, 0.4f), new(0, 0.4f, 0.66f), new(0, 0.55f, 0.9f));
                break;
            default:
                // Signs without a case, such as "blade", "scroll", "shield" and "key", are built
                // as whole objects. The step down by one is the counterpart of the step up in
                // Gear: an object that stands on zero and is 2 high comes to lie around the
                // middle.
                using (s.At(new(0, -1, 0))) Build(s, crest, rarity);
                break;
        }
    }

    /// <summary>
    /// Not to be confused with the overload that only returns the outline. The place is counted
    /// from the foot of an object and not from its middle: 1.86 is near the top left of one that is
    /// 2 high, so it does not suit the raised frame of Gear.
    /// </summary>
    private static void Spark(Solid s)
    {
        using (s.At(new(-0.86f, 1.86f, 0.75f))) { s.Plate(_gold, 0.10f, 0.1f, 0, Spark(0.50f)); s.Plate(_bright with { Color = Color.Rgb(0xFFF6C8) }, 0.2f, 0.2f, 0.05f, Spark(0.38f)); }
    }

    /// <summary>Builds a disc that faces the player, from one depth to the other.</summary>
    private static void Disc(Solid s, Paint paint, Vector3 at, float radius, float back, float front, float bevel, int sides = 14)
    {
        // A loft grows upward, and the pitch of 90 degrees turns that direction toward the player,
        // so its heights become depths, counted from "at". Only the front edge is bevelled: radius
        // 1 from -0.06 to 0.1 with a bevel of 0.03 stays full until 0.07 and ends with 0.97. The
        // bevel must be smaller than both the radius and the distance from back to front.
        using (s.At(at, pitch: 90)) s.Loft(paint, sides, new(back, radius, radius), new(front - bevel, radius, radius), new(front, radius - bevel, radius - bevel));
    }

    /// <summary>
    /// Builds a closed ring from an open horn: with 18 parts there are 20 points, of which the last
    /// two repeat the first two. The ends therefore overlap and hide the seam. Small rings get by
    /// with fewer parts, like the 8 of the mail.
    /// </summary>
    private static void Hoop(Solid s, Paint paint, float wide, float high, float thick, int parts = 18) =>
        s.Horn(paint, thick, thick, [.. Enumerable.Range(0, parts + 2).Select(i => new Vector3(MathF.Cos(i * MathF.Tau / parts) * wide, MathF.Sin(i * MathF.Tau / parts) * high, 0))]);

    /// <summary>
    /// Stacks layers that get smaller and reach further forward: gold rim, white, iris to 0.3,
    /// pupil to 0.35 and a glint at 0.36. The outlines grow with "wide" but the depths do not, so a
    /// very small eye would look thick.
    /// </summary>
    private static void Eye(Solid s, Paint iris, float wide)
    {
        // An ellipse whose height shrinks toward the corners: the factor is 0.62 in the middle and
        // nears 0.48 at the sides, which gives the lids their pointed look.
        Vector2[] Almond(float size) => [.. Enumerable.Range(0, 20).Select(i => i * MathF.Tau / 20).Select(t => new Vector2(MathF.Cos(t), MathF.Sin(t) * (0.62f - 0.14f * MathF.Abs(MathF.Cos(t)))) * size)];
        s.Plate(_gold, 0.26f, 0.1f, 0, Almond(wide));
        s.Plate(_white, 0.36f, 0.1f, 0.05f, Almond(wide * 0.82f));
        Disc(s, iris, default, wide * 0.40f, 0.1f, 0.3f, 0.04f, 18);
        Disc(s, _dark, default, wide * 0.20f, 0.2f, 0.35f, 0.03f);
        s.Ball(_white with { Glow = 1 }, new(wide * 0.13f, wide * 0.14f, 0.36f), wide * 0.08f, wide * 0.08f, 0.04f, 8);
    }

    private static void Bone(Solid s, float half, float thick)
    {
        s.Limb(_bone, new(0, -half, 0), new(0, half, 0), thick, thick);
        // The knobs sit a little beyond the ends of the shaft, at 1.12 times its half length; two
        // heights, mirrored, make the four of them.
        s.Both(_ => { foreach (var y in new[] { -half, half }) s.Ball(_bone, new(thick * 0.9f, y * 1.12f, 0), thick * 1.3f, thick * 1.3f, thick * 1.2f, 8); });
    }

    /// <summary>
    /// Stands on its origin with the tip at 1.8, unlike the helpers that build around their middle,
    /// so callers shift it down themselves.
    /// </summary>
    private static void Drop(Solid s, Paint paint)
    {
        s.Loft(paint, 14, new(0, 0.24f, 0.24f), new(0.12f, 0.52f, 0.5f), new(0.5f, 0.74f, 0.66f), new(0.85f, 0.64f, 0.56f), new(1.3f, 0.32f, 0.3f), new(1.8f, 0.02f, 0.02f));
        s.Ball(_white with { Glow = 0.6f }, new(-0.3f, 0.72f, 0.52f), 0.12f, 0.2f, 0.08f, 8);
    }

    private static void Tower(Solid s, Paint main)
    {
        s.Loft(_stone, 10, new(-1, 0.74f, 0.74f), new(-0.75f, 0.62f, 0.62f), new(0.4f, 0.56f, 0.56f), new(0.55f, 0.76f, 0.76f), new(0.78f, 0.76f, 0.76f));
        // The same angle is needed twice, in radians for the place and in degrees for the yaw: (i
        // + 0.5) of a sixth turn is i * 60 + 30. Each battlement thus faces outward, and the half
        // step puts a gap, not a stone, at the front.
        for (var i = 0; i < 6; i++) { var (sin, cos) = MathF.SinCos((i + 0.5f) * MathF.Tau / 6); using (s.At(new(sin * 0.62f, 0.76f, cos * 0.62f), yaw: i * 60 + 30)) s.Block(_stone, default, 0.36f, 0.34f, 0.26f, 0.03f); }
        s.Loft(main, 10, new(0.32f, 0.64f, 0.64f), new(0.5f, 0.72f, 0.72f));
        s.Block(_dark, new(0, -1, 0.54f), 0.5f, 0.8f, 0.3f, 0.05f);
        s.Block(_bright, new(0, 0, 0.5f), 0.18f, 0.28f, 0.2f, 0.02f);
    }

    private static void Cog(Solid s, Paint paint)
    {
        // The teeth begin at 0.66, inside the disc of radius 0.8, and end at 1.08, so they grow
        // out of it without a gap. The given paint colours only the hub; teeth and rim stay steel.
        for (var i = 0; i < 8; i++) using (s.At(default, roll: i * 45)) s.Block(_steel, new(0, 0.66f, 0), 0.36f, 0.42f, 0.4f, 0.05f, 0.8f);
        Disc(s, _steel, default, 0.8f, -0.2f, 0.2f, 0.05f, 20);
        Disc(s, paint, default, 0.58f, 0, 0.27f, 0.04f, 18);
        Disc(s, _dark, default, 0.26f, 0.1f, 0.30f, 0.02f, 12);
    }

    private static void Sun(Solid s, float radius)
    {
        // Long and short rays alternate, to 1.1 and 0.9 times the radius, so the sun is larger
        // than the number passed in. They begin at half the radius, hidden under the disc of 0.62.
        for (var i = 0; i < 12; i++)
            using (s.At(default, roll: i * 30)) s.Plate(i % 2 == 0
                ? _bright : _gold, 0.14f, 0.2f, 0.02f, new(-0.17f * radius, 0.5f * radius), new(0.17f * radius, 0.5f * radius), new(0, (i % 2 == 0 ? 1.1f : 0.9f) * radius));
        Disc(s, _gold, default, radius * 0.62f, -0.08f, 0.14f, 0.03f, 20);
        Disc(s, _bright, default, radius * 0.48f, 0, 0.2f, 0.04f, 20);
    }

    private static void Bricks(Solid s, Paint paint, int rows)
    {
        // The dark block is the mortar: it is 0.46 deep against 0.62 for the bricks, so it shows
        // only in the joints between them. Rows are 0.44 apart and bricks 0.39 high, which leaves
        // joints of 0.05.
        s.Block(paint with { Color = paint.Color.Dark(0.5f) }, new(0, -1, 0), 1.9f, rows * 0.44f - 0.06f, 0.46f, 0.03f);
        // Odd rows begin and end with a half brick, so the joints are staggered. Both patterns end
        // near 0.98 at the sides; new widths should keep to that, or the edge becomes ragged.
        for (var row = 0; row < rows; row++)
            foreach (var (x, wide) in row % 2 == 0 ? [(-0.68f, 0.62f), (0f, 0.62f), (0.68f, 0.62f)] : new[] { (-0.83f, 0.3f), (-0.34f, 0.6f), (0.34f, 0.6f), (0.83f, 0.3f) })
                s.Block(paint, new(x, -1 + row * 0.44f, 0), wide, 0.39f, 0.62f, 0.05f);
        // The battlements stand on the last row, so their height follows from the number of rows:
        // from 0.76 with four, from 0.32 with three.
        foreach (var x in new[] { -0.74f, 0, 0.74f }) s.Block(paint, new(x, -1 + rows * 0.44f, 0), 0.44f, 0.34f, 0.62f, 0.05f);
    }

    /// <summary>Builds a shirt with short sleeves.</summary>
    private static void Shirt(Solid s, Paint paint)
    {
        s.Loft(paint, 14, new(-1, 0.74f, 0.44f, 3), new(-0.3f, 0.66f, 0.42f, 3), new(0.4f, 0.78f, 0.46f, 3), new(0.66f, 0.5f, 0.38f), new(0.74f, 0.34f, 0.3f));
        s.Both(_ => s.Limb(paint, new(0.62f, 0.36f, 0), new(1.05f, -0.12f, 0), 0.30f, 0.28f));
    }

    /// <summary>
    /// A null for the scales gives the quilted coat with leather cuffs and a white collar; a paint
    /// colours cuffs, collar and scales alike. Body, sleeves, belt and buckle are common to both.
    /// </summary>
    private static void Coat(Solid s, Paint paint, Paint? scales)
    {
        Paint seam = paint with { Color = paint.Color.Dark(0.35f) };
        s.Loft(paint, 14, new(-1.15f, 0.86f, 0.5f, 2.6f), new(-0.35f, 0.56f, 0.38f, 2.6f), new(0.4f, 0.74f, 0.44f, 3), new(0.68f, 0.46f, 0.36f), new(0.78f, 0.32f, 0.3f));
        s.Both(_ =>
        {
            s.Limb(paint, new(0.64f, 0.36f, 0), new(1.1f, -0.6f, 0.05f), 0.27f, 0.22f);
            s.Limb(scales ?? _leather, new(1.08f, -0.56f, 0.05f), new(1.14f, -0.7f, 0.05f), 0.27f, 0.27f);
            s.Horn(scales ?? _white, 0.16f, 0.12f, new(0, 0.5f, 0.42f), new(0.28f, 0.72f, 0.3f), new(0.34f, 0.86f, 0), new(0, 0.9f, -0.3f));
        });
        s.Loft(_leather, 14, new(-0.45f, 0.61f, 0.43f, 2.6f), new(-0.27f, 0.61f, 0.43f, 2.6f));
        if (scales is { } own)
        {
            // Odd rows are shifted by half a scale, and the limit of 0.62 leaves five scales in
            // even rows and four in odd ones. Row 3 is left out because it would cover the belt.
            // Row 2 lies 0.06 further back, where the coat is narrow, and the square of x bends
            // each row around the body.
            for (var row = 0; row < 6; row++)
                for (var i = -2; i <= 2; i++)
                    if ((i + row % 2 * 0.5f) * 0.28f is var x && row != 3 && MathF.Abs(x) < 0.62f)
                        using (s.At(new(x, -0.95f + row * 0.24f, 0.48f - x * x * 0.26f - (row is 2 or 3 ? 0.06f : 0)))) s.Plate(own, 0.14f, 0.2f, 0.05f, new(0, -0.18f), new(0.15f, 0), new(0.13f, 0.14f),
                            new(-0.13f, 0.14f), new(-0.15f, 0));
        }
        else
        {
            // The shirt is quilted.
            foreach (var x in new[] { -0.46f, -0.23f, 0.23f,
                0.46f }) { s.Limb(seam, new(x * 1.3f, -1.05f, 0.46f - x * x * 0.3f), new(x, -0.5f, 0.36f - x * x * 0.3f), 0.035f, 0.035f, 6); s.Limb(seam, new(x, -0.2f, 0.38f - x * x * 0.3f),
                new(x * 1.15f, 0.42f, 0.42f - x * x * 0.3f), 0.035f, 0.035f, 6); }
            s.Limb(seam, new(0, -1.1f, 0.5f), new(0, 0.4f, 0.42f), 0.04f, 0.04f, 6);
            foreach (var y in new[] { -0.75f, -0.05f, 0.25f }) s.Ball(_gold, new(0.1f, y, 0.46f), 0.08f, 0.08f, 0.07f, 8);
        }
        // Comes after both branches, as either coat has a belt. It reaches from -0.48 to -0.24 and
        // so stands out a little above and below the leather.
        s.Block(_gold, new(0, -0.48f, 0.42f), 0.26f, 0.24f, 0.12f, 0.03f);
    }

    private static void Helmet(Solid s, Paint metal, Paint plume)
    {
        s.Loft(metal, 14, new(-0.75f, 0.66f, 0.66f), new(0, 0.74f, 0.74f), new(0.4f, 0.6f, 0.6f), new(0.66f, 0.25f, 0.25f));
        s.Loft(_gold, 14, new(-0.02f, 0.79f, 0.79f), new(0.14f, 0.78f, 0.78f));
        // The eye slit and the bar under it overlap between -0.3 and -0.25 and form a T. The front
        // of the slit is at 0.73, hardly beyond the metal, which is about 0.71 to 0.73 wide there:
        // a wider helmet would swallow it.
        s.Block(_dark, new(0, -0.3f, 0.62f), 0.86f, 0.2f, 0.22f, 0.03f);
        s.Block(_dark, new(0, -0.75f, 0.62f), 0.16f, 0.5f, 0.2f, 0.03f);
        s.Horn(plume, 0.2f, 0.1f, new(0, 0.55f, 0.5f), new(0, 0.95f, 0.2f), new(0, 1.0f, -0.3f), new(0, 0.6f, -0.8f));
    }

    /// <summary>
    /// Eight points, of which the odd ones lie at 0.3 of the size, give a star with four rays. The
    /// negated sine makes the line run counter-clockwise from the top, like the outlines written
    /// out by hand here; keep to that direction in new ones.
    /// </summary>
    private static Vector2[] Spark(float size) => [.. Enumerable.Range(0, 8).Select(i => new Vector2(-MathF.Sin(i * MathF.Tau / 8), MathF.Cos(i * MathF.Tau / 8)) * (i % 2 == 0 ? size : size * 0.3f))];
    /// <summary>
    /// Stands on height 0 and is 2 high, so the caller has to move it down to centre it.
    /// </summary>
    private static Vector2[] Bolt() => [new(-0.15f, 0), new(0.75f, 1.15f), new(0.18f, 1.15f), new(0.52f, 2), new(-0.34f, 2), new(-0.74f, 0.86f), new(-0.14f, 0.86f)];
    /// <summary>
    /// Runs from the point at the bottom up the right side, along the top and down the left. The
    /// two notches lie between a quarter and a half of "half", and are 0.25 deep whatever the size.
    /// "high" must therefore stay well above the shoulders at 0.55 of "low", or the line would
    /// cross itself.
    /// </summary>
    private static Vector2[] Battlement(float half, float low, float high) =>
        [new(0, low), new(half * 0.8f, low * 0.55f), new(half, high), new(half * 0.5f, high), new(half * 0.5f, high - 0.25f), new(half * 0.25f, high - 0.25f), new(half * 0.25f, high), new(-half * 0.25f, high),
            new(-half * 0.25f, high - 0.25f), new(-half * 0.5f, high - 0.25f), new(-half * 0.5f, high), new(-half, high), new(-half * 0.8f, low * 0.55f)];
}
