/*
 * Runs the battles of a campaign: start, victory, defeat and raid. StartLocation takes the
 * stamina, registers the battle for reconciliation and tells the server; CompleteLocation or
 * FailLocation later ends it, and RaidLocation does everything in one step without a fight. Each
 * outcome gathers loot tables in a list, rolls them locally, informs the quests, and only then
 * sends the result with its seed and the collected changes to the server. The same loot lists,
 * described instead of rolled, show what a battle can still give. The two source fields must be
 * set before a start or raid.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

public sealed partial class CampaignProgression
{
    private StartBattleSource _startBattleSource;
    /// <summary>
    /// Read when a battle starts and again when it is won or raided, so it has to keep its value
    /// until the battle is over.
    /// </summary>
    private WhereToFindSource _whereToFindSource;

    private bool DidComeFromWhereToFind() => _whereToFindSource != WhereToFindSource.DidNotComeFromWhereToFind;

    public void SetBattleSourceForNextBattle(StartBattleSource battleSource)
    {
        Breadcrumb("Set battle source for next battle: {0}", battleSource);
        _startBattleSource = battleSource;
    }

    public void SetWhereToFindSourceForNextBattle(WhereToFindSource whereToFindSource)
    {
        Breadcrumb("Set where to find source for next battle: {0}", whereToFindSource);
        _whereToFindSource = whereToFindSource;
    }

    /// <summary>
    /// Returns the new battle, or null if it may not start. On refusal the callback gets false
    /// before the method returns; otherwise it is handed to AnswerStart and depends on the server's
    /// answer.
    /// </summary>
    public TempBattleData? StartLocation(int locationIndex, int lineupIndex, List<string> unitIds, Action<bool>? onStartLocationCompleted)
    {
        // All checks come before anything is spent. Tokens are only checked here and are spent on
        // victory.
        if (!HasReached(locationIndex) || !HasStaminaToPlayCampaignBattle(locationIndex) || !HasTokensToPlayCampaignBattle(locationIndex))
        {
            onStartLocationCompleted?.Invoke(false);
            return null;
        }
        Breadcrumb("Start location: {0}", locationIndex);
        // Spent locally without waiting for the server. TakeBackStart gives the same amount back.
        _staminaProgression.Spend(_config.battles[locationIndex].staminaCost);
        _unitProgression.SetBattleLineupLocally($"{CampaignId}_{lineupIndex}", [.. unitIds]);
        TempBattleData battle = new() { LineupIndex = lineupIndex };
        // The id has to exist before the next calls, since reconciliation and the server both get
        // it.
        battle.GenerateNewBattleId();
        battle.SetBattleStartTime();
        battle.SetHeroes(unitIds, _unitProgression);
        _battleReconciliationProgression.StartBattle(battle.BattleId, GameMode, null);
        // Only a normal start is reported as WhereToFind. A retry stays a retry, and the separate
        // flag still tells where the player came from.
        _gameEventService.StartCampaignLocation(
            locationIndex, lineupIndex, battle.BattleId,
            _startBattleSource == StartBattleSource.PreBattle && DidComeFromWhereToFind() ? StartBattleSource.WhereToFind : _startBattleSource, battle.Units,
            DidComeFromWhereToFind(), CampaignType, CampaignId, error => _services.AnswerStart(error, onStartLocationCompleted));
        return battle;
    }

    /// <summary>
    /// Undoes the cost of StartLocation. There are no tokens to return, because the start did not
    /// spend them.
    /// </summary>
    public void TakeBackStart(int locationIndex)
    {
        Breadcrumb("Take back start: {0}", locationIndex);
        _staminaProgression.Add(_config.battles[locationIndex].staminaCost);
        _userProgressionSave.Save(UserProgressionSaveType.All);
    }

    public LootResult CompleteLocation(BattleEnd end, int locationIndex, int stars, bool hasLightningVictory, int difficultyIndex, int enemyPower)
    {
        // The order matters: End acts on the battle and is not called for a location that was not
        // reached. If it returns false, nothing is rewarded or sent.
        if (!HasReached(locationIndex) || !end.Battle.End()) return Ignore();
        Breadcrumb("Complete location: {0}", locationIndex);
        ICampaignLevelProgressionData level = _data.GetLevel(locationIndex);
        // Read before SetStars below, because the star rewards and the report to the quests need
        // the old value. From 1 to 3 stars, the rewards for stars 2 and 3 are added.
        int previousStars = level.GetStars();
        CampaignLevelLootConfigDto? loot = GetCampaignBattle(locationIndex)?.loot;
        List<Loot> loots = [];
        loot.AddBaseLoot(loots);
        loot.AddRewardedStarRewards(loots, stars, previousStars);
        AddChanceReward(locationIndex, loots);
        // Has to come before MarkWin, which ends the first try. A first try that is won gets this
        // reward too.
        if (IsFirstTry(level)) loot.AddRewardEvenIfLost(loots);

        GetTokenProgression(locationIndex)?.SpendDefaultAmount();
        // Only a win at the front of the campaign opens a battle: if the next index is 7, winning
        // 6 adds a level, while replaying 3 does not.
        if (locationIndex + 1 == _data.GetNextLocationIndex())
        {
            AddLevelAndMarkAsUnreached();
            RecentlyUnlocked = true;
        }
        level.MarkWin();
        if (hasLightningVictory) level.MarkLightningVictory();
        // A worse replay never lowers the stars: 3 held and 2 won stays 3.
        level.SetStars(Math.Max(stars, previousStars));
        // Renewed right before the rolls, so that the seed sent to the server belongs to them.
        int seed = _random.Renew();
        LootResult result = _lootProgression.ProcessBattleRewardsLocally(GameMode, _random, loots, hasLightningVictory, end.LootMultiplier, LootSource.Chest, null);
        // Added to the result before the report is made, so the server gets the event points with
        // the other rewards.
        AddHeroReleaseEventLoot(
            result, locationIndex, enemyPower, difficultyIndex, hasLightningVictory, end.Statistics.GetAmountOfMainUnitsDeadOfPlayer());
        _battlePassProgression.AddScorePointsForVictory(GameMode);
        GrantXp(end.Xp);
        // The win is already marked, so a count of 1 means that this was the first. It must
        // precede TakeReport, which collects the quest changes that this call causes.
        EndBattle(new(level.GetWins() == 1, won: true, CampaignId, locationIndex, previousStars, stars), BattleOutcome.Win, hasLightningVictory, end.Statistics);
        _gameEventService.CompleteCampaignLocation(
            end.TakeReport(_questEvents, _trackerProgression, seed, result, end.LootMultiplier), locationIndex, stars, hasLightningVictory, DidComeFromWhereToFind(),
            CampaignType, CampaignId, difficultyIndex, null);
        _battleReconciliationProgression.ClearReconciliationData();
        return result;
    }

    /// <summary>
    /// Like a victory, but without stars, tokens, battle pass points or a new level. The stamina
    /// spent at the start is not returned.
    /// </summary>
    public LootResult FailLocation(BattleEnd end, int locationIndex, bool isSurrender)
    {
        if (!HasReached(locationIndex) || !end.Battle.End()) return Ignore();
        Breadcrumb("Fail location: {0}", locationIndex);
        GrantXp(end.Xp);
        ICampaignLevelProgressionData level = _data.GetLevel(locationIndex);
        List<Loot> loots = [];
        // Checked before MarkLose, or the first defeat would no longer count as the first try.
        if (IsFirstTry(level)) GetCampaignBattle(locationIndex)?.loot.AddRewardEvenIfLost(loots);
        level.MarkLose();
        int seed = _random.Renew();
        LootResult result = _lootProgression.ProcessBattleRewardsLocally(GameMode, _random, loots, false, end.LootMultiplier, LootSource.Chest, null);
        EndBattle(
            new(isFirstWin: false, won: false, CampaignId, locationIndex, 0, 0), isSurrender ? BattleOutcome.Retreat : BattleOutcome.Fail, false, end.Statistics);
        _gameEventService.FailCampaignLocation(
            end.TakeReport(_questEvents, _trackerProgression, seed, result, end.LootMultiplier), locationIndex, CampaignType, CampaignId, null);
        _battleReconciliationProgression.ClearReconciliationData();
        return result;
    }

    /// <summary>
    /// Null means that the location was not reached, which is logged as an error; an empty result
    /// means that a raid is not possible now.
    /// </summary>
    public LootResult? RaidLocation(int locationIndex)
    {
        if (!HasReached(locationIndex))
        {
            _logger.Log(
                "Attempting to raid location that hasn't been reached yet!", LogTopic.Campaign, LogLevel.Error, StackDict.New("locationIndex", locationIndex));
            return null;
        }
        if (!CanRaidLocation(locationIndex)) return LootResult.Empty();
        Breadcrumb("Raid location: {0}", locationIndex);
        CampaignConfigDto battle = _config.battles[locationIndex];
        List<Loot> loots = [];
        // A raid gives base and chance rewards only. Star rewards and the reward for a first try
        // belong to fought battles.
        battle.loot.AddBaseLoot(loots);
        AddChanceReward(locationIndex, loots);
        _resourceProgression.ReduceResourceLocally(ResourceType.raidTicket, TicketsPerRaid);
        _staminaProgression.Spend(battle.staminaCost);
        GetTokenProgression(locationIndex)?.SpendDefaultAmount();
        int seed = _random.Renew();
        LootResult result = _lootProgression.ProcessBattleRewardsLocally(GameMode, _random, loots, false, 0, LootSource.Chest, null);
        // There was no fight to measure, so power and difficulty come from the battle info, the
        // lightning victory from the saved progress, and no hero counts as lost.
        CampaignBattleInfo info = GetBattleInfo(locationIndex);
        AddHeroReleaseEventLoot(result, locationIndex, info.EnemyPower, info.DifficultyIndex, HasLightningVictory(locationIndex), heroesLost: 0);
        _battlePassProgression.AddScorePointsForRaid(GameMode);
        // Has to run before ClaimQuestChanges in the next call, or the raid's quest progress would
        // miss this report.
        _questEventHandler.LocationRaided(GameMode, locationIndex, battle.GetAllEnemies(TeamId.Team1_Default), isLightningRaid: false);
        _gameEventService.RaidCampaignLocation(
            locationIndex, seed, _questEvents.ClaimQuestChanges(), _trackerProgression.ClaimTrackerChanges(), DidComeFromWhereToFind(), CampaignType, CampaignId, GetRewards(result),
            info.DifficultyIndex, (answer, error) =>
            {
                // Runs when the server answers, after the local result was returned. It compares
                // the two reward lists only if there is no error and the check is switched on.
                if (_shouldCheckForDiscrepancies && error == null && answer?.rewards is { } rewards) CampaignRaidRewardDiscrepancyValidator.CheckForDiscrepancies(rewards, result.Rewards, _logger);
            });
        // Battles are saved in EndBattle, which a raid does not use.
        _userProgressionSave.Save(UserProgressionSaveType.All);
        return result;
    }

    public void MarkAllPendingLocationsAsReached() => _data.MarkLastLevelAsReached();

    // What a battle can give

    public List<PossibleReward> GetRewardsForLocation(int locationIndex) => GetPossibleRewardsForLocationAndStars(locationIndex, null);
    /// <summary>
    /// With 2 stars only the reward for star 3 is left besides base and chance.
    /// GetRewardsForLocation passes null instead and so lists all three star rewards.
    /// </summary>
    public List<PossibleReward> PossibleRewardsLeftForLocation(int locationIndex) =>
        GetPossibleRewardsForLocationAndStars(locationIndex, GetStarsOfLocation(locationIndex));

    /// <summary>
    /// At most one entry is added, so the first is the answer; without a chance reward it is the
    /// default value.
    /// </summary>
    public PossibleReward GetChanceRewardForLocation(int locationIndex)
    {
        List<Loot> loots = [];
        AddChanceReward(locationIndex, loots);
        return loots.ConvertAll(Describe).FirstOrDefault();
    }

    private List<PossibleReward> GetPossibleRewardsForLocationAndStars(int locationIndex, int? currentStars)
    {
        List<Loot> loots = [];
        CampaignLevelLootConfigDto? loot = GetCampaignBattle(locationIndex)?.loot;
        loot.AddBaseLoot(loots);
        loot.AddPossibleStarRewardsLeft(loots, currentStars);
        AddChanceReward(locationIndex, loots);
        List<PossibleReward> rewards = loots.ConvertAll(Describe);
        // While the hero release event is active, its points are shown as a range, because the
        // exact score depends on how the battle goes.
        if (_heroReleaseEventProgression.GetActiveLiveEventComponent(out HeroReleaseEventModuleData? release) && GetCampaignBattle(locationIndex) is { } battle)
        {
            int enemyPower = GetEnemyPower(locationIndex);
            (int min, int max) = release.scorePointConfig.GetCampaignScoreRange(_unitProgression, battle.staminaCost, GetMaxStaminaCost(), enemyPower);
            HeroReleaseEventAdditionalLootSourceData score = new()
            {
                DataComponent = release, GameMode = GameMode, FactionId = _heroReleaseEventProgression.GetFactionId(), MaxScorePoints = max, MinScorePoints = min,
                PowerScorePoints = release.scorePointConfig.GetPowerScore(_unitProgression, enemyPower),
            };
            rewards.Add(_lootProgression.CalculatePossibleReward($"{ResourceType.scorePoints.ToConfigString()}:{min}-{max}", LootSource.LiveEvent, score, null));
        }
        return rewards;
    }

    /// <summary>Adds points for the event of a new hero while that event is active.</summary>
    private void AddHeroReleaseEventLoot(LootResult loot, int locationIndex, int enemyPower, int difficultyIndex, bool hasLightningVictory, int heroesLost)
    {
        if (!_heroReleaseEventProgression.GetActiveLiveEventComponent(out HeroReleaseEventModuleData? release)) return;
        ScorePointConfig config = release.scorePointConfig;
        int staminaCost = _config.battles[locationIndex].staminaCost;
        (int min, int max) = config.GetCampaignScoreRange(_unitProgression, staminaCost, GetMaxStaminaCost(), enemyPower);
        // The points are added to the event's progress here, and the reward that comes back is put
        // into the loot, so call this once for each battle.
        loot.Rewards.Add(_heroReleaseEventProgression.AddScorePoints(
            CalculateHREScorePoints(staminaCost, enemyPower, difficultyIndex, hasLightningVictory, heroesLost, config), GameMode, max, min,
            config.GetPowerScore(_unitProgression, enemyPower), Rarity.Common));
    }

    public int CalculateHREScorePoints(
        int staminaCost, int enemyPower, int difficultyIndex, bool hasLightningVictory, int mainUnitsDeadOfPlayer, ScorePointConfig scorePointConfig) =>
        scorePointConfig.GetCampaignScore(_unitProgression, staminaCost, enemyPower, difficultyIndex, hasLightningVictory, mainUnitsDeadOfPlayer);

    /// <summary>
    /// DefaultIfEmpty gives 0 for a campaign without battles, where Max alone would throw.
    /// </summary>
    private int GetMaxStaminaCost() => _config.battles.Select(battle => battle.staminaCost).DefaultIfEmpty().Max();

    /// <summary>
    /// The table is evaluated as chest loot, then the real source is put back, so that star, base
    /// and chance rewards can still be told apart.
    /// </summary>
    private PossibleReward Describe(Loot loot) => _lootProgression.CalculatePossibleReward(loot.Table, LootSource.Chest, null, null) with { Source = loot.Source };

    private void AddChanceReward(int locationIndex, List<Loot> loots) =>
        GetCampaignBattle(locationIndex)?.loot.AddChanceReward(loots, GetChanceRewardDropTablePrefix(locationIndex), HasPlayerDiscovered);

    /// <summary>The name under which rolls without a hit are counted: for each campaign apart, or for all together.</summary>
    private string GetChanceRewardDropTablePrefix(int locationIndex) =>
        _globalValuesConfig.useUrnOfBallsPerCampaign ? $"{CampaignType}_{CampaignId}_{locationIndex}" : $"Campaign{locationIndex}";

    /// <summary>
    /// True if the hero is unlocked, or if the campaign location named in the hero's eligibility
    /// was reached. A hero without such a location has to be unlocked.
    /// </summary>
    private bool HasPlayerDiscovered(string chanceOfDropTableName)
    {
        string hero = LootExtensions.ChanceOfDropTableNameToUnitId(chanceOfDropTableName);
        return _unitProgression.HasUnitUnlocked(hero)
            || _unitProgression.GetLineupUnitsEligibility().GetValueOrDefault(hero)?.campaign is { } campaign && _checks.IsLocationReached(campaign);
    }

    /// <summary>
    /// Raids mark neither a win nor a loss, so they don't use up the first try.
    /// </summary>
    private static bool IsFirstTry(ICampaignLevelProgressionData level) => level.GetWins() + level.GetLoses() == 0;

    /// <summary>The first battle counts as reached even in a locked campaign.</summary>
    private bool HasReached(int locationIndex) => IsLocationReached(locationIndex) && _data.HasLevel(locationIndex);

    /// <summary>The battle is removed, because the next start would otherwise report it as left.</summary>
    private LootResult Ignore()
    {
        _battleReconciliationProgression.ClearReconciliationData();
        return LootResult.Empty();
    }

    private void GrantXp(Dictionary<string, int> unitsXp)
    {
        foreach (var (unit, xp) in unitsXp) _unitProgression.GrantXpLocally(unit, xp);
    }

    /// <summary>Reports the battle to the quests. Called before their progress is collected for the server.</summary>
    private void EndBattle(LastCampaignBattleDto battle, BattleOutcome outcome, bool hasLightningVictory, IBattleStatisticQuery battleStatisticQuery)
    {
        // Stored first and saved at the end, so the save contains both the last battle and what
        // the quests changed.
        _data.SetLastCampaignBattleData(battle);
        _questEventHandler.BattleEnded(GameMode, outcome, hasLightningVictory, battleStatisticQuery);
        _userProgressionSave.Save(UserProgressionSaveType.All);
    }

    /// <summary>
    /// Flattens nested rewards and keeps only entries of type Reward, the form in which a raid is
    /// sent to the server.
    /// </summary>
    private static List<Reward> GetRewards(LootResult result) => [.. result.Rewards.IterateOverRewards().OfType<Reward>()];

    private void Breadcrumb(string format, params object?[] args) => _logger.AddBreadcrumb(LogTopic.Campaign, format, args);
}
