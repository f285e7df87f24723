namespace KalnMeta;

/// <summary>The guild of the player.</summary>
public class GuildProgressionData
{
    public string? guildId;
    /// <summary>Milliseconds since 1970, as all times here.</summary>
    public long? lastJoinedAt;
    public long lastGiftingRequestAt;
    public List<string> giftingRequestsSeen = [];
    public List<PlayerState.GuildJoinRequestDto> joinRequests = [];
    /// <summary>Guilds that may be joined without waiting.</summary>
    public int freeGuildJoinCounter;

    bool _wasKicked;

    public void Init(GuildInfoDto guild)
    {
        (guildId, lastJoinedAt, lastGiftingRequestAt) = (guild.guildId, guild.lastJoinedAt, guild.lastGiftingRequestAt ?? 0);
        (freeGuildJoinCounter, joinRequests) = (guild.freeGuildJoinCounter, guild.joinRequests ?? []);
    }

    /// <param name="maybeWasKicked">If there was a guild, it may have removed the player.</param>
    public void Reset(bool maybeWasKicked)
    {
        _wasKicked = maybeWasKicked && (_wasKicked || !string.IsNullOrEmpty(guildId));
        (guildId, lastJoinedAt, lastGiftingRequestAt) = (null, null, 0);
        joinRequests = [];
    }

    public bool WasKicked() => _wasKicked;
}
