using Engine;

namespace KalnClient;

/// <summary>The sound of an event in the game: an event of the sound banks, and additional sounds of the engine.</summary>
public sealed class SoundEvent : Asset
{
    /// <summary>The name of the event in the banks.</summary>
    public string? wwiseEvent;
    public List<SoundContainer> soundContainers = [];

    public bool ContainsAudioSource(AudioSource source) =>
        soundContainers.Exists(container => container.sounds.Exists(it => it.sound?.Get<AudioSource>() != null && it.sound.Name == source.SceneObject.Name));

    /// <summary>Several sounds, of which either all or a random one is played.</summary>
    public sealed class SoundContainer
    {
        /// <summary>The least time in milliseconds between two plays.</summary>
        public int gate;
        public bool random;
        public int randomDontRepeatLastCount;
        public List<Sound> sounds = [];
    }

    /// <summary>Times are in milliseconds.</summary>
    public sealed class Sound
    {
        /// <summary>A template with an audio source.</summary>
        public SceneObject? sound;
        public SoundCategory category;
        public int fadeInTime, fadeOutTime, delayMin, delayMax;
        public float chance = 1, volumeScaleMin = 1, volumeScaleMax = 1, pitchMin = 1, pitchMax = 1;
        public bool disabled;
        private bool _isInitialized;

        /// <summary>Whether the sound is repeated. This can only be switched off for a sound that is made for it.</summary>
        public bool Looping
        {
            get
            {
                if (_isInitialized) return false;
                var isLooping = sound?.Get<AudioSource>()?.Loop == true;
                _isInitialized = !isLooping;
                return isLooping;
            }
        }
    }
}

/// <summary>A continuous sound with the event that ends it.</summary>
public sealed class StoppableSound
{
    /// <summary>Events of the banks. If there is none for the end, the sound fades out quickly.</summary>
    public string? play, stop;

    /// <summary>Creates music, which ends gently.</summary>
    public static StoppableSound Music(string name) => new() { play = name, stop = Art.SoundList.Stop(name) };
}

public enum SoundCategory { Effect = 0, Music = 1, Ambience = 2 }

/// <summary>A part of the game, which determines the available sounds and the volume of the music.</summary>
public enum SoundContext
{
    Splash = 0,
    Always = 1,
    Shop = 2,
    SummonPopup = 3,
    SummonSequence = 4,
    Collection = 5,
    Quest = 6,
    Campaign = 7,
    GuildBoss = 8,
    Battle = 9,
    ChestOpening = 10,
    HeroDetails = 11,
    Guilds = 12,
    Loading = 13,
    Popup = 14,
    ActiveBattle = 15,
    DialoguePopup = 16,
    HeroSequence = 17,
    Home = 18,
    PowerLevelUp = 19,
    OnslaughtBattle = 20,
    SeasonEnd = 21,
    SalvageRunBattle = 22,
    LegendaryEventBattle = 23,
    GuildWarsWarView = 24,
}
