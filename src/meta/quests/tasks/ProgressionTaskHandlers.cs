/*
 * Turns progression events into quest progress: a counting handler overrides one callback of
 * AQuestTaskHandler and passes a number to AddAmount. Some add 1 per event, others the amount that
 * the event reports. None overrides InitializeQuestTaskAmount to take up what the player already
 * has, as handlers in StateTaskHandlers do.
 */
using KalnCore;

namespace KalnMeta;

public class ApplyUpgradeTaskHandler : AQuestTaskHandler
{
    public override void AppliedAnUpgrade() => AddAmount(1);
}

public class UpgradeAbilityTaskHandler : AQuestTaskHandler
{
    public override void UpgradedAnAbility() => AddAmount(1);
}

public class UpgradeItemTaskHandler : AQuestTaskHandler
{
    public override void ItemUpgraded() => AddAmount(1);
}

public class DustItemTaskHandler : AQuestTaskHandler
{
    public override void ItemDusted(int amountOfDustReceived) => AddAmount(amountOfDustReceived);
}

public class OpenChestTaskHandler : AQuestTaskHandler
{
    public override void ChestOpened() => AddAmount(1);
}

/// <summary>Counts pieces of loot. Resources, stamina, experience and points are none. Of a choice between rewards, only the chosen one counts.</summary>
public class LootCollectedTaskHandler : AQuestTaskHandler
{
    public override void RewardApplied(Reward? reward, int amount)
    {
        // The null test must come first, as the later ones read the reward. The whole amount is
        // added, so one reward of 5 pieces adds 5.
        if (reward != null && !reward.IsResourceReward(ResourceCategory.Global) && reward.Type is not (RewardType.Stamina or RewardType.Xp or RewardType.TieredRewardPoints or RewardType.DropTable)) AddAmount(amount);
    }
}

public interface IResourceFilter
{
    bool IsAMatch(ResourceCategory resourceCategory, string resourceId);
}

public class ResourceFilter(ResourceCategory resourceCategory, string resourceId) : IResourceFilter
{
    /// <summary>
    /// Matches only when the event reports the Global category and the same text that
    /// ToConfigString gives.
    /// </summary>
    public ResourceFilter(ResourceType resourceType) : this(ResourceCategory.Global, resourceType.ToConfigString()) { }

    /// <summary>
    /// Both parts must be equal, and the id is compared case-sensitively.
    /// </summary>
    public bool IsAMatch(ResourceCategory category, string id) => category == resourceCategory && id == resourceId;
}

public class SpendResourceTaskHandler(IResourceFilter filter) : AQuestTaskHandler
{
    public override void ReduceResource(ResourceCategory category, string resourceId, int amount)
    {
        if (filter.IsAMatch(category, resourceId)) AddAmount(amount);
    }
}

/// <summary>Counts spent stamina. Tokens of events do not count.</summary>
public class SpendStaminaTaskHandler : AQuestTaskHandler
{
    public override void StaminaUsed(int amount, IAbstractStaminaProgression? progression)
    {
        // A null progression fails the type test too and adds nothing.
        if (progression is StaminaProgression) AddAmount(amount);
    }
}

public class UseRequisitionOrdersTaskHandler : AQuestTaskHandler
{
    public override void UseRequisitionOrders(int amount) => AddAmount(amount);
}

public class ThrowGuildBombTaskHandler : AQuestTaskHandler
{
    public override void GuildBombUsed() => AddAmount(1);
}

public class GainGoldFromGuildGiftsTaskHandler : AQuestTaskHandler
{
    public override void GuildDonatedToGiftRequest(int resourceGained) => AddAmount(resourceGained);
}

public class CompletePersonalQuestsTaskHandler : AQuestTaskHandler
{
    public override void QuestClaimed(QuestOwnerType ownerType, bool isBattlePass)
    {
        // isBattlePass is not looked at, so a battle pass quest counts here unless its owner is a
        // guild.
        if (ownerType != QuestOwnerType.Guild) AddAmount(1);
    }
}

public class CompleteQuestOfTypeTaskHandler : AQuestTaskHandler
{
    public override void QuestClaimed(QuestOwnerType ownerType, bool isBattlePass)
    {
        // Missing or unknown text counts nothing, and case matters. The kinds can overlap: a claim
        // with owner Player and isBattlePass true counts for "Normal" as well as for "BattlePass".
        bool counts = GetTaskParameters()?.missionType switch
        {
            "Guild" => ownerType == QuestOwnerType.Guild,
            "Normal" => ownerType == QuestOwnerType.Player,
            "BattlePass" => isBattlePass,
            _ => false,
        };
        if (counts) AddAmount(1);
    }
}

public class ClaimLoginBonusTaskHandler : AQuestTaskHandler
{
    public override void ClaimedLoginBonus() => AddAmount(1);
}

/// <summary>Counts nothing.</summary>
public class EmptyTaskHandler : AQuestTaskHandler;
