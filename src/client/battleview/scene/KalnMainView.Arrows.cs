#nullable disable annotations // no source before a battle
using Engine;

namespace KalnClient;

// For developers with cheats: from battle to battle, and from a battle to the tiles of its board.
public sealed partial class KalnMainView
{
    private void ListenForArrows()
    {
        if (!_globals.settings.IsCheatModeEnabled() || EventRouter.Selected != null || BoardEditor.IsOpen) return;
        if (Devices.KeyPressed(Key.Up)) RestartLastBattle();
        else if (Devices.KeyPressed(Key.Down)) BoardEditor.Show(_currentBattle.Board.Id, Universe, RestartLastBattle);
        else if (Devices.KeyPressed(Key.Right)) GoTo(_activeGameSource.NextBattle);
        else if (Devices.KeyPressed(Key.Left)) GoTo(_activeGameSource.PreviousBattle);
    }

    /// <summary>Modes with only one battle begin it anew.</summary>
    private void GoTo(Action other)
    {
        other();
        StartNextBattle();
    }
}
