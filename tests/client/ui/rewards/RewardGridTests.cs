/*
 * Checks how rewards are split into rows as even as possible: without a third row 9 become 5 and
 * 4, with one they become 3, 3 and 3.
 */
namespace KalnClient.Tests;

public class RewardGridTests
{
    [Theory]
    [InlineData(1, true, 1, 0, 0)]
    [InlineData(5, true, 3, 2, 0)]
    [InlineData(9, true, 3, 3, 3)]
    [InlineData(9, false, 5, 4, 0)]
    [InlineData(11, true, 4, 4, 3)]
    public void RowsAreAboutEquallyLong(int rewards, bool hasThirdRow, int top, int bottom, int last) =>
        Assert.Equal((top, bottom, last), RewardGrid.GetRowsRewardAmount(rewards, hasThirdRow));
}
