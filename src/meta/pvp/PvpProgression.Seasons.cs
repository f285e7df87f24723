/*
 * Tracks which arena season the player is in and hands out the rewards for tiers and for ended
 * seasons. clientSeasonNumber selects the current season and may lag behind latestSeasonNumber
 * until the player's results are claimed or there are none to claim. Victories exist as an actual
 * and a visible count, and the tiers whose thresholds lie between the two are waiting to be
 * claimed. Both claims go through _services.Claim, with one function that changes local state and
 * returns the loot, and another that reports to the server.
 */
using KalnCore;

namespace KalnMeta;

public sealed partial class PvpProgression
{
    public ISeason? GetCurrentSeason()
    {
        if (FindCurrentSeason() is { } season) return season;
        // Before PvP is unlocked a missing season is expected, so it leaves no breadcrumb.
        if (_featureUnlocker.HasUnlockedPvp())
        {
            AddBreadcrumb("Tried to get current season but season number {0} does not exist in _pvpProgressionData", _pvpProgressionData.clientSeasonNumber);
        }
        return null;
    }

    /// <summary>
    /// The silent lookup, for callers that treat a missing season as normal.
    /// </summary>
    private Season? FindCurrentSeason() => _pvpProgressionData.seasons.GetValueOrDefault(_pvpProgressionData.clientSeasonNumber);

    /// <summary>
    /// Not a pure query: it can move the player to the latest season and save. It then evaluates
    /// again with that season. The loop ends because the two season numbers are equal after the
    /// move, so a second pass returns at the latest-number check if not before.
    /// </summary>
    public PvpSeasonCycleStep GetSeasonCycleStep()
    {
        while (true)
        {
            DateTime now = _timeSource.GetServerTimeUtcAsDateTime();
            if (FindCurrentSeason() is not { } season) return PvpSeasonCycleStep.Running;
            // Results of earlier seasons come first, even if the current season has not started
            // yet.
            if (GetUnclaimedSeason(season.seasonNumber - 1) != null) return PvpSeasonCycleStep.PendingSeasonEndReward;
            if (season.seasonStartedOn > now) return PvpSeasonCycleStep.BeforeStart;
            // Exactly at seasonEndOn the season still counts as running; after that it is ending
            // until the next one starts.
            if (now <= season.nextSeasonStartOn) return now > season.seasonEndOn ? PvpSeasonCycleStep.Ending : PvpSeasonCycleStep.Running;
            // The next season should have started, but no newer one is known here, so there is
            // nothing to move to.
            if (_pvpProgressionData.latestSeasonNumber <= _pvpProgressionData.clientSeasonNumber) return PvpSeasonCycleStep.DidEnd;
            // The season's own result blocks the move until it is claimed. Example: the client is
            // at 3, the latest is 6 and the result of 5 is unclaimed. Season 3 has nothing to
            // claim, so the player moves to 6, and the next pass finds the result of 5.
            if (GetUnclaimedSeason(season.seasonNumber) != null) return PvpSeasonCycleStep.PendingSeasonEndReward;
            FastForwardToLatestSeasonWithoutClaimingSeasonEnd();
        }
    }

    /// <summary>
    /// Takes the first match in list order; maxSeason itself is included.
    /// </summary>
    private PvpSeasonResultDto? GetUnclaimedSeason(int maxSeason) =>
        _pvpProgressionData.seasonResults.Find(result => result.season <= maxSeason && result.IsUnclaimed());

    private void FastForwardToLatestSeasonWithoutClaimingSeasonEnd()
    {
        int latest = _pvpProgressionData.clientSeasonNumber = _pvpProgressionData.latestSeasonNumber;
        // The keys are copied first, so that removing seasons does not disturb the enumeration.
        // The entries in seasonResults stay, so skipped seasons can still be claimed.
        foreach (int number in _pvpProgressionData.seasons.Keys.Where(number => number < latest).ToList()) _pvpProgressionData.seasons.Remove(number);
        Save();
        _mustRefetchBothPvpDataAndLeaderboard = true;
    }

    // Victories

