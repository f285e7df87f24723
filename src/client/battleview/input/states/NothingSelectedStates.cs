/*
 * Handles touches, scrolling and the back button while no unit of the player is selected for an
 * action, including the inspection of units, machines and tiles and the turns that can just be
 * watched. A state reacts to a touch with a chain of Try calls: the first one that returns true
 * ends the chain, and if none does, the selection is usually cleared. What is displayed changes
 * through _actions, the state itself through _stateChanger. States that remember an entity must be
 * entered through the Enter overload that takes it, because later touches are compared with the
 * stored entity.
 */
using KalnBattle;

namespace KalnClient;

/// <summary>The states in the player's turn without a selection.</summary>
public static class NothingSelected
{
    public abstract class BaseState(SelectionServices services) : BaseSelectionState(services)
    {
        public override void Enter()
        {
            base.Enter();
            _actions.HighlightSelectableUnits();
            _actions.DeselectTile();
            _actions.DeselectUnit();
            // The state can also be entered when it isn't a human's turn, and then the button
            // isn't requested.
            if (IsHumanTurn()) _actions.ShowEndTurnButton();
        }

        public override void HandleOnBackButtonPressed() => DeselectOrPause();
    }

    public class NormalState(SelectionServices services) : BaseState(services)
    {
        /// <summary>
        /// What the finger came down on. The lift uses it for units and tiles, so a finger that
        /// slips to a neighbour before lifting still acts on the entity first touched.
        /// </summary>
        private IEntity? _entityHit;

        protected override void OnFingerDownThisFrameInternal(Vector3 position, IEntity? entityHit)
        {
            // Stored before the selection attempts, because a successful one returns early.
            _entityHit = entityHit;
            // Returning here keeps the checks below from changing the state again after a
            // selection.
            if (TrySelectPlayerOwnedUnitWithActionLeft(entityHit) || TrySelectPlayerOwnedMachineWithActionLeft(entityHit)) return;
            // Toggling the effect doesn't end the handling: the same touch still goes through the
            // next check, and its lift can still inspect the tile.
            if (TileEffectClicker.StaticEffectType != EffectType.None && entityHit?.IsTile() == true)
                _actions.ToggleTileEffect(entityHit, TileEffectClicker.StaticEffectType, TileEffectClicker.StaticTurns);
            // Reached when neither selection succeeded, for example because the unit has no action
            // left. The switch keeps a drag that starts on it from moving the camera.
            if (IsHumanControlledUnitOrTileWithOne(entityHit)) _stateChanger.NothingSelected_ForbiddenCameraMovement(entityHit);
        }

        public override void OnFingerUpThisFrame(Vector3 position, IEntity? entityHit, IEntity? tileHit)
        {
            if (!TryChangeSelectedUnitIfNoAbilitySelected(_entityHit) && !TrySelectMachine(entityHit) && !TryInspectTile(_entityHit)) DeselectEverything();
        }

        public override void OnFingerHeldDown(Vector3 position, IEntity? entityHit)
        {
            // Once the camera moves, Swipe_MovingCamera takes over, so the lift ends a drag and
            // isn't handled as a tap by this state. The position is passed on so that this frame's
            // movement isn't lost.
            if (IsMovingOrShouldMoveCamera(position)) _stateChanger.NothingSelected_MoveCamera(position);
        }

        public override void OnMouseScroll()
        {
            if (IsMovingOrShouldMoveCameraWithScrollWheel()) _stateChanger.NothingSelected_MoveCameraWithScrollWheel();
        }
    }

    /// <summary>The finger is on a unit of the player that can't be selected. Dragging it must not move the camera.</summary>
    public sealed class Swipe_ForbiddenCameraMovement(SelectionServices services) : BaseState(services)
    {
        private IEntity? _entityHit;

        public void Enter(IEntity? entityHit)
        {
            Enter();
            _entityHit = entityHit;
        }

        public override void LetGoOfFinger(IEntity? entityHit) => DeselectEverything();

        public override void OnFingerUpThisFrame(Vector3 position, IEntity? entityHit, IEntity? tileHit)
        {
            // A lift counts as a tap if it is over the entity first touched. Down on unit A and up
            // on tile B fails the first comparison, so the selection is cleared without trying to
            // select B.
            if (entityHit != _entityHit || !TryChangeSelectedUnitIfNoAbilitySelected(entityHit)) DeselectEverything();
        }
    }

