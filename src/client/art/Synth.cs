using Engine;

namespace Art;

/// <summary>
/// Builds one sound out of simple ones. Times are in seconds, loudness is a factor, tones are in hertz. A loop wraps around: sounds that last beyond its end are heard at its beginning. The samples are only computed when the sound is first played.
/// </summary>
internal sealed class Synth(float seconds, bool loop = false, int rate = 32000)
{
    private readonly int _count = (int)(seconds * rate);
    private readonly List<Action> _parts = [];
    private float[] _samples = [];
    private uint _dice = 2463534242;

    public enum Wave { Sine, Triangle, Saw, Pulse }

    private Synth Later(Action part)
    {
        _parts.Add(part);
        return this;
    }

    private float Noise()
    {
        _dice ^= _dice << 13; _dice ^= _dice >> 17; _dice ^= _dice << 5;
        return (_dice >> 8) * (2f / 0x1000000) - 1;
    }

    /// <summary>Adds the samples of a function from a time on; it gets the seconds since then.</summary>
    private void Run(float at, float length, Func<float, float> make)
    {
        var (first, count) = ((int)(at * rate), (int)(length * rate));
        for (var i = 0; i < count; i++)
        {
            var k = first + i;
            if (k >= _samples.Length) { if (!loop) return; k %= _samples.Length; }
            // The last milliseconds fade, or the end would click.
            _samples[k] += make(i / (float)rate) * MathF.Min(1, (count - i) / (0.004f * rate));
        }
    }

    private static float Shape(float t, float attack, float length, float hold) =>
        MathF.Min(1, t / MathF.Max(attack, 0.0005f)) * (t < hold ? 1 : MathF.Exp(-(t - hold) * 5 / MathF.Max(0.01f, length - hold)));

    /// <summary>Adds a tone that glides from one height to another and fades.</summary>
    public Synth Tone(float at, float length, float from, float to, float gain, Wave wave = Wave.Sine, float attack = 0.003f, float hold = 0, float shake = 0)
    {
        return Later(() =>
        {
            var phase = 0f;
            var ratio = to / from;
            Run(at, length, t =>
            {
                phase += from * MathF.Pow(ratio, t / length) * (1 + shake * MathF.Sin(t * 34)) / rate;
                phase -= MathF.Floor(phase);
                var w = wave switch
                {
                    Wave.Triangle => 1 - 4 * MathF.Abs(phase - 0.5f), Wave.Saw => (phase * 2 - 1) * 0.6f, Wave.Pulse => phase < 0.35f ? 0.5f : -0.5f,
                    _ => MathF.Sin(phase * MathF.Tau),
                };
                return w * gain * Shape(t, attack, length, hold);
            });
        });
    }

    /// <summary>Adds noise around a height that may glide; a higher "narrow" makes the noise narrower.</summary>
    public Synth Hiss(float at, float length, float from, float to, float gain, float narrow = 1.2f, float attack = 0.002f, float hold = 0)
    {
        return Later(() =>
        {
            var (low, band) = (0f, 0f);
            Run(at, length, t =>
            {
                var f = 2 * MathF.Sin(MathF.PI * MathF.Min(rate / 6f, from * MathF.Pow(to / from, t / length)) / rate);
                low += f * band;
                var high = Noise() - low - band / narrow;
                band += f * high;
                return band * gain * Shape(t, attack, length, hold);
            });
        });
    }

    /// <summary>Adds a plucked string.</summary>
    public Synth Pluck(float at, float length, float tone, float gain, float soft = 0.5f)
    {
        return Later(() =>
        {
            var line = new float[Math.Max(2, (int)(rate / tone))];
            var last = 0f;
            for (var i = 0; i < line.Length; i++) line[i] = last += (Noise() - last) * (1 - soft * 0.8f);
            var middle = line.Average();
            var (k, keep) = (0, MathF.Pow(0.001f, 1 / (length * tone)));
            Run(at, length, _ =>
            {
                var now = line[k];
                var next = line[(k + 1) % line.Length];
                line[k] = (now + next) / 2 * keep;
                k = (k + 1) % line.Length;
                return (now - middle) * gain * 1.6f;
            });
        });
    }

    /// <summary>Adds the sound of metal or glass: tones that fit no scale, of which the high ones fade first.</summary>
    public Synth Bell(float at, float length, float tone, float gain, float hard = 0.5f)
    {
        foreach (var (ratio, share) in new[] { (1f, 1f), (2.0f, 0.45f), (2.76f, 0.55f * hard), (5.40f, 0.35f * hard), (8.93f, 0.2f * hard) })
            if (tone * ratio < rate * 0.45f) Tone(at, length / MathF.Sqrt(ratio), tone * ratio, tone * ratio, gain * share * 0.6f, attack: 0.001f);
        return this;
    }

