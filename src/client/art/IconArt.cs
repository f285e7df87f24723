using Engine;
using Engine.Views;

namespace Art;

/// <summary>
/// Icons of abilities, items, traits and states: a sign in the colour of its element. What is active is a disc, what is passive a hexagon, an item a square.
/// Sign, colour and a small mark (more, less, locked) stand in the content of abilities, effects and traits; for all else they follow from the words of the name.
/// </summary>
public static class IconArt
{
    public const int Pixels = 128;

    /// <summary>Each people has a sign that means nothing else where heroes are chosen.</summary>
    static readonly (string Words, string Sign)[] peoples =
    [
        ("Sarmanites", "sun"), ("Mirellan", "flower"), ("BelvoraOrdovar", "leaf"), ("HierantFerranthis", "candle"), ("Kelvardine", "snow"), ("Aurvane", "church"), ("Skorrani", "spear"), ("Sylvarin", "tree"),
        ("Grukks", "bone"), ("Vharrids", "bug"),
        ("Vuo", "diamond"), ("Umbrathi", "ghost"), ("Hrossvinn", "anchor"), ("Vessikors", "poison"), ("Gorrumine", "mountain"), ("Vethrune", "moon"), ("Nhorvane", "engine"), ("Azvarene", "bird"), ("Crevallon", "devil"),
    ];

