namespace KalnMeta;

/// <summary>Local settings that open features.</summary>
public interface IFeatureUnlockerSettings
{
    /// <summary>Whether cheats are switched on, which only some builds allow.</summary>
    bool IsCheatModeEnabled();
    bool IsFeatureToggleEnabled(FeatureToggle toggle);

    /// <summary>Whether tutorials and popups are switched off.</summary>
    bool IsSilentModeEnabled();
}
