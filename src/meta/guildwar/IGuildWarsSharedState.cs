namespace KalnMeta;

public interface IGuildWarsStateChangedListener
{
    void HandleOnGuildWarsStateChanged();
}

/// <summary>What both phases of a guild war can tell. Without a war the answers are null, 0 or false. A zone has two parts, 0 and 1, and each part has places for several line-ups.</summary>
public interface IGuildWarsSharedState
{
    // Listeners may be added and removed while they are called.

    void RegisterStateChangeListener(IGuildWarsStateChangedListener listener);
    void DeregisterStateChangeListener(IGuildWarsStateChangedListener listener);
    void NotifyStateChange();

    // The rules

    GuildWarConfigDto? GetConfig();
    GuildWarBattlefieldConfigDto? GetBattlefieldConfig();

    /// <summary>The values of a type of zone that are the same on every battlefield level.</summary>
    WarZoneConfigDto? GetWarZoneConfig(WarZoneType warZoneType);

    /// <summary>The values of a type of zone for the present battlefield level.</summary>
    BattlefieldZoneTierConfigDto? GetZoneConfig(WarZoneType warZoneType);
    string? GetGuildWarId();
    TimeSpan GetTimeLeft();
    int GetBattlefieldLevel();

    /// <returns>-1 while it is unknown.</returns>
    int GetMaxAttempts();

    /// <inheritdoc cref="GetMaxAttempts"/>
    int GetAttemptsLeft();
    int GetAttemptDebuffPercentageOfCurrentBattlefieldLevel();

    /// <summary>The lowest role whose members may plan the war.</summary>
    GuildMemberRole GetMinimumAdminRole();

    /// <summary>The chests for winner and loser, by type and by id.</summary>
    (string WinType, string LossType, ChestId Win, ChestId Loss)? GetEndOfWarChestTypes();

    // What attacks are worth

    /// <returns>1 while it is not known.</returns>
    int CalculateAverageScorePerBattle();
    GuildWarPossibleScoreBreakDown GetAllPossibleScores();
    (int Min, int Max) GetMinMaxWarZoneScore();
    int GetScoreForWarZoneDefeat(WarZoneType warZoneType);
    ScoreLeftForWarZoneSlot? GetScoreLeftForLineup(string? warZoneId, int zonePartIndex, int slotIndex);
    bool IsUsingGuildDefensePowerForBonusScore();

    // Buffs that zones give and have

    WarZoneBuffData? GetSourceBuff(WarZoneType warZoneType);

    /// <summary>The buff that the zone gives now.</summary>
    WarZoneBuffData? GetActiveSourceBuff(string? warZoneId);
    List<WarZoneBuffData> GetActiveBuffs(string? warZoneId);

    // Whether the guild leaves the choice of its battlefield level to the server

    /// <returns>Whether the player may make this choice.</returns>
    bool SetAutoPickBattlefieldLevel(bool autoPickBattlefieldLevel);

    /// <summary>Applies the choice of another member.</summary>
    bool SetAutoPickBattlefieldLevelLocally(bool autoPickBattlefieldLevel);

    /// <returns>False also for a player who may not make this choice.</returns>
    bool HasSetAutoPickBattlefieldLevel();
    bool CanSetAutoPickBattlefieldLevel();

    // The sides

    /// <returns>1 or 2.</returns>
    int GetTeamIndex(FrontLineAffiliation team);
    GuildWarTeamDto? GetTeamData(FrontLineAffiliation team);
    GuildMemberDto? GetGuildMember(string? userId);

    /// <summary>Updates a member who has changed name or picture since the phase began.</summary>
    void UpdateGuildMember(string? userId, string? displayName, AvatarData avatar);
    WarZoneDto? GetWarZone(string? warZoneId);

    /// <param name="index">Counts the places of the front line, those in front first.</param>
    WarZoneDto? GetWarZone(FrontLineAffiliation team, int index);

    /// <returns>The zone that somebody defends, which part of it, and its place among all zones.</returns>
    (WarZoneDto WarZone, int PartIndex, int FlatIndex)? GetWarZone(FrontLineAffiliation affiliation, string? userId);

    /// <inheritdoc cref="GetWarZone(FrontLineAffiliation, string?)"/>
    (WarZoneDto WarZone, int PartIndex, int FlatIndex)? GetMyWarZone();
    WarZoneSlotDto? GetWarZoneSlot(string? warZoneId, int zonePartIndex, int slotIndex);

    /// <summary>The entries, the newest first.</summary>
    List<AGuildWarActivityLogEntryDto>? GetLatestActivityLogs();
    void AddActivityLogLocally(AGuildWarActivityLogEntryDto entry);

    // Requests to the server. The result is null without a war and after an error.

    void FetchGuildWarStatus(Action<GuildWarStatus?> onFinished);
    void FetchGuildWarBattlefieldLevelGuildDistribution(Action<List<GuildDistributionDto>?> onFinished);
}
