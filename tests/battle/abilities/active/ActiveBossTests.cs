/*
 * Plays short battles with a boss that covers several tiles and checks where its abilities aim,
 * whom they hit and what they still do once the round ends. Each test sets the ability's numbers,
 * places the boss through AddBoss and the other units through Battle.Add, and only then starts the
 * battle. The boss comes from the configuration, so the tests look up its entity on its centre
 * tile after the start. Expected health rests on units that begin with 100.
 */
namespace KalnBattle.Tests;

/// <summary>Abilities of bosses that stand on three or seven tiles.</summary>
public class ActiveBossTests : AbilityBench
{
    /// <summary>The tile and, for seven, those around it; for three, the next two above it.</summary>
    private static BossPlatform Platform(int column, int row, int size)
    {
        // Columns are staggered, so the rows of the side neighbours depend on whether the column
        // is even: for 4/4 they are 4 and 5, for 5/4 they are 3 and 4.
        int low = column % 2 == 0 ? row : row - 1; // the lower neighbours at the sides
        (int, int)[] tiles = size == 3
            ? [(column, row), (column, row + 1), (column + 1, low + 1)]
            : [(column, row), (column, row - 1), (column + 1, low), (column + 1, low + 1), (column, row + 1), (column - 1, low + 1), (column - 1, low)];
        // The centre comes first in the list; the driving tests expect it to be the boss's main
        // tile.
        return new() { Size = size, Tiles = [.. tiles.Select(tile => new BattleConfigPosition { Column = tile.Item1, Row = tile.Item2 })] };
    }

    /// <summary>
    /// Must run before Battle.Start, as it only edits the configuration: a unit type, a platform
    /// and the boss unit that names the type by its id.
    /// </summary>
    private Piece AddBoss(ActiveAbilityType ability, int size, int row = 4, TriggeredAbilityType? passive = null)
    {
        Battle.Define("Boss", boss =>
        {
            boss.ActiveAbilities.Add(ability);
            if (passive is { } type) boss.PassiveAbilities.Add(type);
        });
        var platform = Platform(4, row, size);
        platform.InitialSpawnPosition = true;
        // Goes to the front, so that a platform which a test adds later follows it in the list.
        Battle.Configuration.Board.BossPlatforms.Insert(0, platform);
        Battle.Configuration.BossUnit = new() { Id = Battle.You, UnitId = "Boss" };
        return new Piece(Battle, 4, row);
    }

    /// <param name="count">On how many tiles it can aim.</param>
    [Theory]
    [InlineData(ActiveAbilityType.TheLantern, 7, 6)]
    [InlineData(ActiveAbilityType.TheWailingDoomStrikes, 7, 6)]
    [InlineData(ActiveAbilityType.TheWailingDoomSweeps, 7, 6)]
    [InlineData(ActiveAbilityType.NeedsMorePokka, 3, 1)] // where an enemy is
    public void TheyAimStraightAhead(ActiveAbilityType ability, int size, int count)
    {
        Configure(ability, "range 3");
        AddBoss(ability, size);
        // Stands exactly 3 tiles from 4/5, which belongs to either boss; from the centre 4/4 it
        // would be 4.
        Battle.Add(Battle.Foe, 4, 8);
        Battle.Start();
        var boss = Battle.Tile(4, 4).GetUnit(Battle.State)!;
        Assert.Equal(count, Battle.Runner.BattleQuery.GetValidTargets(boss, boss.GetUnitPosition(Battle.State), ability).AllTargets.Count);
    }

    [Theory]
    [InlineData(ActiveAbilityType.TheWailingDoomStrikes, 92, 92, 100)]
    [InlineData(ActiveAbilityType.TheWailingDoomSweeps, 92, 92, 92)]
    public void TheyBurnAnArea(ActiveAbilityType ability, int ahead, int behind, int beside)
    {
        Configure(ability, "minDmg 4 6, maxDmg 4 6, nrOfHits 2");
        // Keeps burning tiles from taking health, so that only the blows count.
        Configure(TriggeredAbilityType.EnvFireTileDamage, "hpPct 0");
        AddBoss(ability, 7, row: 2);
        // The boss reaches up to 4/3, so near is right ahead of it, far is one tile behind near,
        // and side touches 4/4 from the next column. Two hits of 4 take 8, hence 92.
        Piece near = Battle.Add(Battle.Foe, 4, 4), far = Battle.Add(Battle.Foe, 4, 5), side = Battle.Add(Battle.Foe, 3, 5);
        Battle.Start();
        var boss = Battle.Tile(4, 2).GetUnit(Battle.State)!;
        Battle.Apply(new ActiveAbilityMessage(boss.Id, Battle.Tile(4, 4).Id, ability, skipFlags: false));
        Assert.Equal((ahead, behind, beside), (near.Health, far.Health, side.Health));
        Assert.True(Battle.Tile(4, 4).HasEffect(Battle.State, EffectType.Fire, onlyActive: false));
    }

