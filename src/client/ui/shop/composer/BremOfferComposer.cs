/*
 * Turns an offer's rewards, the present events and the price into reward items and named
 * parameters for the offer's views. GetPossibleRewards unpacks chests, drop tables and
 * subscriptions through GetRewards and records their amounts. SetupParameters reads some of these
 * amounts back as multipliers, so it has to run later and on the same parameters. Compose calls
 * SetupParameters and then hands the commands of view and layout to uiComposer.
 * SetupDynamicOfferParameters adds price, stock and the heroes on sale. The steps share no fields
 * for their results; they pass them on through the parameter sets that the caller supplies.
 */
using System.Globalization;
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>A part of an offer's content. Filters choose parts by their tags.</summary>
public sealed class PossibleRewardItem
{
    public const string TagSubscriptionReward = "subscription", TagSharedInGuildReward = "sharedInGuild", TagSharedInSocialReward = "sharedInSocial", TagChestReward = "chest", TagFromChestReward = "fromChest";

    /// <summary>The reward; null for a chest.</summary>
    public readonly PossibleReward? possibleReward;
    public readonly string? chestId;
    /// <summary>
    /// Null for a part that was made without tags, such as the heroes in GetPossibleRewards, so a
    /// filter has to allow for null. A nested reward carries the tags handed down from what
    /// contains it, followed by its own id.
    /// </summary>
    public readonly List<string>? tags;

    public PossibleRewardItem(PossibleReward possibleReward) => this.possibleReward = possibleReward;
    public PossibleRewardItem(PossibleReward possibleReward, IEnumerable<string> tags) => (this.possibleReward, this.tags) = (possibleReward, [.. tags]);
    public PossibleRewardItem(string chestId) => (this.chestId, tags) = (chestId, [TagChestReward]);
}

/// <summary>Provides the parameters for the texts and conditions of an offer: its content, its price, and its meaning for the present events.</summary>
public sealed class BremOfferComposer(BremUiComposer uiComposer, UserProgression player)
{
    /// <summary>
    /// BonusAmount is written by GetRewards and read back as a multiplier by SetupParameters and
    /// SetupDynamicOfferParameters.
    /// </summary>
    private const string BonusAmount = "BONUS_REWARD_AMOUNT", HeroName = "HERO_NAME";
    /// <summary>
    /// Star levels count on across the kinds: below 6 is normal, 6 to 10 epic, 11 and up legendary.
    /// SetupHero turns them back into a number within the kind.
    /// </summary>
    private const int FirstEpicStar = 6, FirstLegendaryStar = 11;

    private IProductProgression Products => player.productsProgression;

    // Content

    /// <param name="allPossibleRewards">Gets all rewards, including those that are not listed by themselves.</param>
    public void GetPossibleRewards(
        IEnumerable<PossibleRewardString>? rewards, IEnumerable<string>? unitIds, QuillmarkProductId? productId, StringReplaceParameters? parametersToUpdate, bool includeBonusRewards,
        out List<PossibleRewardItem> items, out List<PossibleReward> allPossibleRewards) =>
        GetPossibleRewards(rewards, unitIds, productId, parametersToUpdate, includeBonusRewards, player, out items, out allPossibleRewards);

    /// <inheritdoc cref="GetPossibleRewards(IEnumerable{PossibleRewardString}, IEnumerable{string}, QuillmarkProductId?, StringReplaceParameters, bool, out List{PossibleRewardItem}, out List{PossibleReward})"/>
    public static void GetPossibleRewards(
        IEnumerable<PossibleRewardString>? rewards, IEnumerable<string>? unitIds, QuillmarkProductId? productId, StringReplaceParameters? parametersToUpdate, bool includeBonusRewards,
        UserProgression player, out List<PossibleRewardItem> items, out List<PossibleReward> allPossibleRewards)
    {
        items = [];
        // GetRewards fills items on the way and returns the plain list. The two differ: a drop
        // table stays one entry in allPossibleRewards, while items normally gets its contents.
        allPossibleRewards = GetRewards(rewards, [], items, parametersToUpdate, player, includeBonusRewards);
        if (productId is { } product && player.productsProgression.GetChestIdForProduct(product) is { } chest)
        {
            // The chest comes before its contents, which follow with TagFromChestReward, so a
            // filter can choose either the chest or what is in it.
            items.Add(new(chest.GetStringValue() ?? ""));
            var contents = player.productsProgression.GetPossibleChestRewards(chest);
            allPossibleRewards.AddRange(contents);
            GetRewards(contents, [PossibleRewardItem.TagFromChestReward], items, parametersToUpdate, player, includeBonusRewards);
        }
        // Runs after the chest contents are added, so they get amounts too. The heroes below go to
        // items alone and get none.
        if (parametersToUpdate != null) SetupRewardParameters(allPossibleRewards, parametersToUpdate);
        items.AddRange((unitIds ?? []).Select(unitId => new PossibleRewardItem(new PossibleReward { Reward = Reward.ForHero(unitId) })));
    }

