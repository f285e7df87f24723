namespace KalnMeta;

/// <summary>Rewards by progress.</summary>
public interface ITieredProgressRewardsProgression;
