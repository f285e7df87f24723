using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The same light heals some and burns others.</summary>
[Shows(ActiveAbilityType.MassHeal)]
public sealed class MassHealVisuals : FlashingVisuals
{
    protected override IEnumerator Show()
    {
        yield return Smite();
        yield return Bless();
    }
}
