using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Shells fall on one tile after the other and poison the units there.</summary>
[Shows(ActiveAbilityType.RadBombardment)]
public sealed class RadBombardmentVisuals : StyledAbilityVisuals
{
    public float DelayBetweenTile = 0.5f;

    protected override bool LeavesEffectsAtOnce => true;
    protected override IEnumerator Show() => Bombard(DelayBetweenTile, withGround: true, alongGround: true);
}
