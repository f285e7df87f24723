using System.ComponentModel;
using Engine;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json;

namespace KalnClient;

public enum BattleSpeed { Normal = 0, Faster = 1, Fastest = 2 }

public enum NotificationStatus { None = 0, Yes = 1, No = 2 }

/// <summary>How fine everything is drawn. Each step costs the device about twice the work.</summary>
public enum GraphicsQuality { Best = 0, Good = 1, Plain = 2 }

/// <summary>What the file of the settings holds. What has its first value is left out.</summary>
public sealed class SettingsData
{
    /// <summary>In decibels; -80 is silence. The loudest, 0, would count as a default that needs no writing.</summary>
    [JsonProperty(DefaultValueHandling = DefaultValueHandling.Include)] public float soundVolume = -20, musicVolume = -20;
    [DefaultValue(1f)] public float screenShake = 1;
    public BattleSpeed BattleSpeed;
    public GraphicsQuality graphicsQuality;

    /// <summary>The game has made that choice once. What the player chooses afterwards holds.</summary>
    public bool wasQualityReduced;
    [DefaultValue(true)] public bool logs = true, showTutorials = true;

    /// <summary>What developers leave out of the picture, to see what it costs.</summary>
    [DefaultValue(true)] public bool enableShadows = true, useAntiAlias = true, fineUnits = true, postEffects = true;
    [DefaultValue(1f)] public float renderScale = 1;

    /// <summary>None until a developer changes what is logged.</summary>
    public LogSettingsData? log;

    public bool enemyReach, silentMode, showSaveNotifications, notifyOnError, showDebugLanguageSwitcher, showDebugQuickRestore, showTimeTravelControls, multiConfigOverride,
        liveEventsStartSoon, liveEventsStarted;
    public NotificationStatus notificationStatus;

    /// <summary>By name. What is there, whatever its value, is other than players have it.</summary>
    public Dictionary<string, bool>? featuresToggles;
    public List<string>? gameConfigOverrideVariations;
    public ExperimentsOverrides? experimentsOverrides;

    /// <summary>In ticks.</summary>
    public long lastMemoryWarning;
}

/// <summary>What stays on the device: the player's preferences and the switches of developers.</summary>
public sealed partial class Settings : ICampaignProgressionSettings, IFeatureUnlockerSettings, IDebugSettings, IExperimentSettings, IQualitySettingsProvider
{
    private readonly SettingsData _settingsData = new();

    public Settings()
    {
        try
        {
            if (settingsFilename != null) _settingsData = SaveLoad.LoadOrCreateJson<SettingsData>(settingsFilename);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // Nobody is kept from playing by them, and at the next start they may be there again.
            QMLogger.LogWarning($"The settings cannot be read and are not saved in this run: {e.Message}");
            _isKept = false;
        }
        // A switch that no longer exists would stay for ever.
        if (_settingsData.featuresToggles is not { } known || known.Keys.Except(Enum.GetNames<FeatureToggle>()).ToArray() is not { Length: > 0 } gone) return;
        foreach (var name in gone) known.Remove(name);
        Save();
    }

    /// <summary>In the player's folder. Without one nothing is kept, so that pictures and tests leave the player's choices alone.</summary>
    public static string? settingsFilename { get; set; }

    /// <summary>Tools of developers begin with the player's choices, and change none of them. Holds for whatever settings are made from then on.</summary>
    public static bool IsOnlyRead { private get; set; }
    private readonly bool _isKept = !IsOnlyRead;

    /// <summary>Switches that something has set for a while, such as a trailer. They go before the chosen ones and are never saved.</summary>
    internal Dictionary<FeatureToggle, bool>? Meanwhile { private get; set; }

    /// <summary>Whether this build knows the switches of developers at all.</summary>
    public bool AllowCheatMode { get; init; }

    public static Settings OfThisBuild() => new() { AllowCheatMode = ActiveBuildSettings.Developers != DeveloperAccess.Nobody };

