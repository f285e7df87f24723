/*
 * Works out which phase of the guild boss the player is in and tells listeners about it. Init
 * wires up the services, builds the two token counters and must run first. Server state enters
 * through UpdateGeneralGuildStateAndDontBroadcastChanges, which checks it, stores it and schedules
 * callbacks for the season's coming moments. UpdateCurrentStateAndBroadcastChanges then derives
 * the phase from that state, the waiting results and the server clock. GetCurrentState returns the
 * phase stored last, so it can lag until that update runs. The season leaderboard is fetched on
 * demand, and callers for the same guild share a pending request.
 */
using System.Text;
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>The player's view of the guild boss. The server owns the guild's progress. The player's phase follows from that, from rewards that wait, and from the clock.</summary>
public sealed partial class GuildBossProgression : IGuildBossProgression, IGuildBossModelDelegate
{
    /// <summary>Whether a state of the server that contradicts itself is refused.</summary>
    public bool StrictlyCheckDataIntegrity = true;

    /// <summary>
    /// The null! fields from here on are filled by Init; using one earlier throws a
    /// NullReferenceException.
    /// </summary>
    private IGuildBossDelegate _delegate = null!;
    private IGameRoundGenerator _gameRoundGenerator = null!;
    private IGameEventService _gameEventService = null!;
    private IPlayerEventService _playerEventService = null!;
    private ILootProgression _lootProgression = null!;
    private IProductProgression _productProgression = null!;
    private IResourceProgression _resourceProgression = null!;
    private IUnitProgression _unitProgression = null!;
    private IPlayerProgression _playerProgression = null!;
    private IQuestEvents _questEvents = null!;
    private IQuestEventHandler _questEventHandler = null!;
    private ITrackerProgression _trackerProgression = null!;
    private IHeroReleaseEventProgression _heroReleaseEventProgression = null!;
    private IBattlePassProgression _battlePassProgression = null!;
    private ITimeSource _timeSource = null!;
    private ITimeScheduler _timeScheduler = null!;
    private IRandomGenerator _random = null!;
    private IUserProgressionSave _userProgressionSave = null!;
    private IOnlineFeatureDecider _onlineFeatureDecider = null!;
    private IFeatureUnlocker _featureUnlocker = null!;
    private ITracking _tracking = null!;
    private IBattleReconciliationProgression _battleReconciliationProgression = null!;
    private MetaServices _services = null!;
    private IGuildBossProgressionData _progressionData = null!;
    private GlobalValuesDTO _globalValues = null!;
    /// <summary>
    /// Require returns true when its condition does NOT hold, so callers use it as a guard: if it
    /// returns true, they stop.
    /// </summary>
    private Contract _contract = null!;
    private IKalnLogger _logger = null!;
    private GuildBossConfigDto? _guildBossConfig;
    private MiscGuildBossConfigDto? _miscGuildBossConfigDto;
    private GuildBossBattlesConfigDto? _guildBossBattlesConfigDto;
    private GuildBossLogicState _state = GuildBossLogicState.InitialLoading;
    /// <summary>
    /// The server state accepted last, null until one arrives. Season and the getters built on it
    /// read through this field, so replacing it changes them together.
    /// </summary>
    private GuildBossGameModeDto? _guildBossGameModeDto;
    private readonly HashSet<IGuildBossStateChangedListener> _stateChangedListeners = [];
    /// <summary>
    /// The request still under way and the guild it was made for; null when none is pending. The
    /// task doubles as the request's identity when the answer arrives.
    /// </summary>
    private (string GuildId, Task<FetchResult<GetGuildSeasonLeaderboardResponseDto>> Answer)? _leaderboardRequest;

    /// <summary>The guild whose ranking is known, and the phase in which it was fetched.</summary>
    private (string GuildId, GuildBossLogicState State)? _knownLeaderboard;
    private GuildBossBattleTokenProgression _battleTokens = null!;
    private GuildBossBattleTokenProgression _bombTokens = null!;

    private GuildSeasonDto? Season => _guildBossGameModeDto?.season;
    private Timestamp<Milliseconds, Server> Now => _timeSource.GetServerTime();

    /// <summary>
    /// InitTokens can replace both token objects, so read these properties afresh rather than
    /// keeping the returned object.
    /// </summary>
    public IGuildBossBattleTokenProgression BattleTokens => _battleTokens;
    public IGuildBossBattleTokenProgression BombTokens => _bombTokens;

