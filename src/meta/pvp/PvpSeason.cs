using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>A season of the arena. Times are those of the server.</summary>
public interface ISeason
{
    /// <summary>Returns the position in the player's group, counted from 0; null without a rank.</summary>
    int? GetCurrentPosition();

    /// <summary>Counts a victory that the pages have not shown yet.</summary>
    void AddUnclaimedVictory();
    int GetVisibleVictories();
    int GetActualVictories();

    /// <summary>Marks all victories as shown.</summary>
    void ClaimAllVictories();

    /// <summary>Marks this number of victories as shown.</summary>
    void ClaimVictories(int amount);

    /// <summary>Returns whether the player would rise or fall if the season ended now.</summary>
    LeagueChangeStatus GetPlayerLeagueChangeStatus();
    List<PvpTierDto> GetLeagueTiers();
    int GetMaxVictoriesInLeagueTiers();
    string? GetLeagueVisualId();
    int GetLeagueIndex();

    /// <summary>Whether victories no longer count for that season.</summary>
    bool DidSeasonToggleYet(int seasonIndex);
    DateTime GetSeasonEndOn();
    DateTime GetNextSeasonStartOn();
    DateTime GetSeasonStartedOn();
    int GetSeasonNumber();
    int? GetVisiblePosition();
    int? GetLastClaimedTier();
    void SetLastClaimedTier(int tier);
}

public class Season : ISeason
{
    public int? playerPosition;
    public int leagueIndex;
    public string? leagueVisualId;
    public PvpLeagueDto? leagueConfig;
    public DateTime seasonStartedOn;
    public DateTime seasonEndOn;
    public DateTime seasonTogglesOn;
    public DateTime nextSeasonStartOn;
    public int numVictories;
    public int seasonNumber;
    public int? lastClaimedTier;

    private int _numUnclaimedVictories;

    [JsonConstructor] private Season() { }
    public Season(int seasonNumber) => this.seasonNumber = seasonNumber;

    public void AddUnclaimedVictory()
    {
        numVictories++;
        _numUnclaimedVictories++;
    }

    public int GetVisibleVictories() => numVictories - _numUnclaimedVictories;
    public void ClaimAllVictories() => _numUnclaimedVictories = 0;
    public void ClaimVictories(int amount) => _numUnclaimedVictories = Math.Clamp(numVictories - amount, 0, _numUnclaimedVictories);

    public LeagueChangeStatus GetPlayerLeagueChangeStatus()
    {
        if (playerPosition is not { } position) return LeagueChangeStatus.Unranked;
        PvpLeagueDto league = GetLeagueConfig();
        if (league.CanPlayerBePromoted() && position < league.overPositionPromoted) return LeagueChangeStatus.Up;
        return league.CanPlayerBeDemoted() && position > league.underPositionDemoted ? LeagueChangeStatus.Down : LeagueChangeStatus.Stay;
    }

    // Without a configuration no player is demoted.
    public PvpLeagueDto GetLeagueConfig() => leagueConfig ??= new() { underPositionDemoted = PvpLeagueDto.CANNOT_BE_DEMOTED };
    public List<PvpTierDto> GetLeagueTiers() => GetLeagueConfig().tiers ?? [];
    public int GetMaxVictoriesInLeagueTiers() => GetLeagueTiers().Sum(tier => tier.ratingDelta);
    public bool DidSeasonToggleYet(int seasonIndex) =>
        seasonIndex < seasonNumber || (seasonIndex == seasonNumber && KalnCore.TimeManager.ServerTimeUtc() >= seasonTogglesOn);

    // These members give the saved values to callers that only know ISeason.
    int? ISeason.GetCurrentPosition() => playerPosition;
    int? ISeason.GetVisiblePosition() => playerPosition;
    int ISeason.GetActualVictories() => numVictories;
    string? ISeason.GetLeagueVisualId() => leagueVisualId;
    int ISeason.GetLeagueIndex() => leagueIndex;
    DateTime ISeason.GetSeasonEndOn() => seasonEndOn;
    DateTime ISeason.GetNextSeasonStartOn() => nextSeasonStartOn;
    DateTime ISeason.GetSeasonStartedOn() => seasonStartedOn;
    int ISeason.GetSeasonNumber() => seasonNumber;
    int? ISeason.GetLastClaimedTier() => lastClaimedTier;
    void ISeason.SetLastClaimedTier(int tier) => lastClaimedTier = tier;
}

/// <summary>The player's result in a finished season.</summary>
public class PvpSeasonResultDto
{
    public int season;
    public int newRating;
    public int finalRating;
    public int finalTier;
    public int trophiesGained;
    public int finalPosition;
    public int numPlayers;
    public string? trophyId;
    public string? finalTitleId;
    public bool titleUpgraded;
    public KalnPvpRewardDto? rewardConfig;
    public int finalLeagueIndex;
    public int newLeagueIndex;
    public bool hasClaimed;

    public bool IsUnclaimed() => !hasClaimed;
    public bool HasRewards() => !string.IsNullOrEmpty(rewardConfig?.chestId.GetStringValue());

    public override string ToString() =>
        $"season: {season}, newRating: {newRating}, finalRating: {finalRating}, finalTier: {finalTier}, trophiesGained: {trophiesGained}, " +
        $"finalPosition: {finalPosition}, numPlayers: {numPlayers}, trophyId: {trophyId}, finalTitleId: {finalTitleId}, titleUpgraded: {titleUpgraded}, " +
        $"rewardConfig: {rewardConfig}, finalLeagueIndex: {finalLeagueIndex}, newLeagueIndex: {newLeagueIndex}, hasClaimed: {hasClaimed}";
}
