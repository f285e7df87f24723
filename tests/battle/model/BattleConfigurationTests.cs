/*
 * Checks the configuration of a whole battle: that it survives being written to JSON and read
 * back, and that its helpers for players, team slots, spawn places, boards and environment
 * abilities give the expected answers. Each test builds its own small configuration in object
 * initialisers and shares nothing with the others. Several expectations depend on properties that
 * are left at their defaults.
 */
using KalnCore;
using Newtonsoft.Json.Linq;

namespace KalnBattle.Tests;

public class BattleConfigurationTests
{
    [Fact]
    public void JsonKeepsEverythingButTheStartingActions()
    {
        BattleConfiguration configuration = new()
        {
            GameMode = SyncPvpRuleSet.Heist,
            PredefinedUnits = { new() { Id = (PlayerId)2, Units = { "a:3", new("b", 4, 9) } } },
            UnitModifiers = { ["a"] = [new() { Id = "Attack", Amount = 3 }] },
            UnitSpawningOverTime = { Tiers = { [4] = new() { [(PlayerId)1] = new() { ToSpawn = { new() { UnitId = "c" } } } } } },
            Victory =
            {
                VictoryConditions = { [VictoryConditionType.VictoryPoints] = AmountNeeded.Three },
                VictoryPointSources = { [VictoryPointSourceType.KillEnemyHero] = PointsPerTrigger.Four },
            },
            Board = new() { Tiles = [new() { Tile = [new() { TileId = "t", Elevation = 2 }] }], BossPlatforms = { new() { Direction = 0, Tiles = { new() { Row = 1 } } } } },
            StartingActions = { new EndTurnMessage() },
            Units = { new() { Id = "a", Movement = 0, ActiveAbilityLevel = new(4), Weapons = { new() { DamageProfile = new(DamageProfileType.Flame, 3, [DamageTrait.OnFire]) } } } },
            Utilities = new() { [UtilityConfigCollectionType.Default] = new() { [UtilityType.Heal] = new() { ["weight"] = 3 } } },
            UnitProgression = { HeroProgressionSteps = { new(Rarity.Epic, new(20)) } },
        };
        configuration.Player.Players.Add((PlayerId)1, new() { Name = "x", StartRarity = Rarity.Rare });
        configuration.Abilities.Add(ActiveAbilityType.Taunt, new(AbilityConstantType.range, 2) { Variables = { [AbilityVariableType.dmg] = ["1", "2"] } });
        configuration.Abilities.AddEnvironmentAbility(new(TriggeredAbilityType.EnvFactionSummons, "Vuo"), new());
        configuration.EnvironmentAbilities.EnhancementsEnvironmentAbilities.Add(new() { ConfigId = TriggeredAbilityType.EnhancementHitBoost, Targets = { new() { Target = "a:3", Stack = 2 } } });

        string json = Json.SerializeObject(configuration);
        var read = Json.DeserializeObject<BattleConfiguration>(json, "battle")!;
        // Equal texts only show that what was written survives the reading. A value missing from
        // both texts would go unnoticed, so the asserts below look at single values.
        Assert.Equal(json, Json.SerializeObject(read));
        // An action was added above, so the empty list shows that starting actions do not travel
        // through JSON.
        Assert.Empty(read.StartingActions);
        Assert.Equal((0, 4), (read.Units[0].Movement, read.Units[0].ActiveAbilityLevel.GetValue()));
        Assert.Equal(["1", "2"], read.Abilities.GetActive(ActiveAbilityType.Taunt).Variables[AbilityVariableType.dmg]);
        Assert.NotNull(read.Abilities.EnvironmentAbilities[new(TriggeredAbilityType.EnvFactionSummons, "Vuo")]);
        Assert.Equal("a:3", read.EnvironmentAbilities.EnhancementsEnvironmentAbilities[0].Targets[0].Target.ToString());
        // The condition is written under its enum name but its amount as a number; the cast would
        // fail on the text Three.
        Assert.Equal(3, (int?)JObject.Parse(json)["Victory"]!["VictoryConditions"]!["VictoryPoints"]);
        Assert.Equal(20, read.UnitProgression.GetProgressionConfig(Rarity.Epic)!.Value.MaxAbilityLevel.GetValue());
    }

    [Fact]
    public void AUnitWithoutAListOfWeaponsHasNone() =>
        Assert.Empty(Json.DeserializeObject<BattleConfiguration>("""{"Units":[{"Id":"a","Weapons":null}]}""", "battle")!.Units[0].Weapons);

    /// <summary>
    /// There is no human here, so true settles for an AI player while false gives null. Player 3 is
    /// added first, yet 1 is found, so the order of adding does not decide.
    /// </summary>
    [Fact]
    public void FindsPlayers()
    {
        PlayersConfiguration players = new() { Players = { [(PlayerId)3] = new() { PlayerType = PlayerType.AI }, [(PlayerId)1] = new() { PlayerType = PlayerType.AI } } };
        Assert.Equal((PlayerId)1, players.FindHumanPlayerConfig(true)!.Value.Id);
        Assert.Null(players.FindHumanPlayerConfig(false));
    }

