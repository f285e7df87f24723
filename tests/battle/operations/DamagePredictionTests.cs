/*
 * Runs damage, healing and stat predictions against units in a real battle set up in code. Most
 * tests place a target, ask the battle's prediction object for a result and compare it with
 * numbers worked out from the configuration in the constructor. Others resolve a hit for real,
 * with scripted draws, to check which draws are made and in what order. One test ties the two
 * together by dealing random hits and comparing them with what was predicted.
 */
using KalnCore;

namespace KalnBattle.Tests;

public class DamagePredictionTests
{
    private readonly Battle _battle;
    private readonly ScriptedRandom _random;
    private readonly Piece _attacker;

    /// <summary>
    /// xUnit accepts only one public constructor, so the one with draws is private and reached
    /// through Drawing.
    /// </summary>
    public DamagePredictionTests() : this([]) { }

    private DamagePredictionTests(object[] draws)
    {
        // The random source is kept as well, so that a test can ask how many draws are left.
        _battle = new(_random = new ScriptedRandom(draws));
        _battle.Configuration.Damage = new()
        {
            ArmorPercentage = 50, DamageSpreadPercentage = 20, AllowOverkill = true, OverkillDmgPctOfHealth = 50, DamagedMachineDestroyChanceIncrease = 50,
            KnockbackPercentage = 25,
            DamageProfiles = new()
            {
                { DamageProfileType.Blast, new(DamageProfileType.Blast, 0, [DamageTrait.HitsMultipleMembers, DamageTrait.NoBlocking]) },
                { DamageProfileType.Piercing, new(DamageProfileType.Piercing, 40, null) },
            },
        };
        _attacker = _battle.Add(Battle.You, 4, 4, unit => (unit.CritChance, unit.CritDamage) = (10, 5));
    }

    /// <summary>
    /// Gives a second fixture with a battle of its own. Its attacker and defender have to be used
    /// with its prediction, not those of the running test.
    /// </summary>
    private static DamagePredictionTests Drawing(params object[] draws) => new(draws);

    private IDamagePrediction Prediction => _battle.Runner.DamagePrediction;

    /// <summary>
    /// Always uses the tile next to the attacker, so it is meant to be called once for each battle.
    /// </summary>
    private Piece Defender(Action<UnitConfiguration>? configure = null) => _battle.Add(Battle.Foe, 4, 5, configure);

    /// <summary>
    /// Only predicts, so it needs no draws. The profile is looked up by its type in the
    /// configuration above, or a default is used.
    /// </summary>
    private DamagePredictionResult Predict(Piece defender, int damage, DamageProfileType profile = DamageProfileType.None, bool spread = false, int hits = 1) =>
        Prediction.PredictAttack(
            new()
            {
                Attacker = _attacker.Entity, Defender = defender.Entity, UseDamageSpread = spread,
                DamageProfile = _battle.Runner.BattleQuery.GetDamageProfileOrDefault(profile),
            },
            () => damage, () => hits);

    private static void Shield(Piece unit, int amount) => unit.Entity.GetComponent<ShieldComponent>().Initialize(amount);

    /// <summary>
    /// Resolves one actual hit, which may draw for evasion and blocks.
    /// </summary>
    private DamageAppliedResult Resolve(Piece defender, DealDamageInfo hit) => Prediction.CalculateDamageOperation(_attacker.Entity, defender.Entity, hit);

    /// <summary>The damage to health, armour and shield.</summary>
    private static string Text(DamagePredictionResult result)
    {
        // A range whose ends are equal is written as one number, so "3 4 3" says that nothing is
        // uncertain.
        return $"{Range(result.HealthDamage)} {Range(result.ArmorDamage)} {Range(result.ShieldDamage)}";
        static string Range(MinMaxDamage range) => range.Min == range.Max ? $"{range.Min}" : $"{range.Min}-{range.Max}";
    }

    /// <inheritdoc cref="Text(DamagePredictionResult)"/>
    private static string Text(DamageAppliedResult result) => $"{result.HealthDamage} {result.ArmorDamage} {result.ShieldDamage}";

