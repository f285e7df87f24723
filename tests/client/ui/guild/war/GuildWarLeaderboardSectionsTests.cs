/*
 * Checks that the first matching section wins, with both ends included: 7 is silver though bronze
 * spans 5 to 14, and a null end is open.
 */
using Xunit;

namespace KalnClient.Tests;

public sealed class GuildWarLeaderboardSectionsTests
{
    [Theory]
    [InlineData(-1, null)]
    [InlineData(0, "gold")]
    [InlineData(2, "silver")]
    [InlineData(7, "silver")]
    [InlineData(12, "bronze")]
    [InlineData(15, null)]
    [InlineData(500, "wood")]
    public void APlaceBringsTheChestOfTheFirstSectionThatHoldsIt(long position, string? chest) =>
        Assert.Equal(chest, new GuildWarLeaderboardSections([new(0, 0, "gold"), new(1, 9, "silver"), new(5, 14, "bronze"), new(20, null, "wood")]).GetChestType(position));
}
