using KalnCore;

namespace KalnMeta;

/// <summary>Compares the rewards that the client drew for a raid with those that the server drew. Only upgrades and shards are compared, without their amounts.</summary>
public static class CampaignRaidRewardDiscrepancyValidator
{
    /// <param name="rewardsFromClient">Null when the raid gave no loot on the client.</param>
    public static void CheckForDiscrepancies(List<Reward> rewardsFromServer, List<LootReward>? rewardsFromClient, IKalnLogger logger)
    {
        if (rewardsFromClient == null)
        {
            logger.LogWarning("Client reward list is null.");
            return;
        }
        List<Reward> fromClient = [.. rewardsFromClient.Select(loot => loot.Reward).OfType<Reward>()];
        Compare(rewardsFromServer, fromClient, "Reward: {0} from server was not present in client!");
        Compare(fromClient, rewardsFromServer, "Reward: {0} from client was not present from server!");

        void Compare(List<Reward> rewards, List<Reward> others, string message)
        {
            foreach (Reward reward in rewards)
            {
                bool takesPart = reward.Type == RewardType.Upgrade || reward is { Type: RewardType.Resource, ResourceCategory: ResourceCategory.Shards };
                if (takesPart && !others.Exists(other => other.Id == reward.Id)) logger.LogError(message, reward.Id);
            }
        }
    }
}
