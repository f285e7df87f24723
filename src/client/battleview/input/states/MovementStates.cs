using KalnBattle;

namespace KalnClient;

/// <summary>
/// A target is marked, with the tile to attack it from: the best one, or the one that the player chose before. A second tap on the target confirms; a tap on
/// another only moves the mark.
/// </summary>
public sealed class MovementSuggestionState(SelectionServices services, IEntity? chosenTile) : BaseTapUnitSelectionState(services)
{
    private IEntity _target = null!, _suggestion = null!;

    /// <summary>None where the best one is meant.</summary>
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
        // Whoever could be struck at once is only looked at as long as another is marked.
        if (Ability is not { IsRegularAttack: true }) _actions.ShowAttackTargets(unit);
        _actions.HighlightUnit(unit, Ability, true);
        if (!BlocksMovement(Ability)) _actions.ShowMovementSuggestion(unit, _suggestion, target);
        _actions.ShowDamagePredictions(unit, target, _suggestion, chosenTile);
        // The tick tells him from those who could be struck instead.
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
        // The target was meant for the other ability. Whoever taps it now wants to see what this one would do.
        LetGoOfTarget(chosenTile ?? (ability.ActiveAbility is { IsSelfCasting: true } ? _suggestion : null));
        _actions.OnAbilityTapped(ability);
    }

    /// <summary>Only the target confirms: the sign that was chosen before takes the choice back.</summary>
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

    /// <summary>The way to the other target is no longer meant, and a tap on that one offers it anew.</summary>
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

/// <summary>A tile is chosen: a second tap on it moves the unit, a tap on a target marks that one, to be struck from there.</summary>
public sealed class MovementTargetSelectedState(SelectionServices services) : BaseTapUnitSelectionState(services)
{
    private IEntity _targetTile = null!;

    /// <summary>What a second tap on the tile was last said to do.</summary>
    private string? _shownAbility;

    /// <summary>The player was told that this one cannot be struck from the tile.</summary>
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

    /// <summary>Where somebody was only told to go, an ability chosen since would be spent by the tap that is to confirm the way.</summary>
    private bool TryShowOtherAbility(IEntity? tile)
    {
        var isSpentThere = Ability is { IsRegularAttack: false, ActiveAbility: { IsSelfCasting: true } or { IsTileTargeting: true } };
        if (tile != _targetTile || !isSpentThere || Ability!.Id == _shownAbility) return false;
        _stateChanger.SelectMovementTarget(_unit, _targetTile);
        return true;
    }

    /// <summary>One tap strikes only from where the unit stands. Whoever has to go first is tapped for twice, also where the tile was chosen before: it may only have been looked at.</summary>
    private bool TryAttackFromChosenTile(IEntity? target)
    {
        if (target == null || target == _targetTile || _unit.DidAttack() || !CanAttack(_unit, _targetTile, target)) return TryAttackFromProvidedTile(target, _targetTile);
        _stateChanger.SuggestMovementTile(_unit, target, _targetTile, _targetTile);
        return true;
    }

    /// <summary>
    /// Whoever has chosen a tile wants to leave, and no way on the board would show that he is about to strike from where he stands. Only another tap on the
    /// same target means that.
    /// </summary>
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

/// <summary>The finger was drawn from the unit onto a target in reach: lifting it attacks.</summary>
public sealed class Swipe_AttackTargetSelected(SelectionServices services) : BaseSwipeUnitSelectionState(services)
{
    private IEntity _target = null!;

    /// <summary>The player was told what speaks against it, and taps now.</summary>
    private bool _isLifted;

    public void Enter(IEntity unit, IEntity target)
    {
        Enter(unit);
        _target = target;
        var tile = target.GetMainTile(_state);
        _actions.ShowUsableUnits();
        // The weapon depends on who stands beside the attacker, not beside the target.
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

    /// <summary>Only a tap on the target confirms it. On any other it means what it does while somebody is marked.</summary>
    public override void LetGoOfFinger(IEntity? entityHit)
    {
        if (_isLifted && entityHit == _target) return;
        // Abilities always ask.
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

    /// <summary>A finger that comes down on the target again only answers. Drawn away, it moves the view.</summary>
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

/// <summary>The finger was drawn onto a target out of reach: lifting it moves and attacks.</summary>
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

/// <summary>The finger was drawn onto a free tile: lifting it moves there; resting on it chooses it as the place to attack from.</summary>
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
        // Whoever draws a hero somewhere may only want him to go. What an ability would do there is shown first.
        var isAbilitySpent = Ability is { IsRegularAttack: false, ActiveAbility: { IsSelfCasting: true } or { IsTileTargeting: true } };
        if (TryShowAbilityErrorFlyoutIfNecessary(entityHit, _movementTile, tileHit) || _actions.IsWayHarmful || isAbilitySpent
            || !TryToMoveUnitIfMovementConfirmedOrAttackIfValidSelfCastConfirmed(_movementTile, _movementTile))
            _stateChanger.SelectMovementTarget(_unit, _movementTile);
    }
}
