using KalnBattle;

namespace KalnClient;

/// <summary>Collects the board, the units and the abilities of each battle between computers, and passes them on at its end.</summary>
public sealed class AutomaticBattleDataReporter(IBattleReportService battleReportService) : IBattleDataReporter
{
    private readonly List<(string Type, string Data)> _customData = [];
    private string _battleConfigId = "", _gameVersion = "";
    private bool _isReporting;

    /// <summary>Begins a report. The data of an unfinished one stays in it.</summary>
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
        // The list is emptied for the next battle.
        _customData.Clear();
    }
}
