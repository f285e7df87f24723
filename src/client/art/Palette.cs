using Engine;

namespace Art;

public enum Alliance { Dominion, Tharix, Chaos }

/// <summary>The ten elements, each with a colour and a texture that abilities, effects and weapons share.</summary>
public enum Element { Steel, Fire, Plasma, Cold, Toxic, Psychic, Holy, Energy, Blood, Nature }

/// <summary>The shapes of the factions' heads.</summary>
public enum Head { Grille, Slot, Mask, Lens, Visor, Crown, Spire, Orc, Insect, Bird, Horned, Skull, Beard }

/// <summary>A faction, which is known by two colours and a glow.</summary>
public sealed record Faction(string Id, Alliance Alliance, Color Main, Color Trim, Color Glow, Head Head)
{
    private static readonly Faction[] _all =
    [
        Of("Sarmanites", Alliance.Dominion, 0x3564C8, 0xE8C25A, 0x9CE4FF, Head.Grille), Of("Mirellan", Alliance.Dominion, 0xEDE6DA, 0xD87A4A, 0xFFC060, Head.Slot),
        Of("BelvoraOrdovar", Alliance.Dominion, 0x2E7D4F, 0xC9B27C, 0xB8FF9C, Head.Mask), Of("HierantFerranthis", Alliance.Dominion, 0xF0953C, 0xC9CED6, 0xFFB030, Head.Lens),
        Of("Kelvardine", Alliance.Dominion, 0xB4C2D6, 0x2F4F7F, 0x7FD8FF, Head.Visor), Of("Aurvane", Alliance.Dominion, 0xCFC9B8, 0xD4AF37, 0xFFF3B0, Head.Crown),
        Of("Skorrani", Alliance.Tharix, 0x9AA7B4, 0x3FAE6A, 0x5CFF9A, Head.Spire), Of("Sylvarin", Alliance.Tharix, 0x168C94, 0xF2E3B5, 0x70FFE0, Head.Spire),
        Of("Grukks", Alliance.Tharix, 0x5E8C2A, 0x8A4B2A, 0xFFE14D, Head.Orc), Of("Vharrids", Alliance.Tharix, 0x46C4AC, 0xC8A24A, 0xFFB040, Head.Insect),
        Of("Vuo", Alliance.Tharix, 0xD9A441, 0xF4F0E4, 0x4FD2C8, Head.Lens), Of("Umbrathi", Alliance.Tharix, 0x2B2B3A, 0x79B03A, 0x9CFF40, Head.Skull),
        Of("Hrossvinn", Alliance.Tharix, 0x6FA0C0, 0x7A4A2C, 0xFFD9A0, Head.Beard), Of("Vessikors", Alliance.Tharix, 0xC3D860, 0x8A3F6B, 0xD0FF50, Head.Insect),
        Of("Gorrumine", Alliance.Tharix, 0x9A7B4F, 0x5D7A3A, 0xC8E060, Head.Orc), Of("Vethrune", Alliance.Chaos, 0x7A4BB0, 0xE9E2F5, 0xE080FF, Head.Horned),
        Of("Nhorvane", Alliance.Chaos, 0x59606E, 0xF0A030, 0x80D0FF, Head.Horned), Of("Azvarene", Alliance.Chaos, 0x2B8FD0, 0xF2C14E, 0xFF7FD0, Head.Bird),
        Of("Crevallon", Alliance.Chaos, 0xE6D8C8, 0x2E2E33, 0xFF9A3A, Head.Horned),
    ];

    /// <summary>Returns a faction. An unknown name gets colours of its own.</summary>
    public static Faction Get(string? id)
    {
        foreach (var faction in _all)
            if (faction.Id == id) return faction;
        var hue = Palette.Hash(id ?? "") % 360;
        return new(id ?? "", (Alliance)(hue % 3), Palette.Hue(hue, 0.5f, 0.55f), Palette.Hue(hue + 150, 0.35f, 0.8f), Palette.Hue(hue + 200, 0.6f, 1), (Head)(hue % 13));
    }

    public static IReadOnlyList<Faction> All => _all;

