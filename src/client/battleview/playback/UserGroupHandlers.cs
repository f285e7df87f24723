/*
 * Joins position changes that follow each other in a group into one path, so that the unit walks
 * it in a single movement. Each position step is reported as finished once its node is stored, so
 * the steps run ahead of what is shown. The path is played when another kind of step comes next or
 * the group ends. The movement's callback then shows the flyouts of the last tiles and resumes
 * execution.
 */
using KalnBattle;

namespace KalnClient;

/// <summary>Moves a unit. Position changes that follow each other are shown as a single path.</summary>
public sealed class User_MoveUnit_GroupHandler(
    IQueueableStepHandlerFactory stepHandlerFactory, IQueueableGroupHandlerFactory groupHandlerFactory, IKalnGameViews views, ITileFlyouts tileFlyouts)
    : GenericGroupHandlerBase(stepHandlerFactory, groupHandlerFactory)
{
    private readonly List<UnitMovementPathNode> _path = [];
    private UnitView? _unitView;
    private UnitMovementPathNode _lastTilesToStepOn;

    protected override void ExecuteInternal()
    {
        _unitView = views.GetUnitView(Group.EntityId);
        base.ExecuteInternal();
    }

    protected override void ExecuteStepInternal(IMessage message)
    {
        if (message.Step!.Type != StepType.ChangePosition)
        {
            base.ExecuteStepInternal(message);
            return;
        }
        _lastTilesToStepOn = ChangePositionStepHandler.UnitMovementPathNodeFromStep(message.Step, views);
        _path.Add(_lastTilesToStepOn);
        WhenFinished(message)(message);
    }

    protected override void NextMessageInfo(IMessage nextMessage)
    {
        if (nextMessage.Step?.Type == StepType.ChangePosition) return;
        // If no positions were collected, MoveUnit resumes at once, so the pause lasts only when
        // there is a path to walk.
        PauseExecution();
        MoveUnit();
    }

    protected override void OnFinishedInternal() => MoveUnit();

    protected override void AbortInternal()
    {
        _unitView?.DeregisterOnFinishedMovement(OnFinishedMovement);
        _path.Clear();
        _lastTilesToStepOn = default;
    }

    private void MoveUnit()
    {
        // The view gets a copy, because the field is cleared here and later steps may fill it
        // again.
        List<UnitMovementPathNode> path = [.. _path];
        _path.Clear();
        if (path.Count > 0 && _unitView != null)
        {
            if (path[^1].FeetTiles is [var end, ..]) WayLook.Show(views, _unitView, end);
            _unitView.Move(path, OnFinishedMovement, true);
        }
        else ResumeExecution();
    }

    private void OnFinishedMovement()
    {
        ShowFlyoutsOfSpecialTiles();
        ResumeExecution();
    }

    private void ShowFlyoutsOfSpecialTiles()
    {
        var tiles = _lastTilesToStepOn.FeetTiles;
        // Cleared before the flyouts are shown, so each stop shows its tiles once.
        _lastTilesToStepOn = default;
        if (tiles == null || !_unitView!.IsHumanControlled()) return;
        foreach (var tile in tiles)
        {
            if (tile.ShouldShowFlyoutIfSteppedOn(_unitView)) tileFlyouts.ShowTileFlyout(tile.FlyoutPrefabIfSteppedOn(), tile.Position);
        }
    }
}

public sealed class User_PlaceUnit_GroupHandler(IQueueableStepHandlerFactory stepHandlerFactory, IQueueableGroupHandlerFactory groupHandlerFactory)
    : GenericGroupHandlerBase(stepHandlerFactory, groupHandlerFactory)
{
    protected override void AbortInternal() { }
}
