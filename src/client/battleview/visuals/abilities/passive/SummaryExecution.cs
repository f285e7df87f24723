/*
 * Plays the shooting of a fleeing unit by the caster. Show works out where the flight ends, starts
 * the caster's turn and the nested Flee side by side, then fires at that end point and waits until
 * the projectiles report back. Flee moves the target and plays its death on its own. The target
 * may be disposed while both are running, so each checks it again before its last step.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>A fleeing unit is shot by its own side.</summary>
[Shows(TriggeredAbilityType.SummaryExecution)]
public sealed class SummaryExecutionVisuals : StyledPassiveVisuals
{
    private const int Shots = 2, Steps = 2;
    private const float BetweenShots = 0.12f, RunTime = 1.1f;

    protected override IEnumerator Show()
    {
        if (GetStepMessage(StepType.RemoveUnit) is not { } removal || Utils.Board.Units.Get(removal.EntityId) is not { IsDisposed: false } target || Caster.IsNullOrDisposed()) yield break;
        target.ShowFledFlyout();
        var goal = Utils.Board.Tiles.GetFurthestTileViewAwayFromSource(target.EntityId, Caster.EntityId, Steps);
        // The offset must be taken before Flee changes target.Position. A unit at x = 3 with its
        // goal at x = 5 is aimed at 2 beyond its middle; without a goal the offset is zero.
        var aim = StyledVisualsExtensions.MiddleOf(target) + (goal == null ? default : target.CalculatePositionBasedOnTile(goal) - target.Position);
        Utils.Flow.Wait.StartManagedCoroutine(Utils.Actions.Rotate.WaitForCasterRotationTowards(aim));
        Utils.Flow.Wait.StartManagedCoroutine(Flee());
        yield return LetGo();
        // Set to the full number before the first launch, so a projectile that finishes during the
        // loop is counted too.
        var flying = Shots;
        for (var i = 0; i < Shots; i++)
        {
            Utils.Effects.Projectiles.SpawnProjectile(AbilityArt.Light(Element, "slug"), Caster.GetPivotPoint(UnitViewPivotPoint.WeaponTip).Position, aim,
                onHit: _ => ShowAt(target, "burst"), onFinish: () => flying--);
            yield return Utils.Flow.Wait.WaitForSeconds(BetweenShots);
        }
        yield return Utils.Flow.Wait.WaitWhile(() => flying > 0);
        if (target.IsDisposed) yield break;
        Utils.Effects.Camera.PlayMinorCameraShake();
        target.ShowExecutedFlyout();

        // Lets the unit run. The shots hit it on its way, and it falls at the end.
        IEnumerator Flee()
        {
            target.HideHealthAndArmorBar(1);
            if (goal != null)
            {
                target.LookAt(goal.Position);
                yield return Utils.Actions.Move.MoveUnitViewVisuallyLinear(target, target.Position, target.CalculatePositionBasedOnTile(goal), RunTime);
            }
            if (!target.IsDisposed) Utils.Actions.Death.PlayDead(target);
        }
    }
}
