using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Maps messages to their widgets, the oldest first. Old messages are removed for new ones, except for open requests. The store also knows which messages have still to be drawn.</summary>
public sealed class GuildChatMessageWidgetStore
{
    /// <summary>Identifies a message. It stays the same when the server gives the message another number.</summary>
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

    /// <param name="widget">The widget; null to reserve a place until the message is drawn.</param>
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
            // The request is fulfilled and removed, but an older one of the same member must not appear in its place.
            Forget(message);
            return;
        }
        var id = GetMessageId(message);
        if (id == null)
        {
            var userId = message.SourceUser.UserId ?? "";
            if (_userIdGiftingRequestMessageLookup.TryGetValue(userId, out var former))
            {
                // A member has only one open request, the newest. A fulfilled one comes back when the server refuses the last gift.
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
        // The message is replaced, as it contains the gifts that have come since.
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

    /// <summary>Connects a message with the number that the server has given to it.</summary>
    public void UpdateChatMessageEventId(GuildChatMessage message, long newEventId)
    {
        if (GetMessageId(message) is not { } id) return;
        _chatMessageIdLookup.Remove(message.EventId);
        _chatMessageIdLookup[newEventId] = id;
    }

    /// <returns>Null when everything is drawn. The newest message comes first, each one once.</returns>
    public IGuildChatMessage? GetNextNeedsUpdateMessage()
    {
        if (_needsUpdate.Count == 0) return null;
        var keys = _widgets.GetAllKeys();
        for (var i = keys.Count - 1; i >= 0; i--)
            if (_needsUpdate.Remove(keys[i], out var message)) return message;
        return null;
    }

    /// <summary>The newest request of each member, without fulfilled ones.</summary>
    public List<GuildGiftingRequestChatMessage> GetAllGiftingRequestMessages() => [.. _userIdGiftingRequestMessageLookup.Values.Where(request => GetMessageId(request) != null)];
    public IReadOnlyList<ChatMessageWidget> GetAllNonNull() => _widgets.GetAllNonNull();

    /// <summary>The time for sorting. It is never in the future: a message from a device whose clock was ahead would otherwise stay below all new ones.</summary>
    private static long Timestamp(IGuildChatMessage message) => Math.Min(message.Time.ToMillisSince1970Long(), TimeManager.ServerTimeUtc().ToMillisSince1970Long());

    private static void Return(ChatMessageWidget? widget)
    {
        if (widget != null) widget.ReturnToPool();
    }
}
