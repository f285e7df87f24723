using System.Collections;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

/// <summary>The blade hits all units around the caster.</summary>
[Shows(ActiveAbilityType.ScytheOfDust)]
public sealed class ScytheOfDustVisuals : StyledAbilityVisuals
{
    [FromView] public float ArcTime = 0.4f;

    protected override IEnumerator Show() => Sweep(ArcTime);
}