    /// <summary>Signs by the words that ask for them. The longest word in a name decides.</summary>
    static readonly (string Words, string Sign)[] signs =
    [
        ("Fire Flame Hellfire Incendiary Burn Blaze Incinerat Inferno Firestorm Solar Atomizer", "fire"), ("Ice Frost Cold Freez Snow Avalanche", "snow"), ("Blood Bleed Bloody Amphibious", "drop"),
        ("Leaf Vine Vines Nature Wild Thorn Grow", "leaf"),
        ("Poison Toxic Plague Contagion Acid Venom Virus Putrid Miasma Malignan Toadstool Hypermorph", "poison"), ("Contaminat Rad Atom Nuclear Plasma Fusion Explodes Explosion Explo Destruct Eject", "atom"),
        ("Ghost Spirit Possession Wailing Haunt Soul Terror Fear Horror Despair", "ghost"), ("Bone Death Dead Skeleton Reaping Kill", "bone"),
        ("Spider Scarab Bug Swarm Hive Burrow Infest Skitter Larva Cobra Worm Crab Crabs Flies Maggots Brood Parasite Neuroparasite Snake", "bug"),
        ("Beast Claw Paw Lion Hunt Wolf Ferocity Ruckla Maul Mounted Steed StoopingFalcon", "paw"), ("Bird Crow Eagle Wing Valkyrie Fly Flying Falcon Flock Dive Cherub", "bird"),
        ("Bulwark Fort Stronghold Hold Emplacement Unbreakable Steadfast Trench Structural PsychicFortress", "castle"),
        ("Holy Faith Crusade Litany Rites Bless Prayer Saint Righteous Psalm Herald Hymn Anthem Harmon", "church"),
        ("Sniper Precision Accuracy Aim Crit Critical Sight Targeting Arrow Bow Gun Guns Autocannon Ordnance Spotter", "aim"), ("Target Mark Marked Taunt Provoke Provoking Threat Focus Attention", "target"),
        ("Rocket Missile Launcher Barrage Bombard HellfireShells", "rocket"),
        ("Meteor Comet Doom Orbital Annihilat RockLob", "meteor"), ("Move Movement Run Rush Charge Sprint Dash Haste Retreat Parthian Dance March Landing Jump Bounce", "run"),
        ("Camouflage Stealth Infiltrate Unseen Ambush Invisible Shade Hidden Cloak Conceal Concealed Phantasm Untargetable Betrayer", "hidden"), ("Lock Bound Shackle Root Snare Cage Stuck Pin Confine", "lock"),
        ("Key", "key"), ("Anchor Immovable PinDown", "anchor"), ("Bond Link Chain Unifier Alliance Brother", "link"), ("Silence Disrupt Suppress Jam", "broken"), ("Repair Mechanic Tinkerer Machine Build Engineer", "wrench"),
        ("Demon Curse Cursed Hex Devil Chaos Wrath Hateful Daemon Apocalypse Harbinger Dragon", "devil"),
        ("Cry Call Command Order Rally Commander Fanfare Horn Speech Inspire Listen Herald BirdWhisperer", "call"), ("Alarm Warning Early Overwatch Vigil", "bell"),
        ("Royal Honour Might Glory Exemplar Champion Honor Dominion Prophet Hero EnemyOfTheCrown", "crown"), ("Book Tutelar Lore Knowledge Science Protocol Doctrine", "book"),
        ("Catalyst Flask Potion Elixir Serum Adrenal Bio Alchem Brew Barrel Drunk Purge Solution CombatRestoratives", "flask"),
        ("Heal Health Medic Restorative Medivark Revive Rejuvenat Regenerat Aid Resurrect Revital Mend Healer Reclamation Priority", "cross"), ("Weakness Vulnerable Wound Fatigue Weaker Pierce Sunder Shatter", "wound"),
        ("Life Living Vital Heart Harmless MassHeal", "heart"),
        ("Armor Armour Hulk Hulking Plate Heavy Shell Shells Shelled Sturdy Resilient Immunity Gauntlet", "armor"), ("Shield Block Guard Protect Defen Defender Aegis Ward Barrier Immune Impervious", "shield"),
        ("Squad Host Heroes Incursion Group Gunners Reinforce Horde Duty", "group"), ("Stone Rock Anvil Earth Mountain Golem", "mountain"), ("Forest Tree Shrub", "tree"),
        ("Storm Wind Wailing Breath Tornado Howl Ocean Wave Flood Cloud Blizzard", "wind"), ("Night Dark Darkness Void Black Moon Shadow Shroud Veil", "moon"), ("Light Sun Star Stars Splendora Radiant Beam Lantern Ray", "sun"),
        ("Stun Sleep Stunned Daze", "sleep"), ("Time Moment Delay Sand Sands Dust Cooldown", "sand"), ("Extra Again Double Rapid Repeat Twin Counter Reset", "again"),
        ("Teleport Swap Shift Shifting Portal", "swap"), ("Form Evolution Adaptive Transform Morph Control", "turn"), ("Big Great Mega Size Crushing", "grow"), ("Diminutive Small", "shrink"),
        ("Cleave Sweep Sweeps Spread Arc Scatter Split Multiply Clone Multi FrenziedFiring", "spread"), ("Magnet Pull Attract Hook Over", "magnet"),
        ("Hammer Pound Smash GauntletsOf Slam Strike Impact Grudgemaul", "hammer"), ("Drone Hover Quad", "drone"), ("Vehicle Tank Truck Mow", "truck"), ("Engine Mechanical Fuelled Throttle", "engine"),
        ("Power Strong Rage Fury Strength Unstoppable Unleashed Force Boost Enhancement Muscle Relentless Unbridled Vigor Lethal Fatal Eager", "strong"), ("Balance Judg Justice Law Weal", "balance"),
        ("Bite Gnaw Devour Tooth Feeder Eat Snap Carnage Nom CobraPush", "tooth"), ("Spray Gas Smoke LethalMiasma", "spray"), ("Synaptic Protocol Chip Mind Frequency Imperative Synapse Calibrat", "chip"),
        ("Psychic Psy Magic Sorcer Serene Spell Rune Arcane", "magic"), ("Sacrifice Martyr", "hands"), ("Gift Supply Crate Supplies Object", "box"),
        ("Impostor Facade Mask Demagogue Disguise Twisted", "mask"), ("Summon Spawn Egg Birth Hatch Elemental IceAssembly", "cube"), ("Tower HadesAutocannons Rail Cannon Artillery Indirect", "tower"), ("Aura Field Zone Presence Nightripple", "aura"),
        ("Web Net Trap Trip", "web"), ("Energy Electr Lightning Shock Galvanic Bolt", "energy"),
        ("Explosive Blast Grenade Klunkbomb Bomb Mine", "atom"),
        ("Sword Blade Blades Melee Duel Slash Greatsword Warrior Martial Attack Assault Combat Weapon Dagger Daggers Parry Swing War Battle Execution Vengeance Slay", "sword"), ("Polearm Spear Lance Pike Needle", "spear"),
        ("Eye Gaze Look Seeker Oracle Vision Reveal Revealed Interrogator Instinct Analys", "eye"), ("Dice Luck Chance Random Erratic", "dice"), ("Gold Coin", "coin"), ("Gem Crystal", "gem"),
        ("Ticket Token", "ticket"), ("Badge Medal Insignia MartialSuperiority", "medal"), ("Scroll Codex Relic", "script"), ("Shot Shoot Range Mortis Pokka Ranged Rifle RailRifle Firing Volley Fusillade", "aim"),
        ("Boss Lord Master Terrifying", "crown"), ("Damage Dmg Hit Hits", "sword"), ("Flag Banner Nightbanner", "flag"), ("Chest Looter Loot Treasure", "chest"),
    ];

