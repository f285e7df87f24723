namespace KalnMeta;

/// <summary>Seasons and rewards of guild wars.</summary>
public interface IGuildWarProgression
{
    int? GetCurrentSeason();
    GuildWarEndOfWarRewardDto? GetNextClaimableEndOfWarReward();
    GuildWarEndOfSeasonRewardDto? GetNextClaimableEndOfSeasonReward();
}
