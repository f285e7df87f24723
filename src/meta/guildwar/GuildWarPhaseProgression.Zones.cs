/*
 * Changes the zones, slots and teams of the active module: encounters, counters, scores,
 * defenders' health, marks and log entries. Methods that take a user id work for either team, so
 * the same code can apply the player's own attack or somebody else's. The main path starts at
 * UpdateEnemyHealth, which writes the new health and passes a fallen zone to
 * HandleWarZoneDefeatLocally; that either sets up the whole front line again or takes away the
 * buffs the zone gave. Methods ending in Locally don't contact the server, whereas MarkTarget and
 * RemoveTarget change the state, tell the server and then save.
 */
using KalnCore;

namespace KalnMeta;

// What happens to zones and those who defend them, whoever did it
public sealed partial class GuildWarPhaseProgression
{
    /// <summary>
    /// Null when the zone is null or has no type, which callers take as having no picture to log.
    /// </summary>
    private WarZoneConfigDto? GetConfigOfZone(WarZoneDto? zone) => zone?.warZoneType is { } type ? GetWarZoneConfig(type) : null;

    // Attacks under way

    public TimeSpan GetRemainingEncounterTime(GuildWarActiveEncounterDto encounter)
    {
        // Without a config the time is zero, so GetActiveEncounter treats no slot as under attack.
        if (GetConfig() is not { } config) return TimeSpan.Zero;
        // With a lock of 15 minutes, an encounter created 10 minutes ago has 5 left; if the event
        // ends in 3, the result is 3. Past the lock the value turns negative, so callers must
        // compare with zero and not test for equality.
        TimeSpan locked = encounter.createdOn.ToDateTimeUtcFromUnixMs().AddMinutes(config.activeEncounterLockedMinutes) - _timeSource.GetServerTimeUtcAsDateTime();
        return locked < GetTimeLeft() ? locked : GetTimeLeft();
    }

    /// <summary>
    /// An encounter that has run out stays stored in its slot but counts as none here, so the slot
    /// can be attacked again without a clean-up.
    /// </summary>
    public GuildWarActiveEncounterDto? GetActiveEncounter(string? warZoneId, int zonePartIndex, int slotIndex) =>
        GetWarZoneSlot(warZoneId, zonePartIndex, slotIndex)?.activeEncounter is { } encounter && GetRemainingEncounterTime(encounter) > TimeSpan.Zero ? encounter : null;
    public bool SlotIsBeingAttacked(string? warZoneId, int zonePartIndex, int slotIndex) => GetActiveEncounter(warZoneId, zonePartIndex, slotIndex) != null;

    /// <summary>
    /// Replaces whatever encounter the slot holds, so callers check with GetActiveEncounter
    /// beforehand where that matters. The object returned is the stored one; null means that the
    /// slot wasn't found.
    /// </summary>
    public GuildWarActiveEncounterDto? CreateActiveEncounter(
        string? warZoneId, int zonePartIndex, int slotIndex, long battleId, string? userId, long createdOn) =>
        GetWarZoneSlot(warZoneId, zonePartIndex, slotIndex) is { } slot
            ? slot.activeEncounter = new() { userId = userId, createdOn = createdOn, battleId = battleId }
            : null;

    /// <summary>
    /// Clears the slot only for the battle that took it. The battle id decides; the user id is
    /// merely compared for the log.
    /// </summary>
    public void ClearActiveEncounter(string? warZoneId, int zonePartIndex, int slotIndex, long battleId, string? forUserId)
    {
        const string Problem = "Error when clearing encounter for WarZoneSlot, ";
        if (GetWarZoneSlot(warZoneId, zonePartIndex, slotIndex) is not { } slot) return;
        string place = $"{warZoneId}, {zonePartIndex}, {slotIndex}";
        if (slot.activeEncounter is not { } encounter)
        {
            Warn($"{Problem}encounter already null: {place}");
            return;
        }
        // Another attack may have begun on the same line-up since.
        if (encounter.battleId != battleId)
        {
            Warn($"{Problem}battleId from battle not matching active encounter: {place} battleId from encounter: {encounter.battleId} battleId from battle: {battleId}");
            return;
        }
        // A different user is reported, but the battle ids agree, so the encounter is cleared all
        // the same.
        if (encounter.userId != forUserId)
        {
            Warn($"{Problem}current userId not matching active encounter: {place} userId from encounter: {encounter.userId} current userId {forUserId}");
        }
        slot.activeEncounter = null;
    }

