using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Updates the row of waves above the board with the course of the battle.</summary>
public static class WavesHudSteps
{
    /// <summary>Shows a new turn. If no enemies are left, the player is told how to call the next wave.</summary>
    public static void HandleStartTurn(this WavesProgressHud hud, bool isHuman, int turns, IMatchState? state, BattleMenus menus)
    {
        if (!isHuman) hud.HandleNewEnemyTurnStarted(turns);
        else
        {
            hud.HandleNewPlayerTurnStarted(turns);
            if (state!.GetAllEnemyUnitsOfPlayer(state!.GetCurrentPlayerEntityId(), onlyHeroes: false).Count == 0) menus.HighlightEntTurnButton();
        }
    }

    public static void HandleStartSpawning(this WavesProgressHud hud, Action continueCallback)
    {
        hud.HandleEnemyWaveStartedSpawning();
        SoundPlayer.Instance?.OnOnslaughtNewWave();
        continueCallback();
    }

    /// <summary>Hides or shows the row, whose space is needed while the player reads about a unit or a tile.</summary>
    public static void MakeRoom(this WavesProgressHud hud, bool isNeeded)
    {
        if (isNeeded) hud.TemporarilyHide();
        else hud.ShowAfterTemporarilyHidden();
    }

    /// <summary>Updates the row after a death. The query has to know about the death already.</summary>
    public static void HandleDeadUnit(this WavesProgressHud hud, EntityId unitId, WavesBattleQuery query, List<WaveConfigDto> waves)
    {
        if (query.GetWaveIndexOfUnit(unitId) is { } wave && wave < waves.Count && query.AreAllRequiredUnitsOfWaveVisuallyDead(wave)) hud.CompleteWave(waves[wave].round);
    }
}
