using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>Remembers how far the player has read the guild's chat.</summary>
public interface IChatMessageSeen
{
    /// <returns>Whether the message had not been seen before.</returns>
    bool SetChatMessageSeen(string? guildId, long eventId);
    bool IsChatMessageSeen(string? guildId, long eventId);
}

/// <summary>What the game knows of the player's guild. Times are milliseconds since 1970 by the server's clock.</summary>
public interface IGuildProgressionData : IChatMessageSeen
{
    /// <summary>Removes the guild from the player's state.</summary>
    /// <param name="maybeWasKicked">Whether the guild, if there was one, has removed the player.</param>
    void Reset(bool maybeWasKicked);
    bool HasGuildId();
    string? GuildId { get; }
    long? LastJoinedAt { get; }

    /// <summary>The player's requests to join guilds. The list may be changed directly.</summary>
    List<PlayerState.GuildJoinRequestDto> JoinRequests { get; }
    bool HasGuildState();

    /// <summary>The guild's state. Setting it for the first time means that the player has joined; it is never set to null.</summary>
    GuildState? GuildState { get; set; }
    DateTime LastGiftingRequestTime { get; set; }
    long LastSessionsLastDonationTimestamp { get; }
    long ThisSessionsLastDonationTimestamp { set; }

    /// <summary>All messages, the oldest first.</summary>
    IEnumerable<GuildChatMessage> GetAllChatMessages();

    /// <returns>Whether the message is new.</returns>
    bool AddChatMessage(GuildChatMessage message);
    void MarkGiftingRequestAsSeen(string giftingRequestId, bool seen);

    /// <returns>Whether any entry was removed.</returns>
    bool ClearSeenGiftingRequests(List<string> giftingRequestIdsNotToClear);
    bool HasSeenGiftingRequest(string giftingRequestId);
    bool HasOpenedGuildTab { get; set; }
    bool IsCreatingGuild { get; set; }
    bool IsJoiningGuild { get; set; }
    bool IsLeavingGuild { get; set; }

    /// <summary>Whether the player was removed from his guild. Until he joins another one or restarts the game, states of a guild from the server are ignored, because they may be older.</summary>
    bool WasKicked { get; set; }

    /// <summary>How many guilds the player can join without waiting.</summary>
    int FreeGuildJoinCounter { get; set; }
}

public class ChatMessagesSeen : IChatMessageSeen
{
    [JsonProperty("lastSeenEventId")] private long _lastSeenEventId;
    [JsonProperty("guildId")] private string? _guildId;

    public bool SetChatMessageSeen(string? guildId, long eventId)
    {
        if (string.IsNullOrEmpty(guildId) || IsChatMessageSeen(guildId, eventId)) return false;
        (_guildId, _lastSeenEventId) = (guildId, eventId);
        return true;
    }

    public bool IsChatMessageSeen(string? guildId, long eventId) => guildId != null && guildId == _guildId && _lastSeenEventId >= eventId;
    public void Reset() => (_lastSeenEventId, _guildId) = (0, null);
}

[JsonObject(MemberSerialization.OptIn)]
public class GuildProgressionData : IGuildProgressionData, ISavedRecord
{
    public const int MAX_CHAT_MESSAGE_CACHE_SIZE = 200;

    [JsonProperty] public string? guildId;
    [JsonProperty] public long? lastJoinedAt;
    [JsonProperty] public GuildState? guildState;
    [JsonProperty] public ChatMessagesSeen chatMessagesSeen = new();
    [JsonProperty] public long lastGiftingRequestAt;
    [JsonProperty] public long lastSessionsLastDonationTimestamp;
    [JsonProperty] public bool hasOpenedGuildTab;
    [JsonProperty] public List<string> giftingRequestsSeen = [];
    [JsonProperty] public List<PlayerState.GuildJoinRequestDto> joinRequests = [];
    [JsonProperty] public int freeGuildJoinCounter;

    private SortedDictionary<long, GuildChatMessage>? _chatMessageCache;

