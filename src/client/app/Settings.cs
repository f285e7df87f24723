using System.ComponentModel;
using Engine;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json;

namespace KalnClient;

public enum BattleSpeed { Normal = 0, Faster = 1, Fastest = 2 }

public enum NotificationStatus { None = 0, Yes = 1, No = 2 }

/// <summary>The quality of graphics. Each better step costs about twice the time.</summary>
public enum GraphicsQuality { Best = 0, Good = 1, Plain = 2 }

/// <summary>The content of the settings file. Default values are left out.</summary>
public sealed class SettingsData
{
    /// <summary>The volumes in decibels, where -80 is silence. The maximum of 0 can't be the default, because it would be left out of the file.</summary>
    [JsonProperty(DefaultValueHandling = DefaultValueHandling.Include)] public float soundVolume = -20, musicVolume = -20;
    [DefaultValue(1f)] public float screenShake = 1;
    public BattleSpeed BattleSpeed;
    public GraphicsQuality graphicsQuality;

    /// <summary>Whether the game has already lowered the quality once. Later choices of the player are kept.</summary>
    public bool wasQualityReduced;
    [DefaultValue(true)] public bool logs = true, showTutorials = true;

    /// <summary>Parts of the picture that developers can switch off to measure their cost.</summary>
    [DefaultValue(true)] public bool enableShadows = true, useAntiAlias = true, fineUnits = true, postEffects = true;
    [DefaultValue(1f)] public float renderScale = 1;

    /// <summary>Null until a developer changes the log settings.</summary>
    public LogSettingsData? log;

    public bool enemyReach, silentMode, showSaveNotifications, notifyOnError, showDebugLanguageSwitcher, showDebugQuickRestore, showTimeTravelControls, multiConfigOverride,
        liveEventsStartSoon, liveEventsStarted;
    public NotificationStatus notificationStatus;

    /// <summary>The developers' switches by name. All entries count as changed, whatever their values.</summary>
    public Dictionary<string, bool>? featuresToggles;
    public List<string>? gameConfigOverrideVariations;
    public ExperimentsOverrides? experimentsOverrides;

    /// <summary>In ticks.</summary>
    public long lastMemoryWarning;
}

