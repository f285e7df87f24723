/*
 * Opens the game with a test runner in its world and turns the runner's counts into the exit
 * status. The base class's Run calls Open, which creates the runner, and returns when the world
 * has ended; only then are the counts read.
 */
using Engine;
using KalnClient;

namespace Kaln;

/// <summary>Opens the game and lets its own tests of screens drive it.</summary>
public sealed class UITestsCommand : WindowCommand
{
    public override string Name => "uitests";
    public override string Help => $"runs the tests of screens that are part of the game, without a display, and writes what became of them into the folder {ReportingTestsRunner.TestReportPath}";
    [Argument("a part of the names of those that are to run, such as Network", "NAME")] public string Filter { get; set; } = "";
    [Option("shows them in a window")] public bool Watch { get; set; }

    private ReportingTestsRunner _runner = null!;

    protected override bool Hidden => base.Hidden || !Watch;

    public override int Run()
    {
        var status = base.Run();
        // A filter that matches nothing is an error, except with a capture, where it gives status
        // 1. Otherwise 0 needs at least one test and no failure.
        if (status == 0 && _runner.testsCount == 0 && Capture is null) throw new CommandException($"there is no test with '{Filter}' in its name");
        return status != 0 ? status : _runner.testsCount > 0 && _runner.testsFailedCount == 0 ? 0 : 1;
    }

    protected override void Open(World world)
    {
        world.Logged += (_, text, _) => Console.WriteLine(text);
        Title.OpenGame(null);
        _runner = new SceneObject("Tests").Add<ReportingTestsRunner>();
        _runner.testfilter = Filter;
    }
}
