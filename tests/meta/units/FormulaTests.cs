/*
 * Pins the numbers of the battle formulas: how the statistics of ranks, steps and items merge, how
 * power is rounded, and how battle experience is shared out. The tests build a small
 * configuration, hand it to StatsFormula, ItemStatsFormula, BremPowerFormula or XPFormula, and
 * compare the result with fixed whole numbers. StatsFormula gets its item part from an
 * ItemStatsFormula, which a test can replace through Worn. Several expected values sit on a
 * rounding edge, so a change in the order of multiplying, dividing or cutting shows up here.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta.Tests;

public class FormulaTests
{
    /// <summary>
    /// Chances merge as own + other - own * other / 100, so 10 and 20 give 28. The result is cut
    /// down after inexact arithmetic and depends on the order: 60 with 5 gives 61, while 5 with 60
    /// gives the exact 62.
    /// </summary>
    [Theory]
    [InlineData(50, 50, 75)]
    [InlineData(10, 20, 28)]
    [InlineData(30, 30, 51)]
    [InlineData(60, 5, 61)]
    [InlineData(5, 60, 62)]
    [InlineData(70, 10, 73)]
    [InlineData(99, 100, 99)]
    [InlineData(0, 40, 40)]
    public void ChancesCombineAsTheServerRoundsThem(int own, int other, int merged)
    {
        UnitDynamicStats Stats(int value) => new()
        {
            CritChance = value, BlockChance = value, CritChanceBonus = value, BlockChanceBonus = value,
            CritDamage = value, BlockDamage = value, CritDamageBonus = value, BlockDamageBonus = value,
        };
        UnitDynamicStats stats = Stats(own);
        stats.Merge(Stats(other));
        Assert.Equal([merged, merged, merged, merged], [stats.CritChance, stats.BlockChance, stats.CritChanceBonus, stats.BlockChanceBonus]);
        int sum = own + other; // Damage just adds up.
        Assert.Equal([sum, sum, sum, sum], [stats.CritDamage, stats.BlockDamage, stats.CritDamageBonus, stats.BlockDamageBonus]);
    }

    /// <summary>
    /// 333 * 150 / 100 is 499.5 and is cut to 499. An upgrade applied in the current rank adds its
    /// 10 afterwards, which makes 509. Once rank 0 is completed both upgrades join the base first:
    /// (333 + 20) * 1.5 = 529.5, cut to 529. Rank 7 lies past the single configured rank, and its
    /// applied indices add nothing more.
    /// </summary>
    [Theory]
    [InlineData(0, "", 100, 333)]
    [InlineData(0, "", 150, 499)]
    [InlineData(0, "1", 150, 509)] // The current rank is not multiplied.
    [InlineData(1, "", 150, 529)] // A completed one is, whole.
    [InlineData(7, "0,1", 150, 529)]
    public void StatisticsComeFromRanksStepsAndItems(int rank, string applied, int multiplier, int health)
    {
        GameConfigDto config = new()
        {
            upgrades = new() { ["hp"] = new() { statType = UnitStats.HealthStat } },
            units = new()
            {
                lineup = new() { ["u"] = new() { stats = new() { Health = 333 }, upgrades = [["hp", "hp"]], upgradesStatIncrease = [[10, 10]] } },
                heroProgressionSteps = [new() { UnitStatMultiplierPct = multiplier }],
            },
        };
        StatsFormula formula = new(config, new ItemStatsFormula(config));
        List<int> indices = [.. applied.Split(',', StringSplitOptions.RemoveEmptyEntries).Select(int.Parse)];
        Assert.Equal(health, formula.StatsUsingProgressionIndexFor("u", false, rank, 0, indices, []).Health);
    }

    /// <summary>
    /// Gives back fixed item statistics whatever list is passed, so a test can set an item's values
    /// and its bonuses apart without configuring an item.
    /// </summary>
    private sealed class Worn(GameConfigDto config, UnitDynamicStats stats) : ItemStatsFormula(config)
    {
        public override UnitDynamicStats GetStatsFor(List<IItemModel> items) => stats;
    }

    /// <summary>A ring may be worn by whoever has critical hits, so that it has to do something for them.</summary>
    [Theory]
    [InlineData(50, 0, 78, 78)]
    [InlineData(50, 40, 90, 70)] // The item has taken the bonus already.
    [InlineData(0, 0, 0, 0)]
    public void ABonusRaisesCriticalHitsOfTheHeroOrOfAnItem(int own, int ofItem, int damage, int chance)
    {
        GameConfigDto config = new()
        {
            upgrades = [], units = new() { lineup = new() { ["u"] = new() { stats = new() { CritDamage = own, CritChance = own, BlockDamage = own, BlockChance = own } } }, heroProgressionSteps = [new() { UnitStatMultiplierPct = 100 }] },
        };
        StatsFormula formula = new(config, new Worn(config, new()
        {
            CritDamage = ofItem, CritChance = ofItem, BlockDamage = ofItem, BlockChance = ofItem, CritDamageBonus = 28, CritChanceBonus = 28, BlockDamageBonus = 28, BlockChanceBonus = 28,
        }));
        // Where the item has 0, its bonus goes to the hero's own value, 50 + 28 = 78, and is added
        // plainly even for chances. Where the item has 40, the bonus is left out: damage is 50 +
        // 40 = 90 and chance 50 + 40 - 20 = 70. With nothing on either side the bonus has no
        // effect.
        UnitDynamicStats all = formula.StatsUsingProgressionIndexFor("u", false, 0, 0, [], []);
        Assert.Equal((damage, damage, chance, chance), (all.CritDamage, all.BlockDamage, all.CritChance, all.BlockChance));
    }

    /// <summary>Whatever an item has comes to its hero. A bonus needs something that it can add to.</summary>
    [Theory]
    [InlineData("hp", "hp", 45)]
    [InlineData("dmg", "dmg", 45)]
    [InlineData("armor", "armor", 45)]
    [InlineData("fixedArmor", "fixedArmor", 45)]
    [InlineData("critDmg", "critDmg", 45)]
    [InlineData("critChance", "critChance", 43)]
    [InlineData("blockDmg", "blockDmg", 45)]
    [InlineData("blockChance", "blockChance", 43)]
    [InlineData("critDmgBonus", "critDmg", 45)]
    [InlineData("critChanceBonus", "critChance", 45)]
    [InlineData("blockDmgBonus", "blockDmg", 45)]
    [InlineData("blockChanceBonus", "blockChance", 45)]
    public void EveryStatisticOfAnItemCounts(string given, string raised, int together)
    {
        ItemStatsFormula formula = new(new());
        // Turns each pair into a fake item with that one statistic, and reads the raised statistic
        // from the sum of them all.
        int Sum(params (string Stat, int Value)[] items) => formula.GetStatsFor([.. items.Select(item =>
            Fake<IItemModel>.New().On(nameof(IItemModel.Stats), _ => UnitDynamicStats.FromDictionary(new() { [new(item.Stat)] = item.Value })).Object)]).Get(new(raised));
        // Two chances merge, 40 + 5 - 2 = 43, whereas a chance bonus is added plainly and gives
        // 45. Alone, a bonus leaves the raised statistic at 0, while a plain statistic gives its
        // 5.
        Assert.Equal((together, given == raised ? 5 : 0), (Sum((raised, 40), (given, 5)), Sum((given, 5))));
    }

    /// <summary>
    /// An item above the cap is scaled by cap / own: 1000 * 80 / 110 = 727.27, cut to 727. The
    /// quotient is inexact, so 108 * 70 / 120 gives 62 and not 63.
    /// </summary>
    [Theory]
    [InlineData(1, 120, 70, 108, 62)]
    [InlineData(2, 110, 80, 55, 40)]
    [InlineData(2, 110, 80, 1000, 727)]
    public void ItemsAboveACapGiveLess(int level, int own, int cap, int value, int capped)
    {
        ItemConfigId id = new("i");
        ItemLevelConfigDto stats = new() { stats = new() { [UnitStats.DamageStat] = value, [UnitStats.CritChanceStat] = 30 } };
        // The Rare list has 1 for the first level, yet the row with level 1 expects a scale of 70
        // / 120. The cap is therefore read from the last entry of its rarity, not from the entry
        // of the item's level.
        GameConfigDto config = new()
        {
            items = new() { [id] = new() { rarity = ItemRarity.Epic, levels = [stats, stats] } },
            itemStatCapMultipliers = new() { ["Epic"] = [own, own], ["Rare"] = [1, cap] },
        };
        ItemStatsFormula formula = new(config);
        UnitDynamicStats result = formula.GetCappedStatsFor(id, new(level), ItemRarity.Rare);
        // The damage shrinks but the chance stays at 30. Capped at its own rarity, Epic, the item
        // keeps its full value.
        Assert.Equal((capped, 30), (result.Damage, result.CritChance));
        Assert.Equal(value, formula.GetCappedStatsFor(id, new(level), ItemRarity.Epic).Damage);
    }

    /// <summary>
    /// The multiplier is a percentage of 50. Halves fall either way: 62.5 gives 62 and 49.5 gives
    /// 49, but 50.5 gives 51 and 63.5 gives 64. Neither cutting, nor rounding up, nor rounding to
    /// even satisfies all the rows, so the order of the arithmetic matters.
    /// </summary>
    [Theory]
    [InlineData(100, 50)]
    [InlineData(150, 75)]
    [InlineData(125, 62)]
    [InlineData(101, 51)]
    [InlineData(99, 49)]
    [InlineData(127, 64)]
    public void PowerIsRoundedAsTheServerDoes(int multiplier, int power)
    {
        BremPowerFormula formula = new(new() { abilityPowerCurve = new() { active = [5, 10, 20], passive = [] }, traitPowerModifiers = [], abilityPowerModifiers = [] });
        List<UnitAbility> abilities = [new() { Id = "a", Level = new(3) }, new() { Id = "b", Level = new(1), IsLocked = true }, new() { Id = "", Level = new(1) }];
        Assert.Equal(power, formula.Calculate(new(abilities, [], default, null, 2, multiplier)));
    }

    /// <summary>Players choose their heroes by it.</summary>
    [Theory]
    [InlineData("health"), InlineData("damage"), InlineData("armour"), InlineData("movement"), InlineData("hits"), InlineData("range"), InlineData("critical chance"), InlineData("critical damage")]
    [InlineData("block chance"), InlineData("block damage"), InlineData("second weapon")]
    public void WhateverMakesAHeroStrongerRaisesThePower(string better)
    {
        BremPowerFormula formula = new(new() { abilityPowerCurve = new() { active = [], passive = [] }, traitPowerModifiers = [], abilityPowerModifiers = [] });
        Assert.Equal(11144, Calculate(""));
        Assert.True(Calculate(better) > Calculate(""));

        // Doubles the one input whose name is given; "second weapon" lists the same profile twice
        // instead. The names in the rows must match those passed to By, since a name that matches
        // nothing gives the plain 11144 and fails the strict comparison.
        int Calculate(string raised)
        {
            WeaponProfile weapon = new() { Hits = By("hits", 3), Range = By("range", 2) };
            return formula.Calculate(new([], [], new()
            {
                Health = By("health", 5000), Damage = By("damage", 800), FixedArmor = By("armour", 50), Movement = By("movement", 3), CritChance = By("critical chance", 20),
                CritDamage = By("critical damage", 700), BlockChance = By("block chance", 20), BlockDamage = By("block damage", 600), Weapons = raised == "second weapon" ? [weapon, weapon] : [weapon],
            }, null, 1, 100));

            int By(string name, int value) => raised == name ? value * 2 : value;
        }
    }
}

public class XpFormulaTests
{
    /// <summary>
    /// Keeps the unit and the battle the same for each caller, with no kills and no damage, so that
    /// a difference in the result comes from the argument that was changed.
    /// </summary>
    private static int Calculate(bool isDead, Fix64 deathMultiplier, List<AModifier>? modifiers = null, bool excludePresence = false) =>
        new XPFormula(new NullLogger(), 10, 256, 0, 0, deathMultiplier, modifiers, null, new() { excludePresence = excludePresence })
            .Calculate(10, 64, 0, 0, isDead, new() { Traits = [UnitTrait.Hero] });

    [Fact]
    public void UnitsShareTheExperienceOfABattle()
    {
        Assert.Equal(7, Calculate(false, (Fix64)1 / 2));
        // Falling halves the share. That 4 comes out and not 3 shows that the half is not simply
        // cut down.
        Assert.Equal(4, Calculate(true, (Fix64)1 / 2));
        Assert.Equal(2, Calculate(false, 1, excludePresence: true));
        // A third each for being there, for kills, and for what was taken or given back.
        Assert.Equal(10, new XPFormula(new NullLogger(), 10, 256, 60, 40, 1, null, null, new()).Calculate(10, 64, 30, 20, false, new() { Traits = [UnitTrait.Hero] }));
        Assert.Equal(16, (int)XPFormula.CalculateTotalBattleXpForBossFight(0, new() { bossPower = 1000, bossDamageDealt = 250, bossMaxHealth = 1000 }));
    }

    [Fact]
    public void EventsAddToThePlainExperience()
    {
        AModifier Create(int percent, params List<UnitTrait> allowed) => new Modifier_UnitXp(
            new() { modifier = percent, percentageModifier = true, traitRestrictions = new() { allowed = allowed } }, "event", _ => true);
        // Modifiers are reckoned from the plain 7 and not from each other's results: 150 percent
        // adds a half, cut to 3, and 200 percent adds 7. The 900 is for machines only, and this
        // unit has just the Hero trait.
        Assert.Equal(7 + 3 + 7, Calculate(false, 1, [Create(150), Create(200, UnitTrait.Hero), Create(900, UnitTrait.MachineOfWar)]));
    }

    [Fact]
    public void ModifiersAreReadByTheirKind()
    {
        // One strange entry must not spoil the whole list: a type without a class of its own, and
        // even an object where the name belongs, is read as ModifierConfig_Unknown.
        var configs = Newtonsoft.Json.JsonConvert.DeserializeObject<List<AModifierConfig>>(
            """[{"type": "unitXp", "modifier": 150}, {"type": "battleEnvironmentAbility", "stack": 2}, {"type": "borrowedUnit"}, {"type": "new"}, {"type": {}}]""")!;
        Assert.Equal(150, ((ModifierConfig_UnitXp)configs[0]).modifier);
        Assert.True(((ModifierConfig_BattleEnvironmentAbility)configs[1]).IsEnhancementAbility());
        Assert.All(configs[2..], config => Assert.IsType<ModifierConfig_Unknown>(config));
    }

    [Fact]
    public void EnhancementsOfOneKindAreOne()
    {
        // Each ability that is asked for has a configuration here, so "nothing" is not left out
        // for want of one.
        var units = Fake<IUnitProgression>.New().On(nameof(IUnitProgression.GetAbilityConfig), _ => new AbilityConfiguration());
        Modifier_BattleEnvironmentAbility Create(string ability, int? stack = null, string? target = null) =>
            new(new() { abilityId = ability, stack = stack, target = target }, "event", _ => true, units.Object);
        EnvironmentAbilities abilities = new();
        List<Modifier_BattleEnvironmentAbility> modifiers =
            [Create("EnvGarrison"), Create("EnvGarrison"), Create("EnhancementLifeSteal", 1, "a"), Create("EnhancementLifeSteal", 3, "b"), Create("nothing")];
        modifiers.Apply(abilities);
        Assert.Single(abilities.Abilities);
        var enhancement = Assert.Single(abilities.EnhancementAbilities);
        // The two entries become one with stack 3, not the sum 4, and it keeps the targets of
        // both.
        Assert.Equal((3, "a b"), (enhancement.Stack, string.Join(" ", enhancement.Targets.Select(target => target.Target.PureId))));
    }
}
