/*
 * Stalls the frame loop for longer than the freeze detector allows and checks that it logs the
 * freeze a single time.
 */
using Engine;
using KalnMeta;
using Xunit;

namespace KalnClient.Tests;

public sealed class TarvoFreezeDetectorTests
{
    [Fact]
    public void AGameThatStandsStillIsToldOnce()
    {
        using World world = new(new(540, 960));
        List<string> reports = [];
        world.Logged += (_, text, _) => reports.Add(text);
        var watch = TarvoFreezeDetector.GetSingleton();
        watch.InitAndEnable(TimeSpan.FromMilliseconds(40), TarvoFreezeDetectedBehavior.ReportException);
        // The thread that watches may itself have to wait on a busy machine.
        for (var i = 0; i < 50 && reports.Count == 0; i++) StandStill();
        // Another 200 ms against a limit of 40 ms: a detector that repeated itself would add a
        // second report here.
        StandStill();
        watch.Disable();
        Assert.Single(reports, it => it.Contains("will use behavior", StringComparison.Ordinal));

        void StandStill()
        {
            Thread.Sleep(200);
            world.Step(1 / 30f);
        }
    }
}
