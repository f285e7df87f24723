using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>It turns to each of them, and strikes anew; the more there are, the faster.</summary>
[Shows(ActiveAbilityType.RazorClaws)]
public sealed class RazorClawsVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        foreach (var (i, unit) in HitTargets.Where(IsLeft).GroupBy(PlaceOf).ToArray().Index())
        {
            if (i > 0 && !Caster.IsNullOrDisposed())
            {
                if (i == 1) yield return Utils.Flow.Wait.WaitForCasterAbilityAnimationToFinish();
                yield return Utils.Actions.Rotate.WaitForCasterRotationTowards(unit.Key);
                if (i == 1) yield return LetGo();
                else Animate();
            }
            yield return Utils.Flow.Wait.WaitForSeconds(ShowStroke(unit.Key));
            Crash(unit.Key, 0.85f);
            foreach (var target in unit) Strike(target, "slash");
        }
    }
}
