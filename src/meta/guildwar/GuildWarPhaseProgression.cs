/*
 * Answers questions about the running guild war and keeps the player's own part in it: teams,
 * attempts, exhausted units, auto opt-in and seen wipe-outs. The state lives in the live event's
 * module: ActiveModule serves the war itself, while the war id and the channel sequence use
 * VisibleModule. Without an active module, lookups give null, false, -1 or an empty list, and
 * setters do nothing. Setters change the module, tell the server through _gameEventService and in
 * general notify listeners without waiting for a reply. Init must run once the module is loaded,
 * because it looks there for battles to abandon.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <inheritdoc cref="IGuildWarPhaseProgression"/>
public sealed partial class GuildWarPhaseProgression(
    ILiveEventsProgression liveEventsProgression, MetaServices services, BattleServices battleServices, IFeatureUnlocker featureUnlocker,
    IGuildProgression guildProgression)
    : GuildWarSharedProgression<GuildWarsEventModuleData>(
        liveEventsProgression, services, featureUnlocker, guildProgression, battleServices.Units, battleServices.Products), IGuildWarPhaseProgression
{
    /// <summary>
    /// Used by Cheat_DefeatLineups when no slots are named: it stands for the indices 0 to 4.
    /// </summary>
    private const int AllSlots = 5;

    /// <summary>
    /// Yields team1 before team2 and leaves out a team that is null. Without an active module it is
    /// empty, so searches through it find nothing.
    /// </summary>
    protected override IEnumerable<GuildWarTeamDto> Teams =>
        ActiveModule is { } module ? new[] { module.team1, module.team2 }.OfType<GuildWarTeamDto>() : [];

    /// <summary>Called when the game starts: battles that are still noted were left.</summary>
    public void Init() => AbandonUnfinishedBattles();

    public bool IsGuildWarActive() => IsLiveEventActive();
    /// <summary>
    /// Uses VisibleModule, so the id can be had before the war is active; AbandonBattle relies on
    /// this.
    /// </summary>
    public string? GetGuildWarIdEvenIfItHasntStartedYet() => VisibleModule?.uuid.GetStringValue();
    public long? GetLastGuildWarChannelSequence() => GetSequence(VisibleModule);
    public void SetLastGuildWarChannelSequence(long sequence) => SetSequence(VisibleModule, sequence);
    public void OnWarPhaseCheatRemoved(LiveEventId liveEventId) => RemoveLiveEvent(liveEventId);

    // Who fights

    private static GuildWarTeamDto? GetTeam(GuildWarsEventModuleData? module, int teamIndex) => teamIndex == 1 ? module?.team1 : module?.team2;
    /// <summary>
    /// Index 1 means team1 and any other number team2, so pass 1 or 2 and check for the 0 that
    /// GetTeamIndex gives an unknown user.
    /// </summary>
    public GuildWarTeamDto? GetTeamData(int teamIndex) => GetTeam(ActiveModule, teamIndex);
    public override GuildWarTeamDto? GetTeamData(FrontLineAffiliation team) => ActiveModule is { } module ? GetTeam(module, GetTeamIndex(team)) : null;
    /// <summary>
    /// Null when neither team has the zone or its team has no front line. Otherwise it pairs the
    /// front line with the index of the team defending it.
    /// </summary>
    public (DefendingFrontlineDto Frontline, int TeamIndex)? GetDefendingFrontlineForWarZoneId(string? warZoneId) =>
        FindTeamOfZone(warZoneId) is { defendingFrontline: { } frontline } owner ? (frontline, owner == ActiveModule?.team1 ? 1 : 2) : null;
    public GuildWarGuildDataDto? GetTeamGuildData(FrontLineAffiliation team) => GetTeamData(team)?.guildWarGuildData;
    public GuildWarTeamDto? GetTeamForUser(string? userId) => userId == null ? null : Teams.FirstOrDefault(team => team.IsMemberOfTeam(userId));
    /// <summary>
    /// Gives 1 or 2 for a member and 0 for a null user or one in neither team.
    /// </summary>
    public int GetTeamIndex(string? userId) => GetTeamForUser(userId) is not { } team ? 0 : team == ActiveModule?.team1 ? 1 : 2;
    /// <summary>
    /// Null when the zone or the part isn't found or nobody holds that part.
    /// </summary>
    public GuildMemberDto? GetOccupyingGuildMember(string? warZoneId, int zonePartIndex) =>
        GetWarZone(warZoneId)?.GetWarZonePart(zonePartIndex)?.occupiedByUserId is { } userId ? GetGuildMember(userId) : null;
    protected override int? GetScore(GuildWarMemberStatusDto member) => member.score;

    /// <summary>Finds the zone that a player holds, on either side.</summary>
    public override (WarZoneDto WarZone, int PartIndex, int FlatIndex)? GetWarZone(FrontLineAffiliation affiliation, string? userId)
    {
        foreach (GuildWarTeamDto team in Teams)
        {
            if (WarZoneFetcher.GetWarZoneByUserId(team.defendingFrontline, userId, _logger) is { } found) return found;
        }
        return null;
    }

    /// <summary>A zone that has fallen gives no buff.</summary>
    public override WarZoneBuffData? GetActiveSourceBuff(string? warZoneId) =>
        GetWarZone(warZoneId) is { } zone && !zone.IsDefeated() ? base.GetActiveSourceBuff(warZoneId) : null;

    /// <summary>
    /// Friendly if the zone's team is the player's own. A zone that belongs to no team comes out as
    /// Enemy, so this can't be used to check that a zone exists.
    /// </summary>
    public FrontLineAffiliation GetAffiliationForZone(WarZoneDto zone) =>
        GetDefendingFrontlineForWarZoneId(zone.zoneId) is var (_, owner) && owner == ActiveModule?.personalState.teamIndex ? FrontLineAffiliation.Friendly : FrontLineAffiliation.Enemy;

    // The player

    public bool IsEnlisted() => ActiveModule?.personalState.participating == true;
    /// <summary>
    /// Having participated differs from being enlisted: this flag is set from the server's answer
    /// to a completed battle.
    /// </summary>
    public bool HasParticipated() => ActiveModule?.personalState.participated == true;
    public bool IsAutoOptedIn() => ActiveModule?.personalState.autoOptIn == true;
    /// <summary>
    /// Without an active module this is -1, which is below the battle's cost, so
    /// HasEnoughAttemptsForAttack then gives false.
    /// </summary>
    public override int GetAttemptsLeft() => ActiveModule?.personalState.attemptsLeft ?? -1;
    /// <summary>
    /// Both the check before an attack and DeductToken read the cost here, so a change applies to
    /// the two alike.
    /// </summary>
    public ResourceAmount GetBattleStartCost() => new(ResourceType.guildWarToken, 1);
    public bool HasEnoughAttemptsForAttack() => GetAttemptsLeft() >= GetBattleStartCost().Amount;

    public void SetAutoOptedIn(bool autoOptIn)
    {
        if (ActiveModule is not { } module) return;
        module.personalState.autoOptIn = autoOptIn;
        _gameEventService.SetGuildWarAutoOptIn(module.uuid.GetStringValue() ?? "", autoOptIn);
        SaveAndNotify();
    }

    /// <summary>
    /// Turns the limit on attempts left into a number of attempts used: with 10 per member and at
    /// most 4 left, the player must use 6. FulfilsAutoOptInRequirements tests the same limit from
    /// the other side, as 4 or fewer left.
    /// </summary>
    public int? GetAttemptsUsedToAutoOptIn() => GetConfig() is { } config && GetTeamData(FrontLineAffiliation.Friendly) is { } team
        ? GetAttemptsPerMember(team) - config.maxAttemptsLeftForAutoOptIn
        : null;
    public bool FulfilsAutoOptInRequirements() => GetConfig() is { } config && IsEnlisted() && GetAttemptsLeft() <= config.maxAttemptsLeftForAutoOptIn;

    /// <summary>
    /// Gives a copy, so callers can change the list without altering the stored one.
    /// </summary>
    public List<string> GetExhaustedUnits() => [.. ActiveModule?.personalState.exhaustedUnits ?? []];

    /// <summary>
    /// Splits the player's units by whether they have fought already. With a battle address, the
    /// units in the two lists are capped at the rarity which that slot allows; without one, or when
    /// the zone or its config isn't found, they are uncapped.
    /// </summary>
    public (List<IUnitModel> Usable, List<IUnitModel> Exhausted, Dictionary<string, IUnitModel> All) GetUsableAndExhaustedUnits(
        bool includeMachinesOfWar, (string? WarZoneId, int SlotIndex)? battleAddress = null)
    {
        List<IUnitModel> units = includeMachinesOfWar ? _unitProgression.GetUnlockedUnitsAndMachines() : _unitProgression.GetUnlockedUnits();
        // Built before the cap, so All holds the units at their real strength. Ids must be unique,
        // because ToDictionary throws on a duplicate.
        Dictionary<string, IUnitModel> all = units.ToDictionary(unit => unit.Id);
        if (battleAddress is var (zoneId, slotIndex) && GetWarZone(zoneId) is { } zone && GetZoneConfig(zone.warZoneType ?? default) is { } tier)
        {
            Rarity cap = tier.GetRarityCap(slotIndex);
            units = units.ConvertAll<IUnitModel>(unit => new UnitModelCappedAtProgressionIndex(_unitProgression, unit, cap));
        }
        HashSet<string> exhausted = [.. GetExhaustedUnits()];
        // The two tests are opposites, so a unit lands in exactly one list, and both lists keep
        // the original order.
        return (units.FindAll(unit => !exhausted.Contains(unit.Id)), units.FindAll(unit => exhausted.Contains(unit.Id)), all);
    }

    /// <summary>
    /// With 1 wipe-out seen and 2 counted, this is true. It is false for a player who isn't
    /// enlisted, and also for a null team, because comparing with null gives false.
    /// </summary>
    public bool HasUnseenTeamWipeout(FrontLineAffiliation affiliation) =>
        ActiveModule is { personalState.participating: true } module && GetTeamIndex(affiliation) switch
        {
            1 => module.personalState.team1WipeIndexSeen < module.team1?.timesWiped,
            _ => module.personalState.team2WipeIndexSeen < module.team2?.timesWiped,
        };

    public void SetTeamWipeoutSeen(FrontLineAffiliation affiliation)
    {
        if (ActiveModule is not { } module) return;
        // Takes the current count and doesn't add one, so several missed wipe-outs are settled
        // together: 1 seen of 3 becomes 3.
        int teamIndex = GetTeamIndex(affiliation), timesWiped = GetTeam(module, teamIndex)?.timesWiped ?? 0;
        _gameEventService.SetTeamWipeoutSeen(module.uuid.GetStringValue() ?? "", teamIndex, timesWiped);
        if (teamIndex == 1) module.personalState.team1WipeIndexSeen = timesWiped;
        else module.personalState.team2WipeIndexSeen = timesWiped;
    }

    // For developers

    public void Cheat_StartGuildWarsEvent(
        string guildId1, string guildId2, DateTime? start, DateTime? end, int? battlefieldLevel, bool autoOptIn, Action<string?>? onFinish) =>
        _gameEventService.Cheat_StartGuildWarsEvent(
            guildId1, guildId2, start?.ToMillisecondTimestamp<Server>(), end?.ToMillisecondTimestamp<Server>(), battlefieldLevel, autoOptIn, error => onFinish?.Invoke(error?.errorCode));

    public void Cheat_EndGuildWarsEvent()
    {
        if (GetGuildWarId() is not { } guildWarId) return;
        _gameEventService.Cheat_EndGuildWar(guildWarId);
        // The event is removed here without waiting for the server's reply.
        RemoveAllLiveEventsWithCurrentComponent();
        NotifyStateChange();
    }

    public void Cheat_SetGuildWarsAttempts(int? attempts)
    {
        if (ActiveModule is not { } module) return;
        // Null is stored as -1, which leaves the player unable to attack. The team's total isn't
        // touched.
        module.personalState.attemptsLeft = attempts ?? -1;
        _gameEventService.Cheat_SetGuildWarAttempts(module.uuid.GetStringValue() ?? "", attempts);
        NotifyStateChange();
    }

    public void Cheat_UnexhaustUnits(List<string>? units)
    {
        if (ActiveModule is not { } module) return;
        // A null or empty list frees all units; otherwise just the named ones are freed.
        module.personalState.exhaustedUnits?.RemoveAll(unit => units is not { Count: > 0 } || units.Contains(unit));
        _gameEventService.Cheat_UnexhaustGuildWarsUnits(module.uuid.GetStringValue() ?? "", units);
        NotifyStateChange();
    }

    /// <summary>The zones are revealed when the server tells all players.</summary>
    public void Cheat_RevealZones(FrontLineAffiliation affiliation)
    {
        if (GetGuildWarId() is { } guildWarId) _gameEventService.Cheat_RevealGuildWarZones(guildWarId, GetTeamIndex(affiliation));
    }

    /// <summary>
    /// Null arguments widen the cheat: no part means both, and no slots means 0 to 4. The server is
    /// told about each part separately.
    /// </summary>
    public void Cheat_DefeatLineups(string warZoneId, int? zonePartIndex, List<int>? slotIndices)
    {
        if (GetGuildWarId() is not { } guildWarId) return;
        List<int> slots = slotIndices ?? [.. Enumerable.Range(0, AllSlots)];
        foreach (int part in zonePartIndex is { } only ? [only] : (int[])[0, 1])
        {
            Cheat_SetLineupsDefeatedLocally(warZoneId, part, slots);
            _gameEventService.Cheat_DefeatGuildWarLineUps(guildWarId, warZoneId, part, slots);
        }
        NotifyStateChange();
    }

    /// <summary>
    /// Sets the health to 0 without telling the server, then follows the same path as a zone that
    /// fell in battle.
    /// </summary>
    public void Cheat_SetLineupsDefeatedLocally(string? warZoneId, int zonePartIndex, List<int> slotIndices)
    {
        if (GetWarZone(warZoneId) is not { } zone) return;
        _logger.Log($"Cheat defeating lineups locally for warZone: {warZoneId}", LogTopic.GuildWars, LogLevel.Info);
        // Read before the defeat is handled, since a reset can change the zone that the log entry
        // is about.
        WarZoneConfigDto? zoneConfig = GetConfigOfZone(zone);
        // Indices that have no slot come back as null, and OfType drops them.
        foreach (WarZoneSlotDto slot in slotIndices.Select(index => zone.GetWarZoneSlot(zonePartIndex, index)).OfType<WarZoneSlotDto>())
        {
            slot.defeatedByUserId = LoginUserId;
            foreach (DefendingUnitDto unit in slot.defendingUnits ?? []) unit.remainingHp = 0;
        }
        // Line-ups that leave the zone standing have no further effect.
        if (!zone.IsDefeated()) return;
        HandleWarZoneDefeatLocally(zone);
        if (zoneConfig != null) AddZoneDestroyedActivityLogLocally(CreateOwnEntry<ZoneDestroyedGuildWarActivityLogEntryDto>(), zoneConfig.visualId);
    }
}
