#nullable disable annotations
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>The view of a unit, as opposed to a machine.</summary>
public class UnitView(
    KalnUnitViewPool unitViewPool, IUnitModel unitModel, Camera gameCamera, GameViewSetup gameViewSetup, SoundPlayer soundPlayer, Effects effects,
    float outlineMultiplier, IStateMachineActions actions, IConfirmationCheckmark confirmationCheckmark, IWidgetPool widgetPool, IKalnGameViews views,
    IMatchView matchView, bool isBoss, EntityId parentId, bool isPvpEnemyUnit)
    : AUnitView(
        unitViewPool, unitModel, gameCamera, gameViewSetup, soundPlayer, effects, outlineMultiplier, actions, confirmationCheckmark, widgetPool, views,
        matchView, isBoss, parentId, isPvpEnemyUnit)
{
    protected override bool HasHealthBar => true;
    public override bool IsDowned() => Health == 0;

    protected override void GetHitInternal(StepMessage step, bool queueUpdate, bool isLastHitFromThisAttack, Vector3? attackerPosition) { }
}
