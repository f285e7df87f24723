/*
 * Covers the defending frontline of a guild war: finding and swapping zones and players, health
 * buffs, resets, power, scores and reading activity log entries. Many tests build a fresh grid of
 * five rows by three columns with Frontline, let static helpers change its DTOs in place, and
 * compare zone ids, unit health or the last log line. Buff and score tests share _config, so their
 * expected numbers follow from its values. When a zone falls, its buffs are removed first and the
 * health of a zone that lost one is recalculated after that.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta.Tests;

public class GuildWarFrontlineTests
{
    private readonly TestLog _log = new();
    /// <summary>
    /// An entry without maxUnitsLost admits no losses, which is why 40 is out of reach once a unit
    /// is lost. Two buffs share one ability so that they can stack, and the hpPct list holds the
    /// percentage for one, two and three stacks.
    /// </summary>
    private readonly GuildWarConfigDto _config = new()
    {
        scoreFromUnitKilled = 10,
        scoreForLineupEliminated = [new() { maxAttempts = 1, maxUnitsLost = 5, score = 50 }, new() { maxAttempts = 3, score = 40 }, new() { maxAttempts = 3, maxUnitsLost = 2, score = 30 }],
        zoneTypeConfigs = new()
        {
            [new("tower")] = new() { visualId = "Tower", buffId = "near" }, [new("camp")] = new() { visualId = "Camp", buffId = "all" },
            [new("field")] = new() { visualId = "Field" }, [new("odd")] = new() { visualId = "Odd", buffId = "wrong" },
        },
        buffs = new()
        {
            ["near"] = new() { abilityId = "EnvDefenderHealthBuff", scope = WarZoneBuffScope.Regional },
            ["all"] = new() { abilityId = "EnvDefenderHealthBuff", scope = WarZoneBuffScope.Global },
            ["wrong"] = new() { abilityId = "1232", scope = WarZoneBuffScope.Local },
        },
        abilities = new() { ["EnvDefenderHealthBuff"] = new() { variables = new() { ["hpPct"] = ["10", "20", "30"] } } },
    };

    /// <summary>
    /// Makes one unit per number, with that remaining health out of 1000 and a power of 100. A 0
    /// makes a fallen unit.
    /// </summary>
    private static WarZoneSlotDto Slot(params int[] healths) => new()
    {
        defendingUnits = [.. healths.Select(health => new DefendingUnitDto { unitInfo = new() { id = "u", stats = new() { health = 1000 } }, maxHp = 1000, remainingHp = health, power = 100 })],
    };

    /// <summary>Zones "row.column" of type field.</summary>
    private static DefendingFrontlineDto Frontline() => new()
    {
        warZones =
        [
            .. Enumerable.Range(0, 5).Select(y => Enumerable.Range(0, 3).Select(x => new WarZoneDto
            {
                zoneId = $"{y}.{x}", revealed = true, warZoneType = new("field"), zonePart1 = new() { occupiedByUserId = $"{y}{x}a", warZoneSlots = [Slot(600, 0)] },
                zonePart2 = new() { occupiedByUserId = $"{y}{x}b", warZoneSlots = [] }, activeZoneBuffs = [],
            }).ToList()),
        ],
    };

    private static string Ids(IEnumerable<WarZoneDto> zones) => string.Join(" ", zones.Select(zone => zone.zoneId));

    [Fact]
    public void ZonesAreFoundByPlaceAndByWhoHoldsThem()
    {
        DefendingFrontlineDto frontline = Frontline();
        // Index 7 is row 2, column 1, as 7 = 2 * 3 + 1. Index 15 would be row 5, one past the
        // last, and gives null with a warning.
        Assert.Equal("2.1", WarZoneFetcher.GetWarzoneByViewIndex(frontline, 7, _log)!.zoneId);
        Assert.Null(WarZoneFetcher.GetWarzoneByViewIndex(frontline, 15, _log));
        Assert.Equal("Warning y out of bounds when fetching warzone by index: 15", _log.Lines[^1]);
        // The part index counts from 0, so the holder of zonePart2 is at 1. The flat index is 1 *
        // 3 + 2 = 5.
        var (zone, part, flat) = WarZoneFetcher.GetWarZoneByUserId(frontline, "12b", _log)!.Value;
        Assert.Equal(("1.2", 1, 5), (zone.zoneId, part, flat));
        // The zone itself comes first, then left, right, the row before and the row after.
        Assert.Equal("2.1 2.0 2.2 1.1 3.1", Ids(WarZoneFetcher.GetRevealedRegionalZones(frontline, "2.1", _log)));
        // Hidden zones drop out of both searches: their holder is not found, and 0.0 is missing
        // from its own region.
        zone.revealed = frontline.warZones![0][0].revealed = false;
        Assert.Null(WarZoneFetcher.GetWarZoneByUserId(frontline, "12b", _log));
        Assert.Equal("0.1 1.0", Ids(WarZoneFetcher.GetRevealedRegionalZones(frontline, "0.0", _log)));
        Assert.Throws<ArgumentException>(() => frontline.GetWarZoneSlot("0.1", 2, 0));
    }

    [Fact]
    public void SwapsMoveWholeZonesAndKeepParts()
    {
        DefendingFrontlineDto frontline = Frontline();
        WarZoneSwapper.SwapWarZones(frontline, "0.0", "4.2", _log);
        Assert.Equal(("4.2", "0.0"), (frontline.warZones![0][0].zoneId, frontline.warZones[4][2].zoneId));
        // An unknown id only logs which of the two places was not found.
        WarZoneSwapper.SwapWarZones(frontline, "0.0", "none", _log);
        Assert.EndsWith("xyForZone1 hasValue: True, xyForZone2 hasValue: False", _log.Lines[^1]);

        ZonePartDto held = frontline.GetWarZone("1.0")!.zonePart1!;
        // The part object that was held is emptied in place, and a lookup by user then finds the
        // player at the new part.
        Assert.Equal((null, "10a"), GuildWarPlayerSwapper.SwapPlayers(frontline, "1.0", 0, new(), "2.0", 1, new() { occupiedByUserId = "10a" }, _log));
        Assert.False(held.IsOccupied());
        Assert.Same(frontline.GetWarZone("2.0")!.zonePart2, frontline.GetWarZonePartByUserId("10a"));
        // With one zone missing the swap returns two nulls and the existing part keeps its player.
        Assert.Equal((null, null), GuildWarPlayerSwapper.SwapPlayers(frontline, "1.1", 0, new(), "none", 1, new() { occupiedByUserId = "11a" }, _log));
        Assert.True(frontline.GetWarZone("1.1")!.zonePart1!.IsOccupied());
    }

    [Fact]
    public void BuffsOfHealthStackAndGoWithTheirZone()
    {
        DefendingFrontlineDto frontline = Frontline();
        (frontline.GetWarZone("0.1")!.warZoneType, frontline.GetWarZone("4.0")!.warZoneType) = (new("tower"), new("camp"));
        // The tower reaches only its neighbours and the camp reaches the whole frontline, so zone
        // 1.1 gets both.
        DefendingFrontlineResetter.ReapplyAllBuffsAndSetFullHp(frontline, FrontLineAffiliation.Friendly, _config, _log);
        WarZoneDto neighbour = frontline.GetWarZone("1.1")!;
        WarZoneBuffData buff = Assert.Single(GuildWarBuffFetcher.GetActiveBuffs(_config, neighbour, frontline, _log));
        // Buffs with the same ability merge into one entry that counts its stacks and lists each
        // source.
        Assert.Equal((2, "Tower Camp"), (buff.buffAmount, string.Join(" ", buff.sourceVisualIds)));
        DefendingUnitDto unit = neighbour.zonePart1!.warZoneSlots![0].defendingUnits![0];
        // Two stacks mean 20 percent, so 1000 becomes 1200, and the reset also fills the remaining
        // health.
        Assert.Equal((1200, 1200), (unit.maxHp, unit.remainingHp));

        unit.remainingHp = 700;
        // Returns the zones that lost the buff, the destroyed one first. The camp at 4.0 still
        // stands, so zone 1.1 keeps one stack.
        List<WarZoneDto> weaker = GuildWarZoneBuffRemover.RemoveBuffsBecauseZoneWasDestroyed(_config, frontline, "0.1", _log);
        Assert.Equal("0.1 0.0 0.2 1.1", Ids(weaker));
        GuildWarHealthBuffCalculator.ApplyHealthBuffToZone(frontline, neighbour, _config, _log, ignoreDefeatedSlots: true);
        // One stack gives a maximum of 1100. The remaining 700 fits below it and is not reduced.
        Assert.Equal((1100, 700), (unit.maxHp, unit.remainingHp));
        // Who was weakened or has fallen does not gain by the next zone that falls.
        DefendingUnitDto fallen = neighbour.zonePart1.warZoneSlots[0].defendingUnits![1];
        (unit.maxHp, unit.remainingHp, fallen.maxHp, fallen.remainingHp) = (880, 500, 880, 0);
        GuildWarHealthBuffCalculator.ApplyHealthBuffToZone(frontline, neighbour, _config, _log, ignoreDefeatedSlots: true);
        // The buff would allow 1100, but a maximum of 880 is not raised, and the fallen unit stays
        // at 0.
        Assert.Equal((880, 500, 880, 0), (unit.maxHp, unit.remainingHp, fallen.maxHp, fallen.remainingHp));
        // For a unit not yet buffed, the gain of 100 is added to both values: 600 of 1000 becomes
        // 700 of 1100.
        Assert.Equal((700, 1100), GuildWarHealthBuffCalculator.GetUnitHealth(1000, 1000, 600, _config, neighbour, frontline, _log));

        // .NET's enum parsing accepts a number as text, so "1232" has to be refused explicitly.
        // The result is null and an error in the log.
        Assert.Null(GuildWarBuffFetcher.GetSourceBuff(_config, new("odd"), _log));
        Assert.Equal("Error Failed to parse 1232 to enumValue in TriggeredAbilityType", _log.Lines[^1]);
    }

    [Fact]
    public void AnEnemyWhoFellCompletelyHidesTheRowsBehind()
    {
        DefendingFrontlineDto frontline = Frontline();
        frontline.GetWarZone("4.0")!.warZoneType = new("camp");
        WarZoneSlotDto slot = frontline.GetWarZoneSlot("0.0", 0, 0)!;
        (slot.defeatedByUserId, slot.attemptDebuff, slot.defendingUnits![0].maxHp) = ("me", 2, 800);
        // All zones start out revealed, and the reset for an enemy leaves only the front row
        // visible. It also clears the defeat and the debuff, and brings even the fallen unit back
        // to full health.
        DefendingFrontlineResetter.ResetDefendingFrontline(frontline, FrontLineAffiliation.Enemy, _config, _log);
        Assert.Equal("0.0 0.1 0.2", Ids(WarZoneFetcher.GetAllRevealedZones(frontline)));
        Assert.Equal((null, 0), (slot.defeatedByUserId, slot.attemptDebuff));
        // The camp in the last row still adds its 10 percent although it is now hidden. Its source
        // therefore reads "unknown" and its part is stripped to null.
        Assert.All(slot.defendingUnits, unit => Assert.Equal((1100, 1100), (unit.maxHp, unit.remainingHp)));
        Assert.Equal(["unknown"], GuildWarBuffFetcher.GetActiveBuffs(_config, frontline.GetWarZone("0.0"), frontline, _log)[0].sourceVisualIds);
        Assert.Null(frontline.GetWarZone("4.0")!.zonePart1);
    }

    [Fact]
    public void PowerCountsAMachineWhileSomebodyServesIt()
    {
        WarZoneSlotDto slot = Slot(600, 0);
        slot.defendingMachineOfWar = new() { unitInfo = new() { id = "m" }, power = 50 };
        DefendingFrontlineDto frontline = new() { warZones = [[new() { zonePart1 = new() { warZoneSlots = [slot] } }]] };
        // Hands back its second argument unchanged.
        IUnitProgression units = Fake<IUnitProgression>.New().On(nameof(IUnitProgression.InitStaticStats), arguments => arguments[1]).Object;
        (int, int) Power(bool countDeadUnits) => frontline.GetFrontlinePower(units, countDeadUnits) is var power ? (power.current, power.total) : default;
        // The living unit gives its full 100 despite having 600 of 1000 health, and the machine
        // adds 50. The total counts the fallen unit too.
        Assert.Equal((150, 250), Power(countDeadUnits: false));
        slot.defendingUnits![0].remainingHp = 0;
        // With no living unit left, the machine's 50 no longer counts towards the current power.
        Assert.Equal((0, 250), Power(countDeadUnits: false));
        Assert.Equal((250, 250), Power(countDeadUnits: true));
        IUnitModel hero = Placeholder.Of<IUnitModel>();
        List<UnitModelWithHealth> lineup = [new(hero, 10, 1, power: 30, isNpc: false), new(hero, 10, 0, power: 40, isNpc: false)];
        // The unit at 1 health counts with its full 30, the one at 0 not at all.
        Assert.Equal(30, lineup.GetTotalPower());
    }

    /// <summary>
    /// The slot has two units at the given health and one fallen. In the first row 50 for the
    /// lineup and 2 * 10 for standing units are left, while the total of 80 counts all three units.
    /// Once everybody has fallen nothing is left, and the total goes by the attempt made instead of
    /// the next one, so attempt 1 still earns 50.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 600, 50, 20, 80)]
    [InlineData(1, 0, 600, 40, 20, 70)] // the next attempt counts, too
    [InlineData(2, 1, 600, 30, 20, 60)]
    [InlineData(2, 2, 600, 30, 20, 60)]
    [InlineData(3, 0, 600, 0, 20, 30)]
    [InlineData(2, 3, 600, 0, 20, 30)] // too many losses for any score
    [InlineData(1, 0, 0, 0, 0, 80)] // fell at the first attempt
    public void LineupsAreWorthWhatStillStands(int attempts, int unitsLost, int health, int lineup, int units, int total)
    {
        WarZoneSlotDto slot = Slot(health, health, 0);
        (slot.attemptNumber, slot.unitsLost) = (attempts, unitsLost);
        Assert.Equal(new(lineup, units, total, health > 0 ? 2 : 0), GuildWarsScoreCalculator.GetScoreLeftForWarZoneSlot(slot, _config));
    }

    [Fact]
    public void TheAverageScoreDoesWithoutScoresOfZones()
    {
        // scorePerZoneType is not set here and must be tolerated.
        Assert.Equal(100, GuildWarsScoreCalculator.CalculateAverageScorePerBattle(_config));
        _config.scorePerZoneType = new() { [new("a")] = 100, [new("b")] = 300, [new("c")] = 200 };
        // Zone scores with a mean of 200 raise the result by only 10, so they enter as a fraction
        // and not in full.
        Assert.Equal(110, GuildWarsScoreCalculator.CalculateAverageScorePerBattle(_config));
    }

    [Fact]
    public void ActivityEntriesAreReadByTheirType()
    {
        var entries = Json.DeserializeObject<List<AGuildWarActivityLogEntryDto>>(
            """[{ "type": "battleFinished", "score": 120, "defender": { "units": [{ "unitId": "u", "remainingHPAfter": 0 }, { "unitId": "v" }] } }, { "type": "BattleFinished", "userId": "x" }, { "type": "markTarget", "targetId": "arrowOfALaterVersion" }]""", "log")!;
        // The type is matched by exact case, so "BattleFinished" becomes an unknown entry that
        // keeps its type and user. An unknown target becomes none, so one newer value does not
        // spoil the whole list.
        var battle = Assert.IsType<BattleFinishedGuildWarActivityLogEntryDto>(entries[0]);
        // Unit v has no remainingHPAfter and counts as fallen, like the unit at 0.
        Assert.Equal((120, true), (battle.score, battle.defender!.IsLineupDefeated()));
        Assert.Equal(("BattleFinished", "x"), (Assert.IsType<UnknownAGuildWarActivityLogEntryDto>(entries[1]).type, entries[1].userId));
        Assert.Equal(GuildWarTargetId.none, Assert.IsType<MarkTargetGuildWarActivityLogEntryDto>(entries[2]).targetId);

        // The entry takes its id from requestId, createdOn from timestamp and the user from
        // sourceUser. Fields the event leaves out show as 0.
        var wipeout = new EventDto { requestId = "r", timestamp = 5, sourceUser = new() { userId = "y" } }.CreateActivityLogEntryDto<WipeoutGuildWarActivityLogEntryDto>();
        Assert.Equal("id: r, type: wipeout, userId: y, teamIndex: 0, createdOn: 5, totalAttempts: 0", $"{wipeout}");
    }
}
