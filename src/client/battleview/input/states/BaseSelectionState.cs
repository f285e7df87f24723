using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

public interface ITouchInformation
{
    void SetStartPosition(Vector3 position);
    bool ShouldMoveCamera(Vector3 position);
    bool ShouldMoveCameraWithScrollWheel();
    Vector3 TouchStartPosition { get; }
}

/// <summary>Knows where the touch began, and when it has become a drag.</summary>
public sealed class TouchInformation(int swipeThresholdInPixels, int scrollWheelSpeed) : ITouchInformation
{
    private readonly int _swipeThresholdInPixelsSquared = swipeThresholdInPixels * swipeThresholdInPixels;

    public Vector3 TouchStartPosition { get; private set; }

    public void SetStartPosition(Vector3 position) => TouchStartPosition = position;
    public bool ShouldMoveCamera(Vector3 position) => Vector3.DistanceSquared(position, TouchStartPosition) >= _swipeThresholdInPixelsSquared;
    public bool ShouldMoveCameraWithScrollWheel() => Devices.Scroll.Y * scrollWheelSpeed != 0;
}

/// <summary>The objects that all input states need.</summary>
public sealed record SelectionServices(
    IUnitSelectionFsmStateChanger StateChanger, IStateMachineActions Actions, IMatchState State, IVisualBattleQuery VisualBattleQuery, ITimeQuery? TimeQuery,
    ITouchInformation TouchInformation, IGameModeSource GameModeSource);

/// <summary>The base of the input states. Methods named "Try" return whether they have handled the touch, so that states can try several of them in turn.</summary>
public abstract class BaseSelectionState(SelectionServices services) : ISelectionState
{
    protected readonly IUnitSelectionFsmStateChanger _stateChanger = services.StateChanger;
    protected readonly IStateMachineActions _actions = services.Actions;
    protected readonly IMatchState _state = services.State;
    protected readonly IVisualBattleQuery _visualBattleQuery = services.VisualBattleQuery;
    protected readonly ITimeQuery _timeQuery = services.TimeQuery!;
    protected readonly ITouchInformation TouchInformation = services.TouchInformation;
    protected readonly IGameModeSource _gameModeSource = services.GameModeSource;
    protected bool _isMovingCamera;

    /// <summary>The hero on which the finger came down, if he is a possible target of the chosen ability.</summary>
    private IEntity? _pullable;

    public bool IsPopup => false;
    public bool ShouldBeAlwaysOnTop => false;
    public bool WouldUnregisterFromManagerIfBackButtonWerePressed() => false;

    public virtual void Enter() => _actions.ResetInspectedTile();

    /// <summary>Ends a drag of the camera when a turn begins. Otherwise the next drag of a hero would also move the board.</summary>
    public virtual void Leave() => TryStopCameraMovement();

    /// <summary>Ends a movement of the camera. The mouse wheel has no end of its own, and the next tap must not be lost.</summary>
    public virtual void LetGoOfFinger(IEntity? entityHit) => TryStopCameraMovement();

    public void OnFingerDownThisFrame(Vector3 position, IEntity? entityHit)
    {
        TouchInformation.SetStartPosition(position);
        // Whatever this touch does, an earlier answer would contradict it.
        _actions.EndAnswers();
        _pullable = null;
        OnFingerDownThisFrameInternal(position, entityHit);
    }

    protected virtual void OnFingerDownThisFrameInternal(Vector3 position, IEntity? entityHit) { }
    public virtual void OnFingerUpThisFrame(Vector3 position, IEntity? entityHit, IEntity? tileHit) { }
    public virtual void OnFingerHeldDown(Vector3 position, IEntity? entityHit) { }
    public virtual void OnMouseScroll() { }

    /// <summary>Opens the menu, whatever is shown.</summary>
    public virtual void HandleOnBackButtonPressed() => _actions.ShowPauseMenuIfButtonVisible();
    public virtual void AbilityTapped(IUnitAbility ability) { }
    public virtual void AbilitySelfCasted(IUnitAbility ability) { }

    // The camera

    protected bool TryMoveCamera(Vector3 position) => TryTakePulledUnit(position) || TryMoveCamera(IsMovingOrShouldMoveCamera(position));
    protected bool TryMoveCameraWithScrollWheel() => TryMoveCamera(IsMovingOrShouldMoveCameraWithScrollWheel());

    /// <summary>Moves the camera, unless the touch began on a unit of the player. Then the unit is dragged.</summary>
    protected bool TryMoveCameraIfNotHumanUnitHit(Vector3 position, IEntity? entityHit) => !IsHumanControlledUnitOrTileWithOne(entityHit) && TryMoveCamera(position);
    protected bool IsMovingOrShouldMoveCamera(Vector3 position) => _isMovingCamera || TouchInformation.ShouldMoveCamera(position);
    protected bool IsMovingOrShouldMoveCameraWithScrollWheel() => _isMovingCamera || TouchInformation.ShouldMoveCameraWithScrollWheel();

