using Engine;
using KalnMeta;
using Newtonsoft.Json;

namespace KalnClient;

/// <summary>Reads the tables of texts that come with the game.</summary>
public static class ContentTexts
{
    /// <summary>The language in which all texts are written first.</summary>
    public const string English = "en";

    /// <summary>Loads the English table.</summary>
    /// <param name="folder">The folder with the game's content.</param>
    public static void Start(string folder) => Terms.Start(Read(folder));

    /// <summary>Reads the table of a language. Can be called on any thread.</summary>
    /// <inheritdoc cref="Start"/>
    public static TermTable Read(string folder, string language = English) => ContentBuild.Read(folder, built =>
    {
        TermTable table = new() { Name = language, Language = language };
        JsonConvert.PopulateObject(File.ReadAllText(Path.Combine(built, ContentBuild.TextsOf(language))), table.Texts);
        KalnLocalization.Languages.PostProcessLanguageSource(table);
        return table;
    });

    /// <inheritdoc cref="Read"/>
    public static LocalizationManifest ReadManifest(string folder) =>
        ContentBuild.Read(folder, built => JsonConvert.DeserializeObject<LocalizationManifest>(File.ReadAllText(Path.Combine(built, ContentBuild.Languages)))!);
}
