using System.Collections;
using Engine;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json;

namespace KalnClient;

/// <summary>Reads the test battles of the content, one in each file.</summary>
public static class AutomaticTestingScreen
{
    /// <summary>Levels of the battery, as shares of a full charge.</summary>
    public const float BatteryLevelToStop = 0.05f, MinBatteryLevelToStart = 0.2f;
    private const float SecondsToWaitBeforeStart = 5, SecondsBetweenLooks = 10;
    private const string ConfigFolder = "testing";

    /// <exception cref="JsonException">One of them cannot be read.</exception>
    public static AutomaticTestingConfigDto[] LoadActiveConfigs() => [.. Files.Select(Read).Where(config => config.active)];

    /// <summary>Returns the test battle with this name, or whose file has it, whether it is active or not.</summary>
    /// <returns>The battle, or an empty list if there is none.</returns>
    /// <exception cref="JsonException">It cannot be read.</exception>
    public static AutomaticTestingConfigDto[] LoadConfig(string name) =>
        Files.FirstOrDefault(file => name.Equals(Path.GetFileNameWithoutExtension(file), StringComparison.OrdinalIgnoreCase)) is { } wanted ? [Read(wanted)]
        : [.. Files.Select(Read).Where(config => name.Equals(config.name, StringComparison.OrdinalIgnoreCase)).Take(1)];

    /// <summary>Starts as soon as the battery is charged. A device without one starts at once.</summary>
    /// <param name="tell">Gets a text for the screen about the progress of the charge.</param>
    /// <param name="getBattery">Returns the battery's level from 0 to 1, below 0 without a battery.</param>
    public static IEnumerator BeginWhenCharged(AutomaticTestingConfigDto[] configs, Action<string> tell, Func<float> getBattery, Action begin)
    {
        if (getBattery() is >= 0 and < MinBatteryLevelToStart) QMLogger.LogWarning($"Not starting testing because current battery is too low. Minimum: {(int)(MinBatteryLevelToStart * 100)}%");
        while (getBattery() is >= 0 and < MinBatteryLevelToStart and var battery)
        {
            tell($"Waiting for battery to charge to {(int)(MinBatteryLevelToStart * 100)}%.\n\nCurrently: {(int)(battery * 100)}%");
            yield return new WaitSeconds(SecondsBetweenLooks, realTime: true);
        }
        var names = string.Join(", ", configs.Select(config => config.name));
        ActiveBuildSettings build = new();
        QMLogger.LogDebug($"Active bundle id:{AppDomain.CurrentDomain.FriendlyName} version:{build.Version} env:{Globals.Get()?.settings?.GetEnvironmentUrlPart()} branch:{build.origin.Branch}");
        QMLogger.LogDebug($"Starting testing of configs: \"{names}\"");
        tell($"Started testing these configs: \"{names}\" in {SecondsToWaitBeforeStart}s..");
        yield return new WaitSeconds(SecondsToWaitBeforeStart);
        begin();
    }

    private static IEnumerable<string> Files => ContentFolder.Of(ConfigFolder) is var folder && Directory.Exists(folder) ? Directory.GetFiles(folder, "*.json").Order(StringComparer.Ordinal) : [];

    private static AutomaticTestingConfigDto Read(string file) =>
        JsonConvert.DeserializeObject<AutomaticTestingConfigDto>(File.ReadAllText(file)) ?? throw new JsonSerializationException($"{file} is empty");
}
