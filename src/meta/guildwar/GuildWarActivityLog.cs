/*
 * Models the log of a guild war with one class for each kind of entry, and links each class to its
 * type name. For JSON, the converter's Creators table says which class belongs to a
 * GuildWarActivityLogEntryType. The same table, turned round in _typeToEnum, gives the type text
 * of entries made by CreateActivityLogEntryDto. That method fills in id, type, user and time;
 * teamIndex and the fields of the kind keep their defaults until the caller sets them. For text
 * output a class lists its values in Own, and ToString appends them to the shared ones.
 */
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>An entry in the log of a guild war.</summary>
[JsonConverter(typeof(GuildWarActivityLogEntryJsonConverter))]
public abstract class AGuildWarActivityLogEntryDto
{
    public string? id;
    /// <summary>A <see cref="GuildWarActivityLogEntryType"/>.</summary>
    public string? type;
    public string? userId;
    /// <summary>The side, 1 or 2; 0 for neither.</summary>
    public int teamIndex;
    /// <summary>Milliseconds since 1970.</summary>
    public long createdOn;

    public override string ToString()
    {
        string text = Describe(("id", id), ("type", type), ("userId", userId), ("teamIndex", teamIndex), ("createdOn", createdOn));
        // Without the check for an empty Own, entries that add nothing would end in a stray comma.
        // A wipeout after 3 attempts ends in "totalAttempts: 3".
        return Own is { Length: > 0 } own ? $"{text}, {Describe(own)}" : text;
    }

    /// <summary>The ids of all players who are named in the entry.</summary>
    public virtual IEnumerable<string?> GetPeople() => [userId];

    /// <summary>The values that this kind of entry adds to its text.</summary>
    protected virtual (string Name, object? Value)[] Own => [];

    internal static string Describe(params ReadOnlySpan<(string Name, object? Value)> members)
    {
        List<string> texts = [];
        // Lists of objects are written item by item through their own ToString. A string is a
        // sequence of char, not of object, so it stays whole. A null value leaves just the name,
        // as in "zone: ".
        foreach (var (name, value) in members) texts.Add($"{name}: {(value is IEnumerable<object> list ? string.Join(", ", list) : value)}");
        return string.Join(", ", texts);
    }
}

/// <summary>
/// Made by the converter's CreateDefault. It has only the shared fields, and because Creators does
/// not list it, GetEnumByType gives the enum's default value for it.
/// </summary>
public class UnknownAGuildWarActivityLogEntryDto : AGuildWarActivityLogEntryDto;

public class BattlefieldSelectedGuildWarActivityLogEntryDto : AGuildWarActivityLogEntryDto
{
    public int battlefieldLevel;

    protected override (string Name, object? Value)[] Own => [("battlefieldLevel", battlefieldLevel)];
}

public class PlayerClaimedZoneGuildWarActivityLogEntryDto : AGuildWarActivityLogEntryDto
{
    public GuildWarActivityLogZoneDto? zone;

    protected override (string Name, object? Value)[] Own => [("zone", zone)];
}

public class PlayerLeftZoneGuildWarActivityLogEntryDto : AGuildWarActivityLogEntryDto
{
    public GuildWarActivityLogZoneDto? zone;

    protected override (string Name, object? Value)[] Own => [("zone", zone)];
}

public class PlayerMovedGuildWarActivityLogEntryDto : AGuildWarActivityLogEntryDto
{
    public string? movedUserId;
    public GuildWarActivityLogZoneDto? previousZone;
    public GuildWarActivityLogZoneDto? targetZone;

    /// <summary>
    /// Adds the player who was moved to the one who caused the entry. Nulls and repeated ids are
    /// not filtered out, so a player who moves himself would be named twice.
    /// </summary>
    public override IEnumerable<string?> GetPeople() => [userId, movedUserId];
    protected override (string Name, object? Value)[] Own => [("movedUserId", movedUserId), ("previousZone", previousZone), ("targetZone", targetZone)];
}

