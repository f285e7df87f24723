namespace KalnMeta;

/// <summary>Gives points to the live events that count them.</summary>
public interface ITieredRewardLiveEventModulesHandler
{
    void ApplyReward(Reward reward);
}