/// <summary>The settings on this device: the player's preferences and the developers' switches.</summary>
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
            // An error in the settings doesn't stop the game, and the file may be readable at the next start.
            QMLogger.LogWarning($"The settings cannot be read and are not saved in this run: {e.Message}");
            _isKept = false;
        }
        // Switches that no longer exist are removed from the file.
        if (_settingsData.featuresToggles is not { } known || known.Keys.Except(Enum.GetNames<FeatureToggle>()).ToArray() is not { Length: > 0 } gone) return;
        foreach (var name in gone) known.Remove(name);
        Save();
    }

    /// <summary>The file in the player's folder. Without one nothing is saved, so that pictures and tests don't change the player's settings.</summary>
    public static string? settingsFilename { get; set; }

    /// <summary>Whether the settings are only read. Developers' tools start with the player's settings but don't change them. It applies to all settings that are created later.</summary>
    public static bool IsOnlyRead { private get; set; }
    private readonly bool _isKept = !IsOnlyRead;

    /// <summary>Switches that are set for a while, for instance by a trailer. They replace the chosen ones and are never saved.</summary>
    internal Dictionary<FeatureToggle, bool>? Meanwhile { private get; set; }

    /// <summary>Whether this build has the developers' switches.</summary>
    public bool AllowCheatMode { get; init; }

    public static Settings OfThisBuild() => new() { AllowCheatMode = ActiveBuildSettings.Developers != DeveloperAccess.Nobody };

    /// <summary>Whether cheats are on. They are off at each start.</summary>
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

    /// <summary>The developer's settings for live events on this device.</summary>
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

    /// <summary>Removes a developer's choice of rules that this build doesn't have.</summary>
    public void RemoveInvalidGameConfigOverride(MultiConfigDataDto multiConfig)
    {
        if (_settingsData.gameConfigOverrideVariations is not { } chosen || multiConfig.GetGameConfig(chosen) is not null) return;
        QMLogger.LogWarning($"Removed old gameConfigOverrideVariations for variation(s): {chosen.ToStringNullSafe()}");
        _settingsData.gameConfigOverrideVariations = null;
        Save();
    }

    public ExperimentsOverrides? GetExperimentsOverrides() => AllowCheatMode ? _settingsData.experimentsOverrides : null;

    /// <summary>Sets the variations of experiments for all players on this device, from the next start on.</summary>
    public void SetExperimentsOverrides(ExperimentsOverrides? wished)
    {
        _settingsData.experimentsOverrides = wished;
        Save();
    }

    /// <summary>The server that the game uses. A login belongs to a single server and must not be sent to another one.</summary>
    internal EnvironmentData Environment { private get; set; } = EnvironmentData.Local;
    public string GetEnvironmentName() => Environment.EnvironmentName;
    public string? GetEnvironmentUrlPart() => Environment.EnvironmentUrlPart;

    public bool IsRegisteredForNotifications() => _settingsData.notificationStatus != NotificationStatus.None;
    public void SetRegisteredForNotifications(bool isAllowed) => Set(ref _settingsData.notificationStatus, isAllowed ? NotificationStatus.Yes : NotificationStatus.No);

    /// <summary>Whether the system may show notifications while the game is closed or in the background.</summary>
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

    /// <summary>Called when the game has lowered the quality, so that the player can be told.</summary>
    public Action? QualityReduced { private get; set; }

    public bool ReduceQuality()
    {
        // The game is slow on purpose here.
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

    /// <summary>Whether figures are drawn with more points than are visible on the screen.</summary>
    public bool HasFineUnits { get => !AllowCheatMode || _settingsData.fineUnits; set => Draw(ref _settingsData.fineUnits, value); }

    /// <summary>The share of the picture's width and height that is rendered.</summary>
    public float RenderScale { get => AllowCheatMode && _settingsData.renderScale is > 0 and <= 1 and var scale ? scale : 1; set => Draw(ref _settingsData.renderScale, value); }

    /// <summary>Applies the graphics settings. It has to be called once when the game opens.</summary>
    public void ApplyGraphics()
    {
        RenderSettings.Quality = _settingsData.graphicsQuality switch { GraphicsQuality.Best => 2, GraphicsQuality.Good => 1, _ => 0 };
        (RenderSettings.HasShade, RenderSettings.IsSmooth, RenderSettings.HasFineUnits, RenderSettings.HasPostEffects, RenderSettings.Scale) = (EnableShadows, UseAntiAlias, HasFineUnits, EnablePostEffects, RenderScale);
    }

    /// <summary>Opens a wide window for developers with an upright screen, who would never see the layout that most players have.</summary>
    internal void ApplyWideWindow()
    {
        if (Display.Size is var size && size.X < size.Y && IsFeatureToggleEnabled(FeatureToggle.ForceWidescreenMode)) Display.Size = new(size.Y, size.X);
    }

    public DateTime GetLastMemoryWarning() => new(Math.Clamp(_settingsData.lastMemoryWarning, 0, DateTime.MaxValue.Ticks), DateTimeKind.Utc);
    public void SetLastMemoryWarning(DateTime time) => Set(ref _settingsData.lastMemoryWarning, time.Ticks);

    /// <summary>The strength of the battle camera's shakes; 0 switches them off.</summary>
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

    /// <summary>Chooses the slowest setting that is about as fast.</summary>
    public void SetGameSpeed(float speed) =>
        SetGameSpeed(Enum.GetValues<BattleSpeed>().Cast<BattleSpeed?>().FirstOrDefault(choice => GetGameSpeed(choice!.Value) > speed - 0.1f) ?? BattleSpeed.Fastest);

    private bool IsSwitchedOn(FeatureToggle toggle) =>
        Meanwhile != null && Meanwhile.TryGetValue(toggle, out var isOn) ? isOn : IsForEverybody(toggle) != (_settingsData.featuresToggles?.ContainsKey($"{toggle}") == true);

    /// <summary>Whether players can use this switch: automatic battles and the depth of backgrounds. All others are for developers.</summary>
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
            // The change applies until the game ends.
            QMLogger.LogWarning($"The settings could not be saved: {e.Message}");
        }
    }
}
