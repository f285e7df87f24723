namespace Engine;

/// <summary>One channel of samples from -1 to 1, so many a second.</summary>
public sealed class AudioClip(float[] samples, int rate) : Asset
{
    public ReadOnlySpan<float> Samples => samples;
    internal int Rate => rate;

    /// <summary>Seconds.</summary>
    public float Length => samples.Length / (float)rate;
}

/// <summary>Plays a clip until its end, or until the source is disabled.</summary>
public sealed class AudioSource : Behaviour
{
    Voice? voice;

    public AudioClip? Clip { get; set; }
    public float Volume { get; set { field = value; voice?.Gain = value; } } = 1;

    /// <summary>2 plays twice as fast and an octave higher.</summary>
    public float Pitch { get; set { field = value; voice?.Pitch = value; } } = 1;
    public bool Loop { get; set { field = value; voice?.Loop = value; } }

    /// <summary>Also before the delay is over.</summary>
    public bool Playing => voice is { Ended: false };

    /// <summary>From the beginning, whatever it plays now.</summary>
    public void Play(float delay = 0)
    {
        Stop();
        if (Clip != null && ActiveAndEnabled)
            voice = SceneObject.World.Part<Mixer>().Play(Clip!, Volume, Pitch, Loop, delay);
    }

    public void Stop()
    {
        voice?.Stop(0);
        voice = null;
    }

    internal override void EngineDisabled() => Stop();
}

/// <summary>Where one hears from. Sounds have no place yet, so that it may be anywhere.</summary>
public sealed class AudioListener : Behaviour;
