/*
 * Measures which changes to the game's code its tests fail to notice. Run takes a lock, then
 * either copies the tree, puts changed assemblies into the copy and runs the wished tests once to
 * note their time and reach, or loads those results from the last search. It draws a sample of the
 * reached places, and several workers take them from a queue, each with its own test processes.
 * The workers share _noticed and _luck, which steer the order in which later changes ask their
 * tests.
 */
using System.Collections.Concurrent;
using System.Diagnostics;
using System.Text.Json;

namespace Kaln.Breaks;

/// <summary>Changes a copy of the game in many places at once, each behind a switch, and runs the tests that reach a place with it on until one fails.</summary>
internal sealed class Search(Wishes wishes)
{
    private static readonly string _root = FindRoot();

    private readonly string _folder = Path.Combine(_root, "out", "breaks");
    /// <summary>
    /// Lies inside the copy, so deleting the copy deletes it too, and --again finds nothing until a
    /// new preparation has ended.
    /// </summary>
    private readonly string _saved = Path.Combine(_root, "out", "breaks", "search.txt");
    private readonly long _start = Stopwatch.GetTimestamp();
    private readonly Lock _lock = new();

    /// <summary>The tests' programs that something changed belongs to.</summary>
    private readonly SortedSet<string> _programs = [];

    /// <summary>
    /// The highest id given so far. Ids start at 1, since 0 means no change, and the size of the
    /// notes follows from it.
    /// </summary>
    private int _most;

    /// <summary>How many changes of a file a test has noticed: it may notice others there.</summary>
    private readonly ConcurrentDictionary<(string File, string Test), int> _noticed = [];

    /// <summary>How often the rows of a test were tried, and have noticed something.</summary>
    private readonly ConcurrentDictionary<string, (int Tried, int Noticed)> _luck = [];

    private static string FindRoot()
    {
        var root = Directory.GetCurrentDirectory();
        while (!File.Exists(Path.Combine(root, "Kaln.slnx"))) root = Path.GetDirectoryName(root) ?? throw new BreaksException("this is no folder of the game");
        return root;
    }

    private void Tell(string text) => Console.Error.WriteLine($"check: {Stopwatch.GetElapsedTime(_start):h\\:mm\\:ss} {text}");

    public void Run()
    {
        // Held until the search ends, so it must come before anything touches the copy.
        using var turn = TakeTurn();
        var (places, tests) = wishes.IsAgain ? Load() : Prepare();
        var unnoticed = wishes.Into ?? Path.Combine(_root, "out", "unnoticed.txt");
        var unreached = Path.ChangeExtension(unnoticed, ".unreached.txt");
        var reached = tests.SelectMany(it => it.ReadReached()).ToHashSet();
        File.WriteAllText(unnoticed, "");
        File.WriteAllLines(unreached, places.Where(it => !reached.Contains(it.Id)).Select(it => $"{it}"));
        Tell($"no test comes to {places.Count - reached.Count} of {places.Count} places: {unreached}");
        Tell($"what no test notices comes into {unnoticed}");
        // One that plays for weeks would take the time of hundreds of others.
        foreach (var it in tests.Where(IsLong)) Tell($"takes too long to be asked each time: {it.Name}");
        tests.RemoveAll(IsLong);
        // Reckoned again without the long tests: a place that only they reach is not reported as
        // unreached, but can't be sampled either, as no test would be left to ask.
        reached = tests.SelectMany(it => it.ReadReached()).ToHashSet();
        // The same seed over the same reached places draws the same sample in the same order, so a
        // search can be repeated.
        Random random = new(wishes.Seed);
        var sample = places.Where(it => reached.Contains(it.Id)).OrderBy(_ => random.Next()).Take(wishes.Sample).ToList();
        var chosen = sample.Select(it => it.Id).ToHashSet();
        Try(sample, tests.SelectMany(test => test.ReadReached().Where(chosen.Contains).Select(place => (place, test))).ToLookup(it => it.place, it => it.test), unnoticed);
    }

    private bool IsLong(Test test) => test.Milliseconds > wishes.Patience * 1000;

