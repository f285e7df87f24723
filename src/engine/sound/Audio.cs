namespace Engine;

/// <summary>One channel of samples from -1 to 1, so many a second.</summary>
/// <param name="make">Called when somebody first hears or reads them: it may take long, and where there is no speaker nobody does.</param>
public sealed class AudioClip(int count, int rate, Func<float[]> make) : Asset
{
    /// <summary>Music is long: this takes half the memory, and sounds the same.</summary>
    private readonly Lazy<short[]> _samples = new(() => Array.ConvertAll(make(), static s => (short)MathF.Round(Math.Clamp(s, -1, 1) * short.MaxValue)));
    private Task? _making;

    public AudioClip(float[] samples, int rate) : this(samples.Length, rate, () => samples) => Finish();

    /// <summary>Of full loudness <see cref="short.MaxValue"/>.</summary>
    internal ReadOnlySpan<short> Samples => _samples.Value;
    internal int Rate => rate;

    /// <summary>Whoever cannot wait asks again later.</summary>
    internal bool IsReady()
    {
        if (!_samples.IsValueCreated) _making ??= Task.Run(Finish);
        return _samples.IsValueCreated;
    }

    /// <summary>Waits for the samples.</summary>
    internal void Finish() => _ = _samples.Value;

    public float[] Read() => Array.ConvertAll(_samples.Value, static s => s / (float)short.MaxValue);

    /// <summary>Seconds.</summary>
    public float Length => count / (float)rate;
}

/// <summary>Plays a clip until its end, or until the source is disabled.</summary>
public sealed class AudioSource : Behaviour
{
    private Voice? _voice;

    public AudioClip? Clip { get; set; }
    public float Volume { get; set { field = value; _voice?.Gain = value; } } = 1;

    /// <summary>2 plays twice as fast and an octave higher.</summary>
    public float Pitch { get; set { field = value; _voice?.Pitch = value; } } = 1;
    public bool Loop { get; set { field = value; _voice?.Loop = value; } }

    /// <summary>Also before the delay is over.</summary>
    public bool Playing => _voice is { Ended: false };

    /// <summary>From the beginning, whatever it plays now.</summary>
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
