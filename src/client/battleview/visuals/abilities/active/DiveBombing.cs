using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Down on the victim and up again; somebody stays there.</summary>
[Shows(ActiveAbilityType.DiveBombing)]
public sealed class DiveBombingVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Dive();
        yield return Summon(Arrival.FromSky);
    }
}
