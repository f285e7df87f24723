namespace KalnMeta;

/// <summary>Shows rewarded videos.</summary>
public interface IAdsManager;
