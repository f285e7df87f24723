/*
 * Works out which buffs act on the zones of a front line and what they do to the defenders'
 * health. A zone's type leads through the config to a buff id, the buff and its ability; the zones
 * that receive it hold one entry in activeZoneBuffs per source. GuildWarBuffFetcher folds these
 * entries into one buff per ability, and GuildWarHealthBuffCalculator turns the health buffs into
 * new values for the units. When a zone falls, GuildWarZoneBuffRemover takes its entries away,
 * after which health must be computed again. DefendingFrontlineResetter rebuilds all entries and
 * restores health for a new round.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>A buff that a zone gives or has.</summary>
/// <param name="buffAmount">How many zones give the buff.</param>
/// <param name="sourceVisualIds">The ids of those zones, or "unknown" for hidden ones.</param>
public record WarZoneBuffData(
    WarZoneBuffScope buffScope, Dictionary<Rarity, AbilityConfiguration> buffAbilityConfig, TriggeredAbilityType triggeredAbilityType, int buffAmount,
    List<string> sourceVisualIds);

public static class GuildWarBuffFetcher
{
    private const string UnknownSource = "unknown";

    /// <summary>The buff that zones of a type give.</summary>
    public static WarZoneBuffData? GetSourceBuff(GuildWarConfigDto? config, WarZoneType? zoneType, IKalnLogger logger)
    {
        // A missing config, a zone type without a buff and a buff id that the config lacks all end
        // here with null, and nothing is logged.
        if (config == null || GetBuffId(config, zoneType) is not { } buffId || GetBuff(config, buffId) is not { } buff) return null;
        return TryParse(buff.abilityId, logger) is { } ability
            ? new(buff.scope, config.GetBuffAbilityConfig(buff.abilityId), ability, 1, [GetVisualId(config, zoneType)])
            : null;
    }

    /// <summary>The buffs that work in a zone, one for each ability.</summary>
    public static List<WarZoneBuffData> GetActiveBuffs(GuildWarConfigDto? config, WarZoneDto? zone, DefendingFrontlineDto? frontline, IKalnLogger logger)
    {
        List<WarZoneBuffData> result = [];
        if (config == null || zone?.activeZoneBuffs is not { } zoneBuffs) return result;
        foreach (ActiveZoneBuffDto zoneBuff in zoneBuffs)
        {
            // An entry with an unknown buff or ability is skipped, and the others still count.
            if (GetBuff(config, zoneBuff.buffId) is not { } buff || TryParse(buff.abilityId, logger) is not { } ability) continue;
            // The first entry of an ability already counts the whole list, so later ones must not
            // add another. Three entries with the same ability give one result with buffAmount 3
            // and three source ids.
            if (result.Exists(known => known.triggeredAbilityType == ability)) continue;
            result.Add(new(
                WarZoneBuffScope.None, config.GetBuffAbilityConfig(buff.abilityId), ability, CountOfAbilityId(config, buff.abilityId, zoneBuffs),
                GetVisualIdsForAbilityIdSources(frontline, config, buff.abilityId, zoneBuffs)));
        }
        return result;
    }

    /// <summary>
    /// Uses the same filter as CountOfAbilityId, so there is one id per counted entry. A source
    /// that is null, not found or not revealed gives "unknown" and is not left out.
    /// </summary>
    public static List<string> GetVisualIdsForAbilityIdSources(
        DefendingFrontlineDto? frontline, GuildWarConfigDto config, string? abilityId, List<ActiveZoneBuffDto> zoneBuffs) =>
    [
        .. zoneBuffs.Where(zoneBuff => HasAbility(config, zoneBuff, abilityId)).Select(zoneBuff =>
            zoneBuff.sourceWarZoneId != null && frontline.GetWarZone(zoneBuff.sourceWarZoneId) is { revealed: true } source
                ? GetVisualId(config, source.warZoneType)
                : UnknownSource),
    ];

    public static int CountOfAbilityId(GuildWarConfigDto config, string? abilityId, List<ActiveZoneBuffDto> zoneBuffs) =>
        zoneBuffs.Count(zoneBuff => HasAbility(config, zoneBuff, abilityId));

    /// <returns>None for zones that give no buff.</returns>
    internal static string? GetBuffId(GuildWarConfigDto config, WarZoneType? zoneType) =>
        GetZoneTypeConfig(config, zoneType)?.buffId is { Length: > 0 } buffId ? buffId : null;

    /// <summary>
    /// The null check is needed because a dictionary lookup with a null key throws.
    /// </summary>
    internal static WarZoneBuffConfigDto? GetBuff(GuildWarConfigDto config, string? buffId) => buffId == null ? null : config.buffs?.GetValueOrDefault(buffId);

    /// <summary>
    /// Compares abilities and not buff ids, so different buffs with the same ability are counted
    /// together.
    /// </summary>
    private static bool HasAbility(GuildWarConfigDto config, ActiveZoneBuffDto zoneBuff, string? abilityId) =>
        GetBuff(config, zoneBuff.buffId) is { } buff && buff.abilityId == abilityId;

    private static WarZoneConfigDto? GetZoneTypeConfig(GuildWarConfigDto config, WarZoneType? zoneType) =>
        zoneType is { } type && type.GetStringValue() != null ? config.zoneTypeConfigs?.GetValueOrDefault(type) : null;

    private static string GetVisualId(GuildWarConfigDto config, WarZoneType? zoneType) => GetZoneTypeConfig(config, zoneType)?.visualId ?? UnknownSource;

    private static TriggeredAbilityType? TryParse(string? abilityId, IKalnLogger logger)
    {
        // The name is compared again, because TryParse also accepts numbers.
        if (Enum.TryParse(abilityId, out TriggeredAbilityType ability) && $"{ability}" == abilityId) return ability;
        logger.Log($"Failed to parse {abilityId} to enumValue in TriggeredAbilityType", LogTopic.GuildWars, LogLevel.Error);
        return null;
    }
}

/// <summary>Applies buffs of health, which change the defenders' records. All other buffs work in the battle.</summary>
public static class GuildWarHealthBuffCalculator
{
    /// <summary>
    /// A buff must be listed here to change health records. If both abilities are active, their
    /// percentages are added.
    /// </summary>
    private static readonly HashSet<TriggeredAbilityType> _healthBuffs = [TriggeredAbilityType.EnvDefenderHealthBuff, TriggeredAbilityType.EnvDefenderHealthBuff2];

    /// <param name="ignoreDefeatedSlots">Whether a zone has just fallen, so that no unit may get stronger by the change.</param>
    public static void ApplyHealthBuffToZone(DefendingFrontlineDto frontline, WarZoneDto zone, GuildWarConfigDto config, IKalnLogger logger, bool ignoreDefeatedSlots)
    {
        foreach (ZonePartDto part in zone.GetParts()) ApplyHealthBuffToZonePart(frontline, part, config, zone, logger, ignoreDefeatedSlots);
    }

    public static void ApplyHealthBuffToZonePart(
        DefendingFrontlineDto frontline, ZonePartDto part, GuildWarConfigDto config, WarZoneDto zone, IKalnLogger logger, bool ignoreDefeatedSlots)
    {
        foreach (WarZoneSlotDto slot in part.warZoneSlots ?? [])
        {
            // Slots that have fallen stay untouched, since a recalculation could give their units
            // health again.
            if (ignoreDefeatedSlots && slot.IsDefeated()) continue;
            foreach (DefendingUnitDto unit in slot.defendingUnits ?? [])
            {
                // During a war buffs are only removed. That must not bring back lost health or fallen units.
                if (ignoreDefeatedSlots && GetUnitHealth(frontline, unit, config, zone, logger).MaxHealth > unit.maxHp) continue;
                ApplyHealthBuffToUnit(unit, config, zone, frontline, logger);
            }
        }
    }

    /// <summary>
    /// Where the unit's stats are present, the calculation starts from their health and not from
    /// the last maxHp. Calling this again with the same buffs therefore does not stack them.
    /// </summary>
    public static void ApplyHealthBuffToUnit(DefendingUnitDto unit, GuildWarConfigDto config, WarZoneDto zone, DefendingFrontlineDto frontline, IKalnLogger logger) =>
        (unit.remainingHp, unit.maxHp) = GetUnitHealth(frontline, unit, config, zone, logger);

    public static (int Health, int MaxHealth) GetUnitHealth(
        DefendingFrontlineDto frontline, DefendingUnitDto unit, GuildWarConfigDto config, WarZoneDto zone, IKalnLogger logger) =>
        GetUnitHealth(unit.unitInfo.stats?.health ?? unit.maxHp, unit.maxHp, unit.remainingHp, config, zone, frontline, logger);

    /// <summary>A unit that gains maximum health keeps its wounds; one that loses some keeps as much health as fits.</summary>
    public static (int Health, int MaxHealth) GetUnitHealth(
        int initialHealth, int currentMaxHealth, int currentHealth, GuildWarConfigDto config, WarZoneDto zone, DefendingFrontlineDto frontline, IKalnLogger logger)
    {
        // Multiplying as long avoids an overflow of int, and the division drops the fraction: 333
        // with 10 percent gives 366.
        int maxHealth = (int)((long)initialHealth * (GetHealthBuffPctForWarZone(config, zone, frontline, logger) + 100) / 100);
        int gain = maxHealth - currentMaxHealth;
        // With a base of 1000 and 20 percent, a unit at 600 of 1000 gains 200 and has 800 of 1200.
        // When the buff goes, it has 800 of 1000. A unit at 0 would also rise to 200, which is why
        // callers have ignoreDefeatedSlots.
        return (gain > 0 ? currentHealth + gain : Math.Min(currentHealth, maxHealth), maxHealth);
    }

    /// <summary>
    /// The number of sources serves as the level at which hpPct is read, so two sources need not
    /// give twice the value of one. Without health buffs the sum is 0 and the maximum equals the
    /// base. The ability config must have an entry for Rarity.Common, or the indexer throws.
    /// </summary>
    public static int GetHealthBuffPctForWarZone(GuildWarConfigDto config, WarZoneDto zone, DefendingFrontlineDto frontline, IKalnLogger logger) =>
        GuildWarBuffFetcher.GetActiveBuffs(config, zone, frontline, logger).Where(buff => _healthBuffs.Contains(buff.triggeredAbilityType))
            .Sum(buff => buff.buffAbilityConfig[Rarity.Common].GetVariableForLevel(AbilityVariableType.hpPct, new(buff.buffAmount), fallbackToDefault: true));
}

public static class GuildWarZoneBuffRemover
{
    /// <returns>The zones that have lost a buff. The health of their defenders has to be computed again.</returns>
    public static List<WarZoneDto> RemoveBuffsBecauseZoneWasDestroyed(
        GuildWarConfigDto config, DefendingFrontlineDto? frontline, string destroyedWarZoneId, IKalnLogger logger)
    {
        WarZoneDto? destroyed = frontline.GetWarZone(destroyedWarZoneId);
        logger.Log($"Removing buffs because warzone was destroyed: {destroyedWarZoneId}", LogTopic.GuildWars, LogLevel.Info);
        if (destroyed == null)
        {
            logger.Log($"WarZone null when trying to remove buffs from it as source: {destroyedWarZoneId}", LogTopic.GuildWars, LogLevel.Error);
            return [];
        }
        // The fallen zone loses the buffs it received even when it gives none itself, so this
        // comes before the checks below.
        destroyed.activeZoneBuffs = [];
        // A zone type without a buff is a normal case and is not logged, unlike a buff id that the
        // config lacks.
        if (GuildWarBuffFetcher.GetBuffId(config, destroyed.warZoneType) is not { } buffId) return [];
        if (GuildWarBuffFetcher.GetBuff(config, buffId) is not { } buff)
        {
            logger.Log($"Could not find buff config for buffId: {buffId}", LogTopic.GuildWars, LogLevel.Error);
            return [];
        }
        // Finds the receivers by the same scope lookup as AddBuffsFromZone, so that removal
        // mirrors adding. Each of these zones is returned, even if it held no matching entry.
        List<WarZoneDto> zones = WarZoneFetcher.GetRevealedZonesByScopeToOtherZone(frontline, destroyedWarZoneId, buff.scope, logger);
        foreach (WarZoneDto zone in zones)
        {
            // It does not matter which entry is removed: sources can be hidden, and all give the same.
            int index = zone.activeZoneBuffs?.FindLastIndex(active => active.buffId == buffId) ?? -1;
            // One entry goes per fallen source: a zone with the same buff from two zones keeps
            // one, and its buffAmount drops from 2 to 1. The index is -1 if the list is null or
            // has no match.
            if (index >= 0) zone.activeZoneBuffs!.RemoveAt(index);
        }
        return zones;
    }
}

/// <summary>Sets a front line up again after all of it has fallen.</summary>
public static class DefendingFrontlineResetter
{
    /// <summary>Restores all defenders. For attackers the rows behind the first one are hidden again.</summary>
    public static void ResetDefendingFrontline(DefendingFrontlineDto? frontline, FrontLineAffiliation affiliation, GuildWarConfigDto config, IKalnLogger logger)
    {
        if (frontline?.warZones == null) return;
        logger.Log($"Resetting defending frontline for: {affiliation}", LogTopic.GuildWars, LogLevel.Info);
        ResetDefeatedByUser(frontline);
        ResetAttemptDebuffs(frontline);
        // Has to run before rows are hidden. Hiding clears warZoneType, from which the buff id is
        // found, so the first row would otherwise miss the buffs that come from the rows behind
        // it.
        ReapplyAllBuffsAndSetFullHp(frontline, affiliation, config, logger);
        List<WarZoneDto> hidden = GetZonesToHide(frontline, affiliation);
        foreach (WarZoneDto zone in hidden)
        {
            (zone.revealed, zone.warZoneType, zone.zonePart1, zone.zonePart2, zone.activeZoneBuffs) = (false, null, null, null, []);
        }
        // The entries in the zones that stay visible may still name a hidden zone. With the id set
        // to null, GetVisualIdsForAbilityIdSources reports "unknown" for them.
        HideBuffSourceIds(GetZonesToReset(frontline, affiliation), hidden);
    }

    public static void ReapplyAllBuffsAndSetFullHp(DefendingFrontlineDto? frontline, FrontLineAffiliation affiliation, GuildWarConfigDto config, IKalnLogger logger)
    {
        if (frontline?.warZones == null) return;
        // AddBuffsFromZone only appends, so without clearing first each reset would count the old
        // sources again.
        ClearAllBuffs(frontline);
        // All entries must be in place before the loop below, because the health percentage
        // depends on how many sources a zone has.
        AddBuffsToAllZones(frontline, config, logger);
        foreach (WarZoneDto zone in GetZonesToReset(frontline, affiliation))
        {
            // Health is filled before the buff is applied, because the calculator only shifts or
            // caps the present value and would keep old wounds.
            zone.SetFullHp();
            GuildWarHealthBuffCalculator.ApplyHealthBuffToZone(frontline, zone, config, logger, ignoreDefeatedSlots: false);
        }
    }

    public static void ResetDefeatedByUser(DefendingFrontlineDto frontline)
    {
        foreach (WarZoneSlotDto slot in GetSlots(frontline)) slot.defeatedByUserId = null;
    }

    public static void ResetAttemptDebuffs(DefendingFrontlineDto frontline)
    {
        foreach (WarZoneSlotDto slot in GetSlots(frontline)) slot.attemptDebuff = 0;
    }

    /// <summary>
    /// Needs warZones to be set; the public entry points check that first. With three rows,
    /// attackers get the first row reset and GetZonesToHide returns the other two.
    /// </summary>
    public static List<WarZoneDto> GetZonesToReset(DefendingFrontlineDto frontline, FrontLineAffiliation affiliation) =>
        [.. affiliation == FrontLineAffiliation.Friendly ? frontline.GetAllWarZones() : frontline.warZones!.Take(1).SelectMany(row => row)];

    public static List<WarZoneDto> GetZonesToHide(DefendingFrontlineDto frontline, FrontLineAffiliation affiliation) =>
        affiliation == FrontLineAffiliation.Friendly ? [] : [.. frontline.warZones!.Skip(1).SelectMany(row => row)];

    /// <summary>Hides which zones the buffs come from. The buffs themselves stay.</summary>
    public static void HideBuffSourceIds(List<WarZoneDto> zones, List<WarZoneDto> hiddenZones)
    {
        foreach (ActiveZoneBuffDto buff in zones.SelectMany(zone => zone.activeZoneBuffs ?? []))
        {
            if (hiddenZones.Exists(hidden => hidden.zoneId == buff.sourceWarZoneId)) buff.sourceWarZoneId = null;
        }
    }

    public static void ClearAllBuffs(DefendingFrontlineDto frontline)
    {
        foreach (WarZoneDto zone in frontline.GetAllWarZones()) zone.activeZoneBuffs = [];
    }

    public static void AddBuffsToAllZones(DefendingFrontlineDto frontline, GuildWarConfigDto config, IKalnLogger logger)
    {
        foreach (WarZoneDto zone in frontline.GetAllWarZones()) AddBuffsFromZone(frontline, zone, config, logger);
    }

    /// <summary>
    /// Adds one entry to each revealed zone in the buff's scope. Two sources of the same buff leave
    /// two entries, which GetActiveBuffs counts as buffAmount 2.
    /// </summary>
    public static void AddBuffsFromZone(DefendingFrontlineDto frontline, WarZoneDto source, GuildWarConfigDto config, IKalnLogger logger)
    {
        if (GuildWarBuffFetcher.GetBuffId(config, source.warZoneType) is not { } buffId || GuildWarBuffFetcher.GetBuff(config, buffId) is not { } buff) return;
        foreach (WarZoneDto zone in WarZoneFetcher.GetRevealedZonesByScopeToOtherZone(frontline, source.zoneId, buff.scope, logger))
        {
            (zone.activeZoneBuffs ??= []).Add(new() { buffId = buffId, sourceWarZoneId = source.zoneId });
        }
    }

    private static IEnumerable<WarZoneSlotDto> GetSlots(DefendingFrontlineDto frontline) =>
        frontline.GetAllWarZones().SelectMany(zone => zone.GetParts()).SelectMany(part => part.warZoneSlots ?? []);
}
