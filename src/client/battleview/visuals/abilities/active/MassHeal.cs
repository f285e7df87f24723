using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The same light heals friends and burns enemies.</summary>
[Shows(ActiveAbilityType.MassHeal)]
public sealed class MassHealVisuals : FlashingVisuals
{
    protected override IEnumerator Show()
    {
        yield return Smite();
        yield return Bless();
    }
}
