using System.Text.RegularExpressions;
using KalnCore;

namespace KalnClient.Tests;

/// <summary>
/// A file with a line for each of many situations, which tells what comes of it. So whatever changes is noticed everywhere, without a test for each.
/// </summary>
/// <remarks>A line that no longer holds is named with what comes and what goes. If that was meant, KALN_ANEW=1 ./check test Diary writes it anew.</remarks>
/// <param name="path">Below the folder of tests.</param>
internal sealed partial class Diary(params string[] path)
{
    public const string Separator = " | ";

    private readonly string _file = System.IO.Path.Combine([FindTests(), .. path]);
    private Dictionary<string, string>? _lines;

    /// <summary>Pages to which these lines lead have lines of their own, which tell their order: here it is no fault if two parts have changed places.</summary>
    public bool LeavesOrderToPages { get; init; }

    private static bool IsWrittenAnew => Environment.GetEnvironmentVariable("KALN_ANEW") is { Length: > 0 };

    private Dictionary<string, string> Lines => _lines ??= File.Exists(_file) ? File.ReadLines(_file).Select(line => line.Split(Separator, 2)).ToDictionary(it => it[0], it => it[1]) : [];

    public IEnumerable<string> Names => Lines.Keys;

    /// <summary>Whether a line of that name tells this as well.</summary>
    public bool Tells(string name, string entry) => Lines.GetValueOrDefault(name)?.Split(Separator).Contains(entry) == true;

    /// <summary>What a line tells after an entry, wherever that stands; nothing while lines are written anew.</summary>
    public IEnumerable<List<string>> WhatFollows(string name, string entry, int count)
    {
        var told = IsWrittenAnew ? [] : Split(Lines.GetValueOrDefault(name, ""));
        for (var i = told.IndexOf(entry); i >= 0 && i + count < told.Count; i = told.IndexOf(entry, i + 1)) yield return told.GetRange(i + 1, count);
    }

    /// <param name="mayMove">See <see cref="LeavesOrderToPages"/>.</param>
    /// <returns>What is wrong with the line of that name, if anything is.</returns>
    public string? FindFault(string name, IEnumerable<string> entries, bool mayMove = false) => Tell([Compare(name, entries, mayMove)]);

    /// <summary>Of all lines that belong to a situation. Where nothing comes of something, it has none.</summary>
    public string? FindFaults(string situation, IReadOnlyDictionary<string, List<string>> lines)
    {
        var start = $"{situation} => ";
        var gone = Names.Where(it => it.StartsWith(start, StringComparison.Ordinal) && !lines.ContainsKey(it[start.Length..])).ToList();
        return Tell([.. lines.Select(it => Compare(start + it.Key, it.Value)), .. gone.Select(it => Compare(it, []))]);
    }

    private string? Compare(string name, IEnumerable<string> entries, bool mayMove = false)
    {
        var text = string.Join(Separator, Count([.. entries])).ReplaceLineEndings(" ");
        var line = Lines.GetValueOrDefault(name, "");
        if (text == line || !IsWrittenAnew && (IsOnlyRenamed(line, text) || (mayMove || LeavesOrderToPages) && IsOnlyMoved(Split(line), Split(text)))) return null;
        if (IsWrittenAnew && text == "") Lines.Remove(name);
        else if (IsWrittenAnew) Lines[name] = text;
        string[] old = line.Split(Separator), now = text.Split(Separator);
        var (comes, goes) = (Except(now, old), Except(old, now));
        var change = comes.Count + goes.Count > 0 ? $"comes: {string.Join(Separator, comes)}\n    goes: {string.Join(Separator, goes)}"
            : now.Zip(old).First(it => it.First != it.Second) is var (here, before) ? $"stands elsewhere: {here} is where {before} was" : "";
        return $"{name}\n    {change}\n    now: {text}";
    }

