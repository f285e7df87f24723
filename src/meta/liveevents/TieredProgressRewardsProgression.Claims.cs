/*
 * Carries out claims on reward tracks and prepares their state for screens. Claim checks the tier,
 * marks it and takes its cost, then either asks the server for the reward or draws it locally and
 * reports it; a failed online claim is undone in the callback. CreateModels keeps one list of
 * models per track in _models. A model stores only a uuid and an index and asks the progression
 * anew on each call. GetProgress combines these models with a fresh Track.
 */
using KalnCore;

namespace KalnMeta;

public sealed partial class TieredProgressRewardsProgression
{
    /// <summary>
    /// On an endless track the index may lie past the last tier and then names a round: with three
    /// tiers, index 3 is the second round of tier 2.
    /// </summary>
    public void Claim(LiveEventComponentUuid uuid, int index, Action<ITieredProgressRewardResult>? onFinish)
    {
        // Nothing has been changed up to here, so a refused claim needs no undo and only reports
        // the error.
        if (Find(uuid) is not { } track || track.GetTier(index) is not { } tier || !track.IsClaimable(index))
        {
            onFinish?.Invoke(new ErrorTieredProgressRewardResult());
            return;
        }
        // Rounds share the price of the last tier, hence the clamp. With tiers at 100 and 250 and
        // an endless tier of 50, index 4 costs 50; unclamped, the lookup would find no tier and
        // give 0.
        int cost = track.DeductsPoints ? track.Tiers.GetDeltaRequiredToTierAfter(Math.Min(index, track.Last)) : 0;
        // Mark and payment come before the reward is requested, so a second call made while the
        // answer is pending already sees the changed state.
        if (!track.DeductsPoints || !tier.endless) track.Module.SetClaimedTierIndex(index);
        if (cost != 0) track.Source!.AddCurrentProgress(-cost, uuid);

        if (IsRewardOnlineOnly(uuid, index)) ClaimOnline(uuid, index, track, cost, onFinish);
        else ClaimOffline(uuid, index, tier.rewardStringOrChestId, onFinish);
        Save();
    }

    private void ClaimOnline(LiveEventComponentUuid uuid, int index, Track track, int cost, Action<ITieredProgressRewardResult>? onFinish) =>
        _gameEventService.ClaimTieredProgressRewards(
            uuid, index, null, isCheat: false, (answer, error) =>
            {
                // The action passed last takes the claim back. The item that Receive returns
                // decides the result: null is reported as an error.
                DelayedRewardsInboxItem? item = _inboxProgression.Receive(
                    _services, LogTopic.Loot, "TieredProgressRewardsProgression.Claim", answer, answer?.inboxItem as DelayedRewardsInboxItem, error, () =>
                    {
                        // If the module was replaced, the server's newer state already tells whether the tier is claimed.
                        if (FindModule(uuid) != track.Module) return;
                        // A round on a track that deducts points was not noted, so this removes
                        // nothing there and only the cost is returned.
                        track.Module.SetTierIndexUnclaimed(index);
                        if (cost != 0) track.Source!.AddCurrentProgress(cost, uuid);
                        // The claim itself is saved without waiting for the answer, so the undo
                        // has to be saved too.
                        Save();
                    });
                onFinish?.Invoke(item != null ? new OnlineTieredProgressRewardResult(new(item)) : new ErrorTieredProgressRewardResult());
            },
            []);

    private void ClaimOffline(LiveEventComponentUuid uuid, int index, PossibleRewardStringOrChestId reward, Action<ITieredProgressRewardResult>? onFinish)
    {
        // The first function draws the loot from the given random source, and an empty reward
        // gives an empty result. The second reports the claim to the server together with the
        // seed.
        LootResult loot = _services.Claim(
            random => reward.IsNullOrEmpty() ? LootResult.Empty()
                : reward.TryGetChestId(_lootConfig, out ChestId chestId) ? _productProgression.GetChestLootResult(random, chestId, LootSource.Chest)
                : _lootProgression.ProcessRewardsLocally(random, new PossibleRewardString(reward.GetStringValue()), null, null),
            (_, seed) => _gameEventService.ClaimTieredProgressRewards(uuid, index, seed, isCheat: false, null, _questEvents.ClaimQuestChanges()));
        // The rewards were given with the running bonus, so the shown amounts need it too.
        onFinish?.Invoke(new OfflineTieredProgressRewardResult(_lootProgression.AddResourceBonusAmount(loot, LootSource.Chest).Rewards));
    }

