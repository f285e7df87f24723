using KalnBattle;
using KalnCore;

namespace KalnMeta;

public sealed partial class CampaignProgression
{
    public LootResult CompleteLocation(
        TempBattleData battleData, int locationIndex, int turnsPlayed, int stars, bool hasLightningVictory, string? serializedReplay,
        List<BattleEndHealthDto> heroHealth, List<BattleEndHealthDto> enemyHealth, Dictionary<string, int> unitsXp, IBattleStatisticQuery battleStatisticQuery,
        int lootMultiplier, int difficultyIndex, int enemyPower)
    {
        if (!IsLocationReached(locationIndex) || !_data.HasLevel(locationIndex)) return Ignore();
        Breadcrumb("Complete location: {0}", locationIndex);
        ICampaignLevelProgressionData level = _data.GetLevel(locationIndex);
        int previousStars = level.GetStars();
        CampaignLevelLootConfigDto? loot = GetCampaignBattle(locationIndex)?.loot;
        List<Loot> loots = [];
        loot.AddBaseLoot(loots);
        loot.AddRewardedStarRewards(loots, stars, previousStars);
        AddChanceReward(locationIndex, loots);
        if (IsFirstTry(level)) loot.AddRewardEvenIfLost(loots);

        if (locationIndex + 1 == _data.GetNextLocationIndex()) AddLevelAndMarkAsUnreached();
        level.MarkWin();
        if (hasLightningVictory) level.MarkLightningVictory();
        level.SetStars(Math.Max(stars, previousStars));
        _random.Initialize();
        LootResult result = _lootProgression.ProcessBattleRewardsLocally(GameMode, _random, loots, hasLightningVictory, lootMultiplier, LootSource.Chest, null);
        int seed = _random.GetSeed();
        _battlePassProgression.AddScorePointsForVictory(GameMode);
        GrantXp(unitsXp);
        EndBattle(new(level.GetWins() == 1, won: true, CampaignId, locationIndex, previousStars, stars), BattleOutcome.Win, hasLightningVictory, battleStatisticQuery);
        _gameEventService.CompleteCampaignLocation(
            locationIndex, battleData.BattleId, turnsPlayed, battleData.GetBattleDuration(), seed, stars, hasLightningVictory,
            BattleEndHealthTools.Accumulate(heroHealth), BattleEndHealthTools.Accumulate(enemyHealth), battleData.Units, unitsXp, lootMultiplier,
            _questEvents.ClaimQuestChanges(), null, serializedReplay, isCheat: false, whereToFind: false, null, CampaignType, CampaignId, GetRewards(result),
            difficultyIndex, battleStatisticQuery.GetDefeatedUnitsCount());
        _battleReconciliationProgression.ClearReconciliationData();
        return result;
    }

    public LootResult FailLocation(
        TempBattleData battleData, bool isSurrender, int locationIndex, int turnsPlayed, string? serializedReplay, List<BattleEndHealthDto> heroHealth,
        List<BattleEndHealthDto> enemyHealth, Dictionary<string, int> unitsXp, int lootMultiplier, IBattleStatisticQuery battleStatisticQuery)
    {
        if (!IsLocationReached(locationIndex) || !_data.HasLevel(locationIndex)) return Ignore();
        Breadcrumb("Fail location: {0}", locationIndex);
        GrantXp(unitsXp);
        ICampaignLevelProgressionData level = _data.GetLevel(locationIndex);
        List<Loot> loots = [];
        if (IsFirstTry(level)) GetCampaignBattle(locationIndex)?.loot.AddRewardEvenIfLost(loots);
        level.MarkLose();
        _random.Initialize();
        LootResult result = _lootProgression.ProcessBattleRewardsLocally(GameMode, _random, loots, false, lootMultiplier, LootSource.Chest, null);
        int seed = _random.GetSeed();
        EndBattle(
            new(isFirstWin: false, won: false, CampaignId, locationIndex, 0, 0), isSurrender ? BattleOutcome.Retreat : BattleOutcome.Fail, false, battleStatisticQuery);
        _gameEventService.FailCampaignLocation(
            locationIndex, battleData.BattleId, turnsPlayed, battleData.GetBattleDuration(), seed, BattleEndHealthTools.Accumulate(heroHealth),
            BattleEndHealthTools.Accumulate(enemyHealth), battleData.Units, unitsXp, lootMultiplier, _questEvents.ClaimQuestChanges(), null, serializedReplay,
            isCheat: false, null, CampaignType, CampaignId, GetRewards(result), battleStatisticQuery.GetDefeatedUnitsCount());
        _battleReconciliationProgression.ClearReconciliationData();
        return result;
    }

