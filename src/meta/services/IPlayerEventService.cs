namespace KalnMeta;

/// <summary>Social requests, and those that change nothing.</summary>
public interface IPlayerEventService;
