using System.ComponentModel;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json;

namespace KalnClient;

public enum BattleSpeed { Normal = 0, Faster = 1, Fastest = 2 }

/// <summary>What the file of the settings holds.</summary>
public sealed class SettingsData
{
    /// <summary>In decibels; -80 is silence. The loudest, 0, would count as a default that needs no writing.</summary>
    [JsonProperty(DefaultValueHandling = DefaultValueHandling.Include)] public float soundVolume = -20, musicVolume = -20;
    [DefaultValue(1f)] public float screenShake = 1;
    public BattleSpeed BattleSpeed;
}

/// <summary>What stays on the device: the player's preferences and the switches of developers.</summary>
public sealed partial class Settings
{
    private readonly HashSet<FeatureToggle> _featureToggles = [];
    private readonly SettingsData settingsData = settingsFilename == null ? new() : SaveLoad.LoadOrCreateJson<SettingsData>(settingsFilename);

    /// <summary>In the player's folder. Without one nothing is kept, so that pictures and tests leave the player's choices alone.</summary>
    public static string? settingsFilename { get; set; }

    /// <summary>Whether this build knows the switches of developers at all.</summary>
    public bool AllowCheatMode { get; init; }
    public bool CheatMode { get; set; }

    public bool IsCheatModeEnabled() => AllowCheatMode && (CheatMode || _featureToggles.Contains(FeatureToggle.MemoryDebugControls));
    public bool IsFeatureToggleEnabled(FeatureToggle toggle) => AllowCheatMode && _featureToggles.Contains(toggle);

    public void SetFeatureToggle(FeatureToggle toggle, bool isOn)
    {
        if (isOn) _featureToggles.Add(toggle);
        else _featureToggles.Remove(toggle);
    }

    /// <summary>0 switches the shaking of the battle's camera off.</summary>
    public float GetScreenShake() => settingsData.screenShake;
    public void SetScreenShake(float share) => Set(ref settingsData.screenShake, Math.Clamp(share, 0, 1));

    public float GetSoundVolume() => settingsData.soundVolume;
    public void SetSoundVolume(float volume) => Set(ref settingsData.soundVolume, volume);
    public float GetMusicVolume() => settingsData.musicVolume;
    public void SetMusicVolume(float volume) => Set(ref settingsData.musicVolume, volume);

    public BattleSpeed GetGameSpeed() => settingsData.BattleSpeed;
    public static float GetGameSpeed(BattleSpeed speed) => speed switch { BattleSpeed.Fastest => 2, BattleSpeed.Faster => 1.5f, _ => 1 };
    public float GetGameSpeedValue() => GetGameSpeed(settingsData.BattleSpeed);
    public void SetGameSpeed(BattleSpeed speed) => Set(ref settingsData.BattleSpeed, speed);

    /// <summary>The slowest choice that is about as fast.</summary>
    public void SetGameSpeed(float speed) =>
        SetGameSpeed(Enum.GetValues<BattleSpeed>().Cast<BattleSpeed?>().FirstOrDefault(choice => GetGameSpeed(choice!.Value) > speed - 0.1f) ?? BattleSpeed.Fastest);

    private void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        if (settingsFilename == null) return;
        try
        {
            SaveLoad.SaveJsonIgnoreDefaults(settingsFilename, settingsData);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // It holds until the game ends.
            QMLogger.LogWarning($"The settings could not be saved: {e.Message}");
        }
    }
}
