/*
 * Builds the list of places that give a reward. AddAllLocationsWhereYouCanFindAReward is the
 * entry: it tries crafting, answers two kinds of event shards early, adds places tied to the
 * category and then asks one source after the other, all appending to the same list. At the end
 * SortResult moves places with a priority to the front, while the others keep the order of the
 * calls, so reordering the calls changes what players see first. SortAvailableLocationsFirst is a
 * separate pass for callers who want unlocked places on top. GetPowerLevelThatBrings does not
 * touch the list and looks for the next power level that opens a drop.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

// Collects all places that give a reward.
public sealed partial class WhereToFindUtil
{
    /// <summary>
    /// Appends without clearing, and the final sort covers the whole list, so entries that the
    /// caller put in earlier can move as well. A null category skips crafting, the places of a
    /// category and the guild boss battle; the other sources receive the null and deal with it
    /// themselves.
    /// </summary>
    public void AddAllLocationsWhereYouCanFindAReward(List<WhereToFindData> result, string rewardId, ResourceCategory? resourceCategory, IUnitModel? fromUnit)
    {
        // The type can be null, which matches none of the comparisons with a type below, so such
        // an id goes through the general search.
        ResourceType? resourceType = NamingConventions_Resources.GetResourceType(rewardId);
        // Comes before the early returns, so that event shards with a recipe still show the
        // crafting place.
        if (resourceCategory is { } crafted) AddResourceCrafting(result, crafted, rewardId);
        // The return also skips SortResult, so the crafting place, if any, stays ahead of the
        // event.
        if (resourceType == ResourceType.hreShards)
        {
            Add(result, new WhereToFind_HeroReleaseEventLocation_Data());
            return;
        }
        // The event is searched by the id of the hero in the Shards category, because the hero
        // tells which event is meant. Without a hero this step is passed over and the general
        // search runs.
        if (fromUnit != null && resourceType == ResourceType.legendaryEventShards)
        {
            AddFutureOrRunningLegendaryEventLocationIfDropped(result, fromUnit.Id, ResourceCategory.Shards);
            return;
        }

        bool isInGuild = player.guildProgression.IsInGuild();
        if (resourceCategory is { } category) AddPlacesOfCategory(result, rewardId, category, resourceType, isInGuild);
        if (FeaturePartsToggles.IsFeaturePartEnabled("wtf_campaign_event_location")) AddCampaignEventLocationIfDropped(result, rewardId, resourceCategory);
        if (FeaturePartsToggles.IsFeaturePartEnabled("wtf_campaign_event_chest")) AddCampaignEventCrateIfDropped(result, rewardId, resourceCategory);
        // Every battle gives gold, so a list of battles would not help.
        if (resourceType != ResourceType.gold)
        {
            // Reached battles come first whatever their chance: a reached one with 0.1 stands
            // before an unreached one with 0.9. The ordinal comparison of ids breaks ties in the
            // same way under every language setting.
            foreach (CampaignBattleRewardLocation battle in GetLocationsForRewardId(rewardId, resourceCategory).OrderByDescending(battle => battle.IsReached)
                .ThenByDescending(battle => battle.Probability).ThenBy(battle => battle.CampaignId, StringComparer.Ordinal))
            {
                Add(result, new WhereToFind_CampaignBattleLocation_Data(battle, WhereToFindDataSource_Campaigns.GeneralWhereToFind), battle.Probability);
            }
        }

        AddFutureOrRunningLegendaryEventLocationIfDropped(result, rewardId, resourceCategory);
        AddHreCrates(result, rewardId, resourceCategory);
        AddHreLeaderboardCrates(result, rewardId, resourceCategory);
        AddMachinesOfWarEvent(result, rewardId, resourceCategory);
        AddSeasonalEventMilestoneRewards(result, rewardId, resourceCategory);
        AddSeasonalEventRanking(result, rewardId, resourceCategory);
        AddSeasonalEventCrates(result, rewardId, resourceCategory);
        AddBattlePassLocationIfDropped(result, rewardId, resourceCategory);
        AddSummoningPortalLocationIfDropped(result, rewardId, resourceCategory);
        AddSummoningPortalEventLocationIfDropped(result, rewardId, resourceCategory);
        AddHomeScreenEventLocationIfDropped(result, rewardId, resourceCategory);
        AddSummoningPortalProgressRewardsLocationIfDropped(result, rewardId, resourceCategory);
        // Members get the battle itself here, while AddPlacesOfCategory offers players without a
        // guild a general place for some rewards.
        if (isInGuild && resourceCategory != null) AddGuildBossBattleLocation(result, rewardId, resourceCategory);
        AddShopProductsAndOffersLocationIfDropped(result, rewardId, resourceCategory);
        AddPvpProgressChests(result, rewardId, resourceCategory);
        AddPvpSeasonChests(result, rewardId, resourceCategory);
        AddSyncPvpChest(result, rewardId, resourceCategory);
        AddWavesProgressChests(result, rewardId, resourceCategory);
        AddCampaignChests(result, rewardId, resourceCategory);
        AddMissionChest(result, rewardId, resourceCategory);
        AddMissions(result, rewardId, resourceCategory);
        AddBattlePassMissions(result, rewardId, resourceCategory);
        AddLinearHeroEventBattlesIfRunning(result, rewardId, resourceCategory);
        AddLinearHeroEventCratesIfRunning(result, rewardId, resourceCategory);
        AddOnslaughtRewards(result, rewardId, resourceCategory);
        AddHonourYourWarriors(result, rewardId, resourceCategory);
        if (isInGuild)
        {
            // Both crates depend on a running season. The guild quests below do not, so they stay
            // outside this condition.
            if (player.guildBossProgression.IsCurrentSeasonRunning())
            {
                AddGuildBossCrateLocation(result, rewardId, resourceCategory);
                AddGuildBossSeasonCrateLocation(result, rewardId, resourceCategory);
            }
            AddGuildMissionsLocation(result, rewardId, resourceCategory);
        }
        // Has to come last, since a place added later would not be moved to the front.
        SortResult(result);
    }

    /// <summary>
    /// Finds the lowest required level above the player's own. With requirements of 5, 12 and 20
    /// and a player at level 10, the result is 12. Tables without the reward give null, which fails
    /// the comparison, and if nothing remains the result is null.
    /// </summary>
    public Level? GetPowerLevelThatBrings(string rewardId) => _gameConfig.loot.dropTables.Keys.Select(table => lootCalculator.GetRewardDropRequirementsRewardInDropTable(rewardId, table)?.minPowerLevel)
        .Where(level => level > player.playerProgression.GetPowerLevel()).Min();

    private void AddResourceCrafting(List<WhereToFindData> result, ResourceCategory resourceCategory, string resourceId)
    {
        // Tests the kind of result, not success: a missing recipe alone keeps the place out. A
        // player who cannot craft for another reason still sees where crafting happens.
        if (player.resourceProgression.CanCraft(new(resourceCategory, resourceId, 0)) is not NoRecipeCraftResourceResult)
        {
            Add(result, new WhereToFind_ResourceCraftingLocation_Data(resourceCategory, resourceId));
        }
    }

    private void AddPlacesOfCategory(List<WhereToFindData> result, string rewardId, ResourceCategory category, ResourceType? resourceType, bool isInGuild)
    {
        // A category or resource type without a matching case adds nothing, which is normal, as
        // the general sources follow later.
        switch (category)
        {
            case ResourceCategory.Global when resourceType == ResourceType.dust:
                Add(result, new WhereToFind_ItemBurning_Data());
                break;
            case ResourceCategory.Global when resourceType == ResourceType.machinesOfWarAmmo:
                if (player.questProgression.GetLaundryListReward() is { } orders && IsDroppedFromChest(rewardId, category, orders))
                    Add(result, new WhereToFind_QuestLocation_Data(WhereToFindQuestLocation.LaundryList));
                break;
            // Gold and ascension resources share this step. The place is added without a
            // condition; whether an unopened chest holds the reward is only passed along in the
            // data.
            case ResourceCategory.Global when resourceType == ResourceType.gold:
            case ResourceCategory.ItemAscensionResource:
                AddTreasureBeach();
                break;
            case ResourceCategory.Shards:
                // These checks are independent of each other, so a hero who is featured in several
                // places gets an entry for each.
                if (player.TreasureBeachProgression.GetFeaturedHeroId() == rewardId) AddTreasureBeach();
                // Limited to players without a guild, since members get the guild boss places from
                // the main method.
                if (player.guildBossProgression.GetFeaturedHeroId() == rewardId && !isInGuild) Add(result, new WhereToFind_GuildBossGeneralRewardLocation_Data(category, resourceType));
                if (IsFeaturedHero("laundrylist", rewardId)) Add(result, new WhereToFind_QuestLocation_Data(WhereToFindQuestLocation.LaundryList));
                if (IsFeaturedHero("dailyloginbonus", rewardId)) Add(result, new WhereToFind_QuestLocation_Data(WhereToFindQuestLocation.DailyLoginBonus));
                // Points to the shop only while it is still locked for the player.
                if (IsFeaturedHero("elderShopMerchant", rewardId) && !player.FeatureUnlocker.HasUnlockedElderShop()) Add(result, new WhereToFind_ElderShopLocation_Data());
                break;
            case var _ when category.IsHeroAscensionOrb():
                // Without a season the chests of the arena are not known yet. The arena is then added if any chest of the game holds the orb.
                if (player.pvpProgression.GetCurrentSeason() == null
                    ? _gameConfig.loot.chests.Keys.Any(chest => IsDroppedFromChest(rewardId, category, new(chest))) : IsDroppedInPvpProgressChest(rewardId, category, out _))
                    Add(result, new WhereToFind_PvpGeneralRewardLocation_Data(category, resourceType));
                // Goes through all boss rewards, defeated bosses included, because a player
                // without a guild is only told that guild bosses can bring the orb.
                if (!isInGuild && player.guildBossProgression.GetAllBossRewards().Any(chest => IsDroppedFromChest(rewardId, category, chest)))
                    Add(result, new WhereToFind_GuildBossGeneralRewardLocation_Data(category, resourceType));
                break;
            case ResourceCategory.machinesOfWarToken when IsInClosedBeachChest(rewardId, category):
                // Track 0 is the fallback when the reward id belongs to no track.
                Add(result, new WhereToFind_TreasureBeachLocation_Data(GrandAlliance.GrandAllianceRewardToTrackIndex(rewardId) ?? 0));
                break;
        }

        void AddTreasureBeach() => Add(result, new WhereToFind_TreasureBeachGeneralRewardLocation_Data(category, resourceType, IsInClosedBeachChest(rewardId, category)));
    }

    /// <summary>Whether the reward is in a chest that the player has not opened yet. Each chest is opened once.</summary>
    private bool IsInClosedBeachChest(string rewardId, ResourceCategory category)
    {
        ITreasureBeachProgression beach = player.TreasureBeachProgression;
        // The two-argument form of Where supplies the position of the track, which the lookups of
        // tiers and rewards need. The status is tested first, so rewards of completed battles are
        // not read, and Any ends the search at the first match.
        return beach.GetConfig().tracks.Where((_, track) => beach.GetTiers(track).Exists(tier => tier.Battles.Exists(
            battle => battle.Status != TreasureBeachStatus.Completed && DoRewardsIncludeResource(beach.GetChestRewards(track, tier.Index, battle.Index), rewardId, category)))).Any();
    }

    /// <summary>
    /// A missing map or location gives null, which equals no hero id, so the answer is then false.
    /// </summary>
    private bool IsFeaturedHero(string location, string rewardId) => _gameConfig.globalValues.featuredHeroes?.GetValueOrDefault(location) == rewardId;

    /// <summary>Puts places with a priority first, the last one added before the others.</summary>
    private static void SortResult(List<WhereToFindData> result)
    {
        // FindAll returns a separate list, which allows the original to change inside the loop.
        // Each insertion at 0 pushes the earlier ones back: a, P1, b, P2 becomes P2, P1, a, b. The
        // size of a priority above 0 makes no difference.
        foreach (WhereToFindData place in result.FindAll(place => place.Priority > 0))
        {
            result.Remove(place);
            result.Insert(0, place);
        }
    }

    /// <summary>Puts unlocked places first; otherwise the order stays.</summary>
    public static void SortAvailableLocationsFirst(List<WhereToFindData> input, IFeatureUnlocker featureUnlocker)
    {
        // The sort must be stored before Clear, because it reads the input. The caller's own list
        // is refilled, so references to it stay valid.
        List<WhereToFindData> sorted = [.. input.OrderByDescending(place => place.IsUnlocked(featureUnlocker))];
        input.Clear();
        input.AddRange(sorted);
    }
}
