/*
 * Handles touches while a machine of war is selected, with separate states for a machine that can
 * still act and one that cannot. With an action left, lifting the first touch on the machine
 * selects it; from then on a tap on a target attacks, and so does a new touch dragged from the
 * machine to a target. MachineBaseSelect supplies the shared ability handling, and its attacks
 * start from where the machine stands. The states hand over through _stateChanger, and each Enter
 * calls its base before it adds its own marks.
 */
using KalnBattle;

namespace KalnClient;

/// <summary>The base of the states with a selected machine of war, which has no tile and never moves.</summary>
public abstract class MachineBaseSelect(SelectionServices services) : BaseTapUnitSelectionState(services)
{
    protected IEntity _machine => _unit;

    public override void AbilityTapped(IUnitAbility ability)
    {
        // Only the possible targets depend on this check; the rest is redrawn for either kind of
        // ability. The null arguments further down stand where a unit would pass a tile.
        if (BlocksMovement(ability)) _actions.HidePossibleAttackTargets();
        else _actions.ShowPossibleAttackTargets(_machine, ability);
        _actions.SelectAbilityInHud(ability);
        _actions.ShowDamagePredictions(_machine);
        _actions.ShowAttackTargets(_machine);
        _actions.HighlightUnit(_machine, ability, false);
        _actions.ShowAbilityAreaOfEffectIfNecessary(_machine, null);
        ShowMatchingTopInfoBar(null, null);
    }

    public override void AbilitySelfCasted(IUnitAbility ability)
    {
        // The machine is its own target here. If the attack does not come about, the selection is
        // dropped.
        if (!TryAttackFromCurrentTile(_machine, showFlyout: true)) DeselectEverything();
    }

    /// <summary>
    /// Without an ability this is false, so callers go on to their next step, such as changing the
    /// selection.
    /// </summary>
    protected bool TryUseAbilityOnTarget(IEntity? target, bool showFlyout) => Ability != null && TryAttackFromCurrentTile(target, showFlyout);
}

public static class MachineSelection
{
    public abstract class BaseSelection(SelectionServices services) : MachineBaseSelect(services)
    {
        public override void Enter(IEntity machine)
        {
            base.Enter(machine);
            _actions.ShowUnitInfoBar(machine);
            _actions.ShowUsableUnits();
            _actions.ShowAbilitySelectionHudIfNecessary(machine, null);
            _actions.HighlightUnit(machine, null, false);
        }
    }

    public sealed class FingerDownOnMachineForFirstTime(SelectionServices services) : BaseSelection(services)
    {
        public override void LetGoOfFinger(IEntity? entityHit) => _stateChanger.OwnMachine_HasActionLeft_MachineSelected(_machine);

        public override void Enter(IEntity machine)
        {
            base.Enter(machine);
            // A tile can be locked as the place for a unit to attack from, which has no meaning
            // for a machine.
            _actions.UnlockTile();
        }

        public override void OnFingerUpThisFrame(Vector3 position, IEntity? entityHit, IEntity? tileHit)
        {
            // Lifting the finger elsewhere cancels the selection; this first touch cannot attack.
            if (entityHit == _machine) _stateChanger.OwnMachine_HasActionLeft_MachineSelected(_machine);
            else DeselectEverything();
        }
    }

    public sealed class FingerDownOnMachineForSecondTime(SelectionServices services) : BaseSelection(services)
    {
        /// <summary>
        /// The target whose confirmation is on show, or null. It keeps OnFingerHeldDown from
        /// showing the same one again while the finger rests on it.
        /// </summary>
        private IEntity? _swipeTarget;

        /// <summary>Keeps an open question when its target is tapped, because this tap is the answer.</summary>
        public override void LetGoOfFinger(IEntity? entityHit)
        {
            // The null check is needed because AskedTarget can be null as well: with no question
            // open and nothing below the finger, the comparison alone would find both equal and
            // the state would not change.
            if (entityHit == null || entityHit != _actions.BoardSelection?.AskedTarget) _stateChanger.OwnMachine_HasActionLeft_MachineSelected(_machine);
        }

        public override void Enter(IEntity machine)
        {
            base.Enter(machine);
            _actions.ShowAttackTargets(machine);
        }

        public override void OnFingerHeldDown(Vector3 position, IEntity? entityHit)
        {
            // This touch only answers the question. If the finger is dragged away, it moves the view.
            if (_actions.BoardSelection is { AskedTarget: not null })
            {
                LetGoOfFinger(entityHit);
                return;
            }
            // Example: dragging onto target A shows its confirmation, and resting there changes
            // nothing. Moving on to something that can't be attacked keeps A marked, another valid
            // target B replaces it, and only leaving every entity hides it. The explanation at the
            // end is reached only after such a change.
            if (Ability != null && entityHit != null && entityHit != _swipeTarget && CanAttack(_machine, UnitPosition.NullPosition(), entityHit))
            {
                _actions.ShowSwipeAttackConfirmation(_machine, entityHit);
                _swipeTarget = entityHit;
            }
            else if (entityHit == null && _swipeTarget != null)
            {
                _actions.HideAttackConfirmations();
                _swipeTarget = null;
            }
            else return;
            _actions.ExplainPulling(hasTarget: _swipeTarget != null);
        }

