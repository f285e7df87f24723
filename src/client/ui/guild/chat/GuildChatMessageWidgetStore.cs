using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// Which widget shows which message, the oldest first. Old messages make room for new ones, but not what members still ask for. It also knows what is still to
/// be drawn.
/// </summary>
public sealed class GuildChatMessageWidgetStore
{
    /// <summary>One message keeps its own, also when the server gives it another number.</summary>
    public sealed class MessageId;

    private readonly SortedCappedValueStore<MessageId, ChatMessageWidget> _widgets;
    private readonly Dictionary<string, GuildGiftingRequestChatMessage> _userIdGiftingRequestMessageLookup = [];
    private readonly Dictionary<string, MessageId> _giftingRequestMessageIdLookup = [];
    private readonly Dictionary<long, MessageId> _chatMessageIdLookup = [];
    private readonly Dictionary<MessageId, IGuildChatMessage> _needsUpdate = [];

    public GuildChatMessageWidgetStore(int maxMessages) => _widgets = new(maxMessages, SortOrder.Descending, (_, widget) => Return(widget));

    public ISortedCappedValueStore<MessageId, ChatMessageWidget> SortedMessageWidgetsStore => _widgets;

    public void Reset()
    {
        _widgets.Clear();
        _userIdGiftingRequestMessageLookup.Clear();
        _giftingRequestMessageIdLookup.Clear();
        _chatMessageIdLookup.Clear();
        _needsUpdate.Clear();
    }

    public MessageId? GetMessageId(IGuildChatMessage? message) => message switch
    {
        GuildChatMessage chat => _chatMessageIdLookup.GetValueOrDefault(chat.EventId),
        GuildGiftingRequestChatMessage request => _giftingRequestMessageIdLookup.GetValueOrDefault(request.RequestId),
        _ => null,
    };

    /// <param name="widget">None keeps a place for the message until it is drawn.</param>
    public void AddChatMessageWidget<T>(GuildChatMessage message, T? widget, bool needsUpdate) where T : ChatMessageWidget
    {
        var id = GetMessageId(message);
        if (id == null || _widgets.Get<ChatMessageWidget>(id) == null)
        {
            id ??= _chatMessageIdLookup[message.EventId] = new();
            if (!_widgets.Add(id, Timestamp(message), widget, false))
            {
                Return(widget);
                return;
            }
        }
        if (needsUpdate) _needsUpdate.TryAdd(id, message);
    }

    /// <inheritdoc cref="AddChatMessageWidget"/>
    public void AddGiftingRequestMessageWidget(GuildGiftingRequestChatMessage message, ChatGiftingRequestWidget? widget, bool needsUpdate)
    {
        if (message.RequestedAmount <= message.ReceivedAmount)
        {
            Return(widget);
            // An older one of the same member does not take its place.
            Forget(message);
            return;
        }
        var id = GetMessageId(message);
        if (id == null)
        {
            var userId = message.SourceUser.UserId ?? "";
            if (_userIdGiftingRequestMessageLookup.TryGetValue(userId, out var former))
            {
                // A member has one wish at a time. One that was over comes back when the last gift is refused.
                if (message.Time <= former.Time && message.RequestId != former.RequestId)
                {
                    Return(widget);
                    return;
                }
                RemoveChatMessage(former);
            }
            _userIdGiftingRequestMessageLookup[userId] = message;
            id = _giftingRequestMessageIdLookup[message.RequestId] = new();
        }
        // Whatever asks for it again later wants what has been given since.
        else if (_userIdGiftingRequestMessageLookup.GetValueOrDefault(message.SourceUser.UserId ?? "")?.RequestId == message.RequestId)
            _userIdGiftingRequestMessageLookup[message.SourceUser.UserId ?? ""] = message;
        if (_widgets.Get<ChatMessageWidget>(id) == null && !_widgets.Add(id, Timestamp(message), widget, true))
        {
            Return(widget);
            RemoveChatMessage(message);
            return;
        }
        if (needsUpdate) _needsUpdate[id] = message;
    }

    public void RemoveChatMessage(IGuildChatMessage? message)
    {
        if (message is GuildGiftingRequestChatMessage { SourceUser.UserId: var userId } request && _userIdGiftingRequestMessageLookup.GetValueOrDefault(userId ?? "")?.RequestId == request.RequestId)
            _userIdGiftingRequestMessageLookup.Remove(userId ?? "");
        Forget(message);
    }

    private void Forget(IGuildChatMessage? message)
    {
        if (GetMessageId(message) is not { } id) return;
        if (message is GuildGiftingRequestChatMessage request) _giftingRequestMessageIdLookup.Remove(request.RequestId);
        else _chatMessageIdLookup.Remove(message!.EventId);
        _widgets.Remove(id);
        _needsUpdate.Remove(id);
    }

    public void RemoveGuildGiftingMessagesFrom(string userId) => RemoveChatMessage(_userIdGiftingRequestMessageLookup.GetValueOrDefault(userId));

    public T? GetWidget<T>(IGuildChatMessage message) where T : ChatMessageWidget => GetMessageId(message) is { } id ? _widgets.Get<T>(id) : null;
    public int? GetWidgetSortIndex(IGuildChatMessage message) => GetMessageId(message) is { } id ? _widgets.GetNonNullSortIndex(id) : null;

    public void UpdateChatMessageTimestamp(IGuildChatMessage message)
    {
        if (GetMessageId(message) is { } id) _widgets.UpdateSortId(id, Timestamp(message));
    }

    /// <summary>The server's copy of the message, which has another number, finds the same widget from now on.</summary>
    public void UpdateChatMessageEventId(GuildChatMessage message, long newEventId)
    {
        if (GetMessageId(message) is not { } id) return;
        _chatMessageIdLookup.Remove(message.EventId);
        _chatMessageIdLookup[newEventId] = id;
    }

    /// <returns>The newest that is still to be drawn, once.</returns>
    public IGuildChatMessage? GetNextNeedsUpdateMessage()
    {
        if (_needsUpdate.Count == 0) return null;
        var keys = _widgets.GetAllKeys();
        for (var i = keys.Count - 1; i >= 0; i--)
            if (_needsUpdate.Remove(keys[i], out var message)) return message;
        return null;
    }

    /// <summary>The newest of each member, unless it is over.</summary>
    public List<GuildGiftingRequestChatMessage> GetAllGiftingRequestMessages() => [.. _userIdGiftingRequestMessageLookup.Values.Where(request => GetMessageId(request) != null)];
    public IReadOnlyList<ChatMessageWidget> GetAllNonNull() => _widgets.GetAllNonNull();

    /// <summary>A clock that once ran ahead must not keep new messages above old ones.</summary>
    private static long Timestamp(IGuildChatMessage message) => Math.Min(message.Time.ToMillisSince1970Long(), TimeManager.ServerTimeUtc().ToMillisSince1970Long());

    private static void Return(ChatMessageWidget? widget)
    {
        if (widget != null) widget.ReturnToPool();
    }
}