    /// <summary>Off at each start.</summary>
    public bool CheatMode { get => _isCheatModeEnabled; init => _isCheatModeEnabled = value; }
    private bool _isCheatModeEnabled;

    public void SetCheatMode(bool isOn)
    {
        _isCheatModeEnabled = isOn;
        OnCheatModeToggled?.Invoke(isOn);
    }

    public event Action<bool>? OnCheatModeToggled;

    public bool IsCheatModeEnabled() => AllowCheatMode && (CheatMode || IsSwitchedOn(FeatureToggle.MemoryDebugControls));

    public bool IsFeatureToggleEnabled(FeatureToggle toggle) => AllowCheatMode ? IsSwitchedOn(toggle) : IsForEverybody(toggle);
    public void AddFeatureToggle(FeatureToggle toggle) => SetFeatureToggle(toggle, true);
    public void RemoveFeatureToggle(FeatureToggle toggle) => SetFeatureToggle(toggle, false);

    public void SetFeatureToggle(FeatureToggle toggle, bool isOn)
    {
        if (Meanwhile?.ContainsKey(toggle) == true)
        {
            Meanwhile[toggle] = isOn;
            return;
        }
        if (isOn == IsSwitchedOn(toggle)) return;
        var changed = _settingsData.featuresToggles ??= [];
        if (!changed.Remove($"{toggle}")) changed.Add($"{toggle}", true);
        if (changed.Count == 0) _settingsData.featuresToggles = null;
        Save();
    }

    public bool IsSilentModeEnabled() => _settingsData.silentMode;
    public void SetSilentModeEnabled(bool isOn) => Set(ref _settingsData.silentMode, isOn);
    public bool ShouldShowTutorials(bool considerSilentMode) => _settingsData.showTutorials && !(considerSilentMode && _settingsData.silentMode);
    public void SetShowTutorials(bool isOn) => Set(ref _settingsData.showTutorials, isOn);

    public bool IsLogsEnabled() => _settingsData.logs;
    public void SetLogsEnabled(bool isOn) => Set(ref _settingsData.logs, isOn);

    public LogSettings LogSettings
    {
        get
        {
            if (field != null) return field;
            var data = _settingsData.log ?? new();
            return field = new(data, () =>
            {
                _settingsData.log = data;
                Save();
            });
        }
    }

    public bool ShouldShowTimeTravelControls() => _settingsData.showTimeTravelControls;
    public void SetShowTimetravelControls(bool isOn) => Set(ref _settingsData.showTimeTravelControls, isOn);
    public bool ShouldShowQuickRestore() => _settingsData.showDebugQuickRestore;
    public void SetShowQuickRestore(bool isOn) => Set(ref _settingsData.showDebugQuickRestore, isOn);
    public bool ShouldShowDebugLanguageSwitcher() => _settingsData.showDebugLanguageSwitcher;
    public void SetShowDebugLanguageSwitcher(bool isOn) => Set(ref _settingsData.showDebugLanguageSwitcher, isOn);
    public bool IsShowSaveNotifications() => _settingsData.showSaveNotifications;
    public void SetShowSaveNotifications(bool isOn) => Set(ref _settingsData.showSaveNotifications, isOn);
    public bool IsNotifyOnError() => _settingsData.notifyOnError;
    public void SetNotifyOnError(bool isOn) => Set(ref _settingsData.notifyOnError, isOn);

    /// <summary>What a developer has noted about the live events of this device.</summary>
    public bool LiveEventsStartSoon => _settingsData.liveEventsStartSoon;
    public bool LiveEventsStarted => _settingsData.liveEventsStarted;
    public void SetLiveEventsWillStartSoon() => NoteLiveEvents(true, false);
    public void SetLiveEventsStarted() => NoteLiveEvents(false, true);
    public void SetLiveEventsStopped() => NoteLiveEvents(false, false);

    private void NoteLiveEvents(bool startSoon, bool started)
    {
        (_settingsData.liveEventsStartSoon, _settingsData.liveEventsStarted) = (startSoon, started);
        Save();
    }

