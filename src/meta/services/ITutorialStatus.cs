namespace KalnMeta;

/// <summary>Whether a tutorial is running.</summary>
public interface ITutorialStatus;