    /// <summary>Sets a parameter for the amount of each reward. For rewards with the same id the last one counts.</summary>
    public static void SetupRewardParameters(IEnumerable<PossibleReward> allPossibleRewards, StringReplaceParameters parametersToUpdate)
    {
        // Uses the upper end of the range, whereas AMOUNT_ in GetRewards uses MinAmount. A reward
        // x with 10 to 20 gives possible_reward_amount_x = 20.
        foreach (var possible in allPossibleRewards) parametersToUpdate.AddOrReplaceParameter($"possible_reward_amount_{possible.Reward?.Id}", possible.MaxAmount);
    }

    /// <param name="tags">The tags of the reward or chest that contains them.</param>
    /// <param name="items">The list to which the shown parts are added.</param>
    /// <returns>The rewards themselves, without the contents of chests.</returns>
    public static List<PossibleReward> GetRewards(
        IEnumerable<PossibleRewardString>? rewards, IReadOnlyList<string> tags, List<PossibleRewardItem> items, StringReplaceParameters? parameters, UserProgression player, bool includeBonusRewards)
    {
        var possible = player.LootProgression.CalculatePossibleRewards(rewards);
        GetRewards(possible, tags, items, parameters, player, includeBonusRewards);
        return possible;
    }

    /// <inheritdoc cref="GetRewards(IEnumerable{PossibleRewardString}, IReadOnlyList{string}, List{PossibleRewardItem}, StringReplaceParameters, UserProgression, bool)"/>
    public static void GetRewards(
        IEnumerable<PossibleReward> rewards, IReadOnlyList<string> tags, List<PossibleRewardItem> items, StringReplaceParameters? parameters, UserProgression player, bool includeBonusRewards)
    {
        foreach (var possible in rewards)
        {
            if (possible.Reward is not { Id: var id } reward) continue;
            // Tags are handed down, so isDaily also holds for the contents of a drop table inside
            // a subscription.
            var (amount, isDaily) = (possible.MinAmount, tags.Contains(PossibleRewardItem.TagSubscriptionReward));
            switch (reward.Type)
            {
                case RewardType.Unknown:
                    var isBonus = id != null && LootCalculator.EventBonuses.Any(bonus => id.StartsWith(bonus, StringComparison.Ordinal));
                    // Leaves the switch and goes on with the next reward: an unknown type counts
                    // only if its id begins with one of the known bonus names.
                    if (!isBonus && id?.StartsWith("battlePassEcBonus", StringComparison.Ordinal) != true) break;
                    parameters?.AddOrReplaceParameter(BonusAmount, amount);
                    // A battlePassEcBonus sets the parameter but gets no item here; an event bonus
                    // gets one if the caller wants bonus rewards. If several bonuses occur, the
                    // last amount stays in the parameter.
                    if (isBonus && includeBonusRewards) items.Add(new(possible, [.. tags, id!]));
                    break;
                case RewardType.SharedInGuild:
                    parameters?.AddOrReplaceParameter(isDaily ? $"DAILY_{id}_FOR_GUILD" : $"{id}_FOR_GUILD", amount);
                    if (id?.Contains(ResourceType.guildCredits.ToConfigString(), StringComparison.Ordinal) == true)
                    {
                        // The share is listed as a global resource with MinAmount as its amount;
                        // TagSharedInGuildReward still tells it apart from a resource for the
                        // player alone.
                        var shared = possible;
                        shared.Reward = Reward.ForResource(ResourceCategory.Global, id, amount);
                        items.Add(new(shared, [.. tags, id, PossibleRewardItem.TagSharedInGuildReward]));
                    }
                    else ComposerLog.Error("Only guildCredits are supported as SharedInGuild rewards for offer visualization.");
                    break;
                case RewardType.SharedInSocial: parameters?.AddOrReplaceParameter($"{id}_FOR_SOCIAL", amount); break;
                case RewardType.DropTable:
                    var contents = player.DropChanceCalculator.GetRewardList(id!).Select(entry => Of(entry, possible)).ToList();
                    // An empty table is listed as itself, as there is nothing to unpack. So is a
                    // table with an entry of its own id, since unpacking a table that lists itself
                    // would never end.
                    if (contents.Count == 0 || contents.Exists(it => it.Reward?.Id == id)) items.Add(new(possible, [.. tags, id!]));
                    else GetRewards(contents, tags, items, parameters, player, includeBonusRewards);
                    break;
                case RewardType.Subscription:
                    if (!player.SubscriptionProgression.TryGetSubscription(id ?? "", out var subscription)) break;
                    GetRewards(subscription.rewards, [.. tags, PossibleRewardItem.TagSubscriptionReward], items, parameters, player, includeBonusRewards);
                    parameters?.AddOrReplaceParameter("subscription_length", subscription.duration);
                    break;
                default:
                    // Daily rewards are kept out of AMOUNT_, so the daily amount of a subscription
                    // can't replace the amount of the same id listed outside it.
                    if (!isDaily) parameters?.AddOrReplaceParameter($"AMOUNT_{id}", amount);
                    // The reward's own id is added as a tag, so a filter can choose by id.
                    items.Add(new(possible, [.. tags, id ?? ""]));
                    break;
            }
        }
    }

