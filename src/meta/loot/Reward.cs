/*
 * Describes one thing a player can get, by a type, an id, an amount and, where needed, a resource
 * category and a live event. Rewards are built through the static For methods, some of them from a
 * RewardDto, and these, like loading from JSON, go through the one private constructor, which
 * brings older experience types into the current form. The Is methods can therefore test the
 * current form alone. Only the amount can change after construction, so take a copy with
 * CreateCopy or WithAmount before changing a shared reward.
 */
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>A reward as it is saved and as the server sends it.</summary>
public class RewardDto
{
    public ResourceCategory? resourceCategory;
    public string? id;
    public int amount;
    /// <summary>
    /// May hold QuestXp or WavesXp; the constructor of Reward turns these into Xp with a track id.
    /// </summary>
    public RewardType type;

    public override string ToString() => $"RewardDto({resourceCategory} {type} {id} x{amount})";
}

/// <summary>A reward from any source. Two rewards are only equal if they are the same object; <see cref="IsSameOrEquivalentTo"/> compares their content.</summary>
public sealed class Reward
{
    public const string WavesXpId = "waves", QuestXpId = "quest", BattlePassXpId = "battlepass", SeasonalEventXpId = "seasonal";

    public readonly RewardType Type;

    /// <summary>The id of the resource, unit or item, depending on the type; for experience, the track on which it counts.</summary>
    public readonly string? Id;

    public int Amount { get; set; }
    /// <summary>
    /// The attribute is needed for loading: Json.NET does not write to a private setter without it,
    /// and the constructor does not take this value.
    /// </summary>
    [JsonProperty] public ResourceCategory? ResourceCategory { get; private init; }
    [JsonProperty] public LiveEventId? LiveEventId { get; private init; }

    /// <summary>
    /// Json.NET matches the saved values to these parameters by name, without regard to case, so
    /// renaming one would lose its value on loading. An id passed with an older type is dropped:
    /// QuestXp with any id becomes Xp with "quest".
    /// </summary>
    [JsonConstructor] private Reward(RewardType type, string? id, int amount)
    {
        // In older states and on older servers, these two tracks have types of their own.
        (Type, Id) = type switch
        {
            RewardType.QuestXp => (RewardType.Xp, QuestXpId),
            RewardType.WavesXp => (RewardType.Xp, WavesXpId),
            _ => (type, id),
        };
        Amount = amount;
    }

    /// <summary>Returns a copy with another amount.</summary>
    public Reward WithAmount(int amount)
    {
        // The shallow clone carries over the category and the live event too, and skips the
        // constructor, whose mapping this object has already been through.
        Reward other = (Reward)MemberwiseClone();
        other.Amount = amount;
        return other;
    }