    /// <summary>Ends a drag of the camera. Returns true if there was one, so that lifting the finger is no tap.</summary>
    protected bool TryStopCameraMovement()
    {
        if (!_isMovingCamera) return false;
        _isMovingCamera = false;
        _actions.StopMovingCamera();
        return true;
    }

    /// <summary>Selects the touched hero when he is dragged. A mere tap would only aim at him.</summary>
    protected bool TryTakePulledUnit(Vector3 position)
    {
        if (_isMovingCamera || _pullable is not { } unit || !TouchInformation.ShouldMoveCamera(position)) return false;
        _pullable = null;
        return TryTouchUnitWithAction(unit);
    }

    private bool TryMoveCamera(bool move)
    {
        _isMovingCamera = move;
        if (move) _actions.StartMovingCamera();
        return move;
    }

    /// <summary>The back key clears the selection, or pauses the battle without one.</summary>
    protected void DeselectOrPause()
    {
        if (_visualBattleQuery.SelectedUnit != null) DeselectEverything();
        else _actions.ShowPauseMenuIfButtonVisible();
    }

    // Selecting

    protected void DeselectEverything() => _stateChanger.NothingSelectedOrWaitForPlayerTurnToVisuallyEnd();
    protected void DeselectEverything_SyncPvp() => _stateChanger.NothingSelected_SyncPvp();
    protected bool IsHumanTurn() => _visualBattleQuery.IsHumanPlaying();
    protected bool IsHumanControlledUnitOrTileWithOne(IEntity? entity) =>
        _visualBattleQuery.ClickableUnit(entity) is { } unit && _visualBattleQuery.IsControlledByHumanPlayer(unit);
    protected bool IsEnemy(IEntity unit) => !unit.IsControlledByCurrentPlayer(_state);
    protected bool IsTileWithSteppableUnit(IEntity entity) => entity.GetUnit(_state) is { } unit && unit.IsSteppable();

    /// <summary>Selects a unit. The state depends on the actions that the unit has left. A chosen ability stays chosen.</summary>
    protected void Select(IEntity unit)
    {
        if (unit.DidAttack()) _stateChanger.OwnUnit_DidntMove_DidAttack_UnitSelected(unit, false);
        else if (unit.DidFinishMoving()) _stateChanger.OwnUnit_Moved_DidntAttack_UnitSelected(unit, false);
        else _stateChanger.OwnUnit_DidntMove_DidntAttack_UnitSelected(unit, false);
    }

    protected bool TrySelectPlayerOwnedUnitWithActionLeft(IEntity? entity)
    {
        if (OwnUnitAt(entity) is not { } unit) return false;
        if (_visualBattleQuery.ForceSelectUnit(unit))
        {
            if (unit.DidntFinishMoveDidntAttack())
            {
                _stateChanger.OwnUnit_DidntMove_DidntAttack_UnitSelected(unit, true);
                return true;
            }
            if (unit.DidFinishMoveDidntAttack())
            {
                _stateChanger.OwnUnit_Moved_DidntAttack_UnitSelected(unit, true);
                return true;
            }
        }
        return TryTouchOwnUnit(unit);
    }

    protected bool TrySelectPlayerOwnedUnitWithActionLeft(IEntity? entityHit, IEntity currentlySelectedUnit)
    {
        if (OwnUnitAt(entityHit) is not { } unit || unit.IsSteppable())
        {
            if (_visualBattleQuery.ClickableUnit(entityHit) is { } aimedAt && aimedAt != currentlySelectedUnit && _visualBattleQuery.IsControlledByCurrentPlayer(aimedAt) && !aimedAt.IsSteppable() && aimedAt.HasActionLeft())
                _pullable = aimedAt;
            return false;
        }
        if (unit != currentlySelectedUnit) return unit.HasActionLeft() ? TryTouchUnitWithAction(unit) : TryTouchOwnUnit(unit);
        if (!unit.HasActionLeft() || unit.DidAttack()) return false;
        if (unit.DidFinishMoving()) _stateChanger.OwnUnit_Moved_DidntAttack_FingerDownSecondTime(unit);
        else _stateChanger.OwnUnit_DidntMove_DidntAttack_FingerDownSecondTime(unit);
        return true;
    }

    protected bool TrySelectPlayerOwnedMachineWithActionLeft(IEntity? entity)
    {
        if (!entity.IsMachine() || !entity.IsControlledByCurrentPlayer(_state) || !entity.HasActionLeft()) return false;
        _stateChanger.OwnMachine_HasActionLeft_FingerDownFirstTime(entity);
        return true;
    }

