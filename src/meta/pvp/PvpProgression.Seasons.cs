using KalnCore;

namespace KalnMeta;

public sealed partial class PvpProgression
{
    public ISeason? GetCurrentSeason()
    {
        if (FindCurrentSeason() is { } season) return season;
        if (_featureUnlocker.HasUnlockedPvp())
        {
            AddBreadcrumb("Tried to get current season but season number {0} does not exist in _pvpProgressionData", _pvpProgressionData.clientSeasonNumber);
        }
        return null;
    }

    Season? FindCurrentSeason() => _pvpProgressionData.seasons.GetValueOrDefault(_pvpProgressionData.clientSeasonNumber);

    public PvpSeasonCycleStep GetSeasonCycleStep()
    {
        while (true)
        {
            DateTime now = TimeManager.ServerTimeUtc();
            if (FindCurrentSeason() is not { } season) return PvpSeasonCycleStep.Running;
            if (GetUnclaimedSeason(season.seasonNumber - 1) != null) return PvpSeasonCycleStep.PendingSeasonEndReward;
            if (season.seasonStartedOn > now) return PvpSeasonCycleStep.BeforeStart;
            if (now <= season.nextSeasonStartOn) return now > season.seasonEndOn ? PvpSeasonCycleStep.Ending : PvpSeasonCycleStep.Running;
            if (_pvpProgressionData.latestSeasonNumber <= _pvpProgressionData.clientSeasonNumber) return PvpSeasonCycleStep.DidEnd;
            if (GetUnclaimedSeason(season.seasonNumber) != null) return PvpSeasonCycleStep.PendingSeasonEndReward;
            FastForwardToLatestSeasonWithoutClaimingSeasonEnd();
        }
    }

    PvpSeasonResultDto? GetUnclaimedSeason(int maxSeason) =>
        _pvpProgressionData.seasonResults.Find(result => result.season <= maxSeason && result.IsUnclaimed());

    void FastForwardToLatestSeasonWithoutClaimingSeasonEnd()
    {
        int latest = _pvpProgressionData.clientSeasonNumber = _pvpProgressionData.latestSeasonNumber;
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

    public int GetTierIndex(int numVictories)
    {
        List<PvpTierDto> tiers = GetCurrentSeason()?.GetLeagueTiers() ?? [];
        int sum = 0, index = tiers.FindIndex(tier => (sum += tier.ratingDelta) > numVictories);
        return index >= 0 ? index : tiers.Count - 1;
    }

    public bool HasUnclaimedTierUpReward() => GetCurrentUnclaimedTier() != null;
    public PvpTier? GetCurrentUnclaimedTier() => GetCurrentUnclaimedTier(addBreadcrumbs: false);

    PvpTier? GetCurrentUnclaimedTier(bool addBreadcrumbs)
    {
        if (GetCurrentSeason() is not { } season) return null;
        List<PvpTierDto> tiers = season.GetLeagueTiers();
        EligibleForPvpTierReward? eligible = _pvpProgressionData.tierReward;
        if (eligible != null && !(season.GetLastClaimedTier() >= eligible.tierIndex))
        {
            Tell(
                "GetCurrentUnclaimedTier: seasonNumber: {0} lastClaimedTier: {1} tierReward.tierIndex: {2}",
                season.GetSeasonNumber(), season.GetLastClaimedTier(), eligible.tierIndex);
            return new() { chestId = eligible.reward?.chestId ?? default, isLastTier = tiers.Count == eligible.tierIndex + 1 };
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
            if (sum <= visible || sum > actual) continue;
            Tell(
                "GetCurrentUnclaimedTier: seasonNumber: {0} pvpTiers.Count: {1} i: {2} visibleVictories: {3} actualVictories: {4} accumRatingDelta: {5}",
                season.GetSeasonNumber(), tiers.Count, i, visible, actual, sum);
            return new() { chestId = tiers[i].reward?.chestId ?? default, isLastTier = i == tiers.Count - 1 };
        }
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
        int tierIndex = GetTierIndex(season.GetActualVictories()) - 1;
        season.SetLastClaimedTier(tierIndex);
        AddBreadcrumb(
            "ClaimTierUpReward: unclaimedReward: {0} actualVictories: {1} tierIndex: {2} seasonNumber: {3}",
            tier?.chestId, season.GetActualVictories(), tierIndex, season.GetSeasonNumber());
        if (tier == null) return [];
        _random.Initialize();
        int seed = _random.GetSeed();
        LootResult loot = _productProgression.GetChestLootResult(_random, tier.chestId, LootSource.Chest);
        _gameEventService.ClaimPvpTierUpReward(tierIndex, GetPlayerPositionForGameEventService(), seed, null, _questEvents.ClaimQuestChanges());
        season.ClaimAllVictories();
        _pvpProgressionData.tierReward = null;
        Save();
        return loot.Rewards;
    }

    // The end of seasons

    public PvpClaimedSeasonEndResult? GetPendingSeasonEnd()
    {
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
            pending.NewLeagueIndex = result.newLeagueIndex;
        }
        return pending;
    }

    public LootResult? ClaimPendingSeasonEnd(PvpClaimedSeasonEndResult seasonEndResult)
    {
        AddBreadcrumb("ClaimPendingSeasonEnd: chestId: {0}", seasonEndResult.ChestId);
        _random.Initialize();
        int seed = _random.GetSeed();
        LootResult? loot = seasonEndResult.HasRewards
            ? _productProgression.GetChestLootResult(_random, new(seasonEndResult.ChestId), LootSource.Chest) : null;
        foreach (PvpSeasonResultDto result in _pvpProgressionData.seasonResults) result.hasClaimed = true;
        if (_pvpProgressionData.seasonResults.Count > 0) _gameEventService.ClaimPvpSeasonEndReward(seed, null, _questEvents.ClaimQuestChanges());
        FastForwardToLatestSeasonWithoutClaimingSeasonEnd();
        return loot;
    }
}
