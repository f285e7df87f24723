namespace Draw;

public enum Side { Own, Enemy }
public enum Rarity { Common, Uncommon, Rare, Epic, Legendary }
public enum Alliance { Dominion, Tharix, Chaos }
public enum Element { Steel, Fire, Plasma, Cold, Toxic, Psychic, Holy, Energy, Blood, Nature }

/// <summary>Two colours and a glow mark a faction; the glyph is its emblem.</summary>
public sealed record Faction(string Name, Alliance Alliance, Color Main, Color Trim, Color Glow, string Emblem);

/// <summary>Every colour, type size and distance of the game. Nothing else names a colour for the interface.</summary>
public static class Theme
{
    public const int Width = 1080, Height = 1920;

    // Surfaces, from the deepest to the lightest.
    public static readonly Color Ink = Hex(0x0A0F1E), Night = Hex(0x121A2F), PanelLow = Hex(0x19223C), PanelHigh = Hex(0x2A3659),
        Line = Hex(0x465681), Text = Hex(0xF4F6FF), Muted = Hex(0xA3B0D0);
    // Accents: gold for the one thing to do next, cyan for choice and movement, green for gain.
    public static readonly Color Gold = Hex(0xFFC648), GoldLow = Hex(0xF08A24), Cyan = Hex(0x58DCFF), Green = Hex(0x5FD86B), GreenLow = Hex(0x2F9E4F),
        Violet = Hex(0xB67BFF), Own = Hex(0x3E9BFF), Enemy = Hex(0xFF4D47), Shield = Hex(0xBFE6FF), Armour = Hex(0xF2B94B);

    /// <summary>Type sizes in pixels of a 1080 pixels wide screen. Nothing is smaller than Caption.</summary>
    public const int Display = 104, Title = 64, Heading = 46, Number = 38, Label = 30, Caption = 26;
    /// <summary>Free space at the screen's edge, between neighbours, and the cut of a panel's corners.</summary>
    public const int Edge = 24, Pad = 16, Cut = 14;

    public static Color Of(Side side) => side == Side.Own ? Own : Enemy;

    public static Color Of(Rarity rarity) => rarity switch
    {
        Rarity.Common => Hex(0x95A3BC), Rarity.Uncommon => Hex(0x4CC265), Rarity.Rare => Hex(0x3B8DFF),
        Rarity.Epic => Hex(0xB058FF), _ => Hex(0xFFB02B),
    };

    /// <summary>Abilities, effects and damage icons of one element share its colour.</summary>
    public static Color Of(Element element) => element switch
    {
        Element.Steel => Hex(0xC3CEDF), Element.Fire => Hex(0xFF7A2B), Element.Plasma => Hex(0x2FC8FF), Element.Cold => Hex(0x9FE3FF), Element.Toxic => Hex(0x9BE02F),
        Element.Psychic => Hex(0x9A4DFF), Element.Holy => Hex(0xFFD968), Element.Energy => Hex(0x39F0B0), Element.Blood => Hex(0xE0283C), _ => Hex(0x58B84A),
    };

    public static readonly Faction
        Sarmanites = new("Sarmanites", Alliance.Dominion, Hex(0x3564C8), Hex(0xE8C25A), Hex(0x9CE4FF), "castle"),
        Mirellan = new("Mirellan", Alliance.Dominion, Hex(0xB23A3A), Hex(0xDADDE2), Hex(0xFFC060), "fire"),
        Belvora = new("Belvora Ordovar", Alliance.Dominion, Hex(0x2E7D4F), Hex(0xC9B27C), Hex(0xB8FF9C), "shield"),
        Ferranthis = new("Hierant Ferranthis", Alliance.Dominion, Hex(0xC9542C), Hex(0xC9CED6), Hex(0xFFB030), "settings"),
        Skorrani = new("Skorrani", Alliance.Tharix, Hex(0x9AA7B4), Hex(0x3FAE6A), Hex(0x5CFF9A), "ghost"),
        Sylvarin = new("Sylvarin", Alliance.Tharix, Hex(0x168C94), Hex(0xF2E3B5), Hex(0x70FFE0), "leaf"),
        Grukks = new("Grukks", Alliance.Tharix, Hex(0x5E8C2A), Hex(0x8A4B2A), Hex(0xFFE14D), "bone"),
        Vharrids = new("Vharrids", Alliance.Tharix, Hex(0x5B1F2A), Hex(0xC8A24A), Hex(0xFF5030), "bug"),
        Vethrune = new("Vethrune", Alliance.Chaos, Hex(0x7A4BB0), Hex(0xE9E2F5), Hex(0xE080FF), "biohazard"),
        Nhorvane = new("Nhorvane", Alliance.Chaos, Hex(0x59606E), Hex(0xF0A030), Hex(0x80D0FF), "radioactive"),
        Azvarene = new("Azvarene", Alliance.Chaos, Hex(0x2B8FD0), Hex(0xF2C14E), Hex(0xFF7FD0), "weather-night");

    public static Color Hex(int rgb) => new((byte)(rgb >> 16), (byte)(rgb >> 8), (byte)rgb, (byte)255);
    public static Color Fade(this Color c, float alpha) => new(c.R, c.G, c.B, (byte)(c.A * Math.Clamp(alpha, 0, 1)));
    public static Color Mix(this Color a, Color b, float t) => new((byte)(a.R + (b.R - a.R) * t), (byte)(a.G + (b.G - a.G) * t), (byte)(a.B + (b.B - a.B) * t), (byte)(a.A + (b.A - a.A) * t));
    public static Color Dark(this Color c, float t) => c.Mix(Ink, t);
    public static Color Light(this Color c, float t) => c.Mix(Color.White, t);
}