    protected bool TrySelectMachine(IEntity? entity)
    {
        if (!entity.IsMachine()) return false;
        if (IsEnemy(entity)) _stateChanger.InspectMachine(entity);
        else if (entity.HasActionLeft()) _stateChanger.OwnMachine_HasActionLeft_MachineSelected(entity);
        else _stateChanger.OwnMachine_HasNoActionLeft_MachineSelected(entity);
        return true;
    }

    protected bool TryChangeSelectedUnitIfNoAbilitySelected(IEntity? entity)
    {
        if (_visualBattleQuery.ClickableUnit(entity) is not { } unit) return false;
        if (IsEnemy(unit)) _stateChanger.InspectEnemy(unit);
        else if (!unit.HasActionLeft() || unit.DidAttack()) _stateChanger.OwnUnitWhichDidMoveAndDidAttack(unit);
        else
        {
            // The finger is already lifted. A state that waits for that would mistake the next tap for it.
            _actions.UnlockTile();
            Select(unit);
        }
        return true;
    }

    protected bool IsValidInspectableTile(IEntity? tile) => tile.IsTile() && tile.IsEmptyOrSteppable(_state) && tile.IsWalkable();

    protected bool TryInspectTile(IEntity? tile)
    {
        if (!IsValidInspectableTile(tile) || _visualBattleQuery.HasPreventTileInspection()) return false;
        _stateChanger.InspectTile(tile);
        return true;
    }

    protected void InspectTileOrDeselect_SyncPvp(IEntity? tile) => _stateChanger.NothingSelected_SyncPvp(IsValidInspectableTile(tile) ? tile : null);

    protected bool TryChangeSelectedUnit_SyncPvp(IEntity? entity)
    {
        if (_visualBattleQuery.ClickableUnit(entity) is not { } unit) return false;
        _stateChanger.InspectUnit_SyncPvp(unit);
        return true;
    }

    protected bool TryChangeSelectedMachine_SyncPvp(IEntity? entity)
    {
        if (_visualBattleQuery.ClickableEntity(entity) is not { } machine || !machine.IsMachine()) return false;
        _stateChanger.InspectMachine_SyncPvp(machine);
        return true;
    }

    /// <summary>Whether the entity is another hero of the player. If he is no possible target, a tap selects him.</summary>
    protected bool IsOtherHero(IEntity? entity) =>
        entity?.IsUnit() == true && !entity.IsSteppable() && entity != _visualBattleQuery.SelectedUnit && _visualBattleQuery.IsControlledByCurrentPlayer(entity);
    protected bool TryChooseOtherHero(IEntity? entity) => IsOtherHero(entity) && TryChangeSelectedUnitIfNoAbilitySelected(entity);

    /// <summary>Whether the unit is a target of the selected ability, so that a tap on it doesn't select it.</summary>
    protected bool IsTargetOfCurrentlySelectedAbility(IEntity unit)
    {
        var selected = _visualBattleQuery.SelectedUnit;
        if (selected == null || !_visualBattleQuery.IsControlledByCurrentPlayer(selected) || !selected.HasActionLeft()) return false;
        if (_visualBattleQuery.GetOrSelectedAbility(selected)?.ActiveAbility is not { } ability) return false;
        // If the ability tells its target to attack at once, but this friend has no enemy in reach and can still act, a tap selects him.
        if (unit != selected && unit.HasActionLeft() && !unit.IsEnemy(selected, _state) && _visualBattleQuery.IsWasted(selected, selected.GetActingPosition(_state), unit, ability.Type)) return false;
        var rule = _visualBattleQuery.GetInvalidTargetReason(selected, new(_visualBattleQuery.SelectedTile), unit, ability.Type).Type;
        return rule.IsValid() || rule.IsRangeRule() ||
            rule == TargetingRule.TargetMatchesDynamicRule && _visualBattleQuery.CanBeAttackedFromAnyMovementTile(selected, unit, ability.Type);
    }

    // Messages about taps without effect

    protected bool TryShowAbilityErrorFlyoutIfNecessaryFromCurrentTile(IEntity? entityHit) =>
        TryShowAbilityErrorFlyoutIfNecessary(entityHit, _visualBattleQuery.SelectedUnit?.GetMainTile(_state), null);
    protected bool TryShowAbilityErrorFlyoutIfNecessaryFromSelectedTile(IEntity? entityHit) =>
        TryShowAbilityErrorFlyoutIfNecessary(entityHit, _visualBattleQuery.SelectedTile, null);
    protected bool TryShowAbilityErrorFlyoutIfNecessaryFromAnyTile(IEntity entityHit) => TryShowAbilityErrorFlyoutIfNecessary(entityHit, null, null);

