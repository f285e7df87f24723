/*
 * Checks the logging classes from the call to the file: formatting of messages and payloads,
 * contracts, buffering, filters, line layout, rolling files and crash reports. Recorder stands at
 * the end of the logger chain and keeps what reaches it, while the file tests write to a temporary
 * folder. A rule shared by many of the tests is that logging may lose a message but must not throw
 * at its caller.
 */
namespace KalnCore.Tests;

public class LoggingTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("kaln-log").FullName;

    public void Dispose() => Directory.Delete(_folder, true);

    /// <summary>Writes down what reaches the interface.</summary>
    private sealed class Recorder : LoggerBase
    {
        public readonly List<string> Lines = [];

        /// <summary>
        /// The message arrives here already formatted and the payload as text, so a line shows just
        /// what the base class has made of a call.
        /// </summary>
        protected override void Add(LogTopic topic, LogLevel level, string message, string? payload) => Lines.Add($"{level} {topic} {message}{payload}");
        public override void AddBreadcrumb(LogTopic topic, string format, params object?[] args) => Lines.Add(string.Format(format, args));
    }

    [Fact]
    public void PayloadsBecomeText()
    {
        // No entries give null rather than empty brackets, while an entry whose value is null
        // keeps its key.
        Assert.Null(StackDictTools.ToString(StackDict.Empty()));
        Assert.Equal("[questId=q12, count=3]", StackDictTools.ToString(StackDict.New("questId", "q12", "count", 3)));
        Assert.Equal("[key=]", StackDictTools.ToString(StackDict.New<string?>("key", null)));
        Assert.Equal("[a=1, b=2, c=3, d=4, e=Log]", StackDictTools.ToString(StackDict.New("a", 1, "b", 2, "c", 3, "d", 4, "e", QMLogType.Log)));
    }

    [Fact]
    public void ABadFormatIsLoggedAndNeverThrown()
    {
        var logger = new Recorder();
        // The format asks for two arguments and gets one. The logger has to catch the
        // FormatException and log it as an error under General in place of the message.
        logger.LogInfo("{0} {1}", 1);
        logger.LogWarning(LogTopic.Quests, "{0} left", 2);
        Assert.StartsWith("Error General Couldn't format \"{0} {1}\": System.FormatException", logger.Lines[0]);
        Assert.Equal("Warning Quests 2 left", logger.Lines[1]);
    }

    [Fact]
    public void ContractsReportWhatFailed()
    {
        var logger = new Recorder();
        var contract = new Contract("QuestProgression", LogTopic.Quests, logger);
        // The result says whether the condition was broken, not whether it held, so a caller can
        // leave its method when Require returns true.
        Assert.False(contract.Require(true, "unused"));
        Assert.True(contract.Require(false, "quest must exist", StackDict.New("id", 4)));
        Assert.True(contract.Check(false, "odd"));
        contract.Ensure(false, "bad");
        Assert.Equal(
        [
            "Error Quests Precondition in QuestProgression. quest must exist[id=4]",
            "Warning Quests Check in QuestProgression. odd",
            "Error Quests Postcondition in QuestProgression. bad",
        ], logger.Lines);
        // Without a logger nothing is reported, but the result must stay the same because callers
        // branch on it.
        Assert.True(new Contract("Nobody", LogTopic.General, null).Check(false, "unheard"));
    }

    [Fact]
    public void AnAsyncLoggerWaitsForItsFlush()
    {
        var inner = new Recorder();
        var logger = new AsyncLogger(inner);
        // Fifty calls from several threads only fill the queue; the inner logger must see nothing
        // before Flush, and then the full number.
        Parallel.For(0, 50, i => logger.Log("line", LogLevel.Info));
        Assert.Empty(inner.Lines);
        logger.Flush();
        Assert.Equal(50, inner.Lines.Count);

        var breadcrumbs = new BreadcrumbLogger(inner);
        breadcrumbs.AddBreadcrumb(LogTopic.Loot, "Roll {0}", 3);
        Assert.Equal("[Loot]Roll 3" + Environment.NewLine, breadcrumbs.GetAllBreadcrumbs());
        // The breadcrumb is kept with its topic and also passed on to the inner logger.
        Assert.Equal("Roll 3", inner.Lines[^1]);
        // The format refers to an argument that isn't there; the test passes if nothing is thrown.
        new BreadcrumbLogger(new NullLogger()).AddBreadcrumb(LogTopic.Loot, "Roll {1}", 3);
    }

    [Fact]
    public void CategoriesAreSuppressedByCategoryAndByTopic()
    {
        var filter = new LogFilter();
        bool Passes(string? category, string? topic) => filter.ShouldLog("", QMLogType.Log, category, topic);

        // Enabling a category that was never disabled must do no harm.
        filter.SetCategoryEnabled("Tracking", true);
        Assert.True(Passes("Tracking", null));
        filter.SetCategoryEnabled("Tracking", false);
        // A disabled name blocks a message that carries it as category or as topic. The comparison
        // respects case, and messages without either pass.
        Assert.Equal((false, false, true, true), (Passes("Tracking", null), Passes(null, "Tracking"), Passes("tracking", ""), Passes(null, null)));
        filter.SetCategoryEnabled("Tracking", true);
        Assert.True(Passes("Tracking", null));
    }

    [Fact]
    public void LogLinesCarryTypeCategoryTopicAndTheStackOfExceptions()
    {
        var formatter = new FileLogFormatter();
        string Line(QMLogType type, string? category, string? topic) => string.Concat(formatter.ToLogFormat("text", "a\nb", type, category, topic));

        // The empty category is skipped and the topic takes its place. The stack "a\nb" is left
        // out, since only exceptions print it.
        Assert.Matches(@"^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d:\d{3} \[WARNING\]: \[Quests\] text\r?\n$", Line(QMLogType.Warning, "", "Quests"));
        Assert.EndsWith(" [EXCEPTION]: [Network] text" + Environment.NewLine + "a\nb" + Environment.NewLine, Line(QMLogType.Exception, "Network", null));
        // A type outside the enumeration gets no label, and the text follows the time directly.
        Assert.Matches(@":\d{3} text\r?\n$", Line((QMLogType)7, null, null));
        try
        {
            // Time travel is static state that marks the lines with [TT]; the finally block sets
            // it back for other tests.
            TimeManager.SetTimeTravel(1, null);
            Assert.Contains(" [TT] [LOG]: text", Line(QMLogType.Log, null, null));
        }
        finally
        {
            TimeManager.SetTimeTravel(0, null);
        }
    }

    [Theory]
    [InlineData(2_097_152, "kaln000000000007.log")]
    [InlineData(2_097_153, "kaln000000000008.log")]
    public void LogFilesRollAboveTwoMebibytesAndThreeRemain(int size, string expected)
    {
        File.WriteAllText(Path.Combine(_folder, "notes.txt"), "");
        // File 7 gets the tested size. The limit is 2 * 1024 * 1024 = 2097152 bytes: at exactly
        // that size it is still appended to, and one byte more opens file 8.
        for (var i = 3; i < 8; i++) File.WriteAllBytes(Path.Combine(_folder, $"kaln{i:D12}.log"), new byte[i == 7 ? size : 1]);
        var appender = new FileSizeFileAppender("kaln", _folder);
        Assert.Equal(["kaln000000000005.log", "kaln000000000006.log", "kaln000000000007.log"], Names());

        appender.WriteToFile(["line ", "é\n"]);
        Assert.EndsWith("line é\n", File.ReadAllText(Path.Combine(_folder, expected)));
        // When file 8 is opened, file 5 has to go, so the number stays at three.
        Assert.Equal(3, Names().Length);
        Assert.Equal(expected, Names()[^1]);
        Assert.Equal(expected, Path.GetFileName(appender.GetLatestLogFilePath()));
    }

    [Fact]
    public void AMissingFolderCostsTheMessageOnly()
    {
        var folder = Path.Combine(_folder, "new", "logs");
        var appender = new FileSizeFileAppender("kaln", folder);
        new FileLogAppender(appender, (_, _, _, _, _) => ["x"]) { enabled = false }.Log("", "", QMLogType.Log, null, null);
        // GetFiles throws for a missing folder, so this also shows that the constructor has
        // created it. The disabled appender has written nothing.
        Assert.Empty(Directory.GetFiles(folder));
        appender.WriteToFile(["x"]);
        Assert.Equal("kaln000000000000.log", Path.GetFileName(Assert.Single(Directory.GetFiles(folder))));
        Directory.Delete(folder, true);
        // A folder that disappears later isn't created again; the message is dropped without an
        // exception.
        appender.WriteToFile(["x"]);
        Assert.False(Directory.Exists(folder));
    }

    /// <summary>A game in a folder that belongs to somebody else starts all the same.</summary>
    [Fact]
    public void WhereNothingCanBeWrittenNothingIsLogged()
    {
        var taken = Path.Combine(_folder, "taken");
        File.WriteAllText(taken, "");
        // The parent of the log folder is a regular file, so the folder can't be created.
        new FileSizeFileAppender("", Path.Combine(taken, "logs")).WriteToFile(["x"]);
        // A folder takes the name of the first log file, so opening that file fails although the
        // log folder itself exists.
        Directory.CreateDirectory(Path.Combine(_folder, "logs", "000000000000.log"));
        new FileSizeFileAppender("", Path.Combine(_folder, "logs")).WriteToFile(["x"]);
        Assert.Equal("", File.ReadAllText(taken));
    }

    [Fact]
    public void CrashReportsAreGroupedByTopicMethodAndTitle()
    {
        var error = new KalnCrashReportError("lost", "Quests", "Missing quest", "[id=4]");
        // The first line of the trace is made up from the topic, the calling method and the title
        // without its space, so equal problems get equal first lines.
        Assert.StartsWith(
            $"  at __Quests__KalnCore.Tests.LoggingTests.{nameof(CrashReportsAreGroupedByTopicMethodAndTitle)}[Missingquest] () [0x00000]\n   at KalnCore.Tests.",
            error.StackTrace);
        Assert.StartsWith("KalnCrashReportError(lost, \nStackTrace: \n  at __Quests__", error.ToString());
        // An exception that was never thrown has no stack trace, so a fixed text must stand in for
        // it.
        Assert.Contains("Stacktrace fetch failed", new ExceptionCrashReportError("AI", new Exception("never thrown"), null, null).StackTrace);
    }

    /// <summary>
    /// GetFiles promises no order. The numbers have twelve digits with leading zeros, so sorting
    /// them as text also sorts them by number and puts the newest file last.
    /// </summary>
    private string[] Names() => [.. Directory.GetFiles(_folder).Select(file => Path.GetFileName(file)).Order(StringComparer.Ordinal)];
}
