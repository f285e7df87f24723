/*
 * Names the actions of defeat tips and the variants of the places that give rewards or help with
 * quests.
 */
namespace KalnMeta;

/// <summary>
/// DefeatTipsParser matches these names exactly, including case, so a renamed member no longer
/// matches the configuration. A name that does not match is logged and stored as the default value
/// 0, which is Link.
/// </summary>
public enum DefeatTipAction
{
    Link = 0,
    None = 1,
    CharacterUpgrade = 2,
    CharacterAbilityUpgrade = 3,
    CharacterShards = 4,
    CampaignLevel = 5,
    CampaignBoss = 6,
}

public enum WhereToFindDataSource_Campaigns
{
    LatestUnsolvedBattleOrLatestBattle = 0,
    EasiestUnsolvedBattleOrLatestBattle = 1,
    LatestThreeMedalBossBattleWithAttemptsLeft = 2,
    LatestThreeMedalBattleWithANeededUpgradeWithAttemptsLeft = 3,
    GeneralWhereToFind = 4,
}

public enum WhereToFindQuestLocation
{
    LaundryList = 0,
    MissionCrate = 1,
    DailyLoginBonus = 2,
    RegularQuest = 3,
    BattlePassQuest = 4,
}

public enum LinearHeroEventLocationViewType { QuickLinks = 0, WhereToFind_Battles = 1, WhereToFind_Crates = 2 }

public enum WhereToFindWavesLocationType { QuickLink = 0, WaveReward = 1, HonorYourHeroes = 2 }

public enum WhereToFindDataSource { WhereToFind = 0, QuestQuickLinks = 1 }