    /// <summary>A reward from a drop table. Its amount is multiplied by the number of draws.</summary>
    private static PossibleReward Of(DropChanceEntry entry, PossibleReward table)
    {
        // The table's amount is the number of draws; 0 still counts as one, so that it does not
        // turn the amounts into 0.
        var times = Math.Max(1, table.Reward!.Amount);
        // An entry of 2 to 5 in a table with amount 3 gives 6 to 15. An entry without a range uses
        // its fixed amount for both ends.
        var (least, most) = ((entry.MinAmount ?? entry.Reward.Amount) * times, (entry.MaxAmount ?? entry.Reward.Amount) * times);
        // Probability is multiplied by 100, so 0.25 becomes 25, and 0 is marked as having no
        // probability. The reward itself carries the least amount.
        return new() { Reward = entry.Reward.WithAmount(least), Source = table.Source, HasProbability = entry.Probability > 0, Probability = entry.Probability * 100, MinAmount = least, MaxAmount = most };
    }

    // The whole offer

    /// <param name="localParameters">The parameters of this offer only, which are filled here.</param>
    /// <param name="parameters">All parameters that the offer's texts can use, including the local ones.</param>
    public UiComposer Compose(ProductViewLayoutConfig layout, ProductViewConfig view, StringReplaceParameters localParameters, IStringReplaceParameters parameters, Transform target, IWidgetOwner owner)
    {
        // Has to come before the commands are composed with the parameters. These have to include
        // localParameters, otherwise the values set here don't reach the texts.
        SetupParameters(localParameters, parameters);
        return uiComposer.Compose(target, [view.viewCommands, .. layout.viewCommandsConfigs], parameters, owner);
    }

