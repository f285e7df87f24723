/*
 * Carries a match from its cost to its result. StartSyncPvpBattle takes the cost and tells the
 * server; CompleteSyncPvpBattle or FailSyncPvpBattle ends the match through EndBattle, and the
 * server's answer then goes through TakeAnswer, which updates points and the redemption pool. An
 * aborted match goes to ReimbursePlayCost instead. UpdateCache finds the event and keeps it with
 * its module and configuration, which the other parts of the class share. Init must run before
 * these are used, and changes to the player's state are followed by Save.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>The live event with live matches between players: what a match costs, and what it changes.</summary>
public partial class SyncPvpProgression : ISyncPvpProgression, ILiveEventChangeListener
{
    public const int AMOUNT_OF_UNITS_TO_BRING = 5, AMOUNT_OF_UNITS_TO_BRING_DRAFT = 7;
    public const int AMOUNT_OF_VICTORY_POINTS_NEEDED_FOR_WIN = 5, AMOUNT_OF_POINTS_DEDUCTED_FOR_DEFEAT = 1;
    public const UnitRarity RARITY_FOR_REDEMPTION_POOL = UnitRarity.Common;
    /// <summary>
    /// Cast to UnitRarity where it is used, so the two enums have to agree on this number.
    /// </summary>
    public const Rarity FACTION_WAR_LOCKED_UNIT_RARITY = Rarity.Common;
    /// <summary>
    /// Equal, but independent: the first decides whether a faction can be played above Common, the
    /// second whether it earns the partial bonus.
    /// </summary>
    public const int MIN_UNLOCKED_AMOUNT_FOR_FACTION = 3, OWNED_UNITS_IN_FACTION_FOR_PARTIAL_BONUS = 3;
    public const string SYNC_PVP_FEATURE_UNLOCK = "syncPvp";

    private readonly MetaServices _services;
    private readonly IUnitProgression _unitProgression;
    private readonly IGameEventService _gameEventService;
    private readonly ITimeSource _timeSource;
    private readonly ILiveEventsProgression _liveEventsProgression;
    private readonly IBattlePassProgression _battlePassProgression;
    private readonly IKalnLogger _logger;
    private readonly IUnlockProgressionData _unlockProgressionData;
    private readonly ILeaderboardProgression _leaderboardProgression;
    private readonly IUserProgressionSave _userProgressionSave;
    private readonly ILiveEventsStaminaProgression _liveEventsStaminaProgression;
    private readonly ITieredProgressRewardsProgression _tieredProgressRewardsProgression;
    private readonly IQuestEventHandler _questEventHandler;
    private readonly IQuestEvents _questEvents;
    private readonly ITrackerProgression _trackerProgression;
    private readonly IAdsProgression _adsProgression;
    private readonly IProductProgression _productProgression;
    private readonly IResourceProgression _resourceProgression;
    private readonly ISyncPvpProgressionData _syncPvpProgressionData;
    private readonly ITracking _tracking;
    private readonly IBattleReconciliationProgression _battleReconciliationProgression;

    private GlobalValuesDTO _globalValues;
    private SyncPvpRulesetConfigsDto? _rulesetConfigs;
    private BattleSetsConfigDto? _battleSetsConfig;

    /// <summary>
    /// Whether the last search found several events. The warning is repeated only after a search
    /// that found fewer than two.
    /// </summary>
    private bool _hasToldOfSeveral;

    // The event that was found last. Its module and configuration are kept when the event disappears.
    private LiveEventProgressionData? _liveEvent;
    private SyncPvpEventModuleData? _syncPvpComponent;
    private TieredProgressRewardsEventModuleData? _tieredRewardsComponent;
    private SyncPvpEventConfigDataDto? _liveEventConfig;

    /// <summary>The armies of some event, for developers' matches outside an event.</summary>
    private Boosts_InfestedRuleSetDataDto? UsualArmies => LiveEvents?.kalnLiveEventConfigs?.OfType<SyncPvpEventConfigDataDto>().Select(it => it.rulesetData?.Boosts_Infested).FirstOrDefault(it => it != null);
    public LiveEventConfigDto? LiveEvents { private get; set; }

    /// <summary>Matches whose cost the player has got back. The server may still list them as aborted.</summary>
    private readonly HashSet<string> _reimbursedMatches = [];

    /// <summary>
    /// Stores the services but does not look for the event yet; the cache stays empty until Init or
    /// another caller of UpdateCache.
    /// </summary>
    public SyncPvpProgression(
        BattleServices battleServices, MetaServices services, ILiveEventsProgression liveEventsProgression, IUnlockProgressionData unlockProgressionData,
        ILeaderboardProgression leaderboardProgression, ILiveEventsStaminaProgression liveEventsStaminaProgression,
        ITieredProgressRewardsProgression tieredProgressRewardsProgression, IAdsProgression adsProgression, GlobalValuesDTO globalValues,
        SyncPvpRulesetConfigsDto? rulesetConfigs, BattleSetsConfigDto? battleSetsConfig, ISyncPvpProgressionData syncPvpProgressionData)
    {
        (_services, _unitProgression, _gameEventService, _timeSource, _liveEventsProgression) =
            (services, battleServices.Units, services.Server, services.Time, liveEventsProgression);
        (_battlePassProgression, _logger, _unlockProgressionData, _userProgressionSave) =
            (battleServices.BattlePass, services.Logger, unlockProgressionData, services.Save);
        (_leaderboardProgression, _tieredProgressRewardsProgression) = (leaderboardProgression, tieredProgressRewardsProgression);
        (_liveEventsStaminaProgression, _questEventHandler, _questEvents, _trackerProgression) =
            (liveEventsStaminaProgression, services.Quests, services.QuestChanges, battleServices.Trackers);
        (_adsProgression, _productProgression, _resourceProgression) = (adsProgression, battleServices.Products, battleServices.Resources);
        (_globalValues, _rulesetConfigs, _battleSetsConfig) = (globalValues, rulesetConfigs, battleSetsConfig);
        (_syncPvpProgressionData, _tracking, _battleReconciliationProgression) = (syncPvpProgressionData, services.Tracking, battleServices.Reconciliation);
        // From here on, events that are added later refresh the cache without a call from outside.
        liveEventsProgression.OnLiveEventOrOfferModuleAdded += OnLiveEventOrOfferModuleAdded;
    }

    /// <summary>Creates the progression of an opponent without an account. It only keeps the time of one match.</summary>
    /// <param name="liveEvents">Null outside an event.</param>
    public static SyncPvpProgression CreateForOneMatch(
        IUnitProgression unitProgression, GameConfigDto gameConfig, IKalnLogger logger, ILiveEventsProgression? liveEvents = null, BattleSetsConfigDto? battleSets = null)
    {
        // The units, the logger, the clock and the configuration are real; the rest are quiet
        // services and placeholders. The progression data is new, so matches noted here do not mix
        // with those of the player.
        SyncPvpProgression progression = new(
            BattleServices.Quiet with { Units = unitProgression }, MetaServices.Quiet with { Logger = logger, Time = new TimeSource() },
            liveEvents ?? Placeholder.Of<ILiveEventsProgression>(), Placeholder.Of<IUnlockProgressionData>(),
            Placeholder.Of<ILeaderboardProgression>(), Placeholder.Of<ILiveEventsStaminaProgression>(), Placeholder.Of<ITieredProgressRewardsProgression>(),
            Placeholder.Of<IAdsProgression>(), gameConfig.globalValues, gameConfig.battles.syncPvpRulesetConfigs, battleSets ?? gameConfig.battles.battleSets,
            new SyncPvpProgressionData()) { LiveEvents = gameConfig.liveEvents };
        progression.Init();
        return progression;
    }

    /// <summary>
    /// Does not read the event's own configuration again. PostUpdateConfig does that, so it belongs
    /// after this call.
    /// </summary>
    public void UpdateConfig(GlobalValuesDTO globalValues, SyncPvpRulesetConfigsDto? rulesetConfigs, BattleSetsConfigDto? battleSetsConfig) =>
        (_globalValues, _rulesetConfigs, _battleSetsConfig) = (globalValues, rulesetConfigs, battleSetsConfig);

    public void Init() => UpdateCache();
    public void PostUpdateConfig() => UpdateCache();
    public void PostSyncFromPlayerState() => UpdateCache();
    /// <summary>
    /// Drops the event but not its module or configuration. Stamina and refills then behave as if
    /// there were no event, while points and factions can still be read.
    /// </summary>
    public void Clear() => _liveEvent = null;

    public void HandleLiveEventStarted(LiveEventProgressionData liveEvent)
    {
        if (liveEvent.HasComponent<SyncPvpEventModuleData>()) UpdateCache();
    }

    private void OnLiveEventOrOfferModuleAdded(List<LiveEventProgressionData> liveEvents)
    {
        // Other kinds of events are added through the same notice and must not cause a search or a
        // request for a leaderboard.
        if (!liveEvents.HasComponent<SyncPvpEventModuleData>()) return;
        UpdateCache();
        // The player's state came before the event began, so it lacks the event's leaderboard.
        if (GetLeaderboardId() is { } leaderboardId && !_leaderboardProgression.HasLeaderboard(leaderboardId)) _leaderboardProgression.RequestLeaderboardState(leaderboardId);
    }

    /// <summary>
    /// Clears first, so that an event which is no longer visible does not stay behind when the
    /// search finds nothing.
    /// </summary>
    private void UpdateCache()
    {
        Clear();
        if (!TryGetVisibleLiveEvent(out var liveEvent, out var syncPvpComponent, out var tieredRewardsComponent)) return;
        (_liveEvent, _syncPvpComponent, _tieredRewardsComponent) = (liveEvent, syncPvpComponent, tieredRewardsComponent);
        // If the configuration cannot be found it becomes null, and the extra points are then 0.
        if (_syncPvpComponent?.liveEventConfigId is { } configId)
            _liveEventConfig = _liveEventsProgression.TryGetLiveEventConfig<SyncPvpEventConfigDataDto>(configId, out var config) ? config : null;
    }

    // The event

    public bool TryGetVisibleLiveEvent(
        out LiveEventProgressionData? liveEvent, out SyncPvpEventModuleData? syncPvpComponent, out TieredProgressRewardsEventModuleData? tieredRewardsComponent) =>
        TryGetLiveEvent(
            _liveEventsProgression.GetAllCurrentlyVisibleLiveEventsWithModuleOfType<SyncPvpEventModuleData>(), out liveEvent, out syncPvpComponent,
            out tieredRewardsComponent);

    public bool TryGetActiveLiveEvent(
        out LiveEventProgressionData? liveEvent, out SyncPvpEventModuleData? syncPvpComponent, out TieredProgressRewardsEventModuleData? tieredRewardsComponent) =>
        TryGetLiveEvent(
            _liveEventsProgression.GetAllCurrentlyActiveLiveEventsWithModuleOfType<SyncPvpEventModuleData>(), out liveEvent, out syncPvpComponent,
            out tieredRewardsComponent);

    /// <summary>Finds the event that is running or, if there is none, the next one to begin.</summary>
    private bool TryGetLiveEvent(
        List<LiveEventProgressionData> liveEvents, out LiveEventProgressionData? liveEvent, out SyncPvpEventModuleData? syncPvpComponent,
        out TieredProgressRewardsEventModuleData? tieredRewardsComponent)
    {
        // Logged once, because screens call this method all the time.
        if (liveEvents.Count > 1 && !_hasToldOfSeveral) _logger.Log("There is more than 1 sync pvp event running", LogTopic.SyncPvp, LogLevel.Warning);
        _hasToldOfSeveral = liveEvents.Count > 1;
        var now = _timeSource.GetServerTimeUtcAsDateTime();
        // With one event that ended yesterday, one that begins in two hours and one that begins in
        // three days, the second is chosen. If none is running or still to come, the first in the
        // list is taken, so an event that is over but visible is still found.
        liveEvent = liveEvents.Find(candidate => candidate.activeTimeSlot.InSlot(now))
            ?? liveEvents.Where(candidate => candidate.activeTimeSlot.start > now).MinBy(candidate => candidate.activeTimeSlot.start) ?? liveEvents.FirstOrDefault();
        syncPvpComponent = liveEvent?.GetComponent<SyncPvpEventModuleData>();
        tieredRewardsComponent = liveEvent?.GetComponent<TieredProgressRewardsEventModuleData>();
        return liveEvent != null;
    }

    /// <summary>
    /// Does nothing if the event has been started already or its time has not come, so it may be
    /// called at any moment.
    /// </summary>
    public void StartCurrentLiveEventIfNecessary()
    {
        if (_liveEvent is { started: false } && _liveEvent.activeTimeSlot.InSlot(_timeSource.GetServerTimeUtcAsDateTime()))
            _liveEventsProgression.MarkLiveEventAsSeen(_liveEvent.liveEventId);
    }

    public IAbstractStaminaProgression? GetStaminaProgression() =>
        _liveEvent == null ? null : _liveEventsStaminaProgression.GetStaminaProgression(_liveEvent.liveEventId);

    // A match

    public TempBattleData LoadSyncPvpBattle()
    {
        // Only the id is set here. Heroes, machine of war and start time follow in
        // StartSyncPvpBattle.
        TempBattleData battleData = new();
        battleData.GenerateNewBattleId();
        return battleData;
    }

    /// <summary>
    /// Takes the cost and notes the battle before the server has answered. A ranked match costs one
    /// stamina and a redemption match the token; other types cost nothing. If opponentOnServer is
    /// given, the match is also kept as undecided until its result is known.
    /// </summary>
    public void StartSyncPvpBattle(
        TempBattleData battleData, List<IUnitModel> playerUnits, IUnitModel? machineOfWarUnit, string matchId, SyncPvpMatchType matchType, LiveEventId? liveEventId,
        SyncPvpBattleStarted? startBattleCallback, string? opponentOnServer = null)
    {
        battleData.SetHeroes(playerUnits);
        battleData.SetMachineOfWar(machineOfWarUnit);
        battleData.SetBattleStartTime();
        // The event may have begun while the player was looking at its page. Starting it fills the tokens, so that comes before a token is spent.
        StartCurrentLiveEventIfNecessary();
        // Sets the token count to 0 instead of lowering it by one, so it cannot become negative.
        if (matchType == SyncPvpMatchType.Redemption) SetRedemptionTokens(_ => 0);
        else if (matchType == SyncPvpMatchType.Ranked) _liveEventsStaminaProgression.GetStaminaProgression(liveEventId ?? default)?.Spend(1);
        SaveBattleLineup([.. playerUnits.Select(unit => unit.Id)]);
        if (machineOfWarUnit != null) _unitProgression.SetBattleMachineOfWarLineupLocally(UnitsDto.SYNC_PVP_LINEUP_KEY, machineOfWarUnit.Id);
        _battleReconciliationProgression.StartBattle(battleData.BattleId, GameMode.SyncPVP, liveEventId);
        // Comes after the cost and before the message to the server, so that a game that ends
        // while waiting for the answer still knows of the match.
        if (opponentOnServer != null) KeepUndecided(new() { matchId = matchId, matchType = matchType, liveEventId = liveEventId, opponent = opponentOnServer, battle = battleData });
        _gameEventService.StartSyncPvpLocation(
            battleData.BattleId, matchId, liveEventId ?? default, matchType, battleData.Units, battleData.MachineOfWar, error =>
            {
                _tracking.StartBattle(GetTrackingName(matchType));
                _services.AnswerStart(error, isAllowed =>
                {
                    // If the player has left in the meantime, the match is no longer the open one.
                    // It then stays in the list of undecided matches instead of being closed here.
                    if (!isAllowed && matchId == _openMatchId) Close(matchId);
                    // The argument is reversed: the callback gets true when the match was not
                    // allowed to start.
                    startBattleCallback?.Invoke(!isAllowed);
                });
            });
    }

    /// <summary>
    /// Gives back what StartSyncPvpBattle took, by the same rule for each type: a token, one
    /// stamina or nothing. Then it tells the server and closes the match.
    /// </summary>
    public void ReimbursePlayCost(LiveEventId? liveEventId, string matchId, SyncPvpMatchType syncPvpMatchType, int battleId)
    {
        // Add returns false for a match that is already in the set, so a second request neither
        // pays again nor reaches the server. The set lives as long as this object and is not
        // saved.
        if (!_reimbursedMatches.Add(matchId)) return;
        if (syncPvpMatchType == SyncPvpMatchType.Redemption) SetRedemptionTokens(tokens => tokens + 1);
        else if (syncPvpMatchType == SyncPvpMatchType.Ranked) _liveEventsStaminaProgression.GetStaminaProgression(liveEventId ?? default)?.Add(1);
        _gameEventService.ReimburseSyncPvpLocationCost(liveEventId, matchId, battleId);
        Close(matchId);
    }

    /// <summary>
    /// Counts the game in the active event and reports the fixed five victory points. The report is
    /// wrapped in a callback so that TakeReport reads the quest events after EndBattle has told the
    /// quests of this battle.
    /// </summary>
    public Task<FetchResult<FinishSyncPvpEventLocationLeaderboardUpdateResponseDto>> CompleteSyncPvpBattle(
        BattleEnd end, string matchId, LiveEventId? liveEventId, SyncPvpMatchType matchType)
    {
        if (TryGetActiveLiveEvent(out _, out var module, out _) && module != null) module.nrPlayedGames++;
        return EndBattle(end, BattleOutcome.Win, matchId, matchType, callback => _gameEventService.CompleteSyncPvpLocation(
            end.TakeReport(_questEvents, _trackerProgression, 0, LootResult.Empty(), end.LootMultiplier), matchId, AMOUNT_OF_VICTORY_POINTS_NEEDED_FOR_WIN,
            liveEventId ?? default, callback));
    }

    /// <summary>
    /// A surrender is a retreat and is reported with score 0, whatever the player had reached;
    /// another defeat keeps its score.
    /// </summary>
    public Task<FetchResult<FinishSyncPvpEventLocationLeaderboardUpdateResponseDto>> FailSyncPvpBattle(
        BattleEnd end, string matchId, LiveEventId? liveEventId, SyncPvpMatchType matchType, int score, bool isSurrender) =>
        EndBattle(end, isSurrender ? BattleOutcome.Retreat : BattleOutcome.Fail, matchId, matchType, callback => _gameEventService.FailSyncPvpLocation(
            end.TakeReport(_questEvents, _trackerProgression, 0, lootMultiplierPct: end.LootMultiplier), matchId, isSurrender ? 0 : score, liveEventId ?? default,
            isSurrender, callback));

    /// <param name="report">Sends the report. Its argument is the callback for the server's answer.</param>
    private Task<FetchResult<FinishSyncPvpEventLocationLeaderboardUpdateResponseDto>> EndBattle(
        BattleEnd end, BattleOutcome outcome, string matchId, SyncPvpMatchType matchType, Action<EventCallback<FinishLocationLeaderboardUpdatesResponseDto>> report)
    {
        // Matches of other types do not count for quests, but they are tracked and reported like
        // these.
        if (matchType is SyncPvpMatchType.Ranked or SyncPvpMatchType.Redemption)
            _questEventHandler.BattleEnded(GameMode.SyncPVP, outcome, wasLightningVictory: false, end.Statistics);
        _tracking.EndBattle(GetTrackingName(matchType), outcome == BattleOutcome.Win);
        _resourceProgression.ReduceResourceLocally(ResourceType.machinesOfWarAmmo, end.Statistics.GetHumanPlayerAmmoUsed());
        // The first hero is kept because the answer may come much later, and his faction is needed
        // then for the redemption pool. Without heroes it is null, and no faction bonus is added.
        ReportedMatch match = new() { matchId = matchId, matchType = matchType, outcome = outcome, heroId = end.Battle.Units is [var first, ..] ? first.heroId : null };
        // Noted and saved before the report goes out, so that HearLateAnswer can still find the
        // match when its answer comes by another way.
        _syncPvpProgressionData.ReportedMatches.Add(match);
        Save();
        // The answer may come while the report is being sent.
        TaskCompletionSource<FetchResult<FinishSyncPvpEventLocationLeaderboardUpdateResponseDto>> result = new();
        // On an error TakeAnswer gets null: the match is struck from the list without new points,
        // and the error is passed on in the result. The callback may run once only, as a second
        // SetResult would throw.
        report((response, error) => result.SetResult(new(TakeAnswer(match, error == null ? response : null), error)));
        foreach (var (unitId, xp) in end.Xp) _unitProgression.GrantXpLocally(unitId, xp);
        // Closes the match without waiting for the answer. The returned task is completed later,
        // by the callback.
        Close(matchId);
        return result.Task;
    }

    /// <summary>
    /// An answer for a match that is not noted is ignored. As TakeAnswer removes the note, the same
    /// match is not counted twice.
    /// </summary>
    public void HearLateAnswer(string? matchId, FinishLocationLeaderboardUpdatesResponseDto? answer)
    {
        if (_syncPvpProgressionData.ReportedMatches.Find(match => match.matchId == matchId) is { } reported) TakeAnswer(reported, answer);
    }

    /// <returns>Null if the answer does not contain the event's leaderboard.</returns>
    private FinishSyncPvpEventLocationLeaderboardUpdateResponseDto? TakeAnswer(ReportedMatch match, FinishLocationLeaderboardUpdatesResponseDto? answer)
    {
        // Removed before the answer is applied, and also when there is none.
        _syncPvpProgressionData.ReportedMatches.Remove(match);
        Save();
        if (answer == null) return null;
        FinishSyncPvpEventLocationLeaderboardUpdateResponseDto update = new();
        var isRanked = ApplyLeaderboardUpdate(answer, update, match);
        // A victory counts for the battle pass even if the answer lacks the event's leaderboard,
        // but not if there was no answer.
        if (match.outcome == BattleOutcome.Win) _battlePassProgression.AddScorePointsForVictory(GameMode.SyncPVP);
        return isRanked ? update : null;
    }

    /// <returns>Whether the answer contains the event's leaderboard.</returns>
    private bool ApplyLeaderboardUpdate(FinishLocationLeaderboardUpdatesResponseDto response, FinishSyncPvpEventLocationLeaderboardUpdateResponseDto update, ReportedMatch match)
    {
        // Needs an event that is active now, not merely visible. If the event has ended before the
        // answer arrives, neither points nor pool change.
        if (response.leaderboardUpdates == null || !TryGetActiveLiveEvent(out var liveEvent, out var module, out _)
            || !response.leaderboardUpdates.TryGetValue(liveEvent!.GetLeaderboardId() ?? "", out var score)) return false;
        // The server's total replaces the local one; nothing is added up here.
        if (module != null) module.points = score.currentScore;
        (update.previousPosition, update.currentPosition, update.previousScore, update.currentScore) =
            (score.previousPosition, score.currentPosition, score.previousScore, score.currentScore);
        if (_syncPvpComponent != null)
        {
            // The player can win back the points that a ranked defeat has cost, and those that a victory would have given.
            var lost = score.previousScore - score.currentScore;
            var faction = GetFactionWarFaction(match.heroId);
            // Say a ranked defeat takes the score from 100 to 98, and a victory at Common gives 3
            // extra points. Then 2 + 5 - 1 + 3 = 9 points go into the pool, plus the bonus of the
            // faction. If a redemption match then raises the score from 98 to 105, lost is -7, and
            // the pool shrinks by 7.
            var change = match.matchType switch
            {
                SyncPvpMatchType.Ranked when match.outcome != BattleOutcome.Win => lost + AMOUNT_OF_VICTORY_POINTS_NEEDED_FOR_WIN - 1
                    + GetRatingPointsExtraForVictory(RARITY_FOR_REDEMPTION_POOL) + (faction == null ? 0 : GetExtraPointsForFaction(faction)),
                SyncPvpMatchType.Redemption => lost,
                _ => 0,
            };
            // Read before the next line changes the pool, so that the result holds both values.
            update.previousRedemptionPool = _syncPvpComponent.redemption.points;
            update.currentRedemptionPool = _syncPvpComponent.redemption.points += change;
        }
        Save();
        return true;
    }

    public void MatchDiscrepancy(string matchId, List<string> playerIds, string replay) =>
        _gameEventService.UploadBattleReplay("syncPvp", matchId, "hashDiscrepancy", playerIds, replay);

    /// <summary>
    /// Reimburses the match that the module still names, since the type and battle id of the cost
    /// are known for that one alone. Others are merely logged.
    /// </summary>
    public void TryHandleLingeringGames()
    {
        var matches = _syncPvpProgressionData.GetMatchesEligibleForReimburse();
        if (matches.Count == 0) return;
        _logger.Log(
            $"Found {matches.Count} games eligible for reimburse. trying to match current game in liveEventModule.", LogTopic.SyncPvp, LogLevel.Info);
        if (_syncPvpComponent == null)
            _logger.Log("No sync pvp live event module found. Cannot reimburse.", LogTopic.SyncPvp, LogLevel.Warning);
        foreach (var match in matches)
        {
            if (_syncPvpComponent != null && match.matchId != _syncPvpComponent.matchData.matchId)
                _logger.Log("Match eligible for reimburse, but not in live event module: " + match.matchId, LogTopic.SyncPvp, LogLevel.Warning);
            else if (_syncPvpComponent != null)
                ReimbursePlayCost(_liveEvent?.liveEventId, match.matchId!, _syncPvpComponent.currentBattle.matchType, _syncPvpComponent.currentBattle.battleId);
            // Removed whether it was reimbursed or not, so a match is tried once and does not come
            // back at the next call.
            _syncPvpProgressionData.RemoveMatch(match);
        }
    }

    // Points

    private string? GetLeaderboardId() => TryGetVisibleLiveEvent(out var liveEvent, out _, out _) ? liveEvent?.GetLeaderboardId() : null;

    public Task<FetchResult<PvpLeaderboardDto>> GetLeaderboardAsync()
    {
        var leaderboardId = GetLeaderboardId();
        _logger.AddBreadcrumb(LogTopic.SyncPvp, "GetLeaderboardAsync for leaderboardId {0}", leaderboardId);
        return _leaderboardProgression.RequestLeaderboardAsync(leaderboardId);
    }

    /// <summary>
    /// The queries about rewards take the leaderboard of the visible event, so they still answer
    /// after play has ended. Without a leaderboard they give an empty list, null or an empty
    /// reward.
    /// </summary>
    public List<LeaderboardTierRewardConfigDto> GetTierRewards() =>
        GetLeaderboardId() is { } leaderboardId ? _leaderboardProgression.GetTierRewards(leaderboardId, fallbackMainSchedule: false) : [];
    public LeaderboardTierRewardConfigDto? GetTierRewardForPosition(int position) =>
        GetLeaderboardId() is { } leaderboardId ? _leaderboardProgression.GetTierRewardForPosition(leaderboardId, position) : null;
    public LeaderboardPeriodRewardConfigDto? GetPeriodRewardForPosition(int position) =>
        GetLeaderboardId() is { } leaderboardId ? _leaderboardProgression.GetPeriodRewardForPosition(leaderboardId, position) : null;
    public PossibleReward? GetPossiblePeriodRewardForPosition(int position) =>
        GetLeaderboardId() is { } leaderboardId ? _leaderboardProgression.GetPossiblePeriodRewardForPosition(leaderboardId, position) : new();

    /// <summary>
    /// An event in its grace period is still visible, which is why the visible event is asked and
    /// not the active one.
    /// </summary>
    public bool IsLeaderboardOver() => TryGetVisibleLiveEvent(out var liveEvent, out _, out _) && liveEvent!.GetState(_timeSource) == LiveEventState.Grace;

    /// <summary>This leaderboard pays each week, not each day.</summary>
    public SeasonRewardEventCurrencyData? GetDailyPayoutForPosition(int position) => null;

    public int GetAmountOfAllClaimableRewards()
    {
        // The tiers add at most 1, however many of them can be claimed. With two unclaimed
        // leaderboard rewards the total is then 3.
        var amount = _tieredRewardsComponent != null && _tieredProgressRewardsProgression.GetProgress(_tieredRewardsComponent.uuid) is { HasClaimableReward: true } ? 1 : 0;
        if (_liveEvent?.GetLeaderboardId() is not { } leaderboardId) return amount;
        var schedules = _leaderboardProgression.GetUnclaimedRewards(leaderboardId);
        amount += schedules.Count(schedule => !string.IsNullOrEmpty(schedule.claimableReward));
        // The list goes back to the pool, so it must not be read after this line.
        ListPool<LeaderboardRewardScheduleData>.Release(schedules);
        return amount;
    }

    public int GetVictoryPointsToWin() => AMOUNT_OF_VICTORY_POINTS_NEEDED_FOR_WIN;
    public int GetMaxPossiblePointsForWin(UnitRarity rarity) => GetRatingPointsExtraForVictory(rarity) + AMOUNT_OF_VICTORY_POINTS_NEEDED_FOR_WIN;
    public int GetMinPossiblePointsForDefeat() => GetRatingPointsExtraForDefeat();
    /// <summary>
    /// With 2 extra points for a defeat the range is 2 to 6: the five points of a victory less the
    /// one deducted are the most that a defeat can add.
    /// </summary>
    public int GetMaxPossiblePointsForDefeat() => GetRatingPointsExtraForDefeat() + AMOUNT_OF_VICTORY_POINTS_NEEDED_FOR_WIN - AMOUNT_OF_POINTS_DEDUCTED_FOR_DEFEAT;

    /// <summary>
    /// The general bonus and that of the rarity are added: 2 and 3 give 5, and a rarity without an
    /// entry adds 0. Without a configuration the result is 0.
    /// </summary>
    public virtual int GetRatingPointsExtraForVictory(UnitRarity rarity) => _liveEventConfig == null ? 0
        : _liveEventConfig.ratingPointsExtraForVictory + (_liveEventConfig.ratingPointsExtraForVictoryPerRarityCap?.GetValueOrDefault(rarity) ?? 0);
    public virtual int GetRatingPointsExtraForDefeat() => _liveEventConfig?.ratingPointsExtraForDefeat ?? 0;

    /// <summary>
    /// Start and end of a battle must be tracked under the same name, so both take it from here.
    /// </summary>
    private static string GetTrackingName(SyncPvpMatchType matchType) => $"{GameMode.SyncPVP}_{matchType}";
    private void Save() => _userProgressionSave.Save(UserProgressionSaveType.All);
}
