namespace KalnMeta;

/// <summary>Receives what the server pushes, by channel.</summary>
public interface IChannelManager
{
    /// <summary>One for each channel; the last one counts.</summary>
    void AddChannelEventListener(ChannelType channelType, IChannelEventHandler handler);
    void UpdateChannels(List<ChannelDefinition> channelDefinitions, bool forceReconnect);

    /// <summary>Tells up to where events have been handled.</summary>
    void UpdateChannelSeq(ChannelType channelType, long seq, bool forceReconnection);
    void CloseChannels(List<ChannelType> channelTypes);
    bool HasActiveChannel(ChannelType channelType);

    /// <summary>It hears of every change.</summary>
    void AddConnectionStatusListener(IWebSocketConnectionStatusListener listener);
}

public interface IWebSocketConnectionStatusListener
{
    void HandleOnConnectionStatusChanged(ConnectionStatus status);
}
