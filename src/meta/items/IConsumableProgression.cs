namespace KalnMeta;

/// <summary>Experience books.</summary>
public interface IConsumableProgression;
