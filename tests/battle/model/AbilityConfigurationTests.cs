/*
 * Pins down how an ability configuration answers lookups: variables hold a text per level and may
 * scale with rarity, while constants hold one value read as number, text, list or enum. The tests
 * fill a configuration through Add and read variables back with an AbilityState that carries level
 * and percentage. Later tests cover error messages, copying and the builder that applies unit
 * modifiers.
 */
using KalnCore;
using static KalnBattle.AbilityConstantType;
using static KalnBattle.AbilityVariableType;

namespace KalnBattle.Tests;

public class AbilityConfigurationTests
{
    /// <summary>
    /// xUnit creates a new instance for each test case, so the rows of a theory start empty and can
    /// add the same keys again.
    /// </summary>
    private readonly AbilityConfiguration _configuration = new();

    /// <summary>
    /// The numeric lookup is lenient where the text lookup is strict. Level 7 lies past the three
    /// entries, so the number comes from the last one, while the text lookup returns false with
    /// null. Levels 0 and 1 both read the first entry, and "15,3" read as a number is its first
    /// part, 15.
    /// </summary>
    [Theory]
    [InlineData(0, 10, "10")]
    [InlineData(1, 10, "10")]
    [InlineData(3, 15, "15,3")]
    [InlineData(7, 15, null)]
    public void ValuesOfALevel(int level, int value, string? text)
    {
        _configuration.Add(dmg, ["10", "12", "15,3"]);
        AbilityState state = new(Level.CreateValidOrLockedLevel(level));
        Assert.Equal(value, _configuration.GetVariableForLevel(dmg, state));
        Assert.Equal(text != null, _configuration.TryGetStringVariableForLevel(dmg, state, out string? found));
        Assert.Equal(text, found);
    }

    /// <summary>
    /// Halves round away from zero: 3 at 150 percent is 4.5 and becomes 5, and -3 becomes -5. The
    /// entry x does not throw but comes out as -2. hp holds the same text but is not listed as
    /// affected, so it stays 3.
    /// </summary>
    [Theory]
    [InlineData("3,-3,x", 150, new[] { 5, -5, -2 })]
    [InlineData("3,-3, +4 ", 100, new[] { 3, -3, 4 })]
    public void RarityScalesSomeVariables(string entry, int percentage, int[] expected)
    {
        _configuration.Add(dmg, [entry]);
        _configuration.Add(hp, [entry]);
        _configuration.VariablesAffectedByUnitRarityMultiplier = [dmg];
        AbilityState state = new(1, percentage);
        Assert.Equal(expected, _configuration.GetVariableArrayForLevel(dmg, state));
        Assert.Equal(3, _configuration.GetVariableForLevel(hp, state));
        var all = _configuration.GetAllVariablesForLevel(state);
        Assert.Equal([dmg, hp], all.Keys);
        all.ReturnToPool();
    }

    [Fact]
    public void ConstantsOfManyKinds()
    {
        _configuration.Add(AbilityConstantType.nrOfHits, 3);
        _configuration.Add(unitIds, "a, b,");
        _configuration.Add(damageProfile_2, "Flame");
        _configuration.Add(unitDamageProfile, "flame");
        _configuration.Add(unitId_2, "u2");

        Assert.Equal(3, _configuration.GetNumberConstant(AbilityConstantType.nrOfHits));
        Assert.False(_configuration.TryGetNumberConstant(range_2, out int missing));
        Assert.Equal(-1, missing);
        // False is kept for a missing constant; one that is present but not numeric throws.
        Assert.Throws<FormatException>(() => _configuration.TryGetNumberConstant(unitIds, out _));
        Assert.Equal(["a", " b", ""], _configuration.GetStringArrayConstant(unitIds));
        Assert.True(_configuration.ContainsDamageProfile(DamageProfileType.Flame));
        Assert.Null(_configuration.GetUnitDamageProfile());
        Assert.Throws<ArgumentException>(() => _configuration.GetEnumArrayConstant<DamageProfileType>(unitDamageProfile));
        // Enum.TryParse would accept both texts, one as a raw number and one as combined names, so
        // a getter relying on it alone would not return null here.
        foreach (string noMember in new[] { "4711", "Projectile,Flame" })
        {
            _configuration.Add(affectedDamageProfile, noMember);
            Assert.Null(_configuration.GetAffectedDamageProfile());
        }
        _configuration.Add(excludedDamageProfiles, "Flame,4711");
        Assert.Throws<ArgumentException>(() => _configuration.GetEnumArrayConstant<DamageProfileType>(excludedDamageProfiles));
        // Dynamic lookups join base name, underscore and number, so unitId with 2 reads unitId_2.
        Assert.Equal("u2", _configuration.GetDynamicStringConstant(unitId, 2));
        Assert.Equal(spawnBlockDmg_4, _configuration.GetDynamicVariableType(spawnBlockDmg, 4));
    }

