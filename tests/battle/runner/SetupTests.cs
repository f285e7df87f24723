/*
 * Checks how a battle is built from its configuration: which units stand where and with which
 * stats, and how players, tiles and platforms turn out. xUnit makes a new instance for each case,
 * and with it a new _battle, so no case sees what another has configured. A test first changes
 * Configuration or Board and defines its units, and only then asks _battle for a tile, a player or
 * the state. Keep that order, since the answers come from the battle that was built.
 * AddSpawnPoints and Deploy serve the tests that place units in column 0.
 */
namespace KalnBattle.Tests;

/// <summary>From a configuration to a battle that is ready to start.</summary>
public class SetupTests
{
    private readonly Battle _battle = new();
    private BattleConfiguration Configuration => _battle.Configuration;
    private BattleConfigBoardConfiguration Board => Configuration.Board;

    /// <summary>Your spawn points lie in the first column.</summary>
    private SpawnPointSetConfiguration AddSpawnPoints(int count)
    {
        // The column is left at its default, so a count of 3 gives the places 0/0, 0/1 and 0/2.
        // The list is replaced, not extended, so this set is the only one and has index 0.
        var set = new SpawnPointSetConfiguration
        {
            SpawnPointGroups = [new()
            {
                TeamWithPlayerIndex = TeamWithPlayerIndex.Team1Player1,
                SpawnPoints = [.. Enumerable.Range(0, count).Select(row => new SpawnPointConfiguration { Row = row })],
            }],
        };
        Board.SpawnPointSets = [set];
        return set;
    }

    /// <summary>The units in your spawn points, one letter each.</summary>
    private string Deploy(params string?[] units)
    {
        // Defining an id again must keep what was set before: ModifiersLowerStats gives A its
        // armour first, then comes here and still expects stats that derive from it.
        foreach (var id in new[] { "A", "B", "X" }) _battle.Define(id);
        Configuration.PredefinedUnits = [new() { Id = Battle.You, Units = [.. units.Select(id => new PredefinedUnit(id!))] }];
        // Reads column 0 from row 0 upwards and writes a dash for each tile without a unit, so the
        // position of a letter is its row.
        return string.Concat(Enumerable.Range(0, Battle.Size).Select(row => _battle.Tile(0, row).GetUnit(_battle.State)?.GetUnitId() ?? "-"));
    }

    /// <summary>
    /// With three points, the last two of ABABA find no place. The blank in "A B" is an id that
    /// nobody defines, and it still uses up row 1. Of three X the first two are held back by the
    /// modifier of 2, yet rows 0 and 1 stay empty for them, so the third stands in row 2 and A in
    /// row 3.
    /// </summary>
    [Theory]
    [InlineData(3, "ABABA", "ABA------")]
    [InlineData(3, "A B", "A-B------")]
    [InlineData(9, "XXXA", "--XA-----")]
    public void UnitsTakeTheSpawnPointsInTurn(int spawnPoints, string units, string expected)
    {
        AddSpawnPoints(spawnPoints);
        Configuration.UnitModifiers["X"] = [new() { Id = "spawn", ModificationType = UnitModificationType.InitialSpawnAmountDecrease, Amount = 2 }];
        Assert.Equal(expected, Deploy([.. units.Select(id => id.ToString())]));
    }