    /// <summary>Sets the parameters for the present events. Some names are shared, so that the last event counts.</summary>
    public void SetupParameters(StringReplaceParameters local, IStringReplaceParameters parameters)
    {
        var (release, legendary, seasonal, campaign, linear, machines) = (
            player.HeroReleaseEventProgression, player.LegendaryEventProgression, player.SeasonalEventProgression, player.CampaignEventProgression, player.LinearHeroEventProgression,
            player.MachinesOfWarEventProgression);
        // The block is skipped unless the event, its unit and that unit's next level are all
        // there; the hre_ parameters then stay as they were.
        if (release is { } && release.GetUnlockableUnit() is { } released && release.GetUnlockableUnitNextLevel() is { } nextReleased)
        {
            SetupHero(local, "hre_", released, nextReleased, release.GetNextLevelShardAmount());
            // The factor comes from SetupRewardParameters, so GetPossibleRewards has to have
            // filled the parameters first. Missing or unreadable text counts as 1: with 3 payouts,
            // a factor of 2 gives 6 and no factor gives 3.
            var times = int.TryParse(parameters.GetParameterValue("possible_reward_amount_hreEcBonus"), NumberStyles.Integer, CultureInfo.InvariantCulture, out var factor) ? factor : 1;
            SetupBonus(local, "hre_bonus_reward_fragment_amount", "hre_bonus_reward_has_extra_fragments", "hre_bonus_reward_has_no_extra_fragments", release.GetNumFragmentPayouts() * times);
        }
        if (legendary is { } && legendary.GetUnlockableUnit() is { } legend && legendary.GetUnlockableUnitNextLevel() is { } nextLegend)
        {
            SetupHero(local, "leg_", legend, nextLegend, legendary.GetNextLevelShardAmount());
            var times = local.GetNumericParameterValue("possible_reward_amount_legEcBonus", out var factor) ? factor : 1;
            SetupBonus(local, "leg_bonus_reward_fragment_amount", "leg_bonus_reward_has_extra_fragments", "leg_bonus_reward_has_no_extra_fragments", legendary.GetNumFragmentPayouts() * times);
        }
        // 1 keeps the payouts below unchanged when GetRewards has found no bonus reward.
        var bonus = local.GetNumericParameterValue(BonusAmount, out var amount) ? amount : 1;
        if (seasonal is { })
        {
            local.AddOrReplaceParameter("seasonal_event_theme", seasonal.GetEventTheme());
            SetupBonus(
                local, "seasonal_event_bonus_reward_event_currency_amount", "seasonal_event_bonus_reward_has_extra_event_currency", "seasonal_event_bonus_reward_has_no_extra_extra_event_currency",
                seasonal.GetEventCurrencyBonusPayouts() * bonus);
            local.AddOrReplaceParameter("event_currencies_amount", seasonal.GetEventCurrencyResourceType() is { } type ? player.resourceProgression.GetResourceAmount(type) : 0);
            local.AddOrReplaceParameter("event_currencies_needed", $"{Products.GetSeasonalEventChestProduct()?.costAmount ?? 0}");
        }
        if (campaign is { })
        {
            // Left unset without a bonus amount, unlike bonus above, which falls back to 1.
            if (local.GetNumericParameterValue(BonusAmount, out var times)) local.AddOrReplaceParameter("BONUS_REWARD_MULTIPLIER", times);
            SetupBonus(
                local, "campaign_event_bonus_reward_progress_points_amount", "campaign_event_bonus_reward_has_extra_event_currency", "campaign_event_bonus_reward_has_no_extra_extra_event_currency",
                campaign.GetNumBonusPayouts() * bonus);
        }
        if (linear?.GetHeroId() is { Length: > 0 } heroId)
        {
            local.AddOrReplaceParameter("[EVENT_HERO]", KalnLocalization.GetTranslatedString(KalnLocalization.Units.UnitShortNameTerm(heroId)));
            // Looks for the shards of this very hero in the rewards for one star. With 10 shards
            // per star and 5 stars in total the parameter is 50.
            var perStar = linear.GetStarRewardsOfBundleBonusOffer().Find(it => it.Reward?.IsResourceReward(ResourceCategory.Shards) == true && it.Reward.Id == heroId);
            local.AddOrReplaceParameter("AMOUNT_rewardsPerStar", linear.GetTotalStars() * (perStar.Reward?.Amount ?? 0));
        }
        if (machines is { })
        {
            SetupBonus(
                local, "mow_event_bonus_reward_event_currency_amount", "mow_event_bonus_reward_has_extra_event_currency", "mow_event_bonus_reward_has_no_extra_extra_event_currency",
                machines.GetNumBonusPayouts() * bonus);
            // Ends the whole method, so this block has to stay last: steps added below it would be
            // skipped when no unit is chosen.
            if (machines.GetChosenUnit() is not { Length: > 0 } chosen) return;
            var machine = player.UnitProgression.GetUnit(chosen);
            var next = HeroEventPreviews.GetUnitNextLevel(machine, UnitRarity.Common, player.UnitProgression);
            // Adds up the shard costs over all cost groups; other categories don't count. If the
            // costs are null, so is the sum, which SetupHero writes as 0 with the suffix _Full.
            SetupHero(local, "mow_", machine, next, next.GetUnitProgressionChangeOrUnlockCosts()?.SelectMany(costs => costs).Where(cost => cost.Category == ResourceCategory.Shards).Sum(cost => cost.Amount));
            local.AddOrReplaceParameter("mow_shard_amount", player.resourceProgression.GetResourceAmount(ResourceCategory.Shards, chosen));
        }
    }

