namespace Engine;

public sealed class AudioClip(float[] samples, int rate) : Asset
{
    internal float[] Samples => samples;
    internal int Rate => rate;

    /// <summary>Seconds.</summary>
    public float Length => throw Missing.Member();
}

public sealed class AudioSource : Behaviour
{
    public AudioClip? Clip { get => throw Missing.Member(); set => throw Missing.Member(); }
    public float Volume { get => throw Missing.Member(); set => throw Missing.Member(); }
    public float Pitch { get => throw Missing.Member(); set => throw Missing.Member(); }
    public bool Loop { get => throw Missing.Member(); set => throw Missing.Member(); }
    public bool Playing => throw Missing.Member();
    public void Play(float delay = 0) => throw Missing.Member();
    public void Stop() => throw Missing.Member();
}

public sealed class AudioListener : Behaviour;
