using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The units that are fired at the targets remain on the board.</summary>
[Shows(ActiveAbilityType.MegaShooterMayhem)]
public sealed class MegaShooterMayhemVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Splash();
        yield return Summon(Arrival.FromSky);
    }
}