public class MarkTargetGuildWarActivityLogEntryDto : AGuildWarActivityLogEntryDto
{
    public GuildWarActivityLogZoneDto? zone;
    public GuildWarTargetId targetId;

    protected override (string Name, object? Value)[] Own => [("zone", zone), ("targetId", targetId)];
}

public class RemoveTargetGuildWarActivityLogEntryDto : AGuildWarActivityLogEntryDto
{
    public GuildWarTargetId targetId;

    protected override (string Name, object? Value)[] Own => [("targetId", targetId)];
}

public class BattleFinishedGuildWarActivityLogEntryDto : AGuildWarActivityLogEntryDto
{
    public GuildWarActivityLogZoneDto? zone;
    public List<WarZoneBuffConfigDto>? zoneBuffs;
    public int score;
    public BattleFinishedGuildWarParticipantActivityLogEntryDto? attacker;
    public BattleFinishedGuildWarParticipantActivityLogEntryDto? defender;
    public bool abandoned;

    /// <summary>
    /// Gives three items, whatever is known: a missing attacker or defender yields null, and the
    /// same id can occur more than once.
    /// </summary>
    public override IEnumerable<string?> GetPeople() => [userId, attacker?.userId, defender?.userId];
    protected override (string Name, object? Value)[] Own =>
    [
        ("zone", zone), ("attacker", attacker), ("defender", defender), ("score", score), ("abandoned", abandoned),
        ("zoneBuffs", zoneBuffs),
    ];
}

public class ZoneDestroyedGuildWarActivityLogEntryDto : AGuildWarActivityLogEntryDto
{
    public GuildWarActivityLogZoneDto? zone;
    public int totalAttempts;

    protected override (string Name, object? Value)[] Own => [("zone", zone), ("totalAttempts", totalAttempts)];
}

public class WipeoutGuildWarActivityLogEntryDto : AGuildWarActivityLogEntryDto
{
    public int totalAttempts;

    protected override (string Name, object? Value)[] Own => [("totalAttempts", totalAttempts)];
}

public class GuildWarActivityLogZoneDto
{
    public string? id;
    public WarZoneType type;
    public string? visualId;

    /// <summary>
    /// The zone type is written as the string value attached to the enum member, not as the
    /// member's name.
    /// </summary>
    public override string ToString() => AGuildWarActivityLogEntryDto.Describe(("id", id), ("type", type.GetStringValue()), ("visualId", visualId));
}

/// <summary>One of the two players of a battle.</summary>
public class BattleFinishedGuildWarParticipantActivityLogEntryDto
{
    public string? userId;
    public int lineupPower;
    public List<BattleFinishedGuildWarParticipantUnitActivityLogEntryDto>? units;
    /// <summary>
    /// Kept apart from units, so IsLineupDefeated does not look at its health.
    /// </summary>
    public BattleFinishedGuildWarParticipantUnitActivityLogEntryDto? machineOfWar;

    public BattleFinishedGuildWarParticipantActivityLogEntryDto() { }

    /// <summary>
    /// Takes the units from the health at the end of a battle. With startHP 80 and remainingHP 30,
    /// a unit gets 80 for remainingHPBefore and startHPAfter, and 30 for remainingHPAfter. The
    /// other fields keep their defaults, and a null list leaves units null.
    /// </summary>
    public BattleFinishedGuildWarParticipantActivityLogEntryDto(List<BattleEndHealthDto>? healths) => units = healths?.ConvertAll(health =>
        new BattleFinishedGuildWarParticipantUnitActivityLogEntryDto { unitId = health.unitId, remainingHPBefore = health.startHP, startHPAfter = health.startHP, remainingHPAfter = health.remainingHP });

    /// <summary>Whether all units were defeated. A list that is missing counts as such.</summary>
    public bool IsLineupDefeated() => units?.Exists(unit => unit.remainingHPAfter > 0) != true;

