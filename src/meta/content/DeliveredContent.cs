using KalnCore;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace KalnMeta;

/// <summary>What a content host has sent is looked at as closely as what is written here, before anybody plays by it.</summary>
public static class DeliveredContent
{
    private const string Envelope = "clientGameConfig";

    /// <param name="folder">Holds all documents.</param>
    /// <param name="gameConfig">A document that counts in place of the one from there.</param>
    /// <param name="global">Likewise, as text.</param>
    public static IReadOnlyList<ContentFinding> FindFaults(string folder, string? gameConfig, string? global)
    {
        try
        {
            var game = Read<JObject>(gameConfig ?? Path.Combine(folder, ContentBuild.GameConfig));
            var rules = (JObject)game[Envelope]!;
            // Places are told, and known, from the rules on.
            game[Envelope] = null;
            ContentFiles files = new(
                rules, global is null ? Read<JObject>(Path.Combine(folder, ContentBuild.GlobalConfig)) : Parse<JObject>(new StringReader(global)), Read<JObject>(Path.Combine(folder, ContentBuild.Server)),
                Read<JArray>(Path.Combine(folder, ContentBuild.Tiles)), Read<JArray>(Path.Combine(folder, ContentBuild.Boards)), Read<JObject>(Path.Combine(folder, ContentBuild.Tutorials)),
                Read<JObject>(Path.Combine(folder, ContentBuild.Texts)), Read<JObject>(Path.Combine(folder, ContentBuild.Languages)),
                Directory.GetFiles(Path.Combine(folder, ContentBuild.TextsFolder)).ToDictionary(file => Path.GetFileNameWithoutExtension(file), Read<JObject>));
            ContentCheck.RunOverDelivered(WrittenContent.Read(files));
            return files.Findings;
        }
        // Each part of the check refuses in its own way what it never expected.
        catch (Exception e) when (e is not OutOfMemoryException)
        {
            return [new(ContentFiles.AnyFile, "", e.Message)];
        }
    }

    private static T Read<T>(string path) where T : JToken => Parse<T>(File.OpenText(path));

    private static T Parse<T>(TextReader text) where T : JToken
    {
        using JsonTextReader reader = new(text) { DateParseHandling = DateParseHandling.None };
        return (T)JToken.Load(reader);
    }
}