    /// <summary>Completes the object. Before that it has no units, and no other method may be called.</summary>
    public void Init(
        IGuildBossProgressionData guildBossProgressionData, IGuildBossDelegate guildBossDelegate, GuildBossConfigDto? guildBossConfigDto,
        GlobalValuesDTO globalValuesDto, GuildBossBattlesConfigDto? guildBossBattlesConfigDto, IGameRoundGenerator gameRoundGenerator, MetaServices services,
        BattleServices battleServices, IPlayerProgression playerProgression, MiscGuildBossConfigDto? miscGuildBossConfigDto,
        IHeroReleaseEventProgression heroReleaseEventProgression, IFeatureUnlocker featureUnlocker)
    {
        (_progressionData, _delegate, _gameRoundGenerator, _gameEventService) =
            (guildBossProgressionData, guildBossDelegate, gameRoundGenerator, services.Server);
        (_lootProgression, _productProgression, _unitProgression, _playerProgression) =
            (battleServices.Loot, battleServices.Products, battleServices.Units, playerProgression);
        (_questEvents, _trackerProgression, _questEventHandler) = (services.QuestChanges, battleServices.Trackers, services.Quests);
        (_timeSource, _timeScheduler, _userProgressionSave, _services, _random) =
            (services.Time, services.Scheduler, services.Save, services, services.Random);
        (_logger, _miscGuildBossConfigDto, _playerEventService) = (services.Logger, miscGuildBossConfigDto, services.PlayerServer);
        (_heroReleaseEventProgression, _battlePassProgression, _onlineFeatureDecider) =
            (heroReleaseEventProgression, battleServices.BattlePass, battleServices.OnlineFeatures);
        (_tracking, _featureUnlocker, _resourceProgression) = (services.Tracking, featureUnlocker, battleServices.Resources);
        _battleReconciliationProgression = battleServices.Reconciliation;
        _contract = new("GuildBossProgression", LogTopic.Guild, services.Logger);
        // Must come before InitTokens, which reads the stored configuration. The result can be
        // ignored here because InitTokens copes with a missing one.
        TakeGlobalConfig(guildBossConfigDto);
        UpdateConfig(globalValuesDto, guildBossBattlesConfigDto);
        InitTokens();
        Load();
        // A sync of the player's state can change the waiting results and the guild, so the guild
        // state is requested again and the phase derived anew.
        _progressionData.OnSyncedLevelsFromPlayerState += () =>
        {
            Load();
            UpdateCurrentStateAndBroadcastChanges();
        };
        // Set directly, without a broadcast: listeners registered before Init finishes are not
        // told of this first phase.
        _state = DetermineCurrentState();
    }

    public void UpdateConfig(GlobalValuesDTO globalValuesDto, GuildBossBattlesConfigDto? guildBossBattlesConfigDto) =>
        (_globalValues, _guildBossBattlesConfigDto) = (globalValuesDto, guildBossBattlesConfigDto);

    public void UpdateGlobalConfig(GuildBossConfigDto? guildBossConfigDto)
    {
        // Even when this returns early, the new configuration has already been stored and the tier
        // models dropped; only the tokens keep their former limits.
        if (!TakeGlobalConfig(guildBossConfigDto)) return;
        // Without saved tokens the counters stand on temporary data, so they are rebuilt from the
        // configuration. Otherwise the existing objects stay and only their limits change, which
        // keeps references held by callers valid.
        if (_progressionData.BattleTokens == null || _progressionData.BombTokens == null)
        {
            InitTokens();
            return;
        }
        // The ! is justified because TakeGlobalConfig returned true, which proves that both the
        // configuration and its misc part are present.
        _battleTokens.UpdateConfig(guildBossConfigDto!.misc!.attemptsStamina ?? new());
        _bombTokens.UpdateConfig(guildBossConfigDto.misc.bombStamina ?? new());
    }

    /// <returns>Whether the configuration tells how many tokens there are.</returns>
    private bool TakeGlobalConfig(GuildBossConfigDto? guildBossConfigDto)
    {
        (_guildBossConfig, _tierModels) = (guildBossConfigDto, null);
        // Cleared together with the tier models, here and when new server state arrives, so that
        // neither outlives the data it was based on.
        _reportedUnits.Clear();
        // The order matters: && stops at the first broken condition, so misc is not read from a
        // null configuration.
        return !_contract.Require(guildBossConfigDto != null, "guildBossConfigDto is null")
            && !_contract.Require(guildBossConfigDto!.misc != null, "guildBossConfigDto.misc is null");
    }

