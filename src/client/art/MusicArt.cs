/*
 * Turns a clip's name into sound: words found in it choose the settings, notes are written into a
 * new Synth at times in seconds, and Room and Done finish the clip. Song takes its Mood from Of
 * and calls Drums once a bar, while Jingle builds a Mood of its own. Both get their pitches from
 * Tone, which counts in steps of a scale; Ambience sets its frequencies directly. The calls share
 * only the two constant scales.
 */
using Engine;

namespace Art;

/// <summary>Composes music out of chords, a tune that is repeated and answered, and drums. Songs are loops of sixteen bars.</summary>
internal static class MusicArt
{
    private const int Rate = 22050;

    /// <summary>The mood of a song: beats in a minute, root, minor or major, chords as steps of the scale, the strength of the drums, and how dark it sounds.</summary>
    private sealed record Mood(float Tempo, float Root, bool Minor, int[] Chords, float Drive, float Dark);

    /// <summary>
    /// The first match wins, so the order of the tests matters: a name with both "boss" and "mars"
    /// gets the boss mood. A word counts anywhere in the name, and a name without any of them gets
    /// the last mood. Song reads the chords by bar % 8, so each list needs eight.
    /// </summary>
    private static Mood Of(string name)
    {
        bool Is(params ReadOnlySpan<string> words)
        {
            foreach (var word in words) if (name.Contains(word, StringComparison.OrdinalIgnoreCase)) return true;
            return false;
        }
        if (Is("win", "victory")) return new(96, 196, false, [0, 3, 4, 0, 5, 3, 4, 0], 0.35f, 0);
        if (Is("lose", "defeat")) return new(66, 165, true, [0, 5, 3, 4, 0, 5, 1, 4], 0, 0.6f);
        if (Is("boss")) return new(132, 147, true, [0, 0, 5, 4, 0, 0, 3, 4], 1, 0.8f);
        if (Is("summon")) return new(88, 220, false, [0, 5, 3, 4, 0, 2, 3, 4], 0.3f, 0.1f);
        if (Is("temperate", "treasure")) return new(112, 175, false, [0, 5, 3, 4, 0, 2, 3, 4], 0.75f, 0.15f);
        if (Is("arctic")) return new(104, 165, true, [0, 3, 5, 4, 0, 3, 6, 4], 0.7f, 0.4f);
        if (Is("voyamere")) return new(100, 185, true, [0, 6, 5, 4, 0, 6, 3, 4], 0.65f, 0.6f);
        if (Is("mars")) return new(126, 156, true, [0, 0, 6, 5, 3, 3, 4, 4], 0.95f, 0.7f);
        if (Is("desert", "battle")) return new(116, 147, true, [0, 5, 2, 6, 0, 5, 3, 4], 0.85f, 0.35f);
        return new(84, 196, false, [0, 4, 5, 3, 0, 4, 3, 4], 0.25f, 0.05f);
    }

    /// <summary>
    /// Semitones above the root. Tone wraps steps by 7, so both scales need seven entries.
    /// </summary>
    private static readonly int[] _major = [0, 2, 4, 5, 7, 9, 11], _minor = [0, 2, 3, 5, 7, 8, 10];

    /// <summary>
    /// Steps may be negative or pass 6: the remainder is made positive and the floor moves the
    /// octave. In major, step -3 reads entry 4, which is 7 semitones, and drops an octave: 7 - 12 =
    /// -5.
    /// </summary>
    private static float Tone(Mood m, int step, int octave = 0) =>
        m.Root * MathF.Pow(2, ((m.Minor ? _minor : _major)[(step % 7 + 7) % 7] + 12 * (octave + (int)MathF.Floor(step / 7f))) / 12f);

