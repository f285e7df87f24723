/*
 * Checks that a battle report carries only the data added between its own BeginReport and
 * FinishReport. The reporter posts to a fake service that turns each report into one line of text,
 * so whole reports can be compared.
 */
namespace KalnClient.Tests;

public class AutomaticBattleDataReporterTests
{
    /// <summary>One list serves all battles.</summary>
    [Fact]
    public void EachBattleReportsOnlyWhatItHadItself()
    {
        Service service = new();
        AutomaticBattleDataReporter reporter = new(service);
        reporter.AddData("AbilityUsed", "too early");
        reporter.BeginReport("first", "1.0");
        reporter.AddData("AbilityUsed", "Heal");
        reporter.AddData("AbilityUsed", "Heal");
        reporter.FinishReport();
        reporter.AddData("AbilityUsed", "too late");
        reporter.BeginReport("second", "1.0");
        reporter.FinishReport();
        Assert.Equal(["first 1.0 AbilityUsed=Heal AbilityUsed=Heal", "second 1.0"], service.Reports);
    }

    private sealed class Service : IBattleReportService
    {
        public readonly List<string> Reports = [];

        /// <summary>
        /// Joined to text during the call, as a kept reference to the shared list would change with
        /// later battles.
        /// </summary>
        public void PostBattleReport(string battleConfigId, string gameVersion, IReadOnlyList<(string Type, string Data)> customData) =>
            Reports.Add(string.Join(' ', [battleConfigId, gameVersion, .. customData.Select(it => $"{it.Type}={it.Data}")]));
    }
}
