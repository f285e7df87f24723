using KalnCore;

namespace KalnMeta;

/// <summary>Where guild wars are fought, and by which rules, when no server tells.</summary>
public class GuildWarGroundDto
{
    public GuildWarConfigDto config = new();
    /// <summary>The kinds of its zones by rows, those that attackers see first in front.</summary>
    public List<List<WarZoneType>> frontline = [];
    /// <summary>By the place of the guild.</summary>
    public List<GuildWarSeasonEndRewardConfigDto> endOfSeasonRewards = [];

    /// <summary>A front line that nobody has taken yet: guards stand everywhere.</summary>
    /// <param name="side">Begins the ids of its zones, which must differ from those of the other side.</param>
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
