using Engine;
using Engine.Views;

namespace Art;

/// <summary>
/// Draws the icons of abilities, items, traits and states: a sign in the colour of its element. Active abilities have a disc, passive ones a hexagon, items a square. Sign, colour and a small mark (more, less, locked) stand in the content of abilities, effects and traits; for all other icons they follow from the words of the name.
/// </summary>
public static class IconArt
{
    public const int Pixels = 128;

    /// <summary>The signs of the factions. On pages where heroes are chosen, these signs have no other meaning.</summary>
    private static readonly (string Words, string Sign)[] _peoples =
    [
        ("Sarmanites", "sun"), ("Mirellan", "flower"), ("BelvoraOrdovar", "leaf"), ("HierantFerranthis", "candle"), ("Kelvardine", "snow"), ("Aurvane", "church"), ("Skorrani", "spear"), ("Sylvarin", "tree"),
        ("Grukks", "bone"), ("Vharrids", "bug"),
        ("Vuo", "diamond"), ("Umbrathi", "ghost"), ("Hrossvinn", "anchor"), ("Vessikors", "poison"), ("Gorrumine", "mountain"), ("Vethrune", "moon"), ("Nhorvane", "engine"), ("Azvarene", "bird"), ("Crevallon", "devil"),
    ];

    /// <summary>The signs of objects, tasks and rewards, by the words that ask for them. The longest word in a name decides.</summary>
    private static readonly (string Words, string Sign)[] _signs =
    [
        ("Fire Flame Hellfire Incendiary Burn Blaze Incinerat Solar Atomizer", "fire"), ("Ice Frost Cold Freez Snow", "snow"), ("Blood Bleed", "drop"),
        ("Leaf Vine Vines Nature Thorn Grow", "leaf"),
        ("Poison Toxic Contagion Acid Toadstool", "poison"), ("Contaminat Rad Atom Plasma Explodes Explosion Explo Eject", "atom"),
        ("Ghost Spirit Soul Terror Horror Despair", "ghost"), ("Bone Death Dead Skeleton Kill", "bone"),
        ("Spider Scarab Bug Swarm Hive Burrow Infest Skitter Worm Crab Brood Snake", "bug"),
        ("Beast Claw Paw Lion Hunt Ferocity Ruckla StoopingFalcon", "paw"), ("Bird Crow Wing Fly Flying Falcon Flock", "bird"),
        ("Bulwark Hold Emplacement Trench PsychicFortress", "castle"),
        ("Holy Faith Crusade Bless Righteous Herald", "church"),
        ("Sniper Accuracy Aim Crit Critical Sight Targeting Arrow Bow Gun Guns Autocannon Ordnance Spotter", "aim"), ("Target Mark Marked Taunt Threat Focus", "target"),
        ("Rocket Missile Launcher Barrage Bombard", "rocket"),
        ("Meteor Doom Annihilat", "meteor"), ("Move Movement Run Rush Charge Dash Retreat March Jump Bounce", "run"),
        ("Camouflage Ambush Invisible Shade Hidden Conceal", "hidden"), ("Lock Bound Root Cage Pin", "lock"),
        ("Key", "key"), ("Anchor", "anchor"), ("Bond Link Chain Alliance", "link"), ("Suppress", "broken"), ("Repair Tinkerer Machine Build", "wrench"),
        ("Curse Cursed Hex Devil Chaos Wrath Hateful Daemon Harbinger Dragon", "devil"),
        ("Call Command Order Horn Speech Listen Herald", "call"), ("Alarm Warning Early", "bell"),
        ("Honour Might Exemplar Champion Honor Dominion Prophet Hero", "crown"), ("Book Knowledge Protocol", "book"),
        ("Flask Bio Barrel Drunk Solution", "flask"),
        ("Heal Health Medic Medivark Revive Regenerat Aid Resurrect Reclamation Priority", "cross"), ("Weakness Wound Fatigue Weaker Pierce", "wound"),
        ("Life Living Heart", "heart"),
        ("Armor Armour Plate Heavy Shell Shells Sturdy", "armor"), ("Shield Block Guard Protect Defen Defender Ward Immune", "shield"),
        ("Squad Host Heroes Incursion Group Reinforce", "group"), ("Stone Rock Anvil Mountain", "mountain"), ("Forest Tree Shrub", "tree"),
        ("Storm Wind Breath Ocean Wave Cloud", "wind"), ("Night Dark Void Black Moon Shadow Veil", "moon"), ("Light Sun Star Stars Beam Lantern Ray", "sun"),
        ("Sleep Stunned", "sleep"), ("Time Delay Sand Dust Cooldown", "sand"), ("Extra Again Double Repeat Counter Reset", "again"),
        ("Teleport Swap Shift Portal", "swap"), ("Form Evolution Transform Morph Control", "turn"), ("Big Great Size Crushing", "grow"), ("Diminutive Small", "shrink"),
        ("Sweep Sweeps Spread Arc Split Multiply Clone Multi", "spread"), ("Magnet Pull Attract Hook Over", "magnet"),
        ("Hammer Strike Impact", "hammer"), ("Drone Hover Quad", "drone"), ("Tank Truck Mow", "truck"), ("Engine", "engine"),
        ("Power Strong Rage Strength Unleashed Force Boost Enhancement Muscle Relentless Lethal Eager", "strong"), ("Balance Weal", "balance"),
        ("Bite Devour Tooth Eat Snap Nom", "tooth"), ("Spray Smoke LethalMiasma", "spray"), ("Protocol Chip Mind Frequency Synapse", "chip"),
        ("Psychic Psy Magic Serene Spell Rune", "magic"), ("Sacrifice", "hands"), ("Gift Supply Crate Object", "box"),
        ("Impostor Facade Mask Demagogue", "mask"), ("Summon Spawn Egg Birth", "cube"), ("Tower Rail Cannon", "tower"), ("Aura Field Zone Presence", "aura"),
        ("Web Net", "web"), ("Energy Lightning Bolt", "energy"),
        ("Blast Grenade Bomb Mine", "atom"),
        ("Sword Blade Blades Melee Duel Slash Greatsword Warrior Martial Attack Assault Combat Weapon Dagger Parry Swing War Battle Execution Vengeance Slay", "sword"), ("Polearm Spear Lance Needle", "spear"),
        ("Eye Look Vision Reveal", "eye"), ("Dice Luck Chance Random", "dice"), ("Gold Coin", "coin"), ("Gem Crystal", "gem"),
        ("Ticket Token", "ticket"), ("Badge Medal", "medal"), ("Scroll", "script"), ("Shot Shoot Range Pokka Ranged Rifle Firing Volley", "aim"),
        ("Boss Master Terrifying", "crown"), ("Damage Dmg Hit Hits", "sword"), ("Flag Banner", "flag"), ("Chest Looter Loot Treasure", "chest"),
    ];