    /// <summary>Called whenever the player's state has come from the server.</summary>
    public void Load() => _delegate.LoadInitialGuildState();

    public void Reset()
    {
        _battleTokens.SetStartStateToNow();
        _bombTokens.SetStartStateToNow();
    }

    /// <summary>Nothing is saved before the configuration tells the number of tokens; otherwise the player would start without any.</summary>
    private void InitTokens()
    {
        // A missing configuration gives default stamina settings, so both token objects exist
        // after Init and need no null checks.
        StaminaConfigDto attempts = _guildBossConfig?.misc?.attemptsStamina ?? new(), bombs = _guildBossConfig?.misc?.bombStamina ?? new();
        // misc is tested first so that default limits are not written into the player's data. A
        // save follows only if tokens were really created.
        if (_guildBossConfig?.misc != null && _progressionData.InitBattleTokensIfNecessary(attempts.maxStamina, bombs.maxStamina))
        {
            _userProgressionSave.Save(UserProgressionSaveType.All);
        }
        // If the player's data still has no tokens, the counter wraps a new object that is not put
        // into that data. UpdateGlobalConfig later sees the null there and calls InitTokens again.
        _battleTokens = new(_progressionData.BattleTokens ?? new(), attempts, _questEventHandler, _logger);
        _bombTokens = new(_progressionData.BombTokens ?? new(), bombs, _questEventHandler, _logger);
    }

    // Listeners. Each may leave while it is told something.

    public void AddGuildBossStateChangeListener(IGuildBossStateChangedListener listener)
    {
        // The set ignores a listener that is already in it, so adding one twice still yields one
        // call per broadcast, and one removal is enough.
        lock (_stateChangedListeners) _stateChangedListeners.Add(listener);
    }

    public void RemoveGuildBossStateChangeListener(IGuildBossStateChangedListener listener)
    {
        lock (_stateChangedListeners) _stateChangedListeners.Remove(listener);
    }

    /// <summary>
    /// Listeners are called while the lock is held. The same thread may enter it again, so a
    /// listener can add or remove listeners from its callback, while other threads wait until the
    /// round is over. The loop runs over a copy, since changing the set during enumeration would
    /// throw; a listener removed midway may therefore still get this call.
    /// </summary>
    private void Broadcast(string what, Action<IGuildBossStateChangedListener> notify)
    {
        _logger.AddBreadcrumb(LogTopic.Guild, "Broadcasting {0}", what);
        lock (_stateChangedListeners)
        {
            foreach (IGuildBossStateChangedListener listener in _stateChangedListeners.ToArray()) notify(listener);
        }
    }

    private void BroadcastStateChange() => Broadcast("state change", listener => listener.HandleOnGuildBossStateChanged());
    private void BroadcastHealthChanged() => Broadcast("boss health changed", listener => listener.HandleOnGuildBossHealthUpdated());
    private void BroadcastEncountersChanged() => Broadcast("encounters changed", listener => listener.HandleOnEncountersChanged());
    private void BroadcastEncounterStarted() => Broadcast("boss encounter battle started", listener => listener.HandleOnGuildBossEncounterStarted());
    private void BroadcastEncounterCompleted() => Broadcast("boss encounter battle completed", listener => listener.HandleOnGuildBossEncounterCompleted());
    private void BroadcastEncounterKilled() => Broadcast("boss encounter killed", listener => listener.HandleOnGuildBossEncounterKilled());

    // The state

    private (int Loop, int Tier, int Set)? _forwardTo;

    public GuildBossLogicState GetCurrentState() => _state;

    public void UpdateCurrentStateAndBroadcastChanges()
    {
        // Reads the old phase before deriving the new one; DetermineCurrentState itself leaves
        // _state alone, so the comparison below is valid.
        GuildBossLogicState before = _state, now = DetermineCurrentState();
        _logger.Log(LogLevel.Info, LogTopic.Guild, "Determining state: {0}", now);
        // Something may have changed within a running season, so listeners are told even when the phase is the same.
        if (now != before || now == GuildBossLogicState.SeasonRunning) SetCurrentState(now, broadcast: true);
    }

    /// <summary>
    /// Stores the phase before telling anyone, so a listener that calls GetCurrentState from its
    /// callback gets the new value.
    /// </summary>
    private void SetCurrentState(GuildBossLogicState state, bool broadcast)
    {
        _state = state;
        if (broadcast) BroadcastStateChange();
    }

