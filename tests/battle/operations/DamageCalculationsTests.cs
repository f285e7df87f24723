/*
 * Pins down the arithmetic of damage and repair calculations on a small board. An attacker stands
 * at one end of row 2 and an enemy defender at the other. xUnit makes a new instance of the class
 * for each test, so changes to units, tiles and effects don't leak between tests. Within a test
 * they do add up, and the order of the steps matters: a later expected value often rests on an
 * earlier change. Calculators are built over the shared board with scripted random results, and
 * effects answer through one faked effect.
 */
using KalnCore;

namespace KalnBattle.Tests;

public class DamageCalculationsTests
{
    private readonly TestBoard _board = new();
    /// <summary>
    /// The expected numbers below are worked out from these percentages, so changing one breaks the
    /// tests that use it. Negative values weaken a hit: -40 turns into a multiplier of 0.6.
    /// </summary>
    private readonly DamageConfiguration _configuration = new()
    {
        ClassBonus = 20, AffinityBonus = 50, ElevationBonus = 10, RangedInMeleeReductionPercentage = -40, TrenchReductionPercentage = -30,
        DamageSpreadPercentage = 20, ArmorPercentage = 50, KnockbackPercentage = 15,
    };
    private readonly IEntity _you, _foe, _attacker, _defender;
    private readonly IEffectsQuery _effects;
    /// <summary>
    /// Controls the one effect that stands for all effect types. A handler set here answers for
    /// every effect on the board, and for each unit that the effect is attached to.
    /// </summary>
    private readonly Fake _effect;

    public DamageCalculationsTests()
    {
        _you = _board.AddPlayer(TeamId.Team1_Default);
        _foe = _board.AddPlayer(TeamId.Team2_DefaultEnemy);
        _attacker = _board.AddUnit(_you, _board.Tile(0, 2));
        _defender = _board.AddUnit(_foe, _board.Tile(4, 2));
        var effect = Fake.Of<IEffect>(out _effect);
        _effects = Fake.Of<IEffectsQuery>(out var effects);
        effects["GetEffect"] = _ => effect;
    }

    /// <summary>
    /// The draws are the results that the random source is to give, in order. Calling it without
    /// draws states that the calculation should need none.
    /// </summary>
    private DamageCalculations Calculations(params object[] draws)
    {
        var calculations = new DamageCalculations();
        var movement = Fake.Of<IMovementQuery>(out var lines);
        // Whatever ends are asked for, the line is the whole of row 2, columns 0 to 4, with no
        // entities on it. The trench test depends on exactly these five tiles.
        lines["GetTilesOfLinesBetween"] = ends =>
            (Enumerable.Range(0, 5).Select(column => _board.Tile(column, 2)).ToList(), new List<IEntity>());
        calculations.Init(_configuration, new ScriptedRandom(draws), _board.State, _effects, movement);
        return calculations;
    }

    /// <summary>
    /// Built anew at each use, so it holds the attacker's tiles as they are at that moment.
    /// </summary>
    private AbilityEntities Attack => new(
        caster: _attacker, actor: _attacker, target: _defender, casterTile: _attacker.GetMainTile(_board.State), casterTiles: _attacker.GetTiles(_board.State));

    /// <summary>
    /// Makes the fixed-point number by dividing a whole number by 10, as in 12 / 10 for 1.2, so
    /// that no error of the double gets in. Only one decimal survives: 0.25 would become 0.2.
    /// </summary>
    private static Fix64 Number(double value) => (Fix64)(int)(value * 10) / 10;

    /// <summary>
    /// A positive result is raised to at least 1, so 0.3 gives 1, while 0 stays 0 and -4 ends at 0.
    /// A half goes up: 2.5 gives 3.
    /// </summary>
    [Theory]
    [InlineData(0.3, 1, 1)]
    [InlineData(0, 1, 0)]
    [InlineData(2.5, 1, 3)]
    [InlineData(-4, 1, 0)]
    [InlineData(10, 1.2, 12)]
    public void AHitThatDoesAnythingDoesAtLeast1(double damage, double multiplier, int expected) =>
        Assert.Equal(expected, Calculations().CalculateBaseDamageWithModifiers(Number(damage), Number(multiplier)));