    /// <summary>Sets the parameters for an event's hero at its next level.</summary>
    private static void SetupHero(StringReplaceParameters local, string prefix, IUnitModel unit, IUnitModel next, int? shardsNeeded)
    {
        var isLocked = unit.GetLockedType() != UnitLockedType.Unlocked;
        // A higher rarity counts as ascent, even if the stars rise as well; isPromotion is left
        // for more stars without a higher rarity. A locked unit is neither. If either rarity is
        // null, it is no ascent.
        var isAscent = !isLocked && unit.GetRarity() is { } now && next.GetRarity() is { } then && then > now;
        var isPromotion = !isLocked && !isAscent && unit.GetCurrentStarLevel() < next.GetCurrentStarLevel();
        var (rarity, stars) = (next.GetRarity() ?? UnitRarity.Uncommon, next.GetCurrentStarLevel());
        Set("ascend", isPromotion ? "Promote_" : isAscent ? "Ascend_" : "");
        Set("ascend_toggle", Text(isAscent));
        Set("unlock_toggle", Text(!isLocked && !isPromotion));
        Set("hero_id", unit.Id);
        Set("faction_id", unit.GetProperties().FactionId);
        // Has no prefix, and neither have [RARITY], star_rarity and num_stars, so the events
        // overwrite one another: the last one that gets here decides, in the order release,
        // legendary, machines.
        local.AddOrReplaceParameter(HeroName, $"[term:{KalnLocalization.Units.UnitShortNameTerm(unit.Id)}]");
        local.AddOrReplaceParameter($"{prefix}shards_needed", shardsNeeded ?? 0);
        // At the last level other forms of the texts are used.
        Set("full", shardsNeeded > 0 ? "" : "_Full");
        Set("hero_rarity", $"{rarity}");
        Set("hero_rarity_lower", $"{rarity}".ToLowerInvariant());
        local.AddOrReplaceParameter("[RARITY]", $"[term:{KalnLocalization.Units.ColouredRarityNameTerm(rarity)}]");
        local.AddOrReplaceParameter("star_rarity", stars >= FirstLegendaryStar ? "StarLegendary" : stars < FirstEpicStar ? "StarNormal" : "StarEpic");
        // Counts from 1 within the epic and legendary kinds: level 5 gives 5 with StarNormal, 6
        // gives 1 with StarEpic, 10 gives 5, and 11 gives 1 with StarLegendary.
        local.AddOrReplaceParameter("num_stars", stars >= FirstLegendaryStar ? stars - FirstLegendaryStar + 1 : stars < FirstEpicStar ? stars : stars - FirstEpicStar + 1);
        if (prefix != "mow_") local.AddOrReplaceParameter("num_stars_for_widget", stars - 1);

        void Set(string name, string? value) => local.AddOrReplaceParameter(prefix + name, value);
    }

