/*
 * Runs an arena battle from loading to its result, and works out the score points for a hero
 * release event. LoadPvpBattle spends a token and registers the battle, StartPvpBattle records the
 * teams, and then either CompletePvpBattle or FailPvpBattle closes it. Local state is changed at
 * once in these steps; the server's answer to the result is merged into _pvpProgressionData later,
 * through Report. The battle registered for reconciliation stays so until FinishBattle or a failed
 * online load clears it.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

public sealed partial class PvpProgression
{
    /// <summary>
    /// A victory needs a survivor, so with five units at most four can be dead.
    /// </summary>
    private const int FullLineup = 5, MostDeadUnitsOfAVictory = 4;

    public bool LoadBattleIsOnlineOnly() => _onlineFeatureDecider.IsLoadBattleCallOnlineOnly(GameMode.PvP);

    /// <summary>
    /// Calls onFinish from the server's callback if loading is online only, and otherwise straight
    /// after sending the request. The callback returns early in the second case, so that the result
    /// is not reported twice.
    /// </summary>
    public void LoadPvpBattle(PvpEncounterId encounterId, int opponentRating, int opponentPosition, Action<IStartBattleResult> onFinish)
    {
        // Read once, so that the callback and the last line of the method act on the same answer.
        bool waitsForServer = LoadBattleIsOnlineOnly();
        TempBattleData battleData = new();
        battleData.GenerateNewBattleId();
        if (_contract.Require(_battleTokenProgression.CanSpend(1), "Out of battle tokens"))
        {
            // Ends before a token is spent, a battle is registered or a request is sent.
            onFinish(new StartBattleErrorResult(battleData, ""));
            return;
        }
        // The battle is registered, the token spent and the state saved before the request goes
        // out, so an offline-capable battle can begin without the answer.
        _battleReconciliationProgression.StartBattle(battleData.BattleId, GameMode.PvP, null);
        _battleTokenProgression.SpendDefaultAmount();
        Save();
        _gameEventService.LoadPvpLocation(
            encounterId, battleData.BattleId, GetPlayerPositionForGameEventService(), opponentRating, opponentPosition, waitsForServer, (_, error) =>
            {
                if (!waitsForServer) return;
                if (error != null)
                {
                    // The battle will not begin, so its registration from above is taken back.
                    _battleReconciliationProgression.ClearReconciliationData();
                    // The state is fetched, as only the server knows whether the token was spent.
                    _services.Account.SyncGameState();
                }
                onFinish(error == null ? new StartBattleSuccessResult(battleData) : new StartBattleErrorResult(battleData, ""));
            });
        if (!waitsForServer) onFinish(new StartBattleSuccessResult(battleData));
    }

    public void StartPvpBattle(TempBattleData battleData, List<string> playerUnitIds, string? machineOfWarUnitId)
    {
        // Counts as not won until CompletePvpBattle says otherwise.
        _wasLastBattleWon = false;
        battleData.SetHeroes(playerUnitIds, _unitProgression);
        battleData.SetMachineOfWar(machineOfWarUnitId, _unitProgression);
        battleData.SetBattleStartTime();
        // A smaller team is still used for this battle, but does not overwrite the stored arena
        // lineup.
        if (playerUnitIds.Count == FullLineup)
        {
            foreach (string unitId in playerUnitIds)
            {
                // This is logged and nothing more: the lineup is stored and the battle goes on.
                if (_unitProgression.IsMachineOfWar(unitId))
                    _logger.Log("Started pvp battle with a machine of war being used as a normal deployed unit!", LogTopic.PvP, LogLevel.Error);
            }
            _unitProgression.SetBattleLineupLocally(UnitsDto.PVP_LINEUP_KEY, [.. playerUnitIds]);
        }
        // Without a machine of war the one stored earlier stays in the lineup.
        if (machineOfWarUnitId != null) _unitProgression.SetBattleMachineOfWarLineupLocally(UnitsDto.PVP_LINEUP_KEY, machineOfWarUnitId);
        _gameEventService.StartPvpLocation(battleData.BattleId, battleData.Units, battleData.MachineOfWar);
    }

    /// <summary>
    /// The loot is ready on return, while Answer completes when the server has responded.
    /// </summary>
    public (LootResult Loot, Task<FetchResult<FinishPvpLocationResponseDto>> Answer) CompletePvpBattle(
        BattleEnd end, PvpEncounterId encounterId, int difficultyIndex, int enemyPower)
    {
        // If End returns false, nothing is granted, spent or reported, and the caller gets empty
        // loot with a finished task.
        if (!end.Battle.End()) return (LootResult.Empty(), Task.FromResult(new FetchResult<FinishPvpLocationResponseDto>()));
        _wasLastBattleWon = true;
        LootResult loot = new();
        _questEventHandler.BattleEnded(GameMode.PvP, BattleOutcome.Win, false, end.Statistics);
        // Has to come before the report, which takes this loot along.
        AddHeroReleaseEventLoot(loot, difficultyIndex, end.Statistics.GetAmountOfMainUnitsDeadOfPlayer(), enemyPower);
        _battlePassProgression.AddScorePointsForVictory(GameMode.PvP);
        SpendAmmo(end);
        var answer = Report(callback => _gameEventService.CompletePvpLocation(
            end.TakeReport(_questEvents, _trackerProgression, _random.GetSeed(), loot, end.LootMultiplier), encounterId, difficultyIndex, callback));
        FinishBattle(end.Xp);
        // The winning team becomes the public profile lineup, with the keys of the XP table
        // serving as its unit ids. A defeat leaves that lineup alone.
        if (end.Xp.Count == FullLineup) _unitProgression.SetBattleLineupLocally(UnitsDto.PUBLIC_PROFILE_LINEUP_KEY, [.. end.Xp.Keys]);
        if (end.Battle.MachineOfWar is { } machine) _unitProgression.SetBattleMachineOfWarLineupLocally(UnitsDto.PUBLIC_PROFILE_LINEUP_KEY, machine.heroId);
        return (loot, answer);
    }

    /// <summary>
    /// Ammo is spent and XP granted as after a victory, but there is no loot and there are no
    /// battle pass points. isSurrender just decides between Retreat and Fail for the quests.
    /// </summary>
    public Task<FetchResult<FinishPvpLocationResponseDto>> FailPvpBattle(BattleEnd end, PvpEncounterId encounterId, int difficultyIndex, bool isSurrender)
    {
        if (!end.Battle.End()) return Task.FromResult(new FetchResult<FinishPvpLocationResponseDto>());
        _wasLastBattleWon = false;
        _questEventHandler.BattleEnded(GameMode.PvP, isSurrender ? BattleOutcome.Retreat : BattleOutcome.Fail, false, end.Statistics);
        SpendAmmo(end);
        var answer = Report(callback => _gameEventService.FailPvpLocation(
            end.TakeReport(_questEvents, _trackerProgression, _random.GetSeed(), lootMultiplierPct: end.LootMultiplier), encounterId, difficultyIndex, callback));
        FinishBattle(end.Xp);
        return answer;
    }

    private void SpendAmmo(BattleEnd end)
    {
        int ammoUsed = end.Statistics.GetHumanPlayerAmmoUsed();
        if (ammoUsed > 0) _resourceProgression.ReduceResourceLocally(ResourceType.machinesOfWarAmmo, ammoUsed);
    }

    /// <summary>
    /// A null answer is replaced with an empty response, so that the translator and whoever awaits
    /// the task get an object.
    /// </summary>
    private Task<FetchResult<FinishPvpLocationResponseDto>> Report(Action<EventCallback<FinishPvpLocationResponseDto>> send) =>
        new SingleRequest<FinishPvpLocationResponseDto>().Send(send, answer =>
        {
            answer ??= new();
            PvpServerResponseTranslator.ApplyFinishLocationDto(answer, _pvpProgressionData);
            return answer;
        });

    private void FinishBattle(Dictionary<string, int> unitsXp)
    {
        _battleReconciliationProgression.ClearReconciliationData();
        foreach (var (unitId, xp) in unitsXp) _unitProgression.GrantXpLocally(unitId, xp);
    }

    // Points for the event of a new hero

    public int CalculateScorePoints(int difficultyIndex, int mainUnitsDeadOfPlayer, int enemyPower, ScorePointConfig scorePointConfig) => Math.Max(
        0, GetPowerPoints(enemyPower, scorePointConfig) + (scorePointConfig.pvpScorePointsDifficultyMultiplier - mainUnitsDeadOfPlayer) * (difficultyIndex + 1));

    /// <summary>
    /// Gives the range of points that a victory can bring, for display before the battle; empty if
    /// no hero release event is active.
    /// </summary>
    public List<PossibleReward> GetPossibleRewards(int accumulatedEnemyPower)
    {
        if (!_heroReleaseEventProgression.GetActiveLiveEventComponent(out HeroReleaseEventModuleData? module)) return [];
        var (min, max) = GetScorePointRange(accumulatedEnemyPower, module.scorePointConfig);
        HeroReleaseEventAdditionalLootSourceData source = new()
        {
            DataComponent = module, GameMode = GameMode.PvP, FactionId = _heroReleaseEventProgression.GetFactionId(), MaxScorePoints = max, MinScorePoints = min,
            PowerScorePoints = GetPowerPoints(accumulatedEnemyPower, module.scorePointConfig),
        };
        return [_lootProgression.CalculatePossibleReward($"{ResourceType.scorePoints.ToConfigString()}:{min}-{max}", LootSource.LiveEvent, source, null)];
    }

    private void AddHeroReleaseEventLoot(LootResult loot, int difficultyIndex, int mainUnitsDeadOfPlayer, int enemyPower)
    {
        // Without an active event the loot stays as it is.
        if (!_heroReleaseEventProgression.GetActiveLiveEventComponent(out HeroReleaseEventModuleData? module)) return;
        ScorePointConfig config = module.scorePointConfig;
        var (min, max) = GetScorePointRange(enemyPower, config);
        // AddScorePoints also credits the points to the event, so this must run once per victory.
        loot.Rewards.Add(_heroReleaseEventProgression.AddScorePoints(
            CalculateScorePoints(difficultyIndex, mainUnitsDeadOfPlayer, enemyPower, config), GameMode.PvP, max, min, GetPowerPoints(enemyPower, config), Rarity.Common));
    }

    /// <summary>
    /// The minimum assumes the lowest difficulty and four dead units, the maximum the highest
    /// difficulty and no losses. With 10 power points, a multiplier of 5 and a highest index of 3,
    /// that is 10 + (5 - 4) * 1 = 11 and 10 + (5 - 0) * 4 = 30. CalculateScorePoints raises
    /// negative results to 0.
    /// </summary>
    private (int Min, int Max) GetScorePointRange(int enemyPower, ScorePointConfig config) => (
        CalculateScorePoints(0, MostDeadUnitsOfAVictory, enemyPower, config),
        CalculateScorePoints(_unitProgression.GetMaxDifficultyIndex(), 0, enemyPower, config));

    private int GetPowerPoints(int enemyPower, ScorePointConfig config) => _unitProgression.GetPowerBracket(enemyPower, config.scorePointsEnemyPowerTable);
}