    [Fact]
    public void ShieldArmourAndHealthShareTheDamage()
    {
        var defender = Defender(unit => (unit.Armor, unit.FixedArmor) = (6, 2));
        Shield(defender, 3);
        // The shield takes 3 of the 12 and fixed armour 2, which leaves 7. Armour takes half, 3.5
        // rounded up to 4, and health loses 3.
        Assert.Equal("3 4 3", Text(Predict(defender, 12)));
        // A spread of 20 percent makes 12 into 10 to 14. After shield and fixed armour 5 to 9 are
        // left, of which armour takes 3 to 5.
        Assert.Equal("2-4 3-5 3", Text(Predict(defender, 12, spread: true)));
        Assert.Equal("3 4 3", Text(Predict(defender, 12, DamageProfileType.Piercing)));
        Assert.Equal("0 0 0", Text(Predict(defender, 0)));
        // The shield comes before fixed armour, so it loses the full 2.
        Assert.Equal("0 0 2", Text(Predict(defender, 2)));

        // Later hits find no shield, and what armour is left.
        var three = Predict(defender, 12, hits: 3);
        // The first hit does 3 4 3. The second has 10 left after fixed armour, but only 2 armour
        // to meet, so health loses 8. The third takes 10 from health: 3 + 8 + 10 = 21. Fixed
        // armour isn't used up and works on each hit.
        Assert.Equal("21 6 3", Text(three));
        Assert.Equal((3, 30, 6), (three.AppliedHits, three.TotalDamage.Max, three.AccurateArmorDamage.Max));
        Assert.Equal([12, 12, 12], three.IndividualHitDamage);
    }

    /// <summary>
    /// The last number is the outcome without a block. The shares are whole numbers and need not
    /// add up to 100: 30 and 69 make 99.
    /// </summary>
    [Theory]
    [InlineData("30", "30 69")]
    [InlineData("20", "19 80")]
    [InlineData("50", "50 50")]
    [InlineData("50 50 50", "50 25 18 6")]
    public void BlocksShareTheOutcomes(string chances, string expected)
    {
        var defender = Defender(unit => unit.BlockDamage = 4);
        var component = defender.Entity.GetComponent<BlockChanceComponent>();
        var values = chances.Split(' ').Select(int.Parse).ToList();
        component.InitialValue = values[0];
        // The ids only have to differ from each other. The added chances have no block damage of
        // their own.
        for (var i = 1; i < values.Count; i++) component.AddValue((EntityId)(900 + i), values[i]);

        var result = Predict(defender, 10);
        Assert.Equal(expected, string.Join(" ", [.. result.BlockScenarios.Select(scenario => scenario.Probability), result.DefaultScenario.Probability]));
        Assert.Equal((10, 6), (result.HealthDamage.Max, result.HealthDamageWithBlock.Max));
        // Blast has the NoBlocking trait, so the chances to block produce no outcomes at all.
        Assert.Empty(Predict(defender, 10, DamageProfileType.Blast).BlockScenarios);
    }

