/*
 * Tries out effects that are not tied to one ability: resilience, taunts, a counterattack, damage
 * modifiers and armour that depends on health. The tests put an effect on a unit through Bond or
 * the battle itself, then use Hit, an attack for a plain 10 damage, and read the change in health.
 * Where an effect takes its numbers from an ability, these are put in the configuration before the
 * effect is added.
 */
namespace KalnBattle.Tests;

/// <summary>The effects that many abilities share, in battle.</summary>
public class BasicEffectTests
{
    private readonly Battle _battle = new();

    private DSLFactory DSL => _battle.DSL;

    private TargetsSelector Get(Piece unit) => DSL.Get(unit.Entity);

    /// <summary>
    /// The owner is named twice, and the other unit is the far end of the bond. In the taunt tests
    /// it is therefore the owner who may attack nobody but the other.
    /// </summary>
    private void Bond(EffectType type, Piece owner, Piece other) => _battle.Run(DSL.AddBondEffect(type, null, Get(owner), Get(owner), Get(other)), owner);

    /// <summary>
    /// The attack counts as ActiveAbilityType.None, so what a test configures for None applies to
    /// it.
    /// </summary>
    private void Hit(Piece attacker, Piece target) =>
        _battle.Run(DSL.AttackWithAttackDamage(DSL.Caster, DSL.Target, DSL.Direct(10), ActiveAbilityType.None), attacker, target);

    /// <summary>
    /// The limit is 100 health + 50 % = 150. A critical hit adds 10, so 100 becomes 110 and leaves
    /// 1 health, while 140 becomes 150 and kills. Four hits of 40 make 160 and still leave 1, so it
    /// is not the sum that is held against the limit.
    /// </summary>
    [Theory]
    [InlineData(100, 1, false, 1)]
    [InlineData(40, 4, false, 1)]
    [InlineData(100, 1, true, 1)]
    [InlineData(140, 1, true, 0)]
    [InlineData(150, 1, false, 0)]
    public void TheResilientOutliveAnAttackThatIsNotFarTooHard(int damage, int hits, bool critical, int expected)
    {
        _battle.Configuration.Damage = new() { AllowOverkill = true, OverkillDmgPctOfHealth = 50 };
        var attacker = _battle.Add(Battle.You, 4, 4, unit => unit.CritDamage = 10);
        var target = _battle.Add(Battle.Foe, 4, 5, unit => unit.Traits = [UnitTrait.Resilient]);
        _battle.Run(
            DSL.AttackWithAttackDamage(DSL.Caster, DSL.Target, DSL.Direct(damage), DamageProfileType.Physical, hits, ActiveAbilityType.None, new() { ForceCrit = critical }),
            attacker, target);
        Assert.Equal(expected, target.Health);
    }

    [Fact]
    public void ATauntHoldsUntilTheTaunterLeaves()
    {
        var unit = _battle.Add(Battle.You, 4, 4);
        var taunter = _battle.Add(Battle.Foe, 4, 5);
        Bond(EffectType.Taunted_OnlySpecificTargets, unit, taunter);
        Assert.Equal([taunter.Id], unit.Entity.GetOnlyTargets());
        // The taunted unit keeps its normal attack but loses its active abilities and its
        // movement.
        Assert.True(unit.Entity.GetComponent<ActiveAbilityComponent>().ActiveAbilitiesAreBlocked());
        Assert.False(unit.Entity.GetComponent<ActiveAbilityComponent>().NormalAttackIsBlocked());
        Assert.False(unit.Entity.CanMove());

        _battle.Move(taunter, 4, 7);
        Assert.Empty(unit.Entity.GetOnlyTargets());
        Assert.False(unit.Entity.GetComponent<ActiveAbilityComponent>().ActiveAbilitiesAreBlocked());
        Assert.True(unit.Entity.CanMove());
        // Nothing may be left in the owner's list either, so the effect has to be removed and not
        // just stop working.
        Assert.Empty(unit.Entity.GetComponent<EffectsOwnedComponent>().ActiveEffectIds);
    }

    [Fact]
    public void ADuelTauntsBothAndFavoursTheOpponent()
    {
        _battle.Configuration.Abilities.Add(ActiveAbilityType.Duel, Numbers((AbilityVariableType.extraDmg, 5), (AbilityVariableType.dmgReduction, 3)));
        var unit = _battle.Add(Battle.You, 4, 4);
        var opponent = _battle.Add(Battle.Foe, 4, 5);
        Bond(EffectType.Duel_Taunt, unit, opponent);
        Assert.Equal((opponent.Id, unit.Id), (unit.Entity.GetOnlyTargets().Single(), opponent.Entity.GetOnlyTargets().Single()));
        Hit(unit, opponent);
        Hit(opponent, unit);
        // The owner of the bond has the worse of it: it takes 10 + 5 = 15 and deals 10 - 3 = 7.
        Assert.Equal((100 - 15, 100 - 7), (unit.Health, opponent.Health));
    }

