/*
 * Builds battles for the rule sets of synchronous PvP. GetRulesetConfig picks the builder by the
 * type of the rule set's configuration. Draft and infested battles are boosts battles with more to
 * them: their methods first rearrange the list of players, call GetBoostsConfig, and then complete
 * the result. Both change the caller's list in place, so a list should serve for one build only.
 * The GameMode set here is what BuildReplayConfig later goes by when it restores the power-up
 * points.
 */
using KalnBattle;

namespace KalnMeta;

public partial class BattleConfigBuilder
{
    /// <summary>
    /// Number of units in a full lineup, from which GetDraftConfig works out how many stand on the
    /// board at the start.
    /// </summary>
    private const int LineupSize = 5;

    /// <summary>
    /// playerIdGen matters to the infested rules alone, which add two players. The enemy's machine
    /// is passed as null and the AI's input is not randomized in any of the cases. A new rule set
    /// needs a case here, or the call throws.
    /// </summary>
    public BattleConfiguration GetRulesetConfig(
        IRulesetBattleConfig rulesetBattleConfig, List<PreGamePlayerConfig> players, PlayerIdGenerator playerIdGen, Func<string, IUnitModel> getEnemyUnit,
        List<IUnitModel>? overrideMainPlayerUnits, IUnitModel? overrideMainPlayerMachineOfWarUnit, EnvironmentAbilities? environmentAbilities) =>
        rulesetBattleConfig switch
        {
            BoostsRulesetBattleConfig boosts => GetBoostsConfig(
                boosts, players, getEnemyUnit, overrideMainPlayerUnits, overrideMainPlayerMachineOfWarUnit, null, SyncPvpRuleSet.Boosts, null, false, environmentAbilities),
            TerritoriesRulesetBattleConfig territories => GetTerritoriesConfig(
                territories, players, getEnemyUnit, overrideMainPlayerUnits, overrideMainPlayerMachineOfWarUnit, null, false, environmentAbilities),
            DraftRulesetBattleConfig draft => GetDraftConfig(
                draft, players, getEnemyUnit, overrideMainPlayerUnits, overrideMainPlayerMachineOfWarUnit, null, environmentAbilities),
            InfestedRulesetBattleConfig infested => GetInfestedConfig(
                infested, players, playerIdGen, getEnemyUnit, overrideMainPlayerUnits, overrideMainPlayerMachineOfWarUnit, null, environmentAbilities),
            _ => throw new ArgumentOutOfRangeException(nameof(rulesetBattleConfig)),
        };

    /// <summary>
    /// Does not go through GetBoostsConfig, so the battle gets no power-ups, no loss condition from
    /// here and no environment lineup.
    /// </summary>
    public BattleConfiguration GetTerritoriesConfig(
        TerritoriesRulesetBattleConfig rulesetBattleConfig, List<PreGamePlayerConfig> players, Func<string, IUnitModel> getEnemyUnit,
        List<IUnitModel>? overrideMainPlayerUnits, IUnitModel? overrideMainPlayerMachineOfWarUnit, IUnitModel? overrideMainEnemyMachineOfWarUnit,
        bool randomizeAiInput, EnvironmentAbilities? environmentAbilities)
    {
        BattleConfiguration configuration = GetLevelConfigWithRealUnits(
            new(
                nameof(SyncPvpRuleSet.Territories), rulesetBattleConfig.BoardId, rulesetBattleConfig.SpawnPointSetIndex, players, randomizeAiInput,
                environmentAbilities: environmentAbilities),
            id => CreateEnemy(getEnemyUnit(id), id), overrideMainPlayerUnits, null, overrideMainPlayerMachineOfWarUnit, overrideMainEnemyMachineOfWarUnit);
        // Points come from two sources at one point per trigger, so two killed heroes and three
        // triggers from held tiles make the five that are needed.
        configuration.Victory.VictoryConditions.Add(VictoryConditionType.VictoryPoints, AmountNeeded.Five);
        configuration.Victory.VictoryPointSources.Add(VictoryPointSourceType.KillEnemyHero, PointsPerTrigger.One);
        configuration.Victory.VictoryPointSources.Add(VictoryPointSourceType.OwnTerritoryTile, PointsPerTrigger.One);
        configuration.GameMode = SyncPvpRuleSet.Territories;
        return configuration;
    }

