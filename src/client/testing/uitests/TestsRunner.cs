/*
 * Finds the tests by reflection, runs them one after the other from OnStarted on, and quits the
 * game after the last. A test runs on a scene object of its own, and its end is noticed by the
 * disappearance of that object: the test destroys it when it is through, or the runner does at a
 * fault in the log. ReportingTestsRunner overrides the same chain, from RunUIFixtures over
 * RunUIFixture to RunUITest, and wraps the base calls with its records.
 */
using System.Collections;
using System.Diagnostics;
using System.Reflection;
using System.Text;
using Engine;

namespace KalnClient;

/// <summary>Runs all tests of the screens one after the other, and leaves the game at their end. A test fails with the first error in the log.</summary>
public class TestsRunner : Behaviour
{
    /// <summary>The greatest length of a test, in seconds.</summary>
    private const float LongestTest = 300, SecondsBetweenLooks = 0.5f;

    /// <summary>Errors that concern the machine and not the game.</summary>
    private static readonly string[] _engineMessages = ["The profiler has run out of samples", "Multiple plugins with the same name", "String too long for TextLabel"];

    public IReadOnlyList<Type> TestFixtures => field ??= [.. typeof(UITest).Assembly.GetTypes().Where(it => it.IsSubclassOf(typeof(UITest)) && !it.IsAbstract)];

    /// <summary>
    /// GetMethods also returns inherited public methods, so a test in a base fixture runs for the
    /// derived one too, under the derived name.
    /// </summary>
    public List<MethodInfo> GetTestMethods(Type fixtureType) =>
        [.. fixtureType.GetMethods().Where(it => it.GetCustomAttribute<UITestAttribute>() is { } test && ShouldRunTest(GetFullName(fixtureType, it), test.IsOnlyByName))];

    public virtual IEnumerator RunUIFixture(Type fixtureType, List<MethodInfo> methods)
    {
        foreach (var method in methods) yield return RunUITest(fixtureType, method);
    }

    protected override void OnStarted() => Run(RunAll());

    protected virtual IEnumerator RunUIFixtures()
    {
        // Fixtures without a chosen test are skipped. The RunUIFixture of ReportingTestsRunner
        // relies on that: it looks up reports that exist once a test has run.
        foreach (var fixture in TestFixtures)
            if (GetTestMethods(fixture) is { Count: > 0 } methods) yield return RunUIFixture(fixture, methods);
    }

    protected virtual bool ShouldRunTest(string name, bool isOnlyByName) => !isOnlyByName;

    protected virtual IEnumerator RunUITest(Type fixtureType, MethodInfo testMethod)
    {
        var fixture = new SceneObject(fixtureType.Name, fixtureType).Get<UITest>()!;
        // The dictionary is copied because a test may change it, and the world is kept so that the
        // handler is removed from where it was added.
        var (world, before, began) = (World.Current, new Dictionary<Type, object>(DependencyInjector.components), Clock.RealNow);
        world.Logged += EndWithError;
        Run(fixture.RunTest(testMethod));
        // The variable is not set again: the loop ends because a destroyed component compares
        // equal to null. Between two looks, up to about half a second passes unnoticed.
        while (fixture != null)
        {
            // The error comes back through the log to EndWithError, which destroys the fixture. A
            // test that hangs thus ends like one that fails.
            if (Clock.RealNow - began > LongestTest) Log.Write(LogKind.Error, $"{GetFullName(fixtureType, testMethod)} has not ended in {LongestTest} s");
            yield return new WaitSeconds(SecondsBetweenLooks);
        }
        world.Logged -= EndWithError;
        DependencyInjector.Restore(before);

        void EndWithError(LogKind kind, string text, string stack)
        {
            if (IsFault(kind, text) && fixture != null) Destroy(fixture.SceneObject);
        }
    }

    protected static string GetFullName(Type fixtureType, MethodInfo method) => $"{fixtureType.Name}.{method.Name}";
    /// <summary>
    /// The pattern covers both kinds before &amp;&amp; applies, so the listed messages are excused
    /// as errors and as exceptions, but only where the text begins with them.
    /// </summary>
    protected static bool IsFault(LogKind kind, string text) => kind is LogKind.Error or LogKind.Exception && !_engineMessages.Any(it => text.StartsWith(it, StringComparison.Ordinal));

    private IEnumerator RunAll()
    {
        yield return RunUIFixtures();
        World.Current.Quit();
    }
}

