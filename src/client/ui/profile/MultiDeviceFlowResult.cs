namespace KalnClient;

/// <summary>How it ended when the player linked an account.</summary>
public enum MultiDeviceFlowResult
{
    LOGGED_IN = 0,

    /// <summary>Nothing has changed.</summary>
    NOT_LOGGED_IN = 1,

    /// <summary>The player moves to the other account.</summary>
    SWITCH_USER = 2,
}
