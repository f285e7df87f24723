using KalnCore;

namespace KalnMeta;

public delegate void HandleEvent(EventDto channelEvent, bool isNewEvent);

public interface IChannelEventHandler
{
    /// <returns>Whether the further events of the same message can be handled now.</returns>
    bool HandleOnChannelEventReceived(EventDto channelEvent);
}

/// <summary>Handles the events of one channel by their kind.</summary>
public interface IEventHandler<in TEventType> where TEventType : struct, Enum
{
    void HandleEvent(TEventType eventType, EventDto channelEvent, bool isNewEvent);
}

public interface IChannelEventController
{
    void Reset();

    /// <param name="updateChannel">Whether to listen at once; otherwise the caller begins later.</param>
    ChannelDefinition UpdateChannel(string? channelId, long newestEventId, bool updateChannel);
    void Disconnect();
    ChannelType GetChannelType();
    bool HasActiveChannel();
}

/// <summary>Makes sure that no event of a channel is missed. After a gap it asks for the events since the last one that was handled; events that the server has dropped by then are skipped.</summary>
public class ChannelEventController : IChannelEventController, IChannelEventHandler
{
    private readonly ChannelType _channelType;
    private readonly int _maxEventBacklogFetchAmount;
    private readonly IChannelManager _channelManager;
    private readonly HandleEvent _eventHandler;
    private readonly IKalnLogger _logger;
    private readonly Action? _onLost;

    /// <summary>The number of the missing event that was asked for a second time.</summary>
    private long? _missing;

    /// <param name="maxEventBacklogFetchAmount">How many events before the newest one are wanted.</param>
    /// <param name="onLost">Called when the server has dropped events: what they told has to be fetched in another way.</param>
    public ChannelEventController(
        ChannelType channelType, IChannelManager channelManager, HandleEvent eventHandler, IKalnLogger logger, int maxEventBacklogFetchAmount, Action? onLost = null)
    {
        (_channelType, _channelManager, _eventHandler, _logger, _maxEventBacklogFetchAmount, _onLost) =
            (channelType, channelManager, eventHandler, logger, maxEventBacklogFetchAmount, onLost);
        channelManager.AddChannelEventListener(channelType, this);
    }

    /// <summary>The last event that has come; later ones are asked for.</summary>
    public long LastReceivedEventId { get; private set; }
    public long NewestEventId { get; private set; }

    public ChannelDefinition UpdateChannel(string? channelId, long newestEventId, bool updateChannel)
    {
        NewestEventId = newestEventId;
        LastReceivedEventId = Math.Min(Math.Max(newestEventId - _maxEventBacklogFetchAmount, LastReceivedEventId), NewestEventId);
        _logger.Log(
            $"Updating channel type \"{_channelType}\" to id {channelId} and seq {NewestEventId}, request from {LastReceivedEventId}",
            LogTopic.ChannelEventController, LogLevel.Info);
        ChannelDefinition definition = new(_channelType, channelId, LastReceivedEventId);
        if (updateChannel) _channelManager.UpdateChannels([definition], forceReconnect: false);
        return definition;
    }

    public bool HandleOnChannelEventReceived(EventDto channelEvent)
    {
        long expected = NewestEventId + 1;
        bool isLost = expected < channelEvent.seq && _missing == expected;
        if (expected < channelEvent.seq && !isLost)
        {
            _logger.Log($"Missed events in sequence, seq: {channelEvent.seq} expected: {expected}", LogTopic.ChannelEventController, LogLevel.Warning);
            _missing = expected;
            _channelManager.UpdateChannelSeq(_channelType, LastReceivedEventId, forceReconnection: true);
            return false;
        }
        bool isNewEvent = NewestEventId < channelEvent.seq;
        if (isNewEvent) NewestEventId = channelEvent.seq;
        if (LastReceivedEventId < channelEvent.seq)
        {
            LastReceivedEventId = channelEvent.seq;
            _channelManager.UpdateChannelSeq(_channelType, channelEvent.seq, forceReconnection: false);
        }
        if (isLost) _onLost?.Invoke();
        _eventHandler(channelEvent, isNewEvent);
        return true;
    }

    public void Reset() => (LastReceivedEventId, NewestEventId, _missing) = (0, 0, null);
    public void Disconnect() => _channelManager.CloseChannels([_channelType]);
    public ChannelType GetChannelType() => _channelType;
    public bool HasActiveChannel() => _channelManager.HasActiveChannel(_channelType);
}

