/*
 * Checks the small value types and helpers that identify things in a battle: unit and ability ids
 * parsed from text with colon-separated suffixes, wrappers that hold one of several enums, and
 * parameters packed into a single int. Parsing, writing, comparing and ordering are tested against
 * fixed values, followed by number helpers and the texts of stat types.
 */
using Newtonsoft.Json;

namespace KalnBattle.Tests;

public class BattleIdsTests
{
    /// <summary>
    /// A suffix is taken off only when it is a number, an exact rarity name or the word borrowed.
    /// Otherwise the whole text stays the pure id, as with "a:epic", whose case does not match.
    /// With two suffixes, as in the Epic row, the rarity is read and IsBorrowed stays false.
    /// </summary>
    [Theory]
    [InlineData("a", "a", null, null, false)]
    [InlineData("a:7", "a", null, 7, false)]
    [InlineData("a:Epic", "a", Rarity.Epic, null, false)]
    [InlineData("a:epic", "a:epic", null, null, false)]
    [InlineData("a:borrowed", "a", null, null, true)]
    [InlineData("a:b", "a:b", null, null, false)]
    [InlineData("a:Epic:borrowed", "a", Rarity.Epic, null, false)]
    [InlineData(":", ":", null, null, false)]
    public void UnitIdWithASuffix(string text, string pureId, Rarity? rarity, int? level, bool isBorrowed)
    {
        UnitConfigId id = text;
        Assert.Equal((pureId, rarity, level, isBorrowed), (id.PureId, id.Rarity, id.Level, id.IsBorrowed));
    }

    [Fact]
    public void UnitIdsAreOrderedAndWritten()
    {
        Assert.Equal("a:Legendary:borrowed", new UnitConfigId("a", Rarity.Legendary, true).ToConfigId());
        Assert.Equal("a:12", new UnitConfigId("a", 12, false).ToConfigId());
        // Levels sort as numbers, so 2 comes before 10, which plain text order would turn round.
        UnitConfigId[] ordered = ["a", "a:2", "a:10", "a:borrowed", "a:Common", "b"];
        Assert.Equal(ordered, ordered.Reverse().Order());
    }

    /// <summary>
    /// Parts after the variant are dropped. A type name in the wrong case gives None and loses its
    /// variant too, so "guard:Vuo" is written back as "None".
    /// </summary>
    [Theory]
    [InlineData("EnvFactionSummons:Vuo:x", TriggeredAbilityType.EnvFactionSummons, "Vuo", "EnvFactionSummons:Vuo")]
    [InlineData("Guard", TriggeredAbilityType.Guard, null, "Guard")]
    [InlineData("guard:Vuo", TriggeredAbilityType.None, null, "None")]
    public void AbilityIdWithAVariant(string text, TriggeredAbilityType type, string? variant, string written)
    {
        var id = TriggeredAbilityConfigId.CreateFromString(text);
        Assert.Equal(new(type, variant), id);
        Assert.Equal($"\"{written}\"", JsonConvert.SerializeObject(id));
        Assert.Equal(id, JsonConvert.DeserializeObject<TriggeredAbilityConfigId?>($"\"{text}\""));
        Assert.Null(JsonConvert.DeserializeObject<TriggeredAbilityConfigId?>("null"));
    }

    [Fact]
    public void AnAbilityOrEffectHoldsOneValue()
    {
        AbilityOrEffect effect = EffectType.Fire;
        AbilityType ability = ActiveAbilityType.ProvokingSnap;
        Assert.Equal("Effect Fire", effect.ToLongString());
        Assert.Equal("Ability None", default(AbilityOrEffect).ToLongString());
        Assert.True(ability == ActiveAbilityType.ProvokingSnap && (AbilityOrEffect)ActiveAbilityType.ProvokingSnap == ability);
        // The same number cast to another enum must not compare equal, so equality has to include
        // the kind of value and not just its int.
        Assert.False(ability == (TriggeredAbilityType)(int)ActiveAbilityType.ProvokingSnap || effect == ability);
        Assert.True(effect.Equals((object)EffectType.Fire) && !effect.Equals((object)(ActiveAbilityType)(int)EffectType.Fire));
        Assert.Throws<InvalidOperationException>(() => effect.ActiveAbility = ActiveAbilityType.Heal);
        Assert.Throws<InvalidOperationException>(() => ability.TriggeredAbility = TriggeredAbilityType.Guard);
        // Assigning null to a kind that is not held is allowed and keeps the effect, unlike the
        // assignments above that throw.
        effect.ActiveAbility = null;
        Assert.Equal(EffectType.Fire, effect.Effect);
        Assert.Equal(ActiveAbilityType.None, AbilityType.FromId("nothing", false).ActiveAbility);
    }

