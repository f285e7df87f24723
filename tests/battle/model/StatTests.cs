/*
 * Checks how a stat gets its current value from an initial value, modifications and overrides kept
 * per source entity, and the bounds of its kind. Stats that fill up, such as health and armor, add
 * a remaining value that drains and refills below a maximum. The helpers Stat and FillUp create a
 * component and initialize it, and _a and _b stand for two sources whose contributions must stay
 * apart.
 */
namespace KalnBattle.Tests;

public class StatTests
{
    private static readonly EntityId _a = (EntityId)10, _b = (EntityId)11;

    /// <summary>
    /// The new() constraint only allows a constructor without arguments, so the value has to come
    /// through Initialize.
    /// </summary>
    private static T Stat<T>(int value) where T : StatComponent, new()
    {
        var stat = new T();
        stat.Initialize(value);
        return stat;
    }

    private static T FillUp<T>(int value) where T : FillUpStatComponent, new()
    {
        var stat = new T();
        stat.Initialize(value);
        return stat;
    }

    [Fact]
    public void SumsTheModificationsOfAllSources()
    {
        var attack = Stat<AttackComponent>(10);
        attack.Modify(_a, 5);
        attack.Modify(_b, 3);
        Assert.Equal(18, attack.CurrentValue);
        Assert.Equal(5, attack.GetStatPart(StatPart.Modification, _a));
        attack.ReverseModification(_a);
        // Reversing twice is harmless: the second call finds nothing from _a, and 10 + 3 remains.
        attack.ReverseModification(_a);
        Assert.Equal(13, attack.CurrentValue);
        // Modifications of one source add up, and a sum of zero removes the entry instead of
        // keeping a 0.
        attack.Modify(_b, -3);
        Assert.Empty(attack.Modifications);
        Assert.Equal(10, attack.CurrentValue);
    }

    /// <summary>
    /// The first three rows land on a half: 7.5 becomes 8, 6.5 becomes 6 and -2.5 becomes -2.
    /// </summary>
    [Theory]
    [InlineData(15, 50, 8)]
    [InlineData(13, 50, 6)]
    [InlineData(10, -25, -2)]
    [InlineData(100, 33, 33)]
    public void MultipliersRoundHalvesToEven(int initial, int percentage, int modification)
    {
        var attack = Stat<AttackComponent>(initial);
        attack.Modify(_a, percentage, isMultiplier: true);
        Assert.Equal(modification, attack.ModificationValue);
        // The percentage is kept and applied again to the new initial value. Doubling that value
        // makes the product whole, for instance 50% of 30 is 15, so the integer division below
        // loses nothing.
        attack.ApplyModifier(new(StatType.Attack, StatPart.Initial, 2 * initial), _a);
        Assert.Equal(2 * initial * percentage / 100, attack.ModificationValue);
    }

    [Fact]
    public void ASourceKeepsItsKindOfModification()
    {
        var attack = Stat<AttackComponent>(20);
        attack.Modify(_a, 50, isMultiplier: true);
        // The first call makes _a a multiplier, so this 10 adds to its percentage although the
        // flag is missing: 60% of 20 is 12, giving 32. A flat 10 would give 40.
        attack.Modify(_a, 10);
        Assert.Equal(32, attack.CurrentValue);
    }

    [Fact]
    public void TheLastOverrideCounts()
    {
        var attack = Stat<AttackComponent>(10);
        attack.Override(_a, 4, isModifiable: false);
        attack.Override(_b, 9, isModifiable: true);
        attack.Modify(_a, 2);
        // The override of _b came last and allows modifications: 9 + 2.
        Assert.Equal(11, attack.CurrentValue);
        // A source that overrides again changes its value but keeps its place, so _b still wins.
        // Once _b is gone, the 5 of _a shows, without the + 2 because it is not modifiable.
        attack.Override(_a, 5, isModifiable: false);
        Assert.Equal(9, attack.OverrideValue);
        attack.RemoveOverride(_b);
        Assert.Equal(5, attack.CurrentValue);

        // Nothing of the time before a reset may hide a later override.
        attack.Override(_b, 9, isModifiable: true);
        // The order starts afresh here: _a is now first and _b second, so removing _b uncovers the
        // 6.
        attack.Reset();
        attack.Override(_a, 6, isModifiable: false);
        attack.Override(_b, 7, isModifiable: false);
        attack.RemoveOverride(_b);
        Assert.Equal(6, attack.CurrentValue);
    }

    [Fact]
    public void StaysWithinItsBounds()
    {
        Assert.Equal(100, Modified<CritChanceComponent>(80, 50));
        Assert.Equal(100, Modified<BlockChanceComponent>(80, 50));
        // Extra hits may go below zero, while fixed armor stops at 0.
        Assert.Equal(-2, Modified<ExtraHitsComponent>(0, -2));
        Assert.Equal(0, Modified<FixedArmorComponent>(0, -2));
        // Movement does not fall below 1 for a unit that can move, but an initial value of 0 stays
        // 0.
        Assert.Equal(1, Modified<MovementComponent>(3, -5));
        Assert.Equal(0, Modified<MovementComponent>(0, -5));
        // The answer is the part of a change that still has an effect: an attack of 3 can lose
        // only 3 of the 8. Extra hits have no floor, so the full -8 fits.
        Assert.Equal(-3, Stat<AttackComponent>(3).ModificationThatCanBeAdded(-8));
        Assert.Equal(8, Stat<AttackComponent>(3).ModificationThatCanBeAdded(8));
        Assert.Equal(-8, Stat<ExtraHitsComponent>(3).ModificationThatCanBeAdded(-8));

        static int Modified<T>(int value, int modification) where T : StatComponent, new()
        {
            var stat = Stat<T>(value);
            stat.Modify(_a, modification);
            return stat.CurrentValue;
        }
    }

