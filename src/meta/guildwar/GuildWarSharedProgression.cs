using KalnCore;

namespace KalnMeta;

/// <summary>What the phases of a guild war have in common. Each is a live event with a module of its own.</summary>
public abstract class GuildWarSharedProgression<T>(
    ILiveEventsProgression liveEventsProgression, IGameConfigUpdatedEvents gameConfigUpdatedEvents, IUserProgressionData userProgressionData, ITimeSource timeSource,
    IKalnLogger logger, IFeatureUnlocker featureUnlocker, IGameEventService gameEventService, IUserProgressionSave userProgressionSave,
    IPlayerEventService playerEventService, IGuildProgression guildProgression)
    : SingleLiveEventBasedProgression<T>(liveEventsProgression, gameConfigUpdatedEvents, userProgressionData, timeSource, logger)
    where T : GuildWarsEventSharedModuleData
{
    protected readonly int ACTIVITY_LOG_ENTRY_LIMIT = 5;
    protected readonly List<IGuildWarsStateChangedListener> Listeners = [];
    protected readonly IFeatureUnlocker _featureUnlocker = featureUnlocker;
    protected readonly IGameEventService _gameEventService = gameEventService;
    protected readonly IUserProgressionSave _userProgressionSave = userProgressionSave;
    protected readonly IPlayerEventService _playerEventService = playerEventService;
    protected readonly IGuildProgression _guildProgression = guildProgression;

    protected T? ActiveModule => GetActiveLiveEventComponent(out T? module) ? module : null;

    public override bool IsUnlocked() => _featureUnlocker.HasUnlockedGuildWar() || _featureUnlocker.IsCheatModeEnabled();

    public virtual void RegisterStateChangeListener(IGuildWarsStateChangedListener listener)
    {
        if (!Listeners.Contains(listener)) Listeners.Add(listener);
    }

    public virtual void DeregisterStateChangeListener(IGuildWarsStateChangedListener listener) => Listeners.Remove(listener);

    public virtual void NotifyStateChange()
    {
        foreach (IGuildWarsStateChangedListener listener in Listeners.ToList()) listener.HandleOnGuildWarsStateChanged();
    }

    public virtual bool SetAutoPickBattlefieldLevel(bool autoPickBattlefieldLevel)
    {
        if (ActiveModule is not { } module || !CanSetAutoPickBattlefieldLevel() || !SetAutoPickBattlefieldLevelLocally(autoPickBattlefieldLevel)) return false;
        _gameEventService.SetGuildWarAutoPickBattlefieldLevel(module.uuid.GetStringValue() ?? "", autoPickBattlefieldLevel);
        _userProgressionSave.Save(UserProgressionSaveType.All);
        return true;
    }

    public virtual bool SetAutoPickBattlefieldLevelLocally(bool autoPickBattlefieldLevel)
    {
        if (GetTeamData(FrontLineAffiliation.Friendly) is not { } team) return false;
        team.autoPickBattlefieldLevel = autoPickBattlefieldLevel;
        return true;
    }

    public virtual bool HasSetAutoPickBattlefieldLevel() =>
        ActiveModule != null && CanSetAutoPickBattlefieldLevel() && GetTeamData(FrontLineAffiliation.Friendly)?.autoPickBattlefieldLevel == true;
    public virtual bool CanSetAutoPickBattlefieldLevel() => _guildProgression.GetMyGuildMember()?.role > GuildMemberRole.Member;

    public virtual int GetBattlefieldLevel() => ActiveModule?.battlefieldLevel ?? 0;

    public virtual int GetTeamIndex(FrontLineAffiliation team)
    {
        if (ActiveModule is not { } module) return 1;
        int own = module.personalState.teamIndex;
        if (own is 1 or 2 && Enum.IsDefined(team)) return team == FrontLineAffiliation.Friendly ? own : 3 - own;
        _logger.LogError(LogTopic.GuildWars, $"Error when getting guild war team, myTeamIndex: {own} team: {{0}}", team);
        return 1;
    }

    public virtual List<AGuildWarActivityLogEntryDto>? GetLatestActivityLogs() => ActiveModule?.activityLogs;

    /// <summary>A longer list came from the server, which cuts it itself.</summary>
    public virtual void AddActivityLogLocally(AGuildWarActivityLogEntryDto entry)
    {
        if (ActiveModule is not { } module) return;
        List<AGuildWarActivityLogEntryDto> entries = module.activityLogs ??= new(ACTIVITY_LOG_ENTRY_LIMIT);
        if (entries.Count == ACTIVITY_LOG_ENTRY_LIMIT) entries.RemoveAt(entries.Count - 1);
        entries.Insert(0, entry);
    }

    public virtual int CalculateAverageScorePerBattle() => GetConfig() is { } config ? GuildWarsScoreCalculator.CalculateAverageScorePerBattle(config) : 1;
    public virtual GuildMemberRole GetMinimumAdminRole() => GuildMemberRole.Officer;
    public virtual int GetMaxAttempts() => GetConfig()?.maxAttempts ?? -1;
    public virtual (WarZoneDto WarZone, int PartIndex, int FlatIndex)? GetMyWarZone() => GetWarZone(FrontLineAffiliation.Friendly, _playerEventService.GetLoginUserId());
    public virtual string? GetGuildWarId() => ActiveModule?.uuid.GetStringValue();
    public virtual int GetAttemptDebuffPercentageOfCurrentBattlefieldLevel() =>
        ActiveModule is { } module ? module.config?.battlefieldConfig.GetBattlefieldLevelConfig(module.battlefieldLevel)?.attemptDebuffPercent ?? 0 : 0;
    public GuildWarConfigDto? GetConfig() => ActiveModule?.config;

    public abstract GuildWarTeamDto? GetTeamData(FrontLineAffiliation team);
    public abstract (WarZoneDto WarZone, int PartIndex, int FlatIndex)? GetWarZone(FrontLineAffiliation affiliation, string? userId);
}
