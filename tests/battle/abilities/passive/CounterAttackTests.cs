/*
 * Checks the abilities and effects that let a unit strike, shoot or slip away while others act.
 * Each test places units through the inherited Battle, gives the owner an ability or an effect,
 * lets others attack or move, and reads the health of both sides to see whether an answer came. A
 * regular attack takes 10, so any other loss comes from the ability under test. Turns matter:
 * several answers are due in the enemy's turn and are renewed with the next one, so these tests
 * end your turn first.
 */
namespace KalnBattle.Tests;

/// <summary>Units that strike outside their own turn, with regular attacks on both sides.</summary>
public class CounterAttackTests : AbilityBench
{
    /// <summary>
    /// Minimum and maximum are equal to rule out chance, and 7 differs from the 10 of a regular
    /// attack, so an answer can be recognised by its damage.
    /// </summary>
    private const string Strong = "minDmg 7, maxDmg 7, nrOfHits 1";

    /// <summary>
    /// The weapon is added to those the unit already has, which gives it a shot over up to 3 tiles.
    /// </summary>
    private static void Shooter(UnitConfiguration unit) => unit.Weapons.Add(new() { DamageProfileType = DamageProfileType.Projectile, Hits = 1, Range = 3 });

    /// <summary>
    /// In each enemy turn two blows from the neighbour bring one answer, so its health goes to 93
    /// and then 86. The shooter two tiles away is never answered.
    /// </summary>
    [Theory]
    [InlineData(EffectType.BashorDovozJaws_CounterAttack, TriggeredAbilityType.BashorDovozJaws)]
    [InlineData(EffectType.TanglithNet_CounterAttack, TriggeredAbilityType.TanglithNet)]
    public void AnswersComeOnceInEachEnemyTurn(EffectType effect, TriggeredAbilityType ability)
    {
        Configure(ability, Strong);
        var unit = Battle.Add(Battle.You, 4, 4);
        var (enemy, far) = (Battle.Add(Battle.Foe, 4, 5), Battle.Add(Battle.Foe, 4, 6, Shooter));
        // Nine turns are enough to keep the effect alive through both passes of the loop.
        AddEffect(effect, unit, unit, turns: 9);
        for (var turn = 1; turn <= 2; turn++)
        {
            Battle.EndTurn(Battle.You);
            // The shooter goes first to show that its shot does not use up the one answer of the
            // turn.
            Battle.Attack(far, unit);
            Battle.Attack(enemy, unit);
            Battle.Attack(enemy, unit);
            Assert.Equal((100 - 7 * turn, 100), (enemy.Health, far.Health));
            Battle.EndTurn(Battle.Foe);
        }
    }

    /// <summary>
    /// A shot at a friend is answered with 7. Once an enemy stands beside the owner, even a shot at
    /// the owner itself brings no answer.
    /// </summary>
    [Fact]
    public void ShotsAreAnsweredUnlessAnEnemyIsUponTheOwner()
    {
        Configure(TriggeredAbilityType.GrimRetribution, Strong);
        var unit = Battle.Add(Battle.You, 4, 4, (Action<UnitConfiguration>)Shooter + With(TriggeredAbilityType.GrimRetribution));
        var friend = Battle.Add(Battle.You, 4, 3, Of(UnitFaction.Umbrathi));
        var (shooter, other) = (Battle.Add(Battle.Foe, 4, 6, Shooter), Battle.Add(Battle.Foe, 8, 8, configuration => configuration.Movement = 9));
        Battle.EndTurn(Battle.You);
        Battle.Attack(shooter, friend);
        Assert.Equal(93, shooter.Health);
        Battle.EndTurn(Battle.Foe);
        Battle.EndTurn(Battle.You);
        // This unit gets the movement to cross the board and end next to the owner; the shooter
        // must then stay at 93.
        Battle.Move(other, 5, 4);
        Battle.Attack(shooter, unit);
        Assert.Equal(93, shooter.Health);
    }

    /// <summary>
    /// Both sides would answer, so without a stop one shot would go back and forth. Each loses 10:
    /// one attack, one answer.
    /// </summary>
    [Fact]
    public void WarConstructsDoNotAnswerEachOthersAnswers()
    {
        var (unit, enemy) = (Battle.Add(Battle.You, 4, 4, Shooter), Battle.Add(Battle.Foe, 4, 6, Shooter));
        AddEffect(EffectType.WarConstruct_CounterAttack, unit, unit);
        AddEffect(EffectType.WarConstruct_CounterAttack, enemy, enemy);
        Battle.Attack(unit, enemy);
        Assert.Equal((90, 90), (unit.Health, enemy.Health));
    }

