using Engine;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class LiveEventRunTests
{
    /// <summary>Nobody could do anything for a quest that comes when all is over.</summary>
    [Theory, InlineData(-1, true), InlineData(0, false), InlineData(1, false)]
    public void QuestsComeUntilTheEnd(int secondsAfterEnd, bool come)
    {
        var content = GameContent.Load(Path.GetDirectoryName(ContentFolder.Of("game"))!);
        LiveEventRun run = new("battlePass", content.Server.liveEvents["battlePass"], LiveEventDates.FirstDay);
        Assert.Equal(come, run.GetQuests(content.Config, run.End!.Value.AddSeconds(secondsAfterEnd)).Count > 0);
    }
}
