/*
 * Stands in for the guild, guild boss, guild war and guild quest interfaces with a small made-up
 * world. The guild class fills its state once in the constructor and serves it from there. Its
 * operations for creating, editing, kicking, donating and the like change no guild data: they
 * report success through the callback before the method returns. The war class stores no zones and
 * builds new objects for each question. What does change while running is the flag for the opened
 * guild tab, the set of boss listeners and whatever a test assigns to the public fields.
 */
using KalnMeta;

namespace KalnClient;

/// <summary>The player leads a guild of five members.</summary>
[Refuses("SetGuildXpAndLevelLocally CanSendRequestToJoinGuild RequestToJoinGuild CancelJoinGuildRequest RejectJoinGuildRequest AcceptJoinGuildRequest GetJoinGuildRequests "
    + "GetPendingGuildJoinRequestsAmount OnGuildJoinRequestCanceledUserEvent OnGuildJoinRequestNewApplicationUserEvent OnGuildJoinRequestRejectedUserEvent "
    + "OnGuildJoinRequestAcceptedUserEvent GetTimeToWaitToRequestGuildJoinAgain GetGuildLevelConfigs GetRewardedGuildInboxItemsGroupedByDay ClaimGuildInboxItems")]
public class TestGuildProgression : TestDouble<IGuildProgression>
{
    /// <summary>
    /// Gives the emblem ids "1" to "10". The ids used by the three guilds must stay within that
    /// range to be found among all emblems.
    /// </summary>
    private const int Emblems = 10;

    /// <summary>
    /// The first entry is the player, because myGuildMemberId takes its id from there. Moving
    /// another member to the top changes who the player is, and with it the player's role.
    /// </summary>
    private static readonly (string Id, string Name, string Avatar, int Level, GuildMemberRole Role, int DaysAgo)[] _members =
    [
        ("1", "Aldery", "White1M1_01", 4, GuildMemberRole.Leader, 1), ("myUserId1", "Brannoch", "Green1R1_02", 1, GuildMemberRole.Member, 5), ("myUserId2", "Corvale", "Green1W2_01", 2, GuildMemberRole.Officer, 4),
        ("myUserId3", "Drenna", "Blue1M2_01", 3, GuildMemberRole.Officer, 2), ("myUserId4", "Elsine", "Green1M1_01", 10, GuildMemberRole.CoLeader, 0),
    ];

    /// <summary>
    /// Keeps the order of insertion, so ListGuilds names the player's own guild first and then
    /// guilds "2" and "3".
    /// </summary>
    private readonly OrderedDictionary<string, DisplayableGuild> _suggestedGuilds = [];
    private readonly GuildState _myGuild = new() { EmblemId = "1", Name = "GuildOfHeroes", Description = "Heroes unite!", MinLevelCriteria = 7, MaxMembersAmount = 15, Tag = "TAG1" };

    public Func<bool> _IsInGuild = () => true, _IsLoading = () => false, _HasGuildState = () => true, _IsUnlocked = () => true;
    /// <summary>
    /// The constructor reads both ids once. Setting myGuildMemberId later changes the result of
    /// GetMyGuildMember but not the me flags of the members, and setting myGuildId later leaves the
    /// id of the guild as it was.
    /// </summary>
    public string myGuildMemberId = _members[0].Id, myGuildId = "1";
    public TestGuildBossProgression guildBossProgression = New<TestGuildBossProgression>();
    public bool _hasOpenedGuildTab, _IsEmblemUnlocked = true;
    public int _GetCreateGuildCost = 10, _GetMinGuildNameCharacters = 5, _GetMaxGuildNameCharacters = 25, _GetNamesChangesLeft = 1, _GetUnconsumedChatMessageCount = 3, _GetNotSeenGiftingRequestsCount = 1;

    /// <summary>
    /// Completes the player's guild first and lists it afterwards, so the DisplayableGuild is built
    /// from a guild that already has its id, country and members.
    /// </summary>
    public TestGuildProgression()
    {
        _myGuild.Id = myGuildId;
        _myGuild.SetCountryCode("AR");
        // DaysAgo is subtracted from the current time: 5 places Brannoch five days back, and 0
        // gives Elsine the present moment. The me flag is true for just the member whose id equals
        // myGuildMemberId.
        foreach (var (id, name, avatar, level, role, daysAgo) in _members)
            _myGuild.Members.Add(new(new() { userId = id, displayName = name, avatar = new(avatar, "frameDefault"), heroLevel = level, me = id == myGuildMemberId }, role, DateTime.Now.AddDays(-daysAgo), []));
        // Add throws on a duplicate key, so myGuildId must differ from the "2" and "3" used below.
        _suggestedGuilds.Add(myGuildId, new(_myGuild));
        _suggestedGuilds.Add("2", new() { Id = "2", Name = "Corner", EmblemId = "2", CountryCode = "ES", Description = "I got you cornered!", MaxMembersAmount = 10, Tag = "TAG2" });
        _suggestedGuilds.Add("3", new() { Id = "3", Name = "GuildOfAwesome", EmblemId = "3", CountryCode = "DE", Description = "Everything is awesome!", MaxMembersAmount = 5, Tag = "TAG3" });
    }