    protected bool TryShowAbilityErrorFlyoutIfNecessary(IEntity? entityHit, IEntity? casterTile, IEntity? tileHit)
    {
        if (entityHit == null || entityHit.IsMachinePlatform() || IsTileWithSteppableUnit(entityHit) || _visualBattleQuery.SelectedUnit is not { } selected) return false;
        if (_visualBattleQuery.GetOrSelectedAbility(selected) is not { ActiveAbility: { } ability } unitAbility) return false;
        if (entityHit.IsTile() && (!ability.IsTileTargeting || ability.IsAimedBelowEnemy && entityHit.IsEmptyOrSteppable(_state)))
        {
            if (entityHit != _visualBattleQuery.SelectedTile || !_visualBattleQuery.WaitsForTarget(selected, unitAbility)) return false;
            if (ability.IsEnemyTargeting) _actions.FlyoutSelectEnemy(entityHit);
            else _actions.FlyoutSelectFriend(entityHit);
            return true;
        }
        // An ability that hits all enemies around can also be aimed at an enemy. One that is only for its owner has no other target.
        if (ability.IsSelfCasting && entityHit.IsActor() && !_visualBattleQuery.IsControlledByCurrentPlayer(entityHit) && !_visualBattleQuery.CanBeAttackedFromAnyMovementTile(selected, entityHit, ability.Type))
        {
            var why = ability.IsEnemyTargeting ? _visualBattleQuery.GetMainInvalidTargetReasonForAllMovementTiles(selected, entityHit, ability.Type) : NoBrokenTargetingRule.Instance;
            _actions.FlyoutAbilityError(ability.IsEnemyTargeting && why.IsValid() ? new GenericBrokenTargetingRule(TargetingRule.TargetIsInRange) : why, entityHit);
            _actions.ShowUnitInfoBar(entityHit);
            return true;
        }
        if (entityHit == selected && !ability.IsSelfCasting) return false;
        // A unit can't move before it uses such an ability.
        if (ability.BlocksMovement) casterTile ??= selected.GetMainTile(_state);
        else if (_visualBattleQuery.CanBeAttackedFromAnyMovementTile(selected, entityHit)) return false;
        if (selected.IsMultiTileUnit())
        {
            KalnViewLogger.Log("Ability flyouts not supported for multi-tile units", LogTopic.BattleInput, LogLevel.Warning);
            return false;
        }
        var target = ability.IsTileTargeting && entityHit.IsUnit() && tileHit != null ? tileHit : entityHit;
        var rule = casterTile != null ? _visualBattleQuery.GetInvalidTargetReason(selected, new(casterTile), target, ability.Type)
            : selected.CanMove() && !selected.DidFinishMoving() ? _visualBattleQuery.GetMainInvalidTargetReasonForAllMovementTiles(selected, target, ability.Type)
            : _visualBattleQuery.GetInvalidTargetReason(selected, new(_visualBattleQuery.SelectedTile), target, ability.Type);
        if (ability.IsSelfCasting || rule.IsValid() || entityHit.IsActor() && _visualBattleQuery.IsControlledByCurrentPlayer(entityHit)) return false;
        _actions.FlyoutAbilityError(rule, entityHit);
        // Even a unit out of reach can be described.
        if (entityHit.IsActor()) _actions.ShowUnitInfoBar(entityHit);
        return true;
    }

    // Attacking without moving

    protected bool CanAttack(IEntity attacker, UnitPosition attackerPosition, IEntity? target) =>
        target != null && _visualBattleQuery.CanAttack(attacker, attackerPosition, target, _visualBattleQuery.GetOrSelectedAbility(attacker));
    protected bool CanAttack(IEntity attacker, IEntity? attackerTile, IEntity? target) => CanAttack(attacker, new UnitPosition(attackerTile), target);
    protected bool CanAttackFromLockedTile(IEntity attacker, IEntity target) =>
        _visualBattleQuery.LockedTile is { } tile && CanAttack(attacker, tile, target);

    protected bool TryAttackFromCurrentTile(IEntity attacker, IEntity? target, bool showFlyoutIfInvalidAbilityAttack)
    {
        var position = attacker.GetActingPosition(_state);
        if (target == null || !CanAttack(attacker, position, target)) return false;
        if (!_visualBattleQuery.DoesTutorialAllowAction(position.MainTile, target.GetMainTile(_state))) return false;
        if (_visualBattleQuery.GetOrSelectedAbility(attacker)?.ActiveAbility is { } ability
            && _visualBattleQuery.GetInvalidTargetReason(attacker, position, target, ability.Type) is var rule && rule.IsInvalid())
        {
            if (showFlyoutIfInvalidAbilityAttack) _actions.FlyoutAbilityError(rule, target);
            return false;
        }
        if (_actions.TryAskFirst(attacker, target)) return true;
        _actions.Attack(attacker, target);
        DeselectEverything();
        return true;
    }

