/*
 * Turns the name of a sound event into a clip. Get looks in a cache first and otherwise calls
 * Make, which hands music, ambience and jingles to MusicArt and builds the rest itself. For those
 * it works out a pitch from the name, picks the first family in the table with a matching word,
 * and runs that family's recipe on a new Synth. The helpers at the end add groups of notes to the
 * Synth they are given and return it, so that recipes can chain them. The cache is the state that
 * calls share. The list of families must stay below the table, as static fields are set from top
 * to bottom.
 */
using System.Collections.Concurrent;
using Engine;
using static Art.Synth;

namespace Art;

/// <summary>
/// Makes sounds and music with a small synthesiser. The words of an event's name choose one of some fifty families; the rest of the name varies the sound a little, so that no two events sound quite alike. Names that begin with "music" or "ambience" are loops.
/// </summary>
public static class SoundArt
{
    /// <summary>The clips that were made. They stay only as long as they are used, by a bank that is loaded or a sound that plays.</summary>
    private static readonly ConcurrentDictionary<string, WeakReference<AudioClip>> _clips = new();

    /// <summary>Returns the clip of an event, the same one as long as it is in use. Can be called on any thread. Music takes a moment.</summary>
    public static AudioClip Get(string soundEvent)
    {
        // A hit needs three things: an entry, a target that has not been collected, and a clip
        // that is not null. An entry whose clip has gone falls through and is made anew. Keys are
        // compared exactly, so two spellings that differ in case have clips of their own.
        if (_clips.TryGetValue(soundEvent, out var known) && known.TryGetTarget(out var clip) && clip != null) return clip;
        // No lock is held here, so a song that takes long does not keep other threads from getting
        // other names.
        clip = Make(soundEvent);
        // The indexer overwrites a dead entry, where TryAdd would leave it in place. As the
        // reference is weak, the caller has to hold the clip for as long as it needs it.
        _clips[soundEvent] = new(clip);
        return clip;
    }

    /// <summary>
    /// The two beginnings match in any case, but "Loop" needs its capital and may stand anywhere,
    /// as in meterFillLoop. SoundList takes from this the loop flag and the endless duration of an
    /// event. It does not shape the clip: a recipe says so itself with loop: true.
    /// </summary>
    public static bool IsLoop(string soundEvent) =>
        soundEvent.StartsWith("music", StringComparison.OrdinalIgnoreCase) || soundEvent.StartsWith("ambience", StringComparison.OrdinalIgnoreCase) || soundEvent.Contains("Loop", StringComparison.Ordinal);

