/*
 * Brings stored chat messages and gifting requests to the one registered view and keeps track of
 * what has been read. A new message is stored, counted if unread and offered to the view; when the
 * view returns true, it is marked as seen and the count goes down. Gifting messages are built anew
 * from the guild's requests and have their own seen marks. When the guild changes, stored messages
 * get current user data and the changed ones are offered again. Connection listeners are separate
 * from the view, and there can be several.
 */
using KalnCore;

namespace KalnMeta;

// The chat: one view shows it, and what it takes counts as read
public sealed partial class GuildProgression
{
    private readonly Publisher<IGuildChatConnectionStatusListener> _guildChatConnectionStatusListeners = new();
    /// <summary>
    /// A newly set view replaces the earlier one. While this is null, messages stay unread.
    /// </summary>
    private IGuildChatMessageListener? _chatMessageReceivedListener;
    /// <summary>
    /// Kept as a running number so that asking for it needs no search. Setting a view counts it
    /// afresh from the stored messages.
    /// </summary>
    private int _unconsumedChatMessagesCount;
    private GuildChatMessage? _firstUnconsumedChatMessage;
    /// <summary>
    /// Remembered so that a listener who joins later can be told the present status.
    /// </summary>
    private ConnectionStatus _lastConnectionStatus = ConnectionStatus.NotConnected;

    /// <summary>
    /// Returns false, without calling back, when the message is empty or there is no guild. True
    /// means only that the message was handed to the service; the callback later gets either the
    /// event id or the error.
    /// </summary>
    public bool SendGuildChatMessage(string? message, Action<long?, Error?>? callback)
    {
        if (string.IsNullOrEmpty(message) || GetCurrentGuildId() is not { Length: > 0 } guildId) return false;
        _logger.AddBreadcrumb(LogTopic.Guild, "Send guild chant message");
        _playerEventService.SendGuildChatMessage(guildId, message, (response, error) => callback?.Invoke(error == null ? response?.GetEventId() : null, error));
        return true;
    }

    public int GetUnconsumedChatMessageCount() => _unconsumedChatMessagesCount;
    public GuildChatMessage? GetFirstUnconsumedChatMessage() => _firstUnconsumedChatMessage;
    /// <summary>
    /// Counts the requests without a seen mark, and gives 0 while there is no guild state.
    /// </summary>
    public int GetNotSeenGiftingRequestsCount() =>
        State?.GiftingRequests.Count(request => !_guildProgressionData.HasSeenGiftingRequest(request.Id)) ?? 0;

    /// <summary>
    /// The view has to be stored before anything is offered, because ConsumeChatMessage does
    /// nothing without one. It then receives the stored messages first and the gifting requests
    /// after them.
    /// </summary>
    public void SetGuildChatMessageListener(IGuildChatMessageListener listener)
    {
        _logger.AddBreadcrumb(LogTopic.Guild, "Set chat message listener");
        _chatMessageReceivedListener = listener;
        // Works on a copy, so the stored messages may change while the view handles them.
        ConsumeChatMessages(_guildProgressionData.GetAllChatMessages().ToList());
        // Old messages are dropped from the list, so unread ones among them no longer count.
        _unconsumedChatMessagesCount = _guildProgressionData.GetAllChatMessages().Count(IsUnread);
        // Comes after the recount, which covers stored chat messages only; gifting requests are
        // not part of that number.
        GenerateAndConsumeGiftingMessages();
    }

    public void RemoveGuildChatMessageListener(IGuildChatMessageListener listener)
    {
        _logger.AddBreadcrumb(LogTopic.Guild, "Remove chat message listener");
        // The comparison matters when views change: if the old one is removed after the new one
        // was set, the new one stays.
        if (_chatMessageReceivedListener == listener) _chatMessageReceivedListener = null;
    }

    private void AddChatMessageIfNew(GuildChatMessage message)
    {
        // A message that the store does not accept ends here, so it is neither counted nor shown.
        if (!_guildProgressionData.AddChatMessage(message)) return;
        // Needed below to tell whether the view took the message, since consuming it can lower the
        // count again.
        int before = _unconsumedChatMessagesCount;
        if (IsUnread(message)) _unconsumedChatMessagesCount++;
        _userProgressionSave.Save(UserProgressionSaveType.Chat);
        ConsumeChatMessage(message);
        // The count is one higher only if the message was unread and the view did not take it:
        // from 2 it goes to 3 and stays there, or falls back to 2 when taken. The negated
        // comparison is also true when no first message is known. Otherwise only an earlier
        // message replaces it, so 9:00 replaces 10:00 and 11:00 does not.
        if (_unconsumedChatMessagesCount == before + 1 && !(_firstUnconsumedChatMessage?.Time <= message.Time)) _firstUnconsumedChatMessage = message;
    }

