using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>For the living and the dead.</summary>
[Shows(ActiveAbilityType.RitesOfRestoration)]
public sealed class RitesOfRestorationVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Bless();
        yield return Revive();
    }
}
