using Engine;
using KalnBattle;

namespace KalnClient;

// Arrow keys for developers with cheats. With the control key they switch between battles, and between a battle and the editor of its board.
public sealed partial class KalnMainView : IBattleAndEditorFlowActions
{
    private BattleAndEditorFlowController? _flow;

    private BattleAndEditorFlowController Flow => _flow ??= new(this, () => BoardEditor.GetBoards(Universe));

    void IBattleAndEditorFlowActions.EditBoard(BoardConfiguration boardConfig, int spawnPointSetIndex) =>
        BoardEditor.Show(boardConfig, spawnPointSetIndex, Universe, Flow, () => Flow.LoadBattle(isRestart: true, skipUnitDeployment: false));

    void IBattleAndEditorFlowActions.PreviewBoard(BoardConfiguration boardConfig) => BoardEditor.Preview(boardConfig, Universe, Flow);

    void IBattleAndEditorFlowActions.RestartLastBattle()
    {
        BoardEditor.Close();
        HideWhatLiesOverIt();
        RestartLastBattle();
    }

    void IBattleAndEditorFlowActions.StartNextBattle()
    {
        HideWhatLiesOverIt();
        StartNextBattle();
    }

    /// <summary>Hides everything over the board, such as the result of a finished battle.</summary>
    private void HideWhatLiesOverIt()
    {
        HideEndScreens();
        _globals.menuSystems.HideAllMenus();
    }

    private void ListenForArrows()
    {
        if (_globals.settings.IsCheatModeEnabled()) Listen(Flow);
    }

    internal static void Listen(IBattleAndEditorFlowControls controls)
    {
        if (!KeyboardInputUtil.ControlActive() || KeyboardInputUtil.IsTyping) return;
        if (KeyboardInputUtil.GetKeyDown(Key.Up)) controls.OnArrowUpPressed();
        else if (KeyboardInputUtil.GetKeyDown(Key.Down)) controls.OnArrowDownPressed();
        else if (KeyboardInputUtil.GetKeyDown(Key.Right)) controls.OnArrowRightPressed();
        else if (KeyboardInputUtil.GetKeyDown(Key.Left)) controls.OnArrowLeftPressed();
    }
}