    /// <param name="lastWave">The round in which the last units arrive.</param>
    public BattleConfiguration GetBoostsConfig(
        IRulesetBattleConfig rulesetBattleConfig, List<PreGamePlayerConfig> players, Func<string, IUnitModel> getEnemyUnit,
        List<IUnitModel>? overrideMainPlayerUnits, IUnitModel? overrideMainPlayerMachineOfWarUnit, IUnitModel? overrideEnemyPlayerMachineOfWarUnit,
        SyncPvpRuleSet ruleSet, List<string>? extraEnemyUnits, bool randomizeAiInput, EnvironmentAbilities? environmentAbilities, int lastWave = 0)
    {
        // The power-ups are read before the configuration is built, because their ids have to be
        // among the extra enemies to get unit configurations. The board id must be a known one,
        // since GetPowerUps reads the board at once.
        List<PredefinedPowerUpUnitAtPosition> powerUps = GetPowerUps(GetBoardConfig(rulesetBattleConfig.BoardId)!, rulesetBattleConfig.SpawnPointSetIndex, ruleSet);
        // Keeps the order of the power-ups, and repeated ids too, so that each unit in the list
        // matches the spawn point with the same index.
        List<string> powerUpIds = powerUps.ConvertAll(unit => unit.UnitId);
        BattleConfiguration configuration = GetLevelConfigWithRealUnits(
            new(
                ruleSet.ToString(), rulesetBattleConfig.BoardId, rulesetBattleConfig.SpawnPointSetIndex, players, randomizeAiInput,
                environmentAbilities: environmentAbilities) { lastWave = lastWave },
            id => CreateEnemy(getEnemyUnit(id), id), overrideMainPlayerUnits, null, overrideMainPlayerMachineOfWarUnit, overrideEnemyPlayerMachineOfWarUnit,
            [.. extraEnemyUnits ?? [], .. powerUpIds]);
        // Puts the points at the front of the environment's group in the order of powerUps. The
        // units are listed in the same order below: with two power-ups, units 0 and 1 belong to
        // points 0 and 1.
        AddPowerUpSpawnpointGroup(configuration, powerUps);
        // The configuration must hold a player of the Environment team by now, though the caller
        // does not pass one for it; without such a player this throws.
        PlayerId environment = configuration.Player.FindPlayerConfigByTeam(TeamId.Environment)!.Value.Id;
        configuration.PredefinedUnits.Insert(0, new() { Id = environment, Units = powerUpIds.ConvertAll(id => new PredefinedUnit(id)) });
        configuration.Victory.LossConditions.Add(LossConditionType.PlayersHasNoMainUnitsLeft);
        // Five points win here as in territories, but killing heroes is the one source added.
        configuration.Victory.VictoryConditions.Add(VictoryConditionType.VictoryPoints, AmountNeeded.Five);
        configuration.Victory.VictoryPointSources.Add(VictoryPointSourceType.KillEnemyHero, PointsPerTrigger.One);
        // Taken from the parameter, so that draft and infested battles keep their own mode and are
        // not recorded as plain boosts.
        configuration.GameMode = ruleSet;
        return configuration;
    }