    static readonly (string Word, string Sign)[] words = [.. peoples.Concat(signs).SelectMany(s => s.Words.Split(' ').Select(w => (w, s.Sign))).OrderByDescending(w => w.w.Length)];
    static readonly string[] more = ["Buff", "Extra", "Increase", "Bonus", "Boost", "Up"], less = ["Debuff", "Reduction", "Reduce", "Weak", "Decrease", "Down", "Less"];

    /// <summary>The same sprite for the same words. Kinds are "active", "passive", "item", or longer names that hold such a word; a rarity in the name colours the frame.</summary>
    public static Sprite Get(string kind, string name) => Album<(string, string)>.Of(World.Current) is var album && album.Find((kind, name)) is { } known ? known : album.Add((kind, name), Draw(kind, name));

    internal static string SignOf(string name) => Looks.TryFind(name, out var look) && look.Icon is { } icon ? icon.Sign : GuessSign(name);

    static string GuessSign(string name)
    {
        foreach (var (word, sign) in words) if (Has(name, word)) return sign;
        // Nothing is known about it: any sign, always the same.
        return signs[Palette.Hash(name) % signs.Length].Sign;
    }

    /// <summary>Words begin with a capital or after a mark, so that "Rage" is not in "Barrage".</summary>
    internal static bool Has(string name, string word)
    {
        for (var at = name.IndexOf(word, StringComparison.OrdinalIgnoreCase); at >= 0; at = name.IndexOf(word, at + 1, StringComparison.OrdinalIgnoreCase))
            if (at == 0 || char.IsUpper(name[at]) || !char.IsLetter(name[at - 1]))
            {
                var end = at + word.Length;
                // Short words are whole ones.
                if (word.Length > 4 || end == name.Length || !char.IsLower(name[end]) || name[end] == 's') return true;
            }
        return false;
    }

    /// <summary>For signs that everybody knows in one colour.</summary>
    internal static Element? ColorOf(string sign) => sign switch
    {
        "fire" or "rocket" or "meteor" or "hammer" => Element.Fire, "snow" => Element.Cold, "drop" or "wound" or "heart" or "tooth" or "paw" => Element.Blood, "leaf" or "tree" or "cross" => Element.Nature,
        "poison" or "bug" or "spray" or "flask" => Element.Toxic,
        "magic" or "ghost" or "moon" or "devil" or "mask" or "swap" => Element.Psychic, "church" or "sun" or "crown" or "call" or "balance" or "bell" or "star" => Element.Holy,
        "energy" or "chip" or "wrench" or "drone" or "link" => Element.Energy, "atom" or "run" or "eye" or "aim" or "shield" => Element.Plasma,
        "sword" or "armor" or "castle" or "spear" or "mountain" or "engine" or "tower" => Element.Steel, _ => null,
    };

    static Badge Guess(string name)
    {
        var sign = GuessSign(name);
        return new(sign, EffectArt.ElementOf(name, ColorOf(sign) ?? (Element)(Palette.Hash(name) % 10)), less.Any(w => Has(name, w)) ? "less" : Has(name, "Locked") ? "locked" : more.Any(w => Has(name, w)) ? "more" : "");
    }

