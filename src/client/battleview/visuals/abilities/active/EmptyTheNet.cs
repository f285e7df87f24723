using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Fish are thrown at all targets and remain as new units.</summary>
[Shows(ActiveAbilityType.EmptyTheNet)]
public sealed class EmptyTheNetVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Volleys();
        yield return Summon(Arrival.Growing);
    }
}