    /// <summary>The signs of tasks whose names hold none of these words.</summary>
    private static readonly (string Words, string Sign)[] _tasks =
    [
        ("UseAbility", "magic"), ("ApplyUpgrades", "wrench"), ("UpgradeAbility", "up"), ("TraverseHexes", "walk"), ("Overkill", "hammer"), ("BeatLevelOfCampaign", "flag"), ("UnlockUnit", "people"),
        ("CompletePersonalQuests CompleteQuestOfType", "quest"), ("JoinGuild", "guild"), ("ClaimLoginBonus", "calendar"), ("SpendStamina", "energy"),
    ];

    /// <summary>The signs of kinds of damage, as many of their names tell nothing.</summary>
    private static readonly Dictionary<string, Badge> _damage = new (string Kind, string Sign, Element Element)[]
    {
        ("Physical", "sword", Element.Steel), ("Chain", "link", Element.Energy), ("Projectile", "aim", Element.Steel), ("Flame", "fire", Element.Fire), ("Pulse", "pulse", Element.Plasma),
        ("Blast", "meteor", Element.Fire), ("Bio", "flask", Element.Toxic), ("Energy", "energy", Element.Energy), ("Scorv", "sun", Element.Energy), ("Gauss", "magnet", Element.Energy),
        ("Quon", "ring", Element.Plasma), ("HeavyRound", "rocket", Element.Steel), ("Particle", "star", Element.Plasma), ("Power", "hammer", Element.Steel), ("Acid", "drop", Element.Toxic),
        ("Eviscerate", "paw", Element.Blood), ("Hurlex", "spread", Element.Fire), ("Orvalic", "mind", Element.Psychic), ("Piercing", "spear", Element.Steel), ("Plasma", "atom", Element.Plasma),
        ("Toxic", "poison", Element.Toxic), ("DirectDamage", "target", Element.Blood), ("Psychic", "magic", Element.Psychic),
    }.ToDictionary(it => it.Kind, it => new Badge(it.Sign, it.Element, "", ""));

