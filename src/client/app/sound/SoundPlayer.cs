using Engine;
using KalnCore;
using KalnMeta;
using static KalnClient.WwiseSoundManager;

namespace KalnClient;

/// <summary>Plays all sounds. There is a method for each event in the game. The sounds are in the banks in content/audio, which are loaded for the present part of the game.</summary>
public sealed partial class SoundPlayer : Behaviour
{
    public const string HOME_SCREEN_AMBIENCE_ID = "home_screen_01";
    private const float MaxSoundPossible = 0, MinSoundPossible = -80;
    private const int FadeMs = 100;
    private const float DebugStep = 0.1f;

    private readonly List<KalnBasePopup> _showingPopups = [];
    private Dictionary<ButtonSoundGlobalConfigType, ButtonSoundConfig> _buttonSounds = [];
    private WwiseSoundManager _wwiseSoundManager = null!;
    private IKalnLogger? _logger;
    private Settings? _settings;

    internal SoundSetup soundSetup { get; private set; } = null!;
    private Boards.Theme _currentTheme;
    private string? _currentCampainId;
    private bool _headless, _runDebugSequence;
    private float _debugSequenceTime;
    private int _debugSequenceIndex;

    /// <summary>The player of this thread. Games that are shown side by side in different threads each have their own.</summary>
    [ThreadStatic] private static SoundPlayer? _soundPlayer;

    /// <summary>The player; null before the application has created it.</summary>
    public static SoundPlayer? Instance => _soundPlayer == null ? null : _soundPlayer;

    public static bool IsReady() => Instance?._wwiseSoundManager.IsReady() == true;

    /// <summary>Plays the additional sounds of events that don't come from banks.</summary>
    private SoundManager? soundManager => Get<SoundManager>();

    /// <summary>Returns the player, which can be used at once. Sounds that are requested before the banks are loaded are played later.</summary>
    /// <param name="onCreated">Called when the banks are loaded, with whether sounds have to be downloaded again.</param>
    public static SoundPlayer GetOrCreate(Action<SoundPlayer, bool>? onCreated = null)
    {
        if (SceneObject.FindAll<SoundPlayer>() is [var known, ..])
        {
            _soundPlayer = known;
            onCreated?.Invoke(known, false);
            return known;
        }
        SceneObject root = new("SoundSystems") { KeepAcrossScenes = true };
        var player = _soundPlayer = root.Add<SoundPlayer>();
        player._wwiseSoundManager = root.Add<WwiseSoundManager>();
        player.InitSoundSetup(new([]));
        player._wwiseSoundManager.InitAsync(_inBuild, isAnythingDeleted =>
        {
            player.EnterBaseContext();
            onCreated?.Invoke(player, isAnythingDeleted);
        });
        return player;
    }

    /// <summary>All banks are built into the application.</summary>
    private static readonly SoundBanksInBuild _inBuild = new() { BanksInBuild = [.. Art.SoundList.Banks.Select(it => it.Bank).Where(it => it != WwiseUtils.InitBank)] };

    /// <summary>Uses the player's volume settings from now on.</summary>
    public void InitSettings(Settings settings, IKalnLogger? logger = null)
    {
        (_settings, _logger) = (settings, logger);
        ApplyVolumes();
    }

    /// <summary>Sets the sounds of the game. It is called by code that knows the content, such as the heroes.</summary>
    public void InitSoundSetup(SoundSetup soundSetup)
    {
        this.soundSetup = soundSetup;
        soundManager?.Init(soundSetup);
        _buttonSounds = soundSetup.buttonSounds.ToDictionary(it => it.SoundType, it => it.SoundEvents);
    }

    public void EnterBaseContext() => _wwiseSoundManager.EnterBaseContext();

    /// <summary>Switches new sounds off for runs without a listener. Running ones can still be stopped.</summary>
    public void SetHeadlessMode(bool headless) => _headless = headless;

    /// <summary>Sets the board, which determines the sound of steps.</summary>
    public void SetCurrentTheme(Boards.Theme theme) => _currentTheme = theme;

    // The volume, from -80 for silence to 0

    public float GetSoundVolume() => _settings!.GetSoundVolume();
    public float GetMusicVolume() => _settings!.GetMusicVolume();
    public bool IsSoundOff() => GetSoundVolume() == MinSoundPossible;
    public bool IsMusicOff() => GetMusicVolume() == MinSoundPossible;

    public void SetSoundVolume(float value)
    {
        _settings!.SetSoundVolume(value);
        ChangeSoundVolume(value);
    }

    public void SetMusicVolume(float value)
    {
        _settings!.SetMusicVolume(value);
        ChangeMusicVolume(value);
    }

    public void ChangeSoundVolume(float value) => _wwiseSoundManager.SetSoundVolume(LinearToDecibel(value));
    public void ChangeMusicVolume(float value) => _wwiseSoundManager.SetMusicVolume(LinearToDecibel(value));

    /// <summary>The game is silent while another window has the focus.</summary>
    protected override void OnFocused(bool focused) => SoundBanks.OutputPaused = !focused;
    protected override void OnPaused(bool paused) => SoundBanks.OutputPaused = paused;