    [Fact]
    public void ErrorsNameTheOwner()
    {
        AssertMessages(_configuration, "Ability constant unitId not found", "Ability variable dmg not found", "Ability variable dmg not found for index 1",
            "Dynamic KalnBattle.AbilityVariableType not found with name spawnBlockDmg_7");
        AssertMessages(new LinkedAbilityConfiguration(EffectType.Fire, _configuration), "Ability constant unitId not found for Effect Fire",
            "Ability variable dmg not found for Effect Fire", "Ability variable dmg not found for index 1 for Effect Fire",
            "Dynamic type KalnBattle.AbilityVariableType not found with name spawnBlockDmg_7 for Effect Fire");

        static void AssertMessages(AbilityConfiguration configuration, params string[] expected)
        {
            // Level 2 appears as index 1 in the messages, because entries are counted from zero.
            AbilityState state = new(2);
            Action[] lookUps =
            [
                () => configuration.GetStringConstant(unitId), () => configuration.GetVariableForLevel(dmg, state),
                () => configuration.GetStringVariableForLevel(dmg, state), () => configuration.GetDynamicVariableType(spawnBlockDmg, 7),
            ];
            Assert.Equal(expected, lookUps.Select(lookUp => Assert.Throws<KeyNotFoundException>(lookUp).Message));
            Assert.Equal(0, configuration.GetVariableForLevel(dmg, state, fallbackToDefault: true));
        }
    }

    /// <summary>
    /// Overwriting nrOfHits in the copy leaves the source at 1. Tutorial counters are not carried
    /// over: the copy reads 0 while the source holds 1. Decreasing has no floor at zero, so two
    /// calls take 1 to -1.
    /// </summary>
    [Fact]
    public void ACopySharesNoMap()
    {
        _configuration.Add(AbilityConstantType.nrOfHits, 1);
        _configuration.TutorialAbilityBehaviours[TutorialAbilityBehaviour.ForceRebuildingProtocols] = 1;
        AbilityConfiguration copy = new(_configuration);
        copy.Add(AbilityConstantType.nrOfHits, 2);
        Assert.Equal(1, _configuration.GetNumberConstant(AbilityConstantType.nrOfHits));
        Assert.Equal(0, copy.GetTutorialAbilityValue(TutorialAbilityBehaviour.ForceRebuildingProtocols));
        _configuration.DecreaseTutorialAbilityValue(TutorialAbilityBehaviour.ForceRebuildingProtocols);
        _configuration.DecreaseTutorialAbilityValue(TutorialAbilityBehaviour.ForceRebuildingProtocols);
        Assert.Equal(-1, _configuration.GetTutorialAbilityValue(TutorialAbilityBehaviour.ForceRebuildingProtocols));
    }

    /// <summary>
    /// The expected text lists the minDmg entries, the first hp entry and nrOfHits. An empty SubId
    /// hits both variables but not the constant. Flat amounts are added, yet a percentage of 15
    /// lowers the variables and drops the fraction: 5 gives 4.25, so 4, and 7 gives 5.95, so 5.
    /// Case matters in variable names but not in constant names, and the constant stops at zero: 3
    /// with -5 gives 0.
    /// </summary>
    [Theory]
    [InlineData(AbilityVariable, "", false, -2, "3,5 4 3")]
    [InlineData(AbilityVariable, "", true, 15, "4,5 5 3")]
    [InlineData(AbilityVariable, "minDmg,maxDmg", false, 1, "6,8 6 3")]
    [InlineData(AbilityVariable, "mindmg", false, 1, "5,7 6 3")]
    [InlineData(AbilityConstant, "nrofhits", false, -5, "5,7 6 0")]
    [InlineData(AbilityConstant, "nrOfHits", true, 5, "5,7 6 3")]
    public void ModifiersChangeACopy(UnitModificationType type, string subId, bool isPercentage, int amount, string expected)
    {
        _configuration.Add(minDmg, ["5", "7"]);
        _configuration.Add(hp, ["6"]);
        _configuration.Add(AbilityConstantType.nrOfHits, 3);
        UnitModifier modifier = new() { ModificationType = type, Id = "Guard", SubId = subId, IsPercentage = isPercentage, Amount = amount };
        ModifierBuilder builder = new(new NullLogger(), [modifier]);

        AbilityConfiguration result = builder.TryApplyModifierToAbility("Guard", _configuration);
        Assert.Equal(expected, $"{string.Join(",", result.Variables[minDmg])} {result.Variables[hp][0]} {result.Constants[AbilityConstantType.nrOfHits]}");
        Assert.Equal(["5", "7"], _configuration.Variables[minDmg]);
        // With no modifier for the ability the same object comes back, so a caller must not treat
        // the result as its own copy.
        Assert.Same(_configuration, builder.TryApplyModifierToAbility("Taunt", _configuration));
    }

    private const UnitModificationType AbilityVariable = UnitModificationType.AbilityVariable, AbilityConstant = UnitModificationType.AbilityConstant;
}
