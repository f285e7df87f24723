/*
 * Turns touches into moves, attacks, ability uses and selection changes for the player's selected
 * unit. OwnUnitState holds the touch handling that the cases share, and OwnUnitThatCanAttack adds
 * the display of targets. A finger coming down on the selected unit leads through
 * TouchWhileSelected to a finger-down state, and the lift either returns to the selected state,
 * performs an action or clears the selection. Enter(unit) must run before any touch is handled,
 * because the handlers work on _unit. While the finger is held, _isOffBoard is updated, and the
 * lift handlers read its last value.
 */
using KalnBattle;

namespace KalnClient;

/// <summary>
/// A unit of the player is selected. The effect of a touch depends on whether the unit has moved and attacked in this turn. Each case has three states: the finger comes down on the unit, the unit is selected, and the finger comes down on it again.
/// </summary>
public abstract class OwnUnitState(SelectionServices services) : BaseTapUnitSelectionState(services)
{
    /// <summary>Whether the finger is over a panel, where it cancels the action that it has begun.</summary>
    private bool _isOffBoard;

    /// <summary>
    /// The BaseState of each case supplies its own target states here, so the shared touch handling
    /// stays within the case. In the two cases that can still attack, forceStaySelected makes the
    /// selected state ignore one lift.
    /// </summary>
    private protected abstract void GoToSelected(bool forceStaySelected);
    private protected abstract void GoToSecondFingerDown();

    /// <summary>Handles the end of the first touch, which selects the unit if it ends there. A slight movement across the unit's edge is ignored.</summary>
    private protected void LiftFirstFinger(Vector3 position, IEntity? entityHit, IEntity? tileHit)
    {
        // A lift over the unit itself selects it however far the finger has travelled. Over
        // another entity, the finger must be on the board and still below the camera's movement
        // threshold. Beyond it, the touch is a pull, and over nothing it clears the selection.
        // False is passed so that the next lift is handled normally.
        if (entityHit == _unit || !_isOffBoard && entityHit != null && !TouchInformation.ShouldMoveCamera(position)) GoToSelected(false);
        else if (!TryRefusePull(position, entityHit, tileHit)) DeselectEverything();
    }

    /// <summary>Handles the end of the second touch, which uses an ability that the unit casts on itself.</summary>
    private protected void LiftSecondFinger(Vector3 position, IEntity? entityHit, IEntity? tileHit)
    {
        // A lift over the unit isn't a pull, so it goes on to the error flyout and then to the
        // self-cast. If neither applies, the second tap deselects the unit. A lift elsewhere skips
        // the self-cast and deselects unless a pull was refused or an error shown.
        if (!TryRefusePull(position, entityHit, tileHit) && !TryShowAbilityErrorFlyoutIfNecessaryFromCurrentTile(entityHit) && (entityHit != _unit || !TryActivatingSelfCastingAbilityFromCurrentTile())) DeselectEverything();
    }

    /// <summary>If the unit was dragged to a tile that it can't reach, it stays selected and the player is told why.</summary>
    private protected bool TryRefusePull(Vector3 position, IEntity? entityHit, IEntity? tileHit)
    {
        // A pull needs a target on the board other than the unit, and more movement than the
        // threshold allows for a tap. False leaves the decision to the caller.
        if (_isOffBoard || entityHit == null || entityHit == _unit || !TouchInformation.ShouldMoveCamera(position)) return false;
        // Kept in a local because Select can change the state before the flyout below needs the
        // unit.
        var unit = _unit;
        Select(unit);
        // An ability error explains a pull onto an actor better than a movement error, so it is
        // tried first. True is returned even if no tile is found and nothing is shown: the unit
        // has been selected again, and false would let the callers deselect it.
        if (entityHit.IsActor() && TryShowAbilityErrorFlyoutIfNecessaryFromAnyTile(entityHit) || (tileHit ?? entityHit.GetMainTile(_state)) is not { } tile) return true;
        // The first matching reason counts. A unit that has finished moving gets Moved, whatever
        // the tile. Otherwise a free tile gives Far, since just the distance is in the way, and an
        // occupied one gives Taken.
        _actions.FlyoutCannotGo(tile, unit.DidFinishMoving() ? CannotGo.Moved : tile.IsFreeTile(_state, allowSteppable: true, allowTemporaryTile: false, allowAnyUnit: false) ? CannotGo.Far : CannotGo.Taken);
        return true;
    }