    /// <summary>
    /// The first two numbers are a third of int.MaxValue, rounded down, and twice that, which keeps
    /// variables, constants and text parameters in separate ranges. AbilityVarOrConst has two kinds
    /// and starts its constants from half of int.MaxValue, so the raw values of the two types are
    /// not interchangeable.
    /// </summary>
    [Fact]
    public void PackedParameters()
    {
        Assert.Equal(715827882, new AbilityParam(AbilityConstantType.unitId).Value);
        Assert.Equal(1431655764, new AbilityParam(AbilityLocaParamType.extraDmg).Value);
        Assert.Equal((null, AbilityConstantType.nrOfHits, null), Read(new(AbilityConstantType.nrOfHits)));
        Assert.Equal((AbilityVariableType.hp, null, null), Read(AbilityVariableType.hp));
        Assert.Equal((null, null, AbilityLocaParamType.hp), Read(AbilityLocaParamType.hp));

        AbilityVarOrConst hits = AbilityConstantType.nrOfHits;
        Assert.Equal((1073741823 + 47, null, AbilityConstantType.nrOfHits, "nrOfHits"), (hits.Value, hits.VariableType, hits.ConstantType, hits.ToString()));
        Assert.Equal(AbilityVariableType.maxAdjacentTargets, new AbilityVarOrConst((AbilityVariableType?)null).VariableType);

        static (AbilityVariableType?, AbilityConstantType?, AbilityLocaParamType?) Read(AbilityParam p) => (p.VariableType, p.ConstantType, p.LocaParamType);
    }

    [Fact]
    public void NumbersAndPercentages()
    {
        // Division cuts toward zero, so -1 of 3 gives -33 and not -34, and a total of zero gives 0
        // instead of throwing.
        Assert.Equal((33, -33, 0), (1.GetIntPct(3), (-1).GetIntPct(3), 1.GetIntPct(0)));
        // With a minimum of 5 above the maximum of 3, the maximum wins for both inputs.
        Assert.Equal((3, 3), (7.Clamp(5, 3), 1.Clamp(5, 3)));
        Assert.Equal((1.Fix64(), 0.Fix64(), 30.Pct()), (150.PctClamped(), (-5).PctClamped(), 30.PctClamped()));
        // Enum.GetValues sorts by numeric value, so this list follows the numbering of the enum
        // and not the alphabet.
        Assert.Equal(new string[] { "PvP", "GuildBoss", "Sandbox", "Replay", "SyncPVP", "Friendly", "GuildWars", "MachinesOfWarEvent" },
            Enum.GetValues<GameMode>().Where(mode => mode.SupportsMachinesOfWar()).Select(mode => mode.ToString()));
    }

    [Fact]
    public void StatTexts()
    {
        Assert.Equal("((Attack Override) -> 7)", new StatModifier(StatType.Attack, StatPart.Override, 7).ToString());
        Assert.Equal("Weapon(damageProfile: Flame, hits: 2, melee)", new WeaponProfile { DamageProfileType = DamageProfileType.Flame, Hits = 2, Range = 1 }.ToString());
        // Traits are absent from the JSON, yet the text shows an empty list.
        Assert.Equal("DamageProfile(piercingDmg: 5, traits: [])", JsonConvert.DeserializeObject<DamageProfile>("{\"PiercingDamageRatio\":5}")!.ToString());
    }
}
