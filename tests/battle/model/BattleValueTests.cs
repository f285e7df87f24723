using KalnCore;

namespace KalnBattle.Tests;

public class BattleValueTests
{
    static readonly IEntity A = Blueprints.Tile((EntityId)3), B = Blueprints.Tile((EntityId)4);

    [Fact]
    public void PositionsAreEqualInAnyOrder()
    {
        UnitPosition ab = new([A, B]), ba = new([B, A]), none = UnitPosition.NullPosition();
        Assert.True(ab == ba);
        Assert.False(ab == new UnitPosition([A, B, B]));
        Assert.False(new UnitPosition([A, A, B]) == new UnitPosition([A, B, B]));
        Assert.True(ab == (object)A);
        Assert.False(ab == (object)B);
        Assert.True(ab == (object)new List<IEntity> { B, A });
        Assert.True(none == new UnitPosition((List<IEntity>?)null));
        Assert.True(none.IsEmpty());
        Assert.Equal((1187, 0), (ab.GetHashCode(), none.GetHashCode()));

        UnitPositionId ids = new(ab);
        Assert.True(ids == new UnitPositionId(ba));
        Assert.True(ids == (object)A.Id);
        Assert.False(new UnitPositionId(none) == (object)EntityId.NO_ENTITY);
        Assert.Equal(1187, ids.GetHashCode());
        Assert.Equal(2, new List<IEntity> { A, B, A }.ToUnitPositionList().Count);
    }

    [Fact]
    public void HitsDrawOnlyWithAChoice()
    {
        var random = new IntBasedMersenneTwister(1);
        Assert.Equal(5, new HitDamage(5, null, null).GetDamage(random));
        Assert.Equal(0, random.Count);
        var drawn = Enumerable.Range(0, 100).Select(_ => new HitDamage(5, 8, null).GetDamage(random)).Distinct().Order();
        Assert.Equal([5, 6, 7, 8], drawn);
    }

    [Fact]
    public void ResultsAddUp()
    {
        OperationResult total = default, first = new() { TotalDamage = 2, DidCrit = true, SpawnedUnits = [A] }, second = new() { TotalDamage = 3, SpawnedUnits = [B] };
        total.Combine(first);
        Assert.Same(first.SpawnedUnits, total.SpawnedUnits);
        total.Combine(second);
        total.AddFailedBlockIds([]);
        Assert.Equal((5, true, false), (total.TotalDamage, total.DidCrit, total.Stop));
        Assert.Equal([A, B], total.SpawnedUnits!);
        Assert.Null(total.FailedBlockIds);
    }
}
