using System.Diagnostics.CodeAnalysis;
using KalnBattle;

namespace KalnMeta;

// Zones are searched row by row. Missing data gives an empty result.

public static class GuildWarsDtoExtensions
{
    /// <summary>Whether all zones have fallen: true for a front line without zones, false for an unknown one.</summary>
    public static bool IsDefeated([NotNullWhen(true)] this DefendingFrontlineDto? frontline) =>
        frontline?.warZones != null && frontline.GetAllWarZones().All(zone => zone.IsDefeated());

    public static bool IsDefeated(this DefendingUnitDto unit) => unit.remainingHp < 1;

    public static IEnumerable<WarZoneDto> GetAllWarZones(this DefendingFrontlineDto? frontline) => (frontline?.warZones ?? []).SelectMany(row => row);

    public static WarZoneDto? GetWarZone(this DefendingFrontlineDto? frontline, string? warZoneId) =>
        frontline.GetAllWarZones().FirstOrDefault(zone => zone.zoneId == warZoneId);

    /// <inheritdoc cref="WarZoneDtoExtensions.GetWarZoneSlot"/>
    public static WarZoneSlotDto? GetWarZoneSlot(this DefendingFrontlineDto? frontline, string? warZoneId, int zonePartIndex, int slotIndex) =>
        frontline.GetWarZone(warZoneId)?.GetWarZoneSlot(zonePartIndex, slotIndex);

    public static ZonePartDto? GetWarZonePartByUserId(this DefendingFrontlineDto? frontline, string? userId) =>
        frontline.GetAllWarZones().SelectMany(zone => zone.GetParts()).FirstOrDefault(part => part.IsOccupied() && part.occupiedByUserId == userId);

    /// <param name="countDeadUnits">Whether fallen units count as if they were alive.</param>
    public static PowerRatioDto GetFrontlinePower(this DefendingFrontlineDto? frontline, IUnitProgression unitProgression, bool countDeadUnits)
    {
        PowerRatioDto power = new();
        foreach (WarZoneSlotDto slot in frontline.GetAllWarZones().SelectMany(zone => zone.GetParts()).SelectMany(part => part.warZoneSlots ?? []))
        {
            bool isAnyAlive = false;
            foreach (UnitModelWithHealth unit in slot.GetLineUpModels(unitProgression, out _))
            {
                isAnyAlive |= unit.RemainingHealth > 0;
                Add(unit.Power, unit.RemainingHealth > 0);
            }
            // A machine of war counts as long as some unit beside it is alive.
            if (slot.GetMachineOfWarLineUpModel(unitProgression, out int machinePower) != null) Add(machinePower, isAnyAlive);
        }
        return power;

        void Add(int amount, bool isAlive)
        {
            power.total += amount;
            if (isAlive || countDeadUnits) power.current += amount;
        }
    }

    public static UnitModelWithHealth CreateUnitModelWithHealth(this DefendingUnitDto unit, IUnitProgression unitProgression) => new(
        new CalculatedStatsUnitModel(unit.unitInfo, default, unitProgression, unit.isNpc), unit.maxHp, unit.remainingHp, unit.power, unit.isNpc);

    /// <summary>The total power of living units.</summary>
    public static int GetTotalPower(this List<UnitModelWithHealth> units) => units.Sum(unit => unit.RemainingHealth > 0 ? unit.Power : 0);
}

public static class WarZoneDtoExtensions
{
    /// <summary>Whether a zone has fallen. A hidden zone never has, because it can't be attacked.</summary>
    public static bool IsDefeated(this WarZoneDto zone) =>
        zone is { revealed: true, zonePart1: { } first, zonePart2: { } second } && first.IsDefeated() && second.IsDefeated();

    /// <returns>Null for a place that does not exist.</returns>
    /// <exception cref="ArgumentException">A zone has two parts.</exception>
    public static WarZoneSlotDto? GetWarZoneSlot(this WarZoneDto zone, int zonePartIndex, int slotIndex) => zonePartIndex is 0 or 1
        ? zone.GetWarZonePart(zonePartIndex).GetWarZoneSlot(slotIndex)
        : throw new ArgumentException($"Zone part should be 0 or 1, currently: {zonePartIndex}");

    public static ZonePartDto? GetWarZonePart(this WarZoneDto zone, int partIndex) => partIndex == 0 ? zone.zonePart1 : zone.zonePart2;

    /// <summary>The parts of a zone that are known.</summary>
    public static IEnumerable<ZonePartDto> GetParts(this WarZoneDto zone) => new[] { zone.zonePart1, zone.zonePart2 }.OfType<ZonePartDto>();

    public static void SetFullHp(this WarZoneDto zone)
    {
        foreach (ZonePartDto part in zone.GetParts()) part.SetFullHp();
    }
}