    /// <summary>Starts a drag when the finger leaves the unit. A slight movement at the unit's edge is ignored.</summary>
    public override void OnFingerHeldDown(Vector3 position, IEntity? entityHit)
    {
        // Overwritten on each call, so a finger that crosses a panel and returns to the board
        // before lifting is no longer off the board.
        _isOffBoard = entityHit == null;
        UnlockTileIfNecessary(entityHit);
        // The camera's threshold serves here to tell a drag from a slight movement; the camera
        // itself isn't moved.
        if (TouchInformation.ShouldMoveCamera(position)) TryGoToMatchingSwipeControlState(_unit, entityHit);
    }

    /// <summary>Whether this tap on the unit answers a question about it.</summary>
    private protected bool IsAnswer(IEntity? entityHit) => entityHit == _unit && _actions.BoardSelection?.AskedTarget == _unit;

    private protected void TouchWhileSelected(IEntity? entityHit)
    {
        // The state must stay as it is, so that the lift can answer the question. Going to the
        // second-finger state would handle the lift as a repeated tap on the unit.
        if (IsAnswer(entityHit)) return;
        if (entityHit == _unit) GoToSecondFingerDown();
        else if (!TrySelectPlayerOwnedUnitWithActionLeft(entityHit, _unit)) TrySelectPlayerOwnedMachineWithActionLeft(entityHit);
    }

    /// <summary>Carries out the attack that the tutorial requires, if there is one.</summary>
    private protected bool TryForcedAttack(IEntity? entityHit)
    {
        if (!_visualBattleQuery.HasForceAttackUnit()) return false;
        if (entityHit.IsUnit() && TryAttackFromCurrentTile(entityHit, showFlyout: false)) _visualBattleQuery.FinishForceAttackUnit();
        // True even if the attack didn't happen. While a forced attack is pending, the callers
        // stop here, so other taps have no effect.
        return true;
    }

    /// <summary>Whether the tutorial has asked to keep the unit selected this one time.</summary>
    private protected bool StaysSelected(ref bool forceStaySelected)
    {
        // The flag is read and then cleared whatever the result, so it covers one lift at most.
        // Starting with true, the first call returns true unless the forced selection has been
        // reset, and the second returns false.
        var stays = forceStaySelected && !_visualBattleQuery.HasResetForcedUnitSelection();
        forceStaySelected = false;
        return stays;
    }
}

/// <summary>A state that shows the possible targets of the chosen ability.</summary>
public abstract class OwnUnitThatCanAttack(SelectionServices services) : OwnUnitState(services)
{
    public override void Enter(IEntity unit)
    {
        base.Enter(unit);
        _actions.ShowUsableUnits();
        // Comes before ShowFor, because the HUD call can select the ability that Ability is then
        // read for.
        _actions.ShowAbilitySelectionHudIfNecessaryAndSelect(unit, MainTile);
        ShowFor(Ability);
    }

    public override void AbilityTapped(IUnitAbility ability)
    {
        // The HUD is updated first because most display calls in ShowFor aren't given the ability.
        // The state isn't entered again, so ShowFor has to refresh everything that depends on the
        // ability.
        _actions.SelectAbilityInHud(ability);
        ShowFor(ability);
    }

    /// <summary>Uses the ability on its owner. If there is an open question, the tap on the icon only cancels it.</summary>
    public override void AbilitySelfCasted(IUnitAbility ability)
    {
        // Selecting the unit again drops the question. Without a question, a failed cast deselects
        // a unit that has finished moving, while one that can still move stays selected and gets
        // no flyout.
        if (_actions.BoardSelection is { AskedTarget: not null }) Select(_unit);
        else if (!TryAttackFromCurrentTile(_unit, showFlyout: _unit.DidFinishMoving()) && _unit.DidFinishMoving()) DeselectEverything();
    }

