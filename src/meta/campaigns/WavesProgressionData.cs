/*
 * Keeps a player's saved state of the waves mode: tier, battle and collected rewards for each
 * track, besides battle tokens, experience and honours. Between syncs the setters change it in
 * place; SyncFromPlayerState empties it and fills it from the server's state. Access by track goes
 * through GetTrack, which lengthens the list when needed, so even a getter can change the record.
 * The parts for tokens and experience are handed out as live objects, through which other code
 * such as XpLevelWithChestProgression changes this same record.
 */
using System.Diagnostics.CodeAnalysis;
using KalnCore;

namespace KalnMeta;

/// <summary>Heroes as they were when a battle was won, for whom the player can claim honours.</summary>
public class HonorYourHeroesData
{
    public class Unit
    {
        public string? UnitId;
        /// <summary>
        /// Copied when the honours are set, so later progress of the unit doesn't show here.
        /// </summary>
        public int ProgressionIndex;
    }

    public int Id;
    public int TrackIndex;
    public List<Unit> Units = [];
}

/// <summary>A level of its own, with the experience towards the next.</summary>
public interface IXpLevelWithChestProgressionData
{
    /// <summary>
    /// Counts from the beginning of the first level, not of the current one;
    /// XpLevelWithChestProgression subtracts what the earlier levels needed.
    /// </summary>
    int GetAccumulatedXp();
    void SetAccumulatedXp(int xp);
    void AddXp(int amount);
    void LevelUp();
    Level GetLevel();
    void SetLevel(Level level);
    void Reset();
}

public class XpLevelWithChestProgressionData : IXpLevelWithChestProgressionData
{
    public int xp;
    public Level level;

    public int GetAccumulatedXp() => xp;
    public void SetAccumulatedXp(int xp) => this.xp = xp;
    public void AddXp(int amount) => xp += amount;
    /// <summary>
    /// Leaves the experience alone, because it is a running total. If level 1 needs 100 and the
    /// player has 120, the total stays 120 and level 2 begins with 20.
    /// </summary>
    public void LevelUp() => level += 1;
    public Level GetLevel() => level;
    public void SetLevel(Level level) => this.level = level;
    /// <summary>
    /// Both values go back together: a total that was kept would count again towards the first
    /// levels.
    /// </summary>
    public void Reset() => (xp, level) = (0, new(1));
}

/// <summary>The saved state of the waves mode. A track that is asked for is created if it is missing.</summary>
public interface IWavesProgressionData
{
    void SetCurrentTier(int trackIndex, int newTierIndex);
    void SetCurrentBattle(int trackIndex, int newBattleIndex);
    void MarkOneTimeRewardAsCollected(int trackIndex, int waveIndex);
    bool HasCollectedOneTimeReward(int trackIndex, int waveIndex);
    int GetCurrentTierIndex(int trackIndex);
    int GetCurrentBattleIndex(int trackIndex);
    /// <summary>
    /// The array may be shorter than the battle has waves; waves beyond its end aren't collected.
    /// </summary>
    bool[] GetCollectedOneTimeRewardsOfCurrentBattleByWave(int trackIndex);
    IWavesBattleTokenProgressionData GetWavesBattleTokenProgressionData();
    IXpLevelWithChestProgressionData GetXpLevelWithChestProgressionData();
    bool HasHonorYourHeroesData();
    bool TryGetHonorYourHeroesData([NotNullWhen(true)] out HonorYourHeroesData? data);
    void ClearHonorYourHeroesData();
    void SetHonorYourHeroesData(int id, int trackIndex, IEnumerable<IUnitModel>? units);
    void SetLastSelectedTrack(int trackIndex);
    int GetLastSelectedTrackIndex();
    void SetStaminaState(EnergyPlayerStateDto? stamina);
    void SyncFromPlayerState(WaveProgressionPlayerStateDto waves);

    /// <summary>Removes all progress except for battle tokens and the selected track.</summary>
    void Reset();
}

public class WavesProgressionData : IWavesProgressionData, IMigratable, ISavedRecord
{
    public class Track
    {
        public int CurrentTierIndex;
        public int CurrentBattleIndex;
        /// <summary>Whether the one-time reward of each wave was collected; a missing entry counts as no.</summary>
        public List<bool> CollectedOneTimeRewardsOfCurrentBattleByWave = [];
    }

    public List<Track> Tracks = [];
    public WavesBattleTokenProgressionData BattleTokens = new();
    public XpLevelWithChestProgressionData LevelData = new();
    public HonorYourHeroesData? HonorYourHeroesData;
    public int LastSelectedTrack;

    public void SetCurrentTier(int trackIndex, int newTierIndex)
    {
        Track track = GetTrack(trackIndex);
        // Setting the same tier again must not cost the player the battle reached or the rewards
        // noted. From tier 2, battle 5, setting tier 2 changes nothing, while tier 3 begins at
        // battle 0.
        if (track.CurrentTierIndex == newTierIndex) return;
        (track.CurrentTierIndex, track.CurrentBattleIndex) = (newTierIndex, 0);
        track.CollectedOneTimeRewardsOfCurrentBattleByWave.Clear();
    }