    [Fact]
    public void PlayersAndUnitsBeginWithWhatIsConfigured()
    {
        AddSpawnPoints(1);
        var player = Configuration.Player.Players[Battle.You];
        (player.MachineOfWarAmmo, player.ReinforcementShield, player.Drafting.DraftingReinforcementCost, player.Drafting.UnitsToDraft, player.AreSpawnPointsTemporary) = (4, 30, 2, ["B"], true);
        // This percentage is the 10 in the shield expected below.
        Configuration.Abilities.Add(TriggeredAbilityType.PowerUp_ReinforcementShield, new AbilityConfiguration(AbilityConstantType.shieldPct, 10));
        _battle.Define("A");
        Configuration.PredefinedUnits = [new() { Id = Battle.You, Units = [new("A", remainingHealth: 70, maxHealth: 150)] }];
        var you = _battle.Player(Battle.You);
        var (component, drafting) = (you.GetComponent<PlayerComponent>(), you.GetComponent<DraftingComponent>());
        Assert.Equal((PlayerType.Human, 4, 30, 2, "B"), (component.Type, component.Ammo, component.InitialReinforcementShield, drafting.DraftingCost, Assert.Single(drafting.Draftings).UnitId));
        // The letters only count the rounds: two here, three in the loop further down.
        foreach (var _ in "ab") _battle.Runner.OperationProcessor.AddReinforcementShield(you, 15);
        // The initial shield of 30 and twice 15 make 60, and 10 percent of that is 6.
        Assert.Equal((6, 10, 60), _battle.Runner.BattleQuery.GetReinforcementShield());
        foreach (var _ in "abc") _battle.Runner.OperationProcessor.AddReinforcementPoint(you);
        _battle.Runner.OperationProcessor.RemoveReinforcementPoint(you, 1);
        // Three points added and one removed leave 2, so the player began with none.
        Assert.Equal(2, drafting.ReinforcementPoints);
        var unit = _battle.Tile(0, 0).GetUnit(_battle.State)!;
        // The values of the predefined unit win over those with which A was defined.
        Assert.Equal((70, 150), (unit.GetStat(StatType.Health, StatPart.Current), unit.GetStat(StatType.Health, StatPart.Maximum)));
        Assert.Equal((you.Id, true), (_battle.Tile(0, 0).GetComponent<TileComponent>().SpawnPointPlayerId, _battle.Tile(0, 0).GetComponent<TileComponent>().IsTemporary));
    }

    [Fact]
    public void AMissingSpawnPointSetLeavesOutTheUnitsAlone()
    {
        AddSpawnPoints(3);
        // Only index 0 exists, so no spawn points are found. The units are left out, but the
        // battle must still come about with its three players.
        Configuration.SpawnPointSetIndex = 1;
        Assert.Equal("---------", Deploy("A"));
        Assert.Equal(3, _battle.State.GetPlayers().Count);
    }

    /// <summary>
    /// Some amounts are percentages and others are subtracted. Armour of 40 less 25 percent is 30,
    /// and critical damage of 60 less 50 percent is 30, but a block chance of 35 less 20 points is
    /// 15. Extra hits may fall below zero. An unknown id leaves the health of 100 as it was.
    /// </summary>
    [Theory]
    [InlineData("hp", 99, StatType.Health, 1)]
    [InlineData("dmg", 15, StatType.Attack, 8)]
    [InlineData("movement", 1, StatType.Movement, 2)]
    [InlineData("fixedArmor", 25, StatType.FixedArmor, 30), InlineData("hits", 1, StatType.ExtraHits, -1), InlineData("blockChance", 20, StatType.BlockChance, 15), InlineData("critDmg", 50, StatType.CriticalDamage, 30)]
    [InlineData("unknown", 50, StatType.Health, 100)]
    public void ModifiersLowerStats(string modifier, int amount, StatType stat, int expected)
    {
        AddSpawnPoints(1);
        _battle.Define("A", unit => (unit.FixedArmor, unit.BlockChance, unit.BlockDamage, unit.CritChance, unit.CritDamage) = (40, 35, 10, 20, 60));
        // The amount is taken off although IsBuff is true. The test of a unit without health
        // leaves the flag unset, and there the stat falls too.
        Configuration.UnitModifiers["A"] = [new() { Id = modifier, Amount = amount, IsBuff = true }];
        Assert.StartsWith("A", Deploy("A"));
        Assert.Equal(expected, _battle.Tile(0, 0).GetUnit(_battle.State)!.GetStat(stat, StatPart.Current));
    }

