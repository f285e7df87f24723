/*
 * Holds the saved progress of the campaigns: for each one a list of opened levels with stars,
 * wins, losses and remaining attempts, and the number of chests claimed per part. GetOrAdd finds
 * or makes the record of a campaign and gives it the present battles, which it needs before
 * AddLevelAndMarkAsUnreached can open a level. Levels are added in order, so the position in the
 * list is the location index. Only the last level can be unreached, and MarkLastLevelAsReached
 * ends that. SyncFromPlayerState replaces the levels of a record with the state it is given.
 */
using KalnBattle;
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>All campaigns that the player has entered, by their ids.</summary>
public class CampaignsProgressionData : ISavedRecord, IMigratable
{
    public Dictionary<CampaignType, Dictionary<string, CampaignProgressionData>> data = [];
    public Dictionary<CampaignType, string> lastPlayedCampaignId = [];
    public Dictionary<CampaignType, string> lastViewedCampaignId = [];

    // The fields of older states, in place of <see cref="data"/>.
    public Dictionary<string, CampaignProgressionData>? standard;
    public Dictionary<string, CampaignProgressionData>? elite;
    public string? lastPlayedStandardCampaignId;
    public string? lastPlayedEliteCampaignId;

    /// <summary>Removes all progress, but keeps the list of campaigns.</summary>
    public void Reset()
    {
        lastPlayedCampaignId.Clear();
        // Each record is reset in place, so whoever got one from GetOrAdd still holds the one in
        // use.
        foreach (CampaignProgressionData campaign in data.Values.SelectMany(campaigns => campaigns.Values)) campaign.Reset();
    }

    /// <summary>The state of a campaign, updated to its present battles. A new one is added.</summary>
    public CampaignProgressionData GetOrAdd(CampaignType campaignType, CampaignBattlesConfig config)
    {
        if (!data.TryGetValue(campaignType, out var campaigns)) data[campaignType] = campaigns = [];
        if (!campaigns.TryGetValue(config.id, out var campaign)) campaigns[config.id] = campaign = new();
        // The battles sit in a private field, which Newtonsoft does not save by default, so a
        // loaded record has none until this call.
        campaign.UpdateConfig(config.battles);
        return campaign;
    }

    void IMigratable.Migrate(UserProgressionData player, GameConfigDto gameConfig) => MigrateIfNeeded();

    /// <summary>
    /// May run repeatedly: a field that was moved becomes null, and the next run passes over it.
    /// </summary>
    public void MigrateIfNeeded()
    {
        Migrate(ref standard, CampaignType.Standard);
        Migrate(ref elite, CampaignType.Elite);
        Migrate(ref lastPlayedStandardCampaignId, CampaignType.Standard);
        Migrate(ref lastPlayedEliteCampaignId, CampaignType.Elite);
    }

    private void Migrate(ref Dictionary<string, CampaignProgressionData>? campaigns, CampaignType type)
    {
        // TryAdd refuses when data already has this type, so progress stored there is not
        // overwritten; the old field then keeps its value.
        if (campaigns?.Count > 0 && data.TryAdd(type, campaigns)) campaigns = null;
    }

    private void Migrate(ref string? campaignId, CampaignType type)
    {
        if (!string.IsNullOrEmpty(campaignId) && lastPlayedCampaignId.TryAdd(type, campaignId)) campaignId = null;
    }
}

/// <summary>The result of the last battle, for the screens that follow it.</summary>
public readonly record struct LastCampaignBattleDto(
    bool isFirstWin, bool won, string campaignId, int locationIndex, int previousNumberOfStars, int stars);

/// <summary>
/// Carries the location index along, because filtering the levels loses their position.
/// </summary>
public readonly record struct IndexedLevelProgressionData(int Index, CampaignLevelProgressionData LevelProgressionData);

/// <summary>The battles of a campaign that the player has reached. Their indexes are those of the locations.</summary>
public interface ICampaignProgressionData
{
    event Action? OnSyncedLevelsFromPlayerState;
    void UpdateConfig(List<CampaignConfigDto>? battlesConfig);
    void SyncFromPlayerState(List<CampaignLevelPlayerStateDto>? newCampaignLevels, Dictionary<string, int>? newCampaignStarsClaimedPerPart);
    void Reset();
    int GetNextLocationIndex();

