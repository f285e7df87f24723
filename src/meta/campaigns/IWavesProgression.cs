using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>
/// The waves mode, in which heroes hold out against wave after wave of enemies. Each defeated wave gives a reward, and another one the first time. The last battle of a track can be repeated for ever. Lists come from pools, and the caller may give them back.
/// </summary>
public interface IWavesProgression : IXpLevelWithChestProgression
{
    IWavesBattleModel GetBattle(int trackIndex, int tierIndex, int battleIndex);
    List<IWavesTierModel> GetTiers(int trackIndex);
    bool LoadBattleIsOnlineOnly();

    /// <summary>Starts a battle. The caller has to check that it is open and the heroes may fight in it.</summary>
    /// <param name="callback">Is told whether the battle can begin.</param>
    void StartLocation(
        int trackIndex, int tierIndex, int battleIndex, List<string> lineupUnitIds, TempBattleData tempBattleData, Action<bool>? callback);
    LootResult CompleteLocation(
        BattleEnd end, int trackIndex, int tierIndex, int battleIndex, BattleOutcome battleOutcome, WavesBattleState battleState);

    int GetMinHeroPowerRequiredToPlayTier(int trackIndex, int tierIndex);
    IWavesBattleTokenProgression GetBattleTokenProgression();
    void CheatRefillBattleTokens();
    List<string> GetUnitIdsOfHeroesWithEnoughPowerToPlayTier(int trackIndex, int tierIndex);
    List<string> GetUnitIdsOfHeroesWithoutEnoughPowerToPlayTier(int trackIndex, int tierIndex);
    List<string> GetUnitIdsOfHeroesOfWrongGrandAllianceToPlayTier(int trackIndex);
    int GetMissingUnitAmountToPlayTier(int trackIndex, int tierIndex);
    int GetRequiredUnitAmountToPlayTier();
    void SetWhereToFindSourceForNextBattle(WhereToFindSource whereToFindSource);
    WavesConfigDto GetConfig();

    /// <summary>The experience that the last battle gave for the level of this mode, to be shown at its end.</summary>
    int GetXpGainedFromLastCompletedLocation();
    void ClearXpGainedFromLastCompletedLocation();
    void CheatToState(int trackIndex, int tierIndex, int battleIndex);
    void AddXpLocally(int amount);
    string? GetFeaturedHeroId();

    // After a battle that was won for the first time, the player honours one of its heroes and is rewarded for it.

    bool HasUnclaimedRewardsOfHonorYourHeroes();

    /// <summary>The heroes as they were in that battle.</summary>
    List<IUnitModel> GetLineupForHonorYourHeroes();
    List<PossibleReward> CalculatePossibleRewardsOfHonorYourHeroes(int trackIndex, IUnitModel unit);
    void ClaimRewardsOfHonorYourHeroes(IUnitModel? unit, Action<IDelayedRewardsResponseResult>? onFinish);
    int GetTrackIndexForHonorYourHeroes();

    /// <returns>Empty for a track that does not exist.</returns>
    string GetGrandAllianceId(int trackIndex);
    int? GetTrackIndexForFactionTrait(UnitTrait factionTrait);
    string GetGrandAllianceIdOfLastSelectedTrack();
    void SetLastSelectedTrack(int trackIndex);
    int GetLastSelectedTrackIndex();
    bool IsUnitWithEnoughPower(string unitId, int trackIndex, int tierIndex);

    /// <summary>Looks at the enemies of all battles, open or not.</summary>
    bool HasAnyEnemyInAnyPlayableBattleMatchingFilter(IUnitFilter enemyFilter);
    IEnumerable<(int trackIndex, int tierIndex, int battleIndex, int waveIndex)> IterateOverAllIndices();
    DisposableList<PossibleReward> GetRegularRewards(int trackIndex, int tierIndex, int battleIndex, int waveIndex);
    DisposableList<OneTimeReward> GetOneTimeRewards(int trackIndex, int tierIndex, int battleIndex, int waveIndex);
    WaveStatus GetTierWaveStatus(int trackIndex, int tierIndex);
    int GetNumberOfTracks();
    int GetNumberOfTiers(int trackIndex);
}
