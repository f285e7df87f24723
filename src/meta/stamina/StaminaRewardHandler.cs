/*
 * Routes a stamina reward to the stock that its Id names. The switch only chooses the stock, and
 * the one call after it adds the amount, so a new kind of stock needs just another case.
 */
using KalnCore;

namespace KalnMeta;

public sealed class StaminaRewardHandler(
    IStaminaProgression staminaProgression, ILinearHeroEventProgression linearHeroEventProgression, ILegendaryEventProgression legendaryEventProgression,
    IMachinesOfWarEventProgression machinesOfWarEventProgression, IPvpProgression pvpProgression, IWavesProgression wavesProgression,
    ITreasureBeachProgression treasureBeachProgression, IKalnLogger logger, ILiveEventsSurvivalModuleProgression survivalModuleProgression,
    ISeasonalEventProgression seasonalEventProgression) : IStaminaRewardHandler
{
    public void ApplyStaminaReward(Reward reward)
    {
        // Rewards of other types are ignored silently, so a caller can pass in a reward without
        // checking its type.
        if (reward.Type != RewardType.Stamina) return;
        IAbstractStaminaProgression? pool;
        switch (reward.Id)
        {
            case "stamina" or "campaign": pool = staminaProgression; break;
            case "treasureBeach": pool = treasureBeachProgression.GetBattleTokenProgression(); break;
            case "waves": pool = wavesProgression.GetBattleTokenProgression(); break;
            case "leg": pool = legendaryEventProgression.GetStaminaProgression(); break;
            case "lhe": pool = linearHeroEventProgression.GetBattleTokenProgression(); break;
            case "pvp": pool = pvpProgression.GetBattleTokenProgression(); break;
            case "mow": pool = machinesOfWarEventProgression.GetStaminaProgression(); break;
            case "survival":
                // The survival stock is looked up by the id of the seasonal event; without such an
                // id there is no stock.
                pool = seasonalEventProgression.GetLiveEventId() is { } liveEventId ? survivalModuleProgression.GetStaminaProgression(liveEventId) : null;
                break;
            default:
                logger.Log("Can't handle stamina reward ID", LogTopic.Stamina, LogLevel.Error, StackDict.New("reward.Id", reward.Id));
                // Returns here because no stock was chosen, and pool would be unassigned after the
                // switch.
                return;
        }
        // If the chosen stock is null, nothing is added and nothing is logged, unlike for an
        // unknown Id.
        pool?.Add(reward.Amount);
    }
}
