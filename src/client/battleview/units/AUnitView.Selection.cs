#nullable disable annotations
using KalnBattle;

namespace KalnClient;

// The ring below the unit, its activity, and where its bar stands
public abstract partial class AUnitView
{
    public void VisualizeAsSelectable() { }
    public void VisualizeAsUsable() { }
    public void VisualizeAsSelected() { }
    public void VisualizeAsSelectedWithAnimationBump() { }
    public void VisualizeAsEnemyInspected() { }
    public void VisualizeAsOwnUnitInspected() { }
    public void VisualizeAsAvailableAttackTarget() { }
    public void VisualizeAsPossibleAttackTarget() { }
    public void VisualizeAsPossibleAbilityTarget() { }
    public void VisualizeAsAvailableAbilityTarget() { }
    public void VisualizeAiTurn() { }
    public void VisualizeAsCanSelfCast() { }
    public void HideAdditionalSelectionVisualizations() { }
    public void HideAllSelectionVisualizations() { }

    public void UpdateActionsAvailable(int actionsAvailable) => UpdateActionsAvailable(actionsAvailable == 1);
    public void UpdateActionsAvailable(bool actionsAvailable) { }
    public void UpdateActionsAvailableUI() { }
    public void UpdateTurnFinished(int turnFinished) => UpdateTurnFinished(turnFinished == 1);
    public void UpdateTurnFinished(bool turnFinished) { }
    public void VisualizeAsInactiveOnIdle() { }
    public void VisualizeAsActive() { }

    public void ShowHealthAndArmorBar() { }
    public void HideHealthAndArmorBar(float speed) { }
    public void DisplayHealthAndArmorBarAboveHead() { }
    public void DisplayHealthAndArmorBarAtFeet() { }
    public void ShowDamagePrediction(DamagePredictionResult damagePrediction) { }
    public void HideDamagePrediction() { }

    public void ShowConfirmationCheckmark(IUnitAbility ability) { }
    public void HideConfirmationCheckmark() { }
    public void UpdateSelectionUiTransform() { }
    public Vector3 CalculateTargetingUiScale() => Vector3.One;
    public Quaternion CalculateTargetingUiRotation() => Quaternion.Identity;
    public void ForceHideAllOverlaysVisibility(bool isHidden) { }
}
