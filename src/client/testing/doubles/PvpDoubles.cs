/*
 * Supplies made-up leagues, opponents, leaderboards and battle starts for tests of PvP, and a
 * synchronous match that starts on demand. Requests for data end in tasks that are already
 * completed, so no waiting or network is involved. Both refresh methods go through
 * RequestPvpDataAsync, which also records that league data exists. The synchronous doubles instead
 * answer from replaceable delegates and pass the start of a match on through an event.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

[AnswersNone("GetPlayerProfilesAsync FailPvpBattle GetBattleTokenProgression")]
public class TestPvpProgression : TestDouble<IPvpProgression>
{
    /// <summary>
    /// Four tiers with a step of 2 give rating deltas of 2, 4, 6 and 8 in GetCurrentSeason.
    /// </summary>
    private const int Tiers = 4, RatingOfTier = 2, LocalPlayers = 9;

    /// <summary>
    /// GetTrophyLeaderboard uses the indexes 0 to 6, so the array needs at least seven names.
    /// Opponents and local leaderboard rows use just the first three.
    /// </summary>
    internal static readonly string[] Names = ["Aldery", "Brannoch", "Corvale", "Drenna", "Elsine", "Farrow", "Gelvin"];
    /// <summary>
    /// Needs one name for each rating in the top group of GetLeaderboard, because the place of a
    /// rating is the index here.
    /// </summary>
    private static readonly string[] _leaders = ["Hadric", "Iselle", "Jorvane"];

    /// <summary>
    /// Answers GetPendingSeasonEnd, where no delegate means no pending season end.
    /// ClaimPendingSeasonEnd doesn't use it and returns a new LootResult.
    /// </summary>
    public Func<PvpClaimedSeasonEndResult?>? _ClaimPendingSeasonEnd;
    public Func<List<LootReward>>? _ClaimTierUpReward;
    public Func<int, PvpLeagueDto> _GetPvpLeagueConfigData = _ => new() { underPositionDemoted = 4 };
    /// <summary>
    /// Called once for each leaderboard row, so the rows can have different avatars. Without it
    /// they get the default avatar.
    /// </summary>
    public Func<AvatarData>? _GetRandomAvatar;
    public Action? _ClaimAllVictories;
    public Action onGetPvpData = () => { };
    public Func<int>? _GetVisibleVictories, _GetActualVictories;
    public Func<List<PossibleReward>> _GetPossibleRewards = () => [];
    public bool _hasLeagueData, _hasUnclaimedSeasonEnd, _DidFetchPvpDataInThisSession = true, _WasLastBattleWon = true;
    /// <summary>
    /// The times are taken when the double is created: the season began 30 seconds before and ends
    /// 30 seconds after, and the next starts 30 seconds after that end. A slow test can outlive the
    /// season, though GetSeasonCycleStep still says Running.
    /// </summary>
    public DateTime _seasonEnd = DateTime.UtcNow.AddSeconds(30), _seasonStarted = DateTime.UtcNow.AddSeconds(-30), _nextSeasonStart = DateTime.UtcNow.AddMinutes(1);
    public int _GetTotalTrophies = 100, _GetActualRating = 14, _GetNumPvpLeagues = 6, _GetRefreshOpponentsCost = 1, _GetSpawnPoints = 5;

    public PvpClaimedSeasonEndResult? GetPendingSeasonEnd() => _ClaimPendingSeasonEnd?.Invoke();
    public LootResult ClaimPendingSeasonEnd() => new();
    public PvpSeasonCycleStep GetSeasonCycleStep() => PvpSeasonCycleStep.Running;
    public string GetLeagueVisualId(int leagueIndex) => $"league_{leagueIndex}";
    public PvpTier GetCurrentUnclaimedTier() => new() { chestId = new("Bronze") };
    public Task<FetchResult<PvpData>> RefreshPvpDataAsync() => RequestPvpDataAsync(didPlayerPayForOpponentRefresh: false);
    public Task<FetchResult<PvpData>> RefreshOpponentsAsync() => RequestPvpDataAsync(didPlayerPayForOpponentRefresh: false);
    public Task<FetchResult<PvpLeaderboardDto>> RequestLeaderboardAsync() => Task.FromResult(GetLeaderboard());
    public Task<FetchResult<PvpTrophyLeaderboardDto>> RequestTrophyLeaderboardAsync() => Task.FromResult(GetTrophyLeaderboard());
    public Task<FetchResult<PlayerInfoResponseDto>> GetPlayerProfileAsync() => Task.FromResult(new FetchResult<PlayerInfoResponseDto>(new()));
    /// <summary>
    /// Reports success before the method returns, so a caller must have its own state ready before
    /// it calls. The encounter, rating and position don't affect the result.
    /// </summary>
    public void LoadPvpBattle(PvpEncounterId encounterId, int opponentRating, int opponentPosition, Action<IStartBattleResult> onFinish) => onFinish(new StartBattleSuccessResult(new()));

    /// <summary>
    /// Builds a new season on each call from the current date fields, so a test can move the dates
    /// after creating the double.
    /// </summary>
    public ISeason GetCurrentSeason() => new Season(1234)
    {
        leagueIndex = 4, leagueVisualId = "League_1", numVictories = 12, seasonStartedOn = _seasonStarted, seasonEndOn = _seasonEnd, seasonTogglesOn = _seasonEnd, nextSeasonStartOn = _nextSeasonStart,
        leagueConfig = new() { tiers = [.. Enumerable.Range(1, Tiers).Select(tier => new PvpTierDto { ratingDelta = tier * RatingOfTier, reward = new() { chestId = new("freeChest") } })] },
    };

    /// <summary>
    /// The arguments are name index, position, rating gain, rating loss and reduced loss. The
    /// second opponent is therefore Brannoch at position 4, with 300 to gain.
    /// </summary>
    public List<PvpEncounterProgressionData> GetLatestOpponents() => [Opponent(0, 0, 200, -10, 5), Opponent(1, 4, 300, -20, 15), Opponent(2, 77, 400, -15, 3)];

    public Task<FetchResult<PvpData>> RequestPvpDataAsync(bool didPlayerPayForOpponentRefresh)
    {
        // Set before the task is returned, so the flag is already true for a caller that hasn't
        // awaited the result.
        _hasLeagueData = true;
        return Task.FromResult(new FetchResult<PvpData>(new(GetLatestOpponents(), "")));
    }

    /// <summary>
    /// Places count from 0 here. The ratings rise with the place, so Hadric has 1234 at place 0 and
    /// Jorvane 8910 at place 2. Local names repeat after three rows, so place 4 is Brannoch again,
    /// and the hero's position of 13 lies outside the nine local rows.
    /// </summary>
    public FetchResult<PvpLeaderboardDto> GetLeaderboard() => new(new()
    {
        heroPosition = 13, heroRating = 293, topPlayersTopGroup = [.. new[] { 1234, 4567, 8910 }.Select((rating, place) => Row(_leaders[place], place, rating))],
        localPlayers = [.. Enumerable.Range(0, LocalPlayers).Select(place => Row(Names[place % 3], place, 0))],
    });

    /// <summary>
    /// Places count from 1 here, unlike in GetLeaderboard. The arguments are name index, place and
    /// score, so the last local row is Gelvin at place 14, with the same score as place 3 and a gap
    /// before it.
    /// </summary>
    public FetchResult<PvpTrophyLeaderboardDto> GetTrophyLeaderboard() => new(new()
    {
        topPlayers = [Trophies(0, 1, 8910), Trophies(1, 2, 4567), Trophies(2, 3, 123)], localPlayers = [Trophies(3, 1, 8910), Trophies(4, 2, 4567), Trophies(5, 3, 1234), Trophies(6, 14, 1234)],
    });

    private PvpLeaderboardPlayerDto Row(string name, int place, int rating) => new() { displayName = name, position = place, rating = rating, avatar = _GetRandomAvatar?.Invoke() ?? AvatarData.CreateDefault() };
    private PvpTrophyLeaderboardPlayerDto Trophies(int name, int place, int score) => new() { displayName = Names[name], position = place, trophyScore = score, avatar = _GetRandomAvatar?.Invoke() ?? AvatarData.CreateDefault() };

    private static PvpEncounterProgressionData Opponent(int name, int place, int gain, int loss, int reducedLoss) =>
        new() { ratingGain = gain, ratingLoss = loss, reducedRatingLoss = reducedLoss, opponent = new() { displayName = Names[name], position = place } };
}

[Refuses(RefusesAttribute.All)]
public class TestLeaderboardProgression : TestDouble<ILeaderboardProgression>;

[Refuses("IsFactionWar GetAllowedFactions GetFactionSummons GetFactionId GetExtraPointsForFaction GetExtraPointsForPartiallyOwnedFaction GetExtraPointsForFullyOwnedFaction "
    + "GetUnitsForFaction GetMachineOfWarBattleLineup ReimbursePlayCost GetBattleSetWaveForInfested GetDraftConfig GetEnvironmentAbilitiesConfig GetLeaderboardAsync "
    + "SetPreviousRarityBid TryHandleLingeringGames"), AnswersNone("CompleteSyncPvpBattle FailSyncPvpBattle")]
public class TestSyncPvpProgression : TestDouble<ISyncPvpProgression>
{
    /// <summary>
    /// Func can't describe out parameters, so this needs a delegate type of its own.
    /// </summary>
    public delegate bool _TryGetActiveLiveEvent(out LiveEventProgressionData? liveEvent, out SyncPvpEventModuleData? syncPvpComponent, out TieredProgressRewardsEventModuleData? tieredRewardsComponent);

    public Func<bool> _HasUnclaimedRedemptionToken = () => false, _IsAllowedToWatchAdToRefillRedemptionToken = () => true, _IsAllowedToUseGemsToRefillRedemptionToken = () => true;
    public Func<Timestamp<Milliseconds, Server>> _TimestampAtWhichRefillByAdsBecomesAvailableAgain = () => default, _TimestampAtWhichRefillByResourcesBecomesAvailableAgain = () => default;
    public Func<int> _GetRedemptionGemCost = () => 10;
    /// <summary>
    /// Reports no active event. A replacement must also set the three out values before it returns,
    /// and should leave them null when it returns false.
    /// </summary>
    public _TryGetActiveLiveEvent __TryGetActiveLiveEvent = (out liveEvent, out syncPvpComponent, out tieredRewardsComponent) =>
    {
        (liveEvent, syncPvpComponent, tieredRewardsComponent) = (null, null, null);
        return false;
    };

    public bool _IsSandboxActive = true, _TryGetVisibleLiveEvent = true;
    public int _GetRequiredUnitAmount = 5, _GetDefaultTurnSeconds = 30, _GetDefaultTimeBankSeconds = 60, _GetVictoryPointsToWin = 5;

    public Action? OnPlayerTimeout { get; set; }

    public bool TryGetActiveLiveEvent(out LiveEventProgressionData? liveEvent, out SyncPvpEventModuleData? syncPvpComponent, out TieredProgressRewardsEventModuleData? tieredRewardsComponent) =>
        __TryGetActiveLiveEvent(out liveEvent, out syncPvpComponent, out tieredRewardsComponent);

    /// <summary>
    /// The answer for gems comes from the delegate named after resources, so that is the one to
    /// replace in a test.
    /// </summary>
    public Timestamp<Milliseconds, Server> TimestampAtWhichRefillByGemsBecomesAvailableAgain() => _TimestampAtWhichRefillByResourcesBecomesAvailableAgain();
    public long DelayBeforeShowingBattleEndScreen() => 2;
    /// <summary>
    /// Differs from the eligible rarity below, so a test can notice code that mixes up the two.
    /// </summary>
    public UnitRarity GetHighestRarityAllowed() => UnitRarity.Epic;
    public UnitRarity GetHighestRarityEligible() => UnitRarity.Rare;
    public UnitRarity? GetPreviousRarityBid() => UnitRarity.Rare;
}

/// <summary>Starts the match as soon as the player is ready.</summary>
[Refuses("Surrender ResendAction CheatForceDisconnect SetPingForTimeoutDetection")]
public class TestSyncNetwork : TestDouble<ISynchronousNetwork>
{
    public bool _IsConnected = true;

    /// <summary>
    /// Raises the event during the call itself. Handlers must be attached before the player gets
    /// ready, since without one the start is lost and isn't repeated.
    /// </summary>
    public void PlayerReady() => Object.OnStartGameReceived?.Invoke(0, "");
}