    /// <summary>
    /// The same limit holds for the ability as for the effect above, here between neighbours.
    /// </summary>
    [Fact]
    public void AutomaticAnswersEndWithTheFirst()
    {
        var unit = Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.AutoCounterAttack));
        var enemy = Battle.Add(Battle.Foe, 4, 5, With(TriggeredAbilityType.AutoCounterAttack));
        Battle.Attack(unit, enemy);
        Assert.Equal((90, 90), (unit.Health, enemy.Health));
    }

    /// <summary>
    /// In the first case the shot at the intruder uses up the watch. In the second the intruder is
    /// passed over and the watch is kept for the next unit. In the third the handicap of the
    /// watcher prevents any shot.
    /// </summary>
    [Theory]
    [InlineData(null, null, 90, 100)]
    [InlineData(EffectType.Infiltrate_UnitEffect, null, 100, 90)]
    [InlineData(null, EffectType.Pinned, 100, 100)]
    public void AWatchfulUnitShootsAtTheFirstWhoComesInRange(EffectType? ofIntruder, EffectType? ofUnit, int intrudersHealth, int nextHealth)
    {
        var unit = Battle.Add(Battle.You, 4, 4, Shooter);
        var (intruder, next) = (Battle.Add(Battle.Foe, 4, 8), Battle.Add(Battle.Foe, 3, 8));
        AddEffect(EffectType.Overwatch_AutoAttack, unit, unit);
        if (ofIntruder is { } protection) AddEffect(protection, intruder, intruder);
        if (ofUnit is { } handicap) AddEffect(handicap, unit, unit);
        Battle.EndTurn(Battle.You);
        // Both enemies start 4 tiles away and stop within the range of 3, so it is the move that
        // sets off the shot.
        Battle.Move(intruder, 4, 6);
        Battle.Move(next, 3, 6);
        Assert.Equal((intrudersHealth, nextHealth), (intruder.Health, next.Health));
    }

    /// <summary>
    /// The watch shoots with 3 hits of 10, then 2 of 15, then 1 of 15. The first two volleys kill
    /// units with 20 health, and the third takes 100 to 85. The 5 extra damage is not added again
    /// for the second kill.
    /// </summary>
    [Fact]
    public void AKillReadiesTheWatchAgain()
    {
        Configure(TriggeredAbilityType.InescapableDeath, "hitsReduction 1, extraDmg 5");
        var unit = Battle.Add(
            Battle.You, 4, 4, configuration => configuration.Weapons.Add(new() { DamageProfileType = DamageProfileType.Projectile, Hits = 3, Range = 3 }));
        Piece[] intruders = [.. new[] { 3, 4, 5 }.Select(column => Battle.Add(Battle.Foe, column, 8, enemy => enemy.Health = column == 5 ? 100 : 20))];
        AddEffect(EffectType.Overwatch_AutoAttack, unit, unit);
        AddEffect(EffectType.InescapableDeath_Effect, unit, unit);
        Battle.EndTurn(Battle.You);
        // The column is read back from the place, "3/8" giving 3, so each intruder moves straight
        // ahead in its own column.
        foreach (var intruder in intruders) Battle.Move(intruder, int.Parse(intruder.Place.Split('/')[0]), 6);
        Assert.Equal([0, 0, 100 - 15], intruders.Select(intruder => intruder.Health));
    }

    /// <summary>
    /// The answer kills with 100 damage before the blow lands. Had the enemy struck first, the
    /// owner would be at 90.
    /// </summary>
    [Fact]
    public void AMasterOfTheSwordStrikesFirst()
    {
        Configure(TriggeredAbilityType.MartialSuperiority, "minDmg 100, maxDmg 100, nrOfHits 1");
        var unit = Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.MartialSuperiority));
        var enemy = Battle.Add(Battle.Foe, 4, 5);
        Battle.EndTurn(Battle.You);
        Battle.Attack(enemy, unit);
        Assert.Equal((100, false), (unit.Health, enemy.IsAlive));
    }

    /// <summary>
    /// The attacked unit reappears exactly 3 tiles away, the configured range, and the tile it left
    /// carries the illusion.
    /// </summary>
    [Fact]
    public void AnAttackMakesAPhantomVanish()
    {
        Configure(TriggeredAbilityType.Phantasm, "range 3, dmgReductionPct 50, hp 5");
        var unit = Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.Phantasm));
        var enemy = Battle.Add(Battle.Foe, 4, 5);
        Battle.Attack(enemy, unit);
        var position = unit.Entity.GetMainTile(Battle.State)!.GetComponent<PositionComponent>();
        Assert.Equal(3, position.Distance(Battle.Tile(4, 4).GetComponent<PositionComponent>()));
        Assert.True(Battle.Tile(4, 4).HasEffect(Battle.State, EffectType.Phantasm, onlyActive: true));
    }

    /// <summary>
    /// A unit that cannot move takes the 10 damage where it stands. The tile is searched for
    /// inactive effects too, so not even a dormant illusion may be left.
    /// </summary>
    [Fact]
    public void APhantomThatCannotMoveLeavesNoIllusion()
    {
        Configure(TriggeredAbilityType.Phantasm, "range 3, dmgReductionPct 50, hp 5");
        var unit = Battle.Add(Battle.You, 4, 4, With(TriggeredAbilityType.Phantasm, 1, UnitTrait.Stationary));
        Battle.Attack(Battle.Add(Battle.Foe, 4, 5), unit);
        Assert.Equal(("4/4", 90), (unit.Place, unit.Health));
        Assert.False(Battle.Tile(4, 4).HasEffect(Battle.State, EffectType.Phantasm, onlyActive: false));
    }
}
