using Engine;
using KalnMeta;
using Newtonsoft.Json;

namespace KalnClient;

/// <summary>News that come with the game. Their texts are terms, and their pictures are those of <see cref="NewsPicture"/>.</summary>
internal static class BuiltInHeadlines
{
    private const string HeadlinesBuiltInFilename = "headlines.json";

    private static readonly Lazy<List<HeadlineDTO>> _all = new(Read);

    public static IReadOnlyList<HeadlineDTO> All => _all.Value;

    /// <summary>Reads the news. Those with a condition are left out, as conditions are not supported yet.</summary>
    private static List<HeadlineDTO> Read() =>
        JsonConvert.DeserializeObject<HeadlinesDTO>(File.ReadAllText(Path.Combine(ContentFolder.Of("news"), HeadlinesBuiltInFilename)))?.items?.FindAll(it => it.condition == null) ?? [];
}