    /// <summary>
    /// A spread of 20 percent takes 3 to 2.4 and 3.6, which become the whole numbers 2 and 4.
    /// </summary>
    [Theory]
    [InlineData(10, 8, 12)]
    [InlineData(3, 2, 4)]
    public void DamageSpreadsAroundItsBase(double damage, int min, int max)
    {
        Assert.Equal(min, Calculations().CalculateMinDamage(Number(damage)));
        Assert.Equal(max, Calculations().CalculateMaxDamage(Number(damage)));
    }

    [Fact]
    public void ArmourRoundsItsShareUpAndShieldsTakeWhatTheyHave()
    {
        var calculations = Calculations();
        // The first argument is the armour there is, the second the damage. Half of 5 is 2.5,
        // rounded up to 3, but armour of 2 can't take more than 2.
        Assert.Equal(3, calculations.CalculateDamageBlockedByArmor(10, 5));
        Assert.Equal(2, calculations.CalculateDamageBlockedByArmor(2, 5));
        // 15 percent of 10 is 1.5, which becomes 2.
        Assert.Equal(2, calculations.CalculateKnockbackDamage(10));
        Assert.Equal(30, calculations.CalculateDamageBlockedByShield(30, 50, _attacker, _defender));

        // The shield that an enemy put on a friend takes all, and lets nothing be blocked.
        var friend = _board.AddUnit(_you, _board.Tile(2, 2));
        friend.GetComponent<ShieldComponent>().Initialize(30);
        friend.GetComponent<BlockChanceComponent>().Initialize(50);
        Assert.Equal(50, calculations.CalculateDamageBlockedByShield(30, 50, _attacker, friend));
        Assert.Empty(calculations.CalculateBlockChances(_attacker, friend, null));
        // Marked as friendly, the same shield follows the usual rules again: it takes its 30 of
        // the 50, and the unit's own chance to block counts.
        friend.GetComponent<ShieldComponent>().Friendly = true;
        Assert.Equal(30, calculations.CalculateDamageBlockedByShield(30, 50, _attacker, friend));
        Assert.Single(calculations.CalculateBlockChances(_attacker, friend, null));
    }

    [Fact]
    public void TheStrongestBlocksAreTriedFirstUntilOneSucceeds()
    {
        var chance = _defender.GetComponent<BlockChanceComponent>();
        var damage = _defender.GetComponent<BlockDamageComponent>();
        chance.Initialize(30);
        damage.Initialize(4);
        var (strong, failed, harmless) = (_board.NextId(), _board.NextId(), _board.NextId());
        chance.AddValue(strong, 60);
        damage.AddValue(strong, 9);
        chance.AddValue(failed, 60);
        damage.AddValue(failed, 20);
        // This entry gets a chance but no damage of its own, so it blocks with the unit's initial
        // 4.
        chance.AddValue(harmless, 60);

        var chances = Calculations().CalculateBlockChances(_attacker, _defender, [failed]);
        // The order is by blocked damage, not by chance: 9 comes before 4. With equal damage the
        // unit's own block, listed under NO_ENTITY, precedes the added one although its chance is
        // only 30. Ids passed as failed before are left out, even the strongest.
        Assert.Equal([new(strong, 60, 9), new(EntityId.NO_ENTITY, 30, 4), new(harmless, 60, 4)], chances);

        // The two entries put in front have a chance of 0 or a damage of 0. They use up no draw
        // and don't count as failed. So the first draw fails the block of 9, and the second lets
        // the block of 4 succeed: 10 - 4 = 6.
        var blocked = Calculations(false, true).ApplyRandomBlockDamage([new(failed, 0, 9), new(harmless, 50, 0), .. chances], 10);
        Assert.Equal((6, true), (blocked.Damage, blocked.DidBlock));
        Assert.Equal([strong], blocked.FailedBlockIds);
        // Without randomness the first entry applies, 10 - 9 = 1, and the result doesn't go below
        // 0.
        Assert.Equal((1, 0), (Calculations().ApplyBlockDamage(chances, 10), Calculations().ApplyBlockDamage(chances, 5)));

        _attacker.GetComponent<UnitComponent>().Affinity = UnitAffinity.Red;
        _defender.GetComponent<UnitComponent>().Affinity = UnitAffinity.Blue;
        _defender.GetComponent<UnitComponent>().Traits.Add(UnitTrait.ColorWeakness);
        // Red against a Blue unit with ColorWeakness doubles the chances: 30 becomes 60, and 60
        // stops at 100 instead of 120.
        Assert.Equal([100, 60, 100], Calculations().CalculateBlockChances(_attacker, _defender, [failed]).ConvertAll(entry => entry.BlockChance));
    }