    protected bool TryAttackFromCurrentTileIfMachineTargetAbility(IEntity attacker, IEntity target, bool showFlyout) =>
        _visualBattleQuery.GetOrSelectedAbility(attacker)?.ActiveAbility is { } ability && (ability.IsMachineTargeting || ability.IsActorTargeting)
        && TryAttackFromCurrentTile(attacker, target, showFlyout);

    private IEntity? OwnUnitAt(IEntity? entity) =>
        _visualBattleQuery.ClickableUnit(entity) is { } unit && _visualBattleQuery.IsControlledByCurrentPlayer(unit) && !IsTargetOfCurrentlySelectedAbility(unit) ? unit : null;

    private bool TryTouchOwnUnit(IEntity unit)
    {
        if (unit.IsSteppable()) return false;
        if (unit.HasTrait(UnitTrait.Summon))
        {
            // Objects such as rocks never act.
            if (!unit.HasTrait(UnitTrait.Object)) _actions.FlyoutActsByItself(unit);
            return false;
        }
        if (!unit.HasActionLeft())
        {
            if (unit.DidAttack())
            {
                _actions.FlyoutNoActionsLeft(unit);
                return false;
            }
            if (!unit.HasAbilitiesBlocked(includeNormalAttack: false))
            {
                _actions.FlyoutNoTargetsInRange(unit);
                return false;
            }
        }
        return TryTouchUnitWithAction(unit);
    }

    private bool TryTouchUnitWithAction(IEntity unit)
    {
        if (unit.DidntFinishMoveDidntAttack()) _stateChanger.OwnUnit_DidntMove_DidntAttack_FingerDownFirstTime(unit);
        else if (unit.DidFinishMoveDidntAttack() && unit.HasActionLeft()) _stateChanger.OwnUnit_Moved_DidntAttack_FingerDownFirstTime(unit);
        else if (unit.DidAttack() && !unit.DidFinishMoving()) _stateChanger.OwnUnit_DidntMove_DidAttack_FingerDownFirstTime(unit);
        else return false;
        return true;
    }
}

/// <summary>The base of the states with a selected unit.</summary>
public abstract class BaseUnitSelectionState(SelectionServices services) : BaseSelectionState(services)
{
    protected IEntity _unit = null!;
    private IEntity _currentEntityBelowFinger = null!;
    private Vector3 _fingerRestsAt;
    private float _secondsSinceAppStartOnEnter, _currentEntityBelowFinger_startTouchingTime, _fingerLastSeen;

    protected IUnitAbility? Ability => _visualBattleQuery.GetOrSelectedAbility(_unit);
    protected bool IsTileTargeting => Ability?.ActiveAbility?.IsTileTargeting == true;
    protected IEntity? MainTile => _unit.GetMainTile(_state);

    /// <summary>Whether the ability prevents the unit from moving first.</summary>
    protected static bool BlocksMovement(IUnitAbility? ability) => ability?.ActiveAbility is { BlocksMovement: true };

    /// <summary>The tile at which the ability is aimed. For a charge, a tap on a unit in its way stands for the tile beside the charging unit.</summary>
    protected IEntity? FindAim(IEntity? tileHit) => IsTileTargeting ? _actions.FindTileAgainst(_unit, tileHit) ?? tileHit : tileHit;

    public virtual void Enter(IEntity unit)
    {
        KalnViewLogger.AddBreadcrumb(LogTopic.BattleFSM, "Enter state [{0}]: {1}: {2}", GetType().Name, this is MachineBaseSelect ? "machine" : "unit", unit);
        _actions.ResetInspectedTile();
        _actions.SelectUnit(unit);
        _actions.ShowEndTurnButton();
        _secondsSinceAppStartOnEnter = _timeQuery.SecondsSinceAppStart();
        _unit = unit;
    }

    protected bool TryDeselectIfOwnUnitSelected(IEntity? selectedUnit)
    {
        if (selectedUnit?.Id != _unit.Id) return false;
        DeselectEverything();
        return true;
    }

    protected bool TryDeselectIfOwnUnitSelected_SyncPvp(IEntity? selectedUnit)
    {
        if (selectedUnit?.Id != _unit.Id) return false;
        DeselectEverything_SyncPvp();
        return true;
    }

    /// <summary>Clears the selection. For an ability that is aimed at tiles, an unreachable tile gets a message instead, and the selection stays.</summary>
    protected void RefuseOrDeselect(IEntity entityHit, IEntity? tile)
    {
        if (TryChooseOtherHero(entityHit)) return;
        if (!entityHit.IsUnit() && !IsTileTargeting || !TryShowAbilityErrorFlyoutIfNecessary(entityHit, null, tile)) DeselectEverything();
    }

