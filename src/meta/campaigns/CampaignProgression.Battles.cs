using KalnBattle;
using KalnCore;

namespace KalnMeta;

public sealed partial class CampaignProgression
{
    public LootResult CompleteLocation(int locationIndex, int stars, bool hasLightningVictory, IReadOnlyDictionary<string, int> unitsXp, int lootMultiplier)
    {
        if (!IsLocationReached(locationIndex) || !_data.HasLevel(locationIndex)) return LootResult.Empty();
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
        LootResult result = _lootProgression.ProcessBattleRewardsLocally(
            CampaignType.ToGameMode(), _random, loots, hasLightningVictory, lootMultiplier, LootSource.Chest, null);
        _battlePassProgression.AddScorePointsForVictory(CampaignType.ToGameMode());
        EndBattle(new(level.GetWins() == 1, won: true, CampaignId, locationIndex, previousStars, stars), unitsXp);
        return result;
    }

    public LootResult FailLocation(int locationIndex, IReadOnlyDictionary<string, int> unitsXp, int lootMultiplier)
    {
        if (!IsLocationReached(locationIndex) || !_data.HasLevel(locationIndex)) return LootResult.Empty();
        Breadcrumb("Fail location: {0}", locationIndex);
        ICampaignLevelProgressionData level = _data.GetLevel(locationIndex);
        List<Loot> loots = [];
        if (IsFirstTry(level)) GetCampaignBattle(locationIndex)?.loot.AddRewardEvenIfLost(loots);
        level.MarkLose();
        _random.Initialize();
        LootResult result = _lootProgression.ProcessBattleRewardsLocally(CampaignType.ToGameMode(), _random, loots, false, lootMultiplier, LootSource.Chest, null);
        EndBattle(new(isFirstWin: false, won: false, CampaignId, locationIndex, 0, 0), unitsXp);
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

    void EndBattle(LastCampaignBattleDto battle, IReadOnlyDictionary<string, int> unitsXp)
    {
        foreach (var (unit, xp) in unitsXp) _unitProgression.GrantXpLocally(unit, xp);
        _data.SetLastCampaignBattleData(battle);
        _userProgressionSave.Save(UserProgressionSaveType.All);
    }

    void Breadcrumb(string format, params object?[] args) => _logger.AddBreadcrumb(LogTopic.Campaign, format, args);
}