    private protected virtual void ShowFor(IUnitAbility? ability)
    {
        _actions.ShowObscuredTiles(_unit, MainTile);
        _actions.ShowAttackTargets(_unit);
        _actions.ShowDamagePredictions(_unit);
        _actions.HighlightUnit(_unit, ability, false);
        _actions.ShowAbilityAreaOfEffectIfNecessary(_unit, MainTile);
        ShowMatchingTopInfoBar(null, null);
    }
}

/// <summary>The unit can still move and attack.</summary>
public static class OwnUnit_didntMove_didntAttack
{
    public abstract class BaseState(SelectionServices services) : OwnUnitThatCanAttack(services)
    {
        private protected override void GoToSelected(bool forceStaySelected) => _stateChanger.OwnUnit_DidntMove_DidntAttack_UnitSelected(_unit, forceStaySelected);
        private protected override void GoToSecondFingerDown() => _stateChanger.OwnUnit_DidntMove_DidntAttack_FingerDownSecondTime(_unit);

        private protected override void ShowFor(IUnitAbility? ability)
        {
            // Tapping another ability doesn't leave the state, so tiles shown for the previous one
            // must be hidden explicitly when the new one rules out movement.
            if (BlocksMovement(ability))
            {
                _actions.HideMovementTiles();
                _actions.HidePossibleAttackTargets();
            }
            else
            {
                _actions.ShowMovementTiles(_unit);
                _actions.ShowPossibleAttackTargets(_unit, ability);
            }
            base.ShowFor(ability);
        }
    }

    public sealed class FingerDownOnUnitForFirstTime(SelectionServices services) : BaseState(services)
    {
        public override void LetGoOfFinger(IEntity? entityHit) => Select(_unit);

        public override void Enter(IEntity unit)
        {
            base.Enter(unit);
            // A first touch starts without a locked tile. The second-finger states don't do this
            // on entry; there the lock is checked while the finger is held.
            _actions.UnlockTile();
        }

        public override void OnFingerUpThisFrame(Vector3 position, IEntity? entityHit, IEntity? tileHit) => LiftFirstFinger(position, entityHit, tileHit);
    }

    public sealed class FingerDownOnUnitForSecondTime(SelectionServices services) : BaseState(services)
    {
        public override void LetGoOfFinger(IEntity? entityHit)
        {
            // Selecting the unit would cancel the open question, so a touch that answers it leaves
            // the state alone.
            if (!IsAnswer(entityHit)) Select(_unit);
        }

        public override void OnFingerUpThisFrame(Vector3 position, IEntity? entityHit, IEntity? tileHit) => LiftSecondFinger(position, entityHit, tileHit);
    }

    public sealed class UnitNormallySelected(SelectionServices services, bool forceStaySelected) : BaseState(services)
    {
        /// <summary>
        /// Holds the constructor's value until StaysSelected clears it at a lift.
        /// </summary>
        private bool _forceStaySelected = forceStaySelected;

        /// <summary>The entity that the tutorial expects to be touched. It replaces the one below the lifted finger.</summary>
        private IEntity? _forceEntityHit;

        protected override void OnFingerDownThisFrameInternal(Vector3 position, IEntity? entityHit)
        {
            // A touch that the tutorial expects is remembered and bypasses TouchWhileSelected, so
            // it can't change the selection before the lift. Any other touch resets the memory to
            // null.
            var isExpected = entityHit != null && _visualBattleQuery.IsTutorialExpectingAction(MainTile, entityHit.GetMainTile(_state));
            _forceEntityHit = isExpected ? entityHit : null;
            if (!isExpected) TouchWhileSelected(entityHit);
        }

