namespace Engine;

/// <summary>A clip that is playing. It keeps its own time, so that it ends on time even without a speaker.</summary>
internal sealed class Voice(AudioClip clip, float gain, float pitch, bool loop, float delay)
{
    public readonly AudioClip Clip = clip;

    /// <summary>These are written by the game's thread and read by the sound thread.</summary>
    public volatile float Gain = gain, Pitch = pitch;
    public volatile bool Loop = loop;
    private volatile float _fade = 1;
    private float _fadeSeconds;
    private double _time = -delay;

    // These are used by the sound thread only.
    public double Sample = -delay * clip.Rate;
    public float Heard = -1;

    /// <summary>Whether the sound thread has delivered the last sample.</summary>
    public volatile bool Played;

    /// <summary>The most seconds that a device may lag behind the game.</summary>
    private const float MostBehind = 1;

    /// <summary>Whether the clip began while all others were paused.</summary>
    public bool BeganUnheard { get; init; }

    public bool Ended { get; private set; }

    /// <summary>Seconds since the clip began; negative before its delay is over.</summary>
    public double Age => _time;
    public float Loudness => Ended ? 0 : Gain * _fade;

    public void Stop(float fadeSeconds)
    {
        if (fadeSeconds <= 0)
            Ended = true;
        else if (_fadeSeconds <= 0)
            _fadeSeconds = fadeSeconds;
    }

    /// <param name="listened">Whether a device plays the sound: it has to reach the end too, or a long frame would cut off what began in it.</param>
    public void Move(float seconds, bool listened)
    {
        if (_fadeSeconds > 0 && (_fade = Math.Max(0, _fade - seconds / _fadeSeconds)) == 0)
            Ended = true;
        _time += _time < 0 ? seconds : seconds * Math.Max(0, Pitch);
        // The times of many frames add up to a little less than they should, so the end comes slightly early.
        if (!Loop && _time >= Clip.Length - 1e-5 && (!listened || Played || _time >= Clip.Length + MostBehind))
            Ended = true;
    }
}

/// <summary>Mixes all sounds of a world. A device asks for the samples on its own thread.</summary>
internal sealed class Mixer : IPhased
{
    private readonly List<Voice> _voices = [];
    private volatile Voice[] _heard = [];
    private bool _changed;
    private volatile bool _listened;

    public Phase Phase => Phase.Sound;
    public volatile bool Paused;

    /// <summary>Whether a speaker plays the sounds.</summary>
    public bool IsHeard => _listened;

    /// <summary>How loud the echo of short sounds is. Looping sounds have none.</summary>
    public volatile float Echo;
    private readonly Dictionary<int, Echo> _rooms = [];
    private float[] _echoed = [];

    /// <summary>Raised in each frame after the clocks have moved.</summary>
    public event Action? Moved;

    public Voice Play(AudioClip clip, float gain, float pitch, bool loop, float delay)
    {
        var voice = new Voice(clip, gain, pitch, loop, delay) { BeganUnheard = Paused };
        _voices.Add(voice);
        _changed = true;
        return voice;
    }

    public void Step()
    {
        bool paused = Paused;
        // Clips that began while the others were paused play on: the game may run meanwhile, and everything would otherwise be heard at once afterwards.
        foreach (var voice in _voices)
            if (!paused || voice.BeganUnheard)
                voice.Move(Clock.RealDelta, _listened && !paused);
        _changed |= _voices.RemoveAll(static v => v.Ended) > 0;
        if (_changed)
            _heard = [.. _voices];
        _changed = false;
        Moved?.Invoke();
    }

    /// <summary>Fills the buffer with samples for the left and the right ear in turn.</summary>
    public void Mix(Span<float> buffer, int rate)
    {
        buffer.Clear();
        _listened = true;
        if (Paused)
            return;
        float loudness = Echo;
        if (_echoed.Length < buffer.Length / 2)
            _echoed = new float[buffer.Length / 2];
        Array.Clear(_echoed);
        foreach (var voice in _heard)
        {
            if (!voice.Clip.IsReady())
                continue;
            bool echoes = loudness > 0 && !voice.Loop;
            var samples = voice.Clip.Samples;
            if (samples.Length == 0)
            {
                voice.Played = true;
                continue;
            }
            double step = Math.Max(0, voice.Pitch) * voice.Clip.Rate / rate, at = voice.Sample;
            // A change of loudness is spread over the buffer, because a sudden one would crackle.
            float to = voice.Loudness, gain = voice.Heard < 0 ? to : voice.Heard, change = (to - gain) / Math.Max(1, buffer.Length / 2);
            for (int i = 0; i + 1 < buffer.Length; i += 2, gain += change)
            {
                if (at >= samples.Length)
                {
                    if (!voice.Loop)
                    {
                        voice.Played = true;
                        break;
                    }
                    at %= samples.Length;
                }
                if (at >= 0)
                {
                    int first = (int)at;
                    float a = samples[first], b = first + 1 < samples.Length ? samples[first + 1] : voice.Loop ? samples[0] : 0;
                    float s = (a + (b - a) * (float)(at - first)) * gain / short.MaxValue;
                    buffer[i] += s;
                    buffer[i + 1] += s;
                    if (echoes)
                        _echoed[i / 2] += s;
                    at += step;
                }
                else
                    at += voice.Clip.Rate / (double)rate;
            }
            (voice.Sample, voice.Heard) = (at, to);
        }
        if (loudness > 0)
        {
            if (!_rooms.TryGetValue(rate, out var room))
                _rooms[rate] = room = new Echo(rate);
            for (int i = 0; i + 1 < buffer.Length; i += 2)
            {
                float back = room.Next(_echoed[i / 2]) * loudness;
                buffer[i] += back;
                buffer[i + 1] += back;
            }
        }
        // Samples that are too loud are bent smoothly instead of being cut off.
        for (int i = 0; i < buffer.Length; i++)
            if (buffer[i] is > 0.7f or < -0.7f)
                buffer[i] = MathF.CopySign(0.7f + 0.3f * MathF.Tanh((MathF.Abs(buffer[i]) - 0.7f) / 0.3f), buffer[i]);
    }
}