    public void AddUnclaimedVictory() => GetCurrentSeason()?.AddUnclaimedVictory();
    public int GetVisibleVictories() => GetCurrentSeason()?.GetVisibleVictories() ?? 0;
    public int GetActualVictories() => GetCurrentSeason()?.GetActualVictories() ?? 0;
    public void ClaimAllVictories() => GetCurrentSeason()?.ClaimAllVictories();
    public bool HasUnclaimedVictories() => GetVisibleVictories() < GetActualVictories();

    /// <summary>
    /// Finds the first tier whose running total exceeds the victories. With deltas of 3, 5 and 4
    /// the totals are 3, 8 and 12: 3 victories give index 1, 8 give index 2, and 12 or more stay at
    /// the last index, 2. Without tiers the result is -1.
    /// </summary>
    public int GetTierIndex(int numVictories)
    {
        List<PvpTierDto> tiers = GetCurrentSeason()?.GetLeagueTiers() ?? [];
        int sum = 0, index = tiers.FindIndex(tier => (sum += tier.ratingDelta) > numVictories);
        return index >= 0 ? index : tiers.Count - 1;
    }

    public bool HasUnclaimedTierUpReward() => GetCurrentUnclaimedTier() != null;
    public PvpTier? GetCurrentUnclaimedTier() => GetCurrentUnclaimedTier(addBreadcrumbs: false);

    /// <summary>
    /// Claiming turns breadcrumbs on; the public queries leave them off.
    /// </summary>
    private PvpTier? GetCurrentUnclaimedTier(bool addBreadcrumbs)
    {
        if (GetCurrentSeason() is not { } season) return null;
        List<PvpTierDto> tiers = season.GetLeagueTiers();
        EligibleForPvpTierReward? eligible = _pvpProgressionData.tierReward;
        // A tier reward in the progression data takes precedence over the victory counts. If the
        // last claimed tier is null, the comparison is false, and its negation lets the reward
        // through.
        if (eligible != null && !(season.GetLastClaimedTier() >= eligible.tierIndex))
        {
            Tell(
                "GetCurrentUnclaimedTier: seasonNumber: {0} lastClaimedTier: {1} tierReward.tierIndex: {2}",
                season.GetSeasonNumber(), season.GetLastClaimedTier(), eligible.tierIndex);
            return new() { chestId = eligible.reward?.chestId ?? default, isLastTier = tiers.Count == eligible.tierIndex + 1, index = eligible.tierIndex };
        }
        int visible = season.GetVisibleVictories(), actual = season.GetActualVictories();
        if (visible >= actual)
        {
            Tell(
                "GetCurrentUnclaimedTier: Has no unclaimed victories. seasonNumber: {0} lastClaimedTier: {1} tierReward.tierIndex: {2}",
                season.GetSeasonNumber(), season.GetLastClaimedTier(), eligible?.tierIndex.ToString() ?? "null");
            return null;
        }
        int sum = 0;
        for (int i = 0; i < tiers.Count; i++)
        {
            sum += tiers[i].ratingDelta;
            // Returns the lowest tier with a total above the visible and not above the actual
            // victories. For deltas of 3, 5 and 4 with 3 visible and 9 actual victories, the total
            // of 3 is already claimed, 8 matches at index 1, and 12 is not reached.
            if (sum <= visible || sum > actual) continue;
            Tell(
                "GetCurrentUnclaimedTier: seasonNumber: {0} pvpTiers.Count: {1} i: {2} visibleVictories: {3} actualVictories: {4} accumRatingDelta: {5}",
                season.GetSeasonNumber(), tiers.Count, i, visible, actual, sum);
            return new() { chestId = tiers[i].reward?.chestId ?? default, isLastTier = i == tiers.Count - 1, index = i };
        }
        // There are new victories, but they do not complete a tier, such as 4 visible and 7 actual
        // ones in the example above.
        return null;

        void Tell(string message, params object?[] arguments)
        {
            if (addBreadcrumbs) AddBreadcrumb(message, arguments);
        }
    }

