using System.Diagnostics.CodeAnalysis;
using KalnCore;

namespace KalnMeta;

/// <summary>Finds zones of a front line. It has 5 rows of 3; row 0 is the one that attackers see first.</summary>
public static class WarZoneFetcher
{
    private const int Columns = 3, Rows = 5;

    /// <returns>Column and row of the zone.</returns>
    public static (int X, int Y)? GetXYByWarZoneId(DefendingFrontlineDto? frontline, string? warZoneId, IKalnLogger logger)
    {
        if (!HasRows(frontline, $"getting warZone coordinates by id: {warZoneId}", logger, "warZones is when ")) return null;
        for (int y = 0; y < frontline.warZones!.Count; y++)
        {
            int x = frontline.warZones[y].FindIndex(zone => zone.zoneId == warZoneId);
            if (x >= 0) return (x, y);
        }
        return null;
    }

    public static BattlefieldZoneTierConfigDto? GetZoneConfig(GuildWarBattlefieldConfigDto? battlefieldConfig, WarZoneType zoneType, int battlefieldLevel, IKalnLogger logger)
    {
        if (battlefieldConfig != null) return battlefieldConfig.GetZoneConfig(zoneType, battlefieldLevel);
        Warn(logger, $"defendingFrontlineDto is NULL when getting zone config for zoneType: {zoneType.GetStringValue()}, battlefieldLevel{battlefieldLevel}");
        return null;
    }

    /// <param name="viewIndex">The place on a front line without gaps.</param>
    public static WarZoneDto? GetWarzoneByViewIndex(DefendingFrontlineDto? frontline, int viewIndex, IKalnLogger logger)
    {
        if (!HasRows(frontline, $"fetching warzone by index: {viewIndex}", logger)) return null;
        var (y, x) = FlatIndexToDualIndex(viewIndex);
        bool hasRow = y < frontline.warZones!.Count;
        if (hasRow && x < frontline.warZones[y].Count) return frontline.warZones[y][x];
        Warn(logger, $"{(hasRow ? 'x' : 'y')} out of bounds when fetching warzone by index: {viewIndex}");
        return null;
    }

    public static (int Row, int Column) FlatIndexToDualIndex(int flatIndex) => (flatIndex / Columns, flatIndex % Columns);

    /// <summary>Finds the zone that a player defends. Only revealed zones are searched, but hidden ones count for the index.</summary>
    public static (WarZoneDto WarZone, int PartIndex, int FlatIndex)? GetWarZoneByUserId(DefendingFrontlineDto? frontline, string? userId, IKalnLogger logger)
    {
        if (!HasRows(frontline, $"fetching warzone by userId: {userId}", logger) || userId == null) return null;
        int flatIndex = 0;
        foreach (WarZoneDto zone in frontline.GetAllWarZones())
        {
            if (zone.revealed && zone.zonePart1?.occupiedByUserId == userId) return (zone, 0, flatIndex);
            if (zone.revealed && zone.zonePart2?.occupiedByUserId == userId) return (zone, 1, flatIndex);
            flatIndex++;
        }
        return null;
    }

    /// <summary>The zones that a zone's buff reaches.</summary>
    public static List<WarZoneDto> GetRevealedZonesByScopeToOtherZone(DefendingFrontlineDto? frontline, string? warZoneId, WarZoneBuffScope scope, IKalnLogger logger) =>
        frontline == null ? [] : scope switch
        {
            WarZoneBuffScope.Local => frontline.GetWarZone(warZoneId) is { revealed: true } zone ? [zone] : [],
            WarZoneBuffScope.Regional => GetRevealedRegionalZones(frontline, warZoneId, logger),
            WarZoneBuffScope.Global => GetAllRevealedZones(frontline),
            _ => [],
        };