    /// <summary>Whether a message is news to the player. His own words and deeds are not, but events about him are.</summary>
    private bool IsUnread(GuildChatMessage message) =>
        (message.SourceUser?.IsMe != true || message.EventType is GuildEventType.InactiveLeader or GuildEventType.GuildLevelUp or GuildEventType.GuildCheatWarning)
        && !_guildProgressionData.IsChatMessageSeen(GetCurrentGuildId(), message.EventId);

    private void ConsumeChatMessages(IEnumerable<IGuildChatMessage> messages)
    {
        foreach (IGuildChatMessage message in messages) ConsumeChatMessage(message);
    }

    private void ConsumeChatMessage(IGuildChatMessage message)
    {
        // Without a view the result is null, which also differs from true, so the message stays
        // unread just as when the view declines it.
        if (_chatMessageReceivedListener?.HandleOnGuildChatMessageReceived(message) != true) return;
        if (message is GuildChatMessage) SetChatMessageConsumed(GetCurrentGuildId(), message);
        else if (message is GuildGiftingRequestChatMessage { RequestId: { Length: > 0 } requestId })
        {
            // Gifting messages share the event id -1, so the request id has to identify them here.
            _guildProgressionData.MarkGiftingRequestAsSeen(requestId, seen: true);
            Save();
        }
    }

    private void SetChatMessageConsumed(string? guildId, IGuildChatMessage message)
    {
        // When the store reports no change, nothing is saved and the count stays as it is.
        if (!_guildProgressionData.SetChatMessageSeen(guildId, message.EventId)) return;
        _userProgressionSave.Save(UserProgressionSaveType.Chat);
        _unconsumedChatMessagesCount = Math.Max(_unconsumedChatMessagesCount - 1, 0);
    }

    /// <summary>
    /// Works without asking the view, so it also applies when none is set. Without a guild only the
    /// first unread message is forgotten.
    /// </summary>
    public void SetAllMessagesConsumed()
    {
        _logger.AddBreadcrumb(LogTopic.Guild, "Set all messages consumed");
        _firstUnconsumedChatMessage = null;
        if (State is not { } guild) return;
        foreach (GuildChatMessage message in _guildProgressionData.GetAllChatMessages()) SetChatMessageConsumed(GetCurrentGuildId(), message);
        foreach (GiftingRequest request in guild.GiftingRequests) _guildProgressionData.MarkGiftingRequestAsSeen(request.Id, seen: true);
        // Saves the marks of the gifting requests; those of the chat messages were saved on the
        // way by SetChatMessageConsumed.
        Save();
    }

    // The sender of a message. The guild's list of members is newer than the data in the message.

    private GuildChatUser? GenerateChatUser(EventUserDto? user) => user == null ? null : GuildChatUser.CreateByCombining(
        new(user.userId, user.displayName, user.CreateAvatarData(), IsMe(user.userId)), GenerateChatUser(user.userId));

    /// <summary>
    /// Looks the user up among the guild's members and gives null when he is not found. For the
    /// player himself, name and avatar come from his own progression, and only the id and role from
    /// the guild.
    /// </summary>
    private GuildChatUser? GenerateChatUser(string? userId) => GetMember(userId) switch
    {
        null => null,
        { IsMe: true } me => new(me.UserId, _playerProgression.GetName(), _playerProgression.GetSelectedAvatar(), true, me.role),
        { } member => GuildChatUser.FromGuildMember(member),
    };

    public void HandleGuildStateChangeForChat()
    {
        _logger.AddBreadcrumb(LogTopic.Guild, "Handle guild state change for chat");
        GenerateAndConsumeGiftingMessages();
        UpdateChatMessageUsers();
    }