    /// <summary>Opens the next location.</summary>
    /// <returns>The index of the opened location.</returns>
    /// <exception cref="ArgumentOutOfRangeException">The campaign has no further battle.</exception>
    int AddLevelAndMarkAsUnreached(bool usesTokens);
    void MarkLastLevelAsReached();
    int GetAmountOfReachedLevels();
    int GetAmountOfReachedLevelsIgnoringIfLastLevelWasMarkedAsReached();
    bool HasLevel(int locationIndex);
    CampaignLevelProgressionData GetLevel(int locationIndex);
    IEnumerable<IndexedLevelProgressionData> GetLevelsWithTokens();
    void SetLastCampaignBattleData(LastCampaignBattleDto? battleData);
    LastCampaignBattleDto? GetLastCampaignBattleData();
    void ResetLastCampaignBattleData();
    void ClaimStarsForPart(int partIndex);
    int GetStarsClaimedOfPart(int partIndex);
    int GetTotalAmountOfStarsClaimed();
}

public class CampaignProgressionData : ICampaignProgressionData
{
    /// <summary>
    /// The position of an entry is its location index, so removing or sorting single entries would
    /// give their results to other battles.
    /// </summary>
    public List<CampaignLevelProgressionData> campaignLevels = [];
    /// <summary>How many star chests were claimed, by the index of the part.</summary>
    public Dictionary<string, int>? campaignStarsClaimedPerPart = [];

    /// <summary>
    /// Begins as true so that an empty list counts 0 reached levels and not -1.
    /// </summary>
    private bool _wasLastLevelReachedByPlayer = true;
    private LastCampaignBattleDto? _previousCampaignBattleData;
    private List<CampaignConfigDto>? _battlesConfig;

    public event Action? OnSyncedLevelsFromPlayerState;

    public void UpdateConfig(List<CampaignConfigDto>? battlesConfig) => _battlesConfig = battlesConfig;

    public void SyncFromPlayerState(List<CampaignLevelPlayerStateDto>? newCampaignLevels, Dictionary<string, int>? newCampaignStarsClaimedPerPart)
    {
        // Reset comes first, so the levels are rebuilt from nothing and the last one counts as
        // reached. It keeps the configured battles, which the loop needs.
        Reset();
        foreach (CampaignLevelPlayerStateDto level in newCampaignLevels ?? [])
        {
            // Count is read before the level is added, so it is the index of this level; a level
            // beyond the configured battles gets null.
            campaignLevels.Add(new(level, _battlesConfig?.ElementAtOrDefault(campaignLevels.Count)));
        }
        // Without new counts the empty dictionary from Reset stays, which means 0 claimed chests
        // for each part.
        campaignStarsClaimedPerPart = newCampaignStarsClaimedPerPart ?? campaignStarsClaimedPerPart;
        // Raised last, so that handlers see the new levels and the claimed chests together.
        OnSyncedLevelsFromPlayerState?.Invoke();
    }

    public void Reset()
    {
        (_wasLastLevelReachedByPlayer, _previousCampaignBattleData) = (true, null);
        campaignLevels.Clear();
        // A new dictionary instead of Clear, because SyncFromPlayerState keeps the one it was
        // passed, and clearing would empty the caller's too.
        campaignStarsClaimedPerPart = [];
    }

    public int GetNextLocationIndex() => campaignLevels.Count;

    public int AddLevelAndMarkAsUnreached(bool usesTokens)
    {
        int index = GetNextLocationIndex();
        // The indexer throws before Add runs, so a failed call leaves both the list and the flag
        // as they were.
        campaignLevels.Add(new(usesTokens, (_battlesConfig ?? [])[index]));
        _wasLastLevelReachedByPlayer = false;
        return index;
    }

