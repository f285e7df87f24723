namespace KalnMeta;

public interface IGuildWarsStateChangedListener
{
    void HandleOnGuildWarsStateChanged();
}

/// <summary>What both phases of a guild war tell. Without a war it is none, 0 or false.</summary>
public interface IGuildWarsSharedState
{
    // Listeners may come and go while they are told.

    void RegisterStateChangeListener(IGuildWarsStateChangedListener listener);
    void DeregisterStateChangeListener(IGuildWarsStateChangedListener listener);
    void NotifyStateChange();

    // The rules

    GuildWarConfigDto? GetConfig();
    string? GetGuildWarId();
    TimeSpan GetTimeLeft();
    int GetBattlefieldLevel();

    /// <returns>-1 while it is not known.</returns>
    int GetMaxAttempts();
    int GetAttemptDebuffPercentageOfCurrentBattlefieldLevel();

    /// <returns>1 while it is not known.</returns>
    int CalculateAverageScorePerBattle();

    /// <summary>The lowest role that may plan the war.</summary>
    GuildMemberRole GetMinimumAdminRole();

    // Whether the guild leaves the choice of its battlefield level to the server

    /// <returns>Whether the player may decide that.</returns>
    bool SetAutoPickBattlefieldLevel(bool autoPickBattlefieldLevel);

    /// <summary>Another member decided.</summary>
    bool SetAutoPickBattlefieldLevelLocally(bool autoPickBattlefieldLevel);

    /// <returns>False for whoever may not decide it.</returns>
    bool HasSetAutoPickBattlefieldLevel();
    bool CanSetAutoPickBattlefieldLevel();

    // The sides

    /// <returns>1 or 2.</returns>
    int GetTeamIndex(FrontLineAffiliation team);
    GuildWarTeamDto? GetTeamData(FrontLineAffiliation team);

    /// <returns>The zone that somebody defends, which part of it, and its place among all zones.</returns>
    (WarZoneDto WarZone, int PartIndex, int FlatIndex)? GetWarZone(FrontLineAffiliation affiliation, string? userId);

    /// <inheritdoc cref="GetWarZone"/>
    (WarZoneDto WarZone, int PartIndex, int FlatIndex)? GetMyWarZone();

    /// <summary>The newest first.</summary>
    List<AGuildWarActivityLogEntryDto>? GetLatestActivityLogs();
    void AddActivityLogLocally(AGuildWarActivityLogEntryDto entry);
}
