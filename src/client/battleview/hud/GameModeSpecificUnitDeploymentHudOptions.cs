using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>What is special about the coming battle: a section for its mode, and what all modes can set.</summary>
public sealed class GameModeSpecificUnitDeploymentHudOptions
{
    public sealed class GuildBoss;

    public sealed class Campaign
    {
        public CampaignBattleRestrictions Restrictions = null!;
        public int locationIndex;
        public ICampaignProgression campaignProgression = null!;
    }

    /// <param name="MaxRarity">Stronger heroes count as if they had it.</param>
    /// <param name="CappedUnitIds">Those heroes.</param>
    public sealed record CampaignEvent(
        CampaignBattleRestrictions Restrictions, Rarity MaxRarity, ICollection<string> CappedUnitIds, GetMedalWidgetDataDelegate GetMedalWidgetData);

    public sealed class LinearHeroEvent
    {
        public string? HeroId;
        public Rarity MaxRarity;
        public List<BattleObjectiveInfo> BattleObjectives = null!;

        /// <summary>None allows all.</summary>
        public ICollection<string>? AllowedUnitIds, UnitsOfWrongFaction;
    }

    public sealed class Survival
    {
        public string? HeroId;
        public Rarity StartRarity;
        public ICollection<string>? AllowedUnitIds, UnitsOfWrongFaction;

        /// <summary>Heroes who are stronger at home, as they begin here.</summary>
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

        /// <summary>Placing a unit adds its regeneration here.</summary>
        public Dictionary<string, List<MachineOfWarEventEnhancementType>>? UnitEnhancements;
        public Rarity MaxRarity;
    }

    /// <param name="IsFinished">Completed in an earlier battle.</param>
    public sealed record BattleObjectiveInfo(BattleObjective BattleObjective, bool IsFinished);

    public delegate MedalsWidget.ViewData GetMedalWidgetDataDelegate(List<IUnitModel> deployedUnits);

    public GuildBoss guildBoss = null!;
    public LinearHeroEvent? linearHeroEvent;
    public Survival? survival;
    public LegendaryEvent? legendaryEvent;
    public HeroReleaseEvent? heroReleaseEvent;
    public GuildWars? guildWars;
    public MachinesOfWarEvent? machinesOfWarEvent;

    /// <summary>The summed power of the enemy's units.</summary>
    public int? enemyPower;

    /// <summary>They are another player's.</summary>
    public bool AreEnemiesHeroes;
    public Campaign? campaign;
    public CampaignEvent? campaignEvent;
    public Waves? wavesRestrictions;
    public TreasureBeach? TreasureBeachRestrictions;
    public bool ShowRemoveAllHeroesButton = true;
    public bool supportsMachinesOfWar;

    /// <summary>Starting needs a connection.</summary>
    public bool isOnlineOnly;

    /// <summary>None where nobody has to fight.</summary>
    public List<string>? GetRequiredUnits()
    {
        var required = campaign?.Restrictions is { } restrictions ? restrictions.RequiredUnits : campaignEvent?.Restrictions?.RequiredUnits;
        return survival?.HeroId is { } hero ? [.. required ?? [], hero] : required;
    }

    public bool IsUnitRequired(string unitId) => GetRequiredUnits()?.Contains(unitId) == true;
    public bool HasRequiredUnits() => GetRequiredUnits() is { Count: > 0 };
    public CampaignBattleRestrictions? GetCampaignBattleRestrictions() => campaign?.Restrictions ?? campaignEvent?.Restrictions;
}