    public static AudioClip Song(string name)
    {
        var mood = Of(name);
        var beat = 60 / mood.Tempo;
        var s = new Synth(beat * 64, loop: true, Rate);
        // The tune hangs on the name's hash and on the order of the rolls, so one roll more or
        // less changes the notes after it. The arrays below keep the rolled notes, -1 to 4 or -99
        // for a rest, for each repeat.
        var dice = new Random(Palette.Hash(name));
        // All songs have the same kind of tune: two bars, answered by two others.
        var tune = Enumerable.Range(0, 2).Select(_ => Enumerable.Range(0, 8).Select(i => i % 2 == 0 && dice.Next(5) > 0 || dice.Next(4) == 0 ? dice.Next(6) - 1 : -99).ToArray()).ToArray();
        for (var bar = 0; bar < 16; bar++)
        {
            var (at, chord, second) = (bar * 4 * beat, mood.Chords[bar % 8], bar >= 8);
            // Steps above 5 drop an octave, which keeps the chords close together: chord 4 has
            // steps 4, 6 and 8, played as 4, -1 and 1. At 4.3 beats, each chord overlaps the next
            // bar.
            foreach (var step in new[] { 0, 2, 4 }) s.Brass(at, beat * 4.3f, Tone(mood, chord + step, chord + step > 5 ? -1 : 0), 0.15f, beat * 0.9f, 2.4f - mood.Dark);
            for (var i = 0; i < 8; i++)
                if (mood.Drive > 0.5f || i % 4 == 0)
                    s.Tone(at + i * beat / 2, beat * (mood.Drive > 0.5f ? 0.48f : 1.8f), Tone(mood, chord, chord > 4 ? -2 : -1), Tone(mood, chord, chord > 4 ? -2 : -1), i % 4 == 0
                        ? 0.34f : 0.22f, Synth.Wave.Triangle, 0.008f);
            var part = tune[bar / 2 % 2];
            for (var i = 0; i < 8; i++)
            {
                // Every fourth bar leaves its last three half beats free; the drum fill starts
                // there, at sixteenth 10.
                if (part[i] == -99 || bar % 4 == 3 && i > 4) continue;
                // Integer division rounds towards zero, so -1, 0 and 1 give 0, 2 and 3 give 2, and
                // 4 stays: the tune uses only notes of the chord.
                var tone = Tone(mood, chord + (part[i] / 2 * 2), 1);
                if (second) s.Brass(at + i * beat / 2, beat * 0.85f, tone / 2, 0.20f, 0.05f, 5);
                else s.Pluck(at + i * beat / 2, beat * 1.6f, tone, 0.24f, 0.45f + mood.Dark * 0.3f);
            }
            if (second && !mood.Minor) s.Bell(at, beat * 3, Tone(mood, chord + 4, 2), 0.06f, 0.3f);
            Drums(s, mood, at, beat, bar);
        }
        return s.Room(1.5f, 0.45f).Done(name, 0.6f);
    }

    private static void Drums(Synth s, Mood mood, float at, float beat, int bar)
    {
        // Without this, a mood with no drive would still get kicks, because their strength has a
        // fixed part of 0.12.
        if (mood.Drive <= 0) return;
        for (var i = 0; i < 16; i++)
        {
            var (time, strong) = (at + i * beat / 4, i % 4 == 0);
            if (i is 0 or 8 || mood.Drive > 0.6f && i is 6 or 11) s.Kick(time, 0.5f * mood.Drive + 0.12f);
            if (mood.Drive > 0.5f && i is 4 or 12) s.Snare(time, 0.28f * mood.Drive);
            if (i % 2 == 0 || mood.Drive > 0.9f) s.Hat(time, (strong ? 0.07f : 0.045f) * mood.Drive);
            if (bar % 4 == 3 && i >= 10 || mood.Drive > 0.6f && i is 3 or 14) s.Drum(time, 68 + (i * 5 + bar) % 3 * 18, 0.30f * mood.Drive);
        }
    }