    public List<LootReward> ClaimTierUpReward()
    {
        if (GetCurrentSeason() is not { } season) return [];
        PvpTier? tier = GetCurrentUnclaimedTier(addBreadcrumbs: true);
        AddBreadcrumb(
            "ClaimTierUpReward: unclaimedReward: {0} actualVictories: {1} tierIndex: {2} seasonNumber: {3}",
            tier?.chestId, season.GetActualVictories(), tier?.index, season.GetSeasonNumber());
        if (tier == null) return [];
        return _services.Claim(
            random =>
            {
                // The tier is marked and tierReward cleared before the check for further rewards
                // below, which would otherwise find the same reward again.
                season.SetLastClaimedTier(tier.index);
                _pvpProgressionData.tierReward = null;
                // Several tiers may have been reached at once. Only the victories up to this one are claimed, as each tier has a chest of its own.
                season.ClaimVictories(season.GetLeagueTiers().Take(tier.index + 1).Sum(claimed => claimed.ratingDelta));
                // With no further tier waiting, victories beyond the threshold become visible too,
                // such as the ninth when the claimed tier ends at 8.
                if (!HasUnclaimedTierUpReward()) season.ClaimAllVictories();
                return _productProgression.GetChestLootResult(random, tier.chestId, LootSource.Chest);
            },
            (_, seed) => _gameEventService.ClaimPvpTierUpReward(tier.index, GetPlayerPositionForGameEventService(), seed, null, _questEvents.ClaimQuestChanges())).Rewards;
    }

    // The end of seasons

    public PvpClaimedSeasonEndResult? GetPendingSeasonEnd()
    {
        // Merges the unclaimed results into one without marking them. The first supplies the
        // position, rating, old league and chest; later ones count as missed seasons. Three
        // results with 2, 0 and 5 trophies give two missed seasons, 7 trophies and the first one's
        // chest.
        PvpClaimedSeasonEndResult? pending = null;
        foreach (PvpSeasonResultDto result in _pvpProgressionData.seasonResults)
        {
            if (!result.IsUnclaimed()) continue;
            if (pending != null) pending.AmountOfMissedSeasons++;
            else
            {
                pending = new() { FinalPosition = result.finalPosition, FinalRating = result.finalRating, PreviousLeagueIndex = result.finalLeagueIndex };
                if (result.HasRewards())
                {
                    ChestId chest = result.rewardConfig!.chestId;
                    pending.ChestId = chest.GetStringValue();
                    pending.ChestType = _productProgression.GetChestType(chest);
                    pending.ChestNameLocalizationTerm = _productProgression.GetChestNameLocalizationTerm(chest);
                    pending.ChestTier = _productProgression.GetChestTier(chest);
                }
            }
            pending.TrophiesGained += result.trophiesGained;
            // Overwritten in each round, so the league of the last unclaimed result wins. This
            // relies on the list running from old to new.
            pending.NewLeagueIndex = result.newLeagueIndex;
        }
        return pending;
    }

    public LootResult? ClaimPendingSeasonEnd(PvpClaimedSeasonEndResult seasonEndResult)
    {
        AddBreadcrumb("ClaimPendingSeasonEnd: chestId: {0}", seasonEndResult.ChestId);
        // A second tap must not claim the results again.
        if (_pvpProgressionData.seasonResults.TrueForAll(result => !result.IsUnclaimed())) return null;
        return _services.Claim(
            random =>
            {
                // Marks the results before the next call, which saves. Missed seasons are settled
                // here as well, so they cannot be claimed one by one later.
                foreach (PvpSeasonResultDto result in _pvpProgressionData.seasonResults) result.hasClaimed = true;
                FastForwardToLatestSeasonWithoutClaimingSeasonEnd();
                // Without a chest the loot is null, but the results are claimed and the season has
                // moved on all the same.
                return seasonEndResult.HasRewards ? _productProgression.GetChestLootResult(random, new(seasonEndResult.ChestId), LootSource.Chest) : null;
            },
            (_, seed) => _gameEventService.ClaimPvpSeasonEndReward(seed, null, _questEvents.ClaimQuestChanges()));
    }
}
