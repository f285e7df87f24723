namespace KalnMeta;

/// <summary>What developers change about the account and the clock.</summary>
public interface IDebugProgression;