    public List<string>? GetGameConfigOverride() => AllowCheatMode ? _settingsData.gameConfigOverrideVariations : null;
    public bool IsMultiConfigOverrideEnabled() => AllowCheatMode && _settingsData.multiConfigOverride;

    public void SetGameConfigOverride(List<string>? variations, bool multiConfigOverride)
    {
        (_settingsData.gameConfigOverrideVariations, _settingsData.multiConfigOverride) = (variations, multiConfigOverride);
        Save();
    }

    /// <summary>A newer build may have no rules any more for what a developer has chosen.</summary>
    public void RemoveInvalidGameConfigOverride(MultiConfigDataDto multiConfig)
    {
        if (_settingsData.gameConfigOverrideVariations is not { } chosen || multiConfig.GetGameConfig(chosen) is not null) return;
        QMLogger.LogWarning($"Removed old gameConfigOverrideVariations for variation(s): {chosen.ToStringNullSafe()}");
        _settingsData.gameConfigOverrideVariations = null;
        Save();
    }

    public ExperimentsOverrides? GetExperimentsOverrides() => AllowCheatMode ? _settingsData.experimentsOverrides : null;

    /// <summary>From the next start on, for whoever plays on this device.</summary>
    public void SetExperimentsOverrides(ExperimentsOverrides? wished)
    {
        _settingsData.experimentsOverrides = wished;
        Save();
    }

    /// <summary>The server that the game runs against. The login for one is worth nothing to another, and must not be told to it.</summary>
    internal EnvironmentData Environment { private get; set; } = EnvironmentData.Local;
    public string GetEnvironmentName() => Environment.EnvironmentName;
    public string? GetEnvironmentUrlPart() => Environment.EnvironmentUrlPart;

    public bool IsRegisteredForNotifications() => _settingsData.notificationStatus != NotificationStatus.None;
    public void SetRegisteredForNotifications(bool isAllowed) => Set(ref _settingsData.notificationStatus, isAllowed ? NotificationStatus.Yes : NotificationStatus.No);

    /// <summary>The system may tell of the game while it is closed or lies behind other windows.</summary>
    public bool ShowsNotices => _settingsData.notificationStatus != NotificationStatus.No;

    public GraphicsQuality GraphicsQuality
    {
        get => _settingsData.graphicsQuality;
        set
        {
            Set(ref _settingsData.graphicsQuality, value);
            ApplyGraphics();
        }
    }

    /// <summary>Nobody should wonder why all looks plainer.</summary>
    public Action? QualityReduced { private get; set; }

    public bool ReduceQuality()
    {
        // Then the game is slow because a developer wants it so.
        if (IsFeatureToggleEnabled(FeatureToggle.ForceLowFps)) return false;
        if (_settingsData.wasQualityReduced || _settingsData.graphicsQuality != GraphicsQuality.Best) return false;
        _settingsData.wasQualityReduced = true;
        GraphicsQuality = GraphicsQuality.Good;
        QualityReduced?.Invoke();
        return true;
    }

    public bool EnableShadows { get => !AllowCheatMode || _settingsData.enableShadows; set => Draw(ref _settingsData.enableShadows, value); }
    public bool UseAntiAlias { get => !AllowCheatMode || _settingsData.useAntiAlias; set => Draw(ref _settingsData.useAntiAlias, value); }
    public bool EnablePostEffects { get => !AllowCheatMode || _settingsData.postEffects; set => Draw(ref _settingsData.postEffects, value); }

    /// <summary>Whatever moves is drawn with more points than are seen.</summary>
    public bool HasFineUnits { get => !AllowCheatMode || _settingsData.fineUnits; set => Draw(ref _settingsData.fineUnits, value); }

    /// <summary>Of the picture's width and height.</summary>
    public float RenderScale { get => AllowCheatMode && _settingsData.renderScale is > 0 and <= 1 and var scale ? scale : 1; set => Draw(ref _settingsData.renderScale, value); }

