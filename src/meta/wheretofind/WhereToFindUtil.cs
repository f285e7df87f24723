/*
 * Finds the campaign battles where a reward can be won, each with its chance, whether the player
 * has reached it and whether attempts are left. The first search goes through the campaigns and
 * their drop tables once and keeps the best chance for each reward and battle; later searches only
 * look up the reward there. What depends on the player's progress is asked anew in each search, so
 * progress needs no new cache. After a change of config the cache must be dropped, which
 * PostUpdateConfig does and UpdateConfig does not.
 */
using System.Diagnostics;
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <inheritdoc cref="IWhereToFindUtil"/>
public sealed partial class WhereToFindUtil(
    IPlayerFeatures player, IKalnLogger logger, ILootCalculator lootCalculator,
    IGuildBossProgressionData guildBossProgressionData, ITimeSource timeSource, IViewsConfig viewsConfig, GameConfigDto gameConfig) : IWhereToFindUtil
{
    /// <summary>
    /// Chances count in percent here, so a place without a chance of its own gets 100, not 1.
    /// </summary>
    private const double Certain = 100;

    /// <summary>The battles that can give one reward, with the best chance in each: by type of campaign, id of campaign and index of the battle.</summary>
    private sealed class Locations
    {
        /// <summary>
        /// Each type has its entry from the start, so BuildCache can index by type without a check.
        /// </summary>
        public readonly Dictionary<CampaignType, Dictionary<string, Dictionary<int, double>>> Chances =
            Enum.GetValues<CampaignType>().ToDictionary(type => type, _ => new Dictionary<string, Dictionary<int, double>>());
    }

    private GameConfigDto _gameConfig = gameConfig;
    // Built by the first search after a change. Searching all battles and their drop tables takes too long to repeat it for each search or each new hero.
    private Dictionary<(ResourceCategory? Category, string Id), Locations>? _locationCache;

    public void UpdateConfig(GameConfigDto gameConfigDto) => _gameConfig = gameConfigDto;
    public void PostUpdateConfig() => BuildRewardLocationCache();
    /// <summary>
    /// Builds nothing itself: the next call of GetLocationsForRewardId finds null and searches the
    /// battles again.
    /// </summary>
    public void BuildRewardLocationCache() => _locationCache = null;

    private static Dictionary<(ResourceCategory?, string), Locations> BuildCache(
        ICampaignProgressions campaignProgressions, IDropChanceCalculator dropChanceCalculator, IKalnLogger logger)
    {
        Stopwatch watch = Stopwatch.StartNew();
        Dictionary<(ResourceCategory?, string), Locations> cache = [];
        foreach (ICampaignProgression campaign in campaignProgressions.IterateOverAllCampaigns())
        {
            // Tutorial battles are left out, but the others keep their index in the campaign: with
            // 3 of them the first key is 3, not 0.
            for (int i = campaign.AMOUNT_OF_TUTORIAL_LEVELS; i < campaign.GetNumberOfLocations(); i++)
            {
                foreach (PossibleReward possible in GetAllRewards(campaign.GetRewardsForLocation(i), dropChanceCalculator))
                {
                    if (possible.Reward is not { Id: { } id } reward) continue;
                    // The category is part of the key, even when it is null: a search with null
                    // finds only rewards stored without a category, not those of all categories.
                    if (!cache.TryGetValue((reward.ResourceCategory, id), out Locations? locations)) cache[(reward.ResourceCategory, id)] = locations = new();
                    var campaigns = locations.Chances[campaign.CampaignType];
                    if (!campaigns.TryGetValue(campaign.CampaignId, out var chances)) campaigns[campaign.CampaignId] = chances = [];
                    // A reward that is listed several times for a battle keeps its best single
                    // chance, not the sum: 20 and then 35 gives 35.
                    chances[i] = Math.Max(chances.GetValueOrDefault(i), possible.GetProbability());
                }
            }
        }
        logger.Log($"Built loot cache in {watch.ElapsedMilliseconds} ms", LogTopic.Loot, LogLevel.Info);
        return cache;
    }

    /// <summary>The rewards with those in their drop tables; the rewards in a drop table come before the table.</summary>
    private static IEnumerable<PossibleReward> GetAllRewards(List<PossibleReward>? possibleRewards, IDropChanceCalculator dropChanceCalculator) =>
        possibleRewards?.SelectMany(possible => possible.Reward is { Id: { } table } reward && reward.IsDropTable()
            ? dropChanceCalculator.GetPossibleRewards(table, LootSource.Base).Select(inside => inside.InPercent()).Append(possible)
            : [possible]) ?? [];

    public List<CampaignBattleRewardLocation> GetLocationsForRewardId(string rewardId, ResourceCategory? resourceCategory)
    {
        List<CampaignBattleRewardLocation> result = [];
        _locationCache ??= BuildCache(player.campaignProgressions, player.DropChanceCalculator, logger);
        // A reward that no battle gives has no entry, and the result is an empty list.
        foreach (var (type, campaigns) in _locationCache.GetValueOrDefault((resourceCategory, rewardId))?.Chances ?? [])
        {
            foreach (var (id, chances) in campaigns)
            {
                if (player.campaignProgressions.GetCampaign(type, id) is not { } campaign) continue;
                // With -1 no battle of a locked campaign counts as reached, so all keep the cached
                // chance. If the last one reached is 4, battles up to 4 are asked for what is left
                // and 5 takes its chance from the cache.
                int lastReached = player.FeatureUnlocker.HasUnlockedCampaign(type, id) ? campaign.GetLastLocationIndexReached() : -1;
                foreach (var (index, chance) in chances)
                {
                    bool isReached = index <= lastReached;
                    // The rewards for stars that the player already has cannot be won again.
                    double left = isReached ? GetDropChanceFromPossibleRewardList(rewardId, resourceCategory, campaign.PossibleRewardsLeftForLocation(index)) : chance;
                    // A reached battle where nothing of this reward is left drops out here.
                    if (left > 0) result.Add(CreateLocation(campaign, index, isReached, left));
                }
            }
        }
        return result;
    }

    /// <summary>
    /// A battle without tokens to count can be tried at any time, so only a token progression that
    /// stands at zero means no attempts.
    /// </summary>
    private static CampaignBattleRewardLocation CreateLocation(ICampaignProgression campaign, int locationIndex, bool isReached, double probability) => new()
    {
        CampaignType = campaign.CampaignType, CampaignId = campaign.CampaignId, LocationIndex = locationIndex, IsReached = isReached, Probability = probability,
        HasAttempts = campaign.GetTokenProgression(locationIndex) is not { } tokens || tokens.GetCurrentAmount() > 0,
    };

    private static void Add(List<WhereToFindData> result, IWhereToFindData place, double probability = Certain) => result.Add(new(place, probability));
}
