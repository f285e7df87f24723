using KalnMeta;

namespace KalnClient;

/// <summary>The proof that a player is signed in to the phone's game service.</summary>
public sealed class GameCenterAuthenticationDto
{
    public string? publicKeyUrl, signature, salt, playerId, teamPlayerId, gamePlayerId, displayName, bundleId;
    public ulong timestamp;
}

/// <summary>Links the player's account with identities, and changes to another account.</summary>
public interface IAccountEventService
{
    void GameCenterConnect(string clientSecret, GameCenterAuthenticationDto authentication, DeviceDataDto deviceData, bool isCheat, EventCallback<GameCenterConnectResponseDto>? callback);
    void GameCenterDisconnect(string clientSecret, string gameCenterPlayerId, EventCallback? callback);
    void GoogleConnect(string googleId, string authCode, string clientSecret, DeviceDataDto deviceData, bool isCheat, EventCallback<GoogleConnectResponseDto>? callback);
    void GooglePlayDisconnect(string clientSecret, string googleId, EventCallback? callback);
    void VellIdLogin(string vellId, string clientSecret, string jwtToken, DeviceDataDto deviceData, bool isCheat, EventCallback<VellIdLoginResponseDto>? callback);
    void VellIdConnect(string vellId, string clientSecret, string jwtToken, DeviceDataDto deviceData, bool isCheat, EventCallback<VellIdConnectResponseDto>? callback);
    void VellIdDisconnect(string clientSecret, string vellId, EventCallback? callback);
    void TransferCodeConnect(string code, string clientSecret, DeviceDataDto deviceData, bool isCheat, EventCallback<TransferCodeConnectResponseDto>? callback);
}

/// <summary>The sign-in of phones. It is unavailable here and says so at once.</summary>
public static class GameCenterIntegrationApple
{
    /// <summary>Raised with a proof, or with the reason for its absence.</summary>
    public static event Action<GameCenterAuthenticationDto?, string?>? onAuthenticate;

    public static void Authenticate() => onAuthenticate?.Invoke(null, "Not supported");
    public static void AuthenticateAsync() => Authenticate();
    public static void ResetAllAchievements(Action<bool>? callback) => callback?.Invoke(true);
}
