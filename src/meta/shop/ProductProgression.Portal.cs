using KalnBattle;
using KalnCore;

namespace KalnMeta;

public partial interface IProductProgression
{
    // Summoning portals. A portal gives a fixed number of summons at once. They cost tokens or, for missing tokens, another resource.

    List<string> GetAllSummoningPortalIds();

    /// <summary>The portals that do not belong to an event.</summary>
    List<string> GetAllNonEventSummoningPortalIds();
    bool HasSummoningPortalDecoration(string portalId);
    SummoningPortalAffordability CanAffordSummoningPortal(string portalId);

    /// <param name="sortHeroLast">Whether heroes come last, for screens that show the rewards one by one.</param>
    /// <param name="onFinish">Called at once, or with the server's answer when only the server can draw the rewards.</param>
    void SummonFromPortalIfAffordable(string portalId, LiveEventId? portalLiveEventId, bool sortHeroLast, Action<ISummoningPortalResult>? onFinish);

    /// <returns>The cost of the next summon; null when the cost cannot be shown.</returns>
    List<ResourceAmount>? GetActiveSummoningPortalCosts(string portalId);
    void PutSummoningPortalCostTypes(string portalId, out string? preferredCostType, out string? fallbackCostType);
    string? GetSummoningPortalDropTableId(string summoningPortalId);

    /// <returns>The drop table whose misses are counted, so that they raise the chances of later draws.</returns>
    string? GetSummoningPortalMercyRoot(string summoningPortalId);

    /// <summary>The rarity as which the portal shows this number of shards.</summary>
    Rarity GetRarityForSummoningPortalShardAmount(int rewardAmount);
    ResourceType GetSummonTokenType(string portalId);
}

/// <summary>The result of a summon.</summary>
public interface ISummoningPortalResult;

/// <summary>The player could not pay, and nothing has changed.</summary>
public sealed class CanNotAffordSummoningPortalResult : ISummoningPortalResult;

/// <summary>The player already has the rewards.</summary>
public sealed class LocalSummoningPortalResult(DetailedRewardResult rewards) : ISummoningPortalResult
{
    public readonly DetailedRewardResult Rewards = rewards;
}

/// <summary>The server has put the rewards into the inbox, from where the caller has to claim them.</summary>
public sealed class OnlineSummoningPortalResult(DelayedRewards delayedRewards) : ISummoningPortalResult
{
    public readonly DelayedRewards DelayedRewards = delayedRewards;
}

public sealed class ErrorSummoningPortalResult : ISummoningPortalResult;

/// <summary>Divides the cost of several summons between two resources. Costs are listed by the names of global resources.</summary>
public static class SummoningCostCalculator
{
    /// <param name="amount">The number of summons that the whole cost pays for.</param>
    public static int CanAffordThisMany(Dictionary<string, int>? cost, int amount, IResourceProgression resourceProgression) => cost is { Count: > 0 }
        ? cost.Min(part => Divide(resourceProgression.GetResourceAmount(ResourceCategory.Global, part.Key), Divide(part.Value, amount)))
        : int.MaxValue;

    public static Dictionary<string, int> GetMultipleOf(Dictionary<string, int>? cost, int originalAmount, int amountWanted) =>
        amountWanted > 0 && cost != null ? cost.ToDictionary(part => part.Key, part => Divide(part.Value, originalAmount) * amountWanted) : [];

    public static Dictionary<string, int> GetDynamicCost(
        int numSummons, Dictionary<string, int>? preferredCost, Dictionary<string, int>? fallbackCost, IResourceProgression resourceProgression,
        bool hasUnlockedFallbackSummoningPortalCost)
    {
        int affordable = hasUnlockedFallbackSummoningPortalCost ? CanAffordThisMany(preferredCost, numSummons, resourceProgression) : numSummons;
        if (affordable >= numSummons) return preferredCost ?? [];
        Dictionary<string, int> cost = GetMultipleOf(preferredCost, numSummons, affordable);
        foreach (var (name, amount) in GetMultipleOf(fallbackCost, numSummons, numSummons - affordable)) cost[name] = cost.GetValueOrDefault(name) + amount;
        return cost;
    }

    private static int Divide(int total, int by) => by == 0 ? 0 : total / by;
}