    [Fact]
    public void ChancesOf0DrawNothing()
    {
        Assert.Equal(10, Calculations().ApplyRandomEvasion(0, 10, _attacker, _defender).Damage);
        Assert.Equal(new(10, false), Calculations().ApplyRandomCritDamage(0, 5, 10, _attacker, _defender));
        // A chance of 1 does need a draw. An evaded hit does no damage and is reported through
        // DidBlock.
        var evaded = Calculations(true).ApplyRandomEvasion(1, 10, _attacker, _defender);
        Assert.Equal((0, true), (evaded.Damage, evaded.DidBlock));
        Assert.Equal(new(15, true), Calculations(true).ApplyRandomCritDamage(1, 5, 10, _attacker, _defender));

        _defender.GetComponent<UnitComponent>().Traits.Add(UnitTrait.Impervious);
        _defender.GetComponent<ArmorComponent>().Initialize(3);
        _defender.GetComponent<ShieldComponent>().Initialize(2);
        // Impervious replaces the usual sum: 500 and 1 would make 501, yet the result is 15.
        Assert.Equal(15, Calculations().ApplyCritDamage(500, 1, _defender));
    }

    [Fact]
    public void BonusesOfEffectsAddUp()
    {
        // One effect is attached to both units, so its bonuses are asked for twice, with the
        // attacker as owner first and the defender second. Each expected total below comes from
        // these two answers.
        var effect = _board.AddEffect(EffectType.Fire, _attacker, _attacker, _defender);
        List<IEntity> owners = [];
        // The handler records who was asked, which also shows that nobody is asked twice. Override
        // grows with each call, so the two answers can be told apart.
        _effect["DamageBonusForAttack"] = arguments =>
        {
            var entities = (AbilityEntities)arguments[0]!;
            Assert.Same(effect, entities.Effect);
            owners.Add(entities.Owner);
            return new DamageBonus
            {
                Multiplier = 50, Addition = 3, Subtraction = 1, IgnoreArmor = 2, Override = owners.Count, AbilityOrEffect = EffectType.Fire, Sources = [entities.Owner],
            };
        };
        _effect["CappedDamageBonusForAttack"] = _ => new DamageBonus { CapModifier = 50, Cap = 10 };
        _effect["PiercingBonusForAttack"] = _ => new PiercingBonus(5);
        _attacker.GetComponent<AttackComponent>().Initialize(10);
        _attacker.GetComponent<AttackComponent>().Modify(_defender.Id, 4);

        var calculations = Calculations();
        var modifiers = calculations.CalculateAttackerModifiersForPrediction(_board.State, Attack);
        Assert.Equal([_attacker, _defender], owners);
        // Multipliers are multiplied, not added. The expected value is a product of the same
        // fixed-point numbers, because the comparison is exact.
        Assert.Equal(Number(1.5) * Number(1.5), modifiers.Multiplier);
        // Addition is (3 - 1) twice, piercing 5 twice and ignored armour 2 twice. Override isn't
        // summed: the 2 of the second answer stands.
        Assert.Equal((4, 10, 4, 2), ((int)modifiers.Addition, (int)modifiers.Piercing, (int)modifiers.IgnoreArmor, (int)modifiers.Override!.Value));
        Assert.Equal([_attacker, _defender], modifiers.ExtraDamageEntities[EffectType.Fire]);
        // The changed attack is shown, but the damage has it already.
        Assert.Equal([4, 50, 50], modifiers.DamageBonusesForInfo.Select(bonus => bonus.Multiplier).OfType<int>());
        // Each of the two modifiers adds half the damage but at most 10. So 40 gains 10 + 10
        // rather than 20 + 20, and a damage of 10 gains 5 + 5.
        Assert.Equal(60, calculations.CalculateCappedModifiers(modifiers, 40));
        Assert.Equal(20, calculations.CalculateCappedModifiers(modifiers, 10));
        // The cap limits reductions in the same way: 40 - 10 - 10 = 20.
        Assert.Equal(20, calculations.CalculateCappedModifiers(new() { CappedModifiers = [new(Number(-0.5), 10), new(Number(-0.5), 10)] }, 40));
    }