    /// <summary>Two searches in one tree would take each other's copy away.</summary>
    private static FileStream TakeTurn()
    {
        try { return new(Path.Combine(Directory.CreateDirectory(Path.Combine(_root, "out")).FullName, "breaks.lock"), FileMode.Create, FileAccess.Write, FileShare.None); }
        catch (IOException) { throw new BreaksException("another search is under way in this folder"); }
    }

    private (List<Place> Places, List<Test> Tests) Prepare()
    {
        Copy();
        var places = Change();
        var tests = Note();
        // The places go on the first line and each test on one of its own, which is how Load takes
        // them apart.
        File.WriteAllLines(_saved, [JsonSerializer.Serialize(places), .. tests.Select(it => JsonSerializer.Serialize(it))]);
        return (places, tests);
    }

    /// <summary>The last search, with the same copy and the same tests.</summary>
    private (List<Place> Places, List<Test> Tests) Load()
    {
        if (!File.Exists(_saved)) throw new BreaksException("there is no earlier search");
        var lines = File.ReadLines(_saved);
        return (JsonSerializer.Deserialize<List<Place>>(lines.First())!, [.. lines.Skip(1).Select(it => JsonSerializer.Deserialize<Test>(it)!)]);
    }

    /// <summary>Whoever goes on working in the tree disturbs nothing.</summary>
    private void Copy()
    {
        if (Directory.Exists(_folder)) Directory.Delete(_folder, true);
        // Lists tracked files and untracked ones that aren't ignored. With -z the names come
        // unquoted, each ended by a zero character. A deleted file may still be listed, hence the
        // check that it exists.
        foreach (var file in Shell.Read("git", "-C", _root, "ls-files", "-co", "--exclude-standard", "-z").Split('\0', StringSplitOptions.RemoveEmptyEntries).Where(it => File.Exists(Path.Combine(_root, it)))) CopyFile(file);
        foreach (var program in Directory.GetDirectories(Path.Combine(_root, "tests")).Select(it => Path.Combine(it, "bin", "Debug", "net10.0")).Where(Directory.Exists))
        {
            foreach (var file in Directory.GetFiles(program, "*", SearchOption.AllDirectories)) CopyFile(Path.GetRelativePath(_root, file));
            // The changed assemblies call Switch, so each test program needs the assembly that
            // holds it beside them.
            File.Copy(typeof(Switch).Assembly.Location, Path.Combine(_folder, Path.GetRelativePath(_root, program), "Breaks.dll"));
        }
    }

    private void CopyFile(string file)
    {
        var copy = Path.Combine(_folder, file);
        Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
        File.Copy(Path.Combine(_root, file), copy, true);
    }

    private List<Place> Change()
    {
        Chosen chosen = new(_root, wishes.Mistakes?.Files.Select(it => Path.Combine(_root, it)) ?? wishes.Names, wishes.Since);
        List<Place> all = [];
        foreach (var file in Directory.GetFiles(Path.Combine(_root, "src"), "*.csproj", SearchOption.AllDirectories).Order().Where(it => chosen.Touches(Path.GetRelativePath(_root, Path.GetDirectoryName(it)!))))
        {
            Project project = new(_root, file);
            var changes = project.Find(chosen, wishes.Mistakes, wishes.Workers);
            if (changes.Count == 0) continue;
            // Ids run on across projects: with 3 changes in the first, the second begins at 4. One
            // number then names one change in all programs.
            foreach (var it in changes) it.Id = ++_most;
            Tell($"found {changes.Count} changes in {project.Name}");
            var changed = Path.Combine(_folder, project.Name + ".dll");
            all.AddRange(project.Write(changes, changed, wishes.Workers).Select(it => it.Place));
            // Each test program has its own copy of the assembly. The first folder below tests
            // names the program: Some/bin/Debug/net10.0/X.dll gives Some.
            foreach (var copy in Directory.GetFiles(Path.Combine(_folder, "tests"), project.Name + ".dll", SearchOption.AllDirectories))
            {
                File.Copy(changed, copy, true);
                _programs.Add(Path.GetRelativePath(Path.Combine(_folder, "tests"), copy).Split('/')[0]);
            }
            Tell($"compiled {project.Name} with {changes.Count} changes");
        }
        foreach (var it in wishes.Mistakes?.Without(all) ?? []) Tell($"cannot be tried here: {it}");
        return all.Count > 0 ? all : throw new BreaksException("there is nothing to change");
    }

