using Engine;

namespace KalnClient;

/// <summary>One moment that sounds: an event of the sound banks, and what the engine plays besides.</summary>
public sealed class SoundEvent : Asset
{
    /// <summary>By its name in the banks.</summary>
    public string? wwiseEvent;
    public List<SoundContainer> soundContainers = [];

    public bool ContainsAudioSource(AudioSource source) =>
        soundContainers.Exists(container => container.sounds.Exists(it => it.sound?.Get<AudioSource>() != null && it.sound.Name == source.SceneObject.Name));

    /// <summary>Sounds of which all are played, or one by chance.</summary>
    public sealed class SoundContainer
    {
        /// <summary>Milliseconds from one time to the next.</summary>
        public int gate;
        public bool random;
        public int randomDontRepeatLastCount;
        public List<Sound> sounds = [];
    }

    /// <summary>Times are milliseconds.</summary>
    public sealed class Sound
    {
        /// <summary>A template with an audio source.</summary>
        public SceneObject? sound;
        public SoundCategory category;
        public int fadeInTime, fadeOutTime, delayMin, delayMax;
        public float chance = 1, volumeScaleMin = 1, volumeScaleMax = 1, pitchMin = 1, pitchMax = 1;
        public bool disabled;
        private bool _isInitialized;

        /// <summary>Whoever does not loop never will; a loop can be switched off.</summary>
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

/// <summary>A sound that lasts, and what ends it.</summary>
public sealed class StoppableSound
{
    /// <summary>Events of the banks. Without one that ends it, it fades quickly.</summary>
    public string? play, stop;

    /// <summary>Music comes to its end gently.</summary>
    public static StoppableSound Music(string name) => new() { play = name, stop = Art.SoundList.Stop(name) };
}

public enum SoundCategory { Effect = 0, Music = 1, Ambience = 2 }

/// <summary>A part of the game, which decides what can be heard and how loud the music is.</summary>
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
