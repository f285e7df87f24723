using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Fires a shot for each hit in all directions.</summary>
[Shows(ActiveAbilityType.MultiThreatEliminator)]
public sealed class MultiThreatEliminatorVisuals : StyledAbilityVisuals
{
    public float DelayBetweenShots = 0.2f;

    protected override IEnumerator Show() => Salvo(DelayBetweenShots);
}