    /// <summary>Runs all tests once, and notes which changes they reach.</summary>
    private List<Test> Note()
    {
        ConcurrentQueue<Test[]> parts = [];
        foreach (var program in _programs)
        {
            using Leader leader = new(_folder, program);
            // An answer is an id and a name, cut at the first space only, as names may hold more.
            // A test stays if its name contains one of the wished parts, which | separates.
            var tests = leader.AskAll("list").Select(it => it.Split(' ', 2)).Select(it => new Test(program, it[0], it[1])).Where(it => Array.Exists(wishes.Tests.Split('|'), it.Name.Contains)).ToList();
            Tell($"{program} has {tests.Count} tests");
            // Workers take up to 20 tests of one program at a time, so a process serves many
            // before another is needed: 45 tests make parts of 20, 20 and 5.
            foreach (var some in tests.Chunk(20)) parts.Enqueue(some);
        }
        var count = parts.Sum(it => it.Length);
        ConcurrentBag<Test> done = [];
        var ran = 0;
        Work(() =>
        {
            Leader? leader = null;
            try
            {
                while (parts.TryDequeue(out var tests))
                {
                    foreach (var test in tests)
                    {
                        // True for the first test, for another program, and after a test that
                        // never ended, since leader is then null. A new process must be told to
                        // take notes before it runs anything.
                        if (leader?.Program != test.Program)
                        {
                            leader?.Dispose();
                            leader = new(_folder, test.Program);
                            leader.Ask($"note {_most}");
                        }
                        var result = test;
                        // The answer holds milliseconds, reached changes and the fault, which may
                        // contain spaces, hence at most three pieces. Reached changes of 3,2 mean
                        // 3 and 5.
                        if (leader.Ask($"run {test.Id}")?.Split(' ', 3) is [var time, var reached, var fault])
                            result = test with { Milliseconds = int.Parse(time), Reached = reached, Fault = fault == "" ? null : fault };
                        else
                        {
                            result = test with { Fault = $"never ended: {leader.Said}" };
                            leader = null;
                        }
                        done.Add(result);
                        if (Interlocked.Increment(ref ran) % 500 == 0) Tell($"{ran} of {count} tests have run");
                    }
                }
            }
            finally { leader?.Dispose(); }
        });
        foreach (var it in done.Where(it => it.Fault != null)) Tell($"left out, since it fails without a change: {it.Name}: {it.Fault}");
        Tell($"{count} tests have run in {done.Sum(it => it.Milliseconds) / 1000} seconds of work");
        return [.. done.Where(it => it.Fault == null)];
    }

    /// <summary>
    /// Each worker blocks while it waits for its processes, so LongRunning asks for a thread of its
    /// own. An exception in one comes out here, but only once all have ended.
    /// </summary>
    private void Work(Action work) =>
        Task.WhenAll(Enumerable.Range(0, wishes.Workers).Select(_ => Task.Factory.StartNew(work, TaskCreationOptions.LongRunning))).GetAwaiter().GetResult();

    private void Try(List<Place> sample, ILookup<int, Test> reached, string unnoticedFile)
    {
        ConcurrentQueue<Place> left = new(sample);
        int tried = 0, unnoticed = 0;
        Work(() =>
        {
            // Belongs to one worker alone, so no two send questions to the same process. The
            // processes are kept from one change to the next to save their start.
            Dictionary<string, Leader> leaders = [];
            try
            {
                while (left.TryDequeue(out var change))
                {
                    var (finder, how) = Try(change, [.. reached[change.Id]], leaders);
                    if (finder != null)
                    {
                        _noticed.AddOrUpdate((change.File, finder.Id), 1, (_, n) => n + 1);
                        if (wishes.Mistakes != null) Tell($"{change}  (noticed by {finder.Name})");
                    }
                    else
                    {
                        Interlocked.Increment(ref unnoticed);
                        var line = $"{change}  ({how})";
                        // Keeps the lines of several workers apart, and in the same order on the
                        // console and in the file.
                        lock (_lock)
                        {
                            Console.WriteLine(line);
                            File.AppendAllText(unnoticedFile, line + "\n");
                        }
                    }
                    if (Interlocked.Increment(ref tried) % 50 == 0) Tell($"of {tried} changes {unnoticed} went unnoticed");
                }
            }
            finally
            {
                foreach (var it in leaders.Values) it.Dispose();
            }
        });
        Tell($"of {tried} changes {unnoticed} went unnoticed");
    }

