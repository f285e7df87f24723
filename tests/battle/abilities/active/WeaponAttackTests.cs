/*
 * Checks regular attacks whose outcome differs from a plain weapon hit for 10 damage: those that
 * strike bystanders, heal, pin, kill the attacker or send a drone. The constructor gives every
 * ability the same small set of numbers, so an expected value can be worked out from these and the
 * 10 damage of a soldier. Units enter through Add with a sword and a bow, and the tests then let
 * them attack on the shared battle and read the health that is left. OthersAreStruckToo also holds
 * the predicted damage against the real one.
 */
using KalnCore;

namespace KalnBattle.Tests;

/// <summary>Regular attacks that do more than strike the target with a weapon, and those that do it otherwise.</summary>
public class WeaponAttackTests
{
    /// <summary>
    /// xUnit makes a new instance of the class for each test case, so no case sees the units or
    /// wounds of another.
    /// </summary>
    private readonly Battle _battle = new();

    public WeaponAttackTests()
    {
        // Every damage type gets a profile, so an attack finds one whichever type it deals.
        foreach (var type in Enum.GetValues<DamageProfileType>()) _battle.Configuration.Damage.DamageProfiles.Add(type, new(type, 0, null));
        var config = new AbilityConfiguration();
        // The lists hold a single value, enough for level 1. Equal least and greatest damage keep
        // the extra hits exact.
        foreach (var (variable, value) in new[] { (AbilityVariableType.minDmg, 4), (AbilityVariableType.maxDmg, 4), (AbilityVariableType.hpToHeal, 6) })
            config.Add(variable, new List<int> { value });
        config.Add(AbilityConstantType.damageProfile, "Physical");
        // With 4 damage a hit this makes 8 for an extra strike: a target that also took the normal
        // 10 is left with 82, and a bystander with 92.
        config.Add(AbilityConstantType.nrOfHits, 2);
        config.Add(AbilityConstantType.dmgPct, 20);
        config.Add(AbilityConstantType.unitId, "Drone");
        // The limit matters in ADroneShootsInItsPlace, where a second shot must not bring a second
        // drone.
        config.Add(AbilityConstantType.maxSummons, 1);
        // All abilities share this one object, so a number added for one of them is there for the
        // others too.
        foreach (var type in Enum.GetValues<ActiveAbilityType>()) _battle.Configuration.Abilities.Add(type, config);
        foreach (var type in Enum.GetValues<TriggeredAbilityType>()) _battle.Configuration.Abilities.Add(type, config);
    }

    /// <summary>
    /// Static, and therefore the same two objects in the hands of every soldier and drone. The
    /// range of 3 reaches the farthest targets here, which stand three rows away.
    /// </summary>
    private static readonly WeaponProfile _sword = new() { Hits = 1 }, _bow = new() { Hits = 1, Range = 3 };

    /// <summary>A soldier with both weapons and this regular attack.</summary>
    private Piece Add(ActiveAbilityType attack, int column, int row, bool isRanged = false) => _battle.Add(Battle.You, column, row, unit =>
    {
        unit.Weapons = [_sword, _bow];
        unit.ActiveAbilities.Add(attack);
        if (isRanged) unit.Traits.Add(UnitTrait.Ranged);
    });

    /// <param name="inMelee">What remains of the target, a friend next to both, and one behind the target.</param>
    /// <param name="fromAfar">The same when the attacker shoots.</param>
    [Theory]
    [InlineData(ActiveAbilityType.Brem_NormalAttack, "90 100 100", "90 100 100")]
    [InlineData(ActiveAbilityType.AncientFury_NormalAttack, "90 90 100", "90 90 100")]
    [InlineData(ActiveAbilityType.BlisteringAssault_NormalAttack, "90 90 90", "90 90 90")]
    [InlineData(ActiveAbilityType.Shotsquall_NormalAttack, "90 100 100", "82 92 92")]
    [InlineData(ActiveAbilityType.RighteousRepugnance_NormalAttack, "82 92 100", "90 100 100")]
    [InlineData(ActiveAbilityType.ElectroShock_NormalAttack, "90 100 96", "90 100 100")] // one of the two by chance
    [InlineData(ActiveAbilityType.ProperKilly_NormalAttack, "50 50 100", "90 100 100")]
    [InlineData(ActiveAbilityType.Phantyx_NormalAttack, "90 100 100", "90 100 92")]
    public void OthersAreStruckToo(ActiveAbilityType attack, string inMelee, string fromAfar)
    {
        // The melee attack needs a battle of its own: in a shared one the shot would meet enemies
        // that are already wounded, and the expected health counts from 100. Row 3 is next to the
        // target in row 4, row 2 is not.
        Assert.Equal(inMelee, new WeaponAttackTests().Attack(attack, row: 3, isRanged: false));
        Assert.Equal(fromAfar, Attack(attack, row: 2, isRanged: true));
    }