    private void Warn(string message) => WarZoneFetcher.Warn(_logger, message);

    // Counters

    private void DeductToken()
    {
        // Takes the cost from the player and from the team's total together, so both displays
        // agree: with a cost of 1, 3 and 60 become 2 and 59.
        if (ActiveModule is not { } module) return;
        int cost = GetBattleStartCost().Amount;
        module.personalState.attemptsLeft -= cost;
        if (GetTeamData(FrontLineAffiliation.Friendly) is { } team) team.totalAttemptsLeft -= cost;
    }

    /// <summary>
    /// Takes the new total and not a difference, so applying the same event twice doesn't deduct
    /// twice.
    /// </summary>
    public void SetTotalTeamAttemptsLeft(string? sourceUserId, int totalTeamAttemptsLeft)
    {
        if (GetTeamForUser(sourceUserId) is { } team) team.totalAttemptsLeft = totalTeamAttemptsLeft;
        else Warn($"Failed getting team for user when deducting total tokens: {sourceUserId}");
    }

    /// <summary>
    /// Sets the number outright, so a repeated call changes nothing, unlike
    /// AddAttemptNumberOnWarZoneSlot, which adds one at each call.
    /// </summary>
    public void SetAttemptNumberOnWarZoneSlot(string? warZoneId, int zonePartIndex, int slotIndex, int attemptNumber)
    {
        if (GetWarZoneSlot(warZoneId, zonePartIndex, slotIndex) is { } slot) slot.attemptNumber = attemptNumber;
    }

    public void AddAttemptNumberOnWarZoneSlot(string? warZoneId, int zonePartIndex, int slotIndex)
    {
        if (GetWarZoneSlot(warZoneId, zonePartIndex, slotIndex) is { } slot) slot.attemptNumber++;
    }

    /// <summary>
    /// Adds to the losses so far: 3 on the slot and 2 more give 5.
    /// </summary>
    public void AddUnitsLotsOnWarZoneSlot(string? warZoneId, int zonePartIndex, int slotIndex, int unitsLost)
    {
        if (GetWarZoneSlot(warZoneId, zonePartIndex, slotIndex) is { } slot) slot.unitsLost += unitsLost;
    }

    public void SetParticipated(bool participated)
    {
        if (ActiveModule is { } module) module.personalState.participated = participated;
    }

    /// <summary>
    /// Finds the team through one of its members; a null or unknown user changes no score.
    /// </summary>
    public void SetScoreForUsersTeam(string? userId, int newScore)
    {
        if (GetTeamForUser(userId) is { } team) SetScore(team, newScore);
        else Warn($"Failed setting score since guildWarTeam was null/not found for userId: {userId}");
    }

    private void SetTeamScore(FrontLineAffiliation team, int newScore)
    {
        if (GetTeamData(team) is { } data) SetScore(data, newScore);
        else _logger.Log($"Failed getting teamData for team:{team} when setting score", LogTopic.GuildWars, LogLevel.Error);
    }

    /// <summary>Events may arrive late or twice, so the score never falls.</summary>
    private static void SetScore(GuildWarTeamDto team, int newScore) => team.currentScore = Math.Max(team.currentScore, newScore);

    // Defeat

