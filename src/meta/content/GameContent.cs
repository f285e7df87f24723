using KalnBattle;
using KalnCore;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Newtonsoft.Json.Serialization;

namespace KalnMeta;

/// <summary>The content that comes with the game, read from the same documents that a server would send.</summary>
public class GameContent
{
    public GameConfigDto Config { get; protected init; } = null!;
    public GlobalConfigDto Global { get; protected init; } = null!;
    public ServerContentDto Server { get; protected init; } = null!;
    public List<TileConfiguration> Tiles { get; protected init; } = null!;
    public List<BoardConfiguration> Boards { get; protected init; } = null!;

    /// <summary>Tutorials and banners by id, as JSON. The client reads them further.</summary>
    public JObject Tutorials { get; protected init; } = null!;

    /// <summary>The versions of the documents; empty for content that was put together in memory.</summary>
    public ContentVersions Versions { get; protected init; } = new();

    /// <summary>The folder with the texts that belong to the content.</summary>
    public string? Folder { get; private init; }

    protected GameContent() { }

    private GameContent(string folder, string? gameConfig, GlobalConfigDto? global)
    {
        // Documents are read in parallel. Units take longest, so they have a thread of their own.
        GlobalConfigDto ownGlobal = null!;
        ServerContentDto server = null!;
        List<TileConfiguration> tiles = null!;
        List<BoardConfiguration> boards = null!;
        (Config, Versions) = (new(), ContentBuild.VersionsOf(folder));
        Parallel.Invoke(
            () => ReadSections(name => name == nameof(GameConfigDto.units)),
            () => ReadSections(name => name != nameof(GameConfigDto.units)),
            () => (ownGlobal, server, tiles, boards) =
                (global ?? Read<GlobalConfigDto>(ContentBuild.GlobalConfig), Read<ServerContentDto>(ContentBuild.Server), Read<List<TileConfiguration>>(ContentBuild.Tiles),
                    Read<List<BoardConfiguration>>(ContentBuild.Boards)));
        (Global, Server, Tiles, Boards, Tutorials) = (ownGlobal, server, tiles, boards, Read<JObject>(ContentBuild.Tutorials));

        T Read<T>(string name)
        {
            using JsonTextReader reader = new(File.OpenText(Path.Combine(folder, name)));
            return ContentReader.Create().Deserialize<T>(reader)!;
        }

        void ReadSections(Func<string, bool> isMine)
        {
            using JsonTextReader reader = new(File.OpenText(gameConfig ?? Path.Combine(folder, ContentBuild.GameConfig))) { DateParseHandling = DateParseHandling.None };
            var serializer = ContentReader.Create();
            // Moves the reader into the document, its only property and the configuration.
            for (var i = 0; i < 3; i++) reader.Read();
            while (reader.Read() && reader.TokenType == JsonToken.PropertyName)
            {
                var field = isMine((string)reader.Value!) ? typeof(GameConfigDto).GetField((string)reader.Value!) : null;
                reader.Read();
                if (field is null) reader.Skip();
                else field.SetValue(Config, serializer.Deserialize(reader, field.FieldType));
            }
        }
    }

    /// <param name="folder">The folder of the content's own files, from which documents are built when they have changed.</param>
    /// <param name="gameConfig">A configuration that replaces the folder's.</param>
    /// <param name="global">A global configuration that replaces the folder's.</param>
    public static GameContent Load(string folder, string? gameConfig = null, GlobalConfigDto? global = null) => ContentBuild.Read(folder, built => new GameContent(built, gameConfig, global) { Folder = folder });

    public static GlobalConfigDto? ReadGlobal(string json)
    {
        using JsonTextReader reader = new(new StringReader(json));
        return ContentReader.Create().Deserialize<GlobalConfigDto>(reader);
    }
}

/// <summary>The content read directly from its files, for checks that name file and place.</summary>
public sealed class WrittenContent : GameContent
{
    public ContentFiles Files { get; }

    private WrittenContent(ContentFiles files)
    {
        Files = files;
        Config = Read<GameConfigDto>(files.Game);
        Global = Read<GlobalConfigDto>(files.Global);
        Server = Read<ServerContentDto>(files.Server);
        Tiles = Read<List<TileConfiguration>>(files.Tiles);
        Boards = Read<List<BoardConfiguration>>(files.Boards);
        Tutorials = files.Tutorials;
    }

    /// <summary>Reads the files. Those that can't be read are among the findings of <see cref="Files"/>.</summary>
    public static WrittenContent Load(string folder) => new(ContentFiles.Read(folder));
    internal static WrittenContent Read(ContentFiles files) => new(files);

    private T Read<T>(JToken document) where T : new()
    {
        var serializer = ContentReader.Create();
        serializer.Error += (_, error) =>
        {
            error.ErrorContext.Handled = true;
            if (error.CurrentObject != error.ErrorContext.OriginalObject) return;
            var path = error.ErrorContext.Path;
            Files.Report(new ContentFinding(ContentFiles.FileOf(document.SelectToken(path)), path, error.ErrorContext.Error.Message.Split([" Path '", "\n", "\r"], default)[0]));
        };
        using JTokenReader reader = new(document);
        return serializer.Deserialize<T>(reader) ?? new();
    }
}

internal static class ContentReader
{
    private static readonly Records _records = new();

    public static JsonSerializer Create() => JsonSerializer.Create(new() { ContractResolver = _records, DateParseHandling = DateParseHandling.None });

    /// <summary>Sets fields by reflection: compiling a setter for each field would take longer than reading everything.</summary>
    private sealed class Records : DefaultContractResolver
    {
        protected override IValueProvider CreateMemberValueProvider(System.Reflection.MemberInfo member) => new ReflectionValueProvider(member);
    }
}