    /// <summary>How many tests like it would have to run until one notices something.</summary>
    private double HowManyFor(Test test) => _luck.TryGetValue(test.Method, out var luck) ? (luck.Tried + 4.0) / (luck.Noticed + 1) : 4;

    /// <returns>The test that notices it, if any does, and how many have tried.</returns>
    private (Test? Finder, string Tried) Try(Place change, List<Test> tests, Dictionary<string, Leader> leaders)
    {
        long start = Stopwatch.GetTimestamp(), patience = wishes.Patience;
        var tried = 0;
        var wasAsked = false;
        // Tests that noticed most in this file go first, then those with the least expected time.
        // If a method noticed 1 of 10 tries, its test of 30 milliseconds counts (10 + 4) / (1 + 1)
        // = 7 times, so 210. An untried one of 40 counts 4 times, so 160, and goes before it.
        foreach (var test in tests.OrderByDescending(it => _noticed.GetValueOrDefault((change.File, it.Id))).ThenBy(it => it.Milliseconds * HowManyFor(it)))
        {
            if (Stopwatch.GetElapsedTime(start).TotalSeconds > patience) break;
            tried++;
            // At most two rounds: a spoilt process is replaced and the test asked again. If the
            // new one is spoilt too, the change counts as noticed.
            for (var isFresh = false; ; isFresh = true)
            {
                if (!leaders.TryGetValue(test.Program, out var leader)) leaders[test.Program] = leader = new(_folder, test.Program);
                // What hangs or crashes is noticed.
                var answer = leader.Ask($"try {change.Id} {test.Id}", 20_000 + test.Milliseconds * 20);
                if (answer?.Split(' ') is [var result, var asked])
                {
                    wasAsked |= asked == "True";
                    if (result != "spoilt") _luck.AddOrUpdate(test.Method, (1, result == "failed" ? 1 : 0), (_, it) => (it.Tried + 1, it.Noticed + (result == "failed" ? 1 : 0)));
                    if (result == "failed") return (test, "");
                    if (result == "passed") break;
                    leader.Dispose();
                }
                // The process is gone or spoilt, so it must leave the dictionary before the
                // return, or the next change would be sent to it.
                leaders.Remove(test.Program);
                // An earlier change may have spoilt the process.
                if (answer == null || isFresh) return (test, "");
            }
        }
        // No test asked the switch after the change was turned on, so its code may have run before
        // that, and passing proves nothing yet.
        if (!wasAsked) return TryFromStart(change, tests);
        return (null, tried == tests.Count ? $"reached by {tried} tests" : $"reached by {tests.Count} tests, {tried} of them tried");
    }

    /// <summary>Code that runs once in a process has to run with the change.</summary>
    private (Test? Finder, string Tried) TryFromStart(Place change, List<Test> tests)
    {
        var start = Stopwatch.GetTimestamp();
        // Each program starts with the change already on. Running out of patience leaves only the
        // group at hand, so the next program is still asked at least one test.
        foreach (var group in tests.GroupBy(it => it.Program))
        {
            using Leader leader = new(_folder, group.Key, change.Id);
            // Quick tests go first. A missing answer counts as noticed, and the limit grows with
            // the noted time: 500 milliseconds give 20,000 + 10,000.
            foreach (var test in group.OrderBy(it => it.Milliseconds))
                if (leader.Ask($"try {change.Id} {test.Id}", 20_000 + test.Milliseconds * 20) is not { } answer || answer.StartsWith("failed", StringComparison.Ordinal)) return (test, "");
                else if (Stopwatch.GetElapsedTime(start).TotalSeconds > wishes.Patience) break;
        }
        return (null, $"reached by {tests.Count} tests, once in a process");
    }
}
