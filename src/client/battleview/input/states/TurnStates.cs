/*
 * Sets what the board shows and how it answers touches at the start of the match, during turns and
 * after the end. A state's Enter prepares the display through _actions, and its input handlers
 * then either act through _actions or ask _stateChanger for another state. A touch runs through
 * finger down, held and up. Where a state handles both dragging and tapping, finger up asks
 * TryStopCameraMovement first, so that the end of a drag does not count as a tap. AiTurnState and
 * AiTurn_ForbiddenCameraMovementState pass a touch back and forth and share one display routine.
 */
using KalnBattle;

namespace KalnClient;

/// <summary>Switches to the start of the match.</summary>
public sealed class StartingBattleState(SelectionServices services) : BaseSelectionState(services)
{
    public void Enter(bool skipUnitDeployment)
    {
        // UnitDeploymentState passes skipUnitDeployment: true, because its own Enter has already
        // deployed the lineup and the player may have rearranged it since.
        if (!skipUnitDeployment) _actions.DeployBattleLineup();
        _actions.StartMatch();
    }
}

public sealed class PlayerTurnState(SelectionServices services) : BaseSelectionState(services)
{
    public override void Enter()
    {
        _actions.HideCurrentTooltip();
        _actions.HighlightAllUnitsAndMachinesAsActive();
        DeselectEverything();
    }
}

/// <summary>The board still shows an earlier turn. Touches have to wait until it shows the current one.</summary>
public sealed class WaitingForPlayerTurnToEndVisuallyState(SelectionServices services) : BaseSelectionState(services);

public sealed class MatchEndedState(SelectionServices services) : BaseSelectionState(services)
{
    public override void Enter()
    {
        _actions.DeselectTile();
        _actions.DeselectUnit();
        _actions.HighlightAllCurrentPlayerUnitsAsAiTurn();
    }

    /// <summary>Does nothing, because the result appears in a moment.</summary>
    public override void HandleOnBackButtonPressed() { }
}

/// <summary>It is another player's turn, in which the player can look around.</summary>
public sealed class AiTurnState(SelectionServices services) : BaseSelectionState(services)
{
    /// <summary>
    /// Static, so that both states of this turn give the board the same look. The order of the
    /// highlights matters: all units are marked as active first, then those of the current player
    /// get the look of the AI turn on top.
    /// </summary>
    internal static void Show(IStateMachineActions actions)
    {
        actions.ResetInspectedTile();
        actions.HighlightAllUnitsAndMachinesAsActive();
        actions.HighlightAllCurrentPlayerUnitsAsAiTurn();
        actions.DeselectTile();
        actions.DeselectUnit();
    }

    public override void Enter() => Show(_actions);

    protected override void OnFingerDownThisFrameInternal(Vector3 position, IEntity? entityHit)
    {
        // If interaction is forbidden, any touch leads to the state without camera movement, and
        // no flyout appears. If it is allowed, only a touch on a human-controlled unit or its tile
        // does so, with the flyout. Any other touch stays here and may drag the camera.
        var isForbidden = _visualBattleQuery.IsCurrentHumanPlayerInteractionForbidden();
        if (!isForbidden && !IsHumanControlledUnitOrTileWithOne(entityHit)) return;
        if (!isForbidden) _actions.FlyoutEnemyTurn(entityHit);
        _stateChanger.AiTurn_ForbiddenCameraMovement();
    }

    public override void OnFingerHeldDown(Vector3 position, IEntity? entityHit) => TryMoveCameraIfNotHumanUnitHit(position, entityHit);

    public override void OnFingerUpThisFrame(Vector3 position, IEntity? entityHit, IEntity? tileHit)
    {
        if (TryStopCameraMovement()) return;
        // The old tile marking goes first, so a tap that hits nothing useful just clears it. A
        // machine takes precedence over a unit, and a unit over the tile.
        _actions.ResetInspectedTile();
        if (entityHit.IsMachine()) _actions.ShowUnitInfoBar(entityHit);
        else if (_visualBattleQuery.ClickableUnit(entityHit) is { } unit) _actions.ShowUnitInfoBar(unit);
        else if (IsValidInspectableTile(tileHit))
        {
            _actions.ShowTileInfoHud(tileHit);
            _actions.ShowTileAsInspected(tileHit);
        }
    }