    /// <summary>
    /// Writes the two conditions as opposites for amounts from 0 up: 6 gives true and false, 0
    /// gives false and true. A negative amount makes both false.
    /// </summary>
    private static void SetupBonus(StringReplaceParameters local, string amountName, string hasName, string hasNoName, int amount)
    {
        local.AddOrReplaceParameter(amountName, amount);
        local.AddOrReplaceParameter(hasName, Text(amount > 0));
        local.AddOrReplaceParameter(hasNoName, Text(amount == 0));
    }

    // Price

    /// <param name="parameters">All parameters that the offer's texts can use.</param>
    public void SetupDynamicOfferParameters(StringReplaceParameters toUpdate, IStringReplaceParameters parameters, OfferProduct offer)
    {
        var (resources, mapping) = (player.resourceProgression, offer.unitRMPMapping);
        toUpdate.AddOrReplaceParameter("product_id", offer.TryGetProductId());
        toUpdate.AddOrReplaceParameter("hre_shard_amount", resources.GetResourceAmount(ResourceType.hreShards));
        toUpdate.AddOrReplaceParameter("leg_shard_amount", resources.GetResourceAmount(ResourceType.legendaryEventShards));
        if (parameters.GetNumericParameterValue(BonusAmount, out var bonus)) toUpdate.AddOrReplaceParameter("bp_score", player.BattlePassProgression.GetEventCurrencyBonusPayouts() * bonus);
        if (parameters.GetParameterValue("real_money_product_strikethrough") is { Length: > 0 } before && Products.GetRealMoneyProduct(before) is { } reference)
            toUpdate.AddOrReplaceParameter("strikethrough_price", reference.displayPrice);

        // Stays true while the product itself can't be found, which is what
        // waiting_for_real_money_price below relies on. For the product, the offer's own config id
        // goes before the mapping.
        var hasMoneyPrice = offer.realMoneyProductConfigId != null || mapping.Count > 0;
        var product = offer.realMoneyProductConfigId != null ? Products.GetRealMoneyProduct(offer.realMoneyProductConfigId) : mapping.Count > 0 ? Products.GetRealMoneyProductFromUnitsUnlocked(mapping) : null;
        if (offer.realMoneyProductConfigId == null && mapping.Count > 0) toUpdate.AddOrReplaceParameter("percent_off", Products.FindUnitRealMoneyProductFromUnitsUnlocked(mapping)?.percent_off ?? "");
        // realMoneyProductId names the product whose price is struck through, while
        // realMoneyProductConfigId above names the one whose price is asked. Without the first,
        // the mapping can supply the price.
        var strikethrough = !string.IsNullOrEmpty(offer.realMoneyProductId) ? Products.GetRealMoneyProduct(offer.realMoneyProductId)?.displayPrice ?? ""
            : mapping.Count > 0 && product != null ? GetStrikethroughPriceTextFromUnitRMPMapping(product.displayPrice, offer) : "";
        // Has to run before the money parameters, as show_real_money_price needs to know whether
        // the offer is sold out.
        var isSold = SetupCostParameters(toUpdate, offer, offer.cost, hasMoneyPrice);
        foreach (var (name, value) in (ReadOnlySpan<(string, string?)>)[
            ("has_real_money_price", Text(hasMoneyPrice)), ("show_real_money_price", Text(hasMoneyPrice && !isSold && product != null)), ("waiting_for_real_money_price", Text(hasMoneyPrice && product == null)),
            ("real_money_price", product?.displayPrice ?? ""), ("strikethrough_real_money_price", strikethrough), ("has_strikethrough_real_money_price", Text(strikethrough != ""))])
            toUpdate.AddOrReplaceParameter(name, value);
        toUpdate.AddOrReplaceParameter("stock", offer.purchasesLeft);
        if (offer.GetUnitIdsInMapping() is { Count: > 0 } unitIds) SetupCampaignOfferParameters(unitIds, [.. unitIds.Where(id => player.UnitProgression.GetUnit(id).IsLocked())], toUpdate, player.UnitProgression);
    }