    [Fact]
    public void TraitsLimitTheDamage()
    {
        // Four members share 40 health, 10 each. With 35 left the wounded member has 5, and a hit
        // on a single member can't do more than that. Blast reaches the others too and does its
        // full 30.
        var squad = Defender(unit => (unit.Health, unit.NumberOfMembers, unit.RemainingHealth) = (40, 4, 35));
        var resilient = _battle.Add(Battle.Foe, 5, 4, unit => (unit.Health, unit.Traits) = (20, [UnitTrait.Resilient]));
        var impervious = _battle.Add(Battle.Foe, 3, 4, unit => (unit.Armor, unit.Traits) = (4, [UnitTrait.Impervious]));
        var armoured = _battle.Add(Battle.Foe, 4, 3, unit => (unit.FixedArmor, unit.Traits) = (3, [UnitTrait.MkXPondrel]));
        Assert.Equal("5 0 0", Text(Predict(squad, 30)));
        Assert.Equal("30 0 0", Text(Predict(squad, 30, DamageProfileType.Blast)));
        Assert.Equal(5, Prediction.CalculateDirectDamage(30, squad.Entity, hitsMultipleMembers: false));
        Assert.Equal(30, Prediction.CalculateDirectDamage(30, squad.Entity, hitsMultipleMembers: true));

        // Resilient leaves 1 health unless the hit is an overkill. With health of 20 and 50
        // percent that takes 30, so 29 isn't enough.
        Assert.Equal("19 0 0", Text(Predict(resilient, 29)));
        Assert.Equal("30 0 0", Text(Predict(resilient, 30)));

        // Its armour works twice.
        Assert.Equal("4 0 0", Text(Predict(armoured, 10)));

        // Ordinary hits do nothing to Impervious, while a critical one takes all health and
        // armour. The range covers both, until the chance of a critical hit is set to 0.
        Assert.Equal("0-100 0-4 0", Text(Predict(impervious, 1)));
        _attacker.Entity.GetComponent<CritChanceComponent>().InitialValue = 0;
        Assert.Equal("0 0 0", Text(Predict(impervious, 1000)));
    }

    [Fact]
    public void WhatIsPredictedIsDealt()
    {
        // This battle is configured without spread, so a hit has one exact result and can be
        // compared with the maximum of the prediction.
        var battle = new Battle();
        battle.Configuration.Damage = new()
        {
            ArmorPercentage = 30, ClassBonus = 25, AffinityBonus = 50, RangedInMeleeReductionPercentage = -40, ElevationBonus = 35,
            DamageProfiles = _battle.Configuration.Damage.DamageProfiles,
        };
        var (attacker, defender) = (battle.Add(Battle.You, 4, 4), battle.Add(Battle.Foe, 4, 5));
        battle.Start();
        // The fixed seed makes the rounds repeatable.
        var (runner, processor, random) = (battle.Runner, battle.Runner.OperationProcessor, new Random(1));
        var (yours, theirs) = (attacker.Entity.GetComponent<UnitComponent>(), defender.Entity.GetComponent<UnitComponent>());
        UnitTrait[] traits = [UnitTrait.ColorWeakness, UnitTrait.Resilient, UnitTrait.MkXPondrel];
        for (var i = 0; i < 500; i++)
        {
            // Stats are set again in each round, so damage from the previous one can't affect it.
            defender.Entity.GetComponent<HealthComponent>().Initialize(900);
            defender.Entity.GetComponent<NumberOfMembersComponent>().Initialize(random.Next(1, 6));
            defender.Entity.GetComponent<ArmorComponent>().Initialize(random.Next(40));
            defender.Entity.GetComponent<ArmorComponent>().Type = (DamageType)random.Next(3);
            defender.Entity.GetComponent<ShieldComponent>().Initialize(random.Next(40));
            defender.Entity.GetComponent<FixedArmorComponent>().InitialValue = random.Next(20);
            // Modifications add up, so the old one has to go before the next is made.
            defender.Entity.GetComponent<DefenseComponent>().Reset();
            defender.Entity.GetComponent<DefenseComponent>().Modify(defender.Id, random.Next(60));
            battle.Tile(4, 4).GetComponent<TileComponent>().Elevation = random.Next(2);
            (yours.Class, theirs.Class) = ((UnitClass)random.Next(3), (UnitClass)random.Next(3));
            (yours.Affinity, theirs.Affinity) = ((UnitAffinity)random.Next(5), (UnitAffinity)random.Next(5));
            yours.DamageType = (DamageType)random.Next(3);
            theirs.Traits = [traits[random.Next(3)]];
            yours.Traits = random.Next(2) == 0 ? [UnitTrait.Ranged] : [];

            var damage = random.Next(300);
            var profile = random.Next(2) == 0 ? DamageProfileType.Piercing : DamageProfileType.Blast;
            // The prediction has to come before the attack, while shield and armour are still
            // untouched.
            var predicted = runner.BattleQuery.GetAttackPrediction(
                attacker.Entity, defender.Entity, attacker.Entity.GetUnitPosition(battle.State), ActiveAbilityType.NormalAttack, () => damage, () => 1,
                damageProfile: runner.BattleQuery.GetDamageProfileOrDefault(profile));
            // Only the differences to these values are compared, since the attack changes the unit
            // itself.
            var before = (defender.Health, defender.Armor, defender.Stat(StatType.Shield));
            processor.StartAttack(attacker.Entity, defender.Entity, default);
            processor.AttackDamage(attacker.Entity, defender.Entity, ActiveAbilityType.NormalAttack, new(new(damage)) { DamageProfile = profile });
            processor.FinishAttack(attacker.Entity, defender.Entity, default);
            Assert.Equal(
                (predicted.HealthDamage.Max, predicted.ArmorDamage.Max, predicted.ShieldDamage.Max),
                (before.Health - defender.Health, before.Armor - defender.Armor, before.Item3 - defender.Stat(StatType.Shield)));
        }
    }

