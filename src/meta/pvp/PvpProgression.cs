/*
 * Answers questions about the player's arena from the saved data and loads that data from the
 * server. The requests for the state and for the two leaderboards run through SingleRequest
 * objects; their answer callbacks write into the shared PvpProgressionData and then hand the
 * result to the caller. State, seasons and positions are written by PvpServerResponseTranslator,
 * while leaderboards are refilled in place. The getters send nothing: they read what the last
 * answer or the saved game left there, so callers must expect null, 0 or an empty text before the
 * first answer.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>
/// Ratings, positions, leagues and results only change by answers of the server. The game itself only counts the victories of the season until the server sends them, and the costs and rewards of battles.
/// </summary>
public sealed partial class PvpProgression : IPvpProgression
{
    /// <summary>
    /// The first number limits the lineup that GetBattleLineup builds when none is saved. The
    /// second is the fixed answer of GetSpawnPoints.
    /// </summary>
    public const int FALLBACK_LINEUP_AMOUNT = 5, FIXED_SPAWNPOINTS_COUNT = 5;

    private readonly PvpProgressionData _pvpProgressionData;
    private readonly IGameEventService _gameEventService;
    private readonly IPlayerEventService _playerEventService;
    private readonly IUnitProgression _unitProgression;
    private readonly IBattleReconciliationProgression _battleReconciliationProgression;
    private readonly IRandomGenerator _random;
    private readonly MetaServices _services;
    private readonly IProductProgression _productProgression;
    private readonly IResourceProgression _resourceProgression;
    private readonly IUserProgressionSave _userProgressionSave;
    private readonly IQuestEventHandler _questEventHandler;
    private readonly IQuestEvents _questEvents;
    private readonly PvpBattleTokenProgression _battleTokenProgression;
    private readonly IOnlineFeatureDecider _onlineFeatureDecider;
    private readonly IFeatureUnlocker _featureUnlocker;
    private readonly Contract _contract;
    /// <summary>
    /// These three requests are kept in fields because their pending task is handed to callers that
    /// come while an answer is awaited. A new object for each call would send the request twice.
    /// </summary>
    private readonly SingleRequest<PvpTrophyLeaderboardDto> _trophyLeaderboardTask = new();
    private readonly SingleRequest<PvpLeaderboardDto> _leaderboardTask = new();
    private readonly SingleRequest<PvpData> _pvpStateRequest = new();
    private readonly IKalnLogger _logger;
    private readonly IHeroReleaseEventProgression _heroReleaseEventProgression;
    private readonly IBattlePassProgression _battlePassProgression;
    private readonly ILootProgression _lootProgression;
    private readonly ITrackerProgression _trackerProgression;
    private readonly ITimeSource _timeSource;
    private GlobalValuesDTO _globalValues;
    /// <summary>
    /// Not saved, so it starts as false. The first processed answer sets it, even one without a
    /// state; until then RefreshPvpDataAsync loads the leaderboard as well.
    /// </summary>
    private bool _didFetchPvpDataInThisSession;
    /// <summary>
    /// While this is true, RefreshPvpDataAsync loads the leaderboard again, even after the first
    /// fetch.
    /// </summary>
    private bool _mustRefetchBothPvpDataAndLeaderboard;
    private bool _wasLastBattleWon;

    public PvpProgression(
        PvpProgressionData pvpProgressionData, MetaServices services, BattleServices battleServices, IHeroReleaseEventProgression heroReleaseEventProgression,
        GlobalValuesDTO globalValues, IFeatureUnlocker featureUnlocker)
    {
        (_pvpProgressionData, _gameEventService, _playerEventService, _unitProgression) =
            (pvpProgressionData, services.Server, services.PlayerServer, battleServices.Units);
        (_resourceProgression, _battleReconciliationProgression, _random) = (battleServices.Resources, battleServices.Reconciliation, services.Random);
        _services = services;
        (_productProgression, _questEvents, _trackerProgression, _questEventHandler) =
            (battleServices.Products, services.QuestChanges, battleServices.Trackers, services.Quests);
        (_userProgressionSave, _heroReleaseEventProgression, _battlePassProgression) = (services.Save, heroReleaseEventProgression, battleServices.BattlePass);
        (_lootProgression, _logger, _onlineFeatureDecider, _featureUnlocker) =
            (battleServices.Loot, services.Logger, battleServices.OnlineFeatures, featureUnlocker);
        _timeSource = services.Time;
        _contract = new(nameof(PvpProgression), LogTopic.PvP, services.Logger);
        // GetBattleTokenProgressionData hands over the record inside the saved data. If that
        // record were replaced later, this object would go on working with the old one.
        _battleTokenProgression = new(pvpProgressionData.GetBattleTokenProgressionData(), globalValues, services.Quests, services.Logger);
        _globalValues = globalValues;
    }

    /// <summary>
    /// The token progression got its own reference to the values in the constructor. Both must be
    /// replaced together, or the tokens and the refresh price would follow different
    /// configurations.
    /// </summary>
    public void UpdateConfig(GlobalValuesDTO globalValues)
    {
        _globalValues = globalValues;
        _battleTokenProgression.UpdateConfig(globalValues);
    }

    public IPvpBattleTokenProgression GetBattleTokenProgression() => _battleTokenProgression;
    /// <summary>
    /// Null means that there was no answer yet, because the opponents are not saved. An empty list
    /// means that an answer came without opponents.
    /// </summary>
    public List<PvpEncounterProgressionData>? GetLatestOpponents() => _pvpProgressionData.latestOpponents;
    public int GetTotalTrophies() => _pvpProgressionData.trophies;
    public int GetActualRating() => _pvpProgressionData.rating;
    public int GetRefreshOpponentsCost() => _globalValues.pvpRefreshCost;
    public int GetSpawnPoints() => FIXED_SPAWNPOINTS_COUNT;
    public bool DidFetchPvpDataInThisSession() => _didFetchPvpDataInThisSession;
    public bool WasLastBattleWon() => _wasLastBattleWon;

    // Leagues

    public bool HasLeagueData() => GetNumPvpLeagues() > 0;
    public int GetNumPvpLeagues() => _pvpProgressionData.pvpLeagues?.Count ?? 0;
    /// <summary>
    /// Gives null for an index outside the list, negative ones included, and while no leagues are
    /// known.
    /// </summary>
    public PvpLeagueDto? GetPvpLeagueConfigData(int leagueIndex) => _pvpProgressionData.pvpLeagues?.ElementAtOrDefault(leagueIndex);
    /// <summary>
    /// Indexes outside the list are moved to the nearest usable league, and index 0 counts as 1.
    /// With 10 leagues, 0 gives league 1 and 12 gives league 9. Without leagues the limit becomes
    /// -1, the lookup gives null and the result is an empty text.
    /// </summary>
    public string GetLeagueVisualId(int leagueIndex) =>
        GetPvpLeagueConfigData(leagueIndex < 1 ? 1 : Math.Min(leagueIndex, GetNumPvpLeagues() - 1))?.leagueVisualId ?? "";

    // Lineups

    public string[] GetBattleLineup() =>
        _unitProgression.GetBattleLineup(UnitsDto.PUBLIC_PROFILE_LINEUP_KEY) is { Length: > 0 } lineup
            ? lineup : [.. _unitProgression.GetStrongestPlayerUnits(FALLBACK_LINEUP_AMOUNT)];

    /// <summary>
    /// The unlock is checked first, so a saved machine is ignored while the feature is locked. Null
    /// also comes back if nothing is saved and there is no strongest machine.
    /// </summary>
    public string? GetBattleLineupMachineOfWar()
    {
        if (!_featureUnlocker.HasUnlockedMachinesOfWar()) return null;
        string? machine = _unitProgression.GetBattleMachineOfWarLineup(UnitsDto.PUBLIC_PROFILE_LINEUP_KEY);
        return string.IsNullOrEmpty(machine) ? _unitProgression.GetStrongestMachine() : machine;
    }

    // The state of the server

    public async Task<FetchResult<PvpData>> RefreshPvpDataAsync() =>
        _didFetchPvpDataInThisSession && !_mustRefetchBothPvpDataAndLeaderboard ? await RequestPvpDataAsync(false) : await FetchAll();

    /// <summary>
    /// Unlike RefreshPvpDataAsync, this asks for a paid refresh and leaves the leaderboard alone.
    /// </summary>
    public Task<FetchResult<PvpData>> RefreshOpponentsAsync() => RequestPvpDataAsync(true);

    /// <summary>
    /// The state must come first: it creates the current season, and the position from the
    /// leaderboard can only be stored in a season that exists. Only the result for the state is
    /// returned, so an error of the leaderboard does not reach the caller.
    /// </summary>
    private async Task<FetchResult<PvpData>> FetchAll()
    {
        FetchResult<PvpData> result = await RequestPvpDataAsync(false);
        await RequestLeaderboardAsync(false);
        return result;
    }

    private Task<FetchResult<PvpData>> RequestPvpDataAsync(bool isPayingForRefresh)
    {
        // This must stay before the payment. A second call during a request joins the running one
        // and costs nothing.
        if (_pvpStateRequest.Pending is { } pending) return pending;
        // The price is limited to the player's gems, so that a refund can't be greater than the payment.
        int cost = isPayingForRefresh ? Math.Min(GetRefreshOpponentsCost(), _resourceProgression.GetResourceAmount(ResourceType.gems)) : 0;
        // The gems are taken before sending, so they can't be spent elsewhere while the answer is
        // awaited. With a price of 50 and 30 gems, 30 are taken, and 30 are returned after a
        // failure.
        if (cost > 0) _resourceProgression.ReduceResourceLocally(ResourceType.gems, cost);
        return _pvpStateRequest.Send<GetPvpEncountersResponseDto>(
            callback => _gameEventService.GetPvps(
                GetPlayerPositionForGameEventService(), _pvpProgressionData.leaguesVersion, isPayingForRefresh, callback),
            answer =>
            {
                // A paid answer without opponents counts as an error, so that the gems are returned.
                if (cost > 0 && answer?.pvpState == null) throw new InvalidDataException("There are no opponents in it");
                // A missing state gets here only if nothing was paid. It is logged and the stored
                // state stays, but the list of opponents below becomes empty.
                SaveToUserProgressionData(answer?.pvpState);
                List<PvpEncounterProgressionData> encounters = answer?.pvpState is { } state ? PvpServerResponseTranslator.GetPvpEncounters(state) : [];
                _didFetchPvpDataInThisSession = true;
                _pvpProgressionData.latestOpponents = encounters;
                return new(encounters, answer?.pvpState?.encounterSetId);
            },
            () =>
            {
                // Uses the captured cost and not the current price, so a new configuration during
                // the request can't change the refund.
                if (cost > 0) _resourceProgression.GiveBackLocally(ResourceType.gems, cost);
            });
    }

    private void SaveToUserProgressionData(PvpStateDto? state)
    {
        PvpServerResponseTranslator.ApplyPvpState(state, _pvpProgressionData, _logger);
        Save();
    }

    /// <summary>
    /// Sends -1 if there is no current season or the player has no rank in it.
    /// </summary>
    private int GetPlayerPositionForGameEventService() => FindCurrentSeason()?.playerPosition ?? -1;

    // Leaderboards and profiles

    public Task<FetchResult<PvpLeaderboardDto>> RequestLeaderboardAsync(bool forceRefresh)
    {
        // Without a connection even a table that is already loaded is not returned; the caller
        // gets the refusal.
        if (!_playerEventService.IsConnected()) return SingleRequest<PvpLeaderboardDto>.Refuse("Can't request leaderboard");
        if (_leaderboardTask.Pending is { } pending) return pending;
        // The same object is refilled by each answer and returned to callers, so a page that keeps
        // it sees later changes.
        PvpLeaderboardDto leaderboard = _pvpProgressionData.leaderboard;
        // The table does not change between two seasons.
        if (!forceRefresh && leaderboard.HasData() && FindCurrentSeason() != null && GetSeasonCycleStep() is PvpSeasonCycleStep.Ending or PvpSeasonCycleStep.DidEnd)
        {
            return Task.FromResult(new FetchResult<PvpLeaderboardDto>(leaderboard));
        }
        return _leaderboardTask.Send<GetPvpLeaderboardResponseDto>(_playerEventService.GetPvpLeaderboard, answer =>
        {
            string? userId = _playerEventService.GetLoginUserId();
            // The login id is read when the answer arrives and is passed on for each row. A
            // missing table is treated as an empty one.
            LeaderboardParser.Refill(leaderboard, answer?.leaderboard ?? new(), row => LeaderboardParser.ToRowWithoutVisualPosition(row, userId));
            // The player's rank in the table also becomes the position in the latest season, which
            // the next request for opponents sends to the server.
            PvpServerResponseTranslator.ApplyLeaderboardState(answer ?? new(), _pvpProgressionData);
            return leaderboard;
        });
    }

    public Task<FetchResult<PvpTrophyLeaderboardDto>> RequestTrophyLeaderboardAsync()
    {
        if (!_playerEventService.IsConnected()) return SingleRequest<PvpTrophyLeaderboardDto>.Refuse("Can't request trophy leaderboard");
        if (_trophyLeaderboardTask.Pending is { } pending) return pending;
        PvpTrophyLeaderboardDto leaderboard = _pvpProgressionData.trophyLeaderboard;
        // The season is checked before its step. There is no way to force a refresh here, so
        // between two seasons a filled table is returned as it is.
        if (leaderboard.HasData() && FindCurrentSeason() != null && GetSeasonCycleStep() is PvpSeasonCycleStep.Ending or PvpSeasonCycleStep.DidEnd)
        {
            return Task.FromResult(new FetchResult<PvpTrophyLeaderboardDto>(leaderboard));
        }
        return _trophyLeaderboardTask.Send<GetPvpTrophyLeaderboardResponseDto>(_playerEventService.GetPvpTrophyLeaderboard, answer =>
        {
            UpdateTrophyLeaderboard(answer?.leaderboard ?? new());
            return leaderboard;
        });
    }

    /// <summary>
    /// Empties the shared table before filling it, since the rows are appended and would otherwise
    /// pile up with each answer.
    /// </summary>
    private void UpdateTrophyLeaderboard(PvpTrophyLeaderboardResponseDto response)
    {
        string? userId = _playerEventService.GetLoginUserId();
        PvpTrophyLeaderboardDto leaderboard = _pvpProgressionData.trophyLeaderboard;
        leaderboard.Reset();
        leaderboard.heroPosition = response.myRank;
        leaderboard.topPlayers.AddRange(ToRows(response.top));
        leaderboard.localPlayers.AddRange(ToRows(response.local));

        // A missing list counts as empty, and OfType drops rows that are null.
        IEnumerable<PvpTrophyLeaderboardPlayerDto> ToRows(List<PvpTrophyLeaderboardResponsePlayerDto?>? players) =>
            (players ?? []).OfType<PvpTrophyLeaderboardResponsePlayerDto>().Select(player => new PvpTrophyLeaderboardPlayerDto
            {
                userId = player.userId, displayName = player.displayName, titleId = player.pvpTitleId, trophyScore = player.pvpTotalPoints,
                position = player.position, isPlayer = player.userId == userId, avatar = player.CreateAvatarData(),
            });
    }

    /// <summary>
    /// Each call makes its own SingleRequest, because profiles of different players may be loaded
    /// at the same time and must not share one pending task. The id is set here from the argument,
    /// even on an empty answer.
    /// </summary>
    public Task<FetchResult<PlayerInfoResponseDto>> GetPlayerProfileAsync(string userId) =>
        new SingleRequest<PlayerInfoResponseDto>().Send<PlayerInfoResponseDto>(callback => _playerEventService.GetPlayerProfile(userId, callback), answer =>
        {
            answer ??= new();
            answer.userId = userId;
            return answer;
        });

    /// <summary>
    /// Sends all requests at once and waits for all of them. The profiles keep the order of the
    /// ids.
    /// </summary>
    public async Task<FetchResult<List<PlayerInfoResponseDto>>> GetPlayerProfilesAsync(List<string> userIds)
    {
        List<PlayerInfoResponseDto> profiles = [];
        foreach (FetchResult<PlayerInfoResponseDto> result in await Task.WhenAll(userIds.ConvertAll(GetPlayerProfileAsync)))
        {
            // The first error ends the list: if the second of three requests fails, the result
            // holds one profile and the error, although the third was loaded too.
            if (result.HasError()) return new(profiles, result.Error);
            profiles.Add(result.Data!);
        }
        return new(profiles);
    }

    private void Save() => _userProgressionSave.Save(UserProgressionSaveType.All);
    private void AddBreadcrumb(string message, params object?[] arguments) => _logger.AddBreadcrumb(LogTopic.PvP, message, arguments);
}
