namespace KalnMeta;

/// <summary>Rewards by progress.</summary>
public interface ITieredProgressRewardsProgression
{
    /// <param name="uuid">Of the event's module.</param>
    /// <returns>None when the module is not there.</returns>
    TieredProgressRewardsProgress? GetProgress(LiveEventComponentUuid uuid);
}