public static class ZonePartDtoExtensions
{
    public static bool IsDefeated(this ZonePartDto part) => part.warZoneSlots?.TrueForAll(slot => slot.IsDefeated()) != false;
    public static bool IsOccupied(this ZonePartDto part) => part.occupiedByUserId != null;
    public static WarZoneSlotDto? GetWarZoneSlot(this ZonePartDto? part, int slotIndex) =>
        part?.warZoneSlots is { } slots && slotIndex >= 0 && slotIndex < slots.Count ? slots[slotIndex] : null;

    public static void SetFullHp(this ZonePartDto? part)
    {
        foreach (WarZoneSlotDto slot in part?.warZoneSlots ?? []) slot.SetFullHp();
    }
}

public static class WarZoneSlotDtoExtensions
{
    /// <summary>Whether a line-up is defeated. Machines of war do not defend alone.</summary>
    public static bool IsDefeated(this WarZoneSlotDto slot) => slot.defendingUnits?.TrueForAll(unit => unit.IsDefeated()) != false;
    public static bool IsAlive(this WarZoneSlotDto slot) => !slot.IsDefeated();
    public static void IncreaseAttemptDebuffCounter(this WarZoneSlotDto slot) => slot.attemptDebuff++;

    /// <summary>Heals all units. The machine of war is left as it is.</summary>
    public static void SetFullHp(this WarZoneSlotDto? slot)
    {
        foreach (DefendingUnitDto unit in slot?.defendingUnits ?? []) unit.remainingHp = unit.maxHp;
    }

    /// <param name="totalPower">The power of the living units.</param>
    public static List<UnitModelWithHealth> GetLineUpModels(this WarZoneSlotDto slot, IUnitProgression unitProgression, out int totalPower)
    {
        List<UnitModelWithHealth> units = (slot.defendingUnits ?? []).ConvertAll(unit => unit.CreateUnitModelWithHealth(unitProgression));
        totalPower = units.GetTotalPower();
        return units;
    }

    /// <param name="totalPower">The machine's power, whatever its health.</param>
    public static UnitModelWithHealth? GetMachineOfWarLineUpModel(this WarZoneSlotDto slot, IUnitProgression unitProgression, out int totalPower)
    {
        UnitModelWithHealth? machine = slot.defendingMachineOfWar?.CreateUnitModelWithHealth(unitProgression);
        totalPower = machine?.Power ?? 0;
        return machine;
    }
}

public static class GuildWarBattlefieldConfigDtoExtensions
{
    public static BattlefieldLevelConfigDto? GetBattlefieldLevelConfig(this GuildWarBattlefieldConfigDto? config, int battlefieldLevel) =>
        config?.battlefieldLevels?.Find(level => level.battlefieldLevel == battlefieldLevel);

    /// <summary>The values of a type of zone, which depend on the battlefield level.</summary>
    public static BattlefieldZoneTierConfigDto? GetZoneConfig(this GuildWarBattlefieldConfigDto? config, WarZoneType zoneType, int battlefieldLevel) =>
        config.GetBattlefieldLevelConfig(battlefieldLevel)?.zoneTiers?.Find(tier => tier.warZoneType == zoneType) is { } zoneTier
            ? config!.zoneTiers?.Find(tier => tier.zoneTierId == zoneTier.zoneTierId)
            : null;
}

public static class BattlefieldZoneTierConfigDtoExtensions
{
    public static Rarity GetRarityCap(this BattlefieldZoneTierConfigDto config, int slotIndex) =>
        config.rarityCaps is { } caps && slotIndex < caps.Count ? caps[slotIndex] : Rarity.Common;
}

public static class GuildWarUnitStatsDtoExtensions
{
    public static UnitStats CreateUnitStats(this UnitDynamicStatsDto stats, string unitId, IUnitProgression unitProgression) => unitProgression.InitStaticStats(unitId, new()
    {
        Health = stats.health, Damage = stats.damage, FixedArmor = stats.fixedArmor, CritDamage = stats.critDamage, CritChance = stats.critChance,
        BlockDamage = stats.blockDamage, BlockChance = stats.blockChance,
    });
}

public static class GuildWarConfigDtoExtensions
{
    /// <summary>The configuration of an ability for each rarity of the unit that it strengthens.</summary>
    public static Dictionary<Rarity, AbilityConfiguration> GetBuffAbilityConfig(this GuildWarConfigDto config, string? abilityId) =>
        Enum.GetValues<Rarity>().ToDictionary(rarity => rarity, rarity => (config.Find($"{abilityId}_{rarity}") ?? config.Find(abilityId ?? "") ?? new()).ToAbilityConfiguration());

    private static AbilityConfigDto? Find(this GuildWarConfigDto config, string key) => config.abilities?.GetValueOrDefault(key);
}