        public override void OnFingerUpThisFrame(Vector3 position, IEntity? entityHit, IEntity? tileHit)
        {
            // What lies below the finger now decides, not _swipeTarget. An error flyout ends the
            // handling and keeps the selection; if there is neither a flyout nor an attack,
            // everything is deselected.
            if (!TryShowAbilityErrorFlyoutIfNecessaryFromCurrentTile(entityHit) && !TryUseAbilityOnTarget(entityHit, showFlyout: false)) DeselectEverything();
        }
    }

    public sealed class MachineNormallySelected(SelectionServices services) : BaseSelection(services)
    {
        protected override void OnFingerDownThisFrameInternal(Vector3 position, IEntity? entityHit)
        {
            // A touch on the machine itself may become a drag to a target, so it gets its own
            // state.
            if (entityHit == _machine) _stateChanger.OwnMachine_HasActionLeft_FingerDownSecondTime(_machine);
            else TrySelectPlayerOwnedUnitWithActionLeft(entityHit, _machine);
        }

        public override void OnFingerUpThisFrame(Vector3 position, IEntity? entityHit, IEntity? tileHit)
        {
            // The result is kept because a lift that ends a camera drag must not also attack or
            // select in the branches that check it.
            var cameraStopped = TryStopCameraMovement();
            // While an attack is forced, the selection can't be changed or dropped here. Only an
            // attack on a unit that succeeds ends the forcing; other taps have no effect.
            if (_visualBattleQuery.HasForceAttackUnit())
            {
                if (entityHit.IsUnit() && TryUseAbilityOnTarget(entityHit, showFlyout: false)) _visualBattleQuery.FinishForceAttackUnit();
                return;
            }
            if (Ability == null)
            {
                if (!cameraStopped && !TryChangeSelectedUnitIfNoAbilitySelected(entityHit)) DeselectEverything();
                return;
            }
            // With a tile-targeting ability the tile replaces the entity as target, but the unit
            // that was really hit is still needed. Example: for unit U on tile T the attack is
            // tried on T, and if it fails, U may be selected.
            var unitHit = entityHit;
            if (IsTileTargeting) entityHit = tileHit;
            // From here the first step that returns true ends its chain, so attacking comes before
            // selecting. For another hero no flyout is shown, since the tap can still select him.
            if (entityHit == null || !IsTileTargeting && IsTileWithSteppableUnit(entityHit)) DeselectEverything();
            else if (entityHit.IsUnit() || IsTileTargeting)
                _ = cameraStopped || TryUseAbilityOnTarget(entityHit, showFlyout: !IsOtherHero(unitHit)) || TryChangeSelectedUnitIfNoAbilitySelected(unitHit);
            else if (entityHit.IsMachine()) _ = cameraStopped || TryAttackFromCurrentTileIfMachineTargetAbility(entityHit, false) || TrySelectMachine(entityHit);
            else if (entityHit.IsTile() && !cameraStopped) DeselectEverything();
        }

        public override void OnFingerHeldDown(Vector3 position, IEntity? entityHit) => TryMoveCamera(position);
        public override void OnMouseScroll() => TryMoveCameraWithScrollWheel();
    }
}

public static class MachineSelection_NoAction
{
    public abstract class BaseSelect(SelectionServices services) : MachineBaseSelect(services)
    {
        public override void Enter(IEntity machine)
        {
            base.Enter(machine);
            _actions.ShowUnitInfoBar(machine);
            _actions.ShowUnitAsInspected(machine);
            // Once the active ability is used, there is nothing left to choose, so its HUD is left
            // out.
            if (!machine.HasFlag(UnitFlag.ActiveAbilityUsed)) _actions.ShowAbilitySelectionHudIfNecessary(machine, null);
            _actions.HighlightSelectableUnits();
        }
    }

    public sealed class MachineSelected(SelectionServices services) : BaseSelect(services)
    {
        protected override void OnFingerDownThisFrameInternal(Vector3 position, IEntity? entityHit)
        {
            // Machines are tried only if no unit was selected by this touch.
            if (!TrySelectPlayerOwnedUnitWithActionLeft(entityHit, _machine)) TrySelectPlayerOwnedMachineWithActionLeft(entityHit);
        }

        public override void OnFingerUpThisFrame(Vector3 position, IEntity? entityHit, IEntity? tileHit)
        {
            // The steps run in order until one succeeds, and only if none does is the selection
            // dropped. A lift that ends a camera drag therefore keeps the machine selected.
            if (!TryStopCameraMovement() && !TryDeselectIfOwnUnitSelected(entityHit) && !TryChangeSelectedUnitIfNoAbilitySelected(entityHit)
                && !TrySelectMachine(entityHit)) DeselectEverything();
        }

        public override void OnFingerHeldDown(Vector3 position, IEntity? entityHit) => TryMoveCamera(position);
        public override void OnMouseScroll() => TryMoveCameraWithScrollWheel();
    }
}