    public static Reward ForResource(ResourceCategory category, string? rewardId, int amount) =>
        new(RewardType.Resource, rewardId, amount) { ResourceCategory = category };
    /// <summary>
    /// Global resources have their config name as id, which is what IsResourceReward compares.
    /// </summary>
    public static Reward ForResource(ResourceType resourceType, int amount) => ForResource(KalnMeta.ResourceCategory.Global, resourceType.ToConfigString(), amount);
    /// <summary>
    /// The amount is fixed at 1, as in the other factories that take no amount.
    /// </summary>
    public static Reward ForHero(string? unitId) => new(RewardType.Hero, unitId, 1);
    public static Reward ForSubscription(string? subscriptionId) => new(RewardType.Subscription, subscriptionId, 1);
    public static Reward ForUpgrade(string? upgradeId, int amount) => new(RewardType.Upgrade, upgradeId, amount);
    public static Reward ForItem(ItemConfigId itemId, int amount) => new(RewardType.Item, itemId.GetStringValue(), amount);
    public static Reward ForXpBook(string? xpBookId, int amount) => new(RewardType.XpBook, xpBookId, amount);
    public static Reward ForDropTable(string? dropTableId, int amount) => new(RewardType.DropTable, dropTableId, amount);
    public static Reward ForStamina(string? staminaId, int amount) => new(RewardType.Stamina, staminaId, amount);
    public static Reward ForUnknown(string? rewardId, int amount) => new(RewardType.Unknown, rewardId, amount);
    public static Reward ForQuestXp(int amount) => new(RewardType.Xp, QuestXpId, amount);
    public static Reward ForWavesXp(int amount) => new(RewardType.Xp, WavesXpId, amount);
    public static Reward ForXp(string? rewardId, int amount, LiveEventId? liveEventId = null) => new(RewardType.Xp, rewardId, amount) { LiveEventId = liveEventId };
    public static Reward ForTieredRewardPoints(string? liveEventConfigIdOrTheme, int amount) => new(RewardType.TieredRewardPoints, liveEventConfigIdOrTheme, amount);
    public static Reward ForRewardBattlePassPremium(string? rewardId, LiveEventId? liveEventId = null) => new(RewardType.BattlePassPremium, rewardId, 1) { LiveEventId = liveEventId };
    public static Reward ForRewardBattlePassPremiumStarter(string? rewardId, LiveEventId? liveEventId = null) => new(RewardType.BattlePassPremiumStarter, rewardId, 1) { LiveEventId = liveEventId };
    public static Reward ForRewardBattlePassExtraPremium(string? rewardId, LiveEventId? liveEventId = null) => new(RewardType.BattlePassExtraPremium, rewardId, 1) { LiveEventId = liveEventId };
    public static Reward ForSeasonalPremium(string? rewardId) => new(RewardType.SeasonalPremium, rewardId, 1);
    public static Reward ForPlayerAvatar(string? rewardId) => new(RewardType.Avatar, rewardId, 1);
    public static Reward ForPlayerAvatarFrame(string? rewardId) => new(RewardType.AvatarFrame, rewardId, 1);
    public static Reward ForPlayerProfileTheme(string? rewardId) => new(RewardType.PlayerProfileTheme, rewardId, 1);
    public static Reward ForPlayerProfileOrnament(string? rewardId) => new(RewardType.PlayerProfileOrnament, rewardId, 1);
    public static Reward ForLiveEventFeature(string? rewardId) => new(RewardType.LiveEventFeature, rewardId, 1);
    public static Reward ForSharedInGuild(string? rewardId) => new(RewardType.SharedInGuild, rewardId, 1);
    public static Reward ForSharedInSocial(string? rewardId, int amount) => new(RewardType.SharedInSocial, rewardId, amount);
    public static Reward ForSurvivalBosst(string? rewardId, int amount, LiveEventId? liveEventId = null) =>
        new(RewardType.SurvivalBoost, rewardId, amount) { LiveEventId = liveEventId };
    public static Reward ForRewardDto(RewardDto rewardDto) => ForRewardDtoWithLiveEvent(rewardDto, null);
    /// <summary>
    /// The type is mapped in the constructor, while category and event are taken over as they are.
    /// The DTO has no field for the event, so it is null unless the caller supplies it.
    /// </summary>
    public static Reward ForRewardDtoWithLiveEvent(RewardDto rewardDto, LiveEventId? liveEventId) =>
        new(rewardDto.type, rewardDto.id, rewardDto.amount) { ResourceCategory = rewardDto.resourceCategory, LiveEventId = liveEventId };

    /// <summary>
    /// The amount of the copy can change without touching this reward, which the grouping of loot
    /// relies on.
    /// </summary>
    public Reward CreateCopy() => new(Type, Id, Amount) { ResourceCategory = ResourceCategory, LiveEventId = LiveEventId };
    public void SetAmount(int newAmount) => Amount = newAmount;

