namespace KalnMeta;

/// <summary>The guild boss.</summary>
public interface IGuildBossProgression;