    /// <summary>To be called once when the game opens.</summary>
    public void ApplyGraphics()
    {
        RenderSettings.Quality = _settingsData.graphicsQuality switch { GraphicsQuality.Best => 2, GraphicsQuality.Good => 1, _ => 0 };
        (RenderSettings.HasShade, RenderSettings.IsSmooth, RenderSettings.HasFineUnits, RenderSettings.HasPostEffects, RenderSettings.Scale) = (EnableShadows, UseAntiAlias, HasFineUnits, EnablePostEffects, RenderScale);
    }

    /// <summary>For developers whose screen stands on end, who would never see what most players do.</summary>
    internal void ApplyWideWindow()
    {
        if (Display.Size is var size && size.X < size.Y && IsFeatureToggleEnabled(FeatureToggle.ForceWidescreenMode)) Display.Size = new(size.Y, size.X);
    }

    public DateTime GetLastMemoryWarning() => new(Math.Clamp(_settingsData.lastMemoryWarning, 0, DateTime.MaxValue.Ticks), DateTimeKind.Utc);
    public void SetLastMemoryWarning(DateTime time) => Set(ref _settingsData.lastMemoryWarning, time.Ticks);

    /// <summary>0 switches the shaking of the battle's camera off.</summary>
    public float GetScreenShake() => _settingsData.screenShake;
    public void SetScreenShake(float share) => Set(ref _settingsData.screenShake, Math.Clamp(share, 0, 1));

    public float GetSoundVolume() => _settingsData.soundVolume;
    public void SetSoundVolume(float volume) => Set(ref _settingsData.soundVolume, volume);
    public float GetMusicVolume() => _settingsData.musicVolume;
    public void SetMusicVolume(float volume) => Set(ref _settingsData.musicVolume, volume);

    public BattleSpeed GetGameSpeed() => _settingsData.BattleSpeed;
    public static float GetGameSpeed(BattleSpeed speed) => speed switch { BattleSpeed.Fastest => 2, BattleSpeed.Faster => 1.5f, _ => 1 };
    public float GetGameSpeedValue() => GetGameSpeed(_settingsData.BattleSpeed);

    /// <summary>Whether battles begin with the enemies' reach marked.</summary>
    public bool ShowsEnemyReach { get => _settingsData.enemyReach; set => Set(ref _settingsData.enemyReach, value); }

    public void SetGameSpeed(BattleSpeed speed) => Set(ref _settingsData.BattleSpeed, speed);

    /// <summary>The slowest choice that is about as fast.</summary>
    public void SetGameSpeed(float speed) =>
        SetGameSpeed(Enum.GetValues<BattleSpeed>().Cast<BattleSpeed?>().FirstOrDefault(choice => GetGameSpeed(choice!.Value) > speed - 0.1f) ?? BattleSpeed.Fastest);

    private bool IsSwitchedOn(FeatureToggle toggle) =>
        Meanwhile != null && Meanwhile.TryGetValue(toggle, out var isOn) ? isOn : IsForEverybody(toggle) != (_settingsData.featuresToggles?.ContainsKey($"{toggle}") == true);

    /// <summary>Everybody may let the computer fight, and sees places with depth; all else is for developers.</summary>
    private static bool IsForEverybody(FeatureToggle toggle) => toggle is FeatureToggle.AutoPlay or FeatureToggle.Parallaxing or FeatureToggle.SacrilegiousParallaxing;

    private void Draw<T>(ref T field, T value)
    {
        Set(ref field, value);
        ApplyGraphics();
    }

    private void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        Save();
    }

    private void Save()
    {
        Globals.ShowSaveNotification("Save settings");
        if (settingsFilename == null || !_isKept) return;
        try
        {
            SaveLoad.SaveJsonIgnoreDefaults(settingsFilename, _settingsData);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // It holds until the game ends.
            QMLogger.LogWarning($"The settings could not be saved: {e.Message}");
        }
    }
}
