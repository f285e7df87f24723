/*
 * Pins down the answers of the static rule tables and small formulas for abilities, effects,
 * traits, classes, damage and environment abilities. Nearly all tests call a rule directly with
 * plain values and share no state, so they can run in any order. Only the ground test needs a real
 * battle, because that rule judges a unit entity. Several assertions compare whole lists, so the
 * order in which a rule returns its items is checked as well.
 */
using KalnCore;
using Rules = KalnBattle.StaticBattleRules;

namespace KalnBattle.Tests;

public class StaticBattleRulesTests
{
    [Fact]
    public void KindsOfActiveAbilities()
    {
        // The rule takes raw numbers cast to the enum. 68 and 70 belong to the group while 69
        // between them does not, so a simple range check would fail here.
        Assert.Equal([true, false, true, false, false],
            new[] { 68, 69, 70, 1000, 9001 }.Select(type => Rules.ActiveAbility.IsKalnAbility((ActiveAbilityType)type)));
        Assert.True(Rules.ActiveAbility.IsRegularAbilityType(ActiveAbilityType.Heal));
        Assert.False(Rules.ActiveAbility.IsActiveAbility(ActiveAbilityType.Brem_NormalAttack));
        Assert.True(Rules.ActiveAbility.IsActiveAbility(ActiveAbilityType.Taunt));
        // This overload takes the name as text and minds its case: "Taunt" is found, "taunt" is
        // not.
        Assert.True(Rules.ActiveAbility.IsPlayerUsable("Taunt"));
        Assert.False(Rules.ActiveAbility.IsPlayerUsable("taunt"));
        Assert.False(Rules.TriggeredAbility.IsPlayerUsable(TriggeredAbilityType.Swarm));
    }

    /// <summary>
    /// The number of targets decides when it is configured: 0 targets disable the ability despite 3
    /// hits, and 2 targets keep it enabled despite 0 hits. The hits count only when no targets are
    /// given, and with neither constant the ability stays enabled.
    /// </summary>
    [Theory]
    [InlineData(0, 3, true)]
    [InlineData(2, 0, false)]
    [InlineData(null, 0, true)]
    [InlineData(null, null, false)]
    public void AnAbilityWithNothingToHitIsDisabled(int? targets, int? hits, bool expected)
    {
        AbilityConfiguration configuration = new();
        // Null leaves the constant out altogether, which the rule treats differently from a
        // constant of 0.
        if (targets != null) configuration.Add(AbilityConstantType.nrOfTargets, targets.Value);
        if (hits != null) configuration.Add(AbilityConstantType.nrOfHits, hits.Value);
        Assert.Equal(expected, Rules.ActiveAbility.IsDisabled(ActiveAbilityType.Taunt, configuration));
        // The same configuration must not disable a normal attack, whatever the row says.
        Assert.False(Rules.ActiveAbility.IsDisabled(ActiveAbilityType.NormalAttack, configuration));
    }

    /// <summary>
    /// A part takes the configuration of the ability it belongs to. An ability that stands for
    /// itself gives null, and so does a name that is no ability, instead of an exception.
    /// </summary>
    [Theory]
    [InlineData("PrecisionShot_Aim", "PrecisionShot")]
    [InlineData("ValkyrieStrike_Attack", "ValkyrieStrike")]
    [InlineData("Phantyx_NormalAttack", "Phantyx")]
    [InlineData("HatefulAssault_ExtraDamage", "HatefulAssault")]
    [InlineData("Taunt", null)]
    [InlineData("nothing", null)]
    public void PartsOfAnAbilityUseItsConfiguration(string name, string? expected) => Assert.Equal(expected, Rules.GetOverridingAbilityForConfig(name));

    [Fact]
    public void WhoeverAsksForPartsOfAnAbilityCannotChangeThem()
    {
        // Empties the returned list and then asks again. If the rule handed out its own table, the
        // second answer would be empty for all later callers.
        Rules.ActiveAbility.GetDerivedTriggeredAbilities(ActiveAbilityType.ValkyrieStrike)!.Clear();
        Assert.Equal([TriggeredAbilityType.ValkyrieStrike_Attack], Rules.ActiveAbility.GetDerivedTriggeredAbilities(ActiveAbilityType.ValkyrieStrike));
        // An ability without parts gives null rather than an empty list, so callers have to check
        // for it.
        Assert.Null(Rules.ActiveAbility.GetDerivedTriggeredAbilities(ActiveAbilityType.Taunt));
    }

