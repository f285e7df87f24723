using Engine;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class LiveEventRunTests
{
    private const int Year = 364;

    /// <summary>The calendar repeats after 52 weeks, and no sooner: each week has something of its own, and no season, legend, road or new hero comes twice.</summary>
    [Fact]
    public void AYearHasSomethingNewEveryWeek()
    {
        var content = GameContent.Load(Path.GetDirectoryName(ContentFolder.Of("game"))!);
        var rare = content.Server.liveEvents.Where(it => it.Value is { firstDay: not null, everyDays: > 28 }).ToList();
        Assert.All(rare, it => Assert.Equal(0, Year % it.Value.everyDays));
        var starts = rare.SelectMany(it => Enumerable.Range(0, Year / it.Value.everyDays).Select(i => (it.Value.firstDay!.Value + i * it.Value.everyDays) / 7 % 52)).ToHashSet();
        Assert.Empty(Enumerable.Range(0, 52).Except(starts));
        foreach (var (type, field) in new[] { ("SeasonalEvent", "theme"), ("SeasonalEvent", "resourceId"), ("LegendaryHeroEvent", "unlockableHero.heroId"), ("LinearHeroEvent", "liveEventConfigId"),
            ("HeroReleaseEvent", "unlockableHero.heroId") })
        {
            var modules = rare.SelectMany(it => it.Value.modules.Where(module => (string?)module["type"] == type).Select(module => (it.Value.everyDays, What: (string?)module.SelectToken(field)))).ToList();
            Assert.All(modules, it => Assert.Equal(Year, it.everyDays));
            Assert.Distinct(modules.Select(it => it.What));
        }
    }

    /// <summary>Nobody could do anything for a quest that comes when all is over.</summary>
    [Theory, InlineData(-1, true), InlineData(0, false), InlineData(1, false)]
    public void QuestsComeUntilTheEnd(int secondsAfterEnd, bool come)
    {
        var content = GameContent.Load(Path.GetDirectoryName(ContentFolder.Of("game"))!);
        LiveEventRun run = new("battlePass", content.Server.liveEvents["battlePass"], LiveEventDates.FirstDay);
        Assert.Equal(come, run.GetQuests(content.Config, run.End!.Value.AddSeconds(secondsAfterEnd)).Count > 0);
    }
}
