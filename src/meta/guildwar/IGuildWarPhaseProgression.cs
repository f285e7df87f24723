using KalnBattle;

namespace KalnMeta;

/// <summary>The phase in which guilds fight. Methods that end in "Locally" change only the data in the game. Unless they say otherwise, the caller saves it and tells the listeners.</summary>
public interface IGuildWarPhaseProgression : IGuildWarsSharedState
{
    bool IsGuildWarActive();
    string? GetGuildWarIdEvenIfItHasntStartedYet();

    /// <summary>The number of the last event of the war's channel that was handled.</summary>
    long? GetLastGuildWarChannelSequence();
    void SetLastGuildWarChannelSequence(long sequence);
    void OnWarPhaseCheatRemoved(LiveEventId liveEventId);

    // Who fights

    GuildWarGuildDataDto? GetTeamGuildData(FrontLineAffiliation team);

    /// <summary>The front line to which a zone belongs, and the number of its side.</summary>
    (DefendingFrontlineDto Frontline, int TeamIndex)? GetDefendingFrontlineForWarZoneId(string? warZoneId);

    /// <summary>The side to which a zone belongs.</summary>
    FrontLineAffiliation GetAffiliationForZone(WarZoneDto zone);
    GuildWarTeamDto? GetTeamForUser(string? userId);

    /// <returns>The side, 1 or 2; 0 for neither.</returns>
    int GetTeamIndex(string? userId);
    List<GuildMemberDto> GetBothTeamsGuildMembers();
    GuildMemberDto? GetOccupyingGuildMember(string? warZoneId, int zonePartIndex);

    // The player

    bool IsEnlisted();
    bool HasParticipated();
    bool IsAutoOptedIn();
    void SetAutoOptedIn(bool autoOptIn);

    /// <summary>How many battles a member has to fight in order to be enlisted for the next war automatically.</summary>
    int? GetAttemptsUsedToAutoOptIn();
    bool FulfilsAutoOptInRequirements();
    bool HasEnoughAttemptsForAttack();
    ResourceAmount GetBattleStartCost();

    /// <summary>The heroes who have attacked in this war.</summary>
    List<string> GetExhaustedUnits();

    /// <param name="battleAddress">The zone and place to be attacked, which limits the rarity of the heroes. All contains the units without that limit.</param>
    (List<IUnitModel> Usable, List<IUnitModel> Exhausted, Dictionary<string, IUnitModel> All) GetUsableAndExhaustedUnits(
        bool includeMachinesOfWar, (string? WarZoneId, int SlotIndex)? battleAddress = null);

    /// <summary>Whether the whole front line of a side has fallen and the player has not been told.</summary>
    bool HasUnseenTeamWipeout(FrontLineAffiliation affiliation);
    void SetTeamWipeoutSeen(FrontLineAffiliation affiliation);

    // Attacks

    ICanStartGuildWarsBattle CanStartGuildWarsBattle(string? warZoneId, int zonePartIndex, int slotIndex);

    /// <returns>The attack on a line-up that is going on, if any.</returns>
    GuildWarActiveEncounterDto? GetActiveEncounter(string? warZoneId, int zonePartIndex, int slotIndex);
    bool SlotIsBeingAttacked(string? warZoneId, int zonePartIndex, int slotIndex);
    TimeSpan GetRemainingEncounterTime(GuildWarActiveEncounterDto encounter);

    /// <returns>-1 while it is unknown.</returns>
    int GetGuildWarCurrencyPerUnitDefeat();
    PossibleReward? GetPossibleRewardForBattle(string? warZoneId, int zonePartIndex, int slotIndex);

    /// <summary>Reserves the line-up for the player and pays for the attack.</summary>
    /// <param name="buffAbilityIds">The abilities that help the defenders, each as often as it applies.</param>
    /// <param name="onFinish">Is told the result, and the time at which the battle has to be over.</param>
    void LoadBattle(
        string warZoneId, int zonePartIndex, int slotIndex, string guildWarId, List<string> buffAbilityIds, Action<IStartBattleResult, DateTime> onFinish);

    /// <summary>Starts the battle; from now on its heroes can't attack again.</summary>
    void StartBattle(
        string warZoneId, int zonePartIndex, int slotIndex, string guildWarId, List<string> lineupUnitIds, TempBattleData battleData, string? machineOfWarUnitId);

