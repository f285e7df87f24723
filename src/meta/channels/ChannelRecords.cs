/*
 * Gives the shapes of what the server sends over the channels. A message holds events by channel;
 * ChannelEventController checks each event's number for gaps, and a parser turns its type name
 * into an enumeration value that tells the handler what came. The event's own data stays raw JSON,
 * and the classes further down describe it for single kinds of event. Json.NET matches the fields
 * by name, so renaming one changes what is read.
 */
using KalnBattle;
using KalnCore;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace KalnMeta;

/// <summary>A channel to listen to, and the last event that is known of it.</summary>
/// <param name="id">The id of the guild or player to whom the channel belongs.</param>
public sealed record ChannelDefinition(ChannelType type, string? id, long seq);

/// <summary>One message from the server: events by channel, each list in the order of their numbers.</summary>
public class ChannelMessageSequenceDto
{
    public Dictionary<ChannelType, List<EventDto>>? events;
}

public class EventDto
{
    /// <summary>
    /// Kept as text so that an event with an unknown name can still be read; the parser then logs
    /// it and falls back to its default value.
    /// </summary>
    public string? type;
    /// <summary>
    /// Rises by one within a channel: if 9 follows 7, ChannelEventController takes 8 as missing and
    /// asks again.
    /// </summary>
    public long seq;
    public EventUserDto? sourceUser;
    public EventUserDto? targetUser;
    /// <summary>The older form of <see cref="data"/>.</summary>
    [JsonProperty("content")] public string? _content;
    /// <summary>
    /// Held as unparsed JSON, because its shape depends on the type of the event. A null is left
    /// out when writing.
    /// </summary>
    [JsonProperty(NullValueHandling = NullValueHandling.Ignore)] public JRaw? data;
    public string? requestId;
    /// <summary>Milliseconds since 1970.</summary>
    public long timestamp;

    /// <summary>
    /// Prefers the newer form and falls back to the older one, so readers needn't know which was
    /// sent. JsonIgnore is needed because _content already uses the name "content" in the JSON, and
    /// two members can't share it.
    /// </summary>
    [JsonIgnore] public string? content => data != null ? data.ToString() : _content;

    /// <summary>
    /// Returns the older form even if there is newer data, and null if only the newer was sent.
    /// </summary>
    public string? GetDeprecatedContent() => _content;
    public DateTime GetDateTime() => timestamp.ToDateTimeUtcFromUnixMs();
}

public class EventUserDto
{
    public string? userId;
    public string? displayName;
    public string? avatar;
    public string? avatarFrameId;

    public AvatarData CreateAvatarData() => AvatarData.CreateOrDefault(avatar, avatarFrameId);
}

// The data of guild events

public class GuildBossEventDto
{
    public string? sourceUserId;
    public AvatarData sourceAvatarData;
    public GuildBossSetId setId;
    public EncounterIndex encounterId;
    public int currentHp;
    public int damageDealt;
    /// <summary>
    /// Stays at level 1 if the JSON has no such field.
    /// </summary>
    public Level guildLevel = new(1);
    public GuildBossDamageType damageType;
    public GuildBossEncounterType guildBossEncounterType;
}

public class GuildQuestAddedEventDto
{
    public GuildQuestDto? quest;
}

public class GuildQuestUpdatedEventDto
{
    public QuestId questId;
    public int taskIndex;
    public int newAmount;
    public int oldAmount;
}

public class GuildQuestClaimedByGuildEventDto
{
    public QuestId questId;
    public Timestamp<Milliseconds, Server>? claimedAt;
    public int? participationPosition;
    public List<RewardDto>? participationRewards;
    public int currentGuildXp;
    /// <summary>
    /// Also level 1 unless the JSON tells otherwise.
    /// </summary>
    public Level currentGuildLevel = new(1);
}

public class GuildJoinRequestEventDto
{
    public string? userId;
    public string? guildId;
    /// <summary>
    /// Null if the JSON has no time, where a plain long would read as 0 and look like a real one.
    /// </summary>
    public long? rejectedOn;
    public long? createdOn;
}

public class GuildWarEndOfWarRewardEventDto
{
    public GuildWarEndOfWarRewardDto? warReward;
}

public class GuildWarEndOfSeasonRewardEventDto
{
    public GuildWarEndOfSeasonRewardDto? seasonReward;
}

public class GuildWarCheatEndedEventDto
{
    public LiveEventId liveEventId;
}

public class GuildWarPreparationCheatEndedEventDto
{
    public LiveEventId liveEventId;
}

public class GuildWarTargetMarkedChannelEventDto
{
    public string? warZoneId;
    public GuildWarTargetId targetId;
}

public class GuildWarTargetRemovedChannelEventDto
{
    public GuildWarTargetId targetId;
}

public class GuildWarAutoPickBattlefieldLevelSetChannelEventDto
{
    public bool autoPickBattlefieldLevel;
}

public class ReplayEventDto
{
    public string? replayId;
    public string? battleVersion;
    public GameMode gameMode;
    /// <summary>JSON of an <see cref="IReplayMetaDataDto"/>.</summary>
    public string? metaData;
}

/// <summary>The data of an event that the guild's chat shows between messages.</summary>
public abstract class GuildEventDataDto;

public class BossEncounterKilledGuildEventDto : GuildEventDataDto
{
    public SetIndex setIndex;
    public TierIndex tierIndex;
    public GuildBossSeasonConfigId seasonConfigId;
    public EncounterIndex encounterId;
    public GuildBossEncounterType guildBossEncounterType;
    public string? unitBossId;
}

public class GuildLevelUpGuildEventDto : GuildEventDataDto
{
    public Level level = new(1);
}

public class CheatWarningGuildEventDto : GuildEventDataDto
{
    /// <summary>
    /// Empty instead of null when the field is missing, so it can be shown without a check.
    /// </summary>
    public string message = "";
}

public class GuildWarTargetZoneSetEventDto : GuildEventDataDto
{
    public string? visualId;
}

public class GuildWarTargetZoneDestroyedDto : GuildEventDataDto
{
    public string? visualId;
}

public class SocialPlayerDto;
