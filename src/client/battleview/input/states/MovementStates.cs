using KalnBattle;

namespace KalnClient;

/// <summary>
/// A target is marked together with the tile to attack it from: the best one, or the one that the player has chosen before. A second tap on the target confirms, and a tap on another one marks that one.
/// </summary>
public sealed class MovementSuggestionState(SelectionServices services, IEntity? chosenTile) : BaseTapUnitSelectionState(services)
{
    private IEntity _target = null!, _suggestion = null!;

    /// <summary>The tile that the player has chosen; null for the best one.</summary>
    internal IEntity? ChosenTile => chosenTile;

    public void Enter(IEntity unit, IEntity? target, IEntity? suggestedMovementTile)
    {
        Enter(unit);
        (_target, _suggestion) = (target!, suggestedMovementTile!);
        _actions.ShowUsableUnits();
        _actions.SetSelectedTile(_suggestion, _target);
        _actions.ShowAttackConfirmation(unit, target);
        _actions.ShowAbilitySelectionHudIfNecessaryAndSelect(unit, _suggestion);
        _actions.ShowMovementTiles(unit);
        _actions.ShowObscuredTiles(unit, _suggestion);
        _actions.ShowPossibleAttackTargets(unit, Ability);
        // For a normal attack no other targets are marked as long as this one waits for its confirmation.
        if (Ability is not { IsRegularAttack: true }) _actions.ShowAttackTargets(unit);
        _actions.HighlightUnit(unit, Ability, true);
        if (!BlocksMovement(Ability)) _actions.ShowMovementSuggestion(unit, _suggestion, target);
        _actions.ShowDamagePredictions(unit, target, _suggestion, chosenTile);
        // The target has a tick, so it needs no mark as a possible target.
        if (target != unit) _actions.ShowDeselected(target);
        ShowMatchingTopInfoBar(_suggestion, target);
    }

    protected override void OnFingerDownThisFrameInternal(Vector3 position, IEntity? entityHit)
    {
        if (!TrySelectPlayerOwnedUnitWithActionLeft(entityHit, _unit)) TrySelectPlayerOwnedMachineWithActionLeft(entityHit);
    }

    public override void OnFingerUpThisFrame(Vector3 position, IEntity? entityHit, IEntity? tileHit)
    {
        if (entityHit.IsUnit() && entityHit.IsSteppable()) entityHit = tileHit;
        if (entityHit == null)
        {
            DeselectEverything();
        }
        else if (entityHit.IsTile() || IsTileTargeting)
        {
            if (!(TryStopCameraMovement() || tileHit == _target && TryAttackFromProvidedTile(tileHit, _suggestion) || TrySelectTileAsMovementTarget(tileHit)
                || TrySuggestingMovementTargetToAttackUnitFrom(tileHit))) RefuseOrDeselect(entityHit, tileHit);
        }
        else if (entityHit.IsUnit())
        {
            _ = TryStopCameraMovement() || entityHit != _target && (TryUseOnItself(entityHit, chosenTile ?? MainTile) || TryDeselectIfOwnUnitSelected(entityHit)) || TryShowAbilityErrorFlyoutIfNecessary(entityHit, _suggestion, tileHit)
                || entityHit == _target && TryAttackFromProvidedTile(entityHit, _suggestion) || TryAimFromChosenTile(entityHit) || TryAimFromHere(entityHit)
                || TrySuggestingMovementTargetToAttackUnitFrom(entityHit, chosenTile) || TryChangeSelectedUnitIfNoAbilitySelected(entityHit);
        }
        else
        {
            _ = TryStopCameraMovement() || TrySelectMachine(entityHit);
        }
    }

    public override void OnFingerHeldDown(Vector3 position, IEntity? entityHit) => TryMoveCamera(position);
    public override void OnMouseScroll() => TryMoveCameraWithScrollWheel();

    public override void AbilityTapped(IUnitAbility ability)
    {
        if (ability.Id == Ability?.Id)
        {
            LetGoOfTarget(chosenTile);
            return;
        }
        // The target was marked for the previous ability. A tap on it has to show the forecast of the new one first.
        LetGoOfTarget(chosenTile ?? (ability.ActiveAbility is { IsSelfCasting: true } ? _suggestion : null));
        _actions.OnAbilityTapped(ability);
    }

    /// <summary>Clears the marked target, because only a tap on the target itself confirms.</summary>
    public override void AbilitySelfCasted(IUnitAbility ability) => LetGoOfTarget(chosenTile);

    private void LetGoOfTarget(IEntity? tile)
    {
        if (tile != null && tile != MainTile) _stateChanger.SelectMovementTarget(_unit, tile);
        else Select(_unit);
    }

