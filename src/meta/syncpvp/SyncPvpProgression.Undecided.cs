using System.Reflection;
using KalnBattle;
using KalnCore;

namespace KalnMeta;

// Matches over a server, which alone decides them. The player may have left one before he hears its end.
public partial class SyncPvpProgression
{
    /// <summary>What is left of the statistics of a battle that the player has left.</summary>
    private class LeftBattleStatistics : Placeholder
    {
        private int _ammoUsed;

        public static IBattleStatisticQuery Create(int ammoUsed)
        {
            var it = Create<IBattleStatisticQuery, LeftBattleStatistics>();
            ((LeftBattleStatistics)(object)it)._ammoUsed = ammoUsed;
            return it;
        }

        protected override object? Invoke(MethodInfo? method, object?[]? arguments) => method!.Name switch
        {
            nameof(IBattleStatisticQuery.WasBrokenOff) => true, nameof(IBattleStatisticQuery.GetHumanPlayerAmmoUsed) => _ammoUsed, _ => base.Invoke(method, arguments),
        };
    }

    /// <summary>The match that the player has not left yet.</summary>
    private string? _openMatchId;

    private List<UndecidedMatch> Undecided => _syncPvpProgressionData.UndecidedMatches;

    public List<UndecidedMatch> GetUndecidedMatches() => Undecided.FindAll(match => match.matchId != _openMatchId);

    /// <summary>Notes the match as soon as it is paid, because the game may end at any moment.</summary>
    private void KeepUndecided(UndecidedMatch match)
    {
        Undecided.Add(match);
        _openMatchId = match.matchId;
        Save();
    }

    public void LeaveUndecided(BattleEnd end, string matchId, int score)
    {
        if (Undecided.Find(it => it.matchId == matchId) is { } match)
            (match.battle, match.xp, match.score, match.ammoUsed) = (end.Battle, end.Xp, score, end.Statistics.GetHumanPlayerAmmoUsed());
        _openMatchId = null;
        // The battle does not count as left, as it may have been won.
        SaveAndClearBattle();
    }

    /// <summary>The state is saved first: if the game ended in between, nobody would know any more what the player has gained.</summary>
    private void SaveAndClearBattle()
    {
        _userProgressionSave.SaveImmediately(UserProgressionSaveType.All);
        _battleReconciliationProgression.ClearReconciliationData();
    }

    public Task Decide(UndecidedMatch match, bool hasWon, GameEndedReason reason)
    {
        // Whoever gives up learns nothing, in the middle of a match as well.
        var hasGivenUp = !hasWon && reason is GameEndedReason.Surrender or GameEndedReason.OutOfSync;
        BattleEnd end = new(match.battle, LeftBattleStatistics.Create(match.ammoUsed), [], [], hasGivenUp ? [] : match.xp);
        if (reason != GameEndedReason.Aborted)
            return hasWon ? CompleteSyncPvpBattle(end, match.matchId, match.liveEventId, match.matchType)
                : FailSyncPvpBattle(end, match.matchId, match.liveEventId, match.matchType, match.score, isSurrender: reason == GameEndedReason.Surrender);
        ReimbursePlayCost(match.liveEventId, match.matchId, match.matchType, match.battle.BattleId);
        return Task.CompletedTask;
    }

    /// <summary>Forgets a match that is decided.</summary>
    private void Close(string matchId)
    {
        var (isOpen, wasNoted) = (matchId == _openMatchId, Undecided.RemoveAll(match => match.matchId == matchId) > 0);
        if (isOpen) _openMatchId = null;
        // If he has left it, the player may be in another battle by now.
        if (wasNoted && !isOpen) Save();
        else if (wasNoted) SaveAndClearBattle();
        else _battleReconciliationProgression.ClearReconciliationData();
    }
}