    /// <summary>
    /// The first two names are the unit's active and its passive ability. The others are neither,
    /// so each brings one warning.
    /// </summary>
    [Theory, InlineData("FragBomb", 0), InlineData("CamoCloak", 0), InlineData("Hurrok", 1), InlineData("nothing", 1)]
    public void ModifiersOfAbilitiesConcernThoseOfTheUnit(string ability, int warnings)
    {
        AddSpawnPoints(1);
        Configuration.Abilities.Add(ActiveAbilityType.FragBomb, new());
        Configuration.Abilities.Add(TriggeredAbilityType.CamoCloak, new());
        _battle.Define("A", unit => (unit.ActiveAbilities, unit.PassiveAbilities) = ([ActiveAbilityType.FragBomb], [TriggeredAbilityType.CamoCloak]));
        Configuration.UnitModifiers["A"] = [new() { Id = ability, ModificationType = UnitModificationType.AbilityVariable, Amount = 15 }];
        Configuration.PredefinedUnits = [new() { Id = Battle.You, Units = [new("A")] }];
        // Fetching the unit first shows that it was really placed, so a count of zero warnings
        // cannot come from a unit that was never set up.
        Assert.NotNull(_battle.Tile(0, 0).GetUnit(_battle.State));
        Assert.Equal(warnings, _battle.Warnings.Count(warning => warning.StartsWith("Unknown unit modifier", StringComparison.Ordinal)));
    }

    [Fact]
    public void AUnitWithoutAnyHealthLeftStaysOut()
    {
        AddSpawnPoints(2);
        Configuration.UnitModifiers["A"] = [new() { Id = "hp", Amount = 100 }];
        // A loses 100 percent of its health and is not placed, but its spawn point is not passed
        // on: B stays in row 1.
        Assert.Equal("-B-------", Deploy("A", "B"));
    }

    [Fact]
    public void PlayersComeFirstAndTilesAfterAllAbilitiesOfTheBattlefield()
    {
        var players = _battle.State.GetPlayers();
        // The exact ids pin the order of creation, so anything new that is created before the
        // players shifts them.
        Assert.Equal([3, 4, 5], players.Select(player => (int)player.Id));
        int firstTile = (int)_battle.Tile(0, 0).Id;
        Assert.All(_battle.State.GetAllWith<OwnerComponent>().Where(entity => !entity.IsTile()), ability => Assert.True((int)ability.Id < firstTile));
    }

    [Fact]
    public void TilesAreLinkedWhereBothAreOpen()
    {
        // The last argument lists the open sides. North leads to the higher row, from 4/4 to 4/5.
        Configuration.Tiles.Add(new("Wall", [], WalkableType.Walkable, [Edge.North]));
        Board.Tiles[4].Tile[4].TileId = "Wall";
        Board.Tiles[2].Tile[2].ForceUnplayable = true;
        Board.Tiles[1].Tile[1].TileId = "unknown";
        // No tile called "unknown" is configured, so this board is expected to report errors while
        // the rest of it is still built.
        _battle.ExpectErrors = true;

        Assert.Equal(["4/5"], Neighbours(4, 4));
        Assert.Contains("4/4", Neighbours(4, 5));
        // The tile at 4/3 is open towards the wall, but the wall is closed on that side, and a
        // link needs both.
        Assert.DoesNotContain("4/4", Neighbours(4, 3));
        Assert.Equal(6, Neighbours(6, 6).Length);
        Assert.Null(_battle.State.GetTileAt(2, 2));
        Assert.Null(_battle.State.GetTileAt(1, 1));
        Assert.DoesNotContain("2/2", Neighbours(2, 3));
    }

    /// <summary>
    /// Gives places as column/row, in the order in which the tile holds its links.
    /// </summary>
    private string[] Neighbours(int column, int row) =>
        [.. _battle.State.Get(_battle.Tile(column, row).GetComponent<ConnectivityComponent>().NeighbourIds).Select(tile => tile.TileToPosition().ToString())];

    /// <summary>
    /// Each step turns a side by one sixth clockwise, so five steps equal one step back: North
    /// becomes North_West and South_East becomes North_East. The order of the list is compared too.
    /// </summary>
    [Theory]
    [InlineData(0, new[] { Edge.North, Edge.South_East })]
    [InlineData(5, new[] { Edge.North_West, Edge.North_East })]
    public void RotationTurnsTheOpenSides(int rotation, Edge[] expected)
    {
        Configuration.Tiles.Add(new("Wall", [], WalkableType.Walkable, [Edge.North, Edge.South_East]));
        Board.Tiles[4].Tile[4] = new() { TileId = "Wall", Rotation = rotation };
        Assert.Equal(expected, _battle.Tile(4, 4).GetComponent<TileComponent>().Edges);
    }