    /// <summary>Sets the parameters for the price of any product, as offers share some templates with other products.</summary>
    /// <returns>Whether the product is sold out.</returns>
    public bool SetupCostParameters(StringReplaceParameters toUpdate, ShopProduct product, ProductCost? cost, bool hasMoneyPrice = false)
    {
        // No cost at all is not free: isFree needs a cost with amount 0. The sold state goes by
        // server time, not by the clock of the device.
        var (isFree, isSold) = (cost is { amount: 0 }, product.GetPurchaseState(player.TimeSource.GetServerTimeUtcAsDateTime()) == PurchasableState.IsOutOfStock);
        // A free product that is sold out keeps is_free true, while show_free and
        // show_regular_price are both false.
        foreach (var (name, value) in (ReadOnlySpan<(string, string?)>)[
            ("show_regular_price", Text(!isFree && !hasMoneyPrice && !isSold)), ("cost_text", cost != null ? Numbers.Write(cost.amount) : ""), ("cost_resource_type", cost?.resourceType.ToString() ?? ""),
            ("is_free", Text(isFree)), ("show_free", Text(isFree && !isSold)), ("show_out_of_stock", Text(isSold)), ("has_stock_left", Text(!isSold))])
            toUpdate.AddOrReplaceParameter(name, value);
        return isSold;
    }

    /// <returns>The price of all the offer's heroes together; empty when that is the actual price.</returns>
    public string GetStrikethroughPriceTextFromUnitRMPMapping(string? realPrice, OfferProduct offer) =>
        offer.unitRMPMapping.MaxBy(it => it.unitIds?.Count ?? 0) is { } whole && Products.GetRealMoneyProduct(whole.realMoneyProductId)?.displayPrice is { } price && price != realPrice ? price : "";

    // Heroes that the offer sells

    public static void SetupCampaignOfferParameters(IReadOnlyList<string> unitIds, IReadOnlyCollection<string> lockedUnits, StringReplaceParameters parametersToUpdate, IUnitProgression unitProgression)
    {
        if (unitIds.Count == 0) return;
        foreach (var (i, id) in unitIds.Index())
        {
            // Index starts at 0 and the names at 1, so the first hero is offer-unit1.
            parametersToUpdate.AddOrReplaceParameter($"offer-unit{i + 1}", id);
            // ToString writes True or False with a capital letter, unlike Text, which the other
            // conditions use.
            parametersToUpdate.AddOrReplaceParameter($"offer-unit{i + 1}-unlocked", (!lockedUnits.Contains(id)).ToString());
        }
        parametersToUpdate.AddOrReplaceParameter("offer-units", GetOfferUnitModelsTooltipText([.. unitIds.Select(unitProgression.GetUnit)]));
        // If all heroes are locked, the list is empty and so is the text, without title or
        // separators.
        parametersToUpdate.AddOrReplaceParameter("already-unlocked-units", GetAlreadyUnlockedUnitModelsOfferTooltipText([.. unitIds.Where(id => !lockedUnits.Contains(id)).Select(unitProgression.GetUnit)]));
    }

    /// <summary>The names of the heroes as rows of a tooltip.</summary>
    public static string GetOfferUnitModelsTooltipText(IReadOnlyList<IUnitModel>? units) => units == null ? "" : $"<text>{Lines(units)}</text>";

    /// <inheritdoc cref="GetOfferUnitModelsTooltipText"/>
    public static string GetAlreadyUnlockedUnitModelsOfferTooltipText(IReadOnlyList<IUnitModel>? units) => units is not { Count: > 0 } ? ""
        : $"<separator/>\n<title>{KalnLocalization.GetTranslatedString(Pieces.TermOf(KalnLocalization.Tooltips.CampaignCharacterOffer_AlreadyInCollection_Title))}</title><text>{Lines(units)}</text>"
            + $"<separator/>\n<text>{KalnLocalization.GetTranslatedString(Pieces.TermOf(KalnLocalization.Tooltips.CampaignCharacterOffer_CheaperPrizeTitle))}</text>";

    /// <summary>
    /// Each row ends with a line break, the last one too, so the closing text tag stands on a line
    /// of its own.
    /// </summary>
    private static string Lines(IEnumerable<IUnitModel> units) => string.Concat(units.Select(unit => KalnLocalization.Tooltips.CampaignCharacterOffer_OfferContent(unit) + "\n"));

    private static string Text(bool value) => value ? "true" : "false";
}