    public bool IsLoadingInitialGuildState() => _IsLoading();
    /// <summary>
    /// Returns the stored object and not a copy, so a change made by a caller shows up in later
    /// answers.
    /// </summary>
    public GuildState GetCurrentGuildState() => _myGuild;
    public string? GetCurrentGuildId() => _myGuild.Id;
    public GuildMember? GetMyGuildMember() => _myGuild.GetGuildMember(myGuildMemberId);
    /// <summary>
    /// Gives a new, nearly empty state with only the default emblem, independent of the player's
    /// guild.
    /// </summary>
    public GuildState GenerateGuildState() => GetDefaultGuild();
    public GuildState GetDefaultGuild() => new() { EmblemId = GetDefaultEmblemId() };
    public string GetDefaultEmblemId() => "1";
    public string GetDefaultCountryCode() => "US";
    public List<EmblemConfigDto> GetAllEmblems() => [.. Enumerable.Range(1, Emblems).Select(it => new EmblemConfigDto { emblemId = $"{it}" })];
    /// <summary>
    /// Throws for an id that is not in the list. Only "1", "2" and "3" are known.
    /// </summary>
    public DisplayableGuild GetCachedGuild(string guildId) => _suggestedGuilds[guildId];
    /// <summary>
    /// Ignores the filters and passes all three guilds in a new list, even if the country code
    /// matches none of them. With a null callback nothing happens.
    /// </summary>
    public void ListGuilds(int? maxRequiredHeroLevel, bool showFull, bool random, string? countryCode, Action<List<DisplayableGuild>>? callback) => callback?.Invoke([.. _suggestedGuilds.Values]);
    public TimeSpan RemainingGiftingRequestCooldown() => TimeSpan.FromHours(5);
    public TimeSpan? GetJoinCooldown() => TimeSpan.FromHours(2);
    public bool HasOpenedGuildTab() => _hasOpenedGuildTab;
    public void SetHasOpenedGuildTab() => _hasOpenedGuildTab = true;

    /// <summary>
    /// A null error stands for success. The callback has finished by the time the result is
    /// returned, so callers see it run before their next statement. The update itself is not
    /// applied to _myGuild.
    /// </summary>
    public CanCreateOrEditGuild CreateGuild(GuildStateUpdate guildUpdate, Action<Error?>? callback)
    {
        callback?.Invoke(null);
        return CanCreateOrEditGuild.Yes;
    }

    public CanCreateOrEditGuild EditGuild(GuildStateUpdate guildUpdate, Action<Error?>? callback) => CreateGuild(guildUpdate, callback);
    /// <summary>
    /// Reports success but leaves the member in the guild, so GetCurrentGuildState still shows five
    /// members afterwards.
    /// </summary>
    public void KickMemberFromGuild(string guildId, string memberId, Action<Error?>? callback) => callback?.Invoke(null);
    public void CreateGiftRequest(RewardType type, string giftId, Action<Error?>? callback) => callback?.Invoke(null);
    public void DonateToGiftRequest(string requestId, Action<Error?, int, ResourceType>? callback) => callback?.Invoke(null, 10, ResourceType.guildCredits);

    /// <summary>
    /// The new role is not stored. A test that reads the member again finds the role from _members.
    /// </summary>
    public bool SetGuildMemberRole(string memberUserId, GuildMemberRole role, Action<Error?>? callback)
    {
        callback?.Invoke(null);
        return true;
    }

    /// <summary>
    /// Accepts even a null message and reports 10 with no error. Nothing is kept, and
    /// _GetUnconsumedChatMessageCount stays the same.
    /// </summary>
    public bool SendGuildChatMessage(string? message, Action<long?, Error?>? callback)
    {
        callback?.Invoke(10, null);
        return true;
    }
}

/// <summary>Both interfaces in one, as models of bosses use this stand-in as well.</summary>
public interface IGuildBossWithModels : IGuildBossProgression, IGuildBossModelDelegate;

