using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>It turns to each of them, and strikes anew.</summary>
[Shows(ActiveAbilityType.RazorClaws)]
public sealed class RazorClawsVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        var isFirst = true;
        foreach (var unit in HitTargets.Where(IsLeft).GroupBy(PlaceOf).ToArray())
        {
            if (!isFirst && !Caster.IsNullOrDisposed())
            {
                yield return Utils.Flow.Wait.WaitForCasterAbilityAnimationToFinish();
                yield return Utils.Actions.Rotate.WaitForCasterRotationTowards(unit.Key);
                yield return LetGo();
            }
            isFirst = false;
            yield return Utils.Flow.Wait.WaitForSeconds(ShowStroke(unit.Key));
            Crash(unit.Key, 0.85f);
            foreach (var target in unit) Strike(target, "slash");
        }
    }
}
