/*
 * Clones template objects with audio sources to play the engine sounds of a SoundEvent, and fades
 * and destroys them. The play methods go through PlayContainers, which applies the gate and the
 * random choice per container, and Create, which makes the clone and tags it with AudioSourceInfo.
 * Music and looping effects are also kept in lists. A fade-in runs only while its sound is in its
 * list, so removing it there leaves the volume to the fade-out. Other sounds are found again by
 * their tag, and DestroyWhenAudioNotPlaying removes them when they end.
 */
using System.Collections;
using Engine;

namespace KalnClient;

/// <summary>Links a sound of the engine to its event.</summary>
public sealed class AudioSourceInfo : Behaviour
{
    /// <summary>In milliseconds.</summary>
    public int fadeOutTime;
    public SoundCategory category;
    public SoundEvent? soundEventRef;
}

public sealed class SoundCategoryWrapper : Behaviour { public SoundCategory category; }

/// <summary>Destroys a sound that has ended.</summary>
public sealed class DestroyWhenAudioNotPlaying : Behaviour
{
    private AudioSource? _source;

    protected override void OnCreated() => _source = Get<AudioSource>();

    protected override void OnFrame()
    {
        if (_source is { Playing: false }) Destroy(SceneObject);
    }
}

/// <summary>Plays the additional sounds of an event that don't come from its bank. It varies them, and limits how often they are played.</summary>
public sealed class SoundManager : Behaviour
{
    private const float LongestFade = 2;
    private const int MostDraws = 15;

    private readonly List<PlayingSoundContainer> _playingSoundEvents = [];
    private readonly List<CreatedSound> _playingMusic = [], _playingLoopingSfx = [];

    /// <summary>The parent of sounds without another one.</summary>
    public SceneObject? soundsContainer;
    public SoundSetup? soundSetup;
    internal Random Dice = Random.Shared;

    public sealed record CreatedSound(SoundEvent.Sound sound, SceneObject soundEffect);

    private sealed class PlayingSoundContainer(SoundEvent soundEvent, int containerId)
    {
        public readonly SoundEvent SoundEvent = soundEvent;
        public readonly int containerId = containerId;
        public readonly RandomList randomList = new();
        public float lastStartedTime = float.NegativeInfinity;
    }

    /// <summary>Remembers the last random choice, so that it isn't repeated at once.</summary>
    private sealed class RandomList
    {
        private readonly List<int> _usedItems = [];

        public int GetRandomFreeItem(int numItems, int numUsedItems, Random dice)
        {
            // If as many items are to be avoided as there are, none would stay free, so the draw
            // is then made without memory.
            if (numUsedItems <= 0 || numUsedItems >= numItems) return dice.Next(numItems);
            for (var i = 0; i < MostDraws; i++)
                if (dice.Next(numItems) is var item && !_usedItems.Contains(item)) return item;
            // After 15 draws that all hit used items the first one is taken, even if it was played
            // lately.
            return 0;
        }

        /// <summary>
        /// With 2 items to remember, [3, 1] becomes [1, 4] after item 4, so 3 can be drawn again.
        /// </summary>
        public void AddItem(int item, int numUsedItems)
        {
            if (numUsedItems <= 0) return;
            while (_usedItems.Count >= numUsedItems) _usedItems.RemoveAt(0);
            if (!_usedItems.Contains(item)) _usedItems.Add(item);
        }
    }

    public void Init(SoundSetup soundSetup) => this.soundSetup = soundSetup;

    /// <param name="parentTransform">The object from which the sound comes.</param>
    /// <param name="followParent">Whether the sound moves with the object. If not, it stays at its place.</param>
    public void PlaySoundEvent(SoundEvent? soundEvent, List<SceneObject>? createdSoundObjects = null, Transform? parentTransform = null, bool followParent = false)
    {
        foreach (var created in PlayContainers(soundEvent, parentTransform, followParent))
        {
            createdSoundObjects?.Add(created.soundEffect);
            if (!created.sound.Looping) continue;
            _playingLoopingSfx.Add(created);
            FadeIn(created, _playingLoopingSfx);
        }
    }

    public void PlayMusic(SoundEvent? soundEvent)
    {
        // Has to come first, as it would otherwise also stop the new music, which is added to the
        // same list. The old music fades out while the new one starts.
        StopPlaying(SoundCategory.Music);
        PlayMusicInternal(soundEvent, _playingMusic);
    }

