/*
 * Answers what a player has reached, claimed and can still claim on each reward track. Nearly all
 * questions go through Find, which joins the module with the claims, the source with the points
 * and the configured tiers into a short-lived Track that does the arithmetic. The summoning track
 * takes module and source from the loot progression, other tracks from live events. Models for
 * screens are kept in _models and have to be rebuilt after the config or the player state changes.
 * Two static methods build a Track from a given event instead of looking it up.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>Names tracks of rewards that belong to no live event.</summary>
public static class TieredProgressRewardInstances
{
    /// <summary>
    /// Compared in IsSummoning, which sends lookups to the loot progression and makes claims on
    /// this track cost points.
    /// </summary>
    public static readonly LiveEventComponentUuid SummoningProgressComponentUuid = new("summoningProgress");
}

/// <summary>
/// A normal tier stores a running total, an endless one the size of a single round. Tiers of 100,
/// 250 and endless 50 therefore give 100, 150 and 50. A missing list or an index outside it gives
/// 0.
/// </summary>
public static class TieredProgressExtensions
{
    /// <summary>The points that one tier needs after the one before it.</summary>
    public static int GetDeltaRequiredToTierAfter(this List<TieredProgressRewardDto>? tierConfigs, int tierIndex) =>
        tierConfigs?.ElementAtOrDefault(tierIndex) is not { } tier ? 0
        : tierIndex == 0 || tier.endless ? tier.requiredProgress
        : tier.requiredProgress - tierConfigs[tierIndex - 1].requiredProgress;
}

/// <summary>
/// The player's tracks of rewards. Claims are saved in the track's module, points in its source. Where claims cost points, the source holds only unspent ones, and rounds of an endless tier are not noted, so that each has to be earned again. Otherwise each round is claimed under its own number.
/// </summary>
public sealed partial class TieredProgressRewardsProgression : ITieredProgressRewardsProgression
{
    private readonly MetaServices _services;
    private readonly IGameEventService _gameEventService;
    private readonly IUserProgressionSave _userProgressionSave;
    private readonly IInboxProgression _inboxProgression;
    private readonly IProductProgression _productProgression;
    private readonly ILiveEventsProgression _liveEventsProgression;
    private readonly ILootProgression _lootProgression;
    private readonly IKalnLogger _logger;
    private readonly IOnlineFeatureDecider _onlineFeatureDecider;
    private readonly IQuestEvents _questEvents;
    /// <summary>
    /// Entries are created on demand and stay, even when their track disappears; the list is then
    /// empty.
    /// </summary>
    private readonly Dictionary<LiveEventComponentUuid, List<TieredProgressRewardModel?>> _models = [];
    /// <summary>
    /// Replaced by UpdateConfig. Each Track is built from the current value, whereas the model
    /// lists keep the old number of tiers until they are rebuilt.
    /// </summary>
    private LootConfigDto _lootConfig;

    public TieredProgressRewardsProgression(
        MetaServices services, IInboxProgression inboxProgression, IProductProgression productProgression, ILiveEventsProgression liveEventsProgression, ILootProgression lootProgression,
        IOnlineFeatureDecider onlineFeatureDecider, LootConfigDto lootConfig)
    {
        (_services, _gameEventService, _userProgressionSave, _productProgression) = (services, services.Server, services.Save, productProgression);
        (_liveEventsProgression, _lootProgression, _logger) = (liveEventsProgression, lootProgression, services.Logger);
        (_onlineFeatureDecider, _lootConfig, _questEvents) = (onlineFeatureDecider, lootConfig, services.QuestChanges);
        _inboxProgression = inboxProgression;
        // A new module can bring a track that has no models yet, so all visible tracks are
        // rebuilt.
        liveEventsProgression.OnLiveEventOrOfferModuleAdded += _ => CreateModels();
        // Has to come after the assignments, because building models reads the config and both
        // progressions.
        CreateModels();
    }

    /// <summary>
    /// Only stores the config. PostUpdateConfig has to follow, so that the model lists match the
    /// new tiers.
    /// </summary>
    public void UpdateConfig(LootConfigDto lootConfig) => _lootConfig = lootConfig;
    public void PostUpdateConfig() => CreateModels();
    /// <summary>
    /// A sync can bring other claims, and the endless models take their round number from the
    /// claims when they are created.
    /// </summary>
    public void PostSyncFromPlayerState() => CreateModels();

    public void HandleLiveEventStarted(LiveEventProgressionData liveEvent)
    {
        foreach (TieredProgressRewardsEventModuleData module in liveEvent.GetAllComponents<TieredProgressRewardsEventModuleData>()) CreateModels(module.uuid);
    }

    // Points

    public bool TryGetCurrentProgress(LiveEventComponentUuid uuid, out int progress)
    {
        Track? track = Find(uuid);
        progress = track?.Points ?? 0;
        return track is { Source: not null };
    }

    /// <summary>
    /// The source is checked first, because without one the points read 0 and would satisfy a tier
    /// that needs 0.
    /// </summary>
    public bool HasRequiredProgress(LiveEventComponentUuid uuid, int index) => Find(uuid) is { Source: not null } track && track.Points >= track.GetRequiredPoints(index);
    public bool ShouldDeductPointsOnClaim(LiveEventComponentUuid uuid) => FindModule(uuid)?.deductPointsOnClaim == true;
    /// <summary>
    /// With the flag, an index on the endless tier gives the total for the next unreached round,
    /// otherwise the total for its own round. With tiers of 100, 250 and endless 50 and 370 points,
    /// index 2 gives 400 or 300.
    /// </summary>
    public int GetRequiredProgress(LiveEventComponentUuid uuid, int index, bool useUncappedEndlessTierRepeats) => Find(uuid) is not { } track ? 0
        : useUncappedEndlessTierRepeats && track.IsEndless && index >= track.Last ? track.GetRequiredPointsOfRound(track.RoundsReached) : track.GetRequiredPoints(index);

    // Claims

    public bool IsClaimed(LiveEventComponentUuid uuid, int index) => FindModule(uuid)?.claimedIndices.Contains(index) == true;
    public bool PreviousRewardNeedsToBeClaimed(LiveEventComponentUuid uuid, int index) => Find(uuid) is { Source: not null } track && track.IsPreviousMissing(index);
    public bool IsClaimable(LiveEventComponentUuid uuid, int index) => Find(uuid)?.IsClaimable(index) == true;
    public int GetAmountOfClaimableRewards(LiveEventComponentUuid uuid) => GetClaimableRewards(uuid).Count;

    /// <summary>
    /// The first pending index comes after the claimed rounds. With 370 points on 100, 250 and
    /// endless 50, and index 2 claimed, two rounds are reached and one is pending: (2, 3, 1).
    /// Without a source or an endless tier all values are 0.
    /// </summary>
    public (int EndlessTierIndex, int FirstPendingIndex, int Pending) GetAmountOfEndlessClaimableRewards(LiveEventComponentUuid uuid) =>
        Find(uuid) is { Source: not null, IsEndless: true } track ? (track.Last, track.Last + track.RoundsReached - track.RoundsPending, track.RoundsPending) : default;

    public List<int> GetClaimableRewards(LiveEventComponentUuid uuid)
    {
        if (Find(uuid) is not { } track)
        {
            // Missing tiers are logged only for the summoning track, and only if its module
            // exists; other tracks just yield an empty list.
            if (IsSummoning(uuid) && FindModule(uuid) != null)
            {
                _logger.LogError(LogTopic.Loot, "Could not find config dtos for local tiered reward module: {0}. This is unexpected.", uuid);
            }
            return [];
        }
        List<int> indices = [];
        for (int i = 0; i < track.Tiers.Count; i++)
        {
            // The endless tier is left out here, because it can be claimable several times and is
            // added round by round below.
            if (!track.Tiers[i].endless && track.Tiers[i].HasReward() && track.IsClaimable(i)) indices.Add(i);
        }
        (int endless, int first, int pending) = GetAmountOfEndlessClaimableRewards(uuid);
        // Each pending round gets its own index: first 3 and pending 2 add 3 and 4.
        if (pending > 0 && track.Tiers[endless].HasReward()) indices.AddRange(Enumerable.Range(first, pending));
        return indices;
    }

    // Rewards

    public bool IsEndless(LiveEventComponentUuid uuid, int index) => Find(uuid)?.GetTier(index)?.endless == true;
    /// <summary>
    /// A round past the last tier gives the reward of the endless tier; an index without a tier
    /// gives null.
    /// </summary>
    public PossibleRewardStringOrChestId? GetPossibleReward(LiveEventComponentUuid uuid, int index) => Find(uuid)?.GetTier(index)?.rewardStringOrChestId;
    public IPossibleChestOrDroptableReward? GetPossibleChestOrDroptableReward(LiveEventComponentUuid uuid, int index) =>
        GetPossibleReward(uuid, index) is { } reward ? GetNextRewardToClaim(reward) : null;
    public IPossibleChestOrDroptableReward? GetNextRewardToClaim(PossibleRewardStringOrChestId nextRewardToClaim) => nextRewardToClaim.IsNullOrEmpty()
        ? null
        : nextRewardToClaim.GetPossibleChestOrDroptableReward(_lootConfig, _productProgression, _lootProgression);
    /// <summary>
    /// A tier that does not exist counts as not online only.
    /// </summary>
    public bool IsRewardOnlineOnly(LiveEventComponentUuid uuid, int index) =>
        GetPossibleReward(uuid, index) is { } reward && _onlineFeatureDecider.IsTieredProgressRewardClaimingOnlineOnly(reward);

    public List<PossibleReward> GetPossibleRewards(LiveEventComponentUuid uuid, bool claimable)
    {
        List<PossibleReward> rewards = [];
        foreach (TieredProgressRewardDto tier in GetTiersWithRewards(uuid, claimable))
        {
            // A chest is spread out into its possible rewards, which get no cost here. Other
            // rewards carry the tier's configured points as their cost; for an endless tier that
            // is the size of one round.
            if (tier.rewardStringOrChestId.TryGetChestId(_lootConfig, out ChestId chestId)) rewards.AddRange(_productProgression.GetPossibleChestRewards(chestId));
            else
            {
                rewards.Add(_lootProgression.CalculatePossibleReward(tier.rewardStringOrChestId.GetStringValue()!, LootSource.Chest, null, null) with
                {
                    Cost = Reward.ForResource(ResourceType.scorePoints, tier.requiredProgress),
                });
            }
        }
        return rewards;
    }

    /// <summary>
    /// A reward that is no chest is logged and left out, and the remaining chests are still
    /// returned.
    /// </summary>
    public List<ChestId> GetChestRewards(LiveEventComponentUuid uuid, bool claimable)
    {
        List<ChestId> chests = [];
        foreach (TieredProgressRewardDto tier in GetTiersWithRewards(uuid, claimable))
        {
            if (tier.rewardStringOrChestId.TryGetChestId(_lootConfig, out ChestId chestId)) chests.Add(chestId);
            else
            {
                _logger.LogError(
                    LogTopic.Loot, "GetChestRewards only works if tiered progress rewards ONLY contain chests but {0} was found", tier.rewardStringOrChestId.GetStringValue());
            }
        }
        return chests;
    }

    /// <summary>The rewards that the player has reached and not claimed, also for an event that is over.</summary>
    public static List<PossibleRewardStringOrChestId> GetUnclaimedRewards(LiveEventProgressionData liveEvent, TieredProgressRewardsEventModuleData module, LootConfigDto lootConfig, int morePoints = 0)
    {
        // Works only from its arguments, so the event need not be among those the progression can
        // look up.
        if (lootConfig.tieredProgressRewards?.GetValueOrDefault(module.progressRewardsConfigId) is not { Count: > 0 } tiers) return [];
        // The extra points count as if already gained, and only if the event has a source.
        Track track = new(module.uuid, module, liveEvent.GetComponent<ITieredProgressRewardsEventProgress>(), tiers, module.deductPointsOnClaim, morePoints);
        // The order of claims is ignored here. With 370 points on 100, 250 and endless 50, and
        // only index 0 claimed, the result is tier 1 and twice the endless tier. Without an
        // endless tier no rounds are pending, so the last tier is not repeated.
        var missed = tiers.Where((tier, i) => !tier.endless && track.Points >= tier.requiredProgress && !module.claimedIndices.Contains(i)).Concat(Enumerable.Repeat(tiers[^1], track.RoundsPending));
        return [.. missed.Where(tier => tier.HasReward()).Select(tier => tier.rewardStringOrChestId)];
    }

    /// <returns>The points beyond the last reward that was reached.</returns>
    public static int GetLeftOverPoints(LiveEventProgressionData liveEvent, TieredProgressRewardsEventModuleData module, LootConfigDto lootConfig)
    {
        if (lootConfig.tieredProgressRewards?.GetValueOrDefault(module.progressRewardsConfigId) is not { Count: > 0 } tiers) return 0;
        Track track = new(module.uuid, module, liveEvent.GetComponent<ITieredProgressRewardsEventProgress>(), tiers, module.deductPointsOnClaim);
        // Rounds count from 0, so the last one reached is RoundsReached - 1: 370 - 350 leaves 20.
        // Before any round the highest reached tier is subtracted: 180 - 100 leaves 80. Below the
        // first tier all points are left over.
        return track.Points - (track.RoundsReached > 0 ? track.GetRequiredPointsOfRound(track.RoundsReached - 1)
            : tiers.Where(tier => !tier.endless && tier.requiredProgress <= track.Points).Select(tier => tier.requiredProgress).DefaultIfEmpty().Max());
    }

    /// <summary>
    /// The endless tier appears at most once, however many of its rounds are pending. The filter
    /// runs only while the result is enumerated.
    /// </summary>
    private IEnumerable<TieredProgressRewardDto> GetTiersWithRewards(LiveEventComponentUuid uuid, bool claimable) =>
        Find(uuid) is { } track ? track.Tiers.Where((tier, i) => tier.HasReward() && (!claimable || track.IsClaimable(i))) : [];

    // Finding

    private static bool IsSummoning(LiveEventComponentUuid uuid) => uuid == TieredProgressRewardInstances.SummoningProgressComponentUuid;

    private TieredProgressRewardsEventModuleData? FindModule(LiveEventComponentUuid uuid)
    {
        if (IsSummoning(uuid)) return _lootProgression.GetSummoningProgress()?.rewardComponent;
        return _liveEventsProgression.TryGetModule(uuid, out TieredProgressRewardsEventModuleData? module) ? module : null;
    }

    private ITieredProgressRewardsEventProgress? FindSource(LiveEventComponentUuid uuid)
    {
        if (IsSummoning(uuid)) return _lootProgression.GetSummoningProgress()?.progress;
        // The source is looked up in the event that holds the module, so tracks of one event share
        // it and are told apart by uuid.
        return _liveEventsProgression.TryGetLiveEventOfModule(uuid, out LiveEventProgressionData? liveEvent) ? liveEvent.GetComponent<ITieredProgressRewardsEventProgress>() : null;
    }

    /// <returns>Null without a module or without tiers.</returns>
    private Track? Find(LiveEventComponentUuid uuid) =>
        FindModule(uuid) is { } module && _lootConfig.tieredProgressRewards?.GetValueOrDefault(module.progressRewardsConfigId) is { Count: > 0 } tiers
            ? new(uuid, module, FindSource(uuid), tiers, IsSummoning(uuid) || module.deductPointsOnClaim)
            : null;

    /// <summary>A track with its present state.</summary>
    private sealed class Track
    {
        /// <summary>
        /// This is the saved object itself, so claims are read live, while Points is fixed when the
        /// Track is built. After a change of points a new Track is needed.
        /// </summary>
        public readonly TieredProgressRewardsEventModuleData Module;
        public readonly ITieredProgressRewardsEventProgress? Source;
        public readonly List<TieredProgressRewardDto> Tiers;
        public readonly bool DeductsPoints;

        /// <summary>All points that were ever gained.</summary>
        public readonly int Points;

        public Track(
            LiveEventComponentUuid uuid, TieredProgressRewardsEventModuleData module, ITieredProgressRewardsEventProgress? source, List<TieredProgressRewardDto> tiers,
            bool deductsPoints, int morePoints = 0)
        {
            (Module, Source, Tiers, DeductsPoints) = (module, source, tiers, deductsPoints);
            // Points then stay 0, which looks like a player without points; methods that need the
            // difference check Source.
            if (source == null) return;
            Points = source.GetCurrentProgress(uuid) + morePoints;
            // Adds back what claims have cost, so that Points can be compared with the running
            // totals of the tiers. With tiers 0 and 1 claimed at 100 and 150 and 30 unspent, this
            // gives 280.
            if (deductsPoints) Points += module.claimedIndices.Sum(claimed => tiers.GetDeltaRequiredToTierAfter(claimed));
        }

        /// <summary>
        /// Tiers must not be empty; the callers that build a Track check this beforehand.
        /// </summary>
        public int Last => Tiers.Count - 1;
        public bool IsEndless => Tiers[Last].endless;
        public int PointsOfRound => Tiers[Last].requiredProgress;
        /// <summary>
        /// Rounds begin at the total of the tier before the endless one, or at 0 if it is the only
        /// tier.
        /// </summary>
        public int PointsBeforeRounds => Last > 0 ? Tiers[Last - 1].requiredProgress : 0;

        // Rounds of the endless tier

        public int RoundsReached => IsEndless && PointsOfRound > 0 ? Math.Max(0, (Points - PointsBeforeRounds) / PointsOfRound) : 0;
        /// <summary>
        /// Derived from the highest claimed index alone: with Last 2, index 3 means two rounds, and
        /// a skipped lower round counts as claimed. Where claims cost points rounds are not noted,
        /// so this stays 0.
        /// </summary>
        public int RoundsClaimed => IsEndless && Module.GetHighestClaimedTierIndex() is { } highest ? Math.Max(0, highest - Last + 1) : 0;
        public int RoundsPending => Math.Max(0, RoundsReached - RoundsClaimed);
        /// <summary>
        /// The round counts from 0: with 250 before the rounds and 50 each, round 1 needs 350. The
        /// sum is made in long and capped, because a high round could overflow an int and turn
        /// negative.
        /// </summary>
        public int GetRequiredPointsOfRound(int round) => (int)Math.Min(int.MaxValue, PointsBeforeRounds + (long)PointsOfRound * (round + 1));

        /// <summary>
        /// Any index past the end stands for a round of the endless tier. On other tracks it gives
        /// null, as does a negative index.
        /// </summary>
        public TieredProgressRewardDto? GetTier(int index) => index > Last && IsEndless ? Tiers[Last] : Tiers.ElementAtOrDefault(index);

        /// <summary>The points that a tier needs. Where claims cost points, each round of an endless tier counts as the first.</summary>
        public int GetRequiredPoints(int index) =>
            IsEndless && index >= Last ? GetRequiredPointsOfRound(DeductsPoints ? 0 : index - Last) : Tiers.ElementAtOrDefault(index)?.requiredProgress ?? 0;

        /// <summary>Whether an earlier tier has to be claimed first. Tiers without a reward do not count.</summary>
        public bool IsPreviousMissing(int index)
        {
            if (!Module.mustClaimInOrder) return false;
            // Where claims cost points no round is noted, so any round looks back to the tier
            // before the endless one. Otherwise round index 3 looks back to index 2, the round
            // before it.
            int previous = (DeductsPoints && IsEndless ? Math.Min(index, Last) : index) - 1;
            while (previous >= 0 && GetTier(previous)?.HasReward() == false) previous--;
            // With no rewarded tier before it, previous ends at -1 and nothing is missing. If tier
            // 1 has no reward, tier 2 depends on tier 0.
            return previous >= 0 && !Module.claimedIndices.Contains(previous);
        }

        /// <summary>
        /// The tier must be checked as well as the points, because GetRequiredPoints gives 0 for an
        /// index without a tier and the comparison alone would pass.
        /// </summary>
        public bool IsClaimable(int index) =>
            Source != null && GetTier(index) != null && !Module.claimedIndices.Contains(index) && !IsPreviousMissing(index) && Points >= GetRequiredPoints(index);
    }
}