        public override void OnFingerUpThisFrame(Vector3 position, IEntity? entityHit, IEntity? tileHit)
        {
            // The camera is stopped before any return below. The result is kept instead of
            // returning at once, because a lift over nothing deselects the unit even after a drag.
            var cameraStopped = TryStopCameraMovement();
            // If the expected touch began on tile A and the finger slipped to B, the lift still
            // counts for A.
            if (_forceEntityHit != null) (entityHit, tileHit) = (_forceEntityHit, _forceEntityHit.GetMainTile(_state));
            // The forced attack is checked first. While one is pending, StaysSelected isn't called
            // and its flag isn't used up.
            if (TryForcedAttack(entityHit) || StaysSelected(ref _forceStaySelected)) return;
            if (entityHit == null)
            {
                DeselectEverything();
            }
            else if (entityHit.IsTile() || IsTileWithSteppableUnit(entityHit) || IsTileTargeting)
            {
                tileHit = FindAim(tileHit);
                // Attacking the tile comes before moving, and moving to a place to attack from
                // comes before a plain move. After a drag none of this is tried, and the unit
                // stays selected.
                if (!(cameraStopped || TryAttackFromCurrentTileIfTileTargetAbility(tileHit, false) || TrySuggestingMovementTargetToAttackUnitFrom(tileHit)
                    || TrySelectTileAsMovementTarget(tileHit))) RefuseOrDeselect(entityHit, tileHit);
            }
            else if (entityHit.IsUnit())
            {
                // The chain is used for its order; its result is discarded. For an enemy out of
                // reach from here but not after a move, TryAttackFromCurrentTile fails and the
                // suggestion of a movement tile follows. If everything fails, the selection stays.
                _ = cameraStopped || TryMeetEnemy(entityHit) || TryShowAbilityErrorFlyoutIfNecessaryFromAnyTile(entityHit) || TryAttackFromCurrentTile(entityHit, false)
                    || TrySuggestingMovementTargetToAttackUnitFrom(entityHit) || TryChangeSelectedUnitIfNoAbilitySelected(entityHit);
            }
            else if (entityHit.IsMachine())
            {
                _ = cameraStopped || TryAttackFromCurrentTileIfMachineTargetAbility(entityHit, false) || TrySelectMachine(entityHit);
            }
        }

        /// <summary>Clears the hero's selection if the tutorial asks for a tap on an enemy, because the enemy's reach is shown only without a selected hero.</summary>
        private bool TryMeetEnemy(IEntity unit) => _visualBattleQuery.IsAskedToMeetEnemy() && !_visualBattleQuery.IsControlledByCurrentPlayer(unit)
            && !_visualBattleQuery.CanBeAttackedFromAnyMovementTile(_unit, unit) && TryChangeSelectedUnitIfNoAbilitySelected(unit);

        public override void OnFingerHeldDown(Vector3 position, IEntity? entityHit)
        {
            // A camera drag would set cameraStopped at the lift, and the action that the tutorial
            // expects would be skipped. The camera therefore stays still during such a touch and
            // while the selection is forced.
            if (_forceEntityHit == null && !_forceStaySelected) TryMoveCamera(position);
        }

        public override void OnMouseScroll()
        {
            if (_forceEntityHit == null && !_forceStaySelected) TryMoveCameraWithScrollWheel();
        }
    }
}

/// <summary>The unit can attack from where it stands.</summary>
public static class OwnUnit_moved_didntAttack
{
    /// <summary>
    /// Doesn't override ShowFor, so targets are displayed but no movement tiles are requested.
    /// </summary>
    public abstract class BaseState(SelectionServices services) : OwnUnitThatCanAttack(services)
    {
        private protected override void GoToSelected(bool forceStaySelected) => _stateChanger.OwnUnit_Moved_DidntAttack_UnitSelected(_unit, forceStaySelected);
        private protected override void GoToSecondFingerDown() => _stateChanger.OwnUnit_Moved_DidntAttack_FingerDownSecondTime(_unit);
    }

    public sealed class FingerDownOnUnitForFirstTime(SelectionServices services) : BaseState(services)
    {
        public override void LetGoOfFinger(IEntity? entityHit) => Select(_unit);

        public override void Enter(IEntity unit)
        {
            base.Enter(unit);
            _actions.UnlockTile();
        }

