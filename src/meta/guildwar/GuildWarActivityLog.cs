using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>What happened in a guild war.</summary>
[JsonConverter(typeof(GuildWarActivityLogEntryJsonConverter))]
public abstract class AGuildWarActivityLogEntryDto
{
    public string? id;
    /// <summary>A <see cref="GuildWarActivityLogEntryType"/>.</summary>
    public string? type;
    public string? userId;
    /// <summary>1 or 2, and 0 for neither.</summary>
    public int teamIndex;
    /// <summary>Milliseconds since 1970.</summary>
    public long createdOn;
}

public class UnknownAGuildWarActivityLogEntryDto : AGuildWarActivityLogEntryDto;

public class BattlefieldSelectedGuildWarActivityLogEntryDto : AGuildWarActivityLogEntryDto
{
    public int battlefieldLevel;
}

public class PlayerClaimedZoneGuildWarActivityLogEntryDto : AGuildWarActivityLogEntryDto
{
    public GuildWarActivityLogZoneDto? zone;
}

public class PlayerLeftZoneGuildWarActivityLogEntryDto : AGuildWarActivityLogEntryDto
{
    public GuildWarActivityLogZoneDto? zone;
}

public class PlayerMovedGuildWarActivityLogEntryDto : AGuildWarActivityLogEntryDto
{
    public string? movedUserId;
    public GuildWarActivityLogZoneDto? previousZone;
    public GuildWarActivityLogZoneDto? targetZone;
}

public class MarkTargetGuildWarActivityLogEntryDto : AGuildWarActivityLogEntryDto
{
    public GuildWarActivityLogZoneDto? zone;
    public GuildWarTargetId targetId;
}

public class RemoveTargetGuildWarActivityLogEntryDto : AGuildWarActivityLogEntryDto
{
    public GuildWarTargetId targetId;
}

public class BattleFinishedGuildWarActivityLogEntryDto : AGuildWarActivityLogEntryDto
{
    public GuildWarActivityLogZoneDto? zone;
    public List<WarZoneBuffConfigDto>? zoneBuffs;
    public int score;
    public BattleFinishedGuildWarParticipantActivityLogEntryDto? attacker;
    public BattleFinishedGuildWarParticipantActivityLogEntryDto? defender;
    public bool abandoned;
}

public class ZoneDestroyedGuildWarActivityLogEntryDto : AGuildWarActivityLogEntryDto
{
    public GuildWarActivityLogZoneDto? zone;
    public int totalAttempts;
}

public class WipeoutGuildWarActivityLogEntryDto : AGuildWarActivityLogEntryDto
{
    public int totalAttempts;
}

public class GuildWarActivityLogZoneDto
{
    public string? id;
    public WarZoneType type;
    public string? visualId;
}

/// <summary>One side of a battle.</summary>
public class BattleFinishedGuildWarParticipantActivityLogEntryDto
{
    public string? userId;
    public int lineupPower;
    public List<BattleFinishedGuildWarParticipantUnitActivityLogEntryDto>? units;
    public BattleFinishedGuildWarParticipantUnitActivityLogEntryDto? machineOfWar;
}

public class BattleFinishedGuildWarParticipantUnitActivityLogEntryDto
{
    public string? unitId;
    public int progressionIndex;
    public int rank;
    public int startHPBefore;
    public int remainingHPBefore;
    public int? startHPAfter;
    public int? remainingHPAfter;
}

public sealed class GuildWarActivityLogEntryJsonConverter : AEnumTypeToClassJsonConverter<GuildWarActivityLogEntryType, AGuildWarActivityLogEntryDto>
{
    protected override IReadOnlyDictionary<GuildWarActivityLogEntryType, Func<AGuildWarActivityLogEntryDto>> Creators { get; } =
        new Dictionary<GuildWarActivityLogEntryType, Func<AGuildWarActivityLogEntryDto>>
        {
            [GuildWarActivityLogEntryType.battlefieldSelected] = () => new BattlefieldSelectedGuildWarActivityLogEntryDto(),
            [GuildWarActivityLogEntryType.playerClaimedZone] = () => new PlayerClaimedZoneGuildWarActivityLogEntryDto(),
            [GuildWarActivityLogEntryType.playerLeftZone] = () => new PlayerLeftZoneGuildWarActivityLogEntryDto(),
            [GuildWarActivityLogEntryType.playerMoved] = () => new PlayerMovedGuildWarActivityLogEntryDto(),
            [GuildWarActivityLogEntryType.markTarget] = () => new MarkTargetGuildWarActivityLogEntryDto(),
            [GuildWarActivityLogEntryType.removeTarget] = () => new RemoveTargetGuildWarActivityLogEntryDto(),
            [GuildWarActivityLogEntryType.battleFinished] = () => new BattleFinishedGuildWarActivityLogEntryDto(),
            [GuildWarActivityLogEntryType.zoneDestroyed] = () => new ZoneDestroyedGuildWarActivityLogEntryDto(),
            [GuildWarActivityLogEntryType.wipeout] = () => new WipeoutGuildWarActivityLogEntryDto(),
        };

    protected override GuildWarActivityLogEntryType DefaultType => GuildWarActivityLogEntryType.unknown;
    protected override AGuildWarActivityLogEntryDto CreateDefault() => new UnknownAGuildWarActivityLogEntryDto();
}
