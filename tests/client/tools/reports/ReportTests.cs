/*
 * Follows bug reports from the form, or from a failed battle, to their folders on disk, and checks
 * the painter for screenshots and the search for recordings in logs. Reports are written to
 * ReportingTool.Folder and read back through ReportingTool.List. Dispose deletes that folder,
 * because the tests expect to find exactly one report.
 */
using Engine;
using KalnBattle;

namespace KalnClient.Tests;

public sealed class ReportTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public void Dispose()
    {
        _world.Dispose();
        if (Directory.Exists(ReportingTool.Folder)) Directory.Delete(ReportingTool.Folder, recursive: true);
    }

    [Fact]
    public void AReportLiesInAFolderWithAllThatBelongsToIt()
    {
        var menus = new ReportsPages().Begin(ReportsPages.Form);
        _world.Wait(2);
        var popup = menus.reportsPopup.Get()!;
        Assert.False(popup.IsHidden());
        // Nothing is written yet, so the tap must leave no folder. The same holds below, when
        // there is a subject but no name.
        _world.Tap("Keep the report");
        Assert.Empty(ReportingTool.List());

        Write("What is it about?", "../Marrec: no hat?");
        _world.Tap("Keep the report");
        Assert.Empty(ReportingTool.List());
        // Whoever looks something up meanwhile finds again what was written.
        popup.Hide();
        // Unloading is forced while the popup is hidden. Afterwards only the name is typed, so the
        // report can be kept only if the subject has survived.
        menus.MenuUnloadingManager.UnloadEverythingThatCanBeUnloaded(forceUnload: true);
        menus.viewCommandExecutor.ShowBugReportWindow();
        _world.Wait(2);
        Write("Your name", "Orbo");
        popup.SetReplay("battle");
        _world.Tap("Keep the report");
        var report = Assert.Single(ReportingTool.List());
        Assert.Equal((true, "battle"), (popup.IsHidden(), File.ReadAllText(report.Replay!)));
        // The subject begins with "../", yet the report has to lie directly in the folder of all
        // reports; the signs that do not suit a path are gone from its name.
        Assert.Equal(ReportingTool.Folder, Path.GetDirectoryName(report.Folder));
        Assert.EndsWith("Marrec no hat", report.Folder);
        Assert.Contains("**Severity:** Minor", File.ReadAllText(Path.Combine(report.Folder, "report.md")));
        Assert.True(File.Exists(Path.Combine(report.Folder, "screenshot.jpg")));

        // Fields are found by the name of their scene object; First throws if there is none.
        static void Write(string field, string text) => SceneObject.FindAll<InputField>().First(it => it.SceneObject.Name == field).Text = text;
    }

    [Fact]
    public void ABattleThatNobodyWatchedIsReportedWithAllThatIsKnown()
    {
        ReportingTool.ReportBattleBugWithReplay("battle", "HeadlessRunner", GameMode.Waves, new InvalidOperationException("No way\nout"), "A", ["Warnings"], "Known");
        var report = Assert.Single(ReportingTool.List());
        Assert.Equal("battle", File.ReadAllText(report.Replay!));
        // With (?s) the dot also crosses line ends, so the parts must come in this order with
        // anything between them. The heading takes only the first line of the message, "No way",
        // and "Battle Logic" is added after the given tags.
        Assert.Matches(@"(?s)^# Battle Bug: HeadlessRunner Waves \[[^]]+\] No way\n.*\*\*Tags:\*\* Warnings, Battle Logic\n.*\*\*Error\*\*\nKnown\n.*\*\*Test name\*\*\nA\n", File.ReadAllText(Path.Combine(report.Folder, "report.md")));
    }

    [Fact]
    public void ABattleWithoutARecordingIsNotOfferedToBeSeen()
    {
        ReportingTool.ReportBattleBugWithReplay(ReportingTool.NoReplay, "HeadlessRunner", GameMode.Waves, new InvalidOperationException("No way"));
        var report = Assert.Single(ReportingTool.List());
        // The file is written all the same and holds the marker; only Replay is null.
        Assert.Equal((null, "[no_replay]"), (report.Replay, File.ReadAllText(Path.Combine(report.Folder, "replay.txt"))));
    }

    /// <summary>Where the picture ends, so does the line.</summary>
    [Fact]
    public void FingersDrawOnACopy()
    {
        var canvas = Pieces.Layer("Test");
        var painter = TextureTouchPainter.Create(canvas);
        Texture picture = new(540, 960);
        picture.Write(new byte[540 * 960 * 4]);
        painter.Init(picture);
        painter.Show();
        _world.Step();
        // The line runs from 500 to 535, close to the right edge at 539. It has to reach that edge
        // without coming out at the left side, where 5 is checked, and without starting early,
        // where 480 is.
        foreach (var (x, phase) in ((int, TouchPhase)[])[(500, TouchPhase.Began), (535, TouchPhase.Moved), (535, TouchPhase.Ended)])
        {
            Devices.Simulate(new Finger(0, new(x, 200), phase));
            _world.Step();
        }
        Assert.Equal((1f, 1f, 0f, 0f), (Red(500), Red(539), Red(5), Red(480)));
        // All bytes of the given picture are still zero, so the strokes went to PaintedTexture.
        Assert.All(picture.ReadBytes(), it => Assert.Equal(0, it));
        painter.HandleOnClear();
        Assert.Equal(0, Red(500));

        // Closed with a finger on the picture: the next line has a beginning of its own.
        Touch(100);
        // No Ended is sent for the finger at 100. If the painter kept that point, the touch at 300
        // would draw a line through 200.
        painter.HandleOnClose();
        painter.Show();
        Touch(300);
        Assert.Equal((1f, 0f, 1f), (Red(100), Red(200), Red(300)));

        void Touch(int x)
        {
            Devices.Simulate(new Finger(0, new(x, 200), TouchPhase.Began));
            _world.Step();
        }

        // Pixels lie row by row, 540 to a row, so x = 500 in row 200 is at 108500.
        float Red(int x) => painter.PaintedTexture!.Read()[200 * 540 + x].R;
    }

    /// <summary>
    /// A first line of JSON is left out and the lines after it are joined, "ab" and "cd" to "abcd".
    /// If nothing remains, the result is null.
    /// </summary>
    [Theory, InlineData("{\"os\":\"x\"}\nab\ncd\n", "abcd"), InlineData("abcd", "abcd"), InlineData("{\"os\":\"x\"}", null), InlineData("", null)]
    public void RecordingsAreFoundInLogs(string log, string? expected) => Assert.Equal(expected, LiveLogsMenu.GetReplayText(log));
}