    /// <summary>The families of sounds, the more special ones first. Pitch is near 1 and depends on the event.</summary>
    private static readonly (string Name, string Words, Func<float, Synth> Make)[] _families =
    [
        // The drone lasts as long as its place is shown, so it swells and sinks without an end.
        ("drone", "drone hum", p => new Synth(6, loop: true).Tone(0, 6, 73.4f * p, 73.4f * p, 0.5f, Wave.Triangle, 1.5f, 2).Tone(3, 6, 73.4f * p, 73.4f * p, 0.5f, Wave.Triangle, 1.5f, 2)
            .Tone(1, 5, 110 * p, 110 * p, 0.3f, Wave.Sine, 1.5f, 1.5f, 0.01f).Tone(4, 5, 146.8f * p, 146.8f * p, 0.2f, Wave.Sine, 1.5f, 1.5f, 0.01f).Hiss(0, 6, 300, 900, 0.05f, 4, 3)),

        ("shimmer", "shimmer glow", p => Run(new Synth(5, loop: true).Hiss(0, 5, 2600, 4200, 0.05f, 6, 1.5f, 2), 0, 0.62f, 1.6f, 1318 * p, 0, 7, 4, 12, 7, 16, 11, 4).Room(1.6f, 0.7f)),

        // These sounds are for gains: greater ones sound brighter.
        ("spark", "spark summonspark rarity plate summonblock summonplate", p => Run(new Synth(0.8f).Hiss(0, 0.3f, 1800, 5200, 0.25f, 2, 0.15f), 0.1f, 0.05f, 0.5f, 880 * p, 0, 7, 12).Room(1.3f, 0.5f)),
        ("star", "star", p => new Synth(1.0f).Hiss(0, 0.05f, 4000, 2600, 0.5f).Bell(0, 0.9f, 1046 * p, 0.5f, 0.5f).Bell(0.02f, 0.8f, 1568 * p, 0.4f, 0.5f).Drum(0, 92, 0.6f).Room(1.3f, 0.5f)),
        ("gem", "gem diamond diamonds crystal", p => Run(new Synth(0.95f), 0, 0.06f, 0.7f, 1568 * p, 0, 7, 12, 16, 19).Room(1.2f, 0.5f)),
        ("coin", "gold coin resource", p => Run(new Synth(0.6f), 0, 0.045f, 0.42f, 2093 * p, 0, 5, 3, 8).Hiss(0, 0.02f, 7000, 6500, 0.4f)),
        ("laurel", "laurel harp quillmark", p => Plucks(new Synth(0.95f), 0.055f, 392 * p, 0, 4, 7, 11, 14).Room(1.2f, 0.5f)),
        ("chest", "chest crate loot bag",
            p => Crackle(new Synth(0.85f).Tone(0, 0.16f, 180 * p, 80, 0.9f).Hiss(0, 0.09f, 1100, 400, 0.8f), 0.12f, 1400, 5).Bell(0.16f, 0.6f, 1046 * p, 0.3f, 0.4f).Bell(0.22f, 0.6f, 1318 * p, 0.3f, 0.4f).Room(1, 0.4f)),
        ("upgrade", "upgrade ascend applied levelup improve flash", p => Run(new Synth(1.25f).Hiss(0, 0.05f, 3000, 1800, 0.8f).Bell(0, 0.5f, 620 * p, 0.6f, 1), 0.12f, 0.07f, 0.7f, 784 * p, 0, 4, 7, 12).Room(1.3f, 0.5f)),
        ("equip", "equip gear weapon", p => new Synth(0.55f).Hiss(0, 0.05f, 2900, 1800, 0.9f).Bell(0, 0.35f, 690 * p, 0.5f, 1).Tone(0.09f, 0.15f, 160, 80, 0.8f).Bell(0.09f, 0.42f, 1035 * p, 0.35f, 1)),
        ("meter", "meter fill xp book progress", p => Run(new Synth(0.5f), 0, 0.04f, 0.24f, 660 * p, 0, 2, 4, 7, 9, 12)),
        ("dust", "dust dusting break smash", p => Crackle(new Synth(0.7f).Hiss(0, 0.5f, 2400 * p, 700, 0.7f, 0.9f, 0.01f), 0.4f, 2600, 20)),

        // These sounds are for battles: one for each element, then those of actions.
        ("explosion", "explosion explode bomb blast grenade mine bombard",
            p => new Synth(1.5f).Hiss(0, 1.2f, 900 * p, 90, 1.0f, 0.7f, 0.002f, 0.04f).Tone(0, 0.7f, 95 * p, 32, 1.1f, hold: 0.05f).Hiss(0.04f, 0.25f, 3400, 900, 0.5f).Room(1.3f, 0.6f)),
        ("cannon", "cannon artillery launcher rocket missile macro",
            p => new Synth(0.95f).Tone(0, 0.42f, 170 * p, 40, 1.1f).Hiss(0, 0.5f, 1500 * p, 200, 0.9f, 0.7f).Hiss(0.03f, 0.75f, 700, 1900, 0.18f, 1.5f, 0.1f).Room(1.2f, 0.5f)),
        ("shot", "shot shoot rifle pistol gun bolter sniper muzzle fusillade firing",
            p => new Synth(0.42f).Hiss(0, 0.13f, 2600 * p, 600, 1.1f, 0.7f).Tone(0, 0.11f, 340 * p, 70, 0.9f).Hiss(0.015f, 0.3f, 1100, 300, 0.28f).Room(0.9f, 0.4f)),
        ("fire", "fire flame burn incinerate blaze inferno", p => Crackle(new Synth(0.95f).Hiss(0, 0.85f, 420 * p, 1300, 0.8f, 0.8f, 0.07f, 0.2f).Tone(0, 0.35f, 120 * p, 60, 0.4f), 0.9f, 3000, 16)),
        ("plasma", "plasma laser particle beam rail quon",
            p => new Synth(0.55f).Tone(0, 0.32f, 1900 * p, 190, 0.6f, Wave.Saw).Tone(0, 0.36f, 1430 * p, 140, 0.5f, Wave.Pulse).Hiss(0, 0.28f, 5200, 900, 0.35f).Room(0.8f, 0.4f)),
        ("cold", "ice frost cold freeze snow blizzard",
            p => Crackle(new Synth(0.85f).Bell(0, 0.5f, 2300 * p, 0.35f, 1).Bell(0.03f, 0.5f, 3100 * p, 0.3f, 1).Hiss(0, 0.16f, 5200, 3600, 0.7f).Bell(0.09f, 0.6f, 2750 * p, 0.25f, 1), 0.5f, 6000, 12).Room(1, 0.4f)),
        ("toxic", "toxic poison acid plague venom contagion", p => Bubbles(new Synth(0.85f).Hiss(0, 0.6f, 620 * p, 300, 0.5f, 2), 11, p)),
        ("psychic", "psy mind curse hex magic sorcer spell warp",
            p => new Synth(1.1f).Tone(0, 0.95f, 310 * p, 620 * p, 0.4f, Wave.Triangle, 0.14f, 0.3f, 0.05f).Tone(0, 0.95f, 466 * p, 415 * p, 0.3f, Wave.Sine, 0.2f, 0.3f, 0.08f)
                .Hiss(0, 0.8f, 1200, 3800 * p, 0.2f, 5, 0.25f).Room(1.4f, 0.7f)),
        ("holy", "holy bless faith prayer saint litany",
            p => new Synth(1.4f).Brass(0, 1.1f, 392 * p, 0.3f, 0.18f, 2).Brass(0, 1.1f, 494 * p, 0.26f, 0.22f, 2).Brass(0, 1.1f, 588 * p, 0.24f, 0.26f, 2).Bell(0.02f, 0.9f, 1176 * p, 0.25f, 0.3f).Room(1.5f, 0.7f)),
        ("energy", "energy electric lightning shock galvanic gauss tesla", p => Zaps(new Synth(0.62f).Hiss(0, 0.12f, 6400, 2400, 0.8f), p)),
        ("blood", "blood bleed gore bite devour claw maul", p => new Synth(0.45f).Hiss(0, 0.20f, 1200 * p, 300, 0.9f, 1.6f).Hiss(0.03f, 0.26f, 430, 900 * p, 0.6f, 3.5f, 0.03f).Tone(0, 0.12f, 150, 60, 0.8f)),
        ("nature", "nature leaf vine wild thorn root", p => Crackle(new Synth(0.6f).Hiss(0, 0.5f, 2400 * p, 3600, 0.4f, 0.8f, 0.08f), 0.45f, 3800, 18).Pluck(0, 0.35f, 147 * p, 0.6f, 0.8f)),
        ("crit", "crit critical overkill", p => new Synth(0.9f).Hiss(0, 0.12f, 2400, 700, 1).Tone(0, 0.24f, 230, 48, 1).Bell(0.015f, 0.75f, 1046 * p, 0.45f, 0.8f).Bell(0.05f, 0.7f, 1568 * p, 0.35f, 0.8f).Room(1, 0.5f)),
        ("block", "block shield parry guard armor armour",
            p => new Synth(0.75f).Bell(0, 0.62f, 540 * p, 0.6f, 1).Bell(0, 0.4f, 811 * p, 0.45f, 1).Hiss(0, 0.05f, 3600, 2200, 0.9f).Tone(0, 0.13f, 190, 90, 0.7f).Room(0.9f, 0.35f)),
        ("sword", "sword slash blade swing strike melee cleave duel hammer axe spear",
            p => new Synth(0.5f).Hiss(0, 0.17f, 900, 4200 * p, 0.5f, 1.5f, 0.09f).Hiss(0.15f, 0.06f, 3800, 2000, 1).Bell(0.15f, 0.33f, 1240 * p, 0.35f, 1).Tone(0.15f, 0.12f, 210, 80, 0.7f)),
        ("death", "death killed die kill defeat",
            p => new Synth(0.9f).Hiss(0, 0.12f, 1500, 500, 0.7f).Tone(0, 0.5f, 220 * p, 62, 0.6f, Wave.Triangle, 0.01f).Tone(0.36f, 0.3f, 88, 42, 1).Hiss(0.36f, 0.25f, 460, 160, 0.8f).Room(1, 0.4f)),
        ("heal", "heal rejuvenate regenerate revive medic aid", p => Run(new Synth(1.1f), 0, 0.07f, 0.5f, p * 523, 0, 4, 7, 12, 16).Hiss(0, 0.7f, 2600, 6000, 0.08f, 2, 0.3f).Room(1.3f, 0.6f)),
        ("repair", "repair wrench mechanic build",
            p => new Synth(0.75f).Hiss(0, 0.04f, 3200, 2800, 0.7f).Bell(0, 0.2f, 980 * p, 0.4f, 1).Hiss(0.17f, 0.04f, 3400, 2800, 0.7f).Bell(0.17f, 0.2f, 1100 * p, 0.4f, 1)
                .Tone(0.33f, 0.36f, 330 * p, 990 * p, 0.35f, Wave.Triangle, 0.03f)),
        ("debuff", "debuff weak slow stun silence fear terror taunt",
            p => new Synth(0.85f).Tone(0, 0.75f, 330 * p, 147, 0.5f, Wave.Triangle, 0.02f, 0.1f, 0.04f).Tone(0, 0.75f, 349 * p, 139, 0.4f, Wave.Triangle, 0.02f, 0.1f, 0.05f).Hiss(0, 0.5f, 900, 250, 0.25f)
                .Room(1.2f, 0.5f)),
        ("buff", "buff boost rage power strength enhance command cry call", p => new Synth(0.85f).Brass(0, 0.7f, 196 * p, 0.5f, 0.10f, 6).Brass(0.06f, 0.64f, 294 * p, 0.45f, 0.10f, 6).Drum(0, 74, 0.9f).Room(1.1f, 0.4f)),
        ("spawn", "spawn summon deploy teleport portal arrive",
            p => new Synth(0.95f).Hiss(0, 0.5f, 300, 2900 * p, 0.45f, 1.4f, 0.32f).Tone(0.42f, 0.36f, 125, 48, 1).Hiss(0.42f, 0.2f, 900, 300, 0.7f).Bell(0.43f, 0.5f, 784 * p, 0.28f, 0.4f).Room(1.2f, 0.5f)),
        ("step", "step foot movement walk move run", p => new Synth(0.16f).Hiss(0, 0.08f, 620 * p, 320, 0.9f, 0.9f).Tone(0, 0.08f, 120 * p, 66, 0.6f)),
        ("whoosh", "whoosh fly dash charge jump throw land projectile trail", p => new Synth(0.42f).Hiss(0, 0.36f, 700, 2500 * p, 0.8f, 1.6f, 0.15f)),
        ("deselect", "deselect deselected remove", p => new Synth(0.24f).Pluck(0, 0.2f, 494 * p, 0.6f, 0.6f).Pluck(0.05f, 0.18f, 330 * p, 0.6f, 0.6f)),
        ("select", "select selected", p => new Synth(0.26f).Pluck(0, 0.22f, 392 * p, 0.7f, 0.4f).Pluck(0.05f, 0.2f, 587 * p, 0.6f, 0.4f)),
        ("impact", "impact hit damage stomp slam", p => new Synth(0.4f).Hiss(0, 0.12f, 1300 * p, 400, 1).Tone(0, 0.22f, 170 * p, 50, 1.1f)),

        // These sounds are for the interface: they are short and soft.
        ("tap", "tap click button press toggle tab", p => new Synth(0.12f).Tone(0, 0.06f, 920 * p, 560 * p, 0.5f, Wave.Triangle, 0.001f).Hiss(0, 0.025f, 3200 * p, 2000, 0.5f).Tone(0, 0.09f, 240, 180, 0.35f)),
        ("error", "error denied locked invalid", p => new Synth(0.32f).Tone(0, 0.13f, 190 * p, 180, 0.6f, Wave.Triangle, hold: 0.06f).Tone(0.14f, 0.17f, 150 * p, 138, 0.6f, Wave.Triangle, hold: 0.08f)),
        ("notify", "notification alert mail message reminder", p => new Synth(0.7f).Bell(0, 0.5f, 880 * p, 0.5f, 0.3f).Bell(0.10f, 0.6f, 1318 * p, 0.5f, 0.3f).Room(1, 0.4f)),
        ("claim", "claim reward collect quest daily deal purchase item finished", p => Plucks(new Synth(0.85f), 0.07f, 523 * p, 0, 4, 7, 12).Bell(0.22f, 0.6f, 2093 * p, 0.25f, 0.4f).Room(1.1f, 0.45f)),
        ("close", "close hide dismiss", p => new Synth(0.30f).Hiss(0, 0.22f, 2400 * p, 420, 0.32f, 0.8f, 0.03f).Tone(0, 0.2f, 520 * p, 330 * p, 0.25f, Wave.Triangle, 0.01f)),
        ("open", "open popup slide show appear flyout", p => new Synth(0.38f).Hiss(0, 0.26f, 500, 2600 * p, 0.35f, 0.8f, 0.10f).Tone(0.05f, 0.25f, 392 * p, 588 * p, 0.3f, Wave.Triangle, 0.02f)),
    ];

