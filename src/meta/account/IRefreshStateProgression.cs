namespace KalnMeta;

/// <summary>When the client asks for a fresh state.</summary>
public interface IRefreshStateProgression;