        public override void OnFingerUpThisFrame(Vector3 position, IEntity? entityHit, IEntity? tileHit)
        {
            // Handled before the flyout below, so a refused pull isn't followed by a second
            // message.
            if (TryRefusePull(position, entityHit, tileHit)) return;
            // The result is ignored: the message doesn't affect whether LiftFirstFinger keeps the
            // unit selected.
            if (entityHit != _unit) TryShowAbilityErrorFlyoutIfNecessaryFromSelectedTile(entityHit);
            LiftFirstFinger(position, entityHit, tileHit);
        }
    }

    public sealed class FingerDownOnUnitForSecondTime(SelectionServices services) : BaseState(services)
    {
        public override void LetGoOfFinger(IEntity? entityHit)
        {
            if (!IsAnswer(entityHit)) Select(_unit);
        }

        public override void OnFingerUpThisFrame(Vector3 position, IEntity? entityHit, IEntity? tileHit) => LiftSecondFinger(position, entityHit, tileHit);
    }

    public sealed class UnitNormallySelected(SelectionServices services, bool forceStaySelected, bool hasJustMoved) : BaseState(services)
    {
        private bool _forceStaySelected = forceStaySelected;

        protected override void OnFingerDownThisFrameInternal(Vector3 position, IEntity? entityHit)
        {
            // Directly after a move, a touch on the unit counts as the first one, so lifting it
            // selects the unit. As a second touch, the lift would cast an ability on the unit or
            // deselect it.
            if (hasJustMoved && entityHit == _unit && !IsAnswer(entityHit)) _stateChanger.OwnUnit_Moved_DidntAttack_FingerDownFirstTime(_unit);
            else TouchWhileSelected(entityHit);
        }

        public override void OnFingerUpThisFrame(Vector3 position, IEntity? entityHit, IEntity? tileHit)
        {
            var cameraStopped = TryStopCameraMovement();
            if (TryForcedAttack(entityHit) || StaysSelected(ref _forceStaySelected)) return;
            // FindAim replaces entityHit below, but TryChooseOtherHero needs what was really under
            // the finger.
            var tapped = entityHit;
            if (IsTileTargeting) entityHit = FindAim(tileHit);
            // A steppable unit's tile is no movement target here, unlike in the case where the
            // unit can still move, so the tap deselects.
            if (entityHit == null || !IsTileTargeting && IsTileWithSteppableUnit(entityHit))
            {
                DeselectEverything();
            }
            else if (entityHit.IsUnit() || IsTileTargeting)
            {
                // The && binds more tightly than the ||, so another hero is considered just when a
                // tile-targeting ability can't hit the aim. If that doesn't apply or fails, the
                // normal order follows: error, attack, change of selection.
                _ = cameraStopped || IsTileTargeting && !CanAttack(_unit, _unit.GetActingPosition(_state), entityHit) && TryChooseOtherHero(tapped)
                    || TryShowAbilityErrorFlyoutIfNecessaryFromCurrentTile(entityHit) || TryAttackFromCurrentTile(entityHit, true) || TryChangeSelectedUnitIfNoAbilitySelected(entityHit);
            }
            else if (entityHit.IsMachine())
            {
                _ = cameraStopped || TryAttackFromCurrentTileIfMachineTargetAbility(entityHit, false) || TrySelectMachine(entityHit);
            }
            else if (entityHit.IsTile() && !cameraStopped)
            {
                // A tap on a tile can't move the unit any more, so it ends the selection. After a
                // camera movement the unit stays selected.
                DeselectEverything();
            }
        }

        /// <summary>Doesn't move the camera.</summary>
        public override void OnFingerHeldDown(Vector3 position, IEntity? entityHit) => TryTakePulledUnit(position);
    }
}

/// <summary>The unit attacked and can still move.</summary>
public static class OwnUnit_didntMove_didAttack
{
    /// <summary>
    /// Derives from OwnUnitState directly, so movement tiles are shown but no attack targets.
    /// </summary>
    public abstract class BaseState(SelectionServices services) : OwnUnitState(services)
    {
        public override void Enter(IEntity unit)
        {
            base.Enter(unit);
            _actions.ShowUsableUnits();
            _actions.ShowAbilitySelectionHudIfNecessaryAndSelect(unit, MainTile);
            _actions.ShowMovementTiles(unit);
            ShowMatchingTopInfoBar(null, null);
        }

