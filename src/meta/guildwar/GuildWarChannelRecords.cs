/*
 * Holds the content of guild war channel events as plain records, which HandleEvent in
 * AGuildWarChannelProgression fills from JSON. There are two families, one for each phase, and the
 * id in the base class is compared with the active war or preparation before a handler runs. Who
 * sent the event isn't part of the base data: handlers take that from the EventDto around the
 * record. Content can leave fields out, so handlers must reject, skip or replace a null.
 */
namespace KalnMeta;

// The data of events on the channels of guild wars

public class GuildWarSlotIdentifierDto
{
    public string? warZoneId;
    public int partIndex;
    public int slotIndex;
}

/// <summary>Something that happened in the war.</summary>
public class GuildWarChannelEventDto
{
    public string? guildWarId;
}

/// <summary>
/// CreateUnknown returns this when a type has no handler or the content is a JSON null; its
/// guildWarId then stays null.
/// </summary>
public class UnknownGuildWarChannelEventDto : GuildWarChannelEventDto;

public class GuildWarLocationLoadedChannelEventDto : GuildWarChannelEventDto
{
    public GuildWarSlotIdentifierDto? slotIdentifier;
    public long battleId;
    /// <summary>When the running attack began, in milliseconds since 1970.</summary>
    public long activeEncounterCreatedOn;
    /// <summary>
    /// A total and not a difference: HandleLoaded passes it on unchanged, together with the
    /// sender's id.
    /// </summary>
    public int totalTeamAttemptsLeft;
}

public class GuildWarLocationStartedChannelEventDto : GuildWarChannelEventDto
{
    public GuildWarSlotIdentifierDto? slotIdentifier;
    public int attemptsForLocation;
}

public class GuildWarLocationCompletedChannelEventDto : GuildWarChannelEventDto
{
    public GuildWarSlotIdentifierDto? slotIdentifier;
    public long battleId;
    public List<BattleEndHealthDto>? enemyHealth;
    public List<WarZoneDto>? revealedZones;
    public int currentScore;
    public bool participatedBattle;
}

public class GuildWarLocationAbandonedChannelEventDto : GuildWarChannelEventDto
{
    public GuildWarSlotIdentifierDto? slotIdentifier;
    public long battleId;
}

public class GuildWarCheatZonesRevealedChannelEventDto : GuildWarChannelEventDto
{
    public List<WarZoneDto>? revealedZones;
}

public class GuildWarCheatLineupsDefeatedChannelEventDto : GuildWarChannelEventDto
{
    public string? warZoneId;
    public int partIndex;
    /// <summary>
    /// HandleCheatDefeated replaces null with an empty list.
    /// </summary>
    public List<int>? slotIndices;
    public List<WarZoneDto>? revealedZones;
    public int currentScore;
}

public class GuildWarWipeoutChannelEventDto : GuildWarChannelEventDto;

/// <summary>Something that happened while the guild prepared its defence.</summary>
public class GuildWarPreparationChannelEventDto
{
    public string? guildWarPrepId;
}

public class UnknownGuildWarPreparationChannelEventDto : GuildWarPreparationChannelEventDto;

public class GuildWarPreparationWarZonesSwappedChannelEventDto : GuildWarPreparationChannelEventDto
{
    public string? warZoneId1;
    public string? warZoneId2;
}

public class GuildWarPreparationDefensiveLineupsSetChannelEventDto : GuildWarPreparationChannelEventDto
{
    public List<List<DefendingUnitDto>>? lineups;
    public List<DefendingUnitDto?>? machineOfWarLineups;
}

public class GuildWarPreparationWarZoneOccupiedChannelEventDto : GuildWarPreparationChannelEventDto
{
    public string? warZoneId;
    public int partIndex;
    public List<List<DefendingUnitDto>>? lineups;
    public List<DefendingUnitDto?>? machineOfWarlineups;
}

public class GuildWarPreparationWarZoneLeftChannelEventDto : GuildWarPreparationChannelEventDto
{
    /// <summary>
    /// Serves only the activity log, since LeaveWarZoneLocally is given just the sender's id.
    /// </summary>
    public string? warZoneId;
}

public class GuildWarPreparationMemberMovedChannelEventDto : GuildWarPreparationChannelEventDto
{
    public string? warZoneId1;
    public int partIndex1;
    public ZonePartDto? part1;
    public string? warZoneId2;
    public int partIndex2;
    public ZonePartDto? part2;
}

public class GuildWarMemberJoinedChannelEventDto : GuildWarPreparationChannelEventDto
{
    public GuildMemberDto? member;
}

/// <summary>
/// Needs no field of its own, because the handler takes the member who left from the envelope's
/// sourceUser.
/// </summary>
public class GuildWarMemberLeftChannelEventDto : GuildWarPreparationChannelEventDto;

public class GuildWarBattlefieldUpdatedEventDto : GuildWarPreparationChannelEventDto;