/// <summary>
/// Uses the combined interface as its type argument, so that one Object can be passed wherever
/// either of the two interfaces is expected.
/// </summary>
[AnswersNone("BombTokens BattleTokens GetAllGuildBossNpcsAtMaxLevel GetModifiers GetActiveBossUnitModifiers")]
[Refuses("LoadBattle StartBattle GetBossFactionId GetContributionThreshold GetGuildBossUnitsConfig")]
public class TestGuildBossProgression : TestDouble<IGuildBossWithModels>
{
    /// <summary>
    /// A set, so adding the same listener twice registers it once and a single removal is enough.
    /// It is public so that a test can call the listeners itself: nothing in this class does, not
    /// even after a change of CurrentState.
    /// </summary>
    public readonly HashSet<IGuildBossStateChangedListener> StateChangedListeners = [];
    public GuildBossLogicState CurrentState;
    public Func<List<GuildBossTierModel>?>? _GetTiers;
    public bool _IsCurrentSeasonRunning = true, _IsActivePlayer = true, _IsDeployableUnit = true;
    /// <summary>
    /// The offset is one hour. The bomb damage of 10 lies within the 5 to 15 that
    /// GetMinMaxBombDamage reports, and should stay there if either is changed.
    /// </summary>
    public int _GetSeasonEndingSoonNotificationOffsetInSeconds = 3600, _DealBombDamage = 10, _GetSeasonId = 14;

    public GuildBossLogicState GetCurrentState() => CurrentState;
    public void AddGuildBossStateChangeListener(IGuildBossStateChangedListener listener) => StateChangedListeners.Add(listener);
    public void RemoveGuildBossStateChangeListener(IGuildBossStateChangedListener listener) => StateChangedListeners.Remove(listener);
    public (int Min, int Max)? GetMinMaxBombDamage() => (5, 15);
    public string GetGuildBossUnitId() => "GuildBoss1RedBoss1";
    public CurrentGuildBossSetDto GetCurrentGuildBossSet() => new();
    public GuildBossBattleEndPerformanceTextKeys GetBattleEndPerformanceTextKeys() => new(null, null);
    /// <summary>
    /// Completes at once with no data and an error, so callers go through their handling of a
    /// failed fetch without an exception being thrown.
    /// </summary>
    public Task<FetchResult<GetGuildSeasonLeaderboardResponseDto>> RequestSeasonLeaderboardAsync() =>
        Task.FromResult(new FetchResult<GetGuildSeasonLeaderboardResponseDto>(null, new() { errorCode = "", message = "Test Scene" }));
}

/// <summary>A guild war with fifteen zones on each side, and five defenders in each of their slots.</summary>
[Refuses("LoadBattle CompleteBattle GetBattleStartCost CreateActiveEncounter Cheat_StartGuildWarsEvent MarkTarget RemoveTarget GetTargets MarkTargetLocally RemoveTargetLocally "
    + "SetAutoOptedIn GetAttemptsUsedToAutoOptIn ReduceHpUsingAttemptDebuffAndIncreaseCounter HasUnseenTeamWipeout SetTeamWipeoutSeen SetTotalTeamAttemptsLeft FetchGuildWarStatus "
    + "IsUsingGuildDefensePowerForBonusScore GetLatestActivityLogs SetAutoPickBattlefieldLevel SetAutoPickBattlefieldLevelLocally CanSetAutoPickBattlefieldLevel "
    + "HasSetAutoPickBattlefieldLevel RegisterStateChangeListener DeregisterStateChangeListener GetTeamIndex GetZoneConfig GetWarZoneConfig GetBattlefieldConfig "
    + "FetchGuildWarBattlefieldLevelGuildDistribution GetEndOfWarChestTypes GetMyWarZone GetActiveSourceBuff GetSourceBuff GetActiveBuffs AddBattleFinishedActivityLogLocally "
    + "AddZoneDestroyedActivityLogLocally AddWipeOutActivityLogLocally AddRemoveTargetActivityLogLocally AddMarkTargetActivityLogLocally")]
public class TestGuildWarPhaseProgression : TestDouble<IGuildWarPhaseProgression>
{
    /// <summary>
    /// A team has 5 rows of 3 zones, and each zone has two parts of 5 slots with 5 defenders. One
    /// call of GetTeamData thus creates 15 * 2 * 5 * 5 = 750 defending units, so raising any of
    /// these numbers multiplies the work.
    /// </summary>
    private const int SlotsOfPart = 5, Defenders = 5, Rows = 5, ZonesOfRow = 3, MostCurrency = 100;
    /// <summary>
    /// Used both for the member and for the occupant of each zone part, so looking up an occupant
    /// among the team's members succeeds.
    /// </summary>
    private const string User = "userId";

    public bool _IsGuildWarActive = true, _HasParticipated = true, _IsEnlisted = true, _RevealZones = true;
    public int _GetScoreForWarZoneDefeat = 100, _CalculateAverageScorePerBattle = 10, _GetGuildWarCurrencyPerUnitDefeat = 1, _GetBattlefieldLevel = 3, _GetAttemptsLeft = 10, _GetMaxAttempts = 10,
        _GetAttemptDebuffPercentageOfCurrentBattlefieldLevel = 15;

