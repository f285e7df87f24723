using Engine;

namespace Art;

/// <summary>The look of a season or a pass, on all pages that show it.</summary>
/// <param name="Light">The colour of its podium, its name and its sign.</param>
/// <param name="Air">The colour of the sky.</param>
/// <param name="Cloth">The colour of the cloth on the pillars of its hall.</param>
/// <param name="Sign">One of the theme's signs.</param>
/// <param name="Falls">The particles in the air, and how fast they fall; below 0 they rise.</param>
public sealed record SeasonLook(Color Light, Color Air, Color Cloth, string Sign, (string What, float Speed) Falls)
{
    /// <summary>The object in the pictures of the season's points and of its currency.</summary>
    public string Crest { get; private init; } = "star";

    private static readonly Dictionary<string, SeasonLook> _all = new()
    {
        ["winter"] = Of(0xE4F4FF, 0x6FB2F0, 0x3C78C0, "snow", "Flake", 0.05f, "snow"),
        ["spring"] = Of(0x7DF08A, 0x68C09A, 0x3E8E4E, "leaf", "Leaf", 0.03f, "seed"),
        ["blossom"] = Of(0xFFB4DC, 0xE88CC0, 0xC05890, "flower", "Drop", 0.03f, "blossom"),
        ["summer"] = Of(0xFFC93C, 0x3CA8E0, 0xE09020, "sun", "Glow", -0.02f, "sun"),
        ["autumn"] = Of(0xFF8A3C, 0xA84E28, 0x9A4A20, "leaf", "Leaf", 0.06f, "harvest"),
        ["lanterns"] = Of(0xFF8A3C, 0x7A2038, 0xA02828, "fire", "Flame", -0.05f, "lantern"),
        ["letters"] = Of(0xFF6F91, 0xC84C88, 0xB83060, "heart", "Glow", -0.03f, "rose"),
        ["anniversary"] = Of(0xFFC93C, 0x6A48C0, 0x5A3CB0, "gift", "Spark", 0.03f, "cake"),
        ["halloween23"] = Of(0xFF8A3C, 0x40206A, 0x30204A, "ghost", "Smoke", -0.02f, "lantern"),
        ["season6"] = Of(0xB07CFF, 0x5030A0, 0x4A2C90, "magic", "Spark", -0.03f),
        // These are the live matches, by their rules.
        ["Deathmatch"] = Of(0xFF6F5A, 0xA84040, 0x8A2A2A, "sword", "Spark", -0.03f),
        ["Heist"] = Of(0xFFC93C, 0x8A6A30, 0x8A6420, "chest", "Spark", 0.03f),
        ["KingOfTheHill"] = Of(0xFFE08A, 0x5C7CE0, 0x3C50A0, "crown", "Glow", 0.02f),
        ["Territories"] = Of(0x7DF08A, 0x3E8E6E, 0x2E6E4E, "flag", "Leaf", 0.03f),
        ["Boosts"] = Of(0x6FE0F0, 0x3C88B0, 0x2C6890, "up", "Glow", -0.05f),
        ["EscortTheSummons"] = Of(0xFF8A3C, 0xA86038, 0x9A5020, "group", "Smoke", -0.02f),
        ["Draft"] = Of(0xB07CFF, 0x6A48C0, 0x4A2C90, "cards", "Glow", -0.02f),
        ["Boosts_Infested"] = Of(0xB4E03C, 0x50702C, 0x4A5A20, "bug", "Smoke", -0.02f),
    };

    /// <param name="theme">The theme's name in live events.</param>
    /// <returns>Null for themes without a season's look.</returns>
    public static SeasonLook? Of(string? theme) => theme == null ? null : _all.GetValueOrDefault(theme);

    private static SeasonLook Of(int light, int air, int cloth, string sign, string what, float speed, string crest = "star") =>
        new(Color.Rgb(light), Color.Rgb(air), Color.Rgb(cloth), sign, (what, speed)) { Crest = crest };
}
