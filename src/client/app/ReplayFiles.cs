using KalnBattle;
using KalnCore;
using Newtonsoft.Json;

namespace KalnClient;

/// <summary>The files that were written; empty if there are none.</summary>
public readonly record struct ReplaySaveResult(bool Success, string? FileContents, string? Replay, string? ExtraData);

public readonly record struct ReplayFile(string Name, string Content, DateTime CreationTime)
{
    /// <summary>The recording without the text before it.</summary>
    public string Recording => Content[(Content.TrimEnd().LastIndexOf("\n\n", StringComparison.Ordinal) is >= 0 and var end ? end + 2 : 0)..].Trim();

    /// <summary>Whether the file has this recording, whatever the text before it.</summary>
    public bool Holds(string recording) => Recording == new ReplayFile("", recording, default).Recording;
}

/// <summary>The recordings of battles on the device.</summary>
public static class ReplayFiles
{
    private const string Folder = "replays", AutoBattles = "autobattles", Determinism = "determinism", DeterminismResults = "results", Ending = ".replay.txt";
    private const int KeptReplays = 10, KeptDeterminismResults = 11;

    /// <summary>Whether played battles are stored. Tools switch this off, because their battles would replace the player's.</summary>
    public static bool KeepsPlayedBattles { get; set; } = true;

    /// <exception cref="IOException">Recordings could not be kept, and who asks for them should know before.</exception>
    public static void MakeRoom() => Directory.CreateDirectory(SaveLoad.fullFilenameResolver.GetFullFilename(Folder));

    public static string PathForFileName(string name) => Path.Combine(Folder, name);

    /// <param name="extraInfo">A text that is written before the recording.</param>
    public static ReplaySaveResult SaveReplay(Replay? replay, string fileName, string? extraInfo) => SaveReplay(replay, fileName, extraInfo, isKept: true);

    private static ReplaySaveResult SaveReplay(Replay? replay, string fileName, string? extraInfo, bool isKept)
    {
        if (replay == null) return default;
        var text = ReplaySerializer.SerializeReplay(replay, optimize: false);
        var contents = extraInfo == null ? text : $"{extraInfo}\n\n{text}";
        if (isKept) Keep(fileName, contents);
        return new(true, contents, text, extraInfo);
    }

    /// <summary>Stores a file. An error is only logged, because the battle counts without its recording, too.</summary>
    private static void Keep(string fileName, string contents)
    {
        try
        {
            SaveLoad.SaveString(PathForFileName(fileName), contents);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            QMLogger.LogWarning($"The recording {fileName} could not be saved: {e.Message}");
        }
    }

    /// <summary>Stores a temporary recording, of which there is one for each game mode.</summary>
    public static ReplaySaveResult SaveTempReplay(Replay? replay, string? extraInfo) => SaveReplay(replay, $"{ModeOf(replay)}-Temp{Ending}", extraInfo, KeepsPlayedBattles);

    public static ReplaySaveResult SaveLastReplay(Replay? replay, string? extraInfo)
    {
        var now = TimeManager.CurrentClientTimeUtc();
        var result = SaveReplay(replay, $"{ModeOf(replay)}-{now.Day}.{now.Month}.{now.Year}-{now.Hour:D2}{now.Minute:D2}{Ending}", extraInfo, KeepsPlayedBattles);
        if (KeepsPlayedBattles) DeleteOldestReplays();
        return result;
    }

    /// <summary>Deletes the oldest recordings in the folder. A file that is in use is deleted after a later battle, because the present battle must not wait for it.</summary>
    public static void DeleteOldestReplays()
    {
        foreach (var path in Try(static () => SaveLoad.List(Folder).OrderByDescending(SaveLoad.GetFileCreationTime).Skip(KeptReplays).ToList()) ?? []) Try(() => SaveLoad.Delete(path));
    }

    public static List<string> ListAllReplayFilePaths() => SaveLoad.List(Folder, Ending);
    public static bool HasLastReplays() => ListAllReplayFilePaths().Count > 0;

    /// <summary>The stored recordings, beginning with the oldest.</summary>
    public static List<ReplayFile> LoadLastReplays() =>
        [.. ListAllReplayFilePaths().Select(LoadFile).OfType<ReplayFile>().OrderBy(file => new DateTimeOffset(file.CreationTime).ToUnixTimeSeconds())];

    /// <summary>Stores an automatic battle in which an error has happened.</summary>
    public static ReplaySaveResult SaveAutoBattleReplay(Replay? replay, string? extraInfo) =>
        SaveReplay(replay, Path.Combine(AutoBattles, $"AutoBattle_Error_{DateTime.Now.Ticks}{Ending}"), extraInfo);

    public static List<string> ListAllAutoBattleFilePaths() => SaveLoad.List(PathForFileName(AutoBattles), Ending);
    public static int CountAllAutoBattleReplays() => ListAllAutoBattleFilePaths().Count;
    public static void DeleteAllAutoBattleReplays() => ListAllAutoBattleFilePaths().ForEach(path => SaveLoad.Delete(path));

    /// <summary>All these recordings as a single text, for reading.</summary>
    public static string LoadAllAutoBattleReplays() => string.Join(
        "\n\n\n\n", ListAllAutoBattleFilePaths().Select(path => (path, Content: Try(() => SaveLoad.Load(path)))).Where(file => file.Content != null)
            .Select(file => $"{new string('-', 44)}\n{file.path}\n\n{file.Content}"));

    /// <summary>The battle that developers repeat to compare its results; null until one was placed there.</summary>
    public static ReplayFile? LoadDeterminismReplay() => LoadFile(Path.Combine(Determinism, "source" + Ending));

    /// <returns>False if enough results are stored already.</returns>
    public static bool SaveDeterminismResult(ValidationResult result)
    {
        var folder = Path.Combine(Determinism, DeterminismResults);
        if (SaveLoad.List(folder).Count >= KeptDeterminismResults) return false;
        var json = Write(result);
        SaveLoad.SaveString(Path.Combine(folder, $"{Md5.CreateMd5Ascii($"{json}{DateTime.Now.Ticks}")}.txt"), json);
        return true;
    }

    /// <summary>The result as text, with the final state of the battle.</summary>
    public static string Write(ValidationResult result) => JsonConvert.SerializeObject(result, new MatchStateConverter(), new AsTextConverter<InvalidMessage>());

    private static ReplayFile? LoadFile(string path) => Try(() => SaveLoad.Load(path)) is { } content ? new(Path.GetFileName(path), content, SaveLoad.GetFileCreationTime(path)) : null;

    /// <summary>Runs an action. An error returns null, so that other recordings aren't affected.</summary>
    private static T? Try<T>(Func<T> act)
    {
        try
        {
            return act();
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            QMLogger.LogWarning($"A recording is left alone: {e.Message}");
            return default;
        }
    }

    private static string ModeOf(Replay? replay) => replay?.MetaData?.Mode.ToString() ?? "";

    /// <summary>Writes objects as their text, because they would include half of the battle otherwise.</summary>
    private sealed class AsTextConverter<T> : JsonConverter<T>
    {
        public override void WriteJson(JsonWriter writer, T? value, JsonSerializer serializer) => writer.WriteValue(value?.ToString());
        public override T ReadJson(JsonReader reader, Type objectType, T? existingValue, bool hasExistingValue, JsonSerializer serializer) => throw new NotSupportedException();
    }
}

/// <summary>The recording of the last battle.</summary>
public static class LastBattleReplay
{
    private static Replay? _replay;

    public static void Set(Replay? replay) => _replay = replay;
    public static Replay? Get() => _replay;
}