    /// <summary>Composes a few bars for the end of something: rising for a gain, falling for a loss, and longer for greater ones.</summary>
    public static AudioClip Jingle(string name)
    {
        bool Is(string word) => name.Contains(word, StringComparison.OrdinalIgnoreCase);
        var lost = Is("lose");
        var size = Is("3Star") || Is("seasonEndJingle") || Is("ascend") || Is("unlock") ? 3 : Is("1Star") || Is("short") || Is("error") ? 1 : 2;
        var mood = new Mood(126, lost ? 175 : 196, lost, [], 0, 0);
        var step = 60 / mood.Tempo / 2;
        int[] tune = lost ? [4, 3, 2, 0] : size switch { 1 => [0, 4, 7], 2 => [0, 2, 4, 7], _ => [0, 0, 2, 4, 4, 7] };
        var end = tune.Length * step;
        // A loss is stretched by 1.6, which "end" leaves out, so it gets 2.2 seconds more. At size
        // 3 its last note starts at 1.14 and lasts 2.0, just inside the 3.15 seconds.
        var s = new Synth(end + (lost ? 2.2f : 1.2f + size * 0.45f), rate: Rate);
        for (var i = 0; i < tune.Length; i++)
        {
            var last = i == tune.Length - 1;
            // The last note becomes a full chord: 7 gives steps 7, 4, 2 and 0. Earlier notes get
            // only a second voice two steps below.
            foreach (var part in last ? new[] { 0, -3, -5, -7 } : [0, -2])
                s.Brass(i * step * (lost ? 1.6f : 1), last ? 1.1f + size * 0.3f : step * 1.1f, Tone(mood, tune[i] + part, 1), part == 0 ? 0.36f : 0.22f, 0.025f, lost ? 3 : 7);
            if (!lost) s.Drum(i * step, last ? 74 : 110, last ? 0.9f : 0.45f);
        }
        var ring = (tune.Length - 1) * step * (lost ? 1.6f : 1);
        if (!lost) for (var i = 0; i < size * 2 + 1; i++) s.Bell(ring + 0.06f + i * 0.055f, 1.1f, Tone(mood, i * 2, 2), 0.14f, 0.3f);
        return s.Room(1.6f, 0.55f).Done(name, 0.75f);
    }

    /// <summary>Composes the background of a place, such as wind, water or a hall: noise that swells and falls, with a few sounds of the place.</summary>
    public static AudioClip Ambience(string name)
    {
        bool Is(string word) => name.Contains(word, StringComparison.OrdinalIgnoreCase);
        const float length = 16;
        var s = new Synth(length, loop: true, Rate);
        var (tone, narrow) = Is("arctic") ? (620f, 3f) : Is("mars") ? (150f, 1.2f) : Is("voyamere") ? (240f, 2f) : Is("water") || Is("beach") ? (900f, 0.7f) : Is("home") || Is("hero") || Is("hall")
            ? (180f, 0.9f) : (380f, 1.6f);
        // A new hiss starts every 2 seconds and lasts 5, so they overlap. The remainders vary the
        // pitch without dice: for i = 2, 0.74 % 0.5 = 0.24 gives 1.04 times the tone.
        for (var i = 0; i < 8; i++) s.Hiss(i * 2, 5, tone * (0.8f + i * 0.37f % 0.5f), tone * (0.9f + i * 0.23f % 0.4f), 0.30f, narrow, 2, 2.2f);
        for (var i = 0; i < 9; i++)
        {
            // Multiples of 0.618, less their whole part, scatter the sounds unevenly over the
            // loop: 0, 9.9, 3.8 seconds and so on.
            var at = length * (i * 0.618f % 1);
            if (Is("temperate")) for (var k = 0; k < 3; k++) s.Tone(at + k * 0.13f, 0.1f, 2700 + i * 311 % 900, 3400 + i * 173 % 700, 0.035f, attack: 0.02f);
            else if (Is("mars") || Is("voyamere")) s.Tone(at, 3, 58 + i * 13 % 30, 50, 0.12f, attack: 0.9f);
            else if (Is("home") || Is("hero") || Is("hall")) s.Bell(at, 2.6f, 196 * (1 + i % 3 * 0.5f), 0.025f, 0.2f);
        }
        return s.Room(1.8f, 0.5f).Done(name, 0.35f);
    }
}
