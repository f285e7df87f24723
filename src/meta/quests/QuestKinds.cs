/*
 * Defines the states and kinds that the quest code switches on and exchanges with its callers. The
 * numbers are written out, so reordering the names does not change a value that was stored or sent
 * as a number.
 */
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>
/// Json.NET passes Unknown to the converter's constructor as its argument.
/// </summary>
[JsonConverter(typeof(DefaultEnumJsonParser), AchievementTaskId.Unknown)]
public enum AchievementTaskId
{
    Unknown = 0,
    ownHeroes = 1,
    ownHeroesAtMinRarity = 2,
    ownHeroesAtMinProgressionIndex = 3,
    ownHeroesAtMinLevel = 4,
    ownHeroesAtMinRank = 5,
    ownCompleteFactions = 6,
    upgradeItems = 7,
    applyUpgrades = 8,
    extractDust = 9,
    completeCampaignChapter = 10,
    winCampaignBattles = 11,
    achieveCampaignStars = 12,
    winBattles = 13,
    winBattlesWithoutLosingHeroes = 14,
    dealDamage = 15,
    defeatEnemies = 16,
    useAbilities = 17,
    collectPiecesOfLoot = 18,
    openChests = 19,
    spendResource = 20,
}

public enum QuestReplaceability { Possible = 0, NotNow = 1, Never = 2 }

public enum QuestType { Standard = 0, Premium = 1 }

public enum QuestStatus
{
    Unknown = 0,
    Running = 1,
    FinishedButNotClaimed = 2,
    Claimed = 3,
    ClaimedAndWaitingToBeReplaced = 4,
    BeingReplacedByPlayer = 5,
    Expired = 6,
}

public enum QuestOwnerType { Player = 0, Guild = 1 }

public enum LoadingState { BeforeLoading = 0, IsLoading = 1, HasError = 2, IsDone = 3 }

/// <summary>
/// MissingData covers a quest that is not claimed as well as unknown spawn times. PastKnownData
/// means that the known times ran out before this quest's turn.
/// </summary>
public enum ReplacementTimeResult { MissingData = 0, NotApplicable = 1, Success = 2, PastKnownData = 3, Error = 4 }

public enum DailyLoginBonusState { Claimed = 0, Unclaimed = 1 }