    [Fact]
    public void AHitDrawsEvasionFirstThenTheBlocks()
    {
        var hit = new DealDamageInfo { Damage = 11, DamageType = DamageType.Physical };

        // The draws come in the order in which they are used. Damage of 11 meets a shield of 4,
        // which loses it even if the hit is evaded. Of the 7 left a block takes 3, and armour and
        // health get 2 each. Without a block armour takes 4 and health 3. The id 0 names the
        // unit's own block as failed. Forced or prevented blocks draw nothing, not even for
        // evasion. CappedDamage lowers 7 to 6, and ArmorFirst uses up all 5 armour before health
        // loses 2.
        foreach (var (draws, info, expected) in new (object[], DealDamageInfo, string)[]
        {
            ([true], hit, "0 0 4 evaded first"),
            ([false, true], hit, "2 2 4 blocked first"),
            ([false, false], hit, "3 4 4 first 0"),
            ([], hit with { ForceBlock = true }, "2 2 4 blocked first"),
            ([], hit with { PreventBlock = true, BypassArmor = true, CappedDamage = 6 }, "6 0 4 first"),
            ([], hit with { PreventBlock = true, ArmorFirst = true, PreviousHitsDamage = 1 }, "2 5 4"),
        })
        {
            // Each case needs a fresh battle, both for its own draws and for an unhurt defender.
            var test = Drawing(draws);
            var defender = test.Defender(unit => (unit.Armor, unit.BlockChance, unit.BlockDamage) = (5, 10, 3));
            defender.Entity.GetComponent<EvasionChanceComponent>().InitialValue = 10;
            Shield(defender, 4);
            var result = test.Resolve(defender, info);
            var text = Text(result) + (result.DidEvade ? " evaded" : "") + (result.DidBlock ? " blocked" : "") + (result.IsFirstDamagingHit ? " first" : "") +
                (result.FailedBlockIds == null ? "" : " " + string.Join(" ", result.FailedBlockIds.Select(id => (int)id)));
            // With 0 remaining, no scripted draw was skipped.
            Assert.Equal((expected, 0), (text, test._random.Remaining));
        }
    }

