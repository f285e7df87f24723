using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The ground freezes, and then hail falls on the units there.</summary>
[Shows(ActiveAbilityType.Blizzard)]
public sealed class BlizzardVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        foreach (var tile in GetEffectRefreshingTiles(EffectType.Ice))
        {
            ShowAt(tile, "dust", 0.8f);
            PlayGround(tile);
        }
        yield return Bombard();
    }
}