    public sealed class Swipe_MovingCamera(SelectionServices services) : BaseState(services)
    {
        public void Enter(Vector3 position)
        {
            // Enter() clears the display first, then the camera moves in the same call that
            // changed the state.
            Enter();
            TryMoveCamera(position);
        }

        public void EnterWithScrollWheel()
        {
            Enter();
            TryMoveCameraWithScrollWheel();
        }

        public override void OnFingerHeldDown(Vector3 position, IEntity? entityHit) => TryMoveCamera(position);
        public override void OnMouseScroll() => TryMoveCameraWithScrollWheel();
        /// <summary>
        /// Shares the path of LetGoOfFinger, so both ways of ending the touch stop the camera and
        /// clear the selection.
        /// </summary>
        public override void OnFingerUpThisFrame(Vector3 position, IEntity? entityHit, IEntity? tileHit) => LetGoOfFinger(entityHit);

        public override void LetGoOfFinger(IEntity? entityHit)
        {
            TryStopCameraMovement();
            DeselectEverything();
        }
    }
}

/// <summary>Shows a unit or a machine that the player doesn't control at the moment.</summary>
public abstract class AInspectionState(SelectionServices services) : BaseTapUnitSelectionState(services)
{
    public override void Enter(IEntity unit)
    {
        base.Enter(unit);
        _actions.DeselectTile();
        _actions.DeselectUnit();
        _actions.ShowUnitInfoBar(unit);
        _actions.ShowUnitAsInspected(unit);
    }

    /// <summary>
    /// The camera moves without leaving the state. The lift handlers of the derived states
    /// therefore ask TryStopCameraMovement first, and a drag doesn't end the inspection.
    /// </summary>
    public override void OnFingerHeldDown(Vector3 position, IEntity? entityHit) => TryMoveCamera(position);

    /// <summary>Moves the camera. This ends the inspection of a machine, because it stands at the board's end.</summary>
    public override void OnMouseScroll()
    {
        // A machine's inspection ends when the scrolling really moves the camera; otherwise it
        // stays.
        if (!_unit.IsMachine()) TryMoveCameraWithScrollWheel();
        else if (IsMovingOrShouldMoveCameraWithScrollWheel()) _stateChanger.NothingSelected_MoveCameraWithScrollWheel();
    }
}

/// <inheritdoc/>
/// <remarks>The unit's reach is marked as well.</remarks>
public abstract class InspectionState(SelectionServices services) : AInspectionState(services)
{
    public override void Enter(IEntity unit)
    {
        base.Enter(unit);
        _actions.ShowZoneOfTerror(unit);
        _actions.HighlightSelectableUnits();
    }

    protected override void OnFingerDownThisFrameInternal(Vector3 position, IEntity? entityHit)
    {
        // The machine is tried if no unit could be selected. If both fail, nothing happens until
        // the finger lifts.
        if (!TrySelectPlayerOwnedUnitWithActionLeft(entityHit, _unit)) TrySelectPlayerOwnedMachineWithActionLeft(entityHit);
    }
}

public sealed class InspectEnemyState(SelectionServices services) : InspectionState(services)
{
    public override void OnFingerUpThisFrame(Vector3 position, IEntity? entityHit, IEntity? tileHit)
    {
        if (!TryStopCameraMovement() && !TrySelectMachine(entityHit) && !TryDeselectIfOwnUnitSelected(entityHit)
            && !TryChangeSelectedUnitIfNoAbilitySelected(entityHit)) DeselectEverything();
    }
}

public sealed class InspectMachineState(SelectionServices services) : InspectionState(services)
{
    public override void OnFingerUpThisFrame(Vector3 position, IEntity? entityHit, IEntity? tileHit)
    {
        // Deselection is tried before TrySelectMachine, so a tap on a machine reaches that check
        // first. InspectEnemyState has these two in the opposite order.
        if (!TryStopCameraMovement() && !TryDeselectIfOwnUnitSelected(entityHit) && !TryChangeSelectedUnitIfNoAbilitySelected(entityHit)
            && !TrySelectMachine(entityHit)) DeselectEverything();
    }
}

