using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>The seasons of guild wars, and rewards that can be claimed, the oldest first.</summary>
public class GuildWarProgressionData : ISavedRecord
{
    public List<GuildWarSeasonDto>? seasons = [];
    public List<GuildWarScheduleEntryDto>? warSchedule = [];
    public List<GuildWarEndOfWarRewardDto> warRewards = [];
    public List<GuildWarEndOfSeasonRewardDto> seasonRewards = [];
    public GuildWarEligibilityDto? guildWarEligibility;

    /// <summary>The war whose reward was claimed last.</summary>
    public GuildWarEndOfWarRewardDto? lastWar;

    /// <summary>The id of the guild that fought that war, since names can change; null when the player was in another guild by then.</summary>
    public string? guildOfLastWar;

    [JsonIgnore] public List<GuildWarSeasonDto>? Seasons => seasons;
    [JsonIgnore] public List<GuildWarScheduleEntryDto>? WarSchedule => warSchedule;
    [JsonIgnore] public GuildWarEligibilityDto? GuildWarEligibility => guildWarEligibility;

    public void SyncFromPlayerState(GuildWarPlayerStateDto? state)
    {
        var known = (lastWar, guildOfLastWar);
        Reset();
        if (state == null) return;
        // The server does not send this again, so the known values are kept.
        (lastWar, guildOfLastWar) = known;
        (seasons, warSchedule, guildWarEligibility) = (state.seasons, state.warSchedule, state.guildWarEligibility);
        (warRewards, seasonRewards) = (state.warRewards ?? [], state.seasonRewards ?? []);
        SortWarRewards();
        SortSeasonRewards();
        PostProcessData();
    }

    /// <summary>Removes everything that belongs to the former guild, including its schedule.</summary>
    public void Reset()
    {
        (seasons, warSchedule, guildWarEligibility) = ([], [], new());
        (warRewards, seasonRewards, lastWar, guildOfLastWar) = ([], [], null, null);
    }

    public void AddEndOfWarReward(GuildWarEndOfWarRewardDto reward)
    {
        warRewards.Add(reward);
        SortWarRewards();
    }

    public void AddEndOfSeasonReward(GuildWarEndOfSeasonRewardDto reward)
    {
        seasonRewards.Add(reward);
        SortSeasonRewards();
    }

    public GuildWarEndOfWarRewardDto? GetNextClaimableEndOfWarReward() => warRewards.FirstOrDefault();
    public GuildWarEndOfWarRewardDto? GetClaimableEndOfWarReward(int season, int phase) => warRewards.Find(reward => reward.season == season && reward.phase == phase);
    public void RemoveGuildWarEndOfWarReward(int season, int phase)
    {
        if (GetClaimableEndOfWarReward(season, phase) is not { } reward) return;
        warRewards.Remove(reward);
        lastWar = reward;
    }

    public GuildWarEndOfSeasonRewardDto? GetNextClaimableEndOfSeasonReward() => seasonRewards.FirstOrDefault();
    public GuildWarEndOfSeasonRewardDto? GetClaimableEndOfSeasonReward(int season) => seasonRewards.Find(reward => reward.season == season);
    public void RemoveGuildWarEndOfSeasonReward(int season)
    {
        if (GetClaimableEndOfSeasonReward(season) is { } reward) seasonRewards.Remove(reward);
    }

    private void SortWarRewards() => warRewards = [.. warRewards.OrderBy(reward => reward.receivedOn)];
    private void SortSeasonRewards() => seasonRewards = [.. seasonRewards.OrderBy(reward => reward.season)];

    /// <summary>For players a season begins with its first preparation phase.</summary>
    private void PostProcessData()
    {
        if (seasons == null || warSchedule == null) return;
        foreach (GuildWarSeasonDto season in seasons)
        {
            season.playerFacingSeasonStartDate = warSchedule.Find(
                entry => entry.season == season.season && entry is { phase: 1, type: GuildWarsStatus.Preparation })?.startDate ?? season.seasonStartDate;
            if (season.endOfSeasonRewards is not { } tiers) continue;
            for (int i = 0; i < tiers.Count - 1; i++) tiers[i].maxPosition = tiers[i + 1].position - 1;
        }
    }
}