    static Color? FrameOf(string name)
    {
        foreach (var rarity in (string[])["Legendary", "Epic", "Uncommon", "Common", "Rare"])
            if (Has(name, rarity)) return Theme.Color(rarity.ToLowerInvariant());
        return null;
    }

    static Sprite Draw(string kind, string name)
    {
        bool Is(string word) => kind.Contains(word, StringComparison.OrdinalIgnoreCase);
        var form = Is("Passive") || Is("Trait") || Is("Triggered") ? 1 : Is("Item") || Is("Equip") || Is("Resource") ? 2 : 0;
        var own = Looks.TryFind(name, out var look) ? look.Icon : null;
        var (sign, element, marked) = own ?? Guess(name);
        var color = Palette.Deep(element);
        var frame = (own == null ? FrameOf(name) : null) ?? color.Light(0.45f);
        var glyph = Theme.Cover(sign, 72);
        var mark = marked switch { "less" => ("down", Theme.Color("enemy")), "locked" => ("lock", Theme.Color("muted")), "more" => ("up", Theme.Color("green")), _ => ("", default) };
        var corner = mark.Item1 == "" ? [] : Theme.Cover(mark.Item1 == "down" ? "less" : mark.Item1, 30);

        var pixels = new Color[Pixels * Pixels];
        const float middle = Pixels / 2f;
        for (var y = 0; y < Pixels; y++)
            for (var x = 0; x < Pixels; x++)
            {
                var p = new Vector2(x + 0.5f - middle, y + 0.5f - middle);
                var inside = Inside(form, p);
                var up = (p.Y + middle) / Pixels;
                // A dark rim, a bright frame, and a face that is lit from above.
                var face = color.Dark(0.62f - up * 0.62f).Mix(color.Light(0.35f), 0.5f * Soft(1 - (p - new Vector2(0, 26)).Length() / 52));
                if (p.Y > 4 && inside > 13) face = face.Mix(Color.White, 0.07f);
                var c = Over(Palette.Ink, frame.Light(0.25f * up).Dark(0.3f * (1 - up)), inside - 4.5f);
                c = Over(c, Palette.Ink.Mix(color, 0.25f), inside - 10);
                c = Over(c, face, inside - 12);
                c = c.Mix(Palette.Ink, 0.62f * At(glyph, 72, p + new Vector2(0, 4.5f)));
                c = c.Mix(Color.White.Mix(color, 0.10f * (1 - up)), At(glyph, 72, p));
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
        var texture = new Texture(Pixels, Pixels) { Name = name };
        texture.Write(pixels);
        return new Sprite(texture, new Rect(0, 0, Pixels, Pixels), default) { Name = name };
    }

    static float Soft(float x) => Math.Clamp(x, 0, 1) is var t ? t * t * (3 - 2 * t) : 0;
    static Color Over(Color below, Color top, float inside) => below.Mix(top, Math.Clamp(inside + 0.5f, 0, 1));

    static float At(float[] cover, int size, Vector2 p)
    {
        // Between pixels, as shadows lie half a pixel off.
        var (x, y) = (p.X + size / 2f - 0.5f, p.Y + size / 2f - 0.5f);
        var (left, low) = ((int)MathF.Floor(x), (int)MathF.Floor(y));
        float One(int x, int y) => x < 0 || y < 0 || x >= size || y >= size ? 0 : cover[y * size + x];
        var (u, v) = (x - left, y - low);
        return (One(left, low) * (1 - u) + One(left + 1, low) * u) * (1 - v) + (One(left, low + 1) * (1 - u) + One(left + 1, low + 1) * u) * v;
    }

    /// <summary>Pixels to the nearest edge.</summary>
    static float Inside(int form, Vector2 p)
    {
        const float half = Pixels / 2f - 2;
        var (x, y) = (MathF.Abs(p.X), MathF.Abs(p.Y));
        return form switch
        {
            0 => half - p.Length(),
            // Its corners point up and down, unlike the tiles of a board.
            1 => half * 0.94f - MathF.Max(x, x * 0.5f + y * 0.8660254f),
            _ => MathF.Min(half - 2 - MathF.Max(x, y), (half * 2 - 20 - x - y) * 0.70710678f),
        };
    }
}
