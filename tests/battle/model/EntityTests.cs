/*
 * Tests entities as holders of components: storing and replacing them, equality, copying, text
 * output and the lookups between units, tiles and players. One theory runs by reflection over the
 * registered component classes, so a newly registered class is covered without touching the test.
 * The other tests build entities by hand, from Blueprints or on a TestBoard. CopiesAreIndependent
 * goes deeper than the theory, because it changes nested data in the copy and then looks at the
 * source.
 */
using System.Collections;
using System.Reflection;

namespace KalnBattle.Tests;

public class EntityTests
{
    /// <summary>
    /// Sorted by name to keep the test cases in a steady order, whatever order the keys come in.
    /// </summary>
    public static TheoryData<Type> ComponentClasses => [.. BaseComponent.ComponentIds.Keys.OrderBy(type => type.Name)];

    [Theory, MemberData(nameof(ComponentClasses))]
    public void ComponentsKnowTheirSlotAndCopyTheirCollections(Type type)
    {
        // A registered class needs a constructor without arguments, or its case fails here.
        var component = (BaseComponent)Activator.CreateInstance(type)!;
        Assert.Equal(BaseComponent.ComponentIds[type], component.GetComponentId());

        var copy = component.Copy();
        Assert.IsType(type, copy);
        // GetFields leaves out the private fields of base classes, so the loop climbs the
        // hierarchy and reads the fields declared at each level. Strings are skipped because they
        // cannot change, empty arrays because they have no elements to change, and null fields
        // fail the pattern. Only the collection itself is compared, not its elements.
        for (var level = type; level != typeof(BaseComponent); level = level!.BaseType)
            foreach (var field in level!.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
                if (field.GetValue(component) is IEnumerable and not string and not Array { Length: 0 } and var collection)
                    Assert.False(ReferenceEquals(collection, field.GetValue(copy)), $"{type.Name} shares {field.Name} with its copy");
    }

    [Fact]
    public void HoldsOneComponentOfEachClass()
    {
        var entity = new Entity((EntityId)7);
        var health = new HealthComponent();
        entity.AddComponent(new HealthComponent());
        // The second HealthComponent takes the place of the first. GetComponents later lists the
        // unit component ahead of it, so its order is not that of adding.
        entity.AddComponent(health);
        entity.AddComponent(new UnitComponent());

        Assert.Same(health, entity.GetComponent<HealthComponent>());
        Assert.Equal([typeof(UnitComponent), typeof(HealthComponent)], entity.GetComponents().ConvertAll(component => component.GetType()));
        Assert.IsType<UnitComponent>(entity.GetComponent<BaseUnitComponent>(UnitComponent.ComponentId));
        Assert.False(entity.TryGetComponent(out ArmorComponent? _));
        entity.Destroy();
        var error = Assert.Throws<InvalidOperationException>(() => entity.GetComponent<HealthComponent>());
        Assert.Equal("Entity [Entity 7] does not have a HealthComponent with the componentId 23", error.Message);
    }

    [Fact]
    public void EntitiesAreEqualById()
    {
        IEntity a = Blueprints.Tile((EntityId)3), b = Blueprints.Unit((EntityId)3), c = Blueprints.Unit((EntityId)4);
        // A tile and a unit with the same id are equal through the typed Equals but not through
        // the one that takes an object. The hash set below keeps only one of them, so their hash
        // codes must agree as well.
        Assert.True(a.Equals(b));
        Assert.False(a.Equals((object)b));
        Assert.Contains(b, new List<IEntity> { c, a });
        Assert.Single(new HashSet<IEntity> { a, b });
        Assert.Equal([3, 4], new SortedSet<IEntity> { c, b }.Select(entity => (int)entity.Id));
        Assert.Equal(0, ((Entity)a).CompareTo("no entity"));
    }

    [Fact]
    public void CopiesAreIndependent()
    {
        var unit = Blueprints.Unit((EntityId)3);
        unit.GetComponent<UnitComponent>().AddActionOverUnit((EntityId)9, false, DamageType.Physical, DamageProfileType.Flame, false, false, 5, 0, 0, 0, false);
        unit.GetComponent<AttackComponent>().Modify((EntityId)5, 2);
        unit.GetComponent<TriggeredAbilityComponent>().PersistDataList("hit", new List<int> { 1 });
        unit.GetComponent<ActiveAbilityComponent>().Add(ActiveAbilityType.NormalAttack, new(1));

        // The source is filled before copying, and the copy then gets further changes. Shared
        // nested data would show in the source: damage 10 instead of 5, attack 4 instead of 2, and
        // a list of two numbers.
        var copy = unit.Copy();
        copy.GetComponent<UnitComponent>().AddActionOverUnit((EntityId)9, false, DamageType.Physical, DamageProfileType.Flame, false, false, 5, 0, 0, 0, false);
        copy.GetComponent<AttackComponent>().Modify((EntityId)5, 2);
        copy.GetComponent<TriggeredAbilityComponent>().TryGetPersistDataList<int>("hit")!.Add(2);
        copy.GetComponent<ActiveAbilityComponent>().GetNormalAttack()!.CanStillBeUsed = false;

        Assert.Equal(5, unit.GetComponent<UnitComponent>().ActionsOverUnitsByEntityId[(EntityId)9].healthDamageDealtByType[DamageType.Physical]);
        Assert.Equal(2, unit.GetComponent<AttackComponent>().CurrentValue);
        Assert.Equal(4, copy.GetComponent<AttackComponent>().CurrentValue);
        Assert.Equal([1], unit.GetComponent<TriggeredAbilityComponent>().TryGetPersistDataList<int>("hit"));
        Assert.True(unit.GetComponent<ActiveAbilityComponent>().GetNormalAttack()!.CanStillBeUsed);
    }

    [Fact]
    public void PrintsWhatItIs()
    {
        // The ids 3, 27 and 28 in the texts depend on the order in which the board creates its
        // entities, so creating something earlier shifts them. The foot's id is read from the unit
        // instead.
        var board = new TestBoard();
        var player = board.AddPlayer(TeamId.Team1_Default);
        player.GetComponent<PlayerComponent>().Name = "Ann";
        var unit = board.AddUnit(player, board.Tile(0, 1), board.Tile(0, 2));
        unit.GetComponent<UnitComponent>().Id = "scout:3";
        var footId = unit.GetComponent<UnitComponent>().Feet[0];

        Assert.Equal("[Entity NO_ENTITY]", new Entity(default).ToString());
        Assert.Equal("[Match Stage: \"Setup\", [Turn CurrentPlayerId:NO_ENTITY TurnStage: -1]]", board.State.GetMatchEntity().ToString());
        Assert.Equal("[Tile 3, @0/1]", board.Tile(0, 1).ToString());
        Assert.Equal("Tile(3 0/1)", board.Tile(0, 1).ToShortString());
        Assert.Equal("[Player \"Ann\" 27, id:0, units: [28], Type: AI]", player.ToString());
        Assert.Equal("[Unit 28, unitId: scout:3, hp: 10/10(10)]", unit.ToString());
        Assert.Equal("[Entity 28 Unit, UnitId: scout:3, [@0/1, @0/2]]", ((Entity)unit).ToDetailedString(board.State));
        Assert.Equal(
            $"[Entity {footId} UnitFoot, unit: {((Entity)unit).ToDetailedString(board.State)}, tile: [Tile 3, @0/1]]",
            ((Entity)board.State.Get(footId)!).ToDetailedString(board.State));
        Assert.Equal(
            "[Effect 5, EffectType: BlockEnteringUnits, IsActive: False, Removed: False, CasterId: NO_ENTITY, Targets: [], HasTurns: False, RemainingTurns: 0]",
            Blueprints.Effect((EntityId)5).ToString());

        // Either text needs more than this one component, so printing a half-built entity throws.
        foreach (var lonely in (BaseComponent[])[new MatchComponent(), new UnitComponent()])
        {
            var entity = new Entity((EntityId)5);
            entity.AddComponent(lonely);
            Assert.Throws<InvalidOperationException>(entity.ToString);
        }
    }

    [Fact]
    public void KnowWhereTheyStandAndWhoseTheyAre()
    {
        var board = new TestBoard();
        IEntity ann = board.AddPlayer(TeamId.Team1_Default), foe = board.AddPlayer(TeamId.Team2_DefaultEnemy), ally = board.AddPlayer(TeamId.Team2_DefaultEnemy);
        IEntity first = board.Tile(0, 1), second = board.Tile(0, 2), unit = board.AddUnit(ann, first, second), other = board.AddUnit(foe, board.Tile(3, 3));
        // Only ann's unit gets the trait. The enumeration below returns it but yields nothing for
        // foe, who owns a unit without the trait.
        unit.GetComponent<UnitComponent>().Traits.Add(UnitTrait.Hero);

        Assert.Equal(unit.GetUnitFeet(board.State).GetIds(), unit.GetUnitFeetIds());
        Assert.Empty(first.GetUnitFeetIds());
        var feet = unit.GetComponent<UnitComponent>().GetFeetEnumerator();
        Assert.True(feet.MoveNext() && feet.MoveNext());
        // The tuple is evaluated from left to right, so Current is read on the second foot before
        // the last MoveNext runs past the end.
        Assert.Equal((unit.GetUnitFeetIds()[1], false), (feet.Current, feet.MoveNext()));
        var content = second.GetComponent<TileContentComponent>();
        Assert.Equal((true, true, false), (content.IsFilled(), content.ContainsUnit(board.State, unit), content.ContainsUnit(board.State, other)));
        // An empty list counts as adjacent to all, and one distant tile is enough for false.
        Assert.Equal([true, true, false], new[] { [], [first, board.Tile(1, 2)], new[] { first, board.Tile(4, 4) } }.Select(board.Tile(1, 1).IsAdjacentToAll));

        Assert.Equal([ally], board.State.GetFriendlyPlayers(foe));
        Assert.Equal([unit], All(board.State.EnumerateOriginalAllUnitsOfPlayer(ann.GetPlayerComponent()!.PlayerId)));
        Assert.Empty(All(board.State.EnumerateOriginalAllUnitsOfPlayer(foe.GetPlayerComponent()!.PlayerId)));
        board.Turn.SetCurrentPlayer(foe.Id);
        // This is the player's own list and not a copy, so a caller that changes it changes the
        // player.
        Assert.Same(foe.GetPlayerComponent()!.UnitIds, board.State.OriginalUnitIdsOfCurrentPlayer());

        // Wraps a bare enumerator so that the assertions can take it.
        static IEnumerable<IEntity> All(IEnumerator<IEntity> units)
        {
            while (units.MoveNext()) yield return units.Current;
        }
    }
}
