namespace KalnMeta;

/// <summary>The phase in which guilds fight.</summary>
public interface IGuildWarPhaseProgression : IGuildWarsSharedState
{
    bool IsGuildWarActive();
    void OnWarPhaseCheatRemoved(LiveEventId liveEventId);
    WarZoneDto? GetWarZone(string warZoneId);
    WarZoneConfigDto? GetWarZoneConfig(WarZoneType warZoneType);

    /// <summary>A target mark is only at one zone.</summary>
    void MarkTargetLocally(GuildWarTeamDto teamData, string zoneId, GuildWarTargetId targetId);
    void RemoveTargetLocally(GuildWarTeamDto teamData, GuildWarTargetId targetId);
    void AddMarkTargetActivityLogLocally(MarkTargetGuildWarActivityLogEntryDto entry, GuildWarTargetId targetId, string? zoneVisualId);
    void AddRemoveTargetActivityLogLocally(RemoveTargetGuildWarActivityLogEntryDto entry, GuildWarTargetId targetId);
}
