namespace KalnMeta;

/// <summary>Currencies and other resources.</summary>
public interface IResourceProgression;
