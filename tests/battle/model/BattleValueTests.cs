/*
 * Checks the small value types of a battle: positions compare by the entities they hold, hit
 * damage draws from a random source, and operation results add up. The tests share two tiles with
 * ids 3 and 4; everything else is built inside each test.
 */
using KalnCore;

namespace KalnBattle.Tests;

public class BattleValueTests
{
    private static readonly IEntity _a = Blueprints.Tile((EntityId)3), _b = Blueprints.Tile((EntityId)4);

    [Fact]
    public void PositionsAreEqualInAnyOrder()
    {
        UnitPosition ab = new([_a, _b]), ba = new([_b, _a]), none = UnitPosition.NullPosition();
        Assert.True(ab == ba);
        Assert.False(ab == new UnitPosition([_a, _b, _b]));
        // Both sides have three entries and the same two distinct tiles, so only a comparison that
        // counts repeats tells them apart.
        Assert.False(new UnitPosition([_a, _a, _b]) == new UnitPosition([_a, _b, _b]));
        Assert.True(ab == (object)_a);
        Assert.False(ab == (object)_b);
        Assert.True(ab == (object)new List<IEntity> { _b, _a });
        Assert.True(none == new UnitPosition((List<IEntity>?)null));
        Assert.True(none.IsEmpty());
        Assert.Equal((1187, 0), (ab.GetHashCode(), none.GetHashCode()));

        UnitPositionId ids = new(ab);
        Assert.True(ids == new UnitPositionId(ba));
        Assert.True(ids == (object)_a.Id);
        Assert.False(new UnitPositionId(none) == (object)EntityId.NO_ENTITY);
        Assert.Equal(1187, ids.GetHashCode());
        Assert.Equal(2, new List<IEntity> { _a, _b, _a }.ToUnitPositionList().Count);
    }

    [Fact]
    public void HitsDrawOnlyWithAChoice()
    {
        var random = new IntBasedMersenneTwister(1);
        Assert.Equal(5, new HitDamage(5, null, null).GetDamage(random));
        Assert.Equal(0, random.Count);
        // The query is lazy and draws only when the assertion below enumerates it. The expected 8
        // shows that the upper bound is inclusive.
        var drawn = Enumerable.Range(0, 100).Select(_ => new HitDamage(5, 8, null).GetDamage(random)).Distinct().Order();
        Assert.Equal([5, 6, 7, 8], drawn);
    }

    [Fact]
    public void ResultsAddUp()
    {
        OperationResult total = default, first = new() { TotalDamage = 2, DidCrit = true, SpawnedUnits = [_a] }, second = new() { TotalDamage = 3, SpawnedUnits = [_b] };
        total.Combine(first);
        Assert.Same(first.SpawnedUnits, total.SpawnedUnits);
        total.Combine(second);
        // Adding nothing must not create a list, so FailedBlockIds stays null.
        total.AddFailedBlockIds([]);
        Assert.Equal((5, true, false), (total.TotalDamage, total.DidCrit, total.Stop));
        Assert.Equal([_a, _b], total.SpawnedUnits);
        Assert.Null(total.FailedBlockIds);
    }
}
