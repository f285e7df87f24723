using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>
/// Where a reward can be found, and which battle or hero helps with a quest. What is found is added to the caller's list. A battle is solved with three
/// stars; those of the introduction are never named.
/// </summary>
public interface IWhereToFindUtil
{
    void UpdateConfig(GameConfigDto gameConfigDto);
    void PostUpdateConfig();

    /// <summary>To be called when the player has new heroes, who change what battles give.</summary>
    void BuildRewardLocationCache();

    /// <summary>The battles of campaigns that can give the reward, also those that the player has yet to reach.</summary>
    List<CampaignBattleRewardLocation> GetLocationsForRewardId(string rewardId, ResourceCategory? resourceCategory);

    // Battles for quests

    void AddLatestUnsolvedOrLatestCampaignBattle(List<WhereToFindData> result);
    void AddEasiestUnsolvedCampaignBattleOrLatestBattle(List<WhereToFindData> result);

    /// <param name="lastLevelToAdd">Does nothing for a player who has come further.</param>
    void AddNextUnsolvedCampaignBattle(List<WhereToFindData> result, CampaignType campaignType, string campaignId, int lastLevelToAdd);

    /// <summary>To be raided; the record tells whether there are attempts left, here and below.</summary>
    void AddLatestThreeMedalBossBattleWithAttemptsLeft(List<WhereToFindData> result);
    void AddLatestThreeMedalBattleWithANeededUpgradeWithAttemptsLeft(List<WhereToFindData> result);
    void AddLatestUnsolvedOrLatestCampaignBattle(List<WhereToFindData> result, CampaignType campaignType);
    void AddEasiestUnsolvedCampaignBattleOrLatestBattle(List<WhereToFindData> result, CampaignType campaignType);
    void AddLatestUnsolvedOrPlayableCampaignBattleMatchingFilter(List<WhereToFindData> result, IUnitFilter enemyFilter);
    void AddEasiestUnsolvedOrPlayableCampaignBattleMatchingFilter(List<WhereToFindData> result, IUnitFilter enemyFilter);

    // These answer whether there was one.

    bool AddLatestUnsolvedCampaignBattleWithDeployableFactionTrait(List<WhereToFindData> result, UnitTrait factionTrait);
    void AddEasiestUnsolvedCampaignBattleWithDeployableFactionTrait(List<WhereToFindData> result, UnitTrait factionTrait);
    bool AddEasiestUnsolvedCampaignBattleWithEnemiesOfFactionTrait(List<WhereToFindData> result, UnitTrait factionTrait);
    bool AddLatestUnsolvedCampaignBattleWithEnemiesOfFactionTrait(List<WhereToFindData> result, UnitTrait factionTrait);
    bool AddLatestUnsolvedCampaignBattleWithDeployableFaction(List<WhereToFindData> result, string factionId);
    bool AddEasiestUnsolvedCampaignBattleWithDeployableFaction(List<WhereToFindData> result, string factionId);
    bool AddEasiestUnsolvedCampaignBattleWithEnemiesOfFaction(List<WhereToFindData> result, string factionId);
    bool AddLatestUnsolvedCampaignBattleWithEnemiesOfFaction(List<WhereToFindData> result, string factionId);

    /// <summary>The caller names the arena when there is none.</summary>
    bool AddLatestUnsolvedCampaign1MirrorBattleOrPvp(List<WhereToFindData> result);

    // Heroes for quests

    void AddStrongestHeroWithAvailableAbilityUpgrade(List<WhereToFindData> result);
    void AddHeroForUpgrade(List<WhereToFindData> result, QuestTask task);

    /// <summary>Every place that gives the reward now or soon.</summary>
    /// <param name="rewardId">A resource, item or upgrade, or the hero whose shards are sought.</param>
    /// <param name="fromUnit">Who needs it, if anybody.</param>
    void AddAllLocationsWhereYouCanFindAReward(List<WhereToFindData> result, string rewardId, ResourceCategory? resourceCategory, IUnitModel? fromUnit);

    /// <summary>From which power level on it is drawn at all; none where that is not what keeps it from the player.</summary>
    Level? GetPowerLevelThatBrings(string rewardId);
}
