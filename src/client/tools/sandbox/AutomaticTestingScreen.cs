using Engine;
using KalnMeta;
using Newtonsoft.Json;

namespace KalnClient;

/// <summary>Knows the test battles that developers have written down, one file each.</summary>
public static class AutomaticTestingScreen
{
    /// <summary>Of a full charge.</summary>
    public const float BatteryLevelToStop = 0.05f;
    private const string CONFIG_FOLDER = "testing";

    /// <exception cref="JsonException">One of them cannot be read.</exception>
    public static AutomaticTestingConfigDto[] LoadActiveConfigs() => [.. All().Select(it => it.Config).Where(config => config.active)];

    /// <summary>By its name or that of its file, active or not.</summary>
    /// <returns>One at most.</returns>
    /// <exception cref="JsonException">One of them cannot be read.</exception>
    public static AutomaticTestingConfigDto[] LoadConfig(string name) =>
        [.. All().Where(it => name.Equals(it.File, StringComparison.OrdinalIgnoreCase) || name.Equals(it.Config.name, StringComparison.OrdinalIgnoreCase)).Select(it => it.Config).Take(1)];

    private static IEnumerable<(string File, AutomaticTestingConfigDto Config)> All()
    {
        DirectoryInfo folder = new(ContentFolder.Of(CONFIG_FOLDER));
        return !folder.Exists ? []
            : folder.GetFiles("*.json").OrderBy(file => file.Name, StringComparer.Ordinal)
                .Select(file => (Path.GetFileNameWithoutExtension(file.Name), JsonConvert.DeserializeObject<AutomaticTestingConfigDto>(File.ReadAllText(file.FullName))!));
    }
}
