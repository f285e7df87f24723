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

/// <summary>A match over a server that has begun, and whose end the player has not heard. Until he does, its cost and its reward stay open.</summary>
public class UndecidedMatch
{
    public string matchId = "";
    public SyncPvpMatchType matchType;
    public LiveEventId? liveEventId;
    public string? opponent;
    public TempBattleData battle = new();

    // What was known when the player left the match

    public Dictionary<string, int> xp = [];
    public int score;
    public int ammoUsed;
    /// <summary>Whether the game was ended in the middle of the match.</summary>
    public bool wasClosed;
}

/// <summary>A match whose end was reported. What it brings comes with the server's answer, which may arrive only after the game was started again.</summary>
public class ReportedMatch
{
    public string matchId = "";
    public SyncPvpMatchType matchType;
    public BattleOutcome outcome;
    /// <summary>The first hero, whose faction may bring more points.</summary>
    public string? heroId;
}

public interface ISyncPvpProgressionData
{
    List<UndecidedMatch> UndecidedMatches { get; }
    List<ReportedMatch> ReportedMatches { get; }
    /// <summary>Matches whose cost the server has taken, and which were aborted later.</summary>
    List<SyncPvpMatchState> GetMatchesEligibleForReimburse();
    void RemoveMatch(SyncPvpMatchState match);
    UnitRarity? GetPreviousRarityBid();
    void SetPreviousRarityBid(UnitRarity rarityBid);
}

/// <summary>The player's live matches that the server still lists, and those whose end he has not heard, or not yet what it brings.</summary>
public class SyncPvpProgressionData : ISyncPvpProgressionData, ISavedRecord
{
    public List<SyncPvpMatchState> unclaimedMatches = [];
    public List<UndecidedMatch> undecidedMatches = [];
    public List<ReportedMatch> reportedMatches = [];
    public UnitRarity? previousRarityBid;

    List<UndecidedMatch> ISyncPvpProgressionData.UndecidedMatches => undecidedMatches;
    List<ReportedMatch> ISyncPvpProgressionData.ReportedMatches => reportedMatches;

    public void SyncFromPlayerState(SyncPvpPlayerStateDto state)
    {
        unclaimedMatches.Clear();
        unclaimedMatches.AddRange((state.matches ?? []).Select(match => new SyncPvpMatchState
        {
            matchId = match.matchId, committed = match.committed,
            matchEndState = match.matchEndState is { } end ? new() { reason = (GameEndedReason)end.reason, userId = end.userId } : null,
        }));
    }

    public void Reset()
    {
        unclaimedMatches.Clear();
        undecidedMatches.Clear();
        reportedMatches.Clear();
    }

    /// <summary>Takes over what is known of a battle that was left when the game ended, if a server decides it.</summary>
    /// <returns>False for any other battle.</returns>
    public bool TryKeep(BattleReconciliationProgressionData left)
    {
        // Experience is noted only where a server decides. The end of such a match may be saved already.
        if (left.gameMode != GameMode.SyncPVP || left.xp == null && undecidedMatches.Count == 0) return false;
        // What the player has left by himself is known already.
        if (undecidedMatches.Find(match => match.battle.BattleId == left.battleId) is { xp.Count: 0 } match) (match.ammoUsed, match.xp, match.score, match.wasClosed) = (left.munitions?.ammoUsed ?? 0, left.xp ?? [], left.score, true);
        return true;
    }

    public List<SyncPvpMatchState> GetMatchesEligibleForReimburse() =>
        unclaimedMatches.FindAll(match => match is { committed: true, matchEndState.reason: GameEndedReason.Aborted });
    public void RemoveMatch(SyncPvpMatchState match) => unclaimedMatches.Remove(match);
    public UnitRarity? GetPreviousRarityBid() => previousRarityBid;
    public void SetPreviousRarityBid(UnitRarity rarityBid) => previousRarityBid = rarityBid;
}