    /// <summary>The names of all families, for effects that have no sound of their own.</summary>
    public static IReadOnlyList<string> Families { get; } = [.. _families.Select(f => f.Name)];

    /// <summary>
    /// Chooses the maker by the name alone, so the order of the tests is a ranking. The three tests
    /// for MusicArt come first, because such names also hold words of families: musicSummon has
    /// "summon", which belongs to spawn.
    /// </summary>
    private static AudioClip Make(string name)
    {
        if (name.StartsWith("music", StringComparison.OrdinalIgnoreCase)) return MusicArt.Song(name);
        if (name.StartsWith("ambience", StringComparison.OrdinalIgnoreCase)) return MusicArt.Ambience(name);
        // These words may stand anywhere in the name. summonMusicEndScreenJingle passes the test
        // for music, since it only contains that word, and ends here. winJingle1Star has to be
        // caught before the families, where "star" is a word too.
        if (name.Contains("Jingle", StringComparison.OrdinalIgnoreCase) || name.Contains("Stinger", StringComparison.OrdinalIgnoreCase)) return MusicArt.Jingle(name);
        // For a hash that is not negative the remainder is 0 to 6, so the exponent runs from -3/24
        // to 3/24 of an octave, in quarter tones: a factor of about 0.917 to 1.091. Worth then
        // multiplies it, by up to 2 for a legendary item. The same name gets the same pitch each
        // time.
        var pitch = MathF.Pow(2, (Palette.Hash(name) % 7 - 3) / 24f) * Worth(name);
        // The family is kept whole, as its name also sets the loudness below. Drone and shimmer
        // are the two recipes with loop: true; if one is renamed, the test below has to follow.
        var family = FamilyOf(name);
        // Sounds that never end are quieter than the others.
        return family.Make(pitch).Done(name, family.Name is "drone" or "shimmer" ? 0.25f : 0.7f);
    }