    private static readonly (string Word, string Sign)[] _words = [.. _peoples.Concat(_signs).Concat(_tasks).SelectMany(s => s.Words.Split(' ').Select(w => (w, s.Sign))).OrderByDescending(w => w.w.Length)];
    private static readonly string[] _more = ["Buff", "Extra", "Increase", "Bonus", "Boost", "Up"], _less = ["Debuff", "Reduction", "Reduce", "Weak", "Decrease", "Down", "Less"];

    /// <summary>Returns an icon, the same one for the same words. Kinds are "active", "passive", "item", or longer names that hold such a word; a rarity in the name colours the frame.</summary>
    public static Sprite Get(string kind, string name) => Album<(string, string)>.Of(World.Current) is var album && album.Find((kind, name)) is { } known ? known : album.Add((kind, name), Draw(kind, name));

    /// <summary>Returns a disc with a white sign, which is simple enough to be read at a sixth of a tile.</summary>
    internal static Sprite Mark(string sign, Element element) =>
        Album<(string, Element)>.Of(World.Current) is var album && album.Find((sign, element)) is { } known ? known : album.Add((sign, element), DrawMark(sign, Palette.Deep(element)));

    private static Sprite DrawMark(string sign, Color color)
    {
        const int size = 64;
        // Signs without gaps would leave nothing of the disc.
        var wide = sign is "shield" or "lock" ? 42 : 52;
        var (glyph, pixels) = (sign is "up" or "less" ? Arrow(wide, sign == "up" ? 1 : -1) : Theme.Cover(sign, wide), new Color[size * size]);
        for (var i = 0; i < pixels.Length; i++)
        {
            var p = new Vector2(i % size + 0.5f - size / 2f, i / size + 0.5f - size / 2f);
            var inside = size / 2f - 1 - p.Length();
            pixels[i] = Over(Palette.Ink, color, inside - 5.5f).Mix(Color.White, At(glyph, wide, p)).WithAlpha(Math.Clamp(inside + 0.5f, 0, 1));
        }
        var texture = new Texture(size, size) { Name = sign };
        texture.Write(pixels);
        return new Sprite(texture, new Rect(0, 0, size, size), default) { Name = sign };
    }

    /// <summary>Draws a bold arrow. The lines of a finer one would run into each other on a small badge.</summary>
    private static float[] Arrow(int wide, int up)
    {
        const float tip = 19, wing = 18, neck = 1, foot = -17, stem = 7;
        var cover = new float[wide * wide];
        for (var i = 0; i < cover.Length; i++)
        {
            var (x, y) = (MathF.Abs(i % wide + 0.5f - wide / 2f), (i / wide + 0.5f - wide / 2f) * up);
            var (head, shaft) = (MathF.Min(y - neck + 2, (tip - y) * wing / (tip - neck) - x), MathF.Min(stem - x, MathF.Min(y - foot, neck + 1 - y)));
            cover[i] = Math.Clamp(MathF.Max(head, shaft) + 0.5f, 0, 1);
        }
        return cover;
    }

    /// <summary>The sign of danger: a golden triangle with round corners and a bold exclamation mark, which stays clear when it is small.</summary>
    internal static Sprite Danger() => Album<(string, Element)>.Of(World.Current) is var album && album.Find(("danger", Element.Fire)) is { } known ? known : album.Add(("danger", Element.Fire), DrawDanger());

