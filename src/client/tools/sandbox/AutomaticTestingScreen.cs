using Engine;
using KalnMeta;
using Newtonsoft.Json;

namespace KalnClient;

/// <summary>Knows the test battles that developers have written down, one file each.</summary>
public static class AutomaticTestingScreen
{
    private const string CONFIG_FOLDER = "testing";

    /// <exception cref="JsonException">One of them cannot be read.</exception>
    public static AutomaticTestingConfigDto[] LoadActiveConfigs()
    {
        DirectoryInfo folder = new(ContentFolder.Of(CONFIG_FOLDER));
        return !folder.Exists ? []
            : [.. folder.GetFiles("*.json").OrderBy(file => file.Name, StringComparer.Ordinal).Select(file => JsonConvert.DeserializeObject<AutomaticTestingConfigDto>(File.ReadAllText(file.FullName))!)
                .Where(config => config.active)];
    }
}