    /// <summary>Plays music in addition to the present one.</summary>
    /// <param name="sounds">Gets the sounds that were started.</param>
    public void PlayMusicInternal(SoundEvent? soundEvent, List<CreatedSound> sounds)
    {
        foreach (var created in PlayContainers(soundEvent, null, false))
        {
            sounds.Add(created);
            FadeIn(created, sounds);
        }
    }

    public void PlayAmbience(SoundEvent? ambience)
    {
        // Finds the old ambience by the category of its sounds, so the sounds of an ambience event
        // need the category Ambience to be replaced here.
        StopPlaying(SoundCategory.Ambience);
        PlaySoundEvent(ambience);
    }

    public void StopPlaying(SoundCategory category)
    {
        if (category != SoundCategory.Music)
        {
            foreach (var source in Sources().Where(it => it.Get<AudioSourceInfo>()?.category == category)) FadeOut(source);
            return;
        }
        foreach (var music in _playingMusic.Where(it => it.sound.category == SoundCategory.Music)) FadeOut(music);
        _playingMusic.RemoveAll(it => it.sound.category == SoundCategory.Music);
    }

    public void StopEffects() => StopPlaying(SoundCategory.Effect);

    public void StopSoundEvent(SoundEvent? soundEvent)
    {
        // Loops are matched by the sound itself, others by the event in their tag. A null event
        // has no sounds, so nothing happens.
        foreach (var sound in soundEvent?.soundContainers.SelectMany(it => it.sounds) ?? [])
            if (sound.Looping)
            {
                foreach (var playing in _playingLoopingSfx.Where(it => it.sound == sound)) FadeOut(playing);
                _playingLoopingSfx.RemoveAll(it => it.sound == sound);
            }
            else
                foreach (var source in Sources().Where(it => it.Get<AudioSourceInfo>()?.soundEventRef == soundEvent)) FadeOut(source);
    }

    public void StopAudioSource(AudioSource source) => FadeOut(source);

    public bool IsLoopingSfxPlaying(SoundEvent soundEvent) =>
        _playingLoopingSfx.Exists(it => it.soundEffect != null && it.soundEffect.Get<AudioSourceInfo>()?.soundEventRef?.Name == soundEvent.Name);

    /// <summary>
    /// A loop can be destroyed from outside, such as together with the object it follows. Its entry
    /// has to go, because Create refuses a loop that is still listed.
    /// </summary>
    protected override void OnFrame() => _playingLoopingSfx.RemoveAll(static it => it.soundEffect == null);

    private AudioSource[] Sources() => (soundsContainer ?? SceneObject).GetInChildren<AudioSource>();

    private List<CreatedSound> PlayContainers(SoundEvent? soundEvent, Transform? parent, bool followParent)
    {
        List<CreatedSound> created = [];
        for (var i = 0; i < (soundEvent?.soundContainers.Count ?? 0); i++)
        {
            var container = soundEvent!.soundContainers[i];
            if (container.sounds.Count == 0) continue;
            // Each container of an event has its own record, so its gate and its random memory
            // don't affect the others.
            var playing = _playingSoundEvents.Find(it => it.SoundEvent == soundEvent && it.containerId == i);
            if (playing == null) _playingSoundEvents.Add(playing = new(soundEvent, i));
            // With a gate of 300 and a scale of 1, a play at 9.8 blocks the next one up to 10.1.
            // The first play passes, because its last time is negative infinity.
            if (container.gate >= 1 && Clock.Now <= playing.lastStartedTime + container.gate / 1000f * Clock.Scale) continue;
            if (container.random)
            {
                var item = playing.randomList.GetRandomFreeItem(container.sounds.Count, container.randomDontRepeatLastCount, Dice);
                // A choice is remembered only if it was played, so a sound that failed its chance
                // can be drawn again at once.
                if (Play(container.sounds[item])) playing.randomList.AddItem(item, container.randomDontRepeatLastCount);
            }
            else
                foreach (var sound in container.sounds) Play(sound);

            bool Play(SoundEvent.Sound sound)
            {
                if (Create(sound, soundEvent, parent, followParent) is not { } it) return false;
                playing.lastStartedTime = Clock.Now;
                created.Add(new(sound, it));
                return true;
            }
        }
        return created;
    }