    public GuildWarDefenceResult? UpdateEnemyHealth(List<BattleEndHealthDto>? enemyHealth, string? warZoneId, int zonePartIndex, int slotIndex, string? userId)
    {
        // Applies the health after a battle and everything that follows from it. Null tells the
        // caller that nothing was changed, either because the place is unknown or because the list
        // is too short.
        if (GetWarZone(warZoneId) is not { } zone || zone.GetWarZoneSlot(zonePartIndex, slotIndex) is not { } slot) return null;
        List<DefendingUnitDto> units = slot.defendingUnits ?? [];
        // The list names the defenders only by their order, so one with too few entries can't be used.
        if (enemyHealth == null || enemyHealth.Count < units.Count)
        {
            Warn($"Got the health of {enemyHealth?.Count ?? 0} instead of {units.Count} defenders: {warZoneId}, {zonePartIndex}, {slotIndex}");
            return null;
        }
        // Entry i belongs to defender i. Entries beyond the number of defenders are ignored.
        for (int i = 0; i < units.Count; i++) units[i].remainingHp = enemyHealth[i].remainingHP;
        // The models are built before a defeat is handled, because setting up the front line again
        // would change the units they are built from.
        List<UnitModelWithHealth> defenders = slot.GetLineUpModels(_unitProgression, out _);
        UnitModelWithHealth? machineOfWar = slot.GetMachineOfWarLineUpModel(_unitProgression, out _);
        // Evaluated from left to right: the defeat is handled only if the zone has fallen, and the
        // slot is asked last. After a reset its answer therefore describes what the reset left in
        // the slot.
        bool isZoneDefeated = zone.IsDefeated(), isFrontlineWiped = isZoneDefeated && HandleWarZoneDefeatLocally(zone), isSlotDefeated = slot.IsDefeated();
        if (isSlotDefeated) slot.defeatedByUserId = userId;
        return new(defenders, machineOfWar, isZoneDefeated, isFrontlineWiped, isSlotDefeated);
    }

    /// <returns>Whether the whole front line had fallen, which sets it up again.</returns>
    private bool HandleWarZoneDefeatLocally(WarZoneDto zone)
    {
        // Neither the reset nor the buffs can be worked out without the config, so the zone stays
        // fallen and no wipe-out is reported.
        if (GetConfig() is not { } config) return false;
        _logger.Log($"Handle warzone defeat locally for warZone: {zone.zoneId}", LogTopic.GuildWars, LogLevel.Info);
        if (GetDefendingFrontlineForWarZoneId(zone.zoneId) is not var (frontline, teamIndex) || GetTeamData(teamIndex) is not { } owner)
        {
            _logger.Log($"Could not get defending frontline for warZoneId: {zone.zoneId}", LogTopic.GuildWars, LogLevel.Error);
            return false;
        }
        // Marks are kept with the team they point at, so those on this zone are removed from its
        // owner, the defending team.
        RemoveTargetLocally(owner, zone.zoneId ?? "");
        if (frontline.IsDefeated())
        {
            DefendingFrontlineResetter.ResetDefendingFrontline(frontline, GetAffiliationForZone(zone), config, _logger);
            // HasUnseenTeamWipeout compares this count with the last one the player saw.
            owner.timesWiped++;
            return true;
        }
        // Reached only while part of the front line still stands; after a reset there would be no
        // lost buff to account for.
        List<WarZoneDto> weaker = GuildWarZoneBuffRemover.RemoveBuffsBecauseZoneWasDestroyed(config, frontline, zone.zoneId ?? "", _logger);
        _logger.Log("Applying health buffs to zones which were affected by buff removal.", LogTopic.GuildWars, LogLevel.Info);
        // Health depends on the buffs, so it is worked out again for the zones that lost one.
        // Fallen zones and, through ignoreDefeatedSlots, fallen line-ups are left out.
        foreach (WarZoneDto affected in weaker.Where(affected => !affected.IsDefeated()))
        {
            GuildWarHealthBuffCalculator.ApplyHealthBuffToZone(frontline, affected, config, _logger, ignoreDefeatedSlots: true);
        }
        return false;
    }

    /// <summary>
    /// The counter goes up even when the percentage is 0 and no health changes.
    /// </summary>
    public List<AttemptDebuffUnitInfo> ReduceHpUsingAttemptDebuffAndIncreaseCounter(string? warZoneId, int zonePartIndex, int slotIndex, bool onlyApplyMaxHealth)
    {
        IncreaseAttemptDebuffCounter(warZoneId, zonePartIndex, slotIndex);
        return ReduceHpUsingAttemptDebuff(warZoneId, zonePartIndex, slotIndex, onlyApplyMaxHealth);
    }

