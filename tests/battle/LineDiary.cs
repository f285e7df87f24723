namespace KalnBattle.Tests;

/// <summary>A file that tells in a line each what comes of many situations.</summary>
/// <remarks>A line that no longer holds is named with what stands there now. If that was meant, KALN_ANEW=1 ./check test Diary writes all lines anew.</remarks>
/// <param name="path">Below the folder of these tests.</param>
internal sealed class LineDiary(params string[] path)
{
    private const string Separator = " | ";

    private readonly string _file = Path.Combine([FindTests(), "battle", .. path]);

    /// <summary>All that stands there, by what the lines begin with.</summary>
    public Dictionary<string, string[]> Read() => File.Exists(_file) ? File.ReadLines(_file).Select(line => line.Split(Separator)).ToDictionary(it => it[0], it => it[1..]) : [];

    /// <param name="tell">What comes of the situation that a line begins with.</param>
    public void Check(Func<string, string> tell) =>
        Compare([.. File.ReadAllLines(_file).Select(line => line.Split(Separator)[0]).AsParallel().AsOrdered().Select(situation => $"{situation}{Separator}{tell(situation)}")]);

    public void Compare(List<string> lines)
    {
        if (Environment.GetEnvironmentVariable("KALN_ANEW") is { Length: > 0 }) File.WriteAllLines(_file, lines);
        var old = File.ReadAllLines(_file);
        Assert.True(old.SequenceEqual(lines), string.Join('\n', lines.Except(old).Concat(old.Except(lines).Select(line => $"    and not {line}"))));
    }

    private static string FindTests()
    {
        var folder = new DirectoryInfo(AppContext.BaseDirectory);
        while (!Directory.Exists(Path.Combine(folder.FullName, "tests"))) folder = folder.Parent!;
        return Path.Combine(folder.FullName, "tests");
    }
}
