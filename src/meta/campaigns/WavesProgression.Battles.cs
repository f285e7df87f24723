/*
 * Runs a waves battle from payment to reward. StartLocation takes the tokens, notes the battle for
 * reconciliation and tells the server. CompleteLocation collects the loot of the defeated waves,
 * moves the player on, reports to the server and removes the note again. Its steps depend on their
 * order, because the battle's status and the marks for one-time rewards refer to the player's
 * current position, which MoveOn changes.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

public sealed partial class WavesProgression
{
    /// <summary>
    /// Holds the waves XP of the last completed battle until it is cleared or another completion
    /// overwrites it.
    /// </summary>
    private int _xpGainedFromLastCompletedLocation;

    public int GetXpGainedFromLastCompletedLocation() => _xpGainedFromLastCompletedLocation;
    public void ClearXpGainedFromLastCompletedLocation() => _xpGainedFromLastCompletedLocation = 0;

    public void StartLocation(
        int trackIndex, int tierIndex, int battleIndex, List<string> lineupUnitIds, TempBattleData tempBattleData, Action<bool>? callback)
    {
        // When payment yields no heroes, the caller hears false, and neither the note nor the
        // server call is made.
        if (PayForBattle(_battleTokenProgression, GetLineupKey(trackIndex), lineupUnitIds) is not { } heroes)
        {
            callback?.Invoke(false);
            return;
        }
        // The battle is noted before the server is asked, because an answer can come at once.
        _battleReconciliationProgression.StartBattle(tempBattleData.BattleId, GameMode.Waves, null);
        _gameEventService.StartWavesLocation(
            trackIndex, tierIndex, battleIndex, heroes, _whereToFindSource != WhereToFindSource.DidNotComeFromWhereToFind, tempBattleData.BattleId,
            (answer, error) =>
            {
                if (error == null) _data.SetStaminaState(answer?.stamina);
                _services.AnswerStart(error, callback);
            });
    }

    public LootResult CompleteLocation(
        BattleEnd end, int trackIndex, int tierIndex, int battleIndex, BattleOutcome battleOutcome, WavesBattleState battleState)
    {
        if (GetBattleConfig(trackIndex, tierIndex, battleIndex) is not { } battle || !end.Battle.End())
        {
            // The battle is removed, because the next start would otherwise report it as left.
            _battleReconciliationProgression.ClearReconciliationData();
            return LootResult.Empty();
        }
        // Only a victory in the battle that the player has reached opens the next one. The server may have moved the player during the battle.
        bool isFirstTime = GetBattleStatus(trackIndex, tierIndex, battleIndex) == WaveStatus.Open;
        List<Loot> loots = [];
        // Take keeps the indices within the configured waves, so battle.waves[i] below is valid.
        bool[] completedWaves = [.. battleState.Waves.Take(battle.waves.Count).Select(wave => wave.IsDefeated)];
        for (int i = 0; i < completedWaves.Length; i++)
        {
            if (!completedWaves[i]) continue;
            // One-time rewards need both the open battle and a missing mark, so a second try at
            // the same battle pays only for newly defeated waves. Guaranteed rewards are added for
            // each defeated wave every time.
            if (isFirstTime && !_data.HasCollectedOneTimeReward(trackIndex, i))
            {
                AddLoot(battle.waves[i].rewards?.oneTime);
                _data.MarkOneTimeRewardAsCollected(trackIndex, i);
            }
            AddLoot(battle.waves[i].rewards?.guaranteed);
        }
        // Fewer wave states than configured waves also means not all are defeated: two states for
        // three waves give false.
        bool hasDefeatedAll = completedWaves.Length == battle.waves.Count && !completedWaves.Contains(false);
        if (isFirstTime)
        {
            // From here the array also includes waves rewarded in earlier tries. It must be read
            // before MoveOn changes the current battle, and hasDefeatedAll must already be set
            // from this battle alone.
            completedWaves = _data.GetCollectedOneTimeRewardsOfCurrentBattleByWave(trackIndex);
            if (hasDefeatedAll) MoveOn(trackIndex, tierIndex, battleIndex);
        }

        // Renewed before the roll, because this seed goes into the report together with the
        // result.
        int seed = _random.Renew();
        LootResult result = RollLoot(loots, end.LootMultiplier);
        if (battleOutcome == BattleOutcome.Win) _battlePassProgression.AddScorePointsForVictory(GameMode.Waves);
        GrantXp(end.Xp);
        _questEventHandler.BattleEnded(GameMode.Waves, battleOutcome, false, end.Statistics, trackIndex, battleState);
        Save();

        List<string> startedWith = [.. _unitProgression.GetBattleLineup(GetLineupKey(trackIndex))], lineup = end.Statistics.GetLineupOfPlayer();
        // The last two lists are the units that joined later and those no longer alive. Started
        // with a and b, ended with a, b and c, alive a and c: c joined, b fell.
        _gameEventService.CompleteWavesLocation(
            end.TakeReport(_questEvents, _trackerProgression, seed, result, end.LootMultiplier), trackIndex, tierIndex, battleIndex, ToServer(battleOutcome),
            completedWaves, startedWith, Without(lineup, startedWith), Without(lineup, end.Statistics.GetAliveMainUnitIdsOfPlayer(false)));
        _battleReconciliationProgression.ClearReconciliationData();
        _xpGainedFromLastCompletedLocation = GetRewards(result).Where(reward => reward.IsWavesXp()).Sum(reward => reward.Amount);
        // Uses the isFirstTime found before MoveOn; asked now, a won battle would no longer be
        // open. Any other outcome drops older honours.
        if (battleOutcome == BattleOutcome.Win && isFirstTime) SetLineupForHonorYourHeroesLocally(end.Battle.BattleId, trackIndex, lineup);
        else ClearLineupForHonorYourHeroesLocally();
        return result;

        void AddLoot(List<string>? tables)
        {
            foreach (string table in tables ?? []) loots.Add(new(LootSource.Base, table));
        }
    }

    /// <summary>
    /// With five battles in a tier, battle 3 leads to 4, and battle 4 leads to the next tier. After
    /// the last of three tiers the current tier becomes 3, past the end, which makes the final
    /// battle repeatable.
    /// </summary>
    private void MoveOn(int track, int tier, int battle)
    {
        if (battle + 1 < _config.tracks[track].tiers[tier].battles.Count) _data.SetCurrentBattle(track, battle + 1);
        else _data.SetCurrentTier(track, tier + 1);
    }

    private static string GetLineupKey(int track) => $"{UnitsDto.WAVES_LINEUP_KEY}{track}";

    /// <summary>The ids without those of another list; each entry there removes one.</summary>
    private static List<string> Without(List<string> ids, List<string> others)
    {
        List<string> left = [.. ids];
        foreach (string id in others) left.Remove(id);
        return left;
    }
}
