using Engine;
using KalnMeta;
using Newtonsoft.Json;

namespace KalnClient;

/// <summary>The texts that the game brings along.</summary>
public static class ContentTexts
{
    /// <summary>Starts the English table.</summary>
    /// <param name="folder">Holds the game's content.</param>
    public static void Start(string folder) => Terms.Start(Read(folder));

    /// <summary>On any thread.</summary>
    /// <inheritdoc cref="Start"/>
    public static TermTable Read(string folder) => ContentBuild.Read(folder, built =>
    {
        TermTable table = new() { Name = "English", Language = "en" };
        JsonConvert.PopulateObject(File.ReadAllText(Path.Combine(built, ContentBuild.Texts)), table.Texts);
        return table;
    });
}
