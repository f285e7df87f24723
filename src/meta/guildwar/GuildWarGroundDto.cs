using KalnCore;

namespace KalnMeta;

/// <summary>The battlefields and rules of guild wars in games without a server.</summary>
public class GuildWarGroundDto
{
    public GuildWarConfigDto config = new();
    /// <summary>The types of the zones by rows; the row that attackers see first is in front.</summary>
    public List<List<WarZoneType>> frontline = [];
    /// <summary>The rewards by the guild's place.</summary>
    public List<GuildWarSeasonEndRewardConfigDto> endOfSeasonRewards = [];

    /// <summary>Makes a front line that no player has taken yet, with guards everywhere.</summary>
    /// <param name="side">The beginning of the zones' ids, which must differ from those of the other side.</param>
    public DefendingFrontlineDto CreateFrontline(string side, int battlefieldLevel, IUnitProgression units, IKalnLogger logger)
    {
        DefendingFrontlineDto created = new()
        {
            warZones =
            [
                .. frontline.Select((row, y) => row.Select((type, x) => new WarZoneDto
                {
                    zoneId = $"{side}{y}{x}", revealed = true, warZoneType = type, zonePart1 = CreatePart(type), zonePart2 = CreatePart(type), activeZoneBuffs = [],
                }).ToList()),
            ],
        };
        DefendingFrontlineResetter.ReapplyAllBuffsAndSetFullHp(created, FrontLineAffiliation.Friendly, config, logger);
        return created;

        ZonePartDto CreatePart(WarZoneType type)
        {
            if (config.battlefieldConfig.GetZoneConfig(type, battlefieldLevel) is not { npcUnitId: { } npcId } tier) return new() { warZoneSlots = [] };
            IUnitModel guard = units.GetUnitOfAnyKind(npcId);
            return new()
            {
                warZoneSlots = (tier.rarityCaps ?? []).ConvertAll(_ => new WarZoneSlotDto
                {
                    defendingUnits = [.. Enumerable.Range(0, DefendersOfSlot).Select(_ => new UnitModelWithHealth(guard, guard.GetStats().Health, isNpc: true).ToDefendingUnitDto())],
                }),
            };
        }
    }

    public const int DefendersOfSlot = 5;
}
