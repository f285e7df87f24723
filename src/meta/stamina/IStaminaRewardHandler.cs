namespace KalnMeta;

/// <summary>Gives stamina and battle tokens as rewards.</summary>
public interface IStaminaRewardHandler
{
    void ApplyStaminaReward(Reward reward);
}