    /// <summary>
    /// Derives the phase without storing it. The first matching case wins: guild membership, then
    /// boss results, then season results, then the clock. With a season from 100 to 200, time 99
    /// gives NextSeasonDidNotStartYet, 100 and 199 give SeasonRunning, and 200 gives SeasonEnding.
    /// If boss results wait at time 150, the answer is BossRewardPending instead.
    /// </summary>
    private GuildBossLogicState DetermineCurrentState()
    {
        GuildBossLogicState state =
            !_delegate.IsInGuild() ? GuildBossLogicState.NoGuild
            : _progressionData.HasBossResults() ? GuildBossLogicState.BossRewardPending
            : _progressionData.HasSeasonResults() ? GuildBossLogicState.SeasonRewardPending
            : Season is not { } season ? GuildBossLogicState.InitialLoading
            : Now < season.seasonStartedOn ? GuildBossLogicState.NextSeasonDidNotStartYet
            : IsAfterSeasonEnd() ? GuildBossLogicState.SeasonEnding
            : GuildBossLogicState.SeasonRunning;
        PrintCurrentGuildStateDebugInfo("DetermineCurrentState");
        _logger.Log(LogLevel.Info, LogTopic.GuildBoss, "Current state is {0}", state);
        return state;
    }

    /// <summary>
    /// Logs the inputs on which DetermineCurrentState bases its choice, so a surprising phase can
    /// be traced from the log.
    /// </summary>
    private void PrintCurrentGuildStateDebugInfo(string logHint)
    {
        StringBuilder text = new();
        if (logHint.Length > 0) text.Append('[').Append(logHint).Append("]\n");
        Line("HasBossResults", _progressionData.HasBossResults());
        Line("HasSeasonResults", _progressionData.HasSeasonResults());
        Line("IsInGuild", _delegate.IsInGuild());
        Line("currentTime", Now);
        if (Season is { } season)
        {
            Line("season", season.season);
            Line("seasonConfigId", season.seasonConfigId.GetStringValue());
            Line("seasonStartedOn", season.seasonStartedOn);
            Line("seasonEndsOn", season.seasonEndsOn);
            Line("seasonTogglesOn", season.seasonTogglesOn);
            Line("nextSeasonStartsOn", season.nextSeasonStartsOn);
        }
        _logger.Log(text.ToString(), LogTopic.GuildBoss, LogLevel.Info, StackDict.Empty());

        void Line(string name, object? value) => text.Append(name).Append(": ").Append(value).Append('\n');
    }

    /// <summary>
    /// Takes over a new server state, or leaves everything as it was if the state is refused. The
    /// stored phase is not derived again here, so the caller has to run
    /// UpdateCurrentStateAndBroadcastChanges for GetCurrentState and the listeners to follow.
    /// </summary>
    public void UpdateGeneralGuildStateAndDontBroadcastChanges(GuildBossGameModeDto? guildBossGameModeDto)
    {
        // && binds tighter than ||, so null is refused in any case, while contradictions are
        // refused only with the strict flag on. With the flag off, season, currentSet and tiers
        // may be null further down.
        if (guildBossGameModeDto == null || StrictlyCheckDataIntegrity && !IsIntact(guildBossGameModeDto)) return;
        (_guildBossGameModeDto, _tierModels) = (guildBossGameModeDto, null);
        _reportedUnits.Clear();
        if (guildBossGameModeDto.currentSet is { } currentSet) UpdateFightingPlayers(currentSet);
        // Has to follow the assignment above, because the times are read from the state just
        // stored.
        ScheduleUpdates();
        // GoForward is handed to the scheduler rather than called here, and only when a target is
        // waiting in _forwardTo.
        if (_forwardTo != null) _timeScheduler.ScheduleCallbackRelative(new(1), GoForward);
    }

