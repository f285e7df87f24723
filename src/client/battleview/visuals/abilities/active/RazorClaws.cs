using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The caster turns to each target and attacks it. He is faster if there are more of them.</summary>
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
