/*
 * Runs the battles of a legendary event: which are open, who may fight, and how kills and
 * objectives become points. The config comes from _encounters and the player's state from the
 * module's progress; both use the key made of lane and battle number, and an entry in the progress
 * is what makes a battle open. LoadBattle spends the token and registers the battle,
 * StartLegendaryEventBattle sends the heroes, and CompleteLocation books the result through
 * ApplyProgress, reports it and saves. Once all kills of a battle are collected, the next one in
 * the lane opens.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

public sealed partial class LegendaryEventProgression
{
    /// <summary>
    /// Battles are numbered from 1. The first one stands for its whole lane when heroes and
    /// factions are checked.
    /// </summary>
    private const int FirstBattle = 1;
    private LastBattle? _lastBattle;

    // Lanes

    private static string GetKey(int laneIndex, int battleNr) => $"{laneIndex}_1_{battleNr}";
    /// <summary>
    /// Without a module the answer is null, even if _encounters still has entries.
    /// </summary>
    private ILegendaryEventEncounterModel? GetEncounter(int laneIndex, int battleNr) => Module == null ? null : _encounters.GetValueOrDefault(GetKey(laneIndex, battleNr));
    private BattleSetConfigDto? GetBattle(int laneIndex, int battleNr) => GetEncounter(laneIndex, battleNr)?.GetBattleConfig();

    /// <summary>The player's state in a battle; null while it is locked. A key without data also opens the battle.</summary>
    private LegendaryHeroEventDataModule.Encounter? GetState(int laneIndex, int battleNr)
    {
        // A new state is stored in the dictionary before it is returned, so that changes made to
        // it by ApplyProgress are kept.
        string key = GetKey(laneIndex, battleNr);
        return Module?.progress?.encounters is { } states && states.TryGetValue(key, out var state) ? state ?? (states[key] = new()) : null;
    }

    public List<ILegendaryEventEncounterModel> GetEncountersForLane(int laneIndex) => Module == null ? [] : _lanes.GetValueOrDefault(laneIndex) ?? [];
    public ILegendaryEventEncounterModel? GetNextEncounter(ILegendaryEventEncounterModel encounter) => GetEncounter(encounter.LaneIndex, encounter.BattleNr + 1);
    public ILegendaryEventEncounterModel? GetPreviousEncounter(ILegendaryEventEncounterModel encounter) => GetEncounter(encounter.LaneIndex, encounter.BattleNr - 1);
    public bool HasUnlockedEncounter(int laneIndex, int battleNr) => GetState(laneIndex, battleNr) != null;

    /// <summary>Lanes are found here by their index in the list, not by their own number.</summary>
    public string GetLaneFactionId(int laneIndex) => Module?.lanes.ElementAtOrDefault(laneIndex - 1)?.factionId ?? "";
    /// <summary>
    /// The hero's id is part of the key, so lineups for events with different heroes stay apart.
    /// CompleteLocation stores the lineup under it.
    /// </summary>
    public string GetLineupKey(int laneIndex) => Module is { } module ? $"{UnitsDto.LEGENDARY_EVENT_LINEUP_KEY}_{module.unlockableHero.heroId}_{laneIndex}" : "";

    /// <summary>
    /// Ignores a battle that the event does not have, so ApplyProgress can ask for the next number
    /// even after the last battle. TryAdd leaves an existing state and its points untouched.
    /// </summary>
    private void UnlockEncounterIfNeeded(int laneIndex, int battleNr)
    {
        string key = GetKey(laneIndex, battleNr);
        if (_module == null || !_encounters.ContainsKey(key)) return;
        ((_module.progress ??= new()).encounters ??= []).TryAdd(key, new());
    }

    // Who may fight

    public int GetRequiredUnitAmountToPlay() => _globalValues.wavesMinUnitAmount;
    public List<string> GetUnitIdsOfHeroesAllowedOnLane(int laneIndex) => GetHeroes(laneIndex, allowed: true);
    public List<string> GetUnitIdsOfHeroesNotAllowedOnLane(int laneIndex) => GetHeroes(laneIndex, allowed: false);
    /// <summary>
    /// Factions that the player has not unlocked are left out. FindAll makes a new list, so the
    /// config stays as it is.
    /// </summary>
    public List<string> GetDisallowedFactionsForLane(int laneIndex) => GetBattle(laneIndex, FirstBattle)?.disallowedFactions?.FindAll(_unitProgression.IsFactionUnlocked) ?? [];
    /// <summary>
    /// Only an entry in the list forbids a faction. A battle without a list, or one that is not
    /// found, allows every faction.
    /// </summary>
    public bool IsFactionAllowedInBattle(string? factionId, int laneIndex, int battleNr) => GetBattle(laneIndex, battleNr)?.disallowedFactions?.Contains(factionId!) != true;
    public bool IsUnitAllowed(int laneIndex, UnitProperties unitProperties) => IsFactionAllowedInBattle(unitProperties.FactionId, laneIndex, FirstBattle);

    /// <summary>
    /// With 5 heroes required and 3 allowed ones the answer is 2; with 6 allowed ones it is 0, not
    /// -1.
    /// </summary>
    public int GetMissingUnitAmountToPlayLane(int laneIndex)
    {
        List<string> heroes = GetUnitIdsOfHeroesAllowedOnLane(laneIndex);
        int missing = Math.Max(0, GetRequiredUnitAmountToPlay() - heroes.Count);
        // The list may be reused by others after this, so its size is read before.
        ListPool<string>.Release(heroes);
        return missing;
    }

    /// <summary>
    /// The list comes from the pool, and whoever asks for it should release it when done.
    /// </summary>
    private List<string> GetHeroes(int laneIndex, bool allowed)
    {
        List<string> heroes = ListPool<string>.Get();
        using DisposableQMHashSet<string> unlocked = _unitProgression.GetIdsOfUnlockedUnits();
        foreach (string unitId in unlocked)
        {
            // Machines of war and units without properties are in neither the allowed nor the
            // disallowed list, so the two together can be shorter than the set of unlocked units.
            if (!_unitProgression.IsMachineOfWar(unitId) && _unitProgression.GetPropertiesForUnit(unitId) is { } properties && IsUnitAllowed(laneIndex, properties) == allowed) heroes.Add(unitId);
        }
        return heroes;
    }

    // Points of a battle

    public int GetCurrentEncounterHighScore(int laneIndex, int battleNr) => GetState(laneIndex, battleNr)?.highScore ?? 0;
    public int GetCurrentEncounterProgress(int laneIndex, int battleNr) => GetState(laneIndex, battleNr)?.encounterPoints ?? 0;
    /// <summary>
    /// Counts the filled places in the armies of all waves; empty ids and waves without an army add
    /// nothing. As a kill is worth one point, this is also the limit for kill points.
    /// </summary>
    public int GetMaxPossibleEncounterPoints(int laneIndex, int battleNr) =>
        GetBattle(laneIndex, battleNr)?.waves.Sum(wave => wave.army?.Count(unitId => !string.IsNullOrEmpty(unitId)) ?? 0) ?? 0;
    public int GetKillPointsForState(WavesBattleState? wavesBattleState) => wavesBattleState?.Waves.Sum(wave => wave.UnitsKilled.Count) ?? 0;
    public int GetMaximumScore() => Module == null ? 0 : _encounters.Values.Sum(encounter => encounter.GetMaxScorePoints());

    public List<LegendaryEventObjective> GetObjectivesForBattle(int laneIndex, int battleNr)
    {
        // Finished objectives are saved as indexes into the config's list, so a new order in the
        // config would shift the player's marks to other objectives.
        List<int>? finished = GetState(laneIndex, battleNr)?.objectivesFinished;
        return [.. GetBattle(laneIndex, battleNr)?.Objectives?.Select(
            (objective, index) => new LegendaryEventObjective { Objective = objective, IsCompleted = finished?.Contains(index) == true }) ?? []];
    }

    public int GetCurrentEncounterScorePoints(int laneIndex, int battleNr) =>
        GetMaxEncounterScorePoints(laneIndex, battleNr) - GetRemainingEncounterScorePoints(laneIndex, battleNr);

    /// <summary>The most points of a battle. Each kill counts twice: for all attempts together and for the best one.</summary>
    public int GetMaxEncounterScorePoints(int laneIndex, int battleNr) =>
        (GetBattle(laneIndex, battleNr)?.Objectives?.Sum(objective => objective.Score) ?? 0) + 2 * GetMaxPossibleEncounterPoints(laneIndex, battleNr);

    /// <summary>
    /// Example: 10 enemies and an objective worth 5 make at most 25 points. After attempts with 6
    /// and 7 kills the total is capped at 10 and the best is 7, so with the objective still open 5
    /// + 0 + 3 = 8 remain.
    /// </summary>
    public int GetRemainingEncounterScorePoints(int laneIndex, int battleNr)
    {
        int kills = GetMaxPossibleEncounterPoints(laneIndex, battleNr);
        // The high score is stored without a cap. Math.Max keeps a value above the limit from
        // cancelling points that are still open elsewhere.
        return GetObjectivesForBattle(laneIndex, battleNr).Sum(objective => objective.IsCompleted ? 0 : objective.Objective.Score)
            + Math.Max(0, kills - GetCurrentEncounterProgress(laneIndex, battleNr)) + Math.Max(0, kills - GetCurrentEncounterHighScore(laneIndex, battleNr));
    }

    /// <summary>
    /// Looks through the battles of all lanes, including locked ones. Distinct spares the filter
    /// from testing an enemy again for each wave in which he appears.
    /// </summary>
    public bool HasAnyEnemyInAnyPlayableBattleMatchingFilter(IUnitFilter enemyFilter) => Module != null && _encounters.Values
        .SelectMany(encounter => encounter.GetBattleConfig().waves).SelectMany(wave => wave.army ?? []).Where(unitId => !string.IsNullOrEmpty(unitId)).Distinct()
        .Any(unitId => enemyFilter.IsAMatch(unitId, _unitProgression, _logger));

    // Battles

    public IAbstractStaminaProgression? GetStaminaProgression() => LiveEvent is { } liveEvent ? _liveEventsStaminaProgression.GetStaminaProgression(liveEvent.liveEventId) : null;
    public bool LoadBattleIsOnlineOnly() => _onlineFeatureDecider.IsLoadBattleCallOnlineOnly(GameMode.LegendaryEvent);

    /// <summary>
    /// Calls onFinish once: at once with an error if there is no event, at once with success if the
    /// battle may begin offline, otherwise with the server's answer.
    /// </summary>
    public void LoadBattle(int lane, int tier, int battleNr, Action<IStartBattleResult>? onFinish)
    {
        bool isOnlineOnly = LoadBattleIsOnlineOnly();
        TempBattleData battleData = new();
        battleData.GenerateNewBattleId();
        if (LiveEvent is not { } liveEvent)
        {
            onFinish?.Invoke(new StartBattleErrorResult(battleData, ""));
            return;
        }
        // The token is spent before the server answers, so a failed online start has to fetch the
        // game state again.
        GetStaminaProgression()?.Spend(DEFAULT_START_BATTLE_COST);
        _battleReconciliationProgression.StartBattle(battleData.BattleId, GameMode.LegendaryEvent, liveEvent.liveEventId);
        _gameEventService.LoadLegendaryEventLocation(battleData.BattleId, liveEvent.liveEventId, lane, tier, battleNr, error =>
        {
            // When the battle may begin offline, onFinish has already been called below, so the
            // answer is ignored, even if it is an error.
            if (!isOnlineOnly) return;
            if (error != null)
            {
                // The battle does not begin, so it must not stay registered as a running one.
                _battleReconciliationProgression.ClearReconciliationData();
                // Only the server knows whether the token was spent.
                _account.SyncGameState();
            }
            onFinish?.Invoke(error == null ? new StartBattleSuccessResult(battleData) : new StartBattleErrorResult(battleData, ""));
        });
        if (!isOnlineOnly) onFinish?.Invoke(new StartBattleSuccessResult(battleData));
    }

    /// <summary>
    /// Needs the battle data that LoadBattle passed to onFinish, because its BattleId is the one
    /// already registered and sent. The heroes are set before the call that sends battleData.Units.
    /// </summary>
    public void StartLegendaryEventBattle(TempBattleData battleData, List<string> unitIds, int lane, int tier, int battleNr)
    {
        battleData.SetHeroes(unitIds, _unitProgression);
        battleData.SetBattleStartTime();
        if (LiveEvent is { } liveEvent) _gameEventService.StartLegendaryEventLocation(battleData.BattleId, liveEvent.liveEventId, lane, tier, battleNr, battleData.Units);
    }

    public LegendaryEventCompleteLocationBreakdown CompleteLocation(
        BattleEnd end, ILegendaryEventEncounterModel encounter, BattleOutcome battleOutcome, int points, List<BattleObjective> reachedObjectives, int lane, int tier,
        int battleNr, WavesBattleState? wavesBattleState)
    {
        // Everything that follows gives or books something, so nothing of it may run when End()
        // returns false.
        if (!end.Battle.End()) return new();
        // Experience and quests come before the check for state and event, so the player gets them
        // even if the event is gone by now.
        foreach (var (unitId, xp) in end.Xp) _unitProgression.GrantXpLocally(unitId, xp);
        _questEventHandler.BattleEnded(GameMode.LegendaryEvent, battleOutcome, wasLightningVictory: false, end.Statistics, null, wavesBattleState);
        (int laneIndex, int encounterNr) = (encounter.LaneIndex, encounter.BattleNr);
        if (GetState(laneIndex, encounterNr) is not { } state || LiveEvent is not { } liveEvent)
        {
            // The battle is removed, because the next start would otherwise report it as left.
            _battleReconciliationProgression.ClearReconciliationData();
            return new();
        }
        List<BattleObjective> objectives = encounter.GetBattleConfig().Objectives ?? [];
        // Has to be read before ApplyProgress, which changes this same state object.
        int previousKillPoints = state.encounterPoints;
        _lastBattle = new(lane, tier, battleNr, previousKillPoints);
        // IndexOf gives -1 for an objective that is not in this battle's list. Those are dropped,
        // because ApplyProgress uses the indexes to read the scores.
        ProgressUpdate update = ApplyProgress(laneIndex, encounterNr, points, [.. reachedObjectives.Select(objective => objectives.IndexOf(objective)).Where(index => index >= 0)]);
        // The heroes with an entry in end.Xp are taken as the lineup.
        _unitProgression.SetBattleLineupLocally(GetLineupKey(laneIndex), [.. end.Xp.Keys]);
        // Only this bonus needs a win; kills and objectives were booked above for any outcome.
        if (battleOutcome == BattleOutcome.Win) _battlePassProgression.AddScorePointsForVictory(GameMode.LegendaryEvent);
        // Comes after BattleEnded and ApplyProgress, so that quest events and tracker changes
        // recorded by them can go out with this report.
        _gameEventService.CompleteLegendaryEventLocation(
            end.TakeReport(_questEvents, _trackerProgression, 0), points, lane, tier, battleNr, liveEvent.liveEventId,
            LegendaryEventDtoTranslator.ToProgressUpdateDto(update));
        _battleReconciliationProgression.ClearReconciliationData();
        // Saved here, because without a server the points are stored nowhere else.
        Save();

        int kills = GetMaxPossibleEncounterPoints(laneIndex, encounterNr);
        // Read after ApplyProgress, so these totals include this battle, while currentKillPoints
        // shows the state before it.
        int remaining = GetRemainingEncounterScorePoints(laneIndex, encounterNr), most = GetMaxEncounterScorePoints(laneIndex, encounterNr);
        return new()
        {
            currentHighscorePoints = state.highScore,
            maxHighscorePoints = kills,
            maxKillPoints = kills,
            currentKillPoints = previousKillPoints,
            newKillPoints = points,
            killPointsEarned = update.extraEncounterPoints,
            highscorePointsEarned = update.extraHighscorePoints,
            objectivesPointsEarned = update.extraObjectivesPoints,
            scorePointsEarned = update.extraEncounterPoints + update.extraHighscorePoints + update.extraObjectivesPoints,
            currentScorePoints = most - remaining,
            maxScorePoints = most,
            remainingScorePoints = remaining,
            hasEarnedAllScorePoints = remaining == 0,
        };
    }

    /// <param name="objectivesFinished">The indexes of the reached objectives in the battle's list.</param>
    private ProgressUpdate ApplyProgress(int laneIndex, int battleNr, int points, List<int> objectivesFinished)
    {
        ProgressUpdate update = new();
        if (Module is not { } module) return update;
        // Zero passes, so objectives count even after a battle without a kill.
        if (points < 0)
        {
            QMLogger.LogWarning($"EncounterPoints less than 0 {points}, that's unexpected!");
            return update;
        }
        UnlockEncounterIfNeeded(laneIndex, battleNr);
        if (GetState(laneIndex, battleNr) is not { } state)
        {
            QMLogger.LogWarning($"EncounterState null for laneIndex: {laneIndex} battleNr: {battleNr} when applying event progress");
            return update;
        }
        if (GetBattle(laneIndex, battleNr) is not { } battle)
        {
            QMLogger.LogWarning($"EncounterConfig null for laneIndex: {laneIndex} battleNr: {battleNr} when applying event progress");
            return update;
        }
        int kills = GetMaxPossibleEncounterPoints(laneIndex, battleNr);
        // Without enemies the test for all kills below would hold at once (0 == 0) and open the
        // next battle.
        if (kills == 0) return update;

        int previous = state.encounterPoints;
        // Kills add up over all attempts until the limit: with 10 possible, 7 before and 6 new
        // ones, the total becomes 10 and the gain is 3.
        state.encounterPoints = Math.Min(kills, previous + points);
        // If the stored points are above the limit, say 12 of 10, the difference is -2 and must
        // not take points away.
        update.extraEncounterPoints = Math.Max(0, state.encounterPoints - previous);
        // Only the part above the old best counts: 9 kills after a best of 6 give 3 points.
        if (state.highScore < points)
        {
            update.extraHighscorePoints = points - state.highScore;
            state.highScore = points;
        }
        // Depends on the kills of all attempts together, not on a victory. It runs again after
        // later battles, which changes nothing once the next battle is open.
        if (state.encounterPoints == kills) UnlockEncounterIfNeeded(laneIndex, battleNr + 1);
        state.objectivesFinished ??= [];
        foreach (int index in objectivesFinished)
        {
            // An objective pays only once, however often it is reached.
            if (state.objectivesFinished.Contains(index)) continue;
            state.objectivesFinished.Add(index);
            update.newlyFinishedObjectives.Add(index);
            // The list can't be null here, since CompleteLocation takes the indexes from the
            // battle's own objectives.
            update.extraObjectivesPoints += battle.Objectives![index].Score;
        }
        // The three gains count alike for the event: 3 for kills, 3 for the best attempt and 5 for
        // an objective add 11.
        module.AddCurrentProgress(update.extraEncounterPoints + update.extraHighscorePoints + update.extraObjectivesPoints, null);
        return update;
    }

    /// <summary>
    /// Hands out the result once; further calls give null until CompleteLocation books another
    /// battle.
    /// </summary>
    public LastBattle? GetAndClearLastBattle()
    {
        LastBattle? last = _lastBattle;
        _lastBattle = null;
        return last;
    }
}
