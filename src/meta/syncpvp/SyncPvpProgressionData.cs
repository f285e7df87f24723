using KalnBattle;

namespace KalnMeta;

public class SyncPvpMatchEndState
{
    public GameEndedReason reason;
    /// <summary>Whom the reason is about.</summary>
    public string? userId;
}

public class SyncPvpMatchState
{
    public string? matchId;
    /// <summary>The server has counted the entry.</summary>
    public bool committed;
    /// <summary>None while the match goes on.</summary>
    public SyncPvpMatchEndState? matchEndState;
}

public interface ISyncPvpProgressionData
{
    /// <summary>Matches that the server counted and then broke off.</summary>
    List<SyncPvpMatchState> GetMatchesEligibleForReimburse();
    void RemoveMatch(SyncPvpMatchState match);
    UnitRarity? GetPreviousRarityBid();
    void SetPreviousRarityBid(UnitRarity rarityBid);
}

/// <summary>Matches against players who are there, as long as the server lists them.</summary>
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
