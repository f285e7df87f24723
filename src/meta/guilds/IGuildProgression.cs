using KalnCore;

namespace KalnMeta;

public interface IGuildStateChangedListener
{
    void HandleOnGuildStateChanged(bool gotKickedOut);
}

/// <summary>The chat as it is shown.</summary>
public interface IGuildChatMessageListener
{
    /// <returns>Whether it shows the message, which then counts as read.</returns>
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

/// <summary>What members gave the player.</summary>
/// <param name="Amount">Also counts what former members gave.</param>
public readonly record struct NewGuildDonationsToMe(IUpgradeModel Upgrade, Dictionary<GuildMember, int> Donors, int Amount);

/// <summary>The player's guild. The server owns it: what an operation changes at once is taken back when the server refuses.</summary>
public interface IGuildProgression
{
    // Members

    /// <returns>What speaks against it; the callback is then not called.</returns>
    CanCreateOrEditGuild CreateGuild(GuildStateUpdate guildUpdate, Action<Error?>? callback);

    /// <inheritdoc cref="CreateGuild"/>
    CanCreateOrEditGuild EditGuild(GuildStateUpdate guildUpdate, Action<Error?>? callback);

    /// <param name="callback">Not called when it fails.</param>
    void ListGuilds(
        int? maxRequiredHeroLevel, bool showFull, bool random, string? countryCode, Action<List<DisplayableGuild>>? callback, string? nameOrTag = null);

    /// <param name="callback">Gets the guild, or none with the error, and the guild's id.</param>
    void ViewGuild(string guildId, string? guildTag, Action<(GuildState? State, string? GuildId, Error? Error)>? callback);
    LeaveGuildResult LeaveGuild(Action<Error?>? callback);

    /// <summary>Whether the player has to wait is for the caller to ask: <see cref="GetJoinCooldown"/>.</summary>
    void JoinGuild(string guildId, Action<Error?>? callback);
    void KickMemberFromGuild(string guildId, string memberId, Action<Error?>? callback);

    /// <returns>Whether the player may do it.</returns>
    bool SetGuildMemberRole(string memberUserId, GuildMemberRole role, Action<Error?>? callback);

    /// <param name="callback">Gets the id of the message in the chat.</param>
    /// <returns>False when there is nothing to send, or nobody to send it to.</returns>
    bool SendGuildChatMessage(string? message, Action<long?, Error?>? callback);

    /// <param name="callback">Without an error it is called before the server has answered, and once more if that refuses.</param>
    void CreateGiftRequest(RewardType type, string giftId, Action<Error?>? callback);

    /// <summary>Gives one piece.</summary>
    /// <param name="callback">Gets what the player earned by it, before the server has answered. If that refuses it, the callback gets the error as well.</param>
    void DonateToGiftRequest(string requestId, Action<Error?, int, ResourceType>? callback);

    // The state

    /// <summary>Once a run.</summary>
    void LoadInitialGuildState();

    /// <param name="response">None fetches it.</param>
    void RefreshGuildState(GetGuildStateResponseDto? response);
    bool IsInGuild();
    bool IsGuildSuspended();
    string GetGuildSuspendedMessage();
    bool IsLoadingInitialGuildState();
    bool HasGuildState();
    GuildState? GetCurrentGuildState();

    /// <returns>None outside a guild.</returns>
    GuildMember? GetMyGuildMember();
    string? GetCurrentGuildId();
    bool IsJoiningGuild();
    bool IsLeavingGuild();
    bool IsCreatingGuild();
    bool WasKicked();

    /// <summary>Negative when it is over.</summary>
    TimeSpan RemainingGiftingRequestCooldown();

    /// <summary>Since the last run. None when the player has asked for nothing.</summary>
    NewGuildDonationsToMe? GetNewGuildDonationsToMe();
    CanAskGuildForUpgrade CanAskGuildForUpgrade(IUpgradeModel upgrade, bool hasReachedXpLevel);
    int GetNamesChangesLeft();
    bool IsEmblemUnlocked(string emblemId);
    List<EmblemConfigDto> GetAllEmblems();
    string GetDefaultEmblemId();

    /// <returns>None for a guild that was not seen in this run.</returns>
    DisplayableGuild? GetCachedGuild(string guildId);

    /// <summary>For a guild that the player looks at.</summary>
    GuildState GenerateGuildState(GuildStateDto? guildState, bool ignoreRank, GuildExtensionsDto? extension);