    /// <summary>The element of the particles that fly about when a unit of the faction is destroyed: blood for most of them.</summary>
    public Element Inside => Head switch
    {
        Head.Lens => Element.Energy, Head.Spire => Element.Plasma, Head.Insect or Head.Orc => Element.Toxic, Head.Skull or Head.Bird => Element.Psychic, Head.Horned => Element.Fire,
        _ => Element.Blood,
    };

    private static Faction Of(string id, Alliance alliance, int main, int trim, int glow, Head head) => new(id, alliance, Color.Rgb(main), Color.Rgb(trim), Color.Rgb(glow), head);
}

/// <summary>The colours of a hero's clothes and bare hands. Each is clearly lighter or darker than the ones beside it.</summary>
public readonly record struct Costume(Color Coat, Color Lower, Color Belt, Color Collar, Color Hands)
{
    internal Costume(int coat, int lower, int belt, int collar, int hands) : this(Color.Rgb(coat), Color.Rgb(lower), Color.Rgb(belt), Color.Rgb(collar), Color.Rgb(hands)) { }
}

/// <summary>The colours of the world, and ways to mix them. The interface's colours stand in its theme.</summary>
public static class Palette
{
    public static readonly Color Ink = Color.Rgb(0x0A0F1E), Own = Color.Rgb(0x3E9BFF), Enemy = Color.Rgb(0xFF4D47),
        Gold = Color.Rgb(0xFFC648), Cyan = Color.Rgb(0x58DCFF), Violet = Color.Rgb(0xB67BFF), Danger = Color.Rgb(0xFF8C1A);

    public static Color Of(Element element) => Color.Rgb(element switch
    {
        Element.Steel => 0xC3CEDF, Element.Fire => 0xFF7A2B, Element.Plasma => 0x2FC8FF, Element.Cold => 0x9FE3FF, Element.Toxic => 0x9BE02F,
        Element.Psychic => 0x9A4DFF, Element.Holy => 0xFFD968, Element.Energy => 0x39F0B0, Element.Blood => 0xE0283C, _ => 0x58B84A,
    });

    /// <summary>
    /// The colours of each people's kinds: those who strike, the line, those who shoot from afar, the wild ones, and those who call or swarm. They are those of wine, rust, slate, coal and bone, which no hero wears, so that the sides are told apart without their tiles, and peoples that follow each other in the campaign start with different ones.
    /// </summary>
    private static readonly Dictionary<string, int[]> _crews = new()
    {
        ["Skorrani"] = [0x803850, 0x9E5A3E, 0x50586E, 0x6A7690, 0x625A78], ["Grukks"] = [0x803850, 0x6A7690, 0x9E5A3E, 0xDCCFB2, 0x625A78],
        ["Vharrids"] = [0x6A7690, 0x9E5A3E, 0x803850, 0xDCCFB2, 0xC48038], ["HierantFerranthis"] = [0x625A78, 0x9E5A3E, 0x6A7690, 0xDCCFB2, 0x803850],
        ["BelvoraOrdovar"] = [0x9E5A3E, 0x6A7690, 0xDCCFB2, 0x803850, 0x625A78], ["Sylvarin"] = [0x625A78, 0x803850, 0x9E5A3E, 0x6A7690, 0xDCCFB2],
        ["Azvarene"] = [0x9E5A3E, 0xDCCFB2, 0x6A7690, 0x625A78, 0x803850], ["Nhorvane"] = [0x803850, 0x6A7690, 0x9E5A3E, 0x625A78, 0xDCCFB2],
        ["Umbrathi"] = [0x803850, 0xDCCFB2, 0x625A78, 0x6A7690, 0x9E5A3E], ["Hrossvinn"] = [0x625A78, 0x6A7690, 0x9E5A3E, 0xDCCFB2, 0x803850],
        ["Gorrumine"] = [0xDCCFB2, 0x625A78, 0x9E5A3E, 0x6A7690, 0x803850], ["Vessikors"] = [0x803850, 0x9E5A3E, 0x6A7690, 0x625A78, 0xC48038],
        ["Vethrune"] = [0xDCCFB2, 0x9E5A3E, 0x625A78, 0x6A7690, 0x803850], ["Crevallon"] = [0x803850, 0x6A7690, 0x9E5A3E, 0x625A78, 0xDCCFB2],
    };

