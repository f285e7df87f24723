using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>Two parallel missiles fly at each marked target, and then the next target is marked.</summary>
[Shows(ActiveAbilityType.TwinSeekerMissileSystem)]
public sealed class TwinSeekerMissileSystemVisuals : StyledAbilityVisuals
{
    public float DelayBetweenProjectiles = 0.05f;

    protected override IEnumerator Show()
    {
        yield return Launch(DelayBetweenProjectiles);
        ShowThing("target", GetInitialTarget(), Gesture.Sink, 0.55f);
    }
}
