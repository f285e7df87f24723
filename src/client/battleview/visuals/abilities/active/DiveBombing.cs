using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>A flying unit comes down on the target and rises again, and another unit stays there.</summary>
[Shows(ActiveAbilityType.DiveBombing)]
public sealed class DiveBombingVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Dive();
        yield return Summon(Arrival.FromSky);
    }
}
