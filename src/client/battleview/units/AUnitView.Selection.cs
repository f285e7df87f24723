using Engine;
using KalnBattle;

namespace KalnClient;

// The ring below the unit, its look for the selection, and the position of its bar
public abstract partial class AUnitView
{
    private UnitSelectionVisualization? Ring => PooledView?.SelectionVisualization;
    private bool _waitingForInactive, _isUnitActive = true;
    private IMessage? _lastAct;

    public void VisualizeAsSelectable() => Ring?.HighlightAsSelectable();
    public void VisualizeAsUsable() => Ring?.ShowAsUsable();
    public void VisualizeAsSelected() => Ring?.ShowAsSelected(false);
    public void VisualizeAsSelectedWithAnimationBump() => Ring?.ShowAsSelected(true);
    public void VisualizeAsEnemyInspected() => Ring?.ShowAsEnemyInspected();
    public void VisualizeAsOwnUnitInspected() => Ring?.ShowAsOwnUnitInspected();
    public void VisualizeAsAvailableAttackTarget() => Ring?.ShowAsAvailableAttackTarget();
    public void VisualizeAsPossibleAttackTarget() => Ring?.ShowAsPossibleAttackTarget();
    public void VisualizeAsPossibleAbilityTarget() => Ring?.ShowAsPossibleAbilityTarget();
    public void VisualizeAsAvailableAbilityTarget() => Ring?.ShowAsAvailableAbilityTarget();
    public void VisualizeAsHelped() => Ring?.ShowAsHelped();
    public void VisualizeAiTurn() => Ring?.ShowAsAiTurn();
    public void VisualizeAsCanSelfCast() => Ring?.ShowAsCanSelfCast();
    public void HideAdditionalSelectionVisualizations() => Ring?.HideAdditional();
    public void HideAllSelectionVisualizations() => Ring?.HideAll();

    /// <summary>Whether players look at the unit at this moment: it acts, it can be chosen or aimed at, or they read about it.</summary>
    internal bool IsInFocus => !IsDyingOrDead && (State is UnitState.StartingMove or UnitState.Moving or UnitState.FinishingMove or UnitState.StartingAttack or UnitState.Attacking
        || Ring?.IsMarked == true || IsShowingDamagePrediction || HasRunningAbilityVisuals());

    public void UpdateActionsAvailable(int actionsAvailable) => UpdateActionsAvailable(actionsAvailable == 1);

    public void UpdateActionsAvailable(bool actionsAvailable)
    {
        ActionsAvailable = actionsAvailable;
        UpdateActionsAvailableUI();
        // Whoever finds nothing more to do looks as if his turn had ended, until somebody comes into his reach.
        if (_matchView.CurrentPlayerId == PlayerEntityId) UpdateTurnFinished(!actionsAvailable);
    }

    /// <summary>Shows whether the unit has actions left. The computer's units keep their rings during its own turn.</summary>
    public void UpdateActionsAvailableUI()
    {
        if (_views.IsInspectOnly) return;
        var isHuman = IsHumanControlled();
        if (!isHuman && _matchView.CurrentPlayerId == PlayerEntityId) return;
        if (isHuman && ActionsAvailable && !Traits.Contains(UnitTrait.Summon) && !Traits.Contains(UnitTrait.Object)) VisualizeAsSelectable();
        else HideAllSelectionVisualizations();
    }

    public void UpdateTurnFinished(int turnFinished) => UpdateTurnFinished(turnFinished == 1);

    public void UpdateTurnFinished(bool turnFinished)
    {
        if (!IsHumanControlled()) return;
        if (turnFinished) VisualizeAsInactiveOnIdle();
        else VisualizeAsActive();
    }

    /// <summary>Turns the unit grey when its last blow has landed. Its numbers change before it strikes, and the best moment of a turn must not belong to a grey figure.</summary>
    public void VisualizeAsInactiveOnIdle()
    {
        if (!_waitingForInactive) _lastAct = _views.Playing;
        _waitingForInactive = true;
        TurnGreyWhenDone();
    }

    private void TurnGreyWhenDone()
    {
        if (!_waitingForInactive || State != UnitState.Idle || _lastAct != null && _views.Playing == _lastAct) return;
        (_waitingForInactive, _isUnitActive, _lastAct) = (false, false, null);
        PooledView?.ShowAsActive(false);
    }

