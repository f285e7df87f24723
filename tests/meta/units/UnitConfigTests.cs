/*
 * Covers the small lookups on unit and ability configuration: choosing the two main abilities,
 * reading statistics by level, turning text tables into typed abilities, and matching filters. The
 * tests build their configuration objects directly. Filters are asked in two ways, with ready
 * UnitProperties or with an id that is looked up through IUnitProgression, and the second way does
 * not support all the filter types of the first.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta.Tests;

public class UnitConfigTests
{
    /// <summary>
    /// A second active ability goes before the passive one: "a,b" with "p" gives a and b. Missing
    /// lists give null and do not throw.
    /// </summary>
    [Theory]
    [InlineData("a", "p", "a", "p")]
    [InlineData("a,b", "p", "a", "b")]
    [InlineData(null, "p", null, "p")]
    [InlineData(null, null, null, null)]
    public void AUnitHasTwoMainAbilities(string? active, string? passive, string? primary, string? secondary)
    {
        SummonUnitConfigDto unit = new() { activeAbilities = active?.Split(',').ToList(), passiveAbilities = passive?.Split(',').ToList() };
        Assert.Equal((primary, secondary), (unit.GetAbility(isPrimary: true), unit.GetAbility(isPrimary: false)));
    }

    [Fact]
    public void LevelsAboveTheLastHaveItsStatistics()
    {
        NpcUnitConfigDto unit = new() { stats = [new() { Health = 1 }, new() { Health = 2 }] };
        // Levels count from 1 and the list from 0. Whatever lies past the end reads the last
        // entry, so level 50 gives 2; the default level has no entry and throws.
        Assert.Equal((1, 2, 2), (unit.GetStatsForLevel((UnitLevel)1).Health, unit.GetStatsForLevel((UnitLevel)2).Health, unit.GetStatsForLevel((UnitLevel)50).Health));
        Assert.Throws<InvalidOperationException>(() => unit.GetStatsForLevel(default));
    }

    [Fact]
    public void AbilitiesTakeWhatTheyKnow()
    {
        AbilityConfigDto config = new()
        {
            variables = new() { ["extraDmgPct"] = ["10", "20"], ["noSuchVariable"] = ["1"] }, constants = new() { ["damageProfile"] = "Bolt", ["noSuchConstant"] = "1" },
            variablesAffectedByRarityBonus = ["extraDmgPct", "noSuchVariable"],
        };
        // Names that the enums lack are dropped from the variables, the constants and the rarity
        // list alike, so the rest of the ability still loads.
        StatefulAbilityConfiguration ability = config.ToAbilityConfiguration(new AbilityState(2));
        Assert.Equal([AbilityVariableType.extraDmgPct], ability.Variables.Keys);
        Assert.Equal([AbilityVariableType.extraDmgPct], ability.VariablesAffectedByUnitRarityMultiplier);
        Assert.Equal([AbilityConstantType.damageProfile], ability.Constants.Keys);
        Assert.Equal(20, ability.GetVariableForLevel(AbilityVariableType.extraDmgPct));
        // The copy has a level of its own: it reads the first value, 10, while the original stays
        // at level 2 and 20.
        StatefulAbilityConfiguration lower = ability.CopyWithLevel(new(1), null);
        Assert.Equal((10, 20, null), (lower.GetVariableForLevel(AbilityVariableType.extraDmgPct), ability.GetVariableForLevel(AbilityVariableType.extraDmgPct), lower.PossibleLoot));
    }

    /// <summary>
    /// The filter on rank fails even with a minimum of 0, and a missing filter matches nothing.
    /// </summary>
    public static TheoryData<IUnitFilter?, bool> Filters => new()
    {
        { new UnitOrMachineFilter(UnitFilterTarget.Unit), true }, { new UnitOrMachineFilter(UnitFilterTarget.Machine), false },
        { new UnitWithAffinityFilter(UnitAffinity.Red), true }, { new UnitWithClassFilter(UnitClass.MAG), false },
        { new UnitWithFactionFilter("f"), true }, { new UnitWithFactionTraitFilter(UnitTrait.Hero), true },
        { new UnitWithoutTraitFilter(UnitTrait.Hero), false }, { new UnitWithTraitFilter(UnitTrait.Flying), false },
        { new UnitWithQuestUnitIdFilter("u"), true }, { new UnitAtMinimumRankFilter(0), false }, { null, false },
    };

    [Theory, MemberData(nameof(Filters))]
    public void FiltersAskAUnitsProperties(IUnitFilter? filter, bool matches) =>
        Assert.Equal(matches, filter.IsAMatch("u", new UnitProperties { FactionId = "f", Affinity = UnitAffinity.Red, Class = UnitClass.WAR, Traits = [UnitTrait.Hero] }));

    [Fact]
    public void FiltersOnIdsLeaveTheLevelAside()
    {
        TestLog log = new();
        IUnitProgression units = Fake<IUnitProgression>.New()
            .On("GetPropertiesForUnit", arguments => arguments[0] is "u" ? new UnitProperties { Traits = [UnitTrait.Hero] } : null).Object;
        // The fake knows only "u", so a match shows that the level is cut off before the lookup.
        // An unknown unit gives false without a warning.
        Assert.True(new UnitWithTraitFilter(UnitTrait.Hero).IsAMatch("u:5", units, log));
        Assert.False(new UnitWithTraitFilter(UnitTrait.Hero).IsAMatch("other", units, log));
        Assert.Empty(log.Lines);
        Assert.False(new UnitWithClassFilter(UnitClass.WAR).IsAMatch("u", units, log));
        Assert.Equal(["Warning UnitFilterExtensions.$IsAMatch() not implemented for filter type"], log.Lines);
    }
}
