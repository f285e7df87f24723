/*
 * Keeps the player's choice of which log categories are written and whether the log goes to disk.
 * LogSettings changes the LogSettingsData object it was given, raises the matching event and then
 * calls the save action. Categories are stored by name as a list of ignored ones, so a name that
 * is not listed counts as enabled.
 */
using System.ComponentModel;
using KalnCore;

namespace KalnClient;

/// <summary>The client's own log categories, in addition to <see cref="CommonLogCategory"/>.</summary>
public enum LogCategory { WebSocket = 0, DiscrepancyValidator = 1, GameCenter = 2 }

public interface ILogSettings
{
    event Action<bool> onSetShouldLogToDisk;
    event Action<string, bool> onSetLogEnabledForCategory;

    bool ShouldLogForCategory(string category);
    void SetLogEnabledForCategory(string category, bool enabled);
    bool ShouldLogToDisk();
    void SetShouldLogToDisk(bool enabled);
}

public static class LogSettingsExtensions
{
    /// <summary>
    /// The member's name is the stored key, so renaming an enum member detaches it from choices
    /// already saved.
    /// </summary>
    public static bool ShouldLogForCategory(this ILogSettings settings, System.Enum category) => settings.ShouldLogForCategory(category.ToString());

    public static void SetLogEnabledForCategory(this ILogSettings settings, System.Enum category, bool enabled) =>
        settings.SetLogEnabledForCategory(category.ToString(), enabled);
}

/// <summary>The part of the local settings about the log.</summary>
public sealed class LogSettingsData
{
    /// <summary>Null until the player changes a category.</summary>
    public List<string>? ignoreLogCategories;

    /// <summary>
    /// The attribute merely describes the default; the initializer is what sets it.
    /// </summary>
    [DefaultValue(true)] public bool logToDisk = true;
}

/// <summary>The player's log settings. Each change is reported to listeners and then saved.</summary>
public sealed class LogSettings(LogSettingsData settingsData, Action save) : ILogSettings
{
    private static readonly string[] _defaultIgnoredCategories = [nameof(CommonLogCategory.Tracking), nameof(CommonLogCategory.TrackingEvent)];

    /// <summary>
    /// The empty handlers let the events be raised without a null check.
    /// </summary>
    public event Action<bool> onSetShouldLogToDisk = _ => { };
    public event Action<string, bool> onSetLogEnabledForCategory = (_, _) => { };

    public bool ShouldLogForCategory(string category) => !(settingsData.ignoreLogCategories ?? (IList<string>)_defaultIgnoredCategories).Contains(category);

    public void SetLogEnabledForCategory(string category, bool enabled)
    {
        // Besides sparing an event and a save, this keeps a category from being added to the list
        // twice, so one Remove enables it again.
        if (enabled == ShouldLogForCategory(category)) return;
        // The defaults are copied before the first change, or the other default would be lost.
        // Enabling Tracking first leaves a list with TrackingEvent alone.
        settingsData.ignoreLogCategories ??= [.. _defaultIgnoredCategories];
        if (enabled) settingsData.ignoreLogCategories.Remove(category);
        else settingsData.ignoreLogCategories.Add(category);
        // The data is already changed here, so a listener that reads the setting back gets the new
        // value.
        onSetLogEnabledForCategory(category, enabled);
        save();
    }

    public bool ShouldLogToDisk() => settingsData.logToDisk;

    public void SetShouldLogToDisk(bool enabled)
    {
        if (enabled == settingsData.logToDisk) return;
        settingsData.logToDisk = enabled;
        onSetShouldLogToDisk(enabled);
        save();
    }
}
