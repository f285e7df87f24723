/*
 * Claims the chests for beaten bosses and ended seasons and tells which rewards can be won. A
 * claim takes one pending result, removes it, opens its chest through the shared Claim service and
 * puts the logic state into loading while the guild state is refreshed. The pending getters answer
 * only in their matching state, so they give null as soon as a claim has switched it. The other
 * methods read the configuration, and BattleResource and TryGetScorePoints serve the rewards of
 * finished battles too.
 */
using System.Globalization;
using KalnBattle;
using KalnCore;

namespace KalnMeta;

public sealed partial class GuildBossProgression
{
    /// <summary>
    /// Claims one reward per call. Further results stay pending for later calls.
    /// </summary>
    public LootResult? ClaimBossReward()
    {
        if (_contract.Require(_progressionData.HasBossResults(), "No boss results available")) return null;
        var (setId, reward) = _progressionData.GetBossResults()!.First();
        _logger.AddBreadcrumb(LogTopic.Guild, "Claim boss reward for set : {0} in guild: {1}", setId, reward.guildId);
        return _services.Claim(
            random =>
            {
                // The chest and the request still work after the removal, because set id and
                // reward were read into locals before.
                _progressionData.RemoveBossResult(setId);
                // The state is set before the server is asked, because the answer ends it and may come at once.
                SetCurrentState(GuildBossLogicState.LoadingAfterClaimingBossReward, broadcast: true);
                return _productProgression.GetChestLootResult(random, reward.guildBossRewardId, LootSource.Chest);
            },
            // The reward may belong to a former guild, whose state then comes with the answer and must not be taken.
            (_, seed) => _gameEventService.ClaimGuildBossReward(
                reward.guildId ?? "", setId, seed, _questEvents.ClaimQuestChanges(),
                (response, error) => _delegate.RefreshGuildState(error == null && response?.guild?.guildId == _delegate.GetCurrentGuildId() ? response : null)));
    }

    public LootResult? ClaimSeasonReward()
    {
        if (_contract.Require(_progressionData.HasSeasonResults(), "Unable to claim season reward, no rewards available")) return null;
        GuildSeasonRewardPlayerStateDto reward = _progressionData.GetSeasonResults()![0];
        _logger.AddBreadcrumb(LogTopic.Guild, "Claim season reward for season : {0} in guild: {1}", reward.season, reward.guildId);
        LootResult loot = _services.Claim(
            random =>
            {
                // Rewards of other seasons can still be opened.
                _progressionData.RemoveSeasonResult(reward);
                return _productProgression.GetChestLootResult(random, reward.guildBossRewardId, LootSource.Chest);
            },
            (_, seed) => _gameEventService.ClaimGuildBossSeasonEndReward(seed, _questEvents.ClaimQuestChanges()));
        // The season request has no callback, so the refresh is started here. The state is set
        // first, or a refresh that is answered at once would be overwritten by the loading state.
        SetCurrentState(GuildBossLogicState.LoadingAfterClaimingSeasonReward, broadcast: true);
        _delegate.RefreshGuildState(null);
        return loot;
    }

    public GuildBossRewardPlayerStateDto? GetPendingBossReward() =>
        _state == GuildBossLogicState.BossRewardPending ? _progressionData.GetBossResults()?.Values.FirstOrDefault() : null;
    public GuildSeasonRewardPlayerStateDto? GetSeasonEndReward() =>
        _state == GuildBossLogicState.SeasonRewardPending ? _progressionData.GetSeasonResults()?.FirstOrDefault() : null;
    public ChestId? GetBossReward(TierIndex tierIndex, SetIndex setIndex) =>
        Season is { } season ? GetSetConfig(season.seasonConfigId, tierIndex, setIndex)?.chestId : null;
    /// <summary>
    /// Covers all configured seasons, not just the current one. Missing lists count as empty, and a
    /// chest used by several sets appears once.
    /// </summary>
    public IEnumerable<ChestId> GetAllBossRewards() => (_guildBossConfig?.guildBossSeasonDataConfigsGDTO?.Values ?? Enumerable.Empty<GuildBossSeasonDataConfigDTO>())
        .SelectMany(season => season.tiers ?? []).SelectMany(tier => tier.sets ?? []).Select(set => set.chestId).Distinct();
    public void FetchRewards() => _services.Account.SyncGameState();

    public List<GuildBossSeasonEndRewardConfigDto>? GetSeasonEndRewards(string? seasonConfigId)
    {
        if (GetSeasonConfig(new(seasonConfigId))?.seasonEndRewards is not { } rewards) return null;
        // Each entry ends one place before the next begins: starts of 1, 2, 4 and 11 give ends of
        // 1, 3 and 10, and the last entry keeps its own. The list must be sorted by position. The
        // ends are written into the shared configuration, where repeating the step gives the same
        // values.
        for (int i = 0; i < rewards.Count - 1; i++) rewards[i].maxPosition = rewards[i + 1].position - 1;
        return rewards;
    }

    public ChestId? GetLatestBossReward() => GetCurrentSetConfig()?.chestId;

    public List<PossibleReward> GetPossibleRewards()
    {
        List<PossibleReward> rewards = [new() { Reward = Reward.ForResource(BattleResource, 1), Source = LootSource.Chest, MinAmount = 1 }];
        // Outside a tier, or without event points for its rarity, the battle currency is the only
        // reward listed.
        if (GetCurrentTier()?.GetRarity() is not { } rarity || TryGetScorePoints(rarity, out HeroReleaseEventModuleData? module) is not { } points) return rewards;
        // Points of 10, 20 and 50 end the text with :10-50. The invariant culture keeps it
        // independent of the device's language.
        string product = string.Create(CultureInfo.InvariantCulture, $"{ResourceType.scorePoints.ToConfigString()}:{points[0]}-{points[^1]}");
        HeroReleaseEventAdditionalLootSourceData source = new()
        {
            DataComponent = module, GameMode = GameMode.GuildBoss, FactionId = _heroReleaseEventProgression.GetFactionId(), MaxScorePoints = points[^1],
            MinScorePoints = points[0], CurrentGuildBossTierRarity = rarity,
        };
        rewards.Add(_lootProgression.CalculatePossibleReward(product, LootSource.LiveEvent, source, null));
        return rewards;
    }

    /// <summary>
    /// Decides the currency for both CompleteLocation and GetPossibleRewards, so the preview names
    /// what a battle really grants.
    /// </summary>
    private ResourceType BattleResource => _featureUnlocker.HasUnlockedGuildLevelXpCreditsAndShop() ? ResourceType.guildCredits : ResourceType.gold;

    /// <summary>The points that the event of a new hero gives in a tier of this rarity, by damage bracket.</summary>
    private List<int>? TryGetScorePoints(Rarity rarity, out HeroReleaseEventModuleData? module) =>
        _heroReleaseEventProgression.GetActiveLiveEventComponent(out module) && module.scorePointConfig.TryGetGuildBossScorePoints(rarity) is { Count: > 0 } points ? points : null;
}
