using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>A blow out of the ground, and somebody comes after it.</summary>
[Shows(ActiveAbilityType.MightFromBelow)]
public sealed class MightFromBelowVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Blow();
        yield return Summon(apart: 0);
    }
}
