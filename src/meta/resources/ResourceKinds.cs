/*
 * Lists the global currencies and the categories that group the other resources.
 * NamingConventions_Resources derives the configuration names from the member names, so renaming a
 * member changes which text is recognised. In the Global category a resource's id is the name of a
 * ResourceType, while other categories take ids that are not listed here.
 */
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

[JsonConverter(typeof(DefaultEnumJsonParser), ResourceType.unknown)]
public enum ResourceType
{
    gems = 0,
    gold = 1,
    raidTicket = 2,
    dust = 3,
    globalCoins = 4,
    summoningToken = 5,
    hreCurrency = 6,
    scorePoints = 7,
    hreShards = 8,
    legendaryEventCurrency = 9,
    legendaryEventShards = 10,
    guildCredits = 11,
    guildXp = 12,
    unitResetToken = 13,
    elderShopCurrency = 14,
    seasonalEventCurrency1yAnniversary = 15,
    seasonalEventCurrencyHolidays2023 = 16,
    guildWarCurrency = 17,
    seasonalEventCurrencySpring2024 = 18,
    machinesOfWarAmmo = 19,
    guildWarToken = 20,
    unknown = 21,
    seasonalEventCurrency2yAnniversary = 22,
    seasonalEventCurrencyVQ2 = 23,
    seasonalEventCurrencyHalloween2024 = 24,
    seasonalEventCurrencyThanksgiving2024 = 25,
    specialSummoningToken = 26,
    seasonalEventCurrencyHolidays2024 = 27,
    seasonalEventCurrencyFebruary2025 = 28,
    seasonalEventCurrencySpring2025 = 29,
    loyaltyCurrency = 30,
    loyaltyPoints = 31,
    seasonalEventCurrencyMay2025 = 32,
}

[JsonConverter(typeof(DefaultEnumJsonParser), ResourceCategory.Unknown)]
public enum ResourceCategory
{
    Global = 0,
    Laurel = 1,
    FactionCoins = 2,
    AffinityCoins = 3,
    HeroEpicCoins = 4,
    HeroLegendaryCoins = 5,
    PendingHeroUnlocks = 6,
    ItemAscensionResource = 7,
    Shards = 8,
    /// <summary>
    /// IsHeroAscensionOrb tests only the ends of the range 9 to 12, so no other category may be
    /// numbered between them.
    /// </summary>
    heroAscensionOrbUncommon = 9,
    heroAscensionOrbRare = 10,
    heroAscensionOrbEpic = 11,
    heroAscensionOrbLegendary = 12,
    /// <summary>
    /// IsAbilityToken relies on the range 13 to 17 in the same way.
    /// </summary>
    abilityTokenCommon = 13,
    abilityTokenUncommon = 14,
    abilityTokenRare = 15,
    abilityTokenEpic = 16,
    abilityTokenLegendary = 17,
    LegendaryEventShardsInternal = 18,
    machinesOfWarToken = 19,
    Unknown = 20,
}

public enum ConsumableType { xpBooks = 0 }