    /// <summary>
    /// Finds the family by the order of the table, not by the best match. goldReward holds "gold"
    /// of coin and "reward" of claim, and coin wins because it stands higher. A new family
    /// therefore takes names from all those below it that share a word.
    /// </summary>
    internal static (string Name, string Words, Func<float, Synth> Make) FamilyOf(string name)
    {
        // The family's own name is tried before its words. This matters for psychic and notify,
        // whose lists do not hold their names, while the bank of abilities has events called after
        // them. Words must be parted by exactly one space, as a second one would yield an empty
        // word.
        foreach (var family in _families)
            foreach (var word in family.Words.Split(' ').Prepend(family.Name))
                if (IconArt.Has(name, word)) return family;
        // A name without any known word sounds like a hit. First throws if it finds nothing, so
        // the family "impact" must keep its name.
        return _families.First(f => f.Name == "impact");
    }

    /// <summary>Returns how much higher a name sounds: rare items and later stars sound higher.</summary>
    private static float Worth(string name)
    {
        // The first word found decides, so "Uncommon" must stand before "Common", which it
        // contains when case is ignored. Steps are semitones, twelve to the octave: Epic gives
        // 2^(7/12), about 1.5, and Legendary gives 2. upgradeOrItemRarityLegendary does reach its
        // own entry, because "Rarity" does not contain "Rare".
        foreach (var (word, steps) in ((string, int)[])[("Uncommon", 2), ("Common", 0), ("Rare", 4), ("Epic", 7), ("Legendary", 12), ("Star1", 0), ("Star2", 4), ("Star3", 7)])
            if (name.Contains(word, StringComparison.OrdinalIgnoreCase)) return MathF.Pow(2, steps / 12f);
        // A factor of 1 leaves the pitch from the hash as it is.
        return 1;
    }

