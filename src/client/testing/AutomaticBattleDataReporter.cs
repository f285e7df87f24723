using KalnBattle;

namespace KalnClient;

/// <summary>Collects which board, units and abilities each battle between computers had, and hands that on when the battle is over.</summary>
public sealed class AutomaticBattleDataReporter(IBattleReportService battleReportService) : IBattleDataReporter
{
    private readonly List<(string Type, string Data)> _customData = [];
    private string _battleConfigId = "", _gameVersion = "";
    private bool _isReporting;

    /// <summary>What an unfinished report has collected stays in it.</summary>
    public void BeginReport(string battleConfigId, string gameVersion) => (_battleConfigId, _gameVersion, _isReporting) = (battleConfigId, gameVersion, true);

    public void AddData(string type, string data)
    {
        if (_isReporting) _customData.Add((type, data));
    }

    public void FinishReport()
    {
        _isReporting = false;
        battleReportService.PostBattleReport(_battleConfigId, _gameVersion, _customData);
        (_battleConfigId, _gameVersion) = ("", "");
        // The next battle uses the same list.
        _customData.Clear();
    }
}
