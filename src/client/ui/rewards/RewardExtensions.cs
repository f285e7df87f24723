/*
 * Classifies, merges, filters and converts rewards. Nothing is stored here, but the merging and
 * removing methods change the list they are given, and merging also changes the amounts of rewards
 * already in it. GetRarity picks a rarity by the reward's type, mostly from the player's
 * progression; without a player, upgrades, items and books fall back to RarityInName, which reads
 * the id.
 */
using System.Text.RegularExpressions;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Properties of rewards that screens need.</summary>
public static partial class RewardExtensions
{
    /// <summary>Whether the reward is a resource with a counter in the resource bar, to which it can fly.</summary>
    public static bool IsResourceBarReward(this Reward reward) => reward.GetResourceBarContentType() != null;

    /// <summary>
    /// Campaign stamina is decided first, and after it only Global resources count. Being Global is
    /// not enough: globalCoins, for example, is not in the list below and gives null, as does a
    /// reward whose resource type can't be read.
    /// </summary>
    public static ResourceBarContentType? GetResourceBarContentType(this Reward reward) =>
        reward.IsCampaignStaminaReward() ? ResourceBarContentType.Stamina
        : !reward.IsResourceReward(ResourceCategory.Global) || !reward.TryGetResourceType(out var type) ? null
        : type is ResourceType.gems or ResourceType.gold or ResourceType.raidTicket or ResourceType.guildCredits or ResourceType.guildWarCurrency ? type.ToResourceBarContentType() : null;

    /// <summary>
    /// False for a null or empty list, because TrueForAll alone would be true for an empty one. The
    /// drop table test comes first so that only ids of drop tables are looked up.
    /// </summary>
    public static bool ContainsOnlyDraftRewards(this List<Reward>? rewards, ILootProgression lootProgression) =>
        rewards is { Count: > 0 } && rewards.TrueForAll(reward => reward.IsDropTable() && lootProgression.GetDropTableType(reward.Id!) == DropTableType.Draft);

    /// <summary>Adds a reward to a list. If the list contains the same thing, the amounts are added up.</summary>
    public static List<Reward> AddRewardGroupedByType(this List<Reward> rewards, Reward? rewardToAdd)
    {
        if (rewardToAdd == null) return rewards;
        // Two rewards count as the same thing when their content hashes without the amount are
        // equal.
        var known = rewards.Find(reward => reward.GetHashCodeOfContentIgnoringAmount() == rewardToAdd.GetHashCodeOfContentIgnoringAmount());
        // With 50 gold in the list, adding 30 leaves one entry of 80. The entry itself is changed,
        // so whoever else holds that object sees the new amount. A new thing goes in as a copy,
        // which keeps later sums out of the caller's reward.
        if (known != null) known.SetAmount(known.Amount + rewardToAdd.Amount);
        else rewards.Add(rewardToAdd.CreateCopy());
        return rewards;
    }

    /// <summary>
    /// Merges one by one, so duplicates within the added list are also summed. A null list adds
    /// nothing, and the same list is returned for chaining.
    /// </summary>
    public static List<Reward> AddRewardsGroupedByType(this List<Reward> rewards, List<Reward>? rewardsToAdd)
    {
        rewardsToAdd?.ForEach(reward => rewards.AddRewardGroupedByType(reward));
        return rewards;
    }

    /// <summary>
    /// Works in place and makes no exception for a battle pass, unlike the method below.
    /// </summary>
    public static void RemoveUnknownRewardsOrSubscriptions(this List<Reward> rewards) => rewards.RemoveAll(reward => reward.IsUnknownOrHidden());

    /// <summary>Removes rewards that players don't see, and subscriptions except the battle pass.</summary>
    public static void RemoveUnknownRewardsOrSubscriptionsButNotBattlePass(this List<Reward> rewards)
    {
        // The exception for battle passes is needed because IsUnknownOrHidden may also cover them.
        rewards.RemoveAll(reward => reward.IsUnknownOrHidden() && !reward.IsBattlePass());
        // When the extra premium pass is present, the premium and starter passes are dropped, so
        // that it stands alone.
        if (rewards.Exists(reward => reward.Type == RewardType.BattlePassExtraPremium))
            rewards.RemoveAll(reward => reward.Type is RewardType.BattlePassPremium or RewardType.BattlePassPremiumStarter);
    }

    /// <summary>
    /// A null list becomes an empty one, so callers get a list in either case.
    /// </summary>
    public static List<RewardDto> ToRewardDto(this List<PossibleReward>? rewards) => rewards?.ConvertAll(reward => reward.ToRewardDto()) ?? [];
    /// <summary>
    /// Needs a possible reward whose Reward is set.
    /// </summary>
    public static RewardDto ToRewardDto(this PossibleReward reward) => reward.Reward!.ToRewardDto();
    /// <summary>
    /// Only these four values are carried over; the LiveEventId of a reward, for example, is not.
    /// </summary>
    public static RewardDto ToRewardDto(this Reward reward) => new() { resourceCategory = reward.ResourceCategory, id = reward.Id, amount = reward.Amount, type = reward.Type };

