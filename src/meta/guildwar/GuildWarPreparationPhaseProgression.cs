/*
 * Handles the phase in which a guild places its defenders on the zones of its own frontline,
 * before there is an enemy side. Claiming, leaving, swapping zones and setting line-ups each send
 * a request through _gameEventService and change the active module's team through the methods
 * ending in "Locally". Of these four, only claiming waits for the server's answer before it
 * touches the local data. The local methods for zones and players do not call SaveAndNotify
 * themselves, so the player actions do it as their last step. Buffs depend on the zones, which is
 * why new defenders are followed by a new health calculation.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <inheritdoc cref="IGuildWarPreparationPhaseProgression"/>
public sealed class GuildWarPreparationPhaseProgression(
    ILiveEventsProgression liveEventsProgression, MetaServices services, IFeatureUnlocker featureUnlocker, IGuildProgression guildProgression,
    IUnitProgression unitProgression, IProductProgression productProgression)
    : GuildWarSharedProgression<GuildWarsPreparationEventModuleData>(
        liveEventsProgression, services, featureUnlocker, guildProgression, unitProgression, productProgression), IGuildWarPreparationPhaseProgression
{
    /// <summary>
    /// ClaimWarZone compares the server's error code with this one to tell a part that is already
    /// taken from all other failures.
    /// </summary>
    private const string GuildWarPrepPartOccupiedError = "GUILD_WAR_PREP_PART_OCCUPIED";

    /// <summary>
    /// Raised by OnBattlefieldUpdated once the fetched team and its lastGuildWarEventId are stored,
    /// but before the log entry is added and the data saved.
    /// </summary>
    public event Action? OnChannelSequenceUpdated;

    /// <summary>
    /// Yields one team or none, so code that loops over the teams needs no special case for the
    /// missing enemy.
    /// </summary>
    protected override IEnumerable<GuildWarTeamDto> Teams => ActiveModule?.team is { } team ? [team] : [];
    private DefendingFrontlineDto? Frontline => ActiveModule?.team?.defendingFrontline;

    public bool IsPreparationPhaseActive() => IsLiveEventActive();
    public string? GetGuildWarPrepId() => GetGuildWarId();
    /// <summary>
    /// Reads VisibleModule, where the zone methods of this class depend on ActiveModule. The id can
    /// therefore be there while those methods still do nothing.
    /// </summary>
    public string? GetGuildWarPrepIdEvenIfItHasntStartedYet() => VisibleModule?.uuid.GetStringValue();
    public long? GetLastGuildWarPrepChannelSequence() => GetSequence(VisibleModule);
    public void SetLastGuildWarPrepChannelSequence(long sequence) => SetSequence(VisibleModule, sequence);
    public void OnPreparationPhaseCheatRemoved(LiveEventId liveEventId) => RemoveLiveEvent(liveEventId);

    /// <summary>After joining a guild its events are fetched, because its war may be in another phase.</summary>
    protected override void HandleGuildJoined() => _liveEventsProgression.FetchAllLiveEvents();

    /// <summary>In this phase no attempts have been used.</summary>
    public override int GetAttemptsLeft() => GetMaxAttempts();
    /// <summary>
    /// Null rather than zero, because no member has a score in this phase.
    /// </summary>
    protected override int? GetScore(GuildWarMemberStatusDto member) => null;

    /// <summary>While there is only one side, it has the number 1.</summary>
    public override int GetTeamIndex(FrontLineAffiliation team) => ActiveModule?.personalState.teamIndex == 0 ? 1 : base.GetTeamIndex(team);
    /// <summary>
    /// Asking for the enemy team gives null without a log entry, unlike asking for an enemy zone,
    /// which logs an error in IsThere.
    /// </summary>
    public override GuildWarTeamDto? GetTeamData(FrontLineAffiliation team) => team == FrontLineAffiliation.Friendly ? ActiveModule?.team : null;

    // Zones

    public override (WarZoneDto WarZone, int PartIndex, int FlatIndex)? GetWarZone(FrontLineAffiliation affiliation, string? userId) =>
        IsThere(affiliation) && Frontline is { } frontline ? WarZoneFetcher.GetWarZoneByUserId(frontline, userId, _logger) : null;

    /// <summary>Defenders of the player get their present strength.</summary>
    public override WarZoneDto? GetWarZone(FrontLineAffiliation team, int index)
    {
        // IsThere comes first, so a request for the enemy side logs an error and never reaches the
        // base lookup.
        if (!IsThere(team) || base.GetWarZone(team, index) is not { } zone) return null;
        foreach (ZonePartDto part in zone.GetParts().Where(part => part.IsOccupied() && part.occupiedByUserId == LoginUserId))
        {
            for (int slot = 0; slot < part.warZoneSlots?.Count; slot++)
            {
                // A slot without a list gets an empty one here, which only makes the loop below
                // run zero times; the slot itself stays unchanged.
                List<DefendingUnitDto> units = part.warZoneSlots[slot].defendingUnits ?? [];
                for (int i = 0; i < units.Count; i++)
                {
                    // Replaces the entry in the slot's own list, so the zone object from the base
                    // lookup is changed, not a copy of it. NPCs are left as they are, and a unit
                    // without an id keeps its old entry.
                    if (!units[i].isNpc) units[i] = GetDefendingUnit(units[i].unitInfo.id, zone, slot) ?? units[i];
                }
            }
        }
        return zone;
    }

    /// <summary>
    /// Guards the zone lookups and also writes the error to the log, so call it only where an enemy
    /// request is really a mistake.
    /// </summary>
    private bool IsThere(FrontLineAffiliation affiliation)
    {
        if (affiliation == FrontLineAffiliation.Friendly) return true;
        _logger.Log("Trying to get warzone for enemy affiliation in preparation phase. This is no enemy yet.", LogTopic.GuildWars, LogLevel.Error);
        return false;
    }

    public ZonePartDto? FindMyZonePart() => Frontline.GetWarZonePartByUserId(LoginUserId);

    // Defenders

    public UnitModelWithHealth GetGuildWarUnit(IUnitModel unitModel, bool isNpc, string? warZoneId)
    {
        int health = unitModel.GetStats().Health, buffed = 0;
        if (Frontline is { } frontline && frontline.GetWarZone(warZoneId) is { } zone)
        {
            // The unit's own health goes in for all three health arguments, and only the resulting
            // MaxHealth is used. Without a config there are no buffs to work out, so the plain
            // health is taken.
            buffed = GetConfig() is { } config ? GuildWarHealthBuffCalculator.GetUnitHealth(health, health, health, config, zone, frontline, _logger).MaxHealth : health;
        }
        return new(unitModel, buffed, isNpc);
    }

    /// <summary>
    /// Goes from the zone to its type, from there to the tier config and on to the NPC's id. If one
    /// of these is missing the result is null, and callers must then manage without a filler unit.
    /// </summary>
    public UnitModelWithHealth? GetDefaultNpc(string? warZoneId) => GetTier(Frontline.GetWarZone(warZoneId)) is { npcUnitId: { } npcUnitId }
        ? GetGuildWarUnit(_unitProgression.GetUnitOfAnyKind(npcUnitId, stripLevel: true), isNpc: true, warZoneId)
        : null;

    private BattlefieldZoneTierConfigDto? GetTier(WarZoneDto? zone) => zone?.warZoneType is { } type ? GetZoneConfig(type) : null;

    /// <returns>Null without a unit.</returns>
    private DefendingUnitDto? GetDefendingUnit(string? unitId, WarZoneDto zone, int slotIndex)
    {
        // Line-ups store an NPC's place as a null id, so an empty id is an expected input. Callers
        // put an NPC or the old unit in its place.
        if (string.IsNullOrEmpty(unitId)) return null;
        IUnitModel unit = _unitProgression.GetUnit(unitId);
        // The rarity cap depends on the slot as well as the zone's tier, so the same unit can be
        // capped differently in two slots. The cap must be applied before the health is worked
        // out, because GetGuildWarUnit reads the stats of the model it is given.
        if (GetTier(zone) is { } tier) unit = new UnitModelCappedAtProgressionIndex(_unitProgression, unit, tier.GetRarityCap(slotIndex));
        return GetGuildWarUnit(unit, isNpc: false, zone.zoneId).ToDefendingUnitDto();
    }

    private void ApplyHealthBuffs(WarZoneDto? zone, ZonePartDto part)
    {
        // Buffs need the zone, the config and the whole frontline. If one is missing, the part
        // keeps the health values it has.
        if (zone == null || GetConfig() is not { } config || Frontline is not { } frontline) return;
        GuildWarHealthBuffCalculator.ApplyHealthBuffToZonePart(frontline, part, config, zone, _logger, ignoreDefeatedSlots: false);
    }

    // The player's own part

    public void ClaimWarZone(string warZoneId, int partIndex, Action<ClaimWarZoneResult> onFinished)
    {
        // Without an active module no request is sent, and the callback runs before this method
        // returns.
        if (ActiveModule is not { } module)
        {
            onFinished(ClaimWarZoneResult.Other);
            return;
        }
        // Whether the part is still free is decided by the server, since another member may have
        // taken it. Nothing local changes until the answer has come without an error.
        _gameEventService.OccupyGuildWarZonePart(module.uuid.GetStringValue() ?? "", warZoneId, partIndex, error =>
        {
            if (error != null)
            {
                onFinished(error.errorCode == GuildWarPrepPartOccupiedError ? ClaimWarZoneResult.Occupied : ClaimWarZoneResult.Other);
                return;
            }
            // Line-ups are built only now, from the personal state of the module that was active
            // when the request was sent.
            var (lineups, machines) = GetPreviousLineups(module.personalState, warZoneId);
            ClaimWarZoneLocally(warZoneId, partIndex, LoginUserId, lineups, machines);
            AddPlayerClaimedZoneActivityLogLocally(
                AGuildWarActivityLogEntryDtoExtensions.CreateActivityLogEntryDto<PlayerClaimedZoneGuildWarActivityLogEntryDto>(LoginUserId), warZoneId);
            // The caller hears of the success after the zone and the log have changed, but before
            // SaveAndNotify runs.
            onFinished(ClaimWarZoneResult.Success);
            SaveAndNotify();
        });
    }

    /// <summary>The line-ups that the player chose last time, with the present strength of their units.</summary>
    private (List<List<DefendingUnitDto>> Lineups, List<DefendingUnitDto?> Machines) GetPreviousLineups(GuildWarPersonalStateDto state, string warZoneId)
    {
        // Without the zone there is no tier to cap by, so both lists are empty.
        // ClaimWarZoneLocally then sets only the occupant.
        if (Frontline.GetWarZone(warZoneId) is not { } zone) return ([], []);
        DefendingUnitDto? npc = GetDefaultNpc(warZoneId)?.ToDefendingUnitDto();
        // A null id becomes a copy of the zone's NPC: [A, null, B] gives [A, NPC, B]. If the zone
        // has no default NPC, OfType drops the gap and the result is [A, B]. Machines of war get
        // no filler, so a null there stays null and keeps its place.
        return (
            [.. (state.previousLineups ?? []).Select((ids, slot) => ids.Select(id => GetDefendingUnit(id, zone, slot) ?? Copy(npc)).OfType<DefendingUnitDto>().ToList())],
            [.. (state.previousMachineOfWarLineups ?? []).Select((id, slot) => GetDefendingUnit(id, zone, slot))]);
    }

    /// <summary>
    /// Gives each place its own object, so that a change to the health of one NPC does not reach
    /// the others. The unitInfo object is still shared between the copies.
    /// </summary>
    private static DefendingUnitDto? Copy(DefendingUnitDto? unit) =>
        unit == null ? null : new() { unitInfo = unit.unitInfo, maxHp = unit.maxHp, remainingHp = unit.remainingHp, power = unit.power, isNpc = unit.isNpc };

    public void LeaveWarZone()
    {
        // The zone must be looked up before the player leaves, because the search goes by
        // occupant; its id is needed afterwards for the log entry.
        if (GetGuildWarPrepId() is not { } prepId || GetMyWarZone() is not var (zone, _, _)) return;
        _gameEventService.LeaveGuildWarZonePart(prepId);
        // Runs without waiting for an answer to the request above.
        LeaveWarZoneLocally(LoginUserId);
        AddPlayerLeftZoneActivityLogLocally(
            AGuildWarActivityLogEntryDtoExtensions.CreateActivityLogEntryDto<PlayerLeftZoneGuildWarActivityLogEntryDto>(LoginUserId), zone.zoneId);
        SaveAndNotify();
    }

    public void SetDefensiveLineUps(List<List<UnitModelWithHealth>> lineupModels, List<UnitModelWithHealth?> machineOfWarLineupModels)
    {
        // Line-ups can be set only by a player who already holds a part in the active module.
        if (ActiveModule is not { } module || FindMyZonePart() == null || GetMyWarZone() == null) return;
        SetDefensiveLineupsLocally(
            LoginUserId, lineupModels.ConvertAll(lineup => lineup.ConvertAll(unit => unit.ToDefendingUnitDto())),
            machineOfWarLineupModels.ConvertAll(machine => machine?.ToDefendingUnitDto()));
        // NPCs are written as null so that places keep their index: [A, NPC, B] becomes [A, null,
        // B]. GetPreviousLineups turns the null back into an NPC at the next claim, perhaps a
        // different one if that zone has another tier.
        List<List<string?>> lineups = lineupModels.ConvertAll(lineup => lineup.ConvertAll(unit => unit.IsNpc ? null : unit.UnitModel.Id));
        List<string?> machines = machineOfWarLineupModels.ConvertAll(machine => machine?.UnitModel.Id);
        (module.personalState.previousLineups, module.personalState.previousMachineOfWarLineups) = (lineups, machines);
        // The lists sent here are the same objects that were just stored as the previous line-ups.
        _gameEventService.SetDefensiveLineups(module.uuid.GetStringValue() ?? "", lineups, machines);
        SaveAndNotify();
    }

    // Planning

    public void SwapWarZones(string warZoneId1, string warZoneId2)
    {
        // Without an active preparation neither the request nor the local swap happens, so the two
        // stay in step.
        if (GetGuildWarPrepId() is not { } prepId) return;
        _gameEventService.SwapGuildWarZones(prepId, warZoneId1, warZoneId2);
        SwapWarZonesLocally(warZoneId1, warZoneId2);
        SaveAndNotify();
    }

    public void SwapPlayers(string warZoneId1, int warZonePartIndex1, string? userId1, string warZoneId2, int warZonePartIndex2, string? userId2)
    {
        // Only sends the request. Unlike the swap of zones, it leaves the local data alone;
        // SwapPlayersLocally makes that change when it is called.
        if (GetGuildWarPrepId() is not { Length: > 0 } prepId) return;
        _gameEventService.MoveGuildWarMember(prepId, warZoneId1, warZonePartIndex1, userId1, warZoneId2, warZonePartIndex2, userId2);
    }

    public void PickBattlefieldLevel(int battlefieldLevel)
    {
        if (GetGuildWarPrepId() is { } prepId) _gameEventService.PickBattlefieldLevel(prepId, battlefieldLevel);
    }

    // Changes of the local data

    public void ClaimWarZoneLocally(
        string? warZoneId, int partIndex, string? userId, List<List<DefendingUnitDto>>? previousUnits, List<DefendingUnitDto?>? previousMachineOfWarUnits)
    {
        WarZoneDto? zone = Frontline.GetWarZone(warZoneId);
        if (zone?.GetWarZonePart(partIndex) is not { } part) return;
        // The occupant is set before the line-ups are looked at, so a claim without earlier
        // line-ups still counts. In that case the defenders, machines and buffs of the part stay
        // as they were.
        part.occupiedByUserId = userId;
        if (previousUnits is not { Count: > 0 }) return;
        List<WarZoneSlotDto> slots = part.warZoneSlots ?? [];
        // Zip stops at the shorter list, so slots beyond the stored line-ups keep their defenders.
        foreach (var (slot, units) in slots.Zip(previousUnits))
        {
            // Bounded by both lists, so the slot never changes its size. Five stored units for a
            // slot with three places fill three, and two stored units leave the third place as it
            // was.
            for (int i = 0; i < units.Count && i < slot.defendingUnits?.Count; i++) slot.defendingUnits[i] = units[i];
        }
        foreach (var (slot, machine) in slots.Zip(previousMachineOfWarUnits ?? [])) slot.defendingMachineOfWar = machine;
        ApplyHealthBuffs(zone, part);
    }

    public void LeaveWarZoneLocally(string? userId)
    {
        // The part is found through its occupant, so this must run while occupiedByUserId is still
        // set. Without a default NPC the method stops here, and the part keeps both its defenders
        // and its occupant.
        if (GetWarZone(FrontLineAffiliation.Friendly, userId) is not var (zone, partIndex, _) || zone.GetWarZonePart(partIndex) is not { } part
            || GetDefaultNpc(zone.zoneId)?.ToDefendingUnitDto() is not { } npc) return;
        foreach (WarZoneSlotDto slot in part.warZoneSlots ?? [])
        {
            // Keeps the number of places and fills each with its own NPC copy. Copy cannot return
            // null here, because npc was checked above.
            slot.defendingUnits = slot.defendingUnits?.ConvertAll(_ => Copy(npc)!);
            slot.defendingMachineOfWar = null;
        }
        ApplyHealthBuffs(zone, part);
        part.occupiedByUserId = null;
    }

    public void SetDefensiveLineupsLocally(string? userId, List<List<DefendingUnitDto>>? defendingUnits, List<DefendingUnitDto?>? defendingMachineOfWarUnits)
    {
        if (GetWarZone(FrontLineAffiliation.Friendly, userId) is not var (zone, partIndex, _) || zone.GetWarZonePart(partIndex) is not { } part) return;
        for (int slot = 0; slot < part.warZoneSlots?.Count; slot++)
        {
            // Puts in the whole list, where a claim fills the places one by one. A slot without a
            // new line-up keeps its old units.
            if (defendingUnits?.ElementAtOrDefault(slot) is { } units) part.warZoneSlots[slot].defendingUnits = units;
            // Here a missing entry clears the machine. With line-ups and machines for two of three
            // slots, the third keeps its units but loses its machine.
            part.warZoneSlots[slot].defendingMachineOfWar = defendingMachineOfWarUnits?.ElementAtOrDefault(slot);
        }
        ApplyHealthBuffs(zone, part);
    }

    public void SwapWarZonesLocally(string? warZoneId1, string? warZoneId2)
    {
        if (Frontline is not { } frontline) return;
        // The swap stands even without a config; only the new calculation of buffs and full health
        // is then left out.
        WarZoneSwapper.SwapWarZones(frontline, warZoneId1, warZoneId2, _logger);
        // Zones give buffs to their neighbours, and these have changed.
        if (GetConfig() is { } config) DefendingFrontlineResetter.ReapplyAllBuffsAndSetFullHp(frontline, FrontLineAffiliation.Friendly, config, _logger);
    }

    public (string? UserId1, string? UserId2) SwapPlayersLocally(
        string? warZoneId1, int zonePartIndex1, ZonePartDto part1, string? warZoneId2, int zonePartIndex2, ZonePartDto part2)
    {
        // Without a frontline both returned ids are null.
        if (Frontline is not { } frontline) return default;
        var users = GuildWarPlayerSwapper.SwapPlayers(frontline, warZoneId1, zonePartIndex1, part1, warZoneId2, zonePartIndex2, part2, _logger);
        // Runs after the swap, so that the buffs are worked out for the units that now stand in
        // each part. Each part is paired with its own zone, since the two zones may give different
        // buffs.
        ApplyHealthBuffs(frontline.GetWarZone(warZoneId1), part1);
        ApplyHealthBuffs(frontline.GetWarZone(warZoneId2), part2);
        return users;
    }

    public void PlayerJoined(GuildMemberDto guildMember)
    {
        if (ActiveModule?.team?.guildWarGuildData is not { } guild) return;
        guild.members ??= [];
        // Checked by user id, so hearing of the same member twice adds only one entry.
        if (!guild.members.Exists(member => member.userId == guildMember.userId)) guild.members.Add(guildMember);
    }

    public void PlayerLeft(string? userId)
    {
        if (ActiveModule?.team is not { } team) return;
        // Frees the member's part first, if there is one. A member without a part is only taken
        // off the list below.
        LeaveWarZoneLocally(userId);
        team.guildWarGuildData?.members?.RemoveAll(member => member.userId == userId);
    }

    public void OnBattlefieldUpdated(BattlefieldSelectedGuildWarActivityLogEntryDto activityLogEntryDto)
    {
        if (ActiveModule is not { } module) return;
        // Fetches the whole team again instead of changing only the level, so zones and defenders
        // come from the same answer as the level.
        _gameEventService.FetchGuildWarPreparationData(module.uuid.GetStringValue() ?? "", (response, error) =>
        {
            // On failure the old data stays and no log entry is added.
            if (error != null || response == null) return;
            (module.battlefieldLevel, module.team, module.lastGuildWarEventId) = (response.battlefieldLevel, response.team, response.lastGuildWarEventId);
            OnChannelSequenceUpdated?.Invoke();
            // The entry takes the level from the response, so the log agrees with the data just
            // stored, even if the entry came with another level.
            activityLogEntryDto.battlefieldLevel = response.battlefieldLevel;
            AddOwnSidesLog(activityLogEntryDto);
            SaveAndNotify();
        });
    }

    // The log

    public void AddPlayerClaimedZoneActivityLogLocally(PlayerClaimedZoneGuildWarActivityLogEntryDto entry, string? warZoneId)
    {
        // The assignment is part of the test: if the zone, its type or its config is not found,
        // there is nothing to show and the entry is dropped.
        if ((entry.zone = DescribeZone(warZoneId)) != null) AddOwnSidesLog(entry);
    }

    public void AddPlayerLeftZoneActivityLogLocally(PlayerLeftZoneGuildWarActivityLogEntryDto entry, string? warZoneId)
    {
        if ((entry.zone = DescribeZone(warZoneId)) != null) AddOwnSidesLog(entry);
    }

    public void AddPlayerMovedActivityLogLocally(PlayerMovedGuildWarActivityLogEntryDto entry, string? movedUserId, string? movedToWarZoneId)
    {
        entry.movedUserId = movedUserId;
        // Only the target zone is described, and an entry without it is not added.
        if ((entry.targetZone = DescribeZone(movedToWarZoneId)) != null) AddOwnSidesLog(entry);
    }

    private GuildWarActivityLogZoneDto? DescribeZone(string? warZoneId) =>
        Frontline.GetWarZone(warZoneId)?.warZoneType is { } type && GetWarZoneConfig(type) is { } config ? new() { visualId = config.visualId } : null;

    private void AddOwnSidesLog(AGuildWarActivityLogEntryDto entry)
    {
        // Must be set before the entry is added. With a personal team index of 0 the entry gets 1,
        // through the override of GetTeamIndex.
        entry.teamIndex = GetTeamIndex(FrontLineAffiliation.Friendly);
        AddActivityLogLocally(entry);
    }

    // For developers

    public void CheatCreateGuildWarPrepEvent(DateTime? start, DateTime? end, int? battlefieldLevel, Action<string?>? onFinish)
    {
        if (_guildProgression.GetCurrentGuildId() is not { Length: > 0 } guildId)
        {
            _logger.Log("Not in guild. Cannot start prep event.", LogTopic.GuildWars, LogLevel.Warning);
            return;
        }
        // Missing times are passed on as null. The callback gets the error code, or null if there
        // was no error.
        _gameEventService.Cheat_StartGuildWarsPrepEvent(
            guildId, start?.ToMillisecondTimestamp<Server>(), end?.ToMillisecondTimestamp<Server>(), battlefieldLevel, error => onFinish?.Invoke(error?.errorCode));
        NotifyStateChange();
    }

    public void CheatFinishGuildWarPrepEvent()
    {
        if (GetGuildWarPrepId() is not { } prepId) return;
        _gameEventService.Cheat_SetGuildWarPrepEventEnded(prepId, null);
        // Removes the event locally at once, without waiting for the server.
        RemoveAllLiveEventsWithCurrentComponent();
        NotifyStateChange();
    }

    public void CheatRandomizeWarZones()
    {
        // Changes no local zones; it only sends the request, as does the cheat below.
        if (GetGuildWarPrepId() is { } prepId) _gameEventService.Cheat_RandomizeGuildWarPrepWarZones(prepId);
    }

    public void CheatDeployAllMembers()
    {
        if (GetGuildWarPrepId() is { } prepId) _gameEventService.Cheat_GuildWarPrepDeployMembers(prepId);
    }
}
