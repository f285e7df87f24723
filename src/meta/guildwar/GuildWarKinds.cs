/*
 * Defines the fixed choices that guild war code switches on: phases, sides, results, and the types
 * of channel events and log entries. The two event enums are the keys of the handler tables in the
 * channel progressions, so a new member stays unknown there until it gets an entry.
 */
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

public enum GuildWarsStatus { Preparation = 0, War = 1, None = 2 }

[JsonConverter(typeof(DefaultEnumJsonParser), GuildWarTargetId.none)]
public enum GuildWarTargetId { none = 0, arrowId1 = 1 }

public enum FrontLineAffiliation { Friendly = 0, Enemy = 1 }

public static class FrontLineAffiliationExtensions
{
    /// <summary>
    /// Tests only for Enemy, so Friendly and any undefined number both give Enemy.
    /// </summary>
    public static FrontLineAffiliation GetOpposite(this FrontLineAffiliation affiliation) =>
        affiliation == FrontLineAffiliation.Enemy ? FrontLineAffiliation.Friendly : FrontLineAffiliation.Enemy;
}

public enum ClaimWarZoneResult { Success = 0, Occupied = 1, Other = 2 }

public enum GuildWarsEventType
{
    Unknown = 0,
    GuildWarLocationLoaded = 1,
    GuildWarLocationStarted = 2,
    GuildWarLocationCompleted = 3,
    GuildWarLocationAbandoned = 4,
    GuildWarCheatZonesRevealed = 5,
    GuildWarCheatLineupsDefeated = 6,
    /// <summary>
    /// Has no handler in the war phase; the member of the same name in
    /// GuildWarsPreparationEventType has one.
    /// </summary>
    GuildWarMemberLeft = 7,
    GuildWarWipeout = 8,
}

public enum GuildWarsPreparationEventType
{
    Unknown = 0,
    GuildWarPreparationWarZonesSwapped = 1,
    GuildWarPreparationDefensiveLineupsSet = 2,
    GuildWarPreparationWarZoneOccupied = 3,
    GuildWarPreparationWarZoneLeft = 4,
    GuildWarPreparationMemberMoved = 5,
    GuildWarMemberJoined = 6,
    GuildWarMemberLeft = 7,
    GuildWarBattlefieldUpdated = 8,
}

public enum GuildWarActivityLogEntryType
{
    unknown = 0,
    battlefieldSelected = 1,
    playerClaimedZone = 2,
    playerLeftZone = 3,
    playerMoved = 4,
    markTarget = 5,
    removeTarget = 6,
    battleFinished = 7,
    zoneDestroyed = 8,
    wipeout = 9,
}