    protected bool TryAttackFromCurrentTile(IEntity? target, bool showFlyout) => TryAttackFromCurrentTile(_unit, target, showFlyout);
    protected bool TryAttackFromCurrentTileIfMachineTargetAbility(IEntity target, bool showFlyout) =>
        TryAttackFromCurrentTileIfMachineTargetAbility(_unit, target, showFlyout);
    protected bool TryAttackFromCurrentTileIfTileTargetAbility(IEntity? target, bool showFlyout) => IsTileTargeting && TryAttackFromCurrentTile(target, showFlyout);
    protected bool TryActivatingSelfCastingAbilityFromCurrentTile() => TryAttackFromCurrentTile(_unit, showFlyout: false);

    /// <summary>Moves the unit to the tile and attacks from there. If the tutorial forbids that, the touch has no effect.</summary>
    protected bool TryAttackFromProvidedTile(IEntity? target, IEntity? providedTile)
    {
        if (providedTile == null || _unit.DidAttack() || !CanAttack(_unit, providedTile, target)) return false;
        // The unit itself would be on that tile then, and would use the ability on itself instead of another unit.
        if (target.IsTile() && target == providedTile && !IsTileTargeting) return false;
        if (!_visualBattleQuery.DoesTutorialAllowAction(providedTile, target.GetMainTile(_state))) return true;
        if (providedTile != MainTile) _actions.MoveUnit(_unit, providedTile);
        _actions.Attack(_unit, target);
        DeselectEverything();
        return true;
    }

    /// <summary>Uses the ability on its owner. If other units are possible targets too, the forecast is shown first.</summary>
    /// <param name="sign">The ability whose icon was tapped, at which messages are shown; null if the unit was tapped.</param>
    protected void UseOnItselfFrom(IEntity? tile, IUnitAbility? sign = null)
    {
        if (Ability?.ActiveAbility is not { IsSelfCasting: false } ability) TryAttackFromProvidedTile(_unit, tile);
        else if (_visualBattleQuery.IsWasted(_unit, new(tile), _unit, ability.Type))
        {
            if (sign != null) _actions.FlyoutNoTargetsInRange(sign);
            else _actions.FlyoutNoTargetsInRange(_unit);
        }
        else if (CanAttack(_unit, tile, _unit)) _stateChanger.SuggestMovementTile(_unit, _unit, tile, tile);
    }

    /// <param name="chosenTile">The tile that the player has chosen. It is also used for the next target in reach of it.</param>
    protected bool TrySuggestingMovementTargetToAttackUnitFrom(IEntity? target, IEntity? chosenTile = null)
    {
        if (FindPlaceToAttackFrom(target) is not { } tile) return false;
        if (tile == MainTile && _unit.DidFinishMoving()) _stateChanger.OwnUnit_Moved_DidntAttack_UnitSelected(_unit, false);
        else SuggestTile(target, tile, chosenTile);
        return true;
    }

    /// <returns>Null if the target is out of reach, or if it can be attacked without moving.</returns>
    protected IEntity? FindPlaceToAttackFrom(IEntity? target)
    {
        if (Ability?.ActiveAbility is not { } ability || ability.TargetIncludesFreeTile && ability.IsTileTargeting) return null;
        if (IsMultiTile("Movement suggestion not supported for multi-tile units") || target == null || _unit.DidAttack()) return null;
        return _visualBattleQuery.CanBeAttackedFromAnyMovementTile(_unit, target, ability.Type) ? _visualBattleQuery.GetBestTileToAttackFrom(_unit, target, ability.Type) : null;
    }

    /// <summary>Suggests a tile for the attack. If the player has chosen another one, he is told why the target can't be attacked from there.</summary>
    protected void SuggestTile(IEntity? target, IEntity? tile, IEntity? chosenTile)
    {
        if (chosenTile != null && chosenTile != tile) TellWhyNotFrom(chosenTile, target, isOtherMarked: tile != MainTile);
        _stateChanger.SuggestMovementTile(_unit, target, tile, chosenTile);
    }

    /// <param name="isOtherMarked">Whether the unit would attack from another tile instead, to which the next tap sends it.</param>
    protected void TellWhyNotFrom(IEntity tile, IEntity? target, bool isOtherMarked = false)
    {
        if (Ability?.ActiveAbility is { } ability && _visualBattleQuery.GetInvalidTargetReason(_unit, new(tile), target, ability.Type) is var rule && rule.IsInvalid()) _actions.FlyoutNotFromThere(rule, target, tile, isOtherMarked);
    }

    /// <summary>Uses an ability on its owner if he is tapped and is one of its possible targets. Otherwise the tap would clear the selection.</summary>
    protected bool TryUseOnItself(IEntity entityHit, IEntity? tile)
    {
        if (entityHit != _unit || Ability is not { IsRegularAttack: false, ActiveAbility: { IsSelfCasting: false, IsTileTargeting: false, TargetingOptions.CanTargetCaster: true } } || !CanAttack(_unit, tile, _unit)) return false;
        UseOnItselfFrom(tile);
        return true;
    }