    [Fact]
    public void MachinesHaveNoHealthToLose()
    {
        var machine = Blueprints.Machine((EntityId)9999);
        var result = Prediction.PredictAttack(new() { Attacker = _attacker.Entity, Defender = machine, Damage = 50 }, () => 50, () => 2);
        Assert.Equal(("0 0 0", 2, false), (Text(result), result.AppliedHits, result.MightBeKill));
        // A failed draw at 30 doesn't destroy the machine but damages it. At 100 it is destroyed
        // without a draw.
        Assert.Equal(new(false, true), Drawing(false).Prediction.ResolveMachineHit(machine, 30));
        Assert.Equal(new(true, false), Prediction.ResolveMachineHit(machine, 100));
        // The chance is still 30, so resolving a hit doesn't mark the machine as damaged by
        // itself. With the flag added it rises by half, to 45.
        Assert.Equal(30, Prediction.GetMachineDestroyChance(_attacker.Entity, machine, 30));
        machine.GetComponent<UnitFlagsComponent>().Add(UnitFlag.DamagedMachine);
        Assert.Equal(45, Prediction.GetMachineDestroyChance(_attacker.Entity, machine, 30));
        // A machine that is damaged already isn't reported as damaged again, and one that is
        // Downed can't be destroyed even at 100.
        Assert.Equal(default, Drawing(false).Prediction.ResolveMachineHit(machine, 30));
        machine.GetComponent<UnitFlagsComponent>().Add(UnitFlag.Downed);
        Assert.Equal(default, Prediction.ResolveMachineHit(machine, 100));
    }

    [Fact]
    public void CriticalHitsAreDrawnUnlessForced()
    {
        var test = Drawing(true, 7);
        var defender = test.Defender();
        var (attacker, target) = (test._attacker.Entity, defender.Entity);
        Assert.Equal(new(15, true), test.Prediction.CalculateCriticalDamage(attacker, target, 10, forceCritical: true, ActiveAbilityType.NormalAttack));
        // The forced hit left both draws untouched. The next call uses true, and the range uses 7.
        Assert.Equal(2, test._random.Remaining);
        Assert.Equal(new(15, true), test.Prediction.CalculateCriticalDamage(attacker, target, 10, forceCritical: false, ActiveAbilityType.NormalAttack));
        // The larger number is given first here, and the range still takes a draw.
        Assert.Equal(7, test.Prediction.RandomlyResolveMinMaxDamage(new(7, 5)));
        Assert.Equal(0, test._random.Remaining);

        // Opposite colours make it twice as likely.
        (attacker.GetComponent<UnitComponent>().Affinity, target.GetComponent<UnitComponent>().Affinity) = (UnitAffinity.Red, UnitAffinity.Blue);
        // Colours alone change nothing. The target also needs ColorWeakness, and the doubling from
        // 10 to 20 ends when both have the same colour.
        Assert.Equal(10, ((DamagePrediction)test.Prediction).GetCritChance(attacker, target));
        target.GetComponent<UnitComponent>().Traits.Add(UnitTrait.ColorWeakness);
        Assert.Equal(20, ((DamagePrediction)test.Prediction).GetCritChance(attacker, target));
        attacker.GetComponent<UnitComponent>().Affinity = UnitAffinity.Blue;
        Assert.Equal(10, ((DamagePrediction)test.Prediction).GetCritChance(attacker, target));
    }

