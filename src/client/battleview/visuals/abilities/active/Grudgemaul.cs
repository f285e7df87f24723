using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>Thrown, and heavy where it lands.</summary>
[Shows(ActiveAbilityType.Grudgemaul)]
public sealed class GrudgemaulVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        if (HitTargets.Count > 0) yield return Throw(PlaceOf(HitTargets[0]));
        yield return Blow(Gesture.Lie);
    }
}