    private static readonly int[] _usualCrew = [0xDCCFB2, 0x803850, 0x6A7690, 0x9E5A3E, 0x625A78];

    /// <summary>Returns the colour that a people's kind is known by: that of its coat.</summary>
    public static Color Of(Faction people, Trade trade) => Color.Rgb(_crews.GetValueOrDefault(people.Id, _usualCrew)[trade switch
    {
        Trade.Brawler => 0, Trade.Soldier => 1, Trade.Marksman or Trade.Gunner or Trade.Gun or Trade.Digger => 2, Trade.Hunter or Trade.Bomber or Trade.Reaper or Trade.Burster or Trade.Ram => 3, _ => 4,
    }]);

    /// <summary>Returns the clothes of a hero: a coat of one strong colour, another one than that of the head or the weapon, with legs in its shade, a belt that stands out from it, and a pale or bright collar below the face. The hands are like the head, but a little darker.</summary>
    public static Costume Of(Stature hero) => hero switch
    {
        Stature.Stork => new(0xF08A3C, 0xA85A34, 0xFFF0D4, 0xF6CE6C, 0x5CB4E0),
        Stature.Knight => new(0x4C7CE0, 0x3C4E90, 0xFFC040, 0x86AEF4, 0xF0B88C),
        Stature.Hermit => new(0xEC8A34, 0x9C5830, 0x9A3440, 0xF6EAD0, 0xE4C8A0),
        Stature.Wardrobe => new(0x4470D0, 0x3C4C8C, 0xE04C3C, 0xF2E8D4, 0xF0B88C),
        Stature.Dancer => new(0x9A58C0, 0x70408E, 0xFFC040, 0xE8CCE4, 0xE8BC94),
        Stature.Mantis => new(0x30A49C, 0x2C7078, 0xFFC040, 0x7CD8CC, 0xF0A850),
        Stature.Musketeer => new(0xE0709C, 0x94466C, 0xFFC040, 0xF4DEE6, 0xF2BC98),
        Stature.Porter => new(0x40AC60, 0x2E7450, 0xE04C3C, 0xF0E4C0, 0xF0BC90),
        Stature.Smith => new(0x4484C8, 0x345888, 0xFFC040, 0xF2E6C8, 0xA8AC48),
        Stature.Sage => new(0x8C62D0, 0x604490, 0xFFC040, 0xEADAA6, 0x6CBC78),
        Stature.Ranger => new(0x3C9C68, 0x2E6C54, 0xFFF0D4, 0xF6EAD0, 0xF0BC48),
        _ => new(0x9460D8, 0x66489A, 0xFFC040, 0xB88CEC, 0xCC9CE0),
    };

    /// <summary>Returns darker shades of the elements' colours, as a background for white signs.</summary>
    public static Color Deep(Element element) => Color.Rgb(element switch
    {
        Element.Steel => 0x66748F, Element.Fire => 0xE0571A, Element.Plasma => 0x1C86DC, Element.Cold => 0x4BA6D6, Element.Toxic => 0x74A81C,
        Element.Psychic => 0x8140EA, Element.Holy => 0xDC9A18, Element.Energy => 0x14A87E, Element.Blood => 0xC8203E, _ => 0x3F9A38,
    });

    /// <summary>Returns the colour of a hue, which is in degrees.</summary>
    public static Color Hue(float hue, float saturation, float value)
    {
        float Part(float n) => (n + hue / 60) % 6 is var k ? value - value * saturation * Math.Clamp(MathF.Min(k, 4 - k), 0, 1) : 0;
        return new(Part(5), Part(3), Part(1));
    }

    public static Color Mix(this Color a, Color b, float t) => Color.Lerp(a, b, t).WithAlpha(a.A);
    public static Color Dark(this Color c, float t) => c.Mix(Ink, t);
    public static Color Light(this Color c, float t) => c.Mix(Color.White, t);

    /// <summary>Returns a number below 0x8000 0000, the same on every machine.</summary>
    internal static int Hash(string text)
    {
        var hash = 2166136261;
        foreach (var c in text) hash = (hash ^ c) * 16777619;
        return (int)((hash ^ hash >> 15) & int.MaxValue);
    }
}