    public void CheatSetProgress(LiveEventComponentUuid uuid, int progress)
    {
        if (FindSource(uuid) is not { } source) return;
        // A track outside live events finds no event here; its uuid then serves as the event id in
        // the cheat call.
        _liveEventsProgression.TryGetLiveEventOfModule(uuid, out LiveEventProgressionData? liveEvent);
        _gameEventService.Cheat_SetTieredProgressRewardProgress(liveEvent?.liveEventId ?? new(uuid.GetStringValue()), progress);
        // This sets the source's own number. Where claims cost points, that is the unspent part,
        // and Track adds the cost of claimed tiers on top.
        source.SetCurrentProgress(progress, uuid);
        Save();
    }

    private void Save() => _userProgressionSave.Save(UserProgressionSaveType.All);

    // Models for screens

    public IReadOnlyList<ITieredProgressRewardModel?> GetModels(LiveEventComponentUuid uuid) => _models.GetValueOrDefault(uuid) ?? [];

    public IChestTiers? GetMilestoneChestTiers(LiveEventComponentUuid uuid)
    {
        if (GetModels(uuid) is not { Count: > 0 } models) return null;
        // Counts claimed rewards instead of taking the highest index: claims of 0 and 2 give 2.
        // Tiers without a reward have null models and do not count.
        ChestTiers tiers = new() { TierIndex = models.Count(model => model?.IsClaimed() == true) };
        foreach (ITieredProgressRewardModel? model in models)
        {
            // Chests on tracks cost points, not a currency of the shop, so they have no price data.
            if (model?.GetPossibleRewardStringOrChestId()?.TryGetChestId(_lootConfig, out ChestId chestId) == true) tiers.AddChestTierData(chestId, new());
        }
        return tiers;
    }

    public TieredProgressRewardsProgress? GetProgress(LiveEventComponentUuid uuid)
    {
        if (Find(uuid) is not { } track || GetModels(uuid) is not { Count: > 0 } models) return null;
        int last = track.Last, points = track.Points;
        // Totals at which each tier is reached. For the endless tier it is the first round not yet
        // reached: tiers of 100, 250 and endless 50 with 370 points give 100, 250 and 400.
        List<int> needed = [.. track.Tiers.Select(config => config.endless ? track.GetRequiredPointsOfRound(track.RoundsReached) : config.requiredProgress)];
        // The same example gives 100, 150 and 50, the length of the bar on each level.
        List<int> deltas = [.. track.Tiers.Select((config, i) => config.endless ? config.requiredProgress : needed[i] - Before(i))];
        // The first tier still out of reach, or -1 when the points suffice for all of them.
        int next = needed.FindIndex(amount => amount > points);
        PossibleRewardStringOrChestId finalReward = track.Tiers.FindLast(config => config.HasReward())?.rewardStringOrChestId ?? default;

        // Ignores claims. With 370 points two rounds are complete, so the level is 2 + 2 = 4, and
        // 370 + 50 - 400 leaves 20 points on it.
        CurrentProgression uncapped =
            next < 0 ? At(last + track.RoundsReached, deltas[last])
            : track.Tiers[next].endless ? At(next + track.RoundsReached, points + deltas[next] - needed[next])
            : At(next, points - Before(next));

        int claimable = models.ToList().FindIndex(model => model?.IsClaimable() == true);
        // The capped progress halts at the first claimable reward. Equality matters for the
        // endless tier: a pending round and the next unreached round share one tier index, and the
        // pending one has to win.
        int stop = claimable >= 0 && (next < 0 || claimable <= next) ? claimable : next;
        bool canClaim = stop >= 0 && stop == claimable;
        int tier = stop < 0 ? last : stop, level = track.Tiers[tier].endless ? tier + track.RoundsClaimed : tier;
        // Before a claimable reward the bar moves to the start of the next level, which
        // IsBehindReward recognises. The last tier shows a full bar instead, as no tier follows
        // it. With round one claimed and 370 points, this is level 3 with 50 of 50.
        CurrentProgression capped =
            stop < 0 ? At(level, deltas[last])
            : canClaim ? stop == last ? At(level, deltas[stop]) : At(level + 1, 0)
            // On an endless tier, points of rounds that were claimed do not count for the next round.
            : At(level, track.Tiers[stop].endless ? points + deltas[stop] - needed[stop] : points - Before(stop));

        return new()
        {
            HasClaimableReward = canClaim, FinalReward = finalReward, RatingDeltas = deltas, CurrentProgression = capped, UncappedProgression = uncapped,
            UncappedProgressionIsEndless = track.Tiers[next < 0 ? last : next].endless,
            // Tiers without a reward are skipped.
            NextRewardToClaim = stop < 0 ? finalReward : track.Tiers.Skip(stop).FirstOrDefault(config => config.HasReward())?.rewardStringOrChestId ?? finalReward,
        };

        int Before(int i) => i == 0 ? 0 : needed[i - 1];
        static CurrentProgression At(int level, int progressOnLevel) => new() { level = level, progressOnLevel = progressOnLevel };
    }

