/*
 * Lists the sources of loot, the types of rewards and the ways a drop table is drawn. The numbers
 * are written out, so members can be reordered or added without shifting the others.
 */
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>
/// The value of an unset field is Chest, as that is 0.
/// </summary>
public enum LootSource
{
    Chest = 0,
    Base = 1,
    Star1 = 2,
    Star2 = 3,
    Star3 = 4,
    Chance = 5,
    LightningVictory = 6,
    Lost = 7,
    Quest = 8,
    HeroUnlockConversion = 9,
    LootMultiplier = 10,
    BossDamage = 11,
    UnitLoot = 12,
    LiveEvent = 13,
    Inbox = 14,
    Guild = 15,
    DraftReward = 16,
    BattlePass = 17,
    MachinesOfWar = 18,
    Purchase = 19,
    SurvivalMedalBronze = 20,
    SurvivalMedalSilver = 21,
    SurvivalMedalGold = 22,
    SurvivalMedalPlatinum = 23,
    SurvivalRarityUncommon = 24,
    SurvivalRarityRare = 25,
    SurvivalRarityEpic = 26,
    SurvivalRarityLegendary = 27,
    CampaignEvent = 28,
    CampaignEventMedalBronze = 29,
    CampaignEventMedalSilver = 30,
    CampaignEventMedalGold = 31,
}

/// <summary>
/// An unset value is Resource, not Unknown. LootCalculator has no name for Unknown, QuestXp,
/// WavesXp or Quest and writes them as an empty string.
/// </summary>
[JsonConverter(typeof(DefaultEnumJsonParser), RewardType.Unknown)]
public enum RewardType
{
    Resource = 0,
    Upgrade = 1,
    Item = 2,
    XpBook = 3,
    DropTable = 4,
    Stamina = 5,
    Hero = 6,
    Subscription = 7,
    Xp = 8,
    BattlePassPremium = 9,
    Avatar = 10,
    AvatarFrame = 11,
    Unknown = 12,
    QuestXp = 13,
    WavesXp = 14,
    Quest = 15,
    LiveEventFeature = 16,
    SharedInGuild = 17,
    SeasonalPremium = 18,
    BattlePassExtraPremium = 19,
    SharedInSocial = 20,
    PlayerProfileTheme = 21,
    PlayerProfileOrnament = 22,
    SurvivalBoost = 23,
    BattlePassPremiumStarter = 24,
    TieredRewardPoints = 25,
}

/// <summary>
/// A new way of drawing needs a name in DropTableTypes and a case in LootCalculator.Select, or its
/// tables give nothing.
/// </summary>
public enum DropTableType
{
    Unknown = 0,
    PowerLevel = 1,
    RandomRoll = 2,
    UrnOfBalls = 3,
    DropAll = 4,
    Draft = 5,
    Mercy = 6,
}

public enum DropTableProbabilityHandling { SkipStep = 0, GoDeeper = 1, StopHere = 2 }
