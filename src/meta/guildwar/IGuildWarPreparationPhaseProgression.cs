using KalnBattle;

namespace KalnMeta;

/// <summary>
/// The phase in which guilds choose their defence; there is no enemy yet. What ends in Locally changes only what the client knows, and is saved by
/// who calls it.
/// </summary>
public interface IGuildWarPreparationPhaseProgression : IGuildWarsSharedState
{
    /// <summary>All was fetched anew, and with it the number of the last event.</summary>
    event Action? OnChannelSequenceUpdated;

    bool IsPreparationPhaseActive();
    string? GetGuildWarPrepId();
    string? GetGuildWarPrepIdEvenIfItHasntStartedYet();

    /// <summary>Up to here the events of the phase's channel are known.</summary>
    long? GetLastGuildWarPrepChannelSequence();
    void SetLastGuildWarPrepChannelSequence(long sequence);
    void OnPreparationPhaseCheatRemoved(LiveEventId liveEventId);

    // The player's own part of the defence

    ZonePartDto? FindMyZonePart();

    /// <summary>Defends places that nobody took.</summary>
    UnitModelWithHealth? GetDefaultNpc(string? warZoneId);

    /// <summary>The unit with the health that it has in that zone.</summary>
    UnitModelWithHealth GetGuildWarUnit(IUnitModel unitModel, bool isNpc, string? warZoneId);

    /// <param name="lineupModels">One for each slot of the player's part.</param>
    /// <param name="machineOfWarLineupModels">As many, none where there is no machine.</param>
    void SetDefensiveLineUps(List<List<UnitModelWithHealth>> lineupModels, List<UnitModelWithHealth?> machineOfWarLineupModels);
    void ClaimWarZone(string warZoneId, int partIndex, Action<ClaimWarZoneResult> onFinished);
    void LeaveWarZone();

    // Planning

    void SwapWarZones(string warZoneId1, string warZoneId2);

    /// <summary>Takes effect when the server tells everybody, as the choice of the level does.</summary>
    void SwapPlayers(string warZoneId1, int warZonePartIndex1, string? userId1, string warZoneId2, int warZonePartIndex2, string? userId2);
    void PickBattlefieldLevel(int battlefieldLevel);

    // What others do

    void SwapWarZonesLocally(string? warZoneId1, string? warZoneId2);
    void ClaimWarZoneLocally(
        string? warZoneId, int partIndex, string? userId, List<List<DefendingUnitDto>>? previousUnits, List<DefendingUnitDto?>? previousMachineOfWarUnits);
    void LeaveWarZoneLocally(string? userId);
    void SetDefensiveLineupsLocally(string? userId, List<List<DefendingUnitDto>>? defendingUnits, List<DefendingUnitDto?>? defendingMachineOfWarUnits);

    /// <returns>Who holds the two parts now.</returns>
    (string? UserId1, string? UserId2) SwapPlayersLocally(
        string? warZoneId1, int zonePartIndex1, ZonePartDto part1, string? warZoneId2, int zonePartIndex2, ZonePartDto part2);
    void PlayerJoined(GuildMemberDto guildMember);
    void PlayerLeft(string? userId);

    /// <summary>Fetches everything anew, and then saves it.</summary>
    void OnBattlefieldUpdated(BattlefieldSelectedGuildWarActivityLogEntryDto activityLogEntryDto);

    // What the war's log tells at once

    void AddPlayerClaimedZoneActivityLogLocally(PlayerClaimedZoneGuildWarActivityLogEntryDto entry, string? warZoneId);
    void AddPlayerLeftZoneActivityLogLocally(PlayerLeftZoneGuildWarActivityLogEntryDto entry, string? warZoneId);
    void AddPlayerMovedActivityLogLocally(PlayerMovedGuildWarActivityLogEntryDto entry, string? movedUserId, string? movedToWarZoneId);

    // For developers

    void CheatCreateGuildWarPrepEvent(DateTime? start, DateTime? end, int? battlefieldLevel, Action<string?>? onFinish);
    void CheatFinishGuildWarPrepEvent();
    void CheatRandomizeWarZones();
    void CheatDeployAllMembers();
}
