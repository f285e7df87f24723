using KalnBattle;
using KalnCore;
using Newtonsoft.Json;

namespace KalnClient;

/// <summary>What was written, or nothing.</summary>
public readonly record struct ReplaySaveResult(bool Success, string? FileContents, string? Replay, string? ExtraData);

public readonly record struct ReplayFile(string Name, string Content, DateTime CreationTime)
{
    /// <summary>The recording without what stands before it.</summary>
    public string Recording => Content[(Content.TrimEnd().LastIndexOf("\n\n", StringComparison.Ordinal) is >= 0 and var end ? end + 2 : 0)..].Trim();

    /// <summary>Whatever stands before it.</summary>
    public bool Holds(string recording) => Recording == new ReplayFile("", recording, default).Recording;
}

/// <summary>The recordings of battles that are kept on the device.</summary>
public static class ReplayFiles
{
    private const string Folder = "replays", AutoBattles = "autobattles", Determinism = "determinism", DeterminismResults = "results", Ending = ".replay.txt";
    private const int KeptReplays = 10, KeptDeterminismResults = 11;

    /// <summary>Off where battles are shown to nobody: their recordings would push out those of the player.</summary>
    public static bool KeepsPlayedBattles { get; set; } = true;

    /// <exception cref="IOException">Recordings could not be kept, and who asks for them should know before.</exception>
    public static void MakeRoom() => Directory.CreateDirectory(SaveLoad.fullFilenameResolver.GetFullFilename(Folder));

    public static string PathForFileName(string name) => Path.Combine(Folder, name);

    /// <param name="extraInfo">Stands before the recording.</param>
    public static ReplaySaveResult SaveReplay(Replay? replay, string fileName, string? extraInfo) => SaveReplay(replay, fileName, extraInfo, isKept: true);

    private static ReplaySaveResult SaveReplay(Replay? replay, string fileName, string? extraInfo, bool isKept)
    {
        if (replay == null) return default;
        var text = ReplaySerializer.SerializeReplay(replay, optimize: false);
        var contents = extraInfo == null ? text : $"{extraInfo}\n\n{text}";
        if (isKept) Keep(fileName, contents);
        return new(true, contents, text, extraInfo);
    }

    /// <summary>A battle counts also where its recording finds no room.</summary>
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

    /// <summary>One for each game mode.</summary>
    public static ReplaySaveResult SaveTempReplay(Replay? replay, string? extraInfo) => SaveReplay(replay, $"{ModeOf(replay)}-Temp{Ending}", extraInfo, KeepsPlayedBattles);

    public static ReplaySaveResult SaveLastReplay(Replay? replay, string? extraInfo)
    {
        var now = TimeManager.CurrentClientTimeUtc();
        var result = SaveReplay(replay, $"{ModeOf(replay)}-{now.Day}.{now.Month}.{now.Year}-{now.Hour:D2}{now.Minute:D2}{Ending}", extraInfo, KeepsPlayedBattles);
        if (KeepsPlayedBattles) DeleteOldestReplays();
        return result;
    }

    /// <summary>Whatever lies in the folder counts. One that somebody else has open goes after a later battle: this one has to come to its end.</summary>
    public static void DeleteOldestReplays()
    {
        foreach (var path in Try(static () => SaveLoad.List(Folder).OrderByDescending(SaveLoad.GetFileCreationTime).Skip(KeptReplays).ToList()) ?? []) Try(() => SaveLoad.Delete(path));
    }

    public static List<string> ListAllReplayFilePaths() => SaveLoad.List(Folder, Ending);
    public static bool HasLastReplays() => ListAllReplayFilePaths().Count > 0;

    /// <summary>The oldest first.</summary>
    public static List<ReplayFile> LoadLastReplays() =>
        [.. ListAllReplayFilePaths().Select(LoadFile).OfType<ReplayFile>().OrderBy(file => new DateTimeOffset(file.CreationTime).ToUnixTimeSeconds())];

    /// <summary>A battle in which something went wrong while nobody watched.</summary>
    public static ReplaySaveResult SaveAutoBattleReplay(Replay? replay, string? extraInfo) =>
        SaveReplay(replay, Path.Combine(AutoBattles, $"AutoBattle_Error_{DateTime.Now.Ticks}{Ending}"), extraInfo);

    public static List<string> ListAllAutoBattleFilePaths() => SaveLoad.List(PathForFileName(AutoBattles), Ending);
    public static int CountAllAutoBattleReplays() => ListAllAutoBattleFilePaths().Count;
    public static void DeleteAllAutoBattleReplays() => ListAllAutoBattleFilePaths().ForEach(path => SaveLoad.Delete(path));

    /// <summary>In one text, for somebody who reads it.</summary>
    public static string LoadAllAutoBattleReplays() => string.Join(
        "\n\n\n\n", ListAllAutoBattleFilePaths().Select(path => (path, Content: Try(() => SaveLoad.Load(path)))).Where(file => file.Content != null)
            .Select(file => $"{new string('-', 44)}\n{file.path}\n\n{file.Content}"));

    /// <summary>The battle that developers repeat again and again. None until one was put there.</summary>
    public static ReplayFile? LoadDeterminismReplay() => LoadFile(Path.Combine(Determinism, "source" + Ending));

    /// <returns>False when enough are kept already.</returns>
    public static bool SaveDeterminismResult(ValidationResult result)
    {
        var folder = Path.Combine(Determinism, DeterminismResults);
        if (SaveLoad.List(folder).Count >= KeptDeterminismResults) return false;
        var json = Write(result);
        SaveLoad.SaveString(Path.Combine(folder, $"{Md5.CreateMd5Ascii($"{json}{DateTime.Now.Ticks}")}.txt"), json);
        return true;
    }

    /// <summary>With the whole battle as it stood at its end.</summary>
    public static string Write(ValidationResult result) => JsonConvert.SerializeObject(result, new MatchStateConverter(), new AsTextConverter<InvalidMessage>());

    private static ReplayFile? LoadFile(string path) => Try(() => SaveLoad.Load(path)) is { } content ? new(Path.GetFileName(path), content, SaveLoad.GetFileCreationTime(path)) : null;

    /// <summary>A recording that cannot be had now harms no other.</summary>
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

    /// <summary>For what would bring half the battle with it.</summary>
    private sealed class AsTextConverter<T> : JsonConverter<T>
    {
        public override void WriteJson(JsonWriter writer, T? value, JsonSerializer serializer) => writer.WriteValue(value?.ToString());
        public override T ReadJson(JsonReader reader, Type objectType, T? existingValue, bool hasExistingValue, JsonSerializer serializer) => throw new NotSupportedException();
    }
}

/// <summary>The recording of the battle that ended last.</summary>
public static class LastBattleReplay
{
    private static Replay? _replay;

    public static void Set(Replay? replay) => _replay = replay;
    public static Replay? Get() => _replay;
}