    public override void OnMouseScroll() => TryMoveCameraWithScrollWheel();
}

/// <summary>The touch began on a unit of the player, so it must not drag the camera until the finger is lifted.</summary>
public sealed class AiTurn_ForbiddenCameraMovementState(SelectionServices services) : BaseSelectionState(services)
{
    public override void Enter() => AiTurnState.Show(_actions);
    public override void LetGoOfFinger(IEntity? entityHit) => _stateChanger.AiTurn();

    public override void OnFingerUpThisFrame(Vector3 position, IEntity? entityHit, IEntity? tileHit)
    {
        // The state changes before the info bar is shown, because entering AiTurnState deselects
        // the unit and resets the tile.
        _stateChanger.AiTurn();
        if (_visualBattleQuery.ClickableUnit(entityHit) is { } unit) _actions.ShowUnitInfoBar(unit);
    }
}

/// <summary>It is the turn of an opponent on another device. The player can inspect everything.</summary>
public sealed class SyncPvpEnemyTurnState(SelectionServices services) : BaseSelectionState(services)
{
    /// <summary>
    /// _entityHit is what lay under the finger when it went down, and _tile is the tile this state
    /// was entered with, or null.
    /// </summary>
    private IEntity? _entityHit, _tile;

    public void Enter(IEntity? tile)
    {
        Enter();
        _tile = tile;
        _actions.HighlightAllUnitsAndMachinesAsActive();
        _actions.DeselectTile();
        _actions.DeselectUnit();
        _actions.HideCurrentTooltip();
        _actions.HideEndTurnButton();
        if (tile == null) return;
        _actions.ShowTileInfoHud(tile);
        _actions.ShowTileAsInspected(tile);
    }

    protected override void OnFingerDownThisFrameInternal(Vector3 position, IEntity? entityHit) => _entityHit = entityHit;

    public override void OnFingerUpThisFrame(Vector3 position, IEntity? entityHit, IEntity? tileHit)
    {
        // The unit or machine counts from finger down, the tile from finger up. The first step
        // that succeeds ends the chain. Tapping the tile already shown passes null and so
        // deselects it: after entering with tile A, a tap on A gives null and a tap on B gives B.
        if (!TryStopCameraMovement() && !TryChangeSelectedUnit_SyncPvp(_entityHit) && !TryChangeSelectedMachine_SyncPvp(_entityHit)) InspectTileOrDeselect_SyncPvp(tileHit == _tile ? null : tileHit);
    }

    public override void OnFingerHeldDown(Vector3 position, IEntity? entityHit) => TryMoveCamera(position);
    public override void OnMouseScroll() => TryMoveCameraWithScrollWheel();
}

public abstract class SyncPvpInspection(SelectionServices services) : AInspectionState(services)
{
    public override void Enter(IEntity unit)
    {
        base.Enter(unit);
        // Comes after base.Enter, so that the button ends up hidden whatever that call shows.
        _actions.HideEndTurnButton();
    }

    public override void OnFingerUpThisFrame(Vector3 position, IEntity? entityHit, IEntity? tileHit)
    {
        // Deselecting is tried before changing the selection, so a tap that deselects does not
        // also select something. Unlike in SyncPvpEnemyTurnState, the entity under the lifted
        // finger counts, and the tile is passed on even if it was shown before.
        if (!TryStopCameraMovement() && !TryDeselectIfOwnUnitSelected_SyncPvp(entityHit) && !TryChangeSelectedUnit_SyncPvp(entityHit)
            && !TryChangeSelectedMachine_SyncPvp(entityHit)) InspectTileOrDeselect_SyncPvp(tileHit);
    }

    /// <summary>Moves the camera without changing to a state of the player's own turn.</summary>
    public override void OnMouseScroll() => TryMoveCameraWithScrollWheel();
}

public sealed class SyncPvpEnemyTurn_InspectUnitState(SelectionServices services) : SyncPvpInspection(services);
public sealed class SyncPvpEnemyTurn_InspectMachineState(SelectionServices services) : SyncPvpInspection(services);
