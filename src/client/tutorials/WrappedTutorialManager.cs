/*
 * Forwards tutorial calls to the manager in Target, which is null until Init supplies one. While
 * it is null, queries give fixed neutral answers, commands do nothing, and the four callbacks are
 * kept in fields here. Each member tests Target anew on every call, so holders of this object can
 * keep their reference when the real manager arrives.
 */
namespace KalnClient;

/// <summary>Stands in for the tutorials until they can be made: they need the menus, and the menus need them. Until then no tutorial runs, and every move is allowed.</summary>
public sealed class WrappedTutorialManager : ITutorialManager
{
    /// <summary>
    /// Read and written only while Target is null; from then on the callback properties use the
    /// manager's own.
    /// </summary>
    private Action? _onStarted, _onFinished, _onFinishedOneShot, _onFinishedPreDeploy;

    public ITutorialManager? Target { get; private set; }

    public void Init(ITutorialManager tutorialManager) => Target = tutorialManager;

    public Action? OnTutorialStarted
    {
        // Getter and setter choose by the same test on Target, because += reads the old delegate
        // and writes back the combined one. If they chose differently, handlers would be lost or
        // mixed.
        get => Target == null ? _onStarted : Target.OnTutorialStarted;
        set => Set(ref _onStarted, value, (it, action) => it.OnTutorialStarted = action);
    }

    public Action? OnTutorialFinished
    {
        get => Target == null ? _onFinished : Target.OnTutorialFinished;
        set => Set(ref _onFinished, value, (it, action) => it.OnTutorialFinished = action);
    }

    public Action? OnTutorialFinishedOneShot
    {
        get => Target == null ? _onFinishedOneShot : Target.OnTutorialFinishedOneShot;
        set => Set(ref _onFinishedOneShot, value, (it, action) => it.OnTutorialFinishedOneShot = action);
    }

    public Action? OnTutorialFinishedPreDeploy
    {
        get => Target == null ? _onFinishedPreDeploy : Target.OnTutorialFinishedPreDeploy;
        set => Set(ref _onFinishedPreDeploy, value, (it, action) => it.OnTutorialFinishedPreDeploy = action);
    }

    /// <summary>
    /// Without a Target the left side is null, and null == true gives false.
    /// </summary>
    public bool IsBeforeDeploy => Target?.IsBeforeDeploy == true;
    public bool HasForceMove() => Target?.HasForceMove() == true;
    /// <summary>
    /// The comparison is != false here and in IsValidAction, since null != false gives true:
    /// without a manager the player has a free choice and moves are valid. With == true, moves
    /// would be refused until Init.
    /// </summary>
    public bool LeavesChoice() => Target?.LeavesChoice() != false;
    public bool IsValidAction(int fromCol, int fromRow, int toCol, int toRow) => Target?.IsValidAction(fromCol, fromRow, toCol, toRow) != false;
    public void CheckForNumberOfTurnStarts(int turns) => Target?.CheckForNumberOfTurnStarts(turns);
    public bool HasForceSelectUnit() => Target?.HasForceSelectUnit() == true;
    public bool HasResetForcedUnitSelection() => Target?.HasResetForcedUnitSelection() == true;
    public bool AsksToMeetEnemy() => Target?.AsksToMeetEnemy() == true;
    public bool HasPreventTileInspection() => Target?.HasPreventTileInspection() == true;
    public bool HasForceAttackUnit() => Target?.HasForceAttackUnit() == true;
    public bool HasFinishBattleCompletion() => Target?.HasFinishBattleCompletion() == true;
    public void CompleteStep() => Target?.CompleteStep();
    public bool IsTutorialActive() => Target?.IsTutorialActive() == true;
    public bool IsTutorialInSight() => Target?.IsTutorialInSight() == true;
    public bool TeachesEndOfTurn => Target?.TeachesEndOfTurn == true;
    public bool TakeBackButton() => Target?.TakeBackButton() == true;
    public bool TakeEnterKey() => Target?.TakeEnterKey() == true;
    public Engine.Button? FindAskedButton() => Target?.FindAskedButton();
    public (Tutorial.TutorialPart Step, TutorialElement Element)? FindAsked() => Target?.FindAsked();
    public Tutorial? GetTutorial(string id) => Target?.GetTutorial(id);

    public void InitializeBattle(CameraMovement cameraMovement) => Target?.InitializeBattle(cameraMovement);

    public void StartTutorial(Tutorial tutorial, int battleIndex, out bool didForceScreen, IInputController? inputController, Action<string>? handleStepReached)
    {
        // The out parameter needs a value even if Target is null, as ?. then skips the call that
        // would assign it. In that case the start request is dropped, not kept for later.
        didForceScreen = false;
        Target?.StartTutorial(tutorial, battleIndex, out didForceScreen, inputController, handleStepReached);
    }

    public void CancelTutorial() => Target?.CancelTutorial();
    /// <summary>
    /// Target stays set afterwards, so later calls still reach the same manager.
    /// </summary>
    public void Destroy() => Target?.Destroy();
    public Action? PutAside() => Target?.PutAside();

    /// <summary>
    /// The field is passed by ref so that one method can serve all four properties; the lambda
    /// names the matching property of the manager.
    /// </summary>
    private void Set(ref Action? own, Action? value, Action<ITutorialManager, Action?> set)
    {
        if (Target == null) own = value;
        else set(Target, value);
    }
}