    /// <param name="player">The player, whose progress knows all rarities. Null in battles of developers, where the rarity follows from the name.</param>
    /// <param name="shouldShardsUseSummoningPortalAmountsForRarity">Whether a large amount of shards counts as rarer than a small one.</param>
    /// <returns>Null for a reward without a rarity.</returns>
    public static Rarity? GetRarity(this Reward reward, UserProgression? player, bool shouldShardsUseSummoningPortalAmountsForRarity = false) => reward.Type switch
    {
        RewardType.Resource => reward.ResourceCategory switch
        {
            ResourceCategory.HeroEpicCoins => Rarity.Epic,
            ResourceCategory.HeroLegendaryCoins => Rarity.Legendary,
            ResourceCategory.AffinityCoins => Rarity.Uncommon,
            ResourceCategory.FactionCoins => Rarity.Rare,
            ResourceCategory.Global when reward.IsResourceReward(ResourceType.globalCoins) => Rarity.Legendary,
            ResourceCategory.Shards => shouldShardsUseSummoningPortalAmountsForRarity && player != null ? reward.GetShardRewardRarity(player.productsProgression) : Rarity.Common,
            { } category when category.IsHeroAscensionOrb() || category.IsAbilityToken() => category.ToRarity(),
            _ => null,
        },
        RewardType.Upgrade => player?.UpgradeProgression.GetRarityOf(reward.Id!).ToRarity() ?? RarityInName(reward),
        RewardType.Item => player?.itemProgression.RarityOfItem(new(reward.Id!)).ToRarity() ?? RarityInName(reward),
        RewardType.XpBook => player?.consumablesProgression.GetRarityOfBook(reward.Id!).ToRarity() ?? RarityInName(reward),
        RewardType.Hero => player?.UnitProgression.GetBaseRarity(reward.Id!).ToRarity(),
        _ => null,
    };

    /// <summary>
    /// Depends on the amount alone. GetRarity comes here only if its caller asks for it and there
    /// is a player; otherwise shards are Common.
    /// </summary>
    public static Rarity GetShardRewardRarity(this Reward reward, IProductProgression productProgression) => productProgression.GetRarityForSummoningPortalShardAmount(reward.Amount);

    /// <returns>Null for rewards that are not counted.</returns>
    public static int? GetCurrentlyOwnedAmount(this Reward reward, UserProgression player) => reward.Type switch
    {
        RewardType.Resource => reward.ResourceCategory is { } category ? player.resourceProgression.GetResourceAmount(category, reward.Id!) : null,
        RewardType.Upgrade => player.UpgradeProgression.GetAmount(reward.Id!),
        RewardType.Item => player.itemProgression.GetAmountOfAllItemsWithConfigId(new(reward.Id!)),
        RewardType.XpBook => player.consumablesProgression.GetAmountOfBook(reward.Id!),
        _ => null,
    };

    /// <summary>
    /// Tries the full rarity names in the id first, ignoring case, then the letter at its end. Null
    /// when neither is found or the id is null.
    /// </summary>
    private static Rarity? RarityInName(Reward reward)
    {
        // Uncommon must be tested before Common, since its name contains "common".
        foreach (var rarity in (ReadOnlySpan<Rarity>)[Rarity.Legendary, Rarity.Epic, Rarity.Uncommon, Rarity.Common, Rarity.Rare])
            if (reward.Id?.Contains($"{rarity}", StringComparison.OrdinalIgnoreCase) == true) return rarity;
        // Short ids end with the letter of their rarity, those of upgrades also with a number.
        return Letter().Match(reward.Id ?? "") is { Success: true } found ? (Rarity)"CUREL".IndexOf(found.Groups[1].Value[0], StringComparison.Ordinal) : null;
    }

    /// <summary>
    /// Group 1 is the rarity letter, in upper case, followed by nothing or by digits with an
    /// optional C. In "E12" it is E, at position 3 of "CUREL", and that position is cast to Rarity,
    /// so the enum's values must keep this order. In "R3C" the match starts at R, so the last C is
    /// not taken for Common.
    /// </summary>
    [GeneratedRegex("([CUREL])([0-9]+C?)?$")] private static partial Regex Letter();
}

public static class PossibleRewardExtensions
{
    /// <summary>
    /// Entries without a reward come through as null, so callers have to filter them.
    /// </summary>
    public static IEnumerable<Reward?> IterateOverRewards(this IEnumerable<PossibleReward> rewards) => rewards.Select(possible => possible.Reward);

    /// <summary>
    /// False as well when there is no reward at all.
    /// </summary>
    public static bool IsResourceBarRewardWithFixedAmount(this PossibleReward possibleReward) =>
        possibleReward.Reward?.IsResourceBarReward() == true && !possibleReward.IsAmountVariable && !possibleReward.HasProbability;
}