    /// <summary>What a new guild begins with.</summary>
    GuildState GetDefaultGuild();
    int GetCreateGuildCost();
    string GetDefaultCountryCode();
    int GetMinGuildNameCharacters();
    int GetMaxGuildNameCharacters();

    /// <returns>None when the player may join at once.</returns>
    TimeSpan? GetJoinCooldown();
    List<GuildLevelConfigDto>? GetGuildLevelConfigs();

    // Gifts in the inbox

    Dictionary<DateTime, List<IGuildRewardInboxItem>> GetRewardedGuildInboxItemsGroupedByDay();
    int GetClaimableCommunityRewardResourceAmount(ResourceType resourceType);
    GuildSubscriptionClaimableInboxItem? GetNewestCurrentPlayerGuildSubscriptionClaimableInboxItem();
    List<LootReward> ClaimGuildInboxItems();

    // Who wants to know

    void AddGuildStateChangeListener(IGuildStateChangedListener listener);
    void RemoveGuildStateChangeListener(IGuildStateChangedListener listener);
    void SetGuildGiftingDonationReceivedListener(IGuildGiftingDonationReceivedListener? listener);
    event Action<JoinOrLeave>? OnGuildJoinedOrLeaved;
    event Action? OnGuildJoinRequestsUpdated;
    void InvokeOnGuildJoinedOrLeaved(JoinOrLeave joinOrLeave);

    // The chat

    /// <summary>Shows it all that there is.</summary>
    void SetGuildChatMessageListener(IGuildChatMessageListener listener);
    void RemoveGuildChatMessageListener(IGuildChatMessageListener listener);
    int GetUnconsumedChatMessageCount();
    int GetNotSeenGiftingRequestsCount();
    GuildChatMessage? GetFirstUnconsumedChatMessage();

    /// <summary>Tells it the status at once.</summary>
    void AddGuildChatConnectionStatusListener(IGuildChatConnectionStatusListener listener);
    void RemoveGuildChatConnectionStatusListener(IGuildChatConnectionStatusListener listener);
    void HandleGuildStateChangeForChat();
    void SetAllMessagesConsumed();
    bool HasOpenedGuildTab();
    void SetHasOpenedGuildTab();

    // Levels

    /// <summary>Those of the highest level up to this one that sets them; 0 and none without one.</summary>
    (int Value1, int? Value2) GetLastGuildImprovementValues(Level level, GuildImprovementType type);

    /// <returns>0 at the highest level.</returns>
    int GetGuildXpForNextLevel(Level level);
    bool IsMaxGuildLevel(Level level);
    bool HasUnclaimedGuildLevelUp();

    /// <summary>Claims the oldest.</summary>
    /// <returns>None when there is none.</returns>
    GuildLevelUp? ClaimGuildLevelUp();
    bool HasUnclaimedOfferRewards();
    void SetGuildXpAndLevelLocally(int guildXp, Level guildLevel);

    // For developers. A server that does not agree says so with its next answer.

    void Cheat_AddGuildXp(int xp);
    void Cheat_AddGuildLevel(int levels);

    /// <summary>The server has to tell all of it again.</summary>
    void Cheat_ResetGuildLocally();

    // Requests to join

    GuildJoinRequestResult CanSendRequestToJoinGuild(string guildId);
    void RequestToJoinGuild(string guildId, Action<Error>? errorCallback);
    void CancelJoinGuildRequest(string guildId, Action<Error>? errorCallback);
    void RejectJoinGuildRequest(string userId, Action<Error>? errorCallback);

    /// <returns>Whether it was sent.</returns>
    bool AcceptJoinGuildRequest(string userId, Action<Error>? errorCallback);

    /// <param name="callback">Gets the requests, or none with the error, and the guild's id.</param>
    void GetJoinGuildRequests(string guildId, Action<List<JoinGuildRequestUser>?, string, Error?>? callback);

    /// <returns>0 for who may not answer them.</returns>
    int GetPendingGuildJoinRequestsAmount();
    void OnGuildJoinRequestCanceledUserEvent(GuildJoinRequestEventDto request);
    void OnGuildJoinRequestNewApplicationUserEvent(GuildJoinRequestEventDto request);
    void OnGuildJoinRequestRejectedUserEvent(GuildJoinRequestEventDto request);
    void OnGuildJoinRequestAcceptedUserEvent(GuildJoinRequestEventDto request);
    TimeSpan GetTimeToWaitToRequestGuildJoinAgain(string guildId);
}