    private bool TryAimFromChosenTile(IEntity target)
    {
        if (chosenTile == null || !CanAttack(_unit, chosenTile, target)) return false;
        _stateChanger.SuggestMovementTile(_unit, target, chosenTile, chosenTile);
        return true;
    }

    /// <summary>Aims at another target from the unit's present tile. The suggested way to the former target is dropped.</summary>
    private bool TryAimFromHere(IEntity target)
    {
        if (!CanAttack(_unit, _unit.GetUnitPosition(_state), target)) return false;
        if (Ability?.IsActiveAbilityAndNotRegularAttack != true)
        {
            SuggestTile(target, MainTile, chosenTile);
            return true;
        }
        if (chosenTile != null) TellWhyNotFrom(chosenTile, target);
        Select(_unit);
        return TryAttackFromCurrentTile(target, false);
    }
}

/// <summary>A tile is chosen. A second tap on it moves the unit. A tap on a target marks it, to be attacked from that tile.</summary>
public sealed class MovementTargetSelectedState(SelectionServices services) : BaseTapUnitSelectionState(services)
{
    private IEntity _targetTile = null!;

    /// <summary>The ability that the player was told would be used by a second tap on the tile.</summary>
    private string? _shownAbility;

    /// <summary>The target that can't be attacked from the tile, as the player was told.</summary>
    private IEntity _refused = null!;

    public void Enter(IEntity unit, IEntity targetTile)
    {
        Enter(unit);
        (_targetTile, _refused) = (targetTile, null!);
        ShowMovementTo(targetTile);
        _shownAbility = Ability?.Id;
        if (!unit.DidAttack()) ShowTargets(Ability, bumpAnimation: true);
        if (targetTile.GetUnit(_state) is { } onTile && onTile.IsSteppable()) ShowMatchingTopInfoBar(MainTile, onTile);
        else _actions.ShowTileInfoHud(targetTile);
    }

    protected override void OnFingerDownThisFrameInternal(Vector3 position, IEntity? entityHit)
    {
        if (!TrySelectPlayerOwnedUnitWithActionLeft(entityHit, _unit)) TrySelectPlayerOwnedMachineWithActionLeft(entityHit);
    }

    public override void OnFingerUpThisFrame(Vector3 position, IEntity? entityHit, IEntity? tileHit)
    {
        if (entityHit == null)
        {
            DeselectEverything();
        }
        else if (entityHit.IsTile() || IsTileWithSteppableUnit(entityHit) || IsTileTargeting)
        {
            if (!(TryStopCameraMovement() || TryShowAbilityErrorFlyoutIfNecessary(entityHit, _targetTile, tileHit)
                || TryShowOtherAbility(tileHit) || TryToMoveUnitIfMovementConfirmedOrAttackIfValidSelfCastConfirmed(_targetTile, tileHit) || TryAttackFromChosenTile(tileHit)
                || TrySuggestingMovementTargetToAttackUnitFrom(tileHit) || TrySelectTileAsMovementTarget(tileHit) || TryChooseOtherHero(entityHit))) DeselectEverything();
        }
        else if (entityHit.IsUnit())
        {
            _ = TryStopCameraMovement() || TryUseOnItself(entityHit, _targetTile) || TryDeselectIfOwnUnitSelected(entityHit) || TryShowAbilityErrorFlyoutIfNecessary(entityHit, _targetTile, tileHit)
                || TryAttackFromChosenTile(entityHit) || TryRefuseToStay(entityHit) || TrySuggestingMovementTargetToAttackUnitFrom(entityHit, _targetTile)
                || TryChangeSelectedUnitIfNoAbilitySelected(entityHit);
        }
        else
        {
            _ = TryStopCameraMovement() || TrySelectMachine(entityHit);
        }
    }

    public override void OnFingerHeldDown(Vector3 position, IEntity? entityHit) => TryMoveCamera(position);
    public override void OnMouseScroll() => TryMoveCameraWithScrollWheel();

    public override void AbilityTapped(IUnitAbility ability)
    {
        if (BlocksMovement(ability))
        {
            _stateChanger.OwnUnit_DidntMove_DidntAttack_UnitSelected(_unit, false);
            _actions.OnAbilityTapped(ability);
            return;
        }
        _actions.ShowUsableUnits();
        _actions.SelectAbilityInHud(ability);
        _actions.ShowObscuredTiles(_unit, _targetTile);
        ShowTargets(ability, bumpAnimation: false);
        _actions.ShowMovementTarget(_unit, _targetTile, ability);
        ShowMatchingTopInfoBar(null, null);
    }

    public override void AbilitySelfCasted(IUnitAbility ability) => UseOnItselfFrom(_targetTile, ability);

