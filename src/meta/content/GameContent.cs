using KalnBattle;
using KalnCore;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace KalnMeta;

/// <summary>The built-in content, read through the records that a server's documents are read through.</summary>
public sealed class GameContent
{
    public ContentFiles Files { get; }
    public GameConfigDto Config { get; }
    public GlobalConfigDto Global { get; }
    public List<TileConfiguration> Tiles { get; }
    public List<BoardConfiguration> Boards { get; }

    GameContent(ContentFiles files)
    {
        Files = files;
        Config = Read<GameConfigDto>(files.Game);
        Global = Read<GlobalConfigDto>(files.Global);
        Tiles = Read<List<TileConfiguration>>(files.Tiles);
        Boards = Read<List<BoardConfiguration>>(files.Boards);
    }

    /// <summary>What cannot be read is among the findings of <see cref="Files"/>.</summary>
    public static GameContent Load(string folder) => new(ContentFiles.Read(folder));

    T Read<T>(JToken document) where T : new()
    {
        var serializer = JsonSerializer.CreateDefault();
        serializer.Error += (_, error) =>
        {
            error.ErrorContext.Handled = true;
            if (error.CurrentObject != error.ErrorContext.OriginalObject) return;
            Files.Findings.Add(new(ContentFiles.FileOf(document.SelectToken(error.ErrorContext.Path)), error.ErrorContext.Path, error.ErrorContext.Error.Message.Split(" Path '")[0]));
        };
        using var reader = document.CreateReader();
        return serializer.Deserialize<T>(reader) ?? new();
    }
}
