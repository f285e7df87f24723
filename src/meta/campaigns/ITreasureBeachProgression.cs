using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>
/// The treasure beach: encounters that take several attempts, whose damage adds up. Killed enemies drop loot, and a finished encounter pays once. Lists come from pools, and the caller may give them back.
/// </summary>
public interface ITreasureBeachProgression
{
    // For an index that does not exist these return a model that says so.

    ITreasureBeachTierModel GetCurrentTier(int trackIndex);
    ITreasureBeachBattleModel GetCurrentBattle(int trackIndex);
    ITreasureBeachBattleModel GetBattle(int trackIndex, int tierIndex, int battleIndex);
    List<ITreasureBeachTierModel> GetTiers(int trackIndex);

    /// <summary>The encounter after this one, which may be in the next tier.</summary>
    NullableRef<ITreasureBeachBattleModel> GetNextEncounter(int trackIndex, int tierIndex, int battleIndex);

    /// <inheritdoc cref="GetNextEncounter"/>
    NullableRef<ITreasureBeachBattleModel> GetPreviousEncounter(int trackIndex, int tierIndex, int battleIndex);

    TreasureBeachConfigDto GetConfig();
    TreasureBeachBattleConfigDto? GetBattleConfig(int trackIndex, int tierIndex, int battleIndex);

    /// <summary>The rewards for taking all health of the battle, beside what enemies drop.</summary>
    List<PossibleReward> GetChestRewards(int trackIndex, int tierIndex, int battleIndex);
    string? GetMetaTutorialId();
    string? GetBattleTutorialId();
    bool LoadBattleIsOnlineOnly();

    /// <param name="callback">Is told whether the battle can begin.</param>
    void StartLocation(int trackIndex, List<string> lineupUnitIds, TempBattleData tempBattleData, Action<bool>? callback);
    TreasureBeachEndResult CompleteLocation(
        BattleEnd end, int trackIndex, BattleOutcome battleOutcome, TreasureBeachBattleState battleState, WavesBattleState? wavesBattleState, bool maxTurnsReached,
        string? lootBreadcrumbs);

    List<string> GetUnitIdsOfHeroesAllowedToPlayTier(int trackIndex);
    List<string> GetUnitIdsOfHeroesOfWrongGrandAllianceToPlayTier(int trackIndex);

    /// <param name="defaultValue">The answer for a unit that the configuration does not know.</param>
    bool IsHeroAllowedToPlayTier(int trackIndex, string unitId, bool defaultValue);
    ITreasureBeachBattleTokenProgression GetBattleTokenProgression();

    void CheatToState(int trackIndex, int tierIndex, int battleIndex, int damageDealt);

    /// <returns>The hero's id, or an empty text.</returns>
    string GetFeaturedHeroId();
    void SetWhereToFindSourceForNextBattle(WhereToFindSource whereToFindSource);

    /// <returns>Empty for a track that does not exist.</returns>
    string GetGrandAllianceId(int trackIndex);
    string GetGrandAllianceIdOfLastSelectedTrack();
    void SetLastSelectedTrack(int trackIndex);
    int GetLastSelectedTrackIndex();
    int GetRequiredUnitAmountToPlay();
    int? GetTrackIndexForFactionTrait(UnitTrait factionTrait);

    /// <summary>Looks at the enemies of all battles, open or not.</summary>
    bool HasAnyEnemyInAnyPlayableBattleMatchingFilter(IUnitFilter enemyFilter);
}