    /// <summary>Adds slightly different saw waves through a soft filter: brass if it is short, a soft background if it is long.</summary>
    public Synth Brass(float at, float length, float tone, float gain, float attack = 0.04f, float bright = 5)
    {
        return Later(() =>
        {
            var (a, b, c, low, lower) = (0f, 0.33f, 0.66f, 0f, 0f);
            Run(at, length, t =>
            {
                a = (a + tone / rate) % 1; b = (b + tone * 1.004f / rate) % 1; c = (c + tone * 0.997f / rate) % 1;
                var swell = MathF.Min(1, t / attack) * MathF.Min(1, (length - t) / MathF.Min(0.25f, length * 0.4f));
                var open = 1 - MathF.Exp(-MathF.Tau * tone * (1 + bright * swell) / rate);
                low += ((a + b + c) * 0.667f - 1 - low) * open;
                lower += (low - lower) * open;
                return lower * gain * swell;
            });
        });
    }

    public Synth Kick(float at, float gain) => Tone(at, 0.32f, 150, 42, gain, attack: 0.001f).Hiss(at, 0.02f, 2000, 800, gain * 0.5f);
    public Synth Drum(float at, float tone, float gain) => Tone(at, 0.42f, tone * 1.5f, tone, gain, attack: 0.001f).Hiss(at, 0.07f, tone * 9, tone * 4, gain * 0.7f);
    public Synth Snare(float at, float gain) => Tone(at, 0.12f, 230, 170, gain * 0.5f).Hiss(at, 0.17f, 2600, 1900, gain * 0.9f, 0.8f);
    public Synth Hat(float at, float gain) => Hiss(at, 0.05f, 9000, 8500, gain, 0.9f);

    /// <summary>Adds the echo of a room: four echoes of different length that repeat themselves.</summary>
    public Synth Room(float size, float share)
    {
        return Later(() =>
        {
            var dry = (float[])_samples.Clone();
            foreach (var (ms, sign) in new[] { (29.7f, 1f), (37.1f, -1f), (41.1f, 1f), (43.7f, -1f) })
            {
                var line = new float[(int)(ms * size * rate / 1000)];
                var (k, low) = (0, 0f);
                // The echo of a loop is computed twice, so that the sounds at its end are heard at its beginning.
                for (var round = loop ? 0 : 1; round < 2; round++)
                    for (var i = 0; i < _samples.Length; i++)
                    {
                        var back = line[k];
                        low += (back - low) * 0.55f;
                        line[k] = dry[i] + low * 0.74f;
                        if (++k == line.Length) k = 0;
                        if (round == 1) _samples[i] += back * share * 0.3f * sign;
                    }
            }
        });
    }

    /// <summary>The greatest loudness of a sound. Long sounds are louder than their peak tells. Music lies at 0.18.</summary>
    private const float Loudest = 0.24f;

    /// <summary>Returns the clip. It is as loud as asked for at its peak, but never drowns the music, and has no clicks at its ends.</summary>
    public AudioClip Done(string name, float peak = 0.8f) => new(_count, rate, () => Play(peak)) { Name = name };

    private float[] Play(float peak)
    {
        _samples = new float[_count];
        foreach (var part in _parts) part();
        var most = 0.0001f;
        foreach (var s in _samples) most = MathF.Max(most, MathF.Abs(s));
        if (!loop) most = MathF.Max(most, Loudness(_samples, rate) / Loudest * peak);
        var edge = loop ? 0 : Math.Min(_samples.Length / 4, rate / 60);
        for (var i = 0; i < _samples.Length; i++)
        {
            _samples[i] *= peak / most;
            if (_samples.Length - i < edge) _samples[i] *= (_samples.Length - i) / (float)edge;
        }
        return _samples;
    }

    /// <summary>Returns the loudness of the loudest tenth of a second, from 0 to 1.</summary>
    public static float Loudness(ReadOnlySpan<float> samples, int rate)
    {
        var (length, sum, most) = (rate / 10, 0.0, 0.0);
        for (var i = 0; i < samples.Length; i++)
        {
            sum += samples[i] * samples[i];
            if (i >= length) sum -= samples[i - length] * samples[i - length];
            most = Math.Max(most, sum);
        }
        return (float)Math.Sqrt(most / length);
    }
}
