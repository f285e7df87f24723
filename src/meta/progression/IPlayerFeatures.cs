namespace KalnMeta;

/// <summary>All features of the player, for the few classes that need every one. Others take single features. The line of each feature stands beside its own code.</summary>
public partial interface IPlayerFeatures
{
    IFeatureUnlocker FeatureUnlocker { get; }
}
