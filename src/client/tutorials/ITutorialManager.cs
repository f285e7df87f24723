namespace KalnClient;

/// <summary>Runs at most one tutorial. A step that has not come yet counts as well, once its turn is near.</summary>
public interface ITutorialManager
{
    Action? OnTutorialStarted { get; set; }

    /// <summary>Called for the next end or cancellation only.</summary>
    Action? OnTutorialFinishedOneShot { get; set; }
    Action? OnTutorialFinished { get; set; }
    bool HasForceMove();

    /// <summary>Whether this is the move that the step forces, or it forces none.</summary>
    bool IsValidAction(int fromCol, int fromRow, int toCol, int toRow);

    /// <param name="turns">Turns started so far by all players together.</param>
    void CheckForNumberOfTurnStarts(int turns);
    bool HasForceSelectUnit();
    bool HasResetForcedUnitSelection();
    bool HasPreventTileInspection();
    bool HasForceAttackUnit();
    bool HasFinishBattleCompletion();
    void CompleteStep();
    bool IsTutorialActive();
}
