using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>
/// Finds the places that give a reward, and the battles and heroes that help with a quest. The methods add them to result. A battle is solved with three stars; tutorial battles are never added.
/// </summary>
public interface IWhereToFindUtil
{
    void UpdateConfig(GameConfigDto gameConfigDto);
    void PostUpdateConfig();

    /// <summary>Clears the cache of battles and their rewards. To be called when the player has new heroes, since they change the rewards.</summary>
    void BuildRewardLocationCache();

    /// <summary>The campaign battles that can give the reward, including those that the player has yet to reach.</summary>
    List<CampaignBattleRewardLocation> GetLocationsForRewardId(string rewardId, ResourceCategory? resourceCategory);

    // Battles for quests

    void AddLatestUnsolvedOrLatestCampaignBattle(List<WhereToFindData> result);
    void AddEasiestUnsolvedCampaignBattleOrLatestBattle(List<WhereToFindData> result);

    /// <param name="lastLevelToAdd">The index of the last battle that may be added. Nothing is added for a player who has reached a later one.</param>
    void AddNextUnsolvedCampaignBattle(List<WhereToFindData> result, CampaignType campaignType, string campaignId, int lastLevelToAdd);

    /// <summary>Adds the latest boss battle with three stars, to be raided. The battle may have no attempts left; its location's HasAttempts tells.</summary>
    void AddLatestThreeMedalBossBattleWithAttemptsLeft(List<WhereToFindData> result);
    void AddLatestThreeMedalBattleWithANeededUpgradeWithAttemptsLeft(List<WhereToFindData> result);
    void AddLatestUnsolvedOrLatestCampaignBattle(List<WhereToFindData> result, CampaignType campaignType);
    void AddEasiestUnsolvedCampaignBattleOrLatestBattle(List<WhereToFindData> result, CampaignType campaignType);
    void AddLatestUnsolvedOrPlayableCampaignBattleMatchingFilter(List<WhereToFindData> result, IUnitFilter enemyFilter);
    void AddEasiestUnsolvedOrPlayableCampaignBattleMatchingFilter(List<WhereToFindData> result, IUnitFilter enemyFilter);

    // Methods that return a bool tell whether they added a battle.

    bool AddLatestUnsolvedCampaignBattleWithDeployableFactionTrait(List<WhereToFindData> result, UnitTrait factionTrait);
    void AddEasiestUnsolvedCampaignBattleWithDeployableFactionTrait(List<WhereToFindData> result, UnitTrait factionTrait);
    bool AddEasiestUnsolvedCampaignBattleWithEnemiesOfFactionTrait(List<WhereToFindData> result, UnitTrait factionTrait);
    bool AddLatestUnsolvedCampaignBattleWithEnemiesOfFactionTrait(List<WhereToFindData> result, UnitTrait factionTrait);
    bool AddLatestUnsolvedCampaignBattleWithDeployableFaction(List<WhereToFindData> result, string factionId);
    bool AddEasiestUnsolvedCampaignBattleWithDeployableFaction(List<WhereToFindData> result, string factionId);
    bool AddEasiestUnsolvedCampaignBattleWithEnemiesOfFaction(List<WhereToFindData> result, string factionId);
    bool AddLatestUnsolvedCampaignBattleWithEnemiesOfFaction(List<WhereToFindData> result, string factionId);

    /// <summary>Adds no arena: when this returns false, the caller adds the arena.</summary>
    bool AddLatestUnsolvedCampaign1MirrorBattleOrPvp(List<WhereToFindData> result);

    // Heroes for quests

    void AddStrongestHeroWithAvailableAbilityUpgrade(List<WhereToFindData> result);
    void AddHeroForUpgrade(List<WhereToFindData> result, QuestTask task);

    /// <summary>Adds every place that gives the reward now or soon.</summary>
    /// <param name="rewardId">The id of a resource, item or upgrade, or of the hero whose shards are sought.</param>
    /// <param name="fromUnit">The hero who needs the reward; null when the reward is not sought for a hero.</param>
    void AddAllLocationsWhereYouCanFindAReward(List<WhereToFindData> result, string rewardId, ResourceCategory? resourceCategory, IUnitModel? fromUnit);

    /// <summary>The next power level from which on a drop table gives the reward; null when no drop table requires more than the player's power level.</summary>
    Level? GetPowerLevelThatBrings(string rewardId);
}
