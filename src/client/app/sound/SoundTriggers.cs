using Engine;

namespace KalnClient;

#pragma warning disable CS0649 // set by whoever builds the objects

/// <summary>Plays a sound when an object appears or disappears.</summary>
public sealed class PlaySoundEffect : Behaviour
{
    public StoppableSound Sound = new();
    public bool PlayOnStart = true, PlayOnEnable, PlayOnDisable, PlayOnDestroy, StopOnDisable, StopOnDestroy;

    public void PlaySoundManually() => Play(false);

    protected override void OnStarted()
    {
        if (PlayOnStart) Play(false);
    }

    protected override void OnEnabled()
    {
        if (PlayOnEnable) Play(false);
    }

    protected override void OnDisabled()
    {
        if (PlayOnDisable) Play(false);
        if (StopOnDisable) SoundPlayer.Instance?.StopSound(Sound, false);
    }

    protected override void OnDestroyed()
    {
        if (Globals.ApplicationQuit) return;
        // The sounds may have been destroyed with their parent.
        if (PlayOnDestroy) Play(true);
        if (StopOnDestroy) SoundPlayer.Instance?.StopSound(Sound, true);
    }

    private void Play(bool validateBankLoaded) => SoundPlayer.Instance?.PlaySfx(Sound, null, validateBankLoaded);
}

/// <summary>Plays a sound whenever new particles appear.</summary>
public sealed class PlaySoundEffectOnParticleEmit : Behaviour
{
    public string soundEffect = "";
    public ParticleSystem? ParticleSystem;
    private int _previousParticleCount;

    public void Play() => SoundPlayer.Instance?.PlaySfx(soundEffect);

    protected override void OnFrame()
    {
        var count = ParticleSystem?.Count ?? 0;
        if (count > _previousParticleCount) Play();
        _previousParticleCount = count;
    }
}

/// <summary>Plays a greeting once, as soon as the sounds are ready.</summary>
public sealed class PlaySplashJingle : Behaviour
{
    public SoundEvent splashJingle = new() { Name = "splashJingle", wwiseEvent = "splashJingle" };
    private bool _done;

    protected override void OnFrame()
    {
        if (_done || !SoundPlayer.IsReady()) return;
        _done = true;
        SoundPlayer.Instance!.PlayStinger(splashJingle);
    }
}

/// <summary>Plays an event when its object appears or disappears.</summary>
public sealed class GameObjectTriggeredPlaySoundEffect : Behaviour
{
    public SoundEvent? SoundEvent;
    public bool PlayOnStart = true, PlayOnEnable, PlayOnDisable, PlayOnDestroy;

    protected override void OnStarted() => Play(PlayOnStart);
    protected override void OnEnabled() => Play(PlayOnEnable);
    protected override void OnDisabled() => Play(PlayOnDisable);
    protected override void OnDestroyed() => Play(PlayOnDestroy && !Globals.ApplicationQuit);

    private void Play(bool isWanted)
    {
        if (isWanted) SoundPlayer.Instance?.PlaySfx(SoundEvent);
    }
}

/// <summary>Plays an event whenever new particles appear, but not too often.</summary>
public sealed class ParticleSystemTriggeredPlaySoundEffect : Behaviour
{
    public ParticleSystem[]? ParticleSystemObjects;
    public SoundEvent? SoundEvent;

    /// <summary>In seconds.</summary>
    public float CoolDown;
    private int _particleCount;
    private float _playbackTimer;

    public void PlayParticleSound() => SoundPlayer.Instance?.PlaySfx(SoundEvent);

    public int NumberOfParticles()
    {
        var count = 0;
        foreach (var particles in ParticleSystemObjects ?? []) count += particles.Count;
        return count;
    }

    protected override void OnFrame()
    {
        var count = NumberOfParticles();
        if (_playbackTimer > 0) _playbackTimer -= Clock.Delta;
        if (count > _particleCount && _playbackTimer <= 0)
        {
            PlayParticleSound();
            _playbackTimer = CoolDown;
        }
        _particleCount = count;
    }
}

/// <summary>Plays a sound when a figure is turned quickly by a finger. The component belongs below the figure's back.</summary>
public sealed class HDSRotationSoundEvent : Behaviour
{
    public SoundEvent? SoundEvent;
    public float PlaybackTreshold, CooldownTime;
    private Transform? _moveTransform;
    /// <summary>The share of a turn at which the sound is played. It starts with half a turn.</summary>
    private float _currentRotation = 1;
    private float _playbackTimer;