    [Fact]
    public void ABetterDefenceMakesHitsWeaker()
    {
        _defender.GetComponent<DefenseComponent>().Modify(_defender.Id, 20);
        var modifiers = Calculations().CalculateDefenderModifiersForPrediction(_board.State, Attack);
        Assert.Equal(Number(0.8), modifiers.Multiplier);
        Assert.Equal([-20], modifiers.DamageBonusesForInfo.ConvertAll(bonus => bonus.Multiplier!.Value));
    }

    [Fact]
    public void TheLastEffectDecidesTheKindOfDamage()
    {
        _board.AddEffect(EffectType.Fire, _attacker, _attacker, _defender);
        // The second answer depends on the first, so Acid can come out only if the result for one
        // unit is passed on to the next. A null answer keeps the kind there is, as with Chain.
        _effect["GetOverrideDamageProfile"] = arguments => ((AbilityEntities)arguments[0]!).DamageProfile switch
        {
            DamageProfileType.None => DamageProfileType.Flame,
            DamageProfileType.Flame => DamageProfileType.Acid,
            _ => null,
        };
        Assert.Equal(DamageProfileType.Acid, Calculations().AdjustDamageProfileType(Attack));
        Assert.Equal(DamageProfileType.Chain, Calculations().AdjustDamageProfileType(Attack with { DamageProfile = DamageProfileType.Chain }));
    }

    [Fact]
    public void ClassesBeatEachOtherInACircle()
    {
        var (attacker, defender) = (_attacker.GetComponent<UnitComponent>(), _defender.GetComponent<UnitComponent>());
        (attacker.Class, defender.Class) = (UnitClass.WAR, UnitClass.ROG);
        Assert.Equal(20, Calculations().CalculateClassBonusModifier(_attacker, _defender).Multiplier);
        (attacker.Affinity, defender.Affinity) = (UnitAffinity.Red, UnitAffinity.Blue);
        // The bonus for colours applies in place of the one for classes: 50, not 70.
        Assert.Equal(50, Calculations().CalculateClassBonusModifier(_attacker, _defender).Multiplier);
        Assert.Null(Calculations().CalculateClassBonusModifier(_defender, _attacker).Multiplier);
        // Even 1 point of shield on the defender takes the bonus away.
        _defender.GetComponent<ShieldComponent>().Initialize(1);
        Assert.Null(Calculations().CalculateClassBonusModifier(_attacker, _defender).Multiplier);
    }

    [Fact]
    public void ShotsAreWeakerWithAnEnemyBeside()
    {
        _attacker.GetComponent<UnitComponent>().Traits.Add(UnitTrait.Ranged);
        int? Reduction() => Calculations().CalculateRangedInMeleeReduction(_attacker, _attacker.GetTiles(_board.State), _board.State).Multiplier;
        // A friend beside the shooter doesn't count. An enemy does, unless its tile is 2 higher or
        // it is Steppable; a height of 1 still counts.
        _board.AddUnit(_you, _board.Tile(0, 3));
        Assert.Null(Reduction());
        var enemy = _board.AddUnit(_foe, _board.Tile(0, 1));
        Assert.Equal(-40, Reduction());
        _board.Tile(0, 1).GetComponent<TileComponent>().Elevation = 2;
        Assert.Null(Reduction());
        _board.Tile(0, 1).GetComponent<TileComponent>().Elevation = 1;
        Assert.Equal(-40, Reduction());
        enemy.GetComponent<UnitComponent>().Traits.Add(UnitTrait.Steppable);
        Assert.Null(Reduction());
    }