    public string GetGuildWarId() => "guildWarId";
    public string GetGuildWarIdEvenIfItHasntStartedYet() => "";
    public long? GetLastGuildWarChannelSequence() => 10;
    public TimeSpan GetTimeLeft() => TimeSpan.FromHours(48);
    public GuildMemberRole GetMinimumAdminRole() => GuildMemberRole.CoLeader;
    /// <summary>
    /// The role is text here, so nameof is used to keep it in step with the enum: it yields
    /// "Leader".
    /// </summary>
    public GuildMemberDto GetGuildMember() => new() { userId = User, displayName = "warrior_97", avatarUnitId = "", avatarFrameId = "", role = nameof(GuildMemberRole.Leader) };
    public GuildWarGuildDataDto GetTeamGuildData() => new() { members = [GetGuildMember()], guildId = "guildId", guildName = "WarWarriors", icon = "" };

    /// <summary>
    /// The defenders have 100 of 110 health left, so they appear slightly damaged and not
    /// untouched.
    /// </summary>
    public WarZoneSlotDto GetWarZoneSlot() => new()
    {
        attemptNumber = 1,
        defendingUnits = [.. Enumerable.Range(0, Defenders).Select(_ => new DefendingUnitDto { unitInfo = new() { id = "skorrNpc1Warrior:3", progressionIndex = 4, stats = new() { health = 110 } }, remainingHp = 100, isNpc = true })],
    };

    /// <summary>
    /// The overloads ignore their arguments and each build a new zone. Asking twice for the same
    /// zone gives equal contents in different objects, so changes to one result are lost on the
    /// next call.
    /// </summary>
    public WarZoneDto GetWarZone(string? _) => CreateZone();
    public WarZoneDto GetWarZone(FrontLineAffiliation team, int index) => CreateZone();
    public (WarZoneDto WarZone, int PartIndex, int FlatIndex)? GetWarZone(FrontLineAffiliation affiliation, string? userId) => (CreateZone(), 1, 1);

    public GuildWarTeamDto GetTeamData() => new()
    {
        currentScore = 10000, guildWarGuildData = GetTeamGuildData(),
        defendingFrontline = new() { warZones = [.. Enumerable.Range(0, Rows).Select(_ => Enumerable.Range(0, ZonesOfRow).Select(_ => CreateZone()).ToList())] },
    };

    public GuildWarPossibleScoreBreakDown GetAllPossibleScores() => GuildWarPossibleScoreBreakDown.Unknown();
    public ICanStartGuildWarsBattle CanStartGuildWarsBattle() => new YesCanStartGuildWarsBattle();
    public ScoreLeftForWarZoneSlot? GetScoreLeftForLineup() => new(30, 10, 0, 0);
    /// <summary>
    /// The reward and its maximum use the same constant, so the stated amount cannot exceed the
    /// limit when the number is changed.
    /// </summary>
    public PossibleReward? GetPossibleRewardForBattle() => new() { Reward = Reward.ForResource(ResourceType.guildWarCurrency, MostCurrency), Source = LootSource.Chest, MaxAmount = MostCurrency };

    /// <summary>
    /// Calls CreatePart twice on purpose, as sharing one part would make a change to the first half
    /// of the zone appear in the second.
    /// </summary>
    private WarZoneDto CreateZone() => new() { revealed = true, zoneId = "zoneId", warZoneType = new("armory"), zonePart1 = CreatePart(), zonePart2 = CreatePart() };
    private ZonePartDto CreatePart() => new() { occupiedByUserId = User, warZoneSlots = [.. Enumerable.Range(0, SlotsOfPart).Select(_ => GetWarZoneSlot())] };
}

/// <summary>
/// Reports that no preparation phase is running and no buffs exist, which fits
/// TestGuildWarPhaseProgression, where the war itself is active by default.
/// </summary>
[Refuses(RefusesAttribute.All)]
public class TestGuildWarPreparationPhaseProgression : TestDouble<IGuildWarPreparationPhaseProgression>
{
    public bool IsPreparationPhaseActive() => false;
    public (int Min, int Max) GetMinMaxWarZoneScore() => default;
    public WarZoneBuffData? GetActiveSourceBuff() => null;
    public List<WarZoneBuffData> GetActiveBuffs() => [];
}

[Refuses(RefusesAttribute.All)]
public class TestGuildWarProgression : TestDouble<IGuildWarProgression>
{
    /// <summary>
    /// Calls onFinish before returning, with null for both values, so there is no reward to show.
    /// The callback is required here, unlike the optional ones of the guild class.
    /// </summary>
    public void GetEndOfSeasonRewardAtCurrentPosition(Action<string?, ChestId?> onFinish) => onFinish(null, null);
}

[Refuses(RefusesAttribute.All)]
public class TestGuildQuestProgression : TestDouble<IGuildQuestProgression>;
