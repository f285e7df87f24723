using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>
/// The waves mode: heroes hold out against wave after wave of enemies. Each wave pays when it is defeated, and once more the first time. The
/// last battle of a track can be repeated for ever. Lists come from the pools, and the caller may give them back.
/// </summary>
public interface IWavesProgression : IXpLevelWithChestProgression
{
    IWavesBattleModel GetBattle(int trackIndex, int tierIndex, int battleIndex);
    List<IWavesTierModel> GetTiers(int trackIndex);
    bool LoadBattleIsOnlineOnly();

    /// <summary>Whether the battle is open and the heroes may play it is for the caller to ask first.</summary>
    /// <param name="callback">Whether the battle can begin.</param>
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

    /// <summary>Experience of the mode itself, for the end of the battle to show.</summary>
    int GetXpGainedFromLastCompletedLocation();
    void ClearXpGainedFromLastCompletedLocation();
    void CheatToState(int trackIndex, int tierIndex, int battleIndex);
    void AddXpLocally(int amount);
    string? GetFeaturedHeroId();

    // After a battle that was won for the first time, the player honours one of its heroes and is rewarded for it.

    bool HasUnclaimedRewardsOfHonorYourHeroes();

    /// <summary>The heroes as they were in the battle.</summary>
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

    /// <summary>Looks into all battles, whether they are open or not.</summary>
    bool HasAnyEnemyInAnyPlayableBattleMatchingFilter(IUnitFilter enemyFilter);
    IEnumerable<(int trackIndex, int tierIndex, int battleIndex, int waveIndex)> IterateOverAllIndices();
    DisposableList<PossibleReward> GetRegularRewards(int trackIndex, int tierIndex, int battleIndex, int waveIndex);
    DisposableList<OneTimeReward> GetOneTimeRewards(int trackIndex, int tierIndex, int battleIndex, int waveIndex);
    WaveStatus GetTierWaveStatus(int trackIndex, int tierIndex);
    int GetNumberOfTracks();
    int GetNumberOfTiers(int trackIndex);
}
