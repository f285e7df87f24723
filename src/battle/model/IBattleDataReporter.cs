/*
 * Defines how a battle report is begun, filled and finished, with an implementation that ignores
 * each call, so callers can report without checking for null.
 */
namespace KalnBattle;

/// <summary>Collects facts about battles, for balancing.</summary>
public interface IBattleDataReporter
{
    void BeginReport(string battleConfigId, string gameVersion);
    void AddData(string type, string data);
    void FinishReport();
}

public sealed class NullBattleDataReporter : IBattleDataReporter
{
    public void BeginReport(string battleConfigId, string gameVersion) { }
    public void AddData(string type, string data) { }
    public void FinishReport() { }
}