    public override string ToString() => AGuildWarActivityLogEntryDto.Describe(("userId", userId), ("lineupPower", lineupPower), ("units", units));
}

public class BattleFinishedGuildWarParticipantUnitActivityLogEntryDto
{
    public string? unitId;
    public int progressionIndex;
    public int rank;
    public int startHPBefore;
    public int remainingHPBefore;
    public int? startHPAfter;
    /// <summary>
    /// When this is null the unit counts as defeated, because comparing null with 0 is false in
    /// IsLineupDefeated.
    /// </summary>
    public int? remainingHPAfter;

    public override string ToString() => AGuildWarActivityLogEntryDto.Describe(
        ("unitId", unitId), ("progressionIndex", progressionIndex), ("rank", rank), ("startHPBefore", startHPBefore), ("remainingHPBefore", remainingHPBefore),
        ("startHPAfter", startHPAfter), ("remainingHPAfter", remainingHPAfter));
}

public sealed class GuildWarActivityLogEntryJsonConverter : AEnumTypeToClassJsonConverter<GuildWarActivityLogEntryType, AGuildWarActivityLogEntryDto>
{
    /// <summary>
    /// A new kind of entry must be added here, or GetEnumByType will not know its class. Each key
    /// needs a class of its own: _typeToEnum uses the classes as keys, and a class listed twice
    /// would make ToDictionary throw while the converter type is being initialised. The values are
    /// functions so that each entry read is a new object.
    /// </summary>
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

    /// <summary>
    /// Creators belongs to an instance, so one converter is made just to read it. Each function is
    /// called once to learn which class it builds.
    /// </summary>
    private static readonly Dictionary<Type, GuildWarActivityLogEntryType> _typeToEnum =
        new GuildWarActivityLogEntryJsonConverter().Creators.ToDictionary(creator => creator.Value().GetType(), creator => creator.Key);

    public static GuildWarActivityLogEntryType GetEnumByType<T>() where T : AGuildWarActivityLogEntryDto => GetEnumByType(typeof(T));
    /// <summary>
    /// Looks for the exact class, so a class derived from a listed one is not found. Unlisted
    /// classes give the enum's default value instead of an exception.
    /// </summary>
    public static GuildWarActivityLogEntryType GetEnumByType(Type entry) => _typeToEnum.GetValueOrDefault(entry);

    protected override GuildWarActivityLogEntryType DefaultType => GuildWarActivityLogEntryType.unknown;
    protected override AGuildWarActivityLogEntryDto CreateDefault() => new UnknownAGuildWarActivityLogEntryDto();
}

public static class AGuildWarActivityLogEntryDtoExtensions
{
    /// <summary>Makes an entry from an event of the channel. Its id comes from the event, so it is the same for all players.</summary>
    public static T CreateActivityLogEntryDto<T>(this EventDto channelEvent) where T : AGuildWarActivityLogEntryDto, new() =>
        Create<T>(channelEvent.requestId, channelEvent.sourceUser?.userId, channelEvent.timestamp);

    /// <summary>Makes an entry for something that the player does.</summary>
    public static T CreateActivityLogEntryDto<T>(string? userId) where T : AGuildWarActivityLogEntryDto, new() =>
        Create<T>($"{Guid.NewGuid()}", userId, TimeManager.ServerTimeUtc().ToMillisSince1970Long());

    public static DateTime GetCreatedOnDateTime(this AGuildWarActivityLogEntryDto entry) => entry.createdOn.ToDateTimeUtcFromUnixMs();

    /// <summary>
    /// The type is stored as the name of the enum member: for WipeoutGuildWarActivityLogEntryDto
    /// that is "wipeout". A class that is missing from Creators would get the name of the enum's
    /// default value here.
    /// </summary>
    private static T Create<T>(string? id, string? userId, long createdOn) where T : AGuildWarActivityLogEntryDto, new() =>
        new() { id = id, type = $"{GuildWarActivityLogEntryJsonConverter.GetEnumByType<T>()}", userId = userId, createdOn = createdOn };
}
