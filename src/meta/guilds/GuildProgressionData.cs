using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>How far the player has read the chat of the guild.</summary>
public interface IChatMessageSeen
{
    /// <returns>Whether it is news.</returns>
    bool SetChatMessageSeen(string? guildId, long eventId);
    bool IsChatMessageSeen(string? guildId, long eventId);
}

/// <summary>What is known of the player's guild. Times are milliseconds since 1970 by the server's clock.</summary>
public interface IGuildProgressionData : IChatMessageSeen
{
    /// <summary>Leaves the guild.</summary>
    /// <param name="maybeWasKicked">If there was a guild, it has removed the player.</param>
    void Reset(bool maybeWasKicked);
    bool HasGuildId();
    string? GuildId { get; }
    long? LastJoinedAt { get; }

    /// <summary>Requests of the player, to be changed in place.</summary>
    List<PlayerState.GuildJoinRequestDto> JoinRequests { get; }
    bool HasGuildState();

    /// <summary>To set the first one is to join. It is never set to none.</summary>
    GuildState? GuildState { get; set; }
    DateTime LastGiftingRequestTime { get; set; }
    long LastSessionsLastDonationTimestamp { get; }
    long ThisSessionsLastDonationTimestamp { set; }

    /// <summary>The oldest first.</summary>
    IEnumerable<GuildChatMessage> GetAllChatMessages();

    /// <returns>Whether it was not there yet.</returns>
    bool AddChatMessage(GuildChatMessage message);
    void MarkGiftingRequestAsSeen(string giftingRequestId, bool seen);

    /// <returns>Whether one was forgotten.</returns>
    bool ClearSeenGiftingRequests(List<string> giftingRequestIdsNotToClear);
    bool HasSeenGiftingRequest(string giftingRequestId);
    bool HasOpenedGuildTab { get; set; }
    bool IsCreatingGuild { get; set; }
    bool IsJoiningGuild { get; set; }
    bool IsLeavingGuild { get; set; }

    /// <summary>Until the player joins another guild or starts again, the server's word on the guild is not taken: it may be older.</summary>
    bool WasKicked { get; set; }

    /// <summary>Guilds that may be joined without waiting.</summary>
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

    /// <summary>Takes what the server knows.</summary>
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

    /// <summary>Begins anew as a new player.</summary>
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
