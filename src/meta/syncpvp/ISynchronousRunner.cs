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

/// <summary>Keeps a battle in step with that on the opponent's device.</summary>
public interface ISynchronousRunner : IMessageInputListener, IMessageInputBlocker, ISystemActionListener
{
    Action<bool>? OnConnectionChanged { get; set; }
    /// <summary>Whether the player on this device has won.</summary>
    Action<bool, GameEndedReason>? OnGameEnded { get; set; }
    Action<int>? OnEnemyEmoteReceived { get; set; }
    /// <summary>Milliseconds. Never told so far.</summary>
    Action<long>? OnLatencyUpdate { get; set; }
    Action<TurnTimerModel>? OnTurnStart { get; set; }

    /// <summary>Whoever is waited for, and for how many milliseconds at most. None while the match goes on.</summary>
    (bool IsMe, int MillisLeft)? Absence { get; }

    void Init(ISynchronousNetwork network, KalnRunner runner, SyncPvpConfiguration syncPvpConfiguration);
    /// <summary>Acts as if the two battles differed.</summary>
    void FakeDiscrepancy();
    void TrySurrender();
    /// <summary>Tells the service how the battle ended here.</summary>
    /// <param name="winnerUserId">None when nobody won.</param>
    void TryFinish(string? winnerUserId);
    /// <summary>The match is over: lets go of everything.</summary>
    void Finish();
    void SendEmoteMessage(int index);
    MatchMetadata GetMetadata();
    List<string> GetDebugData();
    void Debug_ServerSideDisconnect();
}
