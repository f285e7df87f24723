namespace KalnMeta;

/// <summary>Which features are open to the player.</summary>
public interface IFeatureUnlocker;