    private void CreateModels()
    {
        // The summoning track belongs to no live event, so the loop over modules would miss it.
        if (_lootProgression.GetSummoningProgress()?.rewardComponent is { } summoning) CreateModels(summoning.uuid);
        foreach (TieredProgressRewardsEventModuleData module in _liveEventsProgression.GetAllCurrentlyVisibleModulesOfType<TieredProgressRewardsEventModuleData>())
        {
            CreateModels(module.uuid);
        }
    }

    /// <summary>The list itself is kept, because screens refer to it.</summary>
    private void CreateModels(LiveEventComponentUuid uuid)
    {
        if (!_models.TryGetValue(uuid, out List<TieredProgressRewardModel?>? models)) _models[uuid] = models = [];
        // Clearing comes before the lookup, so a track that can no longer be found leaves an empty
        // list and no outdated models.
        models.Clear();
        if (Find(uuid) is not { } track) return;
        // A null keeps the place of a tier without a reward, so that positions here equal tier
        // indices, as GetProgress requires. The endless model starts at the first unclaimed round.
        models.AddRange(track.Tiers.Select((tier, i) => tier.HasReward() ? new TieredProgressRewardModel(this, uuid, tier.endless ? i + track.RoundsClaimed : i) : null));
    }

    private sealed class TieredProgressRewardModel(TieredProgressRewardsProgression progression, LiveEventComponentUuid uuid, int index) : ITieredProgressRewardModel
    {
        public bool IsClaimed() => progression.IsClaimed(uuid, index);
        public bool IsClaimable() => progression.IsClaimable(uuid, index);
        public bool IsEndless() => progression.IsEndless(uuid, index);
        /// <summary>
        /// Counts the pending rounds of the whole track, whichever round this model stands for.
        /// </summary>
        public int GetPendingEndlessAmount() => progression.GetAmountOfEndlessClaimableRewards(uuid).Pending;
        public bool PreviousRewardNeedsToBeClaimed() => progression.PreviousRewardNeedsToBeClaimed(uuid, index);
        public bool HasRequiredProgress() => progression.HasRequiredProgress(uuid, index);
        /// <summary>
        /// For an endless tier this is the total for the next unreached round, which can be higher
        /// than what HasRequiredProgress tests for this model's own round.
        /// </summary>
        public int GetNeededProgress() => progression.GetRequiredProgress(uuid, index, useUncappedEndlessTierRepeats: true);
        public PossibleRewardStringOrChestId? GetPossibleRewardStringOrChestId() => progression.GetPossibleReward(uuid, index);
        public IPossibleChestOrDroptableReward? GetPossibleChestOrDroptableReward() => progression.GetPossibleChestOrDroptableReward(uuid, index);
        public bool IsRewardOnlineOnly() => progression.IsRewardOnlineOnly(uuid, index);

        /// <summary>
        /// The index moves on before onFinish runs, so a listener that reads the model already gets
        /// the next round. Where claims cost points it stays, because each round there counts as
        /// the first.
        /// </summary>
        public void Claim(Action<ITieredProgressRewardResult>? onFinish) => progression.Claim(uuid, index, result =>
        {
            // After a claim this model stands for the next round.
            if (result is not ErrorTieredProgressRewardResult && progression.Find(uuid) is { DeductsPoints: false } && IsEndless()) index++;
            onFinish?.Invoke(result);
        });
    }
}
