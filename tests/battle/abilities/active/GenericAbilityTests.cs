/*
 * Runs the common attacks and the helping abilities, Heal and Repair, on a small board where all
 * active abilities share one configuration. The constructor fills that configuration, and Add
 * places a piece that owns the ability under test. The tests then act through the battle and
 * compare the health that is left, or ask the ability itself why a target is refused. xUnit
 * creates a new instance for each case, so no case sees the battle of another.
 */
namespace KalnBattle.Tests;

public class GenericAbilityTests
{
    private readonly Battle _battle = new();

    public GenericAbilityTests()
    {
        // One object is registered for all the types, so changing a number here changes it for all
        // the tests in this class. Abilities that hit with the weapon ignore dmg: NormalAttack
        // takes 10, while ParthianArrowAttack takes the 6 set here.
        var config = new AbilityConfiguration();
        config.Add(AbilityVariableType.dmg, new List<int> { 6 });
        config.Add(AbilityConstantType.nrOfHits, 3);
        config.Add(AbilityConstantType.range, 4);
        config.Add(AbilityConstantType.maxMov, 2);
        foreach (var type in Enum.GetValues<ActiveAbilityType>()) _battle.Configuration.Abilities.Add(type, config);
        // The arrow also needs an entry as a triggered ability, which the loop over active types
        // does not add.
        _battle.Configuration.Abilities.Add(TriggeredAbilityType.ParthianArrow, config);
    }

    private Piece Add(PlayerId player, int column, int row, ActiveAbilityType ability, Action<UnitConfiguration>? configure = null) =>
        _battle.Add(player, column, row, unit =>
        {
            unit.ActiveAbilities.Add(ability);
            configure?.Invoke(unit);
        });

    /// <param name="expected">What the target and its friend lose.</param>
    [Theory]
    [InlineData(ActiveAbilityType.NormalAttack, "10 0")]
    [InlineData(ActiveAbilityType.ParthianArrowAttack, "6 0")]
    [InlineData(ActiveAbilityType.HitAndRun, "10 0")]
    [InlineData(ActiveAbilityType.TestMeleeAttackDamage, "30 0")]
    [InlineData(ActiveAbilityType.TestRangedAttackDamage, "30 0")]
    [InlineData(ActiveAbilityType.TestMeleeAbilityDamage, "10 0")]
    [InlineData(ActiveAbilityType.TestRangedAbilityDamage, "10 0")]
    [InlineData(ActiveAbilityType.TestDoubleMeleeAttackDamage, "60 0")]
    [InlineData(ActiveAbilityType.TestDifferentHitsMeleeAttackDamage, "15 0")]
    [InlineData(ActiveAbilityType.TestTargetAndAdjacentAttack, "10 10")]
    [InlineData(ActiveAbilityType.TestTileAttack, "30 0")]
    public void Attacks(ActiveAbilityType ability, string expected)
    {
        _battle.Configuration.Utilities = UsualWeights.Create(); // for whoever runs away afterwards
        var unit = Add(Battle.You, 4, 3, ability);
        Piece target = _battle.Add(Battle.Foe, 4, 4), friend = _battle.Add(Battle.Foe, 4, 5);
        // The tile attack is aimed at the ground under the target, the others at the target
        // itself.
        _battle.Use(unit, ability, ability == ActiveAbilityType.TestTileAttack ? _battle.Tile(4, 4) : target.Entity);
        Assert.Equal(expected, $"{100 - target.Health} {100 - friend.Health}");
        // Checks both directions: HitAndRun has to leave 4/3, and the other attacks must not move
        // the attacker.
        Assert.Equal(ability == ActiveAbilityType.HitAndRun, unit.Place != "4/3");
    }

    [Theory]
    [InlineData(ActiveAbilityType.Heal, false, 0, 20)]
    [InlineData(ActiveAbilityType.Heal, false, 2, 40)]
    [InlineData(ActiveAbilityType.Repair, true, 3, 60)]
    public void HelpIsAsStrongAsTheBestWeapon(ActiveAbilityType ability, bool isMechanical, int hits, int expected)
    {
        // The help is damage times hits, with 0 hits counting as one: 20, then 20 x 2 = 40 and 20
        // x 3 = 60. The configured 6 x 3 would give 18, so the numbers must come from the weapon.
        var helper = Add(Battle.You, 4, 3, ability, unit => (unit.Damage, unit.Weapons) = (20, [new() { Hits = hits }]));
        var friend = _battle.Add(Battle.You, 4, 4, unit => { if (isMechanical) unit.Traits.Add(UnitTrait.Mechanical); });
        var enemy = _battle.Add(Battle.Foe, 4, 5);
        // Leaves the friend at 10 of 100, so that even the largest help of 60 ends at 70 and is
        // not cut off by full health.
        _battle.Strike(enemy, friend, 90);
        _battle.Use(helper, ability, friend);
        Assert.Equal(10 + expected, friend.Health);
    }

    [Fact]
    public void OnlyDamagedFriendsAreRepaired()
    {
        var smith = Add(Battle.You, 4, 3, ActiveAbilityType.Repair);
        Piece whole = _battle.Add(Battle.You, 4, 4, unit => unit.Traits.Add(UnitTrait.Mechanical)), enemy = _battle.Add(Battle.Foe, 5, 4);
        _battle.Start();
        Assert.Equal(TargetingRule.TargetIsRepairable, Reason(whole));
        Assert.Equal(TargetingRule.TargetIsFriendly, Reason(enemy));
        // The same piece is refused while whole and accepted after losing 5, so the damage alone
        // makes the difference.
        _battle.Strike(enemy, whole, 5);
        Assert.Equal(TargetingRule.None, Reason(whole));

        TargetingRule Reason(Piece target)
        {
            var repair = _battle.Runner.AbilitiesDatabase.GetActive(ActiveAbilityType.Repair);
            // The ability is asked directly instead of through BattleQuery, so the question is put
            // inside SimulateEffects, with the smith at its present position.
            return _battle.Runner.OperationProcessor.SimulateEffects(
                smith.Entity, smith.Entity.GetUnitPosition(_battle.State),
                () => repair.GetInvalidTargetReason(smith.Entity, smith.Entity.GetTiles(_battle.State), target.Entity)).Type;
        }
    }
}
