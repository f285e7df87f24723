/*
 * Holds what the guild logic shares: services, configs, a cache of guilds seen, and short queries
 * on the stored guild. The guild's id and state live in the progression data, and the queries read
 * them anew on each call. The constructor connects the object to the inbox, the connection status
 * and the guild's two channels. Init has to be called before guild wars can be reached, and the
 * Update methods swap in new configs later.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>The player's guild: its members, chat, gifts, levels, and who wants to join.</summary>
public sealed partial class GuildProgression : IGuildProgression, IEventHandler<GuildEventType>, IWebSocketConnectionStatusListener, IGuildBossDelegate,
    IInboxChangeListener, IGuildWarDelegate
{
    public const int MAX_DESCRIPTION_LENGTH = 150;
    public const string FETCH_GUILD_ERROR_NOT_GUILD_MEMBER = "not_guild_member", FETCH_GUILD_ERROR_GENERIC = "generic", GIFT_ERROR_FULFILLED = "request_fulfilled";
    public const string INTERNATIONAL_COUNTRY_CODE = "", DEFAULT_COUNTRY_CODE = "", DEFAULT_EMBLEM_ID = "emblem_1";

    private readonly ChannelEventControllerGroup _channelEventControllers;
    private readonly IGuildProgressionData _guildProgressionData;
    private readonly IGuildBossProgression _guildBossProgression;
    private readonly IPlayerProgression _playerProgression;
    private readonly IResourceProgression _resourceProgression;
    private readonly IUpgradeProgression _upgradeProgression;
    private readonly IGameEventService _gameEventService;
    private readonly IQuestEventHandler _questEventHandler;
    private readonly IQuestEvents _questEvents;
    private readonly IPlayerEventService _playerEventService;
    private readonly IUserProgressionSave _userProgressionSave;
    private readonly IFeatureUnlocker _featureUnlocker;
    private readonly ITimeSource _timeSource;
    private readonly ITimeScheduler _timeScheduler;
    private readonly IKalnLogger _logger;
    private readonly ITracking _tracking;
    private readonly ILootProgression _lootProgression;
    private readonly IInboxProgression _inboxProgression;
    private readonly IGuildQuestProgression _guildQuestProgression;
    /// <summary>
    /// Filled from listings and viewed guilds, with a later version replacing the earlier one under
    /// the same id.
    /// </summary>
    private readonly Dictionary<string, DisplayableGuild> _cachedGuilds = [];
    private SharedGuildWarsStateFetcher? _sharedGuildWarsStateFetcher;
    private GuildsConfigDto? _guildsConfig;
    private GlobalValuesDTO _globalValues;
    private List<GuildLevelConfigDto>? _globalGuildLevelConfigDto;

    /// <summary>
    /// Raised with Join after a new guild's state is in place, and with Leave after the old one has
    /// been reset.
    /// </summary>
    public event Action<JoinOrLeave>? OnGuildJoinedOrLeaved;
    public event Action? OnGuildJoinRequestsUpdated;

    public GuildProgression(
        IGuildProgressionData guildProgressionData, IGuildBossProgression guildBossProgression, IResourceProgression resourceProgression,
        IPlayerProgression playerProgression, IUpgradeProgression upgradeProgression, MetaServices services, GuildsConfigDto? guildsConfig,
        GlobalValuesDTO globalValues, List<GuildLevelConfigDto>? globalGuildLevelConfigDto, IChannelManager channelManager, IFeatureUnlocker featureUnlocker,
        ILootProgression lootProgression, IInboxProgression inboxProgression, IGuildQuestProgression guildQuestProgression)
    {
        (_guildProgressionData, _guildBossProgression, _resourceProgression) = (guildProgressionData, guildBossProgression, resourceProgression);
        (_playerProgression, _upgradeProgression, _gameEventService, _questEvents) =
            (playerProgression, upgradeProgression, services.Server, services.QuestChanges);
        (_questEventHandler, _playerEventService, _userProgressionSave) = (services.Quests, services.PlayerServer, services.Save);
        (_guildsConfig, _globalValues, _globalGuildLevelConfigDto) = (guildsConfig, globalValues, globalGuildLevelConfigDto);
        (_featureUnlocker, _timeSource, _timeScheduler, _logger, _tracking) =
            (featureUnlocker, services.Time, services.Scheduler, services.Logger, services.Tracking);
        (_lootProgression, _inboxProgression, _guildQuestProgression) = (lootProgression, inboxProgression, guildQuestProgression);
        // Takes over the stored donation time at the start; a join takes it over again.
        _lastSessionsLastDonationTimestamp = guildProgressionData.LastSessionsLastDonationTimestamp;
        // The object hands itself out from here on, so the fields above must be set first: a
        // callback could need them at once.
        inboxProgression.RegisterInboxChangedListener(this);
        channelManager.AddConnectionStatusListener(this);
        _channelEventControllers = new(channelManager);
        // The guild channel is given a backlog of 0 and FetchGuildState to reload the whole state;
        // the chat channel takes its number of events from the config.
        _channelEventControllers.Add(GuildChannelEventControllerFactory.Create(channelManager, this, services.Logger, maxEventBacklogFetchAmount: 0, FetchGuildState));
        _channelEventControllers.Add(GuildChannelEventControllerFactory.CreateChat(channelManager, this, services.Logger, globalValues.maxGuildChannelEvents));
    }

    /// <summary>Connects the guild with its wars; without this call there are none.</summary>
    public void Init(SharedGuildWarsStateFetcher sharedGuildWarsStateFetcher) => _sharedGuildWarsStateFetcher = sharedGuildWarsStateFetcher;
    /// <summary>
    /// Later queries see the new limits and costs at once, because they read these fields each
    /// time. Listeners are not told.
    /// </summary>
    public void UpdateConfig(GuildsConfigDto? guildsConfig, GlobalValuesDTO globalValues) => (_guildsConfig, _globalValues) = (guildsConfig, globalValues);
    public void UpdateGlobalConfig(List<GuildLevelConfigDto>? globalGuildLevelConfigDto) => _globalGuildLevelConfigDto = globalGuildLevelConfigDto;

    /// <summary>
    /// Null while no state is loaded. Callbacks read it again when they run, since the guild may
    /// have changed while they waited.
    /// </summary>
    private GuildState? State => _guildProgressionData.GuildState;
    private long Now => _timeSource.GetServerTime().ToLong();

    /// <summary>
    /// The id can be there before the state: between a failed fetch and its retry this can be true
    /// while HasGuildState is false.
    /// </summary>
    public bool IsInGuild() => _guildProgressionData.HasGuildId();
    public bool HasGuildState() => _guildProgressionData.HasGuildState();
    public GuildState? GetCurrentGuildState() => State;
    public string? GetCurrentGuildId() => _guildProgressionData.GuildId;
    /// <summary>
    /// Null without a state; LeaveGuild and SetGuildMemberRole refuse in that case.
    /// </summary>
    public GuildMember? GetMyGuildMember() => State?.Me();
    public GuildMember? GetMember(string? userId) => State?.GetGuildMember(userId);
    public bool IsMemberOfCurrentGuild(string? userId) => GetMember(userId) != null;
    public string? GetUserId() => _playerEventService.GetLoginUserId();
    public bool IsJoiningGuild() => _guildProgressionData.IsJoiningGuild;
    public bool IsLeavingGuild() => _guildProgressionData.IsLeavingGuild;
    public bool IsCreatingGuild() => _guildProgressionData.IsCreatingGuild;
    public bool WasKicked() => _guildProgressionData.WasKicked;

    public int GetCreateGuildCost() => _globalValues.guildsCreateGoldCost;
    public int GetMinGuildNameCharacters() => _globalValues.guildsMinNameLength;
    public int GetMaxGuildNameCharacters() => _globalValues.guildsMaxNameLength;
    /// <summary>
    /// With 2 changes allowed and 3 counted, the difference of -1 is raised to 0. Without a state
    /// the answer is 0 as well.
    /// </summary>
    public int GetNamesChangesLeft() => State is { } guild ? Math.Max(_globalValues.guildsAllowedNameChange - guild.NameChangesAmount, 0) : 0;
    public List<EmblemConfigDto> GetAllEmblems() => _guildsConfig?.emblems ?? [];
    public bool IsEmblemUnlocked(string emblemId) => true;
    public string GetDefaultEmblemId() => DEFAULT_EMBLEM_ID;
    public string GetDefaultCountryCode() => DEFAULT_COUNTRY_CODE;
    /// <summary>
    /// A new object for each call, so a caller can change it without affecting others.
    /// </summary>
    public GuildState GetDefaultGuild() => new() { MinLevelCriteria = 1, EmblemId = DEFAULT_EMBLEM_ID };

    public void CacheGuild(DisplayableGuild displayableGuild)
    {
        if (displayableGuild.Id != null) _cachedGuilds[displayableGuild.Id] = displayableGuild;
    }

    public DisplayableGuild? GetCachedGuild(string guildId) => _cachedGuilds.GetValueOrDefault(guildId);

    public bool HasOpenedGuildTab() => _guildProgressionData.HasOpenedGuildTab;

    public void SetHasOpenedGuildTab()
    {
        // The flag is only ever set here, so later calls neither log nor save.
        if (HasOpenedGuildTab()) return;
        _logger.AddBreadcrumb(LogTopic.Guild, "Set has opened guild tab");
        _guildProgressionData.HasOpenedGuildTab = true;
        Save();
    }

    public void InvokeOnGuildJoinedOrLeaved(JoinOrLeave joinOrLeave) => OnGuildJoinedOrLeaved?.Invoke(joinOrLeave);

    private void Save() => _userProgressionSave.Save(UserProgressionSaveType.All);
    /// <summary>
    /// The null check matters while there is no login id: without it, a missing id would match the
    /// missing login id.
    /// </summary>
    private bool IsMe(string? userId) => userId != null && userId == GetUserId();
    private static Error NewError(string code, string message) => new() { errorCode = code, message = message };
    /// <summary>
    /// Made locally for answers that lack a guild and passed on like a server error, so callers
    /// handle both the same way.
    /// </summary>
    private static Error BadResponse() => NewError("BAD_RESPONSE_FROM_SERVER", "Got a bad response from the server");
}