    [Fact]
    public void DamageBelongsToTheAbilityBehindANormalAttack()
    {
        AbilityOrEffect trigger = TriggeredAbilityType.Guard;
        // An attack made on behalf of something else passes the damage on to its trigger. Taunt
        // keeps the damage itself although a trigger is given, and a normal attack without a
        // trigger falls back to itself.
        Assert.Equal(trigger, Rules.GetDamageSourceAbility(ActiveAbilityType.Brem_NormalAttack, trigger));
        Assert.Equal(ActiveAbilityType.Taunt, Rules.GetDamageSourceAbility(ActiveAbilityType.Taunt, trigger));
        Assert.Equal(ActiveAbilityType.NormalAttack, Rules.GetDamageSourceAbility(ActiveAbilityType.NormalAttack, null));
    }

    [Fact]
    public void EffectsReplaceAndRenew()
    {
        // The list contains Vines itself, so a new layer of vines also replaces an old one.
        Assert.Equal([EffectType.Fire, EffectType.Ice, EffectType.SpiderWeb, EffectType.Darkness, EffectType.Vines, EffectType.Contaminated],
            Rules.Effect.GetEffectTypesToReplace(EffectType.Vines));
        // An effect that replaces nothing gives an empty list, not null.
        Assert.Empty(Rules.Effect.GetEffectTypesToReplace(EffectType.Bleeding));
        Assert.Equal([true, false, false, true], new[] { EffectType.Fire, EffectType.Duel_Taunt, EffectType.PowerUp_Armor, EffectType.Bleeding }
            .Select(Rules.Effect.IsUpdatable));
        // Null means that the effect has no default duration, which is not the same as 0 rounds.
        Assert.Equal((3, 1, null), (Rules.Effect.DefaultAmountOfRounds(EffectType.Cursed), Rules.Effect.DefaultAmountOfRounds(EffectType.Stunned),
            Rules.Effect.DefaultAmountOfRounds(EffectType.Marked)));
    }

    [Fact]
    public void AChildIsShownAsItsBaseEffect()
    {
        Assert.Equal(EffectType.Stunned, Rules.Effect.GetBaseEffectType(EffectType.Stunned_CantUseAbility));
        Assert.True(Rules.Effect.HasUniqueIcon(EffectType.Stunned_CantUseAbility) && Rules.Effect.HasUniqueIcon(EffectType.Pinned));
        // The child goes without a description while its base effect, checked next, does not count
        // as such a child.
        Assert.True(Rules.Effect.IsSubEffectWithNoDescription(EffectType.Stunned_CantUseAbility));
        Assert.False(Rules.Effect.IsSubEffectWithNoDescription(EffectType.Stunned));
        Assert.True(Rules.Effect.HasLevel(EffectType.MachineVengeance) && !Rules.Effect.HasLevel(EffectType.Bleeding));
        Assert.True(Rules.Effect.IsInvisible(EffectType.ShockAssault_Buff) && !Rules.Effect.IsInvisible(EffectType.Bleeding));
        Assert.Equal([true, true, false], new[] { EffectType.ShockAssault_Buff, EffectType.BulwarkArmour_Visual, EffectType.Bleeding }.Select(Rules.Effect.IsVisualsOptionalEffectAbility));
    }

    /// <summary>
    /// Each ground spares different units: the web lets flyers through and holds vehicles, and ice
    /// does the reverse for vehicles while holding a hero.
    /// </summary>
    [Theory, InlineData(EffectType.SpiderWeb, UnitTrait.Flying, false), InlineData(EffectType.SpiderWeb, UnitTrait.Vehicle, true), InlineData(EffectType.Ice, UnitTrait.Vehicle, false), InlineData(EffectType.Ice, UnitTrait.Hero, true)]
    public void GroundHoldsUpWhoeverCannotPassIt(EffectType ground, UnitTrait trait, bool isHeldUp)
    {
        Battle battle = new();
        // Affinity and traits are replaced as a whole, so the trait of the row is the only one
        // that can influence the answer.
        var unit = battle.Add(Battle.You, 4, 4, it => (it.Affinity, it.Traits) = (UnitAffinity.Red, [trait]));
        battle.Start();
        Assert.Equal(isHeldUp, Rules.Effect.HoldsUp(ground, unit.Entity));
    }

