using KalnCore;

namespace KalnMeta;

public sealed class StaminaRewardHandler(
    IStaminaProgression staminaProgression, ISeasonalEventProgression seasonalEventProgression, ILiveEventsSurvivalModuleProgression survivalModuleProgression,
    IKalnLogger logger) : IStaminaRewardHandler
{
    public void ApplyStaminaReward(Reward reward)
    {
        if (reward.Type != RewardType.Stamina) return;
        switch (reward.Id)
        {
            case "stamina" or "campaign": staminaProgression.Add(reward.Amount); break;
            case "survival":
                if (seasonalEventProgression.GetLiveEventId() is { } liveEventId) survivalModuleProgression.GetStaminaProgression(liveEventId)?.Add(reward.Amount);
                break;
            default: logger.LogError(LogTopic.Stamina, "Can't handle stamina reward ID {0}", reward.Id); break;
        }
    }
}
