namespace KalnMeta;

/// <summary>Receives what the server pushes, by channel.</summary>
public interface IChannelManager;
