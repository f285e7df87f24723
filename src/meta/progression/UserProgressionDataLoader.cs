using System.Diagnostics;
using System.Text;
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>The result of loading a state that was not in the form in which it was written.</summary>
/// <param name="From">The time at which the loaded state was saved; null if the player has to start again.</param>
public sealed record SavedStateRecovery(SavedStateFault Fault, DateTime? From);

public enum SavedStateFault
{
    Damaged = 0,
    Missing = 1,

    /// <summary>The file is locked by another program, or belongs to another user.</summary>
    Unreadable = 2,

    /// <summary>The file is undamaged, but this version does not know all of it.</summary>
    Newer = 3,
}

/// <summary>Files that belong to the player's state and are written together with it, such as the events that tell a server of its changes.</summary>
public interface IKeptWithState
{
    bool HasUnkeptChanges { get; }

    /// <param name="always">Whether the files are written even without changes, because the last attempt was taken back.</param>
    void Keep(bool always);
}

/// <summary>
/// Keeps the player's state in a file, with a copy of it, and another of the state at the last start of the game. If the file is damaged, the game continues with the newest intact one. Damaged files are kept under another name.
/// </summary>
/// <param name="environmentName">The server's name. A game without a server has a file of its own.</param>
/// <param name="onDiskWriteError">Called when the state could not be written.</param>
/// <param name="folder">The folder, relative to the data folder.</param>
public sealed class UserProgressionDataLoader(
    string? environmentName, IKalnLogger logger, ILogUploadManager? logUploadManager = null, Action? onDiskWriteError = null, string folder = "")
{
    public const string LOCAL_ENVIRONMENT = "local";
    public const string COPY_ENDING = ".copy", BACKUP_ENDING = ".bak", CORRUPT_ENDING = ".corrupt";
    private const int LongestInvalid = 9, MostSetAside = 9;

    /// <summary>Virus scanners and backup programs may lock a file for a moment, so it is tried again.</summary>
    private static readonly TimeSpan _patience = TimeSpan.FromSeconds(2), _pause = TimeSpan.FromMilliseconds(50);

    private readonly string _suffix = environmentName == LOCAL_ENVIRONMENT ? $"_{LOCAL_ENVIRONMENT}" : "";
    private bool _mustNotWrite, _mustRepeatOthers;

    private string FileName => Path.Combine(folder, $"user_progression{_suffix}.json");

    /// <summary>The files that are written together with the state; null as long as there are none.</summary>
    public IKeptWithState? Others { private get; set; }

    /// <summary>The problem that the player has to be told; null if the state was found as it had been saved.</summary>
    public SavedStateRecovery? Recovery { get; private set; }

    /// <summary>The reason for the last failure to save; null if the last attempt has worked.</summary>
    public string? SaveProblem { get; private set; }

    /// <summary>Whether the reason was a full disk.</summary>
    public bool IsDiskFull { get; private set; }

    public string FullUserProgressionFilePath() => Full(FileName);

    /// <summary>Returns the text of the file.</summary>
    public string LoadUserProgressionDataFileContent() => SaveLoad.LoadOrGetDefaultString(FileName, "{}");

    /// <summary>Finishes a save that was interrupted by the end of the game.</summary>
    /// <returns>False if that has to wait, for instance because the disk is read-only. The player's files can be read all the same, but not moved.</returns>
    public static bool TryFinishSaving(string folder)
    {
        try
        {
            AtomicFile.FinishTogether(Full(folder));
            return true;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            QMLogger.LogWarning($"The last save cannot be finished yet: {exception.Message}");
            return false;
        }
    }

    public (UserProgressionData State, bool IsNew) LoadOrCreate()
    {
        Reading main = Read(FileName), used = main;
        if (main.State == null)
        {
            used = Read(FileName + COPY_ENDING);
            // A file that never got its name may be newer than those that belong to it.
            if (used.State == null && main.Fault == SavedStateFault.Missing) used = Read(FileName + AtomicFile.TemporaryEnding);
            // The file is locked and newer than its copy, so it must not be overwritten.
            if (main.Fault == SavedStateFault.Unreadable && !(used.State != null && used.SavedAt >= main.SavedAt)) _mustNotWrite = true;
            if (used.State == null) used = Read(FileName + BACKUP_ENDING);
        }
        else if (main.Fault == null) Copy(FileName, FileName + BACKUP_ENDING);

        bool isNew = used.State == null;
        UserProgressionData data = used.State ?? new();
        if (isNew)
        {
            logger.Log("Created user progression file for first time (empty content or no file found). Resetting", LogLevel.Debug);
            data.Reset();
            data.player.SetName("");
            data.player.SetRealPowerLevel(new(1));
        }
        data.KeepSecretsIn(new PrivateFileStore(Path.Combine(folder, $"secrets{_suffix}.json")));
        // A file that never existed is no problem.
        if (main.Fault is { } fault && !(isNew && fault == SavedStateFault.Missing)) Recovery = new(fault, isNew ? null : used.SavedAt);
        Report(isNew, main.Problem);
        return (data, isNew);
    }

    /// <summary>Has to be called when the configuration is loaded. Writes the state.</summary>
    public void InitModel(UserProgressionData data, bool isNew, GameConfigDto gameConfig)
    {
        if (isNew) UserProgression.SetInitialValues(data, gameConfig);
        data.debug.OnLoad();
        IMigratable[] first = [data.pvp, data.campaigns, data.items, data.player];
        foreach (IMigratable part in first.Union(data.Parts<IMigratable>()))
        {
            try
            {
                part.Migrate(data, gameConfig);
            }
            catch (Exception exception)
            {
                logger.Log($"UserProgressionDataLoader.MigrateIfNeeded failed: {exception}", LogLevel.Error);
            }
        }
        Save(data);
    }

    public void Save(UserProgressionData data)
    {
        string json = SavedDataJson.Serialize(data);
        if (json.Length <= LongestInvalid)
        {
            logger.Log("UserProgressionDataLoader.Save: Generated Json is invalid", LogLevel.Error);
            return;
        }
        if (_mustNotWrite)
        {
            Fail("Another program holds the saved state.");
            return;
        }
        string text = SavedDataDigest.Add(json);
        if (!TryWriteTogether(text)) return;
        (SaveProblem, IsDiskFull) = (null, false);
        LookAtWritten();
    }

    /// <summary>Writes the other files if only they have changed.</summary>
    public void SaveOthers()
    {
        if (Others?.HasUnkeptChanges == true && !_mustNotWrite) TryWriteTogether(null);
    }

    /// <param name="text">The state; null to write only the other files.</param>
    private bool TryWriteTogether(string? text)
    {
        bool isRepeated = _mustRepeatOthers;
        _mustRepeatOthers = true;
        try
        {
            AtomicFile.WriteTogether(Full(folder), () =>
            {
                Others?.Keep(always: isRepeated);
                if (text == null) return;
                SaveLoad.SaveString(FileName, text);
                // This doesn't wait for the disk, as one safe file is enough.
                AtomicFile.Write(Full(FileName + COPY_ENDING), stream => stream.Write(Encoding.UTF8.GetBytes(text)), isDurable: false);
            });
            return !(_mustRepeatOthers = false);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            IsDiskFull = QMFileUtil.IsDiskFull(exception);
            Fail(exception.Message);
            return false;
        }
    }

    /// <summary>Checks whether the written file still exists, as virus scanners can remove it.</summary>
    private void LookAtWritten()
    {
        const string owner = "UserProgressionDataLoader.Save: ";
        try
        {
            FileInfo file = new(FullUserProgressionFilePath());
            if (!file.Exists) logger.Log(owner + "file doesnt exist", LogLevel.Error);
            else if (file.Length <= LongestInvalid) logger.Log(owner + "file is very small", LogLevel.Error);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            logger.Log(owner + "Analysis failed", LogLevel.Error);
        }
    }

    private void Fail(string problem)
    {
        if (SaveProblem != problem) logger.Log($"UserProgressionDataLoader.Save: IOException {problem}", LogLevel.Error);
        SaveProblem = problem;
        onDiskWriteError?.Invoke();
    }

    /// <param name="State">Null if the file can't be used.</param>
    /// <param name="Fault">Null if the file is as it was written.</param>
    private readonly record struct Reading(UserProgressionData? State, SavedStateFault? Fault = null, string? Problem = null, DateTime? SavedAt = null);

    private Reading Read(string fileName)
    {
        string path = AtomicFile.Find(Full(fileName));
        DateTime? savedAt = File.Exists(path) ? File.GetLastWriteTime(path) : null;
        string? text = null;
        try
        {
            text = LoadPatiently(fileName);
            if (text == null) return new(null, SavedStateFault.Missing, fileName == FileName && SaveLoad.Exists(FileName + BACKUP_ENDING) ? "The file is missing." : null);
            if (!SavedDataDigest.Check(text, out string json)) return Damaged("The file was changed by something else than the game.");
            List<string> leftOut = [];
            UserProgressionData? data = SavedDataJson.Deserialize<UserProgressionData>(json, leftOut.Add);
            if (data == null) return Damaged("File exists but could not be parsed.");
            // A state without units and resources was never played. If it were accepted, it would soon replace all copies.
            if (json == text && data.units.AmountOfUnits() == 0 && Enum.GetValues<ResourceCategory>().All(category => data.resources.GetAllAmountsOfCategory(category).Count == 0))
                return Damaged("The file tells of no player.");
            if (leftOut.Count == 0) return new(data, SavedAt: savedAt);
            SetAside(fileName, text);
            return new(data, SavedStateFault.Newer, string.Join(" ", leftOut), savedAt);
        }
        catch (JsonException exception)
        {
            return Damaged(exception.Message);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            return new(null, SavedStateFault.Unreadable, exception.Message, savedAt);
        }

        Reading Damaged(string problem)
        {
            SetAside(fileName, text);
            return new(null, SavedStateFault.Damaged, problem, savedAt);
        }
    }

    private static string? LoadPatiently(string fileName)
    {
        for (long start = Stopwatch.GetTimestamp(); ; Thread.Sleep(_pause))
        {
            try
            {
                return SaveLoad.Load(fileName);
            }
            catch (IOException) when (Stopwatch.GetElapsedTime(start) < _patience)
            {
                // The file may be free at the next attempt.
            }
        }
    }

    /// <summary>Keeps a damaged file under another name, so that it can still be repaired. Later damaged files do not replace it.</summary>
    /// <param name="text">The text of the file, which may be locked by now.</param>
    private void SetAside(string fileName, string? text)
    {
        if (fileName == FileName && text != null) logUploadManager?.UploadUserProgression(text);
        for (int i = 1; i <= MostSetAside; i++)
        {
            string name = fileName + CORRUPT_ENDING + (i == 1 ? "" : $"{i}");
            if (SaveLoad.Exists(name) && i < MostSetAside && !IsSame(fileName, name)) continue;
            Copy(fileName, name);
            return;
        }
    }

    private static bool IsSame(string a, string b)
    {
        try
        {
            return File.ReadAllBytes(Full(a)).AsSpan().SequenceEqual(File.ReadAllBytes(Full(b)));
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            return false;
        }
    }

    private void Copy(string from, string to)
    {
        try
        {
            AtomicFile.Copy(Full(from), Full(to));
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            logger.Log($"The saved state could not be copied: {exception.Message}", LogLevel.Warning);
        }
    }

    private static string Full(string fileName) => SaveLoad.fullFilenameResolver.GetFullFilename(fileName);

    private void Report(bool isNew, string? problem)
    {
        const string owner = "UserProgressionDataLoader: ";
        if (problem == null)
        {
            logger.Log(owner + (isNew ? "created new user state" : "loaded user state"), LogLevel.Debug);
            return;
        }
        string outcome = owner + "loading user state failed, " + (isNew ? "created new user" : "but recovered");
        logger.Log($"{outcome}. {problem}", LogLevel.Error);
        logUploadManager?.UploadClientLogs(outcome);
    }
}