    private string Attack(ActiveAbilityType attack, int row, bool isRanged)
    {
        var attacker = Add(attack, 4, row, isRanged);
        // The order is that of the numbers in a row: the target, the one beside it, the one behind
        // it.
        Piece[] enemies = [_battle.Add(Battle.Foe, 4, 4), _battle.Add(Battle.Foe, 5, 4), _battle.Add(Battle.Foe, 4, 5)];
        _battle.Start();
        // The prediction has to be asked for before the attack, while the target is still at full
        // health.
        var predicted = _battle.Runner.BattleQuery.GetNormalAttackPrediction(
            attacker.Entity, enemies[0].Entity, attacker.Entity.GetUnitPosition(_battle.State));
        _battle.Use(attacker, attack, enemies[0]);
        // The highest predicted damage must be what the target really lost, so a row fails if the
        // forecast and the attack drift apart, even when the health is as expected.
        Assert.Equal(predicted.AccurateHealthDamage.Max, 100 - enemies[0].Health);
        return string.Join(' ', enemies.Select(enemy => enemy.Health));
    }

    /// <summary>
    /// One unit attacks from where it stands and the other after a move, so that the difference
    /// between them is the charge.
    /// </summary>
    [Fact]
    public void AChargeFeedsOnTheTarget()
    {
        Piece unit = Add(ActiveAbilityType.FeederTendrils_NormalAttack, 4, 2), other = Add(ActiveAbilityType.FeederTendrils_NormalAttack, 4, 5);
        var enemy = _battle.Add(Battle.Foe, 4, 4);
        // The wound comes first to leave room for healing, which could not be seen at full health.
        _battle.Strike(enemy, unit, 20);
        _battle.Use(other, ActiveAbilityType.FeederTendrils_NormalAttack, enemy);
        Assert.False(enemy.Has(EffectType.Pinned));
        _battle.Move(unit, 4, 3);
        _battle.Use(unit, ActiveAbilityType.FeederTendrils_NormalAttack, enemy);
        // The unit has 100 - 20 + 6 = 86, the 6 being hpToHeal, and the enemy has lost 10 to each
        // of the two attackers.
        Assert.Equal((86, 80, true), (unit.Health, enemy.Health, enemy.Has(EffectType.Pinned)));
    }

    [Fact]
    public void SomeAttackInTheirOwnWay()
    {
        // With so wide a spread a normal attack no longer deals a sure 10, which is what makes the
        // exact 90 below worth checking.
        _battle.Configuration.Damage.DamageSpreadPercentage = 90;
        var exact = Add(ActiveAbilityType.OptimizedGait_NormalAttack, 4, 3);
        var bomb = Add(ActiveAbilityType.FloatingDeath_NormalAttack, 5, 4);
        var calm = Add(ActiveAbilityType.TovrenHalsk_NormalAttack, 3, 4, isRanged: true);
        Piece near = _battle.Add(Battle.Foe, 4, 4), far = _battle.Add(Battle.Foe, 3, 7);
        _battle.Use(exact, ActiveAbilityType.OptimizedGait_NormalAttack, near);
        _battle.Use(bomb, ActiveAbilityType.FloatingDeath_NormalAttack, near);
        // Both have attacked by now, yet the enemy lost just 10 in all, and the bomb did not
        // survive its own attack.
        Assert.Equal((90, false), (near.Health, bomb.IsAlive));
        // The shooter has an enemy right beside it on 4/4 and still hits one three rows away. The
        // spread makes the amount uncertain, so the check is merely that there was damage.
        _battle.Use(calm, ActiveAbilityType.TovrenHalsk_NormalAttack, far);
        Assert.True(far.Health < 100);
    }

    [Fact]
    public void ADroneShootsInItsPlace()
    {
        const ActiveAbilityType attack = ActiveAbilityType.RK36SniperDroneSquadAttack;
        // The id must be the one the constructor gives as unitId. A damage of 7 tells the drone
        // from its sender: had it counted, the first shot would leave 93 and not 90.
        _battle.Define("Drone", drone => (drone.Damage, drone.Weapons) = (7, [_bow]));
        var unit = Add(attack, 4, 2, isRanged: true);
        var enemy = _battle.Add(Battle.Foe, 4, 5);
        _battle.Start();
        // The second shot shows that damage adds up, 90 and then 80, while the number of drones
        // stays at one.
        for (int shots = 1; shots <= 2; shots++)
        {
            _battle.Use(unit, attack, enemy);
            Assert.Equal(100 - 10 * shots, enemy.Health); // with the damage of the unit that sent it
            Assert.Single(_battle.DSL.AllAliveUnits().Select(), other => other.GetUnitId() == "Drone");
            Assert.True(enemy.Has(EffectType.Lumivex));
        }
    }
}