    public bool IsDropTable() => Type == RewardType.DropTable;
    public bool IsUpgrade() => Type == RewardType.Upgrade;
    public bool IsXpBook() => Type == RewardType.XpBook;
    public bool IsHeroReward() => Type == RewardType.Hero;
    public bool IsResourceReward(ResourceCategory resourceCategory) => Type == RewardType.Resource && ResourceCategory == resourceCategory;
    public bool IsResourceReward(ResourceType resourceType) => IsResourceReward(KalnMeta.ResourceCategory.Global) && Id == resourceType.ToConfigString();
    public bool IsGemReward() => IsResourceReward(ResourceType.gems);
    public bool IsGoldReward() => IsResourceReward(ResourceType.gold);
    public bool IsDustReward() => IsResourceReward(ResourceType.dust);
    public bool IsSummonTokenReward() => IsResourceReward(ResourceType.summoningToken);
    public bool IsGuildCreditReward() => IsResourceReward(ResourceType.guildCredits);
    /// <summary>
    /// Comparing with true turns the null of a missing category into false.
    /// </summary>
    public bool IsAbilityToken() => Type == RewardType.Resource && ResourceCategory?.IsAbilityToken() == true;
    public bool IsHeroAscensionOrb() => Type == RewardType.Resource && ResourceCategory?.IsHeroAscensionOrb() == true;
    public bool IsMachinesOfWarToken() => IsResourceReward(KalnMeta.ResourceCategory.machinesOfWarToken);
    public bool IsCampaignStaminaReward() => Type == RewardType.Stamina && Id == "campaign" || Id == "stamina";
    /// <summary>
    /// Also true for rewards made from the older WavesXp type, because the constructor has turned
    /// them into Xp with this id.
    /// </summary>
    public bool IsWavesXp() => Type == RewardType.Xp && Id == WavesXpId;
    public bool IsBattlePassXp() => Type == RewardType.Xp && Id == BattlePassXpId;
    public bool IsSeasonalEventXp() => Type == RewardType.Xp && Id == SeasonalEventXpId;
    public bool IsBattlePass() => Type is RewardType.BattlePassPremium or RewardType.BattlePassExtraPremium or RewardType.BattlePassPremiumStarter;
    /// <summary>
    /// A null argument matches points whose own id is null.
    /// </summary>
    public bool IsTieredReward(string? liveEventConfigIdOrTheme) => Type == RewardType.TieredRewardPoints && Id == liveEventConfigIdOrTheme;

    /// <summary>Whether lists of possible rewards leave the reward out.</summary>
    public bool IsUnknownOrHidden() => Type is RewardType.Subscription or RewardType.BattlePassPremium or RewardType.Unknown or RewardType.Quest
        or RewardType.LiveEventFeature or RewardType.SharedInGuild or RewardType.SeasonalPremium or RewardType.BattlePassExtraPremium
        or RewardType.SharedInSocial or RewardType.BattlePassPremiumStarter;

    /// <returns>False if the reward is no global resource; the type is gold then.</returns>
    public bool TryGetResourceType(out ResourceType resourceType)
    {
        // An id under another category, or under none, is not looked up, so the result is false
        // even if it reads like a global resource.
        ResourceType? known = ResourceCategory == KalnMeta.ResourceCategory.Global ? NamingConventions_Resources.GetResourceType(Id) : null;
        resourceType = known ?? ResourceType.gold;
        return known != null;
    }

    /// <summary>A hash that is only valid while the program runs.</summary>
    public int GetHashCodeOfContent() => HashContent(true);
    /// <summary>
    /// Serves to recognise the same reward in different amounts: 5 gold and 10 gold give the same
    /// hash.
    /// </summary>
    public int GetHashCodeOfContentIgnoringAmount() => HashContent(false);
    /// <summary>
    /// The amount counts here, so 5 gold is not equivalent to 10 gold.
    /// </summary>
    public bool IsSameOrEquivalentTo(Reward? other) => ReferenceEquals(this, other) || other != null && other.GetHashCodeOfContent() == GetHashCodeOfContent();

    public override string ToString() =>
        $"[Reward] Type: {Type}, Id: {Id}, Amount: {Amount}, ResourceCategory: {ResourceCategory}, LiveEventId: {LiveEventId}";

    private int HashContent(bool withAmount)
    {
        // Overflow is expected and wraps around, even in a build that checks arithmetic.
        unchecked
        {
            // Multiplication binds tighter than ^, so each step multiplies the hash so far and
            // then mixes in the next value, which makes the order of the steps matter. A null id
            // counts as 0.
            int hash = (int)Type * 397 ^ (Id?.GetHashCode() ?? 0);
            // With a hash of 10 and an amount of 5, 10 * 397 is 3970, and 3970 ^ 5 is 3975.
            if (withAmount) hash = hash * 397 ^ Amount;
            hash = hash * 397 ^ (int)(ResourceCategory ?? 0);
            return hash * 397 ^ (LiveEventId?.GetHashCode() ?? 0);
        }
    }
}
