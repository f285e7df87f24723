using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The blade hits all units around the caster.</summary>
[Shows(ActiveAbilityType.ScytheOfDust)]
public sealed class ScytheOfDustVisuals : StyledAbilityVisuals
{
    public float ArcTime = 0.4f;

    protected override IEnumerator Show() => Sweep(ArcTime);
}
