/*
 * Works out how many shards the player has and needs for a hero, from the hero's own costs and
 * from two kinds of event. IsUnitDiscovered gathers the numbers into a UnitDiscoveryStatus, and
 * GetWayTo then switches off events that the player has not unlocked. Readers get a matching pair
 * from GetShardAmount and GetRequiredShardAmount by passing both the same considerEventShards.
 */
using KalnMeta;

namespace KalnClient;

// The progress towards unlocking a hero
public sealed partial class KalnHeroDetailsScreen
{
    /// <summary>The player's shards for a hero: its own, and those of an event that brings it.</summary>
    public struct UnitDiscoveryStatus
    {
        /// <summary>
        /// Required is 0 when the hero's costs ask for none of its own shards.
        /// </summary>
        public int CurrentShardAmount, RequiredShardAmount;

        /// <summary>Whether the player has found any shard of the hero.</summary>
        public bool Discovered;
        public bool IsInCurrentHre;

        /// <summary>The required shards are -1 when the event has no further level.</summary>
        public int CurrentHreShardAmount, RequiredHreShardAmount;
        /// <summary>
        /// Also true without a running event, when the hero's costs ask for legendary event shards.
        /// </summary>
        public bool IsInCurrentLeg;
        public int CurrentLegShardAmount, RequiredLegShardAmount;

        /// <summary>
        /// The hero release event goes before the legendary one. With both flags set and amounts of
        /// 30 and 50, the answer is 30.
        /// </summary>
        public readonly int GetShardAmount(bool considerEventShards) =>
            considerEventShards && IsInCurrentHre ? CurrentHreShardAmount : considerEventShards && IsInCurrentLeg ? CurrentLegShardAmount : CurrentShardAmount;

        /// <summary>
        /// Can return -1 for an event without a further level, so check for it before dividing or
        /// showing progress.
        /// </summary>
        public readonly int GetRequiredShardAmount(bool considerEventShards) =>
            considerEventShards && IsInCurrentHre ? RequiredHreShardAmount : considerEventShards && IsInCurrentLeg ? RequiredLegShardAmount : RequiredShardAmount;
    }

    /// <summary>The same as <see cref="IsUnitDiscovered"/>, but until the player has unlocked events only the hero's own shards count, if it has any.</summary>
    internal static UnitDiscoveryStatus GetWayTo(IUnitModel unit, UserProgression player)
    {
        var (status, unlocks) = (IsUnitDiscovered(player.HeroReleaseEventProgression, player.LegendaryEventProgression, player.resourceProgression, unit), player.FeatureUnlocker);
        // Without own shards to fall back on, the event flags stay as they are, even if the events
        // are still locked.
        if (status.RequiredShardAmount == 0) return status;
        // This can clear the flag but not set it. The event amounts stay in the status, but the
        // getters then pass over them.
        status.IsInCurrentHre &= unlocks.HasUnlockedHeroReleaseEvent();
        status.IsInCurrentLeg &= unlocks.HasUnlockedLegendaryEvent();
        return status;
    }

    public static UnitDiscoveryStatus IsUnitDiscovered(
        IHeroReleaseEventProgression heroReleaseEventProgression, ILegendaryEventProgression legendaryEventProgression, IResourceProgression resourceProgression, IUnitModel unit)
    {
        UnitDiscoveryStatus status = new() { CurrentShardAmount = resourceProgression.GetResourceAmount(ResourceCategory.Shards, unit.Id) };
        int? needed = null, neededOfLegend = null;
        foreach (var costs in unit.GetUnitProgressionChangeOrUnlockCosts() ?? [])
        {
            // An empty result from Find fails the pattern, and so do shards of another hero. If
            // several cost lists match, the last one counts: 20 and then 50 gives 50.
            if (costs.Find(cost => cost.Category == ResourceCategory.Shards) is { Amount: > 0 } shards && shards.Id == unit.Id) needed = shards.Amount;
            if (costs.Find(cost => cost.Id == nameof(ResourceType.legendaryEventShards)) is { Amount: > 0, Category: ResourceCategory.Global } legend) neededOfLegend = legend.Amount;
        }
        status.RequiredShardAmount = needed ?? 0;
        if (heroReleaseEventProgression.GetVisibleLiveEventComponent(out var release) && release.unlockableHero.heroId == unit.Id)
            (status.IsInCurrentHre, status.CurrentHreShardAmount, status.RequiredHreShardAmount) =
                (true, resourceProgression.GetResourceAmount(ResourceType.hreShards), heroReleaseEventProgression.GetNextLevelShardAmount() ?? -1);
        // The running event for this hero comes first, with the shared shard count and the next
        // level's need. Otherwise a legendary cost found above is set against the count kept under
        // the hero's Id, such as 150 of 400.
        if (legendaryEventProgression.GetVisibleLiveEventComponent(out var legendary) && legendary.unlockableHero.heroId == unit.Id)
            (status.IsInCurrentLeg, status.CurrentLegShardAmount, status.RequiredLegShardAmount) =
                (true, resourceProgression.GetResourceAmount(ResourceType.legendaryEventShards), legendaryEventProgression.GetNextLevelShardAmount() ?? -1);
        else if (neededOfLegend is { } amount)
            (status.IsInCurrentLeg, status.CurrentLegShardAmount, status.RequiredLegShardAmount) =
                (true, resourceProgression.GetResourceAmount(ResourceCategory.LegendaryEventShardsInternal, unit.Id), amount);
        // Own shards count here when neither event applies: 3 of 40 gives true. A missing cost
        // leaves needed null, and the comparison is then false.
        status.Discovered = !status.IsInCurrentHre && !status.IsInCurrentLeg && needed >= 1 && status.CurrentShardAmount >= 1;
        return status;
    }
}
