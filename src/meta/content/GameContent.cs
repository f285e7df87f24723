using KalnBattle;
using KalnCore;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Newtonsoft.Json.Serialization;

namespace KalnMeta;

/// <summary>The built-in content, read through the records that a server's documents are read through.</summary>
public class GameContent
{
    public GameConfigDto Config { get; protected init; } = null!;
    public GlobalConfigDto Global { get; protected init; } = null!;
    public ServerContentDto Server { get; protected init; } = null!;
    public List<TileConfiguration> Tiles { get; protected init; } = null!;
    public List<BoardConfiguration> Boards { get; protected init; } = null!;

    /// <summary>As they are written, by id: what they point at belongs to the screens.</summary>
    public JObject Tutorials { get; protected init; } = null!;

    /// <summary>As it came with the game. None for content that was never built.</summary>
    public ContentVersions Versions { get; protected init; } = new();

    /// <summary>Where the texts are that belong to it.</summary>
    public string? Folder { get; private init; }

    protected GameContent() { }

    private GameContent(string folder, string? gameConfig, GlobalConfigDto? global)
    {
        // Most of the time goes into what happens only once for each kind of record, so units have their own thread.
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
            // Into the document, the envelope's only property and the configuration.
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

    /// <param name="folder">Holds the content as it is written. What it says is read from the documents that are built from it.</param>
    /// <param name="gameConfig">A document that counts in place of the one from there.</param>
    /// <param name="global">Likewise.</param>
    public static GameContent Load(string folder, string? gameConfig = null, GlobalConfigDto? global = null) => ContentBuild.Read(folder, built => new GameContent(built, gameConfig, global) { Folder = folder });

    public static GlobalConfigDto? ReadGlobal(string json)
    {
        using JsonTextReader reader = new(new StringReader(json));
        return ContentReader.Create().Deserialize<GlobalConfigDto>(reader);
    }
}

/// <summary>The content straight from its files, for those who look for faults in them.</summary>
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

    /// <summary>What cannot be read is among the findings of <see cref="Files"/>.</summary>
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

    /// <summary>Sets fields the plain way: compiling a setter for each takes longer than all the reading.</summary>
    private sealed class Records : DefaultContractResolver
    {
        protected override IValueProvider CreateMemberValueProvider(System.Reflection.MemberInfo member) => new ReflectionValueProvider(member);
    }
}
