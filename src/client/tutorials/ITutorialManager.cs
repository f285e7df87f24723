namespace KalnClient;

/// <summary>Runs at most one tutorial. A step that has not come yet counts as well, once its turn is near.</summary>
public interface ITutorialManager
{
    Action? OnTutorialStarted { get; set; }

    /// <summary>Called for the next end or cancellation only.</summary>
    Action? OnTutorialFinishedOneShot { get; set; }
    Action? OnTutorialFinished { get; set; }
    bool HasForceMove();

    /// <summary>Whatever the player does ends the step, and touches mean what they always do.</summary>
    bool LeavesChoice();

    /// <summary>Whether this is the move that the step forces, or it forces none.</summary>
    bool IsValidAction(int fromCol, int fromRow, int toCol, int toRow);

    /// <param name="turns">Turns started so far by all players together.</param>
    void CheckForNumberOfTurnStarts(int turns);
    bool HasForceSelectUnit();
    bool HasResetForcedUnitSelection();
    bool HasPreventTileInspection();

    /// <summary>The step in sight ends when the player looks at an enemy.</summary>
    bool AsksToMeetEnemy();
    bool HasForceAttackUnit();
    bool HasFinishBattleCompletion();
    void CompleteStep();
    bool IsTutorialActive();

    /// <summary>The player is taught at this moment. A lesson may also wait for its page, and then the game is as it always is.</summary>
    bool IsTutorialInSight();

    /// <summary>The player is to end the turn himself, now or in a later step.</summary>
    bool TeachesEndOfTurn { get; }

    /// <summary>A talk before a dark screen ends, and a step that leaves no choice holds the player. Otherwise the back key does what it always does.</summary>
    /// <returns>Whether nobody else may have the key.</returns>
    bool TakeBackButton();

    /// <summary>The one that the step in sight wants pressed, if it can be reached.</summary>
    Engine.Button? FindAskedButton();

    /// <summary>Whether the step that runs belongs to the time before units are deployed.</summary>
    bool IsBeforeDeploy { get; }
    Action? OnTutorialFinishedPreDeploy { get; set; }

    /// <summary>None for an unknown id.</summary>
    Tutorial? GetTutorial(string id);

    /// <summary>Does nothing while one runs.</summary>
    /// <param name="didForceScreen">Whether another page was opened for it.</param>
    /// <param name="inputController">None outside battles.</param>
    /// <param name="handleStepReached">Receives the name of each step; may be none.</param>
    void StartTutorial(Tutorial tutorial, int battleIndex, out bool didForceScreen, IInputController? inputController, Action<string>? handleStepReached);

    /// <summary>Whose board a tutorial may hold still.</summary>
    void InitializeBattle(CameraMovement cameraMovement);

    /// <summary>Whoever waits for the end goes on.</summary>
    void CancelTutorial();

    /// <summary>Removes what the running tutorial shows.</summary>
    void Destroy();
}

/// <summary>Starts what is due around a battle.</summary>
public interface IStartTutorialManager
{
    /// <returns>Whether the tutorial started.</returns>
    bool TryStartTutorial(string tutorialId);
}