    public void MarkAllPendingLocationsAsReached() => _data.MarkLastLevelAsReached();

    // What a battle can give

    public List<PossibleReward> GetRewardsForLocation(int locationIndex) => GetPossibleRewardsForLocationAndStars(locationIndex, null);
    public List<PossibleReward> PossibleRewardsLeftForLocation(int locationIndex) =>
        GetPossibleRewardsForLocationAndStars(locationIndex, GetStarsOfLocation(locationIndex));

    public PossibleReward GetChanceRewardForLocation(int locationIndex)
    {
        List<Loot> loots = [];
        AddChanceReward(locationIndex, loots);
        return loots.ConvertAll(Describe).FirstOrDefault();
    }

    List<PossibleReward> GetPossibleRewardsForLocationAndStars(int locationIndex, int? currentStars)
    {
        List<Loot> loots = [];
        CampaignLevelLootConfigDto? loot = GetCampaignBattle(locationIndex)?.loot;
        loot.AddBaseLoot(loots);
        loot.AddPossibleStarRewardsLeft(loots, currentStars);
        AddChanceReward(locationIndex, loots);
        return loots.ConvertAll(Describe);
    }

    PossibleReward Describe(Loot loot) => _lootProgression.CalculatePossibleReward(loot.Table, LootSource.Chest, null, null) with { Source = loot.Source };

    /// <summary>In each campaign the misses of a battle can count for themselves.</summary>
    void AddChanceReward(int locationIndex, List<Loot> loots) => GetCampaignBattle(locationIndex)?.loot.AddChanceReward(
        loots, _globalValuesConfig.useUrnOfBallsPerCampaign ? $"{CampaignType}_{CampaignId}_{locationIndex}" : $"Campaign{locationIndex}", HasPlayerDiscovered);

    bool HasPlayerDiscovered(string chanceOfDropTableName)
    {
        string hero = LootExtensions.ChanceOfDropTableNameToUnitId(chanceOfDropTableName);
        return _unitProgression.HasUnitUnlocked(hero)
            || _unitProgression.GetLineupUnitsEligibility().GetValueOrDefault(hero)?.campaign is { } campaign && _checks.IsLocationReached(campaign);
    }

    static bool IsFirstTry(ICampaignLevelProgressionData level) => level.GetWins() + level.GetLoses() == 0;

    void AddLevelAndMarkAsUnreached()
    {
        int next = _data.GetNextLocationIndex();
        if (next < GetNumberOfLocations()) _data.AddLevelAndMarkAsUnreached(usesTokens: _config.battles[next].maxAttempts != null);
    }

    /// <summary>Otherwise the next start would report the battle as left.</summary>
    LootResult Ignore()
    {
        _battleReconciliationProgression.ClearReconciliationData();
        return LootResult.Empty();
    }

    void GrantXp(Dictionary<string, int> unitsXp)
    {
        foreach (var (unit, xp) in unitsXp) _unitProgression.GrantXpLocally(unit, xp);
    }

    /// <summary>Quests hear of it before their progress is claimed for the server.</summary>
    void EndBattle(LastCampaignBattleDto battle, BattleOutcome outcome, bool hasLightningVictory, IBattleStatisticQuery battleStatisticQuery)
    {
        _data.SetLastCampaignBattleData(battle);
        _questEventHandler.BattleEnded(GameMode, outcome, hasLightningVictory, battleStatisticQuery);
        _userProgressionSave.Save(UserProgressionSaveType.All);
    }

    static List<Reward> GetRewards(LootResult result) => [.. result.Rewards.Select(loot => loot.Reward).OfType<Reward>()];

    void Breadcrumb(string format, params object?[] args) => _logger.AddBreadcrumb(LogTopic.Campaign, format, args);
}
