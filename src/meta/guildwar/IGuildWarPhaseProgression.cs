using KalnBattle;

namespace KalnMeta;

/// <summary>
/// The phase in which guilds fight. What ends in Locally changes only what the client knows; who calls it saves and tells the listeners, unless it
/// says otherwise.
/// </summary>
public interface IGuildWarPhaseProgression : IGuildWarsSharedState
{
    bool IsGuildWarActive();
    string? GetGuildWarIdEvenIfItHasntStartedYet();

    /// <summary>Up to here the events of the war's channel are known.</summary>
    long? GetLastGuildWarChannelSequence();
    void SetLastGuildWarChannelSequence(long sequence);
    void OnWarPhaseCheatRemoved(LiveEventId liveEventId);

    // Who fights

    GuildWarGuildDataDto? GetTeamGuildData(FrontLineAffiliation team);

    /// <summary>Of the side that holds the zone.</summary>
    (DefendingFrontlineDto Frontline, int TeamIndex)? GetDefendingFrontlineForWarZoneId(string? warZoneId);

    /// <summary>Whose zone it is.</summary>
    FrontLineAffiliation GetAffiliationForZone(WarZoneDto zone);
    GuildWarTeamDto? GetTeamForUser(string? userId);

    /// <returns>1 or 2, and 0 for neither.</returns>
    int GetTeamIndex(string? userId);
    List<GuildMemberDto> GetBothTeamsGuildMembers();
    GuildMemberDto? GetOccupyingGuildMember(string? warZoneId, int zonePartIndex);

    // The player

    bool IsEnlisted();
    bool HasParticipated();
    bool IsAutoOptedIn();
    void SetAutoOptedIn(bool autoOptIn);

    /// <summary>How many battles a member has to fight to be enlisted for the next war without being asked.</summary>
    int? GetAttemptsUsedToAutoOptIn();
    bool FulfilsAutoOptInRequirements();
    bool HasEnoughAttemptsForAttack();
    ResourceAmount GetBattleStartCost();

    /// <summary>Who has attacked in this war.</summary>
    List<string> GetExhaustedUnits();

    /// <param name="battleAddress">The zone and slot to be attacked, whose rarity nobody exceeds. <c>All</c> has the units as they are.</param>
    (List<IUnitModel> Usable, List<IUnitModel> Exhausted, Dictionary<string, IUnitModel> All) GetUsableAndExhaustedUnits(
        bool includeMachinesOfWar, (string? WarZoneId, int SlotIndex)? battleAddress = null);

    /// <summary>The whole front line of that side fell, and the player has not been told.</summary>
    bool HasUnseenTeamWipeout(FrontLineAffiliation affiliation);
    void SetTeamWipeoutSeen(FrontLineAffiliation affiliation);

    // Attacks

    ICanStartGuildWarsBattle CanStartGuildWarsBattle(string? warZoneId, int zonePartIndex, int slotIndex);

    /// <returns>Somebody's attack on the line-up that still lasts.</returns>
    GuildWarActiveEncounterDto? GetActiveEncounter(string? warZoneId, int zonePartIndex, int slotIndex);
    bool SlotIsBeingAttacked(string? warZoneId, int zonePartIndex, int slotIndex);
    TimeSpan GetRemainingEncounterTime(GuildWarActiveEncounterDto encounter);

    /// <returns>-1 while it is not known.</returns>
    int GetGuildWarCurrencyPerUnitDefeat();
    PossibleReward? GetPossibleRewardForBattle(string? warZoneId, int zonePartIndex, int slotIndex);

    /// <summary>Takes the line-up for the player alone and pays.</summary>
    /// <param name="buffAbilityIds">What helps the defenders, as often as it does.</param>
    /// <param name="onFinish">Also gets when the battle has to be over.</param>
    void LoadBattle(
        string warZoneId, int zonePartIndex, int slotIndex, string guildWarId, List<string> buffAbilityIds, Action<IStartBattleResult, DateTime> onFinish);

    /// <summary>From here on the heroes are exhausted.</summary>
    void StartBattle(
        string warZoneId, int zonePartIndex, int slotIndex, string guildWarId, List<string> lineupUnitIds, TempBattleData battleData, string? machineOfWarUnitId);

    /// <param name="end">Its enemies are all defenders, in their order.</param>
    /// <returns>The server's answer, and the defenders after the battle.</returns>
    (Task<CompleteGuildWarsBattleGameEventResult> Answer, List<UnitModelWithHealth> Defenders, UnitModelWithHealth? MachineOfWar) CompleteBattle(
        string warZoneId, int zonePartIndex, int slotIndex, string guildWarId, BattleEnd end, Rarity rarityCap, bool isSurrender = false);

    /// <summary>What was paid is lost.</summary>
    void AbandonBattle(string? warZoneId, int zonePartIndex, int slotIndex, long battleId);

    // Marks on zones of the enemy. Each is only at one zone.