    protected bool TrySelectTileAsMovementTarget(IEntity? tile)
    {
        if (BlocksMovement(Ability)) return false;
        if (tile == null || !tile.IsEmptyOrSteppable(_state) || !_visualBattleQuery.IsInMovementRange(_unit, tile))
        {
            if (tile == null || !_visualBattleQuery.IsTeleporting(_unit) || tile.GetUnit(_state) is not { } blocker || !blocker.IsPowerUp()) return false;
            _actions.FlyoutDeepstrikeOntoPowerUp(tile);
            return true;
        }
        if (!_unit.IsAlive(_state) || IsMultiTile("Normal movement input is not supported for multi-tile units")) return false;
        _stateChanger.SelectMovementTarget(_unit, tile);
        return true;
    }

    /// <summary>Moves the unit at a second tap on the chosen tile, or uses its ability there.</summary>
    protected bool TryToMoveUnitIfMovementConfirmedOrAttackIfValidSelfCastConfirmed(IEntity previouslySelectedTile, IEntity? newTile)
    {
        if (previouslySelectedTile == null || previouslySelectedTile.Id != newTile?.Id) return false;
        var ability = Ability;
        if (!_visualBattleQuery.DoesTutorialAllowAction(MainTile, newTile))
        {
            if (ability is { IsActiveAbility: true, IsRegularAttack: false }) return false;
            DeselectEverything();
            return true;
        }
        if (ability?.ActiveAbility is { } active && (active.IsSelfCasting || active.IsTileTargeting && !active.IsAimedBelowEnemy))
        {
            var (from, target) = active.IsSelfCasting ? (new UnitPosition(newTile), _unit) : (_unit.GetUnitPosition(_state), newTile);
            var rule = _visualBattleQuery.GetInvalidTargetReason(_unit, from, target, active.Type);
            if (rule.IsInvalid())
            {
                _actions.FlyoutAbilityError(rule, newTile);
                return false;
            }
            if (active.IsSelfCasting) _actions.MoveUnit(_unit, newTile);
            _actions.Attack(_unit, target);
            DeselectEverything();
            return true;
        }
        // An ability without a target is not used, and the unit only moves.
        if (_visualBattleQuery.WaitsForTarget(_unit, ability)) return false;
        _actions.MoveUnit(_unit, newTile);
        if (_visualBattleQuery.CanAttackAnyUnitFromAnyTileWithAnyAbility(_unit)) _stateChanger.OwnUnit_Moved_DidntAttack_UnitSelected(_unit, false, hasJustMoved: true);
        else DeselectEverything();
        return true;
    }

    /// <summary>Follows the finger to another entity while it is held down.</summary>
    protected bool TryGoToMatchingSwipeControlState(IEntity? currentlySelectedEntity, IEntity? entityHit)
    {
        if (entityHit == null || entityHit == currentlySelectedEntity || !_visualBattleQuery.CanSwipe()) return false;
        SaveEntityBelowFinger(entityHit);
        if (!entityHit.IsUnit() || entityHit.IsSteppable())
        {
            var tile = entityHit.IsTile() ? entityHit : entityHit.GetMainTile(_state);
            if (tile == null || BlocksMovement(Ability) || !_visualBattleQuery.IsInMovementRange(_unit, tile)) return false;
            _stateChanger.Swipe_MovementTargetSelected(_unit, tile);
            return true;
        }
        if (entityHit == _unit)
        {
            if (!_unit.HasActionLeft() || _unit.DidAttack()) _stateChanger.OwnUnitWhichDidMoveAndDidAttack(_unit);
            else if (_unit.DidFinishMoving()) _stateChanger.OwnUnit_Moved_DidntAttack_FingerDownSecondTime(_unit);
            else _stateChanger.OwnUnit_DidntMove_DidntAttack_FingerDownSecondTime(_unit);
            return true;
        }
        if (_unit.DidAttack()) return false;
        if (!CanAttackFromLockedTile(_unit, entityHit) && CanAttack(_unit, MainTile, entityHit)) _stateChanger.Swipe_AttackTargetSelected(_unit, entityHit);
        else if (CanAttackFromLockedTile(_unit, entityHit) || _visualBattleQuery.CanBeAttackedFromAnyMovementTile(_unit, entityHit))
            _stateChanger.Swipe_MovementSuggestion(_unit, entityHit);
        else return false;
        return true;
    }

    protected void SaveEntityBelowFinger(IEntity entity)
    {
        if (entity == _currentEntityBelowFinger) return;
        (_currentEntityBelowFinger, _currentEntityBelowFinger_startTouchingTime) = (entity, _timeQuery.SecondsSinceAppStart());
        _fingerLastSeen = _currentEntityBelowFinger_startTouchingTime;
    }

