/*
 * Pulls the target in with Reel, after a line from the caster's head has shown the tongue.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The tongue pulls the target to the caster.</summary>
[Shows(ActiveAbilityType.TongueStrike)]
public sealed class TongueStrikeVisuals : StyledAbilityVisuals
{
    protected override string SoundName => "bite";
    protected override void Animate() => AttackAsAlways();

    protected override IEnumerator Show()
    {
        // The line goes to the first target only, and the check keeps the index valid when nobody
        // was hit.
        if (HitTargets.Count > 0) Shine(Caster.GetPivotPoint(UnitViewPivotPoint.Head).Position, PlaceOf(HitTargets[0]), 1.3f);
        yield return Reel(Thing, swallows: true);
    }
}