    private static Sprite DrawDanger()
    {
        const int size = 64;
        const float half = 20, round = 9, border = 6, stroke = 4.3f;
        var (slope, pixels) = (MathF.Sqrt(3), new Color[size * size]);
        for (var i = 0; i < pixels.Length; i++)
        {
            var p = new Vector2(i % size + 0.5f - size / 2f, i / size + 0.5f - size / 2f + half / slope / 2);
            var mark = stroke - MathF.Min(Vector2.Distance(p, new(0, Math.Clamp(p.Y, 0, 13))), Vector2.Distance(p, new(0, -10)));
            pixels[i] = Over(Palette.Ink, Palette.Gold, Inside(p) - border).Mix(Palette.Ink, Math.Clamp(mark + 0.5f, 0, 1)).WithAlpha(Math.Clamp(Inside(p) + 0.5f, 0, 1));
        }
        var texture = new Texture(size, size) { Name = "danger" };
        texture.Write(pixels);
        return new Sprite(texture, new Rect(0, 0, size, size), default) { Name = "danger" };

        // The distance from the edge, of which each corner is like any other.
        float Inside(Vector2 p)
        {
            p = new(MathF.Abs(p.X) - half, p.Y + half / slope);
            if (p.X + slope * p.Y > 0) p = new Vector2(p.X - slope * p.Y, -slope * p.X - p.Y) / 2;
            p.X -= Math.Clamp(p.X, -2 * half, 0);
            return p.Length() * MathF.Sign(p.Y) + round;
        }
    }

    internal static string SignOf(string name) => Looks.TryFind(name, out var look) && look.Icon is { } icon ? icon.Sign : GuessSign(name);

    private static string GuessSign(string name)
    {
        foreach (var (word, sign) in _words) if (Has(name, word)) return sign;
        // No word of the name has a sign, so it gets any sign, but always the same one.
        return _signs[Palette.Hash(name) % _signs.Length].Sign;
    }

    /// <summary>Whether a name has a word. Words begin with a capital or after a mark, so that "Rage" is not found in "Barrage".</summary>
    internal static bool Has(string name, string word)
    {
        for (var at = name.IndexOf(word, StringComparison.OrdinalIgnoreCase); at >= 0; at = name.IndexOf(word, at + 1, StringComparison.OrdinalIgnoreCase))
            if (at == 0 || char.IsUpper(name[at]) || !char.IsLetter(name[at - 1]))
            {
                var end = at + word.Length;
                // Short words only count if they are whole words.
                if (word.Length > 4 || end == name.Length || !char.IsLower(name[end]) || name[end] == 's') return true;
            }
        return false;
    }

    /// <summary>Returns the colour of signs that are known in one colour only; null for the others.</summary>
    internal static Element? ColorOf(string sign) => sign switch
    {
        "fire" or "rocket" or "meteor" or "hammer" => Element.Fire, "snow" => Element.Cold, "drop" or "wound" or "heart" or "tooth" or "paw" => Element.Blood, "leaf" or "tree" or "cross" => Element.Nature,
        "poison" or "bug" or "spray" or "flask" => Element.Toxic,
        "magic" or "ghost" or "moon" or "devil" or "mask" or "swap" => Element.Psychic, "church" or "sun" or "crown" or "call" or "balance" or "bell" or "star" => Element.Holy,
        "energy" or "chip" or "wrench" or "drone" or "link" => Element.Energy, "atom" or "run" or "eye" or "aim" or "shield" => Element.Plasma,
        "sword" or "armor" or "castle" or "spear" or "mountain" or "engine" or "tower" => Element.Steel, _ => null,
    };

    private static Badge Guess(string name)
    {
        var sign = GuessSign(name);
        return new(sign, EffectArt.ElementOf(name, ColorOf(sign) ?? (Element)(Palette.Hash(name) % 10)), _less.Any(w => Has(name, w)) ? "less" : Has(name, "Locked") ? "locked" : _more.Any(w => Has(name, w)) ? "more" : "",
            Array.Find(Frames, rarity => Has(name, rarity)) ?? "");
    }

    /// <summary>Longer words stand before those that they contain.</summary>
    internal static readonly string[] Frames = ["legendary", "epic", "uncommon", "common", "rare"];