    List<GuildWarTargetDto> GetTargets();
    void MarkTarget(string zoneId, GuildWarTargetId targetId);
    void RemoveTarget(GuildWarTargetId targetId);
    void MarkTargetLocally(GuildWarTeamDto teamData, string zoneId, GuildWarTargetId targetId);
    void RemoveTargetLocally(GuildWarTeamDto teamData, GuildWarTargetId targetId);
    void RemoveTargetLocally(GuildWarTeamDto teamData, string zoneId);

    // What others do

    GuildWarActiveEncounterDto? CreateActiveEncounter(
        string? warZoneId, int zonePartIndex, int slotIndex, long battleId, string? userId, long createdOn);
    void ClearActiveEncounter(string? warZoneId, int zonePartIndex, int slotIndex, long battleId, string? forUserId);
    void SetTotalTeamAttemptsLeft(string? sourceUserId, int totalTeamAttemptsLeft);
    void SetAttemptNumberOnWarZoneSlot(string? warZoneId, int zonePartIndex, int slotIndex, int attemptNumber);
    void AddAttemptNumberOnWarZoneSlot(string? warZoneId, int zonePartIndex, int slotIndex);
    void AddUnitsLotsOnWarZoneSlot(string? warZoneId, int zonePartIndex, int slotIndex, int unitsLost);
    void SetParticipated(bool participated);

    /// <param name="enemyHealth">One for each defender, in their order.</param>
    /// <returns>None when there is no such line-up, or the list does not fit it; then nothing changes.</returns>
    GuildWarDefenceResult? UpdateEnemyHealth(List<BattleEndHealthDto>? enemyHealth, string? warZoneId, int zonePartIndex, int slotIndex, string? userId);

    void IncreaseAttemptDebuffCounter(string? warZoneId, int zonePartIndex, int slotIndex);

    /// <summary>Weakens who survived an attack.</summary>
    /// <param name="onlyApplyMaxHealth">What they have left is known already.</param>
    List<AttemptDebuffUnitInfo> ReduceHpUsingAttemptDebuff(string? warZoneId, int zonePartIndex, int slotIndex, bool onlyApplyMaxHealth);

    /// <inheritdoc cref="ReduceHpUsingAttemptDebuff"/>
    List<AttemptDebuffUnitInfo> ReduceHpUsingAttemptDebuffAndIncreaseCounter(string? warZoneId, int zonePartIndex, int slotIndex, bool onlyApplyMaxHealth);

    /// <returns>Whether one of them was hidden.</returns>
    bool RevealZones(List<WarZoneDto>? revealedZones);

    /// <summary>Scores never fall.</summary>
    void SetScoreForUsersTeam(string? userId, int newScore);

    // What the war's log tells at once

    void AddBattleFinishedActivityLogLocally(
        BattleFinishedGuildWarActivityLogEntryDto entry, List<BattleEndHealthDto>? enemyHealth, string? zoneVisualId, bool abandoned);
    void AddZoneDestroyedActivityLogLocally(ZoneDestroyedGuildWarActivityLogEntryDto entry, string? zoneVisualId);
    void AddWipeOutActivityLogLocally(WipeoutGuildWarActivityLogEntryDto entry);
    void AddMarkTargetActivityLogLocally(MarkTargetGuildWarActivityLogEntryDto entry, GuildWarTargetId targetId, string? zoneVisualId);
    void AddRemoveTargetActivityLogLocally(RemoveTargetGuildWarActivityLogEntryDto entry, GuildWarTargetId targetId);

    // For developers

    void Cheat_StartGuildWarsEvent(
        string guildId1, string guildId2, DateTime? start, DateTime? end, int? battlefieldLevel, bool autoOptIn, Action<string?>? onFinish);
    void Cheat_EndGuildWarsEvent();
    void Cheat_SetGuildWarsAttempts(int? attempts);

    /// <param name="units">None means all.</param>
    void Cheat_UnexhaustUnits(List<string>? units);
    void Cheat_RevealZones(FrontLineAffiliation affiliation);
    void Cheat_DefeatLineups(string warZoneId, int? zonePartIndex, List<int>? slotIndices);
    void Cheat_SetLineupsDefeatedLocally(string? warZoneId, int zonePartIndex, List<int> slotIndices);
}

/// <summary>What an attack left of a line-up.</summary>
/// <param name="IsFrontlineWiped">All of it had fallen, and it was set up again.</param>
public readonly record struct GuildWarDefenceResult(
    List<UnitModelWithHealth> Defenders, UnitModelWithHealth? MachineOfWar, bool IsZoneDefeated, bool IsFrontlineWiped, bool IsSlotDefeated)
{
    /// <summary>Only who still stands as before gets weaker from attack to attack.</summary>
    public bool HasAnythingFallen => IsZoneDefeated || IsFrontlineWiped || IsSlotDefeated;
}
