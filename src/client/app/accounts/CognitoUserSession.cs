using System.Buffers.Text;
using System.Security.Cryptography;
using System.Text;
using KalnCore;

namespace KalnClient;

/// <summary>The player who is logged in to the maker's player account, with his tokens.</summary>
public sealed class CognitoUserSessionData
{
    public string? idToken, refreshToken, userId, email, accessToken;
}

/// <summary>The account's data in an ID token.</summary>
public sealed class TokenPayloadDto
{
    public string? sub, email;
}

public static class AuthUtilities
{
    private const int PartsOfToken = 3;

    /// <summary>Reads an ID token. It has to come directly from the login service, because its signature isn't checked.</summary>
    /// <returns>Null if the text is no such token.</returns>
    public static TokenPayloadDto? GetTokenPayloadFromIdToken(string? idToken)
    {
        try
        {
            return idToken?.Split('.') is { Length: PartsOfToken } parts ? ServerJson.Read<TokenPayloadDto>(Encoding.UTF8.GetString(Base64Url.DecodeFromChars(parts[1]))) : null;
        }
        catch (Exception e) when (ServerJson.IsUnreadable(e))
        {
            return null;
        }
    }
}

/// <summary>Creates the proof that an answer belongs to the game that has started the login.</summary>
public static class OAuthPkceGenerator
{
    private const int Randomness = 32;

    public static (string Challenge, string Verifier) Generate()
    {
        var verifier = Base64UrlEncode(RandomNumberGenerator.GetBytes(Randomness));
        return (GetChallenge(verifier), verifier);
    }

    public static string GetChallenge(string verifier) => Base64UrlEncode(SHA256.HashData(Encoding.UTF8.GetBytes(verifier)));
    public static string Base64UrlEncode(byte[] bytes) => Base64Url.EncodeToString(bytes);
}

/// <summary>The session of the player account.</summary>
/// <param name="storage">Stores the session between runs; null to save nothing.</param>
public sealed class CognitoUserSessionManager(ISecureStore? storage)
{
    private const string Entry = "sdm_gnbs_44.wby", Expired = "EXPIRED: ";

    private CognitoUserSessionData? _userSessionData;

    public CognitoUserSessionData? GetUserSession() => _userSessionData;
    public string? GetRefreshToken() => _userSessionData?.refreshToken is { Length: > 0 } token ? token : null;
    public void Save() => storage?.Set(Entry, _userSessionData is null ? null : ServerJson.ToText(_userSessionData));

    public void Load()
    {
        try
        {
            _userSessionData = storage?.Get(Entry) is { } text ? ServerJson.Read<CognitoUserSessionData>(text) : null;
            KeepOutOfLogs(_userSessionData);
        }
        catch (Exception e) when (ServerJson.IsUnreadable(e))
        {
            QMLogger.LogWarning("The login of the player account was damaged");
        }
    }

    /// <returns>The new session; null if the ID token is invalid. Then the old one is kept.</returns>
    public CognitoUserSessionData? SetUserSessionData(string? idToken, string? refreshToken, string? accessToken)
    {
        if (AuthUtilities.GetTokenPayloadFromIdToken(idToken) is not { sub.Length: > 0 } payload || string.IsNullOrEmpty(accessToken)) return null;
        _userSessionData = new() { idToken = idToken, refreshToken = refreshToken, accessToken = accessToken, userId = payload.sub, email = payload.email };
        KeepOutOfLogs(_userSessionData);
        Save();
        return _userSessionData;
    }

    /// <summary>Lets the next renewal fail, as after a long time. For developers.</summary>
    public void ExpireSession()
    {
        if (GetRefreshToken() is { } token && !token.StartsWith(Expired, StringComparison.Ordinal)) _userSessionData!.refreshToken = Expired + token;
    }

    public void ClearUserSession()
    {
        _userSessionData = null;
        Save();
    }

    private static void KeepOutOfLogs(CognitoUserSessionData? session)
    {
        foreach (var secret in (ReadOnlySpan<string?>)[session?.idToken, session?.refreshToken, session?.accessToken]) LogSecrets.Add(secret);
    }
}

public sealed class RequestState
{
    public string? codeVerifier;
}

/// <summary>The logins that were started in the browser, by their identifiers.</summary>
public sealed class CognitoAuthenticationRequestStates
{
    public Dictionary<string, RequestState> states = [];

    public void AddState(string state, string codeVerifier) => states[state] = new() { codeVerifier = codeVerifier };

    /// <summary>Takes a login. Each of them can be used only once.</summary>
    public RequestState? GetStateAndRemove(string state) => states.Remove(state, out var request) ? request : null;
}

/// <summary>Stores the started logins, because the answer may start the game again.</summary>
/// <param name="folder">The folder, relative to the data folder; null to save nothing.</param>
public sealed class CognitoAuthenticationRequestStatesSaveLoad(string? folder)
{
    private const string FileName = "ac.json";

    /// <summary>Reads the started logins and removes them from the disk.</summary>
    public CognitoAuthenticationRequestStates LoadCache()
    {
        if (folder is null || !SaveLoad.Exists(Path.Combine(folder, FileName))) return new();
        var states = NetworkFile.Read<CognitoAuthenticationRequestStates>(Path.Combine(folder, FileName), isPrivate: true);
        Delete();
        return states is { states: not null } ? states : new();
    }

    public void Save(CognitoAuthenticationRequestStates states)
    {
        if (folder is not null) NetworkFile.Write(Path.Combine(folder, FileName), ServerJson.ToText(states), isPrivate: true);
    }

    public void Delete()
    {
        try
        {
            SaveLoad.Delete(Path.Combine(folder!, FileName));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            QMLogger.LogWarning($"{FileName} cannot be deleted: {e.Message}");
        }
    }
}
