/*
 * Tests how loyalty points carry a player through the tiers and how milestones are claimed. The
 * configuration has four tiers, one of which names rewards that do not exist, and the tests read
 * the saved data and the events sent to the server.
 */
namespace KalnMeta.Tests;

public class LoyaltyTests
{
    private readonly LoyaltyProgressionData _saved = new();
    private readonly Fake<IGameEventService> _events = Fake<IGameEventService>.New();
    private readonly LoyaltyProgression _loyalty;

    public LoyaltyTests() => _loyalty = new(
        _events.Object, new() { tiers = [Tier("a"), Tier("b"), Tier("missing"), Tier("c")] },
        new()
        {
            tieredProgressRewards = new()
            {
                [new("a")] = [Reward("a0", 50), Reward("a1", 100)], [new("b")] = [Reward("b0", 200)], [new("c")] = [Reward("c0", 150)],
            },
        },
        _saved);

    private static LoyaltyTierDto Tier(string rewards) => new() { progressRewardId = rewards };
    private static TieredProgressRewardDto Reward(string id, int points) => new() { progressRewardTierId = id, requiredProgress = points };

    [Fact]
    public void PointsLeadFromTierToTier()
    {
        // 50 and 260 make 310. Tier a takes 100 and tier b 200, its last milestones; the tier
        // without rewards takes nothing, so 10 points arrive on tier 3.
        _loyalty.Cheat_SetLoyaltyTiersAndPoints(0, 50, 260);
        _loyalty.Cheat_ClaimUnclaimedLoyaltyPoints();
        Assert.Equal((3, 10, 0), (_saved.tier, _saved.pointsOnTier, _saved.unclaimedPoints));
        _loyalty.Cheat_AddUnclaimedLoyaltyPoints(1000);
        _loyalty.Cheat_ClaimUnclaimedLoyaltyPoints();
        // Nothing is left to claim, so five calls make only four events. The last tier has no next
        // one and keeps its 1010 points.
        _loyalty.Cheat_ClaimUnclaimedLoyaltyPoints();
        Assert.Equal((3, 1010, 4), (_saved.tier, _saved.pointsOnTier, _events.Calls.Count));
    }

    [Fact]
    public void AMilestoneIsClaimedOnce()
    {
        _saved.Set(1, 199, 0);
        // The milestone needs 200 points and the player has 199.
        _loyalty.Cheat_ClaimMilestone(1, 0);
        // Points of this tier lead to no later one.
        _loyalty.Cheat_ClaimMilestone(3, 0);
        Assert.Empty(_events.Calls);
        // Tier 0 lies behind the player, so its milestones can be claimed whatever the points on
        // the present tier.
        _loyalty.Cheat_ClaimMilestone(0, 1);
        _loyalty.Cheat_ClaimMilestone(0, 1);
        Assert.Equal("a1", _events.Calls.Single().Arguments[0]);
        // Each call claims as it answers, so the order matters: a1 is already taken, a0 is next,
        // and b0 is still out of reach.
        Assert.Equal(("a0", null), (_saved.ClaimNextUnclaimedMilestone(_loyalty.GetLoyaltyConfig()), _saved.ClaimNextUnclaimedMilestone(_loyalty.GetLoyaltyConfig())));
    }
}