    /// <summary>
    /// Checks for missing parts first, because the later checks dereference them. Evaluation stops
    /// at the first broken rule, so one refusal reports one reason.
    /// </summary>
    private bool IsIntact(GuildBossGameModeDto state)
    {
        if (_contract.Require(state.season != null, "Season data is null") || _contract.Require(state.currentSet != null, "CurrentSet data is null")
            || _contract.Require(state.tiers != null, "Tiers data is null")) return false;
        GuildSeasonDto season = state.season!;
        var (start, end, toggle, next) = (season.seasonStartedOn, season.seasonEndsOn, season.seasonTogglesOn, season.nextSeasonStartsOn);
        // The four moments must rise strictly: 100, 200, 250, 300 passes, but 100, 200, 200, 300
        // is refused because the end equals the toggle.
        return !_contract.Require(start < end, "Season starts later than it ends", StackDict.New("start", start, "ends", end))
            && !_contract.Require(end < toggle, "Season ends later than it toggles", StackDict.New("toggle", toggle, "ends", end))
            && !_contract.Require(toggle < next, "Season toggles later than next season starts", StackDict.New("next", next, "toggles", toggle))
            && !_contract.Require(!string.IsNullOrEmpty(season.seasonConfigId.GetStringValue()), "SeasonConfigId is empty!")
            && !_contract.Require(GetSetConfig(season.seasonConfigId, state.currentSet!.tier, state.currentSet.set) != null, "Couldn't get set config");
    }

    /// <summary>
    /// Plans a callback for each season moment still ahead. Without a season, which is possible
    /// when strict checking is off, nothing is planned.
    /// </summary>
    private void ScheduleUpdates()
    {
        if (_contract.Require(_guildBossGameModeDto != null, "State is null") || Season is not { } season) return;
        Schedule(season.seasonEndsOn, UpdateCurrentStateAndBroadcastChanges);
        // The toggle moment is no condition in DetermineCurrentState, so this callback only
        // evaluates again; listeners hear of it if the phase has changed for another reason, such
        // as a collected reward.
        Schedule(season.seasonTogglesOn, UpdateCurrentStateAndBroadcastChanges);
        Schedule(season.seasonStartedOn, UpdateCurrentStateAndBroadcastChanges);
        // The clock alone can't supply the next season's data, so this moment asks for new guild
        // state instead of deriving the phase from the old one.
        Schedule(season.nextSeasonStartsOn, RefreshGuildBossState);

        void Schedule(Timestamp<Milliseconds, Server> time, Action callback)
        {
            // Moments that are past or exactly now are skipped; the phase derived from the current
            // time already accounts for them.
            if (Now < time) _timeScheduler.ScheduleCallbackUnique(time, callback);
        }
    }

    private void RefreshGuildBossState() => _delegate.RefreshGuildState(null);

    // The season

    /// <summary>After leaving a guild, the season is still known, but the player has no part in it.</summary>
    public bool IsCurrentSeasonRunning() => _delegate.IsInGuild() && Season is { } season && Now < season.seasonEndsOn;
    /// <summary>
    /// Ignores guild membership, and is false while no season is known. The end moment itself
    /// counts as after the end.
    /// </summary>
    public bool IsAfterSeasonEnd() => Season is { } season && Now >= season.seasonEndsOn;
    /// <summary>
    /// Null without a season. With a start at 100 and the next start at 300, time 50 gives 100,
    /// while time 100 already gives 300.
    /// </summary>
    public Timestamp<Milliseconds, Server>? GetTimestampOfNextSeasonStart() =>
        Season is not { } season ? null : Now < season.seasonStartedOn ? season.seasonStartedOn : season.nextSeasonStartsOn;
    public Timestamp<Milliseconds, Server>? GetSeasonEndTimestamp() => Season?.seasonEndsOn;
    public Timestamp<Milliseconds, Server>? GetSeasonToggleTimestamp() => Season?.seasonTogglesOn;
    public int? GetSeasonId() => Season?.season;
    public string? GetSeasonConfigId() => Season?.seasonConfigId.GetStringValue();
    public CurrentGuildBossSetDto? GetCurrentGuildBossSet() => _guildBossGameModeDto?.currentSet;

    /// <summary>
    /// Without the configuration the threshold is zero.
    /// </summary>
    public TimeSpan GetContributionThreshold() => TimeSpan.FromSeconds(_miscGuildBossConfigDto?.guildBossContributionThreshold ?? 0);

    /// <summary>
    /// Without server state the player counts as active. Otherwise the last activity must be less
    /// than the threshold ago: with 60 seconds and an activity at 1,000,000 ms, the player is
    /// active at 1,059,999 and no longer at 1,060,000.
    /// </summary>
    public bool IsActivePlayer() => _guildBossGameModeDto is not { } state
        || state.lastGuildBossActivityOn + (long)GetContributionThreshold().TotalMilliseconds > Now.TotalMilliseconds();

