namespace KalnMeta;

/// <summary>The account at the server, and the sign-in services.</summary>
public interface IGameServices : IGameStateSyncer
{
    ISignInService? GooglePlayService { get; }
    ISignInService? GameCenterService { get; }
    ISignInService? VellIdService { get; }

    string? GetUserId();

    /// <summary>Whether a full state of the player is on its way.</summary>
    bool WillDoGetPlayer();

    /// <summary>Returns the secret that gives access to the account. It must never be logged.</summary>
    string? Debug_GetClientSecret();
    void Debug_LoginExistingUser(string userId, string clientSecret);

    /// <summary>Skips the next comparison of states, as after a change of the account they have nothing in common.</summary>
    void SkipNextDiscrepancyCheck();
}

/// <summary>Another account of the player, to which the game's account can be linked.</summary>
public interface ISignInService
{
    bool IsConnected();
}
