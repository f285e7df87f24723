using Engine;
using Newtonsoft.Json;

namespace KalnClient;

/// <summary>The texts that the game brings along, as files of keys and words.</summary>
public static class ContentTexts
{
    /// <summary>Starts the English table. A file that cannot be read costs its own texts only.</summary>
    /// <param name="folder">Holds the game's content.</param>
    public static void Start(string folder)
    {
        TermTable table = new() { Name = "English", Language = "en" };
        var texts = Path.Combine(folder, "text");
        string[] files = Directory.Exists(texts) ? Directory.GetFiles(texts, "*.json") : [];
        foreach (var file in files.Order(StringComparer.Ordinal))
        {
            try
            {
                foreach (var (key, text) in JsonConvert.DeserializeObject<Dictionary<string, string>>(File.ReadAllText(file)) ?? []) table.Texts[key] = text;
            }
            catch (Exception e) when (e is JsonException or IOException)
            {
                Log.Write(LogKind.Error, $"{file} cannot be read: {e.Message}");
            }
        }
        Terms.Start(table);
    }
}
