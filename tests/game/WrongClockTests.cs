/*
 * Plays a real LocalPlayer on a clock that the test sets, throws the clock far off and back again,
 * and compares the live events before and after. Dispose must run after each case, since the
 * logger is shared by the whole process and the saves lie in a temporary folder of their own.
 */
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Tests;

public sealed class WrongClockTests : IDisposable
{
    private static readonly GameContent _content = GameContent.Load(Folders.Content);

    private readonly string _folder = Directory.CreateTempSubdirectory("kaln-clock").FullName;
    private readonly Logger? _former = QMLogger.GetLogger();

    public void Dispose()
    {
        // The logger is static, so without this later tests would go on writing into this case's
        // list.
        QMLogger.SetLogger(_former);
        Directory.Delete(_folder, true);
    }

    private sealed class Faults : List<string>, ILogAppender
    {
        public void Log(string message, string stackTrace, QMLogType type, string? category, string? topic)
        {
            if (type == QMLogType.Error) Add(message);
        }
    }

    /// <summary>Once it is right again, so is what runs, and nothing was said about it.</summary>
    [Theory, InlineData(-50_000), InlineData(40), InlineData(2_313_005)]
    public void TheClockMayBeSetByYearsWhileSomebodyPlays(int days)
    {
        // Gathers errors only, so warnings do not fail the test.
        Faults faults = [];
        Logger logger = new();
        logger.AddLogAppender(faults, "faults");
        QMLogger.SetLogger(logger);
        TestClock clock = new(new(2026, 12, 28, 12, 0, 0, DateTimeKind.Utc));
        LocalPlayer player = new(_content, _folder, new(Time: clock));
        var (events, guilds) = (player.Progression.LiveEventsProgression, player.Progression.guildProgression);
        MadeUpPlayer.WinBattles(player, 40);
        guilds.JoinGuild("lanternmarch", null);
        Play();
        Assert.True(guilds.HasGuildState());
        // A lone offer that has ended does not come again.
        var running = List().Where(it => it.components!.Count > 1).Select(it => it.liveEventId).ToList();
        Assert.NotEmpty(running);

        // From the end of 2026 these lead to 1890, to February 2027 and to the year 8359.
        clock.Now = clock.Now.AddDays(days);
        Play();
        // Progress is also written while the clock is wrong, so the way back has to cope with
        // those records.
        foreach (var seen in events.GetAllCurrentlyActiveLiveEvents()) events.MarkLiveEventAsSeen(seen.liveEventId);
        clock.Now = clock.Now.AddDays(-days);
        Play();
        // Events may have been added, but none that ran before may be gone.
        Assert.Empty(running.Except(List().Select(it => it.liveEventId)));
        Assert.DoesNotContain(List(), it => it.activeTimeSlot.start > clock.Now.AddDays(30));
        Assert.Empty(faults);

        List<LiveEventProgressionData> List() => events.GetAllCurrentlyVisibleLiveEventsWithModuleOfType<object>();

        void Play()
        {
            // Each call passes 200 seconds in steps of one, so three of them end ten minutes after
            // noon.
            for (var i = 0; i < 200; i++)
            {
                clock.Now = clock.Now.AddSeconds(1);
                player.Update();
            }
        }
    }
}