        private protected override void GoToSelected(bool forceStaySelected) => _stateChanger.OwnUnit_DidntMove_DidAttack_UnitSelected(_unit, forceStaySelected);
        private protected override void GoToSecondFingerDown() => _stateChanger.OwnUnit_DidntMove_DidAttack_FingerDownSecondTime(_unit);
    }

    public sealed class FingerDownOnUnitForFirstTime(SelectionServices services) : BaseState(services)
    {
        public override void LetGoOfFinger(IEntity? entityHit) => Select(_unit);

        public override void Enter(IEntity unit)
        {
            base.Enter(unit);
            _actions.UnlockTile();
        }

        public override void OnFingerUpThisFrame(Vector3 position, IEntity? entityHit, IEntity? tileHit) => LiftFirstFinger(position, entityHit, tileHit);
    }

    public sealed class FingerDownOnUnitForSecondTime(SelectionServices services) : BaseState(services)
    {
        public override void LetGoOfFinger(IEntity? entityHit) => Select(_unit);

        public override void OnFingerUpThisFrame(Vector3 position, IEntity? entityHit, IEntity? tileHit)
        {
            // There is no self-cast to try, since the unit has attacked. A second tap on the unit
            // isn't a pull either, so it deselects the unit.
            if (!TryRefusePull(position, entityHit, tileHit)) DeselectEverything();
        }
    }

    public sealed class UnitNormallySelected(SelectionServices services) : BaseState(services)
    {
        protected override void OnFingerDownThisFrameInternal(Vector3 position, IEntity? entityHit) => TouchWhileSelected(entityHit);

        public override void OnFingerUpThisFrame(Vector3 position, IEntity? entityHit, IEntity? tileHit)
        {
            var cameraStopped = TryStopCameraMovement();
            if (entityHit == null)
            {
                DeselectEverything();
            }
            else if (entityHit.IsTile() || IsTileWithSteppableUnit(entityHit))
            {
                // tileHit is passed because entityHit may be the steppable unit standing on the
                // tile. A tap on an unreachable tile deselects, while a camera drag leaves the
                // selection alone.
                if (!cameraStopped && !TrySelectTileAsMovementTarget(tileHit)) DeselectEverything();
            }
            else if (!cameraStopped)
            {
                // Tiles were handled above, so anything that isn't a unit is tried as a machine.
                // If the attempt fails, the unit stays selected.
                _ = entityHit.IsUnit() ? TryChangeSelectedUnitIfNoAbilitySelected(entityHit) : TrySelectMachine(entityHit);
            }
        }

        public override void OnFingerHeldDown(Vector3 position, IEntity? entityHit) => TryMoveCamera(position);
        public override void OnMouseScroll() => TryMoveCameraWithScrollWheel();
    }
}

/// <summary>The unit has no actions left and is only shown.</summary>
public sealed class OwnUnit_moved_and_attacked(SelectionServices services) : BaseTapUnitSelectionState(services)
{
    public override void Enter(IEntity unit)
    {
        base.Enter(unit);
        UnlockTileIfNecessary(unit);
        _actions.ShowUnitAsInspected(unit);
        _actions.ShowUnitInfoBar(unit);
        _actions.HighlightSelectableUnits();
        _actions.ShowThreatening(unit);
    }

    protected override void OnFingerDownThisFrameInternal(Vector3 position, IEntity? entityHit)
    {
        if (!TrySelectPlayerOwnedUnitWithActionLeft(entityHit, _unit)) TrySelectPlayerOwnedMachineWithActionLeft(entityHit);
    }

    public override void OnFingerUpThisFrame(Vector3 position, IEntity? entityHit, IEntity? tileHit)
    {
        // Deselection comes first, so a tap on an own unit reaches that check before the one that
        // could select it again.
        if (!TryDeselectIfOwnUnitSelected(entityHit) && !TryChangeSelectedUnitIfNoAbilitySelected(entityHit) && !TrySelectMachine(entityHit)) DeselectEverything();
    }
}