    public void SetCurrentBattle(int trackIndex, int newBattleIndex)
    {
        Track track = GetTrack(trackIndex);
        if (track.CurrentBattleIndex == newBattleIndex) return;
        track.CurrentBattleIndex = newBattleIndex;
        // The list tells only of the current battle. If it were kept, waves of the new battle
        // would count as collected.
        track.CollectedOneTimeRewardsOfCurrentBattleByWave.Clear();
    }

    public void MarkOneTimeRewardAsCollected(int trackIndex, int waveIndex)
    {
        // Fills the gap with false up to the wave: marking wave 2 in an empty list gives false,
        // false, true. A negative index throws.
        List<bool> collected = GetTrack(trackIndex).CollectedOneTimeRewardsOfCurrentBattleByWave;
        while (collected.Count <= waveIndex) collected.Add(false);
        collected[waveIndex] = true;
    }

    /// <summary>
    /// A negative wave gives false before the track is looked up, so no track is created for it.
    /// </summary>
    public bool HasCollectedOneTimeReward(int trackIndex, int waveIndex) =>
        waveIndex >= 0 && GetTrack(trackIndex).CollectedOneTimeRewardsOfCurrentBattleByWave.ElementAtOrDefault(waveIndex);
    public int GetCurrentTierIndex(int trackIndex) => GetTrack(trackIndex).CurrentTierIndex;
    public int GetCurrentBattleIndex(int trackIndex) => GetTrack(trackIndex).CurrentBattleIndex;
    /// <summary>
    /// A copy, so the caller can't change the saved list through it.
    /// </summary>
    public bool[] GetCollectedOneTimeRewardsOfCurrentBattleByWave(int trackIndex) => [.. GetTrack(trackIndex).CollectedOneTimeRewardsOfCurrentBattleByWave];
    public IWavesBattleTokenProgressionData GetWavesBattleTokenProgressionData() => BattleTokens;
    public IXpLevelWithChestProgressionData GetXpLevelWithChestProgressionData() => LevelData;

    public bool HasHonorYourHeroesData() => HonorYourHeroesData != null;
    public bool TryGetHonorYourHeroesData([NotNullWhen(true)] out HonorYourHeroesData? data) => (data = HonorYourHeroesData) != null;
    public void ClearHonorYourHeroesData() => HonorYourHeroesData = null;

    /// <summary>
    /// Replaces honours that weren't claimed yet. Without units the list is empty, not null.
    /// </summary>
    public void SetHonorYourHeroesData(int id, int trackIndex, IEnumerable<IUnitModel>? units) => HonorYourHeroesData = new()
    {
        Id = id, TrackIndex = trackIndex,
        Units = units?.Select(unit => new HonorYourHeroesData.Unit { UnitId = unit.Id, ProgressionIndex = unit.GetCurrentProgressionLevel() }).ToList() ?? [],
    };

    public void SetLastSelectedTrack(int trackIndex) => LastSelectedTrack = trackIndex;
    public int GetLastSelectedTrackIndex() => LastSelectedTrack;
    public void SetStaminaState(EnergyPlayerStateDto? stamina) => BattleTokens.SyncFromPlayerState(stamina);

    public void SyncFromPlayerState(WaveProgressionPlayerStateDto waves)
    {
        // Has to come first: the tracks are appended below, and old ones left in front would shift
        // the new ones to wrong indexes.
        Reset();
        // The position in the server's list becomes the track index.
        Tracks.AddRange((waves.tracks ?? []).Select(track => new Track
        {
            CurrentTierIndex = track.currentTierIndex, CurrentBattleIndex = track.currentBattleIndex,
            CollectedOneTimeRewardsOfCurrentBattleByWave = [.. track.battleWavesProgress ?? []],
        }));
        SetStaminaState(waves.stamina);
        (LevelData.xp, LevelData.level) = (waves.xp, waves.level);
        // Honours were already cleared by Reset, so returning here leaves none. Steps added below
        // this line would be skipped for players without honours.
        if (waves.honorYourHeroes is not { } heroes) return;
        HonorYourHeroesData = new()
        {
            Id = heroes.id, TrackIndex = heroes.trackIndex,
            Units = heroes.units?.ConvertAll(unit => new HonorYourHeroesData.Unit { UnitId = unit.unitId, ProgressionIndex = unit.progressionIndex }) ?? [],
        };
    }

    public void Reset()
    {
        Tracks.Clear();
        HonorYourHeroesData = null;
        // Resets the object in place instead of replacing it, so whoever holds it still sees the
        // current values.
        LevelData.Reset();
    }

    void IMigratable.Migrate(UserProgressionData player, GameConfigDto gameConfig) => MigrateIfNeeded(gameConfig);

    public void MigrateIfNeeded(GameConfigDto gameConfig)
    {
        // A start time that was never set marks tokens without a state. Others keep their energy
        // and aren't refilled.
        if (BattleTokens.countdownStartedAt == default) BattleTokens.SetFullEnergy(gameConfig.globalValues.wavesMaxStamina);
    }

    /// <summary>
    /// Asking for index 2 of an empty list adds tracks 0, 1 and 2, each at tier 0 and battle 0, and
    /// returns the last. A negative index throws.
    /// </summary>
    private Track GetTrack(int trackIndex)
    {
        while (Tracks.Count <= trackIndex) Tracks.Add(new());
        return Tracks[trackIndex];
    }
}
