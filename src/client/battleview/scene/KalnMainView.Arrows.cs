#nullable disable annotations // no source before a battle
using Engine;

namespace KalnClient;

// For developers with cheats: with control and arrows from battle to battle, and from a battle to the tiles of its board.
public sealed partial class KalnMainView
{
    private void ListenForArrows()
    {
        if (!KeyboardInputUtil.ControlActive() || !_globals.settings.IsCheatModeEnabled() || BoardEditor.IsOpen) return;
        if (KeyboardInputUtil.GetKeyDown(Key.Up)) RestartLastBattle();
        else if (KeyboardInputUtil.GetKeyDown(Key.Down)) BoardEditor.Show(_currentBattle.Board.Id, Universe, RestartLastBattle);
        else if (KeyboardInputUtil.GetKeyDown(Key.Right)) GoTo(_activeGameSource.NextBattle);
        else if (KeyboardInputUtil.GetKeyDown(Key.Left)) GoTo(_activeGameSource.PreviousBattle);
    }

    /// <summary>Modes with only one battle begin it anew.</summary>
    private void GoTo(Action other)
    {
        other();
        StartNextBattle();
    }
}