    public void IncreaseAttemptDebuffCounter(string? warZoneId, int zonePartIndex, int slotIndex) =>
        GetWarZoneSlot(warZoneId, zonePartIndex, slotIndex)?.IncreaseAttemptDebuffCounter();

    /// <summary>
    /// Lowers the health of a line-up that withstood an attack. The result has one entry for each
    /// defender in their order, including the fallen and unchanged ones. With onlyApplyMaxHealth
    /// the remaining health is left as it is.
    /// </summary>
    public List<AttemptDebuffUnitInfo> ReduceHpUsingAttemptDebuff(string? warZoneId, int zonePartIndex, int slotIndex, bool onlyApplyMaxHealth)
    {
        if (GetWarZoneSlot(warZoneId, zonePartIndex, slotIndex) is not { } slot) return [];
        int percent = GetAttemptDebuffPercentageOfCurrentBattlefieldLevel();
        // ConvertAll runs at once, so the units are already changed when the method returns. A
        // lazy query would change them only when somebody read the result.
        return (slot.defendingUnits ?? []).ConvertAll(unit =>
        {
            var (maxHealth, health) = (unit.maxHp, unit.remainingHp);
            // Fallen units must be skipped: Reduce never gives less than 1, so it would bring a
            // unit with 0 back to life.
            if (percent != 0 && !unit.IsDefeated())
            {
                // At 10 percent, 101 becomes (101 * 90 + 99) / 100 = 91, and a unit with 1 keeps
                // 1. The product is taken as a long because a large health times 100 could
                // overflow an int.
                if (!onlyApplyMaxHealth) unit.remainingHp = Reduce(health, percent);
                unit.maxHp = Reduce(maxHealth, percent);
            }
            // Made after the reduction, so the model is built from the new values while maxHealth
            // and health still hold the old ones.
            return new AttemptDebuffUnitInfo(unit.CreateUnitModelWithHealth(_unitProgression), maxHealth, unit.maxHp, health, unit.remainingHp);
        });

        // Rounded up, so that no unit dies of it.
        static int Reduce(int health, int percent) => (int)Math.Max(1, ((long)health * (100 - percent) + 99) / 100);
    }

    /// <summary>
    /// Tells whether at least one zone was newly revealed; a null list counts as empty.
    /// </summary>
    public bool RevealZones(List<WarZoneDto>? revealedZones)
    {
        bool isAnyNew = false;
        foreach (WarZoneDto revealed in revealedZones ?? [])
        {
            _logger.Log($"Revealing zone: {revealed.zoneId}", LogTopic.GuildWars, LogLevel.Info);
            // Zones that are unknown or already revealed are passed over. A repeated event thus
            // can't overwrite health that has changed since the first one.
            if (GetWarZone(revealed.zoneId) is not { revealed: false } zone) continue;
            (zone.revealed, zone.zonePart1, zone.zonePart2, zone.warZoneType, zone.activeZoneBuffs) =
                (true, revealed.zonePart1, revealed.zonePart2, revealed.warZoneType, revealed.activeZoneBuffs);
            isAnyNew = true;
        }
        return isAnyNew;
    }

    // Marks

    public List<GuildWarTargetDto> GetTargets() => GetTeamData(FrontLineAffiliation.Enemy)?.targets ?? [];

    /// <summary>
    /// Puts a mark on an enemy zone. The same mark on the same zone is refused, while a mark that
    /// sits on another zone moves here.
    /// </summary>
    public void MarkTarget(string zoneId, GuildWarTargetId targetId)
    {
        if (ActiveModule is not { } module || GetTeamData(FrontLineAffiliation.Enemy) is not { } enemies)
        {
            Warn("Trying to mark a target but no friendly team found");
            return;
        }
        if (GetTargets().Exists(target => target.zoneId == zoneId && target.targetId == targetId))
        {
            Warn("Trying to mark a zone which already has that target");
            return;
        }
        MarkTargetLocally(enemies, zoneId, targetId);
        // The zone's picture id may be null, and the entry is logged even so.
        AddMarkTargetActivityLogLocally(CreateOwnEntry<MarkTargetGuildWarActivityLogEntryDto>(), targetId, GetConfigOfZone(GetWarZone(zoneId))?.visualId);
        _gameEventService.MarkGuildWarTarget(module.uuid.GetStringValue() ?? "", zoneId, targetId);
        SaveAndNotify();
    }

