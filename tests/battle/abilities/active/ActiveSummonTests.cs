/*
 * Plays out abilities that put units on the board, move them or turn them against their side, then
 * checks where everyone stands and how much health is left. A test first hands the ability its
 * numbers as text through Configure, then places the pieces, uses the ability through Battle and
 * reads the result from the battle state. Rats finds the summoned units by their unit id, so a
 * summoning test must define "Rat" and name it in its numbers. Expected values build on pieces
 * that start with 100 health and 10 damage.
 */
namespace KalnBattle.Tests;

/// <summary>How many units active abilities bring, and where.</summary>
public class ActiveSummonTests : AbilityBench
{
    /// <summary>
    /// Where two values follow a name, they belong to two levels; the tests here play the first,
    /// hence a maximum health of 30. The plain unitId is left out because a test appends its own,
    /// which may be "Decoy".
    /// </summary>
    private const string Summons = "unitId_2 Rat, unitToSpawn Rat, summonHp 30 50, summonHp_2 30 50, damageProfile Physical, minDmg 1 1, maxDmg 1 1, nrOfHits 1";

    /// <param name="target">A tile as "column/row", else the caster or the enemy.</param>
    /// <param name="count">How many units there are after the first use.</param>
    /// <param name="distance">How far from the caster the farthest of them is.</param>
    [Theory]
    [InlineData(ActiveAbilityType.AberrantHypermorph, "", "4/3", 1, 1)]
    [InlineData(ActiveAbilityType.BreathOfSilence, "nrOfSummons 3, range 1", "", 3, 1)]
    [InlineData(ActiveAbilityType.CultDemagogue, "range 5, range_2 1, nrOfSummons 3 4", "", 2, 3)]
    [InlineData(ActiveAbilityType.DeathFromAbove, "", "", 1, 2)]
    [InlineData(ActiveAbilityType.Incursion, "range 4, maxSummons 3 4", "", 3, 3)]
    [InlineData(ActiveAbilityType.MasterOfTheTutelaries, "", "4/3", 1, 1)]
    [InlineData(ActiveAbilityType.ResurrectionOrb, "", "", 1, 1)]
    public void Summon(ActiveAbilityType ability, string numbers, string target, int count, int distance)
    {
        // Half of the decoys turn into rats.
        Configure(ability, $"{Summons}, {numbers}, unitId {(ability == ActiveAbilityType.CultDemagogue ? "Decoy" : "Rat")}");
        Battle.Define("Rat", rat => rat.Damage = 1).Define("Decoy", decoy => decoy.Traits.Add(UnitTrait.Steppable));
        var unit = Battle.Add(Battle.You, 4, 4, With(ability));
        // Two rows away for these two abilities, which leaves a free tile between caster and
        // enemy; adjacent for the others.
        var enemy = Battle.Add(Battle.Foe, 4, ability is ActiveAbilityType.CultDemagogue or ActiveAbilityType.Incursion ? 6 : 5);
        Battle.Start();
        var query = Battle.Runner.BattleQuery;
        var options = query.GetAbilityTargetingOptions(ability);
        // Reads one digit on either side of the slash, so "4/3" is column 4, row 3, and
        // coordinates above 9 won't work.
        var aimedAt = target.Length > 0 ? Battle.Tile(target[0] - '0', target[2] - '0') : options.IsSelfCasting ? unit.Entity : enemy.Entity;
        Battle.Use(unit, ability, aimedAt);
        Assert.Equal(count, Rats().Count);
        // The lower bound of 1 rules out a rat on the caster's own tile. The count checked before
        // is at least 1, so this can't pass on an empty list.
        Assert.All(Rats(), rat => Assert.InRange(query.GetMinDistance(rat.GetTiles(Battle.State), unit.Entity.GetTiles(Battle.State)), 1, distance));
        Assert.Contains(Rats(), rat => rat.GetStat(StatType.Health, StatPart.Maximum) == 30);
        Assert.All(Rats(), rat => Assert.True(rat.IsFriend(unit.Entity, Battle.State)));
    }