    [Fact]
    public void ClassHeightTrenchesAndEnemiesBesideCountTogether()
    {
        Fix64 Multiplier() => Calculations().CalculateAttackerModifiersForPrediction(_board.State, Attack).Multiplier;
        (_attacker.GetComponent<UnitComponent>().Class, _defender.GetComponent<UnitComponent>().Class) = (UnitClass.WAR, UnitClass.ROG);
        Assert.Equal(Number(1.2), Multiplier());
        _attacker.GetMainTile(_board.State)!.GetComponent<TileComponent>().Elevation = 1;
        Assert.Equal(Number(1.2) * Number(1.1), Multiplier());
        _attacker.GetComponent<UnitComponent>().Traits.Add(UnitTrait.Ranged);
        _board.AddUnit(_foe, _board.Tile(0, 1));
        Assert.Equal(Number(1.2) * Number(1.1) * Number(0.6), Multiplier());
        _board.AddEffect(EffectType.Trench, _defender, _defender);
        // The trench brings its own factor of 0.7 and cancels the attacker's height bonus, so 1.1
        // is gone from the product.
        Assert.Equal(Number(1.2) * Number(0.6) * Number(0.7), Multiplier());
    }

    [Fact]
    public void TrenchesProtectFromThoseOutside()
    {
        var calculations = Calculations();
        int? Reduction(ActiveAbilityType? ability = null) =>
            calculations.CalculateTrenchReduction(_attacker, _attacker.GetMainTile(_board.State)!, _defender, ability).Multiplier;

        _attacker.GetMainTile(_board.State)!.GetComponent<TileComponent>().Elevation = 1;
        Assert.Equal(10, calculations.CalculateElevationBonusModifier(_attacker, _attacker.GetMainTile(_board.State)!, _defender, _board.State).Multiplier);
        Assert.Null(Reduction());
        _board.AddEffect(EffectType.Trench, _defender, _defender);
        Assert.Null(calculations.CalculateElevationBonusModifier(_attacker, _attacker.GetMainTile(_board.State)!, _defender, _board.State).Multiplier);
        Assert.Equal(-30, Reduction(ActiveAbilityType.NormalAttack));
        Assert.Null(Reduction(ActiveAbilityType.Klunkbomb));
        _attacker.GetComponent<UnitComponent>().Traits.Add(UnitTrait.IndirectFire);
        Assert.Null(Reduction());
        // IndirectFire gets round the trench from the attacker's own tile, but not from the tile
        // next to the defender.
        Assert.Equal(-30, calculations.CalculateTrenchReduction(_attacker, _board.Tile(3, 2), _defender, null).Multiplier);
        // Without this the last null could come from IndirectFire instead of the tiles.
        _attacker.GetComponent<UnitComponent>().Traits.Clear();

        // The reduction ends only when the whole line, the defender's tile included, consists of
        // trenches. With columns 0 to 3 done it still applies.
        for (var column = 0; column < 4; column++) _board.Tile(column, 2).GetComponent<EntityComponent>().Id = "Trench";
        Assert.Equal(-30, Reduction());
        _board.Tile(4, 2).GetComponent<EntityComponent>().Id = "Trench";
        Assert.Null(Reduction());
    }

    [Fact]
    public void RepairsHaveBonusesOfTheirOwn()
    {
        _board.AddEffect(EffectType.Fire, _attacker, _attacker, _defender);
        var calls = 0;
        // The effect is on both units, so it answers twice: 1.5 * 0.8 for the multipliers and 2 +
        // 3 for the additions.
        _effect["RepairBonus"] = _ => calls++ == 0 ? new RepairBonus { Multiplier = 50, Addition = 2 } : new RepairBonus { Multiplier = -20, Addition = 3 };
        var calculations = new RepairCalculations();
        calculations.Init(_board.State, _effects);
        var modifier = calculations.CalculateRepairModifierForPrediction(_attacker, _defender, _attacker.GetUnitPosition(_board.State));
        Assert.Equal(Number(1.5) * Number(0.8), modifier.Multiplier);
        Assert.Equal(5, modifier.Addition);
        Assert.Equal(2, modifier.BonusesForInfo.Count);
    }
}
