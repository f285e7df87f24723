namespace Engine;

/// <summary>Sound on one channel: samples from -1 to 1, at a rate of so many a second.</summary>
/// <param name="make">Makes the samples. It is called when they are first needed, because it may take long and nobody needs them without a speaker.</param>
public sealed class AudioClip(int count, int rate, Func<float[]> make) : Asset
{
    /// <summary>Kept as 16 bits each: music is long, and this takes half the memory and sounds the same.</summary>
    private readonly Lazy<short[]> _samples = new(() => Array.ConvertAll(make(), static s => (short)MathF.Round(Math.Clamp(s, -1, 1) * short.MaxValue)));
    private Task? _making;

    public AudioClip(float[] samples, int rate) : this(samples.Length, rate, () => samples) => Finish();

    /// <summary>The samples, where <see cref="short.MaxValue"/> is full loudness.</summary>
    internal ReadOnlySpan<short> Samples => _samples.Value;
    internal int Rate => rate;

    /// <summary>Whether the samples are ready. If not, they are made on another thread, and the caller asks again later.</summary>
    internal bool IsReady()
    {
        if (!_samples.IsValueCreated) _making ??= Task.Run(Finish);
        return _samples.IsValueCreated;
    }

    /// <summary>Returns when the samples are ready.</summary>
    internal void Finish() => _ = _samples.Value;

    public float[] Read() => Array.ConvertAll(_samples.Value, static s => s / (float)short.MaxValue);

    /// <summary>The length in seconds.</summary>
    public float Length => count / (float)rate;
}

/// <summary>Plays a clip until its end, or until the source is disabled.</summary>
public sealed class AudioSource : Behaviour
{
    private Voice? _voice;

    public AudioClip? Clip { get; set; }
    public float Volume { get; set { field = value; _voice?.Gain = value; } } = 1;

    /// <summary>A factor for speed and pitch: 2 plays twice as fast and an octave higher.</summary>
    public float Pitch { get; set { field = value; _voice?.Pitch = value; } } = 1;
    public bool Loop { get; set { field = value; _voice?.Loop = value; } }

    /// <summary>Whether the clip plays, or will after its delay.</summary>
    public bool Playing => _voice is { Ended: false };

    /// <summary>Plays the clip from the beginning, even if it is playing now.</summary>
    public void Play(float delay = 0)
    {
        Stop();
        if (Clip != null && ActiveAndEnabled)
            _voice = SceneObject.World.Part<Mixer>().Play(Clip, Volume, Pitch, Loop, delay);
    }

    public void Stop()
    {
        _voice?.Stop(0);
        _voice = null;
    }

    internal override void EngineDisabled() => Stop();
}