    [Fact]
    public void EffectsChangeCriticalHitsHealsAndRepairs()
    {
        AbilityConfiguration howl = new(), merry = new();
        howl.Add(AbilityVariableType.extraCritChance, ["25"]);
        merry.Add(AbilityVariableType.extraHpToHeal, ["5"]);
        _battle.Configuration.Abilities.Add(ActiveAbilityType.WarHowl, howl);
        _battle.Configuration.Abilities.Add(TriggeredAbilityType.SingleHeal, merry);
        _battle.Configuration.Abilities.Add(TriggeredAbilityType.CrackwispField, new AbilityConfiguration(AbilityConstantType.healthPct, 40));
        // Far from the healer, so it isn't counted as one beside it, and with 60 health missing no
        // heal below is cut short.
        var wounded = _battle.Add(Battle.You, 8, 8, unit => unit.RemainingHealth = 40);
        foreach (var column in (int[])[3, 5]) _battle.Add(Battle.You, column, 4);
        var position = _attacker.Entity.GetUnitPosition(_battle.State);
        Give(EffectType.WarHowl_ExtraDamage_Unstoppable, _attacker);
        // The attacker's own 10 plus 25 from the effect.
        Assert.Equal(35, ((DamagePrediction)Prediction).GetCritChance(_attacker.Entity, wounded.Entity, ActiveAbilityType.NormalAttack));

        // Each friend beside the healer adds to it.
        Give(EffectType.TheMoreTheMerrier_ExtraHeal, _attacker);
        // Two friends stand beside the healer, so 20 + 2 * 5 = 30.
        Assert.Equal(30, Prediction.PredictHeal(_attacker.Entity, position.MainTile, wounded.Entity, 20, HealScope.Unit).TotalHeal);
        Give(EffectType.CrackwispField_RepairReduction, wounded);
        // The reduction of 40 percent applies after the addition: 30 * 0.6 = 18. The repair gives
        // the same.
        Assert.Equal(18, Prediction.PredictHeal(_attacker.Entity, position.MainTile, wounded.Entity, 20, HealScope.Unit).TotalHeal);
        Assert.Equal(18, Prediction.PredictRepair(_attacker.Entity, wounded.Entity, position, 20, HealScope.Unit).TotalHeal);

        // Adds the effect by running an ability with the unit as its owner, at level 1, so it goes
        // through the battle's own rules.
        void Give(EffectType effect, Piece unit) =>
            _battle.Run(_battle.DSL.AddEffect(effect, _battle.DSL.AbilityStateFromLevel(_battle.DSL.Direct(1)), _battle.DSL.Owner, _battle.DSL.Owner), unit);
    }

    [Fact]
    public void OverkillCountsTheWholeAttack()
    {
        var defender = Defender(unit => (unit.Health, unit.RemainingHealth) = (20, 5));
        // Against the 5 health left, 7.5 would be enough.
        Assert.True(Prediction.IsOverkill(defender.Entity, 10, isCritical: false, forceOverkill: false));
        // Measured from 20 health, the attack has done 15 so far and needs 30 in all. Another 10
        // makes 25, another 15 just reaches it.
        Assert.False(Prediction.IsOverkill(defender.Entity, 10, isCritical: false, forceOverkill: false, targetHealthBeforeAttack: 20));
        Assert.True(Prediction.IsOverkill(defender.Entity, 15, isCritical: false, forceOverkill: false, targetHealthBeforeAttack: 20));
        Assert.False(Prediction.IsOverkill(defender.Entity, 99, isCritical: false, forceOverkill: true, minimumHealth: 1));
        // An earlier hit has taken 10 more than there were.
        (defender.Entity.GetComponent<HealthComponent>().RemainingValue, defender.Entity.GetComponent<HealthComponent>().OverReduce) = (0, 10);
        // The 20 lost and the 10 in excess make 30, so the attack counts as overkill even with no
        // new damage.
        Assert.True(Prediction.IsOverkill(defender.Entity, 0, isCritical: false, forceOverkill: false, targetHealthBeforeAttack: 20));
    }

    [Fact]
    public void AbilitiesMeetShieldArmourAndSquadButNoBlock()
    {
        var defender = Defender(unit => (unit.FixedArmor, unit.BlockChance, unit.BlockDamage) = (2, 100, 50));
        Shield(defender, 3);
        defender.Entity.GetComponent<DefenseComponent>().Modify(defender.Id, 50);
        // The shield takes 3 and fixed armour 2. The remaining 5 are halved by the defence of 50,
        // and 2.5 counts as 3. A block, certain here and worth 50, would have left nothing.
        Assert.Equal(3 + 3, Prediction.CalculateAbilityDamage(
            10, _attacker.Entity, _attacker.Entity.GetMainTile(_battle.State), defender.Entity, ActiveAbilityType.None, null, DamageType.Universal,
            _battle.Runner.BattleQuery.GetDamageProfileOrDefault(DamageProfileType.None), 0));
        Assert.Equal(25, Prediction.GetKnockback(defender.Entity));
        defender.Entity.GetComponent<UnitComponent>().Traits.Add(UnitTrait.Immune);
        Assert.Equal(0, Prediction.GetKnockback(defender.Entity));
    }

