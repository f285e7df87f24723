/*
 * Walks through every day of a three-year cycle of live events and collects the days on which one
 * listed module type shows up more than once.
 */
using Engine;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class LiveEventRunTests
{
    /// <summary>
    /// A multiple of seven days. 3 * 364 = 1092 is also 26 * 42, the first day count that both
    /// cycles divide.
    /// </summary>
    const int Year = 364;

    static readonly LiveEventModuleType[] _single =
    [
        LiveEventModuleType.HeroReleaseEvent, LiveEventModuleType.LinearHeroEvent, LiveEventModuleType.LegendaryHeroEvent, LiveEventModuleType.SeasonalEvent, LiveEventModuleType.CampaignEvent,
        LiveEventModuleType.MowEvent, LiveEventModuleType.SyncPvpEvent, LiveEventModuleType.BattlePassEventModule, LiveEventModuleType.Survival,
    ];

    /// <summary>After three years, what comes every six weeks and what comes every year fall on the same days again.</summary>
    [Fact]
    public void Each_screen_has_one_event_of_its_kind_on_any_day()
    {
        var content = GameContent.Load(Path.GetDirectoryName(ContentFolder.Of("game"))!).Server;
        // Grouping goes by module, not by run, so two modules of one type inside the same run
        // count as a clash too.
        var twice = Enumerable.Range(0, 3 * Year).SelectMany(day => LiveEventRun.GetVisible(content, LiveEventRun.FirstDay.AddDays(day + 0.5))
            .SelectMany(run => run.Family.modules.Select(module => (run.Name, Type: (string)module["type"]!))).Where(it => _single.Any(type => $"{type}" == it.Type))
            .GroupBy(it => it.Type).Where(it => it.Count() > 1).Select(it => $"day {day}: {string.Join(" and ", it.Select(one => one.Name))}"));
        Assert.Empty(twice);
    }
}