    /// <summary>
    /// Adds bells to the given Synth, one for each entry of steps, which counts semitones above
    /// tone. They start step apart and each lasts for length, so they ring into each other when
    /// length is greater. In recipes that do not loop, the last bell ends within the Synth: for gem
    /// it starts at 0.24 and ends at 0.94 of 0.95. Keep to that when adding steps.
    /// </summary>
    private static Synth Run(Synth s, float at, float step, float length, float tone, params ReadOnlySpan<int> steps)
    {
        // For coin the bells start at 0, 0.045, 0.09 and 0.135, and the last one, 8 semitones up,
        // sounds at about 3322 times the pitch. An empty list adds nothing.
        for (var i = 0; i < steps.Length; i++) s.Bell(at + i * step, length, tone * MathF.Pow(2, steps[i] / 12f), 0.42f, 0.35f);
        return s;
    }

    /// <summary>
    /// Does for plucked strings what Run does for bells, but starts at 0 and gives each note a
    /// fixed length of 0.6. The Synth must therefore be longer than the last start plus 0.6: claim
    /// needs 0.81 and has 0.85.
    /// </summary>
    private static Synth Plucks(Synth s, float step, float tone, params ReadOnlySpan<int> steps)
    {
        // The fifth note of laurel starts at 0.22, 14 semitones above 392, which is about 880
        // times the pitch.
        for (var i = 0; i < steps.Length; i++) s.Pluck(i * step, 0.6f, tone * MathF.Pow(2, steps[i] / 12f), 0.6f, 0.35f);
        return s;
    }

