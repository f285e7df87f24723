/*
 * Keeps the player's guild boss record: the last state given to it, the two token counters and, in
 * memory only, the season leaderboard and the members now in battle. SyncFromPlayerState replaces
 * the state and passes its attempts on to the counters that exist, so InitBattleTokensIfNecessary
 * has to run first if those attempts are to be taken over. The reward queries and removals work
 * directly on the collections inside the current state, and the next sync or reset puts other ones
 * in their place.
 */
using Newtonsoft.Json;

namespace KalnMeta;

public interface IGuildBossProgressionData
{
    event Action? OnSyncedLevelsFromPlayerState;

    GuildBossBattleTokenProgressionData? BattleTokens { get; }
    GuildBossBattleTokenProgressionData? BombTokens { get; }
    GetGuildSeasonLeaderboardResponseDto? SeasonLeaderboardData { get; }

    /// <summary>The members who are in a battle now, by user id.</summary>
    Dictionary<string, GuildBossFightingPlayerData> CurrentlyFightingPlayers { get; }

    /// <summary>Adds a member who has begun a battle, and removes him from an earlier one.</summary>
    void AddCurrentlyFightingPlayer(GuildBossFightingPlayerData player);

    // These methods return whether some member was removed.

    bool RemoveCurrentlyFightingPlayer(string userId);
    bool RemoveCurrentlyFightingPlayers(EncounterIndex encounterIndex);
    bool RemoveCurrentlyFightingPlayers(GuildBossSetId setId);

    void Reset();
    void SyncFromPlayerState(GuildBossDto? guildBoss);
    void ApplyGuildSeasonLeaderboardResponse(GetGuildSeasonLeaderboardResponseDto response);

    // Rewards that wait

    Dictionary<GuildBossSetId, GuildBossRewardPlayerStateDto>? GetBossResults();
    List<GuildSeasonRewardPlayerStateDto>? GetSeasonResults();
    bool HasBossResults();
    bool HasSeasonResults();
    void RemoveSeasonResult(GuildSeasonRewardPlayerStateDto result);
    void RemoveBossResult(GuildBossSetId setId);

    /// <summary>Adds tokens that are missing from the state; new ones begin at the maximum.</summary>
    /// <returns>Whether any was missing.</returns>
    bool InitBattleTokensIfNecessary(int maxBattleTokenAmount, int maxBombTokenAmount);
}

/// <summary>Rewards of the guild boss that wait, and the attempts left.</summary>
public class GuildBossProgressionData : IGuildBossProgressionData, ISavedRecord
{
    public GuildBossDto? guildProgressionPlayerState = new();
    public GuildBossBattleTokenProgressionData? bombTokens;
    public GuildBossBattleTokenProgressionData? battleTokens;

    public event Action? OnSyncedLevelsFromPlayerState;

    /// <summary>
    /// Left out of the JSON because the public field behind it is already written; otherwise the
    /// record would hold the same counter twice.
    /// </summary>
    [JsonIgnore] public GuildBossBattleTokenProgressionData? BattleTokens => battleTokens;
    [JsonIgnore] public GuildBossBattleTokenProgressionData? BombTokens => bombTokens;
    [JsonIgnore] public GetGuildSeasonLeaderboardResponseDto? SeasonLeaderboardData { get; private set; }
    [JsonIgnore] public Dictionary<string, GuildBossFightingPlayerData> CurrentlyFightingPlayers { get; } = [];

    /// <summary>
    /// The indexer overwrites, where Add would throw for a known key. A member who was at encounter
    /// 1 and begins at encounter 2 therefore has one entry, for encounter 2.
    /// </summary>
    public void AddCurrentlyFightingPlayer(GuildBossFightingPlayerData player) => CurrentlyFightingPlayers[player.UserId] = player;
    public bool RemoveCurrentlyFightingPlayer(string userId) => CurrentlyFightingPlayers.Remove(userId);
    public bool RemoveCurrentlyFightingPlayers(EncounterIndex encounterIndex) => Remove(player => player.EncounterIndex == encounterIndex);
    public bool RemoveCurrentlyFightingPlayers(GuildBossSetId setId) => Remove(player => player.SetId == setId);

