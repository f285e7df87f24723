using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Tests;

/// <summary>Live events where there is no server.</summary>
public sealed class LiveEventCalendarTests : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("kaln-calendar").FullName;
    readonly GameContent _content = GameContent.Load(Folders.Content);

    public void Dispose() => Directory.Delete(_folder, true);

    /// <summary>Somebody who looks in every day for six weeks.</summary>
    [Fact, Trait("Category", "Slow")]
    public void EachEventIsAnnouncedBeginsAndEnds()
    {
        TestClock clock = new(new(2026, 12, 28, 12, 0, 0, DateTimeKind.Utc));
        Dictionary<string, HashSet<LiveEventState>> seen = [];
        for (int day = 0; day <= 42; day++, clock.Now = clock.Now.AddDays(1))
        {
            LocalPlayer player = new(_content, _folder, new(Time: clock));
            var running = player.Progression.LiveEventsProgression.FilterByCurrentlyVisibleLiveEvents(player.Data.liveEvents.liveEvents);
            foreach (var liveEvent in running)
            {
                string name = liveEvent.liveEventId.GetStringValue()!.Split('_')[0];
                (seen.TryGetValue(name, out var states) ? states : seen[name] = []).Add(liveEvent.GetState(clock));
                Assert.Equal(_content.Server.liveEvents[name].modules.Count + Math.Min(1, _content.Server.liveEvents[name].questGroups.Count), liveEvent.components!.Count);
            }
            // Each screen shows one event of its kind.
            Assert.Empty(running.SelectMany(it => it.components!).OfType<SeasonalEventModuleData>().Skip(1));
            Assert.Single(running, it => it.HasComponent<BattlePassEventModuleData>());
            player.Keep();
        }
        foreach (var (name, family) in _content.Server.liveEvents.Where(it => it.Value.firstDay != null))
        {
            List<LiveEventState> expected = [.. family.announcedDays > 0 ? [LiveEventState.Teaser] : Array.Empty<LiveEventState>(), LiveEventState.Active, .. family.days != null && family.daysToCollect > 0 ? [LiveEventState.Grace] : Array.Empty<LiveEventState>()];
            Assert.Equal(expected, seen[name].Order());
        }
    }
}