    public void PlaySoundOnRotation() => SoundPlayer.Instance?.PlaySfx(SoundEvent);

    protected override void OnStarted() => _moveTransform = Transform.Parent;

    protected override void OnFrame()
    {
        if (_playbackTimer > 0) _playbackTimer -= Clock.Delta;
        if (_moveTransform == null || Clock.Delta <= 0) return;
        var rotation = _moveTransform.Rotation.Y;
        var speed = MathF.Abs(_currentRotation - rotation) / Clock.Delta * 10;
        if (speed > PlaybackTreshold && _playbackTimer <= 0)
        {
            PlaySoundOnRotation();
            KalnViewLogger.Log($"current - new rotation / time.DeltaTime = {speed}", KalnCore.LogTopic.Audio, KalnCore.LogLevel.Info);
            _playbackTimer = CooldownTime;
        }
        _currentRotation = rotation;
    }
}

/// <summary>Plays a sound at an event of an animation.</summary>
public sealed class PlayAnimationSoundEvent : Behaviour
{
    public SoundEvent? PlayAnimationSound, StopAnimationSound;

    public void PlaySoundOnAnimation() => SoundPlayer.Instance?.PlaySfx(PlayAnimationSound);

    public void StopSoundOnAnimation()
    {
        SoundPlayer.Instance?.PlaySfx(StopAnimationSound);
        SoundPlayer.Instance?.StopSoundEvent(PlayAnimationSound);
    }
}

public sealed record MetaSoundComponent(string name, SoundEvent sound);

/// <summary>Plays sounds at events of an animation that name them.</summary>
public sealed class MetaAnimationSounds : Behaviour
{
    public List<MetaSoundComponent> sounds = [];

    /// <summary>Plays the sounds with this name, of which there can be several.</summary>
    public void PlayMetaSound(string name)
    {
        foreach (var it in sounds)
            if (it.name == name) SoundPlayer.Instance?.PlaySfx(it.sound);
    }
}

/// <summary>Plays the sounds of offers while these are visible.</summary>
public sealed class ShopSoundHandler : Behaviour
{
    /// <summary>Shares of the window's height, measured from the bottom.</summary>
    public float min = 0.1f, max = 1, falloffRange = 0.3f;

    private readonly List<AudioSourceWrapper> _loopingOfferSounds = [];
    private ShopState _state;

    private enum ShopState { Normal = 0, PlayingPreview = 1, Popup = 2 }
    private sealed record AudioSourceWrapper(AudioSource source, float originalVolume);

    public void OnAbilityPreviewStart() => _state = ShopState.PlayingPreview;
    public void OnAbilityPreviewEnd() => _state = ShopState.Normal;
    public void OnPopupShow() => _state = ShopState.Popup;
    public void OnPopupHide() => _state = ShopState.Normal;

    /// <summary>Updates the list, because offers appear and disappear while the page is open.</summary>
    public void Refresh()
    {
        _loopingOfferSounds.RemoveAll(static it => it.source == null);
        foreach (var source in GetInChildren<AudioSource>(true))
            if (!_loopingOfferSounds.Exists(it => it.source == source)) _loopingOfferSounds.Add(new(source, source.Volume));
    }

    protected override void OnStarted() => Refresh();

    protected override void OnFrame()
    {
        var loudness = SoundPlayer.Instance?.EffectLoudness ?? 0;
        foreach (var (source, volume) in _loopingOfferSounds)
        {
            if (source == null) continue;
            if (_state != ShopState.Normal && source.Playing)
            {
                source.Volume = 0;
                continue;
            }
            var height = GetHeight(source);
            source.Volume = GetLevel(height) * loudness * volume;
            if (!IsInSight(height)) source.Stop();
            else if (!source.Playing) source.Play();
        }
    }

    private bool IsInSight(float height) => height >= min && height <= max;

    /// <summary>The height of an offer; one that has returned to the pool is on no canvas.</summary>
    private static float GetHeight(AudioSource source) => source.Transform is RectTransform place && place.SceneObject.GetInParents<Canvas>(true) != null ? 1 - place.OnScreen().Center.Y / Display.Size.Y : 0;

    internal float GetLevel(float height)
    {
        if (!IsInSight(height)) return 0;
        if (height < min + falloffRange) return (height - min) / falloffRange;
        return height > max - falloffRange ? 1 - (height - (max - falloffRange)) / falloffRange : 1;
    }
}
