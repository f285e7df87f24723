/*
 * Checks which lines of a build's origin decide whether two games can meet. Each case is written
 * to a temporary file, read with BuildOrigin.Read and compared with one fixed build.
 */
namespace KalnClient.Tests;

public class BuildOriginTests
{
    /// <summary>Games meet as long as their battles go the same way, however else they differ.</summary>
    [Theory]
    [InlineData("core battle|meta|commit|main|7", true, true, 7)]
    [InlineData("battle core|meta|other|own|12|300", true, true, 300)]
    [InlineData("core battle|meta", true, true, 0)]
    [InlineData("core battle|meta|300", true, true, 300)]
    [InlineData("core battle|newer|other|main|8", true, false, 8)]
    [InlineData("core newer|meta|other|main|8", false, false, 8)]
    [InlineData("", false, false, 0)]
    public void RulesAreKnownByTheirSources(string lines, bool hasSameBattles, bool hasSameProgress, int number)
    {
        var known = Read("core battle|meta|commit|main|7");
        var build = Read(lines);
        // The order of words in the first line must not matter, and the number is expected from
        // the last line: "12|300" gives 300, not 12. Where that line is no number, 0 is expected.
        Assert.Equal((hasSameBattles, hasSameProgress, number), (build.BattleVersion == known.BattleVersion, build.MetaVersion == known.MetaVersion, build.Number));

        static BuildOrigin Read(string lines)
        {
            var path = Path.GetTempFileName();
            File.WriteAllLines(path, lines.Split('|', StringSplitOptions.RemoveEmptyEntries));
            try { return BuildOrigin.Read(path); }
            finally { File.Delete(path); }
        }
    }
}
