/*
 * Stores how far the player has come on each treasure beach track, along with the battle tokens
 * and the last selected track. The setters and getters for a track go through GetTrack, which
 * lengthens the list as needed, so a track's place in the list is its index. Moving to another
 * tier or battle clears the finer progress below it. SyncFromPlayerState replaces the tracks and
 * tokens with those of a dto, while MigrateIfNeeded fills tokens whose countdown has not begun.
 */
namespace KalnMeta;

/// <summary>The saved state of the treasure beach. A track that is asked for is created if it is missing.</summary>
public interface ITreasureBeachProgressionData
{
    void SetCurrentTier(int trackIndex, int newTierIndex);
    void SetCurrentBattle(int trackIndex, int newBattleIndex);
    void SetCurrentBattleDamageDealt(int trackIndex, int damageDealt);
    int GetCurrentTierIndex(int trackIndex);
    int GetCurrentBattleIndex(int trackIndex);
    int GetCurrentBattleDamageDealt(int trackIndex);
    IAbstractStaminaProgressionData GetBattleTokenProgressionData();
    void SetLastSelectedTrack(int trackIndex);
    int GetLastSelectedTrackIndex();
    void SyncFromPlayerState(TreasureBeachProgressionPlayerStateDto dto);

    /// <summary>Removes all progress except for battle tokens and the selected track.</summary>
    void Reset();
}

public class TreasureBeachProgressionData : ITreasureBeachProgressionData, IMigratable, ISavedRecord
{
    public class Track
    {
        public int CurrentTierIndex;
        public int CurrentBattleIndex;
        public int CurrentBattleDamageDealt;
    }

    public List<Track> Tracks = [];
    public TreasureBeachBattleTokenProgressionData BattleTokens = new();
    public int LastSelectedTrack;

    public void SetCurrentTier(int trackIndex, int newTierIndex)
    {
        Track track = GetTrack(trackIndex);
        // Setting the tier that is already current must not cost the battle and damage reached in
        // it. From tier 2, battle 3, damage 40, a call with 3 gives tier 3, battle 0, damage 0.
        if (track.CurrentTierIndex == newTierIndex) return;
        (track.CurrentTierIndex, track.CurrentBattleIndex, track.CurrentBattleDamageDealt) = (newTierIndex, 0, 0);
    }

    public void SetCurrentBattle(int trackIndex, int newBattleIndex)
    {
        Track track = GetTrack(trackIndex);
        // Damage counts for one battle only, so it falls to 0 when the battle really changes and
        // survives a repeated call.
        if (track.CurrentBattleIndex != newBattleIndex) (track.CurrentBattleIndex, track.CurrentBattleDamageDealt) = (newBattleIndex, 0);
    }

    public void SetCurrentBattleDamageDealt(int trackIndex, int damageDealt) => GetTrack(trackIndex).CurrentBattleDamageDealt = damageDealt;
    public int GetCurrentTierIndex(int trackIndex) => GetTrack(trackIndex).CurrentTierIndex;
    public int GetCurrentBattleIndex(int trackIndex) => GetTrack(trackIndex).CurrentBattleIndex;
    public int GetCurrentBattleDamageDealt(int trackIndex) => GetTrack(trackIndex).CurrentBattleDamageDealt;
    public IAbstractStaminaProgressionData GetBattleTokenProgressionData() => BattleTokens;
    public void SetLastSelectedTrack(int trackIndex) => LastSelectedTrack = trackIndex;
    public int GetLastSelectedTrackIndex() => LastSelectedTrack;

    public void SyncFromPlayerState(TreasureBeachProgressionPlayerStateDto dto)
    {
        Reset();
        // The order of the dto's list becomes the track index. A null list leaves no tracks, and
        // GetTrack then creates them with zeros.
        Tracks.AddRange((dto.tracks ?? []).Select(track => new Track
        {
            CurrentTierIndex = track.currentTierIndex, CurrentBattleIndex = track.currentBattleIndex,
            CurrentBattleDamageDealt = track.currentBattleDamageDealt,
        }));
        BattleTokens.SyncFromPlayerState(dto.stamina);
    }

    public void Reset() => Tracks.Clear();

    void IMigratable.Migrate(UserProgressionData player, GameConfigDto gameConfig) => MigrateIfNeeded(gameConfig);

    public void MigrateIfNeeded(GameConfigDto gameConfig)
    {
        // Tokens with a started countdown are left alone, so a player's spent tokens are not
        // refilled here. Without a treasureBeach configuration there is no maximum to fill to, and
        // nothing changes.
        if (BattleTokens.countdownStartedAt == default && gameConfig.battles?.treasureBeach is { } beach) BattleTokens.SetFullEnergy(beach.maxStamina);
    }

    /// <summary>
    /// With one track stored, index 3 adds tracks 1 to 3, so even a getter can lengthen the saved
    /// list. The index must not be negative.
    /// </summary>
    private Track GetTrack(int trackIndex)
    {
        while (Tracks.Count <= trackIndex) Tracks.Add(new());
        return Tracks[trackIndex];
    }
}
