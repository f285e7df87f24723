using System.Diagnostics;
using System.Reflection;
using Xunit.Abstractions;
using Xunit.Sdk;

/// <summary>
/// Lets several processes run the tests of one program side by side. Each takes the next class that nobody has taken, those that last long first.
/// KALN_SHARES names the folder that they share; without it a process runs all that it was asked for.
/// </summary>
/// <remarks>Slow tests are taken one by one: a class of them would keep one process busy long after the others are done.</remarks>
internal sealed class Shares(IMessageSink sink) : XunitTestFramework(sink)
{
    protected override ITestFrameworkExecutor CreateExecutor(AssemblyName name) => new Executor(name, SourceInformationProvider, DiagnosticMessageSink);

    /// <summary>What fails by chance can't be found again, nor what fails since others have left a server's clock behind. The engine's tests know neither draws nor servers.</summary>
    private static void BeginAnew()
    {
        Type.GetType("KalnCore.Seeds, KalnCore")?.GetMethod("Repeat", [typeof(int)])!.Invoke(null, [1]);
        var clock = Type.GetType("KalnCore.TimeManager, KalnCore");
        clock?.GetMethod("SetServerTime")!.Invoke(null, [default(DateTime), default(DateTime)]);
        clock?.GetMethod("SetTimeTravel")!.Invoke(null, [0L, null]);
    }

    private sealed class Executor(AssemblyName name, ISourceInformationProvider source, IMessageSink sink) : XunitTestFrameworkExecutor(name, source, sink)
    {
        protected override async void RunTestCases(IEnumerable<IXunitTestCase> cases, IMessageSink messages, ITestFrameworkExecutionOptions options)
        {
            BeginAnew();
            using var runner = Environment.GetEnvironmentVariable("KALN_SHARES") is { Length: > 0 } folder
                ? new Runner(folder, TestAssembly, cases, DiagnosticMessageSink, messages, options)
                : new XunitTestAssemblyRunner(TestAssembly, cases, DiagnosticMessageSink, messages, options);
            await runner.RunAsync();
        }
    }

    private sealed class Runner(string folder, ITestAssembly assembly, IEnumerable<IXunitTestCase> cases, IMessageSink sink, IMessageSink messages, ITestFrameworkExecutionOptions options)
        : XunitTestAssemblyRunner(assembly, cases, sink, messages, options)
    {
        protected override async Task<RunSummary> RunTestCollectionsAsync(IMessageBus bus, CancellationTokenSource end)
        {
            var sum = new RunSummary();
            // Whoever waits is told how many there are.
            if (!File.Exists(folder + ".count")) File.WriteAllText(folder + ".count", TestCases.Sum(Rows) + "\n");
            var durations = Durations();
            var shares = TestCases.GroupBy(ShareOf).OrderByDescending(s => durations.TryGetValue(s.Key, out var time) ? time : Guess(s)).ThenBy(s => s.Key, StringComparer.Ordinal);
            foreach (var share in shares)
            {
                if (end.IsCancellationRequested) break;
                if (Take(share.Key) is not { } mark) continue;
                var start = Stopwatch.GetTimestamp();
                BeginAnew();
                foreach (var collection in share.GroupBy(c => c.TestMethod.TestClass.TestCollection, TestCollectionComparer.Instance))
                    sum.Aggregate(await RunTestCollectionAsync(bus, collection.Key, collection, end));
                File.WriteAllText(mark, $"{Stopwatch.GetElapsedTime(start).TotalMilliseconds:0} {share.Key}\n");
            }
            return sum;
        }

        /// <summary>A theory whose data can't be written down is one test until it runs, then one for each row.</summary>
        private static int Rows(IXunitTestCase test)
        {
            if (test is not XunitTheoryTestCase) return 1;
            var method = test.TestMethod.Method.ToRuntimeMethod();
            return method.GetCustomAttributes<DataAttribute>().Sum(it => it.GetData(method).Count());
        }

        private static bool IsSlow(IXunitTestCase test) => test.Traits.TryGetValue("Category", out var categories) && categories.Contains("Slow");

        /// <summary>How many milliseconds a share takes that was never run here. Whatever lasts long must not begin last, so the trait "Seconds" tells it of the longest.</summary>
        private static int Guess(IEnumerable<IXunitTestCase> share) =>
            share.Max(test => test.Traits.TryGetValue("Seconds", out var seconds) ? int.Parse(seconds[0]) * 1000 : IsSlow(test) ? 10_000 : share.Count() * 200);

        /// <summary>The trait "Parts" tells among how many a class is divided. Whoever writes a diary anew has to know all its lines, so that is done by one alone.</summary>
        private static string ShareOf(IXunitTestCase test)
        {
            if (IsSlow(test)) return test.DisplayName.ReplaceLineEndings(" ");
            var name = test.TestMethod.TestClass.Class.Name;
            var isWhole = Environment.GetEnvironmentVariable("KALN_ANEW") is { Length: > 0 } || !test.Traits.ContainsKey("Parts");
            return isWhole ? name : $"{name}, part {test.DisplayName.Sum(letter => letter) % int.Parse(test.Traits["Parts"][0]) + 1}";
        }

        /// <summary>The mark begins with a question mark until the share is done.</summary>
        private string? Take(string share)
        {
            var mark = Path.Combine(folder, Convert.ToHexString(System.Security.Cryptography.SHA256.HashData(System.Text.Encoding.UTF8.GetBytes(share)), 0, 16));
            try
            {
                using var file = new StreamWriter(new FileStream(mark, FileMode.CreateNew));
                file.Write($"? {share}\n");
                return mark;
            }
            catch (IOException) when (File.Exists(mark)) { return null; }
        }

        /// <summary>How many milliseconds each share took last time.</summary>
        private Dictionary<string, int> Durations()
        {
            var all = new Dictionary<string, int>();
            var file = Path.ChangeExtension(TestAssembly.Assembly.AssemblyPath, "durations");
            if (!File.Exists(file)) return all;
            foreach (var line in File.ReadLines(file))
                if (line.Split(' ', 2) is [var time, var share] && int.TryParse(time, out var milliseconds)) all[share] = milliseconds;
            return all;
        }
    }
}