    /// <summary>
    /// Scatters short hisses over the given length. Their places come from arithmetic and not from
    /// dice, so a clip that is made again has its crackles at the same moments. The Synth needs a
    /// little more than length, since the last hiss may start just before it.
    /// </summary>
    private static Synth Crackle(Synth s, float length, float tone, int count)
    {
        // Multiples of 0.618 without their whole part spread evenly for any count: 0, 0.618,
        // 0.236, 0.854, 0.472. The operators * and % bind alike, from left to right, so the
        // lengths are 0.012, 0.018 and 0.024 in turn. The starting tone lies between 0.7 and 1.3
        // times tone and falls to 0.6 of it.
        for (var i = 0; i < count; i++) s.Hiss(length * (i * 0.618f % 1), 0.012f + i % 3 * 0.006f, tone * (0.7f + i * 0.37f % 0.6f), tone * 0.6f, 0.35f + i * 0.23f % 0.4f, 2);
        return s;
    }

    /// <summary>
    /// Adds short tones that glide upwards, strewn like the hisses of Crackle. They start between
    /// 0.05 and 0.67 and last 0.07, so the Synth must be at least 0.74 long.
    /// </summary>
    private static Synth Bubbles(Synth s, int count, float pitch)
    {
        // The remainders are of whole numbers: starts lie from 260 to 599 and ends from 520 to
        // 1119, before the pitch. The second bubble goes from 357 to 651. The two ranges overlap,
        // but each of the eleven that toxic asks for still rises; check this after changing the
        // count or the factors.
        for (var i = 0; i < count; i++) s.Tone(0.05f + 0.62f * (i * 0.618f % 1), 0.07f, (260 + i * 97 % 340) * pitch, (520 + i * 131 % 600) * pitch, 0.4f, attack: 0.01f);
        return s;
    }

    /// <summary>
    /// Adds nine quick bursts, each a falling saw tone with a hiss inside it. The last one ends at
    /// 0.44, so the Synth must be longer than that.
    /// </summary>
    private static Synth Zaps(Synth s, float pitch)
    {
        // A tone lasts 0.04 of the 0.05 between starts, which leaves a short gap that keeps the
        // bursts apart. The hiss starts 0.01 later and ends with its tone. Starting tones jump
        // about, 900, 1477, 2054, 1131 and so on, and only they follow the pitch; the end is 160
        // for every event.
        for (var i = 0; i < 9; i++) s.Tone(i * 0.05f, 0.04f, (900 + i * 577 % 1500) * pitch, 160, 0.5f, Wave.Saw, 0.001f).Hiss(i * 0.05f + 0.01f, 0.03f, 5200, 3000, 0.5f);
        return s;
    }
}
