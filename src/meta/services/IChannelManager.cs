namespace KalnMeta;

/// <summary>Receives the events that the server sends by itself, by channel.</summary>
public interface IChannelManager
{
    /// <summary>Sets the listener of a channel. It replaces the previous one.</summary>
    void AddChannelEventListener(ChannelType channelType, IChannelEventHandler handler);
    void UpdateChannels(List<ChannelDefinition> channelDefinitions, bool forceReconnect);

    /// <summary>Sets the number of the last event that was handled.</summary>
    void UpdateChannelSeq(ChannelType channelType, long seq, bool forceReconnection);
    void CloseChannels(List<ChannelType> channelTypes);
    bool HasActiveChannel(ChannelType channelType);

    /// <summary>Adds a listener, which is told about every change of the connection.</summary>
    void AddConnectionStatusListener(IWebSocketConnectionStatusListener listener);
}

public interface IWebSocketConnectionStatusListener
{
    void HandleOnConnectionStatusChanged(ConnectionStatus status);
}