    /// <summary>
    /// The result is the smaller of the limit and the number of spawn points, and null means no
    /// limit: 5 against three places gives 3. Index 1 picks the second set, where the group left at
    /// its default slot counts for the first player of team 1 and the group of team 2 is passed
    /// over.
    /// </summary>
    [Theory]
    [InlineData(null, 3)]
    [InlineData(2, 2)]
    [InlineData(5, 3)]
    public void AsManyFightAsThereArePlaces(int? most, int expected)
    {
        SpawnPointSetConfiguration places = new() { SpawnPointGroups = { new() { TeamWithPlayerIndex = TeamWithPlayerIndex.Team2Player1 }, new() { SpawnPoints = { new(), new(), new() } } } };
        BattleConfiguration configuration = new() { SpawnPointSetIndex = 1, Board = new() { SpawnPointSets = { new(), places } } };
        Assert.Equal(expected, configuration.GetMaxAmountOfUnitsToBring(most, TeamId.Team1_Default, TeamPlayerIndex.Player1));
    }

    [Fact]
    public void SlotsOfTeams()
    {
        // Going through the enum makes a newly declared slot take part in the round trip without a
        // change here.
        foreach (TeamWithPlayerIndex slot in Enum.GetValues<TeamWithPlayerIndex>())
        {
            var (team, index) = slot.Unfold();
            Assert.Equal(slot, team.GetTeamWithPlayerIndex(index));
        }
        // The environment has a single slot, so the player index is dropped and Player2 cannot be
        // recovered by Unfold.
        Assert.Equal(TeamWithPlayerIndex.Team0Player1, TeamId.Environment.GetTeamWithPlayerIndex(TeamPlayerIndex.Player2));
        Assert.Throws<ArgumentOutOfRangeException>(() => ((TeamId)9).GetTeamWithPlayerIndex(0));
    }

    [Fact]
    public void ABoardGivesItsPlainForm()
    {
        BoardConfiguration board = new()
        {
            Id = "b",
            Tiles = [new() { Tile = [new() { TileId = "t" }] }],
            SpawnPointSets = { new(), new() { SpawnPointGroups = { new() }, GameModeTiles = { new() { GameMode = SyncPvpRuleSet.Heist, HillTiles = { new() { Column = 1 } } } } } },
            BossPlatforms = { new() { Tiles = { new(), new() } }, new() { Size = 2, Tiles = { new(), new() } } },
        };
        // Positions off the one-tile board, negative ones included, give null instead of throwing.
        Assert.Equal(["t", null, null, null], new[] { (0, 0), (-1, 0), (1, 0), (0, 1) }.Select(at => board.GetTile(at.Item1, at.Item2)?.TileId));
        Assert.Equal((true, false), (board.HasMachineOfWarPosition(0), board.HasMachineOfWarPosition(1)));
        // The hill tile sets Column to 1 and leaves its row unset, so the arguments are column
        // first, then row.
        Assert.Equal((false, true, false, false), board.SpawnPointSets[1].GetSpecialTilesConfig(SyncPvpRuleSet.Heist).Value!.GetGameModeTileProperties(1, 0));
        Assert.Equal((true, 1), (board.TryGetSpawnpointSetForRuleset(SyncPvpRuleSet.Heist, out var set), set));
        board.SpawnPointSets[1].GameModeTiles.Clear();
        // Tuple elements are evaluated from left to right, so set already holds the -1 of this
        // failed search when it is read.
        Assert.Equal((false, -1), (board.TryGetSpawnpointSetForRuleset(SyncPvpRuleSet.Heist, out set), set));

        BattleConfigBoardConfiguration plain = board.GetBattleConfigVersion();
        // Both platforms have two tiles, but only the one with Size 2 counts as valid. The plain
        // form hands out the board's own platform object, so changing it would change the board,
        // whereas the spawn point groups cleared below are separate lists.
        Assert.Same(board.BossPlatforms[1], Assert.Single(plain.GetValidBossPlatforms()));
        plain.SpawnPointSets[1].SpawnPointGroups.Clear();
        Assert.Single(board.SpawnPointSets[1].SpawnPointGroups);
    }

    /// <summary>
    /// Without abilities the result is null, not an empty list, so callers have to check. Unit ids
    /// are split at commas, and an ability without a unitId constant, like EnvFlakFire here, adds
    /// nothing and does not throw.
    /// </summary>
    [Fact]
    public void UnitsThatEnvironmentAbilitiesBring()
    {
        EnvironmentAbilities abilities = new();
        Assert.Null(abilities.GetExtraEnemyUnits());
        abilities.AbilitiesConfigurations.Add(TriggeredAbilityType.EnvGarrison, new(AbilityConstantType.unitId, "a,b"));
        abilities.AbilitiesConfigurations.Add(TriggeredAbilityType.EnvFlakFire, new());
        abilities.AbilitiesConfigurations.Add(TriggeredAbilityType.EnvFortified, new(AbilityConstantType.unitId, "c"));
        Assert.Equal(["a", "b", "c"], abilities.GetExtraEnemyUnits());
    }
}