    private void ApplyVolumes()
    {
        ChangeSoundVolume(GetSoundVolume());
        ChangeMusicVolume(GetMusicVolume());
    }

    /// <summary>Converts the value of a slider to decibels, because hearing isn't linear.</summary>
    public static float LinearToDecibel(float value)
    {
        var share = (value - MinSoundPossible) / (MaxSoundPossible - MinSoundPossible);
        return share > 0 ? 12 * MathF.Log(share) : MinSoundPossible;
    }

    /// <summary>The volume from 0 to 1 for sounds that don't come from a bank.</summary>
    internal float EffectLoudness => _headless || _settings == null || IsSoundOff() ? 0 : MathF.Pow(10, LinearToDecibel(GetSoundVolume()) / 20);

    // The present part of the game

    /// <param name="allDoneCallback">Called when all sounds of this part are loaded.</param>
    public void OnEnterContext(SoundContext context, Action<bool>? allDoneCallback = null)
    {
        if (_wwiseSoundManager.IsInContext(context)) allDoneCallback?.Invoke(true);
        else _wwiseSoundManager.EnterContext(context, allDoneCallback);
    }

    public void OnExitContext(SoundContext context)
    {
        if (!_wwiseSoundManager.IsInContext(context)) return;
        _wwiseSoundManager.ExitContext(context);
        if (context == SoundContext.HeroDetails) SetDefaultReverbState();
    }

    /// <summary>The context of popups lasts from the first one to the last.</summary>
    public void OnPopupShow(KalnBasePopup popup)
    {
        // Some popups were destroyed together with their scene.
        _showingPopups.RemoveAll(it => it == null || it == popup);
        _showingPopups.Add(popup);
        OnEnterContext(SoundContext.Popup);
    }

    public void OnPopupHide(KalnBasePopup popup)
    {
        _showingPopups.RemoveAll(it => it == null || it == popup);
        if (_showingPopups.Count == 0) OnExitContext(SoundContext.Popup);
    }

    /// <summary>Sets the echo of the present place.</summary>
    public void SetReverbState(string? state) => _wwiseSoundManager.SetReverbState(state);
    public void SetDefaultReverbState() => SetReverbState(_wwiseSoundManager.defaultReverbState);

    // Playing sounds

    public void PlaySfx(SoundEvent? soundEvent) => PlaySfx(soundEvent, null, null);

    /// <param name="createdSoundObjects">Gets the sounds that were started, so that the caller can stop them.</param>
    public void PlaySfx(SoundEvent? soundEvent, List<SceneObject>? createdSoundObjects, List<PlayingEvent>? playedWwiseEvents, Transform? parentTransform = null, bool followParent = false)
    {
        if (_headless || soundEvent == null) return;
        _wwiseSoundManager.PlaySfx(soundEvent.wwiseEvent, playedWwiseEvents);
        soundManager?.PlaySoundEvent(soundEvent, createdSoundObjects, parentTransform, followParent);
    }

    public void PlaySfx(string wwiseEvent, List<PlayingEvent>? playedWwiseEvents = null)
    {
        if (!_headless) _wwiseSoundManager.PlaySfx(wwiseEvent, playedWwiseEvents);
    }

    public void PlaySfx(StoppableSound? sfx, List<PlayingEvent>? playedWwiseEvents = null, bool validateBankLoaded = false)
    {
        if (!_headless && sfx != null) _wwiseSoundManager.PlaySfx(sfx, playedWwiseEvents, validateBankLoaded);
    }

    /// <summary>Plays a rare sound over the music.</summary>
    public void PlayStinger(SoundEvent? soundEvent)
    {
        if (_headless || soundEvent == null) return;
        _wwiseSoundManager.PlayStinger(soundEvent.wwiseEvent);
        soundManager?.PlaySoundEvent(soundEvent);
    }

    /// <summary>Starts the music from its beginning, even if it is already playing.</summary>
    public void PlayMusic(StoppableSound? music)
    {
        if (!_headless) _wwiseSoundManager.PlayMusic(music);
    }

    public void PlayMusic(SoundEvent? soundEvent)
    {
        if (_headless || soundEvent == null) return;
        _wwiseSoundManager.PlayMusic(soundEvent.wwiseEvent);
        soundManager?.PlayMusic(soundEvent);
    }

    public void PlayAmbience(SoundEvent? soundEvent)
    {
        if (_headless || soundEvent == null || _settings?.IsFeatureToggleEnabled(FeatureToggle.DisableAmbienceSound) == true) return;
        _wwiseSoundManager.PlayAmbience(soundEvent.wwiseEvent);
        soundManager?.PlayAmbience(soundEvent);
    }

    public void StopPlaying(SoundCategory category)
    {
        if (_headless) return;
        _wwiseSoundManager.StopPlaying(category);
        soundManager?.StopPlaying(category);
    }

    public void OnLoadLevel()
    {
        StopPlaying(SoundCategory.Music);
        StopPlaying(SoundCategory.Ambience);
        // All meters disappear with the scene.
        _metersFilling = 0;
        StopMeter();
    }

