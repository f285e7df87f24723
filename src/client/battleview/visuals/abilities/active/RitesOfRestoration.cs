using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Heals living units and revives dead ones.</summary>
[Shows(ActiveAbilityType.RitesOfRestoration)]
public sealed class RitesOfRestorationVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Bless();
        yield return Revive();
    }
}