    [Fact]
    public void HealingFillsUpWhatIsMissing()
    {
        var wounded = Defender(unit => (unit.Health, unit.RemainingHealth, unit.Armor) = (60, 50, 10));
        var squad = _battle.Add(Battle.Foe, 5, 4, unit => (unit.Health, unit.NumberOfMembers, unit.RemainingHealth) = (30, 3, 15));
        var boss = _battle.Add(Battle.Foe, 5, 6, unit => unit.Health = 60);
        // No case here depends on where the healer stands, so its tile is null.
        HealPredictionResult Heal(Piece target, int amount, HealScope scope = HealScope.Unit) =>
            Prediction.PredictHeal(_attacker.Entity, null!, target.Entity, amount, scope);

        Assert.Equal(new(50, 10), Heal(wounded, 30));
        // A negative heal takes health away but leaves 1, or the minimum value if one is set: from
        // 50 down to 20 is -30.
        Assert.Equal(new(50, -49), Heal(wounded, -80));
        wounded.Entity.GetComponent<HealthComponent>().MinimumValue = 20;
        Assert.Equal(new(50, -30), Heal(wounded, -80));
        // Three members have 10 each, so with 15 left the second has 5 missing. UnitMember fills
        // up only that one, Unit the whole squad.
        Assert.Equal(new(15, 5), Heal(squad, 30, HealScope.UnitMember));
        Assert.Equal(new(15, 15), Heal(squad, 30));

        wounded.Entity.GetComponent<ArmorComponent>().RemainingValue = 3;
        // Health and armour don't share the 12. Each is filled up on its own, 10 and 7, which is
        // 17 in all.
        Assert.Equal(new(50, 3, 10, 7), Prediction.PredictRepair(_attacker.Entity, wounded.Entity, _attacker.Entity.GetUnitPosition(_battle.State), 12, HealScope.Unit));
        Assert.Equal(new(3, 0), Prediction.PredictArmorRestore(null!, wounded.Entity, 12, DamageType.Magical));

        boss.Entity.GetComponent<UnitComponent>().IsBoss = true;
        var health = boss.Entity.GetComponent<HealthComponent>();
        (health.MaximumValue, health.RemainingValue) = (90, 80);
        // The boss has 80 of at most 90, yet the heal gives it nothing.
        Assert.Equal(new(80, 0), Heal(boss, 12));
    }

    /// <summary>
    /// Add shares out everything, the remainder going to the first, even to units that miss
    /// nothing. FillUp gives no more than is missing and passes the rest on: of 5 each, the first
    /// needs 2 and the second gets 8. A unit that misses nothing doesn't appear in the result.
    /// </summary>
    [Theory]
    [InlineData(StatAddMode.Add, 7, "0 0 0", "3 2 2")]
    [InlineData(StatAddMode.FillUp, 10, "2 20", "2 8")]
    [InlineData(StatAddMode.FillUp, 30, "1 10 12", "1 10 12")]
    [InlineData(StatAddMode.FillUp, 30, "20 0 5", "20 5")]
    public void StolenStatsAreHandedOutInEqualShares(StatAddMode mode, int amount, string missing, string expected)
    {
        var victim = Defender();
        var takers = missing.Split(' ').Select((text, index) => _battle.Add(Battle.You, index, 0, unit => unit.RemainingHealth = 100 - int.Parse(text))).ToList();
        var result = Prediction.PredictStealStat(
            victim.Entity, [takers.ConvertAll(taker => taker.Entity)], StatType.Health, StatType.Health, mode, amount);
        // The victim loses the whole amount, even if the takers can use only 23 of 30.
        Assert.Equal((100, -amount), (result.CurrentRemainingTargetStatAmount, result.RemainingTargetStatAmountChange));
        var given = result.DistributionPredictionResult.DistributionPredictionResults;
        Assert.Equal(expected, string.Join(" ", takers.Where(taker => given.ContainsKey(taker.Entity)).Select(taker => given[taker.Entity].TotalChangeRemaining)));
    }
}
