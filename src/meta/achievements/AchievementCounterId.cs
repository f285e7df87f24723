/*
 * Names the counters that are kept for achievements in the player's state, with Unknown given to
 * the JSON converter and shared by achievements whose task can't be used.
 */
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

[JsonConverter(typeof(DefaultEnumJsonParser), AchievementCounterId.Unknown)]
public enum AchievementCounterId
{
    Unknown = 0,
    itemsUpgraded = 1,
    upgradesApplied = 2,
    dustCreated = 3,
    wonBattles = 4,
    wonCampaignBattles = 5,
    wonBattlesWithoutLosses = 6,
    damageDealt = 7,
    abilitiesUsed = 8,
    lootCollected = 9,
    chestsOpened = 10,
    goldSpent = 11,
    defeatedEnemies = 12,
    gemsSpent = 13,
    summoningTokensSpent = 14,
}
