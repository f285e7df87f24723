namespace KalnMeta;

/// <summary>The account at the server, and the sign-in services.</summary>
public interface IGameServices : IGameStateSyncer
{
    ISignInService? GooglePlayService { get; }
    ISignInService? GameCenterService { get; }
    ISignInService? VellIdService { get; }

    string? GetUserId();

    /// <summary>A full state of the player is on its way.</summary>
    bool WillDoGetPlayer();

    /// <summary>Whoever has it has the account: it must not be logged.</summary>
    string? Debug_GetClientSecret();
    void Debug_LoginExistingUser(string userId, string clientSecret);

    /// <summary>After a change of the account the states have nothing in common.</summary>
    void SkipNextDiscrepancyCheck();
}

/// <summary>Another account of the player, to which that of the game can be linked.</summary>
public interface ISignInService
{
    bool IsConnected();
}
