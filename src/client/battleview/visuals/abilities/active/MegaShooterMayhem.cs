using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>They are what it shoots with.</summary>
[Shows(ActiveAbilityType.MegaShooterMayhem)]
public sealed class MegaShooterMayhemVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Splash();
        yield return Summon(Arrival.FromSky);
    }
}
