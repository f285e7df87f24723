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
    public static AutomaticTestingConfigDto[] LoadActiveConfigs() => [.. All().Select(it => it.Config).Where(config => config.active)];

    /// <summary>By its name or that of its file, active or not.</summary>
    /// <returns>One at most.</returns>
    /// <exception cref="JsonException">One of them cannot be read.</exception>
    public static AutomaticTestingConfigDto[] LoadConfig(string name) =>
        [.. All().Where(it => name.Equals(it.File, StringComparison.OrdinalIgnoreCase) || name.Equals(it.Config.name, StringComparison.OrdinalIgnoreCase)).Select(it => it.Config).Take(1)];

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

    private static IEnumerable<(string File, AutomaticTestingConfigDto Config)> All()
    {
        DirectoryInfo folder = new(ContentFolder.Of(ConfigFolder));
        return !folder.Exists ? []
            : folder.GetFiles("*.json").OrderBy(file => file.Name, StringComparer.Ordinal)
                .Select(file => (Path.GetFileNameWithoutExtension(file.Name), JsonConvert.DeserializeObject<AutomaticTestingConfigDto>(File.ReadAllText(file.FullName))!));
    }
}
