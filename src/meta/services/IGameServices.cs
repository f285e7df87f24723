namespace KalnMeta;

/// <summary>The account at the server, and the sign-in services.</summary>
public interface IGameServices : IGameStateSyncer
{
    string? GetUserId();

    /// <summary>After a change of the account the states have nothing in common.</summary>
    void SkipNextDiscrepancyCheck();
}
