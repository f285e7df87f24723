namespace KalnMeta;

/// <summary>Whether the account is suspended.</summary>
public interface ISuspensionProgression;
