using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Who runs is shot by his own side.</summary>
[Shows(TriggeredAbilityType.SummaryExecution)]
public sealed class SummaryExecutionVisuals : StyledPassiveVisuals
{
    private const int Shots = 2, Steps = 2;
    private const float BetweenShots = 0.12f, RunTime = 0.4f;

    protected override IEnumerator Show()
    {
        if (GetStepMessage(StepType.RemoveUnit) is not { } removal || Utils.Board.Units.Get(removal.EntityId) is not { IsDisposed: false } target || Caster.IsNullOrDisposed()) yield break;
        target.ShowFledFlyout();
        target.HideHealthAndArmorBar(1);
        if (Utils.Board.Tiles.GetFurthestTileViewAwayFromSource(target.EntityId, Caster.EntityId, Steps) is { } goal)
        {
            target.LookAt(goal.Position);
            yield return Utils.Actions.Move.MoveUnitViewVisuallyLinear(target, target.Position, target.CalculatePositionBasedOnTile(goal), RunTime);
        }
        yield return Utils.Actions.Rotate.WaitForCasterRotationTowards(target);
        yield return LetGo();
        var flying = Shots;
        for (var i = 0; i < Shots; i++)
        {
            Utils.Effects.Projectiles.SpawnProjectile(AbilityArt.Light(Element, "dart"), Caster.GetPivotPoint(UnitViewPivotPoint.WeaponTip).Position, StyledVisualsExtensions.MiddleOf(target),
                onHit: _ => ShowAt(target, "burst"), onFinish: () => flying--);
            yield return Utils.Flow.Wait.WaitForSeconds(BetweenShots);
        }
        yield return Utils.Flow.Wait.WaitWhile(() => flying > 0);
        if (target.IsDisposed) yield break;
        Utils.Effects.Camera.PlayMinorCameraShake();
        target.ShowExecutedFlyout();
        Utils.Actions.Death.PlayDead(target);
    }
}