public sealed partial class ProductProgression
{
    private int _summons;

    public List<string> GetAllSummoningPortalIds() => [.. _summoningPortalConfig.Keys];
    public List<string> GetAllNonEventSummoningPortalIds() => [.. _summoningPortalConfig.Where(portal => !portal.Value.liveEventRequired).Select(portal => portal.Key)];
    public bool HasSummoningPortalDecoration(string portalId) => GetPortal(portalId)?.hasDecoration == true;
    public string? GetSummoningPortalDropTableId(string summoningPortalId) => GetPortal(summoningPortalId)?.dropTable;
    public string? GetSummoningPortalMercyRoot(string summoningPortalId) => GetPortal(summoningPortalId)?.mercyRoot;

    public void PutSummoningPortalCostTypes(string portalId, out string? preferredCostType, out string? fallbackCostType) =>
        (preferredCostType, fallbackCostType) = (GetPortal(portalId)?.preferredCost?.Keys.FirstOrDefault(), GetPortal(portalId)?.fallbackCost?.Keys.FirstOrDefault());

    public Rarity GetRarityForSummoningPortalShardAmount(int rewardAmount)
    {
        if (_shopConfigDto.summoningPortalShardAmountToRarity is not { } limits) return Rarity.Common;
        int rarity = limits.FindIndex(limit => limit >= rewardAmount);
        return rarity < 0 ? Rarity.Legendary : (Rarity)rarity;
    }

    public ResourceType GetSummonTokenType(string portalId)
    {
        if (GetPortal(portalId)?.preferredCost is not { } cost) return ResourceType.unknown;
        foreach (ResourceType token in (ResourceType[])[ResourceType.summoningToken, ResourceType.specialSummoningToken])
        {
            if (cost.ContainsKey(token.ToConfigString())) return token;
        }
        _logger.LogError(LogTopic.Products, "Failed getting resource type for portalId: " + portalId);
        return ResourceType.unknown;
    }

    public SummoningPortalAffordability CanAffordSummoningPortal(string portalId)
    {
        if (GetPortal(portalId) is not { } portal) return SummoningPortalAffordability.NotEnoughResources;
        if (CanAffordCost(portal.preferredCost)) return SummoningPortalAffordability.Affordable;
        if (!IsFallbackSummoningPortalCostUnlocked()) return SummoningPortalAffordability.FallbackCostNotUnlockedYet;
        return CanAffordCost(GetDynamicCost(portalId, portal)) ? SummoningPortalAffordability.Affordable : SummoningPortalAffordability.NotEnoughResources;
    }

    public List<ResourceAmount>? GetActiveSummoningPortalCosts(string portalId)
    {
        List<ResourceAmount> costs = GetPortal(portalId) is { } portal
            ? [.. GetDynamicCost(portalId, portal).Select(part => new ResourceAmount(ResourceCategory.Global, part.Key, part.Value))]
            : [];
        if (costs.Count == 0)
        {
            _logger.LogError(LogTopic.Products, "Summoning portal cost is empty.");
            return null;
        }
        if (costs.TrueForAll(cost => cost.GetResourceType() != null)) return costs;
        _logger.Log(
            "Summoning portal cost can't be displayed, as it's not a global resource", LogTopic.Products, LogLevel.Error, StackDict.New("cost", costs[0]));
        return null;
    }

