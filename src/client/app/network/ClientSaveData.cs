using System.Diagnostics;
using System.Security.Cryptography;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json;

namespace KalnClient;

/// <summary>The account of this device. Its secret gives full access to it.</summary>
public sealed class UserData
{
    public string userId = "";
    public string clientSecret = "";

    /// <summary>The secret of this device for the match service.</summary>
    public string? matchSecret;
    public string? pgUsername, googleUserId, googleUsername, gameCenterUserId, gameCenterGameUserId, gameCenterTeamPlayerId, gameCenterUsername, vellId;
    public bool triedToGoogleConnect, triedToConnectToGameCenter;

    /// <summary>Whether the server stores no progress for any player.</summary>
    public bool tellsProgress;

    /// <summary>The previous accounts of this device, with the latest at the end. Their secrets exist nowhere else.</summary>
    public List<UserData>? former;

    /// <summary>Whether the server no longer knows the account. This may change again.</summary>
    public bool isLost;

    public static UserData Create() => new() { clientSecret = Convert.ToBase64String(RandomNumberGenerator.GetBytes(32)) };

    /// <summary>Adds the present account to the previous ones before it is replaced.</summary>
    public void KeepAsFormer(bool isLost)
    {
        if (userId.Length == 0) return;
        var kept = (UserData)MemberwiseClone();
        (kept.former, kept.isLost) = (null, isLost);
        former?.RemoveAll(it => it.userId == userId);
        (former ??= []).Add(kept);
    }

    /// <summary>Returns to a previous account.</summary>
    public void Become(UserData other)
    {
        (userId, clientSecret, pgUsername, googleUserId, googleUsername, vellId) = (other.userId, other.clientSecret, other.pgUsername, other.googleUserId, other.googleUsername, other.vellId);
        SetGameCenterUser(other.gameCenterUserId, other.gameCenterGameUserId, other.gameCenterTeamPlayerId, other.gameCenterUsername);
        (triedToGoogleConnect, triedToConnectToGameCenter) = (other.triedToGoogleConnect, other.triedToConnectToGameCenter);
        former?.RemoveAll(it => it.userId == userId);
    }

    public void SetGameCenterUser(string? playerId, string? gamePlayerId, string? teamPlayerId, string? username) =>
        (gameCenterUserId, gameCenterGameUserId, gameCenterTeamPlayerId, gameCenterUsername) = (playerId, gamePlayerId, teamPlayerId, username);
    public void RemoveGameCenterUser() => SetGameCenterUser(null, null, null, null);
    public void RemoveGoogleUser() => (googleUserId, googleUsername) = (null, null);
    public void RemoveVellIdUser() => vellId = null;
}

/// <summary>The player's account without its secret.</summary>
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

    /// <summary>Whether another program is using the file, so that the account is unknown yet. It is tried again from time to time.</summary>
    bool IsHeld { get; }

    /// <summary>The account's data. Changes are kept only after <see cref="Save"/>.</summary>
    UserData GetUserData();
    void Save();
}

/// <summary>Stores the account. The file is very important, so it has a copy and a checksum, and one that can't be read is never overwritten.</summary>
/// <param name="folder">The folder, relative to the data folder; null to save nothing.</param>
public sealed class ClientSaveData(EnvironmentData environment, string? folder = "") : IClientSaveData
{
    private const string CopyEnding = ".copy";
    private const int MillisBetweenTries = 1000;

    private readonly UserData _data = UserData.Create();
    private bool _isRead, _isHeld;
    private long _nextTry;

    public event Action<string>? onUserDataSaved;

    private string FileName => Path.Combine(folder!, $"userdata_{environment.EnvironmentName}.json");

    public bool IsHeld
    {
        get
        {
            GetUserData();
            if (_isHeld && Environment.TickCount64 >= _nextTry && TryRead(isPatient: false)) onUserDataSaved?.Invoke(_data.userId);
            return _isHeld;
        }
    }

    public UserData GetUserData()
    {
        if (!_isRead) TryRead(isPatient: true);
        return _data;
    }

    public void Save()
    {
        var data = GetUserData();
        if (folder is not null && !_isHeld) Write();
        onUserDataSaved?.Invoke(data.userId);
    }

    private void Write()
    {
        var text = SavedDataDigest.Add(ServerJson.ToText(_data));
        if (NetworkFile.Write(FileName, text, isPrivate: true)) NetworkFile.Write(FileName + CopyEnding, text, isPrivate: true);
    }

