/*
 * Translates between the reward names of the configuration and Reward objects.
 * GetRewardBySpecificName tries the configured ids first, then the fixed names, and last splits
 * the name at its first underscore and hands the parts to GetRewardWithId.
 * GetConfigStringFromReward goes the other way and builds a name from type and id, leaving out the
 * amount. Both directions share the constants below, so a new kind of reward needs a case in each
 * of them.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>The names of rewards in the configuration.</summary>
public sealed partial class LootCalculator
{
    /// <summary>
    /// Names are matched exactly, case included. A kind that stands before an id must not contain
    /// an underscore, because the name is cut at the first one. The last two are the outcomes that
    /// IsWon draws between, and they also key the balls counted in its urn.
    /// </summary>
    public const string REWARD_TYPE_RESOURCE = "resource", REWARD_TYPE_SUBSCRIPTION = "subscription", REWARD_TYPE_DROP_TABLE = "dropTable",
        REWARD_TYPE_XP = "xp", OLD_WAVES_XP_REWARD_ID = "wavesXp", REWARD_TYPE_BATTLEPASS_STARTER = "battlePassPremiumStarter",
        REWARD_TYPE_BATTLEPASS = "battlePassPremium", REWARD_TYPE_BATTLEPASS_EXTRA = "battlePassExtraPremium", REWARD_TYPE_PLAYER_AVATAR = "avatar",
        REWARD_TYPE_PLAYER_AVATAR_FRAME = "avatarFrame", REWARD_TYPE_LIVE_EVENT_FEATURE = "liveEventFeature", REWARD_TYPE_SHARED_IN_GUILD = "sharedInGuild",
        REWARD_TYPE_SHARED_IN_SOCIAL = "sharedInSocial", REWARD_TYPE_PLAYER_PROFILE_THEME = "playerProfileTheme",
        REWARD_TYPE_PLAYER_PROFILE_ORNAMENT = "playerProfileOrnament", REWARD_TYPE_SURVIVAL_BOOST = "survivalBoost",
        REWARD_TYPE_SEASONAL_PREMIUM = "seasonalPremium", REWARD_TYPE_TIERED_REWARD_POINTS = "tieredRewardPoints", CHANCE_OF_REWARD_LOST = "lost", CHANCE_OF_REWARD_WON = "won";

    /// <summary>The ending of rewards that raise an event's payouts from then on.</summary>
    public const string EVENT_BONUS = "EcBonus";

    /// <summary>The names of such rewards that take effect by themselves.</summary>
    public static readonly IReadOnlyList<string> EventBonuses =
    [
        HeroReleaseEventProgression.EC_BONUS_REWARD_ID, LegendaryEventProgression.EC_BONUS_REWARD_ID, SeasonalEventProgression.SEASONAL_EC_BONUS_REWARD_ID,
        CampaignEventProgression.EC_BONUS_REWARD_ID, MachinesOfWarEventProgression.EC_BONUS_REWARD_ID,
    ];

    private const string Stamina = "stamina", Hero = "hero";

    /// <summary>
    /// Never gives null: a name that nothing recognises becomes an unknown reward with that name
    /// and amount. The order of the checks decides when a name fits several, so an item with the id
    /// "hero_x" is an item and not a hero. The live event id is passed on only for battle passes
    /// and survival boosts.
    /// </summary>
    public Reward GetRewardBySpecificName(string dropTable, int amount, LiveEventId? liveEventId = null)
    {
        string name = dropTable;
        if (_gameConfig.upgrades?.ContainsKey(name) == true) return Reward.ForUpgrade(name, amount);
        if (_gameConfig.items?.ContainsKey(new(name)) == true) return Reward.ForItem(new(name), amount);
        if (_gameConfig.consumables?.xpBooks?.Exists(book => book.id == name) == true) return Reward.ForXpBook(name, amount);
        if (name == Stamina) return Reward.ForStamina(name, amount);
        if (name == OLD_WAVES_XP_REWARD_ID) return Reward.ForWavesXp(amount);
        // A table is only named here, not drawn. Calculate relies on that to tell a table from a
        // finished reward, and to hand out a draft table as it is.
        if (_gameConfig.loot?.dropTables?.ContainsKey(name) == true) return Reward.ForDropTable(name, amount);
        switch (name)
        {
            case REWARD_TYPE_BATTLEPASS: return Reward.ForRewardBattlePassPremium(name, liveEventId);
            case REWARD_TYPE_BATTLEPASS_STARTER: return Reward.ForRewardBattlePassPremiumStarter(name, liveEventId);
            case REWARD_TYPE_BATTLEPASS_EXTRA: return Reward.ForRewardBattlePassExtraPremium(name, liveEventId);
            case REWARD_TYPE_SEASONAL_PREMIUM: return Reward.ForSeasonalPremium(name);
        }

        // Only the first underscore counts: "hero_abc_2" gives the kind "hero" and the rest
        // "abc_2". A name without any underscore can only be a resource type at this point.
        int end = name.IndexOf('_');
        Reward? reward = end < 0
            ? NamingConventions_Resources.GetResourceType(name) is { } type ? Reward.ForResource(type, amount) : null
            : GetRewardWithId(name, name[..end], name[(end + 1)..], amount, liveEventId);
        if (reward != null) return reward;
        // The event finds this reward in the drawn loot and applies it itself.
        if (name.EndsWith(EVENT_BONUS, StringComparison.Ordinal)) return Reward.ForUnknown(name, amount);
        logger.LogWarning(LogTopic.Loot, "[LootCalculator] Couldn't infer reward type from {0}", name);
        return Reward.ForUnknown(name, amount);
    }

    /// <summary>
    /// Gives an empty string, after a log entry, for a reward that has no name in the
    /// configuration.
    /// </summary>
    public string GetConfigStringFromReward(Reward reward)
    {
        switch (reward.Type)
        {
            // A resource without a category doesn't match here and ends in the warning at the
            // bottom. Global resources are named by their id alone, as the parser expects for
            // names without an underscore.
            case RewardType.Resource when reward.ResourceCategory is { } category:
                return category == ResourceCategory.Global ? reward.Id ?? "" : NamingConventions_Resources.GetConfigString(category, reward.Id);
            case RewardType.Upgrade or RewardType.Item or RewardType.XpBook or RewardType.DropTable or RewardType.Stamina or RewardType.Subscription:
                return reward.Id ?? "";
            // Three forms share the type Xp, so both special ones must be caught before the switch
            // below would write them as "xp_" and an id.
            case RewardType.Xp when reward.IsWavesXp(): return OLD_WAVES_XP_REWARD_ID;
            case RewardType.Xp when reward.Id == Reward.QuestXpId:
                logger.LogError(LogTopic.Loot, "RewardType.Xp for Quests is not parsed so it can't be serialized.");
                return "";
            case RewardType.BattlePassPremium: return REWARD_TYPE_BATTLEPASS;
            case RewardType.BattlePassExtraPremium: return REWARD_TYPE_BATTLEPASS_EXTRA;
            case RewardType.BattlePassPremiumStarter: return REWARD_TYPE_BATTLEPASS_STARTER;
            case RewardType.SeasonalPremium: return REWARD_TYPE_SEASONAL_PREMIUM;
        }
        string? kind = reward.Type switch
        {
            RewardType.Hero => Hero,
            RewardType.Xp => REWARD_TYPE_XP,
            RewardType.Avatar => REWARD_TYPE_PLAYER_AVATAR,
            RewardType.AvatarFrame => REWARD_TYPE_PLAYER_AVATAR_FRAME,
            RewardType.LiveEventFeature => REWARD_TYPE_LIVE_EVENT_FEATURE,
            RewardType.SharedInGuild => REWARD_TYPE_SHARED_IN_GUILD,
            RewardType.SharedInSocial => REWARD_TYPE_SHARED_IN_SOCIAL,
            RewardType.PlayerProfileTheme => REWARD_TYPE_PLAYER_PROFILE_THEME,
            RewardType.PlayerProfileOrnament => REWARD_TYPE_PLAYER_PROFILE_ORNAMENT,
            RewardType.SurvivalBoost => REWARD_TYPE_SURVIVAL_BOOST,
            RewardType.TieredRewardPoints => REWARD_TYPE_TIERED_REWARD_POINTS,
            _ => null,
        };
        // Mirrors the split in GetRewardBySpecificName: the kind "avatar" and the id "fox_red"
        // give "avatar_fox_red", which is read back whole because avatars take the entire rest.
        if (kind != null) return $"{kind}_{reward.Id}";
        logger.LogWarning(LogTopic.Loot, "[LootCalculator] Couldn't serialize reward {0}", reward);
        return "";
    }

    /// <param name="rest">What follows the kind in the name. It may have several parts, of which most kinds use only the first.</param>
    private static Reward? GetRewardWithId(string name, string kind, string rest, int amount, LiveEventId? liveEventId)
    {
        // Split gives at least one part even for an empty text, so the index can't fail. For the
        // rest "abc_2" the id is "abc".
        string id = rest.Split('_')[0];
        // A kind that isn't listed may still be a resource category. If it isn't one either, null
        // lets the caller check for an event bonus before it warns.
        return kind switch
        {
            REWARD_TYPE_SUBSCRIPTION => Reward.ForSubscription(name),
            REWARD_TYPE_XP => Reward.ForXp(id, amount),
            REWARD_TYPE_TIERED_REWARD_POINTS => Reward.ForTieredRewardPoints(rest, amount),
            REWARD_TYPE_PLAYER_AVATAR => Reward.ForPlayerAvatar(rest),
            REWARD_TYPE_PLAYER_AVATAR_FRAME => Reward.ForPlayerAvatarFrame(rest),
            REWARD_TYPE_PLAYER_PROFILE_THEME => Reward.ForPlayerProfileTheme(rest),
            REWARD_TYPE_PLAYER_PROFILE_ORNAMENT => Reward.ForPlayerProfileOrnament(rest),
            Hero => Reward.ForHero(id),
            Stamina => Reward.ForStamina(id, amount),
            REWARD_TYPE_LIVE_EVENT_FEATURE => Reward.ForLiveEventFeature(id),
            REWARD_TYPE_SHARED_IN_GUILD => Reward.ForSharedInGuild(id),
            REWARD_TYPE_SHARED_IN_SOCIAL => Reward.ForSharedInSocial(id, amount),
            REWARD_TYPE_SURVIVAL_BOOST => Reward.ForSurvivalBosst(id, amount, liveEventId),
            _ => NamingConventions_Resources.GetResourceCategory(kind) is { } category ? Reward.ForResource(category, id, amount) : null,
        };
    }
}
