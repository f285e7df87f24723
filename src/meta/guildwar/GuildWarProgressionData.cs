namespace KalnMeta;

/// <summary>The seasons of guild wars, and rewards that wait, the oldest first.</summary>
public class GuildWarProgressionData
{
    public List<GuildWarSeasonDto>? seasons = [];
    public List<GuildWarScheduleEntryDto>? warSchedule = [];
    public List<GuildWarEndOfWarRewardDto> warRewards = [];
    public List<GuildWarEndOfSeasonRewardDto> seasonRewards = [];
    public GuildWarEligibilityDto? guildWarEligibility;

    public void SyncFromPlayerState(GuildWarPlayerStateDto? state)
    {
        Reset();
        if (state == null) return;
        (seasons, warSchedule, guildWarEligibility) = (state.seasons, state.warSchedule, state.guildWarEligibility);
        warRewards = [.. (state.warRewards ?? []).OrderBy(reward => reward.receivedOn)];
        seasonRewards = [.. (state.seasonRewards ?? []).OrderBy(reward => reward.season)];
    }

    public void AddEndOfWarReward(GuildWarEndOfWarRewardDto reward) => warRewards = [.. warRewards.Append(reward).OrderBy(entry => entry.receivedOn)];
    public void AddEndOfSeasonReward(GuildWarEndOfSeasonRewardDto reward) => seasonRewards = [.. seasonRewards.Append(reward).OrderBy(entry => entry.season)];

    public void Reset()
    {
        (seasons, warSchedule, guildWarEligibility) = ([], [], null);
        (warRewards, seasonRewards) = ([], []);
    }
}
