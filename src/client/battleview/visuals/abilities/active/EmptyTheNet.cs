using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The catch flies at everybody, and goes on fighting.</summary>
[Shows(ActiveAbilityType.EmptyTheNet)]
public sealed class EmptyTheNetVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Volleys();
        yield return Summon(Arrival.Growing);
    }
}
