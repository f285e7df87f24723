/*
 * Runs the game's own screen tests inside a game world, stepped by hand until the runner quits it,
 * and checks how many ran and how many failed.
 */
using Engine;
using KalnClient;
using KalnMeta;

namespace Kaln.Tests;

public class UITestsTests
{
    /// <summary>Those that are part of the game drive it, and a failure is told as one.</summary>
    [Theory, Trait("Category", "Slow")]
    [InlineData("", 3, 0)]
    [InlineData("failing", 1, 1)]
    [InlineData("nothing of that name", 0, 0)]
    public void TestsOfScreensDriveTheGame(string filter, int count, int failed)
    {
        using var world = GameWorld.Open();
        var content = GameContent.Load(Folders.Content);
        KalnApplication.Open(content, new(content, folder: null));
        var isOver = false;
        world.Quitting += () => isOver = true;
        var runner = new SceneObject("Tests").Add<ReportingTestsRunner>();
        runner.testfilter = filter;
        // At most 3000 frames of 1/30 s, so 100 s of game time. A run that never quits leaves
        // isOver false and fails below; even a filter that matches nothing has to quit.
        for (var frame = 0; frame < 3000 && !isOver; frame++) world.Step(1 / 30f);
        Assert.Equal((true, count, failed), (isOver, runner.testsCount, runner.testsFailedCount));
    }

    [Fact]
    public void WhoeverWaitsInVainReadsForWhichKindOfObject() =>
        Assert.Equal(("ObjectAppeared<FirstScreen> ''", "SceneLoaded 'Home'"), ($"{new UITest.ObjectAppeared<FirstScreen>()}", $"{new UITest.SceneLoaded("Home")}"));
}