    public void SummonFromPortalIfAffordable(string portalId, LiveEventId? portalLiveEventId, bool sortHeroLast, Action<ISummoningPortalResult>? onFinish)
    {
        AddBreadcrumb("Summon from portal: {0}", portalId);
        SummoningPortalConfigDto? portal = GetPortal(portalId);
        Dictionary<string, int> cost = portal != null ? GetDynamicCost(portalId, portal) : [];
        if (portal == null || !CanAffordCost(cost))
        {
            onFinish?.Invoke(new CanNotAffordSummoningPortalResult());
            return;
        }
        DeductCost(cost);
        int summon = ++_summons;
        _logger.Log(LogLevel.Info, LogTopic.Products, "[ProductProgression] Summoning from portal {0}", portalId);
        if (_onlineFeatureDecider.IsSummoningPortalOnlineOnly())
        {
            Send(null, (dto, error) =>
            {
                if (sortHeroLast) ReorderToEnsureAHeroRewardIsLastIfItExists(dto?.inboxItem?.rewards);
                DelayedRewards? delayed = ReceiveDelayedRewards(
                    "ProductProgression.SummonFromPortalIfAffordable", "SUMMON_FROM_PORTAL ", DelayedRewardsSource.SummoningPortal, dto, dto?.inboxItem, error, () => ReturnCost(cost));
                // A refused summon does not count. Progress of quests goes to the server with the next event.
                if (delayed != null) Count();
                Save();
                onFinish?.Invoke(delayed != null ? new OnlineSummoningPortalResult(delayed) : new ErrorSummoningPortalResult());
            });
            Save();
            return;
        }
        DetailedRewardResult rewards = _services.Claim(
            random => new DetailedRewardResult(_lootProgression.ProcessRewardsLocallyDetailed(
                random, [new(LootSource.Chest, portal.dropTable)], null, null, LootSource.Chest, null)),
            (result, seed) =>
            {
                if (result.ResultAfterHeroUnlockConversion.Count == 0)
                {
                    _logger.LogError(LogTopic.Products, "Nothing came through portal " + portalId);
                    ReturnCost(cost);
                    return;
                }
                Count();
                Send(seed, null);
            });
        // Called last, because the caller may act on the rewards at once, and the server has to be told of the summon first.
        onFinish?.Invoke(rewards.ResultAfterHeroUnlockConversion.Count > 0 ? new LocalSummoningPortalResult(rewards) : new ErrorSummoningPortalResult());

        void Count()
        {
            _tracking.SummoningPortal(portalId);
            if (GetAmountOfSummons(portalId) is not (> 0 and var summons)) return;
            _questEventHandler.UseRequisitionOrders(summons);
            if (_lootProgression.GetSummoningProgress()?.progress is { } progress) progress.currentTierSummoningCount += summons;
        }

        void Send(int? seed, EventCallback<SummonFromPortalResponseDto>? callback) => _gameEventService.SummonFromPortal(
            seed, portalId, DidComeFromWhereToFind(), _questEvents.ClaimQuestChanges(), false, cost, portalLiveEventId, (dto, error) =>
            {
                // An answer to an earlier summon lacks the misses that were counted since, so only the answer to the last summon is used.
                if (summon == _summons)
                {
                    foreach (var (counter, misses) in dto?.mercyMisses ?? []) _lootProgression.SetMercyMisses(counter, misses);
                }
                callback?.Invoke(dto, error);
            });
    }

    private SummoningPortalConfigDto? GetPortal(string portalId) => _summoningPortalConfig.GetValueOrDefault(portalId);

    /// <summary>Whether the fallback resource can pay for summons. At first it can't, because new players need it elsewhere.</summary>
    private bool IsFallbackSummoningPortalCostUnlocked() => _featureUnlocker.CanDownloadDLC();

    private Dictionary<string, int> GetDynamicCost(string portalId, SummoningPortalConfigDto portal) => SummoningCostCalculator.GetDynamicCost(
        GetAmountOfSummons(portalId), portal.preferredCost, portal.fallbackCost, _resourceProgression, IsFallbackSummoningPortalCostUnlocked());

    /// <summary>The number of summons that the portal gives at once, which is the number of tokens that they cost.</summary>
    private int GetAmountOfSummons(string portalId)
    {
        int amount = GetPortal(portalId)?.preferredCost?.GetValueOrDefault(GetSummonTokenType(portalId).ToConfigString()) ?? 0;
        if (amount <= 0) _logger.LogError(LogTopic.Products, "Failed getting amount of intended summons for portalId: " + portalId);
        return amount;
    }

    private void ReorderToEnsureAHeroRewardIsLastIfItExists(List<RewardDto>? rewards)
    {
        if (rewards is not [.., var last] || last.type == RewardType.Hero || rewards.FindIndex(reward => reward.type == RewardType.Hero) is not (>= 0 and var hero)) return;
        _logger.Log(LogLevel.Info, LogTopic.Products, "Swapping rewards at {0} and {1} to make sure a full hero drop is in the last spot.", hero, rewards.Count - 1);
        (rewards[hero], rewards[^1]) = (last, rewards[hero]);
    }
}
