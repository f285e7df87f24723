#nullable disable annotations // no source before a battle
using KalnBattle;
using KalnCore;

namespace KalnClient;

/// <summary>What the arrow keys do while boards and battles are tried out.</summary>
public interface IBattleAndEditorFlowControls
{
    void OnArrowRightPressed();
    void OnArrowLeftPressed();
    void OnArrowUpPressed();
    void OnArrowDownPressed();
}

/// <summary>What the flow asks of the battle scene.</summary>
public interface IBattleAndEditorFlowActions
{
    void EditBoard(BoardConfiguration boardConfig, int spawnPointSetIndex);
    void PreviewBoard(BoardConfiguration boardConfig);
    void StartBattleOfActiveGameSource(bool skipUnitDeployment);
    void StartNextBattle();
    void RestartLastBattle();
}

/// <summary>Leads from looking at boards over changing them to playing on them, and back.</summary>
public sealed class BattleAndEditorFlowController(IBattleAndEditorFlowActions flowActions, List<BoardConfiguration> boards) : IBattleAndEditorFlowControls
{
    private interface IState : IBattleAndEditorFlowControls;

    private readonly IBattleAndEditorFlowActions _flowActions = flowActions;
    private readonly List<BoardConfiguration> _boards = boards;
    private readonly Dictionary<string, BoardConfiguration> _boardsById = boards.ToDictionary(board => board.Id ?? "");
    private IGameModeSource _gameModeSource;
    private IState _currentState;

    public void SetGameModeSource(IGameModeSource gameModeSource) => _gameModeSource = gameModeSource;

    public void OnArrowRightPressed() => _currentState?.OnArrowRightPressed();
    public void OnArrowLeftPressed() => _currentState?.OnArrowLeftPressed();
    public void OnArrowUpPressed() => _currentState?.OnArrowUpPressed();
    public void OnArrowDownPressed() => _currentState?.OnArrowDownPressed();

    public void PreviewBoard(BoardConfiguration board)
    {
        _currentState = new PreviewBoardState(this, board);
        _flowActions.PreviewBoard(board);
    }

    public void EditBoard(string boardId, int spawnPointSetIndex)
    {
        if (string.IsNullOrEmpty(boardId))
            KalnViewLogger.Log("EditBoard - No board ID defined. Might be not supported in this game mode.", LogTopic.Tools, LogLevel.Warning);
        else EditBoard(_boardsById[boardId], spawnPointSetIndex);
    }

    public void EditBoard(BoardConfiguration board, int spawnPointSetIndex = 0)
    {
        _currentState = new EditBoardState(this, board);
        _flowActions.EditBoard(board, spawnPointSetIndex);
    }

    /// <summary>Does nothing without a source.</summary>
    public void LoadBattle(bool isRestart, bool skipUnitDeployment)
    {
        if (_gameModeSource == null) return;
        _currentState = new CampaignModeBattleState(this);
        if (isRestart) _flowActions.RestartLastBattle();
        else _flowActions.StartBattleOfActiveGameSource(skipUnitDeployment);
    }

    /// <summary>The first and the last board stay where the list ends.</summary>
    private BoardConfiguration Neighbour(BoardConfiguration board, int by) => _boards[Math.Clamp(_boards.IndexOf(board) + by, 0, _boards.Count - 1)];

    private sealed class PreviewBoardState(BattleAndEditorFlowController flow, BoardConfiguration board) : IState
    {
        public void OnArrowRightPressed() => flow.PreviewBoard(flow.Neighbour(board, 1));
        public void OnArrowLeftPressed() => flow.PreviewBoard(flow.Neighbour(board, -1));
        public void OnArrowUpPressed() => flow.EditBoard(board);
        public void OnArrowDownPressed() => flow.EditBoard(board);
    }

    private sealed class EditBoardState(BattleAndEditorFlowController flow, BoardConfiguration board) : IState
    {
        public void OnArrowRightPressed() => flow.EditBoard(flow.Neighbour(board, 1));
        public void OnArrowLeftPressed() => flow.EditBoard(flow.Neighbour(board, -1));
        public void OnArrowUpPressed() => flow.PreviewBoard(board);
        public void OnArrowDownPressed() => flow.LoadBattle(isRestart: true, skipUnitDeployment: false);
    }

    private sealed class CampaignModeBattleState(BattleAndEditorFlowController flow) : IState
    {
        public void OnArrowRightPressed()
        {
            flow._gameModeSource.NextBattle();
            flow._flowActions.StartNextBattle();
        }

        public void OnArrowLeftPressed()
        {
            flow._gameModeSource.PreviousBattle();
            flow._flowActions.StartNextBattle();
        }

        public void OnArrowUpPressed() => flow._flowActions.RestartLastBattle();
        public void OnArrowDownPressed() => flow.EditBoard(flow._gameModeSource.GetBoardId(), flow._gameModeSource.GetSpawnPointSetIndex());
    }
}