    private static Sprite Draw(string kind, string name)
    {
        bool Is(string word) => kind.Contains(word, StringComparison.OrdinalIgnoreCase);
        var form = Is("Passive") || Is("Trait") || Is("Triggered") ? 1 : Is("Item") || Is("Equip") || Is("Resource") ? 2 : 0;
        var (sign, element, marked, rarity) = (kind == "damage" ? _damage.GetValueOrDefault(name) : Looks.TryFind(name, out var look) ? look.Icon : null) ?? Guess(name);
        var color = Palette.Deep(element);
        var frame = rarity == "" ? color.Light(0.45f) : Theme.Color(rarity);
        var glyph = Theme.Cover(sign, 72);
        var mark = marked switch { "less" => ("down", Theme.Color("enemy")), "locked" => ("lock", Theme.Color("muted")), "more" => ("up", Theme.Color("green")), _ => ("", default) };
        var corner = mark.Item1 == "" ? [] : Theme.Cover(mark.Item1 == "down" ? "less" : mark.Item1, 30);

        var pixels = new Color[Pixels * Pixels];
        const float middle = Pixels / 2f;
        var (bright, back) = (color.Light(0.35f), Palette.Ink.Mix(color, 0.25f));
        for (var y = 0; y < Pixels; y++)
        {
            var up = (y + 0.5f) / Pixels;
            var (low, rim, white) = (color.Dark(0.62f - up * 0.62f), frame.Light(0.25f * up).Dark(0.3f * (1 - up)), Color.White.Mix(color, 0.10f * (1 - up)));
            for (var x = 0; x < Pixels; x++)
            {
                var p = new Vector2(x + 0.5f - middle, y + 0.5f - middle);
                var inside = Inside(form, p);
                // The icon has a dark rim, a bright frame, and a face that is lit from above.
                var face = low.Mix(bright, 0.5f * Soft(1 - (p - new Vector2(0, 26)).Length() / 52));
                if (p.Y > 4 && inside > 13) face = face.Mix(Color.White, 0.07f);
                var c = Over(Palette.Ink, rim, inside - 4.5f);
                c = Over(c, back, inside - 10);
                c = Over(c, face, inside - 12);
                c = c.Mix(Palette.Ink, 0.62f * At(glyph, 72, p + new Vector2(0, 4.5f)));
                c = c.Mix(white, At(glyph, 72, p));
                var cover = Math.Clamp(inside + 0.5f, 0, 1);
                if (corner.Length > 0)
                {
                    var q = p - new Vector2(40, -40);
                    var badge = 22 - q.Length();
                    c = Over(c, Palette.Ink, badge);
                    c = Over(c, mark.Item2.Dark(0.25f * (1 - (q.Y + 20) / 40)), badge - 4);
                    c = c.Mix(Color.White, At(corner, 30, q));
                    cover = MathF.Max(cover, Math.Clamp(badge + 0.5f, 0, 1));
                }
                pixels[y * Pixels + x] = c.WithAlpha(cover);
            }
        }
        var texture = new Texture(Pixels, Pixels) { Name = name };
        texture.Write(pixels);
        return new Sprite(texture, new Rect(0, 0, Pixels, Pixels), default) { Name = name };
    }

    private static float Soft(float x) => Math.Clamp(x, 0, 1) is var t ? t * t * (3 - 2 * t) : 0;
    private static Color Over(Color below, Color top, float inside) => below.Mix(top, Math.Clamp(inside + 0.5f, 0, 1));

    private static float At(float[] cover, int size, Vector2 p)
    {
        // The shadow lies half a pixel off, so the point lies between the pixels.
        var (x, y) = (p.X + size / 2f - 0.5f, p.Y + size / 2f - 0.5f);
        var (left, low) = ((int)MathF.Floor(x), (int)MathF.Floor(y));
        float One(int x, int y) => x < 0 || y < 0 || x >= size || y >= size ? 0 : cover[y * size + x];
        var (u, v) = (x - left, y - low);
        return (One(left, low) * (1 - u) + One(left + 1, low) * u) * (1 - v) + (One(left, low + 1) * (1 - u) + One(left + 1, low + 1) * u) * v;
    }

    /// <summary>Returns the distance to the nearest edge in pixels, above 0 inside of the shape.</summary>
    private static float Inside(int form, Vector2 p)
    {
        const float half = Pixels / 2f - 2;
        var (x, y) = (MathF.Abs(p.X), MathF.Abs(p.Y));
        return form switch
        {
            0 => half - p.Length(),
            // The corners of this hexagon point up and down, unlike those of a board's tiles.
            1 => half * 0.94f - MathF.Max(x, x * 0.5f + y * 0.8660254f),
            _ => MathF.Min(half - 2 - MathF.Max(x, y), (half * 2 - 20 - x - y) * 0.70710678f),
        };
    }
}
