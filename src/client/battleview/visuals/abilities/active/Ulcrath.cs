using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>One attack after the other, and then its price or its reward.</summary>
[Shows(ActiveAbilityType.Ulcrath)]
public sealed class UlcrathVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Blow();
        yield return Suffer();
    }
}