    [Fact]
    public void AClawAnswersOnceInEachEnemyTurn()
    {
        _battle.Configuration.Abilities.Add(TriggeredAbilityType.BirdClaw, Numbers((AbilityVariableType.dmg, 7)));
        // Hit attacks with None, and this makes such an attack a melee one.
        _battle.Configuration.Abilities.Add(ActiveAbilityType.None, new AbilityConfiguration { AttackRangeType = AttackRangeType.Melee });
        var bird = _battle.Add(Battle.You, 4, 4);
        var enemy = _battle.Add(Battle.Foe, 4, 5);
        // The bystander does not attack but stands beside the bird, and it is struck by the answer
        // as well.
        var bystander = _battle.Add(Battle.Foe, 4, 3);
        var far = _battle.Add(Battle.Foe, 0, 0);
        _battle.Start();
        _battle.AddEffect(bird.Entity, EffectType.BirdClaw_CounterAttack, turns: 9);
        // In the bird's own turn the attacks go unanswered.
        AttackTwice();
        Assert.Equal(100, enemy.Health);

        // Two attacks in a turn cost 7 and not 14, and the next enemy turn costs another 7: 93,
        // then 86. The second round shows that the claw is ready again.
        for (var turn = 1; turn <= 2; turn++)
        {
            _battle.EndTurn(Battle.You);
            AttackTwice();
            Assert.Equal((100 - 7 * turn, 100 - 7 * turn), (enemy.Health, bystander.Health));
            _battle.EndTurn(Battle.Foe);
        }

        void AttackTwice()
        {
            for (var i = 0; i < 2; i++)
            {
                Hit(enemy, bird);
                // The far unit wounds itself, out of the bird's way, so the health that is checked
                // stays untouched.
                _battle.Strike(far, far, 1); // reactions to damage come when a message has been dealt with
            }
        }
    }

    /// <summary>
    /// All rows start from 10 damage. The extra hit doubles it, the addition gives 10 + 4, and 40 %
    /// is also 4, added or taken off. The capped bonus would be 90 % = 9, but its maximum is 4.
    /// </summary>
    [Theory]
    [InlineData(EffectType.Test_ExtraHit, true, 20)]
    [InlineData(EffectType.Test_AdditionModifier, false, 14)]
    [InlineData(EffectType.Test_MultiplyModifier, false, 14)]
    [InlineData(EffectType.Test_CappedModifier, false, 14)]
    [InlineData(EffectType.Test_MultiplyDefenderModifier, false, 6)]
    public void BonusesChangeTheDamageOfAnAttack(EffectType effect, bool onAttacker, int damage)
    {
        var attacker = _battle.Add(Battle.You, 4, 4);
        var target = _battle.Add(Battle.Foe, 4, 5);
        _battle.Start();
        // All the numbers are set for every row, but just the one effect added below makes use of
        // its own.
        foreach (var (type, value) in new[]
        {
            (EffectConfigType.TestAdditionModifier, 4), (EffectConfigType.TestMultiplyModifier, 40), (EffectConfigType.TestCappedModifier, 90),
            (EffectConfigType.TestCappedModifierMax, 4), (EffectConfigType.TestMultiplyDefenderModifier, 40),
        }) _battle.Runner.InternalBattleQuery.AddOrSetEffectConfig(type, value);
        _battle.AddEffect((onAttacker ? attacker : target).Entity, effect);
        Hit(attacker, target);
        Assert.Equal(100 - damage, target.Health);
    }

    [Fact]
    public void AnArmourBoostFollowsTheGreatestHealth()
    {
        _battle.Configuration.Abilities.Add(TriggeredAbilityType.PowerUp_Armor, new(AbilityConstantType.healthPct, 10));
        Piece unit = _battle.Add(Battle.You, 4, 4), other = _battle.Add(Battle.You, 6, 6);
        _battle.Run(DSL.AddDynamicStatModifierEffect(DSL.Owner, EffectType.PowerUp_Armor, StatType.FixedArmor), unit);
        Assert.Equal(10, unit.Stat(StatType.FixedArmor));
        _battle.Run(DSL.AddHealth(DSL.Owner, DSL.Direct(50)), unit);
        // The armour is 10 % of the greatest health: 10 at 100, and 15 once it has grown to 150.
        Assert.Equal(15, unit.Stat(StatType.FixedArmor));
        // What happens to others is no reason to show it anew.
        var boost = unit.Entity.GetOwnedEffect(_battle.State, EffectType.PowerUp_Armor)!.Id;
        _battle.Run(DSL.AddHealth(DSL.Owner, DSL.Direct(50)), other);
        Assert.Equal(boost, unit.Entity.GetOwnedEffect(_battle.State, EffectType.PowerUp_Armor)!.Id);
    }

    /// <summary>
    /// Each variable gets a list of one value, so these numbers serve level 1.
    /// </summary>
    private static AbilityConfiguration Numbers(params (AbilityVariableType Variable, int Value)[] numbers)
    {
        var config = new AbilityConfiguration();
        foreach (var (variable, value) in numbers) config.Add(variable, new List<int> { value });
        return config;
    }
}