    /// <summary>
    /// Splits each lineup in two: the first units are left to be drafted during the battle, the
    /// rest stand on the board from the start.
    /// </summary>
    public BattleConfiguration GetDraftConfig(
        DraftRulesetBattleConfig rulesetBattleConfig, List<PreGamePlayerConfig> players, Func<string, IUnitModel> getEnemyUnit,
        List<IUnitModel>? overrideMainPlayerUnits, IUnitModel? overrideMainPlayerMachineOfWarUnit, IUnitModel? overrideEnemyPlayerMachineOfWarUnit,
        EnvironmentAbilities? environmentAbilities)
    {
        // Each draft turn of player 1 stands for one unit that is not yet deployed. Three turns
        // leave 5 - 3 = 2 units on the board, and the same number is used for both players.
        int deployed = LineupSize - rulesetBattleConfig.Player1DraftTurns.Count;
        for (int i = 0; i < players.Count; i++)
        {
            PreGamePlayerConfig player = players[i];
            // With 2 deployed, a lineup of 5 has 3 units to draft. A lineup of 1 would give -1,
            // which becomes 0, so its single unit is deployed.
            int drafted = Math.Max(0, player.PredefinedUnits.Count - deployed);
            // Must run before the lineup is shortened on the next line, since it reads the units
            // from the front. These entries may not be null, because their ids are taken without a
            // check.
            player.PlayerConfiguration.Drafting.UnitsToDraft = [.. player.PredefinedUnits.Take(drafted).Select(unit => unit!.UnitId)];
            player.PredefinedUnits = [.. player.PredefinedUnits.Skip(drafted)];
            players[i] = player;
        }
        BattleConfiguration configuration = GetBoostsConfig(
            rulesetBattleConfig, players, getEnemyUnit, overrideMainPlayerUnits, overrideMainPlayerMachineOfWarUnit, overrideEnemyPlayerMachineOfWarUnit,
            SyncPvpRuleSet.Draft, null, false, environmentAbilities);
        // The draft turns go by turn order and not by the position in the list of players, where
        // each device puts its own player first. They can be set only now, as the order is read
        // from the finished configuration.
        configuration.Player.Players[configuration.Player.TurnOrder[0]].Drafting.DraftInTurns = rulesetBattleConfig.Player1DraftTurns;
        configuration.Player.Players[configuration.Player.TurnOrder[1]].Drafting.DraftInTurns = rulesetBattleConfig.Player2DraftTurns;
        return configuration;
    }

    /// <summary>
    /// Adds two AI armies that arrive in waves. Both devices have to run these steps in the same
    /// order, because the armies' ids come from the shared generator.
    /// </summary>
    public BattleConfiguration GetInfestedConfig(
        InfestedRulesetBattleConfig rulesetBattleConfig, List<PreGamePlayerConfig> players, PlayerIdGenerator playerIdGen, Func<string, IUnitModel> getEnemyUnit,
        List<IUnitModel>? overrideMainPlayerUnits, IUnitModel? overrideMainPlayerMachineOfWarUnit, IUnitModel? overrideEnemyPlayerMachineOfWarUnit,
        EnvironmentAbilities? environmentAbilities)
    {
        // An army moves after each of the two players, so the second player is third in the order.
        int second = players.FindIndex(player => player.TurnOrderIndex == PreGameTurnOrderIndex.Second);
        // The list must contain a player with turn order Second, otherwise the index is -1 and
        // this throws. Afterwards the order is first player, army, second player, army2.
        players[second] = players[second] with { TurnOrderIndex = PreGameTurnOrderIndex.Third };
        // The first army draws its id before the second one does, so the ids are the same on both
        // devices.
        PreGamePlayerConfig army = CreateArmy("player3", PreGameTurnOrderIndex.Second), army2 = CreateArmy("player4", PreGameTurnOrderIndex.Fourth);
        players.AddRange([army, army2]);
        // The waves are keyed by player id, so the armies have to exist first. The enemies
        // returned are passed on as extra units, as the armies' own lineups are empty.
        var (spawning, enemies) = GetUnitsSpawningOverTime(rulesetBattleConfig.BattleSetConfig, army.PlayerId, army2.PlayerId);
        // Makes the position of a unit in its wave count, which is why GetUnitsToSpawn keeps empty
        // entries.
        spawning.UseSpawnPointFromUnitIndex = true;
        // The last wave is worked out from the waves and handed over now, while the waves
        // themselves are attached once the configuration exists.
        BattleConfiguration configuration = GetBoostsConfig(
            rulesetBattleConfig, players, getEnemyUnit, overrideMainPlayerUnits, overrideMainPlayerMachineOfWarUnit, overrideEnemyPlayerMachineOfWarUnit,
            SyncPvpRuleSet.Boosts_Infested, enemies, false, environmentAbilities, GetLastWave(spawning));
        configuration.UnitSpawningOverTime = spawning;
        return configuration;

        // Both armies are on Team3 and begin without units. Their spawn points are marked as
        // temporary.
        PreGamePlayerConfig CreateArmy(string name, PreGameTurnOrderIndex turnOrder) => new(
            playerIdGen, new() { Name = name, PlayerType = PlayerType.AI, TeamId = TeamId.Team3, AreSpawnPointsTemporary = true }, turnOrder, [], loadUnitsFromConfig: true);
    }
}
