/*
 * Answers questions about the running guild war by looking up the module of the active live event
 * at each call, so getters need a fallback for when no war is active. A sync of the player state,
 * or the arrival of events with module T, reschedules the wake-ups for the visible phase and then
 * notifies the registered listeners. Local changes go straight into the module's objects, followed
 * by a save where they must last. Leaving a guild removes the events with this module. Subclasses
 * supply the sides, the attempts left, a user's zone and a member's score.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>
/// The common part of both phases of a guild war. Each phase is a live event whose module holds all data. The server replaces that data, and the deeds of players change it meanwhile.
/// </summary>
public abstract class GuildWarSharedProgression<T> : SingleLiveEventBasedProgression<T>, IGuildWarsSharedState where T : GuildWarsEventSharedModuleData
{
    /// <summary>
    /// Moves the wake-up just behind the end of a phase: an end at 5000 wakes the game at 5100.
    /// </summary>
    private const int MillisAfterEnd = 100;
    protected readonly int ACTIVITY_LOG_ENTRY_LIMIT = 5;
    protected readonly List<IGuildWarsStateChangedListener> Listeners = [];
    protected readonly IFeatureUnlocker _featureUnlocker;
    protected readonly IGameEventService _gameEventService;
    protected readonly IUserProgressionSave _userProgressionSave;
    protected readonly IPlayerEventService _playerEventService;
    protected readonly IGuildProgression _guildProgression;
    protected readonly IUnitProgression _unitProgression;
    private readonly IProductProgression _productProgression;
    private readonly ITimeScheduler _timeScheduler;
    /// <summary>
    /// The pending wake-ups, kept so that the next scheduling can cancel them.
    /// </summary>
    private readonly List<CallbackId> _phaseCallbacks = [];

    protected GuildWarSharedProgression(
        ILiveEventsProgression liveEventsProgression, MetaServices services, IFeatureUnlocker featureUnlocker, IGuildProgression guildProgression,
        IUnitProgression unitProgression, IProductProgression productProgression)
        : base(liveEventsProgression, services.ConfigUpdates, services.State, services.Time, services.Logger)
    {
        (_featureUnlocker, _gameEventService, _userProgressionSave, _playerEventService, _timeScheduler) =
            (featureUnlocker, services.Server, services.Save, services.PlayerServer, services.Scheduler);
        (_guildProgression, _unitProgression, _productProgression) = (guildProgression, unitProgression, productProgression);
        // Subscribing comes after the fields are set, because the handlers use the scheduler and
        // the listeners.
        services.State.OnSyncedPlayerState += OnSyncedPlayerState;
        guildProgression.OnGuildJoinedOrLeaved += OnGuildJoinedOrLeft;
    }

    /// <summary>
    /// Null when no event with this module is active. The server can replace the module, so read it
    /// again instead of keeping it between calls.
    /// </summary>
    protected T? ActiveModule => GetActiveLiveEventComponent(out T? module) ? module : null;
    protected T? VisibleModule => GetVisibleLiveEventComponent(out T? module) ? module : null;
    protected string? LoginUserId => _playerEventService.GetLoginUserId();

    /// <summary>The known sides in the order of their numbers.</summary>
    protected abstract IEnumerable<GuildWarTeamDto> Teams { get; }

    /// <summary>
    /// Cheat mode opens the feature even for a player who has not unlocked it.
    /// </summary>
    public override bool IsUnlocked() => _featureUnlocker.HasUnlockedGuildWar() || _featureUnlocker.IsCheatModeEnabled();

    // When it changes

    public virtual void RegisterStateChangeListener(IGuildWarsStateChangedListener listener)
    {
        // A listener that registers twice is still told once per change, and a single
        // deregistration removes it.
        if (!Listeners.Contains(listener)) Listeners.Add(listener);
    }

    public virtual void DeregisterStateChangeListener(IGuildWarsStateChangedListener listener) => Listeners.Remove(listener);

    public virtual void NotifyStateChange()
    {
        // Loops over a copy, because a listener may register or deregister while it is being told,
        // and changing the list during its own loop would throw.
        foreach (IGuildWarsStateChangedListener listener in Listeners.ToList()) listener.HandleOnGuildWarsStateChanged();
    }

    protected void SaveAndNotify()
    {
        // Saving is requested before listeners react, so the change is handed over even if one of
        // them throws.
        _userProgressionSave.Save(UserProgressionSaveType.All);
        NotifyStateChange();
    }

    private void OnSyncedPlayerState()
    {
        // New player state can bring other phases or times, so the wake-ups are rebuilt before
        // anyone is told.
        ScheduleStateChanges();
        NotifyStateChange();
    }

    protected override void OnLiveEventOrOfferComponentAddedInternal(List<LiveEventProgressionData> liveEvents)
    {
        if (!liveEvents.HasComponent<T>()) return;
        // Must come before the scheduling, which would otherwise be able to pick a phase that is
        // about to be removed.
        RemovePhasesOfAnotherTime(liveEvents);
        OnSyncedPlayerState();
    }

    /// <summary>Removes phases that can't be announced yet. They were fetched while the clock ran ahead, and would hide today's phase.</summary>
    private void RemovePhasesOfAnotherTime(List<LiveEventProgressionData> added)
    {
        DateTime now = _timeSource.GetServerTimeUtcAsDateTime();
        // If the added phase that runs now ends on day 10 at noon, the limit is day 11 at noon,
        // and phases that start later are removed unless they came in this batch. Without a
        // running phase in the batch, or without an end, the limit is null; a comparison with null
        // is false, so nothing is removed.
        DateTime? latestStart = added.Find(phase => phase.HasComponent<T>() && phase.activeTimeSlot.InSlot(now))?.activeTimeSlot.end?.AddDays(1);
        // Searches by the shared module type instead of T, so the events of the other phase are
        // checked too.
        foreach (LiveEventProgressionData phase in _liveEventsProgression.GetAllLiveEventsWithModuleOfType<GuildWarsEventSharedModuleData>())
        {
            if (phase.activeTimeSlot.start > latestStart && !added.Contains(phase)) _liveEventsProgression.RemoveLiveEvent(phase);
        }
    }

    /// <summary>Wakes the game when a phase begins or ends: events are known in advance, and no message tells that they are over.</summary>
    private void ScheduleStateChanges()
    {
        // Without this, each sync would add another pair of wake-ups for the same phase.
        _timeScheduler.RemoveCallbacks(_phaseCallbacks, clearCallbackList: true);
        // The visible event is used instead of the active one, since its start may still lie
        // ahead. With none visible, no wake-up remains.
        if (!GetVisibleLiveEvent(out LiveEventProgressionData? liveEvent, out _)) return;
        if (liveEvent.activeTimeSlot.start is { } start) _timeScheduler.ScheduleCallback(new(start.ToMillisSince1970Long()), NotifyStateChange, _phaseCallbacks);
        // An end that has already passed needs no wake-up, and a phase without an end gets none.
        if (liveEvent.activeTimeSlot.end is { } end && end > _timeSource.GetServerTimeUtcAsDateTime())
            _timeScheduler.ScheduleCallback(new(end.ToMillisSince1970Long() + MillisAfterEnd), NotifyStateChange, _phaseCallbacks);
    }

    private void OnGuildJoinedOrLeft(JoinOrLeave joinOrLeave)
    {
        if (joinOrLeave == JoinOrLeave.Join)
        {
            HandleGuildJoined();
            return;
        }
        // The events belong to the war of the guild that was left. Only those with module T go
        // here; a progression for another module handles its own.
        RemoveAllLiveEventsWithCurrentComponent();
        NotifyStateChange();
    }

    /// <summary>
    /// Called on joining, where the base class neither fetches nor notifies. An override must do
    /// both if its phase needs them.
    /// </summary>
    protected virtual void HandleGuildJoined() { }

    protected void RemoveLiveEvent(LiveEventId liveEventId)
    {
        // An unknown id removes nothing, yet listeners are still notified.
        if (_liveEventsProgression.GetLiveEvent(liveEventId) is { } liveEvent) _liveEventsProgression.RemoveLiveEvent(liveEvent);
        NotifyStateChange();
    }

    protected static long? GetSequence(GuildWarsEventSharedModuleData? module) => module?.lastGuildWarEventId;

    /// <summary>Notes the last event; otherwise the channel would send the same events again.</summary>
    protected static void SetSequence(GuildWarsEventSharedModuleData? module, long sequence)
    {
        // The number only grows: with 12 noted, a late event 9 leaves 12, and event 15 raises it
        // to 15.
        if (module != null) module.lastGuildWarEventId = Math.Max(module.lastGuildWarEventId, sequence);
    }

    // The rules

    public GuildWarConfigDto? GetConfig() => ActiveModule?.config;
    /// <summary>
    /// Null without an active war; the requests below then answer null without asking the server.
    /// </summary>
    public virtual string? GetGuildWarId() => ActiveModule?.uuid.GetStringValue();
    public virtual int GetBattlefieldLevel() => ActiveModule?.battlefieldLevel ?? 0;
    public GuildWarBattlefieldConfigDto? GetBattlefieldConfig() => GetConfig()?.battlefieldConfig;
    public WarZoneConfigDto? GetWarZoneConfig(WarZoneType warZoneType) => GetConfig()?.zoneTypeConfigs?.GetValueOrDefault(warZoneType);
    /// <summary>
    /// The tier depends on the battlefield level as well as the zone type, so both are taken from
    /// the same module.
    /// </summary>
    public BattlefieldZoneTierConfigDto? GetZoneConfig(WarZoneType warZoneType) => ActiveModule is { config: { } config } module
        ? WarZoneFetcher.GetZoneConfig(config.battlefieldConfig, warZoneType, module.battlefieldLevel, _logger)
        : null;
    /// <summary>
    /// Falls back to 0 percent when the module, its configuration or the entry for the current
    /// level is missing.
    /// </summary>
    public virtual int GetAttemptDebuffPercentageOfCurrentBattlefieldLevel() =>
        ActiveModule is { } module ? module.config?.battlefieldConfig.GetBattlefieldLevelConfig(module.battlefieldLevel)?.attemptDebuffPercent ?? 0 : 0;
    public virtual GuildMemberRole GetMinimumAdminRole() => GuildMemberRole.Officer;
    /// <summary>
    /// Returns -1 when the configuration is unknown, which callers must keep apart from a real
    /// limit of 0.
    /// </summary>
    public virtual int GetMaxAttempts() => GetConfig()?.maxAttempts ?? -1;
    public abstract int GetAttemptsLeft();

    /// <summary>
    /// All or nothing: if either reward id is empty or either chest type is unknown, the result is
    /// null, so a caller never gets only the winning or only the losing chest.
    /// </summary>
    public (string WinType, string LossType, ChestId Win, ChestId Loss)? GetEndOfWarChestTypes() =>
        GetConfig() is { } config && !config.warWinReward.IsNullOrEmpty() && !config.warLossReward.IsNullOrEmpty()
        && _productProgression.GetChestType(config.warWinReward) is { } win && _productProgression.GetChestType(config.warLossReward) is { } loss
            ? (win, loss, config.warWinReward, config.warLossReward)
            : null;

    // What attacks are worth

    public virtual int CalculateAverageScorePerBattle() => GetConfig() is { } config ? GuildWarsScoreCalculator.CalculateAverageScorePerBattle(config) : 1;
    public GuildWarPossibleScoreBreakDown GetAllPossibleScores() =>
        GetConfig() is { } config ? GuildWarsScoreCalculator.GetAllPossibleScores(config) : GuildWarPossibleScoreBreakDown.Unknown();
    /// <summary>
    /// Without a configuration both bounds are 0.
    /// </summary>
    public (int Min, int Max) GetMinMaxWarZoneScore() => GetConfig() is { } config ? GuildWarsScoreCalculator.GetMinMaxWarZoneScore(config) : default;
    /// <summary>
    /// Gives 0 both for a zone type that has no entry and for a missing configuration.
    /// </summary>
    public int GetScoreForWarZoneDefeat(WarZoneType warZoneType) => GetConfig()?.scorePerZoneType?.GetValueOrDefault(warZoneType) ?? 0;
    /// <summary>
    /// Null when the configuration, zone or slot is unknown. A part index other than 0 or 1 throws
    /// once the zone is found, as GetWarZoneSlot does.
    /// </summary>
    public ScoreLeftForWarZoneSlot? GetScoreLeftForLineup(string? warZoneId, int zonePartIndex, int slotIndex) =>
        GetConfig() is { } config && GetWarZoneSlot(warZoneId, zonePartIndex, slotIndex) is { } slot
            ? GuildWarsScoreCalculator.GetScoreLeftForWarZoneSlot(slot, config)
            : null;
    public bool IsUsingGuildDefensePowerForBonusScore() => GetConfig()?.useGuildDefensePowerForBonusScore == true;

    // Buffs

    public WarZoneBuffData? GetSourceBuff(WarZoneType warZoneType) => GuildWarBuffFetcher.GetSourceBuff(GetConfig(), warZoneType, _logger);
    public virtual WarZoneBuffData? GetActiveSourceBuff(string? warZoneId) =>
        GuildWarBuffFetcher.GetSourceBuff(GetConfig(), GetWarZone(warZoneId)?.warZoneType, _logger);
    /// <summary>
    /// Passes the whole front line of the side that defends the zone along with the zone itself, so
    /// the fetcher can take its other zones into account.
    /// </summary>
    public List<WarZoneBuffData> GetActiveBuffs(string? warZoneId) =>
        GuildWarBuffFetcher.GetActiveBuffs(GetConfig(), GetWarZone(warZoneId), FindTeamOfZone(warZoneId)?.defendingFrontline, _logger);

    // The choice of the battlefield level

    public virtual bool SetAutoPickBattlefieldLevel(bool autoPickBattlefieldLevel)
    {
        // The order matters: the local change is tried last, after the checks for an active war
        // and the player's role, and when it fails neither the request nor the save happens.
        if (ActiveModule is not { } module || !CanSetAutoPickBattlefieldLevel() || !SetAutoPickBattlefieldLevelLocally(autoPickBattlefieldLevel)) return false;
        _gameEventService.SetGuildWarAutoPickBattlefieldLevel(module.uuid.GetStringValue() ?? "", autoPickBattlefieldLevel);
        _userProgressionSave.Save(UserProgressionSaveType.All);
        return true;
    }

    /// <summary>
    /// Changes only the team in memory and sends or saves nothing. False means that the friendly
    /// side is unknown and nothing was changed.
    /// </summary>
    public virtual bool SetAutoPickBattlefieldLevelLocally(bool autoPickBattlefieldLevel)
    {
        if (GetTeamData(FrontLineAffiliation.Friendly) is not { } team) return false;
        team.autoPickBattlefieldLevel = autoPickBattlefieldLevel;
        return true;
    }

    /// <summary>
    /// Also false for a player whose role may not choose, even if the team has the option switched
    /// on.
    /// </summary>
    public virtual bool HasSetAutoPickBattlefieldLevel() =>
        ActiveModule != null && CanSetAutoPickBattlefieldLevel() && GetTeamData(FrontLineAffiliation.Friendly)?.autoPickBattlefieldLevel == true;
    /// <summary>
    /// Compares the order of the roles, so it relies on higher ranks having greater enum values.
    /// Without a guild member the role is null, and the comparison gives false.
    /// </summary>
    public virtual bool CanSetAutoPickBattlefieldLevel() => _guildProgression.GetMyGuildMember()?.role > GuildMemberRole.Member;

    // The sides

    public virtual int GetTeamIndex(FrontLineAffiliation team)
    {
        if (ActiveModule is not { } module) return 1;
        int own = module.personalState.teamIndex;
        // The sides are numbered 1 and 2, so 3 minus the own number gives the other one: 3 - 1 = 2
        // and 3 - 2 = 1. Any other number, or an undefined affiliation, is logged and answered
        // with 1.
        if (own is 1 or 2 && Enum.IsDefined(team)) return team == FrontLineAffiliation.Friendly ? own : 3 - own;
        _logger.LogError(LogTopic.GuildWars, $"Error when getting guild war team, myTeamIndex: {own} team: {{0}}", team);
        return 1;
    }

    public abstract GuildWarTeamDto? GetTeamData(FrontLineAffiliation team);
    /// <summary>
    /// The list is new, but it holds the same member objects as the teams, which is why
    /// UpdateGuildMember can change them through it.
    /// </summary>
    public List<GuildMemberDto> GetBothTeamsGuildMembers() => [.. Teams.SelectMany(GetMembers)];
    public GuildMemberDto? GetGuildMember(string? userId) => GetBothTeamsGuildMembers().Find(member => member.userId == userId);

    public void UpdateGuildMember(string? userId, string? displayName, AvatarData avatar)
    {
        // An unknown user ends the method before anything is saved or announced.
        if (GetGuildMember(userId) is not { } member) return;
        (member.displayName, member.avatarUnitId, member.avatarFrameId) = (displayName, avatar.AvatarId, avatar.FrameId);
        SaveAndNotify();
    }

    /// <summary>
    /// For missing data this is a fresh list that no team refers to, so adding to it would have no
    /// effect on the team.
    /// </summary>
    protected static List<GuildMemberDto> GetMembers(GuildWarTeamDto? team) => team?.guildWarGuildData?.members ?? [];

    /// <summary>
    /// Looks on the friendly side first and only then through all known sides, so the own zone wins
    /// if an id occurs twice.
    /// </summary>
    public WarZoneDto? GetWarZone(string? warZoneId) =>
        GetTeamData(FrontLineAffiliation.Friendly)?.defendingFrontline.GetWarZone(warZoneId) ?? FindTeamOfZone(warZoneId)?.defendingFrontline.GetWarZone(warZoneId);
    public virtual WarZoneDto? GetWarZone(FrontLineAffiliation team, int index) =>
        GetTeamData(team) is { } data ? WarZoneFetcher.GetWarzoneByViewIndex(data.defendingFrontline, index, _logger) : null;
    public abstract (WarZoneDto WarZone, int PartIndex, int FlatIndex)? GetWarZone(FrontLineAffiliation affiliation, string? userId);
    public virtual (WarZoneDto WarZone, int PartIndex, int FlatIndex)? GetMyWarZone() => GetWarZone(FrontLineAffiliation.Friendly, LoginUserId);
    /// <summary>
    /// An unknown zone or slot gives null, but a part index other than 0 or 1 throws when the zone
    /// exists.
    /// </summary>
    public WarZoneSlotDto? GetWarZoneSlot(string? warZoneId, int zonePartIndex, int slotIndex) =>
        FindTeamOfZone(warZoneId)?.defendingFrontline.GetWarZoneSlot(warZoneId, zonePartIndex, slotIndex);

    /// <summary>The side that defends a zone.</summary>
    protected GuildWarTeamDto? FindTeamOfZone(string? warZoneId) => Teams.FirstOrDefault(team => team.defendingFrontline.GetWarZone(warZoneId) != null);

    // The log

    public virtual List<AGuildWarActivityLogEntryDto>? GetLatestActivityLogs() => ActiveModule?.activityLogs;

    /// <summary>Adds an entry and keeps the list short. A longer list came from the server, which limits it itself.</summary>
    public virtual void AddActivityLogLocally(AGuildWarActivityLogEntryDto entry)
    {
        if (ActiveModule is not { } module) return;
        // A missing list is created and stored in the module, so the entry stays there for later
        // readers.
        List<AGuildWarActivityLogEntryDto> entries = module.activityLogs ??= new(ACTIVITY_LOG_ENTRY_LIMIT);
        // New entries go to the front, so the last one is the oldest. With five entries, it is
        // dropped before the insertion and the count stays at five.
        if (entries.Count == ACTIVITY_LOG_ENTRY_LIMIT) entries.RemoveAt(entries.Count - 1);
        entries.Insert(0, entry);
    }

    // Requests to the server

    public void FetchGuildWarStatus(Action<GuildWarStatus?> onFinished)
    {
        // Without a war the callback runs at once, before this method returns; otherwise it runs
        // when the server's answer is delivered.
        if (GetGuildWarId() is not { } guildWarId) onFinished(null);
        else _gameEventService.GetGuildWarStatus(guildWarId, (response, error) => onFinished(error == null && response?.guildWarStatus is { } status ? Describe(status) : null));
    }

    public void FetchGuildWarBattlefieldLevelGuildDistribution(Action<List<GuildDistributionDto>?> onFinished)
    {
        // An empty id is refused here as well as a missing one.
        if (GetGuildWarId() is not { Length: > 0 } guildWarId) onFinished(null);
        else _gameEventService.FetchGuildWarBattlefieldLevelGuildDistribution(guildWarId, (response, error) => onFinished(error == null ? response?.levels : null));
    }

    private GuildWarStatus Describe(GuildWarStatusDto status)
    {
        GuildWarTeamDto? team = GetTeamData(FrontLineAffiliation.Friendly);
        // The attempts per player are a whole-number share: 20 attempts among 6 members give 3,
        // and without known members the share is 0. LastActivity is the time that has passed since
        // the last activity, measured against the server's clock and not the device's.
        return new()
        {
            MaxAttemptsPerPlayer = GetAttemptsPerMember(team), FriendlyTeamPowerRatio = status.friendlyPowerRatio, EnemyTeamPowerRatio = status.enemyPowerRatio,
            Members = (status.members ?? []).ConvertAll(member => new GuildWarMemberStatus
            {
                UserId = member.userId, IsMe = member.userId == LoginUserId, DisplayName = member.displayName,
                LastActivity = _timeSource.GetServerTimeUtcAsDateTime() - member.lastActivityOn.ToDateTimeUtcFromUnixMs(), TotalAttemptsLeft = member.totalAttemptsLeft,
                HasOptedIn = member.optedIn, ClaimedPowerLevel = member.claimedPowerLevel, ExhaustedUnits = member.numExhaustedUnits,
                NonExhaustedUnits = member.totalUnits - member.numExhaustedUnits, TotalUnits = member.totalUnits, HasLeftWar = member.leftWar,
                Role = GuildMemberRoleExtensions.Parse(member.role), AvatarData = member.CreateAvatarData(), Score = GetScore(member),
            }),
        };
    }

    /// <summary>
    /// Each phase decides what counts as a member's score; null means that there is none to show.
    /// </summary>
    protected abstract int? GetScore(GuildWarMemberStatusDto member);

    /// <summary>The members share the attempts of their side equally.</summary>
    protected static int GetAttemptsPerMember(GuildWarTeamDto? team) => GetMembers(team) is { Count: > 0 } members ? team!.totalMaxAttempts / members.Count : 0;
}
