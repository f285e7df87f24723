/*
 * Takes a battle of the event from its start to its win or loss, and lists what a battle can give.
 * StartLocation spends a token, opens a TempBattleData and tells the server. CompleteLocation or
 * FailLocation later closes that battle, changes the local state, saves it and sends a report.
 * StartBattle records the battle for reconciliation, and both endings clear that record. The
 * statistics of the last win stay in _lastBattleStats until they are cleared or another start is
 * tried.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

public sealed partial class LinearHeroEventProgression
{
    /// <summary>
    /// _startBattleSource holds for one start: StartLocation uses it up and sets it back to
    /// PreBattle. _lastBattleSource is what that start was reported with, and the report of a win
    /// still asks for it.
    /// </summary>
    private StartBattleSource _startBattleSource, _lastBattleSource;
    private LinearHeroEventEncounterId? _lastStarted;
    private BattleStats? _lastBattleStats;

    public bool LoadBattleIsOnlineOnly() => _onlineFeatureDecider.IsLoadBattleCallOnlineOnly(GameMode.LinearHeroEvent);
    public void SetBattleSourceForNextBattle(StartBattleSource startBattleSource) => _startBattleSource = startBattleSource;

    /// <summary>Whether the player came to the last battle from the page that tells where to find something.</summary>
    public bool DidComeFromWhereToFind() => _lastBattleSource == StartBattleSource.WhereToFind;
    public BattleStats? GetLastBattleStats() => _lastBattleStats;
    public void ClearLastBattleStats() => _lastBattleStats = null;

    /// <summary>Marks the battles that lead to the given one as won, and no others.</summary>
    public void CheatToState(LinearHeroEventEncounterId encounterId)
    {
        // An encounter that is not on the path gives -1, and then nothing is changed or saved.
        int reached = _path.IndexOf(encounterId);
        if (_module == null || reached < 0) return;
        // With the path A, B, C, D and the target C, the results of C and D are removed and A and
        // B get a star. C is then open, because B before it has one.
        foreach (LinearHeroEventEncounterId later in _path.Skip(reached)) _module.encounters.Remove(later);
        foreach (LinearHeroEventEncounterId earlier in _path.Take(reached)) _module.SetCurrentStarsIfBetter(earlier, 1);
        _userProgressionSave.Save(UserProgressionSaveType.All);
    }

    public LinearHeroEventScoreBreakdown GetLinearHeroEventScoreBreakdown(
        LinearHeroEventEncounterId encounterId, int stars, List<BattleObjective>? reachedObjectives, bool hasLightningVictory,
        float averageHealthOfPlayerHeroesLeftAtEndOfBattle) => LinearHeroEventScoreCalculator.CalculateScore(
        stars, reachedObjectives, hasLightningVictory, averageHealthOfPlayerHeroesLeftAtEndOfBattle, _scoreConfig ?? new());

    /// <summary>
    /// Returns the new battle, or null if the encounter is locked or the tokens do not suffice. A
    /// refused start calls back with false before anything is spent or sent, but the last
    /// statistics are already cleared.
    /// </summary>
    public TempBattleData? StartLocation(
        LinearHeroEventEncounterId encounterId, int lineupIndex, List<string> unitIds, Action<bool>? onStartLocationCompleted)
    {
        ClearLastBattleStats();
        if (!HasUnlockedEncounter(encounterId) || !_battleTokenProgression.CanSpendDefaultAmount())
        {
            onStartLocationCompleted?.Invoke(false);
            return null;
        }
        Breadcrumb("Start location: {0}", encounterId);
        _battleTokenProgression.SpendDefaultAmount();
        _unitProgression.SetBattleLineupLocally($"{UnitsDto.LINEAR_HEAR_EVENT_LINEUP_KEY}{lineupIndex}", [.. unitIds]);
        TempBattleData battle = new() { LineupIndex = lineupIndex };
        // The id must exist before StartBattle and the server call below, because both are given
        // it.
        battle.GenerateNewBattleId();
        battle.SetBattleStartTime();
        battle.SetHeroes(unitIds, _unitProgression);
        _battleReconciliationProgression.StartBattle(battle.BattleId, GameMode.LinearHeroEvent, _liveEvent?.liveEventId);
        // Another battle than the last one does not count as a new attempt.
        _lastBattleSource = _lastStarted == encounterId || _startBattleSource == StartBattleSource.WhereToFind ? _startBattleSource : StartBattleSource.PreBattle;
        (_lastStarted, _startBattleSource) = (encounterId, StartBattleSource.PreBattle);
        // The battle is returned whatever the server answers; an error reaches the caller through
        // AnswerStart and the callback.
        _gameEventService.StartLinearHeroEventLocation(
            encounterId, battle.Units, lineupIndex, battle.BattleId, _lastBattleSource, DidComeFromWhereToFind(), error => _services.AnswerStart(error, onStartLocationCompleted));
        return battle;
    }

    public LootResult CompleteLocation(
        BattleEnd end, LinearHeroEventEncounterId encounterId, ILootBattleState battleState, int stars, bool hasLightningVictory, int score)
    {
        // If End() returns false, nothing is granted, saved or reported, and the caller gets an
        // empty result.
        if (!end.Battle.End()) return LootResult.Empty();
        Breadcrumb("Complete location: {0}", encounterId);
        // The old stars must be read before SetCurrentStarsIfBetter below. With 1 star before and
        // 3 now, the star rewards are worked out from 3 and 1; read later, both numbers could be 3
        // and the difference would be lost. _module is used so that a battle can still end after
        // the event has disappeared.
        int previousStars = _module?.GetCurrentStars(encounterId) ?? 0;
        // Taken before the module changes, so that the old stars, score and milestone progress
        // stand beside the new values.
        _lastBattleStats = new()
        {
            EncounterId = encounterId, CurrentStars = previousStars, NewStars = stars, CurrentScore = _module?.GetCurrentHighScore(encounterId) ?? 0, NewScore = score,
            MilestoneProgress = GetMilestoneProgress(),
        };
        CampaignLevelLootConfigDto? loot = GetLoot(encounterId);
        List<Loot> loots = [];
        loot.AddBaseLoot(loots);
        loot.AddRewardedStarRewards(loots, stars, previousStars);
        AddChanceReward(loot, encounterId, loots);
        _module?.SetCurrentStarsIfBetter(encounterId, stars);
        _module?.SetCurrentHighScoreIfBetter(encounterId, score);

        // The generator is renewed right before the chest loot is rolled with it, and the same
        // seed goes into the report. A roll put between the two would shift the results that
        // belong to this seed.
        int seed = _randomGenerator.Renew();
        LootResult result = _lootProgression.ProcessBattleRewardsLocally(
            GameMode.LinearHeroEvent, _randomGenerator, loots, hasLightningVictory, end.LootMultiplier, LootSource.Chest, null);
        AddBattlePassPoints();
        // The loot of defeated units is added to the same result, so the report and the caller
        // both get it.
        result.Rewards.AddRange(_lootProgression.ProcessBattleRewardsLocally(
            GameMode.LinearHeroEvent, battleState.GroupedNpcLootRewards, LootSource.UnitLoot, hasLightningVictory, end.LootMultiplier).Rewards);
        GrantXp(end.Xp);
        _questEventHandler.BattleEnded(GameMode.LinearHeroEvent, BattleOutcome.Win, hasLightningVictory, end.Statistics);
        _userProgressionSave.Save(UserProgressionSaveType.All);
        // The report is taken after the quests have heard of the battle's end, since it is made
        // from _questEvents, and after all rewards are in the result.
        _gameEventService.CompleteLinearHeroEventLocation(
            end.TakeReport(_questEvents, _trackerProgression, seed, result, end.LootMultiplier), encounterId, score, stars, hasLightningVictory, DidComeFromWhereToFind(),
            battleState);
        _battleReconciliationProgression.ClearReconciliationData();
        return result;
    }

    /// <summary>
    /// A lost battle still gives experience and counts for quests, but no loot, stars or score. The
    /// token spent by StartLocation is not given back here, and the seed in the report is 0 because
    /// nothing was rolled.
    /// </summary>
    public void FailLocation(BattleEnd end, LinearHeroEventEncounterId encounterId, bool isSurrender)
    {
        if (!end.Battle.End()) return;
        Breadcrumb("Fail location: {0}", encounterId);
        GrantXp(end.Xp);
        _questEventHandler.BattleEnded(
            GameMode.LinearHeroEvent, isSurrender ? BattleOutcome.Retreat : BattleOutcome.Fail, wasLightningVictory: false, end.Statistics);
        _userProgressionSave.Save(UserProgressionSaveType.All);
        _gameEventService.FailLinearHeroEventLocation(end.TakeReport(_questEvents, _trackerProgression, 0), encounterId);
        _battleReconciliationProgression.ClearReconciliationData();
    }

    public void AddBattlePassPoints() => _battlePassProgression.AddScorePointsForVictory(GameMode.LinearHeroEvent);

    /// <summary>Gives heroes their experience. The event's hero gets none while he is only lent.</summary>
    private void GrantXp(Dictionary<string, int> unitsXp)
    {
        foreach (var (unit, xp) in unitsXp)
        {
            if (_unitProgression.HasUnitUnlocked(unit)) _unitProgression.GrantXpLocally(unit, xp);
        }
    }

    // What a battle can give

    public List<PossibleReward> GetRewardsForLocation(LinearHeroEventEncounterId encounterId) =>
        GetPossibleRewardsForLocationAndStars(encounterId, GetCurrentStars(encounterId));

    /// <param name="currentStars">The player's stars; null if he never fought there.</param>
    public List<PossibleReward> GetPossibleRewardsForLocationAndStars(LinearHeroEventEncounterId encounterId, int? currentStars)
    {
        // Gathers the same kinds of loot as CompleteLocation, but with the star rewards still left
        // instead of those just won. A new kind of loot has to be added in both places, or the
        // preview and the real reward differ.
        CampaignLevelLootConfigDto? loot = GetLoot(encounterId);
        List<Loot> loots = [];
        loot.AddBaseLoot(loots);
        loot.AddPossibleStarRewardsLeft(loots, currentStars);
        AddChanceReward(loot, encounterId, loots);
        // The calculation is given Chest for every entry, so the entry's own source is put back
        // afterwards.
        return loots.ConvertAll(entry => _lootProgression.CalculatePossibleReward(entry.Table, LootSource.Chest, null, null) with { Source = entry.Source });
    }

    private void AddChanceReward(CampaignLevelLootConfigDto? loot, LinearHeroEventEncounterId encounterId, List<Loot> loots) => loot.AddChanceReward(
        loots, GetChanceRewardDropTablePrefix(encounterId), HasPlayerDiscoveredChanceOfLaurelHeroYet);

    public bool HasPlayerDiscoveredChanceOfLaurelHeroYet(string chanceOfDropTableName) =>
        _unitProgression.GetLockedType(LootExtensions.ChanceOfDropTableNameToUnitId(chanceOfDropTableName)) == UnitLockedType.Unlocked;
}
