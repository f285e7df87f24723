using KalnCore;

namespace KalnBattle.Tests;

public class TargetingTests
{
    readonly TestMatch _match = new();

    [Fact]
    public void Options_target_units_unless_a_rule_says_otherwise()
    {
        var none = new TargetingOptions(false, TargetingRange.WholeBoard, RangedBool.False, TargetingRule.None);
        var tile = new TargetingOptions(none, TargetingRule.TargetIsTile | TargetingRule.TargetIsMachine);

        Assert.True(none.IsUnitTargeting);
        Assert.Equal((true, true, false), (tile.IsTileTargeting, tile.IsMachineTargeting, tile.IsUnitTargeting));
    }

    [Fact]
    public void Added_rules_leave_those_of_the_template()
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
    public void The_reason_that_tells_most_is_the_most_important(TargetingRule more, TargetingRule less)
    {
        Assert.True(more.GenericBrokenTargetingRule().IsMoreImportantThan(less.GenericBrokenTargetingRule()));
        Assert.False(less.GenericBrokenTargetingRule().IsMoreImportantThan(more.GenericBrokenTargetingRule()));
    }

    [Fact]
    public void Hidden_by_terrain_is_not_out_of_range()
    {
        Assert.True(TargetingRule.TargetTileIsFreeOrEnemy.HasTargetFreeTileRule());
        Assert.True(new NoBrokenTargetingRule().IsValid());
    }

    [Fact]
    public void Merged_targets_keep_their_first_place_and_a_copy_is_independent()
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
    public void An_empty_zone_takes_over_the_tiles_of_the_first_that_is_merged()
    {
        IEntity a = _match.Tile(), b = _match.Tile();
        ZoneOfTerror first = new() { MovableTiles = [a] }, side = new();
        side.Merge(first);
        side.Merge(new() { MovableTiles = [b, a], AttackableTilesSpecial = [b] });

        Assert.Same(first.MovableTiles, side.MovableTiles);
        Assert.Equal([a, b], side.MovableTiles!);
        Assert.Equal([b], side.AttackableTilesSpecial!);
        Assert.Null(side.AttackableTilesNormal);
    }
}