    /// <summary>If the ability was changed after the tile was chosen, a second tap would use it. So its forecast is shown first.</summary>
    private bool TryShowOtherAbility(IEntity? tile)
    {
        var isSpentThere = Ability is { IsRegularAttack: false, ActiveAbility: { IsSelfCasting: true } or { IsTileTargeting: true } };
        if (tile != _targetTile || !isSpentThere || Ability!.Id == _shownAbility) return false;
        _stateChanger.SelectMovementTarget(_unit, _targetTile);
        return true;
    }

    /// <summary>Attacks at one tap only if the unit needn't move. Otherwise the target is marked and needs a second tap, because the player may only have looked at the tile.</summary>
    private bool TryAttackFromChosenTile(IEntity? target)
    {
        if (target == null || target == _targetTile || _unit.DidAttack() || !CanAttack(_unit, _targetTile, target)) return TryAttackFromProvidedTile(target, _targetTile);
        _stateChanger.SuggestMovementTile(_unit, target, _targetTile, _targetTile);
        return true;
    }

    /// <summary>Refuses an attack from the unit's present tile after another tile was chosen, because the player expects the unit to leave. A second tap on the same target confirms it.</summary>
    private bool TryRefuseToStay(IEntity target)
    {
        if (target == _refused || _targetTile == MainTile || FindPlaceToAttackFrom(target) != MainTile) return false;
        _refused = target;
        TellWhyNotFrom(_targetTile, target);
        return true;
    }

    private void ShowTargets(IUnitAbility? ability, bool bumpAnimation)
    {
        _actions.ShowPossibleAttackTargets(_unit, ability);
        _actions.ShowDamagePredictions(_unit, _targetTile);
        _actions.ShowAttackTargets(_unit, _targetTile);
        _actions.ShowAbilityAreaOfEffectIfNecessary(_unit, _targetTile);
        _actions.HighlightUnit(_unit, ability, bumpAnimation);
    }
}

/// <summary>The finger was dragged from the unit to a target in reach. Lifting it attacks.</summary>
public sealed class Swipe_AttackTargetSelected(SelectionServices services) : BaseSwipeUnitSelectionState(services)
{
    private IEntity _target = null!;

    /// <summary>Whether the finger was lifted and the player was asked, so that the next tap is his answer.</summary>
    private bool _isLifted;

    public void Enter(IEntity unit, IEntity target)
    {
        Enter(unit);
        _target = target;
        var tile = target.GetMainTile(_state);
        _actions.ShowUsableUnits();
        // The weapon depends on the enemies beside the attacker, not beside the target.
        _actions.ShowAbilitySelectionHudIfNecessaryAndSelect(unit, MainTile);
        _actions.ShowAttackTargets(unit);
        _actions.ShowObscuredTiles(unit, tile);
        _actions.ShowPossibleAttackTargets(unit, Ability);
        _actions.HighlightUnit(unit, Ability, false);
        _actions.ShowSwipeAttackConfirmation(unit, target);
        _actions.ShowMovementTiles(unit);
        _actions.ShowDamagePredictions(unit, target, MainTile);
        ShowMatchingTopInfoBar(MainTile, target);
    }

    /// <summary>Only a tap on the target confirms the attack. Any other tap works as usual with a marked target.</summary>
    public override void LetGoOfFinger(IEntity? entityHit)
    {
        if (_isLifted && entityHit == _target) return;
        // Abilities are always confirmed.
        if (!_isLifted || _unit.IsMultiTileUnit() || Ability?.IsActiveAbilityAndNotRegularAttack == true) base.LetGoOfFinger(entityHit);
        else _stateChanger.SuggestMovementTile(_unit, _target, MainTile);
    }

    public override void HandleOnBackButtonPressed()
    {
        if (_isLifted) DeselectEverything();
        else base.HandleOnBackButtonPressed();
    }

    public override void AbilityTapped(IUnitAbility ability)
    {
        if (!_isLifted) return;
        Select(_unit);
        _actions.OnAbilityTapped(ability);
    }

    /// <summary>A new touch of the target only confirms the attack. If the finger is dragged away, it moves the view.</summary>
    public override void OnFingerHeldDown(Vector3 position, IEntity? entityHit)
    {
        if (_isLifted) LetGoOfFinger(entityHit);
        else Follow(_target, entityHit);
    }

    public override void OnFingerUpThisFrame(Vector3 position, IEntity? entityHit, IEntity? tileHit)
    {
        if (entityHit == null)
        {
            DeselectEverything();
            return;
        }
        _isLifted = true;
        if (TryShowAbilityErrorFlyoutIfNecessaryFromCurrentTile(entityHit)) Select(_unit);
        else if (!TryAskWithoutLockedTile(_target, MainTile)) TryAttackFromCurrentTile(_target, showFlyout: true);
    }
}

