using System.Security.Cryptography;
using KalnCore;
using Newtonsoft.Json;

namespace KalnClient;

/// <summary>The account of this device. Whoever has its secret has the account.</summary>
public sealed class UserData
{
    public string userId = "";
    public string clientSecret = "";
    public string? pgUsername, googleUserId, googleUsername, gameCenterUserId, gameCenterGameUserId, gameCenterTeamPlayerId, gameCenterUsername, vellId;
    public bool triedToGoogleConnect, triedToConnectToGameCenter;

    public static UserData Create() => new() { clientSecret = Convert.ToBase64String(RandomNumberGenerator.GetBytes(32)) };

    public void SetGameCenterUser(string? playerId, string? gamePlayerId, string? teamPlayerId, string? username) =>
        (gameCenterUserId, gameCenterGameUserId, gameCenterTeamPlayerId, gameCenterUsername) = (playerId, gamePlayerId, teamPlayerId, username);
    public void RemoveGameCenterUser() => SetGameCenterUser(null, null, null, null);
    public void RemoveGoogleUser() => (googleUserId, googleUsername) = (null, null);
    public void RemoveVellIdUser() => vellId = null;
}

/// <summary>Who plays, without the secret.</summary>
public sealed record LoginUser(
    string userType = "anonymous", string userId = "", string? pgUsername = null, string? googleUsername = null, string? googleUserId = null, string? gameCenterUsername = null,
    string? gameCenterUserId = null)
{
    public LoginUser(UserData data) : this(
        data.pgUsername is null ? "anonymous" : "pg", data.userId, data.pgUsername, data.googleUsername, data.googleUserId, data.gameCenterUsername, data.gameCenterUserId) { }
}

public interface IClientSaveData
{
    event Action<string>? onUserDataSaved;

    /// <summary>The one record. What is changed in it stays only after <see cref="Save"/>.</summary>
    UserData GetUserData();
    void Save();
}

/// <param name="folder">Relative to the data folder; none for a player who is not kept.</param>
public sealed class ClientSaveData(EnvironmentData environment, string? folder = "") : IClientSaveData
{
    private UserData? _data;

    public event Action<string>? onUserDataSaved;

    private string FileName => Path.Combine(folder!, $"userdata_{environment.EnvironmentName}.json");

    public UserData GetUserData()
    {
        if (_data is not null) return _data;
        var data = folder is null ? null : NetworkFile.Read<UserData>(FileName, isPrivate: true);
        return _data = data is { clientSecret.Length: > 0 } ? data : UserData.Create();
    }

    public void Save()
    {
        var data = GetUserData();
        if (folder is not null) NetworkFile.Write(FileName, ServerJson.ToText(data), isPrivate: true);
        onUserDataSaved?.Invoke(data.userId);
    }
}

/// <summary>Files that the game can do without. They are replaced whole, and one that cannot be read is set aside and counts as missing.</summary>
internal static class NetworkFile
{
    public const string BackupEnding = ".bak", CorruptEnding = ".corrupt";

    /// <param name="isPrivate">It is set aside so that nobody else can read it either.</param>
    public static T? Read<T>(string fileName, bool isPrivate = false) where T : class
    {
        try
        {
            if (SaveLoad.Load(fileName) is not { } text) return null;
            try
            {
                if (ServerJson.Read<T>(text) is { } record) return record;
            }
            catch (Exception e) when (ServerJson.IsUnreadable(e))
            {
                // It is told below, without its text.
            }
            SetAside(fileName, text, isPrivate);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            QMLogger.LogWarning($"{fileName} cannot be read: {e.Message}");
        }
        return null;
    }

    public static void SetAside(string fileName, string text, bool isPrivate = false)
    {
        QMLogger.LogWarning($"{fileName} is damaged and was set aside");
        Write(fileName + CorruptEnding, text, isPrivate);
    }

    /// <returns>Whether it is on the disk now.</returns>
    public static bool Write(string fileName, string text, bool isPrivate = false, bool keepsBackup = false)
    {
        var path = SaveLoad.fullFilenameResolver.GetFullFilename(fileName);
        try
        {
            QMFileUtil.CreateDirectoryForFile(path);
            // Never without a whole file under one of both names.
            if (keepsBackup && File.Exists(path)) File.Copy(path, path + BackupEnding, overwrite: true);
            AtomicFile.Write(path, stream =>
            {
                using StreamWriter writer = new(stream, leaveOpen: true);
                writer.Write(text);
            }, isPrivate);
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            QMLogger.LogWarning($"{fileName} cannot be written: {e.Message}");
            return false;
        }
    }
}