    [Fact]
    public void ATrenchLiesLower()
    {
        Configuration.Tiles.Add(new("Trench", [], WalkableType.Walkable, []));
        Board.Tiles[4].Tile[4] = new() { TileId = "Trench", Elevation = 1 };
        // The board asks for elevation 1, and the trench ends up one lower.
        Assert.Equal(0, _battle.Tile(4, 4).GetTileElevation());
    }

    [Fact]
    public void ABossStandsOnItsPlatform()
    {
        _battle.Define("Boss", unit => unit.Health = 1000);
        // Only the platform marked as initial position is used, though it is second in the list.
        // The tile of the other one stays ordinary.
        Board.BossPlatforms = [
            new() { Tiles = [new() { Column = 1, Row = 1 }] },
            new() { Tiles = [new() { Column = 4, Row = 4 }, new() { Column = 4, Row = 5 }, new() { Column = 5, Row = 4 }], InitialSpawnPosition = true },
        ];
        Configuration.BossUnit = new() { Id = Battle.Foe, UnitId = "Boss", RemainingHealth = 500, Modifiers = [new() { Id = "dmg", Amount = 20 }] };
        var boss = _battle.Tile(4, 4).GetUnit(_battle.State)!;
        Assert.True(boss.IsBoss());
        Assert.Equal(3, boss.GetTiles(_battle.State).Count);
        // The initial health is the remaining 500 and not the 1000 of the definition.
        Assert.Equal((500, 500, 8), (boss.GetStat(StatType.Health, StatPart.Current), boss.GetStat(StatType.Health, StatPart.Initial), boss.GetStat(StatType.Attack, StatPart.Current)));
        Assert.True(_battle.Tile(5, 4).GetComponent<TileComponent>().IsBossPlatform);
        Assert.False(_battle.Tile(1, 1).GetComponent<TileComponent>().IsBossPlatform);
    }

    /// <summary>Units still to come count too; objects that one steps on do not.</summary>
    [Theory]
    [InlineData(new int[0], new int[0], null)]
    [InlineData(new[] { 10, 11 }, new int[0], 10)]
    [InlineData(new[] { 10 }, new[] { 20 }, 15)]
    public void APlayersLevelIsTheAverageOfItsUnits(int[] levels, int[] coming, int? expected)
    {
        foreach (int level in levels.Concat(coming)) _battle.Define($"L{level}", unit => unit.Level = level);
        // Its level of 90 would spoil each average if it counted. In the first case it is the only
        // unit, and the level is null.
        _battle.Define("Mine", unit => (unit.Level, unit.Traits) = (90, [UnitTrait.Steppable]));
        AddSpawnPoints(9);
        Configuration.PredefinedUnits = [new() { Id = Battle.You, Units = [.. levels.Select(level => new PredefinedUnit($"L{level}")), "Mine"] }];
        Configuration.UnitSpawningOverTime.Tiers[3] = new() { { Battle.You, new() { ToSpawn = [.. coming.Select(level => new UnitSpawningOverTimeConfiguration.UnitToSpawn { UnitId = $"L{level}" })] } } };
        // An average of 10.5 is expected as 10, and 10 on the board with 20 still to come gives
        // 15.
        Assert.Equal(expected, _battle.Player(Battle.You).GetComponent<PlayerComponent>().AverageUnitLevel);
    }

    /// <summary>Such as a message of another player that was on its way.</summary>
    [Fact]
    public void WhatComesAfterABattleWasLetGoChangesNothing()
    {
        Battle battle = new();
        battle.Add(Battle.You, 4, 4);
        battle.Add(Battle.Foe, 4, 5);
        // The runner is kept in a variable because the late message must reach the very one that
        // was cleared. Applying it must neither throw nor fill the state again.
        var runner = battle.Start().Runner;
        runner.Clear();
        runner.Apply(new EndTurnMessage());
        Assert.True(runner.Match.GetState().IsEmpty());
    }
}
