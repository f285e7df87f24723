namespace KalnMeta.PlayerState;

/// <summary>The player's own progress against the guild boss.</summary>
public class GuildStateDto
{
    public GuildBossDto? guildBoss;
}

/// <summary>A request of the player to join a guild. The client adds one itself when it sends the request.</summary>
public class GuildJoinRequestDto
{
    public string? guildId;
    public long? createdOn;
    public long? rejectedOn;
}

/// <summary>Has no members: the rewards of a subscription are in the configuration's SubscriptionDto.</summary>
public class SubscriptionDto;
