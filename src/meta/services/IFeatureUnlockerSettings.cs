namespace KalnMeta;

/// <summary>Local settings that open features.</summary>
public interface IFeatureUnlockerSettings
{
    /// <summary>Only in builds that allow it.</summary>
    bool IsCheatModeEnabled();
    bool IsFeatureToggleEnabled(FeatureToggle toggle);

    /// <summary>No tutorials and popups.</summary>
    bool IsSilentModeEnabled();
}
