using KalnCore;

namespace KalnMeta;

public interface IGuildStateChangedListener
{
    void HandleOnGuildStateChanged(bool gotKickedOut);
}

/// <summary>A view of the guild's chat.</summary>
public interface IGuildChatMessageListener
{
    /// <returns>Whether the view shows the message, which then counts as read.</returns>
    bool HandleOnGuildChatMessageReceived(IGuildChatMessage message);
    void RemoveGuildGiftingMessagesFrom(string userId);
    void RemoveGuildGiftingMessage(GuildGiftingRequestChatMessage message);
}

public interface IGuildChatConnectionStatusListener
{
    void HandleOnGuildChatConnectionStatusChanged(ConnectionStatus status);
}

public interface IGuildGiftingDonationReceivedListener
{
    void HandleGuildGiftingDonationReceived(string upgradeId, int amount, string? playerName);
}

/// <summary>Gifts to the player from members of the guild.</summary>
/// <param name="Amount">The total, including gifts of members who have left.</param>
public readonly record struct NewGuildDonationsToMe(IUpgradeModel Upgrade, Dictionary<GuildMember, int> Donors, int Amount);

/// <summary>The player's guild. The server owns it: changes that are made here at once are taken back when the server refuses.</summary>
public interface IGuildProgression
{
    // Members

    /// <returns>What prevents the guild from being made; the callback is not called then.</returns>
    CanCreateOrEditGuild CreateGuild(GuildStateUpdate guildUpdate, Action<Error?>? callback);

    /// <inheritdoc cref="CreateGuild"/>
    CanCreateOrEditGuild EditGuild(GuildStateUpdate guildUpdate, Action<Error?>? callback);

    /// <param name="callback">Gets the guilds; it is not called after an error.</param>
    void ListGuilds(
        int? maxRequiredHeroLevel, bool showFull, bool random, string? countryCode, Action<List<DisplayableGuild>>? callback, string? nameOrTag = null);

    /// <param name="callback">Gets the guild, or an error, and the guild's id.</param>
    void ViewGuild(string guildId, string? guildTag, Action<(GuildState? State, string? GuildId, Error? Error)>? callback);
    LeaveGuildResult LeaveGuild(Action<Error?>? callback);

    /// <summary>Joins a guild. The caller has to check whether the player must wait: <see cref="GetJoinCooldown"/>.</summary>
    void JoinGuild(string guildId, Action<Error?>? callback);
    void KickMemberFromGuild(string guildId, string memberId, Action<Error?>? callback);

    /// <returns>Whether the player is allowed to do this.</returns>
    bool SetGuildMemberRole(string memberUserId, GuildMemberRole role, Action<Error?>? callback);

    /// <param name="callback">Gets the id of the message in the chat.</param>
    /// <returns>False when the message is empty or there is no guild.</returns>
    bool SendGuildChatMessage(string? message, Action<long?, Error?>? callback);

    /// <param name="callback">Called at once without an error, and a second time with one if the server refuses.</param>
    void CreateGiftRequest(RewardType type, string giftId, Action<Error?>? callback);

    /// <summary>Gives one piece of an upgrade to another member.</summary>
    /// <param name="callback">Gets the player's reward at once, and is called a second time with an error if the server refuses.</param>
    void DonateToGiftRequest(string requestId, Action<Error?, int, ResourceType>? callback);

    // The state

    /// <summary>Fetches the guild's state; needed once after the start.</summary>
    void LoadInitialGuildState();

    /// <param name="response">The state; null fetches it.</param>
    void RefreshGuildState(GetGuildStateResponseDto? response);
    bool IsInGuild();
    bool IsGuildSuspended();
    string GetGuildSuspendedMessage();
    bool IsLoadingInitialGuildState();
    bool HasGuildState();
    GuildState? GetCurrentGuildState();

    /// <returns>Null without a guild.</returns>
    GuildMember? GetMyGuildMember();
    string? GetCurrentGuildId();
    bool IsJoiningGuild();
    bool IsLeavingGuild();
    bool IsCreatingGuild();
    bool WasKicked();

    /// <summary>The time until the next request is possible; negative when it is now.</summary>
    TimeSpan RemainingGiftingRequestCooldown();

    /// <summary>The gifts since the last start of the game; null when the player has asked for nothing.</summary>
    NewGuildDonationsToMe? GetNewGuildDonationsToMe();
    CanAskGuildForUpgrade CanAskGuildForUpgrade(IUpgradeModel upgrade, bool hasReachedXpLevel);
    int GetNamesChangesLeft();
    bool IsEmblemUnlocked(string emblemId);
    List<EmblemConfigDto> GetAllEmblems();
    string GetDefaultEmblemId();

    /// <returns>Null for a guild that was not shown since the start.</returns>
    DisplayableGuild? GetCachedGuild(string guildId);

