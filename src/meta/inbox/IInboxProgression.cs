namespace KalnMeta;

/// <summary>Messages with and without rewards.</summary>
public interface IInboxProgression;
