/*
 * Plays a revival that may move the unit: Show fades it out, executes the ReviveUnit group while
 * it is faded, fades it in again and then goes on with the inherited Show.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The unit fades at the place of its death, appears at its former place, and looks back.</summary>
[Shows(EffectType.TimeFlux_Revive)]
public sealed class TimeFluxResurrectVisuals : RevivingVisuals
{
    public float fadeOutTime = 0.4f, extraDelay = 0.2f;

    protected override IEnumerator Show()
    {
        if (GetGroupMessage(GroupType.ReviveUnit) is { WasExecuted: false } group && Utils.Board.Units.Get(group) is { IsDisposed: false } unit)
        {
            // Kept now because executing the group may move the unit. Later it is the point to
            // look back at, if the two are more than 0.2 apart.
            var fell = unit.Position;
            ShowAt(unit, "warp");
            unit.GetFadeEffect()?.FadeOut(fadeOutTime);
            yield return Utils.Flow.Wait.WaitForSeconds(fadeOutTime + extraDelay);
            yield return Utils.Flow.Execute.ExecuteAndWaitForMessages(group);
            if (unit.IsDisposed) yield break;
            unit.PlayFadeIn(fadeTime: fadeOutTime);
            ShowAt(unit, "warp");
            if (Vector3.Distance(fell, unit.Position) > 0.2f) Utils.Actions.Rotate.LookAt(unit, fell);
        }
        yield return base.Show();
    }
}
