/*
 * Finds the tests of one xunit program and runs them singly, as the process that leads asks over
 * standard input. Run turns the starting change on, loads the program, says ready and then answers
 * list, note, run and try on standard output. Switch holds the change and the notes as static
 * state for the whole process, so questions are worked off strictly in turn. Only the reading of
 * input has a thread of its own.
 */
using System.Collections.Concurrent;
using System.Diagnostics;
using System.Reflection;
using System.Runtime.CompilerServices;
using Xunit.Abstractions;
using Xunit.Sdk;

namespace Kaln.Breaks;

/// <summary>Runs single tests of one program for the process that leads, which says each time what is changed.</summary>
internal sealed class Worker
{
    private readonly Dictionary<string, IXunitTestCase> _tests = [];
    private readonly ITestAssembly _program;
    private readonly Action<int>? _repeatDraws;

    private Worker(string program)
    {
        var assembly = Assembly.Load(program);
        // Loading alone doesn't run a module's initializer, so it is run here, before the tests
        // are looked for.
        RuntimeHelpers.RunModuleConstructor(assembly.ManifestModule.ModuleHandle);
        _repeatDraws = Type.GetType("KalnCore.Seeds, KalnCore")?.GetMethod("Repeat", [typeof(int)])?.CreateDelegate<Action<int>>();
        var info = Reflector.Wrap(assembly);
        _program = new TestAssembly(info);
        using Listener listener = new(message =>
        {
            if (message is ITestCaseDiscoveryMessage { TestCase: IXunitTestCase test }) _tests.TryAdd(test.UniqueID, test);
        });
        using XunitTestFrameworkDiscoverer discoverer = new(info, new NoSource(), listener);
        discoverer.Find(false, listener, new Options());
        // Find may return before the search is over; going on earlier could leave _tests
        // incomplete.
        listener.End.WaitOne();
    }

    /// <param name="program">The name of the tests' program.</param>
    /// <param name="change">What is changed from the beginning on.</param>
    public static void Run(string program, int change)
    {
        // Kept before the console is silenced, so that answers still get out.
        var output = Console.Out;
        // Tests talk, too.
        Console.SetOut(TextWriter.Null);
        void Say(string answer)
        {
            output.WriteLine(Leader.Mark + answer);
            output.Flush();
        }
        // Comes before the constructor, which loads the program, so that code run only once sees
        // the change as well.
        Switch.TurnOn(change);
        Worker worker = new(program);
        Say("ready");
        foreach (var question in Hear())
            switch (question.Split(' '))
            {
                case ["list"]:
                    foreach (var it in worker._tests.Values.Where(it => !IsSlow(it))) Say($"{it.UniqueID} {it.DisplayName.ReplaceLineEndings(" ")}");
                    Say("");
                    break;
                case ["note", var most]:
                    Switch.BeginNotes(int.Parse(most));
                    Say("");
                    break;
                case ["run", var test]:
                    // Drops earlier notes, so the answer lists only what this test reaches.
                    Switch.TakeNotes();
                    var start = Stopwatch.GetTimestamp();
                    var fault = worker.Run(test);
                    Say($"{Stopwatch.GetElapsedTime(start).TotalMilliseconds:0} {Test.Write(Switch.TakeNotes())} {fault}");
                    break;
                case ["try", var number, var test]:
                    Switch.TurnOn(int.Parse(number));
                    fault = worker.Run(test);
                    // Read before the change is turned off, since TurnOn sets it back to false.
                    var wasAsked = Switch.WasAsked;
                    // What a change leaves behind must not count against the next one.
                    if (change == 0) Switch.TurnOn(0);
                    // Without a change from the start, a failed test runs again with all changes
                    // off. If it then passes, the change is to blame and the answer is failed; if
                    // it fails again, the process is spoilt. With a starting change there is no
                    // second run, as that change stays on.
                    Say($"{(fault == null ? "passed" : change == 0 && worker.Run(test) != null ? "spoilt" : "failed")} {wasAsked}");
                    break;
            }
    }

    /// <summary>They play for minutes and notice little else than the others.</summary>
    private static bool IsSlow(IXunitTestCase test) => test.Traits.TryGetValue("Category", out var categories) && categories.Contains("Slow");

    /// <summary>Whatever a test is doing ends with the process that leads.</summary>
    private static IEnumerable<string> Hear()
    {
        BlockingCollection<string> questions = [];
        // Reads on its own thread, so the end of the input kills the process even in the middle of
        // a test.
        new Thread(() =>
        {
            while (Console.ReadLine() is { } question) questions.Add(question);
            Process.GetCurrentProcess().Kill();
        }) { IsBackground = true }.Start();
        return questions.GetConsumingEnumerable();
    }

    /// <returns>What is wrong, if anything is.</returns>
    private string? Run(string test)
    {
        string? fault = null;
        using Listener listener = new(message =>
        {
            // The first message of the first failure is kept, on one line because an answer is one
            // line.
            if (message is IFailureInformation { Messages: [var first, ..] }) fault ??= first.ReplaceLineEndings(" ");
        });
        _repeatDraws?.Invoke(1);
        using XunitTestAssemblyRunner runner = new(_program, [_tests[test]], listener, listener, new Options());
        runner.RunAsync().GetAwaiter().GetResult();
        return fault;
    }

    private sealed class Listener(Action<IMessageSinkMessage> hear) : IMessageSink, IDisposable
    {
        public ManualResetEvent End { get; } = new(false);

        public bool OnMessage(IMessageSinkMessage message)
        {
            hear(message);
            if (message is IDiscoveryCompleteMessage) End.Set();
            return true;
        }

        public void Dispose() => End.Dispose();
    }

    private sealed class NoSource : ISourceInformationProvider
    {
        public ISourceInformation? GetSourceInformation(ITestCase testCase) => null;

        public void Dispose() { }
    }

    private sealed class Options : ITestFrameworkDiscoveryOptions, ITestFrameworkExecutionOptions
    {
        private readonly Dictionary<string, object?> _values = new() { ["xunit.execution.DisableParallelization"] = true, ["xunit.execution.SynchronousMessageReporting"] = true };

        /// <summary>
        /// A name that is missing, or whose value has another type, gives the default of T.
        /// </summary>
        public T GetValue<T>(string name) => _values.GetValueOrDefault(name) is T value ? value : default!;

        public void SetValue<T>(string name, T value) => _values[name] = value;
    }
}
