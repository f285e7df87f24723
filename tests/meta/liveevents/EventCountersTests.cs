/*
 * Checks how the trackers of a live event turn battles and raids into points, and how summoning
 * portal events are read from their modules. Add puts an event into the shared saved data that is
 * active from day 0 to day 2 and visible until day 3. The progressions read that data and ask the
 * fake clock, which returns _now, so a test moves time by setting the field. Points gather in the
 * trackers until they are claimed, and a claim reports each change along with the running total.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta.Tests;

public class EventCountersTests
{
    private readonly TestLog _log = new();
    private readonly UserProgressionData _data = new();
    private readonly LiveEventsProgression _events;
    private readonly Fake<IFeatureUnlocker> _unlocker = Fake<IFeatureUnlocker>.New().On(nameof(IFeatureUnlocker.HasUnlockedHomeScreenEvents), _ => true);
    private readonly Fake<IGameConfigUpdatedEvents> _config = Fake<IGameConfigUpdatedEvents>.New();
    private readonly HomeScreenEventModuleData _points = new();
    /// <summary>
    /// Day 1 lies inside the active time of each event from Add. Day 2.5 lies after it but still
    /// within the visible time.
    /// </summary>
    private DateTime _now = Day(1);

    public EventCountersTests()
    {
        // The lambda reads the field at each call, so a later change of _now reaches progressions
        // that are already built.
        var time = Fake<ITimeSource>.New().On(nameof(ITimeSource.GetServerTimeUtcAsDateTime), _ => _now);
        _events = new(_data.liveEvents, Placeholder.Of<IUserProgressionSave>(), time.Object, Placeholder.Of<IGameEventService>(), _log, null);
        Portals = new(_events, _config.Object, _data, time.Object, _log, _unlocker.Object);
    }

    private SummoningPortalEventProgression Portals { get; }

    private static DateTime Day(double day) => new DateTime(2026, 1, 1, 0, 0, 0, DateTimeKind.Utc).AddDays(day);

    private void Add(string id, params LiveEventProgressionDataModule[] modules) => _data.liveEvents.liveEvents.Add(
        new() { liveEventId = new(id), activeTimeSlot = new(Day(0), Day(2)), visibleUntil = Day(3), components = [.. modules] });

    [Fact]
    public void TrackersGivePointsWhileTheirEventIsActive()
    {
        List<UnitTrait> big = [UnitTrait.Hulking];
        Add("e", _points, new TrackerEventModuleData
        {
            trackers =
            [
                new TrackerConfig_Unknown(),
                new TrackerConfig_KillUnits { type = TrackerType.killUnits, points = 2, unitId = "a", gameModeRestrictions = new() { allowed = [GameMode.Campaign] } },
                new TrackerConfig_KillUnits { type = TrackerType.killUnits, points = 10, traitRestrictions = new() { allowed = big } },
                new TrackerConfig_RaidBattles { type = TrackerType.raidBattles, points = 100 },
                new TrackerConfig_RaidBattles { type = TrackerType.raidBattles, points = 1000, pointsBasedOnEnemiesInBattle = true, traitRestrictions = new() { disallowed = big } },
            ],
        });
        // "b" is Hulking, "a" has no traits, and "x" has no properties at all, which the trackers
        // must get past without failing.
        var units = Fake<IUnitProgression>.New().On(
            nameof(IUnitProgression.GetPropertiesForUnit), arguments => arguments[0] is "x" ? (UnitProperties?)null : new UnitProperties { Traits = arguments[0] is "b" ? big : [] })
            .On(nameof(IUnitProgression.GetQuestUnitId), arguments => arguments[0]);
        var battle = Fake<IBattleStatisticQuery>.New().On(nameof(IBattleStatisticQuery.GetIdsOfDefeatedUnits), _ => new List<string> { "a:1", "a:2", "b:1", "x:1" });
        TrackerProgression trackers = new(_events, [new LiveEventTrackerSource(_events, _unlocker.Object, _log)], _data, _config.Object, _log);
        trackers.Init(units.Object);
        _data.PostSyncFromPlayerState();
        // The tracker of unknown type is reported once, and the four others beside it still work.
        Assert.StartsWith("Error Unknown type: unknown", _log.Lines.Single(line => line.StartsWith("Error")));

        trackers.BattleEnded(GameMode.Campaign, BattleOutcome.Fail, false, battle.Object);
        // The battle was lost, but kills count all the same. The two "a" give 2 * 2 = 4 in the
        // campaign, and the one Hulking unit gives 10, so the total runs from 4 to 14.
        Assert.Equal([("killUnits", 4, 4), ("killUnits", 10, 14)], Claim());
        Assert.Empty(Claim());
        trackers.BattleEnded(GameMode.PvP, BattleOutcome.Win, false, battle.Object);
        trackers.LocationRaided(GameMode.Campaign, 0, ["a:1", "a:1", "b:1", "x:1"], false);
        // In PvP the tracker restricted to the campaign stays silent, so the battle adds just 10.
        // The raid gives a flat 100, and 1000 for each of two counted enemies, with the Hulking
        // "b:1" left out. It adds nothing to the kill trackers.
        Assert.Equal([("killUnits", 10, 24), ("raidBattles", 100, 124), ("raidBattles", 2000, 2124)], Claim());

        _unlocker.On(nameof(IFeatureUnlocker.HasUnlockedHomeScreenEvents), _ => false);
        // A raid with no enemies would still earn the flat 100, so the unchanged total shows that
        // a locked feature blocks points. The raid on day 2.5 shows the same for an event that is
        // over.
        trackers.LocationRaided(GameMode.Campaign, 0, [], false);
        _unlocker.On(nameof(IFeatureUnlocker.HasUnlockedHomeScreenEvents), _ => true);
        _now = Day(2.5);
        trackers.LocationRaided(GameMode.Campaign, 0, [], false);
        Assert.Equal((0, 2124), (Claim().Count, _points.points));

        List<(string?, int, int)> Claim() => trackers.ClaimTrackerChanges().ConvertAll(change => (change.trackerType, change.points, change.totalPoints));
    }

    [Fact]
    public void AnEventPortalNeedsOneForEachNumberOfSummons()
    {
        Add("good", new SummoningPortalEventModuleDataDto { summoningPortalIds = ["one", "ten"], config = new() { TitleLocaKey = "t" }, featuredLiveEventData = new() { unitId = "u" } });
        // One portal id is too few: the lookup of its model gives null. Of this lookup and that of
        // an event that does not exist, one leaves a log line.
        Add("bad", new SummoningPortalEventModuleDataDto { summoningPortalIds = ["one"] });
        SummoningPortalEventConfigModel model = Portals.GetPortalConfigModel(new("good"))!;
        Assert.Equal(["one", "ten", "t", "u"], [.. model.GetPortalIds(), model.nameKey!, model.featuredLiveEvent!.unitId!]);
        Assert.Empty(_log.Lines);
        Assert.Equal((null, null), (Portals.GetPortalConfigModel(new("bad")), Portals.GetPortalConfigModel(new("none"))));
        Assert.Single(_log.Lines);
        // The event with the unusable portal module is still counted as visible, so a count of 2
        // does not promise two usable models.
        Assert.Equal((2, true, true, false), (
            Portals.GetVisibleSummoningPortalEvents().Count, Portals.HasAnyActivePortalEvent(), Portals.HasUnlockedSummoningPortalEvent(new("good")),
            Portals.HasUnlockedSummoningPortalEvent(new("none"))));
        _now = Day(2.5);
        Assert.Equal((2, false), (Portals.GetVisibleSummoningPortalEvents().Count, Portals.HasAnyActivePortalEvent()));
    }
}
