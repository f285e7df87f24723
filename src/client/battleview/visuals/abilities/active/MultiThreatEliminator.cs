using System.Collections;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

/// <summary>As many shots as there are hits, to all sides.</summary>
[Shows(ActiveAbilityType.MultiThreatEliminator)]
public sealed class MultiThreatEliminatorVisuals : StyledAbilityVisuals
{
    [FromView] public float DelayBetweenShots = 0.2f;

    protected override IEnumerator Show() => Salvo(DelayBetweenShots);
}
