/*
 * Checks which prefab the name of a tile leads to, first with the overlays of the art and then
 * with a small table in which one Id stands twice.
 */
using Art;
using Engine;

namespace KalnClient.Tests;

public sealed class TileOverlayTests
{
    /// <summary>Leaves would hide what lies on the ground.</summary>
    [Theory]
    [InlineData("Grass_01", "pool")]
    [InlineData("Shrub_02", "thicket")]
    [InlineData("DryBush_01", "thicket")]
    public void WhatLiesThereFitsTheTile(string tile, string kind)
    {
        using World world = new(new(540, 960));
        Assert.Same(AbilityArt.LastingEffect(kind, Element.Toxic, 1), AbilityArt.Overlays(Element.Toxic).GetPrefab(tile));
    }

    [Fact]
    public void AKeyThatIsThereTwiceStandsForTheLaterOne()
    {
        using World world = new(new(540, 960));
        SceneObject first = new("first"), later = new("later"), other = new("other");
        var overlays = first.Add<TileEffectOverlayConfig>();
        overlays.tileOverlayPrefabs = [new() { Id = "Ice", SceneObject = first }, new() { Id = "Ice_02", SceneObject = other }, new() { Id = "Ice", SceneObject = later }];
        // Ice_02 finds the second Ice entry although an entry with the full name is there, so what
        // follows the underscore takes no part in the search. Lava matches no entry and gives
        // null.
        Assert.Equal([later, null], new[] { "Ice_02", "Lava_01" }.Select(overlays.GetPrefab));
    }
}