/// <summary>Channels that are opened and closed together.</summary>
public class ChannelEventControllerGroup(IChannelManager channelManager)
{
    private readonly List<IChannelEventController> _channelEventControllers = [];
    private readonly List<ChannelDefinition> _channelUpdates = [];

    public void Add(IChannelEventController controller) => _channelEventControllers.Add(controller);

    /// <summary>Notes a change of a channel, which takes effect with <see cref="UpdateChannels"/>.</summary>
    public void AddChannelUpdate(ChannelType channelType, string? channelId, long newestEventId) => _channelUpdates.Add(
        _channelEventControllers.First(controller => controller.GetChannelType() == channelType).UpdateChannel(channelId, newestEventId, updateChannel: false));

    public void UpdateChannels()
    {
        if (_channelUpdates.Count == 0) return;
        channelManager.UpdateChannels([.. _channelUpdates], forceReconnect: false);
        _channelUpdates.Clear();
    }

    public void Disconnect()
    {
        if (_channelEventControllers.Count > 0) channelManager.CloseChannels(_channelEventControllers.ConvertAll(controller => controller.GetChannelType()));
    }

    public void Reset()
    {
        foreach (IChannelEventController controller in _channelEventControllers) controller.Reset();
    }
}

public static class ChannelEventControllerFactory
{
    public static ChannelEventController Create<TEventType>(
        ChannelType channelType, IChannelEventTypeParser<TEventType> eventTypeParser, IEventHandler<TEventType> eventHandler, IChannelManager channelManager,
        IKalnLogger logger, int maxEventBacklogFetchAmount, Action? onLost = null) where TEventType : struct, Enum => new(
        channelType, channelManager,
        (channelEvent, isNewEvent) => eventHandler.HandleEvent(eventTypeParser.ParseEventType(channelEvent.type), channelEvent, isNewEvent), logger,
        maxEventBacklogFetchAmount, onLost);

    /// <summary>Maps names to event types, for a channel whose events are named like the members of the enumeration.</summary>
    internal static Dictionary<string, TEventType> GetTypesByName<TEventType>() where TEventType : struct, Enum =>
        Enum.GetValues<TEventType>().Where(type => !type.Equals(default(TEventType))).ToDictionary(type => $"{type}");
}

/// <summary>Finds the kind of an event by its name.</summary>
public interface IChannelEventTypeParser<out TEventTypeType>
{
    TEventTypeType ParseEventType(string? eventTypeString);
}

/// <inheritdoc cref="IChannelEventTypeParser{TEventTypeType}"/>
/// <param name="ignoreEventTypes">Events of another channel, which come here as well and are ignored.</param>
/// <param name="defaultValue">The type for a missing or unknown name.</param>
public sealed class ChannelEventTypeParser<TEventTypeType>(
    IReadOnlyDictionary<string, TEventTypeType> eventTypes, IReadOnlyDictionary<string, TEventTypeType>? ignoreEventTypes, TEventTypeType defaultValue,
    TEventTypeType ignoreValue, IKalnLogger logger, string channel) : IChannelEventTypeParser<TEventTypeType>
{
    public ChannelEventTypeParser(IReadOnlyDictionary<string, TEventTypeType> eventTypes, TEventTypeType defaultValue, IKalnLogger logger, string channel)
        : this(eventTypes, null, defaultValue, defaultValue, logger, channel) { }

    public TEventTypeType ParseEventType(string? eventTypeString)
    {
        if (eventTypeString == null) return defaultValue;
        if (ignoreEventTypes?.ContainsKey(eventTypeString) == true) return ignoreValue;
        if (eventTypes.TryGetValue(eventTypeString, out TEventTypeType? type)) return type;
        logger.Log($"Receiving unknown channel event {eventTypeString} on {channel} channel", LogTopic.ChannelEventController, LogLevel.Error);
        return defaultValue;
    }
}

public static class UserChannelEventControllerFactory
{
    private static readonly Dictionary<string, UserEventType> _userEventTypes = ChannelEventControllerFactory.GetTypesByName<UserEventType>();

    public static ChannelEventController Create(IChannelManager channelManager, IEventHandler<UserEventType> eventHandler, IKalnLogger logger, Action onLost) =>
        ChannelEventControllerFactory.Create(
            ChannelType.user, new ChannelEventTypeParser<UserEventType>(_userEventTypes, UserEventType.Unknown, logger, nameof(ChannelType.user)), eventHandler,
            channelManager, logger, maxEventBacklogFetchAmount: 0, onLost);
}
