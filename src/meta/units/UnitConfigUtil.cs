/*
 * Looks up units in the configuration, along with their traits, their power and the values of
 * their progression step. Units live in separate tables, so GetConfigFromAnyKind searches them in
 * turn, and GetPropertiesForUnit builds on its result and joins the traits of unit and faction.
 * The methods that read a value for a progression index go through GetStep, which first chooses
 * between the step lists of heroes and machines of war. The extension classes add sums of power,
 * ammunition checks and a list of factions.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>Finds units of all kinds in the configuration.</summary>
public static class UnitConfigUtil
{
    /// <summary>
    /// Searches the lineup, the summons, the NPCs and then the current guild boss units; the first
    /// hit wins. IsLineup is true only for a hit in the lineup, so false does not tell a summon
    /// from an unknown id; check Config for null.
    /// </summary>
    public static (BaseUnitConfigDto? Config, bool IsLineup) GetConfigFromAnyKind(
        UnitsConfigDto unitsConfig, Func<GuildBossUnitsGlobalConfig?>? getCurrentGuildBossUnitsSetGlobalConfig, string? unitId, bool stripLevel,
        IKalnLogger? logger = null)
    {
        string id = stripLevel ? UnitNamingConventions.GetUnitIdWithoutLevel(unitId) : unitId ?? "";
        if (unitsConfig.lineup.TryGetValue(id, out var hero)) return (hero, true);
        if (unitsConfig.summons.TryGetValue(id, out var summon)) return (summon, false);
        // No logger is passed on, so an unknown id is logged once, by the line below.
        TieredUnitConfigDto? tiered = GetTieredUnitConfig(unitsConfig, getCurrentGuildBossUnitsSetGlobalConfig, id);
        if (tiered == null) logger?.Log("BaseUnitConfigDto for unknown unit id requested", LogTopic.Units, LogLevel.Error, StackDict.New("unitId", unitId));
        return (tiered, false);
    }

    public static TieredUnitConfigDto? GetTieredUnitConfig(
        UnitsConfigDto unitsConfig, Func<GuildBossUnitsGlobalConfig?>? getCurrentGuildBossUnitsSetGlobalConfig, string? unitId, IKalnLogger? logger = null)
    {
        if (unitsConfig.npc.TryGetValue(unitId ?? "", out var npc)) return npc;
        // The function runs only when the NPC table lacks the unit, and it may be null or return
        // null.
        if (getCurrentGuildBossUnitsSetGlobalConfig?.Invoke()?.TryGetValue(unitId ?? "", out var guildBossUnit) == true) return guildBossUnit;
        logger?.Log("TieredUnitConfig for unknown unit id requested", LogTopic.Units, LogLevel.Error, StackDict.New("unitId", unitId));
        return null;
    }

    /// <summary>Whether the computer plays the unit. Also knows the units of guild bosses that are not active now.</summary>
    public static bool IsNpcConfig(
        UnitsConfigDto unitsConfig, IReadOnlyDictionary<string, GuildBossUnitsGlobalConfig>? guildBossUnitsSetsGlobalConfig, string? unitId)
    {
        string id = UnitNamingConventions.GetUnitIdWithoutLevel(unitId);
        // A unit can count as an NPC here and still have no result in GetTieredUnitConfig, which
        // asks only for the current guild boss set.
        return unitsConfig.npc.ContainsKey(id) || guildBossUnitsSetsGlobalConfig?.Values.Any(set => set.ContainsKey(id)) == true;
    }

    public static bool IsMachineOfWar(UnitsConfigDto unitsConfig, string? unitId)
    {
        if (unitId == null) return false;
        // The NPC table is consulted only when the lineup lacks the id. The id is used as given,
        // so a level must be stripped beforehand.
        BaseUnitConfigDto? config = unitsConfig.lineup.GetValueOrDefault(unitId);
        return (config ?? unitsConfig.npc.GetValueOrDefault(unitId))?.traits?.Contains(UnitTrait.MachineOfWar) == true;
    }

    public static UnitProperties? GetPropertiesForUnit(
        UnitsConfigDto unitsConfig, Func<GuildBossUnitsGlobalConfig?>? getCurrentGuildBossUnitsSetGlobalConfig,
        IReadOnlyDictionary<string, GuildBossUnitsGlobalConfig>? guildBossUnitsSetsGlobalConfig, string? unitId)
    {
        if (GetConfigFromAnyKind(unitsConfig, getCurrentGuildBossUnitsSetGlobalConfig, unitId, true).Config is not { } config) return null;
        // A new list, because adding to config.traits would change the shared configuration.
        List<UnitTrait> traits = [];
        if (config.FactionId != null && unitsConfig.factions?.TryGetValue(config.FactionId, out var faction) == true) traits.AddRange(faction.traits ?? []);
        traits.AddRange(config.traits ?? []);
        // Has to follow the joining of the traits, because a Hero trait that comes from the
        // faction also keeps the NPC trait away.
        if (!traits.Contains(UnitTrait.Hero) && IsNpcConfig(unitsConfig, guildBossUnitsSetsGlobalConfig, unitId)) traits.Add(UnitTrait.NPC);
        return new()
        {
            GrandAllianceId = config.GrandAllianceId, FactionId = config.FactionId, Affinity = config.GetAffinity(), Class = config.Class, Traits = traits,
            IsMachineOfWar = traits.Contains(UnitTrait.MachineOfWar),
        };
    }

    public static List<HeroProgressionStepDto> GetHeroProgressionStepsConfig(UnitsConfigDto unitsConfigDto, bool isMachineOfWar) =>
        isMachineOfWar ? unitsConfigDto.heroProgressionStepsMoW : unitsConfigDto.heroProgressionSteps;

    public static UnitRarity GetRarityForProgressionIndex(UnitsConfigDto unitsConfigDto, int progressionIndex, string unitId) =>
        GetStep(unitsConfigDto, progressionIndex, unitId).rarity;

    public static int GetMaxRankForProgressionIndex(UnitsConfigDto unitsConfigDto, int progressionIndex, string unitId) =>
        GetStep(unitsConfigDto, progressionIndex, unitId).maxRank;

    public static int GetStarLevelForProgressionIndex(UnitsConfigDto unitsConfigDto, int progressionIndex, string unitId) =>
        GetStep(unitsConfigDto, progressionIndex, unitId).stars;

    public static int GetAbilityPowerMultiplierForProgressionIndex(UnitsConfigDto unitsConfigDto, int progressionIndex, string unitId) =>
        GetStep(unitsConfigDto, progressionIndex, unitId).abilityPowerMultiplier;

    public static int GetAbilityVariablesMultiplierPercentageForProgressionIndex(UnitsConfigDto unitsConfigDto, int progressionIndex, string unitId) =>
        GetStep(unitsConfigDto, progressionIndex, unitId).AbilityStatMultiplierPct;

    /// <summary>
    /// The step in the hero's base stats decides. A unit outside the lineup has no such step and
    /// counts as Common.
    /// </summary>
    public static UnitRarity GetBaseRarity(UnitsConfigDto unitsConfigDto, string unitId) =>
        unitsConfigDto.lineup.TryGetValue(unitId, out var hero) ? GetRarityForProgressionIndex(unitsConfigDto, hero.stats.ProgressionIndex, unitId) : UnitRarity.Common;

    /// <summary>
    /// The id serves only to pick the list. The index is not clamped, so one outside the list
    /// throws.
    /// </summary>
    private static HeroProgressionStepDto GetStep(UnitsConfigDto unitsConfigDto, int progressionIndex, string unitId) =>
        GetHeroProgressionStepsConfig(unitsConfigDto, IsMachineOfWar(unitsConfigDto, unitId))[progressionIndex];
}

public static class UnitProgressionExtensions
{
    public static int GetLineupPower(this (List<UnitModelWithHealth> Units, UnitModelWithHealth? Machine) lineup) =>
        lineup.Units.Sum(unit => unit.Power) + (lineup.Machine?.Power ?? 0);

    public static int GetLineupPower(this (List<IUnitModel> Units, IUnitModel? Machine) lineup) =>
        lineup.Units.Sum(unit => unit.GetPower()) + (lineup.Machine?.GetPower() ?? 0);

    /// <summary>The power of the strongest possible team: this number of heroes, and one machine of war.</summary>
    public static int GetPowerOfStrongestTeam(this IEnumerable<IUnitModel> units, int heroes)
    {
        // A lookup gives an empty sequence for a missing key, so having no heroes or no machines
        // needs no special case here.
        ILookup<bool, int> powers = units.ToLookup(unit => unit.IsMachineOfWar(), unit => unit.GetPower());
        // DefaultIfEmpty supplies a 0, without which Max would throw when there is no machine.
        // With heroes of 50, 90 and 70, room for 2, and machines of 30 and 40, the result is 90 +
        // 70 + 40 = 200.
        return powers[false].OrderDescending().Take(heroes).Sum() + powers[true].DefaultIfEmpty().Max();
    }
}

/// <summary>
/// WeighHeroes multiplies before it divides, and the fraction is dropped: 101 becomes 505 / 4 =
/// 126.
/// </summary>
public static class IUnitProgressionExtensions
{
    /// <summary>Raises the power of enemy heroes when the difficulty is rated: with all their abilities, heroes are harder to beat than an army of the same power.</summary>
    public static int WeighHeroes(int power) => power * 5 / 4;

    /// <summary>Whether the player has a machine of war that needs ammunition; some fire without.</summary>
    public static bool NeedsAmmunition(this IUnitProgression unitProgression) => unitProgression.GetUnlockedUnitIds().Exists(unitProgression.PaysWithAmmunition);

    /// <summary>
    /// The check for a machine of war comes first, so no ability configuration is fetched for
    /// heroes. A missing munitionsCost and a cost of 0 both mean that the unit does not pay.
    /// </summary>
    public static bool PaysWithAmmunition(this IUnitProgression unitProgression, string unitId) => unitProgression.IsMachineOfWar(unitId)
        && unitProgression.GetPrimaryAbilityConfig(unitId).TryGetNumberConstant(AbilityConstantType.munitionsCost, out int cost) && cost > 0;

    public static int GetPowerForNpcUnit(this IUnitProgression unitProgression, string npcIdIncludingLevel) => unitProgression.GetPowerForNpcUnit(
        UnitNamingConventions.GetUnitIdWithoutLevel(npcIdIncludingLevel), UnitNamingConventions.GetLevelFromUnitId(npcIdIncludingLevel));

    /// <summary>The unlocked factions of the alliance, in the order of their first released unit.</summary>
    public static List<string> GetFactionsFromGrandAlliance(this IUnitProgression unitProgression, string grandAlliance)
    {
        List<string> factions = [];
        foreach (string id in unitProgression.GetIdsOfAllLockedAndUnlockedUnits(onlyReleased: true, excludeMachinesOfWar: false))
        {
            if (unitProgression.GetPropertiesForUnit(id) is not { FactionId: { } faction } properties || !unitProgression.IsFactionUnlocked(faction)) continue;
            // Checking a list instead of filling a set keeps each faction at the place of its
            // first unit.
            if (properties.GrandAllianceId == grandAlliance && !factions.Contains(faction)) factions.Add(faction);
        }
        return factions;
    }
}

/// <summary>Marks the loot from honouring heroes after a battle of the waves mode, because that loot has a description of its own.</summary>
public class HonorYourHeroesAdditionalLootSourceData : IAdditionalLootSourceData;
