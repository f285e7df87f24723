/*
 * Lets the arrow keys move between previewing boards, editing them and playing battles. The
 * controller passes each key to its current state, and keys do nothing until a board or battle has
 * been opened. Its methods set the new state first and then call IBattleAndEditorFlowActions,
 * which changes the view. The states call these methods in turn, and each state is bound to one
 * board or one source of battles.
 */
using KalnBattle;
using KalnCore;

namespace KalnClient;

/// <summary>The actions of the arrow keys while boards and battles are tested.</summary>
public interface IBattleAndEditorFlowControls
{
    void OnArrowRightPressed();
    void OnArrowLeftPressed();
    void OnArrowUpPressed();
    void OnArrowDownPressed();
}

/// <summary>The actions that the flow needs from the view of battles and boards.</summary>
public interface IBattleAndEditorFlowActions
{
    void EditBoard(BoardConfiguration boardConfig, int spawnPointSetIndex);
    void PreviewBoard(BoardConfiguration boardConfig);
    void StartBattleOfActiveGameSource(bool skipUnitDeployment);
    void StartNextBattle();
    void RestartLastBattle();
}

/// <summary>Switches between looking at boards, editing them and playing on them.</summary>
/// <param name="getBoards">Returns the boards in their order. It is called only when the first board is opened, which few battles need.</param>
public sealed class BattleAndEditorFlowController(IBattleAndEditorFlowActions flowActions, Func<List<BoardConfiguration>> getBoards) : IBattleAndEditorFlowControls
{
    private interface IState : IBattleAndEditorFlowControls;

    private IGameModeSource? _gameModeSource;
    private IState? _currentState;

    /// <summary>
    /// Fetched once and then kept, so the same list serves all searches and steps to a neighbour.
    /// </summary>
    private List<BoardConfiguration> Boards => field ??= getBoards();

    /// <summary>
    /// A battle state that is already active keeps its old source until LoadBattle creates a new
    /// one.
    /// </summary>
    public void SetGameModeSource(IGameModeSource? gameModeSource) => _gameModeSource = gameModeSource;

    public void OnArrowRightPressed() => _currentState?.OnArrowRightPressed();
    public void OnArrowLeftPressed() => _currentState?.OnArrowLeftPressed();
    public void OnArrowUpPressed() => _currentState?.OnArrowUpPressed();
    public void OnArrowDownPressed() => _currentState?.OnArrowDownPressed();

    public void PreviewBoard(BoardConfiguration board)
    {
        _currentState = new PreviewBoardState(this, board);
        flowActions.PreviewBoard(board);
    }

    public void EditBoard(string? boardId, int spawnPointSetIndex)
    {
        // With a null or unknown id, the state and the view stay as they are.
        if (Boards.Find(board => board.Id == boardId) is { } board) EditBoard(board, spawnPointSetIndex);
        else KalnViewLogger.Log("EditBoard - No board ID defined. Might be not supported in this game mode.", LogTopic.Tools, LogLevel.Warning);
    }

    public void EditBoard(BoardConfiguration board, int spawnPointSetIndex = 0)
    {
        _currentState = new EditBoardState(this, board);
        flowActions.EditBoard(board, spawnPointSetIndex);
    }

    /// <summary>Loads the battle. Does nothing without a source.</summary>
    public void LoadBattle(bool isRestart, bool skipUnitDeployment)
    {
        if (_gameModeSource == null) return;
        _currentState = new CampaignModeBattleState(this, _gameModeSource);
        if (isRestart) flowActions.RestartLastBattle();
        else flowActions.StartBattleOfActiveGameSource(skipUnitDeployment);
    }

    /// <summary>The next board in the list. At its ends the board stays the same.</summary>
    private BoardConfiguration Neighbour(BoardConfiguration board, int by) => Boards[Math.Clamp(Boards.IndexOf(board) + by, 0, Boards.Count - 1)];

    private sealed class PreviewBoardState(BattleAndEditorFlowController flow, BoardConfiguration board) : IState
    {
        /// <summary>
        /// With five boards, going right from index 4 gives 5, which is limited to 4, so the same
        /// board is opened again. A board that isn't in the list has index -1, and both directions
        /// lead to the first board.
        /// </summary>
        public void OnArrowRightPressed() => flow.PreviewBoard(flow.Neighbour(board, 1));
        public void OnArrowLeftPressed() => flow.PreviewBoard(flow.Neighbour(board, -1));
        public void OnArrowUpPressed() => flow.EditBoard(board);
        public void OnArrowDownPressed() => flow.EditBoard(board);
    }

    private sealed class EditBoardState(BattleAndEditorFlowController flow, BoardConfiguration board) : IState
    {
        /// <summary>
        /// The spawn point set isn't carried over to the next board, which starts with set 0.
        /// </summary>
        public void OnArrowRightPressed() => flow.EditBoard(flow.Neighbour(board, 1));
        public void OnArrowLeftPressed() => flow.EditBoard(flow.Neighbour(board, -1));
        public void OnArrowUpPressed() => flow.PreviewBoard(board);
        /// <summary>
        /// As a restart, this doesn't use the value for skipping the deployment. Without a source
        /// the editing state remains.
        /// </summary>
        public void OnArrowDownPressed() => flow.LoadBattle(isRestart: true, skipUnitDeployment: false);
    }

    private sealed class CampaignModeBattleState(BattleAndEditorFlowController flow, IGameModeSource source) : IState
    {
        private readonly IBattleAndEditorFlowActions _actions = flow.Actions;

        public void OnArrowRightPressed()
        {
            // The source has to move on before the view is told to start the next battle. The
            // state stays the same, as it reads everything from the source.
            source.NextBattle();
            _actions.StartNextBattle();
        }

        public void OnArrowLeftPressed()
        {
            source.PreviousBattle();
            _actions.StartNextBattle();
        }

        public void OnArrowUpPressed() => _actions.RestartLastBattle();
        /// <summary>
        /// The source may have no board id, and then EditBoard only logs a warning and the battle
        /// stays active.
        /// </summary>
        public void OnArrowDownPressed() => flow.EditBoard(source.GetBoardId(), source.GetSpawnPointSetIndex());
    }

    /// <summary>
    /// Lets the nested battle state reach the constructor's parameter, which isn't a member that it
    /// could access through the controller.
    /// </summary>
    private IBattleAndEditorFlowActions Actions => flowActions;
}