    /// <param name="end">The result. Its enemies are all defenders in their order.</param>
    /// <returns>The server's answer, and the defenders after the battle.</returns>
    (Task<CompleteGuildWarsBattleGameEventResult> Answer, List<UnitModelWithHealth> Defenders, UnitModelWithHealth? MachineOfWar) CompleteBattle(
        string warZoneId, int zonePartIndex, int slotIndex, string guildWarId, BattleEnd end, Rarity rarityCap, bool isSurrender = false);

    /// <summary>Gives the attack up. What it has cost is lost.</summary>
    void AbandonBattle(string? warZoneId, int zonePartIndex, int slotIndex, long battleId);

    // Marks on zones of the enemy. Each is only at one zone.

    List<GuildWarTargetDto> GetTargets();
    void MarkTarget(string zoneId, GuildWarTargetId targetId);
    void RemoveTarget(GuildWarTargetId targetId);
    void MarkTargetLocally(GuildWarTeamDto teamData, string zoneId, GuildWarTargetId targetId);
    void RemoveTargetLocally(GuildWarTeamDto teamData, GuildWarTargetId targetId);
    void RemoveTargetLocally(GuildWarTeamDto teamData, string zoneId);

    // Changes of the war, by the player or by others

    GuildWarActiveEncounterDto? CreateActiveEncounter(
        string? warZoneId, int zonePartIndex, int slotIndex, long battleId, string? userId, long createdOn);
    void ClearActiveEncounter(string? warZoneId, int zonePartIndex, int slotIndex, long battleId, string? forUserId);
    void SetTotalTeamAttemptsLeft(string? sourceUserId, int totalTeamAttemptsLeft);
    void SetAttemptNumberOnWarZoneSlot(string? warZoneId, int zonePartIndex, int slotIndex, int attemptNumber);
    void AddAttemptNumberOnWarZoneSlot(string? warZoneId, int zonePartIndex, int slotIndex);
    void AddUnitsLotsOnWarZoneSlot(string? warZoneId, int zonePartIndex, int slotIndex, int unitsLost);
    void SetParticipated(bool participated);

    /// <param name="enemyHealth">The health of each defender, in their order.</param>
    /// <returns>Null when the line-up does not exist or the list does not fit it; then nothing changes.</returns>
    GuildWarDefenceResult? UpdateEnemyHealth(List<BattleEndHealthDto>? enemyHealth, string? warZoneId, int zonePartIndex, int slotIndex, string? userId);

    void IncreaseAttemptDebuffCounter(string? warZoneId, int zonePartIndex, int slotIndex);

    /// <summary>Weakens the defenders who have survived an attack.</summary>
    /// <param name="onlyApplyMaxHealth">Whether only the maximum is reduced, because the health that is left is already known.</param>
    List<AttemptDebuffUnitInfo> ReduceHpUsingAttemptDebuff(string? warZoneId, int zonePartIndex, int slotIndex, bool onlyApplyMaxHealth);

    /// <inheritdoc cref="ReduceHpUsingAttemptDebuff"/>
    List<AttemptDebuffUnitInfo> ReduceHpUsingAttemptDebuffAndIncreaseCounter(string? warZoneId, int zonePartIndex, int slotIndex, bool onlyApplyMaxHealth);

    /// <returns>Whether one of the zones was hidden.</returns>
    bool RevealZones(List<WarZoneDto>? revealedZones);

    /// <summary>Sets a side's score, unless it would fall.</summary>
    void SetScoreForUsersTeam(string? userId, int newScore);

    // New entries for the activity log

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

    /// <param name="units">The heroes who can attack again; null for all.</param>
    void Cheat_UnexhaustUnits(List<string>? units);
    void Cheat_RevealZones(FrontLineAffiliation affiliation);
    void Cheat_DefeatLineups(string warZoneId, int? zonePartIndex, List<int>? slotIndices);
    void Cheat_SetLineupsDefeatedLocally(string? warZoneId, int zonePartIndex, List<int> slotIndices);
}

/// <summary>What is left of a line-up after an attack.</summary>
/// <param name="IsFrontlineWiped">Whether the whole front line had fallen and was set up again.</param>
public readonly record struct GuildWarDefenceResult(
    List<UnitModelWithHealth> Defenders, UnitModelWithHealth? MachineOfWar, bool IsZoneDefeated, bool IsFrontlineWiped, bool IsSlotDefeated)
{
    /// <summary>Whether something has fallen. Only line-ups that are still standing are weakened from attack to attack.</summary>
    public bool HasAnythingFallen => IsZoneDefeated || IsFrontlineWiped || IsSlotDefeated;
}