    private bool TryRead(bool isPatient)
    {
        (_isRead, _isHeld) = (true, false);
        if (folder is null) return true;
        try
        {
            if ((Read(FileName, isPatient) ?? Read(FileName + CopyEnding, isPatient)) is not { } json) return true;
            JsonConvert.PopulateObject(json, _data, ServerJson.Settings);
            // The account changes rarely, so a damaged file would stay damaged until the other one is as well.
            if (isPatient && NetworkFile.Find(FileName) != NetworkFile.Find(FileName + CopyEnding)) Write();
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            if (isPatient) QMLogger.LogWarning($"{FileName} cannot be read, so the server is not asked: {e.Message}");
            (_isHeld, _nextTry) = (true, Environment.TickCount64 + MillisBetweenTries);
        }
        return !_isHeld;
    }

    /// <returns>Null if there is no usable file.</returns>
    private string? Read(string fileName, bool isPatient)
    {
        string? text;
        try
        {
            text = isPatient ? NetworkFile.LoadPatiently(fileName) : SaveLoad.Load(fileName);
        }
        catch (UnauthorizedAccessException) when (fileName == FileName && WrittenAt(FileName + CopyEnding) >= WrittenAt(FileName))
        {
            // Nobody will release a file that the player may not read, but the copy says the same.
            return null;
        }
        if (text is null) return null;
        try
        {
            if (SavedDataDigest.Check(text, out var json) && ServerJson.Read<UserData>(json) is { clientSecret.Length: > 0 }) return json;
        }
        catch (Exception e) when (ServerJson.IsUnreadable(e))
        {
            // The error is logged below without the text.
        }
        NetworkFile.SetAside(fileName, text, isPrivate: true);
        return null;
    }

    private static DateTime WrittenAt(string fileName) => File.GetLastWriteTimeUtc(SaveLoad.fullFilenameResolver.GetFullFilename(fileName));
}

/// <summary>Reads and writes files that the game can do without. They are replaced as a whole. An unreadable one is renamed and counts as missing.</summary>
internal static class NetworkFile
{
    public const string BackupEnding = ".bak", CorruptEnding = ".corrupt";
    private const int MostSetAside = 9;

    /// <summary>The time for which an occupied file is tried again, and the pause between two attempts. Virus scanners and backup programs release a file after a moment.</summary>
    private static readonly TimeSpan _patience = TimeSpan.FromSeconds(2), _pause = TimeSpan.FromMilliseconds(50);

    /// <param name="isPrivate">Whether other users must not be able to read the renamed file either.</param>
    public static T? Read<T>(string fileName, bool isPrivate = false) where T : class
    {
        if (Find(fileName) is not { } text) return null;
        try
        {
            if (ServerJson.Read<T>(text) is { } record) return record;
        }
        catch (Exception e) when (ServerJson.IsUnreadable(e))
        {
            // The error is logged below without the text.
        }
        SetAside(fileName, text, isPrivate);
        return null;
    }

    /// <returns>The text; null if it can't be read.</returns>
    public static string? Find(string fileName)
    {
        try
        {
            return LoadPatiently(fileName);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            QMLogger.LogWarning($"{fileName} cannot be read: {e.Message}");
            return null;
        }
    }

    public static string? LoadPatiently(string fileName)
    {
        for (var start = Stopwatch.GetTimestamp(); ; Thread.Sleep(_pause))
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

    /// <summary>Renames an unreadable file, in case its data can still be saved. A later one doesn't replace it.</summary>
    public static void SetAside(string fileName, string text, bool isPrivate = false)
    {
        QMLogger.LogWarning($"{fileName} is damaged and was set aside");
        var name = fileName + CorruptEnding;
        for (var i = 2; i <= MostSetAside && IsOther(name, text); i++) name = $"{fileName}{CorruptEnding}{i}";
        Write(name, text, isPrivate);
    }

    private static bool IsOther(string fileName, string text)
    {
        try
        {
            return SaveLoad.Load(fileName) is { } known && known != text;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return true;
        }
    }

    /// <returns>Whether the file was written.</returns>
    public static bool Write(string fileName, string text, bool isPrivate = false, bool isDurable = true)
    {
        try
        {
            AtomicFile.Write(SaveLoad.fullFilenameResolver.GetFullFilename(fileName), stream =>
            {
                using StreamWriter writer = new(stream, leaveOpen: true);
                writer.Write(text);
            }, isPrivate, isDurable);
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            QMLogger.LogWarning($"{fileName} cannot be written: {e.Message}");
            return false;
        }
    }
}
