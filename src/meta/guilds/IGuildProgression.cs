namespace KalnMeta;

/// <summary>The player's guild.</summary>
public interface IGuildProgression
{
    bool IsInGuild();
    bool IsGuildSuspended();

    /// <returns>None outside a guild.</returns>
    GuildMember? GetMyGuildMember();

    /// <inheritdoc cref="GetMyGuildMember"/>
    string? GetCurrentGuildId();
    bool HasOpenedGuildTab();
    bool HasUnclaimedGuildLevelUp();
    bool HasUnclaimedOfferRewards();
    int GetUnconsumedChatMessageCount();
    int GetNotSeenGiftingRequestsCount();
    int GetPendingGuildJoinRequestsAmount();

    void RefreshGuildState(Action? onFinished);
    GuildState? GetCurrentGuildState();
    void OnGuildJoinRequestAcceptedUserEvent(GuildJoinRequestEventDto request);
    void OnGuildJoinRequestRejectedUserEvent(GuildJoinRequestEventDto request);
    void OnGuildJoinRequestNewApplicationUserEvent(GuildJoinRequestEventDto request);
    void OnGuildJoinRequestCanceledUserEvent(GuildJoinRequestEventDto request);
}
