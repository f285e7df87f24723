/*
 * Tests how one entry of a drop table is put into words from its chance, its amounts, the
 * multiplier and its level.
 */
using KalnMeta;

namespace KalnClient.Tests;

public class DropChanceTextsTests
{
    /// <summary>
    /// The name gets the least amount times the multiplier, so 5 with 3 gives "gold x15", and a
    /// missing amount counts as 1. At the top level a certain entry shows its amount instead of
    /// 100%.
    /// </summary>
    [Theory]
    [InlineData(0.5, null, null, 1, true, "50% gold x1")]
    [InlineData(0.125, 1, 1, 1, true, "12.50% gold x1")]
    [InlineData(0.07, 1, 1, 1, true, "7.00% gold x1")]
    [InlineData(1, 100, 100, 1, true, "100x gold x100")]
    [InlineData(1, 5, 5, 3, true, "15x gold x15")]
    [InlineData(1, 2, 4, 1, false, "100% 2-4 gold x2")]
    [InlineData(1, 1, 3, 1, true, "1-3 gold x1")]
    public void AnEntryTellsItsChanceAndAmount(double chance, int? min, int? max, int multiplier, bool isTopLevel, string expected)
    {
        DropChanceEntry entry = new() { Reward = Reward.ForResource(ResourceType.gold, 1), Probability = chance, MinAmount = min, MaxAmount = max };
        Assert.Equal(expected, DropChanceTexts.GetEntryTexts(entry, multiplier, isTopLevel, null, amount => $"gold x{amount}").ToString());
    }
}
