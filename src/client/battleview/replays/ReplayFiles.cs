/*
 * Saves recordings of battles as text files in one folder and loads them again. The public save
 * methods choose a file name and leave the writing to SaveReplay, which puts optional information
 * and a blank line before the serialized battle. ReplayFile cuts that part off again.
 * LastBattleReplay is separate from the files and holds one recording in static memory.
 */
using KalnBattle;
using KalnCore;

namespace KalnClient;

/// <summary>What was written, or nothing.</summary>
public readonly record struct ReplaySaveResult(bool Success, string? FileContents, string? Replay, string? ExtraData);

/// <summary>
/// Recording begins after the last blank line: "info\n\nbattle" gives "battle", and content without
/// a blank line is used whole. White space at the end is left out of the search, or a final blank
/// line would give an empty recording. The serialized text must therefore contain no blank line
/// itself.
/// </summary>
public readonly record struct ReplayFile(string Name, string Content, DateTime CreationTime)
{
    /// <summary>The recording without what stands before it.</summary>
    public string Recording => Content[(Content.TrimEnd().LastIndexOf("\n\n", StringComparison.Ordinal) is >= 0 and var end ? end + 2 : 0)..].Trim();
}

/// <summary>The recordings of battles that are kept on the device.</summary>
public static partial class ReplayFiles
{
    private const string Folder = "replays", AutoBattles = "autobattles", Ending = ".replay.txt";
    private const int KeptReplays = 10;

    public static string PathForFileName(string name) => Path.Combine(Folder, name);

    /// <param name="extraInfo">Stands before the recording.</param>
    public static ReplaySaveResult SaveReplay(Replay? replay, string fileName, string? extraInfo)
    {
        // Nothing is written, and Success is false.
        if (replay == null) return default;
        var text = ReplaySerializer.SerializeReplay(replay, optimize: false);
        var contents = extraInfo == null ? text : $"{extraInfo}\n\n{text}";
        SaveLoad.SaveString(PathForFileName(fileName), contents);
        return new(true, contents, text, extraInfo);
    }

    /// <summary>One for each game mode.</summary>
    public static ReplaySaveResult SaveTempReplay(Replay? replay, string? extraInfo) => SaveReplay(replay, $"{ModeOf(replay)}-Temp{Ending}", extraInfo);

    public static ReplaySaveResult SaveLastReplay(Replay? replay, string? extraInfo)
    {
        var now = DateTime.UtcNow;
        var result = SaveReplay(replay, $"{ModeOf(replay)}-{now.Day}.{now.Month}.{now.Year}-{now.Hour:D2}{now.Minute:D2}{Ending}", extraInfo);
        // Runs after saving, so the new file counts among those kept.
        DeleteOldestReplays();
        return result;
    }

    /// <summary>A battle in which something went wrong while nobody watched.</summary>
    public static ReplaySaveResult SaveAutoBattleReplay(Replay? replay, string? extraInfo) =>
        SaveReplay(replay, Path.Combine(AutoBattles, $"AutoBattle_Error_{DateTime.Now.Ticks}{Ending}"), extraInfo);

    /// <summary>The oldest first.</summary>
    public static List<ReplayFile> LoadLastReplays()
    {
        // Only the folder itself is searched, so temporary replays are included but those in the
        // subfolder for automatic battles aren't.
        DirectoryInfo folder = new(Path.Combine(PathHelper.GetPersistentDataPath(), Folder));
        return !folder.Exists ? [] :
            [.. folder.GetFiles("*" + Ending).OrderBy(file => file.CreationTimeUtc).Select(file => new ReplayFile(file.Name, File.ReadAllText(file.FullName), file.CreationTimeUtc))];
    }

    public static void DeleteOldestReplays()
    {
        DirectoryInfo folder = new(Path.Combine(PathHelper.GetPersistentDataPath(), Folder));
        if (!folder.Exists) return;
        // With 12 files, the two oldest are deleted, whatever their ending.
        foreach (var file in folder.GetFiles().OrderByDescending(file => file.CreationTimeUtc).Skip(KeptReplays)) file.Delete();
    }

    /// <summary>
    /// Without metadata the mode is empty, and a temporary file is called "-Temp.replay.txt".
    /// </summary>
    private static string ModeOf(Replay? replay) => replay?.MetaData?.Mode.ToString() ?? "";
}

/// <summary>The recording of the battle that ended last.</summary>
public static class LastBattleReplay
{
    private static Replay? _replay;

    public static void Set(Replay? replay) => _replay = replay;
    public static Replay? Get() => _replay;
}
