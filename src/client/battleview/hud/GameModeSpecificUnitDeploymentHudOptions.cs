using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>The options for the preparation of a battle: a section for each game mode, and options for all modes.</summary>
public sealed class GameModeSpecificUnitDeploymentHudOptions
{
    public sealed class GuildBoss;

    public sealed class Campaign
    {
        public CampaignBattleRestrictions Restrictions = null!;
        public int locationIndex;
        public ICampaignProgression campaignProgression = null!;
    }

    /// <param name="MaxRarity">The highest rarity that counts. Heroes of a higher one are weakened to it.</param>
    /// <param name="CappedUnitIds">The heroes whose rarity is higher, so that they are weakened.</param>
    public sealed record CampaignEvent(
        CampaignBattleRestrictions Restrictions, Rarity MaxRarity, ICollection<string> CappedUnitIds, GetMedalWidgetDataDelegate GetMedalWidgetData);

    public sealed class LinearHeroEvent
    {
        public string? HeroId;
        public Rarity MaxRarity;
        public List<BattleObjectiveInfo> BattleObjectives = null!;

        /// <summary>The allowed heroes; null allows all.</summary>
        public ICollection<string>? AllowedUnitIds, UnitsOfWrongFaction;
    }

    public sealed class Survival
    {
        public string? HeroId;
        public Rarity StartRarity;
        public ICollection<string>? AllowedUnitIds, UnitsOfWrongFaction;

        /// <summary>The heroes that are weaker in this mode than usual, with their values at the start of the battle.</summary>
        public Dictionary<string, IUnitModel>? CappedUnits;
        public IUnitModel HeroAtStart = null!;
    }

    public sealed class LegendaryEvent
    {
        public List<BattleObjectiveInfo> BattleObjectives = null!;
        public ICollection<string>? AllowedUnitIds, UnitsOfWrongFaction;
    }

    public sealed class Waves
    {
        public string GrandAllianceId = null!;
        public int MinPowerNeeded;
        public List<string> AllowedUnitIds = null!;
        public List<string>? UnitsOfWrongGrandAlliance, UnitsWithoutEnoughPower;
    }

    public sealed class TreasureBeach
    {
        public string GrandAllianceId = null!;
        public List<string> AllowedUnitIds = null!;
        public List<string>? UnitsOfWrongGrandAlliance;
    }

    public sealed class HeroReleaseEvent
    {
        public PossibleReward PossibleReward;
        public string? FactionId;
        public IUnitModel? UnitModel;
    }

    public sealed class GuildWars
    {
        public IReadOnlyList<string>? ExhaustedUnits;
        public Dictionary<string, IUnitModel>? UncappedUnits;
        public Rarity MaxRarity;
    }

    public sealed class MachinesOfWarEvent
    {
        public Dictionary<string, UnitModelWithHealth>? UnitsHealth;
        public Dictionary<string, int> RegeneratedUnitsRemainingHealthAfterBattleStart = null!;
        public Dictionary<string, IUnitModel>? UncappedUnits;

        /// <summary>The enhancements of each unit. Placing a unit adds its regeneration.</summary>
        public Dictionary<string, List<MachineOfWarEventEnhancementType>>? UnitEnhancements;
        public Rarity MaxRarity;
    }

    /// <param name="IsFinished">Whether the objective was completed in an earlier battle.</param>
    public sealed record BattleObjectiveInfo(BattleObjective BattleObjective, bool IsFinished);

    public delegate MedalsWidget.ViewData GetMedalWidgetDataDelegate(List<IUnitModel> deployedUnits);

    public GuildBoss guildBoss = null!;
    public LinearHeroEvent? linearHeroEvent;
    public Survival? survival;
    public LegendaryEvent? legendaryEvent;
    public HeroReleaseEvent? heroReleaseEvent;
    public GuildWars? guildWars;
    public MachinesOfWarEvent? machinesOfWarEvent;

    /// <summary>The total power of the enemy's units.</summary>
    public int? enemyPower;

    /// <summary>Whether the enemies are the heroes of another player.</summary>
    public bool AreEnemiesHeroes;
    public Campaign? campaign;
    public CampaignEvent? campaignEvent;
    public Waves? wavesRestrictions;
    public TreasureBeach? TreasureBeachRestrictions;
    public bool ShowRemoveAllHeroesButton = true;
    public bool supportsMachinesOfWar;

    /// <summary>Whether starting the battle needs a connection.</summary>
    public bool isOnlineOnly;

    /// <summary>The units that have to take part; null if there are none.</summary>
    public List<string>? GetRequiredUnits()
    {
        var required = campaign?.Restrictions is { } restrictions ? restrictions.RequiredUnits : campaignEvent?.Restrictions?.RequiredUnits;
        return survival?.HeroId is { } hero ? [.. required ?? [], hero] : required;
    }

    public bool IsUnitRequired(string unitId) => GetRequiredUnits()?.Contains(unitId) == true;
    public bool HasRequiredUnits() => GetRequiredUnits() is { Count: > 0 };
    public CampaignBattleRestrictions? GetCampaignBattleRestrictions() => campaign?.Restrictions ?? campaignEvent?.Restrictions;
}