    /// <summary>Locks a tile on which the finger rests as the place to attack from. A finger that slowly crosses a tile on its way to an enemy doesn't lock it.</summary>
    protected void LockTileIfNecessary(IEntity entity, Vector3 position)
    {
        const float Still = 16;
        if (!entity.IsTile() || entity == _visualBattleQuery.LockedTile) return;
        if (Vector3.DistanceSquared(position, _fingerRestsAt) > Still * Still)
        {
            if (_fingerRestsAt != default) _currentEntityBelowFinger_startTouchingTime = _fingerLastSeen = _timeQuery.SecondsSinceAppStart();
            _fingerRestsAt = position;
        }
        // Longer frames count only up to this limit, because the finger may have moved meanwhile.
        const float LongestFrame = 0.1f;
        var now = _timeQuery.SecondsSinceAppStart();
        _currentEntityBelowFinger_startTouchingTime += MathF.Max(0, now - _fingerLastSeen - LongestFrame);
        _fingerLastSeen = now;
        var rested = now - _currentEntityBelowFinger_startTouchingTime;
        if (entity != _currentEntityBelowFinger) SaveEntityBelowFinger(entity);
        else if (rested >= _visualBattleQuery.LockTileConfiguration.SecondsToLockTile) _actions.SetLockedTile(entity);
    }

    protected void UnlockTileIfNecessary(IEntity? entityHit)
    {
        var since = _timeQuery.SecondsSinceAppStart() - _secondsSinceAppStartOnEnter;
        if (_visualBattleQuery.LockedTile != null && entityHit == _unit && since >= _visualBattleQuery.LockTileConfiguration.SecondsToUnlockTile)
            _actions.UnlockTile(MainTile);
    }

    protected void ShowMatchingTopInfoBar(IEntity? selectedTile, IEntity? selectedTargetUnit)
    {
        if (Ability is { IsRegularAttack: false } ability) _actions.ShowAbilityInfoBar(ability, _unit);
        else if (selectedTile != null && selectedTargetUnit != null) _actions.ShowDamageInfoHud(_unit, selectedTargetUnit, selectedTile);
        else _actions.ShowUnitInfoBar(_unit);
    }

    private bool IsMultiTile(string warning)
    {
        if (!_unit.IsMultiTileUnit()) return false;
        KalnViewLogger.Log(warning, LogTopic.BattleInput, LogLevel.Warning);
        return true;
    }

    /// <summary>Marks the tile as the unit's destination, and shows the possible actions from there.</summary>
    private protected void ShowMovementTo(IEntity tile)
    {
        _actions.ShowUsableUnits();
        _actions.SetSelectedTile(tile);
        _actions.ShowAbilitySelectionHudIfNecessaryAndSelect(_unit, tile);
        _actions.ShowObscuredTiles(_unit, tile);
        _actions.ShowMovementTiles(_unit);
        _actions.ShowMovementTarget(_unit, tile, Ability);
    }
}

public abstract class BaseTapUnitSelectionState(SelectionServices services) : BaseUnitSelectionState(services)
{
    public override void HandleOnBackButtonPressed() => DeselectOrPause();
}

public abstract class BaseSwipeUnitSelectionState(SelectionServices services) : BaseUnitSelectionState(services)
{
    public override void LetGoOfFinger(IEntity? entityHit) => Select(_unit);

    /// <summary>Cancels the drag. The finger is still down, but it no longer moves the unit.</summary>
    public override void HandleOnBackButtonPressed() => _stateChanger.NothingSelected_ForbiddenCameraMovement(null);

    public override void Enter(IEntity unit)
    {
        base.Enter(unit);
        _actions.ExplainPulling();
    }

    /// <summary>If the target can't be attacked from the locked tile, another one is suggested instead of attacking when the finger is lifted.</summary>
    protected bool TryAskWithoutLockedTile(IEntity? target, IEntity? tile)
    {
        if (_visualBattleQuery.LockedTile is not { } locked || locked == tile || tile == null || _unit.DidFinishMoving() || _unit.IsMultiTileUnit() || CanAttack(_unit, locked, target)) return false;
        _actions.UnlockTile();
        SuggestTile(target, tile, locked);
        return true;
    }

    /// <summary>Changes the marks with the entity below the finger. If no action is possible there, nothing is marked and lifting the finger has no effect.</summary>
    protected void Follow(IEntity? marked, IEntity? entityHit)
    {
        if (entityHit != null && (entityHit == marked || TryGoToMatchingSwipeControlState(marked, entityHit))) return;
        if (_unit.DidAttack()) _stateChanger.OwnUnit_DidntMove_DidAttack_FingerDownSecondTime(_unit);
        else if (_unit.DidFinishMoving()) _stateChanger.OwnUnit_Moved_DidntAttack_FingerDownSecondTime(_unit);
        else _stateChanger.OwnUnit_DidntMove_DidntAttack_FingerDownSecondTime(_unit);
    }
}
