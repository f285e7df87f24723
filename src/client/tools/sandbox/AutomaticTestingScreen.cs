using System.Collections;
using Engine;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json;

namespace KalnClient;

/// <summary>Knows the test battles that developers have written down, one file each.</summary>
public static class AutomaticTestingScreen
{
    /// <summary>Of a full charge.</summary>
    public const float BatteryLevelToStop = 0.05f, MinBatteryLevelToStart = 0.2f;
    private const float SecondsToWaitBeforeStart = 5, SecondsBetweenLooks = 10;
    private const string ConfigFolder = "testing";

    /// <exception cref="JsonException">One of them cannot be read.</exception>
    public static AutomaticTestingConfigDto[] LoadActiveConfigs() => [.. Files.Select(Read).Where(config => config.active)];

    /// <summary>By the name of its file or its own, active or not.</summary>
    /// <returns>One at most.</returns>
    /// <exception cref="JsonException">It cannot be read.</exception>
    public static AutomaticTestingConfigDto[] LoadConfig(string name) =>
        Files.FirstOrDefault(file => name.Equals(Path.GetFileNameWithoutExtension(file), StringComparison.OrdinalIgnoreCase)) is { } wanted ? [Read(wanted)]
        : [.. Files.Select(Read).Where(config => name.Equals(config.name, StringComparison.OrdinalIgnoreCase)).Take(1)];

    /// <summary>Begins as soon as the device is charged; one without a battery always is.</summary>
    /// <param name="tell">Whoever passes by reads how far it is.</param>
    /// <param name="getBattery">From 0 to 1, or below.</param>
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