    /// <summary>
    /// Copies the matching user ids to a list first, so the dictionary is not changed while the
    /// query runs over it, and the list's length gives the result. With two members at the
    /// encounter both go and it returns true; with none it returns false.
    /// </summary>
    private bool Remove(Predicate<GuildBossFightingPlayerData> isMeant)
    {
        List<string> users = [.. CurrentlyFightingPlayers.Where(player => isMeant(player.Value)).Select(player => player.Key)];
        users.ForEach(user => CurrentlyFightingPlayers.Remove(user));
        return users.Count > 0;
    }

    /// <summary>
    /// A null state is stored too, which leaves no rewards to query. In that case the counters keep
    /// their amounts and the event is not raised.
    /// </summary>
    public void SyncFromPlayerState(GuildBossDto? guildBoss)
    {
        guildProgressionPlayerState = guildBoss;
        if (guildBoss == null) return;
        battleTokens?.SyncFromPlayerState(guildBoss.attempts);
        bombTokens?.SyncFromPlayerState(guildBoss.bombAttempts);
        // Raised last, so that handlers already find the new state and the new attempts.
        OnSyncedLevelsFromPlayerState?.Invoke();
    }

    /// <summary>
    /// Sorts the lists of the response in place by ascending position, so positions 3, 1, 2 become
    /// 1, 2, 3. The previous winners, the top list and the local list go through the same loop, and
    /// a missing list is skipped.
    /// </summary>
    public void ApplyGuildSeasonLeaderboardResponse(GetGuildSeasonLeaderboardResponseDto response)
    {
        // Stored before the check below, so a response without a leaderboard also replaces the
        // earlier one.
        SeasonLeaderboardData = response;
        if (response.leaderboard is not { } leaderboard) return;
        foreach (List<GuildLeaderboardEntryDto>? guilds in (leaderboard.previousWinners ?? []).Append(leaderboard.top).Append(leaderboard.local))
        {
            guilds?.Sort((a, b) => a.position.CompareTo(b.position));
        }
    }

    /// <summary>
    /// Gives out the dictionary of the state itself, not a copy, and null when there is no state.
    /// Callers see later removals in it.
    /// </summary>
    public Dictionary<GuildBossSetId, GuildBossRewardPlayerStateDto>? GetBossResults() => guildProgressionPlayerState?.guildRewards;
    public List<GuildSeasonRewardPlayerStateDto>? GetSeasonResults() => guildProgressionPlayerState?.guildSeasonRewards;
    public bool HasBossResults() => GetBossResults() is { Count: > 0 };
    public bool HasSeasonResults() => GetSeasonResults() is { Count: > 0 };
    public void RemoveSeasonResult(GuildSeasonRewardPlayerStateDto result) => GetSeasonResults()?.Remove(result);
    public void RemoveBossResult(GuildBossSetId setId) => GetBossResults()?.Remove(setId);

    public bool InitBattleTokensIfNecessary(int maxBattleTokenAmount, int maxBombTokenAmount)
    {
        // Has to be read before the next two lines, since after them neither counter is null.
        bool hadAll = battleTokens != null && bombTokens != null;
        // An existing counter is left alone, even when the given maximum differs from the one it
        // was made with.
        battleTokens ??= CreateFull(maxBattleTokenAmount);
        bombTokens ??= CreateFull(maxBombTokenAmount);
        return !hadAll;
    }

    private static GuildBossBattleTokenProgressionData CreateFull(int maxAmount)
    {
        GuildBossBattleTokenProgressionData tokens = new();
        tokens.SetFullEnergy(maxAmount);
        return tokens;
    }

    /// <summary>
    /// Puts an empty state in place and raises no event. The counters, the leaderboard and the
    /// fighting members are not touched.
    /// </summary>
    public void Reset() => guildProgressionPlayerState = new();
}