/// <summary>The finger was dragged to a target out of reach. Lifting it moves the unit and attacks.</summary>
public sealed class Swipe_MovementSuggestion(SelectionServices services) : BaseSwipeUnitSelectionState(services)
{
    private IEntity? _target, _suggestion;

    public void Enter(IEntity unit, IEntity target)
    {
        Enter(unit);
        _target = target;
        _suggestion = CanAttackFromLockedTile(unit, target) ? _visualBattleQuery.LockedTile
            : Ability?.ActiveAbility is { } ability ? _visualBattleQuery.GetBestTileToAttackFrom(unit, target, ability.Type) : null;
        _actions.ShowUsableUnits();
        _actions.SetSelectedTile(_suggestion, _target);
        _actions.ShowAbilitySelectionHudIfNecessaryAndSelect(unit, _suggestion);
        _actions.ShowDamagePredictions(unit);
        _actions.ShowObscuredTiles(unit, _suggestion);
        _actions.ShowPossibleAttackTargets(unit, Ability);
        _actions.ShowAttackTargets(unit);
        _actions.HighlightUnit(unit, Ability, false);
        _actions.ShowMovementTiles(unit);
        _actions.ShowMovementSuggestion(unit, _suggestion, target);
        _actions.ShowDamagePredictions(unit, target, _suggestion);
        _actions.ShowSwipeAttackConfirmation(unit, target);
        ShowMatchingTopInfoBar(_suggestion, target);
    }

    public override void OnFingerHeldDown(Vector3 position, IEntity? entityHit) => Follow(_target, entityHit);

    public override void OnFingerUpThisFrame(Vector3 position, IEntity? entityHit, IEntity? tileHit)
    {
        if (entityHit == null)
        {
            DeselectEverything();
            return;
        }
        if (TryShowAbilityErrorFlyoutIfNecessary(entityHit, _suggestion, tileHit)) _stateChanger.OwnUnit_DidntMove_DidntAttack_UnitSelected(_unit, false);
        else if (TryAskWithoutLockedTile(_target, _suggestion)) return;
        else if (_actions.IsWayHarmful) _stateChanger.SuggestMovementTile(_unit, _target, _suggestion);
        else if (!TryAttackFromProvidedTile(_target, _suggestion))
            _stateChanger.OwnUnit_DidntMove_DidntAttack_UnitSelected(_unit, false);
    }
}

/// <summary>The finger was dragged to a free tile. Lifting it moves the unit there, and resting on the tile locks it as the place to attack from.</summary>
public sealed class Swipe_MovementTargetSelected(SelectionServices services) : BaseSwipeUnitSelectionState(services)
{
    private IEntity _movementTile = null!;

    public void Enter(IEntity unit, IEntity movementTile)
    {
        Enter(unit);
        _movementTile = movementTile;
        ShowMovementTo(movementTile);
        _actions.ShowTileInfoHud(movementTile);
        if (!unit.DidAttack())
        {
            _actions.ShowDamagePredictions(unit, movementTile);
            _actions.ShowPossibleAttackTargets(unit, Ability);
            _actions.ShowAttackTargets(unit, movementTile);
            _actions.ShowAbilityAreaOfEffectIfNecessary(unit, movementTile);
            _actions.HighlightUnit(unit, Ability, false);
        }
        SaveEntityBelowFinger(movementTile);
    }

    public override void OnFingerHeldDown(Vector3 position, IEntity? entityHit)
    {
        if (entityHit.IsUnit() && entityHit.IsSteppable()) entityHit = entityHit.GetMainTile(_state);
        if (entityHit == _movementTile) LockTileIfNecessary(entityHit, position);
        else Follow(_movementTile, entityHit);
    }

    public override void OnFingerUpThisFrame(Vector3 position, IEntity? entityHit, IEntity? tileHit)
    {
        if (entityHit == null)
        {
            DeselectEverything();
            return;
        }
        // The player may only want to move the hero, so an ability that would be used there is shown first.
        var isAbilitySpent = Ability is { IsRegularAttack: false, ActiveAbility: { IsSelfCasting: true } or { IsTileTargeting: true } };
        if (TryShowAbilityErrorFlyoutIfNecessary(entityHit, _movementTile, tileHit) || _actions.IsWayHarmful || isAbilitySpent
            || !TryToMoveUnitIfMovementConfirmedOrAttackIfValidSelfCastConfirmed(_movementTile, _movementTile))
            _stateChanger.SelectMovementTarget(_unit, _movementTile);
    }
}
