using KalnBattle;

namespace KalnMeta;

public class MatchMetadata
{
    public string? MatchId;
    public SyncPvpMatchType MatchType;
    public PlayerId PlayerId;
    public PlayerId EnemyId;
    public string? PlayerUserId;
    public string? EnemyUserId;
}

/// <summary>Keeps a battle in step with the same battle on the opponent's device.</summary>
public interface ISynchronousRunner : IMessageInputListener, IMessageInputBlocker, ISystemActionListener
{
    Action<bool>? OnConnectionChanged { get; set; }
    /// <summary>Called at the end of the match, with whether the player on this device has won.</summary>
    Action<bool, GameEndedReason>? OnGameEnded { get; set; }
    /// <summary>Called instead when the server has been silent for so long that the player need not wait any longer. How the match ends can be asked later.</summary>
    Action? OnEndUnheard { get; set; }
    Action<int>? OnEnemyEmoteReceived { get; set; }
    /// <summary>For the latency in milliseconds. It is never called so far.</summary>
    Action<long>? OnLatencyUpdate { get; set; }
    Action<TurnTimerModel>? OnTurnStart { get; set; }

    /// <summary>The player for whom the match waits, and for how many milliseconds at most; null while both players are there.</summary>
    (bool IsMe, int MillisLeft)? Absence { get; }

    void Init(ISynchronousNetwork network, KalnRunner runner, SyncPvpConfiguration syncPvpConfiguration);
    /// <summary>For developers: acts as if the battles on the two devices differed.</summary>
    void FakeDiscrepancy();
    void TrySurrender();
    /// <summary>Tells the service how the battle has ended on this device.</summary>
    /// <param name="winnerUserId">Null when nobody won.</param>
    void TryFinish(string? winnerUserId);
    /// <summary>Called when the match is over. Stops listening to the battle and the service.</summary>
    void Finish();
    void SendEmoteMessage(int index);
    MatchMetadata GetMetadata();
    List<string> GetDebugData();
    void Debug_ServerSideDisconnect();
}
