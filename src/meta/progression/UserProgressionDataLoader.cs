using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>
/// Keeps the state of the player in a file, and a copy of it as it was when the game last started. Whatever happens to the file, the player
/// goes on from one of them, and a file that cannot be read is set aside.
/// </summary>
/// <param name="environmentName">What is played on this machine alone has a file of its own.</param>
/// <param name="onDiskWriteError">Called when the state could not be written.</param>
/// <param name="folder">Relative to the data folder.</param>
public sealed class UserProgressionDataLoader(
    string? environmentName, IKalnLogger logger, ILogUploadManager? logUploadManager = null, Action? onDiskWriteError = null, string folder = "")
{
    public const string LOCAL_ENVIRONMENT = "local";
    public const string BACKUP_ENDING = ".bak", CORRUPT_ENDING = ".corrupt";
    const int LONGEST_INVALID = 9;

    readonly string _suffix = environmentName == LOCAL_ENVIRONMENT ? $"_{LOCAL_ENVIRONMENT}" : "";
    string FileName => Path.Combine(folder, $"user_progression{_suffix}.json");

    public string FullUserProgressionFilePath() => SaveLoad.fullFilenameResolver.GetFullFilename(FileName);

    /// <summary>The text as it lies there.</summary>
    public string LoadUserProgressionDataFileContent() => SaveLoad.LoadOrGetDefaultString(FileName, "{}");

    public (UserProgressionData State, bool IsNew) LoadOrCreate()
    {
        string? problem = null;
        UserProgressionData? data = Read(FileName, ref problem);
        if (problem != null) SetAside();
        else if (data != null) CopyTo(BACKUP_ENDING);

        bool isNew = false;
        if (data == null && SaveLoad.Exists(FileName + BACKUP_ENDING))
        {
            problem ??= "The file is missing.";
            data = Read(FileName + BACKUP_ENDING, ref problem);
        }
        if (data == null)
        {
            logger.Log("Created user progression file for first time (empty content or no file found). Resetting", LogLevel.Debug);
            (data, isNew) = (new(), true);
            data.Reset();
            data.player.SetName("");
            data.player.SetRealPowerLevel(new(1));
        }
        data.KeepSecretsIn(new PrivateFileStore(Path.Combine(folder, $"secrets{_suffix}.json")));
        Report(isNew, problem);
        return (data, isNew);
    }

    /// <summary>To be called when the configuration is there. Writes the state.</summary>
    public void InitModel(UserProgressionData data, bool isNew, GameConfigDto gameConfig)
    {
        if (isNew) UserProgression.SetInitialValues(data, gameConfig);
        data.debug.OnLoad();
        Action[] migrations =
        [
            () => data.pvp.MigrateIfNeeded(gameConfig), data.campaigns.MigrateIfNeeded, () => data.items.MigrateIfNeeded(data.units.units),
            data.player.MigrateIfNeeded, .. new IMigratable[] { data.ads, data.staminaShop, data.waves, data.treasureBeach }.Select(
                record => (Action)(() => record.MigrateIfNeeded(gameConfig))),
        ];
        foreach (Action migrate in migrations)
        {
            try
            {
                migrate();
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
        if (json.Length <= LONGEST_INVALID)
        {
            logger.Log("UserProgressionDataLoader.Save: Generated Json is invalid", LogLevel.Error);
            return;
        }
        try
        {
            SaveLoad.SaveString(FileName, json);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            logger.Log($"UserProgressionDataLoader.Save: IOException {exception.Message}", LogLevel.Error);
            onDiskWriteError?.Invoke();
        }
    }

    /// <param name="problem">Is set when the file is there and not all of it could be read.</param>
    UserProgressionData? Read(string fileName, ref string? problem)
    {
        try
        {
            if (SaveLoad.Load(fileName) is not { } text) return null;
            List<string> leftOut = [];
            UserProgressionData? data = SavedDataJson.Deserialize<UserProgressionData>(text, leftOut.Add);
            if (data == null) problem = "File exists but could not be parsed.";
            else if (leftOut.Count > 0) problem = string.Join(" ", leftOut);
            return data;
        }
        catch (Exception exception) when (exception is JsonException or IOException or UnauthorizedAccessException)
        {
            problem = exception.Message;
            return null;
        }
    }

    void SetAside()
    {
        logUploadManager?.UploadUserProgression(LoadUserProgressionDataFileContent());
        CopyTo(CORRUPT_ENDING);
    }

    void CopyTo(string ending)
    {
        try
        {
            SaveLoad.SaveString(FileName + ending, SaveLoad.Load(FileName));
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            logger.Log($"The saved state could not be copied: {exception.Message}", LogLevel.Warning);
        }
    }

    void Report(bool isNew, string? problem)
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
