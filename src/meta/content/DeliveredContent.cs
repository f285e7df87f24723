using KalnCore;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace KalnMeta;

/// <summary>Checks content from a host as thoroughly as the game's own, before it is used.</summary>
public static class DeliveredContent
{
    private const string Envelope = "clientGameConfig";

    /// <param name="folder">The folder with all documents.</param>
    /// <param name="gameConfig">A configuration that replaces the one in the folder.</param>
    /// <param name="global">A global configuration, as text, that replaces the one in the folder.</param>
    /// <returns>The first fault; null if there is none.</returns>
    public static ContentFinding? FindFault(string folder, string? gameConfig, string? global)
    {
        ContentFiles? files = null;
        try
        {
            var game = Read<JObject>(gameConfig ?? Path.Combine(folder, ContentBuild.GameConfig));
            var rules = (JObject)game[Envelope]!;
            // Findings name their place within the configuration, so its outer object is removed.
            game[Envelope] = null;
            files = new(
                rules, global is null ? Read<JObject>(Path.Combine(folder, ContentBuild.GlobalConfig)) : Parse<JObject>(new StringReader(global)), Read<JObject>(Path.Combine(folder, ContentBuild.Server)),
                Read<JArray>(Path.Combine(folder, ContentBuild.Tiles)), Read<JArray>(Path.Combine(folder, ContentBuild.Boards)), Read<JObject>(Path.Combine(folder, ContentBuild.Tutorials)),
                Read<JObject>(Path.Combine(folder, ContentBuild.Texts)), Read<JObject>(Path.Combine(folder, ContentBuild.Languages)),
                Directory.GetFiles(Path.Combine(folder, ContentBuild.TextsFolder)).ToDictionary(file => Path.GetFileNameWithoutExtension(file), Read<JObject>)) { IsOneFindingEnough = true };
            ContentCheck.RunOverDelivered(WrittenContent.Read(files));
            return null;
        }
        // Bad content can make each part of the check throw another kind of exception.
        catch (Exception e) when (e is not OutOfMemoryException)
        {
            return files?.Findings.FirstOrDefault() ?? new(ContentFiles.AnyFile, "", e.Message);
        }
    }

    private static T Read<T>(string path) where T : JToken => Parse<T>(File.OpenText(path));

    private static T Parse<T>(TextReader text) where T : JToken
    {
        using JsonTextReader reader = new(text) { DateParseHandling = DateParseHandling.None };
        return (T)JToken.Load(reader);
    }
}