/// <summary>Writes a report with the result and the log of each test as well.</summary>
public sealed class ReportingTestsRunner : TestsRunner
{
    public const string TestReportPath = "test-report";

    private readonly OrderedDictionary<Type, List<TestReport>> _testReports = [];
    private readonly DateTime _timeStarted = DateTime.Now;

    /// <summary>A part of the names of the tests to run; "" for all.</summary>
    public string testfilter = "";

    /// <summary>Null between tests.</summary>
    public string? CurrentFullTestName { get; private set; }

    public int testsCount => _testReports.Values.Sum(it => it.Count);
    public int testsFailedCount => _testReports.Values.Sum(it => it.Count(report => report.Fault != null));

    public override IEnumerator RunUIFixture(Type fixtureType, List<MethodInfo> methods)
    {
        Tell($"{TestReports.Delimeter}\nTEST FIXTURE START: {fixtureType.Name}");
        var (start, began) = (DateTime.Now, Stopwatch.GetTimestamp());
        yield return base.RunUIFixture(fixtureType, methods);
        var took = Stopwatch.GetElapsedTime(began);
        Tell($"TEST FIXTURE END: {fixtureType.Name} ({TestReports.Seconds(took.TotalSeconds)}s)\n{TestReports.Delimeter}");
        TestReports.Write(Path.Combine(TestReportPath, $"TEST-{fixtureType.Name}.xml"), fixtureType.Name, start, _testReports[fixtureType], took);
    }

    protected override void OnCreated()
    {
        // Tests load other scenes, and the runner has to outlive them to go on with the next test.
        SceneObject.KeepAcrossScenes = true;
        DependencyInjector.Inject(this);
        if (Directory.Exists(TestReportPath)) Directory.Delete(TestReportPath, recursive: true);
        Directory.CreateDirectory(TestReportPath);
    }

    protected override IEnumerator RunUIFixtures()
    {
        _testReports.Clear();
        yield return base.RunUIFixtures();
        Tell(TestReports.ToText(_timeStarted, [.. _testReports.Select(it => (it.Key.Name, (IReadOnlyList<TestReport>)it.Value))]));
    }

    /// <summary>
    /// With a filter, IsOnlyByName no longer counts: "moveall" picks
    /// AutomatedTestSuites.MoveAllCharacters, which is left out otherwise. The name of a fixture
    /// picks its tests, being part of the full name.
    /// </summary>
    protected override bool ShouldRunTest(string name, bool isOnlyByName) => testfilter == "" ? !isOnlyByName : name.Contains(testfilter, StringComparison.OrdinalIgnoreCase);

    protected override IEnumerator RunUITest(Type fixtureType, MethodInfo testMethod)
    {
        var (began, name, world) = (Stopwatch.GetTimestamp(), GetFullName(fixtureType, testMethod), World.Current);
        CurrentFullTestName = name;
        Tell($"{TestReports.Delimeter}\nTEST STARTED: {name}\n");
        if (!_testReports.TryGetValue(fixtureType, out var reports)) _testReports[fixtureType] = reports = [];
        StringBuilder log = new();
        string? fault = null;
        using (StreamWriter file = new(Path.Combine(TestReportPath, $"TEST-{name}.out")))
        {
            // Keep writes to the file, so it has to be removed before the using block closes the
            // file.
            world.Logged += Keep;
            yield return base.RunUITest(fixtureType, testMethod);
            world.Logged -= Keep;

            void Keep(LogKind kind, string text, string stack)
            {
                // A later fault replaces an earlier one, so the report shows the last that was
                // heard.
                if (IsFault(kind, text)) fault = $"{text}\n{stack}";
                var line = $"{DateTime.Now:HH:mm:ss.fff} {kind,-10}: {text}{(kind == LogKind.Log ? "" : $"\n{stack}")}";
                log.AppendLine(line);
                file.WriteLine(line);
            }
        }
        reports.Add(new(testMethod.Name, Stopwatch.GetElapsedTime(began), fault, log.ToString()));
        Tell($"TEST {(fault == null ? "PASSED" : "FAILED")}: {name} ({TestReports.Seconds(Stopwatch.GetElapsedTime(began).TotalSeconds)}s)\n");
        CurrentFullTestName = null;
    }

    private static void Tell(string text) => Log.Write(LogKind.Log, text);
}
