namespace KalnClient.Tests;

public class BuildOriginTests
{
    /// <summary>Games meet as long as their battles go the same way, however else they differ.</summary>
    [Theory]
    [InlineData("commit core battle meta main 7 none none", true, true, 7)]
    [InlineData("other core battle meta own 12 none none 300", true, true, 300)]
    [InlineData("other core battle newer main 8 none none", true, false, 8)]
    [InlineData("commit core battle meta main 7 none changed", true, false, 7)]
    [InlineData("commit core battle meta main 7 changed none", false, false, 7)]
    [InlineData("other newer battle meta main 8 none none", false, false, 8)]
    [InlineData("", false, false, 0)]
    public void RulesAreKnownByTheirSources(string lines, bool hasSameBattles, bool hasSameProgress, int number)
    {
        var known = Read("commit core battle meta main 7 none none");
        var build = Read(lines);
        Assert.Equal((hasSameBattles, hasSameProgress, number), (build.BattleVersion == known.BattleVersion, build.MetaVersion == known.MetaVersion, build.Number));

        static BuildOrigin Read(string lines)
        {
            var path = Path.GetTempFileName();
            File.WriteAllLines(path, lines.Split(' ', StringSplitOptions.RemoveEmptyEntries));
            try { return BuildOrigin.Read(path); }
            finally { File.Delete(path); }
        }
    }
}