    [Theory]
    [InlineData(ActiveAbilityType.NeedsMorePokka, 3, 5, 6, 16)]
    [InlineData(ActiveAbilityType.TheLantern, 7, 4, 7, 8)]
    [InlineData(ActiveAbilityType.TheWailingDoomStrikes, 7, 4, 6, 8)]
    [InlineData(ActiveAbilityType.TheWailingDoomSweeps, 7, 4, 6, 8)]
    public void TheyStrikeAgainLater(ActiveAbilityType ability, int size, int column, int row, int damage)
    {
        Configure(ability, "minDmg 4 6, maxDmg 4 6, minDmg_2 4 6, maxDmg_2 4 6, nrOfHits 2, nrOfHits_2 2, hitsReductionPct 0, range 3, damageProfile Physical");
        Configure(TriggeredAbilityType.EnvFireTileDamage, "hpPct 0");
        AddBoss(ability, size);
        var enemy = Battle.Add(Battle.Foe, column, row);
        Battle.Start();
        var boss = Battle.Tile(4, 4).GetUnit(Battle.State)!;
        Battle.Apply(new ActiveAbilityMessage(boss.Id, Battle.Tile(column, row).Id, ability, skipFlags: false));
        // Taken after the first strike, so that the difference is only what the end of the round
        // adds: 2 hits of 4 make 8, and NeedsMorePokka takes twice that.
        int health = enemy.Health;
        Battle.EndRound();
        Assert.Equal(health - damage, enemy.Health);
    }

    [Fact]
    public void ABossDrivesOverWhatIsInItsWay()
    {
        const ActiveAbilityType drive = ActiveAbilityType.ArmouredMight_Move;
        Configure(TriggeredAbilityType.ArmouredMight, "minDmg 4, maxDmg 4, nrOfHits 2, damageProfile Physical");
        AddBoss(drive, 7, row: 2, TriggeredAbilityType.ArmouredMight);
        // Touches the first platform without sharing a tile with it, and includes 4/4, where the
        // enemy stands.
        Battle.Configuration.Board.BossPlatforms.Add(Platform(4, 5, 7));
        var enemy = Battle.Add(Battle.Foe, 4, 4);
        Battle.Start();
        var boss = Battle.Tile(4, 2).GetUnit(Battle.State)!;
        Assert.Equal(Edge.North, boss.GetComponent<UnitComponent>().CurrentRotation);
        Battle.Apply(new ActiveAbilityMessage(boss.Id, boss.Id, drive, skipFlags: false));
        Assert.Equal((Battle.Tile(4, 5), 7), (boss.GetMainTile(Battle.State)!, boss.GetTiles(Battle.State).Count));
        Assert.True(enemy.Health < 100);
        Assert.DoesNotContain(enemy.Entity.GetMainTile(Battle.State), boss.GetTiles(Battle.State));
        // The next platform lies behind it.
        Battle.EndRound();
        // The other platform is now at the boss's back, so this use turns it round and leaves it
        // on 4/5.
        Battle.Apply(new ActiveAbilityMessage(boss.Id, boss.Id, drive, skipFlags: false));
        Assert.Equal((Battle.Tile(4, 5), Edge.South), (boss.GetMainTile(Battle.State)!, boss.GetComponent<UnitComponent>().CurrentRotation));
    }

    /// <summary>It drives from 4/2 to 4/5, and stands on the tiles around both.</summary>
    [Theory]
    [InlineData("4/4", true, UnitTrait.Hero, "84 6/5")] // hit and pushed twice
    [InlineData("5/6", true, UnitTrait.Hero, "92 6/6")]
    [InlineData("3/5", true, UnitTrait.Hero, "92 2/5")]
    [InlineData("4/8", true, UnitTrait.Hero, "100 4/8")]
    [InlineData("4/4", false, UnitTrait.Hero, "100 6/5")]
    [InlineData("4/4", true, UnitTrait.Summon, "dead")]
    [InlineData("4/4", true, UnitTrait.Immovable, "dead")]
    [InlineData("4/4", true, UnitTrait.Steppable, "dead")]
    public void WhoeverIsInTheWayOfABossIsHitAndPushedAside(string place, bool isEnemy, UnitTrait trait, string expected)
    {
        const ActiveAbilityType drive = ActiveAbilityType.ArmouredMight_Move;
        Configure(TriggeredAbilityType.ArmouredMight, "minDmg 4, maxDmg 4, nrOfHits 2, damageProfile Physical");
        AddBoss(drive, 7, row: 2, TriggeredAbilityType.ArmouredMight);
        Battle.Configuration.Board.BossPlatforms.Add(Platform(4, 5, 7));
        // Reads one digit each, so column and row must stay below 10.
        var unit = Battle.Add(isEnemy ? Battle.Foe : Battle.You, place[0] - '0', place[2] - '0', With(trait));
        // Leaves the other side a unit where the tested one is a friend or dies.
        Battle.Add(Battle.Foe, 8, 8);
        Battle.Start();
        var boss = Battle.Tile(4, 2).GetUnit(Battle.State)!;
        Battle.Apply(new ActiveAbilityMessage(boss.Id, boss.Id, drive, skipFlags: false));
        Assert.Equal((Battle.Tile(4, 5), 7), (boss.GetMainTile(Battle.State)!, boss.GetTiles(Battle.State).Count));
        // One contact costs 2 hits of 4, so 92 means one and 84 means two. A friend is moved
        // without loss, while summons, immovable and steppable units die instead of being moved.
        Assert.Equal(expected, unit.IsAlive ? $"{unit.Health} {unit.Place}" : "dead");
    }
}
