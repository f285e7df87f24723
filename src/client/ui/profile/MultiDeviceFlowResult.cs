namespace KalnClient;

/// <summary>The result of linking an account.</summary>
public enum MultiDeviceFlowResult
{
    LOGGED_IN = 0,

    /// <summary>The player has cancelled, or linking has failed.</summary>
    NOT_LOGGED_IN = 1,

    /// <summary>The game changes to the other account.</summary>
    SWITCH_USER = 2,
}
