/*
 * Checks how the unit, machine and tile factories turn configurations into entities: which
 * configuration an id selects, and which numbers and abilities come out. Most tests adjust a
 * configuration from Unit(), build it and inspect the components. The ability levels serve as
 * markers: 4 is the configured active level, 2 the passive level and 1 is neither, so the asserted
 * level shows which setting an ability received.
 */
using KalnCore;

namespace KalnBattle.Tests;

public class FactoryTests
{
    private static readonly NullLogger _logger = new();

    private static UnitConfiguration Unit(string id = "a") => new() { Id = id, Damage = 7, Health = 100, ActiveAbilityLevel = new(4), PassiveAbilityLevel = new(2), AbilityVariablesMultiplierPercentage = 80 };

    /// <summary>
    /// Makes a new factory for each call, keeps the order of the given units and returns null where
    /// no configuration matches.
    /// </summary>
    private static IEntity? Build(string id, params UnitConfiguration[] units) => new UnitFactory(units, _logger, ActiveAbilityType.NormalAttack).Build((EntityId)5, id);

    [Fact]
    public void FindsAVariantWhereTheUnitItselfIsMissing()
    {
        UnitConfiguration elite = Unit("a:elite"), veteran = Unit("a:veteran"), b = Unit("b"), otherB = Unit("b");
        otherB.Damage = 9;
        // Without a plain "a" the first variant in the list stands in. An exact id wins even when
        // it comes after a variant, and of two equal ids the first is used, hence 7 and not 9.
        Assert.Equal("a:elite", Build("a", b, elite, veteran).GetComponentOf<UnitComponent>().Id);
        Assert.Equal("a", Build("a", elite, Unit()).GetComponentOf<UnitComponent>().Id);
        Assert.Equal(7, Build("b", b, otherB).GetComponentOf<AttackComponent>().CurrentValue);
        // The fallback runs one way: a requested variant is not replaced by the plain unit.
        Assert.Null(Build("b:elite", b));
        Assert.Null(Build("c", b));
    }

    [Fact]
    public void UnitsHaveTheirConfiguredNumbers()
    {
        // Level 0 comes out as 1. RemainingHealth sets only the current health, so the maximum
        // stays at 100.
        var configuration = Unit();
        (configuration.Level, configuration.RemainingHealth, configuration.Armor, configuration.ArmorType) = (0, 30, 12, DamageType.Magical);
        var unit = Build("a", configuration)!;
        Assert.Equal((1, 5, 100), (unit.GetComponent<UnitComponent>().Level, (int)unit.Id, unit.GetStat(StatType.Defense, StatPart.Current)));
        Assert.Equal((30, 100), (unit.GetStat(StatType.Health, StatPart.Current), unit.GetStat(StatType.Health, StatPart.Maximum)));
        Assert.Equal((12, DamageType.Magical), (unit.GetStat(StatType.Armor, StatPart.Current), unit.GetComponent<ArmorComponent>().Type));

        // The configured health is unchanged, but with this trait the unit's current health reads
        // 0.
        configuration.Traits.Add(UnitTrait.Steppable);
        Assert.Equal(0, Build("a", configuration)!.GetStat(StatType.Health, StatPart.Current));
    }

    /// <summary>
    /// None in the passive or active column means that nothing is added, and level 0 stands for a
    /// unit without a normal attack. Devour wins over the boss attack and brings the passive level
    /// 2, while Harmless wins over Devour. In the fifth row the configured ability is itself the
    /// attack and keeps the active level 4.
    /// </summary>
    [Theory]
    [InlineData(null, TriggeredAbilityType.None, ActiveAbilityType.None, ActiveAbilityType.NormalAttack, 1)]
    [InlineData(UnitTrait.Boss, TriggeredAbilityType.None, ActiveAbilityType.None, ActiveAbilityType.Brem_NormalBossAttack, 4)]
    [InlineData(UnitTrait.Boss, TriggeredAbilityType.Devour, ActiveAbilityType.None, ActiveAbilityType.DevourAttack, 2)]
    [InlineData(null, TriggeredAbilityType.None, ActiveAbilityType.PoundThemToDust, ActiveAbilityType.TovrenHalsk_NormalAttack, 4)]
    [InlineData(null, TriggeredAbilityType.None, ActiveAbilityType.ShadeAttack_Attack, ActiveAbilityType.ShadeAttack_Attack, 4)]
    [InlineData(UnitTrait.Harmless, TriggeredAbilityType.Devour, ActiveAbilityType.None, ActiveAbilityType.None, 0)]
    public void EveryUnitGetsItsNormalAttack(UnitTrait? trait, TriggeredAbilityType passive, ActiveAbilityType active, ActiveAbilityType attack, int level)
    {
        var configuration = Unit();
        if (trait != null) configuration.Traits.Add(trait.Value);
        if (passive != TriggeredAbilityType.None) configuration.PassiveAbilities.Add(passive);
        if (active != ActiveAbilityType.None) configuration.ActiveAbilities.Add(active);
        var abilities = Build("a", configuration)!.GetComponent<ActiveAbilityComponent>();
        Assert.Equal(attack, abilities.NormalAttackType);
        Assert.Equal(level, abilities.GetNormalAttack()?.AbilityState.Level.GetValue() ?? 0);
    }

