using KalnBattle;
using KalnCore;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace KalnMeta;

/// <summary>The built-in content, read through the records that a server's documents are read through.</summary>
public sealed class GameContent
{
    public ContentFiles Files { get; }
    public GameConfigDto Config { get; } = new();
    public GlobalConfigDto Global { get; private set; } = null!;
    public List<TileConfiguration> Tiles { get; private set; } = null!;
    public List<BoardConfiguration> Boards { get; private set; } = null!;

    GameContent(ContentFiles files)
    {
        Files = files;
        // Most of the time goes into what happens only once for each kind of record, so each section has its own thread.
        Parallel.Invoke(
        [
            .. files.Game.Properties().Select(section => (Section: section, Field: typeof(GameConfigDto).GetField(section.Name))).Where(entry => entry.Field is not null)
                .Select(entry => (Action)(() => entry.Field!.SetValue(Config, Read(entry.Section.Value, entry.Field.FieldType)))),
            () => Global = (GlobalConfigDto)Read(files.Global, typeof(GlobalConfigDto)),
            () => Tiles = (List<TileConfiguration>)Read(files.Tiles, typeof(List<TileConfiguration>)),
            () => Boards = (List<BoardConfiguration>)Read(files.Boards, typeof(List<BoardConfiguration>)),
        ]);
    }

    /// <summary>What cannot be read is among the findings of <see cref="Files"/>.</summary>
    public static GameContent Load(string folder)
    {
        // Meanwhile another thread learns to read records.
        _ = Task.Run(() => JsonConvert.DeserializeObject<UnitsConfigDto>("""{ "lineup": { "a": { "stats": {}, "weapons": [{}], "traits": ["Hero"] } }, "npc": { "a": { "stats": [{}] } }, "abilities": { "a": { "variables": { "a": ["1"] } } } }"""));
        return new(ContentFiles.Read(folder));
    }

    object Read(JToken document, Type type)
    {
        var serializer = JsonSerializer.CreateDefault();
        serializer.Error += (_, error) =>
        {
            error.ErrorContext.Handled = true;
            if (error.CurrentObject != error.ErrorContext.OriginalObject) return;
            var path = error.ErrorContext.Path;
            Files.Report(new ContentFinding(ContentFiles.FileOf(document.Root.SelectToken(path)), path, error.ErrorContext.Error.Message.Split(" Path '")[0]));
        };
        using var reader = new JTokenReader(document, document.Path);
        return serializer.Deserialize(reader, type) ?? Activator.CreateInstance(type)!;
    }
}