    private List<IEntity> Rats() => DSL.AllAliveUnits().Select().FindAll(unit => unit.GetUnitId() == "Rat");

    /// <summary>
    /// The first use lays two rats. The second finds as many as the numbers ask for, and afterwards
    /// no rat is left alive.
    /// </summary>
    [Fact]
    public void MinesAreLaidUntilThereAreEnough()
    {
        Configure(ActiveAbilityType.BioMinefield, $"{Summons}, unitId Rat, nrOfSummons 2, nrOfSummons_2 2");
        Battle.Define("Rat", rat => rat.Damage = 1);
        var unit = Battle.Add(Battle.You, 4, 1, With(ActiveAbilityType.BioMinefield));
        var enemy = Battle.Add(Battle.Foe, 4, 5);
        Battle.Use(unit, ActiveAbilityType.BioMinefield, enemy);
        Assert.Equal(2, Rats().Count);
        Battle.EndRound();
        Battle.Use(unit, ActiveAbilityType.BioMinefield, enemy);
        Assert.Empty(Rats());
    }

    [Fact]
    public void AUnitBurrowsAndComesUpBesideAnEnemy()
    {
        Configure(ActiveAbilityType.Burrowers, "range 1");
        var unit = Battle.Add(Battle.You, 0, 0, With(ActiveAbilityType.Burrowers, ActiveAbilityType.Burrowers_Appear));
        var enemy = Battle.Add(Battle.Foe, 6, 6);
        Battle.Use(unit, ActiveAbilityType.Burrowers, unit);
        // While burrowed the unit occupies no tile, so code that asks for its position must cope
        // with an empty list.
        Assert.Empty(unit.Entity.GetTiles(Battle.State));
        Battle.EndRound();
        Battle.Use(unit, ActiveAbilityType.Burrowers_Appear, unit);
        // It went down at 0/0 and the enemy is at 6/6, so adjacency proves that it moved although
        // it aimed at itself. Coming up also costs the enemy 10: 100 - 10 = 90.
        Assert.True(Battle.Runner.BattleQuery.AreEntitiesAdjacent(unit.Entity, enemy.Entity));
        Assert.Equal(90, enemy.Health);
    }

    [Fact]
    public void ThePushedMakeRoom()
    {
        Configure(ActiveAbilityType.ItItches, $"{Summons}, unitId Rat");
        Battle.Define("Rat", rat => rat.Damage = 1);
        var unit = Battle.Add(Battle.You, 4, 4, With(ActiveAbilityType.ItItches));
        Piece enemy = Battle.Add(Battle.Foe, 4, 5), other = Battle.Add(Battle.Foe, 5, 5);
        Battle.Use(unit, ActiveAbilityType.ItItches, Battle.Tile(4, 5));
        // Aiming at 4/5 also moves the neighbour at 5/5. Both go one row away from the caster, and
        // the rats fill the tiles they left. The list comparison depends on order, column 4 first.
        Assert.Equal(("4/6", "5/6"), (enemy.Place, other.Place));
        Assert.Equal(["4/5", "5/5"], Rats().ConvertAll(rat => rat.GetMainTile(Battle.State)!.TileToPosition().ToString()!));
    }

    [Fact]
    public void ThePossessedFightTheirFriends()
    {
        Configure(ActiveAbilityType.AttemptedPossession, "range 5, maxDmg 7 9, dmgPct 100 100");
        var unit = Battle.Add(Battle.You, 4, 1, With(ActiveAbilityType.AttemptedPossession));
        Piece enemy = Battle.Add(Battle.Foe, 4, 5), friend = Battle.Add(Battle.Foe, 4, 6);
        Battle.Use(unit, ActiveAbilityType.AttemptedPossession, enemy);
        // The friend loses the 7 of the first level, not the enemy's own 10. The possessed unit
        // keeps its health and damage, and stays hostile to the caster afterwards.
        Assert.Equal((93, 100, 10), (friend.Health, enemy.Health, enemy.Damage));
        Assert.False(enemy.Entity.IsFriend(unit.Entity, Battle.State));
    }
}
