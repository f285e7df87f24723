/*
 * Holds how far the player has come on the summoning track: the module data that names the reward
 * config, and a counter for the current tier that is reached through the general progress
 * interface.
 */
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>The player's progress towards the milestones of the summoning portal.</summary>
public class SummoningProgressData
{
    /// <summary>The milestones of players without a server.</summary>
    public static readonly TieredProgressRewardConfigId ConfigId = new("summoning");

    public TieredProgressRewardsEventModuleData? rewardComponent;
    public SummoningProgressStateData? progress;
}

public class SummoningProgressStateData(
    int currentTierSummoningCount, List<TieredProgressRewardDto>? tierConfigs, TieredProgressRewardsEventModuleData? tieredProgressRewardModule)
    : ITieredProgressRewardsEventProgress
{
    public int currentTierSummoningCount = currentTierSummoningCount;

    /// <summary>
    /// Json.NET uses this constructor and then fills the public counter field; the tier configs and
    /// the module are not saved and stay null after loading.
    /// </summary>
    [JsonConstructor] public SummoningProgressStateData() : this(0, null, null) { }

    [JsonIgnore] public List<TieredProgressRewardDto>? TierConfigs { get; } = tierConfigs;
    [JsonIgnore] public TieredProgressRewardsEventModuleData? TieredProgressRewardModule { get; } = tieredProgressRewardModule;

    /// <summary>
    /// There is a single counter, so the uuid makes no difference here or in the two methods below.
    /// </summary>
    public int GetCurrentProgress(LiveEventComponentUuid? uuid) => currentTierSummoningCount;
    public void SetCurrentProgress(int progress, LiveEventComponentUuid? uuid) => currentTierSummoningCount = progress;
    public void AddCurrentProgress(int progress, LiveEventComponentUuid? uuid) => currentTierSummoningCount += progress;
    public string? GetTheme() => null;
}