    /// <summary>Makes the state of a guild that the player only looks at.</summary>
    GuildState GenerateGuildState(GuildStateDto? guildState, bool ignoreRank, GuildExtensionsDto? extension);

    /// <summary>The details that a new guild has at first.</summary>
    GuildState GetDefaultGuild();
    int GetCreateGuildCost();
    string GetDefaultCountryCode();
    int GetMinGuildNameCharacters();
    int GetMaxGuildNameCharacters();

    /// <returns>Null when the player may join now.</returns>
    TimeSpan? GetJoinCooldown();
    List<GuildLevelConfigDto>? GetGuildLevelConfigs();

    // Gifts in the inbox

    Dictionary<DateTime, List<IGuildRewardInboxItem>> GetRewardedGuildInboxItemsGroupedByDay();
    int GetClaimableCommunityRewardResourceAmount(ResourceType resourceType);
    GuildSubscriptionClaimableInboxItem? GetNewestCurrentPlayerGuildSubscriptionClaimableInboxItem();
    List<LootReward> ClaimGuildInboxItems();

    // Listeners

    void AddGuildStateChangeListener(IGuildStateChangedListener listener);
    void RemoveGuildStateChangeListener(IGuildStateChangedListener listener);
    void SetGuildGiftingDonationReceivedListener(IGuildGiftingDonationReceivedListener? listener);
    event Action<JoinOrLeave>? OnGuildJoinedOrLeaved;
    event Action? OnGuildJoinRequestsUpdated;
    void InvokeOnGuildJoinedOrLeaved(JoinOrLeave joinOrLeave);

    // The chat

    /// <summary>Sets the view of the chat and passes all present messages to it.</summary>
    void SetGuildChatMessageListener(IGuildChatMessageListener listener);
    void RemoveGuildChatMessageListener(IGuildChatMessageListener listener);
    int GetUnconsumedChatMessageCount();
    int GetNotSeenGiftingRequestsCount();
    GuildChatMessage? GetFirstUnconsumedChatMessage();

    /// <summary>Adds a listener and tells it the present status.</summary>
    void AddGuildChatConnectionStatusListener(IGuildChatConnectionStatusListener listener);
    void RemoveGuildChatConnectionStatusListener(IGuildChatConnectionStatusListener listener);
    void HandleGuildStateChangeForChat();
    void SetAllMessagesConsumed();
    bool HasOpenedGuildTab();
    void SetHasOpenedGuildTab();

    // Levels

    /// <summary>The values of an improvement: those of the highest level up to this one that sets them, or 0 and null.</summary>
    (int Value1, int? Value2) GetLastGuildImprovementValues(Level level, GuildImprovementType type);

    /// <returns>0 at the highest level.</returns>
    int GetGuildXpForNextLevel(Level level);
    bool IsMaxGuildLevel(Level level);
    bool HasUnclaimedGuildLevelUp();

    /// <summary>Claims the reward of the oldest new level.</summary>
    /// <returns>Null when there is none.</returns>
    GuildLevelUp? ClaimGuildLevelUp();
    bool HasUnclaimedOfferRewards();
    void SetGuildXpAndLevelLocally(int guildXp, Level guildLevel);

    // For developers. A server that does not agree says so with its next answer.

    void Cheat_AddGuildXp(int xp);
    void Cheat_AddGuildLevel(int levels);

    /// <summary>Forgets the guild, so that the server has to send everything again.</summary>
    void Cheat_ResetGuildLocally();

    // Requests to join

    GuildJoinRequestResult CanSendRequestToJoinGuild(string guildId);
    void RequestToJoinGuild(string guildId, Action<Error>? errorCallback);
    void CancelJoinGuildRequest(string guildId, Action<Error>? errorCallback);
    void RejectJoinGuildRequest(string userId, Action<Error>? errorCallback);

    /// <returns>Whether the answer was sent.</returns>
    bool AcceptJoinGuildRequest(string userId, Action<Error>? errorCallback);

    /// <param name="callback">Gets the requests, or null and the error, and the guild's id.</param>
    void GetJoinGuildRequests(string guildId, Action<List<JoinGuildRequestUser>?, string, Error?>? callback);

    /// <returns>0 for members who may not answer requests.</returns>
    int GetPendingGuildJoinRequestsAmount();
    void OnGuildJoinRequestCanceledUserEvent(GuildJoinRequestEventDto request);
    void OnGuildJoinRequestNewApplicationUserEvent(GuildJoinRequestEventDto request);
    void OnGuildJoinRequestRejectedUserEvent(GuildJoinRequestEventDto request);
    void OnGuildJoinRequestAcceptedUserEvent(GuildJoinRequestEventDto request);
    TimeSpan GetTimeToWaitToRequestGuildJoinAgain(string guildId);
}
