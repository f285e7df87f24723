using Newtonsoft.Json;

namespace KalnMeta;

public interface IGuildChatMessage
{
    long EventId { get; }
    GuildEventType EventType { get; }
    DateTime Time { get; }
}

/// <summary>A message for which the game remembers that the player has read it.</summary>
public interface IConsumableGuildChatMessage : IGuildChatMessage;

/// <summary>Something that a member wrote, or that happened in the guild.</summary>
public class GuildChatMessage(
    long eventId, GuildEventType eventType, DateTime time, GuildChatUser? sourceUser, GuildChatUser? targetUser, string? content) : IConsumableGuildChatMessage
{
    public long EventId { get; } = eventId;
    public GuildEventType EventType { get; } = eventType;
    public DateTime Time { get; } = time;
    public bool Consumed { get; set; }
    public GuildChatUser? SourceUser { get; set; } = sourceUser;
    public GuildChatUser? TargetUser { get; set; } = targetUser;
    public string? Content { get; } = content;

    public bool HasValidContent() => Content != null;
    public bool IsValidSystemMessage() => true;

    /// <returns>Null when the message has no content of this type.</returns>
    public T? GetContent<T>()
    {
        if (string.IsNullOrEmpty(Content)) return default;
        try
        {
            return JsonConvert.DeserializeObject<T>(Content);
        }
        // All exceptions are caught, because identifiers and levels refuse bad values in their own ways.
        catch (Exception)
        {
            return default;
        }
    }
}

/// <summary>A member asks for upgrades.</summary>
public class GuildGiftingRequestChatMessage(DateTime time, GuildChatUser sourceUser, IUpgradeModel upgradeModel) : IGuildChatMessage
{
    public long EventId => -1;
    public GuildEventType EventType => GuildEventType.GiftingRequestCreated;
    public DateTime Time { get; } = time;
    public GuildChatUser SourceUser { get; set; } = sourceUser;
    public IUpgradeModel UpgradeModel { get; } = upgradeModel;
    public int RequestedAmount { get; init; }
    public int ReceivedAmount { get; init; }

    /// <summary>The resource that donors get for each piece.</summary>
    public ResourceType ResourceTypeReward { get; init; }
    public int ResourceRewardAmount { get; init; }
    public bool IsMine { get; init; }
    public string RequestId { get; init; } = "";
}

public sealed class GuildChatUser(string? userId, string? name, AvatarData avatar, bool isMe, GuildMemberRole? role = null) : IEquatable<GuildChatUser>
{
    public readonly string? UserId = userId;
    public readonly string? Name = name;
    public readonly AvatarData Avatar = avatar;
    public readonly bool IsMe = isMe;
    /// <summary>The member's role; null for a player outside the guild.</summary>
    public readonly GuildMemberRole? Role = role;

    public static GuildChatUser FromGuildMember(GuildMember member) => new(member.UserId, member.PlayerName, member.avatar, member.IsMe, member.role);

    /// <summary>Combines two records of a user. Values of the second one win.</summary>
    public static GuildChatUser? CreateByCombining(GuildChatUser? sourceUser, GuildChatUser? updateUser)
    {
        if (sourceUser == null || updateUser == null) return updateUser ?? sourceUser;
        static string? Choose(string? source, string? update) => string.IsNullOrEmpty(update) ? source : update;
        return new(
            Choose(sourceUser.UserId, updateUser.UserId), Choose(sourceUser.Name, updateUser.Name),
            new(Choose(sourceUser.Avatar.AvatarId, updateUser.Avatar.AvatarId), Choose(sourceUser.Avatar.FrameId, updateUser.Avatar.FrameId)),
            sourceUser.IsMe || updateUser.IsMe, updateUser.Role ?? sourceUser.Role);
    }

    public GuildMemberRole SafeRole() => Role ?? GuildMemberRole.None;

    public bool Equals(GuildChatUser? other) => other != null
        && (UserId, Name, Avatar, IsMe, Role) == (other.UserId, other.Name, other.Avatar, other.IsMe, other.Role);
    public override bool Equals(object? other) => Equals(other as GuildChatUser);
    public override int GetHashCode() => UserId?.GetHashCode() ?? 0;
}
