/*
 * Holds the two sides of the event: the state of one player, which SyncPvpProgression changes and
 * saves as matches are played, and the event's configuration, which it reads for points, refill
 * prices, factions, armies and abilities. The state names its configuration by id, and the
 * progression looks that up. Several tables have a rarity as key; a rarity without an entry gives
 * no bonus, no summons or no army.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

// Members that start as null! are set by every valid document.

public class SyncPvpEventModuleData : APointsEventModuleData
{
    public class MatchData
    {
        public string? matchId;
    }

    public class CurrentBattle
    {
        public SyncPvpMatchType matchType;
        public int battleId;
    }

    public class RedemptionDetailsData
    {
        public int points;
        public int tokens;
        /// <summary>
        /// Its current amount is what is left of the refills in this half day, so it counts down.
        /// </summary>
        public DailyAttemptsDto tokenPurchaseTier = new();
    }

    public int nrPlayedGames;
    public MatchData matchData = new();
    public CurrentBattle currentBattle = new();
    public RedemptionDetailsData redemption = new();
    public SyncPvpRuleSet ruleset;
    /// <summary>The highest rarity bid that players may make.</summary>
    public UnitRarity? maxRarityBid;
    public string? featuredHeroId;
    public bool supportsMachinesOfWar;
}

public class SyncPvpEventConfigDataDto : LiveEventConfigDataDto
{
    public int ratingPointsExtraForVictory;
    public Dictionary<UnitRarity, int>? ratingPointsExtraForVictoryPerRarityCap;
    public int ratingPointsExtraForDefeat;
    public StaminaShopTiersDto? redemptionShopTiers;
    public int secondsPerRedemptionInterval;
    /// <summary>
    /// Compared with the refills of both kinds: at 1, a refill for gems ends the videos as well.
    /// </summary>
    public int maxAdViewsPerRedemptionInterval;
    public List<PvpBoardConfigDto>? boards;
    public SyncPvpRuleSet ruleset;
    public SyncPvpEventRuleSetDataDto? rulesetData;
    public bool factionWar;
    public SyncPvpEventFactionWarDataDto? factionWarData;
    public Dictionary<string, AbilityConfigDto>? abilities;
}

public class SyncPvpEventFactionWarDataDto
{
    public List<SyncPvpEventFactionDto> factions = null!;
    public int extraPointsForFullyOwnedFaction;
    public int extraPointsForPartiallyOwnedFaction;
}

public class SyncPvpEventFactionDto
{
    public string? nameTerm;
    public string factionId = null!;
    public List<string> units = null!;
    public string? abilityId;
    public Dictionary<UnitRarity, Level>? abilityLevelPerRarityCap;
}

public class SyncPvpEventRuleSetDataDto
{
    public Boosts_InfestedRuleSetDataDto? Boosts_Infested;
}

public class Boosts_InfestedRuleSetDataDto
{
    /// <summary>
    /// Board id, then rarity bid, then the id of a battle set.
    /// </summary>
    public Dictionary<string, Dictionary<UnitRarity, string>>? battleSets;
}