    [Fact]
    public void TraitsHideAndBringAbilities()
    {
        Assert.True(Rules.Trait.IsPlayerFacing(UnitTrait.Mechanical, [UnitTrait.Flying]));
        // The second argument holds the other traits of the unit. Mechanical is hidden once
        // MendingMetal is among them, while Flying changes nothing.
        Assert.False(Rules.Trait.IsPlayerFacing(UnitTrait.Mechanical, [UnitTrait.Flying, UnitTrait.MendingMetal]));
        Assert.False(Rules.Trait.IsPlayerFacing(UnitTrait.Boss));
        Assert.Equal(UnitTrait.Polearm, Rules.Trait.GetTraitForTriggeredAbility(TriggeredAbilityType.PolearmAbility));
        Assert.Null(Rules.Trait.GetTraitForTriggeredAbility(TriggeredAbilityType.Guard));
        Assert.Equal(ActiveAbilityType.Repair, Rules.Trait.GetActiveAbility(UnitTrait.Mechanic));
    }

    [Fact]
    public void ClassesAndAffinities()
    {
        // The expected list follows the numeric order of the enum, because Enum.GetValues sorts by
        // value. The last two classes are strong against nobody.
        Assert.Equal([UnitClass.ROG, UnitClass.MAG, UnitClass.WAR, null, null], Enum.GetValues<UnitClass>().Select(Rules.Class.StrongAgainst));
        var opposing = from a in Enum.GetValues<UnitAffinity>() from b in Enum.GetValues<UnitAffinity>() where Rules.Affinity.IsOpposing(a, b) select (a, b);
        // Pairs are counted in both directions, so Green against Blue and Blue against Green are
        // two of the 10. The next assertion checks that the relation holds both ways.
        Assert.Equal(10, opposing.Count());
        Assert.All(opposing, pair => Assert.True(Rules.Affinity.IsOpposing(pair.b, pair.a)));
        Assert.Contains((UnitAffinity.Green, UnitAffinity.Blue), opposing);
    }

    /// <summary>
    /// The piercing share skips armour and only the rest is reduced, never below 0. With 10 damage
    /// and 20 percent, 2 pass and 8 - 3 = 5 remain, which makes 7. With 50 percent, 5 pass and the
    /// other 5 are lost against armour 8.
    /// </summary>
    [Theory]
    [InlineData(10, 50, 8, 5)]
    [InlineData(10, 20, 3, 7)]
    [InlineData(10, 0, 30, 0)]
    public void DamagePassesArmour(int damage, int piercing, int armour, int expected) =>
        Assert.Equal((Fix64)expected, Rules.Damage.GetDamageWithPiercing(damage, piercing, armour));

    /// <summary>
    /// The cannon adds 50 against heavy weapons and emplacements, and the result stays between 0
    /// and 100: 20 becomes 70, 70 would be 120 and is cut to 100. Against a flyer nothing is added,
    /// and -5 is raised to 0.
    /// </summary>
    [Theory]
    [InlineData(70, UnitTrait.HeavyWeapon, 100)]
    [InlineData(20, UnitTrait.Emplacement, 70)]
    [InlineData(70, UnitTrait.Flying, 70)]
    [InlineData(-5, UnitTrait.Flying, 0)]
    public void CannonsPierceHeavyUnits(int ratio, UnitTrait trait, int expected) =>
        Assert.Equal(expected, Rules.Damage.GetPiercingRatio(new(DamageProfileType.Quon, ratio, [DamageTrait.QuonCannon]), [trait]));

    [Fact]
    public void EnvironmentAbilitiesBringVariantsAndPlayers()
    {
        var factions = Rules.TriggeredAbility.GetDefaultVariations(TriggeredAbilityType.EnvFactionSummons);
        // The text form joins ability and variant with a colon. Checking the first entry and the
        // count notices both a changed order and a lost variant.
        Assert.Equal(("EnvFactionSummons:Sarmanites", 19), (factions[0].ToString(), factions.Count));
        Assert.Equal([new(TeamId.Team3, true, AbilityPlayerRequirementOrder.Last)],
            Rules.TriggeredAbility.GetPlayerRequiredByAbility(TriggeredAbilityType.EnvThinVeil));
        Assert.Equal([TriggeredAbilityType.EnvAmbushResurrect], Rules.TriggeredAbility.GetDerivedEnvironmentAbilities(TriggeredAbilityType.Ambush));
    }
}