    /// <summary>Takes over what the server knows.</summary>
    public void Init(GuildInfoDto guildInfo)
    {
        joinRequests = guildInfo.joinRequests ?? [];
        if (!WasKicked)
        {
            if (string.IsNullOrEmpty(guildInfo.guildId)) Reset(maybeWasKicked: false);
            else guildId = guildInfo.guildId;
            (lastGiftingRequestAt, freeGuildJoinCounter) = (guildInfo.lastGiftingRequestAt ?? 0, guildInfo.freeGuildJoinCounter);
        }
        lastJoinedAt = guildInfo.lastJoinedAt;
    }

    public void Reset(bool maybeWasKicked)
    {
        if (maybeWasKicked && guildId != null) WasKicked = true;
        (guildId, guildState, _chatMessageCache) = (null, null, null);
        chatMessagesSeen.Reset();
        IsCreatingGuild = IsJoiningGuild = IsLeavingGuild = false;
        (lastGiftingRequestAt, lastSessionsLastDonationTimestamp, hasOpenedGuildTab) = (0, 0, false);
    }

    void ISavedRecord.Reset() => ResetUser();

    /// <summary>Resets everything for a new player.</summary>
    public void ResetUser()
    {
        Reset(maybeWasKicked: false);
        (lastJoinedAt, freeGuildJoinCounter, WasKicked) = (null, 0, false);
        joinRequests = [];
        giftingRequestsSeen.Clear();
    }

    public bool HasGuildId() => !string.IsNullOrEmpty(guildId);
    public string? GuildId => guildId;
    public long? LastJoinedAt => lastJoinedAt;
    public List<PlayerState.GuildJoinRequestDto> JoinRequests => joinRequests;
    public bool HasGuildState() => guildState != null;

    public GuildState? GuildState
    {
        get => guildState;
        set
        {
            ArgumentNullException.ThrowIfNull(value);
            if (!HasGuildId()) lastJoinedAt = lastSessionsLastDonationTimestamp = TimeManager.ServerTimeUtc().ToMillisSince1970Long();
            guildState = value;
            IsJoiningGuild = WasKicked = false;
            guildId = value.Id;
        }
    }

    public DateTime LastGiftingRequestTime
    {
        get => lastGiftingRequestAt.ToDateTimeUtcFromUnixMs();
        set => lastGiftingRequestAt = value.ToMillisSince1970Long();
    }

    public long LastSessionsLastDonationTimestamp => lastSessionsLastDonationTimestamp;
    public long ThisSessionsLastDonationTimestamp { set => lastSessionsLastDonationTimestamp = value; }

    public IEnumerable<GuildChatMessage> GetAllChatMessages() => (_chatMessageCache ??= []).Values;

    public bool AddChatMessage(GuildChatMessage message)
    {
        _chatMessageCache ??= [];
        if (!_chatMessageCache.TryAdd(message.EventId, message)) return false;
        while (_chatMessageCache.Count > MAX_CHAT_MESSAGE_CACHE_SIZE) _chatMessageCache.Remove(_chatMessageCache.First().Key);
        return true;
    }

    public void MarkGiftingRequestAsSeen(string giftingRequestId, bool seen)
    {
        if (!seen) giftingRequestsSeen.Remove(giftingRequestId);
        else if (!HasSeenGiftingRequest(giftingRequestId)) giftingRequestsSeen.Add(giftingRequestId);
    }

    public bool ClearSeenGiftingRequests(List<string> giftingRequestIdsNotToClear) =>
        giftingRequestsSeen.RemoveAll(id => !giftingRequestIdsNotToClear.Contains(id)) > 0;
    public bool HasSeenGiftingRequest(string giftingRequestId) => giftingRequestsSeen.Contains(giftingRequestId);

    public bool HasOpenedGuildTab { get => hasOpenedGuildTab; set => hasOpenedGuildTab = value; }
    public bool IsCreatingGuild { get; set; }
    public bool IsJoiningGuild { get; set; }
    public bool IsLeavingGuild { get; set; }
    public bool WasKicked { get; set; }
    public int FreeGuildJoinCounter { get => freeGuildJoinCounter; set => freeGuildJoinCounter = value; }

    public bool SetChatMessageSeen(string? guildId, long eventId) => chatMessagesSeen.SetChatMessageSeen(guildId, eventId);
    public bool IsChatMessageSeen(string? guildId, long eventId) => chatMessagesSeen.IsChatMessageSeen(guildId, eventId);
}