    public void MarkLastLevelAsReached() => _wasLastLevelReachedByPlayer = true;
    /// <summary>
    /// With 5 opened levels and the last one unseen this gives 4.
    /// </summary>
    public int GetAmountOfReachedLevels() => campaignLevels.Count - (_wasLastLevelReachedByPlayer ? 0 : 1);
    public int GetAmountOfReachedLevelsIgnoringIfLastLevelWasMarkedAsReached() => campaignLevels.Count;
    public bool HasLevel(int locationIndex) => locationIndex < campaignLevels.Count;
    public CampaignLevelProgressionData GetLevel(int locationIndex) => campaignLevels[locationIndex];

    /// <summary>
    /// Indexes are attached before filtering, so they stay location indexes. The query is lazy:
    /// levels must not be added while it is enumerated.
    /// </summary>
    public IEnumerable<IndexedLevelProgressionData> GetLevelsWithTokens() =>
        campaignLevels.Select((level, index) => new IndexedLevelProgressionData(index, level)).Where(level => level.LevelProgressionData.tokens != null);

    public void SetLastCampaignBattleData(LastCampaignBattleDto? battleData) => _previousCampaignBattleData = battleData;
    public LastCampaignBattleDto? GetLastCampaignBattleData() => _previousCampaignBattleData;
    public void ResetLastCampaignBattleData() => _previousCampaignBattleData = null;

    /// <summary>
    /// Counts one more chest, not stars: the first claim in part 2 stores 1 under the key "2".
    /// </summary>
    public void ClaimStarsForPart(int partIndex) => (campaignStarsClaimedPerPart ??= [])[$"{partIndex}"] = GetStarsClaimedOfPart(partIndex) + 1;
    public int GetStarsClaimedOfPart(int partIndex) => campaignStarsClaimedPerPart?.GetValueOrDefault($"{partIndex}") ?? 0;
    /// <summary>
    /// Sums the stars won in the battles; claimed chests do not enter into it.
    /// </summary>
    public int GetTotalAmountOfStarsClaimed() => campaignLevels?.Sum(level => level.stars) ?? 0;
}

/// <summary>The state of one battle.</summary>
public interface ICampaignLevelProgressionData
{
    /// <summary>Updates the number of attempts; only for battles that limit them.</summary>
    void UpdateConfig(CampaignConfigDto config);
    CampaignTokenProgressionData? GetTokenProgressionData();
    void MarkWin();
    void MarkLose();
    int GetWins();
    int GetLoses();
    int GetStars();
    void SetStars(int stars);
    bool GetLightningVictory();
    void MarkLightningVictory();
}

public class CampaignLevelProgressionData : ICampaignLevelProgressionData
{
    public int stars;
    public int timesWon;
    public int timesLost;
    /// <summary>The attempts that are left; null where they are not limited.</summary>
    public CampaignTokenProgressionData? tokens;
    public bool lightningVictory;

    /// <summary>
    /// Newtonsoft creates a saved level with this and then fills the public fields.
    /// </summary>
    [JsonConstructor] public CampaignLevelProgressionData() { }

    public CampaignLevelProgressionData(bool usesTokens, CampaignConfigDto config) => tokens = usesTokens ? new(config) : null;

    public CampaignLevelProgressionData(CampaignLevelPlayerStateDto level, CampaignConfigDto? config)
    {
        (stars, timesWon, timesLost, lightningVictory) = (level.stars, level.timesWon, level.timesLost, level.lightningVictory ?? false);
        if (level.tokens == null) return;
        tokens = new(config);
        tokens.SyncFromPlayerState(level.tokens);
    }

    /// <summary>
    /// Valid only for a level with tokens; GetTokenProgression checks for them before it calls
    /// this.
    /// </summary>
    public void UpdateConfig(CampaignConfigDto config) => tokens!.UpdateConfig(config);
    public CampaignTokenProgressionData? GetTokenProgressionData() => tokens;
    public void MarkWin() => timesWon++;
    public void MarkLose() => timesLost++;
    public int GetWins() => timesWon;
    public int GetLoses() => timesLost;
    public int GetStars() => stars;
    /// <summary>
    /// Overwrites without comparing, so keeping a better earlier result is up to the caller.
    /// </summary>
    public void SetStars(int stars) => this.stars = stars;
    public bool GetLightningVictory() => lightningVictory;
    public void MarkLightningVictory() => lightningVictory = true;
}