    /// <summary>
    /// Changes only the state held here, so that IsActivePlayer reacts at once; the next accepted
    /// server state replaces the value.
    /// </summary>
    private void UpdateLastGuildBossActivity()
    {
        if (_guildBossGameModeDto != null) _guildBossGameModeDto.lastGuildBossActivityOn = Now.TotalMilliseconds();
    }

    public string? GetMetaTutorialId() => _globalValues.guildBossMetaTutorialId;
    public int GetSeasonEndingSoonNotificationOffsetInSeconds() => _globalValues.guildBossSeasonEndingSoonNotificationOffsetInSeconds;
    public string? GetFeaturedHeroId() => _guildBossBattlesConfigDto?.featuredHeroId;

    /// <summary>
    /// Answers from a pending request, an offline error, the known ranking or the server, in that
    /// order. Failures arrive inside the FetchResult, so callers must check it for an error rather
    /// than wait for an exception.
    /// </summary>
    public Task<FetchResult<GetGuildSeasonLeaderboardResponseDto>> RequestSeasonLeaderboardAsync(bool forceRefresh)
    {
        string guildId = _delegate.GetCurrentGuildId() ?? "";
        // This comes before the forceRefresh check, so a forced call also joins a request that is
        // already running for the same guild.
        if (_leaderboardRequest is { } pending && pending.GuildId == guildId) return pending.Answer;
        if (!_playerEventService.IsConnected())
        {
            Error error = new() { errorCode = "", message = "Offline: Can't request guild season leaderboard" };
            return Task.FromResult(new FetchResult<GetGuildSeasonLeaderboardResponseDto>(null, error));
        }
        // Derived afresh, since _state may lag, and captured by the callback. A ranking fetched
        // during SeasonEnding is thus recorded under that phase and fetched once more after the
        // phase has moved on to NextSeasonDidNotStartYet.
        GuildBossLogicState state = DetermineCurrentState();
        // The ranking doesn't change between two seasons, so it need not be fetched again.
        if (!forceRefresh && _progressionData.SeasonLeaderboardData is { } known && known.HasData()
            && state == GuildBossLogicState.NextSeasonDidNotStartYet && _knownLeaderboard == (guildId, state))
        {
            return Task.FromResult(new FetchResult<GetGuildSeasonLeaderboardResponseDto>(known));
        }
        TaskCompletionSource<FetchResult<GetGuildSeasonLeaderboardResponseDto>> result = new();
        // Stored before the request is sent. If the callback ran immediately and this came after
        // it, the finished task would stay registered as pending and be handed out again.
        _leaderboardRequest = (guildId, result.Task);
        _playerEventService.GetGuildSeasonLeaderboard(guildId, (response, error) =>
        {
            // After a change of guilds another request may be the latest.
            bool isLatest = _leaderboardRequest?.Answer == result.Task;
            // Cleared on failure too, so the next call can try again. An outdated answer leaves
            // the newer request in place and does not touch the stored ranking.
            if (isLatest) _leaderboardRequest = null;
            if (isLatest && error == null && response != null)
            {
                _knownLeaderboard = (guildId, state);
                _progressionData.ApplyGuildSeasonLeaderboardResponse(response);
                CacheGuilds(response.leaderboard);
            }
            // Runs for outdated answers as well, or their callers would wait forever. It comes
            // last because awaiting code may continue inside SetResult and should find the ranking
            // and the pending request already updated.
            result.SetResult(error != null ? new(null, error) : new(response));
        });
        return result.Task;
    }

    /// <summary>
    /// Passes the guilds named in the ranking to the delegate, so their details are available
    /// without separate requests.
    /// </summary>
    private void CacheGuilds(GuildLeaderboardDto? leaderboard)
    {
        if (leaderboard == null) return;
        string? ownId = _delegate.GetCurrentGuildId();
        // local and top are single lists and previousWinners is a list of lists, so they are
        // joined into one sequence. A list may be null and then counts as empty.
        foreach (List<GuildLeaderboardEntryDto>? guilds in new[] { leaderboard.local, leaderboard.top }.Concat(leaderboard.previousWinners ?? []))
        {
            foreach (GuildLeaderboardEntryDto entry in guilds ?? [])
            {
                // Entries without details are skipped. The player's own guild is recognised by its
                // id, so it is marked wherever it appears, including among previous winners.
                if (entry.guildDetails is { } guild) _delegate.CacheGuild(new(guild, isMyGuild: guild.guildId == ownId));
            }
        }
    }
}
