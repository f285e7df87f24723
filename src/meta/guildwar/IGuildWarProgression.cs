namespace KalnMeta;

/// <summary>Seasons and rewards of guild wars.</summary>
public interface IGuildWarProgression
{
    int? GetCurrentSeason();

    /// <returns>None when nothing is known of it.</returns>
    GuildWarEligibilityDto? GetGuildWarEligibilityConfig();
    GuildWarEndOfWarRewardDto? GetNextClaimableEndOfWarReward();
    GuildWarEndOfSeasonRewardDto? GetNextClaimableEndOfSeasonReward();
}