    public void StopSoundEvent(SoundEvent? soundEvent)
    {
        if (soundEvent == null) return;
        _wwiseSoundManager.StopSound(soundEvent.wwiseEvent, FadeMs);
        soundManager?.StopSoundEvent(soundEvent);
    }

    public void StopSound(PlayingEvent playingEvent, int fadeoutMs) => _wwiseSoundManager.StopSound(playingEvent, fadeoutMs, false);
    public void StopSound(StoppableSound stoppableSound, bool validateBankLoaded) => _wwiseSoundManager.StopSound(stoppableSound, FadeMs, validateBankLoaded);
    public void StopAudioSource(AudioSource source) => soundManager?.StopAudioSource(source);

    // Buttons and steps

    public ButtonSoundConfig? GetButtonSounds(ButtonSoundGlobalConfigType type) => _buttonSounds.GetValueOrDefault(type);
    public void OnSmallButtonClicked() => PlaySfx(GetButtonSounds(ButtonSoundGlobalConfigType.Small)?.ClickSoundEvent);

    public void OnEnterTile(UnitMovementType movementType, int tileStyle, int tileVariation, string tileType) =>
        PlaySfx(soundSetup.soundThemeSetup.GetUnitMovementSound(movementType, tileStyle, tileType, tileVariation, _currentTheme));

    // The sounds of places

    public void OnHomeScreen() => UpdateHomeScreenAmbience(HOME_SCREEN_AMBIENCE_ID);
    public void OnGuildWarsScreen(string sfxID) => UpdateHomeScreenAmbience(sfxID);

    public void UpdateHomeScreenAmbience(string id)
    {
        if (_headless) return;
        if (soundSetup.homeScreenAmbiences.Find(it => it.id == id) is { } found) PlayAmbience(found.soundEvent);
        else Warn($"Missing home screen ambience for {id}");
    }

    /// <param name="forceUpdate">Whether the sounds are started again for the same campaign.</param>
    public void UpdateCampaignScreenAmbience(string campaignId, bool forceUpdate)
    {
        if (_headless) return;
        if (campaignId != _currentCampainId || forceUpdate)
        {
            var ambience = campaignId switch
            {
                "campaign1" or "mirror1" => soundSetup.chapter0CampaignScreenAmbience,
                "campaign2" or "mirror2" => soundSetup.chapter1CampaignScreenAmbience,
                "campaign3" or "mirror3" => soundSetup.chapter2CampaignScreenAmbience,
                _ => null,
            };
            if (ambience != null) PlayAmbience(ambience);
            else StopPlaying(SoundCategory.Ambience);
        }
        _currentCampainId = campaignId;
    }

    public void UpdateUnitCardAmbience(string factionId, string unitId)
    {
        if (_headless) return;
        if (soundSetup.unitCardAmbiences.Find(it => it.defaultAmbience.id == factionId) is { } found) PlayAmbience((found.characterVariations.Find(it => it.id == unitId) ?? found.defaultAmbience).soundEvent);
        else Warn($"Missing unit card ambience for {factionId}");
        UpdateUnitCardReverb(factionId, unitId);
    }

    /// <summary>Sets the echo for the hero's page.</summary>
    public void UpdateUnitCardReverb(string factionId, string unitId)
    {
        if (_headless) return;
        if (soundSetup.unitCardReverbs.Find(it => it.defaultReverb.id == factionId) is { } found) SetReverbState((found.characterVariations.Find(it => it.id == unitId) ?? found.defaultReverb).state);
        else Warn($"Missing unit card reverb for {factionId}");
    }

    // For developers

    /// <summary>Plays many sounds without end, like a very full battle. Outside of battles their banks are loaded only for this.</summary>
    public void ToggleDebugSequence()
    {
        _runDebugSequence = !_runDebugSequence;
        foreach (var bank in SoundContexts.Default.GetContext(SoundContext.Battle)!.banks)
            if (_runDebugSequence) _wwiseSoundManager.LoadBank(bank);
            else _wwiseSoundManager.UnloadBank(bank);
    }

    /// <summary>Does nothing, because only an editor has a button to mute the sound.</summary>
    public void UpdateEditorMute() { }

    protected override void OnFrame()
    {
        if (_headless || !_runDebugSequence || (_debugSequenceTime += Clock.Delta) < DebugStep) return;
        _debugSequenceTime = 0;
        Action play = _debugSequenceIndex switch
        {
            0 => OnRaid, 1 => OnBlock, 2 => OnUnitSelected, 3 => OnHeroUnlock, 4 => OnUnitDeploy, 5 => OnUnitRemoved, _ => OnUnitDeselected,
        };
        play();
        _debugSequenceIndex = _debugSequenceIndex >= 6 ? 0 : _debugSequenceIndex + 1;
    }

    private void Warn(string message)
    {
        if (_logger != null) _logger.Log(message, LogTopic.Audio, LogLevel.Warning);
        else KalnViewLogger.Log(message, LogTopic.Audio, LogLevel.Warning);
    }
}
