using KalnBattle;

namespace KalnMeta;

/// <summary>The phase in which guilds prepare their defence; there is no enemy yet. Methods that end in "Locally" change only the data in the game, and the caller saves it.</summary>
public interface IGuildWarPreparationPhaseProgression : IGuildWarsSharedState
{
    /// <summary>Raised when everything was fetched again, including the number of the last event.</summary>
    event Action? OnChannelSequenceUpdated;

    bool IsPreparationPhaseActive();
    string? GetGuildWarPrepId();
    string? GetGuildWarPrepIdEvenIfItHasntStartedYet();

    /// <summary>The number of the last event of the phase's channel that was handled.</summary>
    long? GetLastGuildWarPrepChannelSequence();
    void SetLastGuildWarPrepChannelSequence(long sequence);
    void OnPreparationPhaseCheatRemoved(LiveEventId liveEventId);

    // The player's own part of the defence

    ZonePartDto? FindMyZonePart();

    /// <summary>The guard that defends places which no player has taken.</summary>
    UnitModelWithHealth? GetDefaultNpc(string? warZoneId);

    /// <summary>The unit with the health that it has in a zone.</summary>
    UnitModelWithHealth GetGuildWarUnit(IUnitModel unitModel, bool isNpc, string? warZoneId);

    /// <param name="lineupModels">The line-ups for the player's part of the defence, one for each place.</param>
    /// <param name="machineOfWarLineupModels">The machines of war, one for each place; null for a place without one.</param>
    void SetDefensiveLineUps(List<List<UnitModelWithHealth>> lineupModels, List<UnitModelWithHealth?> machineOfWarLineupModels);
    void ClaimWarZone(string warZoneId, int partIndex, Action<ClaimWarZoneResult> onFinished);
    void LeaveWarZone();

    // Planning

    void SwapWarZones(string warZoneId1, string warZoneId2);

    /// <summary>Asks the server to swap two players. Nothing changes here until the server announces the swap to all members. <see cref="PickBattlefieldLevel"/> works the same way.</summary>
    void SwapPlayers(string warZoneId1, int warZonePartIndex1, string? userId1, string warZoneId2, int warZonePartIndex2, string? userId2);
    void PickBattlefieldLevel(int battlefieldLevel);

    // Changes of the defence, by the player or by others

    void SwapWarZonesLocally(string? warZoneId1, string? warZoneId2);
    void ClaimWarZoneLocally(
        string? warZoneId, int partIndex, string? userId, List<List<DefendingUnitDto>>? previousUnits, List<DefendingUnitDto?>? previousMachineOfWarUnits);
    void LeaveWarZoneLocally(string? userId);
    void SetDefensiveLineupsLocally(string? userId, List<List<DefendingUnitDto>>? defendingUnits, List<DefendingUnitDto?>? defendingMachineOfWarUnits);

    /// <returns>The players who hold the two parts now.</returns>
    (string? UserId1, string? UserId2) SwapPlayersLocally(
        string? warZoneId1, int zonePartIndex1, ZonePartDto part1, string? warZoneId2, int zonePartIndex2, ZonePartDto part2);
    void PlayerJoined(GuildMemberDto guildMember);
    void PlayerLeft(string? userId);

    /// <summary>Fetches all data again and saves it.</summary>
    void OnBattlefieldUpdated(BattlefieldSelectedGuildWarActivityLogEntryDto activityLogEntryDto);

    // New entries for the activity log

    void AddPlayerClaimedZoneActivityLogLocally(PlayerClaimedZoneGuildWarActivityLogEntryDto entry, string? warZoneId);
    void AddPlayerLeftZoneActivityLogLocally(PlayerLeftZoneGuildWarActivityLogEntryDto entry, string? warZoneId);
    void AddPlayerMovedActivityLogLocally(PlayerMovedGuildWarActivityLogEntryDto entry, string? movedUserId, string? movedToWarZoneId);

    // For developers

    void CheatCreateGuildWarPrepEvent(DateTime? start, DateTime? end, int? battlefieldLevel, Action<string?>? onFinish);
    void CheatFinishGuildWarPrepEvent();
    void CheatRandomizeWarZones();
    void CheatDeployAllMembers();
}
