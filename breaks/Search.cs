using System.Collections.Concurrent;
using System.Diagnostics;

namespace Kaln.Breaks;

/// <summary>Changes a copy of the game in many places at once, each behind a switch, and runs the tests that reach a place with it on until one fails.</summary>
internal sealed class Search(Wishes wishes)
{
    private static readonly string _root = FindRoot();

    private readonly string _folder = Path.Combine(_root, "out", "breaks");
    private readonly long _start = Stopwatch.GetTimestamp();
    private readonly Lock _lock = new();
    private readonly string _unnoticed = wishes.Into ?? Path.Combine(_root, "out", "unnoticed.txt");
    private string _unreached = "";

    /// <summary>The tests' programs that something changed belongs to.</summary>
    private readonly SortedSet<string> _programs = [];

    private int _most;

    /// <summary>How many changes of a file a test has noticed: it may notice others there.</summary>
    private readonly ConcurrentDictionary<(string File, Test Test), int> _noticed = [];

    private static string FindRoot()
    {
        var root = Directory.GetCurrentDirectory();
        while (!File.Exists(Path.Combine(root, "Kaln.slnx"))) root = Path.GetDirectoryName(root) ?? throw new BreaksException("this is no folder of the game");
        return root;
    }

    private void Tell(string text) => Console.Error.WriteLine($"check: {Stopwatch.GetElapsedTime(_start):h\\:mm\\:ss} {text}");

    public void Run()
    {
        Directory.CreateDirectory(Path.GetDirectoryName(_unnoticed)!);
        File.WriteAllText(_unnoticed, "");
        _unreached = Path.ChangeExtension(_unnoticed, ".unreached.txt");
        try
        {
            Copy();
            var changes = Change();
            var tests = Note();
            var reached = tests.SelectMany(test => test.Reached.Select(change => (change, test))).ToLookup(it => it.change, it => it.test);
            var unreached = changes.Where(it => !reached.Contains(it.Id)).ToList();
            Tell($"{unreached.Count} of {changes.Count} changes are reached by no test");
            File.WriteAllLines(_unreached, unreached.Select(it => Describe(it, "reached by none")));
            Tell($"they stand in {_unreached}, and what goes unnoticed comes into {_unnoticed}");
            Random random = new(wishes.Seed);
            var sample = changes.Where(it => reached.Contains(it.Id)).OrderBy(_ => random.Next()).Take(wishes.Sample).ToList();
            Try(sample, reached);
        }
        finally { Directory.Delete(_folder, true); }
    }

    private static string Describe(Change it, string reached) => $"{it.File}:{it.Line}  {it.Text}  ({reached})";

    /// <summary>Whoever goes on working in the tree disturbs nothing.</summary>
    private void Copy()
    {
        // Left by a search that was broken off.
        if (Directory.Exists(_folder)) Directory.Delete(_folder, true);
        foreach (var file in Shell.Read("git", "-C", _root, "ls-files", "-co", "--exclude-standard", "-z").Split('\0', StringSplitOptions.RemoveEmptyEntries).Where(it => File.Exists(Path.Combine(_root, it)))) CopyFile(file);
        foreach (var program in Directory.GetDirectories(Path.Combine(_root, "tests")).Select(it => Path.Combine(it, "bin", "Debug", "net10.0")).Where(Directory.Exists))
        {
            foreach (var file in Directory.GetFiles(program, "*", SearchOption.AllDirectories)) CopyFile(Path.GetRelativePath(_root, file));
            File.Copy(typeof(Switch).Assembly.Location, Path.Combine(_folder, Path.GetRelativePath(_root, program), "Kaln.Breaks.dll"));
        }
    }

    private void CopyFile(string file)
    {
        var copy = Path.Combine(_folder, file);
        Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
        File.Copy(Path.Combine(_root, file), copy, true);
    }

    private List<Change> Change()
    {
        Chosen chosen = new(_root, wishes.Names, wishes.Since);
        List<Change> all = [];
        foreach (var file in Directory.GetFiles(Path.Combine(_root, "src"), "*.csproj", SearchOption.AllDirectories).Order().Where(it => chosen.Touches(Path.GetRelativePath(_root, Path.GetDirectoryName(it)!))))
        {
            Project project = new(_root, file);
            var changes = project.Find(chosen, wishes.Workers);
            if (changes.Count == 0) continue;
            foreach (var it in changes) it.Id = ++_most;
            Tell($"found {changes.Count} changes in {project.Name}");
            var changed = Path.Combine(_folder, project.Name + ".dll");
            all.AddRange(project.Write(changes, changed, wishes.Workers));
            foreach (var copy in Directory.GetFiles(Path.Combine(_folder, "tests"), project.Name + ".dll", SearchOption.AllDirectories))
            {
                File.Copy(changed, copy, true);
                _programs.Add(Path.GetRelativePath(Path.Combine(_folder, "tests"), copy).Split('/')[0]);
            }
            Tell($"compiled {project.Name} with {changes.Count} changes");
        }
        return all.Count > 0 ? all : throw new BreaksException("there is nothing to change");
    }

