using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Keeps the row of waves above the board in step with the battle.</summary>
public static class WavesHudSteps
{
    /// <summary>Whoever has nobody left to fight is told how the next wave comes.</summary>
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

    /// <summary>For whoever reads about a unit or a tile.</summary>
    public static void MakeRoom(this WavesProgressHud hud, bool isNeeded)
    {
        if (isNeeded) hud.TemporarilyHide();
        else hud.ShowAfterTemporarilyHidden();
    }

    /// <summary>To be called once the query knows of it.</summary>
    public static void HandleDeadUnit(this WavesProgressHud hud, EntityId unitId, WavesBattleQuery query, List<WaveConfigDto> waves)
    {
        if (query.GetWaveIndexOfUnit(unitId) is { } wave && wave < waves.Count && query.AreAllRequiredUnitsOfWaveVisuallyDead(wave)) hud.CompleteWave(waves[wave].round);
    }
}
