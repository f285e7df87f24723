namespace KalnMeta.PlayerState;

/// <summary>What the player has to do with the guild boss.</summary>
public class GuildStateDto
{
    public GuildBossDto? guildBoss;
}

/// <summary>A request of the player. The client makes one as well when it sends it.</summary>
public class GuildJoinRequestDto
{
    public string? guildId;
    public long? createdOn;
    public long? rejectedOn;
}

/// <summary>Empty: what a subscription gives is told by the configuration's record of this name.</summary>
public class SubscriptionDto;
