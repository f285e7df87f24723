namespace KalnClient;

/// <summary>Runs at most one tutorial. The properties of a step already count shortly before it is shown.</summary>
public interface ITutorialManager
{
    Action? OnTutorialStarted { get; set; }

    /// <summary>Called at the next end or cancellation of a tutorial only.</summary>
    Action? OnTutorialFinishedOneShot { get; set; }
    Action? OnTutorialFinished { get; set; }
    bool HasForceMove();

    /// <summary>Whether the player can do anything: each action ends the step, and touches work as usual.</summary>
    bool LeavesChoice();

    /// <summary>Whether the step allows this move.</summary>
    bool IsValidAction(int fromCol, int fromRow, int toCol, int toRow);

    /// <param name="turns">The number of turns that all players together have started so far.</param>
    void CheckForNumberOfTurnStarts(int turns);
    bool HasForceSelectUnit();
    bool HasResetForcedUnitSelection();
    bool HasPreventTileInspection();

    /// <summary>Whether the step ends when the player looks at an enemy.</summary>
    bool AsksToMeetEnemy();
    bool HasForceAttackUnit();
    bool HasFinishBattleCompletion();
    void CompleteStep();
    bool IsTutorialActive();

    /// <summary>Whether the player sees a step now. A tutorial may also wait for its page, and then the game works as usual.</summary>
    bool IsTutorialInSight();

    /// <summary>Whether the player has to end the turn in this step or in a later one.</summary>
    bool TeachesEndOfTurn { get; }

    /// <summary>Handles the back key: it ends a conversation, and does nothing in a step that leaves no choice.</summary>
    /// <returns>Whether the key was used, so that it has no other effect.</returns>
    bool TakeBackButton();

    /// <summary>Handles the enter key in a battle: it ends a step that asks for no button, as soon as there was time to see its text.</summary>
    /// <returns>Whether the key was used, so that it has no other effect.</returns>
    bool TakeEnterKey();

    /// <summary>Returns the button that the current step asks for; null if it can't be reached.</summary>
    Engine.Button? FindAskedButton();

    /// <summary>Returns what the current step points at, with the step itself; null if it can't be reached.</summary>
    (Tutorial.TutorialPart Step, TutorialElement Element)? FindAsked();

    /// <summary>Whether the current step belongs to the time before units are deployed.</summary>
    bool IsBeforeDeploy { get; }
    Action? OnTutorialFinishedPreDeploy { get; set; }

    /// <summary>Returns null for an unknown id.</summary>
    Tutorial? GetTutorial(string id);

    /// <summary>Starts a tutorial, unless another one is running.</summary>
    /// <param name="didForceScreen">Whether another page was opened for it.</param>
    /// <param name="inputController">Null outside of battles.</param>
    /// <param name="handleStepReached">Called with the name of each step; may be null.</param>
    void StartTutorial(Tutorial tutorial, int battleIndex, out bool didForceScreen, IInputController? inputController, Action<string>? handleStepReached);

    /// <summary>Gives the camera of a battle, whose board a tutorial can hold still.</summary>
    void InitializeBattle(CameraMovement cameraMovement);

    /// <summary>Ends the tutorial. Callers that wait for its end are called.</summary>
    void CancelTutorial();

    /// <summary>Removes the tutorial with everything that it shows.</summary>
    void Destroy();

    /// <summary>Removes the tutorial for now.</summary>
    /// <returns>Goes on with the step that was shown; null if there was no tutorial.</returns>
    Action? PutAside();
}

/// <summary>Starts the tutorials before and after battles.</summary>
public interface IStartTutorialManager
{
    /// <returns>Whether the tutorial was started.</returns>
    bool TryStartTutorial(string tutorialId);
}
