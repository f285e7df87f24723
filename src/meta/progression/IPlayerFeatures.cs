namespace KalnMeta;

/// <summary>All features of the player, for the few that ask everybody. Others name those they need. Each has its line beside its own code.</summary>
public partial interface IPlayerFeatures
{
    IFeatureUnlocker FeatureUnlocker { get; }
}
