/*
 * Applies developers' changes to the player's loyalty data and reports them to the server. Each
 * change is made locally first. Claims are judged against the current configuration and reported
 * only if the local data accepted them.
 */
namespace KalnMeta;

/// <summary>The player's loyalty programme. The server counts the points; the game changes them only for developers.</summary>
public class LoyaltyProgression(
    IGameEventService gameEventService, LoyaltyConfigDto? loyaltyConfigDto, LootConfigDto lootConfigDto, LoyaltyProgressionData loyaltyProgressionData)
{
    private LoyaltyConfig _loyaltyConfig = LoyaltyConfigParser.GetLoyaltyConfig(loyaltyConfigDto, lootConfigDto);

    public LoyaltyConfig GetLoyaltyConfig() => _loyaltyConfig;

    /// <summary>
    /// Builds a new configuration and replaces the old one whole. An object fetched earlier through
    /// GetLoyaltyConfig doesn't follow the update.
    /// </summary>
    public void UpdateConfig(LoyaltyConfigDto? loyaltyConfigDto, LootConfigDto lootConfigDto) =>
        _loyaltyConfig = LoyaltyConfigParser.GetLoyaltyConfig(loyaltyConfigDto, lootConfigDto);

    public void Cheat_SetLoyaltyTiersAndPoints(int loyaltyTier, int loyaltyPoints, int unclaimedLoyaltyPoints)
    {
        loyaltyProgressionData.Set(loyaltyTier, loyaltyPoints, unclaimedLoyaltyPoints);
        gameEventService.Cheat_SetLoyaltyTierAndPoints(loyaltyTier, loyaltyPoints, unclaimedLoyaltyPoints);
    }

    public void Cheat_AddUnclaimedLoyaltyPoints(int points)
    {
        loyaltyProgressionData.AddUnclaimedPoints(points);
        gameEventService.Cheat_AddUnclaimedLoyaltyPoints(points);
    }

    public void Cheat_ClaimUnclaimedLoyaltyPoints()
    {
        // The server hears of the claim only when the local data answers true.
        if (loyaltyProgressionData.ClaimUnclaimedPoints(_loyaltyConfig)) gameEventService.Cheat_ClaimUnclaimedLoyaltyPoints();
    }

    public void Cheat_ClaimMilestone(int milestoneTier, int milestoneIndex)
    {
        // The player's data takes positions, but the server is sent the milestone's id. A null id
        // means that nothing is reported.
        if (loyaltyProgressionData.ClaimMilestone(_loyaltyConfig, milestoneTier, milestoneIndex) is { } id) gameEventService.Cheat_ClaimLoyaltyMilestone(id);
    }
}