    [Fact]
    public void TheSecondActiveAbilityHasALevelOfItsOwn()
    {
        var configuration = Unit();
        configuration.ActiveAbilities.AddRange([ActiveAbilityType.KissOfDeath, ActiveAbilityType.DanceOfDaggers]);
        var abilities = Build("a", configuration)!.GetComponent<ActiveAbilityComponent>().Abilities;
        // Take(2) leaves out what the factory appends after the configured abilities. The second
        // one gets 2, the same as the passive level, instead of 4.
        Assert.Equal([4, 2], abilities.Take(2).Select(ability => ability.AbilityState.Level.GetValue()));
    }

    [Fact]
    public void SomeAbilitiesBringOthers()
    {
        var configuration = Unit();
        // ArmouredMight is passive but brings an active move, which has the passive level 2, while
        // the parts of PrecisionShot have the active level 4. Added abilities follow the
        // configured ones, and the assertions depend on that order.
        configuration.PassiveAbilities.AddRange([TriggeredAbilityType.HatefulAssault, TriggeredAbilityType.HostOfPlagues, TriggeredAbilityType.ArmouredMight]);
        configuration.ActiveAbilities.Add(ActiveAbilityType.PrecisionShot);
        var unit = Build("a", configuration)!;
        Assert.Equal(
            [
                TriggeredAbilityType.HatefulAssault, TriggeredAbilityType.HostOfPlagues, TriggeredAbilityType.ArmouredMight,
                TriggeredAbilityType.HatefulAssault_ExtraAttack, TriggeredAbilityType.HatefulAssault_ExtraDamage,
            ],
            unit.GetComponent<TriggeredAbilityComponent>().Abilities.Select(ability => ability.Type));
        Assert.Equal(
            [
                (ActiveAbilityType.PrecisionShot, 4), (ActiveAbilityType.NormalAttack, 1), (ActiveAbilityType.PrecisionShot_Aim, 4),
                (ActiveAbilityType.PrecisionShot_Attack, 4), (ActiveAbilityType.ArmouredMight_Move, 2),
            ],
            unit.GetComponent<ActiveAbilityComponent>().Abilities.Select(ability => (ability.AbilityName, ability.AbilityState.Level.GetValue())));
        Assert.Equal([UnitSpecificBehaviourType.Gavrusk], unit.GetUnitSpecificBehaviours());
        Assert.Equal(Edge.South, unit.GetComponent<UnitComponent>().CurrentRotation);
    }

    [Fact]
    public void MachinesHaveTwoMainAbilities()
    {
        var configuration = Unit();
        configuration.ActiveAbilities.AddRange([ActiveAbilityType.MachineTest, ActiveAbilityType.Heal, ActiveAbilityType.Test]);
        var machine = new MachineFactory([configuration], _logger).Build((EntityId)5, "a")!;
        Assert.Equal((ActiveAbilityType.MachineTest, ActiveAbilityType.Heal), (machine.GetMachinePrimaryAbilityType(), machine.GetMachineSecondaryAbilityType()));
        // Only the second ability has the lower level; the third is back at 4.
        Assert.Equal([4, 2, 4], machine.GetComponent<ActiveAbilityComponent>().Abilities.Select(ability => ability.AbilityState.Level.GetValue()));
        Assert.Equal(ActiveAbilityType.None, machine.GetNormalAttackType());
        // A machine has some of a unit's numbers only.
        Assert.Equal((0, 0), (machine.GetStat(StatType.Attack, StatPart.Current), machine.GetStat(StatType.Health, StatPart.Current)));
    }

    [Fact]
    public void TilesMatchTheirConfigurationExactly()
    {
        // Both tiles share an id and the later one wins, unlike units, where the first does. Only
        // the later one has the south edge and the ability, so those prove the choice.
        BattleConfigTileConfiguration old = new("grass:2", [], WalkableType.Hole, []), latest = new("grass:2", [TriggeredAbilityType.TeleportTile], WalkableType.Blocking, [Edge.South]);
        var factory = new TileFactory([old, latest], _logger);
        // Tiles have no fallback from a plain id to a variant.
        Assert.Null(factory.Build((EntityId)5, "grass"));
        var tile = factory.Build((EntityId)5, "grass:2")!;
        Assert.False(tile.IsWalkable());
        Assert.True(tile.GetComponent<TileComponent>().HasEdge(Edge.South));
        Assert.False(tile.GetComponent<TileComponent>().HasEdge(Edge.North));
        Assert.True(tile.GetComponent<TriggeredAbilityComponent>().GetAbilityState(TriggeredAbilityType.TeleportTile)!.Value.Level.IsLocked);
    }
}

internal static class FactoryTestExtensions
{
    /// <summary>
    /// A null entity fails here as an assertion, so a test can pass on the result of a build
    /// without checking it first.
    /// </summary>
    public static T GetComponentOf<T>(this IEntity? entity) where T : BaseComponent => Assert.IsAssignableFrom<IEntity>(entity).GetComponent<T>();
}
