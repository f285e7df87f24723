using System.Diagnostics.CodeAnalysis;
using KalnBattle;

namespace KalnMeta;

// Zones are searched row by row. Whatever is missing is searched without a result.

public static class GuildWarsDtoExtensions
{
    /// <summary>A front line without zones is, an unknown one is not.</summary>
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

    /// <param name="countDeadUnits">Counts them as if they stood.</param>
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
            // A machine stands as long as somebody is there to serve it.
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

    /// <summary>Of those that live.</summary>
    public static int GetTotalPower(this List<UnitModelWithHealth> units) => units.Sum(unit => unit.RemainingHealth > 0 ? unit.Power : 0);
}

public static class WarZoneDtoExtensions
{
    /// <summary>Nobody can defeat what they have not seen.</summary>
    public static bool IsDefeated(this WarZoneDto zone) =>
        zone is { revealed: true, zonePart1: { } first, zonePart2: { } second } && first.IsDefeated() && second.IsDefeated();

    /// <returns>None for a slot that is not there.</returns>
    /// <exception cref="ArgumentException">A zone has two parts.</exception>
    public static WarZoneSlotDto? GetWarZoneSlot(this WarZoneDto zone, int zonePartIndex, int slotIndex) => zonePartIndex is 0 or 1
        ? zone.GetWarZonePart(zonePartIndex).GetWarZoneSlot(slotIndex)
        : throw new ArgumentException($"Zone part should be 0 or 1, currently: {zonePartIndex}");

    public static ZonePartDto? GetWarZonePart(this WarZoneDto zone, int partIndex) => partIndex == 0 ? zone.zonePart1 : zone.zonePart2;

    /// <summary>Those that are known.</summary>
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
    /// <summary>Machines of war do not defend alone.</summary>
    public static bool IsDefeated(this WarZoneSlotDto slot) => slot.defendingUnits?.TrueForAll(unit => unit.IsDefeated()) != false;
    public static bool IsAlive(this WarZoneSlotDto slot) => !slot.IsDefeated();
    public static void IncreaseAttemptDebuffCounter(this WarZoneSlotDto slot) => slot.attemptDebuff++;

    /// <summary>The machine of war stays as it is.</summary>
    public static void SetFullHp(this WarZoneSlotDto? slot)
    {
        foreach (DefendingUnitDto unit in slot?.defendingUnits ?? []) unit.remainingHp = unit.maxHp;
    }

    /// <param name="totalPower">Of those that live.</param>
    public static List<UnitModelWithHealth> GetLineUpModels(this WarZoneSlotDto slot, IUnitProgression unitProgression, out int totalPower)
    {
        List<UnitModelWithHealth> units = (slot.defendingUnits ?? []).ConvertAll(unit => unit.CreateUnitModelWithHealth(unitProgression));
        totalPower = units.GetTotalPower();
        return units;
    }

    /// <param name="totalPower">Whatever its health.</param>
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

    /// <summary>The level decides the tier of each type of zone.</summary>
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
    /// <summary>An ability can differ by the rarity of whoever it strengthens.</summary>
    public static Dictionary<Rarity, AbilityConfiguration> GetBuffAbilityConfig(this GuildWarConfigDto config, string? abilityId) =>
        Enum.GetValues<Rarity>().ToDictionary(rarity => rarity, rarity => (config.Find($"{abilityId}_{rarity}") ?? config.Find(abilityId ?? "") ?? new()).ToAbilityConfiguration());

    private static AbilityConfigDto? Find(this GuildWarConfigDto config, string key) => config.abilities?.GetValueOrDefault(key);
}