    /// <summary>The zone itself and its neighbours on all four sides.</summary>
    public static List<WarZoneDto> GetRevealedRegionalZones(DefendingFrontlineDto? frontline, string? warZoneId, IKalnLogger logger)
    {
        if (GetXYByWarZoneId(frontline, warZoneId, logger) is not var (x, y)) return [];
        (int X, int Y)[] places = [(x, y), (x - 1, y), (x + 1, y), (x, y - 1), (x, y + 1)];
        return
        [
            .. places.Where(place => place.X is >= 0 and < Columns && place.Y is >= 0 and < Rows)
                .Select(place => frontline!.warZones!.ElementAtOrDefault(place.Y)?.ElementAtOrDefault(place.X)).OfType<WarZoneDto>().Where(zone => zone.revealed),
        ];
    }

    public static List<WarZoneDto> GetAllRevealedZones(DefendingFrontlineDto frontline) => [.. frontline.GetAllWarZones().Where(zone => zone.revealed)];

    /// <param name="doing">What the caller is doing, for the message when there are no rows.</param>
    internal static bool HasRows([NotNullWhen(true)] DefendingFrontlineDto? frontline, string doing, IKalnLogger logger, string noRows = "warZones is NULL when ")
    {
        if (frontline?.warZones != null) return true;
        Warn(logger, (frontline == null ? "defendingFrontlineDto is NULL when " : noRows) + doing);
        return false;
    }

    internal static void Warn(IKalnLogger logger, string message) => logger.Log(message, LogTopic.GuildWars, LogLevel.Warning);
}

public static class WarZoneSwapper
{
    /// <summary>Exchanges two zones with everything in them. Buffs depend on the place; the caller computes them again.</summary>
    public static void SwapWarZones(DefendingFrontlineDto? frontline, string? warZoneId1, string? warZoneId2, IKalnLogger logger)
    {
        if (!WarZoneFetcher.HasRows(frontline, $"swapping warzones: {warZoneId1}, {warZoneId2}", logger)) return;
        var (first, second) = (WarZoneFetcher.GetXYByWarZoneId(frontline, warZoneId1, logger), WarZoneFetcher.GetXYByWarZoneId(frontline, warZoneId2, logger));
        if (first is var (x1, y1) && second is var (x2, y2))
        {
            var rows = frontline.warZones!;
            (rows[y1][x1], rows[y2][x2]) = (rows[y2][x2], rows[y1][x1]);
            return;
        }
        WarZoneFetcher.Warn(
            logger, $"Failed getting coordinates for either warzoneId: xyForZone1 hasValue: {first.HasValue}, xyForZone2 hasValue: {second.HasValue}");
    }
}

public static class GuildWarPlayerSwapper
{
    /// <summary>Exchanges the defenders of two parts. The objects of the parts stay and take over the contents, because other code refers to them.</summary>
    /// <returns>The players who hold the parts now.</returns>
    public static (string? UserId1, string? UserId2) SwapPlayers(
        DefendingFrontlineDto? frontline, string? warZoneId1, int zonePartIndex1, ZonePartDto newPart1, string? warZoneId2, int zonePartIndex2, ZonePartDto newPart2,
        IKalnLogger logger)
    {
        string doing = $"swapping players: {warZoneId1}, {warZoneId2}";
        if (!WarZoneFetcher.HasRows(frontline, doing, logger)) return default;
        if (frontline.GetWarZone(warZoneId1)?.GetWarZonePart(zonePartIndex1) is not { } part1 || frontline.GetWarZone(warZoneId2)?.GetWarZonePart(zonePartIndex2) is not { } part2)
        {
            WarZoneFetcher.Warn(logger, $"There is no such zone part when {doing}");
            return default;
        }
        (part1.occupiedByUserId, part1.warZoneSlots) = (newPart1.occupiedByUserId, newPart1.warZoneSlots);
        (part2.occupiedByUserId, part2.warZoneSlots) = (newPart2.occupiedByUserId, newPart2.warZoneSlots);
        return (newPart1.occupiedByUserId, newPart2.occupiedByUserId);
    }
}