    /// <summary>
    /// Replaces the users in stored messages when their current data differs, for example after a
    /// new name or role. A user who is no longer found keeps the data the message already has.
    /// </summary>
    private void UpdateChatMessageUsers()
    {
        // Changed messages are gathered first, so the view is called only after the loop over the
        // stored ones has ended.
        List<GuildChatMessage> changed = [];
        foreach (GuildChatMessage message in _guildProgressionData.GetAllChatMessages())
        {
            // Equals compares id, name, avatar, role and the mark for the player, so a message
            // whose users are unchanged is not offered again.
            if (message.SourceUser != null && GenerateChatUser(message.SourceUser.UserId) is { } source && !source.Equals(message.SourceUser))
            {
                message.SourceUser = source;
                changed.Add(message);
            }
            if (message.TargetUser != null && GenerateChatUser(message.TargetUser.UserId) is { } target && !target.Equals(message.TargetUser))
            {
                message.TargetUser = target;
                changed.Add(message);
            }
        }
        ConsumeChatMessages(changed);
    }

    // What members ask for

    private GuildGiftingRequestChatMessage GenerateGiftingMessage(GiftingRequest request)
    {
        // A recipient who is not found among the members still gets a user, with his id, no name
        // and the default avatar.
        GuildChatUser user = GenerateChatUser(request.Recipient) ?? new(request.Recipient, null, AvatarData.CreateDefault(), false);
        return new(request.CreatedAt.ToDateTimeUtcFromUnixMs(), user, _upgradeProgression.GetUpgrade(request.Reward.id!))
        {
            RequestedAmount = request.Reward.amount, ReceivedAmount = request.ReceivedAmount, IsMine = user.IsMe, RequestId = request.Id,
            ResourceTypeReward = _globalValues.guildsGiftRequestDonationRewardResourceType,
            ResourceRewardAmount = GetGuildGiftingRequestDonationResourceReward(request.Id),
        };
    }

    private void GenerateAndConsumeGiftingMessages()
    {
        if (State is not { } guild) return;
        // Requests from players who have left the guild are passed over. The list is completed
        // before the view gets its first message, so the query is not running while the view
        // works.
        ConsumeChatMessages(guild.GiftingRequests.Where(request => IsMemberOfCurrentGuild(request.Recipient)).DistinctBy(request => request.CreatedAt)
            .Select(GenerateGiftingMessage).ToList());
    }

    /// <summary>
    /// Returns null for an unknown request. Otherwise the message is returned whether or not the
    /// view took it.
    /// </summary>
    private GuildGiftingRequestChatMessage? GenerateAndConsumeGiftingMessage(string requestId)
    {
        if (GetGiftingRequest(requestId) is not { } request) return null;
        GuildGiftingRequestChatMessage message = GenerateGiftingMessage(request);
        ConsumeChatMessage(message);
        return message;
    }

    private void BroadcastToRemoveGiftingMessage(GuildGiftingRequestChatMessage message) => _chatMessageReceivedListener?.RemoveGuildGiftingMessage(message);

    private void BroadcastToRemoveGiftingMessagesFrom(string userId)
    {
        _logger.AddBreadcrumb(LogTopic.Guild, "Broadcast remove gift message from: {0}", userId);
        _chatMessageReceivedListener?.RemoveGuildGiftingMessagesFrom(userId);
    }

    // The connection

    public void HandleOnConnectionStatusChanged(ConnectionStatus status)
    {
        _logger.AddBreadcrumb(LogTopic.Guild, "Handle on connection status changed: {0}", status);
        // Set before the listeners are told, so one that subscribes during the loop is greeted
        // with the new status.
        _lastConnectionStatus = status;
        foreach (IGuildChatConnectionStatusListener listener in _guildChatConnectionStatusListeners.IterateOverSubscribers()) listener.HandleOnGuildChatConnectionStatusChanged(status);
        // Runs after the listeners have been told, and only for Connected.
        if (status == ConnectionStatus.Connected) RetryFetch();
    }

    public void AddGuildChatConnectionStatusListener(IGuildChatConnectionStatusListener listener)
    {
        _logger.AddBreadcrumb(LogTopic.Guild, "Add chat connection listener");
        _guildChatConnectionStatusListeners.Subscribe(listener);
        // Tells the new listener the present status at once, so it need not wait for a change.
        // Before any change that is NotConnected.
        listener.HandleOnGuildChatConnectionStatusChanged(_lastConnectionStatus);
    }

    public void RemoveGuildChatConnectionStatusListener(IGuildChatConnectionStatusListener listener)
    {
        _logger.AddBreadcrumb(LogTopic.Guild, "Remove chat connection listener");
        _guildChatConnectionStatusListeners.Unsubscribe(listener);
    }
}