    public void VisualizeAsActive()
    {
        (_waitingForInactive, _isUnitActive, _lastAct) = (false, true, null);
        PooledView?.ShowAsActive(true);
    }

    public void ShowHealthAndArmorBar()
    {
        if (!IsDyingOrDead) Hud.Value?.ShowHealthAndArmorBar();
    }

    public void HideHealthAndArmorBar(float speed) => Hud.Value?.HideHealthAndArmorBar(speed);
    public void DisplayHealthAndArmorBarAboveHead() => Hud.Value?.DisplayAboveHead();
    public void DisplayHealthAndArmorBarInFront() => Hud.Value?.DisplayInFront();
    public void PointAt(bool isPointedAt) => Hud.Value?.PointAt(isPointedAt);
    public void DisplayHealthAndArmorBarAtFeet() => Hud.Value?.DisplayAtFeet();
    public void ShowDamagePrediction(DamagePredictionResult damagePrediction, PredictionReach reach = PredictionReach.AtOnce, int criticalChance = 0, int mostIfCritical = 0) =>
        Hud.Value?.ShowPrediction(damagePrediction, reach, criticalChance, mostIfCritical);
    public void ShowForecast(UnitForecast forecast, PredictionReach reach, bool isEnemy = false, int criticalChance = 0) =>
        Hud.Value?.ShowForecast(forecast, reach, isEnemy, criticalChance, CanBlock ? UnitTooltips.GetBlockChance(this) : 0);

    /// <summary>Adds the fire to a shown forecast.</summary>
    public void ShowFireInPrediction() => Hud.Value?.ShowFireInPrediction();
    /// <summary>Shows how many enemies could attack this unit in their next turn; 0 hides the number.</summary>
    public void ShowStrikers(int enemies) => Hud.Value?.ShowStrikers(enemies);
    public bool IsShowingDamagePrediction => Hud.Value?.IsShowingDamagePrediction == true;
    public bool ShowsCertainDeath => Hud.Value?.ShowsCertainDeath == true;
    /// <inheritdoc cref="KalnUnitHud.AfterFall"/>
    public (bool Rises, bool IsOverkill) AfterFall => Hud.Value?.AfterFall ?? default;
    public void HideDamagePrediction() => Hud.Value?.HidePrediction();

    /// <summary>Shows the tick that confirms an attack on the unit. A machine of war has no tile, so its own position is used.</summary>
    public void ShowConfirmationCheckmark(IUnitAbility? ability) =>
        _confirmationCheckmark.ShowAttackOrAbilityConfirmation(NumFeet == 0 ? Position : CalculatePositionBasedOnCurrentTiles(), CalculateTargetingUiRotation(), ability, NumFeet);
    public void HideConfirmationCheckmark() => _confirmationCheckmark.Hide();

    public void UpdateSelectionUiTransform()
    {
        if (Ring is not { } ring) return;
        // The ring surrounds all seven tiles, so that players don't try to move there. On a hill it leaves the pale rim free, which tells that the unit stands high.
        var scale = NumFeet == 7 ? new(2.5f) : NumFeet != 1 ? CalculateTargetingUiScale() : new(_feetTiles.Count == 0 ? 1 : _feetTiles[0].TypeId == "Hill" ? 0.83f : 1);
        (ring.Transform.LocalScale, ring.Transform.LocalRotation) = (scale, CalculateTargetingUiRotation());
        ring.Uncover(_feetTiles.Exists(tile => tile.HasWalls), _feetTiles.Exists(tile => tile.TypeId == "Bridge"), _feetTiles.Exists(tile => tile.Marks?.IsBelowHill == true));
    }

    public Vector3 CalculateTargetingUiScale() => new(NumFeet > 2 ? 2 : 1);

    /// <summary>The rotation of the marks, because three tiles can lie in two ways.</summary>
    public Quaternion CalculateTargetingUiRotation()
    {
        if (NumFeet != 3) return Quaternion.Identity;
        var left = _feetTiles.Min(tile => tile.LogicalPosition.Column);
        return _feetTiles.Count(tile => tile.LogicalPosition.Column == left) == 2 ? Turn.About(Vector3.UnitY, -60) : Quaternion.Identity;
    }

    public void ForceHideAllOverlaysVisibility(bool isHidden)
    {
        Ring?.SceneObject.SetActive(!isHidden && !IsDyingOrDead && !_finalFadeAlreadyHappened);
        _confirmationCheckmark?.ForceHide(isHidden);
    }
}