    public void RemoveTarget(GuildWarTargetId targetId)
    {
        if (ActiveModule is not { } module || GetTeamData(FrontLineAffiliation.Enemy) is not { } enemies)
        {
            Warn("Trying to remove a target but no friendly team found");
            return;
        }
        if (!GetTargets().Exists(target => target.targetId == targetId))
        {
            Warn("Trying to remove a target which doesn't exist");
            return;
        }
        // Removes the mark locally first, then tells the server; unlike marking, it adds nothing
        // to the log.
        RemoveTargetLocally(enemies, targetId);
        _gameEventService.RemoveGuildWarTarget(module.uuid.GetStringValue() ?? "", targetId);
        SaveAndNotify();
    }

    public void MarkTargetLocally(GuildWarTeamDto teamData, string zoneId, GuildWarTargetId targetId)
    {
        // Keeps a target id on one zone at a time: if it was on z1, marking z2 with it leaves z2
        // alone. A zone may still carry several different ids.
        RemoveTargetLocally(teamData, targetId);
        (teamData.targets ??= []).Add(new() { zoneId = zoneId, targetId = targetId });
    }

    public void RemoveTargetLocally(GuildWarTeamDto teamData, GuildWarTargetId targetId) => teamData.targets?.RemoveAll(target => target.targetId == targetId);
    /// <summary>
    /// Removes all marks of a zone whatever their ids, as is needed when it falls, while the
    /// overload above lifts a single id. A null list has nothing to remove.
    /// </summary>
    public void RemoveTargetLocally(GuildWarTeamDto teamData, string zoneId) => teamData.targets?.RemoveAll(target => target.zoneId == zoneId);

    // The log

    private T CreateOwnEntry<T>() where T : AGuildWarActivityLogEntryDto, new() => AGuildWarActivityLogEntryDtoExtensions.CreateActivityLogEntryDto<T>(LoginUserId);

    public void AddBattleFinishedActivityLogLocally(
        BattleFinishedGuildWarActivityLogEntryDto entry, List<BattleEndHealthDto>? enemyHealth, string? zoneVisualId, bool abandoned)
    {
        (entry.zone, entry.abandoned) = (new() { visualId = zoneVisualId }, abandoned);
        // Without a health list the entry keeps the defender it already has.
        if (enemyHealth != null) entry.defender = new(enemyHealth);
        AddUsersLog(entry);
    }

    public void AddZoneDestroyedActivityLogLocally(ZoneDestroyedGuildWarActivityLogEntryDto entry, string? zoneVisualId)
    {
        entry.zone = new() { visualId = zoneVisualId };
        AddUsersLog(entry);
    }

    public void AddWipeOutActivityLogLocally(WipeoutGuildWarActivityLogEntryDto entry) => AddUsersLog(entry);

    public void AddMarkTargetActivityLogLocally(MarkTargetGuildWarActivityLogEntryDto entry, GuildWarTargetId targetId, string? zoneVisualId)
    {
        (entry.targetId, entry.zone) = (targetId, new() { visualId = zoneVisualId });
        AddUsersLog(entry);
    }

    /// <summary>Removed marks are not shown in the log.</summary>
    public void AddRemoveTargetActivityLogLocally(RemoveTargetGuildWarActivityLogEntryDto entry, GuildWarTargetId targetId) { }

    private void AddUsersLog(AGuildWarActivityLogEntryDto entry)
    {
        // The team comes from the entry's own userId, which must be set before this call; a user
        // in neither team gives 0.
        entry.teamIndex = GetTeamIndex(entry.userId);
        AddActivityLogLocally(entry);
    }
}