    [Fact]
    public void ModifiersReachTheirPart()
    {
        var attack = Stat<AttackComponent>(10);
        // A new current value is stored as the modification that leads to it, here 7 - 10 = -3 for
        // _a.
        attack.ApplyModifier(new(StatType.Attack, StatPart.Current, 7), _a);
        Assert.Equal((7, -3), (attack.CurrentValue, attack.GetModificationFromEntity(_a)));
        // The source inside the modifier, _b, takes precedence over the _a passed along. The
        // earlier -3 still applies to the modifiable override, so 4 becomes 1.
        attack.ApplyModifier(new(new(StatType.Attack, StatPart.Override), 4, true, _b), _a);
        Assert.Equal((1, 4, 4), (attack.CurrentValue, attack.GetStatPart(StatPart.Override), attack.GetStatPart(StatPart.Override, _b)));
        Assert.Throws<NotImplementedException>(() => attack.ApplyModifier(new(StatType.Attack, StatPart.Maximum, 7), _a));
        Assert.Throws<ArgumentOutOfRangeException>("statPart", () => attack.GetStatPart(StatPart.CurrentPct));

        var health = FillUp<HealthComponent>(10);
        // Raising the maximum does not heal: 10 remain and 20 are missing. The multiplier below
        // works on the raised maximum, 30 + 3.
        health.ApplyModifier(new(StatType.Health, StatPart.Maximum, 30));
        Assert.Equal((30, 10, 20), (health.CurrentMaximumValue, health.RemainingValue, health.Missing()));
        health.ApplyModifier(new(new(StatType.Health, StatPart.MultiplierModification), 10, false, _a));
        Assert.Equal(33, health.CurrentMaximumValue);
    }

    [Fact]
    public void FillUpStatsDrainAndFill()
    {
        var health = FillUp<HealthComponent>(100);
        // Reduce returns what was really taken, and the surplus of 30 goes to OverReduce. Filling
        // up clears that surplus without paying it off first, so the full 40 arrive.
        Assert.Equal(100, health.Reduce(130, ignoreMinimum: false));
        Assert.Equal((0, 30), (health.RemainingValue, health.OverReduce));
        Assert.Equal(40, health.FillUp(40));
        Assert.Equal((40, 0), (health.RemainingValue, health.OverReduce));

        health.Initialize(10);
        // A minimum stops the loss at 1, and what it holds back does not count as surplus.
        // Ignoring the minimum takes the last point.
        health.MinimumValue = 1;
        Assert.Equal(9, health.Reduce(25, ignoreMinimum: false));
        Assert.Equal(0, health.OverReduce);
        Assert.Equal(1, health.Reduce(25, ignoreMinimum: true));
    }

    /// <summary>
    /// Halves round to even, so 12.5 gives 12 and 37.5 gives 38. A negative remainder counts as 0,
    /// and a maximum of 0 gives int.MaxValue instead of a division by zero.
    /// </summary>
    [Theory]
    [InlineData(1, 8, 12)]
    [InlineData(3, 8, 38)]
    [InlineData(7, 9, 78)]
    [InlineData(-1, 8, 0)]
    [InlineData(0, 0, int.MaxValue)]
    public void TellsTheShareThatRemains(int remaining, int maximum, int percentage)
    {
        var health = FillUp<HealthComponent>(maximum);
        health.RemainingValue = remaining;
        Assert.Equal(percentage, health.GetStatPart(StatPart.CurrentPct));
    }

    [Fact]
    public void MultiValueStatsKeepTheValuesOfTheirSources()
    {
        var block = Stat<BlockDamageComponent>(18);
        block.Modify(_b, 2);
        block.AddValue(_a, 5);
        block.AddValue(_a, 0);
        // The modification of _b applies to the value of _a as well when it is asked for by
        // entity, 5 + 2, whereas the full list shows the bare 5. The stat's own value stands under
        // NO_ENTITY.
        Assert.Equal(new(_a, 7), block.GetValueByEntity(_a));
        Assert.Equal([new(EntityId.NO_ENTITY, 20), new(_a, 5)], block.GetAllValues());
        // Reset drops the values of other sources but leaves the + 2, so the stat's own value is
        // still 20.
        block.Reset();
        Assert.Equal([new(EntityId.NO_ENTITY, 20)], block.GetAllValues());
    }

    /// <summary>
    /// With a maximum of 0, having nothing left does not mean death unless a minimum value is set,
    /// as in the last row.
    /// </summary>
    [Theory]
    [InlineData(0, 10, null, true)]
    [InlineData(1, 10, null, false)]
    [InlineData(0, 0, null, false)]
    [InlineData(0, 0, -1, true)]
    public void AUnitWithoutHealthIsAliveUnlessToldOtherwise(int remaining, int maximum, int? minimum, bool dead)
    {
        var health = FillUp<HealthComponent>(maximum);
        (health.RemainingValue, health.MinimumValue) = (remaining, minimum);
        Assert.Equal(dead, health.IsDead());
    }

    [Fact]
    public void ArmorAnswersToItsKindOfDamage()
    {
        var armor = FillUp<ArmorComponent>(10);
        armor.RemainingValue = 7;
        armor.Type = DamageType.Physical;
        Assert.False(armor.MatchesDamageType(DamageType.Magical));
        Assert.True(armor.MatchesDamageType(DamageType.Universal));
        Assert.Equal(0, armor.FillUp(5, DamageType.Magical));
        // Without a damage type no match is required, and just the 3 missing points fit.
        Assert.Equal(3, armor.FillUp(5, null));
    }
}
