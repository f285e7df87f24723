using Engine;

namespace KalnClient;

/// <summary>A sound that an ability's visuals play by name.</summary>
public sealed class AbilitySoundEvent(string eventName, SoundEvent? sound)
{
    public string EventName = eventName;
    public SoundEvent? Sound = sound;
}

/// <summary>What an ability sounds like.</summary>
public sealed class AbilitySoundConfig(List<AbilitySoundEvent>? soundEvents)
{
    internal SoundEvent? _onExecute;

    public IReadOnlyList<AbilitySoundEvent>? SoundEvents => soundEvents;

    public void OnExecute() => Play(_onExecute);

    /// <summary>Several sounds may have one name.</summary>
    public void PlaySoundEvent(string eventName)
    {
        foreach (var entry in soundEvents ?? [])
            if (entry.EventName == eventName) Play(entry.Sound);
    }

    private static void Play(SoundEvent? sound)
    {
        if (sound != null) SoundPlayer.Instance?.PlaySfx(sound);
    }
}
