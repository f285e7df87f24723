using KalnCore;

namespace KalnBattle.Tests;

public class TargetingTests
{
    private readonly TestMatch _match = new();

    [Fact]
    public void OptionsTargetUnitsUnlessARuleSaysOtherwise()
    {
        var none = new TargetingOptions(false, TargetingRange.WholeBoard, RangedBool.False, TargetingRule.None);
        var tile = new TargetingOptions(none, TargetingRule.TargetIsTile | TargetingRule.TargetIsMachine);

        Assert.True(none.IsUnitTargeting);
        Assert.Equal((true, true, false), (tile.IsTileTargeting, tile.IsMachineTargeting, tile.IsUnitTargeting));
    }

    [Fact]
    public void AddedRulesLeaveThoseOfTheTemplate()
    {
        var options = TargetingOptions.CustomKalnNormalAttackOptions(TargetingRule.TargetIsNotAdjacent);

        Assert.Equal(TargetingRule.TargetIsEnemy | TargetingRule.TargetIsNotAdjacent, options.Rules);
        Assert.Equal(TargetingRule.TargetIsEnemy, TargetingOptions.KalnNormalAttackOptions.Rules);
        Assert.Equal(RangedBool.IfNotRangedCaster, options.Range.OnlyAdjacent);
        Assert.Equal(1, TargetingOptions.SelfCastIfEnemyAdjacentOptions.Range.OverrideRange);
    }

    [Theory]
    [InlineData(TargetingRule.CasterCanMove, TargetingRule.TargetIsEnemy)]
    [InlineData(TargetingRule.TargetIsEnemy, TargetingRule.TargetIsUnobscured)]
    [InlineData(TargetingRule.TargetIsUnobscured, TargetingRule.TargetIsInRange)]
    [InlineData(TargetingRule.TargetIsInRange, TargetingRule.ValidRequest)]
    [InlineData(TargetingRule.ValidRequest, TargetingRule.None)]
    public void TheReasonThatTellsMostIsTheMostImportant(TargetingRule more, TargetingRule less)
    {
        Assert.True(more.GenericBrokenTargetingRule().IsMoreImportantThan(less.GenericBrokenTargetingRule()));
        Assert.False(less.GenericBrokenTargetingRule().IsMoreImportantThan(more.GenericBrokenTargetingRule()));
    }

    [Fact]
    public void HiddenByTerrainIsNotOutOfRange()
    {
        Assert.True(TargetingRule.TargetTileIsFreeOrEnemy.HasTargetFreeTileRule());
        Assert.True(new NoBrokenTargetingRule().IsValid());
    }

    [Fact]
    public void MergedTargetsKeepTheirFirstPlaceAndACopyIsIndependent()
    {
        IEntity from1 = _match.Tile(), from2 = _match.Tile(), a = _match.Tile(), b = _match.Tile(), c = _match.Tile();
        var targets = new ValidTargets(from1, new OrderedSet<IEntity> { b, a });
        targets.Merge(new(from2, new OrderedSet<IEntity> { c, b }));
        Assert.Equal([b, a, c], targets.AllTargets);
        Assert.Equal([c, b], targets.GetTargetsByPosition(new(from2)));
        Assert.Empty(targets.GetTargetsByPosition(new(a)));
        Assert.Equal(2, targets.TargetsByPosition.Count);

        var copy = new ValidTargets(targets);
        copy.Remove(b);
        Assert.Equal([a, c], copy.AllTargets);
        Assert.Equal([c], copy.GetTargetsByPosition(new(from2)));
        Assert.Equal([c, b], targets.GetTargetsByPosition(new(from2)));
        Assert.Empty(new ValidTargets((IEntity)null!, [a]).TargetsByPosition);
    }

    [Fact]
    public void AnEmptyZoneTakesOverTheTilesOfTheFirstThatIsMerged()
    {
        IEntity a = _match.Tile(), b = _match.Tile();
        ZoneOfTerror first = new() { MovableTiles = [a] }, side = new();
        side.Merge(first);
        side.Merge(new() { MovableTiles = [b, a], AttackableTilesSpecial = [b] });

        Assert.Same(first.MovableTiles, side.MovableTiles);
        Assert.Equal([a, b], side.MovableTiles);
        Assert.Equal([b], side.AttackableTilesSpecial);
        Assert.Null(side.AttackableTilesNormal);
    }
}
