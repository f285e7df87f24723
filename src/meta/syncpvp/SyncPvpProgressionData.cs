using KalnBattle;

namespace KalnMeta;

public class SyncPvpMatchEndState
{
    public GameEndedReason reason;
    /// <summary>The player to whom the reason applies.</summary>
    public string? userId;
}

public class SyncPvpMatchState
{
    public string? matchId;
    /// <summary>Whether the server has taken the cost of the match.</summary>
    public bool committed;
    /// <summary>Null while the match goes on.</summary>
    public SyncPvpMatchEndState? matchEndState;
}

public interface ISyncPvpProgressionData
{
    /// <summary>Matches whose cost the server has taken, and which were aborted later.</summary>
    List<SyncPvpMatchState> GetMatchesEligibleForReimburse();
    void RemoveMatch(SyncPvpMatchState match);
    UnitRarity? GetPreviousRarityBid();
    void SetPreviousRarityBid(UnitRarity rarityBid);
}

/// <summary>The player's live matches that the server still lists.</summary>
public class SyncPvpProgressionData : ISyncPvpProgressionData, ISavedRecord
{
    public List<SyncPvpMatchState> unclaimedMatches = [];
    public UnitRarity? previousRarityBid;

    public void SyncFromPlayerState(SyncPvpPlayerStateDto state)
    {
        Reset();
        unclaimedMatches.AddRange((state.matches ?? []).Select(match => new SyncPvpMatchState
        {
            matchId = match.matchId, committed = match.committed,
            matchEndState = match.matchEndState is { } end ? new() { reason = (GameEndedReason)end.reason, userId = end.userId } : null,
        }));
    }

    public void Reset() => unclaimedMatches.Clear();

    public List<SyncPvpMatchState> GetMatchesEligibleForReimburse() =>
        unclaimedMatches.FindAll(match => match is { committed: true, matchEndState.reason: GameEndedReason.Aborted });
    public void RemoveMatch(SyncPvpMatchState match) => unclaimedMatches.Remove(match);
    public UnitRarity? GetPreviousRarityBid() => previousRarityBid;
    public void SetPreviousRarityBid(UnitRarity rarityBid) => previousRarityBid = rarityBid;
}