/// <summary>
/// Inspects one tile but otherwise behaves like NormalState, from which it inherits finger down,
/// dragging and scrolling. Lifting over the same tile again ends the inspection.
/// </summary>
public sealed class InspectTileState(SelectionServices services) : NothingSelected.NormalState(services)
{
    private IEntity? _tile;

    public void Enter(IEntity? tile)
    {
        // Comes first because it calls DeselectTile, and the tile is to be shown after that.
        Enter();
        _tile = tile;
        _actions.ShowTileInfoHud(tile);
        _actions.ShowTileAsInspected(tile);
    }

    public override void OnFingerUpThisFrame(Vector3 position, IEntity? entityHit, IEntity? tileHit)
    {
        // Checked before the base method, which could inspect the same tile anew. The null check
        // keeps a lift without a tile from matching an unset _tile.
        if (tileHit != null && tileHit == _tile) DeselectEverything();
        else base.OnFingerUpThisFrame(position, entityHit, tileHit);
    }
}

/// <summary>The player's turn in modes in which he can only watch.</summary>
public abstract class AOnlyInspectState(SelectionServices services) : BaseSelectionState(services)
{
    /// <summary>
    /// Treated like a held finger, so the camera check begins with the first frame of the touch.
    /// </summary>
    protected override void OnFingerDownThisFrameInternal(Vector3 position, IEntity? entityHit) => OnFingerHeldDown(position, entityHit);

    public override void OnFingerHeldDown(Vector3 position, IEntity? entityHit) => TryMoveCameraIfNotHumanUnitHit(position, entityHit);

    public override void OnFingerUpThisFrame(Vector3 position, IEntity? entityHit, IEntity? tileHit)
    {
        if (TryStopCameraMovement()) return;
        // A unit takes precedence over the tile. With unit A inspected, a tap on A returns to
        // OnlyInspect and a tap on B inspects B. If there is neither a unit nor a tile, the state
        // stays as it is.
        if (_visualBattleQuery.ClickableUnit(entityHit) is { } unit)
        {
            if (IsInspected(unit)) _stateChanger.OnlyInspect();
            else _stateChanger.OnlyInspect_InspectUnit(unit);
        }
        else if (tileHit != null)
        {
            if (!IsValidInspectableTile(tileHit) || IsInspected(tileHit)) _stateChanger.OnlyInspect();
            else _stateChanger.OnlyInspect_InspectTile(tileHit);
        }
    }

    public override void OnMouseScroll() => TryMoveCameraWithScrollWheel();

    /// <summary>Whether the entity is already inspected, so that a second tap ends the inspection.</summary>
    private protected virtual bool IsInspected(IEntity entity) => false;
}

public sealed class OnlyInspectState(SelectionServices services) : AOnlyInspectState(services)
{
    public override void Enter()
    {
        // The two inspecting states below don't derive from this class, so they don't repeat this
        // call when entered.
        AiTurnState.Show(_actions);
        base.Enter();
    }
}

public sealed class OnlyInspectState_InspectUnit(SelectionServices services) : AOnlyInspectState(services)
{
    /// <summary>
    /// Set by Enter(IEntity), which has to run before IsInspected can recognise a second tap.
    /// </summary>
    private IEntity _unit = null!;

    public void Enter(IEntity unit)
    {
        Enter();
        KalnViewLogger.AddBreadcrumb(KalnCore.LogTopic.BattleFSM, "Enter state OnlyInspectState_InspectUnit: unit: {0}", unit);
        _unit = unit;
        _actions.ShowUnitInfoBar(unit);
        _actions.ShowUnitAsInspected(unit);
    }

    private protected override bool IsInspected(IEntity entity) => entity == _unit;
}

public sealed class OnlyInspectState_InspectTile(SelectionServices services) : AOnlyInspectState(services)
{
    private IEntity _tile = null!;

    public void Enter(IEntity tile)
    {
        Enter();
        _tile = tile;
        _actions.ShowTileInfoHud(tile);
        _actions.ShowTileAsInspected(tile);
    }

    private protected override bool IsInspected(IEntity entity) => entity == _tile;
}