    /// <summary>A page is told by the name of its class. One that no line knows yet, where one stood that is gone, is the same page with another name.</summary>
    private bool IsOnlyRenamed(string line, string text) =>
        Page().Replace(line, it => IsThere(it.Value) ? it.Value : "to a page") == Page().Replace(text, it => IsThere(it.Value) && !Pages.Contains(it.Value) ? "to a page" : it.Value);

    /// <summary>Whether all stands there but for two neighbouring parts that have changed places.</summary>
    private static bool IsOnlyMoved(List<string> old, List<string> now)
    {
        if (old.Count != now.Count) return false;
        var (start, end) = (0, old.Count);
        while (start < end && old[start] == now[start]) start++;
        while (end > start && old[end - 1] == now[end - 1]) end--;
        var (before, after) = (old[start..end], now[start..end]);
        return Enumerable.Range(1, Math.Max(0, before.Count - 1)).Any(i => before[i] == after[0] && before[i..].Concat(before[..i]).SequenceEqual(after));
    }

    /// <summary>Each entry by itself, however often it stands there.</summary>
    private static List<string> Split(string line) =>
        [.. line.Split(Separator).SelectMany(it => Times().Match(it) is { Success: true } times ? Enumerable.Repeat(it[..times.Index], int.Parse(times.Groups[1].Value)) : [it])];

    private HashSet<string> Pages => field ??= [.. Lines.Values.SelectMany(line => Page().Matches(line)).Select(it => it.Value)];

    private static bool IsThere(string page) => Type.GetType($"KalnClient.{page[3..]}, KalnClient") != null;

    private string? Tell(IEnumerable<string?> faults)
    {
        var found = string.Join('\n', faults.OfType<string>());
        if (found == "") return null;
        if (!IsWrittenAnew) return found;
        File.WriteAllLines(_file, Lines.OrderBy(it => it.Key, StringComparer.Ordinal).Select(it => $"{it.Key}{Separator}{it.Value}"));
        return null;
    }

    /// <summary>What is left of the entries without the others.</summary>
    public static List<string> Except(IEnumerable<string> entries, IEnumerable<string> others)
    {
        var left = entries.ToList();
        foreach (var other in others) left.Remove(other);
        return left;
    }

    private static IEnumerable<string> Count(List<string> entries)
    {
        for (var i = 0; i < entries.Count;)
        {
            var first = i++;
            while (i < entries.Count && entries[i] == entries[first]) i++;
            yield return i == first + 1 ? entries[first] : $"{entries[first]} ({i - first} times)";
        }
    }

    [GeneratedRegex(@"\bto [A-Z]\w+")] private static partial Regex Page();
    [GeneratedRegex(@" \((\d+) times\)$")] private static partial Regex Times();

    private static string FindTests()
    {
        var folder = new DirectoryInfo(AppContext.BaseDirectory);
        while (!Directory.Exists(System.IO.Path.Combine(folder.FullName, "tests"))) folder = folder.Parent!;
        return System.IO.Path.Combine(folder.FullName, "tests");
    }

    /// <summary>Time stands still, so that all that is left of it is the same each time.</summary>
    internal sealed class StillClock : TimeProvider, IDisposable
    {
        private readonly TimeProvider _former = TimeManager.Device;

        /// <summary>For those who wait.</summary>
        public TimeSpan Passed { get; set; }

        public StillClock() => TimeManager.Device = this;

        /// <summary>Whoever has travelled in time is back, and the difference to a server of this clock is forgotten.</summary>
        public void Dispose()
        {
            TimeManager.Device = _former;
            TimeManager.SetServerTime(default, default);
            TimeManager.SetTimeTravel(0, null);
        }

        public override DateTimeOffset GetUtcNow() => new DateTimeOffset(2026, 12, 24, 11, 0, 0, default) + Passed;
        public override long TimestampFrequency => TimeSpan.TicksPerSecond;
        public override long GetTimestamp() => Passed.Ticks;
    }
}