    private SceneObject? Create(SoundEvent.Sound sound, SoundEvent soundEvent, Transform? parent, bool followParent)
    {
        // NextSingle is below 1, so a chance of 1 always passes and 0 never does. A loop isn't
        // started twice, and it is recognized by the name of its template.
        if (sound.sound == null || sound.disabled || Dice.NextSingle() >= sound.chance || _playingLoopingSfx.Exists(it => it.sound.sound?.Name == sound.sound.Name)) return null;
        var home = (soundsContainer ?? SceneObject).Transform;
        // A sound that doesn't follow its parent is put into the container and only takes over the
        // parent's present position below.
        var it = EngineObject.Clone(sound.sound, followParent ? parent ?? home : home);
        it.Name = $"{sound.sound.Name} - {soundEvent.Name}{(parent == null ? "" : $" - {parent.SceneObject.Name}")}";
        if (parent != null && !followParent) it.Transform.Position = parent.Position;
        var info = it.Add<AudioSourceInfo>();
        (info.fadeOutTime, info.category, info.soundEventRef) = (sound.fadeOutTime == 0 ? soundSetup?.defaultFadeOutTime ?? 0 : sound.fadeOutTime, sound.category, soundEvent);
        it.Add<SoundCategoryWrapper>().category = sound.category;
        if (it.Get<AudioSource>() is not { } source) return it;
        source.Volume *= sound.volumeScaleMin;
        source.Pitch *= sound.pitchMin + Dice.NextSingle() * (sound.pitchMax - sound.pitchMin);
        source.Play(sound.delayMin / 1000f);
        if (!source.Loop) it.Add<DestroyWhenAudioNotPlaying>();
        return it;
    }

    /// <summary>
    /// 500 ms give 0.5 at a scale of 1 and 1 at a scale of 2, while 5000 ms are first cut to 2
    /// seconds.
    /// </summary>
    private static float FadeTime(int milliseconds) => Clock.Scale * MathF.Min(milliseconds / 1000f, LongestFade);

    /// <param name="sounds">The list to which the sound belongs. The fade ends when the sound is removed from it.</param>
    private void FadeIn(CreatedSound created, List<CreatedSound> sounds)
    {
        if (FadeTime(created.sound.fadeInTime) is var time && (time <= 0 || created.soundEffect.Get<AudioSource>() is null)) return;
        Run(Steps(created.soundEffect.Get<AudioSource>()!));

        IEnumerator Steps(AudioSource source)
        {
            // This is the volume after Create has scaled it, so it has to be read before it is set
            // to 0.
            var volume = source.Volume;
            source.Volume = 0;
            // Waits as long as Create told the source to wait, or the fade would pass before
            // anything is heard.
            yield return new WaitSeconds(Clock.Scale * created.sound.delayMin / 1000f);
            for (var level = 0f; level < 1 && source != null && sounds.Contains(created);)
            {
                level = MathF.Min(1, level + Clock.Delta / time);
                source.Volume = level * volume;
                yield return null;
            }
        }
    }

    private void FadeOut(CreatedSound created)
    {
        if (created.soundEffect == null) return;
        // Uses the time of the sound itself without the default of the setup, so 0 ends it at
        // once.
        if (created.soundEffect.Get<AudioSource>() is { } source && created.sound.fadeOutTime > 0) Run(FadeOut(source, created.sound.fadeOutTime, isRemoved: true));
        else Destroy(created.soundEffect);
    }

    private void FadeOut(AudioSource source)
    {
        // Leaving the list ends the fade-in and lets Create start the same loop again while this
        // one still fades.
        if (source.Loop) _playingLoopingSfx.RemoveAll(it => it.soundEffect == source.SceneObject);
        Run(FadeOut(source, source.Get<AudioSourceInfo>()?.fadeOutTime ?? 0, source.Loop));
    }

    /// <param name="isRemoved">Whether the sound is destroyed at the end. Other sounds are destroyed when they end by themselves.</param>
    private static IEnumerator FadeOut(AudioSource source, int milliseconds, bool isRemoved)
    {
        // Starts at the present volume, so a sound that is stopped during its fade-in doesn't
        // jump.
        var (time, volume) = (FadeTime(milliseconds), source.Volume);
        for (var level = 1f; level > 0 && source != null;)
        {
            level = time > 0 ? level - Clock.Delta / time : 0;
            source.Volume = MathF.Max(0, level) * volume;
            yield return null;
        }
        if (isRemoved && source != null) Destroy(source.SceneObject);
    }
}