    /// <summary>Runs all tests once, and notes which changes they reach.</summary>
    private List<Test> Note()
    {
        ConcurrentQueue<List<Test>> classes = [];
        foreach (var program in _programs)
        {
            using Leader leader = new(_folder, program);
            var tests = leader.AskAll("list").Select(it => it.Split(' ', 3)).Select(it => new Test(program, it[0], it[1], it[2])).Where(it => it.Name.Contains(wishes.Tests)).ToList();
            Tell($"{program} has {tests.Count} tests");
            foreach (var group in tests.GroupBy(it => it.Class)) classes.Enqueue([.. group]);
        }
        List<Test> all = [.. classes.SelectMany(it => it)];
        var ran = 0;
        Work(() =>
        {
            Leader? leader = null;
            try
            {
                while (classes.TryDequeue(out var tests))
                {
                    foreach (var test in tests)
                    {
                        if (leader?.Program != test.Program)
                        {
                            leader?.Dispose();
                            leader = new(_folder, test.Program);
                            leader.Ask($"note {_most}");
                        }
                        if (leader.Ask($"run {test.Id}") is { } answer)
                        {
                            var words = answer.Split(' ', 3);
                            test.Milliseconds = int.Parse(words[0]);
                            test.Reached = [.. words[1].Split(',', StringSplitOptions.RemoveEmptyEntries).Select(int.Parse)];
                            test.Fault = words[2] == "" ? null : words[2];
                        }
                        else
                        {
                            test.Fault = $"never ended: {leader.Said}";
                            leader = null;
                        }
                        if (Interlocked.Increment(ref ran) % 500 == 0) Tell($"{ran} of {all.Count} tests have run");
                    }
                }
            }
            finally { leader?.Dispose(); }
        });
        foreach (var it in all.Where(it => it.Fault != null)) Tell($"left out, since it fails without a change: {it.Name}: {it.Fault}");
        Tell($"{all.Count} tests have run in {all.Sum(it => it.Milliseconds) / 1000} seconds of work");
        return [.. all.Where(it => it.Fault == null)];
    }

    private void Work(Action work)
    {
        var all = Enumerable.Range(0, wishes.Workers).Select(_ => Task.Factory.StartNew(work, TaskCreationOptions.LongRunning)).ToArray();
        Task.WaitAll(all);
    }

    private void Try(List<Change> sample, ILookup<int, Test> reached)
    {
        ConcurrentQueue<Change> left = new(sample);
        int noticed = 0, unnoticed = 0;
        Work(() =>
        {
            Dictionary<string, Leader> leaders = [];
            try
            {
                while (left.TryDequeue(out var change))
                {
                    var (finder, tried) = Try(change, [.. reached[change.Id]], leaders);
                    if (finder != null)
                    {
                        _noticed.AddOrUpdate((change.File, finder), 1, (_, n) => n + 1);
                        Interlocked.Increment(ref noticed);
                    }
                    else
                    {
                        Interlocked.Increment(ref unnoticed);
                        var line = Describe(change, tried);
                        lock (_lock)
                        {
                            Console.WriteLine(line);
                            File.AppendAllText(_unnoticed, line + "\n");
                        }
                    }
                    if ((noticed + unnoticed) % 50 == 0) Tell($"of {noticed + unnoticed} changes {unnoticed} went unnoticed");
                }
            }
            finally
            {
                foreach (var it in leaders.Values) it.Dispose();
            }
        });
        Tell($"of {noticed + unnoticed} changes {unnoticed} went unnoticed");
    }

    /// <returns>The test that notices it, if any does, and how many have tried.</returns>
    private (Test? Finder, string Tried) Try(Change change, List<Test> tests, Dictionary<string, Leader> leaders)
    {
        long start = Stopwatch.GetTimestamp(), patience = wishes.Patience;
        var tried = 0;
        var wasAsked = false;
        foreach (var test in tests.OrderByDescending(it => _noticed.GetValueOrDefault((change.File, it))).ThenBy(it => it.Milliseconds))
        {
            if (tried > 0 && Stopwatch.GetElapsedTime(start).TotalSeconds > patience) break;
            tried++;
            for (var isFresh = false; ; isFresh = true)
            {
                if (!leaders.TryGetValue(test.Program, out var leader)) leaders[test.Program] = leader = new(_folder, test.Program);
                // What hangs or crashes is noticed.
                var answer = leader.Ask($"try {change.Id} {test.Id}", 20_000 + test.Milliseconds * 20);
                if (answer?.Split(' ') is [var result, var asked])
                {
                    wasAsked |= asked == "True";
                    if (result == "failed") return (test, "");
                    if (result == "passed") break;
                    leader.Dispose();
                }
                leaders.Remove(test.Program);
                // An earlier change may have spoilt the process.
                if (answer == null || isFresh) return (test, "");
            }
        }
        if (!wasAsked) return TryFromStart(change, tests);
        return (null, tried == tests.Count ? $"reached by {tried} tests" : $"reached by {tests.Count} tests, {tried} of them tried");
    }

    /// <summary>Code that runs once in a process has to run with the change.</summary>
    private (Test? Finder, string Tried) TryFromStart(Change change, List<Test> tests)
    {
        var start = Stopwatch.GetTimestamp();
        foreach (var group in tests.GroupBy(it => it.Program))
        {
            using Leader leader = new(_folder, group.Key, change.Id);
            foreach (var test in group.OrderBy(it => it.Milliseconds))
                if (leader.Ask($"try {change.Id} {test.Id}", 20_000 + test.Milliseconds * 20) is not { } answer || answer.StartsWith("failed", StringComparison.Ordinal)) return (test, "");
                else if (Stopwatch.GetElapsedTime(start).TotalSeconds > wishes.Patience) break;
        }
        return (null, $"reached by {tests.Count} tests, once in a process");
    }
}
